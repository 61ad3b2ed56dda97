/*
 * Shows the town mirrored, transposed and with red and blue exchanged. Each call reads the
 * unchanged town and writes an image of its own.
 */
#include "gallery.h"

void showCopy(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  // Transposing 480 x 320 gives 320 x 480, so `turned` has its sides exchanged.
  Picture flipped(size, 3), turned({size.height, size.width}, 3), swapped(size, 3);
  CALL(olmiMirror_8u_C3R(town, town.step, flipped, flipped.step, size, AxisVertical));
  show("flipped", flipped, "town", "Mirrored about the vertical axis.");
  CALL(olmiTranspose_8u_C3R(town, town.step, turned, turned.step, size));
  show("transposed", turned, "town", "Rows and columns change places.");
  const int order[3] = {2, 1, 0};
  CALL(olmiSwapChannels_8u_C3R(town, town.step, swapped, swapped.step, size, order));
  show("swapped", swapped, "town", "Blue for red.");
}

/*
 * Frames a picture with its own mirrored edges; 480 x 320 would grow to 640 x 480, with the
 * picture in the middle.
 */
#include "gallery.h"

void showBorder(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  const int border = 80;
  Picture framed({size.width + 2 * border, size.height + 2 * border}, 3);
  CALL(olmiCopyMirrorBorder_8u_C3R(town, town.step, size, framed, framed.step, framed.size, border, border));
  show("bordered", framed, "town", "Continued by 80 pixels on every side, as if its edges were mirrors.");
}

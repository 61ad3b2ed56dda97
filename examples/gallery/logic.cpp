/*
 * Compares the town with a colour, widens the resulting mask to three channels and keeps the
 * pixels under it.
 */
#include "gallery.h"

void showLogic(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  Picture mask(size), mask3(size, 3), result(size, 3);

  // Warm lights have much red; the sky hasn't.
  const uint8_t warm[] = {230, 90, 0};
  CALL(olmiCompareC_8u_C3R(town, town.step, warm, mask, mask.step, size, CmpGreaterEq));
  // The comparison yields one byte per pixel, but the bitwise and works on three.
  CALL(olmiDup_8u_C1C3R(mask, mask.step, mask3, mask3.step, size));
  CALL(olmiAnd_8u_C3R(town, town.step, mask3, mask3.step, result, result.step, size));
  show("lights", result, "town", "Cut out by a mask: the pixels whose colours all reach a given one.");
}

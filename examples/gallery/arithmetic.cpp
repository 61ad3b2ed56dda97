/*
 * Shows three kinds of arithmetic on pixels: a mean, a product and added noise. All share one
 * result image, so each is shown before the next overwrites it.
 */
#include "gallery.h"

void showArithmetic(const Scenes& scenes) {
  const Picture &town = scenes.town, &rings = scenes.rings;
  const RoiSize size = town.size;
  Picture result(size, 3), rings3(size, 3);
  check(olmiMirror_8u_C3R(town, town.step, result, result.step, size, AxisVertical));
  // The mirror image is already in `result`; scale factor 1 halves the sum, so 200 and 100 give
  // 150.
  CALL(olmiAdd_8u_C3IRSfs(town, town.step, result, result.step, size, 1));
  show("blended", result, "town", "The mean of the picture and its mirror image: a sum with the scale factor 1.");

  check(olmiDup_8u_C1C3R(rings, rings.step, rings3, rings3.step, size));
  CALL(olmiMulScale_8u_C3R(town, town.step, rings3, rings3.step, result, result.step, size));
  show("multiplied", result, "town", "The picture times the rings, as parts of the full scale.");

  uint32_t seed = 2024;
  check(olmiCopy_8u_C3R(town, town.step, result, result.step, size));
  CALL(olmiAddRandGauss_8u_C3IR(result, result.step, size, 0, 30, &seed));
  show("noisy", result, "town", "Noise with a deviation of 30.");
}

/*
 * Adds noise to the grey picture, cuts it to one bit for each pixel, and turns the bits back into
 * two shades, 30 and 220.
 */
#include "gallery.h"

void showConvert(const Scenes& scenes) {
  const Picture& grey = scenes.grey;
  const RoiSize size = grey.size;
  // Eight pixels share a byte, rounded up: 481 pixels take 61 bytes.
  Picture noisy(size), bits({(size.width + 7) / 8, size.height}), result(size);
  uint32_t seed = 2024;
  check(olmiCopy_8u_C1R(grey, grey.step, noisy, noisy.step, size));
  CALL(olmiAddRandGauss_8u_C1IR(noisy, noisy.step, size, 0, 40, &seed));
  CALL(olmiGrayToBin_8u1u_C1R(noisy, noisy.step, bits, bits.step, 0, size, 90));
  CALL(olmiBinToGray_1u8u_C1R(bits, bits.step, 0, result, result.step, size, 30, 220));
  show("bits", result, "grey", "One bit for each pixel. Noise before the cut keeps an idea of the shades.");
}

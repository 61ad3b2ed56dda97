/*
 * Transforms the grey picture into frequencies, keeps a small square around the lowest and
 * transforms that back. Shows the spectrum on a logarithmic scale and the smoothed picture. One
 * plan serves both directions, and the sign pattern put on the pixels at the start is taken off at
 * the end.
 */
#include <vector>

#include "gallery.h"

// The spectrum of a picture of any size, and the picture without its fine details.
void showFourier(const Scenes& scenes) {
  const Picture& picture = scenes.grey;
  const RoiSize size = picture.size;
  int planSize, initSize, bufferSize;
  check(olmiDFTGetSize_C_32fc(size, FftDivInvByN, 0, &planSize, &initSize, &bufferSize));
  std::vector<uint8_t> memory(planSize), init(initSize), buffer(bufferSize);
  auto* plan = reinterpret_cast<DftPlan*>(memory.data());
  // `init` is needed only during this call; the plan and `buffer` go on to both transforms.
  check(olmiDFTInit_C_32fc(size, FftDivInvByN, 0, plan, init.data()));

  // Pairs of real and imaginary parts. Every other pixel is negative, which moves the lowest frequency to the middle.
  const RoiSize pairs{2 * size.width, size.height};
  // A complex value takes two floats, so rows are twice as wide and column x starts at float 2 *
  // x.
  Image<float> signal(pairs), spectrum(pairs), lowest(pairs);
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) {
      *signal.at(2 * x, y) = (x + y) % 2 ? -*picture.at(x, y) : *picture.at(x, y);
      *signal.at(2 * x + 1, y) = 0;
    }
  const auto complex = [](const Image<float>& image) { return reinterpret_cast<Complex32f*>(image.memory.get()); };
  CALL(olmiDFTFwd_CToC_32fc_C1R(complex(signal), signal.step, complex(spectrum), spectrum.step, plan, buffer.data()));

  // Only the middle of the spectrum goes back.
  const int keep = 24, x = 2 * (size.width / 2 - keep), y = size.height / 2 - keep;
  check(olmiSet_32f_C1R(0, lowest, lowest.step, pairs));
  // In a picture of 480 x 320 the lowest frequency lies at (240, 160). The copy takes 48 x 48
  // values around it, 96 floats by 48 rows from float 432 of row 136; all others stay 0.
  check(olmiCopy_32f_C1R(spectrum.at(x, y), spectrum.step, lowest.at(x, y), lowest.step, {4 * keep, 2 * keep}));
  CALL(olmiDFTInv_CToC_32fc_C1IR(complex(lowest), lowest.step, plan, buffer.data()));

  Image<float> power(size), smooth(size);
  for (int v = 0; v < size.height; v++)
    for (int u = 0; u < size.width; u++) {
      // The 1 added to the power keeps the logarithm from falling below 0. Of the way back only
      // the real parts count.
      const float re = *spectrum.at(2 * u, v), im = *spectrum.at(2 * u + 1, v);
      *power.at(u, v) = re * re + im * im + 1;
      *smooth.at(u, v) = (u + v) % 2 ? -*lowest.at(2 * u, v) : *lowest.at(2 * u, v);
    }
  Picture result(size);
  CALL(olmiLn_32f_C1IR(power, power.step, size));
  // A factor of 9 spreads the logarithms over the bytes: a power of a million gives 13.8 and so
  // 124.
  check(olmiScaleC_32f8u_C1R(power, power.step, 9, 0, result, result.step, size, 0));
  show("spectrum", result, "grey", "The logarithm of the power of each frequency, the lowest in the middle.");
  check(olmiConvert_32f8u_C1R(smooth, smooth.step, result, result.step, size, RoundNear));
  show("smooth", result, "grey", "Back from the lowest frequencies alone.");
}

/*
 * Checks resample against a plain sum of sixteen products per value, computed in double from the
 * same axes and source. Two made-up axes supply the first taps and the weights, each step size
 * runs with one to four channels, and the result must match exactly, with another rounding where
 * taps leave the source.
 */
#include "core/resample.h"

#include "tests/support.h"

namespace olmi::test {

// An axis with four taps whose weights tell their places apart.
struct OwnAxis {
  std::vector<int32_t> first;
  std::vector<float> weights;
  OwnAxis(int length, int from, double step) : first(length), weights(4 * length) {
    for (int i = 0; i < length; i++) {
      first[i] = from + int(std::floor(i * step));
      // For one position 3 * k % 5 is 0, 3, 1 and 4, so no two taps share a weight and a swap
      // shows. Sixteenths up to 5/16 are exact in float.
      for (int k = 0; k < 4; k++) weights[k * length + i] = float(1 + (i + 3 * k) % 5) / 16;
    }
  }
  Axis<float> in(int srcLength) { return {srcLength, int64_t(first.size()), 4, first.data(), weights.data()}; }
};

// Mirrored axes, as warps have them, two channels, as video frames have them, and edges that truncate.
TEST(Resample, AnyAxisAnyLayoutEdgesRoundApart) {
  for (double step : {0.3, 1., 2.7, 9.}) {
    const int w = 60, h = 25;
    OwnAxis x(w, int(w * step), -step), y(h, -2, step);
    const int srcWidth = int(w * step) + 2, srcHeight = int(h * step) + 1;
    for (int channels : {1, 2, 3, 4}) {
      const TestImage<uint8_t> src(srcWidth, srcHeight, channels);
      TestImage<uint8_t> dst(w, h, channels);
      std::vector<uint8_t> buffer(RowRing<float>::bytes(4, w * channels));
      resample<uint8_t, RoundAsSet, RoundZero>({src.pixels, src.step}, {dst.pixels, dst.step}, channels, {0, 0, w, h},
                                               x.in(srcWidth), y.in(srcHeight), {}, buffer.data());
      for (int j = 0; j < h; j++)
        for (int i = 0; i < w * channels; i++) {
          const int column = x.first[i / channels], row = y.first[j];
          double sum = 0;
          for (int k = 0; k < 16; k++) {
            const int at = std::clamp(column + k % 4, 0, srcWidth - 1), r = std::clamp(row + k / 4, 0, srcHeight - 1);
            sum += src.at(at * channels + i % channels, r) * double(x.weights[k % 4 * w + i / channels]) *
                   y.weights[k / 4 * h + j];
          }
          // One tap outside is enough: a column that starts at srcWidth - 3 needs the pixel
          // srcWidth, so its sum is cut off instead of rounded to nearest.
          const bool isEdge = column < 0 || column + 4 > srcWidth || row < 0 || row + 4 > srcHeight;
          // All products are exact, and so is the sum.
          ASSERT_EQ(std::min(255., isEdge ? std::trunc(sum) : std::nearbyint(sum)), dst.at(i, j))
              << i << ", " << j << " at " << step << ", " << channels;
        }
      dst.expectGapsUntouched();
    }
  }
}

}  // namespace olmi::test

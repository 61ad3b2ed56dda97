// Whole frames from interlaced ones.
#include <olmi/video.h>

#include "core/copy.h"
#include "core/math.h"
#include "core/slide.h"

using namespace olmi;

// An odd row from those around it, from three above to three below.
static void interpolate(const uint8_t* const (&row)[7], uint8_t* dst, int64_t width, int threshold) {
  constexpr int N = 64;
  // The cap makes a threshold of up to 65535 fit 16 bits. A detail is at most 255 * 8 = 2040
  // either way, so 2041 still counts all pixels as calm.
  const auto calm = int16_t(std::min(threshold, 2041));  // no detail is larger
  for (int64_t x = 0; x < width; x += N) {
    const Lanes lanes = firstLanes(width - x);
    const auto at = [&](int i) { return to<int16_t>(load<N>(row[i] + x, lanes)); };
    const auto above = at(2), below = at(4), detail = at(3) * 8 - (at(1) + at(5)) * 4;
    // The weights 1, 7, 7, 1 sum to 16 and those of detail to 0, so flat areas stay as they are.
    // The largest sum, 6128, fits 16 bits.
    const auto value = (at(0) + at(6) + (above + below) * 7 + detail + 8) >> 4;
    const auto low = __builtin_elementwise_min(above, below), high = __builtin_elementwise_max(above, below);
    const auto between = __builtin_elementwise_min(__builtin_elementwise_max(value, low), high);
    // Calm pixels are held between their two neighbours. With a threshold of 0 none are, and
    // values outside 0 to 255 are left to the saturation.
    put(dst + x, saturate<uint8_t>(__builtin_elementwise_abs(detail) < calm ? between : value), lanes);
  }
}

StatusCode olmiDeinterlaceFilterCAVT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep,
                                            uint16_t threshold, RoiSize roi) {
  const bool isFrame = roi.width > 0 && roi.height >= 8 && roi.height % 2 == 0;
  if (StatusCode error = firstError(pointers(src, dst), isFrame ? Ok : ErrSize)) return error;
  const Image<const uint8_t> from{src, srcStep};
  const Image<uint8_t> to{dst, dstStep};
  for (int y = 0; y < roi.height; y += 2) {
    copyBytes(to.row(y), from.row(y), roi.width);
    const uint8_t* around[7];
    for (int i = 0; i < 7; i++) {  // beyond the frame the nearest row of the same parity
      // Entry 3 is the odd row itself. For y = 0 the rows -2 and -1 become 0 and 1; at the bottom,
      // row `height` becomes height - 2.
      const int row = y + 1 + i - 3, parity = row & 1;
      around[i] = from.row(row < 0 ? parity : row >= roi.height ? roi.height - 2 + parity : row);
    }
    interpolate(around, to.row(y + 1), roi.width, threshold);
  }
  return Ok;
}

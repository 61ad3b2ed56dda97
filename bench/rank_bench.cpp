/*
 * Times maximum and median filters beside a copy. Rank paints a source, asks for the buffer size
 * with the same picture size and mask as the filter call, then times that call alone. MedianColor
 * passes a mask code instead of a size, needs no buffer and reads from inside a larger picture.
 */
#include <olmi/rank.h>

#include <cmath>

#include "bench/support.h"

namespace olmi::bench {

// A photograph, as far as medians see one: soft shapes with a little noise.
template <class T>
void paint(const Picture<T>& picture) {
  uint32_t random = 1;
  for (int y = 0; y < picture.roi.height; y++)
    for (int x = 0; x < picture.roi.width; x++) {
      random = random * 1664525 + 1013904223;
      // The fixed seed repeats the same picture in each run. The noise term lies from 0 to below
      // 16, so value stays between 60 and 196 and fits even a uint8_t.
      const double value = 120 + 60 * std::sin(x * 0.02) * std::cos(y * 0.03) + random * 0x1p-28;
      (+picture)[y * (picture.step / sizeof(T)) + x] = T(value);
    }
}

template <class T>
void Rank(benchmark::State& state, StatusCode (*query)(RoiSize, RoiSize, int, int, int*),
          StatusCode (*filter)(const T*, int, T*, int, RoiSize, RoiSize, uint32_t, T, uint8_t*), int dataType,
          int side) {
  const RoiSize mask{side, side};
  Picture<T> src(fullHd, 1), dst(fullHd, 1);
  paint(src);
  int bytes;
  query(fullHd, mask, dataType, 1, &bytes);
  std::vector<uint8_t> buffer(bytes);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return filter(src, src.step, dst, dst.step, fullHd, mask, BorderReplicate, 0, buffer.data()); });
}
// RANK(Median, 8u, 15) registers Rank/Median_8u_C1_15x15 and pastes the names of the size query
// and the filter from the same parts.
#define RANK(Name, type, side)                                                                       \
  BENCHMARK_CAPTURE(Rank, Name##_##type##_C1_##side##x##side, olmiFilter##Name##BorderGetBufferSize, \
                    olmiFilter##Name##Border_##type##_C1R, DataType##type, side)
RANK(Max, 8u, 3);
RANK(Max, 8u, 7);
RANK(Max, 8u, 31);
RANK(Max, 16u, 3);
RANK(Max, 16u, 31);
RANK(Max, 32f, 3);
RANK(Max, 32f, 31);
RANK(Median, 8u, 3);
RANK(Median, 8u, 5);
RANK(Median, 8u, 7);
RANK(Median, 8u, 15);
RANK(Median, 8u, 31);
RANK(Median, 32f, 5);
RANK(Median, 32f, 7);
RANK(Median, 32f, 15);
RANK(Median, 32f, 31);

void MedianColor(benchmark::State& state, int mask) {
  // A margin of two pixels on each side, 1920 + 2 * 2 = 1924, gives the 5x5 mask its neighbours at
  // the edges. The call therefore starts two rows down and 2 * 3 = 6 bytes in.
  Picture<uint8_t> src({1924, 1084}, 3), dst(fullHd, 3);
  againstCopy(state, 2.0 * dst.step * fullHd.height, [&] {
    return olmiFilterMedianColor_8u_C3R(src + 2 * src.step + 6, src.step, dst, dst.step, fullHd, mask);
  });
}
BENCHMARK_CAPTURE(MedianColor, 8u_C3_3x3, Mask3x3);
BENCHMARK_CAPTURE(MedianColor, 8u_C3_5x5, Mask5x5);

}  // namespace olmi::bench

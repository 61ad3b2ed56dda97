/*
 * Times the box filter with a replicated border for masks from 3 x 3 to 101 x 101, and the sum
 * over a window of rows. Box first asks for the size of the work buffer, which is worked out from
 * size, mask, type and channels.
 */
#include <olmi/filter.h>

#include "bench/support.h"

namespace olmi::bench {

template <class T>
void Box(benchmark::State& state,
         StatusCode (*box)(const T*, int, T*, int, RoiSize, RoiSize, uint32_t, const T*, uint8_t*), int dataType,
         RoiSize mask, int channels = 1) {
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  int bytes;
  olmiFilterBoxBorderGetBufferSize(fullHd, mask, dataType, channels, &bytes);
  std::vector<uint8_t> buffer(bytes);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return box(src, src.step, dst, dst.step, fullHd, mask, BorderReplicate, nullptr, buffer.data()); });
}
BENCHMARK_CAPTURE(Box, 8u_C1_3x3, olmiFilterBoxBorder_8u_C1R, DataType8u, {3, 3});
BENCHMARK_CAPTURE(Box, 8u_C1_9x9, olmiFilterBoxBorder_8u_C1R, DataType8u, {9, 9});
BENCHMARK_CAPTURE(Box, 8u_C1_101x101, olmiFilterBoxBorder_8u_C1R, DataType8u, {101, 101});
BENCHMARK_CAPTURE(Box, 8u_C3_9x9, olmiFilterBoxBorder_8u_C3R, DataType8u, {9, 9}, 3);
BENCHMARK_CAPTURE(Box, 16u_C1_9x9, olmiFilterBoxBorder_16u_C1R, DataType16u, {9, 9});
BENCHMARK_CAPTURE(Box, 32f_C1_3x3, olmiFilterBoxBorder_32f_C1R, DataType32f, {3, 3});
BENCHMARK_CAPTURE(Box, 32f_C1_15x15, olmiFilterBoxBorder_32f_C1R, DataType32f, {15, 15});

void SumWindowColumn(benchmark::State& state) {
  // A window of 15 rows reaches 14 past its first, so 1080 rows of sums need 1080 + 14 rows of
  // source.
  Picture<uint8_t> src({1920, 1080 + 14}, 1);
  Picture<float> dst(fullHd, 1);
  // The steps differ, bytes against floats, so they're added rather than one doubled.
  againstCopy(state, double(src.step + dst.step) * fullHd.height,
              [&] { return olmiSumWindowColumn_8u32f_C1R(src, src.step, dst, dst.step, fullHd, 15, 0); });
}
BENCHMARK(SumWindowColumn);

}  // namespace olmi::bench

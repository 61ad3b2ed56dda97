/*
 * Times filters with arbitrary square masks, counted in multiply-adds instead of bytes. The first
 * template prepares a plan and a work buffer for filters that replicate the border; the function
 * for doubles has neither and reads from a larger source instead. All masks have equal weights
 * that average the pixels.
 */
#include <olmi/filter.h>

#include "bench/support.h"

namespace olmi::bench {

// The signature shared by the border filters, which lets T be deduced from the function passed in.
template <class T>
using Filter = StatusCode (*)(const T*, int, T*, int, RoiSize, uint32_t, const T*, const FilterBorderPlan*, uint8_t*);

// Square masks of reals, or of small integers that are divided.
template <class T>
void General(benchmark::State& state, Filter<T> filter, int dataType, int size, int channels = 1,
             bool integers = false) {
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  const RoiSize mask{size, size};
  int planBytes, bufferBytes;
  // One query gives both sizes, and it has to be told the same mask, types and channels as the
  // initialisation below.
  olmiFilterBorderGetSize(mask, fullHd, dataType, integers ? DataType16s : DataType32f, channels, &planBytes,
                          &bufferBytes);
  std::vector<uint8_t> block(planBytes), buffer(bufferBytes);
  auto* plan = reinterpret_cast<FilterBorderPlan*>(block.data());
  // Both ways give a mean: for 5x5, 25 ones divided by 25, or 25 weights of 0.04. The mask is a
  // temporary that is gone after the call, so the filter runs from the plan alone.
  if (integers)
    olmiFilterBorderInit_16s(std::vector<int16_t>(size * size, 1).data(), mask, size * size, dataType, channels,
                             RoundNear, plan);
  else
    olmiFilterBorderInit_32f(std::vector<float>(size * size, 1.0f / float(size * size)).data(), mask, dataType,
                             channels, RoundNear, plan);
  // Each value of each channel costs one multiply-add for each weight, so 5x5 takes 25.
  againstMultiplyAdds(state, double(fullHd.width) * fullHd.height * channels * size * size, 4, [&] {
    return filter(src, src.step, dst, dst.step, fullHd, BorderReplicate, nullptr, plan, buffer.data());
  });
}
// The data type is a plain argument and must agree with the filter's name; the compiler doesn't
// check it.
BENCHMARK_CAPTURE(General, 8u_3x3, olmiFilterBorder_8u_C1R, DataType8u, 3);
BENCHMARK_CAPTURE(General, 8u_5x5, olmiFilterBorder_8u_C1R, DataType8u, 5);
BENCHMARK_CAPTURE(General, 8u_15x15, olmiFilterBorder_8u_C1R, DataType8u, 15);
BENCHMARK_CAPTURE(General, 8u_C3_5x5, olmiFilterBorder_8u_C3R, DataType8u, 5, 3);
BENCHMARK_CAPTURE(General, 16u_3x3, olmiFilterBorder_16u_C1R, DataType16u, 3);
BENCHMARK_CAPTURE(General, 16u_5x5, olmiFilterBorder_16u_C1R, DataType16u, 5);
BENCHMARK_CAPTURE(General, 16u_15x15, olmiFilterBorder_16u_C1R, DataType16u, 15);
BENCHMARK_CAPTURE(General, 16s_3x3, olmiFilterBorder_16s_C1R, DataType16s, 3);
BENCHMARK_CAPTURE(General, 16s_15x15, olmiFilterBorder_16s_C1R, DataType16s, 15);
BENCHMARK_CAPTURE(General, 32f_3x3, olmiFilterBorder_32f_C1R, DataType32f, 3);
BENCHMARK_CAPTURE(General, 32f_5x5, olmiFilterBorder_32f_C1R, DataType32f, 5);
BENCHMARK_CAPTURE(General, 32f_15x15, olmiFilterBorder_32f_C1R, DataType32f, 15);
BENCHMARK_CAPTURE(General, Integers_8u_3x3, olmiFilterBorder_8u_C1R, DataType8u, 3, 1, true);
BENCHMARK_CAPTURE(General, Integers_8u_5x5, olmiFilterBorder_8u_C1R, DataType8u, 5, 1, true);

void General64f(benchmark::State& state) {
  const int size = int(state.range(0));
  // No border is made here, so the source has spare columns and rows: a 3x3 mask reaches 2 beyond
  // the image, and there are 3.
  Picture<double> src({fullHd.width + size, fullHd.height + size}, 1), dst(fullHd, 1);
  const std::vector<double> kernel(size * size, 1.0 / (size * size));
  againstMultiplyAdds(state, double(fullHd.width) * fullHd.height * size * size, 8, [&] {
    return olmiFilter_64f_C1R(src, src.step, dst, dst.step, fullHd, kernel.data(), {size, size}, {size - 1, size - 1},
                              nullptr);
  });
}
// The arguments are the mask sizes that state.range(0) returns.
BENCHMARK(General64f)->Arg(3)->Arg(5)->Arg(15);

}  // namespace olmi::bench

/*
 * Times the bilateral filter with a replicated border on full HD pictures, by sample type,
 * channels and radius. The sizes are asked for first, then the plan is initialised in memory of
 * that size, and only then can the filter run with plan and buffer.
 */
#include <olmi/filter.h>

#include "bench/support.h"

namespace olmi::bench {

template <class T>
void Bilateral(benchmark::State& state,
               StatusCode (*filter)(const T*, int, T*, int, RoiSize, uint32_t, const T*, const BilateralPlan*,
                                    uint8_t*),
               int dataType, int radius, int channels = 1) {
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  int planSize, bufferSize;
  olmiFilterBilateralBorderGetBufferSize(100, fullHd, radius, dataType, channels, NormL1, &planSize, &bufferSize);
  std::vector<uint8_t> memory(planSize), buffer(bufferSize);
  // The plan lives in the bytes of memory, so that vector must outlast every filter call and not
  // be resized.
  auto* const plan = reinterpret_cast<BilateralPlan*>(memory.data());
  olmiFilterBilateralBorderInit(100, fullHd, radius, dataType, channels, NormL1, 400, 9, plan);
  againstCopy(state, 2.0 * src.step * fullHd.height, [&] {
    return filter(src, src.step, dst, dst.step, fullHd, BorderReplicate, nullptr, plan, buffer.data());
  });
}
BENCHMARK_CAPTURE(Bilateral, 8u_C1_1, olmiFilterBilateralBorder_8u_C1R, DataType8u, 1);
BENCHMARK_CAPTURE(Bilateral, 8u_C1_3, olmiFilterBilateralBorder_8u_C1R, DataType8u, 3);
BENCHMARK_CAPTURE(Bilateral, 8u_C1_5, olmiFilterBilateralBorder_8u_C1R, DataType8u, 5);
// Radius first, then channels, which are 1 where they're left out.
BENCHMARK_CAPTURE(Bilateral, 8u_C3_3, olmiFilterBilateralBorder_8u_C3R, DataType8u, 3, 3);
BENCHMARK_CAPTURE(Bilateral, 32f_C1_3, olmiFilterBilateralBorder_32f_C1R, DataType32f, 3);
BENCHMARK_CAPTURE(Bilateral, 32f_C3_3, olmiFilterBilateralBorder_32f_C3R, DataType32f, 3, 3);

}  // namespace olmi::bench

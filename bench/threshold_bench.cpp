#include <olmi/threshold.h>

#include "bench/support.h"

namespace olmi::bench {

template <class T, class... Argument>
void Threshold(benchmark::State& state, StatusCode (*threshold)(const T*, int, T*, int, RoiSize, Argument...),
               int channels, std::type_identity_t<Argument>... argument) {
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { threshold(src, src.step, dst, dst.step, fullHd, argument...); });
}

constexpr uint8_t levels[] = {30, 60, 90};
BENCHMARK_CAPTURE(Threshold, LT_8u_C1, olmiThreshold_LT_8u_C1R, 1, 50);
BENCHMARK_CAPTURE(Threshold, GTVal_8u_AC4, olmiThreshold_GTVal_8u_AC4R, 4, levels, levels);
BENCHMARK_CAPTURE(Threshold, LTValGTVal_16u_C1, olmiThreshold_LTValGTVal_16u_C1R, 1, 20, 0, 70, 99);
BENCHMARK_CAPTURE(Threshold, LTVal_32f_C1, olmiThreshold_LTVal_32f_C1R, 1, 50, 0);

void ComputeThreshold(benchmark::State& state) {
  Picture<uint8_t> src(fullHd, 1);
  uint8_t level;
  againstRead(state, src, [&] { olmiComputeThreshold_Otsu_8u_C1R(src, src.step, fullHd, &level); });
}
BENCHMARK(ComputeThreshold);

}  // namespace olmi::bench

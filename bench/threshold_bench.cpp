/*
 * Times thresholds on full HD pictures: fixed levels given by the caller, a level computed from
 * the picture, and levels that adapt to a window around each pixel. Computing a level writes no
 * picture, so it is compared with a read, the others with a copy. The adaptive functions need work
 * memory, whose size is asked for first.
 */
#include <olmi/threshold.h>

#include "bench/support.h"

namespace olmi::bench {

// The argument types come from the function pointer alone, so that plain literals and the array
// `levels` convert to what each function takes.
template <class T, class... Argument>
void Threshold(benchmark::State& state, StatusCode (*threshold)(const T*, int, T*, int, RoiSize, Argument...),
               int channels, std::type_identity_t<Argument>... argument) {
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return threshold(src, src.step, dst, dst.step, fullHd, argument...); });
}

// Three entries for the AC4 function: one for each colour, none for alpha.
constexpr uint8_t levels[] = {30, 60, 90};
BENCHMARK_CAPTURE(Threshold, LT_8u_C1, olmiThreshold_LT_8u_C1R, 1, 50);
BENCHMARK_CAPTURE(Threshold, GTVal_8u_AC4, olmiThreshold_GTVal_8u_AC4R, 4, levels, levels);
BENCHMARK_CAPTURE(Threshold, LTValGTVal_16u_C1, olmiThreshold_LTValGTVal_16u_C1R, 1, 20, 0, 70, 99);
BENCHMARK_CAPTURE(Threshold, LTVal_32f_C1, olmiThreshold_LTVal_32f_C1R, 1, 50, 0);

void ComputeThreshold(benchmark::State& state) {
  Picture<uint8_t> src(fullHd, 1);
  uint8_t level;
  againstRead(state, src, [&] { return olmiComputeThreshold_Otsu_8u_C1R(src, src.step, fullHd, &level); });
}
BENCHMARK(ComputeThreshold);

void ThresholdAdaptiveBox(benchmark::State& state) {
  // The side of the square window, from the Arg calls below.
  const int n = int(state.range(0));
  Picture<uint8_t> src(fullHd, 1), dst(fullHd, 1);
  int bytes;
  // The size depends on the window, so it is asked for in each run, and the buffer is allocated
  // before the clock starts.
  olmiThresholdAdaptiveBoxGetBufferSize(fullHd, {n, n}, DataType8u, 1, &bytes);
  std::vector<uint8_t> buffer(bytes);
  againstCopy(state, 2.0 * src.step * fullHd.height, [&] {
    return olmiThresholdAdaptiveBox_8u_C1R(src, src.step, dst, dst.step, fullHd, {n, n}, 3, 255, 0, BorderReplicate, 0,
                                           buffer.data());
  });
}
BENCHMARK(ThresholdAdaptiveBox)->Arg(3)->Arg(15)->Arg(63);

void ThresholdAdaptiveGauss(benchmark::State& state) {
  const int n = int(state.range(0));
  Picture<uint8_t> src(fullHd, 1), dst(fullHd, 1);
  int planSize, bytes;
  olmiThresholdAdaptiveGaussGetBufferSize(fullHd, {n, n}, DataType8u, 1, &planSize, &bytes);
  std::vector<uint8_t> buffer(bytes), memory(planSize);
  // The plan lives in the bytes of `memory`, which must therefore last until the final timed call.
  // A vector's storage from the default allocator is aligned for ordinary types.
  auto* plan = reinterpret_cast<ThresholdGaussPlan*>(memory.data());
  // Takes the same size, window and type that the memory was measured for. It runs once, so its
  // cost stays out of the result.
  olmiThresholdAdaptiveGaussInit(fullHd, {n, n}, DataType8u, 1, 0, plan);
  againstCopy(state, 2.0 * src.step * fullHd.height, [&] {
    return olmiThresholdAdaptiveGauss_8u_C1R(src, src.step, dst, dst.step, fullHd, 3, 255, 0, BorderReplicate, 0, plan,
                                             buffer.data());
  });
}
BENCHMARK(ThresholdAdaptiveGauss)->Arg(3)->Arg(7)->Arg(31);

}  // namespace olmi::bench

/*
 * Times compositing of two pictures by their alpha channels, by constant alphas or with a colour
 * key, and the premultiplication of one picture. Each benchmark makes its own full HD pictures and
 * hands againstCopy the call along with the bytes of its sources and destination.
 */
#include <olmi/compositing.h>

#include "bench/support.h"

namespace olmi::bench {

// T follows from the type of comp, so the pictures always have the samples that the function
// expects.
template <class T>
void AlphaComp(benchmark::State& state, StatusCode (*comp)(const T*, int, const T*, int, T*, int, RoiSize, int),
               int type) {
  Picture<T> a(fullHd, 4), b(fullHd, 4), dst(fullHd, 4);
  // Two sources and one destination of equal step, hence three times the bytes of one.
  againstCopy(state, 3.0 * a.step * fullHd.height,
              [&] { return comp(a, a.step, b, b.step, dst, dst.step, fullHd, type); });
}
BENCHMARK_CAPTURE(AlphaComp, 8u_Over, olmiAlphaComp_8u_AC4R, AlphaOver);
BENCHMARK_CAPTURE(AlphaComp, 8u_Xor, olmiAlphaComp_8u_AC4R, AlphaXor);
// The flag is added to the operator, so both travel in the one int.
BENCHMARK_CAPTURE(AlphaComp, 8u_Over_Premul, olmiAlphaComp_8u_AC4R, AlphaOver + AlphaPremulFlag);
BENCHMARK_CAPTURE(AlphaComp, 16u_Over, olmiAlphaComp_16u_AC4R, AlphaOver);
BENCHMARK_CAPTURE(AlphaComp, 16u_Over_Premul, olmiAlphaComp_16u_AC4R, AlphaOver + AlphaPremulFlag);
BENCHMARK_CAPTURE(AlphaComp, 16s_Over, olmiAlphaComp_16s_AC4R, AlphaOver);
BENCHMARK_CAPTURE(AlphaComp, 32s_Over, olmiAlphaComp_32s_AC4R, AlphaOver);
BENCHMARK_CAPTURE(AlphaComp, 32f_Over, olmiAlphaComp_32f_AC4R, AlphaOver);

void AlphaCompC(benchmark::State& state, int type) {
  Picture<uint8_t> a(fullHd, 3), b(fullHd, 3), dst(fullHd, 3);
  // Pictures of three channels carry no alpha, so 90 goes with the whole of a and 200 with the
  // whole of b.
  againstCopy(state, 3.0 * a.step * fullHd.height,
              [&] { return olmiAlphaCompC_8u_C3R(a, a.step, 90, b, b.step, 200, dst, dst.step, fullHd, type); });
}
BENCHMARK_CAPTURE(AlphaCompC, Over, AlphaOver);
BENCHMARK_CAPTURE(AlphaCompC, In, AlphaIn);

void AlphaPremul(benchmark::State& state) {
  Picture<uint8_t> src(fullHd, 4), dst(fullHd, 4);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return olmiAlphaPremul_8u_AC4R(src, src.step, dst, dst.step, fullHd); });
}
BENCHMARK(AlphaPremul);

void CompColorKey(benchmark::State& state) {
  Picture<uint8_t> a(fullHd, 3), b(fullHd, 3), dst(fullHd, 3);
  const uint8_t key[] = {1, 8, 15};
  againstCopy(state, 3.0 * a.step * fullHd.height,
              [&] { return olmiCompColorKey_8u_C3R(a, a.step, b, b.step, dst, dst.step, fullHd, key); });
}
BENCHMARK(CompColorKey);

}  // namespace olmi::bench

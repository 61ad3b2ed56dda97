#include <olmi/elementary.h>

#include "bench/support.h"

namespace olmi::bench {

static void exp32f(benchmark::State& state) {
  Picture<float> src(fullHd, 1), dst(fullHd, 1);
  for (int i = 0; i < 1920 * 1080; i++) src[i] = float(i % 1000) / 10 - 50;
  againstCopy(state, 8.0 * 1920 * 1080, [&] { olmiExp_32f_C1R(src, src.step, dst, dst.step, fullHd); });
}
BENCHMARK(exp32f)->Name("Exp/32f_C1");
static void ln32f(benchmark::State& state) {
  Picture<float> src(fullHd, 1), dst(fullHd, 1);
  againstCopy(state, 8.0 * 1920 * 1080, [&] { olmiLn_32f_C1R(src, src.step, dst, dst.step, fullHd); });
}
BENCHMARK(ln32f)->Name("Ln/32f_C1");
template<class T, auto f>
static void sfs(benchmark::State& state) {
  Picture<T> src(fullHd, 1), dst(fullHd, 1);
  againstCopy(state, 2.0 *sizeof(T)* 1920 * 1080, [&] { f(src, src.step, dst, dst.step, fullHd,-2); });
}
BENCHMARK((sfs<uint8_t,olmiExp_8u_C1RSfs>))->Name("Exp/8u_C1");
BENCHMARK((sfs<uint16_t,olmiExp_16u_C1RSfs>))->Name("Exp/16u_C1");
BENCHMARK((sfs<int16_t,olmiExp_16s_C1RSfs>))->Name("Exp/16s_C1");
BENCHMARK((sfs<uint8_t,olmiLn_8u_C1RSfs>))->Name("Ln/8u_C1");
BENCHMARK((sfs<uint16_t,olmiLn_16u_C1RSfs>))->Name("Ln/16u_C1");
BENCHMARK((sfs<int16_t,olmiLn_16s_C1RSfs>))->Name("Ln/16s_C1");

}  // namespace olmi::bench

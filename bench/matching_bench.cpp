#include <olmi/matching.h>

#include "bench/support.h"

namespace olmi::bench {

// Differences a nanosecond, beside multiply-adds that don't wait for each other.
template <class T, class F>
void Differences(benchmark::State& state, F call) {
  const int n = int(state.range(0));
  const RoiSize places{1920 - n + 1, 256}, size{1920, 256 + n - 1};
  Picture<T> image(size, 1), pattern({n, n}, 1);
  Picture<int32_t> dst(places, 1);
  againstMultiplyAdds(state, double(n) * n * places.width * places.height, 4, [&] { call(image, pattern, dst); });
}
void SAD_8u(benchmark::State& state) {
  Differences<uint8_t>(state, [](auto& image, auto& pattern, auto& dst) {
    olmiSAD_8u32s_C1RSfs(image, image.step, image.roi, pattern, pattern.step, pattern.roi, dst, dst.step, ShapeValid,
                         0);
  });
}
void SAD_16u(benchmark::State& state) {
  Differences<uint16_t>(state, [](auto& image, auto& pattern, auto& dst) {
    olmiSAD_16u32s_C1RSfs(image, image.step, image.roi, pattern, pattern.step, pattern.roi, dst, dst.step, ShapeValid,
                          0);
  });
}
void SAD_32f(benchmark::State& state) {
  Differences<float>(state, [](auto& image, auto& pattern, auto& dst) {
    olmiSAD_32f_C1R(image, image.step, image.roi, pattern, pattern.step, pattern.roi, reinterpret_cast<float*>(+dst),
                    dst.step, ShapeValid);
  });
}
BENCHMARK(SAD_8u)->Arg(8)->Arg(16)->Arg(32);
BENCHMARK(SAD_16u)->Arg(16);
BENCHMARK(SAD_32f)->Arg(16);

}  // namespace olmi::bench

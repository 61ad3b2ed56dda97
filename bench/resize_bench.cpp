#include <olmi/resize.h>

#include "bench/support.h"

namespace olmi::bench {

constexpr RoiSize smaller{1440, 810};

// Nanoseconds a destination pixel, from 1920 x 1080. `plan` fills the block that it is given.
template <class Plan, class Work>
void measure(benchmark::State& state, int interpolation, int channels, RoiSize dstSize, Plan plan, Work work) {
  int planSize = 0, initSize = 0, bufferSize = 0;
  olmiResizeGetSize_32f(fullHd, dstSize, interpolation, 0, &planSize, &initSize);
  std::vector<uint8_t> block(planSize), init(initSize);
  auto* const p = reinterpret_cast<ResizePlan*>(block.data());
  plan(dstSize, p, init.data());
  olmiResizeGetBufferSize_32f(p, dstSize, channels, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  double best = 1e9;
  for (auto _ : state) best = std::min(best, seconds([&] { work(p, buffer.data()); }));
  state.counters["ns/pixel"] = best * 1e9 / dstSize.width / dstSize.height;
}

template <class T>
void Nearest(benchmark::State& state,
             StatusCode (*resize)(const T*, int, T*, int, PixelPoint, RoiSize, const ResizePlan*, uint8_t*),
             int channels, RoiSize dstSize) {
  Picture<T> src(fullHd, channels), dst(dstSize, channels);
  measure(
      state, InterNearest, channels, dstSize,
      [](RoiSize size, ResizePlan* plan, uint8_t*) { olmiResizeNearestInit_8u(fullHd, size, plan); },
      [&](const ResizePlan* plan, uint8_t* buffer) {
        resize(src, src.step, dst, dst.step, {0, 0}, dstSize, plan, buffer);
      });
}

template <class T>
void Interpolate(benchmark::State& state,
                 StatusCode (*resize)(const T*, int, T*, int, PixelPoint, RoiSize, uint32_t, const T*,
                                      const ResizePlan*, uint8_t*),
                 int interpolation, int channels, RoiSize dstSize) {
  Picture<T> src(fullHd, channels), dst(dstSize, channels);
  measure(
      state, interpolation, channels, dstSize,
      [=](RoiSize size, ResizePlan* plan, uint8_t* buffer) {
        if (interpolation == InterCubic) olmiResizeCubicInit_8u(fullHd, size, 0, 0.5f, plan, buffer);
        if (interpolation == InterLanczos) olmiResizeLanczosInit_8u(fullHd, size, 3, plan, buffer);
        if (interpolation == InterLinear)
          (sizeof(T) == 1 ? olmiResizeLinearInit_8u : olmiResizeLinearInit_32f)(fullHd, size, plan);
      },
      [&](const ResizePlan* plan, uint8_t* buffer) {
        resize(src, src.step, dst, dst.step, {0, 0}, dstSize, BorderReplicate, nullptr, plan, buffer);
      });
}

#define RESIZE(run, name, ...)                                 \
  BENCHMARK_CAPTURE(run, name##_larger, __VA_ARGS__, ultraHd); \
  BENCHMARK_CAPTURE(run, name##_smaller, __VA_ARGS__, smaller);

RESIZE(Nearest, Nearest_8u_C1, olmiResizeNearest_8u_C1R, 1)
RESIZE(Nearest, Nearest_8u_C3, olmiResizeNearest_8u_C3R, 3)
RESIZE(Nearest, Nearest_32f_C1, olmiResizeNearest_32f_C1R, 1)
RESIZE(Interpolate, Linear_8u_C1, olmiResizeLinear_8u_C1R, InterLinear, 1)
RESIZE(Interpolate, Linear_8u_C3, olmiResizeLinear_8u_C3R, InterLinear, 3)
RESIZE(Interpolate, Linear_32f_C1, olmiResizeLinear_32f_C1R, InterLinear, 1)
RESIZE(Interpolate, Cubic_8u_C1, olmiResizeCubic_8u_C1R, InterCubic, 1)
RESIZE(Interpolate, Cubic_8u_C3, olmiResizeCubic_8u_C3R, InterCubic, 3)
RESIZE(Interpolate, Cubic_16u_C1, olmiResizeCubic_16u_C1R, InterCubic, 1)
RESIZE(Interpolate, Lanczos_8u_C1, olmiResizeLanczos_8u_C1R, InterLanczos, 1)
RESIZE(Interpolate, Lanczos_8u_C3, olmiResizeLanczos_8u_C3R, InterLanczos, 3)

}  // namespace olmi::bench

/*
 * Times resizing of a full-HD source to larger and smaller sizes, beside a copy. resize holds the
 * common course: size and fill a plan, size the work buffer from it, time the call and derive the
 * rates. Nearest, Super and resizeWithBorder supply the init and work callbacks, and Interpolate
 * and Antialias give resizeWithBorder different inits. Filter goes its own way with another kind
 * of plan.
 */
#include <olmi/resize.h>

#include "bench/support.h"

namespace olmi::bench {

// Three quarters of 1920 x 1080 each way.
constexpr RoiSize smaller{1440, 810};

// init(plan, buffer) fills a plan, work(plan, buffer) resizes.
template <class T, class Init, class Work>
void resize(benchmark::State& state, int interpolation, const Picture<T>& src, const Picture<T>& dst, int channels,
            Init init, Work work) {
  int planSize = 0, initSize = 0, bufferSize = 0;
  olmiResizeGetSize_32f(src.roi, dst.roi, interpolation, 1, &planSize, &initSize);  // enough for all plans
  std::vector<uint8_t> block(planSize), initBuffer(initSize);
  ResizePlan* const plan = reinterpret_cast<ResizePlan*>(block.data());
  init(plan, initBuffer.data());
  // The buffer size is read from the plan, so init must have filled it by now.
  olmiResizeGetBufferSize_32f(plan, dst.roi, channels, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  const double bytes = double(src.step) * src.roi.height + double(dst.step) * dst.roi.height;
  againstCopy(state, bytes, [&] { return work(plan, buffer.data()); });
  // GB/s is bytes a nanosecond and exists only after againstCopy. Without padding, 8u_C1 to 1440 x
  // 810 handles 2073600 + 1166400 = 3240000 bytes; at 10 GB/s that is 324000 ns, or about 0.28 ns
  // for each result pixel and 6.4 source samples a nanosecond.
  state.counters["ns/pixel"] = bytes / state.counters["GB/s"] / dst.roi.width / dst.roi.height;
  state.counters["source samples/ns"] =
      double(src.roi.width) * src.roi.height * channels * state.counters["GB/s"] / bytes;
}

// These calls take no border arguments, so they can't go through resizeWithBorder and hand their
// own callbacks to resize.
template <class T>
void Nearest(benchmark::State& state,
             StatusCode (*work)(const T*, int, T*, int, PixelPoint, RoiSize, const ResizePlan*, uint8_t*), int channels,
             RoiSize dstSize) {
  const Picture<T> src(fullHd, channels), dst(dstSize, channels);
  resize(
      state, InterNearest, src, dst, channels,
      [&](ResizePlan* plan, uint8_t*) { return olmiResizeNearestInit_8u(fullHd, dstSize, plan); },
      [&](const ResizePlan* plan, uint8_t* buffer) {
        return work(src, src.step, dst, dst.step, {0, 0}, dstSize, plan, buffer);
      });
}

// The signature shared by the linear, cubic, Lanczos and antialiasing calls, with a border type
// and a pointer to border values ahead of the plan.
template <class T>
using Work = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, uint32_t, const T*, const ResizePlan*,
                            uint8_t*);
template <class T, class Init>
void resizeWithBorder(benchmark::State& state, Work<T> work, int interpolation, int channels, RoiSize dstSize,
                      Init init) {
  const Picture<T> src(fullHd, channels), dst(dstSize, channels);
  resize(state, interpolation, src, dst, channels, init, [&](const ResizePlan* plan, uint8_t* buffer) {
    // BorderReplicate extends the picture with its own edge samples, so no border value is passed.
    return work(src, src.step, dst, dst.step, {0, 0}, dstSize, BorderReplicate, nullptr, plan, buffer);
  });
}

template <class T>
void Interpolate(benchmark::State& state, Work<T> work, int interpolation, int channels, RoiSize dstSize) {
  resizeWithBorder(state, work, interpolation, channels, dstSize, [&](ResizePlan* plan, uint8_t* buffer) {
    // sizeof(T) alone picks the linear init: one byte takes the 8u plan, a wider sample the 32f
    // one. An interpolation without a branch here would leave the plan unfilled when resize asks
    // it for the buffer size.
    if (interpolation == InterLinear)
      (sizeof(T) == 1 ? olmiResizeLinearInit_8u : olmiResizeLinearInit_32f)(fullHd, dstSize, plan);
    if (interpolation == InterCubic) olmiResizeCubicInit_8u(fullHd, dstSize, 0, 0.5f, plan, buffer);
    if (interpolation == InterLanczos) olmiResizeLanczosInit_8u(fullHd, dstSize, 3, plan, buffer);
  });
}

template <class T>
void Antialias(benchmark::State& state, Work<T> work, int interpolation, int channels, RoiSize dstSize) {
  resizeWithBorder(state, work, interpolation, channels, dstSize, [&](ResizePlan* plan, uint8_t* buffer) {
    // Unlike in Interpolate, the choice doesn't depend on T, and the linear init takes the buffer
    // as well.
    if (interpolation == InterLinear) olmiResizeAntialiasingLinearInit(fullHd, dstSize, plan, buffer);
    if (interpolation == InterCubic) olmiResizeAntialiasingCubicInit(fullHd, dstSize, 0, 0.5f, plan, buffer);
    if (interpolation == InterLanczos) olmiResizeAntialiasingLanczosInit(fullHd, dstSize, 3, plan, buffer);
  });
}

// The result size is appended as the last argument, so run must take dstSize last. Each use
// registers two benchmarks, such as Interpolate/Cubic_8u_C1_4K and Interpolate/Cubic_8u_C1_1440.
#define RESIZE(run, name, ...)                             \
  BENCHMARK_CAPTURE(run, name##_4K, __VA_ARGS__, ultraHd); \
  BENCHMARK_CAPTURE(run, name##_1440, __VA_ARGS__, smaller);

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

template <class T>
void Super(benchmark::State& state,
           StatusCode (*work)(const T*, int, T*, int, PixelPoint, RoiSize, const ResizePlan*, uint8_t*), int channels,
           RoiSize dstSize) {
  const Picture<T> src(fullHd, channels), dst(dstSize, channels);
  resize(
      state, InterSuper, src, dst, channels,
      [&](ResizePlan* plan, uint8_t*) { return olmiResizeSuperInit_8u(fullHd, dstSize, plan); },
      [&](const ResizePlan* plan, uint8_t* buffer) {
        return work(src, src.step, dst, dst.step, {0, 0}, dstSize, plan, buffer);
      });
  // Relies on resize having set ns/pixel. For 960 x 540 at 0.5 ns a pixel, a whole call takes
  // 518400 * 0.5 / 1e6 = 0.2592 ms.
  state.counters["ms"] = state.counters["ns/pixel"] * dstSize.width * dstSize.height / 1e6;
}
// Shrinks to a half, three quarters and a third each way. The comma in RoiSize{960, 540} splits it
// into two macro arguments, which works because BENCHMARK_CAPTURE passes its trailing arguments on
// together.
#define SUPER(name, ...)                                                \
  BENCHMARK_CAPTURE(Super, name##_960, __VA_ARGS__, RoiSize{960, 540}); \
  BENCHMARK_CAPTURE(Super, name##_1440, __VA_ARGS__, smaller);          \
  BENCHMARK_CAPTURE(Super, name##_640, __VA_ARGS__, RoiSize{640, 360});
SUPER(8u_C1, olmiResizeSuper_8u_C1R, 1)
SUPER(8u_C3, olmiResizeSuper_8u_C3R, 3)
SUPER(16u_C1, olmiResizeSuper_16u_C1R, 1)
SUPER(32f_C1, olmiResizeSuper_32f_C1R, 1)

#define SHRINK(name, ...)                                                       \
  BENCHMARK_CAPTURE(Antialias, name##_third, __VA_ARGS__, (RoiSize{640, 360})); \
  BENCHMARK_CAPTURE(Antialias, name##_two_thirds, __VA_ARGS__, (RoiSize{1280, 720}));

SHRINK(Linear_8u_C1, olmiResizeAntialiasing_8u_C1R, InterLinear, 1)
SHRINK(Linear_8u_C3, olmiResizeAntialiasing_8u_C3R, InterLinear, 3)
SHRINK(Cubic_8u_C1, olmiResizeAntialiasing_8u_C1R, InterCubic, 1)
SHRINK(Cubic_8u_C3, olmiResizeAntialiasing_8u_C3R, InterCubic, 3)
SHRINK(Lanczos_16u_C1, olmiResizeAntialiasing_16u_C1R, InterLanczos, 1)
SHRINK(Lanczos_32f_C1, olmiResizeAntialiasing_32f_C1R, InterLanczos, 1)
SHRINK(Cubic_32f_C3, olmiResizeAntialiasing_32f_C3R, InterCubic, 3)

void Filter(benchmark::State& state, RoiSize dstSize) {
  const Picture<uint8_t> src(fullHd, 1), dst(dstSize, 1);
  int size = 0;
  // The answer holds for these sizes and this filter, so olmiResizeFilterInit_8u_C1R must get the
  // same ones or the block may not fit.
  olmiResizeFilterGetSize_8u_C1R(fullHd, dstSize, FilterHann, &size);
  std::vector<uint8_t> block(size);
  ResizeFilterPlan* const plan = reinterpret_cast<ResizeFilterPlan*>(block.data());
  olmiResizeFilterInit_8u_C1R(plan, fullHd, dstSize, FilterHann);
  // For 1280 x 720 without padding this is 2073600 + 921600 = 2995200 bytes. The samples are kept
  // apart because the last counter reports source samples alone.
  const double samples = double(fullHd.width) * fullHd.height, bytes = samples + double(dst.step) * dstSize.height;
  againstCopy(state, bytes,
              [&] { return olmiResizeFilter_8u_C1R(src, src.step, fullHd, dst, dst.step, dstSize, plan); });
  state.counters["source samples/ns"] = samples * state.counters["GB/s"] / bytes;
}
BENCHMARK_CAPTURE(Filter, two_thirds, (RoiSize{1280, 720}));
BENCHMARK_CAPTURE(Filter, half, (RoiSize{960, 540}));

}  // namespace olmi::bench

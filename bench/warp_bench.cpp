/*
 * Times affine and perspective warps of full HD pictures. Each benchmark builds a transform, asks
 * for the sizes of the plan and of the memory to initialise it, and fills the plan with the
 * initialiser for its interpolation. It then hands the plan to `draw`, which times the warp alone
 * beside a copy. The macros at the end make the registrations.
 */
#include <olmi/warp.h>

#include <cmath>

#include "bench/support.h"

namespace olmi::bench {

// Affine and perspective warps share this signature, since the plan holds the transform. That lets
// `draw` serve both.
template <class T>
using Warp = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, const WarpPlan*, uint8_t*);

template <class T>
void draw(benchmark::State& state, Warp<T> warp, const WarpPlan* plan, int channels) {
  const RoiSize roi = fullHd;
  int bufferSize;
  // Reads the plan, so the plan must be initialised before `draw` is called.
  olmiWarpGetBufferSize(plan, roi, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  Picture<T> src(roi, channels), dst(roi, channels);
  againstCopy(state, 2.0 * roi.width * roi.height * channels * sizeof(T), [&] {
    return warp(src, src.step, dst, dst.step, {0, 0}, roi, plan, buffer.data());
  });
  // Bytes per pixel over bytes per nanosecond: three 8-bit channels count 6 bytes, so 12 GB/s are
  // 0.5 ns.
  state.counters["ns/pixel"] = 2.0 * channels * sizeof(T) / state.counters["GB/s"];
}

// Turned by 30 degrees and enlarged, so that all source points lie inside; or straight, enlarged alone.
template <class T>
void WarpAffine(benchmark::State& state, Warp<T> warp, int type, int interpolation, int channels, double degrees) {
  // The transform leads from the result back to the source, so a scale below 1 enlarges, here by 1
  // / 0.55, about 1.8. At 30 degrees the corners lie up to 606 columns and 521 rows from the
  // centre, within the 960 and 540 available.
  const double scale = 0.55, c = scale * std::cos(degrees * M_PI / 180), s = scale * std::sin(degrees * M_PI / 180);
  const RoiSize roi = fullHd;
  // The last column keeps the centre in place: for (960, 540) the terms with c and s cancel, and
  // (960, 540) comes out.
  const double x = roi.width / 2, y = roi.height / 2,
               transform[2][3] = {{c, s, x - c * x - s * y}, {-s, c, y + s * x - c * y}};
  int planSize, initSize;
  olmiWarpAffineGetSize(roi, roi, type, transform, interpolation, WarpBackward, BorderTransparent, &planSize,
                        &initSize);
  // The plan lies in `block`, which has to live until `draw` returns. Only the cubic initialiser
  // uses `init`.
  std::vector<uint8_t> block(planSize), init(initSize);
  auto* plan = reinterpret_cast<WarpPlan*>(block.data());
  // The initialiser must suit the interpolation that the sizes were asked for and that `warp`
  // draws with.
  if (interpolation == InterNearest)
    olmiWarpAffineNearestInit(roi, roi, type, transform, WarpBackward, channels, BorderTransparent, nullptr, 0, plan);
  else if (interpolation == InterLinear)
    olmiWarpAffineLinearInit(roi, roi, type, transform, WarpBackward, channels, BorderTransparent, nullptr, 0, plan);
  else
    olmiWarpAffineCubicInit(roi, roi, type, transform, WarpBackward, channels, 0, 0.5, BorderTransparent, nullptr, 0,
                            plan, init.data());
  draw(state, warp, plan, channels);
}

// The same turn, seen at a slant.
template <class T>
void WarpPerspective(benchmark::State& state, Warp<T> warp, int type, int interpolation, int channels) {
  const RoiSize roi = fullHd;
  // The whole result is drawn from this quadrangle. Its corners lie inside the picture and it is
  // convex, so no source point falls outside. Opposite sides aren't quite parallel, which an
  // affine transform couldn't give.
  const double inner[4][2] = {{350, 540}, {1270, 20}, {1540, 520}, {660, 1050}};
  // `all` stands for the source rectangle in the calls below, so that it sets no limit.
  const PixelRect whole{0, 0, roi.width, roi.height}, all = olmiWarpGetRectInfinite();
  double transform[3][3];
  olmiGetPerspectiveTransform(whole, inner, transform);
  int planSize, initSize;
  olmiWarpPerspectiveGetSize(roi, all, roi, type, transform, interpolation, WarpBackward, BorderTransparent, &planSize,
                             &initSize);
  std::vector<uint8_t> block(planSize), init(initSize);
  auto* plan = reinterpret_cast<WarpPlan*>(block.data());
  if (interpolation == InterNearest)
    olmiWarpPerspectiveNearestInit(roi, all, roi, type, transform, WarpBackward, channels, BorderTransparent, nullptr,
                                   0, plan);
  else if (interpolation == InterLinear)
    olmiWarpPerspectiveLinearInit(roi, all, roi, type, transform, WarpBackward, channels, BorderTransparent, nullptr, 0,
                                  plan);
  else
    olmiWarpPerspectiveCubicInit(roi, all, roi, type, transform, WarpBackward, channels, 0, 0.5, BorderTransparent,
                                 nullptr, 0, plan, init.data());
  draw(state, warp, plan, channels);
}

// Builds the name, the function, the data type and the interpolation from the same words, so they
// can't disagree: Linear, 8u, 3 and 30 give Linear_8u_C3_30, olmiWarpAffineLinear_8u_C3R,
// DataType8u and InterLinear.
#define WARP(kind, type, channels, degrees)                              \
  BENCHMARK_CAPTURE(WarpAffine, kind##_##type##_C##channels##_##degrees, \
                    olmiWarpAffine##kind##_##type##_C##channels##R, DataType##type, Inter##kind, channels, degrees)
WARP(Nearest, 8u, 1, 30);
WARP(Nearest, 32f, 4, 30);
WARP(Linear, 8u, 1, 30);
WARP(Linear, 8u, 3, 30);
WARP(Linear, 8u, 4, 30);
WARP(Linear, 32f, 1, 30);
WARP(Cubic, 8u, 1, 30);
WARP(Cubic, 8u, 4, 30);
// At 0 degrees s is 0, so each row of the result comes from one height in the source, and only the
// column changes along it.
WARP(Linear, 16u, 1, 0);
WARP(Linear, 32f, 1, 0);
WARP(Cubic, 8u, 1, 0);
WARP(Cubic, 8u, 3, 0);

// Like WARP, but without an angle, because the quadrangle is fixed.
#define PERSPECTIVE(kind, type, channels)                                                                              \
  BENCHMARK_CAPTURE(WarpPerspective, kind##_##type##_C##channels, olmiWarpPerspective##kind##_##type##_C##channels##R, \
                    DataType##type, Inter##kind, channels)
PERSPECTIVE(Nearest, 8u, 1);
PERSPECTIVE(Nearest, 32f, 4);
PERSPECTIVE(Linear, 8u, 1);
PERSPECTIVE(Linear, 8u, 3);
PERSPECTIVE(Linear, 32f, 1);
PERSPECTIVE(Cubic, 8u, 1);

}  // namespace olmi::bench

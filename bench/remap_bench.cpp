/*
 * Times two ways of fetching pixels from computed positions, beside a copy. Remap first fills two
 * coordinate maps, then times the call that looks up each result pixel through them;
 * WarpBilinearQuad passes just the corners of two quadrangles. Both turn the measured rate into
 * nanoseconds a pixel afterwards.
 */
#include <olmi/remap.h>

#include <cmath>

#include "bench/support.h"

namespace olmi::bench {

// A turn of 5 degrees.
template <class T>
void Remap(benchmark::State& state,
           StatusCode (*remap)(const T*, RoiSize, int, PixelRect*, const float*, int, const float*, int, T*, int,
                               RoiSize, int),
           int channels, int interpolation) {
  const Picture<T> src(fullHd, channels), dst(fullHd, channels);
  const Picture<float> x(fullHd, 1), y(fullHd, 1);
  const float c = std::cos(0.0873f), s = std::sin(0.0873f);
  for (int j = 0; j < fullHd.height; j++)
    for (int i = 0; i < fullHd.width; i++) {
      // The turn is about the middle, so pixel (960, 540) reads itself, while (0, 0) reads from
      // about (50.7, -81.6), outside the source. Steps are in bytes, hence the / 4 for float
      // elements.
      const float u = float(i) - 960, v = float(j) - 540;
      x[j * x.step / 4 + i] = 960 + c * u - s * v, y[j * y.step / 4 + i] = 540 + s * u + c * v;
    }
  // Source and result share a layout, and so do the two maps: without padding, 8u_C1 counts 2 * 1
  // + 2 * 4 = 10 bytes a pixel.
  const double bytes = (2.0 * src.step + 2.0 * x.step) * fullHd.height;
  againstCopy(state, bytes, [&] {
    // Built afresh for each call, because remap takes it through a pointer that allows writing.
    PixelRect region{0, 0, fullHd.width, fullHd.height};
    return remap(src, fullHd, src.step, &region, x, x.step, y, y.step, dst, dst.step, fullHd, interpolation);
  });
  state.counters["ns/pixel"] = bytes / state.counters["GB/s"] / fullHd.width / fullHd.height;
}
BENCHMARK_CAPTURE(Remap, 8u_C1_nearest, olmiRemap_8u_C1R, 1, InterNearest);
BENCHMARK_CAPTURE(Remap, 8u_C1_linear, olmiRemap_8u_C1R, 1, InterLinear);
BENCHMARK_CAPTURE(Remap, 8u_C4_linear, olmiRemap_8u_C4R, 4, InterLinear);
BENCHMARK_CAPTURE(Remap, 32f_C1_linear, olmiRemap_32f_C1R, 1, InterLinear);
BENCHMARK_CAPTURE(Remap, 8u_C1_Lagrange, olmiRemap_8u_C1R, 1, InterCubicLagrange);
BENCHMARK_CAPTURE(Remap, 8u_C1_cubic, olmiRemap_8u_C1R, 1, InterCubic);
BENCHMARK_CAPTURE(Remap, 8u_C1_Lanczos, olmiRemap_8u_C1R, 1, InterLanczos);

void WarpBilinearQuad(benchmark::State& state) {
  const Picture<uint8_t> src(fullHd, 1), dst(fullHd, 1);
  const PixelRect all{0, 0, fullHd.width, fullHd.height};
  // Corners pair up by index. The target is no parallelogram, as its opposite corners add up to
  // (1900, 1079) and (1922, 1071), so an affine map couldn't produce it.
  const double from[4][2] = {{0, 0}, {1919, 0}, {1919, 1079}, {0, 1079}},
               to[4][2] = {{0, 0}, {1919, 1}, {1900, 1079}, {3, 1070}};
  std::vector<uint8_t> buffer(1 << 20);
  againstCopy(state, 2.0 * src.step * fullHd.height, [&] {
    return olmiWarpBilinearQuad_8u_C1R(src, fullHd, src.step, all, from, dst, dst.step, all, to, InterLinear,
                                       buffer.data());
  });
  state.counters["ns/pixel"] = 2 / state.counters["GB/s"];
}
BENCHMARK(WarpBilinearQuad);

}  // namespace olmi::bench

/*
 * Moves float channels between interleaved pixels and one-channel vectors, either all channels of
 * a row at once or a single channel at given steps.
 */
#include "fourier/channels.h"

#include "core/channels.h"
#include "core/planes.h"
#include "core/shuffle.h"

namespace olmi::fourier {

void splitChannels(Layout layout, int64_t n, const float* src, Image<float> vectors) {
  float *a = vectors.row(0), *b = vectors.row(1), *c = vectors.row(2);
  layout.channels == 3 ? splitRow<3>(n, src, a, b, c, a) : splitRow<4>(n, src, a, b, c, vectors.row(3));
}

void mergeChannels(Layout layout, int64_t n, Image<const float> vectors, float* dst) {
  const float *a = vectors.row(0), *b = vectors.row(1), *c = vectors.row(2);
  if (layout.channels == 3) return mergeRow<3>(n, dst, a, b, c, a);
  if (!layout.keepsAlpha) return mergeRow<4>(n, dst, a, b, c, vectors.row(3));
  for (int64_t x = 0; x < n; x += 16) {
    const auto next = [=](const float* p) { return load<16>(p + x, firstLanes(n - x)); };
    // Gives a0 b0 c0 b0, a1 b1 c1 b1 and so on: the second b merely fills the place of alpha.
    const auto pixels = alternating(alternating(next(a), next(c)), alternating(next(b), next(b)));
    // The mask leaves out every fourth float, so alpha in dst stays; with 5 pixels left, 15 of the
    // first 20 floats are written.
    store(dst + 4 * x, pixels, firstInEach(4, 3) & firstLanes(4 * (n - x)));
  }
}

void copyVector(int64_t n, Image<const float> src, Image<float> dst) {
  auto inPixels = [](int64_t step) { return step == 4 || step == 12 || step == 16; };
  if (inPixels(src.step) && inPixels(dst.step)) {
    // Steps are in bytes: 12 to 4 means from three channels to one.
    ChannelMap map{4, int(src.step / 4), int(dst.step / 4), {0, Keep, Keep, Keep}};
    return mapChannels(map, {n, 1}, {dst.first, 0}, {src.first, 0});
  }
  // Other steps, such as those down a column, go number by number.
  for (int64_t i = 0; i < n; i++) *dst.row(i) = *src.row(i);
}

}  // namespace olmi::fourier

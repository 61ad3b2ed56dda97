// The median of colours: the pixel of a neighbourhood with the smallest sum of distances to the others.
#include <olmi/rank.h>

#include "core/planes.h"
#include "core/slide.h"

namespace olmi {
namespace {

// Sums of distances are exact for integers. For reals they are made afresh for every window, so that what isn't finite
// leaves no trace.
template <class T>
using Distance = std::conditional_t<sizeof(T) == 1, int16_t, std::conditional_t<sizeof(T) == 2, int32_t, float>>;

// The colours of a strip's last source rows, each in a plane of its own.
template <int side, class T>
struct Planes {
  // The 64 extra elements take the side - 1 columns past a strip and the vectors that run beyond
  // them: the last load ends at most 4 elements after the strip.
  static constexpr int strip = 256, room = strip + 64;
  alignas(64) T row[side][3][room];
};

// The results for N pixels of a row. The first one of equal sums wins.
template <int side, int N, class T>
void nearestColours(const Planes<side, T>& planes, int64_t y, int64_t x, T (*result)[Planes<side, T>::strip]) {
  using V = Vec<Distance<T>, N>;
  // With 25 pixels of bytes a sum is at most 24 * 3 * 255 = 18360, which fits 16 bits. A larger
  // side would need this checked again.
  constexpr int all = side * side;
  V pixel[all][3], sum[all] = {};
#pragma unroll
  for (int k = 0; k < all; k++)
#pragma unroll
    for (int c = 0; c < 3; c++)
      pixel[k][c] = to<Distance<T>>(load<N>(planes.row[(y + k / side) % side][c] + x + k % side));
#pragma unroll
  // Each pair is measured once and added to both sums, 36 distances for 3 x 3 and 300 for 5 x 5.
  // Pixels 0, 10 and 12 of a single colour would get the sums 22, 12 and 14, so 10 wins.
  for (int i = 0; i < all; i++)
#pragma unroll
    for (int j = i + 1; j < all; j++) {
      const auto between = [&](int c) { return __builtin_elementwise_abs(pixel[i][c] - pixel[j][c]); };
      const V distance = between(0) + between(1) + between(2);
      sum[i] += distance, sum[j] += distance;
    }
  V least = sum[0], nearest[3] = {pixel[0][0], pixel[0][1], pixel[0][2]};
#pragma unroll
  for (int k = 1; k < all; k++) {
    // Comparing with NaN is false, so such a sum never replaces an earlier one, and if the first
    // sum is NaN, the first pixel stays.
    const auto nearer = sum[k] < least;
    least = nearer ? sum[k] : least;
#pragma unroll
    for (int c = 0; c < 3; c++) nearest[c] = nearer ? pixel[k][c] : nearest[c];
  }
  for (int c = 0; c < 3; c++) store(result[c] + x, to<T>(nearest[c]));
}

// Works through strips of up to 256 pixels, from top to bottom in each. The planes form a ring:
// source row y lies in slot y % side, and a new row replaces the one that no window needs any
// more.
template <int side, class T>
void medianColours(Image<const T> windows, Image<T> dst, RoiSizeL size, Layout layout) {
  constexpr int N = 64 / sizeof(Distance<T>), strip = Planes<side, T>::strip;
  const Lanes written = storedLanes(layout);
  const int channels = layout.channels;
  Planes<side, T> planes{};
  // `mixed` first receives the fourth channel when a row is split, which nobody reads, and then
  // the interleaved results.
  alignas(64) T result[3][strip], mixed[4 * strip];
  for (int64_t left = 0; left < size.width; left += strip) {
    const int64_t n = std::min<int64_t>(strip, size.width - left);
    const auto take = [&](int64_t y) {
      const T* const src = windows.row(y) + left * channels;
      auto& [a, b, c] = planes.row[y % side];
      if (channels == 3)
        splitRow<3, T>(n + side - 1, src, a, b, c, nullptr);
      else
        splitRow<4, T>(n + side - 1, src, a, b, c, mixed);
    };
    // Only side - 1 rows are loaded ahead, the loop below adds the last one of each window. For
    // side 3 and y = 1 it puts row 3 in slot 0, and nearestColours finds rows 1, 2 and 3 in slots
    // 1, 2 and 0.
    for (int64_t y = 0; y < side - 1; y++) take(y);
    for (int64_t y = 0; y < size.height; y++) {
      take(y + side - 1);
      for (int64_t x = 0; x < n; x += N) nearestColours<side, N>(planes, y, x, result);
      if (channels == 3)
        mergeRow<3, T>(n, mixed, result[0], result[1], result[2], nullptr);
      else
        mergeRow<4, T>(n, mixed, result[0], result[1], result[2], result[0]);
      // Whole vectors were computed, but only n pixels belong to this strip, so the last run is
      // cut to them. The fourth plane was just a filler, and `written` decides which channels
      // reach dst.
      forRuns<64 / sizeof(T)>(n * channels, [&](int64_t i, Lanes lanes, auto read) {
        put(dst.row(y) + left * channels + i, read(mixed + i), lanes & written);
      });
    }
  }
}

template <class T>
StatusCode filter(Layout layout, Image<const T> src, Image<T> dst, RoiSizeL roi, int mask) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi), steps(src.step, dst.step),
                                    mask == Mask3x3 || mask == Mask5x5 ? Ok : ErrMaskSize))
    return error;
  src = inWholeElements(src);
  // The mask is centred, so the windows begin `reach` rows up and `reach` pixels left. The source
  // must be readable that far outside the region on all sides.
  const int reach = mask == Mask3x3 ? 1 : 2;
  const Image<const T> windows{src.row(-reach) - reach * layout.channels, src.step};
  if (mask == Mask3x3)
    medianColours<3>(windows, dst, roi, layout);
  else
    medianColours<5>(windows, dst, roi, layout);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_COLOUR(L, type, T)                                                                               \
  StatusCode olmiFilterMedianColor_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                   int mask) {                                                  \
    return filter<T>(L, {src, srcStep}, {dst, dstStep}, wide(roi), mask);                                       \
  }

EXPORT_COLOUR(C3, 8u, uint8_t)
EXPORT_COLOUR(AC4, 8u, uint8_t)
EXPORT_COLOUR(C3, 16s, int16_t)
EXPORT_COLOUR(AC4, 16s, int16_t)
EXPORT_COLOUR(C3, 32f, float)
EXPORT_COLOUR(AC4, 32f, float)

// Reading an image between its pixels, for up to 64 pixels of a destination row at once. They go through steps that
// know nothing of each other, with small arrays on the stack between them, so that positions, kernels and types add up
// instead of multiplying:
//
//   TapWindows<Real<T>> windows;
//   findWindows<Kernel::taps>(windows, n, points);       where the taps of each pixel lie in the source
//   interpolate<T>(values, kernel, source, windows, n);  what a kernel makes of them: see core/interpolate.h
//   putPixels(dst, layout, values, n);
//
// The nearest pixels are copied as they are:
//
//   Pixels pixels;
//   findNearest(pixels, n, source, pixelBytes, points);
//   copyPixels(dst, pixelBytes, pixels, n);
#pragma once

#include "core/image.h"
#include "core/round.h"

namespace olmi {

inline constexpr int blockPixels = 64;

// The last column that a float reaches and a 32-bit integer holds.
inline constexpr int32_t farthestFloat = 0x7fffff80;

// The precision of the arithmetic.
template <class T>
using Real = std::conditional_t<std::is_same_v<T, double>, double, float>;

// Positions in the source for 16 pixels of a row. The centres of its pixels lie at whole numbers.
template <class P>
struct Points {
  Vec<P, 16> x, y;
};

// Up to 16 of the n values that are left in a row of a map. Maps are most of what remaps read. The processor foresees
// only whole loads, and these not far enough.
template <class P>
inline Vec<P, 16> readMap(const P* map, int64_t n) {
  __builtin_prefetch(map + 4 * blockPixels);
  return get<16>(map, lanesLeft<16>(n));
}

// The image to read, and the part of it that may be read.
struct Source {
  Image<const uint8_t> image;  // its pixel (0, 0), even if that may not be read
  Layout layout;
  int32_t left, top, right, bottom;  // the pixels that may be read, inclusive
  const void* beyond = nullptr;      // the pixel for taps elsewhere; null: the nearest one that may be read
  const int64_t* bases = nullptr;    // where the image begins for each pixel of the block, if it isn't one image

  // Floats tell all its pixels apart.
  bool suitsFloats() const { return right < 1 << 24 && bottom < 1 << 24; }
};

// ---- windows of taps

// The taps of each pixel of the block: column and row of the first one, which may lie outside the image, and the
// position's fractions, from which a kernel makes its weights.
template <class R>
struct TapWindows {
  alignas(64) int32_t x[blockPixels], y[blockPixels];
  alignas(64) R fx[blockPixels], fy[blockPixels];
};

// Lays windows with `taps` columns and rows around the positions. points(i) gives those of 16 pixels, from the i-th on,
// also where fewer are left. They are rounded to P before they are split into column and fraction. A position no more
// than `hair` before a pixel belongs to it.
template <int taps, class P = double, class R, class GetPoints>
inline void findWindows(TapWindows<R>& windows, int n, const GetPoints& points, double hair = 0) {
  auto axis = [=](auto at, int32_t* column, R* fraction) {
    // No pixel lies further, as far as P can tell, and infinities have no fraction.
    constexpr P last = std::is_same_v<P, float> ? farthestFloat : highest<int32_t>, first = -(1 << 30);
    auto position = to<P>(at);
    position = position < last ? position : decltype(position)(last);
    position = position > first ? position : decltype(position)(first);
    const auto whole = __builtin_elementwise_floor(position + P(hair));
    store(column, to<int32_t>(whole) - (taps / 2 - 1));
    store(fraction, to<R>(position - whole));
  };
  for (int i = 0; i < n; i += 16) {
    const auto at = points(i);
    axis(at.x, windows.x + i, windows.fx + i);
    axis(at.y, windows.y + i, windows.fy + i);
  }
}

// ---- nearest pixels

// A pixel of the source for each pixel of the block, in memory.
struct Pixels {
  alignas(64) const uint8_t* at[blockPixels];
};

// Finds 16 pixels in memory, for those of the block from the i-th on.
template <class V>
inline void locate(Pixels& pixels, int i, const Source& source, int pixelBytes, V column, V row) {
  auto place = to<int64_t>(row) * source.image.step + to<int64_t>(column) * pixelBytes;
  if (source.bases)
    place += load<16>(source.bases + i);
  else
    place += reinterpret_cast<int64_t>(source.image.first);
  store(reinterpret_cast<int64_t*>(pixels.at) + i, place);
}

// The next rows of the destination will want what lies some rows below, and no pattern that the processor knows leads
// there. Sources up to a size are in the caches anyway.
inline void askForNextRows(const Pixels& pixels, int n, const Source& source, int pixelBytes, int below,
                           int64_t cachedBytes = 1 << 19) {
  const int64_t step = source.image.step;
  if (source.bottom * step < cachedBytes) return;
  const int perLine = pixelBytes < 8 ? 8 : 64 / pixelBytes;
  for (int i = 0; i < n; i += perLine) __builtin_prefetch(pixels.at[i] + below * step);
}

// The readable pixels that lie nearest to the positions, halves toward the higher one. None may stand before pixel 0.
template <class GetPoints>
inline void findNearest(Pixels& pixels, int n, const Source& source, int pixelBytes, const GetPoints& points) {
  const Source s = source;  // no store can change it
  auto axis = [](auto at, int first, int last) {
    using P = Element<decltype(at)>;
    at += P(0.5);
    constexpr bool isFloat = std::is_same_v<P, float>;
    const P end = P(isFloat && last > farthestFloat ? farthestFloat : last);
    at = at < end ? at : decltype(at)(end);
    if constexpr (isFloat)
      return clamp(towardZeroInt32(at), first, last);  // the end may have been rounded up
    else
      return to<int64_t>(at > first ? at : decltype(at)(first));
  };
  for (int i = 0; i < n; i += 16) {
    const auto at = points(i);
    locate(pixels, i, s, pixelBytes, axis(at.x, s.left, s.right), axis(at.y, s.top, s.bottom));
  }
}

// Writes the chosen ones of n pixels (bit i: pixel i).
void copyPixels(uint8_t* dst, int pixelBytes, const Pixels& pixels, int n, Lanes chosen = allLanes);

}  // namespace olmi

// The arguments that every function takes: images, their layout and the region. And the checks of these.
#pragma once

#include <olmi/types.h>

#include <cstdint>
#include <type_traits>
#include <utility>

#include "core/vec.h"

namespace olmi {

// Rows of pixels in the caller's memory. The step, from one row to the next, is in bytes and may be zero or negative.
template <class T>
struct Image {
  T* first;
  int64_t step;

  T* row(int64_t y) const {
    using Byte = std::conditional_t<std::is_const_v<T>, const char, char>;
    return reinterpret_cast<T*>(reinterpret_cast<Byte*>(first) + y * step);
  }
  // An image converts as its pointer does: to one of const pixels, or of void.
  template <class U>
  requires std::is_convertible_v<T*, U*>
  operator Image<U>() const { return {first, step}; }
};

template <class T>
Image(T*, int64_t) -> Image<T>;

// The image with its step rounded toward zero to whole elements.
template <class T>
inline Image<T> inWholeElements(Image<T> image) {
  image.step -= image.step % int64_t(sizeof(T));
  return image;
}

// The same rows as bytes, for code that moves pixels without a look at their values.
template <class T>
inline auto inBytes(Image<T> image) {
  using Byte = std::conditional_t<std::is_const_v<T>, const uint8_t, uint8_t>;
  return Image<Byte>{reinterpret_cast<Byte*>(image.first), image.step};
}

// The channels of a pixel. AC4 has four, too, but the last one of a destination, alpha, is never written.
struct Layout {
  int channels;
  bool keepsAlpha = false;

  int colours() const { return keepsAlpha ? 3 : channels; }
};
inline constexpr Layout C1{1}, C3{3}, C4{4}, AC4{4, true};

// The lanes that results may overwrite, where the first one begins a pixel: all but an alpha that is kept.
inline Lanes storedLanes(Layout layout) { return layout.keepsAlpha ? colourLanes : allLanes; }

// The DataTypeCode of an element.
template <class T>
inline constexpr int typeOf = std::is_same_v<T, uint8_t>    ? DataType8u
                              : std::is_same_v<T, uint16_t> ? DataType16u
                              : std::is_same_v<T, int16_t>  ? DataType16s
                              : std::is_same_v<T, uint32_t> ? DataType32u
                              : std::is_same_v<T, int32_t>  ? DataType32s
                              : std::is_same_v<T, float>    ? DataType32f
                                                            : DataType64f;

// The size of an element of 8u, 16u, 16s, 32f or 64f.
constexpr int elementBytes(int dataType) {
  return dataType == DataType8u ? 1 : dataType == DataType32f ? 4 : dataType == DataType64f ? 8 : 2;
}

// Calls f with n as a constant if it is one of these. Says whether it was.
template <int... choice, class F>
[[gnu::always_inline]] inline bool withOneOf(int64_t n, const F& f) {
  return ((n == choice && (f(std::integral_constant<int, choice>()), true)) || ...);
}

// Sizes are 64 bits wide from the export on, so that no product of them can wrap.
inline RoiSizeL wide(RoiSize s) { return {s.width, s.height}; }
inline RoiSizeL wide(RoiSizeL s) { return s; }
inline PixelPointL wide(PixelPoint p) { return {p.x, p.y}; }
inline PixelPointL wide(PixelPointL p) { return p; }

// Argument checks are data: the order in which a family lists them is the order in which they decide.
//   if (StatusCode error = firstError(pointers(src, dst), size(roi), steps(srcStep, dstStep))) return error;
template <class... Check>
inline StatusCode firstError(Check... checks) {
  StatusCode error = Ok;
  (void)((error = checks) || ...);
  return error;
}

template <class... T>
inline StatusCode pointers(const T*... p) {
  return (!p || ...) ? ErrNullPointer : Ok;
}

// Planes come as an array of pointers: first the array is checked, then its entries.
template <class T>
inline StatusCode planes(T* const* p, int count) {
  if (!p) return ErrNullPointer;
  for (int i = 0; i < count; i++)
    if (!p[i]) return ErrNullPointer;
  return Ok;
}

inline StatusCode size(RoiSizeL s) { return s.width <= 0 || s.height <= 0 ? ErrSize : Ok; }
inline StatusCode region(PixelRect r) { return r.x < 0 || r.y < 0 ? ErrSize : size(RoiSizeL{r.width, r.height}); }

// Cuts the region down to its part in the image. False if there is none.
inline bool cut(PixelRect& region, RoiSize image) {
  if (region.x >= image.width || region.y >= image.height) return false;
  if (region.width > image.width - region.x) region.width = image.width - region.x;
  if (region.height > image.height - region.y) region.height = image.height - region.y;
  return true;
}

inline StatusCode channelCount(int channels) {
  return channels == 1 || channels == 3 || channels == 4 ? Ok : ErrNumChannels;
}

// Most families take these types.
inline StatusCode commonTypes(int dataType) {
  for (const int known : {DataType8u, DataType16u, DataType16s, DataType32f})
    if (dataType == known) return Ok;
  return ErrDataType;
}

template <class... Step>
inline StatusCode steps(Step... step) {
  return ((step <= 0) || ...) ? ErrStep : Ok;
}

// A step must be as long as the rows, at least.
inline StatusCode rowsFit(int64_t step, int64_t bytes, StatusCode error = ErrStep) { return step < bytes ? error : Ok; }

// Whether a row of one image shares memory with a row of the other. Their bounding ranges may meet: images can stand
// side by side in a larger one. Steps are positive.
template <class A, class B>
inline bool overlap(Image<A> a, RoiSizeL aSize, Image<B> b, RoiSizeL bSize) {
  const int64_t aBytes = aSize.width * int64_t(sizeof(A)), bBytes = bSize.width * int64_t(sizeof(B));
  for (int64_t y = 0; y < aSize.height; y++) {
    const int64_t begin = int64_t(a.row(y)) - int64_t(b.first);
    // The first row of b that ends behind the beginning of this one.
    const int64_t row = begin < bBytes ? 0 : (begin - bBytes) / b.step + 1;
    if (row < bSize.height && row * b.step < begin + aBytes) return true;
  }
  return false;
}

// n as a multiple of `unit`: by default a cache line, for sizes in bytes.
constexpr int64_t roundUp(int64_t n, int64_t unit = 64) { return (n + (unit - 1)) / unit * unit; }
constexpr int64_t roundDown(int64_t n, int64_t unit = 64) { return n / unit * unit; }

// The first whole cache line of a caller's block.
inline char* cacheLine(const void* block) {
  return reinterpret_cast<char*>((reinterpret_cast<uintptr_t>(block) + 63) & ~uintptr_t(63));
}

// The answer of a size query. A size that an int can't hold becomes 0, with an error.
inline StatusCode report(int64_t bytes, int* size) {
  const bool fits = bytes >= 0 && bytes <= 0x7fffffff;
  *size = fits ? int(bytes) : 0;
  return fits ? Ok : ErrSizeOverflow;
}

}  // namespace olmi

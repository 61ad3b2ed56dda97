// Laplace, high-pass and sharpening filters.
#include <olmi/edges.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/math.h"
#include "core/slide.h"

namespace olmi {
namespace {

// Filters images with fixed Laplace, high-pass and sharpening masks of 3x3 or 5x5. The exported
// functions build a FilterCall, filter() checks it and chooses a kernel, and run() hands
// filterSmall() two steps: one reduces a source row to a few partial sums, the other combines
// those of all rows of a window. Samples are widened before the first step and limited to their
// type after the second. bufferSize() tells callers how large the work buffer must be.
enum Kind { Laplace, Hipass, Sharpen };

template <Kind kind>
StatusCode masks(RoiSizeL mask) {
  // Sharpening has no 5x5 mask, and filter() relies on its being refused here.
  return mask.width == 3 || (kind != Sharpen && mask.width == 5) ? Ok : ErrMaskSize;
}

// Lanes that the sums of a window fit.
template <class T>
using Lane = std::conditional_t<sizeof(T) == 1, int16_t, std::conditional_t<sizeof(T) == 2, int32_t, float>>;

// Integer results are clamped to the range of T, as the masks easily leave it; floats pass
// unchanged.
template <class T, class V>
auto limited(V v) {
  if constexpr (std::is_integral_v<T>)
    return saturate<T>(v);
  else
    return v;
}

// An eighth, to nearest, ties to even.
template <class V>
V eighth(V v) {
  // Adds 4 if the quotient's lowest bit is set, else 3, so that ties go to the even neighbour: 4
  // gives 7 >> 3 = 0, 12 gives 16 >> 3 = 2, and 20 gives 23 >> 3 = 2. It holds for negative values
  // too: -12 gives -9 >> 3 = -2.
  if constexpr (std::is_integral_v<Element<V>>)
    return (v + 3 + (v >> 3 & 1)) >> 3;
  else
    return v * 0.125f;
}

// A whole call, with row(at) and result(rows) as filterSmall() takes them, on lanes that hold the sums.
template <int size, class T, class Row, class Result>
void run(const FilterCall<T>& c, const Row& row, const Result& result) {
  using W = Lane<T>;
  const NoTraps<T> noTraps;  // alpha is filtered, too
  // Bytes of two rows of results for a 3x3 mask, of three for 5x5.
  const int64_t waiting = (size / 2 + 1) * c.roi.width * c.layout.channels * int64_t(sizeof(T));
  filterSmall<size, sizeof(T) == 1 ? 32 : 16, T>(
      c.source(), centred(c.mask), c.dst, c.buffer, waiting,
      [=](const auto& at) { return row([&](int j) { return to<W>(at(j)); }); },
      [=](const auto& rows) { return limited<T>(result(rows)); });
}

template <class V>
struct SumAndCentre {
  V sum, centre;
};

// The sum includes the centre, so 9 * centre - sum is 8 times the centre minus its neighbours.
// Laplace and high-pass are the same at this size. Sharpening keeps flat areas: for 100
// everywhere, (1700 - 900) / 8 = 100.
template <Kind kind, class T>
void filter3x3(const FilterCall<T>& c) {
  run<3>(
      c,
      [](const auto& at) {
        const auto centre = at(1);
        return SumAndCentre<std::remove_const_t<decltype(centre)>>{at(0) + centre + at(2), centre};
      },
      [](const auto& rows) {
        const auto sum = rows(0).sum + rows(1).sum + rows(2).sum;
        if constexpr (kind == Sharpen) return eighth(rows(1).centre * 17 - sum);
        return rows(1).centre * 9 - sum;
      });
}

template <class T>
void hipass5x5(const FilterCall<T>& c) {
  run<5>(
      c,
      [](const auto& at) {
        const auto centre = at(2);
        // For floats the grouping of the additions decides the last bits, so the brackets are part
        // of the result.
        return SumAndCentre<std::remove_const_t<decltype(centre)>>{at(0) + at(1) + (at(3) + at(4)) + centre, centre};
      },
      [](const auto& rows) {
        // The centre weighs 24 and its neighbours -1 each, so flat areas become 0. With bytes, 25
        // * 255 = 6375 still fits int16_t.
        return rows(2).centre * 25 - (rows(0).sum + rows(1).sum + (rows(3).sum + rows(4).sum) + rows(2).sum);
      });
}

// The sums of a source row for the windows that have it as an outer row, next to the middle, or in the middle.
template <class V>
struct Places {
  V outer, near, middle;
};

// The mask is symmetric, so three sums per row serve all five places. Its rows are -1 -3 -4 -3 -1,
// then -3 0 6 0 -3, then -4 6 20 6 -4 in the middle. The weights add up to 0: for 10 everywhere,
// outer is -120, near 0 and middle 240.
template <class T>
void laplace5x5(const FilterCall<T>& c) {
  run<5>(
      c,
      [](const auto& at) {
        const auto far = at(0) + at(4), next = at(1) + at(3), centre = at(2);
        return Places<std::remove_const_t<decltype(centre)>>{-(far + next * 3 + centre * 4), centre * 6 - far * 3,
                                                             next * 6 + centre * 20 - far * 4};
      },
      [](const auto& rows) { return rows(0).outer + rows(1).near + rows(2).middle + rows(3).near + rows(4).outer; });
}

template <Kind kind, class T>
StatusCode filter(const FilterCall<T>& c) {
  // The value may be null unless the low four bits ask for a constant border and `border` is below
  // BorderInMem.
  const bool needsValue = (c.border & 15) == BorderConst && c.border < BorderInMem;
  if (StatusCode error = firstError(pointers(c.src.first, c.dst.first, c.buffer), size(c.roi), masks<kind>(c.mask),
                                    c.border > 255 ? ErrBorder : Ok, needsValue ? pointers(c.value) : Ok,
                                    borders(c.border, BorderReplicate, BorderConst)))
    return error;
  // The checks leave only 3 and 5, so the other branches needn't test for 5.
  if (c.mask.width == 3)
    filter3x3<kind>(c);
  else if constexpr (kind == Laplace)
    laplace5x5(c);
  else if constexpr (kind == Hipass)
    hipass5x5(c);
  return Ok;
}

template <Kind kind>
StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int srcType, int dstType, int channels, int* bufferSize) {
  // Laplace reports a null pointer before a wrong mask, the other kinds the mask first.
  if (StatusCode error =
          firstError(kind == Laplace ? Ok : masks<kind>(mask), pointers(bufferSize), size(roi), masks<kind>(mask)))
    return error;
  // Zero marks a type that isn't supported.
  const int element = srcType == DataType8u ? 1 : srcType == DataType16s ? 2 : srcType == DataType32f ? 4 : 0;
  if (!element || dstType != srcType) return ErrDataType;
  if (channels != 1 && channels != 3 && channels != 4) return ErrNumChannels;

  const int64_t side = mask.width, sum = element == 1 ? 2 : 4;
  // In pixels: strips along the longer side if the image exceeds the mask both ways, else the
  // whole image with its border.
  const int64_t strips = roi.width > side && roi.height > side
                             ? (std::max(roi.width, roi.height) + side - 1) * (side == 3 ? 3 : 6)
                             : (roi.width + side - 1) * (roi.height + side - 1);
  const int64_t rows = side == 5 && kind == Laplace ? 12 * roundUp(channels * roi.width * sum, 32)
                                                    : roundUp(channels * (roi.width + side - 1) * sum, 32);
  // For 640x480 bytes, one channel and a mask of 3: 642 * 3 = 1926 rounds up to 1952, the row of
  // sums 1284 to 1312, and with the last 32 that makes 3296.
  return report(roundUp(channels * strips * element, 32) + rows + 32, bufferSize);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Name is both the enumerator and a piece of the function's name, so renaming a Kind renames the
// exported functions.
#define EXPORT_FORM(L, Name, type, T)                                                                              \
  StatusCode olmiFilter##Name##Border_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                      int mask, uint32_t border,                                   \
                                                      ValueArgument<T, L.channels> borderValue, uint8_t* buffer) { \
    return filter<Name, T>(                                                                                        \
        {L, {src, srcStep}, {dst, dstStep}, wide(roi), squareMask(mask), border, arrayOf(borderValue), buffer});   \
  }
#define EXPORT_FILTER(Name)                                                                                       \
  StatusCode olmiFilter##Name##BorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, \
                                                   int* size) {                                                   \
    return bufferSize<Name>(wide(roi), squareMask(mask), srcType, dstType, channels, size);                       \
  }                                                                                                               \
  EXPORT_LAYOUTS(EXPORT_FORM, Name, 8u, uint8_t)                                                                  \
  EXPORT_LAYOUTS(EXPORT_FORM, Name, 16s, int16_t)                                                                 \
  EXPORT_LAYOUTS(EXPORT_FORM, Name, 32f, float)

EXPORT_FILTER(Laplace)
EXPORT_FILTER(Hipass)
EXPORT_FILTER(Sharpen)

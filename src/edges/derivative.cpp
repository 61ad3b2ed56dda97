// Derivatives of images of one channel: Sobel, Prewitt, Scharr and Roberts.
#include <olmi/edges.h>

#include "core/math.h"
#include "core/slide.h"

namespace olmi {
namespace {

// Weights along the row, then down the column, for windows of 3 x 3 and 5 x 5.
template <int size>
struct Weights {
  // The first weight belongs to the leftmost column or the top row. The weights are applied in
  // this order, not reversed as in a convolution.
  int at[size];
};
// All members are public and plain, so that a whole mask can be a template argument and its
// weights are constants inside derive().
template <int size>
struct Mask {
  Weights<size> across, down;
};

constexpr Weights<3> ones{{1, 1, 1}}, smooth{{1, 2, 1}}, smoothScharr{{3, 10, 3}};
constexpr Weights<3> rising{{-1, 0, 1}}, falling{{1, 0, -1}}, second{{1, -2, 1}};
// Each filter of five is one of three passed once more through {1, 2, 1}: {-1, 0, 1} becomes {-1,
// -2, 0, 2, 1}, and {1, -2, 1} becomes {1, 0, -2, 0, 1}.
constexpr Weights<5> smooth5{{1, 4, 6, 4, 1}}, rising5{{-1, -2, 0, 2, 1}}, falling5{{1, 2, 0, -2, -1}};
constexpr Weights<5> second5{{1, 0, -2, 0, 1}};

// The masks of a family; without one of 5 x 5 that size is an error.
struct None {};
template <class Five>
struct Masks {
  Mask<3> three;
  Five five;
  // derivative() tests this at compile time, so derive() is never instantiated with None.
  static constexpr bool hasFive = !std::is_same_v<Five, None>;
};
using Small = Masks<None>;
using Both = Masks<Mask<5>>;

// The result is positive where values grow downwards, but for sobelVert where they shrink to the
// right. A step from 10 in the row above to 20 in the row below gives 4 * (20 - 10) = 40 with the
// 3 x 3 mask.
constexpr Both sobelHoriz{{smooth, rising}, {smooth5, rising5}}, sobelVert{{falling, smooth}, {falling5, smooth5}};
constexpr Both sobelNegVert{{rising, smooth}, {rising5, smooth5}};
constexpr Both sobelHorizSecond{{smooth, second}, {smooth5, second5}};
constexpr Both sobelVertSecond{{second, smooth}, {second5, smooth5}};
constexpr Small prewittHoriz{{ones, rising}, {}}, prewittVert{{falling, ones}, {}};
// Both directions use rising here, so scharrVert has the opposite sign to sobelVert and
// prewittVert.
constexpr Small scharrHoriz{{smoothScharr, rising}, {}}, scharrVert{{rising, smoothScharr}, {}};

// Adds up the taps that at(i) supplies, in order from the first. It serves both directions: taps
// are neighbouring columns for the weights across, and results of whole rows for the weights down.
template <class V, int size, class At>
V weighted(const Weights<size>& weights, const At& at) {
  V sum = 0;
#pragma unroll
  for (int i = 0; i < size; i++) {
    const Element<V> weight = weights.at[i];
    // A tap of weight 0 is left out, not multiplied: among floats, 0 times infinity would turn the
    // sum into not a number. Float weights of 1 and -1 need no fma(), since their product is
    // exact.
    if constexpr (std::is_integral_v<Element<V>>)
      sum += weight ? at(i) * weight : V(0);
    else if (weight == 1 || weight == -1)
      sum += at(i) * weight;
    else if (weight)
      sum = fma(at(i), weight, sum);
  }
  return sum;
}

// Sums of 16-bit samples, which need 32 bits. The even and the odd places stay apart until they are packed, so that two
// taps can be multiplied at once.
struct Sums {
  Vec<int32_t, 16> even, odd;
};

// For taps i and i + 1, at(i) holds both samples of each even place side by side, and at(i + 1),
// one sample further on, holds those of each odd place. One multiplication of pairs thus serves
// two taps.
template <int size, class At>
Sums weightedPairs(const Weights<size>& weights, const At& at) {
  // The low half is a, the high half b. Without the mask a negative a would overwrite b: for -1
  // and -2 the lane must be 0xfffeffff.
  const auto pair = [](int a, int b) { return bits<int16_t>(Vec<int32_t, 16>((a & 0xffff) | b << 16)); };
  Sums sums{};
#pragma unroll
  for (int i = 0; i < size; i += 2) {
    const int a = weights.at[i], b = i + 1 < size ? weights.at[i + 1] : 0;
    if (a || b) sums.even += multiplyPairs(at(i), pair(a, b));
    // The last tap of an odd size has no partner. Its odd places are the upper halves of at(i), so
    // the weight moves there and at(size), outside the window, isn't needed.
    if (i + 1 < size)
      sums.odd += multiplyPairs(at(i + 1), pair(a, b));
    else if (a)
      sums.odd += multiplyPairs(at(i), pair(0, a));
  }
  return sums;
}

// The mask is a product of two filters. The first function weighs the samples of one row, and the
// second weighs those results down the column.
template <auto mask, class T, class D>
void derive(const WindowParts::Source& src, Image<D> dst, uint8_t* buffer) {
  constexpr int size = sizeof mask.across / sizeof(int);
  const Window window = centred({size, size});
  // In place, a centred window needs size / 2 rows above or below and one more: 2 rows for 3 x 3,
  // 3 rows for 5 x 5.
  const int64_t waiting = (size / 2 + 1) * src.roi.width * int64_t(sizeof(D));
  // The largest sums come from the 5 x 5 Sobel masks: 16 * 3 * 255 = 12240, well below 32767.
  if constexpr (sizeof(T) == 1) {  // 16 bits hold every sum
    filterSmall<size, 32, T>(
        src, window, dst, buffer, waiting,
        [](const auto& at) {
          return weighted<Vec<int16_t, 32>>(mask.across, [&](int j) { return to<int16_t>(at(j)); });
        },
        [](const auto& rows) { return weighted<Vec<int16_t, 32>>(mask.down, rows); });
  } else if constexpr (sizeof(T) == 2) {
    filterSmall<size, 32, T>(
        src, window, dst, buffer, waiting, [](const auto& at) { return weightedPairs(mask.across, at); },
        [](const auto& rows) {
          // The member pointer selects the even or the odd places, so that both get the same
          // column weights before they are interleaved.
          const auto sum = [&](auto part) {
            return weighted<Vec<int32_t, 16>>(mask.down, [&](int i) { return rows(i).*part; });
          };
          return packedByTurns(sum(&Sums::even), sum(&Sums::odd));
        });
  } else {
    filterSmall<size, 16, T>(
        src, window, dst, buffer, waiting, [](const auto& at) { return weighted<Floats>(mask.across, at); },
        [](const auto& rows) { return weighted<Floats>(mask.down, rows); });
  }
}

// The difference to the neighbour in the row above: the left or the right one.
template <bool left, class T, class D>
void deriveRoberts(const WindowParts::Source& src, Image<D> dst, uint8_t* buffer) {
  constexpr int N = sizeof(T) == 4 ? 16 : 32;
  struct Pair {
    Vec<D, N> first, second;
  };
  // `left` is also the pixel's column in the window: 1 if the neighbour is on the left, 0 if on
  // the right. The pixel is in the lower row, so one row above and none below make two waiting
  // rows.
  filterSmall<2, N, T>(
      src, {2, 2, left, 1}, dst, buffer, 2 * src.roi.width * int64_t(sizeof(D)),
      [](const auto& at) {
        return Pair{to<D>(at(0)), to<D>(at(1))};
      },
      [](const auto& rows) {
        const auto pixel = left ? rows(1).second : rows(1).first, above = left ? rows(0).first : rows(0).second;
        // Differences of 16-bit samples can leave the range: 32767 - (-1) stays 32767. Those of
        // bytes lie within -255 and 255 and fit.
        if constexpr (sizeof(T) == 2)
          return subtractSaturated(pixel, above);
        else
          return pixel - above;
      });
}

// Mirrored borders stop at the far edge: that shows in images of two rows or columns.
template <class T, class D>
WindowParts::Source sourceOf(const FilterCall<T, D>& c) {
  WindowParts::Source src = c.source();
  // The low four bits equal BorderMirror here, so the two exclusive ors replace the kind and keep
  // the flags for sides in memory.
  if ((src.border & 15) == BorderMirror) src.border = src.border ^ BorderMirror ^ BorderMirrorOnce;
  return src;
}

// Steps must be whole elements, but for those of bytes.
template <class T, class D>
StatusCode check(const FilterCall<T, D>& c, bool masks) {
  const bool aligned = c.src.step % int64_t(sizeof(T)) == 0 && c.dst.step % int64_t(sizeof(D)) == 0;
  // A mask code that squareMask() doesn't know has arrived as 0 x 0, which fails the callers'
  // tests for 3 and 5 and ends as ErrMaskSize.
  return firstError(pointers(c.src.first, c.dst.first, c.buffer), size(c.roi), aligned ? Ok : ErrMisalignedStep,
                    masks ? Ok : ErrMaskSize, borders(c.border, BorderReplicate, BorderMirror, BorderConst));
}

template <auto masks, class T, class D>
StatusCode derivative(const FilterCall<T, D>& c) {
  if (StatusCode error = check(c, c.mask.width == 3 || (masks.hasFive && c.mask.width == 5))) return error;
  if constexpr (masks.hasFive)
    if (c.mask.width == 5) return derive<masks.five, T>(sourceOf(c), c.dst, c.buffer), Ok;
  derive<masks.three, T>(sourceOf(c), c.dst, c.buffer);
  return Ok;
}

template <bool left, class T, class D>
StatusCode roberts(const FilterCall<T, D>& c) {
  // The mask argument must say 3 x 3, although the window that is read has only 2 x 2 pixels.
  if (StatusCode error = check(c, c.mask.width == 3)) return error;
  deriveRoberts<left, T>(sourceOf(c), c.dst, c.buffer);
  return Ok;
}

struct Query {
  RoiSizeL roi;
  int mask, srcType, dstType, channels;
  int* size;
};

// Room for so many rows of elements, and for the rest.
StatusCode bufferSize(const Query& q, bool masks, int rows, int elementBytes, int rest) {
  if (StatusCode error = firstError(pointers(q.size), size(q.roi), masks ? Ok : ErrMaskSize)) return error;
  const bool bytes = q.srcType == DataType8u && q.dstType == DataType16s;
  if (!bytes && (q.srcType != q.dstType || (q.srcType != DataType16s && q.srcType != DataType32f))) return ErrDataType;
  if (q.channels != 1) return ErrNumChannels;
  // Byte images get only the fixed rest. For floats 100 wide and a 3 x 3 Sobel mask this is 112 *
  // 3 * 4 + 32 = 1376 bytes.
  return report(bytes ? rest : roundUp(q.roi.width, 16) * rows * elementBytes + rest, q.size);
}

StatusCode sobelSize(const Query& q) {
  // Elements count 4 bytes even for 16-bit images, because their row sums are kept in 32 bits. For
  // an unknown mask the 5 has no effect: bufferSize() returns an error first.
  return bufferSize(q, q.mask == Mask3x3 || q.mask == Mask5x5, q.mask == Mask3x3 ? 3 : 5, 4, 32);
}
// Families without 16s images look at the type first.
StatusCode otherSobelSize(const Query& q) { return q.srcType == DataType16s ? ErrDataType : sobelSize(q); }
// This test precedes those in bufferSize(), so a wrong mask is reported even if the pointer is
// null or the region invalid.
StatusCode smallSize(const Query& q) { return q.mask == Mask3x3 ? sobelSize(q) : ErrMaskSize; }
StatusCode robertsSize(const Query& q) {
  // Roberts keeps samples, not sums, so 16-bit images need just 2 bytes an element: 112 * 2 * 2 +
  // 64 = 512 for a width of 100.
  return bufferSize(q, q.mask == Mask3x3, 2, q.srcType == DataType16s ? 2 : 4, 64);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The border value is passed by the address of a parameter, which is valid only until the function
// returns. Nothing below may keep that pointer.
#define EXPORT_DERIVATIVE(Name, types, T, D, function)                                                           \
  StatusCode olmiFilter##Name##Border_##types##_C1R(const T* src, int srcStep, D* dst, int dstStep, RoiSize roi, \
                                                    int mask, uint32_t border, T borderValue, uint8_t* buffer) { \
    return function(FilterCall<T, D>{                                                                            \
        C1, {src, srcStep}, {dst, dstStep}, wide(roi), squareMask(mask), border, &borderValue, buffer});         \
  }
#define EXPORT_8U(Name, function) EXPORT_DERIVATIVE(Name, 8u16s, uint8_t, int16_t, function)
#define EXPORT_16S(Name, function) EXPORT_DERIVATIVE(Name, 16s, int16_t, int16_t, function)
#define EXPORT_32F(Name, function) EXPORT_DERIVATIVE(Name, 32f, float, float, function)
#define EXPORT_ALL(Name, function) EXPORT_8U(Name, function) EXPORT_16S(Name, function) EXPORT_32F(Name, function)
#define EXPORT_SIZE(Name, function)                                                                               \
  StatusCode olmiFilter##Name##BorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, \
                                                   int* bufferSize) {                                             \
    return function({wide(roi), mask, srcType, dstType, channels, bufferSize});                                   \
  }

// The functions without a 16-bit version are those whose size query is otherSobelSize. A type
// added here must be accepted there, too.
EXPORT_ALL(SobelHoriz, derivative<sobelHoriz>)
EXPORT_ALL(SobelVert, derivative<sobelVert>)
EXPORT_8U(SobelNegVert, derivative<sobelNegVert>)
EXPORT_32F(SobelNegVert, derivative<sobelNegVert>)
EXPORT_8U(SobelHorizSecond, derivative<sobelHorizSecond>)
EXPORT_32F(SobelHorizSecond, derivative<sobelHorizSecond>)
EXPORT_8U(SobelVertSecond, derivative<sobelVertSecond>)
EXPORT_32F(SobelVertSecond, derivative<sobelVertSecond>)
EXPORT_ALL(PrewittHoriz, derivative<prewittHoriz>)
EXPORT_ALL(PrewittVert, derivative<prewittVert>)
EXPORT_ALL(ScharrHorizMask, derivative<scharrHoriz>)
EXPORT_ALL(ScharrVertMask, derivative<scharrVert>)
EXPORT_ALL(RobertsDown, roberts<true>)
EXPORT_ALL(RobertsUp, roberts<false>)

EXPORT_SIZE(SobelHoriz, sobelSize)
EXPORT_SIZE(SobelVert, sobelSize)
EXPORT_SIZE(SobelNegVert, otherSobelSize)
EXPORT_SIZE(SobelHorizSecond, otherSobelSize)
EXPORT_SIZE(SobelVertSecond, otherSobelSize)
EXPORT_SIZE(PrewittHoriz, smallSize)
EXPORT_SIZE(PrewittVert, smallSize)
EXPORT_SIZE(ScharrHorizMask, smallSize)
EXPORT_SIZE(ScharrVertMask, smallSize)
EXPORT_SIZE(RobertsDown, robertsSize)
EXPORT_SIZE(RobertsUp, robertsSize)

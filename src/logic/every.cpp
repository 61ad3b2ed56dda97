// The larger, the smaller or the middle one of the values at each place.
#include <olmi/logic.h>

#include "core/arithmetic.h"

namespace olmi {
namespace {

// Where neither is larger or smaller, as with zeros of both signs or a NaN, x stays.
template <class T>
StatusCode larger(const Operands<T, Image<const T>>& o) {
  // The test is y > x, not x > y, because a false outcome must keep x: with x = 3 and y NaN the
  // result is 3, with x NaN and y = 3 it is NaN. Turning the comparison round would change which
  // operand wins there.
  if (StatusCode error = firstError(pointers(o), size(o.roi), steps(o))) return error;
  return map(o, [](auto x, auto y) { return y > x ? y : x; });
}
template <class T>
StatusCode smaller(const Operands<T, Image<const T>>& o) {
  // As in larger, a false test keeps x, so of -0 and +0 the one in x is the result.
  if (StatusCode error = firstError(pointers(o), size(o.roi), steps(o))) return error;
  return map(o, [](auto x, auto y) { return y < x ? y : x; });
}

// The middle one of three planes, which share one step.
StatusCode middle(const uint8_t* const src[3], int64_t srcStep, Image<uint8_t> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src, dst.first), size(roi))) return error;
  // src is checked itself before the pointers it holds.
  if (StatusCode error = planes(src, 3)) return error;
  // c is limited to the range from low to high. For a = 7 and b = 2 the range is 2 to 7: c = 5
  // stays 5, c = 9 gives 7 and c = 1 gives 2. Equal values need no special case.
  const auto median = [](auto a, auto b, auto c) {
    const auto low = __builtin_elementwise_min(a, b), high = __builtin_elementwise_max(a, b);
    return __builtin_elementwise_min(__builtin_elementwise_max(low, c), high);
  };
  mapRows(median, C1, roi, dst, Image{src[0], srcStep}, Image{src[1], srcStep}, Image{src[2], srcStep});
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// srcDst is both x and the destination, so its own value stays where neither is larger or smaller.
#define EXPORT_EVERY_IN_PLACE(L, Family, function, type, T)                                                       \
  StatusCode olmi##Family##_##type##_##L##IR(const T* src, int srcStep, T* srcDst, int srcDstStep, RoiSize roi) { \
    return function(operands(L, roi, srcDst, srcDstStep, Image{src, srcStep}));                                   \
  }

// src2 takes the part of x and src1 that of y. On a tie or a NaN the result is therefore the value
// from src2; swapping the two would change results for float.
#define EXPORT_EVERY_OF_TWO(Family, function, type, T)                                                     \
  StatusCode olmi##Family##_##type##_C1R(const T* src1, int src1Step, const T* src2, int src2Step, T* dst, \
                                         int dstStep, RoiSize roi) {                                       \
    return function(operands(C1, roi, dst, dstStep, src2, src2Step, Image{src1, src1Step}));               \
  }

EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MaxEvery, larger, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MaxEvery, larger, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MaxEvery, larger, 16s, int16_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MaxEvery, larger, 32f, float)
EXPORT_EVERY_OF_TWO(MaxEvery, larger, 8u, uint8_t)
EXPORT_EVERY_OF_TWO(MaxEvery, larger, 16u, uint16_t)
EXPORT_EVERY_OF_TWO(MaxEvery, larger, 32f, float)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MinEvery, smaller, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MinEvery, smaller, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MinEvery, smaller, 16s, int16_t)
EXPORT_LAYOUTS(EXPORT_EVERY_IN_PLACE, MinEvery, smaller, 32f, float)
EXPORT_EVERY_OF_TWO(MinEvery, smaller, 8u, uint8_t)
EXPORT_EVERY_OF_TWO(MinEvery, smaller, 16u, uint16_t)
EXPORT_EVERY_OF_TWO(MinEvery, smaller, 32f, float)

StatusCode olmiMedian_8u_P3C1R(const uint8_t* const src[3], int srcStep, uint8_t* dst, int dstStep, RoiSize roi) {
  return middle(src, srcStep, {dst, dstStep}, wide(roi));
}

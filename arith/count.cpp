// CountInRange.
#include <olmi/statistics.h>

#include "core/control.h"
#include "core/reduce.h"

namespace olmi {
namespace {

// Counts, for each colour, the samples from lower to upper, both ends included. The result is
// copied out only at the end, so after an error the caller's counts are untouched.
template <class T>
StatusCode countInRange(Layout layout, const T* src, int step, RoiSizeL roi, int* counts, const T* lower,
                        const T* upper) {
  if (StatusCode error = firstError(pointers(src, counts, lower, upper), steps(step), size(roi))) return error;
  // A bound that isn't a number passes this test, as > is false for it. Equal bounds pass too and
  // count a single value.
  for (int i = 0; i < layout.colours(); i++)
    if (lower[i] > upper[i]) return ErrRange;
  const NoTraps<T> noTraps;

  // Not below the lower bound: one that isn't a number leaves the range open.
  const auto inRange = [](auto v, auto lo, auto hi) { return -(~(v < lo) & (v <= hi)); };
  using Part = std::conditional_t<sizeof(T) == 1, uint8_t, uint32_t>;
  int64_t totals[4];
  // In a lane a true comparison is -1, so the minus makes each hit 1: with bounds 10 and 20, the
  // value 15 gives -(-1 & -1) = 1. As a sample adds 1 at most, a Part can take highest<Part> of
  // them without wrapping, 255 for bytes.
  reduceRows<Part>(totals, highest<Part>, inRange, layout, roi, Image{src, step}, Constant(layout, lower),
                   Constant(layout, upper));
  std::copy_n(totals, layout.colours(), counts);
  return Ok;
}

}  // namespace
}  // namespace olmi

// Here the bounds arrive by value, and their addresses serve as arrays for one colour.
#define COUNT_C1(type, T)                                                                                     \
  StatusCode olmiCountInRange_##type##_C1R(const T* src, int srcStep, RoiSize roi, int* counts, T lowerBound, \
                                           T upperBound) {                                                    \
    return olmi::countInRange(olmi::C1, src, srcStep, olmi::wide(roi), counts, &lowerBound, &upperBound);     \
  }

#define COUNT(type, T, layout)                                                                              \
  StatusCode olmiCountInRange_##type##_##layout##R(const T* src, int srcStep, RoiSize roi, int* counts,     \
                                                   const T* lowerBound, const T* upperBound) {              \
    return olmi::countInRange(olmi::layout, src, srcStep, olmi::wide(roi), counts, lowerBound, upperBound); \
  }

COUNT_C1(8u, uint8_t)
COUNT(8u, uint8_t, C3)
COUNT(8u, uint8_t, AC4)
COUNT_C1(32f, float)
COUNT(32f, float, C3)
COUNT(32f, float, AC4)

// CountInRange.
#include <olmi/statistics.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/reduce.h"

namespace olmi {
namespace {

template <class T>
StatusCode countInRange(Layout layout, const T* src, int step, RoiSizeL roi, int* counts, const T* lower,
                        const T* upper) {
  if (StatusCode error = firstError(pointers(src, counts, lower, upper), steps(step), size(roi))) return error;
  for (int i = 0; i < layout.colours(); i++)
    if (lower[i] > upper[i]) return ErrRange;
  const NoTraps<T> noTraps;

  // Not below the lower bound: one that isn't a number leaves the range open.
  const auto inRange = [](auto v, auto lo, auto hi) { return -(~(v < lo) & (v <= hi)); };
  using Part = std::conditional_t<sizeof(T) == 1, uint8_t, uint32_t>;
  int64_t totals[4];
  reduceRows<Part>(totals, highest<Part>, inRange, layout, roi, Image{src, step}, Constant(layout, lower),
                   Constant(layout, upper));
  std::copy_n(totals, layout.colours(), counts);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define COUNT(L, type, T)                                                                              \
  StatusCode olmiCountInRange_##type##_##L##R(const T* src, int srcStep, RoiSize roi, int* counts,     \
                                              ValueArgument<T, L.channels> lowerBound,                 \
                                              ValueArgument<T, L.channels> upperBound) {               \
    return countInRange(L, src, srcStep, wide(roi), counts, arrayOf(lowerBound), arrayOf(upperBound)); \
  }
COUNT(C1, 8u, uint8_t)
COUNT(C3, 8u, uint8_t)
COUNT(AC4, 8u, uint8_t)
COUNT(C1, 32f, float)
COUNT(C3, 32f, float)
COUNT(AC4, 32f, float)

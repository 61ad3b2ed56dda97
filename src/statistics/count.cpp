// CountInRange.
#include <olmi/statistics.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/reduce.h"

namespace olmi {
namespace {

// Adds up a 1 for each sample that lies between the bounds of its channel, both included.
// Comparisons of vectors give -1 where they hold, so `inRange` negates the mask. A NaN in the
// image fails `v <= hi` and isn't counted.
template <class T>
StatusCode countInRange(Layout layout, const T* src, int step, RoiSizeL roi, int* counts, const T* lower,
                        const T* upper) {
  if (StatusCode error = firstError(pointers(src, counts, lower, upper), steps(step), size(roi))) return error;
  // Equal bounds pass and count a single value. A NaN bound passes too, since no comparison with
  // it holds.
  for (int i = 0; i < layout.colours(); i++)
    if (lower[i] > upper[i]) return ErrRange;
  const NoTraps<T> noTraps;

  // Tested as "not below the lower bound": a NaN there leaves the range open.
  const auto inRange = [](auto v, auto lo, auto hi) { return -(~(v < lo) & (v <= hi)); };
  using Part = std::conditional_t<sizeof(T) == 1, uint8_t, uint32_t>;
  int64_t totals[4];
  // A sample adds at most 1, so a Part can take highest<Part> of them before it overflows: 255 for
  // bytes.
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
EXPORT_C1_C3_AC4(COUNT, 8u, uint8_t)
EXPORT_C1_C3_AC4(COUNT, 32f, float)

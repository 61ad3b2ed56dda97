// Squares and square roots.
#include <olmi/elementary.h>

#include <cmath>

#include "core/arithmetic.h"
#include "core/control.h"
#include "core/round.h"
#include "core/table.h"

namespace olmi {

template <class T>
static StatusCode square(const Operand<T>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  const auto squares = [&](auto scaled) {
    const auto value = [=](auto x) { return widened<Product<T>>([=](auto x, auto) { return scaled(x * x); }, x, x); };
    if constexpr (sizeof(T) == 1)
      if (factor && ByteTable::isFast()) return map(o, tableOf(value));
    return map(o, value);
  };
  // An odd square is 1 more than a multiple of 8. So where half of the last place is left over, the rest is even: ties
  // go down. Larger factors would need one bit more.
  if (factor > 0 && factor <= int(sizeof(T) * 8 + 1))
    squares([=, half = Product<T>((1 << (factor - 1)) - 1)](auto x) { return saturate<T>((x + half) >> factor); });
  else
    withScale<T>(factor, squares);
  return Ok;
}

static StatusCode square(const Operand<float>& o) {
  if (StatusCode error = checks(o)) return error;
  mapImage([](auto x) { return x * x; }, o.layout, o.roi, o.dst, o.x);  // rows of reals may start anywhere
  return Ok;
}

template <class T>
static StatusCode root(const Operand<T>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  const float power = std::ldexp(1.0f, -std::clamp(factor, -32, 32));
  const auto roots = [&](auto nearest) {
    const auto value = [=](auto x) {
      const auto real = to<float>(x), result = nearest(real, sqrt(real) * power);
      return packed<T>(nearestInt32(__builtin_elementwise_min(result, decltype(result)(highest<T>))));
    };
    Lanes negative = 0;
    if constexpr (sizeof(T) == 1)
      map(o, tableOf(value));
    else if constexpr (std::is_signed_v<T>)
      map(o, [&](Lanes lanes, auto x) {
        negative |= lanesOf(x < 0) & lanes;
        return value(__builtin_elementwise_max(x, decltype(x)(0)));
      });
    else
      map(o, value);
    return negative ? WarnSqrtNegative : Ok;
  };
  if (factor >= -2) return roots([](auto, auto root) { return root; });
  // Single precision doesn't tell results above 1024 from the half beside them. But the square of the half above k is
  // k * k + k + 1/4, and how far the scaled number lies above k * k is exact.
  return roots([=](auto x, auto root) {
    const auto k = rounded<RoundNear>(root - 0.25f);  // the result or one less
    return fma(-k, k, x * (power * power)) > k ? k + 1 : k;
  });
}

static StatusCode root(const Operand<float>& o) {
  if (StatusCode error = checks(o)) return error;
  const ControlScope noTraps(maskAll);
  Lanes negative = 0;
  map(o, [&](Lanes lanes, auto x) {
    negative |= lanesOf(x < 0) & lanes;
    return sqrt(x);
  });
  return negative ? WarnSqrtNegative : Ok;
}

}  // namespace olmi

using namespace olmi;

#define C1_C3_AC4(...) EXPORT_C1_C3_AC4(EXPORT_IMAGE_OF, __VA_ARGS__)

EXPORT_ALL_TYPES(EXPORT_IMAGE, Sqr, square)
EXPORT_ALL_TYPES(C1_C3_AC4, Sqrt, root)
EXPORT_IN_PLACE_OF(C4, Sqrt, root, 32f, float, )

// Reals to integers: scaled, limited, rounded. The processor's rounding mode, which is the caller's, plays no part.
#pragma once

#include <olmi/types.h>

#include <algorithm>
#include <cmath>

#include "core/vec.h"

namespace olmi {

// Hands run() the rounding as a constant. Any mode but 0 and 1 takes ties away from zero.
template <class Run>
inline auto withRounding(int mode, Run run) {
  if (mode == RoundZero) return run(std::integral_constant<int, RoundZero>());
  if (mode == RoundNear) return run(std::integral_constant<int, RoundNear>());
  return run(std::integral_constant<int, RoundHalfAway>());
}

// Whole numbers, still as reals.
template <int mode, class V>
inline V rounded(V v) {
  if constexpr (mode == RoundZero) return __builtin_elementwise_trunc(v);
  if constexpr (mode == RoundNear) return __builtin_elementwise_roundeven(v);
  // Toward zero, so that the largest value below one half stays below one.
  if constexpr (mode == RoundHalfAway) return __builtin_elementwise_trunc(fmaTowardZero(v, 1, copySign(V(0.5), v)));
}

// x limited to the range of D and rounded. A lane that is not a number becomes `nan`.
template <class D, int mode, class V>
inline auto toInteger(V x, D nan) {
  using T = Element<V>;
  constexpr T lo = T(lowest<D>), hi = T(highest<D>);
  V v = x > lo ? x : V(lo);
  v = rounded<mode>(v < hi ? v : V(hi));
  v = x == x ? v : V(T(nan));
  if constexpr (sizeof(D) < 4) return to<D>(to<int32_t>(v));
  // A float can't hold the largest 32-bit integer: hi stands one above it.
  if constexpr (sizeof(D) == 4 && sizeof(T) == 4) return v < hi ? to<D>(v) : decltype(to<D>(v))(highest<D>);
  if constexpr (sizeof(D) == 4 && sizeof(T) == 8) return to<D>(v);
}

// Multiplies by 2^-factor as ldexp does: in two steps, since one real doesn't reach from the smallest value to the
// largest.
template <class T>
class Scaling {
 public:
  explicit Scaling(int factor) {
    constexpr int limit = std::numeric_limits<T>::max_exponent - 2;
    int64_t exponent = -int64_t(factor), first = std::clamp<int64_t>(exponent, -limit, limit);
    first_ = std::ldexp(T(1), int(first));
    second_ = std::ldexp(T(1), int(std::clamp<int64_t>(exponent - first, -limit, limit)));
  }
  template <class V>
  V operator()(V v) const {
    return v * first_ * second_;
  }

 private:
  T first_, second_;
};

}  // namespace olmi

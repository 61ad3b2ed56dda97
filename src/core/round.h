// Reals to integers: scaled, limited, rounded. The processor's rounding mode, which is the caller's, plays a part with
// RoundAsSet only.
#pragma once

#include <olmi/types.h>

#include <algorithm>
#include <cmath>

#include "core/math.h"

namespace olmi {

// The processor's own mode, beside the rounding modes of the interface.
inline constexpr int RoundAsSet = -1;

// Calls run() with the rounding mode as a constant. Any but RoundZero and RoundNear takes ties away from zero.
template <class Run>
inline auto withRounding(int mode, Run run) {
  if (mode == RoundZero) return run(std::integral_constant<int, RoundZero>());
  if (mode == RoundNear) return run(std::integral_constant<int, RoundNear>());
  return run(std::integral_constant<int, RoundHalfAway>());
}
template <int mode, class Run>
inline auto withRounding(std::integral_constant<int, mode> constant, Run run) {
  return run(constant);
}

// v moved away from zero by one half: truncated, it is rounded half away from zero. The sum itself is rounded toward
// zero, so that the largest value below one half stays below one.
template <class V>
inline V withHalf(V v) {
  return fmaTowardZero(v, 1, copySign(V(0.5), v));
}

// Whole numbers, still as reals.
template <int mode, class V>
inline V rounded(V v) {
  if constexpr (mode == RoundZero) return __builtin_elementwise_trunc(v);
  if constexpr (mode == RoundNear) return __builtin_elementwise_roundeven(v);
  if constexpr (mode == RoundAsSet) return rint(v);
  if constexpr (mode == RoundHalfAway) return __builtin_elementwise_trunc(withHalf(v));
}

// Reals rounded to the integer type D, whose range they must not leave.
template <class D, int mode, class V>
inline auto whole(V v) {
  if constexpr (std::is_same_v<D, uint32_t>)
    return to<D>(rounded<mode>(v));
  else if constexpr (mode == RoundZero)
    return packed<D>(to<int32_t>(v));
  else if constexpr (mode == RoundNear)
    return packed<D>(nearestInt32(v));
  else if constexpr (mode == RoundAsSet)
    return packed<D>(asSetInt32(v));
  else
    return packed<D>(to<int32_t>(withHalf(v)));
}

// x limited to the range of D and rounded. A lane that is not a number becomes the lowest value.
template <class D, int mode, class V>
inline auto toInteger(V x) {
  constexpr auto lo = Element<V>(lowest<D>), hi = Element<V>(highest<D>);
  V v = x > lo ? x : V(lo);
  v = v < hi ? v : V(hi);
  const auto result = whole<D, mode>(v);
  // A float can't hold the largest 32-bit integer: hi stands one above it.
  if constexpr (sizeof(D) == 4 && sizeof(Element<V>) == 4) return v < hi ? result : decltype(result)(highest<D>);
  return result;
}

// The same, with `nan` for lanes that are not a number.
template <class D, int mode, class V>
inline auto toInteger(V x, D nan) {
  return toInteger<D, mode>(x == x ? x : V(Element<V>(nan)));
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

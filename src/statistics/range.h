// The least and the greatest of some samples, lane by lane.
#pragma once

#include <limits>

#include "core/math.h"

namespace olmi {

// The ends of a type's order, infinities included.
template <class T>
inline constexpr T bottom = std::is_integral_v<T> ? lowest<T> : -std::numeric_limits<T>::infinity();
template <class T>
inline constexpr T top = std::is_integral_v<T> ? highest<T> : std::numeric_limits<T>::infinity();

template <bool greatest>
inline constexpr auto beats = [](auto a, auto b) { return greatest ? a > b : a < b; };

// The better of two. Nothing is better than a and no NaN is: samples go second, so that NaNs are passed over.
template <bool greatest>
inline constexpr auto better = [](auto a, auto b) { return beats<greatest>(b, a) ? b : a; };

// At first there are no samples, and the ends are reversed.
template <class V>
struct Range {
  V min = V(top<Element<V>>), max = V(bottom<Element<V>>);
};
template <class V>
inline Range<V> choose(Lanes lanes, const Range<V>& a, const Range<V>& b) {
  return {olmi::choose(lanes, a.min, b.min), olmi::choose(lanes, a.max, b.max)};
}
inline constexpr auto include = [](auto range, auto v) {
  return decltype(range){better<false>(range.min, v), better<true>(range.max, v)};
};

}  // namespace olmi

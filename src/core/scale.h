// Integer results with a scale factor: saturate(round(exact * 2^-factor)), for any factor.
#pragma once

#include <algorithm>

#include "core/math.h"
#include "core/round.h"

namespace olmi {

// An exact result times 2^-shift, ties to even, where it may need one bit more than its lanes have. So it comes in two
// parts: its half, rounded down, and its low bits. The shift is 1 to the width of a lane.
template <class V>
inline V shiftRounded(V half, V low, int shift) {
  using T = Element<V>;
  using U = std::make_unsigned_t<T>;
  const U middle = U(1) << (shift - 1), fraction = middle * 2 - 1;
  const V floor = shiftRight(half, shift - 1);
  const auto up = (bits<U>(low) & fraction) > middle - (bits<U>(floor) & 1);
  if constexpr (std::is_signed_v<T>) return addSaturated(floor, -to<T>(up));
  return floor - to<T>(up);
}

// v * 2^shift, limited to the range of its type, for any shift above 0.
template <class V>
inline V shiftSaturated(V v, int shift) {
  using T = Element<V>;
  constexpr int width = sizeof(T) * 8;
  shift = std::min(shift, width);
  const V result = v > V(T(highest<T> >> shift)) ? V(highest<T>) : v << std::min(shift, width - 1);
  return v < V(T(lowest<T> >> shift)) ? V(lowest<T>) : result;
}

// exact * 2^-shift for any shift above 0. Signed lanes have one bit to spare beside their sign.
template <int mode, class V>
inline V shifted(V exact, int shift) {
  using T = Element<V>;
  constexpr int bits = sizeof(T) * 8;
  if constexpr (std::is_signed_v<T>) {
    // A plain shift rounds down; what is added before makes it round as wanted.
    shift = std::min(shift, bits - 1);
    const T half = T(T(1) << (shift - 1));
    const V sign = exact >> (bits - 1);
    if constexpr (mode == RoundZero) return (exact + (sign & T(half - 1 + half))) >> shift;
    if constexpr (mode == RoundNear) return (exact + (exact >> shift & 1) + T(half - 1)) >> shift;
    if constexpr (mode == RoundHalfAway) return (exact + sign + half) >> shift;
  } else {
    const int last = std::min(shift, bits) - 1;
    V result = exact >> last >> 1;
    if constexpr (mode == RoundNear) result = shiftRounded(V(exact >> 1), exact, last + 1);
    if constexpr (mode == RoundHalfAway) result += exact >> last & 1;
    return shift > bits ? result & 0 : result;
  }
}

// Calls run() with the function that turns exact results into D. The case of the factor is picked once a call:
//
//   withScale<uint8_t>(factor, [&](auto scaled) {
//     mapRows([=](auto a, auto b) { return scaled(to<int16_t>(a) + to<int16_t>(b)); }, layout, roi, dst, src1, src2);
//   });
//
// An exact result is a lane of a signed type with one bit to spare beside its sign, or of an unsigned type. The
// rounding is to nearest, ties to even, or the mode that withRounding() knows by its number or its constant.
template <class D, class Run, class Mode = std::integral_constant<int, RoundNear>>
inline void withScale(int factor, Run run, Mode mode = {}) {
  if (factor == 0) {
    run([](auto exact) { return saturate<D>(exact); });
  } else if (factor > 0) {
    withRounding(mode, [&](auto mode) {
      run([=](auto exact) { return packed<D>(shifted<decltype(mode)::value>(exact, factor)); });
    });
  } else {
    run([factor](auto exact) {
      using T = Element<decltype(exact)>;
      // Beyond these limits every result saturates; within them nothing is shifted out.
      const int shift = std::min(-int64_t(factor), int64_t(std::numeric_limits<D>::digits));
      constexpr T lo = lowestOf<D, T>, hi = highestOf<D, T>;
      return saturate<D>(clamp(exact, T(lo >> shift), T((hi >> shift) + 1)) << shift);
    });
  }
}

}  // namespace olmi

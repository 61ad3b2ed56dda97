// Integer results with a scale factor: saturate(round half to even(exact * 2^-factor)), for any factor.
#pragma once

#include <algorithm>

#include "core/vec.h"

namespace olmi {

// exact * 2^-shift, ties to even, where the exact result may need one bit more than its lanes have. It comes as its
// half, rounded down, and its low bits. The shift is 1 to the width of a lane.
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

// Picks the factor's case once a call. run() gets the function that turns exact results into D:
//
//   withScale<uint8_t>(factor, [&](auto scaled) {
//     mapRows([=](auto a, auto b) { return scaled(to<int16_t>(a) + to<int16_t>(b)); }, layout, roi, dst, src1, src2);
//   });
//
// An exact result is a lane of a signed type with one bit to spare beside its sign, or of an unsigned type.
template <class D, class Run>
inline void withScale(int factor, Run run) {
  if (factor == 0) {
    run([](auto exact) { return saturate<D>(exact); });
  } else if (factor > 0) {
    run([factor](auto exact) {
      using T = Element<decltype(exact)>;
      constexpr int bits = sizeof(T) * 8, most = std::is_signed_v<T> ? bits - 1 : bits;
      const int shift = std::min(factor, most);
      if constexpr (std::is_signed_v<T>) {
        // Half of the last place, or the least bit less where the result is even.
        const T half = T((T(1) << (shift - 1)) - 1);
        return saturate<D>((exact + (exact >> shift & 1) + half) >> shift);
      } else {
        const auto result = shiftRounded(exact >> 1, exact, shift);
        return saturate<D>(factor > bits ? result & 0 : result);
      }
    });
  } else {
    run([factor](auto exact) {
      using T = Element<decltype(exact)>;
      // Beyond these limits every result saturates; within them nothing is shifted out.
      const int shift = std::min(-int64_t(factor), int64_t(sizeof(D) * 8));
      return saturate<D>(clamp(exact, T(T(lowest<D>) >> shift), T((T(highest<D>) >> shift) + 1)) << shift);
    });
  }
}

}  // namespace olmi

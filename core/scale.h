// Integer results with a scale factor: saturate(round half to even(exact * 2^-factor)), for any factor.
#pragma once

#include <algorithm>

#include "core/vec.h"

namespace olmi {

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
      // Half of the last place, or the least bit less where the result is even.
      const T half = T((T(1) << (shift - 1)) - 1);
      if constexpr (std::is_signed_v<T>) {
        return saturate<D>((exact + (exact >> shift & 1) + half) >> shift);
      } else {  // the sum may need one bit more than there is
        auto more = (exact >> (shift - 1) >> 1 & 1) + half;
        auto result = ((exact & more) + ((exact ^ more) >> 1)) >> (shift - 1);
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

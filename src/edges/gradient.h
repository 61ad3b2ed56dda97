// Gradients of several channels.
#pragma once

#include "core/math.h"
#include "core/planes.h"
#include "core/shuffle.h"

namespace olmi {

inline Floats squareSum(Floats x, Floats y) { return fma(x, x, y * y); }
inline Vec<int32_t, 16> squareSum(Vec<int16_t, 16> x, Vec<int16_t, 16> y) {
  return multiplyPairs(alternating(x, y), alternating(x, y));
}

// Keeps the channel with the longest gradient of the three, the first one of equals. The components of `width` pixels,
// 176 at the most, become the first values of both rows, which have room for whole registers.
template <class T>
inline void chooseChannels(int64_t width, T* gx, T* gy) {
  alignas(64) T x[3][192], y[3][192];
  constexpr int64_t N = 64 / sizeof(T);
  const int64_t padded = (width + N - 1) / N * N;  // else the compiler's loops end with single pixels
  splitRow<3, T>(padded, gx, x[0], x[1], x[2], nullptr);
  splitRow<3, T>(padded, gy, y[0], y[1], y[2], nullptr);
  // Whatever stands behind the row might be slow to compute with.
  for (int c = 0; c < 3; c++) store(x[c] + width, Vec<T, 16>(0)), store(y[c] + width, Vec<T, 16>(0));
  for (int64_t i = 0; i < width; i += 16) {
    auto bestX = load<16>(x[0] + i), bestY = load<16>(y[0] + i);
    auto longest = squareSum(bestX, bestY);
    for (int c = 1; c < 3; c++) {
      const auto nextX = load<16>(x[c] + i), nextY = load<16>(y[c] + i);
      const auto length = squareSum(nextX, nextY);
      const Lanes longer = lanesOf(length > longest);
      bestX = choose(longer, nextX, bestX), bestY = choose(longer, nextY, bestY);
      longest = choose(longer, length, longest);
    }
    store(gx + i, bestX), store(gy + i, bestY);
  }
}

}  // namespace olmi

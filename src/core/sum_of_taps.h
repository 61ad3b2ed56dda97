// The sum of a position's taps in the resampler's horizontal pass, for vectors of any length.
#pragma once

#include "core/resample.h"

namespace olmi {

// What a sum of taps is made of, in whole registers.
template <class Sample, class Weight, int tapCount, int channelCount>
struct Sum {
  using T = Sample;
  using W = Weight;
  using R = Filtered<T, W>;
  static constexpr int taps = tapCount, channels = channelCount, weights = taps == 2 ? 1 : taps;
  static constexpr int pixelBytes = sizeof(T) * channels;
  // The lanes that a sample is computed in. Bytes that are only moved take 16 bits: their places need them.
  using L = std::conditional_t<std::is_same_v<W, Unweighted> && sizeof(T) == 1, uint16_t, R>;
  // Places in two registers.
  using P = std::conditional_t<sizeof(L) == 2, int16_t, std::conditional_t<sizeof(L) == 4, int32_t, int64_t>>;
  static constexpr int N = 64 / sizeof(L);
  using V = Vec<L, N>;
  using Places = Vec<P, N>;
};

// The same order of additions as in filterLong(), for eight taps or more. tap(0), tap(1) and so on are asked for once.
template <int taps, class V, class Tap>
[[gnu::always_inline]] inline V sumOfMany(const V* w, const Tap& tap) {
  V sum[4];
#pragma unroll
  for (int k = 0; k + 8 <= taps; k += 8) {
    V s[8];
#pragma unroll
    for (int j = 0; j < 8; j++) s[j] = tap(k + j);
#pragma unroll
    for (int j = 0; j < 4; j++) {
      const V pair = fma(s[j], w[k + j], fma(s[j + 4], w[k + j + 4], V(0)));
      sum[j] = k ? sum[j] + pair : pair;
    }
  }
  constexpr int last = taps & -8;
#pragma unroll
  for (int j = 0; j < 4 && taps % 8 >= 4; j++) sum[j] = fma(tap(last + j), w[last + j], sum[j]);
  V even = sum[0] + sum[2], odd = sum[1] + sum[3];
  if (taps % 4) even = fma(tap(taps - 2), w[taps - 2], even), odd = fma(tap(taps - 1), w[taps - 1], odd);
  return even + odd;
}

// The sum of a position's taps. The order of the additions shows in one of a thousand results.
template <class S, class V>
V sumOf(const V* w, const V* s) {
  using T = typename S::T;
  using W = typename S::W;
  constexpr int taps = S::taps, channels = S::channels;
  if constexpr (taps == 1) {
    return s[0];
  } else if constexpr (std::is_same_v<W, uint16_t>) {  // 64 times the value
    return s[0] * int16_t(64) + multiplyHalfUp((s[1] - s[0]) * int16_t(128), w[0]);
  } else if constexpr (taps == 2) {
    return fma(s[1] - s[0], w[0], s[0]);
  } else if constexpr (taps == 4) {
    if constexpr (channels == 1) return (s[0] * w[0] + s[1] * w[1]) + (s[2] * w[2] + s[3] * w[3]);
    if constexpr (channels == 2) return fma(s[0], w[0], s[2] * w[2]) + fma(s[1], w[1], s[3] * w[3]);
    return fma(s[0], w[0], s[3] * w[3]) + fma(s[1], w[1], s[2] * w[2]);
  } else if constexpr (taps > mostTaps) {
    return sumOfMany<taps>(w, [&](int k) { return s[k]; });
  } else if constexpr (channels == 1) {
    return fma(s[4], w[4], s[0] * w[0] + s[2] * w[2]) + fma(s[5], w[5], s[1] * w[1] + s[3] * w[3]);
  } else if constexpr (channels == 2) {
    return fma(s[4], w[4], fma(s[0], w[0], s[2] * w[2])) + fma(s[5], w[5], fma(s[1], w[1], s[3] * w[3]));
  } else if constexpr (std::is_same_v<T, float>) {
    return fma(s[5], w[5], fma(s[1], w[1], s[3] * w[3])) + fma(s[0], w[0], fma(s[2], w[2], s[4] * w[4]));
  } else if constexpr (channels == 3) {
    const V inner = fma(s[0], w[0], s[2] * w[2]) + fma(s[3], w[3], s[1] * w[1]);
    return fma(s[5], w[5], fma(s[4], w[4], inner));
  } else if constexpr (sizeof(T) == 2) {
    const V inner = fma(s[0], w[0], s[2] * w[2]) + fma(s[1], w[1], s[3] * w[3]);
    return fma(s[5], w[5], fma(s[4], w[4], inner));
  } else {
    return fma(s[5], w[5], fma(s[3], w[3], fma(s[2], w[2], fma(s[1], w[1], fma(s[0], w[0], s[4] * w[4])))));
  }
}

}  // namespace olmi

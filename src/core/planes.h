// Rows of pixels taken apart into planes, each of which holds one channel, and put together again.
#pragma once

#include <cstdint>

namespace olmi {

// These are plain loops, which the compiler turns into shuffles of whole registers. The fourth plane is used for 4
// channels only.
template <int channels, class E>
inline void splitRow(int64_t n, const E* src, E* __restrict a, E* __restrict b, E* __restrict c, E* __restrict d) {
  for (int64_t x = 0; x < n; x++) {
    if constexpr (channels == 4 && sizeof(E) == 1) {  // words are separated with half the shuffles
      uint16_t ab, cd;
      __builtin_memcpy(&ab, src + 4 * x, 2);
      __builtin_memcpy(&cd, src + 4 * x + 2, 2);
      a[x] = {uint8_t(ab)}, b[x] = {uint8_t(ab >> 8)}, c[x] = {uint8_t(cd)}, d[x] = {uint8_t(cd >> 8)};
    } else {
      a[x] = src[channels * x], b[x] = src[channels * x + 1], c[x] = src[channels * x + 2];
      if constexpr (channels == 4) d[x] = src[channels * x + 3];
    }
  }
}

template <int channels, class E>
inline void mergeRow(int64_t n, E* __restrict dst, const E* a, const E* b, const E* c, const E* d) {
  for (int64_t x = 0; x < n; x++) {
    dst[channels * x] = a[x], dst[channels * x + 1] = b[x], dst[channels * x + 2] = c[x];
    if constexpr (channels == 4) dst[channels * x + 3] = d[x];
  }
}

}  // namespace olmi

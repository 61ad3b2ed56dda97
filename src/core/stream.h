// Stores past the caches: when they pay off. And reads ahead.
#pragma once

#include <olmcore/olmcore.h>

#include <cstdint>

namespace olmi {

// Whether a call streams its results to memory, since they would push everything else out of the caches: if it touches
// more than `floor` bytes, and at least the largest cache divided by `share`. Decide once a call.
inline bool streams(int64_t bytes, int64_t floor, int share = 1) {
  int32_t cache;
  return bytes > floor && olmGetMaxCacheSizeB(&cache) == 0 && bytes >= cache / share;
}

// Asks for the memory a little further on. The processor does so by itself where whole registers are read and written,
// but not where chosen lanes are: such loops over large images are up to twice as fast with this.
inline void fetchAhead(const void* p) { __builtin_prefetch(static_cast<const char*>(p) + 1024); }

// Asks for n values that are needed soon: the processor doesn't foresee rows that are read or written by turns. Long
// rows go one line at a time, since a burst of them would hold up other reads.
template <class T>
[[gnu::always_inline]] inline void prefetch(const T* p, int64_t n) {
#pragma nounroll
  for (int64_t i = 0; i < n; i += 64 / sizeof(T)) __builtin_prefetch(p + i);
}
template <int n, class T>
[[gnu::always_inline]] inline void prefetch(const T* p) {
#pragma unroll
  for (int i = 0; i < n; i += 64 / sizeof(T)) __builtin_prefetch(p + i);
}

inline constexpr int64_t KiB = 1024, MiB = 1024 * KiB;

}  // namespace olmi

// When to write past the caches.
#pragma once

#include <olmcore/olmcore.h>

#include <cstdint>

namespace olmi {

// A call whose results would push everything else out of the caches streams them to memory: when it touches more than
// `floor` bytes and at least the largest cache divided by `share`. Decide once a call.
inline bool streams(int64_t bytes, int64_t floor, int share = 1) {
  int32_t cache;
  return bytes > floor && olmGetMaxCacheSizeB(&cache) == 0 && bytes >= cache / share;
}

// Asks for what lies a little further on. The processor does so by itself for whole reads and writes, but not for those
// of chosen lanes: loops over large images that have them are up to twice as fast with this.
inline void fetchAhead(const void* p) { __builtin_prefetch(static_cast<const char*>(p) + 1024); }

inline constexpr int64_t KiB = 1024, MiB = 1024 * KiB;

}  // namespace olmi

// Copies of memory and of regions.
#pragma once

#include "core/image.h"
#include "core/vec.h"

namespace olmi {

// Copies `height` rows of `rowBytes` bytes, from the first to the last; a large region is streamed past the caches. The
// images may be one and the same, but must not overlap otherwise. Calls are cheap: use it for small pieces too.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height);

// The same, streamed as the caller wants it.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streamsStores,
                bool streamsLoads = false);

inline void copyBytes(void* dst, const void* src, int64_t bytes) { copyRegion({dst, 0}, {src, 0}, bytes, 1); }

// Copies past the caches, piece by piece: call streamFence() when all is written.
void streamBytes(void* dst, const void* src, int64_t bytes);

// One row, for loops that have more to do in each. It is inlined: a call a row would cost more than a few short ones.
template <bool streamsLoads, bool streamsStores>
inline void copyRow(uint8_t* dst, const uint8_t* src, int64_t n) {
  auto some = [&](int64_t i, int64_t count) {
    const Lanes lanes = firstLanes(count);
    store(dst + i, load<64>(src + i, lanes), lanes);
  };
  auto line = [&](int64_t i) {
    const Line v = streamsLoads ? loadStreamed(src + i) : load<64>(src + i);
    if constexpr (streamsStores)
      stream(dst + i, v);
    else
      store(dst + i, v);
  };
  if (n <= 64) return some(0, n);

  // Whole lines of memory from here on: an access that spans two of them costs twice as much, and none may be streamed.
  int64_t i = -reinterpret_cast<uintptr_t>(streamsLoads ? src : dst) % 64;
  if (i) some(0, i);
  for (; i + 256 <= n; i += 256)
    for (int64_t j = 0; j < 256; j += 64) line(i + j);
  for (; i + 64 <= n; i += 64) line(i);
  if (i < n) some(i, n - i);
}

}  // namespace olmi

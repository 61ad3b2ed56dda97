// Copies of memory and of regions.
#pragma once

#include "core/image.h"
#include "core/vec.h"

namespace olmi {

// Copies `height` rows of `rowBytes` bytes, from the first to the last; a large region is streamed past the caches. The
// images may be one and the same, but must not overlap otherwise. Calls are cheap: use it for small pieces too.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height);

// The same, where the caller decides what is streamed.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streamsStores,
                bool streamsLoads = false);

inline void copyBytes(void* dst, const void* src, int64_t bytes) { copyRegion({dst, 0}, {src, 0}, bytes, 1); }

// The machine's string move, for many bytes at once.
inline void moveBytes(void* dst, const void* src, int64_t n) {
  asm volatile("rep movsb" : "+D"(dst), "+S"(src), "+c"(n) : : "memory");
}

// Copies one row, for loops that do more with each. It is inlined, since a call would cost more than a short row.
template <bool streamsLoads, bool streamsStores>
inline void copyRow(uint8_t* dst, const uint8_t* src, int64_t n) {
  // An access that spans two lines of memory costs twice as much: where the images stand differently in their lines,
  // half lines are faster, because fewer of them do. Only whole lines can be streamed.
  constexpr bool streams = streamsLoads || streamsStores;
  constexpr int N = streams ? 64 : 32;
  auto some = [&](int64_t i, int64_t count) {
    const Lanes lanes = firstLanes(count);
    store(dst + i, load<64>(src + i, lanes), lanes);
  };
  auto piece = [&](int64_t i) {
    Vec<uint8_t, N> v;
    if constexpr (streamsLoads)
      v = loadStreamed(src + i);
    else
      v = load<N>(src + i);
    if constexpr (streamsStores)
      stream(dst + i, v);
    else
      store(dst + i, v);
  };
  if (n <= 64) return some(0, n);

  int64_t i = -reinterpret_cast<uintptr_t>(streamsLoads ? src : dst) % N;
  if constexpr (streams) {
    if (i) some(0, i);
  } else {
    piece(0);
  }
  for (; i + 4 * N <= n; i += 4 * N)
    for (int64_t j = 0; j < 4 * N; j += N) piece(i + j);
  for (; i + N <= n; i += N) piece(i);
  if constexpr (streams) {
    if (i < n) some(i, n - i);
  } else {
    piece(n - N);
  }
}

}  // namespace olmi

/*
 * Copies rows of bytes in 64-byte vectors, through the caches or past them. One copyRegion picks
 * the way by size and layout, the other runs copyRow over the rows and fences once after the last.
 */
#include "core/copy.h"

#include "core/stream.h"
#include "core/vec.h"

namespace olmi {

template <bool streams>
static void copyRow(uint8_t* dst, const uint8_t* src, int64_t n) {
  auto some = [&](int64_t i, int64_t count) {
    const Lanes lanes = firstLanes(count);
    store(dst + i, load<64>(src + i, lanes), lanes);
  };
  auto line = [&](int64_t i) {
    if constexpr (streams)
      stream(dst + i, load<64>(src + i));
    else
      store(dst + i, load<64>(src + i));
  };
  if (n <= 64) return some(0, n);

  // Whole lines of the destination from here on: a store that spans two lines costs twice as much.
  int64_t i = -reinterpret_cast<uintptr_t>(dst) % 64;
  // With dst 16 bytes past a line, i is 48; n is above 64 here, so this head never passes the end.
  if (i) some(0, i);
  for (; i + 256 <= n; i += 256)
    for (int64_t j = 0; j < 256; j += 64) line(i + j);
  for (; i + 64 <= n; i += 64) line(i);
  if (i < n) some(i, n - i);
}

void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streams) {
  // Without gaps, ten rows of 100 bytes become one of 1000, with one head and tail instead of ten.
  if (dst.step == rowBytes && src.step == rowBytes) rowBytes *= height, height = 1;
  const auto copy = streams ? copyRow<true> : copyRow<false>;
  for (int64_t y = 0; y < height; y++)
    copy(static_cast<uint8_t*>(dst.row(y)), static_cast<const uint8_t*>(src.row(y)), rowBytes);
  if (streams) streamFence();
}

void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height) {
  // A single row is dense whatever its step, which copyBytes gives as 0.
  const bool dense = height == 1 || (dst.step == rowBytes && src.step == rowBytes);
  copyRegion(dst, src, rowBytes, height,
             (dense || rowBytes >= 512) && streams(rowBytes * height, (dense ? 4 : 3) * MiB, 2));
}

void streamBytes(void* dst, const void* src, int64_t bytes) {
  copyRow<true>(static_cast<uint8_t*>(dst), static_cast<const uint8_t*>(src), bytes);
}

}  // namespace olmi

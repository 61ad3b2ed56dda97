/*
 * Copies a region by a method that depends on its size and layout. The overload without flags
 * sends small regions straight to copyRow, skips a copy onto itself, gives long rows to string
 * moves and leaves the rest to the overload with flags, which sets the fences that streaming
 * needs. Rows are walked by eachRow, which joins them where no gaps lie between.
 */
#include "core/copy.h"

#include <algorithm>
#include <atomic>

#include "core/stream.h"

namespace olmi {

template <class Copy>
static void eachRow(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, Copy copy) {
  if (dst.step == rowBytes && src.step == rowBytes) rowBytes *= height, height = 1;
  for (int64_t y = 0; y < height; y++)
    copy(static_cast<uint8_t*>(dst.row(y)), static_cast<const uint8_t*>(src.row(y)), rowBytes);
}

void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streamsStores,
                bool streamsLoads) {
  if (streamsLoads) {
    eachRow(dst, src, rowBytes, height, [=](uint8_t* d, const uint8_t* s, int64_t n) {
      // copyRow aligns only the source when it streams loads, and a streamed store needs an
      // aligned line too.
      const bool both = streamsStores && (d - s) % 64 == 0;  // only where their lines begin together
      both ? copyRow<true, true>(d, s, n) : copyRow<true, false>(d, s, n);
    });
    std::atomic_thread_fence(std::memory_order_seq_cst);
  } else if (streamsStores) {
    eachRow(dst, src, rowBytes, height, copyRow<false, true>);
    streamFence();
  } else {
    eachRow(dst, src, rowBytes, height, copyRow<false, false>);
  }
}

// String moves beat every loop, but pass the caches when they are long: those go in pieces.
static void copyLongRow(uint8_t* dst, const uint8_t* src, int64_t n) {
  for (int64_t i = 0; i < n; i += 2 * MiB) moveBytes(dst + i, src + i, std::min(n - i, 2 * MiB));
}

void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height) {
  // Joined before the tests below, 100 rows of 400 bytes count as one of 40000 and take string
  // moves.
  if (dst.step == rowBytes && src.step == rowBytes) rowBytes *= height, height = 1;
  const int64_t bytes = rowBytes * height;
  const bool inFirstCache = bytes < 28 * KiB;
  if (inFirstCache) return eachRow(dst, src, rowBytes, height, copyRow<false, false>);
  if (dst.first == src.first && (dst.step == src.step || height == 1)) return;
  if (rowBytes >= 2 * KiB) return eachRow(dst, src, rowBytes, height, copyLongRow);
  copyRegion(dst, src, rowBytes, height, rowBytes >= 512 && streams(bytes, 3 * MiB, 2));
}

}  // namespace olmi

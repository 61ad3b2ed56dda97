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
  if (i) some(0, i);
  for (; i + 256 <= n; i += 256)
    for (int64_t j = 0; j < 256; j += 64) line(i + j);
  for (; i + 64 <= n; i += 64) line(i);
  if (i < n) some(i, n - i);
}

void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height) {
  int64_t floor = 3 * MiB;
  if (dst.step == rowBytes && src.step == rowBytes) rowBytes *= height, height = 1;
  if (height == 1) floor = 4 * MiB;
  auto copyRows = [&](auto copy) {
    for (int64_t y = 0; y < height; y++)
      copy(static_cast<uint8_t*>(dst.row(y)), static_cast<const uint8_t*>(src.row(y)), rowBytes);
  };
  if (rowBytes < 512 || !streams(rowBytes * height, floor, 2)) return copyRows(copyRow<false>);
  copyRows(copyRow<true>);
  streamFence();
}

}  // namespace olmi

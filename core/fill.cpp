#include "core/fill.h"

#include "core/vec.h"

namespace olmi {

// place[size][i] is the byte of a pixel that stands at byte i of a row.
struct Places {
  uint8_t place[17][256];
  constexpr Places() : place{} {
    for (int size = 1; size <= 16; size++)
      for (int i = 0; i < 256; i++) place[size][i] = i % size;
  }
};
alignas(64) static constexpr Places places;

Line repeated(const void* pixel, int pixelBytes, Lanes inUse) {
  return pickInQuarters(inEachQuarter(pixel, inUse), load<64>(places.place[pixelBytes]));
}

// Three lines hold a whole number of pixels of every size. `places` tells which byte of the pixel comes first.
struct Pattern {
  Pattern(Line pixel, const uint8_t* places) {
    for (int i = 0; i < 3; i++) line[i] = pickInQuarters(pixel, load<64>(places + 64 * i));
  }
  Line line[3];
};

template <bool streams>
static void fillRow(uint8_t* dst, int64_t n, Line pixel, const uint8_t* places) {
  // Long rows go by whole lines of memory after the first few bytes: a store that spans two lines costs twice as much.
  int64_t i = n < 512 ? 0 : -reinterpret_cast<uintptr_t>(dst) % 64;
  if (i) store(dst, Pattern(pixel, places).line[0], firstLanes(i));
  const Pattern pattern(pixel, places + i);
  for (; i + 192 <= n; i += 192)
    for (int j = 0; j < 3; j++)
      if constexpr (streams)
        stream(dst + i + 64 * j, pattern.line[j]);
      else
        store(dst + i + 64 * j, pattern.line[j]);
#pragma unroll  // keeps the lines in registers
  for (int j = 0; j < 3; j++)
    if (i + 64 * j < n) store(dst + i + 64 * j, pattern.line[j], firstLanes(n - i - 64 * j));
}

void fillRegion(Image<void> dst, RoiSizeL roi, const void* pixel, int pixelBytes, int64_t floor) {
  const Line value = inEachQuarter(pixel, firstLanes(pixelBytes));
  const uint8_t* place = places.place[pixelBytes];
  int64_t rowBytes = roi.width * pixelBytes, height = roi.height;
  if (dst.step == rowBytes) rowBytes *= height, height = 1;
  auto fillRows = [&](auto fill) {
    for (int64_t y = 0; y < height; y++) fill(static_cast<uint8_t*>(dst.row(y)), rowBytes);
  };
  if (rowBytes <= 64) {
    const Pattern pattern(value, place);
    return fillRows([=](uint8_t* row, int64_t n) { store(row, pattern.line[0], firstLanes(n)); });
  }
  if (!streams(rowBytes * height, floor))
    return fillRows([=](uint8_t* row, int64_t n) { fillRow<false>(row, n, value, place); });
  fillRows([=](uint8_t* row, int64_t n) { fillRow<true>(row, n, value, place); });
  streamFence();
}

}  // namespace olmi

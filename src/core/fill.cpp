#include "core/fill.h"

#include <algorithm>
#include <array>

#include "core/copy.h"
#include "core/quarters.h"
#include "core/shuffle.h"

namespace olmi {
namespace {

// places[size][i] is the byte of a pixel of this size that stands at byte i of a row.
alignas(64) constexpr auto places = [] {
  std::array<std::array<uint8_t, 256>, 33> place{};
  for (int size = 1; size <= 32; size++)
    for (int i = 0; i < 256; i++) place[size][i] = uint8_t(i % size);
  return place;
}();

// A pixel in a register, and its bytes at any places.
class Pixel {
 public:
  Pixel(const void* pixel, int bytes, Lanes inUse)
      : wide_(bytes > 16),
        value_(wide_ ? load<64>(static_cast<const uint8_t*>(pixel), inUse) : inEachQuarter(pixel, inUse)) {}
  Line operator()(Line places) const { return wide_ ? pick(value_, places) : pickInQuarters(value_, places); }

 private:
  bool wide_;
  Line value_;
};

// Three lines hold a whole number of pixels of every size. `place` tells which byte of the pixel comes first.
struct Pattern {
  Pattern(const Pixel& pixel, const uint8_t* place) {
    for (int i = 0; i < 3; i++) line[i] = pixel(load<64>(place + 64 * i));
  }
  Line line[3];
};

template <bool streams>
void fillRow(uint8_t* dst, int64_t n, const Pixel& pixel, const uint8_t* place) {
  // Long rows go by whole lines of memory after the first few bytes: a store that spans two lines costs twice as much,
  // and none may be streamed.
  int64_t i = !streams && n < 512 ? 0 : -reinterpret_cast<uintptr_t>(dst) % 64;
  if (i) store(dst, Pattern(pixel, place).line[0], firstLanes(i));
  const Pattern pattern(pixel, place + i);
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

}  // namespace

Line placesInPixels(int pixelBytes) { return load<64>(places[pixelBytes].data()); }

Line repeated(const void* pixel, int pixelBytes, Lanes inUse) {
  return Pixel(pixel, pixelBytes, inUse)(placesInPixels(pixelBytes));
}

void fillRegion(Image<void> dst, RoiSizeL roi, const void* pixel, int pixelBytes, int64_t floor) {
  const Pixel value(pixel, pixelBytes, firstLanes(pixelBytes));
  const uint8_t* place = places[pixelBytes].data();
  int64_t rowBytes = roi.width * pixelBytes, height = roi.height;
  if (dst.step == rowBytes) rowBytes *= height, height = 1;
  auto fillRows = [&](auto fill) {
    for (int64_t y = 0; y < height; y++) fill(static_cast<uint8_t*>(dst.row(y)), rowBytes);
  };
  if (rowBytes <= 64) {
    const Pattern pattern(value, place);
    return fillRows([=](uint8_t* row, int64_t n) { store(row, pattern.line[0], firstLanes(n)); });
  }
  if (rowBytes > 3 * MiB / 2) {
    // String moves repeat the first pixels faster than any loop writes them. A piece holds whole pixels of every size.
    constexpr int64_t piece = 192 * KiB;
    return fillRows([&](uint8_t* row, int64_t n) {
      fillRow<false>(row, piece, value, place);
      for (int64_t i = piece; i < n; i += piece) moveBytes(row + i, row, std::min(n - i, piece));
    });
  }
  if (!streams(rowBytes * height, floor))
    return fillRows([&](uint8_t* row, int64_t n) { fillRow<false>(row, n, value, place); });
  fillRows([&](uint8_t* row, int64_t n) { fillRow<true>(row, n, value, place); });
  streamFence();
}

}  // namespace olmi

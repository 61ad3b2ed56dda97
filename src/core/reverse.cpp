#include "core/reverse.h"

#include <algorithm>

#include "core/quarters.h"
#include "core/shuffle.h"
#include "core/stream.h"

namespace olmi {
namespace {

// Pixels of three channels: the 48 bytes from lane `first` on, 12 in each quarter of the register.
template <int pixel, int first = 0>
Line reversedQuarters(Line v) {
  const auto lanes = bits<uint32_t>(v);
  const Line r = bits<uint8_t>(shuffle(lanes, lanes, [](int i) { return first + 9 - i / 4 * 3 + i % 4 % 3; }));
  if constexpr (pixel == 12) return r;
  return settled(shuffle(
      settled(r), r, [](int i) { return i / 16 * 16 + (28 - pixel - i % 16 / pixel * pixel + i % 16 % pixel) % 16; }));
}

// Up to 64 bytes, or 48 for three channels, reversed: what is less than that comes last.
template <int pixel>
Line reversed(Line r) {
  if constexpr (pixel % 3) {
    return shuffle(r, r, [](int i) { return 64 - pixel - i / pixel * pixel + i % pixel; });
  } else {
    const auto quarters = bits<uint32_t>(reversedQuarters<pixel>(r));
    return bits<uint8_t>(shuffle(quarters, quarters, [](int i) { return (i / 3 * 4 + i % 3) % 16; }));
  }
}

// Whole lines of whole pixels, reversed.
template <int pixel>
struct Block {
  static constexpr int lines = pixel % 3 ? 1 : 3, bytes = 64 * lines;
  explicit Block(const uint8_t* src) {
    if constexpr (lines == 1) {
      line[0] = reversed<pixel>(load<64>(src));
    } else {
      const Line part[4] = {reversedQuarters<pixel, 4>(load<64>(src + 128)),
                            reversedQuarters<pixel>(load<64>(src + 96)), reversedQuarters<pixel>(load<64>(src + 48)),
                            reversedQuarters<pixel>(load<64>(src))};
      line[0] = joinQuarters<0>(part), line[1] = joinQuarters<1>(part), line[2] = joinQuarters<2>(part);
    }
  }
  Line line[lines];
};

// `next` is the row that will be read after this one, if there is one.
template <int pixel>
void reverseRow(uint8_t* dst, const uint8_t* src, const uint8_t* next, int64_t n, Lanes written, bool streams) {
  constexpr int block = Block<pixel>::bytes, most = pixel % 3 ? 64 : 48;
  if (n < block) {
    for (int64_t i = 0; i < n; i += most) {
      const int64_t count = std::min<int64_t>(most, n - i);
      const Line r = reversed<pixel>(load<64>(src + n - i - count, firstLanes(count)));
      store(dst + i + count - most, r, written & firstLanes(most) & ~firstLanes(most - count));
    }
    return;
  }
  auto put = [=](int64_t i, bool streams) {
    const Block<pixel> from(src + n - i - block);
#pragma unroll
    for (int k = 0; k < Block<pixel>::lines; k++)
      if (streams)
        stream(dst + i + 64 * k, from.line[k]);
      else if (written == allLanes)
        store(dst + i + 64 * k, from.line[k]);
      else
        fetchAhead(dst + i + 64 * k), store(dst + i + 64 * k, from.line[k], written);
  };
  // Long rows go by whole lines of memory after the first few pixels, if any pixel begins at one. 129 is 1 modulo 64
  // and 0 modulo 3: that many bytes are whole pixels of three channels, too.
  const int64_t toLine = -reinterpret_cast<uintptr_t>(dst) % 64;
  const bool aligns = toLine % (pixel & -pixel) == 0 && n >= 512;
  int64_t i = aligns ? toLine * 129 % block : 0;
  if (i) put(0, false);
  auto run = [&](bool streams) {
    for (; i + block <= n; i += block) {
      // The machine foresees what is read forwards better than this.
      if (next) prefetch<block>(next + i);
      put(i, streams);
    }
  };
  if (aligns && streams)
    run(true);
  else
    run(false);
  if (i < n) put(n - block, false);
}

}  // namespace

void reverseRegion(Image<void> dst, Image<const void> src, RoiSizeL roi, int pixelBytes, bool keepsAlpha,
                   bool streams) {
  const Lanes written = keepsAlpha ? firstInEach(pixelBytes, pixelBytes / 4 * 3) : allLanes;
  withOneOf<1, 2, 3, 4, 6, 8, 12, 16>(pixelBytes, [&](auto pixel) {
    for (int64_t y = 0; y < roi.height; y++) {
      const void* next = y + 1 < roi.height ? src.row(y + 1) : nullptr;
      reverseRow<pixel>(static_cast<uint8_t*>(dst.row(y)), static_cast<const uint8_t*>(src.row(y)),
                        static_cast<const uint8_t*>(next), roi.width * pixel, written, streams);
    }
  });
  if (streams) streamFence();
}

}  // namespace olmi

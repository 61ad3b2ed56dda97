// The pixels that windows cover, of images that go on beyond their edges.
#pragma once

#include "core/window.h"

namespace olmi {

// The columns or rows that a line of windows covers. Those outside the image that are alike come once: with a constant
// border one stands for them, else the outermost of the image.
struct Places {
  int64_t first;  // in the image, -1 at the least
  int64_t start;  // where the first window would begin if none were left out: 0 or less
  int64_t n;

  Places(int64_t from, int64_t count, int64_t length, bool constant)
      : first(std::clamp<int64_t>(from, -constant, length - !constant)),
        start(from - first),
        n(std::clamp<int64_t>(from + count - 1, -constant, length - !constant) - first + 1) {}
  // With none left out.
  Places(int64_t from, int64_t count) : first(from), start(0), n(count) {}

  // What window i covers.
  struct Covered {
    int64_t begin, end;     // each of these once
    int64_t before, after;  // the first and the last so many times more
    int64_t times(int64_t i) const { return 1 + (i == begin ? before : 0) + (i == end - 1 ? after : 0); }
  };
  Covered covered(int64_t i, int64_t width) const {
    const int64_t begin = start + i, end = begin + width;
    return {std::max<int64_t>(begin, 0), std::min(end, n), std::max<int64_t>(-begin, 0), std::max<int64_t>(end - n, 0)};
  }
  // Window i covers one that window i - 1 doesn't, and the other way round.
  int64_t coming(int64_t i, int64_t width) const { return std::min(start + i + width, n) - 1; }
  int64_t leaving(int64_t i) const { return std::max<int64_t>(start + i - 1, 0); }
};

// The pixels of one colour that a region of windows covers.
template <class T>
struct CoveredPixels {
  const EndlessImage& image;
  int channel;
  Places columns, rows;

  // Of the part of `windows` that begins at (x, y).
  CoveredPixels(const Windows& windows, int channel, int64_t x, int64_t y, RoiSizeL size, RoiSizeL mask)
      : image(windows.image),
        channel(channel),
        columns(windows.x + x, size.width + mask.width - 1, image.size.width, image.kind == BorderConst),
        rows(windows.y + y, size.height + mask.height - 1, image.size.height, image.kind == BorderConst) {}

  int distance() const { return image.layout.channels; }
  int64_t rowBytes() const { return columns.n * distance() * int64_t(sizeof(T)); }
  // `count` rows of the image, or copies in `memory` where they aren't all there.
  Image<const T> from(int64_t i, int64_t count, Image<uint8_t> memory) const {
    const int64_t x = columns.first, y = rows.first + i;
    const bool inside = y >= 0 && y + count <= image.size.height && x >= 0 && x + columns.n <= image.size.width;
    if (!inside) copyRegion(memory, {columns.n, count}, image, x, y);
    const Image<const uint8_t> found =
        inside ? Image{image.image.row(y) + x * distance() * int64_t(sizeof(T)), image.image.step} : memory;
    return {reinterpret_cast<const T*>(found.first) + channel, found.step};
  }
  const T* row(int64_t i, void* memory) const { return from(i, 1, {static_cast<uint8_t*>(memory), 0}).first; }
};

}  // namespace olmi

// The window engine: hands a neighbourhood filter the parts of a region whose windows can be read completely. The
// filter never sees a border, a corner, a mask larger than the region or a call in place.
#pragma once

#include <algorithm>

#include "core/border.h"

namespace olmi {

// A window's size, and the place in it of the pixel that it stands for.
struct Window {
  int64_t width, height, x, y;
  int64_t right() const { return width - 1 - x; }
  int64_t below() const { return height - 1 - y; }
};

// Even masks reach further right and down.
inline Window centred(RoiSizeL mask) { return {mask.width, mask.height, (mask.width - 1) / 2, (mask.height - 1) / 2}; }

// The size that a MaskSizeCode stands for, 0 x 0 for any other number.
inline RoiSizeL squareMask(int code) {
  const int64_t side = code == Mask3x3 ? 3 : code == Mask5x5 ? 5 : 0;
  return {side, side};
}

// Memory to work in: the caller's buffer, or a little of the stack, which is enough for small windows.
struct Scratch {
  uint8_t* first;
  int64_t bytes;
};
// The part of it that begins at a multiple of 64.
inline Scratch aligned(Scratch scratch) {
  const int64_t skipped = -reinterpret_cast<uintptr_t>(scratch.first) % 64;
  return {scratch.first + skipped, scratch.bytes - skipped};
}
struct LocalScratch {
  alignas(64) uint8_t memory[32 * 1024];
  operator Scratch() { return {memory, sizeof memory}; }
};
inline Scratch larger(Scratch buffer, LocalScratch& local) {
  return buffer.bytes > int64_t(sizeof local.memory) ? buffer : Scratch(local);
}

// Work buffers are reported with room for the largest copy: the whole region with its border where the mask is as
// large, else a strip along its longer edge. In pixels.
int64_t copiedPixels(RoiSizeL roi, RoiSizeL mask);

// The bytes that a buffer has at the least, if reported(roi) is the size that the query gives for a region. A buffer
// serves the region that it was reported for and all smaller ones, even if the query would ask for more there: regions
// that aren't larger than the mask are copied whole.
template <class Reported>
inline int64_t heldBytes(RoiSizeL roi, RoiSizeL mask, const Reported& reported) {
  const RoiSizeL larger{std::max(roi.width, mask.width + 1), std::max(roi.height, mask.height + 1)};
  return std::min<int64_t>(reported(roi), reported(larger));
}

// A border code above 255 is an error, 0xF0 needs no kind, and else the low four bits name one of the family's kinds.
template <class... Kind>
inline StatusCode borders(uint32_t border, Kind... kind) {
  if (border > 255) return ErrBorder;
  const bool known = (((border & 15) == uint32_t(kind)) || ...);
  return known || border == BorderInMem ? Ok : ErrBorder;
}

//   for (WindowParts part(source, window, scratch); part; part.next())
//     kernel(part.windows<T>(), part.in(dst, channels), part.size);  // dst(x, y) = f(windows(x + j, y + i))
//
// There is one large part at the most, straight from the source; the rest is a frame of copies. Of a narrow region all
// parts are copies. A result must not depend on the part that it comes in.
class WindowParts {
 public:
  // The image to read: the region's first pixel, its size, the border code of the call, and for a constant border the
  // value, one element for each colour.
  struct Source {
    Image<const uint8_t> image;
    Layout layout;
    int elementBytes;
    RoiSizeL roi;
    uint32_t border;
    const void* value = nullptr;
  };
  // In place, results wait in memory until no window needs the rows that they replace. It holds max(rows above, rows
  // below the pixel) + 1 rows of the region's width at the least.
  struct InPlace {
    Image<uint8_t> image;
    Scratch waiting;
  };

  // The frame is a little wider than it has to be: it ends at a multiple of so many bytes. Then most results stand in
  // whole cache lines.
  WindowParts(const Source& source, const Window& window, Scratch scratch) : WindowParts(source, window, scratch, {}) {}
  WindowParts(const Source& source, const Window& window, Scratch scratch, const InPlace& inPlace, int frameUnit = 64);
  WindowParts(const WindowParts&) = delete;
  WindowParts& operator=(const WindowParts&) = delete;

  explicit operator bool() const { return size.height > 0; }
  void next();

  int64_t x = 0, y = 0;  // where the part stands in the region
  RoiSizeL size{};
  Scratch scratch{};  // what the copies leave to the kernel, from a multiple of 64 on

  // The source, or a copy of it, from the first pixel of the part's first window on.
  template <class T>
  Image<const T> windows() const {
    return {reinterpret_cast<const T*>(windows_.first), windows_.step};
  }

  // The part's place in an image of the region's size; in place, in the memory for waiting results.
  template <class T>
  Image<T> in(Image<T> dst, int channels) const {
    if (inPlace_.image.first) dst = {reinterpret_cast<T*>(waitingRow(0)), rowBytes_};
    return {dst.row(y) + x * channels, dst.step};
  }

 private:
  struct Rect {
    int64_t x, y, width, height;
  };
  void beginBand();
  void release();
  // The pixels of a copy. It takes half the scratch at the most, unless one window needs more.
  int64_t room() const { return std::max(all_.bytes / 2 / pixel_, window_.width * window_.height); }
  // The rows of windows in a copy for `width` of them side by side. There may be none.
  int64_t rowsCopied(int64_t width) const { return room() / (width + window_.width - 1) - (window_.height - 1); }
  // The place where the results of the region's row y wait.
  uint8_t* waitingRow(int64_t y) const { return inPlace_.waiting.first + (y - (band_ - waiting_)) * rowBytes_; }

  const Window window_;
  const Scratch all_;
  const InPlace inPlace_;
  const Layout layout_;
  const RoiSizeL roi_;
  const int64_t pixel_, rowBytes_;  // in bytes
  EndlessImage source_;
  alignas(16) uint8_t value_[32] = {};  // a constant border's pixel
  int64_t left_, top_;                  // columns and rows of the source before the region
  int64_t x0_, x1_, y0_, y1_;           // the pixels whose windows lie in the source

  // A band is as many rows as may wait, out of place the whole region. It has five parts, the last straight from the
  // source; of the others, `columns_` are not begun and `rows_` remain of those begun.
  int64_t band_ = 0, bandEnd_ = 0, waiting_ = 0;
  int part_ = 0;
  Rect columns_{}, rows_{};
  Image<const uint8_t> windows_{};
};

// The image with the neighbours that count, and the first pixel of the first window in it.
struct Windows {
  EndlessImage image;
  int64_t x, y;
};
Windows windowsOver(const WindowParts::Source& source, const Window& window);

// The arguments of a filter with a border. Where the size of the mask stands in a plan, it is filled in after the
// checks.
template <class T, class D = T>
struct FilterCall {
  Layout layout;
  Image<const T> src;
  Image<D> dst;
  RoiSizeL roi, mask;
  uint32_t border;
  const T* value;
  uint8_t* buffer;

  WindowParts::Source source() const { return {inBytes(src), layout, sizeof(T), roi, border, value}; }
};

}  // namespace olmi

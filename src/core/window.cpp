/*
 * Cuts a region into parts whose windows can be read from plain memory. The constructor works out
 * which pixels have windows wholly inside the source. Then next() goes through bands of rows and
 * hands out the strips above, below, left and right as copies with the border filled in, and last
 * the middle, straight from the source. In place, results wait in separate memory: release() must
 * move them into the image before beginBand() starts another band, because beginBand() sizes the
 * band by the rows that still wait.
 */
#include "core/window.h"

#include <cstring>
#include <numeric>

namespace olmi {

int64_t copiedPixels(RoiSizeL roi, RoiSizeL mask) {
  // Mirrored borders of masks of two take one row or column more.
  const auto after = [](int64_t mask) { return mask == 2 ? 2 : mask - 1 - (mask - 1) / 2; };
  // The product is formed in 128 bits and capped, so huge sizes can't wrap and a factor of up to
  // 64 still fits afterwards.
  const auto area = [](int64_t width, int64_t height) {
    return int64_t(std::min<__int128>(__int128(width) * height, INT64_MAX / 64));
  };
  const int64_t w = roi.width + mask.width - 1, h = roi.height + mask.height - 1;
  if (mask.width >= roi.width || mask.height >= roi.height) return area(w, h);
  const int64_t right = after(mask.width), below = after(mask.height);
  // n rows of windows span mask.height + n - 1 rows. For 100 x 50 pixels and a 3 x 3 mask this is
  // max(102 * 3, 3 * 52) = 306.
  return std::max(below ? area(w, mask.height + below - 1) : 0, right ? area(mask.width + right - 1, h) : 0);
}

// A side whose neighbours are in memory extends the image by what the window reaches there. The
// first window then starts at 0 on that axis, else at a negative place, such as -1 for a centred 3
// x 3 window.
Windows windowsOver(const WindowParts::Source& source, const Window& window) {
  const auto inMemory = [&](uint32_t side, int64_t n) { return source.border & side ? n : 0; };
  const int64_t left = inMemory(BorderInMemLeft, window.x), right = inMemory(BorderInMemRight, window.right());
  const int64_t top = inMemory(BorderInMemTop, window.y), bottom = inMemory(BorderInMemBottom, window.below());
  const int64_t pixel = int64_t(source.layout.channels) * source.elementBytes;
  return {{int(source.border & 15),
           source.layout,
           source.elementBytes,
           {source.image.row(-top) - left * pixel, source.image.step},
           {left + source.roi.width + right, top + source.roi.height + bottom},
           source.value},
          left - window.x,
          top - window.y};
}

WindowParts::WindowParts(const Source& source, const Window& window, Scratch scratch, const InPlace& inPlace,
                         int frameUnit)
    : window_(window),
      all_(scratch),
      inPlace_(inPlace),
      layout_(source.layout),
      roi_(source.roi),
      pixel_(int64_t(source.layout.channels) * source.elementBytes),
      rowBytes_(roi_.width * pixel_) {
  const Windows all = windowsOver(source, window);
  left_ = window.x + all.x, top_ = window.y + all.y;
  source_ = all.image;
  source_.layout = {layout_.channels};  // alpha is copied, too: only the kernel's store leaves it alone
  if (source_.kind == BorderConst && source.value)
    std::memcpy(value_, source.value, size_t(layout_.colours()) * source.elementBytes);
  // This points into the object itself, so a copied WindowParts would read the value of the old
  // one.
  source_.value = value_;

  // For a width of 100 and a 3 x 3 window this gives 1 and 99, or 0 and 100 where the neighbours
  // are in memory.
  x0_ = -all.x, x1_ = source_.size.width - left_ - window.right();
  y0_ = -all.y, y1_ = source_.size.height - top_ - window.below();
  // Strips of several lines are only worth their copies beside a large part.
  if (const int64_t unit = frameUnit / std::gcd(frameUnit, pixel_); x1_ - x0_ > (frameUnit > 64 ? 8 : 2) * unit) {
    // With pixels of 4 bytes a unit is 16 pixels, so 1 to 99 shrinks to 16 to 96. Rounding costs
    // less than two units, so the middle can't vanish.
    x0_ = (x0_ + unit - 1) / unit * unit;
    if (x1_ < roi_.width) x1_ = x1_ / unit * unit;
  }
  // Strips along the sides of a narrow region would fill few lanes. It costs less to copy whole rows, unless the copies
  // repeat too many rows of each other.
  const bool isNarrow =
      rowBytes_ <= 512 && x1_ - x0_ < roi_.width && (window.height - 1) * rowBytes_ <= 256 * rowsCopied(roi_.width);
  // Now the first of the five parts covers the whole band and the others are empty.
  if (isNarrow || x0_ >= x1_ || y0_ >= y1_) x0_ = x1_ = 0, y0_ = y1_ = roi_.height;
  beginBand();
  next();
}

void WindowParts::beginBand() {
  part_ = 0, band_ = bandEnd_, bandEnd_ = roi_.height;
  // With room for 10 rows and 3 still waiting, the band gets 7. The minimum of one row guarantees
  // progress.
  if (inPlace_.image.first)
    bandEnd_ = std::min(bandEnd_, band_ + std::max<int64_t>(1, inPlace_.waiting.bytes / rowBytes_ - waiting_));
}

// Moves the results that replace rows which no window needs any more.
void WindowParts::release() {
  // Windows of the next band still read source rows above it, and a mirrored lower border turns
  // back to such rows, too. With 10 rows filled and a 3 x 3 window, 9 are ready and one stays.
  const int64_t keep = std::max(window_.y, window_.below()), filled = waiting_ + bandEnd_ - band_;
  const int64_t ready = bandEnd_ == roi_.height ? filled : std::max<int64_t>(0, filled - keep);
  uint8_t* const first = inPlace_.waiting.first;
  if (ready) {
    const EndlessImage results{BorderReplicate, layout_, source_.elementBytes, {first, rowBytes_}, {roi_.width, ready}};
    copyRegion({inPlace_.image.row(bandEnd_ - filled), inPlace_.image.step}, results.size, results, 0, 0);
  }
  std::memmove(first, first + ready * rowBytes_, size_t((filled - ready) * rowBytes_));
  waiting_ = filled - ready;
}

void WindowParts::next() {
  while (rows_.height == 0 && columns_.width == 0) {
    if (part_ == 5) {
      if (inPlace_.image.first) release();
      if (bandEnd_ == roi_.height) {
        size = {};
        return;
      }
      beginBand();
    }
    const int64_t a = std::clamp(y0_, band_, bandEnd_), b = std::clamp(y1_, a, bandEnd_);
    const Rect parts[5] = {{0, band_, roi_.width, a - band_},
                           {0, b, roi_.width, bandEnd_ - b},
                           {0, a, x0_, b - a},
                           {x1_, a, roi_.width - x1_, b - a},
                           {x0_, a, x1_ - x0_, b - a}};
    const Rect part = parts[part_++];
    if (part.width <= 0 || part.height <= 0) continue;
    if (part_ < 5) {
      columns_ = part;
    } else {
      x = part.x, y = part.y, size = {part.width, part.height}, scratch = aligned(all_);
      windows_ = {source_.image.row(y - window_.y + top_) + (x - window_.x + left_) * pixel_, source_.image.step};
      return;
    }
  }

  const int64_t wide = window_.width - 1, high = window_.height - 1;
  if (rows_.height == 0) {
    // Wide enough to leave room for several rows, which kernels take together.
    const int64_t together = std::min<int64_t>(columns_.height, 8);
    rows_ = columns_;
    // With 4096 pixels of room and a 3 x 3 window, 8 rows together give 4096 / 10 - 2 = 407
    // columns, and rowsCopied(407) is 8 again.
    rows_.width = std::clamp<int64_t>(room() / (high + together) - wide, 1, columns_.width);
    columns_.x += rows_.width, columns_.width -= rows_.width;
  }
  x = rows_.x, y = rows_.y;
  size = {rows_.width, std::clamp<int64_t>(rowsCopied(rows_.width), 1, rows_.height)};
  rows_.y += size.height, rows_.height -= size.height;
  const RoiSizeL copied{size.width + wide, size.height + high};
  const Image<uint8_t> copy{all_.first, copied.width * pixel_};
  const int64_t bytes = copy.step * copied.height;
  scratch = aligned({all_.first + bytes, all_.bytes - bytes});
  windows_ = copy;
  // The place in the source may be negative or past its end: there the border kind supplies the
  // pixels.
  copyRegion(copy, copied, source_, x - window_.x + left_, y - window_.y + top_);
}

}  // namespace olmi

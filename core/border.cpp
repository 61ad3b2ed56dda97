#include "core/border.h"

#include <algorithm>
#include <limits>

#include "core/copy.h"
#include "core/fill.h"
#include "core/shuffle.h"
#include "core/stream.h"

namespace olmi {

// Where neighbours come from: `count` columns or rows, the first from `first`, in steps of 1, 0 or -1.
struct Run {
  int64_t first, count;
  int step;
};

static constexpr int outside = -1;

// The run that begins at place `at` of an endless line, of which places 0 to n - 1 are given.
static Run runAt(int kind, int64_t at, int64_t n) {
  if (at >= 0 && at < n) return {at, n - at, 1};
  const int64_t period = kind == BorderWrap ? n : kind == BorderMirror ? 2 * n - 2 : 0;
  if (!period) {
    const int64_t count = at < 0 ? -at : std::numeric_limits<int64_t>::max();
    return {kind == BorderConst ? outside : at < 0 ? 0 : n - 1, count, 0};
  }
  at %= period;
  if (at < 0) at += period;
  if (at < n) return {at, n - at, 1};
  return {period - at, period - at, -1};
}

// Columns of a region and where its rows get them from.
struct Columns {
  int64_t to, bytes;  // from the start of a row
  Image<const uint8_t> from;
};

// Columns in steps of 1, 0 or -1. They are written in pieces of as many pixels as a line can hold; the last two may
// overlap.
struct Side : Columns {
  Side(const Columns& columns, int pixel, int step, Lanes colours)
      : Columns(columns), step(step), piece(64 / pixel * pixel) {
    const int64_t used = std::min(bytes, piece);
    read = firstLanes(step ? used : pixel) & colours;  // a value may have no alpha
    written = firstLanes(used) & colours;
    const Line inPixel = placesInPixels(pixel);
    places = inPixel + (numbered<Line>() - inPixel) * uint8_t(step);
    if (step < 0) places += used - pixel, from.first -= used - pixel;
  }
  int64_t step, piece;
  Lanes read, written;
  Line places;  // the byte of a piece that comes to each place
};

// All is done row by row, while its lines are in the first cache.
template <bool streams>
static void writeRows(Image<uint8_t> dst, int64_t rows, const Columns& copied, const Side (&sides)[2]) {
  // Variables of this function stay in registers: no store can change them.
  const Columns copy = copied;
  const Side side[] = {sides[0], sides[1]};
  for (int64_t y = 0; y < rows; y++) {
    copyRow<false, streams>(dst.row(y) + copy.to, copy.from.row(y), copy.bytes);
#pragma unroll
    for (const Side& s : side) {
      const int64_t last = std::max<int64_t>(s.bytes - s.piece, 0);
      auto pixels = [&](int64_t i) { return pick(load<64>(s.from.row(y) + i * s.step, s.read), s.places); };
      Line v = pixels(0);
      store(dst.row(y) + s.to, v, s.written);
      for (int64_t i = 0; i < last;) {
        i = std::min(i + s.piece, last);
        if (s.step) v = pixels(i);
        store(dst.row(y) + s.to + i, v, s.written);
      }
    }
  }
}

void copyRegion(Image<uint8_t> dst, RoiSizeL roi, const EndlessImage& src, int64_t x, int64_t y) {
  const int pixel = src.layout.channels * src.elementBytes;
  const bool large = roi.width * pixel >= 512 && streams(roi.width * pixel * roi.height, 3 * MiB, 2);
  const Lanes colours = src.layout.keepsAlpha ? firstInEach(pixel, pixel / 4 * 3) : allLanes;
  for (int64_t j = 0, rows; j < roi.height; j += rows) {
    const Run down = runAt(src.kind, y + j, src.size.height);
    rows = std::min(down.count, roi.height - j);
    const Image<uint8_t> part{dst.row(j), dst.step};
    for (int64_t i = 0, count; i < roi.width;) {
      // One pass over the rows can write a copy and two sides: all columns, unless the border is wider than the image.
      const Columns none{i * pixel, 0, {part.first + i * pixel, 0}};
      Columns copy = none;
      Side side[] = {{none, pixel, 1, 0}, {none, pixel, 1, 0}};
      int sides = 0;
      for (; i < roi.width; i += count) {
        const Run across = down.first == outside ? Run{outside, roi.width, 0} : runAt(src.kind, x + i, src.size.width);
        count = std::min(across.count, roi.width - i);
        Columns columns{i * pixel, count * pixel, {static_cast<const uint8_t*>(src.value), 0}};
        if (across.first != outside)
          columns.from = {src.image.row(down.first) + across.first * pixel, src.image.step * down.step};
        const bool inPlace = across.step == 1 && columns.from.first == part.first + columns.to;
        if (inPlace) continue;
        const bool inside = x + i >= 0 && x + i < src.size.width;
        if (inside && across.step == 1 && !src.layout.keepsAlpha) {
          if (copy.bytes) break;
          copy = columns;
        } else {
          if (sides == 2) break;
          side[sides++] = Side(columns, pixel, across.step, colours);
        }
      }
      (large ? writeRows<true> : writeRows<false>)(part, rows, copy, side);
    }
  }
  if (large) streamFence();
}

}  // namespace olmi

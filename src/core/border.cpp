#include "core/border.h"

#include <algorithm>
#include <limits>

#include "core/copy.h"
#include "core/fill.h"
#include "core/shuffle.h"
#include "core/stream.h"

namespace olmi {
namespace {

// Where neighbours come from: `count` columns or rows, the first from `first`, in steps of 1, 0 or -1.
struct Run {
  int64_t first, count;
  int step;
};

constexpr int outside = -1;

// The run that begins at place `at` of an endless line, of which places 0 to n - 1 are given.
Run runAt(int kind, int64_t at, int64_t n) {
  if (at >= 0 && at < n) return {at, n - at, 1};
  if (kind == BorderMirrorOnce) {
    if (at < 0) return -at < n ? Run{-at, -at, -1} : Run{n - 1, 1 - n - at, 0};
    const int64_t mirrored = 2 * n - 2 - at;
    return mirrored >= 0 ? Run{mirrored, mirrored + 1, -1} : Run{0, std::numeric_limits<int64_t>::max(), 0};
  }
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

// Columns of a region, and where they come from, both in bytes from the start of a row.
struct Columns {
  int64_t to = 0, from = 0, bytes = 0;
};

// Columns in steps of 1, 0 or -1, or those of a constant border. They are written in pieces of as many pixels as a line
// can hold; the last two may overlap.
struct Side : Columns {
  Side() = default;
  Side(const Columns& columns, int pixel, int step, Lanes colours)
      : Columns(columns), step(step), piece(64 / pixel * pixel) {
    const int64_t used = std::min(bytes, piece);
    read = firstLanes(step ? used : pixel) & colours;
    written = firstLanes(used) & colours;
    const Line inPixel = placesInPixels(pixel);
    places = inPixel + (numbered<Line>() - inPixel) * uint8_t(step);
    if (step < 0) places += used - pixel, from -= used - pixel;
  }
  // The piece that begins at byte i.
  Line pixels(const uint8_t* src, int64_t i = 0) const {
    return pick(load<64>(src + from + i * step, read), places) | constant;
  }

  int64_t step = 0, piece = 0;
  Lanes read = 0, written = 0;
  Line places = 0;    // the byte of a piece that comes to each place
  Line constant = 0;  // what comes to each place where nothing is read
};

// The pieces after the first.
void writeRest(const Side& rest, uint8_t* dst, const uint8_t* src) {
  const Side side = rest;  // variables of this function stay in registers: no store can change them
  const int64_t last = side.bytes - side.piece;
  Line v = side.pixels(src);
  for (int64_t i = 0; i < last;) {
    i = std::min(i + side.piece, last);
    fetchAhead(dst + side.to + i), fetchAhead(src + side.from + i);
    if (side.step) v = side.pixels(src, i);
    store(dst + side.to + i, v, side.written);
  }
}

// All is done row by row, while its lines are in the first cache. Without the rest of wide sides, what the loop needs
// fits the registers: reading it from the stack, among so many stores, would hold up the copy.
template <bool streams, bool wide>
void writeRows(Image<uint8_t> to, Image<const uint8_t> from, int64_t rows, const Columns& copy,
               const Side (&sides)[2]) {
  // Everything is counted from the copy.
  Side left = sides[0], right = sides[1];
  for (Side* side : {&left, &right}) side->to -= copy.to, side->from -= copy.from;
  const int64_t bytes = copy.bytes;
  uint8_t* dst = to.first + copy.to;
  const uint8_t* src = from.first + copy.from;
  // The sides are read a row ahead: in place, they would wait for the stores of the row before, which reach into them,
  // if only with lanes that aren't chosen.
  Line nextLeft = left.pixels(src), nextRight = right.pixels(src);
  for (; rows > 0; rows--, dst += to.step, src += from.step) {
    const Line onLeft = nextLeft, onRight = nextRight;
    if (rows > 1) nextLeft = left.pixels(src + from.step), nextRight = right.pixels(src + from.step);
    copyRow<false, streams>(dst, src, bytes);
    store(dst + left.to, onLeft, left.written);
    store(dst + right.to, onRight, right.written);
    if constexpr (wide) writeRest(left, dst, src), writeRest(right, dst, src);
  }
}

}  // namespace

void copyRegion(Image<uint8_t> dst, RoiSizeL roi, const EndlessImage& src, int64_t x, int64_t y) {
  const int pixel = src.layout.channels * src.elementBytes;
  const bool large = roi.width * pixel >= 512 && streams(roi.width * pixel * roi.height, 3 * MiB, 2);
  const Lanes colours = src.layout.keepsAlpha ? firstInEach(pixel, pixel / 4 * 3) : allLanes;
  const Line constantPixels =
      src.kind == BorderConst ? repeated(src.value, pixel, firstLanes(pixel) & colours) : Line(0);
  for (int64_t j = 0, rows; j < roi.height; j += rows) {
    const Run down = runAt(src.kind, y + j, src.size.height);
    rows = std::min(down.count, roi.height - j);
    const bool constant = down.first == outside;
    const Image<uint8_t> to{dst.row(j), dst.step};
    const Image<const uint8_t> from{src.image.row(constant ? 0 : down.first), src.image.step * down.step};
    for (int64_t i = 0, count; i < roi.width;) {
      // One pass over the rows can write a copy and two sides: all columns, unless the border is wider than the image.
      Columns copy;
      Side side[2];
      int sides = 0;
      for (; i < roi.width; i += count) {
        const Run across = constant ? Run{outside, roi.width, 0} : runAt(src.kind, x + i, src.size.width);
        count = std::min(across.count, roi.width - i);
        const Columns columns{i * pixel, std::max<int64_t>(across.first, 0) * pixel, count * pixel};
        const bool inPlace = across.step == 1 && from.first + columns.from == to.first + columns.to;
        if (inPlace) continue;
        const bool inside = x + i >= 0 && x + i < src.size.width;
        if (inside && across.step == 1 && !src.layout.keepsAlpha) {
          if (copy.bytes) break;
          copy = columns;
        } else {
          if (sides == 2) break;
          Side& next = side[sides++] = Side(columns, pixel, across.step, colours);
          if (across.first == outside) next.read = 0, next.constant = constantPixels;
        }
      }
      const bool wide = side[0].bytes > side[0].piece || side[1].bytes > side[1].piece;
      static constexpr decltype(&writeRows<false, false>) write[2][2] = {
          {writeRows<false, false>, writeRows<false, true>}, {writeRows<true, false>, writeRows<true, true>}};
      write[large][wide](to, from, rows, copy, side);
    }
  }
  if (large) streamFence();
}

}  // namespace olmi

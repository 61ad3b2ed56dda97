// Drawing bilinear warps: positions along a row, and the rows of a block or within an outline.
#pragma once

#include <algorithm>

#include "core/control.h"
#include "remap/positions.h"
#include "remap/sampling.h"
#include "warp/edges.h"

namespace olmi {

// How positions become whole for the nearest neighbour. The last way makes floats of them first.
enum class Whole { HalvesUp, HalvesToEven, FloatHalvesToEven };

// The way to read a source. Compiled in, it makes drawing up to a tenth faster than as an argument.
struct Reading {
  Whole whole;
  bool isTested = false;  // pixels that don't come from the source's region stay as they are
};

// The arguments that all bilinear warps share.
template <class T>
struct WarpCall {
  Layout layout;
  Image<const T> src;
  RoiSize srcSize;
  PixelRect srcRoi;
  Image<T> dst;
  PixelRect dstRoi;
  int interpolation;
  uint8_t* buffer;

  int kind() const { return interpolation & ~InterSmoothEdge; }
  bool smooths() const { return interpolation & InterSmoothEdge; }
  T* pixel(int64_t x, int64_t y) const { return dst.row(y) + x * layout.channels; }

  StatusCode check() const {
    return firstError(pointers(src.first, dst.first, buffer), size(wide(srcSize)), region(srcRoi), region(dstRoi),
                      steps(src.step, dst.step));
  }

  template <Reading reading, class Map>
  void drawRow(int64_t y, Columns columns, const Map& map, const Sampling& how) const {
    const ControlScope noTraps(maskAll);
    const Source source = sourceOf(layout, src, srcSize, srcRoi, how);
    const Rect in = rectOf(srcRoi).widened(hair);
    const auto rounded = [&](Coordinates p) { return source.suitsFloats() ? to<double>(to<float>(p)) : p; };
    const auto place = [&](Coordinates p, int last) {
      p = clamp(p, 0, last);
      if (how.interpolation == InterCubic) return p + 1e-7;
      if (how.interpolation != InterNearest || reading.whole == Whole::HalvesUp) return p;
      return rint(reading.whole == Whole::HalvesToEven ? p : rounded(p));
    };
    for (int64_t x = columns.first; x <= columns.last; x += blockPixels) {
      const int n = int(std::min<int64_t>(columns.last + 1 - x, blockPixels));
      Positions<double> at;
      Lanes drawn = 0;
      for (int i = 0; i < n; i += 16) {
        const auto p = map(to<double>(numbered<Vec<int32_t, 16>>()) + double(x + i), Coordinates(double(y)));
        if constexpr (reading.isTested) {
          const auto u = rounded(p.x), v = rounded(p.y);
          drawn |= lanesOf((u >= in.x0) & (u <= in.x1) & (v >= in.y0) & (v <= in.y1)) << i;
        } else {  // all that are numbers
          drawn |= lanesOf((p.x == p.x) & (p.y == p.y)) << i;
        }
        store(at.x + i, place(p.x, source.right)), store(at.y + i, place(p.y, source.bottom));
      }
      samplePixels(pixel(x, y), source, how, at, n, drawn);
    }
  }

  // Draws what an outline covers, and smooths its edges if that is asked for.
  template <Reading reading, class Map>
  void drawOutline(const Outline& outline, const Map& map, const Sampling& how, bool smooths) const {
    const Rows& rows = outline.rows;
    Columns* const table = reinterpret_cast<Columns*>(cacheLine(buffer));
    const int32_t width = int32_t(std::min<int64_t>(int64_t(dstRoi.x) + dstRoi.width, highest<int32_t>));
    outline.getColumns(width, table);
    for (int i = 0; i < rows.count; i++) {
      table[i].first = std::max(table[i].first, dstRoi.x);
      drawRow<reading>(int64_t(rows.first) + i, table[i], map, how);
    }
    if (!smooths) return;
    const auto isDrawn = [&](PixelPoint p) {
      const int64_t i = int64_t(p.y) - rows.first;
      return i >= 0 && i < rows.count && p.x >= table[i].first && p.x <= table[i].last;
    };
    smoothEdges(outline, rectOf(dstRoi), dstRoi, isDrawn,
                [&](PixelPoint outer, PixelPoint inner, double outerWeight, double innerWeight) {
                  T *const own = pixel(outer.x, outer.y), *const neighbour = pixel(inner.x, inner.y);
                  for (int k = 0; k < layout.channels; k++)
                    own[k] = blend(own[k], neighbour[k], outerWeight, innerWeight);
                });
  }

  // Draws all of a region of the destination.
  template <Reading reading>
  void drawBlock(PixelRect block, const BilinearMap& map, int interpolation) const {
    for (int64_t y = block.y; y < int64_t(block.y) + block.height; y++)
      drawRow<reading>(y, {block.x, block.x + block.width - 1}, map, {interpolation});
  }
  void drawBlock(PixelRect block, const BilinearMap& map, int interpolation, bool isTested) const {
    isTested ? drawBlock<Reading{Whole::FloatHalvesToEven, true}>(block, map, interpolation)
             : drawBlock<Reading{Whole::HalvesToEven}>(block, map, interpolation);
  }
};

// The interpolations of bilinear warps. Affine ones have one more.
inline StatusCode bilinearInterpolations(int interpolation, bool cubicToo = false) {
  const int code = interpolation & ~InterSmoothEdge;
  const bool known =
      code == InterNearest || code == InterLinear || code == InterCubicLagrange || (cubicToo && code == InterCubic);
  return known ? Ok : ErrInterpolation;
}

inline bool misses(const Rect& box, const Rect& region) {
  return box.x0 > region.x1 || box.y0 > region.y1 || region.x0 > box.x1 || region.y0 > box.y1;
}

}  // namespace olmi

// Drawing a tile of a warped image: shifts, borders, interpolations and smooth edges.
#include <algorithm>
#include <cmath>

#include "core/border.h"
#include "core/control.h"
#include "core/fill.h"
#include "core/interpolate.h"
#include "warp/edges.h"
#include "warp/kernels.h"
#include "warp/plan.h"
#include "warp/straight.h"

namespace olmi {
namespace {

// Draws one tile: either a plain shift, or the border, the resized part, the other pixels and last
// the smooth edges. Rows and columns are counted in the whole destination, and dst begins at the
// corner of rect.
template <class T>
class Drawing {
  using R = Real<T>;

 public:
  Drawing(const WarpPlan* plan, Image<const T> src, Image<T> dst, PixelRect rect, uint8_t* buffer)
      : plan_(plan),
        warp_(readPlan(plan)),
        dst_(dst),
        rect_(rect),
        buffer_(buffer),
        cubic_(warp_.valueB, warp_.valueC) {
    const Vec<double, 8> value = load<8>(warp_.borderValue, 15);
    if constexpr (std::is_integral_v<T>)
      store(border_, toInteger<T, RoundAsSet>(value));
    else
      store(border_, to<T>(value));

    // A cubic interpolation reads neighbours that stand in memory; only some borders look to the left and above.
    const uint32_t inMemory = warp_.interpolation == InterCubic ? warp_.border : 0;
    const bool before = warp_.allInMemory() || warp_.borderKind() == BorderTransparent;
    // src begins at the pixel `origin` of the source, so this steps back to where pixel (0, 0)
    // would stand, and positions need no offset later. The casts keep the products from
    // overflowing an int.
    const T* first = src.row(-int64_t(warp_.origin.y)) - int64_t(warp_.origin.x) * warp_.channels;
    // The four numbers are the first and last columns and rows that may be read. For a width of 10
    // the columns are 0 to 9, or -1 to 10 if the neighbours on both sides are in memory and may be
    // looked at.
    source_ = {inBytes(Image{first, src.step}),
               {warp_.channels},
               before && inMemory & BorderInMemLeft ? -1 : 0,
               before && inMemory & BorderInMemTop ? -1 : 0,
               warp_.source.width - !(inMemory & BorderInMemRight),
               warp_.source.height - !(inMemory & BorderInMemBottom),
               warp_.mixes() ? border_ : nullptr};
  }

  StatusCode draw() {
    if (warp_.isShift) return shift();
    // The whole tile gets the border value first; what the source covers is drawn over it.
    if (warp_.borderKind() == BorderConst && !warp_.isRegion)
      fillRegion(dst_, {rect_.width, rect_.height}, border_, pixelBytes());
    const PixelRect straight = drawStraight();
    // drawRows has to stand first: behind another operand that is true it would be skipped, and
    // its pixels with it.
    const bool drawn = drawRows(straight) || warp_.drawsAll || warp_.mixes() || straight.height > 0;
    // Smoothing blends what already stands in the tile, so it comes after the other drawing.
    if (warp_.smoothEdges && warp_.rows.count) smooth();
    return drawn ? Ok : WarnQuadOutside;
  }

 private:
  int pixelBytes() const { return warp_.channels * int(sizeof(T)); }
  T* pixel(int x, int y) const { return dst_.row(int64_t(y) - rect_.y) + (int64_t(x) - rect_.x) * warp_.channels; }

  // Draws the part of the tile that is like a resize, and returns it.
  PixelRect drawStraight() {
    const PixelRect r = warp_.straight;
    const int x0 = std::max(rect_.x, r.x), y0 = std::max(rect_.y, r.y);
    const int width = std::min(rect_.x + rect_.width, r.x + r.width) - x0;
    const int height = std::min(rect_.y + rect_.height, r.y + r.height) - y0;
    if constexpr (sizeof(T) < 8)
      if (width > 0 && height > 0) {
        const auto [x, y] = straightAxes(warp_, plan_);
        resample<T>(Image<const T>{reinterpret_cast<const T*>(source_.image.first), source_.image.step},
                    Image<T>{pixel(x0, y0), dst_.step}, warp_.channels, {x0 - r.x, y0 - r.y, width, height}, x, y,
                    {true, true, true, true}, buffer_);
        return {x0, y0, width, height};
      }
    return {};
  }

  // Draws the rest of the tile, and tells whether there is any.
  bool drawRows(const PixelRect& straight) {
    const ControlScope scope(control());
    bool drawn = false;
    for (int y = rect_.y; y < rect_.y + rect_.height; y++) {
      Columns columns{rect_.x, rect_.x + rect_.width - 1};
      if (!warp_.drawsAll) {
        const Columns covered = columnsOf(warp_, plan_, y);
        columns = {std::max(columns.first, covered.first), std::min(columns.last, covered.last)};
      }
      if (columns.first > columns.last) continue;
      // The resized part is left out: first comes what is to its left, then the columns after it.
      // With columns 0 to 99 and a part of 80 from column 10 on, this draws 0 to 9 here and 90 to
      // 99 below. Counts of zero or less draw nothing.
      if (y >= straight.y && y < straight.y + straight.height) {
        drawPixels(columns.first, y, straight.x - columns.first);
        columns.first = straight.x + straight.width;
      }
      drawPixels(columns.first, y, columns.last - columns.first + 1);
      drawn = true;
    }
    return drawn;
  }
  uint32_t control() const { return warp_.interpolation == InterCubic ? flushToZero | maskUnderflow : 0; }

  // Draws n pixels of row y, from column x on.
  void drawPixels(int x, int y, int n) {
    if (n > 0) drawPixels(pixel(x, y), x, y, n);
  }
  // dst needn't lie in the tile; smooth passes a small array. A block of pixels goes from
  // positions to nearest pixels or taps, then to values, then to dst.
  void drawPixels(T* dst, int x, int y, int n) const {
    const double* c = warp_.coefficients;
    const bool perspective = warp_.kind == TransformPerspective;
    const double rowX = std::fma(c[1], y, c[2]), rowY = std::fma(c[4], y, c[5]), rowDepth = std::fma(c[7], y, c[8]);
    for (int64_t done = 0; done < n; done += blockPixels, dst += blockPixels * warp_.channels) {
      const int count = int(std::min<int64_t>(n - done, blockPixels));
      // Positions come from the place alone, never from running sums: so a pixel is the same in every tile.
      auto points = [=](int i) -> Points<double> {
        const auto column = to<double>(numbered<Vec<int32_t, 16>>()) + double(x + done + i);
        const Points<double> at{fma(column, c[0], rowX), fma(column, c[3], rowY)};
        if (!perspective) return at;
        const auto scale = 1 / fma(column, c[6], rowDepth);
        return {at.x * scale, at.y * scale};
      };
      if (warp_.interpolation == InterNearest) {
        Pixels pixels;
        findNearest(pixels, count, source_, pixelBytes(), points);
        askForNextRows(pixels, count, source_, pixelBytes(), 2, 1 << 24);  // nothing else fills the caches
        // With drawsAll the rows aren't cut to the covered columns, so under a constant border the
        // positions outside the source are picked out pixel by pixel.
        copyPixels(reinterpret_cast<uint8_t*>(dst), pixelBytes(), pixels, count,
                   warp_.drawsAll && warp_.borderKind() == BorderConst ? inSource(points) : allLanes);
        continue;
      }
      // All results are written at once: their lines come while these are computed.
      for (int i = 0; i < count * pixelBytes(); i += 64) __builtin_prefetch(reinterpret_cast<uint8_t*>(dst) + i, 1);
      TapWindows<R> windows;
      alignas(64) R values[4 * blockPixels];
      if (warp_.interpolation == InterLinear) {
        // Bytes need no more than the position as a float.
        if (sizeof(T) == 1 && source_.suitsFloats())
          findWindows<2, float>(windows, count, points);
        else
          findWindows<2>(windows, count, points);
        interpolate<T>(values, LinearKernel(), source_, windows, count);
      } else {
        findWindows<4>(windows, count, points);
        interpolate<T>(values, cubic_, source_, windows, count);
      }
      putPixels(dst, source_.layout, values, count);
    }
  }

  // The pixels whose nearest ones lie in the source.
  template <class GetPoints>
  Lanes inSource(const GetPoints& points) const {
    Lanes result = 0;
    for (int i = 0; i < blockPixels; i += 16) {
      const auto at = points(i);
      // In a width of 10, x counts from -0.5 up to but not including 9.5. A NaN fails the
      // comparisons and is outside.
      result |= lanesOf((at.x >= -0.5) & (at.x < warp_.source.width - 0.5) & (at.y >= -0.5) &
                        (at.y < warp_.source.height - 0.5))
                << i;
    }
    return result;
  }

  // Whole pixels move without arithmetic. Borders are made only where no side is in memory.
  StatusCode shift() {
    const int kind = warp_.inMemory() ? int(BorderTransparent) : warp_.borderKind();
    int64_t x0 = rect_.x, y0 = rect_.y, x1 = x0 + rect_.width, y1 = y0 + rect_.height;
    if (kind == BorderTransparent) {
      // With a shift of 3, a source of 10 columns and tile columns 0 to 7, x0 becomes 3 and x1
      // stays 8, so source columns 0 to 4 are copied.
      x0 = std::max(x0, warp_.shiftX), x1 = std::min(x1, warp_.shiftX + warp_.source.width);
      y0 = std::max(y0, warp_.shiftY), y1 = std::min(y1, warp_.shiftY + warp_.source.height);
      if (x0 >= x1 || y0 >= y1) return WarnQuadOutside;
    }
    // Other borders keep the whole tile, so the source position handed over may be negative, such
    // as -3 for column 0 and a shift of 3.
    copyRegion({reinterpret_cast<uint8_t*>(pixel(int(x0), int(y0))), dst_.step}, {x1 - x0, y1 - y0},
               {kind, source_.layout, sizeof(T), source_.image, wide(warp_.source), border_}, x0 - warp_.shiftX,
               y0 - warp_.shiftY);
    return Ok;
  }

  void smooth() {
    const Rect bounds = rectOf(warp_.destination);
    const Outline outline(Polygon(warp_.outline), warp_.turnsRight, bounds);
    auto isDrawn = [&](PixelPoint p) {
      const Columns columns = columnsOf(warp_, plan_, p.y);
      return p.x >= columns.first && p.x <= columns.last;
    };
    // The inner neighbour is drawn anew from the source, so blends already written to dst can't
    // leak into it.
    smoothEdges(outline, bounds, rect_, isDrawn,
                [&](PixelPoint outer, PixelPoint inner, double outerWeight, double innerWeight) {
                  T neighbour[4];  // it may lie in another tile
                  {
                    // The same control as in drawRows, so that the neighbour comes out as it does
                    // there.
                    const ControlScope scope(control());
                    drawPixels(neighbour, inner.x, inner.y, 1);
                  }
                  T* own = pixel(outer.x, outer.y);
                  for (int k = 0; k < warp_.channels; k++)
                    own[k] = blend(own[k], neighbour[k], outerWeight, innerWeight);
                });
  }

  const WarpPlan* const plan_;
  // warp_ has to stand before cubic_: members are initialised in the order of their declarations,
  // and cubic_ is built from values in warp_.
  const Warp warp_;
  const Image<T> dst_;
  const PixelRect rect_;
  uint8_t* const buffer_;
  const CubicKernel<R> cubic_;
  // This may point to border_ of the same object, so a Drawing must not be copied or moved.
  Source source_;
  alignas(64) T border_[8];
};

}  // namespace

template <class T>
StatusCode drawTile(const WarpPlan* plan, Image<const T> src, Image<T> dst, PixelPoint offset, RoiSize tile,
                    uint8_t* buffer) {
  if (src.step % int64_t(sizeof(T)) || dst.step % int64_t(sizeof(T))) return ErrStep;
  const Warp warp = readPlan(plan);
  const RoiSize whole = warp.destination;
  if (offset.x < 0 || offset.y < 0 || offset.x >= whole.width || offset.y >= whole.height) return ErrOutOfRange;
  // The offset has been checked, so both differences are at least 1. A tile of 20 columns at
  // offset 90 of 100 is cut to 10, and the end of the function then reports WarnRoiClipped.
  const PixelRect rect{offset.x, offset.y, std::min(tile.width, whole.width - offset.x),
                       std::min(tile.height, whole.height - offset.y)};
  // A status stored in the plan, such as WarnQuadOutside, ends the call with nothing drawn.
  if (warp.status) return warp.status;
  // Whole registers are computed, also where a row ends.
  const ControlScope noTraps(maskAll);
  if (StatusCode warning = Drawing<T>(plan, src, dst, rect, buffer).draw()) return warning;
  return rect.width < tile.width || rect.height < tile.height ? WarnRoiClipped : Ok;
}

// The template is defined here and not in a header, so a type has to be listed below for other
// sources to link with its drawTile.
#define DRAW_TILE(T) \
  template StatusCode drawTile(const WarpPlan*, Image<const T>, Image<T>, PixelPoint, RoiSize, uint8_t*);
DRAW_TILE(uint8_t)
DRAW_TILE(uint16_t)
DRAW_TILE(int16_t)
DRAW_TILE(float)
DRAW_TILE(double)

}  // namespace olmi

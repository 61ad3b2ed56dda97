// Drawing a tile of a warped image: shifts, borders, interpolations and smooth edges.
#include <algorithm>
#include <cmath>

#include "core/border.h"
#include "core/control.h"
#include "core/fill.h"
#include "core/sample.h"
#include "warp/edges.h"
#include "warp/plan.h"

namespace olmi {
namespace {

// Goes along y on both sides first, then along x; the rounding depends on this order. With 10 and
// 20 above, 30 and 40 below, fx = 0.25 and fy = 0.5, left is 20, right 30 and the result 22.5.
struct Linear {
  static constexpr int taps = 2;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const V left = fma(fy, p(1, 0) - p(0, 0), p(0, 0)), right = fma(fy, p(1, 1) - p(0, 1), p(0, 1));
    return fma(fx, right - left, left);
  }
};

// The cubic filters of two parameters: B smooths, C sharpens. The weights of the four taps are cubic polynomials.
template <class R>
struct Cubic {
  static constexpr int taps = 4;
  R power[4][taps];  // from the third power down

  Cubic(double B, double C) {
    const double third = std::fma(B, -1.0 / 6, -C), inner = std::fma(B, -1.5, 2.0) - C, first = std::fma(-0.5, B, -C),
                 side = B * (1.0 / 6);
    // Each column belongs to a tap. The first three rows add up to 0 and the last to 1, so the
    // weights add up to 1 and flat areas keep their value, apart from rounding. With B = 0 and C =
    // 0.5, f = 0.5 gives -0.0625, 0.5625, 0.5625 and -0.0625.
    const double exact[4][taps] = {{third, inner, -inner, -third},
                                   {C + std::fma(B, 0.5, C), B - 3 + B + C, -std::fma(B, 2.5, C) - (C - 3), -C},
                                   {first, 0, -first, 0},
                                   {side, std::fma(-1.0 / 3, B, 1.0), side, 0}};
    for (int i = 0; i < 4; i++)
      for (int k = 0; k < taps; k++) power[i][k] = R(exact[i][k]);
  }
  template <class V>
  void weights(V f, V* w) const {
#pragma unroll
    for (int k = 0; k < taps; k++)
      w[k] = fma(fma(fma(V(power[0][k]), f, V(power[1][k])), f, V(power[2][k])), f, V(power[3][k]));
  }
};

// A pixel and its neighbour beyond the outline, which takes a part of it.
template <class T>
T blend(T own, T neighbour, double ownWeight, double neighbourWeight) {
  const double p = own, q = neighbour;
  if constexpr (std::is_same_v<T, int16_t>) {
    const double sum = std::fma(p, ownWeight, neighbourWeight * q);
    // The cast cuts towards zero, so the half is added away from it: 2.5 becomes 3, -2.5 becomes
    // -3.
    return T(sum > 0 ? sum + 0.5 : sum - 0.5);
  } else if constexpr (std::is_integral_v<T>) {
    // Unsigned, so the half can go straight into the inner sum: 10 and 15 in equal parts give
    // 12.5, stored as 13. The cast doesn't saturate, so the weights must not add up to more than
    // 1.
    return T(std::fma(q, neighbourWeight, std::fma(ownWeight, p, 0.5)));
  } else {
    return T(std::fma(p, ownWeight, neighbourWeight * q));
  }
}

// Draws one rectangle of the destination. dst begins at the corner of that rectangle, src at pixel
// (0, 0) of the source.
template <class T>
class Tile {
  using R = Real<T>;

 public:
  Tile(const WarpPlan* plan, Image<const T> src, Image<T> dst, PixelRect rect)
      : plan_(plan), warp_(readPlan(plan)), dst_(dst), rect_(rect), cubic_(warp_.valueB, warp_.valueC) {
    // The mask 15 takes four values; border_ has room for the eight that are stored.
    const Vec<double, 8> value = load<8>(warp_.borderValue, 15);
    if constexpr (std::is_integral_v<T>)
      store(border_, toInteger<T, RoundAsSet>(value));
    else
      store(border_, to<T>(value));

    // A cubic interpolation reads neighbours that stand in memory; only some borders look to the left and above.
    const uint32_t inMemory = warp_.interpolation == InterCubic ? warp_.border : 0;
    const bool before = warp_.allInMemory() || warp_.borderKind() == BorderTransparent;
    // The bounds are included. For a width of 100 the last column is 99, or 100 where the right
    // side is in memory: a cubic window at 98.5 reads 97 to 100.
    source_ = {{reinterpret_cast<const uint8_t*>(src.first), src.step},
               {warp_.channels},
               before && inMemory & BorderInMemLeft ? -1 : 0,
               before && inMemory & BorderInMemTop ? -1 : 0,
               warp_.source.width - !(inMemory & BorderInMemRight),
               warp_.source.height - !(inMemory & BorderInMemBottom),
               hasConstantBorder() ? border_ : nullptr};
  }

  // The order matters: the border colour fills the tile, covered pixels are drawn over it, and
  // smoothing blends into the finished pixels. The warning speaks for this tile alone; others may
  // have been drawn.
  StatusCode draw() {
    if (warp_.isShift) return shift();
    if (warp_.borderKind() == BorderConst)
      fillRegion({dst_.first, dst_.step}, {rect_.width, rect_.height}, border_, pixelBytes());
    bool drawn = warp_.everyPixel || hasConstantBorder();
    for (int y = rect_.y; y < rect_.y + rect_.height; y++) {
      Columns columns{rect_.x, rect_.x + rect_.width - 1};
      if (!warp_.everyPixel) {
        const Columns covered = columnsOf(warp_, plan_, y);
        columns = {std::max(columns.first, covered.first), std::min(columns.last, covered.last)};
      }
      if (columns.first > columns.last) continue;
      drawPixels(pixel(columns.first, y), columns.first, y, columns.last - columns.first + 1);
      drawn = true;
    }
    if (warp_.smoothEdges) smooth();
    return drawn ? Ok : WarnQuadOutside;
  }

 private:
  bool hasConstantBorder() const { return warp_.borderKind() == BorderConst && !warp_.allInMemory(); }
  int pixelBytes() const { return warp_.channels * int(sizeof(T)); }
  // x and y count in the destination and must lie in rect_. The differences are taken in 64 bits,
  // so they can't overflow.
  T* pixel(int x, int y) const { return dst_.row(int64_t(y) - rect_.y) + (int64_t(x) - rect_.x) * warp_.channels; }

  // n pixels of row y, from column x on.
  void drawPixels(T* dst, int x, int y, int n) const {
    const ControlScope scope(warp_.interpolation == InterCubic ? flushToZero | maskUnderflow : 0);
    const double* c = warp_.coefficients;
    // The coefficients lead from the destination to the source; their part in y is the same for
    // the whole row.
    const double rowX = std::fma(c[1], y, c[2]), rowY = std::fma(c[4], y, c[5]);
    for (int done = 0; done < n; done += blockPixels, dst += blockPixels * warp_.channels) {
      const int count = std::min(n - done, blockPixels);
      // From the place alone, never as running sums: so a pixel is the same in every tile.
      auto points = [=](int i) -> Points {
        // Sixteen columns at a time: x = 100, done = 0 and i = 16 give 116 to 131.
        const auto column = to<double>(numbered<Vec<int32_t, 16>>()) + (double(x) + done + i);
        return {fma(column, c[0], rowX), fma(column, c[3], rowY)};
      };
      if (warp_.interpolation == InterNearest) {
        Pixels pixels;
        findNearest(pixels, count, source_, pixelBytes(), points);
        copyPixels(reinterpret_cast<uint8_t*>(dst), pixelBytes(), pixels, count);
        continue;
      }
      // All results are written at once: their lines come while these are computed.
      for (int i = 0; i < count * pixelBytes(); i += 64) __builtin_prefetch(reinterpret_cast<uint8_t*>(dst) + i, 1);
      Windows<R> windows;
      alignas(64) R values[4 * blockPixels];
      if (warp_.interpolation == InterLinear) {
        // Bytes need no more than the position as a float.
        findWindows<2, std::conditional_t<sizeof(T) == 1, float, double>>(windows, count, points);
        interpolate<T>(values, Linear(), source_, windows, count);
      } else {
        findWindows<4>(windows, count, points);
        interpolate<T>(values, cubic_, source_, windows, count);
      }
      put(dst, source_.layout, values, count);
    }
  }

  // Whole pixels move without arithmetic. Borders are made only where no side is in memory.
  StatusCode shift() {
    // One side in memory is enough to treat the border as transparent, so that only pixels of the
    // source move.
    const int kind = warp_.border & BorderInMem ? int(BorderTransparent) : warp_.borderKind();
    int64_t x0 = rect_.x, y0 = rect_.y, x1 = x0 + rect_.width, y1 = y0 + rect_.height;
    if (kind == BorderTransparent) {
      // With shiftX = 10, a source 100 wide and columns 64 to 127, x1 becomes 110: 46 columns are
      // copied, from source column 54 on. Other borders keep the whole rectangle, and its start in
      // the source may then be negative.
      x0 = std::max(x0, warp_.shiftX), x1 = std::min(x1, warp_.shiftX + warp_.source.width);
      y0 = std::max(y0, warp_.shiftY), y1 = std::min(y1, warp_.shiftY + warp_.source.height);
      if (x0 >= x1 || y0 >= y1) return WarnQuadOutside;
    }
    copyRegion({reinterpret_cast<uint8_t*>(pixel(int(x0), int(y0))), dst_.step}, {x1 - x0, y1 - y0},
               {kind, source_.layout, sizeof(T), source_.image, wide(warp_.source), border_}, x0 - warp_.shiftX,
               y0 - warp_.shiftY);
    return Ok;
  }

  void smooth() {
    const Rect bounds{0, 0, warp_.destination.width - 1.0, warp_.destination.height - 1.0};
    // A copy, because clip changes it.
    Polygon outline(warp_.outline);
    clip(outline, bounds);
    // Asks the plan, not the tile, so it can also answer for pixels beyond rect_.
    auto isDrawn = [&](PixelPoint p) {
      const Columns columns = columnsOf(warp_, plan_, p.y);
      return p.x >= columns.first && p.x <= columns.last;
    };
    smoothEdges(outline, warp_.turnsRight, bounds, rect_, isDrawn,
                [&](PixelPoint outer, PixelPoint inner, double outerWeight, double innerWeight) {
                  T neighbour[4];  // it may lie in another tile
                  // Drawn anew from the source, since the neighbour's own place in the destination
                  // may already be blended.
                  drawPixels(neighbour, inner.x, inner.y, 1);
                  T* own = pixel(outer.x, outer.y);
                  for (int k = 0; k < warp_.channels; k++)
                    own[k] = blend(own[k], neighbour[k], outerWeight, innerWeight);
                });
  }

  const WarpPlan* const plan_;
  // Must be declared before cubic_, which is built from it: members are initialised in this order.
  const Warp warp_;
  const Image<T> dst_;
  const PixelRect rect_;
  const Cubic<R> cubic_;
  // May point to border_ in the same object, so a copied Tile would refer to the border of the
  // first.
  Source source_;
  alignas(64) T border_[8];
};

}  // namespace

template <class T>
StatusCode drawTile(const WarpPlan* plan, Image<const T> src, Image<T> dst, PixelRect rect) {
  Tile<T> tile(plan, src, dst, rect);
  return tile.draw();
}

template StatusCode drawTile(const WarpPlan*, Image<const uint8_t>, Image<uint8_t>, PixelRect);
template StatusCode drawTile(const WarpPlan*, Image<const uint16_t>, Image<uint16_t>, PixelRect);
template StatusCode drawTile(const WarpPlan*, Image<const int16_t>, Image<int16_t>, PixelRect);
template StatusCode drawTile(const WarpPlan*, Image<const float>, Image<float>, PixelRect);
template StatusCode drawTile(const WarpPlan*, Image<const double>, Image<double>, PixelRect);

}  // namespace olmi

// Smooth edges: where the outline of a warped image runs between two pixels, the outer one takes a part of the inner
// one.
#pragma once

#include <olmi/types.h>

#include <algorithm>
#include <cmath>

#include "warp/geometry.h"

namespace olmi {

// The mixture of a pixel outside the outline with its neighbour inside.
template <class T>
T blend(T own, T neighbour, double ownWeight, double neighbourWeight) {
  const double p = own, q = neighbour;
  if constexpr (std::is_same_v<T, int16_t>) {
    const double sum = std::fma(p, ownWeight, neighbourWeight * q);
    return T(sum > 0 ? sum + 0.5 : sum - 0.5);
  } else if constexpr (std::is_integral_v<T>) {
    return T(std::fma(q, neighbourWeight, std::fma(ownWeight, p, 0.5)));
  } else {
    return T(std::fma(p, ownWeight, neighbourWeight * q));
  }
}

// Calls blend(outer, inner, outerWeight, innerWeight) for the pixels along the slanted edges of an outline within the
// bounds, as far as the outer pixel lies in the tile. isDrawn(pixel) tells the inner ones from the others.
template <class IsDrawn, class Blend>
void smoothEdges(const Outline& outline, const Rect& bounds, const PixelRect& tile, const IsDrawn& isDrawn,
                 const Blend& blend) {
  const auto& [count, corner] = outline.clipped;
  auto same = [](PixelPoint a, PixelPoint b) { return a.x == b.x && a.y == b.y; };
  auto within = [](int64_t at, int64_t first, int64_t count) { return at >= first && at < first + count; };
  // Two edges may meet in a pixel: it is blended once.
  PixelPoint first{-1, -1}, last = first;
  for (int i = 0; i < count && count > 2; i++) {
    const Point p = corner[i], q = corner[(i + 1) % count];
    const double dx = q.x - p.x, dy = q.y - p.y;
    if (!(std::fabs(dx) > 1e-10 && std::fabs(dy) > 1e-10)) continue;
    // Row by row along steep edges, column by column along flat ones.
    const bool steep = std::fabs(dy) > std::fabs(dx);
    const double from = steep ? p.y : p.x, to = steep ? q.y : q.x, start = steep ? p.x : p.y;
    const double slope = steep ? dx / dy : dy / dx;
    const bool innerIsLower = steep ? outline.turnsRight == (dy > 0) : outline.turnsRight != (dx > 0);
    const double low = steep ? bounds.x0 : bounds.y0, high = steep ? bounds.x1 : bounds.y1;
    const int begin = int(std::ceil(std::min(from, to))), end = int(std::floor(std::max(from, to)));
    const PixelPoint firstBefore = first, lastBefore = last;
    auto cross = [&](int k) {
      const double at = std::fma(k - from, slope, start), lower = std::floor(at), upper = std::ceil(at);
      if (lower == upper || lower < low || upper > high) return;
      const int in = int(innerIsLower ? lower : upper), out = int(innerIsLower ? upper : lower);
      const PixelPoint inner = steep ? PixelPoint{in, k} : PixelPoint{k, in};
      const PixelPoint outer = steep ? PixelPoint{out, k} : PixelPoint{k, out};
      if (!isDrawn(inner) || isDrawn(outer)) return;
      if (k == begin) first = outer;
      if (k == end) last = outer;
      if ((k == begin || k == end) && (same(outer, firstBefore) || same(outer, lastBefore))) return;
      if (within(outer.x, tile.x, tile.width) && within(outer.y, tile.y, tile.height))
        blend(outer, inner, std::fabs(at - out), std::fabs(at - in));
    };
    // Beside the tile, only the ends of an edge matter.
    const int tileBegin = steep ? tile.y : tile.x, tileEnd = tileBegin + (steep ? tile.height : tile.width) - 1;
    if (begin <= end) cross(begin);
    for (int k = std::max(begin + 1, tileBegin); k <= std::min(end - 1, tileEnd); k++) cross(k);
    if (begin < end) cross(end);
  }
}

}  // namespace olmi

// Quadrangles, and the pixels that an outline covers. All is in double precision, and the order of the operations is
// fixed, since ceil and floor of the results decide on rows and columns.
#pragma once

#include <olmi/types.h>

#include <cstring>

namespace olmi {

// Pixel centres lie at whole numbers.
struct Point {
  double x, y;
};

// A rectangle from its first to its last point, both included.
struct Rect {
  double x0, y0, x1, y1;
  Rect widened(double by) const { return {x0 - by, y0 - by, x1 + by, y1 + by}; }
};
// The rectangle from the centre of the first pixel to that of the last.
inline Rect rectOf(const PixelRect& r) {
  return {double(r.x), double(r.y), r.x + (r.width - 1.0), r.y + (r.height - 1.0)};
}
inline Rect rectOf(RoiSize s) { return rectOf(PixelRect{0, 0, s.width, s.height}); }

inline bool isInside(const Rect& r, const Rect& region) {
  return r.x0 >= region.x0 && r.y0 >= region.y0 && r.x1 <= region.x1 && r.y1 <= region.y1;
}

// The points that belong to the corners (x0, y0), (x1, y0), (x1, y1) and (x0, y1) of a rectangle.
struct Quad {
  Point corner[4];
};

// A quadrangle as callers have it.
inline Quad quadOf(const double (*corners)[2]) {
  Quad quad;
  std::memcpy(&quad, corners, sizeof quad);
  return quad;
}

// Whether it is convex, with no three corners in a line. Corners that aren't numbers pass.
bool isConvex(const Quad& quad);
// Whether it is convex, with no corner at infinity.
bool isSound(const Quad& quad);
// Whether three corners lie in a line.
bool isFlat(const Quad& quad);

// Whether the way around it turns right, by the turn at the last corner.
bool turnsRight(const Quad& quad);

// The corners of a convex outline, with room for quadrangles that are clipped twice.
struct Polygon {
  explicit Polygon(const Quad& quad);
  int count;
  Point at[13];
};

Rect bounds(const Polygon& polygon);

// The cosine of 90 degrees isn't quite 0, so that pictures turned by a quarter end beside their last pixels. A corner
// that misses a pixel by no more than a hair stands on it.
inline constexpr double hair = 1e-9;
Polygon settled(Polygon polygon);
inline Rect settledBounds(const Quad& quad) { return bounds(settled(Polygon(quad))); }

// Cuts off what lies outside of the bounds; no corner may be left. New ones that miss a pixel by no more than `least`
// stand on it.
void clip(Polygon& polygon, const Rect& bounds, double least = 0);

// The columns of a row, both included; none if first > last.
struct Columns {
  int32_t first, last;
};

// The rows whose pixels an outline may cover.
struct Rows {
  int32_t first = 0, count = 0;
  bool met = false;  // there are some, or the outline has corners that aren't numbers
};

// What a convex outline covers of a region.
struct Outline {
  Outline(const Polygon& whole, bool turnsRight, const Rect& region);
  Outline(const Quad& quad, const Rect& region) : Outline(Polygon(quad), olmi::turnsRight(quad), region) {}

  // Writes the covered columns of each row, none of them outside of 0 to width - 1. They don't depend on the region.
  void getColumns(int32_t width, Columns* columns) const;

  // The number of rows by which callers know the sizes of plans and buffers. Those that are covered by a hair aren't
  // counted; there is room for two.
  int32_t countedRows(const Rect& region) const;

  Polygon whole, clipped;
  bool turnsRight;
  Rows rows;
};

}  // namespace olmi

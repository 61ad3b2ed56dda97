// Plane geometry under the warps: transforms, quadrangles, and the pixels that an outline covers. All in double
// precision; the order of the operations is fixed, since ceil and floor of the results decide on rows and columns.
#pragma once

#include <cstdint>

namespace olmi {

// Pixel centres lie at whole numbers.
struct Point {
  double x, y;
};

// From its first to its last point, both included.
struct Rect {
  double x0, y0, x1, y1;
  Rect widened(double by) const { return {x0 - by, y0 - by, x1 + by, y1 + by}; }
};

// The points that belong to the corners (x0, y0), (x1, y0), (x1, y1) and (x0, y1) of a rectangle.
struct Quad {
  Point corner[4];
};

// x' = c[0] x + c[1] y + c[2], y' = c[3] x + c[4] y + c[5]
Quad mapAffine(const double* c, const Rect& rect);

// False, and nothing written, if the determinant is next to nothing.
bool invertAffine(const double* c, double* inverse);

// Convex, no three corners in a line. Corners that aren't numbers pass.
bool isConvex(const Quad& quad);

// The sense of rotation, by the turn at the last corner.
bool turnsRight(const Quad& quad);

// An outline, convex, with room for quadrangles that are clipped twice.
struct Polygon {
  explicit Polygon(const Quad& quad);
  int count;
  Point at[13];
};

// Cuts off what lies outside of the bounds. Nothing may remain.
void clip(Polygon& polygon, const Rect& bounds);

// The columns of a row, both included; none if first > last.
struct Columns {
  int32_t first, last;
};

// The rows whose pixels an outline may cover.
struct Rows {
  int32_t first = 0, count = 0;
  bool met = false;  // there are some, or the outline has corners that aren't numbers
};
Rows coveredRows(const Polygon& clipped);

// Writes the columns that the outline covers in each of these rows, none of them outside of 0 to width - 1.
void coveredColumns(const Polygon& clipped, bool turnsRight, const Rows& rows, int32_t width, Columns* columns);

}  // namespace olmi

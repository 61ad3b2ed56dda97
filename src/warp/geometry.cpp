/*
 * Finds the pixel rows and columns that a quadrangle covers in a region, and tests its shape. An
 * Outline lets corners settle on whole numbers close by, cuts a copy to the region and takes the
 * rows from that copy. The columns are filled in later from the uncut outline, into a table as
 * long as the rows say. Corners that are infinite or aren't numbers stay uncut and count as met
 * with no rows, which tells them from an outline that misses the region.
 */
#include "warp/geometry.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace olmi {

// Above 0: the way from corner i over the next one turns right there, the y axis pointing down.
static double turn(const Quad& quad, int i) {
  const Point a = quad.corner[i], b = quad.corner[(i + 1) % 4], c = quad.corner[(i + 2) % 4];
  return std::fma(b.x - a.x, c.y - b.y, -((b.y - a.y) * (c.x - b.x)));
}

bool isFlat(const Quad& quad) {
  for (int i = 0; i < 4; i++)
    if (turn(quad, i) == 0) return true;
  return false;
}

// The loop takes a turn of 0 for a left one, so a left-turning quadrangle with three corners in a
// line gets through it, and only isFlat stops it.
bool isConvex(const Quad& quad) {
  const bool right = turnsRight(quad);
  for (int i = 0; i < 4; i++)
    if ((turn(quad, i) > 0) != right) return false;
  return !isFlat(quad);
}

static bool isFinite(const Polygon& p) {
  return std::all_of(p.at, p.at + p.count,
                     [](Point point) { return std::isfinite(point.x) && std::isfinite(point.y); });
}

bool isSound(const Quad& quad) { return isFinite(Polygon(quad)) && isConvex(quad); }

bool turnsRight(const Quad& quad) { return turn(quad, 2) > 0; }

Polygon::Polygon(const Quad& quad) : count(4) { std::copy_n(quad.corner, 4, at); }

Rect bounds(const Polygon& p) {
  Rect r{p.at[0].x, p.at[0].y, p.at[0].x, p.at[0].y};
  for (int i = 1; i < p.count; i++) {
    r.x0 = std::min(r.x0, p.at[i].x), r.x1 = std::max(r.x1, p.at[i].x);
    r.y0 = std::min(r.y0, p.at[i].y), r.y1 = std::max(r.y1, p.at[i].y);
  }
  return r;
}

Polygon settled(Polygon p) {
  const Rect all = bounds(p);
  const auto settleAlong = [&](double Point::*axis, double length) {
    // A corner at x = 4.0000000005 moves to 4 if the outline is 10 wide. If it is 0.001 wide, the
    // limit is 1e-12 and the corner stays.
    const double least = hair * std::min(length, 1.0);  // what is thinner than a hair stays as it is
    for (int i = 0; i < p.count; i++)
      if (const double whole = std::round(p.at[i].*axis); std::fabs(p.at[i].*axis - whole) <= least)
        p.at[i].*axis = whole;
  };
  settleAlong(&Point::x, all.x1 - all.x0), settleAlong(&Point::y, all.y1 - all.y0);
  return p;
}

// Keeps what lies above the limit in the coordinate `along`, or below it if the sign is -1.
static void cut(Polygon& p, double Point::*along, double Point::*across, int sign, double limit, double least) {
  Polygon result = p;
  result.count = 0;
  // A cut adds at most one corner to a convex outline, so the four cuts of clip make at most 8 out
  // of 4.
  auto add = [&](Point point) {
    if (result.count < int(std::size(result.at))) result.at[result.count++] = point;
  };
  for (int i = 0; i < p.count; i++) {
    const Point from = p.at[i], to = p.at[(i + 1) % p.count];
    const double a = sign * (from.*along - limit), b = sign * (to.*along - limit);
    if (a <= 0 && b < 0) continue;
    // Here the edge passes through the limit. An end right on it (b == 0) needs no crossing: it is
    // added below, and would come out twice.
    if (b != 0 && !(a >= 0 && b >= 0)) {
      Point crossing;
      crossing.*along = limit;
      crossing.*across = (limit - from.*along) * (to.*across - from.*across) / (to.*along - from.*along) + from.*across;
      if (const double whole = std::round(crossing.*across); std::fabs(crossing.*across - whole) <= least)
        crossing.*across = whole;
      add(crossing);
      if (!(b > 0)) continue;
    }
    add(to);
  }
  p = result;
}

void clip(Polygon& p, const Rect& r, double least) {
  if (!isFinite(p)) return;
  const Rect all = bounds(p);
  if (all.y1 < r.y0 || all.y0 > r.y1 || all.x1 < r.x0 || all.x0 > r.x1) {
    p.count = 0;
    return;
  }
  if (all.y0 >= r.y0 && all.y1 <= r.y1 && all.x0 >= r.x0 && all.x1 <= r.x1) return;
  if (!(all.y0 >= r.y0)) cut(p, &Point::y, &Point::x, 1, r.y0, least);
  if (!(all.y1 <= r.y1)) cut(p, &Point::y, &Point::x, -1, r.y1, least);
  if (!(all.x0 >= r.x0)) cut(p, &Point::x, &Point::y, 1, r.x0, least);
  if (!(all.x1 <= r.x1)) cut(p, &Point::x, &Point::y, -1, r.x1, least);
}

static Rows coveredRows(const Polygon& p) {
  if (!isFinite(p)) return {0, 0, true};
  if (p.count == 0) return {};
  const Rect all = bounds(p);
  // An outline from y = 1.2 to 3.7 has rows 2 and 3. From 1.2 to 1.8 it has none, as 2 > 1.
  const double first = std::ceil(all.y0), last = std::floor(all.y1);
  if (last < first || std::floor(all.x1) < std::ceil(all.x0)) return {};
  return {int32_t(first), int32_t(last - first) + 1, true};
}

Outline::Outline(const Polygon& polygon, bool turnsRight, const Rect& region)
    : whole(settled(polygon)), clipped(whole), turnsRight(turnsRight) {
  const Rect all = bounds(whole);  // its crossings settle like its corners
  clip(clipped, region, hair * std::min({1.0, all.x1 - all.x0, all.y1 - all.y0}));
  rows = coveredRows(clipped);
}

int32_t Outline::countedRows(const Rect& region) const {
  Polygon p = whole;
  clip(p, region);
  // tableBytes makes room for two rows more than this, so the number may fall short of rows.count
  // by no more than two. With 10 rows in the table and 7 counted here, 8 is returned.
  return std::max(coveredRows(p).count, rows.count - 2);
}

void Outline::getColumns(int32_t width, Columns* columns) const {
  const Polygon& p = whole;
  const Rect all = bounds(p);
  // Between the corners, a column that the outline misses by less than this belongs to it.
  constexpr double least = 1e-13;
  auto limited = [](double x, double low, double high) { return int32_t(x > low ? std::min(x, high) : low); };
  // For x = 3 + 1e-14 the ceiling is 4, but column 3 is missed by less than `least`, so the row
  // begins there.
  auto left = [=](double x) {
    const double column = std::ceil(x);
    return limited(1 + x - column < least ? column - 1 : column, 0, width);
  };
  auto right = [=](double x) {
    const double column = std::floor(x);
    return limited(1 - x + column < least ? column + 1 : column, -1, width - 1);
  };
  // An outline that lies in one row has no edge that leads down.
  std::fill_n(columns, rows.count, all.y0 == all.y1 ? Columns{left(all.x0), right(all.x1)} : Columns{0, -1});
  for (int i = 0; i < p.count; i++) {
    Point a = p.at[i], b = p.at[(i + 1) % p.count];
    const bool down = b.y > a.y;
    if (!down) std::swap(a, b);
    if (!(b.y > a.y)) continue;
    const double slope = (b.x - a.x) / (b.y - a.y);
    // Where two edges meet in a row, the upper one has it.
    const double first = std::max<double>(a.y == all.y0 ? std::ceil(a.y) : std::floor(a.y) + 1, rows.first);
    // Both ends are held to the rows of the table, since the loop below writes without further
    // checks. Of two edges meeting at y = 4, the upper one ends with row 4 and the lower one
    // begins with 5.
    const double last = std::min(std::floor(b.y), rows.first + (rows.count - 1.0));
    // With y pointing down, an outline that turns right goes down on its right side, so its
    // downward edges give the last columns. One that turns left has it the other way round.
    const bool endsRows = down == turnsRight;
    if (first > last) continue;
    for (int32_t y = int32_t(first), end = int32_t(last); y <= end; y++) {
      const double x = std::fma(y - a.y, slope, a.x);
      Columns& row = columns[y - rows.first];
      if (endsRows)
        row.last = right(x);
      else
        row.first = left(x);
    }
  }
}

}  // namespace olmi

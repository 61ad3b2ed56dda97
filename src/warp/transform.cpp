/*
 * Maps the corners of a rectangle through plane transforms and finds the coefficients that carry
 * one shape to another or back. Corners run (x0, y0), (x1, y0), (x1, y1), (x0, y1), and the
 * solvers take edges between neighbours in that order. A solved array goes to the mapping function
 * or the inversion of the same kind, and results land in arrays the caller owns. The solvers
 * divide by side lengths, areas or determinants without a test, so the source shape needs an area.
 */
#include "warp/transform.h"

#include <initializer_list>

namespace olmi {

// The upper corners add the product with y last, the lower ones the product with x. Both orders
// give the same point but for rounding, so merging the two lambdas could change last bits.
Quad mapAffine(const double* c, const Rect& r) {
  auto upper = [&](double x, double y) -> Point {
    return {std::fma(y, c[1], std::fma(x, c[0], c[2])), std::fma(y, c[4], std::fma(x, c[3], c[5]))};
  };
  auto lower = [&](double x, double y) -> Point {
    return {std::fma(x, c[0], std::fma(y, c[1], c[2])), std::fma(x, c[3], std::fma(y, c[4], c[5]))};
  };
  return {{upper(r.x0, r.y0), upper(r.x1, r.y0), lower(r.x1, r.y1), lower(r.x0, r.y1)}};
}

bool invertAffine(const double* c, double* inverse) {
  const double determinant = c[0] * c[4] - c[1] * c[3];
  if (std::fabs(determinant) < 0x1p-52) return false;
  // All six values are ready before the first is written, so inverse may be c itself. {2, 0, 6, 0,
  // 4, 8} has the determinant 8 and gives {0.5, 0, -3, 0, 0.25, -2}.
  const double result[6] = {c[4],  -c[1], std::fma(c[5], c[1], -(c[4] * c[2])),
                            -c[3], c[0],  std::fma(c[2], c[3], -(c[5] * c[0]))};
  for (int i = 0; i < 6; i++) inverse[i] = result[i] / determinant;
  return true;
}

static Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }

Quad mapBilinear(const double* c, const Rect& r) {
  auto map = [&](double x, double y) -> Point {
    return {std::fma(std::fma(c[0], y, c[1]), x, std::fma(c[2], y, c[3])),
            std::fma(std::fma(c[4], y, c[5]), x, std::fma(c[6], y, c[7]))};
  };
  return {{map(r.x0, r.y0), map(r.x1, r.y0), map(r.x1, r.y1), map(r.x0, r.y1)}};
}

Quad mapPerspective(const double* c, const Rect& r) {
  auto map = [&](double x, double y) -> Point {
    const double scale = 1 / (c[6] * x + c[7] * y + c[8]);
    return {(c[0] * x + c[1] * y + c[2]) * scale, (c[3] * x + c[4] * y + c[5]) * scale};
  };
  return {{map(r.x0, r.y0), map(r.x1, r.y0), map(r.x1, r.y1), map(r.x0, r.y1)}};
}

// Gives the transposed cofactors and leaves out the division by the determinant, a common factor
// that cancels. Indices modulo 3 bring the signs: element (0, 1) is c[7] * c[2] - c[8] * c[1]. c
// is still read while inverse is written, so the two must not overlap.
void invertPerspective(const double* c, double* inverse) {
  // Element (i, j) takes the rows and columns after j and i, in turn.
  for (int i = 0; i < 3; i++)
    for (int j = 0; j < 3; j++) {
      const double *next = c + (j + 1) % 3 * 3, *last = c + (j + 2) % 3 * 3;
      const int k = (i + 1) % 3, l = (i + 2) % 3;
      inverse[i * 3 + j] = std::fma(next[k], last[l], -(next[l] * last[k]));
    }
}

void solveAffine(const Rect& from, const Quad& to, double* c) {
  const Point* q = to.corner;
  const Point right = q[1] - q[0], down = q[2] - q[1];
  const double perColumn = 1 / (from.x1 - from.x0), perRow = 1 / (from.y1 - from.y0);
  c[0] = right.x * perColumn, c[1] = down.x * perRow;
  c[3] = right.y * perColumn, c[4] = down.y * perRow;
  // The offset makes corner 0 fit: with from.x0 = 10, c[0] = 2, c[1] = 0 and q[0].x = 100 it is
  // 80.
  c[2] = std::fma(-c[0], from.x0, std::fma(-c[1], from.y0, q[0].x));
  c[5] = std::fma(-c[4], from.y0, std::fma(-c[3], from.x0, q[0].y));
}

void solveAffine(const Quad& from, const Quad& to, double* c) {
  const Point *s = from.corner, *d = to.corner;
  const Point e1 = s[1] - s[0], e2 = s[2] - s[1];
  // Cramer's rule for the two edges: c0 e.x + c1 e.y = f. Three source corners on one line make
  // the determinant 0.
  const double scale = 1 / std::fma(e1.x, e2.y, -(e2.x * e1.y));
  for (double Point::*k : {&Point::x, &Point::y}) {
    const double f1 = d[1].*k - d[0].*k, f2 = d[2].*k - d[1].*k;
    c[0] = std::fma(f1, e2.y, -(e1.y * f2)) * scale;
    c[1] = std::fma(f2, e1.x, -(e2.x * f1)) * scale;
    c[2] = std::fma(-c[1], s[2].y, std::fma(-c[0], s[2].x, d[2].*k));
    c += 3;
  }
}

void solveBilinear(const Rect& from, const Quad& to, double* c) {
  const Point* q = to.corner;
  const double scale = 1 / ((from.x1 - from.x0) * (from.y1 - from.y0));
  for (double Point::*k : {&Point::x, &Point::y}) {
    const double top = q[1].*k - q[0].*k, right = q[2].*k - q[1].*k, bottom = q[3].*k - q[2].*k,
                 left = q[0].*k - q[3].*k;
    // For a parallelogram top and bottom cancel, and the xy term vanishes.
    c[0] = -((bottom + top) * scale);
    c[1] = std::fma(top, from.y1, bottom * from.y0) * scale;
    c[2] = std::fma(-left, from.x1, -(right * from.x0)) * scale;
    // Both branches are q[0] - c0 x0 y0 - c1 x0 - c2 y0, grouped by y0 for x and by x0 for y,
    // which rounds differently.
    c[3] = k == &Point::x ? std::fma(-std::fma(c[0], from.x0, c[2]), from.y0, -std::fma(c[1], from.x0, -(q[0].x)))
                          : std::fma(std::fma(-c[0], from.y0, -c[1]), from.x0, std::fma(-c[2], from.y0, q[0].y));
    c += 4;
  }
}

void solvePerspective(const Rect& from, const Quad& to, double* c) {
  const Point* q = to.corner;
  const Point top = q[1] - q[0], right = q[2] - q[1], bottom = q[3] - q[2], left = q[0] - q[3];
  // This is 0 for a parallelogram; wx and wy are then 0 too and the transform is affine.
  const Point sum{right.x + left.x, right.y + left.y};
  const double scale = 1 / std::fma(-bottom.y, right.x, bottom.x * right.y);
  // From the unit square, then from the rectangle.
  const double wx = std::fma(sum.x, bottom.y, -(bottom.x * sum.y)) * scale,
               wy = std::fma(right.y, sum.x, -(right.x * sum.y)) * scale;
  const double unit[3][3] = {{std::fma(q[1].x, wx, top.x), std::fma(q[3].x, wy, -left.x), q[0].x},
                             {std::fma(q[1].y, wx, top.y), std::fma(q[3].y, wy, -left.y), q[0].y},
                             {wx, wy, 1}};
  const double perColumn = 1 / (from.x1 - from.x0), perRow = 1 / (from.y1 - from.y0);
  for (const double* u : unit) {
    c[0] = u[0] * perColumn, c[1] = u[1] * perRow;
    // The row of w is shifted as well, so the last coefficient becomes 1 - x0 c[6] - y0 c[7] and
    // need not be 1.
    c[2] = std::fma(-from.y0, c[1], std::fma(-from.x0, c[0], u[2]));
    c += 3;
  }
}

// From the unit square to a quadrangle.
static void solveUnit(const Quad& to, double* c) {
  const Point* q = to.corner;
  const Point top = q[1] - q[0], right = q[2] - q[1], bottom = q[3] - q[2], left = q[0] - q[3];
  const Point sum{left.x + right.x, left.y + right.y};
  const double scale = 1 / (-right.x * bottom.y + bottom.x * right.y);
  // These two come first because the next lines use them. At (1, 0) x' is then q[1].x * (c[6] + 1)
  // / (c[6] + 1), which is corner 1.
  c[6] = (sum.x * bottom.y - sum.y * bottom.x) * scale;
  c[7] = (sum.x * right.y - sum.y * right.x) * scale;
  c[0] = top.x + c[6] * q[1].x, c[1] = c[7] * q[3].x - left.x, c[2] = q[0].x;
  c[3] = top.y + c[6] * q[1].y, c[4] = c[7] * q[3].y - left.y, c[5] = q[0].y;
  c[8] = 1;
}

void solvePerspective(const Quad& from, const Quad& to, double* c) {
  double s[9], d[9];
  solveUnit(from, s), solveUnit(to, d);
  // The way leads from the source back to the unit square and on to the target. This is the
  // adjugate of s, with the factor s[8] = 1 left out of its products and no division by the
  // determinant.
  const double inverse[3][3] = {{s[4] - s[7] * s[5], s[7] * s[2] - s[1], s[1] * s[5] - s[4] * s[2]},
                                {s[6] * s[5] - s[3], s[0] - s[6] * s[2], s[3] * s[2] - s[0] * s[5]},
                                {s[3] * s[7] - s[6] * s[4], s[6] * s[1] - s[0] * s[7], s[0] * s[4] - s[3] * s[1]}};
  for (int i = 0; i < 9; i++) {
    const double* row = d + i / 3 * 3;
    c[i] = row[0] * inverse[0][i % 3] + row[1] * inverse[1][i % 3] + row[2] * inverse[2][i % 3];
  }
}

}  // namespace olmi

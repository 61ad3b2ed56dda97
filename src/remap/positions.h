// Where the pixels of bilinear warps come from: map(x, y) gives the positions in the source of 16 pixels.
#pragma once

#include "core/math.h"
#include "core/sample.h"
#include "warp/geometry.h"

namespace olmi {

using Coordinates = Vec<double, 16>;

struct BilinearMap {
  double c[8];
  Points<double> operator()(Coordinates x, Coordinates y) const {
    return {fma(x, fma(y, c[0], c[1]), fma(y, c[2], c[3])), fma(x, fma(y, c[4], c[5]), fma(y, c[6], c[7]))};
  }
};

// The inverse of a bilinear transform whose product terms are 0.
struct AffineInverse {
  double c[8];
  Points<double> operator()(Coordinates x, Coordinates y) const {
    const double determinant = c[1] * c[6] - c[2] * c[5];
    const Coordinates dx = x - c[3], dy = y - c[7];
    return {(c[6] * dx - c[2] * dy) / determinant, (c[1] * dy - c[5] * dx) / determinant};
  }
};

template <class P>
inline auto cross(const P& p, const Point& q) {
  return p.x * q.y - p.y * q.x;
}

// From a convex quadrangle to a rectangle. One formula serves parallelograms and all others.
class QuadInverse {
 public:
  QuadInverse(const Rect& rect, const Quad& quad) : rect_(rect), corner_(quad.corner[0]) {
    const Point* q = quad.corner;
    a_ = {q[1].x - q[0].x, q[1].y - q[0].y};
    b_ = {q[3].x - q[0].x, q[3].y - q[0].y};
    d_ = {q[2].x - q[3].x - a_.x, q[2].y - q[3].y - a_.y};
    area_ = cross(a_, b_);
  }
  Points<double> operator()(Coordinates x, Coordinates y) const {
    const Points<double> q = {x - corner_.x, y - corner_.y};
    const Coordinates across = cross(q, b_), along = -cross(q, a_), m = cross(q, d_), sum = area_ - m;
    const Coordinates root = sqrt(__builtin_elementwise_max(sum * sum + 4 * cross(a_, d_) * across, Coordinates(0)));
    const Coordinates signedRoot = area_ < 0 ? -root : root;
    return {rect_.x0 + 2 * (rect_.x1 - rect_.x0) * across / (sum + signedRoot),
            rect_.y0 + 2 * (rect_.y1 - rect_.y0) * along / (area_ + m + signedRoot)};
  }

 private:
  Rect rect_;
  Point corner_, a_, b_, d_;
  double area_;
};

}  // namespace olmi

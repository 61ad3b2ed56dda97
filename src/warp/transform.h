// Transforms of the plane: where they take a rectangle, which ones take a shape to another, and their inverses. The
// coefficients stand row by row:
//   affine       x' = c0 x + c1 y + c2          y' = c3 x + c4 y + c5
//   bilinear     x' = c0 xy + c1 x + c2 y + c3  y' = c4 xy + c5 x + c6 y + c7
//   perspective  x' = (c0 x + c1 y + c2) / w    y' = (c3 x + c4 y + c5) / w    w = c6 x + c7 y + c8
// Any multiple of nine coefficients is the same transform. Which products are fused is fixed, as in geometry.h.
#pragma once

#include <cmath>

#include "warp/geometry.h"

namespace olmi {

// Whether two products are equal but for rounding.
inline bool areEqual(double p, double q) {
  return std::fabs(p) <= 1e-200 ? std::fabs(q) <= 1e-10 : std::fabs((p - q) / p) <= 1e-10;
}

Quad mapAffine(const double* c, const Rect& rect);
Quad mapBilinear(const double* c, const Rect& rect);
Quad mapPerspective(const double* c, const Rect& rect);

// Returns false and writes nothing if the determinant is next to 0.
bool invertAffine(const double* c, double* inverse);
void invertPerspective(const double* c, double* inverse);

// An affine transform follows the first three corners.
void solveAffine(const Rect& from, const Quad& to, double* c);
void solveAffine(const Quad& from, const Quad& to, double* c);
void solveBilinear(const Rect& from, const Quad& to, double* c);
void solvePerspective(const Rect& from, const Quad& to, double* c);
void solvePerspective(const Quad& from, const Quad& to, double* c);

}  // namespace olmi

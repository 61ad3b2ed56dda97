// Queries about transforms: where they take rectangles, and which transform takes a rectangle to a quadrangle.
#include <olmi/warp.h>

#include <algorithm>
#include <cmath>

#include "core/image.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// Results are written even where the transform doesn't take the rectangle to a quadrangle.
StatusCode getQuad(Quad (*map)(const double*, const Rect&), const PixelRect& roi, double (*quad)[2], const double* c) {
  if (StatusCode error = firstError(pointers(quad, c), region(roi))) return error;
  const Quad mapped = map(c, rectOf(roi));
  std::memcpy(quad, &mapped, sizeof mapped);
  return isSound(mapped) ? Ok : ErrSingularTransform;
}

StatusCode getBound(Quad (*map)(const double*, const Rect&), const PixelRect& roi, double (*bound)[2],
                    const double* c) {
  if (StatusCode error = pointers(bound)) return error;
  double quad[4][2];
  const StatusCode status = getQuad(map, roi, quad, c);
  // After these two results getQuad has filled in quad. After others it is uninitialised, and
  // bound stays as it was.
  if (status == Ok || status == ErrSingularTransform) {
    const Rect rect = bounds(Polygon(quadOf(quad)));
    std::memcpy(bound, &rect, sizeof rect);
  }
  return status;
}

StatusCode getTransform(void (*solve)(const Rect&, const Quad&, double*), const PixelRect& roi, const double (*quad)[2],
                        double* c) {
  if (StatusCode error = firstError(pointers(quad, c), region(roi))) return error;
  if (!isSound(quadOf(quad))) return ErrBadQuad;
  if (roi.width < 2 || roi.height < 2) return ErrBadSrcRect;
  solve(rectOf(roi), quadOf(quad), c);
  return Ok;
}

// Compares products instead of slopes, so upright sides cause no division by zero. For (0, 0), (2,
// 0), (3, 1), (1, 1) the first pair of sides gives 0 and 0, the second -1 and -1, and both count
// as parallel.
bool isParallelogram(const Quad& quad) {
  const Point* q = quad.corner;
  auto areParallel = [](Point a, Point b, Point c, Point d) {
    return areEqual((d.x - c.x) * (b.y - a.y), (b.x - a.x) * (d.y - c.y));
  };
  return areParallel(q[0], q[1], q[2], q[3]) && areParallel(q[3], q[0], q[1], q[2]);
}

// Pixels along one axis of the source.
struct Span {
  int64_t first, count;
};

// Finds the pixels between two positions, and one more: `least` at least, since an interpolation needs neighbours.
// False if there is no room for them.
bool cover(double low, double high, int64_t least, int64_t length, Span& span) {
  // The margin of 1e-7 takes in one more pixel where a position is whole or nearly so. Positions 2
  // to 5 start at floor(1.9999999) = 1 and end before ceil(5.0000001) + 1 = 7, which makes 6
  // pixels if the source is long enough.
  span.first = std::max(int64_t(0), int64_t(std::floor(low - 1e-7)));
  span.count = std::min(length, int64_t(std::ceil(high + 1e-7)) + 1) - span.first;
  // Zero or less means that the positions miss the source on one side. For 20 to 22 in a length of
  // 10, first is 19 and count -9; with a least of 2 the span is then pushed back to pixels 8 and
  // 9.
  if (span.count <= 0) span.count = least;
  if (span.first + span.count > length) span.first = std::max(int64_t(0), length - span.count);
  if (span.count > least) return true;
  // A span that is too short grows to the left, or settles against the end. With a least of 3 and
  // a length of 10, pixel 5 alone becomes 3 to 5, and pixels 8 and 9 become 7 to 9.
  if (span.first > 0)
    span.first = span.first < length - least || length < least ? std::max(int64_t(0), span.first + span.count - least)
                                                               : length - least;
  span.count = std::min(least, length);
  return span.first + span.count <= length;
}

StatusCode getSource(RoiSize source, const double* c, int direction, PixelPoint offset, RoiSize tile, PixelRect* roi) {
  if (StatusCode error =
          firstError(pointers(roi, c), offset.x < 0 || offset.y < 0 ? ErrOutOfRange : Ok, size(wide(tile))))
    return error;
  if (direction != WarpForward && direction != WarpBackward) return ErrDirection;
  double inverse[6];
  // The inverse is worked out for both directions, so a singular transform is refused even where
  // the inverse isn't used.
  if (!invertAffine(c, inverse)) return ErrSingularTransform;
  const double* backward = direction == WarpForward ? inverse : c;
  // Where a part of the destination comes from, as far as sums of integers reach.
  auto reach = [&](const Rect& rect) {
    Rect r = bounds(Polygon(mapAffine(backward, rect)));
    // A NaN fails the comparison and becomes the lower limit too, so the casts to int64_t in cover
    // are defined.
    for (double* bound : {&r.x0, &r.y0, &r.x1, &r.y1}) *bound = *bound > -0x1p60 ? std::min(*bound, 0x1p60) : -0x1p60;
    return r;
  };
  const Rect all = reach(rectOf(PixelRect{offset.x, offset.y, tile.width, tile.height})), two = reach({0, 0, 1, 1});
  // How many source pixels one step in the destination may span. A way back that doubles takes 0
  // and 1 to 0 and 2, and ceil(2.0000001) - floor(0) gives 3; the identity gives 2.
  auto least = [](double low, double high) {
    return std::max<int64_t>(1, int64_t(std::ceil(high + 1e-7) - std::floor(low)));
  };
  Span x, y;
  if (!cover(all.x0, all.x1, least(two.x0, two.x1), source.width, x) ||
      !cover(all.y0, all.y1, least(two.y0, two.y1), source.height, y))
    return ErrSingularTransform;
  *roi = {int32_t(x.first), int32_t(y.first), int32_t(x.count), int32_t(y.count)};
  return Ok;
}

// Quarters of a turn are exact.
struct Turn {
  explicit Turn(double degrees) {
    double angle = std::fmod(degrees, 360);
    // fmod keeps the sign: -90 stays -90 and becomes 270 here, whose quarter is 3, with cosine 0
    // and sine -1.
    if (angle < 0) angle += 360;
    const double radians = angle / 180 * M_PI;
    cos = std::cos(radians), sin = std::sin(radians);
    if (std::fmod(angle, 90) != 0) return;
    // A tiny negative angle plus 360 can round to 360 itself; the remainder by 4 brings that back
    // to quarter 0.
    const int quarter = int(angle / 90) % 4;
    cos = (quarter == 0) - (quarter == 2), sin = (quarter == 1) - (quarter == 3);
  }
  double cos, sin;
};

}  // namespace
}  // namespace olmi

using namespace olmi;

#define QUERIES(name, rows, columns)                                                                          \
  StatusCode olmiGet##name##Quad(PixelRect srcRoi, double quad[4][2], const double coeffs[rows][columns]) {   \
    return getQuad(map##name, srcRoi, quad, reinterpret_cast<const double*>(coeffs));                         \
  }                                                                                                           \
  StatusCode olmiGet##name##Bound(PixelRect srcRoi, double bound[2][2], const double coeffs[rows][columns]) { \
    return getBound(map##name, srcRoi, bound, reinterpret_cast<const double*>(coeffs));                       \
  }
QUERIES(Affine, 2, 3)
QUERIES(Bilinear, 2, 4)
QUERIES(Perspective, 3, 3)

StatusCode olmiGetAffineTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[2][3]) {
  const StatusCode status = getTransform(solveAffine, srcRoi, quad, reinterpret_cast<double*>(coeffs));
  return status == Ok && !isParallelogram(quadOf(quad)) ? WarnQuadNotAffine : status;
}
StatusCode olmiGetBilinearTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[2][4]) {
  return getTransform(solveBilinear, srcRoi, quad, reinterpret_cast<double*>(coeffs));
}
StatusCode olmiGetPerspectiveTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[3][3]) {
  return getTransform(solvePerspective, srcRoi, quad, reinterpret_cast<double*>(coeffs));
}

StatusCode olmiGetAffineSrcRoi(RoiSize srcSize, const double coeffs[2][3], int direction, PixelPoint dstOffset,
                               RoiSize dstTileSize, PixelRect* srcRoi) {
  return getSource(srcSize, reinterpret_cast<const double*>(coeffs), direction, dstOffset, dstTileSize, srcRoi);
}

StatusCode olmiGetRotateTransform(double rotationAngle, double xShift, double yShift, double coeffs[2][3]) {
  if (!std::isfinite(rotationAngle)) return ErrOutOfRange;
  if (StatusCode error = pointers(coeffs)) return error;
  const Turn turn(rotationAngle);
  coeffs[0][0] = turn.cos, coeffs[0][1] = turn.sin, coeffs[0][2] = xShift;
  // Subtracting from 0 rather than negating gives 0, not -0, where the sine is 0.
  coeffs[1][0] = 0 - turn.sin, coeffs[1][1] = turn.cos, coeffs[1][2] = yShift;
  return Ok;
}

// The shift is the centre minus the turned centre, so the centre stays in place under
// olmiGetRotateTransform with the same angle. For (10, 20) and 90 degrees it is (-10, 30): the
// turn takes the centre to (20, -10), and the shift takes it back to (10, 20).
StatusCode olmiGetRotateShift(double xCenter, double yCenter, double rotationAngle, double* xShift, double* yShift) {
  if (StatusCode error = pointers(xShift, yShift)) return error;
  const Turn turn(rotationAngle);
  *xShift = std::fma(-turn.sin, yCenter, std::fma(-turn.cos, xCenter, xCenter));
  *yShift = std::fma(turn.sin, xCenter, std::fma(-turn.cos, yCenter, yCenter));
  return Ok;
}

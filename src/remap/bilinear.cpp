// Warps whose positions along a line change in even steps: bilinear transforms, their inverses, and one quadrangle laid
// onto another.
#include <olmi/remap.h>

#include <algorithm>
#include <cmath>

#include "core/control.h"
#include "core/math.h"
#include "remap/sampling.h"
#include "warp/edges.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// ---- where pixels come from: at(x, y) gives the positions of 16 pixels of row y

using Xs = Vec<double, 16>;

struct Bilinear {
  double c[8];
  Points<double> operator()(Xs x, Xs y) const {
    return {fma(x, fma(y, c[0], c[1]), fma(y, c[2], c[3])), fma(x, fma(y, c[4], c[5]), fma(y, c[6], c[7]))};
  }
};

// Without product terms a transform is affine.
bool isAffine(const double* c) { return c[0] == 0 && c[4] == 0; }

struct AffineInverse {
  double c[8];
  Points<double> operator()(Xs x, Xs y) const {
    const double determinant = c[1] * c[6] - c[2] * c[5];
    const Xs dx = x - c[3], dy = y - c[7];
    return {(c[6] * dx - c[2] * dy) / determinant, (c[1] * dy - c[5] * dx) / determinant};
  }
};

template <class P>
auto cross(const P& p, const Point& q) {
  return p.x * q.y - p.y * q.x;
}

// The rectangle that belongs to a convex quadrangle. One formula serves parallelograms and all others.
class QuadInverse {
 public:
  QuadInverse(const Rect& rect, const Quad& quad) : rect_(rect), corner_(quad.corner[0]) {
    const Point* q = quad.corner;
    a_ = {q[1].x - q[0].x, q[1].y - q[0].y};
    b_ = {q[3].x - q[0].x, q[3].y - q[0].y};
    d_ = {q[2].x - q[3].x - a_.x, q[2].y - q[3].y - a_.y};
    area_ = cross(a_, b_);
  }
  Points<double> operator()(Xs x, Xs y) const {
    const Points<double> q = {x - corner_.x, y - corner_.y};
    const Xs across = cross(q, b_), along = -cross(q, a_), m = cross(q, d_), sum = area_ - m;
    const Xs root = sqrt(__builtin_elementwise_max(sum * sum + 4 * cross(a_, d_) * across, Xs(0)));
    const Xs signedRoot = area_ < 0 ? -root : root;
    return {rect_.x0 + 2 * (rect_.x1 - rect_.x0) * across / (sum + signedRoot),
            rect_.y0 + 2 * (rect_.y1 - rect_.y0) * along / (area_ + m + signedRoot)};
  }

 private:
  Rect rect_;
  Point corner_, a_, b_, d_;
  double area_;
};

// ---- where pixels go

struct Outline {
  Polygon polygon;
  bool turnsRight;
  Rows rows;
  Outline(const Quad& quad, PixelRect region) : polygon(quad), turnsRight(olmi::turnsRight(quad)) {
    clip(polygon, rectOf(region));
    rows = coveredRows(polygon);
  }
};

// The destination of an affine transform that is given from there to the source.
Quad drawnBack(const double* c, const PixelRect& src) {
  const double p = c[1] * c[6], q = c[2] * c[5], scale = 1 / (p - q);
  const double inverse[] = {c[6] * scale,    -(c[2] * scale), std::fma(c[2], c[7], -(c[6] * c[3])) * scale,
                            -(c[5] * scale), c[1] * scale,    std::fma(c[3], c[5], -(c[1] * c[7])) * scale};
  return mapAffine(inverse, rectOf(src));
}
Quad drawnForward(const double* c, const PixelRect& src) {
  const double affine[] = {c[1], c[2], c[3], c[5], c[6], c[7]};
  return isAffine(c) ? mapAffine(affine, rectOf(src)) : mapBilinear(c, rectOf(src));
}

bool isSingular(const double* c) { return areEqual(c[1] * c[6], c[2] * c[5]); }

StatusCode interpolations(int interpolation, bool cubicToo = false) {
  const int code = interpolation & ~InterSmoothEdge;
  const bool known =
      code == InterNearest || code == InterLinear || code == InterCubicLagrange || (cubicToo && code == InterCubic);
  return known ? Ok : ErrInterpolation;
}

bool misses(const Rect& box, const Rect& region) {
  return box.x0 > region.x1 || box.y0 > region.y1 || region.x0 > box.x1 || region.y0 > box.y1;
}

// ---- drawing

// How positions become pixels for the nearest neighbour.
enum Whole { HalvesUp, HalvesToEven, FloatHalvesToEven };

template <class T>
struct WarpCall {
  Layout layout;
  Image<const T> src;
  RoiSize srcSize;
  PixelRect srcRoi;
  Image<T> dst;
  PixelRect dstRoi;
  int interpolation;
  uint8_t* buffer;

  T* pixel(int64_t x, int64_t y) const { return dst.row(y) + x * layout.channels; }

  StatusCode stepsFirst(const double* c) const { return isAffine(c) ? steps(src.step, dst.step) : Ok; }
  StatusCode checks() const {
    return firstError(pointers(src.first, dst.first, buffer), size(wide(srcSize)), region(srcRoi), region(dstRoi),
                      steps(src.step, dst.step));
  }

  // Draws columns of a row. `tested` leaves out what doesn't come from the source region.
  template <class Map>
  void drawRow(int64_t y, Columns columns, const Map& map, const Sampling& how, Whole whole, bool tested) const {
    const ControlScope noTraps(maskAll);
    const Source source = sourceOf(layout, src, srcSize, srcRoi, how);
    const Rect in = rectOf(srcRoi).widened(hair);
    for (int64_t x = columns.first; x <= columns.last; x += blockPixels) {
      const int n = int(std::min<int64_t>(columns.last + 1 - x, blockPixels));
      const auto rounded = [&](Xs p) { return source.suitsFloats() ? to<double>(to<float>(p)) : p; };
      Positions<double> at;
      Lanes chosen = 0;
      for (int k = 0; k < n; k += 16) {
        const auto p = map(to<double>(numbered<Vec<int32_t, 16>>()) + double(x + k), Xs(double(y)));
        const auto u = tested ? rounded(p.x) : p.x, v = tested ? rounded(p.y) : p.y;
        const auto drawn = tested ? (u >= in.x0) & (u <= in.x1) & (v >= in.y0) & (v <= in.y1) : (u == u) & (v == v);
        chosen |= lanesOf(drawn) << k;
        const auto place = [&](Xs p, int last) {
          p = clamp(p, 0, last);
          if (how.interpolation == InterCubic) return p + 1e-7;
          if (how.interpolation != InterNearest || whole == HalvesUp) return p;
          return rint(whole == HalvesToEven ? p : rounded(p));
        };
        store(at.x + k, place(p.x, source.right)), store(at.y + k, place(p.y, source.bottom));
      }
      samplePixels(pixel(x, y), source, how, at, n, chosen);
    }
  }

  // Draws what an outline covers, and smooths its edges if that is asked for.
  template <class Map>
  void drawOutline(const Outline& outline, const Map& map, const Sampling& how, Whole whole, bool tested,
                   bool smooths) const {
    const Rows& rows = outline.rows;
    Columns* const table = reinterpret_cast<Columns*>(cacheLine(buffer));
    const int32_t width = int32_t(std::min<int64_t>(int64_t(dstRoi.x) + dstRoi.width, highest<int32_t>));
    coveredColumns(outline.polygon, outline.turnsRight, rows, width, table);
    for (int i = 0; i < rows.count; i++) {
      table[i].first = std::max(table[i].first, dstRoi.x);
      drawRow(int64_t(rows.first) + i, table[i], map, how, whole, tested);
    }
    if (!smooths) return;
    const auto isDrawn = [&](PixelPoint p) {
      const int64_t i = int64_t(p.y) - rows.first;
      return i >= 0 && i < rows.count && p.x >= table[i].first && p.x <= table[i].last;
    };
    smoothEdges(outline.polygon, outline.turnsRight, rectOf(dstRoi), dstRoi, isDrawn,
                [&](PixelPoint outer, PixelPoint inner, double outerWeight, double innerWeight) {
                  T *const own = pixel(outer.x, outer.y), *const neighbour = pixel(inner.x, inner.y);
                  for (int k = 0; k < layout.channels; k++)
                    own[k] = blend(own[k], neighbour[k], outerWeight, innerWeight);
                });
  }

  // All of a region of the destination.
  StatusCode drawBlock(PixelRect block, const Bilinear& map, int code, bool tested) const {
    for (int64_t y = block.y; y < int64_t(block.y) + block.height; y++)
      drawRow(y, {block.x, block.x + block.width - 1}, map, {code}, tested ? FloatHalvesToEven : HalvesToEven, tested);
    return Ok;
  }
};

template <class T>
StatusCode warpBilinear(WarpCall<T> call, const double (*coefficients)[4]) {
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = pointers(c)) return error;
  const bool affine = isAffine(c);
  if (StatusCode error = firstError(call.stepsFirst(c), call.checks(), interpolations(call.interpolation, affine)))
    return error;
  if (affine && isSingular(c)) return ErrSingularTransform;
  if (!cut(call.srcRoi, call.srcSize)) return WarnNoIntersection;
  if (call.srcRoi.width < 2 || call.srcRoi.height < 2) return ErrBadSrcRect;
  const Quad quad = drawnForward(c, call.srcRoi);
  if (!isSound(quad)) return ErrSingularTransform;
  const Outline outline(quad, call.dstRoi);
  if (!outline.rows.count) return WarnQuadOutside;

  int code = call.interpolation & ~InterSmoothEdge;
  if (code == InterCubicLagrange) code = possibleIn(call.srcSize, code);
  const bool smooths = call.interpolation & InterSmoothEdge;
  if (affine) {
    AffineInverse map;
    std::copy_n(c, 8, map.c);
    call.drawOutline(outline, map, {code, Linear::Straight}, HalvesUp, false, smooths);
  } else {
    call.drawOutline(outline, QuadInverse(rectOf(call.srcRoi), quad), {code}, FloatHalvesToEven, false, smooths);
  }
  return Ok;
}

template <class T>
StatusCode warpBack(WarpCall<T> call, const double (*coefficients)[4]) {
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = pointers(c)) return error;
  if (StatusCode error = firstError(call.stepsFirst(c), call.checks(), interpolations(call.interpolation)))
    return error;
  if (isSingular(c)) return ErrSingularTransform;
  const int code = possibleIn(call.srcSize, call.interpolation & ~InterSmoothEdge);
  if (!cut(call.srcRoi, call.srcSize)) return WarnNoIntersection;
  Bilinear map;
  std::copy_n(c, 8, map.c);
  if (isAffine(c)) {
    const Quad quad = drawnBack(c, call.srcRoi);
    if (!isSound(quad)) return ErrSingularTransform;
    const Outline outline(quad, call.dstRoi);
    if (!outline.rows.count) return WarnQuadOutside;
    call.drawOutline(outline, map, {code, Linear::Straight}, HalvesUp, false, false);
    return Ok;
  }
  const Quad quad = mapBilinear(c, rectOf(call.dstRoi));
  if (!isSound(quad)) return ErrSingularTransform;
  const Rect box = settledBounds(quad), region = rectOf(call.srcRoi);
  if (misses(box, region)) return WarnQuadOutside;
  return call.drawBlock(call.dstRoi, map, code, !isInside(box, region));
}

// ---- a quadrangle of the source onto one of the destination

// A rectangle whose first side runs along the axis x.
bool runsAlong(const Quad& quad, double Point::*x, double Point::*y) {
  const Point* q = quad.corner;
  return areEqual(q[0].*x, q[3].*x) && areEqual(q[1].*x, q[2].*x) && areEqual(q[0].*y, q[1].*y) &&
         areEqual(q[2].*y, q[3].*y);
}
bool isRectangle(const Quad& quad) {
  return runsAlong(quad, &Point::x, &Point::y) || runsAlong(quad, &Point::y, &Point::x);
}
// Corner 0 stands at the top left, corner 1 at its right.
bool isUpright(const Quad& quad) {
  const Point* q = quad.corner;
  return runsAlong(quad, &Point::x, &Point::y) && q[1].x > q[0].x && q[3].y > q[0].y;
}

// What both the warp and its size query find out first.
struct QuadTask {
  Quad from, to;
  PixelRect block{};  // the pixels in an upright rectangle
  int32_t rows = 0;   // that any other quadrangle covers

  StatusCode lay(RoiSize srcSize, PixelRect& srcRoi, PixelRect dstRoi) {
    if (!isSound(from) || !isSound(to)) return ErrBadQuad;
    if (!cut(srcRoi, srcSize)) return WarnNoIntersection;
    const Rect out = rectOf(dstRoi), box = settledBounds(to);
    if (misses(settledBounds(from), rectOf(srcRoi)) || misses(box, out)) return WarnQuadOutside;
    if (isUpright(to)) {
      const double x0 = std::ceil(std::max(box.x0, out.x0)), x1 = std::floor(std::min(box.x1, out.x1)),
                   y0 = std::ceil(std::max(box.y0, out.y0)), y1 = std::floor(std::min(box.y1, out.y1));
      if (x1 < x0 || y1 < y0) return WarnQuadOutside;
      block = {int32_t(x0), int32_t(y0), int32_t(x1 - x0) + 1, int32_t(y1 - y0) + 1};
      return Ok;
    }
    rows = Outline(to, dstRoi).rows.count;
    return rows ? Ok : WarnQuadOutside;
  }
};

template <class T>
StatusCode warpQuad(WarpCall<T> call, const double (*srcQuad)[2], const double (*dstQuad)[2]) {
  if (StatusCode error = firstError(pointers(srcQuad, dstQuad), call.checks(), interpolations(call.interpolation)))
    return error;
  QuadTask task{quadOf(srcQuad), quadOf(dstQuad)};
  if (StatusCode status = task.lay(call.srcSize, call.srcRoi, call.dstRoi)) return status;
  const int code = possibleIn(call.srcSize, call.interpolation & ~InterSmoothEdge);
  const bool tested = !isInside(settledBounds(task.from), rectOf(call.srcRoi));
  Bilinear map;
  if (task.block.width) {
    const Point first = task.to.corner[0], last = task.to.corner[2];
    solveBilinear({first.x, first.y, last.x, last.y}, task.from, map.c);
    return call.drawBlock(task.block, map, code, tested);
  }
  const Rect unit{0, 0, 1, 1};
  solveBilinear(unit, task.from, map.c);
  const auto onward = [&, inverse = QuadInverse(unit, task.to)](Xs x, Xs y) {
    const auto p = inverse(x, y);
    return map(p.x, p.y);
  };
  const bool smooths = (call.interpolation & InterSmoothEdge) && !tested && !isRectangle(task.to);
  call.drawOutline(Outline(task.to, call.dstRoi), onward, {code}, FloatHalvesToEven, tested, smooths);
  return Ok;
}

// ---- the sizes of the buffers

int64_t rowsBytes(int64_t rows) { return (8 * (rows - 1) + 55) / 32 * 32 + 64; }

StatusCode getSize(RoiSize srcSize, PixelRect srcRoi, PixelRect dstRoi, int direction, const double (*coefficients)[4],
                   int interpolation, int* size) {
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = firstError(pointers(size, c), olmi::size(wide(srcSize)), region(srcRoi), region(dstRoi)))
    return error;
  const bool forward = direction == WarpForward, affine = isAffine(c);
  if (!forward && direction != WarpBackward) return ErrDirection;
  if (StatusCode error = interpolations(interpolation, forward && affine)) return error;
  if (forward && affine && isSingular(c)) return ErrSingularTransform;
  if (!cut(srcRoi, srcSize)) return WarnNoIntersection;
  const int64_t positions = 8 * int64_t(dstRoi.width);
  if (forward && (srcRoi.width < 2 || srcRoi.height < 2)) return ErrBadSrcRect;
  if (!forward && !affine) return report(positions + 64, size);
  if (!forward && isSingular(c)) return ErrSingularTransform;
  const Quad quad = forward ? drawnForward(c, srcRoi) : drawnBack(c, srcRoi);
  if (!isSound(quad)) return ErrSingularTransform;
  const int64_t rows = Outline(quad, dstRoi).rows.count;
  if (!rows) return WarnQuadOutside;
  const bool alone = !forward && (interpolation & ~InterSmoothEdge) != InterCubicLagrange;
  return report(rowsBytes(rows) + (alone ? 0 : positions), size);
}

StatusCode getQuadSize(RoiSize srcSize, PixelRect srcRoi, const double (*srcQuad)[2], PixelRect dstRoi,
                       const double (*dstQuad)[2], int interpolation, int* size) {
  if (StatusCode error = firstError(pointers(size, srcQuad, dstQuad), olmi::size(wide(srcSize)), region(srcRoi),
                                    region(dstRoi), interpolations(interpolation)))
    return error;
  QuadTask task{quadOf(srcQuad), quadOf(dstQuad)};
  if (StatusCode status = task.lay(srcSize, srcRoi, dstRoi)) return status;
  const int64_t width = task.block.width ? task.block.width : dstRoi.width;
  return report(8 * roundUp(width, 32) + 8 * int64_t(task.rows) + 64, size);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_WARP_OF(L, type, T)                                                                                   \
  StatusCode olmiWarpBilinear_##type##_##L##R(const T* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, T* dst,  \
                                              int dstStep, PixelRect dstRoi, const double coeffs[2][4],              \
                                              int interpolation, uint8_t* buffer) {                                  \
    return warpBilinear<T>({L, {src, srcStep}, srcSize, srcRoi, {dst, dstStep}, dstRoi, interpolation, buffer},      \
                           coeffs);                                                                                  \
  }                                                                                                                  \
  StatusCode olmiWarpBilinearBack_##type##_##L##R(const T* src, RoiSize srcSize, int srcStep, PixelRect srcRoi,      \
                                                  T* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4],  \
                                                  int interpolation, uint8_t* buffer) {                              \
    return warpBack<T>({L, {src, srcStep}, srcSize, srcRoi, {dst, dstStep}, dstRoi, interpolation, buffer}, coeffs); \
  }                                                                                                                  \
  StatusCode olmiWarpBilinearQuad_##type##_##L##R(const T* src, RoiSize srcSize, int srcStep, PixelRect srcRoi,      \
                                                  const double srcQuad[4][2], T* dst, int dstStep, PixelRect dstRoi, \
                                                  const double dstQuad[4][2], int interpolation, uint8_t* buffer) {  \
    return warpQuad<T>({L, {src, srcStep}, srcSize, srcRoi, {dst, dstStep}, dstRoi, interpolation, buffer}, srcQuad, \
                       dstQuad);                                                                                     \
  }
#define EXPORT_WARPS(type, T) EXPORT_WARP_OF(C1, type, T) EXPORT_WARP_OF(C3, type, T) EXPORT_WARP_OF(C4, type, T)
EXPORT_WARPS(8u, uint8_t)
EXPORT_WARPS(16u, uint16_t)
EXPORT_WARPS(32f, float)

StatusCode olmiWarpBilinearGetBufferSize(RoiSize srcSize, PixelRect srcRoi, PixelRect dstRoi, int direction,
                                         const double coeffs[2][4], int interpolation, int* bufferSize) {
  return getSize(srcSize, srcRoi, dstRoi, direction, coeffs, interpolation, bufferSize);
}
StatusCode olmiWarpBilinearQuadGetBufferSize(RoiSize srcSize, PixelRect srcRoi, const double srcQuad[4][2],
                                             PixelRect dstRoi, const double dstQuad[4][2], int interpolation,
                                             int* bufferSize) {
  return getQuadSize(srcSize, srcRoi, srcQuad, dstRoi, dstQuad, interpolation, bufferSize);
}

// Plans that take a quadrangle of the source to one of the destination. Affine and perspective warps draw by them.
#include <olmi/warp.h>

#include "core/control.h"
#include "warp/init.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// The arguments that the size query and the Inits share.
struct Request : WarpTask {
  int kind;
  const double (*from)[2];
  const double (*to)[2];

  bool isPerspective() const { return kind == TransformPerspective; }
  StatusCode checkSizes() const { return firstError(size(wide(source)), size(wide(destination))); }
  // There are no functions that draw doubles in perspective.
  StatusCode checkType() const { return type == DataType64f && isPerspective() ? ErrDataType : dataType(type); }
  StatusCode checkKind() const { return kind == TransformAffine || isPerspective() ? Ok : ErrTransformKind; }
  // Nothing is drawn around a quadrangle.
  StatusCode checkBorder() const { return border == BorderTransparent || allInMemory() ? Ok : ErrBorder; }
  StatusCode checkQuads() const { return isSound(quadOf(from)) && isSound(quadOf(to)) ? Ok : ErrBadQuad; }
};

// Takes one point through a transform held in rows of three: the first row gives x, the second y,
// and in perspective the third gives the divisor of both. With rows 2 0 1 and 0 2 3 the point (4,
// 5) lands on (9, 13). For an affine transform the third row isn't read, so it needn't be filled
// in.
Point map(const double* c, bool isPerspective, Point p) {
  auto row = [&](const double* c) { return std::fma(p.x, c[0], p.y * c[1]) + c[2]; };
  const double depth = isPerspective ? row(c + 6) : 1;
  return {row(c) / depth, row(c + 3) / depth};
}

bool isNear(double a, double b) { return areEqual(a, b) || areEqual(b, a) || std::fabs(a - b) <= hair; }

// Fills in a plan, but for the columns: these are the ones that the returned outline covers.
Outline solve(const Request& r, Warp& warp) {
  const ControlScope noTraps(maskAll);  // corners on the horizon are infinitely far
  const Quad from = quadOf(r.from);
  Quad to = quadOf(r.to);
  const Rect source = rectOf(r.source);
  double forward[9];
  warp.kind = r.kind;
  if (r.isPerspective()) {
    solvePerspective(from, to, forward);
    // The plan keeps the way back, since drawing starts at a pixel of the destination and asks
    // where it comes from. The way forward serves just here, for the outline and the clipped
    // polygon.
    solvePerspective(to, from, warp.coefficients);
    warp.outline = mapPerspective(forward, source);
  } else {
    // Three corners decide where the last one lands.
    solveAffine(from, to, forward);
    const Point p = from.corner[3], landed = mapAffine(forward, {p.x, p.y, p.x, p.y}).corner[0];
    Point& last = to.corner[3];
    // An example: the source corners are (0, 0), (1, 0), (1, 1), (0, 1), those of the destination
    // (0, 0), (2, 0), (2, 2), (0, 3). The last one lands on (0, 2), which replaces (0, 3). This
    // changes `to` itself, before the way back and the polygon are made from it, so both follow
    // the same parallelogram.
    if (!isNear(landed.x, last.x) || !isNear(landed.y, last.y)) last = landed, warp.status = WarnQuadNotAffine;
    solveAffine(to, from, warp.coefficients);
    warp.outline = mapAffine(forward, source);
  }

  const Rect used = settledBounds(from);
  Polygon polygon(to);
  // Where the source quadrangle sticks out of the source, just the overlap can be drawn. It is cut
  // in the source, and its corners, which may then be more than four, go forward one by one.
  // Otherwise the polygon stays the destination quadrangle itself.
  if (!isInside(used, source)) {
    polygon = settled(Polygon(from));
    clip(polygon, source);
    for (int i = 0; i < polygon.count; i++) polygon.at[i] = map(forward, r.isPerspective(), polygon.at[i]);
  }
  // Only the edges of the source are smoothed, and only where all taps can be read.
  const bool readsAround = r.interpolation == InterCubic && r.border == BorderTransparent;
  if (!isInside(used, source.widened(readsAround ? -1 : 0)) || !isSound(warp.outline)) warp.smoothEdges = 0;
  warp.turnsRight = turnsRight(warp.outline);
  const Outline drawn(polygon, turnsRight(to), rectOf(r.destination));
  // This takes the place of WarnQuadNotAffine if both apply. Unlike that one it isn't cleared by
  // initialise, and drawTile returns a stored status before it draws.
  if (!drawn.rows.count) warp.status = WarnQuadOutside;
  return drawn;
}

// The number of rows in a plan depends on the outline, so the size query solves the whole
// transform, on a Warp that it then drops.
StatusCode getSize(const Request& r, int* planSize, int* initBufferSize) {
  if (StatusCode error =
          firstError(borders(r.border, BorderConst, BorderTransparent),
                     pointers(planSize, initBufferSize, r.from, r.to), r.checkSizes(), r.checkType(), r.checkKind(),
                     interpolation(r.interpolation), r.checkBorder(), lowEnough(r), wideAndHigh(r.source)))
    return error;
  // The arguments of firstError above are all evaluated, also those behind a failing one. A test
  // that reads the corners can't stand among them, as the pointers may still be null there.
  if (StatusCode error = r.checkQuads()) return error;
  Warp warp = Style{}.begin(r);
  const Outline drawn = solve(r, warp);
  const bool countsTwice = r.interpolation == InterCubic && r.border == BorderTransparent;
  return firstError(getPlanSize(drawn.countedRows(rectOf(r.destination)), countsTwice, planSize, initBufferSize),
                    warp.status);
}

StatusCode initialise(const Request& r, const Style& style, WarpPlan* plan, const void* initBuffer) {
  const bool cubic = r.interpolation == InterCubic;
  // checkBorder narrows these lists: a border other than BorderTransparent passes just if
  // allInMemory holds.
  if (StatusCode error =
          firstError(cubic ? borders(r.border, BorderReplicate, BorderConst, BorderTransparent)
                           : borders(r.border, BorderConst, BorderTransparent),
                     pointers(r.from, r.to, plan), r.checkSizes(), r.checkType(), r.checkBorder(), style.check(r),
                     r.checkKind(), lowEnough(r), pointers(initBuffer), wideAndHigh(r.source)))
    return error;
  if (StatusCode error = r.checkQuads()) return refuse(error, plan);
  Warp warp = style.begin(r, plan);
  const Outline drawn = solve(r, warp);
  storeColumns(drawn, warp, plan);
  // Kept before the status of the plan is cleared, so the caller still gets the warning, while
  // later calls of drawTile aren't stopped by it.
  const StatusCode status = warp.status;
  if (status == WarnQuadNotAffine) warp.status = Ok;  // a warning for here, not for the calls that draw
  finish(warp, plan);
  return status;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiWarpQuadGetSize(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2],
                               int transformKind, int dataType, int interpolation, uint32_t borderType, int* planSize,
                               int* initBufferSize) {
  return getSize({{srcSize, dstSize, dataType, interpolation, borderType}, transformKind, srcQuad, dstQuad}, planSize,
                 initBufferSize);
}

// These Inits take no buffer, so the plan is passed in its place: initialise does no more with
// that pointer than test it for null.
#define INIT(name)                                                                                                  \
  StatusCode olmiWarpQuad##name##Init(                                                                              \
      RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2], int transformKind,  \
      int dataType, int channels, uint32_t borderType, const double* borderValue, int smoothEdge, WarpPlan* plan) { \
    return initialise({{srcSize, dstSize, dataType, Inter##name, borderType}, transformKind, srcQuad, dstQuad},     \
                      {channels, 0, 0, borderValue, smoothEdge}, plan, plan);                                       \
  }
INIT(Nearest)
INIT(Linear)
StatusCode olmiWarpQuadCubicInit(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize,
                                 const double dstQuad[4][2], int transformKind, int dataType, int channels,
                                 double valueB, double valueC, uint32_t borderType, const double* borderValue,
                                 int smoothEdge, WarpPlan* plan, uint8_t* initBuffer) {
  return initialise({{srcSize, dstSize, dataType, InterCubic, borderType}, transformKind, srcQuad, dstQuad},
                    {channels, valueB, valueC, borderValue, smoothEdge}, plan, initBuffer);
}

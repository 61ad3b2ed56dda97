// Warps of a quadrangle of the source onto one of the destination.
#include <olmi/remap.h>

#include "core/exports.h"
#include "remap/draw.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// A rectangle whose first side runs along the axis x.
bool runsAlong(const Quad& quad, double Point::*x, double Point::*y) {
  // Corners follow each other around the quadrangle, so 0 and 3 share one x, 1 and 2 the other.
  // The corners (10, 20), (50, 20), (50, 40), (10, 40) pass. Exchanging the two member pointers
  // asks the same about a first side along y.
  const Point* q = quad.corner;
  return areEqual(q[0].*x, q[3].*x) && areEqual(q[1].*x, q[2].*x) && areEqual(q[0].*y, q[1].*y) &&
         areEqual(q[2].*y, q[3].*y);
}
bool isRectangle(const Quad& quad) {
  // Mirrored rectangles and those turned by a quarter pass as well, unlike in isUpright.
  return runsAlong(quad, &Point::x, &Point::y) || runsAlong(quad, &Point::y, &Point::x);
}
// Corner 0 stands at the top left, corner 1 at its right.
bool isUpright(const Quad& quad) {
  const Point* q = quad.corner;
  // The strict comparisons refuse mirrored rectangles, which are then drawn by their outline like
  // any other quadrangle.
  return runsAlong(quad, &Point::x, &Point::y) && q[1].x > q[0].x && q[3].y > q[0].y;
}

// A quadrangle of the source, one of the destination, and the part of the destination to draw. The warp and its size
// query begin with it.
struct QuadTask {
  // Both callers set these two; lay fills in the rest.
  Quad from, to;
  // A width of 0 means that the destination isn't upright, and callers choose their way by it.
  // When lay succeeds for an upright one, the width is at least 1.
  PixelRect block{};  // the pixels of an upright rectangle
  int32_t rows = 0;   // the number of rows that the buffer's size counts for any other quadrangle

  // Finds what there is to draw, and cuts the source's region.
  StatusCode lay(RoiSize srcSize, PixelRect& srcRoi, PixelRect dstRoi) {
    if (!isSound(from) || !isSound(to)) return ErrBadQuad;
    // Changes the caller's region. warpQuad relies on this, as its tests and its drawing use the
    // region as cut.
    if (!cut(srcRoi, srcSize)) return WarnNoIntersection;
    const Rect out = rectOf(dstRoi), box = settledBounds(to);
    if (misses(settledBounds(from), rectOf(srcRoi)) || misses(box, out)) return WarnQuadOutside;
    if (isUpright(to)) {
      // Takes the whole coordinates inside both rectangles: a side from 10.2 to 20.7 gives 11 to
      // 20, ten pixels, while 10.2 to 10.8 gives 11 to 10, so nothing. Limiting to the destination
      // region comes first, which also keeps the conversions to int32_t in range.
      const double x0 = std::ceil(std::max(box.x0, out.x0)), x1 = std::floor(std::min(box.x1, out.x1)),
                   y0 = std::ceil(std::max(box.y0, out.y0)), y1 = std::floor(std::min(box.y1, out.y1));
      if (x1 < x0 || y1 < y0) return WarnQuadOutside;
      block = {int32_t(x0), int32_t(y0), int32_t(x1 - x0) + 1, int32_t(y1 - y0) + 1};
      return Ok;
    }
    const Outline outline(to, out);
    rows = outline.countedRows(out);
    return outline.rows.count ? Ok : WarnQuadOutside;
  }
};

// Draws by one of two ways. An upright destination gets a map straight from its pixels to the
// source; any other goes through the unit square.
template <class T>
StatusCode warpQuad(WarpCall<T> call, const double (*srcQuad)[2], const double (*dstQuad)[2]) {
  if (StatusCode error =
          firstError(pointers(srcQuad, dstQuad), call.check(), bilinearInterpolations(call.interpolation)))
    return error;
  QuadTask task{quadOf(srcQuad), quadOf(dstQuad)};
  if (StatusCode status = task.lay(call.srcSize, call.srcRoi, call.dstRoi)) return status;
  const int kind = possibleIn(call.srcSize, call.kind());
  // Measured against the region after lay has cut it. Only if the source quadrangle reaches beyond
  // must each pixel be tested.
  const bool isTested = !isInside(settledBounds(task.from), rectOf(call.srcRoi));
  BilinearMap map;
  if (task.block.width) {
    // Corners 0 and 2 are opposite, so they span the whole rectangle. They are the exact corners
    // and not those of the block, which may be smaller by rounding or cutting; the map would be
    // stretched otherwise.
    const Point first = task.to.corner[0], last = task.to.corner[2];
    solveBilinear({first.x, first.y, last.x, last.y}, task.from, map.c);
    call.drawBlock(task.block, map, kind, isTested);
    return Ok;
  }
  const Rect unit{0, 0, 1, 1};
  solveBilinear(unit, task.from, map.c);
  // First the place of a destination pixel in the unit square, then from there into the source
  // quadrangle. The inverse is kept in the lambda, but map is held by reference and must outlive
  // the drawing.
  const auto onward = [&, inverse = QuadInverse(unit, task.to)](Coordinates x, Coordinates y) {
    const auto p = inverse(x, y);
    return map(p.x, p.y);
  };
  const Outline outline(task.to, rectOf(call.dstRoi));
  // Edges are smoothed only if no pixel needs the test and the destination is not a rectangle
  // along the axes.
  if (isTested)
    call.template drawOutline<Reading{Whole::FloatHalvesToEven, true}>(outline, onward, {kind}, false);
  else
    call.template drawOutline<Reading{Whole::FloatHalvesToEven}>(outline, onward, {kind},
                                                                 call.smooths() && !isRectangle(task.to));
  return Ok;
}

StatusCode getBufferSize(RoiSize srcSize, PixelRect srcRoi, const double (*srcQuad)[2], PixelRect dstRoi,
                         const double (*dstQuad)[2], int interpolation, int* size) {
  if (StatusCode error = firstError(pointers(size, srcQuad, dstQuad), olmi::size(wide(srcSize)), region(srcRoi),
                                    region(dstRoi), bilinearInterpolations(interpolation)))
    return error;
  // Runs the same lay as the warp, so both agree on the status and on whether a block is drawn.
  // The region cut here is this function's own copy.
  QuadTask task{quadOf(srcQuad), quadOf(dstQuad)};
  if (StatusCode status = task.lay(srcSize, srcRoi, dstRoi)) return status;
  const int64_t width = task.block.width ? task.block.width : dstRoi.width;
  // An upright block has no rows counted: 100 pixels wide, it needs 8 * 128 + 64 = 1088 bytes.
  // Another quadrangle with 50 counted rows in a region 100 wide needs 1024 + 400 + 64 = 1488.
  return report(8 * roundUp(width, 32) + 8 * int64_t(task.rows) + 64, size);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The quadrangles stay outside the braces, since WarpCall holds only what all bilinear warps
// share.
#define QUADRANGLE(L, type, T)                                                                                       \
  StatusCode olmiWarpBilinearQuad_##type##_##L##R(const T* src, RoiSize srcSize, int srcStep, PixelRect srcRoi,      \
                                                  const double srcQuad[4][2], T* dst, int dstStep, PixelRect dstRoi, \
                                                  const double dstQuad[4][2], int interpolation, uint8_t* buffer) {  \
    return warpQuad<T>({L, {src, srcStep}, srcSize, srcRoi, {dst, dstStep}, dstRoi, interpolation, buffer}, srcQuad, \
                       dstQuad);                                                                                     \
  }
EXPORT_C1_C3_C4(QUADRANGLE, 8u, uint8_t)
EXPORT_C1_C3_C4(QUADRANGLE, 16u, uint16_t)
EXPORT_C1_C3_C4(QUADRANGLE, 32f, float)

StatusCode olmiWarpBilinearQuadGetBufferSize(RoiSize srcSize, PixelRect srcRoi, const double srcQuad[4][2],
                                             PixelRect dstRoi, const double dstQuad[4][2], int interpolation,
                                             int* bufferSize) {
  return getBufferSize(srcSize, srcRoi, srcQuad, dstRoi, dstQuad, interpolation, bufferSize);
}

// Perspective warps: their plans, and the calls that draw by them or by affine plans.
#include <olmi/warp.h>

#include "core/control.h"
#include "warp/init.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// The arguments that the size query and the Inits share.
struct Request : WarpTask {
  PixelRect region;
  const double* coefficients;
  int direction;

  // All four numbers must match for the region to count as absent. One that spans exactly the
  // whole source is still a region, and solve then makes no border around it as it would without
  // one.
  bool hasRegion() const {
    const PixelRect all = olmiWarpGetRectInfinite();
    return region.x != all.x || region.y != all.y || region.width != all.width || region.height != all.height;
  }
  // The part of the region that lies in the source.
  PixelRect usedRegion() const {
    if (!hasRegion()) return {0, 0, source.width, source.height};
    // Relies on checkRegion having found the origin inside the source. With a source 100 wide, a
    // region at x = 80 that is 50 wide keeps min(50, 20) = 20 columns.
    return {region.x, region.y, std::min(region.width, source.width - region.x),
            std::min(region.height, source.height - region.y)};
  }
  StatusCode checkRegion() const {
    const bool meets = region.x >= 0 && region.y >= 0 && region.x < source.width && region.y < source.height &&
                       region.width > 0 && region.height > 0;
    return hasRegion() && !meets ? ErrBadSrcRect : Ok;
  }
  // The checks with which all four functions begin.
  StatusCode check(StatusCode pointers) const {
    // dataType lets 64f pass, so it has to be refused here by name.
    return firstError(borders(border, BorderReplicate, BorderConst, BorderTransparent), pointers, size(wide(source)),
                      size(wide(destination)), checkRegion(), type == DataType64f ? ErrDataType : dataType(type));
  }
};

// Where two rows alone would be singular, the third may make up for it.
StatusCode regular(const double* c) {
  if (std::fabs(c[8]) <= 1e-200) return ErrSingularTransform;
  if (!areEqual(c[0] * c[4], c[1] * c[3])) return Ok;
  // This is the determinant without its part c[8] * (c[0] * c[4] - c[1] * c[3]), which vanishes
  // once the two products are equal. The rows (1, 1, 0), (1, 1, 1) and (1, 0, 1) give 1 and pass,
  // though the products agree.
  const double rest =
      std::fma(std::fma(c[5], c[1], -(c[4] * c[2])), c[6], -(std::fma(c[5], c[0], -(c[3] * c[2])) * c[7]));
  return std::fabs(rest) < 1e-10 ? ErrSingularTransform : Ok;
}

// Whether the whole image lies on one side of the transform's horizon. Its last column and row don't count.
bool isInView(const double* c, RoiSize image) {
  constexpr double hair = 1e-10;
  const Rect r{-hair, -hair, image.width - 2 + hair, image.height - 2 + hair};
  auto depth = [&](double x, double y) { return std::fma(c[6], x, std::fma(c[7], y, c[8])); };
  // The depth is linear in x and y, so a sign that the four corners share holds for all points
  // between them.
  const double depths[4] = {depth(r.x0, r.y0), depth(r.x0, r.y1), depth(r.x1, r.y1), depth(r.x1, r.y0)};
  const bool before = std::all_of(depths, depths + 4, [](double d) { return d > 0; });
  const bool behind = std::all_of(depths, depths + 4, [](double d) { return d < 0; });
  return (before || behind) && isSound(mapPerspective(c, r));
}

// Fills in a plan, but for the columns: these are the ones that the returned outline covers. An error becomes the
// plan's status.
Outline solve(const Request& r, Warp& warp) {
  const ControlScope noTraps(maskAll);  // corners on the horizon are infinitely far
  warp.kind = TransformPerspective;
  double forward[9];
  const bool isForward = r.direction == WarpForward;
  // Both directions are needed: the plan keeps the way from the destination to the source, while
  // the outline below is mapped by `forward`. The given matrix goes to one of them, its inverse to
  // the other.
  std::copy_n(r.coefficients, 9, isForward ? forward : warp.coefficients);
  invertPerspective(r.coefficients, isForward ? warp.coefficients : forward);

  const PixelRect region = r.usedRegion();
  const Rect rect = rectOf(region);
  warp.isRegion = r.hasRegion();
  warp.origin = {region.x, region.y};
  // A cubic interpolation still mixes with a constant border where the region meets the source's edge.
  if (warp.isRegion && (r.interpolation != InterCubic || r.borderKind() == BorderReplicate))
    warp.border = r.inMemory() | BorderTransparent;
  warp.outline = mapPerspective(forward, rect);
  warp.turnsRight = turnsRight(warp.outline);
  // Asks the plan's border, which may have become transparent above, and not the request's. With a
  // constant border and linear interpolation, a source 10 wide is mapped from -1 to 10 instead of
  // 0 to 9, so that the pixels mixing with the border are covered too.
  const bool widens = warp.mixes() && !warp.isRegion;
  const Quad quad = mapPerspective(forward, rect.widened(widens ? reach(r.interpolation) : 0));
  const Outline drawn(quad, rectOf(r.destination));

  // A source that crosses the horizon covers no quadrangle, but with a border around it may still fill the destination.
  const bool covers = isSound(quad), isNearest = r.interpolation == InterNearest;
  const bool hasBorder =
      warp.borderKind() == BorderConst && !warp.isRegion && (isNearest || !warp.allInMemory()) && !isFlat(quad);
  // This stays false for a region: replication has become transparent by now, and hasBorder leaves
  // regions out.
  warp.drawsAll = warp.replicates() || (hasBorder && !covers);
  const bool needsView = warp.drawsAll || warp.borderKind() == BorderReplicate;
  const bool canDraw = (covers || warp.drawsAll) && (!needsView || isInView(warp.coefficients, r.destination));
  // An outline beside the destination is only worth a warning, and not even that if a border is
  // made, for then there is still something to draw. Callers must look at the status before they
  // use the outline.
  warp.status = !canDraw ? ErrSingularTransform : drawn.rows.met || warp.makesBorder() ? Ok : WarnQuadOutside;
  return drawn;
}

StatusCode getSize(const Request& r, int* planSize, int* initBufferSize) {
  if (StatusCode error = firstError(r.check(pointers(planSize, initBufferSize, r.coefficients)),
                                    interpolation(r.interpolation), direction(r.direction), wideAndHigh(r.source)))
    return error;
  if (StatusCode error = regular(r.coefficients)) return error;
  // An empty Style has 0 channels, so begin copies nothing from its null borderValue.
  Warp warp = Style{}.begin(r);
  const Outline drawn = solve(r, warp);
  if (warp.status < 0) return warp.status;
  // Goes by the border that solve has left in the plan, so a region with a transparent one needs a
  // single table. For 100 rows that is 304 + 8 * 102 = 1120 bytes, and 1936 with two.
  const bool countsTwice =
      warp.borderKind() == BorderConst || (r.interpolation == InterCubic && warp.borderKind() == BorderTransparent);
  return firstError(getPlanSize(drawn.countedRows(rectOf(r.destination)), countsTwice, planSize, initBufferSize),
                    warp.status);
}

StatusCode initialise(const Request& r, const Style& style, WarpPlan* plan, const void* initBuffer) {
  if (StatusCode error = firstError(r.check(pointers(plan, r.coefficients)), direction(r.direction), style.check(r),
                                    pointers(initBuffer), wideAndHigh(r.source)))
    return error;
  if (StatusCode error = regular(r.coefficients)) return error;
  Warp warp = style.begin(r, plan);
  const Outline drawn = solve(r, warp);
  // Earlier errors leave the caller's plan untouched; from here on an empty head overwrites it.
  if (warp.status < 0) return refuse(warp.status, plan);
  // Has to come before finish, which copies the head into the plan: storeColumns still sets
  // warp.rows. If everything is drawn, the rows stay at 0 and columnsOf finds no columns.
  if (!warp.drawsAll) storeColumns(drawn, warp, plan);
  const PixelRect region = r.usedRegion();
  // Without a region, r.region holds the infinite rectangle, whose size says nothing about
  // clipping.
  const bool isCut = r.hasRegion() && (region.width < r.region.width || region.height < r.region.height);
  return firstError(finish(warp, plan), isCut ? WarnRoiClipped : Ok);
}

template <class T>
StatusCode draw(int interpolation, Layout layout, const T* src, int64_t srcStep, T* dst, int64_t dstStep,
                PixelPoint offset, RoiSize tile, const WarpPlan* plan, uint8_t* buffer) {
  if (StatusCode error = pointers(src, dst, plan, buffer)) return error;
  if (tile.width < 0 || tile.height < 0) return ErrSize;
  // An empty tile returns before the plan is read, so it gets this answer even with a plan that
  // doesn't match.
  if (tile.width == 0 || tile.height == 0) return WarnNothingToDo;
  const Warp warp = readPlan(plan);
  // The kind isn't compared, which lets affine plans through.
  if (!warp.serves<T>(interpolation, layout)) return ErrPlanMismatch;
  return drawTile<T>(plan, {src, srcStep}, {dst, dstStep}, offset, tile, buffer);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

static const double* flat(const double coeffs[3][3]) { return reinterpret_cast<const double*>(coeffs); }

StatusCode olmiWarpPerspectiveGetSize(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType,
                                      const double coeffs[3][3], int interpolation, int direction, int borderType,
                                      int* planSize, int* initBufferSize) {
  // The inner braces fill WarpTask by position, so its fields can't change their order without a
  // change here and in the Inits.
  return getSize({{srcSize, dstSize, dataType, interpolation, uint32_t(borderType)}, srcRoi, flat(coeffs), direction},
                 planSize, initBufferSize);
}

// These two take no buffer of their own, so the plan is passed in its place to satisfy the check
// for null pointers.
#define INIT(name)                                                                                                   \
  StatusCode olmiWarpPerspective##name##Init(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType,       \
                                             const double coeffs[3][3], int direction, int channels, int borderType, \
                                             const double* borderValue, int smoothEdge, WarpPlan* plan) {            \
    return initialise(                                                                                               \
        {{srcSize, dstSize, dataType, Inter##name, uint32_t(borderType)}, srcRoi, flat(coeffs), direction},          \
        {channels, 0, 0, borderValue, smoothEdge}, plan, plan);                                                      \
  }
INIT(Nearest)
INIT(Linear)
StatusCode olmiWarpPerspectiveCubicInit(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType,
                                        const double coeffs[3][3], int direction, int channels, double valueB,
                                        double valueC, int borderType, const double* borderValue, int smoothEdge,
                                        WarpPlan* plan, uint8_t* initBuffer) {
  return initialise({{srcSize, dstSize, dataType, InterCubic, uint32_t(borderType)}, srcRoi, flat(coeffs), direction},
                    {channels, valueB, valueC, borderValue, smoothEdge}, plan, initBuffer);
}

// There is no line for 64f, since Request::check refuses to plan it.
EXPORT_WARPS(Perspective, draw, 8u, uint8_t)
EXPORT_WARPS(Perspective, draw, 16u, uint16_t)
EXPORT_WARPS(Perspective, draw, 16s, int16_t)
EXPORT_WARPS(Perspective, draw, 32f, float)

// Affine warps: their plans and the calls that draw by them.
#include <olmi/warp.h>

#include <algorithm>
#include <cmath>

#include "warp/init.h"
#include "warp/straight.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// The arguments that the size query and the Inits share.
struct Request : WarpTask {
  // Six numbers, row by row: x' = c[0] x + c[1] y + c[2] and y' = c[3] x + c[4] y + c[5].
  const double* coefficients;
  int direction;
};

// Compares the two products of the determinant: 1, 2 over 2, 4 gives 4 and 4, which is refused. It
// reads the coefficients, so their pointer must have been checked.
StatusCode regular(const double* c) { return areEqual(c[0] * c[4], c[1] * c[3]) ? ErrSingularTransform : Ok; }

// A shift by whole pixels, from the source to the destination.
struct Shift {
  explicit Shift(const Request& r) {
    const double* c = r.coefficients;
    // The range keeps the later casts to int64_t defined and rules out infinities; NaN already
    // fails the comparison with its rounded self.
    auto isWhole = [](double v) { return v == std::rint(v) && v >= -0x1p31 && v < 0x1p31; };
    exists = isWhole(c[2]) && isWhole(c[5]) && c[0] == 1 && c[1] == 0 && c[3] == 0 && c[4] == 1;
    if (!exists) return;
    // Backward coefficients lead from destination to source, so a c[2] of 5 there moves the image
    // by -5.
    const int sign = r.direction == WarpForward ? 1 : -1;
    x = sign * int64_t(c[2]), y = sign * int64_t(c[5]);
    // Merely touching isn't meeting: a shift by the full destination width, or by minus the source
    // width, leaves no common pixel.
    const bool meets =
        x < r.destination.width && y < r.destination.height && x + r.source.width > 0 && y + r.source.height > 0;
    status = meets || r.makesBorder() || r.inMemory() ? Ok : WarnQuadOutside;
  }
  // While this is false, x, y and status hold their defaults and say nothing about the transform.
  bool exists;
  int64_t x = 0, y = 0;
  StatusCode status = Ok;
};

// The transform in both directions; an inverse that doesn't exist is all zeros.
struct Transforms {
  explicit Transforms(const Request& r) {
    const bool isForward = r.direction == WarpForward;
    std::copy_n(r.coefficients, 6, isForward ? forward : backward);
    // Drawing needs the backward transform. If that was given, a failed inversion doesn't matter
    // here and only leaves forward without a usable value.
    canDraw = invertAffine(r.coefficients, isForward ? backward : forward) || !isForward;
  }
  double forward[6] = {}, backward[6] = {};
  bool canDraw;
};

StatusCode getSize(const Request& r, int* planSize, int* initBufferSize) {
  if (StatusCode error = firstError(borders(r.border, BorderReplicate, BorderConst, BorderTransparent),
                                    pointers(planSize, initBufferSize, r.coefficients), size(wide(r.source)),
                                    size(wide(r.destination)), dataType(r.type), interpolation(r.interpolation),
                                    direction(r.direction)))
    return error;
  // Kept apart from the first checks because regular reads the coefficients, whose pointer is
  // checked there.
  if (StatusCode error = firstError(regular(r.coefficients), wideAndHigh(r.source), lowEnough(r))) return error;

  const bool cubic = r.interpolation == InterCubic, all = r.allInMemory();
  int64_t bytes = headBytes;
  const Shift shift(r);
  if (shift.exists) {
    bytes += 64;
    // For cubic the count goes on: whether Init takes the shift depends on valueB, which isn't
    // known here, so the plan must have room for either way.
    if (!cubic) {
      *planSize = int(bytes), *initBufferSize = 64;
      return shift.status;
    }
  }
  // Callers know these sizes and statuses, which count the pixels whose taps can all be read, and those around them.
  const Transforms transforms(r);
  if (!transforms.canDraw) return ErrSingularTransform;
  // Runs once or twice, and each outline adds its own table to the plan size.
  auto count = [&](const Outline& covered) { bytes += tableBytes(covered.countedRows(rectOf(r.destination))); };
  Rect inner = rectOf(r.source);
  if (cubic && !all) {
    // Cubic taps reach one pixel further out than linear ones, so a margin of one pixel is taken
    // off each side.
    inner = inner.widened(-1);
    if (r.borderKind() == BorderTransparent) {
      // Sides with readable pixels beyond them get their margin back. The double negation turns a
      // flag of whatever value into exactly 1.
      inner.x0 -= !!(r.border & BorderInMemLeft), inner.x1 += !!(r.border & BorderInMemRight);
      inner.y0 -= !!(r.border & BorderInMemTop), inner.y1 += !!(r.border & BorderInMemBottom);
    }
  }
  const Quad innerQuad = mapAffine(transforms.forward, inner);
  if ((!cubic || all) && !isConvex(innerQuad)) return ErrSingularTransform;
  const Outline whole(innerQuad, rectOf(r.destination));
  count(whole);
  // A source of very few pixels can have nothing left inside the margin, and then its outline
  // doesn't count as met.
  bool met = whole.rows.met && inner.x0 < inner.x1 && inner.y0 < inner.y1;
  // Counts a second, wider outline, for pixels that only some of the taps reach. Meeting either
  // outline is enough for Ok.
  if ((r.borderKind() == BorderConst && !(cubic && all)) || (r.borderKind() == BorderTransparent && cubic)) {
    const double around = r.borderKind() == BorderConst ? reach(r.interpolation) : r.inMemory() ? 2 : 0;
    const Quad quad = mapAffine(transforms.forward, rectOf(r.source).widened(around));
    if (!isConvex(quad)) return ErrSingularTransform;
    const Outline partly(quad, rectOf(r.destination));
    count(partly);
    met |= partly.rows.met;
  }
  const PixelRect straight = straightPart(r, transforms.forward);
  bytes += straightPlanBytes(r.interpolation, straight);
  // Compared in 64 bits, before the cast to int could cut the number off.
  if (bytes >= highest<int32_t>) return ErrSize;
  *planSize = int(bytes), *initBufferSize = int(straightInitBytes(r.interpolation, straight));
  return met || (r.makesBorder() && !r.inMemory()) ? Ok : WarnQuadOutside;
}

StatusCode initialise(const Request& r, const Style& style, WarpPlan* plan, const void* initBuffer) {
  if (StatusCode error =
          firstError(borders(r.border, BorderReplicate, BorderConst, BorderTransparent), pointers(plan, r.coefficients),
                     size(wide(r.source)), size(wide(r.destination)), dataType(r.type), direction(r.direction)))
    return error;
  if (StatusCode error =
          firstError(regular(r.coefficients), style.check(r), pointers(initBuffer), wideAndHigh(r.source)))
    return error;

  // Begins writing only after all arguments have passed, so the errors above leave the plan as it
  // was.
  Warp warp = style.begin(r, plan);
  const bool cubic = r.interpolation == InterCubic;
  const Shift shift(r);
  // With B = 0 a cubic kernel returns the samples themselves at whole positions, so copying gives
  // the same pixels. With B = 1 the weights there are 1/6, 4/6 and 1/6, which blur and need the
  // full path.
  if (shift.exists && (!cubic || style.valueB == 0)) {
    warp.isShift = true, warp.shiftX = shift.x, warp.shiftY = shift.y;
    warp.status = shift.status;
    return finish(warp, plan);
  }
  const Transforms transforms(r);
  const Quad source = mapAffine(transforms.forward, rectOf(r.source));
  const Quad widened = mapAffine(transforms.forward, rectOf(r.source).widened(r.mixes() ? reach(r.interpolation) : 0));
  // With replicated borders a cubic warp draws without an outline, so its shape may be anything.
  const bool needsOutline = !(cubic && r.replicates());
  if (!transforms.canDraw || (needsOutline && !(isConvex(source) && isConvex(widened))))
    return refuse(ErrSingularTransform, plan);
  const Outline drawn(widened, rectOf(r.destination));
  // The plan keeps the backward transform, which leads from a destination pixel to its place in
  // the source.
  std::copy_n(transforms.backward, 6, warp.coefficients);
  warp.outline = source, warp.turnsRight = turnsRight(source);
  warp.status = drawn.rows.met || r.makesBorder() ? Ok : WarnQuadOutside;
  warp.drawsAll = r.replicates();
  // Where borders are replicated the whole destination is drawn, so no columns per row are stored.
  if (!warp.drawsAll) storeColumns(drawn, warp, plan);
  warp.straight = straightPart(r, transforms.forward);
  if (warp.straight.width) fillStraightAxes(warp, plan);
  return finish(warp, plan);
}

template <class T>
StatusCode draw(int interpolation, Layout layout, const T* src, int64_t srcStep, T* dst, int64_t dstStep,
                PixelPoint offset, RoiSize tile, const WarpPlan* plan, uint8_t* buffer) {
  if (StatusCode error = pointers(src, dst, plan, buffer)) return error;
  // A tile of 0 by 5 ends here with a warning; one of 0 by -1 goes on to the size check below.
  if ((tile.width == 0 && tile.height >= 0) || (tile.height == 0 && tile.width > 0)) return WarnNothingToDo;
  const Warp warp = readPlan(plan);
  // A plan fits only the sample type, interpolation and layout it was made for, and a perspective
  // plan is turned away as well.
  if (!warp.serves<T>(interpolation, layout) || warp.kind != TransformAffine) return ErrPlanMismatch;
  if (StatusCode error = size(wide(tile))) return error;
  return drawTile<T>(plan, {src, srcStep}, {dst, dstStep}, offset, tile, buffer);
}

StatusCode getBufferSize(const WarpPlan* plan, RoiSize tile, int* bufferSize) {
  if (StatusCode error = pointers(plan, bufferSize)) return error;
  if (tile.width < 0 || tile.height < 0) return ErrSize;
  if (tile.width == 0 || tile.height == 0) return WarnNothingToDo;
  *bufferSize = 64;
  // From here on *bufferSize is 64, and it stays so if the plan is of another kind or the size
  // overflows.
  const Warp warp = readPlan(plan);
  if (warp.kind != TransformAffine && warp.kind != TransformPerspective) return ErrPlanMismatch;
  const int64_t columns = std::min(warp.destination.width, tile.width);
  // Perspective plans take 512 bytes for each 4 columns begun, plus 192: 10 columns make 3 groups
  // and 1728 bytes.
  const int64_t bytes =
      warp.kind == TransformPerspective ? (columns + 3) / 4 * 512 + 192 : straightBufferBytes(warp, tile);
  if (bytes > highest<int32_t>) return ErrSizeOverflow;
  *bufferSize = int(bytes);
  // Only a warning: the size is already written when the tile exceeds the destination.
  return tile.width > warp.destination.width || tile.height > warp.destination.height ? WarnRoiClipped : Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

static const double* flat(const double coeffs[2][3]) { return reinterpret_cast<const double*>(coeffs); }

StatusCode olmiWarpAffineGetSize(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3],
                                 int interpolation, int direction, int borderType, int* planSize, int* initBufferSize) {
  return getSize({{srcSize, dstSize, dataType, interpolation, uint32_t(borderType)}, flat(coeffs), direction}, planSize,
                 initBufferSize);
}

// These kernels have no B and C and no buffer of their own, so zeros are passed, and the plan
// stands in as initBuffer to satisfy the pointer check.
#define INIT(name)                                                                                                 \
  StatusCode olmiWarpAffine##name##Init(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3], \
                                        int direction, int channels, int borderType, const double* borderValue,    \
                                        int smoothEdge, WarpPlan* plan) {                                          \
    return initialise({{srcSize, dstSize, dataType, Inter##name, uint32_t(borderType)}, flat(coeffs), direction},  \
                      {channels, 0, 0, borderValue, smoothEdge}, plan, plan);                                      \
  }
INIT(Nearest)
INIT(Linear)
StatusCode olmiWarpAffineCubicInit(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3],
                                   int direction, int channels, double valueB, double valueC, int borderType,
                                   const double* borderValue, int smoothEdge, WarpPlan* plan, uint8_t* initBuffer) {
  return initialise({{srcSize, dstSize, dataType, InterCubic, uint32_t(borderType)}, flat(coeffs), direction},
                    {channels, valueB, valueC, borderValue, smoothEdge}, plan, initBuffer);
}

EXPORT_WARPS(Affine, draw, 8u, uint8_t)
EXPORT_WARPS(Affine, draw, 16u, uint16_t)
EXPORT_WARPS(Affine, draw, 16s, int16_t)
EXPORT_WARPS(Affine, draw, 32f, float)
EXPORT_WARPS(Affine, draw, 64f, double)

StatusCode olmiWarpGetBufferSize(const WarpPlan* plan, RoiSize dstTileSize, int* bufferSize) {
  return getBufferSize(plan, dstTileSize, bufferSize);
}

// Starts at -2^30 and is 2^31 - 1 long, so that start plus length is 2^30 - 1 and still fits an
// int32_t.
PixelRect olmiWarpGetRectInfinite(void) { return {-0x40000000, -0x40000000, highest<int32_t>, highest<int32_t>}; }

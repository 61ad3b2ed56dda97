// Warps by bilinear transforms, given from the source to the destination or back.
#include <olmi/remap.h>

#include "core/exports.h"
#include "remap/draw.h"
#include "warp/transform.h"

namespace olmi {
namespace {

// Without product terms a transform is affine.
bool isAffine(const double* c) { return c[0] == 0 && c[4] == 0; }

// The determinant is judged by comparing its two products, so the rows 1, 2 and 2, 4 are singular:
// 4 against 4. Product terms play no part, even where warpBack asks this about a transform that
// has them.
bool isSingular(const double* c) { return areEqual(c[1] * c[6], c[2] * c[5]); }

// The part of the destination that a transform draws.
Quad drawnForward(const double* c, const PixelRect& src) {
  // Leaves out c[0] and c[4], which are 0 whenever this array is used.
  const double affine[] = {c[1], c[2], c[3], c[5], c[6], c[7]};
  return isAffine(c) ? mapAffine(affine, rectOf(src)) : mapBilinear(c, rectOf(src));
}
// The same for an affine transform that is given from there to the source.
Quad drawnBack(const double* c, const PixelRect& src) {
  // Solves u = c[1] x + c[2] y + c[3] and v = c[5] x + c[6] y + c[7] for x and y. Callers must
  // rule out a singular transform first, or scale divides by 0. For u = 2x + 3 and v = 4y + 8, p
  // is 8 and q is 0, and the rows become 0.5, 0, -1.5 and 0, 0.25, -2.
  const double p = c[1] * c[6], q = c[2] * c[5], scale = 1 / (p - q);
  const double inverse[] = {c[6] * scale,    -(c[2] * scale), std::fma(c[2], c[7], -(c[6] * c[3])) * scale,
                            -(c[5] * scale), c[1] * scale,    std::fma(c[3], c[5], -(c[1] * c[7])) * scale};
  return mapAffine(inverse, rectOf(src));
}

// Affine transforms check the steps before all else.
template <class T>
StatusCode check(const WarpCall<T>& call, const double* c) {
  // The order decides which error a call with several faults reports. Without the extra test in
  // front, the steps come last, at the end of call.check().
  return firstError(isAffine(c) ? steps(call.src.step, call.dst.step) : Ok, call.check());
}

template <class T>
StatusCode warpBilinear(WarpCall<T> call, const double (*coefficients)[4]) {
  // The two rows of four are read as eight numbers, so c[4] to c[7] are the second row. A null
  // argument stays null here, and pointers(c) must report it before isAffine reads anything.
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = pointers(c)) return error;
  const bool affine = isAffine(c);
  if (StatusCode error = firstError(check(call, c), bilinearInterpolations(call.interpolation, affine))) return error;
  if (affine && isSingular(c)) return ErrSingularTransform;
  if (!cut(call.srcRoi, call.srcSize)) return WarnNoIntersection;
  // Tested after the cut: a region ten pixels wide of which only one column lies in the source is
  // refused.
  if (call.srcRoi.width < 2 || call.srcRoi.height < 2) return ErrBadSrcRect;
  const Quad quad = drawnForward(c, call.srcRoi);
  if (!isSound(quad)) return ErrSingularTransform;
  const Outline outline(quad, rectOf(call.dstRoi));
  if (!outline.rows.count) return WarnQuadOutside;

  // Only InterCubicLagrange is fitted to the source's size here; warpBack does so for every kind.
  const int kind = call.kind() == InterCubicLagrange ? possibleIn(call.srcSize, call.kind()) : call.kind();
  if (affine) {
    // AffineInverse divides by the determinant for each pixel, which is why isSingular had to be
    // asked above.
    AffineInverse map;
    std::copy_n(c, 8, map.c);
    call.template drawOutline<Reading{Whole::HalvesUp}>(outline, map, {kind, Linear::Straight}, call.smooths());
  } else {
    // A transform with product terms isn't inverted from its coefficients. The quadrangle that it
    // makes of the cut source region is enough: QuadInverse leads from there back to the region.
    const QuadInverse map(rectOf(call.srcRoi), quad);
    call.template drawOutline<Reading{Whole::FloatHalvesToEven}>(outline, map, {kind}, call.smooths());
  }
  return Ok;
}

// The coefficients lead from the destination to the source, so they serve as the map just as they
// are. Only the area to draw depends on the kind of transform: an outline for affine ones, the
// whole destination region for the others.
template <class T>
StatusCode warpBack(WarpCall<T> call, const double (*coefficients)[4]) {
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = pointers(c)) return error;
  if (StatusCode error = firstError(check(call, c), bilinearInterpolations(call.interpolation))) return error;
  if (isSingular(c)) return ErrSingularTransform;
  const int kind = possibleIn(call.srcSize, call.kind());
  if (!cut(call.srcRoi, call.srcSize)) return WarnNoIntersection;
  BilinearMap map;
  std::copy_n(c, 8, map.c);
  if (isAffine(c)) {
    // The source region is carried into the destination to get the outline. Pixels within it come
    // from the region, so they are drawn without a test, and the edges are not smoothed.
    const Quad quad = drawnBack(c, call.srcRoi);
    if (!isSound(quad)) return ErrSingularTransform;
    const Outline outline(quad, rectOf(call.dstRoi));
    if (!outline.rows.count) return WarnQuadOutside;
    call.template drawOutline<Reading{Whole::HalvesUp}>(outline, map, {kind, Linear::Straight}, false);
    return Ok;
  }
  // Here the destination region is carried into the source instead. A bilinear map of a rectangle
  // stays within the hull of its four mapped corners, so the bounds of this quadrangle hold every
  // position that drawBlock will read.
  const Quad quad = mapBilinear(c, rectOf(call.dstRoi));
  if (!isSound(quad)) return ErrSingularTransform;
  const Rect box = settledBounds(quad), region = rectOf(call.srcRoi);
  if (misses(box, region)) return WarnQuadOutside;
  // If the bounds lie inside the source region, the test of each pixel can be left out; otherwise
  // pixels from elsewhere must keep what the destination held.
  call.drawBlock(call.dstRoi, map, kind, !isInside(box, region));
  return Ok;
}

StatusCode getBufferSize(RoiSize srcSize, PixelRect srcRoi, PixelRect dstRoi, int direction,
                         const double (*coefficients)[4], int interpolation, int* size) {
  const double* const c = coefficients ? coefficients[0] : nullptr;
  if (StatusCode error = firstError(pointers(size, c), olmi::size(wide(srcSize)), region(srcRoi), region(dstRoi)))
    return error;
  const bool forward = direction == WarpForward, affine = isAffine(c);
  if (!forward && direction != WarpBackward) return ErrDirection;
  if (StatusCode error = bilinearInterpolations(interpolation, forward && affine)) return error;
  if (forward && affine && isSingular(c)) return ErrSingularTransform;
  if (!cut(srcRoi, srcSize)) return WarnNoIntersection;
  // Eight bytes for each column of the destination region, multiplied in 64 bits because a large
  // width times 8 doesn't fit an int.
  const int64_t positions = 8 * int64_t(dstRoi.width);
  if (forward && (srcRoi.width < 2 || srcRoi.height < 2)) return ErrBadSrcRect;
  // These are drawn as a block, which has no table of columns, so no rows are counted.
  if (!forward && !affine) return report(positions + 64, size);
  if (!forward && isSingular(c)) return ErrSingularTransform;
  const Quad quad = forward ? drawnForward(c, srcRoi) : drawnBack(c, srcRoi);
  if (!isSound(quad)) return ErrSingularTransform;
  const Outline outline(quad, rectOf(dstRoi));
  if (!outline.rows.count) return WarnQuadOutside;
  const int64_t rows = outline.countedRows(rectOf(dstRoi));
  const bool alone = !forward && (interpolation & ~InterSmoothEdge) != InterCubicLagrange;
  // Eight bytes for each counted row, brought to a multiple of 32, and 64 more, since drawOutline
  // starts its table at a cache line within the buffer. Ten rows give 127 / 32 * 32 + 64 = 160. A
  // destination 100 wide adds 800, except for affine transforms given backward with a kind other
  // than InterCubicLagrange.
  return report((8 * (rows - 1) + 55) / 32 * 32 + 64 + (alone ? 0 : positions), size);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The braces fill WarpCall in the order of its members, so a change of that order must be repeated
// here. T is named because it can't be deduced from braces.
#define BILINEAR(L, type, T)                                                                                         \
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
  }
EXPORT_C1_C3_C4(BILINEAR, 8u, uint8_t)
EXPORT_C1_C3_C4(BILINEAR, 16u, uint16_t)
EXPORT_C1_C3_C4(BILINEAR, 32f, float)

StatusCode olmiWarpBilinearGetBufferSize(RoiSize srcSize, PixelRect srcRoi, PixelRect dstRoi, int direction,
                                         const double coeffs[2][4], int interpolation, int* bufferSize) {
  return getBufferSize(srcSize, srcRoi, dstRoi, direction, coeffs, interpolation, bufferSize);
}

// A region of a frame whose rows are Y Cb Y Cr, resized without a plan.
#include "core/parts.h"
#include "resize/weights.h"
#include "video/frame.h"
#include "video/frame422.h"

namespace olmi {
namespace {

// Accepts just the codes that resize() has a branch for, so that a call which passes this check
// does run one of them.
StatusCode codes(int interpolation) {
  for (const int i : {InterNearest, InterLinear, InterCubicLagrange, InterCubic, InterLanczos})
    if (interpolation == i) return Ok;
  return ErrInterpolation;
}
// A width below 2 has no whole pair of pixels. Negative sizes fail here too.
StatusCode regions(RoiSizeL region, RoiSizeL dst) {
  return region.width < 2 || dst.width < 2 || region.height < 1 || dst.height < 1 ? ErrSize : Ok;
}

// The size is part of the interface: tables and buffer must fit it.
int64_t bufferBytes(RoiSizeL dst, int interpolation) {
  // An odd last column is not written and takes no space.
  const int64_t w = roundDown(dst.width, 2), h = dst.height;
  const int64_t base = 4 * (roundUp(w / 2, 16) + roundUp(w, 16) + roundUp(h, 16));
  // The terms of w and h hold the two tables of moveRegion(), that of w / 2 the row of two bytes a
  // pixel for move422(). A destination of 640 x 480 takes 64 + 4 * (320 + 640 + 480) = 5824 bytes.
  if (interpolation == InterNearest) return 64 + base;
  if (interpolation == InterLinear) return 64 + 2 * base + 4 * (roundUp(2 * w, 32) + 32) + 8 * roundUp(w, 32);
  if (interpolation == InterLanczos)
    return 64 + 2 * base + 12 * (roundUp(3 * w, 32) + 64) + 8 * (roundUp(6 * w, 32) + 160) +
           4 * (roundUp(6 * h, 32) + 160);
  return 64 + 2 * base + 8 * (roundUp(4 * w, 32) + 96) + 12 * (roundUp(2 * w, 32) + 32) + 4 * (roundUp(4 * h, 32) + 96);
}

// A region of the source, and the destination without a column that lacks its chroma. Columns are counted from the
// region's first, which is even, rows from the image's.
struct Region {
  // Moved to the region's first column but still at the image's row 0.
  Image<const uint8_t> src;
  Image<uint8_t> dst;
  // Both x and y may be negative, where the region begins before the image.
  int64_t x, y, width, height;
  RoiSizeL srcSize, dstSize;

  Tile tile() const { return {0, 0, dstSize.width, dstSize.height}; }
};

// The destination's width comes uncut, since the ratio must be that of the sizes the caller gave,
// even if an odd last column is dropped.
void moveRegion(const Region& r, int64_t dstWidth, Parts buffer) {
  int32_t* const columns = buffer.take<int32_t>(r.dstSize.width);
  int32_t* const rows = buffer.take<int32_t>(r.dstSize.height);
  // Takes the pixel under the centre of the result. The small subtraction sends a centre that
  // falls exactly between two pixels to the earlier one: with a ratio of 2, result 0 gives 1 -
  // 1e-10, thus pixel 0.
  const auto place = [](int64_t i, double ratio) { return int64_t(std::fma(double(i) + 0.5, ratio, -1e-10)); };
  const double xRatio = double(r.width) / double(dstWidth), yRatio = double(r.height) / double(r.dstSize.height);
  for (int64_t i = 0; i < r.dstSize.width; i++) columns[i] = int32_t(place(i, xRatio));
  // Rows are clamped to the image in the table itself. Columns are not; move422() gets the image's
  // bounds for them, counted from the region's first column.
  for (int64_t j = 0; j < r.dstSize.height; j++)
    rows[j] = int32_t(std::clamp<int64_t>(r.y + place(j, yRatio), 0, r.srcSize.height - 1));
  move422(r.src, r.dst, r.tile(), {r.srcSize.width, r.dstSize.width, 1, columns, nullptr}, rows,
          {-r.x, r.srcSize.width - r.x}, buffer.rest());
}

// Positions spread evenly over `length` source pixels from `begin` on.
template <class Weigh>
Axis<float> axis(int64_t begin, int64_t length, int64_t srcLength, int64_t dstLength, int taps, const Weigh& weigh,
                 Parts& buffer) {
  // The buffer is taken by reference, so a second axis gets the space after the first.
  int32_t* const first = buffer.take<int32_t>(dstLength);
  // Two taps need one stored weight, the fraction; more taps store one weight each.
  float* const weights = buffer.take<float>((taps == 2 ? 1 : taps) * dstLength);
  const Axis<float> result{srcLength, dstLength, taps, first, weights};
  fill(result, double(length) / double(dstLength), double(begin), weigh);
  return result;
}

template <class Weigh>
void interpolateRegion(const Region& r, int taps, const Weigh& weigh, Parts buffer) {
  // The end of the image's last whole pair, counted from the region's first column.
  const int64_t width = r.dstSize.width, pairs = width / 2, srcEnd = roundDown(r.srcSize.width, 2) - r.x;
  const auto x = axis(0, r.width, r.srcSize.width, width, taps, weigh, buffer);
  const auto y = axis(r.y, r.height, r.srcSize.height, r.dstSize.height, taps, weigh, buffer);
  // How many pairs count as edges: as many as there are pixels of luma or of chroma whose taps leave the image.
  int64_t left = 0, lumaRight = 0, chromaRight = 0;
  while (left < pairs && x.first[left] < std::max(-r.x, -r.x / 2)) left++;
  while (lumaRight < pairs && x.first[width - 1 - lumaRight] + taps > srcEnd) lumaRight++;
  while (chromaRight < pairs && x.first[pairs - 1 - chromaRight] + taps > srcEnd / 2) chromaRight++;
  // Edges are counted in pairs, so the same bounds fit a row's luma and its interleaved chroma.
  const int64_t begin = 2 * left, end = width - 2 * std::max(lumaRight, chromaRight);
  // If the edges meet, the inner span becomes empty instead of negative.
  const Span columns{-r.x, srcEnd}, rows{0, r.srcSize.height}, innerColumns{begin, std::max(begin, end)};
  const Span innerRows = insideSource(y, 0, r.dstSize.height, false, false);
  // Inner pixels and edge pixels round differently, hence the spans worked out above.
  resample422<RoundAsSet, RoundHalfAway>({r.src, r.dst, r.tile(), x, y, columns, rows, innerColumns, innerRows},
                                         buffer.rest());
}

StatusCode resize(Image<const uint8_t> src, RoiSizeL srcSize, PixelRect roi, Image<uint8_t> dst, RoiSizeL dstSize,
                  int interpolation, uint8_t* block) {
  const RoiSizeL region{roi.width, roi.height};
  if (StatusCode error = firstError(pointers(src.first, dst.first, block), regions(srcSize, dstSize),
                                    regions(region, dstSize), codes(interpolation)))
    return error;
  // In 64 bits the sums below cannot overflow.
  const int64_t x = roi.x, y = roi.y;
  // A region wholly outside the image leaves the destination untouched.
  if (x >= srcSize.width || y >= srcSize.height || x + region.width <= 0 || y + region.height <= 0)
    return WarnNoIntersection;
  if (bufferBytes(dstSize, interpolation) > highest<int32_t>) return ErrSizeOverflow;

  // The region is cut at the right and bottom alone. One that begins before the image keeps its
  // size there, and the scale with it.
  const int64_t width = std::min(region.width, srcSize.width - x), height = std::min(region.height, srcSize.height - y);
  // Also right for negative x: 5 becomes 4, and -3 becomes -4.
  const int64_t left = x - (x & 1);  // the pixel that begins a pair
  Region r{{src.first + 2 * left, src.step}, dst, left, y, width, height, srcSize, whole<ResizeYuv422Plan>(dstSize)};
  const Parts buffer(block, 1);
  if (interpolation == InterNearest) {
    moveRegion(r, dstSize.width, buffer);
  } else {
    const ControlScope noTraps(maskAll);  // for the weights
    // Interpolation spans whole pairs. A region cut to one column still counts as 2.
    r.width = std::max<int64_t>(2, roundDown(width, 2));
    const auto linear = [](double fraction, float* w) { *w = float(fraction); };
    // The codes were checked above, so exactly one of these four runs. The numbers are the taps in
    // each direction.
    if (interpolation == InterLinear) interpolateRegion(r, 2, linear, buffer);
    if (interpolation == InterCubicLagrange) interpolateRegion(r, 4, CubicWeights::lagrange(), buffer);
    if (interpolation == InterCubic) interpolateRegion(r, 4, CubicWeights(0, 0.5), buffer);
    if (interpolation == InterLanczos) interpolateRegion(r, 6, LanczosWeights(3), buffer);
  }
  // The lowest bit of the combined values is set if one of them is odd. Heights do not matter, as
  // rows share no chroma.
  return (x | srcSize.width | width | dstSize.width) % 2 != 0 ? WarnOddSize : Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The region is checked and may cause the warning, but the bytes depend on the destination and the
// interpolation alone.
StatusCode olmiResizeYCbCr422GetBufSize(PixelRect srcRoi, RoiSize dstSize, int interpolation, int* bufferSize) {
  const RoiSizeL dst = wide(dstSize);
  if (StatusCode error =
          firstError(regions({srcRoi.width, srcRoi.height}, dst), codes(interpolation), pointers(bufferSize)))
    return error;
  if (StatusCode error = report(bufferBytes(dst, interpolation), bufferSize)) return error;
  return (srcRoi.x | srcRoi.width | dstSize.width) % 2 != 0 ? WarnOddSize : Ok;
}

StatusCode olmiResizeYCbCr422_8u_C2R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst,
                                     int dstStep, RoiSize dstSize, int interpolation, uint8_t* buffer) {
  return resize({src, srcStep}, wide(srcSize), srcRoi, {dst, dstStep}, wide(dstSize), interpolation, buffer);
}

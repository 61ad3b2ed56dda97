// Mirror: flips about the axes, and about the diagonals by way of the transpose.
#include <olmi/copy.h>

#include <algorithm>

#include "copy/transpose.h"
#include "core/channels.h"
#include "core/copy.h"
#include "core/exports.h"
#include "core/reverse.h"
#include "core/stream.h"
#include "core/vec.h"

namespace olmi {
namespace {

// How pixels move within their rows: as they stand or reversed, with all channels or without alpha.
struct Move {
  Layout layout;
  int elementBytes;
  // Set for every flip but AxisHorizontal, which only changes the order of the rows.
  bool reverses;

  int pixelBytes() const { return layout.channels * elementBytes; }

  void operator()(Image<void> dst, Image<const void> src, RoiSizeL roi) const {
    const int64_t rowBytes = roi.width * pixelBytes();
    // A region that keeps alpha is never streamed. The amount passed to streams() counts the bytes
    // read and those written, hence the factor 2.
    if (reverses)
      reverseRegion(dst, src, roi, pixelBytes(), layout.keepsAlpha,
                    !layout.keepsAlpha && streams(2 * rowBytes * roi.height, 6 * MiB, 2));
    else if (layout.keepsAlpha)
      mapChannels({elementBytes, 4, 4, {0, 1, 2, Keep}}, roi, dst, src);
    else
      copyRegion(dst, src, rowBytes, roi.height);
  }
};

// Swaps n pixels at a with n at b, in pieces that fit the first cache.
void swapRows(const Move& move, uint8_t* a, uint8_t* b, int64_t n) {
  uint8_t memory[4096];
  // Rounds down to whole pixels: with 12 bytes each, 341 pixels or 4092 bytes go at a time.
  const int pixel = move.pixelBytes(), most = sizeof memory / pixel;
  for (int64_t i = 0; i < n; i += most) {
    const int64_t count = std::min<int64_t>(most, n - i);
    // When reversing, pieces advance from the start of a and retreat from the end of b. For n =
    // 1000 and most = 341, pixels 0 to 340 of a pair with 659 to 999 of b, and the last 318 of a
    // with the first 318 of b.
    uint8_t *left = a + i * pixel, *right = b + (move.reverses ? n - i - count : i) * pixel;
    // The left piece must be saved before the first move overwrites it. The copy includes alpha,
    // but the moves leave alpha out where the layout keeps it, so each pixel's own alpha stays in
    // place.
    copyBytes(memory, left, count * pixel);
    move({left, 0}, {right, 0}, {count, 1});
    move({right, 0}, {memory, 0}, {count, 1});
  }
}

// A range test, so it relies on the numeric order of the axis constants.
StatusCode axis(int flip) { return flip < AxisHorizontal || flip > AxisBoth ? ErrMirrorAxis : Ok; }

StatusCode mirrorInPlace(Layout layout, int elementBytes, void* srcDst, int step, RoiSizeL roi, int flip) {
  if (StatusCode error = firstError(pointers(srcDst), size(roi), axis(flip))) return error;
  const Image<uint8_t> image{static_cast<uint8_t*>(srcDst), step};
  const Move move{layout, elementBytes, flip != AxisHorizontal};
  // Rows swap with each other; for the vertical axis, and in the middle of a half turn, the halves of one row do.
  const int64_t half = flip == AxisVertical ? 0 : roi.height / 2;
  // With 5 rows, rows 0 and 1 swap with 4 and 3. A horizontal flip leaves row 2 as it is.
  for (int64_t y = 0; y < half; y++) swapRows(move, image.row(y), image.row(roi.height - 1 - y), roi.width);
  // In rows of odd width the middle pixel stays: of 5 pixels the right half starts at (5 + 1) / 2
  // = 3, so 0 and 1 swap with 4 and 3.
  if (flip != AxisHorizontal)
    for (int64_t y = half; y < roi.height - half; y++)
      swapRows(move, image.row(y), image.row(y) + (roi.width + 1) / 2 * move.pixelBytes(), roi.width / 2);
  return Ok;
}

// The same rows from the last to the first.
template <class T>
Image<T> upsideDown(Image<T> image, int64_t height) {
  // Only the view changes, no pixel moves. The height must be that of the image viewed, not of its
  // transpose.
  return {image.row(height - 1), -image.step};
}

StatusCode mirrorDiagonally(int pixelBytes, const void* src, int srcStep, void* dst, int dstStep, RoiSizeL roi,
                            int flip) {
  // Steps must be whole pixels here: a step of 102 bytes with pixels of 4 gives ErrStep.
  const bool whole = srcStep % pixelBytes == 0 && dstStep % pixelBytes == 0;
  if (StatusCode error = firstError(pointers(src, dst), steps(srcStep, dstStep), whole ? Ok : ErrStep, size(roi)))
    return error;
  Image<const uint8_t> from{static_cast<const uint8_t*>(src), srcStep};
  Image<uint8_t> to{static_cast<uint8_t*>(dst), dstStep};
  // The region given is that of the destination, so the source has its sides exchanged: a
  // destination 2 wide and 3 high is read from a source 3 wide and 2 high.
  const RoiSizeL source{roi.height, roi.width};
  if (overlap(from, {source.width * pixelBytes, source.height}, to, {roi.width * pixelBytes, roi.height}))
    return ErrNotSupported;
  // Turning both images upside down makes the transpose run along the other diagonal. In a source
  // of 3 by 2, pixel (0, 0) is in the last row of the view, and lands at (1, 2), the far corner of
  // the destination.
  if (flip == AxisAntiDiagonal) from = upsideDown(from, source.height), to = upsideDown(to, source.width);
  transposeRegion(to, from, source, pixelBytes);
  return Ok;
}

StatusCode mirror(Layout layout, int elementBytes, const void* src, int srcStep, void* dst, int dstStep, RoiSizeL roi,
                  int flip) {
  // This comes before the test for one image in both places, so a diagonal flip never reaches
  // mirrorInPlace from here.
  if (layout.channels == 1 && (flip == AxisDiagonal || flip == AxisAntiDiagonal))
    return mirrorDiagonally(elementBytes, src, srcStep, dst, dstStep, roi, flip);
  if (src == dst && srcStep == dstStep) return mirrorInPlace(layout, elementBytes, dst, dstStep, roi, flip);
  if (StatusCode error = firstError(pointers(src, dst), size(roi), axis(flip))) return error;
  Image<const void> from{src, srcStep};
  // Destination rows are written in their usual order; the source is read from its last row up.
  if (flip != AxisVertical) from = upsideDown(from, roi.height);
  const Move move{layout, elementBytes, flip != AxisHorizontal};
  move({dst, dstStep}, from, roi);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Only the size of T matters, as pixels are moved and never computed with. The IR forms go
// straight to mirrorInPlace and so have no path to the transpose.
#define MIRROR(L, type, T)                                                                                       \
  StatusCode olmiMirror_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, int flip) { \
    return mirror(L, sizeof(T), src, srcStep, dst, dstStep, wide(roi), flip);                                    \
  }                                                                                                              \
  StatusCode olmiMirror_##type##_##L##IR(T* srcDst, int srcDstStep, RoiSize roi, int flip) {                     \
    return mirrorInPlace(L, sizeof(T), srcDst, srcDstStep, wide(roi), flip);                                     \
  }

EXPORT_LAYOUTS(MIRROR, 8u, uint8_t)
EXPORT_LAYOUTS(MIRROR, 16u, uint16_t)
EXPORT_LAYOUTS(MIRROR, 16s, int16_t)
EXPORT_LAYOUTS(MIRROR, 32s, int32_t)
EXPORT_LAYOUTS(MIRROR, 32f, float)

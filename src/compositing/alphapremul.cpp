// Colours multiplied by their alpha.
#include <olmi/compositing.h>

#include "compositing/alpha.h"
#include "core/copy.h"
#include "core/exports.h"
#include "core/fill.h"
#include "core/rows.h"

namespace olmi {
namespace {

// Multiplies colours by an alpha, taken as a fraction of the type's highest value. The alpha comes
// from the pixel itself, from a fourth plane, or as one constant for the whole image. The
// arithmetic goes through multiplied(), which borrows the In operator for premultiplied colours;
// the functions around it differ in where they find the alpha and in what they leave in the alpha
// channel. For planes, forPlanes holds the checks and the order of work, and its two callers
// supply what is done to colours and to alpha.
template <class V>
V multiplied(V colour, V alpha) {
  // In reads just its first colour and its second alpha; the repeated arguments fill the other
  // places. For bytes, 200 by 128 is 25600 / 255, rounded to 100.
  return Composite<Element<V>>::template colour<In, true>(colour, colour, alpha, alpha);
}

// Alpha comes out as the colour of a white pixel.
template <class V>
V withWhiteAlpha(V pixels) {
  // The highest value times alpha, divided by the highest value, is alpha again: 255 * 128 / 255 =
  // 128. So the alpha lane can go through the same multiplication as the colours and keep its
  // value.
  return choose(colourLanes, pixels, V(highest<Element<V>>));
}

template <class T>
StatusCode multiplyPixels(Image<const T> src, Image<T> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi))) return error;
  // The alpha is taken from v, not from the pixels after withWhiteAlpha, where it would be the
  // highest value and leave the colours as they are. i | 3 sends lanes 0 to 3 to lane 3, lanes 4
  // to 7 to lane 7, and so on.
  const auto one = [](auto v) { return multiplied(withWhiteAlpha(v), shuffle(v, v, [](int i) { return i | 3; })); };
  mapRows(OnPixels{one}, C4, roi, dst, src);
  return Ok;
}

// Unlike elsewhere, AC4 gets the alpha too.
template <class T>
StatusCode multiplyBy(T alpha, Layout layout, Image<const T> src, Image<T> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi))) return error;
  const auto by = [=](auto v) { return multiplied(v, decltype(v)(alpha)); };
  // The image is handled as C4 here so that the fourth lane is written as well. It then holds the
  // constant: with alpha = 128 a fourth byte of 100 becomes 128, while under the C4 layout it is a
  // colour like the others and becomes 50.
  if (layout.keepsAlpha)
    mapImage(OnPixels{[=](auto v) { return by(withWhiteAlpha(v)); }}, C4, roi, dst, src);
  else
    mapImage(by, layout, roi, dst, src);
  return Ok;
}

// multiply() makes the planes of colours, finish() the plane of alphas.
template <class T, class Multiply, class Finish>
StatusCode forPlanes(const T* const* src, int64_t srcStep, T* const* dst, int64_t dstStep, RoiSizeL roi,
                     const Multiply& multiply, const Finish& finish) {
  // The fourth source plane must be given even to multiplyPlanesBy, which doesn't read it.
  if (StatusCode error = firstError(pointers(src, dst), planes(src, 4), planes(dst, 4), size(roi))) return error;
  // The colours come before the alphas, so that in place the fourth plane is still as the caller
  // left it while multiply() may read it.
  for (int i = 0; i < 3; i++) multiply(Image{src[i], srcStep}, Image{dst[i], dstStep});
  finish(Image{src[3], srcStep}, Image{dst[3], dstStep});
  return Ok;
}

template <class T>
StatusCode multiplyPlanes(const T* const* src, int64_t srcStep, T* const* dst, int64_t dstStep, RoiSizeL roi) {
  return forPlanes(
      src, srcStep, dst, dstStep, roi,
      [=](auto from, auto to) {
        // The alphas are read again from src[3] for each of the three colours, with the step that
        // the planes share.
        mapRows([](auto v, auto alpha) { return multiplied(v, alpha); }, C1, roi, to, from, Image{src[3], srcStep});
      },
      [=](auto from, auto to) { copyRegion(to, from, roi.width * int64_t(sizeof(T)), roi.height); });
}

// Leaves the planes as multiplyBy leaves AC4: colours multiplied, and the constant in the place of
// the old alphas.
template <class T>
StatusCode multiplyPlanesBy(T alpha, const T* const* src, int64_t srcStep, T* const* dst, int64_t dstStep,
                            RoiSizeL roi) {
  // The status of multiplyBy can be dropped, because forPlanes has checked the same pointers and
  // size before calling it.
  return forPlanes(
      src, srcStep, dst, dstStep, roi, [=](auto from, auto to) { multiplyBy(alpha, C1, from, to, roi); },
      [=](auto, auto to) { fillRegion(to, roi, &alpha, sizeof(T)); });
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// In place, source and destination are the same image with the same step.
#define EXPORT_BY_CONSTANT(L, type, T)                                                                                \
  StatusCode olmiAlphaPremulC_##type##_##L##R(const T* src, int srcStep, T alpha, T* dst, int dstStep, RoiSize roi) { \
    return multiplyBy<T>(alpha, L, {src, srcStep}, {dst, dstStep}, wide(roi));                                        \
  }                                                                                                                   \
  StatusCode olmiAlphaPremulC_##type##_##L##IR(T alpha, T* srcDst, int srcDstStep, RoiSize roi) {                     \
    return multiplyBy<T>(alpha, L, {srcDst, srcDstStep}, {srcDst, srcDstStep}, wide(roi));                            \
  }
#define EXPORT_ALPHA_PREMUL(type, T)                                                                                   \
  EXPORT_LAYOUTS(EXPORT_BY_CONSTANT, type, T)                                                                          \
  StatusCode olmiAlphaPremulC_##type##_AP4R(const T* const src[4], int srcStep, T alpha, T* const dst[4], int dstStep, \
                                            RoiSize roi) {                                                             \
    return multiplyPlanesBy<T>(alpha, src, srcStep, dst, dstStep, wide(roi));                                          \
  }                                                                                                                    \
  StatusCode olmiAlphaPremulC_##type##_AP4IR(T alpha, T* const srcDst[4], int srcDstStep, RoiSize roi) {               \
    return multiplyPlanesBy<T>(alpha, srcDst, srcDstStep, srcDst, srcDstStep, wide(roi));                              \
  }                                                                                                                    \
  StatusCode olmiAlphaPremul_##type##_AC4R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi) {              \
    return multiplyPixels<T>({src, srcStep}, {dst, dstStep}, wide(roi));                                               \
  }                                                                                                                    \
  StatusCode olmiAlphaPremul_##type##_AC4IR(T* srcDst, int srcDstStep, RoiSize roi) {                                  \
    return multiplyPixels<T>({srcDst, srcDstStep}, {srcDst, srcDstStep}, wide(roi));                                   \
  }                                                                                                                    \
  StatusCode olmiAlphaPremul_##type##_AP4R(const T* const src[4], int srcStep, T* const dst[4], int dstStep,           \
                                           RoiSize roi) {                                                              \
    return multiplyPlanes<T>(src, srcStep, dst, dstStep, wide(roi));                                                   \
  }                                                                                                                    \
  StatusCode olmiAlphaPremul_##type##_AP4IR(T* const srcDst[4], int srcDstStep, RoiSize roi) {                         \
    return multiplyPlanes<T>(srcDst, srcDstStep, srcDst, srcDstStep, wide(roi));                                       \
  }

// Just the unsigned types of 8 and 16 bits are made, for which the highest value stands for an
// alpha of one.
EXPORT_ALPHA_PREMUL(8u, uint8_t)
EXPORT_ALPHA_PREMUL(16u, uint16_t)

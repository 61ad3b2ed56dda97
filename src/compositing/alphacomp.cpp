// Two images laid over each other by the alphas of their pixels.
#include <olmi/compositing.h>

#include "compositing/alpha.h"
#include "compositing/rows.h"

namespace olmi {
namespace {

// Lays image A over image B by one of twelve alpha types, weighting pixels by their own alphas.
// compositePixels takes four interleaved channels, compositeAlphas takes images that are nothing
// but alpha, and compositePlanes takes three planes of colour and one of alpha, the last of which
// it passes to compositeAlphas. They check their arguments first; then withOperator turns the
// alpha type into template arguments, so the operator is chosen once per call and not per pixel.
// The in-place exports use the second image as the destination too.
template <class T>
StatusCode compositePixels(Image<const T> a, Image<const T> b, Image<T> dst, RoiSizeL roi, int type) {
  // A type outside 0 to 11 has to stop here, because withOperator would match nothing, leave dst
  // untouched and let Ok be returned.
  if (StatusCode error = firstError(pointers(a.first, b.first, dst.first), size(roi), alphaTypes(type))) return error;
  withOperator(type, [&]<Operator op, bool premultiplied>() {
    const auto one = [](auto A, auto B) { return pixels<op, premultiplied>(A, B); };
    compositeRows(OnPixels{one}, C4, roi, dst, a, b);
  });
  return Ok;
}

template <class T>
StatusCode compositeAlphas(Image<const T> a, Image<const T> b, Image<T> dst, RoiSizeL roi, int type) {
  if (StatusCode error = firstError(pointers(a.first, b.first, dst.first), size(roi), alphaTypes(type))) return error;
  // The resulting alpha doesn't depend on whether the colours are premultiplied, so types 1 and 7
  // both become In and the second template argument goes unused.
  withOperator(type % AlphaPremulFlag, [&]<Operator op, bool>() {
    compositeRows([](auto a, auto b) { return alphaAlone<op>(a, b); }, C1, roi, dst, a, b);
  });
  return Ok;
}

// The alphas come last: in place, all colours need those of the second image.
template <class T>
StatusCode compositePlanes(Image<const T* const> a, Image<const T* const> b, Image<T* const> dst, RoiSizeL roi,
                           int type) {
  if (StatusCode error = firstError(pointers(a.first, b.first, dst.first), planes(a.first, 4), planes(b.first, 4),
                                    planes(dst.first, 4), size(roi), alphaTypes(type)))
    return error;
  const auto plane = [](auto image, int i) { return Image{image.first[i], image.step}; };
  withOperator(type, [&]<Operator op, bool premultiplied>() {
    // The order of the parameters is that of the sources given to mapRows below: colour and alpha
    // of A, then colour and alpha of B.
    const auto one = [](auto A, auto a, auto B, auto b) {
      return Composite<T>::template colour<op, premultiplied>(A, a, B, b);
    };
    for (int i = 0; i < 3; i++)
      mapRows<lanesOfAlpha<T>>(one, C1, roi, plane(dst, i), plane(a, i), plane(a, 3), plane(b, i), plane(b, 3));
  });
  return compositeAlphas(plane(a, 3), plane(b, 3), plane(dst, 3), roi, type);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_PIXELS(L, type, T, function)                                                                   \
  StatusCode olmiAlphaComp_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step, T* dst,  \
                                           int dstStep, RoiSize roi, int alphaType) {                         \
    return function(Image{src1, src1Step}, Image{src2, src2Step}, Image{dst, dstStep}, wide(roi), alphaType); \
  }
// A pixel of AC1 is itself an alpha, hence compositeAlphas.
#define EXPORT_INTERLEAVED(type, T)                                                                           \
  EXPORT_PIXELS(AC1, type, T, compositeAlphas)                                                                \
  EXPORT_PIXELS(AC4, type, T, compositePixels)                                                                \
  StatusCode olmiAlphaComp_##type##_AC4IR(const T* src, int srcStep, T* srcDst, int srcDstStep, RoiSize roi,  \
                                          int alphaType) {                                                    \
    return olmiAlphaComp_##type##_AC4R(src, srcStep, srcDst, srcDstStep, srcDst, srcDstStep, roi, alphaType); \
  }
// T is named for compositePlanes because nothing can be deduced from arguments in braces.
// EXPORT_PIXELS gets by without it, as it builds the images by Image{...}.
#define EXPORT_PLANES(type, T)                                                                                       \
  StatusCode olmiAlphaComp_##type##_AP4R(const T* const src1[4], int src1Step, const T* const src2[4], int src2Step, \
                                         T* const dst[4], int dstStep, RoiSize roi, int alphaType) {                 \
    return compositePlanes<T>({src1, src1Step}, {src2, src2Step}, {dst, dstStep}, wide(roi), alphaType);             \
  }                                                                                                                  \
  StatusCode olmiAlphaComp_##type##_AP4IR(const T* const src[4], int srcStep, T* const srcDst[4], int srcDstStep,    \
                                          RoiSize roi, int alphaType) {                                              \
    return compositePlanes<T>({src, srcStep}, {srcDst, srcDstStep}, {srcDst, srcDstStep}, wide(roi), alphaType);     \
  }

EXPORT_INTERLEAVED(8u, uint8_t)
EXPORT_INTERLEAVED(16u, uint16_t)
EXPORT_INTERLEAVED(16s, int16_t)
EXPORT_INTERLEAVED(32s, int32_t)
EXPORT_INTERLEAVED(32u, uint32_t)
EXPORT_INTERLEAVED(32f, float)
EXPORT_PLANES(8u, uint8_t)
EXPORT_PLANES(16u, uint16_t)

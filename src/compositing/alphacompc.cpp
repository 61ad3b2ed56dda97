// Two images laid over each other by one alpha for each.
#include <olmi/compositing.h>

#include "compositing/alpha.h"
#include "compositing/rows.h"
#include "core/control.h"
#include "core/exports.h"
#include "core/table.h"

namespace olmi {
namespace {

// Most results of 16 bits are weighted sums: (A * first + B * second) * scale, to an integer.
struct Weights {
  // The defaults let a list of one number stand for A * first alone: second = 0 drops B, and scale
  // = 1 changes nothing.
  float first = 0, second = 0, scale = 1;
  // Tells addWeighted to keep the low bits of a result out of range instead of limiting it. It has
  // to be set for the same operators for which Composite<int16_t>::colour calls wrapped(), or
  // constant alphas would give other results than alphas per pixel.
  bool wraps = false;
};

// The formulas of Composite<int16_t> with their alphas gathered into one factor for A and one for
// B, so that they are computed once for the image.
Weights weights(Operator op, bool premultiplied, int16_t alpha1, int16_t alpha2) {
  constexpr float M = 32767, byM = Composite<int16_t>::scale, byMSquared = Composite<int16_t>::scaleSquared;
  const float a = alpha1, b = alpha2;
  // Of the premultiplied types composite() sends just ATop and Xor here; another operator would
  // get the weights of Xor.
  if (premultiplied) return {op == ATop ? b : M - b, M - a, byM};
  // The colour is (A * a + B * b * (M - a) / M) / M. With a = 0 and b = 32767 the first weight is
  // 0 and the second about 32767, which the scale brings back to about B.
  if (op == Over) return {a, byM * (M - a) * b, byM, true};
  if (op == In) return {a * byMSquared * b, 0, 1, true};
  if (op == Out) return {a * byMSquared * (M - b), 0, 1, true};
  if (op == ATop) return {a * b, b * (M - a), byMSquared, true};
  if (op == Xor) return {a * (M - b), (M - a) * b, byMSquared, true};
  // Plus is what remains, and it is limited: A = B = 20000 with both alphas 32767 sums to 40000
  // and comes out as 32767.
  return {a, b, byM};
}

// The order of the products shows in results next to a half. That of AC4 is its own.
Weights weights(Operator op, uint16_t alpha1, uint16_t alpha2, bool keepsAlpha) {
  constexpr float byM = 0x1.0001p-16, byMSquared = 0x1.0002p-32;
  // The integers have 64 bits because a product such as notA * b can reach 65535 * 65535 =
  // 4294836225, more than an int holds.
  const int64_t a = alpha1, b = alpha2, notA = 65535 - a, notB = 65535 - b;
  const auto part = [=](int64_t x, int64_t y) {
    // The first form rounds after each multiplication in float; the second has an exact integer
    // product, rounded when it becomes a float. Merging them would change some results.
    return keepsAlpha ? float(x) * byMSquared * float(y) : float(x * y) * byMSquared;
  };
  if (op == Over) return {float(a) * byM, float(notA * b) * byMSquared};
  if (op == In) return {float(a) * byMSquared * float(b)};
  if (op == Out) return {part(a, notB)};
  if (op == ATop) return {part(b, a), part(b, notA)};
  // This is Xor, as composite() keeps Plus away from these weights.
  return {part(a, notB), part(notA, b)};
}

template <class T>
void addWeighted(const Weights& w, Layout layout, RoiSizeL roi, Image<T> dst, Image<const T> a, Image<const T> b) {
  // The sum becomes a 32-bit integer before it is narrowed, so that the two ways below can still
  // tell a result out of range.
  const auto sum = [=](auto A, auto B) {
    return asSetInt32(fma(to<float>(A), w.first, to<float>(B) * w.second) * w.scale);
  };
  // The way of narrowing is chosen once for the image. A sum of 40000 would become -25536 here,
  // but 32767 in the line after.
  if (w.wraps) return compositeRows([=](auto A, auto B) { return to<T>(sum(A, B)); }, layout, roi, dst, a, b);
  compositeRows([=](auto A, auto B) { return saturate<T>(sum(A, B)); }, layout, roi, dst, a, b);
}

template <class T>
StatusCode composite(Layout layout, const AlphaImage<T>& a, const AlphaImage<T>& b, Image<T> dst, RoiSizeL roi,
                     int type) {
  // The pointer of the second image is checked even for In and Out, which read nothing of it but
  // its alpha.
  if (StatusCode error = firstError(pointers(a.image.first, b.image.first, dst.first), size(roi), alphaTypes(type)))
    return error;
  const bool isPremultiplied = type >= AlphaPremulFlag;
  const auto which = Operator(type % AlphaPremulFlag);
  const Image<const T> second = which == In || which == Out ? a.image : b.image;  // they never look at b
  // Premultiplied types and Plus go on to the general formulas below.
  if constexpr (std::is_same_v<T, uint16_t>)
    if (!isPremultiplied && which != Plus) {
      const ControlScope noTraps(maskAll);  // for what compilers compute beside single reals
      addWeighted(weights(which, a.alpha, b.alpha, layout.keepsAlpha), layout, roi, dst, a.image, second);
      return Ok;
    }
  // Premultiplied Over, In, Out and Plus are left to Composite, which computes them in integers
  // and not as weighted sums in float.
  if constexpr (std::is_same_v<T, int16_t>)
    if (!isPremultiplied || which == ATop || which == Xor) {
      addWeighted(weights(which, isPremultiplied, a.alpha, b.alpha), layout, roi, dst, a.image, second);
      return Ok;
    }
  withOperator(type, [&]<Operator op, bool premultiplied>() {
    const auto colour = [a = a.alpha, b = b.alpha](auto A, auto B) {
      using V = decltype(A);
      // V(a) and V(b) spread the one alpha over all lanes, so the formulas made for alphas per
      // pixel serve unchanged.
      return Composite<T>::template colour<op, premultiplied>(A, V(a), B, V(b));
    };
    if constexpr (sizeof(T) == 1)
      if constexpr (op == In || op == Out) {  // functions of one byte
        uint8_t byte[256], entry[256];
        std::iota(byte, byte + 256, uint8_t(0));
        // The table is made by the formula itself, run over a row of the bytes 0 to 255, so both
        // must agree. A also stands in for B, which these two operators ignore. The layout is C1
        // whatever the image has, since the entries are single bytes.
        mapRows([=](Line A) { return colour(A, A); }, C1, {256, 1}, Image<T>{entry, 256}, Image<const T>{byte, 256});
        // This return leaves the lambda, not composite(), which still goes on to return Ok.
        return mapImage([table = ByteTable(entry)](Line A) { return table(A); }, layout, roi, dst, a.image);
      }
    compositeRows(colour, layout, roi, dst, a.image, second);
  });
  return Ok;
}

// Composites the three planes of colour and leaves the fourth plane of dst as it was, though its
// pointer is checked like the others.
template <class T>
StatusCode compositePlanes(const T* const* src1, int64_t src1Step, T alpha1, const T* const* src2, int64_t src2Step,
                           T alpha2, T* const* dst, int64_t dstStep, RoiSizeL roi, int type) {
  if (StatusCode error = firstError(pointers(src1, src2, dst), planes(src1, 4), planes(src2, 4), planes(dst, 4)))
    return error;
  StatusCode status = Ok;
  // Size and alpha type are the same for the three planes, so an error in them is found by
  // composite() at the first plane, before a pixel is written.
  for (int i = 0; i < 3 && status == Ok; i++)
    status = composite<T>(C1, {{src1[i], src1Step}, alpha1}, {{src2[i], src2Step}, alpha2}, Image{dst[i], dstStep}, roi,
                          type);
  return status;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_CONSTANT_ALPHAS(L, type, T)                                                                             \
  StatusCode olmiAlphaCompC_##type##_##L##R(const T* src1, int src1Step, T alpha1, const T* src2, int src2Step,        \
                                            T alpha2, T* dst, int dstStep, RoiSize roi, int alphaType) {               \
    return composite<T>(L, {{src1, src1Step}, alpha1}, {{src2, src2Step}, alpha2}, {dst, dstStep}, wide(roi),          \
                        alphaType);                                                                                    \
  }                                                                                                                    \
  StatusCode olmiAlphaCompC_##type##_##L##IR(const T* src, int srcStep, T alpha1, T* srcDst, int srcDstStep, T alpha2, \
                                             RoiSize roi, int alphaType) {                                             \
    return olmiAlphaCompC_##type##_##L##R(src, srcStep, alpha1, srcDst, srcDstStep, alpha2, srcDst, srcDstStep, roi,   \
                                          alphaType);                                                                  \
  }
#define EXPORT_ALL_LAYOUTS(type, T)                                                                                \
  EXPORT_LAYOUTS(EXPORT_CONSTANT_ALPHAS, type, T)                                                                  \
  StatusCode olmiAlphaCompC_##type##_AP4R(const T* const src1[4], int src1Step, T alpha1, const T* const src2[4],  \
                                          int src2Step, T alpha2, T* const dst[4], int dstStep, RoiSize roi,       \
                                          int alphaType) {                                                         \
    return compositePlanes<T>(src1, src1Step, alpha1, src2, src2Step, alpha2, dst, dstStep, wide(roi), alphaType); \
  }                                                                                                                \
  StatusCode olmiAlphaCompC_##type##_AP4IR(const T* const src[4], int srcStep, T alpha1, T* const srcDst[4],       \
                                           int srcDstStep, T alpha2, RoiSize roi, int alphaType) {                 \
    return compositePlanes<T>(src, srcStep, alpha1, srcDst, srcDstStep, alpha2, srcDst, srcDstStep, wide(roi),     \
                              alphaType);                                                                          \
  }

// The two unsigned types of 8 and 16 bits get the other layouts and planes; the rest have C1
// alone.
EXPORT_ALL_LAYOUTS(8u, uint8_t)
EXPORT_ALL_LAYOUTS(16u, uint16_t)
EXPORT_CONSTANT_ALPHAS(C1, 16s, int16_t)
EXPORT_CONSTANT_ALPHAS(C1, 32s, int32_t)
EXPORT_CONSTANT_ALPHAS(C1, 32u, uint32_t)
EXPORT_CONSTANT_ALPHAS(C1, 32f, float)

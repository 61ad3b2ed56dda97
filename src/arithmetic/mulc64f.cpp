// Multiplication by one double for each channel.
#include <olmi/arithmetic.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/table.h"

namespace olmi {
namespace {

// Never inlined, so that all its rounding happens while the caller's ControlScope holds.
template <class Real, bool halfAway, class T>
[[gnu::noinline]] void multiply(Layout layout, RoiSizeL roi, Image<T> dst, Image<const T> src, const double* values) {
  // Doubles go 32 lanes at a time, floats 64.
  mapRows<sizeof(Real) == 8 ? 32 : 64>(
      [](auto x, auto value) {
        // The constant is narrowed to Real before it multiplies, so a float product carries that
        // rounding too. For integers with halfAway even a double product passes through float: to
        // nearest, 2.4999999999 becomes 2.5 there and ends as 3.
        const auto product = to<Real>(x) * to<Real>(value);
        if constexpr (std::is_floating_point_v<T>)
          return to<T>(product);
        else if constexpr (halfAway)
          return toInteger<T, RoundHalfAway>(to<float>(product), 0);
        else
          return toInteger<T, RoundAsSet>(product);
      },
      layout, roi, dst, src, Constant<double>(layout, values));
}

template <class T>
StatusCode mulC64f(Layout layout, const T* src, int64_t srcStep, const double* values, T* dst, int64_t dstStep,
                   RoiSizeL roi, int hint, int mode) {
  if (StatusCode error = firstError(pointers(src, dst, values), size(roi))) return error;
  // Only these two modes replace the rounding direction. With any other the mask is 0 and the
  // caller's direction stays in force, which RoundAsSet in multiply() then follows.
  const bool sets = mode == RoundZero || mode == RoundNear;
  ControlScope rounding(mode == RoundZero ? towardZero : 0, sets ? roundingField : 0);
  // RoundHalfAway takes doubles whatever the hint says; for the other modes the hint chooses
  // between double and float.
  const auto product = mode == RoundHalfAway  ? multiply<double, true, T>
                       : hint == HintAccurate ? multiply<double, false, T>
                                              : multiply<float, false, T>;
  // The function gets region and images as arguments and captures only the product, the layout and
  // the constants, so it isn't tied to the caller's pixels. The ControlScope above has to outlive
  // this call.
  runOrLookUp(
      layout.channels == 1 || ByteTable::isFast(),
      [=](RoiSizeL roi, Image<T> dst, Image<const T> src) { product(layout, roi, dst, src, values); }, roi,
      Image<T>{dst, dstStep}, Image<const T>{src, srcStep}, layout);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The in-place form passes one pointer and one step as both source and destination.
#define MULC64F(L, type, T)                                                                                      \
  StatusCode olmiMulC64f_##type##_##L##R(const T* src, int srcStep, const double* value, T* dst, int dstStep,    \
                                         RoiSize roi, int hint, int roundMode) {                                 \
    return mulC64f(L, src, srcStep, value, dst, dstStep, wide(roi), hint, roundMode);                            \
  }                                                                                                              \
  StatusCode olmiMulC64f_##type##_##L##IR(T* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, \
                                          int roundMode) {                                                       \
    return mulC64f(L, srcDst, srcDstStep, value, srcDst, srcDstStep, wide(roi), hint, roundMode);                \
  }

EXPORT_C1_C3_C4(MULC64F, 8u, uint8_t)
EXPORT_C1_C3_C4(MULC64F, 16u, uint16_t)
EXPORT_C1_C3_C4(MULC64F, 16s, int16_t)
EXPORT_C1_C3_C4(MULC64F, 32f, float)

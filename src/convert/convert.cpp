// Pixels as another type: exact where the type holds them, saturated where not, rounded as asked.
#include <olmi/convert.h>

#include "core/control.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/scale.h"
#include "core/table.h"

namespace olmi {
namespace {

// The checks of a function beside pointers and size. AnyStep takes zero and negative steps as they are.
enum Checks { StepsToo, AnyStep, WidthFirst };

template <class S, class D>
struct Images {
  Layout layout;
  Image<const S> src;
  Image<D> dst;
  RoiSizeL roi;

  StatusCode check(Checks checks) const {
    const StatusCode width = checks == WidthFirst && roi.width <= 0 ? ErrSize : Ok;
    const StatusCode step = checks == AnyStep ? Ok : steps(src.step, dst.step);
    return firstError(width, pointers(src.first, dst.first), size(roi), step);
  }

  // Forms that exist for C1 only name it here, which spares the compiler the code for the other layouts.
  template <class Op>
  StatusCode map(Layout layout, const Op& op) const {
    mapImage<sizeof(S) == 8 ? 32 : 64>(op, layout, roi, dst, src);
    return Ok;
  }
};

template <class S, class D>
Images<S, D> images(Layout layout, const S* src, int srcStep, D* dst, int dstStep, RoiSize roi) {
  return {layout, {src, srcStep}, {dst, dstStep}, wide(roi)};
}

// Integers as anything, without rounding.
template <class S, class D>
StatusCode convert(Checks checks, const Images<S, D>& images) {
  if (StatusCode error = images.check(checks)) return error;
  return images.map(images.layout, [](auto x) {
    if constexpr (std::is_integral_v<D>)
      return packed<D>(x);
    else
      return to<D>(x);
  });
}

// The type in which a scaled value is rounded: signed ones need room to add a half. Unsigned ones don't, but bytes have
// no shifts of their own.
template <class S>
using Exact = std::conditional_t<
    sizeof(S) == 1, int16_t,
    std::conditional_t<std::is_unsigned_v<S>, S, std::conditional_t<sizeof(S) == 2, int32_t, int64_t>>>;

// Integers with a scale factor. Factors above `last` make all results 0, for some types even where rounding could still
// give 1.
template <class S, class D>
StatusCode convertScaled(const Images<S, D>& images, int roundMode, int factor, int last) {
  if (StatusCode error = images.check(AnyStep)) return error;
  const auto run = [&](auto scaled) {
    const auto value = [=](auto x) { return scaled(to<Exact<S>>(x)); };
    runOrLookUp(
        ByteTable::isFast(), [=](RoiSizeL roi, auto dst, auto src) { mapImage(value, C1, roi, dst, src); }, images.roi,
        images.dst, images.src);
  };
  withScale<D>(factor > last ? highest<int> : factor, run, roundMode);
  return Ok;
}

constexpr float toLowest = -INFINITY, toHighest = INFINITY;

// Reals as integers. A NaN counts as an infinity: for int32_t the one of its sign, else `nan`, or `nanHalfAway` where
// halves are rounded away from zero.
template <class S, class D>
StatusCode convertReal(Checks checks, const Images<S, D>& images, int roundMode, int factor, float nan,
                       float nanHalfAway) {
  if (StatusCode error = images.check(checks)) return error;
  const ControlScope noTraps(maskAll);
  withRounding(roundMode, [&](auto mode) {
    constexpr int m = mode.value;
    auto number = [infinity = m == RoundHalfAway ? nanHalfAway : nan]<class V>(V x) {
      return x == x ? x : std::is_same_v<D, int32_t> ? copySign(V(infinity), x) : V(infinity);
    };
    if (factor == 0)
      images.map(images.layout, [=](auto x) { return toInteger<D, m>(number(x)); });
    else
      images.map(C1, [=, scaled = Scaling<S>(factor)](auto x) { return toInteger<D, m>(scaled(number(x))); });
  });
  return Ok;
}

// The largest type has rules of its own for the extreme factors: they look at the sign alone, or not even at that.
StatusCode convertToUnsigned(const Images<float, uint32_t>& images, int roundMode, int factor) {
  if (StatusCode error = images.check(AnyStep)) return error;
  const ControlScope noTraps(maskAll);
  if (factor > 128) return images.map(C1, [](auto x) { return to<uint32_t>(x != x); });
  const bool extreme = factor < -159;
  const float nan = factor == 0 || (roundMode != RoundZero && !extreme) ? toHighest : toLowest;
  return convertReal(AnyStep, images, roundMode, extreme ? lowest<int> : factor, nan, nan);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define PARAMETERS(S, D) const S *src, int srcStep, D *dst, int dstStep, RoiSize roi
#define IMAGES(layout) images(layout, src, srcStep, dst, dstStep, roi)

#define CONVERT(pair, S, D, layout, form, checks) \
  StatusCode olmiConvert_##pair##_##layout##form(PARAMETERS(S, D)) { return convert(checks, IMAGES(layout)); }

CONVERT(8s8u, int8_t, uint8_t, C1, Rs, AnyStep)
CONVERT(8s16u, int8_t, uint16_t, C1, Rs, AnyStep)
CONVERT(8s16s, int8_t, int16_t, C1, R, AnyStep)
CONVERT(8s32u, int8_t, uint32_t, C1, Rs, AnyStep)
CONVERT(8s64f, int8_t, double, C1, R, StepsToo)
CONVERT(16s16u, int16_t, uint16_t, C1, Rs, AnyStep)
CONVERT(16s32u, int16_t, uint32_t, C1, Rs, AnyStep)
CONVERT(16u32u, uint16_t, uint32_t, C1, R, AnyStep)
CONVERT(32s32u, int32_t, uint32_t, C1, Rs, AnyStep)
CONVERT(32s32f, int32_t, float, C1, R, AnyStep)
CONVERT(32u32f, uint32_t, float, C1, R, AnyStep)

#define CONVERT_LAYOUTS(pair, S, D, checks, checksC3C4) \
  CONVERT(pair, S, D, C1, R, checks)                    \
  CONVERT(pair, S, D, C3, R, checksC3C4)                \
  CONVERT(pair, S, D, C4, R, checksC3C4)                \
  CONVERT(pair, S, D, AC4, R, checks)

CONVERT_LAYOUTS(8u16u, uint8_t, uint16_t, StepsToo, WidthFirst)
CONVERT_LAYOUTS(8u16s, uint8_t, int16_t, StepsToo, WidthFirst)
CONVERT_LAYOUTS(8u32s, uint8_t, int32_t, StepsToo, WidthFirst)
CONVERT_LAYOUTS(8u32f, uint8_t, float, StepsToo, WidthFirst)
CONVERT_LAYOUTS(8s32s, int8_t, int32_t, StepsToo, StepsToo)
CONVERT_LAYOUTS(8s32f, int8_t, float, StepsToo, StepsToo)
CONVERT_LAYOUTS(16u8u, uint16_t, uint8_t, StepsToo, WidthFirst)
CONVERT_LAYOUTS(16u32s, uint16_t, int32_t, AnyStep, AnyStep)
CONVERT_LAYOUTS(16u32f, uint16_t, float, StepsToo, WidthFirst)
CONVERT_LAYOUTS(16s8u, int16_t, uint8_t, StepsToo, WidthFirst)
CONVERT_LAYOUTS(16s32s, int16_t, int32_t, AnyStep, AnyStep)
CONVERT_LAYOUTS(16s32f, int16_t, float, StepsToo, StepsToo)
CONVERT_LAYOUTS(32s8u, int32_t, uint8_t, StepsToo, StepsToo)
CONVERT_LAYOUTS(32s8s, int32_t, int8_t, StepsToo, StepsToo)

// With AC4 a NaN gives in every rounding what it gives the others where halves are rounded away from zero.
#define CONVERT_REAL(pair, D, layout, checks, nan, nanHalfAway)                      \
  StatusCode olmiConvert_##pair##_##layout##R(PARAMETERS(float, D), int roundMode) { \
    return convertReal(checks, IMAGES(layout), roundMode, 0, nan, nanHalfAway);      \
  }
#define CONVERT_REAL_LAYOUTS(pair, D, checksC3C4, nan, nanHalfAway) \
  CONVERT_REAL(pair, D, C1, StepsToo, nan, nanHalfAway)             \
  CONVERT_REAL(pair, D, C3, checksC3C4, nan, nanHalfAway)           \
  CONVERT_REAL(pair, D, C4, checksC3C4, nan, nanHalfAway)           \
  CONVERT_REAL(pair, D, AC4, StepsToo, nanHalfAway, nanHalfAway)

CONVERT_REAL_LAYOUTS(32f8u, uint8_t, WidthFirst, toLowest, toHighest)
CONVERT_REAL_LAYOUTS(32f8s, int8_t, StepsToo, toHighest, toHighest)
CONVERT_REAL_LAYOUTS(32f16u, uint16_t, WidthFirst, toLowest, toLowest)
CONVERT_REAL_LAYOUTS(32f16s, int16_t, StepsToo, toHighest, toHighest)

#define CONVERT_REAL_SCALED(pair, S, D, nan, nanHalfAway)                                    \
  StatusCode olmiConvert_##pair##_C1RSfs(PARAMETERS(S, D), int roundMode, int scaleFactor) { \
    return convertReal(AnyStep, IMAGES(C1), roundMode, scaleFactor, nan, nanHalfAway);       \
  }

CONVERT_REAL_SCALED(32f8u, float, uint8_t, toLowest, toHighest)
CONVERT_REAL_SCALED(32f8s, float, int8_t, toLowest, toHighest)
CONVERT_REAL_SCALED(32f16u, float, uint16_t, toLowest, toLowest)
CONVERT_REAL_SCALED(32f16s, float, int16_t, toLowest, toLowest)
CONVERT_REAL_SCALED(32f32s, float, int32_t, toHighest, toHighest)
CONVERT_REAL_SCALED(64f8u, double, uint8_t, toLowest, toHighest)
CONVERT_REAL_SCALED(64f8s, double, int8_t, toLowest, toHighest)
CONVERT_REAL_SCALED(64f16u, double, uint16_t, toLowest, toHighest)
CONVERT_REAL_SCALED(64f16s, double, int16_t, toLowest, toHighest)

StatusCode olmiConvert_32f32u_C1RSfs(PARAMETERS(float, uint32_t), int roundMode, int scaleFactor) {
  return convertToUnsigned(IMAGES(C1), roundMode, scaleFactor);
}
StatusCode olmiConvert_32f32u_C1IRSfs(void* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor) {
  return olmiConvert_32f32u_C1RSfs(static_cast<float*>(srcDst), srcDstStep, static_cast<uint32_t*>(srcDst), srcDstStep,
                                   roi, roundMode, scaleFactor);
}

#define CONVERT_SCALED(pair, S, D, last)                                                     \
  StatusCode olmiConvert_##pair##_C1RSfs(PARAMETERS(S, D), int roundMode, int scaleFactor) { \
    return convertScaled(IMAGES(C1), roundMode, scaleFactor, last);                          \
  }

CONVERT_SCALED(8u8s, uint8_t, int8_t, 8)
CONVERT_SCALED(16u8s, uint16_t, int8_t, 15)
CONVERT_SCALED(16u16s, uint16_t, int16_t, 16)
CONVERT_SCALED(16s8s, int16_t, int8_t, 17)
CONVERT_SCALED(32u8u, uint32_t, uint8_t, 31)
CONVERT_SCALED(32u8s, uint32_t, int8_t, 31)
CONVERT_SCALED(32u16u, uint32_t, uint16_t, 33)
CONVERT_SCALED(32u16s, uint32_t, int16_t, 31)
CONVERT_SCALED(32u32s, uint32_t, int32_t, 32)
CONVERT_SCALED(32s16u, int32_t, uint16_t, 33)
CONVERT_SCALED(32s16s, int32_t, int16_t, 31)

// Linear transforms with a change of type: by a multiplier and an addend, or from one type's whole range to another's.
#include <olmi/convert.h>

#include "core/control.h"
#include "core/copy.h"
#include "core/exports.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/table.h"

namespace olmi {
namespace {

template <class S, class D>
StatusCode check(Image<const S> src, Image<D> dst, RoiSizeL roi) {
  return firstError(pointers(src.first, dst.first), size(roi), steps(src.step, dst.step));
}

// The multiplier's bound is strict: 1 - 2^-53 still counts as 1, while 1 + 2^-52, the next double
// above 1, doesn't. A NaN fails both comparisons and so is never the identity.
bool isIdentity(double multiplier, double addend) {
  return std::fabs(multiplier - 1) < 0x1p-52 && std::fabs(addend) < 0x1p-52;
}

// All rounding is as the caller has set the processor.
template <class Real, class S, class D>
void multiplyAdd(Image<const S> src, Real multiplier, Real addend, Image<D> dst, RoiSizeL roi) {
  auto linear = [=](auto x) {
    // Real sets the precision of the whole computation, and fma rounds product and sum only once.
    // An integer result is then rounded a second time, by toInteger.
    const auto y = fma(to<Real>(x), multiplier, addend);
    if constexpr (std::is_integral_v<D>)
      return toInteger<D, RoundAsSet>(y);
    else
      return to<D>(y);
  };
  // Doubles go 32 at a time instead of 64, as they take twice the room of floats.
  mapImage<sizeof(Real) == 8 ? 32 : 64>(linear, C1, roi, dst, src);
}

template <class S, class D>
StatusCode scaleC(Image<const S> src, double multiplier, double addend, Image<D> dst, RoiSizeL roi, int hint) {
  if (StatusCode error = check(src, dst, roi)) return error;
  // This comes after the check, which has to judge the steps as the caller gave them.
  src = inWholeElements(src);
  dst = inWholeElements(dst);
  // The type of the arguments picks Real: doubles make multiplyAdd compute in double, floats in
  // float.
  auto run = [&](auto m, auto a) {
    // The lambda takes roi, dst and src as parameters that hide the outer ones, so that
    // runOrLookUp can apply it to other images than the caller's. Only m and a are captured.
    runOrLookUp(
        true, [=](RoiSizeL roi, auto dst, auto src) { multiplyAdd(src, m, a, dst, roi); }, roi, dst, src);
  };
  // Float is the quick way, but has 24 bits of precision. An int32_t of 16777217 with multiplier 1
  // and addend 1 gives 16777218 in double; in float, rounding to nearest, it gives 16777216.
  // Double to double ignores the hint, since float would lose digits that the result can hold.
  if (hint == HintAccurate || (std::is_same_v<S, double> && std::is_same_v<D, double>))
    run(multiplier, addend);
  else
    run(float(multiplier), float(addend));
  return Ok;
}

template <class T>
StatusCode copy(Image<const T> src, Image<T> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi))) return error;
  // The width is passed in bytes, for one channel a pixel.
  copyRegion(dst, src, roi.width * sizeof(T), roi.height);
  return Ok;
}

// The whole range of an integer type to 0 ... 255. The accurate way gives the nearest value, the fast way may give the
// one above it.
template <class S>
StatusCode scaleDown(Layout layout, Image<const S> src, Image<uint8_t> dst, RoiSizeL roi, int hint) {
  if (StatusCode error = check(src, dst, roi)) return error;
  using U = std::make_unsigned_t<S>;
  // The distance of the top byte from the bottom: 8 for 16-bit types, 24 for 32-bit ones.
  constexpr int shift = sizeof(S) * 8 - 8;
  // Half of the divisor, added so that the division rounds to nearest. For 16 bits the divisor is
  // 65535 / 255 = 257 and half is 128.
  constexpr U half = highest<U> / 255 / 2;
  // Moves the lowest value to 0 in unsigned arithmetic, where wrapping is harmless: for int16_t,
  // -32768 becomes 0 and 32767 becomes 65535. Unsigned types stay as they are.
  auto fromLowest = [](auto x) { return to<U>(x) - U(lowest<S>); };
  // After the shift at most 255 is left, so the change to the signed type can't alter the value.
  auto topByte = [](auto x) { return packed<uint8_t>(to<std::make_signed_t<S>>(x >> shift)); };
  // x / (highest / 255) is the top byte of x - x / 256.
  auto nearest = [=](auto x) {
    const auto u = fromLowest(x);
    // The right-hand term is (u + half) / 256, with both parts halved first to keep the sum in
    // range. The left sum may wrap, as the subtraction wraps it back. For 16 bits, u = 129 gives
    // 257 - 1 = 256 and thus 1, while u = 128 gives 256 - 1 = 255 and thus 0. For u = 65535 the
    // sum wraps to 127, and 127 - 256 wraps to 65407, whose top byte is 255.
    return topByte(u + half - (((u >> 1) + half / 2) >> 7));  // u + half may need one bit more than there is
  };
  auto fast = [=](auto x) {
    const auto u = fromLowest(x);
    // Half a unit of the top byte is added after the subtraction instead of half the divisor
    // before it. This can't overflow: 65535 gives 65535 - 255 + 128 = 65408. But u = 128 gives 256
    // and thus 1, where nearest gives 0.
    return topByte(u - (u >> 8) + (U(1) << (shift - 1)));
  };
  // Every hint other than HintAccurate means the fast way.
  if (hint == HintAccurate)
    mapImage(nearest, layout, roi, dst, src);
  else
    mapImage(fast, layout, roi, dst, src);
  return Ok;
}

// 0 ... 255 to the whole range of an integer type: the byte repeats in every byte.
template <class D>
StatusCode scaleUp(Layout layout, Image<const uint8_t> src, Image<D> dst, RoiSizeL roi) {
  if (StatusCode error = check(src, dst, roi)) return error;
  using U = std::make_unsigned_t<D>;
  // The factor is 257 for 16 bits, so 0x80 becomes 0x8080. Adding the lowest value as unsigned
  // moves the range down by wrapping: for int16_t, 0 gives -32768, 128 gives 128 and 255 gives
  // 32767.
  auto repeated = [](auto x) { return to<D>(to<U>(x) * U(highest<U> / 255) + U(lowest<D>)); };
  mapImage(repeated, layout, roi, dst, src);
  return Ok;
}

// Equal limits are refused too, since the scaling down divides by their difference.
StatusCode range(float low, float high) { return high - low <= 0 ? ErrScaleRange : Ok; }

// low ... high to 0 ... 255. AC4 limits the pixels first and rounds each step by itself. Not to be inlined: the caller
// may have set the rounding mode for the whole of it.
[[gnu::noinline]] StatusCode scaleDown(Layout layout, Image<const float> src, Image<uint8_t> dst, RoiSizeL roi,
                                       float low, float high) {
  // A bad range is reported before a bad pointer, size or step.
  if (StatusCode error = firstError(range(low, high), check(src, dst, roi))) return error;
  // Not -(factor * low): the compiler would negate a factor, and the product could round the other way.
  const float factor = 255 / (high - low), offset = 0 - factor * low;
  // One fma rounds once before the conversion. With low = -1 and high = 1, factor and offset are
  // both 127.5, so 0 gives 127.5, and the processor's rounding mode decides between 127 and 128.
  auto inOne = [=](auto x) { return toInteger<uint8_t, RoundAsSet>(fma(x, factor, offset)); };
  auto inSteps = [=]<class V>(V x) {
    // The order of the operands matters for a NaN: it fails the comparison and becomes high, so it
    // ends at the upper limit. With the operands swapped it would pass through to the next line
    // and become low.
    x = x < high ? x : V(high);
    x = x > low ? x : V(low);
    return toInteger<uint8_t, RoundAsSet>(x * factor + offset);
  };
  // keepsAlpha tells AC4 from the other layouts.
  if (layout.keepsAlpha)
    mapImage(inSteps, layout, roi, dst, src);
  else
    mapImage(inOne, layout, roi, dst, src);
  return Ok;
}

// 0 ... 255 to low ... high
StatusCode scaleUp(Layout layout, Image<const uint8_t> src, Image<float> dst, RoiSizeL roi, float low, float high) {
  if (StatusCode error = firstError(range(low, high), check(src, dst, roi))) return error;
  const float factor = (high - low) / 255;
  // Product and sum are rounded separately, so the last bit may differ from that of inOne. Either
  // way 0 gives exactly low.
  auto inSteps = [=](auto x) { return to<float>(x) * factor + low; };
  auto inOne = [=](auto x) { return fma(to<float>(x), factor, low); };
  // The choice is the reverse of that in scaleDown: AC4 takes the single fma, the others the two
  // steps.
  if (layout.keepsAlpha)
    mapImage(inOne, layout, roi, dst, src);
  else
    mapImage(inSteps, layout, roi, dst, src);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The shortcut runs before scaleC and its checks. Left empty, it is just an empty statement, and
// the identity is computed like any other transform.
#define SCALE_C(name, S, D, shortcut)                                                                                  \
  StatusCode olmiScaleC_##name##_C1R(const S* src, int srcStep, double multiplier, double addend, D* dst, int dstStep, \
                                     RoiSize roi, int hint) {                                                          \
    shortcut;                                                                                                          \
    return scaleC<S, D>({src, srcStep}, multiplier, addend, {dst, dstStep}, wide(roi), hint);                          \
  }

// The identity is a conversion or a copy, with the checks of that one.
#define IF_IDENTITY \
  if (isIdentity(multiplier, addend)) return
// __VA_OPT__ puts the comma only where further arguments follow, such as a rounding mode. On this
// path the hint has no effect, and real sources are rounded by the mode named in the list below
// rather than by the processor's setting.
#define SCALE_C_OR_CONVERT(name, S, D, form, ...) \
  SCALE_C(name, S, D,                             \
          IF_IDENTITY olmiConvert_##name##_##form(src, srcStep, dst, dstStep, roi __VA_OPT__(, ) __VA_ARGS__))

// Pairs whose conversion exists only with a scale factor pass 0, which leaves the values unscaled.
SCALE_C_OR_CONVERT(8u8s, uint8_t, int8_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(8u16u, uint8_t, uint16_t, C1R)
SCALE_C_OR_CONVERT(8u16s, uint8_t, int16_t, C1R)
SCALE_C_OR_CONVERT(8u32s, uint8_t, int32_t, C1R)
SCALE_C_OR_CONVERT(8u32f, uint8_t, float, C1R)
SCALE_C_OR_CONVERT(8s8u, int8_t, uint8_t, C1Rs)
SCALE_C_OR_CONVERT(8s16u, int8_t, uint16_t, C1Rs)
SCALE_C_OR_CONVERT(8s16s, int8_t, int16_t, C1R)
SCALE_C_OR_CONVERT(8s32s, int8_t, int32_t, C1R)
SCALE_C_OR_CONVERT(8s32f, int8_t, float, C1R)
SCALE_C_OR_CONVERT(16u8u, uint16_t, uint8_t, C1R)
SCALE_C_OR_CONVERT(16u8s, uint16_t, int8_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(16u16s, uint16_t, int16_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(16u32s, uint16_t, int32_t, C1R)
SCALE_C_OR_CONVERT(16u32f, uint16_t, float, C1R)
SCALE_C_OR_CONVERT(16s8u, int16_t, uint8_t, C1R)
SCALE_C_OR_CONVERT(16s8s, int16_t, int8_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(16s16u, int16_t, uint16_t, C1Rs)
SCALE_C_OR_CONVERT(16s32s, int16_t, int32_t, C1R)
SCALE_C_OR_CONVERT(16s32f, int16_t, float, C1R)
SCALE_C_OR_CONVERT(32s8u, int32_t, uint8_t, C1R)
SCALE_C_OR_CONVERT(32s8s, int32_t, int8_t, C1R)
SCALE_C_OR_CONVERT(32s16u, int32_t, uint16_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(32s16s, int32_t, int16_t, C1RSfs, RoundNear, 0)
SCALE_C_OR_CONVERT(32s32f, int32_t, float, C1R)
SCALE_C_OR_CONVERT(32f8u, float, uint8_t, C1R, RoundNear)
SCALE_C_OR_CONVERT(32f8s, float, int8_t, C1R, RoundNear)
SCALE_C_OR_CONVERT(32f16u, float, uint16_t, C1R, RoundNear)
SCALE_C_OR_CONVERT(32f16s, float, int16_t, C1R, RoundNear)
SCALE_C_OR_CONVERT(32f32s, float, int32_t, C1RSfs, RoundNear, 0)

SCALE_C(8u64f, uint8_t, double, )
SCALE_C(8s64f, int8_t, double, )
SCALE_C(16u64f, uint16_t, double, )
SCALE_C(16s64f, int16_t, double, )
SCALE_C(32s64f, int32_t, double, )
SCALE_C(32f64f, float, double, )
SCALE_C(64f8u, double, uint8_t, )
SCALE_C(64f8s, double, int8_t, )
SCALE_C(64f16u, double, uint16_t, )
SCALE_C(64f16s, double, int16_t, )
SCALE_C(64f32s, double, int32_t, )
SCALE_C(64f32f, double, float, )

#define SCALE_C_SAME(type, T, shortcut)                                                                         \
  SCALE_C(type, T, T, shortcut)                                                                                 \
  StatusCode olmiScaleC_##type##_C1IR(T* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, \
                                      int hint) {                                                               \
    return olmiScaleC_##type##_C1R(srcDst, srcDstStep, multiplier, addend, srcDst, srcDstStep, roi, hint);      \
  }
#define SCALE_C_OR_COPY(type, T) SCALE_C_SAME(type, T, IF_IDENTITY copy<T>({src, srcStep}, {dst, dstStep}, wide(roi)))

SCALE_C_OR_COPY(8u, uint8_t)
SCALE_C_OR_COPY(8s, int8_t)
SCALE_C_OR_COPY(16u, uint16_t)
SCALE_C_OR_COPY(16s, int16_t)
SCALE_C_OR_COPY(32s, int32_t)
SCALE_C_OR_COPY(32f, float)
SCALE_C_SAME(64f, double, )

#define SCALE_DOWN(layout, pair, S)                                                                            \
  StatusCode olmiScale_##pair##_##layout##R(const S* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, \
                                            int hint) {                                                        \
    return scaleDown<S>(layout, {src, srcStep}, {dst, dstStep}, wide(roi), hint);                              \
  }
EXPORT_LAYOUTS(SCALE_DOWN, 16u8u, uint16_t)
EXPORT_LAYOUTS(SCALE_DOWN, 16s8u, int16_t)
EXPORT_LAYOUTS(SCALE_DOWN, 32s8u, int32_t)

#define SCALE_UP(layout, pair, D)                                                                                \
  StatusCode olmiScale_##pair##_##layout##R(const uint8_t* src, int srcStep, D* dst, int dstStep, RoiSize roi) { \
    return scaleUp<D>(layout, {src, srcStep}, {dst, dstStep}, wide(roi));                                        \
  }
EXPORT_LAYOUTS(SCALE_UP, 8u16u, uint16_t)
EXPORT_LAYOUTS(SCALE_UP, 8u16s, int16_t)
EXPORT_LAYOUTS(SCALE_UP, 8u32s, int32_t)

#define SCALE_UP_TO_REAL(layout, pair)                                                                             \
  StatusCode olmiScale_##pair##_##layout##R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, \
                                            float low, float high) {                                               \
    return scaleUp(layout, {src, srcStep}, {dst, dstStep}, wide(roi), low, high);                                  \
  }
EXPORT_LAYOUTS(SCALE_UP_TO_REAL, 8u32f)

#define SCALE_REAL_DOWN(layout, pair, scope)                                                                       \
  StatusCode olmiScale_##pair##_##layout##R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, \
                                            float low, float high) {                                               \
    scope;                                                                                                         \
    return scaleDown(layout, {src, srcStep}, {dst, dstStep}, wide(roi), low, high);                                \
  }
EXPORT_C1_C3_C4(SCALE_REAL_DOWN, 32f8u, )
// Long rows are computed with their alpha, which may be anything: it must not set off the caller's traps.
SCALE_REAL_DOWN(AC4, 32f8u, const ControlScope nearestWithoutTraps(maskAll, maskAll | roundingField))

// The exponential and the natural logarithm.
#include <olmi/elementary.h>

#include <bit>
#include <cmath>
#include <numeric>

#include "arith/vector_math.h"
#include "core/control.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/table.h"

namespace olmi {

// The result is exp(x) / 2^scale, rounded to nearest and capped at the type's maximum. It rises
// from 0 to that cap over a short span of x, so a table of 16 entries from base on covers every
// input.
template <class T>
static StatusCode exp(const T* src, int srcStep, T* dst, int dstStep, RoiSizeL roi, Layout layout, int scale) {
  if (StatusCode error = firstError(pointers(src, dst), size(roi), steps(srcStep, dstStep))) return error;
  // Between the last value that gives 0 and the first that gives too much lie fewer than 16, wherever they begin.
  constexpr double ln2 = 0.6931471805599453;
  // The result reaches one half at x = (scale - 1) * ln2, and base lies below that unless the
  // clamp raises it. For int16_t and scale 0 base is -2: the entries run 0, 0, 1, 3 and so on, and
  // reach 32767 at x = 11. The clamp also keeps base + 15 within T.
  const T base = T(std::clamp<double>(std::floor((scale - 1.0) * ln2) - 1, lowest<T>, highest<T> - 15));
  T table[64 / sizeof(T)];
  for (int i = 0; i < int(64 / sizeof(T)); i++)
    table[i] = T(std::min<double>(std::floor(std::exp(base + i % 16 - scale * ln2) + 0.5), highest<T>));
  // Inputs beyond either end of the table take its first or last entry, which holds for them too.
  auto op = [&](auto x) { return lookup16(table, clamp(x, base, base + 15) - base); };
  mapRows<64 / sizeof(T)>(op, layout, roi, Image{dst, dstStep}, Image{src, srcStep});
  return Ok;
}

static StatusCode exp(const float* src, int srcStep, float* dst, int dstStep, RoiSizeL roi, Layout layout) {
  if (StatusCode error = firstError(pointers(src, dst), size(roi), steps(srcStep, dstStep))) return error;
  const ControlScope noTraps(maskAll);
  StatusCode warning = Ok;
  auto op = [&](Floats x) {
    // One comparison passes over vectors without large values. Infinities are left out below, and
    // a NaN fails every comparison, so neither warns. A later vector overwrites the warning of an
    // earlier one.
    if (lanesOf(__builtin_elementwise_abs(x) >= expNormal)) {
      const Lanes over = lanesOf((x > expLargest) & (x < HUGE_VALF));
      const Lanes under = lanesOf((x < -expNormal) & (x > -HUGE_VALF));
      if (over | under) warning = over > under ? WarnOverflow : WarnUnderflow;  // the last lane is the highest bit
    }
    return exp(x);
  };
  mapRows<16>(op, layout, roi, Image{dst, dstStep}, Image{src, srcStep});
  return warning;
}

// The logarithms of whole numbers above 0, times a power of two.
template <class V>
static V scaledLn(V v, float scale) {
  // v = u * 2^k with u between the roots of 1/2 and 2.
  const auto b = bits<int32_t>(v), k = ((b + (0x800000 - 0x3504f2)) >> 23) - 127;
  // The sum in k carries into the exponent once the mantissa is about that of the root of 2. For v
  // = 3 this gives k = 2, u = 0.75 and s = -1/7, and ln 3 = ln 0.75 + 2 ln 2.
  const V u = bits<float>(b - (k << 23)), s = (u - 1.0f) / (u + 1.0f), z = s * s;
  // ln u is the series 2s + 2/3 s^3 + 2/5 s^5 and so on, so q is a polynomial in z, evaluated from
  // the highest power down, with coefficients close to those of the series.
  V q = 0.23762456f;
  for (float c : {0.28525382f, 0.40000597f, 0.6666666f, 2.0f}) q = q * z + c;
  // For v = 1 both s and k are 0, so the result is exactly 0 at any scale.
  return q * (s * scale) + to<float>(k) * (scale * 0.6931472f);
}

template <class T>
static StatusCode ln(const T* src, int srcStep, T* dst, int dstStep, RoiSizeL roi, Layout layout, int scale) {
  if (StatusCode error = firstError(pointers(src, dst), size(roi), steps(srcStep, dstStep))) return error;
  const float factor = std::ldexp(1.0f, -std::max(scale, -32));  // from there on everything but ln 1 is too large
  constexpr T none = std::is_signed_v<T> ? lowest<T> : T(0);
  auto value = [=](auto x) { return x > 0 ? toInteger<T, RoundNear>(scaledLn(to<float>(x), factor), T(0)) : none; };

  StatusCode warning = Ok;
  // The first bad lane of the first vector that has one decides the warning; lanes outside the
  // mask don't count.
  auto map = [&](auto evaluate) {
    auto op = [&](Lanes lanes, auto x) {
      if (const Lanes bad = lanesOf(x <= 0) & lanes; bad && !warning)
        warning = x[std::countr_zero(bad)] == 0 ? WarnLogZero : WarnLogNegative;
      return evaluate(x);
    };
    mapRows<64 / sizeof(T)>(op, layout, roi, Image{dst, dstStep}, Image{src, srcStep});
  };
  if constexpr (sizeof(T) > 1) {
    map(value);
  } else {
    T table[256];
    std::iota(table, table + 256, T(0));
    // The table starts as the identity, so each load yields the 16 inputs whose logarithms then
    // replace them.
    for (int i = 0; i < 256; i += 16) store(table + i, value(load<16>(table + i)));
    map(ByteTable(table));
  }
  return warning;
}

// Goes row by row because the warning is chosen in two ways: within a row a later bad sample
// overrides an earlier one, but among rows the first with a warning wins. If the first such row
// holds -1 and then 0, the result is WarnLogZero.
static StatusCode ln(const float* src, int srcStep, float* dst, int dstStep, RoiSizeL roi, Layout layout) {
  if (StatusCode error = firstError(pointers(src, dst), size(roi), steps(srcStep, dstStep))) return error;
  const ControlScope noTraps(maskAll);
  const Image<float> to{dst, dstStep};
  const Image<const float> from{src, srcStep};
  StatusCode warning = Ok;
  for (int64_t y = 0; y < roi.height; y++) {
    StatusCode ofRow = Ok;
    auto op = [&](Lanes lanes, Floats x) {
      if (const Lanes bad = lanesOf(x <= 0) & lanes)
        ofRow = x[std::bit_width(bad) - 1] == 0 ? WarnLogZero : WarnLogNegative;
      return ln(x);
    };
    mapRows<16>(op, layout, {roi.width, 1}, Image{to.row(y), dstStep}, Image{from.row(y), srcStep});
    if (!warning) warning = ofRow;
  }
  return warning;
}

}  // namespace olmi

using namespace olmi;

#define INTEGER(Name, name, type, T, C)                                                                                \
  StatusCode olmi##Name##_##type##_##C##RSfs(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, int scale) { \
    return name(src, srcStep, dst, dstStep, wide(roi), C, scale);                                                      \
  }                                                                                                                    \
  StatusCode olmi##Name##_##type##_##C##IRSfs(T* srcDst, int step, RoiSize roi, int scale) {                           \
    return name<T>(srcDst, step, srcDst, step, wide(roi), C, scale);                                                   \
  }

// The float functions pass no scale, which selects the float overloads.
#define FAMILY(Name, name, C)                                                                               \
  INTEGER(Name, name, 8u, uint8_t, C)                                                                       \
  INTEGER(Name, name, 16u, uint16_t, C)                                                                     \
  INTEGER(Name, name, 16s, int16_t, C)                                                                      \
  StatusCode olmi##Name##_32f_##C##R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi) { \
    return name(src, srcStep, dst, dstStep, wide(roi), C);                                                  \
  }                                                                                                         \
  StatusCode olmi##Name##_32f_##C##IR(float* srcDst, int step, RoiSize roi) {                               \
    return name(srcDst, step, srcDst, step, wide(roi), C);                                                  \
  }

FAMILY(Exp, exp, C1)
FAMILY(Exp, exp, C3)
FAMILY(Ln, ln, C1)
FAMILY(Ln, ln, C3)

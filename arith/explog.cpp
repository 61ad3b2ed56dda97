// Exponentials and logarithms.
#include <olmi/elementary.h>

#include <bit>

#include "arith/vector_math.h"
#include "core/control.h"
#include "core/round.h"
#include "core/rows.h"

namespace olmi {

template <class T>
static StatusCode checked(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi) {
  return firstError(pointers(src, dst), size(wide(roi)), steps(srcStep, dstStep));
}

template <class T>
static StatusCode exp(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, Layout layout, int scale) {
  if (StatusCode error = checked(src, srcStep, dst, dstStep, roi)) return error;
  // Between the last value that gives 0 and the first that is too large lie fewer than 16.
  constexpr int lanes = 64 / sizeof(T);
  constexpr double ln2 = 0.6931471805599453;
  const T base = T(std::clamp<double>(std::floor((double(scale) - 1) * ln2) - 1, lowest<T>, highest<T> - 15));
  T table[lanes];
  for (int i = 0; i < lanes; i++)
    table[i] = T(std::min<double>(std::floor(std::exp(base + i % 16 - scale * ln2) + 0.5), highest<T>));
  auto op = [&](auto x) { return lookup16(table, clamp(x, base, base + 15) - base); };
  mapRows<lanes>(op, layout, wide(roi), Image{dst, dstStep}, Image{src, srcStep});
  return Ok;
}

static StatusCode exp(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, Layout layout) {
  if (StatusCode error = checked(src, srcStep, dst, dstStep, roi)) return error;
  const ControlScope quiet(maskTraps);
  StatusCode warning = Ok;
  auto op = [&](Floats x) {
    if (lanesOf(vector_math::magnitude(x) >= expNormal)) {
      const Lanes over = lanesOf((x > expLargest) & (x < HUGE_VALF)), under = lanesOf((x < -expNormal) & (x > -HUGE_VALF));
      if (over | under) warning = over > under ? WarnOverflow : WarnUnderflow;
    }
    return exp(x);
  };
  mapRows<16>(op, layout, wide(roi), Image{dst, dstStep}, Image{src, srcStep});
  return warning;
}

// The logarithms of whole numbers above 0, times a power of two.
template <class V>
static V scaledLn(V v, float scale) {
  // v = u * 2^k with u around 1: its fraction ends at the square root of 2.
  const auto b = bits<int32_t>(v), k = ((b + (0x800000 - 0x3504f2)) >> 23) - 127;
  const V u = bits<float>(b - (k << 23)), s = (u - 1.0f) / (u + 1.0f), z = s * s;
  V q = 0.23762456f;
  for (float c : {0.28525382f, 0.40000597f, 0.6666666f, 2.0f}) q = q * z + c;
  return q * (s * scale) + to<float>(k) * (scale * 0.6931472f);
}

template <class T>
static StatusCode ln(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, Layout layout, int scale) {
  if (StatusCode error = checked(src, srcStep, dst, dstStep, roi)) return error;
  const float factor = std::ldexp(1.0f, -std::max(scale, -32));  // more can't matter
  constexpr T none = std::is_signed_v<T> ? lowest<T> : T(0);
  auto value = [=](auto x) { return x > 0 ? toInteger<T, RoundNear>(scaledLn(to<float>(x), factor), T(0)) : none; };
  StatusCode warning = Ok;
  auto watched = [&](auto evaluate) {
    auto op = [&](Lanes lanes, auto x) {
      if (Lanes bad = lanesOf(x <= 0) & lanes; bad && !warning)
        warning = x[std::countr_zero(bad)] ? WarnLogNegative : WarnLogZero;
      return evaluate(x);
    };
    mapRows<64 / sizeof(T)>(op, layout, wide(roi), Image{dst, dstStep}, Image{src, srcStep});
  };
  if constexpr (sizeof(T) == 1) {
    T table[256];
    for (int i = 0; i < 256; i++) table[i] = T(i);
    for (int i = 0; i < 256; i += 16) store(table + i, value(load<16>(table + i)));
    watched([&](auto x) { return lookup(table, x); });
  } else {
    watched(value);
  }
  return warning;
}

static StatusCode ln(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, Layout layout) {
  if (StatusCode error = checked(src, srcStep, dst, dstStep, roi)) return error;
  const ControlScope quiet(maskTraps);
  StatusCode warning = Ok;
  for (int64_t y = 0; y < roi.height; y++) {
    StatusCode last = Ok;
    auto op = [&](Lanes lanes, Floats x) {
      if (const Lanes bad = lanesOf(x <= 0) & lanes)
        last = x[std::bit_width(bad) - 1] == 0 ? WarnLogZero : WarnLogNegative;
      return ln(x);
    };
    mapRows<16>(op, layout, {roi.width, 1}, Image{Image{dst, dstStep}.row(y), dstStep}, Image{Image{src, srcStep}.row(y), srcStep});
    if (!warning) warning = last;
  }
  return warning;
}

}  // namespace olmi

#define INTEGER(Name, name, type, T, C)                                                                       \
  StatusCode olmi##Name##_##type##_##C##RSfs(const T* s, int sStep, T* d, int dStep, RoiSize roi, int scale) { \
    return olmi::name(s, sStep, d, dStep, roi, olmi::C, scale);                                               \
  }                                                                                                           \
  StatusCode olmi##Name##_##type##_##C##IRSfs(T* d, int dStep, RoiSize roi, int scale) {                      \
    return olmi::name<T>(d, dStep, d, dStep, roi, olmi::C, scale);                                            \
  }
#define REAL(Name, name, C)                                                                          \
  StatusCode olmi##Name##_32f_##C##R(const float* s, int sStep, float* d, int dStep, RoiSize roi) { \
    return olmi::name(s, sStep, d, dStep, roi, olmi::C);                                             \
  }                                                                                                  \
  StatusCode olmi##Name##_32f_##C##IR(float* d, int dStep, RoiSize roi) {                            \
    return olmi::name(d, dStep, d, dStep, roi, olmi::C);                                             \
  }
#define FAMILY(Name, name, C)           \
  INTEGER(Name, name, 8u, uint8_t, C)   \
  INTEGER(Name, name, 16u, uint16_t, C) \
  INTEGER(Name, name, 16s, int16_t, C)  \
  REAL(Name, name, C)

FAMILY(Exp, exp, C1)
FAMILY(Exp, exp, C3)
FAMILY(Ln, ln, C1)
FAMILY(Ln, ln, C3)

// The exponential and the natural logarithm.
#include <olmi/elementary.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "core/arithmetic.h"
#include "core/control.h"
#include "core/round.h"
#include "core/table.h"
#include "core/vector_math.h"

namespace olmi {

template <class T>
static StatusCode exp(const Operand<T>& o, int scale) {
  if (StatusCode error = checks(o)) return error;
  const ControlScope noTraps(maskAll);
  // Between the last value that gives 0 and the first that gives too much lie fewer than 16, wherever they begin.
  constexpr double ln2 = 0.6931471805599453;
  const T base = T(std::clamp<double>(std::floor((scale - 1.0) * ln2) - 1, lowest<T>, highest<T> - 15));
  T table[64 / sizeof(T)];
  for (int i = 0; i < int(64 / sizeof(T)); i++)
    table[i] = T(std::min<double>(std::floor(std::exp(base + i % 16 - scale * ln2) + 0.5), highest<T>));
  auto op = [&](auto x) { return lookup16(table, clamp(x, base, base + 15) - base); };
  mapRows<64 / sizeof(T)>(op, o.layout, o.roi, o.dst, o.x);
  return Ok;
}

static StatusCode exp(const Operand<float>& o) {
  if (StatusCode error = checks(o)) return error;
  const ControlScope noTraps(maskAll);
  Floats last = 0;  // the last values of which one has its result out of range
  auto op = [&](Floats x) {
    const Floats size = __builtin_elementwise_abs(x);
    if (lanesOf(size >= expNormal) && lanesOf(((x > expLargest) | (x < -expNormal)) & (size < HUGE_VALF))) last = x;
    return exp(x);
  };
  mapRows<16>(op, o.layout, o.roi, o.dst, o.x);
  const Lanes over = lanesOf((last > expLargest) & (last < HUGE_VALF));
  const Lanes under = lanesOf((last < -expNormal) & (last > -HUGE_VALF));
  return over > under ? WarnOverflow : under ? WarnUnderflow : Ok;  // the last lane is the highest bit
}

// The logarithms of whole numbers above 0, times a power of two.
template <class V>
static V scaledLn(V v, float scale) {
  // v = u * 2^k with u between the roots of 1/2 and 2.
  const auto b = bits<int32_t>(v), k = ((b + (0x800000 - 0x3504f2)) >> 23) - 127;
  const V u = bits<float>(b - (k << 23)), s = (u - 1.0f) / (u + 1.0f), z = s * s;
  V q = 0.23762456f;
  for (float c : {0.28525382f, 0.40000597f, 0.6666666f, 2.0f}) q = q * z + c;
  return q * (s * scale) + to<float>(k) * (scale * 0.6931472f);
}

template <class T>
static StatusCode ln(const Operand<T>& o, int scale) {
  if (StatusCode error = checks(o)) return error;
  const ControlScope nearest(0, roundingField);
  const float factor = std::ldexp(1.0f, -std::clamp(scale, -32, 32));  // beyond, no result changes
  constexpr T none = std::is_signed_v<T> ? lowest<T> : T(0);
  auto value = [=](auto x) { return x > 0 ? toInteger<T, RoundNear>(scaledLn(to<float>(x), factor)) : none; };

  StatusCode warning = Ok;
  auto map = [&](auto evaluate) {
    auto op = [&](Lanes lanes, auto x) {
      if (const Lanes bad = lanesOf(x <= 0) & lanes; bad && !warning)
        warning = x[std::countr_zero(bad)] == 0 ? WarnLogZero : WarnLogNegative;
      return evaluate(x);
    };
    mapRows(op, o.layout, o.roi, o.dst, o.x);
  };
  if constexpr (sizeof(T) > 1) {
    map(value);
  } else {
    map(tableOf(value));
  }
  return warning;
}

// Warns of the last value without a logarithm in the first row that has any.
static StatusCode ln(const Operand<float>& o) {
  if (StatusCode error = checks(o)) return error;
  const ControlScope noTraps(maskAll);
  StatusCode warning = Ok;
  for (int64_t y = 0; y < o.roi.height; y++) {
    StatusCode ofRow = Ok;
    auto op = [&](Lanes lanes, Floats x) {
      if (const Lanes bad = lanesOf(x <= 0) & lanes)
        ofRow = x[std::bit_width(bad) - 1] == 0 ? WarnLogZero : WarnLogNegative;
      return ln(x);
    };
    mapRows<16>(op, o.layout, {o.roi.width, 1}, Image{o.dst.row(y), o.dst.step}, Image{o.x.row(y), o.x.step});
    if (!warning) warning = ofRow;
  }
  return warning;
}

}  // namespace olmi

using namespace olmi;

#define C1_C3(...) EXPORT_IMAGE_OF(C1, __VA_ARGS__) EXPORT_IMAGE_OF(C3, __VA_ARGS__)

EXPORT_ALL_TYPES(C1_C3, Exp, exp)
EXPORT_ALL_TYPES(C1_C3, Ln, ln)

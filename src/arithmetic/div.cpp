// Quotients of two images, or of an image and a constant.
#include <olmi/arithmetic.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "core/arithmetic.h"
#include "core/round.h"

namespace olmi {

// Quotients are computed as reals. The scale factor multiplies the divisors, which changes no digit, and comes to run()
// as a real of a type that is precise enough for T: no quotient near a whole number or a half rounds onto it as long as
// the dividend, times 2^-factor, has 22 bits in a float. Quotients of 8u stay small enough with any factor.
template <class T, class Run>
static StatusCode withScaledDivisors(int64_t factor, Run run) {
  const int exponent = int(std::clamp<int64_t>(factor, -64, 64));  // beyond, no result changes
  if (sizeof(T) == 1 || exponent >= -6)
    return run(std::ldexp(1.f, exponent));
  else
    return run(std::ldexp(1., exponent));
}

// With the least divisor any x but 0 goes beyond its type; it stands in for 0 too. So the processor never divides by 0:
// callers may have it trap that, and lanes that aren't in use hold 0.
template <class T, class V>
static V usable(V divisor) {
  const V least = sizeof(T) == 1 ? 0x1p-16f : 0x1p-32f;
  if constexpr (std::is_signed_v<T>)
    return divisor == 0 ? least : divisor;
  else
    return divisor > least ? divisor : least;
}

// dst = op(x, y), with a warning if any y is 0.
template <int N = 64, class T, class Y, class Op>
static StatusCode mapDivisors(const Operands<T, Y>& o, const Op& op) {
  Lanes zeros = 0;
  const auto watched = [&](Lanes lanes, auto x, auto y) {
    zeros |= lanesOf(y == 0) & lanes;
    return op(x, y);
  };
  map<N>(o, watched, EachChannel);
  return zeros ? WarnDivByZero : Ok;
}

// dst = finish(x / y)
template <class T, class Y, class Finish>
static StatusCode quotients(const Operands<T, Y>& o, int64_t factor, Finish finish) {
  return withScaledDivisors<T>(factor, [&](auto scale) {
    using Real = decltype(scale);
    constexpr int N = sizeof(Real) == 8 ? 32 : 64;
    return mapDivisors<N>(o, [=](auto x, auto y) { return finish(to<Real>(x) / usable<T>(to<Real>(y) * scale)); });
  });
}

// The caller's constants: AC4 has none for alpha.
template <class T>
static std::span<const T> constants(const Operands<T, Values<T>>& o) {
  return {o.y.first, size_t(o.layout.keepsAlpha ? 3 : o.layout.channels)};
}

// Quotients of 8u fit into 32 bits, which leaves nothing to limit before they are rounded.
template <class T, int mode>
inline constexpr auto rounding =
    [](auto quotient) { return sizeof(T) == 1 ? whole<T, mode>(quotient) : toInteger<T, mode>(quotient); };

// Some 16u forms round in two steps: down to 16 bits behind the point, then to nearest. So an odd number and the last
// of these steps below one half go up as well, while an even one and the first step above one half don't.
template <class Y>
static StatusCode quotientsInTwoSteps(const Operands<uint16_t, Y>& o, int factor) {
  if (factor > 16) return clear(o);
  const float scale = std::ldexp(1.f, std::max(factor, -64));
  return mapDivisors(o, [=](auto x, auto y) {
    const auto dividend = to<float>(x), divisor = usable<uint16_t>(to<float>(y) * scale);
    // Where it is near a whole number, the quotient may come out on the wrong side of it. What that leaves of the
    // dividend, which is exact, puts it right.
    constexpr bool isConstant = std::is_same_v<Y, Values<uint16_t>>;
    const auto quotient = isConstant ? dividend * (1 / divisor) : dividend / divisor;
    const auto down = to<int32_t>(quotient < 65535 ? quotient : 65535);
    const auto overHalf = 2 * fma(-to<float>(down), divisor, dividend) - divisor;
    const auto step = bits<float>(bits<int32_t>(divisor * 0x1p-15f) ^ down << 31);  // below 0 for odd numbers
    return packed<uint16_t>(overHalf >= step ? down + 1 : down);
  });
}

// Unlike the other types, 16u has no steps tested, and the size of three or four channels before the pointers.
template <class T, class Y>
static StatusCode checks(const Operands<T, Y>& o) {
  if (std::is_same_v<T, uint16_t>) return firstError(sizeFirst(o), pointers(o), size(o.roi));
  return firstError(pointers(o), size(o.roi), steps(o));
}

template <class T>
static StatusCode divide(const Operands<T, Image<const T>>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  if constexpr (std::is_same_v<T, uint16_t>)
    if (o.layout.keepsAlpha) return quotientsInTwoSteps(o, factor);
  // Larger factors make every result 0, whichever way the processor rounds.
  if (factor > std::numeric_limits<T>::digits) return quotients(o, factor, rounding<T, RoundNear>);
  return quotients(o, factor, rounding<T, RoundAsSet>);
}

static StatusCode divide(const Operands<float, Image<const float>>& o) {
  if (StatusCode error = checks(o)) return error;
  Lanes zeros = 0;
  map(o, [&](Lanes lanes, auto x, auto y) {
    const auto byZero = y == 0;
    zeros |= lanesOf(byZero) & lanes;
    const auto a = bits<uint32_t>(x), b = bits<uint32_t>(y);
    const auto infinite = ((a ^ b) & 0x80000000) | 0x7f800000;
    const auto overZero = ((x != 0) & (x == x)) != 0 ? infinite : decltype(a)(0x7fbfffff);
    const auto divisor = bits<float>(b | (bits<uint32_t>(byZero) & 0x3f800000));  // again never 0, but 1
    return bits<float>(byZero ? overZero : bits<uint32_t>(x / divisor));
  });
  return zeros ? WarnDivByZero : Ok;
}

template <class T>
static StatusCode divideRounded(const Operands<T, Image<const T>>& o, int mode, int factor) {
  const bool known = mode == RoundZero || mode == RoundNear || mode == RoundHalfAway;
  if (StatusCode error = firstError(pointers(o), size(o.roi), steps(o), known ? Ok : ErrRoundMode)) return error;
  return withRounding(mode, [&](auto mode) { return quotients(o, factor, rounding<T, decltype(mode)::value>); });
}

template <class T>
static StatusCode divide(const Operands<T, Values<T>>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  if (std::ranges::count(constants(o), 0)) return ErrDivByZero;
  if (factor > std::numeric_limits<T>::digits) return clear(o);
  if constexpr (sizeof(T) == 2) {
    constexpr bool is16u = std::is_same_v<T, uint16_t>;
    // It never is for AC4, which has three constants for its four channels.
    const bool alike = std::ranges::count(constants(o), *o.y.first) == o.layout.channels;
    if (is16u ? alike : o.layout.channels == 1) {
      const float scale = std::ldexp(1.f, -std::clamp(factor, -64, 64));
      return map(o, [=](auto x, auto y) {
        const auto reciprocal = scale / usable<float>(to<float>(y));
        return toInteger<T, RoundAsSet>(to<float>(x) * reciprocal);
      });
    }
    if constexpr (is16u) return quotientsInTwoSteps(o, factor);
  }
  return quotients(o, factor, rounding<T, RoundAsSet>);
}

static StatusCode divide(const Operands<float, Values<float>>& o) {
  if (StatusCode error = checks(o)) return error;
  if (std::ranges::count(constants(o), 0)) return ErrDivByZero;
  float reciprocals[4];
  std::ranges::transform(constants(o), reciprocals, [](float value) { return 1 / value; });
  auto products = o;
  products.y.first = reciprocals;
  return map(products, [](auto x, auto y) { return x * y; });
}

}  // namespace olmi

using namespace olmi;

EXPORT_ALL_TYPES(EXPORT_IMAGES, Div, divide)
EXPORT_ALL_TYPES(EXPORT_CONSTANTS, DivC, divide)
EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, Div_Round, divideRounded, 8u, uint8_t, Sfs, roundMode, scaleFactor)
EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, Div_Round, divideRounded, 16u, uint16_t, Sfs, roundMode, scaleFactor)
EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, Div_Round, divideRounded, 16s, int16_t, Sfs, roundMode, scaleFactor)

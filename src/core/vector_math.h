// Elementary functions on vectors. A lane's result depends on its value alone and is the same on every machine: the
// polynomials and the order of their operations are fixed, and every fma() is one.
#pragma once

#include <cmath>

#include "core/math.h"
#include "core/shuffle.h"

namespace olmi {

// e^x is a normal number up to the first of these magnitudes, and finite up to the second.
inline constexpr float expNormal = 87.33654f, expLargest = 88.72283f;

struct SineAndCosine {
  Floats sine, cosine;
};

namespace vector_math {

// Where an argument is split, its parts must not depend on the processor's rounding mode.
inline constexpr int nearest = _MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC;

// The first coefficient belongs to the highest power of z.
template <class V, class... C>
inline V polynomial(V z, std::type_identity_t<V> first, C... others) {
  ((first = fma(first, z, V(others))), ...);
  return first;
}

// The sine of a small angle: r + r^3 (c3 + c5 r^2 + c7 r^4 + c9 r^6).
template <class V, class C>
inline V smallSine(V r, C c9, C c7, C c5, C c3) {
  const V z = r * r;
  return fma(polynomial(z, c9, c7, c5, c3) * z, r, r);
}

inline constexpr float pi = 3.1415927f, piMiddle = -8.742278e-8f, piLow = -3.430249e-15f;

// a - multiple * pi, with pi to 72 bits.
inline Floats minusPi(Floats a, Floats multiple) {
  return fma(multiple, -piLow, fma(multiple, -piMiddle, fma(multiple, -pi, a)));
}

// The whole number next to x / pi, and in the sign bit whether it is odd.
struct HalfTurns {
  Floats count;
  Vec<uint32_t, 16> odd;

  explicit HalfTurns(Floats x) {
    const Floats shifted = fma<nearest>(x, 0.31830987f, 12582912.0f);  // 1.5 * 2^23 leaves no room for a fraction
    count = shifted - 12582912.0f;
    odd = bits<uint32_t>(shifted) << 31;
  }
};

inline Vec<uint32_t, 16> signOf(Floats v) { return bits<uint32_t>(v) & 0x80000000; }
inline Floats flip(Floats v, Vec<uint32_t, 16> sign) { return bits<float>(bits<uint32_t>(v) ^ sign); }
inline Floats magnitude(Floats v) { return __builtin_elementwise_abs(v); }

// Angles beyond this many radians take the way round the full turn.
inline constexpr float farAngle = 10000;

// The slow ways, for lanes where the functions below don't hold. These calls keep every register as it is, so that the
// loops around them stay fast. That takes a result in a register: after any other the compiler clears the upper parts
// of all.
#define RARE [[gnu::cold, gnu::no_caller_saved_registers]]
RARE Floats sinFar(Floats x) noexcept;
RARE Floats sinCosFar(Floats x, int quarters) noexcept;  // the sine of x + quarters of a turn
RARE Floats atan2Far(Floats y, Floats x) noexcept;
#undef RARE

// 2^(i / 32) and 2^(i / 1024). The finer table stands one unit in the last place higher, which evens out the error.
struct PowersOf2 {
  float at[32];
  constexpr PowersOf2(long double root, float more) : at() {
    long double power = 1;
    for (float& p : at) p = float(power) * more, power *= root;
  }
};
inline constexpr PowersOf2 powersBy32{1.0218971486541166782L, 1}, powersBy1024{1.0006771306930663567L, 1.0000001f};

// e^x where it is close to the largest number, or below the normal ones. Most of the latter are 0.
inline Floats expFar(Floats x) {
  const auto isZero = x < -103.97208f;
  if (!lanesOf((magnitude(x) >= expNormal) & ~isZero)) return 0;
  const Floats y = x * 1.442695f, k = (y + 12582912.0f) - 12582912.0f;
  const Floats r = (x - k * 0.69314575f) - k * 1.4286068e-6f;
  Floats p = 0.0083811125f;
  for (float c : {0.041917525f, 0.16666326f, 0.4999887f, 1.0000001f, 1.0000001f}) p = p * r + c;
  return isZero ? Floats(0) : timesPowerOf2(p, k);
}

// The logarithm of m from 0.75 to 1.5 as a polynomial of m - 1, highest power first, for 16 intervals that the first
// fraction bits of m choose.
inline constexpr float lnOfMantissa[4][16] = {
    {-0.22675298f, -0.18774626f, -0.15703638f, -0.13255031f, -0.11280335f, -0.09671391f, -0.08348183f, -0.072506845f,
     -0.58567125f, -0.51580566f, -0.45643193f, -0.4056699f, -0.3620275f, -0.32431087f, -0.29155716f, -0.26298428f},
    {0.3324488f, 0.32528093f, 0.31387338f, 0.30018213f, 0.28543493f, 0.27040005f, 0.25555247f, 0.24117836f, 0.1938667f,
     0.23980422f, 0.2732741f, 0.29712823f, 0.31354344f, 0.32419243f, 0.33036837f, 0.3330763f},
    {-0.49998912f, -0.49953112f, -0.4981037f, -0.49554f, -0.4918593f, -0.4871683f, -0.48160842f, -0.47532776f,
     -0.52366877f, -0.5135921f, -0.5072957f, -0.50355303f, -0.50148964f, -0.5004828f, -0.50009066f, -0.5000016f},
    {1.0f, 0.9999898f, 0.99992967f, 0.9997689f, 0.9994619f, 0.9989732f, 0.9982784f, 0.99736285f, 0.9985433f, 0.9992807f,
     0.999676f, 0.999872f, 0.99995875f, 0.9999906f, 0.999999f, 1.0f}};

// For 16 intervals of m from 0.75 to 1.5, which the first fraction bits of m choose: about 1 / m in a few bits, and
// minus its logarithm in two parts. The first part leaves room for whole multiples of ln 2. Next to 1 there is nothing
// to add.
struct Logarithms {
  double inverse[16], high[16], low[16];
  constexpr Logarithms() : inverse(), high(), low() {
    for (int i = 0; i < 16; i++) {
      const double middle = (16.5 + i) / (i < 8 ? 16 : 32);
      inverse[i] = i % 15 ? int(512 / middle) / 512.0 : 1;
      // ln((1 + y) / (1 - y)) = 2 (y + y^3 / 3 + y^5 / 5 ...)
      const long double y = (1 - inverse[i]) / (1.0L + inverse[i]);
      long double power = 2 * y, sum = 0;
      for (int n = 1; n < 40; n += 2) sum += power / n, power *= y * y;
      high[i] = double(int64_t(sum * 0x1p40L)) / 0x1p40;
      low[i] = double(sum - high[i]);
    }
  }
};
inline constexpr Logarithms logarithms;

}  // namespace vector_math

// e^x. Exactly 1 for 0.
inline Floats exp(Floats x) {
  using namespace vector_math;
  // x = k ln 2 + r with k a multiple of 1/1024, so that 2^k comes from two tables and r needs but one term.
  const Floats shifted = fmaTowardZero(x, 1.442695f, 12288.0f), k = shifted - 12288.0f;
  const Floats r = fma<nearest>(k, 1.9046542e-9f, fma<nearest>(k, -0.6931472f, x));
  const auto i = bits<int32_t>(shifted);
  const Floats fraction = x == 0.0f ? Floats(1) : lookup(powersBy32.at, i >> 5) * lookup(powersBy1024.at, i);
  const Floats result = timesPowerOf2(fma(fraction, r, fraction), k);
  const auto far = magnitude(x) >= expNormal, isInfinite = x > expLargest;
  if (!lanesOf(far)) return result;
  const Floats finite = lanesOf(far & ~isInfinite) ? (far ? expFar(x) : result) : result;
  return isInfinite ? Floats(HUGE_VALF) : finite;
}

// The natural logarithm: minus infinity for 0, not a number for negative values.
inline Floats ln(Floats x) {
  using namespace vector_math;
  const Floats m = mantissa(x), d = m - 1.0f;
  const auto i = bits<int32_t>(m) >> 19;
  const Floats p = polynomial(d, lookup(lnOfMantissa[0], i), lookup(lnOfMantissa[1], i), lookup(lnOfMantissa[2], i),
                              lookup(lnOfMantissa[3], i));
  return fma(p, d, exponent(x) * 0.6931472f);
}

// The same for positive numbers that aren't infinite. Almost always as if rounded once.
inline Doubles ln(Doubles x) {
  using namespace vector_math;
  const Doubles m = mantissa(x), e = exponent(x);
  const auto i = bits<int64_t>(m) >> 48;
  const Doubles r = fma(m, lookup(logarithms.inverse, i), -1);
  const Doubles whole = e * 0x1.62e42fefa38p-1 + lookup(logarithms.high, i);  // exact
  const Doubles sum = whole + r, error = whole - sum + r;
  const Doubles low = fma(e, 0x1.ef35793c7673p-45, lookup(logarithms.low, i));
  const Doubles p = polynomial(r, -1.0 / 14, 1.0 / 13, -1.0 / 12, 1.0 / 11, -1.0 / 10, 1.0 / 9, -1.0 / 8, 1.0 / 7,
                               -1.0 / 6, 1.0 / 5, -1.0 / 4, 1.0 / 3, -1.0 / 2);
  return sum + fma(r * r, p, error + low);
}

// Sines and cosines err by up to 3 units in the last place.
inline Floats sin(Floats x) {
  using namespace vector_math;
  const Floats a = magnitude(x);
  const HalfTurns n(a);
  const Floats r = flip(minusPi(a, n.count), n.odd);
  const Floats result = flip(smallSine(r, 2.6057805e-6f, -1.9809602e-4f, 0.008333063f, -0.1666666f), signOf(x));
  const auto near = a <= farAngle;
  return lanesOf(~near) ? (near ? result : sinFar(x)) : result;
}

inline SineAndCosine sinCos(Floats x) {
  using namespace vector_math;
  const Floats a = magnitude(x);
  const HalfTurns n(a);
  const Floats rough = fma(n.count, -piMiddle, fma(n.count, -pi, a)), r = fma(n.count, -piLow, rough);
  // The cosine is the sine of the distance to the odd multiple of pi / 2 on the same side.
  const auto side = signOf(rough);
  const Floats u = minusPi(a, n.count + flip(Floats(0.5f), side));
  auto sine = [](Floats s) { return smallSine(s, 2.6041646e-6f, -1.980916e-4f, 0.008333065f, -0.16666661f); };
  SineAndCosine result{flip(sine(flip(r, n.odd)), signOf(x)), sine(flip(u, side ^ n.odd ^ 0x80000000))};
  result.cosine = a == 0.0f ? Floats(1) : result.cosine;
  const auto near = a <= farAngle;
  if (lanesOf(~near)) {
    result.sine = near ? result.sine : flip(sinCosFar(a, 0), signOf(x));
    result.cosine = near ? result.cosine : sinCosFar(a, 1);
  }
  return result;
}

// More accurate sines and cosines: almost always as if rounded once.
Floats sinHigh(Floats x);
Floats cosHigh(Floats x);

// The angle of the point (x, y), from -pi to pi, with the sign of y.
inline Floats atan2(Floats y, Floats x) {
  using namespace vector_math;
  const Floats ax = magnitude(x), ay = magnitude(y);
  const auto flat = (ay < ax) | (ay == 0.0f);
  // The limit leaves ordinary values alone and makes the quotient of two zeros 0.
  const Floats longer = flat ? ax : ay, t = (flat ? ay : -ax) / (longer > 0x1p-125f ? longer : Floats(0x1p-125f));
  const Floats s = t * t, w = s * s;
  const Floats odd = polynomial(w, -0.01557307f, -0.07444412f, -0.14197528f, -0.33333042f);
  const Floats even = polynomial(w, 0.0027187318f, 0.041934505f, 0.10614863f, 0.19991921f, 1.0f);
  const Floats v = fma(fma(odd, s, even), t, flat ? Floats(0) : Floats(1.5707964f));
  const Floats result = copySign(bits<int32_t>(x) < 0 ? pi - v : v, y);
  // Zeros pass; all else must lie from 2^-125 up to 2^123, and there its bits are in the order of its values.
  const auto bx = bits<uint32_t>(ax), by = bits<uint32_t>(ay);
  const auto near =
      (__builtin_elementwise_max(bx, by) < 0x7d000000) & (__builtin_elementwise_min(bx - 1, by - 1) >= 0xffffff);
  return lanesOf(~near) ? (near ? result : atan2Far(y, x)) : result;
}

// The cosine. Beyond 26 million radians this is the standard function.
Doubles cos(Doubles x);

// The sine of up to a few turns. float(sin(x) / x) is that of the standard function for every float x up to 3 pi, in
// every rounding mode.
Doubles sin(Doubles x);

}  // namespace olmi

// The slow ways, for arguments of extreme size; and the precise functions.
#include "core/vector_math.h"

#include <cmath>

// Newer compilers point out what it costs to keep all registers. That is what these functions are for.
#pragma clang diagnostic ignored "-Wunknown-warning-option"
#pragma clang diagnostic ignored "-Wexcessive-regsave"

namespace olmi {

using namespace vector_math;

namespace {

using Integers = Vec<int32_t, 16>;

// A full turn in 256 steps. Entries for the sine of an angle next to step i: cosineLead is the power of two (or 0) next
// to the step's cosine and cosineRest what is missing; sine and sineRest are the step's sine in two parts.
struct Steps {
  float cosineRest[256], sine[256], sineRest[256], cosineLead[256];

  // The sine (from power = 1) or cosine (from power = 0) of up to an eighth of a turn.
  static constexpr long double series(long double x, int power) {
    long double term = power ? x : 1, sum = 0;
    for (; power < 24; power += 2) sum += term, term *= -x * x / ((power + 1) * (power + 2));
    return sum;
  }
  static constexpr long double sineOf(int i) {
    constexpr long double step = 3.14159265358979323846264L / 128;
    if (i > 256) return sineOf(i - 256);
    if (i > 128) return -sineOf(256 - i);
    if (i > 64) return sineOf(128 - i);
    return i <= 32 ? series(i * step, 1) : series((64 - i) * step, 0);
  }
  constexpr Steps() : cosineRest(), sine(), sineRest(), cosineLead() {
    for (int i = 0; i < 256; i++) {
      const long double s = sineOf(i), c = sineOf(i + 64), size = c < 0 ? -c : c;
      float lead = 1;
      while (lead > 0.01f && size < lead * 0.7071067L) lead /= 2;
      cosineLead[i] = size == 0 ? 0 : c < 0 ? -lead : lead;
      cosineRest[i] = float(c - cosineLead[i]);
      sine[i] = float(s);
      sineRest[i] = float(s - sine[i]);
    }
  }
};
constexpr Steps steps;

// The bits of 1 / (2 pi) from 2^-1 down, after one word of zeros.
constexpr uint32_t inverseTurn[16] = {0,          0x28be60db, 0x9391054a, 0x7f09d5f4,
                                      0x7d4d3770, 0x36d8a566, 0x4f10e410, 0x7f9458ea};

// An angle without its whole turns: step / 256 of a turn + high + low.
struct InTurn {
  Integers step;
  Floats high, low;

  explicit InTurn(Floats x) {
    // |x| = m * 2^(e - 150). Only the 96 bits of 1 / (2 pi) from 2^(149 - e) down matter to the fraction of a turn.
    const auto b = bits<uint32_t>(x);
    const Integers from = to<int32_t>(__builtin_elementwise_max(b >> 23 & 255, Vec<uint32_t, 16>(128))) - 118;
    auto bitsFrom = [&](int i) { return to<uint64_t>(lookup(inverseTurn, (from >> 5) + i)); };
    auto window = [&](int i) { return (bitsFrom(i) << 32 | bitsFrom(i + 1)) << to<uint64_t>(from & 31) >> 32; };
    const Vec<uint64_t, 16> word[] = {window(0), window(1), window(2)};
    const auto m = to<uint64_t>((b & 0x7fffff) | 0x800000), mLow = m & 0xffff, mHigh = m >> 16;
    // Carries from below the last place are left out.
    const auto last = (mLow * (word[2] >> 16) >> 16) + (mHigh * (word[2] & 0xffff) >> 16) + mHigh * (word[2] >> 16);
    const Vec<uint64_t, 16> turns = (m * word[0] << 32) + m * word[1] + last;

    // The fraction in three parts of 23, 23 and 18 bits, each written behind a leading 1.
    const auto sign = signOf(x);
    auto part = [&](uint32_t one, auto fraction) { return bits<float>(sign | one | to<uint32_t>(fraction)); };
    auto none = turns & 0;
    const Floats first = part(0x3f800000, turns >> 41);
    const Floats second = part(0x34000000, turns >> 18 & 0x7fffff) - part(0x34000000, none);
    const Floats third = part(0x28800000, (turns & 0x3ffff) << 5) - part(0x28800000, none);

    const Floats shifted = first + 49152.0f;  // 1.5 * 2^15 leaves room for 1/256
    step = bits<int32_t>(shifted) & 255;
    const Floats rest = first - (shifted - 49152.0f);
    const Floats sum = rest + second, error = (second + (rest - sum)) + third;
    constexpr float turn = 6.2831855f, turnRest = -1.7484555e-7f;
    high = sum * turn;
    low = fma(error, turn, fma(sum, turnRest, fma(sum, turn, -high)));
  }
};

// The sine of an angle near a step. sin and sinCos add up its parts in different orders.
template <bool slopeFirst>
Floats sineNear(Integers step, Floats high, Floats low) {
  const Floats rest = gather(steps.cosineRest, step), sine = gather(steps.sine, step),
               lead = gather(steps.cosineLead, step);
  const Floats z = high * high;
  const Floats sineMore = fma(z, 0.008333292f, -0.16666667f) * z * high, cosineMore = fma(z, 0.041666493f, -0.5f) * z;
  const Floats a = fma(high, lead, sine), b = fma(rest, high, a);
  const Floats errors = fma(rest, high, a - b) + fma(high, lead, sine - a);
  const Floats slope = fma(-high, sine, rest + lead);
  const Floats more = fma(cosineMore, sine, fma(low, slope, gather(steps.sineRest, step)));
  return b + (slopeFirst ? fma(sineMore, slope, more) + errors : more + fma(sineMore, slope, errors));
}

// Not a number for infinite angles.
Floats whereFinite(Floats x, Floats result) { return magnitude(x) < HUGE_VALF ? result : x - x; }

}  // namespace

Floats vector_math::sinFar(Floats x) noexcept {
  const InTurn t(x);
  return whereFinite(x, sineNear<false>(t.step, t.high, t.low));
}

Floats vector_math::sinCosFar(Floats x, int quarters) noexcept {
  const InTurn t(x);
  return whereFinite(x, sineNear<true>((t.step + 64 * quarters) & 255, t.high, t.low));
}

Floats vector_math::atan2Far(Floats y, Floats x) noexcept {
  for (int i = 0; i < 16; i++) y[i] = float(std::atan2(double(y[i]), double(x[i])));
  return y;
}

namespace {

// The sine of x - multiple * pi, for multiples that are halves of small whole numbers.
Floats sineBeyond(Floats x, Floats multiple) {
  const auto m = to<double>(multiple), r = fma(m, -5.126688303189038e-12, fma(m, -3.1415926535846666, to<double>(x)));
  return to<float>(
      smallSine(r, 2.605780638722852e-6, -1.9809602902257352e-4, 0.00833306624608569, -0.1666665955042783));
}

}  // namespace

Floats sinHigh(Floats x) {
  const Floats a = magnitude(x);
  const HalfTurns n(a);
  const Floats result = flip(sineBeyond(a, n.count), n.odd ^ signOf(x));
  const auto near = a <= farAngle;
  return lanesOf(~near) ? (near ? result : sinFar(x)) : result;
}

Floats cosHigh(Floats x) {
  const HalfTurns n(x + 1.5707964f);
  const Floats result = flip(sineBeyond(x, n.count - 0.5f), n.odd);
  const auto near = magnitude(x) <= farAngle;
  if (!lanesOf(~near)) return result;
  const InTurn t(x);
  return near ? result : whereFinite(x, sineNear<false>((t.step + 64) & 255, t.high, t.low));
}

// (sin(u) - u) / u^3 for u^2 = q, up to a quarter of a turn.
static Doubles sineRest(Doubles q) {
  return polynomial(q, -7.37280909726507e-13, 1.6048055576979365e-10, -2.505187912674299e-8, 2.755731658449074e-6,
                    -1.9841269824944275e-4, 0.00833333333328519, -0.16666666666666183);
}

Doubles cos(Doubles x) {
  constexpr double one = 4503599627370496;  // 2^52 leaves no room for a fraction
  const Doubles a = __builtin_elementwise_abs(x), shifted = fmaTowardZero(a, 0.3183098861837907, one);
  const Doubles half = shifted - (one - 0.5);  // |x| lies within pi / 2 of half * pi
  Doubles u = fma(half, 1.224646799147353e-16, fma(half, 3.141592653589793, -a));
  const Doubles q = u * u;
  u = fma(half, 2.165713347843828e-32, u);
  u = bits<double>(bits<uint64_t>(u) ^ bits<uint64_t>(shifted) << 63);
  Doubles result = a < 0x1p-27 ? Doubles(1) : fma(sineRest(q), u * q, u);
  for (int i = 0; i < 8; i++)
    if (!(shifted[i] <= one + 8388606)) result[i] = std::cos(x[i]);
  return result;
}

Doubles sin(Doubles x) {
  constexpr double whole = 6755399441055744;  // 1.5 * 2^52 leaves no room for a fraction
  const Doubles shifted = fma<nearest>(x, 0.3183098861837907, whole), halfTurns = shifted - whole;
  const Doubles r = fma<nearest>(halfTurns, -1.2246467991473532e-16, fma<nearest>(halfTurns, -3.141592653589793, x));
  const Doubles z = r * r, sine = fma<nearest>(sineRest(z), r * z, r);
  return bits<double>(bits<uint64_t>(sine) ^ bits<uint64_t>(shifted) << 63);
}

}  // namespace olmi

/*
 * Checks division of images by images and by constants against references in whole numbers, fixed
 * point or float. checkImages and checkConstants take a pair of functions from FORMS, run them out
 * of place and in place over several widths and compare with what a reference expects. In the
 * image calls the first source is the divisor and the second the dividend. Which reference fits
 * depends on type, channels and, for 16u constants, on whether they are equal. Later tests fix
 * single odd results, floating-point flags, error order and 64-bit steps.
 */
#include <olmi/arithmetic.h>

#include <algorithm>
#include <bit>
#include <cfenv>
#include <climits>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// x * 2^-factor / divisor in whole numbers, rounded in the mode and limited to the type.
template <class T>
static T quotient(T x, T divisor, int factor, int mode) {
  using Limits = std::numeric_limits<T>;
  if (divisor == 0) return x == 0 ? T(0) : x > 0 ? Limits::max() : Limits::min();
  // The limit comes before the negation, which would overflow for INT_MIN. It changes no result:
  // 60 binary places already push a nonzero quotient of 16-bit numbers to 0 or past the type's
  // range, and the shifted values still fit 128 bits.
  factor = std::clamp(factor, -60, 60);
  __int128 above = __int128(std::abs(int(x))) << std::max(-factor, 0);
  __int128 below = __int128(std::abs(int(divisor))) << std::max(factor, 0);
  // Twice the remainder against the divisor finds halves without fractions. For 7 / 2 whole is 3
  // and twice equals below, so RoundNear goes to the even 4; for 5 / 2 it keeps 2, while
  // RoundHalfAway gives 3. RoundZero drops the remainder.
  __int128 whole = above / below, twice = 2 * (above % below);
  if (mode == RoundNear) whole += twice > below || (twice == below && whole % 2);
  if (mode == RoundHalfAway) whole += twice >= below;
  // Rounding worked on magnitudes, so the sign follows it and negative quotients mirror positive
  // ones. The limit comes last: -32768 / -1 is 32768 and ends as 32767.
  if ((x < 0) != (divisor < 0)) whole = -whole;
  return T(std::clamp<__int128>(whole, Limits::min(), Limits::max()));
}

// The same with 16 bits behind the point, as 16u images with alpha and unequal constants have it.
static uint16_t quotientOf16Bits(uint16_t x, uint16_t divisor, int factor) {
  if (divisor == 0) return x == 0 ? 0 : 65535;
  factor = std::clamp(factor, -60, 60) - 16;
  const __int128 fixed = (__int128(x) << std::max(-factor, 0)) / (__int128(divisor) << std::max(factor, 0));
  // Halves go to even, but an odd whole part already goes up from a fraction of 0x7fff. For 49153
  // / 32769 fixed is 98303, or 1 and 0x7fff / 0x10000; adding 2 and 0x7fff makes 131072, so the
  // result is 2 although the quotient is below 1.5.
  return uint16_t(std::min<__int128>((fixed + 2 * (fixed >> 16 & 1) + 0x7fff) >> 16, 65535));
}

static float quotient(float x, float divisor) {
  const uint32_t undefined = 0x7fbfffff;
  // Zero or NaN over a zero of either sign gives one fixed bit pattern. Other numbers over zero go
  // to the plain division and become infinities.
  return divisor == 0 && (x == 0 || x != x) ? std::bit_cast<float>(undefined) : x / divisor;
}

// Numbers of every length, and zeros among them.
template <class T>
static void spread(TestImage<T>& image) {
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width * image.channels; x++)
      if constexpr (std::is_integral_v<T>)
        image.set(x, y, T(image.at(x, y) / (1 << random()() % (sizeof(T) * 8))));
      else if (random()() % 64 == 0)
        image.set(x, y, T(0));
  // From here on was() returns the new values, which the checks need once the image has been
  // divided in place.
  image.remember();
}

// Divides images out of place and in place and compares with expected(x, divisor, last...).
template <class T, class Divide, class InPlace, class Expected, class... Last>
static void checkImages(int channels, bool keepsAlpha, Divide divide, InPlace inPlace, Expected expected,
                        Last... last) {
  for (int width : widths) {
    TestImage<T> src1(width, 2, channels), src2(width, 2, channels), dst(width, 2, channels, 3 * sizeof(T));
    spread(src1), spread(src2);
    // The lambda turns this into the warning when it meets a zero divisor while expectImage runs
    // it, so the comparison with got must come after that call. Alpha returns earlier, so a zero
    // there doesn't count.
    StatusCode status = Ok;
    auto in = [&](const TestImage<T>& image) {
      return [&](int x, int y) {
        if (keepsAlpha && x % 4 == 3) return image.was(x, y);
        if (src1.was(x, y) == 0) status = WarnDivByZero;
        return expected(src2.was(x, y), src1.was(x, y), last...);
      };
    };
    auto got = divide(src1.pixels, src1.step, src2.pixels, src2.step, dst.pixels, dst.step, dst.roi(), last...);
    expectImage(dst, in(dst));
    EXPECT_EQ(status, got);
    EXPECT_EQ(status, inPlace(src1.pixels, src1.step, src2.pixels, src2.step, src2.roi(), last...));
    expectImage(src2, in(src2));
  }
}

// The same for one constant a channel.
template <class T, class Divide, class InPlace, class Expected, class... Last>
static void checkConstants(int channels, bool keepsAlpha, std::vector<T> values, Divide divide, InPlace inPlace,
                           Expected expected, Last... last) {
  // One-channel functions take the constant by value and the others a pointer; the signature of
  // the in-place function decides.
  auto constant = [&] {
    if constexpr (std::is_invocable_v<InPlace, T, T*, int, RoiSize, Last...>)
      return values[0];
    else
      return values.data();
  }();
  for (int width : widths) {
    const int height = width == 261 ? 32 : 4;  // bytes of large regions take another way
    TestImage<T> src(width, height, channels), dst(width, height, channels, 3 * sizeof(T));
    auto in = [&](const TestImage<T>& image) {
      return [&](int x, int y) {
        // Alpha is settled before values is indexed, so three constants are enough there.
        return keepsAlpha && x % 4 == 3 ? image.was(x, y) : expected(src.was(x, y), values[x % channels], last...);
      };
    };
    EXPECT_EQ(Ok, divide(src.pixels, src.step, constant, dst.pixels, dst.step, dst.roi(), last...));
    expectImage(dst, in(dst));
    EXPECT_EQ(Ok, inPlace(constant, src.pixels, src.step, src.roi(), last...));
    expectImage(src, in(src));
  }
}

// Yields two arguments: FORMS(Div_8u_C1, Sfs) becomes olmiDiv_8u_C1RSfs, olmiDiv_8u_C1IRSfs. For
// float the ending stays empty, as there is no factor.
#define FORMS(name, ending) olmi##name##R##ending, olmi##name##IR##ending

static constexpr int factors[] = {INT_MIN, -32, -31, -17, -16, -15, -7, -6, -5, -1, 0, 1, 3, 8, 9, 15, 16, 17, INT_MAX};

static constexpr auto nearest = [](auto x, auto divisor, int factor) {
  return quotient(x, divisor, factor, RoundNear);
};

TEST(Div, RoundsToNearestAndWarnsOfZeros) {
  for (int factor : factors) {
    checkImages<uint8_t>(1, false, FORMS(Div_8u_C1, Sfs), nearest, factor);
    checkImages<uint8_t>(3, false, FORMS(Div_8u_C3, Sfs), nearest, factor);
    checkImages<uint8_t>(4, false, FORMS(Div_8u_C4, Sfs), nearest, factor);
    checkImages<uint8_t>(4, true, FORMS(Div_8u_AC4, Sfs), nearest, factor);
    checkImages<int16_t>(1, false, FORMS(Div_16s_C1, Sfs), nearest, factor);
    checkImages<int16_t>(3, false, FORMS(Div_16s_C3, Sfs), nearest, factor);
    checkImages<int16_t>(4, false, FORMS(Div_16s_C4, Sfs), nearest, factor);
    checkImages<int16_t>(4, true, FORMS(Div_16s_AC4, Sfs), nearest, factor);
    checkImages<uint16_t>(1, false, FORMS(Div_16u_C1, Sfs), nearest, factor);
    checkImages<uint16_t>(3, false, FORMS(Div_16u_C3, Sfs), nearest, factor);
    checkImages<uint16_t>(4, false, FORMS(Div_16u_C4, Sfs), nearest, factor);
    // Larger factors are left out because a zero divisor then departs from the reference:
    // KeepsItsExceptions expects 0 and no warning for 17, not 65535.
    if (factor <= 16) checkImages<uint16_t>(4, true, FORMS(Div_16u_AC4, Sfs), quotientOf16Bits, factor);
  }
  auto real = [](float x, float divisor) { return quotient(x, divisor); };
  checkImages<float>(1, false, FORMS(Div_32f_C1, ), real);
  checkImages<float>(3, false, FORMS(Div_32f_C3, ), real);
  checkImages<float>(4, false, FORMS(Div_32f_C4, ), real);
  checkImages<float>(4, true, FORMS(Div_32f_AC4, ), real);
}

TEST(Div, RoundsAsAsked) {
  for (int factor : factors)
    for (int mode : {RoundZero, RoundNear, RoundHalfAway}) {
      // The mode precedes the factor, as in the library's calls. Here 16u with alpha follows the
      // exact quotient, unlike Div_16u_AC4.
      auto expected = [](auto x, auto divisor, int mode, int factor) { return quotient(x, divisor, factor, mode); };
      checkImages<uint8_t>(1, false, FORMS(Div_Round_8u_C1, Sfs), expected, mode, factor);
      checkImages<uint8_t>(4, true, FORMS(Div_Round_8u_AC4, Sfs), expected, mode, factor);
      checkImages<uint16_t>(3, false, FORMS(Div_Round_16u_C3, Sfs), expected, mode, factor);
      checkImages<uint16_t>(4, true, FORMS(Div_Round_16u_AC4, Sfs), expected, mode, factor);
      checkImages<int16_t>(4, false, FORMS(Div_Round_16s_C4, Sfs), expected, mode, factor);
    }
}

TEST(DivC, DividesOrMultipliesByTheReciprocal) {
  auto reciprocal = [](auto x, auto divisor, int factor) {
    // The reciprocal is rounded to float before it is multiplied, so halves can tip over: 91 / 14
    // is 6.5, but the float nearest to 1 / 14 is slightly too large and the result is 7, not 6.
    const float scale = std::ldexp(1.f, -std::clamp(factor, -60, 60)) / divisor;
    using Limits = std::numeric_limits<decltype(x)>;
    return decltype(x)(std::clamp<double>(std::nearbyint(x * scale), Limits::min(), Limits::max()));
  };
  for (int factor : factors) {
    for (uint8_t value : {1, 14, 61, 255})
      checkConstants<uint8_t>(1, false, {value}, FORMS(DivC_8u_C1, Sfs), nearest, factor);
    checkConstants<uint8_t>(3, false, {7, 26, 30}, FORMS(DivC_8u_C3, Sfs), nearest, factor);
    checkConstants<uint8_t>(4, false, {7, 7, 7, 7}, FORMS(DivC_8u_C4, Sfs), nearest, factor);
    checkConstants<uint8_t>(4, true, {122, 2, 3}, FORMS(DivC_8u_AC4, Sfs), nearest, factor);
    checkConstants<int16_t>(1, false, {-14}, FORMS(DivC_16s_C1, Sfs), reciprocal, factor);
    checkConstants<int16_t>(3, false, {-14, 14, 14}, FORMS(DivC_16s_C3, Sfs), nearest, factor);
    checkConstants<int16_t>(4, false, {14, 14, 14, 14}, FORMS(DivC_16s_C4, Sfs), nearest, factor);
    checkConstants<int16_t>(4, true, {-32768, 1, 3}, FORMS(DivC_16s_AC4, Sfs), nearest, factor);
    checkConstants<uint16_t>(1, false, {14}, FORMS(DivC_16u_C1, Sfs), reciprocal, factor);
    // Equal constants go by the reciprocal and unequal ones by 16-bit fractions; with alpha, equal
    // ones take the fractions too.
    checkConstants<uint16_t>(3, false, {7, 7, 7}, FORMS(DivC_16u_C3, Sfs), reciprocal, factor);
    checkConstants<uint16_t>(3, false, {7, 7, 8}, FORMS(DivC_16u_C3, Sfs), quotientOf16Bits, factor);
    checkConstants<uint16_t>(4, false, {1, 1, 1, 65535}, FORMS(DivC_16u_C4, Sfs), quotientOf16Bits, factor);
    checkConstants<uint16_t>(4, true, {7, 7, 7}, FORMS(DivC_16u_AC4, Sfs), quotientOf16Bits, factor);
  }
  // Multiplying by 1 / value rounds twice, so it may differ from x / value in the last bit.
  auto real = [](float x, float value) { return x * (1 / value); };
  checkConstants<float>(1, false, {3}, FORMS(DivC_32f_C1, ), real);
  checkConstants<float>(3, false, {3, -0.7f, NAN}, FORMS(DivC_32f_C3, ), real);
  checkConstants<float>(4, false, {3, INFINITY, 49, 1}, FORMS(DivC_32f_C4, ), real);
  checkConstants<float>(4, true, {3, 49, 1}, FORMS(DivC_32f_AC4, ), real);
}

TEST(DivC, RoundsAll16uInTwoSteps) {
  std::vector<uint16_t> x(3 * 65536), result(x.size());
  // Each 16-bit number stands three times in a row, so every channel's constant meets every
  // dividend.
  for (size_t i = 0; i < x.size(); i++) x[i] = uint16_t(i / 3);
  for (int factor : {-3, 0, 1})
    for (uint16_t divisor : {2, 3, 1023, 32767}) {
      // The constants differ, which selects the 16-bit fractions; 2 * 32767 + 1 = 65535 just fits
      // the type.
      const uint16_t values[] = {divisor, uint16_t(divisor + 1), uint16_t(2 * divisor + 1)};
      ASSERT_EQ(Ok, olmiDivC_16u_C3RSfs(x.data(), 6 * 65536, values, result.data(), 6 * 65536, {65536, 1}, factor));
      int wrong = 0;
      for (size_t i = 0; i < x.size(); i++) wrong += result[i] != quotientOf16Bits(x[i], values[i % 3], factor);
      EXPECT_EQ(0, wrong) << divisor << " " << factor;
    }
}

// The odd results that callers may have stored.
TEST(Div, KeepsItsExceptions) {
  struct Case {
    uint16_t x, divisor;
    int factor;
    // Expected from three functions for the same operands. They part at halves and just below: 175
    // / 14 is 12.5 and gives 12, 12 and 13.
    uint16_t div, divAC4, divC;
  };
  for (const Case& c : {Case{49153, 32769, 0, 1, 2, 1}, Case{91, 14, 0, 6, 6, 7}, Case{175, 14, 0, 12, 12, 13},
                        Case{9, 0, 17, 65535, 0, 0}}) {
    // The fourth entry is alpha: its divisor of 0 must not matter and its 5 must stay.
    uint16_t x[4] = {c.x, c.x, c.x, 77}, divisor[4] = {c.divisor, c.divisor, c.divisor, 0}, result[4] = {0, 0, 0, 5};
    const bool zero = c.divisor == 0;
    EXPECT_EQ(zero ? WarnDivByZero : Ok, olmiDiv_16u_C1RSfs(divisor, 0, x, 0, result, 0, {1, 1}, c.factor));
    EXPECT_EQ(c.div, result[0]);
    EXPECT_EQ(Ok, olmiDiv_16u_AC4RSfs(divisor, 0, x, 0, result, 0, {1, 1}, c.factor));
    EXPECT_EQ(c.divAC4, result[2]);
    EXPECT_EQ(5, result[3]);
    // A zero constant is an error, not a warning, and the result is then not compared.
    EXPECT_EQ(zero ? ErrDivByZero : Ok, olmiDivC_16u_C1RSfs(x, 0, c.divisor, result, 0, {1, 1}, c.factor));
    if (!zero) EXPECT_EQ(c.divC, result[0]);
  }

  // Everything over the two zeros: bits, since one of the results is a signalling NaN.
  const float x[] = {1, -1, INFINITY, 0, NAN};
  const uint32_t infinite = 0x7f800000, undefined = 0x7fbfffff, minus = 0x80000000;
  for (float zero : {0.f, -0.f}) {
    const float zeros[] = {zero, zero, zero, zero, zero};
    const uint32_t sign = std::signbit(zero) ? minus : 0;
    // An infinity takes the product of both signs, so -1 / -0 is positive, while the undefined
    // pattern is the same for both zeros.
    uint32_t result[5], expected[] = {infinite ^ sign, infinite ^ sign ^ minus, infinite ^ sign, undefined, undefined};
    EXPECT_EQ(WarnDivByZero, olmiDiv_32f_C1R(zeros, 20, x, 20, reinterpret_cast<float*>(result), 20, {5, 1}));
    for (int i = 0; i < 5; i++) EXPECT_EQ(expected[i], result[i]) << x[i] << " / " << zero;
  }
}

// An application may have the processor trap invalid operations; unused lanes must not set it off.
TEST(Div, NeverTraps) {
  std::vector<int16_t> x{1, -1, 0, 5, 7}, divisors{0, 0, 0, 2, 0};
  std::vector<float> real{1, -1, 0, 5, 7}, zeros(5, 0.f);
  // No trap is set here. The flags are sticky, so clearing them first and reading them at the end
  // shows whether any call in between raised one.
  std::feclearexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(WarnDivByZero, olmiDiv_16s_C1IRSfs(divisors.data(), 10, x.data(), 10, {5, 1}, 0));
  EXPECT_EQ(WarnDivByZero, olmiDiv_Round_16s_C1IRSfs(divisors.data(), 10, x.data(), 10, {5, 1}, 2, 0));
  EXPECT_EQ(Ok, olmiDivC_16s_AC4IRSfs(std::vector<int16_t>{3, 4, 5}.data(), x.data(), 10, {1, 1}, 0));
  EXPECT_EQ(Ok, olmiDivC_32f_C1IR(3, real.data(), 20, {5, 1}));
  // Plain float division by these zeros would raise both flags, for 1 / 0 and for 0 / 0.
  EXPECT_EQ(WarnDivByZero, olmiDiv_32f_C1IR(zeros.data(), 20, real.data(), 20, {5, 1}));
  EXPECT_EQ(0, std::fetestexcept(FE_INVALID | FE_DIVBYZERO));
}

TEST(Div, LargeFactorsLeaveNothingInAnyRoundingMode) {
  const uint8_t x = 200, divisor = 1;
  uint8_t result[] = {7, 7};
  // 200 / 512 is 0.39, which would become 1 if the calls followed the processor's rounding mode.
  // The mode is restored before the results are compared, so later tests don't inherit it.
  std::fesetround(FE_UPWARD);
  EXPECT_EQ(Ok, olmiDiv_8u_C1RSfs(&divisor, 1, &x, 1, &result[0], 1, {1, 1}, 9));
  EXPECT_EQ(Ok, olmiDivC_8u_C1RSfs(&x, 1, divisor, &result[1], 1, {1, 1}, 9));
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(0, result[0] + result[1]);
}

TEST(Div, ChecksItsArguments) {
  uint8_t a[4] = {1, 1, 1, 1};
  uint16_t b[4] = {1, 1, 1, 1};
  float c[4] = {1, 1, 1, 1};
  EXPECT_EQ(ErrNullPointer, olmiDiv_8u_C3RSfs(nullptr, 0, a, 0, a, 0, {0, 0}, 0));
  EXPECT_EQ(ErrSize, olmiDiv_8u_C3RSfs(a, 0, a, 0, a, 0, {0, 1}, 0));
  EXPECT_EQ(ErrStep, olmiDiv_8u_C3RSfs(a, 4, a, 0, a, 4, {1, 1}, 0));
  // Here the size is checked before the pointers, while the 8u call above and the 16u call with
  // alpha below do it the other way round.
  EXPECT_EQ(ErrSize, olmiDiv_16u_C3RSfs(nullptr, 0, b, 0, b, 0, {1, 0}, 0));
  EXPECT_EQ(ErrNullPointer, olmiDiv_16u_AC4RSfs(nullptr, 0, b, 0, b, 0, {1, 0}, 0));
  // This function accepts steps of 0; the Div_Round one below rejects them, ahead of the unknown
  // mode 3.
  EXPECT_EQ(Ok, olmiDiv_16u_C3RSfs(b, 0, b, 0, b, 0, {1, 1}, 0));
  EXPECT_EQ(ErrStep, olmiDiv_Round_16u_C3RSfs(b, 0, b, 0, b, 0, {1, 1}, 3, 0));
  EXPECT_EQ(ErrRoundMode, olmiDiv_Round_16u_C3RSfs(b, 8, b, 8, b, 8, {1, 1}, 3, 0));

  const uint8_t zeroLast[] = {2, 3, 0};
  EXPECT_EQ(ErrNullPointer, olmiDivC_8u_C3IRSfs(nullptr, a, 0, {0, 0}, 0));
  EXPECT_EQ(ErrSize, olmiDivC_8u_C3IRSfs(zeroLast, a, 0, {0, 1}, 0));
  EXPECT_EQ(ErrStep, olmiDivC_8u_C3IRSfs(zeroLast, a, 0, {1, 1}, 0));
  EXPECT_EQ(ErrDivByZero, olmiDivC_8u_C3IRSfs(zeroLast, a, 4, {1, 1}, 0));
  // A zero constant is reported here despite the step of 0, whereas the 8u call above names the
  // step first.
  EXPECT_EQ(ErrDivByZero, olmiDivC_16u_C1IRSfs(0, b, 0, {1, 1}, 17));
  EXPECT_EQ(ErrDivByZero, olmiDivC_32f_C1IR(-0.f, c, 4, {1, 1}));
  // The rejected calls must leave the first elements alone, and the accepted one divides 1 by 1.
  EXPECT_EQ(1, a[0] * b[0] * c[0]);
}

TEST(Div, TakesHugeSteps) {
  // With a single row no step is needed to find the next one, so huge and negative steps pass.
  const int64_t step = int64_t(1) << 40;
  int16_t divisor[] = {0, 2}, x[] = {-5, 5};
  EXPECT_EQ(WarnDivByZero, olmiDiv_16s_C1IRSfs_L(divisor, step, x, -step, {2, 1}, 0));
  EXPECT_EQ(-32768, x[0]);
  EXPECT_EQ(2, x[1]);
  EXPECT_EQ(Ok, olmiDivC_16s_C1IRSfs_L(-2, x, step, {2, 1}, 0));
  EXPECT_EQ(16384, x[0]);
  EXPECT_EQ(ErrDivByZero, olmiDivC_16s_C1IRSfs_L(0, x, step, {2, 1}, 0));
  // A height of 0 counts as success here, even with a null pointer, where Div_16u_C3RSfs above
  // reports ErrSize.
  EXPECT_EQ(Ok, olmiDiv_16s_C1IRSfs_L(nullptr, step, x, step, {2, 0}, 0));
}

}  // namespace olmi::test

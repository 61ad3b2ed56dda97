/*
 * Checks exponentials and logarithms of images for results, statuses and their effect on the
 * floating-point environment. Integer images go through checkEveryValue with formulas in long
 * double, while real images are compared with exp and ln of single vectors. Small hand-made images
 * then show which warning wins and which argument error is reported first. The last tests change
 * the traps or the rounding mode of the thread, so they must put them back before anything else
 * runs.
 */
#include <fenv.h>
#include <olmi/elementary.h>

#include "core/vector_math.h"
#include "tests/every_value.h"

namespace olmi::test {

TEST(Exp, IntegersRoundHalvesUp) {
  const auto exact = [](auto x, int factor) {
    // The scale goes into the exponent, as 2^-factor is exp(-factor * ln 2). Scaling afterwards
    // would fail for large x: exp(65535) is infinite even in an 80-bit long double, whatever the
    // factor.
    return std::floor(std::exp(x - factor * 0.693147180559945309417L) + 0.5L);
  };
  checkEveryValue<uint8_t>({FORMS(Exp, 8u, C1), FORMS(Exp, 8u, C3)}, Ok, 0, exact);
  checkEveryValue<uint16_t>({FORMS(Exp, 16u, C1), FORMS(Exp, 16u, C3)}, Ok, 0, exact);
  checkEveryValue<int16_t>({FORMS(Exp, 16s, C1), FORMS(Exp, 16s, C3)}, Ok, 0, exact);
  const uint8_t zero = 0;
  uint8_t half = 7;
  // exp(0) / 2 is exactly 0.5 and must become 1; rounding halves to even would give 0.
  EXPECT_EQ(Ok, olmiExp_8u_C1RSfs(&zero, 1, &half, 1, {1, 1}, 1));
  EXPECT_EQ(1, half);
}

// 16-bit logarithms are computed in single precision.
TEST(Ln, IntegersRoundToNearest) {
  const auto exact = [](auto x, int factor) -> long double {
    // The logarithm of zero is minus infinity, which ends at the lowest value of the type.
    // Negative numbers are expected to give the same.
    if (x <= 0) return std::is_signed_v<decltype(x)> ? -32768 : 0;
    // Limiting the factor to -100 avoids negating INT_MIN. A logarithm other than 0 times 2^100 is
    // far outside the integer types anyway.
    return std::floor(std::ldexp(std::log((long double)(x)), -std::max(factor, -100)) + 0.5L);
  };
  checkEveryValue<uint8_t>({FORMS(Ln, 8u, C1), FORMS(Ln, 8u, C3)}, WarnLogZero, 0, exact);
  checkEveryValue<uint16_t>({FORMS(Ln, 16u, C1), FORMS(Ln, 16u, C3)}, WarnLogZero, 126, exact);
  checkEveryValue<int16_t>({FORMS(Ln, 16s, C1), FORMS(Ln, 16s, C3)}, WarnLogZero, 126, exact);
}

TEST(ExpLn, RealImagesHoldTheVectorFunctions) {
  for (int width : widths)
    for (int channels : {1, 3}) {
      TestImage<float> src(width, 3, channels), dst(width, 3, channels), inPlace(width, 3, channels);
      for (int y = 0; y < 3; y++)
        for (int x = 0; x < width * channels; x++) inPlace.set(x, y, src.at(x, y));
      inPlace.remember();
      (channels == 1 ? olmiExp_32f_C1R : olmiExp_32f_C3R)(src.pixels, src.step, dst.pixels, dst.step, src.roi());
      // The expected value comes from a vector filled with one pixel, so this tests that pixels
      // reach the right places at any width and says nothing about accuracy.
      expectImage(dst, [&](int x, int y) { return exp(Floats(src.at(x, y)))[0]; });
      (channels == 1 ? olmiLn_32f_C1IR : olmiLn_32f_C3IR)(inPlace.pixels, inPlace.step, src.roi());
      expectImage(inPlace, [&](int x, int y) { return ln(Floats(src.at(x, y)))[0]; });
    }
}

// Which of several special values decides.
TEST(ExpLn, Warnings) {
  const float inf = HUGE_VALF;
  struct Real {
    StatusCode expected;
    StatusCode (*function)(float*, int, RoiSize);
    float pixels[2][2];
  };
  // In the exponential cases the last value out of range decides: -100 then 100 is an overflow,
  // 100 then -88 an underflow. For real logarithms it's the last one in the first row that has
  // any. Infinite input gives no warning by itself.
  const Real reals[] = {
      {Ok, olmiExp_32f_C1IR, {{inf, -inf}, {NAN, 88.7f}}},     {WarnOverflow, olmiExp_32f_C1IR, {{-100, 100}, {0, 0}}},
      {WarnUnderflow, olmiExp_32f_C1IR, {{100, 0}, {-88, 1}}}, {Ok, olmiLn_32f_C1IR, {{inf, NAN}, {1, 1e-40f}}},
      {WarnLogZero, olmiLn_32f_C1IR, {{-1, -0.0f}, {-1, -1}}}, {WarnLogNegative, olmiLn_32f_C1IR, {{0, -inf}, {0, 0}}},
  };
  for (const Real& c : reals) {
    Real copy = c;
    EXPECT_EQ(c.expected, c.function(copy.pixels[0], 8, {2, 2})) << &c - reals;
  }
  struct Short {
    StatusCode expected;
    int16_t pixels[2][2];
  };
  for (const Short& c : {Short{Ok, {{1, 2}, {3, 4}}}, Short{WarnLogNegative, {{1, -5}, {0, 0}}},
                         Short{WarnLogZero, {{2, 0}, {-5, -5}}}}) {
    Short copy = c;
    EXPECT_EQ(c.expected, olmiLn_16s_C1IRSfs(copy.pixels[0], 4, {2, 2}, -1));
  }
  uint16_t dark[] = {7, 0};
  EXPECT_EQ(WarnLogZero, olmiLn_16u_C1IRSfs(dark, 4, {2, 1}, 0));
}

TEST(ExpLn, ChecksPointersThenSizesThenSteps) {
  float pixel = 1;
  for (auto function : {olmiExp_32f_C1R, olmiExp_32f_C3R, olmiLn_32f_C1R, olmiLn_32f_C3R}) {
    // The calls are wrong in later respects too, which fixes the order of the checks: this one
    // also has an empty size and zero steps, yet the pointer is reported.
    EXPECT_EQ(ErrNullPointer, function(nullptr, 0, &pixel, 0, {0, 0}));
    EXPECT_EQ(ErrNullPointer, function(&pixel, 0, nullptr, 0, {0, 0}));
    EXPECT_EQ(ErrSize, function(&pixel, 0, &pixel, 0, {1, 0}));
    EXPECT_EQ(ErrSize, function(&pixel, 0, &pixel, 0, {-1, 1}));
    EXPECT_EQ(ErrStep, function(&pixel, 4, &pixel, 0, {1, 1}));
    EXPECT_EQ(ErrStep, function(&pixel, -4, &pixel, 4, {1, 1}));
  }
  uint8_t byte = 1;
  for (auto function : {olmiExp_8u_C1RSfs, olmiLn_8u_C1RSfs}) {
    EXPECT_EQ(ErrNullPointer, function(&byte, 0, nullptr, 0, {0, 0}, 0));
    EXPECT_EQ(ErrSize, function(&byte, 0, &byte, 0, {0, 1}, 0));
    EXPECT_EQ(ErrStep, function(&byte, 0, &byte, 1, {1, 1}, 0));
  }
  EXPECT_EQ(1, pixel);
}

// A caller may have infinities and the like trapped in its own code.
TEST(ExpLn, DontTrap) {
  float pixels[] = {1000, -1000, NAN, 0, -1};
  // Flags left by earlier code have to be cleared first, since one that is already raised could
  // trap as soon as its trap is enabled.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW | FE_UNDERFLOW);
  olmiExp_32f_C1IR(pixels, sizeof pixels, {5, 1});
  olmiLn_32f_C1IR(pixels, sizeof pixels, {5, 1});
  int16_t words[] = {1, 1};
  olmiExp_16s_C1IRSfs(&words[0], 2, {1, 1}, -5000);
  olmiLn_16s_C1IRSfs(&words[1], 2, {1, 1}, 5000);
  // fedisableexcept returns the traps that were enabled until now, so this also shows that the
  // calls gave the caller's traps back.
  EXPECT_EQ(FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW | FE_UNDERFLOW, fedisableexcept(FE_ALL_EXCEPT));
  EXPECT_EQ(32767, words[0]);
  EXPECT_EQ(0, words[1]);
}

TEST(Ln, IntegersAreNearestInEveryRoundingMode) {
  uint16_t pixel = 46630;  // twice its logarithm is 21.499999
  // Rounding up on the way could lift 21.499999 to 21.5 and the result to 22.
  fesetround(FE_UPWARD);
  EXPECT_EQ(Ok, olmiLn_16u_C1IRSfs(&pixel, 2, {1, 1}, -1));
  fesetround(FE_TONEAREST);
  EXPECT_EQ(21, pixel);
}

}  // namespace olmi::test

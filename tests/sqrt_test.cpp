// Sqr and Sqrt.
#include <fenv.h>
#include <olmi/elementary.h>

#include "tests/every_value.h"

namespace olmi::test {

// Each value is squared in 64 bits, since 65535 * 65535 doesn't fit an int, and then scaled to the
// source's own type. The macro runs the same reference over four channel layouts of each integer
// type.
TEST(Sqr, EveryInteger) {
  const auto exact = [](auto x, int factor) {
    return scaledExactly<decltype(x)>(int64_t(x) * x, std::max(factor, -99));
  };
#define CHECK(type, T)                                                                                                 \
  checkEveryValue<T>({FORMS(Sqr, type, C1), FORMS(Sqr, type, C3), FORMS(Sqr, type, C4), FORMS(Sqr, type, AC4)}, Ok, 0, \
                     exact)
  CHECK(8u, uint8_t);
  CHECK(16u, uint16_t);
  CHECK(16s, int16_t);
#undef CHECK
}

TEST(Sqrt, EveryInteger) {
  // A negative value counts as 0. The factor divides by a power of 2, so -3 multiplies the root by
  // 8, and the result is rounded to the nearest integer just once, after scaling. Limiting the
  // factor to 99 either way keeps ldexp in a moderate range.
  const auto exact = [](auto x, int factor) {
    return std::nearbyint(std::ldexp(std::sqrt((long double)(std::max<int>(x, 0))), -std::clamp(factor, -99, 99)));
  };
#define CHECK(type, T, status) \
  checkEveryValue<T>({FORMS(Sqrt, type, C1), FORMS(Sqrt, type, C3), FORMS(Sqrt, type, AC4)}, status, 0, exact)
  CHECK(8u, uint8_t, Ok);
  CHECK(16u, uint16_t, Ok);
  // This is the one type here with negative values, so the call succeeds with a warning.
  CHECK(16s, int16_t, WarnSqrtNegative);
#undef CHECK
}

TEST(SqrSqrt, Reals) {
  const struct {
    Layout layout;
    StatusCode (*function)(const float*, int, float*, int, RoiSize);
    StatusCode (*inPlace)(float*, int, RoiSize);
    float (*exact)(float);
  } cases[] = {
#define CASE(family, L, exact) {L, olmi##family##_32f_##L##R, olmi##family##_32f_##L##IR, exact}
#define SQUARE [](float x) { return x * x; }
      CASE(Sqr, C1, SQUARE), CASE(Sqr, C3, SQUARE), CASE(Sqr, C4, SQUARE),  CASE(Sqr, AC4, SQUARE),
      CASE(Sqrt, C1, sqrtf), CASE(Sqrt, C3, sqrtf), CASE(Sqrt, AC4, sqrtf), {C4, nullptr, olmiSqrt_32f_C4IR, sqrtf},
  };
  for (const auto& c : cases)
    for (int width : widths) {
      TestImage<float> src(width, 3, c.layout.channels), dst(width, 3, c.layout.channels);
      // These go into the middle row as far as it has room. 0x1p64f squares to infinity, and
      // 1e-40f is below the normal floats. In AC4 images -0.0f and -1.0f fall on alpha, as the
      // elements 3 and 7.
      const float special[] = {0.0f, 0x1p64f, 49.0f, -0.0f, HUGE_VALF, 1e-40f, NAN, -1.0f};
      for (int x = 0; x < std::min(8, width * c.layout.channels); x++) src.set(x, 1, special[x]);
      // Makes the special values the ones that was returns, which the reference needs once the
      // in-place call has overwritten src.
      src.remember();
      const bool keepsAlpha = c.layout.keepsAlpha;
      bool negative = false;
      for (int y = 0; y < 3; y++)
        for (int x = 0; x < width * c.layout.channels; x++)
          negative |= c.exact == sqrtf && src.at(x, y) < 0 && !(keepsAlpha && x % 4 == 3);
      // Alpha must stay as the destination had it, so the caller passes dst or, in place, src
      // itself.
      const auto expected = [&](const TestImage<float>& before) {
        return [&](int x, int y) { return keepsAlpha && x % 4 == 3 ? before.was(x, y) : c.exact(src.was(x, y)); };
      };
      if (c.function) {
        ASSERT_EQ(negative ? WarnSqrtNegative : Ok, c.function(src.pixels, src.step, dst.pixels, dst.step, src.roi()));
        expectImage(dst, expected(dst));
      }
      ASSERT_EQ(negative ? WarnSqrtNegative : Ok, c.inPlace(src.pixels, src.step, src.roi()));
      expectImage(src, expected(src));
    }
}

// One and three channels: an odd step counts as the even one below it.
TEST(SqrSqrt, RowsStartAtWholeElements) {
  // A step of 5 acts as 4, so the second row is {9, 16}. Its last root is 4, which squares back to
  // 16.
  uint16_t src[] = {1, 4, 9, 16}, dst[4];
  EXPECT_EQ(Ok, olmiSqrt_16u_C1RSfs(src, 5, dst, 5, {2, 2}, 0));
  EXPECT_EQ(4, dst[3]);
  EXPECT_EQ(Ok, olmiSqr_16u_C1IRSfs(dst, 5, {2, 2}, 0));
  EXPECT_EQ(16, dst[3]);
}

TEST(Sqr, RowsOfRealsStartAnywhere) {
  // The second row begins at byte 5, where a float isn't aligned, so the test goes through memcpy
  // to write and read it.
  uint8_t image[9] = {}, *second = image + 5;
  const float three = 3;
  std::memcpy(second, &three, 4);
  EXPECT_EQ(Ok, olmiSqr_32f_C1IR(reinterpret_cast<float*>(image), 5, {1, 2}));
  float square;
  std::memcpy(&square, second, 4);
  EXPECT_EQ(9, square);
}

TEST(SqrSqrt, ChecksPointersThenSizesThenSteps) {
  float pixel = 4;
  for (auto function : {olmiSqr_32f_C1R, olmiSqr_32f_AC4R, olmiSqrt_32f_C3R}) {
    // An empty size and steps of 0 are wrong as well, yet the null pointer is what gets reported.
    EXPECT_EQ(ErrNullPointer, function(nullptr, 0, &pixel, 0, {0, 0}));
    EXPECT_EQ(ErrNullPointer, function(&pixel, 0, nullptr, 0, {0, 0}));
    EXPECT_EQ(ErrSize, function(&pixel, 0, &pixel, 0, {1, 0}));
    EXPECT_EQ(ErrStep, function(&pixel, 0, &pixel, 4, {1, 1}));
    EXPECT_EQ(ErrStep, function(&pixel, 4, &pixel, -4, {1, 1}));
  }
  EXPECT_EQ(4, pixel);
}

TEST(Sqrt, IntegersAreNearestInEveryRoundingMode) {
  const uint16_t src = 65504;  // 8 times its root is 2047.4999
  uint16_t dst;
  // Rounded upward to a float, the root would be 255.9375 and 8 times that 2047.5, which upward
  // rounding turns into 2048.
  fesetround(FE_UPWARD);
  olmiSqrt_16u_C1RSfs(&src, 2, &dst, 2, {1, 1}, -3);
  // The mode belongs to the thread, so it is put back before anything else runs.
  fesetround(FE_TONEAREST);
  EXPECT_EQ(2047, dst);
}

TEST(Sqrt, DoesntTrap) {
  float pixels[] = {-1, NAN, HUGE_VALF, -HUGE_VALF};
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID);
  EXPECT_EQ(WarnSqrtNegative, olmiSqrt_32f_C1IR(pixels, sizeof pixels, {4, 1}));
  // Returns the traps that were enabled until now: FE_INVALID must still be among them, so a
  // function that switches traps off has to restore them.
  EXPECT_EQ(FE_INVALID, fedisableexcept(FE_ALL_EXCEPT));
}

}  // namespace olmi::test

/*
 * Tests the multiplication of images by double constants, one for each channel, into a second
 * image and in place. Results are compared with products computed here in double or single
 * precision, as the hint and the mode decide. Fixed cases then cover halves, NaN, overflow and the
 * caller's rounding mode, and the last test covers the argument checks. The rounding mode belongs
 * to the whole thread, so code that changes it sets it back to nearest.
 */
#include <olmi/arithmetic.h>

#include <algorithm>
#include <cfenv>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// One product, with each rounding done by the processor in the mode that is asked for.
template <class Real, class T>
static T product(T x, double value, int mode) {
  std::fesetround(mode == RoundZero ? FE_TOWARDZERO : FE_TONEAREST);
  // Volatile keeps the conversion and the product from being computed before the mode is set; the
  // conversion of the constant rounds too.
  volatile Real factor = Real(value), product = Real(x) * factor;
  volatile float narrow = float(product);
  // Halves away from zero are judged after narrowing to float, so 2.4999999 turns into 2.5 and
  // then 3.
  volatile double whole = mode == RoundHalfAway ? std::round(narrow) : std::nearbyint(product);
  std::fesetround(FE_TONEAREST);
  // The clamp must come before the cast, as converting a double outside the range of T is
  // undefined.
  if constexpr (std::is_floating_point_v<T>)
    return narrow;
  else
    return T(std::clamp(double(whole), double(std::numeric_limits<T>::min()), double(std::numeric_limits<T>::max())));
}

template <class T>
using MulC64f = StatusCode (*)(const T*, int, const double*, T*, int, RoiSize, int, int);
template <class T>
using MulC64fInPlace = StatusCode (*)(T*, int, const double*, RoiSize, int, int);

template <class T>
static void check(int channels, MulC64f<T> multiply, MulC64fInPlace<T> inPlace) {
  const double values[] = {0.37, 2.5, std::is_unsigned_v<T> ? 1e6 : -1.7500000001, 0.5};
  for (int width : widths)
    for (int mode : {0, 1, 2, 3})
      for (int hint : {0, 2}) {
        const int height = width == 261 ? 32 : 4;  // bytes of large regions take another way
        TestImage<T> src(width, height, channels), dst(width, height, channels, 3);
        // Reads the source through was, because the second comparison runs after the in-place call
        // has overwritten src.
        auto expected = [&](int x, int y) {
          const double value = values[x % channels];
          return hint == HintAccurate || mode == RoundHalfAway ? product<double>(src.was(x, y), value, mode)
                                                               : product<float>(src.was(x, y), value, mode);
        };
        EXPECT_EQ(Ok, multiply(src.pixels, src.step, values, dst.pixels, dst.step, src.roi(), hint, mode));
        expectImage(dst, expected);
        EXPECT_EQ(Ok, inPlace(src.pixels, src.step, values, src.roi(), hint, mode));
        expectImage(src, expected);
      }
}

#define CHECK_LAYOUTS(T, type)                                      \
  check<T>(1, olmiMulC64f_##type##_C1R, olmiMulC64f_##type##_C1IR); \
  check<T>(3, olmiMulC64f_##type##_C3R, olmiMulC64f_##type##_C3IR); \
  check<T>(4, olmiMulC64f_##type##_C4R, olmiMulC64f_##type##_C4IR);

TEST(MulC64f, RoundsAsAsked){CHECK_LAYOUTS(uint8_t, 8u) CHECK_LAYOUTS(uint16_t, 16u) CHECK_LAYOUTS(int16_t, 16s)
                                 CHECK_LAYOUTS(float, 32f)}

TEST(MulC64f, FollowsThePrecisionAndTheCaller) {
  struct Case {
    int16_t x;
    double value;
    int hint, mode, caller;
    int16_t expected;
  };
  // In double precision 0.50000002 lies above the half and gives 1; as a float it is exactly 0.5,
  // which goes to the even 0.
  const Case cases[] = {
      {1, 0.50000002, 2, RoundNear, FE_TONEAREST, 1},
      {1, 0.50000002, 0, RoundNear, FE_TONEAREST, 0},
      {1, 2.4999999, 2, RoundHalfAway, FE_TONEAREST, 3},  // a half in single precision
      {5, 0.5, 0, RoundNear, FE_UPWARD, 2},
      {5, 0.5, 0, 7, FE_UPWARD, 3},  // no mode of the table: the caller's
      {1, NAN, 0, RoundNear, FE_TONEAREST, -32768},
      {1, NAN, 0, RoundHalfAway, FE_TONEAREST, 0},
      {1, 1e300, 0, RoundNear, FE_TONEAREST, 32767},
      {1, -1e300, 2, RoundNear, FE_TONEAREST, -32768},
  };
  for (const Case& c : cases) {
    int16_t x = c.x;
    std::fesetround(c.caller);
    EXPECT_EQ(Ok, olmiMulC64f_16s_C1IR(&x, 2, &c.value, {1, 1}, c.hint, c.mode));
    EXPECT_EQ(c.caller, std::fegetround());
    // Nearest again, or the upward mode of a case would reach the tests that follow.
    std::fesetround(FE_TONEAREST);
    EXPECT_EQ(c.expected, x) << c.x << " * " << c.value << " hint " << c.hint << " mode " << c.mode;
  }
}

// A null pointer is reported even when the width is 0 as well. A step of 0 passes for a single
// pixel.
TEST(MulC64f, ChecksPointersThenSize) {
  uint8_t pixel = 1;
  const double value = 2;
  EXPECT_EQ(ErrNullPointer, olmiMulC64f_8u_C1IR(nullptr, 1, &value, {0, 1}, 0, 0));
  EXPECT_EQ(ErrNullPointer, olmiMulC64f_8u_C1IR(&pixel, 1, nullptr, {0, 1}, 0, 0));
  EXPECT_EQ(ErrSize, olmiMulC64f_8u_C1IR(&pixel, 1, &value, {0, 1}, 0, 0));
  EXPECT_EQ(Ok, olmiMulC64f_8u_C1IR(&pixel, 0, &value, {1, 1}, 0, 0));
}

}  // namespace olmi::test

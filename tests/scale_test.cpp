// Scale and ScaleC against the formulas, pixel by pixel.
#include <olmi/convert.h>

#include <algorithm>
#include <cfenv>
#include <cmath>
#include <limits>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// A real result as D, rounded as the processor is set. What is not a number becomes the lowest value.
template <class D, class Real>
D stored(Real y) {
  // For a floating-point D the integer limits don't apply: a NaN stays NaN, and a double too large
  // for float becomes infinity.
  if constexpr (std::is_floating_point_v<D>) return D(y);
  constexpr double lo = std::numeric_limits<D>::lowest(), hi = std::numeric_limits<D>::max();
  // NaN is tested on its own because it passes through clamp unchanged, and converting it to an
  // integer is undefined. Clamping comes after nearbyint, so the cast only sees whole numbers in
  // range: -293.1 becomes -293 and is stored as 0 in uint8_t, or -128 in int8_t.
  return y != y ? std::numeric_limits<D>::lowest() : D(std::clamp<double>(std::nearbyint(y), lo, hi));
}

// S and D are deduced from the function pointer, so a call names just the function, and both the
// images and the expected formula follow from its signature.
template <class S, class D>
void checkScaleC(StatusCode (*function)(const S*, int, double, double, D*, int, RoiSize, int)) {
  // The constants separate float from double arithmetic. In float, 0.50000001 becomes 0.5 and 1e39
  // becomes infinity, so a source value of 0 gives 0 in double but NaN in float, stored as the
  // lowest integer. The factor -300.1 drives narrow types into saturation, and the NaN addend
  // makes all results NaN.
  const std::pair<double, double> cases[] = {{0.5, 0}, {1.0000001, 0.50000001}, {-300.1, 7}, {1e39, 0}, {1, NAN}};
  for (const auto& constants : cases)
    for (int hint : {0, 2})
      for (int width : {1, 17, 64, 261}) {
        const double m = constants.first, a = constants.second;
        TestImage<S> src(width, 5, 1);
        TestImage<D> dst(width, 5, 1);
        fillWithRange(src);
        ASSERT_EQ(Ok, function(src.pixels, src.step, m, a, dst.pixels, dst.step, src.roi(), hint));
        // Double arithmetic is expected with the accurate hint, and also without it when both
        // sides are double. Otherwise value and constants are narrowed to float first, so a large
        // int32_t may lose low bits before the multiplication.
        const bool accurate = hint == HintAccurate || (std::is_same_v<S, double> && std::is_same_v<D, double>);
        SCOPED_TRACE(testing::Message() << m << " * x + " << a << ", hint " << hint);
        expectImage(dst, [&](int x, int y) {
          const S value = src.at(x, y);
          return accurate ? stored<D>(std::fma(double(value), m, a))
                          : stored<D>(std::fma(float(value), float(m), float(a)));
        });
      }
}

// Covers the 49 pairings of seven element types as source and destination.
TEST(ScaleC, MultipliesAndAddsInOneRounding) {
  checkScaleC(olmiScaleC_8u_C1R);
  checkScaleC(olmiScaleC_8u8s_C1R);
  checkScaleC(olmiScaleC_8u16u_C1R);
  checkScaleC(olmiScaleC_8u16s_C1R);
  checkScaleC(olmiScaleC_8u32s_C1R);
  checkScaleC(olmiScaleC_8u32f_C1R);
  checkScaleC(olmiScaleC_8u64f_C1R);
  checkScaleC(olmiScaleC_8s8u_C1R);
  checkScaleC(olmiScaleC_8s_C1R);
  checkScaleC(olmiScaleC_8s16u_C1R);
  checkScaleC(olmiScaleC_8s16s_C1R);
  checkScaleC(olmiScaleC_8s32s_C1R);
  checkScaleC(olmiScaleC_8s32f_C1R);
  checkScaleC(olmiScaleC_8s64f_C1R);
  checkScaleC(olmiScaleC_16u8u_C1R);
  checkScaleC(olmiScaleC_16u8s_C1R);
  checkScaleC(olmiScaleC_16u_C1R);
  checkScaleC(olmiScaleC_16u16s_C1R);
  checkScaleC(olmiScaleC_16u32s_C1R);
  checkScaleC(olmiScaleC_16u32f_C1R);
  checkScaleC(olmiScaleC_16u64f_C1R);
  checkScaleC(olmiScaleC_16s8u_C1R);
  checkScaleC(olmiScaleC_16s8s_C1R);
  checkScaleC(olmiScaleC_16s16u_C1R);
  checkScaleC(olmiScaleC_16s_C1R);
  checkScaleC(olmiScaleC_16s32s_C1R);
  checkScaleC(olmiScaleC_16s32f_C1R);
  checkScaleC(olmiScaleC_16s64f_C1R);
  checkScaleC(olmiScaleC_32s8u_C1R);
  checkScaleC(olmiScaleC_32s8s_C1R);
  checkScaleC(olmiScaleC_32s16u_C1R);
  checkScaleC(olmiScaleC_32s16s_C1R);
  checkScaleC(olmiScaleC_32s_C1R);
  checkScaleC(olmiScaleC_32s32f_C1R);
  checkScaleC(olmiScaleC_32s64f_C1R);
  checkScaleC(olmiScaleC_32f8u_C1R);
  checkScaleC(olmiScaleC_32f8s_C1R);
  checkScaleC(olmiScaleC_32f16u_C1R);
  checkScaleC(olmiScaleC_32f16s_C1R);
  checkScaleC(olmiScaleC_32f32s_C1R);
  checkScaleC(olmiScaleC_32f_C1R);
  checkScaleC(olmiScaleC_32f64f_C1R);
  checkScaleC(olmiScaleC_64f8u_C1R);
  checkScaleC(olmiScaleC_64f8s_C1R);
  checkScaleC(olmiScaleC_64f16u_C1R);
  checkScaleC(olmiScaleC_64f16s_C1R);
  checkScaleC(olmiScaleC_64f32s_C1R);
  checkScaleC(olmiScaleC_64f32f_C1R);
  checkScaleC(olmiScaleC_64f_C1R);
}

TEST(ScaleC, RoundsAsTheCallerHasSetTheProcessor) {
  // The products are 2.7 and -2.7. Truncation gives 2 and -2, while rounding to nearest would give
  // 3 and -3, and rounding down would give -3 for the second.
  int16_t pixels[] = {3, -3};
  std::fesetround(FE_TOWARDZERO);
  EXPECT_EQ(Ok, olmiScaleC_16s_C1IR(pixels, 4, 0.9, 0, {2, 1}, 0));
  EXPECT_EQ(FE_TOWARDZERO, std::fegetround());
  // The mode is global to the thread, so it is put back before the results are compared. EXPECT
  // rather than ASSERT above ensures that this line is reached after a failure.
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(2, pixels[0]);
  EXPECT_EQ(-2, pixels[1]);
}

TEST(ScaleC, GoesByWholeElementsFromRowToRow) {
  const int16_t src[] = {1, 2, 3, 4};
  int32_t dst[4] = {};
  // The steps are in bytes and not multiples of the element size. 5 bytes hold two whole int16_t
  // and 11 bytes two whole int32_t, so the second row reads src[2] = 3 and writes 6 to dst[2].
  EXPECT_EQ(Ok, olmiScaleC_16s32s_C1R(src, 5, 2, 0, dst, 11, {1, 2}, 0));
  EXPECT_EQ(2, dst[0]);
  EXPECT_EQ(6, dst[2]);
}

TEST(ScaleC, ChecksItsArgumentsUnlessItIsTheIdentity) {
  uint8_t a[2] = {7, 8}, b[2] = {};
  int16_t words[2];
  double reals[2] = {1, 2};
  // The width is 0 here as well, so the null pointer has to be reported ahead of the size.
  EXPECT_EQ(ErrNullPointer, olmiScaleC_8u_C1R(a, 0, 2, 0, nullptr, 0, {0, 1}, 0));
  EXPECT_EQ(ErrSize, olmiScaleC_8u_C1R(a, 0, 2, 0, b, 0, {1, 0}, 0));
  EXPECT_EQ(ErrStep, olmiScaleC_8u_C1R(a, 2, 2, 0, b, 0, {2, 1}, 0));
  // This factor is the next double above 1. It doesn't count as the identity, so the zero steps
  // are refused.
  EXPECT_EQ(ErrStep, olmiScaleC_8u_C1R(a, 0, 1 + 0x1p-52, 0, b, 0, {2, 1}, 0));

  // The identity checks what a copy or a conversion checks.
  EXPECT_EQ(Ok, olmiScaleC_8u_C1R(a, 0, 1, 0x1p-53, b, 0, {2, 1}, 0));
  // An addend as small as 0x1p-53 still counts as the identity, which accepts zero steps for this
  // type, and the copy reaches the second pixel.
  EXPECT_EQ(8, b[1]);
  EXPECT_EQ(ErrNullPointer, olmiScaleC_8u_C1R(a, 0, 1, 0, nullptr, 0, {2, 1}, 0));
  // 2^24 + 1 is the first positive integer that float can't hold, so it survives only if the
  // identity skips float arithmetic, even without the accurate hint.
  int32_t exact = 16777217;
  EXPECT_EQ(Ok, olmiScaleC_32s_C1IR(&exact, 0, 1, 0, {1, 1}, 0));
  EXPECT_EQ(16777217, exact);
  // A conversion between types does check the steps, and so does the double version below, unlike
  // the 8-bit copy above.
  EXPECT_EQ(ErrStep, olmiScaleC_8u16s_C1R(a, 0, 1, 0, words, 0, {2, 1}, 0));
  EXPECT_EQ(ErrStep, olmiScaleC_64f_C1IR(reals, 0, 1, 0, {2, 1}, 0));
}

// More is deduced from the function pointer alone. type_identity_t keeps the trailing arguments
// out of deduction, so a plain 0 or a float converts to the parameter's type.
template <class S, class D, class Expected, class... More>
void checkScale(Layout layout, Expected expected, StatusCode (*function)(const S*, int, D*, int, RoiSize, More...),
                std::type_identity_t<More>... more) {
  for (int width : widths) {
    TestImage<S> src(width, 2, layout.channels);
    TestImage<D> dst(width, 2, layout.channels);
    fillWithRange(src);
    ASSERT_EQ(Ok, function(src.pixels, src.step, dst.pixels, dst.step, src.roi(), more...));
    // Here x counts channel elements, not pixels, so x % 4 == 3 is the fourth channel, which must
    // keep what the destination held before the call.
    expectImage(
        dst, [&](int x, int y) { return layout.keepsAlpha && x % 4 == 3 ? dst.was(x, y) : D(expected(src.at(x, y))); });
  }
}

// __VA_OPT__ drops the comma when no extra argument is given, as for the widening functions, which
// take no hint.
#define CHECK_SCALE(pair, expected, ...)                                       \
  checkScale(C1, expected, olmiScale_##pair##_C1R __VA_OPT__(, ) __VA_ARGS__); \
  checkScale(C3, expected, olmiScale_##pair##_C3R __VA_OPT__(, ) __VA_ARGS__); \
  checkScale(C4, expected, olmiScale_##pair##_C4R __VA_OPT__(, ) __VA_ARGS__); \
  checkScale(AC4, expected, olmiScale_##pair##_AC4R __VA_OPT__(, ) __VA_ARGS__)

TEST(Scale, MapsTheRangeOfAnIntegerType) {
  // Works on signed values with shifts only. For 16 bits, 32767 gives (32767 - 127) >> 8 = 127,
  // plus 128 is 255. It can be one off the nearest value: -1 gives 128, where the accurate formula
  // gives 32767 / 257 = 127.498, so 127.
  const auto fast = [](int64_t x, int bits) { return ((x - (x >> 8)) >> (bits - 8)) + 128; };
  const auto nearest = [](double fromLowest, int bits) {
    return std::nearbyint(fromLowest * 255 / (std::exp2(bits) - 1));
  };
  CHECK_SCALE(
      16s8u, [=](int x) { return fast(x, 16); }, 0);
  // Subtracting 32768 moves the unsigned range onto the signed one, so the same formula serves
  // both.
  CHECK_SCALE(
      16u8u, [=](int x) { return fast(x - 32768, 16); }, 0);
  CHECK_SCALE(
      32s8u, [=](int x) { return fast(x, 32); }, 0);
  CHECK_SCALE(
      16s8u, [=](int x) { return nearest(x + 32768, 16); }, HintAccurate);
  CHECK_SCALE(
      16u8u, [=](int x) { return nearest(x, 16); }, HintAccurate);
  // Adding a double constant avoids the int overflow that adding 2^31 as an integer would risk.
  CHECK_SCALE(
      32s8u, [=](int x) { return nearest(x + 0x1p31, 32); }, HintAccurate);
  // 257 is 65535 / 255, so 0 and 255 land exactly on the ends of the range. Likewise 16843009 is
  // (2^32 - 1) / 255, and its products need int64_t.
  CHECK_SCALE(8u16u, [](int x) { return x * 257; });
  CHECK_SCALE(8u16s, [](int x) { return x * 257 - 32768; });
  CHECK_SCALE(8u32s, [](int64_t x) { return x * 16843009 - 2147483648; });

  // Where the nearest value changes.
  const int64_t step = 16843009;
  // The step is odd, so no integer lies exactly halfway between two results. For k = 0,
  // -2139062144 is 8421504 above the lowest value, just under half a step, and gives 0; the next
  // integer gives 1.
  for (int k = 0; k < 255; k++) {
    const int64_t below = k * step + step / 2 - 2147483648;
    const int32_t src[] = {int32_t(below), int32_t(below + 1)};
    uint8_t dst[2];
    EXPECT_EQ(Ok, olmiScale_32s8u_C1R(src, 8, dst, 2, {2, 1}, HintAccurate));
    EXPECT_EQ(k, dst[0]);
    EXPECT_EQ(k + 1, dst[1]);
  }
}

TEST(Scale, MapsARangeOfReals) {
  const float low = -20.3f, high = 111.7f, down = 255 / (high - low), offset = -(down * low), up = (high - low) / 255;
  // AC4 limits the input first and rounds product and sum separately. The other layouts use one
  // fused operation and leave the limiting to the final store.
  const auto limited = [=](float x) { return stored<uint8_t>(std::clamp(x, low, high) * down + offset); };
  const auto fused = [=](float x) { return stored<uint8_t>(std::fma(x, down, offset)); };
  checkScale(C1, fused, olmiScale_32f8u_C1R, low, high);
  checkScale(C3, fused, olmiScale_32f8u_C3R, low, high);
  checkScale(C4, fused, olmiScale_32f8u_C4R, low, high);
  checkScale(AC4, limited, olmiScale_32f8u_AC4R, low, high);
  const auto inSteps = [=](float x) { return x * up + low; };
  checkScale(C1, inSteps, olmiScale_8u32f_C1R, low, high);
  checkScale(C3, inSteps, olmiScale_8u32f_C3R, low, high);
  checkScale(C4, inSteps, olmiScale_8u32f_C4R, low, high);
  // In this direction it is AC4 that fuses, while the others round twice.
  checkScale(
      AC4, [=](float x) { return std::fma(x, up, low); }, olmiScale_8u32f_AC4R, low, high);
}

TEST(Scale, TreatsRealsThatAreNoNumbers) {
  const float src[] = {NAN, INFINITY, -INFINITY, 0};
  uint8_t dst[4] = {1, 1, 1, 1};
  EXPECT_EQ(Ok, olmiScale_32f8u_C4R(src, 16, dst, 4, {1, 1}, 0, 255));
  EXPECT_EQ(0, std::memcmp(dst, "\0\xff\0\0", 4));
  // AC4 turns NaN into 255, where C4 gives 0.
  EXPECT_EQ(Ok, olmiScale_32f8u_AC4R(src, 16, dst, 4, {1, 1}, 0, 255));
  EXPECT_EQ(0, std::memcmp(dst, "\xff\xff\0\0", 4));
  // A NaN bound is not refused as a bad range; it makes all four results NaN, stored as 0.
  EXPECT_EQ(Ok, olmiScale_32f8u_C4R(src, 16, dst, 4, {1, 1}, NAN, 255));
  EXPECT_EQ(0, std::memcmp(dst, "\0\0\0\0", 4));
}

TEST(Scale, RoundsToNearestForAC4AndAsTheCallerHasSetForTheOthers) {
  const float src[] = {0.7f, 0.7f, 0.7f, 0.7f};
  uint8_t dst[4] = {};
  std::fesetround(FE_TOWARDZERO);
  EXPECT_EQ(Ok, olmiScale_32f8u_AC4R(src, 16, dst, 4, {1, 1}, 0, 255));
  EXPECT_EQ(FE_TOWARDZERO, std::fegetround());
  // Checked before the next call overwrites dst[0]. AC4 rounds 0.7 to 1 despite the truncating
  // mode; C4 then truncates it to 0.
  EXPECT_EQ(1, dst[0]);
  EXPECT_EQ(Ok, olmiScale_32f8u_C4R(src, 16, dst, 4, {1, 1}, 0, 255));
  std::fesetround(FE_UPWARD);
  const float whole = -11.5f;  // 17 steps above the lower end
  // 8.8 * 255 / 132 is 17. Under upward rounding the slightest excess in the scaled value would
  // give 18.
  EXPECT_EQ(Ok, olmiScale_32f8u_C1R(&whole, 4, dst + 1, 1, {1, 1}, -20.3f, 111.7f));
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(0, dst[0]);
  EXPECT_EQ(17, dst[1]);
}

// A caller may have invalid operations trapped, and anything in the channel that isn't scaled.
TEST(Scale, LetsNoAlphaTrap) {
  float src[256];
  uint8_t dst[256];
  for (int i = 0; i < 256; i++) src[i] = i % 4 == 3 ? NAN : 1;
  // Flags left by earlier arithmetic are cleared before trapping is turned on, so that a pending
  // one can't set off a trap.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID);
  EXPECT_EQ(Ok, olmiScale_32f8u_AC4R(src, sizeof src, dst, sizeof dst, {64, 1}, 0, 1));
  // fedisableexcept returns the traps that were enabled, so this both ends the trapping and shows
  // that the call left the setting as it was.
  EXPECT_EQ(FE_INVALID, fedisableexcept(FE_ALL_EXCEPT));
  EXPECT_EQ(255, dst[254]);
}

TEST(Scale, ChecksTheRangeFirst) {
  const float src[4] = {};
  uint8_t dst[4];
  // Equal bounds are an empty range, reported ahead of the null pointers and the zero size. The
  // calls below continue the order: pointer, size, step.
  EXPECT_EQ(ErrScaleRange, olmiScale_32f8u_C1R(nullptr, 0, nullptr, 0, {0, 0}, 1, 1));
  EXPECT_EQ(ErrScaleRange, olmiScale_8u32f_AC4R(nullptr, 0, nullptr, 0, {0, 0}, 2, 1));
  EXPECT_EQ(ErrNullPointer, olmiScale_32f8u_AC4R(src, 0, nullptr, 0, {0, 1}, 0, 1));
  EXPECT_EQ(ErrSize, olmiScale_32f8u_C1R(src, 0, dst, 0, {0, 1}, 0, 1));
  EXPECT_EQ(ErrStep, olmiScale_32f8u_C1R(src, 4, dst, 0, {1, 1}, 0, 1));
}

}  // namespace olmi::test

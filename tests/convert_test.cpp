// Convert: every function against the exact value, scaled, rounded and limited.
#include <olmi/convert.h>

#include <algorithm>
#include <cfenv>
#include <cmath>
#include <limits>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The reference value that check compares with. It scales x by two to the power of -factor in
// double, rounds by mode and limits the result to the range of D before the cast, since casting a
// double that doesn't fit an integer is undefined. A real D gets a plain cast, so mode and factor
// have no effect there. With factor 1, 5 becomes 2.5, which gives 2 for RoundZero, 2 for RoundNear
// and 3 for any other mode.
template <class D, class S>
D converted(S x, int mode, int factor) {
  if constexpr (std::is_floating_point_v<D>) {
    return D(x);
  } else {
    // Every value with its scale factor is exact in double.
    const double v = std::ldexp(double(x), -std::clamp(factor, -400, 400));
    // nearbyint follows the current rounding mode, by default to nearest with halves to even: 2.5
    // gives 2 and 3.5 gives 4. The limit of 400 on the factor lets INT32_MIN be negated without
    // overflow, and it changes no result for a float: at 400 either way it is already below one
    // half or beyond 32 bits.
    const double whole = mode == RoundZero ? std::trunc(v) : mode == RoundNear ? std::nearbyint(v) : std::round(v);
    return D(std::clamp<double>(whole, std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max()));
  }
}

// `more` is what follows the region: a rounding mode, a scale factor.
template <class S, class D, class... More>
void check(Layout layout, StatusCode (*function)(const S*, int, D*, int, RoiSize, More...),
           std::type_identity_t<More>... more) {
  // The two zeros stand in for a missing mode and factor, so both elements can be read for
  // functions that take neither. The types in More come from the function's signature alone, and
  // the arguments convert to them.
  const int arguments[] = {more..., 0, 0};
  for (int width : widths)
    for (int gap : {0, 8}) {
      // Two rows, so that a wrong use of either step shows in the second one.
      TestImage<S> src(width, 2, layout.channels, gap);
      TestImage<D> dst(width, 2, layout.channels, gap);
      fillWithRange(src);
      ASSERT_EQ(Ok, function(src.pixels, src.step, dst.pixels, dst.step, src.roi(), more...));
      expectImage(dst, [&](int x, int y) {
        // x counts elements, not pixels, so in the AC4 layout every fourth element is alpha and
        // must still hold what it held before the call.
        return layout.keepsAlpha && x % 4 == 3 ? dst.was(x, y) : converted<D>(src.at(x, y), arguments[0], arguments[1]);
      });
    }
}

// Pastes the pair into four function names, so 8u16u begins with olmiConvert_8u16u_C1R. __VA_OPT__
// drops the comma when no mode follows. The last line has no semicolon because the caller writes
// it.
#define CHECK_LAYOUTS(pair, ...)                                  \
  check(C1, olmiConvert_##pair##_C1R __VA_OPT__(, ) __VA_ARGS__); \
  check(C3, olmiConvert_##pair##_C3R __VA_OPT__(, ) __VA_ARGS__); \
  check(C4, olmiConvert_##pair##_C4R __VA_OPT__(, ) __VA_ARGS__); \
  check(AC4, olmiConvert_##pair##_AC4R __VA_OPT__(, ) __VA_ARGS__)

// These functions take neither mode nor factor, so check passes 0 for both to converted. Whole
// numbers need no rounding, and only the limits matter: -5 becomes 0 in 8u, and 300 becomes 255.
TEST(Convert, KeepsOrSaturatesIntegers) {
  check(C1, olmiConvert_8s8u_C1Rs);
  check(C1, olmiConvert_8s16u_C1Rs);
  check(C1, olmiConvert_8s16s_C1R);
  check(C1, olmiConvert_8s32u_C1Rs);
  check(C1, olmiConvert_8s64f_C1R);
  check(C1, olmiConvert_16s16u_C1Rs);
  check(C1, olmiConvert_16s32u_C1Rs);
  check(C1, olmiConvert_16u32u_C1R);
  check(C1, olmiConvert_32s32u_C1Rs);
  // A float has 24 significant bits, so large 32-bit integers can't all be kept: 16777217 becomes
  // 16777216. The cast in converted rounds the same way, to nearest even.
  check(C1, olmiConvert_32s32f_C1R);
  check(C1, olmiConvert_32u32f_C1R);
  CHECK_LAYOUTS(8u16u);
  CHECK_LAYOUTS(8u16s);
  CHECK_LAYOUTS(8u32s);
  CHECK_LAYOUTS(8u32f);
  CHECK_LAYOUTS(8s32s);
  CHECK_LAYOUTS(8s32f);
  CHECK_LAYOUTS(16u8u);
  CHECK_LAYOUTS(16u32s);
  CHECK_LAYOUTS(16u32f);
  CHECK_LAYOUTS(16s8u);
  CHECK_LAYOUTS(16s32s);
  CHECK_LAYOUTS(16s32f);
  CHECK_LAYOUTS(32s8u);
  CHECK_LAYOUTS(32s8s);
}

TEST(Convert, RoundsReals) {
  // The mode -1 is expected to act like rounding halves away from zero, because converted uses
  // std::round for it.
  for (int mode : {0, 1, 2, -1}) {
    CHECK_LAYOUTS(32f8u, mode);
    CHECK_LAYOUTS(32f8s, mode);
    CHECK_LAYOUTS(32f16u, mode);
    CHECK_LAYOUTS(32f16s, mode);
  }
}

TEST(Convert, ScalesAndRounds) {
  // Positive factors divide and negative ones multiply: 200 with factor 3 is 25, and with factor
  // -1 it is 400, which saturates at 127 in 8s. The extreme factors would overflow if a function
  // simply negated them or used them as a shift count. 16 and 32 are left out because some
  // functions depart from the exact value there, as GivesZeroOrTheMaximumBeyondTheLastScaleFactor
  // shows.
  for (int mode : {0, 1, 2, -1})
    for (int factor :
         {0, 1, 2, 7, 8, 9, 15, 17, 24, 31, 33, 1000, INT32_MAX, -1, -3, -7, -15, -16, -31, -1000, INT32_MIN}) {
      SCOPED_TRACE(testing::Message() << "mode " << mode << ", factor " << factor);
      check(C1, olmiConvert_8u8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_16u8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_16u16s_C1RSfs, mode, factor);
      check(C1, olmiConvert_16s8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32u8u_C1RSfs, mode, factor);
      check(C1, olmiConvert_32u8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32u16u_C1RSfs, mode, factor);
      check(C1, olmiConvert_32u16s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32u32s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32s16u_C1RSfs, mode, factor);
      check(C1, olmiConvert_32s16s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f8u_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f16u_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f16s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f32s_C1RSfs, mode, factor);
      check(C1, olmiConvert_32f32u_C1RSfs, mode, factor);
      check(C1, olmiConvert_64f8u_C1RSfs, mode, factor);
      check(C1, olmiConvert_64f8s_C1RSfs, mode, factor);
      check(C1, olmiConvert_64f16u_C1RSfs, mode, factor);
      check(C1, olmiConvert_64f16s_C1RSfs, mode, factor);
      // A failed ASSERT leaves only check, so without this line the remaining combinations would
      // still run.
      if (HasFatalFailure()) return;
    }
}

// One pixel, converted.
template <class S, class D, class... More>
D one(S value, StatusCode (*function)(const S*, int, D*, int, RoiSize, More...), std::type_identity_t<More>... more) {
  // Four elements hold a pixel of any layout, so functions of three or four channels fit too. Only
  // the first channel is returned, and the step covers the whole array.
  S src[4] = {value};
  D dst[4] = {};
  EXPECT_EQ(Ok, function(src, sizeof src, dst, sizeof dst, {1, 1}, more...));
  return dst[0];
}

// NaN has no exact value to compare with, so the results are written out. They depend on the
// layout as well as the types: 32f8u gives 0 or 255 by mode for C1R, but 255 in each of these
// modes for AC4R.
TEST(Convert, GivesWhatIsNotANumberTheValueOfItsFunction) {
  for (int mode : {0, 1, 2}) {
    SCOPED_TRACE(mode);
    const bool away = mode == 2;
    const float nan = NAN;
    EXPECT_EQ(INT16_MAX, one(nan, olmiConvert_32f16s_C1R, mode));
    EXPECT_EQ(INT8_MAX, one(nan, olmiConvert_32f8s_C3R, mode));
    EXPECT_EQ(0, one(nan, olmiConvert_32f16u_C4R, mode));
    EXPECT_EQ(away ? 255 : 0, one(nan, olmiConvert_32f8u_C1R, mode));
    EXPECT_EQ(255, one(nan, olmiConvert_32f8u_AC4R, mode));
    EXPECT_EQ(0, one(nan, olmiConvert_32f16u_AC4R, mode));
    // Scaling leaves NaN as it is, so these factors must not change the result.
    for (int factor : {0, 3, -200}) {
      EXPECT_EQ(INT16_MIN, one(nan, olmiConvert_32f16s_C1RSfs, mode, factor));
      EXPECT_EQ(0, one(nan, olmiConvert_32f16u_C1RSfs, mode, factor));
      EXPECT_EQ(away ? 255 : 0, one(nan, olmiConvert_32f8u_C1RSfs, mode, factor));
      EXPECT_EQ(away ? INT8_MAX : INT8_MIN, one(nan, olmiConvert_32f8s_C1RSfs, mode, factor));
      EXPECT_EQ(INT32_MAX, one(nan, olmiConvert_32f32s_C1RSfs, mode, factor));
      // Here the sign bit of the NaN picks the end of the range.
      EXPECT_EQ(INT32_MIN, one(-nan, olmiConvert_32f32s_C1RSfs, mode, factor));
      EXPECT_EQ(away ? INT16_MAX : INT16_MIN, one<double>(nan, olmiConvert_64f16s_C1RSfs, mode, factor));
      EXPECT_EQ(away ? 255 : 0, one<double>(nan, olmiConvert_64f8u_C1RSfs, mode, factor));
    }
    const auto unsigned32 = olmiConvert_32f32u_C1RSfs;
    EXPECT_EQ(UINT32_MAX, one(nan, unsigned32, mode, 0));
    // At 128 and -159 the result depends on the mode. One step further out it no longer does: 129
    // gives the maximum and -160 gives zero.
    EXPECT_EQ(mode == 0 ? 0 : UINT32_MAX, one(nan, unsigned32, mode, 128));
    EXPECT_EQ(mode == 0 ? 0 : UINT32_MAX, one(nan, unsigned32, mode, -159));
    EXPECT_EQ(UINT32_MAX, one(nan, unsigned32, mode, 129));
    EXPECT_EQ(0, one(nan, unsigned32, mode, -160));
  }
}

TEST(Convert, GivesZeroOrTheMaximumBeyondTheLastScaleFactor) {
  // 65535 / 65536 is just below 1 and would round to 1, yet 16u8s gives 0 at this factor while
  // 16u16s gives 1.
  EXPECT_EQ(0, one<uint16_t>(65535, olmiConvert_16u8s_C1RSfs, RoundNear, 16));
  EXPECT_EQ(1, one<uint16_t>(65535, olmiConvert_16u16s_C1RSfs, RoundNear, 16));
  EXPECT_EQ(-1, one<int16_t>(-32768, olmiConvert_16s8s_C1RSfs, RoundHalfAway, 16));
  EXPECT_EQ(-1, one(INT32_MIN, olmiConvert_32s16s_C1RSfs, RoundHalfAway, 31));
  // Exactly -0.5, which would go to -1 when halves go away from zero; at factor 32 this function
  // gives 0 instead. One factor lower the quotient is exactly -1.
  EXPECT_EQ(0, one(INT32_MIN, olmiConvert_32s16s_C1RSfs, RoundHalfAway, 32));
  EXPECT_EQ(0, one(UINT32_MAX, olmiConvert_32u16s_C1RSfs, RoundNear, 32));
  EXPECT_EQ(0, one(UINT32_MAX, olmiConvert_32u8s_C1RSfs, RoundNear, 32));
  EXPECT_EQ(0, one(UINT32_MAX, olmiConvert_32u8u_C1RSfs, RoundNear, 32));
  EXPECT_EQ(1, one(UINT32_MAX, olmiConvert_32u16u_C1RSfs, RoundNear, 32));
  EXPECT_EQ(1, one(UINT32_MAX, olmiConvert_32u32s_C1RSfs, RoundNear, 32));

  const float infinite = INFINITY, smallest = 0x1p-149f;
  EXPECT_EQ(UINT32_MAX, one(infinite, olmiConvert_32f32u_C1RSfs, RoundNear, 128));
  EXPECT_EQ(0, one(infinite, olmiConvert_32f32u_C1RSfs, RoundNear, 129));
  // The smallest float above zero is 2 to the power of -149, so factor -159 gives 2 to the power
  // of 10. At -160 the maximum comes out instead of 2048.
  EXPECT_EQ(1024, one(smallest, olmiConvert_32f32u_C1RSfs, RoundNear, -159));
  EXPECT_EQ(UINT32_MAX, one(smallest, olmiConvert_32f32u_C1RSfs, RoundNear, -160));
}

TEST(Convert, ConvertsInPlace) {
  // To nearest even, 2.5 gives 2 and 3.5 gives 4; -1 and 5e9 are limited to the ends of the 32-bit
  // unsigned range.
  float pixels[] = {2.5f, -1, 5e9f, 3.5f};
  EXPECT_EQ(Ok, olmiConvert_32f32u_C1IRSfs(pixels, sizeof pixels, {4, 1}, RoundNear, 0));
  const uint32_t want[] = {2, 0, UINT32_MAX, 4};
  // The array is declared as float but now holds integers, so its bytes are compared rather than
  // read through a pointer of another type.
  EXPECT_EQ(0, std::memcmp(want, pixels, sizeof want));
}

// A caller may have invalid operations trapped in its own code.
TEST(Convert, DoesntTrap) {
  // The signaling NaN raises the invalid flag in ordinary arithmetic, the other values when
  // converted to an integer that can't hold them. With the trap enabled below, that would end the
  // process.
  const float pixels[] = {5e9f, NAN, __builtin_nansf(""), HUGE_VALF};
  uint32_t dst[4];
  // Flags left from earlier work must go first: a pending x87 flag faults at a later instruction
  // once its trap is enabled.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID);
  EXPECT_EQ(Ok, olmiConvert_32f32u_C1RSfs(pixels, sizeof pixels, dst, sizeof dst, {4, 1}, RoundNear, 0));
  uint32_t extreme[4];
  EXPECT_EQ(Ok, olmiConvert_32f32u_C1RSfs(pixels, sizeof pixels, extreme, sizeof extreme, {4, 1}, RoundNear, 200));
  // fedisableexcept returns the traps that were enabled until now, so this also shows that both
  // calls left the caller's setting in place.
  EXPECT_EQ(FE_INVALID, fedisableexcept(FE_ALL_EXCEPT));
  for (uint32_t value : dst) EXPECT_EQ(UINT32_MAX, value);
  EXPECT_EQ(UINT32_MAX, extreme[2]);
}

// Most calls break several rules at once, and the status tells which check comes first.
TEST(Convert, ChecksItsArgumentsInOrder) {
  int32_t a[4] = {1, 2, 3, 4}, b[4] = {};
  float f[4];
  const auto* bytes = reinterpret_cast<const uint8_t*>(a);
  const auto* words = reinterpret_cast<const int16_t*>(a);

  // Pointers, sizes, steps.
  EXPECT_EQ(ErrNullPointer, olmiConvert_8u32s_C1R(nullptr, 0, b, 0, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiConvert_8u32s_C1R(bytes, 0, nullptr, 0, {0, 1}));
  EXPECT_EQ(ErrSize, olmiConvert_8u32s_C1R(bytes, 0, b, 0, {1, 0}));
  EXPECT_EQ(ErrStep, olmiConvert_8u32s_C1R(bytes, 0, b, 4, {1, 1}));
  EXPECT_EQ(ErrStep, olmiConvert_8u32s_C1R(bytes, 4, b, -4, {1, 1}));

  // The width first.
  EXPECT_EQ(ErrSize, olmiConvert_8u32s_C3R(nullptr, 0, b, 0, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiConvert_8u32s_C3R(nullptr, 0, b, 0, {1, 0}));
  EXPECT_EQ(ErrStep, olmiConvert_8u32s_C4R(bytes, 0, b, 0, {1, 1}));

  // Pointers and sizes; any step will do.
  EXPECT_EQ(ErrNullPointer, olmiConvert_32s32f_C1R(nullptr, 0, f, 0, {0, 1}));
  EXPECT_EQ(ErrSize, olmiConvert_32s32f_C1R(a, 0, f, 0, {0, 1}));
  // A source step of 0 reads the same row four times, and the step of -4 bytes writes from b[3]
  // back to b[0].
  EXPECT_EQ(Ok, olmiConvert_16s32s_C1R(words, 0, b + 3, -4, {1, 4}));
  for (int32_t value : b) EXPECT_EQ(words[0], value);
}

}  // namespace olmi::test

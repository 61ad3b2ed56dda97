// ImageJaehne and ImageRamp.
#include <olmi/elementary.h>

#include <cfenv>
#include <cmath>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The layout goes on as a bare token, since RUN uses it both as a Layout value and as part of a
// function's name.
#define EACH_LAYOUT(RUN, ...) RUN(C1, __VA_ARGS__) RUN(C3, __VA_ARGS__) RUN(C4, __VA_ARGS__) RUN(AC4, __VA_ARGS__)
#define EACH_FORM(RUN)            \
  EACH_LAYOUT(RUN, 8u, uint8_t)   \
  EACH_LAYOUT(RUN, 16u, uint16_t) \
  EACH_LAYOUT(RUN, 16s, int16_t)  \
  EACH_LAYOUT(RUN, 32f, float)

// All channels of a pixel hold value(x, y), and alpha is kept where the layout says so.
template <class T, class F>
void expectGrey(Layout layout, const TestImage<T>& image, F value) {
  expectImage(image, [&](int i, int y) {
    return layout.keepsAlpha && i % 4 == 3 ? image.was(i, y) : value(i / layout.channels, y);
  });
}

// Results may miss a sine in double precision by this much, in units of the amplitude.
template <class T>
void checkRings(Layout layout, StatusCode (*function)(T*, int, RoiSize)) {
  constexpr bool real = sizeof(T) == 4;
  // The wave is amplitude * sin + middle. For 8u that is 255 * sin + 255, so the upper half of
  // each wave is cut off at 255; 16u spans its whole range, 16s swings around zero, and reals run
  // from 0 to 1.
  constexpr double amplitude = real             ? 0.5
                               : sizeof(T) == 1 ? 255
                                                : 32768,
                   middle = std::is_same_v<T, int16_t> ? 0 : amplitude;
  for (RoiSize size : {RoiSize{1, 1}, {4, 1}, {3, 1}, {1, 6}, {67, 31}, {130, 64}, {5000, 3}}) {
    TestImage<T> image(size.width, size.height, layout.channels);
    ASSERT_EQ(Ok, function(image.pixels, image.step, size));
    expectGrey(layout, image, [&](int x, int y) {
      const double dx = x - (size.width - 1) / 2.0, dy = y - (size.height - 1) / 2.0,
                   angle = M_PI * (dx * dx + dy * dy) / (2 * size.height);
      const T got = image.at(x * layout.channels, y);
      // Distances from the centre enter squared, so opposite points must agree exactly, however
      // far both are from the sine.
      EXPECT_EQ(got, image.at((size.width - 1 - x) * layout.channels, size.height - 1 - y));
      double want = amplitude * std::sin(angle) + middle;
      if (!real) want = std::clamp<double>(want, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max());
      // The allowed error grows with the angle, as a rounded phase is off by more the larger it
      // is; integers may miss by another half for rounding.
      const double tolerance = amplitude * (1 + angle) * 5e-7 + (real ? 0 : 0.5);
      // Giving back got itself lets anything within the tolerance pass expectImage, which compares
      // to the bit.
      return std::abs(got - want) <= tolerance ? got : T(want);
    });
  }
}

TEST(ImageJaehne, RingsAroundTheCentre) {
#define RINGS(L, type, T)                              \
  {                                                    \
    SCOPED_TRACE(#type "_" #L);                        \
    checkRings<T>(L, olmiImageJaehne_##type##_##L##R); \
  }
  EACH_FORM(RINGS)
  uint8_t row[4];
  EXPECT_EQ(Ok, olmiImageJaehne_8u_C1R(row, 4, {4, 1}));
  // The first pixel lies 1.5 from the centre: the angle is 9/8 pi, its sine -0.383, and 255 - 97.6
  // rounds to 157. The next has the angle pi/8 and would be 352.6, so it is limited to 255.
  EXPECT_EQ(157, row[0]);
  EXPECT_EQ(255, row[1]);

  int16_t wave[4];
  // The same pixel in 16s is 32768 * -0.383, give or take one, even when the caller rounds upward.
  // The mode has to go back to nearest before other tests run in this thread.
  std::fesetround(FE_UPWARD);
  EXPECT_EQ(Ok, olmiImageJaehne_16s_C1R(wave, 8, {4, 1}));
  std::fesetround(FE_TONEAREST);
  EXPECT_NEAR(-12540, wave[0], 1);
}

template <class T>
T converted(float v, T nan) {
  // NaN is sorted out before the cast, as clamp passes it on and turning it into an integer is
  // undefined. std::round takes halves away from zero: 2.5 gives 3 and -2.5 gives -3.
  if constexpr (sizeof(T) == 4)
    return v;
  else
    return v != v
               ? nan
               : T(std::round(std::clamp<float>(v, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max())));
}

template <class T>
void checkRamps(Layout layout, StatusCode (*function)(T*, int, RoiSize, float, float, int)) {
  const T largest = std::numeric_limits<T>::max();
  const float lines[][2] = {{-20.5f, 1.25f}, {300.0f, -0.5f}, {2.5f, 0.0f}, {-3e4f, 997.3f}, {1.0f, NAN}};
  for (int width : widths)
    for (const auto& line : lines) {
      const float offset = line[0], slope = line[1];
      SCOPED_TRACE(testing::Message() << offset << " + " << slope << " * x, width " << width);
      TestImage<T> image(width, 5, layout.channels);
      ASSERT_EQ(Ok, function(image.pixels, image.step, image.roi(), offset, slope, RampVertical));
      // fma rounds once, and these ramps are compared to the bit. A NaN slope gives 0 in integers
      // here, but the largest value for the product below.
      expectGrey(layout, image, [&](int, int y) { return converted(std::fma(slope, float(y), offset), T(0)); });
      ASSERT_EQ(Ok, function(image.pixels, image.step, image.roi(), offset, slope, RampProduct));
      expectGrey(layout, image,
                 [&](int x, int y) { return converted(std::fma(slope, float(x * y), offset), largest); });
      if (slope != slope) continue;
      // The sums may miss the product by a few units in their last places, which decides how halves are rounded.
      ASSERT_EQ(Ok, function(image.pixels, image.step, image.roi(), offset, slope, RampHorizontal));
      expectGrey(layout, image, [&](int x, int) {
        // Integers get half a unit for rounding and 0.005 for the sums. Outside the type's range
        // there is no leeway: the end of the range is required. All rows are held to the value in
        // row 0.
        const double exact = offset + double(slope) * x, tolerance = sizeof(T) == 4 ? 0.05 : 0.505;
        const T got = image.at(x * layout.channels, 0), want = converted(float(exact), T(0));
        return sizeof(T) < 4 && (exact < std::numeric_limits<T>::lowest() || exact > largest) ? want
               : std::abs(got - exact) <= tolerance                                           ? got
                                                                                              : want;
      });
    }
}

TEST(ImageRamp, EachAxis){
#define RAMPS(L, type, T)                            \
  {                                                  \
    SCOPED_TRACE(#type "_" #L);                      \
    checkRamps<T>(L, olmiImageRamp_##type##_##L##R); \
  }
    EACH_FORM(RAMPS)}

// Horizontal ramps are running sums: four for each of four groups, and one for the end of the row.
TEST(ImageRamp, AddsUpInAFixedOrder) {
  const float offset = 0.3f, slope = 0.1f;
  for (int width : {7, 16, 61}) {
    TestImage<float> image(width, 2, 1);
    ASSERT_EQ(Ok, olmiImageRamp_32f_C1R(image.pixels, image.step, image.roi(), offset, slope, RampHorizontal));
    expectImage(image, [&](int x, int) {
      // Whole blocks of 16 come from the four groups; the rest starts at the end of the last block
      // and adds one slope at a time. In a width of 61, x = 27 is 3 slopes, two steps of 4, the
      // offset and one step of 16, while x = 50 starts from 48 and adds the slope twice.
      const int blocks = width / 16, rest = std::max(0, x - blocks * 16);
      if (x >= blocks * 16) x = blocks * 16;
      float sum = slope * (x % 4);
      for (int i = 0; i < x % 16 / 4; i++) sum += 4 * slope;
      sum += offset;
      for (int i = 0; i < x / 16; i++) sum += 16 * slope;
      for (int i = 0; i < rest; i++) sum += slope;
      return sum;
    });
  }
}

TEST(ImageRamp, MeetsTheEndsOfTheRange) {
  const struct {
    float offset, slope;
    int16_t want[10];
  } cases[] = {
      {-40000, 1000, {-32768, -32768, -32768, -32768, -32768, -32768, -32768, -32768, -32000, -31000}},
      {32765, 1, {32765, 32766, 32767, 32767, 32767, 32767, 32767, 32767, 32767, 32767}},
      {-32766, -1, {-32766, -32767, -32768, -32768, -32768, -32768, -32768, -32768, -32768, -32768}},
      {-32768, 0.7f, {-32768, -32767, -32767, -32766, -32765, -32764, -32764, -32763, -32762, -32762}},
      {0, 1e6, {0, 32767, 32767, 32767, 32767, 32767, 32767, 32767, 32767, 32767}},
      {2.5, 1, {2, 4, 4, 6, 6, 8, 8, 10, 10, 12}},          // halves to even here,
      {-2.5, 0, {-3, -3, -3, -3, -3, -3, -3, -3, -3, -3}},  // away from zero there
  };
  // The sum runs on outside the range and only the stored value is limited: -40000 + 8 * 1000
  // comes back into range as -32000.
  for (const auto& c : cases) {
    int16_t row[10];
    ASSERT_EQ(Ok, olmiImageRamp_16s_C1R(row, 20, {10, 1}, c.offset, c.slope, RampHorizontal));
    for (int i = 0; i < 10; i++) EXPECT_EQ(c.want[i], row[i]) << c.offset << " + " << c.slope << " * " << i;
  }
  for (float slope : {HUGE_VALF, -HUGE_VALF, NAN}) {  // any values, but nowhere else
    TestImage<uint8_t> image(100, 2, 1);
    EXPECT_EQ(Ok, olmiImageRamp_8u_C1R(image.pixels, image.step, image.roi(), 1, slope, RampHorizontal));
    image.expectGapsUntouched();
  }
}

TEST(TestImages, CheckPointersThenStepsThenSizes) {
  float pixel = 7;
  // Axis 9 is refused, but the errors in the loop must win over it, so the axis is checked last.
  // The plus sign turns the lambda into a function pointer, which gives both entries of the list
  // one type.
  const auto ramp = [](float* dst, int step, RoiSize roi) { return olmiImageRamp_32f_C1R(dst, step, roi, 0, 0, 9); };
  for (StatusCode (*function)(float*, int, RoiSize) : {olmiImageJaehne_32f_C1R, +ramp}) {
    EXPECT_EQ(ErrNullPointer, function(nullptr, 0, {0, 0}));
    EXPECT_EQ(ErrStep, function(&pixel, 0, {0, 0}));
    EXPECT_EQ(ErrSize, function(&pixel, 1, {0, 5}));
    EXPECT_EQ(ErrSize, function(&pixel, 1, {5, -1}));
  }
  EXPECT_EQ(ErrBadArg, ramp(&pixel, 4, {1, 1}));
  EXPECT_EQ(7, pixel);
}

}  // namespace olmi::test

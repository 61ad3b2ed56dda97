/*
 * Holds the thresholds to models computed pixel by pixel. The fixed ones run on random images and
 * levels through check, where call adapts one set of levels to functions that take values or
 * arrays. The adaptive ones go through checkFilter with a direct sum over the mask as the model;
 * the Gaussian form needs its sizes, then its plan, then the filter call, and GaussPlan does the
 * first two. Hand-picked pixels cover the computed level, and calls with several wrong arguments
 * show which error comes first.
 */
#include <olmi/threshold.h>

#include "tests/region.h"

namespace olmi::test {

// Calls any of the fixed thresholds, with values or arrays as the function wants them.
template <int count, class T, class Function, class... More>
StatusCode call(Function function, TestImage<T>& src, TestImage<T>& dst, const T (*levels)[4], More... more) {
  // Each level arrives as a pointer to the first of its four channels. If the function takes
  // pointers, they are passed on; a pointer doesn't convert to a number, so functions of single
  // values fall to the other branch and get channel 0.
  const auto with = [&](auto... level) {
    if constexpr (std::is_invocable_v<Function, T*, int, T*, int, RoiSize, decltype(level)..., More...>)
      return function(src.pixels, src.step, dst.pixels, dst.step, dst.roi(), level..., more...);
    else
      return function(src.pixels, src.step, dst.pixels, dst.step, dst.roi(), *level..., more...);
  };
  // The levels are ordered threshold, value, upper threshold, upper value, so the smaller counts
  // use just the front of the list.
  if constexpr (count == 1) return with(levels[0]);
  if constexpr (count == 2) return with(levels[0], levels[1]);
  if constexpr (count == 4) return with(levels[0], levels[1], levels[2], levels[3]);
}

// expected(x, level 0, level 1 ...) for every channel.
template <int count, class T, class Function, class Expected, class... More>
void check(Layout layout, Function function, Expected expected, More... more) {
  for (int width : widths) {
    TestImage<T> src(width, 3, layout.channels), dst(width, 3, layout.channels);
    T levels[4][4];
    for (auto& level : levels)
      for (T& v : level) v = randomValue<T>();
    // Thresholds in the wrong order are an error, and one channel is enough for it, so each
    // channel is sorted by itself. The values at 1 and 3 stay random.
    for (int i = 0; i < 4; i++)
      if (levels[0][i] > levels[2][i]) std::swap(levels[0][i], levels[2][i]);  // the thresholds of LTValGTVal
    // Random pixels, reals above all, seldom hit a threshold. Every third element of the middle
    // row is set to its channel's own, where x < t and x <= t part ways.
    for (int x = 0; x < width * layout.channels; x += 3) src.set(x, 1, levels[0][x % layout.channels]);
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's arguments.
    EXPECT_EQ(Ok, (call<count, T>(function, src, dst, levels, more...)));
    expectImage(dst, [&](int x, int y) {
      const int c = x % layout.channels;
      if (layout.keepsAlpha && c == 3) return dst.was(x, y);
      return T(expected(src.at(x, y), levels[0][c], levels[1][c], levels[2][c], levels[3][c]));
    });
  }
}

#define CHECK_LAYOUT(type, T, L)                                                  \
  check<1, T>(L, olmiThreshold_##type##_##L##R, less, int(CmpLess));              \
  check<1, T>(L, olmiThreshold_##type##_##L##R, greater, int(CmpGreater));        \
  check<1, T>(L, olmiThreshold_LT_##type##_##L##R, less);                         \
  check<1, T>(L, olmiThreshold_GT_##type##_##L##R, greater);                      \
  check<2, T>(L, olmiThreshold_Val_##type##_##L##R, lessVal, int(CmpLess));       \
  check<2, T>(L, olmiThreshold_Val_##type##_##L##R, greaterVal, int(CmpGreater)); \
  CHECK_REPLACED(type, T, L);                                                     \
  check<4, T>(L, olmiThreshold_LTValGTVal_##type##_##L##R, bothVal)
// Stands apart from CHECK_LAYOUT because C4 is tested with these two functions alone. The models
// less, lessVal and so on are looked up where the macro is used, so they must be in scope there.
#define CHECK_REPLACED(type, T, L)                              \
  check<2, T>(L, olmiThreshold_LTVal_##type##_##L##R, lessVal); \
  check<2, T>(L, olmiThreshold_GTVal_##type##_##L##R, greaterVal)
#define CHECK_TYPE(type, T)   \
  CHECK_LAYOUT(type, T, C1);  \
  CHECK_LAYOUT(type, T, C3);  \
  CHECK_LAYOUT(type, T, AC4); \
  CHECK_REPLACED(type, T, C4)

TEST(Threshold, LimitsAndReplaces) {
  // The names tell which pixels change, not the result: pixels less than t are raised to t, which
  // is the maximum. The trailing auto... swallows the levels a model has no use for.
  const auto less = [](auto x, auto t, auto...) { return std::max(x, t); };
  const auto greater = [](auto x, auto t, auto...) { return std::min(x, t); };
  const auto lessVal = [](auto x, auto t, auto v, auto...) { return x < t ? v : x; };
  const auto greaterVal = [](auto x, auto t, auto v, auto...) { return x > t ? v : x; };
  const auto bothVal = [](auto x, auto tl, auto l, auto tg, auto g) { return x < tl ? l : x > tg ? g : x; };
  CHECK_TYPE(8u, uint8_t);
  CHECK_TYPE(16u, uint16_t);
  CHECK_TYPE(16s, int16_t);
  CHECK_TYPE(32f, float);
}

TEST(Threshold, ValuesThatAreNotNumbers) {
  // Comparisons with NaN are false, so the models above don't predict all of these. LTVal and
  // LTValGTVal treat NaN as below the threshold and write the lower value, and the limit from
  // above gives the level; the limit from below and GTVal leave NaN as it is.
  const float nan[3] = {NAN, NAN, NAN}, level[] = {5, 5, 5}, value[] = {7, 7, 7};
  float dst[3];
  const RoiSize one{1, 1};
  EXPECT_EQ(Ok, olmiThreshold_32f_C1R(nan, 4, dst, 4, one, 5, CmpLess));
  EXPECT_TRUE(std::isnan(dst[0]));
  EXPECT_EQ(Ok, olmiThreshold_32f_C3R(nan, 12, dst, 12, one, level, CmpGreater));
  EXPECT_EQ(5, dst[2]);
  EXPECT_EQ(Ok, olmiThreshold_LTVal_32f_C3R(nan, 12, dst, 12, one, level, value));
  EXPECT_EQ(7, dst[2]);
  EXPECT_EQ(Ok, olmiThreshold_GTVal_32f_C3R(nan, 12, dst, 12, one, level, value));
  EXPECT_TRUE(std::isnan(dst[2]));
  EXPECT_EQ(Ok, olmiThreshold_LTValGTVal_32f_C1R(nan, 4, dst, 4, one, 5, 7, 6, 8));
  EXPECT_EQ(7, dst[0]);
}

TEST(Threshold, ChecksItsArguments) {
  int16_t a[6] = {};
  const int16_t low[] = {1, 1, 5}, high[] = {2, 2, 4};
  const RoiSize one{1, 1}, none{0, 1};
  // CmpEq is refused in all of these calls, so another result shows a check that comes before it:
  // size, then step, and in C3 the null level.
  EXPECT_EQ(ErrSize, olmiThreshold_16s_C1IR(a, 0, none, 0, CmpEq));
  EXPECT_EQ(ErrStep, olmiThreshold_16s_C1IR(a, 0, one, 0, CmpEq));
  EXPECT_EQ(ErrNotSupported, olmiThreshold_16s_C1IR(a, 2, one, 0, CmpEq));
  EXPECT_EQ(ErrNullPointer, olmiThreshold_16s_C3IR(a, 6, one, nullptr, CmpEq));
  // Here the comparison is checked even before the image pointer, unlike the size in the C1 form
  // below.
  EXPECT_EQ(ErrNotSupported, olmiThreshold_Val_16s_C3IR(nullptr, 6, one, low, high, CmpEq));
  EXPECT_EQ(ErrSize, olmiThreshold_Val_16s_C1IR(a, 6, none, 0, 0, CmpEq));
  // The third channel has 5 above 4, so the thresholds are out of order as well, but the null
  // pointer is reported first.
  EXPECT_EQ(ErrNullPointer, olmiThreshold_LTValGTVal_16s_C3IR(a, 6, one, low, low, high, nullptr));
  EXPECT_EQ(ErrThresholdOrder, olmiThreshold_LTValGTVal_16s_C3IR(a, 6, one, low, low, high, high));
  EXPECT_EQ(ErrThresholdOrder, olmiThreshold_LTValGTVal_16s_C1IR(a, 6, one, 2, 0, 1, 0));
}

TEST(ComputeThreshold, PartsTheLevels) {
  struct Case {
    std::vector<uint8_t> pixels;
    int level;
  };
  // The level is the last one of the lower part, and the lowest wins among equals: 0 and 255 are
  // parted equally well by 0 to 254, so 0 is expected. In the last case three against three beats
  // two against four, as both have means 150 apart but 3 * 3 > 2 * 4. A single level can't be
  // parted and gives 0.
  for (const Case& c : {Case{{9}, 0},
                        {{0, 255}, 0},
                        {{40, 40, 90, 90, 90}, 40},
                        {{10, 12, 14, 100, 104, 110}, 14},
                        {{0, 50, 100, 150, 200, 250}, 100}}) {
    uint8_t level = 77;
    const int n = int(c.pixels.size());
    EXPECT_EQ(Ok, olmiComputeThreshold_Otsu_8u_C1R(c.pixels.data(), n, {n, 1}, &level));
    EXPECT_EQ(c.level, level);
  }
  uint8_t a[4] = {}, level;
  EXPECT_EQ(ErrNullPointer, olmiComputeThreshold_Otsu_8u_C1R(a, 0, {0, 1}, nullptr));
  EXPECT_EQ(ErrSize, olmiComputeThreshold_Otsu_8u_C1R(a, 0, {0, 1}, &level));
  EXPECT_EQ(ErrStep, olmiComputeThreshold_Otsu_8u_C1R(a, 3, {4, 1}, &level));
}

TEST(ThresholdAdaptive, FollowsTheMean) {
  for (const int n : {3, 5, 9, 15, 41})
    for (const float delta : {0.0f, 7.3f, -20.0f}) {
      const RoiSize mask{n, n};
      checkFilter<uint8_t, uint8_t>(
          C1, 21, {{1, 1}, {4, 30}, {33, 7}, {150, 12}},
          [&](Region<uint8_t>& src, uint8_t* dst, int step, std::vector<uint8_t>& buffer) {
            int bytes;
            EXPECT_EQ(Ok, olmiThresholdAdaptiveBoxGetBufferSize(src.size, mask, DataType8u, 1, &bytes));
            buffer.resize(bytes);
            return olmiThresholdAdaptiveBox_8u_C1R(src.first, src.image.step, dst, step, src.size, mask, delta, 200, 10,
                                                   src.border, src.value[0], buffer.data());
          },
          [&](auto& src, int x, int y, int) {
            double sum = 0;
            for (int i = 0; i < n * n; i++) sum += src.at(x + i % n - n / 2, y + i / n - n / 2, 0);
            // Both sides are multiplied by n * n, which saves the division: pixel > mean - delta.
            // With n = 3, delta = 0 and a flat area of 10, 90 > 90 is false and gives 10, the
            // value for pixels not above.
            return uint8_t(n * n * src.at(x, y, 0) > sum - float(n * n) * delta ? 200 : 10);
          });
    }
}

struct GaussPlan {
  GaussPlan(int n, float sigma) {
    int planSize, bytes;
    // The sizes are asked for 500 x 100, more than any region listed below, so one buffer serves
    // them all. The plan is made for a single pixel and still used on larger regions. It lives in
    // memory, which must be sized before plan() points into it.
    EXPECT_EQ(Ok, olmiThresholdAdaptiveGaussGetBufferSize({500, 100}, {n, n}, DataType8u, 1, &planSize, &bytes));
    memory.resize(planSize), buffer.resize(bytes);
    EXPECT_EQ(Ok, olmiThresholdAdaptiveGaussInit({1, 1}, {n, n}, DataType8u, 1, sigma, plan()));
  }
  ThresholdGaussPlan* plan() { return reinterpret_cast<ThresholdGaussPlan*>(memory.data()); }
  std::vector<uint8_t> memory, buffer;
};

TEST(ThresholdAdaptive, FollowsTheWeightedMean) {
  for (const int n : {3, 5, 11}) {
    const double sigma = 1.7;
    GaussPlan gauss(n, float(sigma));
    double weights = 0;
    const auto weight = [&](int d) { return std::exp(-d * d / (2 * sigma * sigma)); };
    // The weights of the square are products of a row's and a column's, so their total is this sum
    // squared. For n = 3 the sum is about 2.68, and the centre counts for 1 / 7.19 = 0.139.
    for (int i = 0; i < n; i++) weights += weight(i - n / 2);
    checkFilter<uint8_t, uint8_t>(
        C1, 5, {{1, 1}, {4, 30}, {33, 7}, {150, 12}},
        [&](Region<uint8_t>& src, uint8_t* dst, int step, std::vector<uint8_t>&) {
          return olmiThresholdAdaptiveGauss_8u_C1R(src.first, src.image.step, dst, step, src.size, 3.21f, 1, 0,
                                                   src.border, src.value[0], gauss.plan(), gauss.buffer.data());
        },
        [&](auto& src, int x, int y, int) {
          double mean = 0;
          for (int i = 0; i < n * n; i++) {
            const int dx = i % n - n / 2, dy = i / n - n / 2;
            mean += weight(dx) * weight(dy) * src.at(x + dx, y + dy, 0) / (weights * weights);
          }
          return uint8_t(src.at(x, y, 0) > mean - 3.21);
        });
  }
}

// In flat areas the order of the additions decides.
TEST(ThresholdAdaptive, LastBitsOfFlatAreas) {
  for (const auto& [n, above] : {std::pair(3, 0), {7, 248}}) {
    GaussPlan gauss(n, 0);
    int count = 0;
    for (int level = 0; level < 256; level++) {
      auto pixel = uint8_t(level);
      // Replicating the only pixel fills the mask with one level, so the exact mean equals the
      // pixel and nothing would be above it. Rounding puts the computed mean just below the level
      // for 248 of 256 levels with n = 7, and for none with n = 3.
      EXPECT_EQ(Ok, olmiThresholdAdaptiveGauss_8u_C1IR(&pixel, 1, {1, 1}, 0, 1, 0, BorderReplicate, 0, gauss.plan(),
                                                       gauss.buffer.data()));
      count += pixel;
    }
    EXPECT_EQ(above, count) << n;
  }
}

TEST(ThresholdAdaptive, SizesAndErrors) {
  uint8_t pixel = 5, buffer[300] = {};
  const RoiSize one{1, 1};
  const auto box = [&](RoiSize mask, float delta, uint32_t border) {
    pixel = 5;
    return olmiThresholdAdaptiveBox_8u_C1IR(&pixel, 1, one, mask, delta, 1, 0, border, 0, buffer);
  };
  // The border is invalid too, so the mask's size is checked first.
  EXPECT_EQ(ErrMaskSize, box({4, 4}, 0, 0x100));
  for (uint32_t border : {0x100, 0x10, 0x03}) EXPECT_EQ(ErrBorder, box({3, 3}, 0, border));
  struct Case {
    int n;
    float delta;
    int result;
  };
  // The pixel is 5 and so is its mean: 5 > 5 - 256 gives 1, 5 > 5 + 255 gives 0, and a comparison
  // with NaN is false. With a mask of 1 the test is strict: a delta of 0 gives 0, and 0.5 gives 1.
  for (const Case& c : {Case{3, 256, 1}, {3, -255, 0}, {3, NAN, 0}, {1, 0, 0}, {1, 0.5, 1}}) {
    EXPECT_EQ(Ok, box({c.n, c.n}, c.delta, BorderReplicate));
    EXPECT_EQ(c.result, pixel);
  }
  int planSize = -1, size = -1;
  EXPECT_EQ(Ok, olmiThresholdAdaptiveBoxGetBufferSize(one, {3, 3}, DataType8u, 1, &size));
  // The buffer of 300 bytes above is large enough for the calls of box because of this size.
  EXPECT_EQ(288, size);
  EXPECT_EQ(ErrNullPointer, olmiThresholdAdaptiveGaussGetBufferSize(one, {3, 3}, 0, 1, &planSize, nullptr));
  EXPECT_EQ(ErrDataType, olmiThresholdAdaptiveGaussGetBufferSize(one, {3, 3}, 0, 1, &planSize, &size));
  EXPECT_EQ(ErrSizeOverflow, olmiThresholdAdaptiveBoxGetBufferSize(one, {99999, 99999}, DataType8u, 1, &size));
  // A failed call sets the size to 0 instead of leaving the 288 from before.
  EXPECT_EQ(0, size);
  const int most = std::numeric_limits<int>::max(), large = 899714065;  // in 64 bits the sum comes round to 43 million
  EXPECT_EQ(ErrSizeOverflow, olmiThresholdAdaptiveBoxGetBufferSize({most, most}, {large, large}, 1, 1, &size));
  // Memory that no Init has filled must be refused before it is used as a plan; it is aligned so
  // that reading its start is allowed.
  alignas(8) uint8_t noPlan[64] = {8};
  EXPECT_EQ(ErrPlanMismatch,
            olmiThresholdAdaptiveGauss_8u_C1IR(&pixel, 1, one, 0, 1, 0, BorderReplicate, 0,
                                               reinterpret_cast<const ThresholdGaussPlan*>(noPlan), buffer));
}

}  // namespace olmi::test

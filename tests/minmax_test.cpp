// Min, Max, MinMax, MinIndx, MaxIndx and BlockMinMax.
#include <olmi/statistics.h>

#include <algorithm>
#include <cfenv>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// The first place, row by row, of a channel's best value.
template <class T, class Better>
void findFirst(const TestImage<T>& image, int channel, Better better, T& value, int& x, int& y) {
  // Only a strictly better value replaces the one held, so among equals the first in row order
  // keeps its place. With 3 channels, channel 1 of column 4 is element 4 * 3 + 1 = 13.
  value = image.at(channel, 0), x = y = 0;
  for (int j = 0; j < image.height; j++)
    for (int i = 0; i < image.width; i++)
      if (better(image.at(i * image.channels + channel, j), value))
        value = image.at(i * image.channels + channel, j), x = i, y = j;
}

template <class T>
using One = StatusCode (*)(const T*, int, RoiSize, T*);
template <class T>
using Two = StatusCode (*)(const T*, int, RoiSize, T*, T*);
template <class T>
using Place = StatusCode (*)(const T*, int, RoiSize, T*, int*, int*);

// Runs the five functions on the same image and compares each channel with findFirst. channels is
// the count in memory and reported the count that gets results: 4 and 3 for AC4, whose alpha must
// not appear in the answers.
template <class T>
void checkExtremes(int channels, int reported, One<T> min, One<T> max, Two<T> minMax, Place<T> minIndx,
                   Place<T> maxIndx) {
  for (int width : widths)
    for (int height : {1, 2, 9})
      for (int range : {0, 5}) {  // any values, and so few that most occur more than once
        TestImage<T> image(width, height, channels);
        // With range 0 the loop doesn't run and the image keeps the values it was built with. With
        // 5 the values are 50 to 54, so that ties show which place is reported.
        for (int y = 0; range && y < height; y++)
          for (int x = 0; x < width * channels; x++) image.set(x, y, T(50 + random()() % range));
        // Five entries leave a spare one even after four channels. It holds 77, outside 50 to 54,
        // to show a write past the last reported channel; for AC4 that is entry 3, where alpha
        // would go.
        T least[5], most[5], least2[5], most2[5], first[5], last[5];
        int minX[5], minY[5], maxX[5], maxY[5];
        for (T* values : {least, most, least2, most2, first, last}) std::fill_n(values, 5, T(77));
        // ASSERT_EQ leaves only this lambda, so after a failure the other functions still run.
        const auto run = [&](auto function, auto... results) {
          ASSERT_EQ(Ok, function(image.pixels, image.step, image.roi(), results...));
        };
        run(min, least), run(max, most), run(minMax, least2, most2);
        run(minIndx, first, minX, minY), run(maxIndx, last, maxX, maxY);
        for (int c = 0; c < reported; c++) {
          T value;
          int x, y;
          SCOPED_TRACE(testing::Message() << width << " x " << height << " x " << channels << ", channel " << c);
          findFirst(image, c, std::less<T>(), value, x, y);
          ASSERT_EQ(std::tuple(value, value, value, x, y), std::tuple(least[c], least2[c], first[c], minX[c], minY[c]));
          findFirst(image, c, std::greater<T>(), value, x, y);
          ASSERT_EQ(std::tuple(value, value, value, x, y), std::tuple(most[c], most2[c], last[c], maxX[c], maxY[c]));
        }
        for (T* values : {least, most, least2, most2, first, last}) ASSERT_EQ(T(77), values[reported]);
      }
}

// The order has to match the parameters of checkExtremes. Min and Max share a signature, so
// swapping them would still compile.
#define FUNCTIONS(type, layout)                                                                \
  olmiMin_##type##_##layout##R, olmiMax_##type##_##layout##R, olmiMinMax_##type##_##layout##R, \
      olmiMinIndx_##type##_##layout##R, olmiMaxIndx_##type##_##layout##R

TEST(MinMax, FindsTheFirstExtremeOfEachChannel) {
#define CHECK(type, T)                         \
  checkExtremes<T>(1, 1, FUNCTIONS(type, C1)); \
  checkExtremes<T>(3, 3, FUNCTIONS(type, C3)); \
  checkExtremes<T>(4, 4, FUNCTIONS(type, C4)); \
  checkExtremes<T>(4, 3, FUNCTIONS(type, AC4))
  CHECK(8u, uint8_t);
  CHECK(16u, uint16_t);
  CHECK(16s, int16_t);
  CHECK(32f, float);
#undef CHECK
}

// What floats that aren't finite leave behind, as text: nan != nan.
TEST(MinMax, KeepsToItsRulesForNanAndInfinity) {
  const float inf = INFINITY, big = 3.4028235e38f;
  // first fills the first three floats and others the rest. The expected values differ by
  // function: with inf everywhere olmiMin_32f_C1R gives inf, but the C3 form stops at big, the
  // largest finite float. A leading NaN is passed over by olmiMinIndx_32f_C1R, which gives 5, but
  // remains the answer of olmiMaxIndx_32f_C1R.
  const struct {
    float first, others;
    float min, max, minC3, maxC3, bothMin, bothMax, minPlace, maxPlace, maxPlaceC3;
  } cases[] = {
      {NAN, NAN, NAN, NAN, big, -big, NAN, NAN, big, NAN, NAN},
      {NAN, 5, 5, 5, 5, 5, NAN, NAN, 5, NAN, NAN},
      {5, NAN, 5, 5, 5, 5, 5, 5, 5, 5, 5},
      {inf, inf, inf, inf, big, inf, big, inf, big, inf, inf},
      {-inf, -inf, -inf, -inf, -inf, -big, -inf, -big, -inf, -inf, -big},
  };
  for (const auto& c : cases) {
    const int width = 20;
    std::vector<float> pixels(3 * width, c.others);
    std::fill_n(pixels.begin(), 3, c.first);
    float got[9], v[3], w[3];
    int x[3], y[3];
    // The step of 0 makes both rows read the same floats. An ordered comparison with NaN raises
    // FE_INVALID, so the flags are cleared before each call and read right after it.
    const auto run = [&](auto function, int width, auto... results) {
      std::feclearexcept(FE_ALL_EXCEPT);
      EXPECT_EQ(Ok, function(pixels.data(), 0, RoiSize{width, 2}, results...));
      EXPECT_EQ(0, std::fetestexcept(FE_INVALID)) << "what a caller may have trapped";
    };
    run(olmiMin_32f_C1R, 3 * width, got), run(olmiMax_32f_C1R, 3 * width, got + 1);
    run(olmiMin_32f_C3R, width, v), run(olmiMax_32f_C3R, width, w), got[2] = v[2], got[3] = w[2];
    run(olmiMinMax_32f_C1R, 3 * width, got + 4, got + 5);
    run(olmiMinIndx_32f_C1R, 3 * width, got + 6, x, y);
    // With three NaNs ahead of the fives the minimum is found at column 3. Otherwise the column is
    // 0, even when the value is big and no pixel holds it.
    EXPECT_EQ(std::isnan(c.first) && c.others == 5 ? 3 : 0, x[0]);
    run(olmiMaxIndx_32f_C1R, 3 * width, got + 7, x, y);
    EXPECT_EQ(0, x[0]);
    run(olmiMaxIndx_32f_C3R, width, v, x, y), got[8] = v[2];
    EXPECT_EQ(0, x[2]);
    const float want[] = {c.min, c.max, c.minC3, c.maxC3, c.bothMin, c.bothMax, c.minPlace, c.maxPlace, c.maxPlaceC3};
    EXPECT_EQ(testing::PrintToString(want), testing::PrintToString(got)) << c.first << ", " << c.others;
  }
}

TEST(MinMax, ChecksPointersAndSizesOnly) {
  const int16_t pixels[3] = {3, 2, 4};
  int16_t min = 7, max = 7;
  int x, y;
  // The width is 0 as well, so these two calls show that pointers are checked before sizes.
  EXPECT_EQ(ErrNullPointer, olmiMinMax_16s_C1R(pixels, 2, {0, 1}, &min, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiMinIndx_16s_C1R(pixels, 2, {0, 1}, &min, nullptr, &y));
  EXPECT_EQ(ErrSize, olmiMaxIndx_16s_C1R(pixels, 2, {1, 0}, &min, &x, &y));
  EXPECT_EQ(7, min);
  // The step is -2 bytes, one int16_t back per row, so the three rows are 4, 2 and 3.
  EXPECT_EQ(Ok, olmiMinMax_16s_C1R(pixels + 2, -2, {1, 3}, &min, &max));
  EXPECT_EQ(2, min);
  EXPECT_EQ(4, max);
}

template <class T, class F>
void checkBlocks(F blockMinMax) {
  for (RoiSize roi : {RoiSize{1, 1}, {17, 33}, {64, 16}, {100, 40}, {2500, 3}})
    for (RoiSize block : {RoiSize{16, 16}, {1, 1}, {2, 3}, {7, 5}, {63, 40}, {192, 2}, {300, 50}, {2100, 1}}) {
      // Rounded up, so that a partial block at the right or lower edge gets its own entry: 17
      // columns in blocks of 16 make (17 + 15) / 16 = 2, the second one column wide.
      const int columns = (roi.width + block.width - 1) / block.width;
      const int rows = (roi.height + block.height - 1) / block.height;
      TestImage<T> src(roi.width, roi.height, 1), min(columns, rows, 1), max(columns, rows, 1);
      T least = src.at(0, 0), most = least;
      ASSERT_EQ(
          Ok, blockMinMax(src.pixels, src.step, roi, min.pixels, min.step, max.pixels, max.step, block, &least, &most));
      // Finds one block's extreme by plain search, cut off at the edges of the image. Given the
      // whole roi as a block it also yields the expected least and most.
      const auto best = [&](RoiSize size, int left, int top, auto better) {
        T value = src.at(left, top);
        for (int y = top; y < std::min(roi.height, top + size.height); y++)
          for (int x = left; x < std::min(roi.width, left + size.width); x++)
            if (better(src.at(x, y), value)) value = src.at(x, y);
        return value;
      };
      SCOPED_TRACE(testing::Message() << roi.width << " x " << roi.height << " in " << block.width);
      expectImage(min, [&](int x, int y) { return best(block, x * block.width, y * block.height, std::less<T>()); });
      expectImage(max, [&](int x, int y) { return best(block, x * block.width, y * block.height, std::greater<T>()); });
      ASSERT_EQ(best(roi, 0, 0, std::less<T>()), least);
      ASSERT_EQ(best(roi, 0, 0, std::greater<T>()), most);
    }
}

TEST(BlockMinMax, FindsTheExtremesOfEachBlock) {
  checkBlocks<uint8_t>(olmiBlockMinMax_8u_C1R);
  checkBlocks<uint16_t>(olmiBlockMinMax_16u_C1R);
  checkBlocks<int16_t>(olmiBlockMinMax_16s_C1R);
  checkBlocks<float>(olmiBlockMinMax_32f_C1R);
}

TEST(BlockMinMax, IsNanWhereNothingElseIs) {
  // Three blocks of two: NaN only, 3 beside NaN, and infinity only. The extremes of the whole
  // image pass over the NaN block.
  const float pixels[] = {NAN, NAN, 3, NAN, INFINITY, INFINITY};
  float min[3], max[3], least, most;
  EXPECT_EQ(Ok, olmiBlockMinMax_32f_C1R(pixels, 24, {6, 1}, min, 12, max, 12, {2, 1}, &least, &most));
  EXPECT_TRUE(std::isnan(min[0]) && std::isnan(max[0]));
  EXPECT_EQ(std::tuple(3, 3, INFINITY, INFINITY), std::tuple(min[1], max[1], min[2], max[2]));
  EXPECT_EQ(std::tuple(3, INFINITY), std::tuple(least, most));
}

TEST(BlockMinMax, NeedsOneMapOnly) {
  const uint16_t pixels[5] = {5, 1, 9, 4, 8};
  uint16_t map[3] = {}, min = 0, max = 0;
  // The second map is null with a step of -1 in each call, and neither may count as an error while
  // the first map is given.
  const auto run = [&](int srcStep, RoiSize roi, uint16_t* minMap, int minMapStep, RoiSize block) {
    return olmiBlockMinMax_16u_C1R(pixels, srcStep, roi, minMap, minMapStep, nullptr, -1, block, &min, &max);
  };
  EXPECT_EQ(ErrNullPointer, run(10, {0, 1}, nullptr, 6, {2, 1}));
  EXPECT_EQ(ErrSize, run(0, {0, 1}, map, 0, {2, 1}));
  EXPECT_EQ(ErrSize, run(0, {5, 1}, map, 0, {2, 0}));
  // A source row takes 5 * 2 = 10 bytes and a map row 3 * 2 = 6, so 9 and 5 are each one byte
  // short.
  EXPECT_EQ(ErrStep, run(9, {5, 1}, map, 6, {2, 1}));
  EXPECT_EQ(ErrStep, run(10, {5, 1}, map, 5, {2, 1}));
  EXPECT_EQ(0, max);
  EXPECT_EQ(Ok, run(10, {5, 1}, map, 6, {2, 1}));
  EXPECT_EQ(std::tuple(1, 4, 8, 1, 9), std::tuple(map[0], map[1], map[2], min, max));
}

}  // namespace olmi::test

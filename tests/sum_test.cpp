// Sum, Mean and CountInRange.
#include <olmi/statistics.h>

#include <cfenv>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// Whole numbers in every type, so that sums are exact.
template <class T, class Sum, class Mean, class... Hint>
void checkSums(int channels, Sum sum, Mean mean, Hint... hint) {
  // The pack hint is empty for integer types and one argument for floats, which lets one template
  // call both kinds of signature.
  for (int width : widths)
    for (int height : {1, 4}) {
      TestImage<T> image(width, height, channels);
      double want[4] = {}, got[4], means[4];
      for (int y = 0; y < height; y++)
        for (int x = 0; x < width * channels; x++) {
          // Cutting off fractions makes each partial sum a whole number that a double holds
          // exactly, so the order of additions can't matter and the comparison needs no tolerance.
          image.set(x, y, std::trunc(image.at(x, y)));
          want[x % channels] += image.at(x, y);
        }
      ASSERT_EQ(Ok, sum(image.pixels, image.step, image.roi(), got, hint...));
      ASSERT_EQ(Ok, mean(image.pixels, image.step, image.roi(), means, hint...));
      for (int c = 0; c < channels; c++) {
        const double pixels = width * height;
        ASSERT_EQ(want[c], got[c]) << width << " x " << height << " x " << channels << ", channel " << c;
        // One channel is divided by the number of pixels, several are multiplied by its
        // reciprocal. The two can differ in the last bit: 49 / 49 is 1, but 49 * (1 / 49.0) is
        // slightly less. The exact comparison holds each form to its own way.
        ASSERT_EQ(channels == 1 ? want[c] / pixels : want[c] * (1 / pixels), means[c]);
      }
    }
}

TEST(Sum, IsExactForWholeNumbers) {
// The extra arguments follow the last function without a comma, so they must bring their own. That
// is why the float lines have an empty argument: ", , 0" appends ", 0", while the integer lines
// append nothing.
#define CHECK(type, T, ...)                                                 \
  checkSums<T>(1, olmiSum_##type##_C1R, olmiMean_##type##_C1R __VA_ARGS__); \
  checkSums<T>(3, olmiSum_##type##_C3R, olmiMean_##type##_C3R __VA_ARGS__); \
  checkSums<T>(4, olmiSum_##type##_C4R, olmiMean_##type##_C4R __VA_ARGS__)
  CHECK(8u, uint8_t);
  CHECK(16u, uint16_t);
  CHECK(16s, int16_t);
  CHECK(32f, float, , 0);
  CHECK(32f, float, , HintAccurate);
#undef CHECK
}

// A step of 0 reads one row again and again: more samples than any partial sum can hold.
TEST(Sum, HoldsTheLargestSamples) {
  // 40 million pixels bring even the 8-bit sum to 1.02e10, beyond 32 bits. The factors such as
  // 255e0 are doubles, so that the expected product doesn't overflow an int either.
  const int width = 1000, height = 40000;
  double sum[4];
  std::vector<int16_t> lowest(3 * width, INT16_MIN);
  EXPECT_EQ(Ok, olmiSum_16s_C3R(lowest.data(), 0, {width, height}, sum));
  for (int c = 0; c < 3; c++) EXPECT_EQ(-32768e0 * width * height, sum[c]);
  const std::vector<uint16_t> highest(width, 65535);
  EXPECT_EQ(Ok, olmiSum_16u_C1R(highest.data(), 0, {width, height}, sum));
  EXPECT_EQ(65535e0 * width * height, sum[0]);
  const std::vector<uint8_t> white(4 * width, 255);
  EXPECT_EQ(Ok, olmiSum_8u_C4R(white.data(), 0, {width, height}, sum));
  for (int c = 0; c < 4; c++) EXPECT_EQ(255e0 * width * height, sum[c]);
}

// The order of the additions is a promise: these bits must not change, wherever the image stands.
TEST(Sum, AddsFloatsInAFixedOrder) {
  // The expected sums are hexadecimal floats, which spell out the bits exactly. For the same
  // pixels the two hints give different sums, so each has its own fixed order.
  const struct {
    StatusCode (*sum)(const float*, int, RoiSize, double*, int);
    int channels, width, hint;
    double want;  // of the last channel
  } cases[] = {
      {olmiSum_32f_C1R, 1, 13, 0, -0x1.6866fe662581ap+47},
      {olmiSum_32f_C1R, 1, 103, 0, 0x1.b7d16p+46},
      {olmiSum_32f_C1R, 1, 103, HintAccurate, 0x1.b7d16a18e584cp+46},
      {olmiSum_32f_C1R, 1, 1000, 0, 0x1.cc694p+44},
      {olmiSum_32f_C1R, 1, 1000, HintAccurate, 0x1.cc6a95640a2ap+44},
      {olmiSum_32f_C3R, 3, 13, 0, -0x1.4ec9a19cbb0a7p+45},
      {olmiSum_32f_C3R, 3, 103, 0, 0x1.0507d2p+48},
      {olmiSum_32f_C3R, 3, 103, HintAccurate, 0x1.0507d10abd148p+48},
      {olmiSum_32f_C3R, 3, 1000, 0, 0x1.e4df1dp+49},
      {olmiSum_32f_C3R, 3, 1000, HintAccurate, 0x1.e4df23c38580ep+49},
      {olmiSum_32f_C4R, 4, 13, 0, 0x1.6fe6d8d7489ap+44},
      {olmiSum_32f_C4R, 4, 103, 0, 0x1.6b79c4p+47},
      {olmiSum_32f_C4R, 4, 103, HintAccurate, 0x1.6b79b77073ab6p+47},
      {olmiSum_32f_C4R, 4, 1000, 0, -0x1.15d282p+50},
      {olmiSum_32f_C4R, 4, 1000, HintAccurate, -0x1.15d285a692f92p+50},
  };
  for (const auto& c : cases)
    for (int shift : {0, 1, 5}) {
      const int n = c.width * c.channels;
      std::vector<float> pixels(3 * n + shift);
      // Mixed signs, fractions of 7 and powers of 2 up to 39 make the partial sums round, so
      // another order of additions would most likely show in the last bits. The formula is fixed,
      // as random pixels would have no constant sum.
      for (int i = 0; i < 3 * n; i++) pixels[i + shift] = std::ldexp(float(i * 7919 % 10007 - 5000) / 7, i % 40);
      double sum[4];
      ASSERT_EQ(Ok, c.sum(pixels.data() + shift, n * 4, {c.width, 3}, sum, c.hint));
      EXPECT_EQ(c.want, sum[c.channels - 1]) << c.channels << " channels, width " << c.width << ", hint " << c.hint;
    }
}

TEST(Sum, ChecksPointersAndSizesOnly) {
  const uint8_t pixels[12] = {1, 2, 3};
  double sum = 7;
  EXPECT_EQ(ErrNullPointer, olmiSum_8u_C1R(nullptr, 1, {0, 1}, &sum));
  EXPECT_EQ(ErrNullPointer, olmiSum_8u_C1R(pixels, 1, {0, 1}, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiMean_8u_C1R(nullptr, 1, {0, 1}, nullptr));
  EXPECT_EQ(ErrSize, olmiSum_8u_C1R(pixels, 1, {0, 1}, &sum));
  EXPECT_EQ(ErrSize, olmiMean_8u_C1R(pixels, 1, {1, -1}, &sum));
  // Still the initial value: none of the failed calls has written to it.
  EXPECT_EQ(7, sum);
  // Steps aren't checked, and a negative one reads upward from the last row: 3 + 2 + 1.
  EXPECT_EQ(Ok, olmiSum_8u_C1R(pixels + 2, -1, {1, 3}, &sum));
  EXPECT_EQ(6, sum);
}

template <class T, class Count>
void checkCounts(int channels, int counted, Count count) {
  // Both bounds belong to the range, and the third channel accepts nothing but 100. There are
  // three entries, so a fourth channel must not be used as an index.
  const T lower[] = {20, 0, 100}, upper[] = {120, 200, 100};
  for (int width : widths)
    for (int height : {1, 5, 300}) {  // more rows than a counter of 8 bits holds
      // Tall images are tested at small widths alone, which keeps the work down. A column may then
      // count up to 300, past the 255 of an 8-bit counter.
      if (height == 300 && width > 3) continue;
      TestImage<T> image(width, height, channels);
      // The -1 marks counts that nobody wrote. The entry after the last counted channel must keep
      // it, which for AC4 is the one of alpha.
      int want[3] = {}, got[4] = {-1, -1, -1, -1};
      for (int y = 0; y < height; y++)
        for (int x = 0; x < width * channels; x++) {
          const int c = x % channels;
          // Puts the exact bounds into the image, which random values might miss. The remainder by
          // 3 gives alpha the bounds of the first channel.
          if (x % 7 == 0) image.set(x, y, lower[c % 3]);
          if (x % 7 == 1) image.set(x, y, upper[c % 3]);
          if (c < counted) want[c] += lower[c] <= image.at(x, y) && image.at(x, y) <= upper[c];
        }
      ASSERT_EQ(Ok, count(image.pixels, image.step, image.roi(), got, lower, upper));
      for (int c = 0; c < counted; c++) ASSERT_EQ(want[c], got[c]) << width << " x " << height << ", channel " << c;
      ASSERT_EQ(-1, got[counted]);
    }
}

TEST(CountInRange, CountsEachChannel) {
  // The single-channel functions take their bounds by value. This wrapper passes on the first
  // entry of each array, so that checkCounts can call them like the others.
  const auto one = [](auto function) {
    return [=](auto src, int step, RoiSize roi, int* counts, auto lower, auto upper) {
      return function(src, step, roi, counts, *lower, *upper);
    };
  };
  checkCounts<uint8_t>(1, 1, one(olmiCountInRange_8u_C1R));
  checkCounts<uint8_t>(3, 3, olmiCountInRange_8u_C3R);
  checkCounts<uint8_t>(4, 3, olmiCountInRange_8u_AC4R);
  checkCounts<float>(1, 1, one(olmiCountInRange_32f_C1R));
  checkCounts<float>(3, 3, olmiCountInRange_32f_C3R);
  checkCounts<float>(4, 3, olmiCountInRange_32f_AC4R);
}

TEST(CountInRange, LeavesNanOut) {
  const float infinite = INFINITY, pixels[] = {NAN, -infinite, -0.0f, 1, infinite};
  const struct {
    float lower, upper;
    // NaN as a pixel is never counted. As a lower bound it shuts nothing else out, so 3 pixels are
    // at most 1, but as an upper bound it lets nothing in. In {0, 1}, -0.0f counts as 0.
    int count;
  } cases[] = {{-infinite, infinite, 4}, {0, 1, 2}, {NAN, 1, 3}, {0, NAN, 0}};
  for (const auto& c : cases) {
    int count = -1;
    // An ordinary less-than comparison with NaN raises FE_INVALID. The flag is cleared first, so
    // that finding it afterwards can be blamed on the call.
    std::feclearexcept(FE_ALL_EXCEPT);
    EXPECT_EQ(Ok, olmiCountInRange_32f_C1R(pixels, sizeof pixels, {5, 1}, &count, c.lower, c.upper));
    EXPECT_EQ(0, std::fetestexcept(FE_INVALID)) << "what a caller may have trapped";
    EXPECT_EQ(c.count, count) << c.lower << " to " << c.upper;
  }
}

TEST(CountInRange, ChecksInOrder) {
  // The third channel's lower bound of 5 exceeds its upper bound of 4, so every call here has a
  // bad range, except where upper is null. The earlier errors show that pointers, step and size
  // are checked before it, in this order.
  const uint8_t pixels[12] = {}, lower[] = {1, 1, 5}, upper[] = {1, 2, 4};
  int counts[3] = {7, 7, 7};
  EXPECT_EQ(ErrNullPointer, olmiCountInRange_8u_C3R(pixels, 0, {0, 1}, counts, lower, nullptr));
  EXPECT_EQ(ErrStep, olmiCountInRange_8u_C3R(pixels, 0, {0, 1}, counts, lower, upper));
  EXPECT_EQ(ErrSize, olmiCountInRange_8u_C3R(pixels, 12, {0, 1}, counts, lower, upper));
  EXPECT_EQ(ErrRange, olmiCountInRange_8u_C3R(pixels, 12, {4, 1}, counts, lower, upper));
  // The counts stay as they were when a call fails.
  EXPECT_EQ(7, counts[0]);
}

}  // namespace olmi::test

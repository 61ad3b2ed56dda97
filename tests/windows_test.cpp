/*
 * Checks Bartlett and Hamming windows, which multiply an image by weights falling from its middle
 * to its edges. Each form, separable or radial, is compared with the formula in double precision,
 * and its in-place version must then give exactly the same result. Small fixed cases pin exact
 * values, the use of the processor's rounding mode, buffer sizes and the order of error checks.
 */
#include <olmi/frequency.h>

#include <cfenv>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {
namespace {

template <class T>
struct Form {
  bool hamming, separable;
  StatusCode (*f)(const T*, int, T*, int, RoiSize, uint8_t*);
  StatusCode (*inPlace)(T*, int, RoiSize, uint8_t*);
};
#define FORMS(type)                                                                       \
  {                                                                                       \
    {false, false, olmiWinBartlett_##type##_C1R, olmiWinBartlett_##type##_C1IR},          \
        {true, false, olmiWinHamming_##type##_C1R, olmiWinHamming_##type##_C1IR},         \
        {false, true, olmiWinBartlettSep_##type##_C1R, olmiWinBartlettSep_##type##_C1IR}, \
        {true, true, olmiWinHammingSep_##type##_C1R, olmiWinHammingSep_##type##_C1IR},    \
  }

// The weight at a distance from the middle: 0 there, 1 at the edge.
double weight(bool hamming, double distance) {
  // In the radial forms corners lie further out than 1, up to the square root of 2. The clamp
  // gives them the edge's weight: 0 for Bartlett, 0.54 - 0.46 = 0.08 for Hamming.
  distance = std::min(distance, 1.0);
  return hamming ? 0.54 + 0.46 * std::cos(M_PI * distance) : 1 - distance;
}
// For n = 5 the distances are 1, 0.5, 0, 0.5, 1. n must be at least 2.
double along(bool hamming, int i, int n) { return weight(hamming, std::abs(2.0 * i / (n - 1) - 1)); }

template <class T>
double weight(const Form<T>& form, RoiSize size, int x, int y) {
  const auto [w, h] = size;
  const double row = along(form.hamming, x, w), column = along(form.hamming, y, h);
  if (form.separable) return row * column;
  // The lines through the middle have the weights of a row and a column. All others are counted from the edges.
  if (2 * y + 1 == h) return row;
  if (2 * x + 1 == w) return column;
  // These distances divide by the size, not by size - 1: a width of 4 gives 1, 0.5, 0.5, 1. Taking
  // the nearer edge makes the weights symmetrical.
  const double dx = 1 - 2.0 * std::min(x, w - 1 - x) / w, dy = 1 - 2.0 * std::min(y, h - 1 - y) / h;
  return weight(form.hamming, std::hypot(dx, dy));
}

template <class T>
void testType(std::initializer_list<Form<T>> forms) {
  for (const Form<T>& form : forms)
    for (RoiSize size : {RoiSize{3, 3}, {4, 4}, {5, 8}, {33, 3}, {64, 5}, {200, 31}, {517, 18}}) {
      SCOPED_TRACE(testing::Message() << (form.hamming ? "Hamming " : "Bartlett ") << form.separable << ", "
                                      << size.width << " x " << size.height << ", " << sizeof(T) << " bytes");
      TestImage<T> src(size.width, size.height, 1), dst(size.width, size.height, 1, 4 * sizeof(T));
      int bytes;
      // One reported size, asked for with 8-bit data, has to do for every form and type tested
      // here.
      ASSERT_EQ(Ok, olmiWinHammingGetBufferSize(DataType8u, size, &bytes));
      std::vector<uint8_t> buffer(bytes);
      ASSERT_EQ(Ok, form.f(src.pixels, src.step, dst.pixels, dst.step, size, buffer.data()));
      dst.expectGapsUntouched();
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++) {
          // Integer results may be off by half a unit from rounding, plus some slack for values
          // near a half.
          const double want = src.at(x, y) * weight(form, size, x, y), error = std::abs(want) * 1e-6 + 3e-4;
          ASSERT_NEAR(want, dst.at(x, y), std::is_integral_v<T> ? 0.5 + error * 50 : error) << x << ", " << y;
        }
      // This overwrites src, so it has to follow the comparison above, which still reads the
      // unweighted pixels.
      ASSERT_EQ(Ok, form.inPlace(src.pixels, src.step, size, buffer.data()));
      expectImage(src, [&](int x, int y) { return dst.at(x, y); });
    }
}

TEST(Windows, Weights) {
  testType<uint8_t>(FORMS(8u));
  testType<uint16_t>(FORMS(16u));
  testType<float>(FORMS(32f));
}

TEST(Windows, ExactResults) {
  uint8_t buffer[500], bytes[15];
  const auto expect = [&](std::initializer_list<int> values) {
    EXPECT_TRUE(std::equal(values.begin(), values.end(), bytes));
  };
  std::fill(bytes, bytes + 15, 200);
  EXPECT_EQ(Ok, olmiWinBartlettSep_8u_C1IR(bytes, 5, {5, 3}, buffer));
  // Weights are 0, 0.5, 1, 0.5, 0 along the row and 0, 1, 0 down the columns.
  expect({0, 0, 0, 0, 0, 0, 100, 200, 100, 0, 0, 0, 0, 0, 0});
  std::fill(bytes, bytes + 9, 100);
  EXPECT_EQ(Ok, olmiWinHammingSep_8u_C1IR(bytes, 3, {3, 3}, buffer));
  // Edges get 100 * 0.08 = 8, corners 100 * 0.08 * 0.08 = 0.64, rounded to 1.
  expect({1, 8, 1, 8, 100, 8, 1, 8, 1});
  // 101 / 2 lies halfway: the processor decides.
  std::fill(bytes, bytes + 15, 101);
  // Rounding to nearest would turn 50.5 into the even 50; upwards it must be 51. The mode is reset
  // before anything else runs.
  fesetround(FE_UPWARD);
  EXPECT_EQ(Ok, olmiWinBartlettSep_8u_C1IR(bytes, 5, {5, 3}, buffer));
  fesetround(FE_TONEAREST);
  expect({0, 0, 0, 0, 0, 0, 51, 101, 51, 0});

  float ones[64 * 48];
  std::fill(ones, ones + 16, 1);
  EXPECT_EQ(Ok, olmiWinBartlett_32f_C1IR(ones, 16, {4, 4}, buffer));
  // Pixel (1, 1) is 0.5 from the middle on both axes, so its weight is 1 - sqrt(0.5). Pixel (2, 2)
  // mirrors it.
  EXPECT_TRUE(ones[0] == 0 && ones[5] == 0.29289323f && ones[10] == ones[5]);
  std::fill(ones, ones + 64 * 48, 1);
  EXPECT_EQ(Ok, olmiWinHamming_32f_C1IR(ones, 256, {64, 48}, buffer));
  // The whole first row is at distance 1 or more and shares one weight, 0.08 with the error of
  // float arithmetic.
  for (int i = 0; i < 64; i++) EXPECT_EQ(0.080000043f, ones[i]);
}

TEST(Windows, Errors) {
  int bytes;
  for (auto size : {olmiWinBartlettGetBufferSize, olmiWinBartlettSepGetBufferSize, olmiWinHammingSepGetBufferSize}) {
    EXPECT_TRUE(size(DataType16u, {100, 50}, &bytes) == Ok && bytes == 672);
    EXPECT_TRUE(size(DataType32f, {3, 3}, &bytes) == Ok && bytes == 96);
    // Null is reported before size, and size before type. Both dimensions must be at least 3.
    EXPECT_EQ(ErrNullPointer, size(DataType16s, {2, 3}, nullptr));
    EXPECT_EQ(ErrSize, size(DataType16s, {3, 2}, &bytes));
    EXPECT_EQ(ErrDataType, size(DataType16s, {3, 3}, &bytes));
    EXPECT_TRUE(size(DataType8u, {1 << 28, 1 << 28}, &bytes) == ErrSizeOverflow && bytes == 0);
  }
  float x[9] = {};
  uint8_t buffer[100];
  // The filters check in the same way: null before size, size before step.
  EXPECT_EQ(ErrNullPointer, olmiWinHamming_32f_C1R(x, 0, x, 0, {2, 2}, nullptr));
  EXPECT_EQ(ErrSize, olmiWinBartlettSep_32f_C1R(x, 0, x, 0, {2, 3}, buffer));
  EXPECT_EQ(ErrStep, olmiWinBartlett_32f_C1IR(x, 0, {3, 3}, buffer));
}

}  // namespace
}  // namespace olmi::test

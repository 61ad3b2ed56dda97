// DotProd and DotProdCol.
#include <olmi/elementary.h>

#include <array>
#include <cmath>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

using Results = std::array<double, 4>;

// Which products meet in which sum, and how the sums come together, decides the last bits of the results.
template <class T>
Results sumInLanes(int channels, const TestImage<T>& a, const TestImage<T>& b) {
  // Lanes carry on from row to row; only the index i restarts. For one channel of floats with n =
  // 21, whole is 16: samples 0 to 15 go to wide[0..15] and samples 16 to 20 to narrow[0..4].
  // Integers have whole = 0 and use the narrow lanes alone.
  const int n = a.width * channels, few = channels == 3 ? 12 : 8, many = 2 * few;
  double wide[24] = {}, narrow[12] = {}, sum[12];
  for (int y = 0; y < a.height; y++)
    for (int i = 0; i < n; i++) {
      const int whole = std::is_floating_point_v<T> ? n / many * many : 0;
      double& lane = i < whole ? wide[i % many] : narrow[(i - whole) % few];
      // A product of two floats is exact in double, but one of two 32-bit integers can need 64
      // bits, so the single rounding of fma shows in the sum.
      lane = std::fma(double(a.at(i, y)), double(b.at(i, y)), lane);
    }
  if (channels == 3) {
    for (int i = 0; i < 12; i++) sum[i] = (wide[i] + narrow[i]) + wide[i + 12];
    // Both 12 and 24 are multiples of 3, so lane i holds samples of channel i % 3, and channel 0
    // gathers lanes 0, 6, 3 and 9 in these pairs.
    const auto channel = [&](int k) { return (sum[k] + sum[k + 6]) + (sum[k + 3] + sum[k + 9]); };
    return {channel(0), channel(1), channel(2)};
  }
  const auto both = [&](int i) { return wide[i] + wide[i + 8]; };
  // The first 16 wide and 8 narrow lanes fold to four sums: one for each of four channels, or four
  // parts of a single channel's total.
  for (int i = 0; i < 4; i++) sum[i] = ((both(i) + narrow[i]) + both(i + 4)) + narrow[i + 4];
  if (channels == 4) return {sum[0], sum[1], sum[2], sum[3]};
  return {(sum[0] + sum[2]) + (sum[1] + sum[3])};
}

// Keeps one running sum per channel. With 8- and 16-bit samples the order makes no difference
// while the sums stay below 2^53, as double holds them exactly.
template <class T>
Results sumInOrder(int channels, const TestImage<T>& a, const TestImage<T>& b) {
  Results sum{};
  for (int y = 0; y < a.height; y++)
    for (int i = 0; i < a.width * channels; i++)
      sum[i % channels] = std::fma(double(a.at(i, y)), double(b.at(i, y)), sum[i % channels]);
  return sum;
}

template <class T, class F>
void checkDotProduct(Layout layout, F function) {
  const int channels = layout.channels;
  for (int width : widths) {
    TestImage<T> a(width, 3, channels), b(width, 3, channels, 0);
    const Results want = sizeof(T) == 4 && !layout.keepsAlpha ? sumInLanes(channels, a, b) : sumInOrder(channels, a, b);
    // The -1 marks entries that the function must leave alone, those from colours() on. Both
    // arrays start alike, so they can later be compared whole.
    Results got = {-1, -1, -1, -1}, upward = got;
    ASSERT_EQ(Ok, function(a.pixels, a.step, b.pixels, b.step, a.roi(), got.data()));
    for (int c = 0; c < 4; c++)
      ASSERT_EQ(c < layout.colours() ? want[c] : -1, got[c]) << "width " << width << ", channel " << c;

    // Whole numbers have the same sums from the last row to the first.
    if (sizeof(T) == 4) continue;
    const auto lastRow = [](const TestImage<T>& i) { return Image<const T>{i.pixels, i.step}.row(i.height - 1); };
    ASSERT_EQ(Ok, function(lastRow(a), -a.step, lastRow(b), -b.step, a.roi(), upward.data()));
    ASSERT_EQ(got, upward);
  }
}

TEST(DotProd, EachChannel){
// L serves as the layout argument and as text in the function name. Each expansion is a block,
// which ends its trace and needs no semicolon after it.
#define CHECK_LAYOUT(type, T, L)                           \
  {                                                        \
    SCOPED_TRACE(#type "_" #L);                            \
    checkDotProduct<T>(L, olmiDotProd_##type##64f_##L##R); \
  }
#define CHECK(type, T) \
  CHECK_LAYOUT(type, T, C1) CHECK_LAYOUT(type, T, C3) CHECK_LAYOUT(type, T, C4) CHECK_LAYOUT(type, T, AC4)
    CHECK(8u, uint8_t) CHECK(16u, uint16_t) CHECK(16s, int16_t) CHECK(32u, uint32_t) CHECK(32s, int32_t)
        CHECK(32f, float)}

// A step of one sample reads one row again and again: more samples than any partial sum can hold.
TEST(DotProd, HoldsTheLargestSamples) {
  const int width = 1 << 20, height = 2200;
  double result[4];
  // Row y starts y samples in, so the last row ends at sample width + height - 1. Equal samples
  // make the rows alike in spite of the shift.
  const std::vector<uint8_t> white(width + height, 255);
  EXPECT_EQ(Ok, olmiDotProd_8u64f_C1R(white.data(), 1, white.data(), 1, {width, 100}, result));
  EXPECT_EQ(255e0 * 255 * width * 100, result[0]);
  EXPECT_EQ(Ok, olmiDotProd_8u64f_C4R(white.data(), 1, white.data(), 1, {width / 4, 400}, result));
  EXPECT_EQ(255e0 * 255 * width * 100, result[3]);
  const std::vector<int16_t> lowest(width + height, INT16_MIN);
  // There are 2^22 products of 2^30 each, so the sum is 2^52, still exact in double.
  EXPECT_EQ(Ok, olmiDotProd_16s64f_C1R(lowest.data(), 2, lowest.data(), 2, {width, 4}, result));
  EXPECT_EQ(0x1p30 * width * 4, result[0]);
  const std::vector<int16_t> minusOne(width + height, -1), one(width + height, 1);
  EXPECT_EQ(Ok, olmiDotProd_16s64f_C4R(minusOne.data(), 2, one.data(), 2, {width / 4, 8}, result));
  EXPECT_EQ(-2 * width, result[3]);
  const std::vector<uint16_t> highest(width + height, 65535);
  EXPECT_EQ(Ok, olmiDotProd_16u64f_C1R(highest.data(), 2, highest.data(), 2, {width, height}, result));
  EXPECT_DOUBLE_EQ(65535e0 * 65535 * width * height, result[0]);  // more than 2^63
}

TEST(DotProd, Checks) {
  const uint16_t samples[] = {2, 3, 5, 7};
  double result = -1;
  EXPECT_EQ(ErrNullPointer, olmiDotProd_16u64f_C1R(nullptr, 0, samples, 0, {0, 0}, &result));
  EXPECT_EQ(ErrNullPointer, olmiDotProd_16u64f_C1R(samples, 0, nullptr, 0, {0, 0}, &result));
  EXPECT_EQ(ErrNullPointer, olmiDotProd_16u64f_C1R(samples, 0, samples, 0, {0, 0}, nullptr));
  EXPECT_EQ(ErrSize, olmiDotProd_16u64f_C1R(samples, 2, samples, 2, {1, 0}, &result));
  EXPECT_EQ(ErrSize, olmiDotProd_16u64f_C1R(samples, 0, samples, 2, {1, 1}, &result));
  EXPECT_EQ(ErrSize, olmiDotProd_16u64f_C1R(samples, 2, samples, 0, {1, 1}, &result));
  EXPECT_EQ(-1, result);
  // Steps count whole samples, in both directions.
  EXPECT_EQ(Ok, olmiDotProd_16u64f_C1R(samples, 5, samples + 3, -5, {1, 2}, &result));
  // Five bytes hold two whole samples, and -5 goes back two, not three: one image reads 2 then 5,
  // the other 7 then 3.
  EXPECT_EQ(2 * 7 + 5 * 3, result);
}

template <class T>
void checkColumns(StatusCode (*function)(const T* const*, const T*, int, T*, int)) {
  for (int length : widths)
    for (int count = 1; count <= 9; count++) {
      TestImage<T> rows(length, 9, 1), dst(length, 1, 1);
      const T* row[9];
      T taps[9];
      for (int i = 0; i < 9; i++) row[i] = Image<const T>{rows.pixels, rows.step}.row(i), taps[i] = randomValue<T>();
      ASSERT_EQ(Ok, function(row, taps, count, dst.pixels, length));
      expectImage(dst, [&](int x, int) {
        const auto add = [&](int i, T sum) { return std::fma(rows.at(x, i), taps[i], sum); };
        if (count < 3) return count == 1 ? taps[0] * rows.at(x, 0) : add(1, taps[0] * rows.at(x, 0));
        // From three rows on, row 1 starts the sum, then 0 and 2 follow. Full triples are added
        // last row first, leftovers in ascending order: eight rows go 1, 0, 2, 5, 4, 3, 6, 7.
        T sum = add(2, add(0, rows.at(x, 1) * taps[1]));
        int i = 3;
        for (; i + 2 < count; i += 3) sum = add(i, add(i + 1, add(i + 2, sum)));
        for (; i < count; i++) sum = add(i, sum);
        return sum;
      });
    }
}

TEST(DotProdCol, WeighsRows) {
  checkColumns<float>(olmiDotProdCol_32f_L2);
  checkColumns<double>(olmiDotProdCol_64f_L2);
}

TEST(DotProdCol, FirstTapOfOneOrTwoRows) {
  const float special[] = {NAN, -HUGE_VALF, -0.0f}, ones[] = {1, 1, 1}, *rows[] = {special, ones};
  float dst[3];
  const float zero[] = {-0.0f, 2}, one = 1;
  // A zero first tap drops its row and leaves +0; multiplying would turn the NaN and the infinity
  // into NaN.
  EXPECT_EQ(Ok, olmiDotProdCol_32f_L2(rows, zero, 1, dst, 3));
  for (float v : dst) EXPECT_TRUE(v == 0 && !std::signbit(v));
  EXPECT_EQ(Ok, olmiDotProdCol_32f_L2(rows, zero, 2, dst, 3));
  for (float v : dst) EXPECT_EQ(2, v);
  EXPECT_EQ(Ok, olmiDotProdCol_32f_L2(rows, &one, 1, dst, 3));
  // NaN differs even from itself and -0 equals 0, so it takes the bytes to show that a tap of one
  // copies the row.
  EXPECT_EQ(0, std::memcmp(special, dst, sizeof dst));
}

TEST(DotProdCol, Checks) {
  const float values[] = {1, 2}, *rows[] = {values, nullptr};
  float dst = 7;
  EXPECT_EQ(ErrNullPointer, olmiDotProdCol_32f_L2(nullptr, values, 0, &dst, 0));
  EXPECT_EQ(ErrNullPointer, olmiDotProdCol_32f_L2(rows, nullptr, 0, &dst, 0));
  EXPECT_EQ(ErrNullPointer, olmiDotProdCol_32f_L2(rows, values, 0, nullptr, 0));
  // The null in rows[1] is reported only once count and length are valid.
  EXPECT_EQ(ErrSize, olmiDotProdCol_32f_L2(rows, values, 2, &dst, 0));
  EXPECT_EQ(ErrSize, olmiDotProdCol_32f_L2(rows, values, 0, &dst, 1));
  EXPECT_EQ(ErrNullPointer, olmiDotProdCol_32f_L2(rows, values, 2, &dst, 1));
  EXPECT_EQ(7, dst);
}

}  // namespace olmi::test

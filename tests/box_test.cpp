/*
 * Checks box filters and window sums against plain loops that add up each window anew. windowSum
 * and mean form the model, and checkBox asks for the buffer size, runs the filter and has the
 * pixels compared with that model. The other tests look at what such a comparison could miss: huge
 * sums, the rounding mode, values that would linger in a sliding sum, trapped overflows, rows
 * moved in place, and which error is returned when several apply.
 */
#include <olmi/filter.h>

#include <cfenv>
#include <cfloat>
#include <climits>

#include "tests/region.h"

namespace olmi::test {

// The window starts (width - 1) / 2 pixels left of x, so even widths lean to the right: 4 covers x
// - 1 to x + 2. The sum is cut to a whole number at the end, so for float pixels the model holds
// only if the samples add up to one.
template <class T>
int64_t windowSum(const Region<T>& src, int x, int y, int channel, RoiSize mask) {
  double sum = 0;
  for (int i = 0; i < mask.height; i++)
    for (int j = 0; j < mask.width; j++)
      sum += src.at(x + j - (mask.width - 1) / 2, y + i - (mask.height - 1) / 2, channel);
  return int64_t(sum);
}

// How the sum of a window becomes a pixel.
template <class T>
T mean(int64_t sum, RoiSize mask, bool fourChannels) {
  // The reciprocal is rounded to float before it is used, so a product with it can differ in the
  // last bit from a true division.
  const float scale = 1.0f / float(mask.width * mask.height);
  if constexpr (std::is_floating_point_v<T>) {
    return float(sum) * scale;
  } else if (sizeof(T) == 2 && fourChannels) {
    const int zero = std::numeric_limits<T>::min();
    // Halves go up here. Taking off the type's minimum makes the sum non-negative, so that the
    // cast to int rounds down. For int16_t, a sum of 10 over 2 x 2 pixels becomes 10 + 131072 =
    // 131082; a quarter of it plus 0.5 is 32771, and 32771 - 32768 = 3.
    return T(int(std::fma(float(sum - int64_t(zero) * mask.width * mask.height), scale, 0.5f)) + zero);
  } else {
    // nearbyint follows the current rounding mode, which by default takes halves to the even
    // number: 2.5 becomes 2 here, but 3 in the branch above.
    return T(std::clamp<float>(std::nearbyint(float(sum) * scale), std::numeric_limits<T>::min(),
                               std::numeric_limits<T>::max()));
  }
}

template <class T, class Filter>
void checkBox(Layout layout, Filter filter) {
  for (const RoiSize mask : {RoiSize{1, 1}, {2, 2}, {3, 3}, {5, 5}, {7, 7}, {9, 4}, {1, 6}, {12, 1}})
    checkFilter<T, T>(
        layout, 12, {{1, 1}, {5, 7}, {23, 9}, {75, 20}},
        [&](Region<T>& src, T* dst, int step, std::vector<uint8_t>& buffer) {
          // The buffer can only be sized in here, since its size depends on the image as well as
          // on the mask, type and channels.
          int bytes = 0;
          EXPECT_EQ(Ok, olmiFilterBoxBorderGetBufferSize(src.size, mask, typeOf<T>, layout.channels, &bytes));
          buffer.resize(bytes);
          return filter(src.first, src.image.step, dst, step, src.size, mask, src.border, src.value, buffer.data());
        },
        [&](auto& src, int x, int y, int channel) {
          return mean<T>(windowSum(src, x, y, channel, mask), mask, layout.channels == 4);
        });
}

TEST(FilterBox, IsTheMeanOfTheWindow) {
  checkBox<uint8_t>(C1, olmiFilterBoxBorder_8u_C1R);
  checkBox<uint8_t>(C3, olmiFilterBoxBorder_8u_C3R);
  checkBox<uint8_t>(AC4, olmiFilterBoxBorder_8u_AC4R);
  checkBox<uint16_t>(C1, olmiFilterBoxBorder_16u_C1R);
  checkBox<uint16_t>(C4, olmiFilterBoxBorder_16u_C4R);
  checkBox<int16_t>(C3, olmiFilterBoxBorder_16s_C3R);
  checkBox<int16_t>(AC4, olmiFilterBoxBorder_16s_AC4R);
  checkBox<float>(C1, olmiFilterBoxBorder_32f_C1R);
  checkBox<float>(C3, olmiFilterBoxBorder_32f_C3R);
  checkBox<float>(AC4, olmiFilterBoxBorder_32f_AC4R);
}

// Windows of so many samples that their sums pass 32 bits.
TEST(FilterBox, LargeWindowsStayExact) {
  // 301 * 201 = 60501 samples near 65535 add up to about 3.96 billion, more than an int holds. The
  // window is also far larger than the image, which is mirrored several times inside it.
  const RoiSize size{40, 30}, mask{301, 201};
  TestImage<uint16_t> src(size.width, size.height, 1), dst(size.width, size.height, 1);
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) src.set(x, y, uint16_t(65535 - x % 2));
  int bytes;
  EXPECT_EQ(Ok, olmiFilterBoxBorderGetBufferSize(size, mask, DataType16u, 1, &bytes));
  std::vector<uint8_t> buffer(bytes);
  EXPECT_EQ(Ok, olmiFilterBoxBorder_16u_C1R(src.pixels, src.step, dst.pixels, dst.step, size, mask, BorderMirror,
                                            nullptr, buffer.data()));
  // No sample is below 65534, so no mean may be. An upper limit needs no test, as 65535 is the
  // largest uint16_t.
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) ASSERT_LE(65534, dst.at(x, y));
}

// Small masks of single bytes give the nearest integer in any mode.
TEST(FilterBox, RoundsAsTheProcessorIsSet) {
  const uint8_t one = 1, border = 0;
  std::vector<uint8_t> buffer(10000);
  std::fesetround(FE_UPWARD);
  // A lone 1 among zeros has the mean 1 / 9, 1 / 25, 1 / 49 or 1 / 81. The first three give 0 even
  // though the mode is upward; only the 9 x 9 mask follows the mode and gives 1.
  for (const int size : {3, 5, 7, 9}) {
    // No window here can have the mean 99, so a call that writes nothing is noticed.
    uint8_t mean = 99;
    olmiFilterBoxBorder_8u_C1R(&one, 1, &mean, 1, {1, 1}, {size, size}, BorderConst, &border, buffer.data());
    EXPECT_EQ(size == 9, mean) << size;
  }
  EXPECT_EQ(FE_UPWARD, std::fegetround());

  // Only a ninth that was rounded up before brings 9 back to 1.
  const float pixel = 1;
  float mean = 0;
  std::fesetround(FE_DOWNWARD);
  olmiFilterBoxBorder_32f_C1R(&pixel, 4, &mean, 4, {1, 1}, {3, 3}, BorderReplicate, nullptr, buffer.data());
  // The mode would otherwise stay set for the tests that follow. The checks before this line are
  // EXPECTs, which don't leave the function early.
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(1, mean);
}

// One value that is not a number, or far larger than the others, shows in the windows that hold it and in no other.
template <class T, class Filter>
void checkTraces(Filter filter) {
  const RoiSize size{60, 50};
  for (const RoiSize mask : {RoiSize{7, 9}, {150, 5}})
    for (const T odd : {T(NAN), T(1e30)}) {
      // The source is larger by the mask less one pixel, so each window lies wholly inside it.
      TestImage<T> src(size.width + mask.width - 1, size.height + mask.height - 1, 1), dst(size.width, size.height, 1);
      for (int y = 0; y < src.height; y++)
        for (int x = 0; x < src.width; x++) src.set(x, y, 0.5);
      // A sum that slides along by adding and subtracting would stay NaN for good, and beside 1e30
      // it would lose the 0.5s.
      src.set(src.width / 2, src.height / 2, odd);
      const PixelPoint anchor{(mask.width - 1) / 2, (mask.height - 1) / 2};
      EXPECT_EQ(Ok, filter(Image<T>{src.pixels, src.step}.row(anchor.y) + anchor.x, src.step, dst.pixels, dst.step,
                           size, mask, anchor));
      int touched = 0;
      // The comparison is negated so that NaN counts as touched, since every less-than with NaN is
      // false.
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++) touched += !(std::abs(dst.at(x, y) - T(0.5)) < 1e-6);
      // The odd value lies in mask.width windows across, but in no more than there are: 7 * 9 = 63
      // for the first mask and 60 * 5 = 300 for the second.
      EXPECT_EQ(std::min(mask.width, size.width) * mask.height, touched);
    }
}

TEST(FilterBox, OddValuesLeaveNoTrace) {
  std::vector<uint8_t> buffer(1 << 20);
  // This form takes no anchor, so the last argument is dropped. BorderInMem has the pixels around
  // the image read from memory, where checkTraces has put them.
  checkTraces<float>([&](auto src, int srcStep, auto dst, int dstStep, RoiSize size, RoiSize mask, PixelPoint) {
    return olmiFilterBoxBorder_32f_C1R(src, srcStep, dst, dstStep, size, mask, BorderInMem, nullptr, buffer.data());
  });
  checkTraces<double>(olmiFilterBox_64f_C1R);
  const double zero = -0.0;
  double mean = 1;
  EXPECT_EQ(Ok, olmiFilterBox_64f_C1R(&zero, 8, &mean, 8, {1, 1}, {1, 1}, {0, 0}));
  // Since -0.0 == 0 also holds, the sign has to be looked at separately.
  EXPECT_TRUE(mean == 0 && !std::signbit(mean));
}

// A caller may have overflows trapped, and anything in the channel that isn't filtered.
TEST(FilterBox, LetsNoAlphaTrap) {
  std::vector<float> src(4 * 20 * 20, 1), dst(src.size());
  // Two of these alphas added together overflow a float, so a filter that sums them up along with
  // the colours would set off the trap.
  for (size_t i = 3; i < src.size(); i += 4) src[i] = FLT_MAX;
  std::vector<uint8_t> buffer(1 << 20);
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_OVERFLOW);
  for (const int size : {3, 4})
    EXPECT_EQ(Ok, olmiFilterBoxBorder_32f_AC4R(src.data(), 320, dst.data(), 320, {20, 20}, {size, size}, BorderMirror,
                                               nullptr, buffer.data()));
  // fedisableexcept returns the traps that were on until now, which shows that the filter left
  // them as it found them.
  EXPECT_EQ(FE_OVERFLOW, fedisableexcept(FE_ALL_EXCEPT));
  EXPECT_FLOAT_EQ(1, dst[0]);
}

// In place, rows come closer together where the destination's step is the smaller one.
TEST(FilterBox, MovesRowsInPlace) {
  const int width = 40, height = 9;
  std::vector<float> image((width + 1) * height);
  for (size_t i = 0; i < image.size(); i++) image[i] = float(i);
  uint8_t buffer;
  EXPECT_EQ(Ok, olmiFilterBoxBorder_32f_C1R(image.data(), (width + 1) * 4, image.data(), width * 4, {width, height},
                                            {1, 1}, BorderReplicate, nullptr, &buffer));
  // Row 1 moves from element 41 to element 40 and so overlaps its own old place; later rows must
  // not be overwritten before they are read. Element i comes from i + i / width, for example 40
  // from 41.
  for (int i = 0; i < width * height; i++) ASSERT_EQ(float(i + i / width), image[i]);
}

template <class T, class Sum>
void checkSums(Layout layout, bool rows, Sum sum) {
  for (const int length : {1, 2, 5, 40})
    for (const int width : {1, 7, 16, 75}) {
      // A length of 5 has the anchor 1 and covers -1 to 3. Even 40 samples of 65535 add up to only
      // 2621400, below 2^24, so the float results are exact.
      const int anchor = length / 3;
      Region<T> src({width, 9}, layout.channels, BorderInMem, 40);
      TestImage<float> dst(width, 9, layout.channels);
      EXPECT_EQ(Ok, sum(src.first, src.image.step, dst.pixels, dst.step, dst.roi(), length, anchor));
      expectImage(dst, [&](int x, int y) {
        double total = 0;
        for (int i = -anchor; i < length - anchor; i++)
          total += src.at(x / layout.channels + (rows ? i : 0), y + (rows ? 0 : i), x % layout.channels);
        return float(total);
      });
    }
}

TEST(SumWindow, AddsUpRunsOfPixels) {
  checkSums<uint8_t>(C1, true, olmiSumWindowRow_8u32f_C1R);
  checkSums<uint16_t>(C3, true, olmiSumWindowRow_16u32f_C3R);
  checkSums<int16_t>(C4, true, olmiSumWindowRow_16s32f_C4R);
  checkSums<uint8_t>(C3, false, olmiSumWindowColumn_8u32f_C3R);
  checkSums<uint16_t>(C1, false, olmiSumWindowColumn_16u32f_C1R);
  checkSums<int16_t>(C4, false, olmiSumWindowColumn_16s32f_C4R);
}

TEST(FilterBox, ChecksItsArguments) {
  uint8_t a[64] = {};
  const RoiSize one{1, 1}, none{0, 1};
  // The three-channel form looks at the border kind even before the pointers. The one-channel form
  // goes through pointers, steps, size, mask and border in turn, and each of the next calls
  // corrects one more argument to reach the next check.
  EXPECT_EQ(ErrBorder, olmiFilterBoxBorder_8u_C3R(nullptr, 0, a, 3, none, none, 0x100, nullptr, a));
  EXPECT_EQ(ErrNullPointer, olmiFilterBoxBorder_8u_C1R(nullptr, 0, a, 3, none, none, 0x100, nullptr, a));
  EXPECT_EQ(ErrStep, olmiFilterBoxBorder_8u_C1R(a, 0, a, 3, none, none, 0x100, nullptr, a));
  EXPECT_EQ(ErrSize, olmiFilterBoxBorder_8u_C1R(a, 3, a, 3, none, none, 0x100, nullptr, a));
  EXPECT_EQ(ErrMaskSize, olmiFilterBoxBorder_8u_C1R(a, 3, a, 3, one, none, 0x100, nullptr, a));
  EXPECT_EQ(ErrBorder, olmiFilterBoxBorder_8u_C1R(a, 3, a, 3, one, one, 0x10, nullptr, a));
  EXPECT_EQ(ErrNullPointer, olmiFilterBoxBorder_8u_C1R(a, 3, a, 3, one, one, 0xF6, nullptr, a));
  float b[4] = {1, 2, 3, 4}, value = 5, c = 0;
  EXPECT_EQ(ErrNullPointer, olmiFilterBoxBorder_32f_C1R(b, 4, b, 4, one, {3, 1}, 0x102, nullptr, a));
  // The constant 5 stands on both sides of the pixel, so the sum is 5 + 1 + 5 = 11. The 2 that
  // follows in memory must not count.
  EXPECT_EQ(Ok, olmiFilterBoxBorder_32f_C1R(b, 4, &c, 4, one, {3, 1}, 2, &value, a));
  EXPECT_FLOAT_EQ(11 / 3.0f, c) << "any other kind is constant";
  double d[4] = {};
  // Here an empty mask is ErrSize, where the forms with a border return ErrMaskSize.
  EXPECT_EQ(ErrSize, olmiFilterBox_64f_C1R(d, 8, d, 8, one, none, {0, 0}));
  EXPECT_EQ(ErrStep, olmiFilterBox_64f_C1R(d, 8, d, 8, one, {2, 1}, {0, 0}));
  uint16_t e[4] = {};
  // The C3 form refuses an empty region before it looks at the null pointer. The C1 form accepts
  // one and goes on to the length and then the anchor, which has to be below the length.
  EXPECT_EQ(ErrSize, olmiSumWindowColumn_16u32f_C3R(nullptr, 0, b, 0, none, 0, 0));
  EXPECT_EQ(ErrMaskSize, olmiSumWindowColumn_16u32f_C1R(e, 0, b, 0, none, 0, 0));
  EXPECT_EQ(ErrAnchor, olmiSumWindowColumn_16u32f_C1R(e, 0, b, 0, none, 2, 2));
  EXPECT_EQ(Ok, olmiSumWindowColumn_16u32f_C1R(e, 0, b, 0, none, 2, 1));
  const TestImage<uint8_t> last(1, 1, 1);
  EXPECT_EQ(Ok, olmiSumWindowRow_8u32f_C1R(last.pixels + 1, 0, b, 0, none, 2, 0)) << "an empty region isn't read";
}

TEST(FilterBox, BufferSizes) {
  struct Case {
    RoiSize roi, mask;
    int type, channels;
    StatusCode status;
    int size;
  };
  // A width of 2 under a mask of INT_MAX needs rows of INT_MAX + 1 pixels, hence the overflow. The
  // cases with type 2 and 2 channels show that the mask is checked before the type, and the last
  // case that the channels have an error of their own.
  for (const Case& c : {Case{{100, 100}, {3, 3}, DataType8u, 1, Ok, 8192},
                        {{64, 48}, {5, 5}, DataType16u, 1, Ok, 10048},
                        {{640, 480}, {5, 3}, DataType32f, 3, Ok, 197248},
                        {{2, 1}, {INT_MAX, 1}, DataType8u, 1, ErrSizeOverflow, -1},
                        {{137575097, INT_MAX}, {INT_MAX, INT_MAX}, DataType32f, 4, ErrSizeOverflow, -1},
                        {{9, 9}, {0, 3}, 2, 2, ErrMaskSize, -1},
                        {{9, 9}, {3, 3}, 2, 2, ErrDataType, -1},
                        {{9, 9}, {3, 3}, DataType8u, 2, ErrNumChannels, -1}}) {
    int size = -1;
    EXPECT_EQ(c.status, olmiFilterBoxBorderGetBufferSize(c.roi, c.mask, c.type, c.channels, &size));
    EXPECT_EQ(c.size, size);
  }
}

}  // namespace olmi::test

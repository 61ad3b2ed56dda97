/*
 * Compares filters that pick one value of a window, namely minimum, maximum, median and the colour
 * nearest to the others, with plain searches written here. The check functions run a library
 * filter over random or specially chosen pixels, then call extreme, median or medianOf for each
 * destination pixel and expect equal values. How the window lies around a pixel is part of the
 * expectation and differs between the filters. Buffers mostly get just the size that the library
 * reports. The last tests pin down the order in which arguments are checked and the reported
 * sizes.
 */
#include <olmi/rank.h>

#include <cfenv>
#include <climits>

#include "tests/region.h"

namespace olmi::test {

// ---- extremes

// Along each row, then down the column. Which zero and which NaN stays follows from the order.
template <bool max, class At>
double extreme(const At& at, RoiSize mask) {
  // If the comparison is false, the later value wins, which covers equal zeros and NaNs on either
  // side. For a maximum over 5, NaN, 2 the NaN replaces the 5, and then the 2 replaces the NaN, so
  // the result is 2.
  const auto better = [](double earlier, double later) {
    return (max ? earlier > later : earlier < later) ? earlier : later;
  };
  double all = 0;
  for (int i = 0; i < mask.height; i++) {
    // Rows are reduced by themselves before they are combined, and with NaNs this matters. For a
    // maximum over the rows {5, 1} and {NaN, 2} the rows give 5 and 2, so the result is 5; one run
    // over the four values would end with 2.
    double row = at(0, i);
    for (int j = 1; j < mask.width; j++) row = better(row, at(j, i));
    // The first row is taken as it is, because the initial 0 isn't a pixel and could win.
    all = i ? better(all, row) : row;
  }
  return all;
}

template <bool max, class T, class Filter>
void checkExtremes(Layout layout, Filter filter) {
  // Only the first element names its type; the other braces are converted to it. No window reaches
  // more than 12 pixels to any side, such as the height 25, which is the margin passed below.
  for (const RoiSize mask : {RoiSize{1, 1}, {2, 2}, {3, 3}, {5, 5}, {7, 8}, {9, 4}, {1, 6}, {18, 1}, {4, 11}, {2, 25}})
    checkFilter<T, T>(
        layout, 12, {{1, 1}, {5, 7}, {23, 9}, {75, 20}, {9, 60}},
        [&](Region<T>& src, T* dst, int step, std::vector<uint8_t>& buffer) {
          int bytes = 0;
          // The query for the minimum also serves the filters for the maximum.
          EXPECT_EQ(Ok, olmiFilterMinBorderGetBufferSize(src.size, mask, typeOf<T>, layout.channels, &bytes));
          buffer.resize(bytes);
          const auto value = [&] {
            // Functions for one channel take the border's value itself, the others a pointer to
            // one value for each channel. Which of the two a filter accepts is found at compile
            // time.
            if constexpr (std::is_invocable_v<Filter, const T*, int, T*, int, RoiSize, RoiSize, uint32_t, T, uint8_t*>)
              return src.value[0];
            else
              return &src.value[0];
          };
          return filter(src.first, src.image.step, dst, step, src.size, mask, src.border, value(), buffer.data());
        },
        [&](auto& src, int x, int y, int channel) {
          return T(extreme<max>(
              [&](int j, int i) {
                // Even windows reach one pixel further right and down: a width of 2 covers x and x
                // + 1, a width of 4 covers x - 1 to x + 2.
                return src.at(x + j - (mask.width - 1) / 2, y + i - (mask.height - 1) / 2, channel);
              },
              mask));
        },
        false);
}

TEST(FilterExtremes, AreThoseOfTheWindow) {
  checkExtremes<true, uint8_t>(C1, olmiFilterMaxBorder_8u_C1R);
  checkExtremes<false, uint8_t>(C3, olmiFilterMinBorder_8u_C3R);
  checkExtremes<true, uint8_t>(AC4, olmiFilterMaxBorder_8u_AC4R);
  checkExtremes<false, uint16_t>(C1, olmiFilterMinBorder_16u_C1R);
  checkExtremes<true, uint16_t>(C4, olmiFilterMaxBorder_16u_C4R);
  checkExtremes<true, int16_t>(C3, olmiFilterMaxBorder_16s_C3R);
  checkExtremes<false, int16_t>(AC4, olmiFilterMinBorder_16s_AC4R);
  checkExtremes<true, float>(C1, olmiFilterMaxBorder_32f_C1R);
  checkExtremes<false, float>(C3, olmiFilterMinBorder_32f_C3R);
  checkExtremes<false, float>(AC4, olmiFilterMinBorder_32f_AC4R);
}

TEST(FilterExtremes, TakeZerosAndNaNsInOrder) {
  const RoiSize size{50, 40};
  for (const bool hasNaN : {false, true})
    for (const RoiSize mask : {RoiSize{3, 3}, {5, 5}, {4, 3}, {9, 12}, {31, 33}}) {
      // The source has mask - 1 more columns and rows than the destination, so the window of each
      // pixel lies in memory.
      TestImage<float> src(size.width + mask.width - 1, size.height + mask.height - 1, 1);
      TestImage<float> dst(size.width, size.height, 1);
      for (int y = 0; y < src.height; y++)
        for (int x = 0; x < src.width; x++) {
          const int kind = int(random()() % 20);
          // Nearly all pixels are zeros of either sign, so equal values decide most windows. With
          // NaNs, one pixel in twenty is NaN and one is -3, on average.
          src.set(x, y, kind == 0 && hasNaN ? NAN : kind == 1 && hasNaN ? -3.0f : kind % 2 ? 0.0f : -0.0f);
        }
      const int left = (mask.width - 1) / 2, top = (mask.height - 1) / 2;
      const float* const first = Image<float>{src.pixels, src.step}.row(top) + left;
      std::vector<uint8_t> buffer(100000);
      for (const uint32_t border : {BorderInMem, BorderReplicate}) {
        EXPECT_EQ(Ok, olmiFilterMaxBorder_32f_C1R(first, src.step, dst.pixels, dst.step, size, mask, border, 0,
                                                  buffer.data()));
        // Turns a position in the larger image into the one that is read. With a width of 50 and 2
        // columns before it, BorderReplicate reads columns 0 and 1 as 2, and 52 and 53 as 51;
        // BorderInMem reads them as they are.
        const auto place = [&](int i, int before, int n) {
          return border == BorderInMem ? i : std::clamp(i, before, before + n - 1);
        };
        expectImage(dst, [&](int x, int y) {
          // The source begins left columns and top rows before the first pixel, so the window of
          // (x, y) starts at (x, y) of the source without an offset.
          return float(extreme<true>(
              [&](int j, int i) { return src.at(place(x + j, left, size.width), place(y + i, top, size.height)); },
              mask));
        });
      }
    }
}

// A caller may have comparisons with what isn't a number trapped.
TEST(FilterExtremes, DontTrapForAlpha) {
  const float image[] = {1, 2, 3, NAN, 4, 5, 6, NAN};
  float dst[8] = {};
  uint8_t buffer[4096];
  // Flags left over from earlier code are cleared first, so that they can't set off a trap as soon
  // as it is enabled. Then an ordered comparison with one of the NaNs in the alpha channel would
  // raise SIGFPE.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID);
  for (const auto filter : {olmiFilterMaxBorder_32f_AC4R, olmiFilterMinBorder_32f_AC4R})
    for (const int side : {3, 4})
      EXPECT_EQ(Ok, filter(image, 32, dst, 32, {2, 1}, {side, side}, BorderReplicate, nullptr, buffer));
  fedisableexcept(FE_INVALID);
  // The minimum ran last, and its window held both pixels: the smaller of 1 and 4 is 1.
  EXPECT_EQ(1, dst[0]);
}

// A copy of the window leaves room for hardly more than one row of it.
TEST(FilterExtremes, TakeWideWindowsOverOnePixel) {
  const RoiSize mask{5000, 1};
  const uint8_t src[4] = {1, 2, 3, 4};
  uint8_t dst[4];
  int bytes;
  EXPECT_EQ(Ok, olmiFilterMaxBorderGetBufferSize({1, 1}, mask, DataType8u, 4, &bytes));
  std::vector<uint8_t> buffer(bytes);
  // With a replicated border the 5000 positions of the window are the one pixel, so each channel
  // must come back unchanged.
  EXPECT_EQ(Ok, olmiFilterMaxBorder_8u_C4R(src, 4, dst, 4, {1, 1}, mask, BorderReplicate, src, buffer.data()));
  EXPECT_TRUE(std::equal(src, src + 4, dst));
}

// A buffer for a region serves smaller ones, although these may be told to need more.
TEST(FilterExtremes, TakeBuffersOfLargerRegions) {
  const RoiSize larger{67, 20};
  for (const RoiSize mask : {RoiSize{7, 3}, {4, 11}, {15, 15}}) {
    int bytes;
    // The size is asked for once, for 20 rows, and the same buffer then serves heights from 1 to
    // 20. Only the statuses are compared in the loop.
    EXPECT_EQ(Ok, olmiFilterMaxBorderGetBufferSize(larger, mask, DataType8u, 1, &bytes));
    TestImage<uint8_t> buffer(bytes, 1, 1, 0), src(larger.width, larger.height, 1), dst(larger.width, larger.height, 1);
    for (int height = 1; height <= larger.height; height++) {
      const RoiSize size{larger.width, height};
      EXPECT_EQ(Ok, olmiFilterMaxBorder_8u_C1R(src.pixels, src.step, dst.pixels, dst.step, size, mask, BorderReplicate,
                                               0, buffer.pixels));
    }
  }
}

TEST(Extremes3x3, ReadOnePixelAround) {
  for (const int width : {1, 2, 3, 8, 17, 700})
    for (const int height : {1, 2, 9}) {
      TestImage<double> src(width + 2, height + 2, 1, 3), dst(width, height, 1, 8);
      const Image<const double> from = inWholeElements(Image<const double>{src.pixels, src.step});
      const auto at = [&](int x, int y) {
        double v;
        // The value is copied by its bytes, since the pixel may stand at an address that a double
        // can't be read from directly.
        std::memcpy(&v, static_cast<const void*>(from.row(y) + x), 8);
        return v;
      };
      // The source pointer is moved one row and one column in, so the windows at the edges read
      // the outer pixels. The expected window therefore starts at (x, y) of from.
      EXPECT_EQ(Ok, olmiDilate3x3_64f_C1R(from.row(1) + 1, src.step, dst.pixels, dst.step, dst.roi()));
      expectImage(dst, [&](int x, int y) {
        return extreme<true>([&](int j, int i) { return at(x + j, y + i); }, {3, 3});
      });
      EXPECT_EQ(Ok, olmiErode3x3_64f_C1R(from.row(1) + 1, src.step, dst.pixels, dst.step, dst.roi()));
      expectImage(dst, [&](int x, int y) {
        return extreme<false>([&](int j, int i) { return at(x + j, y + i); }, {3, 3});
      });
    }
}

// ---- medians

// In the order of the values, -0 before +0.
template <class T>
T median(std::vector<T> values) {
  // For an odd count this is the middle: index 4 of 9. nth_element needs a consistent order, which
  // NaNs wouldn't have under this comparison, so the values must not contain any.
  const auto middle = values.begin() + int64_t(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end(),
                   [](T a, T b) { return a < b || (a == b && std::signbit(double(a)) && !std::signbit(double(b))); });
  return *middle;
}

template <class T, class At>
T medianOf(const At& at, RoiSize mask) {
  std::vector<T> values;
  for (int i = 0; i < mask.height; i++)
    for (int j = 0; j < mask.width; j++) values.push_back(T(at(j, i)));
  return median(values);
}

template <class T, class Filter>
StatusCode filterRegion(Filter filter, Region<T>& src, RoiSize mask, T* dst, int step, std::vector<uint8_t>& buffer) {
  int bytes = 0;
  EXPECT_EQ(Ok, olmiFilterMedianBorderGetBufferSize(src.size, mask, typeOf<T>, src.channels, &bytes));
  // A vector resized to 0 may have a null data(), and a null buffer is an error in
  // ChecksItsArguments.
  buffer.resize(std::max(bytes, 1));  // 1 x 1 needs none
  if constexpr (std::is_invocable_v<Filter, const T*, int, T*, int, RoiSize, RoiSize, uint32_t, T, uint8_t*>)
    return filter(src.first, src.image.step, dst, step, src.size, mask, src.border, src.value[0], buffer.data());
  else
    return filter(src.first, src.image.step, dst, step, src.size, mask, src.border, src.value, buffer.data());
}

template <class T, class Filter>
void checkMedians(Layout layout, std::initializer_list<RoiSize> masks, std::initializer_list<RoiSize> sizes,
                  Filter filter) {
  for (const RoiSize mask : masks)
    checkFilter<T, T>(
        layout, std::max(mask.width, mask.height) / 2, sizes,
        [&](Region<T>& src, T* dst, int step, std::vector<uint8_t>& buffer) {
          // The window is centred with mask / 2, which leaves equal parts on both sides because
          // medians take odd sizes only. The margin is half of the longer side.
          return filterRegion(filter, src, mask, dst, step, buffer);
        },
        [&](auto& src, int x, int y, int channel) {
          return medianOf<T>(
              [&](int j, int i) { return src.at(x + j - mask.width / 2, y + i - mask.height / 2, channel); }, mask);
        },
        layout.channels == 1);
}

TEST(FilterMedian, IsTheMiddleOfTheWindow) {
  const std::initializer_list<RoiSize> sizes = {{1, 1}, {2, 10}, {23, 5}, {135, 9}}, masks = {{3, 3}, {5, 5}, {13, 9}};
  // One channel gets the long list, with rows, columns and small squares; the other layouts share
  // three sizes.
  checkMedians<uint8_t>(
      C1, {{1, 1}, {3, 3}, {5, 5}, {1, 3}, {1, 5}, {3, 1}, {5, 1}, {7, 3}, {3, 7}, {7, 7}, {9, 9}, {11, 11}, {13, 9}},
      sizes, olmiFilterMedianBorder_8u_C1R);
  checkMedians<uint8_t>(C3, masks, sizes, olmiFilterMedianBorder_8u_C3R);
  checkMedians<uint8_t>(AC4, masks, sizes, olmiFilterMedianBorder_8u_AC4R);
  checkMedians<uint16_t>(C1, masks, sizes, olmiFilterMedianBorder_16u_C1R);
  checkMedians<uint16_t>(C4, {{11, 11}}, sizes, olmiFilterMedianBorder_16u_C4R);
  checkMedians<int16_t>(C1, masks, sizes, olmiFilterMedianBorder_16s_C1R);
  checkMedians<int16_t>(AC4, masks, sizes, olmiFilterMedianBorder_16s_AC4R);
  checkMedians<float>(C1, masks, sizes, olmiFilterMedianBorder_32f_C1R);
}

// Counts beyond 8 and 16 bits, buffers that leave little room to count in, and images of more than one strip or tile.
TEST(FilterMedian, LargeWindows) {
  // 3 x 261 has 783 values, and 261 in a single column, more than 8 bits count. 267 x 251 below
  // has 67017, more than 16 bits count.
  checkMedians<uint8_t>(C1, {{1, 29}, {27, 1}, {31, 33}, {3, 261}}, {{7, 3}}, olmiFilterMedianBorder_8u_C1R);
  checkMedians<uint8_t>(C1, {{267, 251}}, {{2, 2}}, olmiFilterMedianBorder_8u_C1R);
  checkMedians<uint8_t>(C1, {{3, 9}}, {{500, 3}}, olmiFilterMedianBorder_8u_C1R);
  checkMedians<uint8_t>(C4, {{271, 5}}, {{3, 2}}, olmiFilterMedianBorder_8u_C4R);
  checkMedians<uint16_t>(C3, {{31, 33}, {3, 261}}, {{7, 3}}, olmiFilterMedianBorder_16u_C3R);
  checkMedians<float>(C1, {{1, 29}, {27, 1}, {31, 33}}, {{7, 3}, {32, 1}}, olmiFilterMedianBorder_32f_C1R);
  checkMedians<float>(C1, {{267, 251}}, {{2, 2}}, olmiFilterMedianBorder_32f_C1R);
  checkMedians<float>(C1, {{9, 3}}, {{5, 150}}, olmiFilterMedianBorder_32f_C1R);
}

// What lies beyond the edges counts as if it stood in memory, even if it is most of a window.
template <class T, class Filter>
void checkWideBorders(int channels, Filter filter) {
  // The window is larger than the image, so it holds border values at each position. 35 is half of
  // 71, the furthest it reaches.
  const RoiSize size{60, 50}, mask{71, 63};
  const int around = 35;
  for (const uint32_t border : allBorders) {
    // The kind of border is in the low four bits; the bits above it are left out of this
    // comparison.
    if ((border & 15) == BorderMirror) continue;
    // filled gets what src yields for each position, border included, but has it in memory. The
    // same filter must then give the same image for both. So this compares the filter's handling
    // of borders with its own reading of memory, and not with medianOf.
    Region<T> src(size, channels, border, around), filled(size, channels, BorderInMem, around);
    for (int y = 0; y < filled.image.height; y++)
      for (int x = 0; x < filled.image.width * channels; x++)
        filled.image.set(x, y, T(src.at(x / channels - around, y - around, x % channels)));
    TestImage<T> dst(size.width, size.height, channels), expected(size.width, size.height, channels);
    std::vector<uint8_t> buffer;
    EXPECT_EQ(Ok, filterRegion(filter, filled, mask, expected.pixels, expected.step, buffer));
    EXPECT_EQ(Ok, filterRegion(filter, src, mask, dst.pixels, dst.step, buffer));
    expectImage(dst, [&](int x, int y) { return expected.at(x, y); });
  }
}

TEST(FilterMedian, CountsWideBorders) {
  checkWideBorders<uint8_t>(3, olmiFilterMedianBorder_8u_C3R);
  checkWideBorders<uint16_t>(1, olmiFilterMedianBorder_16u_C1R);
}

template <class T, class Filter>
void checkAnchored(int channels, Filter filter) {
  const RoiSize size{12, 3};
  for (const RoiSize mask : {RoiSize{1, 1}, {3, 3}, {5, 1}, {3, 5}, {9, 13}, {71, 73}}) {
    TestImage<T> src(size.width + mask.width - 1, size.height + mask.height - 1, channels);
    TestImage<T> dst(size.width, size.height, channels);
    for (int y = 0; y < src.height; y++)
      for (int x = 0; x < src.width * channels; x++)
        if (random()() % 3 == 0) src.set(x, y, random()() % 2 ? T(0) : -T(0));
    // The anchor is off the centre: for 9 x 13 it is (3, 12), in the window's last row. The source
    // pointer is moved by just as much, so the expected window starts at (x, y) of src.
    const PixelPoint anchor{mask.width / 3, mask.height - 1};
    std::vector<uint8_t> buffer(size_t(mask.width) * mask.height * (sizeof(T) == 4 ? 4 : 136) + 200);
    const T* const first = Image<T>{src.pixels, src.step}.row(anchor.y) + anchor.x * channels;
    // The buffer is passed from one byte after its start, so the filter can't count on its
    // alignment.
    EXPECT_EQ(Ok, filter(first, src.step, dst.pixels, dst.step, size, mask, anchor, buffer.data() + 1));
    expectImage(dst, [&](int x, int y) {
      return medianOf<T>([&](int j, int i) { return src.at(x + j * channels, y + i); }, mask);
    });
  }
}

TEST(FilterMedian, AnchorPlacesTheWindow) {
  checkAnchored<float>(3, olmiFilterMedian_32f_C3R);
  checkAnchored<float>(4, olmiFilterMedian_32f_C4R);
  checkAnchored<double>(1, olmiFilterMedian_64f_C1R);
}

TEST(FilterMedian, KeepsTheBitsOfReals) {
  // In ascending order of median: a negative NaN, minus infinity, -0, +0, infinity and a positive
  // NaN. Both NaNs carry low bits of their own, which shows whether a value is passed on
  // unchanged.
  const uint64_t odd[] = {0xfff8000000000123, 0xfff0000000000000, 0x8000000000000000, 0,
                          0x7ff0000000000000, 0x7ff8000000000456};
  std::vector<uint8_t> buffer(10000);
  for (const int width : {1, 5, 9, 13})  // as many of the lowest as of the highest around it
    for (const uint64_t middle : odd) {
      std::vector<uint64_t> src(width, odd[0]);
      // For a width of 5 this gives two of the highest, the middle one and two of the lowest. So
      // the middle one is the median for each entry of odd, provided that NaNs are ordered by
      // their sign.
      std::fill(src.begin(), src.begin() + width / 2, odd[5]);
      src[width / 2] = middle;
      // 1 isn't among the values, so a pixel that wasn't written is noticed.
      uint64_t dst = 1;
      EXPECT_EQ(
          Ok, olmiFilterMedian_64f_C1R(reinterpret_cast<double*>(src.data()), 8 * width,
                                       reinterpret_cast<double*>(&dst), 8, {1, 1}, {width, 1}, {0, 0}, buffer.data()));
      // Compared as integers, because a NaN isn't equal to itself and -0 equals +0 as doubles.
      EXPECT_EQ(middle, dst) << width;
    }
}

template <class T, class Filter>
void checkCross(Layout layout, Filter filter) {
  for (const int reach : {1, 2})
    for (const int width : {1, 5, 33, 90}) {
      Region<T> src({width, 7}, layout.channels, BorderInMem, reach);
      TestImage<T> dst(width, 7, layout.channels);
      EXPECT_EQ(Ok, filter(src.first, src.image.step, dst.pixels, dst.step, dst.roi(), reach == 1 ? Mask3x3 : Mask5x5));
      expectImage(dst, [&](int i, int y) {
        const int x = i / layout.channels, channel = i % layout.channels;
        if (layout.keepsAlpha && channel == 3) return dst.was(i, y);
        // The centre and four arms of one or two pixels make 5 or 9 values, so the count is odd
        // and the middle is unique.
        std::vector<T> cross = {T(src.at(x, y, channel))};
        for (int k = 1; k <= reach; k++)
          for (const int side : {-k, k})
            cross.push_back(T(src.at(x + side, y, channel))), cross.push_back(T(src.at(x, y + side, channel)));
        return median(cross);
      });
    }
}

TEST(FilterMedianCross, LeavesTheCornersOut) {
  checkCross<uint8_t>(C1, olmiFilterMedianCross_8u_C1R);
  checkCross<uint8_t>(AC4, olmiFilterMedianCross_8u_AC4R);
  checkCross<uint16_t>(C3, olmiFilterMedianCross_16u_C3R);
  checkCross<int16_t>(C1, olmiFilterMedianCross_16s_C1R);
  checkCross<int16_t>(AC4, olmiFilterMedianCross_16s_AC4R);
}

TEST(FilterMedianWeightedCenter, CountsTheCentreMoreThanOnce) {
  for (int weight = 1; weight <= 11; weight++) {
    Region<uint8_t> src({70, 5}, 1, BorderInMem, 1);
    TestImage<uint8_t> dst(70, 5, 1);
    EXPECT_EQ(weight % 2 ? Ok : WarnEvenWeight, olmiFilterMedianWeightedCenter3x3_8u_C1R(
                                                    src.first, src.image.step, dst.pixels, dst.step, src.size, weight));
    expectImage(dst, [&](int x, int y) {
      // An even weight counts like the odd one below it: 4 gives (4 - 1) / 2 * 2 = 2 extra copies,
      // 3 with the one among the nine. The total stays odd. From 9 on, the centre holds more than
      // half of the values and is the median itself.
      std::vector<uint8_t> values((weight - 1) / 2 * 2, uint8_t(src.at(x, y, 0)));
      for (int i = 0; i < 9; i++) values.push_back(uint8_t(src.at(x + i % 3 - 1, y + i / 3 - 1, 0)));
      return median(values);
    });
  }
}

// ---- colours

template <class T, class Filter>
void checkColours(Layout layout, int levels, Filter filter) {
  for (const int side : {3, 5})
    for (const int width : {1, 40, 270}) {
      const int channels = layout.channels;
      TestImage<T> src(width + side - 1, 3 + side - 1, channels), dst(width, 3, channels);
      for (int y = 0; y < src.height; y++)
        for (int x = 0; x < src.width * channels; x++)
          if (levels) src.set(x, y, T(int(random()() % levels)));  // equal sums
      // One infinite value makes the sum of each colour in its window infinite. No sum is less
      // than another then, so the first pixel of the window is expected.
      if (std::is_floating_point_v<T>) src.set(src.width * channels / 2, 3, T(INFINITY));
      const T* const first = Image<T>{src.pixels, src.step}.row(side / 2) + side / 2 * channels;
      EXPECT_EQ(Ok, filter(first, src.step, dst.pixels, dst.step, dst.roi(), side == 3 ? Mask3x3 : Mask5x5));
      expectImage(dst, [&](int i, int y) {
        // With three channels the remainder doesn't reach 3, so this concerns only the fourth of
        // four: it keeps what it was.
        if (i % channels == 3) return dst.was(i, y);
        const auto at = [&](int k, int c) {
          return double(src.at((i / channels + k % side) * channels + c, y + k / side));
        };
        int best = 0;
        double least = 0;
        for (int k = 0; k < side * side; k++) {
          double sum = 0;
          // The colour itself is skipped. Its distance would be 0 anyway, except that infinity
          // minus infinity is NaN and would spoil the sum.
          for (int j = 0; j < side * side; j++)
            for (int c = 0; c < 3 && j != k; c++) sum += std::abs(at(k, c) - at(j, c));
          // Only a smaller sum replaces the best one, so the first of equals stays, counted along
          // the rows.
          if (k == 0 || sum < least) best = k, least = sum;
        }
        return T(at(best, i % channels));
      });
    }
}

TEST(FilterMedianColor, IsTheColourNearestToAllOthers) {
  for (const int levels : {0, 3}) {
    checkColours<uint8_t>(C3, levels, olmiFilterMedianColor_8u_C3R);
    checkColours<uint8_t>(AC4, levels, olmiFilterMedianColor_8u_AC4R);
    checkColours<int16_t>(C3, levels, olmiFilterMedianColor_16s_C3R);
    checkColours<int16_t>(AC4, levels, olmiFilterMedianColor_16s_AC4R);
  }
  checkColours<float>(C3, 50, olmiFilterMedianColor_32f_C3R);
  checkColours<float>(AC4, 3, olmiFilterMedianColor_32f_AC4R);
}

// ---- arguments

TEST(FilterExtremes, CheckTheirArguments) {
  uint8_t a[64] = {}, buffer[256];
  const RoiSize one{1, 1}, none{0, 1};
  // The first cases also contain the errors of the later ones, which shows the order: null
  // pointers, size, mask, border.
  EXPECT_EQ(ErrNullPointer, olmiFilterMinBorder_8u_C1R(a, 1, a + 1, 1, none, none, 0, 0, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterMinBorder_8u_C1R(a, 1, a + 1, 1, none, none, 0, 0, buffer));
  EXPECT_EQ(ErrMaskSize, olmiFilterMinBorder_8u_C1R(a, 1, a + 1, 1, one, none, 0, 0, buffer));
  for (const uint32_t border : {0x10u, 2u, 0x100u, ~0u})
    EXPECT_EQ(ErrBorder, olmiFilterMinBorder_8u_C3R(a, 1, a + 8, 1, one, one, border, nullptr, buffer));
  // The missing value is an error only where the border uses one; with BorderInMem the same call
  // succeeds. The step of 1 byte for a row of 3 is accepted.
  EXPECT_EQ(ErrNullPointer, olmiFilterMinBorder_8u_C3R(a, 1, a + 8, 1, one, one, 0xF6, nullptr, buffer));
  EXPECT_EQ(Ok, olmiFilterMinBorder_8u_C3R(a, 1, a + 8, 1, one, one, BorderInMem, nullptr, buffer));

  double d[16] = {};
  EXPECT_EQ(ErrNullPointer, olmiDilate3x3_64f_C1R(d, 0, nullptr, 0, none));
  // A step of 0 is found before the empty size, but a step too small for the row only after it.
  EXPECT_EQ(ErrStep, olmiDilate3x3_64f_C1R(d, 24, d, 0, none));
  EXPECT_EQ(ErrSize, olmiDilate3x3_64f_C1R(d, 24, d, 8, none));
  // The source must hold one pixel on either side, so a width of 1 needs 3 doubles, 24 bytes,
  // while the destination needs 8.
  EXPECT_EQ(ErrStepTooSmall, olmiDilate3x3_64f_C1R(d, 23, d, 8, one));
  EXPECT_EQ(ErrStepTooSmall, olmiErode3x3_64f_C1R(d, 24, d, 7, one));
}

TEST(FilterMedian, ChecksItsArguments) {
  int16_t a[16] = {};
  float f[64] = {};
  double d[16] = {};
  uint8_t buffer[4096];
  const RoiSize one{1, 1}, none{0, 1}, even{3, 2}, large{3, 5};
  EXPECT_EQ(ErrNullPointer, olmiFilterMedianBorder_16s_C1R(a, 1, a + 8, 2, none, even, 3, 0, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterMedianBorder_16s_C1R(a, 1, a + 8, 2, none, even, 3, 0, buffer));
  // The function for one channel refuses a step that isn't a multiple of the 2 bytes of a value.
  // The one for three channels goes on to the mask, and below even filters with a step of 1.
  EXPECT_EQ(ErrMisalignedStep, olmiFilterMedianBorder_16s_C1R(a, 1, a + 8, 2, one, even, 3, 0, buffer));
  EXPECT_EQ(ErrMaskSize, olmiFilterMedianBorder_16s_C3R(a, 1, a + 8, 2, one, even, 3, nullptr, buffer));
  EXPECT_EQ(ErrBorder, olmiFilterMedianBorder_16s_C1R(a, 2, a + 8, 2, one, one, 3, 0, buffer));
  EXPECT_EQ(ErrNullPointer, olmiFilterMedianBorder_16s_C3R(a, 1, a + 8, 1, one, one, 0x16, nullptr, buffer));
  EXPECT_EQ(Ok, olmiFilterMedianBorder_16s_C3R(a, 1, a + 8, 1, one, one, BorderInMem, nullptr, buffer));

  EXPECT_EQ(ErrNullPointer, olmiFilterMedian_32f_C3R(f, 0, nullptr, 0, none, even, {9, 9}, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterMedian_32f_C3R(f, 0, f, 0, none, even, {9, 9}, nullptr));
  EXPECT_EQ(ErrStep, olmiFilterMedian_32f_C3R(f, 12, f, 0, one, even, {9, 9}, nullptr));
  EXPECT_EQ(ErrMaskSize, olmiFilterMedian_32f_C3R(f, 12, f, 12, one, even, {9, 9}, nullptr));
  // The anchor must lie in the window: with 5 rows it is 0 to 4 at most.
  EXPECT_EQ(ErrAnchor, olmiFilterMedian_32f_C3R(f, 12, f, 12, one, large, {0, 5}, nullptr));
  // The window is 3 wide, so a source row needs 3 pixels of 12 bytes for one result: 35 bytes are
  // too few, 36 are enough.
  EXPECT_EQ(ErrStep, olmiFilterMedian_32f_C3R(f, 35, f, 12, one, large, {0, 0}, nullptr));
  // Here the missing buffer is found last, and a window of 3 x 1 does without one. The function
  // for doubles below reports it before the empty size.
  EXPECT_EQ(ErrNullPointer, olmiFilterMedian_32f_C3R(f, 36, f, 12, one, large, {0, 0}, nullptr));
  EXPECT_EQ(Ok, olmiFilterMedian_32f_C3R(f, 36, f + 60, 12, one, {3, 1}, {0, 0}, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiFilterMedian_64f_C1R(d, 8, d, 8, none, even, {9, 9}, nullptr));

  EXPECT_EQ(ErrSize, olmiFilterMedianCross_16s_C1R(a, 0, a, 0, none, 3));
  EXPECT_EQ(ErrStep, olmiFilterMedianCross_16s_C1R(a, 2, a, 0, one, 3));
  EXPECT_EQ(ErrMaskSize, olmiFilterMedianCross_16s_C1R(a, 2, a, 2, one, 3));
  EXPECT_EQ(ErrStep, olmiFilterMedianColor_32f_C3R(f, 0, f, 12, one, 3));
  EXPECT_EQ(ErrMaskSize, olmiFilterMedianColor_32f_C3R(f, 12, f, 12, one, 3));
  // A weight of 0 is an error, unlike the even weights above, which only give a warning; the step
  // is checked before it.
  EXPECT_EQ(ErrStep, olmiFilterMedianWeightedCenter3x3_8u_C1R(buffer, 1, buffer, 0, one, 0));
  EXPECT_EQ(ErrCenterWeight, olmiFilterMedianWeightedCenter3x3_8u_C1R(buffer, 1, buffer, 1, one, 0));
}

TEST(RankFilters, BufferSizes) {
  struct Case {
    // Both queries have this signature, so one table serves them.
    StatusCode (*query)(RoiSize, RoiSize, int, int, int*);
    RoiSize roi, mask;
    int type, channels;
    StatusCode status;
    int size;
  };
  const auto extremes = olmiFilterMaxBorderGetBufferSize, medians = olmiFilterMedianBorderGetBufferSize;
  // Cases with the same wrong type and channels show the order by mending one argument at a time:
  // mask, channels, type.
  for (const Case& c : {Case{extremes, {100, 50}, {5, 3}, DataType8u, 1, Ok, 768},
                        {extremes, {100, 50}, {5, 3}, DataType32f, 3, Ok, 7552},
                        {extremes, {10, 10}, {11, 3}, DataType8u, 1, Ok, 416},
                        {extremes, {100, 50}, {1, 5}, DataType16u, 1, Ok, 2400},
                        {extremes, {1, 1}, {1, 1}, DataType8u, 1, Ok, 128},
                        {extremes, {9, 9}, {0, 3}, 2, 2, ErrMaskSize, -1},
                        {extremes, {9, 9}, {2, 2}, 2, 2, ErrNumChannels, -1},
                        {extremes, {9, 9}, {2, 2}, 2, 3, ErrDataType, -1},
                        {extremes, {INT_MAX, INT_MAX}, {INT_MAX, INT_MAX}, DataType8u, 1, ErrSizeOverflow, 0},
                        {medians, {640, 480}, {3, 3}, DataType8u, 1, Ok, 8672},
                        {medians, {2, 2}, {3, 3}, DataType8u, 1, Ok, 32},
                        {medians, {9, 9}, {3, 2}, 2, 2, ErrMaskSize, -1},
                        {medians, {9, 9}, {3, 3}, 99, 2, ErrNumChannels, -1},
                        {medians, {9, 9}, {3, 3}, DataType32f, 3, ErrDataType, -1},
                        {medians, {INT_MAX, INT_MAX}, {INT_MAX, INT_MAX}, DataType8u, 1, ErrSizeOverflow, 0}}) {
    // Starting from -1 tells two failures apart: wrong arguments leave the size alone, while an
    // overflow sets it to 0.
    int size = -1;
    EXPECT_EQ(c.status, c.query(c.roi, c.mask, c.type, c.channels, &size));
    EXPECT_EQ(c.size, size);
  }
  int size = -1;
  EXPECT_EQ(ErrMaskSize, olmiFilterMedianGetBufferSize_32f({9, 9}, {4, 3}, 2, &size));
  EXPECT_EQ(ErrNumChannels, olmiFilterMedianGetBufferSize_64f({9, 9}, {3, 3}, 2, &size));
  EXPECT_EQ(-1, size);
  EXPECT_EQ(Ok, olmiFilterMedianGetBufferSize_32f({9, 9}, {5, 3}, 3, &size));
  // 5 x 3 values of 4 bytes. The three channels don't add to it.
  EXPECT_EQ(60, size);
  EXPECT_EQ(Ok, olmiFilterMedianGetBufferSize_64f({9, 9}, {3, 3}, 1, &size));
  // This is 9 * 136 + 200, the formula by which checkAnchored sizes its buffer for doubles.
  EXPECT_EQ(1424, size);
  // 65537 is odd and passes as a mask. Its square is 2^32 + 131073, which would look like a small
  // number if it were cut to 32 bits.
  EXPECT_EQ(ErrSizeOverflow, olmiFilterMedianGetBufferSize_32f({9, 9}, {65537, 65537}, 1, &size));
  EXPECT_EQ(0, size);
}

}  // namespace olmi::test

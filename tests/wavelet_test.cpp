/*
 * Checks a two-dimensional wavelet transform, forward and inverse, against plain double-precision
 * sums over the filters' taps. A plan and a work buffer are sized, allocated and initialised
 * first, then passed to the transform with images that have just as many readable pixels around
 * them as the filters reach. Each of the four subbands belongs to a pair of filters, one along
 * rows and one along columns, paired alike in both directions. Fixed cases pin exact values,
 * reported sizes and the order of error checks.
 */
#include <olmi/frequency.h>

#include <array>

#include "tests/support.h"

namespace olmi::test {
namespace {

struct Filter {
  std::vector<float> taps;
  int anchor;
  int length() const { return int(taps.size()); }
};
struct Filters {
  Filter low, high;
};

// Blocks of exactly the reported sizes.
struct Prepared {
  std::vector<uint8_t> block, buffer;
  // The plan is initialised through the conversion operator below, so block must have its size by
  // then. Failures are only recorded, since GoogleTest's ASSERT macros can't be used in a
  // constructor.
  Prepared(bool forward, int channels, const Filters& f) {
    int plan = 0, work = 0;
    EXPECT_EQ(Ok, (forward ? olmiWTFwdGetSize_32f : olmiWTInvGetSize_32f)(
                      channels, f.low.length(), f.low.anchor, f.high.length(), f.high.anchor, &plan, &work));
    block.resize(plan), buffer.resize(work);
    const auto init = forward ? (channels == 1 ? olmiWTFwdInit_32f_C1R : olmiWTFwdInit_32f_C3R)
                              : (channels == 1 ? olmiWTInvInit_32f_C1R : olmiWTInvInit_32f_C3R);
    EXPECT_EQ(Ok, init(*this, f.low.taps.data(), f.low.length(), f.low.anchor, f.high.taps.data(), f.high.length(),
                       f.high.anchor));
  }
  operator WaveletPlan*() { return (WaveletPlan*)block.data(); }
};

// Pixels around a region: as many as the filters reach, up to the end of readable memory.
struct Reach {
  int before, after;
};
struct Surrounded {
  TestImage<float> all;
  const Reach reach;
  Surrounded(int width, int height, int channels, Reach reach)
      : all(width + reach.before + reach.after, height + reach.before + reach.after, channels), reach(reach) {}
  // The step counts bytes, so rows are skipped on a char pointer and columns on a float pointer.
  const float* pixels() const {
    return (const float*)((const char*)all.pixels + reach.before * all.step) + reach.before * all.channels;
  }
  double at(int x, int y, int c) const { return all.at((x + reach.before) * all.channels + c, y + reach.before); }
};

Reach larger(Reach a, Reach b) { return {std::max(a.before, b.before), std::max(a.after, b.after)}; }

// Output u takes source pixels 2u + anchor - i for tap i. The first output reaches length - anchor
// - 1 pixels before the region; the last one reaches 2w - 2 + anchor, which is anchor - 1 past the
// end. If both filters have 2 taps and anchor 0, that is 1 and -1: the region's last row and
// column aren't read, and the image leaves them out.
void testForward(int w, int h, int channels, const Filters& filters) {
  const auto reach = [](const Filter& f) { return Reach{f.length() - f.anchor - 1, f.anchor - 1}; };
  Surrounded src(2 * w, 2 * h, channels, larger(reach(filters.low), reach(filters.high)));
  TestImage<float> approx(w, h, channels), x(w, h, channels, 4), y(w, h, channels), xy(w, h, channels, 8);
  Prepared plan(true, channels, filters);
  ASSERT_EQ(Ok, (channels == 1 ? olmiWTFwd_32f_C1R : olmiWTFwd_32f_C3R)(
                    src.pixels(), src.all.step, approx.pixels, approx.step, x.pixels, x.step, y.pixels, y.step,
                    xy.pixels, xy.step, {w, h}, plan, plan.buffer.data()));
  // Works out one subband directly. u counts interleaved values, so u / channels is the pixel and
  // u % channels its channel. A failing ASSERT leaves only this lambda; the other subbands are
  // still compared.
  const auto expect = [&](const TestImage<float>& image, const Filter& alongRows, const Filter& alongColumns) {
    image.expectGapsUntouched();
    for (int v = 0; v < h; v++)
      for (int u = 0; u < w * channels; u++) {
        double sum = 0;
        for (int j = 0; j < alongColumns.length(); j++)
          for (int i = 0; i < alongRows.length(); i++)
            sum += double(alongColumns.taps[j]) * alongRows.taps[i] *
                   src.at(2 * (u / channels) + alongRows.anchor - i, 2 * v + alongColumns.anchor - j, u % channels);
        ASSERT_NEAR(sum, image.at(u, v), 2e-3) << u << ", " << v;
      }
  };
  expect(approx, filters.low, filters.low), expect(x, filters.low, filters.high);
  expect(y, filters.high, filters.low), expect(xy, filters.high, filters.high);
}

// Output u takes input pixel (u + anchor - i) / 2 for the taps i that make the difference even,
// hence the halved reaches: 9 taps with anchor 4 need (9 - 4 - 1) / 2 = 2 pixels before and (4 +
// 1) / 2 = 2 after.
void testInverse(int w, int h, int channels, const Filters& filters) {
  const auto reach = [](const Filter& f) { return Reach{(f.length() - f.anchor - 1) / 2, (f.anchor + 1) / 2}; };
  const Reach both = larger(reach(filters.low), reach(filters.high));
  Surrounded approx(w, h, channels, both), x(w, h, channels, both), y(w, h, channels, both), xy(w, h, channels, both);
  TestImage<float> dst(2 * w, 2 * h, channels);
  Prepared plan(false, channels, filters);
  ASSERT_EQ(Ok, (channels == 1 ? olmiWTInv_32f_C1R : olmiWTInv_32f_C3R)(
                    approx.pixels(), approx.all.step, x.pixels(), x.all.step, y.pixels(), y.all.step, xy.pixels(),
                    xy.all.step, {w, h}, dst.pixels, dst.step, plan, plan.buffer.data()));
  dst.expectGapsUntouched();
  for (int v = 0; v < 2 * h; v++)
    for (int u = 0; u < 2 * w * channels; u++) {
      double sum = 0;
      const auto add = [&](const Surrounded& image, const Filter& alongRows, const Filter& alongColumns) {
        const int column = u / channels + alongRows.anchor, row = v + alongColumns.anchor;
        // Starting at the parity of row or column and going on by twos keeps the differences even,
        // so halving is exact below zero too. With 9 taps, anchor 4 and u = 0, taps 0, 2, 4, 6, 8
        // meet pixels 2, 1, 0, -1, -2.
        for (int j = row % 2; j < alongColumns.length(); j += 2)
          for (int i = column % 2; i < alongRows.length(); i += 2)
            sum += double(alongColumns.taps[j]) * alongRows.taps[i] *
                   image.at((column - i) / 2, (row - j) / 2, u % channels);
      };
      add(approx, filters.low, filters.low), add(x, filters.low, filters.high);
      add(y, filters.high, filters.low), add(xy, filters.high, filters.high);
      ASSERT_NEAR(sum, dst.at(u, v), 2e-3) << u << ", " << v;
    }
}

Filter randomFilter(int length, int anchor) {
  Filter f{{}, anchor};
  for (int i = 0; i < length; i++) f.taps.push_back(randomValue<float>() / 300);
  return f;
}

TEST(Wavelet, AnyFilters) {
  // Length and anchor of the low filter, then of the high one. Anchors include both ends of their
  // range, 0 and length - 1.
  const int anchors[][4] = {{2, 0, 2, 0}, {2, 1, 2, 1}, {2, 0, 2, 1}, {9, 4, 7, 3},
                            {3, 2, 5, 0}, {4, 0, 6, 5}, {7, 6, 2, 0}};
  for (auto [low, anchorLow, high, anchorHigh] : anchors)
    for (int channels : {1, 3})
      for (RoiSize size : {RoiSize{1, 1}, {21, 3}, {257, 2}}) {
        SCOPED_TRACE(testing::Message() << low << " taps, anchor " << anchorLow << ", " << high << " taps, anchor "
                                        << anchorHigh << ", " << size.width << " x " << size.height << " x "
                                        << channels);
        const Filters filters{randomFilter(low, anchorLow), randomFilter(high, anchorHigh)};
        testForward(size.width, size.height, channels, filters);
        testInverse(size.width, size.height, channels, filters);
      }
}

TEST(Wavelet, ThereAndBack) {
  const float image[] = {1, 2, 3, 4};
  float approx, x, y, xy, back[4];
  // With anchor 1 the two taps meet pixels 1 and 0: low gives their sum, high the second less the
  // first, and nothing outside the 2 x 2 image is read.
  Prepared forward(true, 1, {{{1, 1}, 1}, {{1, -1}, 1}}), inverse(false, 1, {{{0.5, 0.5}, 0}, {{-0.5, 0.5}, 0}});
  ASSERT_EQ(Ok, olmiWTFwd_32f_C1R(image, 8, &approx, 4, &x, 4, &y, 4, &xy, 4, {1, 1}, forward, forward.buffer.data()));
  // x is the lower row less the upper, 7 - 3; y is the right column less the left, 6 - 4; xy is (4
  // - 3) - (2 - 1).
  EXPECT_TRUE(approx == 10 && x == 4 && y == 2 && xy == 0);
  ASSERT_EQ(Ok, olmiWTInv_32f_C1R(&approx, 4, &x, 4, &y, 4, &xy, 4, {1, 1}, back, 8, inverse, inverse.buffer.data()));
  // The first value returns as 10/4 - 4/4 - 2/4 = 1. Each step is exact in binary, so no tolerance
  // is needed.
  EXPECT_TRUE(std::equal(image, image + 4, back));
}

TEST(Wavelet, SizesAreThoseOfTheInterface) {
  const struct {
    bool forward;
    // A plan of 0 marks a case that must overflow. Both sizes must then be set to 0, which the
    // starting value of -1 makes visible.
    int channels, low, anchorLow, high, anchorHigh, plan, buffer;
  } cases[] = {
      {true, 1, 2, 0, 2, 0, 352, 4112},   {true, 3, 2, 0, 2, 0, 320, 12304}, {false, 1, 2, 0, 2, 0, 512, 2064},
      {false, 3, 2, 0, 2, 0, 560, 6160},  {true, 1, 2, 1, 2, 1, 352, 4112},  {false, 1, 2, 1, 2, 1, 512, 2100},
      {false, 3, 2, 1, 2, 1, 560, 6204},  {true, 1, 9, 4, 7, 3, 704, 4172},  {true, 3, 9, 4, 7, 3, 656, 12484},
      {false, 1, 9, 4, 7, 3, 976, 2108},  {false, 3, 9, 4, 7, 3, 816, 6260}, {true, 1, 90000000, 0, 2, 0, 0, 0},
      {false, 3, 2, 0, 90000000, 1, 0, 0}};
  for (const auto& c : cases) {
    int plan = -1, buffer = -1;
    EXPECT_EQ(c.plan ? Ok : ErrSizeOverflow, (c.forward ? olmiWTFwdGetSize_32f : olmiWTInvGetSize_32f)(
                                                 c.channels, c.low, c.anchorLow, c.high, c.anchorHigh, &plan, &buffer));
    EXPECT_TRUE(plan == c.plan && buffer == c.buffer) << c.low << ": " << plan << ", " << buffer;
  }
}

TEST(Wavelet, Errors) {
  int a, b;
  // Null pointers are reported before channels, channels before lengths, lengths before anchors. A
  // filter of 1 tap is too short, and an anchor must lie between 0 and length - 1.
  EXPECT_EQ(ErrNullPointer, olmiWTFwdGetSize_32f(2, 1, 0, 2, 0, &a, nullptr));
  EXPECT_EQ(ErrNumChannels, olmiWTInvGetSize_32f(2, 1, 0, 2, 0, &a, &b));
  EXPECT_EQ(ErrSize, olmiWTFwdGetSize_32f(1, 2, 2, 1, 0, &a, &b));
  EXPECT_EQ(ErrAnchor, olmiWTFwdGetSize_32f(1, 2, 2, 2, 0, &a, &b));
  EXPECT_EQ(ErrAnchor, olmiWTInvGetSize_32f(1, 2, 0, 2, -1, &a, &b));

  const float taps[] = {1, 1};
  Prepared one(true, 1, {{{1, 1}, 0}, {{1, 1}, 0}}), three(true, 3, {{{1, 1}, 0}, {{1, 1}, 0}}),
      inverse(false, 1, {{{1, 1}, 0}, {{1, 1}, 0}});
  // These calls fail on a plan that is used again: further down, one must still count as a
  // one-channel forward plan.
  EXPECT_EQ(ErrNullPointer, olmiWTFwdInit_32f_C1R(one, nullptr, 1, 0, taps, 2, 0));
  EXPECT_EQ(ErrSize, olmiWTInvInit_32f_C3R(one, taps, 1, 0, taps, 2, 2));
  EXPECT_EQ(ErrAnchor, olmiWTInvInit_32f_C1R(one, taps, 2, 0, taps, 2, 2));
  EXPECT_EQ(ErrSizeOverflow, olmiWTFwdInit_32f_C1R(one, taps, 2, 0, taps, 90000000, 2));

  float x[12] = {};
  uint8_t* buffer = one.buffer.data();
  // Steps of 24 and 12 bytes hold two and one three-channel pixels, enough for both layouts. Only
  // the last output's step varies. Each call is expected to fail, so x can be source and output at
  // once.
  const auto forward = [&](auto f, const float* src, int step, RoiSize size, WaveletPlan* plan) {
    return f(src, 24, x, 12, x, 12, x, 12, x, step, size, plan, buffer);
  };
  // A null source is reported before a plan for the other direction, but after a plan for another
  // number of channels. Null also comes before size, and size before step.
  EXPECT_EQ(ErrNullPointer, forward(olmiWTFwd_32f_C1R, nullptr, 12, {1, 1}, inverse));
  EXPECT_EQ(ErrPlanMismatch, forward(olmiWTFwd_32f_C1R, x, 12, {1, 1}, three));
  EXPECT_EQ(ErrPlanMismatch, forward(olmiWTFwd_32f_C3R, nullptr, 12, {1, 1}, one));
  EXPECT_EQ(ErrNullPointer, forward(olmiWTFwd_32f_C3R, nullptr, 0, {1, 0}, three));
  EXPECT_EQ(ErrSize, forward(olmiWTFwd_32f_C1R, x, 0, {1, 0}, one));
  EXPECT_EQ(ErrStep, forward(olmiWTFwd_32f_C1R, x, 0, {1, 1}, one));
  // In the inverse, a forward plan is reported before the missing destination.
  EXPECT_EQ(ErrPlanMismatch, olmiWTInv_32f_C1R(x, 4, x, 4, x, 4, x, 4, {1, 1}, nullptr, 8, one, buffer));
  EXPECT_EQ(ErrNullPointer, olmiWTInv_32f_C1R(x, 4, x, 4, x, 4, x, 4, {0, 1}, nullptr, 0, inverse, buffer));
}

}  // namespace
}  // namespace olmi::test

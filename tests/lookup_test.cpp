/*
 * Checks lookup through curves, given as levels and values, and through palettes indexed by the
 * pixel itself. A curve passes through three calls in a fixed order: olmiLUT_GetSize tells how
 * much memory its plan takes, an Init function fills that memory, and the olmiLUT functions read
 * it. Curve wraps the first two and owns the memory, so it has to outlive the use of its plan.
 * Expected results come from hand-made tables, from a formula for evenly stepped curves, or from a
 * slow evaluation in floating point.
 */
#include <olmi/lookup.h>

#include <climits>
#include <numeric>

#include "tests/support.h"

namespace olmi::test {

// The levels and values of each channel, and a plan of them.
template <class Level>
struct Curve {
  // The outer index is the channel. The counts given to the library come from level alone, so each
  // list of values must be at least as long as its list of levels.
  std::vector<std::vector<Level>> level, value;

  template <class Init>
  const LutPlan* plan(Init init, int interpolation, int dataType, int channels) {
    std::vector<const Level*> levels, values;
    std::vector<int32_t> counts;
    for (auto& l : level) levels.push_back(l.data()), counts.push_back(int(l.size()));
    for (auto& v : value) values.push_back(v.data());
    int size = 0;
    EXPECT_EQ(Ok, olmiLUT_GetSize(interpolation, dataType, channels, {1, 1}, counts.data(), &size));
    // Assigning anew may move or overwrite the bytes, so a plan returned earlier by the same Curve
    // is no longer usable after this.
    memory.assign(size, 0);
    auto* plan = reinterpret_cast<LutPlan*>(memory.data());
    EXPECT_EQ(Ok, init(interpolation, channels, {1, 1}, values.data(), levels.data(), counts.data(), plan));
    return plan;
  }
  std::vector<char> memory{};
};

TEST(LUT, CurvesOfIntegers) {
  // Interpolation, the points of one curve, then inputs and the results expected for them.
  struct Case {
    int interpolation;
    std::vector<int32_t> level, value, x, expected;
  };
  for (const Case& c : {
           // Pixels below the first level or from the last level on stay as they are, so 9 and 20
           // come back unchanged. With a repeated level the later value wins: 5 gives 3. If the
           // levels fall at the end, the last one still sets the limit: with 0, 10, 5 the pixel 7
           // stays 7 although it lies between 0 and 10. Linear results are rounded and clamped:
           // 128 * 255 / 256 is 127.5 and gives 128, and a line from -100 to 500 gives 0 and 255
           // at the ends of the byte range.
           Case{InterNearest, {10, 20}, {5, 7}, {9, 10, 19, 20}, {9, 5, 5, 20}},
           {InterNearest, {-5, 100, 300}, {1, 2, 3}, {0, 99, 100, 255}, {1, 1, 2, 2}},
           {InterNearest, {0, 5, 5, 9}, {1, 2, 3, 4}, {4, 5, 8, 9}, {1, 3, 3, 9}},
           {InterNearest, {0, 10, 5}, {1, 2, 3}, {4, 7}, {1, 7}},
           {InterLinear, {0, 256}, {0, 255}, {1, 128, 255}, {1, 128, 254}},
           {InterLinear, {0, 256}, {-100, 500}, {0, 255}, {0, 255}},
           {InterLinear, {0, 100, 200, 60}, {0, 50, 100, 30}, {59, 60, 150}, {30, 60, 150}},
           {InterCubic, {0, 9}, {0, 90}, {4}, {40}},
           {InterCubic,
            {0, 64, 128, 255},
            {0, 200, 50, 255},
            {0, 16, 56, 64, 128, 145, 146, 218, 219, 224, 254, 255},
            {0, 104, 202, 200, 50, 1, 0, 0, 3, 25, 245, 255}},
           {InterCubic, {0, 100, 200, 300, 400}, {0, 50, 100, 175, 200}, {230, 254, 255}, {123, 142, 143}},
           // Beside a jump a cubic is straight.
           {InterCubic, {0, 10, 10, 20}, {0, 10, 100, 110}, {5, 9, 10, 15}, {5, 9, 100, 105}},
       }) {
    Curve<int32_t> curve{{c.level}, {c.value}};
    const auto* plan = curve.plan(olmiLUT_Init_8u, c.interpolation, DataType8u, ChannelC1);
    for (size_t i = 0; i < c.x.size(); i++) {
      auto v = uint8_t(c.x[i]);
      EXPECT_EQ(Ok, olmiLUT_8u_C1IR(&v, 1, {1, 1}, plan));
      EXPECT_EQ(c.expected[i], v) << "interpolation " << c.interpolation << ", " << c.x[i];
    }
  }

  // Negative values, which round half up like all others.
  Curve<int32_t> curve{{{7, 10, 19, 22}}, {{-17, 18, 12, -3}}};
  const auto* plan = curve.plan(olmiLUT_Init_16s, InterCubic, DataType16s, ChannelC1);
  // The inputs run from 6 to 23, so the first and the last two lie outside the levels and stay.
  // The points themselves are hit exactly, 7 giving -17 and 10 giving 18, and at 8 the cubic
  // through all four points is about -2.3, which becomes -2.
  int16_t x[18], expected[] = {6, -17, -2, 9, 18, 24, 28, 30, 30, 28, 25, 21, 17, 12, 7, 2, 22, 23};
  std::iota(x, x + 18, int16_t(6));
  EXPECT_EQ(Ok, olmiLUT_16s_C1IR(x, 36, {18, 1}, plan));
  EXPECT_EQ(0, std::memcmp(expected, x, sizeof x));
}

template <class T, class Run, class RunInPlace, class Expected>
void expectMapped(int channels, bool alpha, Run run, RunInPlace runInPlace, Expected expected) {
  for (int width : widths) {
    TestImage<T> src(width, 3, channels), dst(width, 3, channels);
    // Reading was() keeps the expectation valid after the in-place call has overwritten src. That
    // call has to come second for the same reason: the first one needs the original pixels.
    const auto want = [&](int x, int y) { return expected(x % channels, src.was(x, y)); };
    EXPECT_EQ(Ok, run(src, dst));
    expectImage(dst, [&](int x, int y) { return alpha && x % 4 == 3 ? dst.was(x, y) : want(x, y); });
    EXPECT_EQ(Ok, runInPlace(src));
    expectImage(src, [&](int x, int y) { return alpha && x % 4 == 3 ? src.was(x, y) : want(x, y); });
  }
}

// Each channel has a curve of its own: steps of 5 that add 1, 2, 3 and 4, over a third of the type.
template <class T, class Init, class Lut, class LutInPlace>
void checkChannels(int dataType, Init init, int code, Lut lut, LutInPlace lutInPlace) {
  const bool alpha = code == ChannelAC4;
  // Codes other than AC4 are used as the number of channels. The lowest level is 0 for unsigned
  // types and -16384 for int16_t, which leaves pixels below the curve to test as well.
  const int channels = alpha ? 4 : code, lowest = std::numeric_limits<T>::min() / 2;
  Curve<int32_t> curve;
  // For AC4 only three curves are built, so Init gets no levels or values for alpha.
  for (int i = 0; i < channels - alpha; i++) {
    curve.level.emplace_back(), curve.value.emplace_back();
    for (int x = lowest; x < lowest + std::numeric_limits<T>::max() / 3; x += 5)
      curve.level.back().push_back(x), curve.value.back().push_back(x + i + 1);
  }
  const auto* plan = curve.plan(init, InterNearest, dataType, code);
  // All channels share their levels, so one end serves for all. For bytes the levels are 0, 5, up
  // to 80, the last multiple of 5 below 255 / 3 = 85, and pixels from 80 on stay. In channel 1 the
  // pixel 13 falls back to level 10 and becomes 10 + 1 + 1 = 12.
  const int end = curve.level[0].back();
  expectMapped<T>(
      channels, alpha,
      [&](auto& src, auto& dst) { return lut(src.pixels, src.step, dst.pixels, dst.step, src.roi(), plan); },
      [&](auto& image) { return lutInPlace(image.pixels, image.step, image.roi(), plan); },
      [&](int channel, T x) { return x < lowest || x >= end ? x : T(x - (x - lowest) % 5 + channel + 1); });
}

#define CHECK_CHANNELS(type, T)                                                                                  \
  checkChannels<T>(DataType##type, olmiLUT_Init_##type, ChannelC1, olmiLUT_##type##_C1R, olmiLUT_##type##_C1IR); \
  checkChannels<T>(DataType##type, olmiLUT_Init_##type, ChannelC3, olmiLUT_##type##_C3R, olmiLUT_##type##_C3IR); \
  checkChannels<T>(DataType##type, olmiLUT_Init_##type, ChannelC4, olmiLUT_##type##_C4R, olmiLUT_##type##_C4IR); \
  checkChannels<T>(DataType##type, olmiLUT_Init_##type, ChannelAC4, olmiLUT_##type##_AC4R, olmiLUT_##type##_AC4IR)

TEST(LUT, EachChannelHasItsCurve) {
  CHECK_CHANNELS(8u, uint8_t);
  CHECK_CHANNELS(16u, uint16_t);
  CHECK_CHANNELS(16s, int16_t);
}

// The first segment that holds x, evaluated as plainly as can be.
float evaluated(int interpolation, const std::vector<float>& l, const std::vector<float>& v, bool cubic, float x) {
  const int n = int(l.size());
  int k = 0;
  while (k < n - 1 && !(x >= l[k] && x < l[k + 1])) k++;
  // A NaN fails all the comparisons above and ends up here, as do values outside the levels: they
  // are returned unchanged.
  if (k == n - 1) return x;
  if (interpolation == InterNearest) return v[k];
  // The cubic runs through four neighbouring points, starting one before the segment and pushed
  // inwards at the ends. With 8 levels, segment 0 uses points 0 to 3, segment 3 uses 2 to 5 and
  // segment 6 uses 4 to 7.
  const int m = std::clamp(k - 1, 0, std::max(0, n - 4));
  // Two equal levels among the four would mean a division by zero in the sum below, so such a
  // segment is drawn straight. With fewer than four levels the caller passes false, which also
  // keeps these loops from reading past the end.
  bool distinct = cubic;
  for (int i = m; i < m + 4 && distinct; i++)
    for (int j = m; j < i; j++) distinct &= l[i] != l[j];
  // Rounding only once matters, because linear results are compared exactly.
  if (!distinct) return std::fma(x - l[k], (v[k + 1] - v[k]) / (l[k + 1] - l[k]), v[k]);
  double sum = 0;  // Lagrange's form
  for (int i = m; i < m + 4; i++) {
    double product = v[i];
    for (int j = m; j < m + 4; j++)
      if (j != i) product *= (double(x) - l[j]) / (double(l[i]) - l[j]);
    sum += product;
  }
  return float(sum);
}

TEST(LUT, CurvesOfReals) {
  // The first list has a jump at -40, the second rises and falls, so that several segments may
  // hold the same x and the first has to win.
  const std::vector<float> few{-250, -100, -40, -40, 0, 60, 210, 290}, disordered{-100, 150, -200, 250, 30};
  std::vector<float> many;
  for (int i = 0; i < 70; i++) many.push_back(float(-200 + 6 * i));
  const auto run = [](int interpolation, int code, const std::vector<std::vector<float>>& levels, auto lut) {
    // The levels are passed as values only to get lists of the right length; the loop below
    // overwrites them.
    Curve<float> curve{levels, levels};
    bool cubic = interpolation == InterCubic;
    for (auto& v : curve.value) {
      // A single channel with fewer than four levels turns the cubic off for all channels, as in
      // the AC4 run with {0, 100}.
      cubic &= v.size() > 3;
      for (float& x : v) x = std::round(randomValue<float>());
    }
    const auto* plan = curve.plan(olmiLUT_Init_32f, interpolation, DataType32f, code);
    const int channels = code == ChannelAC4 ? 4 : code;
    TestImage<float> src(130, 3, channels), dst(130, 3, channels);
    // All three go into the first channel of their pixels. The last is exactly the first level,
    // which belongs to the curve if the next level is higher.
    src.set(3 * channels, 1, NAN), src.set(4 * channels, 1, INFINITY), src.set(5 * channels, 1, levels[0][0]);
    EXPECT_EQ(Ok, lut(src.pixels, src.step, dst.pixels, dst.step, src.roi(), plan));
    expectImage(dst, [&](int x, int y) {
      const int channel = x % channels;
      if (code == ChannelAC4 && channel == 3) return dst.was(x, y);
      const float want = evaluated(interpolation, curve.level[channel], curve.value[channel], cubic, src.at(x, y));
      // A cubic result that is close enough is returned as its own expectation; otherwise the
      // wanted value is returned and the comparison fails. Nearest and linear get no such slack.
      return cubic && std::abs(dst.at(x, y) - want) <= 2e-6f * std::abs(want) + 2e-4f ? dst.at(x, y) : want;
    });
  };
  for (int interpolation : {InterNearest, InterLinear, InterCubic}) {
    run(interpolation, ChannelC1, {few}, olmiLUT_32f_C1R);
    run(interpolation, ChannelC1, {many}, olmiLUT_32f_C1R);
    run(interpolation, ChannelC1, {disordered}, olmiLUT_32f_C1R);
    run(interpolation, ChannelC3, {few, many, disordered}, olmiLUT_32f_C3R);
    run(interpolation, ChannelC4, {few, disordered, disordered, few}, olmiLUT_32f_C4R);
    run(interpolation, ChannelAC4, {many, {0, 100}, few}, olmiLUT_32f_AC4R);
  }
}

TEST(LUT, PlanSizesAndErrors) {
  struct Case {
    int interpolation, dataType, channels;
    RoiSize roi;
    std::vector<int32_t> counts;
    StatusCode status;
    int size;
  };
  const RoiSize one{1, 1}, none{0, 1};
  // The failing rows show the order of the checks. The first has a bad interpolation, size,
  // channel count and number of levels, and each row after it mends what was reported before, down
  // to the data type. These errors leave size at -1, while an overflow sets it to 0.
  for (const Case& c : {
           Case{InterNearest, DataType16u, ChannelC1, one, {5}, Ok, 131400},
           {InterCubic, DataType32f, ChannelC1, one, {4}, Ok, 424},
           {InterCubic, DataType32f, ChannelC3, one, {4, 4, 3}, Ok, 480},
           {InterCubic, DataType8u, ChannelC4, one, {4, 4, 4, 4}, Ok, 1312},
           {3, DataType8u, 2, none, {1}, ErrInterpolation, -1},
           {InterLinear, DataType8u, 2, none, {1}, ErrSize, -1},
           {InterLinear, 2, 2, one, {1}, ErrChannel, -1},
           {InterLinear, 2, ChannelC1, one, {1}, ErrLutLevels, -1},
           {InterLinear, 2, ChannelC1, one, {2}, ErrDataType, -1},
           {InterLinear, DataType32f, ChannelC1, one, {INT_MAX}, ErrSizeOverflow, 0},
       }) {
    int size = -1;
    EXPECT_EQ(c.status, olmiLUT_GetSize(c.interpolation, c.dataType, c.channels, c.roi, c.counts.data(), &size));
    EXPECT_EQ(c.size, size);
  }

  // Some plans look at one channel after the other, others at all pointers first.
  Curve<int32_t> curve{{{0, 9}, {0, 9}, {0, 9}}, {{1, 1}, {1, 1}, {1, 1}}};
  auto* plan = const_cast<LutPlan*>(curve.plan(olmiLUT_Init_16u, InterLinear, DataType16u, ChannelC3));
  const int32_t level[] = {0, 1};
  // Two things are wrong at once: channel 0 has a single level and channel 1 has no values. The
  // nearest plan meets the level count first, the linear one the null pointer.
  const int32_t *levels[] = {level, level, level}, *values[] = {level, nullptr, level}, counts[] = {1, 2, 2};
  EXPECT_EQ(ErrLutLevels, olmiLUT_Init_16u(InterNearest, ChannelC3, one, values, levels, counts, plan));
  EXPECT_EQ(ErrNullPointer, olmiLUT_Init_16u(InterLinear, ChannelC3, one, values, levels, counts, plan));
  EXPECT_EQ(ErrSize, olmiLUT_Init_16u(InterLinear, 2, none, nullptr, levels, counts, plan));
  EXPECT_EQ(ErrChannel, olmiLUT_Init_16u(InterLinear, 2, one, values, levels, counts, plan));

  uint16_t pixel[] = {5, 5, 5};
  EXPECT_EQ(ErrNullPointer, olmiLUT_16u_C3IR(pixel, 0, none, nullptr));
  EXPECT_EQ(ErrStep, olmiLUT_16u_C3IR(pixel, 0, none, plan));
  EXPECT_EQ(ErrSize, olmiLUT_16u_C3IR(pixel, 6, none, plan));
  // The plan was made for three channels, so the single-channel function turns it down.
  EXPECT_EQ(ErrBadArg, olmiLUT_16u_C1IR(pixel, 6, one, plan));
  EXPECT_EQ(Ok, olmiLUT_16u_C3IR(pixel, 6, one, plan)) << "the failed calls have left the plan alone";
  EXPECT_EQ(1, pixel[2]);
}

template <class D, class S, class Entry, class Palette>
void checkPalette(int channels, bool alpha, Palette palette) {
  for (int bits : {1, 4, int(sizeof(S)) * 8})
    for (int width : {1, 17, 200}) {
      // The last entry stands right before memory that can't be read.
      std::vector<TestImage<D>> entries;
      // An entry is three elements of D for 24-bit colours and one element otherwise, and the
      // destination is wider by the same factor.
      const int parts = sizeof(Entry) / sizeof(D);
      for (int i = 0; i < channels; i++) entries.emplace_back((1 << bits) * parts, 1, 1);
      TestImage<S> src(width, 3, channels);
      TestImage<D> dst(width, 3, channels * parts);
      // The indices are held within the entries that exist: one channel repeats the first table,
      // three channels repeat the third. For AC4 the fourth pointer is null, so reading it would
      // crash the test.
      const D* table[] = {entries[0].pixels, entries[channels > 1].pixels, entries[channels > 1 ? 2 : 0].pixels,
                          alpha ? nullptr : entries[channels - 1].pixels};
      // Functions for one channel take the table itself, the others an array of tables. The
      // signature decides which of the two calls is compiled.
      if constexpr (std::is_invocable_v<Palette, S*, int, D*, int, RoiSize, const D*, int>)
        EXPECT_EQ(Ok, palette(src.pixels, src.step, dst.pixels, dst.step, src.roi(), table[0], bits));
      else
        EXPECT_EQ(Ok, palette(src.pixels, src.step, dst.pixels, dst.step, src.roi(), table, bits));
      // Only the low bits of a pixel choose the entry: with 4 bits, 0x53 picks entry 3. For 24-bit
      // colours, destination element 7 is part 1 of source pixel 2, so in that case element 3 * 3
      // + 1 = 10 of the table is wanted.
      expectImage(dst, [&](int x, int y) {
        if (alpha && x % 4 == 3) return dst.was(x, y);
        return entries[x / parts % channels].at((src.at(x / parts, y) & ((1 << bits) - 1)) * parts + x % parts, 0);
      });
    }
}

TEST(LUTPalette, FindsTheColours) {
  struct Colour {
    uint8_t part[3];
  };
  checkPalette<uint8_t, uint8_t, uint8_t>(1, false, olmiLUTPalette_8u_C1R);
  checkPalette<uint8_t, uint8_t, uint8_t>(3, false, olmiLUTPalette_8u_C3R);
  checkPalette<uint8_t, uint8_t, uint8_t>(4, false, olmiLUTPalette_8u_C4R);
  checkPalette<uint8_t, uint8_t, uint8_t>(4, true, olmiLUTPalette_8u_AC4R);
  checkPalette<uint8_t, uint8_t, Colour>(1, false, olmiLUTPalette_8u24u_C1R);
  checkPalette<uint32_t, uint8_t, uint32_t>(1, false, olmiLUTPalette_8u32u_C1R);
  checkPalette<uint16_t, uint16_t, uint16_t>(1, false, olmiLUTPalette_16u_C1R);
  checkPalette<uint16_t, uint16_t, uint16_t>(3, false, olmiLUTPalette_16u_C3R);
  checkPalette<uint16_t, uint16_t, uint16_t>(4, false, olmiLUTPalette_16u_C4R);
  checkPalette<uint16_t, uint16_t, uint16_t>(4, true, olmiLUTPalette_16u_AC4R);
  checkPalette<uint8_t, uint16_t, uint8_t>(1, false, olmiLUTPalette_16u8u_C1R);
  checkPalette<uint8_t, uint16_t, Colour>(1, false, olmiLUTPalette_16u24u_C1R);
  checkPalette<uint32_t, uint16_t, uint32_t>(1, false, olmiLUTPalette_16u32u_C1R);
}

TEST(LUTPalette, WritesAtAnyAddress) {
  const uint32_t colours[] = {0, 0x01020304};
  const uint8_t src = 1;
  // The aligned start makes dst + 1 certain to be misaligned for a uint32_t. The result is
  // compared as bytes, so the test itself makes no misaligned read.
  alignas(4) char dst[5];
  EXPECT_EQ(Ok, olmiLUTPalette_8u32u_C1R(&src, 1, reinterpret_cast<uint32_t*>(dst + 1), 4, {1, 1}, colours, 1));
  EXPECT_EQ(0, std::memcmp(dst + 1, colours + 1, 4));
}

TEST(LUTPalette, ChecksItsArguments) {
  uint8_t a[16] = {}, entries[256] = {};
  const uint8_t *palettes[] = {entries, nullptr, entries}, *all[] = {entries, entries, entries};
  const RoiSize two{2, 1}, none{0, 1};
  // Each call leaves several arguments wrong to fix the order: a null table, the size, a null
  // entry within the list, the number of bits and last the steps.
  EXPECT_EQ(ErrNullPointer, olmiLUTPalette_8u_C1R(a, 2, a, 2, none, nullptr, 0));
  EXPECT_EQ(ErrSize, olmiLUTPalette_8u_C3R(a, 6, a, 6, none, palettes, 0));
  EXPECT_EQ(ErrNullPointer, olmiLUTPalette_8u_C3R(a, 0, a, 6, two, palettes, 0));
  EXPECT_EQ(ErrOutOfRange, olmiLUTPalette_8u_C3R(a, 0, a, 6, two, all, 9));
  EXPECT_EQ(ErrStep, olmiLUTPalette_8u_C3R(a, 5, a, 6, two, all, 8));
  // Two colours of three bytes need 6 bytes in a destination row, one more than the step gives.
  EXPECT_EQ(ErrStep, olmiLUTPalette_8u24u_C1R(a, 2, a, 5, two, entries, 4));
}

}  // namespace olmi::test

/*
 * Checks an adaptive noise filter against a direct calculation in double precision. For each pixel
 * the reference takes the mean and variance of its window and moves the pixel towards the mean,
 * the more so the closer the variance is to the noise level. That level is either given by the
 * caller or, if the first value is 0, estimated from the picture and written back. Further cases
 * cover precision, infinities and NaN, floating-point traps, flat pictures and the order of error
 * checks.
 */
#include <olmi/convolution.h>

#include <cfenv>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The number of windows' pixels around a region, and a region within them.
struct Frame {
  // A window of 3 pixels needs 2 more than the region, so 33 x 12 with a 3 x 3 mask takes a source
  // of 35 x 14.
  RoiSize roi, mask;
  PixelPoint anchor;
  int width() const { return roi.width + mask.width - 1; }
  int height() const { return roi.height + mask.height - 1; }
};
constexpr Frame frames[] = {
    {{1, 1}, {2, 2}, {0, 0}},  {{1, 9}, {3, 2}, {2, 1}},   {{17, 1}, {2, 7}, {1, 3}},   {{33, 12}, {3, 3}, {1, 1}},
    {{64, 5}, {9, 9}, {4, 4}}, {{70, 20}, {5, 4}, {0, 3}}, {{15, 6}, {40, 3}, {39, 0}},
};

int bufferSize(const Frame& f, int channels) {
  int bytes = 0;
  EXPECT_EQ(Ok, olmiFilterWienerGetBufferSize(f.roi, f.mask, channels, &bytes));
  return bytes;
}

// The mean of a window, and how far its pixels are from it: n times the variance.
struct Statistics {
  double mean, spread;
};
template <class T>
Statistics statistics(const TestImage<T>& src, const Frame& f, int x, int y) {
  // x counts interleaved values and (x, y) is the window's first pixel, not its anchor. The mean
  // is complete before the second pass starts, so no large squares are subtracted from each other.
  double sum = 0, spread = 0;
  const double n = f.mask.width * f.mask.height;
  const auto each = [&](auto add) {
    for (int i = 0; i < f.mask.height; i++)
      for (int j = 0; j < f.mask.width; j++) add(double(src.at(x + j * src.channels, y + i)));
  };
  each([&](double v) { sum += v; });
  each([&](double v) { spread += (v - sum / n) * (v - sum / n); });
  return {sum / n, spread};
}

template <class T>
using Wiener = StatusCode (*)(const T*, int, T*, int, RoiSize, RoiSize, PixelPoint, float*, uint8_t*);

template <class T>
void check(Wiener<T> filter, Layout layout, bool estimates) {
  const int channels = layout.channels;
  for (const Frame& f : frames) {
    TestImage<T> src(f.width(), f.height(), channels), dst(f.roi.width, f.roi.height, channels);
    // Noise levels are relative to the square of this range. Integer types use their full range,
    // floats the difference between the picture's extremes, with alpha left out.
    double range = sizeof(T) == 1 ? 255 : 65535;
    if (std::is_same_v<T, float>) {
      double least = 1e9, most = -1e9;
      for (int y = 0; y < src.height; y++)
        for (int x = 0; x < src.width * channels; x++)
          if (!layout.keepsAlpha || x % 4 != 3)
            least = std::min<double>(least, src.at(x, y)), most = std::max<double>(most, src.at(x, y));
      range = most - least;
    }
    const double n = f.mask.width * f.mask.height, pixels = f.roi.width * f.roi.height;
    // A 0 in the first place asks for estimates in all channels; the other values are then
    // overwritten, not used.
    float noise[] = {estimates ? 0 : 0.02f, 0.1f, 0.06f, 0.07f};
    double floor[4] = {};
    // Scaled by n to compare directly with spread. For 8-bit values a level of 0.02 is a variance
    // of 0.02 * 255 * 255 = 1300.5, and 11704.5 for a 3 x 3 window.
    for (int i = 0; i < channels; i++) floor[i] = noise[i] * range * range * n;
    if (estimates)
      for (int i = 0; i < channels; i++) {
        // The estimate is the mean of all windows' spreads, separately for each channel.
        floor[i] = 0;
        for (int y = 0; y < f.roi.height; y++)
          for (int x = 0; x < f.roi.width; x++) floor[i] += statistics(src, f, x * channels + i, y).spread / pixels;
      }
    std::vector<uint8_t> buffer(bufferSize(f, channels));
    // The anchor counts from the window's right and bottom edges: with a 40 x 3 mask and anchor
    // (39, 0), the window starts in the pixel's own column but two rows above it.
    const int left = f.mask.width - 1 - f.anchor.x, top = f.mask.height - 1 - f.anchor.y;
    const T* const first = Image<const T>{src.pixels, src.step}.row(top) + left * channels;
    ASSERT_EQ(Ok, filter(first, src.step, dst.pixels, dst.step, f.roi, f.mask, f.anchor, noise, buffer.data()));
    for (int i = 0; i < layout.colours() && estimates; i++)
      EXPECT_NEAR(floor[i] / n / range / range, noise[i], 1e-5 * noise[i]);
    expectImage(dst, [&](int x, int y) {
      if (layout.keepsAlpha && x % 4 == 3) return dst.was(x, y);
      const auto [mean, spread] = statistics(src, f, x, y);
      // In a flat window spread is 0. The quotient is then infinite, or NaN if floor is 0 too, and
      // the gain becomes 0 either way: std::max returns its first argument when the second is NaN,
      // so their order matters.
      const double gain = std::max(0.0, 1 - floor[x % channels] / spread);
      const double want = mean + gain * (src.at(x + left * channels, y + top) - mean);
      // Any rounding near a half is fine, and the last bits of a float.
      const double off = std::fabs(dst.at(x, y) - want);
      // A value within the tolerance is returned as its own expectation; otherwise the wanted one
      // is, so that the comparison fails.
      return off <= (std::is_same_v<T, float> ? 2e-4 : 0.5 + 1e-5 * range) ? dst.at(x, y) : T(want);
    });
  }
}

// L serves twice, as part of the function's name and as the layout passed to check.
#define CHECK(type, L) check(olmiFilterWiener_##type##_##L##R, L, false)
#define CHECK_LAYOUTS(type) CHECK(type, C1), CHECK(type, C3), CHECK(type, C4), CHECK(type, AC4)

TEST(FilterWiener, FiltersGivenNoise) {
  CHECK_LAYOUTS(8u);
  CHECK_LAYOUTS(16s);
  CHECK_LAYOUTS(32f);
}

TEST(FilterWiener, EstimatesNoise) {
  check(olmiFilterWiener_8u_C1R, C1, true);
  check(olmiFilterWiener_16s_C4R, C4, true);
  check(olmiFilterWiener_32f_AC4R, AC4, true);
  check(olmiFilterWiener_8u_C3R, C3, true);
}

// Sums are exact enough for values that are large beside their differences.
TEST(FilterWiener, KeepsSmallDetailsOfLargeValues) {
  // The squares of 25 values near 20000 add up to about 1e10, where neighbouring floats are 1024
  // apart, while the values themselves differ by 7 at most.
  const Frame f{{40, 30}, {5, 5}, {2, 2}};
  TestImage<int16_t> src(f.width(), f.height(), 1), dst(40, 30, 1);
  for (int y = 0; y < src.height; y++)
    for (int x = 0; x < src.width; x++) src.set(x, y, int16_t(20000 + random()() % 8));
  float noise = 4.0f / 65535 / 65535;
  std::vector<uint8_t> buffer(bufferSize(f, 1));
  // 2^-23 of the squared range is a variance of about 512. Values within 7 of each other can't
  // exceed 12.25, so the gain is 0 and the mean is expected everywhere.
  noise = std::max(noise, 0x1p-23f);  // anything less asks for an estimate
  const int16_t* first = Image<const int16_t>{src.pixels, src.step}.row(2) + 2;
  ASSERT_EQ(Ok, olmiFilterWiener_16s_C1R(first, src.step, dst.pixels, dst.step, f.roi, f.mask, f.anchor, &noise,
                                         buffer.data()));
  expectImage(dst, [&](int x, int y) {
    const double mean = statistics(src, f, x, y).mean;  // all differences are noise
    return std::fabs(dst.at(x, y) - mean) < 0.51 ? dst.at(x, y) : int16_t(std::rint(mean));
  });
}

// What isn't a value of the picture has no effect on windows without it, wherever it stands.
TEST(FilterWiener, MarksStayInTheirWindows) {
  const Frame f{{50, 20}, {3, 3}, {1, 1}};
  TestImage<float> src(f.width(), f.height(), 1), clean(50, 20, 1), dst(50, 20, 1);
  std::vector<uint8_t> buffer(bufferSize(f, 1));
  const float* first = Image<const float>{src.pixels, src.step}.row(1) + 1;
  const auto run = [&](TestImage<float>& to) {
    // The filter writes its estimate here, so each run needs a fresh 0.
    float noise = 0;
    return olmiFilterWiener_32f_C1R(first, src.step, to.pixels, to.step, f.roi, f.mask, f.anchor, &noise,
                                    buffer.data());
  };
  ASSERT_EQ(Ok, run(clean));
  constexpr float infinity = std::numeric_limits<float>::infinity(), most = std::numeric_limits<float>::max();
  struct Mark {
    int x, y;
    float value;
  };
  // The square of the largest float overflows a float; that of 1e17 still fits.
  for (const Mark mark : {Mark{11, 6, infinity}, Mark{11, 6, most}, Mark{11, 6, 1e17f}, Mark{0, 0, NAN}}) {
    const float value = src.at(mark.x, mark.y);
    src.set(mark.x, mark.y, mark.value);
    ASSERT_EQ(Ok, run(dst));
    for (int y = 0; y < 20; y++)
      for (int x = 0; x < 50; x++) {
        // The window of output (x, y) covers source columns x to x + 2 and the same span of rows,
        // so these are the outputs that see the mark.
        const bool near = x >= mark.x - 2 && x <= mark.x && y >= mark.y - 2 && y <= mark.y;
        // Beside a large number all differences are noise. What the others do to the estimate is small.
        const double want = std::isfinite(mark.value) ? statistics(src, f, x, y).mean : clean.at(x, y);
        if (!near) ASSERT_NEAR(want, dst.at(x, y), std::isfinite(mark.value) ? 0.01 : 20) << x << ", " << y;
      }
    src.set(mark.x, mark.y, value);
  }
}

// A caller may have divisions by zero trapped in its own code.
TEST(FilterWiener, DoesntTrap) {
  const uint8_t flat[64] = {};
  uint8_t dst[49], buffer[512];
  float noise = 0.1f;
  // Flags left by earlier code are cleared before trapping starts. The picture is all zeros, so
  // each window has a variance of 0, the divisor that would raise SIGFPE.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID | FE_DIVBYZERO);
  const StatusCode status = olmiFilterWiener_8u_C1R(flat, 8, dst, 7, {7, 7}, {2, 2}, {1, 1}, &noise, buffer);
  // Trapping ends before the status is checked, so the test framework's own code doesn't run under
  // it.
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, status);
}

TEST(FilterWiener, CopiesWithoutNoise) {
  // All pixels are equal, so both variance and range are 0 and a relative level would be 0 / 0. It
  // must come out as 0, and the value must return to the last bit although its 15-fold sum may
  // round.
  const Frame f{{20, 10}, {3, 5}, {1, 2}};
  TestImage<float> src(f.width(), f.height(), 1), dst(20, 10, 1);
  for (int y = 0; y < src.height; y++)
    for (int x = 0; x < src.width; x++) src.set(x, y, 1e5f / 3);
  std::vector<uint8_t> buffer(bufferSize(f, 1));
  float noise = 0;
  ASSERT_EQ(Ok, olmiFilterWiener_32f_C1R(Image<const float>{src.pixels, src.step}.row(2) + 1, src.step, dst.pixels,
                                         dst.step, f.roi, f.mask, f.anchor, &noise, buffer.data()));
  EXPECT_EQ(0, noise);
  expectImage(dst, [](int, int) { return 1e5f / 3; });
}

TEST(FilterWiener, ChecksItsArguments) {
  int bytes = 7;
  const RoiSize one{1, 1}, three{3, 3}, none{0, 3};
  // Null comes before region, region before channels, channels before mask. These errors leave
  // bytes alone, whereas an overflow sets it to 0.
  EXPECT_EQ(ErrNullPointer, olmiFilterWienerGetBufferSize(none, one, 2, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterWienerGetBufferSize(none, one, 2, &bytes));
  EXPECT_EQ(ErrNumChannels, olmiFilterWienerGetBufferSize(one, one, 2, &bytes));
  EXPECT_EQ(ErrMaskSize, olmiFilterWienerGetBufferSize(one, {1, 3}, 1, &bytes));
  EXPECT_EQ(7, bytes);
  // Four channels of 2^30 pixels are 2^32 values, more than an int holds.
  EXPECT_EQ(ErrSizeOverflow, olmiFilterWienerGetBufferSize({1 << 30, 1}, three, 4, &bytes));
  EXPECT_EQ(0, bytes);

  uint8_t src[64] = {}, dst[64] = {};
  float noise[3] = {0.1f, 0.1f, 0.1f};
  const auto filter = olmiFilterWiener_8u_C3R;
  // The faults are put right one by one, which shows the order: null, region, mask, anchor, step,
  // noise level.
  EXPECT_EQ(ErrNullPointer, filter(src, 0, dst, 0, none, one, {9, 9}, nullptr, dst));
  EXPECT_EQ(ErrSize, filter(src, 0, dst, 0, none, one, {9, 9}, noise, dst));
  EXPECT_EQ(ErrMaskSize, filter(src, 0, dst, 0, one, {3, 1}, {9, 9}, noise, dst));
  EXPECT_EQ(ErrAnchor, filter(src, 0, dst, 0, one, three, {0, 3}, noise, dst));
  EXPECT_EQ(ErrStep, filter(src, 9, dst, 0, one, three, {0, 0}, noise, dst));
  // Only the third level is out of range, so all three channels must be checked.
  noise[2] = 1;
  EXPECT_EQ(ErrNoiseLevel, filter(src, 9, dst, 9, one, three, {0, 0}, noise, dst));
}

}  // namespace olmi::test

// Moments: the accumulator and its queries.
#include <olmi/statistics.h>

#include <cfenv>
#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// Memory for one accumulator: 50 doubles make the 400 bytes that the library asks for. The
// constructor initializes it, and the conversion lets a State be passed where a MomentAccumulator*
// is expected.
struct State {
  State() {
    int size;
    EXPECT_EQ(Ok, olmiMomentGetStateSize_64f(HintAccurate, &size));
    EXPECT_EQ(400, size);
    EXPECT_EQ(Ok, olmiMomentInit_64f(*this, HintAccurate));
  }
  operator MomentAccumulator*() { return reinterpret_cast<MomentAccumulator*>(memory_); }
  double spatial(int m, int n, int channel, PixelPoint offset = {0, 0}) {
    // NaN compares equal to nothing, so a call that writes no value can't pass for a right moment.
    double value = NAN;
    EXPECT_EQ(Ok, olmiGetSpatialMoment_64f(*this, m, n, channel, offset, &value));
    return value;
  }

 private:
  double memory_[50] = {};
};

// Small whole numbers, of which every sum is exact.
template <class T, class F>
void checkMoments(F moments, int channels) {
  for (int width : widths)
    for (int height : {1, 2, 5}) {
      TestImage<T> image(width, height, channels);
      // Fractions are cut off so that float pixels sum exactly too, and ASSERT_EQ needs no
      // tolerance.
      for (int y = 0; y < height; y++)
        for (int x = 0; x < width * channels; x++) image.set(x, y, T(std::trunc(image.at(x, y))));
      State state;
      ASSERT_EQ(Ok, moments(image.pixels, image.step, image.roi(), state));
      // AC4 has four channels in memory but moments for three; the index after the last one is
      // refused below.
      for (int c = 0; c < std::min(channels, 3); c++)
        for (int m = 0; m <= 3; m++)
          for (int n = 0; n <= 3 - m; n++) {
            double want = 0;
            // std::pow(0, 0) is 1, so for m = 0 column 0 counts in full.
            for (int y = 0; y < height; y++)
              for (int x = 0; x < width; x++) want += std::pow(x, m) * std::pow(y, n) * image.at(x * channels + c, y);
            ASSERT_EQ(want, state.spatial(m, n, c)) << width << " x " << height << " x " << channels << ": " << m << n;
          }
      double none;
      ASSERT_EQ(ErrChannel, olmiGetSpatialMoment_64f(state, 0, 0, std::min(channels, 3), {0, 0}, &none));
    }
}

TEST(Moments, AreSumsOverTheImage) {
#define CHECK(type, T)                             \
  checkMoments<T>(olmiMoments64f_##type##_C1R, 1); \
  checkMoments<T>(olmiMoments64f_##type##_C3R, 3); \
  checkMoments<T>(olmiMoments64f_##type##_AC4R, 4)
  CHECK(8u, uint8_t);
  CHECK(16u, uint16_t);
  CHECK(32f, float);
#undef CHECK
}

TEST(Moments, OfTheBrightestRowsAreExact) {
  const int width = 3447;  // the sums of wider ones can exceed 53 bits
  const std::vector<uint8_t> pixels(width * 4, 255);
  // The sums of x, x^2 and x^3 over a row are columns, columns * (2 * width - 1) / 3 and columns *
  // columns, each times 255 for the pixels. The last comes to about 8.995e15, just below 2^53, so
  // a double still holds it exactly.
  const double columns = width * (width - 1) / 2;
  State state;
  for (auto [moments, channels] :
       {std::pair(&olmiMoments64f_8u_C1R, 1), {&olmiMoments64f_8u_C3R, 3}, {&olmiMoments64f_8u_AC4R, 4}}) {
    // One state serves all three calls, so each has to start its sums afresh.
    ASSERT_EQ(Ok, moments(pixels.data(), width * channels, {width, 1}, state));
    EXPECT_EQ(255 * columns, state.spatial(1, 0, 0)) << channels;
    EXPECT_EQ(85 * columns * (2 * width - 1), state.spatial(2, 0, 0)) << channels;
    EXPECT_EQ(255 * columns * columns, state.spatial(3, 0, 0)) << channels;
  }
}

// Moment (3, 0) of the last channel of an image whose sums are rounded.
template <class T>
double thirdMoment(StatusCode (*moments)(const T*, int, RoiSize, MomentAccumulator*), int channels, int width) {
  const int height = 40, n = width * channels;
  std::vector<T> pixels(n * height);
  // i goes beyond 1.4 million, and times 7919 that exceeds 2^31, hence the long factor, which
  // helps where long has 64 bits. Integer pixels wrap around in T; floats are sevenths, whose sums
  // need rounding.
  for (int i = 0; i < n * height; i++) pixels[i] = std::is_integral_v<T> ? T(i * 7919l) : T(i * 7919l % 10007 / 7.0f);
  State state;
  EXPECT_EQ(Ok, moments(pixels.data(), n * int(sizeof(T)), {width, height}, state));
  return state.spatial(3, 0, std::min(channels, 3) - 1);
}

TEST(Moments, AddUpInAFixedOrder) {
  // The results are compared without a tolerance, so sums that are added in another order, and
  // therefore rounded differently, fail here.
  EXPECT_EQ(0x1.d074422604f61p+62, thirdMoment(olmiMoments64f_8u_C1R, 1, 9001));
  EXPECT_EQ(0x1.d06dba2ae764dp+62, thirdMoment(olmiMoments64f_8u_C3R, 3, 9001));
  EXPECT_EQ(0x1.d249c162c822fp+62, thirdMoment(olmiMoments64f_8u_AC4R, 4, 9001));
  EXPECT_EQ(0x1.23b88cdb59cbp+66, thirdMoment(olmiMoments64f_16u_C1R, 1, 4003));
  EXPECT_EQ(0x1.23e176c0211b6p+66, thirdMoment(olmiMoments64f_16u_C3R, 3, 4003));
  EXPECT_EQ(0x1.23eb14908b5d4p+66, thirdMoment(olmiMoments64f_16u_AC4R, 4, 4003));
  EXPECT_EQ(0x1.a0b7bda59478p+52, thirdMoment(olmiMoments64f_32f_C1R, 1, 1007));
  EXPECT_EQ(0x1.a0378523d3548p+52, thirdMoment(olmiMoments64f_32f_C3R, 3, 1007));
  EXPECT_EQ(0x1.a0be1562fcdccp+52, thirdMoment(olmiMoments64f_32f_AC4R, 4, 1007));
}

TEST(Moments, AlphaDoesntTrap) {
  // At column 0 the weight is 0, and 0 * INFINITY would raise FE_INVALID, so alpha must stay out
  // of the arithmetic.
  const float pixel[] = {1, 2, 3, INFINITY};
  State state;
  std::feclearexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, olmiMoments64f_32f_AC4R(pixel, 16, {1, 1}, state));
  EXPECT_EQ(0, std::fetestexcept(FE_INVALID));
}

TEST(Moments, AnswerForTheirCentre) {
  const uint8_t pixels[4] = {1, 1, 0, 0};
  State state;
  double value = 7, hu[7];
  EXPECT_EQ(ErrChannel, olmiGetCentralMoment_64f(state, 0, 0, 0, &value)) << "nothing measured yet";
  EXPECT_EQ(Ok, olmiMoments64f_8u_C1R(pixels, 2, {2, 1}, state));
  // The offset is added to the coordinates before they are weighted: 10 + 11 = 21 for x and 20 +
  // 20 = 40 for y.
  EXPECT_EQ(21, state.spatial(1, 0, 0, {10, 20}));
  EXPECT_EQ(40, state.spatial(0, 1, 0, {10, 20}));
  // The mass is 2 and the centre is at x = 0.5, so moment (2, 0) is 0.25 + 0.25 = 0.5, and
  // normalized 0.5 / 2^2 = 0.125. The divisor is the mass to the power (m + n) / 2 + 1.
  const struct {
    int m, n;
    double central, normalized;
  } cases[] = {{0, 0, 2, 1}, {1, 0, 0, 0}, {2, 0, 0.5, 0.125}, {3, 0, 0, 0}, {0, 2, 0, 0}};
  for (const auto& c : cases) {
    EXPECT_EQ(Ok, olmiGetCentralMoment_64f(state, c.m, c.n, 0, &value));
    EXPECT_EQ(c.central, value) << c.m << c.n;
    EXPECT_EQ(Ok, olmiGetNormalizedCentralMoment_64f(state, c.m, c.n, 0, &value));
    EXPECT_NEAR(c.normalized, value, 1e-15) << c.m << c.n;
  }
  EXPECT_EQ(Ok, olmiGetNormalizedSpatialMoment_64f(state, 1, 0, 0, {10, 20}, &value));
  EXPECT_NEAR(21 * std::pow(2, -1.5), value, 1e-14);

  value = 7;
  // A check of m + n alone wouldn't do: (3, -1) adds up to an allowed 2, and INT32_MAX + 1
  // overflows an int.
  for (auto [m, n] : {std::pair(2, 2), {0, 4}, {-1, 0}, {3, -1}, {INT32_MAX, 1}})
    EXPECT_EQ(ErrSize, olmiGetNormalizedCentralMoment_64f(state, m, n, 0, &value)) << m << n;
  // An image of zeros is measured without error, but its mass of 0 can't be divided by. value
  // keeps its 7 through all the failures.
  EXPECT_EQ(Ok, olmiMoments64f_8u_C1R(pixels + 2, 2, {2, 1}, state));
  EXPECT_EQ(0, state.spatial(0, 0, 0));
  EXPECT_EQ(ErrZeroMoment, olmiGetCentralMoment_64f(state, 1, 0, 0, &value));
  EXPECT_EQ(ErrZeroMoment, olmiGetNormalizedSpatialMoment_64f(state, 0, 0, 0, {0, 0}, &value));
  EXPECT_EQ(ErrZeroMoment, olmiGetHuMoments_64f(state, 0, hu));
  EXPECT_EQ(7, value);
}

// The invariants and every central moment against their definitions, over the image and a turned one.
TEST(Moments, GiveHusInvariants) {
  const int width = 23, height = 17;
  TestImage<float> image(width, height, 1), turned(height, width, 1);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      image.set(x, y, float(x * x + 5 * y + x * y % 7));
      // A quarter turn without mirroring, which leaves all seven invariants as they are; a
      // reflection would change the sign of the last.
      turned.set(height - 1 - y, x, image.at(x, y));
    }
  State state, other;
  EXPECT_EQ(Ok, olmiMoments64f_32f_C1R(image.pixels, image.step, image.roi(), state));
  EXPECT_EQ(Ok, olmiMoments64f_32f_C1R(turned.pixels, turned.step, turned.roi(), other));

  double eta[4][4], mass = state.spatial(0, 0, 0);
  for (int m = 0; m <= 3; m++)
    for (int n = 0; n <= 3 - m; n++) {
      double want = 0, got;
      for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
          want += std::pow(x - state.spatial(1, 0, 0) / mass, m) * std::pow(y - state.spatial(0, 1, 0) / mass, n) *
                  image.at(x, y);
      EXPECT_EQ(Ok, olmiGetCentralMoment_64f(state, m, n, 0, &got));
      EXPECT_NEAR(want, got, 1e-8 * mass * 1000) << m << n;
      // eta is filled for m + n <= 3 only, which covers what the formulas below read.
      eta[m][n] = want / std::pow(mass, (m + n + 2) / 2.0);
    }
  const double r = eta[3][0] + eta[1][2], t = eta[2][1] + eta[0][3], a = eta[3][0] - 3 * eta[1][2],
               b = 3 * eta[2][1] - eta[0][3], d = eta[2][0] - eta[0][2];
  const double want[7] = {eta[2][0] + eta[0][2],
                          d * d + 4 * eta[1][1] * eta[1][1],
                          a * a + b * b,
                          r * r + t * t,
                          a * r * (r * r - 3 * t * t) + b * t * (3 * r * r - t * t),
                          d * (r * r - t * t) + 4 * eta[1][1] * r * t,
                          b * r * (r * r - 3 * t * t) - a * t * (3 * r * r - t * t)};
  double hu[7], huOfTurned[7];
  EXPECT_EQ(Ok, olmiGetHuMoments_64f(state, 0, hu));
  EXPECT_EQ(Ok, olmiGetHuMoments_64f(other, 0, huOfTurned));
  for (int i = 0; i < 7; i++) {
    // The tolerance is relative, so a small invariant is held as tightly as a large one.
    EXPECT_NEAR(want[i], hu[i], 1e-9 * std::abs(want[i])) << i;
    EXPECT_NEAR(hu[i], huOfTurned[i], 1e-9 * std::abs(hu[i])) << i;
  }
}

TEST(Moments, CheckInOrder) {
  const uint8_t pixels[6] = {};
  State state;
  double empty[50] = {};
  auto* other = reinterpret_cast<MomentAccumulator*>(empty);
  double value;
  // Each call but the last also has faults that rank later, which fixes the order: null pointer,
  // uninitialized accumulator, step of 0, empty size, step too small. That last step is 5 for a
  // row of 2 * 3 = 6 bytes.
  EXPECT_EQ(ErrNullPointer, olmiMoments64f_8u_C3R(nullptr, 0, {0, 1}, other));
  EXPECT_EQ(ErrPlanMismatch, olmiMoments64f_8u_C3R(pixels, 0, {0, 1}, other));
  EXPECT_EQ(ErrStep, olmiMoments64f_8u_C3R(pixels, 0, {0, 1}, state));
  EXPECT_EQ(ErrSize, olmiMoments64f_8u_C3R(pixels, 5, {0, 1}, state));
  EXPECT_EQ(ErrStepTooSmall, olmiMoments64f_8u_C3R(pixels, 5, {2, 1}, state));
  // The accumulator is checked before the order of the moment, where 4 is one too many.
  EXPECT_EQ(ErrPlanMismatch, olmiGetSpatialMoment_64f(other, 4, 0, 0, {0, 0}, &value));
  EXPECT_EQ(ErrSize, olmiGetSpatialMoment_64f(state, 4, 0, 0, {0, 0}, &value));
}

}  // namespace olmi::test

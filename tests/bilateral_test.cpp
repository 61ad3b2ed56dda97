/*
 * Compares the bilateral filter with a direct weighted sum over a disc, and checks its plan and
 * buffer sizes and its argument checks. A plan is made in three steps: ask for the sizes,
 * allocate, initialise. It then goes into the filter call together with the scratch buffer. A plan
 * belongs to one data type, channel count and width of interface, and the last test shows that
 * others are refused.
 */
#include <olmi/filter.h>

#include <array>
#include <cfenv>
#include <climits>

#include "tests/region.h"

namespace olmi::test {

constexpr int gauss = 100;

// Owns the plan and the scratch buffer, and converts to the plan pointer the functions take.
// Resizing memory can move the plan, so a pointer taken earlier must not be kept.
struct BilateralMemory {
  BilateralMemory(RoiSize roi, int radius, int dataType, int channels, float intensity, float spatial) {
    int planSize, bufferSize;
    EXPECT_EQ(Ok, olmiFilterBilateralBorderGetBufferSize(gauss, roi, radius, dataType, channels, NormL1, &planSize,
                                                         &bufferSize));
    // Must precede the initialisation, which writes to memory.data() through the conversion of
    // *this.
    memory.resize(planSize), buffer.resize(bufferSize);
    EXPECT_EQ(Ok,
              olmiFilterBilateralBorderInit(gauss, roi, radius, dataType, channels, NormL1, intensity, spatial, *this));
  }
  operator BilateralPlan*() { return reinterpret_cast<BilateralPlan*>(memory.data()); }
  std::vector<uint8_t> memory, buffer;
};

// All channels of a pixel.
template <class T>
std::array<double, 3> smoothed(const Region<T>& src, int x, int y, int radius, double intensity, double spatial) {
  std::array<double, 3> sum{}, centre{};
  double total = 0;
  for (int c = 0; c < src.channels; c++) centre[c] = src.at(x, y, c);
  for (int dy = -radius; dy <= radius; dy++)
    for (int dx = -radius; dx <= radius; dx++) {
      const int square = dx * dx + dy * dy;
      // Leaves a disc: radius 1 keeps 5 of 9 places, radius 2 keeps 13 of 25.
      if (square > radius * radius) continue;
      double near[3], distance = 0;
      for (int c = 0; c < src.channels; c++) {
        near[c] = src.at(x + dx, y + dy, c);
        // The distance of two colours is the sum over the channels, as NormL1 asks, and gives one
        // weight for the whole pixel.
        distance += std::abs(near[c] - centre[c]);
      }
      // Both parameters divide squares directly, so they act as variances: with intensity 400 a
      // distance of 20 has the weight exp(-0.5), about 0.61. The centre has the weight 1 for
      // positive parameters, so total can't be 0.
      const double weight = std::exp(-square / 2.0 / spatial - distance * distance / 2 / intensity);
      total += weight;
      for (int c = 0; c < src.channels; c++) sum[c] += weight * near[c];
    }
  for (double& s : sum) s /= total;
  return sum;
}

template <class T, class Filter>
void checkBilateral(int channels, Filter filter, std::initializer_list<float> sigmas) {
  // Rounding to a byte moves a result by up to 0.5; the rest is left for the filter's own
  // arithmetic.
  const double accuracy = std::is_same_v<T, float> ? 1e-3 : 0.501;
  for (const uint32_t border : allBorders)
    for (const RoiSize& size : {RoiSize{1, 1}, {66, 2}, {5, 12}})
      for (const int radius : {1, 2, 3, 9, 70})
        for (const float intensity : sigmas) {
          // Radius 70 runs on the single pixel only, since the reference visits 141 * 141 places
          // for each pixel.
          if (radius == 70 && size.width > 1) continue;
          Region<T> src(size, channels, border, radius);
          TestImage<T> dst(size.width, size.height, channels);
          BilateralMemory plan(size, radius, typeOf<T>, channels, intensity, 6);
          EXPECT_EQ(Ok, filter(src.first, src.image.step, dst.pixels, dst.step, size, border, src.value, plan,
                               plan.buffer.data()));
          dst.expectGapsUntouched();
          for (int y = 0; y < size.height; y++)
            for (int x = 0; x < size.width; x++) {
              const auto expected = smoothed(src, x, y, radius, intensity, 6);
              for (int c = 0; c < channels; c++)
                ASSERT_NEAR(expected[c], dst.at(x * channels + c, y), accuracy)
                    << x << ", " << y << " of " << size.width << " x " << size.height << ", radius " << radius;
            }
        }
}

// Deviations at which colours count little, and much; with 20000 all distances of three bytes have a weight.
TEST(FilterBilateral, WeighsByPlaceAndColour) {
  // Three bytes are at most 765 apart. With 20000 the exponent is then -765 * 765 / 40000, about
  // -14.6, and with 400 about -732.
  checkBilateral<uint8_t>(1, olmiFilterBilateralBorder_8u_C1R, {400, 20000});
  checkBilateral<uint8_t>(3, olmiFilterBilateralBorder_8u_C3R, {400, 20000});
  checkBilateral<float>(1, olmiFilterBilateralBorder_32f_C1R, {3000});
  checkBilateral<float>(3, olmiFilterBilateralBorder_32f_C3R, {9000});
}

// Beyond the last weight that counts, and with deviations that leave none, a pixel keeps its value.
TEST(FilterBilateral, KeepsWhatIsAlone) {
  const RoiSize size{40, 10};
  // The first pair has a tiny variance, the next two have none that is usable for intensity, and
  // the last has none for place.
  for (const auto& [intensity, spatial] : {std::pair(0.01f, 5.0f), {0.0f, 5.0f}, {NAN, 5.0f}, {100.0f, 0.0f}}) {
    TestImage<uint8_t> bytes(size.width, size.height, 1), smoothBytes(size.width, size.height, 1);
    TestImage<float> reals(size.width, size.height, 3), smoothReals(size.width, size.height, 3);
    BilateralMemory plan(size, 2, DataType8u, 1, intensity, spatial),
        realPlan(size, 2, DataType32f, 3, intensity, spatial);
    // Neighbours within radius 2 inside the image differ by at least 18, even where the byte
    // wraps. With a variance of 0.01 the exponent is then -16200 or less.
    for (int y = 0; y < size.height; y++)
      for (int x = 0; x < size.width; x++) bytes.set(x, y, uint8_t((x * 3 + y * 7) * 6));
    EXPECT_EQ(Ok, olmiFilterBilateralBorder_8u_C1R(bytes.pixels, bytes.step, smoothBytes.pixels, smoothBytes.step, size,
                                                   BorderMirror, nullptr, plan, plan.buffer.data()));
    expectImage(smoothBytes, [&](int x, int y) { return bytes.at(x, y); });
    EXPECT_EQ(Ok, olmiFilterBilateralBorder_32f_C3R(reals.pixels, reals.step, smoothReals.pixels, smoothReals.step,
                                                    size, BorderConst, nullptr, realPlan, realPlan.buffer.data()));
    expectImage(smoothReals, [&](int x, int y) { return reals.at(x, y); });
  }
}

// A caller may have such operations trapped in its own code.
TEST(FilterBilateral, DoesntTrap) {
  const RoiSize size{4, 1};
  const float image[] = {0, 1e12f, 5, -1e12f};
  float dst[4];
  feclearexcept(FE_ALL_EXCEPT);
  // Turns these exceptions into signals. FE_INEXACT is left out because ordinary rounding raises
  // it.
  feenableexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW | FE_UNDERFLOW);
  for (const float deviation : {0.0f, -0.0f, 0.01f}) {
    // Made inside the loop so that the initialisation runs with traps on too. With 0.01 the values
    // 0 and 5 alone give an exponent of -1250, where a plain exp would underflow.
    BilateralMemory plan(size, 3, DataType32f, 1, deviation, deviation);
    EXPECT_EQ(Ok, olmiFilterBilateralBorder_32f_C1R(image, 16, dst, 16, size, BorderReplicate, nullptr, plan,
                                                    plan.buffer.data()));
  }
  // Traps belong to the thread's floating-point state and would otherwise stay on for later tests.
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(0, std::memcmp(image, dst, sizeof dst));
}

TEST(FilterBilateral, SizesOfPlanAndBuffer) {
  struct Case {
    int kind;
    RoiSize roi;
    int radius, type, channels, distance;
    StatusCode status;
    int planSize, bufferSize;
  };
  for (const Case& c : {
           // The failing rows keep later arguments wrong as well, so they fix the order of the
           // checks: size, radius, kind and norm, type, channels. A region that is too wide still
           // gets its plan size, but a buffer size of 0.
           Case{gauss, {640, 480}, 1, DataType8u, 1, NormL1, Ok, 1068, 4192},
           {gauss, {640, 480}, 3, DataType8u, 1, NormL1, Ok, 1180, 12544},
           {gauss, {640, 480}, 5, DataType8u, 3, NormL1, Ok, 3436, 62880},
           {gauss, {640, 480}, 2, DataType32f, 1, NormL1, Ok, 56, 38560},
           {gauss, {10, 10}, 5, DataType32f, 3, NormL1, Ok, 368, 4800},
           {gauss, {1, 1}, 1, DataType8u, 1, NormL1, Ok, 1068, 32},
           {gauss, {1, 1}, 14000, DataType8u, 1, NormL1, ErrSizeOverflow, 0, 0},
           {gauss, {INT_MAX, 1}, 1, DataType8u, 1, NormL1, ErrSizeOverflow, 1068, 0},
           {0, {0, 1}, 0, 0, 0, 0, ErrSize, -1, -1},
           {0, {1, 1}, 0, 0, 0, 0, ErrMaskSize, -1, -1},
           {0, {1, 1}, 1, 0, 0, NormL1, ErrNotSupported, -1, -1},
           {gauss, {1, 1}, 1, 0, 0, NormL2, ErrNotSupported, -1, -1},
           {gauss, {1, 1}, 1, DataType16u, 0, NormL1, ErrDataType, -1, -1},
           {gauss, {1, 1}, 1, DataType8u, 4, NormL1, ErrNumChannels, -1, -1},
       }) {
    // The -1 shows which outputs a failing call leaves alone.
    int planSize = -1, bufferSize = -1;
    EXPECT_EQ(c.status, olmiFilterBilateralBorderGetBufferSize(c.kind, c.roi, c.radius, c.type, c.channels, c.distance,
                                                               &planSize, &bufferSize));
    EXPECT_EQ(c.planSize, planSize);
    EXPECT_EQ(c.bufferSize, bufferSize);
    if (c.status == Ok) continue;
    // Only failing cases come this far. The plan points at a single int, so the initialisation has
    // to refuse before it writes.
    BilateralPlan* const plan = reinterpret_cast<BilateralPlan*>(&planSize);
    EXPECT_EQ(c.status,
              olmiFilterBilateralBorderInit(c.kind, c.roi, c.radius, c.type, c.channels, c.distance, 1, 1, plan));
  }
}

TEST(FilterBilateral, ChecksItsArguments) {
  const RoiSize one{1, 1}, none{1, 0};
  uint8_t a[3] = {}, b[3];
  BilateralMemory plan(one, 1, DataType8u, 1, 1, 1);
  uint8_t* const buffer = plan.buffer.data();
  EXPECT_EQ(ErrNullPointer, olmiFilterBilateralBorder_8u_C1R(a, 1, b, 1, none, 0, nullptr, plan, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterBilateralBorder_8u_C1R(a, 1, b, 1, none, 0, nullptr, plan, buffer));
  // The plan is for one channel and doesn't fit either, but the border is checked first. With 0xF1
  // the border passes and the mismatch shows.
  EXPECT_EQ(ErrBorder, olmiFilterBilateralBorder_8u_C3R(a, 1, b, 1, one, 0xF2, nullptr, plan, buffer));
  EXPECT_EQ(ErrPlanMismatch, olmiFilterBilateralBorder_8u_C3R(a, 1, b, 1, one, 0xF1, nullptr, plan, buffer));
  EXPECT_EQ(ErrPlanMismatch, olmiFilterBilateralBorder_8u_C1R_L(a, 1, b, 1, {1, 1}, 1, nullptr, plan, buffer));
  int64_t planSize, bufferSize;
  EXPECT_EQ(Ok,
            olmiFilterBilateralBorderGetBufferSize_L(gauss, {1, 1}, 1, DataType8u, 1, NormL1, &planSize, &bufferSize));
  EXPECT_EQ(1076, planSize);
  EXPECT_EQ(ErrSizeOverflow, olmiFilterBilateralBorderGetBufferSize_L(gauss, {INT64_MAX, 1}, 1, DataType8u, 1, NormL1,
                                                                      &planSize, &bufferSize));
  EXPECT_EQ(1076, planSize) << "a plan fits regions of any size";
  // The plan for the _L functions takes 1076 bytes, 8 more than the 1068 allocated by the
  // constructor.
  plan.memory.resize(planSize);
  EXPECT_EQ(Ok, olmiFilterBilateralBorderInit_L(gauss, {1, 1}, 1, DataType8u, 1, NormL1, 1, 1, plan));
  EXPECT_EQ(Ok, olmiFilterBilateralBorder_8u_C1R_L(a, 1, b, 1, {1, 1}, 1, nullptr, plan, buffer));
  // The plan has been initialised anew for the _L form, so the 32-bit function now refuses it.
  EXPECT_EQ(ErrPlanMismatch, olmiFilterBilateralBorder_8u_C1R(a, 1, b, 1, one, 1, nullptr, plan, buffer));
}

}  // namespace olmi::test

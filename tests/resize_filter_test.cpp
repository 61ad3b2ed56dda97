/*
 * Tests the filtered resize of single-channel bytes through its three calls: a size query, the
 * initialisation of a plan in memory of that size, and the resize with that plan. One helper runs
 * them in this order. Its output is compared with known integer weights, with a resize done one
 * axis at a time, or between the two filters, and one test runs it with floating-point traps on.
 * The last test covers sizes, status codes and the order of the argument checks.
 */
#include <fenv.h>
#include <olmi/resize.h>

#include "tests/support.h"

namespace olmi::test {
namespace {

// Resizes with memory of exactly the size that the query reports.
TestImage<uint8_t> resized(const TestImage<uint8_t>& src, RoiSize to, int kind) {
  int size = 0;
  EXPECT_EQ(Ok, olmiResizeFilterGetSize_8u_C1R(src.roi(), to, kind, &size));
  const TestImage<uint8_t> block(size, 1, 1);
  ResizeFilterPlan* const plan = reinterpret_cast<ResizeFilterPlan*>(block.pixels);
  EXPECT_EQ(Ok, olmiResizeFilterInit_8u_C1R(plan, src.roi(), to, kind));
  TestImage<uint8_t> dst(to.width, to.height, 1);
  EXPECT_EQ(Ok, olmiResizeFilter_8u_C1R(src.pixels, src.step, src.roi(), dst.pixels, dst.step, to, plan));
  dst.expectGapsUntouched();
  return dst;
}

// The weights of the first position of a period are known for some ratios; those along rows add up to 256 as far as
// whole blocks reach, all others to 512.
TEST(ResizeFilter, KnownWeights) {
  struct Case {
    // src and dst are a ratio, and periods tells how often it repeats along the axis: 2 to 5 with
    // 16 periods is 32 pixels to 80. first is where the first weight lies, relative to the start
    // of a period in the source.
    int src, dst, kind, periods, first;
    std::vector<int> weights;
    bool alongRow = true;
  };
  const Case cases[] = {
      {1, 2, FilterHann, 16, -2, {-12, 66, 227, -29, 4}},
      {1, 2, FilterHann, 7, -3, {1, -24, 132, 453, -58, 8}},
      {1, 2, FilterLanczos, 16, -3, {4, -35, 139, 457, -68, 15}, false},
      {2, 5, FilterLanczos, 16, -3, {3, -21, 86, 217, -37, 8}},
      {10, 11, FilterHann, 5, -2, {-2, 9, 256, -8, 1}},
      {6, 5, FilterHann, 16, -2, {-21, 30, 426, 110, -38, 5}, false},
      {15, 8, FilterLanczos, 5, -4, {4, -6, -20, 34, 124, 116, 23, -20, -3, 4}},
      {2, 1, FilterHann, 16, -4, {2, -6, -15, 33, 114, 114, 33, -15, -6, 2}},
      {2, 1, FilterLanczos, 16, -5, {2, 8, -17, -34, 69, 228, 228, 69, -34, -17, 8, 2}, false},
      {3, 1, FilterHann, 3, -7, {1, 2, 0, -12, -21, 0, 63, 137, 172, 137, 63, 0, -21, -12, 0, 2, 1}},
      {1, 1, FilterHann, 20, 0, {512}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << c.src << " to " << c.dst << ", kind " << c.kind);
    const int from = c.src * c.periods, to = c.dst * c.periods;
    const TestImage<uint8_t> src(c.alongRow ? from : 37, c.alongRow ? 37 : from, 1);
    const TestImage<uint8_t> dst = resized(src, {c.alongRow ? to : 37, c.alongRow ? 37 : to}, c.kind);
    int total = 0;
    for (const int w : c.weights) total += w;
    for (int p = 0; p < c.periods; p++)
      for (int other = 0; other < 37; other++) {
        // Starting at half the divisor rounds to nearest. The weights of the first case add up to
        // 256, so 128 is added and the shift is 8; those of the second add up to 512, with 256 and
        // a shift of 9.
        int sum = total / 2;
        for (int k = 0; k < int(c.weights.size()); k++) {
          // Taps beyond an end take the edge pixel. In the first case position 0 starts at -2, so
          // its first three weights all fall on pixel 0.
          const int i = std::clamp(p * c.src + c.first + k, 0, from - 1);
          sum += c.weights[k] * (c.alongRow ? src.at(i, other) : src.at(other, i));
        }
        const int got = c.alongRow ? dst.at(p * c.dst, other) : dst.at(other, p * c.dst);
        ASSERT_EQ(std::clamp(sum >> (total == 256 ? 8 : 9), 0, 255), got) << p;
      }
  }
}

// Both axes at once are one after the other, rows before columns.
TEST(ResizeFilter, BothAxes) {
  for (const int kind : {FilterHann, FilterLanczos})
    for (const RoiSize to : {RoiSize{90, 31}, {45, 70}, {101, 8}, {3, 2}}) {
      const TestImage<uint8_t> src(77, 50, 1), dst = resized(src, to, kind);
      // The inner call changes only the height and the outer one only the width. The image between
      // them is rounded to bytes, so the other order could differ in single pixels.
      const TestImage<uint8_t> steps = resized(resized(src, {77, to.height}, kind), to, kind);
      expectImage(dst, [&](int x, int y) { return steps.at(x, y); });
    }
}

// Thousands of different positions: both filters still see the same waves in the same places.
TEST(ResizeFilter, LongPeriods) {
  // 60013 and 70001 share no factor, so the positions don't repeat anywhere in the row. The wave
  // stays between 28 and 228, away from both ends of the byte range.
  TestImage<uint8_t> src(60013, 1, 1);
  for (int x = 0; x < src.width; x++) src.set(x, 0, uint8_t(128 + 100 * std::sin(x / 3.0)));
  const TestImage<uint8_t> hann = resized(src, {70001, 1}, FilterHann),
                           lanczos = resized(src, {70001, 1}, FilterLanczos);
  for (int x = 0; x < hann.width; x++) ASSERT_NEAR(lanczos.at(x, 0), hann.at(x, 0), 8) << x;
}

// A caller may have invalid operations trapped. One tap often stands on the pixel itself.
TEST(ResizeFilter, DoesntTrap) {
  const TestImage<uint8_t> src(7, 8, 1);
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW);
  // The height stays at 8, which puts taps at distance zero, where a kernel of the form sin(x) / x
  // would divide zero by zero.
  for (const int kind : {FilterHann, FilterLanczos}) resized(src, {3, 8}, kind);
  fedisableexcept(FE_ALL_EXCEPT);
}

TEST(ResizeFilter, Checks) {
  int size = -1;
  EXPECT_EQ(28400, (olmiResizeFilterGetSize_8u_C1R({100, 100}, {50, 50}, FilterHann, &size), size));
  EXPECT_EQ(2928, (olmiResizeFilterGetSize_8u_C1R({10, 10}, {10, 10}, FilterHann, &size), size));
  EXPECT_EQ(ErrSize, olmiResizeFilterGetSize_8u_C1R({10, 10}, {10, 0}, 2, nullptr));
  EXPECT_EQ(ErrNotSupported, olmiResizeFilterGetSize_8u_C1R({10, 10}, {10, 10}, 2, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiResizeFilterGetSize_8u_C1R({10, 10}, {10, 10}, FilterHann, nullptr));
  EXPECT_EQ(ErrSizeOverflow, olmiResizeFilterGetSize_8u_C1R({50000, 50000}, {50000, 50000}, FilterHann, &size));
  EXPECT_EQ(ErrSizeOverflow, olmiResizeFilterGetSize_8u_C1R({1, 1 << 30}, {1, 2}, FilterHann, &size));
  // size still held 2928 from the second query, so a failure by overflow sets it to zero.
  EXPECT_EQ(0, size);

  const TestImage<uint8_t> block(28400, 1, 1), src(101, 100, 1), dst(51, 50, 1);
  ResizeFilterPlan* const plan = reinterpret_cast<ResizeFilterPlan*>(block.pixels);
  EXPECT_EQ(ErrNullPointer, olmiResizeFilterInit_8u_C1R(nullptr, {0, 1}, {1, 1}, 2));
  EXPECT_EQ(ErrSize, olmiResizeFilterInit_8u_C1R(plan, {0, 1}, {1, 1}, 2));
  EXPECT_EQ(ErrNotSupported, olmiResizeFilterInit_8u_C1R(plan, {1, 1}, {1, 1}, 2));
  EXPECT_EQ(ErrSizeOverflow, olmiResizeFilterInit_8u_C1R(plan, {50000, 50000}, {50000, 50000}, FilterHann));

  // Everything is wrong at first. Mended in the order of the checks, each argument uncovers the next.
  const uint8_t* pixels = nullptr;
  int srcStep = 0, dstStep = 0;
  RoiSize from{101, 0}, to{51, 0};
  const auto status = [&] { return olmiResizeFilter_8u_C1R(pixels, srcStep, from, dst.pixels, dstStep, to, plan); };
  EXPECT_EQ(ErrNullPointer, status());
  pixels = src.pixels;
  EXPECT_EQ(ErrStep, status());
  srcStep = src.step;
  EXPECT_EQ(ErrSize, status());
  from.height = 100;
  EXPECT_EQ(ErrStep, status());
  dstStep = dst.step;
  EXPECT_EQ(ErrSize, status());
  to.height = 50;
  // Each initialisation above has failed, so the block holds no plan yet.
  EXPECT_EQ(ErrPlanMismatch, status());
  ASSERT_EQ(Ok, olmiResizeFilterInit_8u_C1R(plan, {100, 100}, {50, 50}, FilterHann));
  EXPECT_EQ(ErrPlanMismatch, status());  // larger than planned
  from.width = 100;
  EXPECT_EQ(ErrPlanMismatch, status());
  // The destination was still 51 wide for a plan of 50. A smaller one, here 49, is accepted.
  to.width = 49;
  EXPECT_EQ(Ok, status());
}

}  // namespace
}  // namespace olmi::test

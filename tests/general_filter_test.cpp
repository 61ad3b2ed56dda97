/*
 * Checks the general 2D filters against slow references worked out pixel by pixel, and against
 * hand-picked cases for rounding, order of additions, overflow and signs. A bordered filter takes
 * a fixed path: olmiFilterBorderGetSize gives the bytes, an Init fills the plan from the taps,
 * olmiFilterBorderSetMode may then set a hint and an offset, and the filter runs with the plan and
 * a scratch buffer. Plan wraps the first two steps, pixel and inOrder hold the reference
 * arithmetic, and the last two tests pin down errors and reported sizes.
 */
#include <olmi/filter.h>

#include <cfenv>

#include "tests/region.h"

namespace olmi::test {

template <class T>
using Filter = StatusCode (*)(const T*, int, T*, int, RoiSize, uint32_t, const T*, const FilterBorderPlan*, uint8_t*);

// A plan and a buffer of the reported sizes.
template <class Tap>
struct Plan {
  // Both vectors must have their size before Init, because *this converts to a pointer into block.
  // The result of Init is kept in status, not checked here, so that a test can expect it. The
  // divisor counts only for integer taps.
  Plan(const std::vector<Tap>& taps, RoiSize mask, RoiSize roi, int dataType, int channels, int mode, int divisor = 1) {
    constexpr bool reals = std::is_same_v<Tap, float>;
    int planBytes = 0, bufferBytes = 0;
    EXPECT_EQ(Ok, olmiFilterBorderGetSize(mask, roi, dataType, reals ? DataType32f : DataType16s, channels, &planBytes,
                                          &bufferBytes));
    block.resize(planBytes), buffer.resize(bufferBytes);
    if constexpr (reals)
      status = olmiFilterBorderInit_32f(taps.data(), mask, dataType, channels, mode, *this);
    else
      status = olmiFilterBorderInit_16s(taps.data(), mask, divisor, dataType, channels, mode, *this);
  }
  // The pointer goes into block, so it holds only while block lives and keeps its size.
  operator FilterBorderPlan*() { return reinterpret_cast<FilterBorderPlan*>(block.data()); }

  std::vector<uint8_t> block, buffer;
  StatusCode status;
};

// Reference rounding: 2.5 gives 2 for RoundZero, 2 for RoundNear and 3 for any other mode. The
// mode must come without RoundAccurateFlag, or it would match neither name and round half away.
template <class D>
D pixel(double v, int mode) {
  // Real results are compared unrounded and unclamped.
  if (std::is_floating_point_v<D>) return D(v);
  v = mode == RoundZero ? std::trunc(v) : mode == RoundNear ? std::nearbyint(v) : std::round(v);
  // Clamping comes before the cast, since converting a double outside the range of an integer type
  // is undefined.
  return D(std::clamp<double>(v, std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max()));
}

// Calls tap(number, column, row) in the order of additions: by rows, or first the groups of 8 columns of all rows.
template <class F>
void inOrder(RoiSize mask, bool byRows, const F& tap) {
  // A mask 38 wide gives 32: the first part visits columns 0 to 31 of each row, the second columns
  // 32 to 37. A mask 5 wide gives 0, which leaves everything to the second part. With byRows the
  // second part is empty.
  const int groups = byRows ? mask.width : mask.width / 8 * 8;
  for (int part = 0; part < 2; part++)
    for (int i = 0; i < mask.height; i++)
      for (int j = part ? groups : 0; j < (part ? mask.width : groups); j++) tap(i * mask.width + j, j, i);
}

// The region that plans are made for in checkReals and checkIntegers. The regions filtered there
// are this one or smaller, so one plan and one buffer serve them in turn.
constexpr RoiSize largest{75, 20};

template <class T>
void checkReals(int channels, Filter<T> filter) {
  int mode = 0;
  for (const RoiSize mask : {RoiSize{1, 1}, {3, 3}, {5, 5}, {2, 4}, {11, 2}, {1, 9}, {6, 1}, {38, 33}}) {
    std::vector<float> taps(mask.width * mask.height);
    // Eighths from -5/8 to 7/8 are exact in float. With 16u pixels and 25 taps the sum is at most
    // 65535 * 7 * 25 = 11468625 eighths, below 2^24, so for the masks up to 5 by 5 no order of
    // additions changes it.
    for (float& tap : taps) tap = float(int(random()() % 13) - 5) / 8;
    // With 0.1f added the products and sums get rounded, so the reference has to add in the same
    // order as the filter.
    if (!std::is_same_v<T, uint16_t>)  // whose sums have orders of their own
      for (float& tap : taps) tap += 0.1f;
    // Steps through the three rounding modes from mask to mask, beginning with 1.
    mode = (mode + 1) % 3;
    Plan<float> plan(taps, mask, largest, typeOf<T>, channels, mode);
    EXPECT_EQ(Ok, plan.status);
    // Float stays at 0 because olmiFilterBorderSetMode refuses an offset for 32f, as
    // ChecksItsArguments shows.
    const int offset = std::is_unsigned_v<T> ? 100 : 0;
    EXPECT_EQ(Ok, olmiFilterBorderSetMode(0, offset, plan));
    const auto call = [&](Region<T>& src, T* dst, int step, auto&) {
      return filter(src.first, src.image.step, dst, step, src.size, src.border, src.value, plan, plan.buffer.data());
    };
    const auto expected = [&](auto& src, int x, int y, int channel) {
      float sum = 0;
      // Only one-channel float adds row by row; the other layouts take the groups of 8 columns
      // first.
      inOrder(mask, channels == 1 && sizeof(T) == 4, [&](int n, int column, int row) {
        // The mask is centred with the odd column or row to the right and below: a width of 4
        // reaches 1 pixel left and 2 right.
        const int left = (mask.width - 1) / 2, top = (mask.height - 1) / 2;
        // Each tap is a fused step with a single rounding. A separate product and sum would round
        // twice and could differ in the last bit.
        sum = std::fma(taps[n], float(src.at(x + column - left, y + row - top, channel)), sum);
      });
      // The offset is added in float before the one rounding to a pixel.
      return pixel<T>(sum + float(offset), mode);
    };
    // The 38 by 33 mask costs 1254 steps per value, so it gets a single region, which is narrower
    // than the mask itself.
    if (mask.width > 20)
      checkFilter<T, T>({channels}, 20, {{19, 3}}, call, expected, false);
    else
      checkFilter<T, T>({channels}, 8, {{1, 1}, {5, 7}, {23, 9}, largest}, call, expected, false);
  }
}

TEST(GeneralFilter, WeighsTheWindow) {
  checkReals<uint8_t>(1, olmiFilterBorder_8u_C1R);
  checkReals<uint8_t>(3, olmiFilterBorder_8u_C3R);
  checkReals<uint16_t>(1, olmiFilterBorder_16u_C1R);
  checkReals<uint16_t>(3, olmiFilterBorder_16u_C3R);
  checkReals<uint16_t>(4, olmiFilterBorder_16u_C4R);
  checkReals<int16_t>(1, olmiFilterBorder_16s_C1R);
  checkReals<int16_t>(4, olmiFilterBorder_16s_C4R);
  checkReals<float>(1, olmiFilterBorder_32f_C1R);
  checkReals<float>(3, olmiFilterBorder_32f_C3R);
  checkReals<float>(4, olmiFilterBorder_32f_C4R);
}

// Sums that fit 16 bits, float and only double; divisors of all kinds.
template <class T>
void checkIntegers(int channels, Filter<T> filter) {
  // Masks are at least 3 wide, since for 16s a mask 2 wide turns the accurate flag into
  // WarnHintIgnored and status would not be Ok.
  for (const RoiSize mask : {RoiSize{3, 3}, {5, 5}, {4, 6}, {7, 2}})
    for (const int range : {3, 400, 30000})
      for (const int divisor : {1, 8, 7 * range, -3 * range})
        for (const int mode : {RoundZero, RoundNear, RoundHalfAway}) {
          std::vector<int16_t> taps(mask.width * mask.height);
          // Taps run from -range to range - 1, so 30000 still fits int16_t.
          for (int16_t& tap : taps) tap = int16_t(int(random()() % (2 * range)) - range);
          Plan<int16_t> plan(taps, mask, largest, typeOf<T>, channels, mode | RoundAccurateFlag, divisor);
          EXPECT_EQ(Ok, plan.status);
          checkFilter<T, T>(
              {channels}, 4, {{33, 6}},
              [&](Region<T>& src, T* dst, int step, auto&) {
                return filter(src.first, src.image.step, dst, step, src.size, src.border, src.value, plan,
                              plan.buffer.data());
              },
              [&](auto& src, int x, int y, int channel) {
                // Integer sums of this size are exact in double, so the order given to inOrder
                // doesn't matter here.
                double sum = 0;
                inOrder(mask, true, [&](int n, int column, int row) {
                  sum += taps[n] * src.at(x + column - (mask.width - 1) / 2, y + row - (mask.height - 1) / 2, channel);
                });
                // pixel gets the plain mode, without the flag that the plan was given.
                return pixel<T>(sum / divisor, mode);
              },
              false);
        }
}

TEST(GeneralFilter, DividesIntegersExactly) {
  checkIntegers<uint8_t>(1, olmiFilterBorder_8u_C1R);
  checkIntegers<uint8_t>(3, olmiFilterBorder_8u_C3R);
  checkIntegers<int16_t>(1, olmiFilterBorder_16s_C1R);
}

// The quick ways to divide, each with its own idea of rounding.
TEST(GeneralFilter, DividesIntegersQuickly) {
  constexpr int Flag = RoundAccurateFlag;
  // sum is the weight of the first tap, the others being 0. Over a source of ones each pixel then
  // has exactly this sum before division, and expected is the value of each output byte.
  struct Case {
    int channels;
    RoiSize mask;
    int sum, divisor, offset, mode, expected;
  };
  // With 6 / 4 and an offset of 11, one channel rounds 12.5 to the even 12, while three channels
  // round 1.5 to 2 first and reach 13. The last case also adds first: -1.5 + 3 = 1.5 is cut to 1,
  // where cutting first would give 2.
  for (const Case& c : {
           Case{1, {3, 3}, 9, 3, 0, RoundZero, 2},  // times a third, rounded down
           {1, {3, 3}, 9, 3, 0, RoundZero | Flag, 3},
           {1, {3, 3}, 6, 4, 0, RoundZero, 1},
           {1, {3, 3}, 6, 4, 11, RoundNear, 12},  // the offset comes before the rounding
           {3, {3, 3}, 6, 4, 11, RoundNear, 13},
           {3, {3, 3}, 6, 4, 0, RoundZero, 2},  // powers of two go to nearest
           {4, {3, 3}, 11, 6, 0, RoundZero, 1},
           {4, {2, 3}, 6, 4, 0, RoundZero, 1},
           {1, {3, 3}, 5, 2, 0, RoundHalfAway, 3},
           {1, {3, 1}, 5, 2, 0, RoundHalfAway, 2},  // lines go to nearest
           {1, {1, 3}, 5, 2, 0, RoundHalfAway, 2},
           {1, {1, 3}, 11, 6, 0, RoundZero, 2},
           {1, {1, 2}, 11, 6, 0, RoundZero, 1},
           {1, {3, 3}, 32767, 200, 0, RoundZero, 163},
           {1, {3, 3}, -6, 4, 3, RoundZero | Flag, 1},
       }) {
    // 40 columns are beyond the widths at which quickFrom sees quick division begin, 16 at most.
    const RoiSize roi{40, 3};
    std::vector<int16_t> taps(c.mask.width * c.mask.height);
    taps[0] = int16_t(c.sum);
    Plan<int16_t> plan(taps, c.mask, roi, DataType8u, c.channels, c.mode, c.divisor);
    EXPECT_EQ(Ok, olmiFilterBorderSetMode(c.mode & Flag ? HintAccurate : 0, c.offset, plan));
    std::vector<uint8_t> ones(roi.width * roi.height * c.channels, 1), dst(ones.size());
    const auto filter = c.channels == 1   ? olmiFilterBorder_8u_C1R
                        : c.channels == 3 ? olmiFilterBorder_8u_C3R
                                          : olmiFilterBorder_8u_C4R;
    const int step = roi.width * c.channels;
    // Replicating the border keeps the pixels outside at 1 too, so edges give the same result as
    // the middle.
    EXPECT_EQ(Ok, filter(ones.data(), step, dst.data(), step, roi, BorderReplicate, nullptr, plan, plan.buffer.data()));
    EXPECT_EQ(std::vector<uint8_t>(ones.size(), uint8_t(c.expected)), dst)
        << c.sum << " / " << c.divisor << " + " << c.offset << ", mode " << c.mode;
  }
}

// The first width whose regions are divided quickly: 6 / 4 to nearest in place of toward zero.
template <class T>
int quickFrom(Filter<T> filter, int channels, RoiSize mask) {
  // The exact way cuts 1.5 to 1 and the quick way to nearest gives 2, so the first output other
  // than 1 marks the switch. A return of 100 means that no width below 100 showed it.
  std::vector<int16_t> taps(mask.width * mask.height);
  taps[0] = 6;
  for (int width = 1; width < 100; width++) {
    // The plan is made anew for each width, with a region of just that width.
    Plan<int16_t> plan(taps, mask, {width, 1}, typeOf<T>, channels, RoundZero, 4);
    std::vector<T> ones(width * channels, 1), dst(ones.size());
    const int step = int(ones.size() * sizeof(T));
    EXPECT_EQ(Ok, filter(ones.data(), step, dst.data(), step, {width, 1}, BorderReplicate, nullptr, plan,
                         plan.buffer.data()));
    if (dst != std::vector<T>(dst.size(), 1)) return width;
  }
  return 100;
}

TEST(GeneralFilter, DividesNarrowRegionsExactly) {
  // Quick division that rounds down also turns 1.5 into 1, so it can't be told from the exact way
  // here and the search runs to its end.
  EXPECT_EQ(100, quickFrom(olmiFilterBorder_8u_C1R, 1, {3, 3})) << "always down";
  EXPECT_EQ(5, quickFrom(olmiFilterBorder_8u_C3R, 3, {3, 3}));
  EXPECT_EQ(4, quickFrom(olmiFilterBorder_8u_C4R, 4, {3, 3}));
  // For this mask, quick division begins at the first width whose row holds 16 values: 16 * 1, 6 *
  // 3 and 4 * 4.
  EXPECT_EQ(16, quickFrom(olmiFilterBorder_8u_C1R, 1, {1, 3}));
  EXPECT_EQ(6, quickFrom(olmiFilterBorder_8u_C3R, 3, {1, 3}));
  EXPECT_EQ(4, quickFrom(olmiFilterBorder_8u_C4R, 4, {1, 3}));
  EXPECT_EQ(16, quickFrom(olmiFilterBorder_16s_C1R, 1, {3, 3}));
}

TEST(GeneralFilter, DividesAlikeHoweverThePlanWasMade) {
  // 132 / 24 is exactly 5.5. A float factor of 1/24 cut toward zero would make it 5.4999995, which
  // rounds to 5, so the plan must not depend on the rounding mode in force when it is made.
  const std::vector<int16_t> taps{132, 0, 0, 0, 0, 0, 0, 0, 0};
  std::fesetround(FE_TOWARDZERO);
  Plan<int16_t> plan(taps, {3, 3}, {1, 1}, DataType8u, 1, RoundNear, 24);
  // Restored before filtering, since only the making of the plan is under test and the mode would
  // otherwise last into later tests.
  std::fesetround(FE_TONEAREST);
  const uint8_t one = 1;
  uint8_t dst = 0;
  EXPECT_EQ(Ok, olmiFilterBorder_8u_C1R(&one, 1, &dst, 1, {1, 1}, BorderReplicate, nullptr, plan, plan.buffer.data()));
  EXPECT_EQ(6, dst) << "5.5 goes to the even number";
}

// What is left of large numbers tells the order of additions.
TEST(GeneralFilter, AddsIn16uInTheOrderOfTheLayout) {
  // Over ones, each pixel is the sum of the taps in the order the filter adds them. The function
  // checks that the pixels agree and returns their value.
  const auto filtered = [](auto filter, int channels, RoiSize mask, const std::vector<float>& taps) {
    const RoiSize roi{16, 4};
    Plan<float> plan(taps, mask, roi, DataType16u, channels, RoundNear);
    std::vector<uint16_t> ones(roi.width * roi.height * channels, 1), dst(ones.size());
    const int step = roi.width * channels * 2;
    EXPECT_EQ(Ok, filter(ones.data(), step, dst.data(), step, roi, BorderReplicate, nullptr, plan, plan.buffer.data()));
    EXPECT_EQ(std::vector<uint16_t>(dst.size(), dst[0]), dst);
    return dst[0];
  };
  // Floats near 2^30 lie 64 or more apart, so adding 4 or 5 to this leaves it unchanged.
  const float most = 1 << 30;
  // For inside, 9 means that the two large taps cancel before the small ones join, 0 that pairs
  // are added as (4 + most) + (-most + 5), and plain left to right would give 5. For first, pairs
  // give 0 + 9 = 9.
  const std::vector<float> inside{4, most, -most, 5}, first{most, -most, 4, 5};
  const RoiSize row{4, 1}, column{1, 4};
  EXPECT_EQ(9, filtered(olmiFilterBorder_16u_C1R, 1, row, inside));
  EXPECT_EQ(9, filtered(olmiFilterBorder_16u_C3R, 3, row, inside));
  EXPECT_EQ(0, filtered(olmiFilterBorder_16u_C4R, 4, row, inside));
  EXPECT_EQ(9, filtered(olmiFilterBorder_16u_C4R, 4, row, first));
  EXPECT_EQ(0, filtered(olmiFilterBorder_16u_C1R, 1, column, inside));
  EXPECT_EQ(9, filtered(olmiFilterBorder_16u_C1R, 1, column, first));
}

TEST(GeneralFilter, ConvolvesDoubles) {
  for (const RoiSize mask : {RoiSize{1, 1}, {3, 3}, {5, 5}, {11, 2}, {1, 4}})
    for (const PixelPoint anchor : {PixelPoint{0, 0}, {2, 1}, {-3, 6}})
      for (const RoiSize size : {RoiSize{1, 1}, {9, 6}, {70, 5}}) {
        // The farthest read is 13 columns to the left: anchor -3 less 10 for the last column of
        // the mask 11 wide.
        const int around = 14;
        Region<double> src(size, 1, BorderInMem, around);
        TestImage<double> dst(size.width, size.height, 1);
        std::vector<double> kernel(mask.width * mask.height);
        for (double& tap : kernel) tap = randomValue<double>();
        EXPECT_EQ(Ok, olmiFilter_64f_C1R(src.first, src.image.step, dst.pixels, dst.step, size, kernel.data(), mask,
                                         anchor, nullptr));
        expectImage(dst, [&](int x, int y) {
          double sum = 0;
          // The kernel is turned round: its last tap weighs the upper left pixel of the window.
          // Counting n down therefore adds in the order of rows and columns in the image, which
          // the rounding of the fused steps depends on.
          for (int n = int(kernel.size()) - 1; n >= 0; n--)
            sum = std::fma(kernel[n], src.at(x + anchor.x - n % mask.width, y + anchor.y - n / mask.width, 0), sum);
          return sum;
        });
      }
}

// Sums and offsets that 32 bits hold, though not both together.
TEST(GeneralFilter, AddsOffsetsToLargeSums) {
  // 144 taps of 32766 over white make 1203167520, which 32 bits hold. With 1200000000 more it is
  // 2403167520, which would wrap to a negative number and give 0 in place of 255.
  const RoiSize mask{12, 12}, roi{32, 1};
  const std::vector<uint8_t> white(96, 255);
  for (const int16_t tap : {int16_t(32766), int16_t(-32766)})
    for (const int offset : {0, 1200000000, -1200000000, INT_MAX, INT_MIN})
      for (const int mode : {0x00, 0x01, 0x02, 0x11}) {
        // 144LL makes the arithmetic 64 bits wide. The totals here lie far outside 0 to 255, so
        // the sign alone decides the pixel.
        const uint8_t want = 144LL * tap * 255 + offset > 0 ? 255 : 0;
        const auto result = [&](Filter<uint8_t> filter, int channels) {
          Plan<int16_t> plan(std::vector<int16_t>(144, tap), mask, roi, DataType8u, channels, mode);
          EXPECT_EQ(Ok, olmiFilterBorderSetMode(mode & RoundAccurateFlag ? HintAccurate : 0, offset, plan));
          std::vector<uint8_t> dst(roi.width * channels);
          EXPECT_EQ(Ok,
                    filter(white.data(), 96, dst.data(), 96, roi, BorderReplicate, nullptr, plan, plan.buffer.data()));
          return dst;
        };
        EXPECT_EQ(std::vector<uint8_t>(32, want), result(olmiFilterBorder_8u_C1R, 1)) << tap << " " << offset;
        EXPECT_EQ(std::vector<uint8_t>(96, want), result(olmiFilterBorder_8u_C3R, 3)) << tap << " " << offset;
      }
}

// A product alone keeps its sign; a longer chain that begins with 0 doesn't.
TEST(GeneralFilter, KeepsSignsOfZerosAndInfinities) {
  const auto sign = [](Filter<float> filter, int channels, RoiSize mask, float tap, float value) {
    std::vector<float> taps(mask.width * mask.height, tap), image(4 * channels, value), dst(image.size());
    Plan<float> plan(taps, mask, {4, 1}, DataType32f, channels, RoundNear);
    const int step = 16 * channels;
    EXPECT_EQ(Ok,
              filter(image.data(), step, dst.data(), step, {4, 1}, BorderReplicate, nullptr, plan, plan.buffer.data()));
    // signbit is needed because -0.0f == 0.0f. NaN gets a number of its own, as its sign says
    // nothing.
    return std::isnan(dst[0]) ? 2 : int(std::signbit(dst[0]));
  };
  EXPECT_EQ(0, sign(olmiFilterBorder_32f_C1R, 1, {1, 1}, 1, -0.0f));
  EXPECT_EQ(1, sign(olmiFilterBorder_32f_C3R, 3, {1, 1}, 1, -0.0f));
  // Nine products of -0 add up to -0, whereas the chain for 4 by 4 starts from +0, and +0 + -0 is
  // +0.
  EXPECT_EQ(1, sign(olmiFilterBorder_32f_C1R, 1, {3, 3}, -1, 0));
  EXPECT_EQ(0, sign(olmiFilterBorder_32f_C1R, 1, {4, 4}, -1, 0));
  // 0 times infinity is NaN, so taps of 0 have to be multiplied and not skipped.
  EXPECT_EQ(2, sign(olmiFilterBorder_32f_C1R, 1, {2, 2}, 0, INFINITY));
}

TEST(GeneralFilter, ChecksItsArguments) {
  const RoiSize one{1, 1}, none{0, 1};
  const int16_t integers[9] = {};
  const float reals[9] = {};
  std::vector<uint8_t> block(1000);
  auto* plan = reinterpret_cast<FilterBorderPlan*>(block.data());
  // Each call mends one argument and leaves later ones bad, which fixes the order of checks:
  // pointer, size, data type, channels, rounding mode, divisor.
  EXPECT_EQ(ErrNullPointer, olmiFilterBorderInit_16s(integers, none, 0, 0, 0, 9, nullptr));
  EXPECT_EQ(ErrSize, olmiFilterBorderInit_16s(integers, none, 0, 0, 0, 9, plan));
  EXPECT_EQ(ErrDataType, olmiFilterBorderInit_16s(integers, one, 0, DataType32f, 0, 9, plan));
  EXPECT_EQ(ErrChannel, olmiFilterBorderInit_16s(integers, one, 0, DataType8u, 5, 9, plan));
  EXPECT_EQ(ErrRoundMode, olmiFilterBorderInit_16s(integers, one, 0, DataType8u, 2, 0x13, plan));
  EXPECT_EQ(ErrDivisor, olmiFilterBorderInit_16s(integers, one, 0, DataType8u, 2, 0x12, plan));

  // Accurate plans are those of integers: 8u, and 16s of one channel with masks that aren't narrow.
  EXPECT_EQ(WarnHintIgnored, olmiFilterBorderInit_32f(reals, one, DataType32f, 1, 0x11, plan));
  EXPECT_EQ(ErrNotSupported, olmiFilterBorderSetMode(0, 5, plan));
  EXPECT_EQ(Ok, olmiFilterBorderSetMode(HintAccurate, 0, plan));
  EXPECT_EQ(WarnHintIgnored, olmiFilterBorderInit_16s(integers, {2, 3}, 1, DataType16s, 1, 0x11, plan));
  EXPECT_EQ(WarnHintIgnored, olmiFilterBorderInit_16s(integers, {2, 3}, 1, DataType16s, 2, 0x11, plan));
  // This plan, accurate and with divisor 5, stays in force for the filter calls below up to the
  // next Init, and the two mismatches rely on it.
  EXPECT_EQ(Ok, olmiFilterBorderInit_16s(integers, {3, 2}, 5, DataType16s, 1, 0x11, plan));

  const float value = 0;
  float image[2];
  uint8_t buffer[1000];
  const auto filter = [&](int srcStep, int dstStep, RoiSize roi, uint32_t border, const float* value) {
    return olmiFilterBorder_32f_C1R(image, srcStep, image + 1, dstStep, roi, border, value, plan, buffer);
  };
  // The plan is of the wrong kind for 32f, yet these calls report pointer, size, step and border
  // errors, so those are checked first. A null value matters only for some borders: with
  // BorderReplicate the call gets as far as the mismatch.
  EXPECT_EQ(ErrNullPointer, filter(0, 0, none, 0x106, nullptr));
  EXPECT_EQ(ErrSize, filter(0, 0, none, 0x106, &value));
  EXPECT_EQ(ErrStep, filter(0, 4, one, 0x106, &value));
  EXPECT_EQ(ErrStep, filter(4, 3, one, 0x106, &value));
  for (const uint32_t border : {0x106, 0x02, 0x100, 0x10}) EXPECT_EQ(ErrBorder, filter(4, 4, one, border, &value));

  // Sums of integers still have to be divided, which 16u and 32f don't do: the plan is only for 8u and 16s.
  uint16_t pixels[2] = {};
  const auto filter16u = [&] {
    return olmiFilterBorder_16u_C1R(pixels, 4, pixels + 1, 4, one, BorderReplicate, nullptr, plan, buffer);
  };
  EXPECT_EQ(ErrPlanMismatch, filter(4, 4, one, BorderReplicate, nullptr));
  EXPECT_EQ(ErrPlanMismatch, filter16u());
  // Without the accurate flag the 16u filter accepts integer plans, even one made for 16s and
  // three channels.
  for (const auto [divisor, channels] : {std::pair(5, 3), {1, 1}}) {
    EXPECT_EQ(Ok, olmiFilterBorderInit_16s(integers, {3, 2}, divisor, DataType16s, channels, RoundNear, plan));
    EXPECT_EQ(Ok, filter16u());
  }

  const double d = 0;
  double e = 0;
  const auto filter64f = [&](int srcStep, int dstStep, RoiSize mask) {
    return olmiFilter_64f_C1R(&d, srcStep, &e, dstStep, one, &d, mask, {0, 0}, nullptr);
  };
  // The steps are 0 as well, so the size is checked before them. A step must then hold at least
  // one double, 8 bytes.
  EXPECT_EQ(ErrSize, filter64f(0, 0, none));
  EXPECT_EQ(ErrStep, filter64f(7, 8, one));
  EXPECT_EQ(ErrStep, filter64f(8, 7, one));
  EXPECT_EQ(Ok, filter64f(8, 8, one));
}

TEST(GeneralFilter, ReportsSizes) {
  struct Case {
    RoiSize mask, roi;
    int dataType, maskType, channels;
    StatusCode status;
    int plan, buffer;
  };
  // Two of these multiply to 2^60, beyond an int. 20000 * 20000 = 400000000 still fits one, yet
  // the sizes overflow all the same.
  constexpr int huge = 1 << 30;
  for (const Case& c : {
           Case{{1, 1}, {100, 50}, DataType8u, DataType32f, 1, Ok, 319, 1503},
           {{1, 1}, {100, 50}, DataType32f, DataType32f, 1, Ok, 383, 287},
           {{5, 5}, {5, 10}, DataType8u, DataType16s, 2, Ok, 767, 351},
           {{3, 3}, {100, 50}, DataType16s, DataType16s, 1, Ok, 447, 1439},
           {{2, 3}, {100, 50}, DataType16s, DataType16s, 1, Ok, 383, 2559},
           {{3, 3}, {huge, 1}, DataType8u, DataType16s, 1, ErrSizeOverflow, -1, 0},
           {{huge, huge}, {1, 1}, DataType8u, DataType16s, 1, ErrSizeOverflow, -1, 0},
           {{20000, 20000}, {1, 1}, DataType8u, DataType32f, 1, ErrSizeOverflow, -1, 0},
           {{0, 3}, {1, 1}, 0, 0, 9, ErrSize, -1, -1},
           {{3, 3}, {1, 1}, DataType8u, DataType8u, 9, ErrDataType, -1, -1},
           {{3, 3}, {1, 1}, DataType8u, DataType16s, 5, ErrChannel, -1, -1},
       }) {
    // The -1 shows what was written: a bad argument leaves both numbers alone, while an overflow
    // sets the buffer size to 0 and leaves the plan size.
    int plan = -1, buffer = -1;
    EXPECT_EQ(c.status, olmiFilterBorderGetSize(c.mask, c.roi, c.dataType, c.maskType, c.channels, &plan, &buffer));
    EXPECT_EQ(c.plan, plan);
    EXPECT_EQ(c.buffer, buffer);
  }
  EXPECT_EQ(ErrNullPointer, olmiFilterBorderGetSize({1, 1}, {1, 1}, DataType8u, DataType16s, 1, nullptr, nullptr));
  int bytes = -1;
  EXPECT_EQ(ErrSize, olmiFilterGetBufSize_64f_C1R({3, 3}, 0, &bytes));
  EXPECT_EQ(Ok, olmiFilterGetBufSize_64f_C1R({3, 5}, 100, &bytes));
  // 15 is the number of taps, 3 * 5, which makes 1088 bytes.
  EXPECT_EQ(15 * 64 + 128, bytes);
  EXPECT_EQ(ErrSizeOverflow, olmiFilterGetBufSize_64f_C1R({huge, huge}, 1, &bytes));
  EXPECT_EQ(0, bytes);
}

}  // namespace olmi::test

/*
 * Checks the resize functions against plain formulas in double precision. Descriptors pair a plan
 * initialiser with the weights or the kernel it should produce, one helper queries sizes and makes
 * the plan, and another resizes a tile in the order a caller needs: buffer size, source offset,
 * work. The pixel checks do this once for the whole image and again tile by tile, want both images
 * equal, and then compare each pixel with the formula. Further tests cover rounding modes,
 * floating-point traps, borders in memory, exact byte results, and the order in which wrong
 * arguments are reported.
 */
#include <cfenv>

#include "resize/plan.h"
#include "resize/weights.h"
#include "tests/support.h"

namespace olmi::test {
namespace {

// Memory of exactly the size that a query reports, right before a page that can't be touched.
struct Block : TestImage<uint8_t> {
  explicit Block(int size) : TestImage(size, 1, 1) {}
  ResizePlan* plan() const { return reinterpret_cast<ResizePlan*>(pixels); }
};

// One signature for the resizing functions lets the checks take any of them. The point is the
// tile's place in the destination, and the last two pointers are the plan and the work buffer.
template <class T>
using Work = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, uint32_t, const T*, const ResizePlan*,
                            uint8_t*);
// The functions without a border in the form of the others.
template <auto work, class T>
StatusCode borderless(const T* src, int srcStep, T* dst, int dstStep, PixelPoint offset, RoiSize size, uint32_t,
                      const T*, const ResizePlan* plan, uint8_t* buffer) {
  // Border and border value are dropped, as these functions take neither. The function is a
  // template argument rather than a parameter, so each wrapper is a plain function that fits Work.
  return work(src, srcStep, dst, dstStep, offset, size, plan, buffer);
}

// The weights of a position by the plainest formula.
using Weights = std::vector<double>;
// Pairs what the library is asked for with what is expected of it. A set kernel also turns
// antialiasing on in the size query and makes the checks widen the filter with the ratio. A single
// tap marks methods that pick pixels, for which expectPixels uses other positions and a tolerance
// of zero.
struct Interpolation {
  int code, taps;  // those of an axis that grows
  StatusCode (*init)(RoiSize, RoiSize, ResizePlan*, uint8_t*);
  Weights (*weights)(double fraction);
  double (*kernel)(double distance) = nullptr;  // for antialiasing, in place of the weights
};

const Interpolation nearest = {
    InterNearest, 1,
    [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t*) { return olmiResizeNearestInit_32f(src, dst, plan); },
    [](double) { return Weights{1}; }};
// Neither weights nor kernel is set, because checkAreas has a formula of its own. expectPixels
// can't be used with this, as it would call a null pointer.
const Interpolation areas = {
    InterSuper, 1,
    [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t*) { return olmiResizeSuperInit_16u(src, dst, plan); },
    nullptr};
template <class T>
const Interpolation linear = {InterLinear, 2,
                              [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t*) {
                                // Bytes and doubles have plans of their own, while 16u, 16s and
                                // 32f share the one made for 16s. ChecksOfTheWork shows that a 16s
                                // function refuses the other two.
                                return sizeof(T) == 1   ? olmiResizeLinearInit_8u(src, dst, plan)
                                       : sizeof(T) == 8 ? olmiResizeLinearInit_64f(src, dst, plan)
                                                        : olmiResizeLinearInit_16s(src, dst, plan);
                              },
                              [](double f) {
                                return Weights{1 - f, f};
                              }};
const Interpolation catmullRom = {InterCubic, 4,
                                  [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                    return olmiResizeCubicInit_8u(src, dst, 0, 0.5f, plan, buffer);
                                  },
                                  [](double f) {
                                    // At f = 0.5 this gives -1/16, 9/16, 9/16 and -1/16; at f = 0
                                    // only the second tap counts, which keeps the pixel as it is.
                                    return Weights{f * (-1 + f * (2 - f)) / 2, (2 + f * f * (-5 + 3 * f)) / 2,
                                                   f * (1 + f * (4 - 3 * f)) / 2, f * f * (-1 + f) / 2};
                                  }};
const Interpolation bSpline = {
    InterCubic, 4,
    [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
      return olmiResizeCubicInit_32f(src, dst, 1, 0, plan, buffer);
    },
    [](double f) {
      const double g = 1 - f;
      // Even at f = 0 the weights are 1/6, 4/6, 1/6 and 0, so pixels that lie exactly on a source
      // position are smoothed, too.
      return Weights{g * g * g / 6, (4 + 3 * f * f * (f - 2)) / 6, (4 + 3 * g * g * (g - 2)) / 6, f * f * f / 6};
    }};
// The kernel has samples every 1/200 or 1/100 and is a straight line between them.
template <int lobes>
const Interpolation lanczos = {InterLanczos, 2 * lobes,
                               [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                 return olmiResizeLanczosInit_16u(src, dst, lobes, plan, buffer);
                               },
                               [](double fraction) {
                                 constexpr int steps = lobes == 2 ? 200 : 100;
                                 const auto sinc = [](double x) { return x == 0 ? 1 : std::sin(x) / x; };
                                 const auto kernel = [&](double i) {
                                   const double x = M_PI * i / steps;
                                   return i < lobes * steps ? sinc(x) * sinc(x / lobes) : 0;
                                 };
                                 Weights w(2 * lobes);
                                 double sum = 0;
                                 for (int k = 0; k < 2 * lobes; k++) {
                                   // For two lobes and a fraction of 0.2525 the second tap is
                                   // 0.2525 away, which is 50.5 steps, so its weight is the mean
                                   // of samples 50 and 51.
                                   const double at = std::fabs(k - (lobes - 1) - fraction) * steps, i = std::floor(at);
                                   sum += w[k] = kernel(i) + (kernel(i + 1) - kernel(i)) * (at - i);
                                 }
                                 // The interpolated samples don't add up to exactly 1, and a plain
                                 // area would change its brightness without this division.
                                 for (double& v : w) v /= sum;
                                 return w;
                               }};

// Antialiasing.
const Interpolation wideLinear = {InterLinear, 2,
                                  [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                    return olmiResizeAntialiasingLinearInit(src, dst, plan, buffer);
                                  },
                                  nullptr, [](double x) { return x < 1 ? 1 - x : 0; }};
const Interpolation wideCubic = {InterCubic, 4,
                                 [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                   return olmiResizeAntialiasingCubicInit(src, dst, 0, 0.5f, plan, buffer);
                                 },
                                 nullptr,
                                 [](double x) {
                                   // The same curve as the four weights of catmullRom, written by
                                   // distance: 0.5 gives 9/16 and 1.5 gives -1/16. Both pieces are
                                   // zero at 1, and the outer one is zero again at 2.
                                   if (x < 1) return 1 + x * x * (1.5 * x - 2.5);
                                   return x < 2 ? 2 + x * (-4 + x * (2.5 - x / 2)) : 0;
                                 }};
template <int lobes>
const Interpolation wideLanczos = {InterLanczos, 2 * lobes,
                                   [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                     return olmiResizeAntialiasingLanczosInit(src, dst, lobes, plan, buffer);
                                   },
                                   nullptr,
                                   [](double x) {
                                     const auto sinc = [](double x) { return x == 0 ? 1 : std::sin(x) / x; };
                                     return x < lobes ? sinc(M_PI * x) * sinc(M_PI * x / lobes) : 0;
                                   }};

// Asks for the sizes, then initialises a plan in a block of just that size. The init buffer is a
// temporary that is gone after its statement, so the plan can't lean on it later. The size query
// must get the same antialiasing choice as the initialiser, which the presence of a kernel
// decides. ASSERT would need a function that returns nothing.
Block planned(const Interpolation& how, RoiSize src, RoiSize dst, bool is64f) {
  int planSize = 0, initSize = 0;
  const auto getSize = is64f ? olmiResizeGetSize_64f : olmiResizeGetSize_8u;
  EXPECT_EQ(Ok, getSize(src, dst, how.code, how.kernel != nullptr, &planSize, &initSize));
  Block plan(planSize);
  EXPECT_EQ(Ok, how.init(src, dst, plan.plan(), Block(initSize).pixels));
  return plan;
}

// Resizes a tile as a caller does it.
template <class T>
void resize(const Block& plan, Work<T> work, const TestImage<T>& src, const TestImage<T>& dst, PixelPoint at,
            RoiSize size, uint32_t border = BorderReplicate, PixelPoint origin = {}) {
  int bytes = 0;
  PixelPoint from{};
  // Both queries are about this tile: the buffer is sized for it, and from is the source pixel
  // that belongs to its upper left corner. The source pointer handed over has to point at that
  // pixel, the destination pointer at the tile's own first pixel.
  ASSERT_EQ(Ok, olmiResizeGetBufferSize_32f(plan.plan(), size, src.channels, &bytes));
  ASSERT_EQ(Ok, olmiResizeGetSrcOffset_32f(plan.plan(), at, &from));
  const auto pixel = [](const TestImage<T>& image, int x, int y) {
    return Image{image.pixels, image.step}.row(y) + x * image.channels;
  };
  ASSERT_EQ(Ok, work(pixel(src, origin.x + from.x, origin.y + from.y), src.step, pixel(dst, at.x, at.y), dst.step, at,
                     size, border, nullptr, plan.plan(), Block(bytes).pixels));
}

// The whole image and any tiling of it give the same pixels. They are those of the formula, but for rounding.
template <class T>
void expectPixels(const Interpolation& how, Work<T> work, int channels) {
  // The pairs of source and destination cover equal sizes, enlargements, exact halves and
  // shrinking by up to 300 to 1. No side of a source is below 6, the least that six taps accept.
  const RoiSize ratios[][2] = {{{13, 9}, {31, 23}},    {{40, 30}, {40, 30}},    {{97, 11}, {64, 7}},
                               {{64, 33}, {21, 9}},    {{7, 6}, {200, 41}},     {{700, 20}, {37, 3}},
                               {{150, 40}, {131, 40}}, {{530, 6}, {265, 3}},    {{900, 6}, {3, 3}},
                               {{330, 12}, {66, 5}},   {{1300, 16}, {900, 11}}, {{700, 9}, {1650, 14}},
                               {{650, 8}, {216, 3}},   {{1803, 6}, {300, 3}},   {{2400, 6}, {300, 3}}};
  for (const auto& [from, to] : ratios) {
    SCOPED_TRACE(testing::Message() << how.taps << " taps, " << from.width << " to " << to.width << ", " << channels);
    const Block plan = planned(how, from, to, sizeof(T) == 8);
    const TestImage<T> src(from.width, from.height, channels);
    const TestImage<T> whole(to.width, to.height, channels), tiled(to.width, to.height, channels);
    resize(plan, work, src, whole, {0, 0}, to);
    // Tiles are 1, 4, 13, 40, 21, 14 wide and so on, which puts their seams at uneven places. x
    // moves on by the old width before the next one is worked out. Widths are capped at the
    // destination's because a size above it gets WarnRoiClipped, and resize insists on Ok; for the
    // same reason no destination here has fewer than 3 rows.
    for (int y = 0; y < to.height; y += 3)
      for (int x = 0, width = 1; x < to.width; x += width, width = std::min(1 + width * 3 % 50, to.width))
        resize(plan, work, src, tiled, {x, y}, {width, 3});  // some reach beyond the destination
    expectImage(tiled, [&](int x, int y) { return whole.at(x, y); });

    // One source pixel's share in a destination pixel along one axis. pixel is already clamped
    // into the image, and isOutside remembers that it had to be.
    struct Tap {
      int pixel;
      double weight;
      bool isOutside;
    };
    const auto axis = [&](int srcLength, int dstLength) {
      std::vector<std::vector<Tap>> taps(dstLength);
      for (int i = 0; i < dstLength; i++) {
        // Pixel centres map onto each other: from 13 to 31 pixels, destination 0 lies at 0.5 * 13
        // / 31 - 0.5, about -0.29, so first is -1 and the fraction about 0.71. With a single tap
        // the pixel under the centre counts, and a centre on a boundary goes to the lower pixel:
        // from 530 to 265, destination 0 lies at 1 and takes pixel 0.
        const double at = (i + 0.5) * srcLength / dstLength - (how.taps > 1 ? 0.5 : 1e-9),
                     first = std::floor(at + 1e-10);
        const double fraction = std::max(0., at - first), ratio = std::max(1., double(srcLength) / dstLength);
        Weights weights;
        if (how.kernel) {
          // The number of taps grows with the ratio. For the linear kernel from 530 to 265, before
          // is 1 and k runs from -1 to 2. With a fraction of 0.5 the scaled distances are 0.75,
          // 0.25, 0.25 and 0.75, and the weights become 1/8, 3/8, 3/8 and 1/8.
          const int before = int(std::ceil(how.taps / 2 * ratio - 1e-9)) - 1;
          double sum = 0;
          for (int k = -before; k < before + 2; k++)
            weights.push_back(how.kernel(std::fabs(k - fraction) / ratio)), sum += weights.back();
          for (double& w : weights) w /= sum;
        } else {
          weights = how.weights(fraction);
        }
        for (int k = 0; k < int(weights.size()); k++) {
          // Of n weights, (n - 1) / 2 lie before first: none of 1 or 2, one of 4, two of 6. Taps
          // outside take the edge pixel, as BorderReplicate asks.
          const int pixel = int(first) - (int(weights.size()) - 1) / 2 + k,
                    inside = std::clamp(pixel, 0, srcLength - 1);
          taps[i].push_back({inside, weights[k], pixel != inside});
        }
      }
      return taps;
    };
    const auto columns = axis(from.width, to.width), rows = axis(from.height, to.height);
    for (int y = 0; y < to.height; y++)
      for (int x = 0; x < to.width * channels; x++) {
        double sum = 0, largest = 0;
        bool isEdge = false;
        for (const Tap& row : rows[y])
          for (const Tap& column : columns[x / channels]) {
            const double v = src.at(column.pixel * channels + x % channels, row.pixel);
            sum += row.weight * column.weight * v, largest = std::max(largest, std::fabs(v));
            isEdge |= row.isOutside || column.isOutside;
          }
        double error = how.taps == 1 ? 0 : largest * (sizeof(T) == 8 ? 1e-12 : how.kernel ? 4e-6 : 1e-6);
        if (std::is_integral_v<T> && how.taps > 1) {
          // Antialiasing cuts edge pixels off toward zero. Moving the sum by half makes that look
          // like rounding: 99.8 becomes 99.3, and the 99 in the image is within 0.5 of it.
          if (how.kernel && isEdge) sum -= std::copysign(0.5, sum);  // toward zero
          sum = std::clamp<double>(sum, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
          error += sizeof(T) == 1 && how.taps == 2 ? 0.55 : 0.5;  // 14 bits hold each weight
        }
        ASSERT_NEAR(sum, whole.at(x, y), error) << x << ", " << y;
      }
  }
}

// The function names are put together from parts, so this has to be a macro. The channel count
// must agree with the C1, C3 or C4 in the name. The caller adds the last semicolon.
#define LAYOUTS(Name, type, T, how)                         \
  expectPixels<T>(how, olmiResize##Name##_##type##_C1R, 1); \
  expectPixels<T>(how, olmiResize##Name##_##type##_C3R, 3); \
  expectPixels<T>(how, olmiResize##Name##_##type##_C4R, 4)
#define TYPES(Name, how)             \
  LAYOUTS(Name, 8u, uint8_t, how);   \
  LAYOUTS(Name, 16u, uint16_t, how); \
  LAYOUTS(Name, 16s, int16_t, how);  \
  LAYOUTS(Name, 32f, float, how)
#define NEAREST(type, T)                                                      \
  expectPixels<T>(nearest, borderless<olmiResizeNearest_##type##_C1R, T>, 1); \
  expectPixels<T>(nearest, borderless<olmiResizeNearest_##type##_C3R, T>, 3); \
  expectPixels<T>(nearest, borderless<olmiResizeNearest_##type##_C4R, T>, 4)

TEST(Resize, Nearest) {
  NEAREST(8u, uint8_t);
  NEAREST(16u, uint16_t);
  NEAREST(16s, int16_t);
  NEAREST(32f, float);
}
TEST(Resize, Linear) {
  LAYOUTS(Linear, 8u, uint8_t, linear<uint8_t>);
  LAYOUTS(Linear, 16u, uint16_t, linear<uint16_t>);
  LAYOUTS(Linear, 16s, int16_t, linear<int16_t>);
  LAYOUTS(Linear, 32f, float, linear<float>);
  LAYOUTS(Linear, 64f, double, linear<double>);
}
TEST(Resize, Cubic) {
  TYPES(Cubic, catmullRom);
  LAYOUTS(Cubic, 32f, float, bSpline);
}
TEST(Resize, Lanczos) {
  TYPES(Lanczos, lanczos<2>);
  TYPES(Lanczos, lanczos<3>);
}

// Area averages, by the plainest formula.
template <class T>
void checkAreas(Work<T> work, int channels) {
  const RoiSize ratios[][2] = {{{40, 30}, {40, 30}}, {{40, 30}, {40, 11}}, {{64, 8}, {32, 4}},  {{130, 9}, {65, 3}},
                               {{97, 11}, {64, 7}},  {{300, 20}, {17, 3}}, {{40, 12}, {30, 9}}, {{66, 10}, {1, 1}},
                               {{50, 5}, {30, 4}},   {{9, 9}, {2, 5}}};
  for (const auto& [from, to] : ratios) {
    SCOPED_TRACE(testing::Message() << from.width << " to " << to.width << ", " << channels);
    const Block plan = planned(areas, from, to, false);
    const TestImage<T> src(from.width, from.height, channels);
    const TestImage<T> whole(to.width, to.height, channels), tiled(to.width, to.height, channels);
    resize(plan, work, src, whole, {0, 0}, to);
    // Here the width is capped in the call, and x moves on by the uncapped one. That leaves no
    // gap: a capped tile is as wide as the destination and so reaches its end from any x. The
    // height needs a cap as well, since one destination has a single row.
    for (int y = 0; y < to.height; y += 2)
      for (int x = 0, width = 1; x < to.width; x += width, width = 1 + width * 3 % 40)
        resize(plan, work, src, tiled, {x, y}, {std::min(width, to.width), std::min(2, to.height)});
    expectImage(tiled, [&](int x, int y) { return whole.at(x, y); });

    const auto covered = [](int i, int pixel, int src, int dst) {  // the part of a source pixel under pixel i
      // From 50 to 30 pixels, destination 1 spans 5/3 to 10/3. It covers 1/3 of source pixel 1,
      // all of pixel 2 and 1/3 of pixel 3, together 5/3, this axis's share of the area divided by
      // below.
      const double begin = double(i) * src / dst, end = double(i + 1) * src / dst;
      return std::max(0., std::min(end, pixel + 1.) - std::max<double>(begin, pixel));
    };
    for (int y = 0; y < to.height; y++)
      for (int x = 0; x < to.width * channels; x++) {
        double sum = 0, area = double(from.width) / to.width * from.height / to.height;
        for (int j = 0; j < from.height; j++)
          if (const double high = covered(y, j, from.height, to.height))
            for (int i = 0; i < from.width; i++)
              sum += high * covered(x / channels, i, from.width, to.width) * src.at(i * channels + x % channels, j);
        ASSERT_NEAR(sum / area, whole.at(x, y), std::is_integral_v<T> ? 0.51 : 1e-3) << x << ", " << y;
      }
  }
}

// The source pointer of a tile comes from a query, which may have been made in another rounding mode.
TEST(Resize, TilesInAnotherRoundingMode) {
  const Block plan = planned(nearest, {4, 4}, {20, 20}, false), buffer(256);
  const TestImage<uint8_t> src(4, 4, 1), dst(1, 1, 1);
  std::fesetround(FE_TOWARDZERO);
  // The centre of destination pixel 15 lies at 15.5 * 4 / 20 = 3.1, so the pointer is set to
  // source pixel 3 on both axes. The plan was made with rounding to nearest, and the work has to
  // find the same pixel with rounding toward zero.
  const StatusCode status = olmiResizeNearest_8u_C1R(&src.pixels[3 * src.step + 3], src.step, dst.pixels, dst.step,
                                                     {15, 15}, {1, 1}, plan.plan(), buffer.pixels);
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(Ok, status);
  EXPECT_EQ(src.at(3, 3), dst.at(0, 0));
}

TEST(Resize, LanczosWeightsRoundedUp) {
  float w[4];
  std::fesetround(FE_UPWARD);
  LanczosWeights(2)(1 - 0x1p-24, w);  // 200 times the largest distance below 2 becomes 400
  std::fesetround(FE_TONEAREST);
  // The fraction is the largest float below 1, so the position all but stands on the third tap,
  // which takes all the weight.
  EXPECT_NEAR(0, w[0], 1e-6);
  EXPECT_NEAR(1, w[2], 1e-6);
}

TEST(Resize, AreaAverages) {
  checkAreas<uint8_t>(borderless<olmiResizeSuper_8u_C1R, uint8_t>, 1);
  checkAreas<uint8_t>(borderless<olmiResizeSuper_8u_C3R, uint8_t>, 3);
  checkAreas<uint8_t>(borderless<olmiResizeSuper_8u_C4R, uint8_t>, 4);
  checkAreas<uint16_t>(borderless<olmiResizeSuper_16u_C1R, uint16_t>, 1);
  checkAreas<int16_t>(borderless<olmiResizeSuper_16s_C3R, int16_t>, 3);
  checkAreas<float>(borderless<olmiResizeSuper_32f_C1R, float>, 1);
  checkAreas<float>(borderless<olmiResizeSuper_32f_C4R, float>, 4);
}

template <class T>
void expectMeans(const Interpolation& how, Work<T> work, T ofHalf, T ofOneAndAHalf) {
  const TestImage<T> dst(2, 1, 1);
  TestImage<T> src(4, 2, 1);
  // The upper row is 1, 1, 3, 3 and the lower one zero, so the two means are 2/4 and 6/4. Rounding
  // to even makes them 0 and 2, rounding up 1 and 2. The linear filter gives the same means,
  // because at half size each position lies midway between two pixels.
  for (int x = 0; x < 4; x++) src.set(x, 0, x < 2 ? 1 : 3), src.set(x, 1, 0);
  resize(planned(how, {4, 2}, {2, 1}, false), work, src, dst, {0, 0}, {2, 1});
  EXPECT_EQ(ofHalf, dst.at(0, 0));
  EXPECT_EQ(ofOneAndAHalf, dst.at(1, 0));
}

// The mean of four pixels is often an exact half. Only linear interpolation of bytes rounds it up.
TEST(Resize, MeansOfFourPixels) {
  expectMeans<uint8_t>(linear<uint8_t>, olmiResizeLinear_8u_C1R, 1, 2);
  expectMeans<uint16_t>(linear<uint16_t>, olmiResizeLinear_16u_C1R, 0, 2);
  expectMeans<uint8_t>(areas, borderless<olmiResizeSuper_8u_C1R, uint8_t>, 0, 2);
  expectMeans<uint16_t>(areas, borderless<olmiResizeSuper_16u_C1R, uint16_t>, 0, 2);
}

TEST(Resize, AreasOfOneValueKeepIt) {
  for (int ratio = 1; ratio <= 100; ratio += 3)
    for (const uint8_t value : {0, 128, 255}) {
      // The width is often no multiple of 3: a ratio of 4 gives 16 to 3 pixels, so source pixels
      // at the rim of an area count in part. The parts must still add up to the whole, or 255
      // could come out as 254.
      const RoiSize from{ratio * 3 + ratio % 5, ratio + 2}, to{3, 2};
      TestImage<uint8_t> src(from.width, from.height, 1), dst(3, 2, 1);
      for (int i = 0; i < from.width * from.height; i++) src.set(i % from.width, i / from.width, value);
      resize(planned(areas, from, to, false), borderless<olmiResizeSuper_8u_C1R, uint8_t>, src, dst, {0, 0}, to);
      expectImage(dst, [=](int, int) { return value; });
    }
}

// Writes a value over 64 KiB of stack below the caller's frame, where functions called next will
// have their variables. It has to be a real call for that, hence noinline, and volatile keeps the
// stores, whose results nobody reads, from being dropped.
[[gnu::noinline]] void leaveOnStack(float value) {
  volatile float held[1 << 14];
  for (volatile float& place : held) place = value;
}

// A caller may have invalid operations trapped, and there may be anything in the buffer and on the stack.
TEST(Resize, ShrinksWithoutTraps) {
  const TestImage<uint8_t> src(8, 6, 4);
  const RoiSize from = src.roi();
  for (const auto& [areas, to] : {std::pair(true, RoiSize{3, 6}), {false, {3, 6}}, {false, {4, 3}}}) {
    const TestImage<uint8_t> dst(to.width, to.height, 4);
    int planSize, initSize, bufferSize;
    ASSERT_EQ(Ok, olmiResizeGetSize_8u(from, to, areas ? InterSuper : InterLinear, !areas, &planSize, &initSize));
    const Block plan(planSize), init(initSize);
    ASSERT_EQ(Ok, areas ? olmiResizeSuperInit_8u(from, to, plan.plan())
                        : olmiResizeAntialiasingLinearInit(from, to, plan.plan(), init.pixels));
    ASSERT_EQ(Ok, olmiResizeGetBufferSize_8u(plan.plan(), to, 4, &bufferSize));
    const Block buffer(bufferSize);
    const float trap = std::numeric_limits<float>::signaling_NaN();
    // Arithmetic on a signaling NaN raises the invalid exception, so with the trap on, work that
    // computes with a place it never wrote stops the test. Moving to a cache line can skip up to
    // 63 bytes, which the count leaves out.
    std::fill_n(reinterpret_cast<float*>(cacheLine(buffer.pixels)), (bufferSize - 63) / 4, trap);
    leaveOnStack(trap);
    std::feclearexcept(FE_ALL_EXCEPT);
    feenableexcept(FE_INVALID);
    const auto work = areas ? borderless<olmiResizeSuper_8u_C4R, uint8_t> : olmiResizeAntialiasing_8u_C4R;
    const StatusCode status = work(src.pixels, src.step, dst.pixels, dst.step, {0, 0}, to, BorderReplicate, nullptr,
                                   plan.plan(), buffer.pixels);
    fedisableexcept(FE_ALL_EXCEPT);
    EXPECT_EQ(Ok, status);
  }
}

TEST(Resize, AreasLeaveOutWhatTheyDontCover) {
  // The second of three pixels begins where the third source pixel ends, beside what isn't a number.
  const RoiSize from{5, 1}, to{3, 1};
  TestImage<float> src(5, 1, 1), dst(3, 1, 1);
  // The pixels cover 0 to 5/3, 5/3 to 10/3 and 10/3 to 5. The first is (0 + 1 * 2/3) / (5/3) =
  // 0.4, the second (1/3 + 2 + 3 * 1/3) / (5/3) = 2. If the second took in the last source pixel
  // even with weight zero, zero times infinity would make it NaN.
  for (int x = 0; x < 5; x++) src.set(x, 0, x == 4 ? INFINITY : float(x));
  resize(planned(areas, from, to, false), borderless<olmiResizeSuper_32f_C1R, float>, src, dst, {0, 0}, to);
  EXPECT_FLOAT_EQ(0.4f, dst.at(0, 0));
  EXPECT_FLOAT_EQ(2, dst.at(1, 0));
  EXPECT_EQ(INFINITY, dst.at(2, 0));
}

TEST(Resize, Antialiasing) {
  TYPES(Antialiasing, wideLinear);
  TYPES(Antialiasing, wideCubic);
  TYPES(Antialiasing, wideLanczos<2>);
  TYPES(Antialiasing, wideLanczos<3>);
}

// A part of an image sees what is around it. Short filters and long ones go different ways.
template <class T>
void expectSameInMemory(const Interpolation& how, Work<T> work) {
  for (const int ratio : {2, 20}) {
    // The part is the inner 14 by 8 pixels of the 30 by 24, at the same ratio. On all four sides 8
    // * ratio source pixels remain, more than the 3 * ratio that the longest kernel reaches.
    const Block whole = planned(how, {30 * ratio, 24 * ratio}, {30, 24}, false);
    const Block part = planned(how, {14 * ratio, 8 * ratio}, {14, 8}, false);
    const TestImage<T> src(30 * ratio, 24 * ratio, 4), all(30, 24, 4), inner(14, 8, 4);
    resize(whole, work, src, all, {0, 0}, all.roi());
    resize(part, work, src, inner, {0, 0}, inner.roi(), BorderInMem, {8 * ratio, 8 * ratio});
    expectImage(inner, [&](int x, int y) { return all.at(x + 8 * 4, y + 8); });
  }
}
TEST(Resize, AntialiasingInMemory) {
  for (const Interpolation& how : {wideLinear, wideCubic, wideLanczos<3>}) {
    expectSameInMemory<uint8_t>(how, olmiResizeAntialiasing_8u_C4R);
    expectSameInMemory<float>(how, olmiResizeAntialiasing_32f_C4R);
  }
}

// Edges are rounded toward zero, though sums lose a little: the more, the longer the filter.
template <class T>
void expectOneValueKept(Work<T> work, T value) {
  // From 3000 to 2 pixels the ratio is 1500, and the kernel with three lobes spans 9000 source
  // pixels, three times the image. Cut off toward zero, a sum of 16.9999 for the value 17 would
  // give 16.
  const RoiSize sizes[][2] = {{{97, 50}, {13, 29}},  {{97, 50}, {41, 29}}, {{97, 50}, {77, 29}},
                              {{97, 50}, {90, 29}},  {{48, 83}, {4, 7}},   {{640, 480}, {20, 15}},
                              {{900, 900}, {9, 10}}, {{3000, 16}, {2, 1}}, {{16, 3000}, {12, 2}}};
  for (const Interpolation& how : {wideLinear, wideCubic, wideLanczos<2>, wideLanczos<3>})
    for (const auto& [from, to] : sizes) {
      SCOPED_TRACE(testing::Message() << how.taps << " taps, " << from.width << " to " << to.width);
      TestImage<T> src(from.width, from.height, 1), dst(to.width, to.height, 1);
      for (int y = 0; y < from.height; y++)
        for (int x = 0; x < from.width; x++) src.set(x, y, value);
      resize(planned(how, from, to, false), work, src, dst, {0, 0}, to);
      expectImage(dst, [=](int, int) { return value; });
    }
}
TEST(Resize, AntialiasingKeepsOneValue) {
  for (const uint8_t value : {17, 100, 255}) expectOneValueKept(olmiResizeAntialiasing_8u_C1R, value);
  for (const uint16_t value : {1000, 40001, 65535}) expectOneValueKept(olmiResizeAntialiasing_16u_C1R, value);
  expectOneValueKept<int16_t>(olmiResizeAntialiasing_16s_C1R, -30001);
}

TEST(Resize, ChecksOfAntialiasing) {
  const Block block(8192);
  ResizePlan* const plan = block.plan();
  uint8_t* const buffer = block.pixels;
  // Each call but the last also holds the fault that the next one reports, which fixes the order:
  // null pointer, empty size, negative size, lobes, data type, overflow.
  EXPECT_EQ(ErrNullPointer, olmiResizeAntialiasingLinearInit({0, 1}, {1, 1}, plan, nullptr));
  EXPECT_EQ(WarnNothingToDo, olmiResizeAntialiasingLinearInit({-1, 1}, {0, 1}, plan, buffer));
  EXPECT_EQ(ErrSize, olmiResizeAntialiasingLanczosInit({-1, 1}, {1, 1}, 4, plan, buffer));
  EXPECT_EQ(ErrNotSupported, olmiResizeAntialiasingLanczosInit_L({1, 1}, {1, 1}, DataType64f, 4, plan, buffer));
  EXPECT_EQ(ErrDataType, olmiResizeAntialiasingLanczosInit_L({1, 1}, {0x20000000, 1}, DataType64f, 3, plan, buffer));
  EXPECT_EQ(ErrSizeOverflow,
            olmiResizeAntialiasingCubicInit_L({1, 1}, {0x20000000, 1}, DataType8u, 0, 0, plan, buffer));

  // A single pixel may be enlarged. Steps of bytes may be odd, plans of other resizes don't do.
  const TestImage<uint8_t> src(1, 1, 1), dst(3, 3, 1, 4);
  const auto work = [&] {
    return olmiResizeAntialiasing_8u_C1R(src.pixels, src.step, dst.pixels, dst.step, {0, 0}, {3, 3}, BorderReplicate,
                                         nullptr, plan, buffer + 4096);
  };
  EXPECT_EQ(Ok, olmiResizeAntialiasingCubicInit({1, 1}, {3, 3}, 0, 0.5f, plan, buffer + 4096));
  EXPECT_EQ(Ok, work());
  expectImage(dst, [&](int, int) { return src.at(0, 0); });
  EXPECT_EQ(Ok, olmiResizeNearestInit_8u({1, 1}, {3, 3}, plan));
  EXPECT_EQ(ErrNotSupported, work());
  EXPECT_EQ(Ok, olmiResizeLinearInit_L({2, 2}, {3, 3}, DataType64f, plan));
  EXPECT_EQ(ErrNotSupported, olmiResizeAntialiasing_8u_C1R_L(src.pixels, 1, dst.pixels, 1, {0, 0}, {3, 3},
                                                             BorderReplicate, nullptr, plan, buffer));
}

// Bytes to the bit, with any sides in memory. Where an edge pixel is all there is along one axis, the other axis is
// interpolated in one step, which gives another result now and then.
TEST(Resize, LinearBytesAtEdges) {
  const RoiSize from{9, 7}, to{25, 17};
  const Block plan = planned(linear<uint8_t>, from, to, false);
  for (uint32_t border : {0x01, 0x11, 0x61, 0x81, 0xF0, 0xF1}) {
    const TestImage<uint8_t> src(from.width + 2, from.height + 2, 3), dst(to.width, to.height, 3);
    resize(plan, olmiResizeLinear_8u_C3R, src, dst, {0, 0}, to, border, {1, 1});
    struct Taps {
      int first, second, weight;
      bool isEdge;
    };
    const auto taps = [](int i, int srcLength, int dstLength, bool before, bool after) {
      // From 9 to 25 pixels, destination 0 lies at -0.32: p is -1 and the weight 0.68 * 16384, cut
      // to 11141. Without memory on the left both taps become pixel 0. Destination 24 lies at
      // 8.32, where the second tap would be pixel 9, and without memory on the right both become
      // pixel 8.
      const double at = (i + 0.5) * srcLength / dstLength - 0.5, floor = std::floor(at);
      const int p = int(floor);
      const bool isEdge = (p < 0 && !before) || (p + 1 >= srcLength && !after);
      return Taps{isEdge ? std::max(p, 0) : p, isEdge ? std::max(p, 0) : p + 1, int((at - floor) * 16384 + 1e-7),
                  isEdge};
    };
    expectImage(dst, [&](int x, int y) {
      const Taps c = taps(x / 3, from.width, to.width, border & BorderInMemLeft, border & BorderInMemRight);
      const Taps r = taps(y, from.height, to.height, border & BorderInMemTop, border & BorderInMemBottom);
      const auto at = [&](int column, int row) { return src.at((column + 1) * 3 + x % 3, row + 1); };
      const auto mix = [](int a, int b, int weight) { return a * (16384 - weight) + b * weight; };
      // The first pass keeps 6 of its 14 fractional bits and the second adds 14, hence the shift
      // by 20 at the end. For a flat area of 100, half gives (1638400 + 128) >> 8 = 6400, and 6400
      // * 16384 comes back to 100. Both sums fit in 32 bits.
      const auto half = [&](int row) { return (mix(at(c.first, row), at(c.second, row), c.weight) + 128) >> 8; };
      if (!r.isEdge && !c.isEdge) return uint8_t((mix(half(r.first), half(r.second), r.weight) + (1 << 19)) >> 20);
      const int sum = r.isEdge ? mix(at(c.first, r.first), at(c.second, r.first), c.weight)
                               : mix(at(c.first, r.first), at(c.first, r.second), r.weight);
      // An exact half, 8192, goes up. The added lowest bit lifts 8191 as well when the whole part
      // is odd: 3 * 16384 + 8191 becomes 4, while 2 * 16384 + 8191 stays 2.
      return uint8_t((sum + 8192 + (sum >> 14 & 1)) >> 14);
    });
  }
}

// Beyond the range of 32 bits, too, white stays white.
TEST(Resize, CubicWithExtremeParameters) {
  const RoiSize from{8, 8}, to{16, 16};
  Block plan = planned(catmullRom, from, to, false), buffer(1 << 10);
  ASSERT_EQ(Ok, olmiResizeCubicInit_8u(from, to, -1e5f, 0, plan.plan(), buffer.pixels));
  TestImage<uint8_t> src(8, 8, 1), dst(16, 16, 1);
  for (int y = 0; y < 8; y++)
    for (int x = 0; x < 8; x++) src.set(x, y, x == 4 && y == 4 ? 255 : 0);
  resize(plan, olmiResizeCubic_8u_C1R, src, dst, {0, 0}, to);
  // Destination 8 lies at 3.75, a quarter from the white pixel 4, where these parameters give a
  // weight of about 23,000 along each axis. Both weights times 255 exceed 1e11, and the result
  // still has to end at 255.
  EXPECT_EQ(255, dst.at(8, 8));
}

// Everything is wrong at first. Mended in the order of the checks, each argument uncovers the next.
TEST(Resize, ChecksOfTheWork) {
  const RoiSize from{8, 8}, to{16, 16};
  const Block plan = planned(linear<float>, from, to, false), cubic = planned(catmullRom, from, to, false);
  const Block antialiasing = planned(catmullRom, from, to, false), buffer(4096);
  planIn(antialiasing.plan()).interpolation = InterAntialiasing;
  const TestImage<int16_t> src(8, 8, 1, 0), dst(16, 16, 1, 0);
  const Block large(8192);
  // Made by the initialiser with 64-bit sizes. Functions without the suffix _L refuse such a plan,
  // and those with it refuse the others, as the checks below show.
  ASSERT_EQ(Ok, olmiResizeLinearInit_L({8, 8}, {16, 16}, DataType16s, large.plan()));

  uint32_t border = BorderConst;
  const int16_t* pixels = nullptr;
  RoiSize size{0, -1};
  const ResizePlan* p = large.plan();
  int step = 15;
  PixelPoint offset{16, 0};
  const auto status = [&] {
    return olmiResizeLinear_16s_C1R(pixels, step, dst.pixels, dst.step, offset, size, border, nullptr, p,
                                    buffer.pixels);
  };
  EXPECT_EQ(ErrBorder, status());
  border = BorderReplicate;
  EXPECT_EQ(ErrNullPointer, status());
  pixels = src.pixels;
  EXPECT_EQ(WarnNothingToDo, status());
  size.width = 17;
  EXPECT_EQ(ErrPlanMismatch, status());
  p = antialiasing.plan();
  EXPECT_EQ(ErrSize, status());
  size.height = 16;
  EXPECT_EQ(ErrStep, status());
  step = 16;
  EXPECT_EQ(ErrOutOfRange, status());
  offset.x = 0;
  EXPECT_EQ(ErrNotSupported, status());
  p = cubic.plan();
  EXPECT_EQ(ErrPlanMismatch, status());
  // The range is checked before the type of the weights, so each plan is tried with a wrong offset
  // and then with a right one.
  for (const Block& other : {planned(linear<uint8_t>, from, to, false), planned(linear<double>, from, to, true)}) {
    p = other.plan();  // its weights are of another type
    offset.x = 16;
    EXPECT_EQ(ErrOutOfRange, status());
    offset.x = 0;
    EXPECT_EQ(ErrPlanMismatch, status());
  }
  dst.expectGapsUntouched();
  // p still points into a block of the loop's list, which no longer exists.
  p = plan.plan();
  EXPECT_EQ(WarnRoiClipped, status());
  // With 17 the size alone exceeded the destination's 16 and brought a warning. Now the tile is 16
  // wide at 1 and reaches just as far, yet that counts as Ok.
  offset.x = 1, size.width = 16;
  EXPECT_EQ(Ok, status());
  EXPECT_EQ(ErrPlanMismatch, olmiResizeLinear_16s_C1R_L(src.pixels, 16, dst.pixels, 32, {0, 0}, {16, 16}, border,
                                                        nullptr, plan.plan(), buffer.pixels));
  EXPECT_EQ(Ok, olmiResizeLinear_16s_C1R_L(src.pixels, 16, dst.pixels, 32, {0, 0}, {16, 16}, border, nullptr,
                                           large.plan(), buffer.pixels));
}

TEST(Resize, ChecksOfPlans) {
  const Block block(8192);
  ResizePlan* const plan = block.plan();
  uint8_t* const buffer = block.pixels;
  const int64_t tooLong = 0x20000000;
  // Calls with two faults fix the order here as well: the null pointer comes before the empty
  // size, the empty size before the negative one, the data type before the overflow.
  EXPECT_EQ(ErrNullPointer, olmiResizeNearestInit_8u({0, 1}, {1, 1}, nullptr));
  EXPECT_EQ(WarnNothingToDo, olmiResizeNearestInit_8u({1, 1}, {-1, 0}, plan));
  EXPECT_EQ(ErrSize, olmiResizeNearestInit_8u({1, 1}, {-1, 1}, plan));
  EXPECT_EQ(ErrDataType, olmiResizeNearestInit_L({1, 1}, {tooLong, 1}, DataType64f, plan));
  EXPECT_EQ(ErrSizeOverflow, olmiResizeNearestInit_L({1, 1}, {tooLong, 1}, DataType32f, plan));
  EXPECT_EQ(ErrSize, olmiResizeLinearInit_64f({2, 1}, {9, 9}, plan));
  EXPECT_EQ(ErrSize, olmiResizeLinearInit_L({1, 2}, {9, 9}, 0, plan));
  EXPECT_EQ(ErrNullPointer, olmiResizeCubicInit_8u({0, 4}, {9, 9}, 0, 0, plan, nullptr));
  EXPECT_EQ(ErrSize, olmiResizeCubicInit_L({3, 4}, {9, 9}, DataType64f, 0, 0, plan, buffer));
  EXPECT_EQ(ErrNotSupported, olmiResizeLanczosInit_8u({3, 3}, {9, 9}, 4, plan, buffer));
  // Twice this many lobes doesn't fit in an int, so the lobes have to be checked before taps are
  // counted.
  EXPECT_EQ(ErrNotSupported, olmiResizeLanczosInit_8u({9, 9}, {9, 9}, 1 << 30, plan, buffer));
  EXPECT_EQ(ErrSize, olmiResizeLanczosInit_8u({6, 5}, {9, 9}, 3, plan, buffer));
  EXPECT_EQ(ErrDataType, olmiResizeLanczosInit_L({5, 5}, {9, 9}, DataType64f, 3, plan, buffer));
  // None of these calls may have written to the block, not even the one that only warns.
  expectImage(block, [&](int x, int y) { return block.was(x, y); });
}

TEST(Resize, PlanSizes) {
  struct Case {
    RoiSize src, dst;
    int interpolation, antialiasing;
    StatusCode status;
    int plan, initBuffer;
  };
  const int none = -1;
  for (const Case& c :
       {Case{{100, 100}, {50, 50}, InterLinear, 0, Ok, 1320, 64},
        {{100, 100}, {50, 50}, InterNearest, 1, WarnNoAntialiasing, 232 + 512 + 64, 64},
        {{100, 100}, {50, 50}, InterCubic, 0, Ok, 808 + 2 * 4 * 320, 64 + 512},
        {{100, 100}, {50, 50}, InterLanczos, 0, Ok, 808 + 2 * 4 * 480, 64 + 512},
        {{10, 10}, {6, 5}, InterSuper, 0, Ok, 296 + 4 * (32 + 9 + 2 + 32), 64},
        {{100, 100}, {50, 200}, InterLinear, 1, Ok, 808 + 4 * 160 + 50 * 4 * 8 + 200 * 4 * 2, 64 + 2304},
        {{100, 100}, {50, 50}, 4, 0, ErrInterpolation, none, none},
        {{1, 100}, {50, 50}, 0, 0, ErrNotSupported, none, none},
        {{3, 100}, {50, 50}, InterLanczos, 0, ErrSize, none, none},
        {{50, 50}, {50, 51}, InterSuper, 0, ErrSize, none, none},
        {{50, 50}, {0, -1}, 4, 0, WarnNothingToDo, none, none},
        {{50, 50}, {-1, 50}, 4, 0, ErrSize, none, none},
        {{50, 50}, {1 << 30, 1}, InterLinear, 0, ErrSizeOverflow, none, none}}) {
    int plan = none, initBuffer = none;
    // Interpolation 4 is refused by itself, but an empty or a negative destination is reported
    // ahead of it, as the cases with both show.
    EXPECT_EQ(c.status, olmiResizeGetSize_16u(c.src, c.dst, c.interpolation, c.antialiasing, &plan, &initBuffer));
    EXPECT_EQ(c.plan, plan) << c.interpolation << ' ' << c.antialiasing;
    EXPECT_EQ(c.initBuffer, initBuffer);
  }
  int plan, initBuffer;
  EXPECT_EQ(ErrNotSupported, olmiResizeGetSize_64f({9, 9}, {9, 9}, InterCubic, 0, &plan, &initBuffer));
  EXPECT_EQ(Ok, olmiResizeGetSize_64f({9, 9}, {9, 9}, InterLinear, 0, &plan, &initBuffer));
  EXPECT_EQ(12 * 64 + 256, plan);
  int64_t planL, initBufferL;
  const auto getSize = [&](int dataType, int interpolation, int64_t width) {
    return olmiResizeGetSize_L({9, 9}, {width, 9}, dataType, interpolation, 0, &planL, &initBufferL);
  };
  EXPECT_EQ(ErrDataType, getSize(DataType64f, InterCubic, 1 << 30));
  EXPECT_EQ(ErrSizeOverflow, getSize(DataType16s, 0, 1 << 30));
  EXPECT_EQ(Ok, getSize(DataType16s, InterLinear, 0x1fffffff));
  // More than 4 GiB: 296 + 2^32 + 256 = 4294967848. Without the cast the product would overflow an
  // int.
  EXPECT_EQ(296 + 8 * (int64_t(1 << 29) + 32), planL);
}

TEST(Resize, QueriesOfPlans) {
  const Block plan = planned(linear<float>, {4, 98}, {8, 49}, false),
              lanczos3 = planned(lanczos<3>, {9, 9}, {9, 9}, false);
  const Block nearest1 = planned(nearest, {4, 4}, {16, 16}, false),
              doubles = planned(linear<double>, {4, 4}, {16, 16}, true);
  int bytes = -1;
  EXPECT_EQ(Ok, olmiResizeGetBufferSize_8u(nearest1.plan(), {10, 10}, 1, &bytes));
  EXPECT_EQ(192, bytes);
  EXPECT_EQ(WarnRoiClipped, olmiResizeGetBufferSize_32f(plan.plan(), {10, 10}, 3, &bytes));
  EXPECT_EQ(64 + 32 + 64 + 2 * 96, bytes);
  EXPECT_EQ(Ok, olmiResizeGetBufferSize_64f(doubles.plan(), {10, 10}, 1, &bytes));
  EXPECT_EQ(64 + 8 * 64 + 8 * 32, bytes);
  const Block toOnePixel = planned(wideLinear, {40, 40}, {1, 1}, false);  // its taps reach beyond both edges
  EXPECT_EQ(Ok, olmiResizeGetBufferSize_8u(toOnePixel.plan(), {1, 1}, 1, &bytes));
  EXPECT_EQ(64 + 64 + 81 * 32 + 672 + 4 * 640, bytes);
  EXPECT_EQ(WarnNothingToDo, olmiResizeGetBufferSize_8u(lanczos3.plan(), {0, -1}, 2, &bytes));
  EXPECT_EQ(ErrPlanMismatch, olmiResizeGetBufferSize_64f(plan.plan(), {-1, 1}, 2, &bytes));
  EXPECT_EQ(ErrNumChannels, olmiResizeGetBufferSize_8u(plan.plan(), {-1, 1}, 2, &bytes));
  EXPECT_EQ(ErrSize, olmiResizeGetBufferSize_8u(plan.plan(), {-1, 1}, 1, &bytes));

  ResizeBorderSize border{};
  EXPECT_EQ(Ok, olmiResizeGetBorderSize_16s(lanczos3.plan(), &border));
  EXPECT_EQ(12, border.left + border.top + border.right + border.bottom);
  EXPECT_EQ(Ok, olmiResizeGetBorderSize_16s(nearest1.plan(), &border));
  EXPECT_EQ(0, border.left + border.top + border.right + border.bottom);

  struct Case {
    int x, width;
    StatusCode status;
    int srcX, srcWidth;
  };
  // The reported part leaves out one border pixel at each end. For x from 4 to 7 the positions go
  // from 1.75 to 3.25 and the taps from 1 to 4, so pixels 2 and 3 remain. A tile of x = 4 alone
  // has the taps 1 and 2, which leaves nothing.
  for (const Case& c : {Case{0, 4, Ok, 0, 2},
                        {4, 4, Ok, 2, 2},
                        {4, 1, Ok, 2, 0},  // both its taps lie in the border
                        {6, 4, Ok, 3, 1},
                        {0, 9, WarnRoiClipped, 0, 4},
                        {8, 1, ErrOutOfRange, -1, -1},
                        {8, 0, ErrSize, -1, -1}}) {
    // Errors must leave these as they are, which the last two cases check.
    PixelPoint offset{-1, -1};
    RoiSize size{-1, -1};
    EXPECT_EQ(c.status, olmiResizeGetSrcRoi_8u(plan.plan(), {c.x, 0}, {c.width, 1}, &offset, &size));
    EXPECT_EQ(c.srcX, offset.x) << c.x;
    EXPECT_EQ(c.srcWidth, size.width) << c.x;
  }
}

}  // namespace
}  // namespace olmi::test

#include <olmi/resize.h>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {
namespace {

// One interpolation of one type: its functions and what they compute.
template <class T>
using Work = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, uint32_t, const T*, const ResizePlan*,
                            uint8_t*);
template <class T>
using BorderlessWork = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, const ResizePlan*, uint8_t*);

// Memory of exactly the size that a query reports, in front of a page that can't be touched.
struct Block : TestImage<uint8_t> {
  explicit Block(int size) : TestImage(size, 1, 1) {}
  ResizePlan* plan() const { return reinterpret_cast<ResizePlan*>(pixels); }
};

// How a plan is made, and the weights of a position by the plainest formula.
struct Interpolation {
  const char* name;
  int code, taps;
  StatusCode (*init)(RoiSize, RoiSize, ResizePlan*, uint8_t*);
  std::vector<double> (*weights)(double fraction);
};

// The kernel has samples every 1/200 or 1/100 and is a straight line between them.
template <int lobes>
std::vector<double> lanczos(double fraction) {
  constexpr int steps = lobes == 2 ? 200 : 100;
  const auto sinc = [](double x) { return x == 0 ? 1 : std::sin(M_PI * x) / (M_PI * x); };
  const auto sample = [&](double i) { return sinc(i / steps) * sinc(i / steps / lobes); };
  std::vector<double> w(2 * lobes);
  double sum = 0;
  for (int k = 0; k < 2 * lobes; k++) {
    const double at = std::fabs(k - (lobes - 1) - fraction) * steps, i = std::floor(at);
    sum += w[k] = i < lobes * steps ? sample(i) + (sample(i + 1) - sample(i)) * (at - i) : 0;
  }
  for (double& v : w) v /= sum;
  return w;
}
std::vector<double> smooth(double f) {  // the B-spline
  return {(1 - f) * (1 - f) * (1 - f) / 6, 2 / 3. - f * f + f * f * f / 2,
          2 / 3. - (1 - f) * (1 - f) + (1 - f) * (1 - f) * (1 - f) / 2, f * f * f / 6};
}
std::vector<double> sharp(double f) {  // Catmull-Rom
  return {(-f + 2 * f * f - f * f * f) / 2, (2 - 5 * f * f + 3 * f * f * f) / 2, (f + 4 * f * f - 3 * f * f * f) / 2,
          (-f * f + f * f * f) / 2};
}

template <class T>
const Interpolation linear = {"linear", InterLinear, 2,
                              [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t*) {
                                return sizeof(T) == 1   ? olmiResizeLinearInit_8u(src, dst, plan)
                                       : sizeof(T) == 8 ? olmiResizeLinearInit_64f(src, dst, plan)
                                                        : olmiResizeLinearInit_16s(src, dst, plan);
                              },
                              [](double f) { return std::vector{1 - f, f}; }};
template <int B>
const Interpolation cubic = {"cubic", InterCubic, 4,
                             [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                               return olmiResizeCubicInit_8u(src, dst, B, (1 - B) / 2.f, plan, buffer);
                             },
                             B ? smooth : sharp};
template <int lobes>
const Interpolation lanczosOf = {"Lanczos", InterLanczos, 2 * lobes,
                                 [](RoiSize src, RoiSize dst, ResizePlan* plan, uint8_t* buffer) {
                                   return olmiResizeLanczosInit_8u(src, dst, lobes, plan, buffer);
                                 },
                                 lanczos<lobes>};

Block planned(const Interpolation& how, RoiSize src, RoiSize dst, bool is64f) {
  int planSize = 0, initSize = 0;
  const auto getSize = is64f ? olmiResizeGetSize_64f : olmiResizeGetSize_8u;
  EXPECT_EQ(Ok, getSize(src, dst, how.code, 0, &planSize, &initSize));
  Block plan(planSize), buffer(initSize);
  EXPECT_EQ(Ok, how.init(src, dst, plan.plan(), buffer.pixels));
  return plan;
}

constexpr RoiSize ratios[][2] = {{{13, 9}, {31, 23}}, {{40, 30}, {40, 30}}, {{97, 11}, {64, 7}},   {{64, 33}, {21, 9}},
                                 {{7, 6}, {200, 41}}, {{300, 20}, {17, 3}}, {{150, 40}, {131, 40}}};

// The whole image and any tiling of it give the same pixels, which are those of the formula within a rounding error, and
// only the pixels of the source are read.
template <class T>
void expectPixels(const Interpolation& how, Work<T> work, int channels) {
  for (const auto& [srcSize, dstSize] : ratios) {
    SCOPED_TRACE(testing::Message() << how.name << ' ' << srcSize.width << " to " << dstSize.width << ", " << channels);
    const Block plan = planned(how, srcSize, dstSize, sizeof(T) == 8);
    const TestImage<T> src(srcSize.width, srcSize.height, channels);
    TestImage<T> whole(dstSize.width, dstSize.height, channels), tiled(dstSize.width, dstSize.height, channels);
    const auto resize = [&](TestImage<T>& dst, PixelPoint at, RoiSize size) {
      int bytes = 0;
      PixelPoint from;
      const auto getBufferSize = sizeof(T) == 8 ? olmiResizeGetBufferSize_64f : olmiResizeGetBufferSize_8u;
      getBufferSize(plan.plan(), size, channels, &bytes);
      ASSERT_EQ(Ok, olmiResizeGetSrcOffset_8u(plan.plan(), at, &from));
      const Block buffer(bytes);
      const auto pixel = [&](const TestImage<T>& image, PixelPoint p) {
        return Image{image.pixels, image.step}.row(p.y) + p.x * channels;
      };
      ASSERT_EQ(Ok, work(pixel(src, from), src.step, pixel(dst, at), dst.step, at, size, BorderReplicate, nullptr,
                         plan.plan(), buffer.pixels));
    };
    resize(whole, {0, 0}, dstSize);
    for (int y = 0; y < dstSize.height; y += 3)
      for (int x = 0, width = 1; x < dstSize.width; x += width, width = std::min(1 + width * 3 % 50, dstSize.width))
        resize(tiled, {x, y}, {width, 3});  // some reach beyond the destination
    expectImage(tiled, [&](int x, int y) { return whole.at(x, y); });

    // Places and weights of an axis.
    const auto taps = [&](int i, int from, int to) {
      const double at = (i + 0.5) * from / to - 0.5, floor = std::floor(at + 1e-9);
      std::vector<std::pair<int, double>> result;
      const auto weights = how.weights(std::max(0., at - floor));
      for (int k = 0; k < how.taps; k++)
        result.emplace_back(std::clamp(int(floor) - how.taps / 2 + 1 + k, 0, from - 1), weights[k]);
      return result;
    };
    for (int y = 0; y < dstSize.height; y++)
      for (int x = 0; x < dstSize.width * channels; x++) {
        double sum = 0, most = 0;
        for (const auto& [row, down] : taps(y, srcSize.height, dstSize.height))
          for (const auto& [column, along] : taps(x / channels, srcSize.width, dstSize.width)) {
            const double v = src.at(column * channels + x % channels, row);
            sum += down * along * v, most = std::max(most, std::fabs(v));
          }
        double tolerance = most * (sizeof(T) == 8 ? 1e-12 : 1e-6);
        if (std::is_integral_v<T>) {
          sum = std::clamp<double>(sum, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
          tolerance += sizeof(T) == 1 && how.code == InterLinear ? 0.52 : 0.5001;
        }
        ASSERT_NEAR(sum, whole.at(x, y), tolerance) << x << ", " << y;
      }
  }
}

#define LAYOUTS(Name, type, T, how)                        \
  expectPixels<T>(how, olmiResize##Name##_##type##_C1R, 1); \
  expectPixels<T>(how, olmiResize##Name##_##type##_C3R, 3); \
  expectPixels<T>(how, olmiResize##Name##_##type##_C4R, 4);
#define TYPES(Name, how)            \
  LAYOUTS(Name, 8u, uint8_t, how)   \
  LAYOUTS(Name, 16u, uint16_t, how) \
  LAYOUTS(Name, 16s, int16_t, how)  \
  LAYOUTS(Name, 32f, float, how)

TEST(ResizeLinear, Pixels) {
  LAYOUTS(Linear, 8u, uint8_t, linear<uint8_t>)
  LAYOUTS(Linear, 16u, uint16_t, linear<uint16_t>)
  LAYOUTS(Linear, 16s, int16_t, linear<int16_t>)
  LAYOUTS(Linear, 32f, float, linear<float>)
  LAYOUTS(Linear, 64f, double, linear<double>)
}
TEST(ResizeCubic, Pixels) {
  TYPES(Cubic, cubic<0>)
  LAYOUTS(Cubic, 32f, float, cubic<1>)
}
TEST(ResizeLanczos, Pixels) {
  TYPES(Lanczos, lanczosOf<3>)
  TYPES(Lanczos, lanczosOf<2>)
}

}  // namespace
}  // namespace olmi::test

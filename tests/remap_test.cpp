/*
 * Checks the remap and bilinear warp functions against values worked out here in double precision,
 * and pins the order in which faulty arguments are reported. For remaps, a plain sampler gives the
 * wanted value of a drawn pixel and a tolerance says how far the result may stray, while undrawn
 * pixels must keep what they held. The warp tests mostly ask for a buffer size first and then draw
 * with the same rectangles, transform, direction and interpolation, since the size holds for that
 * combination. Their results are judged by a round trip, by drawing in parts, or by pictures whose
 * values tell the position.
 */
#include <olmi/remap.h>
#include <olmi/warp.h>

#include <cfenv>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {
namespace {

// A pixel between pixels by the plainest formula.
template <class T>
double sampled(const TestImage<T>& src, double x, double y, int channel, int interpolation) {
  // The last case covers both cubic kinds, which take four pixels per axis but weigh them
  // differently.
  const int taps = interpolation == InterNearest   ? 1
                   : interpolation == InterLinear  ? 2
                   : interpolation == InterLanczos ? 6
                                                   : 4;
  // Halves round away from zero here, so 2.5 takes pixel 3, and the map values in quarters do hit
  // such halves.
  if (taps == 1) return src.at(int(std::lround(x)) * src.channels + channel, int(std::lround(y)));
  struct Tap {
    int pixel;
    double weight;
  };
  // Gives the pixels and weights along one axis. The weights in x and y are independent, so the
  // caller multiplies those of a row and a column.
  const auto axis = [=](double at, int last) {
    std::vector<Tap> result;
    // The 1e-7 makes a position just below a whole number count as that number. At 5.25 the first
    // tap is 5 for linear, 4 for cubic and 3 for Lanczos.
    int first = int(std::floor(at + 1e-7)) - (taps / 2 - 1);
    // Lagrange shifts its four taps inwards at the edges instead of repeating pixels: at 0.5 it
    // takes 0 to 3, not -1 to 2. This needs at least four pixels on the axis, or the limits of the
    // clamp cross.
    if (interpolation == InterCubicLagrange) first = std::clamp(int(at) - 1, 0, last - 3);
    double sum = 0;
    for (int k = 0; k < taps; k++) {
      const double d = std::fabs(at - first - k);
      double w = 1 - d;
      if (interpolation == InterCubicLagrange) {
        w = 1;
        // The polynomial that is 1 at tap k and 0 at the other three. Halfway, 1.5 after the first
        // tap, the weights are -1/16, 9/16, 9/16 and -1/16.
        for (int j = 0; j < taps; j++)
          if (j != k) w *= (at - first - j) / (k - j);
      } else if (interpolation == InterCubic) {
        // Two pieces that meet at d = 1 with the value 0. Halfway between pixels, d = 0.5 gives
        // 0.5625 and d = 1.5 gives -0.0625.
        w = d < 1 ? 1 + d * d * (1.5 * d - 2.5) : 2 + d * (-4 + d * (2.5 - d / 2));
      } else if (interpolation == InterLanczos) {
        // A sinc windowed by a sinc three times as wide. The case d == 0 is apart because the
        // formula would divide 0 by 0.
        w = d == 0 ? 1 : std::sin(M_PI * d) * std::sin(M_PI * d / 3) * 3 / (M_PI * M_PI * d * d);
      }
      // The weight comes from the distance to the unclamped place, so beyond an edge the edge
      // pixel is repeated with the weights of the missing ones.
      result.push_back({std::clamp(first + k, 0, last), w});
      sum += w;
    }
    // Six Lanczos weights don't add up to exactly 1, and without this a flat area would change its
    // brightness.
    for (Tap& tap : result) tap.weight /= sum;
    return result;
  };
  double sum = 0;
  for (const Tap& row : axis(y, src.height - 1))
    for (const Tap& column : axis(x, src.width - 1))
      sum += row.weight * column.weight * src.at(column.pixel * src.channels + channel, row.pixel);
  // Negative weights can overshoot the range of the type. The sum is limited but not rounded, so
  // the tolerance has to leave room for rounding.
  if (std::is_integral_v<T>)
    sum = std::clamp<double>(sum, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
  return sum;
}

const int interpolations[] = {InterNearest, InterLinear, InterCubicLagrange, InterCubic, InterLanczos};

// How far results may lie from the exact value: weights have few bits for bytes, and those of Lanczos are tabled.
template <class T>
double tolerance(int interpolation) {
  if (interpolation == InterNearest) return 0;
  // Reals have no largest value to scale by, so a fixed 300 stands in for their range.
  const double range = std::is_integral_v<T> ? double(std::numeric_limits<T>::max()) : 300;
  const double tabled = interpolation == InterLanczos ? 4e-4 * range : 0;
  // Rounding to an integer alone costs up to 0.5. For 16-bit unsigned pixels, Lanczos may be off
  // by 4e-4 * 65535 + 0.52, about 26.7.
  return tabled + (sizeof(T) == 1 ? 1.01 : std::is_integral_v<T> ? 0.52 : 1e-4);
}

// T is named by the caller, while C, the type of the map values, follows from the function passed.
template <class T, class C>
void checkRemap(Layout layout, StatusCode (*remap)(const T*, RoiSize, int, PixelRect*, const C*, int, const C*, int, T*,
                                                   int, RoiSize, int)) {
  const TestImage<T> src(31, 23, layout.channels);
  TestImage<C> x(131, 9, 1), y(131, 9, 1);
  for (int j = 0; j < 9; j++)
    for (int i = 0; i < 131; i++) {  // some are whole numbers, some halves, some lie outside
      // x runs from -1 to 33.75 and y from -1 to 23.77, so both pass the 31 by 23 image on either
      // side. The hundredths move two of three columns off the quarters.
      x.set(i, j, C(int(random()() % 140) - 4) / 4), y.set(i, j, C(int(random()() % 100) - 4) / 4 + C(i % 3) / 100);
      // Columns 7, 57 and 107 have no position at all, and their pixels must stay as they were.
      if (i % 50 == 7) x.set(i, j, NAN);
    }
  for (const int interpolation : interpolations) {
    SCOPED_TRACE(testing::Message() << layout.channels << " channels, interpolation " << interpolation);
    TestImage<T> dst(131, 9, layout.channels);
    // Declared inside the loop because the call cuts it down to the image: from column 2 only 29
    // of the 100 columns exist, while the 20 rows from row 1 all fit.
    PixelRect region{2, 1, 100, 20};
    ASSERT_EQ(Ok, remap(src.pixels, src.roi(), src.step, &region, x.pixels, x.step, y.pixels, y.step, dst.pixels,
                        dst.step, dst.roi(), interpolation));
    EXPECT_EQ(29, region.width);
    EXPECT_EQ(20, region.height);
    for (int j = 0; j < 9; j++)
      for (int i = 0; i < 131 * layout.channels; i++) {
        const int channel = i % layout.channels;
        const C u = x.at(i / layout.channels, j), v = y.at(i / layout.channels, j);
        // Both limits are inclusive pixel centres: columns 2 to 30, rows 1 to 20. Comparisons with
        // NAN are false, so such positions count as undrawn, and so does the alpha channel of AC4.
        const bool drawn = u >= 2 && u <= 30 && v >= 1 && v <= 20 && channel < layout.colours();
        // The region limits positions, not the pixels read: at u = 2.25 a cubic takes columns 1 to
        // 4, though the region starts at 2.
        if (drawn)
          ASSERT_NEAR(sampled(src, u, v, channel, interpolation), dst.at(i, j), tolerance<T>(interpolation))
              << u << ", " << v;
        else
          ASSERT_EQ(dst.was(i, j), dst.at(i, j)) << u << ", " << v;
      }
    dst.expectGapsUntouched();
  }
}

// The pasted names must exist for all four layouts of a type. AC4 has four channels like C4, but
// its alpha must stay untouched.
#define REMAP(type, T)                       \
  checkRemap<T>(C1, olmiRemap_##type##_C1R); \
  checkRemap<T>(C3, olmiRemap_##type##_C3R); \
  checkRemap<T>(C4, olmiRemap_##type##_C4R); \
  checkRemap<T>(AC4, olmiRemap_##type##_AC4R);

TEST(Remap, TakesPixelsFromAnywhere){REMAP(8u, uint8_t) REMAP(16u, uint16_t) REMAP(16s, int16_t) REMAP(32f, float)
                                         REMAP(64f, double)}

TEST(Remap, SmoothEdgesFadeOverOnePixel) {
  const uint8_t src[] = {100, 200};
  // Positions before, after, diagonally off and too far from a row of two pixels, whose centres
  // are at 0 and 1.
  const float x[] = {-0.25f, 1.75f, 1.25f, 2.5f}, y[] = {0, 0, -0.5f, 0};
  uint8_t dst[] = {0, 0, 0, 7};
  PixelRect region{0, 0, 2, 1};
  EXPECT_EQ(Ok,
            olmiRemap_8u_C1R(src, {2, 1}, 2, &region, x, 16, y, 16, dst, 4, {4, 1}, InterNearest | InterSmoothEdge));
  // With a background of 0 the pixel's share is what remains: 100 * 0.75 here, and 200 * 0.25 for
  // the next, which lies 0.75 beyond the edge. The last lies 1.5 beyond and isn't drawn.
  EXPECT_EQ(75, dst[0]);
  EXPECT_EQ(50, dst[1]);
  EXPECT_EQ(75, dst[2]) << "a quarter beyond one edge and a half beyond the other: 3/4 of 1/2";
  EXPECT_EQ(7, dst[3]);

  // The background's share of one millionth must keep its digits. Computed as 1 - (1 - 1e-6) in
  // floats it would be off by far more than the comparison allows.
  const float black[] = {0}, hair[] = {-1e-6f};
  float white[] = {1};
  olmiRemap_32f_C1R(black, {1, 1}, 4, &region, hair, 4, y, 4, white, 4, {1, 1}, InterNearest | InterSmoothEdge);
  EXPECT_FLOAT_EQ(1e-6f, *white);
}

// One pixel for a position, with 32-bit maps.
template <class T>
T pixelAt(StatusCode (*remap)(const T*, RoiSize, int, PixelRect*, const float*, int, const float*, int, T*, int,
                              RoiSize, int),
          const T* src, RoiSize size, PixelRect region, float x, float y, int interpolation) {
  // The background is 0, so a faded pixel shows just its own share.
  T pixel = 0;
  EXPECT_EQ(Ok, remap(src, size, size.width * int(sizeof(T)), &region, &x, 4, &y, 4, &pixel, sizeof(T), {1, 1},
                      interpolation));
  return pixel;
}

// As a float, the last column comes to lie beyond the image.
TEST(Remap, StaysInWideImages) {
  // Floats above 2^24 are 2 apart, so the last column, 16777219, becomes 16777220. It must still
  // count as the edge itself and give the full 200, or half of it at y = -0.5.
  const int width = (1 << 24) + 4;
  const std::vector<uint8_t> src(width, 200);
  for (const float y : {0.f, -0.5f})
    EXPECT_EQ(y ? 100 : 200, pixelAt(olmiRemap_8u_C1R, src.data(), {width, 1}, {0, 0, width, 1}, float(width - 1), y,
                                     InterNearest | InterSmoothEdge));
}

TEST(Remap, KeepsFloatsThatArentNumbersApart) {
  const float src[] = {1, 2, NAN, 3, INFINITY, NAN, NAN, NAN, NAN};
  // The neighbours on the right and below have weight 0, but 0 times NAN or infinity is NAN, so
  // they must not enter the sum.
  EXPECT_EQ(2, pixelAt(olmiRemap_32f_C1R, src, {3, 3}, {0, 0, 2, 1}, 1, 0, InterLinear));
  EXPECT_EQ(INFINITY, pixelAt(olmiRemap_32f_C1R, src, {3, 3}, {0, 0, 2, 2}, 1, 1, InterLinear));
  const std::vector<float> tiny(36, 1e-39f);
  // 1e-39 is below the smallest normal float, about 1.18e-38, and the expected result is exactly
  // 0.
  EXPECT_EQ(0, pixelAt(olmiRemap_32f_C1R, tiny.data(), {6, 6}, {0, 0, 6, 6}, 0, 0, InterCubic));
}

TEST(Remap, WeighsBytesTheSameInAnyRoundingMode) {
  const TestImage<uint8_t> src(12, 12, 1, 0);
  // Steps of 1/8 are exact in a float, so the loop does reach 11 and 11 - x has no rounding of its
  // own.
  for (float x = 0; x <= 11; x += 0.125f) {
    const auto pixel = [&] {
      return pixelAt(olmiRemap_8u_C1R, src.pixels, src.roi(), {0, 0, 12, 12}, x, 11 - x, InterCubicLagrange);
    };
    const uint8_t nearest = pixel();
    for (const int mode : {FE_UPWARD, FE_DOWNWARD}) {
      fesetround(mode);
      const uint8_t other = pixel();
      // Rounding goes back to normal before the assertion, which leaves the function when it fails
      // and would pass the mode on to later tests.
      fesetround(FE_TONEAREST);
      ASSERT_EQ(nearest, other) << x;
    }
  }
}

// A caller may have invalid operations trapped in its own code.
TEST(Remap, DoesntTrap) {
  const TestImage<uint8_t> src(20, 20, 4), dst(3, 1, 4);
  const float x[] = {2.5, NAN, 7}, y[] = {3, 3, 3.5};
  PixelRect region{0, 0, 20, 20};
  // Clears flags left by earlier work before traps are enabled, so that an old one can't set off a
  // trap.
  feclearexcept(FE_ALL_EXCEPT);
  // From here an invalid operation, such as an ordered comparison with NAN or its conversion to an
  // integer, stops the program with a signal.
  feenableexcept(FE_INVALID);
  const StatusCode status = olmiRemap_8u_C4R(src.pixels, src.roi(), src.step, &region, x, sizeof x, y, sizeof y,
                                             dst.pixels, dst.step, {3, 1}, InterCubicLagrange);
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, status);
  // Elements 4 to 7 are the four channels of the second pixel, whose x is NAN.
  for (int i = 4; i < 8; i++) EXPECT_EQ(dst.was(i, 0), dst.at(i, 0));
}

TEST(Remap, ChecksArgumentsInOrder) {
  const float map[] = {0}, *none = nullptr;
  uint8_t pixel[] = {1};
  PixelRect region{0, 0, 1, 1}, outside{-1, 0, 1, 1}, beyond{1, 0, 1, 1};
  const auto remap = [&](const float* x, RoiSize size, PixelRect* region, int step, RoiSize roi, int interpolation) {
    return olmiRemap_8u_C1R(pixel, size, step, region, x, 4, map, 4, pixel, 1, roi, interpolation);
  };
  // Most calls here have two faults at once, and the status tells which one is looked for first. A
  // null pointer comes before the empty size.
  EXPECT_EQ(ErrNullPointer, remap(none, {0, 1}, &region, 1, {1, 1}, InterLinear));
  EXPECT_EQ(ErrNullPointer, remap(map, {0, 1}, nullptr, 1, {1, 1}, InterLinear));
  EXPECT_EQ(ErrSize, remap(map, {1, 1}, &outside, 1, {1, 1}, 3));
  EXPECT_EQ(ErrSize, remap(map, {1, 1}, &region, 1, {0, 1}, 3));
  // The unknown interpolation 3 comes after sizes but before the step of 0.
  EXPECT_EQ(ErrInterpolation, remap(map, {1, 1}, &region, 0, {1, 1}, 3));
  EXPECT_EQ(ErrStep, remap(map, {1, 1}, &beyond, 0, {1, 1}, InterLinear));
  // A region wholly past the image is only a warning, and appears once the other arguments are in
  // order.
  EXPECT_EQ(WarnNoIntersection, remap(map, {1, 1}, &beyond, 1, {1, 1}, InterLinear));
  EXPECT_EQ(Ok, remap(map, {1, 1}, &region, 1, {1, 1}, InterLanczos)) << "small images have simpler interpolations";
}

// ---- bilinear warps

constexpr PixelRect all{0, 0, 40, 30};

// A buffer of exactly the size that a query reports.
struct Buffer : TestImage<uint8_t> {
  // Used as a temporary in an argument list, it lives until the end of that full expression, so
  // its pixels stay valid during the call.
  explicit Buffer(int size) : TestImage(size, 1, 1) {}
};

template <class T>
using BilinearWarp = StatusCode (*)(const T*, RoiSize, int, PixelRect, T*, int, PixelRect, const double (*)[4], int,
                                    uint8_t*);

// Draws a picture forward, and takes it back: inside, both positions and pixels return.
TEST(WarpBilinear, BackTakesWhatTheWarpDrew) {
  // A row holds the factors of x * y, x, y and 1. The first transform has no x * y term and is
  // affine; the second takes (39, 29) to about (98.1, 63.4), well inside the 140 by 110 picture.
  const double transforms[][2][4] = {{{0, 2, 0.3, 3}, {0, 0.2, 2.1, 5}}, {{0.01, 2, 0.2, 3}, {-0.004, 0.1, 2, 6}}};
  TestImage<float> src(40, 30, 1), dst(140, 110, 1), back(40, 30, 1);
  for (int y = 0; y < 30; y++)
    for (int x = 0; x < 40; x++) src.set(x, y, float(3 * x - 2 * y));  // a slope, which linear interpolation keeps
  for (const auto& transform : transforms) {
    int size = 0;
    ASSERT_EQ(Ok, olmiWarpBilinearGetBufferSize(src.roi(), all, {0, 0, 140, 110}, WarpForward, transform, InterLinear,
                                                &size));
    ASSERT_EQ(Ok, olmiWarpBilinear_32f_C1R(src.pixels, src.roi(), src.step, all, dst.pixels, dst.step, {0, 0, 140, 110},
                                           transform, InterLinear, Buffer(size).pixels));
    // The way back uses the same coefficients: they still map the small picture to the large one,
    // and now say where to read. Only the images and rectangles swap roles.
    ASSERT_EQ(Ok, olmiWarpBilinearGetBufferSize(dst.roi(), {0, 0, 140, 110}, all, WarpBackward, transform, InterLinear,
                                                &size));
    ASSERT_EQ(Ok, olmiWarpBilinearBack_32f_C1R(dst.pixels, dst.roi(), dst.step, {0, 0, 140, 110}, back.pixels,
                                               back.step, all, transform, InterLinear, Buffer(size).pixels));
    // The outermost pixels are left out because their neighbours in the large picture may lie
    // outside what was drawn.
    for (int y = 1; y < 29; y++)
      for (int x = 1; x < 39; x++) ASSERT_NEAR(src.at(x, y), back.at(x, y), 0.02) << x << ", " << y;
  }
}

TEST(WarpBilinear, PartsGiveTheWhole) {
  const TestImage<uint8_t> src(40, 30, 1);
  TestImage<uint8_t> whole(30, 30, 1), parts(30, 30, 1);
  for (int i = 0; i < 20000; i++) {
    double quad[4][2], transform[2][4];
    for (auto& corner : quad)
      for (double& c : corner) c = int(random()() % 400) - 200;
    // Random corners may form a shape that has no transform, and such a draw is skipped.
    if (olmiGetBilinearTransform(all, quad, transform) != Ok) continue;
    const auto draw = [&](TestImage<uint8_t>& dst, PixelRect region) {
      int size = 0;
      olmiWarpBilinearGetBufferSize(src.roi(), all, region, WarpForward, transform, InterNearest, &size);
      // One byte more than needed, as data() of an empty vector may be null.
      std::vector<uint8_t> buffer(size + 1);
      // The pointer stays at the image's origin and the region picks the part, so all parts share
      // one coordinate system.
      olmiWarpBilinear_8u_C1R(src.pixels, src.roi(), src.step, all, dst.pixels, dst.step, region, transform,
                              InterNearest, buffer.data());
    };
    // Pixels outside the quadrangle aren't drawn, so both images need the same background. Only
    // the 30 pixels of a row are cleared, not the gap after them.
    for (int y = 0; y < 30; y++)
      for (TestImage<uint8_t>* dst : {&whole, &parts}) std::memset(dst->pixels + y * dst->step, 0, 30);
    draw(whole, {0, 0, 30, 30});
    // Both run from 1 to 29, so none of the four parts is empty, and 29 * 29 draws go through all
    // the places to split.
    const int x = 1 + i % 29, y = 1 + i / 29 % 29;
    draw(parts, {0, 0, x, y}), draw(parts, {x, 0, 30 - x, y});
    draw(parts, {0, y, x, 30 - y}), draw(parts, {x, y, 30 - x, 30 - y});
    expectImage(parts, [&](int x, int y) { return whole.at(x, y); });
    // A fatal failure inside a helper only leaves the helper, so the loop has to stop by itself.
    if (HasFatalFailure()) return;
  }
}

TEST(WarpBilinear, DrawsNothingBeyondTheRegion) {
  // Takes the source corners to about (-9, -6), (69, -2), (86, 51) and (-3, 52), so the picture
  // would spill over the part on all sides.
  const double transform[2][4] = {{0.01, 2, 0.2, -9}, {-0.004, 0.1, 2, -6}};
  const TestImage<uint8_t> src(40, 30, 3);
  TestImage<uint8_t> dst(60, 50, 3);
  const PixelRect part{11, 7, 30, 20};
  for (const int interpolation : {int(InterNearest), InterLinear | InterSmoothEdge, int(InterCubicLagrange)}) {
    int size = 0;
    ASSERT_EQ(Ok, olmiWarpBilinearGetBufferSize(src.roi(), all, part, WarpForward, transform, interpolation, &size));
    ASSERT_EQ(Ok, olmiWarpBilinear_8u_C3R(src.pixels, src.roi(), src.step, all, dst.pixels, dst.step, part, transform,
                                          interpolation, Buffer(size).pixels));
    // In elements of three channels the part spans 11 * 3 = 33 up to 41 * 3 = 123, and rows 7 to
    // 26.
    for (int y = 0; y < 50; y++)
      for (int x = 0; x < 180; x++)
        if (x < 33 || x >= 123 || y < 7 || y >= 27) ASSERT_EQ(dst.was(x, y), dst.at(x, y)) << x << ", " << y;
  }
}

TEST(WarpBilinear, FindsPlacesInWideImages) {
  const int width = 5000;
  std::vector<uint16_t> src(2 * width);
  src[4001] = src[width + 4001] = 60000;
  // The only pixel reads at x = 4000.2, so it gets a fifth of column 4001: 0.2 * 60000 = 12000. As
  // a float the position would be about 4000.19995 and give 11997.
  const double c[2][4] = {{0, 1, 0, 4000.2}, {0, 0, 1, 0}};
  uint16_t pixel = 0;
  uint8_t buffer[256];
  EXPECT_EQ(Ok, olmiWarpBilinearBack_16u_C1R(src.data(), {width, 2}, width * 2, {0, 0, width, 2}, &pixel, 2,
                                             {0, 0, 1, 1}, c, InterLinear, buffer));
  EXPECT_EQ(12000, pixel);
}

// Corners that miss a parallelogram by a hair make no difference, nor does the way that the quadrangle lies.
TEST(WarpBilinearQuad, LaysOneQuadrangleOntoAnother) {
  TestImage<float> src(40, 30, 1), dst(90, 80, 1);
  for (int y = 0; y < 30; y++)
    for (int x = 0; x < 40; x++) src.set(x, y, float(x + 100 * y));
  // Corners are centres of pixels, hence 39 and 29 for an image of 40 by 30.
  const double from[4][2] = {{0, 0}, {39, 0}, {39, 29}, {0, 29}};
  for (const double hair : {0., 1e-10, -1e-13, 1e-6})
    for (const auto& to :
         {std::array{10., 12., 60., 30., 50., 70., 0., 52.}, std::array{5., 5., 70., 5., 70., 60., 5., 60.},
          std::array{60., 10., 50., 70., 5., 52., 12., 8.}}) {
      double quad[4][2];
      std::memcpy(quad, to.data(), sizeof quad);
      // Moves one corner only, which breaks the parallel sides of the first two shapes by that
      // much.
      quad[2][0] += hair;
      int size = 0;
      ASSERT_EQ(Ok, olmiWarpBilinearQuadGetBufferSize(src.roi(), all, from, {0, 0, 90, 80}, quad, InterLinear, &size));
      ASSERT_EQ(Ok, olmiWarpBilinearQuad_32f_C1R(src.pixels, src.roi(), src.step, all, from, dst.pixels, dst.step,
                                                 {0, 0, 90, 80}, quad, InterLinear, Buffer(size).pixels));
      for (double u = 0.1; u < 1; u += 0.2)
        for (double v = 0.1; v < 1; v += 0.2) {
          // The picture has the same slope between pixels, so a drawn pixel beside the place tells about it.
          const double x = (1 - v) * ((1 - u) * quad[0][0] + u * quad[1][0]) +
                           v * ((1 - u) * quad[3][0] + u * quad[2][0]),
                       y = (1 - v) * ((1 - u) * quad[0][1] + u * quad[1][1]) +
                           v * ((1 - u) * quad[3][1] + u * quad[2][1]);
          const double value = dst.at(int(std::lround(x)), int(std::lround(y)));
          // A place (u, v) comes from x = 39u, y = 29v, where the picture has 39u + 2900v: 1469.5
          // in the middle. The tolerance is one source row, as the place was rounded to a whole
          // pixel.
          ASSERT_NEAR(39 * u + 2900 * v, value, 100) << u << ", " << v;
        }
    }
}

TEST(WarpBilinear, ChecksArgumentsInOrder) {
  // In turn: the identity, one with an x * y term, one whose rows are proportional so that
  // everything falls on a line, one that moves 900 pixels away, and one that is no number.
  const double shift[2][4] = {{0, 1, 0, 0}, {0, 0, 1, 0}}, bent[2][4] = {{0.01, 1, 0, 0}, {0, 0, 1, 0}},
               flat[2][4] = {{0, 1, 2, 0}, {0, 2, 4, 0}}, far[2][4] = {{0, 1, 0, 900}, {0, 0, 1, 0}},
               undefined[2][4] = {{0, NAN, 0, 0}, {0, 0, 1, 0}};
  uint8_t pixels[1200] = {}, *none = nullptr;
  const RoiSize size{40, 30};
  const auto warp = [&](const double(*c)[4], uint8_t* dst, int step, PixelRect from, int interpolation) {
    return olmiWarpBilinear_8u_C1R(pixels, size, step, from, dst, 40, all, c, interpolation, pixels);
  };
  EXPECT_EQ(ErrNullPointer, warp(nullptr, pixels, 0, all, InterLinear));
  // Without an x * y term the step is reported before the null destination; with one, as in the
  // next call, the null pointer comes first.
  EXPECT_EQ(ErrStep, warp(shift, none, 0, all, InterLinear));
  EXPECT_EQ(ErrNullPointer, warp(bent, none, 0, all, InterLinear));
  EXPECT_EQ(ErrSize, warp(bent, pixels, 0, {-1, 0, 5, 5}, InterLinear));
  EXPECT_EQ(ErrInterpolation, warp(bent, pixels, 40, {50, 0, 5, 5}, InterCubic));
  // The singular transform comes before the interpolation, which in turn comes before the
  // rectangle that misses the image.
  EXPECT_EQ(ErrSingularTransform, warp(flat, pixels, 40, {50, 0, 5, 5}, InterCubic));
  EXPECT_EQ(ErrSingularTransform, warp(undefined, pixels, 40, all, InterLinear));
  EXPECT_EQ(WarnNoIntersection, warp(far, pixels, 40, {50, 0, 5, 5}, InterLinear));
  // Only column 39 of this rectangle lies in the image, and a source one pixel wide is refused
  // rather than warned about.
  EXPECT_EQ(ErrBadSrcRect, warp(far, pixels, 40, {39, 0, 5, 5}, InterLinear));
  EXPECT_EQ(WarnQuadOutside, warp(far, pixels, 40, all, InterLinear));

  // Starts at a value that can't pass for a result, so the check for 0 below shows that a failing
  // query wrote to it.
  int bytes = 7;
  EXPECT_EQ(ErrDirection, olmiWarpBilinearGetBufferSize(size, all, all, 2, shift, 99, &bytes));
  // With 2^28 pixels in a row, even 8 bytes for each would be 2^31, one more than an int holds.
  EXPECT_EQ(ErrSizeOverflow,
            olmiWarpBilinearGetBufferSize(size, all, {0, 0, 0x10000000, 1}, WarpBackward, bent, InterLinear, &bytes));
  EXPECT_EQ(0, bytes);
  // The second and third corners of the square are swapped, so two sides cross in the middle.
  const double square[4][2] = {{0, 0}, {9, 0}, {9, 9}, {0, 9}}, crossed[4][2] = {{0, 0}, {9, 9}, {9, 0}, {0, 9}};
  EXPECT_EQ(ErrBadQuad, olmiWarpBilinearQuadGetBufferSize(size, all, square, all, crossed, InterLinear, &bytes));
}

}  // namespace
}  // namespace olmi::test

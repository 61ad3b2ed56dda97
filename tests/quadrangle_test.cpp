/*
 * Tests warps that are given by four corners in the source and four in the destination instead of
 * a matrix. A QuadRequest holds the arguments, QuadPlan asks for the size and initialises a block
 * from them, and draw runs the matching function over the whole destination. Results are compared
 * with a perspective warp of the same rectangle or with positions stored in the source's pixels;
 * the last tests look at statuses alone.
 */
#include "tests/warp.h"

namespace olmi::test {

using Corners = double[4][2];

// The corners in from lie in the source, those in to in the destination, in matching order. The
// defaults let an initialiser stop after interpolation.
struct QuadRequest {
  RoiSize src, dst;
  Corners from, to;
  int kind, interpolation;
  int border = BorderTransparent;
  int smoothEdge = 0;
};

// A plan in a block of exactly the reported size.
struct QuadPlan {
  QuadPlan(const QuadRequest& r, int type, int channels) {
    int planSize = 0, initSize = 0;
    sized =
        olmiWarpQuadGetSize(r.src, r.from, r.dst, r.to, r.kind, type, r.interpolation, r.border, &planSize, &initSize);
    // If the size query fails, planSize may still be 0. The initialisation runs all the same, so
    // that its status can be compared with sized, and gets 4096 bytes for that.
    block.resize(sized < 0 ? 4096 : planSize);
    std::vector<uint8_t> init(64);
    // Nearest and linear share a signature, so one pointer serves both. Only the cubic function
    // takes the two coefficients and a buffer.
    const auto plain = r.interpolation == InterNearest ? olmiWarpQuadNearestInit : olmiWarpQuadLinearInit;
    status =
        r.interpolation == InterCubic
            ? olmiWarpQuadCubicInit(r.src, r.from, r.dst, r.to, r.kind, type, channels, 0, 0.5, r.border, borderValue,
                                    r.smoothEdge, *this, init.data())
            : plain(r.src, r.from, r.dst, r.to, r.kind, type, channels, r.border, borderValue, r.smoothEdge, *this);
  }
  operator WarpPlan*() { return reinterpret_cast<WarpPlan*>(block.data()); }

  std::vector<uint8_t> block;
  StatusCode sized, status;
};

// The buffer has exactly the size that is reported for the whole destination, which is drawn in
// one call from offset (0, 0).
template <class T>
StatusCode draw(const QuadRequest& r, QuadPlan& plan, const TestImage<T>& src, const TestImage<T>& dst) {
  int bytes = 0;
  EXPECT_EQ(Ok, olmiWarpGetBufferSize(plan, r.dst, &bytes));
  std::vector<uint8_t> buffer(bytes);
  return functions<T>(r.kind == TransformPerspective, r.interpolation, src.channels)(
      src.pixels, src.step, dst.pixels, dst.step, {0, 0}, r.dst, plan, buffer.data());
}

// It is the same as a perspective warp of the rectangle.
TEST(WarpQuad, TakesARectangleToAQuadrangle) {
  const PixelRect whole{0, 0, 37, 29}, part{4, 3, 21, 19};
  for (int kind : {TransformAffine, TransformPerspective})
    for (int interpolation : {InterNearest, InterLinear, InterCubic})
      for (const PixelRect& rect : {whole, part}) {
        // Corners are the centres of the outermost pixels, hence the -1: part goes from 4 to 24
        // and from 3 to 21.
        const double x0 = rect.x, y0 = rect.y, x1 = x0 + rect.width - 1, y1 = y0 + rect.height - 1;
        QuadRequest q{{37, 29}, {83, 61}, {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}, {}, kind, interpolation};
        // This is a parallelogram, as both long sides are (61.4, 9.1), so an affine transform
        // meets its four corners. Moving the last corner by 15.4 breaks that and needs a
        // perspective one.
        const Corners slanted = {{9.3, 4.1}, {70.7, 13.2}, {78.2, 55.4}, {16.8, 46.3}};
        std::memcpy(q.to, slanted, sizeof slanted);
        if (kind == TransformPerspective) q.to[3][0] += 15.4;
        Request r{q.src, q.dst, {}, interpolation, BorderTransparent, WarpForward};
        r.region = rect;
        // The transform takes the rectangle to the quadrangle, so the request has to be
        // WarpForward.
        ASSERT_EQ(Ok, olmiGetPerspectiveTransform(rect, q.to, r.transform));
        q.smoothEdge = r.smoothEdge = rect.x == 0 && interpolation != InterCubic;

        TestImage<float> src(37, 29, 3), a(83, 61, 3), b(83, 61, 3);
        for (int y = 0; y < 61; y++)
          for (int x = 0; x < 83 * 3; x++) a.set(x, y, b.was(x, y));
        QuadPlan quadPlan(q, DataType32f, 3);
        EXPECT_EQ(Ok, quadPlan.sized);
        EXPECT_EQ(Ok, quadPlan.status);
        ASSERT_EQ(Ok, draw(q, quadPlan, src, a));
        Plan plan(r, DataType32f, 3);
        // The perspective warp wants the address of the region's first pixel; the quadrangle warp
        // above got the whole source and finds the place by its corners.
        const float* first =
            reinterpret_cast<float*>(reinterpret_cast<char*>(src.pixels) + rect.y * src.step) + rect.x * 3;
        ASSERT_EQ(Ok, draw(r, plan, 3, first, src.step, b, {0, 0}, r.dst));
        for (int y = 0; y < 61; y++)
          for (int x = 0; x < 83 * 3; x++) ASSERT_NEAR(b.at(x, y), a.at(x, y), 1e-3) << x / 3 << ", " << y;
      }
}

// A quadrangle twice as large, from a place that begins before the source. Pixels are the source's positions.
TEST(WarpQuad, DrawsWhatLiesInTheSource) {
  TestImage<float> src(30, 20, 3);
  for (int y = 0; y < 20; y++)
    for (int x = 0; x < 30; x++) src.set(x * 3, y, x), src.set(x * 3 + 1, y, y), src.set(x * 3 + 2, y, 1);
  for (int kind : {TransformAffine, TransformPerspective})
    for (int interpolation : {InterLinear, InterCubic})
      for (int border : {+BorderTransparent, BorderConst | BorderInMem}) {
        const bool cubic = interpolation == InterCubic;
        if (cubic && border != BorderTransparent) continue;  // it would read around the source
        // 20 x 12 becomes 40 x 24, so x = 2X + 5 and y = 2Y + 1. Source column 0 lands on x = 5,
        // although the quadrangle begins at -7; the right and lower edges, 14 and 16, land on 33.
        const QuadRequest r{{30, 20},
                            {60, 50},
                            {{-6, 4}, {14, 4}, {14, 16}, {-6, 16}},
                            {{-7, 9}, {33, 9}, {33, 33}, {-7, 33}},
                            kind,
                            interpolation,
                            border,
                            border == BorderTransparent};
        TestImage<float> dst(60, 50, 3);
        QuadPlan plan(r, DataType32f, 3);
        ASSERT_EQ(Ok, plan.status);
        ASSERT_EQ(Ok, draw(r, plan, src, dst));
        for (int y = 0; y < 50; y++)
          for (int x = 0; x < 60; x++) {
            const bool drawn = x >= 5 && x <= 33 && y >= 9 && y <= 33;
            const double position[3] = {(x - 5) / 2.0, (y - 1) / 2.0, 1};
            for (int k = 0; k < 3; k++) {
              const double other = border == BorderTransparent ? dst.was(x * 3 + k, y) : borderValue[k];
              // A cubic interpolation meets repeated pixels at the edge.
              ASSERT_NEAR(drawn ? position[k] : other, dst.at(x * 3 + k, y), drawn ? cubic && x < 8 ? 0.1 : 1e-5 : 0)
                  << x << ", " << y;
            }
          }
      }
}

TEST(WarpQuad, SaysWhatDoesntFit) {
  QuadRequest r{
      {30, 20},        {60, 50},   {{0, 0}, {29, 0}, {29, 19}, {0, 19}}, {{5, 5}, {50, 5}, {40, 45}, {15, 45}},
      TransformAffine, InterLinear};
  auto expect = [&](StatusCode status, StatusCode drawn) {
    QuadPlan plan(r, DataType8u, 1);
    EXPECT_EQ(status, plan.sized);
    EXPECT_EQ(status, plan.status);
    if (status >= Ok) EXPECT_EQ(drawn, draw(r, plan, TestImage<uint8_t>(30, 20, 1), TestImage<uint8_t>(60, 50, 1)));
  };
  // The upper side is 45 wide and the lower one 25, so no affine transform meets all four corners.
  // It is drawn nevertheless.
  expect(WarnQuadNotAffine, Ok);
  r.kind = TransformPerspective;
  expect(Ok, Ok);
  for (double(&corner)[2] : r.to) corner[0] -= 60;
  expect(WarnQuadOutside, WarnQuadOutside);
  for (double(&corner)[2] : r.to) corner[0] += 60;
  // The source corners now have rows 20 to 39, just below the last row, 19.
  for (double(&corner)[2] : r.from) corner[1] += 20;
  expect(WarnQuadOutside, WarnQuadOutside);
  // Swapping two neighbours makes the outline cross itself. The source corners still lie outside,
  // so this error comes before that warning.
  std::swap(r.to[0], r.to[1]);
  expect(ErrBadQuad, Ok);
}

TEST(WarpQuad, ChecksItsArguments) {
  const Corners square = {{0, 0}, {9, 0}, {9, 9}, {0, 9}}, flat = {{0, 0}, {9, 9}, {9, 9}, {0, 9}};
  const RoiSize some{20, 20}, none{0, 20}, narrow{1, 20}, high{1, 1 << 30};
  std::vector<uint8_t> plan(4096), init(64);
  auto* p = reinterpret_cast<WarpPlan*>(plan.data());
  // Each case has all the later errors, too.
  auto cubic = [&](uint32_t border, const double(*from)[2], RoiSize src, int kind, int type, int channels,
                   const double* value, int smooth, uint8_t* buffer) {
    return olmiWarpQuadCubicInit(src, from, some, flat, kind, type, channels, 0, 0.5, border, value, smooth, p, buffer);
  };
  EXPECT_EQ(ErrBorder, cubic(3, nullptr, none, 1, DataType64f, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, nullptr, none, 1, DataType64f, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrSize, cubic(6, flat, none, 1, DataType64f, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrDataType, cubic(6, flat, high, 1, DataType64f, 2, nullptr, 1, nullptr));
  // A border of 6 passes the first check but is refused here; with 0xf0 added it is accepted.
  EXPECT_EQ(ErrBorder, cubic(6, flat, high, 2, DataType8u, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(0xf6, flat, high, 2, DataType8u, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNumChannels, cubic(0xf6, flat, high, 2, DataType8u, 2, borderValue, 1, nullptr));
  EXPECT_EQ(ErrNotSupported, cubic(0xf6, flat, high, 2, DataType8u, 3, borderValue, 1, nullptr));
  EXPECT_EQ(ErrTransformKind, cubic(0xf6, flat, high, 2, DataType8u, 3, borderValue, 0, nullptr));
  // The size is checked three times: none fails first, high fails here before the missing buffer
  // is noticed, and narrow only after it.
  EXPECT_EQ(ErrSize, cubic(0xf6, flat, high, 0, DataType8u, 3, borderValue, 0, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(0xf6, flat, narrow, 0, DataType8u, 3, borderValue, 0, nullptr));
  EXPECT_EQ(ErrSize, cubic(0xf6, flat, narrow, 0, DataType8u, 3, borderValue, 0, init.data()));
  // The source corners are in order now, so the error comes from the destination's, two of which
  // coincide.
  EXPECT_EQ(ErrBadQuad, cubic(0xf1, square, some, 0, DataType8u, 3, borderValue, 0, init.data()));

  int planSize = -1, initSize = -1;
  auto size = [&](uint32_t border, int type, int kind, int interpolation) {
    return olmiWarpQuadGetSize(narrow, flat, some, flat, kind, type, interpolation, border, &planSize, &initSize);
  };
  EXPECT_EQ(ErrBorder, size(0xf1, 0, 2, 3));
  EXPECT_EQ(ErrDataType, size(6, DataType64f, 1, 3));
  // The kind is checked before the type. DataType64f is an error with kind 1 above, but with kind
  // 0 below it gets as far as the size.
  EXPECT_EQ(ErrTransformKind, size(6, DataType64f, 2, 3));
  EXPECT_EQ(ErrInterpolation, size(6, DataType64f, 0, 3));
  EXPECT_EQ(ErrBorder, size(6, DataType64f, 0, InterCubic));
  EXPECT_EQ(ErrSize, size(7, DataType64f, 0, InterCubic));
  EXPECT_EQ(-1, planSize);
}

}  // namespace olmi::test

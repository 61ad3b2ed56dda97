/*
 * Draws perspective warps through the library and compares the images and returned statuses with
 * what the transform says. request() builds a Request for a 37 x 29 source and an 83 x 41
 * destination; a test alters it, builds a Plan from it and passes both to draw, or leaves that to
 * check. These transforms take destination positions to source positions and divide by the third
 * row's value, called depth below, so that depth 0 is the horizon. A changed border, region or
 * transform needs a new Plan.
 */
#include "tests/warp.h"

#include <cfenv>

namespace olmi::test {

// Leans to the right and into the distance.
constexpr Transform leaning = {{0.8301, 0.3107, -9.31}, {-0.2203, 0.9401, 4.61}, {0.0031, 0.0057, 0.93}};

Request request(int interpolation, int border, const Transform& t = leaning) {
  Request r{{37, 29}, {83, 41}, {}, interpolation, border};
  // Transform is an array type, which can't be assigned or initialise a member, so its bytes are
  // copied.
  std::memcpy(r.transform, t, sizeof r.transform);
  return r;
}

TEST(WarpPerspective, DrawsWhatTheTransformSays) {
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int border : {+BorderTransparent, +BorderConst, +BorderReplicate, +BorderInMem}) {
      Request r = request(interpolation, border);
      checkTypes(r);
      // The factor cancels in the division: at (0, 0), -9.31 / 0.93 and 27.93 / -2.79 are both
      // about -10.01. Being negative, it also turns the sign of depth, so nothing may rely on a
      // positive one.
      for (double& c : r.transform[0]) c *= -3;  // any multiple is the same transform
      for (double& c : r.transform[1]) c *= -3;
      for (double& c : r.transform[2]) c *= -3;
      check<uint8_t>(r, 3);
    }
  for (int flags : {+BorderInMemLeft, +BorderInMemTop, BorderInMemRight | BorderInMemBottom})
    for (int kind : {+BorderTransparent, +BorderConst, +BorderReplicate})
      check<int16_t>(request(InterCubic, kind | flags), 1);
}

// The last column may lie on the horizon itself. Callers may have infinities trapped in their own code.
TEST(WarpPerspective, ReachesTheHorizon) {
  const TestImage<float> src(9, 9, 1);
  for (int interpolation : {InterLinear, InterCubic})
    for (int border : {+BorderConst, +BorderReplicate}) {
      // Depth is 1 - x / 4, which is 0 at x = 4, the last column. There X = -4 / 0 and Y = (y + 1)
      // / 0 are minus and plus infinity, hence the lower left pixel (0, 8) or the border's value.
      const Request r{{9, 9}, {5, 7}, {{-1, 0, 0}, {0, 1, 1}, {-0.25, 0, 1}}, interpolation, border};
      TestImage<float> dst(5, 7, 1);
      Plan plan(r, DataType32f, 1);
      // Trapping begins after the plan is built and so covers draw alone. A division by zero or an
      // invalid operation, such as infinity minus infinity, now raises SIGFPE.
      feenableexcept(FE_DIVBYZERO | FE_INVALID);
      const StatusCode status = draw(r, plan, 1, src.pixels, src.step, dst, {0, 0}, r.dst);
      // This comes before the assertion, which leaves the test if it fails and would keep the
      // traps on for later tests.
      fedisableexcept(FE_ALL_EXCEPT);
      ASSERT_EQ(Ok, status);
      for (int y = 0; y < 7; y++)  // as far left and down as it goes
        EXPECT_FLOAT_EQ(border == BorderConst ? float(borderValue[0]) : src.at(0, 8), dst.at(4, y));
    }
}

// Column 30 of the source is the horizon. The destination shows what lies before it.
TEST(WarpPerspective, BordersSurroundASourceThatCrossesTheHorizon) {
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int border : {+BorderConst, +BorderReplicate}) {
      // X = (30x - 100) / (x + 40) is -2.5 at x = 0 and about 19.3 at x = 82; it nears 30 but
      // doesn't reach it. Depth stays positive in the destination.
      Request r = request(interpolation, border, {{30, 0, -100}, {0, 40, -300}, {1, 0, 40}});
      r.src.width = 50;
      check<uint8_t>(r, 3);
      check<float>(r, 1);
      // Depth is now x - 20, which changes its sign at destination column 20.
      r.transform[2][2] = -20;  // or lies on both sides
      EXPECT_EQ(ErrSingularTransform, Plan(r, DataType8u, 1).sized);
      EXPECT_EQ(ErrSingularTransform, Plan(r, DataType8u, 1).status);
    }
  // All of this comes from column 1: there is no way back, and no horizon.
  const Request flat{{40, 30}, {2, 42}, {{3, 2, 3}, {2, -1, 1}, {3, 2, 3}}, InterNearest, BorderConst};
  // The first and third rows are equal, so the determinant is 0. Depth, 3x + 2y + 3, is at least 3
  // in this destination, so the error comes from the missing inverse.
  EXPECT_EQ(ErrSingularTransform, Plan(flat, DataType8u, 1).status);
}

// Outside of the region nothing changes; within, pixels come from the whole source.
TEST(WarpPerspective, DrawsARegion) {
  TestImage<uint16_t> src(37, 29, 3);
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int border : {+BorderTransparent, +BorderConst, +BorderReplicate}) {
      Request r = request(interpolation, border);
      TestImage<uint16_t> whole(83, 41, 3), part(83, 41, 3);
      Plan all(r, DataType16u, 3);
      ASSERT_EQ(Ok, draw(r, all, 3, src.pixels, src.step, whole, {0, 0}, r.dst));
      // The region would reach column 108 and is clipped to 36, the source's last one. Its rows
      // are 5 to 21.
      r.region = {9, 5, 100, 17};
      Plan plan(r, DataType16u, 3);
      EXPECT_EQ(Ok, plan.sized);
      EXPECT_EQ(WarnRoiClipped, plan.status);
      const uint16_t* first = reinterpret_cast<uint16_t*>(reinterpret_cast<char*>(src.pixels) + 5 * src.step) + 9 * 3;
      ASSERT_EQ(Ok, draw(r, plan, 3, first, src.step, part, {0, 0}, r.dst));
      expectImage(part, [&](int i, int y) {
        const int x = i / 3;
        const Transform& t = leaning;
        const double depth = t[2][0] * x + t[2][1] * y + t[2][2], X = (t[0][0] * x + t[0][1] * y + t[0][2]) / depth,
                     Y = (t[1][0] * x + t[1][1] * y + t[1][2]) / depth;
        // Next to the region's edge the result still equals that of the whole source, so
        // interpolation has to read beyond the region. Elsewhere the old content stays, even with
        // a constant or replicated border.
        return X >= 9 && X <= 36 && Y >= 5 && Y <= 21 ? whole.at(i, y) : part.was(i, y);
      });
    }
}

TEST(WarpPerspective, TilesGiveTheWholeImage) {
  for (int interpolation : {InterNearest, InterLinear, InterCubic}) {
    Request r = request(interpolation, BorderTransparent);
    r.smoothEdge = 1;
    TestImage<uint8_t> src(37, 29, 4), whole(83, 41, 4), tiled(83, 41, 4);
    Plan plan(r, DataType8u, 4);
    // Both images must begin alike, because a transparent border leaves old content in the pixels
    // that aren't drawn.
    for (int y = 0; y < 41; y++)
      for (int x = 0; x < 83 * 4; x++) tiled.set(x, y, whole.was(x, y));
    ASSERT_EQ(Ok, draw(r, plan, 4, src.pixels, src.step, whole, {0, 0}, r.dst));
    // The last tiles begin at x = 77 and y = 35 and reach beyond 83 x 41, so warnings are accepted
    // as well as Ok.
    for (int y = 0; y < 41; y += 7)
      for (int x = 0; x < 83; x += 11) ASSERT_GE(draw(r, plan, 4, src.pixels, src.step, tiled, {x, y}, {11, 7}), Ok);
    expectImage(tiled, [&](int x, int y) { return whole.at(x, y); });
  }
}

TEST(WarpPerspective, DrawsByAffinePlans) {
  Request r = request(InterLinear, BorderConst);
  std::memset(r.transform[2], 0, sizeof r.transform[2]);
  TestImage<float> src(37, 29, 1), a(83, 41, 1), b(83, 41, 1);
  Plan plan(r, DataType32f, 1);
  uint8_t buffer[64];
  ASSERT_EQ(Ok, draw(r, plan, 1, src.pixels, src.step, a, {0, 0}, r.dst));
  // A perspective function takes an affine plan, while the reverse is ErrPlanMismatch in
  // ChecksItsArguments. The constant border fills what the source doesn't cover, so a and b
  // needn't begin alike.
  ASSERT_EQ(Ok, olmiWarpPerspectiveLinear_32f_C1R(src.pixels, src.step, b.pixels, b.step, {0, 0}, r.dst, plan, buffer));
  expectImage(b, [&](int x, int y) { return a.at(x, y); });
}

TEST(WarpPerspective, ChecksItsArguments) {
  const RoiSize some{20, 20}, none{0, 20}, narrow{1, 20};
  const PixelRect all = olmiWarpGetRectInfinite(), outside{20, 0, 5, 5};
  // In endless, depth x + y is 0 at (0, 0) and the last column is zero; in flat, the second row is
  // twice the first. The upper left 2 x 2 part of steep is singular too, but its full determinant
  // is -4, so it must be accepted.
  const Transform fine = {{1, 0, 0}, {0, 1, 0}, {0, 0, 2}}, endless = {{1, 0, 0}, {0, 1, 0}, {1, 1, 0}},
                  flat = {{1, 2, 0}, {2, 4, 0}, {0, 0, 1}}, steep = {{1, 2, 1}, {2, 4, 0}, {1, 0, 1}};
  std::vector<uint8_t> plan(4096), init(64);
  auto* p = reinterpret_cast<WarpPlan*>(plan.data());
  // Each case has all the later errors, too.
  auto cubic = [&](int border, const Transform* t, RoiSize src, PixelRect region, int type, int direction, int channels,
                   const double* value, int smooth, uint8_t* buffer) {
    return olmiWarpPerspectiveCubicInit(src, region, some, type, t ? *t : nullptr, direction, channels, 0, 0.5, border,
                                        value, smooth, p, buffer);
  };
  EXPECT_EQ(ErrBorder, cubic(3, nullptr, none, outside, DataType64f, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, nullptr, none, outside, DataType64f, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrSize, cubic(6, &flat, none, outside, DataType64f, 2, 2, nullptr, 1, nullptr));
  for (PixelRect bad : {outside, {0, -1, 5, 5}, {0, 0, 5, 0}, {all.x, all.y, all.width, all.height - 1}})
    EXPECT_EQ(ErrBadSrcRect, cubic(6, &flat, narrow, bad, DataType64f, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrDataType, cubic(6, &flat, narrow, all, DataType64f, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrDirection, cubic(6, &flat, narrow, all, DataType8u, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, &flat, narrow, all, DataType8u, 1, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNumChannels, cubic(6, &flat, narrow, all, DataType8u, 1, 2, borderValue, 1, nullptr));
  EXPECT_EQ(ErrNotSupported, cubic(6, &flat, narrow, {0, 0, 1, 5}, DataType8u, 1, 3, borderValue, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, &flat, narrow, all, DataType8u, 1, 3, borderValue, 0, nullptr));
  // One column isn't empty and passes the first check of the size; that it is too narrow for this
  // filter is found only after the buffer.
  EXPECT_EQ(ErrSize, cubic(6, &flat, narrow, all, DataType8u, 1, 3, borderValue, 0, init.data()));
  for (const Transform* t : {&flat, &endless})
    EXPECT_EQ(ErrSingularTransform, cubic(6, t, some, all, DataType8u, 1, 3, borderValue, 0, init.data()));
  EXPECT_EQ(Ok, cubic(7, &steep, some, {2, 2, 9, 9}, DataType8u, 0, 3, borderValue, 0, init.data()));

  int planSize = -1, initSize = -1;
  auto size = [&](RoiSize src, const Transform& t, int interpolation, int direction) {
    return olmiWarpPerspectiveGetSize(src, all, some, DataType8u, t, interpolation, direction, BorderConst, &planSize,
                                      &initSize);
  };
  EXPECT_EQ(ErrInterpolation, size(narrow, flat, 3, 2));
  EXPECT_EQ(ErrDirection, size(narrow, flat, InterCubic, 2));
  EXPECT_EQ(ErrSize, size(narrow, flat, InterCubic, 0));
  EXPECT_EQ(ErrSingularTransform, size(some, flat, InterCubic, 0));
  EXPECT_EQ(-1, planSize);

  ASSERT_EQ(Ok,
            olmiWarpPerspectiveLinearInit(some, all, some, DataType16u, fine, 0, 1, BorderReplicate, nullptr, 0, p));
  uint16_t a[900] = {};
  std::vector<uint8_t> buffer(4096);
  auto warp = [&](auto function, RoiSize tile, int step, PixelPoint offset, const WarpPlan* plan) {
    return function(a, step, a + 450, 40, offset, tile, plan, buffer.data());
  };
  const auto linear = olmiWarpPerspectiveLinear_16u_C1R;
  EXPECT_EQ(ErrNullPointer, warp(linear, {-1, 0}, 39, {20, 0}, nullptr));
  EXPECT_EQ(ErrSize, warp(olmiWarpPerspectiveCubic_16u_C1R, {-1, 0}, 39, {20, 0}, p));
  EXPECT_EQ(WarnNothingToDo, warp(olmiWarpPerspectiveCubic_16u_C1R, none, 39, {20, 0}, p));
  EXPECT_EQ(ErrPlanMismatch, warp(olmiWarpPerspectiveLinear_16u_C3R, {9, 9}, 39, {20, 0}, p));
  EXPECT_EQ(ErrPlanMismatch, warp(olmiWarpAffineLinear_16u_C1R, {9, 9}, 39, {20, 0}, p));
  // A row has 20 pixels of 2 bytes: 39 bytes are too few, 40 are enough.
  EXPECT_EQ(ErrStep, warp(linear, {9, 9}, 39, {20, 0}, p));
  EXPECT_EQ(ErrOutOfRange, warp(linear, {9, 9}, 40, {20, 0}, p));
  EXPECT_EQ(WarnRoiClipped, warp(linear, {9, 9}, 40, {19, 19}, p));

  // Wide destinations need more than an int can say.
  int bytes = 0;
  ASSERT_EQ(Ok, olmiWarpPerspectiveNearestInit(some, all, {1 << 24, 20}, DataType8u, fine, 0, 1, BorderTransparent,
                                               nullptr, 0, p));
  // 100 pixels take 12992 bytes, somewhat more than 128 each. At that rate 1 << 24 pixels need
  // over 2^31 bytes, which an int can't hold. The failed call still writes 64.
  EXPECT_EQ(ErrSizeOverflow, olmiWarpGetBufferSize(p, {1 << 24, 1}, &bytes));
  EXPECT_EQ(64, bytes);
  EXPECT_EQ(Ok, olmiWarpGetBufferSize(p, {100, 1}, &bytes));
  EXPECT_EQ(12992, bytes);
}

// Corners of the source lie exactly on the horizon.
TEST(WarpPerspective, RefusesAnEndlessOutline) {
  // Points at infinity have equal first and second coordinates here, so the horizon is the
  // source's diagonal X = Y, which runs through its corner (0, 0). The determinant is about 0.52:
  // the matrix has an inverse and is refused for the outline alone.
  Request r = request(InterLinear, BorderTransparent, {{0.5, 1.5, 74.5}, {0.5, 1.5, -12.5}, {-0.004, 0, 1}});
  r.src = r.dst = {640, 480};
  for (int interpolation : {InterNearest, InterLinear, InterCubic}) {
    r.interpolation = interpolation;
    EXPECT_EQ(ErrSingularTransform, Plan(r, DataType8u, 1).sized);
    EXPECT_EQ(ErrSingularTransform, Plan(r, DataType8u, 1).status);
  }
}

TEST(WarpPerspective, SaysWhenThereIsNothingToDraw) {
  Request r = request(InterLinear, BorderTransparent);
  r.transform[0][2] = 5000;
  for (int border : {+BorderTransparent, +BorderInMem, +BorderConst, +BorderReplicate}) {
    r.border = border;
    // Depth is at most about 1.41, so X is beyond 3500 for each pixel. A constant or replicated
    // border still fills the destination; the other two have nothing to draw.
    const StatusCode expected = border == BorderConst || border == BorderReplicate ? Ok : WarnQuadOutside;
    EXPECT_EQ(expected, Plan(r, DataType8u, 1).sized);
    EXPECT_EQ(expected, Plan(r, DataType8u, 1).status);
  }
}

}  // namespace olmi::test

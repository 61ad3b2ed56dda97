/*
 * Tests affine warps from the plan to the pixels. Most drawing tests either hand a Request to
 * check(), which compares with the plain formula, or draw the same scene in two ways that must
 * agree: whole and in tiles, or with a large and a small destination. Others choose transforms
 * whose result is known beforehand, such as quarter turns. The last ones pin down the order of the
 * argument checks and the statuses for warps that draw nothing. A Plan keeps the Request's values
 * from its construction, so a changed Request needs a new Plan.
 */
#include "tests/warp.h"

#include <climits>

namespace olmi::test {

TEST(WarpAffine, DrawsWhatTheTransformSays) {
  const Transform turned = {{0.8017, 0.3529, -11.3}, {-0.3529, 0.8017, 6.4}},
                  sheared = {{-1.7013, 0.3007, 61.6}, {0.4011, 1.2003, -7.9}};
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int border : {+BorderTransparent, +BorderConst, +BorderReplicate, +BorderInMem}) {
      Request r{{37, 29}, {83, 41}, {}, interpolation, border};
      // Arrays can't be assigned, so the transform is copied as bytes. Its third row stays zero,
      // which marks it as affine.
      std::memcpy(r.transform, turned, sizeof turned);
      checkTypes(r);
      std::memcpy(r.transform, sheared, sizeof sheared);
      // Two columns are fewer than the four that a cubic filter spans, so its neighbours run over
      // both edges at once. One column would be refused. B = 1 and C = 0 give a filter that blurs
      // even at whole positions.
      r.src = {2, 31}, r.dst = {64, 33}, r.B = 1, r.C = 0;
      if (interpolation != InterNearest) checkLayouts<float>(r);
    }
}

TEST(WarpAffine, ReadsNeighboursThatStandInMemory) {
  const Transform t = {{0.6, 0.25, -4.3}, {-0.25, 0.6, 5.1}};
  for (int kind : {+BorderTransparent, +BorderConst, +BorderReplicate})
    for (int flags = 0; flags < 256; flags += 16) {
      // Over this destination X runs from -4.3 to 26.35 and Y from -4.65 to 22.5, so a source of 9
      // by 7 is crossed at all four edges.
      Request r{{9, 7}, {40, 30}, {}, InterCubic, kind | flags};
      std::memcpy(r.transform, t, sizeof t);
      check<int16_t>(r, 3);
    }
}

// Enlarged without a turn, plans may take another way.
TEST(WarpAffine, ScalesAlongTheAxes) {
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int border : {+BorderTransparent, +BorderConst, +BorderReplicate, BorderReplicate | BorderInMemLeft})
      for (bool mirrored : {false, true}) {
        Request r{{30, 25}, {70, 60}, {{0.4317, 0, -1.3}, {0, 0.4713, -2.1}}, interpolation, border};
        // Mirrored, X falls from 28.7 in the first column to about -1.09 in the last; otherwise it
        // rises from -1.3 to about 28.49.
        if (mirrored) r.transform[0][0] = -0.4317, r.transform[0][2] = 28.7;
        border == BorderTransparent ? checkTypes(r) : check<int16_t>(r, 3);
      }
}

TEST(WarpAffine, ShiftsAndTurnsAreExact) {
  TestImage<float> src(20, 15, 3);
  for (int interpolation : {InterNearest, InterLinear, InterCubic})
    for (int quarter = 0; quarter < 4; quarter++) {
      // Turned about the origin and back into view.
      const int c = quarter % 2 ? 0 : 1 - quarter, s = quarter % 2 ? 2 - quarter : 0;
      const bool upright = quarter % 2 == 0;
      // The shift makes up for the coordinates that turn negative. One quarter takes (x, y) to (14
      // - y, x), so the bottom left pixel (0, 14) lands on (0, 0).
      const int x0 = quarter == 1 || quarter == 2 ? (upright ? 19 : 14) : 0,
                y0 = quarter >= 2 ? (upright ? 14 : 19) : 0;
      // Forward, so that the matrix is the very mapping from source to destination used in the
      // comparison. The default B and C matter: their filter gives 1 at distance 0 and 0 at
      // distance 1, so even cubic results equal the source.
      const Request r{src.roi(),
                      upright ? RoiSize{20, 15} : RoiSize{15, 20},
                      {{double(c), double(-s), double(x0)}, {double(s), double(c), double(y0)}},
                      interpolation,
                      BorderTransparent,
                      WarpForward};
      TestImage<float> dst(r.dst.width, r.dst.height, 3);
      Plan plan(r, DataType32f, 3);
      ASSERT_EQ(Ok, draw(r, plan, 3, src.pixels, src.step, dst, {0, 0}, r.dst));
      for (int y = 0; y < 15; y++)
        for (int x = 0; x < 20; x++)
          for (int k = 0; k < 3; k++) {
            const int X = c * x - s * y + x0, Y = s * x + c * y + y0;
            ASSERT_NEAR(src.at(x * 3 + k, y), dst.at(X * 3 + k, Y), interpolation == InterNearest ? 0 : 1e-3)
                << quarter << " quarters, pixel " << x << ", " << y;
          }
    }
  for (int type = 0; type < 2; type++)  // pixels of 24 bytes, too
    for (int border : {+BorderTransparent, +BorderConst, +BorderReplicate}) {
      // The source point is (x + 3, y - 2): the first two rows lie above the source, and columns
      // from 17 on lie to its right.
      const Request r{{20, 15}, {31, 17}, {{1, 0, 3}, {0, 1, -2}}, InterLinear, border};
      type ? check<double>(r, 3) : check<uint8_t>(r, 1);
    }
}

// Two rows of which only the last pixels take up memory.
TEST(WarpAffine, DrawsFromTheEndOfEnormousRows) {
  constexpr int width = INT_MAX - 5, first = width - 8;
  // Nearly 4 GiB, which an int can't count, hence the cast before the multiplication.
  constexpr size_t bytes = size_t(width) * 2;
  // Untouched pages of such a mapping read as zero and take no memory, so only the few pages used
  // cost anything.
  void* const block = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
  if (block == MAP_FAILED) GTEST_SKIP() << "not enough address space";
  uint8_t* const src = static_cast<uint8_t*>(block);
  // A ramp from 0 to 140 at the end of both rows. The second row's index exceeds an int and is
  // therefore summed as size_t.
  for (int i = 0; i < 8; i++) src[first + i] = src[size_t(width) + first + i] = uint8_t(20 * i);
  for (int interpolation : {InterNearest, InterLinear, InterCubic}) {
    // Column x reads at first + 2 + x / 2, where the ramp gives 40 + 10 * x. Floats just below
    // 2^31 lie 128 apart and couldn't tell these columns from each other.
    const Request r{{width, 2}, {8, 2}, {{0.5, 0, first + 2}, {0, 1, 0}}, interpolation, BorderTransparent};
    TestImage<uint8_t> dst(8, 2, 1);
    Plan plan(r, DataType8u, 1);
    ASSERT_EQ(Ok, draw(r, plan, 1, src, width, dst, {0, 0}, r.dst));
    // Odd columns fall halfway between two pixels, where nearest neighbour can't give the value in
    // the middle. Stopping before 6 keeps all cubic neighbours on the ramp.
    for (int x = 0; x < 6; x += interpolation == InterNearest ? 2 : 1)
      EXPECT_EQ(40 + 10 * x, dst.at(x, 0)) << interpolation;
  }
  munmap(block, bytes);
}

// Smooth edges, too: the neighbour that an edge pixel takes a part of may lie in another tile.
TEST(WarpAffine, TilesGiveTheWholeImage) {
  for (int border : {+BorderTransparent, +BorderReplicate})
    for (int interpolation : {InterNearest, InterLinear, InterCubic})
      for (bool turned : {false, true}) {
        // Smooth edges are asked for only with the transparent border. Without a turn the matrix
        // is a pure scaling, which plans may handle differently.
        const Request r{{50, 40},
                        {150, 130},
                        {{0.43, turned ? 0.2 : 0, -9.1}, {turned ? -0.2 : 0, 0.47, 2.3}},
                        interpolation,
                        border,
                        WarpBackward,
                        border == BorderTransparent};
        TestImage<uint16_t> src(50, 40, 3), whole(150, 130, 3);
        // One plan serves the whole image and all tiles, since it is made for the full
        // destination.
        Plan plan(r, DataType16u, 3);
        ASSERT_EQ(Ok, draw(r, plan, 3, src.pixels, src.step, whole, {0, 0}, r.dst));
        // None of these sizes except the second divides the image evenly, so tiles at the right or
        // bottom edge get cut.
        for (RoiSize tile : {RoiSize{7, 5}, {1, 130}, {90, 100}}) {
          // Pixels outside the source keep their old content, so the tiled image must begin with
          // what the whole one held before drawing.
          TestImage<uint16_t> tiled(150, 130, 3);
          for (int y = 0; y < 130; y++)
            for (int x = 0; x < 150 * 3; x++) tiled.set(x, y, whole.was(x, y));
          for (int y = 0; y < 130; y += tile.height)
            for (int x = 0; x < 150; x += tile.width)
              ASSERT_GE(draw(r, plan, 3, src.pixels, src.step, tiled, {x, y}, tile), Ok);
          expectImage(tiled, [&](int x, int y) { return whole.at(x, y); });
        }
      }
}

// Pixels that lie exactly on the outline, too, wherever a destination cuts it.
TEST(WarpAffine, DestinationsOfAllSizesGetTheSamePixels) {
  // Both ends are included.
  const auto any = [](int from, int to) { return from + int(random()() % (to - from + 1)); };
  // Cosine, sine and length as whole numbers, with cos * cos + sin * sin = length * length, so
  // that some source pixels land exactly on destination pixels.
  const int turns[][3] = {{4, 3, 5}, {3, -4, 5}, {5, 12, 13}, {-15, 8, 17}};
  TestImage<uint8_t> src(800, 20, 1), whole(25, 25, 1), part(25, 25, 1);
  for (int i = 0; i < 5000; i++) {
    const auto [cos, sin, length] = turns[i % 4];
    const int along = any(0, 40);  // this many steps lead from the source's corner to a pixel near the destination
    // The shift is chosen so that the source point (length * along, 0), on the top edge, lands on
    // a whole pixel between -5 and 30. With 4, 3, 5 and along = 10, the point (50, 0) lies 40 to
    // the right of the corner's image and 30 below it. The least width keeps that point inside the
    // source.
    Request r{{any(length * along + 2, 800), any(2, 20)},
              whole.roi(),
              {{double(cos) / length, -double(sin) / length, double(any(-5, 30) - cos * along)},
               {double(sin) / length, double(cos) / length, double(any(-5, 30) - sin * along)}},
              InterNearest,
              BorderTransparent,
              WarpForward};
    for (TestImage<uint8_t>* dst : {&whole, &part}) {
      // Undrawn pixels would otherwise still show the previous case and differ between the two
      // images.
      for (int y = 0; y < 25; y++) std::memset(dst->pixels + y * dst->step, 0, 25);
      Plan plan(r, DataType8u, 1);
      ASSERT_GE(draw(r, plan, 1, src.pixels, src.step, *dst, {0, 0}, r.dst), Ok);
      // Shrinks the destination between the two rounds: the large image is done, and the next plan
      // is made for the small one.
      if (dst == &whole) r.dst = {any(1, 25), any(1, 25)};
    }
    for (int y = 0; y < r.dst.height; y++)
      for (int x = 0; x < r.dst.width; x++)
        ASSERT_EQ(whole.at(x, y), part.at(x, y))
            << "pixel " << x << ", " << y << " of " << r.dst.width << " x " << r.dst.height << ", case " << i;
  }
}

TEST(WarpAffine, SmoothEdgesMixWithTheBackground) {
  TestImage<uint8_t> src(40, 40, 1), hard(70, 70, 1), smooth(70, 70, 1);
  // The source is 200 everywhere and the background 100, so a changed pixel tells directly how
  // much of each it holds.
  for (TestImage<uint8_t>* image : {&src, &hard, &smooth})
    for (int i = 0; i < image->width * image->height; i++)
      image->set(i % image->width, i / image->width, image == &src ? 200 : 100);
  Request r{{40, 40}, {70, 70}, {{0.9, 0.4, -13}, {-0.4, 0.9, 10}}, InterLinear, BorderTransparent};
  Plan plain(r, DataType8u, 1);
  ASSERT_EQ(Ok, draw(r, plain, 1, src.pixels, src.step, hard, {0, 0}, r.dst));
  // The first plan is already made and drawn, so this affects only the second.
  r.smoothEdge = 1;
  Plan plan(r, DataType8u, 1);
  ASSERT_EQ(Ok, draw(r, plan, 1, src.pixels, src.step, smooth, {0, 0}, r.dst));
  int mixed = 0;
  for (int y = 0; y < 70; y++)
    for (int x = 0; x < 70; x++) {
      const int before = hard.at(x, y), after = smooth.at(x, y);
      if (before == after) continue;
      mixed++;
      // Smoothing adds pixels outside the hard outline and leaves those inside as they were.
      EXPECT_EQ(100, before);
      // How much of it the source covers, by the distance of the source point from the source.
      const double X = 0.9 * x + 0.4 * y - 13, Y = -0.4 * x + 0.9 * y + 10;
      // One step in the destination moves the source point by 0.9 across an edge, so the division
      // turns the distance into destination pixels. X = -0.45 gives 0.5 and thus an expected 150.
      const double off = std::max({-X, X - 39, -Y, Y - 39}) / 0.9;
      EXPECT_NEAR(200 - 100 * off, after, 1.1) << x << ", " << y;
    }
  EXPECT_GT(mixed, 100);  // most pixels along the outline
}

TEST(WarpAffine, ChecksItsArguments) {
  const RoiSize some{20, 20}, none{0, 20}, narrow{1, 20};
  // The second has the determinant 1 * 4 - 2 * 2 = 0.
  const Transform fine = {{0.5, 0.1, 0}, {0, 0.5, 0}}, flat = {{1, 2, 0}, {2, 4, 0}};
  std::vector<uint8_t> plan(4096), init(4096);
  auto* p = reinterpret_cast<WarpPlan*>(plan.data());
  // Each case has all the later errors, too.
  auto cubic = [&](int border, const Transform* t, RoiSize src, int type, int direction, int channels,
                   const double* value, int smooth, uint8_t* buffer) {
    return olmiWarpAffineCubicInit(src, some, type, t ? *t : nullptr, direction, channels, 0, 0.5, border, value,
                                   smooth, p, buffer);
  };
  for (int border : {0x10, 3, 0x106, -1})
    EXPECT_EQ(ErrBorder, cubic(border, nullptr, none, 0, 2, 2, nullptr, 1, nullptr));
  // From here on each call repairs the argument that the call before it was refused for, which
  // fixes the order of the checks.
  EXPECT_EQ(ErrNullPointer, cubic(6, nullptr, none, 0, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrSize, cubic(6, &flat, none, 0, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrDataType, cubic(6, &flat, narrow, 0, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrDirection, cubic(6, &flat, narrow, 1, 2, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrSingularTransform, cubic(6, &flat, narrow, 1, 1, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, &fine, narrow, 1, 1, 2, nullptr, 1, nullptr));
  EXPECT_EQ(ErrNumChannels, cubic(6, &fine, narrow, 1, 1, 2, borderValue, 1, nullptr));
  EXPECT_EQ(ErrNotSupported, cubic(6, &fine, narrow, 1, 1, 3, borderValue, 1, nullptr));
  EXPECT_EQ(ErrNullPointer, cubic(6, &fine, narrow, 1, 1, 3, borderValue, 0, nullptr));
  // A source one pixel wide passes the general size check but is too narrow for cubic, and that is
  // found out last.
  EXPECT_EQ(ErrSize, cubic(6, &fine, narrow, 1, 1, 3, borderValue, 0, init.data()));

  int planSize = -1, initSize = -1;
  auto size = [&](RoiSize src, int type, const Transform& t, int interpolation, int direction) {
    return olmiWarpAffineGetSize(src, some, type, t, interpolation, direction, BorderConst, &planSize, &initSize);
  };
  EXPECT_EQ(ErrInterpolation, size(narrow, DataType8u, flat, 3, 2));
  EXPECT_EQ(ErrDirection, size(narrow, DataType8u, flat, InterCubic, 2));
  EXPECT_EQ(ErrSize, size({2, 1 << 28}, DataType32f, fine, InterCubic, 0));
  // After an error the sizes stay unwritten.
  EXPECT_EQ(-1, planSize);

  ASSERT_EQ(Ok, olmiWarpAffineLinearInit(some, some, DataType16u, fine, 0, 1, BorderReplicate, nullptr, 0, p));
  // Holds a source of 20 by 20 pixels from 0 and the destination from 450, each with rows of 40
  // bytes.
  uint16_t a[900] = {};
  uint8_t buffer[64];
  auto warp = [&](auto function, RoiSize tile, int step, PixelPoint offset, const WarpPlan* plan) {
    return function(a, step, a + 450, 40, offset, tile, plan, buffer);
  };
  const auto linear = olmiWarpAffineLinear_16u_C1R;
  EXPECT_EQ(ErrNullPointer, warp(linear, none, 39, {20, 0}, nullptr));
  // An empty tile is reported even before the plan is found to belong to another function.
  EXPECT_EQ(WarnNothingToDo, warp(olmiWarpAffineCubic_16u_C1R, none, 39, {20, 0}, p));
  for (auto other : {olmiWarpAffineCubic_16u_C1R, olmiWarpAffineNearest_16u_C1R, olmiWarpAffineLinear_16u_C3R})
    EXPECT_EQ(ErrPlanMismatch, warp(other, {-1, 0}, 39, {20, 0}, p));
  EXPECT_EQ(ErrSize, warp(linear, {-1, 0}, 39, {20, 0}, p));
  // A row of 20 pixels takes 40 bytes, so a step of 39 is too short.
  EXPECT_EQ(ErrStep, warp(linear, {9, 9}, 39, {20, 0}, p));
  EXPECT_EQ(ErrOutOfRange, warp(linear, {9, 9}, 40, {20, 0}, p));
  // Only the last pixel of the 9 by 9 tile lies in the destination.
  EXPECT_EQ(WarnRoiClipped, warp(linear, {9, 9}, 40, {19, 19}, p));

  int bytes = -1;
  EXPECT_EQ(ErrSize, olmiWarpGetBufferSize(p, {0, -1}, &bytes));
  EXPECT_EQ(WarnNothingToDo, olmiWarpGetBufferSize(p, {0, 1}, &bytes));
  EXPECT_EQ(-1, bytes);
  EXPECT_EQ(WarnRoiClipped, olmiWarpGetBufferSize(p, {21, 1}, &bytes));
  const PixelRect all = olmiWarpGetRectInfinite();
  EXPECT_EQ(-(1 << 30), all.x);
  // Corner and height add up to 2^30 - 1, so the far end still fits an int.
  EXPECT_EQ(INT_MAX, all.height);
}

// Tiles and images that the source doesn't reach, and transforms that lead nowhere.
TEST(WarpAffine, SaysWhenThereIsNothingToDraw) {
  // X is at least 40.5 in the second tile, past the source's last column 19, while the first tile
  // still meets the source.
  Request r{{20, 20}, {90, 20}, {{1, 0.01, 0.5}, {0, 1, 0}}, InterLinear, BorderTransparent};
  TestImage<uint8_t> src(20, 20, 1), dst(90, 20, 1);
  // Makes a new plan for each call, so changes to r take effect. An error from the initialisation
  // is returned without drawing.
  auto status = [&](PixelPoint at) {
    Plan plan(r, DataType8u, 1);
    if (plan.status < 0) return plan.status;
    return draw(r, plan, 1, src.pixels, src.step, dst, at, {40, 20});
  };
  EXPECT_EQ(Ok, status({0, 0}));
  EXPECT_EQ(WarnQuadOutside, status({40, 0}));
  r.border = BorderReplicate;
  EXPECT_EQ(Ok, status({40, 0}));
  r.border = BorderTransparent;
  for (double shear : {0.0, 0.01}) {  // beside the destination: the plan knows, and hides that the tile is cut
    r.transform[0][1] = shear, r.transform[0][2] = 500;
    EXPECT_EQ(WarnQuadOutside, Plan(r, DataType8u, 1).sized);
    // The tile would reach column 100 of 90, yet the warning about the source is the one returned.
    EXPECT_EQ(WarnQuadOutside, status({60, 0}));
  }
  for (double odd : {std::nan(""), HUGE_VAL, 1e300}) {
    r.transform[0][0] = odd;
    for (int direction : {WarpForward, WarpBackward}) {
      r.direction = direction;
      // Whether this is an error or a warning is left open, as long as it isn't Ok.
      EXPECT_NE(Ok, status({0, 0})) << odd;
    }
  }
  // The source becomes thinner than a hair, and lies beside the first column.
  const Request thin{{10, 10}, {10, 10}, {{1e10, 0, -3}, {0, 1, 5}}, InterNearest, BorderTransparent};
  // X is -3 in column 0 and about 1e10 in column 1; the whole source fits between 3e-10 and
  // 1.2e-9, where no pixel centre lies.
  EXPECT_EQ(WarnQuadOutside, Plan(thin, DataType8u, 1).sized);
  // The source would shrink to less than a hair; the inverse doesn't exist.
  const Request tiny{{20, 20}, {9, 9}, {{1e-9, 0, 0}, {0, 1e-9, 0}}, InterLinear, BorderReplicate, WarpForward};
  // The determinant is 1e-18, which isn't zero but is refused as if it were.
  EXPECT_EQ(ErrSingularTransform, Plan(tiny, DataType8u, 1).status);
}

}  // namespace olmi::test

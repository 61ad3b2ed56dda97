/*
 * Tests the functions that answer questions about a warp without drawing: transforms between a
 * rectangle and a quadrangle, the corners and bounds they lead to, the part of the source that a
 * tile needs, and rotations about a point. Transforms are tested by a round trip, in which the
 * corners of the rectangle must land on the quadrangle that the transform was made from. The error
 * cases pass several bad arguments at once and thereby fix which check comes first.
 */
#include <olmi/warp.h>

#include "tests/support.h"

namespace olmi::test {

TEST(WarpQueries, TransformsTakeTheRectangleToTheQuadrangle) {
  // The first is a parallelogram, as both pairs of opposite sides agree: (90, 20) along the top
  // and the bottom. The second isn't, with (90, 20) against (93, 45).
  const double slanted[4][2] = {{3, 5}, {93, 25}, {103, 115}, {13, 95}},
               any[4][2] = {{3, 5}, {93, 25}, {80, 115}, {-13, 70}};
  const PixelRect roi{10, 20, 31, 41};
  double affine[2][3], bilinear[2][4], perspective[3][3];
  for (const auto& quad : {slanted, any}) {
    // Both arrays decay to pointers in the braced list, so this compares addresses, not corners.
    const bool fits = quad == slanted;
    double landed[4][2], bound[2][2];
    auto expectQuad = [&](int count) {
      for (int i = 0; i < count * 2; i++) EXPECT_NEAR(quad[i / 2][i % 2], landed[i / 2][i % 2], 1e-10) << i;
    };
    // The warning still comes with a usable transform, which takes the first three corners to
    // their places and misses the fourth.
    EXPECT_EQ(fits ? Ok : WarnQuadNotAffine, olmiGetAffineTransform(roi, quad, affine));
    EXPECT_EQ(Ok, olmiGetAffineQuad(roi, landed, affine));
    expectQuad(fits ? 4 : 3);
    EXPECT_EQ(Ok, olmiGetBilinearTransform(roi, quad, bilinear));
    EXPECT_EQ(Ok, olmiGetBilinearQuad(roi, landed, bilinear));
    expectQuad(4);
    EXPECT_EQ(Ok, olmiGetPerspectiveTransform(roi, quad, perspective));
    EXPECT_EQ(Ok, olmiGetPerspectiveQuad(roi, landed, perspective));
    expectQuad(4);
    EXPECT_EQ(Ok, olmiGetPerspectiveBound(roi, bound, perspective));
    // The first row holds the smallest coordinates and the second the largest. Both quadrangles
    // span 5 to 115 in y.
    EXPECT_NEAR(fits ? 3 : -13, bound[0][0], 1e-10);
    EXPECT_NEAR(5, bound[0][1], 1e-10);
    EXPECT_NEAR(fits ? 103 : 93, bound[1][0], 1e-10);
    EXPECT_NEAR(115, bound[1][1], 1e-10);
  }
}

TEST(WarpQueries, RefuseWhatIsNoQuadrangle) {
  const double identity[2][3] = {{1, 0, 0}, {0, 1, 0}}, crossed[4][2] = {{0, 0}, {9, 9}, {9, 0}, {0, 9}};
  double quad[4][2], bound[2][2] = {}, affine[2][3], bilinear[2][4], perspective[3][3];
  EXPECT_EQ(ErrNullPointer, olmiGetAffineQuad({-1, 0, 5, 5}, nullptr, identity));
  for (PixelRect bad : {PixelRect{-1, 0, 5, 5}, {0, -1, 5, 5}, {0, 0, 0, 5}, {0, 0, 5, 0}}) {
    EXPECT_EQ(ErrSize, olmiGetAffineBound(bad, bound, identity));
    // The quadrangle is crossed as well, but the rectangle is checked first.
    EXPECT_EQ(ErrSize, olmiGetPerspectiveTransform(bad, crossed, perspective));
  }
  EXPECT_EQ(ErrSingularTransform, olmiGetAffineBound({3, 4, 1, 5}, bound, identity));  // but there it is
  // Corners are pixel centres: 4 + 5 - 1 = 8.
  EXPECT_EQ(8, bound[1][1]);
  // A corner on the horizon.
  const double horizon[3][3] = {{1, 0, 0}, {0, 1, 0}, {1, 0, -4}};
  // The depth is x - 4, which is 0 at the rectangle's left corners.
  EXPECT_EQ(ErrSingularTransform, olmiGetPerspectiveQuad({4, 4, 5, 5}, quad, horizon));

  EXPECT_EQ(ErrBadQuad, olmiGetBilinearTransform({0, 0, 1, 5}, crossed, bilinear));
  const double trapezoid[4][2] = {{0, 0}, {9, 0}, {7, 9}, {2, 9}};
  // A rectangle of one row is an error of its own, ahead of the warning that a trapezoid would
  // get.
  EXPECT_EQ(ErrBadSrcRect, olmiGetAffineTransform({0, 0, 5, 1}, trapezoid, affine));
}

TEST(WarpQueries, ATileNeedsThisMuchOfTheSource) {
  const double identity[2][3] = {{1, 0, 0}, {0, 1, 0}}, twice[2][3] = {{2, 0, 0}, {0, 2, 0}},
               half[2][3] = {{0.5, 0, 0}, {0, 0.5, 0}}, none[2][3] = {}, far[2][3] = {{1e12, 0, 0}, {0, -1e12, 0}},
               away[2][3] = {{1, 0, 3e9}, {0, 1, -1e18}};
  // The identity takes columns 10 to 29 to themselves; one more on each side makes 9 to 30, which
  // is 22 wide. The result is then cut to the source of 100 by 100, and a tile that falls wholly
  // outside still gets a piece at the edge. Each error case has the later errors, too.
  struct {
    const double (*transform)[3];
    int direction;
    PixelPoint at;
    RoiSize tile;
    StatusCode status;
    PixelRect expected;
  } const cases[] = {
      {identity, WarpBackward, {10, 10}, {20, 20}, Ok, {9, 9, 22, 22}},
      {identity, WarpForward, {90, 90}, {20, 20}, Ok, {89, 89, 11, 11}},
      {identity, WarpBackward, {150, 0}, {10, 10}, Ok, {98, 0, 2, 11}},
      {twice, WarpBackward, {10, 10}, {20, 20}, Ok, {19, 19, 41, 41}},
      {half, WarpForward, {10, 10}, {20, 20}, Ok, {19, 19, 41, 41}},
      {far, WarpBackward, {1, 1}, {20, 20}, Ok, {0, 0, 100, 100}},  // beyond all integers
      {away, WarpBackward, {0, 0}, {10, 10}, Ok, {99, 0, 1, 1}},
      {none, 2, {-1, 0}, {0, 0}, ErrOutOfRange, {}},
      {none, 2, {0, 0}, {0, 0}, ErrSize, {}},
      {none, 2, {0, 0}, {9, 9}, ErrDirection, {}},
      {none, WarpForward, {0, 0}, {9, 9}, ErrSingularTransform, {}},
  };
  for (const auto& c : cases) {
    // Starts as zeros, which the error cases expect to find again.
    PixelRect roi{};
    EXPECT_EQ(c.status, olmiGetAffineSrcRoi({100, 100}, c.transform, c.direction, c.at, c.tile, &roi));
    const PixelRect& e = c.expected;
    EXPECT_TRUE(roi.x == e.x && roi.y == e.y && roi.width == e.width && roi.height == e.height)
        << &c - cases << ": " << roi.x << ", " << roi.y << ", " << roi.width << ", " << roi.height;
  }
}

TEST(WarpQueries, TurnsLeaveTheCentreInPlace) {
  double c[2][3];
  for (double angle : {0.0, 90.0, 180.0, 270.0, -270.0, 450.0, 33.3, -1e9, -1e-20}) {
    double x, y;
    ASSERT_EQ(Ok, olmiGetRotateShift(10, 20, angle, &x, &y));
    ASSERT_EQ(Ok, olmiGetRotateTransform(angle, x, y, c));
    // Multiples of 90 degrees must keep the centre without any rounding error. -1e-20 isn't one of
    // them, however close to 0.
    const bool exact = std::remainder(angle, 90) == 0;
    EXPECT_NEAR(10, c[0][0] * 10 + c[0][1] * 20 + c[0][2], exact ? 0 : 1e-13) << angle;
    EXPECT_NEAR(20, c[1][0] * 10 + c[1][1] * 20 + c[1][2], exact ? 0 : 1e-13) << angle;
    // The sine stands in the first row, so 90 degrees take (1, 0) to (0, -1), which is upwards in
    // an image. The tolerance is wide because -1e9 degrees are about -1.7e7 radians, where the
    // conversion loses digits.
    EXPECT_NEAR(std::sin(angle * M_PI / 180), c[0][1], 1e-6) << angle;
    EXPECT_EQ(c[0][0], c[1][1]);
    EXPECT_EQ(-c[0][1], c[1][0]);
  }
  // The null pointer would be an error, too, but the angle is checked before it.
  EXPECT_EQ(ErrOutOfRange, olmiGetRotateTransform(HUGE_VAL, 0, 0, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiGetRotateTransform(1, 0, 0, nullptr));
}

}  // namespace olmi::test

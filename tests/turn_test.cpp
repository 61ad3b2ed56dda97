/*
 * Turns pictures by multiples of 90 degrees through several kinds of warp and looks for each
 * source pixel at its computed place. Turn supplies the mapping, its inverse and the matching
 * corners. The lambda check draws with four interpolations and compares, and the lambdas passed to
 * it each call one kind of warp. They answer ErrInterpolation for a mode to be left out, and check
 * then goes on to the next one. A second test draws a rectangle whose corners are off by rounding
 * errors.
 */
#include <olmi/remap.h>

#include <array>
#include <functional>

#include "tests/warp.h"

namespace olmi::test {
namespace {

using Corners = double[4][2];

// Turns a picture about its centre, into an image that it just fills.
struct Turn {
  RoiSize src, dst;
  // Both hold the rows of x' = m0 x + m1 y + m2: c leads from source to destination, back from
  // destination to source.
  double c[2][3], back[2][3];

  // An odd number of quarters swaps the sides, so 37 x 28 becomes 28 x 37. One quarter then comes
  // to x' = y and y' = 36 - x, apart from a cosine of about 6e-17 where 0 is meant.
  Turn(RoiSize size, int quarters) : src(size), dst(size) {
    if (quarters % 2) std::swap(dst.width, dst.height);
    const double angle = quarters * M_PI / 2, cos = std::cos(angle), sin = std::sin(angle);
    // Fills one matrix so that the centre of one picture lands on the centre of the other. Pixel
    // centres have whole coordinates, so the centre of n pixels is (n - 1) / 2. The parameters c
    // and sin hide the outer names; cos is shared, being the same for an angle and its opposite.
    const auto about = [=](double(&c)[2][3], double sin, RoiSize from, RoiSize to) {
      const double x = (from.width - 1) / 2.0, y = (from.height - 1) / 2.0;
      c[0][0] = cos, c[0][1] = sin, c[0][2] = (to.width - 1) / 2.0 - cos * x - sin * y;
      c[1][0] = -sin, c[1][1] = cos, c[1][2] = (to.height - 1) / 2.0 + sin * x - cos * y;
    };
    // Negating the sine inverts the turn, and the two sizes have to change places with it.
    about(c, sin, src, dst), about(back, -sin, dst, src);
  }
  // The corners of the source, and where they go.
  std::array<Corners, 2> quads() const {
    std::array<Corners, 2> result;
    for (int i = 0; i < 4; i++) {
      // The corners run (0, 0), (w - 1, 0), (w - 1, h - 1), (0, h - 1): i % 3 is 0 for the first
      // and last, i / 2 for the first two.
      const double x = i % 3 ? src.width - 1 : 0, y = i / 2 ? src.height - 1 : 0;
      result[0][i][0] = x, result[0][i][1] = y;
      for (int k = 0; k < 2; k++) result[1][i][k] = c[k][0] * x + c[k][1] * y + c[k][2];
    }
    return result;
  }
};

// The cosine of a right angle isn't quite 0.
TEST(Turns, PicturesArriveWhole) {
  // The long side lets the tiny cosine act: 2999 * 6e-17 shifts a place by about 2e-13, which can
  // put a border pixel just outside the picture.
  for (const RoiSize size : {RoiSize{10, 10}, {37, 28}, {3000, 5}})
    for (int quarters = -4; quarters <= 5; quarters++) {
      const Turn turn(size, quarters);
      const auto quads = turn.quads();
      const PixelRect from{0, 0, size.width, size.height}, to{0, 0, turn.dst.width, turn.dst.height};
      TestImage<uint8_t> src(size.width, size.height, 1);
      // The turn maps pixels one to one, so walking through the source reaches the whole
      // destination too. A failed ASSERT leaves this lambda, not the test around it.
      const auto check = [&](const char* warp, const std::function<StatusCode(int, const TestImage<uint8_t>&)>& draw) {
        for (int interpolation : {InterNearest, InterLinear, InterCubicLagrange, InterCubic}) {
          TestImage<uint8_t> dst(to.width, to.height, 1);
          const StatusCode status = draw(interpolation, dst);
          if (status == ErrInterpolation) continue;
          ASSERT_EQ(Ok, status) << warp << ", " << quarters;
          for (int y = 0; y < size.height; y++)
            for (int x = 0; x < size.width; x++) {
              // Rounding takes the error of the cosine away again and gives the whole pixel.
              const int X = int(std::lround(turn.c[0][0] * x + turn.c[0][1] * y + turn.c[0][2])),
                        Y = int(std::lround(turn.c[1][0] * x + turn.c[1][1] * y + turn.c[1][2]));
              ASSERT_NEAR(src.at(x, y), dst.at(X, Y), interpolation == InterNearest ? 0 : 1)
                  << warp << ", interpolation " << interpolation << ", " << quarters << " quarters, " << size.width
                  << " x " << size.height << ", pixel " << x << ", " << y;
            }
        }
      };
      for (int direction : {WarpForward, WarpBackward}) {
        // A backward warp is given the matrix from destination to source, so both directions have
        // to draw the same picture.
        const auto& c = direction == WarpForward ? turn.c : turn.back;
        for (int depth : {0, 1})
          check(depth ? "perspective" : "affine", [&](int interpolation, const TestImage<uint8_t>& dst) {
            if (interpolation == InterCubicLagrange) return StatusCode(ErrInterpolation);
            // The third row is all 0 for the affine case. With (0, 0, 1) the perspective divisor
            // is 1 at each pixel, so the result must not change.
            const Request r{size,
                            turn.dst,
                            {{c[0][0], c[0][1], c[0][2]}, {c[1][0], c[1][1], c[1][2]}, {0, 0, 1.0 * depth}},
                            interpolation,
                            BorderTransparent,
                            direction};
            Plan plan(r, DataType8u, 1);
            return plan.status ? plan.status : draw(r, plan, 1, src.pixels, src.step, dst, {0, 0}, r.dst);
          });
        // The coefficient of x * y. At 1e-20 it isn't 0, yet moves a pixel of the 3000 x 5 picture
        // by no more than 2999 * 4 * 1e-20, about 1.2e-16.
        for (const double product : {0., 1e-20})
          check("bilinear", [&](int interpolation, const TestImage<uint8_t>& dst) {
            const double b[2][4] = {{product, c[0][0], c[0][1], c[0][2]}, {product, c[1][0], c[1][1], c[1][2]}};
            int bytes = 0;
            if (StatusCode error = olmiWarpBilinearGetBufferSize(size, from, to, direction, b, interpolation, &bytes))
              return error;
            std::vector<uint8_t> buffer(bytes);
            const auto warp = direction == WarpForward ? olmiWarpBilinear_8u_C1R : olmiWarpBilinearBack_8u_C1R;
            return warp(src.pixels, size, src.step, from, dst.pixels, dst.step, to, b, interpolation, buffer.data());
          });
      }
      // The same turn, once with exact corners in the source, once in the destination.
      const Turn inverse(turn.dst, -quarters);
      // taken[0] has the exact corners of the destination and taken[1] their computed places in
      // the source. The second pair below is therefore swapped, to keep source before destination.
      const auto taken = inverse.quads();
      for (const auto& [given, drawn] : {std::pair(quads[0], quads[1]), std::pair(taken[1], taken[0])}) {
        // Before C++20 a lambda can't capture structured bindings by themselves, hence the copies
        // made in the capture list.
        check("bilinear quadrangle", [&, given = given, drawn = drawn](int interpolation, const auto& dst) {
          int bytes = 0;
          if (StatusCode error = olmiWarpBilinearQuadGetBufferSize(size, from, given, to, drawn, interpolation, &bytes))
            return error;
          std::vector<uint8_t> buffer(bytes);
          return olmiWarpBilinearQuad_8u_C1R(src.pixels, size, src.step, from, given, dst.pixels, dst.step, to, drawn,
                                             interpolation, buffer.data());
        });
        for (int kind : {TransformAffine, TransformPerspective})
          check("quadrangle", [&, given = given, drawn = drawn](int interpolation, const auto& dst) {
            // The plan below is set up by a function for linear interpolation, so the other modes
            // are skipped.
            if (interpolation != InterLinear) return StatusCode(ErrInterpolation);
            int bytes = 0, initBytes = 0;
            olmiWarpQuadGetSize(size, given, turn.dst, drawn, kind, DataType8u, interpolation, BorderTransparent,
                                &bytes, &initBytes);
            // The plan lives inside block, which therefore has to last until the drawing call
            // returns.
            std::vector<uint8_t> block(bytes), buffer(64);
            auto* const plan = reinterpret_cast<WarpPlan*>(block.data());
            if (StatusCode error = olmiWarpQuadLinearInit(size, given, turn.dst, drawn, kind, DataType8u, 1,
                                                          BorderTransparent, nullptr, 0, plan))
              return error;
            return functions<uint8_t>(kind == TransformPerspective, interpolation, 1)(
                src.pixels, src.step, dst.pixels, dst.step, {0, 0}, turn.dst, plan, buffer.data());
          });
      }
    }
}

// The first side of the rectangle leads down, and a hair to the right.
TEST(Turns, RectanglesAreCoveredFromEdgeToEdge) {
  const TestImage<uint8_t> src(10, 10, 1), dst(10, 10, 1);
  const PixelRect all{0, 0, 10, 10};
  // The source's top side goes to the right side of the destination. The quadrangle spans -0.5 to
  // 9.5, the outer edges of the pixels, and two corners are off by about 2e-15 and 1e-16.
  const Corners from = {{0, 0}, {9, 0}, {9, 9}, {0, 9}},
                to = {{9.5, -0.5}, {9.500000000000002, 9.5}, {-0.5, 9.5}, {-0.5, -0.4999999999999999}};
  int bytes = 0;
  ASSERT_EQ(Ok, olmiWarpBilinearQuadGetBufferSize(src.roi(), all, from, all, to, InterNearest, &bytes));
  std::vector<uint8_t> buffer(bytes);
  ASSERT_EQ(Ok, olmiWarpBilinearQuad_8u_C1R(src.pixels, src.roi(), src.step, all, from, dst.pixels, dst.step, all, to,
                                            InterNearest, buffer.data()));
  for (int y = 0; y < 10; y++)
    for (int x = 0; x < 10; x++) {
      // Ten destination pixels span nine source steps, hence 0.9. The pixel x = 9, y = 0 gives
      // 0.45 for both, so it shows source pixel (0, 0); y = 9 gives 8.55 and column 9.
      const int column = int(std::lround((y + 0.5) * 0.9)), row = int(std::lround((9.5 - x) * 0.9));
      if (x != 4 && y != 4 && x != 5 && y != 5) EXPECT_EQ(src.at(column, row), dst.at(x, y)) << x << ", " << y;
    }
}

}  // namespace
}  // namespace olmi::test

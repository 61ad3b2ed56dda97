// Warps by their plans, and every pixel by the plainest formula.
#pragma once

#include <olmi/warp.h>

#include "tests/support.h"

namespace olmi::test {

// Builds a warp plan from a request, draws through it, and compares each destination pixel with a
// value worked out here in double precision. A Request goes into a Plan, which asks for the sizes,
// allots the memory and initialises the plan; draw() then allots the work buffer and calls the
// function that the tables give for the request's interpolation and channel count. check() runs
// this path for one pixel type and recomputes the image from the same Request. Plan and draw()
// must get the same request, pixel type and channel count, since a function refuses a plan made
// for others.
template <class T>
using Work = StatusCode (*)(const T*, int, T*, int, PixelPoint, RoiSize, const WarpPlan*, uint8_t*);

// The working functions of a type, by interpolation and channels.
template <class T>
struct Functions {
  int type;
  Work<T> affine[3][3], perspective[3][3];

  // Takes 1, 3 or 4 channels, which give columns 0, 1 and 2 in the order of LAYOUTS. An
  // interpolation that is neither nearest nor linear counts as cubic.
  Work<T> operator()(bool isPerspective, int interpolation, int channels) const {
    const int kind = interpolation == InterNearest ? 0 : interpolation == InterLinear ? 1 : 2;
    return (isPerspective ? perspective : affine)[kind][channels == 1 ? 0 : channels - 2];
  }
};
#define LAYOUTS(name, type) \
  { olmiWarp##name##_##type##_C1R, olmiWarp##name##_##type##_C3R, olmiWarp##name##_##type##_C4R }
#define KINDS(name, type) \
  { LAYOUTS(name##Nearest, type), LAYOUTS(name##Linear, type), LAYOUTS(name##Cubic, type) }
#define FUNCTIONS(type) \
  { DataType##type, KINDS(Affine, type), KINDS(Perspective, type) }
// The general template serves double and holds null pointers for perspective, so checkTypes() must
// keep double away from perspective requests.
template <class T>
inline const Functions<T> functions{DataType64f, KINDS(Affine, 64f), {}};
template <>
inline const Functions<uint8_t> functions<uint8_t> = FUNCTIONS(8u);
template <>
inline const Functions<uint16_t> functions<uint16_t> = FUNCTIONS(16u);
template <>
inline const Functions<int16_t> functions<int16_t> = FUNCTIONS(16s);
template <>
inline const Functions<float> functions<float> = FUNCTIONS(32f);
#undef LAYOUTS
#undef KINDS
#undef FUNCTIONS

// An affine one has no third row.
using Transform = double[3][3];

struct Request {
  RoiSize src, dst;
  Transform transform;
  int interpolation;
  int border;
  int direction = WarpBackward;
  int smoothEdge = 0;
  double B = 0, C = 0.5;
  PixelRect region = olmiWarpGetRectInfinite();

  // Aggregate initialisation leaves zeros in a third row that isn't given, so a perspective
  // transform needs a nonzero last element to be taken for one.
  bool isPerspective() const { return transform[2][2] != 0; }
};
// Not every type can hold these: as uint8_t they become 40, 7, 255 and 0, for 40.5 is a tie and
// goes to the even number.
inline constexpr double borderValue[4] = {40.5, 7, 300, -2};

// A plan in a block of exactly the reported size, which begins anywhere.
struct Plan {
  Plan(const Request& r, int type, int channels) {
    int planSize = 0, initSize = 0;
    const bool isPerspective = r.isPerspective();
    sized = isPerspective ? olmiWarpPerspectiveGetSize(r.src, r.region, r.dst, type, r.transform, r.interpolation,
                                                       r.direction, r.border, &planSize, &initSize)
                          : olmiWarpAffineGetSize(r.src, r.dst, type, r.transform, r.interpolation, r.direction,
                                                  r.border, &planSize, &initSize);
    // Warnings still deliver the sizes. After an error, which is negative, 4096 bytes let the
    // initialisation run all the same and report its own status. The extra byte makes up for the
    // shift in operator WarpPlan*.
    block.resize(sized < 0 ? 4096 : planSize + 1);
    // Lives only as long as the constructor, so a cubic plan must not need it when drawing.
    std::vector<uint8_t> init(sized < 0 ? 1 : initSize);
    if (r.interpolation == InterCubic) {
      status = isPerspective
                   ? olmiWarpPerspectiveCubicInit(r.src, r.region, r.dst, type, r.transform, r.direction, channels, r.B,
                                                  r.C, r.border, borderValue, r.smoothEdge, *this, init.data())
                   : olmiWarpAffineCubicInit(r.src, r.dst, type, r.transform, r.direction, channels, r.B, r.C, r.border,
                                             borderValue, r.smoothEdge, *this, init.data());
      return;
    }
    const bool nearest = r.interpolation == InterNearest;
    const auto affine = nearest ? olmiWarpAffineNearestInit : olmiWarpAffineLinearInit;
    const auto perspective = nearest ? olmiWarpPerspectiveNearestInit : olmiWarpPerspectiveLinearInit;
    status = isPerspective ? perspective(r.src, r.region, r.dst, type, r.transform, r.direction, channels, r.border,
                                         borderValue, r.smoothEdge, *this)
                           : affine(r.src, r.dst, type, r.transform, r.direction, channels, r.border, borderValue,
                                    r.smoothEdge, *this);
  }
  // Skipping one byte of an aligned allocation gives the plan an odd address.
  operator WarpPlan*() { return reinterpret_cast<WarpPlan*>(block.data() + 1); }

  std::vector<uint8_t> block;
  StatusCode sized, status;
};

template <class T>
StatusCode draw(const Request& r, Plan& plan, int channels, const T* src, int srcStep, const TestImage<T>& dst,
                PixelPoint at, RoiSize size) {
  int bytes = 0;
  const StatusCode status = olmiWarpGetBufferSize(plan, size, &bytes);
  // EXPECT and not ASSERT, because a fatal assertion needs a function that returns void.
  EXPECT_TRUE(status == Ok || status == WarnRoiClipped);
  std::vector<uint8_t> buffer(bytes);
  // Steps count bytes and columns count pixels, hence the casts there and back. The function gets
  // the address of the tile's first pixel, not of the image's.
  T* first = reinterpret_cast<T*>(reinterpret_cast<char*>(dst.pixels) + at.y * dst.step) + at.x * channels;
  return functions<T>(r.isPerspective(), r.interpolation, channels)(src, srcStep, first, dst.step, at, size, plan,
                                                                    buffer.data());
}

// The cubic filters by distance.
inline double weight(double d, double B, double C) {
  // With B = 0 and C = 0.5 this gives 1 at distance 0, 0 at 1 and -0.0625 at 1.5, so whole
  // positions return the source pixel itself. With B = 1 and C = 0 it gives 4/6 at 0 and 1/6 at 1,
  // which blurs even there.
  d = std::fabs(d);
  if (d < 1) return ((12 - 9 * B - 6 * C) * d * d * d + (-18 + 12 * B + 6 * C) * d * d + 6 - 2 * B) / 6;
  if (d >= 2) return 0;
  return ((-B - 6 * C) * d * d * d + (6 * B + 30 * C) * d * d + (-12 * B - 48 * C) * d + 8 * B + 24 * C) / 6;
}

// Every pixel by the plainest formula. The source lies in an image with one more pixel on each side, which only flags
// allow to read.
template <class T>
void check(const Request& r, int channels) {
  // The direction isn't looked at: the formula below takes the transform as leading from
  // destination to source, so requests must keep WarpBackward.
  const Functions<T>& f = functions<T>;
  TestImage<T> around(r.src.width + 2, r.src.height + 2, channels, sizeof(T)), dst(r.dst.width, r.dst.height, channels);
  const T* src = reinterpret_cast<const T*>(reinterpret_cast<const char*>(around.pixels) + around.step) + channels;
  Plan plan(r, f.type, channels);
  ASSERT_EQ(Ok, plan.sized);
  ASSERT_EQ(Ok, plan.status);
  ASSERT_EQ(Ok, draw(r, plan, channels, src, around.step, dst, {0, 0}, r.dst));

  const bool cubic = r.interpolation == InterCubic, all = (r.border & 0xf0) == 0xf0;
  const int kind = r.border & 15, w = r.src.width, h = r.src.height;
  const bool constant = kind == BorderConst && !all, before = cubic && (all || kind == BorderTransparent);
  // How far beyond the outermost pixel centres a point still counts as drawn. Only a constant
  // border has something to mix in there, as far as the filter's radius goes.
  const double reach = !constant ? 0 : r.interpolation == InterNearest ? 0.5 : r.interpolation == InterLinear ? 1 : 2;
  // The first and last columns and rows that may be read. With w = 9, right is 8, or 9 if the flag
  // allows the neighbour. The left and top flags count for fewer borders than the right and bottom
  // ones, which need only a cubic filter.
  const int left = -(before && r.border & BorderInMemLeft), top = -(before && r.border & BorderInMemTop);
  const int right = w - !(cubic && r.border & BorderInMemRight), bottom = h - !(cubic && r.border & BorderInMemBottom);
  auto pixel = [&](int x, int y, int channel) -> double {
    if (constant && (x < left || x > right || y < top || y > bottom)) {
      const double value = borderValue[channel];
      if constexpr (std::is_integral_v<T>)
        return std::clamp<double>(std::rint(value), std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
      else
        return value;
    }
    return around.at((std::clamp(x, left, right) + 1) * channels + channel, std::clamp(y, top, bottom) + 1);
  };
  for (int y = 0; y < r.dst.height; y++)
    for (int i = 0; i < r.dst.width * channels; i++) {
      const int x = i / channels, channel = i % channels;
      const Transform& t = r.transform;
      const double depth = r.isPerspective() ? t[2][0] * x + t[2][1] * y + t[2][2] : 1;
      const double X = (t[0][0] * x + t[0][1] * y + t[0][2]) / depth, Y = (t[1][0] * x + t[1][1] * y + t[1][2]) / depth;
      const T got = dst.at(i, y);
      const bool drawn =
          (kind == BorderReplicate && !all) || (X >= -reach && X <= w - 1 + reach && Y >= -reach && Y <= h - 1 + reach);
      // Column -9 lies outside whatever the flags say, so pixel() returns the border's value as
      // the type stores it. Other borders leave undrawn pixels as they were.
      double expected = kind == BorderConst ? pixel(-9, -9, channel) : dst.was(i, y), tolerance = 0;
      if (!drawn && kind == BorderConst && all) continue;  // the border's value, which pixel() doesn't give here
      if (drawn && r.interpolation == InterNearest) {
        // The clamp matters at the very end of the reach: with w = 37, X = 36.5 rounds to column
        // 37, which must become 36.
        const int column = std::clamp<int>(std::floor(X + 0.5), 0, w - 1);
        expected = pixel(column, std::clamp<int>(std::floor(Y + 0.5), 0, h - 1), channel);
      } else if (drawn) {
        expected = 0;
        const int column = int(std::floor(X)), row = int(std::floor(Y));
        for (int j = -1; j <= 2; j++)
          for (int k = -1; k <= 2; k++) {
            auto axis = [&](double d) { return cubic ? weight(d, r.B, r.C) : std::max(0.0, 1 - std::fabs(d)); };
            const double both = axis(X - column - k) * axis(Y - row - j);
            // Skipping zero weights keeps an infinite or NaN neighbour from spoiling the sum,
            // since zero times either is NaN.
            if (both != 0) expected += both * pixel(column + k, row + j, channel);
          }
        tolerance = 1e-2 * (sizeof(T) == 8 ? 1e-9 : sizeof(T) == 2 ? 5 : 1);
        if constexpr (std::is_integral_v<T>) {
          // Negative cubic weights can carry the sum past the type's range. It isn't rounded here;
          // the half added to the tolerance covers that.
          expected = std::clamp<double>(expected, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
          tolerance += 0.5;
        }
      }
      if constexpr (sizeof(T) == 4) tolerance += 1e-6 * std::fabs(expected);
      // Written with a negated comparison so that a lone NaN counts as a difference. Equal
      // infinities get in here too, as their difference is NaN, but then pass ASSERT_EQ.
      if (!(std::fabs(got - expected) <= tolerance) && !(got != got && expected != expected))
        ASSERT_EQ(expected, got) << "pixel " << x << ", " << y << ", channel " << channel << " of " << channels
                                 << ", interpolation " << r.interpolation << ", border " << std::hex << r.border;
    }
  dst.expectGapsUntouched();
}

template <class T>
void checkLayouts(const Request& r) {
  // A fatal failure leaves only check(), so the other channel counts still run.
  for (int channels : {1, 3, 4}) check<T>(r, channels);
}
inline void checkTypes(const Request& r) {
  checkLayouts<uint8_t>(r), checkLayouts<uint16_t>(r), checkLayouts<int16_t>(r), checkLayouts<float>(r);
  if (!r.isPerspective()) checkLayouts<double>(r);
}

}  // namespace olmi::test

/*
 * Checks remapping, affine warping, resizing and filtering of volumes against slow models that
 * compute one voxel at a time. TestVolume offers the same voxels as one block and as an array of
 * planes, and most drawing tests use both forms. Remaps and warps share expectSampled, which takes
 * a function from a destination voxel to its source position. Resizes have their own model,
 * ResizeTaps with isResized, since their rounding is pinned more closely. The remaining tests fix
 * edge cases, buffer sizes and the order in which arguments are checked.
 */
#include <olmi/volume.h>

#include <cfenv>

#include "tests/support.h"

namespace olmi::test {
namespace {

// Planes in one block, as an image whose rows stand plane after plane, and an array that names them in any order.
template <class T>
struct TestVolume {
  TestVolume(VolumeSize size) : size(size), rows(size.width, size.height * size.depth, 1) {
    // Steps count bytes and pointers count elements, hence the division.
    for (int z = 0; z < size.depth; z++) planes.push_back(rows.pixels + z * planeStep() / int(sizeof(T)));
  }
  int planeStep() const { return rows.step * size.height; }
  // Goes by the block and not by planes, so a test may reorder or clear those pointers and still
  // read the voxels.
  T at(int x, int y, int z) const { return rows.at(x, z * size.height + y); }
  VolumeSize size;
  TestImage<T> rows;
  std::vector<T*> planes;
};

// A cubic weight, by the formula of each interpolation.
double cubicWeight(int interpolation, double d) {
  // The weight of a voxel at distance d, which mustn't be negative. The Lagrange and InterCubic
  // curves are 1 at 0 and 0 at 1, so whole positions return the voxel itself. The B-spline blends
  // even there, with 1/6, 2/3 and 1/6.
  const double e = 2 - d;
  if (d >= 2) return 0;
  if (interpolation == InterCubicLagrange)
    return d < 1 ? 1 + d * (-0.5 + d * (d / 2 - 1)) : 1 + d * (-11 / 6. + d * (1 - d / 6));
  if (interpolation == InterCubicBSpline) return d < 1 ? 2 / 3. + d * d * (d / 2 - 1) : e * e * e / 6;
  // The remaining two modes are one family of curves with parameters B and C. With B = 0.5 the
  // weights at a whole position are 1/12, 5/6 and 1/12.
  const double B = interpolation == InterCubic ? 0 : 0.5, C = interpolation == InterCubic ? 0.5 : 0.3;
  return (d < 1 ? ((12 - 9 * B - 6 * C) * d + 12 * B + 6 * C - 18) * d * d + 6 - 2 * B
                : ((-(B + 6 * C) * d + 6 * B + 30 * C) * d - 12 * B - 48 * C) * d + 8 * B + 24 * C) /
         6;
}

template <class T>
double sampled(const TestVolume<T>& v, const double (&at)[3], int interpolation) {
  const int size[] = {v.size.width, v.size.height, v.size.depth};
  // Halves go to the even neighbour in the default rounding mode, so 2.5 takes voxel 2.
  if (interpolation == InterNearest)
    return v.at(int(std::nearbyint(at[0])), int(std::nearbyint(at[1])), int(std::nearbyint(at[2])));
  int tap[3][4];
  double weight[3][4];
  for (int a = 0; a < 3; a++)
    for (int k = 0; k < 4; k++) {
      // The cast rounds down because positions are only sampled when they aren't negative. At 3.25
      // the taps are 2 to 5, at distances 1.25, 0.25, 0.75 and 1.75.
      const int place = int(at[a]) - 1 + k;
      const double d = std::fabs(at[a] - place);
      // A tap beyond a face repeats the voxel on the face, but keeps the weight of its real
      // distance.
      tap[a][k] = std::clamp(place, 0, size[a] - 1);
      weight[a][k] = interpolation == InterLinear ? std::max(0., 1 - d) : cubicWeight(interpolation, d);
    }
  double sum = 0;
  // The digits of i in base 4 choose the tap on each axis: 27 is tap 3 in x, 2 in y and 1 in z.
  for (int i = 0; i < 64; i++)
    sum += weight[0][i % 4] * weight[1][i / 4 % 4] * weight[2][i / 16] *
           v.at(tap[0][i % 4], tap[1][i / 4 % 4], tap[2][i / 16]);
  // Cubic weights can be negative and overshoot, so whole types are clamped. The value isn't
  // rounded; the caller's tolerance allows for that.
  return std::is_integral_v<T> ? std::clamp<double>(sum, 0, std::numeric_limits<T>::max()) : sum;
}

constexpr VolumeSize small{14, 9, 7}, drawn{70, 4, 3};
const int interpolations[] = {InterNearest,      InterLinear, InterCubicLagrange,
                              InterCubicBSpline, InterCubic,  InterCubicB05C03};

// Every voxel lies where position(x, y, z) says, or is left alone.
template <class T, class Position>
void expectSampled(const TestVolume<T>& src, const TestVolume<T>& dst, int interpolation, const Position& position) {
  // For whole types T(-1) is the largest value. Rounding takes 0.5, and the rest grows with the
  // range: the bound is about 0.55 for bytes and 7.07 for 16 bits.
  const double error = interpolation == InterNearest ? 0 : std::is_integral_v<T> ? 0.52 + 1e-4 * T(-1) : 0.1;
  for (int z = 0; z < drawn.depth; z++)
    for (int y = 0; y < drawn.height; y++)
      for (int x = 0; x < drawn.width; x++) {
        const auto [u, v, w] = position(x, y, z);
        const double at[] = {u, v, w};
        // The lower bound of 1 in x belongs to the regions of the callers, which start at x = 1.
        // Changing one means changing the other.
        const bool inside =
            u >= 1 && u <= small.width - 1 && v >= 0 && v <= small.height - 1 && w >= 0 && w <= small.depth - 1;
        // The source is sampled only for positions inside; the others are compared exactly with
        // what the image held before.
        ASSERT_NEAR(inside ? sampled(src, at, interpolation) : dst.rows.was(x, z * drawn.height + y), dst.at(x, y, z),
                    inside ? error : 0)
            << "interpolation " << interpolation << " at " << u << ", " << v << ", " << w;
      }
  dst.rows.expectGapsUntouched();
}

struct Place {
  double x, y, z;
};

template <class T>
void checkRemap(StatusCode (*block)(const T*, VolumeSize, int, int, VolumeCuboid*, const float*, const float*,
                                    const float*, int, int, T*, int, int, VolumeSize, int),
                StatusCode (*planes)(const T* const[], VolumeSize, int, VolumeCuboid*, const float* const[],
                                     const float* const[], const float* const[], int, T* const[], int, VolumeSize,
                                     int)) {
  const TestVolume<T> src(small);
  TestVolume<float> x(drawn), y(drawn), z(drawn);
  for (int i = 0; i < drawn.width; i++)
    for (int j = 0; j < drawn.height * drawn.depth; j++) {
      // The ranges go past the region on both sides of each axis: x runs from 0 to 14.75, y from
      // -0.5 to 9.4 and z from -0.25 to about 6.82. Quarter steps in x also hit whole voxels and
      // halves.
      x.rows.set(i, j, float(random()() % 60) / 4), y.rows.set(i, j, float(random()() % 100) / 10 - 0.5f);
      z.rows.set(i, j, float(random()() % 100) / 14 - 0.25f);
    }
  for (const int interpolation : interpolations) {
    const auto position = [&](int i, int j, int k) -> Place { return {x.at(i, j, k), y.at(i, j, k), z.at(i, j, k)}; };
    TestVolume<T> dst(drawn), other(drawn);
    // Larger than the volume on purpose. The call cuts the region in place, so its depth of 99
    // must read 7 afterwards, and the second call gets the region already cut.
    VolumeCuboid region{1, 0, 0, 99, 99, 99};
    ASSERT_EQ(Ok, block(src.rows.pixels, small, src.rows.step, src.planeStep(), &region, x.rows.pixels, y.rows.pixels,
                        z.rows.pixels, x.rows.step, x.planeStep(), dst.rows.pixels, dst.rows.step, dst.planeStep(),
                        drawn, interpolation));
    EXPECT_EQ(small.depth, region.depth);
    expectSampled(src, dst, interpolation, position);
    ASSERT_EQ(Ok, planes(src.planes.data(), small, src.rows.step, &region, x.planes.data(), y.planes.data(),
                         z.planes.data(), x.rows.step, other.planes.data(), other.rows.step, drawn, interpolation));
    expectSampled(src, other, interpolation, position);
  }
}

TEST(VolumeRemap, TakesVoxelsFromAnywhere) {
  checkRemap<uint8_t>(olmrRemap_8u_C1V, olmrRemap_8u_C1PV);
  checkRemap<uint16_t>(olmrRemap_16u_C1V, olmrRemap_16u_C1PV);
  checkRemap<float>(olmrRemap_32f_C1V, olmrRemap_32f_C1PV);
}

// A caller may have invalid operations trapped in its own code.
TEST(VolumeRemap, DoesntTrap) {
  const TestVolume<uint16_t> src(small);
  // 1e12 doesn't fit an int, and converting it would raise the invalid operation. The same array y
  // serves as the third coordinate too.
  const float x[] = {1e12f, 2}, y[] = {1, 1};
  uint16_t dst[] = {7, 7};
  VolumeCuboid region{0, 0, 0, small.width, small.height, small.depth};
  // Flags left from earlier work are cleared before trapping begins, and trapping ends before the
  // expectations run.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID);
  olmrRemap_16u_C1V(src.rows.pixels, small, src.rows.step, src.planeStep(), &region, x, y, y, 8, 8, dst, 4, 4,
                    {2, 1, 1}, InterLinear);
  fedisableexcept(FE_ALL_EXCEPT);
  // The position outside the region leaves its voxel alone, while its neighbour is still drawn.
  EXPECT_EQ(7, dst[0]);
  EXPECT_EQ(src.at(2, 1, 1), dst[1]);
}

// An image may have rows that aren't whole elements apart.
TEST(VolumeRemap, TakesOnePlaneAsAnImage) {
  // With a step of 3 bytes the second row starts at byte 3, so its second pixel is bytes 5 and 6.
  // In little-endian order these are 0x34 and 0x12.
  const uint16_t rows[] = {0, 0, 0x3400, 0x12};
  // The same 1 is the third coordinate, beyond the only plane, and yet the pixel is drawn.
  const float at[] = {1};
  uint16_t dst[] = {0};
  VolumeCuboid region{0, 0, 0, 2, 2, 1};
  EXPECT_EQ(Ok,
            olmrRemap_16u_C1V(rows, {2, 2, 1}, 3, 0, &region, at, at, at, 4, 4, dst, 2, 2, {1, 1, 1}, InterNearest));
  EXPECT_EQ(0x1234, *dst);
}

TEST(VolumeWarpAffine, MovesTurnsAndShears) {
  // x' = 5 x + 3, y' = y / 2 + z / 4, z' = z / 2
  const double transform[3][4] = {{5, 0, 0, 3}, {0, 0.5, 0.25, 0}, {0, 0, 0.5, 0}};
  const TestVolume<uint16_t> src(small);
  for (const int interpolation : interpolations) {
    TestVolume<uint16_t> dst(drawn);
    // Starting at x = 1 makes destination columns before 8 stay untouched, since column 8 is where
    // 5 x + 3 puts voxel 1.
    VolumeCuboid region{1, 0, 0, 13, 9, 7};
    ASSERT_EQ(Ok, olmrWarpAffine_16u_C1PV(src.planes.data(), small, src.rows.step, &region, dst.planes.data(),
                                          dst.rows.step, {0, 0, 0, drawn.width, drawn.height, drawn.depth}, transform,
                                          interpolation, nullptr));
    // The inverse of the transform. Voxel (8, 1, 1) comes from (1, 1, 2), and forwards that gives
    // 5 + 3, 1/2 + 2/4 and 2/2 again.
    expectSampled(src, dst, interpolation, [](int x, int y, int z) -> Place {
      return {(x - 3) / 5., 2 * (y - z / 2.), 2. * z};
    });
  }
}

TEST(VolumeWarpAffine, ChecksArgumentsInOrder) {
  // The matrix flat is refused before the region is looked at, while fallen, whose first two rows
  // are equal, gets past that point and is refused later.
  const double still[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}, flat[3][4] = {{1, 0, 0, 0}, {1, 0, 0, 0}},
               cyclic[3][4] = {{0, 1, 0, 0}, {0, 0, 1, 0}, {1, 0, 0, 0}},
               fallen[3][4] = {{0, 1, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  uint8_t voxels[64] = {};
  const VolumeCuboid all{0, 0, 0, 4, 4, 4};
  const auto warp = [&](VolumeSize size, VolumeCuboid* region, const double(*c)[4], int interpolation) {
    return olmrWarpAffine_8u_C1V(voxels, size, 4, 16, region, voxels, 4, 16, all, c, interpolation, voxels);
  };
  VolumeCuboid region{0, 0, 0, 9, 9, 9}, none{0, 0, 0, 0, 1, 1}, far{4, 0, 0, 1, 1, 1};
  // The calls combine errors, and the one expected is the one checked first: pointers, sizes, the
  // first check of the transform, interpolation, then a region outside the volume.
  EXPECT_EQ(ErrNullPointer, warp({0, 4, 4}, nullptr, still, InterLinear));
  EXPECT_EQ(ErrSize, warp({4, 4, 4}, &none, flat, 3));
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &far, flat, 3));
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &far, cyclic, 3));
  EXPECT_EQ(ErrInterpolation, warp({4, 4, 4}, &far, still, 3));
  EXPECT_EQ(WarnVoiOutside, warp({4, 4, 4}, &far, fallen, InterLinear));
  // The same matrix as in the line before, now with a region that meets the volume, so the later
  // check of the determinant is reached.
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &region, fallen, InterLinear));
  EXPECT_EQ(4, region.depth) << "the region is cut before the determinant is known";
  EXPECT_EQ(ErrInterpolation, warp({4, 4, 1}, &region, still, InterCubicBSpline)) << "one plane is an image";
  int size = 7;
  // Here a volume of several planes needs no buffer, so 0 replaces the 7. A single plane is drawn
  // as an image, and its size is asked for anew.
  EXPECT_EQ(Ok, olmrWarpAffineGetBufSize({4, 4, 4}, all, all, still, 1, InterLinear, &size));
  EXPECT_EQ(0, size);
  EXPECT_EQ(Ok, olmrWarpAffineGetBufSize({4, 4, 1}, all, all, still, 1, InterLinear, &size));
  std::vector<uint8_t> buffer(size), moved(16);
  for (int i = 0; i < 16; i++) voxels[i] = uint8_t(i);
  region = all;
  // With one plane the plane step is 0, and the identity must copy the 16 bytes unchanged.
  EXPECT_EQ(Ok, olmrWarpAffine_8u_C1V(voxels, {4, 4, 1}, 4, 0, &region, moved.data(), 4, 0, all, still, InterNearest,
                                      buffer.data()));
  EXPECT_EQ(0, std::memcmp(voxels, moved.data(), 16));
}

// ---- resizes

struct Scaled {
  // A source place p along the axis goes to p * factor + shift, counted from the edges of voxels
  // rather than their centres.
  double factor, shift;
};
struct ResizeCase {
  VolumeSize size;
  // written is the part of to that the resized part of from covers; voxels outside it have to keep
  // their values.
  VolumeCuboid from, to, written;
  Scaled axis[3];
};
// In the first case the source is 6 planes deep although from asks for 9, so 6 * 2.5 = 15 planes
// are written. In the fourth, x from 2 to 6 goes to 23 to 75, which to cuts to 25 to 75.
const ResizeCase resizes[] = {
    {{37, 5, 6}, {0, 0, 0, 37, 5, 9}, {0, 0, 0, 80, 17, 17}, {0, 0, 0, 74, 15, 15}, {{2, 0}, {3, 0}, {2.5, 0}}},
    {{70, 6, 5}, {0, 0, 0, 99, 99, 99}, {0, 0, 0, 71, 7, 6}, {0, 0, 0, 70, 6, 5}, {{1, 0}, {1, 0}, {1, 0}}},
    {{70, 30, 20},
     {5, 6, 2, 60, 20, 16},
     {3, 2, 1, 40, 9, 4},
     {4, 4, 1, 39, 7, 4},
     {{0.7, 0.3}, {0.45, 0.9}, {0.2, 1}}},
    {{9, 8, 7}, {2, 2, 2, 4, 4, 4}, {25, 8, 3, 60, 70, 9}, {25, 24, 3, 50, 48, 9}, {{13, -3}, {12, 0}, {5, -9.5}}},
    {{1, 2, 3}, {0, 0, 0, 1, 2, 3}, {0, 0, 0, 31, 19, 13}, {0, 0, 0, 30, 18, 12}, {{30, 0}, {9, 0}, {4, 0}}},
    {{3, 1, 2}, {0, 0, 0, 3, 1, 2}, {0, 0, 0, 90, 9, 9}, {0, 0, 0, 75, 9, 9}, {{25, 0.4}, {9, 0}, {4, 0.5}}},
    {{2, 3, 1}, {0, 0, 0, 2, 3, 1}, {0, 0, 0, 20, 4, 5}, {0, 0, 0, 16, 3, 4}, {{8, 0}, {0.9, 0}, {4, 0}}}};

// What a voxel's place along one axis means in the source.
struct ResizeTaps {
  int nearest, place[4];
  double weight[4];
  int levels;     // the second middle tap's weight, in 14 bits
  bool isInside;  // all taps
  // Takes the length of the whole volume and not of the source cuboid: the cuboid limits what is
  // drawn, but taps may read beyond it.
  ResizeTaps(int length, const Scaled& s, int at, int interpolation) {
    // The centre of the voxel taken back to the source. With factor 2 and no shift, voxel 3 gives
    // 3.5 / 2 - 0.5 = 1.25.
    const double position = std::fma(at + 0.5, 1 / s.factor, -s.shift / s.factor - 0.5), index = std::floor(position);
    const int reach = interpolation == InterLinear ? 0 : 1;
    // The small amount taken off sends a tie to the lower voxel: at 0.5 the sum is just under 1
    // and gives 0.
    nearest = int(position + 0.5 - 1e-10);
    // For a length of 5 linear needs an index from 0 to 3, and a cubic, with one more tap on each
    // side, from 1 to 2.
    isInside = index >= reach && index + 1 + reach < length;
    // The fraction is cut off to steps of 1/16384, so 0.25 is 4096. The 1e-7 keeps a fraction that
    // rounding left just below a step from losing that step.
    levels = int(std::fma(position - index, 16384, 1e-7));
    for (int k = 0; k < 4; k++) {
      // For a fraction of 0.25 the distances are 1.25, 0.25, 0.75 and 1.75. They are taken before
      // the places are clamped, so the weights stay the same beside a face.
      const double d = std::fabs(position - index + 1 - k);
      place[k] = std::clamp(int(index) - 1 + k, 0, length - 1);
      weight[k] = interpolation == InterLinear ? std::max(0., 1 - d) : cubicWeight(interpolation, d);
    }
  }
};

// Blends in 14-bit fixed point. From 10 to 20 with weight 4096, a shift of 14 rounds 12.5 up to
// 13, and a shift of 8 gives 800, which is 12.5 with 6 more bits.
int mixed(int a, int b, int weight, int shift) { return ((a << 14) + (b - a) * weight + (1 << (shift - 1))) >> shift; }
// Bytes have 6 more bits between the passes, but none beside the faces.
int resizedLinearly(const TestVolume<uint8_t>& v, const ResizeTaps& x, const ResizeTaps& y, const ResizeTaps& z) {
  // Beside a face of x or y the planes come back as plain bytes, so the last pass has no extra
  // bits to remove.
  const bool isEdge = !x.isInside || !y.isInside;
  const auto plane = [&](int k) {
    const auto row = [&](int j, int shift) {
      return mixed(v.at(x.place[1], y.place[j], z.place[k]), v.at(x.place[2], y.place[j], z.place[k]), x.levels, shift);
    };
    // Outside the inner range both middle taps are clamped to the same row, so a single row
    // blended in x is enough. If x is outside as well, its two voxels are the same one and the
    // blend returns it.
    if (!y.isInside) return row(1, 14);
    if (!x.isInside)
      return mixed(v.at(x.place[1], y.place[1], z.place[k]), v.at(x.place[1], y.place[2], z.place[k]), y.levels, 14);
    // Both rows carry 6 extra bits. The pass in y keeps them for a pass in z, and removes them
    // with a shift of 20 if none follows.
    return mixed(row(1, 8), row(2, 8), y.levels, z.isInside ? 14 : 20);
  };
  return z.isInside ? mixed(plane(1), plane(2), z.levels, isEdge ? 14 : 20) : plane(1);
}

// Whether a voxel is what its neighbours in the source make of it.
template <class T>
bool isResized(T got, const TestVolume<T>& src, const ResizeTaps& x, const ResizeTaps& y, const ResizeTaps& z,
               int interpolation) {
  // Nearest and linear bytes are known exactly; the rest is compared with a sum in double.
  if (interpolation == InterNearest) return got == src.at(x.nearest, y.nearest, z.nearest);
  if constexpr (std::is_same_v<T, uint8_t>)
    if (interpolation == InterLinear) return got == resizedLinearly(src, x, y, z);
  double sum = 0;
  for (int n = 0; n < 64; n++)
    if (const double weight = x.weight[n % 4] * y.weight[n / 4 % 4] * z.weight[n / 16]; weight != 0)
      sum += weight * src.at(x.place[n % 4], y.place[n / 4 % 4], z.place[n / 16]);
  if constexpr (!std::is_integral_v<T>) return std::fabs(got - sum) < 1e-3;
  // Away from the faces of x and y a whole result is cut off, and beside them it is rounded: 99.6
  // gives 99 in one place and 100 in the other. The error allows for sums made in float and grows
  // with the value.
  const double exact = sum + (x.isInside && y.isInside ? 0 : 0.5), error = 3e-6 * (std::fabs(sum) + 300);
  const auto level = [](double v) { return std::clamp<double>(std::floor(v), 0, std::numeric_limits<T>::max()); };
  return got >= level(exact - error) && got <= level(exact + error);  // next to a whole number either one is right
}

template <class T>
void checkResize(StatusCode (*block)(const T*, VolumeSize, int, int, VolumeCuboid, T*, int, int, VolumeCuboid, double,
                                     double, double, double, double, double, int, uint8_t*),
                 StatusCode (*planes)(const T* const[], VolumeSize, int, VolumeCuboid, T* const[], int, VolumeCuboid,
                                      double, double, double, double, double, double, int, uint8_t*)) {
  // Each case is drawn from the block and from separate planes, and both results have to agree
  // exactly besides matching the model.
  for (const ResizeCase& c : resizes)
    for (const int interpolation : interpolations) {
      SCOPED_TRACE(testing::Message() << "case " << &c - resizes << ", interpolation " << interpolation);
      const auto& [x, y, z] = c.axis;
      const TestVolume<T> src(c.size);
      // The destination begins at 0 and ends with to, so that the voxels before the written part
      // can be checked as well.
      TestVolume<T> dst({c.to.x + c.to.width, c.to.y + c.to.height, c.to.z + c.to.depth}), other(dst.size);
      int size = 0;
      ASSERT_EQ(Ok, olmrResizeGetBufSize(c.from, c.to, 1, interpolation, &size));
      const TestImage<uint8_t> buffer(size, 1, 1);  // ends at a page that can't be touched
      ASSERT_EQ(Ok, block(src.rows.pixels, c.size, src.rows.step, src.planeStep(), c.from, dst.rows.pixels,
                          dst.rows.step, dst.planeStep(), c.to, x.factor, y.factor, z.factor, x.shift, y.shift, z.shift,
                          interpolation, buffer.pixels));
      // The same planes, backwards in memory. Those that aren't written needn't be there.
      TestVolume<T> backwards(c.size);
      for (int k = 0; k < c.size.depth; k++)
        for (int j = 0; j < c.size.height; j++)
          for (int i = 0; i < c.size.width; i++)
            backwards.rows.set(i, (c.size.depth - 1 - k) * c.size.height + j, src.at(i, j, k));
      // Plane k was stored at depth - 1 - k, so after this planes[k] is plane k again, with
      // addresses that go down. Code that steps from one plane to the next by a fixed distance
      // would fail.
      std::reverse(backwards.planes.begin(), backwards.planes.end());
      std::fill_n(other.planes.begin(), c.written.z, nullptr);
      ASSERT_EQ(
          Ok, planes(backwards.planes.data(), c.size, src.rows.step, c.from, other.planes.data(), other.rows.step, c.to,
                     x.factor, y.factor, z.factor, x.shift, y.shift, z.shift, interpolation, buffer.pixels));

      for (int k = 0; k < dst.size.depth; k++)
        for (int j = 0; j < dst.size.height; j++) {
          const ResizeTaps yTaps(c.size.height, y, j, interpolation), zTaps(c.size.depth, z, k, interpolation);
          for (int i = 0; i < dst.size.width; i++) {
            const VolumeCuboid& w = c.written;
            const bool isWritten =
                i >= w.x && j >= w.y && k >= w.z && i < w.x + w.width && j < w.y + w.height && k < w.z + w.depth;
            const int row = k * dst.size.height + j;
            // A written voxel must agree in both drawings and with the model; any other must still
            // be what it was in each image.
            const bool isRight =
                isWritten ? dst.at(i, j, k) == other.at(i, j, k) &&
                                isResized(dst.at(i, j, k), src, {c.size.width, x, i, interpolation}, yTaps, zTaps,
                                          interpolation)
                          : dst.at(i, j, k) == dst.rows.was(i, row) && other.at(i, j, k) == other.rows.was(i, row);
            // The plus sign makes a byte print as a number instead of a character.
            ASSERT_TRUE(isRight) << +dst.at(i, j, k) << " at " << i << ", " << j << ", " << k;
          }
        }
      dst.rows.expectGapsUntouched();
    }
}

TEST(VolumeResize, ScalesEachAxisByItself) {
  checkResize<uint8_t>(olmrResize_8u_C1V, olmrResize_8u_C1PV);
  checkResize<uint16_t>(olmrResize_16u_C1V, olmrResize_16u_C1PV);
  checkResize<float>(olmrResize_32f_C1V, olmrResize_32f_C1PV);
}

TEST(VolumeResize, KeepsFlatVolumesFlat) {
  // The factors cover the whole destination: 12 * 7.7 = 92.4, 9 * 4.7 = 42.3 and 7 * 2.9 = 20.3,
  // against 90, 40 and 20.
  constexpr VolumeSize size{12, 9, 7};
  constexpr VolumeCuboid from{0, 0, 0, 12, 9, 7}, to{0, 0, 0, 90, 40, 20};
  std::vector<uint16_t> src(12 * 9 * 7), dst(90 * 40 * 20);
  // Weights that sum to a little less than 1 would show here, as a result that is cut off turns 1
  // into 0 and 65535 into 65534.
  for (const int value : {1, 1000, 65535})
    for (const int interpolation : interpolations) {
      int bytes = 0;
      ASSERT_EQ(Ok, olmrResizeGetBufSize(from, to, 1, interpolation, &bytes));
      std::vector<uint8_t> buffer(bytes);
      std::fill(src.begin(), src.end(), uint16_t(value));
      ASSERT_EQ(Ok, olmrResize_16u_C1V(src.data(), size, 24, 216, from, dst.data(), 180, 7200, to, 7.7, 4.7, 2.9, 0, 0,
                                       0, interpolation, buffer.data()));
      EXPECT_EQ(int64_t(dst.size()), std::count(dst.begin(), dst.end(), value)) << "interpolation " << interpolation;
    }
}

TEST(VolumeResize, TellsWhatItCovers) {
  VolumeCuboid c{};
  const auto covered = [&](VolumeCuboid from, double factor, double shift) {
    return olmrGetResizeCuboid(from, &c, factor, 1, 1, shift, 0, 0, InterLinear);
  };
  const struct {
    int x, width;
    double factor, shift;
    // A voxel is covered if its centre lies between the scaled ends, ends included. From 3 to 8 at
    // 0.5 is 1.5 to 4, so voxels 1 to 3 count, the first with its centre right on the end. Places
    // before 0 are dropped, and the last case is cut so that first + count is the largest int.
    int first, count;
  } cases[] = {{0, 100, 0.5, 0, 0, 50},
               {3, 5, 0.5, 0, 1, 3},
               {2, 5, 0.5, 0, 1, 3},
               {0, 10, 1, -3.7, 0, 6},
               {0, 10, 1, -12, 0, 0},
               {0, 1, 0.3, 0, 0, 0},
               {0, 9, 1, NAN, 0, 0},
               {0, 9, 1, INFINITY, 0, 0},
               {1, 0x7fffffff, 1e300, 0, 0, 0},
               {0, 0x7fffffff, 9, 2, 2, 0x7ffffffd}};
  for (const auto& k : cases) {
    c = {};
    // Nothing covered is a warning, and first and count are then both 0, also for a shift that is
    // NaN or infinite.
    EXPECT_EQ(k.count ? Ok : WarnNothingToDo, covered({k.x, 0, 0, k.width, 1, 1}, k.factor, k.shift)) << &k - cases;
    EXPECT_EQ(k.first, c.x) << &k - cases;
    EXPECT_EQ(k.count, c.width) << &k - cases;
  }
}

TEST(VolumeResize, ChecksArgumentsInOrder) {
  constexpr VolumeCuboid all{0, 0, 0, 4, 4, 4}, none{0, 0, 0, 4, 0, 4}, before{0, -1, 0, 4, 4, 4},
      far{4, 0, 0, 1, 1, 1};
  VolumeCuboid c;
  // As above, each call holds later errors too. The last of these four has a shift of -9 that
  // covers nothing, and still the interpolation is reported.
  EXPECT_EQ(ErrNullPointer, olmrGetResizeCuboid(none, nullptr, 0, 1, 1, 0, 0, 0, 3));
  EXPECT_EQ(ErrSize, olmrGetResizeCuboid(none, &c, 0, 1, 1, 0, 0, 0, 3));
  EXPECT_EQ(ErrResizeFactor, olmrGetResizeCuboid(all, &c, 1, 1, 0, 0, 0, 0, 3));
  EXPECT_EQ(ErrInterpolation, olmrGetResizeCuboid(all, &c, 1, 1, 1, -9, 0, 0, 3));

  int size = 7;
  EXPECT_EQ(ErrSize, olmrResizeGetBufSize(all, before, 3, 3, &size));
  EXPECT_EQ(ErrNumChannels, olmrResizeGetBufSize(all, all, 3, 3, &size));
  EXPECT_EQ(ErrInterpolation, olmrResizeGetBufSize(all, all, 1, 3, &size));
  // Wrong arguments leave the size alone, whereas the overflow further down sets it to 0.
  EXPECT_EQ(7, size);
  for (const auto& [interpolation, bytes] : {std::pair{InterNearest, 256}, {InterLinear, 2560}, {InterCubic, 7936}}) {
    EXPECT_EQ(Ok, olmrResizeGetBufSize(all, {0, 0, 0, 1, 1, 1}, 1, interpolation, &size));
    EXPECT_EQ(bytes, size);
  }
  // 50000 * 50000 is 2.5e9 and passes the largest int.
  EXPECT_EQ(ErrSizeOverflow, olmrResizeGetBufSize(all, {0, 0, 0, 50000, 50000, 1}, 1, InterLinear, &size));
  EXPECT_EQ(0, size);

  uint8_t voxels[64] = {}, drawn[64] = {};
  std::vector<uint8_t> buffer(20000);
  const auto resize = [&](VolumeSize volume, VolumeCuboid from, VolumeCuboid to, double factor, double shift,
                          int interpolation) {
    return olmrResize_8u_C1V(voxels, volume, 4, 16, from, drawn, 4, 16, to, factor, 1, 1, shift, 0, 0, interpolation,
                             buffer.data());
  };
  EXPECT_EQ(ErrNullPointer,
            olmrResize_8u_C1V(voxels, {0, 4, 4}, 4, 16, all, drawn, 4, 16, all, 1, 1, 1, 0, 0, 0, 3, nullptr));
  EXPECT_EQ(ErrSize, resize({4, 4, 0}, far, all, 0, 0, 3));
  EXPECT_EQ(ErrSize, resize({4, 4, 4}, far, none, 0, 0, 3));
  // The source cuboid lies outside the volume and the interpolation is wrong as well, so the
  // factor has to be checked before both.
  for (const double factor : {0., -1., double(NAN), double(INFINITY)})
    EXPECT_EQ(ErrResizeFactor, resize({4, 4, 4}, far, all, factor, 0, 3));
  EXPECT_EQ(ErrInterpolation, resize({4, 4, 4}, far, all, 1, 9, 3));
  // A shift of 9 would also leave nothing to draw; the cuboid outside the volume is reported
  // first, and the next call shows the other warning.
  EXPECT_EQ(WarnVoiOutside, resize({4, 4, 4}, far, all, 1, 9, InterLinear));
  EXPECT_EQ(WarnNothingToDo, resize({4, 4, 4}, all, all, 1, 9, InterLinear));
  // Whatever the factor and the shift are, only the volume is read.
  for (const int interpolation : interpolations)
    for (const double factor : {1e-310, 1e-12, 1e12, 1e308})
      for (const double shift : {0., 0.5, -1e308, 1e308, -factor, double(NAN), double(INFINITY)}) {
        const StatusCode status = resize({4, 4, 4}, all, all, factor, shift, interpolation);
        EXPECT_TRUE(status == Ok || status == WarnNothingToDo) << factor << ", " << shift;
      }
}

// ---- filters

// To nearest, ties to even, as the divisor allows.
int16_t quotient(int64_t sum, int divisor, bool inFloat) {
  // In float both the sum and the reciprocal are rounded before they are multiplied, so a result
  // near a half can differ from the division in double. There 7 / 14 gives 0 and 21 / 14 gives 2.
  const double exact = inFloat ? double(float(sum) * (1 / float(divisor))) : double(sum) / divisor;
  return int16_t(std::clamp(std::nearbyint(exact), -32768., 32767.));
}

TEST(VolumeFilter, DividesExactSums) {
  // The divisor 14 comes twice, as the 3 x 3 x 3 kernel is divided in float and the 2 x 3 x 3 one
  // in double. The huge taps make sums that need 64 bits.
  const struct {
    VolumeSize kernel;
    int divisor;
    int64_t largest;  // of a tap
  } cases[] = {{{1, 1, 1}, 1, 1},
               {{3, 3, 3}, 16, 9},
               {{3, 3, 3}, 14, 9},
               {{2, 3, 3}, 14, 9},
               {{5, 5, 5}, 64, 99},
               {{4, 1, 2}, -3, 9},
               {{7, 3, 3}, 1 << 30, 1 << 30},
               {{3, 3, 3}, 98298, 32766},
               {{1, 2, 1}, 100000, 1 << 30}};
  constexpr VolumeSize size{75, 3, 2};
  for (const auto& c : cases) {
    // The anchor sits differently on each axis, in the middle, at the start and at the end, so
    // that mixed up axes or directions would show.
    const VoxelPoint anchor{c.kernel.width / 2, 0, c.kernel.depth - 1};
    // The kernel reaches beyond the destination by its size less one on each axis, and the source
    // is that much larger.
    const VolumeSize read{size.width + c.kernel.width - 1, size.height + c.kernel.height - 1,
                          size.depth + c.kernel.depth - 1};
    const TestVolume<int16_t> src(read);
    TestVolume<int16_t> dst(size), other(size);
    std::vector<int32_t> kernel(c.kernel.width * c.kernel.height * c.kernel.depth);
    // For a largest of 9 the taps run from -4 to 14. For 1 << 30 they end at 1610612736, which
    // still fits 32 bits.
    for (int32_t& tap : kernel) tap = int32_t(int64_t(random()() % (2 * c.largest + 1)) - c.largest / 2);
    // The source's voxel that lies under the first one of the destination.
    const int left = c.kernel.width - 1 - anchor.x, above = c.kernel.height - 1 - anchor.y;
    const int16_t* const first = src.planes[0] + above * (src.rows.step / 2) + left;
    std::vector<const int16_t*> planes;
    // All the planes that the kernel reads are passed, more than the destination has, each moved
    // by the same offset.
    for (const int16_t* plane : src.planes) planes.push_back(plane + above * (src.rows.step / 2) + left);
    ASSERT_EQ(Ok, olmrFilter_16s_C1V(first, src.rows.step, src.planeStep(), dst.rows.pixels, dst.rows.step,
                                     dst.planeStep(), size, kernel.data(), c.kernel, anchor, c.divisor, nullptr));
    ASSERT_EQ(Ok, olmrFilter_16s_C1PV(planes.data(), src.rows.step, other.planes.data(), other.rows.step, size,
                                      kernel.data(), c.kernel, anchor, c.divisor, nullptr));
    const bool isPower = c.divisor > 0 && (c.divisor & (c.divisor - 1)) == 0;
    // The filter divides in float if the divisor isn't a positive power of two and each side of
    // the kernel is at least 3. The model has to follow, or results near a half would differ.
    const bool inFloat = !isPower && std::min({c.kernel.width, c.kernel.height, c.kernel.depth}) > 2;
    const auto expected = [&](int x, int row) {
      int64_t sum = 0;
      const int32_t* tap = kernel.data();
      for (int k = 0; k < c.kernel.depth; k++)
        for (int j = 0; j < c.kernel.height; j++)
          for (int i = 0; i < c.kernel.width; i++)
            sum += *tap++ * int64_t(src.at(x + c.kernel.width - 1 - i, row % size.height + c.kernel.height - 1 - j,
                                           row / size.height + c.kernel.depth - 1 - k));
      return quotient(sum, c.divisor, inFloat);
    };
    SCOPED_TRACE(testing::Message() << "divisor " << c.divisor);
    expectImage(dst.rows, expected);
    expectImage(other.rows, expected);
  }
}

TEST(VolumeFilter, ReportsItsBuffer) {
  int size = 7;
  EXPECT_EQ(Ok, olmrFilterGetBufSize({17, 1, 1}, {3, 3, 3}, 1, &size));
  // The sum comes to 768 bytes.
  EXPECT_EQ(4 * 32 + 32 * 2 * 9 + 64, size);
  // The product of these sides doesn't fit even 64 bits; the size must come back as 0 and not as
  // what is left of it.
  EXPECT_EQ(ErrSizeOverflow, olmrFilterGetBufSize({17, 1, 1}, {0x7fffffff, 0x7fffffff, 0x7fffffff}, 1, &size));
  EXPECT_EQ(0, size);
  EXPECT_EQ(ErrNumChannels, olmrFilterGetBufSize({17, 1, 1}, {3, 3, 3}, 3, &size));
  int16_t voxel = 0;
  const int32_t tap = 1;
  // A divisor of 0 is reported as a wrong size.
  EXPECT_EQ(ErrSize, olmrFilter_16s_C1V(&voxel, 2, 2, &voxel, 2, 2, {1, 1, 1}, &tap, {1, 1, 1}, {}, 0, nullptr));
}

}  // namespace
}  // namespace olmi::test

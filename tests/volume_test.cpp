#include <olmi/volume.h>

#include "tests/support.h"

namespace olmi::test {
namespace {

// Planes in one block, as an image whose rows stand plane after plane, and an array that names them in any order.
template <class T>
struct TestVolume {
  TestVolume(VolumeSize size) : size(size), rows(size.width, size.height * size.depth, 1) {
    for (int z = 0; z < size.depth; z++) planes.push_back(rows.pixels + z * planeStep() / int(sizeof(T)));
  }
  int planeStep() const { return rows.step * size.height; }
  T at(int x, int y, int z) const { return rows.at(x, z * size.height + y); }
  VolumeSize size;
  TestImage<T> rows;
  std::vector<T*> planes;
};

// A cubic weight, by the formula of each interpolation.
double cubicWeight(int interpolation, double d) {
  const double e = 2 - d;
  if (d >= 2) return 0;
  if (interpolation == InterCubicLagrange)
    return d < 1 ? 1 + d * (-0.5 + d * (d / 2 - 1)) : 1 + d * (-11 / 6. + d * (1 - d / 6));
  if (interpolation == InterCubicBSpline) return d < 1 ? 2 / 3. + d * d * (d / 2 - 1) : e * e * e / 6;
  const double B = interpolation == InterCubic ? 0 : 0.5, C = interpolation == InterCubic ? 0.5 : 0.3;
  return (d < 1 ? ((12 - 9 * B - 6 * C) * d + 12 * B + 6 * C - 18) * d * d + 6 - 2 * B
                : ((-(B + 6 * C) * d + 6 * B + 30 * C) * d - 12 * B - 48 * C) * d + 8 * B + 24 * C) /
         6;
}

template <class T>
double sampled(const TestVolume<T>& v, const double (&at)[3], int interpolation) {
  const int size[] = {v.size.width, v.size.height, v.size.depth};
  if (interpolation == InterNearest)
    return v.at(int(std::nearbyint(at[0])), int(std::nearbyint(at[1])), int(std::nearbyint(at[2])));
  int tap[3][4];
  double weight[3][4];
  for (int a = 0; a < 3; a++)
    for (int k = 0; k < 4; k++) {
      const int place = int(at[a]) - 1 + k;
      const double d = std::fabs(at[a] - place);
      tap[a][k] = std::clamp(place, 0, size[a] - 1);
      weight[a][k] = interpolation == InterLinear ? std::max(0., 1 - d) : cubicWeight(interpolation, d);
    }
  double sum = 0;
  for (int i = 0; i < 64; i++)
    sum += weight[0][i % 4] * weight[1][i / 4 % 4] * weight[2][i / 16] *
           v.at(tap[0][i % 4], tap[1][i / 4 % 4], tap[2][i / 16]);
  return std::is_integral_v<T> ? std::clamp<double>(sum, 0, std::numeric_limits<T>::max()) : sum;
}

constexpr VolumeSize small{14, 9, 7}, drawn{70, 4, 3};
const int interpolations[] = {InterNearest,      InterLinear, InterCubicLagrange,
                              InterCubicBSpline, InterCubic,  InterCubicB05C03};

// Every voxel lies where position(x, y, z) says, or is left alone.
template <class T, class Position>
void expectSampled(const TestVolume<T>& src, const TestVolume<T>& dst, int interpolation, const Position& position) {
  const double error = interpolation == InterNearest ? 0 : std::is_integral_v<T> ? 0.52 + 1e-4 * T(-1) : 0.1;
  for (int z = 0; z < drawn.depth; z++)
    for (int y = 0; y < drawn.height; y++)
      for (int x = 0; x < drawn.width; x++) {
        const auto [u, v, w] = position(x, y, z);
        const double at[] = {u, v, w};
        const bool inside =
            u >= 1 && u <= small.width - 1 && v >= 0 && v <= small.height - 1 && w >= 0 && w <= small.depth - 1;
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
      x.rows.set(i, j, float(random()() % 60) / 4), y.rows.set(i, j, float(random()() % 100) / 10 - 0.5f);
      z.rows.set(i, j, float(random()() % 100) / 14 - 0.25f);
    }
  for (const int interpolation : interpolations) {
    const auto position = [&](int i, int j, int k) -> Place { return {x.at(i, j, k), y.at(i, j, k), z.at(i, j, k)}; };
    TestVolume<T> dst(drawn), other(drawn);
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

TEST(VolumeWarpAffine, MovesTurnsAndShears) {
  // x' = 5 x + 3, y' = y / 2 + z / 4, z' = z / 2
  const double transform[3][4] = {{5, 0, 0, 3}, {0, 0.5, 0.25, 0}, {0, 0, 0.5, 0}};
  const TestVolume<uint16_t> src(small);
  for (const int interpolation : interpolations) {
    TestVolume<uint16_t> dst(drawn);
    VolumeCuboid region{1, 0, 0, 13, 9, 7};
    ASSERT_EQ(Ok, olmrWarpAffine_16u_C1PV(src.planes.data(), small, src.rows.step, &region, dst.planes.data(),
                                          dst.rows.step, {0, 0, 0, drawn.width, drawn.height, drawn.depth}, transform,
                                          interpolation, nullptr));
    expectSampled(src, dst, interpolation, [](int x, int y, int z) -> Place {
      return {(x - 3) / 5., 2 * (y - z / 2.), 2. * z};
    });
  }
}

TEST(VolumeWarpAffine, ChecksArgumentsInOrder) {
  const double still[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}, flat[3][4] = {{1, 0, 0, 0}, {1, 0, 0, 0}},
               cyclic[3][4] = {{0, 1, 0, 0}, {0, 0, 1, 0}, {1, 0, 0, 0}},
               fallen[3][4] = {{0, 1, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  uint8_t voxels[64] = {};
  const VolumeCuboid all{0, 0, 0, 4, 4, 4};
  const auto warp = [&](VolumeSize size, VolumeCuboid* region, const double(*c)[4], int interpolation) {
    return olmrWarpAffine_8u_C1V(voxels, size, 4, 16, region, voxels, 4, 16, all, c, interpolation, voxels);
  };
  VolumeCuboid region{0, 0, 0, 9, 9, 9}, none{0, 0, 0, 0, 1, 1}, far{4, 0, 0, 1, 1, 1};
  EXPECT_EQ(ErrNullPointer, warp({0, 4, 4}, nullptr, still, InterLinear));
  EXPECT_EQ(ErrSize, warp({4, 4, 4}, &none, flat, 3));
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &far, flat, 3));
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &far, cyclic, 3));
  EXPECT_EQ(ErrInterpolation, warp({4, 4, 4}, &far, still, 3));
  EXPECT_EQ(WarnVoiOutside, warp({4, 4, 4}, &far, fallen, InterLinear));
  EXPECT_EQ(ErrSingularTransform, warp({4, 4, 4}, &region, fallen, InterLinear));
  EXPECT_EQ(4, region.depth) << "the region is cut before the determinant is known";
  EXPECT_EQ(ErrInterpolation, warp({4, 4, 1}, &region, still, InterCubicBSpline)) << "one plane is an image";
  int size = 7;
  EXPECT_EQ(Ok, olmrWarpAffineGetBufSize({4, 4, 4}, all, all, still, 1, InterLinear, &size));
  EXPECT_EQ(0, size);
  EXPECT_EQ(Ok, olmrWarpAffineGetBufSize({4, 4, 1}, all, all, still, 1, InterLinear, &size));
  std::vector<uint8_t> buffer(size), moved(16);
  for (int i = 0; i < 16; i++) voxels[i] = uint8_t(i);
  region = all;
  EXPECT_EQ(Ok, olmrWarpAffine_8u_C1V(voxels, {4, 4, 1}, 4, 0, &region, moved.data(), 4, 0, all, still, InterNearest,
                                      buffer.data()));
  EXPECT_EQ(0, std::memcmp(voxels, moved.data(), 16));
}

// ---- filters

// To nearest, ties to even, as the divisor allows.
int16_t quotient(int64_t sum, int divisor, bool inFloat) {
  const double exact = inFloat ? double(float(sum) * (1 / float(divisor))) : double(sum) / divisor;
  return int16_t(std::clamp(std::nearbyint(exact), -32768., 32767.));
}

TEST(VolumeFilter, DividesExactSums) {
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
    const VoxelPoint anchor{c.kernel.width / 2, 0, c.kernel.depth - 1};
    const VolumeSize read{size.width + c.kernel.width - 1, size.height + c.kernel.height - 1,
                          size.depth + c.kernel.depth - 1};
    const TestVolume<int16_t> src(read);
    TestVolume<int16_t> dst(size), other(size);
    std::vector<int32_t> kernel(c.kernel.width * c.kernel.height * c.kernel.depth);
    for (int32_t& tap : kernel) tap = int32_t(int64_t(random()() % (2 * c.largest + 1)) - c.largest / 2);
    // The source's voxel that lies under the first one of the destination.
    const int left = c.kernel.width - 1 - anchor.x, above = c.kernel.height - 1 - anchor.y;
    const int16_t* const first = src.planes[0] + above * (src.rows.step / 2) + left;
    std::vector<const int16_t*> planes;
    for (const int16_t* plane : src.planes) planes.push_back(plane + above * (src.rows.step / 2) + left);
    ASSERT_EQ(Ok, olmrFilter_16s_C1V(first, src.rows.step, src.planeStep(), dst.rows.pixels, dst.rows.step,
                                     dst.planeStep(), size, kernel.data(), c.kernel, anchor, c.divisor, nullptr));
    ASSERT_EQ(Ok, olmrFilter_16s_C1PV(planes.data(), src.rows.step, other.planes.data(), other.rows.step, size,
                                      kernel.data(), c.kernel, anchor, c.divisor, nullptr));
    const bool isPower = c.divisor > 0 && (c.divisor & (c.divisor - 1)) == 0;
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
  EXPECT_EQ(4 * 32 + 32 * 2 * 9 + 64, size);
  EXPECT_EQ(ErrSizeOverflow, olmrFilterGetBufSize({17, 1, 1}, {0x7fffffff, 0x7fffffff, 0x7fffffff}, 1, &size));
  EXPECT_EQ(0, size);
  EXPECT_EQ(ErrNumChannels, olmrFilterGetBufSize({17, 1, 1}, {3, 3, 3}, 3, &size));
  int16_t voxel = 0;
  const int32_t tap = 1;
  EXPECT_EQ(ErrSize, olmrFilter_16s_C1V(&voxel, 2, 2, &voxel, 2, 2, {1, 1, 1}, &tap, {1, 1, 1}, {}, 0, nullptr));
}

}  // namespace
}  // namespace olmi::test

/*
 * Times an affine warp, a resize and a filter on cubes of voxels stored without gaps or with a
 * margin. Each function takes a row step and a plane step in bytes. The speed that againstCopy
 * leaves in the GB/s counter is then turned into a figure per voxel, so that has to come after the
 * run.
 */
#include <olmi/volume.h>

#include <cmath>
#include <vector>

#include "bench/support.h"

namespace olmi::bench {

// A little turned and slanted, so that neighbours come from different rows and planes.
void VolumeWarpAffine(benchmark::State& state, int interpolation) {
  const int n = 200;
  // Ten steps along x change y by 10 * s * c, about 1, and ten along y change z by 10 * s, about
  // 1.
  const double c = std::cos(0.1), s = std::sin(0.1),
               transform[3][4] = {{c, -s, 0, 9}, {s * c, c * c, -s, 9}, {0, s, c, -9}};
  std::vector<uint8_t> src(n * n * n, 7), dst(n * n * n);
  const VolumeCuboid all{0, 0, 0, n, n, n};
  againstCopy(state, 2.0 * n * n * n, [&] {
    // A fresh copy for each call, so that whatever happens to it, the next call starts from the
    // whole cube.
    VolumeCuboid region = all;
    return olmrWarpAffine_8u_C1V(src.data(), {n, n, n}, n, n * n, &region, dst.data(), n, n * n, all, transform,
                                 interpolation, nullptr);
  });
  // Two bytes count for each voxel, one read and one written: 4 GB/s are 0.5 ns.
  state.counters["ns/voxel"] = 2 / state.counters["GB/s"];
}
BENCHMARK_CAPTURE(VolumeWarpAffine, linear, InterLinear);
BENCHMARK_CAPTURE(VolumeWarpAffine, cubic, InterCubic);

// To twice the size along each axis. The copy is one of the result.
void VolumeResize(benchmark::State& state, int interpolation) {
  const int n = 128, m = 2 * n;
  const VolumeCuboid from{0, 0, 0, n, n, n}, to{0, 0, 0, m, m, m};
  int size = 0;
  olmrResizeGetBufSize(from, to, 1, interpolation, &size);
  std::vector<uint8_t> src(n * n * n, 7), dst(m * m * m), buffer(size);
  againstCopy(state, 2.0 * m * m * m, [&] {
    return olmrResize_8u_C1V(src.data(), {n, n, n}, n, n * n, from, dst.data(), m, m * m, to, 2, 2, 2, 0, 0, 0,
                             interpolation, buffer.data());
  });
  // Two bytes count for each voxel of the result, so 8 GB/s are 4 voxels/ns.
  state.counters["voxels/ns"] = state.counters["GB/s"] / 2;
}
BENCHMARK_CAPTURE(VolumeResize, nearest, InterNearest);
BENCHMARK_CAPTURE(VolumeResize, linear, InterLinear);
BENCHMARK_CAPTURE(VolumeResize, cubic, InterCubic);

void VolumeFilter(benchmark::State& state, int size) {
  // Steps in bytes, of 16-bit voxels: 400 a row and 80000 a plane. The margin of 8 leaves room for
  // the window: at size 5 it reaches 4 voxels further, to 196 of 200.
  const int n = 192, row = 2 * (n + 8), plane = row * (n + 8);
  // `plane` is halved to count elements instead of bytes.
  std::vector<int16_t> src((n + 8) * (plane / 2), 7), dst(n * n * n);
  std::vector<int32_t> kernel(size * size * size, 1);
  againstCopy(state, 4.0 * n * n * n, [&] {
    return olmrFilter_16s_C1V(src.data(), row, plane, dst.data(), 2 * n, 2 * n * n, {n, n, n}, kernel.data(),
                              {size, size, size}, {size - 1, size - 1, size - 1}, 32, nullptr);
  });
  state.counters["ns/voxel"] = 4 / state.counters["GB/s"];
}
BENCHMARK_CAPTURE(VolumeFilter, 3x3x3, 3);
BENCHMARK_CAPTURE(VolumeFilter, 5x5x5, 5);

}  // namespace olmi::bench

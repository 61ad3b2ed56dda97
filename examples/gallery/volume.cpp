#include <cmath>
#include <vector>

#include "gallery.h"

// A ring in a block, and a ball in its middle, in light that comes from the left.
static std::vector<uint8_t> ringAndBall(int n) {
  std::vector<uint8_t> voxels;
  for (int z = 0; z < n; z++)
    for (int y = 0; y < n; y++)
      for (int x = 0; x < n; x++) {
        const float scale = 2 / float(n), u = scale * float(x) - 1, v = scale * float(y) - 1, w = scale * float(z) - 1;
        const bool ring = std::hypot(std::hypot(u, v) - 0.66f, w) < 0.16f, ball = std::hypot(u, v, w) < 0.3f;
        const bool stripe = int(std::floor(6 * (std::atan2(v, u) + 4))) % 2;
        voxels.push_back(uint8_t(ball   ? 150 - 90 * u
                                 : ring ? (stripe ? 235 : 190)
                                        : 24 + 12 * (int(x / 8 + y / 8) % 2)));
      }
  return voxels;
}

// The middle plane of a volume, turned around an axis that lies in it, by 0, 40 and 80 degrees.
static void showTurns() {
  const int n = 160;
  const VolumeSize size{n, n, n};
  const std::vector<uint8_t> voxels = ringAndBall(n);
  Picture slices({3 * n, n});

  for (int i = 0; i < 3; i++) {
    const double angle = i * 40 * M_PI / 180, c = std::cos(angle), s = std::sin(angle), middle = n / 2;
    const double transform[3][4] = {
        {1, 0, 0, i * double(n)}, {0, c, -s, middle * (1 - c + s)}, {0, s, c, middle * (1 - c - s)}};
    VolumeCuboid all{0, 0, 0, n, n, n};
    const VolumeCuboid slice{i * n, 0, n / 2, n, n, 1};
    // Only the middle plane is drawn, so no other one needs memory.
    std::vector<uint8_t*> planes(n);
    planes[n / 2] = slices;
    std::vector<const uint8_t*> source;
    for (int z = 0; z < n; z++) source.push_back(voxels.data() + z * n * n);
    CALL(olmrWarpAffine_8u_C1PV(source.data(), size, n, &all, planes.data(), slices.step, slice, transform, InterCubic,
                                nullptr));
  }
  show("slices", slices, nullptr,
       "A ring around a ball: one plane of the volume, and the same after turns into the depth.");
}

// The middle plane of a small volume, five times as large.
static void showSizes() {
  const int n = 32, m = 5 * n;
  const std::vector<uint8_t> voxels = ringAndBall(n);
  Picture slices({3 * m, m});
  const VolumeCuboid all{0, 0, 0, n, n, n};
  int i = 0;
  for (const int interpolation : {InterNearest, InterLinear, InterCubic}) {
    const VolumeCuboid slice{i * m, 0, m / 2, m, m, 1};
    const double shift = i++ * m;
    int bufferSize;
    check(olmrResizeGetBufSize(all, slice, 1, interpolation, &bufferSize));
    std::vector<uint8_t> buffer(bufferSize);
    // Only one plane is drawn. The step from plane to plane is 0, so that it is the picture.
    CALL(olmrResize_8u_C1V(voxels.data(), {n, n, n}, n, n * n, all, slices, slices.step, 0, slice, 5, 5, 5, shift, 0, 0,
                           interpolation, buffer.data()));
  }
  show("sizes", slices, nullptr, "A volume of 32 x 32 x 32 voxels, five times as large: nearest, linear and cubic.");
}

void showVolume(const Scenes&) {
  showTurns();
  showSizes();
}

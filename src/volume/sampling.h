// Voxels of a volume at any positions, by the interpolations that remaps and warps share.
#pragma once

#include "core/sample.h"
#include "volume/planes.h"

namespace olmi {

// Positions in the source for a block of voxels of a row.
struct VoxelPositions {
  alignas(64) double x[blockPixels], y[blockPixels], z[blockPixels];
};

// The first and the last voxel that count, both included.
struct VoxelBounds {
  int32_t x0, y0, z0, x1, y1, z1;
};

// Writes those of n voxels whose positions lie within the bounds.
template <class T>
void sampleVoxels(T* dst, const Volume<const T>& src, const VoxelBounds& bounds, int interpolation,
                  const VoxelPositions& at, int n);

inline StatusCode volumeInterpolations(int code) {
  return code == InterNearest || code == InterLinear || (code >= InterCubicLagrange && code <= InterCubicB05C03)
             ? Ok
             : ErrInterpolation;
}

// Cuts a region to the volume. False if nothing of it lies there.
inline bool cut(VolumeCuboid& region, VolumeSize volume) {
  if (region.x >= volume.width || region.y >= volume.height || region.z >= volume.depth) return false;
  const auto cutAxis = [](int32_t first, int32_t& length, int32_t all) {
    if (length > all - first) length = all - first;
  };
  cutAxis(region.x, region.width, volume.width), cutAxis(region.y, region.height, volume.height);
  cutAxis(region.z, region.depth, volume.depth);
  return true;
}
inline VoxelBounds boundsOf(const VolumeCuboid& c) {
  return {c.x, c.y, c.z, c.x + c.width - 1, c.y + c.height - 1, c.z + c.depth - 1};
}

// The interpolation that a small volume has voxels enough for.
inline int possibleIn(VolumeSize volume, int interpolation) {
  const int least = std::min({volume.width, volume.height, volume.depth});
  return least < 2 ? int(InterNearest) : least < 4 && interpolation != InterNearest ? int(InterLinear) : interpolation;
}

}  // namespace olmi

// A volume as the exports hand it over: in one block, or as an array of planes that lie anywhere.
#pragma once

#include "core/image.h"
#include "core/vec.h"

namespace olmi {

// Row steps count whole elements, rounded toward minus infinity.
template <class T>
inline int64_t wholeStep(int64_t step) {
  return step & ~int64_t(sizeof(T) - 1);
}

template <class T>
class Volume {
 public:
  Volume(T* first, int64_t rowStep, int64_t planeStep) : first_(first), rowStep_(rowStep), planeStep_(planeStep) {}
  Volume(T* const* planes, int64_t rowStep) : planes_(planes), rowStep_(rowStep) {}

  Image<T> plane(int64_t z) const { return {planes_ ? planes_[z] : Image{first_, planeStep_}.row(z), rowStep_}; }
  Volume withWholeSteps() const {
    Volume volume = *this;
    volume.rowStep_ = wholeStep<T>(rowStep_);
    return volume;
  }
  // The places in memory where 16 planes begin.
  Vec<int64_t, 16> places(Vec<int32_t, 16> z) const {
    if (!planes_) return reinterpret_cast<int64_t>(first_) + to<int64_t>(z) * planeStep_;
    Vec<int64_t, 16> result;
    for (int i = 0; i < 16; i++) result[i] = reinterpret_cast<int64_t>(planes_[z[i]]);
    return result;
  }
  // The pointer that callers must not leave out. An array's entries aren't looked at: not all of them have to be there.
  const void* memory() const { return planes_ ? static_cast<const void*>(planes_) : first_; }

 private:
  T* first_ = nullptr;
  T* const* planes_ = nullptr;
  int64_t rowStep_, planeStep_ = 0;  // in bytes
};

inline StatusCode size(VolumeSize s) { return s.width <= 0 || s.height <= 0 || s.depth <= 0 ? ErrSize : Ok; }
inline StatusCode region(const VolumeCuboid& c) {
  return c.x < 0 || c.y < 0 || c.z < 0 ? ErrSize : size(VolumeSize{c.width, c.height, c.depth});
}

}  // namespace olmi

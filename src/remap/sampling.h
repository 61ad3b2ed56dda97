// Pixels of a source at any positions, by the interpolations that remaps and bilinear warps share.
#pragma once

#include "core/sample.h"

namespace olmi {

// Positions in the source for a block of pixels.
template <class P>
struct Positions {
  alignas(64) P x[blockPixels], y[blockPixels];
};

// Linear interpolations round in their own ways.
enum class Linear {
  Remap,
  SmoothRemap,  // bytes in reals, too
  Straight      // warps that leave straight lines straight
};

struct Sampling {
  int interpolation;  // to InterNearest, halves belong to the higher pixel
  Linear linear = Linear::Remap;
};

// Writes the chosen ones of n pixels. Their positions lie in the image.
template <class T, class P>
void samplePixels(T* dst, const Source& source, const Sampling& how, const Positions<P>& at, int n, Lanes chosen);

// The interpolation that a small image has pixels enough for.
inline int possibleIn(RoiSize image, int interpolation) {
  const int least = image.width < image.height ? image.width : image.height;
  if (interpolation == InterLanczos && least < 6) interpolation = InterCubicLagrange;
  if (interpolation != InterLanczos && interpolation > InterLinear && least < 4) interpolation = InterLinear;
  return least == 1 ? int(InterNearest) : interpolation;
}

// The source for positions in a region of an image. Only cubic interpolations reach beyond it. The taps that
// linear ones have there are without weight and read as 0, since infinity would spoil the region's last pixels.
template <class T>
Source sourceOf(Layout layout, Image<const T> image, RoiSize size, const PixelRect& region, const Sampling& how) {
  static constexpr double none[4] = {};
  const bool all = how.interpolation > InterLinear;
  const int32_t right = (all ? size.width : region.x + region.width) - 1,
                bottom = (all ? size.height : region.y + region.height) - 1;
  return {inBytes(image), layout, 0, 0, right, bottom, none};
}

}  // namespace olmi

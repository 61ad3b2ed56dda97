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

// How far the interpolations can go in a small image.
inline int possibleIn(RoiSize image, int interpolation) {
  const int least = image.width < image.height ? image.width : image.height;
  if (interpolation == InterLanczos && least < 6) interpolation = InterCubicLagrange;
  if (interpolation != InterLanczos && interpolation > InterLinear && least < 4) interpolation = InterLinear;
  return least == 1 ? int(InterNearest) : interpolation;
}

}  // namespace olmi

// Transforms take vectors, each of one channel. Here the channels of pixels become vectors, and pixels again.
#pragma once

#include "core/image.h"

namespace olmi::fourier {

// All channels of a row of three or four, as vectors, or back into their places. An alpha to be kept comes as a fourth
// vector and isn't written.
void splitChannels(Layout layout, int64_t n, const float* src, Image<float> vectors);
void mergeChannels(Layout layout, int64_t n, Image<const float> vectors, float* dst);

// One channel of a row or a column, as a vector, or back into its place. The steps are those from number to number.
void copyVector(int64_t n, Image<const float> src, Image<float> dst);

}  // namespace olmi::fourier

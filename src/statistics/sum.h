// The mean of each channel for other families, without the checks of olmiMean.
#pragma once

#include "core/image.h"

namespace olmi {

// The image is of 8u, 16u, 16s or 32f. AC4 has three means; its floats are always added in single precision.
template <class T>
void means(Layout layout, RoiSizeL roi, Image<const T> src, int hint, double* mean);

}  // namespace olmi

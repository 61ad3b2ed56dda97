// Rows become columns.
#pragma once

#include "core/image.h"

namespace olmi {

// Source pixel (x, y) goes to destination pixel (y, x). `roi` is the size of the source. Pixels have 1, 2, 3, 4, 6, 8,
// 12 or 16 bytes; steps may be negative.
void transposeRegion(Image<void> dst, Image<const void> src, RoiSizeL roi, int pixelBytes);

// The same for as many rows as columns, in place.
void transposeInPlace(Image<void> image, int64_t size, int pixelBytes);

}  // namespace olmi

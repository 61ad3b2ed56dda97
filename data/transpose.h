// Rows become columns.
#pragma once

#include "core/image.h"

namespace olmi {

// Source pixel (x, y) goes to destination pixel (y, x). `roi` is the size of the source. Pixels have 1, 2, 3, 4, 6, 8,
// 12 or 16 bytes; steps may be negative.
void transpose(int pixelBytes, Image<const uint8_t> src, Image<uint8_t> dst, RoiSizeL roi);

// The same for as many rows as columns, in place.
void transposeSquare(int pixelBytes, Image<uint8_t> image, int64_t size);

}  // namespace olmi

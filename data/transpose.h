// Rows become columns.
#pragma once

#include "core/image.h"

namespace olmi {

// Source pixel (x, y) goes to destination pixel (y, x). `roi` is the size of the source. Pixels have 1, 2, 3, 4, 6, 8,
// 12 or 16 bytes; steps may be negative.
void transpose(int pixelBytes, Image<const uint8_t> src, Image<uint8_t> dst, RoiSizeL roi);

}  // namespace olmi

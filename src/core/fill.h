// Fills of memory and of regions.
#pragma once

#include "core/image.h"
#include "core/stream.h"
#include "core/vec.h"

namespace olmi {

// Every pixel of the region gets the value: 1, 2, 3, 4, 6, 8, 12, 16, 24 or 32 bytes, read before anything is written.
// Regions of more than `floor` bytes may be streamed past the caches. Calls are cheap: use it for small pieces too.
void fillRegion(Image<void> dst, RoiSizeL roi, const void* pixel, int pixelBytes, int64_t floor = 6 * MiB);

// The place of every byte of a line within its pixel: 0, 1, 2, 0, 1, 2 ... for pixels of 3 bytes.
Line placesInPixels(int pixelBytes);

// The pixel over and over, in one register. Only the bytes in use are read.
Line repeated(const void* pixel, int pixelBytes, Lanes inUse);

}  // namespace olmi

// Pixels in reverse order.
#pragma once

#include "core/image.h"

namespace olmi {

// Copies the region with every row in reverse. Pixels have 1, 2, 3, 4, 6, 8, 12 or 16 bytes; of
// four channels the last, alpha, can stay as it is. The images must not overlap. `streams` sends the destination past
// the caches. Calls are cheap: use it for small pieces too.
void reverseRegion(Image<void> dst, Image<const void> src, RoiSizeL roi, int pixelBytes, bool keepsAlpha,
                   bool streams = false);

}  // namespace olmi

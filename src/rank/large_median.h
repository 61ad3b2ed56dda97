// Medians of windows of any size.
#pragma once

#include "core/window.h"

namespace olmi {

// dst(x, y) is the median of each colour in the window whose first pixel is windows(x, y). The cost hardly depends on
// the mask, if the scratch has room for a few hundred bytes a column, and for images of other types than bytes also for
// 16 bytes (32 for 64f) a pixel of a tile larger than the mask.
template <class T>
void medianOfMany(Image<const T> windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Layout layout, Scratch scratch);

}  // namespace olmi

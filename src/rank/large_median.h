// Medians of windows of any size.
#pragma once

#include "core/window.h"

namespace olmi {

// dst(x, y) is the median of each colour in the window that begins x columns right of the first one and y rows below
// it. The cost hardly depends on the mask, if the scratch has room for a few hundred bytes a column, and for images of
// other types than bytes also for 10 to 16 bytes a pixel that a window covers. Pixels outside the image need none if
// the mask is large beside it.
template <class T>
void medianOfMany(const Windows& windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Scratch scratch);

}  // namespace olmi

// Copies of memory and of regions.
#pragma once

#include "core/image.h"

namespace olmi {

// Copies `height` rows of `rowBytes` bytes, from the first to the last. The images may be one and the same, but must
// not overlap otherwise. `streams` sends the destination past the caches. Calls are cheap: use it for small pieces too.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streams);

// The same, streamed where the region is large.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height);

// One row past the caches. Call streamFence() when all is written.
void streamBytes(void* dst, const void* src, int64_t bytes);

inline void copyBytes(void* dst, const void* src, int64_t bytes) { copyRegion({dst, 0}, {src, 0}, bytes, 1); }

}  // namespace olmi

// Copies of memory and of regions.
#pragma once

#include "core/image.h"

namespace olmi {

// Copies `height` rows of `rowBytes` bytes, from the first to the last; a large region is streamed past the caches. The
// images may be one and the same, but must not overlap otherwise. Calls are cheap: use it for small pieces too.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height);

// The same, streamed as the caller wants it.
void copyRegion(Image<void> dst, Image<const void> src, int64_t rowBytes, int64_t height, bool streamsStores,
                bool streamsLoads = false);

inline void copyBytes(void* dst, const void* src, int64_t bytes) { copyRegion({dst, 0}, {src, 0}, bytes, 1); }

// Copies past the caches, piece by piece: call streamFence() when all is written.
void streamBytes(void* dst, const void* src, int64_t bytes);

}  // namespace olmi

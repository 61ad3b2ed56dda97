// Copies, swaps and fills that treat the channels of a pixel one by one, as a channel map says.
#pragma once

#include "core/image.h"

namespace olmi {

// For each channel of a destination pixel: the source channel that it gets, or one of these.
enum : int { Fill = -1, Keep = -2 };

struct ChannelMap {
  int elementBytes;  // 1, 2 or 4: a channel is moved, never interpreted
  int from, to;      // channels of a source pixel and of a destination pixel, up to 4; from = 0 if there is no source
  int source[4];
};

// Writes the region as `map` says. `values` holds what Fill puts into each channel; it and `src` may be left out where
// no channel needs them.
//
// Memory of channels that aren't named is neither read nor written: an image's first row may start at any channel of
// its first pixel and end there in its last one. The images may be one and the same; where a row's results would reach
// the pixels that it still has to read, it is copied element by element from the left.
void mapChannels(const ChannelMap& map, RoiSizeL roi, Image<void> dst, Image<const void> src,
                 const void* values = nullptr);

}  // namespace olmi

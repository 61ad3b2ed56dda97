// The resampler's horizontal pass for reals that shrink: for any even number of taps from 8 on, and for 4 or 6 that are
// far apart. Many rows are filtered at once: turned, so that a lane is a row, they take any ratio and any layout.
#pragma once

#include "core/resample.h"

namespace olmi {

// The most rows that are filtered at once. Channels share their weights, and so do the halves of more rows.
constexpr int rowsTurned(int channels) { return channels == 1 ? 32 : 16; }

// Positions rise, and none shares pixels with the eighth after it.
template <int channels>
void filterLong(const RowFilter<float, float>& filter, Image<const float> rows, Image<float> out, int count);

}  // namespace olmi

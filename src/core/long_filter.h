// The resampler's horizontal pass for any even number of taps from 8 on. 16 rows are filtered at once: turned, so that
// a lane is a row, they take any ratio and any layout.
#pragma once

#include "core/resample.h"

namespace olmi {

inline constexpr int rowsTurned = 16;

template <int channels>
void filterLong(const RowFilter<float, float>& filter, Image<const float> rows, Image<float> out, int count);

}  // namespace olmi

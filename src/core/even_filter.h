// The resampler's horizontal pass for one channel of reals whose positions are a small whole number of pixels apart, or
// nearly so. Their taps come from the same lanes for every 16 positions.
#pragma once

#include "core/resample.h"

namespace olmi {

using EvenFilter = void (*)(const RowFilter<float, float>&, Image<const float> rows, Image<float> out, int count);

// The filter for the positions from `begin` to `end`, or none if others are faster. It takes up to `mostRows`.
EvenFilter findEvenFilter(const Axis<float>& x, int64_t begin, int64_t end);

// Whether they are all equally far apart and have the same weights.
bool areAlike(const Axis<float>& x, int64_t begin, int64_t end);

}  // namespace olmi

// The plan of a tone curve, as olmiLUT_Init leaves it for olmiLUT.
#pragma once

#include <olmi/lookup.h>

#include "core/image.h"
#include "core/parts.h"

// Stands at the start of the caller's block. For integer types the content is the results for all values, channel after
// channel; for reals it is columns of 32-bit words, with an entry for each level.
struct LutPlan {
  int32_t tag;
  int32_t levels, longest;    // of all channels together; of one
  int32_t first[4], last[4];  // the levels of a channel
  bool ordered;               // the levels of reals never fall
  bool cubic;                 // every channel has the four levels that a cubic takes
  olmi::Near<void> content;   // at the next multiple of 64
};

namespace olmi {

enum Curve { Stepped, Straight, Cubic };

// A plan's tag tells for which curve, type and layout it was made.
inline int32_t tagOf(int curve, int dataType, Layout layout) {
  const int type = dataType == DataType8u ? 0 : dataType == DataType16u ? 1 : dataType == DataType16s ? 2 : 3;
  return 0x1234567 + 16 * curve + 4 * type + (layout.keepsAlpha ? 3 : layout.channels / 2);
}

template <class T>
inline T* contentOf(const LutPlan* plan) {
  return static_cast<T*>(plan->content);
}

// The number of values that a type has.
template <class T>
inline constexpr int64_t valuesOf = int64_t(1) << sizeof(T) * 8;

// The columns of a plan of reals. Those behind the values depend on the curve; reals of 64 bits take two.
enum Column { Level, Value, Slope, Cube = Slope, Square = Cube + 2, SlopeOfCubic = Square + 2 };

// The cube of a segment that has no cubic. No other segment has it.
inline constexpr double noCube = -0.0;

}  // namespace olmi

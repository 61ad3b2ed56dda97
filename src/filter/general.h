// The general filter, for families that bring a mask of their own.
#pragma once

#include "core/window.h"
#include "filter/correlate.h"

namespace olmi {

// The way from a sum to an integer: the offset is added, then it is rounded and limited.
struct Rounding {
  int mode = RoundNear;
  int32_t offset = 0;
};

// dst = sums of the centred windows, in single precision, with any border. A window of more than 16 KiB needs a buffer
// that holds it. For uint8_t, int16_t and float; for uint16_t, too, unless the mask is turned round.
template <class T>
void filterReals(const WindowParts::Source& src, Image<T> dst, const Mask<float>& mask, Rounding rounding,
                 Scratch buffer);

}  // namespace olmi

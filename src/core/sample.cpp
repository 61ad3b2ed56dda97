/*
 * Gathers scattered pixels into one row through their addresses, with the pixel size a constant in
 * each copy.
 */
#include "core/sample.h"

namespace olmi {

void copyPixels(uint8_t* dst, int pixelBytes, const Pixels& pixels, int n, Lanes chosen) {
  withOneOf<1, 2, 3, 4, 6, 8, 12, 16, 24, 32>(pixelBytes, [&](auto size) {
    auto copy = [&](int i) { __builtin_memcpy(dst + i * size, pixels.at[i], size); };
    if ((chosen & firstLanes(n)) == firstLanes(n)) {
#pragma clang loop vectorize(disable) unroll_count(8)
      for (int i = 0; i < n; i++) copy(i);
    } else {
      // Takes the lowest set bit each time: 0b1010 copies pixel 1, then 3, and the others keep
      // their bytes in dst.
      for (Lanes left = chosen & firstLanes(n); left; left &= left - 1) copy(__builtin_ctzll(left));
    }
  });
}

}  // namespace olmi

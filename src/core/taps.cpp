/*
 * Puts a window of taps together pixel by pixel, for sizes known only at run time, packing its
 * rows without gaps.
 */
#include "core/taps.h"

#include <algorithm>

namespace olmi {

void copyWindow(void* dst, const Source& source, WindowSize size, int i, int32_t x, int32_t y) {
  const Image<const uint8_t> image{
      source.bases ? reinterpret_cast<const uint8_t*>(source.bases[i]) : source.image.first, source.image.step};
  withPixelBytes<24, 32>(size.pixelBytes, [&](auto bytes) {
    auto* to = static_cast<uint8_t*>(dst);
    // In 64 bits, as y + rows may exceed an int32_t.
    for (int64_t row = y; row < int64_t(y) + size.rows; row++)
      for (int64_t column = x; column < int64_t(x) + size.columns; column++, to += bytes) {
        // The limits are inclusive: with right = 9, column 11 takes pixel 9, or source.beyond
        // where that is set.
        const int64_t nearX = std::clamp<int64_t>(column, source.left, source.right),
                      nearY = std::clamp<int64_t>(row, source.top, source.bottom);
        const bool isBeyond = source.beyond && (nearX != column || nearY != row);
        std::memcpy(to, isBeyond ? source.beyond : image.row(nearY) + nearX * bytes, bytes);
      }
  });
}

}  // namespace olmi

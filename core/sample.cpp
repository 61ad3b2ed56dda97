/*
 * Turns positions into addresses and moves whole pixels from there. Places computes an address for
 * each position and a bit that says whether its window lies inside the readable rectangle;
 * copyWindow puts a window together tap by tap where it doesn't. copyPixels uses the addresses
 * without looking at the bits, so its positions must already lie in that rectangle.
 */
#include "core/sample.h"

#include <algorithm>

namespace olmi {

namespace sample {

Places::Places(const Source& source, int pixelBytes, int taps, const int32_t* x, const int32_t* y, int n)
    : readable(0) {
  const Source s = source;  // no store can change it
  // The last place for a first tap whose window still fits: with 4 taps and s.right = 99 it is 96.
  const int right = s.right - (taps - 1), bottom = s.bottom - (taps - 1);
  for (int i = 0; i < n; i += 16) {
    const auto column = load<16>(x + i), row = load<16>(y + i);
    // Bits from n up to the next multiple of 16 come from leftover entries, so interpolate() masks
    // them.
    readable |= lanesOf((column >= s.left) & (column <= right) & (row >= s.top) & (row <= bottom)) << i;
    // Widened before the product, which may exceed 32 bits.
    auto place = to<int64_t>(row) * s.image.step + to<int64_t>(column) * pixelBytes;
    if (s.bases)
      place += load<16>(reinterpret_cast<const int64_t*>(s.bases) + i, firstLanes(n - i));
    else
      place += reinterpret_cast<int64_t>(s.image.first);
    store(reinterpret_cast<int64_t*>(first) + i, place);
  }
}

void copyWindow(void* dst, const Source& source, int pixelBytes, int taps, int i, int32_t x, int32_t y) {
  const Image<const uint8_t> image{source.bases ? source.bases[i] : source.image.first, source.image.step};
  auto* to = static_cast<uint8_t*>(dst);
  for (int row = y; row < y + taps; row++)
    for (int column = x; column < x + taps; column++, to += pixelBytes) {
      const int nearestColumn = std::clamp(column, source.left, source.right);
      const int nearestRow = std::clamp(row, source.top, source.bottom);
      const bool outside = nearestColumn != column || nearestRow != row;
      // With left = 0 and no `beyond`, column -2 copies column 0.
      const void* pixel =
          outside && source.beyond ? source.beyond : image.row(nearestRow) + int64_t(nearestColumn) * pixelBytes;
      std::memcpy(to, pixel, size_t(pixelBytes));
    }
}

}  // namespace sample

void copyPixels(uint8_t* dst, int pixelBytes, const Source& source, const Pixels& pixels, int n, Lanes chosen) {
  const sample::Places places(source, pixelBytes, 1, pixels.x, pixels.y, n);
  chosen &= firstLanes(n);
  withPixelBytes<24, 32>(pixelBytes, [&](auto size) {
    if (chosen == firstLanes(n)) {
#pragma clang loop vectorize(disable) unroll_count(8)
      for (int i = 0; i < n; i++) __builtin_memcpy(dst + i * size, places.first[i], size);
    } else {
      // Each round clears the lowest set bit: 0b1010 visits pixels 1 and 3.
      for (; chosen; chosen &= chosen - 1) {
        const int i = __builtin_ctzll(chosen);
        __builtin_memcpy(dst + i * size, places.first[i], size);
      }
    }
  });
}

}  // namespace olmi

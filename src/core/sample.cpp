#include "core/sample.h"

#include <algorithm>

namespace olmi {

void sample::copyWindow(void* dst, const Source& source, int pixelBytes, int columns, int rows, int i, int32_t x,
                        int32_t y) {
  const Image<const uint8_t> image{
      source.bases ? reinterpret_cast<const uint8_t*>(source.bases[i]) : source.image.first, source.image.step};
  withPixelBytes<24, 32>(pixelBytes, [&](auto size) {
    auto* to = static_cast<uint8_t*>(dst);
    for (int64_t row = y; row < int64_t(y) + rows; row++)
      for (int64_t column = x; column < int64_t(x) + columns; column++, to += size) {
        const int64_t x = std::clamp<int64_t>(column, source.left, source.right),
                      y = std::clamp<int64_t>(row, source.top, source.bottom);
        const bool isBeyond = source.beyond && (x != column || y != row);
        std::memcpy(to, isBeyond ? source.beyond : image.row(y) + x * size, size);
      }
  });
}

void copyPixels(uint8_t* dst, int pixelBytes, const Pixels& pixels, int n, Lanes chosen) {
  withPixelBytes<24, 32>(pixelBytes, [&](auto size) {
    auto copy = [&](int i) { __builtin_memcpy(dst + i * size, pixels.at[i], size); };
    if ((chosen & firstLanes(n)) == firstLanes(n)) {
#pragma clang loop vectorize(disable) unroll_count(8)
      for (int i = 0; i < n; i++) copy(i);
    } else {
      for (Lanes left = chosen & firstLanes(n); left; left &= left - 1) copy(__builtin_ctzll(left));
    }
  });
}

}  // namespace olmi

// compositeRows carries an operation on two images over regions that may overlap.
#pragma once

#include <algorithm>
#include <cstdlib>

#include "core/rows.h"

namespace olmi {

// The lanes that an operation takes at a time: fewer than elsewhere, since it computes in wider ones.
template <class T>
inline constexpr int lanesOfAlpha = sizeof(T) == 4   ? 16
                                    : sizeof(T) == 2 ? 32
                                                     : 64;

// dst = op(a, b), row after row. Where images overlap without being the same, a result is what a later element reads.
template <class T, class Op>
inline void compositeRows(const Op& op, Layout layout, RoiSizeL roi, Image<T> dst, Image<const T> a, Image<const T> b) {
  const int64_t rowBytes = roi.width * layout.channels * int64_t(sizeof(T));
  const auto address = [](auto image, int64_t y) { return reinterpret_cast<intptr_t>(image.row(y)); };
  const auto isSameOrApart = [=](Image<const T> src) {
    const auto ends = [=](auto image) { return std::minmax({address(image, 0), address(image, roi.height - 1)}); };
    const auto [low, high] = ends(src);
    const auto [dstLow, dstHigh] = ends(dst);
    return (src.first == dst.first && src.step == dst.step) || low >= dstHigh + rowBytes || dstLow >= high + rowBytes;
  };
  if (isSameOrApart(a) && isSameOrApart(b)) return mapRows<lanesOfAlpha<T>>(op, layout, roi, dst, a, b);
  for (int64_t y = 0; y < roi.height; y++) {
    const auto overlaps = [=](Image<const T> src) {
      const int64_t apart = std::abs(address(dst, y) - address(src, y));
      return apart > 0 && apart < rowBytes;
    };
    const int64_t together = overlaps(a) || overlaps(b) ? 1 : roi.width;
    for (int64_t x = 0; x < roi.width; x += together) {
      const auto part = [=](auto image) { return decltype(image){image.row(y) + x * layout.channels, image.step}; };
      mapRows<lanesOfAlpha<T>>(op, layout, {together, 1}, part(dst), part(a), part(b));
    }
  }
}

}  // namespace olmi

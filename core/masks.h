// testPixels makes a mask from a test of every pixel, 64 of them at a time.
#pragma once

#include "core/rows.h"

namespace olmi {

// One bit for each sample of 64 pixels: a word for each channel that a pixel has.
struct Samples {
  Lanes word[4];
};

// Leaves the first bit of every pixel whose colours are all set.
inline Samples wholePixels(Samples s, Layout layout) {
  auto& [a, b, c, d] = s.word;
  if (layout.channels == 3)
    return {a & (a >> 1 | b << 63) & (a >> 2 | b << 62) & 0x9249249249249249,
            b & (b >> 1 | c << 63) & (b >> 2 | c << 62) & 0x4924924924924924, c & c >> 1 & c >> 2 & 0x2492492492492492};
  if (layout.channels == 4)
    for (Lanes& word : s.word) {
      if (layout.keepsAlpha) word |= ~rows::colours;
      word &= word >> 1;
      word &= word >> 2 & 0x1111111111111111;
    }
  return s;
}

// The three bits of every pixel whose first bit is set.
inline Samples allThree(Samples first) {
  const auto [a, b, c, d] = first.word;
  return {a * 7, b * 7 | a >> 62 | a >> 63, c * 7 | b >> 62 | b >> 63, d};
}

// One bit for each of the 64 pixels: the ones that wholePixels() leaves.
inline Lanes pixelsOf(Samples s, Layout layout) {
  const auto [a, b, c, d] = wholePixels(s, layout).word;
  if (layout.channels == 1) return a;
  if (layout.channels == 3)
    return _pext_u64(a, 0x9249249249249249) | _pext_u64(b, 0x4924924924924924) << 22 |
           _pext_u64(c, 0x2492492492492492) << 43;
  const auto part = [](Lanes word) { return _pext_u64(word, 0x1111111111111111); };
  return part(a) | part(b) << 16 | part(c) << 32 | part(d) << 48;
}

namespace masks {

// The samples of 64 pixels, or of the n last ones of a row, for which the test holds.
template <int channels, class Test, class... S>
[[gnu::always_inline]] inline Samples samples(const Test& test, int64_t x, int64_t n, const S*... src) {
  Samples s{};
#pragma unroll
  for (int k = 0; k < channels; k++) {
    const int64_t i = x * channels + k * 64;
    const Lanes lanes = n >= 64 ? allLanes : firstLanes(std::max<int64_t>(0, n * channels - k * 64));
    if (n >= 64)
      s.word[k] = lanesOf(test(load<64>(rows::at(src, i, k % 3 * 64))...));
    else if (lanes)
      s.word[k] = lanesOf(test(load<64>(rows::at(src, i, k % 3 * 64), lanes)...));
  }
  return s;
}

}  // namespace masks

// dst = 255 for the pixels in whose every colour the test holds, else 0. A source is an Image or a Constant.
template <class Test, class... S>
inline void testPixels(const Test& test, Layout layout, RoiSizeL roi, Image<uint8_t> dst, const S&... src) {
  int64_t n = roi.width, h = roi.height;
  if (rows::dense(dst, n) && (rows::dense(src, n * layout.channels) && ...)) n *= h, h = 1;
  const auto row = [&]<int channels>(std::integral_constant<int, channels>, uint8_t* dst, auto... src) {
    const auto mask = [&](int64_t x) __attribute__((always_inline)) {
      return choose(pixelsOf(masks::samples<channels>(test, x, n - x, src...), {channels, layout.keepsAlpha}),
                    Line(255), Line(0));
    };
    int64_t x = 0;
    for (; x + 64 <= n; x += 64) store(dst + x, mask(x));
    if (x < n) store(dst + x, mask(x), firstLanes(n - x));
  };
  for (int64_t y = 0; y < h; y++) {
    if (layout.channels == 1) row(std::integral_constant<int, 1>(), dst.row(y), rows::row(src, y)...);
    if (layout.channels == 3) row(std::integral_constant<int, 3>(), dst.row(y), rows::row(src, y)...);
    if (layout.channels == 4) row(std::integral_constant<int, 4>(), dst.row(y), rows::row(src, y)...);
  }
}

}  // namespace olmi

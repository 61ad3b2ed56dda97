// Pixels chosen one by one, 64 at a time: testPixels makes a mask of a test's results, choosePixels takes each pixel
// from one image or another, writeChosen writes those that a mask names.
#pragma once

#include <algorithm>

#include "core/rows.h"

namespace olmi {

// One bit for each sample of 64 pixels, in as many words as a pixel has channels.
struct Samples {
  Lanes word[4];
};

// One bit for each of the 64 pixels, set where those of all its colours are.
inline Lanes pixelsOf(Samples s, Layout layout) {
  const auto [a, b, c, d] = s.word;
  if (layout.channels == 1) return a;
  if (layout.channels == 3) {  // two pixels stand in two words each: they fail where a part of them does
    const auto pixels = [](Lanes word) { return _pext_u64(word, everyThird); };
    const Lanes x = ~a, y = ~b, z = ~c;
    return ~(pixels(x | x >> 1 | x >> 2) | pixels(y << 1 | y | y >> 1) << 21 | pixels(z << 2 | z << 1 | z) << 42);
  }
  const auto pixels = [&](Lanes word) {  // a sum carries into the fourth bit where the other three are set
    const Lanes colours = (word & colourLanes) + firstInEach(4, 1);
    return _pext_u64(layout.keepsAlpha ? colours : colours & word, ~colourLanes);
  };
  return pixels(a) | pixels(b) << 16 | pixels(c) << 32 | pixels(d) << 48;
}

// All samples of the chosen pixels.
inline Samples samplesOf(Lanes pixels, int channels) {
  if (channels == 1) return {pixels};
  if (channels == 4)
    return {lanesOf(pixels, 4, 15), lanesOf(pixels >> 16, 4, 15), lanesOf(pixels >> 32, 4, 15),
            lanesOf(pixels >> 48, 4, 15)};
  const auto spread = [](Lanes pixels) { return _pdep_u64(pixels, everyThird); };
  const Lanes x = spread(pixels), y = spread(pixels >> 21), z = spread(pixels >> 42);
  return {x | x << 1 | x << 2, y >> 1 | y | y << 1, z >> 2 | z >> 1 | z};
}

namespace masks {

// The samples for which the test holds, of the 64 pixels from x on, or of the n that are left in the row.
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

// dst = 255 where the test holds for all colours of a pixel, else 0. Each source is an Image or a Constant.
template <class Test, class... S>
inline void testPixels(const Test& test, Layout layout, RoiSizeL roi, Image<uint8_t> dst, const S&... src) {
  int64_t n = roi.width, h = roi.height;
  if (rows::dense(dst, n) && (rows::dense(src, n * layout.channels) && ...)) n *= h, h = 1;
  const auto row = [&]<int channels>(std::integral_constant<int, channels>, uint8_t* dst, auto... src) {
    const auto mask = [&](int64_t x, int64_t left) __attribute__((always_inline)) {
      return choose(pixelsOf(masks::samples<channels>(test, x, left, src...), {channels, layout.keepsAlpha}), Line(255),
                    Line(0));
    };
    int64_t x = 0;
    for (; x + 64 <= n; x += 64) store(dst + x, mask(x, 64));
    if (x < n) store(dst + x, mask(x, n - x), firstLanes(n - x));
  };
  for (int64_t y = 0; y < h; y++) {
    if (layout.channels == 1) row(std::integral_constant<int, 1>(), dst.row(y), rows::row(src, y)...);
    if (layout.channels == 3) row(std::integral_constant<int, 3>(), dst.row(y), rows::row(src, y)...);
    if (layout.channels == 4) row(std::integral_constant<int, 4>(), dst.row(y), rows::row(src, y)...);
  }
}

// dst = b where test(a, constant) holds for all three channels of a pixel, else a.
template <class Test, class T>
inline void choosePixels(const Test& test, RoiSizeL roi, Image<T> dst, Image<const T> a, Image<const T> b,
                         const Constant<T>& constant) {
  for (int64_t y = 0; y < roi.height; y++)
    for (int64_t x = 0; x < roi.width; x += 64) {
      const Samples chosen =
          samplesOf(pixelsOf(masks::samples<3>(test, x, roi.width - x, a.row(y), rows::row(constant, y)), C3), 3);
      for (int k = 0; k < 3; k++) {
        const int64_t i = 3 * x + 64 * k, left = 3 * roi.width - i;
        if (left <= 0) break;
        const Lanes lanes = firstLanes(left);
        fetchAhead(a.row(y) + i), fetchAhead(b.row(y) + i), fetchAhead(dst.row(y) + i);
        store(dst.row(y) + i, choose(chosen.word[k], load<64>(b.row(y) + i, lanes), load<64>(a.row(y) + i, lanes)),
              lanes);
      }
    }
}

// Writes the pixels whose byte in the mask isn't 0. The source is an Image or a Constant.
template <class T, class S>
inline void writeChosen(Layout layout, RoiSizeL roi, Image<T> dst, const S& src, Image<const uint8_t> mask) {
  int64_t n = roi.width, h = roi.height;
  const int64_t samples = n * layout.channels;
  if (rows::dense(mask, n) && rows::dense(dst, samples) && rows::dense(src, samples)) n *= h, h = 1;
  const Lanes stored = storedLanes(layout);
  withOneOf<1, 3, 4>(layout.channels, [=, &src](auto channels) {
    for (int64_t y = 0; y < h; y++) {
      const uint8_t* m = mask.row(y);
      T* d = dst.row(y);
      const auto* s = rows::row(src, y);
      const auto write = [=](int64_t x, Lanes pixels) __attribute__((always_inline)) {
        const Samples chosen = samplesOf(pixels, channels);
#pragma unroll
        for (int k = 0; k < channels; k++) {
          const Lanes lanes = chosen.word[k] & stored;
          if (!lanes) continue;
          const int64_t i = x * channels + 64 * k;
          const T* from = rows::at(s, i, k % 3 * 64);
          for (int line = 0; line < 64; line += 64 / sizeof(T)) fetchAhead(from + line), fetchAhead(d + i + line);
          store(d + i, load<64>(from, lanes), lanes);
        }
      };
      int64_t x = 0;
      for (; x + 64 <= n; x += 64) write(x, lanesOf(load<64>(m + x) != 0));
      if (x < n) write(x, lanesOf(load<64>(m + x, firstLanes(n - x)) != 0));
    }
  });
}

}  // namespace olmi

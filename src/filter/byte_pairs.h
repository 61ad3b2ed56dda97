// Masks of small integers over rows of bytes, at twice the speed of others.
#pragma once

#include <algorithm>

#include "core/image.h"
#include "core/math.h"
#include "core/quarters.h"

namespace olmi {

// The magnitudes of the taps add up to 128 at the most, and none is 128, so that sums fit 16 bits. Rows go in pairs; a
// last row alone has zeros below.
struct BytePairs {
  const uint32_t* first;  // for each column the upper tap in the low byte, the lower one in the next; all that twice
  int64_t width, height;
};

template <int known, class Finish>
[[gnu::noinline]] void correlatePairs(Image<const uint8_t> windows, int64_t n, int64_t rows, int channels,
                                      const BytePairs& mask, Image<uint8_t> dst, Finish finish) {
  constexpr int R = 4, N = 64;
  const int64_t kw = known ? known : mask.width, kh = known ? known : mask.height;

  const auto block = [&](auto samples, int64_t y, int64_t x, Lanes lanes) __attribute__((always_inline)) {
    Vec<int16_t, 32> first[R] = {}, second[R] = {};  // sums of the first and of the second halves of all quarters
    const int64_t present = std::min<int64_t>(R, rows - y), last = kh + present - 2;
    const auto fold = [&](int64_t r) __attribute__((always_inline)) {
      const uint8_t *const upper = windows.row(y + r) + x, *const lower = windows.row(y + std::min(r + 1, last)) + x;
      for (int64_t j = 0; j < kw; j++) {
        const Line a = samples(upper + j * channels), b = samples(lower + j * channels);
        const Line low = interleave<1, 0>(a, b), high = interleave<1, 1>(a, b);
#pragma unroll
        for (int q = 0; q < R; q++)  // row r of the source is row r - q in the window of row q
          if (r >= q && r - q < kh && (r - q) % 2 == 0) {
            const auto taps = bits<int8_t>(Vec<uint32_t, 16>(mask.first[(r - q) / 2 * kw + j]));
            first[q] += multiplyPairs(low, taps), second[q] += multiplyPairs(high, taps);
          }
      }
    };
    if constexpr (known > 0) {
#pragma unroll
      for (int r = 0; r < known + R - 1; r++)
        if (r <= last) fold(r);
    } else {
      for (int64_t r = 0; r <= last; r++) fold(r);
    }

    const auto words = [&](auto sums) {
      const Line zero = 0, s = bits<uint8_t>(sums);
      return packQuarters<int16_t>(finish(bits<int32_t>(interleave<2, 0>(zero, s))),
                                   finish(bits<int32_t>(interleave<2, 1>(zero, s))));
    };
#pragma unroll
    for (int q = 0; q < R; q++) {
      if (q >= present) break;
      const Line pixels = packQuarters<uint8_t>(words(first[q]), words(second[q]));
      put(dst.row(y + q) + x, pixels, lanes);
    }
  };

  const auto whole = [](const uint8_t* p) { return load<N>(p); };
  for (int64_t y = 0; y < rows; y += R) {
    int64_t x = 0;
    for (; x + N <= n; x += N) block(whole, y, x, allLanes);
    if (n < N)
      block([=](const uint8_t* p) { return load<N>(p, firstLanes(n)); }, y, 0, firstLanes(n));
    else if (x < n)
      block(whole, y, n - N, allLanes << (x + N - n));
  }
}

// dst = finish(sums * 65536), limited to a byte. finish() makes integers of integers, 16 at a time.
template <class Finish>
inline void correlate(Image<const uint8_t> windows, int64_t n, int64_t rows, int channels, const BytePairs& mask,
                      Image<uint8_t> dst, Finish finish) {
  if (mask.width == 3 && mask.height == 3) return correlatePairs<3>(windows, n, rows, channels, mask, dst, finish);
  if (mask.width == 5 && mask.height == 5) return correlatePairs<5>(windows, n, rows, channels, mask, dst, finish);
  correlatePairs<0>(windows, n, rows, channels, mask, dst, finish);
}

}  // namespace olmi

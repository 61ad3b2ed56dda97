// Masks of any numbers and any size over rows of samples, near the processor's limit of multiply-adds.
#pragma once

#include <algorithm>

#include "core/image.h"
#include "core/math.h"
#include "core/shuffle.h"

namespace olmi {

// A mask, row by row from the tap that meets the first pixel of a window. A convolution turns it round: `first` is then
// its last tap, and `next` -1.
template <class T>
struct Mask {
  const T* first;
  int64_t width, height;
  int64_t next = 1;
};

// Calls f with n as a constant, if it lies between the ends.
template <int first, int last, class F>
[[gnu::always_inline]] inline void withConstant(int64_t n, const F& f) {
  const auto one = [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
    (void)((n == first + i && (f(std::integral_constant<int, first + i>()), true)) || ...);
  };
  one(std::make_integer_sequence<int, last - first + 1>());
}

// Orders of additions: one tap after the other, row by row. Or first the columns that make groups of 8, then the
// others. filter/order.h has more.
struct InRows {
  static constexpr bool chain = true, byRows = true;
};
struct InGroups {
  static constexpr bool chain = true, byRows = false;
};

// Calls put(y, x, lanes, sums) with the sums of the windows from sample x of row y on; `lanes` says which of them are
// wanted. Rows have n samples, whose neighbours in a window stand `distance` bytes apart. Sums begin with `start`: -0.0
// keeps the sign of a zero that a single product gives.
//
// Four rows at a time, four registers wide: so many sums at once keep the multipliers busy, and share what is loaded.
template <class Order, class T, class S, class K, class Put>
[[gnu::noinline]] void correlate(Image<const S> windows, int64_t n, int64_t rows, int64_t distance, const Mask<K>& mask,
                                 T start, Put put) {
  constexpr int N = 64 / sizeof(T), R = 4, wide = 4;
  const int64_t kw = mask.width, kh = mask.height, next = mask.next;

  const auto block = [&]<int V>(std::integral_constant<int, V>, int64_t y, int64_t x, Lanes lanes)
      __attribute__((always_inline)) {
    Vec<T, N> sums[R][V];
    for (auto& row : sums)
      for (auto& sum : row) sum = start;

    // Adds the products of the columns from `begin` to `end` of row r, which is row r - q in the window of result q.
    const auto add = [&](int64_t r, int64_t begin, int64_t end) __attribute__((always_inline)) {
      const auto samples = [&](int64_t j, int v) __attribute__((always_inline)) {
        const S* const p = Image<const S>{windows.row(y + r) + x + v * N, distance}.row(j);
        return to<T>(V > 1 ? load<N>(p) : load<N>(p, lanes));
      };
      const auto tap = [&](int q, int64_t j) { return mask.first + ((r - q) * kw + j) * next; };
      const auto reaches = [&](int q) { return r >= q && r - q < kh; };
      if constexpr (Order::chain) {
        for (int64_t j = begin; j < end; j++) {
          Vec<T, N> s[V];
#pragma unroll
          for (int v = 0; v < V; v++) s[v] = samples(j, v);
#pragma unroll
          for (int q = 0; q < R; q++) {
            if (!reaches(q)) continue;
            const Vec<T, N> k = T(*tap(q, j));
#pragma unroll
            for (int v = 0; v < V; v++) sums[q][v] = fma(s[v], k, sums[q][v]);
          }
        }
      } else {
        const auto group = [&](int64_t first, auto taps) __attribute__((always_inline)) {
          constexpr int m = decltype(taps)::value;
#pragma unroll
          for (int v = 0; v < V; v++) {
            Vec<T, N> s[m];
#pragma unroll
            for (int j = 0; j < m; j++) s[j] = samples(first + j, v);
#pragma unroll
            for (int q = 0; q < R; q++)
              if (reaches(q)) sums[q][v] = Order::add(sums[q][v], tap(q, first), s, r == q && first == 0);
          }
        };
        for (; end - begin >= 8; begin += 8) group(begin, std::integral_constant<int, 8>());
        withConstant<1, 7>(
            end - begin, [&](auto rest) __attribute__((always_inline)) { group(begin, rest); });
      }
    };

    const int64_t present = std::min<int64_t>(R, rows - y), last = kh + present - 1;
    const int64_t groups = Order::byRows ? kw : kw / 8 * 8;
    if (groups > 0)
      for (int64_t r = 0; r < last; r++) add(r, 0, groups);
    if (groups < kw)
      for (int64_t r = 0; r < last; r++) add(r, groups, kw);
#pragma unroll
    for (int q = 0; q < R; q++)
      if (q < present) put(y + q, x, lanes, __builtin_bit_cast(Vec<T, N * V>, sums[q]));
  };

  constexpr int W = wide * N;
  for (int64_t y = 0; y < rows; y += R) {
    if (n < W) {
      for (int64_t x = 0; x < n; x += N) block(std::integral_constant<int, 1>(), y, x, firstLanes(n - x));
      continue;
    }
    int64_t x = 0;
    for (; x + W <= n; x += W) block(std::integral_constant<int, wide>(), y, x, allLanes);
    if (x < n) block(std::integral_constant<int, wide>(), y, n - W, allLanes << (x + W - n));  // some once more
  }
}

// Small integers over bytes, at twice the speed: the magnitudes of the taps add up to 128 at the most, and none is 128,
// so that sums fit 16 bits. Rows go in pairs; a last row alone has zeros below.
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
      lanes == allLanes ? store(dst.row(y + q) + x, pixels) : store(dst.row(y + q) + x, pixels, lanes);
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

// Sums of neighbours in a row, for windows of any width.
#pragma once

#include <algorithm>

#include "core/shuffle.h"

namespace olmi {

// Exact sums of integers, each made from the one before it: the width costs nothing. Calls end(x, sums) for every 16
// places of a row of n, where sums[i] = row[x + i] + row[x + i + channels] + ... has `width` terms. Nothing else is
// read.
template <int channels, class Sum, class T, class End>
inline void slidingSums(const T* row, int64_t n, int64_t width, const End& end) {
  constexpr int N = 16;
  using V = Vec<Sum, N>;
  const int64_t reach = width * channels, all = n + reach - channels;
  Sum first[N] = {};
  for (int64_t i = 0; i < reach; i += channels)
    for (int c = 0; c < channels; c++) first[c] += row[i + c];
  // What a pixel adds to the sum before it reaches all later pixels of the register.
  const auto added = [](V v) {
    const V zero = 0;
    v += shuffle(zero, v, [](int i) { return i < channels ? i : N + i - channels; });
    if constexpr (2 * channels < N)
      v += shuffle(zero, v, [](int i) { return i < 2 * channels ? i : N + i - 2 * channels; });
    if constexpr (4 * channels < N)
      v += shuffle(zero, v, [](int i) { return i < 4 * channels ? i : N + i - 4 * channels; });
    if constexpr (8 * channels < N)
      v += shuffle(zero, v, [](int i) { return i < 8 * channels ? i : N + i - 8 * channels; });
    return v;
  };
  const auto at = [&](int64_t i) {
    return to<Sum>(i + N <= all ? load<N>(row + i) : load<N>(row + i, firstLanes(std::max<int64_t>(all - i, 0))));
  };
  V sums = load<N>(first);
  sums = shuffle(sums, sums, [](int i) { return i % channels; });
  for (int64_t x = 0; x < n; x += N) {
    const V changes = added(at(x + reach) - at(x)), zero = 0;
    end(x, V(sums + shuffle(zero, changes, [](int i) { return i < channels ? i : N + i - channels; })));
    sums += changes;
    sums = shuffle(sums, sums, [](int i) { return N - channels + i % channels; });
  }
}

// Sums without a subtraction, from those of 2, 4, 8 ... neighbours: for small types, and for reals, where a value must
// not leave a trace in windows that don't hold it. out[i] = x[i] + x[i + distance] + ... with `width` terms, for i < n.
// x is overwritten. Both have room for a register behind their last value.
template <class T>
inline void neighbourSums(T* x, T* out, int64_t n, int64_t width, int64_t distance = 1) {
  constexpr int N = 128 / sizeof(T);
  int64_t have = 0;
  for (int64_t bit = 1;; bit *= 2) {  // x[i] is the sum of `bit` values from i on
    if (width & bit) {
      for (int64_t i = 0; i < n; i += N)
        store(out + i, have ? load<N>(out + i) + load<N>(x + have * distance + i) : load<N>(x + i));
      have += bit;
    }
    if (have == width) return;
    for (int64_t i = 0; i < n + (width - 2 * bit) * distance; i += N)
      store(x + i, load<N>(x + i) + load<N>(x + bit * distance + i));
  }
}

}  // namespace olmi

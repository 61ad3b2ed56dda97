// Sums of neighbours in a row, for windows of any width.
#pragma once

#include <algorithm>

#include "core/shuffle.h"

namespace olmi {

// The lanes move up by n places.
template <int n, class V>
inline V movedUp(V v, V zeros) {
  return n < laneCount<V> ? shuffle(zeros, v, [](int i) { return i < n ? i : laneCount<V> + i - n; }) : zeros;
}

// Sums that are each made from the one before it: the width costs nothing. Calls end(x, sums, lanes) for every 16
// places of a row of n, where sums[i] = row[x + i] + row[x + i + channels] + ... has `width` terms; `lanes` says which
// of the places there are. samples(i, lanes) gives the chosen ones of 16 values from row[i] on, as Sum; no others are
// needed.
template <int channels, class Sum, class Samples, class End>
inline void slidingSumsOf(const Samples& samples, int64_t n, int64_t width, const End& end) {
  constexpr int N = 16, whole = N / channels * channels;  // lanes that are whole pixels
  using V = Vec<Sum, N>;
  V zeros = 0;
  if constexpr (sizeof(V) == 64) zeros = settled(zeros);  // known zeros would become a slower instruction
  // Every pixel added to all later ones.
  const auto added = [=](V v) {
    v += movedUp<channels>(v, zeros), v += movedUp<2 * channels>(v, zeros);
    v += movedUp<4 * channels>(v, zeros), v += movedUp<8 * channels>(v, zeros);
    return v;
  };

  const int64_t reach = width * channels, all = n + reach - channels;
  V sums = 0;  // of the window before the next register, in every pixel
  for (int64_t i = 0; i < reach; i += whole) sums += samples(i, firstLanes(std::min<int64_t>(reach - i, whole)));
  sums = added(sums);
  sums = shuffle(sums, sums, [](int i) { return whole - channels + i % channels; });

  const auto next = [&](int64_t x, V entering, V leaving, Lanes lanes) {
    const V changes = added(entering - leaving);
    end(x, V(sums + movedUp<channels>(changes, zeros)), lanes);
    sums += changes;
    sums = shuffle(sums, sums, [](int i) { return N - channels + i % channels; });
  };
  int64_t x = 0;
  for (; x + N + channels <= n; x += N) next(x, samples(x + reach, allLanes), samples(x, allLanes), allLanes);
  for (; x < n; x += N)
    next(x, samples(x + reach, firstLanes(std::max<int64_t>(all - x - reach, 0))), samples(x, firstLanes(all - x)),
         firstLanes(n - x));
}

// Exact sums of integers that stand in memory.
template <int channels, class Sum, class T, class End>
inline void slidingSums(const T* row, int64_t n, int64_t width, const End& end) {
  const auto samples = [=](int64_t i, Lanes lanes) {
    return to<Sum>(lanes == allLanes ? load<16>(row + i) : load<16>(row + i, lanes));
  };
  slidingSumsOf<channels, Sum>(samples, n, width, end);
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

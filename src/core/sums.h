// Sums of neighbours in a row, for windows of any width.
#pragma once

#include <algorithm>
#include <bit>

#include "core/shuffle.h"

namespace olmi {

// The lanes moved up by n places, after n zeros.
template <int n, class V>
inline V movedUp(V v, V zeros) {
  return n < laneCount<V> ? shuffle(zeros, v, [](int i) { return i < n ? i : laneCount<V> + i - n; }) : zeros;
}

// Sums that are each made from the one before, so that the width costs nothing. Calls end(x, sums, lanes) for every N
// places of a row of n, where sums[i] = row[x + i] + row[x + i + channels] + ... has `width` terms, and `lanes` are the
// places that the row still has. samples(i, lanes) gives the chosen ones of N values from row[i] on, as Sum; no others
// are needed. N is 16 or 32.
template <int channels, class Sum, int N = 16, class Samples, class End>
inline void slidingSumsOf(const Samples& samples, int64_t n, int64_t width, const End& end) {
  constexpr int whole = N / channels * channels;  // lanes that are whole pixels
  using V = Vec<Sum, N>;
  const V zeros = settled(V(0));  // known ones would become a slower instruction
  // Every pixel added to all later ones.
  const auto added = [=](V v) {
    v += movedUp<channels>(v, zeros), v += movedUp<2 * channels>(v, zeros);
    v += movedUp<4 * channels>(v, zeros), v += movedUp<8 * channels>(v, zeros);
    if constexpr (N > 16 * channels) v += movedUp<16 * channels>(v, zeros);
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

// The same for integers that stand in memory. Their sums are exact.
template <int channels, class Sum, class T, class End>
inline void slidingSums(const T* row, int64_t n, int64_t width, const End& end) {
  const auto samples = [=](int64_t i, Lanes lanes) { return to<Sum>(get<16>(row + i, lanes)); };
  slidingSumsOf<channels, Sum>(samples, n, width, end);
}

// The first steps of neighbourSums: `most` of them, or fewer where the windows end before. Returns the number of steps.
template <int distance, int most, class T>
[[gnu::always_inline]] inline int shortSums(const T* row, T* x, T* out, int64_t n, int64_t width, const T* ahead) {
  constexpr int N = 64 / sizeof(T);
  if constexpr (most > 1)
    if (width >> (most - 1) == 0) return shortSums<distance, most - 1>(row, x, out, n, width, ahead);
  using V = Vec<T, N>;
  using Places = decltype(V() < V());
  const int64_t all = n + (width - 1) * distance;
  V next[most] = {};
  __builtin_prefetch(ahead + all - 1);
  for (int64_t i = (all - 1) / N * N; i >= 0; i -= N) {
    __builtin_prefetch(ahead + i);
    V v = i + N <= all ? load<N>(row + i) : load<N>(row + i, firstLanes(all - i)), sum = 0;
    unrolled<most>([&](auto k) __attribute__((always_inline)) {  // v is the sum of `bit` values
      constexpr int bit = 1 << k;
      const V rest = pick(v, next[k], numbered<Places>() + Element<Places>((width & (bit - 1)) * distance));
      sum = choose(width & bit ? allLanes : 0, V(sum + rest), sum);
      const V twice = v + later<bit * distance>(v, next[k]);
      next[k] = v, v = twice;
    });
    if (i < n) store(out + i, sum);
    store(x + i, v);
  }
  return most;
}

template <int distance, class T>
void neighbourSums(const T* row, T* x, T* out, int64_t n, int64_t width, const T* ahead) {
  constexpr int N = 64 / sizeof(T), most = std::bit_width(unsigned(N / distance));  // none beyond the next register
  const int steps = shortSums<distance, most>(row, x, out, n, width, ahead);
  int64_t have = width & ((1 << steps) - 1);
  for (int64_t bit = 1 << steps;; bit *= 2) {  // x[i] is the sum of `bit` values from i on
    if (width & bit) {
      for (int64_t i = 0; i < n; i += N) store(out + i, load<N>(out + i) + load<N>(x + have * distance + i));
      have += bit;
    }
    if (have == width) return;
    for (int64_t i = 0; i < n + (width - 2 * bit) * distance; i += N)
      store(x + i, load<N>(x + i) + load<N>(x + bit * distance + i));
  }
}

// Sums without a subtraction, made from those of 2, 4, 8 ... neighbours: for small types, and for reals, where a value
// must not leave a trace in windows that don't hold it. out[i] = row[i] + row[i + distance] + ... with `width` terms,
// for i < n. x is room for sums on the way, and may be the row. Both x and out have room for a register behind their
// last value. The distance is 1, 3 or 4. `ahead` is the row that comes next, which the processor may not foresee.
template <class T>
void neighbourSums(const T* row, T* x, T* out, int64_t n, int64_t width, int distance = 1, const T* ahead = nullptr) {
  if (!ahead) ahead = row;
  if (distance == 1) return neighbourSums<1>(row, x, out, n, width, ahead);
  if (distance == 3) return neighbourSums<3>(row, x, out, n, width, ahead);
  neighbourSums<4>(row, x, out, n, width, ahead);
}

}  // namespace olmi

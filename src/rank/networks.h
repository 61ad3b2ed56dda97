// Sorting without a branch: lists of vectors, each lane sorted by itself. The compiler drops what a result doesn't
// need, so medians are written as if everything were sorted.
#pragma once

#include "core/vec.h"

namespace olmi {

template <class V, int n>
struct List {
  V v[n ? n : 1];
};

// Reals as integers in the same order: -0 stands below +0, and a NaN at the end that its sign says. Integers are
// compared faster than reals, and no value is lost.
template <class V>
inline auto ordered(V v) {
  using T = Element<V>;
  if constexpr (std::is_floating_point_v<T>) {
    using I = std::conditional_t<sizeof(T) == 4, int32_t, int64_t>;
    const auto i = bits<I>(v);
    return i ^ (i >> (sizeof(T) * 8 - 1) & highest<I>);
  } else {
    return v;
  }
}
template <class T, class V>
inline auto fromOrdered(V v) {
  if constexpr (std::is_floating_point_v<T>)
    return bits<T>(ordered(bits<T>(v)));
  else
    return v;
}

namespace networks {

template <class V>
inline V smaller(V a, V b) {
  return __builtin_elementwise_min(a, b);
}
template <class V>
inline V larger(V a, V b) {
  return __builtin_elementwise_max(a, b);
}

template <int from, class V, int n>
[[gnu::always_inline]] inline auto everySecond(const List<V, n>& a) {
  List<V, (n + 1 - from) / 2> r;
#pragma unroll
  for (int i = 0; i < (n + 1 - from) / 2; i++) r.v[i] = a.v[2 * i + from];
  return r;
}

}  // namespace networks

// Odd-even merge of two sorted lists of any lengths.
template <int n, int m, class V>
[[gnu::always_inline]] inline List<V, n + m> merge(const List<V, n>& a, const List<V, m>& b) {
  using namespace networks;
  if constexpr (n == 0) {
    return b;
  } else if constexpr (m == 0) {
    return a;
  } else if constexpr (n == 1 && m == 1) {
    return {smaller(a.v[0], b.v[0]), larger(a.v[0], b.v[0])};
  } else {
    constexpr int evens = (n + 1) / 2 + (m + 1) / 2, odds = n / 2 + m / 2;
    const auto e = merge(everySecond<0>(a), everySecond<0>(b));
    const auto o = merge(everySecond<1>(a), everySecond<1>(b));
    List<V, n + m> r;
    r.v[0] = e.v[0];
#pragma unroll
    for (int i = 0; i < odds; i++) {
      r.v[2 * i + 1] = i + 1 < evens ? smaller(o.v[i], e.v[i + 1]) : o.v[i];
      if (i + 1 < evens) r.v[2 * i + 2] = larger(o.v[i], e.v[i + 1]);
    }
    if constexpr (evens == odds + 2) r.v[n + m - 1] = e.v[evens - 1];
    return r;
  }
}

template <int n, class V>
[[gnu::always_inline]] inline List<V, n> sorted(const List<V, n>& a) {
  if constexpr (n <= 1) {
    return a;
  } else {
    List<V, n / 2> x;
    List<V, n - n / 2> y;
#pragma unroll
    for (int i = 0; i < n; i++) (i < n / 2 ? x.v[i] : y.v[i - n / 2]) = a.v[i];
    return merge(sorted(x), sorted(y));
  }
}

// The value with k smaller ones before it in two sorted lists.
template <int k, int n, int m, class V>
[[gnu::always_inline]] inline V kth(const List<V, n>& a, const List<V, m>& b) {
  using namespace networks;
  V r{};
  bool first = true;
#pragma unroll
  for (int i = 0; i <= n; i++) {
    const int j = k + 1 - i;
    if (j < 0 || j > m) continue;
    const V v = i == 0 ? b.v[j ? j - 1 : 0] : j == 0 ? a.v[i - 1] : larger(a.v[i - 1], b.v[j - 1]);
    r = first ? v : smaller(r, v);
    first = false;
  }
  return r;
}

}  // namespace olmi

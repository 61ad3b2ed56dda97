// The second half of a separable interpolation: the ring in which filtered rows wait, and their sums.
#pragma once

#include <algorithm>

#include "core/round.h"
#include "core/rows.h"

namespace olmi {

// Filtered rows for the vertical pass, from one row of the source up to another. Each is filtered once, whether the
// positions that need it rise, fall or repeat.
template <class R>
class RowRing {
 public:
  // The size of a ring for `slots` rows of n elements, in a buffer at any address.
  static int64_t bytes(int slots, int64_t n) { return 63 + slots * roundUp(n * sizeof(R), 32); }

  RowRing(int slots, int64_t n, uint8_t* buffer)
      : slots_(slots), step_(roundUp(n * sizeof(R), 32)), rows_(reinterpret_cast<uint8_t*>(cacheLine(buffer))) {}

  // Makes the rows from `begin` to `end` unless they are here; there are slots for all of them. filter(r, out, most)
  // makes row r, or up to `most` rows from r on, and returns their number.
  template <class Filter>
  void hold(int64_t begin, int64_t end, const Filter& filter) {
    if (begin > end_ || end < begin_) begin_ = end_ = begin;
    while (begin_ > begin) {
      begin_--, end_ = std::min(end_, begin_ + slots_);
      filter(begin_, place(begin_), 1);
    }
    while (end_ < end) {
      const int64_t free = std::min(begin + slots_ - end_, slots_ - slot(end_));
      end_ += filter(end_, place(end_), int(free));
      begin_ = std::max(begin_, end_ - slots_);
    }
  }
  bool holds(int64_t begin, int64_t end) const { return begin_ <= begin && end <= end_; }
  const R* row(int64_t r) const { return place(r).first; }

  // The rows of some taps: at(0), at(1) and so on, which repeat or rise by one.
  template <class At, class Filter>
  void find(int taps, const At& at, const R** rows, const Filter& filter) {
    hold(at(0), at(taps - 1) + 1, filter);
    for (int k = 0; k < taps; k++) rows[k] = row(at(k));
  }

 private:
  int64_t slot(int64_t r) const { return (uint32_t(r) + (1u << 31)) % uint32_t(slots_); }  // r may be below 0
  Image<R> place(int64_t r) const { return {reinterpret_cast<R*>(rows_ + slot(r) * step_), step_}; }

  const int64_t slots_, step_;
  uint8_t* const rows_;
  int64_t begin_ = 0, end_ = 0;  // the rows that are here
};

// For edge pixels: toward zero, except from a hair below a whole number. Weights add up to a little less than 1 at
// times, and a flat image is to stay as it is.
inline constexpr int RoundEdges = -2;

// A sum of taps as a pixel. Integers are rounded and saturated; what is not a number becomes the lowest value.
template <class D, int rounding, class V>
inline auto pixelOf(V sum) {
  if constexpr (!std::is_integral_v<D>)
    return sum;
  else if constexpr (rounding == RoundEdges)
    return toInteger<D, RoundZero>(fma(sum, 0x1p-20f, sum));
  else
    return toInteger<D, rounding>(sum);
}

// (a * 2^14 + (b - a) * weight + 2^19) / 2^20 of words with 6 fractional bits, all in 16 bits. Only a weight of 1,
// which is 2^14, is too large for them.
template <class D, class V>
inline auto mixedWords(V a, V b, int16_t weight) {
  const int32_t twice = int16_t(weight * 2);
  const auto part = to<int16_t>((to<int32_t>((b - a) * int16_t(2)) * twice) >> 16);
  return packed<D>((a + part + int16_t(32)) >> 6);
}

// n elements of op(rows...). The rows are short and in the caches: finding the destination's lines would cost more than
// it gains.
template <int N, class D, class Op, class... R>
[[gnu::always_inline]] inline void combineRow(D* dst, int64_t n, const Op& op, const R*... rows) {
  int64_t i = 0;
  for (; i + N <= n; i += N) store(dst + i, op(load<N>(rows + i)...));
  const Lanes rest = firstLanes(n - i);
  if (rest) store(dst + i, op(load<N>(rows + i, rest)...), rest);
}

// The vertical pass: n elements of the sum of the rows, each times its weight.
template <class D, int rounding = RoundAsSet, class R, class W>
void combineRows(const R* const* rows, const W* weights, int taps, int64_t n, D* dst) {
  const auto map = [&](const auto& op, auto... k) __attribute__((always_inline)) {
    combineRow<std::is_integral_v<D> ? 64 : 32>(dst, n, op, rows[k]...);
  };
  // Two taps come in whole rows, which stand in larger caches.
  const auto mix = [&](const auto& op, int a, int b) {
    mapRows<std::is_integral_v<D> ? 64 : 16>(op, C1, {n, 1}, Image<D>{dst, 0}, Image{rows[a], 0}, Image{rows[b], 0});
  };
  const auto result = [](auto sum) { return pixelOf<D, rounding>(sum); };
  const W u = weights[0];
  if constexpr (std::is_same_v<W, uint16_t>) {
    const bool one = u == 1 << 14;
    const int16_t weight = one ? 0 : int16_t(u);
    mix([=](auto a, auto b) { return mixedWords<D>(a, b, weight); }, one, 1);
  } else if (taps == 2) {
    mix([=](auto a, auto b) { return result(fma(b - a, u, a)); }, 0, 1);
  } else if constexpr (sizeof(W) == 4) {
    const W v = weights[1], w = weights[2], x = weights[3];
    if (taps == 4)
      return map([=](auto a, auto b, auto c, auto d) { return result(fma(a, u, b * v) + fma(c, w, d * x)); }, 0, 1, 2,
                 3);
    const W y = weights[4], z = weights[5];
    map([=](auto a, auto b, auto c, auto d, auto e,
            auto f) { return result(fma(a, u, fma(c, w, e * y)) + fma(b, v, fma(d, x, f * z))); },
        0, 1, 2, 3, 4, 5);
  }
}

// Adds some rows, each times its weight, one after the other. The first of them may begin the sum.
inline void addRows(const float* const* rows, const float* weights, int count, int64_t n, bool begins, float* sum) {
  for (int64_t i = 0; i < n; i += 128) {
    const Lanes lanes[] = {lanesLeft<64>(n - i), lanesLeft<64>(std::max<int64_t>(n - i - 64, 0))};
    Vec<float, 64> s[2] = {};
    for (int h = 0; h < 2 && !begins; h++) s[h] = get<64>(sum + i + 64 * h, lanes[h]);
    for (int k = 0; k < count; k++)
      for (int h = 0; h < 2; h++) s[h] = fma(get<64>(rows[k] + i + 64 * h, lanes[h]), weights[k], s[h]);
    for (int h = 0; h < 2; h++) put(sum + i + 64 * h, s[h], lanes[h]);
  }
}

}  // namespace olmi

// The second half of a separable interpolation: the ring in which filtered rows wait, and their sums.
#pragma once

#include <algorithm>

#include "core/round.h"
#include "core/rows.h"

namespace olmi {

// The positions or pixels from begin to end.
struct Span {
  int64_t begin, end;

  int64_t nearest(int64_t i) const { return std::clamp(i, begin, end - 1); }
};

// Filtered rows for the vertical pass, from one row of the source up to another. Each is filtered once, whether the
// positions that need it rise, fall or repeat.
template <class R>
class RowRing {
 public:
  // The size of a ring for `slots` rows of n elements, in a buffer at any address.
  static int64_t bytes(int slots, int64_t n) { return 63 + slots * roundUp(n * sizeof(R), 32); }

  RowRing(int slots, int64_t n, uint8_t* buffer) : RowRing(slots, slots, n, buffer, bytes(slots, n)) {}
  // With up to `most` slots, if so many fit. Where the fewest leave room for it, rows begin with a cache line.
  RowRing(int fewest, int most, int64_t n, uint8_t* buffer, int64_t bytes)
      : step_(roundUp(n * sizeof(R), RowRing::bytes(fewest, roundUp(n, 64 / sizeof(R))) <= bytes ? 64 : 32)),
        slots_(std::clamp<int64_t>((bytes - 63) / step_, fewest, most)),
        rows_(reinterpret_cast<uint8_t*>(cacheLine(buffer))) {}

  // Makes the rows from `begin` to `end` unless they are here; there are slots for all of them. filter(r, out, most)
  // makes row r, or up to `most` rows from r on, and returns their number.
  template <class Filter>
  void hold(int64_t begin, int64_t end, const Filter& filter) {
    if (begin > end_ || end < begin_) begin_ = end_ = first_ = begin;
    while (begin_ > begin) {
      begin_--, end_ = std::min(end_, begin_ + slots_);
      if (begin_ < first_) first_ -= slots_;
      filter(begin_, place(begin_), 1);
    }
    while (end_ < end) {
      const int64_t free = std::min(begin + slots_ - end_, slots_ - slot(end_));
      end_ += filter(end_, place(end_), int(free));
      begin_ = std::max(begin_, end_ - slots_);
      if (begin_ >= first_ + slots_) first_ += slots_;
    }
  }
  bool holds(int64_t begin, int64_t end) const { return begin_ <= begin && end <= end_; }
  const R* row(int64_t r) const { return place(r).first; }

  // The rows from `first` on for `count` taps. Those outside `lines` read the nearest.
  void find(int64_t first, int count, Span lines, const R** rows) const {
    if (first < lines.begin || first + count > lines.end) {
      for (int k = 0; k < count; k++) rows[k] = row(lines.nearest(first + k));
      return;
    }
    const uint8_t *const end = rows_ + slots_ * step_, *at = rows_ + slot(first) * step_;
    for (int k = 0; k < count; k++) {
      rows[k] = reinterpret_cast<const R*>(at);
      at = at + step_ == end ? rows_ : at + step_;
    }
  }

  // The rows of some taps: at(0), at(1) and so on, which repeat or rise by one.
  template <class At, class Filter>
  void find(int taps, const At& at, const R** rows, const Filter& filter) {
    hold(at(0), at(taps - 1) + 1, filter);
    for (int k = 0; k < taps; k++) rows[k] = row(at(k));
  }

 private:
  int64_t slot(int64_t r) const { return r - first_ < slots_ ? r - first_ : r - first_ - slots_; }
  Image<R> place(int64_t r) const { return {reinterpret_cast<R*>(rows_ + slot(r) * step_), step_}; }

  const int64_t step_, slots_;
  uint8_t* const rows_;
  int64_t begin_ = 0, end_ = 0;  // the rows that are here
  int64_t first_ = 0;            // that of the first slot, which may be gone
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

// n elements of op(rows...), sent past the caches if it `streams` and they begin with a cache line. The rows are short
// and in the caches: finding the destination's lines would cost more than it gains.
template <int N, class D, class Op, class... R>
[[gnu::always_inline]] inline void combineRow(D* dst, int64_t n, bool streams, const Op& op, const R*... rows) {
  int64_t i = 0;
  streams = streams && reinterpret_cast<uintptr_t>(dst) % 64 == 0;
  for (; i + N <= n; i += N) {
    const auto result = op(load<N>(rows + i)...);
    if constexpr (sizeof result % 64 == 0)
      if (streams) {
        stream(dst + i, result);
        continue;
      }
    store(dst + i, result);
  }
  const Lanes rest = firstLanes(n - i);
  if (rest) store(dst + i, op(load<N>(rows + i, rest)...), rest);
}
template <int N, class D, class Op, class... R>
[[gnu::always_inline]] inline void combineRow(D* dst, int64_t n, const Op& op, const R*... rows) {
  combineRow<N>(dst, n, false, op, rows...);
}

// The vertical pass: n elements of the sum of the rows, each times its weight.
template <class D, int rounding = RoundAsSet, class R, class W>
[[gnu::always_inline]] inline void combineRows(const R* const* rows, const W* weights, int taps, int64_t n, D* dst,
                                               bool streams = false) {
  const auto map = [&](const auto& op, auto... k) __attribute__((always_inline)) {
    combineRow<std::is_integral_v<D> ? 64 : 32>(dst, n, streams, op, rows[k]...);
  };
  // Two taps come in whole rows: where they stream, it pays to find the destination's lines.
  const auto mix = [&](const auto& op, int a, int b) {
    if (!streams) return map(op, a, b);
    mapRows<std::is_integral_v<D> ? 64 : 16>(op, C1, {n, 1}, true, Image<D>{dst, 0}, Image{rows[a], 0},
                                             Image{rows[b], 0});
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

// Adds as many rows as there are k, each times its weight, one after the other. The first of them may begin the sum.
template <int... k>
void addRows(const float* const* rows, const float* weights, std::integer_sequence<int, k...>, int64_t n, bool begins,
             float* sum, bool streams) {
  const auto add = [&](auto sum, auto... row) {
    ((sum = fma(row, weights[k], sum)), ...);
    return sum;
  };
  const auto begin = [&](auto... row) { return add(Vec<float, 64>(0), row...); };
  if (begins)
    combineRow<64>(sum, n, streams, begin, rows[k]...);
  else
    combineRow<64>(sum, n, streams, add, sum, rows[k]...);
}

}  // namespace olmi

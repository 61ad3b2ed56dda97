// reduceRows carries an operation that sums, compares or counts over images: rows, runs and tails. It knows memory and
// nothing of arithmetic.
#pragma once

#include <algorithm>
#include <array>

#include "core/rows.h"
#include "core/shuffle.h"

namespace olmi {

// Adds the whole blocks of K * N samples between i and n by sums[k] = op(sums[k], samples...), where sample k * N + j
// of a block goes to lane j of sums[k]. Returns the end of the last block. Families whose results depend on the order
// of their additions build their own arrangement of lanes from this function and reduceRest.
template <int N, int K, class Op, class Sums, class... S>
[[gnu::always_inline]] inline int64_t reduceBlocks(Sums* sums, const Op& op, int64_t i, int64_t n, const S*... src) {
  for (; i + K * N <= n; i += K * N)
#pragma unroll
    for (int k = 0; k < K; k++) sums[k] = op(sums[k], load<N>(rows::at(src, i + k * N, k * N))...);
  return i;
}

// Adds the samples between i and n, which are less than a block, in the same arrangement. The other lanes stay as they
// are; where the operation puts `evensFirst`, it gets zeros for them.
template <int N, int K, bool evensFirst = false, class Op, class Sums, class... S>
[[gnu::always_inline]] inline void reduceRest(Sums* sums, const Op& op, int64_t i, int64_t n, const S*... src) {
#pragma unroll
  for (int k = 0; k < K; k++) {
    if (i + k * N >= n) break;
    const Lanes lanes = firstLanes(n - i - k * N);
    const Sums sum = op(sums[k], load<N>(rows::at(src, i + k * N, k * N), lanes)...);
    sums[k] = evensFirst ? sum : choose(lanes, sum, sums[k]);
  }
}

// Adds one row, or a part of it that begins at a multiple of 3 * N. Three accumulators of N lanes hold a whole number
// of pixels in every layout, so a lane only ever meets samples of one channel and one loop serves all layouts.
template <int N, class Op, class Sums, class... S>
[[gnu::always_inline]] inline void reduceRow(Sums (&sums)[3], const Op& op, int64_t i, int64_t n, const S*... src) {
  i = reduceBlocks<N, 3>(sums, op, i, n, src...);
  reduceRest<N, 3>(sums, op, i, n, src...);
}

// Brings the lanes of each channel together, by halving the run of lanes again and again. Element c of the result is
// the total of channel c.
template <class V, class Op>
[[gnu::always_inline]] inline auto foldChannels(V a, V b, V c, int channels, const Op& op) {
  constexpr int N = laneCount<V>;
  if constexpr (N > 4) {
    const auto x = halves(a), y = halves(b), z = halves(c);
    return foldChannels(op(x.low, y.high), op(x.high, z.low), op(y.low, z.high), channels, op);
  } else {
    std::array<Element<V>, 12> lanes;
    store(&lanes[0], a), store(&lanes[4], b), store(&lanes[8], c);
    for (int c = 0; c < channels; c++) {
      auto total = lanes[c];
      for (int i = c + channels; i < 12; i += channels) total = op(total, lanes[i]);
      lanes[c] = total;
    }
    return lanes;
  }
}

// Sums of type Part, one for each lane of V. Unsigned lanes half as wide are added without being widened first: the low
// half of the sums takes each pair of lanes as one number, the high half the upper lane of each pair alone. Signed
// lanes of 32 bits aren't widened either: the low half has their sums modulo 2^32, the high half those of their upper
// 16 bits.
template <class Part, class V>
struct PartialSums {
  using Sums = Vec<Part, laneCount<V>>;
  static constexpr int width = 8 * sizeof(Element<V>);
  static constexpr bool paired =
      std::is_unsigned_v<Part> && std::is_unsigned_v<Element<V>> && sizeof(Part) == 2 * sizeof(Element<V>);
  static constexpr bool split = std::is_same_v<Part, int64_t> && std::is_same_v<Element<V>, int32_t>;
  static constexpr int64_t most = split ? 65536 : highest<int64_t>;

  [[gnu::always_inline]] static Sums add(Sums sums, V v) {
    if constexpr (split) {
      const auto parts = bits<int32_t>(sums);
      return __builtin_bit_cast(Sums, Halves<decltype(parts)>{halves(parts).low + v, halves(parts).high + (v >> 16)});
    } else if constexpr (paired) {
      const auto pairs = bits<Part>(v);
      return __builtin_bit_cast(Sums, Halves<Sums>{halves(sums).low + pairs, halves(sums).high + (pairs >> width)});
    } else {
      return sums + to<Part>(v);
    }
  }

  // The sums in the order of the lanes.
  static Sums ordered(Sums sums) {
    if constexpr (split) {
      const auto parts = bits<int32_t>(sums);
      const auto low = to<int64_t>(halves(parts).low), high = to<int64_t>(halves(parts).high) << 16;
      return high + (low - high & 0xffffffff);
    } else if constexpr (paired) {
      return alternating(halves(sums).low - (halves(sums).high << width), halves(sums).high);
    } else {
      return sums;
    }
  }
};

// The exact total of op(samples...) for each channel. Its results are lanes of the integer type Part, or narrower. They
// are added up in Part, which can hold `most` of them and is emptied into 64 bits before it overflows. More sources are
// as for mapRows. An operation that puts the results of even lanes before those of odd ones saves shuffles: say
// `evensFirst`. Of zeros it must then make zeros, and for images of one channel it may join neighbours.
template <class Part, bool evensFirst = false, class Op, class T, class... S>
inline void reduceRows(int64_t (&totals)[4], int64_t most, const Op& op, Layout layout, RoiSizeL roi,
                       Image<const T> src, const S&... more) {
  constexpr int N = 64 / sizeof(T);
  using Result =
      decltype(op(load<N>(rows::at(rows::row(src, 0), 0, 0)), load<N>(rows::at(rows::row(more, 0), 0, 0))...));
  using Partial = PartialSums<Part, Result>;
  const auto plus = [](auto a, auto b) { return a + b; };
  typename Partial::Sums parts[3] = {};
  Vec<int64_t, laneCount<Result>> sums[3] = {};
  most = std::min(most, Partial::most);
  int64_t room = most;
  const auto empty = [&] {
    for (int k = 0; k < 3; k++) sums[k] += to<int64_t>(Partial::ordered(parts[k])), parts[k] = 0;
    room = most;
  };

  int64_t n = roi.width * layout.channels, h = roi.height;
  if (rows::dense(src, n) && (rows::dense(more, n) && ...)) n *= h, h = 1;
  const auto include = [&](auto sum, auto... v) { return Partial::add(sum, op(v...)); };
  const auto result = [&](auto, auto... v) { return op(v...); };
  for (int64_t y = 0; y < h; y++)
    for (int64_t i = 0, end; i < n; i = end) {
      end = std::min(n, i + room * 3 * N);
      const int64_t whole = reduceBlocks<N, 3>(parts, include, i, end, rows::row(src, y), rows::row(more, y)...);
      Result rest[3] = {};
      reduceRest<N, 3, evensFirst>(rest, result, whole, end, rows::row(src, y), rows::row(more, y)...);
      for (int k = 0; k < 3; k++) parts[k] = Partial::add(parts[k], rest[k]);
      room -= (end - i + 3 * N - 1) / (3 * N);
      if (room == 0) empty();
    }
  empty();
  if constexpr (evensFirst)
    for (auto& sum : sums) sum = alternating(halves(sum).low, halves(sum).high);
  std::copy_n(foldChannels(sums[0], sums[1], sums[2], layout.channels, plus).begin(), 4, totals);
}

// The same totals in double, for results of up to 32 bits. An image whose total could pass 64 bits is added up in
// bands.
template <class Part, bool evensFirst = false, class Op, class... S>
inline void sumRows(double* sums, int64_t most, const Op& op, Layout layout, RoiSizeL roi, Image<const S>... src) {
  constexpr int64_t pixels = highest<int64_t> / (int64_t(65535) * 65535);
  const int64_t band = std::max<int64_t>(1, pixels / roi.width);
  std::fill_n(sums, layout.colours(), 0.0);
  for (int64_t y = 0; y < roi.height; y += band) {
    int64_t totals[4];
    reduceRows<Part, evensFirst>(totals, most, op, layout, {roi.width, std::min(band, roi.height - y)},
                                 Image{src.row(y), src.step}...);
    for (int c = 0; c < layout.colours(); c++) sums[c] += double(totals[c]);
  }
}

// Brings the lanes of each channel together where the order counts: the second half of the lanes joins the first, until
// one pixel is left.
template <class T, class Op>
inline void foldHalves(T* lanes, int count, int channels, const Op& op) {
  while (count > channels) {
    count /= 2;
    for (int i = 0; i < count; i++) lanes[i] = op(lanes[i], lanes[i + count]);
  }
}

}  // namespace olmi

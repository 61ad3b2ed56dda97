// reduceRows carries an operation that sums, compares or counts over images: rows, runs and tails. It knows memory and
// nothing of arithmetic.
#pragma once

#include <algorithm>
#include <array>

#include "core/rows.h"

namespace olmi {

// An accumulator has a lane for each of 192 samples, a whole number of pixels in every layout: lane i always meets the
// samples i, i + 192, i + 384 ... of a row, all of one channel, so one loop serves every layout.
inline constexpr int reduceLanes = 192;

// Takes the whole blocks of K * N samples between i and n: sample k * N + j of a block goes to lane j of sums[k] by
// sums[k] = op(sums[k], samples...). Returns where the blocks end. Families whose results depend on the order of their
// additions build their own arrangement of lanes from this function and reduceRest.
template <int N, int K, class Op, class Sums, class... S>
[[gnu::always_inline]] inline int64_t reduceBlocks(Sums* sums, const Op& op, int64_t i, int64_t n, const S*... src) {
  for (; i + K * N <= n; i += K * N)
#pragma unroll
    for (int k = 0; k < K; k++) sums[k] = op(sums[k], load<N>(rows::at(src, i + k * N, k * N))...);
  return i;
}

// Takes the samples between i and n, which are less than a block, in the same arrangement. The other lanes stay as
// they are.
template <int N, int K, class Op, class Sums, class... S>
[[gnu::always_inline]] inline void reduceRest(Sums* sums, const Op& op, int64_t i, int64_t n, const S*... src) {
#pragma unroll
  for (int k = 0; k < K; k++) {
    if (i + k * N >= n) break;
    const Lanes lanes = firstLanes(n - i - k * N);
    sums[k] = choose(lanes, op(sums[k], load<N>(rows::at(src, i + k * N, k * N), lanes)...), sums[k]);
  }
}

// One row, or a part of it that begins at a multiple of reduceLanes.
template <int N = 64, class Op, class Sums, class... S>
[[gnu::always_inline]] inline void reduceRow(Sums* sums, const Op& op, int64_t i, int64_t n, const S*... src) {
  i = reduceBlocks<N, reduceLanes / N>(sums, op, i, n, src...);
  reduceRest<N, reduceLanes / N>(sums, op, i, n, src...);
}

// Brings the lanes of each channel together; that of channel c is then element c. The three accumulators go on where
// the last one ends. Half a vector of 8, 32 or 128 lanes further on stands the next channel but one, in the others the
// next one; where there aren't three channels, any half will do.
template <class V, class Op>
[[gnu::always_inline]] inline auto foldChannels(V a, V b, V c, int channels, const Op& op) {
  constexpr int half = laneCount<V> / 2;
  const auto x = halves(a), y = halves(b), z = halves(c);
  if constexpr (half >= 4 && half % 3 == 2) {
    return foldChannels(op(x.low, y.high), op(y.low, z.high), op(z.low, x.high), channels, op);
  } else if constexpr (half >= 4) {
    return foldChannels(op(x.low, z.high), op(y.low, x.high), op(z.low, y.high), channels, op);
  } else {
    std::array<Element<V>, 12> lanes;
    store(&lanes[0], a), store(&lanes[4], b), store(&lanes[8], c);
    for (int i = 11; i >= channels; i--) lanes[i - channels] = op(lanes[i - channels], lanes[i]);
    return lanes;
  }
}

// The exact total of each channel: adds up op(samples...), which are lanes of Part or narrower. Part is an integer type
// that holds `most` of them; it is emptied into 64 bits before it can overflow. Sources are as for mapRows.
template <class Part, int N = 64, class Op, class... S>
inline void reduceRows(int64_t (&totals)[4], int64_t most, const Op& op, Layout layout, RoiSizeL roi, const S&... src) {
  constexpr int K = reduceLanes / N;
  const auto add = [&op](auto sum, auto... v) { return sum + to<Part>(op(v...)); };
  Vec<Part, N> parts[K] = {};
  int64_t lanes[reduceLanes] = {}, room = most;
  const auto empty = [&] {
    for (int k = 0; k < K; k++) {
      store(lanes + k * N, load<N>(lanes + k * N) + to<int64_t>(parts[k]));
      parts[k] = 0;
    }
    room = most;
  };

  int64_t n = roi.width * layout.channels, h = roi.height;
  if ((rows::dense(src, n) && ...)) n *= h, h = 1;
  for (int64_t y = 0; y < h; y++)
    for (int64_t i = 0, end; i < n; i = end) {
      end = std::min(n, i + room * reduceLanes);
      reduceRow<N>(parts, add, i, end, rows::row(src, y)...);
      room -= (end - i + reduceLanes - 1) / reduceLanes;
      if (room == 0) empty();
    }
  empty();
  const auto plus = [](auto a, auto b) { return a + b; };
  const auto all = foldChannels(load<64>(lanes), load<64>(lanes + 64), load<64>(lanes + 128), layout.channels, plus);
  std::copy_n(all.begin(), 4, totals);
}

}  // namespace olmi

// What the ways to shrink images of integers share: weights of long filters, sums of source rows, and how sums become
// pixels.
#pragma once

#include "core/resample.h"
#include "core/stream.h"

namespace olmi {

// The weights of a position: that of tap k is first[k * step].
struct PositionWeights {
  const float* first;
  int64_t step;
};

// An axis as long filters ask for it: its lengths, the number of taps, start(i), which is the first source pixel of a
// position, and weights(i, room), which may put two weights there. Neighbours start between 0 and `taps` pixels apart.
class LongAxis : Axis<float> {
 public:
  explicit LongAxis(const Axis<float>& axis)
      : Axis(axis), repeats_(srcLength % dstLength == 0 && taps > 2 && taps <= mostRepeated) {
    for (int k = 0; repeats_ && k < taps; k++) repeated_[k] = weight(0, k);
  }
  using Axis::srcLength, Axis::dstLength, Axis::taps, Axis::start;

  PositionWeights weights(int64_t i, float (&room)[2]) const {
    if (repeats_) return {repeated_, 1};
    const float* const first = Axis::weights + i;
    if (taps > 2) return {first, dstLength};
    room[0] = 1 - *first, room[1] = *first;
    return {room, 1};
  }

 private:
  static constexpr int mostRepeated = 192;

  // Where all positions have the same weights, these stand side by side: the plan may hold them so far apart that they
  // share a few places in the cache.
  bool repeats_;
  float repeated_[mostRepeated];
};

// Sums of source rows for some positions at a time. Most rows belong to several positions: they become reals once.
template <class T, class AnyAxis>
class RowSums {
 public:
  static constexpr int most = 32;  // positions

  // Only `lines` are read. Taps beyond them go with the nearest.
  RowSums(Image<const T> src, const AnyAxis& y, Span lines) : src_(src), y_(y), lines_(lines) {}

  // Turns to `count` positions from `top` on.
  void moveTo(int64_t top, int count) {
    const bool rises = y_.start(top + count - 1) - y_.start(top) >= count - 1;  // with every position
    for (int i = 0; i < count; i++) {
      const auto [first, step] = y_.weights(top + i, pairs_[i]);
      const int64_t start = y_.start(top + i), end = start + y_.taps;
      const bool skips = rises && *first == 0;
      positions_[i] = {start + skips, end - (first[(y_.taps - 1) * step] == 0), end, first + skips * step};
      step_ = step;
    }
    stages_ = 0;
    for (open_ = 2; open_ <= 6 && !isRegular(count);) open_ += 2;
    if (open_ <= 6)
      plan(0, count);
    else
      for (int i = 0; i < count; i += 2) open_ = 2, plan(i, std::min(i + 2, count));
    for (; stages_ % open_; stages_++) plan_[stages_] = {0, 0, -1, {}};
  }

  // Sums n samples from `first` on, a row for each position. Writes up to 63 more reals a row.
  void operator()(int64_t first, int64_t n, Image<float> sums) const {
    withOneOf<2, 4, 6>(open_, [&](auto open) {
      const auto whole = [](const T* p, int) { return load<16>(p); };
      const auto from = [&](int64_t i) { return Image{sums.first + i, sums.step}; };
      int64_t i = 0;
      if constexpr (open == 2)
        for (; i + 128 <= n; i += 128) sum<open, 8>(first + i, whole, from(i));
      for (; i + 64 <= n; i += 64) sum<open, 4>(first + i, whole, from(i));
      const auto rest = [=](const T* p, int r) { return load<16>(p, firstLanes(n - i) >> 16 * r); };
      if (i < n) sum<open, 4>(first + i, rest, from(i));
    });
  }

 private:
  // Where the taps begin and end that have a weight. Up to `last` there are weights, if only 0.
  struct Position {
    int64_t begin, end, last;
    const float* weights;
  };
  // Rows for the same positions: the last one that has begun, and those before it.
  struct Stage {
    int64_t begin, end;
    int64_t done;  // the position that ends here, or -1
    const float* weights[6];
  };

  // Whether open_ positions follow each other all the way: where one begins, the one before them has ended.
  bool isRegular(int count) const {
    for (int i = 1; i < count; i++) {
      const Position& first = positions_[std::max(i - open_, 0)];
      if (positions_[i].begin > first.last || (i >= open_ && positions_[i].begin < first.end)) return false;
    }
    return true;
  }

  // Parts the rows into stages, in which the same positions are open. Linear filters that shrink by 3, for example,
  // give position 0 rows -1 to 3, position 1 rows 2 to 6, position 2 rows 5 to 9. Two are open at a time:
  //
  //   rows -1 to 1   position 0
  //   rows 2 to 4    positions 1 and 0, which gives row 4 the weight 0 and is done
  //   rows 5 to 7    positions 2 and 1, which is done
  //
  // Where there are fewer than open_ positions, before the first and behind the last, a neighbour's weights fill in.
  void plan(int begin, int end) {
    int64_t row = positions_[begin].begin, rows = 0;
    const float* weights[6] = {};
    std::fill_n(weights, 6, positions_[begin].weights);
    for (int i = begin; i < end + open_ - 1; i++) {
      const int64_t done = i + 1 - open_ < begin ? -1 : i + 1 - open_;
      for (int k = 5; k > 0; k--) weights[k] = weights[k - 1] + rows * step_;
      weights[0] = i < end ? positions_[i].weights : weights[1];
      const int64_t until = i + 1 < end ? positions_[i + 1].begin
                            : done >= 0 ? std::max(positions_[done].end, row)
                                        : row;
      Stage& s = plan_[stages_++] = {row, until, done, {}};
      std::copy_n(weights, 6, s.weights);
      rows = until - row, row = until;
    }
  }

  template <int open, int registers, class Load>
  [[gnu::noinline]] void sum(int64_t first, const Load& load, Image<float> sums) const {
    // The processor foresees rows of one page. Else, what stands beside them is summed next.
    const int64_t ahead = std::abs(src_.step) > 4 * KiB ? 16 * registers * sizeof(T) : 16 * src_.step, step = step_;
    const uint64_t inner = lines_.end - 1 - lines_.begin;
    Vec<float, 16> sum[open][registers] = {};
    const T* from = nullptr;
    int64_t row = lowest<int64_t>;
    for (int i = 0; i < stages_; i += open)
      unrolled<open>([&](auto turn) __attribute__((always_inline)) {  // sums take turns and stay in their registers
        const Stage& s = plan_[i + turn];
        if (row != s.begin) row = s.begin, from = src_.row(lines_.nearest(row)) + first;
        const float* weights[open];
        for (int k = 0; k < open; k++) weights[(turn + open - k) % open] = s.weights[k];
        int64_t at = 0;
#pragma nounroll
        for (; row < s.end; row++, at += step) {
          Vec<float, 16> reals[registers];
          for (int r = 0; r < registers; r++) reals[r] = to<float>(to<int32_t>(load(from + 16 * r, r)));
          prefetch<16 * registers>(Image{from, ahead}.row(1));
          for (int k = 0; k < open; k++)
            for (int r = 0; r < registers; r++) sum[k][r] = fma(reals[r], weights[k][at], sum[k][r]);
          if (uint64_t(row - lines_.begin) < inner) from = Image{from, src_.step}.row(1);
        }
        auto& ended = sum[(turn + 1) % open];
        float* const out = sums.row(s.done);
        if (s.done >= 0)
          for (int r = 0; r < registers; r++) store(out + 16 * r, ended[r]);
        for (int r = 0; r < registers; r++) ended[r] = 0;
      });
  }

  const Image<const T> src_;
  const AnyAxis& y_;
  const Span lines_;
  int64_t step_ = 0;  // between the weights of a position
  int open_ = 0, stages_ = 0;
  Position positions_[most];
  float pairs_[most][2];
  Stage plan_[most / 2 * 3 + 1];
};

// Writes sums as pixels of a tile. Edge pixels, which have taps beyond the source, may round in a way of their own.
template <class T, int rounding, int edgeRounding>
class PixelWriter {
 public:
  static constexpr int room = 64;
  using Sums = float[room];

  template <class AnyAxis>
  PixelWriter(Image<T> dst, int channels, Tile tile, const AnyAxis& x, const AnyAxis& y, Edges inMemory)
      : dst_(dst),
        channels_(channels),
        tile_(tile),
        lift_(edgeRounding == RoundEdges ? missing(x.taps) + missing(y.taps) : 0),
        columns_(insideSource(x, tile.x, tile.x + tile.width, inMemory.left, inMemory.right)),
        rows_(insideSource(y, tile.y, tile.y + tile.height, inMemory.top, inMemory.bottom)) {}

  // `count` rows of n pixels, of which (x, y) is the first.
  void write(const Sums* sums, int64_t x, int64_t y, int64_t n, int count) const {
    const auto before = [&](int64_t column) { return firstLanes(std::max<int64_t>(column - x, 0) * channels_); };
    const Lanes all = before(x + n), inner = all & before(columns_.end) & ~before(columns_.begin);
    for (int64_t j = 0; j < count; j++) {
      auto sum = load<room>(sums[j]);
      T* const out = dst_.row(y + j - tile_.y) + (x - tile_.x) * channels_;
      const Lanes plain = y + j < rows_.begin || y + j >= rows_.end ? 0 : inner;
      if (plain) put(out, pixelOf<T, rounding>(sum), plain);
      if (plain == all) continue;
      if (lift_ > 0) sum += clamp(sum * lift_, -0.4f, 0.4f);
      put(out, pixelOf<T, edgeRounding>(sum), all & ~plain);
    }
  }

 private:
  // The part of their value that sums of equal pixels may lose. RoundEdges makes up for 32 taps; beyond, errors mostly
  // cancel.
  static float missing(int taps) { return std::sqrt(float(std::max(taps - 32, 0))) * 0x1p-23f; }

  const Image<T> dst_;
  const int channels_;
  const Tile tile_;
  const float lift_;
  const Span columns_, rows_;
};

}  // namespace olmi

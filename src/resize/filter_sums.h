// The first and the last step of all ways to shrink: source rows are summed, and sums become pixels.
#pragma once

#include "core/resample.h"

namespace olmi {

// An axis as long filters ask for it: its lengths, the number of taps, start(i), which is the first source pixel of a
// position, and weights(i)[k] for all taps. Neighbours start between 0 and `taps` pixels apart.
class LongAxis : Axis<float> {
 public:
  explicit LongAxis(const Axis<float>& axis) : Axis(axis) {}
  using Axis::srcLength, Axis::dstLength, Axis::taps, Axis::start;

  class Weights {
   public:
    Weights(const Axis<float>& axis, int64_t i) : first_(axis.weights + i), step_(axis.dstLength) {
      if (axis.taps == 2) two_[0] = 1 - *first_, two_[1] = *first_, first_ = two_, step_ = 1;
    }
    Weights(const Weights&) = delete;
    float operator[](int64_t tap) const { return first_[tap * step_]; }

   private:
    const float* first_;
    int64_t step_;
    float two_[2];
  };
  Weights weights(int64_t i) const { return {*this, i}; }
};

// The source rows that two positions take, summed for each. Most of them are the same, and become reals once for both.
template <class T, class AnyAxis>
class TwoSums {
 public:
  TwoSums(Image<const T> src, const AnyAxis& y, Span lines, int64_t a, int64_t b)
      : src_(src),
        lines_(lines),
        a_(y.weights(a)),
        b_(y.weights(b)),
        taps_(y.taps),
        start_(y.start(a)),
        later_(y.start(b) - start_),
        fetched_(std::abs(src.step) > 4 * KiB ? 2 * later_ : 0) {}

  // For the samples from `first` on. load(p, r) reads register r of them.
  template <int registers, class Load>
  void sum(int64_t first, const Load& load, float* sumA, float* sumB) const {
    Vec<float, 16> a[registers] = {}, b[registers] = {};
    const T* from = src_.row(std::clamp(start_, lines_.begin, lines_.end - 1)) + first;
    int64_t k = 0;
    const auto addRows = [&](int64_t end, auto toA, auto toB) {
#pragma nounroll
      for (; k < end; k++) {
        const float weightA = toA ? a_[k] : 0, weightB = toB ? b_[k - later_] : 0;
        for (int r = 0; r < registers; r++) {
          const auto reals = to<float>(to<int32_t>(load(from + 16 * r, r)));
          if (toA) a[r] = fma(reals, weightA, a[r]);
          if (toB) b[r] = fma(reals, weightB, b[r]);
        }
        if (start_ + k >= lines_.begin && start_ + k < lines_.end - 1) from = Image{from, src_.step}.row(1);
      }
    };
    addRows(later_, std::true_type(), std::false_type());
    addRows(taps_, std::true_type(), std::true_type());
    addRows(later_ + taps_, std::false_type(), std::true_type());
    for (int64_t row = 1; row <= fetched_; row++) prefetch<16 * registers>(Image{from, src_.step}.row(row));
    for (int r = 0; r < registers; r++) store(sumA + 16 * r, a[r]), store(sumB + 16 * r, b[r]);
  }

 private:
  using Weights = decltype(std::declval<const AnyAxis&>().weights(0));

  const Image<const T> src_;
  const Span lines_;
  const Weights a_, b_;
  const int64_t taps_, start_, later_;
  const int64_t fetched_;  // rows that the next two positions add. Across pages the processor doesn't foresee them
};

// For each of `count` positions from `top` on: n samples from `first` on of the source rows that it takes, summed. Only
// `lines` are read, taps beyond them go with the nearest. Writes up to 31 more reals a row, and an even number of rows.
template <class T, class AnyAxis>
void sumDown(Image<const T> src, const AnyAxis& y, Span lines, int64_t top, int count, int64_t first, int64_t n,
             Image<float> sums) {
  for (int j = 0; j < count; j += 2) {
    const TwoSums<T, AnyAxis> rows(src, y, lines, top + j, top + std::min(j + 1, count - 1));
    float *const a = sums.row(j), *const b = sums.row(j + 1);
    int64_t i = 0;
    const auto whole = [](const T* p, int) { return load<16>(p); };
    for (; i + 128 <= n; i += 128) rows.template sum<8>(first + i, whole, a + i, b + i);
    for (; i + 64 <= n; i += 64) rows.template sum<4>(first + i, whole, a + i, b + i);
    const auto rest = [&](const T* p, int r) { return load<16>(p, firstLanes(n - i) >> 16 * r); };
    for (; i < n; i += 32) rows.template sum<2>(first + i, rest, a + i, b + i);
  }
}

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

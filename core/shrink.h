// Long filters for integers: what shrinks an image without aliasing. Unlike in the resampler, the rows come first. For
// 32 rows of the destination at once, source rows are summed and the sums turned, so that a lane is a row. Then every
// pixel is weights times registers, for any ratio, any layout and any number of taps.
#pragma once

#include "core/control.h"
#include "core/resample.h"
#include "core/shuffle.h"

namespace olmi {

// What shrink() asks of an axis: its lengths, the number of taps, start(i), which is the first source pixel of a
// position, and weights(i)[k] for all taps.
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

// n samples from `first` on of the source rows that position i takes, summed. `lines` may be read, taps beyond them go
// with the nearest. Writes up to 63 more reals.
template <class T, class AnyAxis, class Between>
void sumRows(Image<const T> src, const AnyAxis& y, Span lines, int64_t i, int64_t first, int64_t n,
             const Between& between, float* out) {
  const auto& w = y.weights(i);
  const int64_t top = y.start(i);
  const auto sum = [&](int64_t i, const auto& samples) {
    const T* from = src.row(std::clamp(top, lines.begin, lines.end - 1)) + first + i;
    Vec<float, 16> sums[4] = {};
    for (int k = 0; k < y.taps; k++) {
      for (int q = 0; q < 4; q++) sums[q] = fma(to<float>(to<int32_t>(samples(from, 16 * q))), w[k], sums[q]);
      if (top + k >= lines.begin && top + k < lines.end - 1) from = Image{from, src.step}.row(1);
    }
    for (int q = 0; q < 4; q++) store(out + i + 16 * q, between(sums[q]));
  };
  int64_t j = 0;
  for (; j + 64 <= n; j += 64) sum(j, [](const T* from, int q) { return load<16>(from + q); });
  if (j < n) sum(j, [=](const T* from, int q) { return load<16>(from + q, firstLanes(n - j) >> q); });
}

// Sums of source rows for 32 rows of the destination: for each sample 32 reals, one a row.
template <class T, class AnyAxis, class Between>
class TurnedRows {
 public:
  static constexpr int rows = 32;
  using Half = Vec<float, 16>;  // 16 of them

  // `columns` are the source pixels that may be read, `lines` the rows. between() is applied to every sum.
  TurnedRows(Image<const T> src, int channels, const AnyAxis& y, Span columns, Span lines, Between between)
      : src_(src), channels_(channels), y_(y), columns_(columns), lines_(lines), between_(between) {}

  // Starts with the destination rows from `top` on.
  void start(int64_t top, int count) { top_ = top, count_ = count, held_ = {0, 0}; }

  // Makes sums for pixels from `begin` on. Returns where they end, which is `end` unless there is no room for so many.
  int64_t hold(int64_t begin, int64_t end) {
    if (begin < held_.begin || end > held_.end) {
      const int64_t kept = begin < held_.begin ? 0 : std::max<int64_t>(held_.end - begin, 0);
      if (kept) __builtin_memmove(turned_, at(begin), kept * channels_ * rows * sizeof(float));
      held_ = {begin, std::min(begin + room / channels_, columns_.end)};
      sum(begin + kept, held_.end);
    }
    return std::min(end, held_.end);
  }

  // Adds up the taps of position i that lie in held pixels, from begin to end, for one channel. Those beyond the
  // columns go with the nearest pixel.
  void addTaps(const AnyAxis& x, int64_t i, int channel, int64_t begin, int64_t end, Half& upper, Half& lower) const {
    const auto& w = x.weights(i);
    const int64_t first = x.start(i), behind = first + x.taps;
    Half a = upper, b = lower;
    const auto add = [&](int64_t tap, int64_t last, int64_t pixel, int step) {
      const float* from = at(pixel) + channel * rows;
#pragma nounroll  // or the registers don't suffice for the addresses
      for (tap -= first, last -= first; tap < last; tap++, from += step)
        a = fma(load<16>(from), w[tap], a), b = fma(load<16>(from + 16), w[tap], b);
    };
    if (first < begin || behind > end) {
      const int64_t inside = std::clamp(first, begin, end), outside = std::max(first, end);
      if (begin == columns_.begin) add(first, std::min(begin, behind), begin, 0);
      add(inside, std::min(behind, end), inside, channels_ * rows);
      if (end == columns_.end) add(outside, behind, end - 1, 0);
    } else {
      add(first, behind, first, channels_ * rows);
    }
    upper = a, lower = b;
  }

 private:
  static constexpr int room = 256;  // samples

  const float* at(int64_t pixel) const { return turned_ + (pixel - held_.begin) * channels_ * rows; }

  void sum(int64_t begin, int64_t end) {
    const int64_t n = (end - begin) * channels_;
    float* const out = turned_ + (begin - held_.begin) * channels_ * rows;
    for (int half = 0; half < count_; half += 16) {
      for (int j = half; j < std::min(half + 16, count_); j++)
        sumRows(src_, y_, lines_, top_ + j, begin * channels_, n, between_, summed_[j - half]);
      for (int64_t i = 0; i < n; i += 16) {
        Half square[16];
        for (int j = 0; j < 16; j++) square[j] = load<16>(summed_[j] + i);
        transpose(square);
        for (int j = 0; j < 16; j++) store(out + (i + j) * rows + half, square[j]);
      }
    }
  }

  const Image<const T> src_;
  const int channels_;
  const AnyAxis y_;
  const Span columns_, lines_;
  const Between between_;
  int64_t top_ = 0;
  int count_ = 0;
  Span held_ = {0, 0};  // pixels
  alignas(64) float summed_[16][room + 64] = {};
  alignas(64) float turned_[(room + 16) * rows];
};

// Like resample(), for any number of taps, whose first places must rise. between(sums) is what goes from the first pass
// to the second.
template <class T, int rounding = RoundAsSet, int edgeRounding = rounding, class AnyAxis, class Between>
void shrink(Image<const T> src, Image<T> dst, int channels, Tile tile, const AnyAxis& x, const AnyAxis& y,
            Edges inMemory, Between between) {
  const ControlScope noTraps(maskAll);  // lanes without a row hold what the stack did
  const int64_t right = tile.x + tile.width, bottom = tile.y + tile.height;
  const Span columns = readable(x, tile.x, right, inMemory.left, inMemory.right);
  const Span lines = readable(y, tile.y, bottom, inMemory.top, inMemory.bottom);
  const Span innerColumns = insideSource(x, tile.x, right, inMemory.left, inMemory.right);
  const Span innerRows = insideSource(y, tile.y, bottom, inMemory.top, inMemory.bottom);
  TurnedRows<T, AnyAxis, Between> source(src, channels, y, columns, lines, between);
  const int group = 16 / channels;  // pixels in a register
  const auto nearest = [&](int64_t pixel) { return std::clamp(pixel, columns.begin, columns.end - 1); };

  for (int64_t top = tile.y; top < bottom; top += source.rows) {
    const int count = int(std::min<int64_t>(source.rows, bottom - top));
    source.start(top, count);
    for (int64_t left = tile.x; left < right; left += group) {
      const int64_t end = std::min(left + group, right), last = nearest(x.start(end - 1) + x.taps - 1) + 1;
      Vec<float, 16> upper[16] = {}, lower[16] = {};
      for (int64_t from = nearest(x.start(left)), until; from < last; from = until) {
        until = source.hold(from, last);
        for (int64_t i = left, k = 0; i < end; i++)
          for (int c = 0; c < channels; c++, k++) source.addTaps(x, i, c, from, until, upper[k], lower[k]);
      }
      transpose(upper), transpose(lower);

      const auto lanesBefore = [&](int64_t i) { return firstLanes(std::max<int64_t>(i - left, 0) * channels); };
      const Lanes all = lanesBefore(end);
      const Lanes inner = all & lanesBefore(innerColumns.end) & ~lanesBefore(innerColumns.begin);
      for (int j = 0; j < count; j++) {
        const auto sum = j < 16 ? upper[j] : lower[j - 16];
        T* const out = dst.row(top + j - tile.y) + (left - tile.x) * channels;
        const Lanes plain = top + j < innerRows.begin || top + j >= innerRows.end ? 0 : inner;
        store(out, pixelOf<T, rounding>(sum), plain);
        if (plain != all) store(out, pixelOf<T, edgeRounding>(sum), all & ~plain);
      }
    }
  }
}

// The same results for one channel and an image that becomes at most 1.9 times narrower: two registers hold several
// taps of 16 neighbours, so that nothing has to be turned.
template <class T, int rounding, int edgeRounding>
void shrinkALittle(Image<const T> src, Image<T> dst, Tile tile, const Axis<float>& x, const Axis<float>& y,
                   Edges inMemory) {
  const ControlScope noTraps(maskAll);  // lanes without a pixel hold what the stack did
  constexpr int rows = 4, strip = 256;
  const int64_t right = tile.x + tile.width, bottom = tile.y + tile.height;
  const Span allColumns = readable(x, tile.x, right, inMemory.left, inMemory.right);
  const Span lines = readable(y, tile.y, bottom, inMemory.top, inMemory.bottom);
  const Span innerColumns = insideSource(x, tile.x, right, inMemory.left, inMemory.right);
  const Span innerRows = insideSource(y, tile.y, bottom, inMemory.top, inMemory.bottom);
  const auto itself = [](auto sum) { return sum; };
  alignas(64) float sums[rows][2 * strip + 128];
  for (int64_t left = tile.x; left < right; left += strip) {
    const int64_t end = std::min(left + strip, right), first = x.start(left), last = x.start(end - 1) + x.taps;
    const Span columns = readable(x, left, end, inMemory.left, inMemory.right);
    // Whole registers, where the tile's pixels go on.
    const int64_t summed = std::min(roundUp(columns.end - columns.begin, 64), allColumns.end - columns.begin);
    for (int64_t top = tile.y; top < bottom; top += rows) {
      const int count = int(std::min<int64_t>(rows, bottom - top));
      for (int j = 0; j < count; j++) {
        float* const inside = sums[j] + std::max<int64_t>(columns.begin - first, 0);
        float* const behind = inside + columns.end - columns.begin;
        sumRows(src, LongAxis(y), lines, top + j, columns.begin, summed, itself, inside);
        // Taps beyond the columns find copies of the nearest.
        std::fill(sums[j], inside, *inside);
        std::fill(behind, std::max(behind, sums[j] + last - first), behind[-1]);
      }
      for (int64_t i = left; i < end; i += 16) {
        const Lanes all = firstLanes(end - i) & 0xffff;
        const int64_t begin = x.start(i), together = 32 - (x.start(std::min(i + 15, end - 1)) - begin);
        const auto places = load<16>(x.first + i, all) - int32_t(begin);
        Vec<float, 16> sum[rows] = {};
        for (int64_t k = 0; k < x.taps;) {
          Vec<float, 16> low[rows], high[rows];
          for (int j = 0; j < rows; j++) {
            const float* const from = sums[j] + begin - first + k;
            low[j] = load<16>(from), high[j] = load<16>(from + 16);
          }
          auto place = places;
          for (const int64_t until = std::min<int64_t>(k + together, x.taps); k < until; k++, place += 1) {
            const auto w = load<16>(x.weights + k * x.dstLength + i, all);
            for (int j = 0; j < rows; j++) sum[j] = fma(pick(low[j], high[j], place), w, sum[j]);
          }
        }
        const auto before = [&](int64_t column) { return firstLanes(std::max<int64_t>(column - i, 0)); };
        const Lanes inner = all & before(innerColumns.end) & ~before(innerColumns.begin);
        for (int j = 0; j < count; j++) {
          T* const out = dst.row(top + j - tile.y) + (i - tile.x);
          const Lanes plain = top + j < innerRows.begin || top + j >= innerRows.end ? 0 : inner;
          store(out, pixelOf<T, rounding>(sum[j]), plain);
          if (plain != all) store(out, pixelOf<T, edgeRounding>(sum[j]), all & ~plain);
        }
      }
    }
  }
}

}  // namespace olmi

// Long filters for integers, which shrink images without aliasing. Unlike in the resampler, the rows come first. For
// 32 rows of the destination at once, source rows are summed and the sums turned, so that a lane is a row. Then every
// pixel is weights times registers, for any ratio, any layout and any number of taps.
#pragma once

#include "core/control.h"
#include "core/shuffle.h"
#include "resize/filter_sums.h"

namespace olmi {

// Sums of source rows for 32 rows of the destination: for each sample 32 reals, one a row.
template <class T, class AnyAxis, class Between>
class TurnedRows {
 public:
  static constexpr int rows = 32;

  // `columns` are the source pixels that may be read, `lines` the rows. between() is applied to every sum.
  TurnedRows(Image<const T> src, int channels, const AnyAxis& y, Span columns, Span lines, Between between)
      : src_(src), channels_(channels), y_(y), columns_(columns), lines_(lines), between_(between) {}

  // Starts with the destination rows from `top` on.
  void start(int64_t top, int count) { top_ = top, count_ = count, held_ = {0, 0}; }

  // How many positions to sum at once: as many as a register holds, or somewhat fewer if their taps don't fit
  // otherwise.
  int together(const AnyAxis& x) const {
    const int most = 16 / channels_;
    for (int n = most; 4 * n >= most; n--)
      if (x.taps + (n - 1) * x.srcLength / x.dstLength < room / channels_) return n;
    return most;
  }

  // The results for positions from begin to end, which one register holds. Writes all rows, and whole registers.
  void sumTaps(const AnyAxis& x, int64_t begin, int64_t end, Image<float> results) {
    const auto nearest = [&](int64_t pixel) { return std::clamp(pixel, columns_.begin, columns_.end - 1); };
    const int64_t last = nearest(x.start(end - 1) + x.taps - 1) + 1;
    Half upper[16] = {}, lower[16] = {};
    for (int64_t from = nearest(x.start(begin)), until; from < last; from = until) {
      until = hold(from, last);
      for (int64_t i = begin, k = 0; i < end; i++)
        for (int c = 0; c < channels_; c++, k++) addTaps(x, i, c, from, until, upper[k], lower[k]);
    }
    transpose(upper), transpose(lower);
    for (int j = 0; j < 16; j++) store(results.row(j), upper[j]), store(results.row(j + 16), lower[j]);
  }

 private:
  using Half = Vec<float, 16>;      // 16 of the rows
  static constexpr int room = 256;  // samples

  // Has sums for pixels from `begin` on. Returns where they end, which is `end` unless there is no room for so many.
  int64_t hold(int64_t begin, int64_t end) {
    if (begin < held_.begin || end > held_.end) {
      const int64_t kept = begin < held_.begin ? 0 : std::max<int64_t>(held_.end - begin, 0);
      if (kept) __builtin_memmove(turned_, at(begin), kept * channels_ * rows * sizeof(float));
      held_ = {begin, std::min(begin + room / channels_, columns_.end)};
      turn(begin + kept, held_.end);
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

  const float* at(int64_t pixel) const { return turned_ + (pixel - held_.begin) * channels_ * rows; }

  // Makes the sums for pixels from begin to end.
  void turn(int64_t begin, int64_t end) {
    const int64_t n = (end - begin) * channels_;
    float* const out = turned_ + (begin - held_.begin) * channels_ * rows;
    for (int half = 0; half < count_; half += 16) {
      sumDown(src_, y_, lines_, top_ + half, std::min(16, count_ - half), begin * channels_, n,
              {summed_[0], sizeof summed_[0]});
      for (int64_t i = 0; i < n; i += 16) {
        Half square[16];
        for (int j = 0; j < 16; j++) square[j] = between_(load<16>(summed_[j] + i));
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
  alignas(64) float summed_[16][room + 32] = {};
  alignas(64) float turned_[(room + 16) * rows];
};

// Like resample(), for any number of taps, whose first places must rise. between(sums) is applied between the two
// passes. Never inlined: callers have other ways, which need the stack for themselves.
template <class T, int rounding = RoundAsSet, int edgeRounding = rounding, class AnyAxis, class Between>
[[gnu::noinline]] void shrink(Image<const T> src, Image<T> dst, int channels, Tile tile, const AnyAxis& x,
                              const AnyAxis& y, Edges inMemory, Between between) {
  const ControlScope noTraps(maskAll);  // lanes without a row hold what the stack did
  const int64_t right = tile.x + tile.width, bottom = tile.y + tile.height;
  TurnedRows<T, AnyAxis, Between> source(src, channels, y, readable(x, tile.x, right, inMemory.left, inMemory.right),
                                         readable(y, tile.y, bottom, inMemory.top, inMemory.bottom), between);
  const PixelWriter<T, rounding, edgeRounding> writer(dst, channels, tile, x, y, inMemory);
  float results[source.rows][writer.room];
  const int together = source.together(x);
  for (int64_t top = tile.y; top < bottom; top += source.rows) {
    const int count = int(std::min<int64_t>(source.rows, bottom - top));
    source.start(top, count);
    for (int64_t left = tile.x, end; left < right; left = end) {
      end = std::min(left + 4 * together, right);
      for (int64_t i = left; i < end; i += together)
        source.sumTaps(x, i, std::min(i + together, end), {results[0] + (i - left) * channels, sizeof results[0]});
      writer.write(results, left, top, end - left, count);
    }
  }
}

}  // namespace olmi

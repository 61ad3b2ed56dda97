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
  static constexpr int rows = RowSums<T, AnyAxis>::most;
  static constexpr int mostKept = 24;  // samples

  // `columns` are the source pixels that may be read, `lines` the rows. between() is applied to every sum.
  TurnedRows(Image<const T> src, int channels, const AnyAxis& y, Span columns, Span lines, Between between)
      : channels_(channels), columns_(columns), between_(between), sumRows_(src, y, lines) {}

  // Starts with the destination rows from `top` on.
  void start(int64_t top, int count) {
    sumRows_.moveTo(top, count);
    count_ = count, held_ = {lowest<int32_t>, lowest<int32_t>};
  }

  // Has sums for pixels from `begin` on, of which some may be there already.
  Span hold(int64_t begin) {
    const int64_t kept = std::max<int64_t>(held_.end - begin, 0), behind = begin + kept;
    if (kept) __builtin_memmove(turned_, turned_ + place(begin), kept * channels_ * rows * sizeof(float));
    const int64_t pixels = channels_ == 1 ? 128 : 64;  // that come at once: whole cache lines of them cost less
    held_ = {begin, std::min((behind & -pixels) + pixels, columns_.end)};
    turn(behind, held_.end);
    return held_;
  }

  // The sums for a pixel, 32 a channel.
  const float* operator[](int64_t pixel) const { return turned_ + place(pixel); }

 private:
  static constexpr int width = 128;  // samples that are summed at once

  int64_t place(int64_t pixel) const { return (pixel - held_.begin) * channels_ * rows; }

  // Makes the sums for pixels from begin to end.
  void turn(int64_t begin, int64_t end) {
    float* out = turned_ + place(begin);
    for (int64_t i = begin * channels_; i < end * channels_; i += width, out += width * rows) {
      const int64_t n = std::min<int64_t>(width, end * channels_ - i);
      sumRows_(i, n, {summed_[0], sizeof summed_[0]});
      for (int row = 0; row < count_; row += 16)
        for (int k = 0; k < n; k += 16) {
          Vec<float, 16> square[16];
          for (int j = 0; j < 16; j++) square[j] = between_(load<16>(summed_[row + j] + k));
          transpose(square);
          for (int j = 0; j < 16; j++) store(out + (k + j) * rows + row, square[j]);
        }
    }
  }

  const int channels_;
  const Span columns_;
  const Between between_;
  RowSums<T, AnyAxis> sumRows_;
  int count_ = 0;
  Span held_;  // pixels
  alignas(64) float summed_[rows][width] = {};
  // Four channels take the most: the taps of two positions that stay, 64 pixels that come, and the rest of a register.
  alignas(64) float turned_[(2 * mostKept + 4 * 64 + 16) * rows];
};

// Does the work of shrink() for some rows at a time.
template <class T, int rounding, int edgeRounding, int channels, class AnyAxis, class Between>
class ShrinkRows {
  using Source = TurnedRows<T, AnyAxis, Between>;
  using Writer = PixelWriter<T, rounding, edgeRounding>;

 public:
  static constexpr int rows = Source::rows;

  ShrinkRows(Image<const T> src, Image<T> dst, Tile tile, const AnyAxis& x, const AnyAxis& y, Edges inMemory,
             Between between)
      : x_(x),
        begin_(tile.x),
        end_(tile.x + tile.width),
        columns_(readable(x, begin_, end_, inMemory.left, inMemory.right)),
        source_(src, channels, y, columns_, readable(y, tile.y, tile.y + tile.height, inMemory.top, inMemory.bottom),
                between),
        writer_(dst, channels, tile, x, y, inMemory) {}

  // Makes `count` rows from `top` on, in one go through the columns. A position may lack taps that come later: then
  // those that are there stay if they are few, else their sum does.
  void operator()(int64_t top, int count) {
    const bool tapsStay = x_.taps * channels <= Source::mostKept;
    source_.start(top, count);
    for (int64_t i = begin_, until = columns_.begin; i < end_;) {
      const Span held = source_.hold(tapsStay ? columns_.nearest(x_.start(i)) : until);
      until = held.end;
      while (i < end_ && columns_.nearest(x_.start(i) + x_.taps - 1) < until) {
        if (!comeTogether(i, held.begin))
          addTaps(i, held), i++;
        else if (x_.start(i + atOnce - 1) + x_.taps > until)
          break;  // they wait for the next pixels
        else
          addAllTaps(i), i += atOnce;
        if (i % together == 0 || i == end_) write(i, top, count);
      }
      for (int64_t k = i; !tapsStay && k < end_ && x_.start(k) < until; k++) addTaps(k, held);
    }
  }

 private:
  using Half = Vec<float, 16>;                              // 16 of the rows
  static constexpr int together = Writer::room / channels;  // positions that are written at once

  static constexpr int atOnce = channels == 1 ? 4 : 2;  // positions whose taps are added at once
  static constexpr int n = 2 * channels, pixel = channels * rows;

  Half* sums(int64_t i) { return sums_[i % (2 * together)][0]; }

  // Whether the next positions are written together and have their taps in the columns, from `begin` on.
  bool comeTogether(int64_t i, int64_t begin) const {
    const int64_t last = i + atOnce - 1;
    return i % together <= together - atOnce && last < end_ && x_.start(i) >= begin &&
           x_.start(last) + x_.taps <= columns_.end;
  }

  // All taps of the next positions.
  void addAllTaps(int64_t i) {
    float rooms[atOnce][2];
    const float *from[atOnce], *weights[atOnce];
    int64_t step = 0, at = 0;
    for (int p = 0; p < atOnce; p++) {
      const PositionWeights w = x_.weights(i + p, rooms[p]);
      from[p] = source_[x_.start(i + p)], weights[p] = w.first, step = w.step;
    }
    Half sum[atOnce][n] = {};
#pragma nounroll
    for (int64_t k = 0; k < x_.taps * step; k += step, at += pixel)
      for (int p = 0; p < atOnce; p++)
        for (int j = 0; j < n; j++) sum[p][j] = fma(load<16>(from[p] + at + 16 * j), weights[p][k], sum[p][j]);
    __builtin_memcpy(sums(i), sum, sizeof sum);
  }

  // The taps of position i that lie in some pixels, added to what came before. Those beyond the columns go with the
  // nearest.
  void addTaps(int64_t i, Span pixels) {
    float room[2];
    const PositionWeights weights = x_.weights(i, room);
    const int64_t start = x_.start(i), end = start + x_.taps;
    int64_t at = pixels.begin == columns_.begin ? start : std::max(start, pixels.begin);
    const int64_t until = pixels.end == columns_.end ? end : std::min(end, pixels.end);
    const float *from = source_[columns_.nearest(at)], *weight = weights.first + (at - start) * weights.step;
    Half sum[n] = {};
    if (at > start) __builtin_memcpy(sum, sums(i), sizeof sum);
#pragma nounroll
    for (; at < until; at++, weight += weights.step) {
      for (int j = 0; j < n; j++) sum[j] = fma(load<16>(from + 16 * j), *weight, sum[j]);
      if (at >= columns_.begin && at < columns_.end - 1) from += pixel;
    }
    __builtin_memcpy(sums(i), sum, sizeof sum);
  }

  // Writes the last positions before `end`.
  void write(int64_t end, int64_t top, int count) {
    const int64_t begin = std::max(begin_, (end - 1) / together * together), n = end - begin;
    const Half* const sum = sums(begin);
    for (int half = 0; half < count; half += 16) {
      for (int i = 0; i < n * channels; i += 16) {
        Half square[16];
        for (int j = 0; j < 16; j++) square[j] = sum[2 * (i + j) + half / 16];
        transpose(square);
        for (int j = 0; j < 16; j++) store(results_[j] + i, square[j]);
      }
      writer_.write(results_, begin, top + half, n, std::min(16, count - half));
    }
  }

  const AnyAxis x_;
  const int64_t begin_, end_;
  const Span columns_;
  Source source_;
  const Writer writer_;
  Half sums_[2 * together + 16 / channels][channels][2];  // somewhat more than two writes take: some are begun early
  alignas(64) float results_[16][Writer::room];
};

// Like resample(), for any number of taps, whose first places must rise. between(sums) is applied between the two
// passes. Never inlined: callers have other ways, which need the stack for themselves.
template <class T, int rounding = RoundAsSet, int edgeRounding = rounding, class AnyAxis, class Between>
[[gnu::noinline]] void shrink(Image<const T> src, Image<T> dst, int channels, Tile tile, const AnyAxis& x,
                              const AnyAxis& y, Edges inMemory, Between between) {
  const ControlScope noTraps(maskAll);  // lanes without a row hold what the stack did
  const int64_t bottom = tile.y + tile.height;
  withOneOf<1, 3, 4>(channels, [&](auto n) {
    ShrinkRows<T, rounding, edgeRounding, n, AnyAxis, Between> makeRows(src, dst, tile, x, y, inMemory, between);
    for (int64_t top = tile.y; top < bottom; top += makeRows.rows)
      makeRows(top, int(std::min<int64_t>(makeRows.rows, bottom - top)));
  });
}

}  // namespace olmi

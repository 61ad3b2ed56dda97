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
  static constexpr int mostKept = 64;  // samples

  // `columns` are the source pixels that may be read, `lines` the rows. between() is applied to every sum.
  TurnedRows(Image<const T> src, int channels, const AnyAxis& y, Span columns, Span lines, Between between)
      : src_(src), channels_(channels), y_(y), columns_(columns), lines_(lines), between_(between) {}

  // Starts with the destination rows from `top` on.
  void start(int64_t top, int count) { top_ = top, count_ = count, held_ = {columns_.begin, columns_.begin}; }

  // Has sums for pixels from `begin` on, of which some may be there already. Returns where they end.
  int64_t hold(int64_t begin) {
    const int64_t kept = std::max<int64_t>(held_.end - begin, 0), behind = begin + kept;
    if (kept) __builtin_memmove(turned_, turned_ + place(begin), kept * channels_ * rows * sizeof(float));
    held_ = {begin, std::min(behind + roundDown(room / channels_), columns_.end)};
    turn(behind, held_.end);
    return held_.end;
  }

  // Where the sums for a pixel begin, counted from those of the first one that is held.
  int64_t place(int64_t pixel) const { return (pixel - held_.begin) * channels_ * rows; }
  const float* sums() const { return turned_; }

 private:
  static constexpr int room = 256;  // samples that come at once: whole cache lines of them cost less

  // Makes the sums for pixels from begin to end.
  void turn(int64_t begin, int64_t end) {
    const int64_t n = (end - begin) * channels_;
    float* const out = turned_ + place(begin);
    for (int half = 0; half < count_; half += 16) {
      sumDown(src_, y_, lines_, top_ + half, std::min(16, count_ - half), begin * channels_, n,
              {summed_[0], sizeof summed_[0]});
      for (int64_t i = 0; i < n; i += 16) {
        Vec<float, 16> square[16];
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
  Span held_;  // pixels
  alignas(64) float summed_[16][room + 32] = {};
  alignas(64) float turned_[(mostKept + room + 16) * rows];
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
      const int64_t from = tapsStay ? columns_.nearest(x_.start(i)) : until;
      until = source_.hold(from);
      const auto ends = [&](int64_t i) { return i < end_ && columns_.nearest(x_.start(i) + x_.taps - 1) < until; };
      while (ends(i)) {
        if (channels == 1 && tapsStay && i % 2 == 0 && ends(i + 1))
          addTaps(i, from, until, x_.weights(i), x_.weights(i + 1)), i += 2;
        else
          addTaps(i, from, until, x_.weights(i)), i++;
        if (i % together == 0 || i == end_) write(i, top, count);
      }
      for (int64_t k = i; !tapsStay && k < end_ && x_.start(k) < until; k++) addTaps(k, from, until, x_.weights(k));
    }
  }

 private:
  using Half = Vec<float, 16>;                              // 16 of the rows
  static constexpr int together = Writer::room / channels;  // positions that are written at once

  Half* sums(int64_t i) { return sums_[i % (2 * together)][0]; }

  // Adds up the taps that lie in pixels from `begin` to `end`, for position i and its neighbours, as many as there are
  // weights. Taps beyond the columns go with the nearest pixel.
  template <class... Weights>
  void addTaps(int64_t i, int64_t begin, int64_t end, const Weights&... weights) {
    constexpr int n = sizeof...(weights), pixel = channels * rows;
    const std::common_type_t<const Weights*...> w[] = {&weights...};
    int64_t tap = begin == columns_.begin ? 0 : std::max<int64_t>(begin - x_.start(i), 0), place[n];
    const int64_t behind = end == columns_.end ? x_.taps : std::min<int64_t>(end - x_.start(i), x_.taps);
    const int64_t first = source_.place(columns_.begin), last = source_.place(columns_.end - 1);
    for (int p = 0; p < n; p++) place[p] = source_.place(x_.start(i + p) + tap);
    Half sum[n][2 * channels] = {};
    if (tap > 0) __builtin_memcpy(sum, sums(i), sizeof sum);
#pragma nounroll  // or the registers don't suffice for the addresses
    for (; tap < behind; tap++)
      for (int p = 0; p < n; p++, place[p - 1] += pixel) {
        const float* const from = source_.sums() + std::clamp(place[p], first, last);
        const float weight = (*w[p])[tap];
        for (int k = 0; k < 2 * channels; k++) sum[p][k] = fma(load<16>(from + 16 * k), weight, sum[p][k]);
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

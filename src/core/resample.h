// The resampler: a separable interpolation is two axes and two passes. Each source row goes through the horizontal pass
// once and waits in a ring; each destination row is a sum of such rows. It knows no interpolation: a family fills the
// axes.
#pragma once

#include "core/filtered_rows.h"

namespace olmi {

// A position has 1, 2, 4 or 6 taps; with reals also any larger even number.
inline constexpr int mostTaps = 6;

// The most rows that are filtered at once, for which weights and places are made once. Turned, there may be more.
inline constexpr int mostRows = 8;

// Destination position i is the sum of `taps` neighbours from source index first[i] on, each times its weight. `first`
// rises or falls, may repeat, and may reach outside the source. Two taps have one weight, that of the second.
// W: float; double for 64f; uint16_t, in 14 bits, for the linear interpolation of bytes; Unweighted for a single tap.
template <class W>
struct Axis {
  int64_t srcLength, dstLength;
  int taps;
  int32_t* first;  // dstLength entries
  W* weights;      // tap by tap, dstLength each: those of neighbouring positions are one load

  W weight(int64_t i, int tap) const { return weights[tap * dstLength + i]; }
  int64_t start(int64_t i) const { return first[i]; }
};
struct Unweighted {};

// A part of the destination, which it doesn't leave.
struct Tile {
  int64_t x, y, width, height;
};

// The sides beyond which the source goes on in memory. Beyond the others, taps find copies of the edge pixels.
struct Edges {
  bool left, top, right, bottom;
};

// The positions from begin to end whose taps all lie in the source, or beyond a side that is in memory.
template <class AnyAxis>
inline Span insideSource(const AnyAxis& axis, int64_t begin, int64_t end, bool beforeInMemory, bool afterInMemory) {
  const auto leaves = [&](int64_t i) {
    const int64_t first = axis.start(i);
    return (first < 0 && !beforeInMemory) || (first + axis.taps > axis.srcLength && !afterInMemory);
  };
  while (begin < end && leaves(begin)) begin++;
  while (begin < end && leaves(end - 1)) end--;
  return {begin, end};
}

// The source pixels that the positions from begin to end need. Taps beyond them read the nearest.
template <class AnyAxis>
inline Span readable(const AnyAxis& axis, int64_t begin, int64_t end, bool beforeInMemory, bool afterInMemory) {
  int64_t low = std::min(axis.start(begin), axis.start(end - 1));
  int64_t high = std::max(axis.start(begin), axis.start(end - 1)) + axis.taps;
  if (!beforeInMemory) low = std::clamp<int64_t>(low, 0, axis.srcLength - 1);
  if (!afterInMemory) high = std::clamp<int64_t>(high, low + 1, axis.srcLength);
  return {low, high};
}

// Pixel and channel of every lane, in registers full of interleaved pixels.
template <class P, int N, int channels>
struct Pattern {
  static constexpr int count = N * std::max(channels, 2);
  alignas(64) P pixel[count], channel[count];
  constexpr Pattern() : pixel(), channel() {
    for (int i = 0; i < count; i++) pixel[i] = P(i / channels), channel[i] = P(i % channels);
  }
};
template <class P, int N, int channels>
inline constexpr Pattern<P, N, channels> pattern;

// The results of the horizontal pass: reals, words with 6 fractional bits, or the samples themselves.
template <class T, class W>
using Filtered =
    std::conditional_t<std::is_same_v<W, Unweighted>, T, std::conditional_t<std::is_same_v<W, uint16_t>, int16_t, W>>;

// Samples that are one byte of each 16-bit word: where two pixels share their chroma, the low bytes are luma, the high
// ones U and V by turns.
template <int byte>
struct ByteOfWord {
  uint8_t word[2];
};
using LowByte = ByteOfWord<0>;
using HighByte = ByteOfWord<1>;

// The horizontal pass, for the destination positions from `begin` to `end`. It reads the pixels that taps need and no
// others. There are 1, 3 or 4 channels, or 2 of bytes with four and six taps; low bytes have 1 and high bytes 2. The
// end of resample.cpp lists the types.
template <class T, class W>
class RowFilter {
 public:
  RowFilter(const Axis<W>& x, int channels, int64_t begin, int64_t end, bool leftInMemory, bool rightInMemory);
  // `row` is the first pixel of the whole source row.
  void operator()(const T* row, Filtered<T, W>* out) const { run_(*this, {row, 0}, {out, 0}, 1); }
  // Filters up to `together` rows at once, which costs less than one by one.
  void operator()(Image<const T> rows, Image<Filtered<T, W>> out, int count) const { run_(*this, rows, out, count); }

  // Taps elsewhere than in these pixels read the nearest of them.
  void limit(Span pixels) {
    low = std::clamp(low, pixels.begin, pixels.end - 1), high = std::clamp(high, low + 1, pixels.end);
  }

  const Axis<W> x;
  int64_t begin, end;
  int64_t low, high;       // the pixels to read: from low up to high
  int together;            // so many rows are filtered at once, at the most
  bool fetches = false;    // the source is too large for the caches
  bool isRegular = false;  // all positions are equally far apart and have the same weights

 private:
  void (*run_)(const RowFilter&, Image<const T>, Image<Filtered<T, W>>, int);
};

// A resize of one tile, strip by strip: weights and filtered rows of a strip stay in the first cache.
template <class T, class W, int rounding, int edgeRounding>
class Resampling {
  using R = Filtered<T, W>;

 public:
  Resampling(Image<const T> src, Image<T> dst, int channels, const Tile& tile, const Axis<W>& x, const Axis<W>& y,
             Edges inMemory)
      : src_(src),
        dst_(dst),
        channels_(channels),
        tile_(tile),
        y_(y),
        lines_{inMemory.top ? lowest<int32_t> : 0, inMemory.bottom ? highest<int32_t> : y.srcLength},
        innerColumns_(insideSource(x, tile.x, tile.x + tile.width, inMemory.left, inMemory.right)),
        filter_(x, channels, tile.x, tile.x + tile.width, inMemory.left, inMemory.right),
        slots_(int(roundUp(y.taps + filter_.together - 1, filter_.together))),
        streams_(streams(std::abs(src.step) * std::abs(nearest(tile.height - 1, 0) - nearest(0, 0)) +
                             std::abs(dst.step) * tile.height,
                         0, 2)),
        fetches_(streams_ && y.taps > 2 && y.dstLength > y.srcLength) {
    filter_.fetches = streams_;
  }

  // The buffer holds y.taps filtered rows of the tile. Narrow tiles find more room on the stack, somewhat less beside
  // filters that turn rows, which take some for themselves.
  void run(uint8_t* buffer) { filter_.together > mostRows ? runWith<64 * KiB>(buffer) : runWith<81 * KiB>(buffer); }

 private:
  template <int64_t room>
  [[gnu::noinline]] void runWith(uint8_t* buffer) {
    alignas(64) uint8_t own[room];
    int64_t bytes = RowRing<R>::bytes(y_.taps, tile_.width * channels_);
    if (bytes < room) buffer = own, bytes = room;
    const int64_t strips = stripCount(bytes);
    const auto edge = [&](int64_t k) {
      return tile_.x + (k < strips ? roundDown(tile_.width * k / strips, unit) : tile_.width);
    };
    for (int64_t k = 0; k < strips; k++) resampleStrip(edge(k), edge(k + 1), buffer, bytes);
    if (streams_) streamFence();
  }

  static constexpr int64_t unit = 64;  // pixels: strips begin with a cache line, and are summed without a rest

  // Strips leave room for rows filtered ahead. Two taps gain nothing from them.
  int64_t stripCount(int64_t bytes) const {
    if (y_.taps == 2 || tile_.width < unit) return 1;
    const int64_t cached = 96 * KiB, column = slots_ * channels_ * int64_t(sizeof(R));
    const int64_t widest = std::max<int64_t>(std::min(bytes, cached) / column, 1);
    return std::min((tile_.width + widest - 1) / widest, tile_.width / unit);
  }

  void resampleStrip(int64_t left, int64_t right, uint8_t* buffer, int64_t bytes) {
    filter_.begin = left, filter_.end = right;
    const int64_t n = (right - left) * channels_;
    RowRing<R> ring(y_.taps, slots_, n, buffer, bytes);
    for (int64_t j = 0; j < tile_.height; j++) {
      T* const out = dst_.row(j) + (left - tile_.x) * channels_;
      if (fetches_) fetchSource(j);
      hold(j, ring);
      combine(j, ring, n, out);
    }
  }

  // Filters the source rows that row j needs, and with them those of the next ones.
  void hold(int64_t j, RowRing<R>& ring) const {
    const int64_t begin = nearest(j, 0), end = nearest(j, y_.taps - 1) + 1;
    if (ring.holds(begin, end)) return;
    ring.hold(begin, end, [&](int64_t r, Image<R> out, int most) {
      const int count = most == 1 ? 1 : int(std::min<int64_t>(neededUntil(j) - r, std::min(most, filter_.together)));
      filter_({src_.row(r), src_.step}, out, count);
      return count;
    });
  }

  // The end of the source rows that row j and the next ones need without a gap.
  int64_t neededUntil(int64_t j) const {
    int64_t end = nearest(j, y_.taps - 1) + 1;
    for (int64_t i = j + 1; i < std::min(j + 2 * filter_.together, tile_.height) && nearest(i, 0) <= end; i++)
      end = std::max(end, nearest(i, y_.taps - 1) + 1);
    return end;
  }

  // The source row for a tap of row j: beyond an edge that isn't in memory, the nearest.
  int64_t nearest(int64_t j, int tap) const { return lines_.nearest(y_.start(tile_.y + j) + tap); }

  // Asks for source rows that are filtered soon: those of strips are too short for the processor to foresee them. A few
  // go with each row of the destination, so that there is other work meanwhile. Large images that grow by cubic and
  // Lanczos filters are mostly a tenth to a third faster for it.
  void fetchSource(int64_t j) const {
    const int64_t a = filter_.x.first[filter_.begin], b = filter_.x.first[filter_.end - 1];
    const auto end = [&](int64_t i) { return std::min(nearest(i, y_.taps - 1) + 2 * filter_.together, lines_.end); };
    for (int64_t r = end(std::max<int64_t>(j - 1, 0)); r < end(j); r++)
      prefetch(src_.row(r) + std::min(a, b) * channels_, std::abs(a - b) * channels_);
  }

  void combine(int64_t j, const RowRing<R>& ring, int64_t n, T* out) const {
    if constexpr (std::is_same_v<T, float>)
      if (y_.taps > mostTaps) return sumMany(j, ring, n, out);
    const auto sum = [&](auto taps) {
      const R* rows[taps];
      W weights[taps];
      find(j, ring, 0, taps, rows, weights);
      if constexpr (edgeRounding == rounding || !std::is_integral_v<T>)
        combineRows<T, rounding>(rows, weights, taps, n, out, streams_);
      else
        combineApart(rows, weights, isEdge(j), out);
    };
    if constexpr (std::is_same_v<W, float>)
      withOneOf<2, 4, 6>(y_.taps, sum);
    else
      sum(std::integral_constant<int, 2>());
  }

  // Rows and weights for `count` taps of row j, from tap `begin` on.
  [[gnu::always_inline]] void find(int64_t j, const RowRing<R>& ring, int begin, int count, const R** rows,
                                   W* weights) const {
    ring.find(y_.start(tile_.y + j) + begin, count, lines_, rows);
    for (int k = 0; k < (y_.taps == 2 ? 1 : count); k++) weights[k] = y_.weight(tile_.y + j, begin + k);
  }

  // The sum of more rows than combineRows() takes: eight at a time, after what is left beyond a multiple of eight.
  // Loops over rows would cost half as much again.
  void sumMany(int64_t j, const RowRing<R>& ring, int64_t n, float* out) const {
    for (int begin = 0, end = 8 + y_.taps % 8; begin < y_.taps; begin = end, end += 8)
      withOneOf<8, 10, 12, 14>(end - begin, [&](auto taps) {
        const float* rows[taps];
        float weights[taps];
        find(j, ring, begin, taps, rows, weights);
        addRows(rows, weights, std::make_integer_sequence<int, taps>(), n, begin == 0, out, streams_ && end == y_.taps);
      });
  }

  bool isEdge(int64_t j) const {
    const int64_t first = y_.first[tile_.y + j];
    return nearest(j, 0) != first || nearest(j, y_.taps - 1) != first + y_.taps - 1;
  }

  // Edge pixels round in a way of their own.
  void combineApart(const R* const* rows, const W* weights, bool isEdge, T* out) const {
    const auto combine = [&](auto mode, int64_t begin, int64_t end) {
      const R* from[mostTaps];
      begin = (begin - filter_.begin) * channels_, end = (end - filter_.begin) * channels_;
      for (int k = 0; k < y_.taps; k++) from[k] = rows[k] + begin;
      combineRows<T, mode>(from, weights, y_.taps, end - begin, out + begin);
    };
    const int64_t left = filter_.begin, right = filter_.end;
    const int64_t begin = isEdge ? right : std::clamp(innerColumns_.begin, left, right);
    const int64_t end = isEdge ? right : std::clamp(innerColumns_.end, left, right);
    if (begin < end) combine(std::integral_constant<int, rounding>(), left, right);
    if (left < begin) combine(std::integral_constant<int, edgeRounding>(), left, begin);
    if (end < right) combine(std::integral_constant<int, edgeRounding>(), end, right);
  }

  const Image<const T> src_;
  const Image<T> dst_;
  const int channels_;
  const Tile tile_;
  const Axis<W> y_;
  const Span lines_;         // the source rows that are in memory
  const Span innerColumns_;  // positions whose taps all lie in the source
  RowFilter<T, W> filter_;
  const int slots_;     // rows in a ring, where they fit
  const bool streams_;  // source and destination are too large for the caches
  const bool fetches_;  // images that shrink lose by it
};

// src is pixel (0, 0) of the whole source, dst the tile's first pixel. The buffer holds a RowRing of y.taps rows. A
// pixel depends on its place in the destination, never on the tile. Edge pixels, whose row or column has a tap outside
// the source on a side that isn't in memory, may round in a way of their own.
template <class T, int rounding = RoundAsSet, int edgeRounding = rounding, class W>
void resample(Image<const T> src, Image<T> dst, int channels, Tile tile, const Axis<W>& x, const Axis<W>& y,
              Edges inMemory, uint8_t* buffer) {
  Resampling<T, W, rounding, edgeRounding>(src, dst, channels, tile, x, y, inMemory).run(buffer);
}

}  // namespace olmi

// The resampler: a separable interpolation is two axes and two passes. Each source row goes through the horizontal pass
// once and waits in a ring; each destination row is a sum of such rows. It knows no interpolation: a family fills the
// axes.
#pragma once

#include <algorithm>

#include "core/round.h"
#include "core/rows.h"

namespace olmi {

// A position has 1, 2, 4 or 6 taps; with reals also any larger even number.
inline constexpr int mostTaps = 6;

// So many rows are filtered at once, at the most.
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

// Of the positions from begin to end, those whose taps all lie in the source or beyond a side that is in memory.
struct Span {
  int64_t begin, end;
};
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
  alignas(64) P pixel[N * channels], channel[N * channels];
  constexpr Pattern() : pixel(), channel() {
    for (int i = 0; i < N * channels; i++) pixel[i] = P(i / channels), channel[i] = P(i % channels);
  }
};
template <class P, int N, int channels>
inline constexpr Pattern<P, N, channels> pattern;

// What the horizontal pass makes of samples: reals, words with 6 fractional bits, or the samples themselves.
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
  // The same for up to mostRows rows, which costs less than one by one.
  void operator()(Image<const T> rows, Image<Filtered<T, W>> out, int count) const { run_(*this, rows, out, count); }

  // Taps elsewhere than in these pixels read the nearest of them.
  void limit(Span pixels) {
    low = std::clamp(low, pixels.begin, pixels.end - 1), high = std::clamp(high, low + 1, pixels.end);
  }

  const Axis<W> x;
  int64_t begin, end;
  int64_t low, high;  // the pixels to read: from low up to high

 private:
  void (*run_)(const RowFilter&, Image<const T>, Image<Filtered<T, W>>, int);
};

// Filtered rows for the vertical pass. Row r stands in slot r % slots, so that it is filtered once, whether rows rise,
// fall or repeat.
template <class R>
class RowRing {
 public:
  // What `slots` rows of n elements take in a buffer at any address.
  static int64_t bytes(int slots, int64_t n) {
    return 63 + roundUp(slots * 4, 32) + slots * roundUp(n * sizeof(R), 32);
  }

  RowRing(int slots, int64_t n, uint8_t* buffer) : slots_(slots), step_(roundUp(n * sizeof(R), 32)) {
    buffer += -reinterpret_cast<uintptr_t>(buffer) % 64;
    rows_ = buffer, held_ = reinterpret_cast<int32_t*>(buffer + slots * step_);
    std::fill_n(held_, slots, lowest<int32_t>);
  }
  // Calls filter(out) unless the row is here.
  template <class Filter>
  const R* row(int32_t r, const Filter& filter) {
    return rows(r, [&](Image<R> out, int) { return filter(out.first), 1; });
  }
  // Calls filter(out, room) unless the row is here. It makes one row or more, up to `room`, and returns their number.
  template <class Filter>
  const R* rows(int32_t r, const Filter& filter) {
    const uint32_t slot = (uint32_t(r) + (1u << 31)) % uint32_t(slots_);  // neighbours differ below 0, too
    R* const row = reinterpret_cast<R*>(rows_ + slot * step_);
    if (held_[slot] != r)
      for (int n = filter(Image<R>{row, step_}, slots_ - int(slot)); n-- > 0;) held_[slot + n] = r + n;
    return row;
  }

 private:
  const int32_t slots_;
  const int64_t step_;
  int32_t* held_;  // the row in each slot
  uint8_t* rows_;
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

// The vertical pass: n elements of the sum of the rows, each times its weight.
template <class D, int rounding = RoundAsSet, class R, class W>
void combineRows(const R* const* rows, const W* weights, int taps, int64_t n, D* dst) {
  const W* const w = weights;
  const auto map = [&](const auto& op, auto... k) {
    constexpr int N = std::is_integral_v<D> ? 64 : 16;
    mapRows<N>(op, C1, {n, 1}, Image<D>{dst, 0}, Image<const R>{rows[k], 0}...);
  };
  const auto result = [](auto sum) { return pixelOf<D, rounding>(sum); };
  if constexpr (std::is_same_v<W, uint16_t>) {
    const bool one = *w == 1 << 14;
    const int16_t weight = one ? 0 : int16_t(*w);
    map([=](auto a, auto b) { return mixedWords<D>(a, b, weight); }, one, 1);
  } else {
    if (taps == 2) map([=](auto a, auto b) { return result(fma(b - a, w[0], a)); }, 0, 1);
    if constexpr (sizeof(W) == 4) {
      if (taps == 4)
        map([=](auto a, auto b, auto c, auto d) { return result(fma(a, w[0], b * w[1]) + fma(c, w[2], d * w[3])); }, 0,
            1, 2, 3);
      if (taps == 6)
        map([=](auto a, auto b, auto c, auto d, auto e,
                auto f) { return result(fma(a, w[0], fma(c, w[2], e * w[4])) + fma(b, w[1], fma(d, w[3], f * w[5]))); },
            0, 1, 2, 3, 4, 5);
    }
  }
}

// Adds two rows, each times its weight, one after the other.
inline void addRows(const float* a, float weightOfA, const float* b, float weightOfB, int64_t n, float* sum) {
  const auto add = [=](auto s, auto a, auto b) { return fma(b, weightOfB, fma(a, weightOfA, s)); };
  mapRows<16>(add, C1, {n, 1}, Image<float>{sum, 0}, Image<const float>{sum, 0}, Image{a, 0}, Image{b, 0});
}

// src is pixel (0, 0) of the whole source, dst the tile's first pixel. The buffer holds a RowRing of y.taps rows. A
// pixel depends on its place in the destination, never on the tile. Edge pixels, whose row or column has a tap outside
// the source on a side that isn't in memory, may round in a way of their own.
template <class T, int rounding = RoundAsSet, int edgeRounding = rounding, class W>
void resample(Image<const T> src, Image<T> dst, int channels, Tile tile, const Axis<W>& x, const Axis<W>& y,
              Edges inMemory, uint8_t* buffer) {
  using R = Filtered<T, W>;
  RowFilter<T, W> filter(x, channels, tile.x, tile.x + tile.width, inMemory.left, inMemory.right);
  // Strips keep weights and filtered rows in the first cache, and leave room in the buffer for rows filtered ahead.
  const int64_t room = RowRing<R>::bytes(y.taps, tile.width * channels) - 95, right = tile.x + tile.width;
  // Two taps and long filters gain nothing from them.
  const int64_t pixels =
      std::min<int64_t>(std::is_same_v<T, float> ? 768 : 768 / channels, tile.width / 2 + 63) / 64 * 64;
  const int64_t strip = y.taps > 2 && y.taps <= mostTaps ? std::max<int64_t>(pixels, 64) : tile.width;
  for (; tile.x < right; dst.first += tile.width * channels, tile.x += tile.width) {
    tile.width = right - tile.x < 2 * strip ? right - tile.x : strip;
    filter.begin = tile.x, filter.end = tile.x + tile.width;
    const int64_t n = tile.width * channels, fitting = room / (roundUp(n * sizeof(R), 32) + 4);
    const int slots = int(std::clamp<int64_t>(fitting, y.taps, y.taps + mostRows));
    RowRing<R> ring(slots, n, buffer);
    const Span inner = insideSource(x, tile.x, tile.x + tile.width, inMemory.left, inMemory.right);
    for (int64_t j = 0; j < tile.height; j++) {
      const int64_t first = y.first[tile.y + j], last = first + y.taps - 1;
      const int64_t top = inMemory.top ? first : 0, bottom = inMemory.bottom ? last : y.srcLength - 1;
      T* const out = dst.row(j);
      const auto filtered = [&](int tap) {
        const int64_t r = std::min(std::max(first + tap, top), bottom);
        return ring.rows(int32_t(r), [&](Image<R> out, int room) {
          // Rows that the next positions need, too.
          int64_t end = r + 1;
          for (int64_t i = j; i < std::min(j + 2 * mostRows, tile.height) && y.first[tile.y + i] <= end; i++)
            end = std::max<int64_t>(end, y.first[tile.y + i] + y.taps);
          if (!inMemory.bottom) end = std::min(end, y.srcLength);
          const int count = int(std::min<int64_t>({end - r, room, slots - y.taps + 1, mostRows}));
          filter({src.row(r), src.step}, out, count);
          return count;
        });
      };
      if constexpr (std::is_same_v<T, float>)
        if (y.taps > mostTaps) {
          std::fill_n(out, n, 0.0f);
          for (int k = 0; k < y.taps; k += 2)
            addRows(filtered(k), y.weight(tile.y + j, k), filtered(k + 1), y.weight(tile.y + j, k + 1), n, out);
          continue;
        }
      const R* rows[mostTaps];
      W weights[mostTaps];
      for (int k = 0; k < y.taps; k++) {
        rows[k] = filtered(k);
        if (k == 0 || y.taps > 2) weights[k] = y.weight(tile.y + j, k);
      }
      if constexpr (edgeRounding == rounding || !std::is_integral_v<T>) {
        combineRows<T, rounding>(rows, weights, y.taps, n, out);
      } else {
        const auto combine = [&](auto mode, int64_t begin, int64_t end) {
          const R* from[mostTaps];
          begin = (begin - tile.x) * channels, end = (end - tile.x) * channels;
          for (int k = 0; k < y.taps; k++) from[k] = rows[k] + begin;
          combineRows<T, mode>(from, weights, y.taps, end - begin, out + begin);
        };
        const bool isEdge = first < top || last > bottom;
        const Span middle = isEdge ? Span{tile.x, tile.x} : inner;
        combine(std::integral_constant<int, edgeRounding>(), tile.x, middle.begin);
        combine(std::integral_constant<int, rounding>(), middle.begin, middle.end);
        combine(std::integral_constant<int, edgeRounding>(), middle.end, tile.x + tile.width);
      }
    }
  }
}

}  // namespace olmi

// Long filters for images of integers with one channel that become up to four times as narrow.
#pragma once

#include "core/control.h"
#include "core/shuffle.h"
#include "resize/filter_sums.h"

namespace olmi {

// Four registers have to hold the first taps of 16 neighbours.
inline bool isALittleNarrower(const Axis<float>& x) { return x.srcLength <= 4 * x.dstLength; }

// Sums for n positions from i on, up to 16, in several rows at once. `from` begins with the first position's taps. Two
// registers or four hold the first taps of all.
template <int rows, int registers>
void sumAcross(Image<const float> from, const Axis<float>& x, int64_t i, int64_t n, Image<float> sums) {
  const Lanes lanes = firstLanes(n);
  const int64_t begin = x.start(i), together = 16 * registers - (x.start(i + n - 1) - begin);
  const auto places = load<16>(x.first + i, lanes) - int32_t(begin);
  Vec<float, 16> sum[rows] = {};
  for (int64_t k = 0; k < x.taps;) {
    Vec<float, 16> held[rows][registers];
    for (int j = 0; j < rows; j++)
      for (int r = 0; r < registers; r++) held[j][r] = load<16>(from.row(j) + k + 16 * r);
    const int64_t end = std::min<int64_t>(k + together, x.taps);
    auto place = places;
#pragma nounroll
    for (; k < end; k++, place += 1) {
      const auto weights = load<16>(x.weights + k * x.dstLength + i, lanes);
      for (int j = 0; j < rows; j++) {
        auto tap = pick(held[j][0], held[j][1], place);
        if constexpr (registers == 4) tap = place < 32 ? tap : pick(held[j][2], held[j][3], place);
        sum[j] = fma(tap, weights, sum[j]);
      }
    }
  }
  for (int j = 0; j < rows; j++) store(sums.row(j), sum[j]);
}

// Does the work of shrinkALittle() part by part.
template <class T, int rounding, int edgeRounding>
class LittleShrink {
 public:
  static constexpr int rows = 8;  // of a part, at the most

  LittleShrink(Image<const T> src, Image<T> dst, Tile tile, const Axis<float>& x, const Axis<float>& y, Edges inMemory)
      : src_(src),
        x_(x),
        y_(y),
        inMemory_(inMemory),
        lines_(readable(y, tile.y, tile.y + tile.height, inMemory.top, inMemory.bottom)),
        writer_(dst, 1, tile, x, y, inMemory) {}

  // The most columns of a part.
  int64_t columns() const { return std::min(samples / 2, samples * x_.dstLength / x_.srcLength); }

  void operator()(Tile part) {
    const int64_t first = x_.start(part.x), right = part.x + part.width;
    sumSource(part);
    for (int64_t i = part.x; i < right; i += 64) {
      const int64_t end = std::min(i + 64, right);
      for (int64_t k = i; k < end; k += 16) {
        const int64_t n = std::min<int64_t>(16, end - k);
        const auto sum = [&](auto count, auto registers, int j) {
          sumAcross<count, registers>({sums_[j] + (x_.start(k) - first), sizeof sums_[0]}, x_, k, n,
                                      {results_[j] + (k - i), sizeof results_[0]});
        };
        if (x_.start(k + n - 1) - x_.start(k) < 32)
          sum(std::integral_constant<int, rows>(), std::integral_constant<int, 2>(), 0);
        else
          for (int j = 0; j < part.height; j += 4)
            sum(std::integral_constant<int, 4>(), std::integral_constant<int, 4>(), j);
      }
      writer_.write(results_, i, part.y, end - i, int(part.height));
    }
  }

 private:
  // The sums begin with the first tap. Taps beyond the source find copies of the nearest.
  void sumSource(Tile part) {
    const int64_t right = part.x + part.width, first = x_.start(part.x), end = x_.start(right - 1) + x_.taps;
    const Span source = readable(x_, part.x, right, inMemory_.left, inMemory_.right);
    const int64_t n = source.end - source.begin, before = std::max<int64_t>(source.begin - first, 0);
    const int64_t behind = std::max<int64_t>(end - first - before - n, 0);
    const int count = int(part.height);
    sumDown(src_, y_, lines_, part.y, count, source.begin, n, {sums_[0] + before, sizeof sums_[0]});
    for (int j = 0; j < count && before + behind > 0; j++) {
      float* const inside = sums_[j] + before;
      std::fill_n(sums_[j], before, inside[0]);
      std::fill_n(inside + n, behind, inside[n - 1]);
    }
  }

  static constexpr int64_t samples = 1280;  // of a source row, besides taps that parts share

  const Image<const T> src_;
  const Axis<float>& x_;
  const LongAxis y_;
  const Edges inMemory_;
  const Span lines_;
  const PixelWriter<T, rounding, edgeRounding> writer_;
  alignas(64) float sums_[rows][samples + 128];
  alignas(64) float results_[rows][64];
};

// The results of shrink() for one channel and an x that is a little narrower and has more than two taps. Nothing has to
// be turned.
template <class T, int rounding, int edgeRounding>
[[gnu::noinline]] void shrinkALittle(Image<const T> src, Image<T> dst, Tile tile, const Axis<float>& x,
                                     const Axis<float>& y, Edges inMemory) {
  const ControlScope noTraps(maskAll);  // lanes without a pixel hold what the stack did
  LittleShrink<T, rounding, edgeRounding> shrinkPart(src, dst, tile, x, y, inMemory);
  const int64_t right = tile.x + tile.width, bottom = tile.y + tile.height;
  for (Tile part = tile; part.y < bottom; part.y += part.height) {
    part.height = std::min<int64_t>(shrinkPart.rows, bottom - part.y);
    for (part.x = tile.x; part.x < right; part.x += part.width) {
      part.width = std::min(shrinkPart.columns(), right - part.x);
      shrinkPart(part);
    }
  }
}

}  // namespace olmi

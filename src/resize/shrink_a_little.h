// Long filters for images of integers with one channel that become up to twice as narrow. There, turning the sums would
// take longer than the filter.
#pragma once

#include "core/control.h"
#include "core/shuffle.h"
#include "core/stream.h"
#include "resize/filter_sums.h"

namespace olmi {

// Two registers have to hold the first taps of 16 neighbours.
inline bool isALittleNarrower(const Axis<float>& x) { return x.srcLength <= 2 * x.dstLength; }

// The source rows that two positions take, summed for each. Unlike RowSums, it is as good for few positions.
template <class T>
class TwoSums {
 public:
  TwoSums(Image<const T> src, const LongAxis& y, Span lines, int64_t a, int64_t b)
      : src_(src),
        lines_(lines),
        a_(y.weights(a, rooms_[0])),
        b_(y.weights(b, rooms_[1])),
        taps_(y.taps),
        start_(y.start(a)),
        later_(y.start(b) - start_),
        fetched_(std::abs(src.step) > 4 * KiB ? 2 * later_ : 0) {}

  // For the samples from `first` on. load(p, r) reads register r of them.
  template <int registers, class Load>
  void sum(int64_t first, const Load& load, float* sumA, float* sumB) const {
    Vec<float, 16> a[registers] = {}, b[registers] = {};
    const T* from = src_.row(lines_.nearest(start_)) + first;
    int64_t k = 0;
    const auto addRows = [&](int64_t end, auto toA, auto toB) {
#pragma nounroll
      for (; k < end; k++) {
        const float weightA = toA ? a_.first[k * a_.step] : 0, weightB = toB ? b_.first[(k - later_) * b_.step] : 0;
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
  const Image<const T> src_;
  const Span lines_;
  float rooms_[2][2];
  const PositionWeights a_, b_;
  const int64_t taps_, start_, later_;
  const int64_t fetched_;  // rows that the next two positions add. Across pages the processor doesn't foresee them
};

// Does the work of shrinkALittle() part by part.
template <class T, int rounding, int edgeRounding>
class LittleShrink {
  using Writer = PixelWriter<T, rounding, edgeRounding>;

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

  void operator()(const Tile& part) {
    const int64_t first = x_.start(part.x), right = part.x + part.width;
    sumSource(part);
    for (int64_t i = part.x; i < right; i += Writer::room) {
      const int64_t end = std::min(i + Writer::room, right);
      const auto sumPart = [&](auto taps) { sumEverySecond<taps>(sums_[0] + (x_.start(i) - first), end - i); };
      if (x_.srcLength != 2 * x_.dstLength || !withOneOf<8, 12>(x_.taps, sumPart))
        for (int64_t k = i; k < end; k += 16)
          sumAcross(sums_[0] + (x_.start(k) - first), k, std::min<int64_t>(16, end - k), results_[0] + (k - i));
      writer_.write(results_, i, part.y, end - i, int(part.height));
    }
  }

 private:
  // The sums begin with the first tap. Taps beyond the source find copies of the nearest.
  void sumSource(const Tile& part) {
    const int64_t right = part.x + part.width, first = x_.start(part.x), end = x_.start(right - 1) + x_.taps;
    const Span source = readable(x_, part.x, right, inMemory_.left, inMemory_.right);
    const int64_t n = source.end - source.begin, before = std::max<int64_t>(source.begin - first, 0);
    const int64_t behind = std::max<int64_t>(end - first - before - n, 0);
    for (int j = 0; j < part.height; j += 2)
      sumDown(part, j, source.begin, n, sums_[j] + before, sums_[j + 1] + before);
    for (int j = 0; j < part.height && before + behind > 0; j++) {
      float* const inside = sums_[j] + before;
      std::fill_n(sums_[j], before, inside[0]);
      std::fill_n(inside + n, behind, inside[n - 1]);
    }
  }

  // n samples from `first` on for rows j and j + 1 of a part.
  void sumDown(const Tile& part, int64_t j, int64_t first, int64_t n, float* a, float* b) const {
    const TwoSums<T> rows(src_, y_, lines_, part.y + j, part.y + std::min(j + 1, part.height - 1));
    int64_t i = 0;
    const auto whole = [](const T* p, int) { return load<16>(p); };
    for (; i + 128 <= n; i += 128) rows.template sum<8>(first + i, whole, a + i, b + i);
    for (; i + 64 <= n; i += 64) rows.template sum<4>(first + i, whole, a + i, b + i);
    const auto rest = [&](const T* p, int r) { return load<16>(p, firstLanes(n - i) >> 16 * r); };
    for (; i < n; i += 32) rows.template sum<2>(first + i, rest, a + i, b + i);
  }

  // The results for n positions that are two pixels apart, which makes their weights the same.
  template <int taps>
  [[gnu::noinline]] void sumEverySecond(const float* from, int64_t n) {
    Vec<float, 16> w[taps], even[2], odd[2];
    for (int k = 0; k < taps; k++) w[k] = x_.weight(0, k);
    for (int j = 0; j < rows; j++, from += next) {
      const auto separate = [&](int64_t i, int which) {
        const auto a = load<16>(from + i), b = load<16>(from + i + 16);
        even[which] = shuffle(a, b, [](int i) { return 2 * i; });
        odd[which] = shuffle(a, b, [](int i) { return 2 * i + 1; });
      };
      separate(0, 0);
      for (int64_t i = 0; i < n; i += 16) {
        separate(2 * i + 32, 1);
        Vec<float, 16> sum = 0;
        unrolled<taps / 2>([&](auto k) __attribute__((always_inline)) {
          sum = fma(later<k>(even[0], even[1]), w[2 * k], sum);
          sum = fma(later<k>(odd[0], odd[1]), w[2 * k + 1], sum);
        });
        store(results_[j] + i, sum);
        even[0] = even[1], odd[0] = odd[1];
      }
    }
  }

  // Sums for n positions from i on, up to 16, in all rows. `from` begins with the first position's taps.
  void sumAcross(const float* from, int64_t i, int64_t n, float* out) const {
    const Axis<float> x = x_;  // a copy, which stays in registers
    const Lanes lanes = firstLanes(n);
    const int64_t begin = x.start(i), together = 32 - (x.start(i + n - 1) - begin);  // taps in two registers
    const auto places = load<16>(x.first + i, lanes) - int32_t(begin);
    Vec<float, 16> sum[rows] = {};
    for (int64_t k = 0; k < x.taps;) {
      Vec<float, 16> held[rows][2];
      for (int j = 0; j < rows; j++)
        for (int r = 0; r < 2; r++) held[j][r] = load<16>(from + j * next + k + 16 * r);
      const int64_t end = std::min<int64_t>(k + together, x.taps);
      auto place = places;
#pragma nounroll
      for (; k < end; k++, place += 1) {
        const auto weights = load<16>(x.weights + k * x.dstLength + i, lanes);
        for (int j = 0; j < rows; j++) sum[j] = fma(pick(held[j][0], held[j][1], place), weights, sum[j]);
      }
    }
    for (int j = 0; j < rows; j++) store(out + j * Writer::room, sum[j]);
  }

  static constexpr int64_t samples = 1280;        // of a source row, besides taps that parts share
  static constexpr int64_t next = samples + 128;  // from row to row

  const Image<const T> src_;
  const Axis<float>& x_;
  const LongAxis y_;
  const Edges inMemory_;
  const Span lines_;
  const Writer writer_;
  alignas(64) float sums_[rows][next];
  alignas(64) float results_[rows][Writer::room];
};

// The results of shrink() for one channel and an x that is a little narrower and has more than two taps.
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

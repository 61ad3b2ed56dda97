// Linear interpolation without aliasing for images of integers that become half as wide and half as high. The weights
// are 1, 3, 3 and 1 eighths along both axes: integers hold all sums, whose order doesn't matter then.
#pragma once

#include "core/control.h"
#include "core/stream.h"
#include "resize/filter_sums.h"
#include "resize/halve.h"

namespace olmi {

// Does the work of halveLinearly() part by part.
template <class T, int channels, int rounding, int edgeRounding>
class LinearHalf {
  using L = std::conditional_t<sizeof(T) == 1, int16_t, int32_t>;
  static constexpr int N = 64 / sizeof(L), each = N / channels, together = 64 / N * each;  // positions

 public:
  static constexpr int rows = 4, columns = 512 / channels / together * together;  // of a part, at the most

  LinearHalf(Image<const T> src, Image<T> dst, Tile tile, const Axis<float>& x, const Axis<float>& y, Edges inMemory)
      : src_(src),
        x_(x),
        y_(y),
        inMemory_(inMemory),
        lines_(readable(y, tile.y, tile.y + tile.height, inMemory.top, inMemory.bottom)),
        fetches_(std::abs(src.step) * (lines_.end - lines_.begin) > 8 * MiB),
        writer_(dst, channels, tile, x, y, inMemory) {}

  void operator()(Tile part) {
    for (int64_t j = 0; j < part.height; j++) sumRows(part, part.y + j, sums_[j]);
    for (int64_t i = 0; i < part.width; i += together) {
      const int64_t n = std::min<int64_t>(together, part.width - i);
      for (int64_t j = 0; j < part.height; j++)
        for (int64_t k = 0; k < n; k += each)
          store(results_[j] + k * channels, sumAcross(sums_[j] + 2 * (i + k) * channels));
      writer_.write(results_, part.x + i, part.y, n, int(part.height));
    }
  }

 private:
  // The source rows for row j, from the part's first tap on. Taps beyond the source find copies of the nearest.
  void sumRows(Tile part, int64_t j, L* sums) const {
    const Span source = readable(x_, part.x, part.x + part.width, inMemory_.left, inMemory_.right);
    const int64_t n = (source.end - source.begin) * channels;
    L* const inside = sums + (source.begin - x_.start(part.x)) * channels;
    const T* row[4];
    for (int k = 0; k < 4; k++) row[k] = src_.row(lines_.nearest(y_.start(j) + k)) + source.begin * channels;
    const auto sum = [&](int64_t i, const auto& read) {
      const auto tap = [&](int k) { return to<L>(read(row[k] + i)); };
      if (fetches_) fetchAhead(row[2] + i), fetchAhead(row[3] + i);
      store(inside + i, tap(0) + tap(3) + (tap(1) + tap(2)) * L(3));
    };
    int64_t i = 0;
    for (; i + N <= n; i += N) sum(i, [](const T* p) { return load<N>(p); });
    if (i < n) sum(i, [&](const T* p) { return load<N>(p, firstLanes(n - i)); });
    std::copy_n(inside, inside > sums ? channels : 0, sums);
    std::copy_n(inside + n - channels, channels, inside + n);
  }

  // The results for a register of positions, from the first one's taps on.
  static Vec<float, N> sumAcross(const L* from) {
    const auto left = [](auto a, auto b) { return shuffle(a, b, [](int i) { return leftOf<N, channels>(i); }); };
    const auto right = [](auto a, auto b) {
      return shuffle(a, b, [](int i) { return leftOf<N, channels>(i) + channels; });
    };
    const auto a = load<N>(from), b = load<N>(from + N);
    const auto c = load<N>(from + 2 * channels), d = load<N>(from + 2 * channels + N);
    const auto outer = left(a, b) + right(c, d), inner = right(a, b) + left(c, d);
    return to<float>(to<int32_t>(outer + inner * L(3))) * (1 / 64.0f);
  }

  const Image<const T> src_;
  const Axis<float>&x_, &y_;
  const Edges inMemory_;
  const Span lines_;
  const bool fetches_;  // the source is too large for the caches
  const PixelWriter<T, rounding, edgeRounding> writer_;
  alignas(64) L sums_[rows][1024 + 256];
  alignas(64) float results_[rows][64];
};

// The results of resample() for four taps along both axes, which become half as long. Never inlined: resample() needs
// the stack for itself.
template <class T, int rounding, int edgeRounding>
[[gnu::noinline]] void halveLinearly(Image<const T> src, Image<T> dst, int channels, Tile tile, const Axis<float>& x,
                                     const Axis<float>& y, Edges inMemory) {
  const ControlScope noTraps(maskAll);  // lanes without a pixel hold what the stack did
  withOneOf<1, 3, 4>(channels, [&](auto n) {
    LinearHalf<T, n, rounding, edgeRounding> halvePart(src, dst, tile, x, y, inMemory);
    const int64_t right = tile.x + tile.width, bottom = tile.y + tile.height;
    for (Tile part = tile; part.y < bottom; part.y += part.height) {
      part.height = std::min<int64_t>(halvePart.rows, bottom - part.y);
      for (part.x = tile.x; part.x < right; part.x += part.width) {
        part.width = std::min<int64_t>(halvePart.columns, right - part.x);
        halvePart(part);
      }
    }
  });
}

}  // namespace olmi

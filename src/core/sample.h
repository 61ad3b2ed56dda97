// Reading an image between its pixels. Up to 64 pixels of a destination row go through three steps that know nothing of
// each other: where the pixels lie in the source, which taps they take, and what a kernel makes of these. Small arrays
// on the stack stand between them, so that positions, kernels and types add up instead of multiplying.
//
//   Windows<Real<T>> windows;
//   findWindows<Kernel::taps>(windows, n, points);
//   interpolate<T>(values, kernel, source, windows, n);
//   put(dst, layout, values, n);
#pragma once

#include <cstring>

#include "core/image.h"
#include "core/round.h"
#include "core/shuffle.h"

namespace olmi {

inline constexpr int blockPixels = 64;

// The last column that a float reaches and a 32-bit integer holds.
inline constexpr int32_t farthestFloat = 0x7fffff80;

// The precision of the arithmetic.
template <class T>
using Real = std::conditional_t<std::is_same_v<T, double>, double, float>;

// Positions in the source for 16 pixels of a row. The centres of its pixels lie at whole numbers.
template <class P>
struct Points {
  Vec<P, 16> x, y;
};

// Up to 16 of the n values that are left in a row of a map. Maps are most of what remaps read. The processor foresees
// only whole loads, and these not far enough.
template <class P>
inline Vec<P, 16> readMap(const P* map, int64_t n) {
  __builtin_prefetch(map + 4 * blockPixels);
  return get<16>(map, lanesLeft<16>(n));
}

// The taps of each pixel: the column and row of the first one, which may lie outside the image, and what a kernel makes
// its weights of.
template <class R>
struct Windows {
  alignas(64) int32_t x[blockPixels], y[blockPixels];
  alignas(64) R fx[blockPixels], fy[blockPixels];
};

// A pixel of the source for each pixel of the block, in memory.
struct Pixels {
  alignas(64) const uint8_t* at[blockPixels];
};

// What there is to read.
struct Source {
  Image<const uint8_t> image;  // its pixel (0, 0), whatever may be read
  Layout layout;
  int32_t left, top, right, bottom;  // the pixels that may be read, inclusive
  const void* beyond = nullptr;      // the pixel for taps elsewhere; null: the nearest one that may be read
  const int64_t* bases = nullptr;    // where the image begins for each pixel of the block, if it isn't one image

  // Floats tell all its pixels apart.
  bool suitsFloats() const { return right < 1 << 24 && bottom < 1 << 24; }
};

// Windows of so many taps an axis around the positions. points(i) gives those of 16 pixels, from the i-th on, also
// where fewer are left. They are rounded to P before they are split into column and fraction. What lies no more than
// `hair` before a pixel belongs to it.
template <int taps, class P = double, class R, class GetPoints>
inline void findWindows(Windows<R>& windows, int n, const GetPoints& points, double hair = 0) {
  auto axis = [=](auto at, int32_t* column, R* fraction) {
    // No pixel lies further, as far as P can tell, and infinities have no fraction.
    constexpr P last = std::is_same_v<P, float> ? farthestFloat : highest<int32_t>, first = -(1 << 30);
    auto position = to<P>(at);
    position = position < last ? position : decltype(position)(last);
    position = position > first ? position : decltype(position)(first);
    const auto whole = __builtin_elementwise_floor(position + P(hair));
    store(column, to<int32_t>(whole) - (taps / 2 - 1));
    store(fraction, to<R>(position - whole));
  };
  for (int i = 0; i < n; i += 16) {
    const auto at = points(i);
    axis(at.x, windows.x + i, windows.fx + i);
    axis(at.y, windows.y + i, windows.fy + i);
  }
}

// The readable pixels that lie nearest to the positions, halves toward the higher one. None may stand before pixel 0.
template <class GetPoints>
inline void findNearest(Pixels& pixels, int n, const Source& source, int pixelBytes, const GetPoints& points);

// Writes the chosen ones of n pixels (bit i: pixel i).
void copyPixels(uint8_t* dst, int pixelBytes, const Pixels& pixels, int n, Lanes chosen = allLanes);

// A kernel has its number of taps along an axis and does one of two things, on vectors of any length.
//   weights(f, w)      fills w with the weights of an axis for fractions f. Rows are added first, then columns.
//   kernel(p, fx, fy)  is a formula on the taps p(row, column).
// Integers come as reals. The values aren't rounded yet: one for each pixel of one channel, otherwise four.
template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n);

// A kernel with its weights made, for those who interpolate several sources at the same places.
template <class R, class Kernel>
decltype(auto) prepared(const Kernel& kernel, const Windows<R>& windows, int n);

// Writes the chosen ones of n pixels, rounded as the processor is set and saturated.
template <class T>
void put(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen = allLanes);

// The parts that make these. Volumes, which mix several planes, and tabled weights use some of them by themselves.
namespace sample {

using Ints = Vec<int32_t, 16>;

// Finds 16 pixels in memory, for those of the block from the i-th on.
template <class V>
inline void locate(Pixels& pixels, int i, const Source& source, int pixelBytes, V column, V row) {
  auto place = to<int64_t>(row) * source.image.step + to<int64_t>(column) * pixelBytes;
  if (source.bases)
    place += load<16>(source.bases + i);
  else
    place += reinterpret_cast<int64_t>(source.image.first);
  store(reinterpret_cast<int64_t*>(pixels.at) + i, place);
}

// The first tap of each window in memory, and the windows that can be read as they stand.
struct Places {
  [[gnu::always_inline]] Places(const Source& source, int pixelBytes, int columns, int rows, const int32_t* x,
                                const int32_t* y, int n) {
    const Source s = source;  // no store can change it
    const int width = s.right - s.left + 2 - columns, height = s.bottom - s.top + 2 - rows;
    for (int i = 0; i < n; i += 16) {
      const Ints column = load<16>(x + i), row = load<16>(y + i);
      readable |= lanesOf((bits<uint32_t>(column - s.left) < uint32_t(width)) &
                          (bits<uint32_t>(row - s.top) < uint32_t(height)))
                  << i;
      locate(first, i, s, pixelBytes, column, row);
    }
    readable &= width > 0 && height > 0 ? firstLanes(n) : 0;
    // The next rows of the destination will want what lies below, and no pattern that the processor knows leads there.
    for (int i = 0; i < n; i += 8) __builtin_prefetch(first.at[i] + (rows + 1) * s.image.step);
  }
  Pixels first;
  Lanes readable = 0;
};

// Puts the window of the block's pixel i together from single pixels, row after row.
void copyWindow(void* dst, const Source& source, int pixelBytes, int columns, int rows, int i, int32_t x, int32_t y);

template <class R, class V>
inline auto asReals(V v) {
  if constexpr (std::is_integral_v<Element<V>>)
    return to<R>(to<int32_t>(v));
  else
    return v;
}

// A register in which every value of p stands in `lanes` lanes.
template <int lanes, class R>
inline auto spread(const R* p) {
  constexpr int N = 64 / sizeof(R);
  using V = Vec<R, N>;
  if constexpr (lanes == 1) {
    return load<N>(p);
  } else if constexpr (lanes >= N) {
    return V(*p);
  } else {
    const auto v = load<N / lanes>(p);
    auto places = [&]<int... i>(std::integer_sequence<int, i...>) {
      return V(__builtin_shufflevector(v, v, (i / lanes)...));
    };
    return places(std::make_integer_sequence<int, N>());
  }
}

// Registers that hold rows of windows, as many as a row has columns, become one register for each column. Three
// channels stand close together at first, then in four lanes.
template <int channels, int columns, class V>
[[gnu::always_inline]] inline void separate(V (&r)[columns]) {
  constexpr int lanes = channels == 1 ? 1 : 4;
  if constexpr (channels == 3) {
    constexpr int N = laneCount<V>, row = columns * 4 < N ? columns * 4 : N;
#pragma unroll
    for (V& v : r) v = shuffle(v, v, [](int i) { return i / row * row + i % row / 4 * 3 + (i % 4 < 3 ? i % 4 : 2); });
  }
  // Every round takes the even columns out of pairs of registers, then the odd ones.
#pragma unroll
  for (int round = 1; round < columns; round *= 2) {
    V s[columns];
#pragma unroll
    for (int k = 0; k < columns / 2; k++) {
      s[k] = shuffle(r[2 * k], r[2 * k + 1], [](int i) { return i / lanes * 2 * lanes + i % lanes; });
      s[k + columns / 2] =
          shuffle(r[2 * k], r[2 * k + 1], [](int i) { return (i / lanes * 2 + 1) * lanes + i % lanes; });
    }
#pragma unroll
    for (int k = 0; k < columns; k++) r[k] = s[k];
  }
}

// The order of the additions is that of the layout.
template <int channels, int taps, class V>
[[gnu::always_inline]] inline V weightedSum(const V* columns, const V* weights) {
  V sum;
  if constexpr (channels == 3) {
    sum = columns[2] * weights[2];
#pragma unroll
    for (int k = 3; k < taps; k++) sum += columns[k] * weights[k];
    sum = fma(columns[0], weights[0], sum + columns[1] * weights[1]);
  } else {
#pragma unroll
    for (int k = 0; k < taps; k += 2) {
      const V second = columns[k + 1] * weights[k + 1];
      const V pair = channels == 1 ? columns[k] * weights[k] + second : fma(columns[k], weights[k], second);
      sum = k ? sum + pair : pair;
    }
  }
  return sum;
}

// A value takes `lanes` lanes. A row of a window has room for a power of two of them, so that rows fill registers.
template <class T, int channels, int taps>
struct Shape {
  using R = Real<T>;
  static constexpr int N = 64 / sizeof(R), pixelBytes = channels * sizeof(T);
  static constexpr int lanes = channels == 1 ? 1 : 4, columns = taps <= 2 ? 2 : taps <= 4 ? 4 : 8;
  static constexpr int pixels = N / lanes;  // in a register of values
  // Where a lane holds the whole row of a pixel, its taps are shifted out of it: register k of a row is column k.
  static constexpr bool inColumns = channels == 1 && std::is_integral_v<T> && columns * sizeof(T) <= 4;
  static constexpr int rowLanes = inColumns ? 1 : columns * lanes;
  // That of register k of a row.
  static constexpr int firstPixel(int k) { return inColumns ? 0 : k * N / rowLanes; }
};

// Gives rows of windows as registers: register k of row r belongs to as many pixels, from the i-th on, as fit a
// register of values. The rows of one channel are short. They are copied side by side, all before any is read, since a
// load waits for the small stores that make it up. Where the image has them, eight columns come for six: one load each.
template <class T, int channels, int taps>
class Rows : Shape<T, channels, taps> {
  using S = Shape<T, channels, taps>;

 public:
  // Memory for windows stands apart: what has no address stays in registers.
  struct Memory {
    alignas(64) T rows[taps][blockPixels * S::columns];
  };
  Rows(const Source& source, const int32_t* x, const int32_t* y, int n, Memory& memory) : memory_(memory) {
    const Places places(source, sizeof(T), S::columns, taps, x, y, n);
    const int64_t step = source.image.step;
    if (n % S::N) std::memset(memory.rows, 0, sizeof memory.rows);
    auto copy = [&](int i, const uint8_t* from, int64_t step) __attribute__((always_inline)) {
#pragma unroll
      for (int r = 0; r < taps; r++)
        __builtin_memcpy(memory.rows[r] + i * S::columns, from + r * step, S::columns * sizeof(T));
    };
    if (places.readable == firstLanes(n)) {
#pragma clang loop vectorize(disable) unroll_count(4)
      for (int i = 0; i < n; i++) copy(i, places.first.at[i], step);
      return;
    }
    for (int i = 0; i < n; i++) {
      T window[taps * S::columns];
      const bool readable = places.readable >> i & 1;
      if (!readable) copyWindow(window, source, sizeof(T), S::columns, taps, i, x[i], y[i]);
      copy(i, readable ? places.first.at[i] : reinterpret_cast<const uint8_t*>(window),
           readable ? step : S::columns * sizeof(T));
    }
  }
  void moveTo(int i) { i_ = i; }
  auto operator()(int r, int k) const {
    const T* const row = memory_.rows[r] + i_ * S::columns;
    if constexpr (S::inColumns) {
      using Word = std::conditional_t<S::columns * sizeof(T) == 2, uint16_t, uint32_t>;
      const auto words = to<uint32_t>(load<S::N>(reinterpret_cast<const Word*>(row)));
      return asReals<typename S::R>(to<T>(words >> k * 8 * sizeof(T)));
    } else {
      return asReals<typename S::R>(load<S::N>(row + k * S::N));
    }
  }

 private:
  Memory& memory_;
  int i_ = 0;
};

// Those of several channels are read where they stand.
template <class T, int channels, int taps>
requires(channels > 1) class Rows<T, channels, taps> : Shape<T, channels, taps> {
  using S = Shape<T, channels, taps>;

 public:
  struct Memory {
    T windows[S::pixels][taps * taps * channels];
  };
  [[gnu::always_inline]] Rows(const Source& source, const int32_t* x, const int32_t* y, int n, Memory& memory)
      : places_(source, S::pixelBytes, taps, taps, x, y, n), source_(source), x_(x), y_(y), n_(n), memory_(memory) {}

  [[gnu::always_inline]] void moveTo(int i) {
    const Lanes all = firstLanes(S::pixels);
    const bool readable = (places_.readable >> i & all) == all;
    if (!readable) [[unlikely]]
      for (int j = 0; j < S::pixels; j++) {
        const int at = i + j < n_ ? i + j : n_ - 1;
        copyWindow(memory_.windows[j], source_, S::pixelBytes, taps, taps, at, x_[at], y_[at]);
      }
    step_ = readable ? source_.image.step : taps * S::pixelBytes;
#pragma unroll
    for (int j = 0; j < S::pixels; j++)
      first_[j] = readable ? places_.first.at[i + j] : reinterpret_cast<const uint8_t*>(memory_.windows[j]);
  }
  [[gnu::always_inline]] auto operator()(int r, int k) const {
    // A part of a row, a row or two.
    constexpr int together = S::N / S::rowLanes > 1 ? S::N / S::rowLanes : 1, lanes = S::N / together;
    auto part = [&](int j) __attribute__((always_inline)) {
      const int pixel = S::firstPixel(k) + j, column = k * S::N % S::rowLanes / 4;
      const T* p = reinterpret_cast<const T*>(first_[pixel] + r * step_ + column * S::pixelBytes);
      const int there = taps - column < lanes / 4 ? taps - column : lanes / 4;
      return there * channels == lanes ? load<lanes>(p) : load<lanes>(p, firstLanes(there * channels));
    };
    if constexpr (together == 1)
      return asReals<typename S::R>(part(0));
    else
      return asReals<typename S::R>(__builtin_bit_cast(Vec<T, S::N>, Halves<Vec<T, S::N>>{part(0), part(1)}));
  }

 private:
  const Places places_;
  const Source& source_;
  const int32_t *x_, *y_;
  int n_;
  Memory& memory_;
  int64_t step_ = 0;
  const uint8_t* first_[S::pixels];
};

// The weights of all taps along both axes.
template <class R, int count>
struct Weights {
  static constexpr int taps = count;
  alignas(64) R x[taps][blockPixels], y[taps][blockPixels];

  template <class Kernel>
  Weights(const Kernel& kernel, const Windows<R>& windows, int n) {
    constexpr int N = 64 / sizeof(R);
    for (int i = 0; i < n; i += N) {
      Vec<R, N> wx[taps], wy[taps];
      kernel.weights(load<N>(windows.fx + i), wx);
      kernel.weights(load<N>(windows.fy + i), wy);
#pragma unroll
      for (int k = 0; k < taps; k++) store(x[k] + i, wx[k]), store(y[k] + i, wy[k]);
    }
  }
};

// What a kernel makes of the windows at which the rows stand: as many pixels as fit a register, from the i-th on.
template <class T, int channels, class Kernel>
[[gnu::always_inline]] inline auto blend(const Kernel& kernel, const Rows<T, channels, Kernel::taps>& rows,
                                         const Windows<Real<T>>& windows, int i) {
  constexpr int taps = Kernel::taps;
  using S = Shape<T, channels, taps>;
  using R = Real<T>;
  using V = Vec<R, S::N>;
  if constexpr (std::is_same_v<Kernel, Weights<R, taps>>) {
    V sums[S::columns], weights[taps];
#pragma unroll
    for (int k = 0; k < S::columns; k++) {
      auto weight = [&](int r) { return spread<S::rowLanes>(kernel.y[r] + i + S::firstPixel(k)); };
      constexpr int first = channels == 1 ? taps - 1 : 0, next = channels == 1 ? -1 : 1;
      sums[k] = rows(first, k) * weight(first);
#pragma unroll
      for (int r = 1; r < taps; r++) sums[k] = fma(rows(first + r * next, k), weight(first + r * next), sums[k]);
    }
    if (!S::inColumns) separate<channels>(sums);
#pragma unroll
    for (int k = 0; k < taps; k++) weights[k] = spread<S::lanes>(kernel.x[k] + i);
    return weightedSum<channels, taps>(sums, weights);
  } else {
    V p[taps][S::columns];
#pragma unroll
    for (int r = 0; r < taps; r++) {
#pragma unroll
      for (int k = 0; k < S::columns; k++) p[r][k] = rows(r, k);
      if (!S::inColumns) separate<channels>(p[r]);
    }
    return kernel(
        [&](int r, int column) __attribute__((always_inline)) { return p[r][column]; },
        spread<S::lanes>(windows.fx + i), spread<S::lanes>(windows.fy + i));
  }
}

template <int channels, class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n) {
  using S = Shape<T, channels, Kernel::taps>;
  typename Rows<T, channels, Kernel::taps>::Memory memory;
  Rows<T, channels, Kernel::taps> rows(source, windows.x, windows.y, n, memory);
  for (int i = 0; i < n; i += S::pixels) {
    rows.moveTo(i);
    store(values + i * S::lanes, blend<T, channels>(kernel, rows, windows, i));
  }
}

template <int channels, class T>
void put(T* dst, Lanes colours, const Real<T>* values, int n, Lanes chosen) {
  constexpr int N = 64 / sizeof(T), lanes = channels == 1 ? 1 : 4, pixels = N / lanes;
  const bool all = (chosen & firstLanes(n)) == firstLanes(n) && colours == firstLanes(channels);
  for (int i = 0; i < n; i += pixels, dst += pixels * channels) {
    auto v = load<N>(values + i * lanes);
    Vec<T, N> result;
    if constexpr (std::is_integral_v<T>)
      result = toInteger<T, RoundAsSet>(v);
    else
      result = v;
    if constexpr (channels == 3) {
      if constexpr (sizeof(T) == 1) {  // first within quarters of the register: bytes don't travel further in one step
        result = shuffle(result, result,
                         [](int j) { return j / 16 * 16 + (j % 16 < 12 ? j % 16 / 3 * 4 + j % 16 % 3 : 0); });
        const auto words = settled(bits<uint32_t>(result));
        result = bits<T>(shuffle(words, words, [](int j) { return j < 12 ? j / 3 * 4 + j % 3 : 0; }));
      } else {
        result = shuffle(result, result, [](int j) { return j < N / 4 * 3 ? j / 3 * 4 + j % 3 : 0; });
      }
    }
    // What a whole store writes behind its pixels is overwritten by the next one.
    if (all && (n - i) * channels >= N)
      store(dst, result);
    else
      store(dst, result, lanesOf(chosen >> i & firstLanes(n - i < pixels ? n - i : pixels), channels, colours));
  }
}

}  // namespace sample

template <class GetPoints>
inline void findNearest(Pixels& pixels, int n, const Source& source, int pixelBytes, const GetPoints& points) {
  const Source s = source;  // no store can change it
  auto axis = [](auto at, int first, int last) {
    using P = Element<decltype(at)>;
    at += P(0.5);
    constexpr bool isFloat = std::is_same_v<P, float>;
    const P end = P(isFloat && last > farthestFloat ? farthestFloat : last);
    at = at < end ? at : decltype(at)(end);
    if constexpr (isFloat)
      return clamp(towardZeroInt32(at), first, last);  // the end may have been rounded up
    else
      return to<int64_t>(at > first ? at : decltype(at)(first));
  };
  for (int i = 0; i < n; i += 16) {
    const auto at = points(i);
    sample::locate(pixels, i, s, pixelBytes, axis(at.x, s.left, s.right), axis(at.y, s.top, s.bottom));
  }
}

template <class R, class Kernel>
decltype(auto) prepared(const Kernel& kernel, const Windows<R>& windows, int n) {
  if constexpr (requires(Vec<R, 64 / sizeof(R)> f) { kernel.weights(f, &f); })
    return sample::Weights<R, Kernel::taps>(kernel, windows, n);
  else
    return (kernel);
}

template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n) {
  const auto& weighed = prepared(kernel, windows, n);
  const int channels = source.layout.channels;
  if (channels == 1) return sample::interpolate<1, T>(values, weighed, source, windows, n);
  if (channels == 3) return sample::interpolate<3, T>(values, weighed, source, windows, n);
  return sample::interpolate<4, T>(values, weighed, source, windows, n);
}

template <class T>
void put(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen) {
  const Lanes colours = firstLanes(layout.colours());
  if (layout.channels == 1) return sample::put<1>(dst, colours, values, n, chosen);
  if (layout.channels == 3) return sample::put<3>(dst, colours, values, n, chosen);
  return sample::put<4>(dst, colours, values, n, chosen);
}

}  // namespace olmi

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

// The precision of the arithmetic.
template <class T>
using Real = std::conditional_t<std::is_same_v<T, double>, double, float>;

// Positions in the source for 16 pixels of a row. The centres of its pixels lie at whole numbers.
struct Points {
  Vec<double, 16> x, y;
};

// The taps of each pixel: the column and row of the first one, which may lie outside the image, and what a kernel makes
// its weights of.
template <class R>
struct Windows {
  alignas(64) int32_t x[blockPixels], y[blockPixels];
  alignas(64) R fx[blockPixels], fy[blockPixels];
};

// Whole pixels of the source, one for each pixel of the block.
struct Pixels {
  alignas(64) int32_t x[blockPixels], y[blockPixels];
};

// What there is to read.
struct Source {
  Image<const uint8_t> image;  // its pixel (0, 0), whatever may be read
  Layout layout;
  int32_t left, top, right, bottom;       // the pixels that may be read, inclusive
  const void* beyond = nullptr;           // the pixel for taps elsewhere; null: the nearest one that may be read
  const uint8_t* const* bases = nullptr;  // a first pixel for each pixel of the block, in place of the image's
};

// Any position as a number that an int32 holds, with room for the taps around it. What isn't a number lies far left.
template <class V>
inline V limited(V at) {
  at = at > -0x1p30 ? at : V(-0x1p30);
  return at < 0x1p30 ? at : V(0x1p30);
}

// Windows of so many taps an axis around the positions. points(i) gives those of 16 pixels, from the i-th on. They are
// rounded to P before they are split into column and fraction.
template <int taps, class P = double, class R, class GetPoints>
inline void findWindows(Windows<R>& windows, int n, const GetPoints& points) {
  auto axis = [](auto at, int32_t* first, R* fraction) {
    const auto position = to<P>(limited(at));
    const auto whole = __builtin_elementwise_floor(position);
    store(first, to<int32_t>(whole) - (taps / 2 - 1));
    store(fraction, to<R>(position - whole));
  };
  for (int i = 0; i < n; i += 16) {
    const Points at = points(i);
    axis(at.x, windows.x + i, windows.fx + i);
    axis(at.y, windows.y + i, windows.fy + i);
  }
}

// The pixels that may be read and lie nearest to the positions, halves toward the higher one.
template <class GetPoints>
inline void findNearest(Pixels& pixels, int n, const Source& source, const GetPoints& points) {
  auto axis = [](auto at, int first, int last) {
    const auto nearest = __builtin_elementwise_floor(limited(at) + 0.5);
    return clamp(to<int32_t>(nearest), first, last);
  };
  for (int i = 0; i < n; i += 16) {
    const Points at = points(i);
    store(pixels.x + i, axis(at.x, source.left, source.right));
    store(pixels.y + i, axis(at.y, source.top, source.bottom));
  }
}

// Writes the chosen ones of n pixels (bit i: pixel i), moved from the source.
void copyPixels(uint8_t* dst, int pixelBytes, const Source& source, const Pixels& pixels, int n,
                Lanes chosen = allLanes);

// A kernel has its number of taps along an axis and does one of two things, on vectors of any length.
//   weights(f, w)      fills w with the weights of an axis for fractions f. Rows are added first, then columns.
//   kernel(p, fx, fy)  is a formula on the taps p(row, column).
// Integers come as reals. The values aren't rounded yet: one for each pixel of one channel, otherwise four.
template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n);

// Writes the chosen ones of n pixels, rounded as the processor is set and saturated.
template <class T>
void put(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen = allLanes);

// What follows makes these two.
namespace sample {

// Where the first tap of each window stands in memory, and the windows that can be read as they are.
struct Places {
  Places(const Source& source, int pixelBytes, int taps, const int32_t* x, const int32_t* y, int n);
  alignas(64) const uint8_t* first[blockPixels];
  Lanes readable;
};

// Puts the window of the block's pixel i together from single pixels, row after row.
void copyWindow(void* dst, const Source& source, int pixelBytes, int taps, int i, int32_t x, int32_t y);

template <class R, class T>
inline auto asReals(const T* p) {
  const auto v = load<64 / sizeof(R)>(p);
  if constexpr (std::is_integral_v<T>)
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

template <int channels, class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n) {
  using R = Real<T>;
  constexpr int N = 64 / sizeof(R), taps = Kernel::taps, pixelBytes = channels * sizeof(T);
  using V = Vec<R, N>;
  // A value takes `lanes` lanes. A window's row has room for a power of two of them, so that rows fill registers.
  constexpr int lanes = channels == 1 ? 1 : 4, columns = taps <= 2 ? 2 : taps <= 4 ? 4 : 8, rowLanes = columns * lanes;
  constexpr bool hasWeights = requires(V f, V * w) { kernel.weights(f, w); };

  const Places places(source, pixelBytes, taps, windows.x, windows.y, n);
  alignas(64) R wx[taps][blockPixels], wy[taps][blockPixels];
  if constexpr (hasWeights)
    for (int i = 0; i < n; i += N) {
      V x[taps], y[taps];
      kernel.weights(load<N>(windows.fx + i), x);
      kernel.weights(load<N>(windows.fy + i), y);
#pragma unroll
      for (int k = 0; k < taps; k++) store(wx[k] + i, x[k]), store(wy[k] + i, y[k]);
    }

  // The windows of `some` pixels stand in memory before any of them is read again: a load of what many small stores
  // have just written would wait for them.
  constexpr int some = blockPixels / lanes;
  alignas(64) T rows[taps][some * rowLanes];
  if (rowLanes != taps * channels || n % some) std::memset(rows, 0, sizeof rows);
  auto copy = [&](int i, const uint8_t* from, int64_t step) __attribute__((always_inline)) {
    constexpr int together = channels == 3 ? N / 4 : taps;  // as many columns as fit a register with four lanes each
#pragma unroll
    for (int r = 0; r < taps; r++, from += step)
#pragma unroll
      for (int k = 0; k < taps; k += together)
        __builtin_memcpy(rows[r] + i * rowLanes + k * lanes, from + k * pixelBytes,
                         (taps - k < together ? taps - k : together) * pixelBytes);
  };

  for (int first = 0; first < n; first += some) {
    const int count = n - first < some ? n - first : some;
    const Lanes all = firstLanes(count), readable = places.readable >> first & all;
    if (readable == all) {
#pragma clang loop vectorize(disable) unroll_count(4)
      for (int i = 0; i < count; i++) copy(i, places.first[first + i], source.image.step);
    } else {
      for (int i = 0; i < count; i++) {
        T window[taps * taps * channels];
        const bool whole = readable >> i & 1;
        if (!whole) copyWindow(window, source, pixelBytes, taps, first + i, windows.x[first + i], windows.y[first + i]);
        copy(i, whole ? places.first[first + i] : reinterpret_cast<const uint8_t*>(window),
             whole ? source.image.step : taps * pixelBytes);
      }
    }

    for (int i = 0; i < count; i += N / lanes) {  // as many pixels as fit a register
      auto row = [&](int r, int k) { return asReals<R>(rows[r] + i * rowLanes + k * N); };
      V result;
      if constexpr (hasWeights) {
        V sums[columns], weights[taps];
#pragma unroll
        for (int k = 0; k < columns; k++) {
          auto weight = [&](int r) { return spread<rowLanes>(wy[r] + first + i + k * N / rowLanes); };
          constexpr int begin = channels == 1 ? taps - 1 : 0, step = channels == 1 ? -1 : 1;
          sums[k] = row(begin, k) * weight(begin);
#pragma unroll
          for (int r = 1; r < taps; r++) sums[k] = fma(row(begin + r * step, k), weight(begin + r * step), sums[k]);
        }
        separate<channels>(sums);
#pragma unroll
        for (int k = 0; k < taps; k++) weights[k] = spread<lanes>(wx[k] + first + i);
        result = weightedSum<channels, taps>(sums, weights);
      } else {
        V taps_[taps][columns];
#pragma unroll
        for (int r = 0; r < taps; r++) {
#pragma unroll
          for (int k = 0; k < columns; k++) taps_[r][k] = row(r, k);
          separate<channels>(taps_[r]);
        }
        result = kernel(
            [&](int r, int column) __attribute__((always_inline)) { return taps_[r][column]; },
            spread<lanes>(windows.fx + first + i), spread<lanes>(windows.fy + first + i));
      }
      store(values + (first + i) * lanes, result);
    }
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

template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const Windows<Real<T>>& windows, int n) {
  const int channels = source.layout.channels;
  if (channels == 1) return sample::interpolate<1, T>(values, kernel, source, windows, n);
  if (channels == 3) return sample::interpolate<3, T>(values, kernel, source, windows, n);
  return sample::interpolate<4, T>(values, kernel, source, windows, n);
}

template <class T>
void put(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen) {
  const Lanes colours = firstLanes(layout.colours());
  if (layout.channels == 1) return sample::put<1>(dst, colours, values, n, chosen);
  if (layout.channels == 3) return sample::put<3>(dst, colours, values, n, chosen);
  return sample::put<4>(dst, colours, values, n, chosen);
}

}  // namespace olmi

// Pixels interpolated from their taps: the last steps of core/sample.h.
#pragma once

#include "core/shuffle.h"
#include "core/taps.h"

namespace olmi {

// A kernel has its number of taps along an axis and does one of two things, on vectors of any length.
//   weights(f, w)      fills w with the weights of an axis for fractions f. Rows are added first, then columns.
//   kernel(p, fx, fy)  is a formula on the taps p(row, column).
// Integers come as reals. The values aren't rounded yet: one for each pixel of one channel, otherwise four.
template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const TapWindows<Real<T>>& windows,
                 int n);

// Writes the chosen ones of n pixels, rounded as the processor is set and saturated.
template <class T>
void putPixels(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen = allLanes);

// ---- registers of taps and weights

// A register with the numbers from p on, each in `times` lanes.
template <int times, class R>
inline auto loadRepeated(const R* p) {
  constexpr int N = 64 / sizeof(R);
  using V = Vec<R, N>;
  if constexpr (times == 1) {
    return load<N>(p);
  } else if constexpr (times >= N) {
    return V(*p);
  } else {
    const auto v = load<N / times>(p);
    auto places = [&]<int... i>(std::integer_sequence<int, i...>) {
      return V(__builtin_shufflevector(v, v, (i / times)...));
    };
    return places(std::make_integer_sequence<int, N>());
  }
}

// Registers that hold rows of windows, as many as a row has columns, become one register for each column. Three
// channels stand close together at first, then in four lanes.
template <int channels, int columns, class V>
[[gnu::always_inline]] inline void rowsToColumns(V (&r)[columns]) {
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

// ---- kernels

// The weights of all taps along both axes.
template <class R, int count>
struct TapWeights {
  static constexpr int taps = count;
  alignas(64) R x[taps][blockPixels], y[taps][blockPixels];

  template <class Kernel>
  TapWeights(const Kernel& kernel, const TapWindows<R>& windows, int n) {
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

// A kernel with its weights made, once for all sources that are interpolated at the same places. Formulas stay as they
// are.
template <class R, class Kernel>
decltype(auto) prepared(const Kernel& kernel, const TapWindows<R>& windows, int n) {
  if constexpr (requires(Vec<R, 64 / sizeof(R)> f) { kernel.weights(f, &f); })
    return TapWeights<R, Kernel::taps>(kernel, windows, n);
  else
    return (kernel);
}

// The order of the additions is that of the layout.
template <int channels, int taps, class V>
[[gnu::always_inline]] inline V sumOfColumns(const V* columns, const V* weights) {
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

template <class T, int channels, int taps>
[[gnu::always_inline]] inline auto weightedSum(const TapWeights<Real<T>, taps>& all,
                                               const TapRows<T, channels, taps>& rows, int i) {
  using S = TapShape<T, channels, taps>;
  Vec<Real<T>, S::N> sums[S::columns], weights[taps];
#pragma unroll
  for (int k = 0; k < S::columns; k++) {
    auto weight = [&](int r) { return loadRepeated<S::rowLanes>(all.y[r] + i + S::firstPixel(k)); };
    constexpr int first = channels == 1 ? taps - 1 : 0, next = channels == 1 ? -1 : 1;
    sums[k] = rows(first, k) * weight(first);
#pragma unroll
    for (int r = 1; r < taps; r++) sums[k] = fma(rows(first + r * next, k), weight(first + r * next), sums[k]);
  }
  if (!S::inColumns) rowsToColumns<channels>(sums);
#pragma unroll
  for (int k = 0; k < taps; k++) weights[k] = loadRepeated<S::lanes>(all.x[k] + i);
  return sumOfColumns<channels, taps>(sums, weights);
}

// What a prepared kernel makes of the windows at which the rows stand: as many pixels as fit a register, from the i-th
// on.
template <class T, int channels, class Kernel>
[[gnu::always_inline]] inline auto applyKernel(const Kernel& kernel, const TapRows<T, channels, Kernel::taps>& rows,
                                               const TapWindows<Real<T>>& windows, int i) {
  constexpr int taps = Kernel::taps;
  using S = TapShape<T, channels, taps>;
  if constexpr (std::is_same_v<Kernel, TapWeights<Real<T>, taps>>) {
    return weightedSum<T, channels, taps>(kernel, rows, i);
  } else {
    Vec<Real<T>, S::N> p[taps][S::columns];
#pragma unroll
    for (int r = 0; r < taps; r++) {
#pragma unroll
      for (int k = 0; k < S::columns; k++) p[r][k] = rows(r, k);
      if (!S::inColumns) rowsToColumns<channels>(p[r]);
    }
    return kernel(
        [&](int r, int column) __attribute__((always_inline)) { return p[r][column]; },
        loadRepeated<S::lanes>(windows.fx + i), loadRepeated<S::lanes>(windows.fy + i));
  }
}

template <class T, int channels, class Kernel>
[[gnu::always_inline]] inline void interpolateChannels(Real<T>* values, const Kernel& kernel, const Source& source,
                                                       const TapWindows<Real<T>>& windows, int n) {
  using Rows = TapRows<T, channels, Kernel::taps>;
  using S = TapShape<T, channels, Kernel::taps>;
  typename Rows::Memory memory;
  Rows rows(source, windows, n, memory);
  for (int i = 0; i < n; i += S::pixels) {
    rows.moveTo(i);
    store(values + i * S::lanes, applyKernel<T, channels>(kernel, rows, windows, i));
  }
}

template <class T, class Kernel>
void interpolate(Real<T>* values, const Kernel& kernel, const Source& source, const TapWindows<Real<T>>& windows,
                 int n) {
  const auto& ready = prepared(kernel, windows, n);
  const int channels = source.layout.channels;  // withOneOf would cost up to a fifth of the speed, here and below
  if (channels == 1) return interpolateChannels<T, 1>(values, ready, source, windows, n);
  if (channels == 3) return interpolateChannels<T, 3>(values, ready, source, windows, n);
  return interpolateChannels<T, 4>(values, ready, source, windows, n);
}

// ---- results

template <int channels, class T>
void putChannels(T* dst, Lanes colours, const Real<T>* values, int n, Lanes chosen) {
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

template <class T>
void putPixels(T* dst, Layout layout, const Real<T>* values, int n, Lanes chosen) {
  const Lanes colours = firstLanes(layout.colours());
  if (layout.channels == 1) return putChannels<1>(dst, colours, values, n, chosen);
  if (layout.channels == 3) return putChannels<3>(dst, colours, values, n, chosen);
  return putChannels<4>(dst, colours, values, n, chosen);
}

}  // namespace olmi

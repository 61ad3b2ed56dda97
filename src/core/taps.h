// The taps of interpolations, read as registers: the second step of core/sample.h. Each pixel has a window of taps in
// the source. Where that can be read as it stands, it is; the others are put together from single pixels.
#pragma once

#include "core/sample.h"

namespace olmi {

// How large a window is. It may have more columns than taps.
struct WindowSize {
  int pixelBytes, columns, rows;
};

// The first tap of each window in memory, and the windows that can be read as they stand.
struct FirstTaps {
  template <class R>
  [[gnu::always_inline]] FirstTaps(const Source& source, WindowSize size, const TapWindows<R>& windows, int n) {
    const Source s = source;  // no store can change it
    const int width = s.right - s.left - (size.columns - 2), height = s.bottom - s.top - (size.rows - 2);
    for (int i = 0; i < n; i += 16) {
      const auto column = load<16>(windows.x + i), row = load<16>(windows.y + i);
      readable |= lanesOf((bits<uint32_t>(column - s.left) < uint32_t(width)) &
                          (bits<uint32_t>(row - s.top) < uint32_t(height)))
                  << i;
      locate(first, i, s, size.pixelBytes, column, row);
    }
    readable &= width > 0 && height > 0 ? firstLanes(n) : 0;
    askForNextRows(first, n, s, size.pixelBytes, size.rows + 1);
  }
  Pixels first;
  Lanes readable = 0;
};

// Copies the window of the block's pixel i, whose first tap is (x, y). Where it reaches beyond the source, it is put
// together from single pixels.
template <WindowSize size>
[[gnu::noinline]] void copyWindow(Image<uint8_t> dst, const Source& source, int i, int32_t x, int32_t y) {
  const Source s = source;  // no store can change it
  const uint8_t* const first = s.bases ? reinterpret_cast<const uint8_t*>(s.bases[i]) : s.image.first;
  if (x >= s.left && x <= s.right + 1 - size.columns && y >= s.top && y <= s.bottom + 1 - size.rows) {
    const uint8_t* const from = first + y * s.image.step + int64_t(x) * size.pixelBytes;
#pragma unroll
    for (int r = 0; r < size.rows; r++)
      __builtin_memcpy(dst.row(r), from + r * s.image.step, size.columns * size.pixelBytes);
    return;
  }
  const auto near = [](int64_t at, int64_t from, int64_t to) { return at < from ? from : at > to ? to : at; };
  int64_t columns[size.columns];
#pragma unroll
  for (int k = 0; k < size.columns; k++) columns[k] = near(int64_t(x) + k, s.left, s.right);
#pragma unroll
  for (int r = 0; r < size.rows; r++) {
    const int64_t row = near(int64_t(y) + r, s.top, s.bottom);
    const uint8_t* const pixels = first + row * s.image.step;
#pragma unroll
    for (int k = 0; k < size.columns; k++) {
      const bool isBeyond = s.beyond && (columns[k] != int64_t(x) + k || row != int64_t(y) + r);
      __builtin_memcpy(dst.row(r) + k * size.pixelBytes, isBeyond ? s.beyond : pixels + columns[k] * size.pixelBytes,
                       size.pixelBytes);
    }
  }
}

// How taps stand in registers. A value takes `lanes` lanes: three channels have the room of four. A row of a window has
// room for a power of two of values, so that rows fill registers.
template <class T, int channels, int taps>
struct TapShape {
  using R = Real<T>;
  static constexpr int N = 64 / sizeof(R), pixelBytes = channels * sizeof(T);
  static constexpr int lanes = channels == 1 ? 1 : 4, columns = taps <= 2 ? 2 : taps <= 4 ? 4 : 8;
  static constexpr int pixels = N / lanes;  // in a register of values
  // Where a lane holds the whole row of a pixel, its taps are shifted out of it: register k of a row is column k.
  static constexpr bool inColumns = channels == 1 && std::is_integral_v<T> && columns * sizeof(T) <= 4;
  static constexpr int rowLanes = inColumns ? 1 : columns * lanes;
  // The pixel with which register k of a row begins.
  static constexpr int firstPixel(int k) { return inColumns ? 0 : k * N / rowLanes; }
};

template <class R, class V>
inline auto asReals(V v) {
  if constexpr (std::is_integral_v<Element<V>>)
    return to<R>(to<int32_t>(v));
  else
    return v;
}

// Both classes of rows work alike. moveTo(i) goes to as many pixels, from the i-th on, as fit a register of values, and
// rows(r, k) is register k of row r of their windows. Memory for windows stands apart: what has no address stays in
// registers.

// One channel has short rows. They are copied side by side, all before any is read, since a load waits for the small
// stores that make it up. Where the image has them, eight columns come for six: one load each.
template <class T, int taps>
class CopiedRows {
  using S = TapShape<T, 1, taps>;
  static constexpr WindowSize size{sizeof(T), S::columns, taps};

 public:
  struct Memory {
    alignas(64) T rows[taps][blockPixels * S::columns];
  };
  CopiedRows(const Source& source, const TapWindows<Real<T>>& windows, int n, Memory& memory) : memory_(memory) {
    FirstTaps taken(source, size, windows, n);
    const int64_t step = source.image.step;
    if (const int rest = n % S::N)  // a register that isn't full
      for (auto& row : memory.rows) __builtin_memset(row + (n - rest) * S::columns, 0, S::N * S::columns * sizeof(T));
    const Lanes others = firstLanes(n) & ~taken.readable;
    if (taken.readable) {
      // One loop without a branch copies all. The others take what is there, until their turn comes.
      const uint8_t* const any = taken.first.at[__builtin_ctzll(taken.readable)];
      for (Lanes left = others; left; left &= left - 1) taken.first.at[__builtin_ctzll(left)] = any;
#pragma clang loop vectorize(disable) unroll_count(4)
      for (int i = 0; i < n; i++) {
#pragma unroll
        for (int r = 0; r < taps; r++)
          __builtin_memcpy(memory.rows[r] + i * S::columns, taken.first.at[i] + r * step, S::columns * sizeof(T));
      }
    }
    for (Lanes left = others; left; left &= left - 1) {
      const int i = __builtin_ctzll(left);
      copyWindow<size>(inBytes(Image{memory.rows[0] + i * S::columns, sizeof memory.rows[0]}), source, i, windows.x[i],
                       windows.y[i]);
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

// Several channels are read where they stand.
template <class T, int channels, int taps>
class RowsInPlace {
  using S = TapShape<T, channels, taps>;
  static constexpr WindowSize size{S::pixelBytes, taps, taps};

 public:
  struct Memory {
    T windows[S::pixels][taps * taps * channels];
  };
  [[gnu::always_inline]] RowsInPlace(const Source& source, const TapWindows<Real<T>>& windows, int n, Memory& memory)
      : taps_(source, size, windows, n), source_(source), windows_(windows), n_(n), memory_(memory) {}

  [[gnu::always_inline]] void moveTo(int i) {
    const Lanes all = firstLanes(S::pixels);
    const bool readable = (taps_.readable >> i & all) == all;
    if (!readable) [[unlikely]]
      for (int j = 0; j < S::pixels; j++) {
        const int at = i + j < n_ ? i + j : n_ - 1;
        copyWindow<size>(inBytes(Image{memory_.windows[j], taps * S::pixelBytes}), source_, at, windows_.x[at],
                         windows_.y[at]);
      }
    step_ = readable ? source_.image.step : taps * S::pixelBytes;
#pragma unroll
    for (int j = 0; j < S::pixels; j++)
      first_[j] = readable ? taps_.first.at[i + j] : reinterpret_cast<const uint8_t*>(memory_.windows[j]);
  }
  [[gnu::always_inline]] auto operator()(int r, int k) const {
    // A register holds a part of a row, a row, or the rows of two pixels.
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
  const FirstTaps taps_;
  const Source& source_;
  const TapWindows<Real<T>>& windows_;
  int n_;
  Memory& memory_;
  int64_t step_ = 0;
  const uint8_t* first_[S::pixels];
};

template <class T, int channels, int taps>
using TapRows = std::conditional_t<channels == 1, CopiedRows<T, taps>, RowsInPlace<T, channels, taps>>;

}  // namespace olmi

// Sums over windows, made by additions alone: a value that leaves the window leaves no trace in the sum.
#pragma once

#include "core/image.h"
#include "core/sums.h"

namespace olmi {

// Calls end(x, y, sums, squares, lanes) for every 16 samples of `size`, with the sums of the values in their windows
// and of the squares of these. samples(x, y, lanes) gives the chosen ones of 16 values from sample x of row y on, as
// double. That takes two to three times as long as sums which are carried on, and longer for windows of over 40 rows.
//
// Rows go in blocks as high as the windows: each window is the end of one block and the beginning of the next. Blocks
// of very high windows have less rows, and what follows them belongs to all their windows.
template <class Samples, class End>
void addWindows(const Samples& samples, RoiSizeL size, RoiSizeL window, int channels, const End& end) {
  constexpr int N = 16, most = 480, piece = 128;  // samples at a time, neighbours added at once
  constexpr int64_t room = 2048, length = most + piece * 4 + N;
  // For each row of a block the sums from there to its end, and in their place, once they have been used, those of
  // neighbours in the same row of the next block. First come those of values, then those of squares.
  alignas(64) double held[2 * room + N];
  alignas(64) double totals[2 * most], line[2][length], part[most + N];
  const int64_t strip = std::clamp<int64_t>(room / window.height, 48, most) / 48 * 48;  // whole pixels and registers
  const int64_t rows = std::min(window.height, room / strip);

  for (int64_t left = 0; left < size.width; left += strip) {
    const int64_t n = std::min(strip, size.width - left);
    const auto addNeighbours = [&](int64_t y, double* sums) {
      for (int64_t j = 0; j < window.width; j += piece) {
        const int64_t width = std::min<int64_t>(piece, window.width - j), all = n + (width - 1) * channels;
        for (int64_t x = 0; x < all; x += N) {
          const auto v = samples(left + j * channels + x, y, lanesLeft<N>(all - x));
          store(line[0] + x, v), store(line[1] + x, v * v);
        }
        for (int i = 0; i < 2; i++) {
          neighbourSums(line[i], line[i], part, n, width, channels);
          for (int64_t x = 0; x < n; x += N) {
            double* const sum = sums + i * strip + x;
            store(sum, j ? load<N>(sum) + load<N>(part + x) : load<N>(part + x));
          }
        }
      }
    };
    const auto add = [&](const double* sums) {
      for (int64_t x = 0; x < 2 * strip; x += N) store(totals + x, load<N>(totals + x) + load<N>(sums + x));
    };
    for (int64_t top = 0; top < size.height; top += rows) {
      std::fill_n(totals, 2 * strip, 0.0);
      for (int64_t i = window.height - 1; i >= 0; i--) {
        double* const sums = held + std::min(i, rows - 1) * 2 * strip;
        if (top == 0 || rows < window.height) addNeighbours(top + i, sums);
        add(sums);
        std::copy_n(totals, 2 * strip, sums);
      }
      std::fill_n(totals, 2 * strip, 0.0);
      for (int64_t i = 0; i < rows; i++) {
        double* const sums = held + i * 2 * strip;
        for (int64_t x = 0; x < n; x += N)
          end(left + x, top + i, load<N>(sums + x) + load<N>(totals + x),
              load<N>(sums + strip + x) + load<N>(totals + strip + x), lanesLeft<N>(n - x));
        if (top + i + 1 == size.height) break;
        addNeighbours(top + i + window.height, sums);
        add(sums);
      }
    }
  }
}

}  // namespace olmi

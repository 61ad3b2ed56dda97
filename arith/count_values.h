// How often each value occurs.
#pragma once

#include "core/image.h"

namespace olmi {

// table(j) counts the samples j, j + 12, j + 24 ... of a row, all of one channel.
template <class T, class Table>
inline void countValues(Image<const T> src, int64_t n, int64_t rows, Table table) {
  for (int64_t y = 0; y < rows; y++) {
    const T* row = src.row(y);
    int64_t i = 0;
    for (; i + 12 <= n; i += 12)
#pragma unroll
      for (int j = 0; j < 12; j++) table(j)[row[i + j]]++;
    for (int j = 0; i + j < n; j++) table(j)[row[i + j]]++;
  }
}

// Adds the number of each byte in each channel to 256 counters a channel.
template <class Counter>
inline void countBytes(Image<const uint8_t> src, int channels, RoiSizeL roi, Counter* counters) {
  // Equal samples in a row would have to wait for each other, if they didn't count in tables of their own.
  uint32_t tables[12][256] = {};
  countValues(src, roi.width * channels, roi.height, [&](int j) { return tables[j]; });
  for (int j = 0; j < 12; j++)
    for (int v = 0; v < 256; v++) counters[j % channels * 256 + v] += tables[j][v];
}

}  // namespace olmi

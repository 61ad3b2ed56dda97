// How often each value occurs.
#pragma once

#include "core/image.h"
#include "core/math.h"
#include "core/stream.h"

namespace olmi {

// Calls count(j, v) for the samples j, j + 12, j + 24 ... of a row, all of one channel.
template <class T, class Count>
inline void countValues(Image<const T> src, int64_t n, int64_t rows, Count count) {
  for (int64_t y = 0; y < rows; y++) {
    const T* row = src.row(y);
    int64_t i = 0;
    for (; i + 12 <= n; i += 12)
#pragma unroll
      for (int j = 0; j < 12; j++) count(j, row[i + j]);
    for (int j = 0; i + j < n; j++) count(j, row[i + j]);
  }
}

// Counts the bytes of one channel two at a time, so that half as many counters change. Each pair has a counter of one
// byte; whenever that comes round to 0, both values have occurred 256 times more.
template <int channels, class Counter>
inline void countPairs(Image<const uint8_t> src, RoiSizeL roi, Counter* counters) {
  alignas(64) uint8_t pairs[1 << 16] = {};
  const int64_t n = roi.width * channels;
  for (int64_t y = 0; y < roi.height; y++) {
    const uint8_t* row = src.row(y);
    int64_t i = 0;
#pragma unroll 8
    for (; i + channels < n; i += 2 * channels) {
      uint16_t pair = row[i] | row[i + channels] << 8;
      if (channels == 1) __builtin_memcpy(&pair, row + i, 2);  // one read, which the compiler doesn't find
      if (++pairs[pair] == 0) [[unlikely]]
        counters[pair & 255] += 256, counters[pair >> 8] += 256;
    }
    if (i < n) counters[row[i]]++;
  }
  Vec<uint16_t, 256> sums = 0;
  for (int second = 0; second < 256; second++) {
    sums += to<uint16_t>(load<256>(pairs + 256 * second));
    counters[second] += sumOfBytes(pairs + 256 * second, 256);
  }
  uint16_t firsts[256];
  store(firsts, sums);
  for (int first = 0; first < 256; first++) counters[first] += firsts[first];
}

// Adds the number of each byte in each channel to 256 counters a channel.
template <class Counter>
inline void countBytes(Image<const uint8_t> src, int channels, RoiSizeL roi, Counter* counters) {
  if (roi.width * roi.height >= 8 * KiB) {
    const auto count = channels == 1   ? countPairs<1, Counter>
                       : channels == 3 ? countPairs<3, Counter>
                                       : countPairs<4, Counter>;
    for (int c = 0; c < channels; c++) count({src.first + c, src.step}, roi, counters + 256 * c);
    return;
  }
  // Equal samples in a row would have to wait for each other, if they didn't count in tables of their own.
  uint32_t tables[12][256] = {};
  countValues(src, roi.width * channels, roi.height, [&](int j, uint8_t v) { tables[j][v]++; });
  for (int j = 0; j < 12; j++)
    for (int v = 0; v < 256; v++) counters[j % channels * 256 + v] += tables[j][v];
}

}  // namespace olmi

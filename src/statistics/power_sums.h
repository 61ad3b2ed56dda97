// Sums over rows of values times powers of their column.
#pragma once

#include <algorithm>

#include "core/image.h"
#include "core/math.h"
#include "core/quarters.h"
#include "core/shuffle.h"
#include "core/stream.h"

namespace olmi::powers {

// The sums of v, v * x, v * x^2 and v * x^3 over a row, for each channel. The order of the additions decides their last
// bits, so it is fixed: each sum consists of partial ones, which take the columns in turns.
using RowSums = double[4][4];  // [channel][power]

// The column that lane i of a run of samples belongs to.
template <int C>
inline constexpr auto columnOf = [] {
  struct {
    alignas(64) double lane[8 * C];
  } columns{};
  for (int i = 0; i < 8 * C; i++) columns.lane[i] = i / C;
  return columns;
}();

// Adds the terms of one column in each lane; those of x^0 are up to the caller.
inline void addTerms(Doubles (&sums)[4], Doubles v, Doubles x) {
  const Doubles vx = v * x;
  sums[1] = fma(v, x, sums[1]);
  sums[2] = fma(vx, x, sums[2]);
  sums[3] = fma(x * vx, x, sums[3]);
}

// Rows that are summed side by side: a sum waits for itself at every step.
inline constexpr int rowsAtOnce = 8;

// Two partial sums, for even and for odd columns. One row of an image with one channel wouldn't fill a vector.
template <int C, class T>
void sumByTwos(const T* const* rows, int64_t width, RowSums* result) {
  constexpr int inVector = C == 1 ? 4 : 1, vectors = C == 1 ? 2 : 4, columns = std::is_integral_v<T> ? 4 : 2;
  constexpr bool pairsCubes = C == 1 && sizeof(T) == 1;  // before they are added
  const auto twoColumns = [&](int k, int64_t x) {
    Vec<T, 8> v{};
    if constexpr (C == 1)
      for (int r = 0; r < 4; r++)
        __builtin_memcpy(reinterpret_cast<T*>(&v) + 2 * r, rows[4 * k + r] + x, 2 * sizeof(T));
    else
      fetchAhead(rows[k] + x * C), v = load<8>(rows[k] + x * C, firstLanes(2 * C));
    return to<double>(v);
  };
  Doubles all[vectors][4] = {}, at = C == 1 ? Doubles{0, 1, 0, 1, 0, 1, 0, 1} : load<8>(columnOf<C>.lane);
  int64_t x = 0;
  for (; x + columns <= width; x += columns, at += columns)
#pragma unroll
    for (int k = 0; k < vectors; k++) {
      auto& sums = all[k];
      const Doubles a = twoColumns(k, x), cubes = sums[3];
      if (pairsCubes) sums[3] = 0;
      sums[0] += a;
      addTerms(sums, a, at);
      if constexpr (columns == 4) {
        const Doubles b = twoColumns(k, x + 2);
        sums[0] += b;
        addTerms(sums, b, at + 2);
      }
      if (pairsCubes) sums[3] += cubes;
    }
  for (int r = 0; r < vectors * inVector; r++)
    for (int c = 0; c < C; c++) {
      auto& sums = all[r / inVector];
      const int even = 2 * (r % inVector) * C + c, odd = even + C;
      for (int64_t i = x; i < width; i++) {  // what is left goes to the even columns
        double term = rows[r][i * C + c];
        for (int p = 0; p < 4; p++, term *= double(i)) sums[p][even] += term;
      }
      for (int p = 0; p < 4; p++) result[r][c][p] = sums[p][even] + sums[p][odd];
    }
}

// Three channels are enough sums for one row at a time.
template <int C>
inline constexpr int rowsByEights = C == 1 ? 4 : 1;

// Eight partial sums, for floats. Lane i of C vectors together belongs to channel i % C.
template <int C>
void sumByEights(const float* const* rows, int64_t width, RowSums* result) {
  constexpr int R = rowsByEights<C>;
  Doubles sums[R][C][4] = {}, at[C];
  for (int k = 0; k < C; k++) at[k] = load<8>(columnOf<C>.lane + 8 * k);
  const int64_t n = width * C;
  int64_t i = 0;
  for (; C == 1 && i + 16 <= n; i += 16, at[0] += 16)
#pragma unroll
    for (int r = 0; r < R; r++) {
      const Doubles a = to<double>(load<8>(rows[r] + i)), b = to<double>(load<8>(rows[r] + i + 8));
      sums[r][0][0] += a + b;
      addTerms(sums[r][0], a, at[0]);
      addTerms(sums[r][0], b, at[0] + 8);
    }
  const auto add = [&](const auto& samples) {
#pragma unroll
    for (int v = 0; v < R * C; v++) {
      const int r = v / C, k = v % C;
      const Doubles a = to<double>(samples(rows[r], i + 8 * k));
      sums[r][k][0] += a;
      addTerms(sums[r][k], a, at[k]);
    }
    for (Doubles& x : at) x += 8;
  };
  for (; i + 8 * C <= n; i += 8 * C) add([](const float* row, int64_t i) { return load<8>(row + i); });
  if (i < n)
    add([=](const float* row, int64_t i) { return load<8>(row + i, firstLanes(std::max<int64_t>(n - i, 0))); });
#pragma unroll
  for (int r = 0; r < R; r++)
#pragma unroll
    for (int c = 0; c < C; c++)
#pragma unroll
      for (int p = 0; p < 4; p++) {
        const auto s = [&](int i) { return sums[r][(i * C + c) / 8][p][(i * C + c) % 8]; };
        result[r][c][p] = ((s(0) + s(4)) + (s(2) + s(6))) + ((s(1) + s(5)) + (s(3) + s(7)));
      }
}

// Rows of bytes up to this width have sums that are exact in any order: 255 * (w * (w - 1) / 2)^2 is below 2^53.
inline constexpr int64_t exactWidth = 3447;

// Such rows are summed in blocks of 64 columns: of four rows, or of the channels of one. A lane has 16 neighbours of
// one row or channel, in the columns x + j with j from -8 to 7. Their weights are polynomials of j that are small
// enough for sums in 16 bits, and that make up every power: (x + j)^p is the sum of coefficients[p][k] * weights[k]
// below.
//
// The blocks are taken from the row's end, and added up without a product: t[0] += sum, t[1] += t[0] and so on. A block
// with b others to its left then counts once in t[0], b + 1 times in t[1], (b + 1)(b + 2) / 2 times in t[2] and
// (b + 1)(b + 2)(b + 3) / 6 times in t[3]; up to exactWidth that fits 32 bits. The factors that make powers of them are
// the differences of the coefficients between the blocks -1, -2, -3 and -4.
inline constexpr int blockWidth = 64;

constexpr double factor(int p, int k, int t, double x) {
  if (t > 0) return factor(p, k, t - 1, x) - factor(p, k, t - 1, x - blockWidth);
  const double coefficients[4][4] = {{1}, {x, 1}, {x * x, 2 * x + 1, 2}, {x * x * x, 3 * x * x + 3 * x + 43, 6 * x, 6}};
  return coefficients[p][k];
}

inline constexpr auto exactSums = [] {
  struct {
    alignas(64) int8_t weights[4][4][64];  // [k][part of the block][byte]
    double factors[4][4][4][16];           // [p][k][t][lane]
  } tables{};
  for (int k = 0; k < 4; k++) {
    for (int i = 0; i < 4 * 64; i++) {
      const int j = i / 64 * 4 + i % 4 - 8, weights[] = {1, j, (j * j - j) / 2, (j * j - 43) * j / 6};
      tables.weights[k][i / 64][i % 64] = int8_t(weights[k]);
    }
    for (int p = k; p < 4; p++)
      for (int i = 0; i < 4 * 16; i++)
        tables.factors[p][k][i / 16][i % 16] = factor(p, k, i / 16, i % 16 / 4 * 16 + 8 - blockWidth);
  }
  return tables;
}();

// Lane 4 * n + r has columns 16 * n to 16 * n + 15 of row or channel r, four of them in each part.
struct Block {
  Line part[4];
};

template <int C>
Block loadBlock(const uint8_t* const* rows, int64_t x, int64_t columns) {
  Block block;
  if constexpr (C == 1) {
    for (int r = 0; r < 4; r++) {
      block.part[r] = load<64>(rows[r] + x, firstLanes(columns));
      __builtin_prefetch(rows[r] + x + 4 * (rows[1] - rows[0]));  // the machine foresees what is read forwards better
    }
    transposeQuarters(block.part);
  } else {
    const uint8_t* pixels = rows[0] + x * C;
    uint8_t last[blockWidth * C] = {};
    if (columns < blockWidth) std::copy_n(pixels, columns * C, last), pixels = last;
    for (int i = 0; i < 4; i++, pixels += 4 * C) {
      const uint8_t* const from[] = {pixels, pixels + 16 * C, pixels + 32 * C, pixels + 48 * C};
      // The bytes of each channel come together in a lane.
      const Line v = i < 3 ? loadQuarters<16>(from) : loadQuarters<4 * C>(from);  // reads nothing behind the block
      block.part[i] = shuffle(settled(v), v, [](int i) { return i / 16 * 16 + i % 4 * C + i % 16 / 4; });
    }
  }
  return block;
}

template <int C>
void sumExactly(const uint8_t* const* rows, int64_t width, RowSums* result) {
  Vec<int32_t, 16> sums[4][4] = {};  // [k][t]
  const auto add = [&](const Block& block) {
#pragma unroll
    for (int k = 0; k < 4; k++) {
      Vec<int16_t, 32> sum{};
#pragma unroll
      for (int i = 0; i < 4; i++) sum += multiplyPairs(block.part[i], load<64>(exactSums.weights[k][i]));
      sums[k][0] += multiplyPairs(sum, 1);
#pragma unroll
      for (int t = 1; t + k < 4; t++) sums[k][t] += sums[k][t - 1];
    }
  };
  int64_t x = (width - 1) / blockWidth * blockWidth;
  add(loadBlock<C>(rows, x, width - x));
  while ((x -= blockWidth) >= 0) add(loadBlock<C>(rows, x, blockWidth));

  Doubles low[4] = {}, high[4] = {};
#pragma unroll
  for (int k = 0; k < 4; k++)
#pragma unroll
    for (int t = 0; t + k < 4; t++)
#pragma unroll
      for (int p = t + k; p < 4; p++) {
        const double* factors = exactSums.factors[p][k][t];
        low[p] = fma(to<double>(halves(sums[k][t]).low), load<8>(factors), low[p]);
        high[p] = fma(to<double>(halves(sums[k][t]).high), load<8>(factors + 8), high[p]);
      }
  for (int p = 0; p < 4; p++) {
    const auto eight = halves(low[p] + high[p]);
    for (int r = 0; r < 4; r++) (C == 1 ? result[r][0] : result[0][r])[p] = (eight.low + eight.high)[r];
  }
}

template <int C, class T>
void sumRows(const T* const* rows, int count, int64_t width, RowSums* result) {
  if constexpr (std::is_same_v<T, float> && C != 4) {
    for (int r = 0; r < count; r += rowsByEights<C>) sumByEights<C>(rows + r, width, result + r);
  } else {
    auto sum = sumByTwos<C, T>;
    int together = C == 1 ? 8 : 4;
    if constexpr (std::is_same_v<T, uint8_t>)
      if (width <= exactWidth) sum = sumExactly<C>, together = C == 1 ? 4 : 1;
    for (int r = 0; r < count; r += together) sum(rows + r, width, result + r);
  }
}

}  // namespace olmi::powers

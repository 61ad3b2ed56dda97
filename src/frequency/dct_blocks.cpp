// Cosine transforms of the 8 x 8 blocks of image codecs. All results are defined to the last bit: the order of the
// operations is part of them.
#include <olmi/frequency.h>

#include <algorithm>

#include "core/image.h"
#include "core/math.h"
#include "core/shuffle.h"
#include "fourier/butterfly.h"

namespace olmi {
namespace {

using fourier::cosine;

// Samples and coefficients in single precision: a register for each row.
using Reals = Vec<float, 8>;
struct RealBlock {
  Reals row[8];
};

constexpr float tangent(int k) { return float(fourier::sine(k, 32) / cosine(k, 32)); }
constexpr float tan1 = tangent(1), tan2 = tangent(2), tan3 = tangent(3), cos4 = float(cosine(4, 32));

// One factor for each coefficient, which the transforms of rows and columns leave out.
struct Scales {
  float at[8][8] = {};
  constexpr Scales() {
    const auto scale = [](int k) { return cosine(k % 4 ? std::min(k, 8 - k) : 4, 32) / 2; };
    for (int v = 0; v < 8; v++)
      for (int u = 0; u < 8; u++) at[v][u] = float(scale(v) * scale(u));
  }
};
constexpr Scales scales;

// Transforms every column of the block.
RealBlock forwardColumns(const RealBlock& block) {
  const Reals* x = block.row;
  const Reals s07 = x[0] + x[7], s16 = x[1] + x[6], s25 = x[2] + x[5], s34 = x[3] + x[4];
  const Reals d07 = x[0] - x[7], d16 = x[1] - x[6], d25 = x[2] - x[5], d34 = x[3] - x[4];
  const Reals p0734 = s07 + s34, m0734 = s07 - s34, p1625 = s16 + s25, m1625 = s16 - s25;
  const Reals p = d25 + d16, m = d25 - d16;
  const Reals a = fma(p, cos4, d07), b = fma(p, -cos4, d07), c = fma(m, cos4, d34), d = fma(m, -cos4, d34);
  return {{p0734 + p1625, fma(d, tan1, a), fma(m1625, tan2, m0734), fma(c, -tan3, b), p0734 - p1625, fma(b, tan3, c),
           fma(m0734, tan2, -m1625), fma(a, tan1, -d)}};
}

// The way back. The first coefficients take `factor` here.
RealBlock inverseColumns(const RealBlock& block, Reals factor) {
  const Reals* x = block.row;
  const Reals p35 = fma(x[5], tan3, x[3]), m35 = fma(x[3], -tan3, x[5]);
  const Reals p17 = fma(x[7], tan1, x[1]), m17 = fma(x[1], tan1, -x[7]);
  const Reals p26 = fma(x[6], tan2, x[2]), m26 = fma(x[2], tan2, -x[6]);
  const Reals p04 = fma(x[0], factor, x[4]), m04 = fma(x[0], factor, -x[4]);
  const Reals u = p17 - p35, w = m17 - m35, b0 = p35 + p17, b1 = u + w, b2 = u - w, b3 = m35 + m17;
  const Reals a0 = p04 + p26, a1 = m04 + m26, a2 = m04 - m26, a3 = p04 - p26;
  return {{a0 + b0, fma(b1, cos4, a1), fma(b2, cos4, a2), a3 + b3, a3 - b3, fma(b2, -cos4, a2), fma(b1, -cos4, a1),
           a0 - b0}};
}

void forward(const float* src, float* dst) {
  RealBlock x;
  __builtin_memcpy(&x, src, sizeof x);
  for (int i = 0; i < 2; i++) {
    transposeSquare(x.row);
    x = forwardColumns(x);
  }
  for (int v = 0; v < 8; v++) store(dst + 8 * v, x.row[v] * load<8>(scales.at[v]));
}

void inverse(const float* src, float* dst) {
  RealBlock x;
  __builtin_memcpy(&x, src, sizeof x);
  transposeSquare(x.row);
  for (int u = 1; u < 8; u++) x.row[u] *= load<8>(scales.at[u]);  // the table is symmetric
  x = inverseColumns(x, load<8>(scales.at[0]));
  transposeSquare(x.row);
  x = inverseColumns(x, 1);
  __builtin_memcpy(dst, &x, sizeof x);
}

// Samples and coefficients in 16 bits, where sums end at the limits of the type.
using Words = Vec<int16_t, 8>;
struct Block {
  Words row[8];
};
using FourRows = Vec<int16_t, 32>;
using Sums = Vec<int32_t, 16>;  // 8 of each of two rows
struct HalfBlocks {
  FourRows half[2];
};

template <class V>
inline V plus(V a, V b) {
  return addSaturated(a, b);
}
template <class V>
inline V minus(V a, V b) {
  return subtractSaturated(a, b);
}
// a * k / 2^16, rounded down.
inline Words part(Words a, int k) { return to<int16_t>(to<int32_t>(a) * k >> 16); }

constexpr int rounded(double v) { return int(v < 0 ? v - 0.5 : v + 0.5); }
constexpr double root2 = 2 * cosine(4, 32);
constexpr int wordTan1 = rounded(fourier::sine(1, 32) / cosine(1, 32) * 65536);
constexpr int wordTan2 = rounded(fourier::sine(2, 32) / cosine(2, 32) * 65536);
// Factors beyond a half come as what they are above or below 1.
constexpr int wordTan3 = rounded((fourier::sine(3, 32) / cosine(3, 32) - 1) * 65536);
constexpr int wordCos4 = rounded((cosine(4, 32) - 1) * 65536);
inline Words timesTan3(Words a) { return plus(part(a, wordTan3), a); }
inline Words timesCos4(Words a) { return plus(part(a, wordCos4), a); }

// The weight of sample n of row v in coefficient u, or that of the mean of `count` samples from there on, times 2^14.
// The weights of a row include the factors that its columns leave out.
constexpr int16_t factor(int v, int u, int n, int count = 1) {
  const int group = v < 5 ? v % 4 : 8 - v;
  double sum = 0;
  for (int i = n; i < n + count; i++) sum += cosine((2 * i + 1) * u, 32);
  return int16_t(rounded((group ? root2 * cosine(group, 32) : 1) * (u ? root2 * sum / count : 1) * 16384));
}

// The factors for the eight sums of every row. Sums add products in pairs: `low` has the factors of the first pair of
// numbers, `high` those of the second.
struct Factors {
  int16_t low[8][8][2] = {}, high[8][8][2] = {};
};
// Both halves of these sums, for two of the rows. Every row has four pairs of numbers: the first for the even and the
// odd sums, then the second for either.
template <int pair>
[[gnu::always_inline]] inline std::pair<Sums, Sums> multiplied(FourRows rows, const int16_t (*low)[8][2],
                                                               const int16_t (*high)[8][2]) {
  const auto quads = bits<uint64_t>(rows);
  const auto first = shuffle(quads, quads, [](int i) { return pair * 4 + i / 4 * 2; });
  const auto second = shuffle(quads, quads, [](int i) { return pair * 4 + i / 4 * 2 + 1; });
  return {multiplyPairs(bits<int16_t>(first), load<32>(&low[2 * pair][0][0])),
          multiplyPairs(bits<int16_t>(second), load<32>(&high[2 * pair][0][0]))};
}

constexpr Factors forwardFactors = [] {
  Factors f;
  for (int v = 0; v < 8; v++)
    for (int u = 0; u < 8; u++)
      for (int n = 0; n < 2; n++) f.low[v][u][n] = factor(v, u, n), f.high[v][u][n] = factor(v, u, n + 2);
  return f;
}();

Block forwardColumns(const Block& block) {
  const Words* x = block.row;
  const Words t0 = plus(x[0], x[7]) << 3, t1 = plus(x[1], x[6]) << 3, t2 = plus(x[2], x[5]) << 3;
  const Words t3 = plus(x[3], x[4]) << 3, t4 = minus(x[3], x[4]) << 3, t5 = minus(x[2], x[5]) << 4;
  const Words t6 = minus(x[1], x[6]) << 4, t7 = minus(x[0], x[7]) << 3;
  const Words p03 = plus(t0, t3), m03 = minus(t0, t3), p12 = plus(t1, t2), m12 = minus(t1, t2);
  constexpr int cos4 = rounded(cosine(4, 32) * 32768);
  const Words p65 = part(plus(t6, t5), cos4) | 1, m65 = part(minus(t6, t5), cos4);
  const Words p765 = plus(t7, p65), m765 = minus(t7, p65), p465 = plus(t4, m65), m465 = minus(t4, m65);
  return {{plus(p03, p12), plus(p765, part(p465, wordTan1)) | 1, plus(m03, part(m12, wordTan2)) | 1,
           minus(m765, timesTan3(m465)), minus(p03, p12), plus(timesTan3(m765), m465),
           minus(part(m03, wordTan2), m12) | 1, minus(part(p765, wordTan1), p465)}};
}

void forward(const Block& samples, int16_t* dst) {
  const HalfBlocks x = __builtin_bit_cast(HalfBlocks, forwardColumns(samples));
  for (int h = 0; h < 2; h++) {
    const FourRows y = x.half[h], mirrored = shuffle(y, y, [](int i) { return i ^ 7; });
    const Sums sums = bits<int32_t>(plus(y, mirrored)), differences = bits<int32_t>(minus(y, mirrored));
    const Sums rows = shuffle(sums, differences, [](int i) { return i / 4 * 4 + i % 4 / 2 + i % 2 * 16; });
    unrolled<2>([&](auto pair) {
      const auto [a, b] =
          multiplied<pair>(bits<int16_t>(rows), forwardFactors.low + 4 * h, forwardFactors.high + 4 * h);
      // The sum may need a bit more than there is: its half doesn't.
      store(dst + 32 * h + 16 * pair, to<int16_t>((average(a, b) + (1 << 18)) >> 19));
    });
  }
}

// A way back: to all samples, or to the means of 2 x 2 or 4 x 4 of them.
struct Inverse {
  Factors factors;
  int32_t rounders[8][4] = {};
  int rowShift, lastShift;

  constexpr Inverse(int count, int rowShift, int lastShift, int firstRounder)
      : rowShift(rowShift), lastShift(lastShift) {
    constexpr int others[] = {0, 2901, 2260, 1704, 1024, 455, 512, 373};
    for (int v = 0; v < 8; v++) {
      for (int i = 0; i < 4; i++) rounders[v][i] = v ? others[v] << (rowShift - 11) : firstRounder;
      for (int i = 0; i < 8 / count; i++)
        for (int j = 0; j < 2; j++) {
          factors.low[v][i][j] = factor(v, i % 2 + 2 * j, i / 2 * count, count);
          factors.high[v][i][j] = factor(v, i % 2 + 2 * j + 4, i / 2 * count, count);
        }
    }
  }
};
// The rounder of the first row reaches every result: it rounds the last shift.
constexpr Inverse toSamples(1, 11, 6, 1 << 16), withHeadroom(1, 12, 5, 1 << 16);
constexpr Inverse toPairs(2, 12, 6, (1 << 16) + 1024), toFours(4, 12, 7, (1 << 16) + 1536);

// Transforms the rows of the block. Results n and 7 - n are a sum and a difference of the same numbers.
Block inverseRows(const Block& block, const Inverse& way) {
  HalfBlocks x = __builtin_bit_cast(HalfBlocks, block);
  for (int h = 0; h < 2; h++) {
    const FourRows y = x.half[h];
    const FourRows rows = shuffle(y, y, [](int i) { return i / 4 * 4 + i % 2 * 2 + i % 4 / 2; });
    Sums sum[2];
    unrolled<2>([&](auto pair) {
      const auto [a, b] = multiplied<pair>(rows, way.factors.low + 4 * h, way.factors.high + 4 * h);
      sum[pair] = bits<int32_t>(bits<uint32_t>(a) + bits<uint32_t>(b));
    });
    const auto even = shuffle(sum[0], sum[1], [](int i) { return 2 * i; }) + load<16>(way.rounders[4 * h]);
    const auto odd = shuffle(sum[0], sum[1], [](int i) { return 2 * i + 1; });
    const FourRows z = packedByTurns((even + odd) >> way.rowShift, (even - odd) >> way.rowShift);
    x.half[h] = shuffle(z, z, [](int i) { return i / 8 * 8 + (i % 8 < 4 ? i % 4 * 2 : 15 - i % 8 * 2); });
  }
  return __builtin_bit_cast(Block, x);
}

// The share of the odd rows in the columns.
struct OddPart {
  Words b0, b1, b2, b3, middle;
  explicit OddPart(const Words* x) {
    const Words p17 = plus(x[1], part(x[7], wordTan1)), m17 = minus(part(x[1], wordTan1), x[7]);
    const Words p35 = plus(timesTan3(x[5]), x[3]), m35 = minus(x[5], timesTan3(x[3]));
    const Words u = minus(p17, p35), w = minus(m17, m35);
    b0 = plus(p17, p35), b3 = plus(m17, m35);
    b1 = timesCos4(plus(u, w)), b2 = timesCos4(minus(u, w));
    middle = timesCos4(u);
  }
};

Block inverse(const Block& coefficients, const Inverse& way = toSamples) {
  const Block rows = inverseRows(coefficients, way);
  const Words* x = rows.row;
  const OddPart odd(x);
  const Words p04 = plus(x[0], x[4]), m04 = minus(x[0], x[4]);
  const Words p26 = plus(x[2], part(x[6], wordTan2)), m26 = minus(part(x[2], wordTan2), x[6]);
  const Words a0 = plus(p04, p26), a3 = minus(p04, p26);
  const Words a1 = plus(m04, m26), a2 = minus(m04, m26);
  Block y{{plus(a0, odd.b0), plus(a1, odd.b1), plus(a2, odd.b2), plus(a3, odd.b3), minus(a3, odd.b3), minus(a2, odd.b2),
           minus(a1, odd.b1), minus(a0, odd.b0)}};
  for (Words& row : y.row) row >>= way.lastShift;
  return y;
}

void inverseToPairs(const Block& coefficients, int16_t* dst) {
  const Block rows = inverseRows(coefficients, toPairs);
  const Words* x = rows.row;
  const OddPart odd(x);
  const Words p26 = plus(x[2], part(x[6], wordTan2)), m26 = minus(part(x[2], wordTan2), x[6]);
  const Words e = plus(p26, m26), twice = plus(x[0], x[0]);
  const Words outer = plus(twice, e), inner = minus(twice, e);
  const Words o01 = plus(odd.b1, odd.b0), o23 = plus(odd.b3, odd.b2);
  const Words y[] = {plus(outer, o01), plus(inner, o23), minus(inner, o23), minus(outer, o01)};
  for (int i = 0; i < 4; i++) store(dst + 4 * i, __builtin_shufflevector(y[i], y[i], 0, 1, 6, 7) >> toPairs.lastShift);
}

void inverseToFours(const Block& coefficients, int16_t* dst) {
  const Block rows = inverseRows(coefficients, toFours);
  const Words* x = rows.row;
  const OddPart odd(x);
  const Words sum = plus(plus(odd.b3, odd.b0), plus(odd.middle, odd.middle));
  const Words twice = plus(x[0], x[0]), four = plus(twice, twice);
  const Words top = plus(four, sum), bottom = minus(four, sum);
  store(dst, __builtin_shufflevector(top, bottom, 0, 7, 8, 15) >> toFours.lastShift);
}

// Blocks in memory: rows of samples, of any type, or 64 numbers in a row.
template <class T>
Block read(Image<const T> src) {
  Block block;
  for (int y = 0; y < 8; y++) block.row[y] = to<int16_t>(load<8>(src.row(y)));
  return block;
}
Block read(const int16_t* src) { return read<int16_t>({src, 16}); }
template <class T>
void write(const Block& block, Image<T> dst) {
  for (int y = 0; y < 8; y++) store(dst.row(y), saturate<T>(block.row[y]));
}

// Keeps only the first coefficients of the first rows.
Block first(int count, Block block) {
  for (int v = 0; v < 8; v++)
    block.row[v] = numbered<Words>() < int16_t(v < count ? count : 0) ? block.row[v] : Words(0);
  return block;
}

void add(int16_t value, Block& block) {
  for (Words& row : block.row) row = bits<int16_t>(bits<uint16_t>(row) + uint16_t(value));
}

template <class T>
StatusCode forwardOfImage(const T* src, int step, int16_t* dst, int16_t added = 0) {
  if (StatusCode error = firstError(pointers(src, dst), steps(step))) return error;
  Block block = read(Image{src, step});
  add(added, block);
  forward(block, dst);
  return Ok;
}
template <class T>
StatusCode inverseToImage(const int16_t* src, T* dst, int step, int16_t added = 0, T low = lowest<T>,
                          T high = highest<T>) {
  if (StatusCode error = firstError(pointers(src, dst), steps(step))) return error;
  Block block = inverse(read(src));
  add(added, block);
  for (Words& row : block.row) row = clamp(row, low, high);
  write(block, Image{dst, step});
  return Ok;
}

// The order of image codecs, from the lowest frequencies to the highest: along the diagonals, up and down by turns.
struct Zigzag {
  int natural[64] = {}, place[64] = {};
  constexpr Zigzag() {
    for (int sum = 0, i = 0; sum < 15; sum++)
      for (int k = 0; k <= sum; k++) {
        const int row = sum % 2 ? k : sum - k, column = sum - row;
        if (row < 8 && column < 8) natural[i] = 8 * row + column, place[8 * row + column] = i++;
      }
  }
};
constexpr Zigzag zigzag;

template <class Order>
void reorder(const int16_t* src, int16_t* dst, Order) {
  const FourRows a = load<32>(src), b = load<32>(src + 32);
  store(dst, shuffle(a, b, [](int i) { return Order()(i); }));
  store(dst + 32, shuffle(a, b, [](int i) { return Order()(i + 32); }));
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Blocks in a row, out of place and in place.
#define BLOCKS(name, T, ...)                                 \
  StatusCode olmi##name##_C1(const T* src, T* dst) {         \
    if (StatusCode error = pointers(src, dst)) return error; \
    __VA_ARGS__;                                             \
    return Ok;                                               \
  }                                                          \
  StatusCode olmi##name##_C1I(T* srcDst) { return olmi##name##_C1(srcDst, srcDst); }

BLOCKS(DCT8x8Fwd_32f, float, forward(src, dst))
BLOCKS(DCT8x8Inv_32f, float, inverse(src, dst))
BLOCKS(DCT8x8Fwd_16s, int16_t, forward(read(src), dst))
BLOCKS(DCT8x8Inv_16s, int16_t, write(inverse(read(src)), Image{dst, 16}))
BLOCKS(DCT8x8Inv_A10_16s, int16_t, write(inverse(read(src), withHeadroom), Image{dst, 16}))
BLOCKS(DCT8x8Inv_2x2_16s, int16_t, write(inverse(first(2, read(src))), Image{dst, 16}))
BLOCKS(DCT8x8Inv_4x4_16s, int16_t, write(inverse(first(4, read(src))), Image{dst, 16}))
BLOCKS(DCT8x8To2x2Inv_16s, int16_t, inverseToFours(read(src), dst))
BLOCKS(DCT8x8To4x4Inv_16s, int16_t, inverseToPairs(read(src), dst))

StatusCode olmiDCT8x8Fwd_16s_C1R(const int16_t* src, int srcStep, int16_t* dst) {
  return forwardOfImage(src, srcStep, dst);
}
StatusCode olmiDCT8x8Fwd_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst) {
  return forwardOfImage(src, srcStep, dst);
}
StatusCode olmiDCT8x8FwdLS_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int16_t addVal) {
  return forwardOfImage(src, srcStep, dst, addVal);
}
StatusCode olmiDCT8x8Inv_16s_C1R(const int16_t* src, int16_t* dst, int dstStep) {
  return inverseToImage(src, dst, dstStep);
}
StatusCode olmiDCT8x8Inv_16s8u_C1R(const int16_t* src, uint8_t* dst, int dstStep) {
  return inverseToImage(src, dst, dstStep);
}
StatusCode olmiDCT8x8InvLSClip_16s8u_C1R(const int16_t* src, uint8_t* dst, int dstStep, int16_t addVal, uint8_t clipMin,
                                         uint8_t clipMax) {
  return inverseToImage(src, dst, dstStep, addVal, clipMin, clipMax);
}

StatusCode olmiZigzagFwd8x8_16s_C1(const int16_t* src, int16_t* dst) {
  if (StatusCode error = pointers(src, dst)) return error;
  reorder(src, dst, [](int i) { return zigzag.natural[i]; });
  return Ok;
}
StatusCode olmiZigzagInv8x8_16s_C1(const int16_t* src, int16_t* dst) {
  if (StatusCode error = pointers(src, dst)) return error;
  reorder(src, dst, [](int i) { return zigzag.place[i]; });
  return Ok;
}

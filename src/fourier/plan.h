// What a plan of a Fourier transform holds, and how long its tables are.
#pragma once

#include <olmi/types.h>

#include <bit>
#include <cstdint>

namespace olmi::fourier {

inline bool isPowerOfTwo(int64_t n) { return std::has_single_bit(uint64_t(n)); }

// Lengths with a large prime factor are transformed by a convolution. Its length, or 0 for the others.
int64_t convolutionLength(int64_t n);

// Vectors of 2^19 points and more are seen as squares.
inline constexpr int firstLongOrder = 19;

// The factors exp(-2 pi i j k / n) of one step, n = radix * s: for every k < s the real parts of `width` numbers, then
// the imaginary ones. They stand for j = 0 ... radix - 1 where lanes are combined; elsewhere j = 0 is left out.
// A prime above 16 has its roots exp(-2 pi i j / radix) behind them.
struct Factors {
  const float* first;
  int width;
  const float* roots;
};

// The steps that are still to do, from the outermost to the one that reads the points, which needs no factors.
struct Stages {
  const uint8_t* radices;
  const float* table;

  // All take the number of points that the step brings together.
  static constexpr int64_t rootFloats(int radix) { return radix > 16 ? 2 * radix : 0; }
  Factors factors(int64_t points) const {
    int radix = *radices;
    return {table, radix - 1, table + (points == radix ? 0 : 2 * (radix - 1) * (points / radix))};
  }
  Stages next(int64_t points) const { return {radices + 1, factors(points).roots + rootFloats(*radices)}; }
};

// exp(-2 pi i k / n) for many k, as the product of two numbers: coarse[k / 1024] * fine[k % 1024]. The fine ones stand
// in groups of eight, real parts first.
struct Roots {
  const float *coarse, *fine;
};

// Work memory on the stack: what the nearest cache holds beside some lines of an image. Rows of so many points find
// room there in pairs.
inline constexpr int64_t nearFloats = 8192;
constexpr bool fitPairs(int64_t points) { return 4 * points <= nearFloats; }

struct Plan {
  int64_t length;  // of the complex transform: half that of the vector if `halved`
  int64_t work;    // bytes, a multiple of 64
  float scale[2];  // for each direction
  bool halved;     // a real vector of even length, seen as complex points
  Roots split;     // exp(-2 pi i k / (2 length)), if halved

  // Most lengths: the radix that combines the lanes, then those of the transform in each lane, and their factors.
  // There may be 18 of them: a single lane, and 3 seventeen times, as 3^17 < 2^27.
  uint8_t radices[18];
  const float* table;

  // Long vectors of 2^n points: transforms of the columns and the rows of a square, and the factors between them.
  const Plan *columns, *rows;
  Roots between;

  // Lengths with a large prime factor: a convolution by transforms as long as `rows`.
  const Complex32f *chirp, *filter;
};
static_assert(sizeof(Plan) <= 144);

}  // namespace olmi::fourier

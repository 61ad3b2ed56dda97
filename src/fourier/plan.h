// Plans of Fourier transforms: which steps to take, with which factors.
#pragma once

#include <olmi/types.h>

#include <array>
#include <bit>
#include <cstdint>

#include "core/parts.h"

namespace olmi::fourier {

constexpr bool isPowerOfTwo(int64_t n) { return std::has_single_bit(uint64_t(n)); }

// Lengths with a large prime factor are transformed by a convolution. Its length, or 0 for the others.
int64_t convolutionLength(int64_t n);

// Vectors of 2^19 points and more are transformed as images that are about square.
inline constexpr int firstLongOrder = 19;

// exp(-2 pi i k / 1024) for every k.
struct Turns {
  float re[1024], im[1024];
};
extern const Turns turns;

// The factors exp(-2 pi i j k / n) of one step, n = radix * s: for every k < s the real parts of `width` numbers, then
// the imaginary ones. These are the factors for j = 0 ... radix - 1 where lanes are combined; elsewhere j = 0 is left
// out. A prime above 16 has its roots exp(-2 pi i j / radix) behind them.
struct Factors {
  const float* first;
  int width;
  const float* roots;
};

// The steps that are still to do, from the last one, which gives the result, to the first, which reads the points and
// needs no factors. `points` is how many the last one brings together.
struct Stages {
  const uint8_t* radices;
  const float* table;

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
struct RootsInPlan {
  Near<const float> coarse, fine;
  operator Roots() const { return {coarse, fine}; }
};

// Work memory on the stack: what the nearest cache holds beside some lines of an image. Rows of so many points find
// room there in pairs.
inline constexpr int64_t nearFloats = 8192;
constexpr bool fitPairs(int64_t points) { return 4 * points <= nearFloats; }

// Vectors of up to 64 points, if these are a power of two, have plans without room for tables: all share these.
inline constexpr int smallOrders = 7;
extern const std::array<std::array<float, 128>, smallOrders> smallTables;

struct Plan {
  int64_t length;     // of the complex transform: half that of the vector if `halved`
  int64_t work;       // bytes, a multiple of 64
  float scale[2];     // for each direction
  RootsInPlan split;  // exp(-2 pi i k / (2 length)), if halved
  bool halved;        // a real vector of even length, seen as complex points

  // Most lengths: the radix that combines the lanes, then those of the transform in each lane, and their factors.
  // There may be 18 of them: a single lane, and 3 seventeen times, as 3^17 < 2^27.
  uint8_t radices[18];
  Near<const float> ownTable;
  const float* table() const {
    if (const float* own = ownTable) return own;
    return smallTables[std::countr_zero(uint64_t(length))].data();
  }
  bool hasLanes() const { return radices[0] > 0; }

  // Long vectors of 2^n points: transforms of the columns and the rows of an image. Between them number k of column x
  // is turned by exp(-2 pi i k x / length). `ownTable` has these factors for the first eight columns, `between` all
  // powers.
  Near<const Plan> columns, rows;
  RootsInPlan between;

  // Lengths with a large prime factor: a convolution with `filter`, by way of longer transforms.
  Near<const Plan> convolution;
  Near<const Complex32f> chirp, filter;
};
// Short vectors have plans of 144 bytes. Others have the rest for tables, whose room decides how they are transformed,
// to the last bit: a record of more than two cache lines would change results.
static_assert(sizeof(Plan) <= 128);

}  // namespace olmi::fourier

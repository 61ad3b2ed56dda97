// Fourier transforms of large images of powers of two. Column by column they would take a cache line from every row,
// and lines that are a power of two apart drive each other out of the caches. So all columns are transformed at once,
// in two steps that need a few rows at a time. With h = r * s: every r-th row, s of them, as soon as these are
// transformed themselves; then r of the results.
#include "fourier/large.h"

#include <algorithm>
#include <cstring>

#include "core/stream.h"
#include "fourier/plan.h"
#include "fourier/points.h"

namespace olmi::fourier {
namespace {

// Transforms the columns of n rows, in place. First, number j of each is turned by j * turn / 1024 of a circle.
template <int n>
void transformAcross(Direction direction, int64_t width, float scale, int turn, Image<float> rows) {
  const FromImage<16> read({{}, ofOneChannel.apart[direction], allLanes, 64});
  const ToImage<16> write{{}, load<16>(ofOneChannel.together[direction]), allLanes, scale, 64};
  const auto readTurned = [&](int j, const float* row) {
    const Point<16> p = read(row);
    return j && turn ? p * Point<16>{turns.re[j * turn], turns.im[j * turn]} : p;
  };
  for (int64_t x = 0; x < width; x += 16) {
    const Image<float> columns{rows.first + 2 * x, rows.step};
    transformPoints<n, Lane<16>>(n, nullptr, columns, readTurned, columns, write);
  }
}

// Row s * t + j becomes what row t + r * j was, for t < r and j < s.
void reorderRows(int64_t r, int64_t s, int64_t rowBytes, Image<char> rows) {
  const auto from = [=](int64_t y) { return y / s + r * (y % s); };
  char first[8 * KiB];
  for (int64_t x = 0; x < rowBytes; x += sizeof first) {
    const auto copy = [bytes = std::min<size_t>(rowBytes - x, sizeof first)](char* to, const char* from) {
      std::memcpy(to, from, bytes);
    };
    for (int64_t start = 0; start < r * s; start++) {
      // Each cycle of rows that change places is moved once, from its first row on.
      int64_t y = from(start);
      while (y > start) y = from(y);
      if (y < start || from(start) == start) continue;
      copy(first, rows.row(start) + x);
      for (; from(y) != start; y = from(y)) copy(rows.row(y) + x, rows.row(from(y)) + x);
      copy(rows.row(y) + x, first);
    }
  }
}

}  // namespace

bool isLarge(int64_t width, int64_t height) {
  return (height == 512 || height == 1024) && isPowerOfTwo(width) && width * height >= 1 << 18;
}

void transformLarge(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                    Image<Complex32f> dst, char* work) {
  constexpr int s = 32;
  const int64_t w = rows.length, h = columns.length, r = h / s;
  const bool inPlace = src.first == dst.first;
  if (inPlace) reorderRows(r, s, 8 * w, {reinterpret_cast<char*>(dst.first), dst.step});
  for (int64_t t = 0; t < r; t++) {
    const Image<Complex32f> block{dst.row(s * t), dst.step};
    transformRows(rows, direction, s, inPlace ? block : Image{src.row(t), r * src.step}, block, work);
    transformAcross<s>(direction, w, 1, 0, {&block.first->re, dst.step});
  }
  const auto across = r == 32 ? transformAcross<32> : transformAcross<16>;
  for (int64_t k = 0; k < s; k++)
    across(direction, w, columns.scale[direction], int(k * (1024 / h)), {&dst.row(k)->re, s * dst.step});
}

}  // namespace olmi::fourier

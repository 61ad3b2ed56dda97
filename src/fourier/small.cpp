// Fourier transforms of images of up to 16 x 16 pixels. They fit the registers: each is a row, or after a transposition
// a column.
#include "fourier/small.h"

#include <algorithm>

#include "fourier/plan.h"
#include "fourier/points.h"

namespace olmi::fourier {
namespace {

constexpr int largest = 16;

template <int N>
struct Square {
  Lane<N> re[N] = {}, im[N] = {};

  void transpose() {
    if constexpr (N == 8)
      transposeSquare(re), transposeSquare(im);
    else
      olmi::transpose(re), olmi::transpose(im);
  }

  // Transforms every lane, whose points stand in the first n registers.
  [[gnu::noinline]] void transform(int64_t n) {
    const auto points = [&](auto length) {
      Point<N> x[length];
      for (int j = 0; j < length; j++) x[j] = {re[j], im[j]};
      butterfly<length>(x);
      for (int j = 0; j < length; j++) re[j] = x[j].re, im[j] = x[j].im;
    };
    if (withOneOf<2, 3, 4, 5, 6, 7, 8>(n, points)) return;
    if constexpr (N == 16) withOneOf<9, 10, 11, 12, 13, 14, 15, 16>(n, points);
  }
};

template <int N>
void transformSquare(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                     Image<Complex32f> dst) {
  const int64_t w = rows.length, h = columns.length;
  const Lanes floats = firstLanes(2 * w);
  const float scale = rows.scale[direction] * columns.scale[direction];
  const FromImage<N> read({{}, ofOneChannel.apart[direction], floats, 64});
  const ToImage<N> write{{}, load<16>(ofOneChannel.together[direction]), floats, scale, 64};
  Square<N> x;
  for (int64_t y = 0; y < h; y++) {
    const Point<N> p = read(&src.row(y)->re);
    x.re[y] = p.re, x.im[y] = p.im;
  }
  x.transform(h);
  x.transpose();
  x.transform(w);
  x.transpose();
  for (int64_t y = 0; y < h; y++) write(&dst.row(y)->re, {x.re[y], x.im[y]});
}

}  // namespace

bool isSmall(int64_t width, int64_t height) { return width > 1 && height > 1 && width <= largest && height <= largest; }

void transformSmall(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                    Image<Complex32f> dst) {
  const bool fitsEight = rows.length <= 8 && columns.length <= 8;
  (fitsEight ? transformSquare<8> : transformSquare<16>)(rows, columns, direction, src, dst);
}

// In packed spectra the first number of a row and, for an even width, the last one belong to columns that are packed
// from top to bottom: these are the ends. Between them stand pairs of real and imaginary parts.
void smallToSpectrum(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst) {
  const int w = int(rows.length), h = int(columns.length);
  const float scale = rows.scale[Forward] * columns.scale[Forward];
  const Lanes inRow = firstLanes(w), inEnds = w % 2 ? 1 : 1 | Lanes(1) << (w - 1);
  Square<16> x;
  for (int y = 0; y < h; y++) x.re[y] = load<16>(src.row(y), inRow) * scale;
  transpose(x.re);
  x.transform(w);
  x.transpose();
  x.transform(h);

  const Order lane = numbered<Order>(), pairs = (lane + 1) / 2 + (1 - lane % 2) * 16, ends = lane == 0 ? lane : w / 2;
  for (int y = 0; y < h; y++) {
    const Lane<16> end = (y && y % 2 == 0 ? x.im : x.re)[(y + 1) / 2];
    store(dst.row(y), choose(inEnds, pick(end, ends), pick(x.re[y], x.im[y], pairs)), inRow);
  }
}

void smallToReal(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst) {
  const int w = int(rows.length), h = int(columns.length);
  const float scale = rows.scale[Inverse] * columns.scale[Inverse];
  const Lanes inRow = firstLanes(w), inHalf = firstLanes(w / 2 + 1), inEnds = w % 2 ? 1 : 1 | Lanes(1) << w / 2;
  Lane<16> row[largest];
  for (int y = 0; y < h; y++) row[y] = load<16>(src.row(y), inRow) * scale;

  // Half of the spectrum, up to the column w / 2. The parts change places, so that the forward transform is the
  // inverse.
  const Order lane = numbered<Order>(), ends = lane == 0 ? lane : w - 1;
  const Lane<16> zero = 0;
  const auto parts = [&](Lane<16> pairs, Order places, Lane<16> end) {
    return choose(inHalf, choose(inEnds, pick(end, ends), pick(pairs, places)), zero);
  };
  Square<16> x;
  for (int y = 0; y < h; y++) {
    const int k = std::min(y, h - y);  // the lower half of the ends is the conjugate of the upper one
    const Lane<16> im = k && 2 * k < h ? row[2 * k] : zero;
    x.im[y] = parts(row[y], 2 * lane - 1, row[k ? 2 * k - 1 : 0]);
    x.re[y] = parts(row[y], 2 * lane, k < y ? -im : im);
  }
  x.transform(h);
  x.transpose();
  for (int u = 1; 2 * u < w; u++) x.im[w - u] = x.im[u], x.re[w - u] = -x.re[u];
  x.transform(w);
  transpose(x.im);
  for (int y = 0; y < h; y++) store(dst.row(y), x.im[y], inRow);
}

}  // namespace olmi::fourier

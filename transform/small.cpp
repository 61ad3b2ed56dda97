// Fourier transforms of images of up to 16 x 16 pixels. They fit the registers: each is a row, or after a transposition
// a column.
#include "transform/small.h"

#include <algorithm>

#include "transform/plan.h"
#include "transform/points.h"

namespace olmi::fourier {
namespace {

// Loads an image into registers, transforms it along both sides there and stores it, so the last
// row is read before the first is written. Square::transform runs across registers: the side that
// lies across them is transformed at once, the other after a transposition. Plans supply just
// lengths and scale factors. For real images, Packing maps between the rows of a packed spectrum
// and the w / 2 + 1 columns that determine it.
constexpr int N = 16;

template <int N>
struct Square {
  // The zeros are needed: smallToSpectrum fills re alone and relies on im being 0.
  Lane<N> re[N] = {}, im[N] = {};

  void transpose() {
    if constexpr (N == 8)
      transposeSquare(re), transposeSquare(im);
    else
      olmi::transpose(re), olmi::transpose(im);
  }

  // Transforms every lane, whose points stand in the first n registers.
  [[gnu::noinline]] void transform(int64_t n) {
    // Lengths from 2 to N are offered, so n must lie in that range.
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

// Where the numbers of a packed spectrum stand in its rows. Those in its first column and, for an even width, in its
// last one are packed from top to bottom.
struct Packing {
  // In `together`, places from N on mean the imaginary register: places 1, 2 and 3 of a row take
  // 1, 17 and 2, that is re[1], im[1] and re[2].
  Order ends, re, im, together;
  Lanes inEnds, inSpectrum, inImage;
  explicit Packing(int w) {
    const Order lane = numbered<Order>();
    ends = lane == 0 ? lane : w - 1;
    re = 2 * lane - 1, im = 2 * lane;
    together = (lane + 1) / 2 + (lane % 2 == 0 ? Order(N) : Order(0));
    // For w = 8 these are columns 0 and 4, which `ends` fetches from places 0 and 7.
    inEnds = 1 | (w % 2 == 0 ? Lanes(1) << w / 2 : 0);
    inSpectrum = firstLanes(w / 2 + 1), inImage = firstLanes(w);
  }
};

}  // namespace

// A side of 1 is refused, as Square::transform begins at 2 points.
bool isSmall(int64_t width, int64_t height) { return width > 1 && height > 1 && width <= N && height <= N; }

template <int N>
static void transformSquare(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                            Image<Complex32f> dst) {
  const int64_t w = rows.length, h = columns.length;
  const Lanes floats = firstLanes(2 * w);
  // The direction selects only the shuffles and the scale; the transforms between reading and
  // writing are the same for both.
  const Reader<N> read({{}, sideBySide.apart[direction], floats, 64});
  const ToImage<N> write{
      {}, load<16>(sideBySide.together[direction]), floats, rows.scale[direction] * columns.scale[direction], 64};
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

void transformSmall(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                    Image<Complex32f> dst) {
  // One side above 8 is enough to need the larger square: 8 x 9 takes 16 lanes.
  const bool fitsEight = rows.length <= 8 && columns.length <= 8;
  (fitsEight ? transformSquare<8> : transformSquare<16>)(rows, columns, direction, src, dst);
}

void smallToSpectrum(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst) {
  const int64_t w = rows.length, h = columns.length;
  const Packing packing(w);
  const float scale = rows.scale[Forward] * columns.scale[Forward];
  Square<N> x;
  for (int64_t y = 0; y < h; y++) x.re[y] = load<N>(src.row(y), packing.inImage) * scale;
  // The imaginary parts are still 0, so the real ones alone are transposed.
  transpose(x.re);
  x.transform(w);
  x.transpose();
  x.transform(h);
  const Order ends = numbered<Order>() == 0 ? Order(0) : Order(w / 2);
  const Lanes inEnds = 1 | (w % 2 == 0 ? Lanes(1) << (w - 1) : 0);
  for (int64_t y = 0; y < h; y++) {
    // With w = 8, row 2 gets im[1] of columns 0 and 4 at its places 0 and 7; row 3 gets re[2].
    const Lane<N> end = (y && y % 2 == 0 ? x.im : x.re)[(y + 1) / 2];
    store(dst.row(y), choose(inEnds, pick(end, ends), pick(x.re[y], x.im[y], packing.together)), packing.inImage);
  }
}

void smallToReal(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst) {
  const int64_t w = rows.length, h = columns.length;
  const Packing packing(w);
  const float scale = rows.scale[Inverse] * columns.scale[Inverse];
  Lane<N> row[N];
  for (int64_t y = 0; y < h; y++) row[y] = load<N>(src.row(y), packing.inImage) * scale;
  // Parts are exchanged, which makes the forward transform the inverse one.
  Square<N> x;
  const auto number = [&](Lane<N> pairs, Order places, Lane<N> ends) {
    return choose(packing.inSpectrum, choose(packing.inEnds, pick(ends, packing.ends), pick(pairs, places)),
                  Lane<N>(0));
  };
  for (int64_t y = 0; y < h; y++) {
    // In the end columns, rows y and h - y are conjugates. For h = 8, row 6 has k = 2: its real
    // part comes from row 3, its imaginary part from row 4, negated.
    const int64_t k = std::min(y, h - y);
    const Lane<N> zero = 0, im = k && 2 * k < h ? row[2 * k] : zero;
    x.im[y] = number(row[y], packing.re, row[k ? 2 * k - 1 : 0]);
    x.re[y] = number(row[y], packing.im, k < y ? -im : im);
  }
  x.transform(h);
  x.transpose();
  // Only after the column transform is each row conjugate-symmetric by itself, so the missing
  // columns are filled here. Real parts stand in im and are copied, imaginary ones in re and are
  // negated.
  for (int64_t u = 1; 2 * u < w; u++) x.im[w - u] = x.im[u], x.re[w - u] = -x.re[u];
  x.transform(w);
  transpose(x.im);
  for (int64_t y = 0; y < h; y++) store(dst.row(y), x.im[y], packing.inImage);
}

}  // namespace olmi::fourier

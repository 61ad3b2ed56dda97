// The engine behind every Fourier transform of the library.
//
// n points in a row are seen as an image of n / lanes rows and a few columns, the lanes. All columns are transformed
// at once, each in a lane of the vectors; then the lanes of each row are transposed into vectors and combined. So every
// step but the last takes its factors exp(-2 pi i j k / n) one number at a time, needs no shuffles, and is the same for
// rows of points and columns of images.
//
// The inverse transform is the forward one with real and imaginary parts exchanged on the way in and out.
#include "transform/fft.h"

#include <algorithm>
#include <cstring>

#include "transform/butterfly.h"
#include "transform/plan.h"

namespace olmi::fourier {
namespace {

constexpr Vec<int, 16> apart{0, 2, 4, 6, 8, 10, 12, 14, 1, 3, 5, 7, 9, 11, 13, 15};
constexpr Vec<int, 16> together{0, 8, 1, 9, 2, 10, 3, 11, 4, 12, 5, 13, 6, 14, 7, 15};

template <int w>
using Lane = Vec<float, w>;
template <int w>
using Point = Complex<Lane<w>>;

// The first lanes of a vector, or a longer one whose further lanes are anything.
template <int w, class V>
inline Lane<w> resized(V v) {
  Lane<w> result;
  __builtin_memcpy(&result, &v, sizeof v < sizeof result ? sizeof v : sizeof result);
  return result;
}

// Work memory: one point of w transforms, the real parts first.
template <int w>
inline Point<w> get(const float* work, int64_t i) {
  return {load<w>(work + 2 * w * i), load<w>(work + 2 * w * i + w)};
}
template <int w>
inline void put(float* work, int64_t i, Point<w> p) {
  store(work + 2 * w * i, p.re);
  store(work + 2 * w * i + w, p.im);
}

struct Halves {
  Lane<8> re, im;
};

template <int w>
inline Point<w> read(const Columns& image, int64_t row) {
  auto p = reinterpret_cast<const float*>(image.first + row * image.step);
  Halves h = __builtin_bit_cast(Halves, permuted(load<16>(p, image.read), image.order));
  return {resized<w>(h.re), resized<w>(h.im)};
}

inline void write(const Columns& image, int64_t row, Point<8> p) {
  auto v = permuted(__builtin_bit_cast(Lane<16>, Halves{p.re, p.im}), image.back);
  store(reinterpret_cast<float*>(image.first + row * image.step), v, image.written);
}

// Calls f with the radix, known to the compiler up to 16, and 0 for a larger prime.
template <class F>
inline void withRadix(int radix, F f) {
  switch (radix) {
#define CASE(r) \
  case r:       \
    return f(std::integral_constant<int, r>{});
    CASE(1)
    CASE(2) CASE(3) CASE(4) CASE(5) CASE(6) CASE(7) CASE(8) CASE(9) CASE(10) CASE(11) CASE(12) CASE(13) CASE(14)
        CASE(15) CASE(16)
#undef CASE
            default : return f(std::integral_constant<int, 0>{});
  }
}

// The points of one butterfly, brought in by from(j), transformed, and taken away by to(j, point).
template <int r, class V, class From, class To>
[[gnu::always_inline]] inline void butterfly(int radix, const float* roots, From from, To to) {
  if constexpr (r == 0) {
    Complex<V> x[largestRadix];
    for (int j = 0; j < radix; j++) x[j] = from(j);
    anyPrime(x, radix, roots);
    for (int j = 0; j < radix; j++) to(j, x[j]);
  } else {
    Complex<V> x[r];
    unrolled<r>([&](auto j) __attribute__((always_inline)) { x[j] = from(j); });
    butterfly<r>(x);
    unrolled<r>([&](auto j) __attribute__((always_inline)) { to(j, x[j]); });
  }
}

// `count` transforms of `radix` points: number t takes every count-th row from number t on, `stride` rows apart.
template <int w>
void gather(int radix, int64_t count, const float* roots, const Columns& image, int64_t stride, float* work) {
  withRadix(radix, [&](auto r) {
    for (int64_t t = 0; t < count; t++)
      butterfly<r, Lane<w>>(
          radix, roots, [&](int j) { return read<w>(image, (t + j * count) * stride); },
          [&](int j, Point<w> p) { put<w>(work, t * radix + j, p); });
  });
}

// Combines `radix` transforms of s points each, which stand one behind the other, into one of radix * s.
template <int w>
void combine(int radix, int64_t s, Factors factors, float* work) {
  withRadix(radix, [&](auto r) {
    const float* f = factors.first;
    for (int64_t k = 0; k < s; k++, f += 2 * factors.width)
      butterfly<r, Lane<w>>(
          radix, factors.roots,
          [&](int j) {
            Point<w> p = get<w>(work, k + j * s);
            int at = j + factors.width - radix;
            return j ? p * Point<w>{f[at], f[at + factors.width]} : p;
          },
          [&](int j, Point<w> p) { put<w>(work, k + j * s, p); });
  });
}

// `count` transforms of s points: number t takes every count-th row from number t on, `stride` rows apart. Each is
// finished before the next begins, so that all but the last steps find their points in the nearest cache.
template <int w>
void transforms(int64_t count, int64_t s, Stages stages, Columns image, int64_t stride, float* work) {
  int radix = *stages.radices;
  if (radix == s) return gather<w>(radix, count, stages.factors(s).roots, image, stride, work);
  for (int64_t t = 0; t < count; t++, image.first += stride * image.step, work += 2 * w * s) {
    transforms<w>(radix, s / radix, stages.next(s), image, stride * count, work);
    combine<w>(radix, s / radix, stages.factors(s), work);
  }
}

// Calls f(width, first) for lanes in groups of 8, and of 4, 2 and 1 at the end.
template <class F>
[[gnu::always_inline]] inline void eachGroup(int lanes, F f) {
  int first = 0;
#pragma unroll
  for (; first + 8 <= lanes; first += 8) f(std::integral_constant<int, 8>{}, first);
  if (lanes & 4) f(std::integral_constant<int, 4>{}, first), first += 4;
  if (lanes & 2) f(std::integral_constant<int, 2>{}, first), first += 2;
  if (lanes & 1) f(std::integral_constant<int, 1>{}, first);
}

[[gnu::always_inline]] inline void transpose(Lane<8>* x) {
  for (int step = 0; step < 3; step++) {
    Lane<8> y[8];
    for (int i = 0; i < 4; i++) {
      y[2 * i] = __builtin_shufflevector(x[i], x[i + 4], 0, 8, 1, 9, 2, 10, 3, 11);
      y[2 * i + 1] = __builtin_shufflevector(x[i], x[i + 4], 4, 12, 5, 13, 6, 14, 7, 15);
    }
    for (int i = 0; i < 8; i++) x[i] = y[i];
  }
}

// Combines the lanes, transforms of s points each, into the result. Eight points of every lane at a time.
void combineLanes(int lanes, int64_t s, const float* factors, const float* work, float scale, const Columns& result) {
  withRadix(lanes, [&](auto radix) {
    constexpr int r = radix;
    for (int64_t k = 0; k < s; k += 8) {
      int64_t count = s - k < 8 ? s - k : 8;
      Point<8> x[r ? r : largestRadix];
      eachGroup(
          r ? r : lanes, [&](auto width, int first) __attribute__((always_inline)) {
            constexpr int w = width;
            Lane<8> re[8], im[8];
            for (int i = 0; i < 8; i++) {
              int64_t at = i < count ? k + i : k;
              const float* f = factors + 2 * lanes * at + first;
              auto p = get<w>(work + 2 * s * first, at) * Point<w>{load<w>(f), load<w>(f + lanes)};
              re[i] = resized<8>(p.re), im[i] = resized<8>(p.im);
            }
            transpose(re), transpose(im);
            for (int i = 0; i < w; i++) x[first + i] = {re[i], im[i]};
          });
      Columns eight = result;
      eight.first += 8 * k;
      eight.written = firstLanes(2 * count);
      butterfly<r, Lane<8>>(
          lanes, factors + 2 * lanes * s, [&](int j) { return x[j]; },
          [&](int j, Point<8> p) {
            write(eight, j, {p.re * scale, p.im * scale});
          });
    }
  });
}

// Eight complex numbers side by side. The inverse transform is the forward one of exchanged parts.
Columns eightPoints(const void* first, int64_t step, Direction direction) {
  Columns c{(char*)first, step, apart, together, 0xffff, 0xffff};
  return direction == Forward ? c : c.exchanged();
}

void transformLanes(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, float* work) {
  alignas(64) float small[128];
  if (!plan.work) work = small;
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  Stages inner{plan.radices + 1, plan.table + 2 * plan.length + Stages::rootFloats(lanes)};
  eachGroup(lanes, [&](auto width, int first) {
    Columns columns = eightPoints(src + first, 8 * lanes, direction);
    columns.read = firstLanes(2 * width);
    transforms<width>(1, s, inner, columns, 1, work + 2 * s * first);
  });
  combineLanes(lanes, s, plan.table, work, plan.scale[direction], eightPoints(dst, 8 * s, direction));
}

// All steps of 8 columns, into the work memory.
template <int w>
void transformInWork(const Plan& plan, const Columns& src, float* work) {
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  const float* roots = plan.table + 2 * plan.length;
  transforms<w>(lanes, s, {plan.radices + 1, roots + Stages::rootFloats(lanes)}, src, 1, work);
  combine<w>(lanes, s, {plan.table, lanes, roots}, work);
}

// n = rows * columns points, with as many rows as columns or twice as many. The transforms of the columns go to the
// rows in such an order that, after those of the rows, pairs of points need only change places.
void transformSquare(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, float* work) {
  int64_t rows = plan.columns->length, columns = plan.rows->length, bands = rows / columns;
  float factor = plan.scale[direction];
  auto transformColumnsOf = [&](auto width) {
    constexpr int w = width;
    for (int64_t x = 0; x < columns; x += w) {
      Columns from = eightPoints(src + x, 8 * columns, direction), to = eightPoints(dst + x, 8 * columns, direction);
      from.read = to.written = firstLanes(2 * w);
      transformInWork<w>(*plan.columns, from, work);
      for (int64_t k = 0; k < rows; k++) {
        const float* coarse = plan.between.coarse + k * x / 1024 * 2;
        const float* fine = plan.between.fine + k * x % 1024 / 8 * 16;
        Point<w> p = get<w>(work, k);
        Point<8> turned = Point<8>{resized<8>(p.re), resized<8>(p.im)} * get<8>(plan.table, k) *
                          Point<8>{coarse[0] * factor, coarse[1] * factor} *
                          Point<8>{fine[k * x % 8], fine[k * x % 8 + 8]};
        write(to, k % columns * bands + k / columns, turned);
      }
    }
  };
  switch (plan.work / (8 * rows)) {
    case 8:
      transformColumnsOf(std::integral_constant<int, 8>{});
      break;
    case 4:
      transformColumnsOf(std::integral_constant<int, 4>{});
      break;
    default:
      transformColumnsOf(std::integral_constant<int, 2>{});
  }
  for (int64_t y = 0; y < rows; y++)
    transform(*plan.rows, direction, dst + y * columns, dst + y * columns, (char*)work);

  constexpr int64_t tile = 16;
  for (int64_t band = 0; band < bands; band++)
    for (int64_t y = 0; y < columns; y += tile)
      for (int64_t x = 0; x <= y; x += tile)
        for (int64_t i = y; i < y + tile; i++)
          for (int64_t j = x; j < std::min(x + tile, i); j++)
            std::swap(dst[(i * bands + band) * columns + j], dst[(j * bands + band) * columns + i]);
}

// The convolution that setChirp describes. It knows the forward transform only; the inverse one is its mirror image.
void transformChirp(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work) {
  int64_t n = plan.length, length = plan.rows->length;
  auto x = reinterpret_cast<Complex32f*>(work);
  char* rest = work + plan.work - plan.rows->work;
  multiply(src, plan.chirp, x, n);
  std::fill(x + n, x + length, Complex32f{});
  transform(*plan.rows, Forward, x, x, rest);
  multiply(x, plan.filter, x, length);
  transform(*plan.rows, Inverse, x, x, rest);
  multiply(x, plan.chirp, dst, n);
  scale(plan.scale[direction], &dst->re, 2 * n);
  if (direction == Inverse) std::reverse(dst + 1, dst + n);
}

// From the transform Z of n complex points to the spectrum X of the 2 n real ones in them, or back to 2 Z. The numbers
// k and n - k belong together: with w = exp(-2 pi i k / (2 n)), and a line for the conjugate,
//   X(k) = (Z(k) + Z_(n - k)) / 2 - i w  (Z(k) - Z_(n - k)) / 2      X_(n - k) = the same with a plus
//  2Z(k) =  X(k) + X_(n - k)      + i w_ (X(k) - X_(n - k))         2Z_(n - k) = the same with a minus
void split(const Roots& roots, Direction direction, Complex32f* x, int64_t n) {
  constexpr Vec<int, 16> mirrored{14, 12, 10, 8, 6, 4, 2, 0, 15, 13, 11, 9, 7, 5, 3, 1};
  constexpr Vec<int, 16> mirroredBack{7, 15, 6, 14, 5, 13, 4, 12, 3, 11, 2, 10, 1, 9, 0, 8};
  const float half = direction == Forward ? 0.5f : 1, sign = direction == Forward ? -half : half;
  const int64_t end = (n + 1) / 2;
  x[0] = {x[0].re + x[0].im, x[0].re - x[0].im};
  if (n % 2 == 0) x[n / 2] = {2 * half * x[n / 2].re, -2 * half * x[n / 2].im};
  for (int64_t k = 0; k < end; k += 8) {
    int64_t count = std::min<int64_t>(8, end - k);
    Lanes lanes = firstLanes(2 * count), mirror = lanes << (16 - 2 * count);
    if (k == 0) lanes &= ~Lanes(3), mirror &= firstLanes(14);
    Columns low{(char*)(x + k), 0, apart, together, lanes, lanes};
    Columns high{(char*)(x + n - k - 7), 0, mirrored, mirroredBack, mirror, mirror};
    Point<8> a = read<8>(low, 0), b = read<8>(high, 0);
    const float *coarse = roots.coarse + k / 1024 * 2, *fine = roots.fine + k % 1024 * 2;
    Point<8> w = Point<8>{load<8>(fine), load<8>(fine + 8)} * Point<8>{coarse[0], coarse[1]};
    Point<8> sum{(a.re + b.re) * half, (a.im - b.im) * half};
    Point<8> turned = Point<8>{a.re - b.re, a.im + b.im} * Point<8>{w.im * half, w.re * sign};
    write(low, 0, {sum.re + turned.re, sum.im + turned.im});
    write(high, 0, {sum.re - turned.re, turned.im - sum.im});
  }
}

}  // namespace

Columns Columns::exchanged() const {
  Columns c = *this;
  c.order = __builtin_shufflevector(order, order, 8, 9, 10, 11, 12, 13, 14, 15, 0, 1, 2, 3, 4, 5, 6, 7);
  c.back = back ^ 8;
  return c;
}

int64_t workBytes(const Plan& plan) { return plan.work + (plan.halved ? 0 : 8 * plan.length); }

void multiply(const Complex32f* a, const Complex32f* b, Complex32f* dst, int64_t n) {
  for (int64_t i = 0; i < n; i += 8) {
    Lanes lanes = firstLanes(2 * (n - i));
    Columns x = eightPoints(a + i, 0, Forward), y = eightPoints(b + i, 0, Forward),
            to = eightPoints(dst + i, 0, Forward);
    x.read = y.read = to.written = lanes;
    write(to, 0, read<8>(x, 0) * read<8>(y, 0));
  }
}

void scale(float factor, float* data, int64_t n) {
  if (factor == 1) return;
  for (int64_t i = 0; i < n; i++) data[i] = factor ? data[i] * factor : 0;
}

void transform(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work) {
  if (plan.chirp)
    transformChirp(plan, direction, src, dst, work);
  else if (plan.columns)
    transformSquare(plan, direction, src, dst, (float*)work);
  else
    transformLanes(plan, direction, src, dst, (float*)work);
}

void transformColumns(const Plan& plan, Direction direction, const Columns& src, const Columns& dst, char* work) {
  int used = __builtin_popcountll(dst.written) / 2;
  int64_t n = plan.length;
  if (!plan.rows && used > 4) {
    Columns from = direction == Forward ? src : src.exchanged(), to = direction == Forward ? dst : dst.exchanged();
    transformInWork<8>(plan, from, (float*)work);
    for (int64_t k = 0; k < n; k++) {
      Point<8> p = get<8>((float*)work, k);
      write(to, k, {p.re * plan.scale[direction], p.im * plan.scale[direction]});
    }
    return;
  }
  auto column = reinterpret_cast<Complex32f*>(work);
  for (int i = 0; i < 8; i++) {
    if (!(dst.written >> dst.order[i] & 1)) continue;
    auto part = [&](const Columns& c, int64_t k, int i) -> float& {
      return ((float*)(c.first + k * c.step))[c.order[i]];
    };
    for (int64_t k = 0; k < n; k++) column[k] = {part(src, k, i), part(src, k, i + 8)};
    transform(plan, direction, column, column, work + (8 * n + 63) / 64 * 64);
    for (int64_t k = 0; k < n; k++) part(dst, k, i) = column[k].re, part(dst, k, i + 8) = column[k].im;
  }
}

void realToSpectrum(const Plan& plan, Spectrum order, const float* src, float* dst, char* work) {
  int64_t n = plan.length;
  if (plan.halved) {
    auto x = reinterpret_cast<Complex32f*>(dst);
    transform(plan, Forward, reinterpret_cast<const Complex32f*>(src), x, work);
    split(plan.split, Forward, x, n);
    if (order == Packed) std::rotate(dst + 1, dst + 2, dst + 2 * n);
    return;
  }
  Complex32f small[64], *x = n > 64 ? reinterpret_cast<Complex32f*>(work + plan.work) : small;
  for (int64_t k = 0; k < n; k++) x[k] = {src[k], 0};
  transform(plan, Forward, x, x, work);
  dst[0] = x[0].re;
  if (n % 2 == 0) dst[order == Packed ? n - 1 : 1] = x[n / 2].re;
  float* pairs = dst + (n % 2 == 0 && order == EndsFirst ? 2 : 1);
  for (int64_t k = 1; 2 * k < n; k++) *pairs++ = x[k].re, *pairs++ = x[k].im;
}

void spectrumToReal(const Plan& plan, Spectrum order, const float* src, float* dst, char* work) {
  int64_t n = plan.length;
  if (plan.halved) {
    auto x = reinterpret_cast<Complex32f*>(dst);
    float last = src[2 * n - 1];
    std::memmove(dst + (order == Packed), src, (2 * n - (order == Packed)) * sizeof(float));
    if (order == Packed) dst[0] = dst[1], dst[1] = last;
    split(plan.split, Inverse, x, n);
    transform(plan, Inverse, x, x, work);
    return;
  }
  Complex32f small[64], *x = n > 64 ? reinterpret_cast<Complex32f*>(work + plan.work) : small;
  x[0] = {src[0], 0};
  if (n % 2 == 0) x[n / 2] = {src[order == Packed ? n - 1 : 1], 0};
  const float* pairs = src + (n % 2 == 0 && order == EndsFirst ? 2 : 1);
  for (int64_t k = 1; 2 * k < n; k++, pairs += 2) {
    x[k] = {pairs[0], pairs[1]};
    x[n - k] = {pairs[0], -pairs[1]};
  }
  transform(plan, Inverse, x, x, work);
  for (int64_t k = 0; k < n; k++) dst[k] = x[k].re;
}

}  // namespace olmi::fourier

// The engine behind every Fourier transform of the library.
//
// n points in a row are seen as an image of n / lanes rows and a few columns, the lanes. All columns are transformed at
// once, each in a lane of the vectors; then the lanes of each row are transposed and combined. So every step but the
// last takes its factors exp(-2 pi i j k / n) one number at a time, needs no shuffles, and serves rows of points and
// columns of images alike.
//
// The inverse transform is the forward one with real and imaginary parts exchanged on the way in and out.
#include "transform/fft.h"

#include <algorithm>

#include "core/shuffle.h"
#include "data/transpose.h"
#include "transform/butterfly.h"
#include "transform/plan.h"
#include "transform/points.h"

namespace olmi::fourier {
namespace {

// Where the points of a step go: into the work memory, or to an image.
template <int w>
struct ToWork {
  static constexpr bool combinesLanes = false;
  Image<float> rows;
  explicit ToWork(float* work) : rows{work, 8 * w} {}
  void operator()(float* row, Point<w> x) const { put<w>(row, x); }
};
// Calls f with the radix as a constant, or with 0 for a larger prime. Some radices only combine lanes.
template <bool combinesLanes, class F>
inline void withRadix(int radix, const F& f) {
  if (withOneOf<1, 2, 3, 4, 5, 7, 8, 11, 13, 16>(radix, f)) return;
  if constexpr (combinesLanes)
    if (withOneOf<6, 9, 10, 12, 14, 15>(radix, f)) return;
  f(std::integral_constant<int, 0>{});
}

// `count` transforms of `radix` points: number t takes every count-th row from number t on.
template <int w>
void gather(int radix, int64_t count, const float* roots, const Source& src, float* work) {
  withRadix<false>(radix, [&](auto r) {
    const Reader<w> read(src);
    const int64_t next = src.next;
    const ToWork<w> to(work);
    auto from = [=](int, const float* row) {
      // The next columns of an image, which its rows alone would not announce: the cache line behind those of the 16
      // floats here, wherever in a line they begin.
      __builtin_prefetch(Image{row, next}.row(1) + 31);
      return read(row);
    };
    for (int64_t t = 0; t < count; t++)
      step<r, Lane<w>>(radix, roots, {src.image.row(t), count * src.image.step}, from,
                       {to.rows.row(t * radix), to.rows.step}, to);
  });
}

// Combines `radix` transforms of s points each, which stand one behind the other, into one of radix * s.
template <int w, class To>
void combine(int radix, int64_t s, Factors factors, const float* work, To to) {
  withRadix<To::combinesLanes>(radix, [&](auto r) {
    const int width = factors.width;
    const float* f = factors.first + width - radix;
    for (int64_t k = 0; k < s; k++, f += 2 * width)
      step<r, Lane<w>>(
          radix, factors.roots, {work + 2 * w * k, 8 * w * s},
          [=](int j, const float* row) {
            Point<w> x = get<w>(row);
            return j ? x * Point<w>{f[j], f[j + width]} : x;
          },
          {to.rows.row(k), s * to.rows.step}, to);
  });
}

// `count` transforms of s points: number t takes every count-th row from number t on. Each is finished before the next
// begins, so that all but the last steps find their points in the nearest cache.
template <int w>
void transforms(int64_t count, int64_t s, Stages stages, const Source& src, float* work) {
  int radix = *stages.radices;
  if (radix == s) return gather<w>(radix, count, stages.factors(s).roots, src, work);
  for (int64_t t = 0; t < count; t++, work += 2 * w * s) {
    transforms<w>(radix, s / radix, stages.next(s),
                  {{src.image.row(t), count * src.image.step}, src.apart, src.lanes, src.next}, work);
    combine<w>(radix, s / radix, stages.factors(s), work, ToWork<w>(work));
  }
}

// Short transforms take one step, for which f knows their length. Says whether this was one.
template <class F>
bool inOneStep(int64_t length, const F& f) {
  return withOneOf<2, 4, 8, 16, 32>(length, f);
}

// The transforms of w columns of an image.
template <int w, class To>
void transformColumns(const Plan& plan, const Source& src, float* work, To to) {
  if constexpr (To::combinesLanes) {
    const auto columns = [&, read = Reader<w>(src)](auto n) {
      step<n, Lane<w>>(
          n, nullptr, src.image, [=](int, const float* row) { return read(row); }, to.rows, to);
    };
    if (inOneStep(plan.length, columns)) return;
  }
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  const float* roots = plan.table + 2 * plan.length;
  transforms<w>(lanes, s, {plan.radices + 1, roots + Stages::rootFloats(lanes)}, src, work);
  combine<w>(lanes, s, {plan.table, lanes, roots}, work, to);
}

// Calls f(width, first) for lanes in groups of 8, and of 4, 2 and 1 at the end.
template <class F>
[[gnu::always_inline]] inline void eachGroup(int lanes, F f) {
  int first = 0;
  for (; first + 8 <= lanes; first += 8) f(std::integral_constant<int, 8>{}, first);
  if (lanes & 4) f(std::integral_constant<int, 4>{}, first), first += 4;
  if (lanes & 2) f(std::integral_constant<int, 2>{}, first), first += 2;
  if (lanes & 1) f(std::integral_constant<int, 1>{}, first);
}

// Combines the lanes, transforms of s points each, into the result: eight points of every lane at a time, the last
// eight of them a second time if need be. Two rows, `next` bytes apart, take 8 lanes each.
template <int rows>
void combineLanes(int radix, int64_t s, const float* factors, const float* work, float scale, const int* together,
                  Complex32f* dst, int64_t next = 0) {
  const auto combine = [=](auto known, auto atOnce) {
    constexpr int r = known;
    const int lanes = r ? r : radix;
    const int64_t count = atOnce;
    const Lanes floats = firstLanes(2 * count);
    ToImage<8 * rows> to{{nullptr, 8 * s}, load<16>(together), floats | floats << 16, scale, next};
    for (int64_t i = 0; i < s; i += 8) {
      const int64_t k = std::min(i, s - count);
      Point<8 * rows> x[r ? r : largestRadix];
      eachGroup(lanes, [&](auto width, int first) {
        constexpr int w = width * rows;
        const float *points = work + 2 * (rows * s * first + w * k), *f = factors + 2 * lanes * k + first;
        Lane<8 * rows> re[8], im[8];
        for (int j = 0; j < 8; j++) {
          const int64_t at = j % count;
          const float* factor = f + 2 * lanes * at;
          Point<w> p = get<w>(points + 2 * w * at) *
                       Point<w>{repeated<rows>(load<width>(factor)), repeated<rows>(load<width>(factor + lanes))};
          re[j] = resized<8 * rows>(p.re), im[j] = resized<8 * rows>(p.im);
        }
        transposeSquare(re), transposeSquare(im);
        for (int j = 0; j < width; j++) x[first + j] = {re[j], im[j]};
      });
      if constexpr (r)
        butterfly<r>(x);
      else
        anyPrime(x, lanes, factors + 2 * lanes * s);
      to.rows.first = &dst[k].re;
      for (int j = 0; j < lanes; j++) to(to.rows.row(j), x[j]);
    }
  };
  if constexpr (rows == 2) return combine(std::integral_constant<int, 8>{}, std::integral_constant<int, 8>{});
  // Where the compiler knows how many points there are, it leaves out what the transposition would do for nothing.
  if (s >= 8) return withRadix<true>(radix, [=](auto r) { combine(r, std::integral_constant<int, 8>{}); });
  if (s == 4) return withRadix<true>(radix, [=](auto r) { combine(r, std::integral_constant<int, 4>{}); });
  if (s == 2) return withRadix<true>(radix, [=](auto r) { combine(r, std::integral_constant<int, 2>{}); });
  if (s == 1) return withRadix<true>(radix, [=](auto r) { combine(r, std::integral_constant<int, 1>{}); });
  withRadix<true>(radix, [=](auto r) { combine(r, int(s)); });
}

void combineSixteen(int64_t s, const float* factors, const float* work, float scale, const int* together,
                    Complex32f* dst) {
  const ToImage<16> to{{nullptr, 8 * s}, load<16>(together), allLanes, scale, 64};
  for (int64_t i = 0; i < s; i += 16) {
    const int64_t k = std::min(i, s - 16);
    Lane<16> re[16], im[16];
    for (int j = 0; j < 16; j++) {
      const Point<16> p = get<16>(work + 32 * (k + j)) * get<16>(factors + 32 * (k + j));
      re[j] = p.re, im[j] = p.im;
    }
    transpose(re), transpose(im);
    Point<16> x[16];
    for (int j = 0; j < 16; j++) x[j] = {re[j], im[j]};
    butterfly<16>(x);
    for (int j = 0; j < 16; j++) to(&dst[k + j * s].re, x[j]);
  }
}

// What is left to do within each lane.
Stages withinLanes(const Plan& plan) {
  return {plan.radices + 1, plan.table + 2 * plan.length + Stages::rootFloats(plan.radices[0])};
}

void transformLanes(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, float* work) {
  alignas(64) float small[128];
  if (!plan.work) work = small;
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  if (lanes == 16) {
    const Source columns{{&src->re, 128}, sideBySide.apart[direction], allLanes, 64};
    transforms<16>(1, s, withinLanes(plan), columns, work);
    return combineSixteen(s, plan.table, work, plan.scale[direction], sideBySide.together[direction], dst);
  }
  eachGroup(lanes, [&](auto width, int first) {
    Source columns{{&src[first].re, 8 * lanes}, sideBySide.apart[direction], firstLanes(2 * width)};
    transforms<width>(1, s, withinLanes(plan), columns, work + 2 * s * first);
  });
  combineLanes<1>(lanes, s, plan.table, work, plan.scale[direction], sideBySide.together[direction], dst);
}

// n = rows * columns points, with as many rows as columns or twice as many. The transforms of the columns go to the
// rows in such an order that, after those of the rows, pairs of points need only change places.
void transformSquare(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, float* work) {
  const int64_t rows = plan.columns->length, columns = plan.rows->length, bands = rows / columns;
  const Order together = load<16>(sideBySide.together[direction]);
  auto transformAll = [&](auto width) {
    constexpr int w = width;
    for (int64_t x = 0; x < columns; x += w) {
      Source from{{&src[x].re, 8 * columns}, sideBySide.apart[direction], firstLanes(2 * w)};
      transformColumns<w>(*plan.columns, from, work, ToWork<w>(work));
      for (int64_t k = 0; k < rows; k++) {
        const int64_t turn = k * x;  // of the first column; the table has the turns from there to the others
        const float* coarse = plan.between.coarse + turn / 1024 * 2;
        const float* fine = plan.between.fine + turn % 1024 / 8 * 16 + turn % 8;
        Point<w> p = get<w>(work + 2 * w * k);
        ToImage<8> to{{&dst[x].re, 8 * columns}, together, firstLanes(2 * w), plan.scale[direction]};
        to(to.rows.row(k % columns * bands + k / columns),
           Point<8>{resized<8>(p.re), resized<8>(p.im)} * get<8>(plan.table + 16 * k) *
               (Point<8>{coarse[0], coarse[1]} * Point<8>{fine[0], fine[8]}));
      }
    }
  };
  switch (plan.work / (8 * rows)) {
    case 8:
      transformAll(std::integral_constant<int, 8>{});
      break;
    case 4:
      transformAll(std::integral_constant<int, 4>{});
      break;
    default:
      transformAll(std::integral_constant<int, 2>{});
  }
  for (int64_t y = 0; y < rows; y++)
    transform(*plan.rows, direction, dst + y * columns, dst + y * columns, reinterpret_cast<char*>(work));

  for (int64_t band = 0; band < bands; band++)
    transposeInPlace({dst + band * columns, 8 * bands * columns}, columns, sizeof(Complex32f));
}

// The convolution that a plan with a chirp describes. It knows the forward transform only, whose mirror image is the
// inverse one.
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

// From Z / 2, Z being the transform of n complex points, to the spectrum X of the 2 n real ones in them; and from X to
// 2 Z. The numbers k and m = n - k belong together: with w = exp(-pi i k / n), and ' for the conjugate,
//     X(k) = (Z(k) + Z'(m)) / 2 - i w (Z(k) - Z'(m)) / 2,
//   2 Z(k) = X(k) + X'(m) + i w' (X(k) - X'(m)),
// and the conjugates of X(m) and 2 Z(m) differ in the second sign. The caller sees to k = 0, where both hold other
// things. In an image m stands in another row: then there are two, a step apart. `src` and `dst` may be one float
// apart, since numbers are read before those beside them are written.
template <int rows>
void split(const Roots& roots, Direction direction, int64_t n, Image<const float> src, Image<float> dst) {
  using Points = Lane<16>;  // 8 of them, the parts side by side
  constexpr Order backwards{14, 15, 12, 13, 10, 11, 8, 9, 6, 7, 4, 5, 2, 3, 0, 1};
  constexpr Order re{0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7}, im = re + 8;
  const Points conjugate = to<float>(1 - numbered<Order>() % 2 * 2);
  const Points sign = direction == Forward ? conjugate : -conjugate;
  const Image<const float> srcEnd{src.first + 2 * (n - 7), src.step};
  const Image<float> dstEnd{dst.first + 2 * (n - 7), dst.step};
  Complex32f middle[rows];
  for (int i = 0; i < rows; i++) middle[i] = {src.row(i)[n], src.row(i)[n + 1]};

  // The numbers from k on and those that belong to them: all 8, or some.
  struct Some {
    Lanes low, high;
  };
  struct Pairs {
    Points low[rows], high[rows];
  };
  auto readPairs = [=](int64_t k, auto... some) {
    Pairs p;
    unrolled<rows>([&](int i) {
      p.low[i] = load<16>(src.row(i) + 2 * k, some.low...);
      p.high[i] = pick(load<16>(srcEnd.row(rows - 1 - i) - 2 * k, some.high...), backwards);
    });
    return p;
  };
  auto writePairs = [=](int64_t k, const Pairs& p, auto... some) {
    Point<8> w = get<8>(roots.fine + k % 1024 * 2);
    if (k >= 1024) w = w * Point<8>{roots.coarse[k / 1024 * 2], roots.coarse[k / 1024 * 2 + 1]};
    const Points parts = __builtin_bit_cast(Points, Parts{w.re, w.im});
    const Points a = pick(parts, im), b = pick(parts, re) * sign;
    unrolled<rows>([&](int i) {
      const Points sum = fma(p.high[i], conjugate, p.low[i]), difference = fma(p.high[i], -conjugate, p.low[i]);
      const Points exchanged =
          __builtin_shufflevector(difference, difference, 1, 0, 3, 2, 5, 4, 7, 6, 9, 8, 11, 10, 13, 12, 15, 14);
      const Points turned = fma(difference, a, exchanged * b);
      store(dst.row(i) + 2 * k, sum + turned, some.low...);
      store(dstEnd.row(rows - 1 - i) - 2 * k, pick((sum - turned) * conjugate, backwards), some.high...);
    });
  };
  const int64_t end = (n + 1) / 2;
  auto some = [=](int64_t k) {
    const int64_t count = std::min<int64_t>(end - k, 8);
    const Lanes low = firstLanes(2 * count), high = low << (16 - 2 * count);
    return k ? Some{low, high} : Some{low & ~Lanes(3), high & firstLanes(14)};
  };
  const Pairs first = readPairs(0, some(0));
  Pairs next = end > 8 ? readPairs(8) : Pairs{};
  writePairs(0, first, some(0));
  int64_t k = 8;
  for (; k + 8 <= end; k += 8) {
    const Pairs p = next;
    next = readPairs(k + 8);
    writePairs(k, p);
  }
  if (k < end) writePairs(k, next, some(k));
  for (int i = 0; i < rows && n % 2 == 0; i++) {
    const Complex32f mirrored = middle[rows - 1 - i];
    dst.row(i)[n] = 2 * mirrored.re, dst.row(i)[n + 1] = -2 * mirrored.im;
  }
}

// Real vectors of odd length, and short ones, are transformed as complex ones.
Complex32f* complexPoints(const Plan& plan, Complex32f* few, char* work) {
  return plan.length <= 64 ? few : reinterpret_cast<Complex32f*>(work + plan.work);
}

}  // namespace

void transform(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work) {
  if (plan.chirp)
    transformChirp(plan, direction, src, dst, work);
  else if (plan.columns)
    transformSquare(plan, direction, src, dst, reinterpret_cast<float*>(work));
  else
    transformLanes(plan, direction, src, dst, reinterpret_cast<float*>(work));
}

// Short rows, 16 of them at a time, with a lane for each. Says whether they are short.
bool transformShortRows(const Plan& plan, Direction direction, int64_t height, Image<const Complex32f> src,
                        Image<Complex32f> dst) {
  return inOneStep(plan.length, [&](auto n) {
    alignas(64) float points[32 * n];
    constexpr int floats = std::min(2 * n, 16);
    const int exchanged = direction == Inverse;
    for (int64_t y = 0; y < height; y += 16) {
      const int64_t last = std::min<int64_t>(15, height - 1 - y);
      for (int k = 0; k < n; k += 8) {
        Lane<16> r[16];
        for (int i = 0; i < 16; i++)
          r[i] = load<16>(&src.row(y + std::min<int64_t>(i, last))[k].re, firstLanes(floats));
        transpose(r);
        for (int i = 0; i < floats; i++) store(points + 16 * (2 * k + (i ^ exchanged)), r[i]);
      }
      step<n, Lane<16>>(
          n, nullptr, {points, 128}, [](int, const float* p) { return get<16>(p); }, {points, 128},
          [](float* p, Point<16> x) { put<16>(p, x); });
      for (int k = 0; k < n; k += 8) {
        Lane<16> r[16] = {};
        for (int i = 0; i < floats; i++)
          r[i] = load<16>(points + 16 * (2 * k + (i ^ exchanged))) * plan.scale[direction];
        transpose(r);
        for (int i = 0; i <= last; i++) store(&dst.row(y + i)[k].re, r[i], firstLanes(floats));
      }
    }
  });
}

void transformRows(const Plan& plan, Direction direction, int64_t height, Image<const Complex32f> src,
                   Image<Complex32f> dst, char* work) {
  if (height > 2 && transformShortRows(plan, direction, height, src, dst)) return;
  int64_t y = 0;
  if (!plan.rows && plan.radices[0] == 8 && plan.length >= 64 && fitPairs(plan.length)) {
    alignas(64) float near[nearFloats];
    const int64_t s = plan.length / 8;
    for (; y + 2 <= height; y += 2) {
      const Source rows{{&src.row(y)->re, 64}, sideBySide.apart[direction], allLanes, src.step};
      transforms<16>(1, s, withinLanes(plan), rows, near);
      combineLanes<2>(8, s, plan.table, near, plan.scale[direction], sideBySide.together[direction], dst.row(y),
                      dst.step);
    }
  }
  for (; y < height; y++) transform(plan, direction, src.row(y), dst.row(y), work);
}

int groupsAtOnce(const Plan& plan) { return !plan.rows && 32 * plan.length <= nearFloats ? 2 : 1; }

void transformColumns(const Plan& plan, Direction direction, const Arrangement& arrangement, Lanes lanes, bool together,
                      Image<const float> src, Image<float> dst, char* work) {
  if (together && !plan.rows) {
    const Source from{src, arrangement.apart[direction], lanes, arrangement.bytes};
    const Order order = load<16>(arrangement.together[direction]);
    const float scale = plan.scale[direction];
    if (lanes >> 16 == 0)
      return transformColumns<8>(plan, from, reinterpret_cast<float*>(work), ToImage<8>{dst, order, lanes, scale});
    alignas(64) float near[nearFloats];
    return transformColumns<16>(plan, from, near, ToImage<16>{dst, order, lanes, scale, arrangement.bytes});
  }
  auto column = reinterpret_cast<Complex32f*>(work);
  for (int i = 0; i < 8; i++) {
    const int re = arrangement.apart[Forward][i], im = arrangement.apart[Forward][i + 8];
    if (re == im || !(lanes >> re & 1)) continue;
    for (int64_t k = 0; k < plan.length; k++) column[k] = {src.row(k)[re], src.row(k)[im]};
    transform(plan, direction, column, column, work + roundUp(8 * plan.length));
    for (int64_t k = 0; k < plan.length; k++) dst.row(k)[re] = column[k].re, dst.row(k)[im] = column[k].im;
  }
}

int64_t workBytes(const Plan& plan) { return plan.work + (plan.halved ? 0 : 8 * plan.length); }

// The spectrum of a halved plan's row, from its transform as complex points; and back.
static void pointsToSpectrum(const Plan& plan, Spectrum order, float* row) {
  const int64_t n = plan.length;
  const float re = row[0], im = row[1];
  split<1>(plan.split, Forward, n, {row, 0}, {order == Packed ? row - 1 : row, 0});
  row[0] = 2 * (re + im);
  row[order == Packed ? 2 * n - 1 : 1] = 2 * (re - im);
}
static void spectrumToPoints(const Plan& plan, Spectrum order, const float* src, float* dst) {
  const int64_t n = plan.length;
  const float first = src[0], last = src[order == Packed ? 2 * n - 1 : 1];
  split<1>(plan.split, Inverse, n, {order == Packed ? src - 1 : src, 0}, {dst, 0});
  dst[0] = first + last, dst[1] = first - last;
}

void realToSpectrum(const Plan& plan, Spectrum order, const float* src, float* dst, char* work) {
  const int64_t n = plan.length;
  if (plan.halved) {
    transform(plan, Forward, reinterpret_cast<const Complex32f*>(src), reinterpret_cast<Complex32f*>(dst), work);
    return pointsToSpectrum(plan, order, dst);
  }
  Complex32f few[64], *x = complexPoints(plan, few, work);
  for (int64_t k = 0; k < n; k++) x[k] = {src[k], 0};
  transform(plan, Forward, x, x, work);
  const bool even = n % 2 == 0;
  dst[0] = x[0].re;
  float* pairs = dst + 1 + (even && order == EndsFirst);
  for (int64_t k = 1; 2 * k < n; k++) *pairs++ = x[k].re, *pairs++ = x[k].im;
  if (even) dst[order == Packed ? n - 1 : 1] = x[n / 2].re;
}

void spectrumToReal(const Plan& plan, Spectrum order, const float* src, float* dst, char* work) {
  const int64_t n = plan.length;
  if (plan.halved) {
    auto x = reinterpret_cast<Complex32f*>(dst);
    spectrumToPoints(plan, order, src, dst);
    return transform(plan, Inverse, x, x, work);
  }
  Complex32f few[64], *x = complexPoints(plan, few, work);
  const bool even = n % 2 == 0;
  x[0] = {src[0], 0};
  const float* pairs = src + 1 + (even && order == EndsFirst);
  for (int64_t k = 1; 2 * k < n; k++, pairs += 2) {
    x[k] = {pairs[0], pairs[1]};
    x[n - k] = {pairs[0], -pairs[1]};
  }
  if (even) x[n / 2] = {src[order == Packed ? n - 1 : 1], 0};
  transform(plan, Inverse, x, x, work);
  for (int64_t k = 0; k < n; k++) dst[k] = x[k].re;
}

void transformReals(const Plan& plan, Direction direction, int64_t height, Image<float> image, char* work) {
  const Image<Complex32f> points{reinterpret_cast<Complex32f*>(image.first), image.step};
  for (int64_t y = 0; y < height && direction == Inverse; y++)
    spectrumToPoints(plan, Packed, image.row(y), image.row(y));
  transformRows(plan, direction, height, points, points, work);
  for (int64_t y = 0; y < height && direction == Forward; y++) pointsToSpectrum(plan, Packed, image.row(y));
}

bool isHalved(const Plan& plan) { return plan.halved; }

void splitImage(const Plan& plan, Direction direction, int64_t height, Image<const float> src, Image<float> dst,
                char* work) {
  const int64_t n = plan.length, last = 2 * n - 1;
  const bool forward = direction == Forward;
  const int from = !forward, to = forward;  // packed pairs begin one float earlier
  // The first complex column holds two real ones, whose sum and difference are the first and the last of the spectrum.
  // These are packed from top to bottom, so that their numbers change rows: they wait here for their new ones.
  auto ends = reinterpret_cast<Complex32f*>(work);
  for (int64_t y = 0; y < height && !forward; y++) {
    const float* row = src.row(y);
    ends[y] = {row[0] + row[last], row[0] - row[last]};
  }
  for (int64_t y = 0; 2 * y <= height; y++) {
    const int64_t mirror = y ? height - y : 0, re = y ? 2 * y - 1 : 0, im = 2 * y;
    const bool alone = y == mirror;  // then `split` does the same row twice, from numbers read before
    const float *row = src.row(y), *mirrorRow = src.row(mirror);
    const Complex32f p = forward ? Complex32f{row[0], row[1]} : ends[re];
    const Complex32f q = forward ? Complex32f{mirrorRow[0], mirrorRow[1]} : alone ? Complex32f{} : ends[im];
    split<2>(plan.split, direction, n, {row - from, (mirror - y) * src.step},
             {dst.row(y) - to, (mirror - y) * dst.step});
    if (forward) {
      ends[re] = {p.re + q.re, p.im + q.im};
      if (!alone) ends[im] = {p.im - q.im, q.re - p.re};
    } else {
      dst.row(y)[0] = p.re - q.im, dst.row(y)[1] = p.im + q.re;
      dst.row(mirror)[0] = p.re + q.im, dst.row(mirror)[1] = p.im - q.re;
    }
  }
  for (int64_t y = 0; y < height && forward; y++) {
    dst.row(y)[0] = ends[y].re + ends[y].im;
    dst.row(y)[last] = ends[y].re - ends[y].im;
  }
}

// Both images come as Z / 2, and 2 Z is wanted, as in `split`; k, m and ' are those from there. The spectrum of the
// points at even places is E = (Z(k) + Z'(m)) / 2, and O = (Z(k) - Z'(m)) / 2 is i times that of the odd ones. With F
// and P for the same of the taps, E becomes F E - exp(-2 pi i k / n) P O, and O becomes F O + P E: two odd places make
// an even one, in the next complex point.
void convolveHalved(const Plan& plan, int64_t height, Image<const float> other, Image<float> image) {
  const int64_t n = plan.length;
  const Order lane = numbered<Order>(), re = 2 * lane, together = lane / 2 + lane % 2 * 16;
  const Order reBackwards = 30 - re, togetherBackwards = 15 - lane / 2 + lane % 2 * 16;
  for (int64_t y = 0; 2 * y <= height; y++) {
    const int64_t mirror = y ? height - y : 0;
    float *const row = image.row(y), *const mirrorRow = image.row(mirror);
    const float *const taps = other.row(y), *const mirrorTaps = other.row(mirror);
    const int64_t end = y == mirror ? n / 2 + 1 : n;  // a row that belongs to itself is done after one half
    for (int64_t k = 0; k < end; k += 16) {
      // The 16 numbers up to m, of which the last is the first of the row for k = 0.
      const int64_t before = 2 * (n - k) - 30, last = 2 * ((n - k) % n) - 14;
      constexpr Lanes isLast = 0xc000, others = 0x3fff;
      const auto read = [=](const float* p) {
        const Lane<16> a = load<16>(p + 2 * k), b = load<16>(p + 2 * k + 16);
        return Point<16>{pick(a, b, re), pick(a, b, re + 1)};
      };
      const auto readConjugates = [=](const float* p) {
        const Lane<16> a = load<16>(p + before);
        const Lane<16> b = choose(isLast, load<16>(p + last, isLast), load<16>(p + before + 16, others));
        return Point<16>{pick(a, b, reBackwards), -pick(a, b, reBackwards + 1)};
      };
      const Point<16> z = read(row), zm = readConjugates(mirrorRow), h = read(taps), hm = readConjugates(mirrorTaps);

      // The plan has roots for half as many k, exp(-pi i k / n), in groups of 8.
      const int64_t r = k % (n / 2);
      const float* const fine = plan.split.fine + r % 1024 * 2;
      const Point<8> low = get<8>(fine), high = get<8>(fine + 16);
      Point<16> root{__builtin_bit_cast(Lane<16>, Parts{low.re, high.re}),
                     __builtin_bit_cast(Lane<16>, Parts{low.im, high.im})};
      if (r >= 1024) root = root * Point<16>{plan.split.coarse[r / 1024 * 2], plan.split.coarse[r / 1024 * 2 + 1]};
      const float sign = r == k ? -1 : 1;
      const Point<16> turn = root * Point<16>{root.re * sign, root.im * sign};

      const Point<16> e = z + zm, o = z - zm, f = h + hm, p = h - hm;
      const Point<16> even = f * e + turn * p * o, odd = f * o + p * e, sum = even + odd, difference = even - odd;
      const auto write = [](float* to, Point<16> x, Order places, Lanes lanes) {
        store(to, pick(x.re * 2, x.im * 2, places), lanes);
      };
      const Lanes floats = firstLanes(2 * (end - k));
      write(row + 2 * k, sum, together, floats);
      write(row + 2 * k + 16, sum, together + 8, floats >> 16);
      const Point<16> back{difference.re, -difference.im};
      const Lanes floatsBefore = end - k < 16 ? ~firstLanes(32 - 2 * (end - k)) : allLanes;
      write(mirrorRow + before, back, togetherBackwards, floatsBefore);
      write(mirrorRow + before + 16, back, togetherBackwards - 8, floatsBefore >> 16 & others);
      write(mirrorRow + last, back, togetherBackwards - 8, isLast);
    }
  }
}

void multiply(const Complex32f* a, const Complex32f* b, Complex32f* dst, int64_t n) {
  for (int64_t i = 0; i < n; i += 8) {
    const Lanes lanes = firstLanes(2 * (n - i));
    const Reader<8> read({{}, sideBySide.apart[Forward], lanes});
    const ToImage<8> write{{}, load<16>(sideBySide.together[Forward]), lanes, 1};
    write(&dst[i].re, read(&a[i].re) * read(&b[i].re));
  }
}

void scale(float factor, float* data, int64_t n) {
  if (factor == 1) return;
  for (int64_t i = 0; i < n; i++) data[i] = factor ? data[i] * factor : 0;
}

}  // namespace olmi::fourier

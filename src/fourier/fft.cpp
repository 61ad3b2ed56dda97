// The engine behind the Fourier transforms of the library: complex vectors, rows and columns.
//
// n points in a row are seen as an image of n / lanes rows and a few columns, the lanes. All columns are transformed at
// once, each in a lane of the vectors; then the lanes of each row are transposed and combined. So every step but the
// last takes its factors exp(-2 pi i j k / n) one number at a time, needs no shuffles, and serves rows of points and
// columns of images alike.
//
// The inverse transform is the forward one with real and imaginary parts exchanged on the way in and out.
#include "fourier/fft.h"

#include <algorithm>

#include "copy/transpose.h"
#include "core/shuffle.h"
#include "fourier/butterfly.h"
#include "fourier/plan.h"
#include "fourier/points.h"

namespace olmi::fourier {
namespace {

// Where the points of a step go if not ToImage.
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
void transformInLanes(int64_t count, int64_t s, Stages stages, const Source& src, float* work) {
  int radix = *stages.radices;
  if (radix == s) return gather<w>(radix, count, stages.factors(s).roots, src, work);
  for (int64_t t = 0; t < count; t++, work += 2 * w * s) {
    transformInLanes<w>(radix, s / radix, stages.next(s),
                        {{src.image.row(t), count * src.image.step}, src.apart, src.lanes, src.next}, work);
    combine<w>(radix, s / radix, stages.factors(s), work, ToWork<w>(work));
  }
}

// Short transforms take one step, for which f knows their length. Says whether this was one.
template <class F>
bool inOneStep(int64_t length, const F& f) {
  return withOneOf<2, 4, 8, 16, 32>(length, f);
}

// w columns of an image, one in each lane.
template <int w, class To>
void transformGroup(const Plan& plan, const Source& src, float* work, To to) {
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
  transformInLanes<w>(lanes, s, {plan.radices + 1, roots + Stages::rootFloats(lanes)}, src, work);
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

// The same for 16 lanes that fill a register, 16 points of each at a time.
void combineSixteenLanes(int64_t s, const float* factors, const float* work, float scale, const int* together,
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

[[gnu::noinline]] void transformByLanes(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst,
                                        float* work) {
  alignas(64) float small[128];
  if (!plan.work) work = small;
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  eachGroup(lanes, [&](auto width, int first) {
    Source columns{{&src[first].re, 8 * lanes}, sideBySide.apart[direction], firstLanes(2 * width)};
    transformInLanes<width>(1, s, withinLanes(plan), columns, work + 2 * s * first);
  });
  combineLanes<1>(lanes, s, plan.table, work, plan.scale[direction], sideBySide.together[direction], dst);
}

// 16 lanes fill a register.
bool hasSixteenLanes(const Plan& plan) { return plan.radices[0] == 16 && plan.length >= 256; }
[[gnu::noinline]] void transformBySixteenLanes(const Plan& plan, Direction direction, const Complex32f* src,
                                               Complex32f* dst, float* work) {
  const int64_t s = plan.length / 16;
  const Source columns{{&src->re, 128}, sideBySide.apart[direction], allLanes, 64};
  transformInLanes<16>(1, s, withinLanes(plan), columns, work);
  combineSixteenLanes(s, plan.table, work, plan.scale[direction], sideBySide.together[direction], dst);
}

// n = rows * columns points, with as many rows as columns or twice as many. The transforms of the columns go to the
// rows in such an order that, after those of the rows, pairs of points need only change places.
[[gnu::noinline]] void transformAsSquare(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst,
                                         float* work) {
  const int64_t rows = plan.columns->length, columns = plan.rows->length, bands = rows / columns;
  const Order together = load<16>(sideBySide.together[direction]);
  auto transformAll = [&](auto width) {
    constexpr int w = width;
    for (int64_t x = 0; x < columns; x += w) {
      Source from{{&src[x].re, 8 * columns}, sideBySide.apart[direction], firstLanes(2 * w)};
      transformGroup<w>(*plan.columns, from, work, ToWork<w>(work));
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
    transformVector(*plan.rows, direction, dst + y * columns, dst + y * columns, reinterpret_cast<char*>(work));

  for (int64_t band = 0; band < bands; band++)
    transposeInPlace({dst + band * columns, 8 * bands * columns}, columns, sizeof(Complex32f));
}

// The convolution that a plan with a chirp describes. It knows the forward transform only, whose mirror image is the
// inverse one.
[[gnu::noinline]] void transformByConvolution(const Plan& plan, Direction direction, const Complex32f* src,
                                              Complex32f* dst, char* work) {
  int64_t n = plan.length, length = plan.rows->length;
  auto x = reinterpret_cast<Complex32f*>(work);
  char* rest = work + plan.work - plan.rows->work;
  multiply(src, plan.chirp, x, n);
  std::fill(x + n, x + length, Complex32f{});
  transformVector(*plan.rows, Forward, x, x, rest);
  multiply(x, plan.filter, x, length);
  transformVector(*plan.rows, Inverse, x, x, rest);
  multiply(x, plan.chirp, dst, n);
  scale(plan.scale[direction], &dst->re, 2 * n);
  if (direction == Inverse) std::reverse(dst + 1, dst + n);
}

}  // namespace

void transformVector(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work) {
  if (plan.chirp)
    transformByConvolution(plan, direction, src, dst, work);
  else if (plan.columns)
    transformAsSquare(plan, direction, src, dst, reinterpret_cast<float*>(work));
  else if (hasSixteenLanes(plan))
    transformBySixteenLanes(plan, direction, src, dst, reinterpret_cast<float*>(work));
  else
    transformByLanes(plan, direction, src, dst, reinterpret_cast<float*>(work));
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
      transformInLanes<16>(1, s, withinLanes(plan), rows, near);
      combineLanes<2>(8, s, plan.table, near, plan.scale[direction], sideBySide.together[direction], dst.row(y),
                      dst.step);
    }
  }
  for (; y < height; y++) transformVector(plan, direction, src.row(y), dst.row(y), work);
}

int groupsAtOnce(const Plan& plan) { return !plan.rows && 32 * plan.length <= nearFloats ? 2 : 1; }

void transformColumnGroup(const Plan& plan, Direction direction, const Arrangement& arrangement, Lanes lanes,
                          bool together, Image<const float> src, Image<float> dst, char* work) {
  if (together && !plan.rows) {
    const Source from{src, arrangement.apart[direction], lanes, arrangement.bytes};
    const Order order = load<16>(arrangement.together[direction]);
    const float scale = plan.scale[direction];
    if (lanes >> 16 == 0)
      return transformGroup<8>(plan, from, reinterpret_cast<float*>(work), ToImage<8>{dst, order, lanes, scale});
    alignas(64) float near[nearFloats];
    return transformGroup<16>(plan, from, near, ToImage<16>{dst, order, lanes, scale, arrangement.bytes});
  }
  auto column = reinterpret_cast<Complex32f*>(work);
  for (int i = 0; i < 8; i++) {
    const int re = arrangement.apart[Forward][i], im = arrangement.apart[Forward][i + 8];
    if (re == im || !(lanes >> re & 1)) continue;
    for (int64_t k = 0; k < plan.length; k++) column[k] = {src.row(k)[re], src.row(k)[im]};
    transformVector(plan, direction, column, column, work + roundUp(8 * plan.length));
    for (int64_t k = 0; k < plan.length; k++) dst.row(k)[re] = column[k].re, dst.row(k)[im] = column[k].im;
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

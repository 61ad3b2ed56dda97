// Fourier transforms of complex vectors, and of the rows and columns of complex images.
//
// A vector of n points is seen as an image of n / lanes rows and a few columns, the lanes. All columns are transformed
// at once, each in a lane of the registers; the last step brings them together, after a transposition. So every other
// step uses one factor at a time for all lanes, needs no shuffles, and serves vectors and columns of images alike.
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

// Writes points to work memory, as ToImage does to an image.
template <int w>
struct ToWork {
  static constexpr bool combinesLanes = false;
  Image<float> rows;
  explicit ToWork(float* work) : rows{work, 8 * w} {}
  void operator()(float* row, Point<w> x) const { storePoint<w>(row, x); }
};

// Calls f with the radix as a constant, or with 0 for a larger prime. Some radices are for steps that combine lanes.
template <bool combinesLanes, class F>
inline void withRadix(int radix, const F& f) {
  if (withOneOf<1, 2, 3, 4, 5, 7, 8, 11, 13, 16>(radix, f)) return;
  if constexpr (combinesLanes)
    if (withOneOf<6, 9, 10, 12, 14, 15>(radix, f)) return;
  f(std::integral_constant<int, 0>{});
}

// The first step: `count` transforms of `radix` points. Number t takes every count-th row of the source from row t on.
template <int w>
void firstStep(int radix, int64_t count, const float* roots, const Source& src, float* work) {
  withRadix<false>(radix, [&](auto r) {
    const FromImage<w> read(src);
    const int64_t next = src.next;
    const ToWork<w> to(work);
    auto from = [=](int, const float* row) {
      // The next columns of an image, which its rows alone would not announce: the cache line behind those of the 16
      // floats here, wherever in a line they begin.
      __builtin_prefetch(Image{row, next}.row(1) + 31);
      return read(row);
    };
    for (int64_t t = 0; t < count; t++)
      transformPoints<r, Lane<w>>(radix, roots, {src.image.row(t), count * src.image.step}, from,
                                  {to.rows.row(t * radix), to.rows.step}, to);
  });
}

// The steps after it: combines `radix` transforms of s points each, which stand one behind the other, into one of
// radix * s points.
template <int w, class To>
void nextStep(int radix, int64_t s, Factors factors, const float* work, To to) {
  constexpr bool turnsAll = requires { To::turnsAll; };
  withRadix<To::combinesLanes>(radix, [&](auto r) {
    const int width = factors.width;
    const float* f = factors.first + width - radix;
    for (int64_t k = 0; k < s; k++, f += 2 * width)
      transformPoints<r, Lane<w>>(
          radix, factors.roots, {work + 2 * w * k, 8 * w * s},
          [=](int j, const float* row) {
            Point<w> x = loadPoint<w>(row);
            return j || turnsAll ? x * Point<w>{f[j], f[j + width]} : x;
          },
          {to.rows.row(k), s * to.rows.step}, to);
  });
}

// All steps of `count` transforms of s points: number t takes every count-th row of the source from row t on. Each is
// finished before the next begins, so that all but the last steps find their points in the nearest cache.
template <int w>
void transformInLanes(int64_t count, int64_t s, Stages stages, const Source& src, float* work) {
  int radix = *stages.radices;
  if (radix == s) return firstStep<w>(radix, count, stages.factors(s).roots, src, work);
  for (int64_t t = 0; t < count; t++, work += 2 * w * s) {
    transformInLanes<w>(radix, s / radix, stages.next(s),
                        {{src.image.row(t), count * src.image.step}, src.apart, src.lanes, src.next}, work);
    nextStep<w>(radix, s / radix, stages.factors(s), work, ToWork<w>(work));
  }
}

// The steps within each lane.
Stages withinLanes(const Plan& plan) {
  return {plan.radices + 1, plan.table() + 2 * plan.length + Stages::rootFloats(plan.radices[0])};
}

// Calls f with the length as a constant if it is one of those that take a single step. Says whether it was.
template <class F>
bool inOneStep(int64_t length, const F& f) {
  return withOneOf<2, 4, 8, 16, 32>(length, f);
}

// Transforms w columns of an image, one in each lane.
template <int w, class To>
void transformGroup(const Plan& plan, const Source& src, float* work, To to) {
  if constexpr (To::combinesLanes) {
    const auto columns = [&, read = FromImage<w>(src)](auto n) {
      transformPoints<n, Lane<w>>(
          n, nullptr, src.image, [=](int, const float* row) { return read(row); }, to.rows, to);
    };
    if (inOneStep(plan.length, columns)) return;
  }
  const int lanes = plan.radices[0];
  const int64_t s = plan.length / lanes;
  transformInLanes<w>(lanes, s, withinLanes(plan), src, work);
  nextStep<w>(lanes, s, {plan.table(), lanes, plan.table() + 2 * plan.length}, work, to);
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

// Reads eight points of `width` lanes and turns them by their factors. In work memory the lanes stand side by side; x
// has a register for each lane. Where there are fewer points, `count` of them, these come again and again.
template <int rows, int width>
[[gnu::always_inline]] inline void readLanes(int lanes, int64_t count, const float* points, const float* factors,
                                             Point<8 * rows>* x) {
  constexpr int w = width * rows;
  Lane<8 * rows> re[8], im[8];
  for (int j = 0; j < 8; j++) {
    const int64_t at = j % count;
    const float* factor = factors + 2 * lanes * at;
    const Point<w> p = loadPoint<w>(points + 2 * w * at) *
                       Point<w>{repeated<rows>(load<width>(factor)), repeated<rows>(load<width>(factor + lanes))};
    re[j] = resized<8 * rows>(p.re), im[j] = resized<8 * rows>(p.im);
  }
  transposeSquare(re), transposeSquare(im);
  for (int j = 0; j < width; j++) x[j] = {re[j], im[j]};
}

// The last step of a vector combines the lanes, transforms of s points each: eight points of every lane at a time, the
// last eight of them a second time if need be. Two rows, `next` bytes apart, take 8 lanes each.
template <int rows>
void combineLanes(const Plan& plan, Direction direction, int64_t s, const float* work, Complex32f* dst,
                  int64_t next = 0) {
  const int radix = plan.radices[0];
  const float *const factors = plan.table(), scale = plan.scale[direction];
  const int* const together = ofOneChannel.together[direction];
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
        readLanes<rows, width>(lanes, count, work + 2 * rows * (s * first + width * k), factors + 2 * lanes * k + first,
                               x + first);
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
  const auto withCount = [=](auto count) { withRadix<true>(radix, [=](auto r) { combine(r, count); }); };
  if (s >= 8) return withCount(std::integral_constant<int, 8>{});
  if (!withOneOf<1, 2, 4>(s, withCount)) withCount(int(s));
}

// As combineLanes, for 16 lanes that fill a register: 16 points of each at a time.
void combineSixteenLanes(const Plan& plan, Direction direction, const float* work, Complex32f* dst) {
  const int64_t s = plan.length / 16;
  const float* const factors = plan.table();
  const ToImage<16> to{{}, load<16>(ofOneChannel.together[direction]), allLanes, plan.scale[direction], 64};
  for (int64_t i = 0; i < s; i += 16) {
    const int64_t k = std::min(i, s - 16);
    Lane<16> re[16], im[16];
    for (int j = 0; j < 16; j++) {
      const Point<16> p = loadPoint<16>(work + 32 * (k + j)) * loadPoint<16>(factors + 32 * (k + j));
      re[j] = p.re, im[j] = p.im;
    }
    transpose(re), transpose(im);
    Point<16> x[16];
    for (int j = 0; j < 16; j++) x[j] = {re[j], im[j]};
    butterfly<16>(x);
    for (int j = 0; j < 16; j++) to(&dst[k + j * s].re, x[j]);
  }
}

[[gnu::noinline]] void transformByLanes(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst,
                                        float* work) {
  alignas(64) float small[128];
  if (!plan.work) work = small;
  int lanes = plan.radices[0];
  int64_t s = plan.length / lanes;
  eachGroup(lanes, [&](auto width, int first) {
    Source columns{{&src[first].re, 8 * lanes}, ofOneChannel.apart[direction], firstLanes(2 * width)};
    transformInLanes<width>(1, s, withinLanes(plan), columns, work + 2 * s * first);
  });
  combineLanes<1>(plan, direction, s, work, dst);
}

// Long vectors of 16 lanes, which fill a register.
bool hasSixteenLanes(const Plan& plan) { return plan.radices[0] == 16 && plan.length >= 256; }
[[gnu::noinline]] void transformBySixteenLanes(const Plan& plan, Direction direction, const Complex32f* src,
                                               Complex32f* dst, float* work) {
  const int64_t s = plan.length / 16;
  const Source columns{{&src->re, 128}, ofOneChannel.apart[direction], allLanes, 64};
  transformInLanes<16>(1, s, withinLanes(plan), columns, work);
  combineSixteenLanes(plan, direction, work, dst);
}

// n = rows * columns points, with as many rows as columns or twice as many. The transforms of the columns go to the
// rows in such an order that, after those of the rows, pairs of points need only change places.
[[gnu::noinline]] void transformAsSquare(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst,
                                         float* work) {
  const int64_t rows = plan.columns->length, columns = plan.rows->length, bands = rows / columns;
  const Order together = load<16>(ofOneChannel.together[direction]);
  auto transformAll = [&](auto width) {
    constexpr int w = width;
    for (int64_t x = 0; x < columns; x += w) {
      Source from{{&src[x].re, 8 * columns}, ofOneChannel.apart[direction], firstLanes(2 * w)};
      transformGroup<w>(*plan.columns, from, work, ToWork<w>(work));
      for (int64_t k = 0; k < rows; k++) {
        const int64_t turn = k * x;  // of the first column; the table has the turns from there to the others
        const float* coarse = plan.between.coarse + turn / 1024 * 2;
        const float* fine = plan.between.fine + turn % 1024 / 8 * 16 + turn % 8;
        Point<w> p = loadPoint<w>(work + 2 * w * k);
        ToImage<8> to{{&dst[x].re, 8 * columns}, together, firstLanes(2 * w), plan.scale[direction]};
        to(to.rows.row(k % columns * bands + k / columns),
           Point<8>{resized<8>(p.re), resized<8>(p.im)} * loadPoint<8>(plan.table() + 16 * k) *
               (Point<8>{coarse[0], coarse[1]} * Point<8>{fine[0], fine[8]}));
      }
    }
  };
  if (!withOneOf<4, 8>(plan.work / (8 * rows), transformAll)) transformAll(std::integral_constant<int, 2>{});
  for (int64_t y = 0; y < rows; y++)
    transformVector(*plan.rows, direction, dst + y * columns, dst + y * columns, reinterpret_cast<char*>(work));

  for (int64_t band = 0; band < bands; band++)
    transposeInPlace({dst + band * columns, 8 * bands * columns}, columns, sizeof(Complex32f));
}

// The convolution that a plan with a chirp describes. It knows the forward transform only, whose mirror image is the
// inverse one.
[[gnu::noinline]] void transformByConvolution(const Plan& plan, Direction direction, const Complex32f* src,
                                              Complex32f* dst, char* work) {
  int64_t n = plan.length, length = plan.convolution->length;
  auto x = reinterpret_cast<Complex32f*>(work);
  char* rest = work + plan.work - plan.convolution->work;
  multiply(src, plan.chirp, x, n);
  std::fill(x + n, x + length, Complex32f{});
  transformVector(*plan.convolution, Forward, x, x, rest);
  multiply(x, plan.filter, x, length);
  transformVector(*plan.convolution, Inverse, x, x, rest);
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

// Writes the points of 16 vectors, scaled: the real parts, and the imaginary ones `next` bytes further on. The last
// step of a single vector turns the first lane, too, by nothing: that may change the sign of a zero.
struct ToVectors {
  static constexpr bool combinesLanes = true, turnsAll = true;
  Image<float> rows;
  int64_t next;
  float scale;
  void operator()(float* row, Point<16> x) const {
    store(row, x.re * scale), store(Image{row, next}.row(1), x.im * scale);
  }
};
void transformSixteen(const Plan& plan, Direction direction, float* points, float* work) {
  const int lanes = plan.radices[0];
  const int64_t s = plan.length / lanes, next = direction == Forward ? 64 : -64;
  const Image<float> first{direction == Forward ? points : points + 16, 128};
  transformInLanes<16>(lanes, s, withinLanes(plan), {first, nullptr, allLanes, next}, work);
  nextStep<16>(lanes, s, {plan.table(), lanes, plan.table() + 2 * plan.length}, work,
               ToVectors{first, next, plan.scale[direction]});
}

// Short rows, 16 of them at a time, with a lane for each. Says whether they are short.
static bool transformShortRows(const Plan& plan, Direction direction, int64_t height, Image<const Complex32f> src,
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
      transformPoints<n, Lane<16>>(
          n, nullptr, {points, 128}, [](int, const float* p) { return loadPoint<16>(p); }, {points, 128},
          [](float* p, Point<16> x) { storePoint<16>(p, x); });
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

// Two rows at a time, if they are short enough. Returns how many rows it has transformed. Not inlined: long rows take
// much of the stack by themselves.
[[gnu::noinline]] static int64_t transformPairs(const Plan& plan, Direction direction, int64_t height,
                                                Image<const Complex32f> src, Image<Complex32f> dst) {
  if (plan.radices[0] != 8 || plan.length < 64 || !fitPairs(plan.length)) return 0;
  alignas(64) float near[nearFloats];
  const int64_t s = plan.length / 8;
  int64_t y = 0;
  for (; y + 2 <= height; y += 2) {
    const Source rows{{&src.row(y)->re, 64}, ofOneChannel.apart[direction], allLanes, src.step};
    transformInLanes<16>(1, s, withinLanes(plan), rows, near);
    combineLanes<2>(plan, direction, s, near, dst.row(y), dst.step);
  }
  return y;
}

void transformRows(const Plan& plan, Direction direction, int64_t height, Image<const Complex32f> src,
                   Image<Complex32f> dst, char* work) {
  if (height > 2 && transformShortRows(plan, direction, height, src, dst)) return;
  for (int64_t y = transformPairs(plan, direction, height, src, dst); y < height; y++)
    transformVector(plan, direction, src.row(y), dst.row(y), work);
}

int groupsAtOnce(const Plan& plan) { return plan.hasLanes() && 32 * plan.length <= nearFloats ? 2 : 1; }

void transformColumnGroup(const Plan& plan, Direction direction, const Arrangement& arrangement, Lanes lanes,
                          bool together, Image<const float> src, Image<float> dst, char* work) {
  if (together && plan.hasLanes()) {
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
    const FromImage<8> read({{}, ofOneChannel.apart[Forward], lanes});
    const ToImage<8> write{{}, load<16>(ofOneChannel.together[Forward]), lanes, 1};
    write(&dst[i].re, read(&a[i].re) * read(&b[i].re));
  }
}

void scale(float factor, float* data, int64_t n) {
  if (factor == 1) return;
  for (int64_t i = 0; i < n; i++) data[i] = factor ? data[i] * factor : 0;
}

}  // namespace olmi::fourier

// Spectra of real vectors and images. A real vector of even length is transformed as half as many complex points, its
// numbers at even and at odd places: their spectra are then told apart, since each has a symmetry of its own.
#include <algorithm>

#include "fourier/fft.h"
#include "fourier/plan.h"
#include "fourier/points.h"

namespace olmi::fourier {
namespace {

// The roots for w numbers from k on, a multiple of w.
template <int w>
inline Point<w> rootsFrom(const Roots& roots, int64_t k) {
  const float* const fine = roots.fine + k % 1024 * 2;
  Point<w> result;
  if constexpr (w == 8) {
    result = loadPoint<8>(fine);
  } else {
    const Point<8> low = loadPoint<8>(fine), high = loadPoint<8>(fine + 16);
    result = {sideBySide(low.re, high.re), sideBySide(low.im, high.im)};
  }
  if (k >= 1024) result = result * Point<w>{roots.coarse[k / 1024 * 2], roots.coarse[k / 1024 * 2 + 1]};
  return result;
}

// Turns Z / 2, Z being the transform of n complex points, into the spectrum X of the 2 n real ones in them; and X into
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
    const Point<8> w = rootsFrom<8>(roots, k);
    const Points parts = sideBySide(w.re, w.im);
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

// Memory for real vectors that are transformed as complex ones: those of odd length, and short ones.
Complex32f* complexPoints(const Plan& plan, Complex32f* few, char* work) {
  return plan.length <= 64 ? few : reinterpret_cast<Complex32f*>(work + plan.work);
}

// The spectrum of a halved plan's row, from its transform as complex points; and back.
void pointsToSpectrum(const Plan& plan, Spectrum order, float* row) {
  const int64_t n = plan.length;
  const float re = row[0], im = row[1];
  split<1>(plan.split, Forward, n, {row, 0}, {order == Packed ? row - 1 : row, 0});
  row[0] = 2 * (re + im);
  row[order == Packed ? 2 * n - 1 : 1] = 2 * (re - im);
}
void spectrumToPoints(const Plan& plan, Spectrum order, const float* src, float* dst) {
  const int64_t n = plan.length;
  const float first = src[0], last = src[order == Packed ? 2 * n - 1 : 1];
  split<1>(plan.split, Inverse, n, {order == Packed ? src - 1 : src, 0}, {dst, 0});
  dst[0] = first + last, dst[1] = first - last;
}

}  // namespace

int64_t workBytes(const Plan& plan) { return plan.work + (plan.halved ? 0 : 8 * plan.length); }

void realToSpectrum(const Plan& plan, Spectrum order, const float* src, float* dst, char* work) {
  const int64_t n = plan.length;
  if (plan.halved) {
    transformVector(plan, Forward, reinterpret_cast<const Complex32f*>(src), reinterpret_cast<Complex32f*>(dst), work);
    return pointsToSpectrum(plan, order, dst);
  }
  Complex32f few[64], *x = complexPoints(plan, few, work);
  for (int64_t k = 0; k < n; k++) x[k] = {src[k], 0};
  transformVector(plan, Forward, x, x, work);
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
    return transformVector(plan, Inverse, x, x, work);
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
  transformVector(plan, Inverse, x, x, work);
  for (int64_t k = 0; k < n; k++) dst[k] = x[k].re;
}

// Steps of many points would take too much of the stack.
bool takesSixteen(const Plan& plan) {
  return plan.halved && plan.hasLanes() && std::ranges::all_of(plan.radices, [](int r) { return r <= 16; });
}

void transformSixteenReals(const Plan& plan, Direction direction, float* x, float* work) {
  const int64_t n = plan.length;
  const Roots roots = plan.split;
  const auto point = [=](int64_t k) { return x + 32 * k; };
  // As in `split`.
  const auto splitAll = [&] {
    const float sign = direction == Forward ? 1 : -1;
    for (int64_t k = 1; 2 * k < n; k++) {
      const Point<16> low = loadPoint<16>(point(k)), high = loadPoint<16>(point(n - k));
      const float* const root = roots.fine + k / 8 * 16 + k % 8;
      const Lane<16> re = root[0] * sign, im = root[8];
      const Point<16> sum{low.re + high.re, low.im - high.im}, difference{low.re - high.re, low.im + high.im};
      const Point<16> turned{fma(difference.re, im, difference.im * re), fma(difference.im, im, difference.re * -re)};
      storePoint<16>(point(k), sum + turned);
      storePoint<16>(point(n - k), {sum.re - turned.re, -(sum.im - turned.im)});
    }
    if (n % 2 == 0) {
      const Point<16> middle = loadPoint<16>(point(n / 2));
      storePoint<16>(point(n / 2), {2 * middle.re, -2 * middle.im});
    }
    const Point<16> ends = loadPoint<16>(x);
    const float scale = direction == Forward ? 2 : 1;
    storePoint<16>(x, {scale * (ends.re + ends.im), scale * (ends.re - ends.im)});
  };
  if (direction == Inverse) splitAll();
  transformSixteen(plan, direction, x, work);
  if (direction == Forward) splitAll();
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
  const Roots roots = plan.split;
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

      // The plan has roots for half as many k, exp(-pi i k / n).
      const int64_t r = k % (n / 2);
      const Point<16> root = rootsFrom<16>(roots, r);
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

}  // namespace olmi::fourier

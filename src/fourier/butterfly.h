// Discrete Fourier transforms of a few points, one in every lane: all points of a transform stand in registers.
#pragma once

#include <utility>

#include "core/math.h"

namespace olmi::fourier {

inline constexpr int largestRadix = 149;

template <class V>
struct Complex {
  V re, im;
};

// cos(2 pi k / n). The angle is brought below an eighth of a turn in whole numbers, so that large k lose nothing.
constexpr double cosine(int64_t k, int64_t n) {
  k = k < 0 ? -k % n : k % n;
  if (2 * k > n) k = n - k;
  if (4 * k > n) return -cosine(n - 2 * k, 2 * n);
  bool complement = 8 * k > n;  // the sine of what is missing to a quarter turn
  double x = 2 * 3.14159265358979323846 * (complement ? double(n - 4 * k) / 4 : double(k)) / double(n);
  double sum = 0, term = complement ? x : 1;
  for (int i = complement ? 2 : 1; i < 22; i += 2) {
    sum += term;
    term *= -x * x / (i * (i + 1));
  }
  return sum;
}
constexpr double sine(int64_t k, int64_t n) { return cosine(4 * k - n, 4 * n); }

template <class V>
inline Complex<V> operator+(Complex<V> a, Complex<V> b) {
  return {a.re + b.re, a.im + b.im};
}
template <class V>
inline Complex<V> operator-(Complex<V> a, Complex<V> b) {
  return {a.re - b.re, a.im - b.im};
}
template <class V>
inline Complex<V> operator*(Complex<V> a, Complex<V> w) {
  return {fma(a.re, w.re, -(a.im * w.im)), fma(a.im, w.re, a.re * w.im)};
}
// a + c * b for a real c.
template <class V>
inline Complex<V> addTimes(Complex<V> a, V c, Complex<V> b) {
  return {fma(c, b.re, a.re), fma(c, b.im, a.im)};
}

// a * exp(-2 pi i k / n).
template <int k, int n, class V>
[[gnu::always_inline]] inline Complex<V> turned(Complex<V> a) {
  constexpr float half = cosine(1, 8), c = cosine(k, n), s = sine(k, n);
  if constexpr (k == 0) return a;
  if constexpr (4 * k == n) return {a.im, -a.re};
  if constexpr (8 * k == n) return {(a.re + a.im) * V(half), (a.im - a.re) * V(half)};
  if constexpr (8 * k == 3 * n) return {(a.im - a.re) * V(half), (a.re + a.im) * V(-half)};
  // Some factors are far from any float. Every transform would carry the same error, so they take a second one.
  constexpr double cRest = cosine(k, n) - c, sRest = sine(k, n) - s, much = 2e-8;
  V re = a.im * s, im = a.re * -s;
  if constexpr (sRest > much || sRest < -much) re = fma(a.im, V(sRest), re), im = fma(a.re, V(-sRest), im);
  if constexpr (cRest > much || cRest < -much) re = fma(a.re, V(cRest), re), im = fma(a.im, V(cRest), im);
  return {fma(a.re, V(c), re), fma(a.im, V(c), im)};
}

template <int n, class V>
[[gnu::always_inline]] inline void butterfly(Complex<V>* x);

// n = a * b points: b transforms of a points, turned, then a transforms of b points.
template <int a, int b, class V>
[[gnu::always_inline]] inline void composite(Complex<V>* x) {
  Complex<V> part[b][a];
  unrolled<b>([&](auto j) {
    unrolled<a>([&](auto i) { part[j][i] = x[i * b + j]; });
    butterfly<a>(part[j]);
  });
  unrolled<a>([&](auto k) {
    Complex<V> y[b];
    unrolled<b>([&](auto j) { y[j] = turned<j * k, a * b>(part[j][k]); });
    butterfly<b>(y);
    unrolled<b>([&](auto i) { x[k + a * i] = y[i]; });
  });
}

// The points j and n - j of an odd prime n share their cosines and, but for the sign, their sines.
template <class V>
inline void setMirrored(Complex<V>* x, int k, int n, Complex<V> cosines, Complex<V> sines) {
  x[k] = {cosines.re + sines.im, cosines.im - sines.re};
  x[n - k] = {cosines.re - sines.im, cosines.im + sines.re};
}

template <int n, class V>
[[gnu::always_inline]] inline void prime(Complex<V>* x) {
  constexpr int h = n / 2;
  Complex<V> first = x[0], sum[h], difference[h];
  for (int j = 0; j < h; j++) sum[j] = x[j + 1] + x[n - 1 - j], difference[j] = x[j + 1] - x[n - 1 - j];
  for (int j = 0; j < h; j++) x[0] = x[0] + sum[j];
  unrolled<h>([&](auto k) {
    Complex<V> cosines = first, sines{};
    unrolled<h>([&](auto j) {
      constexpr float c = cosine((j + 1) * (k + 1), n), s = sine((j + 1) * (k + 1), n);
      cosines = addTimes(cosines, V(c), sum[j]);
      sines =
          j == 0 ? Complex<V>{V(s) * difference[j].re, V(s) * difference[j].im} : addTimes(sines, V(s), difference[j]);
    });
    setMirrored(x, k + 1, n, cosines, sines);
  });
}

// The same for any odd prime, with its roots exp(-2 pi i k / n).
template <class V>
inline void anyPrime(Complex<V>* x, int n, const float* roots) {
  const int h = n / 2;
  Complex<V> first = x[0], sum[largestRadix / 2], difference[largestRadix / 2];
  for (int j = 0; j < h; j++) sum[j] = x[j + 1] + x[n - 1 - j], difference[j] = x[j + 1] - x[n - 1 - j];
  for (int j = 0; j < h; j++) x[0] = x[0] + sum[j];
  for (int k = 1; k <= h; k++) {
    Complex<V> cosines = first, sines{};
    for (int j = 0, turn = k; j < h; j++, turn += turn + k < n ? k : k - n) {
      cosines = addTimes(cosines, V(roots[2 * turn]), sum[j]);
      sines = addTimes(sines, V(-roots[2 * turn + 1]), difference[j]);
    }
    setMirrored(x, k, n, cosines, sines);
  }
}

// The transform of n points in place: x[k] becomes the sum of x[j] * exp(-2 pi i j k / n).
template <int n, class V>
[[gnu::always_inline]] inline void butterfly(Complex<V>* x) {
  if constexpr (n == 1)
    return;
  else if constexpr (n == 2) {
    Complex<V> a = x[0], b = x[1];
    x[0] = a + b, x[1] = a - b;
  } else if constexpr (n == 4)
    composite<2, 2>(x);
  else if constexpr (n == 8)
    composite<4, 2>(x);
  else if constexpr (n % 4 == 0)
    composite<4, n / 4>(x);
  else if constexpr (n % 2 == 0)
    composite<n / 2, 2>(x);
  else if constexpr (n % 3 == 0 && n > 3)
    composite<n / 3, 3>(x);
  else
    prime<n>(x);
}

}  // namespace olmi::fourier

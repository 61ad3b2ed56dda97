// Discrete Fourier transforms of a few points, one in every lane: all points of a transform stand in registers.
#pragma once

#include <utility>

#include "core/vec.h"

// The undefined-behaviour sanitizer would keep all points in memory, and take minutes to compile what works on them.
#pragma clang attribute push(__attribute__((no_sanitize("undefined"))), apply_to = function)

namespace olmi::fourier {

inline constexpr int largestRadix = 149;

template <class V>
struct Complex {
  V re, im;
};

// cos(2 pi k / n). The angle is brought below an eighth of a turn in whole numbers, so that no digit is lost for large
// k.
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

// f(0), f(1) ... f(n - 1), each with its number known to the compiler.
template <int n, class F>
[[gnu::always_inline]] inline void unrolled(F f) {
  [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
    (f(std::integral_constant<int, i>{}), ...);
  }
  (std::make_integer_sequence<int, n>{});
}

template <class V>
inline Complex<V> operator*(Complex<V> a, Complex<V> w) {
  return {fma(a.re, w.re, -(a.im * w.im)), fma(a.im, w.re, a.re * w.im)};
}

// a * exp(-2 pi i k / n).
template <int k, int n, class V>
[[gnu::always_inline]] inline Complex<V> turned(Complex<V> a) {
  constexpr float half = cosine(1, 8), c = cosine(k, n), s = sine(k, n);
  if constexpr (k == 0) return a;
  if constexpr (4 * k == n) return {a.im, -a.re};
  if constexpr (8 * k == n) return {(a.re + a.im) * V(half), (a.im - a.re) * V(half)};
  if constexpr (8 * k == 3 * n) return {(a.im - a.re) * V(half), (a.re + a.im) * V(-half)};
  return a * Complex<V>{V(c), V(-s)};
}

template <int n, class V>
[[gnu::always_inline]] inline void butterfly(Complex<V>* x);

// n = a * b points: b transforms of a points, turned, then a transforms of b points.
template <int a, int b, class V>
[[gnu::always_inline]] inline void composite(Complex<V>* x) {
  Complex<V> part[b][a];
  unrolled<b>([&](auto j) __attribute__((always_inline)) {
    unrolled<a>([&](auto i) __attribute__((always_inline)) { part[j][i] = x[i * b + j]; });
    butterfly<a>(part[j]);
  });
  unrolled<a>([&](auto k) __attribute__((always_inline)) {
    Complex<V> y[b];
    unrolled<b>([&](auto j) __attribute__((always_inline)) { y[j] = turned<j * k, a * b>(part[j][k]); });
    butterfly<b>(y);
    unrolled<b>([&](auto i) __attribute__((always_inline)) { x[k + a * i] = y[i]; });
  });
}

// An odd prime: the points j and n - j share their cosines and, but for the sign, their sines.
template <int n, class V>
[[gnu::always_inline]] inline void prime(Complex<V>* x) {
  constexpr int h = n / 2;
  Complex<V> sum[h + 1], difference[h + 1], first = x[0];
  for (int j = 1; j <= h; j++) {
    sum[j] = {x[j].re + x[n - j].re, x[j].im + x[n - j].im};
    difference[j] = {x[j].re - x[n - j].re, x[j].im - x[n - j].im};
  }
  Complex<V> total = sum[1];
  for (int j = 2; j <= h; j++) total = {total.re + sum[j].re, total.im + sum[j].im};
  x[0] = {total.re + first.re, total.im + first.im};
  unrolled<h>([&](auto i) __attribute__((always_inline)) {
    constexpr int k = i + 1;
    Complex<V> even = first, odd{};
    unrolled<h>([&](auto m) __attribute__((always_inline)) {
      constexpr int j = h - m;
      constexpr float c = float(cosine(j * k, n)), s = float(sine(j * k, n));
      even = {fma(V(c), sum[j].re, even.re), fma(V(c), sum[j].im, even.im)};
      odd = m == 0 ? Complex<V>{V(s) * difference[j].re, V(s) * difference[j].im}
                   : Complex<V>{fma(V(s), difference[j].re, odd.re), fma(V(s), difference[j].im, odd.im)};
    });
    x[k] = {even.re + odd.im, even.im - odd.re};
    x[n - k] = {even.re - odd.im, even.im + odd.re};
  });
}

// Any odd prime, with the n roots exp(-2 pi i k / n).
template <class V>
inline void anyPrime(Complex<V>* x, int n, const float* roots) {
  Complex<V> sum[largestRadix / 2 + 1], difference[largestRadix / 2 + 1], first = x[0];
  for (int j = 1; j <= n / 2; j++) {
    sum[j] = {x[j].re + x[n - j].re, x[j].im + x[n - j].im};
    difference[j] = {x[j].re - x[n - j].re, x[j].im - x[n - j].im};
    x[0] = {x[0].re + sum[j].re, x[0].im + sum[j].im};
  }
  for (int k = 1; k <= n / 2; k++) {
    Complex<V> even = first, odd{};
    for (int j = 1, turn = k; j <= n / 2; j++, turn += turn + k < n ? k : k - n) {
      V c = roots[2 * turn], s = roots[2 * turn + 1];
      even = {fma(c, sum[j].re, even.re), fma(c, sum[j].im, even.im)};
      odd = {fma(s, difference[j].re, odd.re), fma(s, difference[j].im, odd.im)};
    }
    x[k] = {even.re - odd.im, even.im + odd.re};
    x[n - k] = {even.re + odd.im, even.im - odd.re};
  }
}

// The transform of n points in place: x[k] becomes the sum of x[j] * exp(-2 pi i j k / n).
template <int n, class V>
[[gnu::always_inline]] inline void butterfly(Complex<V>* x) {
  if constexpr (n == 1)
    return;
  else if constexpr (n == 2) {
    Complex<V> a = x[0], b = x[1];
    x[0] = {a.re + b.re, a.im + b.im};
    x[1] = {a.re - b.re, a.im - b.im};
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

#pragma clang attribute pop

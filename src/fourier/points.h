// Complex points, many at a time: in registers, in work memory and in images.
#pragma once

#include "core/shuffle.h"
#include "fourier/butterfly.h"
#include "fourier/fft.h"

namespace olmi::fourier {

// A point of w transforms, one in each lane: its real or its imaginary parts, and both.
template <int w>
using Lane = Vec<float, w>;
template <int w>
using Point = Complex<Lane<w>>;
using Order = Vec<int, 16>;

// The first lanes of a vector, or a longer one whose further lanes hold anything.
template <int w, class V>
inline Lane<w> resized(V v) {
  Lane<w> result;
  __builtin_memcpy(&result, &v, sizeof v < sizeof result ? sizeof v : sizeof result);
  return result;
}

template <int times, class V>
inline auto repeated(V v) {
  struct {
    V v[times];
  } all;
  for (V& one : all.v) one = v;
  return __builtin_bit_cast(Lane<times * laneCount<V>>, all);
}

inline Lane<16> sideBySide(Lane<8> a, Lane<8> b) { return __builtin_bit_cast(Lane<16>, Halves<Lane<16>>{a, b}); }

// In work memory the real parts of a point come first.
template <int w>
inline Point<w> loadPoint(const float* p) {
  return {load<w>(p), load<w>(p + w)};
}
template <int w>
inline void storePoint(float* p, Point<w> x) {
  store(p, x.re);
  store(p + w, x.im);
}

// In an image or a vector up to 8 points stand in 16 floats, those chosen in `lanes`, in one of the orders `apart` of
// an Arrangement. Vectors of 16 lanes hold two such groups, `next` bytes apart: neighbours in a row, or from two rows.
// Without an order there are 16 real parts and, `next` bytes further on, the imaginary ones.
struct Source {
  Image<const float> image;
  const int* apart;
  Lanes lanes;
  int64_t next = 0;
};
inline constexpr Arrangement ofOneChannel(1);

// Reads the points at p from such a source; its image doesn't count.
template <int w>
class FromImage {
 public:
  explicit FromImage(const Source& s) : apart_(load<16>(s.apart)), lanes_(s.lanes) {}
  Point<w> operator()(const float* p) const {
    const auto [re, im] = halves(pick(load<16>(p, lanes_), apart_));
    return {resized<w>(re), resized<w>(im)};
  }

 private:
  Order apart_;
  Lanes lanes_;
};
template <>
class FromImage<16> {
 public:
  explicit FromImage(const Source& s) : lanes_(s.lanes), next_(s.next) {
    if (!s.apart) {
      re_ = numbered<Order>(), im_ = re_ + 16;
      return;
    }
    const Order apart = load<16>(s.apart);
    re_ = shuffle(apart, apart + 16, [](int i) { return i % 8 + i / 8 * 16; });
    im_ = shuffle(apart, apart + 16, [](int i) { return i % 8 + 8 + i / 8 * 16; });
  }
  Point<16> operator()(const float* p) const {
    const Lane<16> a = load<16>(p, lanes_), b = load<16>(Image{p, next_}.row(1), lanes_ >> 16);
    return {pick(a, b, re_), pick(a, b, im_)};
  }

 private:
  Order re_, im_;
  Lanes lanes_;
  int64_t next_;
};

// The way back: scales points and writes them, in one of the orders `together` of an Arrangement. `rows` is for steps
// that write several rows.
template <int w>
struct ToImage {
  static constexpr bool combinesLanes = true;
  Image<float> rows;
  Order together;
  Lanes lanes;
  float scale;
  int64_t next = 0;

  void operator()(float* row, Point<w> x) const {
    if constexpr (w == 8) {
      store(row, pick(sideBySide(x.re, x.im) * scale, together), lanes);
    } else {
      x = {x.re * scale, x.im * scale};
      const Order places = together + (together & 8);  // the imaginary parts fill a register of their own
      store(row, pick(x.re, x.im, places), lanes);
      store(Image{row, next}.row(1), pick(x.re, x.im, places + 8), lanes >> 16);
    }
  }
};

// The transform of `radix` points: from(j, row) reads them from rows of one image, to(row, point) writes them to
// another. That of many points isn't inlined: it takes much of the stack.
template <class V, class From, class To>
[[gnu::noinline]] void transformMany(int radix, const float* roots, Image<const float> src, From from, Image<float> dst,
                                     To to) {
  Complex<V> x[largestRadix];
  for (int j = 0; j < radix; j++) x[j] = from(j, src.first), src.first = src.row(1);
  anyPrime(x, radix, roots);
  for (int j = 0; j < radix; j++) to(dst.first, x[j]), dst.first = dst.row(1);
}
template <int r, class V, class From, class To>
[[gnu::always_inline]] inline void transformPoints(int radix, const float* roots, Image<const float> src, From from,
                                                   Image<float> dst, To to) {
  if constexpr (r) {
    Complex<V> x[r];
    unrolled<r>([&](int j) { x[j] = from(j, src.first), src.first = src.row(1); });
    butterfly<r>(x);
    unrolled<r>([&](int j) { to(dst.first, x[j]), dst.first = dst.row(1); });
  } else {
    transformMany<V>(radix, roots, src, from, dst, to);
  }
}

}  // namespace olmi::fourier

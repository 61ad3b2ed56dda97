// Vectors. An operation is written once, for vectors of any element type and length; the compiler's own vector types
// carry + - * / & | ^ ~ << >> < ?: and the __builtin_elementwise functions, and split what spans several registers.
#pragma once

#include <immintrin.h>

#include <cstdint>
#include <limits>
#include <type_traits>
#include <utility>

namespace olmi {

template <class T, int N>
using Vec = T __attribute__((ext_vector_type(N)));

template <class V>
using Element = std::remove_cvref_t<decltype(std::declval<V&>()[0])>;

template <class V>
inline constexpr int laneCount = sizeof(V) / sizeof(Element<V>);

// The type's limits, as short names for the formulas.
template <class T>
inline constexpr T lowest = std::numeric_limits<T>::lowest();
template <class T>
inline constexpr T highest = std::numeric_limits<T>::max();

// Every lane as another type: widens, narrows by dropping the high bits, converts between integer and real (toward
// zero).
template <class U, class V>
inline Vec<U, laneCount<V>> to(V v) {
  return __builtin_convertvector(v, Vec<U, laneCount<V>>);
}

// The same bits as lanes of another type.
template <class U, class V>
inline auto bits(V v) {
  return __builtin_bit_cast(Vec<U, sizeof(V) / sizeof(U)>, v);
}

template <class V>
inline V clamp(V v, Element<V> lo, Element<V> hi) {
  return __builtin_elementwise_min(__builtin_elementwise_max(v, V(lo)), V(hi));
}

// The range of the integer type D, as far as the integer type T can say it.
template <class D, class T>
inline constexpr T lowestOf = std::in_range<T>(lowest<D>) ? T(lowest<D>) : lowest<T>;
template <class D, class T>
inline constexpr T highestOf = std::in_range<T>(highest<D>) ? T(highest<D>) : highest<T>;

// Integers as another integer type: what its range doesn't hold becomes the nearer end.
template <class D, class V>
inline auto saturate(V v) {
  using T = Element<V>;
  return to<D>(clamp(v, lowestOf<D, T>, highestOf<D, T>));
}

// A vector cut in two.
template <class V>
struct Halves {
  Vec<Element<V>, laneCount<V> / 2> low, high;
};
template <class V>
inline Halves<V> halves(V v) {
  return __builtin_bit_cast(Halves<V>, v);
}

// A vector as the registers that hold it.
template <class V>
struct Registers {
  __m512i r[sizeof(V) / 64];
};

// One register, a cache line of bytes.
using Line = Vec<uint8_t, 64>;

// 0, 1, 2 and so on.
template <class V>
inline V numbered() {
  auto lanes = []<int... i>(std::integer_sequence<int, i...>) { return V{i...}; };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
}

// A set of lanes, one bit for each: bit 0 is the first.
using Lanes = uint64_t;
inline constexpr Lanes allLanes = ~Lanes(0);

inline Lanes firstLanes(int64_t n) { return n >= 64 ? allLanes : (Lanes(1) << n) - 1; }

// The first n of every `period` lanes. The period divides 64.
inline Lanes firstInEach(int period, int n) { return allLanes / firstLanes(period) * firstLanes(n); }

// The first of every three lanes, and of every four those that aren't alpha.
inline constexpr Lanes everyThird = 0x9249249249249249, colourLanes = 0x7777777777777777;

// Which lane has n others of the set before it.
inline int placeOf(Lanes lanes, int n) { return __builtin_ctzll(_pdep_u64(Lanes(1) << n, lanes)); }

// The lanes in which a comparison holds. Comparisons give -1 or 0 a lane.
template <class V>
inline Lanes lanesOf(V condition) {
  Lanes lanes = 0;
  constexpr int N = laneCount<V>, n = 64 / sizeof(Element<V>);
  if constexpr (N > n) {
    return lanesOf(halves(condition).low) | lanesOf(halves(condition).high) << (N / 2);
  } else {
    __m512i r = _mm512_setzero_si512();
    __builtin_memcpy(&r, &condition, sizeof condition);
    if constexpr (n == 64) lanes = _mm512_movepi8_mask(r);
    if constexpr (n == 32) lanes = _mm512_movepi16_mask(r);
    if constexpr (n == 16) lanes = _mm512_movepi32_mask(r);
    if constexpr (n == 8) lanes = _mm512_movepi64_mask(r);
    return lanes;
  }
}

// The chosen channels of the chosen pixels, for pixels of 1 to 4 channels.
inline Lanes lanesOf(Lanes pixels, int channels, Lanes chosen) {
  static constexpr Lanes firstOfEach[] = {0, allLanes, allLanes / 3, everyThird, allLanes / 15};
  return _pdep_u64(pixels, firstOfEach[channels]) * chosen;
}

// a in the chosen lanes, b in the others.
template <class V>
inline V choose(Lanes lanes, V a, V b) {
  using T = Element<V>;
  constexpr int N = laneCount<V>, n = 64 / sizeof(T);
  if constexpr (N > n) {
    const auto x = halves(a), y = halves(b);
    return __builtin_bit_cast(V, Halves<V>{choose(lanes, x.low, y.low), choose(lanes >> (N / 2), x.high, y.high)});
  } else {
    __m512i x = _mm512_setzero_si512(), y = x, r;
    __builtin_memcpy(&x, &a, sizeof a);
    __builtin_memcpy(&y, &b, sizeof b);
    if constexpr (n == 64) r = _mm512_mask_blend_epi8(lanes, y, x);
    if constexpr (n == 32) r = _mm512_mask_blend_epi16(lanes, y, x);
    if constexpr (n == 16) r = _mm512_mask_blend_epi32(lanes, y, x);
    if constexpr (n == 8) r = _mm512_mask_blend_epi64(lanes, y, x);
    __builtin_memcpy(&a, &r, sizeof a);
    return a;
  }
}

template <int N, class T>
inline Vec<T, N> load(const T* p) {
  Vec<T, N> v;
  __builtin_memcpy(&v, p, sizeof v);
  return v;
}

template <class V>
inline void store(Element<V>* p, V v) {
  __builtin_memcpy(p, &v, sizeof v);
}

// Reads the memory of the chosen lanes only; the others are 0.
template <int N, class T>
inline Vec<T, N> load(const T* p, Lanes lanes) {
  constexpr int n = 64 / sizeof(T);
  if constexpr (N > n) {
    return __builtin_bit_cast(Vec<T, N>,
                              Halves<Vec<T, N>>{load<N / 2>(p, lanes), load<N / 2>(p + N / 2, lanes >> (N / 2))});
  } else {
    __m512i r;
    if constexpr (N < n) lanes &= firstLanes(N);
    if constexpr (n == 64) r = _mm512_maskz_loadu_epi8(lanes, p);
    if constexpr (n == 32) r = _mm512_maskz_loadu_epi16(lanes, p);
    if constexpr (n == 16) r = _mm512_maskz_loadu_epi32(lanes, p);
    if constexpr (n == 8) r = _mm512_maskz_loadu_epi64(lanes, p);
    Vec<T, N> v;
    __builtin_memcpy(&v, &r, sizeof v);
    return v;
  }
}

// Writes the memory of the chosen lanes only.
template <class V>
inline void store(Element<V>* p, V v, Lanes lanes) {
  constexpr int N = laneCount<V>, n = 64 / sizeof(Element<V>);
  if constexpr (N > n) {
    store(p, halves(v).low, lanes);
    store(p + N / 2, halves(v).high, lanes >> (N / 2));
  } else {
    __m512i r = _mm512_setzero_si512();
    __builtin_memcpy(&r, &v, sizeof v);
    if constexpr (N < n) lanes &= firstLanes(N);
    if constexpr (n == 64) _mm512_mask_storeu_epi8(p, lanes, r);
    if constexpr (n == 32) _mm512_mask_storeu_epi16(p, lanes, r);
    if constexpr (n == 16) _mm512_mask_storeu_epi32(p, lanes, r);
    if constexpr (n == 8) _mm512_mask_storeu_epi64(p, lanes, r);
  }
}

// The first of N lanes, for what is left of a row. If that fills them it is allLanes, which needs no mask below.
template <int N>
inline Lanes lanesLeft(int64_t left) {
  return left < N ? firstLanes(left) : allLanes;
}

// Reads or writes the chosen lanes. All of them cost less without a mask.
template <int N, class T>
[[gnu::always_inline]] inline Vec<T, N> get(const T* p, Lanes lanes) {
  return lanes == allLanes ? load<N>(p) : load<N>(p, lanes);
}
template <class V>
[[gnu::always_inline]] inline void put(Element<V>* p, V v, Lanes lanes) {
  if (lanes == allLanes)
    store(p, v);
  else
    store(p, v, lanes);
}

// Writes whole cache lines past the caches. p stands at a multiple of 64; call streamFence() when all is written.
template <class V>
inline void stream(Element<V>* p, V v) {
  auto all = __builtin_bit_cast(Registers<V>, v);
  for (__m512i& r : all.r) _mm512_stream_si512(reinterpret_cast<__m512i*>(p) + (&r - all.r), r);
}

// Reads a whole cache line without keeping it: fast in write-combining memory, like any other load elsewhere.
inline Line loadStreamed(const uint8_t* p) {
  return __builtin_bit_cast(Line, _mm512_stream_load_si512(const_cast<uint8_t*>(p)));
}

inline void streamFence() { _mm_sfence(); }

}  // namespace olmi

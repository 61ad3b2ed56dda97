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

// The limits of a type, by names short enough for formulas.
template <class T>
inline constexpr T lowest = std::numeric_limits<T>::lowest();
template <class T>
inline constexpr T highest = std::numeric_limits<T>::max();

// The lanes as another type. Narrower integers lose their high bits; reals become integers toward zero.
template <class U, class V>
inline Vec<U, laneCount<V>> to(V v) {
  return __builtin_convertvector(v, Vec<U, laneCount<V>>);
}

// The same bits, read as lanes of another type.
template <class U, class V>
inline auto bits(V v) {
  return __builtin_bit_cast(Vec<U, sizeof(V) / sizeof(U)>, v);
}

template <class V>
inline V clamp(V v, Element<V> lo, Element<V> hi) {
  return __builtin_elementwise_min(__builtin_elementwise_max(v, V(lo)), V(hi));
}

// The limits of the integer type D, or those of T where T can't hold them.
template <class D, class T>
inline constexpr T lowestOf = std::in_range<T>(lowest<D>) ? T(lowest<D>) : lowest<T>;
template <class D, class T>
inline constexpr T highestOf = std::in_range<T>(highest<D>) ? T(highest<D>) : highest<T>;

// Integers as the integer type D, limited to its range.
template <class D, class V>
inline auto saturate(V v) {
  using T = Element<V>;
  return to<D>(clamp(v, lowestOf<D, T>, highestOf<D, T>));
}

// A vector in two halves.
template <class V>
struct Halves {
  Vec<Element<V>, laneCount<V> / 2> low, high;
};
template <class V>
inline Halves<V> halves(V v) {
  return __builtin_bit_cast(Halves<V>, v);
}

// A vector as the whole registers that hold it.
template <class V>
struct Registers {
  __m512i r[sizeof(V) / 64];
};

// A vector of one register or less, as one whose other lanes are 0; and such a vector back from its register.
template <class V>
inline __m512i toRegister(V v) {
  Vec<Element<V>, 64 / sizeof(Element<V>)> r{};
  __builtin_memcpy(&r, &v, sizeof v);
  return __m512i(r);
}
template <class V>
inline V fromRegister(__m512i r) {
  const auto lanes = bits<Element<V>>(r);
  V v;
  __builtin_memcpy(&v, &lanes, sizeof v);
  return v;
}

// op(v, ...) for vectors of any length, where op is an instruction on whole registers.
template <class Op, class V, class... More>
[[gnu::always_inline]] inline V byRegisters(const Op& op, V v, More... more) {
  if constexpr (sizeof v < 64) {
    return fromRegister<V>(op(toRegister(v), toRegister(more)...));
  } else {
    auto all = __builtin_bit_cast(Registers<V>, v);
    for (int i = 0; i < int(sizeof v / 64); i++)
      all.r[i] = op(all.r[i], __builtin_bit_cast(Registers<More>, more).r[i]...);
    return __builtin_bit_cast(V, all);
  }
}

// One register, a cache line of bytes.
using Line = Vec<uint8_t, 64>;

// The lanes 0, 1, 2 and so on.
template <class V>
inline V numbered() {
  auto lanes = []<int... i>(std::integer_sequence<int, i...>) { return V{i...}; };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
}

// f(0), f(1) ... f(n - 1), each with its number known to the compiler.
template <int n, class F>
[[gnu::always_inline]] inline void unrolled(F f) {
  auto all = [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
    (f(std::integral_constant<int, i>{}), ...);
  };
  all(std::make_integer_sequence<int, n>{});
}

// A set of lanes, one bit for each: bit 0 is the first.
using Lanes = uint64_t;
inline constexpr Lanes allLanes = ~Lanes(0);

inline Lanes firstLanes(int64_t n) { return n >= 64 ? allLanes : (Lanes(1) << n) - 1; }

// The first n of every `period` lanes. The period divides 64.
inline Lanes firstInEach(int period, int n) { return allLanes / firstLanes(period) * firstLanes(n); }

// The first of every three lanes; and the first three of every four, which are all but alpha.
inline constexpr Lanes everyThird = 0x9249249249249249, colourLanes = 0x7777777777777777;

// The lane of the set that has n others before it.
inline int placeOf(Lanes lanes, int n) { return __builtin_ctzll(_pdep_u64(Lanes(1) << n, lanes)); }

// The lanes in which a comparison holds. Comparisons give -1 or 0 a lane.
template <class V>
inline Lanes lanesOf(V condition) {
  constexpr int N = laneCount<V>, n = 64 / sizeof(Element<V>);
  if constexpr (N > n) {
    return lanesOf(halves(condition).low) | lanesOf(halves(condition).high) << (N / 2);
  } else {
    const __m512i r = toRegister(condition);
    if constexpr (n == 64) return _mm512_movepi8_mask(r);
    if constexpr (n == 32) return _mm512_movepi16_mask(r);
    if constexpr (n == 16) return _mm512_movepi32_mask(r);
    if constexpr (n == 8) return _mm512_movepi64_mask(r);
  }
}

// The lanes of the chosen channels in the chosen pixels, which have 1 to 4 channels.
inline Lanes lanesOf(Lanes pixels, int channels, Lanes chosen) {
  static constexpr Lanes firstOfEach[] = {0, allLanes, allLanes / 3, everyThird, allLanes / 15};
  return _pdep_u64(pixels, firstOfEach[channels]) * chosen;
}

// a in the chosen lanes, b in the others.
template <class V>
inline V choose(Lanes lanes, V a, V b) {
  constexpr int N = laneCount<V>, n = 64 / sizeof(Element<V>);
  if constexpr (N > n) {
    const auto x = halves(a), y = halves(b);
    return __builtin_bit_cast(V, Halves<V>{choose(lanes, x.low, y.low), choose(lanes >> (N / 2), x.high, y.high)});
  } else {
    const __m512i x = toRegister(a), y = toRegister(b);
    if constexpr (n == 64) return fromRegister<V>(_mm512_mask_blend_epi8(lanes, y, x));
    if constexpr (n == 32) return fromRegister<V>(_mm512_mask_blend_epi16(lanes, y, x));
    if constexpr (n == 16) return fromRegister<V>(_mm512_mask_blend_epi32(lanes, y, x));
    if constexpr (n == 8) return fromRegister<V>(_mm512_mask_blend_epi64(lanes, y, x));
  }
}

template <int N, class T>
inline Vec<T, N> load(const T* p) {
  Vec<T, N> v;
  __builtin_memcpy(&v, static_cast<const void*>(p), sizeof v);
  return v;
}

template <class V>
inline void store(Element<V>* p, V v) {
  __builtin_memcpy(static_cast<void*>(p), &v, sizeof v);
}

// Reads the memory of the chosen lanes only; the others are 0.
template <int N, class T>
inline Vec<T, N> load(const T* p, Lanes lanes) {
  constexpr int n = 64 / sizeof(T);
  if constexpr (N > n) {
    return __builtin_bit_cast(Vec<T, N>,
                              Halves<Vec<T, N>>{load<N / 2>(p, lanes), load<N / 2>(p + N / 2, lanes >> (N / 2))});
  } else {
    if constexpr (N < n) lanes &= firstLanes(N);
    if constexpr (n == 64) return fromRegister<Vec<T, N>>(_mm512_maskz_loadu_epi8(lanes, p));
    if constexpr (n == 32) return fromRegister<Vec<T, N>>(_mm512_maskz_loadu_epi16(lanes, p));
    if constexpr (n == 16) return fromRegister<Vec<T, N>>(_mm512_maskz_loadu_epi32(lanes, p));
    if constexpr (n == 8) return fromRegister<Vec<T, N>>(_mm512_maskz_loadu_epi64(lanes, p));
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
    const __m512i r = toRegister(v);
    if constexpr (N < n) lanes &= firstLanes(N);
    if constexpr (n == 64) _mm512_mask_storeu_epi8(p, lanes, r);
    if constexpr (n == 32) _mm512_mask_storeu_epi16(p, lanes, r);
    if constexpr (n == 16) _mm512_mask_storeu_epi32(p, lanes, r);
    if constexpr (n == 8) _mm512_mask_storeu_epi64(p, lanes, r);
  }
}

// The first of N lanes, for as many as are left of a row. Where that is all N it is allLanes: get() and put() then work
// without a mask.
template <int N>
inline Lanes lanesLeft(int64_t left) {
  return left < N ? firstLanes(left) : allLanes;
}

// Like load() and store(), which cost less where all lanes are chosen: then these go without a mask.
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
  const auto all = __builtin_bit_cast(Registers<V>, v);
  for (int i = 0; i < int(sizeof v / 64); i++) _mm512_stream_si512(reinterpret_cast<__m512i*>(p) + i, all.r[i]);
}

// Reads a whole cache line without keeping it: fast in write-combining memory, like any other load elsewhere.
inline Line loadStreamed(const uint8_t* p) {
  return __builtin_bit_cast(Line, _mm512_stream_load_si512(const_cast<uint8_t*>(p)));
}

inline void streamFence() { _mm_sfence(); }

}  // namespace olmi

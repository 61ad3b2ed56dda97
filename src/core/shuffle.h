// Lanes that change places, and tables in registers. For moves within the quarters of a register see quarters.h.
#pragma once

#include "core/vec.h"

namespace olmi {

// Lane i becomes lane places[i] of one register. The places are integers as wide as the lanes.
template <class V, class Places>
inline V pick(V v, Places places) {
  if constexpr (sizeof(Element<V>) == 1) {  // by the words that hold them, those for the even and for the odd places
    const auto words = bits<uint16_t>(v), pairs = bits<uint16_t>(places);
    auto bytes = [&](auto place) { return pick(words, place >> 1) >> (place & 1) * 8 & 0xff; };
    return bits<uint8_t>(bytes(pairs & 0xff) | bytes(pairs >> 8) << 8);
  }
  const __m512i r = __builtin_bit_cast(__m512i, v), p = __builtin_bit_cast(__m512i, places);
  if constexpr (sizeof(Element<V>) == 2) return __builtin_bit_cast(V, _mm512_permutexvar_epi16(p, r));
  if constexpr (sizeof(Element<V>) == 4) return __builtin_bit_cast(V, _mm512_permutexvar_epi32(p, r));
  if constexpr (sizeof(Element<V>) == 8) return __builtin_bit_cast(V, _mm512_permutexvar_epi64(p, r));
}

// The same from two registers, laid side by side, for lanes of 16 bits and more.
template <class V, class Places>
inline V pick(V a, V b, Places places) {
  const __m512i x = __builtin_bit_cast(__m512i, a), y = __builtin_bit_cast(__m512i, b),
                p = __builtin_bit_cast(__m512i, places);
  if constexpr (sizeof(Element<V>) == 2) return __builtin_bit_cast(V, _mm512_permutex2var_epi16(x, p, y));
  if constexpr (sizeof(Element<V>) == 4) return __builtin_bit_cast(V, _mm512_permutex2var_epi32(x, p, y));
  if constexpr (sizeof(Element<V>) == 8) return __builtin_bit_cast(V, _mm512_permutex2var_epi64(x, p, y));
}

// Lane i becomes lane from(i) of a and b, laid side by side. This is pick() for places that the compiler knows.
template <class V, class F>
inline V shuffle(V a, V b, F) {
  auto lanes = [&]<int... i>(std::integer_sequence<int, i...>) { return V(__builtin_shufflevector(a, b, F()(i)...)); };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
}

// The lanes from the n-th on of a and b, laid side by side. The compiler would move reals by a slower instruction.
template <int n, class V>
inline V later(V a, V b) {
  if constexpr (n == 0) return a;
  if constexpr (n == laneCount<V>) return b;
  if constexpr (sizeof(Element<V>) == 2) return shuffle(a, b, [](int i) { return i + n; });
  if constexpr (sizeof(Element<V>) == 4) asm("valignd %2, %1, %3, %0" : "=v"(a) : "v"(a), "i"(n), "v"(b));
  if constexpr (sizeof(Element<V>) == 8) asm("valignq %2, %1, %3, %0" : "=v"(a) : "v"(a), "i"(n), "v"(b));
  return a;
}

// v, of which the compiler can't tell how it was made: else it merges two cheap shuffles into one that the machine
// lacks, for example.
template <class V>
inline V settled(V v) {
  if constexpr (sizeof v > 64) {
    auto all = __builtin_bit_cast(Registers<V>, v);
    for (__m512i& r : all.r) asm("" : "+v"(r));
    return __builtin_bit_cast(V, all);
  } else {
    asm("" : "+v"(v));
    return v;
  }
}

// The lanes of a and b by turns.
template <class V, int... i>
inline auto alternating(V a, V b, std::integer_sequence<int, i...>) {
  return __builtin_shufflevector(a, b, (i / 2 + i % 2 * laneCount<V>)...);
}
template <class V>
inline auto alternating(V a, V b) {
  return alternating(a, b, std::make_integer_sequence<int, 2 * laneCount<V>>());
}

// table[index], with the index taken modulo the table's length.
template <class T>
inline Vec<T, 16> lookup(const T (&table)[16], Vec<int32_t, 16> index) {
  static_assert(sizeof(T) == 4);
  return Vec<T, 16>(_mm512_permutexvar_epi32(__m512i(index), _mm512_loadu_si512(table)));
}
template <class T>
inline Vec<T, 16> lookup(const T (&table)[32], Vec<int32_t, 16> index) {
  static_assert(sizeof(T) == 4);
  return Vec<T, 16>(
      _mm512_permutex2var_epi32(_mm512_loadu_si512(table), __m512i(index), _mm512_loadu_si512(table + 16)));
}

template <class T>
inline Vec<T, 16> lookup(const T (&table)[128], Vec<int32_t, 16> index) {
  static_assert(sizeof(T) == 4);
  const auto part = [&](int i) {
    return Vec<T, 16>(_mm512_permutex2var_epi32(_mm512_loadu_si512(table + 32 * i), __m512i(index),
                                                _mm512_loadu_si512(table + 32 * i + 16)));
  };
  const auto isOdd = (index & 32) != 0;
  return (index & 64) != 0 ? (isOdd ? part(3) : part(2)) : (isOdd ? part(1) : part(0));
}

// The same for a register of 64-bit lanes.
template <class T>
inline Vec<T, 8> lookup(const T (&table)[16], Vec<int64_t, 8> index) {
  static_assert(sizeof(T) == 8);
  return pick(load<8>(table), load<8>(table + 8), index);
}

// table[index] for indexes below 16. The 16 entries stand in the table again and again, until they fill a register.
template <class T>
inline Vec<T, 64 / sizeof(T)> lookup16(const T (&table)[64 / sizeof(T)], Vec<T, 64 / sizeof(T)> index) {
  const __m512i entries = _mm512_loadu_si512(table);
  if constexpr (sizeof(T) == 1) return Vec<T, 64>(_mm512_shuffle_epi8(entries, __m512i(index)));
  if constexpr (sizeof(T) == 2) return Vec<T, 32>(_mm512_permutexvar_epi16(__m512i(index), entries));
}

// table[index] for a table of any length, read lane by lane.
template <class T, class V>
inline Vec<T, laneCount<V>> gather(const T* table, V index) {
  static_assert(sizeof(T) == 4 && std::is_same_v<Element<V>, int32_t>);
  return bits<T>(byRegisters([=](__m512i index) { return _mm512_i32gather_epi32(index, table, 4); }, index));
}

// Reads numbers that stand side by side into the chosen lanes; writes the chosen lanes side by side. Both touch as much
// memory as for all lanes, which have 32 or 64 bits.
template <int N, class T>
inline Vec<T, N> loadSpread(const T* p, Lanes lanes) {
  if constexpr (N * sizeof(T) > 64) {
    const int low = __builtin_popcountll(lanes & firstLanes(N / 2));
    return __builtin_bit_cast(
        Vec<T, N>, Halves<Vec<T, N>>{loadSpread<N / 2>(p, lanes), loadSpread<N / 2>(p + low, lanes >> (N / 2))});
  } else {
    const __m512i r = _mm512_loadu_si512(p);
    return __builtin_bit_cast(Vec<T, N>, sizeof(T) == 4 ? _mm512_maskz_expand_epi32(__mmask16(lanes), r)
                                                        : _mm512_maskz_expand_epi64(__mmask8(lanes), r));
  }
}
template <class V>
inline void storeTogether(Element<V>* p, V v, Lanes lanes) {
  constexpr int N = laneCount<V>;
  if constexpr (sizeof v > 64) {
    storeTogether(p, halves(v).low, lanes);
    storeTogether(p + __builtin_popcountll(lanes & firstLanes(N / 2)), halves(v).high, lanes >> (N / 2));
  } else {
    const __m512i r = __builtin_bit_cast(__m512i, v);
    _mm512_storeu_si512(p, N == 16 ? _mm512_maskz_compress_epi32(__mmask16(lanes), r)
                                   : _mm512_maskz_compress_epi64(__mmask8(lanes), r));
  }
}

// Makes columns of rows: eight registers hold the rows of a square of 8 x 8 lanes, or of two side by side.
template <int N>
[[gnu::always_inline]] inline void transposeSquare(Vec<float, N>* x) {
  Vec<float, N> y[8], z[8];
  for (int i = 0; i < 8; i += 2) {
    y[i] = shuffle(x[i], x[i + 1], [](int i) { return i / 4 * 4 + i % 4 / 2 + i % 2 * N; });
    y[i + 1] = shuffle(x[i], x[i + 1], [](int i) { return i / 4 * 4 + i % 4 / 2 + 2 + i % 2 * N; });
  }
  for (int i : {0, 1, 4, 5}) {
    z[i / 4 * 4 + i % 4 * 2] = shuffle(y[i], y[i + 2], [](int i) { return i / 4 * 4 + i % 2 + i % 4 / 2 * N; });
    z[i / 4 * 4 + i % 4 * 2 + 1] = shuffle(y[i], y[i + 2], [](int i) { return i / 4 * 4 + i % 2 + 2 + i % 4 / 2 * N; });
  }
  for (int i = 0; i < 4; i++) {
    x[i] = shuffle(z[i], z[i + 4], [](int i) { return i / 8 * 8 + i % 4 + i % 8 / 4 * N; });
    x[i + 4] = shuffle(z[i], z[i + 4], [](int i) { return i / 8 * 8 + i % 4 + 4 + i % 8 / 4 * N; });
  }
}

// Makes columns of rows: 16 registers hold the rows of a square of 32-bit lanes. They move first within the quarters,
// then the quarters themselves. Plain shuffles would take half as many instructions again.
template <class V>
inline void transpose(V (&r)[16]) {
  static_assert(sizeof(V) == 64 && sizeof(Element<V>) == 4);
  __m512i s[16], t[16];
  __builtin_memcpy(s, r, sizeof r);
#pragma unroll
  for (int i = 0; i < 16; i += 2)
    t[i] = _mm512_unpacklo_epi32(s[i], s[i + 1]), t[i + 1] = _mm512_unpackhi_epi32(s[i], s[i + 1]);
#pragma unroll
  for (int i = 0; i < 16; i += 2) {
    const int first = i / 4 * 4 + i % 4 / 2;
    s[i] = _mm512_unpacklo_epi64(t[first], t[first + 2]), s[i + 1] = _mm512_unpackhi_epi64(t[first], t[first + 2]);
  }
#pragma unroll
  for (int i = 0; i < 4; i++) {
    const __m512i even[] = {_mm512_shuffle_i32x4(s[i], s[i + 4], 0x88),
                            _mm512_shuffle_i32x4(s[i + 8], s[i + 12], 0x88)};
    const __m512i odd[] = {_mm512_shuffle_i32x4(s[i], s[i + 4], 0xdd), _mm512_shuffle_i32x4(s[i + 8], s[i + 12], 0xdd)};
    r[i] = __builtin_bit_cast(V, _mm512_shuffle_i32x4(even[0], even[1], 0x88));
    r[i + 4] = __builtin_bit_cast(V, _mm512_shuffle_i32x4(odd[0], odd[1], 0x88));
    r[i + 8] = __builtin_bit_cast(V, _mm512_shuffle_i32x4(even[0], even[1], 0xdd));
    r[i + 12] = __builtin_bit_cast(V, _mm512_shuffle_i32x4(odd[0], odd[1], 0xdd));
  }
}

}  // namespace olmi

// Lanes that change places, and tables in registers.
#pragma once

#include "core/vec.h"

namespace olmi {

// Lane i becomes lane places[i], which is an integer of its size. One register.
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

// The same from two registers, laid side by side. Lanes of 16 bits and more.
template <class V, class Places>
inline V pick(V a, V b, Places places) {
  const __m512i x = __builtin_bit_cast(__m512i, a), y = __builtin_bit_cast(__m512i, b),
                p = __builtin_bit_cast(__m512i, places);
  if constexpr (sizeof(Element<V>) == 2) return __builtin_bit_cast(V, _mm512_permutex2var_epi16(x, p, y));
  if constexpr (sizeof(Element<V>) == 4) return __builtin_bit_cast(V, _mm512_permutex2var_epi32(x, p, y));
  if constexpr (sizeof(Element<V>) == 8) return __builtin_bit_cast(V, _mm512_permutex2var_epi64(x, p, y));
}

// Lane i becomes lane from(i) of a and b, laid side by side. What is known before the program runs needs no places.
template <class V, class F>
inline V shuffle(V a, V b, F) {
  auto lanes = [&]<int... i>(std::integer_sequence<int, i...>) { return V(__builtin_shufflevector(a, b, F()(i)...)); };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
}

// The lanes from the n-th on of a and b, laid side by side. The compiler would move reals by a slower instruction.
template <int n, class V>
inline V later(V a, V b) {
  if constexpr (n == 0) return a;
  if constexpr (sizeof(Element<V>) == 4) asm("valignd %2, %1, %3, %0" : "=v"(a) : "v"(a), "i"(n), "v"(b));
  if constexpr (sizeof(Element<V>) == 8) asm("valignq %2, %1, %3, %0" : "=v"(a) : "v"(a), "i"(n), "v"(b));
  return a;
}

// Keeps the compiler from seeing what v is: it merges two cheap shuffles into one that the machine lacks, for example.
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
  auto x = __builtin_bit_cast(Registers<V>, index);
  for (__m512i& r : x.r) r = _mm512_i32gather_epi32(r, table, 4);
  return __builtin_bit_cast(Vec<T, laneCount<V>>, x);
}

// Numbers that stand side by side, spread over the chosen lanes; and the chosen lanes, put side by side. Both touch as
// much memory as for all lanes. Lanes of 32 and 64 bits.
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

// Memory that fits a quarter of a register, in each of the four. Reads the chosen bytes only.
inline Line inEachQuarter(const void* p, Lanes inUse) {
  return __builtin_bit_cast(Line, _mm512_broadcast_i32x4(_mm_maskz_loadu_epi8(__mmask16(inUse), p)));
}

// Byte i becomes byte places[i] of its quarter of the register.
inline Line pickInQuarters(Line v, Line places) {
  return __builtin_bit_cast(Line,
                            _mm512_shuffle_epi8(__builtin_bit_cast(__m512i, v), __builtin_bit_cast(__m512i, places)));
}

// The chosen words of the first 16 bytes at each of four places, each in a quarter of a register.
inline Line loadQuarters(const uint8_t* const (&from)[4], Lanes words) {
  __m512i r = _mm512_setzero_si512();
#pragma unroll
  for (int k = 0; k < 4; k++)
    r = _mm512_mask_broadcast_i32x4(r, 15 << 4 * k, _mm_maskz_loadu_epi32(__mmask8(words), from[k]));
  return __builtin_bit_cast(Line, r);
}
template <int bytes>
inline Line loadQuarters(const uint8_t* const (&from)[4]) {
  return loadQuarters(from, firstLanes(bytes / 4));
}
inline void storeQuarters(uint8_t* const (&to)[4], Line v, Lanes words) {
  struct {
    __m128i at[4];
  } quarter = __builtin_bit_cast(decltype(quarter), v);
#pragma unroll
  for (int k = 0; k < 4; k++) _mm_mask_storeu_epi32(to[k], __mmask8(words), quarter.at[k]);
}

// Line `n` of the three that hold the first 12 bytes of each quarter of four registers, one after the other.
template <int n>
inline Line joinQuarters(const Line* r) {
  return bits<uint8_t>(shuffle(bits<uint32_t>(r[n]), bits<uint32_t>(r[n + 1]), [](int i) {
    const int lane = i + 4 * n;
    return lane / 12 * 16 + lane % 12 / 3 * 4 + lane % 3;
  }));
}

// The pixels in the first or second halves of the quarters of a and b, by turns.
template <int pixel, int half>
inline Line interleave(Line a, Line b) {
  return shuffle(a, b, [](int i) {
    return i / 16 * 16 + (half * 8 + i % 16 / pixel / 2 * pixel + i % pixel) % 16 + i / pixel % 2 * 64;
  });
}

// Four bytes joined to 32 bits: a holds the lowest, d the highest. The lanes come in an order of their own, which costs
// least; collected() puts them back, limited to bytes.
inline Vec<int32_t, 64> joined(Line a, Line b = 0, Line c = 0, Line d = 0) {
  const Line low0 = interleave<1, 0>(a, b), low1 = interleave<1, 1>(a, b);
  const Line high0 = interleave<1, 0>(c, d), high1 = interleave<1, 1>(c, d);
  const Line lanes[4] = {interleave<2, 0>(low0, high0), interleave<2, 1>(low0, high0), interleave<2, 0>(low1, high1),
                         interleave<2, 1>(low1, high1)};
  return __builtin_bit_cast(Vec<int32_t, 64>, lanes);
}
// Other lanes in this order, or back from it.
template <class V>
inline V inOrderOfJoined(V v) {
  return shuffle(v, v, [](int i) { return i % 16 / 4 * 16 + i / 16 * 4 + i % 4; });
}
inline Line collected(Vec<int32_t, 64> v) {
  const auto [a, b, c, d] = __builtin_bit_cast(Registers<Vec<int32_t, 64>>, v).r;
  return __builtin_bit_cast(Line, _mm512_packus_epi16(_mm512_packs_epi32(a, b), _mm512_packs_epi32(c, d)));
}

// In each quarter n registers hold the rows of a square of n x n pixels. Makes columns of them.
template <int n>
inline void transposeQuarters(Line (&r)[n]) {
  // Every round interleaves the first half of the registers with the second. After the last, rows are columns.
#pragma unroll
  for (int round = 1; round < n; round *= 2) {
    Line s[n];
#pragma unroll
    for (int i = 0; i < n / 2; i++) {
      s[2 * i] = interleave<16 / n, 0>(r[i], r[i + n / 2]);
      s[2 * i + 1] = interleave<16 / n, 1>(r[i], r[i + n / 2]);
    }
    __builtin_memcpy(r, s, sizeof r);
  }
}

// Eight registers hold the rows of a square, or of two side by side. Makes columns of them.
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

// 16 registers are the rows of a square of 32-bit lanes. Makes columns of them: first within the quarters, then the
// quarters themselves. From plain shuffles the compiler makes half as many again.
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

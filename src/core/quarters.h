// Moves within the quarters of a register, 16 bytes each. Most instructions on bytes work there, and are cheapest.
#pragma once

#include "core/shuffle.h"

namespace olmi {

// Up to 16 bytes of memory, repeated in each quarter. Reads the chosen bytes only.
inline Line inEachQuarter(const void* p, Lanes inUse) {
  return __builtin_bit_cast(Line, _mm512_broadcast_i32x4(_mm_maskz_loadu_epi8(__mmask16(inUse), p)));
}

// Byte i becomes byte places[i] of its quarter of the register.
inline Line pickInQuarters(Line v, Line places) {
  return __builtin_bit_cast(Line,
                            _mm512_shuffle_epi8(__builtin_bit_cast(__m512i, v), __builtin_bit_cast(__m512i, places)));
}

// Reads 16 bytes from each of four places, or their chosen 32-bit words, into the quarters of a register; and writes
// them back from there.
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

// The first 12 bytes of each quarter of four registers, one after the other, fill three lines: this is line n.
template <int n>
inline Line joinQuarters(const Line* r) {
  return bits<uint8_t>(shuffle(bits<uint32_t>(r[n]), bits<uint32_t>(r[n + 1]), [](int i) {
    const int lane = i + 4 * n;
    return lane / 12 * 16 + lane % 12 / 3 * 4 + lane % 3;
  }));
}

// The pixels of a and b by turns, from the first or the second half of each quarter. A pixel has `pixel` bytes.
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
// Other lanes, brought into the order of joined() or back from it.
template <class V>
inline V inOrderOfJoined(V v) {
  return shuffle(v, v, [](int i) { return i % 16 / 4 * 16 + i / 16 * 4 + i % 4; });
}
inline Line collected(Vec<int32_t, 64> v) {
  const auto [a, b, c, d] = __builtin_bit_cast(Registers<Vec<int32_t, 64>>, v).r;
  return __builtin_bit_cast(Line, _mm512_packus_epi16(_mm512_packs_epi32(a, b), _mm512_packs_epi32(c, d)));
}

// Makes columns of rows: in each quarter, n registers hold the rows of a square of n x n pixels.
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

}  // namespace olmi

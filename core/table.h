// Functions of a byte, looked up in registers.
#pragma once

#include "core/vec.h"

namespace olmi {

// Any function of a byte, 64 at a time, at the cost of a dozen instructions.
class ByteTable {
 public:
  // An instruction picks one of 64 words by the low six bits of an index. So a word holds the entries of two bytes that
  // differ in bit 6.
  explicit ByteTable(const uint8_t* entry) {
    for (int half = 0; half < 2; half++)
      for (int i = 0; i < 64; i++) pairs_[half][i] = uint16_t(entry[128 * half + i] | entry[128 * half + i + 64] << 8);
  }

  Vec<uint8_t, 64> operator()(Vec<uint8_t, 64> index) const {
    const auto even = __m512i(index), odd = _mm512_srli_epi16(even, 8);
    auto bit = [&](int i) { return _mm512_test_epi16_mask(even, _mm512_set1_epi16(short(1 << i))); };
    __m512i low = pairs(even, bit(7)), high = pairs(odd, bit(15));
    low = _mm512_mask_srli_epi16(low, bit(6), low, 8);
    high = _mm512_mask_slli_epi16(high, _knot_mask32(bit(14)), high, 8);
    return Vec<uint8_t, 64>(_mm512_mask_blend_epi8(0xaaaaaaaaaaaaaaaa, low, high));
  }

 private:
  __m512i pairs(__m512i index, __mmask32 upperHalf) const {
    const auto part = [&](int half, int i) { return _mm512_load_si512(pairs_[half] + i); };
    const __m512i upper = _mm512_permutex2var_epi16(part(1, 0), index, part(1, 32));
    return _mm512_mask_blend_epi16(upperHalf, _mm512_permutex2var_epi16(part(0, 0), index, part(0, 32)), upper);
  }

  alignas(64) uint16_t pairs_[2][64];
};

}  // namespace olmi

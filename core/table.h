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
    alignas(64) uint16_t pairs[2][64];
    for (int half = 0; half < 2; half++)
      for (int i = 0; i < 64; i++) pairs[half][i] = uint16_t(entry[128 * half + i] | entry[128 * half + i + 64] << 8);
    __builtin_memcpy(pairs_, pairs, sizeof pairs);  // to registers, in a loop that is inlined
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
    const __m512i lower = _mm512_permutex2var_epi16(pairs_[0], index, pairs_[1]);
    return _mm512_mask_blend_epi16(upperHalf, lower, _mm512_permutex2var_epi16(pairs_[2], index, pairs_[3]));
  }

  __m512i pairs_[4];
};

// The table of a function that is dearer than a look-up. It takes 16 bytes at a time.
template <class F>
inline ByteTable tableOf(const F& function) {
  uint8_t entry[256];
  Vec<uint8_t, 16> x = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
  for (int i = 0; i < 256; i += 16, x += 16) store(entry + i, function(x));
  return ByteTable(entry);
}

}  // namespace olmi

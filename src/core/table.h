// Functions of a byte, looked up in registers.
#pragma once

#include <olmcore/olmcore.h>

#include <algorithm>
#include <numeric>

#include "core/quarters.h"
#include "core/rows.h"

namespace olmi {

// Any function of a byte, 64 at a time: at the cost of a copy where the processor has an instruction for it, else of a
// dozen instructions.
class ByteTable {
 public:
  static bool isFast() { return ownGetFeature(olmFeatureAvx512Vbmi); }

  explicit ByteTable(const uint8_t* entry, bool fast = isFast()) : fast_(fast) {
    uint8_t pairs[256];
    if (!fast) {
      // An instruction of every processor picks one of 64 words by the low six bits of an index. So a word holds the
      // entries of two bytes that differ in bit 6.
      for (int i = 0; i < 256; i++) pairs[i / 128 * 128 + i % 64 * 2 + i / 64 % 2] = entry[i];
      entry = pairs;
    }
    __builtin_memcpy(part_, entry, 256);  // to registers, in a loop that is inlined
  }

  Line operator()(Line index) const { return fast_ ? fromBytes(index) : fromPairs(index); }

  // The two ways by name, for loops that pick one before they begin.
  Line fromBytes(Line index) const {
    const auto half = [&](int i) {
      Line result = index;
      // The library is built for processors without this instruction, so the compiler has no name for it.
      asm("vpermi2b %2, %1, %0" : "+v"(result) : "v"(part_[2 * i]), "v"(part_[2 * i + 1]));
      return result;
    };
    return index < 128 ? half(0) : half(1);
  }

  Line fromPairs(Line index) const {
    const auto even = __m512i(index), odd = _mm512_srli_epi16(even, 8);
    auto bit = [&](int i) { return _mm512_test_epi16_mask(even, _mm512_set1_epi16(short(1 << i))); };
    __m512i low = pairs(even, bit(7)), high = pairs(odd, bit(15));
    low = _mm512_mask_srli_epi16(low, bit(6), low, 8);
    high = _mm512_mask_slli_epi16(high, _knot_mask32(bit(14)), high, 8);
    return Line(_mm512_mask_blend_epi8(0xaaaaaaaaaaaaaaaa, low, high));
  }

 private:
  __m512i pairs(__m512i index, __mmask32 upperHalf) const {
    const __m512i lower = _mm512_permutex2var_epi16(part_[0], index, part_[1]);
    return _mm512_mask_blend_epi16(upperHalf, lower, _mm512_permutex2var_epi16(part_[2], index, part_[3]));
  }

  bool fast_;
  __m512i part_[4];
};

// Any real function of a byte, 64 at a time: each byte of a real has a table of its own. Only where these are fast.
class FloatTable {
 public:
  explicit FloatTable(const float* entry) : byte_{part(entry, 0), part(entry, 1), part(entry, 2), part(entry, 3)} {}

  // In the order of joined().
  Vec<float, 64> operator()(Line index) const {
    return bits<float>(joined(byte_[0].fromBytes(index), byte_[1].fromBytes(index), byte_[2].fromBytes(index),
                              byte_[3].fromBytes(index)));
  }

 private:
  static ByteTable part(const float* entry, int byte) {
    uint8_t part[256];
    for (int i = 0; i < 256; i++) part[i] = uint8_t(__builtin_bit_cast(uint32_t, entry[i]) >> 8 * byte);
    return ByteTable(part, true);
  }

  ByteTable byte_[4];
};

// The table of a function that is dearer than a look-up. It takes 16 bytes at a time.
template <class F>
inline ByteTable tableOf(const F& function) {
  uint8_t entry[256];
  Vec<uint8_t, 16> x = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
  for (int i = 0; i < 256; i += 16, x += 16) store(entry + i, function(x));
  return ByteTable(entry);
}

// dst = entry[src] for every byte of the region
void lookUp(const void* entry, RoiSizeL roi, Image<void> dst, Image<const void> src);

// The same with a table for each channel, but none for the alpha of AC4.
void lookUp(const uint8_t* const entry[], Layout layout, RoiSizeL roi, Image<uint8_t> dst, Image<const uint8_t> src);

// The same for tables that don't fit registers: dst = entry[src & mask], one by one.
template <class D, class S>
inline void lookUpSingly(const D* const entry[], S mask, Layout layout, RoiSizeL roi, Image<D> dst,
                         Image<const S> src) {
  const auto rows = [=]<int channels, int colours>(std::integer_sequence<int, channels, colours>) {
    const D* table[colours];
    std::copy_n(entry, colours, table);
    for (int64_t y = 0; y < roi.height; y++) {
      D* to = dst.row(y);
      const S* from = src.row(y);
      for (int64_t x = 0; x < roi.width; x++, to += channels, from += channels)
        for (int i = 0; i < colours; i++) {  // at any address
          S value;
          __builtin_memcpy(&value, static_cast<const void*>(from + i), sizeof value);
          __builtin_memcpy(static_cast<void*>(to + i), table[i] + S(value & mask), sizeof(D));
        }
    }
  };
  if (layout.channels == 1) return rows(std::integer_sequence<int, 1, 1>());
  if (layout.channels == 3) return rows(std::integer_sequence<int, 3, 3>());
  if (layout.keepsAlpha) return rows(std::integer_sequence<int, 4, 3>());
  rows(std::integer_sequence<int, 4, 4>());
}

// Calls run(roi, dst, src), which makes each element of dst from that of src alone, or from that and its channel. Where
// both are bytes and `mayLookUp` holds, a large region is looked up instead: then run() only makes the table, from the
// 256 bytes that there are, in each channel.
template <class Run, class D, class S>
inline void runOrLookUp(bool mayLookUp, const Run& run, RoiSizeL roi, Image<D> dst, Image<const S> src,
                        Layout layout = C1) {
  if constexpr (sizeof(S) == 1 && sizeof(D) == 1) {
    const int channels = layout.channels;
    if (mayLookUp && roi.width * roi.height > (channels == 1 ? 1024 : 8192)) {
      S byte[4 * 256 + 3];
      D result[4 * 256];
      if (channels == 1)
        std::iota(byte, byte + 256, S(0));
      else  // four channels each time: the next pixel takes back what is too much
        for (int i = 0; i < 256; i++) std::fill_n(byte + i * channels, 4, S(i));
      run(RoiSizeL{256, 1}, Image<D>{result, 256 * channels}, Image<const S>{byte, 256 * channels});
      if (channels == 1) return lookUp(result, roi, dst, src);
      uint8_t entry[4][256];
      const uint8_t* const tables[] = {entry[0], entry[1], entry[2], entry[3]};
      for (int c = 0; c < layout.colours(); c++)
        for (int i = 0; i < 256; i++) entry[c][i] = uint8_t(result[i * channels + c]);
      return lookUp(tables, layout, roi, inBytes(dst), inBytes(src));
    }
  }
  run(roi, dst, src);
}

}  // namespace olmi

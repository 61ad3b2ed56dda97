// Arithmetic on vectors that has no operator, or where the machine has something faster than what the compiler makes of
// the plain formula.
#pragma once

#include "core/vec.h"

namespace olmi {

// One register of reals, for the elementary functions.
using Floats = Vec<float, 16>;
using Doubles = Vec<double, 8>;

// a * b + c, rounded once. Everywhere else products and sums round for themselves. (An expression that the compiler may
// contract isn't enough: where its product has a second use, it is rounded for both.)
template <int rounding = _MM_FROUND_CUR_DIRECTION, class V>
inline V fma(V a, std::type_identity_t<V> b, std::type_identity_t<V> c) {
  if constexpr (sizeof(V) == 32 && rounding == _MM_FROUND_CUR_DIRECTION) {
    if constexpr (sizeof(Element<V>) == 4)
      return V(_mm256_fmadd_ps(__m256(a), __m256(b), __m256(c)));
    else
      return V(_mm256_fmadd_pd(__m256d(a), __m256d(b), __m256d(c)));
  } else {
    const auto op = [](__m512i a, __m512i b, __m512i c) {
      if constexpr (sizeof(Element<V>) == 4)
        return __m512i(_mm512_fmadd_round_ps(__m512(a), __m512(b), __m512(c), rounding));
      else
        return __m512i(_mm512_fmadd_round_pd(__m512d(a), __m512d(b), __m512d(c), rounding));
    };
    return byRegisters(op, a, b, c);
  }
}

// The same, rounded toward zero whatever the processor's mode.
template <class V>
inline V fmaTowardZero(V a, std::type_identity_t<V> b, std::type_identity_t<V> c) {
  return fma<_MM_FROUND_TO_ZERO | _MM_FROUND_NO_EXC>(a, b, c);
}

template <class V>
inline V sqrt(V v) {
  const auto op = [](__m512i r) {
    return sizeof(Element<V>) == 4 ? __m512i(_mm512_sqrt_ps(__m512(r))) : __m512i(_mm512_sqrt_pd(__m512d(r)));
  };
  return byRegisters(op, v);
}

// 1 / sqrt(v) for finite values above 0, to the last bit or two: a step of Newton's from an estimate.
inline Floats inverseSqrt(Floats v) {
  const Floats root(_mm512_rsqrt14_ps(__m512(v)));
  return root * fma(v * root, -0.5f * root, 1.5f);
}

// The magnitude of one value with the sign of another.
template <class V>
inline V copySign(V magnitude, V sign) {
  using Bits = std::conditional_t<sizeof(Element<V>) == 4, uint32_t, uint64_t>;
  const Bits top = Bits(1) << (sizeof(Bits) * 8 - 1);
  return bits<Element<V>>((bits<Bits>(magnitude) & ~top) | (bits<Bits>(sign) & top));
}

// Whole numbers, rounded as the processor is set.
template <class V>
inline V rint(V v) {
  const auto op = [](__m512i r) {
    return sizeof(Element<V>) == 4 ? __m512i(_mm512_roundscale_ps(__m512(r), _MM_FROUND_CUR_DIRECTION))
                                   : __m512i(_mm512_roundscale_pd(__m512d(r), _MM_FROUND_CUR_DIRECTION));
  };
  return byRegisters(op, v);
}

// Reals as 32-bit integers: toward zero, to nearest with ties to even, or in the processor's rounding mode. Values that
// don't fit become the lowest integer.
template <int rounding, class V>
inline auto toInt32(V v) {
  auto x = __builtin_bit_cast(Registers<V>, v);
  if constexpr (sizeof(Element<V>) == 4) {
    for (__m512i& r : x.r) r = _mm512_cvt_roundps_epi32(_mm512_castsi512_ps(r), rounding);
    return __builtin_bit_cast(Vec<int32_t, laneCount<V>>, x);
  } else {
    struct {
      __m256i r[sizeof(V) / 64];
    } half;
    for (int i = 0; i < int(sizeof(V) / 64); i++)
      half.r[i] = _mm512_cvt_roundpd_epi32(_mm512_castsi512_pd(x.r[i]), rounding);
    return __builtin_bit_cast(Vec<int32_t, laneCount<V>>, half);
  }
}
template <class V>
inline auto towardZeroInt32(V v) {
  return toInt32<_MM_FROUND_TO_ZERO | _MM_FROUND_NO_EXC>(v);
}
template <class V>
inline auto nearestInt32(V v) {
  return toInt32<_MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC>(v);
}
template <class V>
inline auto asSetInt32(V v) {
  return toInt32<_MM_FROUND_CUR_DIRECTION>(v);
}

// v * 2^floor(exponent), rounded once.
inline Floats timesPowerOf2(Floats v, Floats exponent) { return Floats(_mm512_scalef_ps(__m512(v), __m512(exponent))); }

// A positive x is mantissa(x) * 2^exponent(x) with the mantissa from 0.75 up to 1.5. The mantissa of a negative value
// is not a number; the exponents of 0 and of infinity are infinite.
inline Floats mantissa(Floats x) {
  return Floats(_mm512_getmant_ps(__m512(x), _MM_MANT_NORM_p75_1p5, _MM_MANT_SIGN_nan));
}
inline Floats exponent(Floats x) {
  return Floats(_mm512_getexp_ps(__m512(x))) - Floats(_mm512_getexp_ps(__m512(mantissa(x))));
}
inline Doubles mantissa(Doubles x) {
  return Doubles(_mm512_getmant_pd(__m512d(x), _MM_MANT_NORM_p75_1p5, _MM_MANT_SIGN_nan));
}
inline Doubles exponent(Doubles x) {
  return Doubles(_mm512_getexp_pd(__m512d(x))) - Doubles(_mm512_getexp_pd(__m512d(mantissa(x))));
}

// Sums and differences of integers up to 16 bits, limited to the range of their own type.
template <class V>
inline V addSaturated(V a, V b) {
  static_assert(sizeof(Element<V>) <= 2);
  if constexpr (std::is_signed_v<Element<V>>)
    return saturate<Element<V>>(to<int32_t>(a) + to<int32_t>(b));
  else
    return a + __builtin_elementwise_min(b, ~a);
}
template <class V>
inline V subtractSaturated(V a, V b) {
  static_assert(sizeof(Element<V>) <= 2);
  if constexpr (std::is_signed_v<Element<V>>)
    return saturate<Element<V>>(to<int32_t>(a) - to<int32_t>(b));
  else
    return __builtin_elementwise_max(a, b) - b;
}

// (a + b) / 2, rounded down. Unsigned integers have up to 16 bits.
template <class V>
inline V average(V a, V b) {
  if constexpr (std::is_signed_v<Element<V>>) {
    return ((a ^ b) >> 1) + (a & b);
  } else {
    const auto roundedUp = [](__m512i a, __m512i b) {
      return sizeof(Element<V>) == 1 ? _mm512_avg_epu8(a, b) : _mm512_avg_epu16(a, b);
    };
    return byRegisters(roundedUp, a, b) - ((a ^ b) & 1);
  }
}

// v >> n for every lane. Bytes are shifted in pairs, since the compiler would make the mask for it again each time.
template <class V>
inline V shiftRight(V v, int n) {
  if constexpr (sizeof(Element<V>) > 1)
    return v >> n;
  else
    return bits<uint8_t>(bits<uint16_t>(v) >> n) & uint8_t(0xff >> n);
}

// a * b * 2^-15 in 16 bits, ties up.
template <class V>
inline V multiplyHalfUp(V a, V b) {
  return byRegisters([](__m512i a, __m512i b) { return _mm512_mulhrs_epi16(a, b); }, a, b);
}

// The same, ties to even. The product's low half tells where a tie made an even result odd.
template <class V>
inline V multiplyRounded(V a, V b) {
  return multiplyHalfUp(a, b) + (a * b == V(0x4000));
}

// The upper halves of the products of unsigned 16-bit lanes.
template <class V>
inline V multiplyHigh(V a, V b) {
  return byRegisters([](__m512i a, __m512i b) { return _mm512_mulhi_epu16(a, b); }, a, b);
}

// a[0] * b[0] + a[1] * b[1], and so on for every pair of lanes. The sums of bytes must fit 16 bits.
template <class V>
inline auto multiplyPairs(V a, std::type_identity_t<V> b) requires std::is_same_v<Element<V>, int16_t> {
  return bits<int32_t>(byRegisters([](__m512i a, __m512i b) { return _mm512_madd_epi16(a, b); }, a, b));
}
inline Vec<int16_t, 32> multiplyPairs(Vec<uint8_t, 64> a, Vec<int8_t, 64> b) {
  return Vec<int16_t, 32>(_mm512_maddubs_epi16(__m512i(a), __m512i(b)));
}

// The sum of n bytes of memory.
inline uint32_t sumOfBytes(const uint8_t* p, int64_t n) {
  const auto ofEight = [](Vec<uint8_t, 64> v) { return _mm512_sad_epu8(__m512i(v), _mm512_setzero_si512()); };
  __m512i sums = _mm512_setzero_si512();
  for (; n > 64; n -= 64, p += 64) sums += ofEight(load<64>(p));
  return uint32_t(_mm512_reduce_add_epi64(sums + ofEight(load<64>(p, firstLanes(n)))));
}

// Four bytes compared with those at every place of v: lane i is the sum of |v[i + j] - four[j]| for j = 0 to 3. Only
// the first 35 bytes of v count.
inline Vec<uint16_t, 32> sumsOfDifferences(Line v, uint32_t four) {
  const __m512i places = _mm512_setr_epi64(0, 1, 1, 2, 2, 3, 3, 4);  // each quarter serves eight lanes from 11 bytes
  return Vec<uint16_t, 32>(
      _mm512_dbsad_epu8(_mm512_set1_epi32(int(four)), _mm512_permutexvar_epi64(places, __m512i(v)), 0x94));
}

// op(v, ...) in lanes twice as wide, W, whose results fit the narrow ones. Unsigned lanes are widened in place, the
// even and the odd ones apart: that is cheaper than to carry them to wider places and back.
template <class W, class Op, class V, class... More>
inline auto widened(const Op& op, V v, More... more) {
  using T = Element<V>;
  if constexpr (std::is_signed_v<T>) {
    return to<T>(op(to<W>(v), to<W>(more)...));
  } else {
    constexpr int width = sizeof(T) * 8;
    const W low = highest<T>;
    const auto even = to<W>(op(bits<W>(v) & low, bits<W>(more) & low...));
    const auto odd = to<W>(op(bits<W>(v) >> width, bits<W>(more) >> width...));
    return bits<T>(even | odd << width);
  }
}

// Two registers as one of lanes half as wide, saturated. The instructions work within the quarters of a register, so
// the quarters of a and b come out by turns.
template <class D>
inline __m512i pack(__m512i a, __m512i b) {
  if constexpr (std::is_same_v<D, int8_t>) return _mm512_packs_epi16(a, b);
  if constexpr (std::is_same_v<D, uint8_t>) return _mm512_packus_epi16(a, b);
  if constexpr (std::is_same_v<D, int16_t>) return _mm512_packs_epi32(a, b);
  if constexpr (std::is_same_v<D, uint16_t>) return _mm512_packus_epi32(a, b);
}

// The same for vectors of one register.
template <class D, class V>
inline auto packQuarters(V a, V b) {
  return Vec<D, 2 * laneCount<V>>(pack<D>(__m512i(a), __m512i(b)));
}

// The lanes of a and b by turns, saturated to 16 bits.
inline Vec<int16_t, 32> packedByTurns(Vec<int32_t, 16> a, Vec<int32_t, 16> b) {
  const __m512i x = __m512i(a), y = __m512i(b);
  return Vec<int16_t, 32>(pack<int16_t>(_mm512_unpacklo_epi32(x, y), _mm512_unpackhi_epi32(x, y)));
}

// saturate<D>(v) by way of pack(), which is faster than the instructions that the compiler picks. Where it could find a
// saturating sum or an average in the formula, saturate() is better still.
template <class D, class V>
inline auto packed(V v) {
  using T = Element<V>;
  const __m512i fromTwo = _mm512_setr_epi64(0, 2, 4, 6, 1, 3, 5, 7);
  const __m512i fromFour = _mm512_setr_epi32(0, 4, 8, 12, 1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15);
  if constexpr (laneCount<V> != 64 || !std::is_signed_v<T> || sizeof(T) > 4 || sizeof(D) >= sizeof(T)) {
    return saturate<D>(v);
  } else if constexpr (sizeof(T) == 2) {
    const auto [low, high] = halves(v);
    return Vec<D, 64>(_mm512_permutexvar_epi64(fromTwo, pack<D>(__m512i(low), __m512i(high))));
  } else {
    using Word = std::conditional_t<sizeof(D) == 1, int16_t, D>;
    const auto words = [](auto half) { return pack<Word>(__m512i(halves(half).low), __m512i(halves(half).high)); };
    const __m512i low = words(halves(v).low), high = words(halves(v).high);
    if constexpr (sizeof(D) == 1)
      return Vec<D, 64>(_mm512_permutexvar_epi32(fromFour, pack<D>(low, high)));
    else
      return __builtin_bit_cast(Vec<D, 64>, Registers<Vec<D, 64>>{_mm512_permutexvar_epi64(fromTwo, low),
                                                                  _mm512_permutexvar_epi64(fromTwo, high)});
  }
}

}  // namespace olmi

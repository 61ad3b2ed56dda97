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

// 0, 1, 2 and so on.
template <class V>
inline V numbered() {
  auto lanes = []<int... i>(std::integer_sequence<int, i...>) { return V{i...}; };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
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

// The lanes of a and b by turns.
template <class V, int... i>
inline auto alternating(V a, V b, std::integer_sequence<int, i...>) {
  return __builtin_shufflevector(a, b, (i / 2 + i % 2 * laneCount<V>)...);
}
template <class V>
inline auto alternating(V a, V b) {
  return alternating(a, b, std::make_integer_sequence<int, 2 * laneCount<V>>());
}

// A vector as the registers that hold it.
template <class V>
struct Registers {
  __m512i r[sizeof(V) / 64];
};

// Two registers as one of lanes half as wide, saturated. The instructions work within the quarters of a register, so
// the quarters of a and b come out by turns.
template <class D>
inline __m512i pack(__m512i a, __m512i b) {
  if constexpr (std::is_same_v<D, int8_t>) return _mm512_packs_epi16(a, b);
  if constexpr (std::is_same_v<D, uint8_t>) return _mm512_packus_epi16(a, b);
  if constexpr (std::is_same_v<D, int16_t>) return _mm512_packs_epi32(a, b);
  if constexpr (std::is_same_v<D, uint16_t>) return _mm512_packus_epi32(a, b);
}

// saturate<D>(v) by way of these instructions, which are faster than those that the compiler picks. Where it could find
// a saturating sum or an average in the formula, saturate() is better still.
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

// a * b + c, rounded once. Everywhere else products and sums round for themselves. An expression that may be contracted
// isn't enough: where its product has a second use, the compiler rounds it for both.
template <int rounding = _MM_FROUND_CUR_DIRECTION, class V>
inline V fma(V a, std::type_identity_t<V> b, std::type_identity_t<V> c) {
  if constexpr (sizeof(V) < 64) {
    Vec<Element<V>, 64 / sizeof(Element<V>)> x{}, y{}, z{};
    __builtin_memcpy(&x, &a, sizeof a), __builtin_memcpy(&y, &b, sizeof b), __builtin_memcpy(&z, &c, sizeof c);
    x = fma<rounding>(x, y, z);
    __builtin_memcpy(&a, &x, sizeof a);
    return a;
  } else {
    auto x = __builtin_bit_cast(Registers<V>, a), y = __builtin_bit_cast(Registers<V>, b),
         z = __builtin_bit_cast(Registers<V>, c);
    for (int i = 0; i < int(sizeof(V) / 64); i++)
      if constexpr (sizeof(Element<V>) == 4)
        x.r[i] = __m512i(_mm512_fmadd_round_ps(__m512(x.r[i]), __m512(y.r[i]), __m512(z.r[i]), rounding));
      else
        x.r[i] = __m512i(_mm512_fmadd_round_pd(__m512d(x.r[i]), __m512d(y.r[i]), __m512d(z.r[i]), rounding));
    return __builtin_bit_cast(V, x);
  }
}

// The same, rounded toward zero whatever the processor's mode.
template <class V>
inline V fmaTowardZero(V a, std::type_identity_t<V> b, std::type_identity_t<V> c) {
  return fma<_MM_FROUND_TO_ZERO | _MM_FROUND_NO_EXC>(a, b, c);
}

// Lanes that fill whole registers.
template <class V>
inline V sqrt(V v) {
  auto x = __builtin_bit_cast(Registers<V>, v);
  for (__m512i& r : x.r)
    r = sizeof(Element<V>) == 4 ? __m512i(_mm512_sqrt_ps(__m512(r))) : __m512i(_mm512_sqrt_pd(__m512d(r)));
  return __builtin_bit_cast(V, x);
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
  auto x = __builtin_bit_cast(Registers<V>, v);
  for (__m512i& r : x.r)
    if constexpr (sizeof(Element<V>) == 4)
      r = __m512i(_mm512_roundscale_ps(__m512(r), _MM_FROUND_CUR_DIRECTION));
    else
      r = __m512i(_mm512_roundscale_pd(__m512d(r), _MM_FROUND_CUR_DIRECTION));
  return __builtin_bit_cast(V, x);
}

// Reals as 32-bit integers, which they must fit: to nearest with ties to even, or in the processor's rounding mode.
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
inline auto nearestInt32(V v) {
  return toInt32<_MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC>(v);
}
template <class V>
inline auto asSetInt32(V v) {
  return toInt32<_MM_FROUND_CUR_DIRECTION>(v);
}

// One register of reals, for the elementary functions.
using Floats = Vec<float, 16>;
using Doubles = Vec<double, 8>;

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

// Lane i of the result is lane order[i] of v.
inline Floats permuted(Floats v, Vec<int32_t, 16> order) {
  return Floats(_mm512_permutexvar_ps(__m512i(order), __m512(v)));
}

// table[index] for a table of any length, read lane by lane.
template <class T>
inline Vec<T, 16> gather(const T* table, Vec<int32_t, 16> index) {
  static_assert(sizeof(T) == 4);
  return Vec<T, 16>(_mm512_i32gather_epi32(__m512i(index), table, 4));
}

// table[index] for indexes below 16. The 16 entries stand in the table again and again, until they fill a register.
template <class T>
inline Vec<T, 64 / sizeof(T)> lookup16(const T (&table)[64 / sizeof(T)], Vec<T, 64 / sizeof(T)> index) {
  const __m512i entries = _mm512_loadu_si512(table);
  if constexpr (sizeof(T) == 1) return Vec<T, 64>(_mm512_shuffle_epi8(entries, __m512i(index)));
  if constexpr (sizeof(T) == 2) return Vec<T, 32>(_mm512_permutexvar_epi16(__m512i(index), entries));
}

// op(a, b) in lanes twice as wide, W, whose results fit the narrow ones. Unsigned lanes are widened in place, the even
// and the odd ones apart: that is cheaper than to carry them to wider places and back.
template <class W, class Op, class V>
inline auto widened(const Op& op, V a, V b) {
  using T = Element<V>;
  if constexpr (std::is_signed_v<T>) {
    return to<T>(op(to<W>(a), to<W>(b)));
  } else {
    constexpr int width = sizeof(T) * 8;
    const W low = highest<T>;
    const auto even = to<W>(op(bits<W>(a) & low, bits<W>(b) & low));
    const auto odd = to<W>(op(bits<W>(a) >> width, bits<W>(b) >> width));
    return bits<T>(even | odd << width);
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

// (a + b) / 2 for integers up to 16 bits, rounded down.
template <class V>
inline V average(V a, V b) {
  if constexpr (std::is_signed_v<Element<V>>) {
    return ((a ^ b) >> 1) + (a & b);
  } else {
    auto x = __builtin_bit_cast(Registers<V>, a), y = __builtin_bit_cast(Registers<V>, b);
    for (int i = 0; i < int(sizeof(V) / 64); i++)
      x.r[i] = sizeof(Element<V>) == 1 ? _mm512_avg_epu8(x.r[i], y.r[i]) : _mm512_avg_epu16(x.r[i], y.r[i]);
    return __builtin_bit_cast(V, x) - ((a ^ b) & 1);  // the instruction rounds up
  }
}

// a * b * 2^-15 in 16 bits, ties to even.
template <class V>
inline V multiplyRounded(V a, V b) {
  auto x = __builtin_bit_cast(Registers<V>, a), y = __builtin_bit_cast(Registers<V>, b);
  for (int i = 0; i < int(sizeof(V) / 64); i++) x.r[i] = _mm512_mulhrs_epi16(x.r[i], y.r[i]);
  // The instruction takes ties up. The product's low half tells where that made an even result odd.
  return __builtin_bit_cast(V, x) + (a * b == V(0x4000));
}

// a[0] * b[0] + a[1] * b[1], and so on for every pair of lanes. Those of bytes must fit 16 bits.
inline Vec<int32_t, 16> multiplyPairs(Vec<int16_t, 32> a, Vec<int16_t, 32> b) {
  return Vec<int32_t, 16>(_mm512_madd_epi16(__m512i(a), __m512i(b)));
}
inline Vec<int16_t, 32> multiplyPairs(Vec<uint8_t, 64> a, Vec<int8_t, 64> b) {
  return Vec<int16_t, 32>(_mm512_maddubs_epi16(__m512i(a), __m512i(b)));
}

// A set of lanes, one bit for each: bit 0 is the first.
using Lanes = uint64_t;
inline constexpr Lanes allLanes = ~Lanes(0);

inline Lanes firstLanes(int64_t n) { return n >= 64 ? allLanes : (Lanes(1) << n) - 1; }

// The first n of every `period` lanes. The period divides 64.
inline Lanes firstInEach(int period, int n) { return allLanes / firstLanes(period) * firstLanes(n); }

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

// One register, a cache line of bytes.
using Line = Vec<uint8_t, 64>;

// Memory that fits a quarter of a register, in each of the four. Reads the chosen bytes only.
inline Line inEachQuarter(const void* p, Lanes inUse) {
  return __builtin_bit_cast(Line, _mm512_broadcast_i32x4(_mm_maskz_loadu_epi8(__mmask16(inUse), p)));
}

// Byte i becomes byte places[i] of its quarter of the register.
inline Line pickInQuarters(Line v, Line places) {
  return __builtin_bit_cast(Line,
                            _mm512_shuffle_epi8(__builtin_bit_cast(__m512i, v), __builtin_bit_cast(__m512i, places)));
}

// Lane i becomes lane places[i]. Integers up to 32 bits, one register.
template <class V>
inline V pick(V v, V places) {
  if constexpr (sizeof(Element<V>) == 1) {  // by the words that hold them, those for the even and for the odd places
    const auto words = bits<uint16_t>(v), pairs = bits<uint16_t>(places);
    auto bytes = [&](auto place) { return pick(words, place >> 1) >> (place & 1) * 8 & 0xff; };
    return bits<uint8_t>(bytes(pairs & 0xff) | bytes(pairs >> 8) << 8);
  }
  const __m512i r = __builtin_bit_cast(__m512i, v), p = __builtin_bit_cast(__m512i, places);
  if constexpr (sizeof(Element<V>) == 2) return __builtin_bit_cast(V, _mm512_permutexvar_epi16(p, r));
  if constexpr (sizeof(Element<V>) == 4) return __builtin_bit_cast(V, _mm512_permutexvar_epi32(p, r));
}

// Lane i becomes lane from(i) of a and b, laid side by side. What is known before the program runs needs no places.
template <class V, class F>
inline V shuffle(V a, V b, F) {
  auto lanes = [&]<int... i>(std::integer_sequence<int, i...>) { return V(__builtin_shufflevector(a, b, F()(i)...)); };
  return lanes(std::make_integer_sequence<int, laneCount<V>>());
}

// Keeps the compiler from merging the shuffles before and after: two cheap ones can make one that the machine lacks.
template <class V>
inline V settled(V v) {
  asm("" : "+v"(v));
  return v;
}

// The first 12 or 16 bytes at each of four places, each in a quarter of a register.
template <int bytes>
inline Line loadQuarters(const uint8_t* const (&from)[4]) {
  __m512i r = _mm512_setzero_si512();
#pragma unroll
  for (int k = 0; k < 4; k++)
    r = _mm512_mask_broadcast_i32x4(r, 15 << 4 * k, _mm_maskz_loadu_epi32((1 << bytes / 4) - 1, from[k]));
  return __builtin_bit_cast(Line, r);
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

// The chosen channels of the chosen pixels, for pixels of 1 to 4 channels.
inline Lanes lanesOf(Lanes pixels, int channels, Lanes chosen) {
  static constexpr Lanes firstOfEach[] = {0, allLanes, allLanes / 3, 0x9249249249249249, allLanes / 15};
  return _pdep_u64(pixels, firstOfEach[channels]) * chosen;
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

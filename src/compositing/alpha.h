// The colours and alphas that come of laying image A over image B, for every operator and type. A and B are colours, a
// and b their alphas, lane by lane.
#pragma once

#include "core/image.h"
#include "core/math.h"
#include "core/round.h"
#include "core/shuffle.h"

namespace olmi {

enum Operator { Over, In, Out, ATop, Xor, Plus };

// Calls run<operator, premultiplied>() for an AlphaType from 0 to 11.
template <class Run>
inline void withOperator(int alphaType, const Run& run) {
  [&]<int... i>(std::integer_sequence<int, i...>) {
    (void)((alphaType == i &&
            (run.template operator()<Operator(i % AlphaPremulFlag), (i >= AlphaPremulFlag)>(), true)) ||
           ...);
  }
  (std::make_integer_sequence<int, 2 * AlphaPremulFlag>());
}

inline StatusCode alphaTypes(int type, int count = 2 * AlphaPremulFlag) {
  return type >= 0 && type < count ? Ok : ErrAlphaType;
}

// An image whose pixels all have the same alpha.
template <class T>
struct AlphaImage {
  Image<const T> image;
  T alpha;
};

template <class T>
struct Composite;  // colour<operator, premultiplied>(A, a, B, b)

// ---- unsigned 8 and 16 bits

// Products of 32 bits in two lanes of 16.
template <class V>
struct Wide {
  V low, high;
};
template <class V>
inline Wide<V> times(V a, std::type_identity_t<V> b) {
  return {a * b, multiplyHigh(a, b)};
}
// 1 where the condition holds, else 0.
template <class C>
inline auto oneWhere(C condition) {
  return bits<uint16_t>(condition) & 1;
}
template <class V>
inline Wide<V> operator+(Wide<V> a, Wide<V> b) {
  const V low = a.low + b.low;
  return {low, addSaturated(addSaturated(a.high, b.high), oneWhere(low < a.low))};
}

// v / 255 to nearest, for v up to 255 * 255.
template <class V>
inline V by255(V v) {
  v += 128;
  return (v + (v >> 8)) >> 8;
}
// v / 65535 to nearest.
template <class V>
inline V by65535(Wide<V> v) {
  const V high = addSaturated(v.high, oneWhere(v.low >= 0x8000)), sum = v.low + 0x8000 + high;
  return addSaturated(high, oneWhere(sum < high));
}
// v / 255^2 for v up to 255^3. This is an approximation, sometimes one off next to a half; its values are part of what
// the functions promise.
template <class V>
inline V by255Squared(Wide<V> v) {
  V high = v.high + oneWhere(v.low >= 0x8000);
  high += oneWhere(high >= 128);
  const V rest = subtractSaturated((high << 9) + (v.low >> 7), high);
  return high + oneWhere(bits<int16_t>(v.low) > bits<int16_t>(v.low + rest));
}

template <>
struct Composite<uint8_t> {
  template <Operator op, bool premultiplied, class V>
  static V colour(V A, V a, V B, V b) {
    if constexpr (op == Plus && premultiplied) return addSaturated(A, B);
    return widened<uint16_t>(
        [](auto A, auto a, auto B, auto b) {
          using W = decltype(A);
          const W notA = 255 - a, notB = 255 - b;
          // A sum of two products may pass 16 bits: it saturates.
          const auto sumBy255 = [](W x, W y) {
            const W sum = addSaturated(addSaturated(x, y), W(128));
            return addSaturated(sum, sum >> 8) >> 8;
          };
          const auto result = [=]() -> W {
            if constexpr (premultiplied) {
              if (op == Over) return A + by255(B * notA);
              if (op == In) return by255(A * b);
              if (op == Out) return by255(A * notB);
              return sumBy255(op == ATop ? A * b : A * notB, B * notA);
            } else {
              if (op == Over) return by255(A * a + by65535(times(B * b, notA * 257)));
              if (op == In) return by255Squared(times(A * a, b));
              if (op == Out) return by255Squared(times(A * a, notB));
              if (op == ATop) return by255Squared(times(A * a + B * notA, b));
              if (op == Xor) return by255Squared(times(A * a, notB) + times(B * b, notA));
              return sumBy255(A * a, B * b);
            }
          };
          return __builtin_elementwise_min(result(), W(255));
        },
        A, a, B, b);
  }
};

// Products of three values are computed in reals: N * 2^-32 (1 + 2^-15) is N / 65535^2.
template <>
struct Composite<uint16_t> {
  template <Operator op, bool premultiplied, class V>
  static V colour(V A, V a, V B, V b) {
    if constexpr (op == Plus) return premultiplied ? addSaturated(A, B) : by65535(times(A, a) + times(B, b));
    if constexpr (premultiplied) {
      if (op == Over) return addSaturated(A, by65535(times(B, ~a)));
      if (op == In) return by65535(times(A, b));
      if (op == Out) return by65535(times(A, ~b));
      return by65535(times(A, op == ATop ? b : ~b) + times(B, ~a));
    } else {
      return inReals<op>(to<float>(A), to<float>(a), to<float>(B), to<float>(b));
    }
  }

 private:
  template <Operator op, class F>
  static auto inReals(F A, F a, F B, F b) {
    constexpr float M = 65535, scale = 0x1.0002p-32;
    const auto rounded = [](F v) { return toInteger<uint16_t, RoundAsSet>(v); };
    if (op == In) return rounded(A * b * a * scale);
    if (op == Out) return rounded(A * (M - b) * a * scale);
    if (op == ATop) return rounded(-(fma(a - M, B, -(A * a)) * (b * scale)));
    const F product = B * b;
    return rounded(fma(fma(A, op == Over ? F(M) : M - b, -product), a, product * M) * scale);
  }
};

// The alpha of the result from the alphas alone. It is made like a premultiplied colour.
template <Operator op, class V>
inline V alphaAlone(V a, V b);

// ---- signed 16 bits

// value / 32767 to nearest, from value + 16384. A value of -16384 gives 0, and 16384 gives 1.
template <class V>
inline V by32767(V valueAndHalf) {
  return (valueAndHalf + (valueAndHalf >> 15)) >> 15;
}

// Alphas below 0 are taken as they are. Some results wrap then, others are limited.
template <>
struct Composite<int16_t> {
  static constexpr float M = 32767, scale = 0x1.0002p-15, scaleSquared = 0x1.0004p-30;  // 1 / M, 1 / M^2

  template <class V>
  static auto wrapped(V v) {
    return to<int16_t>(v);
  }
  template <class V>
  static auto limited(V v) {
    return saturate<int16_t>(v);
  }

  template <Operator op, bool premultiplied, class V>
  static V colour(V A16, V a16, V B16, V b16) {
    if constexpr (premultiplied && op != ATop && op != Xor) {
      const auto A = to<int32_t>(A16), a = to<int32_t>(a16), B = to<int32_t>(B16), b = to<int32_t>(b16);
      if (op == Over) return limited(A + by32767(B * (32767 - a) + 16384));
      if (op == In) return wrapped(by32767(A * b + 16384));
      if (op == Out) return wrapped(by32767(A * (32767 - b) + 16384));
      return limited(A + B);
    } else {
      const auto A = to<float>(A16), a = to<float>(a16), B = to<float>(B16), b = to<float>(b16);
      using F = std::remove_const_t<decltype(A)>;
      if (premultiplied) return limited(asSetInt32(scale * fma(M - a, B, A * (op == ATop ? b : F(M - b)))));
      if (op == Over) return wrapped(asSetInt32(fma(scale * (M - a), b * B, a * A) * scale));
      if (op == In) return wrapped(asSetInt32(scaleSquared * A * a * b));
      if (op == Out) return wrapped(asSetInt32(scaleSquared * A * a * (M - b)));
      if (op == ATop) return wrapped(asSetInt32(fma(A, a, B * (M - a)) * (b * scaleSquared)));
      if (op == Xor) return wrapped(asSetInt32(scaleSquared * fma(a, fma(M - b, A, -(b * B)), M * (b * B))));
      return limited(asSetInt32(scale * fma(A, a, B * b)));
    }
  }

  template <Operator op, bool premultiplied, class V>
  static V alpha(V a16, V b16) {
    const auto a = to<float>(a16), b = to<float>(b16);
    using F = std::remove_const_t<decltype(a)>;
    if (op == ATop) return b16;
    if (op == Xor) return wrapped(asSetInt32(scale * fma(M - b, a, (M - a) * b)));
    if (op == Plus) return limited(to<int32_t>(a16) + to<int32_t>(b16));
    if (premultiplied) return alphaAlone<op>(a16, b16);
    const auto part = [](F x, F y) { return by32767(asSetInt32(fma(x, y, F(16384)))); };
    if (op == Over) return wrapped(to<int32_t>(a16) + part(M - a, b));
    return wrapped(part(op == In ? b : F(M - b), a));
  }
};

// ---- 32 bits

template <class T>
struct CompositeIntegers {
  static constexpr bool isSigned = std::is_signed_v<T>;
  using Wide = std::conditional_t<isSigned, int64_t, uint64_t>;
  static constexpr Wide M = highest<T>;
  static constexpr double scale = isSigned ? 0x1.00000002p-31 : 0x1.00000001p-32;  // 1 / M
  static constexpr double scaleSquared = isSigned ? 0x1.00000004p-62 : 0x1.00000002p-64;

  // v / M to nearest.
  template <class W>
  static W byM(W v) {
    if constexpr (isSigned) {
      const W sign = v >> 63, sum = (v ^ sign) - sign + (Wide(1) << 30);
      return (((sum + (sum >> 31)) >> 31) ^ sign) - sign;
    } else {
      const Wide half = Wide(1) << 31;
      return (v + half + 1 + ((v + half) >> 32)) >> 32;
    }
  }

  template <Operator op, bool premultiplied, class V>
  static V colour(V A32, V a32, V B32, V b32) {
    if constexpr (premultiplied && op != ATop && op != Xor) {
      const auto A = to<Wide>(A32), a = to<Wide>(a32), B = to<Wide>(B32), b = to<Wide>(b32);
      if (op == Over) return saturate<T>(A + byM(B * (M - a)));
      if (op == In) return to<T>(byM(A * b));
      if (op == Out) return to<T>(byM(A * (M - b)));
      return saturate<T>(A + B);
    } else {
      const auto A = to<double>(A32), a = to<double>(a32), B = to<double>(B32), b = to<double>(b32);
      using F = std::remove_const_t<decltype(A)>;
      const F notA = double(M) - a, notB = double(M) - b;
      const auto rounded = [](F v) { return toInteger<T, RoundAsSet>(v); };
      if (premultiplied) return rounded(fma(notA, B, A * (op == ATop ? b : notB)) * scale);
      if (op == Over) return rounded(fma(notA * scale, b * B, a * A) * scale);
      if (op == In) return rounded(A * a * b * scaleSquared);
      if (op == Out) return rounded(A * a * notB * scaleSquared);
      if (op == ATop) return rounded(fma(A, a, B * notA) * (b * scaleSquared));
      if (op == Xor) return rounded(fma(b, fma(notA, B, -(a * A)), a * A * double(M)) * scaleSquared);
      return rounded(fma(a, A, B * b) * scale);
    }
  }
};
template <>
struct Composite<int32_t> : CompositeIntegers<int32_t> {};
template <>
struct Composite<uint32_t> : CompositeIntegers<uint32_t> {};

// Sums of products are formed in double and rounded once. Nothing is limited.
template <>
struct Composite<float> {
  template <Operator op, bool premultiplied, class V>
  static V colour(V A, V a, V B, V b) {
    // The colours as they would be if they were premultiplied.
    const V x = premultiplied ? A : A * a, y = premultiplied ? B : B * b;
    if (op == In) return premultiplied ? b * A : a * b * A;
    if (op == Plus) return premultiplied ? A + B : fma(a, A, y);
    const auto notA = 1 - to<double>(a), notB = 1 - to<double>(b);
    if (op == Over) return to<float>(fma(to<double>(y), notA, to<double>(x)));
    if (op == Out) return to<float>(to<double>(x) * notB);
    if (op == ATop) return to<float>(fma(to<double>(y), notA, to<double>(premultiplied ? b * A : a * b * A)));
    return to<float>(fma(to<double>(x), notB, notA * to<double>(y)));
  }
};

// ---- alphas and pixels

template <Operator op, class V>
inline V alphaAlone(V a, V b) {
  using T = Element<V>;
  using C = Composite<T>;
  if constexpr (op == ATop) return b;
  if constexpr (op == Over && std::is_integral_v<T>) return a + C::template colour<Out, true>(b, b, a, a);
  if constexpr (op == Xor && std::is_same_v<T, int16_t>) {
    const auto x = to<float>(a), y = to<float>(b);
    return C::wrapped(by32767(asSetInt32(fma(C::M - x, y, fma(C::M - y, x, 16384)))));
  }
  return C::template colour<op, true>(a, a, b, b);
}

// Pixels of four channels, the last of which is alpha.
template <Operator op, bool premultiplied, class V>
inline V pixels(V A, V B) {
  using T = Element<V>;
  const auto alphaOf = [](int i) { return i | 3; };
  const V a = shuffle(A, A, alphaOf), b = shuffle(B, B, alphaOf);
  if constexpr (std::is_unsigned_v<T> && sizeof(T) < 4) {
    // Alpha comes out as the colour of a white pixel.
    const V white = highest<T>;
    if (!premultiplied) A = choose(colourLanes, A, white), B = choose(colourLanes, B, white);
    return Composite<T>::template colour<op, premultiplied>(A, a, B, b);
  } else {
    const V colours = Composite<T>::template colour<op, premultiplied>(A, a, B, b);
    if constexpr (std::is_same_v<T, int16_t>)
      return choose(colourLanes, colours, Composite<T>::template alpha<op, premultiplied>(a, b));
    else
      return choose(colourLanes, colours, alphaAlone<op>(a, b));
  }
}

}  // namespace olmi

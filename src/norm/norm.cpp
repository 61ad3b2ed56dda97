// Norm, NormDiff and NormRel.
#include <olmi/norm.h>

#include <array>
#include <cfloat>
#include <cmath>

#include "core/exports.h"
#include "core/math.h"
#include "core/reduce.h"
#include "core/shuffle.h"

namespace olmi {
namespace {

enum Kind { Inf, L1, L2 };

struct Measure {
  Layout layout;
  RoiSizeL roi;
  int hint = 0;  // for sums of floats

  bool accurate() const { return hint == HintAccurate; }
  // Only accurate sums take rows that don't begin at whole elements.
  template <class T>
  Image<T> rows(Image<T> image) const {
    return accurate() ? image : inWholeElements(image);
  }
};

using PerChannel = std::array<double, 4>;

// The measures of the difference of two images, and of the second image alone.
using Both = std::array<PerChannel, 2>;

// Two partial results become one. Of maxima the first stays only if it is greater: a NaN there goes away, and one that
// comes second replaces all before it.
template <Kind kind>
constexpr auto join = [](auto a, auto b) {
  if constexpr (kind == Inf)
    return a > b ? a : b;
  else
    return a + b;
};

// The magnitude of a value, or of a difference. The magnitudes of signed integers need the unsigned type.
template <class V>
auto magnitude(V v) {
  using T = Element<V>;
  if constexpr (std::is_unsigned_v<T>)
    return v;
  else if constexpr (std::is_integral_v<T>)
    return bits<std::make_unsigned_t<T>>(__builtin_elementwise_abs(v));
  else
    return __builtin_elementwise_abs(v);
}
template <class V>
auto magnitude(V a, V b) {
  using T = Element<V>;
  if constexpr (std::is_floating_point_v<T>) {
    return magnitude(a - b);
  } else if constexpr (std::is_unsigned_v<T>) {
    return __builtin_elementwise_max(a, b) - __builtin_elementwise_min(a, b);
  } else {  // unsigned numbers in the same order
    using U = std::make_unsigned_t<T>;
    return magnitude(bits<U>(a ^ lowest<T>), bits<U>(b ^ lowest<T>));
  }
}

// ---- The greatest magnitude, the sum of magnitudes or the sum of squares of one image, or of the difference of two.

// Integers are exact, whatever the order.
template <Kind kind, class T, class... S>
PerChannel measure(const Measure& m, Image<const T> src, S... second) {
  using U = std::make_unsigned_t<T>;
  PerChannel result{};
  if constexpr (kind == Inf) {
    constexpr int N = 64 / sizeof(T);
    const auto include = [](auto most, auto... v) { return join<Inf>(most, magnitude(v...)); };
    Vec<U, N> most[3] = {};
    for (int64_t y = 0; y < m.roi.height; y++)
      reduceRow<N>(most, include, 0, m.roi.width * m.layout.channels, src.row(y), second.row(y)...);
    const auto all = foldChannels(most[0], most[1], most[2], m.layout.channels, join<Inf>);
    std::copy_n(all.begin(), 4, result.begin());
  } else {
    using Square = std::conditional_t<sizeof(T) == 1, uint16_t, uint32_t>;
    using SquareSum = std::conditional_t<sizeof(T) == 1, uint32_t, uint64_t>;
    const auto term = [](auto... v) {
      if constexpr (kind == L1) {
        return magnitude(v...);
      } else {
        const auto x = (to<Square>(v) - ...);  // negative numbers wrap, but their squares are right
        return x * x;
      }
    };
    using Part = std::conditional_t<kind == L1, Square, SquareSum>;
    constexpr Part largest = kind == L1 ? highest<U> : Part(highest<U>) * highest<U>;
    sumRows<Part>(result.data(), highest<Part> / largest, term, m.layout, m.roi, src, second...);
  }
  return result;
}

// The last bits of sums of floats depend on the order of the additions, and what a NaN leaves of a maximum on the order
// of the comparisons. Samples go to sets of lanes, so many at a time, or by pixels, or by rows:
//
//                one image      difference     both at once, for a relative norm
//   Inf   C1     2 sets, 16     1 set, 32      1 set, 16
//         C4     2 sets, 16     2 sets, 16     by pixels
//   L1    C1     1 set, 32      2 sets, 16     1 set, 16
//         C4     1 set, 32      2 sets, 16     by pixels
//   L2    C1     2 sets, 16     1 set, 16      1 set, 16
//         C4     2 sets, 16     1 set, 16      by pixels
//   all   C3     3 sets, 16     3 sets, 16     one after the other
//   accurate     by rows        by rows        by rows for C1, else one after the other

// Adds samples to as many lanes, or to half as many.
template <Kind kind, class Sum, class V>
Sum include(Sum sum, V v) {
  if constexpr (laneCount<V> == laneCount<Sum>) {
    if constexpr (kind == L2)
      return fma(v, v, sum);
    else
      return join<kind>(sum, magnitude(v));
  } else {
    const auto [low, high] = halves(v);
    if constexpr (kind == Inf)
      return include<kind>(include<kind>(sum, low), high);
    else if constexpr (kind == L1)
      return sum + (magnitude(low) + magnitude(high));
    else
      return sum + fma(high, high, low * low);
  }
}

// Single precision. Sets of 16 lanes, which live through all rows, take `samples` each at a time. What is left of a row
// goes to sets of 8 in the same way, and then to the first of these.
template <Kind kind, int sets, int samples, class... S>
PerChannel measureInSets(const Measure& m, Image<const S>... src) {
  const auto op = [](auto sum, auto... v) { return include<kind>(sum, (v - ...)); };
  Vec<float, 16> wide[3] = {};
  Vec<float, 8> narrow[3] = {};
  const int64_t n = m.roi.width * m.layout.channels;
  for (int64_t y = 0; y < m.roi.height; y++) {
    int64_t i = reduceBlocks<samples, sets>(wide, op, 0, n, src.row(y)...);
    i = reduceBlocks<samples / 2, sets>(narrow, op, i, n, src.row(y)...);
    if (sets < 3) i = reduceBlocks<8, 1>(narrow, op, i, n, src.row(y)...);
    if (i == n) continue;
    for (int k = 0; k < (sets < 3 ? 1 : 3); k++)  // the free lanes take part with a 0, which wipes out a NaN
      narrow[k] = op(narrow[k], load<8>(src.row(y) + i + 8 * k, firstLanes(std::max<int64_t>(0, n - i - 8 * k)))...);
  }

  const auto joined = [&](int k, int low, int high) {
    return join<kind>(join<kind>(narrow[k], halves(wide[low]).low), halves(wide[high]).high);
  };
  float lanes[24];
  if (sets == 3) {  // lane i of the three results together belongs to channel i % 3
    store(lanes, joined(0, 0, 1));
    store(lanes + 8, joined(1, 2, 0));
    store(lanes + 16, joined(2, 1, 2));
  } else {
    // A second set that stayed empty wipes out a NaN. Where 16 samples go to one set, there is none.
    const auto first = joined(0, 0, 0);
    store(lanes, sets * samples == 32 ? join<kind>(first, joined(1, 1, 1)) : first);
  }
  foldHalves(lanes, sets == 3 ? 24 : 8, m.layout.channels, join<kind>);
  return {lanes[0], lanes[1], lanes[2], lanes[3]};
}

// Single precision. Four channels of one pixel, or of two, go to four lanes.
template <Kind kind>
Both measureByPixels(const Measure& m, Image<const float> a, Image<const float> b) {
  struct Sums {
    Vec<float, 4> difference, second;
  } sums{};
  const auto op = [](Sums sums, auto a, auto b) {
    return Sums{include<kind>(sums.difference, a - b), include<kind>(sums.second, b)};
  };
  for (int64_t y = 0; y < m.roi.height; y++) {
    const int64_t n = 4 * m.roi.width, i = reduceBlocks<8, 1>(&sums, op, 0, n, a.row(y), b.row(y));
    reduceBlocks<4, 1>(&sums, op, i, n, a.row(y), b.row(y));
  }
  Both result;
  store(result[0].data(), to<double>(sums.difference));
  store(result[1].data(), to<double>(sums.second));
  return result;
}

// Double precision. Lanes for 16 pixels are emptied after every row. What is left of a row goes to those of the first 8
// pixels, 8 at a time, or to all 16. One channel can go as two, for even and for odd columns: then a row may end with
// half a pixel.
template <Kind kind, int channels, bool restToAll, class... S>
PerChannel addByRows(int64_t n, int64_t height, Image<const S>... src) {
  constexpr int c = channels;
  const auto op = [](auto sum, auto... v) {
    if constexpr (kind == L1) return sum + magnitude(to<double>((v - ...)));
    const auto x = (to<double>(v) - ...);
    return fma(x, x, sum);
  };
  PerChannel sums{};
  for (int64_t y = 0; y < height; y++) {
    const int64_t whole = n / c * c;
    Vec<double, 8> parts[2 * c] = {};
    int64_t i = reduceBlocks<8, 2 * c>(parts, op, 0, whole, src.row(y)...);
    if (!restToAll) i = reduceBlocks<8, c>(parts, op, i, whole, src.row(y)...);
    reduceRest<8, 2 * c>(parts, op, i, whole, src.row(y)...);
    double lanes[16 * c];
    for (int k = 0; k < 2 * c; k++) store(lanes + 8 * k, parts[k]);
    foldHalves(lanes, 16 * c, c, join<kind>);
    for (int k = 0; k < c; k++) sums[k] += lanes[k];
    if (whole < n) sums[0] = op(Vec<double, 8>(sums[0]), load<8>(src.row(y) + whole, firstLanes(1))...)[0];
  }
  return sums;
}

template <Kind kind, class... S>
PerChannel measureByRows(const Measure& m, Image<const float> src, S... second) {
  constexpr bool difference = sizeof...(S), restToAll = difference && kind == L1;
  const int64_t n = m.roi.width * m.layout.channels;
  if (m.layout.channels == 3) return addByRows<kind, 3, restToAll>(n, m.roi.height, src, second...);
  if (m.layout.channels == 4) return addByRows<kind, 4, restToAll>(n, m.roi.height, src, second...);
  if (difference && kind == L2) return addByRows<kind, 1, restToAll>(n, m.roi.height, src, second...);
  const PerChannel sums = addByRows<kind, 2, restToAll>(n, m.roi.height, src, second...);
  return {sums[1] + sums[0]};
}

// Floats as in the first two columns of the table.
template <Kind kind>
PerChannel measure(const Measure& m, Image<const float> src) {
  if constexpr (kind != Inf)
    if (m.accurate()) return measureByRows<kind>(m, src);
  if (m.layout.channels == 3) return measureInSets<kind, 3, 16>(m, src);
  return kind == L1 ? measureInSets<kind, 1, 32>(m, src) : measureInSets<kind, 2, 16>(m, src);
}
template <Kind kind>
PerChannel measure(const Measure& m, Image<const float> a, Image<const float> b) {
  if constexpr (kind != Inf)
    if (m.accurate()) return measureByRows<kind>(m, a, b);
  if (m.layout.channels == 3) return measureInSets<kind, 3, 16>(m, a, b);
  if (kind == L2) return measureInSets<kind, 1, 16>(m, a, b);
  if (kind == Inf && m.layout.channels == 1) return measureInSets<kind, 1, 32>(m, a, b);
  return measureInSets<kind, 2, 16>(m, a, b);
}

// ---- Norms

template <Kind kind, class T, class... S>
PerChannel norm(Measure m, Image<const T> src, S... second) {
  PerChannel value{};
  constexpr int64_t strip = 32768;
  if (kind == L2 && sizeof(T) == 1 && !sizeof...(S) && m.roi.width > strip) {
    // Wide images are measured in strips, whose norms are rounded: that decides the last bit.
    for (int64_t x = 0, width = m.roi.width; x < width; x += strip) {
      m.roi.width = std::min(strip, width - x);
      const PerChannel part = norm<kind>(m, Image{src.first + x * m.layout.channels, src.step});
      for (int c = 0; c < 4; c++) value[c] = std::fma(part[c], part[c], value[c]);
    }
  } else {
    value = measure<kind>(m, src, second...);
  }
  if (kind == L2)
    for (double& v : value) v = std::sqrt(v);
  return value;
}

template <class T, class... S>
StatusCode check(RoiSizeL roi, double* value, Image<const T> src, S... second) {
  const StatusCode error = steps(src.step, second.step...);
  return firstError(pointers(src.first, second.first..., value), std::is_same_v<T, uint16_t> ? error : Ok, size(roi),
                    error);
}

template <Kind kind, class... S>
StatusCode absoluteNorm(const Measure& m, double* value, Image<const S>... src) {
  if (StatusCode error = check(m.roi, value, src...)) return error;
  const PerChannel result = norm<kind>(m, m.rows(src)...);
  std::copy_n(result.begin(), m.layout.channels, value);
  return Ok;
}

// ---- Relative norms

// Both measures for a relative norm: integers one after the other, floats as in the last column of the table.
template <Kind kind, class T>
Both measureBoth(const Measure& m, Image<const T> a, Image<const T> b) {
  return {measure<kind>(m, a, b), measure<kind>(m, b)};
}

template <Kind kind>
Both measureBoth(const Measure& m, Image<const float> a, Image<const float> b) {
  if (m.layout.channels == 4) return measureByPixels<kind>(m, a, b);
  if constexpr (kind != Inf)
    if (m.accurate()) {
      const auto sum = [&](auto... src) { return addByRows<kind, 1, kind == L1>(m.roi.width, m.roi.height, src...); };
      return {sum(a, b), sum(b)};
    }
  return {measureInSets<kind, 1, 16>(m, a, b), measureInSets<kind, 1, 16>(m, b)};
}

template <Kind kind, class T>
StatusCode relativeNorm(const Measure& m, double* value, Image<const T> a, Image<const T> b) {
  if (StatusCode error = check(m.roi, value, a, b)) return error;
  constexpr bool real = std::is_floating_point_v<T>;
  const int channels = m.layout.channels;
  // Some forms divide the norms of their own functions. The others measure both at once, and of squares they take the
  // root of the quotient.
  const bool dividesNorms = channels > 1 && (real ? channels == 3 || m.accurate() : kind == L2);
  if (channels == 1 || dividesNorms) a = m.rows(a), b = m.rows(b);
  const auto [difference, second] =
      dividesNorms ? Both{norm<kind>(m, a, b), norm<kind>(m, b)} : measureBoth<kind>(m, a, b);

  // A NaN in the second image gives NaN in these forms, and counts as 0 in the others.
  const bool passesNaN = kind == Inf ? channels != 3 : channels == 4 && (kind == L1 || m.accurate());
  StatusCode status = Ok;
  for (int c = 0; c < channels; c++) {
    if (second[c] >= DBL_MIN || (passesNaN && std::isnan(second[c]))) {
      const double quotient = settled(difference[c]) / second[c];  // else compilers divide first, then ask
      value[c] = kind == L2 && !dividesNorms ? std::sqrt(quotient) : quotient;
    } else {
      value[c] = difference[c] < DBL_MIN ? -std::numeric_limits<double>::quiet_NaN() : HUGE_VAL;
      status = WarnDivByZero;
    }
  }
  return status;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define NORMS(L, kind, type, T, ...)                                                                           \
  StatusCode olmiNorm_##kind##_##type##_##L##R(const T* src, int srcStep, RoiSize roi,                         \
                                               double* value __VA_OPT__(, int) __VA_ARGS__) {                  \
    return absoluteNorm<kind>({L, wide(roi) __VA_OPT__(, ) __VA_ARGS__}, value, Image{src, srcStep});          \
  }                                                                                                            \
  StatusCode olmiNormDiff_##kind##_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step,   \
                                                   RoiSize roi, double* value __VA_OPT__(, int) __VA_ARGS__) { \
    return absoluteNorm<kind>({L, wide(roi) __VA_OPT__(, ) __VA_ARGS__}, value, Image{src1, src1Step},         \
                              Image{src2, src2Step});                                                          \
  }                                                                                                            \
  StatusCode olmiNormRel_##kind##_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step,    \
                                                  RoiSize roi, double* value __VA_OPT__(, int) __VA_ARGS__) {  \
    return relativeNorm<kind>({L, wide(roi) __VA_OPT__(, ) __VA_ARGS__}, value, Image{src1, src1Step},         \
                              Image{src2, src2Step});                                                          \
  }

#define ALL_NORMS(type, T) \
  EXPORT_C1_C3_C4(NORMS, Inf, type, T) EXPORT_C1_C3_C4(NORMS, L1, type, T) EXPORT_C1_C3_C4(NORMS, L2, type, T)

ALL_NORMS(8u, uint8_t)
ALL_NORMS(16u, uint16_t)
ALL_NORMS(16s, int16_t)
EXPORT_C1_C3_C4(NORMS, Inf, 32f, float)
EXPORT_C1_C3_C4(NORMS, L1, 32f, float, hint)
EXPORT_C1_C3_C4(NORMS, L2, 32f, float, hint)

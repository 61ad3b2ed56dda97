// Dot products: of two images, channel by channel, and of the columns of some rows.
#include <olmi/elementary.h>

#include "core/arithmetic.h"
#include "core/reduce.h"

namespace olmi {
namespace {

template <class T>
struct Sources {
  Image<const T> first, second;
};

// Adds a product in double. Only the sum is rounded.
constexpr auto addProduct = [](auto sum, auto a, auto b) { return fma(to<double>(a), to<double>(b), sum); };

// The results for 32-bit types depend on the order of the additions. Floats fill the lanes of `wide` again and again,
// and what is left of a row those of `narrow`. Integers have the narrow lanes only.
template <int K, class T>
void sumInLanes(Layout layout, RoiSizeL roi, Sources<T> src, double* result) {
  Vec<double, 8> wide[K] = {};
  Vec<double, 4> narrow[K] = {};
  for (int64_t y = 0; y < roi.height; y++) {
    const T *a = src.first.row(y), *b = src.second.row(y);
    const int64_t n = roi.width * layout.channels;
    int64_t i = 0;
    if constexpr (std::is_floating_point_v<T>) i = reduceBlocks<8, K>(wide, addProduct, i, n, a, b);
    i = reduceBlocks<4, K>(narrow, addProduct, i, n, a, b);
    reduceRest<4, K>(narrow, addProduct, i, n, a, b);
  }
  if constexpr (K == 3) {
    const auto a = halves(wide[0]), b = halves(wide[1]), c = halves(wide[2]);
    double sum[12];
    store(sum, (a.low + narrow[0]) + b.high);
    store(sum + 4, (a.high + narrow[1]) + c.low);
    store(sum + 8, (b.low + narrow[2]) + c.high);
    for (int k = 0; k < 3; k++) result[k] = (sum[k] + sum[k + 6]) + (sum[k + 3] + sum[k + 9]);
  } else {
    const auto sum = halves(wide[0] + wide[1]);
    const auto all = ((sum.low + narrow[0]) + sum.high) + narrow[1];
    if (layout.channels == 4)
      store(result, all);
    else
      result[0] = (all[0] + all[2]) + (all[1] + all[3]);
  }
}

// AC4 adds one product after the other.
template <class T>
void sumInOrder(RoiSizeL roi, Sources<T> src, double* result) {
  Vec<double, 4> sum = 0;
  for (int64_t y = 0; y < roi.height; y++) {
    const T *a = src.first.row(y), *b = src.second.row(y);
    for (int64_t i = 0; i < 4 * roi.width; i += 4) {
      fetchAhead(a + i), fetchAhead(b + i);
      sum = addProduct(sum, load<4>(a + i, firstLanes(3)), load<4>(b + i, firstLanes(3)));
    }
  }
  store(result, sum, firstLanes(3));
}

// The products of the even lanes, then those of the odd ones: lanes are widened where they stand.
template <class V>
auto products(V a, V b) {
  using T = Element<V>;
  using Products = Halves<Vec<Product<T>, laneCount<V>>>;
  constexpr int width = 8 * sizeof(T);
  constexpr uint32_t low = (1 << width) - 1;
  if constexpr (std::is_signed_v<T>) {
    const auto x = bits<uint32_t>(a);
    return __builtin_bit_cast(Vec<Product<T>, laneCount<V>>,
                              Products{multiplyPairs(bits<T>(x & low), b), multiplyPairs(bits<T>(x & ~low), b)});
  } else {
    const auto x = bits<Product<T>>(a), y = bits<Product<T>>(b);
    return __builtin_bit_cast(Vec<Product<T>, laneCount<V>>,
                              Products{(x & low) * (y & low), (x >> width) * (y >> width)});
  }
}

// Those of one channel, partly added up: that is up to twice as fast.
template <class V>
auto productsOfOneChannel(V a, V b) {
  if constexpr (sizeof(Element<V>) == 1) {
    const auto x = bits<uint16_t>(a), y = bits<uint16_t>(b);
    const auto multiply = [](auto x, auto y) { return multiplyPairs(bits<int16_t>(x), bits<int16_t>(y)); };
    return bits<uint32_t>(multiply(x & 0xff, y & 0xff) + multiply(x >> 8, y >> 8));
  } else if constexpr (std::is_signed_v<Element<V>>) {
    constexpr uint32_t up = highest<int32_t>;  // two products can be 2^31, which an int32_t doesn't hold
    const auto pairs = bits<uint64_t>(bits<uint32_t>(multiplyPairs(a, b)) + up);
    return bits<int64_t>((pairs & 0xffffffff) + (pairs >> 32) - 2 * uint64_t(up));
  } else {
    return products(a, b);
  }
}

// Integers up to 16 bits have exact sums.
template <class T>
void sumExactly(Layout layout, RoiSizeL roi, Sources<T> src, double* result) {
  using Long = std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>;
  using Part = std::conditional_t<sizeof(T) == 1, uint32_t, Long>;
  constexpr int64_t most = highest<Part> / (Part(1) << 16 * sizeof(T));
  const auto sum = [&](int64_t most, auto op) {
    sumRows<Part, true>(result, most, op, layout, roi, src.first, src.second);
  };
  if (layout.channels == 1)
    sum(most / 4, [](auto a, auto b) { return productsOfOneChannel(a, b); });
  else
    sum(most, [](auto a, auto b) { return products(a, b); });
}

template <class T>
StatusCode dotProduct(Layout layout, Sources<T> src, RoiSizeL roi, double* result) {
  if (StatusCode error = firstError(pointers(src.first.first, src.second.first, result), size(roi),
                                    src.first.step && src.second.step ? Ok : ErrSize))
    return error;
  if (!layout.keepsAlpha) src = {inWholeElements(src.first), inWholeElements(src.second)};
  if constexpr (sizeof(T) <= 2)
    sumExactly(layout, roi, src, result);
  else if (layout.keepsAlpha)
    sumInOrder(roi, src, result);
  else if (layout.channels == 3)
    sumInLanes<3>(layout, roi, src, result);
  else
    sumInLanes<2>(layout, roi, src, result);
  return Ok;
}

// Each column is the sum of its rows times their taps. The order of the rows decides the last bits.
template <class T>
StatusCode dotProductOfColumns(const T* const* rows, const T* taps, int count, T* dst, int length) {
  if (StatusCode error = firstError(pointers(rows, taps, dst), size({length, count}), planes(rows, count)))
    return error;
  constexpr int N = 256 / sizeof(T);
  for (int64_t x = 0; x < length; x += N) {
    const Lanes lanes = firstLanes(length - x);
    const auto row = [&](int i) { return load<N>(rows[i] + x, lanes); };
    const auto add = [&](int i, auto sum) { return fma(row(i), taps[i], sum); };
    auto sum = row(0);
    int i = 1;
    if (count >= 3)
      sum = add(2, add(0, row(1) * taps[1])), i = 3;
    else if (taps[0] == 0)
      sum = 0;  // whatever the row holds
    else if (taps[0] != 1)
      sum *= taps[0];
    for (; i + 2 < count; i += 3) sum = add(i, add(i + 1, add(i + 2, sum)));
    for (; i < count; i++) sum = add(i, sum);
    store(dst + x, sum, lanes);
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define DOTPROD(L, type, T)                                                                                        \
  StatusCode olmiDotProd_##type##64f_##L##R(const T* src1, int src1Step, const T* src2, int src2Step, RoiSize roi, \
                                            double* result) {                                                      \
    return dotProduct<T>(L, {{src1, src1Step}, {src2, src2Step}}, wide(roi), result);                              \
  }

EXPORT_LAYOUTS(DOTPROD, 8u, uint8_t)
EXPORT_LAYOUTS(DOTPROD, 16u, uint16_t)
EXPORT_LAYOUTS(DOTPROD, 16s, int16_t)
EXPORT_LAYOUTS(DOTPROD, 32u, uint32_t)
EXPORT_LAYOUTS(DOTPROD, 32s, int32_t)
EXPORT_LAYOUTS(DOTPROD, 32f, float)

StatusCode olmiDotProdCol_32f_L2(const float* const* rows, const float* taps, int rowCount, float* dst, int length) {
  return dotProductOfColumns(rows, taps, rowCount, dst, length);
}
StatusCode olmiDotProdCol_64f_L2(const double* const* rows, const double* taps, int rowCount, double* dst, int length) {
  return dotProductOfColumns(rows, taps, rowCount, dst, length);
}

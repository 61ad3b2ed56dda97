// Sum and Mean.
#include "statistics/sum.h"

#include <olmi/statistics.h>

#include "core/exports.h"
#include "core/reduce.h"

namespace olmi {
namespace {

// Integer totals are exact.
template <class T>
void sumChannels(Layout layout, RoiSizeL roi, Image<const T> src, int /*hint*/, double* sum) {
  using Word = std::conditional_t<std::is_signed_v<T>, int32_t, uint32_t>;
  using Part = std::conditional_t<sizeof(T) == 1, uint16_t, Word>;
  constexpr int64_t largest = int64_t(highest<T>) + std::is_signed_v<T>;
  int64_t totals[4];
  reduceRows<Part>(
      totals, highest<Part> / largest, [](auto v) { return v; }, layout, roi, src);
  std::copy_n(totals, layout.colours(), sum);
}

template <class V>
auto folded(V v) {
  return halves(v).low + halves(v).high;
}

template <class Real>
constexpr auto add = [](auto sum, auto v) { return sum + to<Real>(v); };

// Sums of floats depend on the order of their additions. Each function below fixes one: which samples of a row meet in
// which lane, and how the lanes come together in the end. Lanes of double give the accurate sums, lanes of float the
// fast ones. The order doesn't depend on where a row stands in memory.
template <class Real>
void sumC1(RoiSizeL roi, Image<const float> src, double* sum) {
  constexpr int N = 64 / sizeof(Real);
  constexpr auto addFolded = [](auto sum, auto v) { return sum + folded(to<Real>(v)); };
  // Does the same with a sum in two half registers, which are faster to convert to. The processor converts and adds in
  // the same two units: half of the additions go to the other two, as products with 1.
  const auto one = settled(Vec<Real, N / 2>(1));
  const auto addFoldedInHalves = [one](auto sum, auto v) {
#pragma clang fp contract(fast)
    const auto a = halves(halves(v).low), b = halves(halves(v).high);
    sum.low += to<Real>(a.low) * one + to<Real>(b.low);
    sum.high += to<Real>(a.high) * one + to<Real>(b.high);
    return sum;
  };
  Halves<Vec<Real, N>> wide{};
  Vec<Real, N / 2> middle = 0;
  Vec<Real, 4> narrow = 0;
  for (int64_t y = 0; y < roi.height; y++) {
    const float* x = src.row(y);
    int64_t i = reduceBlocks<2 * N, 1>(&wide, addFoldedInHalves, 0, roi.width, x);
    i = reduceBlocks<N, 1>(&middle, addFolded, i, roi.width, x);
    i = reduceBlocks<N / 2, 1>(&middle, add<Real>, i, roi.width, x);
    if constexpr (N == 16) {
      i = reduceBlocks<4, 1>(&narrow, add<Real>, i, roi.width, x);
      for (; i < roi.width; i++) narrow[0] += x[i];
    } else {
      for (; i < roi.width; i++) middle[0] += x[i];
    }
  }
  const auto all = wide.low + middle + wide.high;
  if constexpr (N == 16)
    narrow = halves(all).high + narrow + halves(all).low;
  else
    narrow = all;
  sum[0] = (narrow[0] + narrow[2]) + (narrow[1] + narrow[3]);
}

template <class Real>
void sumC3(RoiSizeL roi, Image<const float> src, double* sum) {
  constexpr int N = 64 / sizeof(Real);
  const int64_t n = 3 * roi.width;
  Vec<Real, N> wide[3] = {};
  Vec<Real, N / 2> narrow[3] = {};
  const auto fold = [&] {  // lane i of the three results together belongs to channel i % 3
    const auto w0 = halves(wide[0]), w1 = halves(wide[1]), w2 = halves(wide[2]);
    narrow[0] = narrow[0] + w0.low + w1.high;
    narrow[1] = narrow[1] + w0.high + w2.low;
    narrow[2] = narrow[2] + w1.low + w2.high;
  };
  std::fill_n(sum, 3, 0.0);
  for (int64_t y = 0; y < roi.height; y++) {
    const float* x = src.row(y);
    int64_t i = reduceBlocks<N, 3>(wide, add<Real>, 0, n, x);
    i = reduceBlocks<N / 2, 3>(narrow, add<Real>, i, n, x);
    reduceRest<N / 2, 3>(narrow, add<Real>, i, n, x);
    if constexpr (N == 16) {  // floats hold the sums of one row only
      fold();
      const auto a = halves(narrow[0]), b = halves(narrow[1]), c = halves(narrow[2]);
      const auto s = a.low + b.high, t = a.high + c.low, u = b.low + c.high;
      sum[0] += ((s[0] + u[1]) + t[2]) + s[3];
      sum[1] += ((s[1] + u[2]) + t[0]) + t[3];
      sum[2] += ((s[2] + u[0]) + t[1]) + u[3];
      std::fill_n(wide, 3, 0);
      std::fill_n(narrow, 3, 0);
    }
  }
  if constexpr (N == 8) {
    fold();
    const auto a = narrow[0], b = narrow[1], c = narrow[2];
    sum[0] = (a[0] + b[2]) + (c[1] + a[3]);
    sum[1] = (a[1] + b[3]) + (b[0] + c[2]);
    sum[2] = (c[0] + a[2]) + (b[1] + c[3]);
  }
}

template <class Real>
void sumC4(RoiSizeL roi, Image<const float> src, double* sum) {
  constexpr int N = 64 / sizeof(Real);
  const int64_t n = 4 * roi.width;
  Vec<Real, N> s[8] = {};
  for (int64_t y = 0; y < roi.height; y++) {
    const float* x = src.row(y);
    int64_t i = reduceBlocks<N, 8>(s, add<Real>, 0, n, x);
    i = reduceBlocks<N, 4>(s, add<Real>, i, n, x);
    i = reduceBlocks<N, 16 / N>(s, add<Real>, i, n, x);
    reduceRest<N, 16 / N>(s, add<Real>, i, n, x);
  }
  const auto all = ((s[0] + s[1]) + (s[2] + s[3])) + ((s[4] + s[5]) + (s[6] + s[7]));
  if constexpr (N == 16)
    store(sum, to<double>(folded(folded(all))));
  else
    store(sum, folded(all));
}

// The three colours of AC4. Four rows are summed side by side: a sum waits for itself at every step.
void sumColours(RoiSizeL roi, Image<const float> src, double* sum) {
  using Rows = std::array<Vec<float, 4>, 4>;
  const auto addRows = [](Rows sums, auto... v) {
    int r = 0;
    ((sums[r++] += v), ...);
    return sums;
  };
  Vec<double, 4> sums = 0;
  for (int64_t y = 0; y < roi.height; y += 4) {
    const float* row[4];
    for (int r = 0; r < 4; r++) row[r] = src.row(std::min(y + r, roi.height - 1));
    Rows pixels[2] = {};
    const int64_t i = reduceBlocks<4, 2>(pixels, addRows, 0, 4 * roi.width, row[0], row[1], row[2], row[3]);
    reduceBlocks<4, 1>(pixels, addRows, i, 4 * roi.width, row[0], row[1], row[2], row[3]);
    for (int r = 0; r < std::min<int64_t>(4, roi.height - y); r++) sums += to<double>(pixels[0][r] + pixels[1][r]);
  }
  store(sum, sums, firstLanes(3));
}

// Rows of up to 16 pixels.
void sumNarrow(int channels, RoiSizeL roi, Image<const float> src, double* sum) {
  std::fill_n(sum, channels, 0.0);
  for (int64_t y = 0; y < roi.height; y++)
    for (int c = 0; c < channels; c++) {
      const float* x = src.row(y) + c;
      double s[8] = {};
      for (int i = 0; i < roi.width; i++) s[i % 8] += x[i * channels];
      sum[c] += ((s[0] + s[4]) + (s[2] + s[6])) + ((s[1] + s[5]) + (s[3] + s[7]));
    }
}

void sumChannels(Layout layout, RoiSizeL roi, Image<const float> src, int hint, double* sum) {
  const int channels = layout.channels;
  if (layout.keepsAlpha) return sumColours(roi, src, sum);
  if (roi.width <= (channels == 3 ? 13 : 16)) return sumNarrow(channels, roi, src, sum);
  const bool accurate = hint == HintAccurate;
  if (channels == 1) return accurate ? sumC1<double>(roi, src, sum) : sumC1<float>(roi, src, sum);
  if (channels == 3) return accurate ? sumC3<double>(roi, src, sum) : sumC3<float>(roi, src, sum);
  return accurate ? sumC4<double>(roi, src, sum) : sumC4<float>(roi, src, sum);
}

template <class T>
StatusCode getSum(Layout layout, const T* src, int step, RoiSizeL roi, double* sum, int hint = 0) {
  if (StatusCode error = firstError(pointers(src, sum), size(roi))) return error;
  sumChannels(layout, roi, Image{src, step}, hint, sum);
  return Ok;
}

template <class T>
StatusCode getMean(Layout layout, const T* src, int step, RoiSizeL roi, double* mean, int hint = 0) {
  if (StatusCode error = firstError(pointers(src, mean), size(roi))) return error;
  means(layout, roi, Image{src, step}, hint, mean);
  return Ok;
}

}  // namespace

template <class T>
void means(Layout layout, RoiSizeL roi, Image<const T> src, int hint, double* mean) {
  sumChannels(layout, roi, src, hint, mean);
  const double pixels = double(roi.width * roi.height);
  if (layout.channels == 1)
    mean[0] /= pixels;
  else  // by the reciprocal, which may differ from the quotient in the last bit
    for (int c = 0; c < layout.colours(); c++) mean[c] *= 1 / pixels;
}
template void means(Layout, RoiSizeL, Image<const uint8_t>, int, double*);
template void means(Layout, RoiSizeL, Image<const uint16_t>, int, double*);
template void means(Layout, RoiSizeL, Image<const int16_t>, int, double*);
template void means(Layout, RoiSizeL, Image<const float>, int, double*);

}  // namespace olmi

using namespace olmi;

#define SUM(L, type, T, ...)                                                        \
  StatusCode olmiSum_##type##_##L##R(const T* src, int srcStep, RoiSize roi,        \
                                     double* sum __VA_OPT__(, int) __VA_ARGS__) {   \
    return getSum(L, src, srcStep, wide(roi), sum __VA_OPT__(, ) __VA_ARGS__);      \
  }                                                                                 \
  StatusCode olmiMean_##type##_##L##R(const T* src, int srcStep, RoiSize roi,       \
                                      double* mean __VA_OPT__(, int) __VA_ARGS__) { \
    return getMean(L, src, srcStep, wide(roi), mean __VA_OPT__(, ) __VA_ARGS__);    \
  }

EXPORT_C1_C3_C4(SUM, 8u, uint8_t)
EXPORT_C1_C3_C4(SUM, 16u, uint16_t)
EXPORT_C1_C3_C4(SUM, 16s, int16_t)
EXPORT_C1_C3_C4(SUM, 32f, float, hint)

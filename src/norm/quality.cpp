// QualityIndex.
#include <olmi/norm.h>

#include <array>
#include <bit>
#include <cmath>
#include <functional>

#include "core/exports.h"
#include "core/math.h"
#include "core/reduce.h"
#include "statistics/sum.h"

namespace olmi {
namespace {

// Sums for each channel. Both images are taken as deviations from their means.
struct Sums {
  // The first index of `squares` is the image, the second the channel. Rows are added in turn, so
  // the totals must start at 0.
  float products[4] = {}, squares[2][4] = {};
};

// 16 pixels with C channels side by side.
template <int C>
using Block = std::array<Floats, C>;

// The deviations of the first n pixels; 0 for the others.
template <int C, class T>
Block<C> deviations(const T* pixels, const Constant<float>& mean, int64_t n = 16) {
  Block<C> result;
#pragma unroll
  for (int k = 0; k < C; k++) {
    const auto deviation = [&](auto v) { return to<float>(v) - load<16>(mean.lanes + 16 * k); };
    // Register k begins at sample 16 * k. Five pixels of 3 channels are 15 samples: register 0
    // gets 15 lanes, and the maximum keeps the count for register 1 at 0 instead of -1.
    const Lanes lanes = firstLanes(std::max<int64_t>(0, n * C - 16 * k));
    // The mean is subtracted in absent lanes as well, so these are set to 0 afterwards and add
    // nothing to a sum.
    result[k] = n >= 16 ? deviation(load<16>(pixels + 16 * k))
                        : choose(lanes, deviation(load<16>(pixels + 16 * k, lanes)), Floats(0));
  }
  return result;
}

// Adds one row. The result depends on the order of the additions: products meet in lanes for 32 pixels, squares in
// lanes for 8, and what is left of a row starts with the first lane again.
template <int C, class T>
void addRow(Sums& sums, const T* a, const T* b, const Constant<float>& meanA, const Constant<float>& meanB,
            int64_t width) {
  Block<C> products[2] = {}, squares = {};  // squares of a in the first half of a register, of b in the second
  const auto addProducts = [](Block<C>& sums, const Block<C>& u, const Block<C>& v) {
    for (int k = 0; k < C; k++) sums[k] = fma(u[k], v[k], sums[k]);
  };
  const auto addSquares = [&](const Block<C>& u, const Block<C>& v) {
#pragma unroll
    for (int k = 0; k < C; k++) {
      const Floats uu = u[k] * u[k], vv = v[k] * v[k];
      // Half register h of the samples goes to `squares[h % C]`. For 3 channels, halves 0 and 3
      // meet: they start at samples 0 and 24, both of channel 0, so no lane mixes channels.
      squares[2 * k % C] += shuffle(uu, vv, [](int i) { return i < 8 ? i : i + 8; });
      squares[(2 * k + 1) % C] += shuffle(uu, vv, [](int i) { return i < 8 ? i + 8 : i + 16; });
    }
  };

  int64_t x = 0;
  for (; x + 32 <= width; x += 32)
#pragma unroll
    for (int h = 0; h < 2; h++) {
      const auto u = deviations<C>(a + (x + 16 * h) * C, meanA), v = deviations<C>(b + (x + 16 * h) * C, meanB);
      addProducts(products[h], u, v);
      addSquares(u, v);
    }
  // Products take the rest in steps of 16 pixels, all into `products[0]`. `x` stays where it is,
  // because the squares below start from the same pixel.
  for (int64_t i = x; i < width; i += 16)
    addProducts(products[0], deviations<C>(a + i * C, meanA, width - i), deviations<C>(b + i * C, meanB, width - i));
  // Steps are powers of two up to 8: 13 remaining pixels are taken as 8, 4 and 1, where the
  // products took them at once.
  for (int64_t n; x < width; x += n) {
    n = std::min<int64_t>(8, std::bit_floor(uint64_t(width - x)));
    addSquares(deviations<C>(a + x * C, meanA, n), deviations<C>(b + x * C, meanB, n));
  }

  const std::plus<float> plus;
  float lanes[16 * C];
  for (int k = 0; k < C; k++) store(lanes + 16 * k, products[0][k] + products[1][k]);
  // 16 * C is C times a power of two, so halving ends at one lane for each channel: 48, 24, 12, 6,
  // 3.
  foldHalves(lanes, 16 * C, C, plus);
  for (int c = 0; c < C; c++) sums.products[c] += lanes[c];
  for (int image = 0; image < 2; image++) {
    for (int k = 0; k < C; k++) store(lanes + 8 * k, image ? halves(squares[k]).high : halves(squares[k]).low);
    foldHalves(lanes, 8 * C, C, plus);
    for (int c = 0; c < C; c++) {  // as the square of a rounded length
      // Rounding the root to float changes the sum: 2 gives 1.4142135, whose square adds about
      // 1.9999999 to an empty total. Adding `lanes[c]` directly would give other results.
      const float length = float(std::sqrt(double(lanes[c])));
      sums.squares[image][c] = std::fma(length, length, sums.squares[image][c]);
    }
  }
}

Constant<float> rounded(Layout layout, const double (&mean)[4]) {
  const float value[] = {float(mean[0]), float(mean[1]), float(mean[2])};
  return {layout, value};
}

// Callers bring a buffer, but rows are read where they stand.
template <class T>
StatusCode quality(Layout layout, Image<const T> a, Image<const T> b, RoiSizeL roi, float* index,
                   const uint8_t* buffer) {
  if (StatusCode error = firstError(pointers(a.first, b.first, index, buffer), size(roi), steps(a.step, b.step)))
    return error;
  double x[4] = {}, y[4] = {};
  means(layout, roi, a, 0, x);
  means(layout, roi, b, 0, y);
  // Deviations use means rounded to float, while the formula below keeps the double ones.
  const Constant<float> meanA = rounded(layout, x), meanB = rounded(layout, y);
  const auto add = layout.channels == 1 ? addRow<1, T> : layout.channels == 3 ? addRow<3, T> : addRow<4, T>;
  Sums sums;
  for (int64_t i = 0; i < roi.height; i++) add(sums, a.row(i), b.row(i), meanA, meanB, roi.width);

  StatusCode status = Ok;
  for (int c = 0; c < layout.colours(); c++) {
    // The pixel count cancels out, so plain sums serve as variances and covariance. Rows {1, 3}
    // and {2, 4} have means 2 and 3, squares 2 and 2, products 2: 4 * 2 * 2 * 3 / (4 * 13) is
    // about 0.923.
    const double divisor = double(sums.squares[0][c] + sums.squares[1][c]) * std::fma(x[c], x[c], y[c] * y[c]);
    const double fourfold = 4.0 * sums.products[c];
    // A NaN fails this comparison too. Two images of zeros give a divisor of 0 and end up in the
    // other branch.
    if (divisor >= 0x1p-23) {
      // The two orders of multiplication can differ in the last bits.
      index[c] = float((layout.channels == 1 ? x[c] * y[c] * fourfold : fourfold * x[c] * y[c]) / divisor);
    } else {
      index[c] = -std::numeric_limits<float>::quiet_NaN();
      // The loop goes on, so the other channels still get their index, and a later good channel
      // doesn't reset the status.
      status = ErrQualityIndex;
    }
  }
  return status;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiQualityIndexGetBufferSize(int dataType, int channels, RoiSize roi, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), size(wide(roi)))) return error;
  if (dataType != DataType8u && dataType != DataType16u && dataType != DataType32f) return ErrDataType;
  if (channels != ChannelC1 && channels != ChannelC3 && channels != ChannelAC4) return ErrChannel;
  const int perPixel = channels == ChannelC1 ? 8 : dataType == DataType8u ? 27 : dataType == DataType16u ? 30 : 24;
  // Only the width counts, the height is merely checked: 20 pixels of one channel round up to 32,
  // which makes 32 * 8 + 64 = 320 bytes.
  return report(roundUp(roi.width, 16) * perPixel + 64, bufferSize);
}

#define QUALITY(L, type, T)                                                                                          \
  StatusCode olmiQualityIndex_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step, RoiSize roi, \
                                              float* qualityIndex, uint8_t* buffer) {                                \
    return quality<T>(L, {src1, src1Step}, {src2, src2Step}, wide(roi), qualityIndex, buffer);                       \
  }
EXPORT_C1_C3_AC4(QUALITY, 8u32f, uint8_t)
EXPORT_C1_C3_AC4(QUALITY, 16u32f, uint16_t)
EXPORT_C1_C3_AC4(QUALITY, 32f, float)

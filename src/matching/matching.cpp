// A small picture found in a large one by correlation, or by squared distance.
#include <olmi/matching.h>
#include <olmi/norm.h>
#include <olmi/statistics.h>

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "convolution/tiles.h"
#include "core/add_windows.h"
#include "core/control.h"
#include "core/round.h"
#include "core/rows.h"
#include "filter/correlate.h"
#include "matching/window_sums.h"

namespace olmi {
namespace {

enum Measure { Correlation, Distance };

struct Task {
  Measure measure;
  int norm;
  RoiSizeL image, pattern, result;
  PixelPointL anchor;  // of the pattern, the pixel that lies on (x, y) for result (x, y)
  int orders[2];       // of the tiles
  RoiSizeL piece;      // of the result that comes from each

  // These measures don't change if the image and the template both lose a common value, which leaves more digits for
  // the rest.
  bool isCentred() const { return measure == Distance || norm == CorrNormZeroMean; }
  bool hasSums() const { return measure == Distance || norm != CorrNormNone; }
};

StatusCode check(Measure measure, int algType) {
  const int norms = measure == Distance ? CorrNormScaled : CorrNormZeroMean;
  return (algType & 0xff) > AlgFft || (algType & 0xff00) > norms || (algType & 0xff0000) > ShapeSame ? ErrAlgorithmType
                                                                                                     : Ok;
}

StatusCode fits(RoiSizeL image, RoiSizeL pattern) {
  return firstError(size(image), size(pattern),
                    size(RoiSizeL{image.width - pattern.width + 1, image.height - pattern.height + 1}));
}

Task planned(Measure measure, int algType, RoiSizeL image, RoiSizeL pattern) {
  const int shape = algType & 0xff0000;
  Task t{measure, algType & 0xff00, image, pattern, image, {0, 0}, {}, {}};
  const bool onePlace =
      measure == Correlation && shape == ShapeValid && image.width == pattern.width && image.height == pattern.height;
  const auto axis = [=](int64_t pattern, int64_t& result, int64_t& anchor, int& order, int64_t& piece) {
    const int64_t image = result;
    if (shape == ShapeValid) result -= pattern - 1;
    if (shape == ShapeSame) anchor = pattern / 2;
    if (shape == ShapeFull) result += pattern - 1, anchor = pattern - 1;
    order = 1;
    while (int64_t(1) << order < (onePlace ? image : 2 * pattern)) order++;
    if (order < 7 && (onePlace || int64_t(1) << order < result)) order++;
    piece = (int64_t(1) << order) - pattern + 1;
  };
  axis(pattern.width, t.result.width, t.anchor.x, t.orders[0], t.piece.width);
  axis(pattern.height, t.result.height, t.anchor.y, t.orders[1], t.piece.height);
  // Windows that pass the far edges of a tile go on at its first ones. There are zeros, too, if it holds everything.
  const RoiSizeL tile{int64_t(1) << t.orders[0], int64_t(1) << t.orders[1]};
  if (shape == ShapeFull && t.result.width <= tile.width && t.result.height <= tile.height) t.piece = t.result;
  return t;
}

StatusCode getBufferSize(const Task& t, const TileTransform& transform, int* bufferSize) {
  *bufferSize = 0;
  if (transform.error()) return transform.error();
  const int64_t floats = sizeof(float), quotients = t.hasSums() ? t.piece.width * t.piece.height : 0;
  return report(transform.planBytes() + transform.initBytes() + transform.workBytes() + roundUp(quotients * floats) +
                    2 * roundUp(transform.floats() * floats) + 64,
                bufferSize);
}

// How much the values of windows of n differ from their mean, times n. Where all are equal, n * squares is sums * sums,
// and both terms round in the same way.
Vec<double, 16> spreadOf(double n, Vec<double, 16> sums, Vec<double, 16> squares) {
  const auto p = sums * sums;
  return fma(Vec<double, 16>(n), squares, -p) - fma(sums, sums, -p);
}
// Bytes have exact ones. They fit 32 bits in windows of up to 257.
Floats spreadOf(double n, Vec<int32_t, 16> sums, Vec<int32_t, 16> squares) {
  const auto exact = [=](auto n, auto a, auto b) { return to<float>(n * b - a * a); };
  if (n <= 257) return exact(uint32_t(n), to<uint32_t>(sums), to<uint32_t>(squares));
  return exact(int64_t(n), to<int64_t>(sums), to<int64_t>(squares));
}

template <class T, class D>
class Search {
 public:
  Search(const Task& task, Image<const T> image, Image<const T> pattern, Image<D> dst, int scaleFactor)
      : task_(task), view_{image, task.image}, pattern_(pattern), dst_(dst) {
    divisor_ = std::ldexp(1.0, std::clamp(scaleFactor, -126, 126));
    const auto eachPixel = [&](const auto& f) {
      for (int64_t y = 0; y < task.pattern.height; y++)
        for (int64_t x = 0; x < task.pattern.width; x++) f(load<1>(pattern.row(y) + x)[0]);
    };
    std::conditional_t<std::is_same_v<T, float>, double, int64_t> sum = 0;
    eachPixel([&](T v) { sum += v; });
    const double mean = double(sum) / area();
    if (task.isCentred()) mean_ = mean;
    // Each of these sums waits for its last addition, so both are made at once.
    double spread = 0, squares = 0;
    eachPixel([&](double v) { spread += (v - mean) * (v - mean), squares += v * v; });
    if (task.norm == CorrNormZeroMean) squares = spread;
    spread_ = spread;
    length_ = divisor_ * std::max(std::sqrt(squares), 0x1p-23);
    // Larger values are marks for missing pixels, beside which running sums lose the others. Transforms have a higher
    // limit: beyond it the squares of a window pass the type, or the template is nothing beside its values.
    largest_ = isSmall()                     ? 0x1p23
               : task.measure == Correlation ? 0x1p64
                                             : std::clamp(0x1p14 * std::sqrt(squares), 0x1p23, 0x1p64);
  }

  void run(const TileTransform& transform, uint8_t* buffer) {
    if (isSmall()) return addProducts();
    const RoiSizeL size = transform.size();
    const auto inTile = [&](float* tile) { return Image{tile, transform.step()}; };
    convolveTiles(
        transform, 1, task_.result, task_.piece, task_.piece.width, buffer,
        [&](float* tile, void*) {  // turned round its first pixel, so that a convolution correlates
          std::fill_n(tile, transform.floats(), 0);
          for (int64_t y = 0; y < task_.pattern.height; y++) {
            float* const row = inTile(tile).row(-y & (size.height - 1));
            row[0] = tap(0, y);
            for (int64_t x = 1; x < task_.pattern.width; x++) row[size.width - x] = tap(x, y);
          }
        },
        [&](int64_t x, int64_t y, float* tile, void*) { fill(x, y, size, inTile(tile)); },
        [&](int64_t x, int64_t y, RoiSizeL piece, float* tile, void* free) {
          finish(x, y, piece, {tile, transform.step()}, static_cast<double*>(free));
        });
  }

 private:
  static constexpr int64_t most = 16;  // Larger templates are faster with transforms.

  bool isSmall() const { return std::max(task_.pattern.width, task_.pattern.height) <= most; }
  double area() const { return double(task_.pattern.width) * double(task_.pattern.height); }
  float tap(int64_t x, int64_t y) const { return float(load<1>(pattern_.row(y) + x)[0] - mean_); }

  static constexpr RoiSizeL piece{256, 16}, tile{piece.width + 16, piece.height + most - 1};

  // Inlined, these two would take their memory from the stack of all that follows.
  [[gnu::noinline]] void addProducts() {
    alignas(64) float products[piece.width * piece.height], taps[most * most];
    double totals[2 * tile.width];
    const Image<float> to{products, piece.width * 4};
    const auto [kw, kh] = task_.pattern;
    for (int64_t i = 0; i < kw * kh; i++) taps[i] = tap(i % kw, i / kw);
    for (int64_t y = 0; y < task_.result.height; y += piece.height)
      for (int64_t x = 0; x < task_.result.width; x += piece.width) {
        const int64_t width = std::min(piece.width, task_.result.width - x);
        const int64_t height = std::min(piece.height, task_.result.height - y);
        addProducts(x, y, {width, height}, {taps, kw, kh}, to);
        finish(x, y, {width, height}, to, totals);
      }
  }
  [[gnu::noinline]] void addProducts(int64_t x, int64_t y, RoiSizeL size, const Mask<float>& taps, Image<float> to) {
    alignas(64) float pixels[tile.width * tile.height];
    const Image<float> from{pixels, tile.width * 4};
    fill(x, y, {size.width + taps.width - 1, size.height + taps.height - 1}, from);
    correlate<InRows>(Image<const float>(from), size.width, size.height, sizeof(float), taps, 0.0f,
                      [=](int64_t y, int64_t x, Lanes lanes, auto v) { put(to.row(y) + x, v, lanes); });
  }

  // Fills a tile with the pixels under the windows of the results from (x, y) on. The common value is their mean, more
  // or less.
  void fill(int64_t x, int64_t y, RoiSizeL size, Image<float> tile) {
    view_.first = {x - task_.anchor.x, y - task_.anchor.y};
    view_.isInside = std::min(view_.first.x, view_.first.y) >= 0 &&
                     view_.first.x + size.width + 15 <= task_.image.width &&
                     view_.first.y + size.height <= task_.image.height;
    const int64_t left = std::max<int64_t>(view_.first.x, 0), top = std::max<int64_t>(view_.first.y, 0);
    const RoiSize part{int(std::min(view_.first.x + size.width, task_.image.width) - left),
                       int(std::min(view_.first.y + size.height, task_.image.height) - top)};
    const T* const first = view_.image.row(top) + left;
    const int step = int(view_.image.step);
    double mean = 0, norm = 0;
    if constexpr (std::is_same_v<T, float>) {
      olmiMean_32f_C1R(first, step, part, &mean, 0);
      olmiNorm_L2_32f_C1R(first, step, part, &norm, 0);
      if (std::isinf(norm)) olmiNorm_L2_32f_C1R(first, step, part, &norm, HintAccurate);
      const double pixels = double(part.width) * part.height;
      hasMarks_ = (isSmall() || task_.hasSums()) && !(norm <= largest_);
      if (hasMarks_) mean = mean_, norm = mean_ * std::sqrt(pixels);  // the template's level has to do
      mean = std::isfinite(mean) ? float(mean) : 0;
      noise_ = noiseOf(norm, pixels);
    } else if (task_.isCentred()) {
      sizeof(T) == 1 ? olmiMean_8u_C1R(reinterpret_cast<const uint8_t*>(first), step, part, &mean)
                     : olmiMean_16u_C1R(reinterpret_cast<const uint16_t*>(first), step, part, &mean);
      mean = std::rint(mean);
    }
    view_.common = task_.isCentred() ? mean : 0;
    for (int64_t i = 0; i < size.height; i++)
      for (int64_t j = 0; j < size.width; j += 16)
        put(tile.row(i) + j, view_.template pixels<float>(j, i), lanesLeft<16>(size.width - j));
    if (hasMarks_ && !isSmall()) hideMarks(size, tile);
  }

  // The energy that rounding, in sums of reals and in transforms, leaves in windows of zeros beside larger values.
  double noiseOf(double norm, double pixels) const {
    return std::isfinite(norm) ? 0x1p-40 * norm * norm * area() / pixels : 0;
  }

  // A transform would spread marks over the whole tile: it gets zeros in their places.
  void hideMarks(RoiSizeL size, Image<float> tile) {
    const auto hidden = [most = float(largest_)](auto v) {
      return __builtin_elementwise_abs(v) < most ? v : decltype(v)(0);
    };
    mapRows(hidden, C1, size, tile, Image<const float>(tile));
    double norm;
    olmiNorm_L2_32f_C1R(tile.first, int(tile.step), {int(size.width), int(size.height)}, &norm, 0);
    noise_ += noiseOf(norm, double(size.width) * double(size.height));
  }

  // A piece of the result, the sums of products there, and memory for sumWindows.
  struct Piece {
    RoiSizeL size;
    Image<D> dst;
    Image<const float> products;
    double* totals;
  };

  void finish(int64_t x, int64_t y, RoiSizeL size, Image<const float> products, double* totals) {
    const Piece piece{size, {dst_.row(y) + x, dst_.step}, products, totals};
    if (task_.measure == Distance)
      finishDistances(piece);
    else if (task_.norm != CorrNormNone)
      finishCorrelations(piece);
    else
      mapRows([scale = float(1 / divisor_)](auto v) { return toPixels(v * scale); }, C1, size, piece.dst, products);
  }

  template <class V>
  static auto toPixels(V v) {
    if constexpr (std::is_same_v<D, float>)
      return v;
    else
      return toInteger<D, RoundNear>(v);
  }

  void finishDistances(const Piece& piece) {
    const double n = area(), common = view_.common;
    const double difference = mean_ - common, rest = spread_ + n * difference * difference;
    const double least = std::max(0x1p-23, noise_);
    const float scale = float(1 / divisor_), share = float(1 / length_);
    withSums(piece, [=, scaled = task_.norm == CorrNormScaled](Floats product, auto exactSums, auto exactSquares) {
      const auto sums = to<double>(exactSums), squares = to<double>(exactSquares);
      Floats distance = to<float>(squares - 2 * (to<double>(product) + difference * sums) + rest);
      distance = distance < 0 ? Floats(0) : distance;  // but a NaN stays
      if (!scaled) return distance * scale;
      const auto energy = squares + 2 * common * sums + n * common * common;
      return choose(lanesOf(energy < least), distance * 0x1p23f, distance * (inverseSqrt(to<float>(energy)) * share));
    });
  }

  void finishCorrelations(const Piece& piece) {
    const double n = area();
    const float share = float(1 / length_);
    const bool zeroMean = task_.norm == CorrNormZeroMean;
    const double least = std::max({zeroMean ? 0x1p-46 * length_ * length_ : 0x1p-23, noise_, double(FLT_MIN)});
    const auto quotient = [=](Floats product, auto energy) {
      const Lanes none = lanesOf(energy < Element<decltype(energy)>(least)) | lanesOf(energy > FLT_MAX);
      return choose(none, Floats(0), product * (inverseSqrt(to<float>(energy)) * share));
    };
    withSums(piece, [=](Floats product, auto sums, auto squares) {
      using Real = std::conditional_t<sizeof(Element<decltype(sums)>) == 4, float, double>;
      return quotient(product, zeroMean ? spreadOf(n, sums, squares) * Real(1 / n) : to<Real>(squares));
    });
  }

  // dst = result(product, sum of the window, sum of its squares)
  template <class Result>
  void withSums(const Piece& piece, const Result& result) {
    const auto end = [&](int64_t x, int64_t y, auto sums, auto squares, Lanes lanes) {
      const Floats product = get<16>(piece.products.row(y) + x, lanes);
      put(piece.dst.row(y) + x, toPixels(result(product, sums, squares)), lanes);
    };
    if constexpr (std::is_same_v<T, float>)
      if (hasMarks_) {
        const auto pixels = [&](int64_t x, int64_t y, Lanes) { return view_.template pixels<double>(x, y); };
        // A little less of the squares, so that what their rounding leaves isn't taken for differences.
        return addWindows(pixels, piece.size, task_.pattern, 1,
                          [&](int64_t x, int64_t y, auto sums, auto squares, Lanes lanes) {
                            end(x, y, sums, squares * (1 - 0x1p-40), lanes);
                          });
      }
    if constexpr (sizeof(T) == 1)
      if (area() <= 33025)  // so many squares of bytes fit 32 bits
        return sumWindows(view_, task_.pattern, piece.size, reinterpret_cast<int32_t*>(piece.totals), end);
    sumWindows(view_, task_.pattern, piece.size, piece.totals, end);
  }

  const Task task_;
  View<T> view_;
  const Image<const T> pattern_;
  const Image<D> dst_;
  double divisor_, mean_ = 0, spread_, length_, largest_;  // mean_ is what the template loses
  double noise_ = 0;
  bool hasMarks_ = false;
};

template <class T, class D>
StatusCode match(Measure measure, Image<const T> image, RoiSizeL size, Image<const T> pattern, RoiSizeL patternSize,
                 Image<D> dst, int algType, uint8_t* buffer, int scaleFactor = 0) {
  if (StatusCode error =
          firstError(pointers(image.first, pattern.first, dst.first), fits(size, patternSize),
                     steps(image.step, pattern.step, dst.step), pointers(buffer), check(measure, algType)))
    return error;
  const Task task = planned(measure, algType, size, patternSize);
  const TileTransform transform(1, task.orders[0], task.orders[1]);
  int bytes;
  if (StatusCode error = getBufferSize(task, transform, &bytes)) return error;
  const ControlScope noTraps(maskAll);  // whole registers are computed, also where a row ends
  Search<T, D>(task, image, pattern, dst, scaleFactor).run(transform, buffer);
  return Ok;
}

StatusCode getBufferSize(Measure measure, RoiSizeL size, RoiSizeL patternSize, int algType, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), fits(size, patternSize), check(measure, algType)))
    return error;
  const Task task = planned(measure, algType, size, patternSize);
  return getBufferSize(task, {1, task.orders[0], task.orders[1]}, bufferSize);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_MATCH(name, measure, form, T, D, ...)                                                                   \
  StatusCode olmi##name##_##form(const T* src, int srcStep, RoiSize srcSize, const T* tpl, int tplStep,                \
                                 RoiSize tplSize, D* dst, int dstStep, __VA_OPT__(int __VA_ARGS__, ) int algType,      \
                                 uint8_t* buffer) {                                                                    \
    return match<T, D>(measure, {src, srcStep}, wide(srcSize), {tpl, tplStep}, wide(tplSize), {dst, dstStep}, algType, \
                       buffer __VA_OPT__(, ) __VA_ARGS__);                                                             \
  }
#define EXPORT_FAMILY(name, measure)                                                                     \
  StatusCode olmi##name##GetBufferSize(RoiSize srcSize, RoiSize tplSize, int algType, int* bufferSize) { \
    return getBufferSize(measure, wide(srcSize), wide(tplSize), algType, bufferSize);                    \
  }                                                                                                      \
  EXPORT_MATCH(name, measure, 8u_C1RSfs, uint8_t, uint8_t, scaleFactor)                                  \
  EXPORT_MATCH(name, measure, 8u32f_C1R, uint8_t, float)                                                 \
  EXPORT_MATCH(name, measure, 16u32f_C1R, uint16_t, float)                                               \
  EXPORT_MATCH(name, measure, 32f_C1R, float, float)

EXPORT_FAMILY(CrossCorrNorm, Correlation)
EXPORT_FAMILY(SqrDistanceNorm, Distance)

// Noise that a seed determines, added in place.
#include <olmi/arithmetic.h>

#include <bit>
#include <cmath>

#include "arith/arithmetic.h"
#include "core/control.h"

namespace olmi {
namespace {

uint32_t successor(uint32_t word) { return 69069 * word + 1013904243; }

// The sum of two sequences. The seed starts the first, which subtracts with borrow; the second always starts alike.
class Generator {
 public:
  explicit Generator(uint32_t seed) : newest_(seed), older_(successor(seed)), oldest_(successor(older_)) {}

  int32_t next() {
    const uint32_t difference = older_ - oldest_ - borrow_;
    borrow_ = difference >> 31;
    oldest_ = older_;
    older_ = newest_;
    newest_ = difference - 18 * borrow_;
    congruential_ = successor(congruential_);
    return int32_t(newest_ + congruential_);
  }

  // What the caller's next call starts from.
  uint32_t seed() const { return newest_; }

 private:
  uint32_t newest_, older_, oldest_, borrow_ = 1, congruential_ = 1131199209;
};

// next() for each of the chosen lanes, in order.
template <class T, class Next>
Vec<T, 32> draw(Lanes lanes, Next next) {
  T values[32] = {};
  for (; lanes; lanes &= lanes - 1) values[std::countr_zero(lanes)] = next();
  return load<32>(values);
}

class Uniform {
 public:
  template <class T>
  Uniform(T low, T high, uint32_t seed)
      : generator(seed), scale_((high - low) * 2.3283064365387e-10), middle_((low + high) * 0.5) {}

  auto operator()(Lanes lanes) {
    auto words = draw<int32_t>(lanes, [&] { return generator.next(); });
    return fma(to<double>(words), scale_, middle_);
  }

  Generator generator;

 private:
  double scale_, middle_;
};

// The polar method: a point of the unit disc gives two values. All points for some lanes are found before the first
// logarithm, so that the generator stays in registers.
class Gauss {
 public:
  Gauss(double mean, double deviation, uint32_t seed) : generator(seed), mean_(mean), deviation_(deviation) {}

  auto operator()(Lanes lanes) {
    const int count = std::popcount(lanes), points = (count - hasSecond_ + 1) / 2;
    double x[16], y[16], square[16];
    for (int i = 0; i < points; i += square[i] < 1 && square[i] != 0) {
      x[i] = generator.next() * 4.656612873077e-10;
      y[i] = generator.next() * 4.656612873077e-10;
      square[i] = std::fma(y[i], y[i], x[i] * x[i]);
    }
    double values[33] = {second_}, *end = values + hasSecond_;
    for (int i = 0; i < points; i++) {
      const double factor = std::sqrt(-2 * std::log(square[i]) / square[i]);
      *end++ = std::fma(factor, x[i] * deviation_, mean_);
      *end++ = std::fma(factor, y[i] * deviation_, mean_);
    }
    const double* next = values;
    const auto result = draw<double>(lanes, [&] { return *next++; });
    hasSecond_ = next < end;
    second_ = *next;
    return result;
  }

  Generator generator;

 private:
  double mean_, deviation_, second_ = 0;  // of the last point, if it is still to come
  bool hasSecond_ = false;
};

// The engine visits the lanes in order, row after row, so that one stream of noise runs over the whole region.
template <bool truncates, class T, class Noise>
void addNoise(Layout layout, RoiSizeL roi, Image<T> image, Noise& noise) {
  const ControlScope noTraps(maskAll);  // whole registers are computed, also for a few values
  mapRows<32>(
      [&](Lanes lanes, auto v) {
        const auto values = noise(lanes);
        if constexpr (std::is_floating_point_v<T>)
          return v + to<T>(values);
        else
          return packed<T>(to<int32_t>(v) + (truncates ? to<int32_t>(values) : asSetInt32(values)));
      },
      layout, roi, image, Image<const T>(image));
}

StatusCode noiseError(Layout layout, const void* image, int64_t step, RoiSizeL roi, const uint32_t* seed) {
  const bool widthFirst = layout.channels > 1 && !layout.keepsAlpha;
  return firstError(widthFirst ? size({roi.width, 1}) : Ok, pointers(image, seed), size(roi), steps(step));
}

template <class T>
StatusCode addRandUniform(Layout layout, T* image, int64_t step, RoiSizeL roi, T low, T high, uint32_t* seed) {
  if (StatusCode error = noiseError(layout, image, step, roi, seed)) return error;
  Uniform noise(low, high, *seed);
  // The one shape for which the interface has the noise truncated.
  if (layout.channels == 1 && roi.width == 1)
    addNoise<true>(layout, roi, Image<T>{image, step}, noise);
  else
    addNoise<false>(layout, roi, Image<T>{image, step}, noise);
  *seed = noise.generator.seed();
  return Ok;
}

template <class T>
StatusCode addRandGauss(Layout layout, T* image, int64_t step, RoiSizeL roi, T mean, T deviation, uint32_t* seed) {
  if (StatusCode error = noiseError(layout, image, step, roi, seed)) return error;
  Gauss noise(mean, deviation, *seed);
  addNoise<true>(layout, roi, Image<T>{image, step}, noise);
  *seed = noise.generator.seed();
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define NOISE(L, type, T)                                                                                           \
  StatusCode olmiAddRandUniform_##type##_##L##IR(T* srcDst, int step, RoiSize roi, T low, T high, uint32_t* seed) { \
    return addRandUniform(L, srcDst, step, wide(roi), low, high, seed);                                             \
  }                                                                                                                 \
  StatusCode olmiAddRandGauss_##type##_##L##IR(T* srcDst, int step, RoiSize roi, T mean, T deviation,               \
                                               uint32_t* seed) {                                                    \
    return addRandGauss(L, srcDst, step, wide(roi), mean, deviation, seed);                                         \
  }

EXPORT_LAYOUTS(NOISE, 8u, uint8_t)
EXPORT_LAYOUTS(NOISE, 16u, uint16_t)
EXPORT_LAYOUTS(NOISE, 16s, int16_t)
EXPORT_LAYOUTS(NOISE, 32f, float)

// Noise that a seed determines, added in place.
#include <olmi/arithmetic.h>

#include "arithmetic/random.h"
#include "core/arithmetic.h"
#include "core/control.h"
#include "core/vector_math.h"

namespace olmi {
namespace {

// Spreads signed words evenly around the middle of low and high. With 0 and 10, a word of 2^30
// gives about 5 + 2.5 = 7.5.
class Uniform {
 public:
  template <class T>
  Uniform(T low, T high, uint32_t seed)
      : queue_(seed), scale_((high - low) * 2.3283064365387e-10), middle_((low + high) * 0.5) {}

  auto operator()(Lanes lanes) {
    // Each word makes one value, so all 32 lanes are kept, each beside the seed of its own word.
    const auto words = queue_.take(lanes, [this](const random::Generator::Next& next) {
      queue_.add(bits<int32_t>(next.sums), next.seeds, firstLanes(32));
    });
    return fma(to<double>(words), scale_, middle_);
  }
  // Needs at least one value taken before, as the queue looks up the seed stored with the last
  // one.
  uint32_t seed() const { return queue_.seed(); }

 private:
  random::Queue<int32_t> queue_;
  double scale_, middle_;
};

// The polar method: a point of the unit disc gives two values. The words are the points' coordinates by turns.
class Gauss {
 public:
  Gauss(double mean, double deviation, uint32_t seed) : queue_(seed), mean_(mean), deviation_(deviation) {}

  auto operator()(Lanes lanes) {
    return queue_.take(lanes, [this](const random::Generator::Next& next) {
      // Each pair of words is one point, the lower half x and the upper half y, so 32 words give
      // 16 points. Both coordinates come out between about -1 and 1.
      const auto points = bits<int64_t>(next.sums);
      const auto x = to<double>(to<int32_t>(points)) * 4.656612873077e-10;
      const auto y = to<double>(to<int32_t>(points >> 32)) * 4.656612873077e-10;
      const auto square = fma(y, y, x * x);
      const Halves<Vec<double, 16>> logarithms{ln(halves(square).low), ln(halves(square).high)};
      // Points outside the disc or at its centre get here too and may yield NaN or infinity. The
      // lanes given to add() leave them out.
      const auto factor = sqrt(-2 * __builtin_bit_cast(Vec<double, 16>, logarithms) / square);
      // Both values of a point are kept or dropped together, and both carry the seed of its second
      // word: lanes 0 and 1 take that of lane 1. So a call that ends on a first value still leaves
      // a seed from the end of the point.
      queue_.add(alternating(fma(factor, x * deviation_, mean_), fma(factor, y * deviation_, mean_)),
                 shuffle(next.seeds, next.seeds, [](int i) { return i | 1; }),
                 lanesOf(lanesOf((square < 1) & (square != 0)), 2, 3));
    });
  }
  uint32_t seed() const { return queue_.seed(); }

 private:
  random::Queue<double> queue_;
  double mean_, deviation_;
};

// The engine visits the lanes in order, row after row, so that one stream of noise runs over the whole region.
template <bool truncates, class T, class Noise>
void addNoise(Layout layout, RoiSizeL roi, Image<T> image, Noise& noise) {
  const ControlScope noTraps(maskAll);  // whole registers are computed, also for a few values
  mapRows<32>(
      [&](Lanes lanes, auto v) {
        // Only lanes in use take values, so the rest of a vector uses up none of the stream.
        const auto values = noise(lanes);
        // For integers the noise becomes whole before it is added: -1.7 counts as -1 if truncated,
        // as -2 if rounded to nearest.
        if constexpr (std::is_floating_point_v<T>)
          return v + to<T>(values);
        else
          return packed<T>(to<int32_t>(v) + (truncates ? to<int32_t>(values) : asSetInt32(values)));
      },
      layout, roi, image, Image<const T>(image));
}

StatusCode noiseError(Layout layout, const void* image, int64_t step, RoiSizeL roi, const uint32_t* seed) {
  // With a height of 1 the first test concerns the width alone, which for these layouts ranks
  // before the pointers.
  const bool widthFirst = layout.channels > 1 && !layout.keepsAlpha;
  return firstError(widthFirst ? size({roi.width, 1}) : Ok, pointers(image, seed), size(roi), steps(step));
}

template <class T>
StatusCode addRandUniform(Layout layout, T* image, int64_t step, RoiSizeL roi, T low, T high, uint32_t* seed) {
  // seed may be null until this has passed, so it is read only afterwards.
  if (StatusCode error = noiseError(layout, image, step, roi, seed)) return error;
  Uniform noise(low, high, *seed);
  // The one shape for which the interface has the noise truncated.
  if (layout.channels == 1 && roi.width == 1)
    addNoise<true>(layout, roi, Image<T>{image, step}, noise);
  else
    addNoise<false>(layout, roi, Image<T>{image, step}, noise);
  *seed = noise.seed();
  return Ok;
}

template <class T>
StatusCode addRandGauss(Layout layout, T* image, int64_t step, RoiSizeL roi, T mean, T deviation, uint32_t* seed) {
  if (StatusCode error = noiseError(layout, image, step, roi, seed)) return error;
  Gauss noise(mean, deviation, *seed);
  // Unlike uniform noise, this is truncated for integers of every shape: 2.9 adds 2.
  addNoise<true>(layout, roi, Image<T>{image, step}, noise);
  *seed = noise.seed();
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// low, high, mean and deviation come in the pixel type, so for 8u and 16u none of them can be
// negative or fractional.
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

// Products of two images, or of an image and a constant.
#include <olmi/arithmetic.h>

#include "core/arithmetic.h"

namespace olmi {

// x * y * 2^-factor for bytes and a factor from 1 to 15. They are shifted left until 15 places are to be dropped, which
// comes with the multiplication.
template <class Y>
static StatusCode multiplyBytes(const Operands<uint8_t, Y>& o, int factor) {
  const int xShift = std::min(15 - factor, 7), yShift = 15 - factor - xShift;
  const auto scaled = [=](auto x, auto y) {
    const auto product = multiplyRounded(bits<int16_t>(x << xShift), bits<int16_t>(y << yShift));
    return __builtin_elementwise_min(product, decltype(product)(255));
  };
  return map(o, [=](auto x, auto y) { return widened<uint16_t>(scaled, x, y); });
}

// The same for 16-bit values, whose products come in two halves.
template <class Y>
static StatusCode multiplyWords(const Operands<uint16_t, Y>& o, int factor) {
  const uint16_t half = 1 << (factor - 1), fraction = 2 * half - 1;
  return map(o, [=](auto x, auto y) {
    const auto high = multiplyHigh(x, y), low = x * y;
    const auto floor = high << (16 - factor) | low >> factor;
    const auto up = ((low & fraction) + (floor & 1) + uint16_t(half - 1)) >> factor;  // ties to even
    return high > fraction ? decltype(x)(highest<uint16_t>) : addSaturated(floor, up);
  });
}

template <class T, class Y>
static StatusCode multiply(const Operands<T, Y>& o, int factor) {
  if (StatusCode error = firstError(widthFirst(o), pointers(o), size(o.roi))) return error;
  if (std::is_same_v<Y, Values<T>> && o.layout.channels == 1 && *o.y.first == 0) return clear(o);
  if constexpr (sizeof(T) == 1)
    if (factor > 0 && factor < 16) return multiplyBytes(o, factor);
  if constexpr (std::is_same_v<T, uint16_t>)
    if (factor > 0 && factor < 16) return multiplyWords(o, factor);
  const int64_t largest = std::is_signed_v<T> ? lowest<T> : highest<T>;
  return mapScaled<Product<T>>(o, factor, uint32_t(largest * largest), [](auto x, auto y) { return x * y; });
}

template <class Y>
static StatusCode multiply(const Operands<float, Y>& o) {
  if (StatusCode error = firstError(widthFirst(o), pointers(o), size(o.roi))) return error;
  return map(o, [](auto x, auto y) { return settled(x) * settled(y); });  // NaNs are as in sums
}

// Values as parts of the full scale: the product over the type's maximum, rounded down.
template <class T, class Y>
static StatusCode multiplyScaled(const Operands<T, Y>& o) {
  if (StatusCode error = firstError(sizeFirst(o), pointers(o), steps(o), size(o.roi))) return error;
  const auto part = [](auto x, auto y) {
    constexpr int width = sizeof(T) * 8;
    const auto product = x * y;
    return (product + (product >> width) + 1) >> width;
  };
  return map(o, [=](auto x, auto y) { return widened<Product<T>>(part, x, y); });
}

}  // namespace olmi

using namespace olmi;

EXPORT_ALL_TYPES(EXPORT_IMAGES, Mul, multiply)
EXPORT_ALL_TYPES(EXPORT_CONSTANTS, MulC, multiply)

EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, MulScale, multiplyScaled, 8u, uint8_t, )
EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, MulScale, multiplyScaled, 16u, uint16_t, )
EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, MulCScale, multiplyScaled, 8u, uint8_t, )
EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, MulCScale, multiplyScaled, 16u, uint16_t, )

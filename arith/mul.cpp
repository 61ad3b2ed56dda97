// Products of two images, or of an image and a constant.
#include <olmi/arithmetic.h>

#include "arith/arithmetic.h"

namespace olmi {

// A type for the product of two T.
template <class T>
using Product =
    std::conditional_t<sizeof(T) == 1, uint16_t, std::conditional_t<std::is_signed_v<T>, int32_t, uint32_t>>;

// Vector lanes don't widen by themselves, so both factors are converted first. The greatest
// products fit: 255 * 255 = 65025 in 16 bits, 65535 * 65535 in 32.
inline constexpr auto product = [](auto x, auto y) {
  using P = Product<Element<decltype(x)>>;
  return to<P>(x) * to<P>(y);
};

template <class T, class Y>
static StatusCode multiply(const Operands<T, Y>& o, int factor) {
  if (StatusCode error = firstError(widthFirst(o), pointers(o), size(o.roi))) return error;
  // For a signed type the lowest value has the greatest magnitude: -32768 squared is 2^30, more
  // than 32767 squared.
  const int64_t largest = std::is_signed_v<T> ? lowest<T> : highest<T>;
  // The constant is read only now, after pointers(o) has been checked.
  if (std::is_same_v<Y, Values<T>> && o.layout.channels == 1 && *o.y.first == 0)
    clear(o);
  else
    mapScaled(o, factor, uint32_t(largest * largest), product);
  return Ok;
}

template <class Y>
static StatusCode multiply(const Operands<float, Y>& o) {
  if (StatusCode error = firstError(widthFirst(o), pointers(o), size(o.roi))) return error;
  map(o, [](auto x, auto y) { return x * y; });
  return Ok;
}

// Values as parts of the full scale: the product over the type's maximum, rounded down.
template <class T, class Y>
static StatusCode multiplyScaled(const Operands<T, Y>& o) {
  if (StatusCode error = firstError(sizeFirst(o), pointers(o), steps(o), size(o.roi))) return error;
  map(o, [](auto x, auto y) {
    const auto p = product(x, y);
    constexpr int bits = sizeof(T) * 8;
    // Equals p / (2^bits - 1) without a division, for every product. For bytes 255 * 255 gives
    // (65025 + 254 + 1) >> 8 = 255, and p = 254 gives 255 >> 8 = 0. The sum can't wrap, as 65280
    // is the most it reaches in 16 bits.
    return to<T>((p + (p >> bits) + 1) >> bits);
  });
  return Ok;
}

}  // namespace olmi

using namespace olmi;

EXPORT_ALL_TYPES(EXPORT_IMAGES, Mul, multiply)
EXPORT_ALL_TYPES(EXPORT_CONSTANTS, MulC, multiply)

EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, MulScale, multiplyScaled, 8u, uint8_t, )
EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, MulScale, multiplyScaled, 16u, uint16_t, )
EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, MulCScale, multiplyScaled, 8u, uint8_t, )
EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, MulCScale, multiplyScaled, 16u, uint16_t, )

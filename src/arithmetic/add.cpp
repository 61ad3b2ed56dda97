// Sums and differences of two images, or of an image and a constant, and absolute values.
#include <olmi/arithmetic.h>

#include "core/arithmetic.h"

namespace olmi {

template <class T, class Y>
static StatusCode checks(const Operands<T, Y>& o) {
  return firstError(std::is_same_v<T, uint16_t> ? sizeFirst(o) : widthFirst(o), pointers(o), size(o.roi));
}

// Sums and differences need one bit more than their type, but no lane wider than it: `limited` keeps them within it,
// and `shifted` divides them by 2^factor.
template <class T, class Y, class Limited, class Shifted>
static StatusCode mapSums(const Operands<T, Y>& o, int factor, const Limited& limited, const Shifted& shifted) {
  constexpr int width = sizeof(T) * 8;
  if (factor > width) return clear(o);
  if (factor > 0) return map(o, shifted);
  if (factor == 0) return map(o, limited, Never);
  const int up = -std::max(factor, -width);
  return map(o, [=](auto x, auto y) { return shiftSaturated(limited(x, y), up); });
}

template <class T, class Y>
static StatusCode add(const Operands<T, Y>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  constexpr int width = sizeof(T) * 8;
  if (std::is_unsigned_v<T> && factor == width + 1)
    return map(o, [](auto x, auto y) {  // 1 where the sum is above 2^width
      const auto half = average(x, y) | ((x ^ y) & 1);
      return shiftRounded(half >> 1, half, width);
    });
  return mapSums(
      o, factor, [](auto x, auto y) { return addSaturated(x, y); },
      [=](auto x, auto y) { return shiftRounded(average(x, y), x + y, factor); });
}

template <class T, class Y>
static StatusCode subtract(const Operands<T, Y>& o, int factor) {
  if (StatusCode error = checks(o)) return error;
  return mapSums(
      o, factor, [](auto x, auto y) { return subtractSaturated(x, y); },
      [=](auto x, auto y) {
        if constexpr (std::is_signed_v<T>) return shiftRounded(((x ^ y) >> 1) - (~x & y), x - y, factor);
        const auto difference = subtractSaturated(x, y);  // below 0 nothing is left
        return shiftRounded(difference >> 1, difference, factor);
      });
}

template <class Y>
static StatusCode add(const Operands<float, Y>& o) {
  if (StatusCode error = checks(o)) return error;
  // Of two NaNs that of x stays, as in differences. Unless both are settled, the compiler exchanges them at times.
  const auto sum = [](auto x, auto y) { return settled(x) + settled(y); };
  if (o.layout.keepsAlpha && o.inPlace) {  // alpha is written too: as alpha + 0.0
    const uint32_t colours[] = {~0u, ~0u, ~0u, 0};
    const auto y = source(o.layout, o.y);
    mapRows([=](auto x, auto y, auto mask) { return sum(x, bits<float>(bits<uint32_t>(y) & mask)); }, C4, o.roi, o.dst,
            o.x, y, Constant(C4, colours));
    return Ok;
  }
  return map(o, sum);
}

template <class Y>
static StatusCode subtract(const Operands<float, Y>& o) {
  if (StatusCode error = checks(o)) return error;
  return map(o, [](auto x, auto y) { return x - y; });
}

template <class T>
static StatusCode absolute(const Operand<T>& o) {
  if (StatusCode error = checks(o)) return error;
  return map(o, [](auto x) {
    if constexpr (std::is_integral_v<T>) x = __builtin_elementwise_max(x, decltype(x)(-highest<T>));
    return __builtin_elementwise_abs(x);
  });
}

}  // namespace olmi

using namespace olmi;

EXPORT_ALL_TYPES(EXPORT_IMAGES, Add, add)
EXPORT_ALL_TYPES(EXPORT_CONSTANTS, AddC, add)
EXPORT_ALL_TYPES(EXPORT_IMAGES, Sub, subtract)
EXPORT_ALL_TYPES(EXPORT_CONSTANTS, SubC, subtract)

EXPORT_IMAGE(Abs, absolute, 16s, int16_t, )
EXPORT_IMAGE(Abs, absolute, 32f, float, )

// Bits: and, or, exclusive or, complements, shifts.
#include <olmi/logic.h>

#include "core/arithmetic.h"

namespace olmi {
namespace {

// Combines, complements and shifts the bits of pixels. both, either and oneOfBoth give their
// operator to combine, which checks the operands before it maps them; complement and shift have
// one image as source and do their own checks. shift first turns the counts into constants per
// channel, then takes one of three ways, chosen at compile time by the type and the direction.
template <class T, class Y, class Op>
StatusCode combine(const Operands<T, Y>& o, const Op& op) {
  if (StatusCode error = firstError(pointers(o), steps(o), size(o.roi))) return error;
  return map(o, op, Never);
}

// Y is an image or constants, so one function serves the exports with and without C in their
// names.
template <class T, class Y>
StatusCode both(const Operands<T, Y>& o) {
  return combine(o, [](auto x, auto y) { return x & y; });
}
template <class T, class Y>
StatusCode either(const Operands<T, Y>& o) {
  return combine(o, [](auto x, auto y) { return x | y; });
}
// A bit is set where just one operand has it: 12 ^ 10 is 6. The same y applied twice gives x back.
template <class T, class Y>
StatusCode oneOfBoth(const Operands<T, Y>& o) {
  return combine(o, [](auto x, auto y) { return x ^ y; });
}

// For a byte this is 255 - x.
template <class T>
StatusCode complement(const Operand<T>& o) {
  if (StatusCode error = firstError(pointers(o.x.first, o.dst.first), steps(o.x.step, o.dst.step), size(o.roi)))
    return error;
  return map(o, [](auto x) { return ~x; });
}

// No shift is as long as the value is wide: the language leaves that open.
template <bool left, class T>
StatusCode shift(const Operand<T>& o, Values<uint32_t> count) {
  // The counts are read through count.first below, so that pointer is checked with the images.
  if (StatusCode error =
          firstError(pointers(o.x.first, count.first, o.dst.first), steps(o.x.step, o.dst.step), size(o.roi)))
    return error;
  constexpr uint32_t width = sizeof(T) * 8;
  T by[4] = {}, factor[4] = {}, kept[4] = {};
  // The arrays have room for 4 channels; entries past the colours stay 0.
  for (int i = 0; i < o.layout.colours(); i++) {
    const uint32_t n = count.first[i];
    by[i] = T(std::min(n, width - 1));
    // A byte is shifted by a product. To the left by 3 the factor is 8, to the right it is 128 >>
    // 3 = 16, as the product then loses 7 bits. Testing n >= width first keeps 1u from being
    // shifted too far.
    factor[i] = T(n >= width ? 0 : left ? 1u << n : 1u << (width - 1) >> n);
    // All ones keep the shifted value, 0 clears it when the count is the width or more.
    kept[i] = T(n >= width ? 0 : -1);
  }
  const Constant<T> shifts(o.layout, by), factors(o.layout, factor), keeps(o.layout, kept);
  const auto run = [&](const auto& op, const auto&... constant) {
    mapImage(op, o.layout, o.roi, o.dst, o.x, constant...);
    return Ok;
  };
  if constexpr (sizeof(T) == 1) {  // no instruction shifts bytes
    // 16 bits hold the largest product, 255 * 128. For x = 200 and a count of 3, left gives 1600 &
    // 0xff = 64 and right 3200 >> 7 = 25.
    const auto product = [](auto x, auto m) { return left ? x * m & 0xff : x * m >> 7; };
    return run([=](auto x, auto m) { return widened<uint16_t>(product, x, m); }, factors);
  } else if constexpr (!left && std::is_signed_v<T>) {
    // No mask here: a count of 20 on int16_t is cut to 15, which leaves only the sign, -1 or 0.
    return run([](auto x, auto n) { return x >> n; }, shifts);
  } else {
    // A count of 20 on uint16_t shifts by 15, and the mask then makes the result 0.
    return run([](auto x, auto n, auto keep) { return (left ? x << n : x >> n) & keep; }, shifts, keeps);
  }
}
template <class T>
StatusCode shiftLeft(const Operand<T>& o, Values<uint32_t> count) {
  return shift<true>(o, count);
}
// Signed values round down: -5 shifted by 1 is -3.
template <class T>
StatusCode shiftRight(const Operand<T>& o, Values<uint32_t> count) {
  return shift<false>(o, count);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_LOGIC(Family, function, type, T)                                 \
  EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, Family, function, type, T, ) \
  EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, Family##C, function, type, T, )

EXPORT_LOGIC(And, both, 8u, uint8_t)
EXPORT_LOGIC(And, both, 16u, uint16_t)
EXPORT_LOGIC(And, both, 32s, int32_t)
EXPORT_LOGIC(Or, either, 8u, uint8_t)
EXPORT_LOGIC(Or, either, 16u, uint16_t)
EXPORT_LOGIC(Or, either, 32s, int32_t)
EXPORT_LOGIC(Xor, oneOfBoth, 8u, uint8_t)
EXPORT_LOGIC(Xor, oneOfBoth, 16u, uint16_t)
EXPORT_LOGIC(Xor, oneOfBoth, 32s, int32_t)
EXPORT_IMAGE(Not, complement, 8u, uint8_t, )

#define EXPORT_SHIFT_OF(L, Family, function, type, T)                                                              \
  StatusCode olmi##Family##_##type##_##L##R(const T* src, int srcStep, ValueArgument<uint32_t, L.channels> value,  \
                                            T* dst, int dstStep, RoiSize roi) {                                    \
    return function(operand(L, roi, dst, dstStep, src, srcStep), values(value));                                   \
  }                                                                                                                \
  StatusCode olmi##Family##_##type##_##L##IR(ValueArgument<uint32_t, L.channels> value, T* srcDst, int srcDstStep, \
                                             RoiSize roi) {                                                        \
    return function(operand(L, roi, srcDst, srcDstStep, srcDst, srcDstStep), values(value));                       \
  }

EXPORT_LAYOUTS(EXPORT_SHIFT_OF, LShiftC, shiftLeft, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, LShiftC, shiftLeft, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, LShiftC, shiftLeft, 32s, int32_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, RShiftC, shiftRight, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, RShiftC, shiftRight, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, RShiftC, shiftRight, 16s, int16_t)
EXPORT_LAYOUTS(EXPORT_SHIFT_OF, RShiftC, shiftRight, 32s, int32_t)

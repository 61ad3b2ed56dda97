// Masks of the pixels that compare with another image or a constant as asked.
#include <olmi/logic.h>

#include "core/arithmetic.h"
#include "core/masks.h"

namespace olmi {
namespace {

// Tests pixels of x against those of a second image or against constants, and has the outcome
// written to dst, an image of bytes. compare picks one of five tests by op, compareEqual has a
// single one with a tolerance. Both run checks first, and only then call the struct with a lambda
// that sees x and y alone. The type Y tells at compile time whether the second operand is an image
// or constants.
template <class T, class Y>
struct Comparison {
  Layout layout;
  Image<const T> x;
  Y y;  // Image<const T> or Values<T>
  Image<uint8_t> dst;
  RoiSizeL roi;

  StatusCode checks() const {
    return firstError(pointers(x.first, y.first, dst.first), steps(x.step, y.step, dst.step), size(roi));
  }
  template <class Test>
  StatusCode operator()(const Test& test) const {
    testPixels(test, layout, roi, dst, x, source(layout, y));
    return Ok;
  }
};
template <class T, class Y>
Comparison(Layout, Image<const T>, Y, Image<uint8_t>, RoiSizeL) -> Comparison<T, Y>;

// A NaN fails every test against an image. Against a constant it passes the last two.
template <class T, class Y>
StatusCode compare(const Comparison<T, Y>& where, int op) {
  if (StatusCode error = where.checks()) return error;
  // As a constexpr it can be read in the lambdas below without a capture.
  constexpr bool constant = std::is_same_v<Y, Values<T>>;
  switch (op) {
    case CmpLess:
      return where([](auto x, auto y) { return x < y; });
    case CmpLessEq:
      return where([](auto x, auto y) { return x <= y; });
    case CmpEq:
      return where([](auto x, auto y) { return x == y; });
    case CmpGreaterEq:
      // With a NaN in x and the constant 5, x < y is false and its complement true, while x >= y
      // would be false. For integers both forms agree. The complement relies on lanes of masks: ~
      // of a plain bool is never zero.
      return where([](auto x, auto y) { return constant ? ~(x < y) : x >= y; });
    case CmpGreater:
      return where([](auto x, auto y) { return constant ? ~(x <= y) : x > y; });
  }
  return Ok;
}

// The bound is included: with eps 0.5, 2 and 2.5 count as equal. A NaN in x or y makes the
// difference NaN, which fails here against constants too.
template <class Y>
StatusCode compareEqual(const Comparison<float, Y>& where, float eps) {
  if (StatusCode error = firstError(where.checks(), eps < 0 ? ErrNegativeEps : Ok)) return error;
  return where([=](auto x, auto y) { return __builtin_elementwise_abs(x - y) <= eps; });
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Makes two functions, one against an image and one, with C in its name, against constants. The
// last argument is passed on as op or eps.
#define EXPORT_COMPARISON_OF(L, Family, function, type, T, Argument, argument)                                      \
  StatusCode olmi##Family##_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step, uint8_t* dst, \
                                            int dstStep, RoiSize roi, Argument argument) {                          \
    return function(Comparison{L, Image{src1, src1Step}, Image{src2, src2Step}, Image{dst, dstStep}, wide(roi)},    \
                    argument);                                                                                      \
  }                                                                                                                 \
  StatusCode olmi##Family##C_##type##_##L##R(const T* src, int srcStep, ValueArgument<T, L.channels> value,         \
                                             uint8_t* dst, int dstStep, RoiSize roi, Argument argument) {           \
    return function(Comparison{L, Image{src, srcStep}, values(value), Image{dst, dstStep}, wide(roi)}, argument);   \
  }

EXPORT_LAYOUTS(EXPORT_COMPARISON_OF, Compare, compare, 8u, uint8_t, int, cmpOp)
EXPORT_LAYOUTS(EXPORT_COMPARISON_OF, Compare, compare, 16u, uint16_t, int, cmpOp)
EXPORT_LAYOUTS(EXPORT_COMPARISON_OF, Compare, compare, 16s, int16_t, int, cmpOp)
EXPORT_LAYOUTS(EXPORT_COMPARISON_OF, Compare, compare, 32f, float, int, cmpOp)
EXPORT_LAYOUTS(EXPORT_COMPARISON_OF, CompareEqualEps, compareEqual, 32f, float, float, eps)

// Values limited at a level, or replaced beyond it, and the level that best parts an image in two.
#include <olmi/threshold.h>

#include "core/arithmetic.h"
#include "statistics/count_values.h"

namespace olmi {
namespace {

// Changes an image value by value, with a small lambda that compares each value with one or two
// levels. The exported functions, made by the macros at the end, pack their image arguments into
// an operand and go to limit(), replace() or replaceBoth(). These check the arguments, choose a
// lambda, and hand it with its constants to run(), which maps it over the region. Which side of a
// comparison x stands on, and whether it is strict, settles what becomes of a NaN, so the lambdas
// can't be rewritten freely. Otsu's level takes another path: the bytes are counted into 256 bins,
// and bestLevel() works from the counts alone.
StatusCode operators(int op) { return op == CmpLess || op == CmpGreater ? Ok : ErrNotSupported; }

// dst = op(x, constants...). With `wholeSteps` rows start at whole elements, whatever the steps.
template <class T, class Op, class... Constants>
StatusCode run(const Operand<T>& o, bool wholeSteps, const Op& op, const Constants&... constants) {
  mapImage(op, o.layout, o.roi, wholeSteps ? inWholeElements(o.dst) : o.dst, wholeSteps ? inWholeElements(o.x) : o.x,
           Constant<T>(o.layout, constants.first)...);
  return Ok;
}

// The comparisons look alike, but a NaN fails them all. One channel keeps it, several channels replace it.
template <class T>
StatusCode limit(const Operand<T>& o, const Values<T>& level, int op) {
  if (StatusCode error = firstError(checks(o), pointers(level.first), operators(op))) return error;
  const bool one = o.layout.channels == 1;
  // Integers have no NaN, so both forms agree for them and they share this one whatever their
  // channels. For CmpLess and a level of 10, 7 becomes 10 and 12 stays.
  if (std::is_integral_v<T> || one) {
    if (op == CmpLess)
      return run(
          o, one, [](auto x, auto t) { return t > x ? t : x; }, level);
    return run(
        o, one, [](auto x, auto t) { return t < x ? t : x; }, level);
  }
  if (op == CmpLess)
    return run(
        o, false, [](auto x, auto t) { return x > t ? x : t; }, level);
  return run(
      o, false, [](auto x, auto t) { return x < t ? x : t; }, level);
}

template <class T>
StatusCode replace(const Operand<T>& o, const Values<T>& level, const Values<T>& value, int op) {
  // Floats of AC4 start at whole elements here like one channel, which limit() doesn't ask for.
  const bool one = o.layout.channels == 1, wholeSteps = one || (o.layout.keepsAlpha && !std::is_integral_v<T>);
  // The order decides which error is reported when several apply: with several channels a bad
  // operator comes before a null pointer or a bad size, with one channel after them.
  if (StatusCode error =
          firstError(one ? Ok : operators(op), checks(o), pointers(level.first, value.first), operators(op)))
    return error;
  // A value equal to the level stays, and so does a NaN, in every layout.
  if (op == CmpGreater)
    return run(
        o, wholeSteps, [](auto x, auto t, auto v) { return x > t ? v : x; }, level, value);
  // From here on op is CmpLess, as operators() let nothing else through. A NaN fails x < t and is
  // kept.
  if (std::is_integral_v<T> || one)
    return run(
        o, wholeSteps, [](auto x, auto t, auto v) { return x < t ? v : x; }, level, value);
  // Floats of several channels: a NaN fails t <= x and is replaced by v. For other values this
  // equals the form above.
  return run(
      o, wholeSteps, [](auto x, auto t, auto v) { return t <= x ? x : v; }, level, value);
}

template <class T>
StatusCode replaceBoth(const Operand<T>& o, const Values<T>& lower, const Values<T>& less, const Values<T>& upper,
                       const Values<T>& greater) {
  if (StatusCode error = firstError(checks(o), pointers(lower.first, less.first, upper.first, greater.first)))
    return error;
  // Equal levels are allowed, and a NaN level passes, since it fails the comparison. The pointers
  // must have been checked before the levels are read here.
  for (int i = 0; i < o.layout.colours(); i++)
    if (lower.first[i] > upper.first[i]) return ErrThresholdOrder;
  const auto both = [](auto x, auto tl, auto l, auto tg, auto g) {
    // Both tests look at the original x, so a value put in for a low one isn't replaced again,
    // even if it lies above tg. With 50 -> 0 and 200 -> 255, 49 gives 0, 50 and 200 stay, and 201
    // gives 255. A NaN fails both tests and becomes l, with one channel too.
    const auto notGreater = tl <= x ? x : l;
    return tg < x ? g : notGreater;
  };
  return run(o, false, both, lower, less, upper, greater);
}

// Otsu's method: the level with the greatest variance between the pixels above it and the others. Each level stands for
// its middle.
uint8_t bestLevel(const int64_t (&counts)[256]) {
  constexpr double negligible = 0x1p-23;
  double total = 0, sum = 0;
  for (int i = 0; i < 256; i++) total += double(counts[i]), sum += (i + 0.5) * double(counts[i]);
  const double mean = sum * (1 / total);
  double below = 0, sumBelow = 0, most = 0;
  int best = 0;
  for (int i = 0; i < 256; i++) {
    // Shares of all pixels, not counts, so that below and above add up to about 1.
    const double part = 1 / total * double(counts[i]);
    below += part, sumBelow = std::fma(i + 0.5, part, sumBelow);
    const double above = 1 - below;
    // With nearly all pixels on one side the division below would be by zero or almost. An image
    // of a single value skips every level and gives 0.
    if (std::min(below, above) < negligible || std::max(below, above) > 1 - negligible) continue;
    // The variance between the parts is (sumBelow - mean * below)² / (below * above). One pixel of
    // 10 and one of 20 have the mean 15.5; at level 10, below is 0.5 and sumBelow 5.25, so apart
    // is -2.5 and the variance 25.
    const double apart = std::fma(sumBelow, below + above, -(mean * below));
    const double variance = apart * apart / (below * above);
    // Strictly greater, so the lowest of equal levels wins: in that example 11 to 19 also reach
    // 25, and 10 is returned.
    if (variance > most) most = variance, best = i;
  }
  return uint8_t(best);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiComputeThreshold_Otsu_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* threshold) {
  if (StatusCode error = firstError(pointers(src, threshold), size(wide(roi)), rowsFit(srcStep, roi.width)))
    return error;
  int64_t counts[256] = {};
  countBytes({src, srcStep}, 1, wide(roi), counts);
  *threshold = bestLevel(counts);
  return Ok;
}

// Exports: Family##_##type##_##L##R and its form in place, with constants of the channels, each a value or an array.
#define EXPORT_FORMS(L, type, T, Family, parameters, call)                                                             \
  StatusCode olmiThreshold_##Family##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep,                     \
                                                   RoiSize roi EXPORT_UNWRAP parameters) {                             \
    const auto o = operand(L, roi, dst, dstStep, src, srcStep);                                                        \
    return call;                                                                                                       \
  }                                                                                                                    \
  StatusCode olmiThreshold_##Family##type##_##L##IR(T* srcDst, int srcDstStep, RoiSize roi EXPORT_UNWRAP parameters) { \
    const auto o = operand(L, roi, srcDst, srcDstStep, srcDst, srcDstStep);                                            \
    return call;                                                                                                       \
  }
// Strips the parentheses that let a parameter list with commas pass as one macro argument, and
// puts a comma before it to follow roi.
#define EXPORT_UNWRAP(...) , __VA_ARGS__

#define EXPORT_THRESHOLDS(L, type, T)                                                                                 \
  EXPORT_FORMS(L, type, T, , (ValueArgument<T, L.channels> threshold, int cmpOp), limit(o, values(threshold), cmpOp)) \
  EXPORT_FORMS(L, type, T, LT_, (ValueArgument<T, L.channels> threshold), limit(o, values(threshold), CmpLess))       \
  EXPORT_FORMS(L, type, T, GT_, (ValueArgument<T, L.channels> threshold), limit(o, values(threshold), CmpGreater))    \
  EXPORT_FORMS(L, type, T, Val_,                                                                                      \
               (ValueArgument<T, L.channels> threshold, ValueArgument<T, L.channels> value, int cmpOp),               \
               replace(o, values(threshold), values(value), cmpOp))                                                   \
  EXPORT_REPLACE(L, type, T)                                                                                          \
  EXPORT_FORMS(L, type, T, LTValGTVal_,                                                                               \
               (ValueArgument<T, L.channels> thresholdLT, ValueArgument<T, L.channels> valueLT,                       \
                ValueArgument<T, L.channels> thresholdGT, ValueArgument<T, L.channels> valueGT),                      \
               replaceBoth(o, values(thresholdLT), values(valueLT), values(thresholdGT), values(valueGT)))
// Separate from the others because C4 has these two families only.
#define EXPORT_REPLACE(L, type, T)                                                                               \
  EXPORT_FORMS(L, type, T, LTVal_, (ValueArgument<T, L.channels> threshold, ValueArgument<T, L.channels> value), \
               replace(o, values(threshold), values(value), CmpLess))                                            \
  EXPORT_FORMS(L, type, T, GTVal_, (ValueArgument<T, L.channels> threshold, ValueArgument<T, L.channels> value), \
               replace(o, values(threshold), values(value), CmpGreater))
#define EXPORT_ALL_THRESHOLDS(type, T) \
  EXPORT_THRESHOLDS(C1, type, T)       \
  EXPORT_THRESHOLDS(C3, type, T)       \
  EXPORT_THRESHOLDS(AC4, type, T)      \
  EXPORT_REPLACE(C4, type, T)

// Each line defines 46 functions: 7 families in 2 forms for 3 layouts, and 2 families in 2 forms
// for C4.
EXPORT_ALL_THRESHOLDS(8u, uint8_t)
EXPORT_ALL_THRESHOLDS(16u, uint16_t)
EXPORT_ALL_THRESHOLDS(16s, int16_t)
EXPORT_ALL_THRESHOLDS(32f, float)

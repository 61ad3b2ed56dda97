// Tone curves given by levels and values: in steps, in straight lines, or as cubics.
#include <algorithm>

#include "core/control.h"
#include "core/exports.h"
#include "core/math.h"
#include "core/shuffle.h"
#include "core/table.h"
#include "lookup/lut_plan.h"

namespace olmi {
namespace {

using Places = Vec<int32_t, 16>;

// Evaluates curves of reals. Each lane has the first and the last level of its channel. Up to 16 or 32 levels are
// looked up in registers, more in memory.
template <int inRegisters>
struct Curves {
  const float* content;
  int64_t length;  // of a column
  int longest;

  Vec<float, 16> at(int column, Places place) const {
    const float* from = content + column * length;
    if constexpr (inRegisters > 0) return lookup(reinterpret_cast<const float(&)[inRegisters]>(*from), place);
    return gather(from, place);
  }
  // A column of doubles.
  Vec<double, 16> doublesAt(int column, Places place) const {
    return bits<double>(alternating(at(column, place), at(column + 1, place)));
  }

  // The last level that isn't above x, found by halving. It begins the segment of x, unless it is the channel's last.
  Places segment(Vec<float, 16> x, Places first, Places last) const {
    Places k = first;
    for (int n = longest, half; n > 1; n -= half) {
      half = n / 2;
      const Places next = __builtin_elementwise_min(k + half, last);
      k = x >= at(Level, next) ? next : k;
    }
    return k;
  }
  // Where levels are out of order, the first segment that holds x, or the last level.
  Places firstSegment(Vec<float, 16> x, Places first, Places last) const {
    Places k = last;
    for (int n = longest - 2; n >= 0; n--) {
      const Places next = __builtin_elementwise_min(first + n, last - 1);
      const auto here = (x >= at(Level, next)) & (x < at(Level, next + 1));
      k = here ? next : k;
    }
    return k;
  }

  Vec<float, 16> straight(Vec<float, 16> x, Places k) const {
    return fma(x - at(Level, k), at(Slope, k), at(Value, k));
  }
  // A cubic goes by the distance from the second of its four points.
  Vec<float, 16> cubic(Vec<float, 16> x, Places k, Places first, Places last) const {
    const auto low = bits<int32_t>(at(Cube, k)), high = bits<int32_t>(at(Cube + 1, k));
    const auto isStraight = (low | (high ^ lowest<int32_t>)) == 0;
    const Places second = isStraight ? k : k - (k == first) + (k == last - 1);
    const auto t = to<double>(x - at(Level, second));
    const auto sum = fma(fma(doublesAt(Cube, k), t, doublesAt(Square, k)), t, doublesAt(SlopeOfCubic, k));
    return to<float>(fma(sum, t, to<double>(at(Value, second))));
  }
};

template <int inRegisters>
void evaluate(const LutPlan* plan, int curve, Layout layout, RoiSizeL roi, Image<float> dst, Image<const float> src) {
  const Constant<int32_t> firsts(layout, plan->first), lasts(layout, plan->last);
  Curves<inRegisters> curves{contentOf<float>(plan), plan->levels, plan->longest};
  alignas(64) float columns[8 * inRegisters + 1];
  if constexpr (inRegisters > 0) {
    const int count = curve == Stepped ? Slope : curve == Straight ? Slope + 1 : 8;
    for (int i = 0; i < count; i++)
      std::copy_n(curves.content + i * curves.length, curves.length, columns + i * inRegisters);
    curves.content = columns, curves.length = inRegisters;
  }
  const bool ordered = plan->ordered;
  const auto run = [&](auto result) {
    mapImage<16>(
        [=](Vec<float, 16> x, Places first, Places last) {
          const Places k = ordered ? curves.segment(x, first, last) : curves.firstSegment(x, first, last);
          const auto inside = (x >= curves.at(Level, k)) & (k != last);
          return inside ? result(x, k, first, last) : x;
        },
        layout, roi, dst, src, firsts, lasts);
  };
  if (curve == Stepped) return run([=](auto, Places k, Places, Places) { return curves.at(Value, k); });
  if (curve == Straight) return run([=](auto x, Places k, Places, Places) { return curves.straight(x, k); });
  run([=](auto x, Places k, Places first, Places last) { return curves.cubic(x, k, first, last); });
}

template <class T>
StatusCode lut(Layout layout, const T* src, int64_t srcStep, T* dst, int64_t dstStep, RoiSizeL roi,
               const LutPlan* plan) {
  if (StatusCode error = firstError(pointers(src, dst, plan), steps(srcStep, dstStep), size(roi))) return error;
  int curve = Stepped;
  while (plan->tag != tagOf(curve, typeOf<T>, layout))
    if (curve++ == Cubic) return ErrBadArg;
  const Image from{src, srcStep};
  const Image to{dst, dstStep};
  if constexpr (std::is_same_v<T, float>) {
    const ControlScope noTraps(maskAll);  // beyond the last level a segment holds anything
    if (curve == Cubic && !plan->cubic) curve = Straight;
    const auto run = plan->levels <= 16 ? evaluate<16> : plan->levels <= 32 ? evaluate<32> : evaluate<0>;
    run(plan, curve, layout, roi, to, from);
  } else {
    const T* entry[4];
    for (int i = 0; i < 4; i++) entry[i] = contentOf<T>(plan) + i * valuesOf<T> - lowest<T>;
    if constexpr (sizeof(T) == 1)
      lookUp(entry, layout, roi, to, from);
    else
      lookUpSingly(entry, T(-1), layout, roi, to, from);
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_LUT(L, type, T)                                                                       \
  StatusCode olmiLUT_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,    \
                                     const LutPlan* plan) {                                          \
    return lut(L, src, srcStep, dst, dstStep, wide(roi), plan);                                      \
  }                                                                                                  \
  StatusCode olmiLUT_##type##_##L##IR(T* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan) { \
    return lut<T>(L, srcDst, srcDstStep, srcDst, srcDstStep, wide(roi), plan);                       \
  }

EXPORT_LAYOUTS(EXPORT_LUT, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_LUT, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_LUT, 16s, int16_t)
EXPORT_LAYOUTS(EXPORT_LUT, 32f, float)

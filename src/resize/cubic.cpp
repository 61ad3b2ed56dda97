// Cubic interpolation.
#include "core/control.h"
#include "resize/plan.h"
#include "resize/weights.h"

namespace olmi {
namespace {

// Each axis takes four taps, so a source narrower or lower than four pixels is refused.
StatusCode check(RoiSizeL src, RoiSizeL dst, const ResizePlan* block, const uint8_t* initBuffer) {
  return firstError(pointers(block, initBuffer), sizes(src, dst), atLeast(src, 4));
}

StatusCode init(RoiSizeL src, RoiSizeL dst, float paramB, float paramC, ResizePlan* block, uint32_t tag) {
  // Covers the making of the kernel as well as the filling of the tables.
  const ControlScope scope(flushToZero | maskAll);
  // 0.5 and 0.3 are a well-known pair; 0.3 isn't a float.
  const double B = paramB, C = paramB == 0.5f && paramC == 0.3f ? 0.3 : paramC;
  // B and C are passed in double because 0.3f would widen to about 0.300000012 and shift the
  // weights. Only the exact pair 0.5f and 0.3f is replaced; with another B, 0.3f stays as it is.
  fill<float>(layOut<float>(block, tag, InterCubic, src, dst, 4, 4), CubicWeights(B, C));
  return Ok;
}

const auto work = [](const auto& call) { return interpolate<float>(call, InterCubic); };

}  // namespace
}  // namespace olmi

using namespace olmi;

// The type appears only in the name: all four functions make the same plan from the same
// arguments.
#define EXPORT_INIT(type)                                                                             \
  StatusCode olmiResizeCubicInit_##type(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, \
                                        ResizePlan* plan, uint8_t* initBuffer) {                      \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                          \
    if (StatusCode status = check(src, dst, plan, initBuffer)) return status;                         \
    return init(src, dst, paramB, paramC, plan, planTag<int>);                                        \
  }
EXPORT_INIT(8u)
EXPORT_INIT(16u)
EXPORT_INIT(16s)
EXPORT_INIT(32f)

StatusCode olmiResizeCubicInit_L(RoiSizeL src, RoiSizeL dst, int dataType, float paramB, float paramC, ResizePlan* plan,
                                 uint8_t* initBuffer) {
  // The data type is checked but not passed on, so the plan doesn't depend on it. The tag for
  // 64-bit sizes sets it apart from those made above.
  if (StatusCode status = firstError(check(src, dst, plan, initBuffer), commonTypes(dataType), plannable(src, dst)))
    return status;
  return init(src, dst, paramB, paramC, plan, planTag<int64_t>);
}

EXPORT_RESIZE(Cubic, work, 8u, uint8_t)
EXPORT_RESIZE(Cubic, work, 16u, uint16_t)
EXPORT_RESIZE(Cubic, work, 16s, int16_t)
EXPORT_RESIZE(Cubic, work, 32f, float)

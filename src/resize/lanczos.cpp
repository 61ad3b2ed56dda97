// Lanczos interpolation with two or three lobes.
#include "core/control.h"
#include "resize/plan.h"
#include "resize/weights.h"

namespace olmi {
namespace {

// Errors come out in this order: null pointers, then lengths, then the number of lobes.
StatusCode check(RoiSizeL src, RoiSizeL dst, int lobes, const ResizePlan* block, const uint8_t* initBuffer) {
  return firstError(pointers(block, initBuffer), sizes(src, dst), lobes == 2 || lobes == 3 ? Ok : ErrNotSupported);
}

// Every pixel type works with float weights, as initLanczos() lays them out. The plan tells the
// taps, so the same code serves two and three lobes.
const auto work = [](const auto& call) { return interpolate<float>(call, InterLanczos); };

}  // namespace

StatusCode initLanczos(RoiSizeL src, RoiSizeL dst, int lobes, ResizePlan* block, uint32_t tag) {
  const ControlScope scope(flushToZero | maskAll);
  // A lobe takes two taps: 3 lobes give 6, from pixel - 2 to pixel + 3. With a ratio of 2,
  // position 0 has its centre at 0.5, so it takes source pixels -2 to 3.
  fill<float>(layOut<float>(block, tag, InterLanczos, src, dst, 2 * lobes, 2 * lobes), LanczosWeights(lobes));
  return Ok;
}

}  // namespace olmi

using namespace olmi;

// The type only names the function. The least length, 4 or 6 pixels, is computed even if check()
// has failed, so numLobes may be any int there: hence the 64 bits.
#define EXPORT_INIT(type)                                                                                   \
  StatusCode olmiResizeLanczosInit_##type(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, \
                                          uint8_t* initBuffer) {                                            \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                                \
    const StatusCode error = check(src, dst, numLobes, plan, initBuffer);                                   \
    if (StatusCode status = firstError(error, atLeast(src, 2 * int64_t(numLobes)))) return status;          \
    return initLanczos(src, dst, numLobes, plan, planTag<int>);                                             \
  }
EXPORT_INIT(8u)
EXPORT_INIT(16u)
EXPORT_INIT(16s)
EXPORT_INIT(32f)

StatusCode olmiResizeLanczosInit_L(RoiSizeL src, RoiSizeL dst, int dataType, int numLobes, ResizePlan* plan,
                                   uint8_t* initBuffer) {
  // Lengths are limited last, because the plan keeps source positions in 32 bits.
  if (StatusCode status = firstError(check(src, dst, numLobes, plan, initBuffer), commonTypes(dataType),
                                     atLeast(src, 2 * int64_t(numLobes)), plannable(src, dst)))
    return status;
  return initLanczos(src, dst, numLobes, plan, planTag<int64_t>);
}

EXPORT_RESIZE(Lanczos, work, 8u, uint8_t)
EXPORT_RESIZE(Lanczos, work, 16u, uint16_t)
EXPORT_RESIZE(Lanczos, work, 16s, int16_t)
EXPORT_RESIZE(Lanczos, work, 32f, float)

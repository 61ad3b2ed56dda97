// Resizing without aliasing: along an axis that shrinks, the kernel of an interpolation is as much wider as the image
// becomes smaller.
#include "core/control.h"
#include "resize/plan.h"
#include "resize/shrink.h"
#include "resize/shrink_a_little.h"
#include "resize/weights.h"

namespace olmi {
namespace {

StatusCode check(RoiSizeL src, RoiSizeL dst, const ResizePlan* block, const uint8_t* initBuffer) {
  return firstError(pointers(block, initBuffer), sizes(src, dst));
}
StatusCode knownLobes(int lobes) { return lobes == 2 || lobes == 3 ? Ok : ErrNotSupported; }

// The kernel is a function of the distance and 0 from `reach` on.
template <class Kernel>
StatusCode init(RoiSizeL src, RoiSizeL dst, int reach, const Kernel& kernel, ResizePlan* block, uint32_t tag) {
  const ControlScope scope(flushToZero | maskAll);
  const auto taps = [=](int64_t srcLength, int64_t dstLength) {
    return 2 * int64_t(std::ceil(std::max(1.0, double(srcLength) / double(dstLength)) * reach));
  };
  const int64_t xTaps = taps(src.width, dst.width), yTaps = taps(src.height, dst.height);
  if (std::max(xTaps, yTaps) > highest<int32_t>) return ErrSizeOverflow;
  const ResizePlan& plan = layOut<float>(block, tag, InterAntialiasing, src, dst, int(xTaps), int(yTaps));
  for (const ResizeAxis& axis : {plan.x, plan.y}) {
    const double scale = std::min(1.0, double(axis.dstLength) / double(axis.srcLength));
    const int before = axis.taps / 2 - 1;
    for (int64_t i = 0; i < axis.dstLength; i++) {
      const auto [pixel, fraction] = Position(i, axis.ratio());
      axis.first[i] = pixel - before;
      const float first = float(-before - fraction);
      float* const weights = static_cast<float*>(axis.weights) + i;
      // Of two taps, only the second one's weight stays.
      const auto weight = [&](int k) -> float& { return weights[axis.taps == 2 ? 0 : k * axis.dstLength]; };
      float sum = 0;
      for (int k = 0; k < axis.taps; k++) {
        const float distance = std::fabs(float(scale * double(first + float(k))));
        sum += weight(k) = float(scale * double(kernel(distance)));
      }
      for (int k = axis.taps == 2 ? 1 : 0; k < axis.taps; k++) weight(k) *= 1 / sum;
    }
  }
  return Ok;
}

StatusCode initWideLinear(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag) {
  return init(
      src, dst, 1, [](float x) { return std::max(1 - x, 0.0f); }, block, tag);
}
StatusCode initWideCubic(RoiSizeL src, RoiSizeL dst, float B, float C, ResizePlan* block, uint32_t tag) {
  return init(src, dst, 2, CubicWeights(B, C), block, tag);
}
StatusCode initWideLanczos(RoiSizeL src, RoiSizeL dst, int lobes, ResizePlan* block, uint32_t tag) {
  const auto kernel = [=](float x) {
    const auto sinc = [](float x) { return x == 0 ? 1 : float(std::sin(double(x)) / double(x)); };
    const float pi = float(M_PI);
    return x < float(lobes) ? sinc(pi * x) * sinc(pi * (x / float(lobes))) : 0;
  };
  return init(src, dst, lobes, kernel, block, tag);
}

template <class T>
StatusCode work(const ResizeCall<T>& c) {
  if (StatusCode status = firstError(borders(c.border, BorderReplicate), c.template check<float>(InterAntialiasing)))
    return status;
  const ResizePlan& p = c.plan();
  const auto x = p.x.as<float>(), y = p.y.as<float>();
  if (std::is_same_v<T, float> || std::max(x.taps, y.taps) <= 4)
    resample<T, RoundAsSet, RoundEdges>(c.source(), c.dst, c.channels, c.tile(), x, y, c.inMemory(), c.buffer);
  else if constexpr (std::is_integral_v<T>) {
    if (c.channels == 1 && x.taps > 2 && isALittleNarrower(x))
      shrinkALittle<T, RoundAsSet, RoundEdges>(c.source(), c.dst, c.tile(), x, y, c.inMemory());
    else
      shrink<T, RoundAsSet, RoundEdges>(c.source(), c.dst, c.channels, c.tile(), LongAxis(x), LongAxis(y), c.inMemory(),
                                        [](auto sum) { return sum; });
  }
  return p.clips(c.size);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The arguments between sizes and plan, with and without their types.
#define PLAIN(...) __VA_ARGS__
#define EXPORT_INIT(Name, parameters, arguments, more)                                                               \
  StatusCode olmiResizeAntialiasing##Name##Init(RoiSize srcSize, RoiSize dstSize, PLAIN parameters ResizePlan* plan, \
                                                uint8_t* initBuffer) {                                               \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                                         \
    if (StatusCode status = firstError(check(src, dst, plan, initBuffer), more)) return status;                      \
    return initWide##Name(src, dst, PLAIN arguments plan, planTag<int>);                                             \
  }                                                                                                                  \
  StatusCode olmiResizeAntialiasing##Name##Init_L(RoiSizeL src, RoiSizeL dst, int dataType,                          \
                                                  PLAIN parameters ResizePlan* plan, uint8_t* initBuffer) {          \
    if (StatusCode status =                                                                                          \
            firstError(check(src, dst, plan, initBuffer), more, commonTypes(dataType), plannable(src, dst)))         \
      return status;                                                                                                 \
    return initWide##Name(src, dst, PLAIN arguments plan, planTag<int64_t>);                                         \
  }
EXPORT_INIT(Linear, (), (), Ok)
EXPORT_INIT(Cubic, (float paramB, float paramC, ), (paramB, paramC, ), Ok)
EXPORT_INIT(Lanczos, (int numLobes, ), (numLobes, ), knownLobes(numLobes))

EXPORT_RESIZE(Antialiasing, work, 8u, uint8_t)
EXPORT_RESIZE(Antialiasing, work, 16u, uint16_t)
EXPORT_RESIZE(Antialiasing, work, 16s, int16_t)
EXPORT_RESIZE(Antialiasing, work, 32f, float)

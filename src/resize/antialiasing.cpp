// Resizing without aliasing: along an axis that shrinks, the kernel of an interpolation is as much wider as the image
// becomes smaller.
#include "core/control.h"
#include "resize/halve_linearly.h"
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

// Finds the taps of eight positions from the i-th on, or of those that are left. Returns how far the first ones are.
EightFloats findTaps(const ResizeAxis& axis, int64_t i) {
  // With 4 taps and a position at 5.25, `first` becomes 4 and the distance -1.25. `first` isn't
  // clamped to the source, so it can be negative near its start. Past the end, the last position
  // is repeated to fill the eight lanes.
  const int before = axis.taps / 2 - 1;
  float distance[8];
  for (int j = 0; j < 8; j++) {
    const int64_t at = std::min(i + j, axis.dstLength - 1);
    const auto [pixel, fraction] = Position(at, axis.ratio());
    axis.first[at] = pixel - before;
    distance[j] = float(-before - fraction);
  }
  return load<8>(distance);
}

template <class Kernel>
void fill(const ResizeAxis& axis, const Kernel& kernel) {
  // Shrinking to a quarter gives 0.25, which makes the kernel four times as wide. Enlarging leaves
  // it at 1, the plain interpolation.
  const double scale = std::min(1.0, double(axis.dstLength) / double(axis.srcLength));
  const int begin = axis.taps == 2 ? 1 : 0;  // of two taps, only the second one's weight stays
  EightFloats last = 0;
  for (int64_t i = 0; i < axis.dstLength; i += 8) {
    float* const weights = static_cast<float*>(axis.weights) + i;
    // The weights of one tap for all positions stand together, followed by those of the next tap.
    // With two taps both share the same place: the second is stored after the first and replaces
    // it, so the taps have to be visited in rising order.
    const auto weight = [&](int k) { return weights + std::max(k - begin, 0) * axis.dstLength; };
    const Lanes lanes = firstLanes(axis.dstLength - i);
    const EightFloats first = findTaps(axis, i);
    // Equal distances mean equal weights, so those of eight positions before are copied. A ratio
    // of 3 / 2, for instance, repeats every two positions. The first block has no predecessor,
    // hence the test of i.
    if (i && !lanesOf(first != last)) {  // always so where the ratio is whole
      for (int k = begin; k < axis.taps; k++) store(weight(k), load<8>(weight(k) - 8), lanes);
      continue;
    }
    EightFloats sum = 0;
    for (int k = 0; k < axis.taps; k++) {
      // For a ratio of 4 and a fraction of 0.5, the eight linear taps lie from -3.5 to 3.5.
      // Scaled, the distances are 0.875 to 0.125 and back, and the weights 0.03125, 0.09375,
      // 0.15625, 0.21875 and their mirror image.
      const EightFloats distance = to<float>(scale * to<double>(first + float(k)));
      const EightFloats w = to<float>(scale * to<double>(kernel(__builtin_elementwise_abs(distance))));
      sum += w;
      store(weight(k), w, lanes);
    }
    // Makes the weights of each position add up to 1, which is why the first of two needn't be
    // kept: it is 1 minus the second. `sum` includes all taps, even that one.
    for (int k = begin; k < axis.taps; k++) store(weight(k), load<8>(weight(k), lanes) * (1 / sum), lanes);
    last = first;
  }
}

// The kernel is a function of the distance and 0 from `reach` on.
template <class Kernel>
StatusCode init(RoiSizeL src, RoiSizeL dst, int reach, const Kernel& kernel, ResizePlan* block, uint32_t tag) {
  // Exceptions have to be masked while fill() runs, since a kernel may divide by 0 in lanes whose
  // result is then dropped.
  const ControlScope scope(flushToZero | maskAll);
  const auto taps = [=](int64_t srcLength, int64_t dstLength) {
    // From 10 to 4 pixels with a reach of 2, the kernel reaches 2.5 * 2 = 5 pixels to each side,
    // so there are 10 taps. Without shrinking there are 2 * reach.
    return 2 * int64_t(std::ceil(std::max(1.0, double(srcLength) / double(dstLength)) * reach));
  };
  const int64_t xTaps = taps(src.width, dst.width), yTaps = taps(src.height, dst.height);
  // Has to come before the numbers of taps are narrowed to int below.
  if (std::max(xTaps, yTaps) > highest<int32_t>) return ErrSizeOverflow;
  const ResizePlan& plan = layOut<float>(block, tag, InterAntialiasing, src, dst, int(xTaps), int(yTaps));
  for (const ResizeAxis& axis : {plan.x, plan.y}) fill(axis, kernel);
  return Ok;
}

StatusCode initWideLinear(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag) {
  // A triangle: 1 at the position, falling to 0 at a distance of 1 and kept from going below.
  return init(
      src, dst, 1, [](EightFloats x) { return 1 - x < 0 ? 0 : 1 - x; }, block, tag);
}
StatusCode initWideCubic(RoiSizeL src, RoiSizeL dst, float B, float C, ResizePlan* block, uint32_t tag) {
  const ControlScope noTraps(maskAll);  // while the kernel is made
  return init(src, dst, 2, CubicWeights(B, C), block, tag);
}
StatusCode initWideLanczos(RoiSizeL src, RoiSizeL dst, int lobes, ResizePlan* block, uint32_t tag) {
  const auto kernel = [=](EightFloats x) {
    // Both sides of the choice are computed for all lanes, so 0 / 0 does occur where x is 0, and 1
    // replaces it.
    const auto sinc = [](EightFloats x) { return x == 0 ? 1 : to<float>(sin(to<double>(x)) / to<double>(x)); };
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
  // Four taps are what a linear filter takes up to a ratio of 2, and a cubic one or Lanczos with
  // two lobes only where nothing shrinks.
  const bool isShort = std::max(x.taps, y.taps) <= 4;
  if (std::is_same_v<T, float> || (isShort && !p.halves()))
    resample<T, RoundAsSet, RoundEdges>(c.source(), c.dst, c.channels, c.tile(), x, y, c.inMemory(), c.buffer);
  else if constexpr (std::is_integral_v<T>) {
    // At a ratio of 2 a linear filter has 2 * 2 = 4 taps, while a cubic one has 8 and isn't short.
    if (isShort)  // by exactly half, only linear filters are: halveLinearly() knows their weights
      halveLinearly<T, RoundAsSet, RoundEdges>(c.source(), c.dst, c.channels, c.tile(), x, y, c.inMemory());
    else if (c.channels == 1 && x.taps > 2 && isALittleNarrower(x))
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
// The lists come in parentheses so that their commas don't split the macro's arguments; PLAIN
// takes these off. A list that isn't empty ends in a comma, as the plan follows it. `more` is a
// check of the filter's own arguments. Both functions make their plan the same way, but its tag
// tells int sizes from 64-bit ones.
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

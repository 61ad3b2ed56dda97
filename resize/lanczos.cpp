// Lanczos interpolation with two or three lobes.
#include "core/control.h"
#include "resize/plan.h"

namespace olmi {
namespace {

// Lobe counts other than 2 and 3 stop here, and Kernel relies on that: its table is sized for
// these two.
StatusCode check(RoiSizeL src, RoiSizeL dst, int lobes, const ResizePlan* block, const uint8_t* initBuffer) {
  return firstError(pointers(block, initBuffer), sizes(src, dst), lobes == 2 || lobes == 3 ? Ok : ErrNotSupported);
}

// The kernel at steps of 1/200 or 1/100. Between them it's a straight line, which is part of the result.
class Kernel {
 public:
  // Two lobes need 2 * 200 + 1 = 401 samples and three need 3 * 100 + 1 = 301, so both fit into
  // samples_.
  explicit Kernel(int lobes) : lobes_(lobes), steps_(lobes == 2 ? 200 : 100) {
    const auto sinc = [](double x) { return x == 0 ? 1 : std::sin(M_PI * x) / (M_PI * x); };
    // The end point is included because the interpolation also reads the sample after the one it
    // starts from.
    for (int i = 0; i <= lobes * steps_; i++) {
      const double x = double(i) / steps_, value = sinc(x) * sinc(x / lobes);
      samples_[i] = float(lobes == 2 ? value : std::round(value * 1e8) / 1e8);
    }
  }
  float operator()(float x) const {
    x = std::fabs(x);
    // As a negation this sends NaN to 0 too. Past it x is below lobes_, which keeps i + 1 within
    // the samples filled.
    if (!(x < float(lobes_))) return 0;
    const float steps = float(steps_);
    const int i = int(x * steps);
    // With two lobes, x = 0.3125 is 62.5 steps: i is 62, and the result lies halfway between
    // samples 62 and 63.
    return std::fma(samples_[i + 1] - samples_[i], std::fma(x, steps, -float(i)), samples_[i]);
  }

 private:
  const int lobes_, steps_;
  float samples_[401];
};

StatusCode init(RoiSizeL src, RoiSizeL dst, int lobes, ResizePlan* block, uint32_t tag) {
  const ControlScope scope(flushToZero | maskUnderflow);
  const Kernel kernel(lobes);
  const int taps = 2 * lobes;
  fill<float>(layOut<float>(block, tag, InterLanczos, src, dst, taps, taps), [&](double fraction, float* w) {
    // For two lobes and a fraction of 0.25 this is -1.25, so the taps lie at -1.25, -0.25, 0.75
    // and 1.75.
    const float before = float(1 - lobes) - float(fraction);
    float sum = 0;
    for (int k = 0; k < taps; k++) sum += w[k] = kernel(before + float(k));
    // The weights needn't add up to 1 by themselves. Without this step flat areas would change
    // their brightness.
    for (int k = 0; k < taps; k++) w[k] *= 1 / sum;
  });
  return Ok;
}

const auto work = [](const auto& call) { return interpolate<float>(call, InterLanczos); };

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_INIT(type)                                                                                   \
  StatusCode olmiResizeLanczosInit_##type(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, \
                                          uint8_t* initBuffer) {                                            \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                                \
    const StatusCode error = check(src, dst, numLobes, plan, initBuffer);                                   \
    if (StatusCode status = firstError(error, atLeast(src, 2 * numLobes))) return status;                   \
    return init(src, dst, numLobes, plan, planTag<int>);                                                    \
  }
EXPORT_INIT(8u)
EXPORT_INIT(16u)
EXPORT_INIT(16s)
EXPORT_INIT(32f)

StatusCode olmiResizeLanczosInit_L(RoiSizeL src, RoiSizeL dst, int dataType, int numLobes, ResizePlan* plan,
                                   uint8_t* initBuffer) {
  // dataType is only tested. It doesn't reach init(), which makes float weights for every type.
  if (StatusCode status = firstError(check(src, dst, numLobes, plan, initBuffer), types(dataType),
                                     atLeast(src, 2 * numLobes), plannable(src, dst)))
    return status;
  return init(src, dst, numLobes, plan, planTag<int64_t>);
}

EXPORT_RESIZE(Lanczos, work, 8u, uint8_t)
EXPORT_RESIZE(Lanczos, work, 16u, uint16_t)
EXPORT_RESIZE(Lanczos, work, 16s, int16_t)
EXPORT_RESIZE(Lanczos, work, 32f, float)

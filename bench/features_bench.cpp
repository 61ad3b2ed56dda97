/*
 * Times local binary patterns and histograms of oriented gradients on full HD images. The pattern
 * functions need just their pictures, but the histograms need a plan, whose setup has a fixed
 * order and stays outside the measured call.
 */
#include <olmi/features.h>

#include "bench/support.h"

namespace olmi::bench {

template <class T, class D>
void BinaryPatterns(benchmark::State& state, StatusCode (*find)(const T*, int, D*, int, RoiSize, int, int)) {
  Picture<T> src(fullHd, 1);
  Picture<D> dst(fullHd, 1);
  againstCopy(state, double(src.step + dst.step) * fullHd.height,
              [&] { return find(src, src.step, dst, dst.step, fullHd, 0, 0); });
}
BENCHMARK_CAPTURE(BinaryPatterns, 3x3_8u, olmiLBPImageMode3x3_8u_C1R);
BENCHMARK_CAPTURE(BinaryPatterns, 3x3_32f8u, olmiLBPImageMode3x3_32f8u_C1R);
BENCHMARK_CAPTURE(BinaryPatterns, 5x5_8u16u, olmiLBPImageMode5x5_8u16u_C1R);

void BinaryPatternsCompared(benchmark::State& state) {
  Picture<uint8_t> a(fullHd, 1), b(fullHd, 1), dst(fullHd, 1);
  // Three pictures of the same size and type, two read and one written, hence three times one
  // step.
  againstCopy(state, 3.0 * dst.step * fullHd.height,
              [&] { return olmiLBPImageHorizCorr_8u_C1R(a, a.step, b, b.step, dst, dst.step, fullHd, 7, 0); });
}
BENCHMARK(BinaryPatternsCompared);

// One window, of one block or of all that there are: the first is the time for the gradients.
void Hog(benchmark::State& state, bool allBlocks) {
  const HogConfig config{0, 8, 16, 8, 9, 8, 0.2f, allBlocks ? 1920 : 16, allBlocks ? 1080 : 16};
  Picture<uint8_t> src(fullHd, 1);
  int planSize, descriptorSize, bufferSize;
  // The order matters: the first size is for the plan's memory, and the other two sizes are asked
  // from the plan once it is initialised.
  olmiHOGGetSize(&config, &planSize);
  std::vector<uint8_t> memory(planSize);
  auto* const plan = reinterpret_cast<HogPlan*>(memory.data());
  olmiHOGInit(&config, plan);
  olmiHOGGetDescriptorSize(plan, &descriptorSize);
  olmiHOGGetBufferSize(plan, fullHd, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  // The descriptor size is in bytes: 144 bytes would be 36 floats.
  std::vector<float> dst(descriptorSize / 4);
  // The work buffer counts as one pass over its bytes, beside the source.
  againstCopy(state, 1.0 * src.step * fullHd.height + bufferSize, [&] {
    return olmiHOG_8u32f_C1R(src, src.step, fullHd, nullptr, 1, dst.data(), plan, BorderReplicate, 0, buffer.data());
  });
}
BENCHMARK_CAPTURE(Hog, Gradients, false);
BENCHMARK_CAPTURE(Hog, Blocks, true);

}  // namespace olmi::bench

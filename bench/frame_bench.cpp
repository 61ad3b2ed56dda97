/*
 * Times the resizing of full HD video frames in two layouts, 4:2:2 and 4:2:0. Each benchmark asks
 * for the plan size, initialises the plan, asks it for the buffer size and only then measures,
 * through a helper that adds a pixel rate to the byte rate.
 */
#include <olmi/video.h>

#include "bench/support.h"

namespace olmi::bench {

// Reports pixels of the destination.
template <class Work>
void frames(benchmark::State& state, double srcBytes, double dstBytes, RoiSize dstSize, Work work) {
  againstCopy(state, srcBytes + dstBytes, work);
  // GB/s are bytes a nanosecond, so dividing by the bytes of a call and multiplying by its pixels
  // gives pixels a nanosecond: 921600 pixels, 5990400 bytes and 10 GB/s make 1.54. The counter
  // must exist already, so againstCopy comes first.
  state.counters["pixels/ns"] = double(dstSize.width) * dstSize.height * state.counters["GB/s"] / (srcBytes + dstBytes);
}

void Yuv422(benchmark::State& state, RoiSize dstSize) {
  const Picture<uint8_t> src(fullHd, 2), dst(dstSize, 2);
  int planSize = 0, initSize = 0, bufferSize = 0;
  olmiResizeYUV422GetSize(fullHd, dstSize, InterLinear, 0, &planSize, &initSize);
  std::vector<uint8_t> block(planSize);
  ResizeYuv422Plan* const plan = reinterpret_cast<ResizeYuv422Plan*>(block.data());
  olmiResizeYUV422LinearInit(fullHd, dstSize, plan);
  olmiResizeYUV422GetBufSize(plan, dstSize, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  frames(state, double(src.step) * fullHd.height, double(dst.step) * dstSize.height, dstSize, [&] {
    return olmiResizeYUV422Linear_8u_C2R(src, src.step, dst, dst.step, {0, 0}, dstSize, BorderReplicate, nullptr, plan,
                                         buffer.data());
  });
}
// The macro would split the size at its comma without the extra parentheses.
BENCHMARK_CAPTURE(Yuv422, two_thirds, (RoiSize{1280, 720}));
BENCHMARK_CAPTURE(Yuv422, four_thirds, (RoiSize{2560, 1440}));

void Yuv420(benchmark::State& state, int interpolation, RoiSize dstSize) {
  // Chroma has half the width and half the height, with two values a pixel. Odd sizes would be
  // rounded down.
  const auto half = [](RoiSize s) { return RoiSize{s.width / 2, s.height / 2}; };
  const Picture<uint8_t> src(fullHd, 1), srcUv(half(fullHd), 2), dst(dstSize, 1), dstUv(half(dstSize), 2);
  int planSize = 0, initSize = 0, bufferSize = 0;
  olmiResizeYUV420GetSize(fullHd, dstSize, interpolation, 0, &planSize, &initSize);
  std::vector<uint8_t> block(planSize), init(initSize);
  ResizeYuv420Plan* const plan = reinterpret_cast<ResizeYuv420Plan*>(block.data());
  if (interpolation == InterLanczos)
    olmiResizeYUV420LanczosInit(fullHd, dstSize, 3, plan, init.data());
  else
    olmiResizeYUV420SuperInit(fullHd, dstSize, plan);
  olmiResizeYUV420GetBufferSize(plan, dstSize, &bufferSize);
  std::vector<uint8_t> buffer(bufferSize);
  // A chroma row is as long as a luma row, but there are half as many, hence 1.5: 1280x720 has
  // 921600 + 460800 bytes.
  frames(state, 1.5 * src.step * fullHd.height, 1.5 * dst.step * dstSize.height, dstSize, [&] {
    if (interpolation == InterLanczos)
      return olmiResizeYUV420Lanczos_8u_P2R(src, src.step, srcUv, srcUv.step, dst, dst.step, dstUv, dstUv.step, {0, 0},
                                            dstSize, BorderReplicate, nullptr, plan, buffer.data());
    else
      return olmiResizeYUV420Super_8u_P2R(src, src.step, srcUv, srcUv.step, dst, dst.step, dstUv, dstUv.step, {0, 0},
                                          dstSize, plan, buffer.data());
  });
}
BENCHMARK_CAPTURE(Yuv420, Lanczos_two_thirds, InterLanczos, (RoiSize{1280, 720}));
BENCHMARK_CAPTURE(Yuv420, Super_two_thirds, InterSuper, (RoiSize{1280, 720}));

}  // namespace olmi::bench

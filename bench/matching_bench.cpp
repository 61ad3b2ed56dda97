/*
 * Times the search for a small pattern in an image, with three yardsticks. Differences counts the
 * differences taken and sets them beside multiply-adds, while the SAD functions supply just the
 * call for their sample type. Tiles sets a normalized match beside the Fourier transforms that the
 * same work would need when cut into tiles. CrossCorrNormSmall uses a copy and turns the rate into
 * pixels.
 */
#include <olmi/matching.h>

#include <olmi/fourier.h>

#include "bench/support.h"

namespace olmi::bench {

// Differences a nanosecond, beside multiply-adds that don't wait for each other.
template <class T, class F>
void Differences(benchmark::State& state, F call) {
  const int n = int(state.range(0));
  // The image exceeds the results by n - 1 each way, which is what ShapeValid uses up: for n = 16,
  // an image of 1920 x 271 gives 1905 x 256 places, hence 16 * 16 * 1905 * 256 = 124846080
  // differences a call.
  const RoiSize places{1920 - n + 1, 256}, size{1920, 256 + n - 1};
  Picture<T> image(size, 1), pattern({n, n}, 1);
  Picture<int32_t> dst(places, 1);
  againstMultiplyAdds(state, double(n) * n * places.width * places.height, 4,
                      [&] { return call(image, pattern, dst); });
}
void SAD_8u(benchmark::State& state) {
  Differences<uint8_t>(state, [](auto& image, auto& pattern, auto& dst) {
    return olmiSAD_8u32s_C1RSfs(image, image.step, image.roi, pattern, pattern.step, pattern.roi, dst, dst.step,
                                ShapeValid, 0);
  });
}
void SAD_16u(benchmark::State& state) {
  Differences<uint16_t>(state, [](auto& image, auto& pattern, auto& dst) {
    return olmiSAD_16u32s_C1RSfs(image, image.step, image.roi, pattern, pattern.step, pattern.roi, dst, dst.step,
                                 ShapeValid, 0);
  });
}
void SAD_32f(benchmark::State& state) {
  Differences<float>(state, [](auto& image, auto& pattern, auto& dst) {
    // The shared dst holds int32_t. A float is as wide, so the step still fits, and the unary plus
    // turns the Picture into a pointer that can be cast.
    return olmiSAD_32f_C1R(image, image.step, image.roi, pattern, pattern.step, pattern.roi,
                           reinterpret_cast<float*>(+dst), dst.step, ShapeValid);
  });
}
BENCHMARK(SAD_8u)->Arg(8)->Arg(16)->Arg(32);
BENCHMARK(SAD_16u)->Arg(16);
BENCHMARK(SAD_32f)->Arg(16);

// A template of 64 x 64, beside the transforms of its tiles, there and back.
template <class F>
void Tiles(benchmark::State& state, F match, decltype(olmiCrossCorrNormGetBufferSize)* bufferSize, int norm) {
  // A tile of 128 x 128 yields 128 - 64 + 1 = 65 results each way, because places where the
  // pattern would wrap round the tile's edge don't count.
  constexpr int n = 64, order = 7, tile = 1 << order, piece = tile - n + 1;
  Picture<uint8_t> image(fullHd, 1), pattern({n, n}, 1);
  Picture<float> dst(fullHd, 1), pixels({tile, tile}, 1);
  int bytes, sizes[3];
  bufferSize(fullHd, {n, n}, ShapeValid + norm, &bytes);
  std::vector<uint8_t> buffer(bytes);
  olmiFFTGetSize_R_32f(order, order, FftDivInvByN, 0, sizes, sizes + 1, sizes + 2);
  std::vector<uint8_t> plan(sizes[0]), init(sizes[1]), work(sizes[2]);
  auto* fft = reinterpret_cast<FftPlan*>(plan.data());
  olmiFFTInit_R_32f(order, order, FftDivInvByN, 0, fft, init.data());
  // There are 1857 x 1017 valid places, so this is (1856 / 65 + 1) * (1016 / 65 + 1) = 29 * 16 =
  // 464; the + 1 counts the partly filled last tile.
  const int tiles = ((1920 - n) / piece + 1) * ((1080 - n) / piece + 1);
  against(
      state, "of transforms", 1,
      [&] {
        return match(image, image.step, fullHd, pattern, pattern.step, {n, n}, dst, dst.step, ShapeValid + norm,
                     buffer.data());
      },
      1,
      [&] {
        // The codes are ORed, so a nonzero one from an early tile still reaches the return value.
        StatusCode status = Ok;
        for (int i = 0; i < tiles; i++) {
          status |= olmiFFTFwd_RToPack_32f_C1IR(pixels, pixels.step, fft, work.data());
          status |= olmiFFTInv_PackToR_32f_C1IR(pixels, pixels.step, fft, work.data());
        }
        return status;
      });
}
BENCHMARK_CAPTURE(Tiles, CrossCorrNorm, olmiCrossCorrNorm_8u32f_C1R, olmiCrossCorrNormGetBufferSize, CorrNormNone);
BENCHMARK_CAPTURE(Tiles, CrossCorrNorm_ZeroMean, olmiCrossCorrNorm_8u32f_C1R, olmiCrossCorrNormGetBufferSize,
                  CorrNormZeroMean);
BENCHMARK_CAPTURE(Tiles, SqrDistanceNorm, olmiSqrDistanceNorm_8u32f_C1R, olmiSqrDistanceNormGetBufferSize,
                  CorrNormNone);

// Small templates: pixels a nanosecond, beside a copy.
void CrossCorrNormSmall(benchmark::State& state) {
  const int n = int(state.range(0));
  Picture<uint8_t> image(fullHd, 1), pattern({n, n}, 1);
  Picture<float> dst(fullHd, 1);
  int bytes;
  olmiCrossCorrNormGetBufferSize(fullHd, {n, n}, ShapeSame + CorrNormZeroMean, &bytes);
  std::vector<uint8_t> buffer(bytes);
  const double pixels = double(fullHd.width) * fullHd.height;
  // Five bytes a pixel: one read from the image and four written as a float. The same 5 turns
  // GB/s, which is bytes a nanosecond, into pixels once againstCopy has set that counter.
  againstCopy(state, 5 * pixels, [&] {
    return olmiCrossCorrNorm_8u32f_C1R(image, image.step, fullHd, pattern, pattern.step, {n, n}, dst, dst.step,
                                       ShapeSame + CorrNormZeroMean, buffer.data());
  });
  state.counters["pixels/ns"] = state.counters["GB/s"] / 5;
}
BENCHMARK(CrossCorrNormSmall)->Arg(5)->Arg(16)->Arg(17);

}  // namespace olmi::bench

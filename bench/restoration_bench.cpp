/*
 * Times convolution, deconvolution and Wiener filters, each beside a yardstick that suits it.
 * Direct convolution and DeconvLR are measured by the multiply-adds they need, ConvTiles and
 * DeconvFFT by Fourier transforms of their tiles, and Wiener by a copy. Plans and buffers are
 * prepared before the timing starts. The two ConvDirect wrappers leave all but the call itself to
 * directly.
 */
#include <olmi/convolution.h>

#include <olmi/fourier.h>

#include "bench/support.h"

namespace olmi::bench {

// The integer calls take one more int ahead of the algorithm than the float ones, which is why
// ConvDirect and ConvDirect32f are separate.
template <class T>
using Convolve = StatusCode (*)(const T*, int, RoiSize, const T*, int, RoiSize, T*, int, int, int, uint8_t*);

// Sums of products, beside multiply-adds that don't wait for each other.
template <class T, class F>
void directly(benchmark::State& state, int channels, int size, int algorithm, F convolve) {
  // A full convolution gives 1920 + size - 1 by 1080 + size - 1 results, so dst has a row and a
  // column to spare.
  Picture<T> src(fullHd, channels), kernel({size, size}, channels), dst({1920 + size, 1080 + size}, channels);
  std::vector<uint8_t> buffer(1 << 20);
  // In the full shape each source sample meets each kernel sample of its channel once: C3_7x7
  // makes 1920 * 1080 * 3 * 7 * 7 = 304819200 products.
  againstMultiplyAdds(state, double(fullHd.width) * fullHd.height * channels * size * size, 4,
                      [&] { return convolve(src, kernel, dst, algorithm + AlgDirect, buffer.data()); });
}
template <class T>
void ConvDirect(benchmark::State& state, Convolve<T> convolve, int channels, int size, int shape = ShapeFull) {
  directly<T>(state, channels, size, shape, [=](auto& src, auto& kernel, auto& dst, int algorithm, uint8_t* buffer) {
    return convolve(src, src.step, src.roi, kernel, kernel.step, kernel.roi, dst, dst.step, 1000, algorithm, buffer);
  });
}
void ConvDirect32f(benchmark::State& state, decltype(olmiConv_32f_C1R)* convolve, int channels, int size,
                   int shape = ShapeFull) {
  directly<float>(
      state, channels, size, shape, [=](auto& src, auto& kernel, auto& dst, int algorithm, uint8_t* buffer) {
        return convolve(src, src.step, src.roi, kernel, kernel.step, kernel.roi, dst, dst.step, algorithm, buffer);
      });
}
BENCHMARK_CAPTURE(ConvDirect32f, C1_7x7, olmiConv_32f_C1R, 1, 7);
BENCHMARK_CAPTURE(ConvDirect32f, C1_15x15, olmiConv_32f_C1R, 1, 15);
BENCHMARK_CAPTURE(ConvDirect32f, C3_7x7, olmiConv_32f_C3R, 3, 7);
BENCHMARK_CAPTURE(ConvDirect32f, C3_7x7_valid, olmiConv_32f_C3R, 3, 7, ShapeValid);
BENCHMARK_CAPTURE(ConvDirect32f, C4_7x7, olmiConv_32f_C4R, 4, 7);
BENCHMARK_CAPTURE(ConvDirect, 8u_C1_7x7, olmiConv_8u_C1R, 1, 7);
BENCHMARK_CAPTURE(ConvDirect, 8u_C3_7x7, olmiConv_8u_C3R, 3, 7);
BENCHMARK_CAPTURE(ConvDirect, 16s_C1_7x7, olmiConv_16s_C1R, 1, 7);

// Beside the transforms of its tiles, there and back.
void ConvTiles(benchmark::State& state) {
  // A tile of 256 gives 256 - 33 + 1 = 224 results each way that are free of wrap-around.
  const int size = 33, order = 8, tile = 1 << order, piece = tile - size + 1;
  Picture<float> src(fullHd, 1), kernel({size, size}, 1), dst({1920 + size, 1080 + size}, 1), pixels({tile, tile}, 1);
  int bytes, sizes[3];
  olmiConvGetBufferSize(fullHd, {size, size}, DataType32f, 1, AlgFft, &bytes);
  std::vector<uint8_t> buffer(bytes);
  olmiFFTGetSize_R_32f(order, order, FftDivInvByN, 0, sizes, sizes + 1, sizes + 2);
  std::vector<uint8_t> plan(sizes[0]), init(sizes[1]), work(sizes[2]);
  auto* fft = reinterpret_cast<FftPlan*>(plan.data());
  olmiFFTInit_R_32f(order, order, FftDivInvByN, 0, fft, init.data());
  // The full result is 1952 x 1112, so this is (1951 / 224 + 1) * (1111 / 224 + 1) = 9 * 5 = 45
  // tiles, the partly filled ones included.
  const int tiles = ((1920 + size - 2) / piece + 1) * ((1080 + size - 2) / piece + 1);
  against(
      state, "of transforms", 1,
      [&] {
        return olmiConv_32f_C1R(src, src.step, fullHd, kernel, kernel.step, {size, size}, dst, dst.step, AlgFft,
                                buffer.data());
      },
      1,
      [&] {
        StatusCode status = Ok;
        // The transforms run in place on the same pixels over and over, so the division by N in
        // the inverse matters: without it the values would grow with each round trip.
        for (int i = 0; i < tiles; i++) {
          status |= olmiFFTFwd_RToPack_32f_C1IR(pixels, pixels.step, fft, work.data());
          status |= olmiFFTInv_PackToR_32f_C1IR(pixels, pixels.step, fft, work.data());
        }
        return status;
      });
}
BENCHMARK(ConvTiles);

// Two sums of products for each pixel and step.
void DeconvLR(benchmark::State& state) {
  constexpr int k = 9, steps = 5;
  Picture<float> src(fullHd, 1), dst(fullHd, 1);
  // The plan is made for 1928 x 1088, the picture plus the reach of the 9 x 9 kernel.
  const RoiSize max{fullHd.width + k - 1, fullHd.height + k - 1};
  int bytes;
  olmiDeconvLRGetSize_32f(1, k, max, &bytes);
  std::vector<uint8_t> block(bytes);
  auto* plan = reinterpret_cast<DeconvLrPlan*>(block.data());
  // A flat kernel: 81 weights of 1/81, which add up to 1. The vector lives only until the end of
  // this statement, so Init has to take what it needs from it during the call.
  olmiDeconvLRInit_32f_C1R(plan, std::vector<float>(k * k, 1.0f / (k * k)).data(), k, max, 1e-6f);
  // 2 * 5 * 81 * 2073600 = 1679616000 multiply-adds a call.
  againstMultiplyAdds(state, 2.0 * steps * k * k * fullHd.width * fullHd.height, 4,
                      [&] { return olmiDeconvLR_32f_C1R(src, src.step, dst, dst.step, fullHd, steps, plan); });
}
BENCHMARK(DeconvLR);

// Beside the complex transforms of its tile, there and back.
void DeconvFFT(benchmark::State& state) {
  constexpr int k = 9, order = 10, n = 1 << order;
  // 1016 + 9 - 1 = 1024, so the picture and the reach of the kernel exactly fill one tile, and one
  // transform each way is enough for the comparison.
  const RoiSize roi{n - k + 1, n - k + 1};
  Picture<float> src(roi, 1), dst(roi, 1);
  std::vector<Complex32f> tile(n * n);
  int bytes, sizes[3];
  olmiDeconvFFTGetSize_32f(1, k, order, &bytes);
  std::vector<uint8_t> block(bytes);
  auto* plan = reinterpret_cast<DeconvFftPlan*>(block.data());
  olmiDeconvFFTInit_32f_C1R(plan, std::vector<float>(k * k, 1.0f / (k * k)).data(), k, order, 1e-3f);
  olmiFFTGetSize_C_32fc(order, order, FftDivInvByN, 0, sizes, sizes + 1, sizes + 2);
  std::vector<uint8_t> fftPlan(sizes[0]), init(sizes[1]), work(sizes[2]);
  auto* fft = reinterpret_cast<FftPlan*>(fftPlan.data());
  olmiFFTInit_C_32fc(order, order, FftDivInvByN, 0, fft, init.data());
  against(
      state, "of complex transforms", 1, [&] { return olmiDeconvFFT_32f_C1R(src, src.step, dst, dst.step, roi, plan); },
      1,
      [&] {
        // 8 * n is the row step in bytes, a complex number being two 4-byte floats. The tile is
        // both source and result, so it is transformed in place.
        const StatusCode status = olmiFFTFwd_CToC_32fc_C1R(tile.data(), 8 * n, tile.data(), 8 * n, fft, work.data());
        return status | olmiFFTInv_CToC_32fc_C1R(tile.data(), 8 * n, tile.data(), 8 * n, fft, work.data());
      });
}
BENCHMARK(DeconvFFT);

// Beside a copy; the time of a pixel doesn't depend on the mask.
template <class T>
void Wiener(benchmark::State& state,
            StatusCode (*filter)(const T*, int, T*, int, RoiSize, RoiSize, PixelPoint, float*, uint8_t*), int channels,
            int size) {
  const RoiSize mask{size, size}, all{fullHd.width + size, fullHd.height + size};
  Picture<T> src(all, channels), dst(fullHd, channels);
  int bytes;
  olmiFilterWienerGetBufferSize(fullHd, mask, channels, &bytes);
  Picture<uint8_t> buffer({bytes, 1}, 1);
  float noise[] = {0.01f, 0.01f, 0.01f, 0.01f};
  // Starts size / 2 rows down and size / 2 pixels in, so the mask round the first pixel stays
  // inside src: for size 9 and C3 that is 4 rows and 4 * 3 = 12 samples. The extra size in all
  // covers the far edges too.
  const T* const first = src + (size / 2) * (src.step / sizeof(T)) + size / 2 * channels;
  const double pixels = fullHd.width * fullHd.height;
  againstCopy(state, 2 * pixels * channels * sizeof(T), [&] {
    return filter(first, src.step, dst, dst.step, fullHd, mask, {size / 2, size / 2}, noise, buffer);
  });
  // Undoes the byte count given to againstCopy: 8u_C3 reads and writes 2 * 3 * 1 = 6 bytes a
  // pixel, so 12 GB/s means 2 pixels a nanosecond.
  state.counters["pixels/ns"] = state.counters["GB/s"] / (2 * channels * sizeof(T));
}
BENCHMARK_CAPTURE(Wiener, 8u_C1_3x3, olmiFilterWiener_8u_C1R, 1, 3);
BENCHMARK_CAPTURE(Wiener, 8u_C1_9x9, olmiFilterWiener_8u_C1R, 1, 9);
BENCHMARK_CAPTURE(Wiener, 8u_C3_9x9, olmiFilterWiener_8u_C3R, 3, 9);
BENCHMARK_CAPTURE(Wiener, 16s_C1_9x9, olmiFilterWiener_16s_C1R, 1, 9);
BENCHMARK_CAPTURE(Wiener, 32f_C1_9x9, olmiFilterWiener_32f_C1R, 1, 9);

}  // namespace olmi::bench

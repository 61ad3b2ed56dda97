/*
 * Times border filters and Sobel gradients on full HD pictures. Two templates take a library
 * function as a pointer, from which the pixel types are deduced, and make their pictures before
 * the measurement. The measured lambda then only calls that function, while againstCopy gets the
 * number of bytes that one call reads and writes.
 */
#include <olmi/edges.h>

#include "bench/support.h"

namespace olmi::bench {

// Filters of one channel with replicated borders.
template <class T, class D, class Value>
void Edges(benchmark::State& state,
           StatusCode (*filter)(const T*, int, D*, int, RoiSize, int, uint32_t, Value, uint8_t*), int mask,
           int channels = 1) {
  Picture<T> src(fullHd, channels);
  Picture<D> dst(fullHd, channels);
  std::vector<uint8_t> buffer(1 << 20);
  // A step is the length of a row in bytes, so the sum of both steps times the height is what is
  // read plus what is written, for any channel count.
  againstCopy(state, double(src.step + dst.step) * fullHd.height, [&] {
    return filter(src, src.step, dst, dst.step, fullHd, mask, BorderReplicate, Value(), buffer.data());
  });
}
BENCHMARK_CAPTURE(Edges, Sobel_8u16s, olmiFilterSobelVertBorder_8u16s_C1R, Mask3x3);
BENCHMARK_CAPTURE(Edges, Sobel_16s, olmiFilterSobelVertBorder_16s_C1R, Mask3x3);
BENCHMARK_CAPTURE(Edges, Sobel_32f, olmiFilterSobelVertBorder_32f_C1R, Mask3x3);
BENCHMARK_CAPTURE(Edges, Sobel5x5_8u16s, olmiFilterSobelVertBorder_8u16s_C1R, Mask5x5);
BENCHMARK_CAPTURE(Edges, Sobel5x5_16s, olmiFilterSobelVertBorder_16s_C1R, Mask5x5);
BENCHMARK_CAPTURE(Edges, Sobel5x5_32f, olmiFilterSobelVertBorder_32f_C1R, Mask5x5);
BENCHMARK_CAPTURE(Edges, Laplace_8u_C1, olmiFilterLaplaceBorder_8u_C1R, Mask3x3);
// The last argument has to match the C3 in the function's name, as nothing deduces it.
BENCHMARK_CAPTURE(Edges, Laplace_8u_C3, olmiFilterLaplaceBorder_8u_C3R, Mask3x3, 3);
BENCHMARK_CAPTURE(Edges, Sharpen_8u_C1, olmiFilterSharpenBorder_8u_C1R, Mask3x3);
BENCHMARK_CAPTURE(Edges, Laplace5x5_8u_C1, olmiFilterLaplaceBorder_8u_C1R, Mask5x5);
BENCHMARK_CAPTURE(Edges, Laplace5x5_8u_C3, olmiFilterLaplaceBorder_8u_C3R, Mask5x5, 3);

// Single bits, because Gradient tests them with &. Components stands for two images, gx and gy.
enum { Components = 1, Length = 2, Angle = 4 };

template <class T, class D>
void Gradient(benchmark::State& state,
              StatusCode (*gradient)(const T*, int, D*, int, D*, int, D*, int, float*, int, RoiSize, int, int, uint32_t,
                                     T, uint8_t*),
              int outputs) {
  Picture<T> src(fullHd, 1);
  Picture<D> gx(fullHd, 1), gy(fullHd, 1), length(fullHd, 1);
  Picture<float> angle(fullHd, 1);
  uint8_t buffer[1];
  // An output that isn't wanted is passed as null. The unary plus turns the picture into a plain
  // pointer, so that both branches have a common type.
  const auto wanted = [=](auto& picture, int output) { return outputs & output ? +picture : nullptr; };
  // Components counts gx.step twice, as gy has the same size and type.
  const double written = (outputs & Components ? 2.0 * gx.step : 0) + (outputs & Length ? length.step : 0) +
                         (outputs & Angle ? angle.step : 0);
  againstCopy(state, (src.step + written) * fullHd.height, [&] {
    return gradient(src, src.step, wanted(gx, Components), gx.step, wanted(gy, Components), gy.step,
                    wanted(length, Length), length.step, wanted(angle, Angle), angle.step, fullHd, Mask3x3, NormL2,
                    BorderReplicate, 0, buffer);
  });
}
BENCHMARK_CAPTURE(Gradient, Components_8u, olmiGradientVectorSobel_8u16s_C1R, Components);
BENCHMARK_CAPTURE(Gradient, Length_8u, olmiGradientVectorSobel_8u16s_C1R, Length);
BENCHMARK_CAPTURE(Gradient, Angle_8u, olmiGradientVectorSobel_8u16s_C1R, Angle);
BENCHMARK_CAPTURE(Gradient, Length_32f, olmiGradientVectorSobel_32f_C1R, Length);

}  // namespace olmi::bench

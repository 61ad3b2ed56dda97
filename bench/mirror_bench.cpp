/*
 * Times flips and transpositions beside a copy. The four templates differ in the operation and in
 * whether the result goes to a second picture or back into the same one. Each takes the library
 * function as a pointer, from which the sample type is deduced, and the registrations at the end
 * choose function, channels, axis and size.
 */
#include <olmi/copy.h>

#include "bench/support.h"

namespace olmi::bench {

// The function's type doesn't show its channel count, so channels must be matched by hand to the
// C1, C3 or C4 in the name; too small a number would allocate rows too short for the call.
template <class T>
void Mirror(benchmark::State& state, StatusCode (*mirror)(const T*, int, T*, int, RoiSize, int), int channels, int flip,
            RoiSize roi) {
  Picture<T> src(roi, channels), dst(roi, channels);
  // Counts pixels rather than steps, so row padding stays out: 8u_C3 at full HD is 2 * 1920 * 1080
  // * 3 * 1 = 12441600 bytes, half of them read and half written.
  againstCopy(state, 2.0 * roi.width * roi.height * channels * sizeof(T),
              [&] { return mirror(src, src.step, dst, dst.step, roi, flip); });
}

template <class T>
void MirrorInPlace(benchmark::State& state, StatusCode (*mirror)(T*, int, RoiSize, int), int channels, int flip) {
  Picture<T> image(fullHd, channels);
  // Each call flips what the call before it left in the picture.
  againstCopy(state, 2.0 * fullHd.width * fullHd.height * channels * sizeof(T),
              [&] { return mirror(image, image.step, fullHd, flip); });
}

template <class T>
void Transpose(benchmark::State& state, StatusCode (*transpose)(const T*, int, T*, int, RoiSize), int channels,
               RoiSize roi) {
  // Width and height change places in the result, so dst has a step of its own, for rows of
  // roi.height pixels.
  Picture<T> src(roi, channels), dst({roi.height, roi.width}, channels);
  againstCopy(state, 2.0 * roi.width * roi.height * channels * sizeof(T),
              [&] { return transpose(src, src.step, dst, dst.step, roi); });
}

template <class T>
void TransposeInPlace(benchmark::State& state, StatusCode (*transpose)(T*, int, RoiSize), int channels) {
  // A square, since rows and columns trade places within the same memory and step. Its 1440 * 1440
  // = 2073600 pixels are as many as 1920 * 1080, so the figures compare with Transpose at full HD.
  const RoiSize square{1440, 1440};
  Picture<T> image(square, channels);
  againstCopy(state, 2.0 * square.width * square.height * channels * sizeof(T),
              [&] { return transpose(image, image.step, square); });
}

BENCHMARK_CAPTURE(Mirror, 8u_C1_rows, olmiMirror_8u_C1R, 1, AxisHorizontal, fullHd);
BENCHMARK_CAPTURE(Mirror, 8u_C1_pixels, olmiMirror_8u_C1R, 1, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 8u_C3_pixels, olmiMirror_8u_C3R, 3, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 8u_AC4_pixels, olmiMirror_8u_AC4R, 4, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 16u_C1_pixels, olmiMirror_16u_C1R, 1, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 16u_C3_pixels, olmiMirror_16u_C3R, 3, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 32f_C1_pixels, olmiMirror_32f_C1R, 1, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 32f_C3_pixels, olmiMirror_32f_C3R, 3, AxisVertical, fullHd);
BENCHMARK_CAPTURE(Mirror, 8u_C3_pixels_4K, olmiMirror_8u_C3R, 3, AxisVertical, ultraHd);
BENCHMARK_CAPTURE(Mirror, 32f_C4_pixels_4K, olmiMirror_32f_C4R, 4, AxisVertical, ultraHd);
BENCHMARK_CAPTURE(MirrorInPlace, 8u_C1_rows, olmiMirror_8u_C1IR, 1, AxisHorizontal);
BENCHMARK_CAPTURE(MirrorInPlace, 8u_C1_pixels, olmiMirror_8u_C1IR, 1, AxisVertical);
BENCHMARK_CAPTURE(MirrorInPlace, 8u_C3_both, olmiMirror_8u_C3IR, 3, AxisBoth);
BENCHMARK_CAPTURE(Transpose, 8u_C1, olmiTranspose_8u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(Transpose, 8u_C3, olmiTranspose_8u_C3R, 3, fullHd);
BENCHMARK_CAPTURE(Transpose, 16u_C1, olmiTranspose_16u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(Transpose, 32f_C1, olmiTranspose_32f_C1R, 1, fullHd);
BENCHMARK_CAPTURE(Transpose, 32f_C3, olmiTranspose_32f_C3R, 3, fullHd);
BENCHMARK_CAPTURE(Transpose, 8u_C1_4K, olmiTranspose_8u_C1R, 1, ultraHd);
BENCHMARK_CAPTURE(Transpose, 32f_C1_4K, olmiTranspose_32f_C1R, 1, ultraHd);
BENCHMARK_CAPTURE(TransposeInPlace, 8u_C1, olmiTranspose_8u_C1IR, 1);
BENCHMARK_CAPTURE(TransposeInPlace, 32f_C1, olmiTranspose_32f_C1IR, 1);
BENCHMARK_CAPTURE(TransposeInPlace, 32f_C4, olmiTranspose_32f_C4IR, 4);

}  // namespace olmi::bench

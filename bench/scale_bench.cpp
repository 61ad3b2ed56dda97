/*
 * Times conversions between pixel types on full HD pictures, each beside a memory copy that
 * touches as many bytes. Each template takes the library function as a pointer, so the function's
 * signature fixes the pixel types of both pictures and the captures need only name it. Pictures
 * are allocated before timing starts, and the status of each call goes back to againstCopy, which
 * fails the benchmark unless it is Ok.
 */
#include <olmi/convert.h>

#include "bench/support.h"

namespace olmi::bench {

template <class S, class D>
void ScaleC(benchmark::State& state, StatusCode (*function)(const S*, int, double, double, D*, int, RoiSize, int),
            int hint) {
  Picture<S> src(fullHd, 1);
  Picture<D> dst(fullHd, 1);
  againstCopy(state, double(fullHd.width) * fullHd.height * (sizeof(S) + sizeof(D)),
              [&] { return function(src, src.step, 1.5, 3, dst, dst.step, fullHd, hint); });
}
BENCHMARK_CAPTURE(ScaleC, 8u_C1_fast, olmiScaleC_8u_C1R, 0);
BENCHMARK_CAPTURE(ScaleC, 8u_C1_accurate, olmiScaleC_8u_C1R, HintAccurate);
BENCHMARK_CAPTURE(ScaleC, 16s_C1_fast, olmiScaleC_16s_C1R, 0);
BENCHMARK_CAPTURE(ScaleC, 32f_C1_fast, olmiScaleC_32f_C1R, 0);
BENCHMARK_CAPTURE(ScaleC, 32f_C1_accurate, olmiScaleC_32f_C1R, HintAccurate);
BENCHMARK_CAPTURE(ScaleC, 64f_C1, olmiScaleC_64f_C1R, 0);

// More is deduced from the function pointer alone. Without type_identity_t a literal such as 255
// would have to match the parameter's type exactly; this way it converts, and a function without
// trailing arguments fits too.
template <class S, class D, class... More>
void Scale(benchmark::State& state, StatusCode (*function)(const S*, int, D*, int, RoiSize, More...),
           std::type_identity_t<More>... more) {
  Picture<S> src(fullHd, 1);
  Picture<D> dst(fullHd, 1);
  againstCopy(state, double(fullHd.width) * fullHd.height * (sizeof(S) + sizeof(D)),
              [&] { return function(src, src.step, dst, dst.step, fullHd, more...); });
}
BENCHMARK_CAPTURE(Scale, 16u8u_C1_fast, olmiScale_16u8u_C1R, 0);
BENCHMARK_CAPTURE(Scale, 16u8u_C1_accurate, olmiScale_16u8u_C1R, HintAccurate);
BENCHMARK_CAPTURE(Scale, 32s8u_C1_accurate, olmiScale_32s8u_C1R, HintAccurate);
BENCHMARK_CAPTURE(Scale, 8u32s_C1, olmiScale_8u32s_C1R);
BENCHMARK_CAPTURE(Scale, 32f8u_C1, olmiScale_32f8u_C1R, 0, 255);
BENCHMARK_CAPTURE(Scale, 8u32f_C1, olmiScale_8u32f_C1R, 0, 1);

void BinToGray(benchmark::State& state, int offset) {
  // The source holds eight pixels a byte. Offset 3 makes a row end at bit 1923, past the 1920 bits
  // of 240 bytes, hence the spare byte.
  Picture<uint8_t> src({fullHd.width / 8 + 1, fullHd.height}, 1), dst(fullHd, 1);
  // One byte written and an eighth of a byte read for each pixel.
  againstCopy(state, double(fullHd.width) * fullHd.height * 1.125,
              [&] { return olmiBinToGray_1u8u_C1R(src, src.step, offset, dst, dst.step, fullHd, 10, 200); });
}
BENCHMARK_CAPTURE(BinToGray, 1u8u_offset0, 0);
BENCHMARK_CAPTURE(BinToGray, 1u8u_offset3, 3);

// Here the offset shifts the destination, so with offset 3 a row begins inside a byte that it
// doesn't fill alone.
void GrayToBin(benchmark::State& state, int offset) {
  Picture<uint8_t> src(fullHd, 1), dst({fullHd.width / 8 + 1, fullHd.height}, 1);
  againstCopy(state, double(fullHd.width) * fullHd.height * 1.125,
              [&] { return olmiGrayToBin_8u1u_C1R(src, src.step, dst, dst.step, offset, fullHd, 50); });
}
BENCHMARK_CAPTURE(GrayToBin, 8u1u_offset0, 0);
BENCHMARK_CAPTURE(GrayToBin, 8u1u_offset3, 3);

}  // namespace olmi::bench

/*
 * Times conversions between sample types on one-channel images, with and without a scale factor.
 * The functions differ in what follows the size: nothing, a rounding mode, or a rounding mode and
 * a factor. Convert takes these as a pack and passes them on, with their types deduced from the
 * function alone.
 */
#include <olmi/convert.h>

#include "bench/support.h"

namespace olmi::bench {

// Pixels a second beside a memory copy that touches as many bytes.
template <class S, class D, class... More>
void Convert(benchmark::State& state, RoiSize roi, StatusCode (*function)(const S*, int, D*, int, RoiSize, More...),
             std::type_identity_t<More>... more) {
  Picture<S> src(roi, 1);
  Picture<D> dst(roi, 1);
  // Source and destination samples may differ in size: 8u to 32f counts 1 + 4 = 5 bytes a pixel.
  againstCopy(state, double(roi.width) * roi.height * (sizeof(S) + sizeof(D)),
              [&] { return function(src, src.step, dst, dst.step, roi, more...); });
}

BENCHMARK_CAPTURE(Convert, 8u32f_C1, fullHd, olmiConvert_8u32f_C1R);
BENCHMARK_CAPTURE(Convert, 32f8u_C1, fullHd, olmiConvert_32f8u_C1R, RoundNear);
BENCHMARK_CAPTURE(Convert, 16s8u_C1, fullHd, olmiConvert_16s8u_C1R);
BENCHMARK_CAPTURE(Convert, 32f8u_C1_halfAway, fullHd, olmiConvert_32f8u_C1R, RoundHalfAway);
BENCHMARK_CAPTURE(Convert, 32f16s_C1_scaled, fullHd, olmiConvert_32f16s_C1RSfs, RoundNear, 2);
BENCHMARK_CAPTURE(Convert, 64f8u_C1_scaled, fullHd, olmiConvert_64f8u_C1RSfs, RoundNear, 2);
BENCHMARK_CAPTURE(Convert, 8u8s_C1_scaled, fullHd, olmiConvert_8u8s_C1RSfs, RoundNear, 2);
BENCHMARK_CAPTURE(Convert, 16u16s_C1_scaled, fullHd, olmiConvert_16u16s_C1RSfs, RoundNear, 2);
BENCHMARK_CAPTURE(Convert, 16s8s_C1_scaled, fullHd, olmiConvert_16s8s_C1RSfs, RoundHalfAway, 2);
BENCHMARK_CAPTURE(Convert, 32s16s_C1_scaled, fullHd, olmiConvert_32s16s_C1RSfs, RoundNear, 2);
// The conversion of the line above with factor 0, to set the two side by side.
BENCHMARK_CAPTURE(Convert, 32s16s_C1_factor0, fullHd, olmiConvert_32s16s_C1RSfs, RoundNear, 0);
BENCHMARK_CAPTURE(Convert, 32u16u_C1_scaled, fullHd, olmiConvert_32u16u_C1RSfs, RoundNear, 2);
BENCHMARK_CAPTURE(Convert, 8u32f_C1_large, {3840, 2160}, olmiConvert_8u32f_C1R);

}  // namespace olmi::bench

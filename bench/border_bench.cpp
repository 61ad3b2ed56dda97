/*
 * Times copies that surround an image with a border, by replication, mirroring, wrapping or a
 * constant. CopyBorder makes a source and a destination with room for the border on all sides,
 * then sets the call beside a memory copy of the bytes of both.
 */
#include <olmi/border.h>

#include "bench/support.h"

namespace olmi::bench {

constexpr int border = 3;

// Value is deduced from copy alone, so an int such as 128 converts to what the function takes
// instead of causing a conflict.
template <class T, class... Value>
void CopyBorder(benchmark::State& state,
                StatusCode (*copy)(const T*, int, RoiSize, T*, int, RoiSize, int, int, Value...), int channels,
                RoiSize roi, std::type_identity_t<Value>... value) {
  const RoiSize whole{roi.width + 2 * border, roi.height + 2 * border};
  Picture<T> src(roi, channels), dst(whole, channels);
  // For a 64 x 64 source the destination is 70 x 70, which makes 4096 + 4900 = 8996 pixels.
  const double pixels = double(roi.width) * roi.height + double(whole.width) * whole.height;
  againstCopy(state, pixels * channels * sizeof(T),
              [&] { return copy(src, src.step, roi, dst, dst.step, whole, border, border, value...); });
}

constexpr uint8_t grey[] = {128, 128, 128};

BENCHMARK_CAPTURE(CopyBorder, Replicate_8u_C1, olmiCopyReplicateBorder_8u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Replicate_8u_C3, olmiCopyReplicateBorder_8u_C3R, 3, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Replicate_8u_AC4, olmiCopyReplicateBorder_8u_AC4R, 4, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Replicate_32f_C1, olmiCopyReplicateBorder_32f_C1R, 1, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Replicate_32f_C3_4K, olmiCopyReplicateBorder_32f_C3R, 3, ultraHd);
BENCHMARK_CAPTURE(CopyBorder, Mirror_8u_C1, olmiCopyMirrorBorder_8u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Mirror_8u_C3, olmiCopyMirrorBorder_8u_C3R, 3, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Mirror_16u_C1, olmiCopyMirrorBorder_16u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(CopyBorder, Const_8u_C1, olmiCopyConstBorder_8u_C1R, 1, fullHd, 128);
BENCHMARK_CAPTURE(CopyBorder, Const_8u_C3, olmiCopyConstBorder_8u_C3R, 3, fullHd, grey);
BENCHMARK_CAPTURE(CopyBorder, Wrap_32f_C1, olmiCopyWrapBorder_32f_C1R, 1, fullHd);
// The macro is variadic, so the comma within the braces does no harm.
BENCHMARK_CAPTURE(CopyBorder, Replicate_8u_C1_64x64, olmiCopyReplicateBorder_8u_C1R, 1, {64, 64});

}  // namespace olmi::bench

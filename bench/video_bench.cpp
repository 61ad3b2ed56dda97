/*
 * Times decimation along rows or columns and a deinterlacing filter, on 8-bit full HD pictures
 * beside a copy.
 */
#include <olmi/video.h>

#include "bench/support.h"

namespace olmi::bench {

void Decimate(benchmark::State& state, StatusCode (*decimate)(const uint8_t*, int, RoiSize, uint8_t*, int, int),
              int fraction) {
  // Filters read beyond the region. It starts at row 4, column 64, still on a cache line, with
  // four rows above and below. Reads past the right edge land in the next row, within the
  // allocation.
  Picture<uint8_t> src({fullHd.width + 64, fullHd.height + 8}, 1), dst(fullHd, 1);
  againstCopy(state, 2.0 * fullHd.width * fullHd.height,
              [&] { return decimate(src + 4 * src.step + 64, src.step, fullHd, dst, dst.step, fraction); });
}
BENCHMARK_CAPTURE(Decimate, Rows_1_2, olmiDecimateFilterRow_8u_C1R, DecimateHalf);
BENCHMARK_CAPTURE(Decimate, Rows_3_4, olmiDecimateFilterRow_8u_C1R, DecimateThreeQuarters);
BENCHMARK_CAPTURE(Decimate, Columns_1_2, olmiDecimateFilterColumn_8u_C1R, DecimateHalf);
BENCHMARK_CAPTURE(Decimate, Columns_3_4, olmiDecimateFilterColumn_8u_C1R, DecimateThreeQuarters);

void Deinterlace(benchmark::State& state) {
  Picture<uint8_t> src(fullHd, 1), dst(fullHd, 1);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return olmiDeinterlaceFilterCAVT_8u_C1R(src, src.step, dst, dst.step, 100, fullHd); });
}
BENCHMARK(Deinterlace);

}  // namespace olmi::bench

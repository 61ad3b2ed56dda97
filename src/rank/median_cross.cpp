// Medians of crosses, and of squares whose centre has more weight.
#include <olmi/rank.h>

#include "core/copy.h"
#include "core/slide.h"
#include "rank/networks.h"

namespace olmi {
namespace {

// Medians of the pixel and `reach` neighbours on each side.
template <int reach, class T>
void medianOfCross(Image<const T> src, Image<T> dst, RoiSizeL size, Layout layout) {
  // Source rows above are read after the results for them are stored, so src and dst must not
  // overlap.
  constexpr int N = 64 / sizeof(T);
  const Lanes written = storedLanes(layout);
  const int channels = layout.channels;
  for (int64_t y = 0; y < size.height; y++)
    forRuns<N>(size.width * channels, [&](int64_t i, Lanes lanes, auto read) {
      // Neighbours to the side are whole pixels away, hence the factor `channels`.
      const auto at = [&](int column, int row) { return read(src.row(y + row) + i + column * channels); };
      List<Vec<T, N>, 4 * reach + 1> cross;
      cross.v[0] = at(0, 0);
#pragma unroll
      for (int k = 1; k <= reach; k++) {
        // Each k fills the next four places after the centre: 1 to 4 for k = 1, 5 to 8 for k = 2.
        // The order is free, as all are sorted.
        cross.v[4 * k - 3] = at(-k, 0), cross.v[4 * k - 2] = at(k, 0);
        cross.v[4 * k - 1] = at(0, -k), cross.v[4 * k] = at(0, k);
      }
      // The middle of 4 * reach + 1 values: index 2 of 5, or 4 of 9.
      put(dst.row(y) + i, sorted(cross).v[2 * reach], lanes & written);
    });
}

template <class T>
StatusCode filterCross(Layout layout, Image<const T> src, Image<T> dst, RoiSizeL roi, int mask) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi), steps(src.step, dst.step),
                                    mask == Mask3x3 || mask == Mask5x5 ? Ok : ErrMaskSize))
    return error;
  if (mask == Mask3x3)
    medianOfCross<1>(src, dst, roi, layout);
  else
    medianOfCross<2>(src, dst, roi, layout);
  return Ok;
}

// The median with a centre that counts `weight` times: the centre, limited to two of its sorted neighbours.
template <int weight>
void weightedMedian(Image<const uint8_t> src, Image<uint8_t> dst, RoiSizeL size) {
  constexpr int N = 64;
  for (int64_t y = 0; y < size.height; y++)
    forRuns<N>(size.width, [&](int64_t x, Lanes lanes, auto read) {
      const auto at = [&](int column, int row) { return read(src.row(y + row) + x + column); };
      const auto around =
          sorted(List<Line, 8>{at(-1, -1), at(0, -1), at(1, -1), at(-1, 0), at(1, 0), at(-1, 1), at(0, 1), at(1, 1)});
      // With the centre there are 8 + weight values, and the median has index (7 + weight) / 2.
      // For weight 3, neighbours 1 to 8 and a centre of 20, index 5 of the eleven is 6, which is
      // `high`. A centre between the limits is the median itself. An odd weight up to 7 keeps both
      // indices within 0 to 7.
      const Line low = around.v[(7 - weight) / 2], high = around.v[(7 + weight) / 2];
      put(dst.row(y) + x, networks::smaller(networks::larger(at(0, 0), low), high), lanes);
    });
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiFilterMedianWeightedCenter3x3_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep,
                                                    RoiSize roi, int weight) {
  if (StatusCode error =
          firstError(pointers(src, dst), size(wide(roi)), steps(srcStep, dstStep), weight < 1 ? ErrCenterWeight : Ok))
    return error;
  const Image<const uint8_t> from{src, srcStep};
  const Image<uint8_t> to{dst, dstStep};
  // An even weight gives an even count without a single middle, so it is treated as the odd one
  // below it: 4 works like 3.
  if (weight <= 2)
    weightedMedian<1>(from, to, wide(roi));
  else if (weight <= 4)
    weightedMedian<3>(from, to, wide(roi));
  else if (weight <= 6)
    weightedMedian<5>(from, to, wide(roi));
  else if (weight <= 8)
    weightedMedian<7>(from, to, wide(roi));
  else
    copyRegion({dst, dstStep}, {src, srcStep}, roi.width, roi.height);
  // The image is complete in both cases, the warning only says that the weight was lowered or,
  // from 10 on, even.
  return weight % 2 ? Ok : WarnEvenWeight;
}

#define EXPORT_CROSS(L, type, T)                                                                                \
  StatusCode olmiFilterMedianCross_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                   int mask) {                                                  \
    return filterCross<T>(L, {src, srcStep}, {dst, dstStep}, wide(roi), mask);                                  \
  }
// Takes no separators, because each expansion is a whole function definition.
#define EXPORT_CROSSES(type, T) EXPORT_CROSS(C1, type, T) EXPORT_CROSS(C3, type, T) EXPORT_CROSS(AC4, type, T)

EXPORT_CROSSES(8u, uint8_t)
EXPORT_CROSSES(16u, uint16_t)
EXPORT_CROSSES(16s, int16_t)

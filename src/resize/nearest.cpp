// Nearest neighbours: pixels are moved, not changed.
#include "core/copy.h"
#include "resize/plan.h"

namespace olmi {
namespace {

// One pixel is enough here, as a position has a single tap.
StatusCode check(RoiSizeL src, RoiSizeL dst, const ResizePlan* block) {
  return firstError(pointers(block), sizes(src, dst));
}

// T is any element of the size.
template <class T>
void resize(Image<const T> src, Image<T> dst, int channels, Tile tile, const ResizePlan& plan) {
  // Made once for the tile's columns and used for each row that isn't a copy. No tap lies outside
  // the source, so there is no border to handle.
  const RowFilter<T, Unweighted> filter(plan.x.as<Unweighted>(), channels, tile.x, tile.x + tile.width, false, false);
  const int32_t* const rows = plan.y.first + tile.y;
  // Where the height triples, the source rows are 0, 0, 0, 1, 1, 1: two rows are filtered and four
  // copied from the row above. The first row of a tile is filtered in any case, since what stands
  // above it isn't this call's output.
  for (int64_t j = 0; j < tile.height; j++)
    if (j && rows[j] == rows[j - 1])
      copyBytes(dst.row(j), dst.row(j - 1), tile.width * channels * int64_t(sizeof(T)));
    else
      filter(src.row(rows[j]), dst.row(j));
}

template <class T>
StatusCode work(const ResizeCall<T>& c) {
  // Pixels move as unsigned integers of their size, so reals keep all their bits, even those of a
  // NaN.
  if (StatusCode status = c.template check<Unweighted>(InterNearest)) return status;
  using Bits = std::conditional_t<sizeof(T) == 1, uint8_t, std::conditional_t<sizeof(T) == 2, uint16_t, uint32_t>>;
  // The tables count from the whole source's first pixel, not from the tile's.
  const Image<const T> src = c.source();
  resize<Bits>({reinterpret_cast<const Bits*>(src.first), src.step}, {reinterpret_cast<Bits*>(c.dst.first), c.dst.step},
               c.channels, c.tile(), c.plan());
  return c.plan().clips(c.size);
}

}  // namespace

StatusCode initNearest(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag) {
  const ResizePlan& plan = layOut<Unweighted>(block, tag, InterNearest, src, dst, 1, 1);
  for (const ResizeAxis& axis : {plan.x, plan.y}) {
    // With a ratio of 2, the centre of position 0 falls on 1.0; the small subtraction makes it
    // pixel 0, and position 1 takes pixel 2. The values aren't negative, so the conversion rounds
    // down.
    const double ratio = double(axis.srcLength) / double(axis.dstLength);
    // A centre on the border of two pixels belongs to the first.
    for (int64_t i = 0; i < axis.dstLength; i++) axis.first[i] = int32_t(std::fma(double(i) + 0.5, ratio, -1e-10));
  }
  return Ok;
}

}  // namespace olmi

using namespace olmi;

EXPORT_PLAIN_INITS(Nearest, check, initNearest)
StatusCode olmiResizeNearestInit_L(RoiSizeL src, RoiSizeL dst, int dataType, ResizePlan* plan) {
  // The limit on lengths keeps source positions within the 32 bits of the table.
  if (StatusCode status = firstError(check(src, dst, plan), commonTypes(dataType), plannable(src, dst))) return status;
  return initNearest(src, dst, plan, planTag<int64_t>);
}

EXPORT_RESIZE_BORDERLESS(Nearest, work, 8u, uint8_t)
EXPORT_RESIZE_BORDERLESS(Nearest, work, 16u, uint16_t)
EXPORT_RESIZE_BORDERLESS(Nearest, work, 16s, int16_t)
EXPORT_RESIZE_BORDERLESS(Nearest, work, 32f, float)

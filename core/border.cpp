#include "core/border.h"

#include <algorithm>
#include <limits>

#include "core/channels.h"
#include "core/copy.h"
#include "core/fill.h"
#include "core/reverse.h"
#include "core/stream.h"
#include "core/vec.h"

namespace olmi {

// Where neighbours come from: `count` columns or rows, the first from `first`, in steps of 1, 0 or -1.
struct Run {
  int64_t first, count;
  int step;
};

static constexpr int outside = -1;

// The run that begins at place `at` of an endless line, of which places 0 to n - 1 are given.
static Run runAt(int kind, int64_t at, int64_t n) {
  if (at >= 0 && at < n) return {at, n - at, 1};
  const int64_t period = kind == BorderWrap ? n : kind == BorderMirror ? 2 * n - 2 : 0;
  if (!period) {
    const int64_t count = at < 0 ? -at : std::numeric_limits<int64_t>::max();
    return {kind == BorderConst ? outside : at < 0 ? 0 : n - 1, count, 0};
  }
  at %= period;
  if (at < 0) at += period;
  if (at < n) return {at, n - at, 1};
  return {period - at, period - at, -1};
}

// Every row of the region gets its source's pixels in steps of 1, 0 or -1.
static void copyRun(Image<uint8_t> dst, RoiSizeL roi, Image<const uint8_t> src, int step, Layout layout,
                    int elementBytes, bool streams) {
  const int pixel = layout.channels * elementBytes;
  const int64_t rowBytes = roi.width * pixel;
  if (step == 1 && !layout.keepsAlpha)
    return copyRegion({dst.first, dst.step}, {src.first, src.step}, rowBytes, roi.height, streams);
  if (step == 1)
    return mapChannels({elementBytes, 4, 4, {0, 1, 2, Keep}}, roi, {dst.first, dst.step}, {src.first, src.step});
  if (step == -1)
    return reverseRegion({dst.first, dst.step}, {src.first - rowBytes + pixel, src.step}, roi, pixel,
                         layout.keepsAlpha);
  for (int64_t y = 0; y < roi.height; y++) {
    if (layout.keepsAlpha)
      mapChannels({elementBytes, 0, 4, {Fill, Fill, Fill, Keep}}, {roi.width, 1}, {dst.row(y), 0}, {}, src.row(y));
    else if (rowBytes <= 64)
      store(dst.row(y), repeated(src.row(y), pixel, firstLanes(pixel)), firstLanes(rowBytes));
    else
      fillRegion({dst.row(y), 0}, {roi.width, 1}, src.row(y), pixel);
  }
}

void copyRegion(Image<uint8_t> dst, RoiSizeL roi, const EndlessImage& src, int64_t x, int64_t y) {
  const int pixel = src.layout.channels * src.elementBytes;
  const bool large = roi.width * pixel >= 512 && streams(roi.width * pixel * roi.height, 3 * MiB, 2);
  // A few rows at a time, so that their parts meet in the caches.
  for (int64_t j = 0, rows; j < roi.height; j += rows) {
    const Run down = runAt(src.kind, y + j, src.size.height);
    rows = std::min({down.count, roi.height - j, int64_t(16)});
    // Copies first: they bring the lines that the sides lie in, too.
    for (const bool copies : {true, false})
      for (int64_t i = 0, columns; i < roi.width; i += columns) {
        const Run across = down.first == outside ? Run{outside, roi.width, 0} : runAt(src.kind, x + i, src.size.width);
        columns = std::min(across.count, roi.width - i);
        if ((across.step == 1) != copies) continue;
        const Image<uint8_t> to{dst.row(j) + i * pixel, dst.step};
        Image<const uint8_t> from{static_cast<const uint8_t*>(src.value), 0};
        if (across.first != outside)
          from = {src.image.row(down.first) + across.first * pixel, src.image.step * down.step};
        const bool inPlace = copies && from.first == to.first;
        if (!inPlace) copyRun(to, {columns, rows}, from, across.step, src.layout, src.elementBytes, large);
      }
  }
}

}  // namespace olmi

/*
 * Finds the part of a warp that can be drawn as a resize, counts the bytes it takes and fills in
 * its taps. straightPart works on the way forward and yields a rectangle of the destination, which
 * may be empty. Its size fixes the place of the tables, and fillStraightAxes computes their
 * contents along the way back. Filling and drawing both find them through straightAxes, so its
 * layout and the count in straightPlanBytes have to change together.
 */
#include "warp/straight.h"

#include <algorithm>
#include <cmath>

#include "warp/kernels.h"

namespace olmi {
namespace {

// Along an axis of the source: where positions may lie, and the pixels at or before them.
struct Range {
  int first, last;
  double begin, end;
};

// Cubic taps run from the pixel before a position to the second one behind it. In a length of 10
// that allows pixels 1 to 7; a left neighbour in memory allows 0 as well, a right one 8, whose
// last tap is column 10.
Range rangeOf(const WarpTask& task, int length, uint32_t before, uint32_t after) {
  if (task.interpolation == InterLinear) return {0, length - 2, 0, length - 2.0};
  // Only some borders look at what stands to the left and above.
  const bool looks = task.allInMemory() || task.borderKind() == BorderTransparent;
  const int first = looks && task.border & before ? 0 : 1;
  return task.border & after ? Range{first, length - 2, double(first), length - 1.0}
                             : Range{first, length - 3, double(first), length - 3.0};
}
Range xRange(const WarpTask& task) { return rangeOf(task, task.source.width, BorderInMemLeft, BorderInMemRight); }
Range yRange(const WarpTask& task) { return rangeOf(task, task.source.height, BorderInMemTop, BorderInMemBottom); }

}  // namespace

PixelRect straightPart(const WarpTask& task, const double* forward) {
  const bool linear = task.interpolation == InterLinear && task.type != DataType8u && task.type != DataType64f;
  const bool cubic = task.interpolation == InterCubic && task.type != DataType64f;
  const double scale = std::min(std::fabs(forward[0]), std::fabs(forward[4]));
  // The terms for turn and shear must be exactly zero. Linear warps may not shrink, cubic ones
  // down to two thirds: a scale of 0.7 passes for cubic and not for linear.
  if (!(linear || cubic) || forward[1] != 0 || forward[3] != 0 || !(scale >= (linear ? 1 : 2.0 / 3))) return {};
  auto axis = [](double scale, double offset, const Range& range, int length) -> Columns {
    // A mirrored axis swaps the ends. Scale -1 and offset 9 take the linear range 0 to 8 of 10
    // pixels to 9 and 1, so columns 1 to 9 remain if the destination has them.
    const double a = std::fma(scale, range.begin, offset), b = std::fma(scale, range.end, offset);
    const double first = std::max(0.0, std::ceil(std::min(a, b)));
    const double last = std::min(length - 1.0, std::floor(std::max(a, b)));
    return first <= last && range.first <= range.last ? Columns{int(first), int(last)} : Columns{0, -1};
  };
  const Columns x = axis(forward[0], forward[2], xRange(task), task.destination.width);
  const Columns y = axis(forward[4], forward[5], yRange(task), task.destination.height);
  const PixelRect part{x.first, y.first, x.last - x.first + 1, y.last - y.first + 1};
  const bool fits = straightPlanBytes(task.interpolation, part) <= highest<int32_t>;
  return part.width && part.height && fits ? part : PixelRect{};
}

int64_t straightPlanBytes(int interpolation, const PixelRect& part) {
  if (!part.width) return 0;
  // A linear part of 100 by 50 has 4 * (128 + 64) = 768 bytes of indexes and as many of weights,
  // 1808 in all.
  const int64_t x = part.width, y = part.height, indexes = 4 * (roundUp(x, 32) + roundUp(y, 32));
  return 272 + indexes +
         (interpolation == InterLinear ? indexes : 4 * (roundUp(4 * x + 96, 32) + roundUp(4 * y + 96, 32)));
}

int64_t straightInitBytes(int interpolation, const PixelRect& part) {
  return 64 + (interpolation == InterCubic ? 4 * (roundUp(part.width, 32) + roundUp(part.height, 32)) : 0);
}

int64_t straightBufferBytes(const Warp& warp, RoiSize tile) {
  if (!warp.straight.width) return 64;
  const int rows = warp.interpolation == InterLinear ? 2 : 4;
  return 64 + roundUp(4 * int64_t(tile.height), 32) + roundUp(4 * int64_t(tile.width), 32) +
         rows * roundUp(4 * int64_t(tile.width) * warp.channels, 32);
}

StraightAxes straightAxes(const Warp& warp, const WarpPlan* plan) {
  const auto columnsEnd = reinterpret_cast<intptr_t>(columnTable(warp, plan) + warp.rows.count);
  auto* next = tableBehind<int32_t>(columnsEnd - reinterpret_cast<intptr_t>(plan), 64, warp, plan);
  const int taps = warp.interpolation == InterLinear ? 2 : 4;
  auto axis = [&](int srcLength, int dstLength) {
    const Axis<float> axis{srcLength, dstLength, taps, next, reinterpret_cast<float*>(next + dstLength)};
    // An axis has its indexes first, then its weights: one for a pixel if linear, four if cubic.
    // With 100 linear columns the weights of x begin at 100 and the rows at 200; with cubic ones
    // the rows begin at 500.
    next += dstLength * (taps == 2 ? 2 : 5);
    return axis;
  };
  const Axis<float> x = axis(warp.source.width, warp.straight.width);
  return {x, axis(warp.source.height, warp.straight.height)};
}

// The tables stand behind the one of covered columns, so warp.rows.count must be settled before
// this is called.
void fillStraightAxes(const Warp& warp, WarpPlan* plan) {
  const CubicKernel<float> cubic(warp.valueB, warp.valueC);
  auto fill = [&](const Axis<float>& axis, int begin, double scale, double offset, const Range& range) {
    for (int64_t i = 0; i < axis.dstLength; i += 16) {
      const Lanes lanes = firstLanes(axis.dstLength - i);
      const auto at = fma(to<double>(numbered<Vec<int32_t, 16>>()) + double(begin + i), scale, offset);
      // A range may end one pixel after its last: position 9.0 in a length of 10, with a right
      // neighbour in memory, becomes pixel 8 with a fraction of 1, so the taps stay where they can
      // be read.
      const auto pixel = clamp(__builtin_elementwise_floor(at), range.first, range.last);
      const Floats fraction = to<float>(at - pixel);
      store(axis.first + i, to<int32_t>(pixel) - (axis.taps / 2 - 1), lanes);
      if (axis.taps == 2) {
        store(axis.weights + i, fraction, lanes);
      } else {
        Floats w[4];
        cubic.weights(fraction, w);
        for (int k = 0; k < 4; k++) store(axis.weights + k * axis.dstLength + i, w[k], lanes);
      }
    }
  };
  const StraightAxes axes = straightAxes(warp, plan);
  const double* c = warp.coefficients;
  fill(axes.x, warp.straight.x, c[0], c[2], xRange(warp));
  fill(axes.y, warp.straight.y, c[4], c[5], yRange(warp));
}

}  // namespace olmi

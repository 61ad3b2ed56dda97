// Transforms without turn or shear take rows to rows and columns to columns. Where all taps can be read, a warp that
// doesn't shrink much is then a resize.
#pragma once

#include "core/resample.h"
#include "warp/plan.h"

namespace olmi {

// The part of the destination that is drawn like a resize; it may be empty. `forward` takes the source to the
// destination.
PixelRect straightPart(const WarpTask& task, const double* forward);

// The bytes that it adds to a plan, and those of the buffers of an Init and of a call that draws a tile.
int64_t straightPlanBytes(int interpolation, const PixelRect& part);
int64_t straightInitBytes(int interpolation, const PixelRect& part);
int64_t straightBufferBytes(const Warp& warp, RoiSize tile);

// The columns and rows of that part, with their taps. They stand in the plan behind the table of covered columns.
struct StraightAxes {
  Axis<float> x, y;
};
StraightAxes straightAxes(const Warp& warp, const WarpPlan* plan);
void fillStraightAxes(const Warp& warp, WarpPlan* plan);

}  // namespace olmi

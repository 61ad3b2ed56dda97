// The common parts of the resizes of video frames. Two pixels of a row have their chroma in common, in 4:2:0 also two
// rows. Sizes and offsets are those of the luma. Chroma pixel i stands where luma pixel i stands, with lengths half as
// large: one plan serves both.
#pragma once

#include <olmi/video.h>

#include "resize/plan.h"

struct ResizeYuv420Plan : ResizePlan {
  static constexpr uint32_t ownTag = 0x61738a00;
  static constexpr int rows = 2;  // that share their chroma
};
struct ResizeYuv422Plan : ResizePlan {
  static constexpr uint32_t ownTag = 0x61738b00;
  static constexpr int rows = 1;
};

namespace olmi {

// A frame's plan as the other resizes take it: a block at any address, where a plan may not stand.
template <class Plan>
auto* blockOf(Plan* block) {
  return reinterpret_cast<std::conditional_t<std::is_const_v<Plan>, const ResizePlan, ResizePlan>*>(block);
}

// The size without a last column and row that lack their chroma.
template <class Plan>
constexpr RoiSizeL whole(RoiSizeL s) {
  return {roundDown(s.width, 2), roundDown(s.height, Plan::rows)};
}
template <class Plan>
StatusCode hasChroma(RoiSizeL s) {
  return s.width < 2 || s.height < Plan::rows ? ErrSize : Ok;
}
template <class Plan>
StatusCode evenOr(RoiSizeL s, StatusCode status) {
  return s.width % 2 != 0 || s.height % Plan::rows != 0 ? status : Ok;
}
template <class Plan>
StatusCode frames(RoiSizeL src, RoiSizeL dst) {
  return firstError(nonZero(src, dst), hasChroma<Plan>(src), hasChroma<Plan>(dst));
}
template <class Plan>
StatusCode evenFrames(RoiSizeL src, RoiSizeL dst) {
  return firstError(evenOr<Plan>(src, WarnRoiClipped), evenOr<Plan>(dst, WarnRoiClipped));
}

// Reports what a plan and the buffer of its Init function take.
inline StatusCode reportSizes(int64_t plan, int64_t initBuffer, int* planSize, int* initBufferSize) {
  if (std::max(plan, initBuffer) >= highest<int32_t>) return ErrSizeOverflow;
  *planSize = int(plan), *initBufferSize = int(initBuffer);
  return Ok;
}

template <class Plan>
StatusCode known(const Plan* block) {
  return planIn(block).tag == Plan::ownTag ? Ok : ErrPlanMismatch;
}
template <class Plan>
StatusCode clips(const Plan* block, RoiSizeL tile) {
  return firstError(evenOr<Plan>(tile, WarnRoiClipped), planIn(block).clips(tile));
}

// bytes(plan, size) is what a tile takes.
template <class Plan, class Bytes>
StatusCode frameBufferSize(const Plan* block, RoiSize dstSize, int* bufferSize, const Bytes& bytes) {
  const RoiSizeL tile = wide(dstSize);
  if (StatusCode status = firstError(pointers(block, bufferSize), nonZero(tile))) return status;
  if (StatusCode error = firstError(known(block), hasChroma<Plan>(tile))) return error;
  const int64_t size = bytes(planIn(block), tile);
  if (size >= highest<int32_t>) return ErrSizeOverflow;
  *bufferSize = int(size);
  return clips(block, tile);
}

template <class Plan>
StatusCode frameBorderSize(const Plan* block, ResizeBorderSize* borderSize) {
  if (StatusCode error = pointers(block, borderSize)) return error;
  if (StatusCode error = known(block)) return error;
  const int y = planIn(block).y.taps / 2, x = Plan::rows == 1 ? 2 * y : y;
  *borderSize = {x, y, x, y};
  return Ok;
}

template <class Plan>
StatusCode frameSrcOffset(const Plan* block, PixelPoint at, PixelPoint* srcOffset) {
  if (StatusCode error = pointers(block, srcOffset)) return error;
  const Plan& plan = planIn(block);
  if (StatusCode error = firstError(known(block), plan.holds(wide(at)), evenOr<Plan>({at.x, at.y}, ErrOddOffset)))
    return error;
  *srcOffset = {int(roundDown(plan.srcOffset(plan.x, at.x), 2)),
                int(roundDown(plan.srcOffset(plan.y, at.y), Plan::rows))};
  return Ok;
}

template <class Plan>
StatusCode frameSrcRoi(const Plan* block, PixelPoint at, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize) {
  if (StatusCode error = pointers(block, srcOffset, srcSize)) return error;
  const Plan& plan = planIn(block);
  const RoiSizeL tile = wide(dstSize);
  if (StatusCode error = firstError(known(block), plan.holds(wide(at)), hasChroma<Plan>(tile))) return error;
  if (StatusCode error = frameSrcOffset(block, at, srcOffset)) return error;
  // The end of what the last pixel stands on, rounded up.
  const auto end = [&](const ResizeAxis& axis, int64_t offset, int64_t length, int64_t multiple) {
    const int64_t last = std::min(offset + length, axis.dstLength) - 1;
    const int64_t end = plan.interpolation == InterSuper
                            ? ((last + 1) * axis.srcReduced + axis.dstReduced - 1) / axis.dstReduced
                            : axis.first[last] + (axis.taps - 1) / 2 + 1;
    return roundUp(end, multiple);
  };
  *srcSize = {int(end(plan.x, at.x, tile.width, 2) - srcOffset->x),
              int(end(plan.y, at.y, tile.height, Plan::rows) - srcOffset->y)};
  return clips(block, tile);
}

// A frame goes on in memory on all sides or on none.
inline StatusCode frameBorders(uint32_t border) {
  return border == BorderReplicate || border == BorderInMem ? Ok : ErrBorder;
}

// The checks of a tile. The plan must be one for the interpolation.
template <class Plan, class... Pointer>
StatusCode checkTile(const Plan* block, int interpolation, PixelPointL at, RoiSizeL tile, uint32_t border,
                     Pointer... others) {
  if (StatusCode status = firstError(nonZero(tile), hasChroma<Plan>(tile), pointers(others..., block))) return status;
  const Plan& plan = planIn(block);
  return firstError(known(block), plan.interpolation == interpolation ? Ok : ErrPlanMismatch, plan.holds(at),
                    evenOr<Plan>({at.x, at.y}, ErrOddOffset), frameBorders(border));
}

}  // namespace olmi

#define EXPORT_FRAME_QUERIES(Name, Plan)                                                                     \
  StatusCode olmiResize##Name##GetBorderSize(const Plan* plan, ResizeBorderSize* borderSize) {               \
    return olmi::frameBorderSize(plan, borderSize);                                                          \
  }                                                                                                          \
  StatusCode olmiResize##Name##GetSrcOffset(const Plan* plan, PixelPoint dstOffset, PixelPoint* srcOffset) { \
    return olmi::frameSrcOffset(plan, dstOffset, srcOffset);                                                 \
  }                                                                                                          \
  StatusCode olmiResize##Name##GetSrcRoi(const Plan* plan, PixelPoint dstOffset, RoiSize dstSize,            \
                                         PixelPoint* srcOffset, RoiSize* srcSize) {                          \
    return olmi::frameSrcRoi(plan, dstOffset, dstSize, srcOffset, srcSize);                                  \
  }

// What the Inits of all warps share: checks, the head of a plan and its columns, and the exports that draw by it.
#pragma once

#include <algorithm>

#include "core/exports.h"
#include "core/vec.h"
#include "core/window.h"
#include "warp/plan.h"

namespace olmi {

inline StatusCode dataType(int type) { return type == DataType64f ? Ok : commonTypes(type); }
inline StatusCode interpolation(int kind) {
  return kind == InterNearest || kind == InterLinear || kind == InterCubic ? Ok : ErrInterpolation;
}
inline StatusCode direction(int direction) {
  return direction == WarpForward || direction == WarpBackward ? Ok : ErrDirection;
}
inline StatusCode wideAndHigh(RoiSize s) { return s.width == 1 || s.height == 1 ? ErrSize : Ok; }
inline StatusCode lowEnough(const WarpTask& task) {
  return int64_t(task.source.height) * elementBytes(task.type) >= int64_t(1) << 30 ? ErrSize : Ok;
}

// The arguments that only the Inits are given.
struct Style {
  int channels;
  double valueB, valueC;
  const double* borderValue;
  int smoothEdges;

  StatusCode check(const WarpTask& task) const {
    return firstError(task.borderKind() == BorderConst ? pointers(borderValue) : Ok, channelCount(channels),
                      smoothEdges && task.makesBorder() ? ErrNotSupported : Ok);
  }
  Warp begin(const WarpTask& task, const WarpPlan* plan = nullptr) const {
    Warp warp{};
    static_cast<WarpTask&>(warp) = task;
    warp.place = reinterpret_cast<uintptr_t>(plan) % 64;
    warp.channels = channels, warp.smoothEdges = smoothEdges;
    warp.valueB = valueB, warp.valueC = valueC;
    if (task.borderKind() == BorderConst) std::copy_n(borderValue, channels, warp.borderValue);
    return warp;
  }
};

// The distance from the source's edge up to which its pixels mix with a constant border.
inline double reach(int interpolation) {
  return interpolation == InterNearest ? 0.5 : interpolation == InterLinear ? 1 : 2;
}

// The bytes of a plan's head and of a table of columns, as callers know them. There is room for two rows that aren't
// counted.
inline constexpr int64_t headBytes = 304;
static_assert(sizeof(Warp) + 3 <= headBytes);  // the table begins at a multiple of 4
inline int64_t tableBytes(int64_t rows) { return int64_t(sizeof(Columns)) * (std::max<int64_t>(rows, 1) + 2); }

// The sizes of plans that hold nothing but the columns that they draw. They count the pixels whose taps can all be read
// and, if there are others, all once more.
inline StatusCode getPlanSize(int64_t rows, bool countsTwice, int* planSize, int* initBufferSize) {
  const int64_t bytes = headBytes + tableBytes(rows) * (countsTwice ? 2 : 1);
  if (bytes >= highest<int32_t>) return ErrSize;
  *planSize = int(bytes), *initBufferSize = 64;
  return Ok;
}

// Writes the columns that are drawn into a plan, and notes their rows.
inline void storeColumns(const Outline& drawn, Warp& warp, WarpPlan* plan) {
  warp.rows = drawn.rows;
  if (warp.rows.count) drawn.getColumns(warp.destination.width, columnTable(warp, plan));
}

inline StatusCode finish(const Warp& warp, WarpPlan* plan) {
  std::memcpy(plan, &warp, sizeof warp);
  return warp.status;
}

// All functions refuse an empty plan.
inline StatusCode refuse(StatusCode error, WarpPlan* plan) {
  finish({}, plan);
  return error;
}

}  // namespace olmi

// The functions that draw warps of one kind and type, for all interpolations and layouts.
#define EXPORT_WARPS(Kind, draw, type, T)                    \
  EXPORT_C1_C3_C4(EXPORT_WARP, Kind, Nearest, draw, type, T) \
  EXPORT_C1_C3_C4(EXPORT_WARP, Kind, Linear, draw, type, T)  \
  EXPORT_C1_C3_C4(EXPORT_WARP, Kind, Cubic, draw, type, T)
#define EXPORT_WARP(L, Kind, name, draw, type, T)                                                                    \
  StatusCode olmiWarp##Kind##name##_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep,                  \
                                                    PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, \
                                                    uint8_t* buffer) {                                               \
    return draw(Inter##name, L, src, srcStep, dst, dstStep, dstOffset, dstTileSize, plan, buffer);                   \
  }

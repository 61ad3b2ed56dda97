// What the Inits of all warps have in common: checks, and what a quadrangle covers of the destination.
#pragma once

#include <algorithm>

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

// What only the Inits are given.
struct Style {
  int channels;
  double valueB, valueC;
  const double* borderValue;
  int smoothEdges;

  StatusCode check(const WarpTask& task) const {
    return firstError(task.borderKind() == BorderConst ? pointers(borderValue) : Ok, channelCount(channels),
                      smoothEdges && task.makesBorder() ? ErrNotSupported : Ok);
  }
  Warp begin(const WarpTask& task) const {
    Warp warp{};
    static_cast<WarpTask&>(warp) = task;
    warp.channels = channels, warp.smoothEdges = smoothEdges;
    warp.valueB = valueB, warp.valueC = valueC;
    if (task.borderKind() == BorderConst) std::copy_n(borderValue, channels, warp.borderValue);
    return warp;
  }
};

// How far around the source a constant border and its pixels mix.
inline double reach(int interpolation) {
  return interpolation == InterNearest ? 0.5 : interpolation == InterLinear ? 1 : 2;
}

// What an outline covers of the destination.
struct Covered {
  Covered(const Polygon& outline, bool turnsRight, RoiSize destination) : outline(outline), turnsRight(turnsRight) {
    clip(this->outline, rectOf(destination));
    rows = coveredRows(this->outline);
  }
  Covered(const Quad& quad, RoiSize destination) : Covered(Polygon(quad), olmi::turnsRight(quad), destination) {}

  // What the size queries of plans report that hold nothing but their columns. Callers know these sizes: they count the
  // pixels whose taps can all be read and, if there are others, all once more.
  StatusCode getSize(bool countsTwice, int* planSize, int* initBufferSize) const {
    const int64_t table = sizeof(Columns) * std::max(rows.count, 1) + 16;
    const int64_t bytes = sizeof(Warp) + table * (countsTwice ? 2 : 1);
    if (bytes >= highest<int32_t>) return ErrSize;
    *planSize = int(bytes), *initBufferSize = 64;
    return Ok;
  }
  // Writes the columns into a plan, and notes their rows.
  void store(Warp& warp, WarpPlan* plan) const {
    warp.rows = rows;
    if (rows.count) coveredColumns(outline, turnsRight, rows, warp.destination.width, columnTable(plan));
  }

  Polygon outline;
  bool turnsRight;
  Rows rows;
};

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

// The working functions of a kind of warp for one type, with all interpolations and layouts.
#define EXPORT_WARPS(Kind, draw, type, T)           \
  EXPORT_WARP_LAYOUTS(Kind, Nearest, draw, type, T) \
  EXPORT_WARP_LAYOUTS(Kind, Linear, draw, type, T)  \
  EXPORT_WARP_LAYOUTS(Kind, Cubic, draw, type, T)
#define EXPORT_WARP_LAYOUTS(...) \
  EXPORT_WARP_OF(C1, __VA_ARGS__) EXPORT_WARP_OF(C3, __VA_ARGS__) EXPORT_WARP_OF(C4, __VA_ARGS__)
#define EXPORT_WARP_OF(L, Kind, name, draw, type, T)                                                                 \
  StatusCode olmiWarp##Kind##name##_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep,                  \
                                                    PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, \
                                                    uint8_t* buffer) {                                               \
    return draw(Inter##name, L, src, srcStep, dst, dstStep, dstOffset, dstTileSize, plan, buffer);                   \
  }

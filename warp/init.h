// What the Inits of all warps have in common: checks, and what a quadrangle covers of the destination.
#pragma once

#include <algorithm>

#include "core/vec.h"
#include "core/window.h"
#include "warp/plan.h"

namespace olmi {

inline int elementBytes(int type) {
  switch (type) {
    case DataType8u:
      return 1;
    case DataType16u:
    case DataType16s:
      return 2;
    case DataType32f:
      return 4;
    case DataType64f:
      return 8;
    default:
      return 0;
  }
}

inline StatusCode dataType(int type) { return elementBytes(type) ? Ok : ErrDataType; }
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

// What a quadrangle covers of the destination.
struct Covered {
  Covered(const Quad& quad, RoiSize destination) : quad(quad), outline(quad) {
    clip(outline, {0, 0, destination.width - 1.0, destination.height - 1.0});
    rows = coveredRows(outline);
  }
  Quad quad;
  Polygon outline;
  Rows rows;
};

// Writes the columns that are drawn, and notes their rows.
inline void storeColumns(const Covered& drawn, Warp& warp, WarpPlan* plan) {
  warp.rows = drawn.rows;
  if (warp.rows.count)
    coveredColumns(drawn.outline, warp.turnsRight, warp.rows, warp.destination.width, columnTable(plan));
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

// The plan of a warp, and the function that draws a tile by it.
#pragma once

#include <olmi/types.h>

#include "core/image.h"
#include "warp/geometry.h"

namespace olmi {

// The images, the type and the interpolation that a plan is made for.
struct WarpTask {
  RoiSize source, destination;
  int32_t type, interpolation;
  uint32_t border;

  int borderKind() const { return int(border & 15); }
  uint32_t inMemory() const { return border & BorderInMem; }
  bool allInMemory() const { return inMemory() == BorderInMem; }
  bool makesBorder() const { return borderKind() == BorderReplicate || borderKind() == BorderConst; }
  // Pixels that the source doesn't reach are drawn, too.
  bool replicates() const { return borderKind() == BorderReplicate && !allInMemory(); }
  // Pixels at the edge mix with the border's value.
  bool mixes() const { return borderKind() == BorderConst && !allInMemory(); }
};

// The head of a plan. It begins at the caller's pointer, aligned or not, so it is copied before it is read.
struct Warp : WarpTask {
  int32_t kind;  // TransformAffine or TransformPerspective
  int32_t channels, smoothEdges;
  StatusCode status;       // for every call that would do some work
  double coefficients[9];  // from the destination to the source
  double valueB, valueC;   // of a cubic interpolation
  double borderValue[4];

  uint8_t place;      // of the plan in a cache line, when it was built: tables stand where that suited them
  bool turnsRight;    // the outline
  bool isRegion;      // of the source: no border is made around what is drawn
  PixelPoint origin;  // the pixel of the source to which callers point

  bool isShift;  // by whole pixels: nothing else is needed
  int64_t shiftX, shiftY;
  bool drawsAll;       // the whole destination, not only the columns in the plan
  Rows rows;           // those in which the source is drawn
  PixelRect straight;  // the part that is drawn like a resize, see straight.h

  Quad outline;  // of the source, for smooth edges

  template <class T>
  bool serves(int interpolation, Layout layout) const {
    return type == typeOf<T> && this->interpolation == interpolation && channels == layout.channels;
  }
};

inline Warp readPlan(const WarpPlan* plan) {
  Warp warp;
  __builtin_memcpy(&warp, plan, sizeof warp);
  return warp;
}

// What stands behind the first bytes of a plan, from a multiple of `unit` on.
template <class T>
inline T* tableBehind(int64_t bytes, int64_t unit, const Warp& warp, const WarpPlan* plan) {
  return reinterpret_cast<T*>(reinterpret_cast<intptr_t>(plan) + roundUp(warp.place + bytes, unit) - warp.place);
}

// The columns in which the source is drawn, one entry for each of the rows, stand behind the head.
inline Columns* columnTable(const Warp& warp, const WarpPlan* plan) {
  return tableBehind<Columns>(sizeof(Warp), alignof(Columns), warp, plan);
}

inline Columns columnsOf(const Warp& warp, const WarpPlan* plan, int32_t y) {
  const int64_t i = int64_t(y) - warp.rows.first;
  return i >= 0 && i < warp.rows.count ? columnTable(warp, plan)[i] : Columns{0, -1};
}

// Draws a tile, as far as it lies in the destination. `src` stands where the plan says, `dst` at the tile's first
// pixel. Checks steps and offset.
template <class T>
StatusCode drawTile(const WarpPlan* plan, Image<const T> src, Image<T> dst, PixelPoint offset, RoiSize tile,
                    uint8_t* buffer);

}  // namespace olmi

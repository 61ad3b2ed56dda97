// The plan of the resizes, and what their functions share: building it, the checks of a call, the tile.
#pragma once

#include <olmi/resize.h>

#include <numeric>

#include "core/control.h"
#include "core/parts.h"
#include "core/resample.h"
#include "core/window.h"

// Which source pixels a destination position takes along one axis, and their weights.
struct ResizeAxis {
  int64_t srcLength, dstLength;
  int64_t srcReduced, dstReduced;  // the lengths without their common divisor
  int taps;
  olmi::Near<int32_t> first;
  olmi::Near<void> weights;

  template <class W>
  olmi::Axis<W> as() const {
    return {srcLength, dstLength, taps, first, static_cast<W*>(weights)};
  }

  double ratio() const { return double(srcReduced) / double(dstReduced); }
  // Never inlined, so that it rounds while the caller's ControlScope holds.
  [[gnu::noinline]] int64_t scaled(int64_t i) const { return int64_t(std::floor(double(i) * ratio())); }
};

// Behind the plan are the tables of both axes, each from a multiple of 32 on. Init functions write it, nobody else.
struct ResizePlan {
  uint32_t tag;
  int32_t interpolation;  // InterpolationKind or InterAntialiasing
  int32_t weightCode;     // the type of the weights, see weightType
  ResizeAxis x, y;

  StatusCode holds(PixelPointL offset) const {
    const bool inside = offset.x >= 0 && offset.y >= 0 && offset.x < x.dstLength && offset.y < y.dstLength;
    return inside ? Ok : ErrOutOfRange;
  }
  // Tiles are cut to the destination. Only one that is larger than all of it is worth a warning.
  StatusCode clips(RoiSizeL tile) const {
    return tile.width > x.dstLength || tile.height > y.dstLength ? WarnRoiClipped : Ok;
  }
  bool halves() const { return x.srcReduced == 2 && x.dstReduced == 1 && y.srcReduced == 2 && y.dstReduced == 1; }
  // The first source pixel of a tile that begins at destination position i; taps may begin before it.
  int64_t srcOffset(const ResizeAxis& axis, int64_t i) const {
    if (i == 0) return 0;
    if (interpolation == InterSuper) return i * axis.srcReduced / axis.dstReduced;
    // A call may round in another mode than the query that its source pointer comes from.
    const olmi::ControlScope nearest(0, olmi::roundingField);
    return axis.scaled(i);
  }
};
static_assert(sizeof(ResizePlan) <= 192);

namespace olmi {

// Plans of the functions with 32-bit sizes don't serve those with 64-bit sizes, and the reverse.
template <class Int>
inline constexpr uint32_t planTag = sizeof(Int) == 4 ? 0x61738900 : 0x61738c00;

inline constexpr int InterAntialiasing = 0x100;

template <class W>
inline constexpr int weightType = typeOf<W>;
template <>
inline constexpr int weightType<Unweighted> = 0;

template <class Plan>
inline Plan& planIn(Plan* block) {
  return *findPlan<Plan>(block);
}

// ---- building a plan

// The order of these checks is the Init functions' own.
template <class... Size>
inline StatusCode nonZero(Size... s) {
  return ((s.width && s.height) && ...) ? Ok : WarnNothingToDo;
}
inline StatusCode sizes(RoiSizeL src, RoiSizeL dst) { return firstError(nonZero(src, dst), size(src), size(dst)); }
inline StatusCode atLeast(RoiSizeL s, int64_t length) { return s.width < length || s.height < length ? ErrSize : Ok; }
inline StatusCode plannable(RoiSizeL a, RoiSizeL b) {
  return std::max({a.width, a.height, b.width, b.height}) > 0x1fffffff ? ErrSizeOverflow : Ok;
}

inline StatusCode interpolations(int interpolation) {
  const int known[] = {0, InterNearest, InterLinear, InterCubic, InterSuper, InterLanczos};
  for (const int i : known)
    if (interpolation == i) return Ok;
  return ErrInterpolation;
}

// ---- its size, which is part of the interface

// The number of entries that an axis of area averages has: those of a period, which covers whole source pixels.
inline int64_t coverage(int64_t src, int64_t dst) {
  const int64_t common = std::gcd(src, dst), rest = src % dst / common;
  return dst / common * (src / dst + std::min<int64_t>(rest, 2));
}

// ---- its contents

// An axis without its tables.
inline ResizeAxis bareAxis(int64_t srcLength, int64_t dstLength, int taps) {
  const int64_t common = std::gcd(srcLength, dstLength);
  return {srcLength, dstLength, srcLength / common, dstLength / common, taps, nullptr, nullptr};
}

// The room for a plan's tables.
inline Parts tablesOf(ResizePlan& plan) { return Parts(&plan + 1, 32); }

// Writes all but the tables, for which it finds room. W is the type of the weights; two taps have one.
template <class W>
inline ResizePlan& layOut(ResizePlan* block, uint32_t tag, int interpolation, RoiSizeL src, RoiSizeL dst, int xTaps,
                          int yTaps) {
  ResizePlan& plan = *placePlan<ResizePlan>(block);
  plan = {tag, interpolation, weightType<W>, bareAxis(src.width, dst.width, xTaps),
          bareAxis(src.height, dst.height, yTaps)};
  Parts tables = tablesOf(plan);
  for (ResizeAxis* axis : {&plan.x, &plan.y}) {
    const int count = std::is_same_v<W, Unweighted> ? 0 : axis->taps == 2 ? 1 : axis->taps;
    axis->first = tables.take<int32_t>(axis->dstLength);
    axis->weights = tables.take<W>(count * axis->dstLength);
  }
  return plan;
}

// The last source pixel whose centre isn't behind that of destination pixel i, and the distance between the two.
// Destination pixel 0 begins at source pixel `begin`.
struct Position {
  int32_t pixel;
  double fraction;

  Position(int64_t i, double ratio, double begin = 0) {
    const double s = std::fma(0.5 + double(i), ratio, begin - 0.5), floor = std::floor(s);
    pixel = int32_t(floor), fraction = s - floor;
  }
};

// Fills the tables of an axis with taps around the positions' centres. weigh(fraction, w) writes a position's weights.
template <class W, class Weigh>
inline void fill(const Axis<W>& axis, double ratio, double begin, const Weigh& weigh) {
  for (int64_t i = 0; i < axis.dstLength; i++) {
    const Position at(i, ratio, begin);
    axis.first[i] = at.pixel - (axis.taps - 1) / 2;
    W w[mostTaps];
    weigh(at.fraction, w);
    for (int k = 0; k < (axis.taps == 2 ? 1 : axis.taps); k++) axis.weights[k * axis.dstLength + i] = w[k];
  }
}
template <class W, class Weigh>
inline void fill(const ResizePlan& plan, const Weigh& weigh) {
  for (const ResizeAxis& axis : {plan.x, plan.y}) fill(axis.as<W>(), axis.ratio(), 0, weigh);
}

// Plans of some interpolations, for frames of video, too.
StatusCode initNearest(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag);
StatusCode initLanczos(RoiSizeL src, RoiSizeL dst, int lobes, ResizePlan* block, uint32_t tag);
StatusCode initSuper(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag);

// ---- working on a tile

template <class T>
struct ResizeCall {
  Image<const T> src;  // from where srcOffset() says
  Image<T> dst;
  int channels;
  PixelPointL offset;  // of the tile in the destination
  RoiSizeL size;
  uint32_t border;
  const ResizePlan* block;
  uint8_t* buffer;
  uint32_t tag;

  const ResizePlan& plan() const { return planIn(block); }

  // The checks of all families, but for that of the border, which comes first. W is the type of the weights.
  template <class W>
  StatusCode check(int interpolation) const {
    if (StatusCode status = firstError(pointers(src.first, dst.first, block, buffer), nonZero(size))) return status;
    const ResizePlan& p = plan();
    // Functions with 32-bit sizes, but for those of 64f, look at the type of a plan last, and so does antialiasing.
    constexpr bool is64f = std::is_same_v<W, double>;
    const bool typeLast = !is64f && (tag == planTag<int> || interpolation == InterAntialiasing);
    const bool known = p.tag == tag && ((p.weightCode == DataType64f) == is64f || typeLast);
    const bool inElements = src.step % int64_t(sizeof(T)) == 0 && dst.step % int64_t(sizeof(T)) == 0;
    const bool sameKind = (p.interpolation == InterAntialiasing) == (interpolation == InterAntialiasing);
    const bool same = p.interpolation == interpolation && p.weightCode == weightType<W>;
    return firstError(known ? Ok : ErrPlanMismatch, olmi::size(size), inElements ? Ok : ErrStep, p.holds(offset),
                      sameKind ? Ok : ErrNotSupported, same ? Ok : ErrPlanMismatch);
  }

  // The tile as far as it lies in the destination.
  Tile tile() const {
    const ResizePlan& p = plan();
    return {offset.x, offset.y, std::min(size.width, p.x.dstLength - offset.x),
            std::min(size.height, p.y.dstLength - offset.y)};
  }

  // Pixel (0, 0) of the whole source.
  Image<const T> source() const {
    const ResizePlan& p = plan();
    return {src.row(-p.srcOffset(p.y, offset.y)) - p.srcOffset(p.x, offset.x) * channels, src.step};
  }
  Edges inMemory() const {
    const auto has = [&](uint32_t side) { return (border & side) != 0; };
    return {has(BorderInMemLeft), has(BorderInMemTop), has(BorderInMemRight), has(BorderInMemBottom)};
  }
};

// Area averages of a tile with a plan of initSuper. There may be two channels.
void averageAreas(const ResizeCall<uint8_t>& c);

// The working function of an interpolation: all that is left once its plan is there.
template <class W, class T>
inline StatusCode interpolate(const ResizeCall<T>& c, int interpolation) {
  if (StatusCode status = firstError(borders(c.border, BorderReplicate), c.template check<W>(interpolation)))
    return status;
  const ResizePlan& p = c.plan();
  resample(c.source(), c.dst, c.channels, c.tile(), p.x.as<W>(), p.y.as<W>(), c.inMemory(), c.buffer);
  return p.clips(c.size);
}

}  // namespace olmi

// The Inits of a family whose one plan serves all types. They call check(src, dst, plan), then init() with the tag.
#define EXPORT_PLAIN_INITS(Name, check, init) \
  EXPORT_PLAIN_INIT(Name, 8u, check, init)    \
  EXPORT_PLAIN_INIT(Name, 16u, check, init)   \
  EXPORT_PLAIN_INIT(Name, 16s, check, init)   \
  EXPORT_PLAIN_INIT(Name, 32f, check, init)
#define EXPORT_PLAIN_INIT(Name, type, check, init)                                               \
  StatusCode olmiResize##Name##Init_##type(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan) { \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                     \
    if (StatusCode status = check(src, dst, plan)) return status;                                \
    return init(src, dst, plan, planTag<int>);                                                   \
  }

// The working functions of a family for one type, in all layouts, with 32-bit and with 64-bit sizes. They call
// work(ResizeCall<T>). The second macro is for families without a border.
#define EXPORT_RESIZE(Name, work, type, T) \
  EXPORT_RESIZE_LAYOUTS(Name, work, type, T, border, uint32_t border, const T*, )
#define EXPORT_RESIZE_BORDERLESS(Name, work, type, T) EXPORT_RESIZE_LAYOUTS(Name, work, type, T, 0, )

// The last arguments are the parameters that tell the border.
#define EXPORT_RESIZE_LAYOUTS(Name, work, type, T, border, ...)     \
  EXPORT_RESIZE_FORMS(Name, work, type, T, C1, border, __VA_ARGS__) \
  EXPORT_RESIZE_FORMS(Name, work, type, T, C3, border, __VA_ARGS__) \
  EXPORT_RESIZE_FORMS(Name, work, type, T, C4, border, __VA_ARGS__)
#define EXPORT_RESIZE_FORMS(Name, work, type, T, L, border, ...)                              \
  EXPORT_RESIZE_FORM(Name, work, type, T, L, , int, PixelPoint, RoiSize, border, __VA_ARGS__) \
  EXPORT_RESIZE_FORM(Name, work, type, T, L, _L, int64_t, PixelPointL, RoiSizeL, border, __VA_ARGS__)
#define EXPORT_RESIZE_FORM(Name, work, type, T, L, suffix, Int, Point, Size, border, ...)                           \
  StatusCode olmiResize##Name##_##type##_##L##R##suffix(const T* src, Int srcStep, T* dst, Int dstStep, Point at,   \
                                                        Size size, __VA_ARGS__ const ResizePlan* plan,              \
                                                        uint8_t* buffer) {                                          \
    using namespace olmi;                                                                                           \
    const Image<const T> from{src, srcStep};                                                                        \
    return work(                                                                                                    \
        ResizeCall<T>{from, {dst, dstStep}, L.channels, wide(at), wide(size), border, plan, buffer, planTag<Int>}); \
  }

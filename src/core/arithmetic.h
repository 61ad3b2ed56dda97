// Arithmetic for every channel of a region: dst = op(x) or op(x, y), where y is an image or a constant. First come the
// arguments and their checks, then the engines, last the exports.
#pragma once

#include <bit>

#include "core/channels.h"
#include "core/exports.h"
#include "core/rows.h"
#include "core/scale.h"
#include "core/table.h"

namespace olmi {

// The arguments of a call with one source, as the exports hand them over. In place, the source is the destination.
template <class T>
struct Operand {
  Layout layout;
  RoiSizeL roi;
  Image<T> dst;
  Image<const T> x;
};

template <class T>
inline Operand<T> operand(Layout layout, RoiSize roi, T* dst, int dstStep, const T* x, int xStep) {
  return {layout, wide(roi), {dst, dstStep}, {x, xStep}};
}

template <class T>
inline StatusCode checks(const Operand<T>& o) {
  return firstError(pointers(o.x.first, o.dst.first), size(o.roi), steps(o.x.step, o.dst.step));
}

// dst = op(x). Rows of one and three channels start at whole elements, whatever the steps.
template <int N = 64, class T, class Op>
inline StatusCode map(const Operand<T>& o, const Op& op) {
  const bool whole = o.layout.channels != 4;
  mapImage<N>(op, o.layout, o.roi, whole ? inWholeElements(o.dst) : o.dst, whole ? inWholeElements(o.x) : o.x);
  return Ok;
}

// One value for each channel, where an image could stand.
template <class T>
struct Values {
  const T* first;
  int64_t step = 1;  // there is none: this passes every check
};
template <class T>
inline Values<T> values(const T& value) {
  return {&value};
}
template <class T>
inline Values<T> values(const T* const& array) {
  return {array};
}

// The arguments of a call with two sources, as the exports hand them over. The second image is x and the first is y,
// since subtraction and division take the first from, or into, the second. In place, x is the destination.
template <class T, class Y>
struct Operands {
  Layout layout;
  RoiSizeL roi;
  Image<T> dst;
  Image<const T> x;
  Y y;               // Image<const T> or Values<T>
  bool huge;         // an _L call with a step or a region that the 32-bit form couldn't take
  bool nothingToDo;  // a huge call for an empty region: Ok, whatever the pointers
  bool inPlace = false;
};

// Whether 32 bits can hold the steps and the bytes of the region.
template <class... Step>
inline bool fits32(RoiSizeL roi, int64_t pixelBytes, Step... step) {
  constexpr int64_t limit = 0x7fffffff;
  int64_t bytes;
  return ((step > -limit && step < limit) && ...) && !__builtin_mul_overflow(roi.width, roi.height, &bytes) &&
         !__builtin_mul_overflow(bytes, pixelBytes, &bytes) && bytes > -limit && bytes < limit;
}

template <class Size, class T, class Y>
inline Operands<T, Y> operands(Layout layout, Size roi, T* dst, int64_t dstStep, const T* x, int64_t xStep, Y y) {
  const int64_t pixel = layout.channels * sizeof(T);
  const bool huge = std::is_same_v<Size, RoiSizeL> && !fits32(wide(roi), pixel, dstStep, xStep, y.step);
  return {layout, wide(roi), {dst, dstStep}, {x, xStep}, y, huge, huge && size(wide(roi)) != Ok};
}
template <class Size, class T, class Y>
inline Operands<T, Y> operands(Layout layout, Size roi, T* srcDst, int64_t step, Y y) {
  Operands<T, Y> o = operands(layout, roi, srcDst, step, srcDst, step, y);
  o.inPlace = true;
  return o;
}

template <class T, class Y>
inline StatusCode pointers(const Operands<T, Y>& o) {
  return pointers(o.x.first, o.y.first, o.dst.first);
}

// The steps of a huge call aren't tested.
template <class T, class Y>
inline StatusCode steps(const Operands<T, Y>& o) {
  return o.huge ? Ok : steps(o.x.step, o.y.step, o.dst.step);
}

// Two images of three or four channels have their size, or their width alone, tested before the pointers.
template <class T, class Y>
inline StatusCode sizeFirst(const Operands<T, Y>& o) {
  const bool early = std::is_same_v<Y, Image<const T>> && o.layout.channels > 1 && !o.layout.keepsAlpha;
  return early ? size(o.roi) : Ok;
}
template <class T, class Y>
inline StatusCode widthFirst(Operands<T, Y> o) {
  o.roi.height = 1;
  return sizeFirst(o);
}

template <class T>
inline Image<const T> source(Layout, Image<const T> image) {
  return image;
}
template <class T>
inline Constant<T> source(Layout layout, Values<T> values) {
  return Constant<T>(layout, values.first);
}

// An operation on bytes and a constant is a function of one byte. Most are faster by way of a table where there is one
// channel, some even with a table for each.
enum ByTable { Never, OneChannel, EachChannel };

// dst = op(x, y)
template <int N = 64, class T, class Y, class Op>
inline StatusCode map(const Operands<T, Y>& o, const Op& op, ByTable byTable = OneChannel) {
  const auto y = source(o.layout, o.y);
  const bool looksUp = std::is_same_v<Y, Values<T>> && byTable >= (o.layout.channels == 1 ? OneChannel : EachChannel);
  const auto run = [&](RoiSizeL roi, Image<T> dst, Image<const T> x) { mapImage<N>(op, o.layout, roi, dst, x, y); };
  runOrLookUp(looksUp && ByteTable::isFast(), run, o.roi, o.dst, o.x, o.layout);
  return Ok;
}

// dst = 0, with no look at the sources
template <class T, class Y>
inline StatusCode clear(const Operands<T, Y>& o) {
  const int8_t alpha = o.layout.keepsAlpha ? Keep : Fill;
  const ChannelMap map{sizeof(T), 0, o.layout.channels, {Fill, Fill, Fill, alpha}};
  const T zero[4] = {};
  mapChannels(map, o.roi, o.dst, {nullptr, 0}, zero);
  return Ok;
}

// A type for the product of two T.
template <class T>
using Product =
    std::conditional_t<sizeof(T) == 1, uint16_t, std::conditional_t<std::is_signed_v<T>, int32_t, uint32_t>>;

// dst = exact(x, y) with a scale factor, where exact() takes lanes of W. No result is larger in magnitude than `most`.
template <class W, class T, class Y, class Exact>
inline StatusCode mapScaled(const Operands<T, Y>& o, int factor, uint32_t most, const Exact& exact) {
  if (factor > int(std::bit_width(most - 1))) return clear(o);  // at most one half is left of any result
  withScale<T>(factor, [&](auto scaled) {
    map(o, [=](auto x, auto y) { return widened<W>([=](auto x, auto y) { return scaled(exact(x, y)); }, x, y); });
  });
  return Ok;
}

}  // namespace olmi

// Exports of function(operands[, factor]) under all the names of a family:
//
//   EXPORT_ALL_TYPES(EXPORT_IMAGE, Sqr, square)    olmiSqr_8u_C1RSfs ... olmiSqr_32f_AC4IR
//   EXPORT_ALL_TYPES(EXPORT_IMAGES, Add, add)      olmiAdd_8u_C1RSfs ... olmiAdd_32f_AC4IR_L
//   EXPORT_ALL_TYPES(EXPORT_CONSTANTS, AddC, add)  olmiAddC_8u_C1RSfs ... olmiAddC_32f_AC4IR_L
//
// Names with a scale factor end in Sfs. The names of the parameters after the region follow that ending.

#define EXPORT_ALL_TYPES(FORMS, Family, function)          \
  FORMS(Family, function, 8u, uint8_t, Sfs, scaleFactor)   \
  FORMS(Family, function, 16u, uint16_t, Sfs, scaleFactor) \
  FORMS(Family, function, 16s, int16_t, Sfs, scaleFactor)  \
  FORMS(Family, function, 32f, float, )

#define EXPORT_IMAGE(...) EXPORT_LAYOUTS(EXPORT_IMAGE_OF, __VA_ARGS__)

#define EXPORT_IMAGES(...)                                      \
  EXPORT_LAYOUTS(EXPORT_IMAGES_OF, , int, RoiSize, __VA_ARGS__) \
  EXPORT_LAYOUTS(EXPORT_IMAGES_OF, _L, int64_t, RoiSizeL, __VA_ARGS__)

#define EXPORT_CONSTANTS(...)                                      \
  EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, , int, RoiSize, __VA_ARGS__) \
  EXPORT_LAYOUTS(EXPORT_CONSTANTS_OF, _L, int64_t, RoiSizeL, __VA_ARGS__)

#define EXPORT_INTS(...) __VA_OPT__(EXPORT_ONE_OR_TWO_INTS(__VA_ARGS__))
#define EXPORT_ONE_OR_TWO_INTS(name, ...) , int name __VA_OPT__(, int) __VA_ARGS__

#define EXPORT_IMAGE_OF(L, Family, function, type, T, Sfs, ...)                                  \
  StatusCode olmi##Family##_##type##_##L##R##Sfs(const T* src, int srcStep, T* dst, int dstStep, \
                                                 RoiSize roi EXPORT_INTS(__VA_ARGS__)) {         \
    return function(operand(L, roi, dst, dstStep, src, srcStep) __VA_OPT__(, ) __VA_ARGS__);     \
  }                                                                                              \
  EXPORT_IN_PLACE_OF(L, Family, function, type, T, Sfs, __VA_ARGS__)

#define EXPORT_IN_PLACE_OF(L, Family, function, type, T, Sfs, ...)                                                   \
  StatusCode olmi##Family##_##type##_##L##IR##Sfs(T* srcDst, int srcDstStep, RoiSize roi EXPORT_INTS(__VA_ARGS__)) { \
    return function(operand(L, roi, srcDst, srcDstStep, srcDst, srcDstStep) __VA_OPT__(, ) __VA_ARGS__);             \
  }

#define EXPORT_IMAGES_OF(L, _L, Step, Size, Family, function, type, T, Sfs, ...)                                 \
  StatusCode olmi##Family##_##type##_##L##R##Sfs##_L(const T* src1, Step src1Step, const T* src2, Step src2Step, \
                                                     T* dst, Step dstStep, Size roi EXPORT_INTS(__VA_ARGS__)) {  \
    const auto o = operands(L, roi, dst, dstStep, src2, src2Step, Image{src1, src1Step});                        \
    return o.nothingToDo ? Ok : function(o __VA_OPT__(, ) __VA_ARGS__);                                          \
  }                                                                                                              \
  StatusCode olmi##Family##_##type##_##L##IR##Sfs##_L(const T* src, Step srcStep, T* srcDst, Step srcDstStep,    \
                                                      Size roi EXPORT_INTS(__VA_ARGS__)) {                       \
    const auto o = operands(L, roi, srcDst, srcDstStep, Image{src, srcStep});                                    \
    return o.nothingToDo ? Ok : function(o __VA_OPT__(, ) __VA_ARGS__);                                          \
  }

#define EXPORT_CONSTANTS_OF(L, _L, Step, Size, Family, function, type, T, Sfs, ...)                                   \
  StatusCode olmi##Family##_##type##_##L##R##Sfs##_L(const T* src, Step srcStep, ValueArgument<T, L.channels> value,  \
                                                     T* dst, Step dstStep, Size roi EXPORT_INTS(__VA_ARGS__)) {       \
    const auto o = operands(L, roi, dst, dstStep, src, srcStep, values(value));                                       \
    return o.nothingToDo ? Ok : function(o __VA_OPT__(, ) __VA_ARGS__);                                               \
  }                                                                                                                   \
  StatusCode olmi##Family##_##type##_##L##IR##Sfs##_L(ValueArgument<T, L.channels> value, T* srcDst, Step srcDstStep, \
                                                      Size roi EXPORT_INTS(__VA_ARGS__)) {                            \
    const auto o = operands(L, roi, srcDst, srcDstStep, values(value));                                               \
    return o.nothingToDo ? Ok : function(o __VA_OPT__(, ) __VA_ARGS__);                                               \
  }

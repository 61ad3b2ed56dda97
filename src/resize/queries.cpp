// The queries of the resizes: the memory they need, and the parts of the source.
#include "resize/plan.h"

namespace olmi {
namespace {

// Tells a caller how many bytes a resize takes for its plan, its initialization and its work
// buffer, and which part of the source a tile of the destination needs. The plan's size comes
// first, from image sizes and modes alone. The other queries take a finished plan, let known()
// check it, and then read its two axes. Outputs are written after these checks have passed. The
// exported functions are thin wrappers from the macros at the end, which settle the data type and
// the width of the integers.
struct PlanSize {
  int64_t plan, initBuffer;
};

// The sizes are part of the interface: what a plan holds must fit them.
StatusCode planSize(RoiSizeL src, RoiSizeL dst, int dataType, int interpolation, bool antialiasing, PlanSize* size) {
  const int64_t w = roundUp(dst.width, 32), h = roundUp(dst.height, 32);
  const bool filters = interpolation == InterLinear || interpolation == InterCubic || interpolation == InterLanczos;
  // Linear needs a source of at least 2 pixels a side, cubic and Lanczos 4. The modes without a
  // filter get by with one.
  const int64_t smallest = !filters ? 1 : interpolation == InterLinear ? 2 : 4;
  if (interpolation == 0 || (dataType == DataType64f && (antialiasing || interpolation != InterLinear)))
    return ErrNotSupported;
  if (StatusCode error = atLeast(src, smallest)) return error;
  if (interpolation == InterSuper && (src.width < dst.width || src.height < dst.height)) return ErrSize;

  // Each branch adds to these fixed parts, except that 64f replaces the plan's. Nearest to 100 x
  // 50 has w = 128 and h = 64, so the plan takes 296 + 4 * 192 = 1064 bytes and the buffer stays
  // at 64.
  int64_t plan = 232 + 64, initBuffer = 64;
  if (dataType == DataType64f) {
    plan = 192 + 64 + 12 * (w + h);
  } else if (antialiasing && filters) {
    const int lobes = interpolation == InterLinear ? 1 : interpolation == InterCubic ? 2 : 3;
    // Room for the taps of one position. Only a shrinking axis widens the filter: linear from 100
    // to 40 has ratio 2.5 and gets 2 * ceil(5) = 10, while any enlargement keeps 2 * lobes. Width
    // and height are judged separately.
    const auto taps = [=](int64_t from, int64_t to) {
      const double ratio = double(from) / double(to);
      return ratio > 1 ? 2 * int64_t(std::ceil(2 * lobes * ratio)) : 2 * lobes;
    };
    plan += 4 * (w + h) + roundUp(4 * dst.width * taps(src.width, dst.width), 32) +
            roundUp(4 * dst.height * taps(src.height, dst.height), 32);
    if (interpolation == InterLinear && src.width <= dst.width) plan += roundUp(4 * dst.width, 32);
    initBuffer += 8 * (w + h);
  } else if (interpolation == InterNearest) {
    plan += 4 * (w + h);
  } else if (interpolation == InterLinear) {
    plan += 8 * (w + h);
  } else if (interpolation == InterSuper) {
    const int64_t x = coverage(src.width, dst.width), y = coverage(src.height, dst.height);
    plan += 4 * (roundUp(x, 32) + x + y + roundUp(y, 32));
  } else {
    const int taps = interpolation == InterCubic ? 4 : 6, more = interpolation == InterCubic ? 96 : 160;
    // The padding is added before rounding: cubic to a width of 100 counts 4 * 100 + 96 = 496,
    // rounded up to 512 values of 4 bytes.
    plan += 4 * (w + h) + 4 * (roundUp(taps * dst.width + more, 32) + roundUp(taps * dst.height + more, 32));
    initBuffer += 4 * (w + h);
  }
  *size = {plan, initBuffer};
  // Asking for antialiasing in a mode without filters is no error: the sizes are already set, and
  // the status merely tells that the wish has no effect.
  return antialiasing && !filters ? WarnNoAntialiasing : Ok;
}

// Int is deduced from the output pointers and also selects the checks: 32-bit callers get an
// overflow test, 64-bit callers a test of the data type.
template <class Int, class Size>
StatusCode getSize(Size srcSize, Size dstSize, int dataType, int interpolation, bool antialiasing, Int* plan,
                   Int* initBuffer) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  if (StatusCode status = firstError(pointers(plan, initBuffer), sizes(src, dst), interpolations(interpolation)))
    return status;
  // Only here does the data type come from the caller at run time; the 32-bit functions have it
  // fixed by their macro. 64f passes with linear alone.
  if (sizeof(Int) == 8) {
    const bool goes = dataType == DataType64f ? interpolation == InterLinear : commonTypes(dataType) == Ok;
    if (StatusCode error = firstError(goes ? Ok : ErrDataType, plannable(src, dst))) return error;
  }
  PlanSize bytes;
  const StatusCode status = planSize(src, dst, dataType, interpolation, antialiasing, &bytes);
  // Negative statuses end the query with both outputs untouched. A warning goes on, so that the
  // sizes are stored along with it.
  if (status < 0) return status;
  // The larger of the two decides, so either both sizes are written or neither. The highest int
  // itself counts as overflow too.
  if (sizeof(Int) == 4 && std::max(bytes.plan, bytes.initBuffer) >= highest<int32_t>) return ErrSizeOverflow;
  *plan = Int(bytes.plan), *initBuffer = Int(bytes.initBuffer);
  return status;
}

// Int tells the functions with 32-bit from those with 64-bit sizes. Those for 64f want a plan for 64f.
template <class Int>
StatusCode known(const ResizePlan* block, int dataType) {
  // This reads the plan, so callers must have checked the pointer before.
  const ResizePlan& plan = planIn(block);
  return plan.tag == planTag<Int> && (dataType != DataType64f || plan.weightCode == DataType64f) ? Ok : ErrPlanMismatch;
}

// Bytes of working memory for one tile. The plan must have passed known(), and the branches follow
// its weights and interpolation.
int64_t bufferBytes(const ResizePlan& plan, RoiSizeL tile, int64_t channels) {
  const ResizeAxis &x = plan.x, &y = plan.y;
  // A tile larger than the destination costs no more than the whole destination.
  const int64_t w = std::min(tile.width, x.dstLength), h = std::min(tile.height, y.dstLength);
  // For 100 x 50 with 3 channels: 2 * 100 + 32 = 232 rounds up to 256, so 64 + 8 * 3 * 256 + 4 *
  // (128 + 64) = 6976 bytes.
  if (plan.weightCode == DataType64f)
    return 64 + 8 * channels * roundUp(2 * w + 32, 32) + 4 * (roundUp(w, 32) + roundUp(h, 32));
  int64_t bytes = 64 + roundUp(4 * w, 32) + roundUp(4 * h, 32);
  if (plan.interpolation == InterNearest) return bytes;
  if (plan.interpolation == InterSuper) {
    // The estimate in single precision is part of the size; it falls short for very long rows.
    const auto estimate = int64_t(float(x.srcReduced) * float(w) / float(x.dstReduced) + 3);
    // The integer quotient is a lower bound for the estimate, and no row exceeds the source. With
    // 5 source pixels for 2 and w = 20, the estimate is 53 and the bound 52, so 53 columns count,
    // if the source has them.
    const int64_t columns = std::min(std::max(estimate, w * x.srcReduced / x.dstReduced + 2), x.srcLength);
    return bytes + 32 + std::min(y.dstReduced, tile.height) * (4 * channels * roundUp(columns, 32) + 8);
  }
  const int64_t row = roundUp(4 * channels * w, 32);
  // One row of the tile's width for each vertical tap.
  bytes += y.taps * row;
  if (plan.interpolation == InterAntialiasing) {
    bytes += roundUp(8 * y.taps + 8, 32) + row;
    for (const ResizeAxis& axis : {x, y}) {
      // In short sources a position may leave on both sides. It counts twice then.
      const auto leaving = [&](bool beforeInMemory, bool afterInMemory) {
        // A side that isn't in memory excludes the positions whose taps reach past it. The whole
        // destination is counted, not the tile, so this part is the same for every tile of a plan.
        const Span inside = insideSource(axis.as<float>(), 0, axis.dstLength, beforeInMemory, afterInMemory);
        return axis.dstLength - (inside.end - inside.begin);
      };
      // Each leaving position takes 8 bytes a tap: 3 of them with 10 taps make 240, rounded up to
      // 256. The two sides are rounded separately.
      bytes += roundUp(8 * leaving(false, true) * axis.taps, 32) + roundUp(8 * leaving(true, false) * axis.taps, 32);
    }
  }
  return bytes;
}

template <class Int, class Size>
StatusCode getBufferSize(const ResizePlan* block, Size dstSize, uint32_t channels, Int* bufferSize, int dataType) {
  const RoiSizeL tile = wide(dstSize);
  if (StatusCode status = firstError(pointers(block, bufferSize), nonZero(tile))) return status;
  // The tag has to match before bufferBytes() may rely on the plan's fields.
  if (StatusCode error = firstError(known<Int>(block, dataType), channelCount(int(channels)), size(tile))) return error;
  const int64_t bytes = bufferBytes(planIn(block), tile, channels);
  if (sizeof(Int) == 4 && bytes >= highest<int32_t>) return ErrSizeOverflow;
  *bufferSize = Int(bytes);
  // The size is stored by now, so a caller has it even when the tile reaches beyond the
  // destination and the status says so.
  return planIn(block).clips(tile);
}

template <class Int>
StatusCode getBorderSize(const ResizePlan* block, ResizeBorderSize* borderSize, int dataType) {
  if (StatusCode error = pointers(block, borderSize)) return error;
  if (StatusCode error = known<Int>(block, dataType)) return error;
  // Halves round down, so 4 taps give 2 pixels and 6 give 3. srcLength() counts on this: what it
  // leaves out at the end of a tile is just taps / 2 pixels.
  const int x = int(planIn(block).x.taps / 2), y = int(planIn(block).y.taps / 2);
  *borderSize = {x, y, x, y};
  return Ok;
}

template <class Int, class Point>
StatusCode getSrcOffset(const ResizePlan* block, Point dstOffset, Point* srcOffset, int dataType) {
  if (StatusCode error = pointers(block, srcOffset)) return error;
  const ResizePlan& plan = planIn(block);
  // The offset is checked against the plan before it is used to look up a source position.
  if (StatusCode error = firstError(known<Int>(block, dataType), plan.holds(wide(dstOffset)))) return error;
  *srcOffset = {Int(plan.srcOffset(plan.x, dstOffset.x)), Int(plan.srcOffset(plan.y, dstOffset.y))};
  return Ok;
}

// The length of a tile's source, without the border. Where the tile ends with the destination, it ends with the source.
int64_t srcLength(const ResizePlan& plan, const ResizeAxis& axis, int64_t offset, int64_t length) {
  // The end is cut to the destination, so a length that is too large acts like one that just fits.
  const int64_t begin = plan.srcOffset(axis, offset), end = offset + std::min(length, axis.dstLength - offset);
  if (end == axis.dstLength) return axis.srcLength - begin;
  // Rounds up, since a source pixel covered in part is needed as a whole: with 5 source pixels for
  // 2, end = 3 gives (15 + 1) / 2 = 8 for the exact 7.5.
  if (plan.interpolation == InterSuper) return (end * axis.srcReduced + axis.dstReduced - 1) / axis.dstReduced - begin;
  // Of the last position's taps, (taps - 1) / 2 + 1 belong to the tile, and the other taps / 2 to
  // the border. For 4 taps that is 2 and 2.
  return axis.first[end - 1] + (axis.taps - 1) / 2 + 1 - begin;
}

template <class Int, class Point, class Size>
StatusCode getSrcRoi(const ResizePlan* block, Point dstOffset, Size dstSize, Point* srcOffset, Size* srcSize,
                     int dataType) {
  if (StatusCode error = firstError(pointers(block, srcOffset, srcSize), size(wide(dstSize)))) return error;
  // This also checks the plan and the offset, so it must come before the plan is read below. If it
  // fails, neither output is written.
  if (StatusCode error = getSrcOffset<Int>(block, dstOffset, srcOffset, dataType)) return error;
  const ResizePlan& plan = planIn(block);
  *srcSize = {Int(srcLength(plan, plan.x, dstOffset.x, dstSize.width)),
              Int(srcLength(plan, plan.y, dstOffset.y, dstSize.height))};
  return plan.clips(wide(dstSize));
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Int has to be named for three of the calls, as none of their arguments reveals it.
// getBufferSize() deduces it from bufferSize.
#define EXPORT_QUERIES(suffix, dataType, Int, Point, Size)                                                         \
  StatusCode olmiResizeGetBufferSize_##suffix(const ResizePlan* plan, Size dstSize, uint32_t channels,             \
                                              Int* bufferSize) {                                                   \
    return getBufferSize(plan, dstSize, channels, bufferSize, dataType);                                           \
  }                                                                                                                \
  StatusCode olmiResizeGetBorderSize_##suffix(const ResizePlan* plan, ResizeBorderSize* borderSize) {              \
    return getBorderSize<Int>(plan, borderSize, dataType);                                                         \
  }                                                                                                                \
  StatusCode olmiResizeGetSrcOffset_##suffix(const ResizePlan* plan, Point dstOffset, Point* srcOffset) {          \
    return getSrcOffset<Int>(plan, dstOffset, srcOffset, dataType);                                                \
  }                                                                                                                \
  StatusCode olmiResizeGetSrcRoi_##suffix(const ResizePlan* plan, Point dstOffset, Size dstSize, Point* srcOffset, \
                                          Size* srcSize) {                                                         \
    return getSrcRoi<Int>(plan, dstOffset, dstSize, srcOffset, srcSize, dataType);                                 \
  }
#define EXPORT_TYPE(type, dataType)                                                                               \
  StatusCode olmiResizeGetSize_##type(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, \
                                      int* planSize, int* initBufferSize) {                                       \
    return getSize(srcSize, dstSize, dataType, interpolation, antialiasing != 0, planSize, initBufferSize);       \
  }                                                                                                               \
  EXPORT_QUERIES(type, dataType, int, PixelPoint, RoiSize)

// The first four types give equal answers for equal arguments, because the queries single out 64f
// alone.
EXPORT_TYPE(8u, DataType8u)
EXPORT_TYPE(16u, DataType16u)
EXPORT_TYPE(16s, DataType16s)
EXPORT_TYPE(32f, DataType32f)
EXPORT_TYPE(64f, DataType64f)

StatusCode olmiResizeGetSize_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, int interpolation,
                               uint32_t antialiasing, int64_t* planSize, int64_t* initBufferSize) {
  return getSize(srcSize, dstSize, dataType, interpolation, antialiasing != 0, planSize, initBufferSize);
}
// The functions for long sizes serve all data types, so 0 is passed, and known() then compares
// just the tag.
EXPORT_QUERIES(L, 0, int64_t, PixelPointL, RoiSizeL)

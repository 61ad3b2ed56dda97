// Copies with a border, and borders around images in place.
#include <olmi/border.h>

#include "core/border.h"
#include "core/exports.h"

namespace olmi {

// Copies an image into a region and makes a border around it, or adds the border around an image
// that already lies in its region. endless() packs the typed image, its layout, element size, step
// in bytes and border value into one untyped EndlessImage. The exported functions, made by macros
// for the types and layouts, hand that to copyBorder or addBorder, which check the arguments and
// leave the pixels to copyRegion. Both tell it where the region begins as seen from the image:
// left pixels before and top rows above the first pixel.
template <class T, class Roi>
static EndlessImage endless(int kind, Layout layout, T* first, int64_t step, Roi size, const void* value = nullptr) {
  return {kind, layout, sizeof(T), inBytes(Image<const T>{first, step}), wide(size), value};
}

// The image lies inside the region, `top` rows and `left` pixels from its first pixel.
static StatusCode fits(RoiSizeL image, RoiSizeL roi, int64_t top, int64_t left) {
  // The test uses the difference of the sizes because a sum such as left + image.width could
  // overflow for a huge left. With an image 10 wide in a region of 16, left may be 0 to 6. In a
  // region of 8 the difference is -2, so even left = 0 is refused.
  if (size(image) || size(roi) || top < 0 || left < 0) return ErrSize;
  return left > roi.width - image.width || top > roi.height - image.height ? ErrSize : Ok;
}

// Here src.image points at the image inside the region, so the memory before it, top rows up and
// left pixels back, must belong to the caller's buffer too.
static StatusCode addBorder(const EndlessImage& src, RoiSizeL roi, int64_t top, int64_t left) {
  const Image<const uint8_t> image = src.image;
  if (StatusCode error = firstError(pointers(image.first), steps(image.step), fits(src.size, roi, top, left)))
    return error;
  // The step back is counted in bytes: two pixels of three 16-bit channels are 2 * 3 * 2 = 12. The
  // checks above must come first, since a negative top or left would move the pointer into the
  // image.
  const uint8_t* first = image.row(-top) - left * src.layout.channels * src.elementBytes;
  // Casting const away is allowed because the pixels came in as writable: the IR functions take a
  // T*, and copyBorder puts its own destination into src first.
  copyRegion({const_cast<uint8_t*>(first), image.step}, roi, src, -left, -top);
  return Ok;
}

static StatusCode copyBorder(EndlessImage src, void* dst, int64_t dstStep, RoiSizeL roi, int64_t top, int64_t left) {
  const Image<uint8_t> to{static_cast<uint8_t*>(dst), dstStep};
  // With equal pointers dst means the first pixel of the image, not of the region, and the border
  // goes in front of it. A constant border is not treated so: its region begins at dst even then.
  // Two null pointers also count as equal and are left to the checks in addBorder.
  const bool inPlace = src.image.first == to.first && src.kind != BorderConst;
  const StatusCode value = src.kind == BorderConst ? pointers(src.value) : Ok;
  // In place the source's step doesn't count; only the wrapped border looks at it nevertheless.
  if (!inPlace || src.kind == BorderWrap)
    if (StatusCode error = firstError(pointers(src.image.first, dst), steps(src.image.step, dstStep),
                                      fits(src.size, roi, top, left), value))
      return error;
  if (inPlace) {
    // From here the rows are found with dstStep. This holds for the wrapped border as well,
    // although its source step was checked.
    src.image = to;
    return addBorder(src, roi, top, left);
  }
  // Column comes before row here, unlike in this function's own parameters. With top 1 and left 2
  // the region begins at column -2, row -1 of the image.
  copyRegion(to, roi, src, -left, -top);
  return Ok;
}

}  // namespace olmi

using namespace olmi;

// `Int` is the type of steps and borders, `suffix` the end of the name.
#define COPY(L, name, kind, type, T, suffix, Int, Roi)                                                          \
  StatusCode olmiCopy##name##Border_##type##_##L##R##suffix(const T* src, Int srcStep, Roi srcRoi, T* dst,      \
                                                            Int dstStep, Roi dstRoi, Int top, Int left) {       \
    return copyBorder(endless(kind, L, src, srcStep, srcRoi), dst, dstStep, wide(dstRoi), top, left);           \
  }                                                                                                             \
  StatusCode olmiCopy##name##Border_##type##_##L##IR##suffix(T* srcDst, Int srcDstStep, Roi srcRoi, Roi dstRoi, \
                                                             Int top, Int left) {                               \
    return addBorder(endless(kind, L, srcDst, srcDstStep, srcRoi), wide(dstRoi), top, left);                    \
  }
#define COPY_CONST(L, type, T, suffix, Int, Roi)                                                                      \
  StatusCode olmiCopyConstBorder_##type##_##L##R##suffix(const T* src, Int srcStep, Roi srcRoi, T* dst, Int dstStep,  \
                                                         Roi dstRoi, Int top, Int left,                               \
                                                         ValueArgument<T, L.channels> value) {                        \
    return copyBorder(endless(BorderConst, L, src, srcStep, srcRoi, arrayOf(value)), dst, dstStep, wide(dstRoi), top, \
                      left);                                                                                          \
  }
// The value is checked before the image here, whereas copyBorder names it last.
#define ADD_CONST(L, type, T)                                                                                        \
  StatusCode olmiCopyConstBorder_##type##_##L##IR_L(T* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, \
                                                    int64_t top, int64_t left, ValueArgument<T, L.channels> value) { \
    if (StatusCode error = pointers(arrayOf(value))) return error;                                                   \
    return addBorder(endless(BorderConst, L, srcDst, srcDstStep, srcRoi, arrayOf(value)), dstRoi, top, left);        \
  }

#define BORDER(L, name, kind, type, T)         \
  COPY(L, name, kind, type, T, , int, RoiSize) \
  COPY(L, name, kind, type, T, _L, int64_t, RoiSizeL)
// The in-place form is made with 64-bit steps and sizes alone, so ADD_CONST has no line for int.
#define CONST_BORDER(L, type, T)         \
  COPY_CONST(L, type, T, , int, RoiSize) \
  COPY_CONST(L, type, T, _L, int64_t, RoiSizeL) ADD_CONST(L, type, T)

// The wrapped border is not part of this list; it is made separately below, for C1 of two types.
#define BORDERS(type, T)                                      \
  EXPORT_LAYOUTS(BORDER, Replicate, BorderReplicate, type, T) \
  EXPORT_C1_C3_C4(BORDER, Mirror, BorderMirror, type, T)      \
  EXPORT_LAYOUTS(CONST_BORDER, type, T)

BORDERS(8u, uint8_t)
BORDERS(16u, uint16_t)
BORDERS(16s, int16_t)
BORDERS(32s, int32_t)
BORDERS(32f, float)
BORDER(C1, Wrap, BorderWrap, 32s, int32_t)
BORDER(C1, Wrap, BorderWrap, 32f, float)

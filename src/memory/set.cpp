// Set: every pixel of a region gets one value.
#include <olmi/memory.h>

#include "core/channels.h"
#include "core/exports.h"
#include "core/fill.h"
#include "core/masks.h"

namespace olmi {

// Fills a region with one pixel value: in whole pixels, in some channels, or only where a mask
// chooses. The exported functions turn their value into an array and call set, setChannels or
// setMasked, which return an error before anything is written. From set, layouts that keep alpha
// go on to setChannels, the others to fillRegion. Element sizes are passed as byte counts, so only
// the masked path is a template.
static StatusCode setChannels(const void* value, void* dst, int64_t dstStep, RoiSizeL roi, ChannelMap map) {
  if (StatusCode error = firstError(pointers(dst, value), size(roi))) return error;
  // There is no source image, hence the null one: what is written comes from `value` alone.
  mapChannels(map, roi, {dst, dstStep}, {nullptr, 0}, value);
  return Ok;
}

static StatusCode set(Layout layout, int elementBytes, const void* value, void* dst, int64_t dstStep, RoiSizeL roi) {
  // Three elements of each four are filled and the fourth keeps what it had. setChannels makes its
  // own checks, so none come before.
  if (layout.keepsAlpha) return setChannels(value, dst, dstStep, roi, {elementBytes, 0, 4, {Fill, Fill, Fill, Keep}});
  if (StatusCode error = firstError(pointers(dst, value), size(roi))) return error;
  const int pixelBytes = layout.channels * elementBytes;
  // The last argument depends on the pixel size alone: four floats are 16 bytes and give 512 KiB,
  // three are 12 and give 6 MiB.
  fillRegion({dst, dstStep}, roi, value, pixelBytes, pixelBytes == 16 ? 512 * KiB : 6 * MiB);
  return Ok;
}

template <class T>
static StatusCode setMasked(Layout layout, const T* value, Image<T> dst, RoiSizeL roi, Image<const uint8_t> mask) {
  // The mask is needed as much as dst, so a null one is refused too.
  if (StatusCode error = firstError(pointers(dst.first, mask.first, value), size(roi))) return error;
  writeChosen(layout, roi, dst, Constant(layout, value), mask);
  return Ok;
}

}  // namespace olmi

using namespace olmi;

// The type of `value` depends on the channel count; arrayOf turns it into the pointer that set
// expects.
#define SET(L, type, T)                                                                                      \
  StatusCode olmiSet_##type##_##L##R(ValueArgument<T, L.channels> value, T* dst, int dstStep, RoiSize roi) { \
    return set(L, sizeof(T), arrayOf(value), dst, dstStep, wide(roi));                                       \
  }
// These set some channels only, or some pixels only. The last arguments say for each channel what it gets.
#define SET_CHANNELS(form, type, T, channels, ...)                                                        \
  StatusCode olmiSet_##type##_##form##R(T value, T* dst, int dstStep, RoiSize roi) {                      \
    return setChannels(arrayOf(value), dst, dstStep, wide(roi), {sizeof(T), 0, channels, {__VA_ARGS__}}); \
  }
// The mask has a step of its own, apart from that of dst.
#define SET_MASKED(L, type, T)                                                                              \
  StatusCode olmiSet_##type##_##L##MR(ValueArgument<T, L.channels> value, T* dst, int dstStep, RoiSize roi, \
                                      const uint8_t* mask, int maskStep) {                                  \
    return setMasked(L, arrayOf(value), Image<T>{dst, dstStep}, wide(roi), {mask, maskStep});               \
  }

// C3C and C4C fill the element that dst points at and then every third or fourth one. With dst + 1
// that is the second channel.
#define SETS(type, T)                                   \
  EXPORT_LAYOUTS(SET, type, T)                          \
  SET_CHANNELS(C3C, type, T, 3, Fill, Keep, Keep)       \
  SET_CHANNELS(C4C, type, T, 4, Fill, Keep, Keep, Keep) \
  EXPORT_LAYOUTS(SET_MASKED, type, T)

SETS(8u, uint8_t)
SETS(16u, uint16_t)
SETS(16s, int16_t)
SETS(32s, int32_t)
SETS(32f, float)

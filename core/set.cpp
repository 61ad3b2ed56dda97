// Set: every pixel of a region gets one value.
#include <olmi/memory.h>

#include "core/channels.h"
#include "core/fill.h"

namespace olmi {

// Takes a pixel as one run of bytes, so it needs no channel map. A failed check returns before
// anything is written.
static StatusCode set(const void* value, void* dst, int64_t dstStep, RoiSizeL roi, int pixelBytes) {
  if (StatusCode error = firstError(pointers(dst, value), size(roi))) return error;
  // Only four channels of 4 bytes make 16, so C4 of 32s and 32f pass 512 KiB and all other forms 6
  // MiB; C3 of 16u, for instance, has 3 * 2 = 6 bytes.
  fillRegion({dst, dstStep}, roi, value, pixelBytes, pixelBytes == 16 ? 512 * KiB : 6 * MiB);
  return Ok;
}

static StatusCode setChannels(const void* value, void* dst, int64_t dstStep, RoiSizeL roi, ChannelMap map) {
  if (StatusCode error = firstError(pointers(dst, value), size(roi))) return error;
  // The source is null with step 0, as the maps made below hold nothing but Fill and Keep.
  mapChannels(map, roi, {dst, dstStep}, {nullptr, 0}, value);
  return Ok;
}

static StatusCode setMasked(const void* value, void* dst, int64_t dstStep, RoiSizeL roi, const uint8_t* mask,
                            int64_t maskStep, ChannelMap map) {
  // The mask is checked along with the other pointers, before any work.
  if (StatusCode error = firstError(pointers(dst, mask, value), size(roi))) return error;
  mapChannels(map, roi, {dst, dstStep}, {nullptr, 0}, value, {mask, maskStep});
  return Ok;
}

}  // namespace olmi

using namespace olmi;

// One value comes as itself, a value for each channel by pointer.
#define SET(type, T, form, Value, pixel, channels)                                       \
  StatusCode olmiSet_##type##_##form##R(Value value, T* dst, int dstStep, RoiSize roi) { \
    return set(pixel, dst, dstStep, wide(roi), channels * sizeof(T));                    \
  }
// The trailing arguments tell channel by channel what happens, so there must be as many as
// `channels`. `&value` points to the parameter itself and is valid only during the call.
#define SET_CHANNELS(type, T, form, Value, pixel, channels, ...)                                 \
  StatusCode olmiSet_##type##_##form##R(Value value, T* dst, int dstStep, RoiSize roi) {         \
    return setChannels(pixel, dst, dstStep, wide(roi), {sizeof(T), 0, channels, {__VA_ARGS__}}); \
  }
#define SET_MASKED(type, T, form, Value, pixel, channels, ...)                                                 \
  StatusCode olmiSet_##type##_##form##MR(Value value, T* dst, int dstStep, RoiSize roi, const uint8_t* mask,   \
                                         int maskStep) {                                                       \
    return setMasked(pixel, dst, dstStep, wide(roi), mask, maskStep, {sizeof(T), 0, channels, {__VA_ARGS__}}); \
  }

// AC4 keeps its fourth channel. C3C and C4C fill just the first, so a single T is enough for them.
#define SETS(type, T)                                                    \
  SET(type, T, C1, T, &value, 1)                                         \
  SET(type, T, C3, const T*, value, 3)                                   \
  SET(type, T, C4, const T*, value, 4)                                   \
  SET_CHANNELS(type, T, AC4, const T*, value, 4, Fill, Fill, Fill, Keep) \
  SET_CHANNELS(type, T, C3C, T, &value, 3, Fill, Keep, Keep)             \
  SET_CHANNELS(type, T, C4C, T, &value, 4, Fill, Keep, Keep, Keep)       \
  SET_MASKED(type, T, C1, T, &value, 1, Fill)                            \
  SET_MASKED(type, T, C3, const T*, value, 3, Fill, Fill, Fill)          \
  SET_MASKED(type, T, C4, const T*, value, 4, Fill, Fill, Fill, Fill)    \
  SET_MASKED(type, T, AC4, const T*, value, 4, Fill, Fill, Fill, Keep)

// Each line defines ten functions, here olmiSet_8u_C1R to olmiSet_8u_AC4MR. The first argument
// only goes into the names; the second decides the element size.
SETS(8u, uint8_t)
SETS(16u, uint16_t)
SETS(16s, int16_t)
SETS(32s, int32_t)
SETS(32f, float)

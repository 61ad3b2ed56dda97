// SwapChannels: the channels of every pixel in another order.
#include <olmi/copy.h>

#include <limits>

#include "core/channels.h"

namespace olmi {
namespace {

// Pixels have `from` channels and get `to`. The order's first `entries` numbers count, each from 0 to `last`.
struct Form {
  // Fewer entries than `to` leave the remaining channels of the destination untouched, as in the
  // AC4 form with 3 entries for 4 channels.
  int elementBytes, from, to, entries, last;
};
// As `last`, this leaves only the test for negative entries.
constexpr int any = std::numeric_limits<int>::max();

// Tests the pointer itself, because the arguments of firstError are evaluated before one of them
// is chosen, even when pointers() has looked at the order too. Entries past form.entries are never
// read.
StatusCode entries(const int* order, const Form& form) {
  if (!order) return ErrNullPointer;
  for (int c = 0; c < form.entries; c++)
    if (order[c] < 0 || order[c] > form.last) return ErrChannelOrder;
  return Ok;
}

// Only zero is refused; negative steps pass.
StatusCode notZero(int64_t srcStep, int64_t dstStep) { return srcStep && dstStep ? Ok : ErrStep; }

// The first entry beyond the source's channels stands for the fill value, those after it leave their channel alone.
StatusCode swap(Image<const void> src, Image<void> dst, RoiSizeL roi, const int* order, const Form& form,
                const void* fill) {
  // Starts with every channel left alone, so the loop needs to set only those that get a value.
  ChannelMap map{form.elementBytes, form.from, form.to, {Keep, Keep, Keep, Keep}};
  // With 3 source channels, the order {2, 1, 0, 3} gives {2, 1, 0, Fill}, while {2, 1, 0, 4}
  // leaves the fourth channel as it was.
  for (int c = 0; c < form.entries; c++)
    if (order[c] <= form.from) map.source[c] = order[c] < form.from ? order[c] : Fill;
  mapChannels(map, roi, dst, src, fill);
  return Ok;
}

// The forms differ in what they check first.
StatusCode swapStepsFirst(const void* src, int64_t srcStep, void* dst, int64_t dstStep, RoiSizeL roi, const int* order,
                          Form form) {
  // A zero step is reported ahead of a bad size, and a null order only after both.
  if (StatusCode error = firstError(pointers(src, dst), notZero(srcStep, dstStep), size(roi), entries(order, form)))
    return error;
  // No fill value is needed as long as the form's `last` is below its `from`, for then no entry
  // can select Fill.
  return swap({src, srcStep}, {dst, dstStep}, roi, order, form, nullptr);
}

StatusCode swapSizeFirst(const void* src, int64_t srcStep, void* dst, int64_t dstStep, RoiSizeL roi, const int* order,
                         Form form, const void* fill = nullptr) {
  // Here a null order counts among the pointers, and the size comes before the steps.
  if (StatusCode error =
          firstError(pointers(src, dst, order), size(roi), notZero(srcStep, dstStep), entries(order, form)))
    return error;
  // A form whose `last` reaches `from` must come with a fill value, since its entries can select
  // Fill.
  return swap({src, srcStep}, {dst, dstStep}, roi, order, form, fill);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The trailing arguments complete the Form after the element size: from, to, entries and last.
#define SWAP(form, type, T, run, ...)                                                                         \
  StatusCode olmiSwapChannels_##type##_##form##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                 const int* order) {                                          \
    return run(src, srcStep, dst, dstStep, wide(roi), order, {sizeof(T), __VA_ARGS__});                       \
  }

// C4C3 reads three entries, each of which may name any of the four source channels. C3C4 alone has
// no upper limit and passes a fill, repeated once for each destination channel. The C3 forms stand
// apart below, since 8u takes its checks in another order than the other types.
#define SWAPS(type, T)                                                                                    \
  SWAP(AC4, type, T, swapStepsFirst, 4, 4, 3, 2)                                                          \
  SWAP(C4, type, T, swapStepsFirst, 4, 4, 4, 3)                                                           \
  SWAP(C4C3, type, T, swapSizeFirst, 4, 3, 3, 3)                                                          \
  StatusCode olmiSwapChannels_##type##_C3C4R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                             const int* order, T fill) {                                  \
    const T fills[] = {fill, fill, fill, fill};                                                           \
    return swapSizeFirst(src, srcStep, dst, dstStep, wide(roi), order, {sizeof(T), 3, 4, 4, any}, fills); \
  }

SWAPS(8u, uint8_t)
SWAPS(16u, uint16_t)
SWAPS(16s, int16_t)
SWAPS(32s, int32_t)
SWAPS(32f, float)

SWAP(C3, 16u, uint16_t, swapStepsFirst, 3, 3, 3, 2)
SWAP(C3, 16s, int16_t, swapStepsFirst, 3, 3, 3, 2)
SWAP(C3, 32s, int32_t, swapStepsFirst, 3, 3, 3, 2)
SWAP(C3, 32f, float, swapStepsFirst, 3, 3, 3, 2)

StatusCode olmiSwapChannels_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi,
                                   const int* order) {
  // One image has one step: the destination's.
  const int step = src == dst && srcStep ? dstStep : srcStep;
  // A source step of zero isn't replaced by the destination's, so it still ends in ErrStep even
  // when both pointers are the same.
  return swapSizeFirst(src, step, dst, dstStep, wide(roi), order, {1, 3, 3, 3, 2});
}

// Unlike the form with two images above, this one tests the step before the size.
StatusCode olmiSwapChannels_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const int* order) {
  return swapStepsFirst(srcDst, srcDstStep, srcDst, srcDstStep, wide(roi), order, {1, 3, 3, 3, 2});
}

StatusCode olmiSwapChannels_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const int* order) {
  // Without this test a null order would be noticed only after the step and the size.
  if (StatusCode error = pointers(order)) return error;
  return swapStepsFirst(srcDst, srcDstStep, srcDst, srcDstStep, wide(roi), order, {1, 4, 4, 4, 3});
}

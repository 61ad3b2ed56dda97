/* Moving pixels: between images, layouts and planes. Values are never changed, whatever their type. */
#ifndef OLMI_COPY_H
#define OLMI_COPY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Copies the region into another image.
   C1, C3, C4: whole pixels.
   AC4: three of four channels; the destination's fourth, alpha, isn't touched. AC4C3 drops it, C3AC4 keeps it.
   C1C3, C1C4, C3C1, C4C1, C3C, C4C: one channel; the pointer to an image of several channels points to the chosen
   channel of the first pixel. Other channels aren't touched. The images of these forms and of AC4 and C3AC4 may
   overlap: each row is copied from left to right. Images of other forms, and all that are copied through a mask, must
   not overlap, unless they are one and the same.
   MR: only pixels whose byte in the mask isn't 0.
   C3P3, C4P4: splits pixels into planes, which have one step in common; P3C3, P4C4: merges planes.
   Checks: pointers, those in an array included, then the size. Steps may be anything, also 0 or negative. */
OLMI_API StatusCode olmiCopy_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* A row takes width times channels elements, so 100 pixels of three bytes are 300 bytes, and the
   step leads in bytes from one row to the next. As steps aren't checked, one that is too short
   goes unreported. A srcStep of 0 reads the same row each time and so fills dst with copies of it.
   A negative one, with src at the last row, turns the picture upside down. */
OLMI_API StatusCode olmiCopy_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* The _L forms differ from the others only in their 64-bit steps and their RoiSizeL. */
OLMI_API StatusCode olmiCopy_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiCopy_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiCopy_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi);
/* The type sets the size of an element, not the unit of the step: 100 pixels of C3 are 300
   elements here but 600 bytes, so the step must be at least 600 if rows aren't to overlap. */
OLMI_API StatusCode olmiCopy_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C1R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiCopy_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, RoiSizeL roi);
/* An int step ends at 2147483647 bytes. Here a pixel has 16 bytes, so a row of 134217728 pixels
   takes 2147483648, one more than fits. Such rows need this form. */
OLMI_API StatusCode olmiCopy_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, RoiSizeL roi);
/* With a source pixel of (10, 20, 30, 40) and a destination pixel of (1, 2, 3, 200), the result is
   (10, 20, 30, 200), where C4 would make the last value 40. In fresh memory the fourth channel
   stays undefined until something else writes it. */
OLMI_API StatusCode olmiCopy_8u_AC4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiCopy_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* The two rows differ in length: 100 pixels are 400 bytes in src and 300 in dst. A step taken over
   from the source still works, but leaves a gap after each row. */
OLMI_API StatusCode olmiCopy_8u_AC4C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* Nothing gives the new pixels an alpha, so a fresh destination must have it filled separately,
   for example from a plane with C1C4R and a pointer of dst + 3. */
OLMI_API StatusCode olmiCopy_8u_C3AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* With dst + 1 as the pointer, a source value of 7 turns the pixel (1, 2, 3) into (1, 7, 3). To
   set all channels to the same value, use Dup. */
OLMI_API StatusCode olmiCopy_8u_C1C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_8u_C1C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* With src + 2 this reads bytes 2, 5, 8 and so on, which is channel 2 of each pixel. The step
   stays that of the whole image, as the offset is the same in every row. */
OLMI_API StatusCode olmiCopy_8u_C3C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_8u_C4C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* Both pointers choose a channel, and the choices may differ. With img as the source and img + 2
   as the destination, channel 0 of an image goes over its own channel 2: (1, 2, 3) becomes (1, 2,
   1). */
OLMI_API StatusCode olmiCopy_8u_C3CR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_8u_C4CR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* The order from left to right decides what an overlap gives. Moving a row to the left works, as
   each pixel is read before it is overwritten. Moving it one pixel to the right doesn't: pixel 0
   goes to 1, then the new pixel 1 goes to 2, and the first pixel fills the row. */
OLMI_API StatusCode olmiCopy_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_AC4C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
/* Pixels get wider here, so a row can't be expanded from the same start. Pixel 1 is read from
   elements 3 to 5 and written to 4 to 6, and pixel 2 is then read from 6 to 8, the first of which
   is already lost. */
OLMI_API StatusCode olmiCopy_16u_C3AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C1C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C1C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C3C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C4C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C3CR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C4CR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_AC4C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C3AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C1C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C1C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C3C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C4C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C3CR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C4CR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_AC4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_AC4C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C3AC4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C1C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C1C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C3C1R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C4C1R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C3CR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C4CR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_AC4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiCopy_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_AC4C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C3AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C1C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C1C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C3C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C4C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C3CR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C4CR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The mask has one byte for each pixel and a step of its own. With a source of 10, 20, 30, a
   destination of 1, 2, 3 and a mask of 0, 1, 255, the result is 1, 20, 30: any value but 0
   selects, and there is no blending. */
OLMI_API StatusCode olmiCopy_8u_C1MR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* Mask byte x decides on elements 3x to 3x + 2 together, so a mask can't select single channels. */
OLMI_API StatusCode olmiCopy_8u_C3MR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_8u_C4MR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* Mask and alpha rule apply together. A source pixel of (10, 20, 30, 40) over (1, 2, 3, 9) gives
   (10, 20, 30, 9) where the mask isn't 0, and leaves (1, 2, 3, 9) where it is. */
OLMI_API StatusCode olmiCopy_8u_AC4MR(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16u_C1MR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16u_C3MR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* The mask has bytes whatever the type of the pixels. For 100 pixels a row takes 800 bytes in each
   image but 100 in the mask, so maskStep can't be derived from the other steps. */
OLMI_API StatusCode olmiCopy_16u_C4MR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16u_AC4MR(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16s_C1MR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16s_C3MR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16s_C4MR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_16s_AC4MR(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32s_C1MR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32s_C3MR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32s_C4MR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32s_AC4MR(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32f_C1MR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32f_C3MR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiCopy_32f_C4MR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* The permission to overlap that AC4R has doesn't hold here, so replacing AC4R by this form calls
   for a look at the images. */
OLMI_API StatusCode olmiCopy_32f_AC4MR(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* The pixels (1, 2, 3) and (4, 5, 6) become the planes 1, 4 and 2, 5 and 3, 6. The array needs
   three pointers, none of them null. The call may write to the planes, but the const keeps it from
   changing the pointers. */
OLMI_API StatusCode olmiCopy_8u_C3P3R(const uint8_t* src, int srcStep, uint8_t* const* dst, int dstStep, RoiSize roi);
/* With one step and one size for all planes, those with halved colour resolution must be enlarged
   before they can be merged. Planes that follow each other in one block have the pointers p, p + h
   * step and p + 2 * h * step, if h is their number of rows. */
OLMI_API StatusCode olmiCopy_8u_P3C3R(const uint8_t* const* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* All four planes must be given, as a null pointer fails the check. If only some of them are
   needed, take each with C4C1R. */
OLMI_API StatusCode olmiCopy_8u_C4P4R(const uint8_t* src, int srcStep, uint8_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_8u_P4C4R(const uint8_t* const* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C3P3R(const uint16_t* src, int srcStep, uint16_t* const* dst, int dstStep, RoiSize roi);
/* In C, a uint16_t** doesn't convert by itself to this type of src, so C callers need an array of
   const uint16_t* or a cast. C++ converts it. */
OLMI_API StatusCode olmiCopy_16u_P3C3R(const uint16_t* const* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_C4P4R(const uint16_t* src, int srcStep, uint16_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16u_P4C4R(const uint16_t* const* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C3P3R(const int16_t* src, int srcStep, int16_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_P3C3R(const int16_t* const* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_C4P4R(const int16_t* src, int srcStep, int16_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_16s_P4C4R(const int16_t* const* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C3P3R(const int32_t* src, int srcStep, int32_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_P3C3R(const int32_t* const* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_C4P4R(const int32_t* src, int srcStep, int32_t* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32s_P4C4R(const int32_t* const* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_C3P3R(const float* src, int srcStep, float* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_P3C3R(const float* const* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The steps of the two sides differ by the number of channels: 100 pixels take at least 1600 bytes
   in src, but 400 in each plane. */
OLMI_API StatusCode olmiCopy_32f_C4P4R(const float* src, int srcStep, float* const* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiCopy_32f_P4C4R(const float* const* src, int srcStep, float* dst, int dstStep, RoiSize roi);

/* Copies the region with the memory behaviour that the flags ask for, whatever its size.
   Checks: pointers, size. */
enum {
  /* The values are single bits, so they can be joined with |: 3 asks for both, 0 for neither. A
     further flag would have to be 4, not 3. Going past the caches pays when the destination isn't
     read again soon, as such a read has to fetch it from memory. */
  ManagedCopyStreamStores = 1, /* the destination goes past the caches */
  /* Ordinary loads from write-combining memory are slow, since it isn't cached and each goes to
     memory by itself. */
  ManagedCopyStreamLoads = 2   /* the source is read without keeping it, for write-combining memory */
};
/* The flags aren't among the checks, so an unknown bit isn't reported. Other formats can use this,
   too, if the width is given in bytes: 100 pixels of 8u_C4 are a region 400 wide. */
OLMI_API StatusCode olmiCopyManaged_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flags);

/* Every channel of a destination pixel, the fourth too, gets the source's one channel.
   Checks: pointers, size. */
OLMI_API StatusCode olmiDup_8u_C1C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* A source value of 7 becomes (7, 7, 7, 7), so grey also lands in alpha. If alpha has to be
   something else, it must be written after this call, not before. */
OLMI_API StatusCode olmiDup_8u_C1C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);

/* Channel c of a destination pixel gets channel order[c] of the source pixel.
   AC4: the order has three entries; the fourth channel isn't touched.
   C3C4: entry 3 stands for the fill value, a higher one leaves the channel as it is.
   IR: in place. 8u_C3R works in place, too, if src and dst are the same pointer, with dstStep for both.
   Checks: C3R of 8 bits, C3C4R and C4C3R: pointers, size, steps, entries of the order. C4IR: pointers, step, size,
   entries. The others: images, steps, size, order, its entries. A step may be negative, but not 0. */
OLMI_API StatusCode olmiSwapChannels_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const int* order);
/* With the order 2, 1, 0 a source pixel of (10, 20, 30, 40) makes the first three channels 30, 20,
   10, while the fourth keeps what dst had. */
OLMI_API StatusCode olmiSwapChannels_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const int* order);
/* The order says where a channel comes from, not where it goes. With 3, 0, 1, 2 the pixel (10, 20,
   30, 40) becomes (40, 10, 20, 30). The way back is another order, 1, 2, 3, 0. */
OLMI_API StatusCode olmiSwapChannels_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const int* order);
/* The order has four entries, one for each channel of the destination. With 2, 1, 0, 3 and a fill
   of 255, (10, 20, 30) becomes (30, 20, 10, 255). With 2, 1, 0, 4 the fourth channel keeps its old
   value, and the fill isn't used. */
OLMI_API StatusCode olmiSwapChannels_8u_C3C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const int* order, uint8_t fill);
/* Three entries are enough here, as the destination has three channels: 2, 1, 0 turns (10, 20, 30,
   40) into (30, 20, 10). */
OLMI_API StatusCode olmiSwapChannels_8u_C4C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const int* order);
/* If a step and the size are both wrong, this form reports the step, the one of 8 bits the size.
   Only the latter is meant to work in place. */
OLMI_API StatusCode olmiSwapChannels_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const int* order);
/* The fill has the type of the pixels and isn't scaled: full alpha is 65535 here, and 255 would be
   nearly transparent. */
OLMI_API StatusCode olmiSwapChannels_16u_C3C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const int* order, uint16_t fill);
OLMI_API StatusCode olmiSwapChannels_16u_C4C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_16s_C3C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int* order, int16_t fill);
OLMI_API StatusCode olmiSwapChannels_16s_C4C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32s_C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32s_AC4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32s_C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32s_C3C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const int* order, int32_t fill);
OLMI_API StatusCode olmiSwapChannels_32s_C4C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const int* order);
OLMI_API StatusCode olmiSwapChannels_32f_C3C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const int* order, float fill);
OLMI_API StatusCode olmiSwapChannels_32f_C4C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const int* order);
/* A pixel has to be read whole before any of it is written. With 2, 1, 0, (10, 20, 30) must become
   (30, 20, 10). If channel 0 were stored first, channel 2 would get the new 30 instead of 10. */
OLMI_API StatusCode olmiSwapChannels_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const int* order);
/* The order needs four entries here. To exchange the first and third channel and keep the rest,
   pass 2, 1, 0, 3. */
OLMI_API StatusCode olmiSwapChannels_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const int* order);

/* Flips the image about an axis, a MirrorAxis.
   C1R: also about the diagonals. Then roi is the size of the destination, unlike in Transpose, and the source has its
   width and height swapped; the images must not touch.
   AC4: three of four channels move; the destination's fourth, alpha, isn't touched.
   IR: in place. R works in place, too, if both images have the same pointer and step, except about the diagonals.
   Checks: pointers, size, axis. Steps may be anything. For the diagonals: pointers, steps (positive, multiples of the
   element), size, and ErrNotSupported for images that overlap. */
OLMI_API StatusCode olmiMirror_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flip);
/* Pixels change places in pairs: a row of 1, 2, 3, 4, 5 reversed is 5, 4, 3, 2, 1, and the middle
   one stays. The diagonals are for C1R only. */
OLMI_API StatusCode olmiMirror_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, int flip);
/* Pixels move whole. Reversing the row (1, 2, 3), (4, 5, 6) gives (4, 5, 6), (1, 2, 3). The same
   bytes handled as C1 with three times the width would give 6, 5, 4, 3, 2, 1, with the channels
   reversed as well. */
OLMI_API StatusCode olmiMirror_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flip);
/* Alpha stays in its place while the colours move away from it: the row (1, 2, 3, 10), (4, 5, 6,
   20) reversed becomes (4, 5, 6, 10), (1, 2, 3, 20). Use C4IR if alpha belongs to the picture and
   has to move along. */
OLMI_API StatusCode olmiMirror_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, int flip);
/* For a diagonal, a roi of 200 x 100 means a source 100 wide and 200 high, so rows take 200 bytes
   in src and 400 in dst. A step of 401 is refused then, as it isn't a multiple of 2, though other
   axes accept it. */
OLMI_API StatusCode olmiMirror_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C1R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C1IR(int32_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C3IR(int32_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_C4IR(int32_t* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_AC4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32s_AC4IR(int32_t* srcDst, int srcDstStep, RoiSize roi, int flip);
/* A flip about the main diagonal is a transposition. Transpose does the same with the size of the
   source as roi, accepts any steps and can work in place, which the diagonals here refuse with
   ErrNotSupported. */
OLMI_API StatusCode olmiMirror_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int flip);
OLMI_API StatusCode olmiMirror_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, int flip);

/* Rows become columns. roi is the size of the source, unlike in Mirror; the destination has its width and height
   swapped.
   IR: in place, for squares only. R works in place, too, if src and dst are the same pointer; in 16u_C4, 16s_C4,
   32s_C4, 32f_C4 and C3 only if the steps are the same, too.
   Checks: pointers, size. Steps may be anything. */
OLMI_API StatusCode olmiTranspose_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* Each pixel changes places with the one across the diagonal: the rows 1, 2 and 3, 4 become 1, 3
   and 2, 4. Both shapes are the same only in a square, so one step and one roi can describe them. */
OLMI_API StatusCode olmiTranspose_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* A roi of 200 x 100 has source rows of 600 bytes and gives 200 rows of 300 bytes. Since the steps
   aren't checked, a dst allocated for the source's shape, with only 100 rows, is overrun without
   an error. */
OLMI_API StatusCode olmiTranspose_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* With one pointer the steps may differ here, so a picture can stay packed: 200 x 100 pixels with
   a step of 800 become 100 x 200 with a step of 400, and both take 80000 bytes. */
OLMI_API StatusCode olmiTranspose_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* In place, the common step must hold the longer row and the memory the larger number of rows. For
   200 x 100 pixels of 8 bytes that is a step of at least 1600 and room for 200 rows, although the
   new rows use only 800 bytes each. */
OLMI_API StatusCode olmiTranspose_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C1R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C1IR(int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C3R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C3IR(int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C4R(const int32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32s_C4IR(int32_t* srcDst, int srcDstStep, RoiSize roi);
/* In place, the rows 1, 2, 3 and 4, 5, 6 with a step of 12 can become 1, 4 and 2, 5 and 3, 6 with
   a step of 8. The same 24 bytes then hold 1, 4, 2, 5, 3, 6. */
OLMI_API StatusCode olmiTranspose_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiTranspose_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* Pixels of 16 bytes move whole, so the order of their channels stays. A second call with the same
   arguments restores the image. */
OLMI_API StatusCode olmiTranspose_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi);

#ifdef __cplusplus
}
#endif

#endif

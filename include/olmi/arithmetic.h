/* Arithmetic of two images, or of an image and a constant; noise.
   Names: R writes to dst, IR to one of its sources. dst may be one of the sources too, with the same step. AC4 leaves
   the destination's fourth channel, alpha, as it is.
   Constants: C1 takes a value, C3 and AC4 three, C4 four, one a channel.
   Sfs: an integer result is the exact one * 2^-scaleFactor, rounded to nearest, ties to even, and limited to its type.
   Any factor will do.
   _L: a call whose steps and bytes (width * height * pixel) are all below 2^31 - 1 has the checks of the 32-bit form.
   Any other returns Ok for an empty region, then ErrNullPointer; it tests no step. */
#ifndef OLMI_ARITHMETIC_H
#define OLMI_ARITHMETIC_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Add: src1 + src2; in place srcDst + src.
   Checks: pointers, size; C3 and C4: width (16u: size), pointers, size. Steps may be anything.
   32f_AC4IR stores alpha + 0.0: -0.0 becomes 0.0. */
OLMI_API StatusCode olmiAdd_8u_C1RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* The short set of checks starts as soon as one step or the byte count reaches 2^31 - 1. A region
   of 50000 by 50000 bytes has 2,500,000,000 and is past it. There an empty region is Ok even with
   null pointers, which the 32-bit form would report. */
OLMI_API StatusCode olmiAdd_8u_C1RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The scale decides whether bright pixels are clipped. 200 + 100 = 300 is limited to 255 with
   factor 0, but gives 150 with factor 1. With factor 1 two bytes can't overflow at all, as (255 +
   255) / 2 = 255, so the call then is a plain average of both images. */
OLMI_API StatusCode olmiAdd_8u_C1IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_C1IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The width is looked at before the pointers, so a call that has both a wrong width and a null
   pointer answers for the width. The C1 form answers ErrNullPointer to the same call. Code that
   tells errors apart must not expect one order from both. */
OLMI_API StatusCode olmiAdd_8u_C3RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* A pixel has three bytes here, so the border between both sets of checks is reached sooner than
   with C1: 30000 by 30000 pixels are 900,000,000 bytes in one channel, still below 2^31 - 1, but
   2,700,000,000 in three. */
OLMI_API StatusCode olmiAdd_8u_C3RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A negative factor multiplies. With -1 the sum is doubled: 50 + 60 = 110 becomes 220, while 100 +
   60 = 160 becomes 320 and is limited to 255. */
OLMI_API StatusCode olmiAdd_8u_C3IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_C3IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The fourth channel is summed like the others. Two opaque pixels with alpha 255 stay at 255 with
   factor 0, since the sum is limited, and also with factor 1, but factor 2 gives 510 / 4 = 127.5,
   so 128. Where alpha must survive, the AC4 form is the one to call. */
OLMI_API StatusCode olmiAdd_8u_C4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_C4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Ties go to the even neighbour, so halves don't push the picture brighter on the whole. With
   factor 1, 2 + 3 = 5 gives 2.5 and becomes 2, while 3 + 4 = 7 gives 3.5 and becomes 4. */
OLMI_API StatusCode olmiAdd_8u_C4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_C4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The exact sum needs 17 bits: 65535 + 65535 = 131070. It is scaled before it is limited, so
   factor 1 gives 65535 without any loss at the top; limiting first would have given 32768. */
OLMI_API StatusCode olmiAdd_16u_C1RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* Where dst is one of the sources, its step has to be that source's step. Otherwise the rows
   written don't lie on the rows read, and a row may be overwritten before its turn comes. */
OLMI_API StatusCode olmiAdd_16u_C1RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C1IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C1IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Unlike the 8u form with three channels, this one looks at the whole size, height included,
   before the pointers. A height that fails is therefore reported even if a pointer is null. */
OLMI_API StatusCode olmiAdd_16u_C3RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C3RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* No step is refused, so nothing warns of one that is too short. A row of 100 pixels has 100 * 3 *
   2 = 600 bytes; with a srcDstStep of 500 the rows overlap, and some values have src added twice. */
OLMI_API StatusCode olmiAdd_16u_C3IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C3IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* A pixel has eight bytes, so 17000 by 17000 pixels, or 2,312,000,000 bytes, already get the short
   set of checks. The steps of such a call aren't examined, and a wrong one shows only in the
   pixels or as a fault. */
OLMI_API StatusCode olmiAdd_16u_C4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_C4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Results are limited at both ends: -30000 + -10000 = -40000 becomes -32768 with factor 0. With
   factor 1 it is -20000, and no pair of values can leave the range, as the lowest sum is -65536
   and half of that is -32768. */
OLMI_API StatusCode olmiAdd_16s_C1RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C1RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Ties to even work alike on both sides of zero. With factor 1, -2 + -3 = -5 gives -2.5 and
   becomes -2, and -3 + -4 = -7 gives -3.5 and becomes -4. An arithmetic shift to the right would
   give -3 and -4 instead. */
OLMI_API StatusCode olmiAdd_16s_C1IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C1IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C3RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* Six bytes a pixel: 19000 by 19000 pixels come to 2,166,000,000 bytes and pass the limit, while
   18000 by 18000 come to 1,944,000,000 and have the checks of the 32-bit form, unless a step is
   that large. */
OLMI_API StatusCode olmiAdd_16s_C3RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C3IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C3IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_C4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* There is neither a scale nor a limit for floats: sums above 255 or below 0 are kept, and a later
   conversion has to deal with them. Small addends can vanish by rounding, as 16777216 + 1 is
   16777216 in single precision. */
OLMI_API StatusCode olmiAdd_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_C1R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* Suited to summing many pictures into one: srcDst is the running total and src the next picture.
   The total has to be set before the first call, since its old contents are always part of the
   sum. */
OLMI_API StatusCode olmiAdd_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_C1IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAdd_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
/* Twelve bytes a pixel: 13000 by 13000 pixels are 2,028,000,000 bytes, below the limit, and 14000
   by 14000 are 2,352,000,000, above it. Memory for either has to be counted in 64 bits or with
   care for the sign. */
OLMI_API StatusCode olmiAdd_32f_C3R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAdd_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_C3IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* All four sums are stored, alpha with them. For alphas between 0 and 1 that means two opaque
   pixels give 2, as nothing limits a float. */
OLMI_API StatusCode olmiAdd_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_C4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAdd_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_C4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Alpha in dst is what dst held before the call, and not a copy from src1 or src2. If dst is fresh
   memory, its fourth channel has to be filled separately, before or after this call. */
OLMI_API StatusCode olmiAdd_8u_AC4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_AC4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* As srcDst is also the destination, its alpha survives, and that of src is without effect. With
   factor 1 and srcDst (100, 100, 100, 255), src (50, 50, 50, 0) gives (75, 75, 75, 255). */
OLMI_API StatusCode olmiAdd_8u_AC4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_8u_AC4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_AC4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_AC4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_AC4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16u_AC4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_AC4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_AC4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_AC4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAdd_16s_AC4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Written to a separate dst, alpha isn't rewritten, which sets this form apart from the one in
   place. */
OLMI_API StatusCode olmiAdd_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_AC4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAdd_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAdd_32f_AC4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* AddC: src + value.
   Checks: pointers, size. Steps may be anything. 32f_AC4IR stores alpha + 0.0: -0.0 becomes 0.0. */
OLMI_API StatusCode olmiAddC_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* The constant can't make the region pass the limit: only the two steps and the bytes of the
   region count. A small region inside a picture whose step is 3,000,000,000 still has the short
   set of checks. */
OLMI_API StatusCode olmiAddC_8u_C1RSfs_L(const uint8_t* src, int64_t srcStep, uint8_t value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The constant comes first in the forms in place, before the image, and is unsigned: this call can
   only brighten when the factor is 0. 250 + 10 is limited to 255, and taking 10 off again later
   gives 245, not 250. */
OLMI_API StatusCode olmiAddC_8u_C1IRSfs(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C1IRSfs_L(uint8_t value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* value points to three bytes, in the order of the channels in memory. With {10, 0, 20}, a pixel
   (100, 100, 240) becomes (110, 100, 255): each channel is limited on its own, so the hue of
   bright pixels may shift. */
OLMI_API StatusCode olmiAddC_8u_C3RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C3RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The sum is scaled as a whole. With factor 1, a pixel value of 1 and a constant of 1 give 2 / 2 =
   1; halving both beforehand would have given 0.5 twice, and 0 + 0 after rounding to even. */
OLMI_API StatusCode olmiAddC_8u_C3IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C3IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Four constants are read, so an array of three is too short here. A fourth constant of 0 keeps
   alpha only if the factor is 0: with factor 1 an alpha of 255 becomes 127.5, rounded to 128. */
OLMI_API StatusCode olmiAddC_8u_C4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_C4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* With a constant of 0 the call is a division by a power of two with rounding: factor 8 takes 16
   bits to the range of 8, where 1000 / 256 = 3.9 becomes 4. The top is 65535 / 256 = 255.996,
   which becomes 256 and not 255. */
OLMI_API StatusCode olmiAddC_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C1RSfs_L(const uint16_t* src, int64_t srcStep, uint16_t value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A constant of 65535 with factor 0 drives the whole image to 65535, whatever it held, because no
   sum lies below that value. */
OLMI_API StatusCode olmiAddC_16u_C1IRSfs(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C1IRSfs_L(uint16_t value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C3RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C3RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The same three constants serve every pixel, and they are as wide as the samples. A table of
   bytes can't be passed by a cast: it would be read as pairs of bytes, and past its end. */
OLMI_API StatusCode olmiAddC_16u_C3IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C3IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* With factor 0, constants {500, 500, 500, 0} lift the colours and leave alpha alone. That holds
   for no other factor, since the scale is applied to the fourth channel as well. */
OLMI_API StatusCode olmiAddC_16u_C4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_C4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The constant has a sign, so this form also darkens: 100 + -300 = -200 is kept, and -32700 + -300
   = -33000 is limited to -32768. */
OLMI_API StatusCode olmiAddC_16s_C1RSfs(const int16_t* src, int srcStep, int16_t value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C1RSfs_L(const int16_t* src, int64_t srcStep, int16_t value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A negative factor gives room for later steps: with -2, 100 + 5 = 105 is stored as 420, so that
   two bits behind the point are free. The same call limits anything whose sum is above 8191, as
   8192 * 4 = 32768 no longer fits. */
OLMI_API StatusCode olmiAddC_16s_C1IRSfs(int16_t value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C1IRSfs_L(int16_t value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C3RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C3RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Different signs may be mixed in one call. With {-50, 0, 50} and factor 0, (0, 0, 0) becomes
   (-50, 0, 50), which moves the balance between channels without changing their sum, as long as
   none is limited. */
OLMI_API StatusCode olmiAddC_16s_C3IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C3IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_C4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The constant is passed as a float, so one such as 0.1 is already rounded to single precision
   before it is added, and the sum is rounded once more. */
OLMI_API StatusCode olmiAddC_32f_C1R(const float* src, int srcStep, float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C1R_L(const float* src, int64_t srcStep, float value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAddC_32f_C1IR(float value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C1IR_L(float value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Serves to take three means off at once, by passing them with a minus sign: with {-0.5, -0.5,
   -0.5}, values from 0 to 1 end up between -0.5 and 0.5. */
OLMI_API StatusCode olmiAddC_32f_C3R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C3R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAddC_32f_C3IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C3IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAddC_32f_C4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
/* The fourth constant is added to alpha without a limit. An alpha of 1.0 and a constant of 0.25
   give 1.25, which later stages that expect at most 1 have to handle. */
OLMI_API StatusCode olmiAddC_32f_C4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_C4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Only three constants belong to this call, as alpha takes no part; a fourth in the array would
   have no effect. The factor doesn't touch alpha either, which is the gain over C4 with a last
   constant of 0. */
OLMI_API StatusCode olmiAddC_8u_AC4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_AC4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_AC4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_8u_AC4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_AC4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_AC4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Since neither constant nor scale reaches alpha, a pixel (1000, 1000, 1000, 65535) with {24, 24,
   24} and factor 2 becomes (256, 256, 256, 65535). */
OLMI_API StatusCode olmiAddC_16u_AC4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16u_AC4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_AC4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_AC4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_AC4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_16s_AC4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiAddC_32f_AC4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_AC4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiAddC_32f_AC4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAddC_32f_AC4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* Sub: src2 - src1: the first is taken from the second. In place srcDst - src. Checks: as Add. */
OLMI_API StatusCode olmiSub_8u_C1RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* Swapping the sources doesn't just change a sign: with src1 = 30 and src2 = 100 the result is 70,
   and the other way round it is -70, limited to 0. A picture that turns out black is a hint that
   the two are swapped. */
OLMI_API StatusCode olmiSub_8u_C1RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Here the order reads naturally: src is taken off srcDst. A background in src and a picture in
   srcDst leave what is brighter than the background; whatever is darker ends at 0. */
OLMI_API StatusCode olmiSub_8u_C1IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C1IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* For the distance between two unsigned pictures, call it twice with the sources swapped and add
   the results. With 30 and 100, one call gives 70 and the other 0, so the sum is 70, whichever was
   the larger. */
OLMI_API StatusCode olmiSub_8u_C3RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C3RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Each channel is limited on its own at 0. Taking (60, 60, 60) off (50, 100, 150) leaves (0, 40,
   90), so a dark channel loses less than the others. */
OLMI_API StatusCode olmiSub_8u_C3IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C3IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alpha is subtracted too: two opaque pixels have 255 - 255 = 0 and the result is fully
   transparent. A difference that looks empty in a viewer may have correct colours and an alpha of
   0. */
OLMI_API StatusCode olmiSub_8u_C4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_C4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* This form avoids an alpha of 0 in the difference, but dst has to contain the alpha that is
   wanted before the call, since none is taken from the sources. */
OLMI_API StatusCode olmiSub_8u_AC4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_AC4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_AC4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_8u_AC4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* With factor 0 a negative difference is 0 whatever its size: 65535 taken from 0 gives 0, just as
   1 taken from 0 does. If the sign matters, the values have to go to a signed or floating type
   first. */
OLMI_API StatusCode olmiSub_16u_C1RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C1RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A negative factor stretches small differences before they are limited: with -4, a difference of
   3 becomes 48, and one of 4096 becomes 65536 and is limited to 65535. */
OLMI_API StatusCode olmiSub_16u_C1IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C1IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C3RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C3RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C3IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C3IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The check order is that of Add: the whole size is tested first for this type and channel count,
   then the pointers. With 8u it would be the width alone that comes first. */
OLMI_API StatusCode olmiSub_16u_C4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_C4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_AC4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_AC4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_AC4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16u_AC4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The exact difference needs 17 bits. 32767 - -32768 = 65535 is limited to 32767 with factor 0.
   With factor 1 it is 32767.5, which rounds to the even 32768 and is then limited to 32767 again. */
OLMI_API StatusCode olmiSub_16s_C1RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C1RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* At the lower end nothing is lost with factor 1: -32768 - 32767 = -65535 gives -32767.5, and the
   even neighbour -32768 still fits the type. */
OLMI_API StatusCode olmiSub_16s_C1IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C1IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C3RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C3RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C3IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C3IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Differences of signed alphas are stored as well, and may be negative. Equal alphas in both
   sources give 0, with any factor. */
OLMI_API StatusCode olmiSub_16s_C4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_C4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_AC4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_AC4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_AC4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSub_16s_AC4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The difference keeps its sign and is not limited, so src2 = 0.25 and src1 = 0.75 give -0.5.
   Where both sources hold the same finite value, it is exactly 0. */
OLMI_API StatusCode olmiSub_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C1R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* Two large values that are close together lose digits: 16777217 can't be held in a float, so a
   difference of 1 at that height was gone before this call and can't come back. */
OLMI_API StatusCode olmiSub_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C1IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSub_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C3R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* Infinities don't cancel: infinity minus infinity is not a number, and such a pixel stays so
   through the arithmetic after it. One bad value in src is enough to spoil the same place of a
   running result. */
OLMI_API StatusCode olmiSub_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C3IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSub_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSub_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_C4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* The fourth channel of dst isn't written from either source, so two pictures with different
   alphas may be passed without a rule for mixing them. */
OLMI_API StatusCode olmiSub_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_AC4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSub_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSub_32f_AC4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* SubC: src - value. Checks: as AddC. */
OLMI_API StatusCode olmiSubC_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C1RSfs_L(const uint8_t* src, int64_t srcStep, uint8_t value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Dark pixels end at 0 instead of wrapping round: 4 - 10 gives 0. The loss is final, as adding 10
   again makes 10 of it, and not 4. */
OLMI_API StatusCode olmiSubC_8u_C1IRSfs(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C1IRSfs_L(uint8_t value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The constant is taken from the image here, whereas Sub takes its first source from the second.
   The reverse, a constant minus the image, isn't offered by any form of this group. */
OLMI_API StatusCode olmiSubC_8u_C3RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C3RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A negative factor after subtracting stretches the contrast in one call: with constants of 100
   and factor -2, values 100 to 163 become 0 to 252, and 164 gives 256, limited to 255. */
OLMI_API StatusCode olmiSubC_8u_C3IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C3IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* To keep alpha, the fourth constant has to be 0 and the factor too. With factor -1 and an alpha
   of 200 the result would be 400, limited to 255. */
OLMI_API StatusCode olmiSubC_8u_C4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_C4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Suited to taking a black level off raw samples: with 512, a value of 600 becomes 88, and all
   values up to 512 become 0, so noise below the black level is cut off. */
OLMI_API StatusCode olmiSubC_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C1RSfs_L(const uint16_t* src, int64_t srcStep, uint16_t value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C1IRSfs(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C1IRSfs_L(uint16_t value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C3RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C3RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* For three different black levels in one pass. The levels may exceed the samples without an
   error, as each difference is limited at 0. */
OLMI_API StatusCode olmiSubC_16u_C3IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C3IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_C4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The constant -32768 has no positive counterpart in its type, but the difference is formed
   exactly: 0 - -32768 = 32768, and only then limited to 32767. Calling AddC with the negated
   constant can't be written for that value. */
OLMI_API StatusCode olmiSubC_16s_C1RSfs(const int16_t* src, int srcStep, int16_t value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C1RSfs_L(const int16_t* src, int64_t srcStep, int16_t value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Rounding comes after subtracting: with factor 1, 10 - 3 = 7 gives 3.5 and becomes 4, and 3 - 10
   = -7 gives -3.5 and becomes -4. */
OLMI_API StatusCode olmiSubC_16s_C1IRSfs(int16_t value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C1IRSfs_L(int16_t value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C3RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C3RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C3IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C3IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_C4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Nothing is limited, so values below the constant turn negative: 0.2 - 0.5 is about -0.3. A
   picture that has to stay above 0 needs a threshold afterwards. */
OLMI_API StatusCode olmiSubC_32f_C1R(const float* src, int srcStep, float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C1R_L(const float* src, int64_t srcStep, float value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSubC_32f_C1IR(float value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C1IR_L(float value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSubC_32f_C3R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C3R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
/* Takes a mean per channel off before a filter or a comparison. The three floats are read in the
   order of the samples, so a picture whose channels are in reverse order needs them reversed too. */
OLMI_API StatusCode olmiSubC_32f_C3IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C3IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSubC_32f_C4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSubC_32f_C4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_C4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Three constants are enough, and alpha stays as dst has it. For a copy with its alpha, copy the
   picture first and use the form in place. */
OLMI_API StatusCode olmiSubC_8u_AC4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_AC4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_AC4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_8u_AC4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_AC4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_AC4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_AC4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16u_AC4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alpha is excluded from the limit as well: a value of -32768 there is stored unharmed, whereas C4
   with a positive fourth constant would have formed and limited a difference. */
OLMI_API StatusCode olmiSubC_16s_AC4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_AC4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_AC4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_16s_AC4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiSubC_32f_AC4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_AC4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiSubC_32f_AC4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSubC_32f_AC4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* Mul: src1 * src2; in place srcDst * src.
   Checks: pointers, size; C3 and C4: width, pointers, size. Steps may be anything. */
OLMI_API StatusCode olmiMul_8u_C1RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* A byte times a byte goes up to 65025. Factor 8 brings this back to a byte, but as a division by
   256: 255 * 255 / 256 = 254.004 becomes 254. White times white is thus a little darker than
   white; MulScale keeps it at 255. */
OLMI_API StatusCode olmiMul_8u_C1RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* With factor 0 almost any product of bright pixels is limited: 16 * 16 = 256 is above 255
   already. The form is of use with factor 0 mainly when one picture is a mask of 0 and 1. */
OLMI_API StatusCode olmiMul_8u_C1IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C1IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The width decides before the pointers do, as with the 8u sums. For 16u this group also looks at
   the width first, where Add looks at the whole size. */
OLMI_API StatusCode olmiMul_8u_C3RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C3RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C3IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C3IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alphas are multiplied and scaled too. With factor 8, two opaque pixels give an alpha of 254, and
   repeated calls sink further: 254 * 255 / 256 = 253.008 becomes 253. */
OLMI_API StatusCode olmiMul_8u_C4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_C4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Colours are scaled and alpha isn't, so a factor of 8 can be used without the slow loss of
   opacity that C4 would show. */
OLMI_API StatusCode olmiMul_8u_AC4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_AC4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_AC4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_8u_AC4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The largest product is 4,294,836,225, which fits 32 bits without a sign but not with one.
   Divided by 2^16 it is 65534.00002, so 65534: full times full again falls one short. */
OLMI_API StatusCode olmiMul_16u_C1RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C1RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The scale has to suit the values at hand. For samples of 12 bits, at most 4095, the product is
   up to 16,769,025, and factor 8 gives 65504, so nothing is limited and most digits are kept. */
OLMI_API StatusCode olmiMul_16u_C1IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C1IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C3RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C3RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C3IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C3IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Both alphas have to be meant as factors. If one picture has an unused fourth channel of 0, every
   result gets an alpha of 0 here, without any error. */
OLMI_API StatusCode olmiMul_16u_C4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_C4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_AC4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_AC4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_AC4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16u_AC4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Factor 15 treats the values as fractions with 15 bits behind the point: 16384 stands for 0.5,
   and 16384 * 16384 / 32768 = 8192, which is 0.25. The one product out of range is -32768 times
   itself, 32768, limited to 32767. */
OLMI_API StatusCode olmiMul_16s_C1RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C1RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The limit is reached early with factor 0: 181 * 181 = 32761 still fits, 182 * 182 = 33124 is
   limited to 32767. At the lower end -182 * 182 becomes -32768. */
OLMI_API StatusCode olmiMul_16s_C1IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C1IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C3RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C3RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C3IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C3IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* A sign in the alpha of either source carries over to the product, and two negative alphas give a
   positive one. */
OLMI_API StatusCode olmiMul_16s_C4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_C4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_AC4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_AC4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_AC4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMul_16s_AC4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Products can leave the range of a float: 1e20 * 1e20 is infinite, as the largest float is about
   3.4e38. At the other end, 1e-30 * 1e-30 becomes 0. */
OLMI_API StatusCode olmiMul_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C1R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* A mask of 0.0 and 1.0 in src clears or keeps pixels, with one exception: 0 times infinity or
   times a NaN is not a number, so a mask doesn't remove such pixels. */
OLMI_API StatusCode olmiMul_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C1IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMul_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C3R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMul_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C3IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Multiplies the alphas of both pictures. For values from 0 to 1 the product stays in that range,
   so, unlike in 8u, no scale and no limit are needed. */
OLMI_API StatusCode olmiMul_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMul_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_C4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* A gain map can be passed with anything in its fourth channel, as the alphas of the sources don't
   enter the result. */
OLMI_API StatusCode olmiMul_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_AC4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMul_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMul_32f_AC4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* MulC: src * value. Checks: as AddC. */
OLMI_API StatusCode olmiMulC_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C1RSfs_L(const uint8_t* src, int64_t srcStep, uint8_t value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Factor and constant together make a fraction: value 3 and factor 1 multiply by 1.5. So 100
   becomes 150, and 5 gives 7.5, rounded to the even 8. With factor 0, 100 * 3 = 300 would be
   limited to 255. */
OLMI_API StatusCode olmiMulC_8u_C1IRSfs(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C1IRSfs_L(uint8_t value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* One factor serves all channels, so the constants share a denominator. With {77, 150, 29} and
   factor 8, (200, 200, 200) gives 60.2, 117.2 and 22.7, stored as (60, 117, 23), which add up to
   200 here; in general the roundings needn't cancel. */
OLMI_API StatusCode olmiMulC_8u_C3RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C3RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C3IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C3IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alpha is kept by a fourth constant of 2^scaleFactor: with factor 4 it is 16, and 255 * 16 / 16 =
   255. A byte holds that for factors up to 7; from 8 on the constant would be 256 and no longer
   fits. */
OLMI_API StatusCode olmiMulC_8u_C4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_C4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alpha needs no constant of its own, so factor 8 with its finer steps of 1 / 256 can be used,
   which C4 can't combine with an unchanged alpha. */
OLMI_API StatusCode olmiMulC_8u_AC4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_AC4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_AC4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_8u_AC4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Widening 12 bits to 16 is a multiplication by 16: value 16 with factor 0, or value 1 with factor
   -4. Both give 4095 * 16 = 65520, and the second leaves the constant free for a gain. */
OLMI_API StatusCode olmiMulC_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C1RSfs_L(const uint16_t* src, int64_t srcStep, uint16_t value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* The product is exact before it is scaled, so a gain close to 1 is no trouble: with 32769 and
   factor 15, 40000 becomes 40001.2, stored as 40001. */
OLMI_API StatusCode olmiMulC_16u_C1IRSfs(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C1IRSfs_L(uint16_t value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C3RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C3RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* White balance with 16 bits behind the point isn't possible for gains of 1 or more, as 65536
   doesn't fit the constant. With factor 14, 16384 stands for 1 and gains reach up to almost 4. */
OLMI_API StatusCode olmiMulC_16u_C3IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C3IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_C4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_AC4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_AC4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_AC4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16u_AC4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* A constant of -1 mirrors the values, save for the lowest: -32768 * -1 = 32768 is limited to
   32767. Mirroring twice therefore turns -32768 into -32767. */
OLMI_API StatusCode olmiMulC_16s_C1RSfs(const int16_t* src, int srcStep, int16_t value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C1RSfs_L(const int16_t* src, int64_t srcStep, int16_t value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Halves go to the even side for either sign: with value 1 and factor 1, -3 gives -1.5 and becomes
   -2, while -1 gives -0.5 and becomes 0. */
OLMI_API StatusCode olmiMulC_16s_C1IRSfs(int16_t value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C1IRSfs_L(int16_t value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C3RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C3RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C3IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C3IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* With factor 14 the fourth constant 16384 keeps alpha. Factor 15 would need 32768, one more than
   the type holds, and 32767 in its place changes large alphas by one. */
OLMI_API StatusCode olmiMulC_16s_C4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_C4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_AC4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_AC4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_AC4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiMulC_16s_AC4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The float constant is rounded before it is used. A gain of 0.1 is in truth about 0.1000000015,
   and ten such parts don't always add up to the whole. */
OLMI_API StatusCode olmiMulC_32f_C1R(const float* src, int srcStep, float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C1R_L(const float* src, int64_t srcStep, float value, float* dst, int64_t dstStep, RoiSizeL roi);
/* With 1.0f / 255 the call takes bytes held as floats to the range from 0 to 1. Doing it in place
   is one pass, and the way back with 255 restores the values up to rounding. */
OLMI_API StatusCode olmiMulC_32f_C1IR(float value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C1IR_L(float value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* A constant of 0 clears a channel only where its values are finite, since 0 times infinity is not
   a number. To clear for certain, set the channel instead. */
OLMI_API StatusCode olmiMulC_32f_C3R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C3R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMulC_32f_C3IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C3IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMulC_32f_C4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
/* A fourth constant of 1.0 keeps alpha, as multiplying by 1 is exact for each finite float. No
   scale interferes, other than with the integer forms. */
OLMI_API StatusCode olmiMulC_32f_C4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_C4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMulC_32f_AC4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_AC4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiMulC_32f_AC4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulC_32f_AC4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* Div: src2 / src1: the first is the divisor. In place srcDst / src.
   WarnDivByZero when a divisor is 0. Such a quotient is the limit of the type on the dividend's side, for 32f infinite;
   0 / 0 is 0, for 32f not a number.
   Integers round as the processor is set: to nearest, ties to even, unless the caller changed that. 16u_AC4 goes by way
   of 16 bits behind the point, which takes a few quotients just below a half up. Above factor 16 it is always 0,
   without a warning.
   Checks: pointers, size, steps. 16u: pointers, size; C3 and C4: size, pointers; steps may be anything. */
OLMI_API StatusCode olmiDiv_8u_C1RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
/* The divisor is the first source, as Sub's first source is what is taken off. With src1 = 4 and
   src2 = 100 the quotient is 25; swapped it is 0.04, which rounds to 0. */
OLMI_API StatusCode olmiDiv_8u_C1RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A tie goes to the even side, so 5 / 2 = 2.5 becomes 2 and 7 / 2 = 3.5 becomes 4. If the caller
   has set the processor to round towards zero, the same call gives 2 and 3. */
OLMI_API StatusCode olmiDiv_8u_C1IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C1IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Quotients of bytes are often small, and a negative factor keeps some of their fraction: 10 / 4 =
   2.5 is stored as 2 with factor 0, but as 40 with factor -4, which is 2.5 in sixteenths. */
OLMI_API StatusCode olmiDiv_8u_C3RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C3RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A divisor of 0 doesn't end the work. 100 / 0 is stored as 255 and 0 / 0 as 0, and the warning
   tells that there was such a place. A caller that takes each status but Ok for a failure throws
   away a finished picture. */
OLMI_API StatusCode olmiDiv_8u_C3IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C3IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Alpha is divided as well. Two opaque pixels give 255 / 255 = 1, which is almost transparent, and
   a divisor with an alpha of 0 sets off the warning even if its colours are all above 0. */
OLMI_API StatusCode olmiDiv_8u_C4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_C4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* With alpha left out, an opaque dst stays opaque, where C4 would store the quotient of two
   alphas. */
OLMI_API StatusCode olmiDiv_8u_AC4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_AC4RSfs_L(const uint8_t* src1, int64_t src1Step, const uint8_t* src2, int64_t src2Step, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_AC4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_8u_AC4IRSfs_L(const uint8_t* src, int64_t srcStep, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Steps aren't tested for this type, unlike for 8u, 16s and 32f. A step that those forms would
   refuse goes through here and moves the rows read or written. */
OLMI_API StatusCode olmiDiv_16u_C1RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C1RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C1IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C1IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The size is tested before the pointers, the reverse of C1. An error of either kind alone is
   reported the same by both; only a call with two errors tells them apart. */
OLMI_API StatusCode olmiDiv_16u_C3RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C3RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C3IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C3IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* A divisor of 0 in any of the four channels counts. A picture whose fourth channel is unused and
   0 gives an alpha of 65535 wherever the dividend's alpha is above 0, together with the warning. */
OLMI_API StatusCode olmiDiv_16u_C4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_C4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* For a divisor of 1 or more, a factor above 16 gives 0 in exact arithmetic too: 65535 / 2^17 is
   just below a half. The difference lies in the divisor 0, for which the other forms store 65535
   and warn, while here it passes unnoticed. */
OLMI_API StatusCode olmiDiv_16u_AC4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_AC4RSfs_L(const uint16_t* src1, int64_t src1Step, const uint16_t* src2, int64_t src2Step, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Quotients that are just under a half may come out one higher than with C4. Tests that compare
   both forms bit by bit have to allow for that. */
OLMI_API StatusCode olmiDiv_16u_AC4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16u_AC4IRSfs_L(const uint16_t* src, int64_t srcStep, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* With a divisor of 0 the sign of the dividend chooses the limit: 100 / 0 is 32767 and -100 / 0 is
   -32768. Both differ from the largest true quotients only in the warning, so the pixels alone
   don't show it. */
OLMI_API StatusCode olmiDiv_16s_C1RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C1RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* -32768 / -1 = 32768 is one too many for the type and is limited to 32767. That isn't a division
   by 0, so the warning isn't raised for it. */
OLMI_API StatusCode olmiDiv_16s_C1IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C1IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C3RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C3RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Unlike the division of integers in C, which cuts towards zero, -7 / 2 = -3.5 becomes -4 here,
   and -5 / 2 = -2.5 becomes -2. */
OLMI_API StatusCode olmiDiv_16s_C3IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C3IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A divisor image with unused alpha has to have a fourth channel other than 0, for instance 1,
   which also keeps the alpha of srcDst at factor 0. */
OLMI_API StatusCode olmiDiv_16s_C4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_C4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_AC4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_AC4RSfs_L(const int16_t* src1, int64_t src1Step, const int16_t* src2, int64_t src2Step, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_AC4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDiv_16s_AC4IRSfs_L(const int16_t* src, int64_t srcStep, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Division by 0 gives infinity for 1 / 0, minus infinity for -1 / 0, and not a number for 0 / 0.
   Integers store 0 in the last case, so a picture that went through 8u has no trace of it. */
OLMI_API StatusCode olmiDiv_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C1R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* For a flat-field correction, the field goes into src and the picture into srcDst. A dead spot of
   0 in the field leaves an infinite pixel that a mean or a maximum taken later will pick up. */
OLMI_API StatusCode olmiDiv_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C1IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDiv_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C3R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDiv_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C3IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Equal alphas give 1.0, whatever their size, provided they are finite and not 0. Two alphas of 0
   give a NaN. */
OLMI_API StatusCode olmiDiv_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDiv_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_C4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDiv_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_AC4R_L(const float* src1, int64_t src1Step, const float* src2, int64_t src2Step, float* dst, int64_t dstStep, RoiSizeL roi);
/* Division in place with alpha kept: the way to undo a multiplication by coverage, if the coverage
   stands in the three colour channels of src. Pixels with a coverage of 0 turn infinite or into
   NaN. */
OLMI_API StatusCode olmiDiv_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDiv_32f_AC4IR_L(const float* src, int64_t srcStep, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* Div_Round: Div, rounded as roundMode says: RoundZero, RoundNear or RoundHalfAway.
   Checks: pointers, size, steps, roundMode (ErrRoundMode). */
OLMI_API StatusCode olmiDiv_Round_8u_C1RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The modes differ at halves and in what lies above them. 5 / 2 = 2.5 gives 2, 2 and 3 for
   RoundZero, RoundNear and RoundHalfAway; 7 / 2 = 3.5 gives 3, 4 and 4; and 8 / 3 = 2.67 gives 2,
   3 and 3. */
OLMI_API StatusCode olmiDiv_Round_8u_C1IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_8u_C3RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* roundMode stands before scaleFactor and both are int, so swapping them compiles without a word.
   The result is then either ErrRoundMode or a picture with the wrong scale. */
OLMI_API StatusCode olmiDiv_Round_8u_C3IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_8u_C4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The scale comes before rounding: 7 / 2 = 3.5 with factor 1 is 1.75, which RoundZero makes 1 and
   the other two make 2. Rounding 3.5 first and halving afterwards would not give the same in
   general. */
OLMI_API StatusCode olmiDiv_Round_8u_C4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_8u_AC4RSfs(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_8u_AC4IRSfs(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Steps are tested here, which the plain 16u division doesn't do. A call that worked with an odd
   or small step there may be refused after a change to this form. */
OLMI_API StatusCode olmiDiv_Round_16u_C1RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16u_C1IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16u_C3RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The mode is tested last, so ErrRoundMode means that pointers, size and steps have passed. */
OLMI_API StatusCode olmiDiv_Round_16u_C3IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16u_C4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* With the mode passed in, the result doesn't hang on how the processor is set, which matters if
   other code in the same thread changes the rounding. */
OLMI_API StatusCode olmiDiv_Round_16u_C4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16u_AC4RSfs(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16u_AC4IRSfs(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
/* For negative quotients RoundZero goes up and RoundHalfAway goes down at a half: -5 / 2 = -2.5
   gives -2, -2 and -3 for the three modes. Swapping the sign of the dividend swaps the sign of the
   result in each of them, within the limits. */
OLMI_API StatusCode olmiDiv_Round_16s_C1RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16s_C1IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16s_C3RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* RoundZero gives what integer division in C gives, as long as the factor is 0 and no divisor is
   0: -7 / 2 is -3. It is the mode to take when results have to match such code. */
OLMI_API StatusCode olmiDiv_Round_16s_C3IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16s_C4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16s_C4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiDiv_Round_16s_AC4RSfs(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Neither mode nor scale touches alpha. This group has no forms for 32f, where a quotient isn't
   rounded to a whole number, and none with 64-bit steps. */
OLMI_API StatusCode olmiDiv_Round_16s_AC4IRSfs(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);

/* DivC: src / value.
   32f is src * (1 / value). So are 16s_C1 and, where all values are equal, 16u_C1, C3 and C4, in single precision: a
   quotient close to a half may go to its other side. The rest of 16u rounds as Div_16u_AC4 does.
   Checks: pointers, size, steps (not 16u), no value 0 (ErrDivByZero). */
OLMI_API StatusCode olmiDivC_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C1RSfs_L(const uint8_t* src, int64_t srcStep, uint8_t value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* A constant of 0 is refused with an error, where Div warns and stores the limits. No picture can
   be expected from such a call, so the status has to be looked at before dst is used. */
OLMI_API StatusCode olmiDivC_8u_C1IRSfs(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C1IRSfs_L(uint8_t value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* One 0 among the three constants is enough to refuse the whole call, even if the other two are
   good. To leave a channel as it is, pass 1 and factor 0. */
OLMI_API StatusCode olmiDivC_8u_C3RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C3RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C3IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C3IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The fourth constant has to be other than 0 too, even if alpha isn't of interest. An array such
   as {2, 2, 2, 0} is refused with ErrDivByZero; {2, 2, 2, 1} with factor 0 halves the colours and
   keeps alpha. */
OLMI_API StatusCode olmiDivC_8u_C4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_C4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_AC4RSfs(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_AC4RSfs_L(const uint8_t* src, int64_t srcStep, const uint8_t* value, uint8_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
/* Three constants are tested and used. It is the form to take when alpha should stay while the
   factor isn't 0: {3, 3, 3} with factor -1 multiplies the colours by 2 / 3. */
OLMI_API StatusCode olmiDivC_8u_AC4IRSfs(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_8u_AC4IRSfs_L(const uint8_t* value, uint8_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The reciprocal is rounded before it is multiplied, so results near a half can differ by one from
   Div with a picture filled with the same divisor. Tests that compare the two need a tolerance of
   1. */
OLMI_API StatusCode olmiDivC_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C1RSfs_L(const uint16_t* src, int64_t srcStep, uint16_t value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C1IRSfs(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C1IRSfs_L(uint16_t value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The constants choose the way of computing. {10, 10, 10} goes by the reciprocal in single
   precision, {10, 10, 11} by 16 bits behind the point. Changing only the third constant can thus
   shift a pixel near a half in the first two channels as well. */
OLMI_API StatusCode olmiDivC_16u_C3RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C3RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C3IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C3IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* The fourth constant counts in that comparison: {10, 10, 10, 1}, meant to keep alpha, isn't four
   equal values and takes the other way than C3 with {10, 10, 10}. */
OLMI_API StatusCode olmiDivC_16u_C4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_C4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Equal constants make no difference here: the reciprocal in single precision is reserved for C1,
   C3 and C4. The colours may therefore differ by one from those of C3 near a half. */
OLMI_API StatusCode olmiDivC_16u_AC4RSfs(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_AC4RSfs_L(const uint16_t* src, int64_t srcStep, const uint16_t* value, uint16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_AC4IRSfs(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16u_AC4IRSfs_L(const uint16_t* value, uint16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* For 16s only the form with one channel goes by the reciprocal. Its steps are tested, while those
   of the 16u form beside it aren't. */
OLMI_API StatusCode olmiDivC_16s_C1RSfs(const int16_t* src, int srcStep, int16_t value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C1RSfs_L(const int16_t* src, int64_t srcStep, int16_t value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C1IRSfs(int16_t value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C1IRSfs_L(int16_t value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Three equal constants don't lead to the reciprocal, as they do for 16u. Halves go to even: with
   {2, 2, 2} and factor 0, (-7, 5, 7) becomes (-4, 2, 4). */
OLMI_API StatusCode olmiDivC_16s_C3RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C3RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C3IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C3IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* To keep alpha exactly, the fourth constant is 1 with factor 0. With a negative factor of -n it
   would have to be 2^n: 8 for factor -3, as alpha / 8 * 8 is alpha. */
OLMI_API StatusCode olmiDivC_16s_C4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_C4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_AC4RSfs(const int16_t* src, int srcStep, const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_AC4RSfs_L(const int16_t* src, int64_t srcStep, const int16_t* value, int16_t* dst, int64_t dstStep, RoiSizeL roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_AC4IRSfs(const int16_t* value, int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiDivC_16s_AC4IRSfs_L(const int16_t* value, int16_t* srcDst, int64_t srcDstStep, RoiSizeL roi, int scaleFactor);
/* Two roundings instead of one: in single precision 1 / 41 comes out a little low, and 41 times
   that is 0.99999994, not 1. Div_32f with 41 in both pictures gives exactly 1, so the two aren't
   interchangeable bit by bit. */
OLMI_API StatusCode olmiDivC_32f_C1R(const float* src, int srcStep, float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C1R_L(const float* src, int64_t srcStep, float value, float* dst, int64_t dstStep, RoiSizeL roi);
/* For powers of two the reciprocal is exact, so dividing by 2, 4 or 256 gives the same as a true
   division, tiny results aside. */
OLMI_API StatusCode olmiDivC_32f_C1IR(float value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C1IR_L(float value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* Very small constants fail before the image does: 1 / 1e-39 is beyond the range of a float, so
   even 1e-39 divided by itself is infinite in single precision. A test against 0 alone doesn't
   catch that. */
OLMI_API StatusCode olmiDivC_32f_C3R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C3R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDivC_32f_C3IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C3IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
/* All four constants have to differ from 0. For alpha, 1.0 is the constant that changes nothing,
   as its reciprocal is 1 as well. */
OLMI_API StatusCode olmiDivC_32f_C4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDivC_32f_C4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_C4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);
OLMI_API StatusCode olmiDivC_32f_AC4R(const float* src, int srcStep, const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_AC4R_L(const float* src, int64_t srcStep, const float* value, float* dst, int64_t dstStep, RoiSizeL roi);
/* Suited to bringing colours to a unit range with alpha already there: {255, 255, 255} takes the
   three colours to 0 to 1, and an alpha of 1.0 is left alone. */
OLMI_API StatusCode olmiDivC_32f_AC4IR(const float* value, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiDivC_32f_AC4IR_L(const float* value, float* srcDst, int64_t srcDstStep, RoiSizeL roi);

/* MulC64f: src * value, with one double for each channel, also for C4's fourth.
   hint: HintAccurate multiplies in double precision, any other value in single precision.
   roundMode: RoundZero and RoundNear hold for every rounding of the call, also for 32f. RoundHalfAway multiplies in
   double precision and takes the product to single precision first. Any other value rounds as the processor is set.
   Checks: pointers, size. Steps may be anything. */
OLMI_API StatusCode olmiMulC64f_8u_C1R(const uint8_t* src, int srcStep, const double* value, uint8_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
/* In place the image comes first here and the constant after it, the reverse of MulC. Even for one
   channel the constant is passed by its address, so a plain number has to be put into a variable
   first. */
OLMI_API StatusCode olmiMulC64f_8u_C1IR(uint8_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* There is no scaleFactor; the fraction is in the constant itself. With 0.5, a value of 5 gives
   2.5, stored as 2 by RoundZero and RoundNear and as 3 by RoundHalfAway. */
OLMI_API StatusCode olmiMulC64f_8u_C3R(const uint8_t* src, int srcStep, const double* value, uint8_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_8u_C3IR(uint8_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* Four doubles are read. This group has no AC4 form, so alpha is kept by passing 1.0 as the
   fourth, which gives whole numbers that no mode has to round. */
OLMI_API StatusCode olmiMulC64f_8u_C4R(const uint8_t* src, int srcStep, const double* value, uint8_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_8u_C4IR(uint8_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* The hint matters most for large samples. Near 65535 floats are 1 / 256 apart, so a product whose
   distance from a half is less than that may be rounded to the wrong side. In double precision
   there are 29 more bits. */
OLMI_API StatusCode olmiMulC64f_16u_C1R(const uint16_t* src, int srcStep, const double* value, uint16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16u_C1IR(uint16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16u_C3R(const uint16_t* src, int srcStep, const double* value, uint16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
/* An unknown mode isn't an error, as it is in Div_Round: the call runs and rounds as the processor
   is set. A mistyped mode shows up in the pixels at most. */
OLMI_API StatusCode olmiMulC64f_16u_C3IR(uint16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16u_C4R(const uint16_t* src, int srcStep, const double* value, uint16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16u_C4IR(uint16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* RoundHalfAway rounds twice. With 1 * 2.49999999 the double product is below a half, but the
   nearest float is 2.5, so 3 is stored. RoundNear with HintAccurate gives 2 for the same input. */
OLMI_API StatusCode olmiMulC64f_16s_C1R(const int16_t* src, int srcStep, const double* value, int16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16s_C1IR(int16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* The modes part on the negative side too: -1 * 2.5 = -2.5 is stored as -2 by RoundZero and
   RoundNear, and as -3 by RoundHalfAway. */
OLMI_API StatusCode olmiMulC64f_16s_C3R(const int16_t* src, int srcStep, const double* value, int16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16s_C3IR(int16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16s_C4R(const int16_t* src, int srcStep, const double* value, int16_t* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_16s_C4IR(int16_t* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* For floats the mode acts on the last bit. 1 * 0.1 with HintAccurate is stored as about
   0.1000000015 by RoundNear and as about 0.0999999940 by RoundZero, which takes the next float
   nearer to 0. */
OLMI_API StatusCode olmiMulC64f_32f_C1R(const float* src, int srcStep, const double* value, float* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_32f_C1IR(float* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
/* With any hint but HintAccurate, the three doubles lose their extra digits before they are used,
   so a constant such as 1.00000001 then acts as 1.0. */
OLMI_API StatusCode olmiMulC64f_32f_C3R(const float* src, int srcStep, const double* value, float* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_32f_C3IR(float* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_32f_C4R(const float* src, int srcStep, const double* value, float* dst, int dstStep, RoiSize roi, int hint, int roundMode);
OLMI_API StatusCode olmiMulC64f_32f_C4IR(float* srcDst, int srcDstStep, const double* value, RoiSize roi, int hint, int roundMode);

/* Abs: The absolute value. 16s: 32767 for -32768. 32f: the sign bit is cleared, even of a NaN.
   Checks: pointers, size, steps. C1 and C3 round steps down to whole elements. */
OLMI_API StatusCode olmiAbs_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
/* After the call all values lie between 0 and 32767, so a second call changes nothing. -32768 and
   -32767 can't be told apart any more. */
OLMI_API StatusCode olmiAbs_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
/* A step of 601 bytes is taken as 600 here, as a sample has two bytes. From the second row on, the
   rows then start one byte earlier than the step says, which matters to a caller whose rows really
   begin at odd addresses. */
OLMI_API StatusCode olmiAbs_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
/* The step isn't rounded with four channels, so the same odd step leads to other addresses here
   than in C1 and C3. Steps that are multiples of two avoid the question. */
OLMI_API StatusCode olmiAbs_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
/* A negative alpha stays negative in dst: this form doesn't look at it, whereas C4 turns -5 into 5
   in the fourth channel too. */
OLMI_API StatusCode olmiAbs_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi);
/* Samples have four bytes, so a step of 1002 counts as 1000. Clearing the sign turns -0.0 into 0.0
   and minus infinity into infinity, without any rounding of the value. */
OLMI_API StatusCode olmiAbs_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* NaNs remain NaNs, so a picture isn't free of them after this call; only their sign is gone. */
OLMI_API StatusCode olmiAbs_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAbs_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi);

/* MulScale: src1 * src2 / 255 (16u: 65535), rounded down: values as parts of the full scale.
   Checks: pointers, steps, size; C3 and C4: size, pointers, steps. */
OLMI_API StatusCode olmiMulScale_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
/* 255 acts as 1: 200 * 255 / 255 = 200, so a white mask keeps the picture exactly. In between, 128
   * 127 = 16256 gives 63.75, which becomes 63 and not 64, as nothing is rounded up. */
OLMI_API StatusCode olmiMulScale_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The size is tested first with three channels, where C1 starts with the pointers. In C1 the steps
   come before the size, so a bad step is reported even for a bad region. */
OLMI_API StatusCode olmiMulScale_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
/* Rounding down adds up over several calls. 200 times 250 gives 196, then 192, then 188, while the
   exact value after three calls is about 188.5. Fades in many small steps should start from the
   first picture each time. */
OLMI_API StatusCode olmiMulScale_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Alphas multiply as parts of full opacity: 255 with 255 stays 255, and 128 with 128 gives 64.25,
   so 64. That makes repeated calls with opaque pictures harmless to alpha, which Mul with factor 8
   isn't. */
OLMI_API StatusCode olmiMulScale_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The alphas of the sources aren't used as weights for the colours. To weight colours by alpha, it
   has to be copied into three channels first. */
OLMI_API StatusCode olmiMulScale_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* 65535 is the unit: 32768 * 32768 / 65535 = 16384.25 becomes 16384. A division by 65536 would
   give 16384 too, but 65535 * 65535 would fall to 65534, where this call keeps 65535. */
OLMI_API StatusCode olmiMulScale_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* Both pictures need an alpha on the scale of 16 bits. One that was widened from bytes without
   multiplying by 257 has 255 for opaque, and brings every alpha down to a 257th. */
OLMI_API StatusCode olmiMulScale_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulScale_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);

/* MulCScale: src * value / 255 (16u: 65535), rounded down. Checks: pointers, steps, size. */
OLMI_API StatusCode olmiMulCScale_8u_C1R(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* A constant of 255 leaves the image as it is and 0 clears it. There is no gain above 1 in this
   group; brightening needs MulC with its scale. */
OLMI_API StatusCode olmiMulCScale_8u_C1IR(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Tints a picture: with {255, 128, 0}, (200, 200, 200) becomes (200, 100, 0), as 200 * 128 / 255 =
   100.4 is rounded down. */
OLMI_API StatusCode olmiMulCScale_8u_C3R(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_8u_C3IR(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The fourth constant is 255 if alpha is to stay, not 1: with 1, an alpha of 255 falls to 1 and
   all others to 0. */
OLMI_API StatusCode olmiMulCScale_8u_C4R(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_8u_C4IR(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_8u_AC4R(const uint8_t* src, int srcStep, const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_8u_AC4IR(const uint8_t* value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Passing a constant meant for bytes is an easy slip: 255 is a small part of 65535, and turns
   40000 into 155.6, stored as 155. A byte value has to be multiplied by 257 first, as 255 * 257 =
   65535. */
OLMI_API StatusCode olmiMulCScale_16u_C1R(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_C1IR(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_C3R(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_C3IR(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* Alpha stays with a fourth constant of 65535. In all four channels the result is at most the old
   value, so nothing can overflow. */
OLMI_API StatusCode olmiMulCScale_16u_C4R(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_C4IR(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_AC4R(const uint16_t* src, int srcStep, const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulCScale_16u_AC4IR(const uint16_t* value, uint16_t* srcDst, int srcDstStep, RoiSize roi);

/* AddRandUniform: adds noise, spread evenly from low to high, to the image. The noise depends on *seed alone, and the
   call leaves a new seed there, so that the next one adds other noise. For integers the noise is rounded, in a C1
   region one pixel wide truncated; the sum is limited to its type.
   Checks: pointers, size, step; C3 and C4: width, pointers, size, step. */
OLMI_API StatusCode olmiAddRandUniform_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t low, uint8_t high, uint32_t* seed);
/* The same seed gives the same noise again, so keep a copy of it if a test has to be repeated. One
   seed shared by two threads is read and written by both at once; give each thread its own. */
OLMI_API StatusCode olmiAddRandUniform_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t low, uint8_t high, uint32_t* seed);
/* Alpha gets noise as well, and with bytes it can only rise: an opaque 255 stays 255 by the limit,
   while a transparent 0 becomes faintly visible. */
OLMI_API StatusCode olmiAddRandUniform_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t low, uint8_t high, uint32_t* seed);
/* The choice for pictures with alpha: the colours are disturbed and the fourth channel isn't. */
OLMI_API StatusCode olmiAddRandUniform_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t low, uint8_t high, uint32_t* seed);
/* low and high have no sign here, so the noise only brightens: from 0 to 20 it lifts the picture
   by 10 on average. Where the image should keep its mean, 10 has to be taken off, best beforehand
   in a type that has room below 0. */
OLMI_API StatusCode olmiAddRandUniform_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t low, uint16_t high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t low, uint16_t high, uint32_t* seed);
/* The width is tested first and the step last. As the step does have to pass here, unlike in Add,
   a region given with a careless step may be accepted there and refused here. */
OLMI_API StatusCode olmiAddRandUniform_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t low, uint16_t high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t low, uint16_t high, uint32_t* seed);
/* A range such as -10 to 10 leaves the mean where it was. In a C1 region one pixel wide noise of
   2.7 counts as 2, and in a wider one as 3, so a picture worked column by column doesn't have the
   same noise as in one call. */
OLMI_API StatusCode olmiAddRandUniform_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t low, int16_t high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t low, int16_t high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t low, int16_t high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t low, int16_t high, uint32_t* seed);
/* The noise isn't rounded to whole numbers, so ranges below 1 make sense: -0.5 to 0.5 added before
   a conversion to integers hides the steps between levels. */
OLMI_API StatusCode olmiAddRandUniform_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float low, float high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, float low, float high, uint32_t* seed);
/* Nothing limits the sum: an alpha of 1.0 may end above 1 or below it. Colours are changed in the
   same range, as one pair of ends serves all channels. */
OLMI_API StatusCode olmiAddRandUniform_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, float low, float high, uint32_t* seed);
OLMI_API StatusCode olmiAddRandUniform_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, float low, float high, uint32_t* seed);

/* AddRandGauss: as AddRandUniform, with normally distributed noise, truncated for integers in every region. */
OLMI_API StatusCode olmiAddRandGauss_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t mean, uint8_t deviation, uint32_t* seed);
/* The noise falls on both sides of the mean, so with a mean of 0 about half of it is negative,
   even though the arguments are unsigned. Pixels near 0 lose that half to the limit, and dark
   areas get brighter on the whole. */
OLMI_API StatusCode olmiAddRandGauss_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t mean, uint8_t deviation, uint32_t* seed);
/* Cutting off the fraction draws noise towards 0: 3.9 counts as 3 and -3.9 as -3. The spread in
   the picture is therefore a little less than deviation says, which matters most when that is
   small. */
OLMI_API StatusCode olmiAddRandGauss_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t mean, uint8_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t mean, uint8_t deviation, uint32_t* seed);
/* The deviation is in units of the samples, so it has to grow with the type: 5 levels of 255
   correspond to 5 * 257 = 1285 of 65535. */
OLMI_API StatusCode olmiAddRandGauss_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t mean, uint16_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t mean, uint16_t deviation, uint32_t* seed);
/* A deviation of 1 with a mean of 0 does little: about 68 percent of the noise lies between -1 and
   1, is cut to 0, and leaves its sample unchanged. */
OLMI_API StatusCode olmiAddRandGauss_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t mean, uint16_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t mean, uint16_t deviation, uint32_t* seed);
/* Negative means are possible with this type: -20 with a deviation of 5 darkens most samples by 10
   to 30, and sums below -32768 are limited. */
OLMI_API StatusCode olmiAddRandGauss_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t mean, int16_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t mean, int16_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t mean, int16_t deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t mean, int16_t deviation, uint32_t* seed);
/* Mean and deviation may be fractions, and no part of the noise is cut off, so the spread is as
   asked for. For weak noise on integers, work in this type and convert once at the end. */
OLMI_API StatusCode olmiAddRandGauss_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float mean, float deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, float mean, float deviation, uint32_t* seed);
OLMI_API StatusCode olmiAddRandGauss_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, float mean, float deviation, uint32_t* seed);
/* The seed is the last argument here and in the other noise calls, and is written back, so it
   can't be a constant. Passing the same variable on from call to call gives each picture its own
   noise. */
OLMI_API StatusCode olmiAddRandGauss_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, float mean, float deviation, uint32_t* seed);

#ifdef __cplusplus
}
#endif

#endif

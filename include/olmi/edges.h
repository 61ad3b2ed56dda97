/* Derivatives, Laplace, sharpening and gradients. */
#ifndef OLMI_EDGES_H
#define OLMI_EDGES_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* `border` is a BorderKind with or without flags: BorderReplicate, BorderMirror, or BorderConst with `borderValue`. A
   work buffer has the size that the family's GetBufferSize reports. */

/* Derivatives: sums of a window's pixels times these weights, in 16s limited to 16 bits:

     SobelHoriz      -1 -2 -1    0  0  0    1  2  1     rows below less rows above
     SobelVert        1  0 -1    2  0 -2    1  0 -1     columns on the left less columns on the right
     SobelNegVert    -1  0  1   -2  0  2   -1  0  1
     SobelHorizSecond 1  2  1   -2 -4 -2    1  2  1
     SobelVertSecond  1 -2  1    2 -4  2    1 -2  1
     PrewittHoriz    -1 -1 -1    0  0  0    1  1  1
     PrewittVert      1  0 -1    1  0 -1    1  0 -1
     ScharrHoriz     -3 -10 -3   0  0  0    3 10  3
     ScharrVert      -3  0  3  -10  0 10   -3  0  3     columns on the right less columns on the left
     RobertsDown     the pixel less its upper left neighbour
     RobertsUp       the pixel less its upper right neighbour

   `mask` is Mask3x3, in Sobel's filters also Mask5x5: there 1 4 6 4 1 smooths, and 1 2 0 -2 -1 or 1 0 -2 0 1 derives.
   16s and 32f images may be filtered in place.

   Checks: pointers, size, steps (ErrMisalignedStep; a source of bytes may have any), mask (ErrMaskSize), border
   (ErrBorder). Of the queries: pointer, size, mask, types (ErrDataType), one channel; the queries of Prewitt and Scharr
   begin with the mask, and those of SobelNegVert and the second derivatives first refuse 16s. */
OLMI_API StatusCode olmiFilterSobelHorizBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The sum is limited because 16s pixels overflow easily. With Mask3x3 the weights on each side add
   up to 4, so rows of 10000 below and 0 above give 40000, which is stored as 32767. Steps are in
   bytes and must cover whole elements, so an odd step is refused with ErrMisalignedStep. */
OLMI_API StatusCode olmiFilterSobelHorizBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* The 16-bit limit does not apply here, so large sums keep their size. With Mask3x3, rows of 10,
   20 and 30 from top to bottom give 4 * (30 - 10) = 80; the middle row has weight 0 and does not
   count. */
OLMI_API StatusCode olmiFilterSobelHorizBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* Bytes cannot reach the 16-bit limit. Mask3x3 gives at most 4 * 255 = 1020 either way, and
   Mask5x5 at most 16 * 3 * 255 = 12240, since its smoothing weights add up to 16 and its deriving
   weights to 3 on each side. A constant border is a byte as well, so it stays within these bounds. */
OLMI_API StatusCode olmiFilterSobelHorizBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* Pass the same size and mask here as to the filter that follows, since the buffer is sized from
   them. When several arguments are wrong, the pointer is reported first, then the size, the mask,
   the types and last a channel count other than one. */
OLMI_API StatusCode olmiFilterSobelVertBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The sign is the reverse of the usual x derivative: brightness that rises to the right gives a
   negative result. Columns of 10, 20 and 30 give 4 * (10 - 30) = -80 with Mask3x3. */
OLMI_API StatusCode olmiFilterSobelVertBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* Mask5x5 reaches the limit much sooner than Mask3x3: a side weighs 16 * 3 = 48 instead of 4, so
   left columns that exceed the right ones by 683 already give 32784, stored as 32767. */
OLMI_API StatusCode olmiFilterSobelVertBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* Results need the signed output even though the source is unsigned: a step from 0 on the left to
   255 on the right gives -1020 with Mask3x3. */
OLMI_API StatusCode olmiFilterSobelVertBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* A 16s type is refused before the pointer, size and mask are looked at, so it hides other errors
   in the same call. The filters of this family read 32f or 8u. */
OLMI_API StatusCode olmiFilterSobelNegVertBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* With Mask3x3 this is SobelVert with the sign turned round: columns of 10, 20 and 30 give 4 * (30
   - 10) = 80 rather than -80. Swapping one for the other changes the direction of an edge but not
   its strength. */
OLMI_API StatusCode olmiFilterSobelNegVertBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSobelNegVertBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* As with SobelNegVert, 16s is refused ahead of every other check, so the order of errors differs
   from that of the first derivative's query. */
OLMI_API StatusCode olmiFilterSobelHorizSecondBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* This responds to curvature and not to slope. With Mask3x3, rows of 10, 20 and 30 give 4 * (10 -
   40 + 30) = 0, while rows of 10, 30 and 10 give 4 * (10 - 60 + 10) = -160, so a bright line comes
   out negative and a dark one positive. */
OLMI_API StatusCode olmiFilterSobelHorizSecondBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* The results fit 16s without being limited: the positive weights add up to 8 for Mask3x3 and to
   32 for Mask5x5, which bounds the sums at 2040 and 8160 either way. */
OLMI_API StatusCode olmiFilterSobelHorizSecondBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSobelVertSecondBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The same weights as in SobelHorizSecond, turned to run across columns. Columns of 5, 5 and 20
   give 4 * (5 - 10 + 20) = 60 with Mask3x3, and an even ramp from left to right gives 0. */
OLMI_API StatusCode olmiFilterSobelVertSecondBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSobelVertSecondBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* The mask is checked before the pointer here, so a null `bufferSize` together with Mask5x5 is
   reported as ErrMaskSize. The Sobel queries that take 16s report the pointer first. */
OLMI_API StatusCode olmiFilterPrewittHorizBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* Each side weighs 3, so a difference between the rows of up to 10922 is stored exactly (32766),
   and one of 10923 gives 32769 and is limited to 32767. */
OLMI_API StatusCode olmiFilterPrewittHorizBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* Rows of 10, 20 and 30 give 3 * (30 - 10) = 60, three quarters of what SobelHoriz gives with
   Mask3x3. A threshold tuned for one therefore has to be scaled for the other. */
OLMI_API StatusCode olmiFilterPrewittHorizBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* Three pixels of 255 against three of 0 give 765, the largest result possible, so the 16-bit
   limit plays no part. */
OLMI_API StatusCode olmiFilterPrewittHorizBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterPrewittVertBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* As in SobelVert, the left columns count as positive. An edge that gets brighter to the right is
   negative, and a strong one is limited at -32768. */
OLMI_API StatusCode olmiFilterPrewittVertBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterPrewittVertBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterPrewittVertBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* The size of the mask must be passed although Mask3x3 is the only one taken, and it is the first
   argument to be checked. */
OLMI_API StatusCode olmiFilterScharrHorizMaskBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* Each side weighs 16, so this family reaches the 16-bit limit soonest of those with Mask3x3: a
   difference of 2047 between the rows gives 32752, but one of 2048 gives 32768 and is stored as
   32767. */
OLMI_API StatusCode olmiFilterScharrHorizMaskBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterScharrHorizMaskBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* The largest result is 16 * 255 = 4080 either way, four times that of SobelHoriz with Mask3x3,
   and still well inside 16s. */
OLMI_API StatusCode olmiFilterScharrHorizMaskBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterScharrVertMaskBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The sign is opposite to SobelVert and PrewittVert: the right columns count as positive. Code
   that moves from one family to another has to turn the sign as well as rescale the result. */
OLMI_API StatusCode olmiFilterScharrVertMaskBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* Columns of 10, 20 and 30 give 16 * (30 - 10) = 320, where SobelVert with Mask3x3 gives -80. */
OLMI_API StatusCode olmiFilterScharrVertMaskBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterScharrVertMaskBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* Only two pixels enter each result, yet `mask` must still be Mask3x3. Unlike the queries of
   Prewitt and Scharr, this one looks at the pointer and the size before the mask. */
OLMI_API StatusCode olmiFilterRobertsDownBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* A single difference can already leave 16s: 30000 less -10000 is 40000, stored as 32767. */
OLMI_API StatusCode olmiFilterRobertsDownBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* The top row and the left column take their neighbour from the border. With BorderReplicate the
   upper left pixel is compared with itself and gives 0; with BorderConst it gives the pixel less
   `borderValue`. */
OLMI_API StatusCode olmiFilterRobertsDownBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* Results lie between -255 and 255, so the sign is kept and the limit is not reached. Flat areas
   give 0. */
OLMI_API StatusCode olmiFilterRobertsDownBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterRobertsUpBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* Here the border is read for the top row and the right column, not the left one, so a constant
   border leaves its mark on the other side than in RobertsDown. */
OLMI_API StatusCode olmiFilterRobertsUpBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterRobertsUpBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
/* On a diagonal, the two Roberts filters complement each other: an edge along which the pixel
   equals its upper left neighbour gives 0 in RobertsDown but shows up here. */
OLMI_API StatusCode olmiFilterRobertsUpBorder_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);

/* Laplace: the pixel times 8 less its neighbours, or for Mask5x5 the mask -1 -3 -4 -3 -1, -3 0 6 0 -3, -4 6 20 6 -4,
   -3 0 6 0 -3, -1 -3 -4 -3 -1. Hipass: the same for Mask3x3, the pixel times 24 less its neighbours for Mask5x5.
   Sharpen, with Mask3x3 alone: the pixel times 16 less its neighbours, divided by 8.
   Integers are limited to their type. Borders are replicated or constant, with a value for each colour. Images may be
   filtered in place.

   Checks: pointers, size, mask, border, between whose parts comes the array of values. Of the queries: pointer, size,
   mask (Hipass and Sharpen: mask first), types, channels. */
OLMI_API StatusCode olmiFilterLaplaceBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The weights of both masks add up to 0, so flat areas become 0. Negative results are lost in
   bytes: a pixel of 100 among 90s gives 800 - 720 = 80, but a pixel of 90 among 100s gives -80,
   which is stored as 0. Use 16s or 32f where both signs matter. */
OLMI_API StatusCode olmiFilterLaplaceBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* The constant border comes as an array here, not as a single number, with one value for each of
   the three colours. Mirrored borders, which the derivatives accept, are refused in this group. */
OLMI_API StatusCode olmiFilterLaplaceBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* Negative results survive in 16s, so both sides of an edge can be seen. With Mask3x3 a pixel that
   exceeds all its neighbours by 4096 gives 32768 and is limited to 32767. */
OLMI_API StatusCode olmiFilterLaplaceBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
/* Nothing is limited, so the result can be added to or compared with other float images directly.
   With Mask5x5 a single pixel of 1 on a background of 0 gives 20 at its place and 6 at the four
   pixels next to it. */
OLMI_API StatusCode olmiFilterLaplaceBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterLaplaceBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
/* The mask is checked first, so an invalid mask is reported even when `bufferSize` is null; the
   Laplace query reports the pointer in that case. */
OLMI_API StatusCode olmiFilterHipassBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* With Mask5x5 the 24 neighbours count equally, unlike in Laplace: a pixel of 101 among 100s gives
   2424 - 2400 = 24, where Laplace gives 20. Pixels darker than their surroundings become 0 in
   bytes. */
OLMI_API StatusCode olmiFilterHipassBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* With Mask5x5 a pixel may exceed its neighbours by 1365 before the limit takes hold: 24 * 1365 =
   32760, while 24 * 1366 = 32784 is stored as 32767. */
OLMI_API StatusCode olmiFilterHipassBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
/* The weights balance to 0 for both masks, so a constant added to the whole image, border value
   included, does not change the result apart from float rounding. */
OLMI_API StatusCode olmiFilterHipassBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterHipassBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
/* Mask3x3 is the only mask taken here, though Laplace and Hipass in the same group accept Mask5x5
   too. Code that shares one mask setting between the three must handle ErrMaskSize. */
OLMI_API StatusCode olmiFilterSharpenBorderGetBufferSize(RoiSize roi, int mask, int srcType, int dstType, int channels, int* bufferSize);
/* The weights add up to 16 - 8 = 8, and the division by 8 makes that 1, so flat areas keep their
   value. A pixel of 100 among 90s becomes (1600 - 720) / 8 = 110; one of 200 among 100s would be
   300 and is limited to 255. */
OLMI_API StatusCode olmiFilterSharpenBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* Overshoot is limited at the ends of 16s: a pixel of 30000 among 20000s comes to (480000 -
   160000) / 8 = 40000 and is stored as 32767. */
OLMI_API StatusCode olmiFilterSharpenBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
/* Overshoot is kept, so an image with values from 0 to 1 can leave that range: a 1 among 0s
   becomes 2, and a 0 among 1s becomes -1. Limit the result afterwards if later steps rely on the
   range. */
OLMI_API StatusCode olmiFilterSharpenBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSharpenBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, uint32_t border, const float* borderValue, uint8_t* buffer);

/* GradientVector: the gradient, gx and gy as above (Sobel, Prewitt: left less right; Scharr: right less left; all:
   below less above), its length, as |gx| + |gy| (NormL1) or as the root of the squares (NormL2), and its angle,
   atan2(gy, gx). Outputs that are null are left out. C3C1 takes for each pixel the channel with the longest gradient;
   `borderValue` has three values and is never null. FilterSobel gives the length alone, and takes no mirrored borders.

   Checks: border, source and its step, buffer, the step of each output that is there, with the norm (ErrBadArg) after
   the step of the magnitude, size, the border's values, mask. FilterSobel checks the pointers, the size, that steps are
   whole elements, the mask, the norm and the border before that. */
OLMI_API StatusCode olmiGradientVectorGetBufferSize(RoiSize roi, int mask, int srcType, int channels, int* bufferSize);
/* Brightness that rises by 4 per column and 3 per row gives gx = 3 * -8 = -24 and gy = 3 * 6 = 18,
   so the length is 42 with NormL1 and 30 with NormL2, and the angle is about 2.498 radians. Since
   gx is left less right, the angle is mirrored against the direction in which brightness rises. */
OLMI_API StatusCode olmiGradientVectorPrewitt_16s32f_C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, int16_t borderValue, uint8_t* buffer);
/* All outputs at a pixel describe the same channel, but the next pixel may use another, so gx and
   gy can jump where the strongest colour changes. `borderValue` must point to three values even
   when the border is replicated. */
OLMI_API StatusCode olmiGradientVectorPrewitt_16s32f_C3C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
/* Float outputs are needed because a difference can reach 3 * 65535 = 196605 either way, far
   outside 16s; float still holds such whole numbers exactly. */
OLMI_API StatusCode olmiGradientVectorPrewitt_16u32f_C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorPrewitt_16u32f_C3C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorPrewitt_32f_C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorPrewitt_32f_C3C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const float* borderValue, uint8_t* buffer);
/* The angle stays float while the other outputs are 16s, so `angleStep` must be a multiple of 4
   bytes and the other output steps a multiple of 2. Both norms fit: |gx| + |gy| is at most 2 * 765
   = 1530. */
OLMI_API StatusCode olmiGradientVectorPrewitt_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorPrewitt_8u16s_C3C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* Here gx is right less left, so the angle points towards rising brightness. A rise of 4 per
   column and 3 per row gives gx = 16 * 8 = 128 and gy = 16 * 6 = 96, a length of 160 with NormL2
   and an angle of about 0.644, where Prewitt and Sobel give about 2.498. */
OLMI_API StatusCode olmiGradientVectorScharr_16s32f_C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_16s32f_C3C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_16u32f_C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_16u32f_C3C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_32f_C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_32f_C3C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const float* borderValue, uint8_t* buffer);
/* Each component is at most 4080 in size, so even NormL1 stays within 8160 and fits 16s. */
OLMI_API StatusCode olmiGradientVectorScharr_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorScharr_8u16s_C3C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* For a rise of 4 per column and 3 per row, Mask3x3 gives gx = -32 and gy = 24, with a length of
   56 or 40 by norm. The angle equals Prewitt's because both components are scaled alike. */
OLMI_API StatusCode olmiGradientVectorSobel_16s32f_C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_16s32f_C3C1R(const int16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_16u32f_C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_16u32f_C3C1R(const uint16_t* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_32f_C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_32f_C3C1R(const float* src, int srcStep, float* gx, int gxStep, float* gy, int gyStep, float* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const float* borderValue, uint8_t* buffer);
/* Mask5x5 also fits 16s: each component is at most 12240 in size, so NormL1 cannot exceed 24480. */
OLMI_API StatusCode olmiGradientVectorSobel_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiGradientVectorSobel_8u16s_C3C1R(const uint8_t* src, int srcStep, int16_t* gx, int gxStep, int16_t* gy, int gyStep, int16_t* magnitude, int magnitudeStep, float* angle, int angleStep, RoiSize roi, int mask, int norm, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
/* Unlike the query for GradientVector, this one also takes the norm and the destination type, so
   pass the values the filter will be called with. */
OLMI_API StatusCode olmiFilterSobelGetBufferSize(RoiSize roi, int mask, int norm, int srcType, int dstType, int channels, int* bufferSize);
/* `dst` is the only output and must not be null, whereas GradientVector leaves out a null
   magnitude. A mirrored border that GradientVector accepts is refused here. */
OLMI_API StatusCode olmiFilterSobel_16s32f_C1R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, int norm, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSobel_16u32f_C1R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, int norm, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterSobel_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask, int norm, uint32_t border, float borderValue, uint8_t* buffer);
/* Lengths are not negative, so only the upper half of 16s is used, and the sign and direction of
   an edge are lost. Call olmiGradientVectorSobel_8u16s_C1R where these are needed too. */
OLMI_API StatusCode olmiFilterSobel_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask, int norm, uint32_t border, uint8_t borderValue, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

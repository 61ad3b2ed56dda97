/* Comparisons into masks, logic on bits, shifts, and the larger, smaller or middle one of two or three images. */
#ifndef OLMI_LOGIC_H
#define OLMI_LOGIC_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Compare: 255 where the pixel of src1 is less than that of src2 (CmpLess), equal to it, ... in every channel but alpha
   of AC4, else 0. A NaN compares as false. A cmpOp that is no CompareOp gives Ok and writes nothing.
   Checks: pointers, steps, size. */
OLMI_API StatusCode olmiCompare_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* One mask value comes out per pixel, not per channel, and the channels must all pass. With
   CmpLess, (10, 20, 30) against (11, 21, 31) gives 255, but against (11, 21, 30) it gives 0, since
   30 is not less than 30. CmpLess and CmpGreaterEq are therefore not complements here: (10, 20,
   30) against (11, 19, 30) gives 0 for both. */
OLMI_API StatusCode olmiCompare_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* The fourth channel counts like the others, so two pixels of the same colour but with different
   fourth values are not equal here. Where that channel should not matter, the AC4 form is the one
   to call. */
OLMI_API StatusCode olmiCompare_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* The parameter types are the same as in the C4 form, so the compiler can't tell a mixed-up call.
   The masks differ only where the fourth channel decides: (1, 2, 3, 0) against (1, 2, 3, 9) is
   equal here and unequal in C4. */
OLMI_API StatusCode olmiCompare_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* The mask stays uint8_t though the sources are uint16_t. A mask row thus takes a different amount
   of memory from a source row, and dstStep can't simply be copied from src1Step without thinking
   of the mask's own layout. */
OLMI_API StatusCode olmiCompare_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Values are ordered with their sign, so -1 is less than 1. The same bits read by the 16u form
   would be 65535 and not less than 1, which is why a signed image must not be passed there through
   a cast. */
OLMI_API StatusCode olmiCompare_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_16s_AC4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* With a NaN in either image the mask is 0 whichever order is asked for, so CmpLess and
   CmpGreaterEq both give 0 there. An image compared with itself for equality gives 0 at its NaNs
   and 255 elsewhere. Zeros of both signs count as equal. */
OLMI_API StatusCode olmiCompare_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* One NaN channel is enough to make the whole pixel 0, since that channel fails and the channels
   must all pass: (NaN, 1, 1) against (2, 2, 2) gives 0 with CmpLess, though the other two channels
   are less. */
OLMI_API StatusCode olmiCompare_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompare_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* A NaN in alpha has no effect on the mask, as alpha is not compared, whereas in the C4 form the
   same NaN would turn the pixel to 0. */
OLMI_API StatusCode olmiCompare_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);

/* CompareC: the same with a constant. But here CmpGreaterEq and CmpGreater are the opposites of CmpLess and CmpLessEq
   in each channel, so that a NaN passes. Checks: as Compare. */
OLMI_API StatusCode olmiCompareC_8u_C1R(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Each channel has its own constant, and the mask is 255 only if the three tests all pass. With
   value (100, 50, 0) and CmpGreaterEq, the pixel (120, 50, 7) gives 255 and (120, 49, 7) gives 0
   because of its second channel. */
OLMI_API StatusCode olmiCompareC_8u_C3R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Four constants are needed. An array parameter is a plain pointer in C, so the length in the
   declaration documents the need but isn't enforced: an array made for the C3 or AC4 form is one
   element short here. */
OLMI_API StatusCode olmiCompareC_8u_C4R(const uint8_t* src, int srcStep, const uint8_t value[4], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Three constants suffice for four-channel pixels, as alpha takes no part in the test and so has
   no constant. */
OLMI_API StatusCode olmiCompareC_8u_AC4R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* The constant is converted to uint16_t at the call, before the function can see it. A threshold
   of 70000 arrives as 4464, so a caller who computes thresholds in a wider type must clamp them
   first; no status can report the loss. */
OLMI_API StatusCode olmiCompareC_16u_C1R(const uint16_t* src, int srcStep, uint16_t value, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16u_C3R(const uint16_t* src, int srcStep, const uint16_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16u_C4R(const uint16_t* src, int srcStep, const uint16_t value[4], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16u_AC4R(const uint16_t* src, int srcStep, const uint16_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Negative thresholds work as expected, since pixel and constant are both signed: with value -10
   and CmpLess, -11 gives 255 and -10 gives 0. */
OLMI_API StatusCode olmiCompareC_16s_C1R(const int16_t* src, int srcStep, int16_t value, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16s_C3R(const int16_t* src, int srcStep, const int16_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16s_C4R(const int16_t* src, int srcStep, const int16_t value[4], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_16s_AC4R(const int16_t* src, int srcStep, const int16_t value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* For one channel, CmpLess and CmpGreaterEq split the pixels cleanly in two, and a NaN falls on
   the CmpGreaterEq side. With value 1, a NaN pixel gives 0 for CmpLess and 255 for CmpGreaterEq.
   Filling an image with the constant and calling Compare instead is thus no equal replacement:
   Compare gives 0 for both. */
OLMI_API StatusCode olmiCompareC_32f_C1R(const float* src, int srcStep, float value, uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* The opposite is taken in each channel, not of the whole pixel. With value (1, 1, 1), the pixel
   (NaN, 5, 5) passes CmpGreaterEq, but (0, 5, 5) gives 0 for CmpGreaterEq and for CmpLess alike,
   so the two masks still don't add up to the full image. */
OLMI_API StatusCode olmiCompareC_32f_C3R(const float* src, int srcStep, const float value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
OLMI_API StatusCode olmiCompareC_32f_C4R(const float* src, int srcStep, const float value[4], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);
/* Only the three compared channels can let a NaN through CmpGreaterEq or CmpGreater; a NaN in
   alpha changes nothing. */
OLMI_API StatusCode olmiCompareC_32f_AC4R(const float* src, int srcStep, const float value[3], uint8_t* dst, int dstStep, RoiSize roi, int cmpOp);

/* CompareEqualEps: 255 where no channel differs by more than eps, else 0. Equal infinities differ.
   Checks: pointers, steps, size, eps (ErrNegativeEps). */
OLMI_API StatusCode olmiCompareEqualEps_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* The limit holds for each channel alone and is not a distance between colours. With eps 0.5, (1,
   1, 1) and (1.5, 1.5, 1.5) give 255, as a difference of exactly eps still passes, while (1, 2, 3)
   and (1, 2, 3.75) give 0 because of the last channel. */
OLMI_API StatusCode olmiCompareEqualEps_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* The difference of two equal infinities is a NaN, which is not within any eps. One such channel
   makes the pixel 0 even if the other three match exactly. */
OLMI_API StatusCode olmiCompareEqualEps_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* The tolerance is absolute and doesn't grow with the values. From 16777216 upwards neighbouring
   floats lie at least 2 apart, so an eps of 0.5 there asks for exact equality, though it is
   generous for values near 1. */
OLMI_API StatusCode olmiCompareEqualEps_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* Both value and eps are floats, so swapping them compiles: value 10 with eps 0.5 accepts 9.5 to
   10.5, but value 0.5 with eps 10 accepts -9.5 to 10.5. An infinite value finds no infinite pixels
   here, as equal infinities differ; the equality test of CompareC does find them. */
OLMI_API StatusCode olmiCompareEqualEpsC_32f_C1R(const float* src, int srcStep, float value, uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* One eps serves the three channels. If they need different tolerances, make a mask for each
   channel from one-channel images and join the masks with And. */
OLMI_API StatusCode olmiCompareEqualEpsC_32f_C3R(const float* src, int srcStep, const float value[3], uint8_t* dst, int dstStep, RoiSize roi, float eps);
OLMI_API StatusCode olmiCompareEqualEpsC_32f_C4R(const float* src, int srcStep, const float value[4], uint8_t* dst, int dstStep, RoiSize roi, float eps);
/* No constant is given for alpha, and alpha can't make the pixel fail. */
OLMI_API StatusCode olmiCompareEqualEpsC_32f_AC4R(const float* src, int srcStep, const float value[3], uint8_t* dst, int dstStep, RoiSize roi, float eps);

/* MaxEvery, MinEvery: the larger and the smaller value of each pair. Where neither is larger, as with zeros of both
   signs or a NaN, the value of src2, or of srcDst, is taken. Checks: pointers, size, steps. */
OLMI_API StatusCode olmiMaxEvery_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The choice is made for each channel, not for the pixel as a whole, so the result may be a colour
   found in neither image: (10, 200, 30) and (50, 100, 30) give (50, 200, 30). */
OLMI_API StatusCode olmiMaxEvery_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Both sources are const and the result goes to a buffer of its own. For several channels there
   are only in-place forms, so a caller who must keep both inputs there first copies one of them
   into the buffer passed as srcDst. */
OLMI_API StatusCode olmiMaxEvery_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
/* Values are compared with their sign: the larger of -5 and 3 is 3. There is no form with a
   separate destination for 16s, so srcDst is always overwritten. */
OLMI_API StatusCode olmiMaxEvery_16s_C1IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16s_C3IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16s_C4IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_16s_AC4IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
/* The two operands don't play the same part when a NaN is present. A NaN in src leaves the number
   in srcDst as it was, but a NaN already in srcDst stays whatever src holds. When many images are
   folded into one, srcDst should therefore start from an image without NaNs. */
OLMI_API StatusCode olmiMaxEvery_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
/* A NaN affects its own channel alone. With (NaN, 1, 9) in src and (4, 5, 6) in srcDst, the result
   is (4, 5, 9). */
OLMI_API StatusCode olmiMaxEvery_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMaxEvery_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
/* Swapping src1 and src2 can change the result, because src2 wins when neither is larger: a NaN in
   src1 against 5 in src2 gives 5, while 5 in src1 against a NaN in src2 gives the NaN. Zeros of
   both signs give the zero of src2. */
OLMI_API StatusCode olmiMaxEvery_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
/* Run over a series of images with the same srcDst, this keeps the smallest value seen at each
   place. srcDst is read before it is written, so it must hold valid data at the first call, such
   as a copy of the first image or 255 throughout. */
OLMI_API StatusCode olmiMinEvery_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* As in MaxEvery, the channels are independent: (10, 200, 30) and (50, 100, 30) give (10, 100,
   30). */
OLMI_API StatusCode olmiMinEvery_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* MaxEvery and MinEvery together sort each pair. To sort two images without losing one, use this
   form for the smaller values first, then the in-place MaxEvery; after an in-place call the
   overwritten operand is no longer there for the second one. */
OLMI_API StatusCode olmiMinEvery_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
/* The most negative value wins: -32768 stays whatever it meets, so a running minimum can start
   from 32767 throughout, and not from 0, which would hide any positive minimum. */
OLMI_API StatusCode olmiMinEvery_16s_C1IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16s_C3IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16s_C4IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_16s_AC4IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi);
/* A NaN in srcDst stays, as no comparison with it is true, and a NaN in src is passed over. That
   is the same side as in MaxEvery, so a running minimum and a running maximum over the same images
   treat NaNs alike if they start from the same image. */
OLMI_API StatusCode olmiMinEvery_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMinEvery_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
/* Here too src2 is taken when neither value is smaller, so the order of the sources matters for
   NaNs and for zeros of both signs, and for no other input. */
OLMI_API StatusCode olmiMinEvery_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);

/* Median: the middle one of three values, from three images that share a step.
   Checks: src, dst, size, the images in src. Steps may be anything. */
OLMI_API StatusCode olmiMedian_8u_P3C1R(const uint8_t* const src[3], int srcStep, uint8_t* dst, int dstStep, RoiSize roi);

/* And, Or, Xor of two images, AndC, OrC, XorC with a constant, Not: bit by bit. Checks: pointers, steps, size. */
OLMI_API StatusCode olmiAnd_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
/* Useful for joining masks from Compare and CompareC, which hold only 0 and 255. For a range of 10
   to 20, make one mask with CmpGreaterEq 10 and one with CmpLessEq 20, then combine them: 15 gives
   255 & 255 = 255, and 25 gives 255 & 0 = 0. */
OLMI_API StatusCode olmiAnd_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* A mask from Compare has one channel and can't be passed here as it is. It must first be spread
   to three channels; then 255 keeps a value and 0 clears it. */
OLMI_API StatusCode olmiAnd_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Declared with the same parameter types as the C4 form, so only the name at the call decides how
   alpha is treated. */
OLMI_API StatusCode olmiAnd_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* A mask of 0 and 255 doesn't work here if it is merely widened: 255 is 0x00FF, and 0x1234 &
   0x00FF = 0x0034 loses the upper byte. The mask value must be 65535 for a pixel to pass
   unchanged. */
OLMI_API StatusCode olmiAnd_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* The sign bit is treated like the other bits. In two's complement -8 ends in 11111000 and 13 in
   00001101, so -8 & 13 = 8. A mask value that keeps the whole number is -1, which has every bit
   set. */
OLMI_API StatusCode olmiAnd_32s_C1R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_C1IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_C3R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_C3IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_C4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_C4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_AC4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAnd_32s_AC4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
/* On masks of 0 and 255 this gives the union: 255 where at least one of them is set. On plain
   values it is not an addition, since bits that both share count once: 0x30 | 0x10 = 0x30. */
OLMI_API StatusCode olmiOr_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
/* Starting from a srcDst of zeros, masks can be gathered one after another. Bits once set stay
   set, so srcDst has to be cleared before a new series begins. */
OLMI_API StatusCode olmiOr_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Two images that use separate bits can be packed into one: 0x1200 | 0x0034 = 0x1234. If the bit
   ranges overlap, the parts can't be told apart again. */
OLMI_API StatusCode olmiOr_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* The result is negative as soon as one operand is, because the sign bit is carried over: -8 | 13
   = -3. */
OLMI_API StatusCode olmiOr_32s_C1R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_C1IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_C3R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_C3IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_C4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_C4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_AC4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOr_32s_AC4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
/* The result is 0 exactly where both values are equal, so on masks of 0 and 255 it gives 255 where
   they disagree. The size of a result says which bits differ, not how far apart the values are:
   127 ^ 128 = 255, though they are neighbours. */
OLMI_API StatusCode olmiXor_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
/* Applying the same src twice restores srcDst, since a ^ b ^ b = a: 0x5A ^ 0x0F = 0x55, and 0x55 ^
   0x0F = 0x5A. The restoring works only if src has not changed between the two calls. */
OLMI_API StatusCode olmiXor_8u_C1IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_C3IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_C4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C1IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C3IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_C4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* Operands of different sign give a negative result, operands of the same sign one that is not
   negative: -8 ^ 13 = -11. */
OLMI_API StatusCode olmiXor_32s_C1R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_C1IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_C3R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_C3IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_C4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_C4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_AC4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXor_32s_AC4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi);
/* Keeps the bits that are set in value and clears the others: 0xB7 with value 0xF0 gives 0xB0. A
   value of 255 copies the image and 0 clears it. */
OLMI_API StatusCode olmiAndC_8u_C1R(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* In the in-place forms the constant comes first and the image after it, unlike the forms with a
   separate destination, where the source image leads. */
OLMI_API StatusCode olmiAndC_8u_C1IR(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* A separate constant for each channel allows one channel to be cleared: value (255, 0, 255) turns
   (12, 34, 56) into (12, 0, 56). */
OLMI_API StatusCode olmiAndC_8u_C3R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_8u_C3IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_8u_C4R(const uint8_t* src, int srcStep, const uint8_t value[4], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_8u_C4IR(const uint8_t value[4], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* There is no constant for alpha. To clear or cut alpha itself, the C4 form is needed, with 255
   for the channels that should stay. */
OLMI_API StatusCode olmiAndC_8u_AC4R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_8u_AC4IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C1R(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C1IR(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C3R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C3IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C4R(const uint16_t* src, int srcStep, const uint16_t value[4], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_C4IR(const uint16_t value[4], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_AC4R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_16u_AC4IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* A negative constant can round down to a multiple of a power of two: with value -8 the lowest
   three bits are cleared, so 13 becomes 8 and -5 becomes -8. The rounding goes towards minus
   infinity, not towards zero. */
OLMI_API StatusCode olmiAndC_32s_C1R(const int32_t* src, int srcStep, int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_C1IR(int32_t value, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_C3R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_C3IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_C4R(const int32_t* src, int srcStep, const int32_t value[4], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_C4IR(const int32_t value[4], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_AC4R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAndC_32s_AC4IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
/* Sets the bits of value and leaves the others: 0x0F with value 0x80 gives 0x8F. A value of 0
   changes nothing, so a bit can be set by this function but never cleared. */
OLMI_API StatusCode olmiOrC_8u_C1R(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_C1IR(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_C3R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_C3IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* With value (0, 0, 0, 255) the fourth channel becomes 255 and the others stay as they are. The
   AC4 form can't do this, as it takes no constant for that channel. */
OLMI_API StatusCode olmiOrC_8u_C4R(const uint8_t* src, int srcStep, const uint8_t value[4], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_C4IR(const uint8_t value[4], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_AC4R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_8u_AC4IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* A constant meant for 8 bits reaches only the lower byte here: 0x1234 with value 0x00FF gives
   0x12FF. To fill the whole value with ones, 0xFFFF is needed. */
OLMI_API StatusCode olmiOrC_16u_C1R(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_C1IR(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_C3R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_C3IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_C4R(const uint16_t* src, int srcStep, const uint16_t value[4], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_C4IR(const uint16_t value[4], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_AC4R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_16u_AC4IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* A constant with the sign bit set makes each result negative without negating it: 5 with value
   -2147483648 gives -2147483643, not -5. */
OLMI_API StatusCode olmiOrC_32s_C1R(const int32_t* src, int srcStep, int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_C1IR(int32_t value, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_C3R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_C3IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_C4R(const int32_t* src, int srcStep, const int32_t value[4], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_C4IR(const int32_t value[4], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_AC4R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiOrC_32s_AC4IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
/* Flips the bits that are set in value: 0x5A with value 0x0F gives 0x55. With 255 it does the same
   as Not. */
OLMI_API StatusCode olmiXorC_8u_C1R(const uint8_t* src, int srcStep, uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* A second call with the same value brings the image back, because each chosen bit is flipped
   twice. */
OLMI_API StatusCode olmiXorC_8u_C1IR(uint8_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_C3R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_C3IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_C4R(const uint8_t* src, int srcStep, const uint8_t value[4], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_C4IR(const uint8_t value[4], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_AC4R(const uint8_t* src, int srcStep, const uint8_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_8u_AC4IR(const uint8_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Not exists for 8u alone; with value 0xFFFF this function gives the same for 16 bits, so 0x00FF
   becomes 0xFF00. A value of 0x00FF would flip only the lower byte. */
OLMI_API StatusCode olmiXorC_16u_C1R(const uint16_t* src, int srcStep, uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_C1IR(uint16_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_C3R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_C3IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_C4R(const uint16_t* src, int srcStep, const uint16_t value[4], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_C4IR(const uint16_t value[4], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_AC4R(const uint16_t* src, int srcStep, const uint16_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_16u_AC4IR(const uint16_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* With value -1 all the bits are flipped, which turns 5 into -6. That is not the negated number
   but one less than it. */
OLMI_API StatusCode olmiXorC_32s_C1R(const int32_t* src, int srcStep, int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_C1IR(int32_t value, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_C3R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_C3IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_C4R(const int32_t* src, int srcStep, const int32_t value[4], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_C4IR(const int32_t value[4], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_AC4R(const int32_t* src, int srcStep, const int32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiXorC_32s_AC4IR(const int32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
/* For 8 bits the result is 255 minus the value, so 200 becomes 55, and a mask of 0 and 255 is
   turned round. The reversed mask of Compare with CmpLess is not always that of CmpGreaterEq: for
   floats, a NaN gives 0 in both masks but 255 in the reversed one. */
OLMI_API StatusCode olmiNot_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* Calling it twice restores the image, so a call repeated by mistake undoes the first without any
   error being returned. */
OLMI_API StatusCode olmiNot_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiNot_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiNot_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiNot_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiNot_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Alpha stands apart from the inverted colours here; with the C4 form an opaque alpha of 255 would
   become 0. */
OLMI_API StatusCode olmiNot_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiNot_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);

/* LShiftC, RShiftC: shifts by a count for each channel, which may exceed the width of the type. Bits that leave a value
   are lost; right shifts of signed values keep the sign. Checks: pointers, steps, size. */
OLMI_API StatusCode olmiLShiftC_8u_C1R(const uint8_t* src, int srcStep, uint32_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* The result is cut to 8 bits and not limited to 255: 200 shifted by 1 would be 400 and becomes
   144. A shift is thus a multiplication by a power of two only while the product fits. With a
   count of 8 or more no bit remains and the result is 0. */
OLMI_API StatusCode olmiLShiftC_8u_C1IR(uint32_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The counts are uint32_t whatever the pixel type, unlike the constants of AndC, so an array of
   pixel values can't be reused. Counts (0, 4, 8) turn (1, 1, 1) into (1, 16, 0). */
OLMI_API StatusCode olmiLShiftC_8u_C3R(const uint8_t* src, int srcStep, const uint32_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_8u_C3IR(const uint32_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_8u_C4R(const uint8_t* src, int srcStep, const uint32_t value[4], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_8u_C4IR(const uint32_t value[4], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Three counts are given, none for alpha. Shifting all four channels alike takes the C4 form and
   an array of four equal counts. */
OLMI_API StatusCode olmiLShiftC_8u_AC4R(const uint8_t* src, int srcStep, const uint32_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_8u_AC4IR(const uint32_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Bits above the sixteenth are dropped: 0x1234 shifted by 4 gives 0x2340. There is no 16s form of
   the left shift; its bits would be the same as here, since the sign plays no part in moving them
   up. */
OLMI_API StatusCode olmiLShiftC_16u_C1R(const uint16_t* src, int srcStep, uint32_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_C1IR(uint32_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_C3R(const uint16_t* src, int srcStep, const uint32_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_C3IR(const uint32_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_C4R(const uint16_t* src, int srcStep, const uint32_t value[4], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_C4IR(const uint32_t value[4], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_AC4R(const uint16_t* src, int srcStep, const uint32_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_16u_AC4IR(const uint32_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* The sign bit is overwritten like the others, so the sign may change: 1073741824 shifted by 1
   gives -2147483648. In C, a plain shift of a 32-bit value by 32 or more is undefined, so a count
   that large needs its own handling for the result to be 0, as the width may be exceeded here. */
OLMI_API StatusCode olmiLShiftC_32s_C1R(const int32_t* src, int srcStep, uint32_t value, int32_t* dst, int dstStep, RoiSize roi);
/* The count is unsigned, so a negative one does not shift the other way. An int of -1 becomes
   4294967295 at the call, and the whole image turns to 0; use RShiftC for the other direction. */
OLMI_API StatusCode olmiLShiftC_32s_C1IR(uint32_t value, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_C3R(const int32_t* src, int srcStep, const uint32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_C3IR(const uint32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_C4R(const int32_t* src, int srcStep, const uint32_t value[4], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_C4IR(const uint32_t value[4], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_AC4R(const int32_t* src, int srcStep, const uint32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLShiftC_32s_AC4IR(const uint32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
/* Zeros come in from the top, so the result is the value divided by a power of two and rounded
   down: 200 shifted by 3 is 25, and 7 shifted by 1 is 3. A count of 8 or more gives 0. */
OLMI_API StatusCode olmiRShiftC_8u_C1R(const uint8_t* src, int srcStep, uint32_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* Followed by LShiftC with the same count, this clears the lower bits: 0xB7 shifted down by 4 is
   0x0B, and back up 0xB0, the same as AndC with 0xF0. In the other order it is the upper bits that
   are lost. */
OLMI_API StatusCode olmiRShiftC_8u_C1IR(uint32_t value, uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* Channels can be scaled by different powers of two in one call: counts (0, 1, 2) turn (200, 200,
   200) into (200, 100, 50). */
OLMI_API StatusCode olmiRShiftC_8u_C3R(const uint8_t* src, int srcStep, const uint32_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_8u_C3IR(const uint32_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_8u_C4R(const uint8_t* src, int srcStep, const uint32_t value[4], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_8u_C4IR(const uint32_t value[4], uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_8u_AC4R(const uint8_t* src, int srcStep, const uint32_t value[3], uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_8u_AC4IR(const uint32_t value[3], uint8_t* srcDst, int srcDstStep, RoiSize roi);
/* The type of the result stays uint16_t even when the values would fit into 8 bits: 0xAB12 shifted
   by 8 gives 0x00AB, still two bytes wide, and a uint8_t image needs a separate conversion. The
   top bit is no sign here, so 0xF000 shifted by 4 is 0x0F00. */
OLMI_API StatusCode olmiRShiftC_16u_C1R(const uint16_t* src, int srcStep, uint32_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_C1IR(uint32_t value, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_C3R(const uint16_t* src, int srcStep, const uint32_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_C3IR(const uint32_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_C4R(const uint16_t* src, int srcStep, const uint32_t value[4], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_C4IR(const uint32_t value[4], uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_AC4R(const uint16_t* src, int srcStep, const uint32_t value[3], uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16u_AC4IR(const uint32_t value[3], uint16_t* srcDst, int srcDstStep, RoiSize roi);
/* Copies of the sign bit come in from the top: 0xF000 is -4096 here, and shifted by 4 it gives
   -256, or 0xFF00, where the 16u form would give 0x0F00. Results round towards minus infinity, so
   -5 shifted by 1 is -3, while -5 / 2 in C is -2. */
OLMI_API StatusCode olmiRShiftC_16s_C1R(const int16_t* src, int srcStep, uint32_t value, int16_t* dst, int dstStep, RoiSize roi);
/* A count of 16 or more leaves only the sign: -1 for a negative value and 0 for the others.
   Repeated calls on the same image therefore settle at -1 and never bring a negative value to 0. */
OLMI_API StatusCode olmiRShiftC_16s_C1IR(uint32_t value, int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_C3R(const int16_t* src, int srcStep, const uint32_t value[3], int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_C3IR(const uint32_t value[3], int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_C4R(const int16_t* src, int srcStep, const uint32_t value[4], int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_C4IR(const uint32_t value[4], int16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_AC4R(const int16_t* src, int srcStep, const uint32_t value[3], int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_16s_AC4IR(const uint32_t value[3], int16_t* srcDst, int srcDstStep, RoiSize roi);
/* A count of 31 already gives the sign alone: -1 for negative values, 0 for the rest. Larger
   counts give the same, but a plain C shift is undefined from 32 on, so the count must be limited
   before it is used in one. */
OLMI_API StatusCode olmiRShiftC_32s_C1R(const int32_t* src, int srcStep, uint32_t value, int32_t* dst, int dstStep, RoiSize roi);
/* Undoing LShiftC this way works only if no bit was lost and the sign was kept: 5 shifted up by 4
   is 80 and comes back as 5, but 1073741824 shifted up by 1 is negative and comes back as
   -1073741824. */
OLMI_API StatusCode olmiRShiftC_32s_C1IR(uint32_t value, int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_32s_C3R(const int32_t* src, int srcStep, const uint32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_32s_C3IR(const uint32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_32s_C4R(const int32_t* src, int srcStep, const uint32_t value[4], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_32s_C4IR(const uint32_t value[4], int32_t* srcDst, int srcDstStep, RoiSize roi);
/* As in the left shift, three counts belong to four-channel pixels, so an array prepared for this
   form is too short for C4. */
OLMI_API StatusCode olmiRShiftC_32s_AC4R(const int32_t* src, int srcStep, const uint32_t value[3], int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiRShiftC_32s_AC4IR(const uint32_t value[3], int32_t* srcDst, int srcDstStep, RoiSize roi);

#ifdef __cplusplus
}
#endif

#endif

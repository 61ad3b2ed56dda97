/* Thresholds: given by the caller, found from the histogram, or following the neighbourhood. */
#ifndef OLMI_THRESHOLD_H
#define OLMI_THRESHOLD_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Threshold: every channel is compared with its threshold.
   Threshold, LT, GT: values below (CmpLess, LT) or above it (CmpGreater, GT) become the threshold.
   Threshold_Val, LTVal, GTVal: they become `value`.
   LTValGTVal: values below the first threshold become valueLT, those above the second valueGT. With (-t, -t, t, t) into
   a copy, which is then subtracted, magnitudes shrink by t, at most to 0: the soft threshold of wavelets.
   Other operators give ErrNotSupported. C3 and AC4 take arrays of three, C4 of four; alpha of AC4 is left alone.
   Checks: pointers, size, steps, arrays, then the operator (which Threshold_Val looks at first for several channels) or
   the order of the two thresholds (ErrThresholdOrder). */
OLMI_API StatusCode olmiThreshold_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold, int cmpOp);
/* One pointer and one step stand for both source and target, so the old values are gone
   afterwards. With threshold 100 and CmpLess, 40 becomes 100 while 100 and 180 stay. Calling it
   again with the same arguments changes nothing more, since no value is left below the threshold. */
OLMI_API StatusCode olmiThreshold_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold, int cmpOp);
/* In C an array parameter is just a pointer, so the 3 in brackets tells the reader how many
   entries are needed but makes no compiler check them. Channels are compared separately: with
   CmpGreater and thresholds of 100, the pixel (50, 120, 200) becomes (50, 100, 100), which can
   shift its hue. */
OLMI_API StatusCode olmiThreshold_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], int cmpOp);
/* To leave one channel as it is, give it a limit that no value can pass: 0 for CmpLess, 255 for
   CmpGreater. Thresholds (0, 50, 0) with CmpLess thus raise the second channel alone. */
OLMI_API StatusCode olmiThreshold_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], int cmpOp);
/* Since alpha is left alone, the target keeps the alpha it held before the call, not that of the
   source. A newly allocated target therefore needs its alpha filled in separately: if it held 7
   there, it still holds 7, whatever the source has. */
OLMI_API StatusCode olmiThreshold_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], int cmpOp);
/* Here the image already holds its own alpha, so unlike the form with a separate target it needs
   no extra step to keep it. */
OLMI_API StatusCode olmiThreshold_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], int cmpOp);
/* The compiler converts the threshold to the pixel type before the call, so a number out of range
   arrives as a different, valid one and no status can report it: 70000 arrives as 4464 and -1 as
   65535. In the 8u forms 300 arrives as 44. Clamp computed thresholds first. */
OLMI_API StatusCode olmiThreshold_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold, int cmpOp);
OLMI_API StatusCode olmiThreshold_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold, int cmpOp);
OLMI_API StatusCode olmiThreshold_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], int cmpOp);
/* Pixels and threshold are signed, so a threshold of 0 splits by sign: with CmpLess -5 becomes 0
   and 7 stays, with CmpGreater 7 becomes 0 and -5 stays. */
OLMI_API StatusCode olmiThreshold_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold, int cmpOp);
OLMI_API StatusCode olmiThreshold_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold, int cmpOp);
OLMI_API StatusCode olmiThreshold_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], int cmpOp);
/* A threshold written as a double, such as 0.1, is rounded to float on the way in. Comparing with
   the same constant elsewhere in double precision can therefore decide differently for a pixel
   that sits right at the threshold. */
OLMI_API StatusCode olmiThreshold_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold, int cmpOp);
OLMI_API StatusCode olmiThreshold_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold, int cmpOp);
/* Floats have no small largest value like 255 that would switch a channel off. Negative infinity
   does it for CmpLess and positive infinity for CmpGreater, since nothing lies beyond them. */
OLMI_API StatusCode olmiThreshold_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], int cmpOp);
/* Amounts to the smaller of pixel and threshold, as Threshold gives with CmpGreater, but with no
   operator to get wrong. A cap of 235 turns 250 into 235 and keeps 235 and 12. At the ends of the
   8u range, 255 changes nothing and 0 blackens the whole region. */
OLMI_API StatusCode olmiThreshold_GT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold);
OLMI_API StatusCode olmiThreshold_GT_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold);
OLMI_API StatusCode olmiThreshold_GT_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3]);
/* Suits data that uses fewer than 16 bits: with a cap of 1023, a stray 1500 becomes 1023, so a
   later table of 1024 entries can be indexed by the result. */
OLMI_API StatusCode olmiThreshold_GT_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold);
OLMI_API StatusCode olmiThreshold_GT_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold);
OLMI_API StatusCode olmiThreshold_GT_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3]);
/* The cap looks at the signed value, not at its magnitude: with a threshold of 100, 500 becomes
   100 but -500 stays. Limiting both sides takes LTValGTVal, or an LT call as well. */
OLMI_API StatusCode olmiThreshold_GT_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold);
OLMI_API StatusCode olmiThreshold_GT_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold);
OLMI_API StatusCode olmiThreshold_GT_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3]);
/* A cap of 1.0 turns 1.2 into 1.0 but lets -0.3 through, so bringing data into 0 to 1 also needs
   LT with 0. */
OLMI_API StatusCode olmiThreshold_GT_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold);
OLMI_API StatusCode olmiThreshold_GT_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold);
OLMI_API StatusCode olmiThreshold_GT_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3]);
/* Three caps for the colours and none for alpha: an alpha beyond the range wanted for the colours
   isn't brought back by this call. */
OLMI_API StatusCode olmiThreshold_GT_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3]);
OLMI_API StatusCode olmiThreshold_GT_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3]);
/* Amounts to the larger of pixel and threshold. Together with GT it clamps: a floor of 16 and a
   cap of 235 give 16 for 5 and 235 for 250, in either order. If the floor is above the cap, the
   later call wins, and no error shows it, since neither call knows the other's threshold. */
OLMI_API StatusCode olmiThreshold_LT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold);
OLMI_API StatusCode olmiThreshold_LT_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold);
/* Each channel has a floor of its own. Floors of (1, 1, 1) remove zeros from an image that is to
   be used as a divisor. */
OLMI_API StatusCode olmiThreshold_LT_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3]);
/* A floor helps before an unsigned subtraction that would wrap around: with a level of 64 to be
   taken off, 50 is first raised to 64 and then gives 0 instead of a huge number. */
OLMI_API StatusCode olmiThreshold_LT_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold);
OLMI_API StatusCode olmiThreshold_LT_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold);
OLMI_API StatusCode olmiThreshold_LT_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3]);
/* The floor is a signed level, so -32768 changes nothing. A floor of -32767 changes just the value
   -32768, after which each pixel can be negated within 16 bits. */
OLMI_API StatusCode olmiThreshold_LT_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold);
OLMI_API StatusCode olmiThreshold_LT_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold);
OLMI_API StatusCode olmiThreshold_LT_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3]);
/* A small positive floor such as 0.001 readies data for a logarithm, as both 0 and negative values
   are raised to it. */
OLMI_API StatusCode olmiThreshold_LT_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold);
OLMI_API StatusCode olmiThreshold_LT_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold);
OLMI_API StatusCode olmiThreshold_LT_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3]);
OLMI_API StatusCode olmiThreshold_LT_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3]);
/* Threshold and value have the same type and stand side by side, so swapping them compiles. With
   CmpLess, threshold 100 and value 0, 99 becomes 0 and 100 stays. Swapped, nothing is below 0 and
   the image comes out unchanged. */
OLMI_API StatusCode olmiThreshold_Val_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold, uint8_t value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold, uint8_t value, int cmpOp);
/* With several channels the operator is looked at before the pointers, so a call with both a null
   pointer and an unsupported operator reports ErrNotSupported here, while the single-channel form
   reports the pointer. Code or tests that tell error codes apart must allow for this. */
OLMI_API StatusCode olmiThreshold_Val_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3], int cmpOp);
/* The replacement values have three entries as well, so there is no way to set alpha through this
   call, even for pixels whose three colours are all replaced. */
OLMI_API StatusCode olmiThreshold_Val_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold, uint16_t value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold, uint16_t value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3], int cmpOp);
/* The value needn't lie near the threshold. Threshold 0 and value -32768 with CmpLess turn -5 into
   -32768, a mark that can't be mistaken for one of the values left as they were, which are 0 or
   more. */
OLMI_API StatusCode olmiThreshold_Val_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold, int16_t value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold, int16_t value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3], int cmpOp);
/* The operator comes last, after two floats. C converts silently between float and int, so
   exchanging value and operator still compiles and must be watched for in calls. */
OLMI_API StatusCode olmiThreshold_Val_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold, float value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold, float value, int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3], int cmpOp);
OLMI_API StatusCode olmiThreshold_Val_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3], int cmpOp);
/* A pixel equal to the threshold stays as it is. To replace 100 and above in integer data, pass
   99: then 99 stays and 100 is replaced. Values up to the threshold keep their grey level, so this
   alone doesn't give a two-level image unless the threshold is 0 or the image is already of that
   kind. */
OLMI_API StatusCode olmiThreshold_GTVal_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold, uint8_t value);
OLMI_API StatusCode olmiThreshold_GTVal_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold, uint8_t value);
/* Replacement goes channel by channel, not by whole pixels: with thresholds of 200 and values of
   0, the pixel (250, 10, 10) becomes (0, 10, 10). Blanking the whole pixel when one channel is too
   high needs a mask made separately. */
OLMI_API StatusCode olmiThreshold_GTVal_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
/* The fourth sample is compared and replaced like the others, in contrast to AC4. Both arrays need
   four entries: one made for the AC4 form has three, compiles here just as well, and would be read
   past its end. */
OLMI_API StatusCode olmiThreshold_GTVal_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[4], const uint8_t value[4]);
OLMI_API StatusCode olmiThreshold_GTVal_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[4], const uint8_t value[4]);
/* Threshold 0 and value 65535 make a mask: zero stays 0, and each other pixel, even 1, becomes
   65535. */
OLMI_API StatusCode olmiThreshold_GTVal_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold, uint16_t value);
OLMI_API StatusCode olmiThreshold_GTVal_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold, uint16_t value);
OLMI_API StatusCode olmiThreshold_GTVal_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[4], const uint16_t value[4]);
OLMI_API StatusCode olmiThreshold_GTVal_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[4], const uint16_t value[4]);
/* Just the upper side is touched: with threshold 100 and value 0, 500 becomes 0 while -500 stays.
   Large magnitudes of both signs need both thresholds of LTValGTVal. */
OLMI_API StatusCode olmiThreshold_GTVal_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold, int16_t value);
OLMI_API StatusCode olmiThreshold_GTVal_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold, int16_t value);
OLMI_API StatusCode olmiThreshold_GTVal_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
/* A fourth threshold of 32767 lets the fourth channel pass unchanged, yet that isn't the same as
   AC4: here the target receives the source's fourth sample, while AC4 leaves the target's own
   alpha in place. */
OLMI_API StatusCode olmiThreshold_GTVal_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[4], const int16_t value[4]);
OLMI_API StatusCode olmiThreshold_GTVal_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[4], const int16_t value[4]);
/* The integer trick of passing one less to include the threshold itself doesn't carry over, as it
   would also catch the fractions in between. The nearest float below it, from nextafterf, does the
   job. */
OLMI_API StatusCode olmiThreshold_GTVal_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold, float value);
OLMI_API StatusCode olmiThreshold_GTVal_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold, float value);
OLMI_API StatusCode olmiThreshold_GTVal_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_GTVal_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[4], const float value[4]);
OLMI_API StatusCode olmiThreshold_GTVal_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[4], const float value[4]);
/* The mirror image of GTVal: with threshold 20 and value 0, 19 becomes 0 and 20 stays. To replace
   values up to and including 100, pass 101. There is no such next step above 255, so no 8u
   threshold replaces every possible pixel. */
OLMI_API StatusCode olmiThreshold_LTVal_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t threshold, uint8_t value);
/* Following this with GTVal on the same image tests the replaced pixels again. If values below 100
   become 255 and then values above 200 become 0, a 50 goes to 255 and ends as 0. LTValGTVal with
   the same numbers leaves it at 255. */
OLMI_API StatusCode olmiThreshold_LTVal_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t threshold, uint8_t value);
OLMI_API StatusCode olmiThreshold_LTVal_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[3], const uint8_t value[3]);
/* Four thresholds and four values, with the last pair applied to the fourth sample. If that sample
   is an opacity to be kept, a threshold of 0 leaves it unchanged, because nothing unsigned is
   below 0. */
OLMI_API StatusCode olmiThreshold_LTVal_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t threshold[4], const uint8_t value[4]);
OLMI_API StatusCode olmiThreshold_LTVal_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t threshold[4], const uint8_t value[4]);
/* Works as a gate for weak signals: with threshold 300 and value 0, 299 becomes 0 and 300 keeps
   its full value. The result therefore jumps at the threshold, where LT would instead lift the
   weak values to it. */
OLMI_API StatusCode olmiThreshold_LTVal_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t threshold, uint16_t value);
OLMI_API StatusCode olmiThreshold_LTVal_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t threshold, uint16_t value);
OLMI_API StatusCode olmiThreshold_LTVal_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[3], const uint16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t threshold[4], const uint16_t value[4]);
OLMI_API StatusCode olmiThreshold_LTVal_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t threshold[4], const uint16_t value[4]);
/* Negative values count as below a positive threshold however large their magnitude: with
   threshold 20 and value 0, both 5 and -900 become 0. For signed data such as differences, this
   removes the whole negative side. */
OLMI_API StatusCode olmiThreshold_LTVal_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t threshold, int16_t value);
OLMI_API StatusCode olmiThreshold_LTVal_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t threshold, int16_t value);
OLMI_API StatusCode olmiThreshold_LTVal_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[3], const int16_t value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t threshold[4], const int16_t value[4]);
OLMI_API StatusCode olmiThreshold_LTVal_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t threshold[4], const int16_t value[4]);
/* With threshold 0.05 and value 0, 0.03 becomes 0 and 0.05 stays, provided the pixel holds the
   same float that the threshold was rounded to. */
OLMI_API StatusCode olmiThreshold_LTVal_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float threshold, float value);
OLMI_API StatusCode olmiThreshold_LTVal_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float threshold, float value);
OLMI_API StatusCode olmiThreshold_LTVal_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[3], const float value[3]);
OLMI_API StatusCode olmiThreshold_LTVal_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[3], const float value[3]);
/* Negative infinity as the fourth threshold passes the fourth channel through to the target,
   whatever its fourth replacement value is. */
OLMI_API StatusCode olmiThreshold_LTVal_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float threshold[4], const float value[4]);
OLMI_API StatusCode olmiThreshold_LTVal_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, const float threshold[4], const float value[4]);
/* Each threshold is followed by its own value, not both thresholds first; as all four have one
   type, a mixed-up order compiles. With 50, 0, 200, 255 a 30 becomes 0, a 230 becomes 255, and 120
   stays, as do 50 and 200 themselves. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t thresholdLT, uint8_t valueLT, uint8_t thresholdGT, uint8_t valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t thresholdLT, uint8_t valueLT, uint8_t thresholdGT, uint8_t valueGT);
/* Four arrays of three entries, each indexed by channel, so the band that is kept can differ
   between channels. Limits of 0 and 255 for one channel leave it as it is. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t thresholdLT[3], const uint8_t valueLT[3], const uint8_t thresholdGT[3], const uint8_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t thresholdLT[3], const uint8_t valueLT[3], const uint8_t thresholdGT[3], const uint8_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t thresholdLT[3], const uint8_t valueLT[3], const uint8_t thresholdGT[3], const uint8_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const uint8_t thresholdLT[3], const uint8_t valueLT[3], const uint8_t thresholdGT[3], const uint8_t valueGT[3]);
/* The order of the thresholds matters because a band turned round would be ambiguous: with 200 as
   the lower and 100 as the upper one, 150 is both below the first and above the second, and two
   replacements would apply. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint16_t thresholdLT, uint16_t valueLT, uint16_t thresholdGT, uint16_t valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint16_t thresholdLT, uint16_t valueLT, uint16_t thresholdGT, uint16_t valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t thresholdLT[3], const uint16_t valueLT[3], const uint16_t thresholdGT[3], const uint16_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t thresholdLT[3], const uint16_t valueLT[3], const uint16_t thresholdGT[3], const uint16_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t thresholdLT[3], const uint16_t valueLT[3], const uint16_t thresholdGT[3], const uint16_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const uint16_t thresholdLT[3], const uint16_t valueLT[3], const uint16_t thresholdGT[3], const uint16_t valueGT[3]);
/* The soft threshold traced with t = 10, so the arguments are -10, -10, 10, 10: 25 becomes 10 in
   the copy, and 25 - 10 leaves 15; -25 becomes -10 and leaves -15; 4 stays 4 and leaves 0. It
   needs signed pixels, since -10 passed to an unsigned form arrives as a large positive number. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int16_t thresholdLT, int16_t valueLT, int16_t thresholdGT, int16_t valueGT);
/* Not the form for the soft threshold, as the subtraction afterwards still needs the original
   values, which are overwritten here. It fits a plain clamp, where the clamped image is the result
   itself. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, int16_t thresholdLT, int16_t valueLT, int16_t thresholdGT, int16_t valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t thresholdLT[3], const int16_t valueLT[3], const int16_t thresholdGT[3], const int16_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t thresholdLT[3], const int16_t valueLT[3], const int16_t thresholdGT[3], const int16_t valueGT[3]);
/* If this makes the copy for a soft threshold, the copy's alpha isn't taken from the source. The
   subtraction that follows should leave alpha out too, or it subtracts whatever the copy happened
   to hold there. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const int16_t thresholdLT[3], const int16_t valueLT[3], const int16_t thresholdGT[3], const int16_t valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const int16_t thresholdLT[3], const int16_t valueLT[3], const int16_t thresholdGT[3], const int16_t valueGT[3]);
/* Passing 0, 0, 1, 1 clamps to the range from 0 to 1 in one call: -0.2 becomes 0, 1.3 becomes 1
   and 0.4 stays. Replacement values equal to their thresholds keep the result free of jumps; other
   values make a step at the threshold. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, float thresholdLT, float valueLT, float thresholdGT, float valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, float thresholdLT, float valueLT, float thresholdGT, float valueGT);
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float thresholdLT[3], const float valueLT[3], const float thresholdGT[3], const float valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const float thresholdLT[3], const float valueLT[3], const float thresholdGT[3], const float valueGT[3]);
/* Clamping colours to 0 and 1 this way leaves alpha unclamped and, in the target, unwritten, so
   both matters have to be settled elsewhere. */
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const float thresholdLT[3], const float valueLT[3], const float thresholdGT[3], const float valueGT[3]);
OLMI_API StatusCode olmiThreshold_LTValGTVal_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const float thresholdLT[3], const float valueLT[3], const float thresholdGT[3], const float valueGT[3]);

/* ComputeThreshold_Otsu: the level that best parts the image into values up to it and values above it, by Otsu's
   method. */
OLMI_API StatusCode olmiComputeThreshold_Otsu_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* threshold);

/* ThresholdAdaptive: a level that follows the neighbourhood, for pages that aren't lit evenly. Pixels greater than the
   mean of the maskSize pixels around them, less delta, become valGT, the others valLE. Masks are square and odd. The
   mean is a plain one (Box), or weighted by a bell curve (Gauss), which Init puts into a plan; 0 as its deviation
   `sigma` stands for 0.15 times the mask's side + 0.35. `border` is a BorderKind with or without flags:
   BorderReplicate, or BorderConst with a value. IR forms work in place.

   Checks: pointers, region, in Box the mask (ErrMaskSize), border (ErrBorder), in Gauss the plan (ErrPlanMismatch). Of
   the queries and Init: pointer, region, mask, that the type is 8u, and that there is one channel.

     const RoiSize maskSize = {31, 31};
     olmiThresholdAdaptiveGaussGetBufferSize(roi, maskSize, DataType8u, 1, &planSize, &bufferSize);
     olmiThresholdAdaptiveGaussInit(roi, maskSize, DataType8u, 1, 0, plan);
     olmiThresholdAdaptiveGauss_8u_C1R(src, srcStep, dst, dstStep, roi, 10, 255, 0, BorderReplicate, 0, plan,
                                       buffer); */
OLMI_API StatusCode olmiThresholdAdaptiveBoxGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* bufferSize);
/* Comes first of the Gauss calls, since it yields two sizes: one for the plan that Init fills and
   one for the working buffer of the thresholding call. The caller provides both pieces of memory.
   Ask again when the region or the mask changes, as the sizes are asked for by these. */
OLMI_API StatusCode olmiThresholdAdaptiveGaussGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* planSize, int* bufferSize);
/* Takes the plan as a plain pointer, so the memory must exist before the call, with the size from
   the query. With sigma 0, a mask of side 31 gets 0.15 * 31 + 0.35 = 5, and one of side 3 gets
   0.8. Pass the same region and mask as to the query, or the memory may not fit. */
OLMI_API StatusCode olmiThresholdAdaptiveGaussInit(RoiSize roi, RoiSize maskSize, int dataType, int channels, float sigma, ThresholdGaussPlan* plan);
/* With delta 10 and a mean of 120 the level is 110: a pixel of 111 becomes valGT and one of 110
   valLE. In a flat area the pixel equals its mean, so a positive delta gives valGT and 0 or a
   negative one gives valLE. Thus a positive delta keeps blank paper uniform, and swapping valGT
   and valLE inverts the picture. */
OLMI_API StatusCode olmiThresholdAdaptiveBox_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, float delta, uint8_t valGT, uint8_t valLE, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* The grey values are replaced by the two output values, so trying another delta or mask needs a
   fresh copy or the form with a separate target. The buffer is sized by the same Box query, as
   that has no separate variant for working in place. */
OLMI_API StatusCode olmiThresholdAdaptiveBox_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, RoiSize maskSize, float delta, uint8_t valGT, uint8_t valLE, uint32_t border, uint8_t borderValue, uint8_t* buffer);
/* No mask or sigma appears here because both were settled by Init and come with the plan. The plan
   is const and can serve many images; the buffer is written to, so calls running at the same time
   need one each. With BorderConst, borderValue enters the means near the edge: in a plain average
   over 3 x 3 pixels, a corner of an even 200 with border 0 would have a mean of about 89, which
   lowers the level there. */
OLMI_API StatusCode olmiThresholdAdaptiveGauss_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, float delta, uint8_t valGT, uint8_t valLE, uint32_t border, uint8_t borderValue, const ThresholdGaussPlan* plan, uint8_t* buffer);
/* The plan isn't tied to working in place: Init has no argument for it, so one plan serves this
   form and the one with a separate target. As the result overwrites the grey values, a second call
   would take its means from the two-level image. */
OLMI_API StatusCode olmiThresholdAdaptiveGauss_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, float delta, uint8_t valGT, uint8_t valLE, uint32_t border, uint8_t borderValue, const ThresholdGaussPlan* plan, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

/* Images with a border around them, as filters need it. Values are never changed, whatever their type. */
#ifndef OLMI_BORDER_H
#define OLMI_BORDER_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* The four families follow one pattern. The destination is a region of dstRoi pixels in which the source, of srcRoi
   pixels, lies `top` rows and `left` pixels from the first pixel; the room that remains is the border on the other two
   sides. Any side may be 0 or larger than the image.
   R: copies the source into its place. The images must not overlap.
   IR: the source stands in its place already, and srcDst points to its first pixel: the memory all around it is
   written, also above and before it, but its own pixels aren't.
   AC4: three of four channels; the destination's fourth, alpha, isn't touched, neither in the border nor in the copy.
   Checks: pointers, steps (positive), sizes (positive, the source and its border fit the destination). */

/* CopyConstBorder: every pixel of the border gets the value: one number, or a pointer to one a channel, three for AC4.
   R checks the pointer to the value last, IR first. R never works in place. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left, uint8_t value);
/* The _L functions take RoiSizeL and int64_t for sizes, steps and offsets, the others RoiSize and
   int. A step or offset beyond the range of int must go to the _L form: C converts an int64_t
   argument to int at the call without an error, and a different number would reach the function.
   The other way loses nothing, since an int widens to int64_t with its value. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C1R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, uint8_t value);
/* For an image of 4 x 3 pixels with top 1, left 2 and a region of 9 x 6, the region begins one row
   and two pixels before srcDst, so the caller must own that memory too. On the right the border is
   9 - 2 - 4 = 3 pixels wide, at the bottom 6 - 1 - 3 = 2 rows high. dstRoi counts image and border
   together, and the one step serves for both. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C1IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, uint8_t value);
/* With {10, 20, 30} each border pixel becomes 10, 20, 30, in the order of the channels. The array
   needs at least three elements. The type of the pointer says nothing about its length, so the
   compiler need not notice a shorter one. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C3R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint8_t* value);
/* left counts pixels, not elements: in a row of three channels, left = 2 puts the image 2 * 3 = 6
   elements after the start of the region's row. A caller who multiplies by the channels beforehand
   moves it three times too far, and if the region is wide enough the checks still pass. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C3R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* In this family IR takes only the 64-bit arguments, so a caller who holds a RoiSize has to fill a
   RoiSizeL first. It is the form to use when the image already lies inside its larger buffer,
   because R can't be given the same memory as source and destination. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C3IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* C4 treats the fourth channel like the other three: it is copied from the source, and in the
   border it gets value[3]. The array therefore needs four elements where AC4 takes three. An array
   made for AC4 has the same pointer type, so it would compile here and be read past its end. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C4R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint8_t* value);
OLMI_API StatusCode olmiCopyConstBorder_8u_C4R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* If several arguments are bad, the status depends on the form. With a null value and a region too
   small for the image, this function reports the pointer, while olmiCopyConstBorder_8u_C4R_L
   reports the size because it comes to value last. Code that acts on the exact status can't expect
   the two to agree. */
OLMI_API StatusCode olmiCopyConstBorder_8u_C4IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* The destination's alpha keeps whatever the memory held, and the source's alpha doesn't reach it.
   In a newly allocated buffer that is undefined data, so a caller who needs alpha has to set it
   separately; before or after the call makes no difference. */
OLMI_API StatusCode olmiCopyConstBorder_8u_AC4R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint8_t* value);
OLMI_API StatusCode olmiCopyConstBorder_8u_AC4R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* In place, the image keeps its own alpha, and only the border is left with the alpha that stood
   there before. The call can be repeated with another value: it writes the first three channels of
   the border again and leaves the rest as it was. */
OLMI_API StatusCode olmiCopyConstBorder_8u_AC4IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint8_t* value);
/* value has the type of the pixels, and C converts the argument at the call, before the function
   can check it: 65536 arrives as 0 and -1 as 65535. In the uint8_t functions, 300 arrives as 300 -
   256 = 44. A border value computed in a wider type should be limited to the range first. */
OLMI_API StatusCode olmiCopyConstBorder_16u_C1R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, uint16_t value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C1R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, uint16_t value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C1IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, uint16_t value);
/* top comes before left, so the vertical offset is first. Swapped arguments compile and may pass
   the checks: a 4 x 3 image with top 1 and left 2 in a 9 x 6 region also fits with 2 and 1, as 2 +
   3 = 5 rows of 6 and 1 + 4 = 5 pixels of 9. The image then lies in another place, and no error
   tells of it. */
OLMI_API StatusCode olmiCopyConstBorder_16u_C3R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C3R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C3IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
/* The image and its offset may fill the region exactly: with left 2 and a source 4 pixels wide, a
   region 6 wide is accepted and has no border on the right, while 5 is refused because 2 + 4 = 6
   is more. Rows follow the same rule with top. A size of 0 is an error and not an empty job, so
   callers with possibly empty images must test for that themselves. */
OLMI_API StatusCode olmiCopyConstBorder_16u_C4R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C4R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_C4IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_AC4R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_AC4R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16u_AC4IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const uint16_t* value);
/* int16_t holds -32768 to 32767. For a value outside that range the result of the conversion at
   the call is left to the C implementation, so it can differ between compilers; limit the value
   before passing it. */
OLMI_API StatusCode olmiCopyConstBorder_16s_C1R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, int16_t value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C1R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, int16_t value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C1IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, int16_t value);
/* C linkage allows no overloads, which is why pixel type and channels are spelled out in each
   name. The compiler can check the type of the pointers but not the channels: C3R and C4R take the
   same arguments, so calling the wrong one compiles, and the pixels are then counted in steps of
   three elements instead of four. */
OLMI_API StatusCode olmiCopyConstBorder_16s_C3R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C3R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C3IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C4R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C4R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_C4IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_AC4R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_AC4R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
OLMI_API StatusCode olmiCopyConstBorder_16s_AC4IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int16_t* value);
/* int32_t holds every integer of its range exactly. 16777217 stays as it is here, whereas passed
   to a 32f function it becomes 16777216, since a float has 24 bits of precision. The loss comes
   from the conversion before the call, not from the copying, so large integer data should stay in
   this type. */
OLMI_API StatusCode olmiCopyConstBorder_32s_C1R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left, int32_t value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C1R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, int32_t value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C1IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, int32_t value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C3R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C3R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C3IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C4R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C4R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_C4IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_AC4R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_AC4R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
OLMI_API StatusCode olmiCopyConstBorder_32s_AC4IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const int32_t* value);
/* As values pass through unchanged, NaN and the infinities can serve as the border value and can
   stand in the source. A double such as 0.1 is rounded to float at the call, so a border pixel
   compared with 0.1 afterwards is unequal; compare it with 0.1f. */
OLMI_API StatusCode olmiCopyConstBorder_32f_C1R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left, float value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C1R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, float value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C1IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, float value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C3R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C3R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C3IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C4R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C4R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_C4IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);
/* A pixel takes 4 * 4 = 16 bytes although only 12 of them are written, so a region 9 pixels wide
   needs 9 * 16 = 144 bytes a row, as with C4. Steps and buffers must be laid out for four channels
   in the source as well as in the destination. */
OLMI_API StatusCode olmiCopyConstBorder_32f_AC4R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_AC4R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);
OLMI_API StatusCode olmiCopyConstBorder_32f_AC4IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left, const float* value);

/* CopyReplicateBorder: a pixel of the border gets the value of the nearest pixel of the image.
   If src and dst are the same pointer, R works like IR with dstStep; srcStep isn't looked at. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
/* Row and column can be worked out separately, each limited to the image. For a row a b c d with
   left 2 in a region 9 wide, the columns run from -2 to 6 and are limited to 0 to 3, which gives a
   a a b c d d d d. The blocks at the corners therefore consist of the corner pixel alone: row -1,
   column -2 takes row 0, column 0. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C1R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The border depends only on the pixels of the image, and these aren't written. After a change to
   the image the call can simply be repeated with the same arguments to bring the border up to
   date; nothing has to be cleared first. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C1IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* Equal pointers change the meaning of dst. Normally it is the first pixel of the region; then it
   is the first pixel of the image, and the region begins top rows and left pixels before it.
   Passing the start of a buffer twice doesn't move the image into its place but writes in front of
   the buffer. Only exact equality has this effect: any other overlap breaks the rule for R. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C3R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C3R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C3IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* With different pointers each step belongs to its own image, so the two may differ, and both must
   be positive. With equal pointers a srcStep of 0, or one unlike dstStep, brings no error, and the
   rows are taken to lie dstStep apart. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C4R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C4R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_C4IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The nearest pixel gives only its first three channels, so a border pixel joins colours from the
   edge of the image with the alpha that the destination held before. Use C4 if the border is to
   take the alpha of the edge too. */
OLMI_API StatusCode olmiCopyReplicateBorder_8u_AC4R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_AC4R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_8u_AC4IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C1R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C1R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C1IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The const on src only says that nothing is written through that pointer. If dst is the same
   pointer, the memory around the image is written through dst, so a caller can't conclude from the
   const that the buffer as a whole stays as it is. */
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C3R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C3R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C3IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C4R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C4R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_C4IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_AC4R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_AC4R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16u_AC4IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C1R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C1R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* This border can be built up in stages, taking the result as the next image: a b c with one pixel
   on each side gives a a b c c, and one more gives a a a b c c c, the same as two at once. The
   mirrored and wrapped borders don't have this property. */
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C1IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C3R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C3R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C3IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C4R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C4R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_C4IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_AC4R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_AC4R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_16s_AC4IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* An image of a single pixel is valid, since its sizes are positive. That pixel is then the
   nearest one everywhere, and the whole region takes its value. In the same way an image of one
   row is repeated in all rows above and below it. */
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C1R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C1R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C1IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C1IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C3R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C3R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C3IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C3IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C4R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C4R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C4IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_C4IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_AC4R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_AC4R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_AC4IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32s_AC4IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* For a row 1 3 7 with two border pixels on the right, this family continues 7 7, the mirrored one
   3 1 and the wrapped one 1 3. Here the difference between neighbours is therefore 0 from the edge
   outwards, which matters to filters that look for edges. */
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C1R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C1R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C1IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C1IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C3R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C3R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C3IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C3IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C4R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C4R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* To prepare a buffer for IR, allocate the whole region and find the image's first pixel from its
   start: go down top rows, then along left pixels. With four channels and left 2 that is 2 * 4 = 8
   floats into the row. Pass this pointer, not the start of the buffer, which is still the one to
   free. */
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C4IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_C4IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_AC4R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_AC4R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyReplicateBorder_32f_AC4IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);

/* CopyMirrorBorder: the image is mirrored at its edge pixels, which aren't repeated: c b a b c. A wide border goes back
   and forth.
   If src and dst are the same pointer, R works like IR with dstStep; srcStep isn't looked at. */
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
/* For an image n pixels wide the pattern repeats every 2 * (n - 1) columns. With a b c that is 4:
   column -1 takes column 1, column -2 takes 2, and column -5 is the same as -5 + 8 = 3, which is
   mirrored to 4 - 3 = 1. A left border of 5 thus reads b a b c b before the image a b c. Rows
   follow the same rule with the height. */
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C1R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The full border has to be made in one call. For a b c, two pixels on each side give c b a b c b
   a. Adding one pixel and then another to the result gives b a b c b and then a b a b c b c,
   because the second call mirrors at the edge of the first border and not at that of the image. */
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C1IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* In the corners the mirroring applies to rows and columns at once: the border pixel one row above
   and one pixel left of the image takes the pixel at row 1, column 1, not the corner pixel. All
   channels of a pixel move together, so their order within it isn't reversed. */
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C3R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C3R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C3IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* This family offers four channels only as C4, which writes the fourth like the rest: the border
   gets mirrored alpha, and R copies the source's alpha too. If the destination's alpha has to
   survive, the caller must save it and put it back. */
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C4R(const uint8_t* src, int srcStep, RoiSize srcRoi, uint8_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C4R_L(const uint8_t* src, int64_t srcStep, RoiSizeL srcRoi, uint8_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_8u_C4IR_L(uint8_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C1R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C1R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* IR writes the border alone, R the border and the copy. For a 4 x 3 image in a 9 x 6 region that
   is 54 - 12 = 42 pixels against 54. An image produced straight into its place inside the larger
   buffer therefore saves the copy and a second buffer. */
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C1IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C3R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C3R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C3IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C4R(const uint16_t* src, int srcStep, RoiSize srcRoi, uint16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C4R_L(const uint16_t* src, int64_t srcStep, RoiSizeL srcRoi, uint16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16u_C4IR_L(uint16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* An image one pixel wide or high passes the checks, but in that direction both edges are the same
   pixel and the period 2 * (n - 1) comes to 0. Code that works out the source position itself must
   treat this case apart, or it divides by zero. */
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C1R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C1R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C1IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C3R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C3R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C3IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C4R(const int16_t* src, int srcStep, RoiSize srcRoi, int16_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C4R_L(const int16_t* src, int64_t srcStep, RoiSizeL srcRoi, int16_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_16s_C4IR_L(int16_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The shortest row with two distinct edges shows the back and forth best: a b has a period of 2 *
   (2 - 1) = 2, so the pixels alternate. With three border pixels on each side the row becomes b a
   b a b a b a. */
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C1R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C1R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C1IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C1IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C3R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C3R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C3IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C3IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C4R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C4R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C4IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32s_C4IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The edge pixel has the same neighbour on both sides. In a row 1 3 7 the pixel left of the 1 is
   3, so a central difference there gives 3 - 3 = 0, and a symmetric filter sees symmetric data.
   With the replicated border the same difference would be 3 - 1 = 2. */
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C1R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C1R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C1IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C1IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C3R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C3R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C3IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C3IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C4R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C4R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C4IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyMirrorBorder_32f_C4IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);

/* CopyWrapBorder: the image is repeated in every direction, like a tile.
   If src and dst are the same pointer, R works like IR with dstStep, once all arguments are checked. */
OLMI_API StatusCode olmiCopyWrapBorder_32s_C1R(const int32_t* src, int srcStep, RoiSize srcRoi, int32_t* dst, int dstStep, RoiSize dstRoi, int top, int left);
/* Unlike the replicated and mirrored families, this one looks at srcStep even if the pointers are
   equal: it must be positive although the work is then done with dstStep. A caller who passes 0
   there because the others accept it gets an error here. */
OLMI_API StatusCode olmiCopyWrapBorder_32s_C1R_L(const int32_t* src, int64_t srcStep, RoiSizeL srcRoi, int32_t* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* The source column is the column modulo the width, taken as a number from 0 up. For a b c, column
   -1 takes 2 and column -5 takes 1. In C, -5 % 3 is -2, so the width has to be added once to get
   1; code that recomputes a position must not forget this for the columns left of the image and
   the rows above it. */
OLMI_API StatusCode olmiCopyWrapBorder_32s_C1IR(int32_t* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
/* As with the mirrored border, the full width must be asked for at once. Two pixels on each side
   of a b c give b c a b c a b. One pixel and then another gives c a b c a and then a c a b c a c,
   since the second call repeats the widened row and not the image. */
OLMI_API StatusCode olmiCopyWrapBorder_32s_C1IR_L(int32_t* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);
/* A border pixel takes its value from the opposite side of the image, so left and right, and top
   and bottom, are neighbours. The pixel diagonally above and left of the image takes the last
   pixel of the last row. This suits periodic data; in other images it puts a jump at the edge. */
OLMI_API StatusCode olmiCopyWrapBorder_32f_C1R(const float* src, int srcStep, RoiSize srcRoi, float* dst, int dstStep, RoiSize dstRoi, int top, int left);
OLMI_API StatusCode olmiCopyWrapBorder_32f_C1R_L(const float* src, int64_t srcStep, RoiSizeL srcRoi, float* dst, int64_t dstStep, RoiSizeL dstRoi, int64_t top, int64_t left);
/* Large borders turn the call into a way to tile a buffer: an image 4 pixels wide in a region 12
   wide with left 4 stands in the middle, with one full copy on either side. The region needn't be
   a multiple of the image; the last copies are cut off where it ends. */
OLMI_API StatusCode olmiCopyWrapBorder_32f_C1IR(float* srcDst, int srcDstStep, RoiSize srcRoi, RoiSize dstRoi, int top, int left);
/* top and left also set where the pattern starts. With a 4 x 3 image, top 1 and left 2, the
   region's first pixel is row -1, column -2, which takes row -1 + 3 = 2 and column -2 + 4 = 2 of
   the image. Offsets larger by a whole height or width give the same start, provided that the
   image still fits. */
OLMI_API StatusCode olmiCopyWrapBorder_32f_C1IR_L(float* srcDst, int64_t srcDstStep, RoiSizeL srcRoi, RoiSizeL dstRoi, int64_t top, int64_t left);

#ifdef __cplusplus
}
#endif

#endif

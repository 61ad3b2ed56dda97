/* Pixels as another type: plain conversions, linear transforms, and images of one bit a pixel. */
#ifndef OLMI_CONVERT_H
#define OLMI_CONVERT_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Convert: the same values in another type. Values that it can't hold are rounded and saturated to its range: from
   signed to unsigned, negative ones become 0.

   roundMode: RoundZero, RoundNear, or any other value for ties away from zero. scaleFactor: any value; the result is
   the pixel times 2^-scaleFactor, rounded as roundMode says. A NaN becomes the largest or the smallest value of the
   destination's type, depending on the function and on roundMode.

   Checks: pointers, sizes, steps. The forms Rs, RSfs and IRSfs and 8s16s, 16s32s, 16u32s, 16u32u, 32s32f and 32u32f use
   any step as it is. C3R and C4R of 8u16u, 8u16s, 8u32s, 8u32f, 16u8u, 16u32f, 16s8u, 32f8u and 32f16u check the width
   before the pointers. */
OLMI_API StatusCode olmiConvert_8s16s_C1R(const int8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
/* Negative pixels become 0 and the rest keep their value: -5 gives 0, 127 gives 127. The upper
   limit is never met, because a signed byte ends at 127. The steps aren't tested here, so the
   caller answers for them. */
OLMI_API StatusCode olmiConvert_8s16u_C1Rs(const int8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
/* A float holds all 256 signed byte values exactly, so there is nothing to round and no roundMode
   to pass. */
OLMI_API StatusCode olmiConvert_8s32f_C1R(const int8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32f_C3R(const int8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32f_C4R(const int8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32f_AC4R(const int8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The sign is kept, so -128 stays -128. Unlike 8s16s and 16s32s, this pair isn't among those that
   take any step, so a bad step is reported. */
OLMI_API StatusCode olmiConvert_8s32s_C1R(const int8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32s_C3R(const int8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32s_C4R(const int8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s32s_AC4R(const int8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
/* A negative pixel gives 0 and doesn't wrap round to a value near 4294967295. */
OLMI_API StatusCode olmiConvert_8s32u_C1Rs(const int8_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8s64f_C1R(const int8_t* src, int srcStep, double* dst, int dstStep, RoiSize roi);
/* Both types are one byte wide, but this isn't a copy of the bytes: -1, stored as 0xFF, becomes 0
   and not 255. */
OLMI_API StatusCode olmiConvert_8s8u_C1Rs(const int8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
/* With a bad width and a null pointer in the same call, the width decides the status, while the
   C1R and AC4R forms look at the pointers first. Keep this in mind when testing for a particular
   error code. */
OLMI_API StatusCode olmiConvert_8u16s_C3R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16s_C4R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16s_AC4R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
/* The number stays the same, so 255 gives 255, which is nearly black in a 16-bit image. To stretch
   the range so that 255 gives 65535, use olmiScale_8u16u_C1R. */
OLMI_API StatusCode olmiConvert_8u16u_C1R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16u_C3R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16u_C4R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u16u_AC4R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
/* The results run from 0.0 to 255.0 and aren't brought to 0 ... 1. For another range use
   olmiScale_8u32f_C1R with low and high. */
OLMI_API StatusCode olmiConvert_8u32f_C1R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32f_C3R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32f_C4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32f_AC4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32s_C1R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32s_C3R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32s_C4R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_8u32s_AC4R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
/* Half of the source range lies above 127, so the scale factor matters. With 0, a pixel of 200
   saturates to 127; with 1, 200 gives 100, and 255 gives 127.5, which RoundZero cuts to 127 and
   ties away from zero raise to 128, saturated to 127. */
OLMI_API StatusCode olmiConvert_8u8s_C1RSfs(const uint8_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_16s16u_C1Rs(const int16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
/* A float has 24 significant bits, so every 16-bit integer arrives unchanged. */
OLMI_API StatusCode olmiConvert_16s32f_C1R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32f_C3R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32f_C4R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32f_AC4R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The four 16s32s forms take any step as it is. A wrong step gets no error status, so it has to be
   right before the call. */
OLMI_API StatusCode olmiConvert_16s32s_C1R(const int16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32s_C3R(const int16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32s_C4R(const int16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32s_AC4R(const int16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s32u_C1Rs(const int16_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi);
/* A scale factor of 8 fits the whole source range into the destination: -32768 / 256 is exactly
   -128, and 32767 / 256 is 127.996, which is 127 with RoundZero and also 127 otherwise, by
   saturation from 128. */
OLMI_API StatusCode olmiConvert_16s8s_C1RSfs(const int16_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* This clips and doesn't compress: -5 gives 0, 300 gives 255, and 0 stays 0. olmiScale_16s8u_C1R
   maps the full range instead, and there 0 lands in the middle, at 128. */
OLMI_API StatusCode olmiConvert_16s8u_C1R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s8u_C3R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s8u_C4R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16s8u_AC4R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* With scale factor 0, everything from 32768 up becomes 32767. A factor of 1 keeps the whole range
   apart from the lowest bit: 65535 gives 32767.5, which ends as 32767 in each mode, by cutting or
   by saturation. */
OLMI_API StatusCode olmiConvert_16u16s_C1RSfs(const uint16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_16u32f_C1R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32f_C3R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32f_C4R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32f_AC4R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The largest source value, 65535, fits easily, so nothing saturates. The steps go untested in all
   four 16u32s forms. */
OLMI_API StatusCode olmiConvert_16u32s_C1R(const uint16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32s_C3R(const uint16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32s_C4R(const uint16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32s_AC4R(const uint16_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u32u_C1R(const uint16_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi);
/* The source has nine more bits than the positive half of the destination, so a factor of 9 is the
   smallest that keeps large pixels apart: 40000 / 512 is 78.125 and gives 78. With a factor of 8
   it would be 156.25, saturated to 127. */
OLMI_API StatusCode olmiConvert_16u8s_C1RSfs(const uint16_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Every pixel of 256 or more becomes 255, so a typical 16-bit image turns almost white.
   olmiScale_16u8u_C1R divides the range instead, and there 256 gives 1. */
OLMI_API StatusCode olmiConvert_16u8u_C1R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u8u_C3R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u8u_C4R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_16u8u_AC4R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* Scaling comes before saturation: 100000 with a factor of 2 is 25000 and fits, while with a
   factor of 1 it is 50000 and saturates to 32767. */
OLMI_API StatusCode olmiConvert_32s16s_C1RSfs(const int32_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_32s16u_C1RSfs(const int32_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Integers beyond 2^24 in size may have no exact float: 16777217 lies between two floats and can't
   be kept. Smaller ones arrive exactly. */
OLMI_API StatusCode olmiConvert_32s32f_C1R(const int32_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s32u_C1Rs(const int32_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi);
/* There is no scale factor in the 32s8s forms, only clipping to -128 ... 127: 1000 gives 127 and
   -1000 gives -128. */
OLMI_API StatusCode olmiConvert_32s8s_C1R(const int32_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8s_C3R(const int32_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8s_C4R(const int32_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8s_AC4R(const int32_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8u_C1R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* 32s8u isn't among the pairs that test the width first, so here a null pointer is reported before
   a bad width, unlike in olmiConvert_16s8u_C3R. */
OLMI_API StatusCode olmiConvert_32s8u_C3R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8u_C4R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiConvert_32s8u_AC4R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
/* For example, 4000000000 with a factor of 17 is 30517.578: RoundZero gives 30517, the other modes
   30518. With a factor of 16 it would be 61035.156 and saturate to 32767. */
OLMI_API StatusCode olmiConvert_32u16s_C1RSfs(const uint32_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_32u16u_C1RSfs(const uint32_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The scale factor decides whether large values survive: 3000000000 saturates to 2147483647 with a
   factor of 0 and becomes 1500000000 with a factor of 1. */
OLMI_API StatusCode olmiConvert_32u32s_C1RSfs(const uint32_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* A factor as large as the pixel's width is allowed. With 32 every result is below 1, so
   4294967295 gives 0 with RoundZero and 1 with the other modes. */
OLMI_API StatusCode olmiConvert_32u8s_C1RSfs(const uint32_t* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* A negative factor multiplies: with -2, a pixel of 60 gives 240, while 64 gives 256 and saturates
   to 255. */
OLMI_API StatusCode olmiConvert_32u8u_C1RSfs(const uint32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_32u32f_C1R(const uint32_t* src, int srcStep, float* dst, int dstStep, RoiSize roi);
/* The modes differ on halves and fractions: 2.5 gives 2 with RoundZero and 3 with ties away from
   zero, and -2.5 gives -2 and -3. 40000.0 saturates to 32767. Since a NaN may end at either limit,
   replace NaNs beforehand if the result matters. */
OLMI_API StatusCode olmiConvert_32f16s_C1R(const float* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16s_C3R(const float* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16s_C4R(const float* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16s_AC4R(const float* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode);
/* A negative factor makes fixed-point numbers: with -8 the result has eight fractional bits, so
   1.5 becomes 1.5 * 256 = 384. Unlike olmiConvert_32f16s_C1R, this form takes any step, even when
   the factor is 0. */
OLMI_API StatusCode olmiConvert_32f16s_C1RSfs(const float* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Values just past the top stay at the limit whatever the mode: 65535.7 gives 65535. A negative
   pixel such as -3.0 gives 0. */
OLMI_API StatusCode olmiConvert_32f16u_C1R(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16u_C3R(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16u_C4R(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16u_AC4R(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f16u_C1RSfs(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Floats of 2^31 and more saturate to 2147483647. Above 2^24 a float has no fraction left, so with
   a factor of 0 roundMode makes no difference to such pixels. */
OLMI_API StatusCode olmiConvert_32f32s_C1RSfs(const float* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The unsigned range reaches twice as high as in 32f32s: 3000000000.0 is kept here and saturates
   there. In exchange, negative pixels are lost to 0. */
OLMI_API StatusCode olmiConvert_32f32u_C1RSfs(const float* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* The pointer is void because the buffer holds floats before the call and uint32_t afterwards.
   Both take four bytes, so one step serves for both and each pixel fits its old place. Read the
   buffer as uint32_t from then on: a second call would take the bits of the integers for floats. */
OLMI_API StatusCode olmiConvert_32f32u_C1IRSfs(void* srcDst, int srcDstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_32f8s_C1R(const float* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8s_C3R(const float* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8s_C4R(const float* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8s_AC4R(const float* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8s_C1RSfs(const float* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* Pixels of 0 ... 1 come out as only 0 or 1, since no scaling takes place: 0.7 gives 0 with
   RoundZero and 1 otherwise. Bring them to 0 ... 255 first, or use olmiScale_32f8u_C1R with low 0
   and high 1. */
OLMI_API StatusCode olmiConvert_32f8u_C1R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8u_C3R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8u_C4R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode);
OLMI_API StatusCode olmiConvert_32f8u_AC4R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode);
/* With a factor of -8, pixels of 0 ... 1 fill the byte range: 0.5 gives 128, and 1.0 gives 256,
   saturated to 255. */
OLMI_API StatusCode olmiConvert_32f8u_C1RSfs(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_64f16s_C1RSfs(const double* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_64f16u_C1RSfs(const double* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
/* For example, 300.0 with a factor of 2 is 75 and fits; with a factor of 1 it is 150 and saturates
   to 127. */
OLMI_API StatusCode olmiConvert_64f8s_C1RSfs(const double* src, int srcStep, int8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);
OLMI_API StatusCode olmiConvert_64f8u_C1RSfs(const double* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int roundMode, int scaleFactor);

/* ScaleC: pixel * multiplier + addend, rounded as the processor is set (to nearest, ties to even, unless the caller
   changed it) and saturated; a NaN becomes the smallest value of an integer type. HintAccurate computes in double
   precision, any other hint faster, in single precision: 32s and 64f pixels lose digits, and values beyond the range of
   a float become infinite. 64f to 64f always computes in double precision. Steps count by whole elements.

   Checks: pointers, sizes, steps. A multiplier of 1 with an addend of 0 is a plain conversion or copy, with the checks
   of olmiConvert (RoundNear, scale factor 0) or olmiCopy; not so where a type is 64f. */
OLMI_API StatusCode olmiScaleC_8u_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* A multiplier of 1 with an addend of -128 moves the range without loss: 0 gives -128 and 255
   gives 127. With an addend of 0 the call becomes olmiConvert_8u8s_C1RSfs, which saturates 200 to
   127 and takes any step. */
OLMI_API StatusCode olmiScaleC_8u8s_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
/* A multiplier of 257 fills the destination: 255 * 257 = 65535. Anything larger saturates the
   brightest pixels. */
OLMI_API StatusCode olmiScaleC_8u16u_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8u16s_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
/* The hint matters even for small pixels when the result is large: 255 * 100001 = 25500255 needs
   more than the 24 bits of a float, so only HintAccurate can give it exactly. */
OLMI_API StatusCode olmiScaleC_8u32s_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8u32f_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
/* The destination's type doesn't choose the precision. Without HintAccurate the doubles carry only
   what single precision computed, so a multiplier like 0.1 is right to about seven digits. */
OLMI_API StatusCode olmiScaleC_8u64f_C1R(const uint8_t* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
/* An addend of 128 with a multiplier of 1 keeps every pixel apart: -128 gives 0 and 127 gives 255.
   Without the addend the negative half becomes 0. */
OLMI_API StatusCode olmiScaleC_8s8u_C1R(const int8_t* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* Negating with a multiplier of -1 has one exception: -128 would give 128 and saturates to 127. */
OLMI_API StatusCode olmiScaleC_8s_C1R(const int8_t* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s16u_C1R(const int8_t* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s16s_C1R(const int8_t* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s32s_C1R(const int8_t* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s32f_C1R(const int8_t* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s64f_C1R(const int8_t* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u8u_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u8s_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u16s_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
/* Even 32 bits can overflow: 65535 * 65535 is 4294836225 and saturates to 2147483647. */
OLMI_API StatusCode olmiScaleC_16u32s_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u32f_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u64f_C1R(const uint16_t* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s8u_C1R(const int16_t* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s8s_C1R(const int16_t* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s16u_C1R(const int16_t* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
/* Ties to even show up when halving: with a multiplier of 0.5, 3 gives 1.5 and becomes 2, while 5
   gives 2.5 and also becomes 2. This holds for the processor's default rounding. */
OLMI_API StatusCode olmiScaleC_16s_C1R(const int16_t* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s32s_C1R(const int16_t* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s32f_C1R(const int16_t* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s64f_C1R(const int16_t* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s8u_C1R(const int32_t* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s8s_C1R(const int32_t* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s16u_C1R(const int32_t* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s16s_C1R(const int32_t* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
/* Single precision can't hold a pixel such as 16777217, so without HintAccurate a large pixel may
   change even where only a small addend is asked for. A multiplier of 1 with an addend of 0 goes
   to olmiCopy and keeps all digits under any hint. */
OLMI_API StatusCode olmiScaleC_32s_C1R(const int32_t* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s32f_C1R(const int32_t* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s64f_C1R(const int32_t* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
/* A NaN gives 0 here, but with a multiplier of 1 and an addend of 0 the rules of olmiConvert
   apply, and it may become the largest value instead. */
OLMI_API StatusCode olmiScaleC_32f8u_C1R(const float* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f8s_C1R(const float* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f16u_C1R(const float* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f16s_C1R(const float* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f32s_C1R(const float* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f_C1R(const float* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f64f_C1R(const float* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
/* The hint can change the result completely: a pixel of 1e39 with a multiplier of 1e-37 gives 100
   with HintAccurate. Otherwise the pixel is already infinite as a float, and the result saturates
   to 255. */
OLMI_API StatusCode olmiScaleC_64f8u_C1R(const double* src, int srcStep, double multiplier, double addend, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f8s_C1R(const double* src, int srcStep, double multiplier, double addend, int8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f16u_C1R(const double* src, int srcStep, double multiplier, double addend, uint16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f16s_C1R(const double* src, int srcStep, double multiplier, double addend, int16_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f32s_C1R(const double* src, int srcStep, double multiplier, double addend, int32_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f32f_C1R(const double* src, int srcStep, double multiplier, double addend, float* dst, int dstStep, RoiSize roi, int hint);
/* The hint has no effect on precision here. A multiplier of 1 with an addend of 0 isn't passed on
   to olmiCopy, so the checks remain those of ScaleC. */
OLMI_API StatusCode olmiScaleC_64f_C1R(const double* src, int srcStep, double multiplier, double addend, double* dst, int dstStep, RoiSize roi, int hint);
/* The source is overwritten, so rounding and saturation can't be undone by a second call: 200
   times 2 saturates to 255, and that times 0.5 gives 128, not 200. Combine several transforms into
   one multiplier and addend. */
OLMI_API StatusCode olmiScaleC_8u_C1IR(uint8_t* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_8s_C1IR(int8_t* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16u_C1IR(uint16_t* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_16s_C1IR(int16_t* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32s_C1IR(int32_t* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_32f_C1IR(float* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);
OLMI_API StatusCode olmiScaleC_64f_C1IR(double* srcDst, int srcDstStep, double multiplier, double addend, RoiSize roi, int hint);

/* Scale: maps the whole range of one integer type to that of another; for 32f, the range low ... high to or from 0 ...
   255. HintAccurate gives the nearest value; any other hint may give the one above it. From 32f, pixels outside the
   range saturate; results are rounded as the processor is set, AC4 to nearest.

   Checks: for 32f low < high (ErrScaleRange), then pointers, sizes, steps. */
OLMI_API StatusCode olmiScale_16s8u_C1R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* The ends of the type are fixed points: -32768 gives 0 and 32767 gives 255. 0 lies at 32768 / 257
   = 127.502, so HintAccurate gives 128 and another hint may give 129. Don't compare results made
   with different hints for equality. */
OLMI_API StatusCode olmiScale_16s8u_C3R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_16s8u_C4R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_16s8u_AC4R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* In effect this divides by 257, as 65535 / 257 = 255. A pixel of 1000 is 3.89, so HintAccurate
   gives 4 and another hint may give 5. */
OLMI_API StatusCode olmiScale_16u8u_C1R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_16u8u_C3R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_16u8u_C4R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_16u8u_AC4R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* The range is that of the type, not of the image: one step of the result covers about 16.8
   million source values, so pixels of 0 ... 1000 all become the same grey, 128 with HintAccurate. */
OLMI_API StatusCode olmiScale_32s8u_C1R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_32s8u_C3R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_32s8u_C4R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
OLMI_API StatusCode olmiScale_32s8u_AC4R(const int32_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int hint);
/* Each step of the source is worth exactly 257, starting from -32768: 0 gives -32768, 128 gives
   128 and 255 gives 32767. As every result is a whole number, there is nothing to round and no
   hint. */
OLMI_API StatusCode olmiScale_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16s_C3R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16s_C4R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16s_AC4R(const uint8_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi);
/* The result is the pixel times 257, so 128 gives 32896. olmiScale_16u8u_C1R with HintAccurate
   turns this back into the same byte. */
OLMI_API StatusCode olmiScale_8u16u_C1R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16u_C3R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16u_C4R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u16u_AC4R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
/* 4294967295 / 255 is exactly 16843009, so the result is the pixel times that, minus 2147483648: 0
   gives the smallest int32_t, 1 gives -2130640639 and 255 the largest. */
OLMI_API StatusCode olmiScale_8u32s_C1R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u32s_C3R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u32s_C4R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiScale_8u32s_AC4R(const uint8_t* src, int srcStep, int32_t* dst, int dstStep, RoiSize roi);
/* The result is (pixel - low) * 255 / (high - low). With low 0 and high 1, 0.5 gives 127.5,
   rounded to 128 by default, 1.2 gives 255 and -0.1 gives 0. Equal limits, as from the minimum and
   maximum of a flat image, return ErrScaleRange, so handle that case before the call. */
OLMI_API StatusCode olmiScale_32f8u_C1R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, float low, float high);
OLMI_API StatusCode olmiScale_32f8u_C3R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, float low, float high);
OLMI_API StatusCode olmiScale_32f8u_C4R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, float low, float high);
/* This form alone of the four 32f8u ones doesn't follow the processor's rounding setting, so after
   a change of that setting its results may differ from those of C4R. */
OLMI_API StatusCode olmiScale_32f8u_AC4R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, float low, float high);
/* The result is low + pixel * (high - low) / 255: with low -1 and high 1, 0 gives -1, 51 gives
   -0.6 and 255 gives 1. As low must be the smaller one, swapping the two to invert an image
   returns ErrScaleRange. */
OLMI_API StatusCode olmiScale_8u32f_C1R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, float low, float high);
OLMI_API StatusCode olmiScale_8u32f_C3R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, float low, float high);
OLMI_API StatusCode olmiScale_8u32f_C4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, float low, float high);
OLMI_API StatusCode olmiScale_8u32f_AC4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, float low, float high);

/* BinToGray: turns an image of one bit a pixel into grey: value0 for every 0, value1 for every 1. In each row, pixel x
   is bit (offset + x) % 8 of byte (offset + x) / 8, counted from the least significant bit, where offset is the last
   three bits of srcBitOffset: it never skips whole bytes. Most file formats begin with the most significant bit.

   Checks: pointers, sizes, steps, then a negative offset (ErrSize). */
OLMI_API StatusCode olmiBinToGray_1u8u_C1R(const uint8_t* src, int srcStep, int srcBitOffset, uint8_t* dst, int dstStep, RoiSize roi, uint8_t value0, uint8_t value1);
/* With an offset of 3, pixel 6 is bit 9, which is bit 1 of byte 1. An offset of 11 reads the same
   bits as 3, so to start further on, move src by offset / 8 bytes and pass the rest. */
OLMI_API StatusCode olmiBinToGray_1u16u_C1R(const uint8_t* src, int srcStep, int srcBitOffset, uint16_t* dst, int dstStep, RoiSize roi, uint16_t value0, uint16_t value1);
/* The two values need no order: a value0 greater than value1 gives an inverted image. If the data
   begins with the most significant bit, reverse the bits of each byte first: 0x80 means pixel 7
   here, but pixel 0 there. */
OLMI_API StatusCode olmiBinToGray_1u16s_C1R(const uint8_t* src, int srcStep, int srcBitOffset, int16_t* dst, int dstStep, RoiSize roi, int16_t value0, int16_t value1);
/* The offset is tested last, so a null pointer together with an offset of -1 is reported as the
   pointer's error. */
OLMI_API StatusCode olmiBinToGray_1u32f_C1R(const uint8_t* src, int srcStep, int srcBitOffset, float* dst, int dstStep, RoiSize roi, float value0, float value1);

/* GrayToBin: turns a grey image into one bit a pixel: 1 where the pixel is greater than the threshold. Bits lie as in
   BinToGray; those beside the region stay as they are. Checks: the same. */
OLMI_API StatusCode olmiGrayToBin_8u1u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, int dstBitOffset, RoiSize roi, uint8_t threshold);
/* A pixel equal to the threshold gives 0, so a threshold of 65535 clears every bit of the region.
   For "at least t", pass t - 1, with t above 0. */
OLMI_API StatusCode olmiGrayToBin_16u1u_C1R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, int dstBitOffset, RoiSize roi, uint16_t threshold);
/* With an offset of 3 and a width of 7, each row sets bits 3 to 7 of its first byte and bits 0 and
   1 of the next. The other bits keep what was there, so clear a new buffer beforehand, and don't
   let two threads write regions that share a byte. */
OLMI_API StatusCode olmiGrayToBin_16s1u_C1R(const int16_t* src, int srcStep, uint8_t* dst, int dstStep, int dstBitOffset, RoiSize roi, int16_t threshold);
/* A NaN isn't greater than any threshold and so counts as 0. An image made by
   olmiBinToGray_1u32f_C1R with the values 0 and 1 gives its bits back with a threshold of 0.5. */
OLMI_API StatusCode olmiGrayToBin_32f1u_C1R(const float* src, int srcStep, uint8_t* dst, int dstStep, int dstBitOffset, RoiSize roi, float threshold);

#ifdef __cplusplus
}
#endif

#endif

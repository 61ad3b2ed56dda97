/* The version, memory for images, and filling a region with one value. */
#ifndef OLMI_MEMORY_H
#define OLMI_MEMORY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* The version of the library: a constant record. */
OLMI_API const VersionRecord* olmiGetLibVersion(void);

/* Memory for an image of width x height pixels. Writes the distance between two rows, a multiple of 64 bytes. Returns
   null, with a step of 0, for a size that isn't positive or a row that is too long; null with the step of the image
   when only its total is too large or there is no memory. Free it with olmiFree. */
OLMI_API uint8_t* olmiMalloc_8u_C1(int width, int height, int* step);
/* The _L form takes the size and writes the step in 64 bits. Its step pointer must point to an
   int64_t, since an int is too small for what is written there. The olmiSet functions below take
   an int step, so check that the step fits before narrowing it. */
OLMI_API uint8_t* olmiMalloc_8u_C1_L(int64_t width, int64_t height, int64_t* step);
/* Test the returned pointer, not the step, to learn whether the call succeeded: when only the
   total is too large or memory runs out, the step is still that of the image although the result
   is null. */
OLMI_API uint8_t* olmiMalloc_8u_C2(int width, int height, int* step);
OLMI_API uint8_t* olmiMalloc_8u_C2_L(int64_t width, int64_t height, int64_t* step);
/* The width counts pixels, not bytes. A row of 100 pixels holds 300 bytes, and since the step is a
   multiple of 64 it is at least 320. The bytes after the 300th are padding, so the image can't be
   walked as one unbroken run of pixels. */
OLMI_API uint8_t* olmiMalloc_8u_C3(int width, int height, int* step);
OLMI_API uint8_t* olmiMalloc_8u_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API uint8_t* olmiMalloc_8u_C4(int width, int height, int* step);
OLMI_API uint8_t* olmiMalloc_8u_C4_L(int64_t width, int64_t height, int64_t* step);
/* AC4 pixels take four elements, like C4. The difference matters to functions such as
   olmiSet_8u_AC4R, which leave the fourth one alone, so alpha needs a fill of its own if it is to
   have a known value. */
OLMI_API uint8_t* olmiMalloc_8u_AC4(int width, int height, int* step);
OLMI_API uint8_t* olmiMalloc_8u_AC4_L(int64_t width, int64_t height, int64_t* step);
/* The step counts bytes while the pointer counts elements of 2 bytes. Row y starts at
   (uint16_t*)((uint8_t*)p + y * step); adding the step to p directly would go twice as far. A step
   of 128 bytes is 64 elements. */
OLMI_API uint16_t* olmiMalloc_16u_C1(int width, int height, int* step);
OLMI_API uint16_t* olmiMalloc_16u_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API uint16_t* olmiMalloc_16u_C2(int width, int height, int* step);
OLMI_API uint16_t* olmiMalloc_16u_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API uint16_t* olmiMalloc_16u_C3(int width, int height, int* step);
OLMI_API uint16_t* olmiMalloc_16u_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API uint16_t* olmiMalloc_16u_C4(int width, int height, int* step);
OLMI_API uint16_t* olmiMalloc_16u_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API uint16_t* olmiMalloc_16u_AC4(int width, int height, int* step);
OLMI_API uint16_t* olmiMalloc_16u_AC4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int16_t* olmiMalloc_16s_C1(int width, int height, int* step);
OLMI_API int16_t* olmiMalloc_16s_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int16_t* olmiMalloc_16s_C2(int width, int height, int* step);
OLMI_API int16_t* olmiMalloc_16s_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int16_t* olmiMalloc_16s_C3(int width, int height, int* step);
OLMI_API int16_t* olmiMalloc_16s_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int16_t* olmiMalloc_16s_C4(int width, int height, int* step);
OLMI_API int16_t* olmiMalloc_16s_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int16_t* olmiMalloc_16s_AC4(int width, int height, int* step);
OLMI_API int16_t* olmiMalloc_16s_AC4_L(int64_t width, int64_t height, int64_t* step);
/* With elements of 4 bytes, a row of 10 pixels holds 40 bytes, yet its step is at least 64. Divide
   the step by 4 to count it in elements; this leaves no remainder, because 64 is a multiple of 4. */
OLMI_API int32_t* olmiMalloc_32s_C1(int width, int height, int* step);
OLMI_API int32_t* olmiMalloc_32s_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int32_t* olmiMalloc_32s_C2(int width, int height, int* step);
OLMI_API int32_t* olmiMalloc_32s_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int32_t* olmiMalloc_32s_C3(int width, int height, int* step);
OLMI_API int32_t* olmiMalloc_32s_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int32_t* olmiMalloc_32s_C4(int width, int height, int* step);
OLMI_API int32_t* olmiMalloc_32s_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API int32_t* olmiMalloc_32s_AC4(int width, int height, int* step);
OLMI_API int32_t* olmiMalloc_32s_AC4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API float* olmiMalloc_32f_C1(int width, int height, int* step);
OLMI_API float* olmiMalloc_32f_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API float* olmiMalloc_32f_C2(int width, int height, int* step);
OLMI_API float* olmiMalloc_32f_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API float* olmiMalloc_32f_C3(int width, int height, int* step);
OLMI_API float* olmiMalloc_32f_C3_L(int64_t width, int64_t height, int64_t* step);
/* A pixel takes 16 bytes here, so the limit of an int step comes early: a width of 134217728
   pixels needs 2^31 bytes, one more than an int can hold, and the call returns null with a step of
   0. The _L form has a 64-bit step for such rows. */
OLMI_API float* olmiMalloc_32f_C4(int width, int height, int* step);
OLMI_API float* olmiMalloc_32f_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API float* olmiMalloc_32f_AC4(int width, int height, int* step);
OLMI_API float* olmiMalloc_32f_AC4_L(int64_t width, int64_t height, int64_t* step);
/* An element is a whole complex number, so adding 1 to the pointer passes over both of its parts.
   Row arithmetic still goes through a byte pointer, as the step counts bytes. */
OLMI_API Complex32s* olmiMalloc_32sc_C1(int width, int height, int* step);
OLMI_API Complex32s* olmiMalloc_32sc_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32s* olmiMalloc_32sc_C2(int width, int height, int* step);
OLMI_API Complex32s* olmiMalloc_32sc_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32s* olmiMalloc_32sc_C3(int width, int height, int* step);
OLMI_API Complex32s* olmiMalloc_32sc_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32s* olmiMalloc_32sc_C4(int width, int height, int* step);
OLMI_API Complex32s* olmiMalloc_32sc_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32s* olmiMalloc_32sc_AC4(int width, int height, int* step);
OLMI_API Complex32s* olmiMalloc_32sc_AC4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32f* olmiMalloc_32fc_C1(int width, int height, int* step);
OLMI_API Complex32f* olmiMalloc_32fc_C1_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32f* olmiMalloc_32fc_C2(int width, int height, int* step);
OLMI_API Complex32f* olmiMalloc_32fc_C2_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32f* olmiMalloc_32fc_C3(int width, int height, int* step);
OLMI_API Complex32f* olmiMalloc_32fc_C3_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32f* olmiMalloc_32fc_C4(int width, int height, int* step);
OLMI_API Complex32f* olmiMalloc_32fc_C4_L(int64_t width, int64_t height, int64_t* step);
OLMI_API Complex32f* olmiMalloc_32fc_AC4(int width, int height, int* step);
OLMI_API Complex32f* olmiMalloc_32fc_AC4_L(int64_t width, int64_t height, int64_t* step);

/* Gives back an image from any olmiMalloc function. */
OLMI_API void olmiFree(void* ptr);

/* Every pixel of the region gets the value.
   AC4: three values; the fourth channel, alpha, isn't touched.
   C3CR, C4CR: one channel gets the value; dst points to that channel of the first pixel.
   MR: only pixels whose byte in the mask isn't 0.
   Checks: pointers, size. Steps may be anything. */
OLMI_API StatusCode olmiSet_8u_C1R(uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* The value points to three elements in channel order, and a null pointer is an error here, unlike
   in C1R, where the value itself is passed. To fill part of an image, let dst point to the first
   pixel of that part: for x = 10, y = 5 this is p + 5 * step + 30. */
OLMI_API StatusCode olmiSet_8u_C3R(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
/* Four elements are read from value, alpha included. An array of three, which is enough for AC4R,
   is too short here. */
OLMI_API StatusCode olmiSet_8u_C4R(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_8u_AC4R(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi);
/* For the third channel pass p + 2: the fill then writes elements 2, 5, 8 and so on of each row.
   Keep p itself for olmiFree, which needs the pointer that olmiMalloc returned. */
OLMI_API StatusCode olmiSet_8u_C3CR(uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* This complements AC4R: with dst = p + 3 it writes elements 3, 7, 11 and so on, which are just
   the alpha values that AC4R leaves as they are. */
OLMI_API StatusCode olmiSet_8u_C4CR(uint8_t value, uint8_t* dst, int dstStep, RoiSize roi);
/* The mask needs the same width and height as the region, and has a step of its own. Any byte
   other than 0 selects its pixel in full: 1 and 255 do the same, and nothing is blended. */
OLMI_API StatusCode olmiSet_8u_C1MR(uint8_t value, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* The mask has one byte for each pixel, not for each channel. For a region 100 pixels wide, a mask
   row holds 100 bytes while the image row holds 300. */
OLMI_API StatusCode olmiSet_8u_C3MR(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_8u_C4MR(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* Two rules act together: a pixel whose mask byte is 0 keeps all four channels, and a selected
   pixel still keeps its alpha. */
OLMI_API StatusCode olmiSet_8u_AC4MR(const uint8_t* value, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* The value is converted to 16 bits at the call, before the function sees it, so one out of range
   wraps instead of being limited: 70000 arrives as 4464. No status reports this. */
OLMI_API StatusCode olmiSet_16u_C1R(uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16u_C3R(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16u_C4R(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16u_AC4R(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16u_C3CR(uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16u_C4CR(uint16_t value, uint16_t* dst, int dstStep, RoiSize roi);
/* The mask stays 8 bits deep whatever the pixel type, so maskStep is unrelated to dstStep. A
   16-bit image can't serve as its own mask without being converted first. */
OLMI_API StatusCode olmiSet_16u_C1MR(uint16_t value, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16u_C3MR(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16u_C4MR(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16u_AC4MR(const uint16_t* value, uint16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16s_C1R(int16_t value, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16s_C3R(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16s_C4R(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16s_AC4R(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi);
/* dst is moved by elements, not bytes: p + 1 is the second channel, 2 bytes further on. */
OLMI_API StatusCode olmiSet_16s_C3CR(int16_t value, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16s_C4CR(int16_t value, int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_16s_C1MR(int16_t value, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16s_C3MR(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16s_C4MR(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_16s_AC4MR(const int16_t* value, int16_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* A floating-point argument loses its fraction in the conversion to int32_t: 2.9 fills the region
   with 2. */
OLMI_API StatusCode olmiSet_32s_C1R(int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_C3R(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_C4R(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_AC4R(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_C3CR(int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_C4CR(int32_t value, int32_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32s_C1MR(int32_t value, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_32s_C3MR(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_32s_C4MR(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_32s_AC4MR(const int32_t* value, int32_t* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* Integers above 2^24 may not survive the conversion to float: 16777217 fills the region with
   16777216. */
OLMI_API StatusCode olmiSet_32f_C1R(float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_C3R(const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_C4R(const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_AC4R(const float* value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_C3CR(float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_C4CR(float value, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSet_32f_C1MR(float value, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_32f_C3MR(const float* value, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
OLMI_API StatusCode olmiSet_32f_C4MR(const float* value, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);
/* Since steps aren't checked, a wrong dstStep or maskStep isn't reported as an error; the caller
   must make sure that every row of both images lies within its memory. */
OLMI_API StatusCode olmiSet_32f_AC4MR(const float* value, float* dst, int dstStep, RoiSize roi, const uint8_t* mask, int maskStep);

#ifdef __cplusplus
}
#endif

#endif

/* A small picture found in a large one. */
#ifndef OLMI_MATCHING_H
#define OLMI_MATCHING_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* For every place of the template within the image: the sum of the absolute differences between its pixels and those
   under it. The result has (w - tplWidth + 1) x (h - tplHeight + 1) pixels; its smallest one is the best match. Sums of
   integers are multiplied by 2^-scaleFactor, which counts modulo 32, rounded to nearest with ties to even and limited to
   32 bits. algType must be ShapeValid and nothing else.

   All check the pointers, the steps (ErrStep: positive, and whole elements), the sizes (ErrSize: the template must fit into
   the image), algType (ErrNotSupported), whether dst shares memory with one of the images (ErrNotSupported), then the scale
   factor (ErrBadArg: negative). There is no buffer: GetBufferSize reports 0. It checks the pointer, the sizes, the type
   (ErrDataType), the channels and algType (ErrNotSupported). */
OLMI_API StatusCode olmiSADGetBufferSize(RoiSize srcSize, RoiSize tplSize, int dataType, int channels, int algType, int* bufferSize);
OLMI_API StatusCode olmiSAD_8u32s_C1RSfs(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_16u32s_C1RSfs(const uint16_t* src, int srcStep, RoiSize srcSize, const uint16_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_16s32s_C1RSfs(const int16_t* src, int srcStep, RoiSize srcSize, const int16_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_32f_C1R(const float* src, int srcStep, RoiSize srcSize, const float* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType);

#ifdef __cplusplus
}
#endif

#endif

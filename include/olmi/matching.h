/* A small picture found in a large one. */
#ifndef OLMI_MATCHING_H
#define OLMI_MATCHING_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* CrossCorrNorm, SqrDistanceNorm: for every place of the template in the image, how much the pixels under it are like
   its own. algType is the sum of an algorithm, which makes no difference, a shape and a normalisation. With ShapeValid
   the template stays within the image, and the result has (w - tplWidth + 1) x (h - tplHeight + 1) pixels. With
   ShapeSame it is as large as the image, and pixel (tplWidth / 2, tplHeight / 2) of the template lies on each pixel in
   turn. With ShapeFull it has all (w + tplWidth - 1) x (h + tplHeight - 1) places at which the two meet. Beyond its
   edges the image is 0. dst must not overlap the images.

   CrossCorrNorm adds up the products of the pixels; the largest result is the best match, whose place MaxIndx tells.
   Take CorrNormZeroMean to find a picture. It subtracts the means and divides by the lengths of both (the roots of the
   sums of their squares), so that a match gives 1 in any light; a flat area gives 0. CorrNormScaled only divides. With
   CorrNormNone the brightest place wins.
   SqrDistanceNorm adds up the squares of the differences; the smallest result is the best match. It takes CorrNormNone
   and CorrNormScaled, which divides by the two lengths, or by 2^-23 over an area of zeros.

   Results of 8 bits are multiplied by 2^-scaleFactor, rounded to nearest with ties to even and limited: with -7, a
   correlation of 1 becomes 128.

   All check the pointers, the sizes (ErrSize: the template must fit into the image), the steps, the buffer, then
   algType (ErrAlgorithmType). The buffer has the size that GetBufferSize reports for the same sizes, shape and
   normalisation; it checks the pointer, the sizes and algType. Where the buffer would need more than 2^31 - 1 bytes,
   all report an error. */
OLMI_API StatusCode olmiCrossCorrNormGetBufferSize(RoiSize srcSize, RoiSize tplSize, int algType, int* bufferSize);
OLMI_API StatusCode olmiCrossCorrNorm_32f_C1R(const float* src, int srcStep, RoiSize srcSize, const float* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiCrossCorrNorm_16u32f_C1R(const uint16_t* src, int srcStep, RoiSize srcSize, const uint16_t* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiCrossCorrNorm_8u32f_C1R(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiCrossCorrNorm_8u_C1RSfs(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, uint8_t* dst, int dstStep, int scaleFactor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiSqrDistanceNormGetBufferSize(RoiSize srcSize, RoiSize tplSize, int algType, int* bufferSize);
OLMI_API StatusCode olmiSqrDistanceNorm_32f_C1R(const float* src, int srcStep, RoiSize srcSize, const float* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiSqrDistanceNorm_16u32f_C1R(const uint16_t* src, int srcStep, RoiSize srcSize, const uint16_t* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiSqrDistanceNorm_8u32f_C1R(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiSqrDistanceNorm_8u_C1RSfs(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, uint8_t* dst, int dstStep, int scaleFactor, int algType, uint8_t* buffer);

/* SAD: for every place of the template within the image, the sum of the absolute differences between its pixels and
   those under it. The result has (w - tplWidth + 1) x (h - tplHeight + 1) pixels; its smallest one is the best match.
   Sums of integers are multiplied by 2^-scaleFactor, which counts modulo 32, rounded to nearest with ties to even and
   limited to 32 bits. algType must be ShapeValid and nothing else.

   All check the pointers, the steps (ErrStep: positive, and whole elements), the sizes (ErrSize: the template must fit
   into the image), algType (ErrNotSupported), whether dst shares memory with one of the images (ErrNotSupported), then
   the scale factor (ErrBadArg: negative). There is no buffer: GetBufferSize reports 0. It checks the pointer, the
   sizes, the type (ErrDataType), the channels and algType (ErrNotSupported). */
OLMI_API StatusCode olmiSADGetBufferSize(RoiSize srcSize, RoiSize tplSize, int dataType, int channels, int algType, int* bufferSize);
OLMI_API StatusCode olmiSAD_8u32s_C1RSfs(const uint8_t* src, int srcStep, RoiSize srcSize, const uint8_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_16u32s_C1RSfs(const uint16_t* src, int srcStep, RoiSize srcSize, const uint16_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_16s32s_C1RSfs(const int16_t* src, int srcStep, RoiSize srcSize, const int16_t* tpl, int tplStep, RoiSize tplSize, int32_t* dst, int dstStep, int algType, int scaleFactor);
OLMI_API StatusCode olmiSAD_32f_C1R(const float* src, int srcStep, RoiSize srcSize, const float* tpl, int tplStep, RoiSize tplSize, float* dst, int dstStep, int algType);

#ifdef __cplusplus
}
#endif

#endif

/* Two images laid over each other by the alpha of their pixels or by a key colour. */
#ifndef OLMI_COMPOSITING_H
#define OLMI_COMPOSITING_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* The operators, for colours A and B with alphas a and b from 0 to full scale (the type's maximum, 1.0 for 32f):

     AlphaOver   A a + B b (1 - a)      AlphaATop   A a b + B b (1 - a)
     AlphaIn     A a b                  AlphaXor    A a (1 - b) + B b (1 - a)
     AlphaOut    A a (1 - b)            AlphaPlus   A a + B b   (32f: not limited to 1)

   The colours of the result are premultiplied by its alpha, which is what the operator makes of white pixels. With
   AlphaPremulFlag added, the colours of the images are premultiplied already, and stand for A a and B b.

   All check the pointers, also those of all four planes, then the size, then the type of alpha (ErrAlphaType). Steps
   may be zero or negative. IR forms put the result in place of the second image. */

/* AlphaComp: alpha is the fourth channel (AC4) or plane (AP4) of each image, and of the result. The images of AC1 hold
   nothing but alpha. */
OLMI_API StatusCode olmiAlphaComp_8u_AC1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_8u_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t* srcDst, int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_8u_AP4R(const uint8_t* const src1[4], int src1Step, const uint8_t* const src2[4], int src2Step, uint8_t* const dst[4], int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_8u_AP4IR(const uint8_t* const src[4], int srcStep, uint8_t* const srcDst[4], int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16u_AC1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16u_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t* srcDst, int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16u_AP4R(const uint16_t* const src1[4], int src1Step, const uint16_t* const src2[4], int src2Step, uint16_t* const dst[4], int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16u_AP4IR(const uint16_t* const src[4], int srcStep, uint16_t* const srcDst[4], int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16s_AC1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16s_AC4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_16s_AC4IR(const int16_t* src, int srcStep, int16_t* srcDst, int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32s_AC1R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32s_AC4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, int32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32s_AC4IR(const int32_t* src, int srcStep, int32_t* srcDst, int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32u_AC1R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, uint32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32u_AC4R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, uint32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32u_AC4IR(const uint32_t* src, int srcStep, uint32_t* srcDst, int srcDstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32f_AC1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaComp_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi, int alphaType);

/* AlphaCompC: one constant alpha for each image. The fourth channel of C4 is a colour; the fourth channel of AC4 and
   the fourth plane are left alone. */
OLMI_API StatusCode olmiAlphaCompC_8u_C1R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2, int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_C1IR(const uint8_t* src, int srcStep, uint8_t alpha1, uint8_t* srcDst, int srcDstStep, uint8_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_C3R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2, int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_C3IR(const uint8_t* src, int srcStep, uint8_t alpha1, uint8_t* srcDst, int srcDstStep, uint8_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_C4R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2, int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_C4IR(const uint8_t* src, int srcStep, uint8_t alpha1, uint8_t* srcDst, int srcDstStep, uint8_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_AC4R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2, int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_AC4IR(const uint8_t* src, int srcStep, uint8_t alpha1, uint8_t* srcDst, int srcDstStep, uint8_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_AP4R(const uint8_t* const src1[4], int src1Step, uint8_t alpha1, const uint8_t* const src2[4], int src2Step, uint8_t alpha2, uint8_t* const dst[4], int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_8u_AP4IR(const uint8_t* const src[4], int srcStep, uint8_t alpha1, uint8_t* const srcDst[4], int srcDstStep, uint8_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C1R(const uint16_t* src1, int src1Step, uint16_t alpha1, const uint16_t* src2, int src2Step, uint16_t alpha2, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C1IR(const uint16_t* src, int srcStep, uint16_t alpha1, uint16_t* srcDst, int srcDstStep, uint16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C3R(const uint16_t* src1, int src1Step, uint16_t alpha1, const uint16_t* src2, int src2Step, uint16_t alpha2, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C3IR(const uint16_t* src, int srcStep, uint16_t alpha1, uint16_t* srcDst, int srcDstStep, uint16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C4R(const uint16_t* src1, int src1Step, uint16_t alpha1, const uint16_t* src2, int src2Step, uint16_t alpha2, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_C4IR(const uint16_t* src, int srcStep, uint16_t alpha1, uint16_t* srcDst, int srcDstStep, uint16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_AC4R(const uint16_t* src1, int src1Step, uint16_t alpha1, const uint16_t* src2, int src2Step, uint16_t alpha2, uint16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_AC4IR(const uint16_t* src, int srcStep, uint16_t alpha1, uint16_t* srcDst, int srcDstStep, uint16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_AP4R(const uint16_t* const src1[4], int src1Step, uint16_t alpha1, const uint16_t* const src2[4], int src2Step, uint16_t alpha2, uint16_t* const dst[4], int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16u_AP4IR(const uint16_t* const src[4], int srcStep, uint16_t alpha1, uint16_t* const srcDst[4], int srcDstStep, uint16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16s_C1R(const int16_t* src1, int src1Step, int16_t alpha1, const int16_t* src2, int src2Step, int16_t alpha2, int16_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_16s_C1IR(const int16_t* src, int srcStep, int16_t alpha1, int16_t* srcDst, int srcDstStep, int16_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32s_C1R(const int32_t* src1, int src1Step, int32_t alpha1, const int32_t* src2, int src2Step, int32_t alpha2, int32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32s_C1IR(const int32_t* src, int srcStep, int32_t alpha1, int32_t* srcDst, int srcDstStep, int32_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32u_C1R(const uint32_t* src1, int src1Step, uint32_t alpha1, const uint32_t* src2, int src2Step, uint32_t alpha2, uint32_t* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32u_C1IR(const uint32_t* src, int srcStep, uint32_t alpha1, uint32_t* srcDst, int srcDstStep, uint32_t alpha2, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32f_C1R(const float* src1, int src1Step, float alpha1, const float* src2, int src2Step, float alpha2, float* dst, int dstStep, RoiSize roi, int alphaType);
OLMI_API StatusCode olmiAlphaCompC_32f_C1IR(const float* src, int srcStep, float alpha1, float* srcDst, int srcDstStep, float alpha2, RoiSize roi, int alphaType);

/* AlphaPremul multiplies colours by the alpha of their pixel, AlphaPremulC by a constant, which becomes the alpha of
   all pixels in AC4 and AP4. */
OLMI_API StatusCode olmiAlphaPremulC_8u_C1R(const uint8_t* src, int srcStep, uint8_t alpha, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_C1IR(uint8_t alpha, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_C3R(const uint8_t* src, int srcStep, uint8_t alpha, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_C3IR(uint8_t alpha, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_C4R(const uint8_t* src, int srcStep, uint8_t alpha, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_C4IR(uint8_t alpha, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_AC4R(const uint8_t* src, int srcStep, uint8_t alpha, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_AC4IR(uint8_t alpha, uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_AP4R(const uint8_t* const src[4], int srcStep, uint8_t alpha, uint8_t* const dst[4], int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_8u_AP4IR(uint8_t alpha, uint8_t* const srcDst[4], int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_8u_AP4R(const uint8_t* const src[4], int srcStep, uint8_t* const dst[4], int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_8u_AP4IR(uint8_t* const srcDst[4], int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C1R(const uint16_t* src, int srcStep, uint16_t alpha, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C1IR(uint16_t alpha, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C3R(const uint16_t* src, int srcStep, uint16_t alpha, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C3IR(uint16_t alpha, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C4R(const uint16_t* src, int srcStep, uint16_t alpha, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_C4IR(uint16_t alpha, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_AC4R(const uint16_t* src, int srcStep, uint16_t alpha, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_AC4IR(uint16_t alpha, uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_AP4R(const uint16_t* const src[4], int srcStep, uint16_t alpha, uint16_t* const dst[4], int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremulC_16u_AP4IR(uint16_t alpha, uint16_t* const srcDst[4], int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_16u_AP4R(const uint16_t* const src[4], int srcStep, uint16_t* const dst[4], int dstStep, RoiSize roi);
OLMI_API StatusCode olmiAlphaPremul_16u_AP4IR(uint16_t* const srcDst[4], int srcDstStep, RoiSize roi);

/* CompColorKey: the first image, and the second one where the first has the key colour in all channels. Steps must be
   positive. */
OLMI_API StatusCode olmiCompColorKey_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, uint8_t colorKey);
OLMI_API StatusCode olmiCompColorKey_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t colorKey[3]);
OLMI_API StatusCode olmiCompColorKey_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t colorKey[4]);
OLMI_API StatusCode olmiCompColorKey_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, uint16_t colorKey);
OLMI_API StatusCode olmiCompColorKey_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t colorKey[3]);
OLMI_API StatusCode olmiCompColorKey_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t colorKey[4]);
OLMI_API StatusCode olmiCompColorKey_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, int16_t colorKey);
OLMI_API StatusCode olmiCompColorKey_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, const int16_t colorKey[3]);
OLMI_API StatusCode olmiCompColorKey_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, int16_t* dst, int dstStep, RoiSize roi, const int16_t colorKey[4]);

/* AlphaCompColorKey: both images are composited by constant alphas, without AlphaPremulFlag. Where a pixel of the first
   has the key colour, alpha included, the colour of the second is taken as it is. The alpha of the destination is left
   alone. */
OLMI_API StatusCode olmiAlphaCompColorKey_8u_AC4R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2, int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t colorKey[4], int alphaType);

#ifdef __cplusplus
}
#endif

#endif

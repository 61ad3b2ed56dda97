/* Cosine transforms, wavelets, packed spectra and windows. */
#ifndef OLMI_FREQUENCY_H
#define OLMI_FREQUENCY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* DCT of images of any size: the orthonormal cosine transform of each channel and its inverse,
     X(u, v) = a(u) b(v) * sum of x(j, k) * cos(pi (2j + 1) u / 2 width) * cos(pi (2k + 1) v / 2 height),
   with a(0) = 1 / sqrt(width), all other a = sqrt(2 / width), and b alike for the height. Few of the first coefficients
   say most about a picture. AC4 leaves alpha as it is. src may be dst.

   GetSize reports the bytes of three blocks: one for the plan, one that Init needs while it runs (null where it has 0
   bytes), and one to work in for each call that may run at the same time. Init builds the plan, which must stay where
   it is; any number of calls may share it. Both check the pointers (ErrNullPointer), then the size: ErrSize for 0 and
   less, for 2^25 or more in a side that isn't a power of two, and for a power above 2^27. ErrSizeOverflow, with sizes
   of 0: a block would be larger than an int can say.

   The transforms check the plan (ErrNullPointer, ErrPlanMismatch), the images, the steps (ErrStep), then the buffer;
   DCTInv of four channels looks for the buffer before it looks into the plan. */
OLMI_API StatusCode olmiDCTFwdGetSize_32f(RoiSize roi, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDCTFwdInit_32f(DctPlan* plan, RoiSize roi, uint8_t* initBuffer);
OLMI_API StatusCode olmiDCTFwd_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTFwd_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTFwd_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTFwd_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTInvGetSize_32f(RoiSize roi, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDCTInvInit_32f(DctPlan* plan, RoiSize roi, uint8_t* initBuffer);
OLMI_API StatusCode olmiDCTInv_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTInv_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTInv_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDCTInv_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

/* Fourier transforms of images of any size. */
#ifndef OLMI_FOURIER_H
#define OLMI_FOURIER_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* FFT: images of 2^orderX x 2^orderY pixels. The forward transform of an image x is
     X(u, v) = sum of x(j, k) * exp(-2 pi i (u j / width + v k / height)),
   the inverse one has exp(+2 pi i ...). `flag` says which of them divides by the number of pixels: FftDivFwdByN,
   FftDivInvByN, FftDivBySqrtN (both, by its square root) or FftNoDiv. `hint` has no effect.

   GetSize reports the bytes of three blocks: one for the plan, one that Init needs while it runs, and one to work in.
   Orders go up to 28, and up to 29 for the width of real images. GetSize checks the pointers (ErrNullPointer), then the
   orders (ErrFftOrder) and the flag (ErrFftFlag); Init the orders first. Orders of 29 and 30, where they are too large,
   are refused only after the flag. ErrSizeOverflow, with sizes of 0: a block would be larger than an int can say.

     olmiFFTGetSize_R_32f(9, 8, FftDivInvByN, 0, &planSize, &initSize, &bufferSize);     // 512 x 256 pixels
     olmiFFTInit_R_32f(9, 8, FftDivInvByN, 0, plan, initBuffer);
     olmiFFTFwd_RToPack_32f_C1R(src, srcStep, spectrum, spectrumStep, plan, buffer);

   The transforms check the plan (ErrNullPointer, ErrPlanMismatch), the images, the steps (ErrStep), then the buffer.
   The IR forms work in place. Threads can share a complex transform: first the rows, each as an image of its own, then
   the columns of the result. Only the last bits differ, but in all it can take several times as long.

   The spectrum of a real image is as large as the image, channel by channel; AC4 leaves alpha as it is. Each row holds,
   for one v,   X(0, v), Re X(1, v), Im X(1, v), Re X(2, v), Im X(2, v) ... X(width / 2, v).
   The first number, and for an even width the last, stand for columns that are spectra of real vectors themselves. They
   hold, from the top,   X(u, 0), Re X(u, 1), Im X(u, 1), Re X(u, 2), Im X(u, 2) ... X(u, height / 2).
   X(width / 2, v) and X(u, height / 2) are there for even sizes only. A value that isn't stored is the conjugate of a
   stored one. frequency.h has functions for such spectra. */
OLMI_API StatusCode olmiFFTGetSize_C_32fc(int orderX, int orderY, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiFFTInit_C_32fc(int orderX, int orderY, int flag, int hint, FftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiFFTGetSize_R_32f(int orderX, int orderY, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiFFTInit_R_32f(int orderX, int orderY, int flag, int hint, FftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiFFTFwd_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_CToC_32fc_C1IR(Complex32f* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_CToC_32fc_C1IR(Complex32f* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C1IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C3IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_AC4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C1IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C3IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_AC4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);

/* DFT: the same for images of any size. Sizes whose prime factors are small are the fastest. GetSize and Init check the
   pointers, then the size (ErrSize), then the flag. ErrSize, too, for a side of 2^27 pixels or more that isn't a power
   of two, or of 2^26 with a large prime factor. */
OLMI_API StatusCode olmiDFTGetSize_C_32fc(RoiSize size, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDFTInit_C_32fc(RoiSize size, int flag, int hint, DftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiDFTGetSize_R_32f(RoiSize size, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDFTInit_R_32f(RoiSize size, int flag, int hint, DftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiDFTFwd_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_CToC_32fc_C1IR(Complex32f* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_CToC_32fc_C1IR(Complex32f* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C1IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C3IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_AC4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C1IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C3IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_AC4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

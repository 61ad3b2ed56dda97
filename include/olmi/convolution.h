/* Images convolved with each other, and restored from blur and noise. */
#ifndef OLMI_CONVOLUTION_H
#define OLMI_CONVOLUTION_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Conv: every channel of one image convolved with the same channel of the other, from sums of products (AlgDirect), by
   way of their spectra (AlgFft) or whichever is faster (AlgAuto). With ShapeFull the result has (w1 + w2 - 1) x (h1 +
   h2 - 1) pixels, and there are zeros around the images. With ShapeValid it has only the pixels that need no such
   zeros: one image must fit into the other (ErrSize). Sums of integers are divided by `divisor`, rounded and limited to
   their type; a single pixel as a kernel of one channel is the exception, its products go toward zero. dst must not
   overlap the images.

   The buffer has the size that GetBufferSize reports for the same sizes, type, number of channels and algorithm; it
   checks the pointer, the sizes, the algorithm (ErrAlgorithmType), the channels, then the shape (ErrAlgorithmType), the
   type and the size of the result, with a reported 0 from there on. The others check the images, their sizes, the
   steps, the buffer, the divisor (ErrDivisor), the algorithm, the shape and the size of the result. */
OLMI_API StatusCode olmiConvGetBufferSize(RoiSize src1Size, RoiSize src2Size, int dataType, int channels, int algType, int* bufferSize);
OLMI_API StatusCode olmiConv_8u_C1R(const uint8_t* src1, int src1Step, RoiSize src1Size, const uint8_t* src2, int src2Step, RoiSize src2Size, uint8_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_8u_C3R(const uint8_t* src1, int src1Step, RoiSize src1Size, const uint8_t* src2, int src2Step, RoiSize src2Size, uint8_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_8u_C4R(const uint8_t* src1, int src1Step, RoiSize src1Size, const uint8_t* src2, int src2Step, RoiSize src2Size, uint8_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_16s_C1R(const int16_t* src1, int src1Step, RoiSize src1Size, const int16_t* src2, int src2Step, RoiSize src2Size, int16_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_16s_C3R(const int16_t* src1, int src1Step, RoiSize src1Size, const int16_t* src2, int src2Step, RoiSize src2Size, int16_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_16s_C4R(const int16_t* src1, int src1Step, RoiSize src1Size, const int16_t* src2, int src2Step, RoiSize src2Size, int16_t* dst, int dstStep, int divisor, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_32f_C1R(const float* src1, int src1Step, RoiSize src1Size, const float* src2, int src2Step, RoiSize src2Size, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_32f_C3R(const float* src1, int src1Step, RoiSize src1Size, const float* src2, int src2Step, RoiSize src2Size, float* dst, int dstStep, int algType, uint8_t* buffer);
OLMI_API StatusCode olmiConv_32f_C4R(const float* src1, int src1Step, RoiSize src1Size, const float* src2, int src2Step, RoiSize src2Size, float* dst, int dstStep, int algType, uint8_t* buffer);

/* DeconvFFT: makes a picture sharp again that was convolved with a known kernel, by way of the inverse of the kernel's
   spectrum. The picture needs black edges, and less noise than rounding to 8 bits leaves; for others there is DeconvLR.
   Parts of the spectrum of which the kernel leaves no more than `threshold` stay as they are, taps and results up to it
   become 0. So begin with a hundredth of the largest tap, and take more only if noise shows. The middle of an even
   kernel is the later of two taps, in DeconvLR the earlier one.

   The kernel has kernelSize x kernelSize taps for each channel, interleaved like pixels. Pictures fit a plan if they
   have, together with kernelSize - 1 more rows and columns, up to 2^order each. The plan has GetSize bytes. It holds
   work memory, too, so only one call at a time may use it. GetSize checks the pointer, the kernel's size (ErrSize), the
   channels (1 or 3), whether the kernel fits (ErrSize), then the order (ErrFftOrder); Init the pointers, the kernel's
   size, the threshold (ErrBadArg), whether it fits, and the order. The others check the pointers, the plan
   (ErrPlanMismatch), the region, whether it fits (ErrSize), then the steps (ErrStep, ErrMisalignedStep).

     olmiDeconvFFTGetSize_32f(1, 9, 9, &planSize);                  // a kernel of 9 x 9, pictures up to 2^9 - 8 pixels
     olmiDeconvFFTInit_32f_C1R(plan, kernel, 9, 9, 0.001f);
     olmiDeconvFFT_32f_C1R(src, srcStep, dst, dstStep, roi, plan); */
OLMI_API StatusCode olmiDeconvFFTGetSize_32f(int channels, int kernelSize, int order, int* planSize);
OLMI_API StatusCode olmiDeconvFFTInit_32f_C1R(DeconvFftPlan* plan, const float* kernel, int kernelSize, int order, float threshold);
OLMI_API StatusCode olmiDeconvFFTInit_32f_C3R(DeconvFftPlan* plan, const float* kernel, int kernelSize, int order, float threshold);
OLMI_API StatusCode olmiDeconvFFT_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, DeconvFftPlan* plan);
OLMI_API StatusCode olmiDeconvFFT_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, DeconvFftPlan* plan);

/* DeconvLR: the same in steps. Each brings an estimate closer to the picture without negative pixels whose blur is the
   given one. More steps make it sharper, and any noise stronger. Only one call at a time may use a plan. Plans are for
   pictures that have up to maxRoiSize pixels together with kernelSize - 1 more rows and columns. Divisors up to
   `threshold` make 0, and so do results up to it.

   GetSize checks the pointer, the sizes (the kernel must fit into maxRoiSize), then the channels; Init the pointers,
   the sizes, then the threshold (ErrBadArg). The others check what those above do, then the number of steps
   (ErrBadArg).

     olmiDeconvLRGetSize_32f(1, 9, roi, &planSize);
     olmiDeconvLRInit_32f_C1R(plan, kernel, 9, roi, 0.01f);
     olmiDeconvLR_32f_C1R(src, srcStep, dst, dstStep, smallerRoi, 20, plan);          // 8 rows and columns less */
OLMI_API StatusCode olmiDeconvLRGetSize_32f(int channels, int kernelSize, RoiSize maxRoiSize, int* planSize);
OLMI_API StatusCode olmiDeconvLRInit_32f_C1R(DeconvLrPlan* plan, const float* kernel, int kernelSize, RoiSize maxRoiSize, float threshold);
OLMI_API StatusCode olmiDeconvLRInit_32f_C3R(DeconvLrPlan* plan, const float* kernel, int kernelSize, RoiSize maxRoiSize, float threshold);
OLMI_API StatusCode olmiDeconvLR_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int numIterations, DeconvLrPlan* plan);
OLMI_API StatusCode olmiDeconvLR_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int numIterations, DeconvLrPlan* plan);

/* FilterWiener: removes noise and keeps edges. A pixel moves towards the mean of its neighbourhood, the further the
   less the values there vary beyond the noise. `noise` has the noise power of each colour, as a share of the squared
   range of values, from 0 up to 1. That range is 255, 65535 or, for reals, what the region spans with its neighbours,
   so that tiles need shares of their own. If any share is 0, all are estimated from the picture and written back. Where
   the noise of a colour is too little to tell, the picture is copied.

   `anchor` is the place in the mask of the pixel that it stands for, counted from the right and from the bottom. Pixels
   that the mask covers around the region must stand in memory, and the images must not overlap. The buffer has the size
   that GetBufferSize reports for the same region, mask and number of channels (4 for AC4). All check the pointers, the
   region, then GetBufferSize the channels and the mask (ErrMaskSize: at least 2 x 2), the others the mask, the anchor,
   the steps and the noise (ErrNoiseLevel). */
OLMI_API StatusCode olmiFilterWienerGetBufferSize(RoiSize dstRoiSize, RoiSize maskSize, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterWiener_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);
OLMI_API StatusCode olmiFilterWiener_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize dstRoiSize, RoiSize maskSize, PixelPoint anchor, float* noise, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

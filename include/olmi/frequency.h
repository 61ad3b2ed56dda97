/* Cosine transforms, wavelets, packed spectra and windows. */
#ifndef OLMI_FREQUENCY_H
#define OLMI_FREQUENCY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* DCT of images of any size: the orthonormal cosine transform of each channel and its inverse,
     X(u, v) = a(u) b(v) * sum of x(j, k) * cos(pi (2j + 1) u / 2 width) * cos(pi (2k + 1) v / 2 height),
   with a(0) = 1 / sqrt(width), all other a = sqrt(2 / width), and b alike for the height. A few of the coefficients
   hold most of a picture. AC4 leaves alpha as it is. src may be dst.

   GetSize reports the bytes of three blocks: one for the plan, one that Init needs while it runs, and one to work in.
   GetSize and Init check the pointers (ErrNullPointer), then the size: ErrSize for 0 and less, for 2^25 or more in a
   side that isn't a power of two, and for a power above 2^27. ErrSizeOverflow, with sizes of 0: a block would be larger
   than an int can say.

     olmiDCTFwdGetSize_32f(roi, &planSize, &initSize, &bufferSize);
     olmiDCTFwdInit_32f(plan, roi, initBuffer);
     olmiDCTFwd_32f_C1R(src, srcStep, dst, dstStep, plan, buffer);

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

/* DCT8x8: the same transform and its inverse for one block of an image codec. Its 64 numbers stand in a row. In R forms
   only the coefficients do: the samples are 8 x 8 pixels of an image. I works in place. All check the pointers, then
   the step (ErrStep). Results are defined to the last bit. */
OLMI_API StatusCode olmiDCT8x8Fwd_32f_C1(const float* src, float* dst);
OLMI_API StatusCode olmiDCT8x8Fwd_32f_C1I(float* srcDst);
OLMI_API StatusCode olmiDCT8x8Inv_32f_C1(const float* src, float* dst);
OLMI_API StatusCode olmiDCT8x8Inv_32f_C1I(float* srcDst);

/* DCT8x8 in 16 bits, for samples from -256 to 255: coefficients are at most 1 off, samples there and back 2.
   Inv limits them to -512 ... 511; A10 has room for twice as much.
   Inv_2x2 and Inv_4x4 read only the first 2 x 2 or 4 x 4 coefficients and take all others as 0.
   To2x2Inv and To4x4Inv make a smaller block, of the means of the samples; in place the rest stays as it is.
   FwdLS adds addVal to each byte first. InvLSClip adds it to each sample at the end, and limits the sums to clipMin and
   then to clipMax.
   Zigzag puts coefficients into the order in which codecs store them, lowest frequencies first, or back. */
OLMI_API StatusCode olmiDCT8x8Fwd_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Fwd_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8Inv_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Inv_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8Inv_A10_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Inv_A10_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8Inv_2x2_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Inv_2x2_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8Inv_4x4_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Inv_4x4_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8To2x2Inv_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8To2x2Inv_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8To4x4Inv_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8To4x4Inv_16s_C1I(int16_t* srcDst);
OLMI_API StatusCode olmiDCT8x8Fwd_16s_C1R(const int16_t* src, int srcStep, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8Fwd_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst);
OLMI_API StatusCode olmiDCT8x8FwdLS_8u16s_C1R(const uint8_t* src, int srcStep, int16_t* dst, int16_t addVal);
OLMI_API StatusCode olmiDCT8x8Inv_16s_C1R(const int16_t* src, int16_t* dst, int dstStep);
OLMI_API StatusCode olmiDCT8x8Inv_16s8u_C1R(const int16_t* src, uint8_t* dst, int dstStep);
OLMI_API StatusCode olmiDCT8x8InvLSClip_16s8u_C1R(const int16_t* src, uint8_t* dst, int dstStep, int16_t addVal, uint8_t clipMin, uint8_t clipMax);
OLMI_API StatusCode olmiZigzagFwd8x8_16s_C1(const int16_t* src, int16_t* dst);
OLMI_API StatusCode olmiZigzagInv8x8_16s_C1(const int16_t* src, int16_t* dst);

/* WT: one level of a wavelet transform. WTFwd splits an image of 2 width x 2 height pixels into four of width x height:
   with the sums  low(x, i) = sum of tapsLow[k] * x(2i + anchorLow - k)  and high(x, i) alike, the approximation is low
   along rows and columns, detailX high along columns, detailY high along rows, detailXY high along both. WTInv puts
   four such images together: it sums up what each gives with  x(i) = sum of taps[k] * y((i + anchor - k) / 2)  over all
   whole numbers, along rows and columns. That is the image it once was if the filters belong together, like those
   below. Where all are equally long, each anchor of WTInv is length - 1 - that of WTFwd.

   There is no border: the filters read pixels beside the image, which must be there. They are up to length - anchor - 1
   before it and anchor - 1 behind it; of the small images (length - anchor - 1) / 2 and (anchor + 1) / 2.

   GetSize reports the bytes of the plan and of the buffer to work in. The plan holds a copy of the taps. GetSize and
   Init check the pointers (ErrNullPointer), the channels (1 or 3, ErrNumChannels), the lengths (2 or more, ErrSize),
   then the anchors (which lie in the filters, ErrAnchor). ErrSizeOverflow, with sizes of 0: a block would be larger
   than an int can say.

     const float low[2] = {0.5f, 0.5f}, high[2] = {-0.5f, 0.5f};                      // means and differences of pairs
     olmiWTFwdGetSize_32f(1, 2, 1, 2, 1, &planSize, &bufferSize);
     olmiWTFwdInit_32f_C1R(plan, low, 2, 1, high, 2, 1);
     olmiWTFwd_32f_C1R(src, srcStep, approx, step, detailX, step, detailY, step, detailXY, step, halfSize, plan,
                       buffer);

     const float sums[2] = {1, 1}, differences[2] = {1, -1};                          // the way back
     olmiWTInvInit_32f_C1R(inversePlan, sums, 2, 0, differences, 2, 0);

   The transforms check the plan and the buffer (ErrNullPointer, ErrPlanMismatch), the images, the size, then the steps;
   WTFwd_32f_C1R looks for the images before it looks into the plan. */
OLMI_API StatusCode olmiWTFwdGetSize_32f(int channels, int lenLow, int anchorLow, int lenHigh, int anchorHigh, int* planSize, int* bufferSize);
OLMI_API StatusCode olmiWTFwdInit_32f_C1R(WaveletPlan* plan, const float* tapsLow, int lenLow, int anchorLow, const float* tapsHigh, int lenHigh, int anchorHigh);
OLMI_API StatusCode olmiWTFwdInit_32f_C3R(WaveletPlan* plan, const float* tapsLow, int lenLow, int anchorLow, const float* tapsHigh, int lenHigh, int anchorHigh);
OLMI_API StatusCode olmiWTInvGetSize_32f(int channels, int lenLow, int anchorLow, int lenHigh, int anchorHigh, int* planSize, int* bufferSize);
OLMI_API StatusCode olmiWTInvInit_32f_C1R(WaveletPlan* plan, const float* tapsLow, int lenLow, int anchorLow, const float* tapsHigh, int lenHigh, int anchorHigh);
OLMI_API StatusCode olmiWTInvInit_32f_C3R(WaveletPlan* plan, const float* tapsLow, int lenLow, int anchorLow, const float* tapsHigh, int lenHigh, int anchorHigh);
OLMI_API StatusCode olmiWTFwd_32f_C1R(const float* src, int srcStep, float* approxDst, int approxDstStep, float* detailXDst, int detailXDstStep, float* detailYDst, int detailYDstStep, float* detailXYDst, int detailXYDstStep, RoiSize dstRoiSize, const WaveletPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWTFwd_32f_C3R(const float* src, int srcStep, float* approxDst, int approxDstStep, float* detailXDst, int detailXDstStep, float* detailYDst, int detailYDstStep, float* detailXYDst, int detailXYDstStep, RoiSize dstRoiSize, const WaveletPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWTInv_32f_C1R(const float* approxSrc, int approxSrcStep, const float* detailXSrc, int detailXSrcStep, const float* detailYSrc, int detailYSrcStep, const float* detailXYSrc, int detailXYSrcStep, RoiSize srcRoiSize, float* dst, int dstStep, const WaveletPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWTInv_32f_C3R(const float* approxSrc, int approxSrcStep, const float* detailXSrc, int detailXSrcStep, const float* detailYSrc, int detailYSrcStep, const float* detailXYSrc, int detailXYSrcStep, RoiSize srcRoiSize, float* dst, int dstStep, const WaveletPlan* plan, uint8_t* buffer);

/* Packed spectra of real images, as fourier.h describes them. All check the pointers, the size, then the steps
   (ErrStep); the products check the steps before the size.

   CplxExtendToPack takes from a whole spectrum, one complex number for each pixel, what the packed form holds.
   PackToCplxExtend makes it whole again: numbers that are missing are conjugates of those that are there. The up to
   four in the corners of the packed form are real, so their imaginary parts are 0. */
OLMI_API StatusCode olmiCplxExtendToPack_32fc32f_C1R(const Complex32f* src, int srcStep, RoiSize roi, float* dst, int dstStep);
OLMI_API StatusCode olmiCplxExtendToPack_32fc32f_C3R(const Complex32f* src, int srcStep, RoiSize roi, float* dst, int dstStep);
OLMI_API StatusCode olmiPackToCplxExtend_32f32fc_C1R(const float* src, RoiSize roi, int srcStep, Complex32f* dst, int dstStep);

/* MulPack: src1 * src2, number by number: the spectrum of one image filtered with the other. MulPackConj multiplies
   with the conjugate of src2, which compares the images instead. Opposite edges meet, unless the images have zeros
   beside them. dst may be a source; in place src2 is srcDst. */
OLMI_API StatusCode olmiMulPack_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPack_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C1IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C3IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_C4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMulPackConj_32f_AC4IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi);

/* Magnitude, Phase: length and angle of complex numbers, angles from -pi to pi. The Pack forms take a packed spectrum
   and give the results for the whole one; GetBufferSize reports the memory that they need. It checks the pointer, the
   width, then the channels (1 or 3, ErrNumChannels). ErrSizeOverflow, with a size of 0: it is larger than an int can
   say. Lengths above 1.8e19 become infinite. PolarToCart is the way back; both its sources have the same step. */
OLMI_API StatusCode olmiMagnitude_32fc32f_C1R(const Complex32f* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMagnitudePack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiMagnitude_32fc32f_C3R(const Complex32f* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiMagnitudePack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiMagnitudePackGetBufferSize_32f(int channels, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiPhase_32fc32f_C1R(const Complex32f* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiPhasePack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiPhase_32fc32f_C3R(const Complex32f* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiPhasePack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiPhasePackGetBufferSize_32f(int channels, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiPolarToCart_32fc_C1R(const float* srcMagnitude, const float* srcPhase, int srcStep, RoiSize roi, Complex32f* dst, int dstStep);
OLMI_API StatusCode olmiPolarToCart_32fc_C3R(const float* srcMagnitude, const float* srcPhase, int srcStep, RoiSize roi, Complex32f* dst, int dstStep);

/* Windows make an image fade toward its edges, so that its spectrum shows the image and not its border. The Sep forms
   multiply a weight for the column by one for the row. These are 1 in the middle and fall to both ends: in a straight
   line to 0 (Bartlett), or like a cosine to 0.08 (Hamming). The others fall in the same way with the distance r, up to
   1, for which r * r = (1 - 2x / width)^2 + (1 - 2y / height)^2; x and y count from the nearer edges. Only the middle
   row and column of odd sides have the single weights of the Sep forms, which are a little higher. Integers are rounded
   as the processor is set.

   GetBufferSize reports the memory that the functions need. It checks the pointer, the sides (3 or more, ErrSize), then
   the type (the function's own, ErrDataType). ErrSizeOverflow, with a size of 0: it is larger than an int can say. The
   functions check the images and the buffer, the sides, then the steps (ErrStep). */
OLMI_API StatusCode olmiWinBartlettGetBufferSize(int dataType, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiWinBartlett_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlett_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlett_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlett_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlett_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlett_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSepGetBufferSize(int dataType, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiWinBartlettSep_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSep_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSep_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSep_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSep_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinBartlettSep_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingGetBufferSize(int dataType, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiWinHamming_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHamming_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHamming_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHamming_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHamming_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHamming_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSepGetBufferSize(int dataType, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiWinHammingSep_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSep_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSep_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSep_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSep_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint8_t* buffer);
OLMI_API StatusCode olmiWinHammingSep_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

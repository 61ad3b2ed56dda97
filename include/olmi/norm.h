/* How large the values of an image are, how far two images are apart, and how much they look alike. */
#ifndef OLMI_NORM_H
#define OLMI_NORM_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Results are written in channel order, one for each channel. On an error nothing is written.

   Three norms: Inf is the greatest magnitude, L1 the sum of the magnitudes, L2 the root of the sum of their squares.
   Norms of integers are exact. L1 and L2 of floats add in double precision when `hint` is HintAccurate, else in single
   precision: faster, but large sums overflow to infinity. The order of the additions is fixed, so equal pixels give
   equal norms wherever they stand in memory. A NaN makes L1 and L2 of its channel NaN; Inf passes over most NaNs, but
   may then also pass over values that stand before them.
   Checks: pointers, size, steps (positive); 16u: pointers, steps, size. */

/* Norm: how large the values of an image are. */
OLMI_API StatusCode olmiNorm_Inf_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_32f_C1R(const float* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_32f_C3R(const float* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_Inf_32f_C4R(const float* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L1_32f_C1R(const float* src, int srcStep, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNorm_L1_32f_C3R(const float* src, int srcStep, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNorm_L1_32f_C4R(const float* src, int srcStep, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNorm_L2_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, double* value);
OLMI_API StatusCode olmiNorm_L2_32f_C1R(const float* src, int srcStep, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNorm_L2_32f_C3R(const float* src, int srcStep, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNorm_L2_32f_C4R(const float* src, int srcStep, RoiSize roi, double* value, int hint);

/* NormDiff: how far two images are apart, as the norm of src1 - src2. */
OLMI_API StatusCode olmiNormDiff_Inf_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_Inf_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L1_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormDiff_L1_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormDiff_L1_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormDiff_L2_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormDiff_L2_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormDiff_L2_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormDiff_L2_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);

/* NormRel: the same as a share of the second image: the norm of src1 - src2 divided by the norm of src2. A channel in
   which src2 is 0 everywhere gives infinity, or NaN if src1 is 0 as well, and the call reports WarnDivByZero; the other
   channels are right all the same. A NaN in src2 gives NaN in some forms, and in others its channel counts as 0. */
OLMI_API StatusCode olmiNormRel_Inf_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_Inf_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L1_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormRel_L1_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormRel_L1_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormRel_L2_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_8u_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_8u_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16u_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16u_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16s_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16s_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_16s_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* value);
OLMI_API StatusCode olmiNormRel_L2_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormRel_L2_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);
OLMI_API StatusCode olmiNormRel_L2_32f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* value, int hint);

/* QualityIndex: how much two images look alike, 4 * covariance * mean1 * mean2 / ((variance1 + variance2) * (mean1^2 +
   mean2^2)) of each channel, from -1 to 1, and 1 for images that are the same. AC4 has three results. Where the
   divisor, with sums in place of variances, is below 2^-23, as for two plain images, the result is NaN, and the call
   reports ErrQualityIndex when it has written the others.
   GetBufferSize checks: pointer, size, data type (8u, 16u, 32f), channels (C1, C3, AC4); a size above 31 bits gives 0
   and ErrSizeOverflow. The others check: pointers, also the buffer's, size, steps (positive). */
OLMI_API StatusCode olmiQualityIndexGetBufferSize(int dataType, int channels, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiQualityIndex_8u32f_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_8u32f_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_8u32f_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_16u32f_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_16u32f_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_16u32f_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_32f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_32f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);
OLMI_API StatusCode olmiQualityIndex_32f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, float* qualityIndex, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

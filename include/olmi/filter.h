/* Filters with a mask of any numbers, means over rectangles, and smoothing that keeps edges. */
#ifndef OLMI_FILTER_H
#define OLMI_FILTER_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* FilterBorder: a mask of any numbers. Each pixel becomes the sum of its neighbourhood's pixels, each times the number
   that lies on it. The mask's centre is ((width - 1) / 2, (height - 1) / 2). An offset is added; integers are rounded
   by the plan's mode and limited to their type.

   GetSize reports the size of a plan and that of a work buffer for regions up to the given size. kernelType is the type
   of the mask's numbers, DataType16s or DataType32f. It checks the sizes, the types (ErrDataType), the channels
   (ErrChannel), then the pointers. That images of 32f take no mask of integers is noticed by Init only.
   Init builds a plan; it checks the pointers, the size, the type, the channels, the mode (ErrRoundMode), the divisor
   (ErrDivisor). Sums of a mask of integers are exact, and divided by `divisor`. The quick division may be off where a
   quotient lies next to a half or a whole number. Regions less than 16 pixels wide may be divided exactly, so that
   tiles differ from the whole. With RoundAccurateFlag, or HintAccurate in SetMode, all are.
   SetMode gives WarnHintIgnored if the plan has no accurate way. It also sets the offset, which 16s and 32f don't have
   (ErrNotSupported).
   The filters take a BorderKind with or without flags: BorderReplicate, BorderMirror, or BorderConst with a value for
   each channel. They check the pointers, the array of values for BorderConst, the size, the steps, the border and the
   plan: one for 8u or 16s that divides sums of integers isn't for 16u and 32f (ErrPlanMismatch).

     const int16_t mask[9] = {0, -1, 0, -1, 5, -1, 0, -1, 0};
     olmiFilterBorderGetSize(maskSize, roi, DataType8u, DataType16s, 1, &planSize, &bufferSize);  // maskSize: {3, 3}
     olmiFilterBorderInit_16s(mask, maskSize, 1, DataType8u, 1, RoundNear, plan);
     olmiFilterBorder_8u_C1R(src, srcStep, dst, dstStep, roi, BorderReplicate, 0, plan, buffer); */
OLMI_API StatusCode olmiFilterBorderGetSize(RoiSize kernelSize, RoiSize dstRoi, int dataType, int kernelType, int channels, int* planSize, int* bufferSize);
OLMI_API StatusCode olmiFilterBorderInit_16s(const int16_t* kernel, RoiSize kernelSize, int divisor, int dataType, int channels, int roundMode, FilterBorderPlan* plan);
OLMI_API StatusCode olmiFilterBorderInit_32f(const float* kernel, RoiSize kernelSize, int dataType, int channels, int roundMode, FilterBorderPlan* plan);
OLMI_API StatusCode olmiFilterBorderSetMode(int hint, int offset, FilterBorderPlan* plan);
OLMI_API StatusCode olmiFilterBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint8_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint8_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint8_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, uint32_t border, const int16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, uint32_t border, const int16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, uint32_t border, const int16_t* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint32_t border, const float* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint32_t border, const float* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint32_t border, const float* borderValue, const FilterBorderPlan* plan, uint8_t* buffer);

/* Filter: the same for doubles, with the mask turned by half a turn: a convolution. `anchor` is the place in the mask
   that lies on the pixel. Neighbours stand in memory; the steps must be long enough for the rows that are read and
   written. The buffer isn't used. */
OLMI_API StatusCode olmiFilterGetBufSize_64f_C1R(RoiSize kernelSize, int width, int* bufferSize);
OLMI_API StatusCode olmiFilter_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi, const double* kernel, RoiSize kernelSize, PixelPoint anchor, uint8_t* buffer);

/* FilterBoxBorder: the mean of each pixel's neighbourhood of maskSize pixels. Even masks reach one further right and
   down. `border` is a BorderKind with or without flags: BorderReplicate, BorderMirror, or BorderConst with a value for
   each colour. Images may be filtered in place. Large masks are as fast as small ones. Reals are added in blocks of
   rows, counted from the region's first: the last bits of a mean may depend on where a region begins.

   A work buffer has the size that GetBufferSize reports for the region or a larger one, and the same mask, type and
   channels (4 for AC4). It checks the pointer, the region, the mask (ErrMaskSize), the type (ErrDataType) and the
   channels (ErrNumChannels). The others check the border (ErrBorder), the pointers, the steps, the region, the mask,
   and the array of values; C1 and AC4 of 8u and AC4 of 16u the border before the values, C1, C3 and C4 of 32f never. */
OLMI_API StatusCode olmiFilterBoxBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterBoxBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBoxBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);

/* FilterBox: the same without a border. Windows reach into memory around the region. `anchor` is the place in the
   window of the pixel that it stands for. The steps must be long enough for the rows that are read and written. */
OLMI_API StatusCode olmiFilterBox_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi, RoiSize maskSize, PixelPoint anchor);

/* SumWindowRow, SumWindowColumn: sums over maskSize pixels of a row or a column; `anchor` is the place among them of
   the pixel that gets the sum. Windows reach into memory around the region. Checks: pointers, mask, anchor (ErrAnchor);
   the size only by SumWindowRow of 16u, after the pointers, and by SumWindowColumn of 16u and 16s with three channels,
   before them. */
OLMI_API StatusCode olmiSumWindowRow_8u32f_C1R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_8u32f_C3R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_8u32f_C4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16u32f_C1R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16u32f_C3R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16u32f_C4R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16s32f_C1R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16s32f_C3R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowRow_16s32f_C4R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_8u32f_C1R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_8u32f_C3R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_8u32f_C4R(const uint8_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16u32f_C1R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16u32f_C3R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16u32f_C4R(const uint16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16s32f_C1R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16s32f_C3R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);
OLMI_API StatusCode olmiSumWindowColumn_16s32f_C4R(const int16_t* src, int srcStep, float* dst, int dstStep, RoiSize roi, int maskSize, int anchor);

/* FilterBilateral: smoothing that keeps edges. The result is the mean of the pixels up to `radius` away, in which near
   pixels of like colour weigh most. A pixel at the distance d whose colour differs by c, the sum over all channels,
   weighs exp(-d * d / 2 / spatialSigmaSq) * exp(-c * c / 2 / intensitySigmaSq). The only filterKind is 100, the only
   distanceKind NormL1; types are 8u and 32f, channels 1 or 3. `border` is a BorderKind with or without flags:
   BorderReplicate, BorderMirror, or BorderConst with a value for each channel, zeros if it is null.

   GetBufferSize tells the sizes of the plan, which Init builds, and of the work buffer. Plans of the _L forms serve
   these alone. Both check the pointers, the region, the radius (ErrMaskSize), the kinds (ErrNotSupported), the type
   (ErrDataType), the channels (ErrNumChannels) and the sizes (ErrSizeOverflow); the filters the pointers, the region,
   the border (ErrBorder) and the plan (ErrPlanMismatch).

     olmiFilterBilateralBorderGetBufferSize(100, roi, 5, DataType8u, 1, NormL1, &planSize, &bufferSize);
     olmiFilterBilateralBorderInit(100, roi, 5, DataType8u, 1, NormL1, 20 * 20, 3 * 3, plan);
     olmiFilterBilateralBorder_8u_C1R(src, srcStep, dst, dstStep, roi, BorderReplicate, 0, plan, buffer); */
OLMI_API StatusCode olmiFilterBilateralBorderGetBufferSize(int filterKind, RoiSize roi, int radius, int dataType, int channels, int distanceKind, int* planSize, int* bufferSize);
OLMI_API StatusCode olmiFilterBilateralBorderInit(int filterKind, RoiSize roi, int radius, int dataType, int channels, int distanceKind, float intensitySigmaSq, float spatialSigmaSq, BilateralPlan* plan);
OLMI_API StatusCode olmiFilterBilateralBorderGetBufferSize_L(int filterKind, RoiSizeL roi, int radius, int dataType, int channels, int distanceKind, int64_t* planSize, int64_t* bufferSize);
OLMI_API StatusCode olmiFilterBilateralBorderInit_L(int filterKind, RoiSizeL roi, int radius, int dataType, int channels, int distanceKind, float intensitySigmaSq, float spatialSigmaSq, BilateralPlan* plan);
OLMI_API StatusCode olmiFilterBilateralBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint8_t* borderValue, const BilateralPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBilateralBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, uint32_t border, const uint8_t* borderValue, const BilateralPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBilateralBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint32_t border, const float* borderValue, const BilateralPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBilateralBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, uint32_t border, const float* borderValue, const BilateralPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBilateralBorder_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi, uint32_t border, const uint8_t* borderValue, const BilateralPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFilterBilateralBorder_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, RoiSizeL roi, uint32_t border, const uint8_t* borderValue, const BilateralPlan* plan, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

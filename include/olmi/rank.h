/* The smallest, largest or middle value of every neighbourhood. */
#ifndef OLMI_RANK_H
#define OLMI_RANK_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* FilterMinBorder, FilterMaxBorder: the smallest or the largest value of each channel in the window around a pixel.
   Bright shapes shrink or grow. An even window reaches one pixel further to the right or down: one filter after the
   other, for an opening or a closing, would move the picture by a pixel, so take odd ones. `border` is a BorderKind
   with or without flags: BorderReplicate, BorderMirror, or BorderConst with `borderValue`, one value for each colour.
   The buffer has the size that the query reports for the region or a larger one, where AC4 counts as 4 channels. Source
   and destination must not overlap.

   Of zeros with different signs the later one wins. A NaN is forgotten as soon as a number follows it in its row of the
   window, or a row without a NaN.

   Checks: pointers, size, mask (ErrMaskSize), border (ErrBorder), the pointer to its value. Of the queries: pointer,
   size, mask, number of channels, type. */
OLMI_API StatusCode olmiFilterMaxBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterMaxBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMaxBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterMinBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMinBorder_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const float* borderValue, uint8_t* buffer);

/* Dilate3x3, Erode3x3: the largest or the smallest value of the 3 x 3 pixels around each. One more row and column on
   every side of the region stand in memory. Checks: pointers, steps, size, and that rows fit their steps
   (ErrStepTooSmall), where a row of the source has two pixels more. */
OLMI_API StatusCode olmiDilate3x3_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiErode3x3_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi);

/* FilterMedianBorder: the median of each channel in the window around a pixel, whose sides are odd. Specks vanish,
   edges stay. Borders and buffers work as in FilterMinBorder, but there is no BorderMirror. Images of one channel may
   be filtered in place.

   In 32f images -0 is less than +0, and NaNs sort first or last, by their sign.

   Checks: pointers, size, steps (ErrMisalignedStep, only for one channel of 16 bits or 32f), mask, border, the pointer
   to its value. Of the query: as FilterMinBorder's. */
OLMI_API StatusCode olmiFilterMedianBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterMedianBorder_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint8_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const uint16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, const int16_t* borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianBorder_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, uint32_t border, float borderValue, uint8_t* buffer);

/* FilterMedian: the same without a border. All that the windows cover stands in memory. `anchor` is the pixel's place
   in its window.
   Checks: pointers, size, steps, mask, anchor (ErrAnchor); of 32f images also that the source's rows with all their
   windows fit its step (ErrStep). */
OLMI_API StatusCode olmiFilterMedian_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, PixelPoint anchor, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedian_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, RoiSize maskSize, PixelPoint anchor, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianGetBufferSize_32f(RoiSize roi, RoiSize maskSize, int channels, int* bufferSize);
OLMI_API StatusCode olmiFilterMedian_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi, RoiSize maskSize, PixelPoint anchor, uint8_t* buffer);
OLMI_API StatusCode olmiFilterMedianGetBufferSize_64f(RoiSize roi, RoiSize maskSize, int channels, int* bufferSize);

/* FilterMedianCross: the median of each channel in a cross, the pixel with its nearest neighbours to the left, right,
   above and below, one (Mask3x3) or two (Mask5x5) of each. These stand in memory around the region, too. Checks:
   pointers, size, steps, mask. */
OLMI_API StatusCode olmiFilterMedianCross_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianCross_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int mask);

/* FilterMedianWeightedCenter3x3: the median of the 3 x 3 pixels around each, where the one in the middle counts
   `weight` times. The higher the weight, the more of the image stays. An even weight counts as the next lower one, with
   a warning (WarnEvenWeight). Checks: pointers, size, steps, and that the weight is 1 or more (ErrCenterWeight). */
OLMI_API StatusCode olmiFilterMedianWeightedCenter3x3_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int weight);

/* FilterMedianColor: the median of colours. Of the 3 x 3 or 5 x 5 pixels around each, the one wins whose colour is
   nearest to all others. The distance of two colours is the sum of their absolute differences; of equally near pixels
   the first wins. No new colours appear. The neighbourhood stands in memory. Checks: pointers, size, steps, mask. */
OLMI_API StatusCode olmiFilterMedianColor_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianColor_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianColor_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianColor_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianColor_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask);
OLMI_API StatusCode olmiFilterMedianColor_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, int mask);

#ifdef __cplusplus
}
#endif

#endif

/* Frames of video: decimation, deinterlacing, and resizing in their own layouts. */
#ifndef OLMI_VIDEO_H
#define OLMI_VIDEO_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Images with fewer columns or rows, by a DecimateFraction: 1/2, 3/5, 2/3, 7/10 or 3/4. A smooth filter makes 3 pixels
   of 5, for example; what is left of the region after the last whole 5 gives none. The filters reach up to 4 pixels
   beyond the region, into memory: nothing is made up there.

   Checked are the pointers, the steps, the size and the fraction (ErrDecimateFraction). */
OLMI_API StatusCode olmiDecimateFilterRow_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst, int dstStep, int fraction);
OLMI_API StatusCode olmiDecimateFilterColumn_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst, int dstStep, int fraction);

/* A whole frame from an interlaced one. Even rows stay. Odd ones are interpolated from them, with the detail that the
   odd rows themselves show; where that is less than the threshold, from 0 to 2041, pixels are held between those above
   and below.

   Checked are the pointers and the size: the height is even and 8 at the least. */
OLMI_API StatusCode olmiDeinterlaceFilterCAVT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, uint16_t threshold, RoiSize roi);

#ifdef __cplusplus
}
#endif

#endif

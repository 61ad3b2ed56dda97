/* Images bent by maps of coordinates and by bilinear transforms. */
#ifndef OLMI_REMAP_H
#define OLMI_REMAP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Every pixel of the destination becomes the source at the position that the maps give for it, in pixels of the whole
   image, which `src` points to. Only positions in srcRoi count, which is cut to the image; all other pixels stay as they
   are. The interpolation is InterNearest, InterLinear, InterCubicLagrange, InterCubic (Catmull-Rom) or InterLanczos, in
   small images a simpler one. With InterSmoothEdge added, the region's edge fades into the destination over one pixel.

   Checked are the pointers, srcSize, srcRoi and dstRoiSize (ErrSize), the interpolation, the steps, and that the region
   meets the image (WarnNoIntersection). */
OLMI_API StatusCode olmiRemap_8u_C1R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_8u_C3R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_8u_AC4R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_8u_C4R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint8_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16u_C1R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16u_C3R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16u_AC4R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16u_C4R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, uint16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16s_C1R(const int16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16s_C3R(const int16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16s_AC4R(const int16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_16s_C4R(const int16_t* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, int16_t* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_32f_C1R(const float* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, float* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_32f_C3R(const float* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, float* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_32f_AC4R(const float* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, float* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_32f_C4R(const float* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const float* xMap, int xMapStep, const float* yMap, int yMapStep, float* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_64f_C1R(const double* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const double* xMap, int xMapStep, const double* yMap, int yMapStep, double* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_64f_C3R(const double* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const double* xMap, int xMapStep, const double* yMap, int yMapStep, double* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_64f_AC4R(const double* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const double* xMap, int xMapStep, const double* yMap, int yMapStep, double* dst, int dstStep, RoiSize dstRoiSize, int interpolation);
OLMI_API StatusCode olmiRemap_64f_C4R(const double* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi, const double* xMap, int xMapStep, const double* yMap, int yMapStep, double* dst, int dstStep, RoiSize dstRoiSize, int interpolation);

#ifdef __cplusplus
}
#endif

#endif

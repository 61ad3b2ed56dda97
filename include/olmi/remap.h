/* Images bent by maps of coordinates and by bilinear transforms. */
#ifndef OLMI_REMAP_H
#define OLMI_REMAP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Remap: every pixel of the destination becomes the source at the position that the maps give for it, in pixels of the
   whole image, which `src` points to. Only positions in srcRoi count; all other pixels stay as they are. srcRoi is cut
   to the image: each thread needs its own. The interpolation is InterNearest, InterLinear, InterCubicLagrange,
   InterCubic (Catmull-Rom) or InterLanczos, in small images a simpler one. With InterSmoothEdge added, the region's
   edge fades into the destination over one pixel. InterLinear without it rounds bytes down, all else is rounded to
   nearest.

   Checks: pointers, srcSize, srcRoi, dstRoiSize (ErrSize), interpolation, steps, and that the region meets the image
   (WarnNoIntersection). */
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

/* WarpBilinear: bilinear transforms from the source to the destination, and in WarpBilinearBack from there to the
   source:
     x' = c[0][0] xy + c[0][1] x + c[0][2] y + c[0][3],  y' = c[1][0] xy + c[1][1] x + c[1][2] y + c[1][3]
   `src` and `dst` point to whole images. The interpolation is InterNearest, InterLinear or InterCubicLagrange; without
   terms in xy also InterCubic, but not in WarpBilinearBack. With them, and in WarpBilinearQuad, InterLinear rounds
   bytes down. InterSmoothEdge softens slanted edges, where the picture runs from the source to the destination. Without
   it, regions of the destination can be drawn apart, in WarpBilinearBack with terms in xy if they are wider and higher
   than a pixel; which of two equally near pixels InterNearest takes there may depend on the region. The buffer has the
   size that the query reports for the same arguments.

   Checks: the coefficients' pointer, without terms in xy the steps, then pointers, sizes and regions, steps,
   interpolation, transform (ErrSingularTransform), and whether there is anything to do: WarnNoIntersection if the
   region misses the source, ErrBadSrcRect if it is one pixel wide or high, WarnQuadOutside if nothing is drawn. */
OLMI_API StatusCode olmiWarpBilinear_8u_C1R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_8u_C3R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_8u_C4R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_16u_C1R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_16u_C3R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_16u_C4R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_32f_C1R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_32f_C3R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinear_32f_C4R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearGetBufferSize(RoiSize srcSize, PixelRect srcRoi, PixelRect dstRoi, int direction, const double coeffs[2][4], int interpolation, int* bufferSize);
OLMI_API StatusCode olmiWarpBilinearBack_8u_C1R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_8u_C3R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_8u_C4R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_16u_C1R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_16u_C3R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_16u_C4R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint16_t* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_32f_C1R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_32f_C3R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearBack_32f_C4R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, float* dst, int dstStep, PixelRect dstRoi, const double coeffs[2][4], int interpolation, uint8_t* buffer);

/* WarpBilinearQuad: draws a quadrangle of the source onto one of the destination, corner by corner. Quadrangles must be
   convex (ErrBadQuad). */
OLMI_API StatusCode olmiWarpBilinearQuad_8u_C1R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint8_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_8u_C3R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint8_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_8u_C4R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint8_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_16u_C1R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint16_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_16u_C3R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint16_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_16u_C4R(const uint16_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], uint16_t* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_32f_C1R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], float* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_32f_C3R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], float* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuad_32f_C4R(const float* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, const double srcQuad[4][2], float* dst, int dstStep, PixelRect dstRoi, const double dstQuad[4][2], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmiWarpBilinearQuadGetBufferSize(RoiSize srcSize, PixelRect srcRoi, const double srcQuad[4][2], PixelRect dstRoi, const double dstQuad[4][2], int interpolation, int* bufferSize);

#ifdef __cplusplus
}
#endif

#endif

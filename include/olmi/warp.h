/* Affine and perspective warps. */
#ifndef OLMI_WARP_H
#define OLMI_WARP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* A warp draws the source where a transform takes it: turned, scaled, sheared, shifted. A plan holds the geometry, once
   for any number of calls, and each call draws a tile of the destination. Pixel centres lie at whole numbers, in
   resizes at halves.

   Plans. coeffs is {xx, xy, x0, yx, yy, y0}: x' = xx x + xy y + x0, y' = yx x + yy y + y0. With WarpForward it takes
   the source to the destination, with WarpBackward the other way.
   borderType says what happens to pixels that the source doesn't reach:
   BorderTransparent  they stay as they are.
   BorderConst        they get borderValue, one number for each channel; interpolations mix it into the source's edge.
   BorderReplicate    they get the nearest pixel of the source's edge.
   BorderInMem        as BorderTransparent, but a cubic interpolation may read one pixel beyond each edge of the source.
                      The flags for single sides can be added to the three others.
   smoothEdge blends slanted edges with what the destination holds; not with BorderConst and BorderReplicate.
   valueB and valueC choose the cubic filter: 0 and 0.5 keep pixels sharp, 1 and 0 smooth them.
   GetSize tells how large the plan and, for InterCubic, the buffer of the Init have to be. WarnQuadOutside: the source
   lands outside of the destination.
   Checks: border, pointers, sizes (positive), data type (8u, 16u, 16s, 32f, 64f), interpolation (GetSize), direction,
   the transform (ErrSingularTransform), border value, channels (1, 3, 4), smooth edges, buffer, and the source's sizes
   again, which must be above 1.

     const double turn[2][3] = {{0.8, -0.6, 90}, {0.6, 0.8, 0}};
     olmiWarpAffineGetSize(size, size, DataType8u, turn, InterLinear, WarpForward, BorderTransparent, &planSize,
                           &initSize);
     olmiWarpAffineLinearInit(size, size, DataType8u, turn, WarpForward, 1, BorderTransparent, 0, 0, plan);
     olmiWarpGetBufferSize(plan, size, &bufferSize);
     olmiWarpAffineLinear_8u_C1R(src, srcStep, dst, dstStep, offset, size, plan, buffer);     // offset: {0, 0} */
OLMI_API StatusCode olmiWarpAffineGetSize(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3], int interpolation, int direction, int borderType, int* planSize, int* initBufferSize);
OLMI_API StatusCode olmiWarpAffineNearestInit(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3], int direction, int channels, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpAffineLinearInit(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3], int direction, int channels, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpAffineCubicInit(RoiSize srcSize, RoiSize dstSize, int dataType, const double coeffs[2][3], int direction, int channels, double valueB, double valueC, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan, uint8_t* initBuffer);

/* The size of the buffer that a call needs to draw a tile of this size, with any plan of a warp. */
OLMI_API StatusCode olmiWarpGetBufferSize(const WarpPlan* plan, RoiSize dstTileSize, int* bufferSize);
/* The region that stands for the whole source, for warps that take one. */
OLMI_API PixelRect olmiWarpGetRectInfinite(void);

/* src points to the source's pixel (0, 0), dst to the tile's first pixel, which is pixel dstOffset of the destination.
   A tile may reach beyond the destination: WarnRoiClipped. WarnQuadOutside: nothing to draw in it. Tiles of any size
   fit together.
   Checks: pointers, an empty tile (WarnNothingToDo), the plan, the tile's size, steps (any whole number of elements),
   the offset. */
OLMI_API StatusCode olmiWarpAffineNearest_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_64f_C3R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineNearest_64f_C4R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_64f_C3R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineLinear_64f_C4R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_64f_C3R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpAffineCubic_64f_C4R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);

/* Warps in perspective: as the affine ones, except that
   coeffs has a third row {u, v, w}, and the first two rows are divided by u x + v y + w. Any multiple of the nine is
   the same transform.
   srcRoi is a region of the source, or olmiWarpGetRectInfinite(). Only a region is drawn: src then points to its first
   pixel, other pixels of the destination stay as they are, and an interpolation reads the pixels around it. Borders
   need a destination that doesn't reach the horizon (ErrSingularTransform).
   Checks of the Inits: border, pointers, sizes, region (ErrBadSrcRect), data type (8u, 16u, 16s, 32f), direction,
   border value, channels, smooth edges, buffer, the source's sizes again, the transform. WarnRoiClipped: the region
   reaches beyond the source. */
OLMI_API StatusCode olmiWarpPerspectiveGetSize(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType, const double coeffs[3][3], int interpolation, int direction, int borderType, int* planSize, int* initBufferSize);
OLMI_API StatusCode olmiWarpPerspectiveNearestInit(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType, const double coeffs[3][3], int direction, int channels, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpPerspectiveLinearInit(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType, const double coeffs[3][3], int direction, int channels, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpPerspectiveCubicInit(RoiSize srcSize, PixelRect srcRoi, RoiSize dstSize, int dataType, const double coeffs[3][3], int direction, int channels, double valueB, double valueC, int borderType, const double* borderValue, int smoothEdge, WarpPlan* plan, uint8_t* initBuffer);

/* These functions take plans of affine warps, too. Checks: pointers, the tile's size, an empty tile, the plan, steps,
   offset. */
OLMI_API StatusCode olmiWarpPerspectiveNearest_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveNearest_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveLinear_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiWarpPerspectiveCubic_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstTileSize, const WarpPlan* plan, uint8_t* buffer);

/* WarpQuad: plans that take a quadrangle of the source to one of the destination, corner by corner; nothing else is
   drawn. Plans with TransformAffine are for olmiWarpAffine..., and three corners decide (WarnQuadNotAffine: the fourth
   one lands elsewhere). Plans with TransformPerspective are for olmiWarpPerspective..., and all four corners count.
   borderType is BorderTransparent, or BorderInMem alone or added to another one. smoothEdge smooths the edges of the
   source, as long as the quadrangle lies within.
   Checks: border, pointers, sizes, data type (as the functions that draw), border, border value, channels, smooth
   edges, kind, buffer, the source's sizes again, the quadrangles, which must be convex (ErrBadQuad). */
OLMI_API StatusCode olmiWarpQuadGetSize(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2], int transformKind, int dataType, int interpolation, uint32_t borderType, int* planSize, int* initBufferSize);
OLMI_API StatusCode olmiWarpQuadNearestInit(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2], int transformKind, int dataType, int channels, uint32_t borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpQuadLinearInit(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2], int transformKind, int dataType, int channels, uint32_t borderType, const double* borderValue, int smoothEdge, WarpPlan* plan);
OLMI_API StatusCode olmiWarpQuadCubicInit(RoiSize srcSize, const double srcQuad[4][2], RoiSize dstSize, const double dstQuad[4][2], int transformKind, int dataType, int channels, double valueB, double valueC, uint32_t borderType, const double* borderValue, int smoothEdge, WarpPlan* plan, uint8_t* initBuffer);

/* Geometry of warps. A quadrangle holds the points that belong to the centres of a rectangle's corner pixels: top left,
   top right, bottom right, bottom left. Coefficients of transforms, row by row:
   affine       {xx, xy, x0, yx, yy, y0}: x' = xx x + xy y + x0, y' = yx x + yy y + y0
   bilinear     {a, b, c, d, e, f, g, h}: x' = a xy + b x + c y + d, y' = e xy + f x + g y + h
   perspective  nine: the first two rows as in an affine transform, both divided by the third: u x + v y + w

   Quad and Bound: where a rectangle lands, and the bounds {{x0, y0}, {x1, y1}} of that. ErrSingularTransform: it
   doesn't land on a convex quadrangle; the result is there all the same. Checks: pointers, the rectangle (ErrSize). */
OLMI_API StatusCode olmiGetAffineQuad(PixelRect srcRoi, double quad[4][2], const double coeffs[2][3]);
OLMI_API StatusCode olmiGetAffineBound(PixelRect srcRoi, double bound[2][2], const double coeffs[2][3]);
OLMI_API StatusCode olmiGetBilinearQuad(PixelRect srcRoi, double quad[4][2], const double coeffs[2][4]);
OLMI_API StatusCode olmiGetBilinearBound(PixelRect srcRoi, double bound[2][2], const double coeffs[2][4]);
OLMI_API StatusCode olmiGetPerspectiveQuad(PixelRect srcRoi, double quad[4][2], const double coeffs[3][3]);
OLMI_API StatusCode olmiGetPerspectiveBound(PixelRect srcRoi, double bound[2][2], const double coeffs[3][3]);

/* The transform that takes a rectangle to a quadrangle. An affine one follows the first three corners:
   WarnQuadNotAffine if the fourth lies elsewhere. Checks: pointers, the rectangle (ErrSize), the quadrangle, which must
   be convex (ErrBadQuad), and the rectangle again, which must be wider and higher than a pixel (ErrBadSrcRect). */
OLMI_API StatusCode olmiGetAffineTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[2][3]);
OLMI_API StatusCode olmiGetBilinearTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[2][4]);
OLMI_API StatusCode olmiGetPerspectiveTransform(PixelRect srcRoi, const double quad[4][2], double coeffs[3][3]);

/* The part of the source that an affine warp needs for a tile of the destination.
   Checks: pointers, offset, tile, direction, the transform. */
OLMI_API StatusCode olmiGetAffineSrcRoi(RoiSize srcSize, const double coeffs[2][3], int direction, PixelPoint dstOffset, RoiSize dstTileSize, PixelRect* srcRoi);

/* The affine transform that turns by an angle in degrees, counterclockwise on the screen, and then shifts; and the
   shift that leaves a point where it is. Quarters of a turn are exact. Checks: the angle (ErrOutOfRange; not in
   GetRotateShift), pointers. */
OLMI_API StatusCode olmiGetRotateTransform(double rotationAngle, double xShift, double yShift, double coeffs[2][3]);
OLMI_API StatusCode olmiGetRotateShift(double xCenter, double yCenter, double rotationAngle, double* xShift, double* yShift);

#ifdef __cplusplus
}
#endif

#endif

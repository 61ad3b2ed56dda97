/* Frames of video: decimation, deinterlacing, and resizing in their own layouts. */
#ifndef OLMI_VIDEO_H
#define OLMI_VIDEO_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* DecimateFilter: images with fewer columns or rows, by a DecimateFraction: 1/2, 3/5, 2/3, 7/10 or 3/4. A smooth filter
   makes 3 pixels of 5, for example; the pixels after the last whole 5 give none. The filters read up to 4 pixels beyond
   the region; these must stand in memory.

   Checks: pointers, steps, size, fraction (ErrDecimateFraction). */
OLMI_API StatusCode olmiDecimateFilterRow_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst, int dstStep, int fraction);
OLMI_API StatusCode olmiDecimateFilterColumn_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst, int dstStep, int fraction);

/* DeinterlaceFilterCAVT: a whole frame from an interlaced one. Even rows stay. Odd ones are interpolated from them,
   with the detail that the odd rows themselves show; where that is less than the threshold, from 0 to 2041, pixels are
   held between those above and below: a higher threshold leaves fewer combs and less detail. Columns don't depend on
   each other, so interleaved chroma works, too, with its width in bytes.

   Checks: pointers, size, whose height is even and 8 at the least. */
OLMI_API StatusCode olmiDeinterlaceFilterCAVT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, uint16_t threshold, RoiSize roi);

/* Frames keep their layout. YUV420: a plane of luma and one with pairs of U and V, half as wide and half as high.
   Sizes and offsets are those of the luma and even; an odd last column or row is left out, with WarnRoiClipped. Plans,
   tiles and queries work as in olmi/resize.h, the pointers to the source stand at the pixel that GetSrcOffset tells,
   the pointer to its chroma at half of it. Lanczos has 2 or 3 lobes, Super shrinks by area averages. There is no
   antialiasing. A border is BorderReplicate or, if the whole source goes on in memory on all sides, BorderInMem. Plans
   serve one of the two interpolations.

   Checks:
   GetSize and Init: pointers, sizes (WarnNothingToDo for 0, ErrSize below 2), arguments that don't go together, and how
   small the source may be: 8 pixels each way for two lobes, 12 for three, as large as the destination for Super.
   GetBufferSize: pointers, the size (0), the plan (ErrPlanMismatch), the size (below 2).
   The other queries: pointers, the plan, the offset (ErrOutOfRange), the size, an odd offset (ErrOddOffset).
   The work: the size, pointers, the plan, the offset, and the border.

     olmiResizeYUV420GetSize(srcSize, dstSize, InterLanczos, 0, &planSize, &initSize);
     olmiResizeYUV420LanczosInit(srcSize, dstSize, 2, plan, initBuffer);
     olmiResizeYUV420GetBufferSize(plan, dstSize, &bufferSize);
     olmiResizeYUV420Lanczos_8u_P2R(srcY, srcYStep, srcUV, srcUVStep, dstY, dstYStep, dstUV, dstUVStep, offset, dstSize,
                                    BorderReplicate, 0, plan, buffer); */
OLMI_API StatusCode olmiResizeYUV420GetSize(RoiSize srcSize, RoiSize dstSize, int interpolation, int antialiasing, int* planSize, int* initBufferSize);
OLMI_API StatusCode olmiResizeYUV420LanczosInit(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizeYuv420Plan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiResizeYUV420SuperInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv420Plan* plan);
OLMI_API StatusCode olmiResizeYUV420GetBufferSize(const ResizeYuv420Plan* plan, RoiSize dstSize, int* bufferSize);
OLMI_API StatusCode olmiResizeYUV420GetBorderSize(const ResizeYuv420Plan* plan, ResizeBorderSize* borderSize);
OLMI_API StatusCode olmiResizeYUV420GetSrcOffset(const ResizeYuv420Plan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
OLMI_API StatusCode olmiResizeYUV420GetSrcRoi(const ResizeYuv420Plan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
OLMI_API StatusCode olmiResizeYUV420Lanczos_8u_P2R(const uint8_t* srcY, int srcYStep, const uint8_t* srcUV, int srcUVStep, uint8_t* dstY, int dstYStep, uint8_t* dstUV, int dstUVStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizeYuv420Plan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeYUV420Super_8u_P2R(const uint8_t* srcY, int srcYStep, const uint8_t* srcUV, int srcUVStep, uint8_t* dstY, int dstYStep, uint8_t* dstUV, int dstUVStep, PixelPoint dstOffset, RoiSize dstSize, const ResizeYuv420Plan* plan, uint8_t* buffer);

/* YUV422: rows of Y U Y V, where two pixels have their U and V in common. Only widths and horizontal offsets are even.
   There are Linear and Nearest; a source for Linear has 4 x 2 pixels at least. All else is as in YUV420.

     olmiResizeYUV422GetSize(srcSize, dstSize, InterLinear, 0, &planSize, &initSize);
     olmiResizeYUV422LinearInit(srcSize, dstSize, plan);
     olmiResizeYUV422GetBufSize(plan, dstSize, &bufferSize);
     olmiResizeYUV422Linear_8u_C2R(src, srcStep, dst, dstStep, offset, dstSize, BorderReplicate, 0, plan, buffer); */
OLMI_API StatusCode olmiResizeYUV422GetSize(RoiSize srcSize, RoiSize dstSize, int interpolation, int antialiasing, int* planSize, int* initBufferSize);
OLMI_API StatusCode olmiResizeYUV422LinearInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv422Plan* plan);
OLMI_API StatusCode olmiResizeYUV422NearestInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv422Plan* plan);
OLMI_API StatusCode olmiResizeYUV422GetBufSize(const ResizeYuv422Plan* plan, RoiSize dstSize, int* bufferSize);
OLMI_API StatusCode olmiResizeYUV422GetBorderSize(const ResizeYuv422Plan* plan, ResizeBorderSize* borderSize);
OLMI_API StatusCode olmiResizeYUV422GetSrcOffset(const ResizeYuv422Plan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
OLMI_API StatusCode olmiResizeYUV422GetSrcRoi(const ResizeYuv422Plan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
OLMI_API StatusCode olmiResizeYUV422Linear_8u_C2R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizeYuv422Plan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeYUV422Nearest_8u_C2R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizeYuv422Plan* plan, uint8_t* buffer);

/* YCbCr422: a region of such a frame, resized in one call: InterNearest, InterLinear, InterCubicLagrange, InterCubic
   (Catmull-Rom) or InterLanczos. `src` points to the whole image, whose pixels around the region count. Odd sizes and
   offsets are rounded down, with WarnOddSize.

   Checks:
   GetBufSize: sizes (ErrSize below 2 x 1), the interpolation (ErrInterpolation), the pointer.
   The work: pointers, sizes, the interpolation, and that the region meets the image (WarnNoIntersection). */
OLMI_API StatusCode olmiResizeYCbCr422GetBufSize(PixelRect srcRoi, RoiSize dstSize, int interpolation, int* bufferSize);
OLMI_API StatusCode olmiResizeYCbCr422_8u_C2R(const uint8_t* src, RoiSize srcSize, int srcStep, PixelRect srcRoi, uint8_t* dst, int dstStep, RoiSize dstSize, int interpolation, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

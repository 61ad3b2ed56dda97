/* Descriptors of detection windows and textures. */
#ifndef OLMI_FEATURES_H
#define OLMI_FEATURES_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* HOG: histograms of oriented gradients, which describe detection windows. A window has blocks of 2 x 2 cells. Each
   cell has a histogram of `nbins` directions over half a turn, to which its pixels add the lengths of their gradients.
   A descriptor has the blocks row by row, or column by column if blockOrder isn't 0; each block has its cells, top
   left, bottom left, top right, bottom right, and each of these its bins. */
typedef struct HogConfig {
  int32_t blockOrder;
  int32_t cellSize;                  /* in pixels, 2 to 16 */
  int32_t blockSize;                 /* 2 * cellSize */
  int32_t blockStride;               /* from block to block, a multiple of cellSize */
  int32_t nbins;                     /* 2 to 16 */
  float sigma;                       /* how fast weights fall from the middle of a block */
  float l2Threshold;                 /* what no value of a block of length 1 may pass, 0.2 for example */
  int32_t windowWidth, windowHeight; /* blockSize and any number of strides */
} HogConfig;

/* GetSize tells the size of the plan, which Init builds; GetDescriptorSize the bytes of one descriptor; GetBufferSize
   the size of the work buffer for a region. The HOG functions describe the windows whose top left pixels are given, one
   after the other; without locations, the window at (0, 0). Pass all windows in one call: each call works through the
   whole region. Windows that don't lie in it are left out, and the next descriptor takes their place; left out are also
   the pixels that the region has beyond blockSize and whole strides. Gradients look one pixel further. `border` is a
   BorderKind with or without flags: BorderReplicate, BorderMirror, or BorderConst with a value for each channel.

   GetSize and Init check the pointers, the configuration (ErrNotSupported) and the window (ErrSize). The others check
   the pointers, also the one to the border's values, the plan (ErrPlanMismatch), the step (ErrStep, ErrMisalignedStep),
   that the region holds a window (ErrSize), the number of locations (ErrBadArg), the pointer to more than one, and the
   border (ErrBorder).

     const HogConfig config = {0, 8, 16, 8, 9, 8, 0.2f, 64, 128};
     olmiHOGGetSize(&config, &planSize);
     olmiHOGInit(&config, plan);
     olmiHOGGetDescriptorSize(plan, &descriptorSize);
     olmiHOGGetBufferSize(plan, roi, &bufferSize);
     olmiHOG_8u32f_C1R(src, srcStep, roi, 0, 1, descriptor, plan, BorderReplicate, 0, buffer); */
OLMI_API StatusCode olmiHOGGetSize(const HogConfig* config, int* planSize);
OLMI_API StatusCode olmiHOGInit(const HogConfig* config, HogPlan* plan);
OLMI_API StatusCode olmiHOGGetDescriptorSize(const HogPlan* plan, int* descriptorSize);
OLMI_API StatusCode olmiHOGGetBufferSize(const HogPlan* plan, RoiSize roi, int* bufferSize);
OLMI_API StatusCode olmiHOG_8u32f_C1R(const uint8_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, uint8_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiHOG_8u32f_C3R(const uint8_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, const uint8_t borderValue[3], uint8_t* buffer);
OLMI_API StatusCode olmiHOG_16u32f_C1R(const uint16_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, uint16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiHOG_16u32f_C3R(const uint16_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, const uint16_t borderValue[3], uint8_t* buffer);
OLMI_API StatusCode olmiHOG_16s32f_C1R(const int16_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, int16_t borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiHOG_16s32f_C3R(const int16_t* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, const int16_t borderValue[3], uint8_t* buffer);
OLMI_API StatusCode olmiHOG_32f_C1R(const float* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, float borderValue, uint8_t* buffer);
OLMI_API StatusCode olmiHOG_32f_C3R(const float* src, int srcStep, RoiSize roi, const PixelPoint* locations, int numLocations, float* dst, const HogPlan* plan, uint32_t border, const float borderValue[3], uint8_t* buffer);

/* LBPImageMode: local binary patterns, codes for textures: each bit says whether a sample around the pixel is no
   smaller than the pixel. In 3 x 3 pixels the samples are the 8 neighbours; in 5 x 5 the pixels near a circle, 8 of
   them or, for codes of 16 bits, 16. `mode` says where the bits begin and in which order the samples follow: 0 top
   left, counter-clockwise; 1 top left, clockwise; 2 left, counter-clockwise; 3 left, clockwise. Of `border` only the
   flags count, for sides whose neighbours stand in memory; on the others the edge goes on.

   Checks: pointers, size. */
OLMI_API StatusCode olmiLBPImageMode3x3_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mode, int border);
OLMI_API StatusCode olmiLBPImageMode3x3_32f8u_C1R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mode, int border);
OLMI_API StatusCode olmiLBPImageMode5x5_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mode, int border);
OLMI_API StatusCode olmiLBPImageMode5x5_32f8u_C1R(const float* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int mode, int border);
OLMI_API StatusCode olmiLBPImageMode5x5_8u16u_C1R(const uint8_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int mode, int border);
OLMI_API StatusCode olmiLBPImageMode5x5_32f16u_C1R(const float* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int mode, int border);

/* LBPImageHorizCorr: how much two images of codes differ. Each result is the number of differing bits in the 5 x 5
   codes around a pixel; the codes of the second image are taken horizShift columns further right. Border and checks are
   the same. */
OLMI_API StatusCode olmiLBPImageHorizCorr_8u_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, uint8_t* dst, int dstStep, RoiSize roi, int horizShift, int border);
OLMI_API StatusCode olmiLBPImageHorizCorr_16u_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, uint16_t* dst, int dstStep, RoiSize roi, int horizShift, int border);

#ifdef __cplusplus
}
#endif

#endif

/* Volumes resized, warped, remapped and filtered. */
#ifndef OLMI_VOLUME_H
#define OLMI_VOLUME_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Volumes come in one block (V), with a step from row to row and one from plane to plane, or as arrays of pointers to
   planes (PV). All pointers but those of Filter are to voxel (0, 0, 0) of the whole volume; regions and positions count
   from there. Sizes of 0 or less and origins below 0 give ErrSize. Steps aren't checked. Planes lie in any order. */

/* Resize: scales a volume along each axis by a factor and a shift of its own. A point of the source comes to lie at
   factor * point + shift. Voxel centres lie at halves here, but at whole numbers below: WarpAffine gives the same with
   shifts that are (factor - 1) / 2 larger. The voxels of dstVoi that srcVoi then covers are written; GetResizeCuboid
   tells all that it covers. Neighbours outside srcVoi count where the volume has them; beyond its faces stand copies of
   the nearest voxels.
   The interpolation is InterNearest, InterLinear, InterCubicLagrange, InterCubicBSpline, InterCubic or
   InterCubicB05C03. Integers are cut, not rounded, except next to the faces and in the linear interpolation of bytes.
   The buffer has the size that GetBufSize reports for dstVoi.
   Checks: pointers, sizes and regions, factors (ErrResizeFactor unless finite and above 0; GetBufSize: channels),
   interpolation, that srcVoi meets the source (WarnVoiOutside), and that there is a voxel to write
   (WarnNothingToDo). */
OLMI_API StatusCode olmrGetResizeCuboid(VolumeCuboid srcVoi, VolumeCuboid* dstCuboid, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation);
OLMI_API StatusCode olmrResizeGetBufSize(VolumeCuboid srcVoi, VolumeCuboid dstVoi, int channels, int interpolation, int* bufferSize);
OLMI_API StatusCode olmrResize_8u_C1V(const uint8_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid srcVoi, uint8_t* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrResize_16u_C1V(const uint16_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid srcVoi, uint16_t* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrResize_32f_C1V(const float* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid srcVoi, float* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrResize_8u_C1PV(const uint8_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid srcVoi, uint8_t* const dst[], int dstStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrResize_16u_C1PV(const uint16_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid srcVoi, uint16_t* const dst[], int dstStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrResize_32f_C1PV(const float* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid srcVoi, float* const dst[], int dstStep, VolumeCuboid dstVoi, double xFactor, double yFactor, double zFactor, double xShift, double yShift, double zShift, int interpolation, uint8_t* buffer);

/* Remap: every voxel of the destination becomes the source at the position that three maps give for it. Only positions
   in srcVoi count; all other voxels stay as they are. srcVoi is cut to the volume: each thread needs its own. The
   interpolation is InterNearest, InterLinear, InterCubicLagrange, InterCubicBSpline, InterCubic or InterCubicB05C03, in
   small volumes a simpler one. A source of one plane is an image: olmiRemap does the work, with its own interpolations
   and statuses.
   Checks: pointers, sizes and regions, interpolation, and that the region meets the source (WarnVoiOutside). */
OLMI_API StatusCode olmrRemap_8u_C1V(const uint8_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, const float* xMap, const float* yMap, const float* zMap, int mapStep, int mapPlaneStep, uint8_t* dst, int dstStep, int dstPlaneStep, VolumeSize dstVolume, int interpolation);
OLMI_API StatusCode olmrRemap_16u_C1V(const uint16_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, const float* xMap, const float* yMap, const float* zMap, int mapStep, int mapPlaneStep, uint16_t* dst, int dstStep, int dstPlaneStep, VolumeSize dstVolume, int interpolation);
OLMI_API StatusCode olmrRemap_32f_C1V(const float* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, const float* xMap, const float* yMap, const float* zMap, int mapStep, int mapPlaneStep, float* dst, int dstStep, int dstPlaneStep, VolumeSize dstVolume, int interpolation);
OLMI_API StatusCode olmrRemap_8u_C1PV(const uint8_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, const float* const xMap[], const float* const yMap[], const float* const zMap[], int mapStep, uint8_t* const dst[], int dstStep, VolumeSize dstVolume, int interpolation);
OLMI_API StatusCode olmrRemap_16u_C1PV(const uint16_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, const float* const xMap[], const float* const yMap[], const float* const zMap[], int mapStep, uint16_t* const dst[], int dstStep, VolumeSize dstVolume, int interpolation);
OLMI_API StatusCode olmrRemap_32f_C1PV(const float* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, const float* const xMap[], const float* const yMap[], const float* const zMap[], int mapStep, float* const dst[], int dstStep, VolumeSize dstVolume, int interpolation);

/* WarpAffine: the same for the positions of an affine transform from the source to the destination:
     x' = c[0][0] x + c[0][1] y + c[0][2] z + c[0][3], and y' and z' likewise
   Only voxels of dstVoi are drawn. A source of one plane goes to olmiWarpBilinear; nothing else needs the buffer.
   After the sizes the transform is checked (ErrSingularTransform). */
OLMI_API StatusCode olmrWarpAffineGetBufSize(VolumeSize srcVolume, VolumeCuboid srcVoi, VolumeCuboid dstVoi, const double coeffs[3][4], int channels, int interpolation, int* bufferSize);
OLMI_API StatusCode olmrWarpAffine_8u_C1V(const uint8_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, uint8_t* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrWarpAffine_16u_C1V(const uint16_t* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, uint16_t* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrWarpAffine_32f_C1V(const float* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, float* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrWarpAffine_8u_C1PV(const uint8_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, uint8_t* const dst[], int dstStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrWarpAffine_16u_C1PV(const uint16_t* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, uint16_t* const dst[], int dstStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);
OLMI_API StatusCode olmrWarpAffine_32f_C1PV(const float* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi, float* const dst[], int dstStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer);

/* Filter: a convolution. Tap (i, j, k) of the kernel, which stands row by row, meets voxel (x + anchor.x - i, y +
   anchor.y - j, z + anchor.z - k), counted from src, the first voxel to filter. The source is read as far as the kernel
   reaches, without a border: arrays of planes have to go on, too. Sums are exact, then divided and rounded to nearest.
   A divisor of 0 gives ErrSize. The buffer isn't used and may be null. */
OLMI_API StatusCode olmrFilterGetBufSize(VolumeSize dstVolume, VolumeSize kernelVolume, int channels, int* bufferSize);
OLMI_API StatusCode olmrFilter_16s_C1V(const int16_t* src, int srcStep, int srcPlaneStep, int16_t* dst, int dstStep, int dstPlaneStep, VolumeSize dstVolume, const int32_t* kernel, VolumeSize kernelVolume, VoxelPoint anchor, int divisor, uint8_t* buffer);
OLMI_API StatusCode olmrFilter_16s_C1PV(const int16_t* const src[], int srcStep, int16_t* const dst[], int dstStep, VolumeSize dstVolume, const int32_t* kernel, VolumeSize kernelVolume, VoxelPoint anchor, int divisor, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

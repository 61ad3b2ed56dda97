/* Tone curves given by a few points, and palettes. */
#ifndef OLMI_LOOKUP_H
#define OLMI_LOOKUP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* LUT: tone curves. A curve is given by levels, which should rise, and a value for each. From one level up to the next
   it keeps the first one's value (InterNearest), goes straight to the next (InterLinear), or follows the cubic through
   the four nearest points (InterCubic). Values below the first level and from the last one on stay as they are: to map
   all bytes, let the last level be 256. Integers are rounded, halves up, and limited to their type.

     int32_t levels[] = {0, 64, 192, 256}, values[] = {0, 32, 224, 256}, count = 4, size;
     const int32_t *l = levels, *v = values;
     olmiLUT_GetSize(InterCubic, DataType8u, ChannelC1, roi, &count, &size);
     LutPlan* plan = malloc(size);
     olmiLUT_Init_8u(InterCubic, ChannelC1, roi, &v, &l, &count, plan);
     olmiLUT_8u_C1R(src, srcStep, dst, dstStep, roi, plan);

   Every channel has a curve of its own; alpha of AC4 has none and is left alone. InterCubic needs four levels in every
   channel, else all curves are linear; beside two equal levels, which make a curve jump, it is linear, too. The size of
   the region has no effect.

   GetSize checks the interpolation, the pointers, the region, the channels (ErrChannel), the counts (ErrLutLevels for
   less than 2), and the type. Init checks the interpolation, the region, the pointers, the channels and their arrays;
   it writes nothing on an error. The others check pointers, steps, the region, then the plan (ErrBadArg). */
OLMI_API StatusCode olmiLUT_GetSize(int interpolation, int dataType, int channels, RoiSize roi, const int32_t* nLevels, int* planSize);
OLMI_API StatusCode olmiLUT_Init_8u(int interpolation, int channels, RoiSize roi, const int32_t* const values[], const int32_t* const levels[], const int32_t nLevels[], LutPlan* plan);
OLMI_API StatusCode olmiLUT_Init_16u(int interpolation, int channels, RoiSize roi, const int32_t* const values[], const int32_t* const levels[], const int32_t nLevels[], LutPlan* plan);
OLMI_API StatusCode olmiLUT_Init_16s(int interpolation, int channels, RoiSize roi, const int32_t* const values[], const int32_t* const levels[], const int32_t nLevels[], LutPlan* plan);
OLMI_API StatusCode olmiLUT_Init_32f(int interpolation, int channels, RoiSize roi, const float* const values[], const float* const levels[], const int32_t nLevels[], LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C3IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_C4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_8u_AC4IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C1IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C3IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_C4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16u_AC4IR(uint16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C1IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C3IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_C4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_AC4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_16s_AC4IR(int16_t* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, const LutPlan* plan);
OLMI_API StatusCode olmiLUT_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan);

/* LUTPalette: pixels are numbers of colours, dst = table[src & (2^nBitSize - 1)]. Each channel has a table of its own
   with 2^nBitSize entries. 24u stands for pixels of three bytes. Checks: pointers, region, the tables of the channels,
   nBitSize (ErrOutOfRange), and that steps are no shorter than their rows. */
OLMI_API StatusCode olmiLUTPalette_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* const table[3], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* const table[4], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_8u_AC4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* const table[3], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_8u24u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_8u32u_C1R(const uint8_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi, const uint32_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t* const table[3], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t* const table[4], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u_AC4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, const uint16_t* const table[3], int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u8u_C1R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u24u_C1R(const uint16_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, const uint8_t* table, int nBitSize);
OLMI_API StatusCode olmiLUTPalette_16u32u_C1R(const uint16_t* src, int srcStep, uint32_t* dst, int dstStep, RoiSize roi, const uint32_t* table, int nBitSize);

#ifdef __cplusplus
}
#endif

#endif

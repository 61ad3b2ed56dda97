/* Elementary functions, dot products and test images. */
#ifndef OLMI_ELEMENTARY_H
#define OLMI_ELEMENTARY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* The square of every channel of every pixel.
   Integers: the square * 2^-scaleFactor, rounded to nearest with ties to even, and limited to the type.
   Checks: pointers, size, steps. */
OLMI_API StatusCode olmiSqr_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_C1IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_C3RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_C3IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_C4RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_C4IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_AC4RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_8u_AC4IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C1IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C3RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C3IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C4RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_C4IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_AC4RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16u_AC4IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C1RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C1IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C3RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C3IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C4RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_C4IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_AC4RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_16s_AC4IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqr_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqr_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi);

/* The square root of every channel of every pixel.
   Integers: the root * 2^-scaleFactor, rounded to nearest with ties to even, and limited to the type. 32f: the root,
   correctly rounded.
   16s, 32f: a negative value gives 0 or NaN and raises WarnSqrtNegative; the whole image is computed all the same.
   Checks: pointers, size, steps. */
OLMI_API StatusCode olmiSqrt_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_8u_C1IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_8u_C3RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_8u_C3IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_8u_AC4RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_8u_AC4IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_C1IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_C3RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_C3IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_AC4RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16u_AC4IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_C1RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_C1IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_C3RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_C3IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_AC4RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_16s_AC4IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiSqrt_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_AC4IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiSqrt_32f_C4IR(float* srcDst, int srcDstStep, RoiSize roi);

/* e to the power of every channel of every pixel.
   Integers: the exponential * 2^-scaleFactor, rounded to nearest with halves up, and limited to the type.
   32f: WarnOverflow or WarnUnderflow when a finite value gives infinity, or a result below the normal numbers; the last
   such value decides. The whole image is computed all the same.
   Checks: pointers, size, steps. */
OLMI_API StatusCode olmiExp_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_8u_C1IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_8u_C3RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_8u_C3IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16u_C1IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16u_C3RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16u_C3IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16s_C1RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16s_C1IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16s_C3RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_16s_C3IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiExp_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiExp_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiExp_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiExp_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);

/* The natural logarithm of every channel of every pixel.
   Integers: the logarithm * 2^-scaleFactor, rounded to nearest and limited to the type. 16-bit logarithms are computed
   in single precision: where two integers are almost equally near, the result may be the other one.
   Values without a logarithm raise WarnLogZero or WarnLogNegative, and the whole image is computed all the same:
   8u, 16u: 0 gives 0.
   16s: 0 and negative values give -32768; the first of them decides.
   32f: 0 gives minus infinity, a negative value NaN; the last of them in the first row that has any decides.
   Checks: pointers, size, steps. */
OLMI_API StatusCode olmiLn_8u_C1RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_8u_C1IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_8u_C3RSfs(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_8u_C3IRSfs(uint8_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16u_C1RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16u_C1IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16u_C3RSfs(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16u_C3IRSfs(uint16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16s_C1RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16s_C1IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16s_C3RSfs(const int16_t* src, int srcStep, int16_t* dst, int dstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_16s_C3IRSfs(int16_t* srcDst, int srcDstStep, RoiSize roi, int scaleFactor);
OLMI_API StatusCode olmiLn_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLn_32f_C1IR(float* srcDst, int srcDstStep, RoiSize roi);
OLMI_API StatusCode olmiLn_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiLn_32f_C3IR(float* srcDst, int srcDstStep, RoiSize roi);

/* The sum of src1 * src2 over all pixels, for each channel: one result for C1, three for C3 and AC4, four for C4. Sums
   of integers up to 16 bits are exact, as far as a double can hold them. Sums of 32-bit types are rounded; the order of
   their additions is fixed, so equal images give equal results. Steps may be negative.
   Checks: pointers, size, and that no step is 0 (ErrSize, too). */
OLMI_API StatusCode olmiDotProd_8u64f_C1R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_8u64f_C3R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_8u64f_C4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_8u64f_AC4R(const uint8_t* src1, int src1Step, const uint8_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16u64f_C1R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16u64f_C3R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16u64f_C4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16u64f_AC4R(const uint16_t* src1, int src1Step, const uint16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16s64f_C1R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16s64f_C3R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16s64f_C4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_16s64f_AC4R(const int16_t* src1, int src1Step, const int16_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32u64f_C1R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32u64f_C3R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32u64f_C4R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32u64f_AC4R(const uint32_t* src1, int src1Step, const uint32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32s64f_C1R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32s64f_C3R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32s64f_C4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32s64f_AC4R(const int32_t* src1, int src1Step, const int32_t* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32f64f_C1R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32f64f_C3R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32f64f_C4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* result);
OLMI_API StatusCode olmiDotProd_32f64f_AC4R(const float* src1, int src1Step, const float* src2, int src2Step, RoiSize roi, double* result);

/* A weighted sum of rows: dst[x] = taps[0] * rows[0][x] + taps[1] * rows[1][x] + ... for x below `length`. Rows may lie
   anywhere, and one may be given several times. With one or two rows, a first tap of 0 takes nothing from its row, not
   even a NaN.
   Checks: pointers; length and rowCount (ErrSize); the pointers to the rows. */
OLMI_API StatusCode olmiDotProdCol_32f_L2(const float* const* rows, const float* taps, int rowCount, float* dst, int length);
OLMI_API StatusCode olmiDotProdCol_64f_L2(const double* const* rows, const double* taps, int rowCount, double* dst, int length);

/* A test image: rings around the centre, finer and finer outwards, down to four pixels a ring in the middle of the
   upper and the lower edge. With s = sin(pi * r^2 / (2 * height)), r being the distance from the centre in pixels, 32f
   gets (s + 1) / 2, 16u and 16s the wave over their full range, and 8u 255 * (s + 1), whose upper half is cut off.
   Checks: pointer, step, size. */
OLMI_API StatusCode olmiImageJaehne_8u_C1R(uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_8u_C3R(uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_8u_C4R(uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_8u_AC4R(uint8_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16u_C1R(uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16u_C3R(uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16u_C4R(uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16u_AC4R(uint16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16s_C1R(int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16s_C3R(int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16s_C4R(int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_16s_AC4R(int16_t* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_32f_C1R(float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_32f_C3R(float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_32f_C4R(float* dst, int dstStep, RoiSize roi);
OLMI_API StatusCode olmiImageJaehne_32f_AC4R(float* dst, int dstStep, RoiSize roi);

/* A test image: offset + slope * x (RampHorizontal), * y (RampVertical) or * x * y (RampProduct), with x and y counted
   from 0. Integers are rounded to nearest and limited to the type; halves go to even in a horizontal ramp, away from
   zero in the others and where the slope is 0.
   Checks: pointer, step, size, axis (ErrBadArg). */
OLMI_API StatusCode olmiImageRamp_8u_C1R(uint8_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_8u_C3R(uint8_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_8u_C4R(uint8_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_8u_AC4R(uint8_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16u_C1R(uint16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16u_C3R(uint16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16u_C4R(uint16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16u_AC4R(uint16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16s_C1R(int16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16s_C3R(int16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16s_C4R(int16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_16s_AC4R(int16_t* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_32f_C1R(float* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_32f_C3R(float* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_32f_C4R(float* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);
OLMI_API StatusCode olmiImageRamp_32f_AC4R(float* dst, int dstStep, RoiSize roi, float offset, float slope, int axis);

#ifdef __cplusplus
}
#endif

#endif

/* TODO fourier */
#ifndef OLMI_FOURIER_H
#define OLMI_FOURIER_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* FFT: TODO */
OLMI_API StatusCode olmiFFTGetSize_C_32fc(int orderX, int orderY, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiFFTInit_C_32fc(int orderX, int orderY, int flag, int hint, FftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiFFTGetSize_R_32f(int orderX, int orderY, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiFFTInit_R_32f(int orderX, int orderY, int flag, int hint, FftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiFFTFwd_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_CToC_32fc_C1IR(Complex32f* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_CToC_32fc_C1IR(Complex32f* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C1IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C3IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_C4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTFwd_RToPack_32f_AC4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C1IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C3IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_C4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const FftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiFFTInv_PackToR_32f_AC4IR(float* srcDst, int step, const FftPlan* plan, uint8_t* buffer);

/* DFT: TODO */
OLMI_API StatusCode olmiDFTGetSize_C_32fc(RoiSize size, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDFTInit_C_32fc(RoiSize size, int flag, int hint, DftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiDFTGetSize_R_32f(RoiSize size, int flag, int hint, int* planSize, int* initBufferSize, int* bufferSize);
OLMI_API StatusCode olmiDFTInit_R_32f(RoiSize size, int flag, int hint, DftPlan* plan, uint8_t* initBuffer);
OLMI_API StatusCode olmiDFTFwd_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_CToC_32fc_C1IR(Complex32f* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_CToC_32fc_C1R(const Complex32f* src, int srcStep, Complex32f* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_CToC_32fc_C1IR(Complex32f* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C1IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C3IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_C4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTFwd_RToPack_32f_AC4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C1IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C3IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_C4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_AC4R(const float* src, int srcStep, float* dst, int dstStep, const DftPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiDFTInv_PackToR_32f_AC4IR(float* srcDst, int step, const DftPlan* plan, uint8_t* buffer);

#ifdef __cplusplus
}
#endif

#endif

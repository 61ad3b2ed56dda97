/* TODO statistics */
#ifndef OLMI_STATISTICS_H
#define OLMI_STATISTICS_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Sum: TODO */
OLMI_API StatusCode olmiSum_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, double* sum);
OLMI_API StatusCode olmiSum_32f_C1R(const float* src, int srcStep, RoiSize roi, double* sum, int hint);
OLMI_API StatusCode olmiSum_32f_C3R(const float* src, int srcStep, RoiSize roi, double* sum, int hint);
OLMI_API StatusCode olmiSum_32f_C4R(const float* src, int srcStep, RoiSize roi, double* sum, int hint);

/* Mean: TODO */
OLMI_API StatusCode olmiMean_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, double* mean);
OLMI_API StatusCode olmiMean_32f_C1R(const float* src, int srcStep, RoiSize roi, double* mean, int hint);
OLMI_API StatusCode olmiMean_32f_C3R(const float* src, int srcStep, RoiSize roi, double* mean, int hint);
OLMI_API StatusCode olmiMean_32f_C4R(const float* src, int srcStep, RoiSize roi, double* mean, int hint);

/* Min: TODO */
OLMI_API StatusCode olmiMin_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min);
OLMI_API StatusCode olmiMin_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min);
OLMI_API StatusCode olmiMin_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min);
OLMI_API StatusCode olmiMin_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min);
OLMI_API StatusCode olmiMin_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min);
OLMI_API StatusCode olmiMin_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min);
OLMI_API StatusCode olmiMin_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min);
OLMI_API StatusCode olmiMin_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min);
OLMI_API StatusCode olmiMin_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min);
OLMI_API StatusCode olmiMin_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min);
OLMI_API StatusCode olmiMin_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min);
OLMI_API StatusCode olmiMin_16s_AC4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min);
OLMI_API StatusCode olmiMin_32f_C1R(const float* src, int srcStep, RoiSize roi, float* min);
OLMI_API StatusCode olmiMin_32f_C3R(const float* src, int srcStep, RoiSize roi, float* min);
OLMI_API StatusCode olmiMin_32f_C4R(const float* src, int srcStep, RoiSize roi, float* min);
OLMI_API StatusCode olmiMin_32f_AC4R(const float* src, int srcStep, RoiSize roi, float* min);

/* Max: TODO */
OLMI_API StatusCode olmiMax_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max);
OLMI_API StatusCode olmiMax_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max);
OLMI_API StatusCode olmiMax_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max);
OLMI_API StatusCode olmiMax_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max);
OLMI_API StatusCode olmiMax_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max);
OLMI_API StatusCode olmiMax_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max);
OLMI_API StatusCode olmiMax_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max);
OLMI_API StatusCode olmiMax_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max);
OLMI_API StatusCode olmiMax_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max);
OLMI_API StatusCode olmiMax_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max);
OLMI_API StatusCode olmiMax_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max);
OLMI_API StatusCode olmiMax_16s_AC4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max);
OLMI_API StatusCode olmiMax_32f_C1R(const float* src, int srcStep, RoiSize roi, float* max);
OLMI_API StatusCode olmiMax_32f_C3R(const float* src, int srcStep, RoiSize roi, float* max);
OLMI_API StatusCode olmiMax_32f_C4R(const float* src, int srcStep, RoiSize roi, float* max);
OLMI_API StatusCode olmiMax_32f_AC4R(const float* src, int srcStep, RoiSize roi, float* max);

/* MinMax: TODO */
OLMI_API StatusCode olmiMinMax_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, uint8_t* max);
OLMI_API StatusCode olmiMinMax_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, uint8_t* max);
OLMI_API StatusCode olmiMinMax_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, uint8_t* max);
OLMI_API StatusCode olmiMinMax_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, uint8_t* max);
OLMI_API StatusCode olmiMinMax_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, uint16_t* max);
OLMI_API StatusCode olmiMinMax_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, uint16_t* max);
OLMI_API StatusCode olmiMinMax_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, uint16_t* max);
OLMI_API StatusCode olmiMinMax_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, uint16_t* max);
OLMI_API StatusCode olmiMinMax_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int16_t* max);
OLMI_API StatusCode olmiMinMax_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int16_t* max);
OLMI_API StatusCode olmiMinMax_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int16_t* max);
OLMI_API StatusCode olmiMinMax_16s_AC4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int16_t* max);
OLMI_API StatusCode olmiMinMax_32f_C1R(const float* src, int srcStep, RoiSize roi, float* min, float* max);
OLMI_API StatusCode olmiMinMax_32f_C3R(const float* src, int srcStep, RoiSize roi, float* min, float* max);
OLMI_API StatusCode olmiMinMax_32f_C4R(const float* src, int srcStep, RoiSize roi, float* min, float* max);
OLMI_API StatusCode olmiMinMax_32f_AC4R(const float* src, int srcStep, RoiSize roi, float* min, float* max);

/* MinIndx: TODO */
OLMI_API StatusCode olmiMinIndx_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_16s_AC4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_32f_C1R(const float* src, int srcStep, RoiSize roi, float* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_32f_C3R(const float* src, int srcStep, RoiSize roi, float* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_32f_C4R(const float* src, int srcStep, RoiSize roi, float* min, int* indexX, int* indexY);
OLMI_API StatusCode olmiMinIndx_32f_AC4R(const float* src, int srcStep, RoiSize roi, float* min, int* indexX, int* indexY);

/* MaxIndx: TODO */
OLMI_API StatusCode olmiMaxIndx_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_16s_AC4R(const int16_t* src, int srcStep, RoiSize roi, int16_t* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_32f_C1R(const float* src, int srcStep, RoiSize roi, float* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_32f_C3R(const float* src, int srcStep, RoiSize roi, float* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_32f_C4R(const float* src, int srcStep, RoiSize roi, float* max, int* indexX, int* indexY);
OLMI_API StatusCode olmiMaxIndx_32f_AC4R(const float* src, int srcStep, RoiSize roi, float* max, int* indexX, int* indexY);

/* BlockMinMax: TODO */
OLMI_API StatusCode olmiBlockMinMax_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* minMap, int minMapStep, uint8_t* maxMap, int maxMapStep, RoiSize blockSize, uint8_t* globalMin, uint8_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* minMap, int minMapStep, uint16_t* maxMap, int maxMapStep, RoiSize blockSize, uint16_t* globalMin, uint16_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* minMap, int minMapStep, int16_t* maxMap, int maxMapStep, RoiSize blockSize, int16_t* globalMin, int16_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_32f_C1R(const float* src, int srcStep, RoiSize roi, float* minMap, int minMapStep, float* maxMap, int maxMapStep, RoiSize blockSize, float* globalMin, float* globalMax);

/* CountInRange: TODO */
OLMI_API StatusCode olmiCountInRange_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, uint8_t lowerBound, uint8_t upperBound);
OLMI_API StatusCode olmiCountInRange_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, const uint8_t* lowerBound, const uint8_t* upperBound);
OLMI_API StatusCode olmiCountInRange_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, const uint8_t* lowerBound, const uint8_t* upperBound);
OLMI_API StatusCode olmiCountInRange_32f_C1R(const float* src, int srcStep, RoiSize roi, int* counts, float lowerBound, float upperBound);
OLMI_API StatusCode olmiCountInRange_32f_C3R(const float* src, int srcStep, RoiSize roi, int* counts, const float* lowerBound, const float* upperBound);
OLMI_API StatusCode olmiCountInRange_32f_AC4R(const float* src, int srcStep, RoiSize roi, int* counts, const float* lowerBound, const float* upperBound);

/* Histogram: TODO */
OLMI_API StatusCode olmiHistogramGetBufferSize(int dataType, RoiSize roi, const int* levelCounts, int channels, int uniform, int* planSize, int* bufferSize);
OLMI_API StatusCode olmiHistogramInit(int dataType, const float* const* levelArrays, const int* levelCounts, int channels, HistogramPlan* plan);
OLMI_API StatusCode olmiHistogramUniformInit(int dataType, const float* lowerLevels, const float* upperLevels, const int* levelCounts, int channels, HistogramPlan* plan);
OLMI_API StatusCode olmiHistogramGetLevels(const HistogramPlan* plan, float* const* levelArrays);
OLMI_API StatusCode olmiHistogram_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, int* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_8u_C4R(const uint8_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, int* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16u_C4R(const uint16_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16s_C3R(const int16_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_16s_C4R(const int16_t* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_32f_C1R(const float* src, int srcStep, RoiSize roi, int* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_32f_C3R(const float* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiHistogram_32f_C4R(const float* src, int srcStep, RoiSize roi, int* const* hist, const HistogramPlan* plan, uint8_t* buffer);

/* Moments: TODO */
OLMI_API StatusCode olmiMomentGetStateSize_64f(int hint, int* size);
OLMI_API StatusCode olmiMomentInit_64f(MomentAccumulator* state, int hint);
OLMI_API StatusCode olmiMoments64f_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_16u_C3R(const uint16_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_16u_AC4R(const uint16_t* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_32f_C1R(const float* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_32f_C3R(const float* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiMoments64f_32f_AC4R(const float* src, int srcStep, RoiSize roi, MomentAccumulator* state);
OLMI_API StatusCode olmiGetSpatialMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel, PixelPoint roiOffset, double* value);
OLMI_API StatusCode olmiGetCentralMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel, double* value);
OLMI_API StatusCode olmiGetNormalizedSpatialMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel, PixelPoint roiOffset, double* value);
OLMI_API StatusCode olmiGetNormalizedCentralMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel, double* value);
OLMI_API StatusCode olmiGetHuMoments_64f(const MomentAccumulator* state, int channel, double* hu);

#ifdef __cplusplus
}
#endif

#endif

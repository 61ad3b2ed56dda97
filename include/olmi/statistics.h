/* Statistics of images: sums, means, extremes, counts, histograms and moments.

   Results are written in channel order, one for each channel; AC4 images have three, without alpha. On an error none
   are. Steps may be anything, also 0 or negative, where nothing else is said. */
#ifndef OLMI_STATISTICS_H
#define OLMI_STATISTICS_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* The sum of each channel. Sums of integers are exact. Floats are added in double precision when `hint` is HintAccurate
   or the image is up to 16 pixels wide (13 with three channels), else in single precision: faster, but large sums
   overflow to infinity. The order of their additions is fixed, so equal pixels give equal sums wherever they stand in
   memory. Checks: pointers, size. */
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

/* The mean of each channel: the sum, as above, divided by the number of pixels, or multiplied by its rounded reciprocal
   in images with several channels. Checks: pointers, size. */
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

/* The smallest value of each channel. Floats: NaN is passed over; an image with one channel that holds nothing else
   gives NaN. With several channels the result is never above FLT_MAX. Checks: pointers, size. */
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

/* The largest value of each channel. Floats: as for Min; with several channels the result is never below -FLT_MAX. */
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

/* The smallest and the largest value of each channel in one pass. Floats: a channel whose first pixel is NaN gives NaN
   for both, any other NaN is passed over; the smallest value is never above FLT_MAX and the largest never below
   -FLT_MAX. Checks: pointers, size. */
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

/* The smallest value of each channel and where it stands first: in the topmost row that holds it, the leftmost column.
   Floats: as for MinMax, but olmiMinIndx_32f_C1R never gives NaN. A value that was limited to FLT_MAX has the place of
   the infinity that it stands for, a NaN has column 0 and row 0. Checks: pointers, size. */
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

/* The largest value of each channel and where it stands first. Floats: as for MinMax, but olmiMaxIndx_32f_C1R does give
   -infinity where there is nothing greater. Checks: pointers, size. */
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

/* Divides the image into blocks and writes the smallest and the largest value of each into two maps with one element
   for a block; blocks at the right and at the bottom hold what is left. `globalMin` and `globalMax` receive the
   extremes of the whole image. One map with its step, and both global results, may be left out. Floats: NaN is passed
   over; where there is nothing else the result is NaN. Checks: the source and at least one map, sizes, then the steps,
   each of which must hold its row. */
OLMI_API StatusCode olmiBlockMinMax_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, uint8_t* minMap, int minMapStep, uint8_t* maxMap, int maxMapStep, RoiSize blockSize, uint8_t* globalMin, uint8_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_16u_C1R(const uint16_t* src, int srcStep, RoiSize roi, uint16_t* minMap, int minMapStep, uint16_t* maxMap, int maxMapStep, RoiSize blockSize, uint16_t* globalMin, uint16_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_16s_C1R(const int16_t* src, int srcStep, RoiSize roi, int16_t* minMap, int minMapStep, int16_t* maxMap, int maxMapStep, RoiSize blockSize, int16_t* globalMin, int16_t* globalMax);
OLMI_API StatusCode olmiBlockMinMax_32f_C1R(const float* src, int srcStep, RoiSize roi, float* minMap, int minMapStep, float* maxMap, int maxMapStep, RoiSize blockSize, float* globalMin, float* globalMax);

/* How many samples of each channel lie in the range, bounds included. Floats: NaN is never counted; a lower bound that
   is NaN leaves the range open below, an upper bound that is NaN makes it empty. Checks: pointers, step (positive),
   size, then each lower bound against its upper bound (ErrRange). */
OLMI_API StatusCode olmiCountInRange_8u_C1R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, uint8_t lowerBound, uint8_t upperBound);
OLMI_API StatusCode olmiCountInRange_8u_C3R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, const uint8_t* lowerBound, const uint8_t* upperBound);
OLMI_API StatusCode olmiCountInRange_8u_AC4R(const uint8_t* src, int srcStep, RoiSize roi, int* counts, const uint8_t* lowerBound, const uint8_t* upperBound);
OLMI_API StatusCode olmiCountInRange_32f_C1R(const float* src, int srcStep, RoiSize roi, int* counts, float lowerBound, float upperBound);
OLMI_API StatusCode olmiCountInRange_32f_C3R(const float* src, int srcStep, RoiSize roi, int* counts, const float* lowerBound, const float* upperBound);
OLMI_API StatusCode olmiCountInRange_32f_AC4R(const float* src, int srcStep, RoiSize roi, int* counts, const float* lowerBound, const float* upperBound);

/* Histograms: how many samples of each channel lie between one level and the next. A plan holds the levels for one data
   type and 1, 3 or 4 channels; count k is for the values from level k up to, but not including, level k + 1, and there
   is one count less than there are levels.

   1. GetBufferSize tells the sizes of the plan and of the work buffer, in bytes. Checks: pointers, size, channels
      (ErrNumChannels), at least two levels for each (ErrHistogramLevels), total (ErrSizeOverflow), data type
      (ErrDataType). Where one of the last two fails, the sizes that can't be told are set to 0. `uniform` makes no
      difference.
   2. HistogramInit takes the levels, which must increase; HistogramUniformInit spaces them evenly from the lower to the
      upper one. For integer images the former rounds levels up and the latter toward zero; levels that are closer than
      1 then give the warning WarnRoiClipped, and some bins stay empty. Checks: data type, pointers, channels, levels
      (ErrHistogramLevels, ErrRange).
   3. olmiHistogram_... counts. Images of floats need no work buffer. Checks: pointers, size, step, and that the plan
      was built for this data type and for as many channels at least (ErrBadArg).

     const float low = 0, high = 256;
     const int levels = 257;                                                          // a count for every byte
     olmiHistogramGetBufferSize(DataType8u, roi, &levels, 1, 1, &planSize, &bufferSize);
     olmiHistogramUniformInit(DataType8u, &low, &high, &levels, 1, plan);
     olmiHistogram_8u_C1R(src, srcStep, roi, counts, plan, buffer);

   With levels of one's own:

     const float own[] = {0, 10, 100, 256}, *levelArrays = own;                       // 0 to 9, 10 to 99, 100 to 255
     const int levels = 4;
     olmiHistogramInit(DataType8u, &levelArrays, &levels, 1, plan);

   GetLevels copies the levels of a plan into one array for each channel. Checks: pointers, plan (ErrBadArg). */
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

/* Moments up to the third order. The accumulator holds the sums of x^m * y^n * value over an image, counted from the
   region's first pixel; each call of olmiMoments64f_... replaces them. The order of the additions is fixed.

   GetStateSize tells the accumulator's size and MomentInit prepares it; the hint makes no difference. Checks of
   olmiMoments64f_...: pointers, accumulator (ErrPlanMismatch), positive step, size, step too small for its row
   (ErrStepTooSmall).

   The queries give the moment of order mOrd in x and nOrd in y of one channel: a spatial one with the region's first
   pixel at roiOffset, or a central one, about the centre of mass. Normalised moments are multiplied by M00^(-(mOrd +
   nOrd + 2) / 2), Hu's seven invariants don't change when the image is moved, scaled or turned. They do change with its
   brightness: textbook values need a shape whose pixels are 1. Checks: pointers, accumulator (ErrPlanMismatch), orders
   (ErrSize: from 0, and at most 3 together), channel (ErrChannel), and for all but the plain spatial moments that the
   sum of the channel isn't 0 (ErrZeroMoment).

     olmiMomentGetStateSize_64f(0, &size);
     olmiMomentInit_64f(state, 0);                                                    // state: size bytes
     olmiMoments64f_8u_C1R(src, srcStep, roi, state);
     olmiGetSpatialMoment_64f(state, 0, 0, 0, origin, &m00);                          // origin: {0, 0}
     olmiGetSpatialMoment_64f(state, 1, 0, 0, origin, &m10);                          // centre: x = m10 / m00 */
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

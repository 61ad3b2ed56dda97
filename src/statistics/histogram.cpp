// Histogram plans and histograms.
#include <olmi/statistics.h>

#include <algorithm>
#include <cmath>
#include <new>
#include <numeric>

#include "core/control.h"
#include "core/exports.h"
#include "core/parts.h"
#include "core/shuffle.h"
#include "statistics/count_values.h"

// Stands at the start of the caller's block; the levels follow it, channel after channel, as int32_t for integer images
// and as float for float images.
struct HistogramPlan {
  int32_t dataType, channels, uniform, tag;
  // Bins lie between levels, so a channel has one bin less than levels.
  int32_t levelCount[4];
  olmi::Near<void> levels[4];
  float binWidth[4];
};

namespace olmi {
namespace {

constexpr int32_t planTag = 0x74736968;  // "hist"

// NaN gives the greatest integer.
int32_t saturated(double level) {
  // The bounds are tested before the cast, which is undefined for values that don't fit. Fractions
  // are cut off toward zero: 2.5 becomes 2, and 3e9 becomes 2147483647.
  return level < highest<int32_t> ? level > lowest<int32_t> ? int32_t(level) : lowest<int32_t> : highest<int32_t>;
}

// Both sizes are 0 if the plan would be too large for an int. A wrong data type is found only
// after the plan's size has been written.
StatusCode getSizes(int dataType, RoiSizeL roi, const int* levelCounts, int channels, int* planSize, int* bufferSize) {
  if (StatusCode error = firstError(pointers(levelCounts, planSize, bufferSize), size(roi), channelCount(channels)))
    return error;
  int64_t bytes = sizeof(HistogramPlan);
  for (int i = 0; i < channels; i++) {
    if (levelCounts[i] < 2) return ErrHistogramLevels;
    // Holds for both kinds of plan, as an int32_t level is as large as a float.
    bytes += levelCounts[i] * int64_t(sizeof(float));
  }
  *planSize = *bufferSize = 0;
  if (bytes > highest<int32_t>) return ErrSizeOverflow;
  *planSize = int(bytes);
  if (StatusCode error = commonTypes(dataType)) return error;
  // One counter for each possible value of each channel: 1024 bytes a channel for 8u, 262144 for
  // 16-bit types. Float images are counted without a buffer, so theirs stays 0.
  if (dataType != DataType32f) *bufferSize = channels * int(sizeof(int32_t)) * (dataType == DataType8u ? 256 : 65536);
  return Ok;
}

// level(channel, j) gives the levels.
template <class Level>
void build(HistogramPlan* plan, int dataType, int channels, const int* levelCounts, bool uniform, Level level) {
  // The tag stays 0 until all levels are written. The block must have the size that getSizes gave
  // for the same level counts, as nothing here checks it.
  new (plan) HistogramPlan{dataType, channels, uniform, 0, {}, {}, {}};
  char* next = reinterpret_cast<char*>(plan + 1);
  for (int i = 0; i < channels; i++) {
    plan->levelCount[i] = levelCounts[i];
    plan->levels[i] = next;
    for (int j = 0; j < levelCounts[i]; j++, next += sizeof(float))
      if (dataType == DataType32f)
        *reinterpret_cast<float*>(next) = float(level(i, j));
      else
        *reinterpret_cast<int32_t*>(next) = saturated(level(i, j));
  }
  plan->tag = planTag;
}

StatusCode init(int dataType, const float* const* levels, const int* levelCounts, int channels, HistogramPlan* plan) {
  if (StatusCode error = commonTypes(dataType)) return error;
  if (StatusCode error = firstError(pointers(levels, levelCounts, plan), channelCount(channels))) return error;
  for (int i = 0; i < channels; i++) {
    if (!levels[i]) return ErrNullPointer;
    if (levelCounts[i] < 2) return ErrHistogramLevels;
    // Levels must rise strictly as floats. Once rounded for integer images they may still
    // coincide, as 1.2 and 1.7 both become 2; the bin between them then stays empty.
    for (int j = 1; j < levelCounts[i]; j++)
      if (levels[i][j - 1] >= levels[i][j]) return ErrRange;
  }
  // For an integer v, v >= 1.2 means the same as v >= 2, so rounding up leaves every sample in its
  // bin.
  const auto level = [=](int i, int j) { return dataType == DataType32f ? levels[i][j] : std::ceil(levels[i][j]); };
  build(plan, dataType, channels, levelCounts, false, level);
  return Ok;
}

StatusCode uniformInit(int dataType, const float* lower, const float* upper, const int* levelCounts, int channels,
                       HistogramPlan* plan) {
  if (StatusCode error = commonTypes(dataType)) return error;
  if (StatusCode error = firstError(pointers(lower, upper, levelCounts, plan), channelCount(channels))) return error;
  for (int i = 0; i < channels; i++) {
    if (levelCounts[i] < 2) return ErrHistogramLevels;
    if (lower[i] >= upper[i]) return ErrRange;
  }
  // The levels must not depend on the rounding mode that the caller has set.
  const ControlScope nearest(0, roundingField);
  const auto binWidth = [=](int i) { return (double(upper[i]) - lower[i]) / (levelCounts[i] - 1); };
  // From 0 to 256 with 5 levels the width is 64 and the levels are 0, 64, 128, 192, 256. Both ends
  // are taken as given, since the product could miss the upper one by a rounding.
  const auto level = [=](int i, int j) {
    if (j == 0) return double(lower[i]);
    if (j == levelCounts[i] - 1) return double(upper[i]);
    return std::fma(double(j), binWidth(i), double(lower[i]));
  };
  build(plan, dataType, channels, levelCounts, true, level);
  StatusCode status = Ok;
  for (int i = 0; i < channels; i++) {
    plan->binWidth[i] = float(binWidth(i));
    // Only a warning: the plan is complete. From 0 to 2 with 5 levels, integer images get 0 0 1 1
    // 2, so the first and third bins can't count anything.
    if (dataType != DataType32f && binWidth(i) < 1) status = WarnRoiClipped;
  }
  return status;
}

StatusCode getLevels(const HistogramPlan* plan, float* const* levels) {
  if (!plan || !levels) return ErrNullPointer;
  // The tag comes first, since the number of channels below is read from the plan.
  if (plan->tag != planTag) return ErrBadArg;
  if (StatusCode error = planes(levels, plan->channels)) return error;
  // Integer plans give back their rounded levels, not those passed to init. Each array needs room
  // for all levels of its channel.
  for (int i = 0; i < plan->channels; i++)
    if (plan->dataType == DataType32f)
      std::copy_n(static_cast<const float*>(plan->levels[i]), plan->levelCount[i], levels[i]);
    else
      std::copy_n(static_cast<const int32_t*>(plan->levels[i]), plan->levelCount[i], levels[i]);
  return Ok;
}

// Counts how often each value occurs, then sums up the counters between two levels. Those of 16-bit values have one
// byte, which keeps the time short that it takes to clear them and to sum them up. One that comes round to 0 has
// counted 256 values.
template <class T>
void countByValues(Image<const T> src, int channels, RoiSizeL roi, const HistogramPlan& plan, uint8_t* buffer,
                   int* const* hist) {
  constexpr int64_t values = int64_t(highest<T>) - lowest<T> + 1;
  using Counter = std::conditional_t<sizeof(T) == 1, uint32_t, uint8_t>;
  auto* counters = reinterpret_cast<Counter*>(buffer);
  std::fill_n(counters, channels * values, 0);
  const auto levels = [&](int c) { return static_cast<const int32_t*>(plan.levels[c]); };
  // Cleared before counting, because 16-bit images add to the bins while they are counted, and
  // empty bins are skipped at the end.
  for (int c = 0; c < channels; c++) std::fill_n(hist[c], plan.levelCount[c] - 1, 0);
  if constexpr (sizeof(T) == 1) {
    countBytes(src, channels, roi, counters);
  } else {
    Counter* tables[12];
    // Moved by the lowest value, so that a sample is the index itself: -32768 finds the channel's
    // counter 0. Sample j of twelve belongs to channel j % channels, as 12 is a multiple of 1, 3
    // and 4.
    for (int j = 0; j < 12; j++) tables[j] = counters + j % channels * values - lowest<T>;
    countValues(src, roi.width * channels, roi.height, [&](int j, T v) {
      // If a value occurs 600 times, its bin gets 256 twice here, and the 88 left in the counter
      // are added below.
      if (++tables[j][v] != 0) [[likely]]
        return;
      const int c = j % channels, last = plan.levelCount[c] - 1;
      // The last level not above v. With levels 0 10 20, v = 10 gives bin 1, while -1 gives -1 and
      // 20 gives 2, which are no bins.
      const auto bin = std::upper_bound(levels(c), levels(c) + last + 1, v) - levels(c) - 1;
      if (bin >= 0 && bin < last) hist[c][bin] += 256;
    });
  }
  for (int c = 0; c < channels; c++, counters += values) {
    const int32_t* level = levels(c);
    const int last = plan.levelCount[c] - 1;
    // The place of level k among the counters. Levels beyond the type's range are clamped: for
    // bytes, -5 gives 0 and 300 gives 256, one past the last counter.
    const auto counter = [&](int k) {
      return counters + std::clamp<int64_t>(level[k] - int64_t(lowest<T>), 0, values);
    };
    // One bin for each value: there may be very many.
    bool eachValue = int64_t(level[last]) - level[0] == last && counter(last) - counter(0) == last;
    // The span alone isn't enough: 0 0 2 spans two values with two bins, but its second bin holds
    // both.
    for (int k = 0; k < last; k++) eachValue &= level[k] < level[k + 1];
    const Counter *from = counter(0), *to;
    if (eachValue)
      for (int k = 0; k < last; k++) hist[c][k] += from[k];
    else
      for (int k = 0; k < last; k++, from = to) {
        to = counter(k + 1);
        if (from >= to) continue;
        // Bins of 16-bit images already hold their multiples of 256, so the rest is added.
        // Counters of bytes are complete.
        if constexpr (sizeof(T) > 1)
          hist[c][k] += sumOfBytes(from, to - from);
        else
          hist[c][k] = std::accumulate(from, to, 0u);
      }
  }
}

// Finds the levels around each pixel of one channel.
void countByLevels(Image<const float> src, int channels, RoiSizeL roi, const float* levels, int last, bool uniform,
                   int* hist) {
  // Evenly spaced levels stand where they should but for their own rounding. Where that is small against their
  // distance, only the level next to the value can be the one that decides. 0x1p-149 is the least distance of floats.
  const double first = levels[0], length = levels[last] - first, perUnit = last / length;
  // With 11 levels from 0 to 1 this is about 1.2e-7 against a distance of 0.1. With 11 levels from
  // 1e8 to 1e8 + 10 it's about 12 against 1, and the levels must be searched.
  const double rounding = (std::abs(first) + length) * 0x1p-23 + 0x1p-149;
  const bool even = uniform && rounding * perUnit < 0.25;

  std::fill_n(hist, last, 0);
  constexpr int N = 64;
  float some[N] = {};
  int near[N];
  for (int64_t y = 0; y < roi.height; y++)
    for (int64_t x = 0; x < roi.width; x += N) {
      const int n = int(std::min<int64_t>(N, roi.width - x));
      const float* v = src.row(y) + x * channels;
      // The steps below work on 64 values at once. Copying keeps them from reading past the end of
      // a row; what remains in the other lanes is placed too, but not counted.
      if (channels > 1 || n < N) {
#pragma clang loop vectorize(disable)  // it would gather, which is slower
        for (int i = 0; i < n; i++) some[i] = v[i * channels];
        v = some;
      }
      // A NaN goes to the last level, and so to no bin.
      if (even) {
        // The index of the nearest level, once the fraction is cut off. With levels 0 10 20 30, 14
        // gives 1.9 and so level 1, 16 gives 2.1 and so level 2. Clamping comes before the
        // conversion, as a far value wouldn't fit an int.
        auto place = (to<double>(load<N>(v)) - first) * perUnit + 0.5;
        place = place < 0 ? 0 : place;
        store(near, to<int>(place < last ? place : double(last)));
      } else {
        std::fill_n(near, N, 0);
        // A binary search that takes the same steps for all 64 values. `near` is the last level
        // known not to be above the value, or 0, and `span` the number of levels still possible
        // from there. For 14 in 0 10 20 30 it tries 20, then 10, and ends at 1.
        for (int span = last + 1, half; span > 1; span -= half) {
          half = span / 2;
          for (int i = 0; i < N; i++) near[i] += v[i] < levels[near[i] + half] ? 0 : half;
        }
      }
      const auto level = load<N>(near);
      // A comparison that holds is -1, so this steps down one level if the value lies below it: 16
      // goes from level 2 to 1, and -3 from level 0 to -1.
      store(near, level + (load<N>(v) < gather(levels, level)));
      // As unsigned, -1 is greater than any bin, so one test leaves out values below the first
      // level and those from the last level on.
      for (int i = 0; i < n; i++)
        if (unsigned(near[i]) < unsigned(last)) hist[near[i]]++;
    }
}

template <class T>
StatusCode histogram(int channels, const T* src, int step, RoiSizeL roi, int* const* hist, const HistogramPlan* plan,
                     uint8_t* buffer) {
  if (!src || !plan || (!buffer && typeOf<T> != DataType32f)) return ErrNullPointer;
  if (StatusCode error =
          firstError(planes(hist, channels), size(roi), rowsFit(step, roi.width * channels * int64_t(sizeof(T)))))
    return error;
  // The levels are stored for one data type, so it must match exactly. A plan with more channels
  // than the image will do; its first ones are used.
  if (plan->tag != planTag || plan->dataType != typeOf<T> || plan->channels < channels) return ErrBadArg;
  const ControlScope noTraps(maskAll);  // for NaNs, and for levels without a distance

  // Integers of all channels are counted in one pass, floats in one pass for each channel.
  if constexpr (std::is_integral_v<T>)
    countByValues(Image{src, step}, channels, roi, *plan, buffer, hist);
  else
    for (int c = 0; c < channels; c++)
      countByLevels({src + c, step}, channels, roi, static_cast<const float*>(plan->levels[c]), plan->levelCount[c] - 1,
                    plan->uniform, hist[c]);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The last argument but two isn't needed, as both kinds of plan have the same size.
StatusCode olmiHistogramGetBufferSize(int dataType, RoiSize roi, const int* levelCounts, int channels, int /*uniform*/,
                                      int* planSize, int* bufferSize) {
  return getSizes(dataType, wide(roi), levelCounts, channels, planSize, bufferSize);
}

StatusCode olmiHistogramInit(int dataType, const float* const* levelArrays, const int* levelCounts, int channels,
                             HistogramPlan* plan) {
  return init(dataType, levelArrays, levelCounts, channels, plan);
}

StatusCode olmiHistogramUniformInit(int dataType, const float* lowerLevels, const float* upperLevels,
                                    const int* levelCounts, int channels, HistogramPlan* plan) {
  return uniformInit(dataType, lowerLevels, upperLevels, levelCounts, channels, plan);
}

StatusCode olmiHistogramGetLevels(const HistogramPlan* plan, float* const* levelArrays) {
  return getLevels(plan, levelArrays);
}

#define HISTOGRAM(L, type, T)                                                                               \
  StatusCode olmiHistogram_##type##_##L##R(const T* src, int srcStep, RoiSize roi,                          \
                                           ValueArgument<int*, L.channels> hist, const HistogramPlan* plan, \
                                           uint8_t* buffer) {                                               \
    return histogram(L.channels, src, srcStep, wide(roi), arrayOf(hist), plan, buffer);                     \
  }
EXPORT_C1_C3_C4(HISTOGRAM, 8u, uint8_t)
EXPORT_C1_C3_C4(HISTOGRAM, 16u, uint16_t)
EXPORT_C1_C3_C4(HISTOGRAM, 16s, int16_t)
EXPORT_C1_C3_C4(HISTOGRAM, 32f, float)

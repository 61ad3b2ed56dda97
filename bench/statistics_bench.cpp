/*
 * Times functions that reduce a picture to sums, extremes, counts, histograms or moments, beside a
 * plain read of it. Names and functions are put together by macros for each type and layout, and
 * registered by a lambda that runs once during static initialisation. The benchmarks run later, so
 * whatever they write to has static storage; they share these arrays, whose contents don't matter
 * to the timing.
 */
#include <olmi/statistics.h>

#include <string>

#include "bench/support.h"

namespace olmi::bench {

// The lambda copies `function` and `results`, so pointers among the results must outlive this
// call. The picture is made inside it, so that memory is taken only while the benchmark runs.
template <class T, class F, class... Results>
void reads(const std::string& name, int channels, F function, Results... results) {
  benchmark::RegisterBenchmark(name.c_str(), [=](benchmark::State& state) {
    const Picture<T> picture(fullHd, channels);
    againstRead(state, picture, [&] { return function(+picture, picture.step, picture.roi, results...); });
  });
}

// Over pixels that differ, and over pixels that are all the same.
template <class T, class F>
void counts(const std::string& name, int dataType, F histogram) {
  // One set for each T, shared by both variants. 65 levels bound 64 bins, hence 64 counters. The
  // plan and the buffer are declared as double and uint32_t to be aligned for more than bytes.
  static double plan[100];
  static int hist[64], levels = 65;
  static uint32_t buffer[65536];
  for (bool constant : {false, true})
    benchmark::RegisterBenchmark((name + (constant ? "/constant" : "")).c_str(), [=](benchmark::State& state) {
      const Picture<T> picture(fullHd, 1);
      // Fills one unbroken stretch, which is right because 1920 samples of any of these types fill
      // whole cache lines and leave no padding.
      if (constant) std::fill_n(static_cast<T*>(picture), fullHd.width * fullHd.height, T(7));
      const float lower = 0, upper = 256;
      // Has to come before the timed calls, which read the plan.
      olmiHistogramUniformInit(dataType, &lower, &upper, &levels, 1, reinterpret_cast<HistogramPlan*>(plan));
      againstRead(state, picture, [&] {
        return histogram(+picture, picture.step, picture.roi, hist, reinterpret_cast<HistogramPlan*>(plan),
                         reinterpret_cast<uint8_t*>(buffer));
      });
      // GB/s is bytes per nanosecond: 10 GB/s of 16-bit samples are 5 samples/ns.
      state.counters["samples/ns"] = state.counters["GB/s"] / sizeof(T);
    });
}

// Room for the most blocks that are asked for: 8 x 8 blocks split full HD into 240 x 135. Larger
// blocks give fewer results and keep the row step of 240 elements.
template <class T>
static T low[240 * 135];
template <class T>
static T high[240 * 135];
// `sums` has a place for each of up to four channels. `state` is raw memory for the moment
// accumulator, of doubles for their alignment.
static double sums[4], state[50];
static int x[4], y[4];

// Initialising this variable is what registers the benchmarks, before main starts. Nothing reads
// it.
[[maybe_unused]] static const bool registered = [] {
// Takes the name of another macro and expands it once per layout: SUM with 8u and C3 becomes
// "Sum/8u_C3", which calls olmiSum_8u_C3R on a picture of 3 channels.
#define EACH_LAYOUT(BENCH, type, T) BENCH(type, T, C1, 1) BENCH(type, T, C3, 3) BENCH(type, T, C4, 4)
#define SUM(type, T, layout, channels) reads<T>("Sum/" #type "_" #layout, channels, olmiSum_##type##_##layout##R, sums);
  EACH_LAYOUT(SUM, 8u, uint8_t)
  EACH_LAYOUT(SUM, 16u, uint16_t)
  EACH_LAYOUT(SUM, 16s, int16_t)
#define SUM_32F(type, T, layout, channels)                                  \
  reads<T>("Sum/32f_" #layout, channels, olmiSum_32f_##layout##R, sums, 0); \
  reads<T>("Sum/32f_" #layout "/accurate", channels, olmiSum_32f_##layout##R, sums, int(HintAccurate));
  EACH_LAYOUT(SUM_32F, 32f, float)

#define EXTREMES(type, T, layout, channels)                                                          \
  reads<T>("Min/" #type "_" #layout, channels, olmiMin_##type##_##layout##R, low<T>);                \
  reads<T>("MinMax/" #type "_" #layout, channels, olmiMinMax_##type##_##layout##R, low<T>, high<T>); \
  reads<T>("MaxIndx/" #type "_" #layout, channels, olmiMaxIndx_##type##_##layout##R, high<T>, x, y);
  EACH_LAYOUT(EXTREMES, 8u, uint8_t)
  EACH_LAYOUT(EXTREMES, 16u, uint16_t)
  EACH_LAYOUT(EXTREMES, 16s, int16_t)
  EACH_LAYOUT(EXTREMES, 32f, float)

#define BLOCKS(type, T)                                                                                \
  for (int size : {8, 15, 16, 200})                                                                    \
    reads<T>("BlockMinMax/" #type "/" + std::to_string(size), 1, olmiBlockMinMax_##type##_C1R, low<T>, \
             int(240 * sizeof(T)), high<T>, int(240 * sizeof(T)), RoiSize{size, size}, nullptr, nullptr);
  BLOCKS(8u, uint8_t)
  BLOCKS(16s, int16_t)
  BLOCKS(32f, float)

  reads<uint8_t>("CountInRange/8u_C1", 1, olmiCountInRange_8u_C1R, x, 20, 60);
  reads<uint8_t>("CountInRange/8u_C3", 3, olmiCountInRange_8u_C3R, x, low<uint8_t>, low<uint8_t>);
  reads<uint8_t>("CountInRange/8u_AC4", 4, olmiCountInRange_8u_AC4R, x, low<uint8_t>, low<uint8_t>);
  reads<float>("CountInRange/32f_C1", 1, olmiCountInRange_32f_C1R, x, 20, 60);
  reads<float>("CountInRange/32f_C3", 3, olmiCountInRange_32f_C3R, x, low<float>, low<float>);

  counts<uint8_t>("Histogram/8u_C1", DataType8u, olmiHistogram_8u_C1R);
  counts<uint16_t>("Histogram/16u_C1", DataType16u, olmiHistogram_16u_C1R);
  counts<float>("Histogram/32f_C1", DataType32f, olmiHistogram_32f_C1R);

  // Initialised once, here, and then shared by the nine moment benchmarks: each goes on from what
  // the one before left.
  const auto accumulator = reinterpret_cast<MomentAccumulator*>(state);
  olmiMomentInit_64f(accumulator, 0);
#define MOMENTS(type, T)                                                         \
  reads<T>("Moments/" #type "_C1", 1, olmiMoments64f_##type##_C1R, accumulator); \
  reads<T>("Moments/" #type "_C3", 3, olmiMoments64f_##type##_C3R, accumulator); \
  reads<T>("Moments/" #type "_AC4", 4, olmiMoments64f_##type##_AC4R, accumulator);
  MOMENTS(8u, uint8_t)
  MOMENTS(16u, uint16_t)
  MOMENTS(32f, float)
  return true;
}();

}  // namespace olmi::bench

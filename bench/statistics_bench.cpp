// The reference is a plain sum of the image's 64-bit words: the least that reading it once can cost.
#include <olmi/statistics.h>

#include <string>

#include "bench/support.h"

namespace olmi::bench {

void againstRead(benchmark::State& state, const void* pixels, size_t bytes, auto work) {
  against(state, "of a read", double(bytes), work, double(bytes), [&] {
    uint64_t sum = 0, word;
    for (size_t i = 0; i + 8 <= bytes; i += 8) {
      std::memcpy(&word, static_cast<const char*>(pixels) + i, 8);
      sum += word;
    }
    benchmark::DoNotOptimize(sum);
  });
}

template <class T, class F>
void reads(const char* name, int channels, F work) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> picture(fullHd, channels);
    const T* pixels = picture;
    againstRead(state, pixels, size_t(picture.step) * fullHd.height, [&] { work(pixels, picture.step, fullHd); });
  });
}

// Samples a nanosecond, over pixels that differ and over pixels that are all the same.
template <class T, class F>
void histogram(const char* name, int dataType, int levels, F work) {
  for (bool constant : {false, true})
    benchmark::RegisterBenchmark(
        (name + std::string(constant ? "/constant" : "")).c_str(), [=](benchmark::State& state) {
          Picture<T> picture(fullHd, 1);
          T* pixels = picture;
          const size_t n = size_t(picture.step) * fullHd.height;
          if (constant) std::fill_n(pixels, n / sizeof(T), T(7));
          static uint32_t plan[70000], buffer[65536];
          static int hist[65536];
          const float lower = 0, upper = 256;
          olmiHistogramUniformInit(dataType, &lower, &upper, &levels, 1, reinterpret_cast<HistogramPlan*>(plan));
          againstRead(state, pixels, n, [&] {
            work(pixels, picture.step, fullHd, hist, reinterpret_cast<HistogramPlan*>(plan),
                 reinterpret_cast<uint8_t*>(buffer));
          });
          state.counters["samples/ns"] = state.counters["GB/s"] / sizeof(T);
        });
}
#define HISTOGRAMS(type, T, code) \
  histogram<T>("Histogram/" #type "_C1", code, 65, [](auto... a) { olmiHistogram_##type##_C1R(a...); });

[[maybe_unused]] static const bool registered = [] {
  static double sums[4];
#define SUMS(type, T, layout, channels) \
  reads<T>("Sum/" #type "_" #layout, channels, [](auto... a) { olmiSum_##type##_##layout##R(a..., sums); });
#define SUMS_134(type, T) SUMS(type, T, C1, 1) SUMS(type, T, C3, 3) SUMS(type, T, C4, 4)
  SUMS_134(8u, uint8_t)
  SUMS_134(16u, uint16_t)
  SUMS_134(16s, int16_t)
#define SUMS_32F(layout, channels)                                                                       \
  reads<float>("Sum/32f_" #layout, channels, [](auto... a) { olmiSum_32f_##layout##R(a..., sums, 0); }); \
  reads<float>("Sum/32f_" #layout "_accurate", channels, [](auto... a) { olmiSum_32f_##layout##R(a..., sums, 2); });
  SUMS_32F(C1, 1)
  SUMS_32F(C3, 3)
  SUMS_32F(C4, 4)
#define EXTREMES(type, T, layout, channels)                        \
  reads<T>("Min/" #type "_" #layout, channels, [](auto... a) {     \
    T v[4];                                                        \
    olmiMin_##type##_##layout##R(a..., v);                         \
  });                                                              \
  reads<T>("MinMax/" #type "_" #layout, channels, [](auto... a) {  \
    T v[4], w[4];                                                  \
    olmiMinMax_##type##_##layout##R(a..., v, w);                   \
  });                                                              \
  reads<T>("MaxIndx/" #type "_" #layout, channels, [](auto... a) { \
    T v[4];                                                        \
    int x[4], y[4];                                                \
    olmiMaxIndx_##type##_##layout##R(a..., v, x, y);               \
  });
#define EXTREMES_134(type, T) EXTREMES(type, T, C1, 1) EXTREMES(type, T, C3, 3) EXTREMES(type, T, C4, 4)
  EXTREMES_134(8u, uint8_t)
  EXTREMES_134(16u, uint16_t)
  EXTREMES_134(16s, int16_t)
  EXTREMES_134(32f, float)
#define BLOCKS(type, T)                                                                                       \
  for (int size : {8, 15, 16, 200})                                                                           \
    reads<T>(("BlockMinMax/" #type "_" + std::to_string(size)).c_str(), 1, [size](auto... a) {                \
      static T min[240 * 135], max[240 * 135];                                                                \
      olmiBlockMinMax_##type##_C1R(a..., min, 240 * sizeof(T), max, 240 * sizeof(T), {size, size}, min, max); \
    });
  BLOCKS(8u, uint8_t)
  BLOCKS(16s, int16_t)
  BLOCKS(32f, float)
  static int counts[4];
  reads<uint8_t>("CountInRange/8u_C1", 1, [](auto... a) { olmiCountInRange_8u_C1R(a..., counts, 20, 60); });
  reads<float>("CountInRange/32f_C1", 1, [](auto... a) { olmiCountInRange_32f_C1R(a..., counts, 20, 60); });
#define COUNTS(type, T, layout, channels)                               \
  reads<T>("CountInRange/" #type "_" #layout, channels, [](auto... a) { \
    const T lower[] = {20, 30, 40}, upper[] = {60, 61, 62};             \
    olmiCountInRange_##type##_##layout##R(a..., counts, lower, upper);  \
  });
  COUNTS(8u, uint8_t, C3, 3)
  COUNTS(8u, uint8_t, AC4, 4)
  COUNTS(32f, float, C3, 3)
  COUNTS(32f, float, AC4, 4)
  HISTOGRAMS(8u, uint8_t, DataType8u)
  HISTOGRAMS(16u, uint16_t, DataType16u)
  HISTOGRAMS(32f, float, DataType32f)
  static uint64_t state[50];
  static const auto accumulator = reinterpret_cast<MomentAccumulator*>(state);
  olmiMomentInit_64f(accumulator, 0);
#define MOMENTS(type, T, layout, channels)         \
  reads<T>("Moments/" #type "_" #layout, channels, \
           [](auto... a) { olmiMoments64f_##type##_##layout##R(a..., accumulator); });
#define MOMENTS_134(type, T) MOMENTS(type, T, C1, 1) MOMENTS(type, T, C3, 3) MOMENTS(type, T, AC4, 4)
  MOMENTS_134(8u, uint8_t)
  MOMENTS_134(16u, uint16_t)
  MOMENTS_134(32f, float)
  return true;
}();

}  // namespace olmi::bench

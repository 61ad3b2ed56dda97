// The reference is a plain sum of the image's 64-bit words: the least that reading it once can cost.
#include <olmi/statistics.h>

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
  return true;
}();

}  // namespace olmi::bench

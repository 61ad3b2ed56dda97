/*
 * Registers benchmarks for norms and quality indexes during static initialization, from a lambda
 * that goes through types and layouts with macros. For each combination norms makes three: the
 * norm of one image and that of a difference, both beside a plain read, and the relative norm
 * beside the difference. quality adds one for each index. Pictures are allocated when a benchmark
 * runs, not when it is registered.
 */
#include <olmi/norm.h>

#include <string>

#include "bench/support.h"

namespace olmi::bench {

// Static, so the closures reach it without capturing it; four entries cover the C4 layout.
static double value[4];

// Both images of a difference stand in one picture, one above the other.
template <class T, class One, class Two, class... Hint>
void norms(const std::string& name, int channels, One norm, Two difference, Two relative, Hint... hint) {
  const RoiSize both{fullHd.width, 2 * fullHd.height};
  benchmark::RegisterBenchmark(("Norm" + name).c_str(), [=](benchmark::State& state) {
    const Picture<T> picture(fullHd, channels);
    againstRead(state, picture, [&] { return norm(picture, picture.step, fullHd, value, hint...); });
  });
  const auto compare = [=](const Picture<T>& picture, Two function) {
    // The step is in bytes but the pointer moves by samples: a uint16_t row of 3840 bytes is 1920
    // elements, and 1080 such rows lead to the lower image.
    const T* second = picture + picture.step / sizeof(T) * fullHd.height;
    return function(picture, picture.step, second, picture.step, fullHd, value, hint...);
  };
  benchmark::RegisterBenchmark(("NormDiff" + name).c_str(), [=](benchmark::State& state) {
    const Picture<T> picture(both, channels);
    againstRead(state, picture, [&] { return compare(picture, difference); });
  });
  benchmark::RegisterBenchmark(("NormRel" + name).c_str(), [=](benchmark::State& state) {
    const Picture<T> picture(both, channels);
    const double bytes = double(picture.step) * both.height;
    against(
        state, "of NormDiff", bytes, [&] { return compare(picture, relative); }, bytes,
        [&] { return compare(picture, difference); });
  });
}

template <class T, class F>
void quality(const std::string& name, int channels, F index) {
  // Static because the closures outlive this call, and a local array captured by [=] would be a
  // read-only copy that index couldn't write to.
  static float result[3];
  static uint8_t buffer[1 << 16];
  benchmark::RegisterBenchmark(("QualityIndex/" + name).c_str(), [=](benchmark::State& state) {
    const Picture<T> picture({fullHd.width, 2 * fullHd.height}, channels);
    againstRead(state, picture, [&] {
      const T* second = picture + picture.step / sizeof(T) * fullHd.height;
      return index(picture, picture.step, second, picture.step, fullHd, result, buffer);
    });
    // A pixel takes one sample per channel from both images, so float C3 divides by 2 * 3 * 4 = 24
    // bytes.
    state.counters["pixels/ns"] = state.counters["GB/s"] / double(2 * channels * sizeof(T));
  });
}

[[maybe_unused]] static const bool registered = [] {
// Arguments after suffix become a hint wrapped as int(...); without them __VA_OPT__ drops the
// comma too, so one macro serves functions with and without a hint. L2, 32f and C3 with
// "/accurate" give the name Norm/L2_32f_C3/accurate.
#define NORMS(kind, type, T, layout, channels, suffix, ...)                                          \
  norms<T>("/" #kind "_" #type "_" #layout suffix, channels, olmiNorm_##kind##_##type##_##layout##R, \
           olmiNormDiff_##kind##_##type##_##layout##R,                                               \
           olmiNormRel_##kind##_##type##_##layout##R __VA_OPT__(, int) __VA_OPT__((__VA_ARGS__)));
#define EACH_LAYOUT(kind, type, T, ...)    \
  NORMS(kind, type, T, C1, 1, __VA_ARGS__) \
  NORMS(kind, type, T, C3, 3, __VA_ARGS__) NORMS(kind, type, T, C4, 4, __VA_ARGS__)
// Three kinds in three layouts with three benchmarks each make 27 for one type.
#define EACH_NORM(type, T) EACH_LAYOUT(Inf, type, T, "") EACH_LAYOUT(L1, type, T, "") EACH_LAYOUT(L2, type, T, "")
  EACH_NORM(8u, uint8_t)
  EACH_NORM(16u, uint16_t)
  EACH_NORM(16s, int16_t)
  EACH_LAYOUT(Inf, 32f, float, "")
  EACH_LAYOUT(L1, 32f, float, "", 0)
  EACH_LAYOUT(L2, 32f, float, "", 0)
  EACH_LAYOUT(L1, 32f, float, "/accurate", HintAccurate)
  EACH_LAYOUT(L2, 32f, float, "/accurate", HintAccurate)

#define QUALITY(type, T)                                     \
  quality<T>(#type "_C1", 1, olmiQualityIndex_##type##_C1R); \
  quality<T>(#type "_C3", 3, olmiQualityIndex_##type##_C3R); \
  quality<T>(#type "_AC4", 4, olmiQualityIndex_##type##_AC4R);
  QUALITY(8u32f, uint8_t)
  QUALITY(16u32f, uint16_t)
  QUALITY(32f, float)
  return true;
}();

}  // namespace olmi::bench

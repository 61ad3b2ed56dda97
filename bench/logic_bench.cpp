#include <olmi/logic.h>

#include "bench/support.h"

namespace olmi::bench {

// The size fits the caches, as does the copy beside it.
constexpr RoiSize small{1920, 120};

// Masks of two images have one byte a pixel.
template <class T, class F>
void masks(const char* name, int channels, F compare) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> a(small, channels), b(small, channels);
    Picture<uint8_t> mask(small, 1);
    againstCopy(state, (2.0 * a.step + mask.step) * small.height,
                [&] { compare(+a, a.step, +b, b.step, +mask, mask.step, small); });
  });
}

template <class T, class F>
void images(const char* name, int channels, F call) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> a(small, channels), b(small, channels), dst(small, channels);
    againstCopy(state, 3.0 * a.step * small.height, [&] { call(+a, a.step, +b, b.step, +dst, dst.step, small); });
  });
}

template <class T, class F>
void shifts(const char* name, int channels, F call) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> src(small, channels), dst(small, channels);
    static const uint32_t counts[] = {3, 1, 2, 4};
    againstCopy(state, 2.0 * src.step * small.height, [&] { call(+src, src.step, counts, +dst, dst.step, small); });
  });
}

#define COMPARE(type, L, T, channels) \
  masks<T>("Compare/" #type "_" #L, channels, [](auto... a) { olmiCompare_##type##_##L##R(a..., CmpLess); });

static const bool registered = [] {
  COMPARE(8u, C1, uint8_t, 1)
  COMPARE(8u, C3, uint8_t, 3)
  COMPARE(8u, AC4, uint8_t, 4)
  COMPARE(16s, C1, int16_t, 1)
  COMPARE(32f, C1, float, 1)
  COMPARE(32f, C4, float, 4)
  masks<float>("CompareEqualEps/32f_C3", 3, [](auto... a) { olmiCompareEqualEps_32f_C3R(a..., 2); });
  images<uint8_t>("And/8u_C1", 1, olmiAnd_8u_C1R);
  images<uint8_t>("And/8u_AC4", 4, olmiAnd_8u_AC4R);
  images<int32_t>("Xor/32s_C3", 3, olmiXor_32s_C3R);
  images<float>("MaxEvery/32f_C1", 1, olmiMaxEvery_32f_C1R);
  shifts<uint8_t>("LShiftC/8u_C3", 3, olmiLShiftC_8u_C3R);
  shifts<uint8_t>("RShiftC/8u_C4", 4, olmiRShiftC_8u_C4R);
  shifts<uint16_t>("RShiftC/16u_C3", 3, olmiRShiftC_16u_C3R);
  shifts<int32_t>("LShiftC/32s_AC4", 4, olmiLShiftC_32s_AC4R);
  return true;
}();

}  // namespace olmi::bench

/*
 * Times comparisons, bitwise operations, shifts, a maximum and a median of three planes, on
 * pictures small enough for the caches. Comparisons write a mask of one byte a pixel. Some
 * benchmarks are registered by macro, the others by the initialiser of a static constant, before
 * main.
 */
#include <olmi/logic.h>

#include "bench/support.h"

namespace olmi::bench {

// The size fits the caches, as does the copy beside it.
constexpr RoiSize small{1920, 120};

// Masks have one byte a pixel.
template <class T, class F, class Last>
static void masks(const char* name, int channels, F compare, Last last) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> a(small, channels), b(small, channels);
    Picture<uint8_t> mask(small, 1);
    // For three channels of bytes this is 2 * 3 + 1 = 7 bytes a pixel. The argument last is the
    // kind of comparison, or the tolerance for CompareEqualEps.
    againstCopy(state, (2.0 * a.step + mask.step) * small.height,
                [&] { return compare(+a, a.step, +b, b.step, +mask, mask.step, small, last); });
  });
}

static void CompareC(benchmark::State& state) {
  Picture<uint8_t> src(small, 3), mask(small, 1);
  // One constant for each of the three channels.
  const uint8_t value[] = {50, 60, 70};
  againstCopy(state, (1.0 * src.step + mask.step) * small.height,
              [&] { return olmiCompareC_8u_C3R(src, src.step, value, mask, mask.step, small, CmpGreaterEq); });
}
BENCHMARK(CompareC);

static void Median(benchmark::State& state) {
  Picture<uint8_t> a(small, 1), b(small, 1), c(small, 1), dst(small, 1);
  // The planes share one step in the call, so they must have the same size and type.
  const uint8_t* planes[] = {a, b, c};
  againstCopy(state, 4.0 * a.step * small.height,
              [&] { return olmiMedian_8u_P3C1R(planes, a.step, dst, dst.step, small); });
}
BENCHMARK(Median);

static const bool registered = [] {
  masks<uint8_t>("Compare/8u_C1", 1, olmiCompare_8u_C1R, CmpLess);
  masks<uint8_t>("Compare/8u_C3", 3, olmiCompare_8u_C3R, CmpLess);
  masks<uint8_t>("Compare/8u_AC4", 4, olmiCompare_8u_AC4R, CmpLess);
  masks<int16_t>("Compare/16s_C1", 1, olmiCompare_16s_C1R, CmpLess);
  masks<float>("Compare/32f_C1", 1, olmiCompare_32f_C1R, CmpLess);
  masks<float>("Compare/32f_C4", 4, olmiCompare_32f_C4R, CmpLess);
  masks<float>("CompareEqualEps/32f_C3", 3, olmiCompareEqualEps_32f_C3R, 2.0f);
  images<uint8_t>("And/8u_C1", small, 1, olmiAnd_8u_C1R);
  images<uint8_t>("And/8u_AC4", small, 4, olmiAnd_8u_AC4R);
  images<int32_t>("Xor/32s_C3", small, 3, olmiXor_32s_C3R);
  images<float>("MaxEvery/32f_C1", small, 1, olmiMaxEvery_32f_C1R);

  // Static, because the benchmarks run after this initialiser has returned. There is one count for
  // each of up to four channels, all less than the 8 bits of the smallest type.
  static const uint32_t counts[] = {3, 1, 2, 4};
  constants<uint8_t>("LShiftC/8u_C3", small, 3, counts, olmiLShiftC_8u_C3R);
  constants<uint8_t>("RShiftC/8u_C4", small, 4, counts, olmiRShiftC_8u_C4R);
  constants<uint16_t>("RShiftC/16u_C3", small, 3, counts, olmiRShiftC_16u_C3R);
  constants<int32_t>("LShiftC/32s_AC4", small, 4, counts, olmiLShiftC_32s_AC4R);
  return true;
}();

}  // namespace olmi::bench

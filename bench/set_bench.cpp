/*
 * Times fills with one value per channel: whole pictures against memset, masked ones against a
 * copy, and a tiny one by the benchmark library's own loop, where reading a clock around each call
 * would distort the result.
 */
#include <olmi/memory.h>

#include "bench/support.h"

namespace olmi::bench {

// Plain fills, beside the C library's memset of the same bytes.
template <class Value, class T>
void Set(benchmark::State& state, StatusCode (*set)(Value, T*, int, RoiSize), int channels, RoiSize roi) {
  // With the sizes and types registered below, rows are whole multiples of 64 bytes, so there is
  // no padding and one memset of `bytes` covers the same memory as the fill.
  Picture<T> dst(roi, channels);
  const T values[] = {1, 2, 3, 4};
  const double bytes = double(roi.width) * roi.height * channels * sizeof(T);
  auto fill = [&] {
    // Value tells how the function takes its colour: by pointer to one value per channel, or as a
    // single value.
    if constexpr (std::is_pointer_v<Value>)
      return set(values, dst, dst.step, roi);
    else
      return set(values[0], dst, dst.step, roi);
  };
  against(state, "of memset", bytes, fill, bytes, [&] {
    std::memset(dst, 1, size_t(bytes));
    // Keeps the compiler from dropping the memset as a store that nobody reads.
    benchmark::ClobberMemory();
  });
}

// Under a mask that takes every other pixel or so, beside a copy of the bytes of image and mask.
template <class T>
void SetMasked(benchmark::State& state, StatusCode (*set)(const T*, T*, int, RoiSize, const uint8_t*, int),
               int channels) {
  const RoiSize roi = fullHd;
  Picture<T> dst(roi, channels);
  Picture<uint8_t> mask(roi, 1);
  // The product wraps at 32 bits and its top bit is kept, so the mask starts 0, 1, 0, 1, 0, 0:
  // about half ones, without a short period that a branch predictor could learn.
  for (int i = 0; i < mask.step * roi.height; i++) mask.memory.get()[i] = uint32_t(i) * 2654435761u >> 31;
  const T values[] = {1, 2, 3, 4};
  againstCopy(state, double(roi.width) * roi.height * (channels * sizeof(T) + 1),
              [&] { return set(values, dst, dst.step, roi, mask, mask.step); });
}

// The time of one small call.
void SetSmall(benchmark::State& state) {
  const RoiSize roi{16, 16};
  // A row has 48 bytes but the step is 64, so the call has to go row by row.
  Picture<uint8_t> dst(roi, 3);
  const uint8_t value[] = {1, 2, 3};
  for (auto _ : state) check(state, olmiSet_8u_C3R(value, dst, dst.step, roi));
}

BENCHMARK_CAPTURE(Set, 8u_C1, olmiSet_8u_C1R, 1, fullHd);
BENCHMARK_CAPTURE(Set, 8u_C3, olmiSet_8u_C3R, 3, fullHd);
BENCHMARK_CAPTURE(Set, 8u_C4, olmiSet_8u_C4R, 4, fullHd);
BENCHMARK_CAPTURE(Set, 32f_C3_4K, olmiSet_32f_C3R, 3, ultraHd);
BENCHMARK_CAPTURE(Set, 8u_AC4, olmiSet_8u_AC4R, 4, fullHd);
BENCHMARK_CAPTURE(Set, 8u_C3C, olmiSet_8u_C3CR, 3, fullHd);
BENCHMARK_CAPTURE(SetMasked, 8u_C3, olmiSet_8u_C3MR, 3);
BENCHMARK_CAPTURE(SetMasked, 16u_C3, olmiSet_16u_C3MR, 3);
BENCHMARK_CAPTURE(SetMasked, 32f_C4, olmiSet_32f_C4MR, 4);
BENCHMARK(SetSmall)->Name("Set/8u_C3/16x16");

}  // namespace olmi::bench

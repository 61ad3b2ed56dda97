// For benchmarks: each speed is printed beside that of a memory copy of the same bytes in the same run.
#pragma once

#include <benchmark/benchmark.h>
#include <olmi/types.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "core/math.h"
#include "core/shuffle.h"

namespace olmi::bench {

inline constexpr RoiSize fullHd{1920, 1080}, ultraHd{3840, 2160};

// Pixels that start at a cache line, filled with small values that suit every type. A picture passes for its pointer;
// where a template must see one, +picture is it.
template <class T>
struct Picture {
  Picture(RoiSize roi, int channels)
      : roi(roi),
        step((roi.width * channels * int(sizeof(T)) + 63) / 64 * 64),
        memory(static_cast<T*>(std::aligned_alloc(64, size_t(step) * roi.height)), std::free) {
    for (size_t i = 0; i < size_t(step) * roi.height / sizeof(T); i++) memory.get()[i] = T(1 + i * 7 % 100);
  }
  operator T*() const { return memory.get(); }
  RoiSize roi;
  int step;
  std::unique_ptr<T, void (*)(void*)> memory;
};

// Lets a benchmark fail whose function didn't do its work: no other is as fast.
inline void check(benchmark::State& state, StatusCode status) {
  if (status != Ok) state.SkipWithError(("status " + std::to_string(status)).c_str());
}

// The time that `work` takes, which returns its status unless it is the C library's.
template <class F>
double seconds(benchmark::State& state, F work) {
  StatusCode status = Ok;
  const auto start = std::chrono::steady_clock::now();
  if constexpr (std::is_void_v<decltype(work())>)
    work();
  else
    status = work();
  const auto end = std::chrono::steady_clock::now();
  check(state, status);
  return std::chrono::duration<double>(end - start).count();
}

// Runs `work`, which reads and writes `bytes` bytes in all, and `reference` by turns. Reports GB/s, and the speed as a
// share of the reference's, which touches `referenceBytes`.
template <class F, class R>
void against(benchmark::State& state, const char* name, double bytes, F work, double referenceBytes, R reference,
             const char* unit = "GB/s") {
  static_assert(std::is_same_v<decltype(work()), StatusCode>);
  double best = 1e9, bestReference = 1e9;
  seconds(state, work);
  for (auto _ : state) {
    best = std::min(best, seconds(state, work));
    bestReference = std::min(bestReference, seconds(state, reference));
  }
  state.counters[unit] = bytes / best / 1e9;
  state.counters[name] = (bytes / best) / (referenceBytes / bestReference);
}

// The reference is a memory copy that touches the same number of bytes.
template <class F>
void againstCopy(benchmark::State& state, double bytes, F work) {
  size_t half = size_t(bytes / 2);
  Picture<char> from({int(half / 1024 + 1), 1024}, 1), to({int(half / 1024 + 1), 1024}, 1);
  against(state, "of copy", bytes, work, 2.0 * half, [&] {
    std::memcpy(to, from, half);
    benchmark::DoNotOptimize(*to);
    benchmark::ClobberMemory();
  });
}

// The benchmarks of call(a, step, b, step, dst, step, roi, last...), and of a call with a value in place of b.
template <class T, class F, class... Last>
void images(const char* name, RoiSize roi, int channels, F call, Last... last) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> a(roi, channels), b(roi, channels), dst(roi, channels);
    againstCopy(state, 3.0 * a.step * roi.height,
                [&] { return call(+a, a.step, +b, b.step, +dst, dst.step, roi, last...); });
  });
}
template <class T, class V, class F, class... Last>
void constants(const char* name, RoiSize roi, int channels, V value, F call, Last... last) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> src(roi, channels), dst(roi, channels);
    againstCopy(state, 2.0 * src.step * roi.height,
                [&] { return call(+src, src.step, value, +dst, dst.step, roi, last...); });
  });
}

// The reference for work that only reads a picture is a plain sum of its 64-bit words: the least that reading it once
// can cost.
template <class T, class F>
void againstRead(benchmark::State& state, const Picture<T>& picture, F work) {
  const char* pixels = reinterpret_cast<const char*>(+picture);
  const size_t bytes = size_t(picture.step) * picture.roi.height;
  against(state, "of a read", bytes, work, bytes, [=] {
    uint64_t sum = 0, word;
    for (size_t i = 0; i + 8 <= bytes; i += 8) {
      std::memcpy(&word, pixels + i, 8);
      sum += word;
    }
    benchmark::DoNotOptimize(sum);
  });
}

// The reference is the most that the processor can do: multiply-adds of whole registers that don't wait for each other.
template <class F>
void againstMultiplyAdds(benchmark::State& state, double products, int bytes, F work) {
  constexpr int rounds = 1 << 18, sums = 16;
  against(
      state, "of fma", products * bytes / 4, work, double(rounds) * sums * 16,
      [] {
        Floats sum[sums], factor = 0.5f, term = 1;
        for (Floats& s : sum) s = settled(term);
        for (int i = 0; i < rounds; i++)
#pragma unroll
          for (Floats& s : sum) s = fma(s, factor, term);
        benchmark::DoNotOptimize(sum);
      },
      "G/s");
}

}  // namespace olmi::bench

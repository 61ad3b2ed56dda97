// Fourier transforms in GFlop/s, counted as 5 n log2(n) for n complex points. Real images show the share of the time
// that the complex transform of the same size takes in the same run.
#include <olmi/fourier.h>

#include <algorithm>
#include <cmath>

#include "bench/support.h"

namespace olmi::bench {
namespace {

struct Memory {
  std::vector<uint8_t> plan, init, work;

  template <class GetSize, class Init, class Plan>
  Memory(GetSize getSize, Init start, Plan*, RoiSize size) {
    int planSize, initSize, workSize;
    getSize(size, FftDivInvByN, 0, &planSize, &initSize, &workSize);
    plan.resize(planSize), init.resize(initSize), work.resize(workSize);
    start(size, FftDivInvByN, 0, (Plan*)plan.data(), init.data());
  }
};

void complexImage(benchmark::State& state, RoiSize size) {
  Picture<float> src(size, 2), dst(size, 2);
  Memory m(olmiDFTGetSize_C_32fc, olmiDFTInit_C_32fc, (DftPlan*)nullptr, size);
  double n = double(size.width) * size.height, best = 1e9;
  for (auto _ : state)
    best = std::min(best, seconds([&] {
                      olmiDFTFwd_CToC_32fc_C1R((Complex32f*)(float*)src, src.step, (Complex32f*)(float*)dst, dst.step,
                                               (DftPlan*)m.plan.data(), m.work.data());
                    }));
  state.counters["GFlop/s"] = 5 * n * std::log2(n) / best / 1e9;
  state.counters["us"] = best * 1e6;
}

template <class Forward>
void realImage(benchmark::State& state, RoiSize size, int channels, Forward forward) {
  Picture<float> src(size, 2), dst(size, 2), realSrc(size, channels), realDst(size, channels);
  Memory m(olmiDFTGetSize_C_32fc, olmiDFTInit_C_32fc, (DftPlan*)nullptr, size);
  Memory r(olmiDFTGetSize_R_32f, olmiDFTInit_R_32f, (DftPlan*)nullptr, size);
  double best = 1e9, bestComplex = 1e9;
  for (auto _ : state) {
    best = std::min(best, seconds([&] {
                      forward(realSrc, realSrc.step, realDst, realDst.step, (DftPlan*)r.plan.data(), r.work.data());
                    }));
    bestComplex = std::min(bestComplex, seconds([&] {
                             olmiDFTFwd_CToC_32fc_C1R((Complex32f*)(float*)src, src.step, (Complex32f*)(float*)dst,
                                                      dst.step, (DftPlan*)m.plan.data(), m.work.data());
                           }));
  }
  state.counters["of complex"] = best / bestComplex / channels;
  state.counters["us"] = best * 1e6;
}

const int registered = [] {
  auto name = [](const char* kind, RoiSize size) {
    return "Fourier/" + std::string(kind) + "/" + std::to_string(size.width) + "x" + std::to_string(size.height);
  };
  for (RoiSize size : {RoiSize{256, 1}, {1024, 1},    {4096, 1},    {65536, 1},   {1, 1024}, {1, 4096}, {1, 65536},
                       {1000, 1},       {1920, 1},    {1080, 1},    {500, 1},     {300, 1},  {625, 1},  {729, 1},
                       {1001, 1},       {1021, 1},    {1 << 20, 1}, {1 << 22, 1}, {16, 16},  {64, 64},  {256, 256},
                       {1024, 1024},    {2048, 2048}, {1920, 1080}, {640, 480}})
    benchmark::RegisterBenchmark(name("32fc_C1", size).c_str(), complexImage, size)->MinTime(0.2);
  for (RoiSize size : {RoiSize{256, 256}, {1024, 1024}, {2048, 2048}, {1920, 1080}, {4096, 1}}) {
    benchmark::RegisterBenchmark(name("32f_C1", size).c_str(), [=](auto& s) {
      realImage(s, size, 1, olmiDFTFwd_RToPack_32f_C1R);
    })->MinTime(0.2);
    benchmark::RegisterBenchmark(name("32f_C3", size).c_str(), [=](auto& s) {
      realImage(s, size, 3, olmiDFTFwd_RToPack_32f_C3R);
    })->MinTime(0.2);
    benchmark::RegisterBenchmark(name("32f_C4", size).c_str(), [=](auto& s) {
      realImage(s, size, 4, olmiDFTFwd_RToPack_32f_C4R);
    })->MinTime(0.2);
  }
  return 0;
}();

}  // namespace
}  // namespace olmi::bench

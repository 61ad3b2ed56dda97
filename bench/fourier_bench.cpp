// Fourier transforms. Complex ones show GFlop/s, counted as 5 n log2(n) for n points; real ones the share of the time,
// for each channel, that the complex transform of the same size takes in the same run.
#include <olmi/fourier.h>

#include <algorithm>
#include <cmath>

#include "bench/support.h"

namespace olmi::bench {
namespace {

// A plan with its work buffer, and images that have no gaps between their rows.
template <class T>
struct Transform {
  StatusCode (*function)(const T*, int, T*, int, const DftPlan*, uint8_t*);
  std::vector<uint8_t> plan, work;
  std::vector<T> src, dst;
  int step;

  template <class GetSize, class Init, class Function>
  Transform(GetSize getSize, Init init, Function function, RoiSize size, int channels = 1)
      : function(function), src(size_t(size.width) * size.height * channels), dst(src.size()) {
    int planSize, initSize, workSize;
    getSize(size, FftDivInvByN, 0, &planSize, &initSize, &workSize);
    plan.resize(planSize), work.resize(workSize);
    init(size, FftDivInvByN, 0, (DftPlan*)plan.data(), std::vector<uint8_t>(initSize + 1).data());
    step = size.width * channels * int(sizeof(T));
    auto* values = reinterpret_cast<float*>(src.data());
    for (size_t i = 0; i < src.size() * sizeof(T) / sizeof(float); i++) values[i] = float(i * 7 % 100);
  }
  StatusCode operator()() { return function(src.data(), step, dst.data(), step, (DftPlan*)plan.data(), work.data()); }
};

Transform<Complex32f> complexTransform(RoiSize size) {
  return {olmiDFTGetSize_C_32fc, olmiDFTInit_C_32fc, olmiDFTFwd_CToC_32fc_C1R, size};
}

void complexImage(benchmark::State& state, RoiSize size) {
  auto transform = complexTransform(size);
  const double n = double(size.width) * size.height;
  const int calls = int(std::max(1.0, 65536 / n));  // for small images the clock takes as long as one
  double best = 1e9;
  for (auto _ : state)
    best = std::min(best, seconds(state, [&] {
                      StatusCode status = Ok;
                      for (int i = 0; i < calls; i++) status |= transform();
                      return status;
                    }));
  state.counters["GFlop/s"] = 5 * n * std::log2(n) * calls / best / 1e9;
  state.counters["ns a call"] = best / calls * 1e9;
}

void realImage(benchmark::State& state, RoiSize size, int channels) {
  auto complex = complexTransform(size);
  const auto forward = channels == 1   ? olmiDFTFwd_RToPack_32f_C1R
                       : channels == 3 ? olmiDFTFwd_RToPack_32f_C3R
                                       : olmiDFTFwd_RToPack_32f_C4R;
  Transform<float> real(olmiDFTGetSize_R_32f, olmiDFTInit_R_32f, forward, size, channels);
  // The caches shall hold a transform's own images, not those of the other.
  auto second = [&](auto& transform) { return transform(), seconds(state, [&] { return transform(); }); };
  double best = 1e9, bestComplex = 1e9;
  for (auto _ : state) best = std::min(best, second(real)), bestComplex = std::min(bestComplex, second(complex));
  state.counters["of complex"] = best / bestComplex / channels;
}

const int registered = [] {
  auto add = [](const char* type, RoiSize size, auto... arguments) {
    std::string name =
        "Fourier/" + std::string(type) + "/" + std::to_string(size.width) + "x" + std::to_string(size.height);
    benchmark::RegisterBenchmark(name.c_str(), arguments..., size)->MinTime(0.2);
  };
  for (int n : {256, 1000, 1024, 1920, 4096, 65536, 1 << 20}) add("32fc_C1", {n, 1}, complexImage);
  for (int n : {4, 16, 32, 64, 256, 1024, 2048}) add("32fc_C1", {n, n}, complexImage);
  add("32fc_C1", {1, 4096}, complexImage);
  add("32fc_C1", fullHd, complexImage);
  for (int channels : {1, 3, 4})
    for (RoiSize size : {RoiSize{256, 256}, {1024, 1024}, {2048, 2048}, fullHd})
      add(channels == 1   ? "32f_C1"
          : channels == 3 ? "32f_C3"
                          : "32f_C4",
          size, [=](benchmark::State& state, RoiSize size) { realImage(state, size, channels); });
  return 0;
}();

}  // namespace
}  // namespace olmi::bench

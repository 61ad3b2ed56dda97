#include <olmi/elementary.h>

#include <cmath>

#include "arith/vector_math.h"
#include "bench/support.h"

namespace olmi::bench {

template <class T, class F, class... Scale>
void image(const char* name, T, F function, Scale... scale) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> src(fullHd, 1), dst(fullHd, 1);
    for (int i = 0; i < fullHd.width * fullHd.height; i++) src[i] /= 2;  // no exponential overflows
    againstCopy(state, 2.0 * sizeof(T) * fullHd.width * fullHd.height,
                [&] { function(src, src.step, dst, dst.step, fullHd, scale...); });
  });
}

// Speed, and the largest error over values that lie close together, in units of the last place.
template <class V, class F, class Exact>
void vectors(const char* name, V, F function, Exact exact, double from, double to) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    using T = Element<V>;
    constexpr int n = laneCount<V>, count = 1 << 22;
    double worst = 0;
    for (int i = 0; i < count; i += n) {
      V x;
      for (int j = 0; j < n; j++) x[j] = T(from + (to - from) * (i + j) / count);
      const V result = function(x);
      for (int j = 0; j < n; j++) {
        const long double right = exact((long double)(x[j]));
        const T size = std::abs(T(right));
        worst = std::max(worst, double(std::abs(result[j] - right) / (std::nextafter(size, T(HUGE_VAL)) - size)));
      }
    }
    V x = T((from + to) / 3);
    for (auto _ : state) {
      benchmark::DoNotOptimize(x);
      V result = function(x);
      benchmark::DoNotOptimize(result);
    }
    state.counters["largest error"] = worst;
    state.counters["values/s"] = benchmark::Counter(double(state.iterations()) * n, benchmark::Counter::kIsRate);
  });
}

#define EXACT(f) [](long double x) { return f; }

static const bool registered = [] {
  image("Exp/32f_C1", float(), olmiExp_32f_C1R);
  image("Exp/8u_C1", uint8_t(), olmiExp_8u_C1RSfs, -2);
  image("Exp/16s_C1", int16_t(), olmiExp_16s_C1RSfs, -2);
  image("Ln/32f_C1", float(), olmiLn_32f_C1R);
  image("Ln/8u_C1", uint8_t(), olmiLn_8u_C1RSfs, -2);
  image("Ln/16s_C1", int16_t(), olmiLn_16s_C1RSfs, -2);

  vectors(
      "VectorMath/exp", Floats(), [](Floats x) { return exp(x); }, EXACT(std::exp(x)), -87, 88);
  vectors(
      "VectorMath/ln", Floats(), [](Floats x) { return ln(x); }, EXACT(std::log(x)), 1e-6, 20);
  vectors(
      "VectorMath/sin", Floats(), [](Floats x) { return sin(x); }, EXACT(std::sin(x)), -100, 100);
  vectors(
      "VectorMath/sin_far", Floats(), [](Floats x) { return sin(x); }, EXACT(std::sin(x)), 1e4, 1e6);
  vectors(
      "VectorMath/sinCos_sine", Floats(), [](Floats x) { return sinCos(x).sine; }, EXACT(std::sin(x)), -100, 100);
  vectors(
      "VectorMath/sinCos_cosine", Floats(), [](Floats x) { return sinCos(x).cosine; }, EXACT(std::cos(x)), -100, 100);
  vectors(
      "VectorMath/sinHigh", Floats(), [](Floats x) { return sinHigh(x); }, EXACT(std::sin(x)), 0, 0.8);
  vectors(
      "VectorMath/cosHigh", Floats(), [](Floats x) { return cosHigh(x); }, EXACT(std::cos(x)), 0, 0.8);
  vectors(
      "VectorMath/atan2", Floats(), [](Floats x) { return atan2(x, Floats(-1)); }, EXACT(std::atan2(x, -1.0L)), -9, 9);
  vectors(
      "VectorMath/cos_64f", Doubles(), [](Doubles x) { return cos(x); }, EXACT(std::cos(x)), 0, 6.3);
  return true;
}();

}  // namespace olmi::bench

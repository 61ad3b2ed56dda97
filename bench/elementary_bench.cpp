/*
 * Registers benchmarks of squares, roots, exponentials, logarithms, dot products, generated images
 * and vector functions. Helper templates take a name and a function and register a lambda that
 * makes its own data when it runs; the initialiser of one static constant calls them before main.
 * Unnamed parameters such as uint8_t() only carry a type. The vector functions are also checked
 * for accuracy.
 */
#include <olmi/elementary.h>

#include <cmath>
#include <string>

#include "bench/support.h"
#include "core/vector_math.h"

namespace olmi::bench {

template <class T, class F, class... Scale>
void image(const char* name, T, F function, Scale... scale) {
  // Captures by value, since the lambda runs long after this function has returned.
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> src(fullHd, 1), dst(fullHd, 1);
    // Integers round up: 255 becomes 128 and 0 stays 0, while a float 0 becomes 0.5.
    for (int i = 0; i < fullHd.width * fullHd.height; i++) src[i] = (src[i] + 1) / 2;  // no exponential overflows
    againstCopy(state, 2.0 * sizeof(T) * fullHd.width * fullHd.height,
                [&] { return function(src, src.step, dst, dst.step, fullHd, scale...); });
  });
}

// Two images, one below the other in one picture.
template <class T, class F>
void dotProducts(const char* name, T, int channels, F function) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    const Picture<T> both({fullHd.width, 2 * fullHd.height}, channels);
    // The step is in bytes and the pointer counts elements, hence the division. One picture holds
    // both images so that againstRead gets all that is read as one argument.
    const T* second = both + size_t(both.step / sizeof(T)) * fullHd.height;
    double result[4];
    againstRead(state, both, [&] { return function(+both, both.step, second, both.step, fullHd, result); });
  });
}

// Weighted sums of some rows of a picture. Every row is read once, the result written once.
template <class T, class F>
void columns(const char* name, T, F function) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    constexpr int count = 7;
    const Picture<T> rows({65536, count}, 1), dst({65536, 1}, 1);
    const T *row[count], taps[count] = {1, 2, 3, 4, 3, 2, 1};
    // Multiplies before it divides, to get an offset in elements: with a step of 262144 bytes, row
    // 2 of floats starts at 2 * 262144 / 4 = 131072.
    for (int i = 0; i < count; i++) row[i] = rows + i * size_t(rows.step) / sizeof(T);
    againstRead(state, rows, [&] { return function(row, taps, count, +dst, 65536); });
  });
}

// Images that are made, not read.
template <class T, class F, class... Arguments>
void testImages(const char* name, T, int channels, F function, Arguments... arguments) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    const Picture<T> dst(fullHd, channels);
    againstCopy(state, double(dst.step) * fullHd.height,
                [&] { return function(+dst, dst.step, fullHd, arguments...); });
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
      // The samples are evenly spaced and stop just short of the upper end, as i + j stays below
      // count.
      for (int j = 0; j < n; j++) x[j] = T(from + (to - from) * (i + j) / count);
      const V result = function(x);
      for (int j = 0; j < n; j++) {
        // Takes the argument as already rounded to T, so that this rounding isn't counted as an
        // error of the function.
        const long double right = exact((long double)(x[j]));
        const T size = std::abs(T(right));
        // The unit is the gap from the exact result to the next larger T, about 1.2e-7 for a float
        // 1. Where the exact result is 0, the gap is the smallest denormal, so anything but an
        // exact 0 gives a huge error.
        worst = std::max(worst, double(std::abs(result[j] - right) / (std::nextafter(size, T(HUGE_VAL)) - size)));
      }
    }
    V x = T((from + to) / 3);
    for (auto _ : state) {
      // The compiler has to assume that x changes here, so it can't move the call out of the loop;
      // the same on the result keeps the call from being dropped.
      benchmark::DoNotOptimize(x);
      V result = function(x);
      benchmark::DoNotOptimize(result);
    }
    state.counters["largest error"] = worst;
    // One iteration computes n values, one for each lane.
    state.counters["values/s"] = benchmark::Counter(double(state.iterations()) * n, benchmark::Counter::kIsRate);
  });
}

// The expression f uses the lambda's x, so the standard functions are taken in their long double
// overloads.
#define EXACT(f) [](long double x) { return f; }

static const bool registered = [] {
  image("Sqr/8u_C1/factor:0", uint8_t(), olmiSqr_8u_C1RSfs, 0);
  image("Sqr/8u_C1/factor:4", uint8_t(), olmiSqr_8u_C1RSfs, 4);
  image("Sqr/16u_C1/factor:4", uint16_t(), olmiSqr_16u_C1RSfs, 4);
  image("Sqr/16s_C1/factor:4", int16_t(), olmiSqr_16s_C1RSfs, 4);
  image("Sqr/32f_C1", float(), olmiSqr_32f_C1R);
  image("Sqrt/8u_C1", uint8_t(), olmiSqrt_8u_C1RSfs, -2);
  image("Sqrt/16u_C1", uint16_t(), olmiSqrt_16u_C1RSfs, -2);
  image("Sqrt/16u_C1/factor:-4", uint16_t(), olmiSqrt_16u_C1RSfs, -4);
  image("Sqrt/16s_C1", int16_t(), olmiSqrt_16s_C1RSfs, -2);
  image("Sqrt/32f_C1", float(), olmiSqrt_32f_C1R);
  image("Exp/32f_C1", float(), olmiExp_32f_C1R);
  image("Exp/8u_C1", uint8_t(), olmiExp_8u_C1RSfs, -2);
  image("Exp/16s_C1", int16_t(), olmiExp_16s_C1RSfs, -2);
  image("Ln/32f_C1", float(), olmiLn_32f_C1R);
  image("Ln/8u_C1", uint8_t(), olmiLn_8u_C1RSfs, -2);
  image("Ln/16s_C1", int16_t(), olmiLn_16s_C1RSfs, -2);

// For C3 and 8u this names olmiDotProd_8u64f_C3R and registers it as DotProd/8u_C3.
#define DOTPROD(L, channels, type, T) \
  dotProducts("DotProd/" #type "_" #L, T(), channels, olmiDotProd_##type##64f_##L##R);
#define DOTPROD_ALL(type, T) \
  DOTPROD(C1, 1, type, T) DOTPROD(C3, 3, type, T) DOTPROD(C4, 4, type, T) DOTPROD(AC4, 4, type, T)
  DOTPROD_ALL(8u, uint8_t)
  DOTPROD_ALL(16u, uint16_t)
  DOTPROD_ALL(16s, int16_t)
  DOTPROD_ALL(32s, int32_t)
  DOTPROD_ALL(32f, float)
  testImages("ImageJaehne/8u_C1", uint8_t(), 1, olmiImageJaehne_8u_C1R);
  testImages("ImageJaehne/8u_C3", uint8_t(), 3, olmiImageJaehne_8u_C3R);
  testImages("ImageJaehne/32f_C1", float(), 1, olmiImageJaehne_32f_C1R);
  testImages("ImageJaehne/32f_AC4", float(), 4, olmiImageJaehne_32f_AC4R);
  for (auto [name, axis] : {std::pair("horizontal", RampHorizontal), std::pair("vertical", RampVertical),
                            std::pair("product", RampProduct)}) {
    // The string is a temporary that lives until the call ends. That is enough, as the library
    // keeps its own copy of the name and the lambda doesn't use it.
    testImages((std::string("ImageRamp/8u_C1/") + name).c_str(), uint8_t(), 1, olmiImageRamp_8u_C1R, 0, 0.1f, axis);
    testImages((std::string("ImageRamp/32f_AC4/") + name).c_str(), float(), 4, olmiImageRamp_32f_AC4R, 0, 0.1f, axis);
  }
  columns("DotProdCol/32f", float(), olmiDotProdCol_32f_L2);
  columns("DotProdCol/64f", double(), olmiDotProdCol_64f_L2);

  // The lambda is needed because an overloaded name can't be deduced as F. The range keeps results
  // within normal floats: e^-87 is about 1.6e-38 and e^88 about 1.7e38.
  vectors(
      "VectorMath/exp", Floats(), [](Floats x) { return exp(x); }, EXACT(std::exp(x)), -87, 88);
  vectors(
      "VectorMath/ln", Floats(), [](Floats x) { return ln(x); }, EXACT(std::log(x)), 1e-6, 20);
  vectors(
      "VectorMath/sin", Floats(), [](Floats x) { return sin(x); }, EXACT(std::sin(x)), -100, 100);
  // Near 1e6 neighbouring floats are 0.0625 apart, so this tests how well large arguments are
  // reduced.
  vectors(
      "VectorMath/sin_far", Floats(), [](Floats x) { return sin(x); }, EXACT(std::sin(x)), 1e4, 1e6);
  vectors(
      "VectorMath/sinCos_sine", Floats(), [](Floats x) { return sinCos(x).sine; }, EXACT(std::sin(x)), -100, 100);
  vectors(
      "VectorMath/sinCos_cosine", Floats(), [](Floats x) { return sinCos(x).cosine; }, EXACT(std::cos(x)), -100, 100);
  // The range for sinHigh and cosHigh ends just above a quarter of pi, 0.785.
  vectors(
      "VectorMath/sinHigh", Floats(), [](Floats x) { return sinHigh(x); }, EXACT(std::sin(x)), 0, 0.8);
  vectors(
      "VectorMath/cosHigh", Floats(), [](Floats x) { return cosHigh(x); }, EXACT(std::cos(x)), 0, 0.8);
  vectors(
      "VectorMath/atan2", Floats(), [](Floats x) { return atan2(x, Floats(-1)); }, EXACT(std::atan2(x, -1.0L)), -9, 9);
  // The range is one full turn, slightly more than 2 pi.
  vectors(
      "VectorMath/cos_64f", Doubles(), [](Doubles x) { return cos(x); }, EXACT(std::cos(x)), 0, 6.3);
  return true;
}();

}  // namespace olmi::bench

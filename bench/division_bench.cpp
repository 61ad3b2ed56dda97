// Division, products with doubles, and noise, on one-channel images in the cache.
#include <olmi/arithmetic.h>

#include "bench/support.h"

namespace olmi::bench {

// call(image, step)
template <class T, class F>
static void inPlace(const char* name, F call) {
  // The lambda copies call, since the benchmark runs after this function has returned. The image
  // is made inside it, so registering takes no memory for pictures.
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
    Picture<T> image(fullHd, 1);
    // The one image is both read and written, hence twice its bytes.
    againstCopy(state, 2.0 * image.step * fullHd.height, [&] { return call(image, image.step); });
  });
}

static const int registered = [] {
  images<uint8_t>("Div/8u_C1", fullHd, 1, olmiDiv_8u_C1RSfs, 0);
  images<uint16_t>("Div/16u_C1", fullHd, 1, olmiDiv_16u_C1RSfs, 0);
  images<int16_t>("Div/16s_C1", fullHd, 1, olmiDiv_16s_C1RSfs, 0);
  images<int16_t>("Div/16s_C1/factor_-8", fullHd, 1, olmiDiv_16s_C1RSfs, -8);
  images<float>("Div/32f_C1", fullHd, 1, olmiDiv_32f_C1R);
  images<uint8_t>("Div_Round/8u_C1", fullHd, 1, olmiDiv_Round_8u_C1RSfs, RoundHalfAway, 0);

  inPlace<uint8_t>("DivC/8u_C1", [](uint8_t* p, int step) { return olmiDivC_8u_C1IRSfs(3, p, step, fullHd, 0); });
  inPlace<int16_t>("DivC/16s_C1", [](int16_t* p, int step) { return olmiDivC_16s_C1IRSfs(3, p, step, fullHd, 0); });

  // Static because the benchmarks use its address after this initialiser has ended.
  static const double value = 1.25;
  // hint / 2 turns 0 and 2 into the indices 0 and 1.
  for (int hint : {0, 2}) {
    const char* names[] = {"MulC64f/8u_C1", "MulC64f/8u_C1/accurate"};
    inPlace<uint8_t>(names[hint / 2], [=](uint8_t* p, int step) {
      return olmiMulC64f_8u_C1IR(p, step, &value, fullHd, hint, RoundNear);
    });
  }

  // Each call leaves the seed for the next one here, so the noise goes on instead of repeating.
  // Both noise benchmarks share it, and it must outlive this initialiser.
  static uint32_t seed = 1;
  inPlace<uint8_t>("AddRandUniform/8u_C1",
                   [](uint8_t* p, int step) { return olmiAddRandUniform_8u_C1IR(p, step, fullHd, 0, 9, &seed); });
  inPlace<uint8_t>("AddRandGauss/8u_C1",
                   [](uint8_t* p, int step) { return olmiAddRandGauss_8u_C1IR(p, step, fullHd, 0, 9, &seed); });
  return 0;
}();

}  // namespace olmi::bench

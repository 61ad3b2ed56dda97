/*
 * Registers timings of sums, differences and products, of two full HD images or of an image and a
 * constant. The macros multiply out operation, sample type and scale factor, and build the label
 * and the function's name from the same words. The initialiser of a static variable runs them all
 * before main.
 */
#include <olmi/arithmetic.h>

#include "bench/support.h"

namespace olmi::bench {

#define SCALED(family, type, L, T, channels, factor) \
  images<T>(#family "/" #type "_" #L "/factor:" #factor, fullHd, channels, olmi##family##_##type##_##L##RSfs, factor);
#define SCALED_CONSTANT(family, type, L, T, channels, factor)                                                          \
  constants<T>(#family "/" #type "_" #L "/factor:" #factor, fullHd, channels, T(3), olmi##family##_##type##_##L##RSfs, \
               factor);
// SCALED is a parameter here and stands for whichever macro is passed, so SCALED_CONSTANT goes
// through the same lists.
#define FACTORS(SCALED, ...) \
  SCALED(__VA_ARGS__, 0) SCALED(__VA_ARGS__, 1) SCALED(__VA_ARGS__, 3) SCALED(__VA_ARGS__, -1)
#define TYPES(SCALED, family)                   \
  FACTORS(SCALED, family, 8u, C1, uint8_t, 1)   \
  FACTORS(SCALED, family, 16u, C1, uint16_t, 1) \
  FACTORS(SCALED, family, 16s, C1, int16_t, 1)

static const bool registered = [] {
  // Each such line registers 12 benchmarks, three types by four factors.
  TYPES(SCALED, Add)
  TYPES(SCALED, Sub)
  TYPES(SCALED, Mul)
  TYPES(SCALED_CONSTANT, AddC)
  TYPES(SCALED_CONSTANT, MulC)
  SCALED(Add, 8u, AC4, uint8_t, 4, 0)
  SCALED(Sub, 16s, AC4, int16_t, 4, 0)
  images<float>("Add/32f_C1", fullHd, 1, olmiAdd_32f_C1R);
  images<float>("Add/32f_AC4", fullHd, 4, olmiAdd_32f_AC4R);
  images<float>("Mul/32f_C1", fullHd, 1, olmiMul_32f_C1R);
  constants<float>("AddC/32f_C1", fullHd, 1, 3.0f, olmiAddC_32f_C1R);
  constants<float>("MulC/32f_C1", fullHd, 1, 3.0f, olmiMulC_32f_C1R);
  images<uint8_t>("MulScale/8u_C1", fullHd, 1, olmiMulScale_8u_C1R);
  images<uint16_t>("MulScale/16u_C1", fullHd, 1, olmiMulScale_16u_C1R);
  return true;
}();

}  // namespace olmi::bench

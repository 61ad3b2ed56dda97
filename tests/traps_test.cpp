// What a caller may have trapped: no floating-point exception leaves a function that works on ordinary pixels.
#include <gtest/gtest.h>
#include <olmi/compositing.h>
#include <olmi/convolution.h>
#include <olmi/elementary.h>
#include <olmi/fourier.h>
#include <olmi/frequency.h>
#include <olmi/lookup.h>
#include <olmi/norm.h>
#include <olmi/resize.h>
#include <olmi/warp.h>

#include <bit>
#include <cfenv>
#include <functional>
#include <vector>

#include "core/math.h"

namespace olmi {

// When a function is called, the stack and the registers may hold anything.
[[gnu::noinline]] static void leaveBehind(float value) {
  volatile Floats stack[1 << 10];
  for (volatile Floats& place : stack) place = Floats(value);
  Floats registers[32];
#pragma unroll
  for (int i = 0; i < 32; i++) registers[i] = stack[i];
#pragma unroll
  for (int i = 0; i < 32; i++) stack[i] = registers[i];
}

// Compilers do the work of one or two reals in a whole register, and divide before they know that they may. Each of
// these families was caught by at least one of them.
TEST(Traps, AreNotSetOff) {
  constexpr int step = 512;
  alignas(64) static float src[4096], dst[4096];
  std::fill_n(src, 4096, 90.0f);
  const auto bytes = reinterpret_cast<uint8_t*>(src), bytesOut = reinterpret_cast<uint8_t*>(dst);
  const auto words = reinterpret_cast<uint16_t*>(src), wordsOut = reinterpret_cast<uint16_t*>(dst);
  const float huge = std::numeric_limits<float>::max();
  std::vector<float> block(1 << 14, huge), buffer(1 << 14, huge);
  const auto work = reinterpret_cast<uint8_t*>(buffer.data());
  const auto expectQuiet = [&](const char* name, StatusCode expected, const std::function<StatusCode()>& call) {
    // The last is no number as a double, either.
    for (const float value : {0.0f, huge, std::numeric_limits<float>::signaling_NaN(), std::bit_cast<float>(~0)}) {
      leaveBehind(value);
      std::feclearexcept(FE_ALL_EXCEPT);
      const StatusCode status = call();
      EXPECT_EQ(0, std::fetestexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW | FE_UNDERFLOW)) << name;
      EXPECT_EQ(expected, status) << name;
    }
  };

  expectQuiet("rings", Ok, [&] { return olmiImageJaehne_8u_C1R(bytesOut, step, {1, 1}); });
  expectQuiet("windows", Ok, [&] { return olmiWinHamming_8u_C1R(bytes, step, bytesOut, step, {3, 8}, work); });
  expectQuiet("constant alphas", Ok, [&] {
    return olmiAlphaCompC_16u_C1R(words, step, 9, words, step, 99, wordsOut, step, {2, 2}, AlphaOver);
  });
  const uint8_t black[3] = {};
  double norm[3];
  expectQuiet("relative norms", WarnDivByZero, [&] {
    return olmiNormRel_L1_8u_C3R(bytes, step, black, 3, {1, 1}, norm);
  });

  const auto resizePlan = reinterpret_cast<ResizePlan*>(block.data());
  expectQuiet("cubic filters", Ok, [&] {
    return olmiResizeAntialiasingCubicInit({8, 8}, {4, 4}, 0, 0.5f, resizePlan, work);
  });

  std::fill(block.begin(), block.end(), huge);
  const float level[] = {0, 0, 50}, *const levels[] = {level};  // pixels lie beyond
  const int32_t count = 3;
  const auto lutPlan = reinterpret_cast<LutPlan*>(block.data());
  expectQuiet("curves", Ok, [&] {
    return std::max(olmiLUT_Init_32f(InterLinear, ChannelC1, {5, 1}, levels, levels, &count, lutPlan),
                    olmiLUT_32f_C1R(src, step, dst, step, {5, 1}, lutPlan));
  });

  const double horizon[3][3] = {{1, 0, 0}, {0, 1, 0}, {-0.5, 0, 1}};  // through the last column
  int planSize, initSize;
  expectQuiet("perspectives", Ok, [&] {
    return olmiWarpPerspectiveGetSize({3, 3}, olmiWarpGetRectInfinite(), {3, 3}, DataType8u, horizon, InterLinear,
                                      WarpForward, BorderConst, &planSize, &initSize);
  });

  int bufferSize;
  expectQuiet("convolutions", Ok, [&] {
    return olmiConvGetBufferSize({3, 3}, {1, 3}, DataType8u, 1, ShapeFull | AlgAuto, &bufferSize);
  });

  const auto dftPlan = reinterpret_cast<DftPlan*>(block.data());
  ASSERT_EQ(Ok, olmiDFTInit_C_32fc({32, 1}, FftDivFwdByN, 0, dftPlan, work));
  const auto points = reinterpret_cast<Complex32f*>(src), spectrum = reinterpret_cast<Complex32f*>(dst);
  expectQuiet("transforms", Ok, [&] { return olmiDFTFwd_CToC_32fc_C1R(points, step, spectrum, step, dftPlan, work); });
}

}  // namespace olmi

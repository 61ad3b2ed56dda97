/*
 * Checks for each kind of plan that its block holds no addresses of itself and can be moved with a
 * plain copy. For each one the library is asked for the block's size, and checkCopies gets two
 * functions, one to initialise the plan and one to use it. It initialises the plan once, keeps the
 * result as the expected one, then wipes the memory, puts the saved block at other offsets and
 * compares the results byte by byte.
 */
#include <olmi/olmi.h>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The picture that all plans of this file are for: floats, or the first bytes of these.
constexpr RoiSize size{40, 40};
// The step is 40 floats of 4 bytes. Pictures of bytes use the same step and so only the first 40
// bytes of each row.
constexpr int step = 160, pixels = 40 * 40;

// A plan works wherever its block is copied to, whatever becomes of the original; at odd distances it may give an error
// instead. `use` gets the picture as floats and as bytes, and room for the results.
template <class Plan, class Init, class Use>
void checkCopies(int planSize, const Init& init, const Use& use) {
  // A pointer type will do even where Plan is only declared, whereas typeid of an incomplete type
  // doesn't compile.
  SCOPED_TRACE(typeid(Plan*).name());
  std::vector<float> src(pixels), dst(2 * pixels);
  // The 128 extra bytes cover the way to the next cache line, at most 63 bytes if lines have 64,
  // and the largest offset, 56.
  std::vector<uint8_t> buffer(1 << 20), memory(planSize + 128);
  for (float& v : src) v = float(random()() % 100);
  const auto planAt = [&](int place) { return reinterpret_cast<Plan*>(cacheLine(memory.data()) + place); };
  StatusCode status;
  // Runs the plan at this offset on a zeroed destination. It leaves the outcome in status, which
  // callers read afterwards, and returns the whole destination as bytes, so that signs of zeros
  // and bits of NaNs count too.
  const auto results = [&](int place) {
    std::fill(dst.begin(), dst.end(), 0.0f);
    status = use(src.data(), reinterpret_cast<uint8_t*>(src.data()), dst.data(), planAt(place), buffer.data());
    return std::vector<uint8_t>(reinterpret_cast<uint8_t*>(dst.data()), reinterpret_cast<uint8_t*>(&*dst.end()));
  };
  EXPECT_EQ(Ok, init(planAt(48), buffer.data()));
  // The block is saved before its first use, so anything a use might write into it is not part of
  // the copy.
  const std::vector<uint8_t> plan(cacheLine(memory.data()) + 48, cacheLine(memory.data()) + 48 + planSize);
  const std::vector<uint8_t> expected = results(48);
  EXPECT_EQ(Ok, status);
  // A function that draws nothing would otherwise agree with itself at each offset.
  EXPECT_NE(std::vector<uint8_t>(expected.size()), expected);
  // Multiples of 8 stand first, because the break below ends the loop at the first offset that
  // isn't one.
  for (const int place : {0, 8, 56, 1, 2, 3, 4, 5, 6, 7}) {
#if __has_feature(undefined_behavior_sanitizer)
    if (place % 8) break;  // some plans are read as they stand, which this processor can do
#endif
    // The original at offset 48 is wiped as well, so a plan that still points into it reads 0xff
    // bytes instead of its old tables.
    std::fill(memory.begin(), memory.end(), 0xff);
    std::copy(plan.begin(), plan.end(), cacheLine(memory.data()) + place);
    const std::vector<uint8_t> found = results(place);
    // At multiples of 8 the result must be equal whatever the status says. At other offsets an
    // error is allowed, but a plan that reports Ok must have drawn the same.
    if (status == Ok || place % 8 == 0) EXPECT_EQ(expected, found) << place;
  }
}

TEST(Plans, CanBeCopied) {
  // Only the plan's size is used. The sizes in other and more are dropped, since checkCopies
  // passes a buffer of 1 << 20 bytes to both functions.
  int bytes = 0, other = 0, more = 0;
  const int count = 9;
  // The nine levels reach from 0 to 128 and so enclose the picture's values, 0 to 99. The taps
  // serve as values of the lookup table, as a 3 x 3 kernel and as filters of 5 and 3 coefficients.
  const float levels[count] = {0, 1, 2, 4, 8, 16, 32, 64, 128}, taps[count] = {3, 1, 4, 1, 5, 9, 2, 6, 5};
  const float *const levelLists[] = {levels}, *const tapLists[] = {taps};
  const auto bytesOf = [](float* dst) { return reinterpret_cast<uint8_t*>(dst); };

  EXPECT_EQ(Ok, olmiLUT_GetSize(InterLinear, DataType32f, ChannelC1, size, &count, &bytes));
  checkCopies<LutPlan>(
      bytes,
      [&](auto* plan, auto*) {
        return olmiLUT_Init_32f(InterLinear, ChannelC1, size, tapLists, levelLists, &count, plan);
      },
      [](float* src, auto*, float* dst, auto* plan, auto*) {
        return olmiLUT_32f_C1R(src, step, dst, step, size, plan);
      });

  EXPECT_EQ(Ok, olmiHistogramGetBufferSize(DataType32f, size, &count, 1, 0, &bytes, &other));
  checkCopies<HistogramPlan>(
      bytes, [&](auto* plan, auto*) { return olmiHistogramInit(DataType32f, levelLists, &count, 1, plan); },
      [](float* src, auto*, float* dst, auto* plan, auto*) {
        // The counts are ints written into the memory of the floats, which works because results
        // are compared as bytes.
        return olmiHistogram_32f_C1R(src, step, size, reinterpret_cast<int*>(dst), plan, nullptr);
      });

  const HogConfig people{0, 8, 16, 8, 9, 8, 0.2f, 32, 32};
  EXPECT_EQ(Ok, olmiHOGGetSize(&people, &bytes));
  checkCopies<HogPlan>(
      bytes, [&](auto* plan, auto*) { return olmiHOGInit(&people, plan); },
      [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
        return olmiHOG_32f_C1R(src, step, size, nullptr, 1, dst, plan, BorderReplicate, 0, buffer);
      });

  EXPECT_EQ(Ok, olmiFilterBilateralBorderGetBufferSize(100, size, 3, DataType8u, 1, NormL1, &bytes, &other));
  checkCopies<BilateralPlan>(
      bytes,
      [](auto* plan, auto*) {
        return olmiFilterBilateralBorderInit(100, size, 3, DataType8u, 1, NormL1, 400, 9, plan);
      },
      [&](auto*, uint8_t* src, float* dst, auto* plan, auto* buffer) {
        return olmiFilterBilateralBorder_8u_C1R(src, step, bytesOf(dst), step, size, BorderReplicate, nullptr, plan,
                                                buffer);
      });

  EXPECT_EQ(Ok, olmiThresholdAdaptiveGaussGetBufferSize(size, {5, 5}, DataType8u, 1, &bytes, &other));
  checkCopies<ThresholdGaussPlan>(
      bytes,
      [](auto* plan, auto*) {
        return olmiThresholdAdaptiveGaussInit(size, {5, 5}, DataType8u, 1, 0, plan);
      },
      [&](auto*, uint8_t* src, float* dst, auto* plan, auto* buffer) {
        return olmiThresholdAdaptiveGauss_8u_C1R(src, step, bytesOf(dst), step, size, 0, 255, 0, BorderReplicate, 0,
                                                 plan, buffer);
      });

  EXPECT_EQ(Ok, olmiFilterBorderGetSize({3, 3}, size, DataType32f, DataType32f, 1, &bytes, &other));
  checkCopies<FilterBorderPlan>(
      bytes,
      [&](auto* plan, auto*) {
        return olmiFilterBorderInit_32f(taps, {3, 3}, DataType32f, 1, RoundNear, plan);
      },
      [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
        return olmiFilterBorder_32f_C1R(src, step, dst, step, size, BorderReplicate, nullptr, plan, buffer);
      });

  const RoiSize smaller{20, 24};
  EXPECT_EQ(Ok, olmiResizeGetSize_32f(size, smaller, InterLanczos, 0, &bytes, &other));
  checkCopies<ResizePlan>(
      bytes, [&](auto* plan, auto* buffer) { return olmiResizeLanczosInit_32f(size, smaller, 3, plan, buffer); },
      [&](float* src, auto*, float* dst, auto* plan, auto* buffer) {
        return olmiResizeLanczos_32f_C1R(src, step, dst, step, {0, 0}, smaller, BorderReplicate, nullptr, plan, buffer);
      });
  EXPECT_EQ(Ok, olmiResizeFilterGetSize_8u_C1R(size, smaller, FilterLanczos, &bytes));
  checkCopies<ResizeFilterPlan>(
      bytes, [&](auto* plan, auto*) { return olmiResizeFilterInit_8u_C1R(plan, size, smaller, FilterLanczos); },
      [&](auto*, uint8_t* src, float* dst, auto* plan, auto*) {
        return olmiResizeFilter_8u_C1R(src, step, size, bytesOf(dst), step, smaller, plan);
      });
  EXPECT_EQ(Ok, olmiResizeYUV422GetSize(size, smaller, InterLinear, 0, &bytes, &other));
  checkCopies<ResizeYuv422Plan>(
      bytes, [&](auto* plan, auto*) { return olmiResizeYUV422LinearInit(size, smaller, plan); },
      [&](auto*, uint8_t* src, float* dst, auto* plan, auto* buffer) {
        return olmiResizeYUV422Linear_8u_C2R(src, step, bytesOf(dst), step, {0, 0}, smaller, BorderReplicate, nullptr,
                                             plan, buffer);
      });

  // One turns, the other is drawn like a resize.
  for (const double sine : {0.6, 0.0}) {
    // With sine 0 the matrix only scales by 1.2 and shifts. The border is transparent, so pixels
    // that aren't drawn keep the zeros that checkCopies put there before each run.
    const double turn[2][3] = {{1.2, -sine, 9}, {sine, 1.2, -3}};
    EXPECT_EQ(Ok, olmiWarpAffineGetSize(size, size, DataType32f, turn, InterLinear, WarpForward, BorderTransparent,
                                        &bytes, &other));
    checkCopies<WarpPlan>(
        bytes,
        [&](auto* plan, auto*) {
          return olmiWarpAffineLinearInit(size, size, DataType32f, turn, WarpForward, 1, BorderTransparent, nullptr, 0,
                                          plan);
        },
        [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
          return olmiWarpAffineLinear_32f_C1R(src, step, dst, step, {0, 0}, size, plan, buffer);
        });
  }

  // Lengths with tables of their own and without, and one that becomes a convolution.
  for (const int width : {8, 24, 31}) {
    EXPECT_EQ(Ok, olmiDFTGetSize_R_32f({width, 40}, FftNoDiv, 0, &bytes, &other, &more));
    checkCopies<DftPlan>(
        bytes,
        [=](auto* plan, auto* buffer) {
          return olmiDFTInit_R_32f({width, 40}, FftNoDiv, 0, plan, buffer);
        },
        [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
          return olmiDFTFwd_RToPack_32f_C1R(src, step, dst, step, plan, buffer);
        });
    EXPECT_EQ(Ok, olmiDCTFwdGetSize_32f({width, 40}, &bytes, &other, &more));
    checkCopies<DctPlan>(
        bytes,
        [=](auto* plan, auto* buffer) {
          return olmiDCTFwdInit_32f(plan, {width, 40}, buffer);
        },
        [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
          return olmiDCTFwd_32f_C1R(src, step, dst, step, plan, buffer);
        });
  }

  EXPECT_EQ(Ok, olmiWTFwdGetSize_32f(1, 5, 2, 3, 1, &bytes, &other));
  checkCopies<WaveletPlan>(
      bytes, [&](auto* plan, auto*) { return olmiWTFwdInit_32f_C1R(plan, taps, 5, 2, taps, 3, 1); },
      [](float* src, auto*, float* dst, auto* plan, auto* buffer) {
        // The source starts at pixel (8, 8), so the filters find pixels before it. Each of the
        // four outputs has 8 x 8 floats with a step of 32 bytes, that is 64 floats, hence the
        // offsets 64, 128 and 192.
        return olmiWTFwd_32f_C1R(src + 8 * 40 + 8, step, dst, 32, dst + 64, 32, dst + 128, 32, dst + 192, 32, {8, 8},
                                 plan, buffer);
      });

  EXPECT_EQ(Ok, olmiDeconvFFTGetSize_32f(1, 3, 6, &bytes));
  checkCopies<DeconvFftPlan>(
      bytes, [&](auto* plan, auto*) { return olmiDeconvFFTInit_32f_C1R(plan, taps, 3, 6, 0.01f); },
      [](float* src, auto*, float* dst, auto* plan, auto*) {
        return olmiDeconvFFT_32f_C1R(src, step, dst, step, size, plan);
      });
  EXPECT_EQ(Ok, olmiDeconvLRGetSize_32f(1, 3, size, &bytes));
  checkCopies<DeconvLrPlan>(
      bytes, [&](auto* plan, auto*) { return olmiDeconvLRInit_32f_C1R(plan, taps, 3, size, 0.01f); },
      [](float* src, auto*, float* dst, auto* plan, auto*) {
        // The plan was made for 40 x 40 and is used for 24 x 24 here.
        return olmiDeconvLR_32f_C1R(src, step, dst, step, {24, 24}, 3, plan);
      });
}

}  // namespace olmi::test

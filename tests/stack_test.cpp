// How much stack functions take. Some systems give threads only 128 KB.
#include <gtest/gtest.h>
#include <olmi/convolution.h>
#include <olmi/fourier.h>
#include <olmi/frequency.h>
#include <olmi/matching.h>
#include <olmi/rank.h>
#include <olmi/resize.h>
#include <pthread.h>

#include <algorithm>
#include <functional>
#include <vector>

namespace {

// The bytes of stack below the calling function that a thread writes to while it runs `work`.
int64_t stackOf(const std::function<void()>& work) {
  // Work has to fit in this, as the thread runs on exactly this block of memory.
  constexpr int64_t size = 1 << 20;
  // The block is filled with this byte beforehand, so that a byte with another value must have
  // been written. Stack that is reserved but not written doesn't count, except above the deepest
  // write.
  constexpr uint8_t untouched = 0xa5;
  std::vector<uint8_t> stack(size, untouched);
  pthread_attr_t attributes;
  pthread_attr_init(&attributes);
  pthread_attr_setstack(&attributes, stack.data(), size);
  struct Run {
    const std::function<void()>& work;
    const uint8_t* top;
  } run{work, nullptr};
  const auto start = [](void* argument) -> void* {
    Run& run = *static_cast<Run*>(argument);
    // Measuring from the frame of start leaves out what the thread library puts above it.
    run.top = static_cast<const uint8_t*>(__builtin_frame_address(0));
    run.work();
    return nullptr;
  };
  pthread_t thread;
  EXPECT_EQ(0, pthread_create(&thread, &attributes, start, &run));
  // Only after the join are run.top and the stack's bytes final and free to read.
  pthread_join(thread, nullptr);
  pthread_attr_destroy(&attributes);
  // The stack grows down, so the first changed byte from the low end is the deepest one. With that
  // at index 1000000 and top at 1040000, the result is 40000.
  return run.top - &*std::find_if(stack.begin(), stack.end(), [](uint8_t v) { return v != untouched; });
}

}  // namespace

// The function of each family that takes the most.
TEST(Stack, ThreadsNeedLittle) {
#if __has_feature(address_sanitizer)
  GTEST_SKIP() << "sanitizers take more";
#endif
  // Images, plans and work buffers live on the heap and so don't add to the measured stack. The
  // cases run one after another and share them.
  std::vector<uint8_t> block(1 << 23), buffer(1 << 23);
  std::vector<float> src(1 << 18), dst(1 << 18);
  const auto expectLittle = [](const char* name, const std::function<StatusCode()>& work) {
    StatusCode status;
    const int64_t bytes = stackOf([&] { status = work(); });
    // A call that fails early would use little stack and pass, so the status must be Ok too.
    EXPECT_EQ(Ok, status) << name;
    // Of the 128 KB a thread may have, this leaves 32 KB for the caller.
    EXPECT_LE(bytes, 96 * 1024) << name;
  };
  // In bytes: 64 pixels of four floats fill such a row exactly.
  constexpr int step = 1024;
  constexpr RoiSize roi{64, 60}, few{40, 20};

  expectLittle("small medians", [&] {
    return olmiFilterMedianBorder_32f_C1R(src.data(), step, dst.data(), step, roi, {11, 11}, BorderReplicate, 0,
                                          buffer.data());
  });
  const auto words = reinterpret_cast<uint16_t*>(src.data()), medians = reinterpret_cast<uint16_t*>(dst.data());
  expectLittle("large medians", [&] {
    return olmiFilterMedianBorder_16u_C3R(words, step, medians, step, roi, {13, 13}, BorderReplicate, nullptr,
                                          buffer.data());
  });
  const auto shorts = reinterpret_cast<int16_t*>(src.data()), sums = reinterpret_cast<int16_t*>(dst.data());
  expectLittle("convolution", [&] {
    return olmiConv_16s_C3R(shorts, step, roi, shorts, step, {5, 7}, sums, step, 1, AlgAuto, buffer.data());
  });
  expectLittle("matching", [&] {
    return olmiCrossCorrNorm_32f_C1R(src.data(), step, {10, 12}, src.data(), step, {10, 12}, dst.data(), step,
                                     AlgAuto | CorrNormScaled, buffer.data());
  });
  const auto resizePlan = reinterpret_cast<ResizePlan*>(block.data());
  // Plans are made outside expectLittle, so the stack their setup takes isn't measured. This one
  // serves both resizes below, for floats and for bytes.
  ASSERT_EQ(Ok, olmiResizeAntialiasingLanczosInit(roi, few, 3, resizePlan, buffer.data()));
  expectLittle("resizes with long filters", [&] {
    return olmiResizeAntialiasing_32f_C4R(src.data(), step, dst.data(), step, {0, 0}, few, BorderReplicate, nullptr,
                                          resizePlan, buffer.data());
  });
  const auto bytes = reinterpret_cast<uint8_t*>(src.data()), smaller = reinterpret_cast<uint8_t*>(dst.data());
  expectLittle("shrinks of integers", [&] {
    return olmiResizeAntialiasing_8u_C4R(bytes, step, smaller, step, {0, 0}, few, BorderReplicate, nullptr, resizePlan,
                                         buffer.data());
  });
  // Takes over the block of the resize plan, which can't be used from here on. The cosine plan
  // later replaces this one in the same way.
  const auto dftPlan = reinterpret_cast<DftPlan*>(block.data());
  const auto samples = reinterpret_cast<Complex32f*>(src.data()), spectrum = reinterpret_cast<Complex32f*>(dst.data());
  constexpr RoiSize wide{14688, 1};
  ASSERT_EQ(Ok, olmiDFTInit_C_32fc(wide, FftNoDiv, 0, dftPlan, buffer.data()));
  expectLittle("transforms", [&] {
    // Each complex number takes 8 bytes, which makes the step of the single row 117504.
    return olmiDFTInv_CToC_32fc_C1R(samples, wide.width * 8, spectrum, wide.width * 8, dftPlan, buffer.data());
  });
  const auto dctPlan = reinterpret_cast<DctPlan*>(block.data());
  // A single column twice as long as the row above, with one float for each row, hence the steps
  // of 4.
  ASSERT_EQ(Ok, olmiDCTFwdInit_32f(dctPlan, {1, 29376}, buffer.data()));
  expectLittle("cosine transforms",
               [&] { return olmiDCTFwd_32f_C1R(src.data(), 4, dst.data(), 4, dctPlan, buffer.data()); });
}

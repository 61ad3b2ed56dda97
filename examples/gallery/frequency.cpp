/*
 * Takes the grey scene apart in two ways and shows what the parts hold. The cosine half transforms
 * forward, drops the weak coefficients and transforms back, while the wavelet half goes forward
 * only and shows the four parts themselves. Both convert bytes to float first and back to bytes
 * last. Their plans lie in byte vectors, which must be sized and initialised before a transform
 * and outlive it.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "gallery.h"

// A picture from its strongest cosine coefficients alone.
static void showCosines(const Picture& picture) {
  const RoiSize size = picture.size;
  Image<float> pixels(size), coefficients(size);
  check(olmiConvert_8u32f_C1R(picture, picture.step, pixels, pixels.step, size));

  int planSize, initSize, bufferSize;
  check(olmiDCTFwdGetSize_32f(size, &planSize, &initSize, &bufferSize));  // the way back takes as much
  std::vector<uint8_t> memory(planSize), init(initSize), buffer(bufferSize);
  auto* plan = reinterpret_cast<DctPlan*>(memory.data());
  check(olmiDCTFwdInit_32f(plan, size, init.data()));
  CALL(olmiDCTFwd_32f_C1R(pixels, pixels.step, coefficients, coefficients.step, plan, buffer.data()));

  // The magnitudes go into a list of their own, because the selection below reorders it, while
  // each coefficient must keep its place for the way back.
  std::vector<float> strengths;
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) strengths.push_back(std::abs(*coefficients.at(x, y)));
  // For 480 x 320 there are 153600 values, and index 7680 marks the limit. In descending order
  // 7680 values stand before it; those below it become 0, ties with it stay.
  const auto twentieth = strengths.begin() + strengths.size() / 20;
  std::nth_element(strengths.begin(), twentieth, strengths.end(), std::greater<>());
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++)
      if (std::abs(*coefficients.at(x, y)) < *twentieth) *coefficients.at(x, y) = 0;

  // This overwrites the forward plan in the same memory, so it must come after the forward
  // transform.
  check(olmiDCTInvInit_32f(plan, size, init.data()));
  CALL(olmiDCTInv_32f_C1R(coefficients, coefficients.step, pixels, pixels.step, plan, buffer.data()));
  Picture result(size);
  check(olmiConvert_32f8u_C1R(pixels, pixels.step, result, result.step, size, RoundNear));
  show("cosines", result, "grey", "The same picture from a twentieth of its cosine coefficients, the strongest.");
}

// A picture as four of half its size.
static void showWavelets(const Picture& picture) {
  // Both sides must be even for the four parts to fill the image: 480 x 320 gives parts of 240 x
  // 160.
  const RoiSize size = picture.size, half{size.width / 2, size.height / 2};
  Image<float> pixels(size), parts(size);
  check(olmiConvert_8u32f_C1R(picture, picture.step, pixels, pixels.step, size));

  // The mean of two neighbours, and half their difference. These filters need no pixels around the image.
  const float mean[] = {0.5f, 0.5f}, difference[] = {0.5f, -0.5f};
  int planSize, bufferSize;
  check(olmiWTFwdGetSize_32f(1, 2, 1, 2, 1, &planSize, &bufferSize));
  std::vector<uint8_t> memory(planSize), buffer(bufferSize);
  auto* plan = reinterpret_cast<WaveletPlan*>(memory.data());
  CALL(olmiWTFwdInit_32f_C1R(plan, mean, 2, 1, difference, 2, 1));
  // The four results go straight into the quarters of one image, so they share its step, and a
  // single conversion below turns them all into bytes.
  float *approx = parts, *y = parts.at(half.width, 0), *x = parts.at(0, half.height);
  float* xy = parts.at(half.width, half.height);
  const int step = parts.step;
  CALL(olmiWTFwd_32f_C1R(pixels, pixels.step, approx, step, x, step, y, step, xy, step, half, plan, buffer.data()));

  // Details lie around 0: they are shown around a medium grey, four times as strong.
  for (float* details : {x, y, xy}) {
    // A detail of 10 becomes 40, then 168. Only details from -32 to 31.75 land within 0 to 255.
    // The approximation is left out, as means of pixels are in that range already.
    check(olmiMulC_32f_C1IR(4, details, step, half));
    check(olmiAddC_32f_C1IR(128, details, step, half));
  }
  Picture result(size);
  check(olmiConvert_32f8u_C1R(parts, step, result, result.step, size, RoundNear));
  show("wavelets", result, "grey",
       "One level of a wavelet transform: a smaller picture, and the details that it lacks.");
}

void showFrequency(const Scenes& scenes) {
  showCosines(scenes.grey);
  showWavelets(scenes.grey);
}

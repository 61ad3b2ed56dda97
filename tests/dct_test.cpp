/*
 * Checks the float DCT calls against a slow reference computed in doubles, for one, three and four
 * channels and for four with alpha. The image tests build a Prepared for each direction, which
 * asks for the sizes, allocates the blocks and starts a plan; plan and work buffer then go into
 * calls made through a Form's function pointers. The other tests pin down buffer use, the sign of
 * zero, the reported sizes and which error wins when several arguments are wrong.
 */
#include <olmi/frequency.h>

#include <cmath>

#include "tests/support.h"

namespace olmi::test {
namespace {

using Transform = StatusCode (*)(const float*, int, float*, int, const DctPlan*, uint8_t*);
// With alpha, floats is 4 and colours 3, so channel index 3 equals colours and marks the channel
// to leave alone. In the other forms the two agree and no channel index reaches colours.
struct Form {
  int floats, colours;  // in a pixel
  Transform forward, inverse;
};
const Form forms[] = {{1, 1, olmiDCTFwd_32f_C1R, olmiDCTInv_32f_C1R},
                      {3, 3, olmiDCTFwd_32f_C3R, olmiDCTInv_32f_C3R},
                      {4, 4, olmiDCTFwd_32f_C4R, olmiDCTInv_32f_C4R},
                      {4, 3, olmiDCTFwd_32f_AC4R, olmiDCTInv_32f_AC4R}};

// Blocks have exactly the reported sizes.
struct Prepared {
  std::vector<uint8_t> block, work;
  Prepared(RoiSize size, bool forward) {
    int plan, init, buffer;
    EXPECT_EQ(Ok, (forward ? olmiDCTFwdGetSize_32f : olmiDCTInvGetSize_32f)(size, &plan, &init, &buffer));
    block.resize(plan), work.resize(buffer);
    // This memory is gone when the constructor ends, so later transforms have just block and work.
    // A reported size of 0 is passed on as a null pointer.
    std::vector<uint8_t> memory(init);
    EXPECT_EQ(Ok, (forward ? olmiDCTFwdInit_32f : olmiDCTInvInit_32f)(*this, size, init ? memory.data() : nullptr));
  }
  operator DctPlan*() { return (DctPlan*)block.data(); }
};

// The coefficients of `count` vectors of n numbers, which stand `step` apart, by their definition.
void transformed(double* x, int n, int step, int count, int next) {
  // One table of 4n cosines serves every coefficient, since cos(pi * i / (2n)) repeats after 4n
  // entries. For n = 2 the vector {1, 3} becomes 4 * sqrt(0.5) = 2.83 and (1 - 3) * cos(pi / 4) =
  // -1.41.
  std::vector<double> waves(4 * n), result(n);
  for (int i = 0; i < 4 * n; i++) waves[i] = std::cos(M_PI * i / (2 * n)) * std::sqrt(2.0 / n);
  for (int v = 0; v < count; v++, x += next) {
    for (int k = 0; k < n; k++) {
      double sum = 0;
      for (int j = 0; j < n; j++) sum += x[j * step] * waves[(2 * j + 1) * int64_t(k) % (4 * n)];
      // The extra factor for coefficient 0 makes the transform orthonormal, so a single number
      // comes out unchanged. Results wait in their own vector because every k still reads all of
      // x.
      result[k] = k ? sum : sum * std::sqrt(0.5);
    }
    for (int k = 0; k < n; k++) x[k * step] = result[k];
  }
}

void testImage(RoiSize size, const Form& form) {
  SCOPED_TRACE(testing::Message() << size.width << " x " << size.height << " x " << form.floats);
  const int w = size.width, h = size.height;
  TestImage<float> image(w, h, form.floats), result(w, h, form.floats, 4), back(w, h, form.floats);
  Prepared forward(size, true), inverse(size, false);
  ASSERT_EQ(Ok, form.forward(image.pixels, image.step, result.pixels, result.step, forward, forward.work.data()));
  ASSERT_EQ(Ok, form.inverse(result.pixels, result.step, back.pixels, back.step, inverse, inverse.work.data()));
  result.expectGapsUntouched(), back.expectGapsUntouched();
  for (int c = 0; c < form.floats; c++) {
    std::vector<double> want(w * h);
    for (int i = 0; i < w * h; i++) want[i] = image.at(i % w * form.floats + c, i / w);
    // Rows first, with neighbours 1 apart and the next row w further; then columns, with
    // neighbours w apart and the next column 1 further.
    transformed(want.data(), w, 1, h, w);
    transformed(want.data(), h, w, w, 1);
    // A flat image gathers in one coefficient sqrt(w * h) times as large as a pixel, so the
    // tolerance grows alike: 8e-4 for 8 x 8.
    const double tolerance = 1e-4 * std::sqrt(double(w) * h);
    for (int i = 0; i < w * h; i++) {
      const int x = i % w * form.floats + c, y = i / w;
      // True just for alpha, where both destinations must keep their first contents. The values in
      // want come from the source's alpha here and are not used.
      if (c == form.colours) {
        ASSERT_TRUE(result.at(x, y) == result.was(x, y) && back.at(x, y) == back.was(x, y)) << "alpha";
        continue;
      }
      ASSERT_NEAR(want[i], result.at(x, y), tolerance) << x << ", " << y;
      ASSERT_NEAR(image.at(x, y), back.at(x, y), 1e-3) << x << ", " << y;
    }
  }
  // This overwrites the source in place, so it has to follow the checks that read image.at.
  ASSERT_EQ(Ok, form.forward(image.pixels, image.step, image.pixels, image.step, forward, forward.work.data()));
  expectImage(image, [&](int x, int y) { return x % form.floats < form.colours ? result.at(x, y) : image.was(x, y); });
}

TEST(Dct, ImagesOfAnySize) {
  for (RoiSize size : {RoiSize{1, 1}, {2, 3}, {4, 8}, {8, 8}, {1, 9}, {35, 18}, {16, 33}, {37, 16}, {64, 38}, {1, 40}})
    for (const Form& form : forms) testImage(size, form);
  // Lengths with large prime factors, and columns too long for the stack.
  for (RoiSize size : {RoiSize{302, 5}, {21, 151}, {6, 1103}, {10, 1280}, {1024, 2}, {151, 2}})
    testImage(size, forms[size.width % 2 ? 3 : 0]);
}

// The memory behind the buffer can't be touched.
TEST(Dct, StaysInItsBuffer) {
  for (int n = 1; n < 140; n++)
    for (RoiSize size : {RoiSize{n, 1}, {n, 2}, {1, n}})
      for (bool isForward : {true, false}) {
        // A plan depends on size and direction but not on channels, so one serves all four forms.
        Prepared plan(size, isForward);
        TestImage<uint8_t> work(int(plan.work.size()), 1, 1);
        for (const Form& form : forms) {
          // Room for the largest case, n x 2 pixels of four floats.
          std::vector<float> image(n * 8);
          const Transform transform = isForward ? form.forward : form.inverse;
          const int step = size.width * form.floats * 4;
          ASSERT_EQ(Ok, transform(image.data(), step, image.data(), step, plan, work.pixels));
        }
      }
}

TEST(Dct, OneSampleKeepsItsSign) {
  Prepared forward({1, 1}, true), inverse({1, 1}, false);
  float x = -0.0f, y = 1;
  ASSERT_EQ(Ok, olmiDCTFwd_32f_C1R(&x, 4, &y, 4, forward, forward.work.data()));
  EXPECT_TRUE(y == 0 && std::signbit(y));
  ASSERT_EQ(Ok, olmiDCTInv_32f_C1R(&x, 4, &y, 4, inverse, inverse.work.data()));
  EXPECT_TRUE(y == 0 && std::signbit(y));
}

TEST(Dct, SizesAreThoseOfTheInterface) {
  const int cases[][5] = {{8, 8, 128, 0, 1088}, {3, 5, 704, 0, 320},   {16, 16, 640, 0, 704},
                          {8, 16, 832, 0, 704}, {1 << 27, 1, 0, 0, 0}, {1, 1 << 26, 0, 0, 0}};
  for (auto [w, h, plan, init, work] : cases) {
    // A plan size of 0 marks a case that must fail. Starting from -1 shows that the failing call
    // sets all three outputs to 0.
    int sizes[] = {-1, -1, -1};
    EXPECT_EQ(plan ? Ok : ErrSizeOverflow, olmiDCTFwdGetSize_32f({w, h}, sizes, sizes + 1, sizes + 2));
    EXPECT_TRUE(sizes[0] == plan && sizes[1] == init && sizes[2] == work)
        << w << " x " << h << ": " << sizes[0] << ", " << sizes[1] << ", " << sizes[2];
  }
}

TEST(Dct, Errors) {
  int a, b, c;
  EXPECT_EQ(ErrNullPointer, olmiDCTFwdGetSize_32f({0, 1}, &a, nullptr, &c));
  EXPECT_EQ(ErrSize, olmiDCTInvGetSize_32f({1, 0}, &a, &b, &c));
  EXPECT_EQ(ErrSize, olmiDCTInvGetSize_32f({1 << 25 | 1, 1}, &a, &b, &c));

  Prepared forward({20, 4096}, true), inverse({8, 8}, false);
  std::vector<uint8_t>& work = forward.work;
  float x[64] = {};
  for (Transform f : {olmiDCTFwd_32f_C1R, olmiDCTFwd_32f_AC4R, olmiDCTInv_32f_C3R}) {
    EXPECT_EQ(ErrNullPointer, f(x, 32, x, 32, nullptr, work.data()));
    // The wrong direction is reported ahead of the null source, the step of 0 and the null work
    // buffer.
    EXPECT_EQ(ErrPlanMismatch, f(nullptr, 0, x, 0, f == olmiDCTInv_32f_C3R ? forward : inverse, nullptr));
  }
  for (Transform f : {olmiDCTInv_32f_C4R, olmiDCTInv_32f_AC4R}) {
    // These two functions look for the work buffer before they compare the plan's direction.
    EXPECT_EQ(ErrNullPointer, f(x, 32, x, 32, forward, nullptr));
    EXPECT_EQ(ErrPlanMismatch, f(nullptr, 0, x, 0, forward, work.data()));
  }
  EXPECT_EQ(ErrNullPointer, olmiDCTInv_32f_C1R(x, 0, nullptr, 32, inverse, nullptr));
  EXPECT_EQ(ErrStep, olmiDCTInv_32f_C1R(x, 32, x, 0, inverse, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiDCTInv_32f_C1R(x, 32, x, 32, inverse, nullptr));

  // A failed start leaves no plan behind, not even an older one.
  EXPECT_EQ(ErrNullPointer, olmiDCTFwdInit_32f(nullptr, {0, 0}, nullptr));
  EXPECT_EQ(ErrSize, olmiDCTFwdInit_32f(forward, {4096, 0}, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiDCTFwdInit_32f(forward, {20, 4096}, nullptr));
  // The plan started earlier for this very size must be gone. As x holds just 64 floats, the call
  // has to end at the plan check.
  EXPECT_EQ(ErrPlanMismatch, olmiDCTFwd_32f_C1R(x, 80, x, 80, forward, work.data()));
  EXPECT_EQ(ErrSizeOverflow, olmiDCTInvInit_32f(inverse, {1, 1 << 26}, work.data()));
  // The first side misses its buffer before the second is found too long.
  EXPECT_EQ(ErrNullPointer, olmiDCTInvInit_32f(inverse, {4096, 1 << 25 | 1}, nullptr));
}

}  // namespace
}  // namespace olmi::test

/*
 * Checks convolution of two images against sums of products computed in double, for full and valid
 * shapes and for the automatic, direct and spectral algorithms. check derives the result size from
 * the shape, asks the library for the size of the work buffer, runs the function through call and
 * compares each element within a tolerance. Tests with fixed numbers add what random images hardly
 * reach: rounding of quotients, sums beyond 32-bit signed integers, rows at odd addresses, very
 * wide kernels and the order of argument checks. The buffer size must be asked with the same
 * sizes, type, channels and algorithm as the call that uses it.
 */
#include <immintrin.h>
#include <olmi/convolution.h>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The sizes of the two operands of one convolution, in the order they are passed.
struct Sizes {
  RoiSize first, second;
};
// The second operand may be larger than the first in one or both directions. Only {7, 20} with
// {20, 6} has no valid result, since neither fits inside the other.
constexpr Sizes sizes[] = {
    {{1, 1}, {1, 1}},   {{5, 4}, {1, 1}},   {{3, 2}, {3, 9}},   {{2, 3}, {3, 3}},     {{7, 20}, {20, 6}},
    {{130, 7}, {9, 2}}, {{33, 12}, {8, 5}}, {{70, 15}, {7, 7}}, {{24, 22}, {21, 20}}, {{41, 20}, {1, 5}},
};

template <class T>
struct Operand {
  const TestImage<T>& image;
  RoiSize size;
};

// Calls any of the functions; those of reals have no divisor.
template <class T>
StatusCode call(StatusCode (*convolve)(const T*, int, RoiSize, const T*, int, RoiSize, T*, int, int, int, uint8_t*),
                const TestImage<T>& a, const TestImage<T>& b, TestImage<T>& dst, int divisor, int algorithm,
                uint8_t* buffer) {
  return convolve(a.pixels, a.step, a.roi(), b.pixels, b.step, b.roi(), dst.pixels, dst.step, divisor, algorithm,
                  buffer);
}
// Has the same parameters as the template above, so check can call either; the divisor is accepted
// and dropped.
StatusCode call(StatusCode (*convolve)(const float*, int, RoiSize, const float*, int, RoiSize, float*, int, int,
                                       uint8_t*),
                const TestImage<float>& a, const TestImage<float>& b, TestImage<float>& dst, int, int algorithm,
                uint8_t* buffer) {
  return convolve(a.pixels, a.step, a.roi(), b.pixels, b.step, b.roi(), dst.pixels, dst.step, algorithm, buffer);
}

// Runs one function over all pairs of sizes. Both operands go to the function in their given
// order; only the reference below decides which one serves as the kernel.
template <class T, class F>
void check(F* convolve, int channels, int algorithm) {
  const bool valid = algorithm & ShapeValid;
  for (const Sizes& s : sizes) {
    TestImage<T> a(s.first.width, s.first.height, channels, 7), b(s.second.width, s.second.height, channels, 3);
    // Convolution gives the same sums with its operands exchanged, so the larger can be taken as
    // the image. A valid result also needs the kernel to be no taller: {3, 2} and {3, 9} are
    // exchanged and give 1 by 8 pixels.
    const bool swapped = a.width < b.width || (valid && a.height < b.height);
    const TestImage<T>&image = swapped ? b : a, &kernel = swapped ? a : b;
    // A full result grows by the kernel size less one, a valid one shrinks by it: {130, 7} with
    // {9, 2} gives 138 by 8 or 122 by 6.
    const int sign = valid ? -1 : 1;
    const int width = image.width + sign * (kernel.width - 1), height = image.height + sign * (kernel.height - 1);
    int bytes = 0;
    if (width <= 0 || height <= 0) {
      // No position lets the kernel lie wholly inside the image, and this must be reported before
      // any buffer is made.
      EXPECT_EQ(ErrSize, olmiConvGetBufferSize(a.roi(), b.roi(), typeOf<T>, channels, algorithm, &bytes));
      continue;
    }
    ASSERT_EQ(Ok, olmiConvGetBufferSize(a.roi(), b.roi(), typeOf<T>, channels, algorithm, &bytes));
    // Just the reported number of bytes, with nothing to spare.
    std::vector<uint8_t> buffer(bytes);
    TestImage<T> dst(width, height, channels);
    // About the largest sum fits the type.
    const double top = std::is_same_v<T, float> ? 300.0 * 300 : std::pow(std::numeric_limits<T>::max(), 2);
    // For 8u and 7 by 7 pixels this is int(255 * 49 / 2) + 1 = 6248. A sum of only 255s, 3186225,
    // then comes to about 510 and saturates, while middling pixels of 127 come to about 126.
    const int divisor = std::is_same_v<T, float> ? 1 : int(std::sqrt(top) * kernel.width * kernel.height / 2) + 1;
    ASSERT_EQ(Ok, call(convolve, a, b, dst, divisor, algorithm, buffer.data()));
    // The valid result starts where the whole kernel first lies on the image, which is this far
    // into the full result.
    const int left = valid ? kernel.width - 1 : 0, above = valid ? kernel.height - 1 : 0;
    expectImage(dst, [&](int x, int y) {
      double sum = 0;
      for (int i = 0; i < kernel.height; i++)
        for (int j = 0; j < kernel.width; j++) {
          // Subtracting j and i mirrors the kernel, which makes this a convolution and not a
          // correlation. x / channels is the pixel and x % channels the channel, so channels never
          // mix.
          const int column = x / channels + left - j, row = y + above - i;
          // Pixels outside the image count as zero. This happens only in the full shape.
          if (column < 0 || column >= image.width || row < 0 || row >= image.height) continue;
          sum += double(kernel.at(j * channels + x % channels, i)) * image.at(column * channels + x % channels, row);
        }
      const double most = top * kernel.width * kernel.height;
      // expectImage compares exactly, so a value within tolerance is returned as its own
      // expectation, and one outside it is replaced by the reference. The tolerance is relative to
      // the largest possible sum, not to this one.
      if (std::is_same_v<T, float>) return std::fabs(dst.at(x, y) - sum) < 3e-7 * most ? dst.at(x, y) : T(sum);
      // A kernel of one pixel divides toward zero and may be off by almost 1; rounding to nearest
      // is off by at most 0.5.
      const double quotient = sum / divisor, slack = kernel.width * kernel.height == 1 ? 1 : 0.5;
      const double want = std::clamp<double>(quotient, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
      return std::fabs(dst.at(x, y) - want) <= slack + 3e-7 * most / divisor ? dst.at(x, y) : T(want);
    });
  }
}

// Shape and algorithm travel in one integer, so they are added here and check tests the shape bit
// again.
#define CHECK(type, T, C)                                                                                 \
  for (int shape : {ShapeFull, ShapeValid})                                                               \
    for (int algorithm : {AlgAuto, AlgDirect, AlgFft}) {                                                  \
      SCOPED_TRACE(#type " C" #C " shape " + std::to_string(shape) + " by " + std::to_string(algorithm)); \
      check<T>(olmiConv_##type##_C##C##R, C, shape + algorithm);                                          \
    }
#define CHECK_LAYOUTS(type, T) \
  CHECK(type, T, 1)            \
  CHECK(type, T, 3)            \
  CHECK(type, T, 4)

TEST(Conv, AddsUpProducts) {
  CHECK_LAYOUTS(8u, uint8_t);
  CHECK_LAYOUTS(16s, int16_t);
  CHECK_LAYOUTS(32f, float);
}

// Results of one row, convolved with one row.
std::vector<int> bytesOf(StatusCode (*convolve)(const uint8_t*, int, RoiSize, const uint8_t*, int, RoiSize, uint8_t*,
                                                int, int, int, uint8_t*),
                         std::vector<uint8_t> a, std::vector<uint8_t> b, int channels, int divisor, int shape) {
  // Counts are in pixels, while the vectors hold channels. There is only one row, so the step of
  // 1000 just has to be wide enough.
  const int n = int(a.size()) / channels, m = int(b.size()) / channels;
  const int width = shape == ShapeFull ? n + m - 1 : n - m + 1;
  std::vector<uint8_t> dst(width * channels), buffer(4096);
  EXPECT_EQ(Ok,
            convolve(a.data(), 1000, {n, 1}, b.data(), 1000, {m, 1}, dst.data(), 1000, divisor, shape, buffer.data()));
  return {dst.begin(), dst.end()};
}

TEST(Conv, RoundsQuotients) {
  using Bytes = std::vector<int>;
  // A kernel of one pixel goes toward zero, all others to nearest, halves to even.
  EXPECT_EQ((Bytes{1, 2, 3}), bytesOf(olmiConv_8u_C1R, {3, 5, 7}, {1}, 1, 2, ShapeFull));
  // The sums 3, 5, 7 and 0 halve to 1.5, 2.5, 3.5 and 0, which go to the even neighbours. The zero
  // in the kernel changes no sum but makes it two pixels wide, so the quotients are rounded
  // instead of cut off.
  EXPECT_EQ((Bytes{2, 2, 4, 0}), bytesOf(olmiConv_8u_C1R, {3, 5, 7}, {1, 0}, 1, 2, ShapeFull));
  // The quotients are negative or zero, so all saturate at 0.
  EXPECT_EQ((Bytes{0, 0, 0, 0}), bytesOf(olmiConv_8u_C1R, {3, 5, 7}, {1, 0}, 1, -2, ShapeFull));
  // Several channels of narrow images take halves up.
  EXPECT_EQ((Bytes{3, 3, 3}), bytesOf(olmiConv_8u_C3R, {5, 5, 5}, {1, 1, 1}, 3, 2, ShapeFull));
  // The same quotient of 2.5 as above, but four pixels wide, where halves go to even.
  EXPECT_EQ(Bytes(12, 2), bytesOf(olmiConv_8u_C3R, std::vector<uint8_t>(12, 5), {1, 1, 1}, 3, 2, ShapeFull));
  // Powers of two divide to nearest in any mode of the processor.
  const std::vector<uint8_t> ones(18, 1), some{2, 4, 5}, more{3, 4, 5};
  const unsigned mode = _mm_getcsr();
  _mm_setcsr(mode | _MM_ROUND_UP);
  const Bytes shifted = bytesOf(olmiConv_8u_C1R, ones, some, 1, 4, ShapeValid);
  // Every sum is 2 + 4 + 5 = 11. Here 1.1 becomes 2, since this division follows the processor's
  // mode, now set to round up; 11 / 4 = 2.75 gives 3.
  const Bytes divided = bytesOf(olmiConv_8u_C1R, ones, some, 1, 10, ShapeValid);
  // Restored before anything is compared, so that later code runs in the usual mode.
  _mm_setcsr(mode);
  EXPECT_EQ(Bytes(16, 3), shifted);
  EXPECT_EQ(Bytes(16, 2), divided);
}

// More than fit the integers or the memory that smaller kernels take.
TEST(Conv, AddsUpManyProducts) {
  // The sum is 40000 * 255 * 255 = 2601000000, beyond a signed 32-bit integer. Divided by 40000 *
  // 255 it is 255 again.
  std::vector<uint8_t> full(200 * 200, 255), buffer(1 << 20);
  uint8_t white = 0;
  ASSERT_EQ(Ok, olmiConv_8u_C1R(full.data(), 200, {200, 200}, full.data(), 200, {200, 200}, &white, 1, 200 * 200 * 255,
                                AlgDirect + ShapeValid, buffer.data()));
  EXPECT_EQ(255, white);

  // Enough ones for four channels. Each result adds 4100 of them and divides by 41, which gives
  // 100.
  const std::vector<int16_t> ones(4 * 4110, 1);
  for (const auto convolve : {olmiConv_16s_C1R, olmiConv_16s_C4R}) {
    int16_t dst[44] = {};
    ASSERT_EQ(Ok, convolve(ones.data(), 40000, {4110, 1}, ones.data(), 40000, {4100, 1}, dst, 88, 41, ShapeValid,
                           buffer.data()));
    EXPECT_EQ(100, dst[0]);
    EXPECT_EQ(100, dst[10]);
  }
}

// Rows may stand any number of bytes apart.
TEST(Conv, TakesRowsOffTheirTypesAddresses) {
  // The odd step puts every second row at an address that isn't a multiple of four, so floats are
  // stored and loaded with memcpy here.
  constexpr int step = 20 * sizeof(float) + 1;
  std::vector<uint8_t> image(20 * step), kernel(15 * step), dst(20 * step), buffer(1 << 16);
  const auto at = [](std::vector<uint8_t>& bytes) { return reinterpret_cast<float*>(bytes.data()); };
  const float one = 1;
  for (auto* bytes : {&image, &kernel})
    for (size_t y = 0; y * step < bytes->size(); y++)
      for (int x = 0; x < 20; x++) std::memcpy(bytes->data() + y * step + x * sizeof one, &one, sizeof one);
  for (int algorithm : {AlgAuto, AlgDirect, AlgFft}) {
    ASSERT_EQ(Ok, olmiConv_32f_C1R(at(image), step, {20, 20}, at(kernel), step, {15, 15}, at(dst), step,
                                   algorithm + ShapeValid, buffer.data()));
    float last;
    // Valid results are 6 by 6 pixels, and this is the last one: a sum of 15 * 15 ones.
    std::memcpy(&last, dst.data() + 5 * step + 5 * sizeof last, sizeof last);
    EXPECT_NEAR(225, last, 0.001);
  }
}

// Rows of thousands of pixels have tables of their own.
TEST(Conv, WideKernelsByEitherWay) {
  TestImage<float> image(4300, 4, 1), kernel(2100, 2, 1), direct(2201, 3, 1), spectral(2201, 3, 1);
  // The valid size is 4300 - 2100 + 1 = 2201 by 3. The direct result then serves as the reference
  // for the spectral one.
  for (const auto& [algorithm, dst] : {std::pair(AlgDirect, &direct), std::pair(AlgFft, &spectral)}) {
    int bytes;
    ASSERT_EQ(Ok, olmiConvGetBufferSize(image.roi(), kernel.roi(), DataType32f, 1, algorithm + ShapeValid, &bytes));
    std::vector<uint8_t> buffer(bytes);
    ASSERT_EQ(Ok, call(olmiConv_32f_C1R, image, kernel, *dst, 1, algorithm + ShapeValid, buffer.data()));
  }
  // The same relative tolerance as in check, here about 113 for 4200 products of up to 90000.
  const double slack = 3e-7 * 300 * 300 * kernel.width * kernel.height;
  expectImage(spectral, [&](int x, int y) {
    return std::fabs(spectral.at(x, y) - direct.at(x, y)) < slack ? spectral.at(x, y) : direct.at(x, y);
  });
}

TEST(Conv, ChecksItsArguments) {
  // The 7 shows which errors leave the output alone; the first one that reaches it sets it to 0.
  int bytes = 7;
  const RoiSize none{0, 3}, low{9, 2}, high{4, 5};
  EXPECT_EQ(ErrNullPointer, olmiConvGetBufferSize(none, low, 99, 2, 3, nullptr));
  EXPECT_EQ(ErrSize, olmiConvGetBufferSize(low, none, 99, 2, 3, &bytes));
  EXPECT_EQ(ErrAlgorithmType, olmiConvGetBufferSize(low, high, 99, 2, 3, &bytes));
  EXPECT_EQ(ErrNumChannels, olmiConvGetBufferSize(low, high, 99, 2, ShapeSame, &bytes));
  EXPECT_EQ(7, bytes);
  EXPECT_EQ(ErrAlgorithmType, olmiConvGetBufferSize(low, high, 99, 1, ShapeSame, &bytes));
  EXPECT_EQ(0, bytes);
  EXPECT_EQ(ErrDataType, olmiConvGetBufferSize(low, high, DataType16u, 1, ShapeValid, &bytes));
  // The widths would allow 6 columns, but the heights 2 and 5 leave no valid row.
  EXPECT_EQ(ErrSize, olmiConvGetBufferSize(low, high, DataType8u, 1, ShapeValid, &bytes));
  EXPECT_EQ(ErrSizeOverflow, olmiConvGetBufferSize({1 << 30, 9}, {1 << 30, 9}, DataType8u, 1, AlgFft, &bytes));
  const RoiSize square{1 << 30, 1 << 30}, largest{INT32_MAX, INT32_MAX};  // products beyond 64 bits
  EXPECT_EQ(ErrSizeOverflow, olmiConvGetBufferSize(square, square, DataType8u, 1, ShapeValid + AlgDirect, &bytes));
  EXPECT_EQ(ErrSizeOverflow, olmiConvGetBufferSize(largest, largest, DataType8u, 1, AlgAuto, &bytes));
  EXPECT_EQ(Ok, olmiConvGetBufferSize(low, high, DataType32f, 3, 0x100, &bytes));
  EXPECT_EQ(64, bytes);

  // Large images go by way of their spectra.
  int spectra = 0;
  ASSERT_EQ(Ok, olmiConvGetBufferSize({60, 50}, {11, 11}, DataType32f, 1, AlgFft, &spectra));
  // With an 11 by 11 kernel the automatic choice asks for as much as the spectral one; with 10 by
  // 12 it needs only the 64 bytes of the small case.
  ASSERT_EQ(Ok, olmiConvGetBufferSize({60, 50}, {11, 11}, DataType32f, 1, AlgAuto, &bytes));
  EXPECT_EQ(spectra, bytes);
  ASSERT_EQ(Ok, olmiConvGetBufferSize({60, 50}, {10, 12}, DataType32f, 1, AlgAuto, &bytes));
  EXPECT_EQ(64, bytes);

  uint8_t a[64] = {}, dst[64] = {};
  const auto convolve = olmiConv_8u_C1R;
  // Each call mends the fault that the one before reported, which shows the order: image pointers,
  // sizes, steps, buffer, divisor, algorithm, and last whether the shape leaves any result.
  EXPECT_EQ(ErrNullPointer, convolve(a, 0, none, a, 0, low, nullptr, 0, 0, 3, nullptr));
  EXPECT_EQ(ErrSize, convolve(a, 0, none, a, 0, low, dst, 0, 0, 3, nullptr));
  EXPECT_EQ(ErrStep, convolve(a, 9, low, a, 9, low, dst, 0, 0, 3, nullptr));
  EXPECT_EQ(ErrNullPointer, convolve(a, 9, low, a, 9, high, dst, 9, 0, 3, nullptr));
  EXPECT_EQ(ErrDivisor, convolve(a, 9, low, a, 9, high, dst, 9, 0, 3, a));
  EXPECT_EQ(ErrAlgorithmType, convolve(a, 9, low, a, 9, high, dst, 9, 1, 3, a));
  EXPECT_EQ(ErrAlgorithmType, convolve(a, 9, low, a, 9, high, dst, 9, 1, ShapeSame, a));
  EXPECT_EQ(ErrSize, convolve(a, 9, low, a, 9, high, dst, 9, 1, ShapeValid, a));
}

}  // namespace olmi::test

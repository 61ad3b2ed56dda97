#include <olmi/matching.h>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// ---- Sums of absolute differences

template <class T, class D>
StatusCode sad(const TestImage<T>& image, const TestImage<T>& pattern, D* dst, int step, int factor) {
  const auto call = [&](auto* function, auto... more) {
    return function(image.pixels, image.step, image.roi(), pattern.pixels, pattern.step, pattern.roi(), dst, step,
                    ShapeValid, more...);
  };
  if constexpr (std::is_same_v<T, uint8_t>) return call(olmiSAD_8u32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, uint16_t>) return call(olmiSAD_16u32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, int16_t>) return call(olmiSAD_16s32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, float>) return call(olmiSAD_32f_C1R);
}

template <class T, class D>
void checkSad() {
  for (RoiSize size : {RoiSize{1, 1}, {4, 1}, {3, 5}, {19, 14}, {33, 2}})
    for (int width : widths)
      for (int factor : {0, 1, 6, 31, 32}) {
        TestImage<T> image(width + size.width - 1, size.height + 1, 1, 4), pattern(size.width, size.height, 1, 8);
        TestImage<D> dst(width, 2, 1);
        ASSERT_EQ(Ok, sad(image, pattern, dst.pixels, dst.step, factor));
        expectImage(dst, [&](int x, int y) {
          std::conditional_t<std::is_same_v<T, float>, float, int64_t> sum = 0;
          for (int i = 0; i < size.height; i++)
            for (int j = 0; j < size.width; j++) sum += std::abs(image.at(x + j, y + i) - pattern.at(j, i));
          if constexpr (std::is_same_v<T, float>)
            return sum;
          else
            return scaledExactly<D>(sum, factor % 32);
        });
      }
}

TEST(SAD, AddsUpDifferences) {
  checkSad<uint8_t, int32_t>();
  checkSad<uint16_t, int32_t>();
  checkSad<int16_t, int32_t>();
  checkSad<float, float>();
}

TEST(SAD, SumsPass32Bits) {
  const RoiSize size{300, 300};
  TestImage<int16_t> image(size.width, size.height, 1, 4), pattern(size.width, size.height, 1, 4);
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) image.set(x, y, 32767), pattern.set(x, y, -32768);
  int32_t sum;
  ASSERT_EQ(Ok, sad(image, pattern, &sum, 4, 0));
  EXPECT_EQ(std::numeric_limits<int32_t>::max(), sum);
  ASSERT_EQ(Ok, sad(image, pattern, &sum, 4, 2));
  EXPECT_EQ(int64_t(300) * 300 * 65535 / 4, sum);
}

TEST(SAD, ChecksInOrder) {
  alignas(4) uint16_t image[10 * 16] = {}, pattern[9] = {};
  int32_t dst[8 * 8];
  const auto call = [&](uint16_t* tpl, int step, RoiSize size, int algorithm, int32_t* result, int resultStep,
                        int factor) {
    return olmiSAD_16u32s_C1RSfs(image, step, {10, 10}, tpl, 6, size, result, resultStep, algorithm, factor);
  };
  EXPECT_EQ(ErrNullPointer, call(nullptr, 31, {3, 3}, ShapeValid, dst, 32, 0));
  EXPECT_EQ(ErrStep, call(pattern, 31, {0, 3}, ShapeValid, dst, 32, 0));
  EXPECT_EQ(ErrStep, call(pattern, 32, {0, 3}, ShapeValid, dst, 30, 0));
  EXPECT_EQ(ErrSize, call(pattern, 32, {0, 3}, ShapeSame, dst, 32, 0));
  EXPECT_EQ(ErrSize, call(pattern, 32, {3, 11}, ShapeSame, dst, 32, 0));
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {3, 3}, ShapeValid + AlgDirect, dst, 32, -1));
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {3, 3}, ShapeValid + (1 << 24), dst, 32, -1));
  EXPECT_EQ(ErrBadArg, call(pattern, 32, {3, 3}, ShapeValid, dst, 32, -1));
  // Results in the middle of the image, and between its rows: there are 12 bytes without pixels.
  int32_t* const inImage = reinterpret_cast<int32_t*>(image);
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {9, 9}, ShapeValid, inImage + 4 * 8 + 3, 32, 0));
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {8, 9}, ShapeValid, inImage + 4 * 8 + 6, 32, 0));
  EXPECT_EQ(Ok, call(pattern, 32, {9, 9}, ShapeValid, inImage + 4 * 8 + 5, 32, 0));

  int size = 7;
  EXPECT_EQ(ErrDataType, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType32s, 2, ShapeValid, &size));
  EXPECT_EQ(ErrNotSupported, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 2, ShapeValid, &size));
  EXPECT_EQ(ErrNotSupported, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 1, ShapeSame, &size));
  EXPECT_EQ(7, size);
  EXPECT_EQ(Ok, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 1, ShapeValid, &size));
  EXPECT_EQ(0, size);
}

}  // namespace olmi::test

/*
 * Runs the functions that set pixels to a constant and compares the whole image with a prediction:
 * a chosen element must hold the new value, any other what it held before. The template check
 * serves plain, masked and single-channel forms alike, because it deduces from the function's
 * signature how the value is passed and whether a mask follows. The other tests pin down the order
 * of argument checks, unusual steps, a value inside the destination, and regions beyond a 32-bit
 * count or the cache.
 */
#include <olmcore/olmcore.h>
#include <olmi/memory.h>

#include <algorithm>
#include <bit>

#include "core/fill.h"
#include "tests/support.h"

namespace olmi::test {

// `set` writes the chosen channels of three rows. It takes one value, or a pointer to one for each chosen channel, and
// perhaps a mask.
template <class Value, class T, class... Mask>
void check(StatusCode (*set)(Value, T*, int, RoiSize, Mask...), std::vector<bool> chosen) {
  // With only the last channel chosen, as in {0, 0, 1}, the function gets a pointer to that
  // channel: pixels starts at element 2, and the prediction maps element 2 back to values.at(0,
  // 0).
  const int channels = int(chosen.size()), first = chosen[0] ? 0 : channels - 1;
  for (int width : widths)
    for (int gap : {0, 5}) {
      TestImage<Bits<T>> image(width, 3, channels, gap),
          values(int(std::count(chosen.begin(), chosen.end(), true)), 1, 1);
      TestImage<uint8_t> mask = randomMask(image.roi());
      Value value;
      if constexpr (std::is_pointer_v<Value>)
        value = reinterpret_cast<Value>(values.pixels);
      else
        value = std::bit_cast<T>(values.at(0, 0));
      T* pixels = reinterpret_cast<T*>(image.pixels) + first;
      if constexpr (sizeof...(Mask) > 0)
        ASSERT_EQ(Ok, set(value, pixels, image.step, image.roi(), mask.pixels, mask.step));
      else
        ASSERT_EQ(Ok, set(value, pixels, image.step, image.roi()));
      expectImage(image, [&](int x, int y) {
        const bool written = chosen[x % channels] && (sizeof...(Mask) == 0 || mask.at(x / channels, y));
        return written ? values.at(x % channels - first, 0) : image.was(x, y);
      });
    }
}

#define CHECK_SETS(type)                      \
  check(olmiSet_##type##_C1R, {1});           \
  check(olmiSet_##type##_C3R, {1, 1, 1});     \
  check(olmiSet_##type##_C4R, {1, 1, 1, 1});  \
  check(olmiSet_##type##_AC4R, {1, 1, 1, 0}); \
  check(olmiSet_##type##_C3CR, {0, 0, 1});    \
  check(olmiSet_##type##_C4CR, {0, 0, 0, 1}); \
  check(olmiSet_##type##_C1MR, {1});          \
  check(olmiSet_##type##_C3MR, {1, 1, 1});    \
  check(olmiSet_##type##_C4MR, {1, 1, 1, 1}); \
  check(olmiSet_##type##_AC4MR, {1, 1, 1, 0})

TEST(Set, WritesTheChosenPixelsAndChannelsOnly) {
  CHECK_SETS(8u);
  CHECK_SETS(16u);
  CHECK_SETS(16s);
  CHECK_SETS(32s);
  CHECK_SETS(32f);
}

TEST(Set, ChecksPointersThenSizeAndNoSteps) {
  uint8_t image[16] = {}, value[4] = {1, 2, 3, 4}, mask[4] = {1, 1, 1, 1};
  // The empty size in the null pointer calls would be an error too, so they show which check comes
  // first.
  EXPECT_EQ(ErrNullPointer, olmiSet_8u_C1R(1, nullptr, 4, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiSet_8u_C3R(nullptr, image, 4, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiSet_8u_AC4MR(value, image, 4, {0, 1}, nullptr, 4));
  EXPECT_EQ(ErrSize, olmiSet_8u_C1R(1, image, 4, {0, 1}));
  EXPECT_EQ(ErrSize, olmiSet_8u_C4MR(value, image, 4, {1, -1}, mask, 4));
  EXPECT_EQ(0, image[0]);
  // Bottom-up, and all rows in one place.
  EXPECT_EQ(Ok, olmiSet_8u_C1R(7, image + 8, -8, {2, 2}));
  EXPECT_EQ(Ok, olmiSet_8u_C1R(9, image + 15, 0, {1, 3}));
  // The escapes are octal, so \11 is the 9 written three times at byte 15. The 7s stand at bytes 8
  // and 9 for the first row and, 8 bytes lower, at 0 and 1 for the second.
  EXPECT_EQ(0, std::memcmp(image, "\7\7\0\0\0\0\0\0\7\7\0\0\0\0\0\11", 16));
}

TEST(Set, TakesTheValueFromTheImageItself) {
  uint8_t image[300];
  for (int i = 0; i < 300; i++) image[i] = uint8_t(i);
  // The value's own bytes are overwritten: byte 31 becomes 32, as 31 % 3 is 1. The value must
  // therefore be read before that happens.
  EXPECT_EQ(Ok, olmiSet_8u_C3R(image + 31, image, 300, {100, 1}));
  for (int i = 0; i < 300; i++) ASSERT_EQ(31 + i % 3, image[i]);
}

TEST(Set, CountsBeyond32Bits) {
  // 70001 x 31000 is 2170031000, more than a signed 32-bit count holds. With a step of 0 the rows
  // share the memory of one.
  TestImage<uint8_t> image(70001, 1, 1);
  EXPECT_EQ(Ok, olmiSet_8u_C1R(5, image.pixels, 0, {70001, 31000}));
  expectImage(image, [](int, int) { return 5; });
}

// Regions larger than any cache are written past it.
TEST(Fill, Streams) {
  int32_t cache = 0;
  ASSERT_EQ(0, olmGetMaxCacheSizeB(&cache));
  const uint8_t pixel[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  for (int width : {1001, 20}) {
    // Adding one row after the division makes the image larger than the cache. The image counts
    // bytes, while fillRegion counts pixels of 12 bytes.
    TestImage<uint8_t> image(width * 12, cache / (width * 12) + 1, 1, 1);
    fillRegion({image.pixels, image.step}, {width, image.height}, pixel, 12);
    expectImage(image, [&](int x, int) { return pixel[x % 12]; });
  }
}

}  // namespace olmi::test

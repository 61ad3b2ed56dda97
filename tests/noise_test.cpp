/*
 * Tests the functions that add uniform and Gaussian noise to images in place. The noise is one
 * stream that starts at the caller's seed, and a successful call writes its last state word back
 * there. Results are compared with fixed values, with a plain generator written out here, and
 * across channel layouts. The last tests cover saturation and the order of the argument checks.
 */
#include <olmi/arithmetic.h>

#include <cmath>

#include "tests/support.h"

namespace olmi::test {

template <class T>
using AddNoise = StatusCode (*)(T*, int, RoiSize, T, T, uint32_t*);

TEST(Noise, FollowsItsSeed) {
  struct Case {
    int width, height;
    std::vector<int> expected;
    uint32_t seed;
  };
  auto check = [](auto add, auto first, auto second, const Case& c) {
    std::vector<decltype(first)> image(4);
    // A 77 in the expected fourth element marks a channel that the call must leave alone, so the
    // image gets the same 77 beforehand.
    image[3] = c.expected[3] == 77 ? 77 : 0;
    uint32_t seed = 0;
    EXPECT_EQ(Ok, add(image.data(), c.height > 1 ? sizeof first : 64, {c.width, c.height}, first, second, &seed));
    EXPECT_EQ(c.expected, std::vector<int>(image.begin(), image.end()));
    EXPECT_EQ(c.seed, seed);
  };
  check(olmiAddRandUniform_8u_C1IR, uint8_t(0), uint8_t(255), {4, 1, {0, 33, 54, 103}, 3191461505});
  check(olmiAddRandUniform_8u_C1IR, uint8_t(0), uint8_t(255), {1, 4, {0, 33, 53, 102}, 3191461505});  // truncated
  check(olmiAddRandUniform_8u_AC4IR, uint8_t(0), uint8_t(255), {1, 1, {0, 33, 54, 77}, 89601511});
  check(olmiAddRandUniform_16s_C1IR, int16_t(-100), int16_t(100), {2, 1, {-100, -74, 0, 0}, 3281063035});
  check(olmiAddRandGauss_16s_C1IR, int16_t(0), int16_t(100), {4, 1, {-133, -44, -78, 129}, 3101859976});
  // Gaussian values come in pairs: three colours use up two pairs, so the seed ends where four
  // values leave it, and the spare 129 is dropped.
  check(olmiAddRandGauss_16s_AC4IR, int16_t(0), int16_t(100), {1, 1, {-133, -44, -78, 77}, 3101859976});
}

// The generator and the polar method one value at a time, over a stretch that no shortcut of the library survives.
TEST(Noise, IsTheSequenceOfItsDefinition) {
  const int count = 1000000;
  for (uint32_t start : {0u, 12345u, 0xffffffffu}) {
    const auto successor = [](uint32_t word) { return 69069 * word + 1013904243; };
    uint32_t z[] = {start, successor(start), successor(successor(start))}, borrow = 1, other = 1131199209;
    const auto next = [&] {
      const uint32_t difference = z[1] - z[2] - borrow;
      // The top bit of the wrapped difference serves as the borrow, and taking 18 off then amounts
      // to adding 2^32 - 18: -5 wraps to 4294967291 and becomes 4294967273.
      borrow = difference >> 31;
      z[2] = z[1], z[1] = z[0], z[0] = difference - 18 * borrow;
      other = successor(other);
      return int32_t(z[0] + other);
    };
    std::vector<float> image(count), expected(count);
    // With bounds of -0.5 and 0.5 the noise is the word itself times about 2^-32, so the
    // comparison can be exact.
    for (float& value : expected) value = float(next() * 2.3283064365387e-10);
    uint32_t seed = start;
    EXPECT_EQ(Ok, olmiAddRandUniform_32f_C1IR(image.data(), 4 * count, {count, 1}, -0.5f, 0.5f, &seed));
    EXPECT_EQ(z[0], seed);
    EXPECT_TRUE(expected == image);

    // The generator starts over, since the uniform run has moved the words that next holds by
    // reference.
    z[0] = start, z[1] = successor(start), z[2] = successor(z[1]), borrow = 1, other = 1131199209;
    for (int i = 0; i < count;) {
      const double x = next() * 4.656612873077e-10, y = next() * 4.656612873077e-10, square = std::fma(y, y, x * x);
      // Pairs outside the unit circle are dropped, as is the origin, where the logarithm is not
      // finite. A single different rejection would shift the rest of the stream.
      if (square >= 1 || square == 0) continue;
      const double factor = std::sqrt(-2 * std::log(square) / square);
      expected[i++] = float(factor * x), expected[i++] = float(factor * y);
    }
    std::fill(image.begin(), image.end(), 0.0f), seed = start;
    EXPECT_EQ(Ok, olmiAddRandGauss_32f_C1IR(image.data(), 4 * count, {count, 1}, 0, 1, &seed));
    EXPECT_EQ(z[0], seed);
    for (int i = 0; i < count; i++) ASSERT_NEAR(expected[i], image[i], 1e-6) << i;
  }
}

// One stream runs over channels, pixels and rows: the same elements in one long row take the same noise.
template <class T>
static void checkLayouts(std::vector<AddNoise<T>> layouts, T first, T second) {
  for (int width : {2, 5, 16, 65, 130})
    for (int layout = 0; layout < 4; layout++) {
      // Here coloured counts the elements of a pixel that take noise: 3 of 4 in the last layout,
      // whose fourth stays as it was.
      const int channels = layout == 0 ? 1 : layout == 1 ? 3 : 4, coloured = layout == 3 ? 3 : channels;
      const int height = 3, count = width * coloured * height;
      TestImage<T> image(width, height, channels), row(count, 1, 1);
      // The position in the long row, with the untouched channel left out: at width 5 in the last
      // layout, x = 6 and y = 1 give 15 + 3 + 2 = 20.
      auto index = [&](int x, int y) { return y * width * coloured + x / channels * coloured + x % channels; };
      for (int y = 0; y < height; y++)
        for (int x = 0; x < width * channels; x++)
          if (x % channels < coloured) row.set(index(x, y), 0, image.at(x, y));
      uint32_t seed = 12345, rowSeed = 12345;
      EXPECT_EQ(Ok, layouts[layout](image.pixels, image.step, image.roi(), first, second, &seed));
      EXPECT_EQ(Ok, layouts[0](row.pixels, row.step, row.roi(), first, second, &rowSeed));
      EXPECT_EQ(rowSeed, seed);
      expectImage(image,
                  [&](int x, int y) { return x % channels < coloured ? row.at(index(x, y), 0) : image.was(x, y); });
    }
}

// The order must be that of the layout numbers in checkLayouts, which also uses the first entry
// for the long row.
#define LAYOUTS(name, type) \
  { olmi##name##_##type##_C1IR, olmi##name##_##type##_C3IR, olmi##name##_##type##_C4IR, olmi##name##_##type##_AC4IR }

TEST(Noise, IsOneStreamInEveryLayout) {
  checkLayouts<uint8_t>(LAYOUTS(AddRandUniform, 8u), 3, 200);
  checkLayouts<uint16_t>(LAYOUTS(AddRandUniform, 16u), 3, 60000);
  checkLayouts<int16_t>(LAYOUTS(AddRandUniform, 16s), -30000, 3000);
  checkLayouts<float>(LAYOUTS(AddRandUniform, 32f), -0.5, 1000);
  checkLayouts<uint8_t>(LAYOUTS(AddRandGauss, 8u), 3, 100);
  checkLayouts<uint16_t>(LAYOUTS(AddRandGauss, 16u), 3, 30000);
  checkLayouts<int16_t>(LAYOUTS(AddRandGauss, 16s), -3, 30000);
  checkLayouts<float>(LAYOUTS(AddRandGauss, 32f), -3, 0.5);
}

TEST(Noise, IsLimitedToTheType) {
  std::vector<int16_t> image(100, 32000);
  uint32_t seed = 7;
  // Equal bounds make the noise a constant: 32000 + 5000 stops at 32767, and a deviation of 0 then
  // gives 32767 - 7 = 32760.
  EXPECT_EQ(Ok, olmiAddRandUniform_16s_C1IR(image.data(), 200, {100, 1}, 5000, 5000, &seed));
  EXPECT_EQ(std::vector<int16_t>(100, 32767), image);
  EXPECT_EQ(Ok, olmiAddRandGauss_16s_C1IR(image.data(), 200, {100, 1}, -7, 0, &seed));
  EXPECT_EQ(std::vector<int16_t>(100, 32760), image);
}

TEST(Noise, ChecksItsArguments) {
  uint8_t pixel[4] = {};
  uint32_t seed = 7;
  for (AddNoise<uint8_t> add : {olmiAddRandUniform_8u_C1IR, olmiAddRandGauss_8u_AC4IR}) {
    EXPECT_EQ(ErrNullPointer, add(nullptr, 0, {0, 0}, 1, 2, &seed));
    EXPECT_EQ(ErrNullPointer, add(pixel, 0, {0, 0}, 1, 2, nullptr));
    EXPECT_EQ(ErrSize, add(pixel, 0, {1, 0}, 1, 2, &seed));
    EXPECT_EQ(ErrStep, add(pixel, 0, {1, 1}, 1, 2, &seed));
  }
  // In these forms a width of 0 is reported before a null pointer, but a height of 0 after it; the
  // forms above look at the pointers first.
  for (AddNoise<uint8_t> add : {olmiAddRandUniform_8u_C3IR, olmiAddRandGauss_8u_C4IR}) {
    EXPECT_EQ(ErrSize, add(nullptr, 0, {0, 1}, 1, 2, &seed));
    EXPECT_EQ(ErrNullPointer, add(nullptr, 0, {1, 0}, 1, 2, &seed));
  }
  EXPECT_EQ(7u, seed);
}

}  // namespace olmi::test

/*
 * Checks the 8 by 8 cosine transforms and the functions around them in several ways. fingerprint
 * reduces the output for a fixed series of random blocks to one number, which pins the results to
 * the last bit. Other tests compare with the mathematical definition, with blocks whose answer is
 * known, and with the plain transforms, which serve as the reference for the variants on sparse
 * blocks and on images. The last ones cover the zigzag order and the argument checks.
 */
#include <olmi/frequency.h>

#include <cmath>

#include "tests/support.h"

namespace olmi::test {
namespace {

// Function types from one block to another and, below, within a single block.
template <class T>
using OfBlocks = StatusCode (*)(const T*, T*);
template <class T>
using InPlace = StatusCode (*)(T*);

// What is written of blocks of random numbers, as one number. In place the same must come out, and the rest stay.
template <class T>
uint64_t fingerprint(OfBlocks<T> f, InPlace<T> inPlace, int results, int range) {
  // The standard fixes the sequence of mt19937 for a given seed, so the stored numbers hold
  // everywhere. Changing the seed, the number of blocks or the order of draws would invalidate
  // them all.
  std::mt19937 numbers(1);
  uint64_t sum = 0;
  for (int i = 0; i < 1000; i++) {
    // dst has one element more than a block, so that a write just past the results shows even when
    // all 64 are written.
    T src[64], dst[65], same[64];
    // Values run from -range to range - 1; a range of 32768 covers all of int16_t.
    for (T& v : src) v = T(int(numbers() % (2 * range)) - range);
    std::fill(dst, dst + 65, T(77));
    std::copy(src, src + 64, same);
    EXPECT_EQ(Ok, f(src, dst));
    EXPECT_EQ(Ok, inPlace(same));
    EXPECT_EQ(T(77), dst[results]);
    // The inverses to 2 by 2 or 4 by 4 samples write only 4 or 16 elements. In place, the elements
    // after those must still be the input.
    EXPECT_TRUE(std::equal(dst, dst + results, same) && std::equal(src + results, src + 64, same + results));
    for (int k = 0; k < results; k++) {
      Bits<T> bits;
      std::memcpy(&bits, dst + k, sizeof bits);
      // Mixes in each value before the next, so a change of order shows as well as a change of
      // value. The product wraps at 64 bits.
      sum = (sum ^ bits) * 0x100000001b3;
    }
  }
  return sum;
}

// The results are defined to the bit, also where sums reach the limits. These numbers come from a plain loop for each
// step of the definitions.
TEST(DctBlocks, ResultsAreExact) {
  EXPECT_EQ(0x631a9b66f2298c52, fingerprint(olmiDCT8x8Fwd_32f_C1, olmiDCT8x8Fwd_32f_C1I, 64, 300));
  EXPECT_EQ(0xdfcdde6ba520ad26, fingerprint(olmiDCT8x8Inv_32f_C1, olmiDCT8x8Inv_32f_C1I, 64, 300));
  struct {
    OfBlocks<int16_t> f;
    InPlace<int16_t> inPlace;
    int results;
    // usual is for inputs from -256 to 255 and any for the full range of 16 bits, where sums
    // saturate.
    uint64_t usual, any;
  } cases[] = {{olmiDCT8x8Fwd_16s_C1, olmiDCT8x8Fwd_16s_C1I, 64, 0x6af29bc53e5f1c20, 0x60f31c132b622fcd},
               {olmiDCT8x8Inv_16s_C1, olmiDCT8x8Inv_16s_C1I, 64, 0x7febb6617560a465, 0xd76fd1ecff29df68},
               {olmiDCT8x8Inv_A10_16s_C1, olmiDCT8x8Inv_A10_16s_C1I, 64, 0x24e07cb30bdda55e, 0xc65f0d3d4c04f1ca},
               {olmiDCT8x8Inv_2x2_16s_C1, olmiDCT8x8Inv_2x2_16s_C1I, 64, 0x0d178a317cde3004, 0x7742f25da1ee801a},
               {olmiDCT8x8Inv_4x4_16s_C1, olmiDCT8x8Inv_4x4_16s_C1I, 64, 0xdaa8bf0961566fc9, 0xc1c9273026324618},
               {olmiDCT8x8To2x2Inv_16s_C1, olmiDCT8x8To2x2Inv_16s_C1I, 4, 0x33f3d7b3b692bb44, 0x63033b4ef775d028},
               {olmiDCT8x8To4x4Inv_16s_C1, olmiDCT8x8To4x4Inv_16s_C1I, 16, 0x67112a5419fa6d31, 0xfc77e43178a6d23b}};
  for (const auto& c : cases) {
    EXPECT_EQ(c.usual, fingerprint(c.f, c.inPlace, c.results, 256));
    EXPECT_EQ(c.any, fingerprint(c.f, c.inPlace, c.results, 32768));
  }
}

// And they are cosine transforms.
TEST(DctBlocks, CoefficientsAreThoseOfTheDefinition) {
  double wave[8][8];
  // Row u is the cosine of frequency u, scaled so that its squares add up to 1: the factor is the
  // root of 1/8 for the constant row and 1/2 for the others.
  for (int u = 0; u < 8; u++)
    for (int x = 0; x < 8; x++) wave[u][x] = std::cos((2 * x + 1) * u * M_PI / 16) * std::sqrt(u ? 0.25 : 0.125);
  for (int i = 0; i < 100; i++) {
    int16_t samples[64], words[64], back[64];
    float reals[64], coefficients[64];
    for (int k = 0; k < 64; k++) reals[k] = samples[k] = int16_t(random()() % 512) - 256;
    olmiDCT8x8Fwd_16s_C1(samples, words), olmiDCT8x8Inv_16s_C1(words, back);
    olmiDCT8x8Fwd_32f_C1(reals, coefficients);
    for (int k = 0; k < 64; k++) {
      double want = 0;
      // k / 8 is the vertical frequency and k % 8 the horizontal one, just as j gives the row and
      // column of the sample.
      for (int j = 0; j < 64; j++) want += samples[j] * wave[k / 8][j / 8] * wave[k % 8][j % 8];
      ASSERT_NEAR(want, coefficients[k], 1e-3);
      // The integer transform may be off by 1 in a coefficient, and by 2 in a sample after going
      // forward and back.
      ASSERT_NEAR(want, words[k], 1);
      ASSERT_NEAR(samples[k], back[k], 2);
    }
    olmiDCT8x8Inv_32f_C1I(coefficients);
    for (int k = 0; k < 64; k++) ASSERT_NEAR(samples[k], coefficients[k], 1e-3);
  }
}

TEST(DctBlocks, FlatBlocks) {
  int16_t block[64], result[64];
  float reals[64];
  const auto allAre = [&](int value, int count = 64) {
    return std::all_of(result, result + count, [=](int16_t v) { return v == value; });
  };
  // A flat block has only its first coefficient: 64 equal samples times 1/8 make 8 * value, and
  // all others must be exactly zero.
  for (int value = -256; value <= 256; value++) {  // 256 and above needs a bit more than the sums have
    SCOPED_TRACE(value);
    std::fill(block, block + 64, value), std::fill(reals, reals + 64, value);
    olmiDCT8x8Fwd_16s_C1I(block), olmiDCT8x8Fwd_32f_C1I(reals);
    for (int i = 0; i < 64; i++) ASSERT_TRUE(block[i] == (i ? 0 : 8 * value) && reals[i] == block[i]) << i;
    for (auto f : {olmiDCT8x8Inv_16s_C1, olmiDCT8x8Inv_A10_16s_C1, olmiDCT8x8Inv_2x2_16s_C1, olmiDCT8x8Inv_4x4_16s_C1})
      ASSERT_TRUE(f(block, result) == Ok && allAre(value));
    olmiDCT8x8To4x4Inv_16s_C1(block, result);
    ASSERT_TRUE(allAre(value, 16));
    olmiDCT8x8To2x2Inv_16s_C1(block, result);
    // This inverse stops at 255, so the value 256 comes back as 255 here, while the others return
    // it unchanged.
    ASSERT_TRUE(allAre(std::min(value, 255), 4));
  }
  // 8000 / 8 is 1000. The plain inverse limits that to 511, and the A10 one keeps it.
  block[0] = 8000;
  EXPECT_TRUE(olmiDCT8x8Inv_16s_C1(block, result) == Ok && allAre(511));
  EXPECT_TRUE(olmiDCT8x8Inv_A10_16s_C1(block, result) == Ok && allAre(1000));
}

TEST(DctBlocks, SparseBlocks) {
  int16_t block[64], sparse[64], want[64], got[64];
  for (int count : {2, 4}) {
    for (int i = 0; i < 64; i++) {
      block[i] = int16_t(random()() % 600) - 300;
      // Keeps only the top left corner of count by count coefficients. The short inverses get the
      // full block and must still agree with the plain one on the sparse block, which shows that
      // they ignore the rest.
      sparse[i] = i / 8 < count && i % 8 < count ? block[i] : 0;
    }
    olmiDCT8x8Inv_16s_C1(sparse, want);
    (count == 2 ? olmiDCT8x8Inv_2x2_16s_C1 : olmiDCT8x8Inv_4x4_16s_C1)(block, got);
    EXPECT_TRUE(std::equal(want, want + 64, got)) << count;
  }
}

TEST(DctBlocks, BlocksOfImages) {
  TestImage<uint8_t> bytes(8, 8, 1, 5), restored(8, 8, 1, 3);
  TestImage<int16_t> words(8, 8, 1, 7);  // rows at odd addresses
  int16_t samples[64], want[64], got[64];
  const auto expectSame = [&] { EXPECT_TRUE(std::equal(want, want + 64, got)); };
  for (int shift : {0, -128}) {
    // Both forms of the input hold the same shifted samples, so one reference serves all the
    // functions below.
    for (int i = 0; i < 64; i++)
      samples[i] = int16_t(bytes.at(i % 8, i / 8) + shift), words.set(i % 8, i / 8, samples[i]);
    olmiDCT8x8Fwd_16s_C1(samples, want);
    EXPECT_EQ(Ok, olmiDCT8x8FwdLS_8u16s_C1R(bytes.pixels, bytes.step, got, shift));
    expectSame();
    EXPECT_EQ(Ok, olmiDCT8x8Fwd_16s_C1R(words.pixels, words.step, got));
    expectSame();
    // The last function takes no shift, so it can only match in the first round.
    if (shift) break;
    EXPECT_EQ(Ok, olmiDCT8x8Fwd_8u16s_C1R(bytes.pixels, bytes.step, got));
    expectSame();
  }

  for (int16_t& v : want) v = int16_t(random()() % 800) - 400;
  olmiDCT8x8Inv_16s_C1(want, samples);
  EXPECT_EQ(Ok, olmiDCT8x8Inv_16s_C1R(want, words.pixels, words.step));
  expectImage(words, [&](int x, int y) { return samples[8 * y + x]; });
  EXPECT_EQ(Ok, olmiDCT8x8Inv_16s8u_C1R(want, restored.pixels, restored.step));
  // Unlike the 16-bit result, bytes are limited to 0 and 255.
  expectImage(restored, [&](int x, int y) { return uint8_t(std::clamp<int>(samples[8 * y + x], 0, 255)); });
  // The shift wraps at 16 bits. Of crossed bounds the upper one holds.
  const int cases[][3] = {{128, 0, 255}, {128, 50, 200}, {0, 200, 100}, {32767, 0, 255}};
  for (auto [shift, low, high] : cases) {
    EXPECT_EQ(Ok, olmiDCT8x8InvLSClip_16s8u_C1R(want, restored.pixels, restored.step, shift, low, high));
    expectImage(restored, [&, shift = shift, low = low, high = high](int x, int y) {
      return uint8_t(std::min(std::max<int>(int16_t(samples[8 * y + x] + shift), low), high));
    });
  }
}

TEST(DctBlocks, Zigzag) {
  int16_t block[64], order[64], back[64];
  // Each element holds its own index, so the reordered block lists where its elements came from:
  // order[3] is 16, the start of the third row.
  for (int i = 0; i < 64; i++) block[i] = int16_t(i);
  EXPECT_EQ(Ok, olmiZigzagFwd8x8_16s_C1(block, order));
  const int16_t first[] = {0, 1, 8, 16, 9, 2, 3, 10, 17, 24, 32}, last[] = {47, 55, 62, 63};
  EXPECT_TRUE(std::equal(first, std::end(first), order) && std::equal(last, std::end(last), order + 60));
  EXPECT_EQ(Ok, olmiZigzagInv8x8_16s_C1(order, back));
  EXPECT_TRUE(std::equal(block, block + 64, back));
}

TEST(DctBlocks, Errors) {
  int16_t block[64] = {};
  uint8_t bytes[64] = {};
  EXPECT_EQ(ErrNullPointer, olmiDCT8x8Fwd_32f_C1(nullptr, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiDCT8x8Inv_16s_C1I(nullptr));
  EXPECT_EQ(ErrNullPointer, olmiZigzagInv8x8_16s_C1(block, nullptr));
  // The step of 0 is wrong too, but the null pointer is reported first.
  EXPECT_EQ(ErrNullPointer, olmiDCT8x8Fwd_8u16s_C1R(bytes, 0, nullptr));
  EXPECT_EQ(ErrStep, olmiDCT8x8FwdLS_8u16s_C1R(bytes, 0, block, 0));
  // A negative step is refused even though it is large enough in size for a row of 8 bytes.
  EXPECT_EQ(ErrStep, olmiDCT8x8InvLSClip_16s8u_C1R(block, bytes, -16, 0, 0, 255));
}

}  // namespace
}  // namespace olmi::test

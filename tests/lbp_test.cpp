/*
 * Checks local binary patterns and the comparison of pattern images against plain loops over the
 * pixels. checkPatterns takes the ring of samples as data, so one model covers all ring shapes,
 * bit orders and pixel types, and checkComparison does the same for differing bits in a 5 x 5
 * neighbourhood. Both read their expected pixels from a Region whose border comes from
 * replicated().
 */
#include <olmi/features.h>

#include <bit>

#include "tests/region.h"

namespace olmi::test {

constexpr int someSides[] = {0, BorderInMem, BorderConst | BorderInMemTop | BorderInMemLeft,
                             0x100 | BorderInMemBottom | BorderInMemRight};
constexpr RoiSize sizes[] = {{1, 1}, {3, 2}, {2, 5}, {17, 4}, {64, 3}, {131, 9}};

// Keeps the sides that lie in memory and replicates the others. That is what the functions are
// expected to do even when border says BorderConst or has 0x100 set.
uint32_t replicated(int border) { return (border & BorderInMem) | BorderReplicate; }

// Samples as x, y, clockwise from the top left.
using Ring = std::vector<std::pair<int, int>>;

template <class T, class D>
void checkPatterns(StatusCode (*find)(const T*, int, D*, int, RoiSize, int, int), const Ring& ring) {
  const int count = int(ring.size());
  for (const int border : someSides)
    for (const RoiSize& size : sizes)
      for (const int mode : {0, 1, 2, 3, 6, -1}) {
        Region<T> src(size, 1, replicated(border), 2);
        for (int y = 0; y < src.image.height; y++)  // few values, so that some are equal
          for (int x = 0; x < src.image.width; x++) src.image.set(x, y, T(random()() % 4));
        src.image.remember();
        TestImage<D> dst(size.width, size.height, 1);
        EXPECT_EQ(Ok, find(src.first, src.image.step, dst.pixels, dst.step, size, mode, border));
        expectImage(dst, [&](int x, int y) {
          int code = 0;
          for (int k = 0; k < count; k++) {
            // The bit for sample k in modes 0 to 3: with 8 samples, k = 1 goes to bit 7, 1, 6 or
            // 2. Only the two low bits of the mode count, so 6 acts as 2 and -1 as 3.
            const int places[] = {(count - k) % count, k, count - 1 - k, (k + 1) % count};
            code |= (src.at(x + ring[k].first, y + ring[k].second, 0) >= src.at(x, y, 0)) << places[mode & 3];
          }
          return D(code);
        });
      }
}

TEST(LBPImageMode, HasABitForEachSample) {
  const Ring near{{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};
  const Ring far{{-1, -1}, {0, -2}, {1, -1}, {2, 0}, {1, 1}, {0, 2}, {-1, 1}, {-2, 0}};
  const Ring fine{{-2, -1}, {-1, -1}, {-1, -2}, {0, -2}, {1, -2}, {1, -1}, {2, -1}, {2, 0},
                  {2, 1},   {1, 1},   {1, 2},   {0, 2},  {-1, 2}, {-1, 1}, {-2, 1}, {-2, 0}};
  checkPatterns(olmiLBPImageMode3x3_8u_C1R, near);
  checkPatterns(olmiLBPImageMode3x3_32f8u_C1R, near);
  checkPatterns(olmiLBPImageMode5x5_8u_C1R, far);
  checkPatterns(olmiLBPImageMode5x5_32f8u_C1R, far);
  checkPatterns(olmiLBPImageMode5x5_8u16u_C1R, fine);
  checkPatterns(olmiLBPImageMode5x5_32f16u_C1R, fine);
}

TEST(LBPImageMode, ComparesOddReals) {
  const float inf = INFINITY;
  // A sample that equals the pixel sets its bit, even at infinity, while NAN on either side
  // compares false and leaves all bits 0.
  for (const auto& [pixel, sample, code] :
       {std::tuple(inf, inf, 255), {NAN, 1.0f, 0}, {1.0f, NAN, 0}, {-inf, 1.0f, 255}}) {
    float image[3 * 80];
    std::fill_n(image, 3 * 80, sample);
    uint8_t codes[78];
    // Each call sees one odd pixel, at a different place in the row, with its eight neighbours in
    // memory; the pixel is restored before the next.
    for (int x = 1; x < 79; x++) {
      image[80 + x] = pixel;
      EXPECT_EQ(Ok, olmiLBPImageMode3x3_32f8u_C1R(image + 80 + x, 320, codes, 78, {1, 1}, 0, BorderInMem));
      EXPECT_EQ(code, codes[0]);
      image[80 + x] = sample;
    }
  }
}

template <class T>
void checkComparison(StatusCode (*compare)(const T*, int, const T*, int, T*, int, RoiSize, int, int)) {
  for (const int border : someSides)
    for (const RoiSize& size : {RoiSize{1, 1}, {3, 2}, {17, 9}, {520, 2}})
      for (const int shift : {0, -3, 20, INT32_MAX, INT32_MIN}) {
        // A shift beyond the width is expected to act like the width itself: 20 on 17 columns
        // counts as 17. Clamping first also keeps INT32_MIN away from std::abs, where it would
        // overflow.
        const int columns = std::clamp(shift, -size.width, size.width);
        Region<T> a(size, 1, replicated(border), 2), b(size, 1, replicated(border), 2 + std::abs(columns));
        TestImage<T> dst(size.width, size.height, 1);
        EXPECT_EQ(Ok, compare(a.first, a.image.step, b.first, b.image.step, dst.pixels, dst.step, size, shift, border));
        expectImage(dst, [&](int x, int y) {
          // Only the second image is shifted. The sum fits into T, as 25 pixels of 8 bits differ
          // in 200 bits at most.
          int sum = 0;
          for (int j = y - 2; j <= y + 2; j++)
            for (int i = x - 2; i <= x + 2; i++)
              sum += std::popcount(unsigned(a.at(i, j, 0)) ^ unsigned(b.at(i + columns, j, 0)));
          return T(sum);
        });
      }
}

TEST(LBPImageHorizCorr, CountsDifferingBits) {
  checkComparison(olmiLBPImageHorizCorr_8u_C1R);
  checkComparison(olmiLBPImageHorizCorr_16u_C1R);
}

TEST(LBPImage, ChecksItsArguments) {
  uint8_t a[1] = {}, b[1];
  // Null pointers are reported before an empty roi, whichever of its sides is 0.
  EXPECT_EQ(ErrNullPointer, olmiLBPImageMode3x3_8u_C1R(a, 1, nullptr, 1, {0, 1}, 0, 0));
  EXPECT_EQ(ErrSize, olmiLBPImageMode3x3_8u_C1R(a, 1, b, 1, {0, 1}, 0, 0));
  EXPECT_EQ(ErrNullPointer, olmiLBPImageHorizCorr_8u_C1R(a, 1, nullptr, 1, b, 1, {1, 0}, 0, 0));
  EXPECT_EQ(ErrSize, olmiLBPImageHorizCorr_8u_C1R(a, 1, a, 1, b, 1, {1, 0}, 0, 0));
}

}  // namespace olmi::test

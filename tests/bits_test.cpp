// Images of one bit a pixel.
#include <olmi/convert.h>

#include <cmath>

#include "tests/support.h"

namespace olmi::test {

template <class T>
void checkBinToGray(StatusCode (*function)(const uint8_t*, int, int, T*, int, RoiSize, T, T), T value0, T value1) {
  for (int width : widths)
    for (int offset : {0, 1, 7, 8, 11}) {
      // Only the offset modulo 8 counts, and whole bytes are not skipped: 11 starts at bit 3 of
      // the first byte, like 3.
      const int skipped = offset % 8;
      TestImage<uint8_t> src((skipped + width + 7) / 8, 3, 1);
      TestImage<T> dst(width, 3, 1);
      ASSERT_EQ(Ok, function(src.pixels, src.step, offset, dst.pixels, dst.step, dst.roi(), value0, value1));
      // Bits count from the lowest up: with 3 skipped, pixel 5 is bit 0 of byte 1.
      expectImage(
          dst, [&](int x, int y) { return src.at((skipped + x) / 8, y) >> (skipped + x) % 8 & 1 ? value1 : value0; });
    }
}

TEST(BinToGray, GivesEveryBitItsValue) {
  checkBinToGray<uint8_t>(olmiBinToGray_1u8u_C1R, 10, 200);
  checkBinToGray<uint16_t>(olmiBinToGray_1u16u_C1R, 60000, 3);
  checkBinToGray<int16_t>(olmiBinToGray_1u16s_C1R, -5, 5);
  checkBinToGray<float>(olmiBinToGray_1u32f_C1R, NAN, 0.5f);
}

template <class T>
void checkGrayToBin(StatusCode (*function)(const T*, int, uint8_t*, int, int, RoiSize, T), T threshold) {
  for (int width : widths)
    for (int offset : {0, 1, 7, 8, 11}) {
      const int skipped = offset % 8;
      TestImage<T> src(width, 3, 1);
      TestImage<uint8_t> dst((skipped + width + 7) / 8, 3, 1);
      // Puts one pixel exactly on the threshold, where the bit must be 0 because the comparison is
      // strict.
      src.set(width / 2, 1, threshold);
      ASSERT_EQ(Ok, function(src.pixels, src.step, dst.pixels, dst.step, offset, src.roi(), threshold));
      expectImage(dst, [&](int byte, int y) {
        // Starts from the old byte, as bits before the first pixel and after the last must stay.
        // With offset 3 the low three bits of byte 0 give a negative x and are kept.
        uint8_t want = dst.was(byte, y);
        for (int bit = 0; bit < 8; bit++) {
          const int x = byte * 8 + bit - skipped;
          if (x >= 0 && x < width) want = uint8_t((want & ~(1 << bit)) | (src.at(x, y) > threshold) << bit);
        }
        return want;
      });
    }
}

TEST(GrayToBin, SetsTheBitsOfPixelsAboveTheThreshold) {
  checkGrayToBin<uint8_t>(olmiGrayToBin_8u1u_C1R, 100);
  checkGrayToBin<uint16_t>(olmiGrayToBin_16u1u_C1R, 40000);
  checkGrayToBin<int16_t>(olmiGrayToBin_16s1u_C1R, -1);
  checkGrayToBin<float>(olmiGrayToBin_32f1u_C1R, -0.5f);
  // No value is greater than NaN, so all pixels give 0.
  checkGrayToBin<float>(olmiGrayToBin_32f1u_C1R, NAN);
}

TEST(GrayToBin, ChecksTheOffsetLast) {
  uint8_t a[2] = {}, b[2] = {};
  EXPECT_EQ(ErrNullPointer, olmiGrayToBin_8u1u_C1R(a, 0, nullptr, 0, -1, {0, 1}, 0));
  EXPECT_EQ(ErrSize, olmiGrayToBin_8u1u_C1R(a, 0, b, 0, 0, {0, 1}, 0));
  EXPECT_EQ(ErrStep, olmiGrayToBin_8u1u_C1R(a, 2, b, 0, -1, {1, 1}, 0));
  // The offset of -1 is reported, as ErrSize, only now that pointers, size and steps are in order.
  EXPECT_EQ(ErrSize, olmiGrayToBin_8u1u_C1R(a, 2, b, 2, -1, {1, 1}, 0));
  EXPECT_EQ(ErrStep, olmiBinToGray_1u8u_C1R(a, 0, -1, b, 2, {1, 1}, 0, 1));
  EXPECT_EQ(ErrSize, olmiBinToGray_1u8u_C1R(a, 2, -1, b, 2, {1, 1}, 0, 1));
}

}  // namespace olmi::test

// Mirror and Transpose.
#include <olmi/copy.h>

#include "tests/support.h"

namespace olmi::test {

template <class T>
using Flip = StatusCode (*)(const T*, int, T*, int, RoiSize, int);
template <class T>
using FlipInPlace = StatusCode (*)(T*, int, RoiSize, int);

// Flips one image into another and then a second image in place, and compares both by the same
// rule. The pixels are kept as Bits<T> and cast to T only for the calls, so the comparison is made
// on Bits<T>.
template <class T>
void checkMirror(Flip<T> mirror, FlipInPlace<T> inPlace, int channels, bool keepsAlpha, RoiSize size, int flip) {
  using Pixels = TestImage<Bits<T>>;
  Pixels src(size.width, size.height, channels), dst(size.width, size.height, channels, 0);
  Pixels image(size.width, size.height, channels, 3);
  // Gives the expected value at (x, y) of the result. It reads through was(), the pixel before the
  // call, because in place from and to are one image that has been overwritten by the time of the
  // comparison. Alpha must keep the destination's old value.
  auto flipped = [&](const Pixels& from, const Pixels& to) {
    return [&, flip](int x, int y) {
      const int channel = x % channels, column = x / channels;
      if (keepsAlpha && channel == 3) return to.was(x, y);
      // AxisHorizontal reverses the rows, AxisVertical the columns and AxisBoth both. With columns
      // reversed in a width of 5, column 1 comes from column 3.
      return from.was((flip == AxisHorizontal ? column : size.width - 1 - column) * channels + channel,
                      flip == AxisVertical ? y : size.height - 1 - y);
    };
  };
  ASSERT_EQ(Ok, mirror((const T*)src.pixels, src.step, (T*)dst.pixels, dst.step, size, flip));
  expectImage(dst, flipped(src, dst));
  ASSERT_EQ(Ok, inPlace((T*)image.pixels, image.step, size, flip));
  expectImage(image, flipped(image, image));
}

template <class T>
void checkMirror(Flip<T> mirror, FlipInPlace<T> inPlace, int channels, bool keepsAlpha) {
  for (int width : widths)
    for (int height : {1, 2, 5})
      for (int flip : {AxisHorizontal, AxisVertical, AxisBoth})
        checkMirror(mirror, inPlace, channels, keepsAlpha, {width, height}, flip);
}

#define CHECK_MIRROR(type)                                                  \
  checkMirror(olmiMirror_##type##_C1R, olmiMirror_##type##_C1IR, 1, false); \
  checkMirror(olmiMirror_##type##_C3R, olmiMirror_##type##_C3IR, 3, false); \
  checkMirror(olmiMirror_##type##_C4R, olmiMirror_##type##_C4IR, 4, false); \
  checkMirror(olmiMirror_##type##_AC4R, olmiMirror_##type##_AC4IR, 4, true)

TEST(Mirror, FlipsAboutTheAxes) {
  CHECK_MIRROR(8u);
  CHECK_MIRROR(16u);
  CHECK_MIRROR(16s);
  CHECK_MIRROR(32s);
  CHECK_MIRROR(32f);
}

TEST(Mirror, FlipsImagesBeyondTheCaches) {
  checkMirror(olmiMirror_8u_C1R, olmiMirror_8u_C1IR, 1, false, {4001, 2200}, AxisVertical);
  checkMirror(olmiMirror_16u_C3R, olmiMirror_16u_C3IR, 3, false, {1501, 1000}, AxisBoth);
}

// Source pixel (x, y) comes to (y, x), or for the other diagonal to the same place counted from the end.
template <class T, class F>
void checkTransposed(F transpose, int channels, RoiSize size, int gap, bool fromTheEnd = false) {
  TestImage<Bits<T>> src(size.width, size.height, channels, gap), dst(size.height, size.width, channels, gap);
  ASSERT_EQ(Ok, transpose((const T*)src.pixels, src.step, (T*)dst.pixels, dst.step));
  expectImage(dst, [&](int x, int y) {
    // y of the destination is a source column, and x / channels a source row. Counted from the
    // end, a 3 x 5 source puts its pixel (2, 4) at (0, 0).
    const int column = fromTheEnd ? size.width - 1 - y : y, row = x / channels;
    return src.at(column * channels + x % channels, fromTheEnd ? size.height - 1 - row : row);
  });
}

template <class T>
using Transpose = StatusCode (*)(const T*, int, T*, int, RoiSize);

template <class T>
void checkTranspose(Transpose<T> transpose, int channels, RoiSize size, int gap) {
  // The transposing functions take the size of the source, which is appended here to the images
  // that checkTransposed passes.
  checkTransposed<T>([&](auto... images) { return transpose(images..., size); }, channels, size, gap);
}

template <class T>
void checkTranspose(Transpose<T> transpose, StatusCode (*inPlace)(T*, int, RoiSize), int channels) {
  for (int width : {1, 3, 16, 17, 66})
    for (int height : {1, 2, 15, 64, 67, 150}) checkTranspose(transpose, channels, {width, height}, 3);
  // Only squares can be transposed in place. The expected values come from was(), since the call
  // overwrites its own source.
  for (int size : {1, 5, 64, 65, 130}) {
    TestImage<Bits<T>> image(size, size, channels);
    ASSERT_EQ(Ok, inPlace((T*)image.pixels, image.step, image.roi()));
    expectImage(image, [&](int x, int y) { return image.was(y * channels + x % channels, x / channels); });
  }
}

#define CHECK_TRANSPOSE(type)                                                 \
  checkTranspose(olmiTranspose_##type##_C1R, olmiTranspose_##type##_C1IR, 1); \
  checkTranspose(olmiTranspose_##type##_C3R, olmiTranspose_##type##_C3IR, 3); \
  checkTranspose(olmiTranspose_##type##_C4R, olmiTranspose_##type##_C4IR, 4)

TEST(Transpose, MakesColumnsOfRows) {
  CHECK_TRANSPOSE(8u);
  CHECK_TRANSPOSE(16u);
  CHECK_TRANSPOSE(16s);
  CHECK_TRANSPOSE(32s);
  CHECK_TRANSPOSE(32f);
}

TEST(Transpose, StreamsWholeLinesOfLargeImages) {
  // Each destination row is a whole number of 64-byte lines: 2560 bytes are 40 of them, 1728 * 3
  // are 81 and 1280 * 4 are 80.
  checkTranspose(olmiTranspose_8u_C1R, 1, {2050, 2560}, 0);
  checkTranspose(olmiTranspose_8u_C3R, 3, {1025, 1728}, 0);
  checkTranspose(olmiTranspose_32f_C1R, 1, {1027, 1280}, 0);
}

TEST(Mirror, FlipsAboutTheDiagonals) {
  for (int flip : {AxisDiagonal, AxisAntiDiagonal})
    for (RoiSize size : {RoiSize{1, 1}, {3, 5}, {70, 130}}) {
      auto check = [&]<class T>(Flip<T> mirror) {
        // The region is the destination's.
        auto flipped = [&](auto... images) { return mirror(images..., {size.height, size.width}, flip); };
        checkTransposed<T>(flipped, 1, size, 4, flip == AxisAntiDiagonal);
      };
      check(olmiMirror_8u_C1R);
      check(olmiMirror_16u_C1R);
      check(olmiMirror_16s_C1R);
      check(olmiMirror_32s_C1R);
      check(olmiMirror_32f_C1R);
    }
}

TEST(Mirror, ChecksItsArguments) {
  uint16_t a[64] = {}, b[64] = {};
  const RoiSize size{4, 4}, none{0, 4};
  // Each of these three calls also has the faults of the next ones, which fixes the order of the
  // checks: pointers, then size, then axis.
  EXPECT_EQ(ErrNullPointer, olmiMirror_16u_C1R(nullptr, 8, b, 8, none, 7));
  EXPECT_EQ(ErrSize, olmiMirror_16u_C1R(a, 8, b, 8, none, 7));
  EXPECT_EQ(ErrMirrorAxis, olmiMirror_16u_C1R(a, 8, b, 8, size, 7));
  // Diagonals are refused in place, and for C3 even with a single pixel.
  EXPECT_EQ(ErrMirrorAxis, olmiMirror_16u_C1IR(a, 8, size, AxisDiagonal));
  EXPECT_EQ(ErrMirrorAxis, olmiMirror_16u_C3R(a, 8, b, 8, {1, 1}, AxisDiagonal));
  // For this axis steps of 0 and -8 are no error.
  EXPECT_EQ(Ok, olmiMirror_16u_C1R(a, 0, b, -8, {4, 1}, AxisVertical));

  // The diagonals check the steps between the pointers and the size, so 7 and -8 fail although the
  // region is empty. An empty region is in turn reported before an overlap.
  EXPECT_EQ(ErrNullPointer, olmiMirror_16u_C1R(a, 0, nullptr, 8, none, AxisDiagonal));
  EXPECT_EQ(ErrStep, olmiMirror_16u_C1R(a, 7, b, 8, none, AxisDiagonal));
  EXPECT_EQ(ErrStep, olmiMirror_16u_C1R(a, 8, b, -8, none, AxisDiagonal));
  EXPECT_EQ(ErrSize, olmiMirror_16u_C1R(a, 8, a, 8, none, AxisDiagonal));

  // Regions of one image may stand side by side, but not touch.
  EXPECT_EQ(Ok, olmiMirror_16u_C1R(a, 16, a + 4, 16, size, AxisDiagonal));
  EXPECT_EQ(ErrNotSupported, olmiMirror_16u_C1R(a, 8, a, 8, size, AxisDiagonal));
  // a + 3 starts at byte 6 of a source row that is 8 bytes long, so one pixel of each row is
  // shared.
  EXPECT_EQ(ErrNotSupported, olmiMirror_16u_C1R(a, 16, a + 3, 16, size, AxisAntiDiagonal));
  // The source is 6 x 2 from row 2, column 2, and the destination 2 x 6 from row 0, column 3: they
  // share rows 2 and 3 of columns 3 and 4.
  EXPECT_EQ(ErrNotSupported, olmiMirror_16u_C1R(a + 16 + 2, 16, a + 3, 16, {2, 6}, AxisDiagonal));  // they cross
}

TEST(Transpose, ChecksItsArguments) {
  uint8_t a[64] = {0, 1, 2, 3, 4, 5, 6, 7, 8}, b[64] = {};
  EXPECT_EQ(ErrNullPointer, olmiTranspose_8u_C1R(a, 8, nullptr, 8, {0, 1}));
  EXPECT_EQ(ErrSize, olmiTranspose_8u_C1R(a, 8, b, 8, {1, 0}));
  // In place, whether by function or by passing one pointer twice, the image must be square.
  EXPECT_EQ(ErrSize, olmiTranspose_8u_C1IR(a, 8, {3, 4}));
  EXPECT_EQ(ErrSize, olmiTranspose_8u_C1R(a, 8, a, 8, {3, 4}));
  EXPECT_EQ(ErrSize, olmiTranspose_8u_C3R(a, 8, a, 8, {1, 2}));

  // One pointer twice is in place, with the step of the destination.
  EXPECT_EQ(Ok, olmiTranspose_8u_C1R(a, 99, a, 3, {3, 3}));
  const uint8_t transposed[] = {0, 3, 6, 1, 4, 7, 2, 5, 8};
  EXPECT_EQ(0, std::memcmp(transposed, a, 9));
  // A picture that is stored from its last row up.
  EXPECT_EQ(Ok, olmiTranspose_8u_C1R(a + 6, -3, b, 3, {3, 3}));
  // By now a holds the transposed rows, so from its last row up the source reads 2 5 8, 1 4 7, 0 3
  // 6, and its columns become these rows.
  const uint8_t turned[] = {2, 1, 0, 5, 4, 3, 8, 7, 6};
  EXPECT_EQ(0, std::memcmp(turned, b, 9));
}

}  // namespace olmi::test

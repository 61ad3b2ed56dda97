/*
 * Tests the functions that put a border around an image against a slow model of where each border
 * pixel comes from. source answers that for one coordinate, check runs a function on each frame in
 * the table and compares the result value by value with the model, and the macros spell out the
 * function names for the pixel types and layouts. The remaining tests pin down the order of the
 * argument checks, calls whose pointers coincide, and the reading of regions that lie partly or
 * wholly outside an image.
 */
#include "core/border.h"

#include <olmi/border.h>

#include <bit>
#include <climits>

#include "tests/support.h"

namespace olmi::test {

// Image size, then the border above, on the left, below and on the right.
struct Frame {
  int width, height, top, left, bottom, right;
  RoiSizeL image() const { return {width, height}; }
  RoiSizeL whole() const { return {left + width + right, top + height + bottom}; }
};
// Among these are a frame without any border, images of a single pixel or row, and borders wider
// than the image: 200 pixels beside a width of 70 make source take several steps.
constexpr Frame frames[] = {
    {1, 1, 1, 1, 1, 1},    {1, 3, 2, 5, 9, 0},     {2, 2, 3, 3, 5, 5},   {3, 3, 5, 5, 6, 7},
    {4, 4, 3, 3, 3, 3},    {4, 1, 2, 7, 1, 7},     {5, 4, 0, 0, 0, 0},   {17, 5, 1, 0, 0, 2},
    {70, 9, 0, 16, 2, 21}, {70, 3, 2, 69, 2, 200}, {33, 20, 7, 8, 6, 9}, {200, 4, 1, 70, 0, 199},
};

// The place that a border pixel shows, step by step from the edge inwards. -1 for a constant.
int source(int kind, int at, int n) {
  if (at >= 0 && at < n) return at;
  if (kind == BorderConst) return -1;
  // A single pixel has to end here: mirroring with n == 1 would send -1 to 1 and 1 back to -1
  // without end.
  if (kind == BorderReplicate || n == 1) return at < 0 ? 0 : n - 1;
  if (kind == BorderWrap) return source(kind, at < 0 ? at + n : at - n, n);
  // The edge pixel isn't repeated. With n = 3, place 3 shows 2 * 3 - 2 - 3 = 1, and -4 goes to 4
  // and from there to 0.
  return source(kind, at < 0 ? -at : 2 * n - 2 - at, n);
}

// Some forms take 32-bit sizes, others 64-bit ones.
struct AnyRoi {
  RoiSizeL size;
  // The two conversions are implicit, so that one call expression in check fits both signatures.
  // Narrowing loses nothing, as the frames are only some hundred pixels wide.
  operator RoiSize() const { return {int(size.width), int(size.height)}; }
  operator RoiSizeL() const { return size; }
};

// Calls any of the border functions: those that take an image that may be changed make its border in place.
template <class Pointer, class... More>
void check(int kind, Layout layout, StatusCode (*copy)(Pointer, More...)) {
  using Pixel = std::remove_pointer_t<Pointer>;
  using T = std::remove_const_t<Pixel>;
  constexpr bool inPlace = !std::is_const_v<Pixel>;
  const int channels = layout.channels;
  TestImage<Bits<T>> value(layout.colours(), 1, 1);
  // Adds the border value only if the function can't be called without it: first comes a call with
  // no value, then one with a pointer to a value per channel, and last one with a plain T.
  auto call = [&](auto... arguments) {
    if constexpr (std::is_invocable_v<decltype(copy), decltype(arguments)...>)
      return copy(arguments...);
    else if constexpr (std::is_invocable_v<decltype(copy), decltype(arguments)..., const T*>)
      return copy(arguments..., reinterpret_cast<const T*>(value.pixels));
    else
      return copy(arguments..., std::bit_cast<T>(value.at(0, 0)));
  };
  for (const Frame& f : frames) {
    const RoiSizeL whole = f.whole();
    TestImage<Bits<T>> dst(whole.width, whole.height, channels), src(f.width, f.height, channels, 1);
    T* first = reinterpret_cast<T*>(dst.pixels);
    if constexpr (inPlace) {
      // The image already lies inside the destination, f.top rows down and f.left pixels in, so no
      // separate source is passed.
      T* image = Image<T>{first, dst.step}.row(f.top) + f.left * channels;
      ASSERT_EQ(Ok, call(image, dst.step, AnyRoi{f.image()}, AnyRoi{whole}, f.top, f.left));
    } else {
      const T* image = reinterpret_cast<const T*>(src.pixels);
      ASSERT_EQ(Ok, call(image, src.step, AnyRoi{f.image()}, first, dst.step, AnyRoi{whole}, f.top, f.left));
    }
    // Here x counts values, not pixels: with three channels, x = 7 is channel 1 of pixel 2.
    expectImage(dst, [&](int x, int y) {
      const int channel = x % channels;
      const int column = source(kind, x / channels - f.left, f.width), row = source(kind, y - f.top, f.height);
      if (layout.keepsAlpha && channel == 3) return dst.was(x, y);
      if (column < 0 || row < 0) return value.at(channel, 0);
      // The pixels come from what dst held before the call; at would compare the result with
      // itself.
      if (inPlace) return dst.was((f.left + column) * channels + channel, f.top + row);
      return src.at(column * channels + channel, row);
    });
  }
}

// L serves twice, as the Layout handed to check and as a piece of the function's name.
#define CHECK_COPIES(name, kind, type, L)                   \
  check(kind, L, olmiCopy##name##Border_##type##_##L##R);   \
  check(kind, L, olmiCopy##name##Border_##type##_##L##R_L); \
  check(kind, L, olmiCopy##name##Border_##type##_##L##IR_L)
#define CHECK_ALL(name, kind, type, L) \
  CHECK_COPIES(name, kind, type, L);   \
  check(kind, L, olmiCopy##name##Border_##type##_##L##IR)
// The parameter check is the name of one of the two macros above, not the function template.
#define CHECK_LAYOUTS(check, name, kind, type) \
  check(name, kind, type, C1);                 \
  check(name, kind, type, C3);                 \
  check(name, kind, type, C4)
#define CHECK_BORDERS(type)                                   \
  CHECK_LAYOUTS(CHECK_ALL, Replicate, BorderReplicate, type); \
  CHECK_ALL(Replicate, BorderReplicate, type, AC4);           \
  CHECK_LAYOUTS(CHECK_ALL, Mirror, BorderMirror, type);       \
  CHECK_LAYOUTS(CHECK_COPIES, Const, BorderConst, type);      \
  CHECK_COPIES(Const, BorderConst, type, AC4)

TEST(CopyBorder, ContinuesTheImage) {
  CHECK_BORDERS(8u);
  CHECK_BORDERS(16u);
  CHECK_BORDERS(16s);
  CHECK_BORDERS(32s);
  CHECK_BORDERS(32f);
  CHECK_ALL(Wrap, BorderWrap, 32s, C1);
  CHECK_ALL(Wrap, BorderWrap, 32f, C1);
}

TEST(CopyBorder, ChecksItsArguments) {
  uint8_t a[64], b[64];
  const RoiSize one{1, 1}, three{3, 3}, none{0, 3};
  auto copy = olmiCopyReplicateBorder_8u_C1R;
  // These two calls have further faults that would give other errors, which fixes the order:
  // pointers, then steps, then sizes.
  EXPECT_EQ(ErrNullPointer, copy(a, 0, none, nullptr, 8, three, 1, 1));
  EXPECT_EQ(ErrStep, copy(a, 8, none, b, 0, three, 1, 1));
  struct Case {
    RoiSize src, dst;
    int top, left;
  };
  // One row at top 3 would need 4 rows out of 3. With INT_MAX the sum of offset and size no longer
  // fits an int and must still count as too large.
  for (const Case& c : {Case{none, three, 0, 0},
                        {one, none, 0, 0},
                        {one, three, -1, 0},
                        {one, three, 0, -1},
                        {one, three, 3, 0},
                        {one, three, 0, 3},
                        {one, three, INT_MAX, 0},
                        {one, three, 0, INT_MAX}})
    EXPECT_EQ(ErrSize, copy(a, 8, c.src, b, 8, c.dst, c.top, c.left));
  const int64_t most = INT64_MAX;
  EXPECT_EQ(ErrSize, olmiCopyMirrorBorder_8u_C1IR_L(a, 8, {1, 1}, {3, 3}, most, most));

  // The value comes last, but first in place.
  EXPECT_EQ(ErrSize, olmiCopyConstBorder_8u_C3R(a, 8, none, b, 8, three, 0, 0, nullptr));
  // Both sizes are equal, so there is no border to fill, yet a null value is refused.
  EXPECT_EQ(ErrNullPointer, olmiCopyConstBorder_8u_C3R(a, 8, one, b, 8, one, 0, 0, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiCopyConstBorder_8u_AC4IR_L(a, 0, {1, 1}, {1, 1}, 0, 0, nullptr));
}

TEST(CopyBorder, OnePointerTwiceIsInPlace) {
  // In wrapped the first corner is 4, because row -1 wraps to row 1 and column -1 to column 1.
  const int32_t image[] = {0, 0, 0, 0, 1, 2, 0, 3, 4}, wrapped[] = {4, 3, 4, 2, 1, 2, 4, 3, 4};
  const int32_t replicated[] = {1, 1, 2, 1, 1, 2, 3, 3, 4};
  int32_t a[9];
  auto copy = [&](auto border, int srcStep) {
    std::memcpy(a, image, sizeof a);
    // Both pointers name the image's first pixel, so the border goes in front of it as well and
    // the 3 x 3 result starts at a, not at a + 4.
    return border(a + 4, srcStep, {2, 2}, a + 4, 12, {3, 3}, 1, 1);
  };
  EXPECT_EQ(Ok, copy(olmiCopyReplicateBorder_32s_C1R, 0));  // the source's step isn't looked at
  EXPECT_EQ(0, std::memcmp(replicated, a, sizeof a));
  EXPECT_EQ(ErrStep, copy(olmiCopyWrapBorder_32s_C1R, 0));
  EXPECT_EQ(Ok, copy(olmiCopyWrapBorder_32s_C1R, 12));
  EXPECT_EQ(0, std::memcmp(wrapped, a, sizeof a));
}

TEST(CopyBorder, TheValueMayBeAPixelOfTheBorder) {
  const uint8_t image[3] = {1, 2, 3}, expected[] = {7, 8, 9, 7, 8, 9, 1, 2, 3, 7, 8, 9};
  uint8_t a[12] = {7, 8, 9};
  // The value is read through a, which is also the first border pixel that the call writes. The
  // image itself lands on pixel 2, behind two pixels of border.
  EXPECT_EQ(Ok, olmiCopyConstBorder_8u_C3R(image, 3, {1, 1}, a, 12, {4, 1}, 0, 2, a));
  EXPECT_EQ(0, std::memcmp(expected, a, sizeof a));
}

// What a filter needs: rows around a strip, of which some stand in the image and some beyond it.
TEST(EndlessImage, GivesAnyRegion) {
  TestImage<uint16_t> image(9, 7, 3);
  const EndlessImage endless{BorderMirror, C3, 2, {reinterpret_cast<uint8_t*>(image.pixels), image.step}, {9, 7}};
  // The strip is 12 pixels wide and the image 9, so each region reaches past a side. At x = -30
  // the first column shown is 2, by way of 30, -14 and 14.
  for (int x : {-30, -2, 3, 8, 40})
    for (int y : {-20, -1, 2, 6, 25}) {
      TestImage<uint16_t> strip(12, 4, 3);
      copyRegion({reinterpret_cast<uint8_t*>(strip.pixels), strip.step}, strip.roiL(), endless, x, y);
      expectImage(strip, [&](int i, int j) {
        return image.at(source(BorderMirror, x + i / 3, 9) * 3 + i % 3, source(BorderMirror, y + j, 7));
      });
    }
}

}  // namespace olmi::test

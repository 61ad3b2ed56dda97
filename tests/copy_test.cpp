/*
 * Checks functions that copy pixels, single channels, masked pixels and planes. A Map describes
 * each function by the source channel that every destination channel gets, and check derives from
 * it both the pointers to pass and the image to expect, including elements that must stay as they
 * were. checkPlanes splits an image into planes and merges these again, so its second half relies
 * on the first. Further tests cover overlapping buffers, argument checks and the managed copy.
 */
#include <olmcore/olmcore.h>
#include <olmi/copy.h>

#include <algorithm>

#include "tests/support.h"

namespace olmi::test {

// For each channel of a destination pixel the source channel that it gets.
using Map = std::vector<int>;
// Marks a destination channel that must not be written.
constexpr int keep = -1;

// `copy` gets images of three rows, by pointers to the first channel that it reads and writes, and perhaps a mask.
template <class T, class Step, class Roi, class... Mask>
void check(StatusCode (*copy)(const T*, Step, T*, Step, Roi, Mask...), int from, Map map) {
  const int to = int(map.size());
  // The functions take pointers to the first channel they use, not to the start of the pixel. For
  // {keep, keep, 1} from three channels, read becomes 1 and written 2. A map needs at least one
  // entry other than keep, or the second loop runs past its end.
  int read = from, written = 0;
  for (int channel : map)
    if (channel != keep) read = std::min(read, channel);
  while (map[written] == keep) written++;
  for (int width : widths)
    for (int gap : {0, 5}) {
      // Elements are held as integers of the same size, so that reals are compared bit for bit and
      // a NaN equals itself.
      TestImage<Bits<T>> src(width, 3, from, gap), dst(width, 3, to, gap);
      TestImage<uint8_t> mask = randomMask(src.roi());
      const T* s = reinterpret_cast<const T*>(src.pixels) + read;
      T* d = reinterpret_cast<T*>(dst.pixels) + written;
      // Only one of the calls matches the signature of copy, so the other must be discarded at
      // compile time.
      if constexpr (sizeof...(Mask) > 0)
        ASSERT_EQ(Ok, copy(s, src.step, d, dst.step, {width, 3}, mask.pixels, mask.step));
      else
        ASSERT_EQ(Ok, copy(s, src.step, d, dst.step, {width, 3}));
      expectImage(dst, [&](int x, int y) {
        const int source = map[x % to];
        // The mask has one element per pixel, whatever the number of channels, hence x / to.
        if (source == keep || (sizeof...(Mask) > 0 && !mask.at(x / to, y))) return dst.was(x, y);
        // Goes from element to pixel and on to the source element. For three channels into four, x
        // = 6 is channel 2 of pixel 1 and comes from element 1 * 3 + 2 = 5.
        return src.at(x / to * from + source, y);
      });
    }
}

// Where a function writes or reads one channel of several, the map picks one other than the first,
// so that the shifted pointers are tested as well.
#define CHECK_COPIES(type)                                  \
  check(olmiCopy_##type##_C1R, 1, {0});                     \
  check(olmiCopy_##type##_C3R, 3, {0, 1, 2});               \
  check(olmiCopy_##type##_C4R, 4, {0, 1, 2, 3});            \
  check(olmiCopy_##type##_AC4R, 4, {0, 1, 2, keep});        \
  check(olmiCopy_##type##_AC4C3R, 4, {0, 1, 2});            \
  check(olmiCopy_##type##_C3AC4R, 3, {0, 1, 2, keep});      \
  check(olmiCopy_##type##_C1C3R, 1, {keep, keep, 0});       \
  check(olmiCopy_##type##_C1C4R, 1, {keep, 0, keep, keep}); \
  check(olmiCopy_##type##_C3C1R, 3, {2});                   \
  check(olmiCopy_##type##_C4C1R, 4, {3});                   \
  check(olmiCopy_##type##_C3CR, 3, {keep, keep, 1});        \
  check(olmiCopy_##type##_C4CR, 4, {keep, 3, keep, keep});  \
  check(olmiCopy_##type##_C1MR, 1, {0});                    \
  check(olmiCopy_##type##_C3MR, 3, {0, 1, 2});              \
  check(olmiCopy_##type##_C4MR, 4, {0, 1, 2, 3});           \
  check(olmiCopy_##type##_AC4MR, 4, {0, 1, 2, keep})

// check deduces the types of steps and sizes from the function, so these need no code of their
// own.
#define CHECK_COPIES_L(type)                       \
  check(olmiCopy_##type##_C1R_L, 1, {0});          \
  check(olmiCopy_##type##_C3R_L, 3, {0, 1, 2});    \
  check(olmiCopy_##type##_C4R_L, 4, {0, 1, 2, 3}); \
  check(olmiCopy_##type##_AC4R_L, 4, {0, 1, 2, keep})

TEST(Copy, MovesTheChosenPixelsAndChannelsOnly) {
  CHECK_COPIES(8u);
  CHECK_COPIES(16u);
  CHECK_COPIES(16s);
  CHECK_COPIES(32s);
  CHECK_COPIES(32f);
  CHECK_COPIES_L(8u);
  CHECK_COPIES_L(32f);
  // Here one source channel goes to all channels, while the C1C3R copy above writes a single one.
  check(olmiDup_8u_C1C3R, 1, {0, 0, 0});
  check(olmiDup_8u_C1C4R, 1, {0, 0, 0, 0});
}

template <class T>
void checkPlanes(StatusCode (*split)(const T*, int, T* const*, int, RoiSize),
                 StatusCode (*merge)(const T* const*, int, T*, int, RoiSize), int channels, int width, int height,
                 int gap) {
  using Part = TestImage<Bits<T>>;
  Part pixels(width, height, channels, gap), merged(width, height, channels, gap);
  // Four planes are made even for three channels; only the first ones get a pointer in rows.
  Part planes[] = {{width, height, 1, gap}, {width, height, 1, gap}, {width, height, 1, gap}, {width, height, 1, gap}};
  T* rows[4];
  for (int i = 0; i < channels; i++) rows[i] = reinterpret_cast<T*>(planes[i].pixels);
  ASSERT_EQ(Ok, split(reinterpret_cast<T*>(pixels.pixels), pixels.step, rows, planes[0].step, pixels.roi()));
  for (int i = 0; i < channels; i++)
    expectImage(planes[i], [&](int x, int y) { return pixels.at(x * channels + i, y); });
  // Merges what split has just written, so the result must equal the image at the start.
  ASSERT_EQ(Ok, merge(rows, planes[0].step, reinterpret_cast<T*>(merged.pixels), merged.step, pixels.roi()));
  expectImage(merged, [&](int x, int y) { return pixels.at(x, y); });
}

#define CHECK_PLANES(type)                                                             \
  for (int width : widths)                                                             \
    for (int gap : {0, 5}) {                                                           \
      checkPlanes(olmiCopy_##type##_C3P3R, olmiCopy_##type##_P3C3R, 3, width, 3, gap); \
      checkPlanes(olmiCopy_##type##_C4P4R, olmiCopy_##type##_P4C4R, 4, width, 3, gap); \
    }

TEST(Copy, SplitsAndMergesPlanes) {
  CHECK_PLANES(8u);
  CHECK_PLANES(16u);
  CHECK_PLANES(16s);
  CHECK_PLANES(32s);
  CHECK_PLANES(32f);
  // Larger than any cache: past it.
  int32_t cache = 0;
  ASSERT_EQ(0, olmGetMaxCacheSizeB(&cache));
  // Each pixel takes 12 bytes in the image and 12 in the planes, and the added row takes both
  // together past the cache size. The 8u call counts 4 + 4 bytes.
  checkPlanes(olmiCopy_32s_C3P3R, olmiCopy_32s_P3C3R, 3, 1500, cache / (1500 * 24) + 1, 1);
  checkPlanes(olmiCopy_8u_C4P4R, olmiCopy_8u_P4C4R, 4, 1500, cache / (1500 * 8) + 1, 1);
}

// Within one buffer a channel copy gives what a loop over the elements gives.
TEST(Copy, ReadsItsOwnResultsFromLeftToRight) {
  using Copy = decltype(olmiCopy_32s_C3C1R);
  // from and to are the distances between pixels in elements, and channels is how many elements of
  // each pixel are copied.
  struct Case {
    Copy* copy;
    int from, to, channels;
  };
  const Case cases[] = {{olmiCopy_32s_C1C3R, 1, 3, 1}, {olmiCopy_32s_C1C4R, 1, 4, 1}, {olmiCopy_32s_C3C1R, 3, 1, 1},
                        {olmiCopy_32s_C4C1R, 4, 1, 1}, {olmiCopy_32s_C3CR, 3, 3, 1},  {olmiCopy_32s_C4CR, 4, 4, 1},
                        {olmiCopy_32s_AC4R, 4, 4, 3},  {olmiCopy_32s_C3AC4R, 3, 4, 3}};
  for (const Case& c : cases)
    for (int distance : {-100, -7, -2, -1, 0, 1, 2, 3, 4, 6, 8, 33, 100}) {
      std::vector<int32_t> got(700), want;
      for (int32_t& v : got) v = randomValue<int32_t>();
      want = got;
      // With distances up to 100 either way, the elements touched lie between 50 and 609, inside
      // the 700.
      const int width = 90, s = 150, d = s + distance;
      // Later pixels may read what earlier ones wrote. From one to three channels at distance 1,
      // element 151 gets element 150, and then 154 gets the new 151. A copy that loads many pixels
      // before it stores any would give something else.
      for (int x = 0; x < width; x++)
        for (int i = 0; i < c.channels; i++) want[d + x * c.to + i] = want[s + x * c.from + i];
      // The steps of 1 are too small for the row but are not used, as there is only one.
      ASSERT_EQ(Ok, c.copy(&got[s], 1, &got[d], 1, {width, 1}));
      ASSERT_EQ(want, got) << c.from << " to " << c.to << " channels, distance " << distance;
    }
}

TEST(Copy, ChecksPointersThenSizeAndNoSteps) {
  uint8_t a[16] = "abcdefghijklmno", b[16] = {}, *planes[] = {b, b + 4, nullptr}, **none = nullptr;
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_C1R(nullptr, 1, b, 1, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_AC4R(a, 1, nullptr, 1, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_C3MR(a, 1, b, 1, {0, 1}, nullptr, 1));
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_C3P3R(a, 1, none, 1, {0, 1}));
  // The array of planes is there, but its third pointer is null, and this too is found before the
  // empty size.
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_C3P3R(a, 1, planes, 1, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiCopy_8u_P3C3R(planes, 1, b, 1, {0, 1}));
  EXPECT_EQ(ErrSize, olmiCopy_8u_C1R(a, 1, b, 1, {0, 1}));
  EXPECT_EQ(ErrSize, olmiCopy_8u_C3C1R(a, 1, b, 1, {1, -1}));
  // None of the failed calls has written anything.
  EXPECT_EQ(0, b[0]);
  // The last two rows upside down; then one row into both.
  EXPECT_EQ(Ok, olmiCopy_8u_C1R(a + 12, -4, b, 4, {4, 2}));
  // The first row copied is "mno" with its end of string, so the comparison stops before the
  // second row, "ijkl".
  EXPECT_STREQ("mno", reinterpret_cast<char*>(b));
  EXPECT_EQ(Ok, olmiCopy_8u_C1R(a, 0, b, 4, {4, 2}));
  // Eight bytes are written, and the zero that b still holds after them ends the string.
  EXPECT_STREQ("abcdabcd", reinterpret_cast<char*>(b));
}

TEST(CopyManaged, CopiesWhateverTheFlags) {
  // The flags may not change the result. The widths lie on both sides of 64 bytes and go on to
  // rows of several thousand.
  for (int flags : {0, 1, 2, 3, -4})
    for (int width : {1, 63, 64, 65, 700, 5003}) {
      TestImage<uint8_t> src(width, 3, 1), dst(width, 3, 1, 1);
      ASSERT_EQ(Ok, olmiCopyManaged_8u_C1R(src.pixels, src.step, dst.pixels, dst.step, src.roi(), flags));
      expectImage(dst, [&](int x, int y) { return src.at(x, y); });
    }
}

}  // namespace olmi::test

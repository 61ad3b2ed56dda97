/*
 * Checks the decimating filters and the deinterlacing filter for 8-bit pictures against plain
 * integer models of them. For decimation the model is the table of fractions, whose taps are
 * applied at each result's place in its period, along rows or columns. For deinterlacing it is a
 * formula written out in the test. Further tests give several wrong arguments at once to fix which
 * error is reported first.
 */
#include <olmi/video.h>

#include "tests/region.h"

namespace olmi::test {

// The taps of each result of a period, from the first pixel that they take, counted from the first of the period.
struct Taps {
  int first;
  std::vector<int> taps;
};
struct Fraction {
  // A period takes this many source pixels and gives one result for each entry of results.
  int code, pixels;
  std::vector<Taps> results;
};
// The taps of each result sum to 256, so that flat areas keep their level after the shift by 8.
// Within a fraction the results mirror each other: the last is the first backwards, or the middle
// one is symmetric.
const Fraction fractions[] = {
    {DecimateHalf, 2, {{-4, {2, -6, -15, 33, 114, 114, 33, -15, -6, 2}}}},
    {DecimateThreeFifths,
     5,
     {{-4, {1, -2, -18, 49, 151, 92, -10, -9, 2}},
      {-2, {2, -9, -10, 92, 151, 49, -18, -2, 1}},
      {0, {1, -16, 13, 130, 130, 13, -16, 1}}}},
    {DecimateTwoThirds, 3, {{-3, {2, -18, 27, 163, 102, -16, -5, 1}}, {-2, {1, -5, -16, 102, 163, 27, -18, 2}}}},
    {DecimateSevenTenths,
     10,
     {{-3, {3, -17, 25, 171, 94, -20, -1, 1}},
      {-2, {1, -5, -15, 119, 160, 7, -13, 2}},
      {0, {2, -21, 46, 180, 70, -22, 1}},
      {1, {2, -9, -6, 141, 141, -6, -9, 2}},
      {3, {1, -22, 70, 180, 46, -21, 2}},
      {4, {2, -13, 7, 160, 119, -15, -5, 1}},
      {5, {1, -1, -20, 94, 171, 25, -17, 3}}}},
    {DecimateThreeQuarters,
     4,
     {{-3, {2, -15, 22, 187, 81, -23, 2}},
      {-2, {1, -4, -14, 145, 145, -14, -4, 1}},
      {0, {2, -23, 81, 187, 22, -15, 2}}}},
};

// Half of the pixels are black or white: there results pass both ends of the range.
TEST(DecimateFilter, WeighsNeighbours) {
  for (const Fraction& f : fractions)
    for (const bool across : {true, false})
      for (const RoiSize size : {RoiSize{1, 1}, {9, 70}, {64, 20}, {130, 33}, {401, 129}}) {
        const int results = int(f.results.size());
        // An incomplete period gives nothing: 64 pixels at seven tenths make 6 periods and 42
        // results, and 9 pixels make none.
        const int count = (across ? size.width : size.height) / f.pixels * results;
        // The taps reach up to 4 pixels beyond either end, as those of DecimateHalf do, so the
        // source has 4 more pixels around it.
        Region<uint8_t> src(size, 1, BorderInMem, 4);
        for (int y = 0; y < src.image.height; y++)
          for (int x = 0; x < src.image.width; x += 2) src.image.set(x, y, uint8_t(random()() % 2 * 255));
        src.image.remember();
        // Without results the image is still one pixel wide or high, and that pixel must stay as
        // it was.
        TestImage<uint8_t> dst(across ? std::max(count, 1) : size.width, across ? size.height : std::max(count, 1), 1);
        const auto decimate = across ? olmiDecimateFilterRow_8u_C1R : olmiDecimateFilterColumn_8u_C1R;
        EXPECT_EQ(Ok, decimate(src.first, src.image.step, size, dst.pixels, dst.step, f.code));
        expectImage(dst, [&](int x, int y) {
          if (count == 0) return dst.was(x, y);
          const int at = across ? x : y;
          const Taps& t = f.results[at % results];
          // 128 rounds to nearest. At three fifths, result 4 is the second of the second period
          // and starts at pixel 5 - 2 = 3.
          int sum = 128, from = at / results * f.pixels + t.first;
          for (const int tap : t.taps) sum += tap * int(across ? src.at(from++, y, 0) : src.at(x, from++, 0));
          // Negative taps can take the sum below 0 or above 255 * 256, hence the clamp after the
          // shift.
          return uint8_t(std::clamp(sum >> 8, 0, 255));
        });
      }
}

TEST(DecimateFilter, ChecksItsArguments) {
  uint8_t a[1] = {}, b[1];
  for (const auto decimate : {olmiDecimateFilterRow_8u_C1R, olmiDecimateFilterColumn_8u_C1R}) {
    // Each call has later errors as well, which fixes the order: pointers, steps, size, fraction.
    EXPECT_EQ(ErrNullPointer, decimate(a, 0, {0, 1}, nullptr, 1, 5));
    EXPECT_EQ(ErrStep, decimate(a, 0, {0, 1}, b, 1, 5));
    EXPECT_EQ(ErrSize, decimate(a, 1, {0, 1}, b, 1, 5));
    EXPECT_EQ(ErrDecimateFraction, decimate(a, 1, {1, 1}, b, 1, 5));
    EXPECT_EQ(ErrDecimateFraction, decimate(a, 1, {1, 1}, b, 1, -1));
  }
}

TEST(DeinterlaceFilterCAVT, RebuildsOddRows) {
  // The detail below is at most 8 * 255 = 2040 in size. A threshold of 0 therefore limits no
  // pixel, 2041 limits all, and 2040 leaves out just the extreme.
  for (const RoiSize size : {RoiSize{1, 8}, {70, 10}, {200, 32}})
    for (const int threshold : {0, 300, 2040, 2041, 65535}) {
      TestImage<uint8_t> src(size.width, size.height, 1), dst(size.width, size.height, 1);
      // Each third column is striped, black in even rows and white in odd ones. There the detail
      // is 0 and the odd rows have to come out black.
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x += 3) src.set(x, y, uint8_t(y % 2 * 255));
      EXPECT_EQ(
          Ok, olmiDeinterlaceFilterCAVT_8u_C1R(src.pixels, src.step, dst.pixels, dst.step, uint16_t(threshold), size));
      expectImage(dst, [&](int x, int y) {
        if (y % 2 == 0) return src.at(x, y);
        // Rows beyond the picture are replaced in steps of two, which keeps them in their own
        // field: with 8 rows, row 8 becomes 6 and row 9 becomes 7.
        const auto at = [&](int i) {
          int row = y + i;
          while (row < 0) row += 2;
          while (row >= size.height) row -= 2;
          return int(src.at(x, row));
        };
        // How far the row departs from its own field's neighbours; on an even slope it is 0.
        const int detail = 8 * at(0) - 4 * at(-2) - 4 * at(2);
        int value = (at(-3) + 7 * at(-1) + 7 * at(1) + at(3) + detail + 8) >> 4;
        // Where there is little detail, the result may not leave the range of the rows above and
        // below.
        if (std::abs(detail) < threshold) value = std::clamp(value, std::min(at(-1), at(1)), std::max(at(-1), at(1)));
        return uint8_t(std::clamp(value, 0, 255));
      });
    }
}

TEST(DeinterlaceFilterCAVT, ChecksItsArguments) {
  uint8_t a[10] = {}, b[10];
  // The odd height is wrong too, but the pointer is checked first.
  EXPECT_EQ(ErrNullPointer, olmiDeinterlaceFilterCAVT_8u_C1R(a, 1, nullptr, 1, 0, {1, 9}));
  for (const RoiSize size : {RoiSize{0, 8}, {1, 9}, {1, 6}})
    EXPECT_EQ(ErrSize, olmiDeinterlaceFilterCAVT_8u_C1R(a, 1, b, 1, 0, size));
}

}  // namespace olmi::test

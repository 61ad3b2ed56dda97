// Fewer columns or rows, by fixed fractions.
#include <olmi/video.h>

#include "copy/transpose.h"
#include "core/math.h"
#include "core/quarters.h"
#include "core/slide.h"

namespace olmi {
namespace {

// A result's taps, with 8 fraction bits. The first stands so many pixels after the first of the period.
struct Phase {
  // Taps in use, at most 10. Taps beyond the count are zero from the initialiser, and decimate()
  // relies on that when it reads one tap past an odd count.
  int first, count;
  // The taps of each phase in the table sum to 256, so a flat area keeps its value: (100 * 256 +
  // 128) >> 8 = 100.
  int16_t tap[10];
};
// So many results from so many pixels.
struct Fraction {
  int results, pixels;
  Phase phase[7];
};
// The caller's fraction code is the index, so the order here must follow those codes. Within an
// entry the first phase reaches farthest back and the last farthest ahead; decimateAcross() takes
// its margins from these two.
constexpr Fraction fractions[] = {
    {1, 2, {{-4, 10, {2, -6, -15, 33, 114, 114, 33, -15, -6, 2}}}},
    {3,
     5,
     {{-4, 9, {1, -2, -18, 49, 151, 92, -10, -9, 2}},
      {-2, 9, {2, -9, -10, 92, 151, 49, -18, -2, 1}},
      {0, 8, {1, -16, 13, 130, 130, 13, -16, 1}}}},
    {2, 3, {{-3, 8, {2, -18, 27, 163, 102, -16, -5, 1}}, {-2, 8, {1, -5, -16, 102, 163, 27, -18, 2}}}},
    {7,
     10,
     {{-3, 8, {3, -17, 25, 171, 94, -20, -1, 1}},
      {-2, 8, {1, -5, -15, 119, 160, 7, -13, 2}},
      {0, 7, {2, -21, 46, 180, 70, -22, 1}},
      {1, 8, {2, -9, -6, 141, 141, -6, -9, 2}},
      {3, 7, {1, -22, 70, 180, 46, -21, 2}},
      {4, 8, {2, -13, 7, 160, 119, -15, -5, 1}},
      {5, 8, {1, -1, -20, 94, 171, 25, -17, 3}}}},
    {3,
     4,
     {{-3, 7, {2, -15, 22, 187, 81, -23, 2}},
      {-2, 8, {1, -4, -14, 145, 145, -14, -4, 1}},
      {0, 7, {2, -23, 81, 187, 22, -15, 2}}}},
};

// Fewer rows: those of each whole period.
void decimate(const Fraction& fraction, Image<const uint8_t> src, Image<uint8_t> dst, int64_t width, int64_t periods) {
  // The taps reach up to 4 rows before the first period and up to 4 past the last, and nothing
  // clamps them here, so those rows must be readable.
  for (int64_t period = 0; period < periods; period++)
    for (int i = 0; i < fraction.results; i++) {
      const Phase& phase = fraction.phase[i];
      // Rows are taken in pairs. Where the last has no partner, it stands for itself, with a tap of 0.
      const int pairs = (phase.count + 1) / 2;
      const uint8_t* row[10];
      Vec<int32_t, 64> taps[5];
      for (int k = 0; k < 2 * pairs; k++)
        row[k] = src.row(period * fraction.pixels + phase.first + std::min(k, phase.count - 1));
      // Two taps share one 32-bit lane, the earlier in the low half. The mask keeps a negative low
      // tap from spilling its sign into the high half.
      for (int k = 0; k < pairs; k++) taps[k] = (phase.tap[2 * k] & 0xffff) | phase.tap[2 * k + 1] * 0x10000;
      uint8_t* const to = dst.row(period * fraction.results + i);
      forRuns<64>(width, [&](int64_t x, Lanes lanes, const auto& read) {
        // Half of 256, so that the shift by 8 rounds to nearest.
        Vec<int32_t, 64> sum = 128;
        for (int k = 0; k < pairs; k++) {
          const auto pixels = joined(read(row[2 * k] + x), 0, read(row[2 * k + 1] + x));
          sum += multiplyPairs(bits<int16_t>(pixels), bits<int16_t>(taps[k]));
        }
        put(to + x, collected(sum >> 8), lanes);
      });
    }
}

// Fewer columns: pieces that are turned into rows, and back.
void decimateAcross(const Fraction& fraction, Image<const uint8_t> src, Image<uint8_t> dst, int64_t height,
                    int64_t periods) {
  constexpr int64_t rows = 64, columns = 120;  // whole periods of all fractions
  const auto& [results, pixels, phase] = fraction;
  // The pixels needed before a period's first, and the end of those its last result reads. For 1/2
  // these are 4 and 6.
  const int before = -phase[0].first, end = phase[results - 1].first + phase[results - 1].count;
  // The margin of 8 is just enough: for 1/2, 60 periods take 4 + 59 * 2 + 6 = 128 rows.
  alignas(64) uint8_t from[columns + 8][rows], to[columns][rows];
  for (int64_t y = 0; y < height; y += rows)
    for (int64_t period = 0; period < periods; period += columns / pixels) {
      const int64_t n = std::min(columns / pixels, periods - period), high = std::min(rows, height - y);
      // Each piece reads its margins from the source again, so results do not change where pieces
      // meet.
      transposeRegion({from[0], rows}, {src.row(y) + period * pixels - before, src.step},
                      {(n - 1) * pixels + before + end, high}, 1);
      // Row `before` holds the first period's first pixel, which leaves the rows above it for
      // negative tap positions. A source column is now a row of `high` pixels.
      decimate(fraction, {from[before], rows}, {to[0], rows}, high, n);
      transposeRegion({dst.row(y) + period * results, dst.step}, {to[0], rows}, {high, n * results}, 1);
    }
}

// The range check must come before the code is used as an index into the table.
StatusCode check(Image<const uint8_t> src, Image<uint8_t> dst, RoiSizeL roi, int fraction) {
  return firstError(pointers(src.first, dst.first), steps(src.step, dst.step), size(roi),
                    fraction >= DecimateHalf && fraction <= DecimateThreeQuarters ? Ok : ErrDecimateFraction);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiDecimateFilterRow_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst, int dstStep,
                                        int fraction) {
  if (StatusCode error = check({src, srcStep}, {dst, dstStep}, wide(srcRoiSize), fraction)) return error;
  const Fraction& f = fractions[fraction];
  // Columns after the last whole period yield no result: at 3/5 a width of 1923 gives 384 periods,
  // thus 1152 columns.
  decimateAcross(f, {src, srcStep}, {dst, dstStep}, srcRoiSize.height, srcRoiSize.width / f.pixels);
  return Ok;
}

StatusCode olmiDecimateFilterColumn_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcRoiSize, uint8_t* dst,
                                           int dstStep, int fraction) {
  if (StatusCode error = check({src, srcStep}, {dst, dstStep}, wide(srcRoiSize), fraction)) return error;
  const Fraction& f = fractions[fraction];
  decimate(f, {src, srcStep}, {dst, dstStep}, srcRoiSize.width, srcRoiSize.height / f.pixels);
  return Ok;
}

// Sums over runs of pixels in a row or a column. They are exact, and converted once.
#include <olmi/filter.h>

#include "core/exports.h"
#include "core/slide.h"
#include "core/sums.h"

namespace olmi {
namespace {

// What a call brings, gathered so that checks and both directions take one argument. Length and
// anchor count pixels along the direction of the sum, and the anchor is the place of the output
// pixel within its window.
template <class T>
struct WindowSumCall {
  int channels;
  Image<const T> src;
  Image<float> dst;
  RoiSizeL roi;
  int64_t length, anchor;
};

// Begins each row `anchor` pixels to the left of the region, so these and the pixels after it have
// to be readable. Sums stay whole numbers until they are stored.
template <int channels, class Sum, class T>
void alongRows(const WindowSumCall<T>& c) {
  const int64_t n = c.roi.width * channels;
  for (int64_t y = 0; y < c.roi.height; y++)
    slidingSums<channels, Sum>(c.src.row(y) - c.anchor * channels, n, c.length, [&](int64_t x, auto sums, Lanes lanes) {
      put(c.dst.row(y) + x, to<float>(sums), lanes);
    });
}

// Keeps a running sum for each sample of a strip of up to 1024 and moves it down row by row, so
// the cost for a pixel doesn't grow with the length.
template <class Sum, class T>
void downColumns(const WindowSumCall<T>& c) {
  constexpr int N = 64, columns = 16;  // registers' worth of samples at a time
  const int64_t n = c.roi.width * c.channels;
  alignas(64) Sum sums[columns][N];
  for (int64_t left = 0; left < n; left += columns * N) {
    const int64_t right = std::min<int64_t>(n, left + columns * N);
    const auto samples = [&](int64_t y, int64_t x) {
      const T* const p = c.src.row(y - c.anchor) + x;
      // Near the end of a row only the samples that are left are loaded.
      return to<int32_t>(get<N>(p, lanesLeft<N>(n - x)));
    };
    for (int64_t x = left; x < right; x += N) {
      Vec<Sum, N> sum = 0;
      // Only length - 1 rows are summed ahead, as the loop below adds the last one. With length 1
      // the sum starts at 0.
      for (int64_t i = 0; i < c.length - 1; i++) sum += to<Sum>(samples(i, x));
      store(sums[(x - left) / N], sum);
    }
    for (int64_t y = 0; y < c.roi.height; y++)
      for (int64_t x = left; x < right; x += N) {
        Sum* const column = sums[(x - left) / N];
        // With length 3 and y = 0 the column holds rows 0 and 1. Row 2 is added, the sum is
        // written, and row 0 is taken off, which leaves rows 1 and 2 for y = 1.
        const auto sum = load<N>(column) + to<Sum>(samples(y + c.length - 1, x));
        put(c.dst.row(y) + x, to<float>(sum), lanesLeft<N>(n - x));
        // Whole numbers make this exact, so no error builds up down the image. The leaving row is
        // read again after the output is written, so the destination must not cover it.
        store(column, sum - to<Sum>(samples(y, x)));
      }
  }
}

// Where a bad region is reported: before the pointers, after them, or not at all.
enum Order { Unchecked, SizeFirst, SizeSecond };

template <class T>
StatusCode check(const WindowSumCall<T>& c, Order order) {
  return firstError(order == SizeFirst ? size(c.roi) : Ok, pointers(c.src.first, c.dst.first),
                    order == SizeSecond ? size(c.roi) : Ok, c.length > 0 ? Ok : ErrMaskSize,
                    c.anchor >= 0 && c.anchor < c.length ? Ok : ErrAnchor);
}

// Sums of so many samples could pass 32 bits.
template <class T>
bool isLong(const WindowSumCall<T>& c) {
  // 2^23 bytes add up to at most 2139095040 and 2^15 samples of 16u to 2147450880, both below
  // 2^31.
  return c.length > (sizeof(T) == 1 ? 1 << 23 : 1 << 15);
}

template <Order order, class T>
StatusCode sumWindowRow(const WindowSumCall<T>& c) {
  if (StatusCode error = check(c, order)) return error;
  // Reached with such a region only for Unchecked; pointers, length and anchor have been checked
  // even then.
  if (size(c.roi)) return Ok;  // nothing to write, and nothing to read
  withOneOf<1, 3, 4>(c.channels, [&]<int channels>(std::integral_constant<int, channels>) {
    isLong(c) ? alongRows<channels, int64_t>(c) : alongRows<channels, int32_t>(c);
  });
  return Ok;
}

// Needs no channel count at compile time, since each sample has a column of its own.
template <Order order, class T>
StatusCode sumWindowColumn(const WindowSumCall<T>& c) {
  if (StatusCode error = check(c, order)) return error;
  if (size(c.roi)) return Ok;  // nothing to write, and nothing to read
  isLong(c) ? downColumns<int64_t>(c) : downColumns<int32_t>(c);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_SUMS(L, type, T, Direction, order)                                                                     \
  StatusCode olmiSumWindow##Direction##_##type##32f_##L##R(const T* src, int srcStep, float* dst, int dstStep,        \
                                                           RoiSize roi, int maskSize, int anchor) {                   \
    return sumWindow##Direction<order, T>({L.channels, {src, srcStep}, {dst, dstStep}, wide(roi), maskSize, anchor}); \
  }

// The orders decide which error wins when several arguments are bad, so they are part of each
// function's behaviour.
EXPORT_C1_C3_C4(EXPORT_SUMS, 8u, uint8_t, Row, Unchecked)
EXPORT_C1_C3_C4(EXPORT_SUMS, 16u, uint16_t, Row, SizeSecond)
EXPORT_C1_C3_C4(EXPORT_SUMS, 16s, int16_t, Row, Unchecked)
EXPORT_C1_C3_C4(EXPORT_SUMS, 8u, uint8_t, Column, Unchecked)
EXPORT_SUMS(C1, 16u, uint16_t, Column, Unchecked)
EXPORT_SUMS(C3, 16u, uint16_t, Column, SizeFirst)
EXPORT_SUMS(C4, 16u, uint16_t, Column, Unchecked)
EXPORT_SUMS(C1, 16s, int16_t, Column, Unchecked)
EXPORT_SUMS(C3, 16s, int16_t, Column, SizeFirst)
EXPORT_SUMS(C4, 16s, int16_t, Column, Unchecked)

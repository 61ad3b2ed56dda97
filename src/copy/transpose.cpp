#include "copy/transpose.h"

#include <olmi/copy.h>

#include <algorithm>
#include <bit>

#include "core/copy.h"
#include "core/exports.h"
#include "core/quarters.h"
#include "core/shuffle.h"
#include "core/stream.h"

namespace olmi {
namespace {

// A tile is as many rows of the source as fill whole cache lines of the destination. Each quarter of a register takes
// 16 bytes of a row; of pixels with three channels it takes 12, spread as if there were a fourth channel, and four
// such registers fill three lines.
template <int pixel>
struct Tile {
  static constexpr bool gaps = pixel % 3 == 0;
  static constexpr int place = std::bit_ceil(unsigned(pixel)), columns = 16 / place, rowBytes = columns * pixel;
  static constexpr int parts = gaps ? 4 : 1, lineBytes = gaps ? 192 : 64, rows = 4 * columns * parts;
};

// Within each quarter, pixels that begin every `from` bytes come to begin every `to` bytes.
template <int from, int to>
inline Line respace(Line r) {
  if constexpr (from == to) return r;
  return shuffle(settled(r), r, [](int i) { return i / 16 * 16 + (i % 16 / to * from + i % 16 % to) % 16; });
}

template <int pixel, bool streams>
[[gnu::always_inline]] inline void transposeTile(Image<uint8_t> dst, Image<const uint8_t> src) {
  using T = Tile<pixel>;
  constexpr int n = T::columns;
  Line column[n][T::parts];
#pragma unroll
  for (int part = 0; part < T::parts; part++) {
    Line r[n];
    const uint8_t* row[4];
    for (int k = 0; k < 4; k++) row[k] = src.row((part * 4 + k) * n);
#pragma unroll
    for (int i = 0; i < n; i++) {
      r[i] = respace<pixel, T::place>(loadQuarters<T::rowBytes>(row));
      for (const uint8_t*& p : row) p += src.step;
    }
    transposeQuarters(r);
#pragma unroll
    for (int i = 0; i < n; i++) column[i][part] = respace<T::place, pixel>(r[i]);
  }

  auto put = [](uint8_t* line, Line r) {
    if constexpr (streams)
      stream(line, r);
    else
      store(line, r);
  };
  uint8_t* line = dst.first;
#pragma unroll
  for (int i = 0; i < n; i++, line += dst.step)
    if constexpr (T::gaps) {
      put(line, joinQuarters<0>(column[i]));
      put(line + 64, joinQuarters<1>(column[i]));
      put(line + 128, joinQuarters<2>(column[i]));
    } else {
      put(line, column[i][0]);
    }
}

// Regions thinner than a tile go through a tile in memory.
template <int pixel>
void transposeThin(Image<uint8_t> dst, Image<const uint8_t> src, int64_t width, int64_t height) {
  using T = Tile<pixel>;
  uint8_t from[T::rows * T::rowBytes] = {}, to[T::columns * T::lineBytes];
  copyRegion({from, T::rowBytes}, src, width * pixel, height);
  transposeTile<pixel, false>({to, T::lineBytes}, {from, T::rowBytes});
  copyRegion(dst, {to, T::lineBytes}, height * pixel, width);
}

template <int pixel, bool streams>
void transposeTiles(Image<uint8_t> dst, Image<const uint8_t> src, RoiSizeL roi) {
  using T = Tile<pixel>;
  const int64_t width = std::min<int64_t>(roi.width, T::columns), height = std::min<int64_t>(roi.height, T::rows);
  for (int64_t y = 0; y < roi.height; y += T::rows)
    for (int64_t x = 0; x < roi.width; x += T::columns) {
      // The last tiles overlap those before them.
      const int64_t left = std::min(x, roi.width - width), top = std::min(y, roi.height - height);
      const Image<const uint8_t> from{src.row(top) + left * pixel, src.step};
      const Image<uint8_t> to{dst.row(left) + top * pixel, dst.step};
      if (width < T::columns || height < T::rows) {
        transposeThin<pixel>(to, from, width, height);
        continue;
      }
      // Rows far apart are more than the machine foresees: ask for their next lines. For small pixels that costs more
      // than it gives, unless the image is large.
      if ((streams || pixel > 2) && x * pixel % 64 < T::rowBytes)
        for (int i = 0; i < T::rows; i++) __builtin_prefetch(from.row(i) + 256);
      if (streams && top == y)
        transposeTile<pixel, true>(to, from);
      else
        transposeTile<pixel, false>(to, from);
    }
}

template <int pixel>
void transposePixels(Image<uint8_t> dst, Image<const uint8_t> src, RoiSizeL roi) {
  const bool aligned = (reinterpret_cast<uintptr_t>(dst.first) | dst.step) % 64 == 0;
  if (!aligned || !olmi::streams(2 * roi.width * roi.height * pixel, 6 * MiB, 2))
    return transposeTiles<pixel, false>(dst, src, roi);
  transposeTiles<pixel, true>(dst, src, roi);
  streamFence();
}

}  // namespace

void transposeRegion(Image<void> dst, Image<const void> src, RoiSizeL roi, int pixelBytes) {
  withOneOf<1, 2, 3, 4, 6, 8, 12, 16>(pixelBytes,
                                      [&](auto pixel) { transposePixels<pixel>(inBytes(dst), inBytes(src), roi); });
}

// Swaps the blocks on both sides of the diagonal by way of a block in memory.
void transposeInPlace(Image<void> image, int64_t size, int pixelBytes) {
  alignas(64) uint8_t memory[64 * 64 * 4];
  const int64_t side = pixelBytes <= 4 ? 64 : 32;
  const Image<uint8_t> block{memory, side * pixelBytes};
  for (int64_t y = 0; y < size; y += side)
    for (int64_t x = y; x < size; x += side) {
      const int64_t width = std::min(side, size - x), height = std::min(side, size - y);
      const Image<uint8_t> upper{inBytes(image).row(y) + x * pixelBytes, image.step};
      const Image<uint8_t> lower{inBytes(image).row(x) + y * pixelBytes, image.step};
      transposeRegion(block, upper, {width, height}, pixelBytes);
      if (x != y) transposeRegion(upper, lower, {height, width}, pixelBytes);
      copyRegion(lower, block, height * pixelBytes, width);
    }
}

static StatusCode transposeInPlace(int pixelBytes, void* srcDst, int step, RoiSize roi) {
  if (StatusCode error = firstError(pointers(srcDst), size(wide(roi)))) return error;
  if (roi.width != roi.height) return ErrSize;
  transposeInPlace({srcDst, step}, roi.width, pixelBytes);
  return Ok;
}

static StatusCode transpose(int pixelBytes, const void* src, int srcStep, void* dst, int dstStep, RoiSize roi) {
  const bool anyStep = pixelBytes == 1 || pixelBytes == 2 || pixelBytes == 4;  // pixels of one word
  if (src == dst && (anyStep || srcStep == dstStep)) return transposeInPlace(pixelBytes, dst, dstStep, roi);
  if (StatusCode error = firstError(pointers(src, dst), size(wide(roi)))) return error;
  transposeRegion({dst, dstStep}, {src, srcStep}, wide(roi), pixelBytes);
  return Ok;
}

}  // namespace olmi

using namespace olmi;

#define TRANSPOSE(L, type, T)                                                                             \
  StatusCode olmiTranspose_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi) { \
    return transpose(L.channels * sizeof(T), src, srcStep, dst, dstStep, roi);                            \
  }                                                                                                       \
  StatusCode olmiTranspose_##type##_##L##IR(T* srcDst, int srcDstStep, RoiSize roi) {                     \
    return transposeInPlace(L.channels * sizeof(T), srcDst, srcDstStep, roi);                             \
  }

EXPORT_C1_C3_C4(TRANSPOSE, 8u, uint8_t)
EXPORT_C1_C3_C4(TRANSPOSE, 16u, uint16_t)
EXPORT_C1_C3_C4(TRANSPOSE, 16s, int16_t)
EXPORT_C1_C3_C4(TRANSPOSE, 32s, int32_t)
EXPORT_C1_C3_C4(TRANSPOSE, 32f, float)

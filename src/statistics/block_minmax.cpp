// BlockMinMax: maps of the extremes of every block, and the extremes of the whole image.
#include <olmi/statistics.h>

#include <cmath>
#include <cstring>

#include "core/control.h"
#include "core/reduce.h"
#include "core/stream.h"
#include "statistics/range.h"

namespace olmi {
namespace {

// Narrow blocks are read side by side, a lane for each column; in a block that has more columns than there are lanes
// they take turns. The lanes of many blocks are then brought together at once.
template <class T>
struct Blocks {
  static constexpr int64_t N = 64 / sizeof(T), lanes = 3 * N, most = 10 * lanes;

  Image<const T> src;
  RoiSizeL roi, block;
  int64_t width = std::min(block.width, lanes), together = lanes / width;  // lanes of a block, blocks side by side

  // Reads the blocks from `begin` to `end` of the row of blocks that begins at y0. Returns the number of lanes.
  int64_t read(int64_t begin, int64_t end, int64_t y0, T* min, T* max, Range<Vec<T, N>>& all) const {
    int64_t n = 0;
    for (int64_t x = begin; x < end; x += together, n += together * width) {
      Range<Vec<T, N>> columns[3];
      for (int64_t y = y0; y < std::min(roi.height, y0 + block.height); y++) {
        const T* row = src.row(y) + x * block.width;
        reduceRow<N>(columns, include, 0, std::min(together * block.width, roi.width - x * block.width), row);
        // The processor doesn't see that the next blocks to the right will follow.
        prefetch<3 * N>(row + together * block.width);
      }
      for (int i = 0; i < 3; i++) {
        store(min + n + i * N, columns[i].min), store(max + n + i * N, columns[i].max);
        all = {better<false>(all.min, columns[i].min), better<true>(all.max, columns[i].max)};
      }
    }
    return n;
  }
};

// Makes each of n lanes the better of the `width` lanes that begin there.
template <bool greatest, class T>
void slide(T* lanes, int64_t n, int64_t width) {
  constexpr int N = 64 / sizeof(T);
  for (int64_t reach = 1; reach < width;) {
    const int64_t step = std::min(reach, width - reach);
    for (int64_t i = 0; i < n; i += N)
      store(lanes + i, better<greatest>(load<N>(lanes + i), load<N>(lanes + i + step)));
    reach += step;
  }
}

// Leaves the extremes of each block in the first of its lanes: NaN where it holds no numbers.
template <class T>
void joinLanes(T* min, T* max, int64_t n, int64_t width) {
  constexpr int N = 64 / sizeof(T);
  slide<false>(min, n, width);
  slide<true>(max, n, width);
  if constexpr (std::is_floating_point_v<T>)
    for (int64_t i = 0; i < n; i += N) {
      const Vec<T, N> least = load<N>(min + i), greatest = load<N>(max + i);
      store(min + i, least > greatest ? T(NAN) : least);
      store(max + i, least > greatest ? T(NAN) : greatest);
    }
}

// Writes the first lane of each block.
template <class T>
void writeFirst(T* dst, int64_t blocks, const T* lanes, int64_t width) {
  // Rows may stand at any address. Vectors would gather.
#pragma clang loop vectorize(disable)
  for (int64_t i = 0; i < blocks; i++, lanes += width) std::memcpy(dst + i, lanes, sizeof(T));
}

template <class T>
StatusCode blockMinMax(const T* src, int srcStep, RoiSizeL roi, Image<T> minMap, Image<T> maxMap, RoiSizeL block,
                       T* globalMin, T* globalMax) {
  const int64_t bytes = sizeof(T);
  if (!src || (!minMap.first && !maxMap.first)) return ErrNullPointer;
  if (StatusCode error = firstError(size(roi), size(block), rowsFit(srcStep, roi.width * bytes))) return error;
  const int64_t mapWidth = (roi.width + block.width - 1) / block.width;
  for (const Image<T>& map : {minMap, maxMap})
    if (map.first && map.step < mapWidth * bytes) return ErrStep;
  const NoTraps<T> noTraps;

  const Blocks<T> blocks{{src, srcStep}, roi, block};
  constexpr int64_t most = blocks.most, lanes = blocks.lanes, N = blocks.N;
  const int64_t width = blocks.width, together = blocks.together;
  alignas(64) T min[most + 2 * lanes] = {}, max[most + 2 * lanes] = {};
  Range<Vec<T, N>> all;
  for (int64_t mapY = 0, y0 = 0; y0 < roi.height; mapY++, y0 += block.height)
    for (int64_t mapX = 0, end; mapX < mapWidth; mapX = end) {
      end = std::min(mapWidth, mapX + most / width / together * together);
      joinLanes(min, max, blocks.read(mapX, end, y0, min, max, all), width);
      if (minMap.first) writeFirst(minMap.row(mapY) + mapX, end - mapX, min, width);
      if (maxMap.first) writeFirst(maxMap.row(mapY) + mapX, end - mapX, max, width);
    }

  const T least = foldChannels(all.min, all.min, all.min, 1, better<false>)[0];
  const T greatest = foldChannels(all.max, all.max, all.max, 1, better<true>)[0];
  if (globalMin) *globalMin = least > greatest ? T(NAN) : least;
  if (globalMax) *globalMax = least > greatest ? T(NAN) : greatest;
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define BLOCK_MIN_MAX(type, T)                                                                                        \
  StatusCode olmiBlockMinMax_##type##_C1R(const T* src, int srcStep, RoiSize roi, T* minMap, int minMapStep,          \
                                          T* maxMap, int maxMapStep, RoiSize blockSize, T* globalMin, T* globalMax) { \
    return blockMinMax<T>(src, srcStep, wide(roi), {minMap, minMapStep}, {maxMap, maxMapStep}, wide(blockSize),       \
                          globalMin, globalMax);                                                                      \
  }

BLOCK_MIN_MAX(8u, uint8_t)
BLOCK_MIN_MAX(16u, uint16_t)
BLOCK_MIN_MAX(16s, int16_t)
BLOCK_MIN_MAX(32f, float)

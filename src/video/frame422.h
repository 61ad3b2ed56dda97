// Resizing frames whose rows are Y U Y V, in bytes, without unpacking them.
#pragma once

#include "core/copy.h"
#include "resize/plan.h"

namespace olmi {

// The source pixels that taps may read, counted from that at `src`, and the destination pixels that round like inner
// ones. Columns are even.
struct Packed422 {
  Image<const uint8_t> src;
  Image<uint8_t> dst;  // the tile's first pixel
  Tile tile;
  Axis<float> x, y;
  Span srcColumns, srcRows, innerColumns, innerRows;
};

// A filtered row is luma, then chroma in pairs of U and V, whose pixel i has the weights of luma pixel i. The buffer
// holds a RowRing of y.taps such rows, and one in bytes.
template <int rounding, int edgeRounding = rounding>
void resample422(const Packed422& f, uint8_t* buffer) {
  const int64_t w = f.tile.width, left = f.tile.x, right = left + w, n = 2 * w;
  RowFilter<LowByte, float> luma(f.x, 1, left, right, true, true);
  RowFilter<HighByte, float> chroma(f.x, 2, left / 2, right / 2, true, true);
  luma.limit(f.srcColumns);
  chroma.limit({f.srcColumns.begin / 2, f.srcColumns.end / 2});
  RowRing<float> ring(f.y.taps, n, buffer);
  uint8_t* const bytes = buffer + RowRing<float>::bytes(f.y.taps, n);

  for (int64_t j = 0; j < f.tile.height; j++) {
    const int64_t y = f.tile.y + j;
    const float* rows[mostTaps];
    float weights[mostTaps];
    const auto place = [&](int k) { return std::clamp(f.y.first[y] + int64_t(k), f.srcRows.begin, f.srcRows.end - 1); };
    ring.find(f.y.taps, place, rows, [&](int64_t r, Image<float> out, int) {
      luma(reinterpret_cast<const LowByte*>(f.src.row(r)), out.first);
      chroma(reinterpret_cast<const HighByte*>(f.src.row(r)), out.first + w);
      return 1;
    });
    for (int k = 0; k < (f.y.taps == 2 ? 1 : f.y.taps); k++) weights[k] = f.y.weight(y, k);
    const auto combine = [&](auto mode, int64_t begin, int64_t end) {
      const float* from[mostTaps];
      for (int k = 0; k < f.y.taps; k++) from[k] = rows[k] + begin;
      if (begin < end) combineRows<uint8_t, mode>(from, weights, f.y.taps, end - begin, bytes + begin);
    };
    if constexpr (edgeRounding == rounding) {
      combine(std::integral_constant<int, rounding>(), 0, n);
    } else {
      const bool isEdge = y < f.innerRows.begin || y >= f.innerRows.end;
      const int64_t begin = isEdge ? w : f.innerColumns.begin - left, end = isEdge ? w : f.innerColumns.end - left;
      for (const int64_t plane : {int64_t(0), w}) {
        combine(std::integral_constant<int, edgeRounding>(), plane, plane + begin);
        combine(std::integral_constant<int, rounding>(), plane + begin, plane + end);
        combine(std::integral_constant<int, edgeRounding>(), plane + end, plane + w);
      }
    }
    const auto pack = [](auto y, auto uv) { return to<uint16_t>(y) | to<uint16_t>(uv) << 8; };
    mapRows<32>(pack, C1, {w, 1}, Image{reinterpret_cast<uint16_t*>(f.dst.row(j)), 0}, Image<const uint8_t>{bytes, 0},
                Image<const uint8_t>{bytes + w, 0});
  }
}

// The nearest pixels: first luma with any chroma, then the chroma of pairs. Destination row y is a copy of row rows[y].
// The buffer holds two bytes a pixel.
inline void move422(Image<const uint8_t> src, Image<uint8_t> dst, Tile tile, const Axis<Unweighted>& x,
                    const int32_t* rows, Span srcColumns, uint8_t* buffer) {
  RowFilter<uint16_t, Unweighted> pixels(x, 1, tile.x, tile.x + tile.width, true, true);
  RowFilter<uint32_t, Unweighted> pairs(x, 1, tile.x / 2, (tile.x + tile.width) / 2, true, true);
  pixels.limit(srcColumns);
  pairs.limit({srcColumns.begin / 2, srcColumns.end / 2});  // an odd column has none
  for (int64_t j = 0; j < tile.height; j++) {
    const int32_t row = rows[tile.y + j];
    uint8_t* const out = dst.row(j);
    if (j && row == rows[tile.y + j - 1]) {
      copyBytes(out, dst.row(j - 1), 2 * tile.width);
      continue;
    }
    pixels(reinterpret_cast<const uint16_t*>(src.row(row)), reinterpret_cast<uint16_t*>(out));
    pairs(reinterpret_cast<const uint32_t*>(src.row(row)), reinterpret_cast<uint32_t*>(buffer));
    const auto join = [](auto y, auto uv) { return (y & uint16_t(0xff)) | (uv & uint16_t(0xff00)); };
    const Image<uint16_t> words{reinterpret_cast<uint16_t*>(out), 0};
    mapRows(join, C1, {tile.width, 1}, words, Image<const uint16_t>{words.first, 0},
            Image<const uint16_t>{reinterpret_cast<const uint16_t*>(buffer), 0});
  }
}

}  // namespace olmi

// Local binary patterns: which samples around a pixel are no smaller than it, a bit for each. And how much two images
// of such codes differ.
#include <olmi/features.h>

#include <algorithm>

#include "core/math.h"
#include "core/shuffle.h"
#include "core/slide.h"
#include "core/window.h"

namespace olmi {
namespace {

// The samples, clockwise from the top left. The corners of 5 x 5 are closer to the circle at half the distance.
struct Place {
  int x, y;
};
constexpr Place ring3[] = {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};
constexpr Place ring5[] = {{-1, -1}, {0, -2}, {1, -1}, {2, 0}, {1, 1}, {0, 2}, {-1, 1}, {-2, 0}};
constexpr Place fineRing5[] = {{-2, -1}, {-1, -1}, {-1, -2}, {0, -2}, {1, -2}, {1, -1}, {2, -1}, {2, 0},
                               {2, 1},   {1, 1},   {1, 2},   {0, 2},  {-1, 2}, {-1, 1}, {-2, 1}, {-2, 0}};

// The sample that a bit stands for. Modes differ in the direction, and in whether bit 0 is the first sample or the
// last.
int sampleOf(int bit, int mode, int count) {
  const bool clockwise = mode & 1, fromLast = mode & 2;
  return (clockwise ? bit - fromLast : count - bit - fromLast) & (count - 1);
}

// A region with its neighbours: those in memory as they are, on all other sides the nearest pixel.
uint32_t replicated(int border) { return (uint32_t(border) & BorderInMem) | BorderReplicate; }

template <class T, class D, int count>
StatusCode findPatterns(const Place (&ring)[count], Image<const T> src, Image<D> dst, RoiSizeL roi, int mode,
                        int border) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(roi))) return error;
  const int radius = -ring[count - 1].x, side = 2 * radius + 1;
  Place place[count];
  for (int i = 0; i < count; i++) place[i] = ring[sampleOf(i, mode, count)];
  const WindowParts::Source source{inBytes(src), C1, sizeof(T), roi, replicated(border)};
  LocalScratch scratch;
  for (WindowParts part(source, centred({side, side}), scratch); part; part.next()) {
    const Image<const T> windows = part.windows<T>();
    const Image<D> to = part.in(dst, 1);
    for (int64_t y = 0; y < part.size.height; y++) {
      const T* sample[count];
      for (int i = 0; i < count; i++) sample[i] = windows.row(y + radius + place[i].y) + radius + place[i].x;
      const T* const pixels = windows.row(y + radius) + radius;
      forRuns<64>(part.size.width, [&](int64_t x, Lanes lanes, const auto& read) {
        const auto pixel = read(pixels + x);
        const auto eight = [&](int first) {
          Line code = 0;
#pragma unroll
          for (int i = 0; i < 8; i++)
            code = choose(lanesOf(read(sample[first + i] + x) >= pixel), code + uint8_t(1 << i), code);
          return code;
        };
        if constexpr (count == 8)
          put(to.row(y) + x, eight(0), lanes);
        else
          put(to.row(y) + x, bits<uint16_t>(alternating(eight(0), eight(8))), lanes);
      });
    }
  }
  return Ok;
}

// ---- differences of codes

Line countBits(Line v) {
  alignas(64) static constexpr uint8_t count[64] = {0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4, 0, 1, 1, 2, 1, 2,
                                                    2, 3, 1, 2, 2, 3, 2, 3, 3, 4, 0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3,
                                                    2, 3, 3, 4, 0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4};
  return lookup16(count, v & 15) + lookup16(count, shiftRight(v, 4));
}

// The bits in which the codes around a pixel differ, 5 x 5 of them, from those of the second image `shift` columns
// further right.
template <class T>
StatusCode compareCodes(Image<const T> a, Image<const T> b, Image<T> dst, RoiSizeL roi, int64_t shift, int border) {
  if (StatusCode error = firstError(pointers(a.first, b.first, dst.first), size(roi))) return error;
  constexpr int N = 64 / sizeof(T), size = 5, radius = 2;
  const int64_t w = roi.width, h = roi.height;
  shift = std::clamp(shift, -w, w);

  // Pieces of both images on the stack, with what lies around them.
  constexpr int rows = 8, columns = 512, room = columns + 2 * radius + N;
  T codes[2][rows][room] = {};
  const auto fetch = [&](int i, Image<const T> from, int64_t shift, int64_t x, int64_t y, RoiSizeL piece) {
    const auto beyond = [&](int side, int64_t count) { return border & side ? std::max<int64_t>(0, count) : 0; };
    const int64_t left = beyond(BorderInMemLeft, radius - shift), right = beyond(BorderInMemRight, radius + shift);
    const int64_t top = beyond(BorderInMemTop, radius), bottom = beyond(BorderInMemBottom, radius);
    const Image first{from.row(-top) - left, from.step};
    const EndlessImage image{BorderReplicate, C1, sizeof(T), inBytes(first), {left + w + right, top + h + bottom}};
    copyRegion({reinterpret_cast<uint8_t*>(codes[i]), sizeof codes[i][0]}, piece, image, left + x + shift, top + y);
  };

  for (int64_t left = 0; left < w; left += columns) {
    const int64_t n = std::min<int64_t>(columns, w - left), all = n + 2 * radius;
    uint8_t counts[size][room] = {}, sums[room] = {};  // of the last rows, and down the columns
    for (int64_t y = -radius; y < h + radius; y++) {
      const int64_t i = (y + radius) % rows;
      if (i == 0) {
        const RoiSizeL piece{all, std::min<int64_t>(rows, h + radius - y)};
        fetch(0, a, 0, left - radius, y, piece), fetch(1, b, shift, left - radius, y, piece);
      }
      uint8_t* const count = counts[(y + radius) % size];
      for (int64_t x = 0; x < all; x += N) {
        const auto differing = bits<uint8_t>(load<N>(codes[0][i] + x) ^ load<N>(codes[1][i] + x));
        const auto bytes = bits<T>(countBits(differing));
        const auto added = to<uint8_t>(sizeof(T) == 1 ? bytes : bytes + (bytes >> 8));
        store(sums + x, load<N>(sums + x) + added - load<N>(count + x)), store(count + x, added);
      }
      if (y < radius) continue;
      for (int64_t x = 0; x < n; x += N) {
        const auto sum = [&](int i) { return to<T>(load<N>(sums + x + i)); };
        put(dst.row(y - radius) + left + x, sum(0) + sum(1) + sum(2) + sum(3) + sum(4), firstLanes(n - x));
      }
    }
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_PATTERNS(size, types, T, D, ring)                                                                 \
  StatusCode olmiLBPImageMode##size##_##types##_C1R(const T* src, int srcStep, D* dst, int dstStep, RoiSize roi, \
                                                    int mode, int border) {                                      \
    return findPatterns<T, D>(ring, {src, srcStep}, {dst, dstStep}, wide(roi), mode, border);                    \
  }

EXPORT_PATTERNS(3x3, 8u, uint8_t, uint8_t, ring3)
EXPORT_PATTERNS(3x3, 32f8u, float, uint8_t, ring3)
EXPORT_PATTERNS(5x5, 8u, uint8_t, uint8_t, ring5)
EXPORT_PATTERNS(5x5, 32f8u, float, uint8_t, ring5)
EXPORT_PATTERNS(5x5, 8u16u, uint8_t, uint16_t, fineRing5)
EXPORT_PATTERNS(5x5, 32f16u, float, uint16_t, fineRing5)

#define EXPORT_COMPARISON(type, T)                                                                                \
  StatusCode olmiLBPImageHorizCorr_##type##_C1R(const T* src1, int src1Step, const T* src2, int src2Step, T* dst, \
                                                int dstStep, RoiSize roi, int horizShift, int border) {           \
    return compareCodes<T>({src1, src1Step}, {src2, src2Step}, {dst, dstStep}, wide(roi), horizShift, border);    \
  }

EXPORT_COMPARISON(8u, uint8_t)
EXPORT_COMPARISON(16u, uint16_t)

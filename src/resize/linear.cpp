// Linear interpolation.
#include "core/copy.h"
#include "resize/halve.h"

namespace olmi {
namespace {

// Bytes are weighted in 14 bits.
template <class T>
using Weight = std::conditional_t<sizeof(T) == 1, uint16_t, std::conditional_t<sizeof(T) == 8, double, float>>;

// T only chooses the type of the weights, so types of 16 bits and 32f get the same plan.
template <class T>
StatusCode init(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag) {
  using W = Weight<T>;
  // Only the right tap's weight is stored; the left one has the rest. For bytes, 1e-7 lifts
  // products that rounding left just below a whole number, as the conversion cuts. When an axis
  // doubles, position 0 has the fraction 0.75 and the weight 12288.
  fill<W>(layOut<W>(block, tag, InterLinear, src, dst, 2, 2),
          [](double fraction, W* w) { *w = sizeof(T) == 1 ? W(std::fma(16384., fraction, 1e-7)) : W(fraction); });
  return Ok;
}

StatusCode check(RoiSizeL src, RoiSizeL dst, const ResizePlan* block) {
  return firstError(pointers(block), sizes(src, dst), atLeast(src, 2));
}

// a + (b - a) * weight, to nearest. Halves go up; so does what is a hair below, where the whole part is odd.
int mix(int a, int b, int weight) {
  // At most 255 * 16384, which an int holds easily.
  const int sum = a * (16384 - weight) + b * weight;
  // With a = 1, b = 2 and weight 8191, the sum is 24575 and its whole part 1 is odd: 24575 + 8192
  // + 1 makes 2. With a = 2 and b = 3 it is 40959, the added bit is 0, and the result stays 2.
  return (sum + 8192 + (sum >> 14 & 1)) >> 14;
}

// Where both taps of one axis are the same edge pixel, bytes are interpolated along the other axis in one step. Returns
// the rest of the tile.
Tile edges(const ResizeCall<uint8_t>& c) {
  const Tile tile = c.tile();
  const Edges inMemory = c.inMemory();
  const auto x = c.plan().x.as<uint16_t>(), y = c.plan().y.as<uint16_t>();
  const Image<const uint8_t> src = c.source();
  const int channels = c.channels;
  // Positions outside these spans have a tap that must be replaced by the edge pixel. If 2 pixels
  // become 4 and nothing beside them is in memory, the first taps are -1, 0, 0 and 1: positions 0
  // and 3 are edges, 1 and 2 remain.
  const Span columns = insideSource(x, tile.x, tile.x + tile.width, inMemory.left, inMemory.right);
  const Span rows = insideSource(y, tile.y, tile.y + tile.height, inMemory.top, inMemory.bottom);

  // All rows of an edge are the same.
  const auto edgeRows = [&](int64_t begin, int64_t end) {
    // This comes before any look at the tables: behind the last row, begin may be the table's
    // length.
    if (begin == end) return;
    // The first tap is -1 above the source and the last row at its bottom; both become the row
    // that the two taps share.
    const uint8_t* const from = src.row(std::clamp<int64_t>(y.first[begin], 0, y.srcLength - 1));
    uint8_t* const first = c.dst.row(begin - tile.y);
    for (int64_t i = 0; i < tile.width; i++) {
      const int64_t left = x.first[tile.x + i], right = left + 1;
      // Only a side that isn't in memory is clamped. In a corner both taps become one pixel, which
      // mix() returns unchanged.
      const uint8_t* const a = from + (inMemory.left ? left : std::max<int64_t>(left, 0)) * channels;
      const uint8_t* const b = from + (inMemory.right ? right : std::min(right, x.srcLength - 1)) * channels;
      for (int k = 0; k < channels; k++) first[i * channels + k] = uint8_t(mix(a[k], b[k], x.weights[tile.x + i]));
    }
    for (int64_t j = begin + 1; j < end; j++) copyBytes(c.dst.row(j - tile.y), first, tile.width * channels);
  };
  // All pixels of an edge in one row are the same.
  const auto edgeColumns = [&](int64_t begin, int64_t end) {
    if (begin == end) return;
    const int64_t place = std::clamp<int64_t>(x.first[begin], 0, x.srcLength - 1) * channels;
    // Corners belong to edgeRows(). In these rows both vertical taps can be read, so b needs no
    // clamping.
    for (int64_t j = rows.begin; j < rows.end; j++) {
      const uint8_t *const a = src.row(y.first[j]) + place, *const b = a + src.step;
      uint8_t* const first = c.dst.row(j - tile.y) + (begin - tile.x) * channels;
      for (int k = 0; k < channels; k++) first[k] = uint8_t(mix(a[k], b[k], y.weights[j]));
      // Each sample repeats the one a pixel before it, which spreads the first pixel to the right.
      for (int64_t i = channels; i < (end - begin) * channels; i++) first[i] = first[i - channels];
    }
  };
  edgeRows(tile.y, rows.begin);
  edgeColumns(tile.x, columns.begin);
  edgeColumns(columns.end, tile.x + tile.width);
  edgeRows(rows.end, tile.y + tile.height);
  // Still in positions of the destination, so that the plan's tables fit.
  return {columns.begin, rows.begin, columns.end - columns.begin, rows.end - rows.begin};
}

// The same as by way of the weights, which are all one half.
template <class T>
constexpr auto meanOfFour = [](auto top, auto bottom, const auto& left, const auto& right) {
  if constexpr (sizeof(T) == 2) {
    return meanOfWords(top, bottom, left, right);
  } else {
    // Left and right are joined first, then top and bottom. For reals the order can change the
    // last bit.
    const auto mean = [](auto a, auto b) { return fma(b - a, T(0.5), a); };
    return mean(mean(left(top), right(top)), mean(left(bottom), right(bottom)));
  }
};

template <class T>
StatusCode work(const ResizeCall<T>& c) {
  using W = Weight<T>;
  // The border is checked first. Asking for W refuses a plan made for bytes when the pixels are
  // wider, and the reverse.
  if (StatusCode status = firstError(borders(c.border, BorderReplicate), c.template check<W>(InterLinear)))
    return status;
  const ResizePlan& p = c.plan();
  // Position i has its centre at 2 * i + 0.5, so its taps 2 * i and 2 * i + 1 lie in the source
  // and no border matters. c.src already begins at the tile's first source pixel.
  if (p.halves()) {
    if constexpr (sizeof(T) == 1)
      halveBytes(c, [](auto sum) { return (sum + 2) >> 2; });
    else
      halve(c, meanOfFour<T>);
    return p.clips(c.size);
  }
  const Tile tile = c.tile();
  Tile inner = tile;
  if constexpr (sizeof(T) == 1) inner = edges(c);
  // The output moves along with the inner tile, as resample() gets the place of that tile's first
  // pixel.
  T* const first = c.dst.row(inner.y - tile.y) + (inner.x - tile.x) * c.channels;
  // A tile may consist of edges alone; then nothing is left to do.
  if (inner.width && inner.height)
    resample(c.source(), {first, c.dst.step}, c.channels, inner, p.x.as<W>(), p.y.as<W>(), c.inMemory(), c.buffer);
  return p.clips(c.size);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_INIT(type, T)                                                                   \
  StatusCode olmiResizeLinearInit_##type(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan) { \
    const RoiSizeL src = wide(srcSize), dst = wide(dstSize);                                   \
    if (StatusCode status = check(src, dst, plan)) return status;                              \
    return init<T>(src, dst, plan, planTag<int>);                                              \
  }
EXPORT_INIT(8u, uint8_t)
EXPORT_INIT(16u, uint16_t)
EXPORT_INIT(16s, int16_t)
EXPORT_INIT(32f, float)
EXPORT_INIT(64f, double)

StatusCode olmiResizeLinearInit_L(RoiSizeL src, RoiSizeL dst, int dataType, ResizePlan* plan) {
  const StatusCode type = dataType == DataType64f ? Ok : commonTypes(dataType);
  if (StatusCode status = firstError(check(src, dst, plan), type, plannable(src, dst))) return status;
  // Types of 16 bits go with float, whose weights they use.
  const auto run = dataType == DataType8u ? init<uint8_t> : dataType == DataType64f ? init<double> : init<float>;
  return run(src, dst, plan, planTag<int64_t>);
}

EXPORT_RESIZE(Linear, work, 8u, uint8_t)
EXPORT_RESIZE(Linear, work, 16u, uint16_t)
EXPORT_RESIZE(Linear, work, 16s, int16_t)
EXPORT_RESIZE(Linear, work, 32f, float)
EXPORT_RESIZE(Linear, work, 64f, double)

// Min, Max, MinMax, MinIndx, MaxIndx and BlockMinMax.
#include <olmi/statistics.h>

#include <bit>
#include <cmath>
#include <cstring>
#include <tuple>

#include "core/control.h"
#include "core/exports.h"
#include "core/reduce.h"

namespace olmi {
namespace {

// The ends of a type's order, infinities included.
template <class T>
constexpr T bottom = std::is_integral_v<T> ? lowest<T> : -std::numeric_limits<T>::infinity();
template <class T>
constexpr T top = std::is_integral_v<T> ? highest<T> : std::numeric_limits<T>::infinity();

template <bool greatest>
constexpr auto beats = [](auto a, auto b) { return greatest ? a > b : a < b; };

// The better of two. Nothing is better than a and no NaN is: samples go second, so that NaNs are passed over.
template <bool greatest>
constexpr auto better = [](auto a, auto b) { return beats<greatest>(b, a) ? b : a; };

// The least and the greatest of some samples. At first there are none, and the ends are reversed.
template <class V>
struct Range {
  V min = V(top<Element<V>>), max = V(bottom<Element<V>>);
};
template <class V>
Range<V> choose(Lanes lanes, const Range<V>& a, const Range<V>& b) {
  return {olmi::choose(lanes, a.min, b.min), olmi::choose(lanes, a.max, b.max)};
}
constexpr auto include = [](auto range, auto v) {
  return decltype(range){better<false>(range.min, v), better<true>(range.max, v)};
};

// The extreme of each channel and the first row that holds it.
template <bool greatest, class T>
class Extreme {
 public:
  static constexpr T end = greatest ? top<T> : bottom<T>;
  T value[4];
  int64_t row[4] = {};

  explicit Extreme(Layout layout) : layout_{layout.channels}, known_(layout_, none) { std::fill_n(value, 4, none[0]); }

  // Looks at the lanes after row y. Says whether that brought anything new.
  template <class V>
  bool update(V a, V b, V c, int64_t y) {
    constexpr int N = laneCount<V>;
    const auto isNew = [&](V v, int i) { return beats<greatest>(v, load<N>(known_.lanes + i * N)); };
    if (!lanesOf(isNew(a, 0) | isNew(b, 1) | isNew(c, 2))) return false;
    const auto lanes = foldChannels(a, b, c, layout_.channels, better<greatest>);
    for (int i = 0; i < layout_.channels; i++)
      if (beats<greatest>(lanes[i], value[i])) value[i] = lanes[i], row[i] = y;
    known_ = Constant(layout_, value);
    return true;
  }

  bool reachedEnd(int channels) const {
    return std::all_of(value, value + channels, [](T v) { return v == end; });
  }

  // The value without infinities that are worse than any number.
  T finite(int channel) const { return better<greatest>(greatest ? lowest<T> : highest<T>, value[channel]); }

 private:
  static constexpr T worst = greatest ? bottom<T> : top<T>, none[4] = {worst, worst, worst, worst};
  Layout layout_;
  Constant<T> known_;
};

template <class T>
using Extremes = std::tuple<Extreme<false, T>, Extreme<true, T>>;  // std::get<greatest>

// Reads no further than to the row in which all that is wanted has reached the end of its type. Where the rows of the
// extremes aren't wanted, several are read before it looks; then both extremes are found, since only the two together
// tell that nothing was a number.
template <class T>
Extremes<T> extremes(Layout layout, RoiSizeL roi, Image<const T> src, bool wantsMin, bool wantsMax, bool wantsRows) {
  const NoTraps<T> noTraps;
  Extremes<T> found{layout, layout};
  auto& [min, max] = found;
  constexpr int N = 64 / sizeof(T);
  Range<Vec<T, N>> lanes[3];
  for (int64_t y = 0; y < roi.height; y++) {
    reduceRow<N>(lanes, include, 0, roi.width * layout.channels, src.row(y));
    if (!wantsRows && (y + 1) % 16 && y + 1 < roi.height) continue;
    const bool less = (wantsMin || !wantsRows) && min.update(lanes[0].min, lanes[1].min, lanes[2].min, y);
    const bool more = (wantsMax || !wantsRows) && max.update(lanes[0].max, lanes[1].max, lanes[2].max, y);
    if ((less || more) && (!wantsMin || min.reachedEnd(layout.colours())) &&
        (!wantsMax || max.reachedEnd(layout.colours())))
      break;
  }
  return found;
}

template <bool greatest, class T>
StatusCode extreme(Layout layout, const T* src, int step, RoiSizeL roi, T* value) {
  if (StatusCode error = firstError(pointers(src, value), size(roi))) return error;
  const auto found = extremes(layout, roi, Image{src, step}, !greatest, greatest, false);
  const auto& [min, max] = found;
  const auto& wanted = std::get<greatest>(found);
  for (int i = 0; i < layout.colours(); i++) value[i] = wanted.finite(i);
  if (layout.channels == 1) value[0] = min.value[0] > max.value[0] ? T(NAN) : wanted.value[0];
  return Ok;
}

template <class T>
StatusCode minMax(Layout layout, const T* src, int step, RoiSizeL roi, T* min, T* max) {
  if (StatusCode error = firstError(pointers(src, min, max), size(roi))) return error;
  const auto found = extremes(layout, roi, Image{src, step}, true, true, false);
  for (int i = 0; i < layout.colours(); i++) {
    const bool nan = std::isnan(float(src[i]));
    min[i] = nan ? src[i] : std::get<false>(found).finite(i);
    max[i] = nan ? src[i] : std::get<true>(found).finite(i);
  }
  return Ok;
}

// The first pixel of a row that holds the value in one channel; 0 where none does.
template <class T>
int64_t column(const T* row, int64_t width, int channel, int channels, T value) {
  constexpr int run = 48;  // a whole number of pixels in every layout
  Lanes own = 0;
  for (int i = channel; i < run; i += channels) own |= Lanes(1) << i;
  for (int64_t i = 0, n = width * channels; i < n; i += run) {
    const Lanes lanes = own & firstLanes(n - i);
    if (Lanes found = lanes & lanesOf(load<64>(row + i, lanes) == value))
      return (i + std::countr_zero(found)) / channels;
  }
  return 0;
}

template <bool greatest, class T>
StatusCode position(Layout layout, const T* src, int step, RoiSizeL roi, T* value, int* x, int* y) {
  if (StatusCode error = firstError(pointers(src, value, x, y), size(roi))) return error;
  const Image<const T> image{src, step};
  const auto found = std::get<greatest>(extremes(layout, roi, image, !greatest, greatest, true));
  for (int i = 0; i < layout.colours(); i++) {
    const bool nan = std::isnan(float(src[i])) && (greatest || layout.channels > 1);
    value[i] = nan ? src[i] : greatest && layout.channels == 1 ? found.value[i] : found.finite(i);
    y[i] = nan ? 0 : int(found.row[i]);
    x[i] = nan ? 0 : int(column(image.row(found.row[i]), roi.width, i, layout.channels, found.value[i]));
  }
  return Ok;
}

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

template <class T>
StatusCode blockMinMax(const T* src, int srcStep, RoiSizeL roi, T* minMap, int minMapStep, T* maxMap, int maxMapStep,
                       RoiSizeL block, T* globalMin, T* globalMax) {
  const int64_t bytes = sizeof(T);
  if (!src || (!minMap && !maxMap)) return ErrNullPointer;
  if (StatusCode error = firstError(size(roi), size(block), rowsFit(srcStep, roi.width * bytes))) return error;
  const int64_t mapWidth = (roi.width + block.width - 1) / block.width;
  if (minMap && minMapStep < mapWidth * bytes) return ErrStep;
  if (maxMap && maxMapStep < mapWidth * bytes) return ErrStep;
  const NoTraps<T> noTraps;

  // Narrow blocks are read side by side, a lane for each column; in a block that has more columns than there are lanes
  // they take turns. The lanes of many blocks are then brought together at once.
  constexpr int64_t N = 64 / sizeof(T), lanes = 3 * N, most = 10 * lanes;
  const int64_t width = std::min(block.width, lanes), together = lanes / width;
  alignas(64) T min[most + 2 * lanes] = {}, max[most + 2 * lanes] = {};
  Range<Vec<T, N>> all;
  for (int64_t mapY = 0, y0 = 0; y0 < roi.height; mapY++, y0 += block.height)
    for (int64_t mapX = 0, end; mapX < mapWidth; mapX = end) {
      end = std::min(mapWidth, mapX + most / width / together * together);
      int64_t n = 0;
      for (int64_t x = mapX; x < end; x += together, n += together * width) {
        Range<Vec<T, N>> columns[3];
        for (int64_t y = y0; y < std::min(roi.height, y0 + block.height); y++) {
          const T* row = Image{src, srcStep}.row(y) + x * block.width;
          reduceRow<N>(columns, include, 0, std::min(together * block.width, roi.width - x * block.width), row);
          // The processor doesn't see that the next blocks to the right will follow.
          for (int i = 0; i < 3; i++) __builtin_prefetch(row + together * block.width + i * N);
        }
        for (int i = 0; i < 3; i++) {
          store(min + n + i * N, columns[i].min), store(max + n + i * N, columns[i].max);
          all = {better<false>(all.min, columns[i].min), better<true>(all.max, columns[i].max)};
        }
      }
      slide<false>(min, n, width);
      slide<true>(max, n, width);
      if constexpr (std::is_floating_point_v<T>)
        for (int64_t i = 0; i < n; i += N) {
          const Vec<T, N> least = load<N>(min + i), greatest = load<N>(max + i);
          store(min + i, least > greatest ? T(NAN) : least);
          store(max + i, least > greatest ? T(NAN) : greatest);
        }
      const auto write = [&](T* map, int64_t step, const T* value) {
        if (!map) return;
        T* row = Image{map, step}.row(mapY);
        // Rows may stand at any address. Vectors would gather.
#pragma clang loop vectorize(disable)
        for (int64_t x = mapX; x < end; x++, value += width) std::memcpy(row + x, value, sizeof(T));
      };
      write(minMap, minMapStep, min);
      write(maxMap, maxMapStep, max);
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

#define EXTREMES(L, type, T)                                                                               \
  StatusCode olmiMin_##type##_##L##R(const T* src, int srcStep, RoiSize roi, T* min) {                     \
    return extreme<false>(L, src, srcStep, wide(roi), min);                                                \
  }                                                                                                        \
  StatusCode olmiMax_##type##_##L##R(const T* src, int srcStep, RoiSize roi, T* max) {                     \
    return extreme<true>(L, src, srcStep, wide(roi), max);                                                 \
  }                                                                                                        \
  StatusCode olmiMinMax_##type##_##L##R(const T* src, int srcStep, RoiSize roi, T* min, T* max) {          \
    return minMax(L, src, srcStep, wide(roi), min, max);                                                   \
  }                                                                                                        \
  StatusCode olmiMinIndx_##type##_##L##R(const T* src, int srcStep, RoiSize roi, T* min, int* x, int* y) { \
    return position<false>(L, src, srcStep, wide(roi), min, x, y);                                         \
  }                                                                                                        \
  StatusCode olmiMaxIndx_##type##_##L##R(const T* src, int srcStep, RoiSize roi, T* max, int* x, int* y) { \
    return position<true>(L, src, srcStep, wide(roi), max, x, y);                                          \
  }

#define ALL_EXTREMES(type, T)                                                                                         \
  EXPORT_LAYOUTS(EXTREMES, type, T)                                                                                   \
  StatusCode olmiBlockMinMax_##type##_C1R(const T* src, int srcStep, RoiSize roi, T* minMap, int minMapStep,          \
                                          T* maxMap, int maxMapStep, RoiSize blockSize, T* globalMin, T* globalMax) { \
    return blockMinMax(src, srcStep, wide(roi), minMap, minMapStep, maxMap, maxMapStep, wide(blockSize), globalMin,   \
                       globalMax);                                                                                    \
  }

ALL_EXTREMES(8u, uint8_t)
ALL_EXTREMES(16u, uint16_t)
ALL_EXTREMES(16s, int16_t)
ALL_EXTREMES(32f, float)

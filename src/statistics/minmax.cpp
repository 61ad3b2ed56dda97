// Min, Max, MinMax, MinIndx and MaxIndx.
#include <olmi/statistics.h>

#include <bit>
#include <cmath>
#include <tuple>

#include "core/control.h"
#include "core/exports.h"
#include "core/reduce.h"
#include "statistics/range.h"

namespace olmi {
namespace {

// The extreme of each channel and the first row that holds it.
template <bool greatest, class T>
class Extreme {
 public:
  // Nothing can beat this value, so a search whose wanted channels all hold it can stop.
  static constexpr T end = greatest ? top<T> : bottom<T>;
  T value[4];
  int64_t row[4] = {};

  // Channels start at the value that any better one replaces, with row 0. Where nothing beats the
  // start, as for the minimum of bytes that are all 255, row 0 stands and is right. known_ is
  // built from layout_, which has to stay declared before it.
  explicit Extreme(Layout layout) : layout_{layout.channels}, known_(layout_, none) { std::fill_n(value, 4, none[0]); }

  // Looks at the lanes after row y. Says whether that brought anything new.
  template <class V>
  bool update(V a, V b, V c, int64_t y) {
    constexpr int N = laneCount<V>;
    // The known extremes are repeated over all lanes, so one comparison per vector settles the
    // common case in which no lane brings anything better, and the costly folding into channels is
    // skipped.
    const auto isNew = [&](V v, int i) { return beats<greatest>(v, load<N>(known_.lanes + i * N)); };
    if (!lanesOf(isNew(a, 0) | isNew(b, 1) | isNew(c, 2))) return false;
    const auto lanes = foldChannels(a, b, c, layout_.channels, better<greatest>);
    // Only a strictly better value replaces the old one. An equal value further down thus leaves
    // the first row in place.
    for (int i = 0; i < layout_.channels; i++)
      if (beats<greatest>(lanes[i], value[i])) value[i] = lanes[i], row[i] = y;
    // The next call compares with these lanes, so they have to follow every change of value.
    known_ = Constant(layout_, value);
    return true;
  }

  bool reachedEnd(int channels) const {
    return std::all_of(value, value + channels, [](T v) { return v == end; });
  }

  // The value without infinities that are worse than any number.
  T finite(int channel) const { return better<greatest>(greatest ? lowest<T> : highest<T>, value[channel]); }

 private:
  // The start for each channel. If no number turns up, the minimum stays above the maximum, which
  // extreme() uses to recognise that case.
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
  // Three vectors hold a whole number of pixels for 1, 3 or 4 channels: 48 samples for floats, 192
  // for bytes. Each lane therefore keeps its channel from run to run. The lanes are not reset
  // between rows but gather everything read so far.
  Range<Vec<T, N>> lanes[3];
  for (int64_t y = 0; y < roi.height; y++) {
    reduceRow<N>(lanes, include, 0, roi.width * layout.channels, src.row(y));
    // With 40 rows it looks after rows 15, 31 and 39; the last row must always be looked at, or
    // its values would be lost.
    if (!wantsRows && (y + 1) % 16 && y + 1 < roi.height) continue;
    // Two separate statements, so that news about the minimum can't keep the maximum from being
    // updated.
    const bool less = (wantsMin || !wantsRows) && min.update(lanes[0].min, lanes[1].min, lanes[2].min, y);
    const bool more = (wantsMax || !wantsRows) && max.update(lanes[0].max, lanes[1].max, lanes[2].max, y);
    // The ends can only have been reached when something changed, so other rows skip the test.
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
  // A single channel keeps its infinities, unlike the loop above, and gives NaN if the two
  // extremes are still crossed. With integers they no longer are once a row has been read.
  if (layout.channels == 1) value[0] = min.value[0] > max.value[0] ? T(NAN) : wanted.value[0];
  return Ok;
}

template <class T>
StatusCode minMax(Layout layout, const T* src, int step, RoiSizeL roi, T* min, T* max) {
  if (StatusCode error = firstError(pointers(src, min, max), size(roi))) return error;
  const auto found = extremes(layout, roi, Image{src, step}, true, true, false);
  for (int i = 0; i < layout.colours(); i++) {
    // A NaN in a channel's first pixel becomes both results. A channel of nothing but NaN is
    // covered by this as well, so the extremes needn't be compared here.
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
  // One bit for each sample of the channel: bits 1, 4, 7 and so on up to 46 for channel 1 of 3.
  // Bits from 48 on stay clear, since those samples belong to the next run.
  for (int i = channel; i < run; i += channels) own |= Lanes(1) << i;
  for (int64_t i = 0, n = width * channels; i < n; i += run) {
    // Near the end of the row this leaves out the lanes behind it.
    const Lanes lanes = own & firstLanes(n - i);
    // The lowest bit is the leftmost match, and the division drops the channel: bit 4 of the run
    // at 48 is sample 52, which is pixel 17 of three channels.
    if (Lanes found = lanes & lanesOf(load<64>(row + i, lanes) == value))
      return (i + std::countr_zero(found)) / channels;
  }
  return 0;
}

template <bool greatest, class T>
StatusCode position(Layout layout, const T* src, int step, RoiSizeL roi, T* value, int* x, int* y) {
  if (StatusCode error = firstError(pointers(src, value, x, y), size(roi))) return error;
  const Image<const T> image{src, step};
  // Only the wanted extreme is kept up to date here, as rows are asked for; the other one keeps
  // its start values.
  const auto found = std::get<greatest>(extremes(layout, roi, image, !greatest, greatest, true));
  for (int i = 0; i < layout.colours(); i++) {
    // A NaN in the first pixel wins with its position 0, 0, except for the minimum of a single
    // channel.
    const bool nan = std::isnan(float(src[i])) && (greatest || layout.channels > 1);
    value[i] = nan ? src[i] : greatest && layout.channels == 1 ? found.value[i] : found.finite(i);
    y[i] = nan ? 0 : int(found.row[i]);
    // Searches for the raw extreme instead of value[i], because finite() may have put a number
    // there that the row doesn't contain.
    x[i] = nan ? 0 : int(column(image.row(found.row[i]), roi.width, i, layout.channels, found.value[i]));
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// L is both pasted into the names and passed on as the layout, so it has to be the name of a
// layout constant.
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

EXPORT_LAYOUTS(EXTREMES, 8u, uint8_t)
EXPORT_LAYOUTS(EXTREMES, 16u, uint16_t)
EXPORT_LAYOUTS(EXTREMES, 16s, int16_t)
EXPORT_LAYOUTS(EXTREMES, 32f, float)

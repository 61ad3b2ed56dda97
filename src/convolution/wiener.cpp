// The Wiener filter: a pixel moves towards the mean of its neighbourhood, the further the less they vary beyond noise.
#include <olmi/convolution.h>

#include <cmath>

#include "core/add_windows.h"
#include "core/control.h"
#include "core/exports.h"
#include "core/math.h"
#include "core/parts.h"
#include "core/reduce.h"
#include "core/round.h"
#include "core/slide.h"
#include "core/sums.h"

namespace olmi {
namespace {

template <class T>
struct WienerCall {
  Layout layout;
  Image<const T> src;
  Image<T> dst;
  RoiSizeL roi, mask;
  PixelPointL anchor;  // counts from the right and from the bottom
  float* noise;        // of each colour, as a share of the squared range of values
  uint8_t* buffer;
  bool hasMarks = false;  // for missing pixels: values beside which running sums lose the others

  int64_t pixels() const { return mask.width * mask.height; }
  // The first pixel of the first window.
  Image<const T> windows() const {
    return {src.row(anchor.y + 1 - mask.height) + (anchor.x + 1 - mask.width) * layout.channels, src.step};
  }
};

// Whether noise is too little to tell.
bool isNone(float noise) { return std::fabs(noise) < 0x1p-23f; }

// Calls row(x, y, sums, squares, lanes) for the windows of every 16 samples from x on in row y of the region: the sums
// of their values and of the squares. Without marks both are carried from row to row in the buffer, exactly for
// integers.
template <int channels, class Sum, class T, class Row>
void eachWindow(const WienerCall<T>& c, const Row& row) {
  constexpr int N = 16;
  const int64_t n = c.roi.width * channels, width = c.mask.width, height = c.mask.height;
  const Image<const T> windows = c.windows();
  if constexpr (std::is_same_v<T, float>)
    if (c.hasMarks) {
      const auto samples = [=](int64_t x, int64_t y, Lanes lanes) {
        return to<double>(get<N>(windows.row(y) + x, lanes));
      };
      return addWindows(samples, {n, c.roi.height}, c.mask, channels, row);
    }

  double* const sums = Parts(c.buffer, 16).take<double>(2 * n);
  double* const squares = sums + n;
  std::fill_n(sums, 2 * n, 0.0);
  // The changes of the sums when a row enters the windows and another one leaves them: change(in, out) of both samples
  // in a column.
  const auto changes = [](const T* in, const T* out, const auto& change) {
    return [=](int64_t i, Lanes lanes) {
      const auto at = [=](const T* row) { return to<Sum>(get<N>(row + i, lanes)); };
      return change(at(in), out ? at(out) : Vec<Sum, N>(0));
    };
  };
  for (int64_t r = 0; r < height + c.roi.height - 1; r++) {
    const T *const in = windows.row(r), *const out = r < height ? nullptr : windows.row(r - height);
    const auto carried = [](double* p, auto change, Lanes lanes) {
      const auto sum = load<N>(p, lanes) + to<double>(change);
      put(p, sum, lanes);
      return sum;
    };
    slidingSumsOf<channels, Sum>(changes(in, out, [](auto a, auto b) { return a - b; }), n, width,
                                 [&](int64_t x, auto change, Lanes lanes) { carried(sums + x, change, lanes); });
    slidingSumsOf<channels, Sum>(changes(in, out, [](auto a, auto b) { return (a - b) * (a + b); }), n, width,
                                 [&](int64_t x, auto change, Lanes lanes) {
                                   const auto square = carried(squares + x, change, lanes);
                                   if (r >= height - 1) row(x, r - height + 1, load<N>(sums + x, lanes), square, lanes);
                                 });
  }
}

template <int channels, class Sum, class T>
void filter(const WienerCall<T>& c, double range) {
  constexpr int N = 16;
  const int colours = c.layout.colours();
  const double pixels = double(c.pixels());
  const float w = 1 / float(c.pixels()), scale = float(range * range);
  // The variance of a window times the square of its number of pixels: 0 where all are the same integer.
  const auto spread = [=](auto sum, auto square) { return fma(square, pixels, -sum * sum); };

  float noise[4] = {};  // a variance, times the number of pixels
  if (std::any_of(c.noise, c.noise + colours, isNone)) {
    // Every third register begins in the same channel.
    Vec<double, N> totals[3] = {};
    eachWindow<channels, Sum>(c, [&](int64_t x, int64_t, auto sum, auto square, Lanes lanes) {
      const auto v = spread(sum, square);
      totals[x / N % 3] += choose(lanes & lanesOf(v > 0), v, decltype(v)(0));
    });
    double total[4] = {};
    for (int i = 0; i < 3 * N; i++) total[i % channels] += totals[i / N][i % N];
    for (int i = 0; i < colours; i++) {
      const double variance = range > 0 ? total[i] / pixels / pixels / double(c.roi.width * c.roi.height) : 0;
      noise[i] = float(variance * pixels);
      c.noise[i] = variance > 0 ? float(variance / (range * range)) : 0;
    }
  } else {
    for (int i = 0; i < colours; i++) noise[i] = c.noise[i] * scale * float(pixels);
  }
  if (std::any_of(noise, noise + colours, isNone))
    return mapImage([](auto v) { return v; }, c.layout, c.roi, c.dst, c.src);

  for (float& v : noise) v *= float(pixels);
  const Constant<float> floor(c.layout, noise);
  const Lanes stored = storedLanes(c.layout);
  eachWindow<channels, Sum>(c, [&](int64_t x, int64_t y, auto sum, auto square, Lanes lanes) {
    const auto v = to<float>(spread(sum, square)), least = load<N>(floor.lanes + x / N % 3 * N);
    const auto mean = to<float>(sum) * w, pixel = to<float>(load<N>(c.src.row(y) + x, lanes));
    const auto result = v > least ? mean + (v - least) / v * (pixel - mean) : mean;
    if constexpr (std::is_same_v<T, float>)
      put(c.dst.row(y) + x, result, lanes & stored);
    else  // it lies between two values of the type
      put(c.dst.row(y) + x, whole<T, RoundAsSet>(result), lanes & stored);
  });
}

// The least and the greatest of some values, and their greatest magnitude: as bits, which are in the same order and end
// with infinity and NaN.
struct Range {
  Floats least = INFINITY, most = -INFINITY;
  Vec<uint32_t, 16> magnitude = 0;
};
Range choose(Lanes lanes, const Range& a, const Range& b) {
  return {olmi::choose(lanes, a.least, b.least), olmi::choose(lanes, a.most, b.most),
          olmi::choose(lanes, a.magnitude, b.magnitude)};
}
Range join(const Range& a, const Range& b) {
  return {b.least < a.least ? b.least : a.least, b.most > a.most ? b.most : a.most,
          __builtin_elementwise_max(a.magnitude, b.magnitude)};
}

// The range of the values that windows cover.
Range range(const WienerCall<float>& c) {
  const auto include = [](const Range& all, Floats v) {
    return join(all, {v, v, bits<uint32_t>(__builtin_elementwise_abs(v))});
  };
  Range lanes[3];
  const int64_t n = (c.roi.width + c.mask.width - 1) * c.layout.channels;
  for (int64_t y = 0; y < c.roi.height + c.mask.height - 1; y++)
    reduceRow<16>(lanes, include, 0, n, c.windows().row(y));
  return choose(storedLanes(c.layout), join(join(lanes[0], lanes[1]), lanes[2]), Range());
}

StatusCode masks(RoiSizeL mask) { return mask.width <= 1 || mask.height <= 1 ? ErrMaskSize : Ok; }

template <class T>
StatusCode filterWiener(WienerCall<T> c) {
  const auto [x, y] = c.anchor;
  if (StatusCode error = firstError(pointers(c.src.first, c.dst.first, c.noise, c.buffer), size(c.roi), masks(c.mask),
                                    x < 0 || x >= c.mask.width || y < 0 || y >= c.mask.height ? ErrAnchor : Ok,
                                    steps(c.src.step, c.dst.step)))
    return error;
  for (int i = 0; i < c.layout.colours(); i++)
    if (!(c.noise[i] >= 0 && c.noise[i] < 1)) return ErrNoiseLevel;

  const ControlScope noTraps(maskAll);  // flat windows divide by a variance of 0
  double span = sizeof(T) == 1 ? 255 : 65535;
  if constexpr (std::is_same_v<T, float>) {
    const Range all = range(c);
    span = __builtin_reduce_max(all.most) - __builtin_reduce_min(all.least);
    c.hasMarks = __builtin_reduce_max(all.magnitude) > __builtin_bit_cast(uint32_t, 0x1p24f);
  }
  withOneOf<1, 3, 4>(c.layout.channels, [&]<int channels>(std::integral_constant<int, channels>) {
    // Squares of bytes add up in 32 bits along a row, unless the mask is very wide.
    if constexpr (std::is_same_v<T, uint8_t>)
      if (c.mask.width <= 33000) return filter<channels, int32_t>(c, span);
    filter<channels, double>(c, span);
  });
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiFilterWienerGetBufferSize(RoiSize dstRoiSize, RoiSize maskSize, int channels, int* bufferSize) {
  const RoiSizeL roi = wide(dstRoiSize), mask = wide(maskSize);
  if (StatusCode error = firstError(pointers(bufferSize), size(roi), channelCount(channels), masks(mask))) return error;
  const int64_t samples = (roi.width * channels + (channels == 1 ? mask.width : 0) + 6) / 4 * 4;
  return report(16 * samples + 15, bufferSize);
}

#define EXPORT_WIENER(L, type, T)                                                                                    \
  StatusCode olmiFilterWiener_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,           \
                                              RoiSize mask, PixelPoint anchor, float* noise, uint8_t* buffer) {      \
    return filterWiener<T>({L, {src, srcStep}, {dst, dstStep}, wide(roi), wide(mask), wide(anchor), noise, buffer}); \
  }

EXPORT_LAYOUTS(EXPORT_WIENER, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_WIENER, 16s, int16_t)
EXPORT_LAYOUTS(EXPORT_WIENER, 32f, float)

// Pictures that were blurred by a known kernel become sharp again: by the inverse of the kernel's spectrum, or by steps
// towards a picture whose blur is the one that is seen.
#include <olmi/convolution.h>
#include <olmi/filter.h>

#include <cmath>

#include "convolution/tiles.h"
#include "core/control.h"
#include "core/parts.h"
#include "core/slide.h"
#include "filter/correlate.h"

namespace olmi {
namespace {

// The square kernel of one channel. Convolved with it, a pixel spreads `before` columns and rows to the left and
// upwards, and `after` the other way.
struct Blur {
  const float* taps;
  int64_t size;
  float threshold;

  int64_t before() const { return size / 2; }
  int64_t after() const { return size - 1 - before(); }
};

// Copies one channel of an image and continues it by `before` and `after` pixels, since what lies beyond its edges was
// blurred into it, too. The border fades: an edge pixel counts as much as that part of the kernel which still reaches
// the image, of the part that does at the edge. `scratch` holds 2 * size floats.
void extend(const Blur& blur, RoiSizeL roi, Image<const float> src, int srcChannels, Image<float> dst, int dstChannels,
            float* scratch) {
  const int64_t k = blur.size, before = blur.before(), after = blur.after();
  // The kernel's rows or columns that reach the image from a place, and those that do from the edge.
  struct Range {
    int64_t first, last;
    bool operator==(const Range&) const = default;
  };
  struct Reach {
    Range here, edge;
    bool operator==(const Reach&) const = default;
  };
  const auto reachFrom = [=](int64_t at, int64_t length) {
    if (at < 0) return Reach{{after - at, k - 1}, {after, k - 1}};
    if (at >= length) return Reach{{0, after + length - 1 - at}, {0, after}};
    const Range inside{std::max<int64_t>(0, before - at), std::min(k - 1, after + length - 1 - at)};
    return Reach{inside, inside};
  };
  const auto sum = [](const float* taps, int64_t distance, Range range) {
    float total = 0;
    for (int64_t i = range.first; i <= range.last; i++) total += taps[i * distance];
    return total;
  };

  float *const here = scratch, *const edge = scratch + k;  // sums of the kernel's columns
  Reach rows{};
  for (int64_t y = -before; y < roi.height + after; y++) {
    if (const Reach next = reachFrom(y, roi.height); y == -before || !(next == rows)) {
      rows = next;
      for (int64_t j = 0; j < k; j++)
        here[j] = sum(blur.taps + j, k, rows.here), edge[j] = sum(blur.taps + j, k, rows.edge);
    }
    const float* const from = src.row(std::clamp<int64_t>(y, 0, roi.height - 1));
    float* const to = dst.row(before + y) + before * dstChannels;
    const auto fade = [&](int64_t begin, int64_t end) {
      Reach columns{};
      float part = 0, whole = 1;
      for (int64_t x = begin; x < end; x++) {
        if (const Reach next = reachFrom(x, roi.width); x == begin || !(next == columns)) {
          columns = next;
          part = sum(here, 1, columns.here), whole = sum(edge, 1, columns.edge);
          if (std::fabs(whole) < blur.threshold || whole == 0) whole = 1;
        }
        to[x * dstChannels] = part * from[std::clamp<int64_t>(x, 0, roi.width - 1) * srcChannels] / whole;
      }
    };
    const bool besides = y >= 0 && y < roi.height;
    fade(-before, besides ? 0 : roi.width + after);
    if (!besides) continue;
    for (int64_t x = 0; x < roi.width; x++) to[x * dstChannels] = from[x * srcChannels];
    fade(roi.width, roi.width + after);
  }
}

// Kernels come with their channels interleaved and are kept one after the other.
void separate(const float* kernel, int64_t size, int channels, float* planes) {
  for (int64_t i = 0; i < size * size; i++)
    for (int c = 0; c < channels; c++) planes[c * size * size + i] = kernel[i * channels + c];
}

enum Tag : int32_t { Spectral = 0x6f6c0b00, Stepwise = 0x6f6c0c00 };

// The beginning of both plans. The kernels follow in the next cache line.
struct alignas(8) KernelPlan {  // as the plan of a transform that may follow
  int32_t tag, channels, kernelSize;
  float threshold;

  int64_t taps() const { return int64_t(kernelSize) * kernelSize; }
  float* kernels() const { return reinterpret_cast<float*>(reinterpret_cast<intptr_t>(this) + 64); }
  Blur blur(int channel) const { return {kernels() + channel * taps(), kernelSize, threshold}; }
  // Memory to work in.
  float* rest() const { return kernels() + roundUp(channels * taps(), 16); }
};

StatusCode channelsOf(int channels) { return channels == 1 || channels == 3 ? Ok : ErrNumChannels; }
StatusCode thresholds(float threshold) { return threshold < 0 ? ErrBadArg : Ok; }
StatusCode wholeFloats(int64_t srcStep, int64_t dstStep) { return srcStep % 4 || dstStep % 4 ? ErrMisalignedStep : Ok; }

}  // namespace
}  // namespace olmi

struct DeconvFftPlan : olmi::KernelPlan {
  int32_t order;

  int64_t tileFloats() const { return int64_t(channels) << (2 * order); }
  float* tile() const { return rest(); }
  float* inverse() const { return tile() + tileFloats(); }  // of the kernel's spectrum
  float* scratch() const { return inverse() + tileFloats(); }
  uint8_t* transform() const { return reinterpret_cast<uint8_t*>(scratch() + 2 * int64_t(kernelSize)); }
};

struct DeconvLrPlan : olmi::KernelPlan {
  int32_t maxWidth, maxHeight;

  // Each of the images to work in holds the largest region with two borders.
  olmi::Image<float> work(int i) const {
    const int64_t width = int64_t(maxWidth) + kernelSize, height = int64_t(maxHeight) + kernelSize;
    return {rest() + i * width * height, width * int64_t(sizeof(float))};
  }
};

namespace olmi {
namespace {

StatusCode planIsFor(int channels, Tag tag, const KernelPlan& plan) {
  return plan.tag == tag && plan.channels == channels ? Ok : ErrPlanMismatch;
}

// ---- by spectra

// A tile of 2^order x 2^order pixels holds the kernel.
StatusCode kernelFits(int size, int order) {
  return order < 0 || (order < 31 && size > int64_t(1) << order) ? ErrSize : Ok;
}

StatusCode getSize(int channels, int kernelSize, int order, int* planSize) {
  int plan, init, work;
  if (StatusCode error = olmiFFTGetSize_C_32fc(order, order, FftDivInvByN, HintAccurate, &plan, &init, &work))
    return error == ErrSizeOverflow ? report(-1, planSize) : error;
  const int64_t taps = int64_t(kernelSize) * kernelSize, tile = int64_t(8) << (2 * order);
  return report(plan + std::max(init, work) + roundUp(4 * channels * taps, 16) + 3 * channels * roundUp(tile, 16) + 128,
                planSize);
}

// The transforms of a tile. The smallest blocks have no room for their plan: there it is made anew each time.
class Transform {
 public:
  enum Use { First, Later };
  Transform(const DeconvFftPlan& plan, Use use) : tile_(plan.channels, plan.order, plan.order, PackedSpectra) {
    const bool isSmall = plan.order < 3;
    plan_ = isSmall ? small_ : plan.transform();
    work_ = plan_ + tile_.planBytes();
    if (isSmall || use == First) tile_.init(plan_, work_);
  }
  void toSpectrum(float* tile) const { tile_.toSpectrum(tile, plan_, work_); }
  // Convolves with what `spectrum` is the spectrum of.
  void apply(const float* spectrum, float* tile) const {
    toSpectrum(tile);
    tile_.convolve(spectrum, tile, plan_);
    tile_.toImage(tile_.size().width, tile, plan_, work_);
  }

 private:
  alignas(64) uint8_t small_[1024];
  TileTransform tile_;
  uint8_t *plan_, *work_;
};

// 1 / z, where z is more than nothing. Elsewhere the picture stays as it is: its spectrum only turns by `angle`, to
// move with the rest.
void invert(float threshold, double angle, float* re, float* im) {
  float h = std::fabs(*re) < threshold ? 0 : *re, l = !im || std::fabs(*im) < threshold ? 0 : *im;
  if (std::fabs(h) > threshold || std::fabs(l) > threshold) {
    const float d = std::fma(h, h, l * l);
    h /= d, l /= -d;
  } else {
    h = float(std::cos(angle)), l = float(std::sin(angle));
  }
  *re = h;
  if (im) *im = l;
}

StatusCode initFft(int channels, DeconvFftPlan* block, const float* kernel, int kernelSize, int order,
                   float threshold) {
  int bytes;
  if (StatusCode error = firstError(pointers(kernel, block), kernelSize > 0 ? Ok : ErrSize, thresholds(threshold),
                                    kernelFits(kernelSize, order)))
    return error;
  if (StatusCode error = getSize(channels, kernelSize, order, &bytes)) return error;
  const ControlScope noTraps(maskAll);  // registers that aren't full divide 0 by 0
  DeconvFftPlan& plan = *placePlan<DeconvFftPlan>(block);
  plan = {{Spectral, channels, kernelSize, threshold}, order};
  separate(kernel, kernelSize, channels, plan.kernels());

  const int64_t n = int64_t(1) << order, row = n * channels;
  float* const inverse = plan.inverse();
  std::fill_n(inverse, plan.tileFloats(), 0.0f);
  for (int64_t i = 0; i < kernelSize; i++)
    for (int64_t j = 0; j < int64_t(kernelSize) * channels; j++) {
      const float tap = kernel[i * kernelSize * channels + j];
      if (std::fabs(tap) > threshold) inverse[i * row + j] = tap;
    }
  Transform(plan, Transform::First).toSpectrum(inverse);
  // Packed spectra have pairs along the rows, but for the first and the last column, which have them from top to
  // bottom. Results are taken from the tile's first corner, as far from the picture in it as the kernel spreads.
  const double turn = 2 * M_PI * double(plan.blur(0).before()) / double(n);
  for (int c = 0; c < channels; c++) {
    const auto invertAt = [=](int64_t x, int64_t y, int64_t u, int64_t v, int64_t toImaginary) {
      float* const re = inverse + y * row + x * channels + c;
      invert(threshold, turn * double(u + v), re, toImaginary ? re + toImaginary : nullptr);
    };
    for (int64_t x = 0; x < n; x += std::max<int64_t>(n - 1, 1)) {
      const int64_t u = (x + 1) / 2;
      invertAt(x, 0, u, 0, 0);
      for (int64_t y = 1; y < n - 1; y += 2) invertAt(x, y, u, (y + 1) / 2, row);
      if (n > 1) invertAt(x, n - 1, u, n / 2, 0);
    }
    for (int64_t y = 0; y < n; y++)
      for (int64_t x = 1; x < n - 1; x += 2) invertAt(x, y, (x + 1) / 2, y, channels);
  }
  return Ok;
}

StatusCode deconvolve(int channels, Image<const float> src, Image<float> dst, RoiSize roi, DeconvFftPlan* block) {
  if (StatusCode error = pointers(src.first, dst.first, block)) return error;
  const DeconvFftPlan& plan = *findPlan<DeconvFftPlan>(block);
  const RoiSizeL size = wide(roi);
  const int64_t k = plan.kernelSize, n = int64_t(1) << plan.order, bytes = size.width * channels * 4;
  if (StatusCode error = planIsFor(channels, Spectral, plan)) return error;
  if (StatusCode error =
          firstError(olmi::size(size), std::max(size.width, size.height) + k - 1 > n ? ErrSize : Ok,
                     rowsFit(src.step, bytes), rowsFit(dst.step, bytes), wholeFloats(src.step, dst.step)))
    return error;

  const Image<float> tile{plan.tile(), n * channels * 4};
  std::fill_n(plan.tile(), plan.tileFloats(), 0.0f);
  for (int c = 0; c < channels; c++)
    extend(plan.blur(c), size, {src.first + c, src.step}, channels, {tile.first + c, tile.step}, channels,
           plan.scratch());
  Transform(plan, Transform::Later).apply(plan.inverse(), plan.tile());
  for (int64_t y = 0; y < size.height; y++)
    for (int64_t x = 0; x < size.width * channels; x++) {
      const float v = tile.row(y)[x];
      dst.row(y)[x] = std::fabs(v) <= plan.threshold ? 0 : v;
    }
  return Ok;
}

// ---- step by step

StatusCode regions(int kernelSize, RoiSize max) {
  return kernelSize <= 0 || std::min(max.width, max.height) < kernelSize ? ErrSize : Ok;
}

StatusCode getSize(int channels, int kernelSize, RoiSize max, int* planSize) {
  int plan, buffer;
  if (olmiFilterBorderGetSize({kernelSize, kernelSize}, max, DataType32f, DataType32f, 1, &plan, &buffer))
    return report(-1, planSize);
  const int64_t k = kernelSize, taps = 4 * channels * k * k, pixels = (max.width + k) * (max.height + k);
  if (pixels > highest<int32_t>) return report(-1, planSize);
  const int64_t work = roundUp(4 * pixels, 16);
  return report((channels == 1 ? 192 : 256) + 2 * roundUp(taps, 16) + (channels + 3) * work +
                    2 * int64_t(channels) * plan + buffer + 2 * taps,
                planSize);
}

StatusCode initLr(int channels, DeconvLrPlan* block, const float* kernel, int kernelSize, RoiSize max,
                  float threshold) {
  int bytes;
  if (StatusCode error = firstError(pointers(kernel, block), regions(kernelSize, max), thresholds(threshold)))
    return error;
  if (StatusCode error = getSize(channels, kernelSize, max, &bytes)) return error;
  DeconvLrPlan& plan = *placePlan<DeconvLrPlan>(block);
  plan = {{Stepwise, channels, kernelSize, threshold}, max.width, max.height};
  separate(kernel, kernelSize, channels, plan.kernels());
  return Ok;
}

// One channel: estimate *= (seen / (estimate blurred)) projected back, again and again.
void improve(const DeconvLrPlan& plan, int channel, Image<const float> src, Image<float> dst, RoiSizeL roi, int steps) {
  const Blur blur = plan.blur(channel);
  const int channels = plan.channels;
  const int64_t k = blur.size, taps = k * k, before = blur.before(), after = blur.after();
  const RoiSizeL size{roi.width + k - 1, roi.height + k - 1};
  const float threshold = plan.threshold;
  const Image<float> seen = plan.work(0), estimates = plan.work(1), ratios = plan.work(2);
  // Around both images are the zeros that the kernel reaches.
  const Image<float> estimate{estimates.row(before) + before, estimates.step};
  const Image<float> ratio{ratios.row(after) + after, ratios.step};
  for (int64_t y = 0; y < size.height + k - 1; y++)
    for (const Image<float>& image : {estimates, ratios}) std::fill_n(image.row(y), size.width + k - 1, 0.0f);
  extend(blur, roi, {src.first + channel, src.step}, channels, seen, 1, plan.work(3).first);
  for (int64_t y = 0; y < size.height; y++) std::copy_n(seen.row(y), size.width, estimate.row(y));

  const auto isMore = [](auto v, float limit) { return __builtin_elementwise_abs(v) > limit; };
  const auto convolved = [&](Image<const float> image, const Mask<float>& mask, const auto& put) {
    correlate<InRows>(image, size.width, size.height, sizeof(float), mask, 0.0f, put);
  };
  for (int i = 0; i < steps; i++) {
    convolved(estimates, {blur.taps + taps - 1, k, k, -1}, [=](int64_t y, int64_t x, Lanes lanes, auto blurred) {
      const auto v = get<laneCount<decltype(blurred)>>(seen.row(y) + x, lanes);
      put(ratio.row(y) + x, isMore(blurred, threshold) ? v / blurred : 0, lanes);
    });
    convolved(ratios, {blur.taps, k, k}, [=](int64_t y, int64_t x, Lanes lanes, auto correction) {
      constexpr float tiny = 1.1754943e-15f;
      const auto v = get<laneCount<decltype(correction)>>(estimate.row(y) + x, lanes);
      put(estimate.row(y) + x, isMore(v, tiny) & isMore(correction, tiny) ? v * correction : 0, lanes);
    });
  }
  for (int64_t y = 0; y < roi.height; y++)
    for (int64_t x = 0; x < roi.width; x++) {
      const float v = estimate.row(before + y)[before + x];
      dst.row(y)[x * channels + channel] = std::fabs(v) > threshold ? v : 0;
    }
}

StatusCode deconvolve(int channels, Image<const float> src, Image<float> dst, RoiSize roi, int steps,
                      DeconvLrPlan* block) {
  if (StatusCode error = pointers(src.first, dst.first, block)) return error;
  const DeconvLrPlan& plan = *findPlan<DeconvLrPlan>(block);
  const RoiSizeL size = wide(roi);
  const int64_t k = plan.kernelSize, bytes = size.width * channels * 4;
  if (StatusCode error = planIsFor(channels, Stepwise, plan)) return error;
  if (StatusCode error = firstError(
          olmi::size(size), size.width + k - 1 > plan.maxWidth || size.height + k - 1 > plan.maxHeight ? ErrSize : Ok,
          rowsFit(src.step, bytes), rowsFit(dst.step, bytes), wholeFloats(src.step, dst.step),
          steps < 1 ? ErrBadArg : Ok))
    return error;
  const ControlScope noTraps(maskAll);  // lanes whose divisor is too small divide all the same
  for (int c = 0; c < channels; c++) improve(plan, c, src, dst, size, steps);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiDeconvFFTGetSize_32f(int channels, int kernelSize, int order, int* planSize) {
  if (StatusCode error = firstError(pointers(planSize), kernelSize > 0 ? Ok : ErrSize, channelsOf(channels),
                                    kernelFits(kernelSize, order)))
    return error;
  return getSize(channels, kernelSize, order, planSize);
}

StatusCode olmiDeconvLRGetSize_32f(int channels, int kernelSize, RoiSize maxRoiSize, int* planSize) {
  if (StatusCode error = firstError(pointers(planSize), regions(kernelSize, maxRoiSize), channelsOf(channels)))
    return error;
  return getSize(channels, kernelSize, maxRoiSize, planSize);
}

#define EXPORT_DECONV(L)                                                                                              \
  StatusCode olmiDeconvFFTInit_32f_##L##R(DeconvFftPlan* plan, const float* kernel, int kernelSize, int order,        \
                                          float threshold) {                                                          \
    return initFft(L.channels, plan, kernel, kernelSize, order, threshold);                                           \
  }                                                                                                                   \
  StatusCode olmiDeconvFFT_32f_##L##R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi,            \
                                      DeconvFftPlan* plan) {                                                          \
    return deconvolve(L.channels, {src, srcStep}, {dst, dstStep}, roi, plan);                                         \
  }                                                                                                                   \
  StatusCode olmiDeconvLRInit_32f_##L##R(DeconvLrPlan* plan, const float* kernel, int kernelSize, RoiSize maxRoiSize, \
                                         float threshold) {                                                           \
    return initLr(L.channels, plan, kernel, kernelSize, maxRoiSize, threshold);                                       \
  }                                                                                                                   \
  StatusCode olmiDeconvLR_32f_##L##R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi,             \
                                     int numIterations, DeconvLrPlan* plan) {                                         \
    return deconvolve(L.channels, {src, srcStep}, {dst, dstStep}, roi, numIterations, plan);                          \
  }

EXPORT_DECONV(C1)
EXPORT_DECONV(C3)

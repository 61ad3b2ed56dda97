// Wavelet transforms, one level. Either way every sample is the sum of two short filters, one for each half of the
// samples that it is made from: the even and the odd ones on the way forward, the low and the high ones on the way
// back. So one loop does it all, along rows and columns.
#include <olmi/frequency.h>

#include <algorithm>
#include <new>

#include "core/image.h"
#include "core/math.h"
#include "core/parts.h"
#include "core/stream.h"

namespace olmi {
namespace {

constexpr int strip = 256;  // columns of the small images at a time

// Every other tap of a filter: the sum of taps[k] * x(i + lag - k).
struct Phase {
  const float* taps;  // null where it is stored
  int32_t count, lag;
};

struct Filter {
  int32_t length, anchor;
  Phase own, other;  // the taps whose numbers have the anchor's parity, and the others
};

struct Plan {
  int32_t tag;
  Filter low, high;
};
enum Tag { ForwardC1 = 0x6f6c0700, InverseC1 = 0x6f6c0800, ForwardC3 = 0x6f6c0900, InverseC3 = 0x6f6c0a00 };
constexpr Tag tagOf(bool forward, int channels) {
  return Tag((forward ? ForwardC1 : InverseC1) + channels / 2 * 0x200);
}

// How far a filter reaches beyond the sample, or the pair of samples, of its own number.
struct Reach {
  int64_t before, after;
  int64_t length() const { return before + after; }
};
Reach reach(bool forward, int64_t length, int64_t anchor) {
  return forward ? Reach{length - anchor - 1, anchor - 1} : Reach{(length - anchor - 1) / 2, (anchor + 1) / 2};
}
Reach reach(bool forward, const Filter& f) { return reach(forward, f.length, f.anchor); }
Reach larger(Reach a, Reach b) { return {std::max(a.before, b.before), std::max(a.after, b.after)}; }

struct Request {
  bool forward;
  int channels, lengthLow, anchorLow, lengthHigh, anchorHigh;
};

StatusCode filters(const Request& r) {
  if (r.lengthLow < 2 || r.lengthHigh < 2) return ErrSize;
  const auto inside = [](int anchor, int length) { return anchor >= 0 && anchor < length; };
  return inside(r.anchorLow, r.lengthLow) && inside(r.anchorHigh, r.lengthHigh) ? Ok : ErrAnchor;
}

// The sizes are part of the interface; the plan needs less.
StatusCode measure(const Request& r, int* plan, int* buffer) {
  const Reach low = reach(r.forward, r.lengthLow, r.anchorLow), high = reach(r.forward, r.lengthHigh, r.anchorHigh);
  const int64_t pixel = 4 * r.channels;
  int64_t planBytes = r.forward ? 128 : r.channels == 1 ? 224 : 240, bufferBytes;
  for (int64_t n : {r.lengthLow, r.lengthHigh}) {
    const int64_t even = (n + 1) / 2, odd = n / 2;
    if (r.forward)
      planBytes += r.channels == 1 ? roundUp(4 * n, 16) + 16 * even + 16 * n + 48 : roundUp(12 * n, 16) + 16 * n + 32;
    else
      planBytes += roundUp(4 * n, 16) + (r.channels == 1 ? 48 * even + 16 * odd + 64
                                                         : roundUp(4 * even, 16) + roundUp(4 * odd, 16) + 16 * n + 80);
  }
  if (r.forward) {
    const int64_t row = 2 * strip + larger(low, high).length();
    bufferBytes = roundUp(pixel * row, 32) + pixel * row;
  } else {
    bufferBytes = roundUp(pixel * (strip + low.length()), 32) + pixel * (strip + high.length());
  }
  StatusCode error = firstError(report(planBytes, plan), report(bufferBytes + 16, buffer));
  if (error) *plan = *buffer = 0;
  return error;
}

StatusCode getSize(const Request& r, int* plan, int* buffer) {
  if (StatusCode error = pointers(plan, buffer)) return error;
  if (r.channels != 1 && r.channels != 3) return ErrNumChannels;
  if (StatusCode error = filters(r)) return error;
  return measure(r, plan, buffer);
}

constexpr int64_t unit = 16;  // buffers begin at a multiple of it

// The plan in a block, with pointers to its taps, which stand behind it.
Plan planIn(const void* block) {
  const Plan* const stored = findPlan<const Plan>(block);
  Plan plan = *stored;
  const float* taps = reinterpret_cast<const float*>(stored + 1);
  for (Phase* phase : {&plan.low.own, &plan.low.other, &plan.high.own, &plan.high.other})
    phase->taps = taps, taps += phase->count;
  return plan;
}

StatusCode initialise(const Request& r, void* block, const float* low, const float* high) {
  if (StatusCode error = firstError(pointers(block, low, high), filters(r))) return error;
  int planBytes, bufferBytes;
  if (StatusCode error = measure(r, &planBytes, &bufferBytes)) return error;
  Plan* plan = new (placePlan<Plan>(block)) Plan{};
  float* next = reinterpret_cast<float*>(plan + 1);
  const auto filter = [&](const float* taps, int length, int anchor) {
    const auto phase = [&](int first, int lag) {
      const int count = (length - first + 1) / 2;
      for (int k = 0; k < count; k++) *next++ = taps[first + 2 * k];
      return Phase{nullptr, count, lag};
    };
    const int parity = anchor % 2;
    return Filter{length, anchor, phase(parity, anchor / 2), phase(1 - parity, (anchor + 1) / 2 - r.forward)};
  };
  plan->low = filter(low, r.lengthLow, r.anchorLow);
  plan->high = filter(high, r.lengthHigh, r.anchorHigh);
  plan->tag = tagOf(r.forward, r.channels);
  return Ok;
}

// The samples for a phase. Each is a whole row of numbers: the step leads from sample to sample, be it a row or a
// pixel.
using Samples = Image<const float>;

void filterRow(const Phase& a, Samples x, const Phase& b, Samples y, int64_t n, float* dst) {
  x.first = x.row(a.lag), y.first = y.row(b.lag);
  const auto sums = [&](int64_t i, auto count, auto... some) __attribute__((always_inline)) {
    constexpr int N = count;
    Vec<float, N> sum = 0;
    for (int k = 0; k < a.count; k++) sum = fma(load<N>(x.row(-k) + i, some...), a.taps[k], sum);
    for (int k = 0; k < b.count; k++) sum = fma(load<N>(y.row(-k) + i, some...), b.taps[k], sum);
    store(dst + i, sum, some...);
  };
  int64_t i = 0;
  for (; i + 64 <= n; i += 64) sums(i, std::integral_constant<int, 64>());
  for (; i < n; i += 16) sums(i, std::integral_constant<int, 16>(), firstLanes(n - i));
}

// Pixels 0, 2, 4 ... and 1, 3, 5 ... of a row, n in all.
template <int channels>
void split(int64_t n, const float* __restrict row, float* __restrict even, float* __restrict odd) {
  for (int64_t i = 0; i < n / 2; i++)
    for (int c = 0; c < channels; c++) {
      even[channels * i + c] = row[2 * channels * i + c];
      odd[channels * i + c] = row[2 * channels * i + channels + c];
    }
  if (n % 2) std::copy(row + (n - 1) * channels, row + n * channels, even + n / 2 * channels);
}
template <int channels>
void merge(int64_t pairs, const float* __restrict even, const float* __restrict odd, float* __restrict row) {
  for (int64_t i = 0; i < pairs; i++)
    for (int c = 0; c < channels; c++) {
      row[2 * channels * i + c] = even[channels * i + c];
      row[2 * channels * i + channels + c] = odd[channels * i + c];
    }
}

// The four small images on the other side of a transform.
template <class T>
struct Bands {
  Image<T> approx, x, y, xy;
};

// The sums of columns, even and odd pixels apart, so that the rows find their neighbours side by side.
struct EvenAndOdd {
  Samples even, odd;
};
// Filters the columns from the samples at `top` on. `before` of the pixels come before the first one that counts.
template <int channels>
EvenAndOdd filterColumns(const Filter& f, Samples top, int64_t pixels, int64_t before, float* even) {
  float* odd = even + (pixels + 1) / 2 * channels;
  constexpr int chunk = 128;
  for (int64_t i = 0; i < pixels; i += chunk) {
    alignas(64) float sums[chunk * channels];
    const int64_t n = std::min<int64_t>(chunk, pixels - i), step = 2 * top.step;
    filterRow(f.own, {top.first + i * channels, step}, f.other, {top.row(1) + i * channels, step}, n * channels, sums);
    split<channels>(n, sums, even + i / 2 * channels, odd + i / 2 * channels);
  }
  if (before % 2) std::swap(even, odd);
  constexpr int64_t pixel = channels * sizeof(float);
  return {{even + before / 2 * channels, pixel}, {odd + (before + 1) / 2 * channels, pixel}};
}

// Asks for a part of the next row, unless the image is small: then it is in the cache.
void fetch(RoiSizeL roi, const float* p, int64_t n) {
  if (roi.width * roi.height >= 256 * KiB) prefetch(p, n);
}

// Neither way is inlined: their rows on the stack are slower beside a plan.
template <int channels>
[[gnu::noinline]] void forward(const Plan& plan, Samples src, const Bands<float>& dst, RoiSizeL roi, uint8_t* buffer) {
  const Reach both = larger(reach(true, plan.low), reach(true, plan.high));
  float* const lowSums = Parts(buffer, unit).take<float>();
  float* const highSums = lowSums + (2 * strip + both.length()) * channels;
  for (int64_t left = 0; left < roi.width; left += strip) {
    const int64_t w = std::min<int64_t>(strip, roi.width - left), pixels = 2 * w + both.length();
    for (int64_t y = 0; y < roi.height; y++) {
      const Samples top{src.row(2 * y) + (2 * left - both.before) * channels, src.step};
      for (int next : {2, 3}) fetch(roi, top.row(both.after + next), pixels * channels);
      const auto row = [&](const EvenAndOdd& x, const Filter& f, const Image<float>& to) {
        filterRow(f.own, x.even, f.other, x.odd, w * channels, to.row(y) + left * channels);
      };
      const EvenAndOdd low = filterColumns<channels>(plan.low, top, pixels, both.before, lowSums);
      const EvenAndOdd high = filterColumns<channels>(plan.high, top, pixels, both.before, highSums);
      row(low, plan.low, dst.approx), row(low, plan.high, dst.y);
      row(high, plan.low, dst.x), row(high, plan.high, dst.xy);
    }
  }
}

template <int channels>
[[gnu::noinline]] void inverse(const Plan& plan, const Bands<const float>& src, Image<float> dst, RoiSizeL roi,
                               uint8_t* buffer) {
  const Reach low = reach(false, plan.low), high = reach(false, plan.high);
  constexpr int64_t pixel = channels * sizeof(float);
  float* const lowSums = Parts(buffer, unit).take<float>();
  float* const highSums = lowSums + (strip + low.length()) * channels;
  for (int64_t left = 0; left < roi.width; left += strip) {
    const int64_t w = std::min<int64_t>(strip, roi.width - left);
    for (int64_t y = 0; y < 2 * roi.height; y++) {
      const auto phase = [](const Filter& f, bool odd) -> const Phase& { return odd ? f.other : f.own; };
      // The sums of the columns: first of the bands that are low along the rows, then of the high ones.
      const auto columns = [&](Reach reach, Samples a, Samples b, float* to) {
        const int64_t first = (left - reach.before) * channels, n = (w + reach.length()) * channels;
        if (y % 2 == 0)
          for (const Samples& image : {a, b}) fetch(roi, image.row(y / 2 + 1 + reach.after) + first, n);
        filterRow(phase(plan.low, y % 2), {a.row(y / 2) + first, a.step}, phase(plan.high, y % 2),
                  {b.row(y / 2) + first, b.step}, n, to);
        return Samples{to + reach.before * channels, pixel};
      };
      const Samples a = columns(low, src.approx, src.x, lowSums), b = columns(high, src.y, src.xy, highSums);
      alignas(64) float results[2][strip * channels];
      for (int odd = 0; odd < 2; odd++)
        filterRow(phase(plan.low, odd), a, phase(plan.high, odd), b, w * channels, results[odd]);
      merge<channels>(w, results[0], results[1], dst.row(y) + 2 * left * channels);
    }
  }
}

template <class... T>
StatusCode check(Tag tag, const void* block, const uint8_t* buffer, RoiSizeL roi, Image<T>... images) {
  if (StatusCode error = firstError(pointers(block, buffer), tag == ForwardC1 ? pointers(images.first...) : Ok))
    return error;
  if (findPlan<const Plan>(block)->tag != tag) return ErrPlanMismatch;
  return firstError(pointers(images.first...), size(roi), steps(images.step...));
}

template <int channels>
StatusCode forward(Samples src, const Bands<float>& dst, RoiSize roi, const void* block, uint8_t* buffer) {
  if (StatusCode error = check(tagOf(true, channels), block, buffer, wide(roi), src, dst.approx, dst.x, dst.y, dst.xy))
    return error;
  forward<channels>(planIn(block), src, dst, wide(roi), buffer);
  return Ok;
}

template <int channels>
StatusCode inverse(const Bands<const float>& src, RoiSize roi, Image<float> dst, const void* block, uint8_t* buffer) {
  if (StatusCode error = check(tagOf(false, channels), block, buffer, wide(roi), src.approx, src.x, src.y, src.xy, dst))
    return error;
  inverse<channels>(planIn(block), src, dst, wide(roi), buffer);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define WAVELET(Way, isForward)                                                                             \
  StatusCode olmiWT##Way##GetSize_32f(int channels, int lenLow, int anchorLow, int lenHigh, int anchorHigh, \
                                      int* planSize, int* bufferSize) {                                     \
    return getSize({isForward, channels, lenLow, anchorLow, lenHigh, anchorHigh}, planSize, bufferSize);    \
  }                                                                                                         \
  WAVELET_INIT(Way, isForward, 1)                                                                           \
  WAVELET_INIT(Way, isForward, 3)
#define WAVELET_INIT(Way, isForward, channels)                                                                        \
  StatusCode olmiWT##Way##Init_32f_C##channels##R(WaveletPlan* plan, const float* tapsLow, int lenLow, int anchorLow, \
                                                  const float* tapsHigh, int lenHigh, int anchorHigh) {               \
    return initialise({isForward, channels, lenLow, anchorLow, lenHigh, anchorHigh}, plan, tapsLow, tapsHigh);        \
  }
WAVELET(Fwd, true)
WAVELET(Inv, false)

#define TRANSFORMS(channels)                                                                                   \
  StatusCode olmiWTFwd_32f_C##channels##R(const float* src, int srcStep, float* approxDst, int approxDstStep,  \
                                          float* detailXDst, int detailXDstStep, float* detailYDst,            \
                                          int detailYDstStep, float* detailXYDst, int detailXYDstStep,         \
                                          RoiSize dstRoiSize, const WaveletPlan* plan, uint8_t* buffer) {      \
    return forward<channels>({src, srcStep},                                                                   \
                             {{approxDst, approxDstStep},                                                      \
                              {detailXDst, detailXDstStep},                                                    \
                              {detailYDst, detailYDstStep},                                                    \
                              {detailXYDst, detailXYDstStep}},                                                 \
                             dstRoiSize, plan, buffer);                                                        \
  }                                                                                                            \
  StatusCode olmiWTInv_32f_C##channels##R(const float* approxSrc, int approxSrcStep, const float* detailXSrc,  \
                                          int detailXSrcStep, const float* detailYSrc, int detailYSrcStep,     \
                                          const float* detailXYSrc, int detailXYSrcStep, RoiSize srcRoiSize,   \
                                          float* dst, int dstStep, const WaveletPlan* plan, uint8_t* buffer) { \
    return inverse<channels>({{approxSrc, approxSrcStep},                                                      \
                              {detailXSrc, detailXSrcStep},                                                    \
                              {detailYSrc, detailYSrcStep},                                                    \
                              {detailXYSrc, detailXYSrcStep}},                                                 \
                             srcRoiSize, {dst, dstStep}, plan, buffer);                                        \
  }
TRANSFORMS(1)
TRANSFORMS(3)

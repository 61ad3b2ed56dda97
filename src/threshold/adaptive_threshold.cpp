// Thresholds that follow the neighbourhood: its mean, plain or weighted by a bell curve.
#include <olmi/threshold.h>

#include <cmath>

#include "core/border.h"
#include "core/fill.h"
#include "core/math.h"
#include "core/parts.h"
#include "core/sums.h"
#include "core/window.h"

// The weights follow the plan.
struct ThresholdGaussPlan {
  int32_t tag, size;
};

namespace olmi {
namespace {

constexpr int32_t planTag = 0x4B61738E;

struct ThresholdCall : FilterCall<uint8_t> {
  float delta;
  uint8_t greater, notGreater;
};

// Takes rows with their borders, one after the other, also those above and below the region. The sums that add() makes
// of a row wait in a ring; test() compares the row in the middle of n of them. So a row may be written as soon as it is
// compared, in place too. A ring with more than n slots lets several rows be compared at once, column by column: the
// sums that they share are then in the first cache.
//   add(row, slot)           sums along a row of W + n - 1 pixels, for each of W places, to a row of the ring
//   test(y, x, pixels)       whether the pixels are greater than their threshold, as lanes
template <int N, class E, class Add, class Test>
void compareRows(const ThresholdCall& c, uint8_t* extended, E* ring, int64_t slots, const Add& add, const Test& test) {
  const auto [w, h] = c.roi;
  const int64_t n = c.mask.width, r = n / 2, left = c.border & BorderInMemLeft ? r : 0,
                top = c.border & BorderInMemTop ? r : 0;
  const int64_t right = c.border & BorderInMemRight ? r : 0, bottom = c.border & BorderInMemBottom ? r : 0;
  const EndlessImage image{
      int(c.border & 15), C1, 1, {c.src.row(-top) - left, c.src.step}, {left + w + right, top + h + bottom}, c.value};
  const Vec<uint8_t, N> greater = c.greater, notGreater = c.notGreater;
  LocalScratch local;
  const int64_t length = w + n - 1;
  const Scratch copies = larger({extended, length}, local);
  const int64_t most = copies.bytes / length;  // rows that are copied at once
  for (int64_t y = -r; y < h + r; y++) {
    const int64_t i = (y + r) % most;
    if (i == 0) copyRegion({copies.first, length}, {length, std::min(most, h + r - y)}, image, left - r, top + y);
    add(copies.first + i * length, ring + (y + r) % slots * w);
    const int64_t together = slots - n + 1, end = y - r + 1;  // rows whose windows are complete
    if (end <= 0 || (end % together && end < h)) continue;
    for (int64_t x = 0; x < w; x += N) {
      const Lanes lanes = lanesLeft<N>(w - x);
      for (int64_t row = (end - 1) / together * together; row < end; row++)
        put(c.dst.row(row) + x, choose(test(row, x, load<N>(c.src.row(row) + x, lanes)), greater, notGreater), lanes);
    }
  }
}

// ---- the plain mean: n * n * pixel > sum - n * n * delta

// Sums of a row fit E, those of a window Sum, and Real holds both exactly.
template <class E, class Sum, class Real>
void compareWithMean(const ThresholdCall& c) {
  constexpr int N = 64;
  const int64_t w = c.roi.width, n = c.mask.width, area = n * n;
  Parts memory(cacheLine(c.buffer), 1);
  Sum* const totals = memory.take<Sum>(w);
  E* const ring = memory.take<E>(n * w);
  uint8_t* const extended = memory.take<uint8_t>(w + n - 1);
  std::fill_n(totals, w, 0), std::fill_n(ring, n * w, 0);

  // The oldest row's sums make way for the new ones.
  const auto replace = [&](E* slot, int64_t x, auto sums, Lanes used) {
    constexpr int lanes = laneCount<decltype(sums)>;
    const auto change = to<Sum>(sums) - to<Sum>(load<lanes>(slot + x, used));
    put(totals + x, load<lanes>(totals + x, used) + change, used), put(slot + x, sums, used);
  };
  const auto add = [&](const uint8_t* row, E* slot) {
    if constexpr (sizeof(E) == 4) {
      slidingSums<1, E>(row, w, n, [&](int64_t x, auto sums, Lanes used) { replace(slot, x, sums, used); });
    } else {
      constexpr int most = 1024, widest = 257;
      alignas(64) E samples[most + widest + 64], sums[most + 64];
      for (int64_t left = 0; left < w; left += most) {
        const int64_t count = std::min<int64_t>(most, w - left), all = count + n - 1;
        for (int64_t x = 0; x < all; x += 64)
          store(samples + x, to<E>(load<64>(row + left + x, lanesLeft<64>(all - x))));
        neighbourSums(samples, samples, sums, count, n);
        for (int64_t x = 0; x < count; x += N) replace(slot, left + x, load<N>(sums + x), lanesLeft<N>(w - left - x));
      }
    }
  };

  const float offset = float(area) * c.delta;
  if (n <= 11) {
    const auto whole = Sum(std::ceil(offset));
    compareRows<N>(c, extended, ring, n, add, [&](int64_t, int64_t x, auto pixels) {
      return lanesOf(to<Sum>(pixels) * Sum(area) > load<N>(totals + x, lanesLeft<N>(w - x)) - whole);
    });
  } else {
    compareRows<N>(c, extended, ring, n, add, [&](int64_t, int64_t x, auto pixels) {
      const auto total = to<Real>(load<N>(totals + x, lanesLeft<N>(w - x)));
      return lanesOf(to<float>(to<Real>(pixels) * Real(area)) > to<float>(total - Real(offset)));
    });
  }
}

// ---- the weighted mean

// Weights by their distance from the middle. Every step rounds as it stands here: in flat areas the last bit decides.
// Windows of 3 and 5 have sums of their own.
template <int size>
void compareWithWeighted(const ThresholdCall& c, const float* g) {
  constexpr int N = 64;
  using V = Vec<float, N>;
  const int64_t w = c.roi.width, n = c.mask.width, r = n / 2;
  Parts memory(cacheLine(c.buffer), 1);
  const int64_t slots = n + std::min<int64_t>((n + 1) / 4, 8);  // for as many the buffer has room
  float* const ring = memory.take<float>(slots * w);
  uint16_t* const line = memory.take<uint16_t>(w + n - 1);
  uint8_t* const extended = memory.take<uint8_t>(w + n - 1);

  // Calls run() with the way to load a place's value and the sum of those at a distance.
  const auto weigh = [=](int64_t x, const auto& row, const auto& run) {
    const auto with = [&](const auto& samples) {
      return run(to<float>(samples(row(0) + x)),
                 [&](int64_t d) { return to<float>(samples(row(-d) + x) + samples(row(d) + x)); });
    };
    if (w - x >= N) return with([](const auto* p) { return load<N>(p); });
    return with([lanes = firstLanes(w - x)](const auto* p) { return load<N>(p, lanes); });
  };
  const auto mean = [=](V middle, const auto& pair) {
    V sum = 0;
    for (int64_t d = r; d > 0; d--) sum = fma(pair(d), g[d], sum);
    return fma(middle, g[0], sum);
  };

  const auto add = [&](const uint8_t* row, float* slot) {
    for (int64_t x = 0; x < w + n - 1; x += N) {
      const Lanes used = lanesLeft<N>(w + n - 1 - x);
      put(line + x, to<uint16_t>(load<N>(row + x, used)), used);
    }
    for (int64_t x = 0; x < w; x += N) {
      const V sum = weigh(
          x, [=](int64_t d) { return line + r + d; },
          [&](V middle, const auto& pair) -> V {
            if (size == 3) return fma(pair(1), g[1], middle * g[0]);
            if (size == 5) return fma(pair(2), g[2], fma(middle, g[0], pair(1) * g[1]));
            return mean(middle, pair);
          });
      put(slot + x, sum, lanesLeft<N>(w - x));
    }
  };
  compareRows<N>(c, extended, ring, slots, add, [&](int64_t y, int64_t x, auto pixels) {
    const int64_t middle = (y + r) % slots;
    const auto row = [=](int64_t d) {
      const int64_t slot = middle + d;
      return ring + (slot < 0 ? slot + slots : slot < slots ? slot : slot - slots) * w;
    };
    const V threshold = weigh(x, row, [&](V middle, const auto& pair) -> V {
      if (size == 3) return fma(pair(1), g[1], fma(middle, g[0], -c.delta));
      if (size == 5) return fma(pair(1), g[1], fma(pair(2), g[2], fma(middle, g[0], -c.delta)));
      return mean(middle, pair) - c.delta;
    });
    return lanesOf(to<float>(pixels) > threshold);
  });
}

// ---- whole calls

bool isMask(RoiSizeL mask) { return mask.width == mask.height && mask.width > 0 && mask.width % 2; }

StatusCode kinds(uint32_t border) { return borders(border, BorderReplicate, BorderConst); }

// Fills the region where no window decides, and says so. A delta that isn't a number compares like none.
bool fillsAll(const ThresholdCall& c) {
  const bool all = c.delta > 255, none = !(c.delta > -255);
  if (!all && !none && c.mask.width > 1) return false;
  const uint8_t value = all || (!none && c.delta > 0) ? c.greater : c.notGreater;
  fillRegion(c.dst, c.roi, &value, 1);
  return true;
}

StatusCode compareBox(const ThresholdCall& c) {
  if (StatusCode error = firstError(pointers(c.src.first, c.dst.first, c.buffer), size(c.roi),
                                    isMask(c.mask) ? Ok : ErrMaskSize, kinds(c.border)))
    return error;
  if (fillsAll(c)) return Ok;
  if (c.mask.width <= 255)
    compareWithMean<uint16_t, int32_t, float>(c);
  else
    compareWithMean<int32_t, int64_t, double>(c);
  return Ok;
}

StatusCode compareGauss(ThresholdCall c, const ThresholdGaussPlan* plan) {
  if (StatusCode error = firstError(pointers(c.src.first, c.dst.first, plan, c.buffer), size(c.roi), kinds(c.border)))
    return error;
  if (plan->tag != planTag || plan->size < 1 || plan->size % 2 == 0) return ErrPlanMismatch;
  const int n = plan->size;
  c.mask = {n, n};
  const float* const weights = reinterpret_cast<const float*>(plan + 1);
  if (fillsAll(c)) return Ok;
  (n == 3 ? compareWithWeighted<3> : n == 5 ? compareWithWeighted<5> : compareWithWeighted<0>)(c, weights);
  return Ok;
}

StatusCode check(RoiSizeL roi, RoiSizeL mask, int dataType, int channels) {
  return firstError(size(roi), isMask(mask) ? Ok : ErrMaskSize, dataType == DataType8u ? Ok : ErrDataType,
                    channels == 1 ? Ok : ErrNumChannels);
}

StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int dataType, int channels, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), check(roi, mask, dataType, channels))) return error;
  const auto [w, h] = roi;
  // Masks of a million rows already need too much, and the sizes for larger ones would pass 64 bits.
  const int64_t n = std::min<int64_t>(mask.width, 1 << 20), r = n / 2;
  const int64_t kernel = roundUp(roundUp(w + n - 1, 32) * n + roundUp(4 * w, 32) * (n + 1) + 8 * n, 32);
  const int64_t copies =
      n > w || n > h ? roundUp((w + n - 1) * (h + n - 1), 32)
                     : 2 * roundUp(r * w, 32) + 2 * roundUp(r * h, 32) + roundUp(3 * r * (std::max(w, h) + 2 * r), 32);
  return report(kernel + copies, bufferSize);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiThresholdAdaptiveBoxGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels,
                                                 int* bufferSize) {
  return olmi::bufferSize(wide(roi), wide(maskSize), dataType, channels, bufferSize);
}

StatusCode olmiThresholdAdaptiveGaussGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels,
                                                   int* planSize, int* bufferSize) {
  if (!planSize) return ErrNullPointer;
  if (StatusCode error = olmi::bufferSize(wide(roi), wide(maskSize), dataType, channels, bufferSize)) return error;
  return report(4 * int64_t(maskSize.width) + 40, planSize);
}

StatusCode olmiThresholdAdaptiveGaussInit(RoiSize roi, RoiSize maskSize, int dataType, int channels, float sigma,
                                          ThresholdGaussPlan* plan) {
  if (StatusCode error = firstError(pointers(plan), check(wide(roi), wide(maskSize), dataType, channels))) return error;
  const int n = maskSize.width, r = n / 2;
  const float deviation = sigma <= 0 ? std::fma(std::fma(float(n - 1), 0.5f, -1.0f), 0.3f, 0.8f) : sigma;
  const float divisor = deviation * (deviation + deviation);
  float* const weights = reinterpret_cast<float*>(plan + 1);
  float sum = 0;
  for (int i = -r; i <= r; i++) {
    const float weight = std::exp(-(float(i) * float(i)) / divisor);
    sum += weight;
    if (i >= 0) weights[i] = weight;
  }
  const float part = 1 / sum;
  for (int i = 0; i <= r; i++) weights[i] *= part;
  *plan = {planTag, n};
  return Ok;
}

StatusCode olmiThresholdAdaptiveBox_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi,
                                           RoiSize maskSize, float delta, uint8_t valGT, uint8_t valLE, uint32_t border,
                                           uint8_t borderValue, uint8_t* buffer) {
  const RoiSizeL mask = wide(maskSize);
  return compareBox(
      {{C1, {src, srcStep}, {dst, dstStep}, wide(roi), mask, border, &borderValue, buffer}, delta, valGT, valLE});
}

StatusCode olmiThresholdAdaptiveBox_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, RoiSize maskSize, float delta,
                                            uint8_t valGT, uint8_t valLE, uint32_t border, uint8_t borderValue,
                                            uint8_t* buffer) {
  return olmiThresholdAdaptiveBox_8u_C1R(srcDst, srcDstStep, srcDst, srcDstStep, roi, maskSize, delta, valGT, valLE,
                                         border, borderValue, buffer);
}

StatusCode olmiThresholdAdaptiveGauss_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi,
                                             float delta, uint8_t valGT, uint8_t valLE, uint32_t border,
                                             uint8_t borderValue, const ThresholdGaussPlan* plan, uint8_t* buffer) {
  return compareGauss(
      {{C1, {src, srcStep}, {dst, dstStep}, wide(roi), {}, border, &borderValue, buffer}, delta, valGT, valLE}, plan);
}

StatusCode olmiThresholdAdaptiveGauss_8u_C1IR(uint8_t* srcDst, int srcDstStep, RoiSize roi, float delta, uint8_t valGT,
                                              uint8_t valLE, uint32_t border, uint8_t borderValue,
                                              const ThresholdGaussPlan* plan, uint8_t* buffer) {
  return olmiThresholdAdaptiveGauss_8u_C1R(srcDst, srcDstStep, srcDst, srcDstStep, roi, delta, valGT, valLE, border,
                                           borderValue, plan, buffer);
}

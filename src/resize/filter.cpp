// Resizing bytes with a filter of whole weights, in steps of 1/512 or 1/256.
#include "core/copy.h"
#include "resize/plan.h"
#include "resize/shrink.h"

namespace olmi {
namespace {

// After dstPeriod positions the weights begin again, srcPeriod pixels further.
struct FilterAxis {
  int64_t srcLength, dstLength;
  int64_t srcPeriod, dstPeriod;
  int taps;
  int64_t inBlocks;  // the positions from 0 on that take the coarse weights
  Near<int32_t> starts;
  Near<float> fine, coarse;  // the weights, in steps of 1/512 and of 1/256

  int64_t start(int64_t i) const {
    const uint32_t position = uint32_t(i), period = uint32_t(dstPeriod);
    return position / period * srcPeriod + starts[position % period];
  }
  PositionWeights weights(int64_t i, float (&)[2]) const {
    return {(i < inBlocks ? coarse : fine) + uint32_t(i) % uint32_t(dstPeriod) * taps, 1};
  }
};

// Along rows, some ratios take the coarse weights for all whole blocks of so many pixels; 0 stands for the whole row.
constexpr struct {
  int src, dst, block;
} ratios[] = {{1, 2, 16}, {1, 3, 12}, {1, 4, 16},  {1, 5, 10}, {2, 3, 12}, {2, 5, 10}, {3, 4, 16},
              {3, 5, 10}, {3, 8, 16}, {4, 5, 10},  {5, 6, 12}, {4, 9, 0},  {7, 10, 0}, {8, 9, 0},
              {8, 15, 0}, {9, 16, 0}, {10, 11, 0}, {9, 8, 16}, {6, 5, 10}, {5, 4, 16}, {9, 4, 8},
              {4, 3, 12}, {5, 3, 12}, {8, 3, 6},   {3, 2, 8},  {5, 2, 8},  {2, 1, 8},  {3, 1, 4},
              {4, 1, 4},  {5, 1, 4},  {11, 10, 0}, {16, 9, 0}, {15, 8, 0}, {10, 7, 0}};
int64_t pixelsInBlocks(const FilterAxis& x, int64_t width) {
  for (const auto& r : ratios)
    if (r.src == x.srcPeriod && r.dst == x.dstPeriod) return r.block ? width / r.block * r.block : width;
  return 0;
}

// ---- weights

float kernel(int kind, float x) {
  if (std::fabs(double(x)) < 1e-7) return 1;
  const double wide = x, third = x / 3;
  const double half = 0.5 * std::sin(wide);
  return float(kind == FilterHann ? std::fma(std::cos(third), half, half) / wide
                                  : std::sin(wide) / wide * (std::sin(third) / third));
}

// The order of the additions decides which way a weight is rounded.
float sumOf(const float* w, int n) {
  float s[2][16] = {};
  const int inPairs = n / 32 * 32;
  for (int k = 0; k < inPairs; k++) s[k / 16 % 2][k % 16] += w[k];
  for (int l = 0; l < 16; l++) s[0][l] += s[1][l];
  for (int k = inPairs; k < n; k++) s[0][k % 16] += w[k];
  for (int width = 8; width >= 4; width /= 2)
    for (int l = 0; l < width; l++) s[0][l] += s[0][l + width];
  return (s[0][0] + s[0][2]) + (s[0][1] + s[0][3]);
}

// Rounds weights to whole parts of `total`. What is then missing to a sum of 1 is given out part by part, to mirrored
// pairs as long as the weights are symmetric. Without a tap on the position itself the first of all taps isn't used.
void roundWeights(const float* exact, int taps, bool centred, int total, float* w) {
  const float sum = sumOf(exact, taps);
  const int unused = centred ? 0 : 1, half = taps / 2, last = taps - 1;
  int missing = total;
  for (int k = 0; k < taps; k++) {
    w[k] = std::round(float(total) * exact[k] / sum);
    missing -= int(w[k]);
  }
  const int part = missing > 0 ? 1 : -1;
  // In effect the largest weight, and the first of equals.
  const auto best = [&](int begin, int end) {
    int found = begin;
    float least = 100;
    for (int k = begin; k < end; k++) {
      const float changed = w[k] + float(part), distance = exact[k] - changed;
      const float score = distance >= 0 ? distance : -(exact[k] + changed);
      if (score < least) least = score, found = k;
    }
    return found;
  };
  bool symmetric = true;
  for (int k = 0; k < half; k++) symmetric &= w[k + unused] == w[last - k];
  if (symmetric) {
    if (missing % 2 != 0 && centred) w[half] += float(part), missing -= part;
    for (; missing != 0 && missing % 2 == 0; missing -= 2 * part) {
      const int k = best(unused, half + unused);
      w[k] += float(part), w[last - k + unused] += float(part);
    }
  } else if (!centred) {
    for (; missing != 0; missing -= part) w[best(1, taps)] += float(part);
  }
  for (int k = 0; k < taps; k++) w[k] /= float(total);
}

void fill(const FilterAxis& axis, int kind, float* exact) {
  if (axis.srcPeriod == axis.dstPeriod) {
    *axis.starts = 0, *axis.fine = 1;
    return;
  }
  const int half = axis.taps / 2;
  const float src = float(axis.srcPeriod), dst = float(axis.dstPeriod);
  const float step = src / dst, origin = src / (2 * dst) - 0.5f, scale = src > dst ? dst / src : 1;
  float position = origin;
  for (int64_t i = 0; i < axis.dstPeriod; i++) {
    const float start = std::floor(float((2 * i + 1) * axis.srcPeriod - axis.dstPeriod) / (2 * dst));
    for (int k = 0; k < axis.taps; k++)
      exact[k] = kernel(kind, float(double(float(k - half) - position + start) * M_PI) * scale);
    const bool centred = std::fabs(double(position - start)) <= 1e-7;
    if (!centred) exact[0] = 0;
    axis.starts[i] = int32_t(start) - half;
    roundWeights(exact, axis.taps, centred, 512, axis.fine + i * axis.taps);
    if (axis.coarse) roundWeights(exact, axis.taps, centred, 256, axis.coarse + i * axis.taps);
    // Sums of steps are part of the result. In long periods they would drift by whole pixels.
    const bool addsUp = kind == FilterHann && axis.dstPeriod <= 256;
    position = addsUp ? position + step : std::fma(float(i + 1), step, origin);
  }
}

}  // namespace
}  // namespace olmi

// The tables stand behind it.
struct ResizeFilterPlan {
  uint32_t tag;
  olmi::FilterAxis x, y;
};

namespace olmi {
namespace {

constexpr uint32_t filterTag = 0x61737800;

FilterAxis axisOf(int64_t srcLength, int64_t dstLength) {
  const int64_t common = std::gcd(srcLength, dstLength);
  FilterAxis axis{srcLength, dstLength, srcLength / common, dstLength / common, 7, 0, nullptr, nullptr, nullptr};
  if (srcLength > dstLength) axis.taps = 2 * int(float(axis.srcPeriod) * 3 / float(axis.dstPeriod)) + 1;
  return axis;
}

StatusCode kinds(int kind) { return kind == FilterHann || kind == FilterLanczos ? Ok : ErrNotSupported; }

// The size is part of the interface. It is far more than the plan takes.
int64_t planBytes(RoiSizeL src, RoiSizeL dst) {
  // A source this long takes 16 rows or columns of its length, which no size can tell. The sums below couldn't, either.
  if (std::max(src.width, src.height) > highest<int32_t> / 16) return highest<int64_t>;
  const FilterAxis x = axisOf(src.width, dst.width), y = axisOf(src.height, dst.height);
  const auto tables = [](const FilterAxis& a) {
    return 704 * a.dstPeriod + 2 * (a.dstPeriod * (4 * int64_t(a.taps - 1) + 19) / 16 * 16);
  };
  return tables(x) + tables(y) + roundUp(src.height + y.taps + 1, 16) * roundUp(src.width, 16) +
         dst.height * roundUp(src.width, 16) + roundUp(src.width + x.taps + 1, 16) * dst.height + 400;
}

StatusCode init(ResizeFilterPlan* block, RoiSizeL src, RoiSizeL dst, int kind) {
  const ControlScope noTraps(maskAll);  // where a condition keeps 0 away, vectors divide by it all the same
  ResizeFilterPlan& plan = *placePlan<ResizeFilterPlan>(block);
  plan = {filterTag, axisOf(src.width, dst.width), axisOf(src.height, dst.height)};
  Parts tables(&plan + 1, 1);
  for (FilterAxis* axis : {&plan.x, &plan.y}) {
    if (axis->srcPeriod == axis->dstPeriod) axis->taps = 1;
    const int64_t weights = axis->dstPeriod * axis->taps;
    axis->starts = tables.take<int32_t>(axis->dstPeriod);
    axis->fine = tables.take<float>(weights);
    if (axis == &plan.x && pixelsInBlocks(*axis, dst.width) > 0) axis->coarse = tables.take<float>(weights);
    fill(*axis, kind, tables.rest<float>());
  }
  return Ok;
}

StatusCode resizeFilter(Image<const uint8_t> src, RoiSizeL srcSize, Image<uint8_t> dst, RoiSizeL dstSize,
                        const ResizeFilterPlan* block) {
  const ResizeFilterPlan& plan = planIn(block);
  FilterAxis x = plan.x, y = plan.y;
  const bool fits = srcSize.width <= x.srcLength && srcSize.height <= y.srcLength && dstSize.width <= x.dstLength &&
                    dstSize.height <= y.dstLength;
  if (plan.tag != filterTag || !fits) return ErrPlanMismatch;
  x.srcLength = srcSize.width, y.srcLength = srcSize.height;
  x.inBlocks = pixelsInBlocks(x, dstSize.width);
  if (x.taps == 1 && y.taps == 1 && srcSize.width == dstSize.width && srcSize.height == dstSize.height)
    copyRegion(dst, src, srcSize.width, srcSize.height);
  else
    shrink<uint8_t, RoundHalfAway>(src, dst, 1, {0, 0, dstSize.width, dstSize.height}, x, y, {},
                                   [](auto sum) { return clamp(__builtin_elementwise_floor(sum + 0.5f), 0, 255); });
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiResizeFilterGetSize_8u_C1R(RoiSize srcSize, RoiSize dstSize, int filterKind, int* planSize) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  if (StatusCode error = firstError(size(src), size(dst), kinds(filterKind), pointers(planSize))) return error;
  return report(planBytes(src, dst), planSize);
}

StatusCode olmiResizeFilterInit_8u_C1R(ResizeFilterPlan* plan, RoiSize srcSize, RoiSize dstSize, int filterKind) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  if (StatusCode error = firstError(pointers(plan), size(src), size(dst), kinds(filterKind))) return error;
  int bytes;
  if (StatusCode error = report(planBytes(src, dst), &bytes)) return error;
  return init(plan, src, dst, filterKind);
}

StatusCode olmiResizeFilter_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcSize, uint8_t* dst, int dstStep,
                                   RoiSize dstSize, ResizeFilterPlan* plan) {
  const RoiSizeL from = wide(srcSize), to = wide(dstSize);
  if (StatusCode error = firstError(pointers(src, dst, plan), steps(srcStep), size(from), steps(dstStep), size(to)))
    return error;
  return resizeFilter({src, srcStep}, from, {dst, dstStep}, to, plan);
}

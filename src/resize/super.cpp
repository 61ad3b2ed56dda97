// Area averages: a pixel becomes the mean of the source that it covers.
#include "core/control.h"
#include "core/copy.h"
#include "core/quarters.h"
#include "core/round.h"
#include "resize/halve.h"

namespace olmi {
namespace {

// The stretch that a position covers, in parts of a source pixel: srcReduced of them, dstReduced to the pixel. No
// weight is ever divided by the area, since the last bit of a sum often decides an exact half.
struct Coverage {
  int64_t src, dst;

  explicit Coverage(const ResizeAxis& axis) : src(axis.srcReduced), dst(axis.dstReduced) {}
  int64_t first(int64_t i) const { return i * src / dst; }
  int64_t end(int64_t i) const { return ((i + 1) * src + dst - 1) / dst; }
  // The most pixels that a position covers.
  int64_t taps() const { return src / dst + std::min<int64_t>(src % dst, 2); }
  // The part of a source pixel that position i covers.
  float weight(int64_t i, int64_t pixel) const {
    const int64_t parts = std::min((i + 1) * src, (pixel + 1) * dst) - std::max(i * src, pixel * dst);
    return float(double(std::max<int64_t>(0, parts)) / double(dst));
  }
};

// Along a row only the first tap, the last but one and the last are less than whole pixels. The plan has these three
// for each position of a period, and goes on for a register from any of them.
constexpr int N = 16;
int64_t weightsEach(const ResizeAxis& x) { return x.dstReduced + N - 1; }

StatusCode check(RoiSizeL src, RoiSizeL dst, const ResizePlan* block) {
  return firstError(pointers(block), sizes(src, dst), src.width < dst.width || src.height < dst.height ? ErrSize : Ok);
}

// n elements of the sum of the rows that destination row j covers. Whole rows of integers are summed as such: reals
// hold their sums exactly.
template <class T>
void sumRows(Image<const T> src, const Coverage& y, int64_t j, int64_t n, float* out) {
  using Real = std::conditional_t<std::is_same_v<T, float>, float, int32_t>;  // which becomes a real at once
  const int64_t first = y.first(j), end = y.end(j);
  const float low = y.weight(j, first), high = y.weight(j, end - 1);
  const auto sum = [&]<class Sum, int lanes>(Vec<Sum, lanes> sum, int64_t i, auto... chosen) {
    float weight = low;
    for (int64_t row = first; row < end; row++) {
      const auto v = load<lanes>(src.row(row) + i, chosen...);
      if constexpr (std::is_same_v<Sum, float>)
        sum = fma(to<float>(to<Real>(v)), weight, sum);
      else
        sum += to<Sum>(v);
      weight = row + 2 < end ? 1 : high;
    }
    store(out + i, to<float>(sum), chosen...);
  };
  const auto sumAll = [&]<class Sum>(Sum zero) {
    int64_t i = 0;
    for (; i + 256 <= n; i += 256) sum(Vec<Sum, 256>(zero), i);
    for (; i + 64 <= n; i += 64) sum(Vec<Sum, 64>(zero), i);
    if (i < n) sum(Vec<Sum, 64>(zero), i, firstLanes(n - i));
  };
  if constexpr (std::is_integral_v<T>)
    if (low == 1 && high == 1 && end - first <= 256)
      return sumAll(std::conditional_t<sizeof(T) == 1, uint16_t, int32_t>(0));
  sumAll(0.f);
}

// n sums of four columns each, for up to 64 rows.
void sumFours(Image<const uint8_t> src, int64_t rows, int64_t n, float* out) {
  const auto sum = [&](auto registers, int64_t i, auto... chosen) {
    Vec<int16_t, 32> pairs[registers] = {};
    for (int64_t row = 0; row < rows; row++)
      for (int r = 0; r < registers; r++)
        pairs[r] += multiplyPairs(load<64>(src.row(row) + 4 * i + 64 * r, chosen...), 1);
    for (int r = 0; r < registers; r++)
      put(out + i + 16 * r, to<float>(multiplyPairs(pairs[r], 1)), lanesLeft<16>(n - i));
  };
  int64_t i = 0;
  for (; i + 32 <= n; i += 32) sum(std::integral_constant<int, 2>(), i);
  for (; i < n; i += 16) sum(std::integral_constant<int, 1>(), i, firstLanes(4 * (n - i)));
}

// Sums of whole columns become those of n positions, in place. `place` has the first one of each position, and the last
// position's again until they fill a register; `phase` is where the first position stands in its period. Reads up to
// three sums more.
//
// From 5 columns to 2, for example, position 0 is sum 0 + sum 1 + half of sum 2, position 1 half of sum 2 + sum 3 +
// sum 4, and `place` is 0 2 5 7 10 ..., for one channel.
template <int channels>
void sumColumns(float* sums, const int32_t* place, int64_t n, const ResizeAxis& x, int64_t phase) {
  constexpr int together = channels == 1 ? N : 4;  // positions. A pixel of several channels has a quarter of a register
  const int64_t taps = Coverage(x).taps(), each = weightsEach(x), next = together % x.dstReduced;
  Floats last;  // results, stored after the next loads: these would wait for a store that leaves out lanes beside them
  int64_t i = 0;
  for (; i < n; i += together, phase += phase + next < x.dstReduced ? next : next - x.dstReduced) {
    const auto weight = [&](int which) {
      const Floats w = load<N>(static_cast<const float*>(x.weights) + which * each + phase);
      return channels == 1 ? w : shuffle(w, w, [](int lane) { return lane / 4; });
    };
    const Floats low = weight(0), high = weight(2);
    const auto sum = [&](const auto& tap) {
      if (taps == 1) return tap(0);
      if (taps == 2) return fma(tap(0), low, tap(1) * high);
      Floats sum = tap(0) * low;
      for (int64_t k = 1; k < taps - 2; k++) sum += tap(k);
      sum = fma(tap(taps - 2), weight(1), sum);
      return high == 0 ? sum : fma(tap(taps - 1), high, sum);  // not all positions have the last one
    };
    // Four sums from tap k on for each of four positions.
    const auto fours = [&](int64_t k, int position, int distance) {
      const uint8_t* from[4];
#pragma unroll
      for (int q = 0; q < 4; q++)
        from[q] = reinterpret_cast<const uint8_t*>(sums + k * channels + place[i + position + q * distance]);
      return loadQuarters<16>(from);
    };

    Floats result;
    if constexpr (channels > 1) {
      result = sum([&](int64_t k) { return bits<float>(fours(k, 0, 1)); });
      result = shuffle(result, result, [](int lane) { return (lane / channels * 4 + lane % channels) % N; });
    } else if (const int64_t reach = place[i + N - 1] + taps - place[i]; reach <= 4 * N) {  // registers hold all taps
      Floats r[4];
#pragma unroll
      for (int k = 0; k < 4; k++) r[k] = load<N>(sums + place[i] + k * N, firstLanes(reach) >> k * N);
      const auto places = load<N>(place + i) - place[i];
      const auto ofTwo = [&](int64_t k) { return pick(r[0], r[1], places + int32_t(k)); };
      const auto ofFour = [&](int64_t k) {
        return places + int32_t(k) < 2 * N ? ofTwo(k) : pick(r[2], r[3], places + int32_t(k));
      };
      result = reach <= 2 * N ? sum(ofTwo) : sum(ofFour);
    } else {
      Line four[4];
      result = sum([&](int64_t k) {
        if (k % 4 == 0) {
#pragma unroll
          for (int position = 0; position < 4; position++) four[position] = fours(k, position, 4);
          transposeQuarters(four);
        }
        return bits<float>(four[k % 4]);
      });
    }
    if (i) put(sums + (i - together) * channels, last, firstLanes(together * channels));
    last = result;
  }
  put(sums + (i - together) * channels, last, firstLanes((n - i + together) * channels));
}

template <class T>
void averageCovered(const ResizeCall<T>& c) {
  ResizeAxis columns = c.plan().x;
  const Coverage y(c.plan().y);
  const Tile tile = c.tile();
  const int64_t channels = c.channels, n = tile.width * channels;
  const float norm = float(columns.dstReduced) / float(columns.srcReduced) * (float(y.dst) / float(y.src));
  // Bytes that lie in one pixel only can be summed four columns at once.
  const bool fours = sizeof(T) == 1 && channels == 1 && columns.dstReduced == 1 && y.dst == 1 &&
                     columns.srcReduced % 4 == 0 && y.src <= 64;
  if (fours) columns.srcReduced /= 4;
  const Coverage x(columns);
  const int64_t left = x.first(tile.x), width = x.end(tile.x + tile.width - 1) - left;
  const Image<const T> src{c.source().first + left * (fours ? 4 : channels), c.src.step};

  // The sums of the covered rows, then the place of each position's first one. The buffer has room for 15 places more.
  float* const sums = reinterpret_cast<float*>(cacheLine(c.buffer));
  int32_t* const place = reinterpret_cast<int32_t*>(sums + width * channels);
  const bool stay = x.src == x.dst;
  for (int64_t i = 0; !stay && i < tile.width + N - 1; i++)
    place[i] = i < tile.width ? int32_t((x.first(tile.x + i) - left) * channels) : place[i - 1];

  const ControlScope noTraps(maskAll);  // a position may read what the buffer held, times 0
  for (int64_t j = 0; j < tile.height; j++) {
    if constexpr (sizeof(T) == 1)
      if (fours) sumFours({src.row(y.first(tile.y + j)), src.step}, y.src, width, sums);
    if (!fours) sumRows(src, y, tile.y + j, width * channels, sums);
    if (!stay)
      withOneOf<1, 2, 3, 4>(channels,
                            [&](auto known) { sumColumns<known>(sums, place, tile.width, columns, tile.x % x.dst); });
    for (int64_t i = 0; i < n; i += 64) {
      const Lanes lanes = lanesLeft<64>(n - i);
      const auto means = get<64>(sums + i, lanes) * norm;
      if constexpr (std::is_integral_v<T>)
        put(c.dst.row(j) + i, whole<T, RoundAsSet>(means), lanes);
      else
        put(c.dst.row(j) + i, means, lanes);
    }
  }
}

template <class T>
void average(const ResizeCall<T>& c) {
  const ResizePlan& plan = c.plan();
  const Tile tile = c.tile();
  // Bytes of one channel round to nearest in every mode.
  if (plan.halves() && (sizeof(T) > 1 || c.channels == 1 || roundsToNearest())) {
    if constexpr (sizeof(T) == 1)
      halveBytes(c, [](auto sum) { return (sum + 1 + (sum >> 2 & 1)) >> 2; });
    else
      halve(c, [](auto top, auto bottom, const auto& left, const auto& right) {
        if constexpr (sizeof(T) == 2) {
          return meanOfWords(top, bottom, left, right);
        } else {
          const auto rows = 0 + top + bottom;  // never -0
          return (left(rows) + right(rows)) * 0.25f;
        }
      });
  } else if (plan.x.srcReduced == 1 && plan.y.srcReduced == 1)
    copyRegion(c.dst, c.src, tile.width * c.channels * int64_t(sizeof(T)), tile.height);
  else
    averageCovered(c);
}

template <class T>
StatusCode work(const ResizeCall<T>& c) {
  if (StatusCode status = c.template check<float>(InterSuper)) return status;
  average(c);
  return c.plan().clips(c.size);
}

}  // namespace

StatusCode initSuper(RoiSizeL src, RoiSizeL dst, ResizePlan* block, uint32_t tag) {
  ResizePlan& plan = *placePlan<ResizePlan>(block);
  plan = {tag, InterSuper, weightType<float>, bareAxis(src.width, dst.width, 0), bareAxis(src.height, dst.height, 0)};
  const Coverage x(plan.x);
  // At 4 to 3 one result of nine would be an exact half. Thirds that are a hair lower settle it.
  const bool lowThirds = x.src == 4 && x.dst == 3 && src.height > dst.height;
  const int64_t n = weightsEach(plan.x), taps = x.taps();
  float* const weights = tablesOf(plan).take<float>(3 * n);
  plan.x.weights = weights;
  for (int64_t i = 0; i < n; i++) {
    const int64_t at = i % x.dst, tap[] = {0, std::max<int64_t>(0, taps - 2), taps - 1};
    for (int k = 0; k < 3; k++) {
      const float w = x.weight(at, x.first(at) + tap[k]);
      weights[k * n + i] = lowThirds && w < 1 ? std::nextafter(w, 0.f) : w;
    }
  }
  return Ok;
}

void averageAreas(const ResizeCall<uint8_t>& c) { average(c); }

}  // namespace olmi

using namespace olmi;

EXPORT_PLAIN_INITS(Super, check, initSuper)
StatusCode olmiResizeSuperInit_L(RoiSizeL src, RoiSizeL dst, int dataType, ResizePlan* plan) {
  if (StatusCode status = firstError(check(src, dst, plan), plannable(src, dst), commonTypes(dataType))) return status;
  return initSuper(src, dst, plan, planTag<int64_t>);
}

EXPORT_RESIZE_BORDERLESS(Super, work, 8u, uint8_t)
EXPORT_RESIZE_BORDERLESS(Super, work, 16u, uint16_t)
EXPORT_RESIZE_BORDERLESS(Super, work, 16s, int16_t)
EXPORT_RESIZE_BORDERLESS(Super, work, 32f, float)

// Area averages: a pixel becomes the mean of the source that it covers.
#include "core/control.h"
#include "core/copy.h"
#include "core/shuffle.h"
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

template <class T, int lanes>
auto reals(const T* p, Lanes chosen) {
  const auto v = get<lanes>(p, chosen);
  if constexpr (std::is_same_v<T, float>)
    return v;
  else
    return to<float>(to<int32_t>(v));
}

// n elements of the sum of the rows that destination row j covers.
template <class T>
void sumRows(Image<const T> src, const Coverage& y, int64_t j, int64_t n, float* out) {
  constexpr int lanes = std::is_same_v<T, float> ? 32 : 64;
  const int64_t first = y.first(j), end = y.end(j);
  const float low = y.weight(j, first), high = y.weight(j, end - 1);
  for (int64_t i = 0; i < n; i += lanes) {
    const Lanes chosen = lanesLeft<lanes>(n - i);
    Vec<float, lanes> sum = 0;
    for (int64_t row = first; row < end; row++) {
      const float w = row == first ? low : row == end - 1 ? high : 1;
      sum = fma(reals<T, lanes>(src.row(row) + i, chosen), w, sum);
    }
    put(out + i, sum, chosen);
  }
}

// The mean for n positions, from sums of whole columns. `column` has the first column of each position, `phase` is the
// place of the first one in its period. Up to `readable` there is memory.
template <class T, int channels>
void sumColumns(const float* sums, const float* readable, const int32_t* column, int64_t n, const ResizeAxis& x,
                int64_t phase, float norm, T* dst) {
  using Ints = Vec<int32_t, N>;
  constexpr const auto& lanes = pattern<int32_t, N, channels>;
  const int64_t taps = Coverage(x).taps(), each = weightsEach(x);
  const int64_t next = N % x.dstReduced;
  for (int64_t i = 0; i < n; i += N, phase += phase + next < x.dstReduced ? next : next - x.dstReduced) {
    const Ints columns = load<N>(column + i, firstLanes(n - i));  // lanes beyond the last read the first sum
    const float* const weights = static_cast<const float*>(x.weights) + phase;
#pragma unroll
    for (int r = 0; r < channels; r++) {
      const int64_t elements = (n - i) * channels - r * N, last = std::min<int64_t>(N, elements) - 1;
      if (last < 0) break;
      const auto pixelOf = [&](int64_t lane) { return i + (r * N + lane) / channels; };
      const float* const from = sums + column[pixelOf(0)] * int64_t(channels);
      const int64_t widest = (column[pixelOf(last)] - column[pixelOf(0)] + 1) * int64_t(channels);
      const Ints pixel = load<N>(lanes.pixel + r * N);
      Ints place = columns - column[pixelOf(0)];
      if constexpr (channels > 1) place = pick(place, pixel) * channels + load<N>(lanes.channel + r * N);
      const auto weight = [&](int which) {
        const Floats w = load<N>(weights + which * each);
        if constexpr (channels > 1) return pick(w, pixel);
        return w;
      };
      const Floats low = weight(0), lastButOne = weight(1), high = weight(2);

      const auto sum = [&](const auto& tap) {
        if (taps == 1) return tap(0);
        if (taps == 2) return fma(tap(0), low, tap(1) * high);
        Floats sum = tap(0) * low;
        for (int64_t k = 1; k < taps - 2; k++) sum += tap(k);
        sum = fma(tap(taps - 2), lastButOne, sum);
        return high == 0 ? sum : fma(tap(taps - 1), high, sum);  // not all positions have the last one
      };
      Floats result;
      const bool loads = from + (taps - 1) * channels + 4 * N <= readable;
      const auto two = [&](const float* p) { return pick(load<N>(p), load<N>(p + N), place); };
      if (loads && widest + (taps - 1) * channels <= 2 * N) {  // two registers hold all taps
        const Floats first = load<N>(from), second = load<N>(from + N);
        result = sum([&](int64_t k) { return pick(first, second, place + int32_t(k * channels)); });
      } else if (loads && widest <= 2 * N)
        result = sum([&](int64_t k) { return two(from + k * channels); });
      else if (loads && widest <= 4 * N)
        result =
            sum([&](int64_t k) { return place < 2 * N ? two(from + k * channels) : two(from + k * channels + 2 * N); });
      else
        result = sum([&](int64_t k) { return gather(from + k * channels, place); });

      result *= norm;
      const auto write = [&](auto values) {
        T* const out = dst + i * channels + r * N;
        elements < N ? store(out, values, firstLanes(elements)) : store(out, values);
      };
      if constexpr (std::is_same_v<T, float>)
        write(result);
      else
        write(saturate<T>(asSetInt32(result)));
    }
  }
}

template <class T>
void averageCovered(const ResizeCall<T>& c) {
  const ResizePlan& plan = c.plan();
  const Coverage x(plan.x), y(plan.y);
  const Tile tile = c.tile();
  const int64_t left = x.first(tile.x), width = x.end(tile.x + tile.width - 1) - left, n = width * c.channels;
  // The sums of the covered rows, then the first column of each position.
  float* const sums = reinterpret_cast<float*>(cacheLine(c.buffer));
  int32_t* const column = reinterpret_cast<int32_t*>(sums + n);
  for (int64_t i = 0; i < tile.width; i++) column[i] = int32_t(x.first(tile.x + i) - left);
  const float* const readable = sums + n + tile.width;

  const Image<const T> src{c.source().first + left * c.channels, c.src.step};
  const ControlScope noTraps(maskAll);  // the last position may read what the buffer held, times 0
  const float norm = float(x.dst) / float(x.src) * (float(y.dst) / float(y.src));
  auto run = c.channels == 1 ? sumColumns<T, 1> : c.channels == 3 ? sumColumns<T, 3> : sumColumns<T, 4>;
  if constexpr (sizeof(T) == 1)  // interleaved chroma
    if (c.channels == 2) run = sumColumns<T, 2>;
  for (int64_t j = 0; j < tile.height; j++) {
    sumRows(src, y, tile.y + j, n, sums);
    run(sums, readable, column, tile.width, plan.x, tile.x % x.dst, norm, c.dst.row(j));
  }
}

template <class T>
void average(const ResizeCall<T>& c) {
  const ResizePlan& plan = c.plan();
  const Tile tile = c.tile();
  // Bytes of one channel round to nearest in every mode.
  if (plan.halves() && (sizeof(T) > 1 || c.channels == 1 || roundsToNearest()))
    halve(c, [](auto top, auto bottom, const auto& left, const auto& right) {
      if constexpr (sizeof(T) == 2) {
        return meanOfWords(top, bottom, left, right);
      } else {
        const auto rows = T(0) + top + bottom;  // never -0
        const auto sum = left(rows) + right(rows);
        if constexpr (sizeof(T) == 1) return (sum + 1 + (sum >> 2 & 1)) >> 2;
        return sum * T(0.25);
      }
    });
  else if (plan.x.srcReduced == 1 && plan.y.srcReduced == 1)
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

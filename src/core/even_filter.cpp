/*
 * Filters float rows at positions whose first taps lie a whole number of pixels apart, 16
 * positions at once. findEvenFilter picks the instance of filterEvenly for a spacing and number of
 * taps, or null. That one splits its positions into evenly spaced runs for filterRun, with copies
 * of the pixels near the edges. There, takeApart sorts the pixels so that each register holds one
 * tap of 16 positions.
 */
#include "core/even_filter.h"

#include "core/control.h"
#include "core/shuffle.h"
#include "core/stream.h"
#include "core/sum_of_taps.h"

namespace olmi {
namespace {

using V = Vec<float, 16>;
using Places = Vec<int32_t, 16>;

// Register k gets every `apart`-th lane from the k-th on.
template <int apart>
[[gnu::always_inline]] inline void takeApart(V* v) {
  V all[apart];
  __builtin_memcpy(all, v, sizeof all);
  if constexpr (apart % 2 == 0) {
    constexpr int half = apart / 2;
    V even[half], odd[half];
#pragma unroll
    for (int i = 0; i < half; i++) {
      even[i] = shuffle(all[2 * i], all[2 * i + 1], [](int i) { return 2 * i; });
      odd[i] = shuffle(all[2 * i], all[2 * i + 1], [](int i) { return 2 * i + 1; });
    }
    if constexpr (half > 1) takeApart<half>(even), takeApart<half>(odd);
#pragma unroll
    for (int k = 0; k < half; k++) v[2 * k] = even[k], v[2 * k + 1] = odd[k];
  } else {
    constexpr int last = apart - 1;
#pragma unroll
    for (int k = 0; k < apart; k++) {
      const auto lane = numbered<Places>(), place = lane * apart + k;
      v[k] = pick(all[0], all[1], place);
#pragma unroll
      for (int i = 2; i < last; i += 2) v[k] = place < 16 * i ? v[k] : pick(all[i], all[i + 1], place - 16 * i);
      // Places from 16 * last on lie in the last register, the second of this pick: with apart = 3
      // and k = 1, lane 11 wants place 34, which becomes 18, lane 2 of all[2].
      v[k] = pick(v[k], all[last], place < 16 * last ? lane : place - 16 * (last - 1));
    }
  }
}

// Filters n positions from `begin` on, whose taps begin with the rows. All of them may have the same weights.
template <int apart, int taps>
[[gnu::noinline]] void filterRun(const Axis<float>& x, int64_t begin, int64_t n, bool same, Image<const float> rows,
                                 Image<float> out, int count) {
  V w[taps];
  for (int64_t i = 0; i < n; i += 16) {
    if (i == 0 || !same)
      for (int k = 0; k < taps; k++) w[k] = load<16>(x.weights + k * x.dstLength + begin + i, firstLanes(n - i));
    for (int y = 0; y < count; y++) {
      const float* const from = rows.row(y) + i * apart;
      V s[apart];
#pragma unroll
      for (int k = 0; k < apart; k++) s[k] = load<16>(from + 16 * k), fetchAhead(from + 16 * k);
      takeApart<apart>(s);
      // Tap k is tap k - apart one position on, so its register moves by a lane and takes in one
      // pixel: with apart = 2, pixels 0 to 30 become 2 to 32 for tap 2. Since this changes s, taps
      // must be asked for once each, in rising order.
      const auto tap = [&](int k) __attribute__((always_inline)) {
        V& v = s[k % apart];
        if (k >= apart) v = later<1>(v, V(from[15 * apart + k]));
        return v;
      };
      V sum;
      if constexpr (taps > mostTaps) {
        sum = sumOfMany<taps>(w, tap);
      } else {
        V all[taps];
#pragma unroll
        for (int k = 0; k < taps; k++) all[k] = tap(k);
        sum = sumOf<Sum<float, float, taps, 1>>(w, all);
      }
      if (n - i >= 16)
        store(out.row(y) + i, sum);
      else
        store(out.row(y) + i, sum, firstLanes(n - i));
    }
  }
}

// Copies n elements of some rows from the i-th on. Those outside `inside` are copies of the nearest.
void copyNearest(Image<const float> rows, int64_t i, int n, Span inside, Image<float> out, int count) {
  for (int k = 0; k < n; k += 16) {
    // The load is shifted to stay inside, and the places make up for it: with 0 to 99 inside and i
    // = 90, it begins at 84, and places 6 to 15 are followed by 15 six times. Whole registers are
    // stored, so `out` needs n rounded up to 16.
    const int64_t begin = std::clamp(i + k, inside.begin, std::max(inside.end - 16, inside.begin));
    const int64_t low = inside.begin - begin, high = inside.end - begin;
    const auto places = clamp(numbered<Places>() + int32_t(i + k - begin), int32_t(low), int32_t(high - 1));
    for (int y = 0; y < count; y++)
      store(out.row(y) + k, pick(load<16>(rows.row(y) + begin, firstLanes(high)), places));
  }
}

// The end of the positions from the i-th on that are `apart` pixels apart.
int64_t findEnd(const Axis<float>& x, int apart, int64_t i, int64_t end) {
  const auto expected = numbered<Places>() * apart + x.first[i];
  for (int64_t n = 0; i + n < end; n += 16) {
    const Lanes lanes = firstLanes(end - i - n);
    const Lanes others = lanesOf(load<16>(x.first + i + n, lanes) != expected + int32_t(n) * apart) & lanes;
    // Position i matches itself, so the result is beyond i and filterEvenly moves on.
    if (others) return i + n + __builtin_ctzll(others);
  }
  return end;
}

template <int apart, int taps>
void filterEvenly(const RowFilter<float, float>& f, Image<const float> rows, Image<float> out, int count) {
  constexpr int needed = 15 * apart + std::max(apart, taps);  // pixels read for 16 positions
  const NoTraps<float> scope;                                 // the last ones may be fewer
  alignas(64) float copies[mostRows][roundUp(needed, 16)];
  for (int64_t i = f.begin, end = i, n; i < f.end; i += n) {
    if (i == end) end = f.isRegular ? f.end : findEnd(f.x, apart, i, f.end);
    const int64_t first = f.x.first[i], room = f.high - first - needed;
    Image<const float> from{rows.first + first, rows.step};
    if (first >= f.low && room >= 0) {
      // Every step reads `needed` pixels, even for fewer positions, so the last must begin within
      // `room`: with apart = 2 and room = 100, 64 positions fit, the last step beginning 96 pixels
      // on.
      n = std::min(end - i, roundDown(room / apart, 16) + 16);
    } else {
      n = std::min<int64_t>(end - i, 16);
      from = {copies[0], sizeof copies[0]};
      copyNearest(rows, first, needed, {f.low, f.high}, {copies[0], sizeof copies[0]}, count);
    }
    filterRun<apart, taps>(f.x, i, n, f.isRegular, from, {out.first + (i - f.begin), out.step}, count);
  }
}

}  // namespace

EvenFilter findEvenFilter(const Axis<float>& x, int64_t begin, int64_t end) {
  const int64_t n = end - begin, distance = x.first[end - 1] - x.first[begin];
  if (n < 6 * x.taps) return nullptr;
  // The average spacing, rounded, and how far the whole span strays from it: 640 positions over a
  // distance of 1288 give 2 and 10 breaks, which pass as 320 <= 640; a distance of 1300 gives 22
  // and fails.
  const int64_t apart = (distance + n / 2) / (n - 1), breaks = std::abs(distance - apart * (n - 1));
  EvenFilter found = nullptr;
  if (32 * breaks <= n)
    withOneOf<2, 3, 4, 5, 6, 8>(apart, [&](auto a) {
      withOneOf<4, 6, 2 * a, 2 * a + 2, 4 * a, 4 * a + 2, 6 * a, 6 * a + 2>(
          x.taps, [&](auto taps) { found = filterEvenly<a, taps>; });
    });
  return found;
}

bool areAlike(const Axis<float>& x, int64_t begin, int64_t end) {
  // The first two positions set the spacing, so there must be two. Weights must be exactly equal.
  bool alike = findEnd(x, x.first[begin + 1] - x.first[begin], begin, end) == end;
  for (int k = 0; k < x.taps; k++)
    for (int64_t i = begin; i < end; i++) alike &= x.weight(i, k) == x.weight(begin, k);
  return alike;
}

}  // namespace olmi

#include "core/resample.h"

#include "core/long_filter.h"
#include "core/shuffle.h"

namespace olmi {
namespace {

// The most rows that share weights and places.
constexpr int mostRows = 8;

// The lanes that a sample is computed in. Bytes that are only moved take 16 bits: their places need them.
template <class T, class W>
using Lane = std::conditional_t<std::is_same_v<W, Unweighted> && sizeof(T) == 1, uint16_t, Filtered<T, W>>;

// Places in two registers, in lanes of the size of L.
template <class L>
using Place = std::conditional_t<sizeof(L) == 2, int16_t, std::conditional_t<sizeof(L) == 4, int32_t, int64_t>>;

template <class L, int N, int byte>
Vec<L, N> lanesAt(const ByteOfWord<byte>* p) {
  return to<L>(to<int32_t>(load<N>(reinterpret_cast<const uint16_t*>(p)) >> 8 * byte & 0xff));
}
template <class L, int N, class T>
Vec<L, N> lanesAt(const T* p) {
  const auto v = load<N>(p);
  if constexpr (std::is_same_v<T, L>)
    return v;
  else if constexpr (std::is_integral_v<L>)
    return to<L>(v);
  else
    return to<L>(to<int32_t>(v));
}

// The sum of a position's taps. The order of the additions shows in one of a thousand results.
template <class T, class W, int taps, int channels, class V>
V sumOf(const V* w, const V* s) {
  if constexpr (taps == 1) {
    return s[0];
  } else if constexpr (std::is_same_v<W, uint16_t>) {  // 64 times the value
    return s[0] * int16_t(64) + multiplyHalfUp((s[1] - s[0]) * int16_t(128), w[0]);
  } else if constexpr (taps == 2) {
    return fma(s[1] - s[0], w[0], s[0]);
  } else if constexpr (taps == 4) {
    if constexpr (channels == 1) return (s[0] * w[0] + s[1] * w[1]) + (s[2] * w[2] + s[3] * w[3]);
    if constexpr (channels == 2) return fma(s[0], w[0], s[2] * w[2]) + fma(s[1], w[1], s[3] * w[3]);
    return fma(s[0], w[0], s[3] * w[3]) + fma(s[1], w[1], s[2] * w[2]);
  } else if constexpr (taps > mostTaps) {  // as filterLong() does it
    V sum[4];
    for (int j = 0; j < 4; j++) {
      sum[j] = fma(s[j], w[j], fma(s[j + 4], w[j + 4], V(0)));
      if (taps == 12) sum[j] = fma(s[j + 8], w[j + 8], sum[j]);
    }
    const V even = sum[0] + sum[2], odd = sum[1] + sum[3];
    return taps == 10 ? fma(s[8], w[8], even) + fma(s[9], w[9], odd) : even + odd;
  } else if constexpr (channels == 1) {
    return fma(s[4], w[4], s[0] * w[0] + s[2] * w[2]) + fma(s[5], w[5], s[1] * w[1] + s[3] * w[3]);
  } else if constexpr (channels == 2) {
    return fma(s[4], w[4], fma(s[0], w[0], s[2] * w[2])) + fma(s[5], w[5], fma(s[1], w[1], s[3] * w[3]));
  } else if constexpr (std::is_same_v<T, float>) {
    return fma(s[5], w[5], fma(s[1], w[1], s[3] * w[3])) + fma(s[0], w[0], fma(s[2], w[2], s[4] * w[4]));
  } else if constexpr (channels == 3) {
    const V inner = fma(s[0], w[0], s[2] * w[2]) + fma(s[3], w[3], s[1] * w[1]);
    return fma(s[5], w[5], fma(s[4], w[4], inner));
  } else if constexpr (sizeof(T) == 2) {
    const V inner = fma(s[0], w[0], s[2] * w[2]) + fma(s[1], w[1], s[3] * w[3]);
    return fma(s[5], w[5], fma(s[4], w[4], inner));
  } else {
    return fma(s[5], w[5], fma(s[3], w[3], fma(s[2], w[2], fma(s[1], w[1], fma(s[0], w[0], s[4] * w[4])))));
  }
}

// How far the taps of one register reach decides how they are fetched.
enum Fetch {
  OneLoad,       // a register holds all taps
  OneStretch,    // two hold all taps
  TwoLoads,      // two hold one tap
  FourLoads,     // four hold one tap
  OneByOne,      // each position has a load of its own
  HalfStretches  // two hold the first half of the taps, two the others
};

// The pixels from begin to end; those that can't be read are copies of the nearest.
template <class T>
[[gnu::noinline]] void copyStretch(const T* row, int channels, int64_t begin, int64_t end, int64_t low, int64_t high,
                                   T* out) {
  const int64_t a = std::clamp(low, begin, end), b = std::clamp(high, a, end);
  const int64_t pixel = channels * int64_t(sizeof(T));
  const uint8_t* const from = reinterpret_cast<const uint8_t*>(row);
  uint8_t* at = reinterpret_cast<uint8_t*>(out);
  for (int64_t x = begin; x < a; x++, at += pixel) __builtin_memcpy(at, from + low * pixel, pixel);
  for (int64_t i = 0, n = (b - a) * pixel; i < n; i += 64) {
    const Lanes lanes = firstLanes(n - i);
    store(at + i, load<64>(from + a * pixel + i, lanes), lanes);
  }
  at += (b - a) * pixel;
  for (int64_t x = b; x < end; x++, at += pixel) __builtin_memcpy(at, from + (high - 1) * pixel, pixel);
}

// Filters up to `most` rows, for which weights and places are made once. Inlined, its loop would lack registers.
template <class T, class W, int taps, int channels, int fetch, int most>
[[gnu::noinline]] void filterUpTo(const RowFilter<T, W>& filter, Image<const T> rows, Image<Filtered<T, W>> out,
                                  int count) {
  if constexpr (most == 1) count = 1;
  using L = Lane<T, W>;
  using P = Place<L>;
  using V = Vec<L, 64 / sizeof(L)>;
  constexpr int N = laneCount<V>, weights = taps == 2 ? 1 : taps;
  constexpr const auto& lanes = pattern<P, N, channels>;
  // The number of elements that the loads for one register take.
  constexpr int reach = fetch == OneLoad         ? N
                        : fetch == OneStretch    ? 2 * N
                        : fetch == HalfStretches ? 2 * N + taps / 2 * channels
                                                 : (fetch == TwoLoads ? 2 : 4) * N + (taps - 1) * channels;
  const RowFilter<T, W> f = filter;  // a copy, which no store can change
  // The number of pixels, from f.low on, where these loads can begin and stay within the row.
  const int64_t loads = std::max<int64_t>(f.high - (reach + channels - 1) / channels - f.low + 1, 0);
  T copies[most][reach] = {};

  for (int64_t next = f.begin; next < f.end; next += N) {
    const int64_t i = std::min(next, f.end - N);  // the last registers overlap those before
    const int32_t* const first = f.x.first + i;
    V w[weights], s[taps];
    if constexpr (taps > 1)
      for (int k = 0; k < weights; k++) w[k] = bits<L>(load<N>(f.x.weights + k * f.x.dstLength + i));
    const auto places = to<P>(load<N>(first));  // their low bits are enough
#pragma unroll
    for (int r = 0; r < channels; r++) {
      const int64_t a = first[r * N / channels], b = first[(r * N + N - 1) / channels];
      int64_t begin = std::min(a, b);
      Image<const T> from{rows.first + begin * channels, rows.step};
      if (__builtin_expect(uint64_t(begin - f.low) >= uint64_t(loads), false)) {
        const int64_t end = std::max(a, b) + taps, last = f.low + loads - 1;
        // Near the row's end a stretch can begin earlier, unless it is too short then.
        if (taps > 1 && fetch <= OneStretch && loads > 0 && begin > last && end <= f.high &&
            (end - last) * channels <= reach) {
          from.first = rows.first + last * channels, begin = last;
        } else {
          for (int j = 0; j < count; j++) copyStretch(rows.row(j), channels, begin, end, f.low, f.high, copies[j]);
          from = {copies[0], sizeof copies[0]};
        }
      }

      V v[weights];
      auto place = places;
      if constexpr (channels == 1) {
        place -= P(begin);
        if constexpr (taps > 1) __builtin_memcpy(v, w, sizeof v);
      } else {
        const auto pixel = load<N>(lanes.pixel + r * N);
        place = (pick(place, pixel) - P(begin)) * P(channels) + load<N>(lanes.channel + r * N);
        if constexpr (taps > 1)
          for (int k = 0; k < weights; k++) v[k] = pick(w[k], pixel);
      }
      Image<Filtered<T, W>> result{out.first + (i - f.begin) * channels + r * N, out.step};
      for (int j = 0; j < count; j++) {
        const auto at = [&](int offset) { return lanesAt<L, N>(from.first + offset); };
        const V low = at(0), high = fetch == OneLoad ? low : at(N);
        constexpr int half = fetch == HalfStretches ? taps / 2 : 0, after = half * channels;
        const V lowAfter = half ? at(after) : low, highAfter = half ? at(after + N) : high;
#pragma unroll
        for (int k = 0; k < taps; k++) {
          const int o = k * channels;
          if constexpr (fetch == OneLoad) s[k] = pick(low, place + P(o));
          if constexpr (fetch == OneStretch) s[k] = pick(low, high, place + P(o));
          if constexpr (fetch == HalfStretches)
            s[k] = k < half ? pick(low, high, place + P(o)) : pick(lowAfter, highAfter, place + P(o - after));
          if constexpr (fetch == TwoLoads) s[k] = pick(at(o), at(o + N), place);
          if constexpr (fetch == FourLoads)
            s[k] = place < P(2 * N) ? pick(at(o), at(o + N), place) : pick(at(o + 2 * N), at(o + 3 * N), place);
        }
        store(result.first, to<Filtered<T, W>>(sumOf<T, W, taps, channels>(v, s)));
        from.first = from.row(1), result.first = result.row(1);
      }
    }
  }
}

// One row or two are faster without a loop over rows within.
template <class T, class W, int taps, int channels, int fetch>
void filterRows(const RowFilter<T, W>& filter, Image<const T> rows, Image<Filtered<T, W>> out, int count) {
  if (count > 2) return filterUpTo<T, W, taps, channels, fetch, mostRows>(filter, rows, out, count);
  for (int y = 0; y < count; y++)
    filterUpTo<T, W, taps, channels, fetch, 1>(filter, {rows.row(y), 0}, {out.row(y), 0}, 1);
}

// Filters a row whose taps are too far apart for whole loads, or which has few positions.
template <class T, class W, int taps, int channels>
void filterOneByOne(const RowFilter<T, W>& f, const T* row, Filtered<T, W>* out) {
  using L = Lane<T, W>;
  using V = Vec<L, 64 / sizeof(L)>;
  constexpr int N = laneCount<V>, weights = taps == 2 ? 1 : taps;
  T samples[taps][N * channels] = {};
  L factors[weights][N * channels] = {};
  for (int64_t i = f.begin; i < f.end; i += N, out += N * channels) {
    const int n = int(std::min<int64_t>(N, f.end - i)) * channels;
    for (int j = 0; j < n; j += channels) {
      const int64_t x = i + j / channels;
      for (int k = 0; k < taps; k++) {
        const T* const from = row + std::clamp(int64_t(f.x.first[x]) + k, f.low, f.high - 1) * channels;
        __builtin_memcpy(&samples[k][j], from, channels * sizeof(T));
      }
      if constexpr (taps > 1)
        for (int k = 0; k < weights; k++) std::fill_n(factors[k] + j, channels, L(f.x.weight(x, k)));
    }
    for (int j = 0; j < n; j += N) {
      V w[weights], s[taps];
      for (int k = 0; k < taps; k++) s[k] = lanesAt<L, N>(samples[k] + j);
      for (int k = 0; k < weights; k++) w[k] = load<N>(factors[k] + j);
      store(out + j, to<Filtered<T, W>>(sumOf<T, W, taps, channels>(w, s)), firstLanes(n - j));
    }
  }
}

// Filters row after row, where several at once gain nothing.
template <auto filterRow, class T, class W>
void filterEach(const RowFilter<T, W>& filter, Image<const T> rows, Image<Filtered<T, W>> out, int count) {
  for (int y = 0; y < count; y++) filterRow(filter, rows.row(y), out.row(y));
}

template <class T, class W, int taps, int channels>
constexpr decltype(&filterRows<T, W, taps, channels, TwoLoads>) filters[] = {
    filterRows<T, W, taps, channels, OneLoad>, filterRows<T, W, taps, channels, taps == 1 ? TwoLoads : OneStretch>,
    filterRows<T, W, taps, channels, TwoLoads>, filterRows<T, W, taps, channels, FourLoads>,
    filterEach<filterOneByOne<T, W, taps, channels>, T, W>};

}  // namespace

template <class T, class W>
RowFilter<T, W>::RowFilter(const Axis<W>& x, int channels, int64_t begin, int64_t end, bool leftInMemory,
                           bool rightInMemory)
    : x(x), begin(begin), end(end), together(mostRows) {
  const Span pixels = readable(x, begin, end, leftInMemory, rightInMemory);
  low = pixels.begin, high = pixels.end;

  constexpr int N = 64 / sizeof(Lane<T, W>);
  int64_t widest = 0;  // elements from the first to the last of one tap in a register
  for (int64_t next = begin; next < end && end - begin >= N; next += N)
    for (int r = 0; r < channels; r++) {
      const int32_t* const first = x.first + std::min(next, end - N);
      const int distance = std::abs(first[(r * N + N - 1) / channels] - first[r * N / channels]);
      widest = std::max<int64_t>(widest, (distance + 1) * int64_t(channels));
    }
  const bool halvesFit = end - begin >= N && widest + (x.taps / 2 - 1) * channels <= 2 * N;
  const int fetch = end - begin < N                             ? OneByOne
                    : widest + (x.taps - 1) * channels <= N     ? OneLoad
                    : widest + (x.taps - 1) * channels <= 2 * N ? OneStretch
                    : widest <= 2 * N                           ? TwoLoads
                    : widest <= 4 * N                           ? FourLoads
                                                                : OneByOne;

  const auto choose = [&]<int... taps>(std::integer_sequence<int, taps...>) {
    const auto one = [&]<int n>(std::integral_constant<int, n>) {
      if constexpr (std::is_same_v<T, LowByte>)
        run_ = filters<T, W, n, 1>[fetch];
      else if constexpr (std::is_same_v<T, HighByte>)
        run_ = filters<T, W, n, 2>[fetch];
      else
        run_ = channels == 1   ? filters<T, W, n, 1>[fetch]
               : channels == 3 ? filters<T, W, n, 3>[fetch]
                               : filters<T, W, n, 4>[fetch];
      if constexpr (std::is_same_v<T, uint8_t> && n > 2)  // interleaved chroma
        if (channels == 2) run_ = filters<T, W, n, 2>[fetch];
    };
    (void)((x.taps == taps && (one(std::integral_constant<int, taps>()), true)) || ...);
  };
  if constexpr (std::is_same_v<W, Unweighted>)
    choose(std::integer_sequence<int, 1>());
  else if constexpr (std::is_same_v<W, float>)
    choose(std::integer_sequence<int, 2, 4, 6>());
  else
    choose(std::integer_sequence<int, 2>());
  if constexpr (std::is_same_v<T, float>)
    if (x.taps > mostTaps) {
      together = rowsTurned, run_ = channels == 1 ? filterLong<1> : channels == 3 ? filterLong<3> : filterLong<4>;
      if (channels > 1 || x.taps > 12 || !halvesFit) return;
      together = mostRows;
      if (x.taps == 8) run_ = filterRows<T, W, 8, 1, HalfStretches>;
      if (x.taps == 10) run_ = filterRows<T, W, 10, 1, HalfStretches>;
      if (x.taps == 12) run_ = filterRows<T, W, 12, 1, HalfStretches>;
    }
}

template class RowFilter<uint8_t, Unweighted>;
template class RowFilter<uint16_t, Unweighted>;
template class RowFilter<uint32_t, Unweighted>;
template class RowFilter<uint8_t, uint16_t>;
template class RowFilter<uint8_t, float>;
template class RowFilter<LowByte, float>;
template class RowFilter<HighByte, float>;
template class RowFilter<uint16_t, float>;
template class RowFilter<int16_t, float>;
template class RowFilter<float, float>;
template class RowFilter<double, double>;

}  // namespace olmi

#include "core/resample.h"

#include "core/even_filter.h"
#include "core/long_filter.h"
#include "core/shuffle.h"
#include "core/stream.h"
#include "core/sum_of_taps.h"

namespace olmi {
namespace {

template <class S>
using RowFilterOf = RowFilter<typename S::T, typename S::W>;

// Copies pixels, which may stand at any address.
template <int64_t bytes>
[[gnu::always_inline]] inline void copyPixels(void* dst, const void* src) {
  __builtin_memcpy(dst, src, bytes);
}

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

// How far the taps of one register reach decides how they are fetched.
enum Fetch {
  OneLoad,       // a register holds all taps
  OneStretch,    // two hold all taps
  TwoLoads,      // two hold one tap
  FourLoads,     // four hold one tap
  SixLoads,      // six do
  TenLoads,      // ten do
  OneByOne,      // each position has a load of its own
  HalfStretches  // two hold the first half of the taps, two the others
};
constexpr int loads[] = {1, 2, 2, 4, 6, 10, 0, 2};  // registers in a stretch, or for one tap

// Finds and reads the taps of a register in some rows. With linear filters and 16 reals of one channel, for example:
//
//   to twice the width   Positions 16 to 31 begin at pixels 7 8 8 9 9 ... 15. One load from pixel 7 on holds their
//                        first taps in lanes 0 1 1 2 2 ... 8, and the second ones in lanes 1 2 2 3 3 ... 9.
//   to a third           They begin at pixels 49 52 55 ... 94. Four loads from pixel 49 on hold their first taps in
//                        lanes 0 3 6 ... 45, and four from pixel 50 on the second ones.
//   at a row's end       To twice the width, position 0 begins at pixel -1. The load is from pixel 0 on, and is put in
//                        order first, to pixels 0 0 1 2 3 ...
template <class S, int fetch, int most>
class TapReader {
  using T = typename S::T;
  using L = typename S::L;
  using P = typename S::P;
  using V = typename S::V;
  using Places = typename S::Places;
  static constexpr int N = S::N, taps = S::taps, channels = S::channels;
  // All taps come from one stretch of the row, or from two, or each has loads of its own.
  static constexpr bool isOneByOne = fetch >= TwoLoads && fetch <= TenLoads;
  // Near a row's end a stretch is put in order once for all taps. Where that costs more than it gains, it is copied.
  static constexpr bool ordersEnds = !isOneByOne && (taps > 1 || channels == 1);
  static constexpr int stretches = fetch == HalfStretches ? 2 : 1, together = taps / stretches;
  static constexpr int registers = loads[fetch];
  static constexpr int elements = registers * N + (isOneByOne ? (taps - 1) * channels : 0);
  static constexpr int pixels = (elements + channels - 1) / channels;

 public:
  // Only the pixels from `low` to `high` can be read. The others are copies of the nearest.
  TapReader(Image<const T> rows, int count, int64_t low, int64_t high)
      : rows_(rows),
        count_(count),
        low_(low),
        high_(high),
        starts_(std::max<int64_t>(high - low - pixels - (stretches - 1) * together + 1, 0)) {}

  struct Taps {
    Image<const T> rows;    // from the first stretch on
    int64_t second;         // where the second stretch begins
    const Places* nearest;  // near a row's end: what stands in a stretch in place of the elements from `begin` on

    // The samples s[k] of all taps k in the first row. Those of tap 0 stand at `places`, counted from `begin`.
    [[gnu::always_inline]] void read(Places places, V* s) const {
      const auto at = [&](int64_t offset) { return lanesAt<L, N>(rows.first + offset); };
#pragma unroll
      for (int k = 0; k < taps && isOneByOne; k++) {
        const int o = k * channels;
        s[k] = pick(at(o), at(o + N), places);
#pragma unroll
        for (int r = 2; r < registers; r += 2)
          s[k] = places < P(r * N) ? s[k] : pick(at(o + r * N), at(o + (r + 1) * N), places);
      }
#pragma unroll
      for (int h = 0; h < stretches && !isOneByOne; h++) {
        const int64_t first = h ? second : 0;
        V low = at(first), high = registers == 1 ? low : at(first + N);
        const auto find = [&](Places places) { return registers == 1 ? pick(low, places) : pick(low, high, places); };
        if (ordersEnds && __builtin_expect(nearest != nullptr, false)) {
          const Places* const from = nearest + h * registers;
          const V a = find(from[0]), b = find(from[registers - 1]);
          low = a, high = b;
        }
#pragma unroll
        for (int k = 0; k < together; k++) s[h * together + k] = find(places + P(k * channels));
      }
    }
  };

  // The taps from pixel `begin` up to `end`. Near a row's end `begin` moves back, if the registers still hold them all.
  [[gnu::always_inline]] Taps find(int64_t& begin, int64_t end) {
    Taps found{{rows_.first + begin * channels, rows_.step}, together * channels, nullptr};
    if (__builtin_expect(uint64_t(begin - low_) >= uint64_t(starts_), false)) {
      const int64_t last = low_ + starts_ - 1, others = isOneByOne ? taps - 1 : taps - together;
      if (starts_ && begin > last && end <= high_ && (end - others - last) * channels <= registers * N) {
        begin = last, found.rows.first = rows_.first + last * channels;
      } else {
        const Taps atEdge = findAtEdge(begin, end);  // has an address, so that the other needs none
        found = atEdge;
      }
    }
    return found;
  }

 private:
  [[gnu::noinline]] Taps findAtEdge(int64_t begin, int64_t end) {
    const int64_t last = high_ - pixels;  // where a stretch can begin at the latest
    const auto start = [&](int h) { return std::clamp(begin + h * together, low_, last); };
    const bool isNear = last >= low_ && low_ - begin < N && begin - last < 2 * N;
    if (!ordersEnds || !isNear || (std::min(end, high_) - start(stretches - 1)) * channels > elements) {
      for (int j = 0; j < count_; j++) copy(rows_.row(j), begin, end, copies_[j]);
      return {{copies_[0], sizeof copies_[0]}, together * channels, nullptr};
    }
    constexpr const auto& lanes = pattern<P, N, channels>;
    for (int i = 0; i < stretches * registers; i++) {
      const int h = i / registers, lane = i % registers * N;
      const auto pixel = load<N>(lanes.pixel + lane) + P(begin + h * together - start(h));
      const P behind = P(std::min<int64_t>(high_ - start(h), pixels));
      nearest_[i] = clamp(pixel, 0, behind - 1) * P(channels) + load<N>(lanes.channel + lane);
    }
    return {{rows_.first + start(0) * channels, rows_.step}, (start(1) - start(0)) * channels, nearest_};
  }

  void copy(const T* row, int64_t begin, int64_t end, T* out) const {
    constexpr int64_t pixel = channels * int64_t(sizeof(T));
    const int64_t a = std::clamp(low_, begin, end), b = std::clamp(high_, a, end);
    const auto repeat = [&](int64_t x, int64_t n) {
      for (; n > 0; n--, out += channels) copyPixels<pixel>(out, row + x * channels);
    };
    repeat(low_, a - begin);
    for (int64_t i = 0, n = (b - a) * pixel; i < n; i += 64) {
      const Lanes lanes = firstLanes(n - i);
      store(reinterpret_cast<uint8_t*>(out) + i,
            load<64>(reinterpret_cast<const uint8_t*>(row + a * channels) + i, lanes), lanes);
    }
    out += (b - a) * channels;
    repeat(high_ - 1, end - b);
  }

  const Image<const T> rows_;
  const int count_;
  const int64_t low_, high_;
  const int64_t starts_;  // the pixels, from low_ on, where reading can begin and stay within the row
  Places nearest_[stretches * registers];
  T copies_[most][elements + (stretches - 1) * together * channels];
};

// Filters up to `most` rows, for which weights and places are made once. Inlined, its loop would lack registers.
template <class S, int fetch, int most>
[[gnu::noinline]] void filterUpTo(const RowFilterOf<S>& filter, Image<const typename S::T> rows,
                                  Image<typename S::R> out, int count) {
  if constexpr (most == 1) count = 1;
  using L = typename S::L;
  using P = typename S::P;
  using V = typename S::V;
  constexpr int N = S::N, taps = S::taps, channels = S::channels, weights = S::weights;
  constexpr const auto& lanes = pattern<P, N, channels>;
  const RowFilterOf<S> f = filter;  // a copy, which no store can change
  TapReader<S, fetch, most> reader(rows, count, f.low, f.high);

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
      auto source = reader.find(begin, std::max(a, b) + taps);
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
      Image<typename S::R> result{out.first + (i - f.begin) * channels + r * N, out.step};
      for (int j = 0; j < count; j++) {
        source.read(place, s);
        store(result.first, to<typename S::R>(sumOf<S>(v, s)));
        source.rows.first = source.rows.row(1), result.first = result.row(1);
      }
    }
  }
}

// Whether many rows of reals are faster turned.
constexpr bool turns(int taps, int fetch) {
  return taps == 6 ? fetch == TwoLoads || fetch == FourLoads : taps == 4 && fetch == FourLoads;
}

// One row or two are faster without a loop over rows within.
template <class S, int fetch>
void filterRows(const RowFilterOf<S>& filter, Image<const typename S::T> rows, Image<typename S::R> out, int count) {
  if constexpr (std::is_same_v<typename S::T, float> && turns(S::taps, fetch))
    if (count > mostRows) return filterLong<S::channels>(filter, rows, out, count);
  if (count > 2) return filterUpTo<S, fetch, mostRows>(filter, rows, out, count);
  for (int y = 0; y < count; y++) filterUpTo<S, fetch, 1>(filter, {rows.row(y), 0}, {out.row(y), 0}, 1);
}

// Copies the taps of n positions from the i-th on, in pairs if there are several: each pair to a row of its own.
template <class S>
[[gnu::always_inline]] inline void copyTaps(const RowFilterOf<S>& f, int64_t i, int64_t n, const typename S::T* row,
                                            Image<typename S::T> out) {
  constexpr int taps = S::taps, channels = S::channels, together = taps == 1 ? 1 : 2;
  const int32_t* const first = f.x.first + i;
  const int64_t low = f.low, high = f.high;
  const auto isInside = [&](int64_t j) { return first[j] >= low && first[j] + int64_t(taps) <= high; };
  const auto copyNearest = [&](int64_t j) {
    for (int k = 0; k < taps; k++)
      copyPixels<S::pixelBytes>(out.row(k / together) + (j * together + k % together) * channels,
                                row + std::clamp(first[j] + int64_t(k), low, high - 1) * channels);
  };
  int64_t begin = 0, end = n;
  while (begin < end && !isInside(begin)) copyNearest(begin++);
  while (begin < end && !isInside(end - 1)) copyNearest(--end);
  // Several taps of several channels are asked for ahead. With fewer values that costs more than it gains.
  if (taps > 2 && channels > 1 && f.fetches)
    for (int64_t j = begin; j < end; j++) fetchAhead(row + first[j] * channels);
#pragma clang loop vectorize(disable) unroll_count(4)
  for (int64_t j = begin; j < end; j++)
#pragma unroll
    for (int k = 0; k < taps; k += together)
      copyPixels<together * S::pixelBytes>(out.row(k / together) + j * together * channels,
                                           row + (first[j] + int64_t(k)) * channels);
}

// The taps of some positions from the i-th on. All are copied from a row before any is read, since a load waits for the
// small stores that make it up.
template <class S>
class CopiedTaps {
  using T = typename S::T;
  using L = typename S::L;
  using P = typename S::P;
  using V = typename S::V;
  static constexpr int N = S::N, taps = S::taps, channels = S::channels, weights = S::weights;
  static constexpr const auto& lanes = pattern<P, N, channels>;

 public:
  static constexpr int most = 4 * N;  // positions

  CopiedTaps(const RowFilterOf<S>& f, int64_t i) : f_(f), i_(i), n_(int(std::min<int64_t>(most, f.end - i))) {
    if (const int rest = n_ % N)  // a register that isn't full
      for (T* pair : pairs_) __builtin_memset(pair + (n_ - rest) * 2 * channels, 0, N * 2 * S::pixelBytes);
  }

  void copy(const T* row) { copyTaps<S>(f_, i_, n_, row, {pairs_[0], sizeof pairs_[0]}); }

  void sum(typename S::R* out) const {
    for (int j = 0; j < n_; j += N, out += N * channels) {
      V w[weights], v[weights], s[taps];
      for (int k = 0; k < weights; k++)
        w[k] = bits<L>(load<N>(f_.x.weights + k * f_.x.dstLength + i_ + j, firstLanes(n_ - j)));
#pragma unroll
      for (int r = 0; r < channels; r++) {
        read(j, r, s);
        for (int k = 0; k < weights; k++) v[k] = pick(w[k], load<N>(lanes.pixel + r * N));
        const int left = (n_ - j) * channels - r * N;
        if (left > 0) store(out + r * N, to<typename S::R>(sumOf<S>(v, s)), firstLanes(left));
      }
    }
  }

 private:
  // The samples of all taps in register r of N positions, from the j-th on.
  [[gnu::always_inline]] void read(int j, int r, V* s) const {
    const int pixel = r * N / channels;  // that of lane 0
    const auto place = (load<N>(lanes.pixel + r * N) - P(pixel)) * P(2 * channels) + load<N>(lanes.channel + r * N);
#pragma unroll
    for (int k = 0; k < taps; k++) {
      const auto at = [&](int i) { return lanesAt<L, N>(pairs_[k / 2] + (j + pixel) * 2 * channels + i * N); };
      const auto places = place + P(k % 2 * channels);
      s[k] = pick(at(0), at(1), places);
      // Three channels may reach into a third register.
      if (channels == 3) s[k] = places < P(2 * N) ? s[k] : pick(at(2), places);
    }
  }

  const RowFilterOf<S>& f_;
  const int64_t i_;
  const int n_;
  alignas(64) T pairs_[taps / 2][2 * most * channels + N];
};

// Filters rows whose taps are too far apart for whole loads, or which have few positions. Single pixels are only moved.
template <class S>
void filterOneByOne(const RowFilterOf<S>& filter, Image<const typename S::T> rows, Image<typename S::R> out,
                    int count) {
  const RowFilterOf<S> f = filter;  // a copy, which no store can change
  if constexpr (S::taps == 1) {
    for (int y = 0; y < count; y++) copyTaps<S>(f, f.begin, f.end - f.begin, rows.row(y), {out.row(y), 0});
  } else {
    for (int64_t i = f.begin; i < f.end; i += CopiedTaps<S>::most) {
      CopiedTaps<S> taps(f, i);
      for (int y = 0; y < count; y++) taps.copy(rows.row(y)), taps.sum(out.row(y) + (i - f.begin) * S::channels);
    }
  }
}

template <class S>
constexpr decltype(&filterOneByOne<S>) filters[] = {
    filterRows<S, OneLoad>,
    filterRows<S, OneStretch>,
    filterRows<S, S::taps == 1 ? OneStretch : TwoLoads>,
    filterRows<S, FourLoads>,
    S::pixelBytes < 8 ? filterRows<S, SixLoads> : filterOneByOne<S>,            // for large pixels cheaper
    S::pixelBytes < 4 / S::taps ? filterRows<S, TenLoads> : filterOneByOne<S>,  // for most pixels
    filterOneByOne<S>};

}  // namespace

template <class T, class W>
RowFilter<T, W>::RowFilter(const Axis<W>& x, int channels, int64_t begin, int64_t end, bool leftInMemory,
                           bool rightInMemory)
    : x(x), begin(begin), end(end), together(mostRows) {
  const Span pixels = readable(x, begin, end, leftInMemory, rightInMemory);
  low = pixels.begin, high = pixels.end;

  constexpr int N = Sum<T, W, 1, 1>::N;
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
                    : widest <= 6 * N                           ? SixLoads
                    : widest <= 10 * N && high - low > 10 * N   ? TenLoads
                                                                : OneByOne;

  const auto choose = [&](auto taps) {
    if constexpr (std::is_same_v<T, LowByte>)
      run_ = filters<Sum<T, W, taps, 1>>[fetch];
    else if constexpr (std::is_same_v<T, HighByte>)
      run_ = filters<Sum<T, W, taps, 2>>[fetch];
    else
      withOneOf<1, 3, 4>(channels, [&](auto n) { run_ = filters<Sum<T, W, taps, n>>[fetch]; });
    if constexpr (std::is_same_v<T, uint8_t> && taps > 2)  // interleaved chroma
      if (channels == 2) run_ = filters<Sum<T, W, taps, 2>>[fetch];
  };
  if constexpr (std::is_same_v<W, float>)
    withOneOf<2, 4, 6>(x.taps, choose);
  else
    withOneOf<std::is_same_v<W, Unweighted> ? 1 : 2>(x.taps, choose);
  if constexpr (std::is_same_v<T, float>) {
    if (const auto even = channels == 1 && x.taps > 2 ? findEvenFilter(x, begin, end) : nullptr) {
      run_ = even, isRegular = areAlike(x, begin, end);
      return;
    }
    if (x.taps > mostTaps) {
      together = rowsTurned(channels);
      run_ = channels == 1 ? filterLong<1> : channels == 3 ? filterLong<3> : filterLong<4>;
      if (channels > 1 || x.taps > 12 || !halvesFit) return;
      together = mostRows;
      withOneOf<8, 10, 12>(x.taps, [&](auto taps) { run_ = filterRows<Sum<T, W, taps, 1>, HalfStretches>; });
    } else if (channels < 4 && turns(x.taps, fetch)) {
      // Turning takes pixels whether they are needed or not: it pays off where taps overlap by a third.
      const int64_t distance = x.first[end - 1] - x.first[begin];
      if (distance > 0 && 3 * distance <= 2 * x.taps * (end - begin - 1)) together = rowsTurned(channels);
    }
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

#include "core/long_filter.h"

#include "core/shuffle.h"
#include "core/sum_of_taps.h"

namespace olmi {
namespace {

// Turns some pixels at a time and adds them to all positions that reach them, so that a filter may have any length.
// `fewTaps` is 4, 6, or 8 for any number from there on; there are up to `most` rows.
template <int channels, int fewTaps, int most>
class LongFilter {
  using Column = Vec<float, most>;  // one sample of every row
  using Sums = Column[4][channels];

 public:
  LongFilter(const RowFilter<float, float>& filter, Image<const float> rows, Image<float> out, int count)
      : f_(filter),
        out_(out),
        count_(count),
        last_(f_.x.first[f_.end - 1] + int64_t(f_.x.taps)),
        end_(f_.x.first[f_.begin] & -16),
        fetched_(f_.fetches ? end_ * channels : highest<int64_t>) {
    for (int j = 0; j < most; j++) rows_[j] = rows.row(j < count ? j : 0);
  }

  void run() {
    const RowFilter<float, float> f = f_;  // a copy, which no store can change
    for (int64_t i = f.begin; i < f.end;) {
      turn();
      const int64_t end = end_;
      for (; i < f.end && f.x.first[i] + f.x.taps <= end; i++) {
        const int place = int(i - f.begin) % group;
        const int64_t samples = (f.x.first[i] + f.x.taps) * channels;
        if (__builtin_expect(samples > fetched_, false)) fetch(samples);
        finish(f.x, i, end, sums_ + place * channels);
        if (place == group - 1 || i == f.end - 1) storeSums(i - place, place + 1);
      }
      for (int64_t j = i; j < f.end && f.x.first[j] + 8 <= end; j++) {
        Sums s;
        Taps taps = find(f.x, j, end);
        addEights(taps, int(end - f.x.first[j]) - taps.done, open_[j % mostOpen], s);
        __builtin_memcpy(open_[j % mostOpen], s, sizeof s);
      }
    }
  }

 private:
  static constexpr int turned = channels == 1 ? 128 : 192 / channels;  // pixels at a time
  static constexpr int kept = 8;      // pixels before them, for taps that come together
  static constexpr int group = 16;    // positions that are stored together
  static constexpr int mostOpen = 8;  // positions that wait for more pixels

  // The taps of a position that aren't in its sums.
  struct Taps {
    const Column* from;
    const float* weights;
    const int64_t next;  // from weight to weight
    int done, left;

    [[gnu::always_inline]] void add(int k, Column* sum) const {
      for (int c = 0; c < channels; c++) sum[c] = fma(from[k * channels + c], weights[k * next], sum[c]);
    }
    [[gnu::always_inline]] void pass(int n) { from += n * channels, weights += n * next, done += n, left -= n; }
  };

  // What is left of position i, if pixels are turned up to `end`.
  [[gnu::always_inline]] Taps find(const Axis<float>& x, int64_t i, int64_t end) const {
    const int64_t place = x.first[i] - (end - turned);
    const int done = __builtin_expect(place < 0, 0) ? int(-place) & -8 : 0;
    return {columns_ + (kept + place + done) * channels, x.weights + i + done * x.dstLength, x.dstLength, done,
            x.taps - done};
  }

  // Adds n taps, but for a rest below eight. Where others came before them, the sums are open.
  [[gnu::always_inline]] static void addEights(Taps& taps, int n, const Sums& open, Sums& s) {
    const auto addEight = [&](bool begins) __attribute__((always_inline)) {
#pragma unroll
      for (int j = 0; j < 4; j++) {
        Column pair[channels] = {};
        taps.add(j + 4, pair), taps.add(j, pair);
        for (int c = 0; c < channels; c++) s[j][c] = begins ? pair[c] : s[j][c] + pair[c];
      }
      taps.pass(8);
    };
    if (__builtin_expect(taps.done, 0))
      __builtin_memcpy(s, open, sizeof s);
    else
      addEight(true), n -= 8;
    for (; n >= 8; n -= 8) addEight(false);
  }

  // The order of the additions shows in the last bits.
  [[gnu::always_inline]] void finish(const Axis<float>& x, int64_t i, int64_t end, Column* sums) const {
    Taps taps = find(x, i, end);
    if constexpr (fewTaps <= mostTaps) {
      for (int c = 0; c < channels; c++) {
        Column w[fewTaps], s[fewTaps];
        for (int k = 0; k < fewTaps; k++) w[k] = taps.weights[k * taps.next], s[k] = taps.from[k * channels + c];
        sums[c] = sumOf<Sum<float, float, fewTaps, channels>>(w, s);
      }
    } else {
      Sums s;
      addEights(taps, taps.left, open_[i % mostOpen], s);
      if (taps.left >= 4) {
#pragma unroll
        for (int j = 0; j < 4; j++) taps.add(j, s[j]);
        taps.pass(4);
      }
      for (int c = 0; c < channels; c++) s[0][c] += s[2][c], s[1][c] += s[3][c];
      if (taps.left) taps.add(0, s[0]), taps.add(1, s[1]);
      for (int c = 0; c < channels; c++) sums[c] = s[0][c] + s[1][c];
    }
  }

  // Asks for samples that are turned later, a few with each position.
  [[gnu::noinline]] void fetch(int64_t end) {
    for (; fetched_ < end; fetched_ += 16)
      for (const float* row : rows_) __builtin_prefetch(row + fetched_ + turned * channels);
  }

  // Turns the next pixels.
  [[gnu::noinline]] void turn() {
    __builtin_memcpy(columns_, columns_ + turned * channels, kept * channels * sizeof(Column));
    const int samples = int(std::min<int64_t>(turned, last_ - end_)) * channels;
    for (int row = 0; row < most; row += 16)
      for (int i = 0; i < samples; i += 16) {
        const int64_t at = end_ * channels + i;
        Vec<float, 16> square[16];
        if (at >= f_.low * channels && at + 16 <= f_.high * channels)
          for (int j = 0; j < 16; j++) square[j] = load<16>(rows_[row + j] + at);
        else
          readNearest(row, i, square);
        transpose(square);
        for (int k = 0; k < 16; k++) store(lanes(columns_[kept * channels + i + k], row), square[k]);
      }
    end_ += turned;
  }

  // 16 samples of 16 rows. Pixels that can't be read are copies of the nearest.
  [[gnu::always_inline]] void readNearest(int row, int i, Vec<float, 16>* square) const {
    const int64_t low = f_.low - end_, high = f_.high - end_;
    const int64_t begin = std::max(std::min<int64_t>(i, high * channels - 16), low * channels);
    const auto sample = numbered<Vec<int32_t, 16>>() + i;
    const auto pixel = clamp(sample / channels, int32_t(low), int32_t(high - 1));
    const auto places = pixel * channels + sample % channels - int32_t(begin);
    for (int j = 0; j < 16; j++) {
      const float* const from = rows_[row + j] + end_ * channels + begin;
      square[j] = pick(load<16>(from, firstLanes(high * channels - begin)), places);
    }
  }

  // Stores n positions from the i-th on.
  [[gnu::noinline]] void storeSums(int64_t i, int n) {
    for (int k = 0; k < n * channels; k += 16)
      for (int row = 0; row < count_; row += 16) {
        Vec<float, 16> square[16];
        for (int j = 0; j < 16; j++) square[j] = load<16>(lanes(sums_[k + j], row));
        transpose(square);
        const Image<float> out{out_.row(row) + (i - f_.begin) * channels + k, out_.step};
        const int rows = count_ - row;
#pragma unroll  // which leaves the square in registers
        for (int j = 0; j < 16; j++)
          if (j < rows) store(out.row(j), square[j], firstLanes(n * channels - k));
      }
  }

  static float* lanes(Column& column, int first) { return reinterpret_cast<float*>(&column) + first; }

  const RowFilter<float, float> f_;
  const Image<float> out_;
  const int count_;
  const int64_t last_;       // the end of all taps
  int64_t end_;              // that of the pixels turned so far
  int64_t fetched_;          // positions that reach beyond this sample ask for others
  const float* rows_[most];  // missing ones are copies of the first
  Column columns_[(kept + turned) * channels];
  Sums open_[mostOpen];
  Column sums_[group * channels];
};

}  // namespace

template <int channels>
void filterLong(const RowFilter<float, float>& filter, Image<const float> rows, Image<float> out, int count) {
  withOneOf<4, 6, 8>(std::min(filter.x.taps, 8), [&](auto taps) {
    if (count > 16)
      LongFilter<channels, taps, rowsTurned(channels)>(filter, rows, out, count).run();
    else
      LongFilter<channels, taps, 16>(filter, rows, out, count).run();
  });
}

template void filterLong<1>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);
template void filterLong<3>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);
template void filterLong<4>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);

}  // namespace olmi

#include "core/long_filter.h"

#include "core/shuffle.h"

namespace olmi {
namespace {

// One sample of every row.
using Column = Vec<float, rowsTurned>;

// The columns of some pixels, made when they are first asked for.
template <int channels>
class TurnedPixels {
 public:
  static constexpr int room = 256 / channels;

  // Pixels before `low` and from `high` on are copies of the nearest. None is asked for from `end` on.
  TurnedPixels(Image<const float> rows, int count, int64_t low, int64_t high, int64_t end)
      : rows_(rows), count_(count), low_(low), high_(high), end_(end) {}

  // The columns of n pixels from `first` on, up to `room`.
  [[gnu::always_inline]] const Column* hold(int64_t first, int64_t n) {
    if (__builtin_expect(first < begin_ || first + n > begin_ + room, false)) turnFrom(first);
    return columns_ + (first - begin_) * channels;
  }

 private:
  [[gnu::noinline]] void turnFrom(int64_t first) {
    begin_ = first;
    const int64_t samples = std::min<int64_t>(room, end_ - first) * channels;
    for (int64_t i = 0; i < samples; i += 16) {
      const int64_t at = first * channels + i;
      const bool isInside = at >= low_ * channels && at + 16 <= high_ * channels;
      Vec<float, 16> square[16];
      if (!isInside) copyNearest(i);
      for (int j = 0; j < 16; j++)
        square[j] = isInside ? load<16>(rows_.row(j < count_ ? j : 0) + at) : load<16>(copies_[j]);
      transpose(square);
      __builtin_memcpy(columns_ + i, square, sizeof square);
    }
  }

  // 16 samples of every row from the i-th on.
  [[gnu::noinline]] void copyNearest(int64_t i) {
    for (int j = 0; j < count_; j++)
      for (int k = 0; k < 16; k++) {
        const int64_t pixel = std::clamp(begin_ + (i + k) / channels, low_, high_ - 1);
        copies_[j][k] = rows_.row(j)[pixel * channels + (i + k) % channels];
      }
  }

  const Image<const float> rows_;
  const int count_;
  const int64_t low_, high_, end_;
  int64_t begin_ = 2 * int64_t(lowest<int32_t>);
  float copies_[rowsTurned][16] = {};
  Column columns_[roundUp(room * channels, 16)];
};

// The sums of one position, for every channel. The order of the additions shows in the last bits.
template <int channels>
[[gnu::always_inline]] inline void sumTaps(TurnedPixels<channels>& source, const Axis<float>& x, int64_t i,
                                           Column* sums) {
  const int64_t first = x.first[i], next = x.dstLength;
  const int taps = x.taps;
  const float* w = x.weights + i;
  const Column* from = source.hold(first, std::min<int64_t>(taps, source.room));
  const auto add = [&](int tap, Column* sum) {
    for (int c = 0; c < channels; c++) sum[c] = fma(from[tap * channels + c], w[tap * next], sum[c]);
  };
  Column s[4][channels];
  const auto addEight = [&](bool begins) {
#pragma unroll
    for (int j = 0; j < 4; j++) {
      Column pair[channels] = {};
      add(j + 4, pair), add(j, pair);
      for (int c = 0; c < channels; c++) s[j][c] = begins ? pair[c] : s[j][c] + pair[c];
    }
    w += 8 * next;
  };
  addEight(true);
  int k = 8;
  for (; k + 8 <= taps; k += 8) from = source.hold(first + k, 8), addEight(false);
  if (k < taps) from = source.hold(first + k, taps - k);
  if (k + 4 <= taps) {
#pragma unroll
    for (int j = 0; j < 4; j++) add(j, s[j]);
    k += 4, from += 4 * channels, w += 4 * next;
  }
  for (int c = 0; c < channels; c++) s[0][c] += s[2][c], s[1][c] += s[3][c];
  if (k < taps) add(0, s[0]), add(1, s[1]);
  for (int c = 0; c < channels; c++) sums[c] = s[0][c] + s[1][c];
}

}  // namespace

template <int channels>
void filterLong(const RowFilter<float, float>& filter, Image<const float> rows, Image<float> out, int count) {
  constexpr int group = 16;                  // positions
  const RowFilter<float, float> f = filter;  // a copy, which no store can change
  TurnedPixels<channels> source(rows, count, f.low, f.high,
                                std::max(f.x.first[f.begin], f.x.first[f.end - 1]) + int64_t(f.x.taps));
  for (int64_t i = f.begin; i < f.end; i += group, out.first += group * channels) {
    const int n = int(std::min<int64_t>(group, f.end - i));
    Column sums[group * channels] = {};
    for (int k = 0; k < n; k++) sumTaps(source, f.x, i + k, sums + k * channels);
    for (int k = 0; k < n * channels; k += 16) {
      auto& square = reinterpret_cast<Column(&)[16]>(sums[k]);
      transpose(square);
      for (int j = 0; j < count; j++) store(out.row(j) + k, square[j], firstLanes(n * channels - k));
    }
  }
}

template void filterLong<1>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);
template void filterLong<3>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);
template void filterLong<4>(const RowFilter<float, float>&, Image<const float>, Image<float>, int);

}  // namespace olmi

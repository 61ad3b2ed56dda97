// Images that become half as wide and half as high: each pixel is made of the four that it covers, in one pass.
#pragma once

#include "core/math.h"
#include "core/shuffle.h"
#include "resize/plan.h"

namespace olmi {

// The place of result i's left sample in two registers of N lanes. Whole pixels are made; other lanes are void.
template <int N, int channels>
constexpr int leftOf(int i) {
  return i < N / channels * channels ? i / channels * 2 * channels + i % channels : 0;
}

// op(top, bottom, left, right) makes the results: left() and right() choose samples of the two rows, or of what becomes
// of them. There, integers have at least twice as many bits.
template <int channels, class T, class Op>
void halve(Image<const T> src, Image<T> dst, RoiSizeL roi, const Op& op) {
  using Wide = std::conditional_t<sizeof(T) == 1, uint16_t, int32_t>;
  using L = std::conditional_t<std::is_integral_v<T>, Wide, T>;
  constexpr int N = 64 / sizeof(L);
  const auto left = [](auto v) {
    return shuffle(halves(v).low, halves(v).high, [](int i) { return leftOf<N, channels>(i); });
  };
  const auto right = [](auto v) {
    return shuffle(halves(v).low, halves(v).high, [](int i) { return leftOf<N, channels>(i) + channels; });
  };
  const int64_t n = roi.width * channels;
  for (int64_t y = 0; y < roi.height; y++)
    for (int64_t i = 0; i < n; i += N / channels * channels) {
      const Lanes lanes = lanesLeft<2 * N>(2 * (n - i));
      const auto row = [&](int64_t r) { return to<L>(get<2 * N>(src.row(r) + 2 * i, lanes)); };
      put(dst.row(y) + i, to<T>(op(row(2 * y), row(2 * y + 1), left, right)), lanesLeft<N>(n - i));
    }
}
template <class T, class Op>
void halve(const ResizeCall<T>& c, const Op& op) {
  const Tile tile = c.tile();
  withOneOf<1, 2, 3, 4>(c.channels, [&](auto n) { halve<n>(c.src, c.dst, {tile.width, tile.height}, op); });
}

// The sums of left and right neighbours, for channels that divide a register's quarters.
template <int channels>
inline Vec<int16_t, 32> sumsOfNeighbours(Line v) {
  return multiplyPairs(shuffle(v, v, [](int i) { return leftOf<64, channels>(i / 2) + i % 2 * channels; }), 1);
}

// The same for bytes: finish() makes results of the sums of four.
template <class Finish>
void halveBytes(const ResizeCall<uint8_t>& c, const Finish& finish) {
  const Tile tile = c.tile();
  const int64_t n = tile.width * c.channels;
  const bool done = withOneOf<1, 2, 4>(c.channels, [&](auto channels) {
    for (int64_t y = 0; y < tile.height; y++) {
      const uint8_t *const top = c.src.row(2 * y), *const bottom = c.src.row(2 * y + 1);
      uint8_t* const out = c.dst.row(y);
      const auto sums = [=](int64_t i, auto... lanes) {
        return sumsOfNeighbours<channels>(load<64>(top + 2 * i, lanes...)) +
               sumsOfNeighbours<channels>(load<64>(bottom + 2 * i, lanes...));
      };
      int64_t i = 0;
      for (; i + 64 <= n; i += 64) {
        const Halves<Vec<int16_t, 64>> both{sums(i), sums(i + 32)};
        store(out + i, packed<uint8_t>(finish(__builtin_bit_cast(Vec<int16_t, 64>, both))));
      }
      for (; i < n; i += 32) store(out + i, to<uint8_t>(finish(sums(i, firstLanes(2 * (n - i))))), firstLanes(n - i));
    }
  });
  if (!done)
    halve(c, [&](auto top, auto bottom, const auto& left, const auto& right) {
      const auto sum = top + bottom;
      return finish(left(sum) + right(sum));
    });
}

// The mean of four integers of 16 bits, rounded as set.
inline constexpr auto meanOfWords = [](auto top, auto bottom, const auto& left, const auto& right) {
  const auto sum = top + bottom;
  return asSetInt32(to<float>(left(sum) + right(sum)) * 0.25f);
};

}  // namespace olmi

// Images that become half as wide and half as high: each pixel is made of the four that it covers, in one pass.
#pragma once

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

// The mean of four integers of 16 bits, rounded as set.
inline constexpr auto meanOfWords = [](auto top, auto bottom, const auto& left, const auto& right) {
  const auto sum = top + bottom;
  return asSetInt32(to<float>(left(sum) + right(sum)) * 0.25f);
};

}  // namespace olmi

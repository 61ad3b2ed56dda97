// The sums of the values and of their squares in every window of an image.
#pragma once

#include <algorithm>

#include "core/image.h"
#include "core/shuffle.h"
#include "core/slide.h"
#include "core/sums.h"

namespace olmi {

// The image from a pixel on. It goes on as zeros, and all its pixels lose a common value.
template <class T>
struct View {
  Image<const T> image;
  RoiSizeL size;
  PixelPointL first{};
  double common = 0;
  bool isInside = false;  // with all pixels that are asked for, and 15 more in a row

  template <class Real>
  Vec<Real, 16> pixels(int64_t x, int64_t y) const {
    x += first.x, y += first.y;
    if (isInside) return to<Real>(load<16>(image.row(y) + x)) - Real(common);
    Vec<T, 16> v = 0;
    if (y >= 0 && y < size.height) {
      const T* const p = image.row(y) + x;
      if (x >= 0 && x + 16 <= size.width)
        v = load<16>(p);
      else
        v = load<16>(p, firstLanes(std::max<int64_t>(size.width - x, 0)) & ~firstLanes(std::max<int64_t>(-x, 0)));
    }
    return to<Real>(v) - Real(common);
  }
};

// Calls end(x, y, sums, squares, lanes) with the sums of the values, and of their squares, in the windows of 16 places.
// Integers give exact ones. `totals` has two numbers for each column that the windows cover.
template <class Sum, class T, class End>
void sumWindows(View<T> view, RoiSizeL window, RoiSizeL places, Sum* totals, const End& end) {
  const int64_t columns = places.width + window.width - 1;
  const auto pixels = [&](int64_t x, int64_t y) { return view.template pixels<Sum>(x, y); };
  const auto inUse = [=](int64_t x) { return columns - x < 16 ? firstLanes(2 * (columns - x)) : allLanes; };
  for (int64_t x = 0; x < columns; x += 16) {
    Vec<Sum, 16> values = 0, squares = 0;
    for (int64_t y = 0; y < window.height; y++) {
      const auto v = pixels(x, y);
      values += v, squares += v * v;
    }
    put(totals + 2 * x, alternating(values, squares), inUse(x));
  }
  for (int64_t y = 0;; y++) {
    const auto samples = [=](int64_t i, Lanes lanes) { return load<32>(totals + i, lanes); };
    slidingSumsOf<2, Sum, 32>(samples, 2 * places.width, window.width, [&](int64_t i, auto sums, Lanes) {
      const auto apart = halves(shuffle(sums, sums, [](int lane) { return lane % 16 * 2 + lane / 16; }));
      const int64_t x = i / 2;
      end(x, y, apart.low, apart.high, lanesLeft<16>(places.width - x));
    });
    if (y + 1 == places.height) return;
    for (int64_t x = 0; x < columns; x += 16) {  // one row goes, one comes
      const auto last = pixels(x, y), next = pixels(x, y + window.height), change = next - last;
      const auto changes = alternating(change, change * (next + last));
      put(totals + 2 * x, get<32>(totals + 2 * x, inUse(x)) + changes, inUse(x));
    }
  }
}

}  // namespace olmi

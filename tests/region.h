// Regions with borders of all kinds, for the tests of filters that look at neighbours.
#pragma once

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

inline constexpr uint32_t allBorders[] = {BorderReplicate,
                                          BorderMirror,
                                          BorderConst,
                                          BorderInMem,
                                          BorderReplicate | BorderInMemTop | BorderInMemRight,
                                          BorderConst | BorderInMemLeft | BorderInMemBottom};

// A region in the middle of a larger image, with `around` pixels on every side. at() gives the pixels that a filter
// sees, inside and beyond the edges. Reals are whole numbers, so that sums of them don't round.
template <class T>
struct Region {
  Region(RoiSize size, int channels, uint32_t border, int around)
      : size(size),
        channels(channels),
        around(around),
        border(border),
        image(size.width + 2 * around, size.height + 2 * around, channels) {
    for (int y = 0; y < image.height; y++)
      for (int x = 0; x < image.width * channels; x++) image.set(x, y, T(std::rint(image.at(x, y))));
    for (T& v : value) v = T(std::rint(randomValue<T>()));
    image.remember();
    first = Image<T>{image.pixels, image.step}.row(around) + around * channels;
  }

  double at(int x, int y, int channel) const {
    bool constant = false;
    const auto place = [&](int at, int n, uint32_t before, uint32_t after) {
      while ((at < 0 && !(border & before)) || (at >= n && !(border & after))) {
        constant |= (border & 15) == BorderConst;
        if ((border & 15) != BorderMirror || n == 1) return at < 0 ? 0 : n - 1;
        if (mirrorsOnce) return at < 0 ? std::min(-at, n - 1) : std::max(2 * n - 2 - at, 0);
        at = at < 0 ? -at : 2 * n - 2 - at;
      }
      return at;
    };
    const int row = place(y, size.height, BorderInMemTop, BorderInMemBottom);
    const int column = place(x, size.width, BorderInMemLeft, BorderInMemRight);
    return constant ? double(value[channel]) : double(image.was((column + around) * channels + channel, row + around));
  }

  RoiSize size;
  int channels, around;
  uint32_t border;
  bool mirrorsOnce = false;
  TestImage<T> image;
  T value[4];
  T* first;
};

// Runs a filter on regions of all kinds, and in place where the types are the same and the family can do it:
//   call(region, dst, dstStep, buffer) gives the status, expected(region, x, y, channel) a result
template <class T, class D, class Call, class Expected>
void checkFilter(Layout layout, int around, std::initializer_list<RoiSize> sizes, const Call& call,
                 const Expected& expected, bool worksInPlace = true) {
  for (const uint32_t border : allBorders)
    for (const RoiSize& size : sizes) {
      Region<T> src(size, layout.channels, border, around);
      TestImage<D> dst(size.width, size.height, layout.channels);
      std::vector<uint8_t> buffer;
      const auto want = [&](int x, int y) { return expected(src, x / layout.channels, y, x % layout.channels); };
      const auto isAlpha = [&](int x) { return layout.keepsAlpha && x % 4 == 3; };
      const StatusCode status = call(src, dst.pixels, dst.step, buffer);
      if (status == ErrBorder) continue;  // a kind that the family doesn't take
      EXPECT_EQ(Ok, status);
      expectImage(dst, [&](int x, int y) { return isAlpha(x) ? dst.was(x, y) : want(x, y); });
      if (!worksInPlace) continue;
      if constexpr (std::is_same_v<T, D>) {
        EXPECT_EQ(Ok, call(src, src.first, src.image.step, buffer));
        expectImage(src.image, [&](int x, int y) {
          const int i = x - around * layout.channels, j = y - around;
          const bool outside = i < 0 || j < 0 || i >= size.width * layout.channels || j >= size.height;
          return outside || isAlpha(i) ? src.image.was(x, y) : want(i, j);
        });
      }
    }
}

}  // namespace olmi::test

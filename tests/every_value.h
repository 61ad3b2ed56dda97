// Functions of one integer image with a scale factor are tested with every value there is.
#pragma once

#include <climits>
#include <cmath>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

template <class T>
struct Forms {
  Layout layout;
  StatusCode (*function)(const T*, int, T*, int, RoiSize, int);
  StatusCode (*inPlace)(T*, int, RoiSize, int);
};
#define FORMS(family, type, L) \
  { L, olmi##family##_##type##_##L##RSfs, olmi##family##_##type##_##L##IRSfs }

// Results are those of exact(x, factor), limited to the type. They may miss it by 1 for `misses` values.
template <class T, class Exact>
void checkEveryValue(std::initializer_list<Forms<T>> forms, StatusCode status, int misses, Exact exact) {
  for (int factor : {INT_MIN, -40, -33, -17, -16, -15, -12, -9, -8, -7, -5, -4, -3, -2, -1, 0,    1,
                     2,       3,   4,   5,   8,   9,   10,  15, 16, 17, 18, 30, 31, 32, 40, 1100, INT_MAX}) {
    SCOPED_TRACE(testing::Message() << "factor " << factor);
    // There is one entry for each value of T, at the index its bits give as an unsigned number: -1
    // of int16_t is at 65535.
    std::vector<T> expected(size_t(1) << 8 * sizeof(T));
    for (size_t i = 0; i < expected.size(); i++) {
      const long double value = exact(T(i), factor);
      expected[i] = T(std::clamp<long double>(value, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max()));
    }
    for (const auto& [layout, function, inPlace] : forms) {
      // Without a kept alpha this is 4, which x % 4 never equals, so no sample is skipped below.
      const int channels = layout.channels, alpha = layout.keepsAlpha ? 3 : 4;
      TestImage<T> src(256 / channels + 1, 256, channels), dst(256 / channels + 1, 256, channels);
      // The first 256 samples of the rows hold each 16-bit value once, and the few samples beyond
      // repeat some of them. A value is thus met at most twice, hence misses * 2 below. In 8-bit
      // images a row holds its own number throughout.
      for (int y = 0; y < 256; y++)
        for (int x = 0; x < src.width * channels; x++) src.set(x, y, T(x * 256 + y));
      src.remember();
      ASSERT_EQ(status, function(src.pixels, src.step, dst.pixels, dst.step, src.roi(), factor));
      ASSERT_EQ(status, inPlace(src.pixels, src.step, src.roi(), factor));
      // The source has been overwritten in place by now, so both images are results, and the input
      // is what src remembers.
      for (const TestImage<T>* image : {&src, &dst}) {
        int missed = 0;
        expectImage(*image, [&](int x, int y) {
          if (x % 4 == alpha) return image->was(x, y);
          const T got = image->at(x, y), want = expected[std::make_unsigned_t<T>(src.was(x, y))];
          missed += got != want;
          // A result off by one is handed back as its own expectation, so that it's counted but
          // doesn't fail here, unless misses is 0.
          return misses && std::abs(got - want) == 1 ? got : want;
        });
        EXPECT_LE(missed, misses * 2);
      }
    }
  }
}

}  // namespace olmi::test

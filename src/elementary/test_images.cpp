// Images to test with: rings whose frequency rises from the centre outwards, and ramps.
#include <olmi/elementary.h>

#include <cmath>

#include "core/arithmetic.h"
#include "core/control.h"
#include "core/round.h"
#include "core/vector_math.h"

namespace olmi {

// Writes the same row to several places. value(x) gives the pixels of 16 columns; all channels of a pixel are the same.
template <class T, class Value>
static void paint(Layout layout, int64_t width, std::initializer_list<T*> rows, const Value& value) {
  const ChannelMap map{sizeof(T), 1, layout.channels, {0, 0, 0, layout.keepsAlpha ? Keep : 0}};
  constexpr int piece = 4096;
  T pixels[piece];
  for (int64_t start = 0; start < width; start += piece) {
    const int n = int(std::min<int64_t>(piece, width - start));
    Vec<int32_t, 16> x = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    x += int32_t(start);
    for (int i = 0; i < n; i += 16, x += 16) store(pixels + i, value(x));
    for (T* row : rows) mapChannels(map, {n, 1}, {row + start * layout.channels, 0}, {pixels, 0});
  }
}

// Reals as pixels, halves away from zero.
template <class T>
static auto halfAway(Floats v, T nan) {
  if constexpr (sizeof(T) == 4)
    return v;
  else
    return toInteger<T, RoundHalfAway>(v, nan);
}

template <class T>
static StatusCode rings(Layout layout, Image<T> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(dst.first), steps(dst.step), size(roi))) return error;
  const ControlScope noTraps(maskAll);  // for what compilers compute beside single reals
  const auto pixels = [](Floats sine) {
    if constexpr (sizeof(T) == 4) {
      return fma(sine, 0.5f, 0.5f);
    } else {
      // Bytes have no room for the upper half of the wave: it is cut off.
      constexpr float amplitude = sizeof(T) == 1 ? 255 : 32768, middle = std::is_signed_v<T> ? 0 : amplitude;
      return toInteger<T, RoundNear>(fma(sine, amplitude, middle), T(0));
    }
  };
  const int last = int(roi.width - 1);
  const float centre = 0.5f * float(last), perTwoHeights = 1 / (2 * float(roi.height));
  for (int64_t y = 0; 2 * y < roi.height; y++) {
    const float dy = std::fma(-0.5f, float(roi.height - 1), float(y));
    paint(layout, roi.width, {dst.row(y), dst.row(roi.height - 1 - y)}, [=](auto x) {
      const Floats dx = to<float>(__builtin_elementwise_min(x, last - x)) - centre;
      return pixels(sin(vector_math::pi * fma(dx, dx, dy * dy) * perTwoHeights));
    });
  }
  return Ok;
}

// offset + slope * x as running sums. Their last bits follow from the order of the additions: `alone` values come one
// after the other, then 16 side by side, and what is left one after the other again.
template <class Write>
static void addUp(int64_t n, int64_t alone, float offset, float slope, const Write& write) {
  Vec<float, 4> lanes = Vec<float, 4>{0, 1, 2, 3} * slope;
  int64_t x = 0;
  for (; x < std::min(alone, n); x++, lanes += slope) write(x, lanes[0] + offset);
  float sums[16];
  for (int i = 0; i < 16; i += 4, lanes += 4 * slope) store(sums + i, lanes + offset);
  for (const int64_t end = n - (n - x) % 16; x < end; x += 16)
    for (int i = 0; i < 16; i++) {
      write(x + i, sums[i]);
      sums[i] += 16 * slope;
    }
  for (; x < n; x++, sums[0] += slope) write(x, sums[0]);
}

// A row of a horizontal ramp: write(x, value) for every column.
template <class T, class Write>
static void rampRow(int64_t n, float offset, float slope, const Write& write) {
  if constexpr (sizeof(T) == 4) {
    addUp(n, 0, offset, slope, write);
  } else if (slope == 0) {
    const T value = halfAway<T>(Floats(offset), T(0))[0];
    for (int64_t x = 0; x < n; x++) write(x, value);
  } else {
    // Only the columns between those where the ramp meets the ends of the type's range are added up.
    const auto columnsBefore = [=](float end) {
      const float columns = std::fma(end - offset, 1 / slope, 1.0f);
      return columns > 0 ? int64_t(std::min(columns, 0x1p31f)) : 0;
    };
    const T lo = lowest<T>, hi = highest<T>;
    const auto [first, last] = std::minmax({columnsBefore(lo), columnsBefore(hi)});
    const int64_t end = std::min(last, n), begin = std::min(first, end);
    for (int64_t x = 0; x < begin; x++) write(x, slope > 0 ? lo : hi);
    for (int64_t x = end; x < n; x++) write(x, slope > 0 ? hi : lo);
    const float middle = std::is_same_v<T, uint16_t> ? 32768 : 0;
    const float start = begin ? std::fma(slope, float(begin), offset) : offset;
    const int64_t alone = -begin & (16 / sizeof(T) - 1);  // up to the next 16 bytes of the row
    addUp(end - begin, alone, start - middle, slope, [=](int64_t x, float sum) {
      write(begin + x, T(std::lrint(std::clamp(sum, lo - middle, hi - middle)) + long(middle)));
    });
  }
}

template <class T>
static StatusCode ramp(Layout layout, Image<T> dst, RoiSizeL roi, float offset, float slope, int axis) {
  if (StatusCode error = firstError(pointers(dst.first), steps(dst.step), size(roi))) return error;
  dst = inWholeElements(dst);
  const auto copy = [](auto v) { return v; };
  if (axis == RampHorizontal) {
    // Where alpha is kept, a row is made of pieces with sums of their own.
    const int64_t piece = layout.keepsAlpha ? 1024 / sizeof(T) : roi.width;
    for (int64_t start = 0; start < roi.width; start += piece) {
      const int64_t n = std::min(piece, roi.width - start);
      rampRow<T>(n, offset, slope, [&](int64_t x, T value) {
        std::fill_n(dst.first + (start + x) * layout.channels, layout.colours(), value);
      });
      offset = std::fma(slope, float(n), offset);
    }
    mapRows(copy, layout, {roi.width, roi.height - 1}, Image{dst.row(1), dst.step}, Image<const T>{dst.first, 0});
  } else if (axis == RampVertical) {
    for (int64_t y = 0; y < roi.height; y++) {
      T value[16];
      store(value, halfAway<T>(Floats(std::fma(slope, float(y), offset)), T(0)));
      mapRows(copy, layout, {roi.width, 1}, Image{dst.row(y), dst.step}, Constant(layout, value));
    }
  } else if (axis == RampProduct) {
    for (int64_t y = 0; y < roi.height; y++)
      paint(layout, roi.width, {dst.row(y)},
            [=](auto x) { return halfAway<T>(fma(to<float>(x) * float(y), slope, offset), highest<T>); });
  } else {
    return ErrBadArg;
  }
  return Ok;
}

}  // namespace olmi

using namespace olmi;

#define TEST_IMAGES(L, type, T)                                                                                     \
  StatusCode olmiImageJaehne_##type##_##L##R(T* dst, int dstStep, RoiSize roi) {                                    \
    return rings(L, Image{dst, dstStep}, wide(roi));                                                                \
  }                                                                                                                 \
  StatusCode olmiImageRamp_##type##_##L##R(T* dst, int dstStep, RoiSize roi, float offset, float slope, int axis) { \
    return ramp(L, Image{dst, dstStep}, wide(roi), offset, slope, axis);                                            \
  }

EXPORT_LAYOUTS(TEST_IMAGES, 8u, uint8_t)
EXPORT_LAYOUTS(TEST_IMAGES, 16u, uint16_t)
EXPORT_LAYOUTS(TEST_IMAGES, 16s, int16_t)
EXPORT_LAYOUTS(TEST_IMAGES, 32f, float)

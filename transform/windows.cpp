// Windows: weights for the pixels of an image, largest in its middle. Each row is multiplied by a line of them.
#include <olmi/frequency.h>

#include <algorithm>

#include "arith/vector_math.h"
#include "core/reverse.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/shuffle.h"
#include "transform/fft.h"

namespace olmi {
namespace {

enum Family { Bartlett, Hamming };

// The second half of a line is the first one backwards.
void mirror(float* line, int64_t n) { reverseRegion({line + (n + 1) / 2, 0}, {line, 0}, {n / 2, 1}, 4, false); }

// The weights along one side of an image.
void fill(Family family, float* line, int64_t n) {
  const float step = 2 / float(n - 1);
  const double angle = 2 * M_PI / double(n - 1);
  for (int64_t i = 0; i < n / 2; i += 8) {
    const auto place = to<double>(numbered<Vec<int32_t, 8>>() + int32_t(i));
    const auto weight = family == Bartlett ? to<float>(place) * step : to<float>(0.54 - 0.46 * cos(place * angle));
    store(line + i, weight, firstLanes(n / 2 - i));
  }
  line[n / 2] = 1;  // of an odd number the middle
  mirror(line, n);
}

// Weights that depend on the distance from the middle: ellipses in the shape of the image have the same all around.
// The line holds those of the pair of rows before, which lies further out.
struct Ellipse {
  Family family;
  int64_t width;
  float a, b;  // half the sides
  float scale;
  float* line;
  int64_t outside;  // pixels at either end of a row that lie outside the ellipse, whose weights are those of its edge

  Ellipse(Family family, RoiSizeL roi, float* line)
      : family(family),
        width(roi.width),
        a(float(roi.width) / 2),
        b(float(roi.height) / 2),
        scale(float((family == Bartlett ? 2 : 2 * M_PI) / double(roi.width))),
        line(line),
        outside(width / 2) {
    std::fill_n(line, width, family == Bartlett ? 0 : hamming(0)[0]);
  }

  // Of an odd width the middle has a weight of its own.
  void fillRow(int64_t y, float middle) {
    const float dy = b - float(y), ratio = a / b, ySquare = dy * dy * (ratio * ratio);
    const float xScale = 1 / (a * a), yPart = dy * dy * (1 / (b * b));
    for (Lanes inside = allLanes; inside & 1;) {
      const Floats dx = toMiddle(outside - 16);
      inside = lanesOf(dx * dx * xScale + yPart < 1) & ~firstLanes(std::max<int64_t>(16 - outside, 0));
      outside -= __builtin_popcountll(inside);
    }

    const Ellipse e = *this;  // which no store to the line changes
    const int64_t half = width / 2;
    const auto inUse = [=](int64_t x) { return half - x < 16 ? firstLanes(half - x) : allLanes; };
    const auto distance = [=](int64_t x) {
      const Floats dx = e.toMiddle(x);
      return sqrt(dx * dx + ySquare);
    };
    // Root and cosine take a loop each: together they are so long that the machine doesn't see the next root in time.
    if (family == Hamming)
      for (int64_t x = outside; x < half; x += 16) put(e.line + x, (e.a - distance(x)) * e.scale, inUse(x));
    for (int64_t x = e.outside; x < half; x += 16) {
      const Lanes lanes = inUse(x);
      const Floats weight = e.family == Bartlett ? 1 - distance(x) * e.scale : hamming(get<16>(e.line + x, lanes));
      put(e.line + x, weight, lanes);
      put(e.line + e.width - 16 - x, shuffle(weight, weight, [](int i) { return 15 - i; }),
          lanes << std::max<int64_t>(16 - (half - x), 0));
    }
    if (width % 2) line[half] = middle;
  }
  Floats toMiddle(int64_t x) const { return a - to<float>(numbered<Vec<int32_t, 16>>() + int32_t(x)); }

  // 0.54 - 0.46 cos(angle) for angles from 0 to pi: the cosine is the sine of what is missing to a quarter turn.
  static Floats hamming(Floats angle) {
    const Floats x = angle - 1.5703125f - 4.8375130e-4f - 7.5495336e-8f, z = x * x;
    const Floats sine = x + z * x * (((2.6300338e-6f * z - 1.9820665e-4f) * z + 0.0083332155f) * z - 0.16666666f);
    return 0.54f + 0.46f * sine;
  }
};

// Integers are rounded as the processor is set.
template <class T, class V>
auto result(V v) {
  if constexpr (std::is_same_v<T, float>)
    return v;
  else
    return whole<T, RoundAsSet>(v);
}

// Source and destination, which may be one.
template <class T>
struct Images {
  Image<const T> src;
  Image<T> dst;
  RoiSizeL roi;

  // Rows `first` and `last`. The weight of a whole row, if there is one, comes first.
  template <class... Weight>
  void multiplyRows(int64_t first, int64_t last, const float* line, Weight... ofRow) const {
    const auto weighted = [=](auto x, auto weight) { return result<T>((to<float>(x) * ... * ofRow) * weight); };
    const int64_t apart = last - first;
    mapRows(weighted, C1, {roi.width, apart ? 2 : 1}, Image<T>{dst.row(first), apart * dst.step},
            Image<const T>{src.row(first), apart * src.step}, Image<const float>{line, 0});
  }
};

int64_t lineBytes(int64_t n) { return (4 * n + 15) / 16 * 16; }
StatusCode sides(RoiSizeL roi) { return roi.width < 3 || roi.height < 3 ? ErrSize : Ok; }

StatusCode bufferSize(int type, RoiSizeL roi, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), sides(roi))) return error;
  if (type != DataType8u && type != DataType16u && type != DataType32f) return ErrDataType;
  return report(lineBytes(roi.width) + lineBytes(roi.height) + 64, bufferSize);
}

template <class T>
StatusCode window(Family family, bool separable, const Images<T>& images, uint8_t* buffer) {
  const auto& [src, dst, roi] = images;
  if (StatusCode error = firstError(pointers(src.first, dst.first, buffer), sides(roi), steps(src.step, dst.step)))
    return error;
  char* memory = cacheLine(buffer);
  const auto row = reinterpret_cast<float*>(memory), column = reinterpret_cast<float*>(memory + lineBytes(roi.width));
  fill(family, row, roi.width), fill(family, column, roi.height);
  if (separable) {
    for (int64_t y = 0; y < roi.height; y++) images.multiplyRows(y, y, row, column[y]);
    return Ok;
  }
  // The middle row comes first: then its line is free for the others, which come in pairs.
  if (roi.height % 2) images.multiplyRows(roi.height / 2, roi.height / 2, row);
  Ellipse ellipse(family, roi, row);
  for (int64_t y = 0; y < roi.height / 2; y++) {
    ellipse.fillRow(y, column[y]);
    images.multiplyRows(y, roi.height - 1 - y, row);
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define WINDOW(Name, family, separable)                                                 \
  StatusCode olmiWin##Name##GetBufferSize(int dataType, RoiSize roi, int* bufferSize) { \
    return olmi::bufferSize(dataType, wide(roi), bufferSize);                           \
  }                                                                                     \
  WINDOW_OF(Name, family, separable, 8u, uint8_t)                                       \
  WINDOW_OF(Name, family, separable, 16u, uint16_t)                                     \
  WINDOW_OF(Name, family, separable, 32f, float)
#define WINDOW_OF(Name, family, separable, type, T)                                                       \
  StatusCode olmiWin##Name##_##type##_C1R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,    \
                                          uint8_t* buffer) {                                              \
    return window<T>(family, separable, {{src, srcStep}, {dst, dstStep}, wide(roi)}, buffer);             \
  }                                                                                                       \
  StatusCode olmiWin##Name##_##type##_C1IR(T* srcDst, int srcDstStep, RoiSize roi, uint8_t* buffer) {     \
    return window<T>(family, separable, {{srcDst, srcDstStep}, {srcDst, srcDstStep}, wide(roi)}, buffer); \
  }
WINDOW(Bartlett, Bartlett, false)
WINDOW(BartlettSep, Bartlett, true)
WINDOW(Hamming, Hamming, false)
WINDOW(HammingSep, Hamming, true)

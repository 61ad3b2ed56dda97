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
// These are those of a row, 64 after 64, from its end to the middle.
class EllipticRow {
 public:
  using Weights = Vec<float, 64>;

  EllipticRow(Family family, RoiSizeL roi, int64_t y)
      : family(family),
        a(float(roi.width) / 2),
        scale(float((family == Bartlett ? 2 : 2 * M_PI) / double(roi.width))),
        dx(a - numbered<Weights>()) {
    const float b = float(roi.height) / 2, dy = b - float(y), ratio = a / b;
    xScale = 1 / (a * a), yPart = dy * dy * (1 / (b * b)), ySquare = dy * dy * (ratio * ratio);
    distance = sqrt(dx * dx + ySquare);
  }

  Weights next() {
    // Outside the ellipse that fills the image all have the weight of its edge.
    const Lanes inside = isInside ? allLanes : lanesOf(dx * dx * xScale + yPart < 1);
    isInside = inside >> 63;
    Weights weights = family == Bartlett ? 0 : hamming(0);
    if (inside) {
      const Weights inner = family == Bartlett ? 1 - distance * scale : hamming((a - distance) * scale);
      weights = inside == allLanes ? inner : choose(inside, inner, weights);
    }
    // The next roots are slow. They are on their way while these weights are in use.
    dx -= 64;
    distance = sqrt(dx * dx + ySquare);
    return weights;
  }

 private:
  // 0.54 - 0.46 cos(angle) for angles from 0 to pi: the cosine is the sine of what is missing to a quarter turn.
  static Weights hamming(Weights angle) {
    const Weights x = angle - 1.5703125f - 4.8375130e-4f - 7.5495336e-8f, z = x * x;
    const Weights sine = x + z * x * (((2.6300338e-6f * z - 1.9820665e-4f) * z + 0.0083332155f) * z - 0.16666666f);
    return 0.54f + 0.46f * sine;
  }

  Family family;
  float a, scale, xScale, yPart, ySquare;  // a is half the width
  Weights dx, distance;                    // to the middle
  bool isInside = false;                   // from here to the middle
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

  // The weight of the whole row, if there is one, comes first.
  template <class... Weight>
  void multiplyRow(int64_t y, const float* line, Weight... ofRow) const {
    const auto weighted = [=](auto x, auto weight) { return result<T>((to<float>(x) * ... * ofRow) * weight); };
    mapRows(weighted, C1, {roi.width, 1}, Image<T>{dst.row(y), 0}, Image<const T>{src.row(y), 0},
            Image<const float>{line, 0});
  }

  // 64 pixels, or the chosen ones of them.
  template <class... Chosen>
  void multiplyPixels(int64_t x, int64_t y, Vec<float, 64> weights, Chosen... lanes) const {
    store(dst.row(y) + x, result<T>(to<float>(load<64>(src.row(y) + x, lanes...)) * weights), lanes...);
  }

  // Rows y and height - 1 - y, except the middle of an odd width. Each weight serves four pixels.
  void multiplyEllipse(Family family, int64_t y) const {
    EllipticRow row(family, roi, y);
    const auto multiply = [&](int64_t x, auto... lanes) {
      const auto weights = row.next(), mirrored = shuffle(weights, weights, [](int i) { return 63 - i; });
      for (int64_t at : {y, roi.height - 1 - y}) {
        multiplyPixels(x, at, weights, lanes...);
        multiplyPixels(roi.width - 64 - x, at, mirrored, __builtin_bitreverse64(lanes)...);
      }
    };
    const int64_t half = roi.width / 2;
    int64_t x = 0;
    for (; x + 64 <= half; x += 64) multiply(x);
    if (x < half) multiply(x, firstLanes(half - x));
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
StatusCode window(Family family, bool separable, Images<T> images, uint8_t* buffer) {
  const auto [src, dst, roi] = images;
  if (StatusCode error = firstError(pointers(src.first, dst.first, buffer), sides(roi), steps(src.step, dst.step)))
    return error;
  char* memory = cacheLine(buffer);
  const auto row = reinterpret_cast<float*>(memory), column = reinterpret_cast<float*>(memory + lineBytes(roi.width));
  // Windows of ellipses have these weights in the middle of odd sides only.
  if (separable || roi.height % 2) fill(family, row, roi.width);
  if (separable || roi.width % 2) fill(family, column, roi.height);
  if (separable) {
    for (int64_t y = 0; y < roi.height; y++) images.multiplyRow(y, row, column[y]);
    return Ok;
  }
  for (int64_t y = 0; y < roi.height / 2; y++) {
    images.multiplyEllipse(family, y);
    if (roi.width % 2)
      for (int64_t at : {y, roi.height - 1 - y}) images.multiplyPixels(roi.width / 2, at, column[y], Lanes(1));
  }
  if (roi.height % 2) images.multiplyRow(roi.height / 2, row);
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

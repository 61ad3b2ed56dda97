// Windows: weights for the pixels of an image, largest in its middle. Each row is multiplied by a line of them.
#include <olmi/frequency.h>

#include <algorithm>

#include "core/control.h"
#include "core/image.h"
#include "core/parts.h"
#include "core/quarters.h"
#include "core/reverse.h"
#include "core/round.h"
#include "core/shuffle.h"
#include "core/vector_math.h"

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
  line[n / 2] = 1;  // the middle one of an odd number; of an even number it is replaced
  mirror(line, n);
}

using Weights = Vec<float, 64>;

// Weights that depend on the distance from the middle: ellipses in the shape of the image have the same all around.
// They come row by row, from its end to the middle.
class EllipticWeights {
 public:
  EllipticWeights(Family family, RoiSizeL roi)
      : edge(family == Bartlett ? 0 : 0x1.47ae2p-4f),  // as hamming(0), in any rounding
        family(family),
        a(float(roi.width) / 2),
        b(float(roi.height) / 2),
        scale(float((family == Bartlett ? 2 : 2 * M_PI) / double(roi.width))) {}

  void enterRow(int64_t y) {
    const float dy = b - float(y);
    yPart = dy * dy * yScale, ySquare = dy * dy * (ratio * ratio);
  }

  // The weight of all outside the ellipse that fills the image.
  const float edge;
  bool isInside(int64_t x) const { return square(a - float(x)) < 1; }

  // The weights of 64 columns, and then of the next ones. Roots are slow: they are on their way while the weights
  // before them are in use.
  void start(Weights columns) {
    dx = a - columns;
    distance = sqrt(dx * dx + ySquare);
  }
  Weights next() {
    Weights weights = family == Bartlett ? 1 - distance * scale : hamming((a - distance) * scale);
    if (square(dx[0]) >= 1) weights = choose(lanesOf(square(dx) < 1), weights, Weights(edge));
    dx -= 64;
    distance = sqrt(dx * dx + ySquare);
    return weights;
  }

 private:
  // The square of the distance to the middle, where that of the edge is 1.
  template <class V>
  V square(V dx) const {
    return dx * dx * xScale + yPart;
  }
  // 0.54 - 0.46 cos(angle) for angles from 0 to pi: the cosine is the sine of what is missing to a quarter turn.
  static Weights hamming(Weights angle) {
    const Weights x = angle - 1.5703125f - 4.8375130e-4f - 7.5495336e-8f, z = x * x;
    const Weights sine = x + z * x * (((2.6300338e-6f * z - 1.9820665e-4f) * z + 0.0083332155f) * z - 0.16666666f);
    return 0.54f + 0.46f * sine;
  }

  Family family;
  float a, b, scale;  // a and b are half the sides
  float ratio = a / b, xScale = 1 / (a * a), yScale = 1 / (b * b);
  float yPart, ySquare;
  Weights dx, distance;  // to the middle
};

// Weights in the order in which pixels become numbers.
template <class T>
Weights inOrderOf(Weights w) {
  return sizeof(T) == 1 ? inOrderOfJoined(w) : w;
}

// Pixels times weights, one after the other. Integers are rounded as the processor is set.
template <class T, class... More>
Vec<T, 64> weighted(Vec<T, 64> pixels, Weights weights, More... more) {
  if constexpr (sizeof(T) == 1) {
    // Below the exponent of 2^23 a byte x stands for 2^23 + x. The first product takes the 2^23 away, and is rounded
    // once.
    const auto numbers = bits<float>(joined(pixels, 0, 0, 0x4b));
    return collected(asSetInt32((fma(numbers, weights, weights * -0x1p23f) * ... * more)));
  } else {
    const auto products = ((to<float>(pixels) * weights) * ... * more);
    if constexpr (std::is_same_v<T, float>)
      return products;
    else
      return whole<T, RoundAsSet>(products);
  }
}

// Source and destination, which may be one.
template <class T>
struct Images {
  Image<const T> src;
  Image<T> dst;
  RoiSizeL roi;

  // Weighs the chosen ones of 64 pixels.
  template <class... More>
  void multiply(int64_t x, int64_t y, Lanes lanes, Weights weights, More... more) const {
    put(dst.row(y) + x, weighted<T>(get<64>(src.row(y) + x, lanes), weights, more...), lanes);
  }

  // Weighs a row by a line of weights, after the weight of the whole row, if there is one. In the line the order is
  // that of the pixels, as far as there are 64.
  template <class... Weight>
  void multiplyRow(int64_t y, const float* line, Weight... ofRow) const {
    int64_t x = 0;
    for (; x + 64 <= roi.width; x += 64) multiply(x, y, allLanes, ofRow..., load<64>(line + x));
    const Lanes rest = firstLanes(roi.width - x);
    if (rest) multiply(x, y, rest, ofRow..., inOrderOf<T>(load<64>(line + x, rest)));
  }

  // Weighs rows y and height - 1 - y, except the middle of an odd width. Each weight serves four pixels.
  void multiplyEllipse(EllipticWeights ellipse, int64_t y) const {
    const int64_t rows[] = {y, roi.height - 1 - y}, half = roi.width / 2;
    const auto multiplyAll = [&](int64_t x, Lanes lanes, Weights weights) __attribute__((always_inline)) {
      const auto mirrored = shuffle(weights, weights, [](int i) { return 63 - i; });
#pragma unroll
      for (int i = 0; i < 2; i++) {
        multiply(x, rows[i], lanes, weights);
        multiply(roi.width - 64 - x, rows[i], __builtin_bitreverse64(lanes), mirrored);
      }
    };
    const Vec<T, 64> black = 0;
    ellipse.enterRow(y);
    int64_t x = 0;
    for (; x + 64 <= half && !ellipse.isInside(x + 63); x += 64)
      if (ellipse.edge > 0 || std::is_same_v<T, float>)
        multiplyAll(x, allLanes, ellipse.edge);
      else  // nothing is left of any integer
        for (int64_t at : rows) store(dst.row(at) + x, black), store(dst.row(at) + roi.width - 64 - x, black);
    ellipse.start(inOrderOf<T>(numbered<Weights>() + float(x)));
    for (; x + 64 <= half; x += 64) multiplyAll(x, allLanes, ellipse.next());
    if (x < half) multiplyAll(x, firstLanes(half - x), ellipse.next());
  }
};

int64_t lineBytes(int64_t n) { return roundUp(4 * n, 16); }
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
  const ControlScope noTraps(maskAll);  // for what compilers compute beside single reals
  Parts memory(cacheLine(buffer), 16);
  float *const row = memory.take<float>(roi.width), *const column = memory.take<float>(roi.height);
  // Windows of ellipses have these weights in the middle of odd sides only.
  if (separable || roi.height % 2) {
    fill(family, row, roi.width);
    for (int64_t x = 0; x + 64 <= roi.width; x += 64) store(row + x, inOrderOf<T>(load<64>(row + x)));
  }
  if (separable || roi.width % 2) fill(family, column, roi.height);
  if (separable) {
    for (int64_t y = 0; y < roi.height; y++) images.multiplyRow(y, row, column[y]);
    return Ok;
  }
  const EllipticWeights ellipse(family, roi);
  for (int64_t y = 0; y < roi.height / 2; y++) {
    images.multiplyEllipse(ellipse, y);
    if (roi.width % 2)
      for (int64_t at : {y, roi.height - 1 - y}) images.multiply(roi.width / 2, at, 1, column[y]);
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

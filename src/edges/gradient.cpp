// Gradients: their components, length and angle.
#include <olmi/edges.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/slide.h"
#include "core/vector_math.h"
#include "edges/gradient.h"

namespace olmi {
namespace {

// Computes image gradients with Prewitt, Sobel or Scharr masks and hands out whichever of the two
// components, the length and the angle the caller wants. The exported functions pack their
// arguments into a call record, gradient() checks it and picks the mask size, and run() walks the
// image part by part. derive() turns each source row into a smoothed and a differenced value and
// combines those of neighbouring rows into gx and gy. With one channel and no angle the results go
// straight from registers to the outputs; otherwise runInTiles() keeps them on the stack first.
enum Operator { Prewitt, Sobel, Scharr };

// The type of a gradient's components: 16 bits are enough for bytes. Between 16-bit samples they are whole numbers
// below 2^24, which floats hold exactly.
template <class T>
using Component = std::conditional_t<sizeof(T) == 1, int16_t, float>;

// Lengths go to `dst`. Outputs that aren't wanted are null.
template <class T>
struct GradientCall : FilterCall<T, Component<T>> {
  // Read only when `dst` is wanted, and checked only then, so it may hold anything otherwise.
  int norm;
  Image<Component<T>> gx{}, gy{};
  Image<float> angle{};
};

// A row of a window, smoothed and differentiated.
template <class V>
struct Row {
  // Across the rows of a window, the differences add up to gx, and the smoothed values are
  // subtracted to give gy.
  V smooth, difference;
};

// Calls end(y, x, lanes, gx, gy) for every run of places.
template <Operator op, int size, class T, class End>
void derive(Image<const T> windows, int64_t n, int64_t height, int channels, const End& end) {
  // Either way a register of components has 64 bytes: 32 of int16_t or 16 floats.
  constexpr int N = sizeof(T) == 1 ? 32 : 16;
  using V = Vec<Component<T>, N>;
  slide<size, N>(
      windows, n, height, channels,
      [](const auto& at) {
        const auto sample = [&](int j) { return to<Component<T>>(at(j)); };
        const V a = sample(0), b = sample(1), c = sample(2);
        // Smoothing weights are 1 4 6 4 1, those of the difference 1 2 0 -2 -1. `op` plays no part
        // here, as gradient() lets only Sobel have this size. Bytes reach at most 255 * 3 * 16 =
        // 12240 in a component, which int16_t holds.
        if constexpr (size == 5) {
          const V d = sample(3), e = sample(4);
          return Row<V>{(a + e) + (b + d) * 4 + c * 6, (a - e) + (b - d) * 2};
        }
        if constexpr (op == Prewitt) return Row<V>{a + b + c, a - c};
        if constexpr (op == Sobel) return Row<V>{a + c + b * 2, a - c};
        // Scharr takes the last sample minus the first, the other two the first minus the last, so
        // the sign of gx differs between them. For samples 10, 20, 50 Sobel gives smooth 100 and
        // difference -40, Scharr 380 and 40.
        return Row<V>{(a + c) * 3 + b * 10, c - a};
      },
      [&](int64_t y, int64_t x, Lanes lanes, const auto& row) {
        if constexpr (size == 5) {
          end(y, x, lanes,
              (row(0).difference + row(4).difference) + (row(1).difference + row(3).difference) * 4 +
                  row(2).difference * 6,
              (row(4).smooth - row(0).smooth) + (row(3).smooth - row(1).smooth) * 2);
        } else {
          // The differences are weighted down the rows just as the samples were along them: 1 1 1,
          // 1 2 1 or 3 10 3. gy is the last row minus the first for every operator.
          const V outer = row(0).difference + row(2).difference, middle = row(1).difference;
          const V gy = row(2).smooth - row(0).smooth;
          end(y, x, lanes,
              op == Prewitt ? outer + middle
              : op == Sobel ? outer + middle * 2
                            : outer * 3 + middle * 10,
              gy);
        }
      });
}

// Length of the vector (x, y), in the type of the components. For bytes even the L1 sum fits
// int16_t: 2 * 12240 = 24480.
template <class V>
V lengthOf(int norm, V x, V y) {
  if (norm == NormL1) return __builtin_elementwise_abs(x) + __builtin_elementwise_abs(y);
  if constexpr (std::is_floating_point_v<Element<V>>) {
    return sqrt(squareSum(x, y));
  } else if constexpr (laneCount<V> == 32) {
    // Squares need 32 bits, so 32 lanes of int16_t are done as two halves of 16, each by the
    // branch below.
    const auto [x0, x1] = halves(x);
    const auto [y0, y1] = halves(y);
    return __builtin_bit_cast(V, Halves<V>{lengthOf(norm, x0, y0), lengthOf(norm, x1, y1)});
  } else {  // the nearest integer; a rounded root of floats is sometimes wrong
    const auto square = squareSum(x, y), k = to<int32_t>(sqrt(to<float>(square)));
    // A true comparison is -1 in its lane, so subtracting it adds one. (k + 0.5)^2 is k * k + k +
    // 0.25, hence a whole square above k * k + k is nearer to k + 1. With k = 2, a square of 6
    // stays 2 and one of 7 becomes 3.
    return to<int16_t>(k - (square > k * k + k));
  }
}

// The components of up to 8 rows of 512 samples, as lines on the stack: for the angle, which needs all registers, and
// for the choice among channels.
template <class T>
struct Tile {
  static constexpr int rows = 8, columns = 512;
  // The 64 extra columns take what whole registers read and write behind a row. chooseChannels()
  // needs them all: 170 pixels of int16_t are padded to 192, and 3 * 192 = 576 = 512 + 64.
  alignas(64) Component<T> gx[rows][columns + 64], gy[rows][columns + 64];
};

// Stores one register of results at column x and row y of the whole image, not of the part or
// tile. `lanes` keeps the stores within the row.
template <class T, class V>
void write(const GradientCall<T>& c, int64_t x, int64_t y, Lanes lanes, V gx, V gy) {
  if (c.gx.first) put(c.gx.row(y) + x, gx, lanes);
  if (c.gy.first) put(c.gy.row(y) + x, gy, lanes);
  if (c.dst.first) put(c.dst.row(y) + x, lengthOf(c.norm, gx, gy), lanes);
}

template <Operator op, int size, class T>
void runInTiles(const GradientCall<T>& c, WindowParts& part) {
  Tile<T> tile;
  // Columns count pixels: 512 for one channel, 170 for three, which fill 510 samples.
  const int channels = c.layout.channels, columns = Tile<T>::columns / channels;
  for (; part; part.next())
    for (int64_t top = 0; top < part.size.height; top += tile.rows)
      for (int64_t left = 0; left < part.size.width; left += columns) {
        const Image<const T> windows{part.windows<T>().row(top) + left * channels, part.windows<T>().step};
        const int64_t width = std::min<int64_t>(columns, part.size.width - left);
        const int64_t height = std::min<int64_t>(tile.rows, part.size.height - top);
        // The width goes in as samples, not pixels, so the channels are still interleaved in the
        // tile.
        derive<op, size>(windows, width * channels, height, channels,
                         [&](int64_t y, int64_t x, Lanes, auto gx, auto gy) {
                           // Whole registers are stored whatever the lanes, since the tile has
                           // room for them. Only write() and the angle must respect the end of a
                           // row.
                           store(&tile.gx[y][x], gx), store(&tile.gy[y][x], gy);
                         });
        for (int64_t y = 0; y < height; y++) {
          // Must come before the loop below: it packs the chosen components to one per pixel, so
          // that x counts pixels for one and three channels alike.
          if (channels == 3) chooseChannels(width, tile.gx[y], tile.gy[y]);
          // 16 at a time for int16_t too, because the angle is computed in floats, 16 to a
          // register.
          for (int64_t x = 0; x < width; x += 16) {
            const Lanes lanes = lanesLeft<16>(width - x);
            const int64_t column = part.x + left + x, row = part.y + top + y;
            const auto gx = load<16>(&tile.gx[y][x]), gy = load<16>(&tile.gy[y][x]);
            write(c, column, row, lanes, gx, gy);
            if (c.angle.first) put(c.angle.row(row) + column, atan2(to<float>(gy), to<float>(gx)), lanes);
          }
        }
      }
}

template <Operator op, int size, class T>
void run(const GradientCall<T>& c) {
  // Declared before the parts that are given it, so it is destroyed after them.
  LocalScratch scratch;
  WindowParts part(c.source(), centred(c.mask), scratch);
  if (c.layout.channels > 1 || c.angle.first) return runInTiles<op, size>(c, part);
  for (; part; part.next())  // all in registers
    derive<op, size>(
        part.windows<T>(), part.size.width, part.size.height, 1,
        [&](int64_t y, int64_t x, Lanes lanes, auto gx, auto gy) { write(c, part.x + x, part.y + y, lanes, gx, gy); });
}

template <class T>
StatusCode rowSteps(Image<T> image) {
  // A step of 6 bytes is misaligned for floats; zero and negative steps are ErrStep even if they
  // are misaligned as well.
  return image.step <= 0 ? ErrStep : image.step % int64_t(sizeof(T)) ? ErrMisalignedStep : Ok;
}
// The steps of outputs that aren't wanted don't matter.
template <class T>
StatusCode outputSteps(Image<T> image) {
  return image.first ? rowSteps(image) : Ok;
}
StatusCode norms(int norm) { return norm == NormL1 || norm == NormL2 ? Ok : ErrBadArg; }

template <Operator op, class T>
StatusCode gradient(const GradientCall<T>& c) {
  // The border value must be there for each kind of border, not just the constant one. The norm
  // matters only if lengths are wanted.
  if (StatusCode error =
          firstError(borders(c.border, BorderReplicate, BorderMirror, BorderConst), pointers(c.src.first),
                     rowSteps(c.src), pointers(c.buffer), outputSteps(c.gx), outputSteps(c.gy), outputSteps(c.dst),
                     c.dst.first ? norms(c.norm) : Ok, outputSteps(c.angle), size(c.roi), pointers(c.value)))
    return error;
  // A named object, so that it lasts until the function returns and covers the runs below.
  const ControlScope noTraps(maskAll);
  if (c.mask.width == 3)
    run<op, 3>(c);
  else if (op != Sobel || c.mask.width != 5)
    return ErrMaskSize;
  else
    run<Sobel, 5>(c);
  return Ok;
}

// Turns any error of size() into ErrMaskSize. Whether the mask is 3 or 5 isn't tested here.
StatusCode masks(RoiSizeL mask) { return size(mask) ? ErrMaskSize : Ok; }

// The length alone, with checks of its own before those of the gradient.
template <class T>
StatusCode filterSobel(const GradientCall<T>& c) {
  // Alignment is tested before the sign: a step of -3 for 16-bit samples is ErrMisalignedStep
  // here, while gradient() alone would report ErrStep.
  const bool aligned = c.src.step % int64_t(sizeof(T)) == 0 && c.dst.step % int64_t(sizeof(Component<T>)) == 0;
  // Stricter than gradient(): `dst` is required, the norm is always checked, and BorderMirror
  // isn't accepted.
  if (StatusCode error =
          firstError(pointers(c.src.first, c.dst.first, c.buffer), size(c.roi), aligned ? Ok : ErrMisalignedStep,
                     masks(c.mask), norms(c.norm), borders(c.border, BorderReplicate, BorderConst)))
    return error;
  return gradient<Sobel>(c);
}

StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int type, int channels, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), size(roi), masks(mask))) return error;
  if (StatusCode error = commonTypes(type)) return error;
  if (channels != 1 && channels != 3) return ErrNumChannels;
  const int64_t element = elementBytes(type), side = mask.width, radius = side / 2;
  const int64_t shorter = std::min(roi.width, roi.height), longer = std::max(roi.width, roi.height);
  // Small images count with their whole border. The result can shrink as the image grows: for a
  // mask of 5, a shorter side of 7 gives 11 rows, one of 8 only 6.
  const int64_t rows = shorter < 4 * radius ? shorter + side - 1 : side + radius - 1;
  // Two rows of components plus the source samples for the borders. For 640x480 bytes, one channel
  // and a mask of 3: 2 * 640 * 2 + 642 * 3 = 4486.
  return report(2 * roi.width * (element == 1 ? 2 : 4) + channels * (longer + side - 1) * rows * element, bufferSize);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiGradientVectorGetBufferSize(RoiSize roi, int mask, int srcType, int channels, int* bufferSize) {
  // The parameter hides the function of the same name, hence the qualified call.
  return olmi::bufferSize(wide(roi), squareMask(mask), srcType, channels, bufferSize);
}

StatusCode olmiFilterSobelGetBufferSize(RoiSize roi, int mask, int norm, int srcType, int dstType, int channels,
                                        int* bufferSize) {
  // Bytes must go to 16s, other sources to 32f.
  const bool types = dstType == (srcType == DataType8u ? DataType16s : DataType32f);
  if (StatusCode error = firstError(masks(squareMask(mask)), norms(norm), types ? commonTypes(srcType) : ErrDataType,
                                    channels == 1 ? Ok : ErrNumChannels))
    return error;
  return olmi::bufferSize(wide(roi), squareMask(mask), srcType, 1, bufferSize);
}

// D has to be Component<T>, or the images don't convert. The braces follow the order of the
// fields: first those of the FilterCall base, then norm, gx, gy and angle.
#define EXPORT_GRADIENT(Name, L, layouts, types, T, D)                                                                \
  StatusCode olmiGradientVector##Name##_##types##_##layouts##R(                                                       \
      const T* src, int srcStep, D* gx, int gxStep, D* gy, int gyStep, D* magnitude, int magnitudeStep, float* angle, \
      int angleStep, RoiSize roi, int mask, int norm, uint32_t border, ValueArgument<T, L.channels> borderValue,      \
      uint8_t* buffer) {                                                                                              \
    const T* const value = arrayOf(borderValue);                                                                      \
    return gradient<Name, T>(                                                                                         \
        {{L, {src, srcStep}, {magnitude, magnitudeStep}, wide(roi), squareMask(mask), border, value, buffer},         \
         norm,                                                                                                        \
         {gx, gxStep},                                                                                                \
         {gy, gyStep},                                                                                                \
         {angle, angleStep}});                                                                                        \
  }
#define EXPORT_OPERATORS(...)           \
  EXPORT_GRADIENT(Prewitt, __VA_ARGS__) \
  EXPORT_GRADIENT(Sobel, __VA_ARGS__)   \
  EXPORT_GRADIENT(Scharr, __VA_ARGS__)
// olmiFilterSobel leaves gx, gy and angle null, so only lengths are written and the tiles aren't
// used.
#define EXPORT_GRADIENTS(types, T, D)                                                                             \
  EXPORT_OPERATORS(C1, C1, types, T, D)                                                                           \
  EXPORT_OPERATORS(C3, C3C1, types, T, D)                                                                         \
  StatusCode olmiFilterSobel_##types##_C1R(const T* src, int srcStep, D* dst, int dstStep, RoiSize roi, int mask, \
                                           int norm, uint32_t border, T borderValue, uint8_t* buffer) {           \
    return filterSobel<T>(                                                                                        \
        {{C1, {src, srcStep}, {dst, dstStep}, wide(roi), squareMask(mask), border, &borderValue, buffer}, norm}); \
  }

// Each line makes seven functions, such as olmiGradientVectorSobel_8u16s_C3C1R.
EXPORT_GRADIENTS(8u16s, uint8_t, int16_t)
EXPORT_GRADIENTS(16u32f, uint16_t, float)
EXPORT_GRADIENTS(16s32f, int16_t, float)
EXPORT_GRADIENTS(32f, float, float)

// Two images convolved with each other: by sums of products, or by way of their spectra, whichever is faster.
#include <olmi/convolution.h>
#include <olmi/filter.h>

#include "convolution/tiles.h"
#include "core/control.h"
#include "core/copy.h"
#include "core/exports.h"
#include "core/planes.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/slide.h"
#include "filter/general.h"
#include "filter/order.h"

namespace olmi {
namespace {

// ---- sums of products

// Orders of additions are InGroups, or a formula for each size of a group. Where neighbours stand more than 0 samples
// apart, columns come as they stand in the image, else as in the kernel.
using OrderOf16s = Written<
    "0 0B  01 10B  012 012B  12+03 12+30B  01234 01234B  024+135 024+135B  (04+25)+136 (04B+25)+136  "
    "72+(350+461) 72+(34B+(50+61))",
    true>;
using OrderOf32f = Written<
    "0 0B  01 10B  012 012B  03+12 30B+12  04312 04312B  503124 503124B  6503124 2(1503+46B)  "
    "146+25703 (4603+57B)+12",
    false, 3>;

// A tap as it stands in a kernel.
template <class T, class S, int channels>
struct KernelTap {
  static constexpr int period = channels == 3 ? 3 : 1;
  static constexpr bool isReady = false;
  uint8_t bytes[channels * sizeof(S)];

  auto operator[](int i) const {
    constexpr int N = 64 / sizeof(T);
    using Places = Vec<std::conditional_t<sizeof(T) == 4, int32_t, int64_t>, N>;
    const Places places = numbered<Places>() % channels + i * N % channels;
    return pick(to<T>(load<N>(reinterpret_cast<const S*>(bytes), firstLanes(channels))),
                places < channels ? places : places - channels);
  }
};

// The sum of kernel(j, i) * image(x + origin.x - j, y + origin.y - i) for pixel (x, y) of the result, channel by
// channel. Rows that the image doesn't have are left out, columns are 0.
template <class S>
struct Operands {
  Image<const S> image;
  RoiSizeL imageSize;
  Image<const S> kernel;
  RoiSizeL kernelSize;
  PixelPointL origin;
  bool upwards;  // rows come from the last one of the image on
  float scale;   // of the taps
};

// Calls put(y, x, lanes, sums) with the sums from sample x of row y on. Inlined, it would take its memory from the
// stack of transforms, too.
template <class Order, int channels, class Sum, class S, class Put>
[[gnu::noinline]] void sumProducts(const Operands<S>& o, RoiSizeL size, const Put& put) {
  const bool asInImage = Order::apart > 0, upwards = o.upwards;
  const int64_t kw = o.kernelSize.width, kh = o.kernelSize.height, height = o.imageSize.height;
  // The first window, and the kernel's tap that meets its first pixel. From the bottom upwards, all is upside down.
  const int64_t column = asInImage ? kw - 1 : 0, row = upwards ? 0 : kh - 1;
  const int64_t x = o.origin.x - column, y = upwards ? size.height - 1 + o.origin.y : o.origin.y - row;
  const int64_t top = upwards ? y - height + 1 : -y;
  Image<const S> image = o.image;
  Extent extent{top, top + height, -x * channels, (o.imageSize.width - x) * channels};
  const auto sum = [&](const auto& mask) {
    const Image<const S> windows{image.row(y) + x * channels, upwards ? -image.step : image.step};
    correlate<Order>(
        windows, size.width * channels, size.height, (asInImage ? channels : -channels) * int64_t(sizeof(S)), mask,
        -Sum(0),
        [&](int64_t y, int64_t x, Lanes lanes, auto sums) { put(upwards ? size.height - 1 - y : y, x, lanes, sums); },
        extent);
  };

  // Taps are made ready for use, unless there are too many.
  using Tap = KernelTap<Sum, S, channels>;
  const Mask<Tap> mask{reinterpret_cast<const Tap*>(o.kernel.row(row) + column * channels), kw, kh, asInImage ? -1 : 1,
                       upwards ? o.kernel.step : -o.kernel.step};
  using Ready = std::conditional_t<channels == 1, Sum, ChannelTap<Vec<Sum, 64 / sizeof(Sum)>, Tap::period>>;
  constexpr int room = 80 * 1024;
  alignas(64) uint8_t memory[room];
  if constexpr (sizeof(S) > 1 || sizeof(Sum) > 4)  // there are few taps where bytes are summed in single precision
    if (kw * kh > int64_t(room / sizeof(Ready))) return sum(mask);
  Ready* const ready = reinterpret_cast<Ready*>(memory);
  for (int64_t i = 0; i < kh; i++)
    for (int64_t j = 0; j < kw; j++) {
      const Tap& tap = Image<const Tap>{mask.first, mask.step}.row(i)[j * mask.next];
      if constexpr (channels == 1)
        ready[i * kw + j] = tap[0][0] * o.scale;
      else
        for (int v = 0; v < Tap::period; v++) ready[i * kw + j].registers[v] = tap[v];
    }

  // Windows that are cut take long. Small images find room beside the taps, with zeros on both sides.
  const int64_t n = o.imageSize.width * channels, beside = (kw - 1) * channels;
  const Image<S> copy{reinterpret_cast<S*>(cacheLine(ready + kw * kh)), (n + 2 * beside) * int64_t(sizeof(S))};
  if (size.width > o.imageSize.width && reinterpret_cast<uint8_t*>(copy.row(height)) <= memory + room) {
    for (int64_t i = 0; i < height; i++) {
      S* const row = copy.row(i);
      std::fill_n(row, beside, S(0)), std::fill_n(row + beside + n, beside, S(0));
      copyBytes(row + beside, o.image.row(i), n * int64_t(sizeof(S)));
    }
    image = {copy.first + beside, copy.step}, extent = {extent.top, extent.bottom};
  }
  sum(Mask<Ready>{ready, kw, kh});
}

// ---- which way, and what it takes

enum Path { DirectFull, TilesFull, DirectValid, RowsValid, TilesValid };

struct Task {
  bool swapped;  // the first image is the kernel
  RoiSizeL image, kernel, result;
  Path path;
  int orders[2] = {};  // of the tiles
  RoiSizeL piece{};    // that comes from each

  bool isFull() const { return path <= TilesFull; }
  bool hasTiles() const { return path == TilesFull || path == TilesValid; }
};

StatusCode algorithms(int algType) { return (algType & 255) > AlgFft ? ErrAlgorithmType : Ok; }
StatusCode shapes(int algType) { return (algType >> 16 & 255) > 1 ? ErrAlgorithmType : Ok; }

// One axis: the order of a tile, and how many pixels of the result it gives.
void chooseTile(int64_t kernel, int64_t result, bool whole, int* order, int64_t* piece) {
  *order = 1;
  while (int64_t(1) << *order < (whole ? result : 2 * kernel)) ++*order;
  if (!whole && *order <= 7 && int64_t(1) << *order < result) ++*order;
  *piece = whole ? result : (int64_t(1) << *order) - kernel + 1;
}

StatusCode choose(RoiSizeL first, RoiSizeL second, int dataType, int algType, Task* task) {
  const ControlScope noTraps(maskAll);  // for what compilers compute beside single reals
  struct Limits {
    double tilesFull, directValid, rowsValid;
  };
  const Limits limits = dataType == DataType32f   ? Limits{2961, 225, 144}
                        : dataType == DataType16s ? Limits{4425, 400, 144}
                                                  : Limits{4897, 361, 121};
  const bool full = (algType & 0xff0000) == ShapeFull;
  task->swapped = first.width < second.width || (!full && first.height < second.height);
  if (task->swapped) std::swap(first, second);
  task->image = first, task->kernel = second;
  const int sign = full ? 1 : -1;
  task->result = {first.width + sign * (second.width - 1), first.height + sign * (second.height - 1)};
  if (StatusCode error = size(task->result)) return error;

  const auto area = [](RoiSizeL s) { return double(s.width) * double(s.height); };  // which may pass 64 bits
  const double kernel = area(second), result = area(task->result);
  const int algorithm = algType & 255;
  if (full) {
    const bool large = result >= limits.tilesFull && kernel >= 121;
    task->path = algorithm == AlgFft || (algorithm == AlgAuto && large) ? TilesFull : DirectFull;
  } else if (algorithm == AlgAuto) {
    task->path = kernel < limits.directValid ? DirectValid : result < limits.rowsValid ? RowsValid : TilesValid;
  } else {
    task->path = algorithm == AlgFft ? TilesValid : DirectValid;
  }
  if (!task->hasTiles()) return Ok;
  const bool whole = full && area(first) <= 7 * kernel;
  chooseTile(second.width, task->result.width, whole, &task->orders[0], &task->piece.width);
  chooseTile(second.height, task->result.height, whole, &task->orders[1], &task->piece.height);
  return std::max(task->orders[0], task->orders[1]) > 30 ? ErrSizeOverflow : Ok;
}

StatusCode getBufferSize(const Task& t, int dataType, int channels, int* bufferSize) {
  if (t.hasTiles()) {
    const TileTransform transform(1, t.orders[0], t.orders[1]);
    return report(transform.error() ? -1 : tileBytes(transform, channels), bufferSize);
  }
  const auto [kw, kh] = t.kernel;
  const auto [width, height] = t.result;
  const bool bytes = dataType == DataType8u, reals = dataType == DataType32f;
  int64_t size = reals && (t.isFull() || channels > 1) ? 0 : roundUp(4 * channels * width);
  if (!t.isFull() && channels == 1) {
    if (bytes && t.path == DirectValid) size = 4 * (width + 4 * std::min(kw * kh, int64_t(highest<int32_t>)));
    if (reals || (!bytes && t.path == DirectValid)) {
      int plan = 0, buffer = 0;
      if (olmiFilterBorderGetSize({int(kw), int(kh)}, {int(width), int(height)}, dataType, DataType32f, 1, &plan,
                                  &buffer))
        return report(-1, bufferSize);
      size = plan + buffer + 4 * kw + (t.path == DirectValid ? roundUp(4 * kw * kh) : size * height);
    }
  }
  return report(size + 64, bufferSize);
}

// ---- from sums to pixels

template <class T>
struct Convolution {
  Task task;
  int channels;
  Image<const T> image, kernel;
  Image<T> dst;
  int divisor;
  uint8_t* buffer;

  float scale() const { return 1.0f / float(divisor); }
};

// Quotients are rounded as the processor is set, or to nearest in any case. Or halves go up, or all goes toward zero.
enum Quotient { AsSet, Nearest, HalvesUp, TowardZero };

template <class T, class V>
auto toPixels(V sums, float scale, Quotient quotient) {
  if constexpr (std::is_same_v<T, float>) {
    return sums;
  } else {
    if (quotient == Nearest) return toInteger<T, RoundNear>(sums * Element<V>(scale));
    const auto quotients = to<float>(sums) * scale;
    if (quotient == AsSet) return toInteger<T, RoundAsSet>(to<Element<V>>(quotients));
    return toInteger<T, RoundZero>(to<Element<V>>(quotients + (quotient == HalvesUp ? 0.5f : 0)));
  }
}

// Each way to the sums rounds quotients in a manner of its own.
template <class T>
Quotient quotientOf(const Convolution<T>& c) {
  const Task& t = c.task;
  const auto [kw, kh] = t.kernel;
  const bool bytes = sizeof(T) == 1, isPowerOf2 = c.divisor > 0 && (c.divisor & (c.divisor - 1)) == 0;
  if (t.path == DirectFull && c.channels == 1) return kw * kh == 1 ? TowardZero : AsSet;
  if (t.path == DirectFull && t.image.width <= 3) return bytes ? HalvesUp : Nearest;
  if (c.channels > 1) return AsSet;
  if (bytes) return t.path == DirectValid && kw >= 3 && t.result.width >= 16 && isPowerOf2 ? Nearest : AsSet;
  return Nearest;
}

template <class Order, int channels, class Sum, class T>
void sumAll(const Convolution<T>& c) {
  const Task& t = c.task;
  const bool upwards = std::is_same_v<Order, OrderOf16s> && t.kernel.width <= 8;
  const PixelPointL origin = t.isFull() ? PixelPointL{0, 0} : PixelPointL{t.kernel.width - 1, t.kernel.height - 1};
  const Quotient quotient = quotientOf(c);
  const bool single = quotient == TowardZero;  // the quotient of a single tap is rounded by itself
  sumProducts<Order, channels, Sum>(
      Operands<T>{c.image, t.image, c.kernel, t.kernel, origin, upwards, single ? c.scale() : 1}, t.result,
      [=, dst = c.dst, scale = single ? 1 : c.scale()](int64_t y, int64_t x, Lanes lanes, auto sums) {
        putAhead<3>(dst.row(y) + x, toPixels<T>(sums, scale, quotient), lanes);
      });
}

template <int channels, class T>
void convolveDirectly(const Convolution<T>& c) {
  if constexpr (std::is_same_v<T, float> && channels == 3)
    if (!c.task.isFull()) return sumAll<OrderOf32f, channels, float>(c);
  // Sums of more products of bytes aren't always exact in single precision.
  if constexpr (sizeof(T) == 1)
    if (c.task.kernel.width * c.task.kernel.height > 258) return sumAll<InGroups<-channels>, channels, double>(c);
  if constexpr (std::is_same_v<T, float> && channels == 4)
    if (!c.task.isFull()) return sumAll<InGroups<channels>, channels, float>(c);
  sumAll<std::conditional_t<channels == 1 && sizeof(T) == 2, OrderOf16s, InGroups<-channels>>, channels, float>(c);
}

// The general filter does the same with a kernel that is turned round. For some small results it takes the kernel row
// by row.
template <class T>
void convolveByFilter(const Convolution<T>& c) {
  const int64_t kw = c.task.kernel.width, kh = c.task.kernel.height;
  const RoiSizeL roi = c.task.result;
  const float scale = std::is_same_v<T, float> ? 1 : c.scale();
  float* const taps = reinterpret_cast<float*>(cacheLine(c.buffer));
  const bool byRows = c.task.path == RowsValid;
  const auto filter = [&](int64_t row, int64_t height, Image<T> dst) {
    for (int64_t i = 0; i < height; i++)
      for (int64_t j = 0; j < kw; j++)
        taps[i * kw + j] = float(load<1>(c.kernel.row(kh - 1 - row - i) + kw - 1 - j)[0]) * scale;
    const T* const first = c.image.row(row + (height - 1) / 2) + (kw - 1) / 2;
    const WindowParts::Source src{inBytes(Image{first, c.image.step}), C1, sizeof(T), roi, BorderInMem};
    filterReals<T>(src, dst, Mask<float>{taps, kw, height}, {}, {});
  };
  if (!byRows) return filter(0, kh, c.dst);
  const Image<T> sums{reinterpret_cast<T*>(taps + kw), roi.width * int64_t(sizeof(T))};
  for (int64_t i = 0; i < kh; i++) {
    filter(i, 1, sums);
    for (int64_t y = 0; y < roi.height; y++)
      for (int64_t x = 0; x < roi.width; x++) {
        T* const total = c.dst.row(y) + x;
        store(total, load<1>(sums.row(y) + x) + (i > 0 ? load<1>(total) : 0));
      }
  }
}

// An image of any type as reals in the first corner of the tiles of its channels, and zeros in the rest.
template <int channels, class T>
void fillTiles(const TileTransform& transform, Image<const T> src, RoiSizeL size, float* tiles, float* row) {
  const auto toReals = [](auto v) { return to<float>(v); };
  const auto [width, height] = transform.size();
  if constexpr (channels == 1) mapRows(toReals, C1, size, Image{tiles, transform.step()}, src);
  for (int64_t y = 0; y < height; y++, tiles += width) {
    const int64_t n = y < size.height ? size.width : 0;
    const auto plane = [=](int c) { return tiles + c * transform.floats(); };
    if constexpr (channels > 1)
      if (n > 0) {
        mapRows(toReals, C1, {n * channels, 1}, Image{row, 0}, Image{src.row(y), 0});
        splitRow<channels>(n, row, plane(0), plane(1), plane(2), plane(channels - 1));
      }
    for (int c = 0; c < channels; c++) std::fill(plane(c) + n, plane(c) + width, 0.0f);
  }
}

template <int channels, class T>
StatusCode convolveInTiles(const Convolution<T>& c) {
  const Task& t = c.task;
  const TileTransform transform(1, t.orders[0], t.orders[1]);
  if (transform.error() || tileBytes(transform, channels) > highest<int32_t>) return ErrSizeOverflow;

  // The image's first column, or row, that a tile holds, and how far behind it the result begins.
  struct Place {
    int64_t first, offset;
  };
  const auto place = [&](int64_t at, int64_t kernel) {
    if (!t.isFull()) return Place{at, kernel - 1};
    return at ? Place{at - kernel + 1, kernel - 1} : Place{0, 0};
  };
  return convolveTiles(
      transform, channels, t.result, t.piece, transform.size().width, c.buffer,
      [&](float* tiles, float* free) { fillTiles<channels>(transform, c.kernel, t.kernel, tiles, free); },
      [&](int64_t x, int64_t y, float* tiles, float* free) {
        const Place column = place(x, t.kernel.width), row = place(y, t.kernel.height);
        const int64_t width = std::min(t.piece.width + column.offset, t.image.width - column.first);
        const int64_t height = std::min(t.piece.height + row.offset, t.image.height - row.first);
        const T* const first = c.image.row(row.first) + column.first * channels;
        fillTiles<channels>(transform, Image{first, c.image.step}, {width, height}, tiles, free);
      },
      [&](int64_t x, int64_t y, RoiSizeL size, const float* tiles, float* free) {
        const Place column = place(x, t.kernel.width), row = place(y, t.kernel.height);
        const Image<const float> sums{Image{tiles, transform.step()}.row(row.offset) + column.offset, transform.step()};
        const Image<T> dst{c.dst.row(y) + x * channels, c.dst.step};
        const auto end = [scale = c.scale()](auto sums) { return toPixels<T>(sums, scale, Nearest); };
        if constexpr (channels == 1) return mapRows(end, C1, size, dst, sums);
        for (int64_t i = 0; i < size.height; i++) {
          const auto plane = [=](int c) { return sums.row(i) + c * transform.floats(); };
          mergeRow<channels>(size.width, free, plane(0), plane(1), plane(2), plane(channels - 1));
          mapRows(end, C1, {size.width * channels, 1}, Image{dst.row(i), 0}, Image<const float>{free, 0});
        }
      });
}

template <class T>
StatusCode convolve(int channels, Image<const T> first, RoiSize firstSize, Image<const T> second, RoiSize secondSize,
                    Image<T> dst, int divisor, int algType, uint8_t* buffer) {
  if (StatusCode error = firstError(pointers(first.first, second.first, dst.first), size(wide(firstSize)),
                                    size(wide(secondSize)), steps(first.step, second.step, dst.step), pointers(buffer),
                                    divisor ? Ok : ErrDivisor, algorithms(algType), shapes(algType)))
    return error;
  Task task;
  if (StatusCode error = choose(wide(firstSize), wide(secondSize), typeOf<T>, algType, &task)) return error;
  if (task.swapped) std::swap(first, second);
  const Convolution<T> c{task, channels, first, second, dst, divisor, buffer};
  if (task.hasTiles())
    return channels == 1 ? convolveInTiles<1>(c) : channels == 3 ? convolveInTiles<3>(c) : convolveInTiles<4>(c);
  if constexpr (sizeof(T) > 1)
    if (channels == 1 && (task.path == DirectValid || (task.path == RowsValid && std::is_same_v<T, float>))) {
      convolveByFilter(c);
      return Ok;
    }
  if (channels == 1) convolveDirectly<1>(c);
  if (channels == 3) convolveDirectly<3>(c);
  if (channels == 4) convolveDirectly<4>(c);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiConvGetBufferSize(RoiSize src1Size, RoiSize src2Size, int dataType, int channels, int algType,
                                 int* bufferSize) {
  const RoiSizeL first = wide(src1Size), second = wide(src2Size);
  if (StatusCode error =
          firstError(pointers(bufferSize), size(first), size(second), algorithms(algType), channelCount(channels)))
    return error;
  *bufferSize = 0;
  const bool known = dataType == DataType8u || dataType == DataType16s || dataType == DataType32f;
  if (StatusCode error = firstError(shapes(algType), known ? Ok : ErrDataType)) return error;
  Task task;
  if (StatusCode error = choose(first, second, dataType, algType, &task)) return error;
  return getBufferSize(task, dataType, channels, bufferSize);
}

#define EXPORT_INTEGERS(L, type, T)                                                                                 \
  StatusCode olmiConv_##type##_##L##R(const T* src1, int src1Step, RoiSize src1Size, const T* src2, int src2Step,   \
                                      RoiSize src2Size, T* dst, int dstStep, int divisor, int algType,              \
                                      uint8_t* buffer) {                                                            \
    return convolve<T>(L.channels, {src1, src1Step}, src1Size, {src2, src2Step}, src2Size, {dst, dstStep}, divisor, \
                       algType, buffer);                                                                            \
  }
#define EXPORT_REALS(L)                                                                                              \
  StatusCode olmiConv_32f_##L##R(const float* src1, int src1Step, RoiSize src1Size, const float* src2, int src2Step, \
                                 RoiSize src2Size, float* dst, int dstStep, int algType, uint8_t* buffer) {          \
    return convolve<float>(L.channels, {src1, src1Step}, src1Size, {src2, src2Step}, src2Size, {dst, dstStep}, 1,    \
                           algType, buffer);                                                                         \
  }

EXPORT_C1_C3_C4(EXPORT_INTEGERS, 8u, uint8_t)
EXPORT_C1_C3_C4(EXPORT_INTEGERS, 16s, int16_t)
EXPORT_C1_C3_C4(EXPORT_REALS)

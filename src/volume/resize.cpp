// Volumes resized. The third axis is one more combination of rows: source planes are interpolated along x and y, each
// once, and wait in a ring until they are combined to destination planes.
#include <olmi/volume.h>

#include "core/control.h"
#include "core/copy.h"
#include "core/parts.h"
#include "core/resample.h"
#include "resize/weights.h"
#include "volume/sampling.h"

namespace olmi {
namespace {

// Along one axis, a point of the source comes to lie at factor * point + shift.
struct ScaledAxis {
  double factor, shift;
  int64_t srcLength = 0;
  Span drawn = {0, 0};  // destination voxels

  // The voxels of the destination, from `first` on, that a part of the source covers. A border in a voxel's middle
  // takes the voxel in, on either side.
  Span covered(int64_t srcFirst, int64_t srcCount, int64_t first, int64_t count) const {
    const double begin = std::fma(factor, double(srcFirst), shift),
                 end = std::fma(factor, double(srcFirst + srcCount), shift);
    const double from = std::trunc(0.4999999999 + std::max(begin, double(first))),
                 to = std::trunc(0.5000000001 + std::min(end, double(first + count)));
    return from < to ? Span{int64_t(from), int64_t(to)} : Span{0, 0};  // nothing if the shift is not a number
  }
  int64_t length() const { return drawn.end - drawn.begin; }
  // The middle of the i-th drawn voxel in the source, less `before`: never far outside, whatever the arguments.
  double position(int64_t i, double before) const {
    const double at = std::fma(double(drawn.begin + i) + 0.5, 1 / factor, -shift / factor - before);
    return at > -1 ? std::min(at, double(srcLength)) : -1;
  }
};

template <class T>
struct Resize {
  Volume<const T> src;
  Volume<T> dst;
  ScaledAxis x, y, z;
  uint8_t* buffer;

  // The drawn part of a plane, from a row on.
  Image<T> drawn(int64_t plane, int64_t row) const {
    const Image<T> all = dst.plane(z.drawn.begin + plane);
    return {all.row(y.drawn.begin + row) + x.drawn.begin, all.step};
  }
};

template <class T>
void nearest(const Resize<T>& resize) {
  using Bits = std::conditional_t<std::is_same_v<T, float>, uint32_t, T>;  // voxels are moved, not changed
  Parts tables(resize.buffer);
  const auto places = [&](const ScaledAxis& axis) {
    int32_t* const place = tables.take<int32_t>(axis.length());
    for (int64_t i = 0; i < axis.length(); i++)  // a middle on the border of two voxels belongs to the first
      place[i] = int32_t(std::clamp(axis.position(i, 1e-10), 0.0, double(axis.srcLength - 1)));
    return place;
  };
  const int64_t width = resize.x.length(), height = resize.y.length();
  const Axis<Unweighted> x{resize.x.srcLength, width, 1, places(resize.x), nullptr};
  const int32_t *const row = places(resize.y), *const plane = places(resize.z);
  const RowFilter<Bits, Unweighted> filter(x, 1, 0, width, false, false);
  for (int64_t k = 0; k < resize.z.length(); k++) {
    const Image<T> dst = resize.drawn(k, 0);
    if (k && plane[k] == plane[k - 1]) {
      const Image<T> last = resize.drawn(k - 1, 0);
      copyRegion(dst, last, width * int64_t(sizeof(T)), height);
      continue;
    }
    const Image<const T> src = resize.src.plane(plane[k]);
    for (int64_t j = 0; j < height; j++)
      filter(reinterpret_cast<const Bits*>(src.row(row[j])), reinterpret_cast<Bits*>(dst.row(j)));
  }
}

// Two or four taps along each axis. Between the passes there are reals, or for W = uint16_t levels in 1/64.
template <class T, class W>
class Interpolation {
  using R = Filtered<T, W>;
  static constexpr bool inLevels = std::is_same_v<W, uint16_t>, isCut = !inLevels && std::is_integral_v<T>;

 public:
  // weigh(fraction, w) writes the weights of a position between its middle taps.
  template <class Weigh>
  Interpolation(const Resize<T>& resize, int taps, const Weigh& weigh)
      : resize_(resize),
        taps_(taps),
        tables_(resize.buffer),
        x_(axis(resize.x, weigh)),
        y_(axis(resize.y, weigh)),
        z_(axis(resize.z, weigh)),
        columns_(insideSource(x_, 0, x_.dstLength, false, false)),
        rows_(insideSource(y_, 0, y_.dstLength, false, false)),
        filter_(x_, 1, 0, x_.dstLength, false, false),
        step_(roundUp(x_.dstLength)) {
    if constexpr (isCut) {
      for (float*& added : added_) added = tables_.take<float>(x_.dstLength), std::fill_n(added, x_.dstLength, 0.5f);
      std::fill(added_[1] + columns_.begin, added_[1] + columns_.end, 0.0f);
    }
  }

  void run() {
    uint8_t* const rows = tables_.take<uint8_t>(RowRing<R>::bytes(taps_, x_.dstLength));
    uint8_t* const planes = tables_.rest();
    constexpr int64_t band = 64 / sizeof(R);  // rows: so many, of all planes in the ring, stay in the caches
    for (int64_t top = 0; top < y_.dstLength; top += band) {
      const int64_t height = std::min(band, y_.dstLength - top);
      RowRing<R> ring(taps_, height * step_, planes);
      for (int64_t k = 0; k < z_.dstLength; k++) {
        const R* plane[mostTaps];
        take(ring, z_, k, plane, [&](int32_t z, R* out) { interpolate(z, top, height, rows, out); });
        combine(plane, k, top, height);
      }
    }
  }

 private:
  template <class Weigh>
  Axis<W> axis(const ScaledAxis& from, const Weigh& weigh) {
    const int64_t n = from.length();
    const Axis<W> axis{from.srcLength, n, taps_, tables_.take<int32_t>(n), tables_.take<W>(taps_ == 2 ? n : taps_ * n)};
    for (int64_t i = 0; i < n; i++) {
      const double position = from.position(i, 0.5), index = std::floor(position);
      axis.first[i] = int32_t(index) - (taps_ / 2 - 1);
      double fraction = position - index;
      // Before the first sample and from the last one on, two taps are one. All weight goes to that outside.
      if (taps_ == 2 && (index < 0 || index >= double(from.srcLength - 1))) fraction = index < 0 ? 0 : 1;
      W w[mostTaps];
      weigh(fraction, w);
      for (int k = 0; k < (taps_ == 2 ? 1 : taps_); k++) axis.weights[k * n + i] = w[k];
    }
    return axis;
  }

  // Finds the taps of a position in a ring. Those outside the source are its edge; levels know them by their own
  // numbers, -1 and the source's length, since they are rounded differently.
  template <class Filter>
  void take(RowRing<R>& ring, const Axis<W>& axis, int64_t i, const R** from, const Filter& filter) const {
    const int64_t beyond = inLevels ? 1 : 0;
    const auto place = [&](int k) {
      return std::clamp<int64_t>(int64_t(axis.first[i]) + k, -beyond, axis.srcLength - 1 + beyond);
    };
    ring.find(taps_, place, from, [&](int64_t r, Image<R> out, int) { return filter(int32_t(r), out.first), 1; });
  }
  static bool isOutside(int32_t place, const Axis<W>& axis) { return place < 0 || place >= axis.srcLength; }
  static int64_t inside(int64_t place, const Axis<W>& axis) {
    return std::clamp<int64_t>(place, 0, axis.srcLength - 1);
  }

  // Some rows of a plane, interpolated along x and y.
  void interpolate(int32_t z, int64_t top, int64_t height, uint8_t* buffer, R* out) const {
    const Image<const T> src = resize_.src.plane(inside(z, z_));
    RowRing<R> ring(taps_, x_.dstLength, buffer);
    for (int64_t j = 0; j < height; j++, out += step_) {
      const R* row[mostTaps];
      take(ring, y_, top + j, row, [&](int32_t y, R* to) {
        const T* const from = src.row(inside(y, y_));
        if constexpr (inLevels)
          if (isOutside(y, y_)) return alongEdge(from, to);
        filter_(from, to);
      });
      if constexpr (inLevels)
        combineLevels(row[0], row[1], int16_t(y_.weights[top + j]), isOutside(z, z_), out);
      else
        combineReals<32>(out, row, 0, y_, top + j, [](auto sum) { return sum; });
    }
  }

  // A row outside the source: whole levels, in 1/64 like the others.
  void alongEdge(const T* row, R* out) const {
    for (int64_t i = 0; i < x_.dstLength; i++) {
      const int a = row[inside(x_.first[i], x_)], b = row[inside(int64_t(x_.first[i]) + 1, x_)], weight = x_.weights[i];
      out[i] = R(((a << 14) + (b - a) * weight + (1 << 13)) >> 14 << 6);
    }
  }
  // Levels of two rows. Beside the faces they are whole again.
  void combineLevels(const R* a, const R* b, int16_t weight, bool whole, R* out) const {
    const auto toWhole = [&](int64_t begin, int64_t end) {
      combineRow<16>(
          out + begin, end - begin,
          [=](auto a, auto b) {
            const auto sum = (to<int32_t>(a) << 14) + to<int32_t>(b - a) * int32_t(weight);
            return to<int16_t>((sum + (1 << 19)) >> 20 << 6);
          },
          a + begin, b + begin);
    };
    if (whole) return toWhole(0, x_.dstLength);
    combineRow<32>(
        out, x_.dstLength,
        [=](auto a, auto b) { return a + multiplyHalfUp((b - a) * int16_t(2), decltype(a)(weight)); }, a, b);
    toWhole(0, columns_.begin), toWhole(columns_.end, x_.dstLength);
  }

  // One row of the sum of rows or of planes, each times its weight for position i, as result(sum, more) makes it.
  template <int N, class D, class Result, class... More>
  void combineReals(D* dst, const R* const* from, int64_t offset, const Axis<W>& axis, int64_t i, const Result& result,
                    const More*... more) const {
    const auto pair = [](auto a, auto b, float v, float w) { return fma(a, v, b * w); };
    const R *const a = from[0] + offset, *const b = from[1] + offset;
    if (taps_ == 2) {
      const float w = axis.weights[i];
      combineRow<N>(
          dst, x_.dstLength, [=](auto a, auto b, auto... more) { return result(pair(a, b, 1 - w, w), more...); }, a, b,
          more...);
    } else {
      const float w[] = {axis.weight(i, 0), axis.weight(i, 1), axis.weight(i, 2), axis.weight(i, 3)};
      combineRow<N>(
          dst, x_.dstLength,
          [=](auto a, auto b, auto c, auto d, auto... more) {
            return result(pair(a, b, w[0], w[1]) + pair(c, d, w[2], w[3]), more...);
          },
          a, b, from[2] + offset, from[3] + offset, more...);
    }
  }

  // Planes become voxels. Integers are cut, but those with a tap outside the source along x or y are rounded.
  void combine(const R* const* planes, int64_t k, int64_t top, int64_t height) const {
    const Image<T> dst = resize_.drawn(k, top);
    for (int64_t j = 0, offset = 0; j < height; j++, offset += step_) {
      if constexpr (inLevels) {
        const int16_t weight = z_.weights[k] & 0x3fff;  // a weight of 1 leaves the second plane alone
        const R *const b = planes[1] + offset, *const a = weight == z_.weights[k] ? planes[0] + offset : b;
        combineRow<64>(
            dst.row(j), x_.dstLength, [=](auto a, auto b) { return mixedWords<T>(a, b, weight); }, a, b);
      } else if constexpr (isCut) {
        const bool isInside = top + j >= rows_.begin && top + j < rows_.end;
        // A sum that is a hair too small must not lose a whole level.
        combineReals<64>(
            dst.row(j), planes, offset, z_, k,
            [](auto sum, auto least) {
              const auto part = sum * 0x1p-20f;
              return whole<T, RoundZero>(sum + (part > least ? part : least));
            },
            added_[isInside]);
      } else {
        combineReals<32>(dst.row(j), planes, offset, z_, k, [](auto sum) { return sum; });
      }
    }
  }

  const Resize<T>& resize_;
  const int taps_;
  Parts tables_;
  const Axis<W> x_, y_, z_;
  const Span columns_, rows_;  // the voxels whose taps all lie in the source
  const RowFilter<T, W> filter_;
  const int64_t step_;  // from row to row of a plane in the ring
  float* added_[2];     // to every column before it is cut, in rows outside the source and in the others
};

template <class T>
void linear(const Resize<T>& resize) {
  if constexpr (sizeof(T) == 1)
    Interpolation<T, uint16_t>(resize, 2, [](double fraction, uint16_t* w) {
      *w = uint16_t(std::fma(fraction, 16384, 1e-7));
    }).run();
  else
    Interpolation<T, float>(resize, 2, [](double fraction, float* w) { *w = float(fraction); }).run();
}

template <class T>
void cubic(const Resize<T>& resize, int interpolation) {
  const ControlScope scope(flushToZero | maskUnderflow);
  const CubicWeights filter = interpolation == InterCubicLagrange  ? CubicWeights::lagrange()
                              : interpolation == InterCubicBSpline ? CubicWeights(1, 0)
                              : interpolation == InterCubic        ? CubicWeights(0, 0.5)
                                                                   : CubicWeights(0.5, 0.3);
  Interpolation<T, float>(resize, 4, filter).run();
}

template <class... Factor>
StatusCode factors(Factor... f) {
  return ((f > 0 && std::isfinite(f)) && ...) ? Ok : ErrResizeFactor;
}

template <class T>
StatusCode resize(const Volume<const T>& src, VolumeSize srcSize, VolumeCuboid srcVoi, const Volume<T>& dst,
                  const VolumeCuboid& dstVoi, ScaledAxis x, ScaledAxis y, ScaledAxis z, int interpolation,
                  uint8_t* buffer) {
  if (StatusCode error =
          firstError(pointers(src.memory(), dst.memory(), buffer), size(srcSize), region(srcVoi), region(dstVoi),
                     factors(x.factor, y.factor, z.factor), volumeInterpolations(interpolation)))
    return error;
  if (!cut(srcVoi, srcSize)) return WarnVoiOutside;
  x.srcLength = srcSize.width, y.srcLength = srcSize.height, z.srcLength = srcSize.depth;
  x.drawn = x.covered(srcVoi.x, srcVoi.width, dstVoi.x, dstVoi.width);
  y.drawn = y.covered(srcVoi.y, srcVoi.height, dstVoi.y, dstVoi.height);
  z.drawn = z.covered(srcVoi.z, srcVoi.depth, dstVoi.z, dstVoi.depth);
  if (!x.length() || !y.length() || !z.length()) return WarnNothingToDo;
  const Resize<T> resize{src, dst, x, y, z, buffer};
  if (interpolation == InterNearest)
    nearest(resize);
  else if (interpolation == InterLinear)
    linear(resize);
  else
    cubic(resize, interpolation);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmrGetResizeCuboid(VolumeCuboid srcVoi, VolumeCuboid* dstCuboid, double xFactor, double yFactor,
                               double zFactor, double xShift, double yShift, double zShift, int interpolation) {
  if (StatusCode error = firstError(pointers(dstCuboid), region(srcVoi), factors(xFactor, yFactor, zFactor),
                                    volumeInterpolations(interpolation)))
    return error;
  const auto covered = [](double factor, double shift, int32_t first, int32_t count) {
    return ScaledAxis{factor, shift}.covered(first, count, 0, highest<int32_t>);
  };
  const Span x = covered(xFactor, xShift, srcVoi.x, srcVoi.width),
             y = covered(yFactor, yShift, srcVoi.y, srcVoi.height),
             z = covered(zFactor, zShift, srcVoi.z, srcVoi.depth);
  if (x.begin == x.end || y.begin == y.end || z.begin == z.end) return WarnNothingToDo;
  *dstCuboid = {int32_t(x.begin),         int32_t(y.begin),         int32_t(z.begin),
                int32_t(x.end - x.begin), int32_t(y.end - y.begin), int32_t(z.end - z.begin)};
  return Ok;
}

StatusCode olmrResizeGetBufSize(VolumeCuboid srcVoi, VolumeCuboid dstVoi, int channels, int interpolation,
                                int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), region(srcVoi), region(dstVoi),
                                    channels == 1 ? Ok : ErrNumChannels, volumeInterpolations(interpolation)))
    return error;
  const int64_t w = dstVoi.width, h = dstVoi.height, d = dstVoi.depth;
  int64_t bytes = 4 * (roundUp(w, 16) + roundUp(h, 16) + roundUp(d, 16)) + 64;
  if (interpolation != InterNearest) bytes += 4 * (roundUp(w, 64) + roundUp(h, 64) + roundUp(d, 64));
  // Rows, planes of them, and more than the rest takes.
  if (interpolation == InterLinear)
    bytes += 4 * roundUp(2 * w + 64, 64) + 8 * h * roundUp(w, 64) + 4 * roundUp(8 * (w + h) + 64, 64);
  else if (interpolation != InterNearest)
    bytes += 8 * roundUp(4 * w + 192, 64) + 16 * h * roundUp(w, 64) + 4 * roundUp(4 * h + 192, 64) +
             4 * roundUp(4 * d + 192, 64) + 512 * (w + h) + 768;
  return report(bytes, bufferSize);
}

#define EXPORT_RESIZE_VOLUME(type, T)                                                                                 \
  StatusCode olmrResize_##type##_C1V(const T* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep,               \
                                     VolumeCuboid srcVoi, T* dst, int dstStep, int dstPlaneStep, VolumeCuboid dstVoi, \
                                     double xFactor, double yFactor, double zFactor, double xShift, double yShift,    \
                                     double zShift, int interpolation, uint8_t* buffer) {                             \
    return resize<T>({src, wholeStep<T>(srcStep), wholeStep<T>(srcPlaneStep)}, srcVolume, srcVoi,                     \
                     {dst, wholeStep<T>(dstStep), wholeStep<T>(dstPlaneStep)}, dstVoi, {xFactor, xShift},             \
                     {yFactor, yShift}, {zFactor, zShift}, interpolation, buffer);                                    \
  }                                                                                                                   \
  StatusCode olmrResize_##type##_C1PV(const T* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid srcVoi,   \
                                      T* const dst[], int dstStep, VolumeCuboid dstVoi, double xFactor,               \
                                      double yFactor, double zFactor, double xShift, double yShift, double zShift,    \
                                      int interpolation, uint8_t* buffer) {                                           \
    return resize<T>({src, wholeStep<T>(srcStep)}, srcVolume, srcVoi, {dst, wholeStep<T>(dstStep)}, dstVoi,           \
                     {xFactor, xShift}, {yFactor, yShift}, {zFactor, zShift}, interpolation, buffer);                 \
  }
EXPORT_RESIZE_VOLUME(8u, uint8_t)
EXPORT_RESIZE_VOLUME(16u, uint16_t)
EXPORT_RESIZE_VOLUME(32f, float)

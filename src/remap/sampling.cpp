/*
 * Reads up to 64 pixels at fractional positions of a source and writes the chosen ones to a
 * destination row. samplePixels limits the choice to the first n, builds a Block and calls its
 * function for the interpolation. There the positions become pixels to copy or, by findTaps,
 * windows of taps, which have to be ready before run computes and stores the values. Cubic and
 * Lanczos windows that reach beyond the image are taken out first and sampled one by one in double
 * precision with repeated border pixels; the others go through run together.
 */
#include "remap/sampling.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/interpolate.h"
#include "remap/kernels.h"
#include "remap/lanczos.h"
#include "warp/kernels.h"

namespace olmi {
namespace {

// ---- pixels whose taps leave the image: they are few, and round halves up

template <class R>
void weigh(R f, double (&w)[4]) {
  // Made at the first call for each R. The kernel takes vectors, so the fraction fills both lanes
  // and lane 0 is read back.
  static const CubicKernel<double> catmullRom(0, 0.5);
  Vec<double, 2> each[4];
  catmullRom.weights(Vec<double, 2>(double(f)), each);
  for (int k = 0; k < 4; k++) w[k] = each[k][0];
}
template <class R>
void weigh(R f, double (&w)[6]) {
  // The taps lie from -2 - f to 3 - f around the position. With f = 0 the last one is at 3 and
  // gets 0. Dividing by the sum is needed because a sinc cut off by a window doesn't add up to
  // exactly 1.
  R at = R(-2) - f;
  double sum = 0;
  for (int k = 0; k < 6; k++, at += 1) sum += w[k] = at > -3 && at < 3 ? sinc(at) * sinc(double(at / 3)) : 0;
  for (int k = 0; k < 6; k++) w[k] /= sum;
}
// The same but for the last bits, and many times as fast.
void weighNearly(float f, double (&w)[6]) {
  const auto at = (-2 - f) + to<float>(numbered<Vec<int32_t, 8>>());
  const auto sincOfThird = [](Vec<double, 8> third) {
    Vec<double, 8> square = third * third * (M_PI * M_PI), series = 1;
#pragma unroll
    // Horner's scheme for sin(a) / a with a = pi * third, from the innermost term outwards: each
    // step gives 1 - a * a / (n * (n + 1)) * series. Its 13 steps are enough because `third` stays
    // within -1 and 1 for the six taps.
    for (int n = 26; n; n -= 2) series = fma(square * (-1. / (n * (n + 1))), series, 1);
    return series;
  };
  // sin(3a) = 3 sin(a) - 4 sin(a)^3 turns the sinc of a third into that of the whole distance, so
  // the series never has to run for large angles. At 1.5, `of` is 0.6366 and `sine` 1, which gives
  // 0.6366 * (1 - 4 / 3) = -0.2122.
  const auto third = to<double>(at) / 3, of = sincOfThird(third), sine = of * third * M_PI;
  const auto all = of * (1 - sine * sine * (4. / 3)) * sincOfThird(to<double>(at / 3));
  const double sum = all[0] + all[1] + all[2] + all[3] + all[4] + all[5];
  for (int k = 0; k < 6; k++) w[k] = all[k] / sum;
}

// The channels of a sum of weighted pixels, as the type that holds them.
template <class T, class V>
auto edgePixel(V sum) {
  // Halves go up below zero as well: -2.5 becomes -2. The clamp comes before the conversion
  // because negative weights can push a sum out of the range of T, such as 260.3 for bytes.
  if constexpr (std::is_integral_v<T>)
    return to<T>(to<int32_t>(clamp(__builtin_elementwise_floor(sum + 0.5), lowest<T>, highest<T>)));
  else if constexpr (sizeof(T) == 4)  // it keeps no value here that it can't hold with all its bits
    return to<T>(__builtin_elementwise_abs(sum) < std::numeric_limits<float>::min() ? V(0) : sum);
  else
    return sum;
}

template <int taps, int lanes, class T>
void sampleAtEdge(T* dst, const Source& source, const TapWindows<Real<T>>& windows, int i) {
  const Lanes colours = firstLanes(source.layout.colours());
  int64_t column[taps];
  // Taps outside repeat the border pixel: from -2 on, with `left` at 0, six taps read columns 0,
  // 0, 0, 1, 2, 3.
  for (int k = 0; k < taps; k++)
    column[k] = std::clamp(windows.x[i] + k, source.left, source.right) * int64_t(source.layout.channels);
  double x[taps], y[taps];
  Vec<double, lanes> sum, size;
  const auto add = [&] {
    sum = size = 0;
#pragma unroll
    for (int r = 0; r < taps; r++) {
      const uint8_t* const row = source.image.row(std::clamp(windows.y[i] + r, source.top, source.bottom));
      Vec<double, lanes> part = 0, partSize = 0;
#pragma unroll
      for (int k = 0; k < taps; k++) {
        const T* const from = reinterpret_cast<const T*>(row) + column[k];
        const auto pixel = to<double>(lanes == 1 ? load<lanes>(from) : load<lanes>(from, colours));
        part += x[k] * pixel, partSize += __builtin_elementwise_abs(pixel);
      }
      sum += y[r] * part, size += partSize;
    }
  };
  if constexpr (taps == 6 && sizeof(T) < 8) {  // most pixels don't need the last bits of their weights
    weighNearly(windows.fx[i], x), weighNearly(windows.fy[i], y);
    add();
    // Bounds what the quick weights can change, by the sum of all absolute pixel values. If both
    // ends of that range round to the same pixel, it is final. For 36 bytes of 255 the error is
    // below 1e-8, so only sums that close to a half, like 12.5, are computed again with the slower
    // weights.
    const auto error = size * 1e-12;
    if (!(lanesOf(edgePixel<T>(sum - error) != edgePixel<T>(sum + error)) & colours))
      return store(dst, edgePixel<T>(sum), colours);
  }
  weigh(windows.fx[i], x), weigh(windows.fy[i], y);
  add();
  store(dst, edgePixel<T>(sum), colours);
}

// Up to 64 pixels of a destination row, with a function for each interpolation.
template <class T>
class Block {
  using R = Real<T>;

 public:
  Block(T* dst, const Source& source, int n, Lanes chosen) : dst_(dst), source_(source), n_(n), chosen_(chosen) {}

  template <class P>
  void nearest(const Positions<P>& at) {
    const int channels = source_.layout.channels, bytes = channels * int(sizeof(T));
    Pixels pixels;
    findNearest(pixels, n_, source_, bytes, pointsOf(at));
    askForNextRows(pixels, n_, source_, bytes, 2);
    if (!source_.layout.keepsAlpha) return copyPixels(reinterpret_cast<uint8_t*>(dst_), bytes, pixels, n_, chosen_);
    // Visits the set bits from the lowest up. Three values are copied per pixel, so the
    // destination's alpha stays.
    for (Lanes left = chosen_; left; left &= left - 1) {
      const int i = __builtin_ctzll(left);
      std::memcpy(dst_ + i * channels, pixels.at[i], 3 * sizeof(T));
    }
  }

  template <class P>
  void linear(const Positions<P>& at, Linear how) {
    const bool one = source_.layout.channels == 1;
    findTaps<2>(at, how == Linear::Straight && !(sizeof(T) == 1 && one));
    if constexpr (sizeof(T) == 8) {
      one ? run(SteppedLinear<false, false>()) : run(SteppedLinear<true, true>());
    } else if (how == Linear::Straight && !std::is_same_v<T, int16_t>) {
      if constexpr (sizeof(T) == 1)
        one ? run(SteppedLinear<true, true, true>()) : run(FixedLinear{1 << 19});
      else
        one ? run(WeightedLinear<sizeof(T) == 2>()) : run(SteppedLinear<false, false>());
    } else if (how == Linear::SmoothRemap || std::is_same_v<T, int16_t>) {
      // Signed 16-bit pixels come here whatever `how` says, the other types only for SmoothRemap.
      one ? run(SteppedLinear<true, false>()) : run(SteppedLinear<true, true>());
    } else if constexpr (sizeof(T) == 1) {
      run(FixedLinear{33});
    } else {
      one ? run(WeightedLinear<false>()) : run(SteppedLinear<false, false>());
    }
  }

  template <class P>
  void lagrange(const Positions<P>& at, bool inReals) {
    findTaps<4>(at);
    // The four pixels move into the image, the position with them.
    const auto moveIn = [&](int32_t* first, R* fraction, int last) {
      for (int i = 0; i < blockPixels; i += 16) {
        // Afterwards the fraction counts from the first tap instead of the second. With the last
        // pixel at 9, position 8.5 has its first tap at 7; that moves to 6 and the fraction
        // becomes 0.5 + 7 + 1 - 6 = 2.5. The image needs at least four pixels each way, or the
        // upper bound is negative.
        const auto from = load<16>(first + i), in = clamp(from, 0, last - 3);
        store(first + i, in), store(fraction + i, load<16>(fraction + i) + to<R>(from + 1 - in));
      }
    };
    moveIn(windows_.x, windows_.fx, source_.right), moveIn(windows_.y, windows_.fy, source_.bottom);
    if constexpr (sizeof(T) == 1)
      if (!inReals) return run(FixedLagrange());
    run(LagrangeKernel());
  }

  // Positions a hair before a pixel belong to it.
  template <class P, class Kernel>
  void windowed(const Positions<P>& at, const Kernel& kernel) {
    constexpr int taps = Kernel::taps;
    findTaps<taps>(at, false, 1e-7);
    const auto inside = [](const int32_t* first, int last) {
      Lanes lanes = 0;
      for (int i = 0; i < blockPixels; i += 16) {
        const auto v = load<16>(first + i);
        lanes |= lanesOf((v >= 0) & (v <= last + 1 - taps)) << i;
      }
      return lanes;
    };
    const Lanes all = chosen_, inner = inside(windows_.x, source_.right) & inside(windows_.y, source_.bottom);
    constexpr bool plain = sizeof(T) == 8 && taps == 6;  // in double, all are made the plain way
    chosen_ = plain ? 0 : all & inner;
    for (Lanes left = all & ~chosen_; left; left &= left - 1) {
      const int i = __builtin_ctzll(left);
      T* const dst = dst_ + i * source_.layout.channels;
      source_.layout.channels == 1 ? sampleAtEdge<taps, 1>(dst, source_, windows_, i)
                                   : sampleAtEdge<taps, 4>(dst, source_, windows_, i);
    }
    if constexpr (!plain) {
      // From here on one chosen window fits, so the image has at least `taps` pixels each way and
      // the bounds below aren't negative. The clamped windows yield wrong values, but their pixels
      // are no longer in chosen_.
      if (!chosen_) return;
      for (int i = 0; i < blockPixels && inner != allLanes; i += 16) {  // the others are read where it costs least
        store(windows_.x + i, clamp(load<16>(windows_.x + i), 0, source_.right + 1 - taps));
        store(windows_.y + i, clamp(load<16>(windows_.y + i), 0, source_.bottom + 1 - taps));
      }
      run(kernel);
    }
  }

 private:
  // Positions are rounded to the precision of the arithmetic, if that isn't too coarse.
  template <int taps, class P>
  void findTaps(const Positions<P>& at, bool exactly = false, double hair = 0) {
    if (exactly || !source_.suitsFloats())
      findWindows<taps>(windows_, n_, pointsOf(at), hair);
    else
      findWindows<taps, R>(windows_, n_, pointsOf(at), hair);
  }

  template <class P>
  static auto pointsOf(const Positions<P>& at) {
    return [&](int i) -> Points<P> { return {load<16>(at.x + i), load<16>(at.y + i)}; };
  }
  template <class Kernel>
  void run(const Kernel& kernel) {
    // All results are written at once: their lines come while these are computed.
    uint8_t* const lines = reinterpret_cast<uint8_t*>(dst_);
    for (int i = 0; i < n_ * source_.layout.channels * int(sizeof(T)); i += 64) __builtin_prefetch(lines + i, 1);
    alignas(64) R values[4 * blockPixels];
    interpolate<T>(values, kernel, source_, windows_, n_);
    // `values` holds results for all n pixels; the choice matters only here.
    putPixels(dst_, source_.layout, values, n_, chosen_);
  }

  T* const dst_;
  const Source& source_;
  const int n_;
  // windowed() takes the pixels that it has already written out of this, so a Block serves for one
  // call.
  Lanes chosen_;
  TapWindows<R> windows_;
};

}  // namespace

template <class T, class P>
void samplePixels(T* dst, const Source& source, const Sampling& how, const Positions<P>& at, int n, Lanes chosen) {
  static const LanczosKernel::Table lanczos;
  static const CubicKernel<Real<T>> catmullRom(0, 0.5);
  chosen &= firstLanes(n);
  if (!chosen) return;
  Block<T> block(dst, source, n, chosen);
  switch (how.interpolation) {
    case InterNearest:
      return block.nearest(at);
    case InterLinear:
      return block.linear(at, how.linear);
    case InterCubicLagrange:
      return block.lagrange(at, how.linear == Linear::SmoothRemap);
    case InterCubic:
      return block.windowed(at, catmullRom);
    default:
      return block.windowed(at, LanczosKernel{lanczos});
  }
}

#define SAMPLE_PIXELS(T, P) \
  template void samplePixels(T*, const Source&, const Sampling&, const Positions<P>&, int, Lanes);
// Pixels in double are sampled only at positions in double.
SAMPLE_PIXELS(uint8_t, float)
SAMPLE_PIXELS(uint16_t, float)
SAMPLE_PIXELS(int16_t, float)
SAMPLE_PIXELS(float, float)
SAMPLE_PIXELS(uint8_t, double)
SAMPLE_PIXELS(uint16_t, double)
SAMPLE_PIXELS(int16_t, double)
SAMPLE_PIXELS(float, double)
SAMPLE_PIXELS(double, double)

}  // namespace olmi

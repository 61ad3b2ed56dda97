/*
 * Samples a volume at a block of positions and writes a value for each one that lies within the
 * bounds; other destinations stay as they are. Building a Block comes first: it notes the
 * positions inside as bits and moves the rest to the middle, so whole vectors can be computed
 * without a branch per position. Then either the nearest voxel is copied, or the planes under the
 * kernel are interpolated one by one in x and y and summed with the weights along z.
 */
#include "volume/sampling.h"

#include "warp/kernels.h"

namespace olmi {
namespace {

// Weights are tabled for hundredths of a voxel and lie on straight lines between them.
template <class Kernel>
struct Tabled {
  static constexpr int taps = Kernel::taps;
  Kernel kernel;
  float first;  // the fraction at which the kernel begins

  // For f = 0.256, j is 25 and rest 0.6: the result lies six tenths of the way from the weights at
  // 0.25 to those at 0.26. With first = 1 these are the weights at 1.25 and 1.26.
  template <class V>
  void weights(V f, V* w) const {
    const V j = __builtin_elementwise_trunc(f * 100), rest = f * 100 - j;
    V next[taps];
    kernel.weights(j / 100 + first, w), kernel.weights((j + 1) / 100 + first, next);
#pragma unroll
    for (int k = 0; k < taps; k++) w[k] = fma(rest, next[k] - w[k], w[k]);
  }
};

// Both rows and both columns, each value times its weight; and along z the same.
struct LinearWeights : WeightedLinear<false> {
  template <class V>
  void weightsAlongZ(V f, V* w) const {
    w[0] = 1 - f, w[1] = f;
  }
};
template <class Kernel>
struct CubicWeights : Tabled<Kernel> {
  template <class V>
  void weightsAlongZ(V f, V* w) const {
    this->weights(f, w);
  }
};

template <class T>
class Block {
 public:
  // n must not exceed blockPixels, the size of the arrays. Positions are read in sixteens, so they
  // must be readable up to the next multiple of sixteen.
  Block(T* dst, const Volume<const T>& src, const VoxelBounds& bounds, const VoxelPositions& at, int n)
      : dst_(dst), src_(src), bounds_(bounds), n_(n) {
    for (int i = 0; i < n; i += 16) {
      auto x = load<16>(at.x + i), y = load<16>(at.y + i), z = load<16>(at.z + i);
      // Comparisons with NaN are false, so a position that isn't a number counts as outside.
      const Lanes in = lanesOf((x >= bounds.x0) & (x <= bounds.x1) & (y >= bounds.y0) & (y <= bounds.y1) &
                               (z >= bounds.z0) & (z <= bounds.z1));
      chosen_ |= in << i;
      // What isn't written is read where it costs least.
      const auto place = [&](auto v, int first, int last) {
        return choose(in, v, decltype(v)(first + (last - first) / 2));
      };
      store(x_ + i, place(x, bounds.x0, bounds.x1)), store(y_ + i, place(y, bounds.y0, bounds.y1));
      store(z_ + i, place(z, bounds.z0, bounds.z1));
    }
    // The last sixteen may reach past n: with n = 20, bits 20 to 31 are dropped here.
    chosen_ &= firstLanes(n);
  }

  void nearest() const {
    for (Lanes left = chosen_; left; left &= left - 1) {
      const int i = __builtin_ctzll(left);
      // In the default rounding mode halves go to the even voxel: 2.5 to 2, 3.5 to 4.
      const auto whole = [](double v) { return int64_t(std::nearbyint(v)); };
      dst_[i] = src_.plane(whole(z_[i])).row(whole(y_[i]))[whole(x_[i])];
    }
  }

  template <class Kernel>
  void interpolated(const Kernel& kernel) const {
    constexpr int taps = Kernel::taps;
    if (!chosen_) return;
    Windows<float> windows;
    alignas(64) int32_t plane[blockPixels];
    alignas(64) float weight[taps][blockPixels], values[blockPixels], sum[blockPixels] = {};
    Lanes inner = allLanes;
    for (int i = 0; i < n_; i += 16) {
      // With four taps, position 5.25 puts the first tap at 4 and returns 0.25.
      const auto axis = [&](const double* at, int last, int32_t* first) {
        const auto position = load<16>(at + i);
        const auto whole = to<int32_t>(position), from = whole - (taps / 2 - 1);
        store(first + i, from);
        // A lane stays inner only if its taps fit on all three axes; the part after the or keeps
        // the bits of the other groups.
        inner &= lanesOf((from >= 0) & (from <= last + 1 - taps)) << i | ~(Lanes(0xffff) << i);
        return to<float>(position) - to<float>(whole);
      };
      store(windows.fx + i, axis(x_, bounds_.x1, windows.x));
      store(windows.fy + i, axis(y_, bounds_.y1, windows.y));
      Floats w[taps];
      kernel.weightsAlongZ(axis(z_, bounds_.z1, plane), w);
      for (int k = 0; k < taps; k++) store(weight[k] + i, w[k]);
    }

    const auto& weighed = prepared(kernel, windows, n_);
    alignas(64) int64_t base[blockPixels];
    // Positions of a block may lie in different planes, so the image has no first pixel; base is
    // refilled for each tap instead.
    const Source source{{nullptr, src_.plane(bounds_.z0).step}, C1, 0, 0, bounds_.x1, bounds_.y1, nullptr, base};
    for (int k = 0; k < taps; k++) {
      // At z = 0.5 four taps ask for planes -1 to 2; the clamp makes them 0, 0, 1 and 2, while the
      // weights stay.
      for (int i = 0; i < n_; i += 16) store(base + i, src_.places(clamp(load<16>(plane + i) + k, 0, bounds_.z1)));
      interpolate<T>(values, weighed, source, windows, n_);
      for (int i = 0; i < n_; i += 16)
        store(sum + i, k ? fma(load<16>(values + i), load<16>(weight[k] + i), load<16>(sum + i))
                         : load<16>(values + i) * load<16>(weight[k] + i));
    }
    if (std::is_integral_v<T> && taps == 4 && chosen_ & ~inner)  // where taps leave the volume, halves go up
      for (int i = 0; i < n_; i += 16) {
        const Floats v = load<16>(sum + i);
        // A sum of 2.5 becomes 3 here, so put finds a whole number; inner lanes keep their
        // fraction.
        store(sum + i, choose(inner >> i, v, __builtin_elementwise_floor(v + 0.5f)));
      }
    put(dst_, C1, sum, n_, chosen_);
  }

 private:
  T* const dst_;
  const Volume<const T>& src_;
  const VoxelBounds bounds_;
  const int n_;
  Lanes chosen_ = 0;
  alignas(64) double x_[blockPixels], y_[blockPixels], z_[blockPixels];
};

}  // namespace

template <class T>
void sampleVoxels(T* dst, const Volume<const T>& src, const VoxelBounds& bounds, int interpolation,
                  const VoxelPositions& at, int n) {
  const Block<T> block(dst, src, bounds, at, n);
  using Cubic = CubicKernel<float>;
  // Built on the first call and shared by later ones.
  static const CubicWeights<Cubic> bSpline{{Cubic(1, 0), 0}}, catmullRom{{Cubic(0, 0.5), 0}},
      b05c03{{Cubic(0.5, 0.3), 0}};
  switch (interpolation) {
    case InterNearest:
      return block.nearest();
    case InterLinear:
      return block.interpolated(LinearWeights());
    case InterCubicLagrange:
      return block.interpolated(CubicWeights<LagrangeKernel>{{LagrangeKernel(), 1}});
    case InterCubicBSpline:
      return block.interpolated(bSpline);
    case InterCubic:
      return block.interpolated(catmullRom);
    // Every value that isn't named above lands here.
    default:
      return block.interpolated(b05c03);
  }
}

template void sampleVoxels(uint8_t*, const Volume<const uint8_t>&, const VoxelBounds&, int, const VoxelPositions&, int);
template void sampleVoxels(uint16_t*, const Volume<const uint16_t>&, const VoxelBounds&, int, const VoxelPositions&,
                           int);
template void sampleVoxels(float*, const Volume<const float>&, const VoxelBounds&, int, const VoxelPositions&, int);

}  // namespace olmi

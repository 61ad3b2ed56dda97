/*
 * Computes a block of destination voxels from a source volume at given fractional positions.
 * sampleVoxels picks a kernel for the interpolation code and hands over to a Block, which works in
 * groups of 16. Each group first goes through find, which takes the whole voxel numbers and marks
 * in chosen_ the positions within the bounds. The voxels are then either copied as they are, or
 * filtered within each plane and summed along z. Unmarked voxels keep what the destination held.
 */
#include "volume/sampling.h"

#include <array>

#include "core/control.h"
#include "core/interpolate.h"
#include "warp/kernels.h"

namespace olmi {
namespace {

// Weights are tabled for hundredths of a voxel and lie on straight lines between them.
template <class Kernel>
struct Tabled {
  static constexpr int taps = Kernel::taps;
  Kernel kernel;
  float first;  // the fraction at which the kernel begins

  template <class V>
  void weights(V f, V* w) const {
    // A fraction of 0.255 gives j = 25 and a rest of about 0.5, so the weights lie halfway between
    // those at 0.25 and 0.26.
    const V j = __builtin_elementwise_trunc(f * 100), rest = f * 100 - j;
    V next[taps];
    kernel.weights(j / 100 + first, w), kernel.weights((j + 1) / 100 + first, next);
#pragma unroll
    for (int k = 0; k < taps; k++) w[k] = fma(rest, next[k] - w[k], w[k]);
  }
};

// Linear interpolation: every value times its weight, within a plane and along z.
struct LinearWeights : WeightedLinear<false> {
  template <class V>
  void weightsAlongZ(V f, V* w) const {
    w[0] = 1 - f, w[1] = f;
  }
};
template <class Kernel>
struct TabledCubic : Tabled<Kernel> {
  template <class V>
  void weightsAlongZ(V f, V* w) const {
    this->weights(f, w);
  }
};

// An object serves one call for one block: find only adds to chosen_, and src_ and at_ are
// references that must outlive it.
template <class T>
class Block {
 public:
  Block(T* dst, const Volume<const T>& src, const VoxelBounds& bounds, const VoxelPositions& at, int n)
      : dst_(dst), src_(src), bounds_(bounds), at_(at), n_(n) {}

  void nearest() {
    Pixels voxels;
    for (int i = 0; i < n_; i += 16) {
      // The bounds are tested before rounding: with a last voxel of 9, position 9.3 is left out
      // though it would round to 9.
      const Voxels v = find(i, [](auto at) { return rint(at); });
      store(reinterpret_cast<int64_t*>(voxels.at) + i,
            src_.places(v.z) + to<int64_t>(v.y) * src_.plane(bounds_.z0).step + to<int64_t>(v.x) * int64_t(sizeof(T)));
    }
    copyPixels(reinterpret_cast<uint8_t*>(dst_), sizeof(T), voxels, n_, chosen_);
  }

  template <class Kernel>
  void interpolated(const Kernel& kernel) {
    constexpr int taps = Kernel::taps;
    TapWindows<float> windows;
    alignas(64) int32_t plane[blockPixels];
    alignas(64) float weight[taps][blockPixels], sum[blockPixels] = {};
    Lanes inner = allLanes;
    for (int i = 0; i < n_; i += 16) {
      const Voxels v = find(i, [](auto at) { return at; });
      const auto axis = [&](const double* at, Vec<int32_t, 16> whole, int last, int32_t* first) {
        // Four taps around voxel 5 start at 4, two taps start at 5 itself.
        const auto from = whole - (taps / 2 - 1);
        store(first + i, from);
        // The complement keeps the bits of the other groups. With four taps and a last voxel of 9,
        // from may be 0 to 6.
        inner &= lanesOf((from >= 0) & (from <= last + 1 - taps)) << i | ~(Lanes(0xffff) << i);
        // Both are narrowed before the subtraction, so just below 1000 the fraction comes in steps
        // of 1/16384.
        return to<float>(load<16>(at + i)) - to<float>(whole);
      };
      store(windows.fx + i, axis(at_.x, v.x, bounds_.x1, windows.x));
      store(windows.fy + i, axis(at_.y, v.y, bounds_.y1, windows.y));
      Floats w[taps];
      kernel.weightsAlongZ(axis(at_.z, v.z, bounds_.z1, plane), w);
      for (int k = 0; k < taps; k++) store(weight[k] + i, w[k]);
    }
    // Lanes past n_ may be marked too, as find takes 16 at a time, so they are masked off here.
    if (!(chosen_ & firstLanes(n_))) return;

    const auto& ready = prepared(kernel, windows, n_);
    alignas(64) int64_t base[blockPixels];
    const Source source{{nullptr, src_.plane(bounds_.z0).step}, C1, 0, 0, bounds_.x1, bounds_.y1, nullptr, base};
    using Rows = TapRows<T, 1, taps>;
    typename Rows::Memory memory[taps];
    const auto read = [&](int k) {
      // Planes past the ends repeat the outermost one: at voxel 9, with 9 the last, four taps read
      // planes 8, 9, 9 and 9.
      for (int i = 0; i < n_; i += 16) store(base + i, src_.places(clamp(load<16>(plane + i) + k, 0, bounds_.z1)));
      return Rows(source, windows, n_, memory[k]);
    };
    // All planes are read before any is used: what was stored in small pieces isn't ready at once.
    const auto readAll = [&]<int... k>(std::integer_sequence<int, k...>) { return std::array<Rows, taps>{read(k)...}; };
    // The braces in readAll fix the order from 0 up, which matters because each read overwrites
    // the base that they share.
    auto planes = readAll(std::make_integer_sequence<int, taps>());
    for (int i = 0; i < n_; i += 16) {
      Floats v = 0;
#pragma unroll
      for (int k = 0; k < taps; k++) {
        planes[k].moveTo(i);
        const Floats values = applyKernel<T, 1>(ready, planes[k], windows, i), w = load<16>(weight[k] + i);
        v = k ? fma(values, w, v) : values * w;
      }
      // Where taps leave the volume, halves go up.
      if constexpr (std::is_integral_v<T> && taps == 4)
        v = choose(inner >> i, v, __builtin_elementwise_floor(v + 0.5f));
      store(sum + i, v);
    }
    putPixels(dst_, C1, sum, n_, chosen_);
  }

 private:
  struct Voxels {
    Vec<int32_t, 16> x, y, z;
  };
  // Finds the 16 voxels from the i-th on, and notes which are written. The others are read where it costs least.
  template <class Round>
  Voxels find(int i, const Round& round) {
    const VoxelBounds& b = bounds_;
    const auto x = load<16>(at_.x + i), y = load<16>(at_.y + i), z = load<16>(at_.z + i);
    const Lanes in = lanesOf((x >= b.x0) & (x <= b.x1) & (y >= b.y0) & (y <= b.y1) & (z >= b.z0) & (z <= b.z1));
    chosen_ |= in << i;
    const auto whole = [&](Vec<double, 16> at, int first, int last) {
      // Positions outside, NaN among them, get the middle voxel of the bounds, such as 14 for 10
      // to 19, so that their lanes still have an address within the source.
      return choose(in, towardZeroInt32(round(at)), Vec<int32_t, 16>(first + (last - first) / 2));
    };
    return {whole(x, b.x0, b.x1), whole(y, b.y0, b.y1), whole(z, b.z0, b.z1)};
  }

  T* const dst_;
  const Volume<const T>& src_;
  const VoxelBounds bounds_;
  const VoxelPositions& at_;
  const int n_;
  Lanes chosen_ = 0;
};

}  // namespace

template <class T>
void sampleVoxels(T* dst, const Volume<const T>& src, const VoxelBounds& bounds, int interpolation,
                  const VoxelPositions& at, int n) {
  Block<T> block(dst, src, bounds, at, n);
  const auto cubic = [](double B, double C) {
    const ControlScope nearest(0, roundingField);  // the first caller's mode is not that of all others
    return TabledCubic<CubicKernel<float>>{{{B, C}, 0}};
  };
  static const auto bSpline = cubic(1, 0), catmullRom = cubic(0, 0.5), b05c03 = cubic(0.5, 0.3);
  switch (interpolation) {
    case InterNearest:
      return block.nearest();
    case InterLinear:
      return block.interpolated(LinearWeights());
    case InterCubicLagrange:
      // This kernel begins at 1, so a fraction of 0.25 asks for its weights around 1.25.
      return block.interpolated(TabledCubic<LagrangeKernel>{{LagrangeKernel(), 1}});
    case InterCubicBSpline:
      return block.interpolated(bSpline);
    case InterCubic:
      return block.interpolated(catmullRom);
    default:
      return block.interpolated(b05c03);
  }
}

template void sampleVoxels(uint8_t*, const Volume<const uint8_t>&, const VoxelBounds&, int, const VoxelPositions&, int);
template void sampleVoxels(uint16_t*, const Volume<const uint16_t>&, const VoxelBounds&, int, const VoxelPositions&,
                           int);
template void sampleVoxels(float*, const Volume<const float>&, const VoxelBounds&, int, const VoxelPositions&, int);

}  // namespace olmi

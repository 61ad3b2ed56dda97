// Kernels that only remaps and bilinear warps use; they share others with warp/kernels.h.
#pragma once

#include "core/math.h"
#include "core/round.h"

namespace olmi {

// Bytes, with weights of 14 bits. Sums along a row are exact as floats.
struct FixedLinear {
  static constexpr int taps = 2;
  int bias;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const V x = rint(fx * 16384);
    const auto y = asSetInt32(fy * 16384);
    const auto row = [&](int r) { return to<int32_t>(fma(p(r, 1) - p(r, 0), x, p(r, 0) * 16384)) >> 8; };
    return to<float>((row(0) * (16384 - y) + row(1) * y + bias) >> 20);
  }
};

// The difference times a weight, added in one step or in two.
template <bool fusesX, bool fusesY, bool halvesUp = false>
struct SteppedLinear {
  static constexpr int taps = 2;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const auto mix = [](V a, V b, V f, bool fuses) { return fuses ? fma(f, b - a, a) : a + f * (b - a); };
    const V v = mix(mix(p(0, 0), p(0, 1), fx, fusesX), mix(p(1, 0), p(1, 1), fx, fusesX), fy, fusesY);
    return halvesUp ? __builtin_elementwise_floor(v + Element<V>(0.5)) : v;
  }
};

// Bytes, with weights of 14 bits for every 512th of a pixel. Sums along a row are exact as floats.
struct FixedLagrange {
  static constexpr int taps = 4;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const auto weigh = [](V f, V* w) {
      const V u = rint(f * 512), inner = (u - 512) * (u - 1024) * (1 / 512.f), outer = u * (u - 1536) * (1 / 512.f);
      w[0] = inner * (u - 1536) * (-1 / 96.f), w[1] = outer * (u - 1024) * (1 / 32.f);
      w[2] = outer * (512 - u) * (1 / 32.f), w[3] = inner * -u * (-1 / 96.f);
#pragma unroll
      for (int k = 0; k < taps; k++) w[k] = rounded<RoundNear>(w[k]);
    };
    V x[taps], y[taps];
    weigh(fx, x), weigh(fy, y);
    Vec<int32_t, laneCount<V>> sum = 1 << 19;
#pragma unroll
    for (int r = 0; r < taps; r++) {
      V row = p(r, 0) * x[0];
#pragma unroll
      for (int k = 1; k < taps; k++) row = fma(p(r, k), x[k], row);
      sum += (to<int32_t>(row) >> 8) * to<int32_t>(y[r]);
    }
    return to<float>(sum >> 20);
  }
};

}  // namespace olmi

// The kernels that warps, remaps and volumes share: see core/interpolate.h.
#pragma once

#include <cmath>

#include "core/math.h"

namespace olmi {

struct LinearKernel {
  static constexpr int taps = 2;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const V left = fma(fy, p(1, 0) - p(0, 0), p(0, 0)), right = fma(fy, p(1, 1) - p(0, 1), p(0, 1));
    return fma(fx, right - left, left);
  }
};

// The cubic filters of two parameters: B smooths, C sharpens. The weights of the four taps are cubic polynomials.
template <class R>
struct CubicKernel {
  static constexpr int taps = 4;
  R power[4][taps];  // from the third power down

  CubicKernel(double B, double C) {
    const double third = std::fma(B, -1.0 / 6, -C), inner = std::fma(B, -1.5, 2.0) - C, first = std::fma(-0.5, B, -C),
                 side = B * (1.0 / 6);
    const double exact[4][taps] = {{third, inner, -inner, -third},
                                   {C + std::fma(B, 0.5, C), B - 3 + B + C, -std::fma(B, 2.5, C) - (C - 3), -C},
                                   {first, 0, -first, 0},
                                   {side, std::fma(-1.0 / 3, B, 1.0), side, 0}};
    for (int i = 0; i < 4; i++)
      for (int k = 0; k < taps; k++) power[i][k] = R(exact[i][k]);
  }
  template <class V>
  void weights(V f, V* w) const {
#pragma unroll
    for (int k = 0; k < taps; k++)
      w[k] = fma(fma(fma(V(power[0][k]), f, V(power[1][k])), f, V(power[2][k])), f, V(power[3][k]));
  }
};

// Linear interpolation as a sum of values, each times its weight.
template <bool rowsFirst>
struct WeightedLinear {
  static constexpr int taps = 2;
  template <class P, class V>
  V operator()(const P& p, V fx, V fy) const {
    const auto mix = [](V a, V b, V f) { return a * (1 - f) + b * f; };
    if constexpr (rowsFirst) return mix(mix(p(0, 0), p(1, 0), fy), mix(p(0, 1), p(1, 1), fy), fx);
    return mix(mix(p(0, 0), p(0, 1), fx), mix(p(1, 0), p(1, 1), fx), fy);
  }
};

// The cubic through four pixels. Fractions are counted from the first one.
struct LagrangeKernel {
  static constexpr int taps = 4;
  template <class V>
  void weights(V f, V* w) const {
    using R = Element<V>;
    const V o = f - 1;
    w[0] = o * (o * (R(0.5) - o * (R(1) / 6)) - R(1) / 3);
    w[1] = (o * o - 1) * (o / 2 - 1);
    w[2] = (o - o * o) * (o / 2) + o;
    w[3] = (o * o - 1) * (o * (R(1) / 6));
  }
};

}  // namespace olmi

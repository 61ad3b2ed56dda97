// Kernels of interpolations, and the weights that they give to the pixels around a position. The fraction is its
// distance from the pixel before it.
#pragma once

#include <cmath>

#include "core/vector_math.h"

namespace olmi {

// As many as a register holds in double precision.
using EightFloats = Vec<float, 8>;

// Cubics in two pieces, as a function of the distance.
class CubicWeights {
 public:
  // Splines with the two usual parameters.
  CubicWeights(double B, double C)
      : near_{2 - 1.5 * B - C, 2 * B - 3 + C, 0, 1 - B / 3},
        far_{-B / 6 - C, B + 5 * C, -2 * B - 8 * C, 4 * B / 3 + 4 * C} {}
  // The cubic through all four pixels.
  static CubicWeights lagrange() {
    CubicWeights weights(0, 0);
    const double near[] = {0.5, -1, -0.5, 1}, far[] = {-1 / 6., 1, -11 / 6., 1};
    for (int i = 0; i < 4; i++) weights.near_[i] = near[i], weights.far_[i] = far[i];
    return weights;
  }
  EightFloats operator()(EightFloats x) const {
    const Doubles d = to<double>(__builtin_elementwise_abs(x));
    const auto c = [&](int i) { return d < 1 ? Doubles(near_[i]) : Doubles(far_[i]); };
    return to<float>(d < 2 ? fma(fma(fma(c(0), d, c(1)), d, c(2)), d, c(3)) : 0);
  }
  // Four weights.
  void operator()(double fraction, float* w) const {
    const float before = -1 - float(fraction);
    store(w, halves((*this)(before + numbered<EightFloats>())).low);
  }

 private:
  double near_[4], far_[4];
};

// Lanczos with two or three lobes, at steps of 1/200 or 1/100. Between them it's a straight line, which is part of the
// result.
class LanczosWeights {
 public:
  explicit LanczosWeights(int lobes) : lobes_(lobes), steps_(lobes == 2 ? 200 : 100) {
    const auto sinc = [](Doubles x) { return x == 0 ? 1 : sin(M_PI * x) / (M_PI * x); };
    for (int i = 0; i <= lobes * steps_; i += 8) {
      const Doubles x = (i + numbered<Doubles>()) / steps_, value = sinc(x) * sinc(x / lobes);
      const Doubles rounded = lobes == 2 ? value : __builtin_elementwise_roundeven(value * 1e8) / 1e8;
      store(samples_ + i, to<float>(rounded), firstLanes(lobes * steps_ + 1 - i));
    }
  }
  // Two weights a lobe, which add up to 1.
  void operator()(double fraction, float* w) const {
    const float before = float(1 - lobes_) - float(fraction);
    float sum = 0;
    for (int k = 0; k < 2 * lobes_; k++) sum += w[k] = at(before + float(k));
    for (int k = 0; k < 2 * lobes_; k++) w[k] *= 1 / sum;
  }

 private:
  float at(float x) const {
    x = std::fabs(x);
    if (!(x < float(lobes_))) return 0;
    const float steps = float(steps_);
    const int i = int(x * steps);
    return std::fma(samples_[i + 1] - samples_[i], std::fma(x, steps, -float(i)), samples_[i]);
  }

  int lobes_, steps_;
  float samples_[402] = {};  // x * steps may round up to the last step
};

}  // namespace olmi

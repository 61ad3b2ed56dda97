// The Lanczos kernel with three lobes. Its weights are tabled for hundredths of a pixel and lie on straight lines
// between them.
#pragma once

#include <cmath>
#include <cstdlib>

#include "core/control.h"
#include "core/interpolate.h"

namespace olmi {

inline double sinc(double x) { return x == 0 ? 1 : std::sin(M_PI * x) / (M_PI * x); }

struct LanczosKernel {
  static constexpr int taps = 6;
  // For each hundredth of a pixel the weights of the taps, and what they change up to the next.
  struct Table {
    alignas(64) float weight[101][8] = {}, slope[101][8] = {};
    Table() {
      const ControlScope nearest(0, roundingField);  // the first caller's mode is not that of all others
      const auto at = [](int i) { return i % 100 || !i ? float(sinc(i / 100.) * sinc(i / 300.)) : 0; };
      for (int j = 0; j <= 100; j++)
        for (int k = 0; k < taps; k++) {
          const int place = k < 3 ? 100 * (2 - k) + j : 100 * (k - 2) - j, next = std::abs(place + (k < 3 ? 1 : -1));
          weight[j][k] = at(place), slope[j][k] = (next > 300 ? 0 : at(next)) - at(place);
        }
    }
  };
  const Table& table;

  // One row of the table has what a pixel needs.
  void weights(Floats f, Floats* w) const {
    const Floats hundredths = f * 100;
    const auto j = clamp(to<int32_t>(hundredths), 0, 100);
    alignas(64) int32_t row[16];
    alignas(64) float rest[16];
    store(row, j), store(rest, hundredths - to<float>(j));
    Floats columns[8], sum = 0;
#pragma unroll
    for (int k = 0; k < 8; k++) {
      const auto rows = [&](const float(&of)[101][8]) {
        return __builtin_bit_cast(Floats, Halves<Floats>{load<8>(of[row[2 * k]]), load<8>(of[row[2 * k + 1]])});
      };
      columns[k] = fma(loadRepeated<8>(rest + 2 * k), rows(table.slope), rows(table.weight));
    }
    rowsToColumns<1>(columns);
#pragma unroll
    for (int k = 0; k < taps; k++) sum += columns[k];
#pragma unroll
    for (int k = 0; k < taps; k++) w[k] = columns[k] / sum;
  }
};

}  // namespace olmi

// Most lengths go through the Fourier transform of a real vector in another order, whose spectrum is then turned; the
// shortest are sums of cosines.
#include "frequency/dct_vectors.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "core/control.h"
#include "fourier/butterfly.h"

namespace olmi::dct {

using namespace fourier;

namespace {

// cos(2 pi i / 4n) for a whole turn, for every short length n.
struct Waves {
  float at[2 * longestShort * (longestShort + 1)] = {};
  static constexpr int first(int n) { return 2 * n * (n - 1); }
  constexpr Waves() {
    for (int n = 1; n <= longestShort; n++)
      for (int i = 0; i < 4 * n; i++) at[first(n) + i] = float(cosine(i, 4 * n));
  }
};
constexpr Waves waves;

int64_t half(const Axis& axis) { return (axis.length + 1) / 2; }

// In the order 0, 2, 4 ... 5, 3, 1 a vector has a spectrum whose real and imaginary parts at k, turned by an angle, are
// the coefficients k and length - k.
void part(int64_t pairs, const float* __restrict x, float* __restrict low, float* __restrict high) {
  for (int64_t i = 0; i < pairs; i++) low[i] = x[2 * i], high[-i] = x[2 * i + 1];
}
void toSpectrumOrder(int64_t n, const float* x, float* v) {
  part(n / 2, x, v, v + n - 1);
  if (n % 2) v[n / 2] = x[n - 1];
}
void fromSpectrumOrder(int64_t n, const float* __restrict v, float* __restrict x) {
  for (int64_t i = 0; i < n / 2; i++) x[2 * i] = v[i], x[2 * i + 1] = v[n - 1 - i];
  if (n % 2) x[n - 1] = v[n / 2];
}

// From a spectrum to the coefficients, which go to both ends of a vector: these don't overlap.
void turnPairs(int64_t half, const float* __restrict v, const float* c, const float* s, float* __restrict low,
               float* __restrict high) {
  for (int64_t k = 1; k < half; k++) {
    const float re = v[2 * k - 1], im = v[2 * k];
    low[k] = c[k] * re + s[k] * im;
    high[-k] = s[k] * re - c[k] * im;
  }
}
void turn(const Axis& axis, const float* v, float* x) {
  const int64_t n = axis.length;
  x[0] = v[0] * axis.turns[0];
  turnPairs(half(axis), v, axis.turns, axis.turns + half(axis), x, x + n);
  if (n % 2 == 0) x[n / 2] = v[n - 1] * axis.turns[0];
}
void turnBack(const Axis& axis, const float* __restrict x, float* __restrict v) {
  const int64_t n = axis.length;
  const float *c = axis.turns, *s = c + half(axis);
  v[0] = x[0] * c[0];
  for (int64_t k = 1; k < half(axis); k++) {
    const float a = x[k], b = x[n - k];
    v[2 * k - 1] = c[k] * a + s[k] * b;
    v[2 * k] = s[k] * a - c[k] * b;
  }
  if (n % 2 == 0) v[n - 1] = x[n / 2] * c[0];
}

}  // namespace

// The two halves of a vector share their cosines, up to the sign of the odd ones.
void transformShort(int n, Direction direction, Floats* x) {
  const float* wave = waves.at + Waves::first(n);
  const float mean = float(1 / std::sqrt(double(n))), others = float(std::sqrt(2 / double(n)));
  const int half = (n + 1) / 2;
  const auto next = [n](int turn, int step) { return turn + step < 4 * n ? turn + step : turn + step - 4 * n; };
  Floats part[2][(longestShort + 1) / 2];
  if (direction == Forward) {
    for (int i = 0; i < half; i++) {
      const Floats a = x[i], b = x[n - 1 - i];
      part[0][i] = 2 * i + 1 == n ? a : a + b;
      part[1][i] = a - b;
    }
    for (int k = 0; k < n; k++) {
      Floats sum = -0.0f;  // which changes nothing: the only term of a single sample may be -0
      for (int i = 0, turn = k; i < half; i++, turn = next(turn, 2 * k)) sum = fma(part[k % 2][i], wave[turn], sum);
      x[k] = sum * (k ? others : mean);
    }
  } else {
    for (int k = 0; k < n; k++) x[k] *= k ? others : mean;
    for (int i = 0; i < half; i++) {
      Floats sum[2] = {-0.0f, -0.0f};
      for (int k = 0, turn = 0; k < n; k++, turn = next(turn, 2 * i + 1))
        sum[k % 2] = fma(x[k], wave[turn], sum[k % 2]);
      part[0][i] = sum[0], part[1][i] = sum[1];
    }
    for (int i = 0; i < half; i++) x[n - 1 - i] = part[0][i] - part[1][i], x[i] = part[0][i] + part[1][i];
  }
}

Axis makeAxis(int n, Direction direction, int64_t bytes, Parts& plan, char* scratch) {
  Axis axis{n};
  if (isShort(n)) return axis;
  const int64_t count = half(axis), rest = bytes - roundUp(8 * count);
  const auto turns = plan.take<float>(2 * count);
  const double scale = std::sqrt(2 / double(n)) / (direction == Forward ? 1 : 2);
  for (int64_t k = 0; k < count; k++)
    turns[k] = float(scale * cosine(k, 4LL * n)), turns[count + k] = float(scale * sine(k, 4LL * n));
  turns[0] = float(1 / std::sqrt(double(n)));
  axis.turns = turns;
  axis.plan = build(plan.take<char>(rest), rest, n, FftNoDiv, true, scratch);
  return axis;
}

bool isTogether(const Axis& axis) {
  return !isShort(axis.length) && axis.length <= longestTogether && takesSixteen(*axis.plan) && roundsToNearest();
}

void transformTogether(const Axis& axis, Direction direction, Lanes lanes, Image<const float> src, Image<float> dst,
                       float* work) {
  const int64_t n = axis.length, half = n / 2;
  const float *const c = axis.turns, *const s = c + half;
  alignas(64) float vectors[16 * longestTogether];
  const auto get = [&](int64_t i) { return load<16>(vectors + 16 * i); };
  const auto set = [&](int64_t i, Floats v) { store(vectors + 16 * i, v); };
  const auto read = [=](int64_t i) { return load<16>(src.row(i), lanes); };
  const auto write = [=](int64_t i, Floats v) { store(dst.row(i), v, lanes); };
  if (direction == Forward) {
    for (int64_t i = 0; i < half; i++) set(i, read(2 * i)), set(n - 1 - i, read(2 * i + 1));
    transformSixteenReals(*axis.plan, Forward, vectors, work);
    write(0, get(0) * c[0]), write(half, get(1) * c[0]);
    for (int64_t k = 1; k < half; k++) {
      const Floats re = get(2 * k), im = get(2 * k + 1);
      write(k, c[k] * re + s[k] * im), write(n - k, s[k] * re - c[k] * im);
    }
  } else {
    set(0, read(0) * c[0]), set(1, read(half) * c[0]);
    for (int64_t k = 1; k < half; k++) {
      const Floats a = read(k), b = read(n - k);
      set(2 * k, c[k] * a + s[k] * b), set(2 * k + 1, s[k] * a - c[k] * b);
    }
    transformSixteenReals(*axis.plan, Inverse, vectors, work);
    for (int64_t i = 0; i < half; i++) write(2 * i, get(i)), write(2 * i + 1, get(n - 1 - i));
  }
}

Workspace::Workspace(const Axis& axis, std::span<char> buffer) : axis_(axis) {
  Parts parts(buffer.data(), 1, int64_t(buffer.size()));
  fourier_ = parts.take<char>(workBytes(*axis.plan));
  ordered_ = parts.take<float>(roundUp(axis.length, 16));
  waiting_ = parts.rest<float>();
  room_ = parts.bytesLeft();
}

// From one waiting vector to the next. Where there is room, they take different lines of the nearest cache.
int64_t Workspace::distance(int64_t vectors) const {
  return std::min(roundDown(room_ / vectors, 16), roundUp(4LL * axis_.length) + 64);
}

Image<float> Workspace::waiting(int64_t vectors) const {
  assert(hasRoomFor(vectors));
  return {waiting_, distance(vectors)};
}

void Workspace::transform(Direction direction, const float* src, float* dst) const {
  if (direction == Forward) {
    toSpectrumOrder(axis_.length, src, ordered_);
    realToSpectrum(*axis_.plan, Packed, ordered_, ordered_, fourier_);
    turn(axis_, ordered_, dst);
  } else {
    turnBack(axis_, src, ordered_);
    spectrumToReal(*axis_.plan, Packed, ordered_, ordered_, fourier_);
    fromSpectrumOrder(axis_.length, ordered_, dst);
  }
}

}  // namespace olmi::dct

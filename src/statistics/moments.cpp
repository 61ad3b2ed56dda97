// Spatial moments, and the central, normalised and Hu moments that follow from them.
#include <olmi/statistics.h>

#include <algorithm>
#include <cmath>

#include "core/control.h"
#include "core/exports.h"
#include "statistics/power_sums.h"

// moments[channel][m + 4 * n] is the sum of x^m * y^n * value.
struct MomentAccumulator {
  int32_t tag, hint, channels;
  // There is no place for a fourth channel. Slots with m + n above 3 stay 0 and can't be asked
  // for.
  double moments[3][16];
};

namespace olmi {
namespace {

// Written by olmiMomentInit_64f; computing and querying both refuse a state without it.
constexpr int32_t stateTag = 33;

// Within a row y is constant, so the row adds s[m] * y^n to each moment. With s[1] = 10 in row 2,
// m[5] grows by 20 and m[9] by 40. Where fma is used and where the product is rounded first
// affects the last bits, so the mixture has to stay.
void addRow(double (&m)[16], const double (&s)[4], double y) {
  for (int p = 0; p < 4; p++) m[p] += s[p];
  m[4] = std::fma(s[0], y, m[4]);
  m[5] = std::fma(s[1], y, m[5]);
  m[6] += s[2] * y;
  m[8] = std::fma(s[0] * y, y, m[8]);
  m[9] = std::fma(s[1] * y, y, m[9]);
  m[12] += s[0] * y * y * y;
}

template <int C, class T>
StatusCode moments(const T* src, int step, RoiSizeL roi, MomentAccumulator* state) {
  if (!src || !state) return ErrNullPointer;
  if (state->tag != stateTag) return ErrPlanMismatch;
  // The step has to hold all C channels, alpha included: 100 pixels of four floats need 1600
  // bytes. Up to here the state is unchanged, so a failed call keeps earlier results.
  if (StatusCode error =
          firstError(steps(step), size(roi), rowsFit(step, roi.width * C * int64_t(sizeof(T)), ErrStepTooSmall)))
    return error;
  const NoTraps<T> noTraps;  // alpha may hold anything
  const int channels = std::min(C, 3);
  state->channels = channels;
  // Each call starts afresh; moments of several images don't add up in one state.
  std::fill_n(state->moments[0], 3 * 16, 0.0);
  constexpr int together = powers::rowsAtOnce;
  for (int64_t y = 0; y < roi.height; y += together) {
    const int count = int(std::min<int64_t>(together, roi.height - y));
    const T* rows[together];
    // sumRows works in fixed groups and may read rows beyond count, so the last row fills the
    // remaining places. For a height of 10 the second round gets rows 8 and 9, then row 9 six more
    // times.
    for (int r = 0; r < together; r++) rows[r] = Image{src, step}.row(y + std::min(r, count - 1));
    powers::RowSums sums[together];
    powers::sumRows<C>(rows, count, roi.width, sums);
    // Only real rows are added, not the repeated ones, and from top to bottom, since the order of
    // additions shows in the last bits.
    for (int r = 0; r < count; r++)
      for (int c = 0; c < channels; c++) addRow(state->moments[c], sums[r][c], double(y + r));
  }
  return Ok;
}

StatusCode query(const MomentAccumulator* state, const void* result, int m, int n, int channel) {
  if (!state || !result) return ErrNullPointer;
  if (state->tag != stateTag) return ErrPlanMismatch;
  // Orders may add up to 3 at most: m = 2 allows n up to 1. The switches in shifted() and
  // central() rely on this.
  if (m < 0 || n < 0 || m > 3 || n > 3 - m) return ErrSize;
  // After initialisation channels is -1, so every channel is refused until moments have been
  // computed.
  return channel < 0 || channel >= state->channels ? ErrChannel : Ok;
}

// Guards the divisions and negative powers. The sign doesn't matter, and NaN counts as zero
// because the comparison fails.
StatusCode nonZero(double m00) { return std::abs(m00) > 0x1p-52 ? Ok : ErrZeroMoment; }

// The formulas from here on keep to their order of operations: it decides the last bits of the results.
double normalizing(double m00, int m, int n) { return std::pow(m00, (m + n + 2) * -0.5); }

// Expands the sum of (x + X)^m * (y + Y)^n * value into the stored moments, so the image isn't
// read again. With M00 = 4, M10 = 6 and X = 10 the first moment in x becomes 46.
double shifted(const double (&M)[16], int m, int n, PixelPoint offset) {
  using std::fma;
  const double X = offset.x, Y = offset.y, X2 = X * X, Y2 = Y * Y;
  const double M00 = M[0], M10 = M[1], M20 = M[2], M30 = M[3], M01 = M[4], M11 = M[5], M21 = M[6], M02 = M[8],
               M12 = M[9], M03 = M[12];
  switch (m + 4 * n) {
    case 0:
      return M00;
    case 1:
      return fma(M00, X, M10);
    case 2:
      return fma(fma(M00, X, M10), X, fma(M10, X, M20));
    case 3:
      return fma(fma(fma(M10, X, M20), 3, X2 * M00), X, M30);
    case 4:
      return fma(M00, Y, M01);
    case 5:
      return fma(fma(M00, Y, M01), X, fma(M10, Y, M11));
    case 6:
      return fma(fma(X2, M00, fma(2 * X, M10, M20)), Y, fma(X2, M01, fma(2 * X, M11, M21)));
    case 8:
      return fma(fma(M00, Y, M01), Y, fma(M01, Y, M02));
    case 9:
      return fma(fma(fma(M00, X, M10), Y, 2 * X * M01), Y, fma(2 * Y, M11, fma(M02, X, M12)));
    // Given the limit on the orders, only m = 0, n = 3 arrives here.
    default:
      return fma(fma(fma(M01, Y, M02), 3, Y2 * M00), Y, M03);
  }
}

// Moments about the centre of mass; M00 must have passed nonZero(). Two samples of value 1 in
// columns 2 and 4 give M00 = 2, M10 = 6 and M20 = 20, so x is 3 and the second moment 20 - 18 = 2.
double central(const double (&M)[16], int m, int n) {
  using std::fma;
  const double M00 = M[0], M10 = M[1], M20 = M[2], M30 = M[3], M01 = M[4], M11 = M[5], M21 = M[6], M02 = M[8],
               M12 = M[9], M03 = M[12];
  const double r = 1 / M00, x = M10 * r, y = r * M01;  // the centre
  switch (m + 4 * n) {
    case 0:
      return M00;
    case 2:
      return fma(-M10, x, M20);
    case 3:
      return fma(fma(-3, M20, 2 * x * M10), x, M30);
    case 5:
      return fma(-M01, x, M11);
    case 6:
      return fma(2 * x, fma(M01, x, -M11), -fma(M20, y, -M21));
    case 8:
      return fma(-M01, y, M02);
    case 9:
      return fma(2 * y, fma(M10, y, -M11), -fma(M02, x, -M12));
    case 12:
      return fma(fma(-3, M02, 2 * y * M01), y, M03);
    // The first-order moments about the centre vanish by definition; returning 0 avoids a rounding
    // residue.
    default:
      return 0;
  }
}

void huInvariants(const double (&M)[16], double* hu) {
  using std::fma;
  // The factor depends only on m + n, so one serves all moments of order 2 and the other all of
  // order 3. For M00 = 4 they are 1/16 and 1/32.
  const double P2 = normalizing(M[0], 1, 1), P25 = normalizing(M[0], 3, 0);
  const double n20 = P2 * central(M, 2, 0), n02 = P2 * central(M, 0, 2), n11 = P2 * central(M, 1, 1),
               n30 = P25 * central(M, 3, 0), n21 = P25 * central(M, 2, 1), n12 = P25 * central(M, 1, 2),
               n03 = P25 * central(M, 0, 3);
  // Sums and differences that several invariants share.
  const double D = n20 - n02, A = fma(-3, n12, n30), B = fma(n21, 3, -n03), R = n30 + n12, T = n21 + n03;
  const double E = fma(R, 3 * R, -(T * T)), F = fma(R, R, -(T * (3 * T)));
  hu[0] = n20 + n02;
  hu[1] = fma(4 * n11, n11, D * D);
  hu[2] = fma(A, A, B * B);
  hu[3] = fma(R, R, T * T);
  hu[4] = fma(A * R, F, B * T * E);
  hu[5] = fma(R, fma(R, D, 4 * n11 * T), -(D * (T * T)));
  // The only one of the seven that changes its sign when the image is mirrored.
  hu[6] = fma(B, F * R, -(T * E * A));
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define MOMENTS(L, type, T)                                                                                     \
  StatusCode olmiMoments64f_##type##_##L##R(const T* src, int srcStep, RoiSize roi, MomentAccumulator* state) { \
    return moments<L.channels>(src, srcStep, wide(roi), state);                                                 \
  }
EXPORT_C1_C3_AC4(MOMENTS, 8u, uint8_t)
EXPORT_C1_C3_AC4(MOMENTS, 16u, uint16_t)
EXPORT_C1_C3_AC4(MOMENTS, 32f, float)

StatusCode olmiMomentGetStateSize_64f(int /*hint*/, int* size) {
  // The size is the same for every hint, since the state is one plain struct.
  if (!size) return ErrNullPointer;
  *size = sizeof(MomentAccumulator);
  return Ok;
}

StatusCode olmiMomentInit_64f(MomentAccumulator* state, int hint) {
  if (!state) return ErrNullPointer;
  state->tag = stateTag;
  state->hint = hint;
  // The sums themselves are left unset; this value keeps them from being read before they are
  // computed.
  state->channels = -1;
  return Ok;
}

StatusCode olmiGetSpatialMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel,
                                    PixelPoint roiOffset, double* value) {
  // No test for a zero moment is needed, as shifting doesn't divide.
  if (StatusCode error = query(state, value, mOrd, nOrd, channel)) return error;
  *value = shifted(state->moments[channel], mOrd, nOrd, roiOffset);
  return Ok;
}

StatusCode olmiGetCentralMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel, double* value) {
  if (StatusCode error = query(state, value, mOrd, nOrd, channel)) return error;
  if (StatusCode error = nonZero(state->moments[channel][0])) return error;
  *value = central(state->moments[channel], mOrd, nOrd);
  return Ok;
}

StatusCode olmiGetNormalizedSpatialMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel,
                                              PixelPoint roiOffset, double* value) {
  if (StatusCode error = query(state, value, mOrd, nOrd, channel)) return error;
  // Only valid after query() has checked the channel, which is the index here.
  const double(&m)[16] = state->moments[channel];
  if (StatusCode error = nonZero(m[0])) return error;
  *value = shifted(m, mOrd, nOrd, roiOffset) * normalizing(m[0], mOrd, nOrd);
  return Ok;
}

StatusCode olmiGetNormalizedCentralMoment_64f(const MomentAccumulator* state, int mOrd, int nOrd, int channel,
                                              double* value) {
  // This call makes all the checks, those of the pointers and of M00 included, so the state may be
  // read below. It leaves the central moment in value, to be scaled in place.
  if (StatusCode error = olmiGetCentralMoment_64f(state, mOrd, nOrd, channel, value)) return error;
  *value *= normalizing(state->moments[channel][0], mOrd, nOrd);
  return Ok;
}

StatusCode olmiGetHuMoments_64f(const MomentAccumulator* state, int channel, double* hu) {
  // Orders 0, 0 always pass, which leaves the checks of pointers, tag and channel. The caller's
  // array needs room for seven values.
  if (StatusCode error = query(state, hu, 0, 0, channel)) return error;
  if (StatusCode error = nonZero(state->moments[channel][0])) return error;
  huInvariants(state->moments[channel], hu);
  return Ok;
}

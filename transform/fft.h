// Fourier transforms of vectors of any length, for the families that work in the frequency domain. The transforms of
// images stand in fourier.cpp.
#pragma once

#include <olmi/types.h>

#include "core/vec.h"

namespace olmi::fourier {

// What the size queries report, in bytes. Each block has 64 more than it needs, to begin at a cache line, or is 0.
struct Sizes {
  int64_t plan = 0, init = 0, work = 0;
};

// The sizes for a vector of 2^order or `length` points, complex or real.
StatusCode sizesOfOrder(int order, int flag, bool real, Sizes* sizes);
StatusCode sizesOfLength(int64_t length, int flag, bool real, Sizes* sizes);

struct Plan;

// Builds a plan in `block`, which begins at a cache line and holds the reported bytes less those 64. `scratch` is the
// reported initialisation block, or null where none is needed.
const Plan* build(char* block, int64_t bytes, int64_t length, int flag, bool real, char* scratch);

// Calls may pass one vector as source and destination. `work` begins at a cache line.
enum Direction { Forward, Inverse };
void transform(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work);

// Spectra of real vectors. Packed: R0, R1, I1, R2, I2 ..., and R(n/2) at the end where n is even. EndsFirst, for even
// n: R0, R(n/2), R1, I1, R2, I2 ... Odd lengths take 8 bytes a point of `work` in addition to what is reported.
enum Spectrum { Packed, EndsFirst };
void realToSpectrum(const Plan& plan, Spectrum order, const float* src, float* dst, char* work);
void spectrumToReal(const Plan& plan, Spectrum order, const float* src, float* dst, char* work);

// dst = a * b, and data *= factor. A factor of 0 clears whatever was there.
void multiply(const Complex32f* a, const Complex32f* b, Complex32f* dst, int64_t n);
void scale(float factor, float* data, int64_t n);

// The part of the work block that transforms of real vectors use; what lies behind it is free.
int64_t workBytes(const Plan& plan);

// Up to 8 columns of an image. A row holds their real and imaginary parts within 16 floats, in any order.
struct Columns {
  char* first;
  int64_t step;        // bytes from row to row
  Vec<int, 16> order;  // the place in a row of each column's real part, then of the imaginary parts
  Vec<int, 16> back;   // and the way back
  Lanes read, written;

  // With real and imaginary parts exchanged.
  Columns exchanged() const;
};

// The transforms of 8 columns at once. `work` holds 64 bytes a row beside the bytes that are reported for a column.
void transformColumns(const Plan& plan, Direction direction, const Columns& src, const Columns& dst, char* work);

}  // namespace olmi::fourier

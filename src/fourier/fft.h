// Fourier transforms of vectors of any length, for the families that work in the frequency domain.
//
// A transform of n = r * s points is made of smaller ones: r transforms of s points, each of which takes every r-th
// point, and then s transforms of r points, one from each result. In between, number k of result j is turned by the
// factor exp(-2 pi i j k / n). That is a step, and r its radix. The transforms of s points are made in the same way,
// until what is left of n is a radix itself. These files build that, from the bottom up:
//
//   butterfly.h       transforms of a few points, all in registers
//   points.h          points between registers and memory
//   plan.h            plans: which steps a length takes, with which factors; plan.cpp makes them
//   fft.cpp           all steps, for complex vectors and for the rows and columns of complex images
//   real.cpp          real vectors, seen as half as many complex points, and their spectra
//   fourier.cpp       the functions for images: rows first, then columns; small.h and large.h are faster for some
//
// Beside them, plan_sizes.cpp says how much memory callers give, which is independent of what plans need; channels.h
// parts pixels into vectors.
#pragma once

#include "core/image.h"

namespace olmi::fourier {

// ---- plans

// The sizes that queries report, in bytes. Each block has 64 more than it needs, to begin at a cache line, or is 0.
struct Sizes {
  int64_t plan = 0, init = 0, work = 0;
};

// The sizes for a vector of 2^order or of `length` points, complex or real.
StatusCode sizesOfOrder(int order, int flag, bool real, Sizes* sizes);
StatusCode sizesOfLength(int64_t length, int flag, bool real, Sizes* sizes);

// Builds a plan in `block`, which begins at a cache line and holds the reported bytes less those 64. `scratch` is the
// initialisation block, or null where none is reported. Any plan serves vectors by themselves, rows and columns; it is
// fastest for what it was made for.
struct Plan;
enum Use { ForVectors, ForRows, ForColumns };
const Plan* build(char* block, int64_t bytes, int64_t length, int flag, bool real, char* scratch, Use use = ForVectors);

// ---- vectors: the same one may be source and destination, and `work` begins at a cache line

enum Direction { Forward, Inverse };
void transformVector(const Plan& plan, Direction direction, const Complex32f* src, Complex32f* dst, char* work);

// Real vectors and their spectra: packed as R0, R1, I1, R2, I2 ..., with R(n/2) at the end where n is even, or, for
// even n only, R0, R(n/2), R1, I1, R2, I2 ...
enum Spectrum { Packed, EndsFirst };
void realToSpectrum(const Plan& plan, Spectrum order, const float* src, float* dst, char* work);
void spectrumToReal(const Plan& plan, Spectrum order, const float* src, float* dst, char* work);

// 16 vectors at once, with the same results while the processor rounds to nearest. Each has a lane of its own: in
// `points` stand the real parts of the first point of all, then their imaginary ones, then the second point. `work` has
// as much room. For real vectors in place, to and from EndsFirst. That takes a plan that `takesSixteen`.
bool takesSixteen(const Plan& plan);
void transformSixteen(const Plan& plan, Direction direction, float* points, float* work);
void transformSixteenReals(const Plan& plan, Direction direction, float* x, float* work);

// How much of `work` transforms of real vectors use; the rest is free. Odd lengths use 8 bytes a point more than
// reported.
int64_t workBytes(const Plan& plan);

// dst = a * b, and data *= factor. A factor of 0 clears whatever was there.
void multiply(const Complex32f* a, const Complex32f* b, Complex32f* dst, int64_t n);
void scale(float factor, float* data, int64_t n);

// ---- rows and columns of images

// All rows of a complex image.
void transformRows(const Plan& plan, Direction direction, int64_t height, Image<const Complex32f> src,
                   Image<Complex32f> dst, char* work);

// All rows of an image of real numbers, in place, to or from packed spectra.
void transformReals(const Plan& plan, Direction direction, int64_t height, Image<float> image, char* work);

// Where 8 complex numbers stand in 16 floats: first all real parts, then all imaginary ones, each next to those of the
// same pixel. `apart` and `together` are the orders to part and to join them; [Inverse] exchanges the parts.
struct Arrangement {
  alignas(64) int apart[2][16] = {}, together[2][16] = {};
  int bytes;  // of the whole pixels in 16 floats

  constexpr explicit Arrangement(int channels) : bytes(16 / (2 * channels) * 2 * channels * 4) {
    for (int i = 0, lane = 0; i + 2 * channels <= 16; i += 2 * channels)
      for (int c = i; c < i + channels; c++, lane++)
        for (int swap : {0, 8}) {
          apart[swap / 8][lane ^ swap] = c, apart[swap / 8][lane + 8 ^ swap] = c + channels;
          together[swap / 8][c] = lane ^ swap, together[swap / 8][c + channels] = lane + 8 ^ swap;
        }
  }
};

// Up to 8 columns of complex numbers, those whose floats are chosen in `lanes`: `together`, which takes the same time
// for any number of them, or each by itself, which is faster for one or two. The last bits may differ. `work` holds 64
// bytes a row beside the bytes that are reported for one column. Where groupsAtOnce() is 2, the lanes from 16 on choose
// from the pixels behind these.
int groupsAtOnce(const Plan& plan);
void transformColumnGroup(const Plan& plan, Direction direction, const Arrangement& arrangement, Lanes lanes,
                          bool together, Image<const float> src, Image<float> dst, char* work);

// ---- real images seen as complex ones

// A plan for real vectors of even length sees them as half as many complex points, unless they are short, and
// `transformVector` takes it as a plan for these. So an image of one channel can be transformed as a complex one:
// splitImage turns that one's spectrum into the packed spectrum of the real image, or back. `work` holds 8 bytes a row.
bool isHalved(const Plan& plan);
void splitImage(const Plan& plan, Direction direction, int64_t height, Image<const float> src, Image<float> dst,
                char* work);

// Convolves two such images of at least 64 pixels a row, both transformed as complex ones. No splitImage is needed:
// the result is `image` transformed in the same way.
void convolveHalved(const Plan& plan, int64_t height, Image<const float> other, Image<float> image);

// Both with a whole image's plan, from olmiFFTInit_R_32f: the transform as a complex image, in place, and the
// convolution. Columns of the result from `width` on may be left undone.
void transformHalved(const FftPlan* plan, Direction direction, int64_t width, Image<float> image, uint8_t* buffer);
void convolveHalved(const FftPlan* plan, Image<const float> other, Image<float> image);

}  // namespace olmi::fourier

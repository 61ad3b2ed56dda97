// Fourier transforms of small images.
#pragma once

#include "fourier/fft.h"

namespace olmi::fourier {

// Images that need no memory to work in, with the plans of their rows and columns: complex ones, and real ones of one
// channel to and from their packed spectra.
bool isSmall(int64_t width, int64_t height);
void transformSmall(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                    Image<Complex32f> dst);
void smallToSpectrum(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst);
void smallToReal(const Plan& rows, const Plan& columns, Image<const float> src, Image<float> dst);

}  // namespace olmi::fourier

// Fourier transforms of large images with long columns.
#pragma once

#include "transform/fft.h"

namespace olmi::fourier {

bool isTall(int64_t width, int64_t height);
void transformTall(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                   Image<Complex32f> dst, char* work);

}  // namespace olmi::fourier

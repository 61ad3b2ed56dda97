// Fourier transforms of large images of powers of two.
#pragma once

#include "fourier/fft.h"

namespace olmi::fourier {

// Complex images whose columns are transformed all at once, with the plans of their rows and columns.
bool isLarge(int64_t width, int64_t height);
void transformLarge(const Plan& rows, const Plan& columns, Direction direction, Image<const Complex32f> src,
                    Image<Complex32f> dst, char* work);

}  // namespace olmi::fourier

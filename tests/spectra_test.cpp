/*
 * Tests functions on spectra of real images, which are stored packed: half of such a spectrum is
 * the conjugate of the other half, so w x h floats hold it. The helper whole works out a number of
 * the full spectrum from the packed form, and the tests for conversion, products, length and angle
 * use it as their reference. Results are compared by element or within a tolerance, over sizes
 * that cover single rows, single columns and both parities. The last tests cover infinities, NaN,
 * signed zeros and the order of argument checks.
 */
#include <olmi/frequency.h>

#include <cfenv>
#include <complex>

#include "tests/support.h"

namespace olmi::test {
namespace {

using Number = std::complex<float>;

// Number (x, y) of the whole spectrum whose packed form a channel of the image holds: first from what stands there,
// then as the conjugate of what is opposite.
Number whole(const TestImage<float>& packed, int x, int y, int channel) {
  const int w = packed.width, h = packed.height;
  const auto at = [&](int x, int y) { return packed.at(x * packed.channels + channel, y); };
  const bool end = x == 0 || 2 * x == w;
  // The right half, and the lower half of the columns 0 and w / 2, aren't stored, so they come
  // from the opposite number. This recurses once at most: 2 * x > w turns into a column strictly
  // between 0 and w / 2, and 2 * y > h in an end column into a row above the middle. The
  // remainders keep column 0 and row 0 opposite themselves.
  if (2 * x > w || (end && 2 * y > h)) return std::conj(whole(packed, (w - x) % w, (h - y) % h, channel));
  // Inner columns store the real and imaginary parts side by side: with w = 5, number 1 takes the
  // columns 1 and 2, and number 2 the columns 3 and 4.
  if (!end) return {at(2 * x - 1, y), at(2 * x, y)};
  // Column w / 2 exists only for even widths and stands in the last packed column.
  const int column = x ? w - 1 : 0;
  // These numbers are their own conjugates, hence real, and take one float, in the first or last
  // row. The others in an end column take two rows: with h = 5, number 1 has the rows 1 and 2.
  if (y == 0 || 2 * y == h) return at(column, y ? h - 1 : 0);
  return {at(column, 2 * y - 1), at(column, 2 * y)};
}

// Odd and even sizes differ in whether a middle column or row exists, which changes the packed
// layout. A width or height of 1 leaves just the end cases.
const RoiSize sizes[] = {{1, 1}, {2, 1}, {1, 5}, {2, 2}, {3, 6}, {4, 4}, {5, 4}, {4, 3}, {37, 9}, {70, 6}, {211, 2}};

TEST(Spectra, BetweenPackedAndWhole) {
  for (RoiSize size : sizes) {
    SCOPED_TRACE(testing::Message() << size.width << " x " << size.height);
    TestImage<float> packed(size.width, size.height, 1), back(size.width, size.height, 1);
    TestImage<float> spectrum(size.width, size.height, 2, 8);
    ASSERT_EQ(Ok, olmiPackToCplxExtend_32f32fc_C1R(packed.pixels, size, packed.step, (Complex32f*)spectrum.pixels,
                                                   spectrum.step));
    expectImage(spectrum, [&](int x, int y) {
      const Number z = whole(packed, x / 2, y, 0);
      return x % 2 ? z.imag() : z.real();
    });
    // Packing picks stored floats out again without arithmetic, so the round trip has to be exact.
    ASSERT_EQ(Ok, olmiCplxExtendToPack_32fc32f_C1R((Complex32f*)spectrum.pixels, spectrum.step, size, back.pixels,
                                                   back.step));
    expectImage(back, [&](int x, int y) { return packed.at(x, y); });

    // These spectra are arbitrary numbers without the symmetry, so the test also shows which half
    // packing reads: the left one, and the upper part of the end columns.
    TestImage<float> colours(size.width, size.height, 3), spectra(size.width, size.height, 6, 8);
    ASSERT_EQ(Ok, olmiCplxExtendToPack_32fc32f_C3R((Complex32f*)spectra.pixels, spectra.step, size, colours.pixels,
                                                   colours.step));
    colours.expectGapsUntouched();
    for (int y = 0; y < size.height; y++)
      for (int x = 0; 2 * x <= size.width; x++)
        for (int c = 0; c < 3; c++) {
          const bool end = x == 0 || 2 * x == size.width;
          if (end && 2 * y > size.height) continue;
          const Number z = whole(colours, x, y, c);
          ASSERT_EQ(spectra.at(6 * x + 2 * c, y), z.real());
          // Where an end column meets row 0 or row h / 2, the packed form has no place for an
          // imaginary part, and the one in the source is dropped.
          if (!end || (y && 2 * y < size.height)) ASSERT_EQ(spectra.at(6 * x + 2 * c + 1, y), z.imag());
        }
  }
}

using OutOfPlace = StatusCode (*)(const float*, int, const float*, int, float*, int, RoiSize);
using InPlace = StatusCode (*)(const float*, int, float*, int, RoiSize);

TEST(Spectra, Products) {
  const struct {
    int channels, colours;
    bool conjugates;
    OutOfPlace f;
    InPlace inPlace;
  } forms[] = {{1, 1, false, olmiMulPack_32f_C1R, olmiMulPack_32f_C1IR},
               {3, 3, false, olmiMulPack_32f_C3R, olmiMulPack_32f_C3IR},
               {4, 4, false, olmiMulPack_32f_C4R, olmiMulPack_32f_C4IR},
               {4, 3, false, olmiMulPack_32f_AC4R, olmiMulPack_32f_AC4IR},
               {1, 1, true, olmiMulPackConj_32f_C1R, olmiMulPackConj_32f_C1IR},
               {3, 3, true, olmiMulPackConj_32f_C3R, olmiMulPackConj_32f_C3IR},
               {4, 4, true, olmiMulPackConj_32f_C4R, olmiMulPackConj_32f_C4IR},
               {4, 3, true, olmiMulPackConj_32f_AC4R, olmiMulPackConj_32f_AC4IR}};
  for (const auto& form : forms)
    for (RoiSize size : sizes) {
      SCOPED_TRACE(testing::Message() << size.width << " x " << size.height << " x " << form.channels
                                      << (form.conjugates ? " with the conjugate" : ""));
      TestImage<float> a(size.width, size.height, form.channels), b(size.width, size.height, form.channels, 4),
          dst(size.width, size.height, form.channels, 12);
      ASSERT_EQ(Ok, form.f(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, size));
      dst.expectGapsUntouched();
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++)
          for (int c = 0; c < form.channels; c++) {
            // True just for the AC4 forms, where channel 3 of 4 isn't a colour and must keep what
            // the destination held. In the other forms c stays below colours.
            if (c == form.colours) {
              ASSERT_EQ(dst.was(4 * x + 3, y), dst.at(4 * x + 3, y)) << "alpha";
              continue;
            }
            const Number other = whole(b, x, y, c), got = whole(dst, x, y, c);
            const Number want = whole(a, x, y, c) * (form.conjugates ? std::conj(other) : other);
            ASSERT_NEAR(0, std::abs(want - got), 0.05) << x << ", " << y << ", " << c;
          }
      // Either source may be the destination, and the second one is in place.
      const auto result = [&](int x, int y) { return x % form.channels < form.colours ? dst.at(x, y) : b.was(x, y); };
      // A copy takes the place of the first source, because a is needed unchanged for the in-place
      // call below.
      TestImage<float> first(size.width, size.height, form.channels);
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width * form.channels; x++) first.set(x, y, a.at(x, y));
      ASSERT_EQ(Ok, form.f(first.pixels, first.step, b.pixels, b.step, first.pixels, first.step, size));
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width * form.channels; x++)
          if (x % form.channels < form.colours) ASSERT_EQ(dst.at(x, y), first.at(x, y));
      // The destination b is the second factor, the one that is conjugated, so its values must be
      // read before they are replaced. The result has to equal the out-of-place one exactly.
      ASSERT_EQ(Ok, form.inPlace(a.pixels, a.step, b.pixels, b.step, size));
      expectImage(b, result);
    }
}

TEST(Spectra, ProductsLetNoAlphaTrap) {
  // Squaring an alpha of 1e30 would overflow a float, and with the traps enabled below that would
  // end the process. Passing thus shows that alpha isn't even multiplied.
  std::vector<float> a(4 * 21, 1e30f), dst(4 * 21, 7);
  for (int i = 0; i < 4 * 21; i++)
    if (i % 4 < 3) a[i] = 2;
  feenableexcept(FE_OVERFLOW | FE_INVALID);
  const StatusCode status = olmiMulPack_32f_AC4R(a.data(), 336, a.data(), 336, dst.data(), 336, {21, 1});
  // Traps go off before the expectations, so that a failure is reported in the normal way.
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, status);
  // In one row of 21 pixels the first number is real: 2 * 2 = 4. The next is 2 + 2i, whose square
  // is 8i, so pixel 1 holds 0 and pixel 2 holds 8. Element 11 is an alpha, still 7.
  EXPECT_TRUE(dst[0] == 4 && dst[4] == 0 && dst[8] == 8 && dst[11] == 7);
}

TEST(Spectra, LengthAndAngle) {
  for (RoiSize size : sizes)
    for (int channels : {1, 3}) {
      SCOPED_TRACE(testing::Message() << size.width << " x " << size.height << " x " << channels);
      const int w = size.width, h = size.height;
      TestImage<float> numbers(w, h, 2 * channels), packed(w, h, channels), length(w, h, channels),
          angle(w, h, channels);
      // Shared by the complex and the packed sources: number tells which complex value belongs to
      // an element of length and angle, which are overwritten between the two uses.
      const auto expect = [&](auto number) {
        length.expectGapsUntouched(), angle.expectGapsUntouched();
        for (int y = 0; y < h; y++)
          for (int x = 0; x < w * channels; x++) {
            const Number z = number(x, y);
            ASSERT_NEAR(std::abs(z), length.at(x, y), 1e-4) << x << ", " << y;
            ASSERT_NEAR(std::arg(z), angle.at(x, y), 1e-6) << x << ", " << y;
          }
      };
      const auto complex = (const Complex32f*)numbers.pixels;
      ASSERT_EQ(Ok, (channels == 1 ? olmiMagnitude_32fc32f_C1R : olmiMagnitude_32fc32f_C3R)(
                        complex, numbers.step, length.pixels, length.step, size));
      ASSERT_EQ(Ok, (channels == 1 ? olmiPhase_32fc32f_C1R : olmiPhase_32fc32f_C3R)(complex, numbers.step, angle.pixels,
                                                                                    angle.step, size));
      expect([&](int x, int y) { return Number(numbers.at(2 * x, y), numbers.at(2 * x + 1, y)); });

      TestImage<float> back(w, h, 2 * channels, 8);
      // The function takes one step for both of its sources, so the two images must agree in
      // theirs.
      ASSERT_EQ(length.step, angle.step);
      ASSERT_EQ(Ok, (channels == 1 ? olmiPolarToCart_32fc_C1R : olmiPolarToCart_32fc_C3R)(
                        length.pixels, angle.pixels, length.step, size, (Complex32f*)back.pixels, back.step));
      back.expectGapsUntouched();
      for (int y = 0; y < h; y++)
        for (int x = 0; x < 2 * w * channels; x++) ASSERT_NEAR(numbers.at(x, y), back.at(x, y), 2e-4);

      int bytes;
      // The size depends on channels and image width, and both packed calls below work in this one
      // buffer.
      ASSERT_EQ(Ok, olmiMagnitudePackGetBufferSize_32f(channels, size, &bytes));
      std::vector<uint8_t> buffer(bytes);
      ASSERT_EQ(Ok, (channels == 1 ? olmiMagnitudePack_32f_C1R : olmiMagnitudePack_32f_C3R)(
                        packed.pixels, packed.step, length.pixels, length.step, size, buffer.data()));
      ASSERT_EQ(Ok, (channels == 1 ? olmiPhasePack_32f_C1R : olmiPhasePack_32f_C3R)(
                        packed.pixels, packed.step, angle.pixels, angle.step, size, buffer.data()));
      expect([&](int x, int y) { return whole(packed, x / channels, y, x % channels); });
    }
}

TEST(Spectra, UnusualNumbers) {
  // The third number's squares are about 9e38, beyond the largest float, so its length is expected
  // to be infinite although the true one, about 4.2e19, would fit. The last two differ in the sign
  // of zero alone, which decides between pi and -pi.
  const Complex32f numbers[] = {{0, 0}, {INFINITY, 1}, {3e19f, 3e19f}, {NAN, 0}, {-1, 0.0f}, {-1, -0.0f}};
  const float pi = float(M_PI), lengths[] = {0, INFINITY, INFINITY, NAN, 1, 1}, angles[] = {0, 0, pi / 4, NAN, pi, -pi};
  float length[6], angle[6];
  EXPECT_EQ(Ok, olmiMagnitude_32fc32f_C1R(numbers, 48, length, 24, {6, 1}));
  EXPECT_EQ(Ok, olmiPhase_32fc32f_C1R(numbers, 48, angle, 24, {6, 1}));
  for (int i = 0; i < 6; i++) {
    // NaN equals nothing, itself included, so entry 3 is recognised by being unequal to itself.
    EXPECT_TRUE(length[i] == lengths[i] || (i == 3 && length[i] != length[i])) << i;
    EXPECT_TRUE(std::abs(angle[i] - angles[i]) < 1e-6 || (i == 3 && angle[i] != angle[i])) << i;
  }
  // A stored 0 comes back as -0 on the other side, which turns the angle.
  const float packed[] = {1, -1, 0};
  uint8_t buffer[100];
  EXPECT_EQ(Ok, olmiPhasePack_32f_C1R(packed, 12, angle, 12, {3, 1}, buffer));
  // With a width of 3, number 1 is (-1, 0) from the elements 1 and 2, and number 2 is its
  // conjugate (-1, -0).
  EXPECT_TRUE(angle[0] == 0 && angle[1] == pi && angle[2] == -pi);
}

TEST(Spectra, Errors) {
  float x[8] = {};
  const auto z = (Complex32f*)x;
  uint8_t buffer[100];
  // Many calls break two rules at once to show which is checked first. Pointers come first here,
  // but then the families differ: conversions, lengths and angles check the size before the step,
  // while products report a step of 0 even for an empty size.
  EXPECT_EQ(ErrNullPointer, olmiPackToCplxExtend_32f32fc_C1R(x, {0, 1}, 4, nullptr, 8));
  EXPECT_EQ(ErrSize, olmiPackToCplxExtend_32f32fc_C1R(x, {0, 1}, 0, z, 8));
  EXPECT_EQ(ErrStep, olmiCplxExtendToPack_32fc32f_C3R(z, 8, {1, 1}, x, -4));
  EXPECT_EQ(ErrNullPointer, olmiMulPack_32f_C1R(x, 0, nullptr, 0, x, 0, {0, 0}));
  EXPECT_EQ(ErrStep, olmiMulPack_32f_C3R(x, 4, x, 4, x, 0, {0, 0}));
  EXPECT_EQ(ErrSize, olmiMulPackConj_32f_C4IR(x, 4, x, 4, {0, 1}));
  EXPECT_EQ(ErrSize, olmiMagnitude_32fc32f_C1R(z, 0, x, 0, {1, 0}));
  EXPECT_EQ(ErrStep, olmiPhase_32fc32f_C1R(z, 8, x, 0, {1, 1}));
  EXPECT_EQ(ErrNullPointer, olmiPhasePack_32f_C3R(x, 0, x, 0, {0, 0}, nullptr));
  EXPECT_EQ(ErrStep, olmiMagnitudePack_32f_C1R(x, 4, x, 0, {1, 1}, buffer));
  EXPECT_EQ(ErrNullPointer, olmiPolarToCart_32fc_C1R(x, nullptr, 0, {0, 0}, z, 0));
  EXPECT_EQ(ErrStep, olmiPolarToCart_32fc_C3R(x, x, 0, {1, 1}, z, 8));

  int bytes;
  EXPECT_EQ(ErrNullPointer, olmiPhasePackGetBufferSize_32f(2, {0, 0}, nullptr));
  EXPECT_EQ(ErrSize, olmiPhasePackGetBufferSize_32f(2, {0, 0}, &bytes));
  // The width is checked before the channels, and the height not at all: 0 and -1 are accepted
  // below.
  EXPECT_EQ(ErrNumChannels, olmiPhasePackGetBufferSize_32f(2, {10, 0}, &bytes));
  // Both sizes fit 8 bytes for each channel of a column plus 64: 80 + 64 = 144 here and 240 + 64 =
  // 304 for three channels. By that measure 1 << 28 columns need over 6e9 bytes, more than an int
  // holds, and the size comes back as 0.
  EXPECT_TRUE(olmiMagnitudePackGetBufferSize_32f(1, {10, 0}, &bytes) == Ok && bytes == 144);
  EXPECT_TRUE(olmiPhasePackGetBufferSize_32f(3, {10, -1}, &bytes) == Ok && bytes == 304);
  EXPECT_TRUE(olmiPhasePackGetBufferSize_32f(3, {1 << 28, 1}, &bytes) == ErrSizeOverflow && bytes == 0);
}

}  // namespace
}  // namespace olmi::test

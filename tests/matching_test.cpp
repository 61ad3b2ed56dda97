/*
 * Checks template matching: normalised and plain correlation, squared distance, and sums of
 * absolute differences. The first two share a Family of function pointers, whose call operators
 * pick the function by pixel type and supply a work buffer, so that the same checks run on both.
 * Expected values come from direct sums over each window, with a tolerance for correlation and
 * distance, and scaled exactly for integer differences. Further tests cover flat areas, very large
 * and non-finite pixels, floating-point traps, buffer sizes and the order of the argument checks.
 */
#include <olmi/fourier.h>
#include <olmi/matching.h>

#include <cfenv>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// ---- Correlation and squared distance

struct Family {
  // The types are taken from the correlation functions, yet distance stores its own functions here
  // too, so both sets must keep the same signatures.
  decltype(olmiCrossCorrNormGetBufferSize)* bufferSize;
  decltype(olmiCrossCorrNorm_8u_C1RSfs)* bytes;
  decltype(olmiCrossCorrNorm_8u32f_C1R)* reals8u;
  decltype(olmiCrossCorrNorm_16u32f_C1R)* reals16u;
  decltype(olmiCrossCorrNorm_32f_C1R)* reals32f;
  bool isDistance;

  // The unnamed last parameter lets checkMatches pass a factor whatever the result type. Byte
  // results go to the overload below, which does use it.
  template <class T>
  StatusCode operator()(const TestImage<T>& image, const TestImage<T>& pattern, TestImage<float>& dst, int algorithm,
                        int = 0) const {
    const auto call = [&](auto* function) {
      return function(image.pixels, image.step, image.roi(), pattern.pixels, pattern.step, pattern.roi(), dst.pixels,
                      dst.step, algorithm, buffer(image.roi(), pattern.roi(), algorithm));
    };
    if constexpr (std::is_same_v<T, uint8_t>) return call(reals8u);
    if constexpr (std::is_same_v<T, uint16_t>) return call(reals16u);
    if constexpr (std::is_same_v<T, float>) return call(reals32f);
  }
  StatusCode operator()(const TestImage<uint8_t>& image, const TestImage<uint8_t>& pattern, TestImage<uint8_t>& dst,
                        int algorithm, int factor) const {
    return bytes(image.pixels, image.step, image.roi(), pattern.pixels, pattern.step, pattern.roi(), dst.pixels,
                 dst.step, factor, algorithm, buffer(image.roi(), pattern.roi(), algorithm));
  }
  uint8_t* buffer(RoiSize image, RoiSize pattern, int algorithm) const {
    // The memory is shared by all calls and replaced each time, so a returned pointer is good only
    // until the next call of buffer().
    static std::vector<uint8_t> memory;
    int size;
    EXPECT_EQ(Ok, bufferSize(image, pattern, algorithm, &size));
    // Four bytes of 0xff read as a float are NaN, so a function that counted on a cleared buffer
    // would spoil its results.
    memory = std::vector<uint8_t>(size, 0xff);  // the sanitizer watches its end
    return memory.data();
  }
};
// The order has to follow the fields of Family, with isDistance added by hand after it.
#define FAMILY(name)                                                                                  \
  olmi##name##GetBufferSize, olmi##name##_8u_C1RSfs, olmi##name##_8u32f_C1R, olmi##name##_16u32f_C1R, \
      olmi##name##_32f_C1R
constexpr Family correlation{FAMILY(CrossCorrNorm), false}, distance{FAMILY(SqrDistanceNorm), true};

// An area of one value, one of low contrast and one of any values.
template <class T>
TestImage<T> scenery(RoiSize size) {
  TestImage<T> image(size.width, size.height, 1, 12);
  const double top = std::is_same_v<T, uint16_t> ? 65535 : 255;
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) {
      // At a width of 140, columns 0 to 46 are area 0, 47 to 93 area 1 and the rest area 2. For
      // uint16_t the flat area is 251 * 65535 / 255 = 64507.
      const int area = 3 * x / size.width, value = int(random()() % 256);
      image.set(x, y, T(top * (area == 0 ? 251 : area == 1 ? 180 + value % 8 : value) / 255));
    }
  return image;
}

template <class T, class D>
void checkMatches(const Family& family, int norm, int shape, RoiSize size, RoiSize patternSize, int factor = 0) {
  SCOPED_TRACE(testing::Message() << (family.isDistance ? "distance " : "correlation ") << norm << ", shape " << shape
                                  << ", " << patternSize.width << " x " << patternSize.height);
  const TestImage<T> image = scenery<T>(size);
  TestImage<T> pattern(patternSize.width, patternSize.height, 1, 8);
  // The pattern is cut from the middle of the image, so one window matches it exactly.
  const int left = (size.width - pattern.width) / 2, top = (size.height - pattern.height) / 2;
  for (int y = 0; y < pattern.height; y++)
    for (int x = 0; x < pattern.width; x++) pattern.set(x, y, image.at(left + x, top + y));
  // An image 10 wide and a pattern 3 wide give 12 results for the full shape, 10 for the same and
  // 8 for the valid one.
  const int more = shape == ShapeFull ? 1 : shape == ShapeSame ? 0 : -1;
  // The anchor is the pattern element that lies on image pixel (x, y) for result (x, y). In the
  // full shape it is the last one, so the first result overlaps the image in a single pixel.
  const PixelPoint anchor = shape == ShapeFull   ? PixelPoint{pattern.width - 1, pattern.height - 1}
                            : shape == ShapeSame ? PixelPoint{pattern.width / 2, pattern.height / 2}
                                                 : PixelPoint{0, 0};
  TestImage<D> dst(size.width + more * (pattern.width - 1), size.height + more * (pattern.height - 1), 1);
  ASSERT_EQ(Ok, family(image, pattern, dst, norm + shape, factor));

  // A positive factor divides by a power of two and a negative one multiplies: 18 divides by
  // 262144, -7 multiplies by 128.
  const double n = double(pattern.width) * pattern.height, scale = std::exp2(-factor);
  // The tolerance grows with the length that a window of the brightest pixels would have, not with
  // the result, because large terms may cancel out in a small result.
  const double longest = std::sqrt(n) * (std::is_same_v<T, uint16_t> ? 65535 : 255), error = 1e-6 * longest;
  double mean = 0;
  for (int i = 0; i < pattern.height; i++)
    for (int j = 0; j < pattern.width; j++) mean += pattern.at(j, i) / n;
  expectImage(dst, [&](int x, int y) {
    const auto under = [&](int j, int i) {
      const int column = x + j - anchor.x, row = y + i - anchor.y;
      // Pixels beyond the image count as 0. They still belong to the window, so its mean is taken
      // over all n places.
      return column < 0 || column >= size.width || row < 0 || row >= size.height ? 0 : double(image.at(column, row));
    };
    double sum = 0, ab = 0, aa = 0, bb = 0, difference = 0;
    const bool zeroMean = norm == CorrNormZeroMean;
    for (int i = 0; zeroMean && i < pattern.height; i++)
      for (int j = 0; j < pattern.width; j++) sum += under(j, i);
    for (int i = 0; i < pattern.height; i++)
      for (int j = 0; j < pattern.width; j++) {
        const double a = under(j, i) - (zeroMean ? sum / n : 0), b = pattern.at(j, i) - (zeroMean ? mean : 0);
        ab += a * b, aa += a * a, bb += b * b, difference += (a - b) * (a - b);
      }
    double want = family.isDistance ? difference : ab, slack = error * (family.isDistance ? longest : std::sqrt(bb));
    if (norm != CorrNormNone) {
      // The pattern's length is kept from falling below 2^-23, so a dark pattern doesn't lead to a
      // division by zero.
      const double lengths = std::sqrt(aa) * std::max(std::sqrt(bb), 0x1p-23);
      const bool nothing = aa < 1e-9 * n;  // no more than the rounding of the means
      // For an empty window the correlation is 0, while the distance is divided by 2^-23 in place
      // of the lengths. Dividing by scale cancels the multiplication further down, so the factor
      // has no effect on this value.
      if (nothing) want = family.isDistance ? want * 0x1p23 / scale : 0;
      if (nothing) slack = family.isDistance ? slack * 0x1p23 : 0;
      if (!nothing) want /= lengths, slack /= lengths;
    }
    want *= scale, slack *= scale;
    const D got = dst.at(x, y);
    // Bytes saturate, and rounding to a whole number may move them by up to a half.
    if constexpr (std::is_same_v<D, uint8_t>) want = std::clamp(want, 0.0, 255.0), slack += 0.5;
    return std::fabs(got - want) <= slack + 1e-6 * std::fabs(want) ? got : D(want);
  });
}

template <class T, class D>
void checkForms(int factorOfProducts = 0, int factorOfShares = 0) {
  // Among the pairs are a single pixel, a pattern as large as its image, and patterns of one pixel
  // or one row, where windows and edges shrink to their limits.
  const RoiSize sizes[][2] = {{{1, 1}, {1, 1}},   {{9, 7}, {9, 7}},    {{140, 21}, {5, 4}},  {{10, 10}, {3, 3}},
                              {{70, 41}, {1, 1}}, {{61, 50}, {18, 3}}, {{35, 29}, {19, 17}}, {{200, 3}, {40, 1}}};
  for (const auto& [image, pattern] : sizes)
    for (int shape : {ShapeFull, ShapeValid, ShapeSame}) {
      checkMatches<T, D>(correlation, CorrNormNone, shape, image, pattern, factorOfProducts);
      checkMatches<T, D>(correlation, CorrNormScaled, shape, image, pattern, factorOfShares);
      checkMatches<T, D>(correlation, CorrNormZeroMean, shape, image, pattern, factorOfShares);
      checkMatches<T, D>(distance, CorrNormNone, shape, image, pattern, factorOfProducts);
      // Distance is not run with CorrNormZeroMean, which its functions reject, as ChecksInOrder
      // shows.
      checkMatches<T, D>(distance, CorrNormScaled, shape, image, pattern, factorOfShares);
    }
}

TEST(Matching, ComparesEveryWindow) {
  // The factors bring the results into the range of a byte. The largest pattern has 19 * 17 = 323
  // pixels, so its products add up to at most 323 * 255 * 255, which is about 80 after division by
  // 2^18; a perfect normalised match of 1 becomes 128.
  checkForms<uint8_t, uint8_t>(18, -7);
  checkForms<uint8_t, float>();
  checkForms<uint16_t, float>();
  checkForms<float, float>();
}

// Nothing that isn't there is found: over one value and in the dark, beside large values.
TEST(Matching, FlatAreasAreNoMatch) {
  TestImage<float> image(90, 40, 1, 4), pattern(12, 9, 1, 4), dst(79, 32, 1);
  // Three strips: dark up to column 29, a flat 0.3 up to 59, then values from 10000.
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width; x++) image.set(x, y, x < 30 ? 0 : x < 60 ? 0.3f : 1e4f + float(random()() % 1000));
  for (int norm : {CorrNormScaled, CorrNormZeroMean}) {
    // A window is 12 wide, so those starting at columns 0 to 18 see only the dark strip and those
    // at 30 to 48 only the flat one. The flat strip has to give 0 just for the zero-mean form; the
    // scaled form may well match it.
    ASSERT_EQ(Ok, correlation(image, pattern, dst, ShapeValid + norm));
    for (int y = 0; y < dst.height; y++)
      for (int x = 0; x < (norm == CorrNormScaled ? 19 : 49); x++)
        if (x < 19 || x >= 30) ASSERT_EQ(0, dst.at(x, y)) << x << ", " << y;
  }
  // A template of one value is found nowhere.
  for (int y = 0; y < pattern.height; y++)
    for (int x = 0; x < pattern.width; x++) pattern.set(x, y, 0.7f);
  ASSERT_EQ(Ok, correlation(image, pattern, dst, ShapeValid + CorrNormZeroMean));
  expectImage(dst, [](int, int) { return 0.0f; });
}

// Neither large values nor an infinite one somewhere below make the windows of the first row look dark.
TEST(Matching, LargeValuesHideNothing) {
  TestImage<float> image(60, 24, 1, 4), pattern(5, 4, 1, 4), dst(56, 21, 1);
  const auto row = [&] {
    EXPECT_EQ(Ok, correlation(image, pattern, dst, ShapeValid + CorrNormScaled));
    return std::vector<float>(dst.pixels, dst.pixels + dst.width);
  };
  const std::vector<float> want = row();
  // Windows of the first result row cover image rows 0 to 3, so none of them contains this pixel
  // in row 20.
  image.set(50, 20, INFINITY);
  const std::vector<float> besideInfinity = row();
  // Starting from was() also removes the infinity. A common factor cancels in a normalised
  // correlation, so the results should stay the same.
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width; x++) image.set(x, y, image.was(x, y) * 1e16f);
  const std::vector<float> large = row();
  for (int x = 0; x < dst.width; x++) {
    EXPECT_NEAR(want[x], besideInfinity[x], 1e-5);
    EXPECT_NEAR(want[x], large[x], 1e-5);
  }
}

// Marks for missing pixels have no effect on windows without them, even where a transform brings them together.
TEST(Matching, MarksStayInTheirWindows) {
  TestImage<float> image(300, 60, 1, 4), clean(300, 60, 1, 4), dst(300, 60, 1, 4);
  for (const RoiSize size : {RoiSize{5, 4}, {20, 17}})
    for (const auto& [family, norm] : {std::pair{correlation, +CorrNormScaled},
                                       {correlation, +CorrNormZeroMean},
                                       {distance, +CorrNormNone},
                                       {distance, +CorrNormScaled}}) {
      TestImage<float> pattern(size.width, size.height, 1, 4);
      // The pattern comes from columns 200 onwards, so its exact match lies clear of the mark at
      // column 170.
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++) pattern.set(x, y, image.was(200 + x, 20 + y));
      ASSERT_EQ(Ok, family(image, pattern, clean, ShapeSame + norm));
      for (const float mark : {NAN, INFINITY, 1e20f}) {
        image.set(170, 20, mark);
        ASSERT_EQ(Ok, family(image, pattern, dst, ShapeSame + norm));
        // The pixel is put back before the next mark, so that each one is tried alone.
        image.set(170, 20, image.was(170, 20));
        // A window reaches at most half its size from its centre. For the width of 5, results in
        // columns 168 to 172 may therefore see the mark; beyond that in either direction they must
        // equal the clean ones.
        for (int y = 0; y < dst.height; y++)
          for (int x = 0; x < dst.width; x++)
            if (std::abs(x - 170) > size.width / 2 || std::abs(y - 20) > size.height / 2)
              ASSERT_NEAR(clean.at(x, y), dst.at(x, y), norm == CorrNormNone ? 10 : 1e-3)  // of 1e7
                  << mark << " in " << size.width << " x " << size.height << " at " << x << ", " << y;
      }
    }
}

// A caller may have divisions by zero trapped in its own code.
TEST(Matching, DoesntTrap) {
  const TestImage<uint8_t> image(20, 20, 1), pattern(3, 3, 1);
  TestImage<float> dst(18, 18, 1);
  feclearexcept(FE_ALL_EXCEPT);
  // From here an invalid operation or a division by zero raises a signal and would end the test
  // program. Trapping is switched off again before the status is checked, so that only the library
  // call runs under it.
  feenableexcept(FE_INVALID | FE_DIVBYZERO);
  const StatusCode status = correlation(image, pattern, dst, ShapeValid + CorrNormScaled);
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, status);
}

TEST(Matching, ChecksInOrder) {
  uint8_t image[100] = {}, pattern[9] = {}, buffer[1];
  float dst[100];
  const auto call = [&](uint8_t* tpl, RoiSize size, int step, int algorithm, uint8_t* memory, const Family& family) {
    return family.reals8u(image, 10, {10, 10}, tpl, 3, size, dst, step, algorithm, memory);
  };
  for (const Family& family : {correlation, distance}) {
    // Each call mends the fault reported before and keeps those that rank lower: null images, the
    // size, the step, the buffer and last the algorithm.
    EXPECT_EQ(ErrNullPointer, call(nullptr, {0, 3}, 0, -1, nullptr, family));
    EXPECT_EQ(ErrSize, call(pattern, {0, 3}, 0, -1, nullptr, family));
    EXPECT_EQ(ErrSize, call(pattern, {3, 11}, 0, -1, nullptr, family));
    EXPECT_EQ(ErrStep, call(pattern, {3, 3}, 0, -1, nullptr, family));
    EXPECT_EQ(ErrNullPointer, call(pattern, {3, 3}, 40, -1, nullptr, family));
    int size = 7;
    for (int algorithm : {3, 0x300, 0x30000}) {
      EXPECT_EQ(ErrAlgorithmType, call(pattern, {3, 3}, 40, algorithm, buffer, family));
      EXPECT_EQ(ErrAlgorithmType, family.bufferSize({10, 10}, {3, 3}, algorithm, &size));
    }
    EXPECT_EQ(ErrSize, family.bufferSize({10, 10}, {11, 3}, 3, &size));
    EXPECT_EQ(ErrNullPointer, family.bufferSize({10, 10}, {11, 3}, 3, nullptr));
    // None of the failed calls has written the size.
    EXPECT_EQ(7, size);
    EXPECT_EQ(Ok, family.bufferSize({10, 10}, {3, 3}, 1 << 24, &size));
    // Buffers beyond 32 bits, and tiles without a transform.
    const int large = 1 << 30;
    for (RoiSize pattern : {RoiSize{9000, 9000}, {large, large}}) {
      // Any negative status will do here, but unlike the failures above these set the size to 0.
      EXPECT_GT(0, family.bufferSize({large, large}, pattern, ShapeFull, &size));
      EXPECT_EQ(0, size);
    }
  }
  EXPECT_EQ(ErrAlgorithmType, call(pattern, {3, 3}, 40, CorrNormZeroMean, buffer, distance));
}

// Callers may have stored the sizes.
TEST(Matching, ReportsItsBuffer) {
  int fft[3], size;
  const auto expect = [&](int orderX, int orderY, int quotients, RoiSize image, RoiSize pattern, int algorithm) {
    ASSERT_EQ(Ok, olmiFFTGetSize_R_32f(orderX, orderY, FftDivInvByN, 0, fft, fft + 1, fft + 2));
    ASSERT_EQ(Ok, olmiCrossCorrNormGetBufferSize(image, pattern, algorithm, &size));
    // Addition binds tighter than &, so this rounds up to a multiple of 64. Orders 6 and 5 give 4
    // * 2^11 = 8192 bytes, which already is one.
    const int tile = (4 << (orderX + orderY)) + 63 & ~63;
    EXPECT_EQ(fft[0] + fft[1] + fft[2] + (4 * quotients + 63 & ~63) + 2 * tile + 64, size);
  };
  expect(6, 5, 0, {100, 80}, {10, 6}, ShapeValid);
  // A 10 x 6 pattern fits into a 64 x 32 tile at 64 - 10 + 1 = 55 by 32 - 6 + 1 = 27 places. One
  // float for each takes 5940 bytes, rounded up to 5952. In the next call 12 is the full result's
  // size, 10 + 3 - 1.
  expect(6, 5, 55 * 27, {100, 80}, {10, 6}, ShapeValid + CorrNormScaled);
  expect(4, 4, 12 * 12, {10, 10}, {3, 3}, ShapeFull + CorrNormZeroMean);
  expect(5, 5, 23 * 23, {10, 10}, {10, 10}, ShapeValid + CorrNormZeroMean);  // one place: the image's own size, doubled
}

// ---- Sums of absolute differences

template <class T, class D>
StatusCode sad(const TestImage<T>& image, const TestImage<T>& pattern, D* dst, int step, int factor) {
  // The trailing arguments carry the factor for the integer functions; the float function has none
  // and is called without it.
  const auto call = [&](auto* function, auto... more) {
    return function(image.pixels, image.step, image.roi(), pattern.pixels, pattern.step, pattern.roi(), dst, step,
                    ShapeValid, more...);
  };
  if constexpr (std::is_same_v<T, uint8_t>) return call(olmiSAD_8u32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, uint16_t>) return call(olmiSAD_16u32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, int16_t>) return call(olmiSAD_16s32s_C1RSfs, factor);
  if constexpr (std::is_same_v<T, float>) return call(olmiSAD_32f_C1R);
}

template <class T, class D>
void checkSad() {
  for (RoiSize size : {RoiSize{1, 1}, {4, 1}, {3, 5}, {19, 14}, {33, 2}})
    for (int width : widths)
      for (int factor : {0, 1, 6, 31, 32}) {
        // The image exceeds the pattern by width - 1 columns and one row, which leaves exactly
        // width by 2 results.
        TestImage<T> image(width + size.width - 1, size.height + 1, 1, 4), pattern(size.width, size.height, 1, 8);
        TestImage<D> dst(width, 2, 1);
        ASSERT_EQ(Ok, sad(image, pattern, dst.pixels, dst.step, factor));
        expectImage(dst, [&](int x, int y) {
          // Integer sums are kept in 64 bits, so only the final scaling can clamp them. The factor
          // is taken modulo 32 there: 32 must act like 0.
          std::conditional_t<std::is_same_v<T, float>, float, int64_t> sum = 0;
          for (int i = 0; i < size.height; i++)
            for (int j = 0; j < size.width; j++) sum += std::abs(image.at(x + j, y + i) - pattern.at(j, i));
          if constexpr (std::is_same_v<T, float>)
            return sum;
          else
            return scaledExactly<D>(sum, factor % 32);
        });
      }
}

TEST(SAD, AddsUpDifferences) {
  checkSad<uint8_t, int32_t>();
  checkSad<uint16_t, int32_t>();
  checkSad<int16_t, int32_t>();
  checkSad<float, float>();
}

TEST(SAD, SumsPass32Bits) {
  const RoiSize size{300, 300};
  TestImage<int16_t> image(size.width, size.height, 1, 4), pattern(size.width, size.height, 1, 4);
  // Each pair differs by 65535, the most that int16_t allows, and 90000 of them add up to
  // 5898150000.
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) image.set(x, y, 32767), pattern.set(x, y, -32768);
  int32_t sum;
  ASSERT_EQ(Ok, sad(image, pattern, &sum, 4, 0));
  EXPECT_EQ(std::numeric_limits<int32_t>::max(), sum);
  // Divided by 4 the sum is 1474537500, which fits. It comes out right only if the full sum is
  // scaled before it is clamped.
  ASSERT_EQ(Ok, sad(image, pattern, &sum, 4, 2));
  EXPECT_EQ(int64_t(300) * 300 * 65535 / 4, sum);
}

TEST(SAD, ChecksInOrder) {
  // Rows are 16 elements or 32 bytes apart, but only 10 pixels or 20 bytes of each belong to the
  // image. The alignment is for the results written into it as int32_t below.
  alignas(4) uint16_t image[10 * 16] = {}, pattern[81] = {};
  int32_t dst[8 * 8];
  const auto call = [&](uint16_t* tpl, int step, RoiSize size, int algorithm, int32_t* result, int resultStep,
                        int factor) {
    return olmiSAD_16u32s_C1RSfs(image, step, {10, 10}, tpl, 6, size, result, resultStep, algorithm, factor);
  };
  EXPECT_EQ(ErrNullPointer, call(nullptr, 31, {3, 3}, ShapeValid, dst, 32, 0));
  // A step of 31 bytes is no multiple of the pixel size, and 30 in the next call none of a
  // result's 4 bytes. Both are reported before the empty pattern.
  EXPECT_EQ(ErrStep, call(pattern, 31, {0, 3}, ShapeValid, dst, 32, 0));
  EXPECT_EQ(ErrStep, call(pattern, 32, {0, 3}, ShapeValid, dst, 30, 0));
  EXPECT_EQ(ErrSize, call(pattern, 32, {0, 3}, ShapeSame, dst, 32, 0));
  EXPECT_EQ(ErrSize, call(pattern, 32, {3, 11}, ShapeSame, dst, 32, 0));
  // The factor of -1 is wrong as well, but is reported only once the algorithm is accepted.
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {3, 3}, ShapeValid + AlgDirect, dst, 32, -1));
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {3, 3}, ShapeValid + (1 << 24), dst, 32, -1));
  EXPECT_EQ(ErrBadArg, call(pattern, 32, {3, 3}, ShapeValid, dst, 32, -1));
  // Results in the middle of the image, and between its rows: there are 12 bytes without pixels.
  int32_t* const inImage = reinterpret_cast<int32_t*>(image);
  // The offset leads to row 4, byte 12. Two results take bytes 12 to 19, which are still pixels.
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {9, 9}, ShapeValid, inImage + 4 * 8 + 3, 32, 0));
  // Three results from byte 24 on run to byte 35 and so touch the first pixels of the next row.
  EXPECT_EQ(ErrNotSupported, call(pattern, 32, {8, 9}, ShapeValid, inImage + 4 * 8 + 6, 32, 0));
  // Two results fill bytes 20 to 27, all between the pixels of two rows, so nothing overlaps.
  EXPECT_EQ(Ok, call(pattern, 32, {9, 9}, ShapeValid, inImage + 4 * 8 + 5, 32, 0));

  int size = 7;
  EXPECT_EQ(ErrDataType, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType32s, 2, ShapeValid, &size));
  EXPECT_EQ(ErrNotSupported, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 2, ShapeValid, &size));
  EXPECT_EQ(ErrNotSupported, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 1, ShapeSame, &size));
  EXPECT_EQ(7, size);
  // A supported request succeeds with a size of 0, while the failed ones before it left the 7 in
  // place.
  EXPECT_EQ(Ok, olmiSADGetBufferSize({9, 9}, {3, 3}, DataType8u, 1, ShapeValid, &size));
  EXPECT_EQ(0, size);
}

}  // namespace olmi::test

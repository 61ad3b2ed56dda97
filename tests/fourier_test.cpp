/*
 * Checks the Fourier transforms of images, by powers of two and of other sizes, against a slow
 * transform in double precision. Tables of forms hide the differences between the two families and
 * their pixel layouts behind one set of function pointers, so testImage can run the same course
 * for any of them: plan, forward, inverse, then both in place. A plan must be built for the size
 * and flag before any transform uses it, and the work block goes along with it. Later tests cover
 * addresses, traps, block sizes, the order of error checks and the engine's internal functions.
 */
#include <olmi/fourier.h>

#include <algorithm>
#include <bit>
#include <cfenv>
#include <climits>
#include <cmath>
#include <complex>

#include "fourier/fft.h"
#include "tests/support.h"

namespace olmi::test {
namespace {

using Number = std::complex<double>;
using Numbers = std::vector<Number>;

// The transform by its definition, in double; a length with factors goes through transforms of its parts.
Numbers transformed(const Numbers& x, int sign) {
  // p becomes the smallest prime factor of n, or n itself if there is none: 3 for 15, 7 for 7, 1
  // for 1. With p equal to n the sum below is the plain definition and the recursion ends.
  size_t n = x.size(), p = 2;
  while (p * p <= n && n % p) p++;
  if (p * p > n) p = n;
  std::vector<Numbers> parts(p < n ? p : 0);
  for (size_t j = 0; j < parts.size(); j++) {
    // Part j takes every p-th value from j on, so 15 values become 3 parts of 5.
    for (size_t i = j; i < n; i += p) parts[j].push_back(x[i]);
    parts[j] = transformed(parts[j], sign);
  }
  Numbers roots(n), result(n);
  for (size_t k = 0; k < n; k++) roots[k] = std::polar(1.0, sign * 2 * M_PI * double(k) / double(n));
  for (size_t k = 0; k < n; k++)
    for (size_t j = 0, turn = 0; j < p; j++, turn = (turn + k) % n) {
      Number a = p < n ? parts[j][k % (n / p)] : x[j], b = roots[turn];
      // Written out, the product avoids the extra treatment of NaN that std::complex
      // multiplication may bring.
      result[k] += Number(a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real());
    }
  return result;
}

// A complex image stored row by row. It's filled with pixels, and transform replaces them by their
// spectrum, rows first and then columns, after which packed can be asked for values.
struct Spectrum {
  int width, height;
  Numbers values;
  Number& at(int x, int y) { return values[size_t(y) * width + x]; }

  void transform(int sign) {
    for (int y = 0; y < height; y++) {
      auto row = transformed({&at(0, y), &at(0, y) + width}, sign);
      std::copy(row.begin(), row.end(), &at(0, y));
    }
    for (int x = 0; x < width; x++) {
      Numbers column;
      for (int y = 0; y < height; y++) column.push_back(at(x, y));
      column = transformed(column, sign);
      for (int y = 0; y < height; y++) at(x, y) = column[y];
    }
  }

  // What the packed spectrum of a real image holds at (x, y).
  double packed(int x, int y) {
    // The spectrum of a real row is symmetric, so half of it is kept, and the numbers without an
    // imaginary part need one float. These are column 0 and, for an even width, the middle one:
    // with width 8, x = 7 holds column 4, while x = 3 and x = 4 hold the real and imaginary parts
    // of column 2.
    bool ends = x == 0 || (width % 2 == 0 && x == width - 1);
    // The two end columns are spectra of real columns themselves, so they are packed downwards in
    // the same way: y = 0 is the real part of row 0, y = 1 and y = 2 are the real and imaginary
    // parts of row 1.
    int row = ends ? (y + 1) / 2 : y;
    bool imaginary = ends ? y > 0 && y % 2 == 0 : x % 2 == 0;
    Number value = at((x + 1) / 2, row);
    return imaginary ? value.imag() : value.real();
  }
};

// One way to transform images, with the plans of either family.
struct Form {
  const char* name;
  bool real;
  // They differ where alpha is left alone: AC4 has 4 floats and 3 colours. A complex pixel counts
  // as 2 of both.
  int floats, colours;  // in a pixel
  // Resizes both blocks and fills the plan. The work block needs no contents, just its size.
  StatusCode (*plan)(RoiSize size, int flag, std::vector<uint8_t>* plan, std::vector<uint8_t>* work);
  // Pixels are passed as void pointers so that complex and real functions fit the same members;
  // the lambdas behind them cast to the true type.
  StatusCode (*forward)(const void*, int, void*, int, const std::vector<uint8_t>&, std::vector<uint8_t>&);
  StatusCode (*inverse)(const void*, int, void*, int, const std::vector<uint8_t>&, std::vector<uint8_t>&);
  StatusCode (*forwardInPlace)(void*, int, const std::vector<uint8_t>&, std::vector<uint8_t>&);
  StatusCode (*inverseInPlace)(void*, int, const std::vector<uint8_t>&, std::vector<uint8_t>&);
};

// Blocks have exactly the reported sizes.
#define PLAN(family, type, ...)                                                                           \
  [](RoiSize size, int flag, std::vector<uint8_t>* plan, std::vector<uint8_t>* work) {                    \
    int planSize, initSize, workSize;                                                                     \
    if (auto error = olmi##family##GetSize_##type(__VA_ARGS__, flag, 0, &planSize, &initSize, &workSize)) \
      return error;                                                                                       \
    std::vector<uint8_t> init(initSize);                                                                  \
    plan->resize(planSize), work->resize(workSize);                                                       \
    return olmi##family##Init_##type(__VA_ARGS__, flag, 0, (family##Record*)plan->data(),                 \
                                     initSize ? init.data() : nullptr);                                   \
  }
// The lambdas capture nothing, which is what lets them turn into the plain function pointers of
// Form.
#define STEP(f, T, Plan)                                                                                           \
  [](const void* s, int sStep, void* d, int dStep, const std::vector<uint8_t>& plan, std::vector<uint8_t>& work) { \
    return f##R((const T*)s, sStep, (T*)d, dStep, (const Plan*)plan.data(), work.data());                          \
  }
#define STEP_IN_PLACE(f, T, Plan)                                                       \
  [](void* d, int step, const std::vector<uint8_t>& plan, std::vector<uint8_t>& work) { \
    return f##IR((T*)d, step, (const Plan*)plan.data(), work.data());                   \
  }
// The order has to be that of the last four members of Form. As the signatures agree in pairs,
// swapping forward and inverse would still compile.
#define STEPS(fwd, inv, T, Plan) \
  STEP(fwd, T, Plan), STEP(inv, T, Plan), STEP_IN_PLACE(fwd, T, Plan), STEP_IN_PLACE(inv, T, Plan)
// Gives five entries: complex, C1, C3, C4 and AC4. Tests pick forms by these positions, so index 1
// must stay the real image of one channel. The trailing arguments are pasted into the lambda of
// PLAN, where size is its parameter.
#define FORMS(family, ...)                                                                                           \
  {#family " complex",                                                                                               \
   false,                                                                                                            \
   2,                                                                                                                \
   2,                                                                                                                \
   PLAN(family, C_32fc, __VA_ARGS__),                                                                                \
   STEPS(olmi##family##Fwd_CToC_32fc_C1, olmi##family##Inv_CToC_32fc_C1, Complex32f, family##Record)},               \
      REAL(family, C1, 1, 1, __VA_ARGS__), REAL(family, C3, 3, 3, __VA_ARGS__), REAL(family, C4, 4, 4, __VA_ARGS__), \
      REAL(family, AC4, 4, 3, __VA_ARGS__)
#define REAL(family, L, floats, colours, ...)                                                              \
  {                                                                                                        \
#family " real " #L, true, floats, colours, PLAN(family, R_32f, __VA_ARGS__),                          \
        STEPS(olmi##family##Fwd_RToPack_32f_##L, olmi##family##Inv_PackToR_32f_##L, float, family##Record) \
  }

using FFTRecord = FftPlan;
using DFTRecord = DftPlan;
// Valid for powers of two, where the number of trailing zero bits is the logarithm: 64 gives 6.
int order(int length) { return std::countr_zero(unsigned(length)); }

const Form fftForms[] = {FORMS(FFT, order(size.width), order(size.height))};
const Form dftForms[] = {FORMS(DFT, size)};

// Forward against the definition, back again, and both in place.
void testImage(const Form& form, RoiSize size, int flag) {
  SCOPED_TRACE(testing::Message() << form.name << ", " << size.width << " x " << size.height << ", flag " << flag);
  std::vector<uint8_t> plan, work;
  ASSERT_EQ(Ok, form.plan(size, flag, &plan, &work));
  const double n = double(size.width) * size.height;
  // The factors the flag puts on the forward and the inverse transform, in this order. For 4 x 4
  // pixels and FftDivBySqrtN both are 1/4.
  const double scale[] = {flag == FftDivFwdByN    ? 1 / n
                          : flag == FftDivBySqrtN ? 1 / std::sqrt(n)
                                                  : 1,
                          flag == FftDivInvByN    ? 1 / n
                          : flag == FftDivBySqrtN ? 1 / std::sqrt(n)
                                                  : 1};

  TestImage<float> image(size.width, size.height, form.floats), result(size.width, size.height, form.floats, 4),
      back(size.width, size.height, form.floats);
  ASSERT_EQ(Ok, form.forward(image.pixels, image.step, result.pixels, result.step, plan, work));
  // The source is needed again below, for the expected spectrum and for the comparison after the
  // way back.
  ASSERT_EQ(0, std::memcmp(image.before.data(), image.pixels, image.before.size())) << "the source changed";
  result.expectGapsUntouched();

  // Colours of a real image are independent, so each is checked as an image of its own with one
  // packed float per pixel. A complex image is a single one with two floats per pixel.
  const int numbers = form.real ? form.colours : 1, parts = form.real ? 1 : 2;
  for (int c = 0; c < numbers; c++) {
    Spectrum want{size.width, size.height, {}};
    double power = 0;
    for (int y = 0; y < size.height; y++)
      for (int x = 0; x < size.width; x++) {
        int at = x * form.floats + c;
        want.values.push_back({image.at(at, y), form.real ? 0 : image.at(at + 1, y)});
        power += std::norm(want.values.back());
      }
    want.transform(-1);
    double error = 0;
    for (int y = 0; y < size.height; y++)
      for (int x = 0; x < size.width; x++)
        for (int part = 0; part < parts; part++) {
          Number value = want.at(x, y);
          double expected = form.real ? want.packed(x, y) : part ? value.imag() : value.real();
          // The factor is divided out of the result, so the expected spectrum needs no scaling.
          error = std::max(error, std::abs(result.at(x * form.floats + c + part, y) / scale[0] - expected));
        }
    // The root of the summed squares of the input is also the root mean square of the unscaled
    // spectrum, by Parseval's theorem. The limit is therefore relative to the size of a typical
    // result, whatever the image size.
    ASSERT_LT(error, 2e-6 * std::sqrt(power)) << "channel " << c;
  }

  ASSERT_EQ(Ok, form.inverse(result.pixels, result.step, back.pixels, back.step, plan, work));
  back.expectGapsUntouched();
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width * form.floats; x++)
      if (x % form.floats < form.colours)
        ASSERT_NEAR(image.at(x, y), back.at(x, y) / (n * scale[0] * scale[1]), 1e-3) << x << ", " << y;
      else
        ASSERT_EQ(back.was(x, y), back.at(x, y)) << "alpha";

  // This overwrites the image, so it can't come before the comparisons above. The results must
  // equal those of the separate destination exactly, and alpha must still be what it was at first.
  ASSERT_EQ(Ok, form.forwardInPlace(image.pixels, image.step, plan, work));
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width * form.floats; x++)
      ASSERT_EQ(x % form.floats < form.colours ? result.at(x, y) : image.was(x, y), image.at(x, y));
  // The image now holds the forward result, so the way back in place has the same input as the
  // earlier inverse and must give the same floats.
  ASSERT_EQ(Ok, form.inverseInPlace(image.pixels, image.step, plan, work));
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width * form.floats; x++)
      ASSERT_EQ(x % form.floats < form.colours ? back.at(x, y) : image.was(x, y), image.at(x, y));
  image.expectGapsUntouched();
}

}  // namespace

TEST(Fourier, ImagesOfPowersOfTwo) {
  const int flags[] = {FftDivFwdByN, FftDivInvByN, FftDivBySqrtN, FftNoDiv};
  // The counter runs on from form to form. As there are 14 sizes and 4 flags, a size gets another
  // flag in the next form: 1 x 1 has flags[0] first and flags[2] then.
  int i = 0;
  for (const Form& form : fftForms)
    for (RoiSize size : {RoiSize{1, 1},
                         {2, 1},
                         {1, 2},
                         {2, 2},
                         {4, 4},
                         {8, 2},
                         {1, 64},
                         {64, 1},
                         {16, 32},
                         {32, 16},
                         {64, 64},
                         {128, 8},
                         {4, 256},
                         {256, 128}})
      testImage(form, size, flags[i++ % 4]);
}

TEST(Fourier, ImagesOfAnySize) {
  const int flags[] = {FftDivFwdByN, FftDivInvByN, FftDivBySqrtN, FftNoDiv};
  // With 16 sizes and 4 flags a size has the same flag in each form here. Adding or removing a
  // size changes which flags go together with which sizes.
  int i = 0;
  for (const Form& form : dftForms)
    for (RoiSize size : {RoiSize{1, 1},
                         {3, 1},
                         {1, 5},
                         {2, 3},
                         {5, 3},
                         {6, 4},
                         {16, 16},
                         {17, 17},
                         {20, 30},
                         {33, 18},
                         {53, 7},
                         {34, 106},
                         {100, 75},
                         {64, 48},
                         {211, 3},
                         {3, 302}})
      testImage(form, size, flags[i++ % 4]);
}

// Their columns are transformed in two steps.
TEST(Fourier, LargeImagesOfPowersOfTwo) {
  for (RoiSize size : {RoiSize{512, 512}, {256, 1024}}) testImage(fftForms[0], size, FftDivInvByN);
}

TEST(Fourier, EverySmallImage) {
  // Sizes start at 2 because single rows have a test of their own below.
  for (int w = 2; w <= 17; w++)
    for (int h = 2; h <= 17; h++)
      for (const Form& form : {dftForms[0], dftForms[1]}) testImage(form, {w, h}, FftDivBySqrtN);
}

TEST(Fourier, EveryLength) {
  for (int n = 1; n <= 700; n++)
    for (const Form& form : {dftForms[0], dftForms[1]}) testImage(form, {n, 1}, FftDivInvByN);
  // Beside powers of two there are powers of other numbers, such as 2187 = 3^7, 2209 = 47^2 and
  // 17576 = 26^3, and the prime 10007, for which the expected values take about 10^8 products.
  // Complex images are single rows here and real ones single columns.
  for (int n : {1000, 1023, 1920, 2187, 2209, 4097, 4096, 10007, 17576, 65536, 1 << 18, 1 << 19, 1 << 20}) {
    testImage(dftForms[0], {n, 1}, FftDivInvByN);
    testImage(dftForms[1], {1, n}, FftDivBySqrtN);
  }
}

// Their channels aren't separated first, as those of smaller images are.
TEST(Fourier, LargeImagesOfSeveralChannels) {
  const RoiSize size{1500, 1000};
  const size_t n = size_t(size.width) * size.height;
  std::vector<uint8_t> plan, work;
  ASSERT_EQ(Ok, dftForms[1].plan(size, FftDivFwdByN, &plan, &work));
  std::vector<float> plane(n), spectrum(n);
  for (float& v : plane) v = randomValue<float>();
  // The plane of one channel serves as the reference, instead of the slow definition. Steps are in
  // bytes, hence the 4.
  ASSERT_EQ(Ok, dftForms[1].forward(plane.data(), size.width * 4, spectrum.data(), size.width * 4, plan, work));
  for (const Form* form : {&dftForms[2], &dftForms[3]}) {
    const int channels = form->floats, step = size.width * channels * 4;
    std::vector<float> image(n * channels);
    // Channel c is the plane times c. The transform is linear, so its spectrum must be c times
    // that of the plane, and a mix-up of channels shows as a wrong multiple.
    for (size_t i = 0; i < image.size(); i++) image[i] = plane[i / channels] * float(i % channels);
    ASSERT_EQ(Ok, form->forwardInPlace(image.data(), step, plan, work));
    auto largestError = [&](const std::vector<float>& want) {
      float error = 0;
      for (size_t i = 0; i < image.size(); i++)
        error = std::max(error, std::abs(image[i] - want[i / channels] * float(i % channels)));
      return error;
    };
    // The forward transform divides by 1500 * 1000, so its values are small and the limit is
    // tighter than that for the restored image.
    EXPECT_LT(largestError(spectrum), 1e-4) << form->name;
    ASSERT_EQ(Ok, form->inverseInPlace(image.data(), step, plan, work));
    EXPECT_LT(largestError(plane), 1e-2) << form->name;
  }
}

// Columns are taken by whole cache lines where they can be.
TEST(Fourier, ResultsDontDependOnAddresses) {
  const RoiSize size{136, 24};
  for (const Form* form : {&dftForms[0], &dftForms[1]}) {
    // 1088 bytes are 17 cache lines of 64, so the rows of an image all start at the same place
    // within a line. A complex row fills the step exactly, a real one half of it.
    const int step = 1088, floats = size.width * form->floats;
    std::vector<uint8_t> plan, work;
    ASSERT_EQ(Ok, form->plan(size, FftNoDiv, &plan, &work));
    std::vector<float> first;
    // In floats from the start of a cache line. At 15 even a single complex number lies across two
    // lines.
    for (int offset : {0, 2, 8, 14, 15}) {
      // The 16 floats at the end make room for the largest offset.
      alignas(64) static float image[24 * 1088 / 4 + 16];
      for (int y = 0; y < size.height; y++)
        for (int x = 0; x < floats; x++) image[offset + y * step / 4 + x] = float((x * 7 + y * 5) % 11);
      ASSERT_EQ(Ok, form->forwardInPlace(image + offset, step, plan, work));
      // The copy ends with the last pixel of the last row, not with its step: 23 steps of 272
      // floats and one row.
      const std::vector<float> result(image + offset, image + offset + size.height * step / 4 - step / 4 + floats);
      // The result at offset 0 is the reference. The others must match it bit for bit, row by row,
      // without the floats between rows.
      if (first.empty()) first = result;
      for (int y = 0; y < size.height; y++)
        ASSERT_EQ(0, std::memcmp(&first[y * step / 4], &result[y * step / 4], floats * 4))
            << form->name << ", " << offset << " floats after a line, row " << y;
    }
  }
}

// A caller may have overflows trapped, and its blocks may hold anything before.
TEST(Fourier, DoesntTrap) {
  float image[46], spectrum[46];
  for (int i = 0; i < 46; i++) image[i] = float(i * i % 17);
  // resize keeps these bytes in the first 4096 places. Read as a float, 0x7f7f7f7f is about
  // 3.4e38, so adding two leftovers would overflow and trap.
  std::vector<uint8_t> plan(4096, 0x7f), work(4096, 0x7f);
  ASSERT_EQ(Ok, dftForms[1].plan({46, 1}, FftNoDiv, &plan, &work));
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID | FE_OVERFLOW);
  // The status is kept and compared after the traps are off, so the test framework doesn't run
  // with them.
  const StatusCode status = dftForms[1].forward(image, sizeof image, spectrum, sizeof spectrum, plan, work);
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, status);
}

// The sizes are part of the interface.
TEST(Fourier, Sizes) {
  struct Case {
    const char* name;
    // x and y are orders for the fft and lengths for the dft. A plan size of 0 stands for a
    // request that is refused, with the three sizes set to 0.
    int x, y, plan, init, work;
  };
  const Case cases[] = {
      {"fft complex", 0, 0, 448, 0, 128},
      {"fft complex", 8, 6, 3136, 0, 4160},
      {"fft complex", 8, 8, 2880, 0, 18560},
      {"fft complex", 19, 0, 2364736, 524480, 262272},
      {"fft complex", 28, 0, 1078727488, 268435648, 524416},
      {"fft real", 8, 8, 5440, 0, 18560},
      {"fft complex", 0, 25, 0, 0, 0},
      {"fft real", 27, 0, 0, 0, 0},
      {"dft complex", 5, 3, 1792, 0, 256},
      {"dft complex", 16, 16, 960, 0, 1088},
      {"dft complex", 17, 17, 1280, 320, 1408},
      {"dft complex", 24, 1, 2048, 320, 448},
      {"dft complex", 53, 1, 5632, 2944, 3520},
      {"dft complex", 604, 1, 30656, 37248, 31296},
      {"dft complex", 2100, 1, 22144, 16960, 17088},
      {"dft complex", 2209, 1, 20352, 17856, 18304},
      {"dft complex", 1, 1 << 25, 0, 0, 0},
      {"dft complex", 66796793, 1, 0, 0, 0},
      {"dft real", 16, 16, 1792, 0, 1088},
      {"dft real", 17, 18, 3328, 832, 1600},
      {"dft real", 47, 94, 6144, 2176, 7424},
      {"dft real", 106, 75, 8896, 4800, 5696},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << c.name << ", " << c.x << " x " << c.y);
    // None of the expected sizes is -1, so an output that isn't written can't pass.
    int plan = -1, init = -1, work = -1;
    bool real = std::strstr(c.name, "real");
    // The first letter of the name picks the family and the word "real" the kind, so new cases
    // must follow this spelling.
    StatusCode status =
        c.name[0] == 'f' ? (real ? olmiFFTGetSize_R_32f : olmiFFTGetSize_C_32fc)(c.x, c.y, 1, 0, &plan, &init, &work)
                         : (real ? olmiDFTGetSize_R_32f : olmiDFTGetSize_C_32fc)({c.x, c.y}, 1, 0, &plan, &init, &work);
    EXPECT_EQ(c.plan ? Ok : ErrSizeOverflow, status);
    EXPECT_EQ(c.plan, plan);
    EXPECT_EQ(c.init, init);
    EXPECT_EQ(c.work, work);
  }
}

TEST(Fourier, Errors) {
  int a, b, c;
  // Each call has several things wrong, and the expected error tells which check comes first:
  // pointers, then negative orders, then the flag, then orders that are too large.
  EXPECT_EQ(ErrNullPointer, olmiFFTGetSize_C_32fc(-1, 0, 3, 0, &a, &b, nullptr));
  EXPECT_EQ(ErrFftOrder, olmiFFTGetSize_C_32fc(-1, 0, 3, 0, &a, &b, &c));
  EXPECT_EQ(ErrFftFlag, olmiFFTGetSize_C_32fc(29, 0, 3, 0, &a, &b, &c));
  EXPECT_EQ(ErrFftOrder, olmiFFTGetSize_C_32fc(29, 0, 1, 0, &a, &b, &c));
  EXPECT_EQ(ErrFftOrder, olmiFFTGetSize_R_32f(0, 29, 1, 0, &a, &b, &c));
  // Order 29 counts as too large in height, but as a width of a real image it's reported as a size
  // overflow.
  EXPECT_EQ(ErrSizeOverflow, olmiFFTGetSize_R_32f(29, 0, 1, 0, &a, &b, &c));

  EXPECT_EQ(ErrNullPointer, olmiDFTGetSize_C_32fc({0, 0}, 3, 0, nullptr, &b, &c));
  EXPECT_EQ(ErrSize, olmiDFTGetSize_C_32fc({0, 4}, 3, 0, &a, &b, &c));
  EXPECT_EQ(ErrFftFlag, olmiDFTGetSize_C_32fc({(1 << 27) + 2, 4}, 3, 0, &a, &b, &c));
  EXPECT_EQ(ErrFftOrder, olmiDFTGetSize_C_32fc({1 << 29, 4}, 1, 0, &a, &b, &c));
  // The width is handled before the height, so when the height fails, the plan and init sizes
  // found so far have already been written while the work size still has its -1.
  a = b = c = -1;
  EXPECT_EQ(ErrSize, olmiDFTGetSize_C_32fc({17, (1 << 27) + 2}, 1, 0, &a, &b, &c));
  EXPECT_EQ(64 + 1152, a);
  EXPECT_EQ(256, b);
  EXPECT_EQ(-1, c);

  std::vector<uint8_t> block(100000), init(10000), work(100000);
  // Both pointers lead to the same block, so whatever was started last decides which plan is in
  // it.
  auto fft = (FftPlan*)block.data();
  auto dft = (DftPlan*)block.data();
  Complex32f x[64] = {};
  EXPECT_EQ(ErrFftOrder, olmiFFTInit_C_32fc(0, -1, 3, 0, nullptr, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiFFTInit_C_32fc(0, 0, 3, 0, nullptr, nullptr));
  EXPECT_EQ(ErrFftFlag, olmiFFTInit_C_32fc(0, 0, 3, 0, fft, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiDFTInit_C_32fc({0, 0}, 3, 0, nullptr, nullptr));
  EXPECT_EQ(ErrSize, olmiDFTInit_C_32fc({1, 0}, 3, 0, dft, nullptr));
  EXPECT_EQ(ErrFftFlag, olmiDFTInit_C_32fc({1, 1}, 3, 0, dft, nullptr));
  EXPECT_EQ(ErrSizeOverflow, olmiDFTInit_C_32fc({1, 1 << 25}, 1, 0, dft, init.data()));

  // A failed start leaves no plan behind, not even an older one.
  EXPECT_EQ(Ok, olmiFFTInit_C_32fc(3, 3, 1, 0, fft, nullptr));
  // 64 bytes are one row of 8 complex numbers, and x holds the 8 rows that orders 3 and 3 call
  // for.
  EXPECT_EQ(Ok, olmiFFTFwd_CToC_32fc_C1IR(x, 64, fft, work.data()));
  // These orders need an init block and get none. The plan from before must be gone afterwards,
  // which the next transform shows by refusing it.
  EXPECT_EQ(ErrNullPointer, olmiFFTInit_C_32fc(3, 11, 1, 0, fft, nullptr));
  EXPECT_EQ(ErrPlanMismatch, olmiFFTFwd_CToC_32fc_C1IR(x, 64, fft, work.data()));
  EXPECT_EQ(ErrNullPointer, olmiDFTInit_C_32fc({17, 3}, 1, 0, dft, nullptr));

  // The failed starts have left no plan in the block, so a new one is needed for the checks below.
  EXPECT_EQ(Ok, olmiFFTInit_C_32fc(3, 3, 1, 0, fft, nullptr));
  float* real = &x[0].re;
  // The plan is looked at first, then whether it suits the function, then the image pointers, the
  // steps and at last the work block. Each call is right up to the point it tests.
  EXPECT_EQ(ErrNullPointer, olmiFFTFwd_CToC_32fc_C1R(nullptr, 0, x, 0, nullptr, nullptr));
  EXPECT_EQ(ErrPlanMismatch, olmiFFTFwd_RToPack_32f_C1R(nullptr, 0, real, 0, fft, nullptr));
  EXPECT_EQ(ErrPlanMismatch, olmiDFTInv_CToC_32fc_C1R(nullptr, 0, x, 0, dft, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiFFTFwd_CToC_32fc_C1R(x, 0, nullptr, 0, fft, nullptr));
  EXPECT_EQ(ErrStep, olmiFFTFwd_CToC_32fc_C1R(x, 64, x, 0, fft, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiFFTFwd_CToC_32fc_C1R(x, 64, x, 64, fft, nullptr));
}

// What other families use of the engine beside the exported functions.
TEST(Fourier, SpectraWithBothEndsFirst) {
  using namespace fourier;
  for (int n : {2, 4, 16, 17, 32, 100, 106, 256}) {
    Sizes sizes;
    // Sizes must be asked first, as build works in blocks given by the caller.
    ASSERT_EQ(Ok, sizesOfLength(n, FftDivInvByN, true, &sizes));
    std::vector<uint8_t> block(sizes.plan), init(sizes.init + 64), work(sizes.work + 64 + 8 * n);
    // Rounding up to a multiple of 64 loses up to 63 bytes. The init and work blocks get 64 more
    // for this, and build is told that the plan's block is 64 shorter.
    auto aligned = [](std::vector<uint8_t>& v) { return (char*)((uintptr_t(v.data()) + 63) / 64 * 64); };
    const Plan* plan = build(aligned(block), sizes.plan - 64, n, FftDivInvByN, true, aligned(init));
    std::vector<float> x(n), packed(n), ends(n), back(n);
    for (float& v : x) v = randomValue<float>();
    realToSpectrum(*plan, Packed, x.data(), packed.data(), aligned(work));
    realToSpectrum(*plan, EndsFirst, x.data(), ends.data(), aligned(work));
    spectrumToReal(*plan, EndsFirst, ends.data(), back.data(), aligned(work));
    // For even n, EndsFirst has the middle real value in second place and Packed has it last. For
    // n = 4, moving it turns r0 r2 r1 i1 into r0 r1 i1 r2. This must follow spectrumToReal, which
    // takes the order before the move.
    if (n % 2 == 0) std::rotate(ends.begin() + 1, ends.begin() + 2, ends.end());
    for (int i = 0; i < n; i++) {
      EXPECT_EQ(packed[i], ends[i]) << i << " of " << n;
      EXPECT_NEAR(x[i], back[i], 1e-3) << i << " of " << n;
    }
  }
}

TEST(Fourier, ScalesAndProducts) {
  float values[] = {NAN, INFINITY, -2};
  fourier::scale(1, values, 3);
  EXPECT_EQ(INFINITY, values[1]);
  fourier::scale(0.5f, values, 3);
  EXPECT_EQ(-1, values[2]);
  // A plain multiplication would leave NaN for NaN and infinity and -0 for positive numbers. A
  // factor of zero, even a negative one, has to give +0 throughout.
  fourier::scale(-0.0f, values, 3);
  for (float v : values) EXPECT_TRUE(v == 0 && !std::signbit(v));

  // The twentieth number of b lies past the end of the product and must keep its 7. A count of 19
  // also doesn't fill whole vectors.
  std::vector<Complex32f> a(19), b(20, {7, 7});
  for (int i = 0; i < 19; i++) a[i] = {float(i), 1}, b[i] = {2, float(-i)};
  // The result replaces the second factor. (i, 1) times (2, -i) is (3i, 2 - i * i), so i = 3 gives
  // 9 and -7, small whole numbers that floats hold exactly.
  fourier::multiply(a.data(), b.data(), b.data(), 19);
  for (int i = 0; i < 19; i++) EXPECT_TRUE(b[i].re == 3 * i && b[i].im == 2 - i * i) << i;
  EXPECT_EQ(7, b[19].re);
}

}  // namespace olmi::test

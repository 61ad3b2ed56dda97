// Norm, NormDiff, NormRel and QualityIndex.
#include <olmi/norm.h>

#include "tests/support.h"

namespace olmi::test {

// CHECK_LAYOUT pastes these names into those of the library's functions, so they have to be
// spelled as they are there.
enum Kind { Inf, L1, L2 };

// The exact norms of one channel: of the first image, of the difference, and the quotient of that and the second.
struct Norms {
  double one, difference, relative;
};

// Adds magnitudes for L1 and squares for L2, or keeps the greatest magnitude for Inf. Sums of
// whole numbers are exact up to 2^53, which lets checkNorms compare for equality.
template <class T>
Norms plainNorms(Kind kind, const TestImage<T>& a, const TestImage<T>& b, int channel) {
  double sums[3] = {};  // of a, a - b, b
  for (int y = 0; y < a.height; y++)
    for (int x = channel; x < a.width * a.channels; x += a.channels) {
      const double u = a.at(x, y), v = b.at(x, y), values[] = {std::abs(u), std::abs(u - v), std::abs(v)};
      for (int i = 0; i < 3; i++)
        sums[i] = kind == Inf ? std::max(sums[i], values[i]) : sums[i] + values[i] * (kind == L2 ? values[i] : 1);
    }
  // Only L2 takes roots. A second image of zeros divides by zero here and yields infinity or NaN.
  if (kind != L2) return {sums[0], sums[1], sums[1] / sums[2]};
  // One channel takes the root of the quotient, several take the quotient of the roots; the two
  // can differ in the last bits.
  const bool oneRoot = a.channels == 1;
  return {std::sqrt(sums[0]), std::sqrt(sums[1]),
          oneRoot ? std::sqrt(sums[1] / sums[2]) : std::sqrt(sums[1]) / std::sqrt(sums[2])};
}

template <class T, class One, class Two, class... Hint>
void checkNorms(Kind kind, int channels, One norm, Two difference, Two relative, Hint... hint) {
  for (int width : widths)
    for (int height : {1, 4}) {
      TestImage<T> a(width, height, channels), b(width, height, channels, 3 * sizeof(T));
      fillWithRange(a), fillWithRange(b);
      if constexpr (std::is_floating_point_v<T>)  // whole numbers, whose sums are exact in every order
        for (int y = 0; y < height; y++)
          for (int x = 0; x < width * channels; x++) a.set(x, y, (x + y) % 9 - 5), b.set(x, y, x * y % 13 - 5);
      double one[5], apart[5], share[5];
      // One element past the channels holds a 7 in each array; the three still add up to 21 at the
      // end if nothing wrote there.
      one[channels] = apart[channels] = share[channels] = 7;
      ASSERT_EQ(Ok, norm(a.pixels, a.step, a.roi(), one, hint...));
      ASSERT_EQ(Ok, difference(a.pixels, a.step, b.pixels, b.step, a.roi(), apart, hint...));
      // Kept instead of asserted: a channel of zeros in b brings a warning, and then the quotients
      // of all channels go unchecked, while the other two norms are still compared.
      const StatusCode status = relative(a.pixels, a.step, b.pixels, b.step, a.roi(), share, hint...);
      for (int c = 0; c < channels; c++) {
        const Norms want = plainNorms(kind, a, b, c);
        ASSERT_EQ(want.one, one[c]) << width << " x " << height << " x " << channels << ", channel " << c;
        ASSERT_EQ(want.difference, apart[c]) << width << " x " << height << " x " << channels << ", channel " << c;
        if (status == Ok) ASSERT_DOUBLE_EQ(want.relative, share[c]) << width << " x " << height << ", channel " << c;
      }
      ASSERT_EQ(21, one[channels] + apart[channels] + share[channels]) << "wrote more than its channels";
    }
}

// No comma stands before __VA_ARGS__, so a hint has to bring its own: CHECK_NORMS(L1, 32f, float,
// , hint) ends in olmiNormRel_L1_32f_C1R , hint.
#define CHECK_LAYOUT(kind, type, T, layout, channels, ...)                                                    \
  checkNorms<T>(kind, channels, olmiNorm_##kind##_##type##_##layout, olmiNormDiff_##kind##_##type##_##layout, \
                olmiNormRel_##kind##_##type##_##layout __VA_ARGS__)
#define CHECK_NORMS(kind, type, T, ...)             \
  CHECK_LAYOUT(kind, type, T, C1R, 1, __VA_ARGS__); \
  CHECK_LAYOUT(kind, type, T, C3R, 3, __VA_ARGS__); \
  CHECK_LAYOUT(kind, type, T, C4R, 4, __VA_ARGS__)

TEST(Norm, IsExactForWholeNumbers) {
#define CHECK_TYPE(type, T)    \
  CHECK_NORMS(Inf, type, T, ); \
  CHECK_NORMS(L1, type, T, );  \
  CHECK_NORMS(L2, type, T, )
  CHECK_TYPE(8u, uint8_t);
  CHECK_TYPE(16u, uint16_t);
  CHECK_TYPE(16s, int16_t);
  CHECK_NORMS(Inf, 32f, float, );
  for (int hint : {0, int(HintAccurate)}) {
    CHECK_NORMS(L1, 32f, float, , hint);
    CHECK_NORMS(L2, 32f, float, , hint);
  }
}

// Rows that overlap hold more samples than there is memory for.
TEST(Norm, HoldsTheLargestSamples) {
  // A step of one element starts each row one sample after the row before, so the last row ends at
  // element 699 + 65999 = 66698 and 66700 elements are enough.
  const RoiSize roi{66000, 700};
  const double pixels = 66000. * 700;
  const std::vector<uint16_t> highest(roi.width + roi.height, 65535), zero(highest.size());
  double value[4];
  EXPECT_EQ(Ok, olmiNorm_L1_16u_C1R(highest.data(), 2, roi, value));
  // About 3.03e12, far past 32 bits but still exact in a double.
  EXPECT_EQ(65535 * pixels, value[0]);
  EXPECT_EQ(Ok, olmiNormDiff_L2_16u_C1R(zero.data(), 2, highest.data(), 2, roi, value));
  // The squares add up to about 1.98e17, beyond the 2^53 up to which a double holds every whole
  // number, so the comparison allows for some rounding.
  EXPECT_DOUBLE_EQ(65535 * std::sqrt(pixels), value[0]);

  // In each channel 70000 differences of 65535 make 4587450000, more than 32 unsigned bits hold.
  const RoiSize row{70000, 1};
  const std::vector<int16_t> high(4 * row.width, 32767), low(4 * row.width, -32768);
  // Neither the difference 65535 nor the magnitude of -32768 fits in 16 signed bits. As all
  // samples of an image are alike, their count cancels and the three norms give the same quotient.
  for (const auto relative : {olmiNormRel_Inf_16s_C4R, olmiNormRel_L1_16s_C4R, olmiNormRel_L2_16s_C4R}) {
    EXPECT_EQ(Ok, relative(high.data(), 1, low.data(), 1, row, value));
    for (double share : value) EXPECT_DOUBLE_EQ(65535 / 32768., share);
  }
}

// Wide images of bytes are measured in strips, whose rounded norms are squared again.
TEST(Norm, AddsUpStripsOfBytes) {
  const std::vector<uint8_t> ones(40000, 1), white(40000, 255);
  double value;
  EXPECT_EQ(Ok, olmiNorm_L2_8u_C1R(ones.data(), 1, {32769, 1}, &value));
  // The squares add up to 32769, yet the result is the double just above its root, because
  // squaring a rounded strip norm need not give back the whole number.
  EXPECT_EQ(std::nextafter(std::sqrt(32769.), 1e9), value);
  EXPECT_EQ(Ok, olmiNormDiff_L2_8u_C1R(white.data(), 1, ones.data(), 1, {40000, 1}, &value));
  EXPECT_EQ(254 * std::sqrt(40000.), value);
  EXPECT_EQ(Ok, olmiNormRel_L2_8u_C1R(white.data(), 1, ones.data(), 1, {40000, 1}, &value));
  EXPECT_EQ(254, value);
}

// The order of the additions is a promise: these bits must not change, wherever the images stand.
TEST(Norm, AddsFloatsInAFixedOrder) {
  const struct {
    StatusCode (*norm)(const float*, int, RoiSize, double*, int);
    StatusCode (*difference)(const float*, int, const float*, int, RoiSize, double*, int);
    StatusCode (*relative)(const float*, int, const float*, int, RoiSize, double*, int);
    int channels, hint;
    // With hint 0 the L1 sums have no more digits than a float holds, while the accurate ones go
    // beyond that, so each hint needs its own expected bits.
    Norms want;  // of the last channel
  } cases[] = {
#define FLOATS(kind, layout) \
  olmiNorm_##kind##_32f_##layout, olmiNormDiff_##kind##_32f_##layout, olmiNormRel_##kind##_32f_##layout
      {FLOATS(L1, C1R), 1, 0, {0x1.933c68p+52, 0x1.e4c708p+52, 0x1.6e994ac7d02bfp+0}},
      {FLOATS(L1, C1R), 1, HintAccurate, {0x1.933c669e501aep+52, 0x1.e4c705fc26ceep+52, 0x1.6e994d743ce4fp+0}},
      {FLOATS(L1, C3R), 3, 0, {0x1.d07f68p+52, 0x1.0ad014p+53, 0x1.8e680a4c7cee8p+0}},
      {FLOATS(L1, C3R), 3, HintAccurate, {0x1.d07f68dd6aa64p+52, 0x1.0ad012a2fa02fp+53, 0x1.8e68082995ee3p+0}},
      {FLOATS(L1, C4R), 4, 0, {0x1.aba4fep+52, 0x1.227068p+53, 0x1.9c007f17d43c3p+0}},
      {FLOATS(L1, C4R), 4, HintAccurate, {0x1.aba4fede8fe3cp+52, 0x1.227069df4b4b5p+53, 0x1.9c007c53966f9p+0}},
      {FLOATS(L2, C1R), 1, 0, {0x1.643aa090d853ap+50, 0x1.bc8ce06ce7d2fp+50, 0x1.77bd95e148699p+0}},
      {FLOATS(L2, C1R), 1, HintAccurate, {0x1.643a9fe5bcc36p+50, 0x1.bc8ce0d2b64eep+50, 0x1.77bd96ec87612p+0}},
      {FLOATS(L2, C3R), 3, 0, {0x1.833d2e1977962p+50, 0x1.cda205f5057c4p+50, 0x1.a75098dd24e96p+0}},
      {FLOATS(L2, C3R), 3, HintAccurate, {0x1.833d2e655dae6p+50, 0x1.cda20568ab2b8p+50, 0x1.a75098ecd36a7p+0}},
      {FLOATS(L2, C4R), 4, 0, {0x1.6d877da59b966p+50, 0x1.03022e72480cap+51, 0x1.a16cb6196de0dp+0}},
      {FLOATS(L2, C4R), 4, HintAccurate, {0x1.6d877dc4f7394p+50, 0x1.03022f11afec7p+51, 0x1.a16cb9edf8218p+0}},
#undef FLOATS
  };
  for (const auto& c : cases)
    for (int shift : {0, 1, 5}) {
      const RoiSize roi{127, 3};  // rows of whole blocks and all that can be left over
      const int n = roi.width * c.channels, step = n * 4;
      std::vector<float> a(3 * n + shift), b(3 * n + shift);
      for (int i = 0; i < 3 * n; i++) {
        // Powers from 2^0 to 2^40 mix large and small terms, so that another order of adding can
        // change the last bits. Both images share the power: for i = 1 they hold 417 * 128 and 223
        // * 128.
        a[i + shift] = std::ldexp(float(i * 7919 % 10007 - 5000) / 7, i * 7 % 41);
        b[i + shift] = std::ldexp(float(i * 6007 % 9973 - 4000) / 9, i * 7 % 41);
      }
      double one[4], apart[4], share[4];
      ASSERT_EQ(Ok, c.norm(a.data() + shift, step, roi, one, c.hint));
      ASSERT_EQ(Ok, c.difference(a.data() + shift, step, b.data() + shift, step, roi, apart, c.hint));
      ASSERT_EQ(Ok, c.relative(a.data() + shift, step, b.data() + shift, step, roi, share, c.hint));
      const int last = c.channels - 1;
      EXPECT_EQ(c.want.one, one[last]) << "case " << &c - cases;
      EXPECT_EQ(c.want.difference, apart[last]) << "case " << &c - cases;
      EXPECT_EQ(c.want.relative, share[last]) << "case " << &c - cases;
    }
}

TEST(Norm, OfFloatsRoundsDifferencesAndOverflowsUnlessAccurate) {
  // The difference of the first pair is 6e38, past the largest float of about 3.4e38, and becomes
  // infinity.
  const float large[] = {3e38f, 2e20f}, low[] = {-3e38f, 1e20f};
  double value;
  EXPECT_EQ(Ok, olmiNormDiff_Inf_32f_C1R(large, 4, low, 4, {1, 1}, &value));
  EXPECT_EQ(INFINITY, value);
  // With these hints the squares are floats: 1e20 squared is 1e40, so the norm is infinite and the
  // quotient, infinity over infinity, is NaN.
  for (int hint : {-1, 0, 1, 3}) {
    EXPECT_EQ(Ok, olmiNorm_L2_32f_C1R(low + 1, 4, {1, 1}, &value, hint));
    EXPECT_EQ(INFINITY, value);
    EXPECT_EQ(Ok, olmiNormRel_L2_32f_C1R(large + 1, 4, low + 1, 4, {1, 1}, &value, hint));
    EXPECT_TRUE(std::isnan(value));
  }
  EXPECT_EQ(Ok, olmiNorm_L2_32f_C1R(low + 1, 4, {1, 1}, &value, HintAccurate));
  EXPECT_EQ(1e20f, value);
  EXPECT_EQ(Ok, olmiNormRel_L2_32f_C1R(large + 1, 4, low + 1, 4, {1, 1}, &value, HintAccurate));
  EXPECT_DOUBLE_EQ(1, value);
}

// A NaN replaces the greatest magnitude of its lane, and is itself replaced by the next.
TEST(Norm, InfForgetsWhatStoodBeforeNaN) {
  std::vector<float> image(32, 1);
  double value;
  image[0] = NAN, image[1] = -9;
  EXPECT_EQ(Ok, olmiNorm_Inf_32f_C1R(image.data(), 4, {1, 1}, &value));
  EXPECT_EQ(0, value);
  EXPECT_EQ(Ok, olmiNorm_Inf_32f_C1R(image.data(), 128, {32, 1}, &value));
  EXPECT_EQ(9, value);
  // Nothing comes after the last element to replace its NaN, which therefore reaches the result.
  image[31] = NAN;
  EXPECT_EQ(Ok, olmiNorm_Inf_32f_C1R(image.data(), 128, {32, 1}, &value));
  EXPECT_TRUE(std::isnan(value));
  const std::vector<float> zero(32);
  // The difference form does not let this last NaN through and still finds the 9.
  EXPECT_EQ(Ok, olmiNormDiff_Inf_32f_C1R(image.data(), 128, zero.data(), 128, {32, 1}, &value));
  EXPECT_EQ(9, value);
  // Column 0 now reads NaN, 20, NaN downwards: the last NaN wipes out the 20, so the 9 of column 1
  // is the greatest left. Element 31 lies outside the three rows.
  image[8] = 20, image[16] = NAN;  // in the lane of the first column
  EXPECT_EQ(Ok, olmiNormDiff_Inf_32f_C1R(image.data(), 32, zero.data(), 32, {8, 3}, &value));
  EXPECT_EQ(9, value);
}

TEST(NormRel, WarnsOfChannelsThatAreZero) {
  // Channel 0 has a second norm other than zero, channel 1 is a number over zero, and channel 2 is
  // zero over zero.
  const uint8_t image[] = {2, 3, 0, 4, 5, 0}, zeros[] = {1, 0, 0, 1, 0, 0};
  for (const auto relative : {olmiNormRel_Inf_8u_C3R, olmiNormRel_L1_8u_C3R, olmiNormRel_L2_8u_C3R}) {
    double value[] = {7, 7, 7, 7};
    EXPECT_EQ(WarnDivByZero, relative(image, 6, zeros, 6, {2, 1}, value));
    EXPECT_LT(1, value[0]);
    EXPECT_EQ(INFINITY, value[1]);
    uint64_t bits;
    // NaN equals nothing, itself included, so the bits are compared; they are those of a quiet NaN
    // with its sign set.
    std::memcpy(&bits, value + 2, sizeof bits);
    EXPECT_EQ(0xFFF8000000000000, bits);
    EXPECT_EQ(7, value[3]);
  }
}

TEST(NormRel, TakesNaNForZeroInSomeForms) {
  const std::vector<float> image(4 * 32, 1), nan(4 * 32, NAN);
  // Where passes is true, the NaN comes out with Ok. Otherwise the NaN norm counts as zero, with a
  // warning and an infinite quotient.
  const auto check = [&](bool passes, auto relative, auto... hint) {
    double value[4];
    EXPECT_EQ(passes ? Ok : WarnDivByZero, relative(image.data(), 512, nan.data(), 512, {32, 1}, value, hint...));
    EXPECT_EQ(passes, std::isnan(value[0]));
    EXPECT_EQ(!passes, std::isinf(value[0]));
  };
  check(true, olmiNormRel_Inf_32f_C1R), check(false, olmiNormRel_Inf_32f_C3R), check(true, olmiNormRel_Inf_32f_C4R);
  for (int hint : {0, int(HintAccurate)}) {
    check(false, olmiNormRel_L1_32f_C1R, hint);
    check(false, olmiNormRel_L1_32f_C3R, hint);
    check(true, olmiNormRel_L1_32f_C4R, hint);
    check(false, olmiNormRel_L2_32f_C1R, hint);
    check(false, olmiNormRel_L2_32f_C3R, hint);
    // Unlike the forms above, this one changes its answer with the hint.
    check(hint == HintAccurate, olmiNormRel_L2_32f_C4R, hint);
  }
}

TEST(Norm, ChecksInOrder) {
  const uint8_t bytes[12] = {1, 2, 3};
  const uint16_t words[12] = {1, 2, 3, 4};
  double value = 7;
  EXPECT_EQ(ErrNullPointer, olmiNorm_Inf_8u_C1R(nullptr, 0, {0, 1}, &value));
  EXPECT_EQ(ErrNullPointer, olmiNormDiff_L1_8u_C1R(bytes, 0, nullptr, 0, {0, 1}, &value));
  EXPECT_EQ(ErrNullPointer, olmiNormRel_L2_16u_C1R(words, 0, words, 0, {0, 1}, nullptr));
  EXPECT_EQ(ErrSize, olmiNorm_Inf_8u_C1R(bytes, 0, {0, 1}, &value));
  // Bytes have the size checked before the step, 16-bit elements the step first: width 0 with step
  // 0 gives ErrSize above and ErrStep here.
  EXPECT_EQ(ErrStep, olmiNorm_Inf_16u_C1R(words, 0, {0, 1}, &value));
  EXPECT_EQ(ErrSize, olmiNorm_Inf_16u_C1R(words, 2, {1, -1}, &value));
  EXPECT_EQ(ErrSize, olmiNormRel_L1_8u_C1R(bytes, 1, bytes, -1, {0, 1}, &value));
  EXPECT_EQ(ErrStep, olmiNormRel_L1_8u_C1R(bytes, 1, bytes, -1, {1, 1}, &value));
  EXPECT_EQ(ErrStep, olmiNormDiff_L1_16u_C1R(words, 2, words, 0, {0, 1}, &value));
  EXPECT_EQ(7, value);
  // A step of 5 bytes counts as 2 elements, so the second row starts at words[2], which is 3.
  EXPECT_EQ(Ok, olmiNorm_L1_16u_C1R(words, 5, {1, 2}, &value));  // rows begin at whole elements
  EXPECT_EQ(1 + 3, value);
}

// The formula in double precision, about the means.
template <class T>
double plainQuality(const TestImage<T>& a, const TestImage<T>& b, int channel) {
  double n = 0, x = 0, y = 0, xx = 0, yy = 0, xy = 0;
  // The first pass must end before the second begins, because the deviations need the finished
  // means x / n and y / n.
  for (int pass = 0; pass < 2; pass++)
    for (int row = 0; row < a.height; row++)
      for (int i = channel; i < a.width * a.channels; i += a.channels) {
        const double u = a.at(i, row), v = b.at(i, row);
        if (pass == 0)
          n++, x += u, y += v;
        else
          xx += (u - x / n) * (u - x / n), yy += (v - y / n) * (v - y / n), xy += (u - x / n) * (v - y / n);
      }
  // Here x and y are sums, not means, as the factors of n cancel in the fraction. For 1 and 3 in
  // both images, x = y = 4 and xx = yy = xy = 2, so the index is 128 / 128 = 1.
  return 4 * xy * x * y / ((xx + yy) * (x * x + y * y));
}

template <class T, class F>
void checkQuality(int channels, F quality) {
  // One byte stands for the work buffer, so this works only while the functions use no more of it,
  // whatever size the query reports.
  uint8_t buffer;
  for (int width : widths) {
    TestImage<T> a(width, 3, channels), b(width, 3, channels, 2 * sizeof(T));
    for (int y = 0; y < 3; y++)
      for (int x = 0; x < width * channels; x++) b.set(x, y, T(a.at(x, y) / 2 + x % 7));
    // Of four channels only three get an index, so index[3] must keep its 7.
    const int colours = std::min(channels, 3);
    float index[4];
    index[colours] = 7;
    ASSERT_EQ(Ok, quality(a.pixels, a.step, b.pixels, b.step, a.roi(), index, &buffer));
    for (int c = 0; c < colours; c++) ASSERT_NEAR(plainQuality(a, b, c), index[c], 1e-5) << width << ", channel " << c;
    ASSERT_EQ(7, index[colours]);
  }
}

TEST(QualityIndex, FollowsTheFormula) {
  checkQuality<uint8_t>(1, olmiQualityIndex_8u32f_C1R);
  checkQuality<uint8_t>(3, olmiQualityIndex_8u32f_C3R);
  checkQuality<uint8_t>(4, olmiQualityIndex_8u32f_AC4R);
  checkQuality<uint16_t>(1, olmiQualityIndex_16u32f_C1R);
  checkQuality<uint16_t>(3, olmiQualityIndex_16u32f_C3R);
  checkQuality<uint16_t>(4, olmiQualityIndex_16u32f_AC4R);
  checkQuality<float>(1, olmiQualityIndex_32f_C1R);
  checkQuality<float>(3, olmiQualityIndex_32f_C3R);
  checkQuality<float>(4, olmiQualityIndex_32f_AC4R);
}

// The order of the additions is a promise here, too.
TEST(QualityIndex, AddsInAFixedOrder) {
  const struct {
    StatusCode (*quality)(const float*, int, const float*, int, RoiSize, float*, uint8_t*);
    int channels;
    float want;  // of the last colour
  } cases[] = {{olmiQualityIndex_32f_C1R, 1, 0x1.50ef7ep-1f},
               {olmiQualityIndex_32f_C3R, 3, 0x1.50de46p-1f},
               {olmiQualityIndex_32f_AC4R, 4, 0x1.509d74p-1f}};
  for (const auto& c : cases) {
    const int width = 127, n = 3 * width * c.channels, step = width * c.channels * 4;
    std::vector<float> a(n), b(n);
    for (int i = 0; i < n; i++) a[i] = float(i * 7919 % 10007) / 7, b[i] = a[i] + float(i * 6007 % 9973) / 9;
    float index[4] = {};
    uint8_t buffer;
    ASSERT_EQ(Ok, c.quality(a.data(), step, b.data(), step, {width, 3}, index, &buffer));
    EXPECT_EQ(c.want, index[std::min(c.channels, 3) - 1]) << c.channels << " channels";
  }
}

TEST(QualityIndex, ReportsChannelsWithoutVariance) {
  // Channel 1 is 5, 5 against 8, 8: no variance, hence 0 / 0. In the other channels one image
  // rises where the other falls, 1, 4 against 3, 1 and 9, 2 against 2, 4, so their indices are
  // negative, and they are written in spite of the error.
  const uint8_t a[] = {1, 5, 9, 4, 5, 2}, b[] = {3, 8, 2, 1, 8, 4};
  uint8_t buffer;
  float index[3];
  EXPECT_EQ(ErrQualityIndex, olmiQualityIndex_8u32f_C3R(a, 6, b, 6, {2, 1}, index, &buffer));
  uint32_t bits;
  std::memcpy(&bits, index + 1, sizeof bits);
  EXPECT_EQ(0xFFC00000, bits);
  EXPECT_GT(0, index[0]);
  EXPECT_GT(0, index[2]);
}

TEST(QualityIndex, ChecksInOrder) {
  // The size is checked before the data type, and the type before the channels: DataType16s with
  // width 0 gives ErrSize. Those errors leave the 7 in place, while an overflow writes 0.
  const struct {
    int dataType, channels, width;
    StatusCode status;
    int size;
  } cases[] = {
      {DataType8u, ChannelC1, 100, Ok, 960},
      {DataType8u, ChannelC3, 100, Ok, 3088},
      {DataType16u, ChannelAC4, 100, Ok, 3424},
      {DataType32f, ChannelC3, 1, Ok, 448},
      {DataType16s, ChannelC4, 0, ErrSize, 7},
      {DataType16s, ChannelC4, 1, ErrDataType, 7},
      {DataType8u, ChannelC4, 1, ErrChannel, 7},
      {DataType16u, ChannelC3, 72'000'000, ErrSizeOverflow, 0},
      {DataType8u, ChannelC1, INT32_MAX, ErrSizeOverflow, 0},
  };
  for (const auto& c : cases) {
    int size = 7;
    EXPECT_EQ(c.status, olmiQualityIndexGetBufferSize(c.dataType, c.channels, {c.width, 1}, &size)) << c.width;
    EXPECT_EQ(c.size, size);
  }
  EXPECT_EQ(ErrNullPointer, olmiQualityIndexGetBufferSize(0, 0, {0, 0}, nullptr));

  const uint8_t image[4] = {};
  uint8_t buffer;
  float index = 7;
  // The pointers come first, the work buffer among them, then the size, then the step.
  EXPECT_EQ(ErrNullPointer, olmiQualityIndex_8u32f_C1R(image, 0, image, 0, {0, 1}, &index, nullptr));
  EXPECT_EQ(ErrSize, olmiQualityIndex_8u32f_C1R(image, 0, image, 0, {0, 1}, &index, &buffer));
  EXPECT_EQ(ErrStep, olmiQualityIndex_8u32f_C1R(image, 1, image, 0, {1, 1}, &index, &buffer));
  EXPECT_EQ(7, index);
}

}  // namespace olmi::test

/*
 * Tests alpha compositing, premultiplication and colour keys against formulas written out in long
 * double or wide integers. composed gives the wanted value, nearly turns a result within tolerance
 * into an exact match, and the check templates run the functions they are given over several
 * widths and, for compositing, over all operators. Results made in place, in the second image,
 * have to equal those written to a separate destination. Further tests fix single values,
 * overlapping memory, the matching of keys and the order of argument checks.
 */
#include <olmi/compositing.h>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// The alpha that counts as 1: 255 for uint8_t, 32767 for int16_t, 1 for float. For signed types
// only the positive half is a proper alpha.
template <class T>
constexpr long double opaque = std::is_integral_v<T> ? (long double)(std::numeric_limits<T>::max()) : 1;

// The result in exact arithmetic, limited to the type. Alphas are parts of 1.
template <class T>
long double composed(int type, long double A, long double a, long double B, long double b) {
  // Types below the flag have plain colours, which are weighted with their alpha first; for the
  // others that has been done already. From there on both groups share the table, and the
  // remainder picks the operator.
  if (type < AlphaPremulFlag) A *= a, B *= b;
  // The first entry is AlphaOver: plain colours 200 at alpha 0.5 over 100 at alpha 1 give 100 +
  // 100 * 0.5 = 150.
  const long double results[] = {A + B * (1 - a),           A * b, A * (1 - b), A * b + B * (1 - a),
                                 A * (1 - b) + B * (1 - a), A + B};
  const long double result = results[type % AlphaPremulFlag];
  // Floats may pass 1, while integers stop at the limits of their type.
  if (!std::is_integral_v<T>) return result;
  return std::clamp<long double>(result, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max());
}

// Rounding may go either way. Among floats it is a matter of some last bits.
template <class T>
T nearly(T got, long double want) {
  const long double error = std::abs(got - want);
  // Returning got makes the comparison in the caller succeed, and returning the wanted value makes
  // it fail. For integers a wanted 32.5 lets 31 to 34 pass. A NaN fails the test for error and is
  // never let through.
  return error <= (std::is_integral_v<T> ? 1.5L : 1e-6L * (1 + std::abs(want))) ? got : T(want);
}

// Colours of any kind, alphas from 0 to full scale with both ends among them.
template <class T>
void fillPixels(TestImage<T>& image, int channels) {
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width * image.channels; x++) {
      // With channels == 1 each value is an alpha, whatever the image's own channel count. Integer
      // colours keep what the image was made with, while float ones are replaced to lie between 0
      // and 1.
      const bool isAlpha = channels == 1 || x % channels == channels - 1;
      // One value in six is 0 and one in six full scale, which the even spread of the rest would
      // seldom hit.
      const int kind = int(random()() % 6);
      const long double part = kind == 0 ? 0 : kind == 1 ? 1 : (random()() % 10001) / 10000.0L;
      if (isAlpha || !std::is_integral_v<T>) image.set(x, y, T(part * opaque<T>));
    }
  // The checks read their inputs through was, which has to give the new values.
  image.remember();
}

template <class T, class Pixels, class PixelsInPlace, class Alphas>
void checkPixels(Pixels pixels, PixelsInPlace inPlace, Alphas alphas) {
  for (int type = 0; type < 12; type++)
    for (int width : {1, 5, 16, 67}) {
      TestImage<T> a(width, 2, 4), b(width, 2, 4), dst(width, 2, 4);
      fillPixels(a, 4), fillPixels(b, 4);
      const auto expected = [&](int x, int y) {
        // x | 3 is the index of the alpha in the same pixel: for x = 5 it is 7.
        const long double M = opaque<T>, alphaA = a.was(x | 3, y) / M, alphaB = b.was(x | 3, y) / M;
        const bool isAlpha = x % 4 == 3;
        // An alpha is treated as a plain colour of full scale, so that AlphaOver gives M * (a + b
        // * (1 - a)). type % 6 takes away the premultiplied flag, with which the factor a would be
        // lost.
        if (isAlpha) return composed<T>(type % 6, M, alphaA, M, alphaB);
        return composed<T>(type, a.was(x, y), alphaA, b.was(x, y), alphaB);
      };
      EXPECT_EQ(Ok, pixels(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, dst.roi(), type));
      expectImage(dst, [&](int x, int y) { return nearly(dst.at(x, y), expected(x, y)); });
      // The result goes into the second image and has to equal dst exactly, without any tolerance.
      EXPECT_EQ(Ok, inPlace(a.pixels, a.step, b.pixels, b.step, b.roi(), type));
      expectImage(b, [&](int x, int y) { return dst.at(x, y); });

      // Images of nothing but alphas follow the same rule as the fourth channel above.
      TestImage<T> alphaA(width, 2, 1), alphaB(width, 2, 1), alone(width, 2, 1);
      fillPixels(alphaA, 1), fillPixels(alphaB, 1);
      EXPECT_EQ(Ok, alphas(alphaA.pixels, alphaA.step, alphaB.pixels, alphaB.step, alone.pixels, alone.step,
                           alone.roi(), type));
      expectImage(alone, [&](int x, int y) {
        const long double M = opaque<T>;
        return nearly(alone.at(x, y), composed<T>(type % 6, M, alphaA.at(x, y) / M, M, alphaB.at(x, y) / M));
      });
    }
}

TEST(AlphaComp, OperatorsAndTypes) {
  checkPixels<uint8_t>(olmiAlphaComp_8u_AC4R, olmiAlphaComp_8u_AC4IR, olmiAlphaComp_8u_AC1R);
  checkPixels<uint16_t>(olmiAlphaComp_16u_AC4R, olmiAlphaComp_16u_AC4IR, olmiAlphaComp_16u_AC1R);
  checkPixels<int16_t>(olmiAlphaComp_16s_AC4R, olmiAlphaComp_16s_AC4IR, olmiAlphaComp_16s_AC1R);
  checkPixels<int32_t>(olmiAlphaComp_32s_AC4R, olmiAlphaComp_32s_AC4IR, olmiAlphaComp_32s_AC1R);
  checkPixels<uint32_t>(olmiAlphaComp_32u_AC4R, olmiAlphaComp_32u_AC4IR, olmiAlphaComp_32u_AC1R);
  checkPixels<float>(olmiAlphaComp_32f_AC4R, olmiAlphaComp_32f_AC4IR, olmiAlphaComp_32f_AC1R);
}

// Values next to a half are fixed, approximations included.
TEST(AlphaComp, ExactValues) {
  struct Case {
    int type;
    uint8_t A, a, B, b, colour, alpha;
  };
  // The first two cases both have the alpha 37 * 224 / 255 = 32.502, which comes out as 32 for
  // plain colours and as 33 for premultiplied ones. The colour of the AlphaXor case is 63.50 and
  // becomes 63. These results are fixed as they are, so a change of formula that nearly would let
  // pass shows up here.
  for (const Case& c : {Case{AlphaIn, 255, 37, 0, 224, 32, 32},
                        {AlphaIn + AlphaPremulFlag, 255, 37, 0, 224, 224, 33},
                        {AlphaXor, 190, 189, 204, 224, 63, 81},
                        {AlphaPlus, 200, 255, 100, 255, 255, 255},
                        {AlphaOver + AlphaPremulFlag, 250, 10, 250, 10, 255, 20},
                        {AlphaATop, 0, 13, 255, 101, 96, 101}}) {
    const uint8_t a[] = {c.A, c.A, c.A, c.a}, b[] = {c.B, c.B, c.B, c.b};
    uint8_t dst[4];
    EXPECT_EQ(Ok, olmiAlphaComp_8u_AC4R(a, 4, b, 4, dst, 4, {1, 1}, c.type));
    EXPECT_EQ(c.colour, dst[1]) << c.type;
    EXPECT_EQ(c.alpha, dst[3]) << c.type;
  }
  // Alphas below 0 wrap or stop at the end of the type, as the operator says.
  int16_t x = -32768, dst;
  // The exact result is -32768 * -32768 / 32767, about 32769, which wraps around to 32769 - 65536
  // = -32767.
  EXPECT_EQ(Ok, olmiAlphaCompC_16s_C1R(&x, 2, 0, &x, 2, -32768, &dst, 2, {1, 1}, AlphaIn + AlphaPremulFlag));
  EXPECT_EQ(-32767, dst);
  int32_t negative = -5, same;
  // A second alpha of full scale has to give back the colour unchanged, even a negative one.
  EXPECT_EQ(Ok, olmiAlphaCompC_32s_C1R(&negative, 4, 0, &negative, 4, 2147483647, &same, 4, {1, 1},
                                       AlphaIn + AlphaPremulFlag));
  EXPECT_EQ(-5, same);
}

template <class T>
struct Planes {
  explicit Planes(int width) {
    for (int i = 0; i < 4; i++) plane.emplace_back(width, 3, 1);
    // The pointers are taken in a loop of their own, when the vector has stopped growing, since
    // emplace_back may move the images it holds.
    for (int i = 0; i < 4; i++) pixels[i] = plane[i].pixels;
  }
  std::vector<TestImage<T>> plane;
  T* pixels[4];
};

template <class T, class Run, class InPlace, class Expected>
void checkPlanes(Run run, InPlace inPlace, Expected expected) {
  Planes<T> a(37), b(37), dst(37);
  // One step is passed for all planes, which relies on images of equal size and type having equal
  // steps.
  const int step = dst.plane[0].step;
  EXPECT_EQ(Ok, run(a.pixels, b.pixels, dst.pixels, step, dst.plane[0].roi()));
  for (int i = 0; i < 4; i++)
    expectImage(dst.plane[i], [&](int x, int y) {
      const T got = dst.plane[i].at(x, y);
      return nearly(got, expected(i, a, b, x, y, dst.plane[i].was(x, y)));
    });
  EXPECT_EQ(Ok, inPlace(a.pixels, b.pixels, step, dst.plane[0].roi()));
  // The fourth plane is left out, because with constant alphas dst keeps its old one, which has no
  // reason to match that of b.
  for (int i = 0; i < 3; i++) expectImage(b.plane[i], [&](int x, int y) { return dst.plane[i].at(x, y); });
}

TEST(AlphaComp, Planes) {
  const int type = AlphaOver;
  checkPlanes<uint16_t>(
      [=](auto a, auto b, auto dst, int step, RoiSize roi) {
        return olmiAlphaComp_16u_AP4R(a, step, b, step, dst, step, roi, type);
      },
      [=](auto a, auto b, int step, RoiSize roi) { return olmiAlphaComp_16u_AP4IR(a, step, b, step, roi, type); },
      [=](int i, auto& a, auto& b, int x, int y, uint16_t) {
        const long double M = 65535, alphaA = a.plane[3].was(x, y) / M, alphaB = b.plane[3].was(x, y) / M;
        if (i == 3) return composed<uint16_t>(type, M, alphaA, M, alphaB);
        return composed<uint16_t>(type, a.plane[i].was(x, y), alphaA, b.plane[i].was(x, y), alphaB);
      });
  checkPlanes<uint8_t>(
      [=](auto a, auto b, auto dst, int step, RoiSize roi) {
        return olmiAlphaCompC_8u_AP4R(a, step, 100, b, step, 200, dst, step, roi, type);
      },
      [=](auto a, auto b, int step, RoiSize roi) {
        return olmiAlphaCompC_8u_AP4IR(a, step, 100, b, step, 200, roi, type);
      },
      [=](int i, auto& a, auto& b, int x, int y, uint8_t was) -> long double {
        // Constant alphas leave the fourth plane as it was. The lambda names its return type since
        // was is a uint8_t and composed returns a long double.
        if (i == 3) return was;
        return composed<uint8_t>(type, a.plane[i].was(x, y), 100 / 255.0L, b.plane[i].was(x, y), 200 / 255.0L);
      });
}

template <class T, class Run>
void checkConstants(Layout layout, Run run) {
  const int channels = layout.channels;
  for (int type = 0; type < 12; type++)
    for (int width : {3, 70}) {
      TestImage<T> a(width, 3, channels), b(width, 3, channels), dst(width, 3, channels);
      if (!std::is_integral_v<T>) fillPixels(a, 1), fillPixels(b, 1);
      // Neither alpha is 0 or full scale, so that no term of the formulas drops out. The first is
      // cut from 76.5 to 76 for uint8_t, and the expected values use the cut number.
      const T alphaA = T(opaque<T> * 0.3L), alphaB = T(opaque<T> * 0.8L);
      EXPECT_EQ(Ok, run(a.pixels, a.step, alphaA, b.pixels, b.step, alphaB, dst.pixels, dst.step, dst.roi(), type));
      expectImage(dst, [&](int x, int y) {
        // With AC4 the fourth value has to stay as it was, while with C4 it is composited like any
        // colour.
        if (layout.keepsAlpha && x % 4 == 3) return dst.was(x, y);
        const long double M = opaque<T>;
        return nearly(dst.at(x, y), composed<T>(type, a.at(x, y), alphaA / M, b.at(x, y), alphaB / M));
      });
    }
}

TEST(AlphaCompC, OperatorsAndTypes) {
  checkConstants<uint8_t>(C1, olmiAlphaCompC_8u_C1R);
  checkConstants<uint8_t>(C3, olmiAlphaCompC_8u_C3R);
  checkConstants<uint8_t>(C4, olmiAlphaCompC_8u_C4R);
  checkConstants<uint8_t>(AC4, olmiAlphaCompC_8u_AC4R);
  checkConstants<uint16_t>(C3, olmiAlphaCompC_16u_C3R);
  checkConstants<uint16_t>(AC4, olmiAlphaCompC_16u_AC4R);
  checkConstants<int16_t>(C1, olmiAlphaCompC_16s_C1R);
  checkConstants<int32_t>(C1, olmiAlphaCompC_32s_C1R);
  checkConstants<uint32_t>(C1, olmiAlphaCompC_32u_C1R);
  checkConstants<float>(C1, olmiAlphaCompC_32f_C1R);
}

TEST(AlphaCompC, OverlappingRowsGoInOrder) {
  float row[100] = {5};
  // The destination starts one pixel after the source, and with a second alpha of 1 the operator
  // merely copies. The 5 gets to the end only if each pixel is stored before the next one is read.
  EXPECT_EQ(Ok, olmiAlphaCompC_32f_C1R(row, 400, 0, row, 400, 1, row + 1, 400, {99, 1}, AlphaIn + AlphaPremulFlag));
  for (float x : row) EXPECT_EQ(5, x);

  // Each row is made from the one above it, that from the first one.
  int32_t rows[25][4] = {{1, 2, 3, 4}}, *const first = rows[0], *const second = rows[1], M = INT32_MAX;
  // The destination lies one whole row below the source, so here only the order of the rows
  // matters: each has to be finished before it serves as the source of the next.
  EXPECT_EQ(Ok, olmiAlphaCompC_32s_C1R(first, 16, M, first, 16, M, second, 16, {4, 24}, AlphaIn));
  for (const auto& row : rows) EXPECT_EQ(0, std::memcmp(first, row, sizeof row));
}

TEST(AlphaCompC, InAndOutLeaveTheSecondImageAlone) {
  // The address isn't null and so passes a check for null pointers, but reading from it would
  // normally crash. AlphaIn needs only the second image's alpha, and with both alphas at full
  // scale it gives back 40000.
  const uint16_t a = 40000, *const nowhere = reinterpret_cast<const uint16_t*>(64);
  uint16_t dst;
  EXPECT_EQ(Ok, olmiAlphaCompC_16u_C1R(&a, 2, 65535, nowhere, 2, 65535, &dst, 2, {1, 1}, AlphaIn));
  EXPECT_EQ(a, dst);
}

template <class T>
T part(T x, T alpha) {
  // Adding M before the division by 2 * M rounds to the nearest: 5 at alpha 77 is 385 / 255 =
  // 1.51, and (770 + 255) / 510 gives 2. M is odd, so an exact half can't occur. The product needs
  // 64 bits, as 65535 * 65535 * 2 doesn't fit in 32.
  const uint64_t M = std::numeric_limits<T>::max();
  return T((uint64_t(x) * alpha * 2 + M) / (2 * M));
}

template <class T, class Pixels, class ByConstant>
void checkPremul(Pixels pixels, ByConstant byConstant, Layout layout) {
  for (int width : {1, 17, 66}) {
    TestImage<T> src(width, 3, layout.channels), dst(width, 3, layout.channels);
    const T alpha = T(random()());
    EXPECT_EQ(Ok, byConstant(src.pixels, src.step, alpha, dst.pixels, dst.step, dst.roi()));
    // Unlike in compositing, the fourth value of AC4 is written here: it receives the constant
    // alpha.
    expectImage(dst, [&](int x, int y) { return layout.keepsAlpha && x % 4 == 3 ? alpha : part(src.at(x, y), alpha); });
    // C1 and C3 have no alpha in the pixel to multiply by, so for them the argument pixels goes
    // unused.
    if (!layout.keepsAlpha) continue;
    EXPECT_EQ(Ok, pixels(src.pixels, src.step, dst.pixels, dst.step, dst.roi()));
    expectImage(dst, [&](int x, int y) { return x % 4 == 3 ? src.at(x, y) : part(src.at(x, y), src.at(x | 3, y)); });
  }
}

TEST(AlphaPremul, RoundsToNearest) {
  checkPremul<uint8_t>(olmiAlphaPremul_8u_AC4R, olmiAlphaPremulC_8u_AC4R, AC4);
  checkPremul<uint8_t>(olmiAlphaPremul_8u_AC4R, olmiAlphaPremulC_8u_C3R, C3);
  checkPremul<uint16_t>(olmiAlphaPremul_16u_AC4R, olmiAlphaPremulC_16u_AC4R, AC4);
  checkPremul<uint16_t>(olmiAlphaPremul_16u_AC4R, olmiAlphaPremulC_16u_C1R, C1);

  Planes<uint8_t> src(40), dst(40);
  const RoiSize roi = dst.plane[0].roi();
  const int step = dst.plane[0].step;
  // This call copies the alpha plane to the destination, while the one with a constant fills it
  // with 77.
  EXPECT_EQ(Ok, olmiAlphaPremul_8u_AP4R(src.pixels, step, dst.pixels, step, roi));
  for (int i = 0; i < 4; i++)
    expectImage(dst.plane[i], [&](int x, int y) {
      return i == 3 ? src.plane[3].at(x, y) : part(src.plane[i].at(x, y), src.plane[3].at(x, y));
    });
  EXPECT_EQ(Ok, olmiAlphaPremulC_8u_AP4R(src.pixels, step, 77, dst.pixels, step, roi));
  for (int i = 0; i < 4; i++)
    expectImage(dst.plane[i],
                [&](int x, int y) -> uint8_t { return i == 3 ? 77 : part<uint8_t>(src.plane[i].at(x, y), 77); });
}

// Pixels have the key, or all of it but one channel.
template <class T, class Key>
void checkColorKey(int channels, StatusCode (*call)(const T*, int, const T*, int, T*, int, RoiSize, Key)) {
  // The first channel's key is the highest uint8_t or uint16_t, so that adding 1 to it below wraps
  // around to 0.
  const T key[] = {T(-1), 4, 6, 250};
  // Key is deduced from the function: either a pointer to one value per channel or a single value.
  Key argument;
  if constexpr (std::is_pointer_v<Key>)
    argument = key;
  else
    argument = *key;
  for (int width : widths) {
    TestImage<T> a(width, 3, channels), dst(width, 3, channels);
    const TestImage<T> b(width, 3, channels, 0);
    // Pixel i is off by one in channel i % 7 if there is such a channel, and has the key
    // otherwise. With 3 channels, pixels 0 to 2 differ in one channel each and 3 to 6 match, so a
    // comparison that leaves out a channel is caught.
    for (int i = 0; i < width * 3; i++)
      for (int k = 0, other = i % 7; k < channels; k++)
        a.set(i % width * channels + k, i / width, T(key[k] + (k == other)));
    ASSERT_EQ(Ok, call(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, dst.roi(), argument));
    expectImage(dst, [&](int x, int y) {
      // y * width + x / channels is the pixel number i of the loop above.
      const bool keyed = (y * width + x / channels) % 7 >= channels;
      return keyed ? b.at(x, y) : a.at(x, y);
    });
  }
}

TEST(CompColorKey, LetsTheSecondImageThrough) {
  checkColorKey<uint8_t>(1, olmiCompColorKey_8u_C1R);
  checkColorKey<uint8_t>(3, olmiCompColorKey_8u_C3R);
  checkColorKey<uint8_t>(4, olmiCompColorKey_8u_C4R);
  checkColorKey<uint16_t>(1, olmiCompColorKey_16u_C1R);
  checkColorKey<int16_t>(3, olmiCompColorKey_16s_C3R);
  checkColorKey<int16_t>(4, olmiCompColorKey_16s_C4R);
}

TEST(AlphaCompColorKey, CompositesWhatHasNotTheKey) {
  const uint8_t key[] = {1, 2, 3, 4};
  TestImage<uint8_t> a(37, 3, 4), dst(37, 3, 4);
  const TestImage<uint8_t> b(37, 3, 4);
  // Keyed pixels are put only into the middle row, at every third place, so that they alternate
  // with composited ones.
  for (int x = 0; x < 37; x += 3)
    for (int k = 0; k < 4; k++) a.set(4 * x + k, 1, key[k]);
  const auto call = [&](const uint8_t* key, int type) {
    return olmiAlphaCompColorKey_8u_AC4R(a.pixels, a.step, 201, b.pixels, b.step, 77, dst.pixels, dst.step, dst.roi(),
                                         key, type);
  };
  for (int type = AlphaOver; type <= AlphaPlus; type++) {
    ASSERT_EQ(Ok, call(key, type));
    // The weights of the two plain colours for each operator, which are the formulas of composed
    // multiplied out with the constant alphas p and q. The operator's number is the index.
    const double p = 201 / 255., q = 77 / 255., first[] = {p, p * q, p * (1 - q), p * q, p * (1 - q), p},
                 second[] = {q * (1 - p), 0, 0, q * (1 - p), q * (1 - p), q};
    for (int y = 0; y < 3; y++)
      for (int x = 0; x < 37 * 4; x++) {
        // The alpha comes first, as it stays untouched in keyed pixels too. A keyed pixel shows
        // the second image as it is, not weighted with the alpha 77.
        if (x % 4 == 3)
          ASSERT_EQ(dst.was(x, y), dst.at(x, y));
        else if (y == 1 && x / 4 % 3 == 0)
          ASSERT_EQ(b.at(x, y), dst.at(x, y));
        else
          ASSERT_NEAR(std::min(255., a.at(x, y) * first[type] + b.at(x, y) * second[type]), dst.at(x, y), 0.51);
      }
  }
  EXPECT_EQ(ErrNullPointer, call(nullptr, AlphaOver));
  // The premultiplied variants are refused here, though the functions without a key take them.
  EXPECT_EQ(ErrAlphaType, call(key, AlphaOver + AlphaPremulFlag));
}

TEST(AlphaComp, ChecksItsArguments) {
  uint8_t a[4] = {}, *three[] = {a, a, a, nullptr}, *four[] = {a, a, a, a};
  const RoiSize one{1, 1}, none{0, 1};
  // All three arguments are wrong here, and the next calls put them right one by one: pointers are
  // checked first, then the size, then the type. 12 is the first number past the valid types.
  EXPECT_EQ(ErrNullPointer, olmiAlphaComp_8u_AC4R(a, 4, nullptr, 4, a, 4, none, 12));
  EXPECT_EQ(ErrSize, olmiAlphaComp_8u_AC4R(a, 4, a, 4, a, 4, none, 12));
  for (int type : {12, -1}) EXPECT_EQ(ErrAlphaType, olmiAlphaComp_8u_AC4R(a, 4, a, 4, a, 4, one, type));
  // Steps of zero or below are accepted for this single row, unlike in the border and box
  // functions.
  EXPECT_EQ(Ok, olmiAlphaComp_8u_AC4R(a, 0, a, -4, a, 0, one, AlphaPlus));
  EXPECT_EQ(ErrNullPointer, olmiAlphaComp_8u_AP4R(four, 1, four, 1, three, 1, none, 12));
  // The alphas come as constants, yet a null pointer to the fourth plane is still refused.
  EXPECT_EQ(ErrNullPointer, olmiAlphaCompC_8u_AP4IR(three, 1, 0, four, 1, 0, one, AlphaOver));
  EXPECT_EQ(ErrAlphaType, olmiAlphaCompC_8u_AP4R(four, 1, 0, four, 1, 0, four, 1, one, 12));
  EXPECT_EQ(ErrNullPointer, olmiAlphaPremulC_8u_AP4R(three, 1, 9, four, 1, none));
  EXPECT_EQ(ErrSize, olmiAlphaPremul_8u_AC4IR(a, 4, none));
}

}  // namespace olmi::test

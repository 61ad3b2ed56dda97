/*
 * Checks comparisons, bitwise operations, shifts, per-element extremes and the median against
 * plain scalar code run over the same pixels. The templated checkers take the functions under test
 * as pointers, make a call and hand expectImage a lambda that works out what an element should be.
 * Where calls are chained in place, remember() follows a checked result, so that was() yields the
 * input of the next call after the pixels have been overwritten. Macros paste type and layout into
 * the function names, and separate tests pin down which error wins when several arguments are bad.
 */
#include <olmi/logic.h>

#include <cmath>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// Few values, so that many pairs are equal.
template <class T>
TestImage<T> closeValues(int width, int channels) {
  TestImage<T> image(width, 3, channels);
  // Signed and floating types get -1 or 0, unsigned ones 254 or 255, so less, equal and greater
  // all turn up often between two such images.
  for (int y = 0; y < 3; y++)
    for (int x = 0; x < width * channels; x++) image.set(x, y, T(std::is_signed_v<T> ? -1 : 254) + T(random()() % 2));
  // A NaN stands at the very start of the first row and at the very end of the second, so both
  // ends of a row meet one. Integers have no such value, hence the constexpr test.
  if constexpr (std::is_floating_point_v<T>) image.set(0, 0, NAN), image.set(width * channels - 1, 1, NAN);
  image.remember();
  return image;
}

template <class T>
bool holds(int op, T x, T y) {
  // With a NaN on either side all five comparisons are false, which is what the two-image
  // functions are held to.
  return op == CmpLess ? x < y : op == CmpLessEq ? x <= y : op == CmpEq ? x == y : op == CmpGreaterEq ? x >= y : x > y;
}

// The mask of a call for every width, where `pass(x, y)` tells whether an element passes.
template <class T, class Call, class Pass>
void checkMask(Layout layout, Call call, Pass pass) {
  for (int width : widths) {
    const auto a = closeValues<T>(width, layout.channels), b = closeValues<T>(width, layout.channels);
    TestImage<uint8_t> mask(width, 3, 1);
    ASSERT_EQ(Ok, call(a, b, mask));
    expectImage(mask, [&](int x, int y) {
      // A pixel passes only if its first layout.colours() elements all do; elements after them
      // have no say. The remainder i % channels turns the position in the row into a channel: with
      // three channels, pixel 2 starts at i = 6, which is channel 0 again.
      bool all = true;
      for (int i = x * layout.channels; i < x * layout.channels + layout.colours(); i++)
        all = all && pass(a.at(i, y), b.at(i, y), i % layout.channels);
      return uint8_t(all ? 255 : 0);
    });
  }
}

template <class T, class Value>
void checkCompare(Layout layout, StatusCode (*images)(const T*, int, const T*, int, uint8_t*, int, RoiSize, int),
                  StatusCode (*constant)(const T*, int, Value, uint8_t*, int, RoiSize, int)) {
  // Braced initialisers are evaluated in order, so value[0] is already set when the later ones
  // read it. Signed types get -1, -1, 0, -1 and unsigned ones 254, 254, 255, 254: both values that
  // closeValues produces, with the third channel different, so that mixed-up channels show.
  const T value[4] = {T(std::is_signed_v<T> ? -1 : 254), value[0], T(value[0] + 1), value[0]};
  for (int op = CmpLess; op <= CmpGreater; op++) {
    SCOPED_TRACE(testing::Message() << layout.channels << " channels, operator " << op);
    checkMask<T>(
        layout,
        [&](auto& a, auto& b, auto& mask) {
          return images(a.pixels, a.step, b.pixels, b.step, mask.pixels, mask.step, mask.roi(), op);
        },
        [=](T x, T y, int) { return holds(op, x, y); });
    // Against a constant a NaN pixel counts as passing for CmpGreaterEq and CmpGreater, unlike in
    // the comparison of two images above. The test x != x is true for NaN alone, and the
    // operator's place in the order picks those two.
    checkMask<T>(
        layout,
        [&](auto& a, auto&, auto& mask) {
          // The forms for several channels take a pointer to one constant per channel, the
          // single-channel form takes the constant itself. Value is deduced from the function
          // passed in, and constexpr keeps the call that wouldn't compile out of the instance.
          if constexpr (std::is_pointer_v<Value>)
            return constant(a.pixels, a.step, value, mask.pixels, mask.step, mask.roi(), op);
          else
            return constant(a.pixels, a.step, *value, mask.pixels, mask.step, mask.roi(), op);
        },
        [&](T x, T, int i) { return holds(op, x, value[i]) || (op >= CmpGreaterEq && x != x); });
  }
}

#define COMPARE(type, T)                                                    \
  checkCompare<T>(C1, olmiCompare_##type##_C1R, olmiCompareC_##type##_C1R); \
  checkCompare<T>(C3, olmiCompare_##type##_C3R, olmiCompareC_##type##_C3R); \
  checkCompare<T>(C4, olmiCompare_##type##_C4R, olmiCompareC_##type##_C4R); \
  checkCompare<T>(AC4, olmiCompare_##type##_AC4R, olmiCompareC_##type##_AC4R)

TEST(Compare, MasksThePixelsWhoseColoursAllPass) {
  COMPARE(8u, uint8_t);
  COMPARE(16u, uint16_t);
  COMPARE(16s, int16_t);
  COMPARE(32f, float);
}

TEST(Compare, ChecksArgumentsInOrder) {
  const uint8_t src[3] = {}, *none = nullptr;
  uint8_t dst[3] = {7, 7, 7};
  // Step and width are wrong here too, yet the null pointer is reported; the next line shows that
  // a bad step comes before a bad size.
  EXPECT_EQ(ErrNullPointer, olmiCompareC_8u_C3R(src, 0, none, dst, 1, {0, 1}, CmpEq));
  EXPECT_EQ(ErrStep, olmiCompareC_8u_C3R(src, 3, src, dst, 0, {0, 1}, CmpEq));
  EXPECT_EQ(ErrSize, olmiCompareC_8u_C3R(src, 3, src, dst, 1, {1, 0}, CmpEq));
  EXPECT_EQ(ErrStep, olmiCompare_8u_C1R(src, 3, src, 0, dst, 1, {0, 1}, CmpEq));
  // For this operator the call succeeds without writing the mask, so the 7 stays, where a real
  // comparison would have stored 255 or 0.
  EXPECT_EQ(Ok, olmiCompare_8u_C1R(src, 3, src, 3, dst, 3, {1, 1}, 5)) << "nothing is asked";
  EXPECT_EQ(7, dst[0]);
}

TEST(CompareEqualEps, AllowsADifferenceInEveryChannel) {
  // With a tolerance of 0.5 the pair 1 and 1.5 lies just inside and 1.5000001 just outside. Two
  // infinities never match, even with an infinite tolerance, because their difference is NaN;
  // infinity and 1 differ by infinity, which is within an infinite tolerance but not within 0.5.
  const float inf = INFINITY, a[] = {1, 1, inf, -0.0f, NAN, inf}, b[] = {1.5f, 1.5000001f, inf, 0, 1, 1};
  const uint8_t near[] = {255, 0, 0, 255, 0, 0}, infinitelyNear[] = {255, 255, 0, 255, 0, 255};
  uint8_t mask[6];
  const auto compare = [&](float eps) { return olmiCompareEqualEps_32f_C1R(a, 24, b, 24, mask, 6, {6, 1}, eps); };
  EXPECT_EQ(Ok, compare(0.5f));
  EXPECT_EQ(0, std::memcmp(near, mask, 6));
  EXPECT_EQ(Ok, compare(inf));
  EXPECT_EQ(0, std::memcmp(infinitelyNear, mask, 6));
  EXPECT_EQ(ErrNegativeEps, compare(-1));
  EXPECT_EQ(ErrSize, olmiCompareEqualEps_32f_C1R(a, 24, b, 24, mask, 6, {0, 1}, -1));
  // A NaN tolerance isn't negative, so it is accepted, but no difference is within it and the
  // whole mask becomes 0.
  EXPECT_EQ(Ok, compare(NAN));
  for (uint8_t m : mask) EXPECT_EQ(0, m);

  // The constant has three entries, so the fourth channel can't take part: the 9 in the first
  // pixel does no harm. The second pixel fails because 4 is 1 away from 3.
  const float pixels[] = {1, 2, 3, 9, 1, 2, 4, 3}, value[] = {1.5f, 2, 3};
  EXPECT_EQ(Ok, olmiCompareEqualEpsC_32f_AC4R(pixels, 32, value, mask, 2, {2, 1}, 0.5f));
  EXPECT_EQ(255, mask[0]);
  EXPECT_EQ(0, mask[1]);
}

// Every form of a function of two operands: with two images or with a constant, in place or not.
template <class T, class Value>
void checkLogic(Layout layout, T (*op)(T x, T y), StatusCode (*images)(const T*, int, const T*, int, T*, int, RoiSize),
                StatusCode (*imagesInPlace)(const T*, int, T*, int, RoiSize),
                StatusCode (*constant)(const T*, int, Value, T*, int, RoiSize),
                StatusCode (*constantInPlace)(Value, T*, int, RoiSize)) {
  // The constants are cut down to T and still differ in each channel: as bytes they are 0x5a,
  // 0xf1, 0x78 and 0x1f.
  const T values[] = {T(0x5a5a5a5a), T(0x0ff00ff1), T(0x12345678), T(0x7654321f)};
  Value value;
  if constexpr (std::is_pointer_v<Value>)
    value = values;
  else
    value = values[0];
  for (int width : {1, 65, 261}) {
    const TestImage<T> a(width, 3, layout.channels), b(width, 3, layout.channels, 0);
    TestImage<T> dst(width, 3, layout.channels);
    // Remembering the result after the check chains the four calls below. The second call, for
    // instance, must give a op (a op b), since its destination still holds the first result, so
    // their order can't change without changing the operands given to expect.
    const auto expect = [&](auto x, auto y) {
      expectImage(dst, [&](int i, int row) {
        return layout.keepsAlpha && i % 4 == 3 ? dst.was(i, row) : op(x(i, row), y(i, row));
      });
      dst.remember();
    };
    const auto atA = [&](int x, int y) { return a.at(x, y); };
    const auto atB = [&](int x, int y) { return b.at(x, y); };
    const auto was = [&](int x, int y) { return dst.was(x, y); };
    const auto constants = [&](int x, int) { return values[x % layout.channels]; };
    ASSERT_EQ(Ok, images(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, dst.roi()));
    expect(atA, atB);
    ASSERT_EQ(Ok, imagesInPlace(a.pixels, a.step, dst.pixels, dst.step, dst.roi()));
    expect(atA, was);
    ASSERT_EQ(Ok, constant(a.pixels, a.step, value, dst.pixels, dst.step, dst.roi()));
    expect(atA, constants);
    ASSERT_EQ(Ok, constantInPlace(value, dst.pixels, dst.step, dst.roi()));
    expect(was, constants);
  }
}

// LOGIC_OF(C3, And, 8u, uint8_t, &) names olmiAnd_8u_C3R, olmiAnd_8u_C3IR, olmiAndC_8u_C3R and
// olmiAndC_8u_C3IR. The cast is needed because small integers are promoted to int before the
// operator is applied.
#define LOGIC_OF(L, Family, type, T, op)                                                                      \
  checkLogic<T>(                                                                                              \
      L, [](T x, T y) { return T(x op y); }, olmi##Family##_##type##_##L##R, olmi##Family##_##type##_##L##IR, \
      olmi##Family##C_##type##_##L##R, olmi##Family##C_##type##_##L##IR)
#define LOGIC(...)           \
  LOGIC_OF(C1, __VA_ARGS__); \
  LOGIC_OF(C3, __VA_ARGS__); \
  LOGIC_OF(C4, __VA_ARGS__); \
  LOGIC_OF(AC4, __VA_ARGS__)
#define LOGIC_OF_ALL_TYPES(Family, op) \
  LOGIC(Family, 8u, uint8_t, op);      \
  LOGIC(Family, 16u, uint16_t, op);    \
  LOGIC(Family, 32s, int32_t, op)

TEST(Logic, CombinesBits) {
  LOGIC_OF_ALL_TYPES(And, &);
  LOGIC_OF_ALL_TYPES(Or, |);
  LOGIC_OF_ALL_TYPES(Xor, ^);
}

TEST(Logic, ChecksArgumentsInOrder) {
  uint8_t image[4] = {};
  const uint32_t* none = nullptr;
  EXPECT_EQ(ErrNullPointer, olmiLShiftC_8u_C3IR(none, image, 0, {0, 1}));
  EXPECT_EQ(ErrStep, olmiAnd_8u_C1R(image, 4, image, 0, image, 4, {0, 1}));
  EXPECT_EQ(ErrStep, olmiOrC_8u_C1IR(1, image, 0, {0, 1}));
  EXPECT_EQ(ErrStep, olmiNot_8u_C1IR(image, 0, {0, 1}));
  EXPECT_EQ(ErrStep, olmiRShiftC_8u_C1IR(1, image, 0, {0, 1}));
  EXPECT_EQ(ErrSize, olmiXor_8u_C1IR(image, 4, image, 4, {1, 0}));
}

TEST(Not, FlipsEveryBitButAlpha) {
  const TestImage<uint8_t> src(70, 3, 4);
  TestImage<uint8_t> dst(70, 3, 4);
  ASSERT_EQ(Ok, olmiNot_8u_C4R(src.pixels, src.step, dst.pixels, dst.step, dst.roi()));
  expectImage(dst, [&](int x, int y) { return uint8_t(~src.at(x, y)); });
  // The second call undoes the first in the colours, 0x5a to 0xa5 and back to 0x5a, while alpha
  // must keep its flipped value. That value is known only from what is remembered here.
  dst.remember();
  ASSERT_EQ(Ok, olmiNot_8u_AC4IR(dst.pixels, dst.step, dst.roi()));
  expectImage(dst, [&](int x, int y) { return x % 4 == 3 ? dst.was(x, y) : src.at(x, y); });
}

template <class T, class Value>
void checkShift(Layout layout, bool left, StatusCode (*function)(const T*, int, Value, T*, int, RoiSize),
                StatusCode (*inPlace)(Value, T*, int, RoiSize)) {
  constexpr uint32_t width = sizeof(T) * 8;
  // The counts reach up to, onto and past the width of the type: 7, 8 and 9 for bytes.
  for (uint32_t n : {0u, 1u, 5u, width - 1, width, width + 1, 64u, 0xffffffffu}) {
    const uint32_t counts[] = {n, 3, n / 2, 1};
    Value value;
    if constexpr (std::is_pointer_v<Value>)
      value = counts;
    else
      value = n;
    const TestImage<T> src(67, 3, layout.channels);
    TestImage<T> dst(67, 3, layout.channels);
    const auto expect = [&](const TestImage<T>& from) {
      SCOPED_TRACE(testing::Message() << layout.channels << " channels, count " << n);
      expectImage(dst, [&](int x, int y) {
        const int channel = x % layout.channels;
        if (channel == 3 && layout.keepsAlpha) return dst.was(x, y);
        // C++ doesn't define shifting an int64_t by 64 or more, so the count is capped at 32. That
        // is enough for types of up to 32 bits: a left shift leaves only zero bits in T, a right
        // shift leaves 0, or -1 for a negative value.
        const uint32_t count = std::min(counts[channel], 32u);
        // When dst is checked after the in-place call, at() would already give the shifted value;
        // was() gives the one that went in.
        const int64_t v = from.was(x, y);
        return T(left ? v << count : v >> count);
      });
      dst.remember();
    };
    ASSERT_EQ(Ok, function(src.pixels, src.step, value, dst.pixels, dst.step, dst.roi()));
    expect(src);
    ASSERT_EQ(Ok, inPlace(value, dst.pixels, dst.step, dst.roi()));
    expect(dst);
  }
}

#define SHIFT(Family, left, type, T)                                                  \
  checkShift<T>(C1, left, olmi##Family##_##type##_C1R, olmi##Family##_##type##_C1IR); \
  checkShift<T>(C3, left, olmi##Family##_##type##_C3R, olmi##Family##_##type##_C3IR); \
  checkShift<T>(C4, left, olmi##Family##_##type##_C4R, olmi##Family##_##type##_C4IR); \
  checkShift<T>(AC4, left, olmi##Family##_##type##_AC4R, olmi##Family##_##type##_AC4IR)

TEST(Shift, TakesACountForEachChannel) {
  SHIFT(LShiftC, true, 8u, uint8_t);
  SHIFT(LShiftC, true, 16u, uint16_t);
  SHIFT(LShiftC, true, 32s, int32_t);
  SHIFT(RShiftC, false, 8u, uint8_t);
  SHIFT(RShiftC, false, 16u, uint16_t);
  SHIFT(RShiftC, false, 16s, int16_t);
  SHIFT(RShiftC, false, 32s, int32_t);
}

TEST(Every, PicksTheLargerOrTheSmallerValue) {
  // The last elements, 7 and 9, test alpha: the smaller would be 7, but the destination's 9 has to
  // stay.
  const int16_t a[] = {-300, 5, 7, 7}, b[] = {4, -6, 9, 9};
  int16_t large[4], small[4];
  std::copy_n(b, 4, large), std::copy_n(b, 4, small);
  EXPECT_EQ(Ok, olmiMaxEvery_16s_AC4IR(a, 8, large, 8, {1, 1}));
  EXPECT_EQ(Ok, olmiMinEvery_16s_AC4IR(a, 8, small, 8, {1, 1}));
  for (int i = 0; i < 4; i++) {
    EXPECT_EQ(i == 3 ? b[i] : std::max(a[i], b[i]), large[i]);
    EXPECT_EQ(i == 3 ? b[i] : std::min(a[i], b[i]), small[i]);
  }
  EXPECT_EQ(ErrSize, olmiMaxEvery_16s_AC4IR(a, 0, large, 8, {0, 1})) << "sizes come before steps";
}

// Where the comparison doesn't decide, the second image wins, and in place the destination.
TEST(Every, KeepsTheSecondOfTwoZerosAndOfWhatIsNoNumber) {
  const float a[] = {NAN, 1, 0.0f, 3}, b[] = {1, NAN, -0.0f, 4};
  float dst[4];
  // Larger and smaller must agree on these three pairs, since the second operand is the answer for
  // both. The sign bit is looked at because -0.0f == 0.0f holds.
  for (auto every : {olmiMaxEvery_32f_C1R, olmiMinEvery_32f_C1R}) {
    EXPECT_EQ(Ok, every(a, 16, b, 16, dst, 16, {3, 1}));
    EXPECT_EQ(1, dst[0]);
    EXPECT_TRUE(std::isnan(dst[1]));
    EXPECT_TRUE(std::signbit(dst[2]));
  }
  std::copy_n(b, 4, dst);
  EXPECT_EQ(Ok, olmiMinEvery_32f_C4IR(a, 16, dst, 16, {1, 1}));
  EXPECT_EQ(1, dst[0]);
  EXPECT_TRUE(std::signbit(dst[2]));
  EXPECT_EQ(3, dst[3]);
}

TEST(Median, IsTheMiddleOneOfThreePlanes) {
  const TestImage<uint8_t> a(130, 3, 1), b(130, 3, 1), c(130, 3, 1);
  TestImage<uint8_t> dst(130, 3, 1);
  const uint8_t* planes[] = {a.pixels, b.pixels, c.pixels};
  EXPECT_EQ(Ok, olmiMedian_8u_P3C1R(planes, a.step, dst.pixels, dst.step, dst.roi()));
  expectImage(dst, [&](int x, int y) {
    uint8_t v[] = {a.at(x, y), b.at(x, y), c.at(x, y)};
    std::sort(v, v + 3);
    return v[1];
  });
  // With no pixels to read the missing plane isn't noticed and the size is reported; with one
  // pixel the plane is reported before the zero steps.
  planes[1] = nullptr;
  EXPECT_EQ(ErrSize, olmiMedian_8u_P3C1R(planes, 0, dst.pixels, 0, {0, 1}));
  EXPECT_EQ(ErrNullPointer, olmiMedian_8u_P3C1R(planes, 0, dst.pixels, 0, {1, 1}));
}

}  // namespace olmi::test

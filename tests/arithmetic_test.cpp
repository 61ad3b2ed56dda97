/*
 * Checks image arithmetic against results computed one element at a time in double or integer
 * arithmetic. Macros build the function names, and a Checker picks the overload that fits each
 * signature, fills images, calls the function and compares the destination with what the operands
 * held before. Separate tests cover all pairs of bytes, the order of argument checks, unusual
 * steps, and the treatment of NaN, signed zeros and alpha. The images must be remembered after
 * their last change and before the call, since in-place forms overwrite an operand.
 */
#include <olmi/arithmetic.h>

#include <cfenv>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

// Converts to either size type, so that one lambda can call both the 32-bit functions and the _L
// ones, whatever Size was deduced as.
struct AnySize {
  int width, height;
  operator RoiSize() const { return {width, height}; }
  operator RoiSizeL() const { return {width, height}; }
};

template <class T>
T extreme(int i) {
  // lowest() and not min(), which for reals is the smallest positive normal number. The mask also
  // takes negative indices: -1 & 3 is 3 and picks 1.
  const T values[] = {std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max(), T(0), T(1)};
  return values[i & 3];
}

// One function of two images or of an image and a constant: its kind shows in its parameters.
struct Checker {
  Layout layout;
  double (*op)(double x, double y);  // x is the second image or the only one; exact for every type

  // Two sources and a destination. The second image is the left operand, so a difference is b - a.
  // Factor is an empty pack for functions without a scale factor.
  template <class T, class Step, class Size, class... Factor>
  void operator()(StatusCode (*function)(const T*, Step, const T*, Step, T*, Step, Size, Factor...)) const {
    run<T, Factor...>([&](auto& a, auto& b, auto& dst, const T*, AnySize roi, Factor... factor) {
      ASSERT_EQ(Ok, function(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, roi, factor...));
      expect(
          dst, b, [&](int x, int y) { return a.was(x, y); }, factor...);
    });
  }
  // In place: the destination is also the left operand, so its values from before the call stand
  // in for the second image.
  template <class T, class Step, class Size, class... Factor>
  void operator()(StatusCode (*function)(const T*, Step, T*, Step, Size, Factor...)) const {
    run<T, Factor...>([&](auto& a, auto&, auto& dst, const T*, AnySize roi, Factor... factor) {
      ASSERT_EQ(Ok, function(a.pixels, a.step, dst.pixels, dst.step, roi, factor...));
      expect(
          dst, dst, [&](int x, int y) { return a.was(x, y); }, factor...);
    });
  }
  // Image and constant, with the image on the left. Value is deduced as T or as a pointer to one
  // constant per channel.
  template <class T, class Step, class Value, class Size, class... Factor>
  void operator()(StatusCode (*function)(const T*, Step, Value, T*, Step, Size, Factor...)) const {
    run<T, Factor...>([&](auto& a, auto&, auto& dst, const T* value, AnySize roi, Factor... factor) {
      ASSERT_EQ(Ok, function(a.pixels, a.step, argument<Value>(value), dst.pixels, dst.step, roi, factor...));
      expect(
          dst, a, [&](int x, int) { return value[x % layout.channels]; }, factor...);
    });
  }
  // In place with a constant. The T* in second place, where the other in-place form has a step,
  // keeps the two overloads apart.
  template <class T, class Step, class Value, class Size, class... Factor>
  void operator()(StatusCode (*function)(Value, T*, Step, Size, Factor...)) const {
    run<T, Factor...>([&](auto&, auto&, auto& dst, const T* value, AnySize roi, Factor... factor) {
      ASSERT_EQ(Ok, function(argument<Value>(value), dst.pixels, dst.step, roi, factor...));
      expect(
          dst, dst, [&](int x, int) { return value[x % layout.channels]; }, factor...);
    });
  }

 private:
  // Passes the array on or takes its first element, whichever the signature asks for. The
  // expectation's value[x % channels] agrees with both, since with one channel the index is 0.
  template <class Value, class T>
  static Value argument(const T* value) {
    if constexpr (std::is_pointer_v<Value>)
      return value;
    else
      return *value;
  }

  template <class T, class... Factor, class Call>
  void run(Call call) const {
    const int n = layout.channels;
    // The factor 0 stands first because functions without a factor leave the loop at the next one
    // and so run once per size.
    for (int factor : {0, -100, -16, -15, -14, -8, -7, -1, 1, 2, 5, 8, 9, 10, 16, 17, 18, 30, 31, 32, 33, 100}) {
      if (factor && !sizeof...(Factor)) break;
      // 131 by 8 is 1048 pixels, just beyond that mark, while 3 by 2 stays far below.
      for (AnySize roi : {AnySize{3, 2}, AnySize{131, 8}}) {  // single bytes take another way from 1024 on
        SCOPED_TRACE(testing::Message() << "factor " << factor);
        TestImage<T> a(roi.width, roi.height, n), b(roi.width, roi.height, n, 0), dst(roi.width, roi.height, n, 0);
        // a changes with each element and b and dst with every fourth, so 16 elements hold all
        // pairs of the four extremes: element 6 pairs 0 in a with the maximum in b. Narrow images
        // get just the first few pairs.
        for (int i = 0; i < std::min(16, roi.width * n); i++)
          a.set(i, 0, extreme<T>(i)), b.set(i, 0, extreme<T>(i / 4)), dst.set(i, 0, extreme<T>(i / 4));
        a.remember(), b.remember(), dst.remember();
        // The constants change with the factor: 5 gives the maximum in first and last place, 2
        // gives 0 and the lowest value.
        const T value[] = {extreme<T>(factor), randomValue<T>(), T(3), extreme<T>(factor / 4)};
        call(a, b, dst, value, roi, Factor(factor)...);
      }
    }
  }

  template <class T, class Y, class... Factor>
  void expect(const TestImage<T>& dst, const TestImage<T>& x, Y y, Factor... factor) const {
    expectImage(dst, [&](int i, int row) {
      // i counts elements and not pixels, so every fourth one is alpha and must still hold what
      // the destination had.
      if (layout.keepsAlpha && i % 4 == 3) return dst.was(i, row);
      const double exact = op(x.was(i, row), y(i, row));
      // The fold gives the factor, or 0 for an empty pack. A product of two floats needs at most
      // 48 bits, so double holds it exactly and the cast rounds just once.
      return std::is_integral_v<T> ? scaledExactly<T>(int64_t(exact), (factor + ... + 0)) : T(exact);
    });
  }
};

// Pastes the names of the plain and the in-place form: Add, 8u, C1 and Sfs make olmiAdd_8u_C1RSfs
// and olmiAdd_8u_C1IRSfs. L is also used as the Layout constant of that name.
#define CHECK_LAYOUT(L, family, type, ending, op)   \
  {                                                 \
    SCOPED_TRACE(#family "_" #type "_" #L);         \
    const Checker check{L, op};                     \
    check(olmi##family##_##type##_##L##R##ending);  \
    check(olmi##family##_##type##_##L##IR##ending); \
  }
#define CHECK(family, type, ending, op)      \
  CHECK_LAYOUT(C1, family, type, ending, op) \
  CHECK_LAYOUT(C3, family, type, ending, op) \
  CHECK_LAYOUT(C4, family, type, ending, op) \
  CHECK_LAYOUT(AC4, family, type, ending, op)
// Eight types and endings in four layouts and two forms make 64 functions a family. Reals have no
// scale factor, hence the empty ending.
#define CHECK_ALL_TYPES(family, op) \
  CHECK(family, 8u, Sfs, op)        \
  CHECK(family, 16u, Sfs, op)       \
  CHECK(family, 16s, Sfs, op)       \
  CHECK(family, 32f, , op)          \
  CHECK(family, 8u, Sfs_L, op)      \
  CHECK(family, 16u, Sfs_L, op)     \
  CHECK(family, 16s, Sfs_L, op)     \
  CHECK(family, 32f, _L, op)

TEST(Arithmetic, AddsSubtractsAndMultiplies) {
  const auto plus = [](double x, double y) { return x + y; };
  // x is the second image, or the only one if y is a constant: Sub gives second minus first, SubC
  // image minus constant.
  const auto minus = [](double x, double y) { return x - y; };
  const auto times = [](double x, double y) { return x * y; };
  CHECK_ALL_TYPES(Add, plus)
  CHECK_ALL_TYPES(AddC, plus)
  CHECK_ALL_TYPES(Sub, minus)
  CHECK_ALL_TYPES(SubC, minus)
  CHECK_ALL_TYPES(Mul, times)
  CHECK_ALL_TYPES(MulC, times)
}

TEST(Arithmetic, IsExactForEveryPairOfBytes) {
  TestImage<uint8_t> a(256, 256, 1), b(256, 256, 1);
  // Column x holds x in a and row y holds y in b, so each of the 65536 pairs occurs once.
  for (int i = 0; i < 256 * 256; i++) a.set(i % 256, i / 256, uint8_t(i)), b.set(i % 256, i / 256, uint8_t(i / 256));
  for (int factor = -9; factor <= 17; factor++) {
    SCOPED_TRACE(factor);
    auto check = [&](auto function, auto op) {
      TestImage<uint8_t> dst(256, 256, 1);
      ASSERT_EQ(Ok, function(a.pixels, a.step, b.pixels, b.step, dst.pixels, dst.step, dst.roi(), factor));
      expectImage(dst, [=](int x, int y) { return scaledExactly<uint8_t>(op(x, y), factor); });
    };
    check(olmiAdd_8u_C1RSfs, [](int x, int y) { return x + y; });
    check(olmiSub_8u_C1RSfs, [](int x, int y) { return y - x; });
    check(olmiMul_8u_C1RSfs, [](int x, int y) { return x * y; });
  }
}

TEST(Arithmetic, MultipliesPartsOfTheFullScale) {
  // The quotient is rounded down: 200 * 100 / 255 is 78.4 and gives 78. Where 255 divides the
  // product the division is exact, so floor doesn't fall one short.
  const auto bytes = [](double x, double y) { return std::floor(x * y / 255); };
  const auto words = [](double x, double y) { return std::floor(x * y / 65535); };
  CHECK(MulScale, 8u, , bytes)
  CHECK(MulCScale, 8u, , bytes)
  CHECK(MulScale, 16u, , words)
  CHECK(MulCScale, 16u, , words)
}

TEST(Arithmetic, TakesAbsoluteValues) {
  // T is read off the in-place function's pointer type by a lambda inside decltype, which is not
  // evaluated.
  const auto check = [](Layout layout, auto apart, auto inPlace) {
    using T = std::remove_pointer_t<decltype(
        []<class T>(StatusCode (*)(T*, int, RoiSize)) -> T* { return nullptr; }(inPlace))>;
    TestImage<T> src(70, 3, layout.channels), dst(70, 3, layout.channels, 0);
    for (int i = 0; i < 12; i++) src.set(i, 0, std::is_integral_v<T> ? extreme<T>(i / 3) : T(-0.0));
    src.remember();
    // Takes the image written to, because alpha is kept from there: from dst in the first call,
    // from src itself in the second. Colours come from the remembered src in both.
    auto expected = [&](const TestImage<T>& dst) {
      return [&](int x, int y) {
        if (layout.keepsAlpha && x % 4 == 3) return dst.was(x, y);
        // The absolute value is taken as int, where -32768 becomes 32768, and then limited to
        // 32767.
        return std::is_integral_v<T> ? T(std::min(std::abs(int(src.was(x, y))), 32767)) : T(std::abs(src.was(x, y)));
      };
    };
    EXPECT_EQ(Ok, apart(src.pixels, src.step, dst.pixels, dst.step, src.roi()));
    expectImage(dst, expected(dst));
    // Must come after the other call, since it overwrites src.
    EXPECT_EQ(Ok, inPlace(src.pixels, src.step, src.roi()));
    expectImage(src, expected(src));
  };
  check(C1, olmiAbs_16s_C1R, olmiAbs_16s_C1IR);
  check(C3, olmiAbs_16s_C3R, olmiAbs_16s_C3IR);
  check(C4, olmiAbs_16s_C4R, olmiAbs_16s_C4IR);
  check(AC4, olmiAbs_16s_AC4R, olmiAbs_16s_AC4IR);
  check(C1, olmiAbs_32f_C1R, olmiAbs_32f_C1IR);
  check(C3, olmiAbs_32f_C3R, olmiAbs_32f_C3IR);
  check(C4, olmiAbs_32f_C4R, olmiAbs_32f_C4IR);
  check(AC4, olmiAbs_32f_AC4R, olmiAbs_32f_AC4IR);

  int16_t tight[] = {-1, -2, -3, -4, -5, -6};
  EXPECT_EQ(Ok, olmiAbs_16s_C1IR(tight, 7, {3, 2}));  // the step is rounded down to whole elements
  // Seven bytes count as three elements, so row 1 starts at tight[3] and ends here.
  EXPECT_EQ(6, tight[5]);
}

// Many of these calls break several rules at once, and the status tells which check came first.
// Moving a check in a function can therefore fail here though each check still works alone.
TEST(Arithmetic, TestsArgumentsInTheOrderOfEachFamily) {
  uint8_t b[64] = {};
  uint16_t w[64] = {};
  int16_t s[64] = {};
  uint8_t* null = nullptr;
  uint16_t* nullW = nullptr;
  // One more than the largest int.
  const int64_t far = int64_t(1) << 31;

  // Two images: C1 and AC4 look at the pointers first, C3 and C4 at the width; 16u sums at the height too.
  EXPECT_EQ(ErrNullPointer, olmiAdd_8u_C1RSfs(null, 8, b, 8, b, 8, {0, 1}, 0));
  EXPECT_EQ(ErrNullPointer, olmiSub_8u_AC4IRSfs(null, 8, b, 8, {0, 1}, 0));
  EXPECT_EQ(ErrSize, olmiAdd_8u_C3RSfs(null, 8, b, 8, b, 8, {0, 1}, 0));
  EXPECT_EQ(ErrNullPointer, olmiAdd_8u_C3RSfs(null, 8, b, 8, b, 8, {1, 0}, 0));
  EXPECT_EQ(ErrSize, olmiSub_16u_C4RSfs(nullW, 8, w, 8, w, 8, {1, 0}, 0));
  EXPECT_EQ(ErrNullPointer, olmiMul_16u_C4RSfs(nullW, 8, w, 8, w, 8, {1, 0}, 0));
  EXPECT_EQ(ErrSize, olmiMul_16u_C4RSfs(w, 8, w, 8, w, 8, {1, 0}, 0));
  // Constants.
  EXPECT_EQ(ErrNullPointer, olmiAddC_8u_C3RSfs(b, 8, null, b, 8, {0, 0}, 0));
  EXPECT_EQ(ErrSize, olmiMulC_16u_C3IRSfs(w, w, 0, {1, 0}, 99));
  // Families that test steps.
  EXPECT_EQ(ErrNullPointer, olmiAbs_16s_C1R(s, 0, nullptr, 0, {0, 0}));
  EXPECT_EQ(ErrSize, olmiAbs_16s_C1R(s, 0, s, 0, {0, 1}));
  EXPECT_EQ(ErrStep, olmiAbs_16s_C4R(s, 8, s, -8, {1, 1}));
  EXPECT_EQ(ErrNullPointer, olmiMulScale_16u_AC4R(w, 0, w, 8, nullW, 8, {1, 0}));
  EXPECT_EQ(ErrSize, olmiMulScale_16u_C4R(w, 0, w, 8, nullW, 8, {1, 0}));
  // The width is 0 as well, but here the step is reported.
  EXPECT_EQ(ErrStep, olmiMulScale_8u_C1R(b, 8, b, 0, b, 8, {0, 1}));
  EXPECT_EQ(ErrStep, olmiMulCScale_8u_C3R(b, 0, b, b, 8, {0, 1}));

  // _L: what fits the 32-bit form has its checks, in any size that could wrap; the rest has its own.
  EXPECT_EQ(ErrSize, olmiAdd_8u_C1RSfs_L(b, 8, b, 8, b, far - 2, {1, 0}, 0));
  EXPECT_EQ(Ok, olmiAdd_8u_C1RSfs_L(null, 8, b, 8, b, far - 1, {1, 0}, 0));
  EXPECT_EQ(Ok, olmiAddC_8u_C3IRSfs_L(null, null, -far, {-5, 1}, 0));
  EXPECT_EQ(ErrNullPointer, olmiMulC_8u_C3IRSfs_L(null, b, far, {1, 1}, 0));
  // 2^60 by 2 pixels of 8 bytes are 2^64 bytes, which wraps to 0 in 64 bits. The size must not
  // pass for empty because of that.
  EXPECT_EQ(ErrNullPointer, olmiMul_16u_C4RSfs_L(nullW, 8, w, 8, w, 8, {far << 29, 1 << 1}, 0));
  EXPECT_EQ(Ok, olmiMul_16u_C4RSfs_L(w, far, w, far, w, far, {1, 1}, 0));
}

TEST(Arithmetic, LeavesTheSourcesAloneWhereEveryResultIsZero) {
  // An address that is not expected to be mapped, so reading a source would crash the test.
  const auto* nowhere = reinterpret_cast<const uint8_t*>(64);
  // The largest sum of two bytes is 510, and 510 / 2^10 is below one half. 1000 is far beyond the
  // width of any integer shift.
  for (int factor : {10, 1000}) {
    TestImage<uint8_t> dst(70, 2, 4);
    EXPECT_EQ(Ok, olmiAdd_8u_AC4RSfs(nowhere, 300, nowhere, 300, dst.pixels, dst.step, dst.roi(), factor));
    expectImage(dst, [&](int x, int y) { return x % 4 == 3 ? dst.was(x, y) : uint8_t(0); });
  }
  TestImage<uint8_t> dst(70, 2, 1);
  EXPECT_EQ(Ok, olmiMulC_8u_C1RSfs(nowhere, 300, 0, dst.pixels, dst.step, dst.roi(), -3));
  expectImage(dst, [&](int, int) { return uint8_t(0); });
}

TEST(Arithmetic, FollowsStepsOfAnySign) {
  TestImage<int16_t> src(20, 3, 1), dst(20, 3, 1);
  // The step is in bytes and an element has two, so this is the start of row 2. Going back from
  // there turns the image upside down.
  const int16_t* last = src.pixels + 2 * src.step / 2;
  EXPECT_EQ(Ok, olmiSubC_16s_C1RSfs(last, -src.step, 0, dst.pixels, dst.step, dst.roi(), 0));
  expectImage(dst, [&](int x, int y) { return src.at(x, 2 - y); });
  EXPECT_EQ(Ok, olmiSubC_16s_C1RSfs(src.pixels, src.step, 0, dst.pixels, 0, dst.roi(), 0));
  // With a step of 0 all three rows go to row 0, where source row 2 is written last. Rows 1 and 2
  // still hold the result of the call before.
  expectImage(dst, [&](int x, int y) { return src.at(x, y ? 2 - y : 2); });
}

// Which of two NaNs comes out doesn't depend on the place in the row.
TEST(Arithmetic, KeepsTheNaNOfTheSecondImage) {
  // Quiet NaNs that differ in the payload. They are compared as integers, since a NaN is not equal
  // even to itself.
  const std::vector<uint32_t> first(400, 0x7fc00001), second(400, 0x7fc00002);
  for (const auto function : {olmiAdd_32f_C1R, olmiMul_32f_C1R}) {
    std::vector<uint32_t> dst(400);
    const auto reals = [](auto& v) { return reinterpret_cast<const float*>(v.data()); };
    function(reals(first), 1600, reals(second), 1600, reinterpret_cast<float*>(dst.data()), 1600, {400, 1});
    EXPECT_EQ(second, dst);
  }
}

// The in-place forms of sums write alpha + 0.0. The others don't touch it, not even with the source as destination.
TEST(Arithmetic, InPlaceSumsOfRealsDropTheSignOfAZeroAlpha) {
  const float src[] = {1, 2, -0.0f, NAN}, value[] = {1, 2, -0.0f};
  const auto alphaAfter = [](auto call) {
    float pixel[] = {0, 0, -0.0f, -0.0f};
    EXPECT_EQ(Ok, call(pixel));
    // -0 + -0 stays -0, while -0 + 0.0 is +0, so the sign shows whether a zero was added.
    EXPECT_TRUE(std::signbit(pixel[2]));
    return pixel[3];
  };
  EXPECT_FALSE(std::signbit(alphaAfter([&](float* p) { return olmiAdd_32f_AC4IR(src, 16, p, 16, {1, 1}); })));
  EXPECT_FALSE(std::signbit(alphaAfter([&](float* p) { return olmiAddC_32f_AC4IR(value, p, 16, {1, 1}); })));
  EXPECT_TRUE(std::signbit(alphaAfter([&](float* p) { return olmiAddC_32f_AC4R(p, 16, value, p, 16, {1, 1}); })));
}

// Infinity times the constant that alpha doesn't have would be an invalid operation.
TEST(Arithmetic, AlphaDoesntTrap) {
  std::vector<float> pixels(4 * 60, INFINITY);
  const float value[] = {1, 2, 3};
  // The flags stay set until cleared, so this must come right before the call under test.
  std::feclearexcept(FE_ALL_EXCEPT);
  EXPECT_EQ(Ok, olmiMulC_32f_AC4IR(value, pixels.data(), 960, {60, 1}));
  EXPECT_EQ(0, std::fetestexcept(FE_INVALID));
}

}  // namespace olmi::test

/*
 * Checks the vector versions of exp, ln, sine, cosine and atan2 lane by lane. One test pins exact
 * bits, others compare with the standard library within a relative error, and one makes sure that
 * a lane's result doesn't depend on its neighbours. The functions are called through plain
 * pointers from Floats to Floats, so that tables and lists can drive them. Most tests fill all
 * lanes with one value and read a single lane.
 */
#include "core/vector_math.h"

#include <cmath>

#include "tests/support.h"

namespace olmi::test {

// These two give each half of sinCos the signature that the tables need.
static Floats sineOf(Floats x) { return sinCos(x).sine; }
static Floats cosineOf(Floats x) { return sinCos(x).cosine; }

// Results are fixed to the last bit.
TEST(VectorMath, GivesTheseBits) {
  struct Case {
    const char* name;
    Floats (*function)(Floats);
    uint32_t x, result;
  };
  // Arguments and results are the bits of floats. They pin what the functions return, which
  // needn't be the nearest float: exp of the smallest float is one step above 1 and its cosine one
  // step below. The table also fixes where exp overflows, and that exp(-100) gives the denormal
  // 0x1b rather than 0.
  const Case cases[] = {
      {"exp(0)", exp, 0, 0x3f800000},
      {"exp(-0)", exp, 0x80000000, 0x3f800000},
      {"exp(smallest)", exp, 1, 0x3f800001},
      {"exp(88.72283)", exp, 0x42b17217, 0x7f7fff86},
      {"exp(next after 88.72283)", exp, 0x42b17218, 0x7f800000},
      {"exp(-100)", exp, 0xc2c80000, 0x0000001b},
      {"exp(-104)", exp, 0xc2d00000, 0},
      {"exp(-inf)", exp, 0xff800000, 0},
      {"ln(1)", ln, 0x3f800000, 0},
      {"ln(2)", ln, 0x40000000, 0x3f317218},
      {"ln(smallest)", ln, 1, 0xc2ce8ed0},
      {"ln(-0)", ln, 0x80000000, 0xff800000},
      {"ln(inf)", ln, 0x7f800000, 0x7f800000},
      {"ln(-1)", ln, 0xbf800000, 0x7fc00000},
      {"sin(-0)", sin, 0x80000000, 0x80000000},
      {"sin(largest)", sin, 0x7f7fffff, 0xbf0599b3},
      {"sin(inf)", sin, 0x7f800000, 0x7fc00000},
      {"sine(1)", sineOf, 0x3f800000, 0x3f576aa4},
      {"sine(pi)", sineOf, 0x40490fdb, 0xb3bbbd2e},
      {"sine(10000)", sineOf, 0x461c4000, 0xbe9c797d},
      {"sine(next after 10000)", sineOf, 0x461c4001, 0xbe9cf359},
      {"sine(-1e6)", sineOf, 0xc9742400, 0x3eb33259},
      {"cosine(0)", cosineOf, 0, 0x3f800000},
      {"cosine(smallest)", cosineOf, 1, 0x3f7fffff},
      {"cosine(1)", cosineOf, 0x3f800000, 0x3f0a5140},
      {"cosine(pi)", cosineOf, 0x40490fdb, 0xbf7fffff},
      {"cosine(10000)", cosineOf, 0x461c4000, 0xbf73c074},
      {"cosine(-1e6)", cosineOf, 0xc9742400, 0x3f6fcefd},
      {"sinHigh(1)", sinHigh, 0x3f800000, 0x3f576aa4},
      {"cosHigh(0)", cosHigh, 0, 0x3f800000},
      {"cosHigh(1)", cosHigh, 0x3f800000, 0x3f0a5141},
      {"cosHigh(pi / 2)", cosHigh, 0x3fc90fdb, 0xb33bbd2e},
      {"cosHigh(pi)", cosHigh, 0x40490fdb, 0xbf800000},
      {"cosHigh(-next after 10000)", cosHigh, 0xc61c4001, 0xbf73acdd},
      {"cosHigh(largest)", cosHigh, 0x7f7fffff, 0x3f5a5f96},
  };
  for (const Case& c : cases) {
    // The bits fill all 16 lanes, and lane 9 stands for the rest.
    const uint32_t got = bits<uint32_t>(c.function(bits<float>(Vec<uint32_t, 16>(c.x))))[9];
    // The entry 0x7fc00000 accepts any NaN, whatever its sign and payload: 0xffc00000 without its
    // sign is still above the infinity 0x7f800000.
    const bool bothNaN = (got & 0x7fffffff) > 0x7f800000 && c.result == 0x7fc00000;
    if (!bothNaN) EXPECT_EQ(c.result, got) << c.name;
  }

  // The same for doubles, up to an argument of 1e300, where the reduction by multiples of pi has
  // to be exact to get any digit right.
  const std::pair<double, uint64_t> cosines[] = {
      {0, 0x3ff0000000000000},   {1, 0x3fe14a280fb5068b},    {M_PI, 0xbff0000000000000},
      {100, 0x3feb981dbf665fdf}, {-3e7, 0xbfd0fccb9cbaf7ea}, {1e300, 0xbfe2699022adc4c1},
  };
  for (auto [x, result] : cosines) EXPECT_EQ(result, bits<uint64_t>(cos(Doubles(x)))[3]) << x;
}

TEST(VectorMath, Atan2KnowsEveryQuadrantAndLimit) {
  // Zero, a denormal, infinity and numbers whose quotients overflow or underflow. With both signs
  // of each, -0 is among them.
  const float inf = HUGE_VALF, values[] = {0, 1e-40f, 1e-38f, 0.3f, 1, 5, 1e37f, 1e38f, inf};
  for (float ay : values)
    for (float ax : values)
      for (float y : {ay, -ay})
        for (float x : {ax, -ax}) {
          const float want = std::atan2(y, x), got = atan2(Floats(y), Floats(x))[2];
          // The bound is relative, so where the result is 0 it must be met exactly. It also rounds
          // to 0 for tiny results: 1e-40 * 2e-7 is below half the smallest float.
          EXPECT_LE(std::abs(want - got), std::abs(want) * 2e-7f) << y << ", " << x;
          // Comparing can't tell -0 from 0, so the sign is checked by itself.
          EXPECT_EQ(std::signbit(want), std::signbit(got)) << y << ", " << x;
        }
  EXPECT_TRUE(std::isnan(atan2(Floats(0), Floats(NAN))[0]));
}

// Lanes that take another way leave their neighbours alone.
TEST(VectorMath, ResultsDependOnTheirLaneAlone) {
  Floats x;
  for (int i = 0; i < 16; i++) x[i] = i * 0.37f - 3;
  // Among ordinary values stand a large angle, an exp that gives a denormal, infinity, an exp that
  // overflows and a denormal argument.
  x[2] = 1e7f, x[5] = -95, x[9] = HUGE_VALF, x[11] = 89, x[14] = -1e-41f;
  const auto quarter = [](Floats x) { return atan2(x, Floats(-1)); };
  // The unary plus turns a lambda into a function pointer, which gives the list one element type.
  for (Floats (*function)(Floats) :
       {+[](Floats x) { return exp(x); }, &ln, &sin, &sineOf, &cosineOf, &sinHigh, &cosHigh, +quarter}) {
    const Floats together = function(x);
    for (int i = 0; i < 16; i++) {
      const float alone = function(Floats(x[i]))[i];
      // NaN differs from itself, so two NaNs are matched by the second half.
      EXPECT_TRUE(alone == together[i] || (alone != alone && together[i] != together[i])) << x[i];
    }
  }
}

TEST(VectorMath, StaysCloseToTheExactFunctions) {
  struct Case {
    Floats (*function)(Floats);
    double (*exact)(double);
    float from, to;
  };
  // The ranges keep clear of places where a relative bound is too strict: ln starts above its zero
  // at 1, the sines stop short of pi and the cosines short of pi / 2. Results of exp stay normal
  // floats between -86 and 86.
  for (const Case& c : {Case{exp, std::exp, -86, 86}, Case{ln, std::log, 1.1f, 1e6f}, Case{sin, std::sin, -3, 3},
                        Case{sineOf, std::sin, -3, 3}, Case{cosineOf, std::cos, -1.5f, 1.5f},
                        Case{sinHigh, std::sin, 0, 0.8f}, Case{cosHigh, std::cos, 0, 0.8f}})
    for (int i = 0; i < 10000; i++) {
      const float x = c.from + (c.to - c.from) * i / 10000;
      const double exact = c.exact(x), got = c.function(Floats(x))[0];
      ASSERT_LE(std::abs(got - exact), std::abs(exact) * 5e-7) << x;
    }
}

TEST(VectorMath, LogarithmOfDoublesIsRoundedOnce) {
  for (double around : {1e-300, 1e-9, 0.5, 1.0, 3.0, 1e300})
    for (int i = -3000; i <= 3000; i++) {
      // i / 8192 is exact, and x runs from about 0.63 to 1.37 times the centre, so that around 1
      // it crosses the zero of ln.
      const double x = around * (1 + i / 8192.0), got = ln(Doubles(x))[5];
      const long double exact = std::log((long double)x);
      // Rounding once costs at most 0.5 * 2^-52 of the value. The bound is 0.5625 of that unit,
      // which leaves 0.0625 for the error before rounding. This needs a long double wider than
      // double.
      ASSERT_LE(std::abs(got - exact), std::abs(exact) * 0x0.9p-52L) << x;
    }
}

}  // namespace olmi::test

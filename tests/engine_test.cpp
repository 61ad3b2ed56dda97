// The engines against the plainest formulas, away from any family.
#include <cfenv>
#include <cmath>

#include "core/add_windows.h"
#include "core/control.h"
#include "core/round.h"
#include "core/rows.h"
#include "core/scale.h"
#include "core/table.h"
#include "tests/support.h"

namespace olmi::test {

// Compares the 64 lanes that withScale's function gives for a factor with scaledExactly, one by
// one. The limits must fit into Exact; the right shifts only move values towards 0 or -1.
template <class D, class Exact>
void checkScale(Exact lowest, Exact highest) {
  std::uniform_int_distribution<int64_t> any(lowest, highest);
  for (int factor : {-1000, -33, -32, -17, -16, -9, -8, -7, -1, 0, 1, 2, 7, 8, 9, 15, 16, 17, 30, 31, 32, 33, 1000})
    withScale<D>(factor, [&](auto scaled) {
      for (int round = 0; round < 200; round++) {
        Vec<Exact, 64> v;
        for (int i = 0; i < 64; i++) v[i] = Exact(any(random()) >> (round % 4 * 4));
        if (round == 0) v[0] = lowest, v[1] = highest, v[2] = 0;
        auto got = scaled(v);
        for (int i = 0; i < 64; i++) ASSERT_EQ(scaledExactly<D>(v[i], factor), got[i]) << v[i] << " factor " << factor;
      }
    });
}

TEST(Scale, RoundsHalfToEvenAndSaturatesForAnyFactor) {
  // The limits are 2 * 255, 255 * 255, 2^15 squared, 65535 squared and 2^31 squared, the largest
  // sums or products of two values of the result's width. The unsigned product, 4294836225, just
  // fits into 32 bits.
  checkScale<uint8_t, int16_t>(-510, 510);
  checkScale<uint8_t, int32_t>(-65025, 65025);
  checkScale<int16_t, int32_t>(-(1 << 30), 1 << 30);
  checkScale<uint16_t, uint32_t>(0, 65535u * 65535u);
  checkScale<int32_t, int64_t>(-(int64_t(1) << 62), int64_t(1) << 62);
}

template <class D, class T>
void checkRounding(std::initializer_list<T> values) {
  // Mode 0 cuts off, 1 rounds halves to even and the other two round halves away from zero, so 2.5
  // gives 2, 2 and 3. The caller's own rounding mode must not change that.
  for (int caller : {FE_TONEAREST, FE_UPWARD, FE_TOWARDZERO})
    for (int mode : {0, 1, 2, -1})
      withRounding(mode, [&](auto constant) {
        for (T value : values) {
          // std::nearbyint follows the current rounding mode, so the expected value is worked out
          // before the caller's mode is set, and nearest is restored before the next value.
          double whole = mode == 0 ? std::trunc(value) : mode == 1 ? std::nearbyint(value) : std::round(value);
          // A double holds the limits of 32-bit types exactly, which a float can't: 2147483647
          // would become 2147483648. NaN passes through the clamp, but 7 is expected for it, the
          // substitute given to toInteger.
          whole = std::clamp<double>(whole, std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max());
          std::fesetround(caller);
          D got = toInteger<D, constant.value>(Vec<T, 64>(value), D(7))[5];
          std::fesetround(FE_TONEAREST);
          EXPECT_EQ(value != value ? D(7) : D(whole), got) << value << " mode " << mode;
        }
      });
}

TEST(Round, TakesEveryModeAndLeavesTheCallersAlone) {
  const auto check = []<class T>(T) {
    // Adding 0.5 to this number and cutting off would give 1, as the sum itself rounds up to 1;
    // the right answer is 0.
    const T below = std::nextafter(T(0.5), T(0)), infinite = std::numeric_limits<T>::infinity();
    const auto values = {T(2.5),
                         T(-2.5),
                         T(3.5),
                         T(0.5),
                         T(-0.5),
                         below,
                         T(-0.7),
                         T(127.5),
                         T(254.5),
                         T(255.5),
                         T(65534.5),
                         T(70000),
                         T(-70000),
                         T(3e9),
                         T(-3e9),
                         T(5e9),
                         infinite,
                         -infinite,
                         std::numeric_limits<T>::quiet_NaN()};
    checkRounding<uint8_t>(values);
    checkRounding<int8_t>(values);
    checkRounding<uint16_t>(values);
    checkRounding<int16_t>(values);
    checkRounding<int32_t>(values);
    checkRounding<uint32_t>(values);
  };
  check(0.0f);
  check(0.0);
}

TEST(Round, ScalesLikeLdexp) {
  for (float value : {1.5f, 0x1p-149f, 0x1.fffffep127f, 0.0f})
    for (int factor : {0, 3, -3, 100, -100, 127, -128, -200, -157, 300, -300, INT32_MIN, INT32_MAX}) {
      // The clamp keeps INT32_MIN from overflowing when negated and changes no result, as 2^1000
      // already takes a non-zero float to infinity and 2^-1000 to zero. The limit of 1e9 below
      // makes huge and infinite results equal.
      float want = std::ldexp(value, -std::clamp(factor, -1000, 1000));
      EXPECT_EQ(std::nearbyint(std::min(want, 1e9f)), std::nearbyint(std::min(Scaling<float>(factor)(value), 1e9f)))
          << value << " factor " << factor;
    }
}

TEST(ControlScope, GivesTheRegisterBack) {
  const uint32_t caller = _mm_getcsr();
  {
    ControlScope quiet(flushToZero | maskUnderflow);
    // 0x8800 is flush-to-zero with the underflow mask. The inner scope adds 0x6000, rounding
    // toward zero, and has to leave the outer scope's bits alone.
    EXPECT_EQ(caller | 0x8800, _mm_getcsr());
    ControlScope down(towardZero, roundingField);
    EXPECT_EQ(caller | 0xe800, _mm_getcsr());
    volatile float tiny = 1e-30f;
    EXPECT_EQ(0, tiny * tiny);
  }
  EXPECT_EQ(caller, _mm_getcsr());
}

// One operation over every shape: heads, runs, tails, alpha, constants, streaming.
TEST(Rows, CarryAnOperationOverEveryShape) {
  const uint8_t value[4] = {1, 20, 50, 90};
  for (Layout layout : {C1, C3, C4, AC4})
    for (int width : widths)
      for (int height : {1, 3})
        for (bool streams : {false, true})
          for (int gap : {0, 7}) {
            const int n = layout.channels;
            TestImage<uint8_t> a(width, height, n, gap), b(width, height, n, gap);
            TestImage<int16_t> dst(width, height, n, gap / 2 * 2);
            // Bytes are widened before the arithmetic. The lowest result, 0 - 255 * 90 = -22950,
            // still fits into 16 bits.
            auto sum = [](auto x, auto y, auto z) { return to<int16_t>(x) - to<int16_t>(y) * to<int16_t>(z); };
            mapRows(sum, layout, a.roiL(), streams, Image{dst.pixels, dst.step}, Image<const uint8_t>{a.pixels, a.step},
                    Image<const uint8_t>{b.pixels, b.step}, Constant(layout, value));
            expectImage(dst, [&](int x, int y) {
              return layout.keepsAlpha && x % 4 == 3 ? dst.was(x, y) : int16_t(a.at(x, y) - b.at(x, y) * value[x % n]);
            });
          }
}

TEST(ByteTable, WorksWithAndWithoutTheInstructionForIt) {
  uint8_t entry[256];
  for (uint8_t& e : entry) e = randomValue<uint8_t>();
  for (const bool fast : {ByteTable::isFast(), false}) {
    const ByteTable table(entry, fast);
    for (int i = 0; i < 256; i++) {
      // 5 is odd, so the 64 lanes look up different entries, and over the 256 rounds each lane
      // meets the whole table. Indices wrap as bytes: lane 10 in round 250 reads entry 300 - 256 =
      // 44.
      const Line result = table(numbered<Line>() * 5 + uint8_t(i));
      for (int j = 0; j < 64; j++) ASSERT_EQ(entry[uint8_t(5 * j + i)], result[j]);
    }
  }
}

TEST(AddWindows, GivesSumsWithoutATraceOfOtherValues) {
  const RoiSizeL size{500, 60};  // samples
  for (const RoiSizeL window : {RoiSizeL{1, 1}, {3, 2}, {130, 3}, {4, 50}})
    for (int channels : {1, 3}) {
      // The source is wider than the result by the window's other columns: 500 + 129 * 3 = 887
      // samples for 130 columns of three channels.
      const int64_t width = size.width + (window.width - 1) * channels;
      std::vector<double> values(size_t(width * (size.height + window.height - 1)));
      for (double& v : values) v = double(random()() % 100);
      // Windows over this sample sum to NaN and their neighbours must not, though a running sum
      // that subtracts what it leaves would carry the NaN on. The other values are whole and below
      // 100, so their sums are exact and can be compared with ==.
      values[size_t(20 * width + 200)] = NAN;
      const auto samples = [&](int64_t x, int64_t y, Lanes lanes) { return load<16>(&values[y * width + x], lanes); };
      int64_t places = 0;
      addWindows(samples, size, window, channels, [&](int64_t x, int64_t y, auto sums, auto squares, Lanes lanes) {
        for (int lane = 0; lane < 16 && lanes >> lane & 1; lane++, places++) {
          double sum = 0, square = 0;
          for (int64_t i = 0; i < window.height; i++)
            for (int64_t j = 0; j < window.width; j++) {
              const double v = values[size_t((y + i) * width + x + lane + j * channels)];
              sum += v, square += v * v;
            }
          const bool isRight = std::isnan(sum) ? std::isnan(sums[lane]) && std::isnan(squares[lane])
                                               : sum == sums[lane] && square == squares[lane];
          ASSERT_TRUE(isRight) << x + lane << ", " << y;
        }
      });
      EXPECT_EQ(size.width * size.height, places);
    }
}

}  // namespace olmi::test

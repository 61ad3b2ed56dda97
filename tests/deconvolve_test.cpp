/*
 * Checks the stepwise LR deconvolution and the FFT inverse against references computed in doubles.
 * Both references start from Extended, which yields the picture with its weighted border;
 * checkSteps then replays the iterations, while checkInverse solves for the picture that the
 * kernel turns into the bordered one. The library calls need a fixed order: get the size, allocate
 * the block, start the plan, deconvolve. Further tests restore a known blur, probe thresholds, run
 * with floating-point traps on and fix the order of argument checks.
 */
#include <olmi/convolution.h>

#include <cfenv>

#include "core/image.h"
#include "tests/support.h"

namespace olmi::test {

using Grid = std::vector<std::vector<double>>;

// A kernel that is not its own mirror image, of positive taps that add up to 1 in each channel.
std::vector<float> kernelOf(int size, int channels) {
  // Taps are interleaved: tap (i, j) of channel c sits at (i * size + j) * channels + c. The tap
  // at row 1, column 0 gets 40 extra, which tilts the kernel; size 1 has no such tap.
  std::vector<float> kernel(size * size * channels);
  for (int c = 0; c < channels; c++) {
    double sum = 0;
    for (int i = 0; i < size * size; i++)
      sum += kernel[i * channels + c] = float(1 + random()() % 100 + 40 * (i == size));
    for (int i = 0; i < size * size; i++) kernel[i * channels + c] /= float(sum);
  }
  return kernel;
}

// One channel with its border: an edge pixel times the sum of the taps that reach the image, divided by that sum at the
// edge, where the edge is counted as if it went on.
struct Extended {
  int k, channels, channel;
  // These are references, so the kernel and the image must outlive this object and src must stay
  // unchanged until at() has run.
  const std::vector<float>& kernel;
  const TestImage<float>& src;

  // An even kernel reaches one pixel further before the image than after it: size 4 gives 2 and 1,
  // size 5 gives 2 and 2.
  int before() const { return k / 2; }
  int after() const { return k - 1 - before(); }
  double tap(int i, int j) const { return kernel[(i * k + j) * channels + channel]; }
  // Coordinates count from the image's corner and may be negative. With a flat 3 x 3 kernel, x =
  // -1 beside a middle row takes tap column 2 over columns 1 and 2, 3/9 over 6/9, so half the edge
  // pixel; diagonally off a corner it is a quarter.
  double at(int x, int y) const {
    struct Range {
      int first, last;
    };
    // Gives, along one axis, the taps that count at this position and those that count at the
    // edge. Outside, the first range loses one tap for each pixel of distance; inside, both are
    // the same, cut where the kernel overhangs the image.
    const auto ranges = [&](int at, int length) -> std::pair<Range, Range> {
      if (at < 0) return {{after() - at, k - 1}, {after(), k - 1}};
      if (at >= length) return {{0, after() + length - 1 - at}, {0, after()}};
      const Range all{std::max(0, before() - at), std::min(k - 1, after() + length - 1 - at)};
      return {all, all};
    };
    const auto sum = [&](Range rows, Range columns) {
      double total = 0;
      for (int i = rows.first; i <= rows.last; i++)
        for (int j = columns.first; j <= columns.last; j++) total += tap(i, j);
      return total;
    };
    const double pixel = src.at(std::clamp(x, 0, src.width - 1) * channels + channel, std::clamp(y, 0, src.height - 1));
    if (x >= 0 && x < src.width && y >= 0 && y < src.height) return pixel;
    const auto [rows, edgeRows] = ranges(y, src.height);
    const auto [columns, edgeColumns] = ranges(x, src.width);
    const double edge = sum(edgeRows, edgeColumns);
    // A divisor of 0 is replaced by 1 to keep the result finite.
    return sum(rows, columns) * pixel / (edge == 0 ? 1 : edge);
  }
};

// A picture between 1 and 2.
void fill(TestImage<float>& image) {
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width * image.channels; x++) image.set(x, y, 1 + float(random()() % 1000) / 1000);
}

struct Case {
  int width, height, kernel;
};
// Among them are a kernel of 1, which has no border, even kernels, and kernels wider than the
// image, such as 8 on 6 x 9.
constexpr Case cases[] = {{1, 1, 1},   {9, 4, 1}, {20, 11, 3}, {3, 30, 4},
                          {20, 40, 5}, {6, 9, 8}, {25, 7, 7},  {33, 34, 2}};

// The reference blurs the estimate, divides the bordered picture by that, blurs the ratio with the
// mirrored kernel and multiplies the estimate by the outcome, once for each step.
template <class Init, class Call>
void checkSteps(int channels, Init init, Call deconvolve) {
  for (const Case& c : cases)
    for (int steps : {1, 3}) {
      const std::vector<float> kernel = kernelOf(c.kernel, channels);
      TestImage<float> src(c.width, c.height, channels), dst(c.width, c.height, channels);
      fill(src);
      const int k = c.kernel, w = c.width + k - 1, h = c.height + k - 1;
      // The plan must hold the picture with its border, k - 1 pixels more on each axis: 20 x 11
      // with a kernel of 3 needs 22 x 13.
      const RoiSize max{std::max(w, k), std::max(h, k)};
      int bytes;
      ASSERT_EQ(Ok, olmiDeconvLRGetSize_32f(channels, k, max, &bytes));
      std::vector<uint8_t> block(bytes);
      auto* plan = reinterpret_cast<DeconvLrPlan*>(block.data());
      ASSERT_EQ(Ok, init(plan, kernel.data(), k, max, 0.001f));
      ASSERT_EQ(Ok, deconvolve(src.pixels, src.step, dst.pixels, dst.step, src.roi(), steps, plan));

      Grid want[3];
      for (int channel = 0; channel < channels; channel++) {
        const Extended e{k, channels, channel, kernel, src};
        Grid seen(h, std::vector<double>(w));
        for (int y = 0; y < h; y++)
          for (int x = 0; x < w; x++) seen[y][x] = e.at(x - e.before(), y - e.before());
        // The copies just give ratio and next their size; both are overwritten before they are
        // read.
        Grid estimate = seen, ratio = seen, next = seen;
        const auto at = [&](const Grid& g, int x, int y) { return x < 0 || x >= w || y < 0 || y >= h ? 0 : g[y][x]; };
        // The offsets run from -after() to before(), which puts the kernel's middle at tap (k - 1)
        // / 2. The result must not be a grid that value reads, as it fills up during the pass.
        const auto each = [&](Grid& result, auto value) {
          for (int y = 0; y < h; y++)
            for (int x = 0; x < w; x++) {
              double sum = 0;
              for (int i = 0; i < k; i++)
                for (int j = 0; j < k; j++) sum += e.tap(i, j) * value(x, y, i - e.after(), j - e.after());
              result[y][x] = sum;
            }
        };
        for (int step = 0; step < steps; step++) {
          // Subtracting the offsets convolves; the second pass adds them, which applies the
          // mirrored kernel.
          each(ratio, [&](int x, int y, int i, int j) { return at(estimate, x - j, y - i); });
          // Where the blurred estimate doesn't exceed the 0.001 given to the start call, the ratio
          // is 0 instead of a huge quotient.
          for (int y = 0; y < h; y++)
            for (int x = 0; x < w; x++) ratio[y][x] = ratio[y][x] > 0.001 ? seen[y][x] / ratio[y][x] : 0;
          each(next, [&](int x, int y, int i, int j) { return at(ratio, x + j, y + i); });
          for (int y = 0; y < h; y++)
            for (int x = 0; x < w; x++) estimate[y][x] *= next[y][x];
        }
        want[channel] = estimate;
      }
      expectImage(dst, [&](int x, int y) {
        // Skips the k / 2 border pixels before the image, since dst holds the image area alone.
        const double v = want[x % channels][y + k / 2][x / channels + k / 2];
        // A value that is near enough is handed back as its own expectation, so the tolerance
        // applies here. NaN fails the comparison and gets the reference.
        return std::fabs(dst.at(x, y) - v) < 0.00101 ? dst.at(x, y) : float(v);
      });
    }
}

TEST(DeconvLR, StepsTowardsThePicture) {
  checkSteps(1, olmiDeconvLRInit_32f_C1R, olmiDeconvLR_32f_C1R);
  checkSteps(3, olmiDeconvLRInit_32f_C3R, olmiDeconvLR_32f_C3R);
}

// What a kernel makes of a picture in the middle of nothing.
TestImage<float> blurred(const TestImage<float>& src, const std::vector<float>& kernel, int k) {
  TestImage<float> dst(src.width, src.height, 1);
  for (int y = 0; y < src.height; y++)
    for (int x = 0; x < src.width; x++) {
      double sum = 0;
      for (int i = 0; i < k; i++)
        for (int j = 0; j < k; j++) {
          // For k = 7 the middle is tap 3, so tap column 0 takes the pixel 3 to the right: a
          // convolution, not a correlation.
          const int column = x + (k - 1) / 2 - j, row = y + (k - 1) / 2 - i;
          if (column >= 0 && column < src.width && row >= 0 && row < src.height)
            sum += kernel[i * k + j] * src.at(column, row);
        }
      dst.set(x, y, float(sum));
    }
  return dst;
}
// Tiles of 6 x 5 pixels alternate between 50 and 200 inside a black margin of 12. A 7 x 7 blur
// reaches 3 pixels, so none of it leaves the image.
TestImage<float> squares() {
  TestImage<float> image(60, 50, 1);
  for (int y = 0; y < 50; y++)
    for (int x = 0; x < 60; x++) {
      const bool inside = x >= 12 && x < 48 && y >= 12 && y < 38;
      image.set(x, y, inside ? float(50 + 150 * ((x / 6 + y / 5) % 2)) : 0);
    }
  return image;
}
double distance(const TestImage<float>& a, const TestImage<float>& b) {
  double sum = 0;
  for (int y = 0; y < a.height; y++)
    for (int x = 0; x < a.width; x++) sum += std::fabs(a.at(x, y) - b.at(x, y));
  return sum / (a.width * a.height);
}

// A blur to one side only: with the kernel the wrong way round the steps would lead away.
TEST(DeconvLR, RestoresAMotionBlur) {
  constexpr int k = 7;
  std::vector<float> kernel(k * k);
  // Just the middle row is set, with 1/28 to 7/28, which add up to 1.
  for (int j = 0; j < k; j++) kernel[3 * k + j] = float(j + 1) / 28;
  const TestImage<float> sharp = squares(), soft = blurred(sharp, kernel, k);
  TestImage<float> dst(60, 50, 1);
  const RoiSize max{60 + k - 1, 50 + k - 1};
  int bytes;
  ASSERT_EQ(Ok, olmiDeconvLRGetSize_32f(1, k, max, &bytes));
  std::vector<uint8_t> block(bytes);
  auto* plan = reinterpret_cast<DeconvLrPlan*>(block.data());
  ASSERT_EQ(Ok, olmiDeconvLRInit_32f_C1R(plan, kernel.data(), k, max, 1e-6f));
  ASSERT_EQ(Ok, olmiDeconvLR_32f_C1R(soft.pixels, soft.step, dst.pixels, dst.step, dst.roi(), 200, plan));
  EXPECT_LT(distance(sharp, dst), distance(sharp, soft) / 10);
}

template <class Init, class Call>
void checkInverse(int channels, Init init, Call deconvolve) {
  for (const Case& c : cases) {
    const int k = c.kernel;
    std::vector<float> kernel = kernelOf(k, channels);
    for (int i = 0; i < channels; i++) kernel[i] += 2;  // far from 0 at every frequency
    TestImage<float> src(c.width, c.height, channels), dst(c.width, c.height, channels);
    fill(src);
    // Finds the smallest power of two that holds the picture with its border: 20 x 11 with a
    // kernel of 3 needs 22, so order 5 and a side of 32.
    int order = 0, bytes;
    while (1 << order < std::max(c.width, c.height) + k - 1) order++;
    ASSERT_EQ(Ok, olmiDeconvFFTGetSize_32f(channels, k, order, &bytes));
    std::vector<uint8_t> block(bytes);
    auto* plan = reinterpret_cast<DeconvFftPlan*>(block.data());
    ASSERT_EQ(Ok, init(plan, kernel.data(), k, order, 0));
    ASSERT_EQ(Ok, deconvolve(src.pixels, src.step, dst.pixels, dst.step, src.roi(), plan));

    // The result, convolved with the kernel, is the picture with its border; so it's enough to find it step by step.
    Grid found[3];
    const int n = 1 << order;
    for (int channel = 0; channel < channels; channel++) {
      const Extended e{k, channels, channel, kernel, src};
      Grid seen(n, std::vector<double>(n));
      for (int y = 0; y < c.height + k - 1; y++)
        for (int x = 0; x < c.width + k - 1; x++) seen[y][x] = e.at(x - e.before(), y - e.before());
      // This refers into found, so the last estimate is already stored when the loop ends.
      Grid& result = found[channel] = seen;
      // Each pass solves for the pixel under tap (0, 0) from the old values of the others. Those
      // taps add up to less than 1 against a divisor above 2, so the error more than halves each
      // time and 24 passes leave under 2^-24 of it.
      for (int step = 0; step < 24; step++) {
        Grid next = seen;
        for (int y = 0; y < n; y++)
          for (int x = 0; x < n; x++) {
            // Indices wrap because a product of FFTs is a cyclic convolution. Adding n keeps them
            // from going negative, as i and j stay below k and k is at most n.
            for (int i = 0; i < k; i++)
              for (int j = 0; j < k; j++)
                if (i + j > 0) next[y][x] -= e.tap(i, j) * result[(y - i + n) % n][(x - j + n) % n];
            next[y][x] /= e.tap(0, 0);
          }
        result = next;
      }
    }
    expectImage(dst, [&](int x, int y) {
      // No offset is needed, unlike in checkSteps: with tap (0, 0) as the origin, the convolution
      // itself moves the picture by the k / 2 border pixels.
      const double v = found[x % channels][y][x / channels];
      return std::fabs(dst.at(x, y) - v) < 1e-4 ? dst.at(x, y) : float(v);
    });
  }
}

TEST(DeconvFFT, InvertsTheKernel) {
  checkInverse(1, olmiDeconvFFTInit_32f_C1R, olmiDeconvFFT_32f_C1R);
  checkInverse(3, olmiDeconvFFTInit_32f_C3R, olmiDeconvFFT_32f_C3R);
}

// A picture through a plan with one tile of 16 x 16.
void invert(const std::vector<float>& kernel, int k, float threshold, const TestImage<float>& src,
            TestImage<float>& dst) {
  // A side of 16 takes a 12 x 12 picture with kernels up to 5, as 12 + 5 - 1 = 16. A failed ASSERT
  // leaves just this helper; the caller goes on.
  int bytes;
  ASSERT_EQ(Ok, olmiDeconvFFTGetSize_32f(1, k, 4, &bytes));
  std::vector<uint8_t> block(bytes);
  auto* plan = reinterpret_cast<DeconvFftPlan*>(block.data());
  ASSERT_EQ(Ok, olmiDeconvFFTInit_32f_C1R(plan, kernel.data(), k, 4, threshold));
  ASSERT_EQ(Ok, olmiDeconvFFT_32f_C1R(src.pixels, src.step, dst.pixels, dst.step, src.roi(), plan));
}

TEST(DeconvFFT, LeavesOutWhatCountsAsNothing) {
  TestImage<float> src(12, 12, 1), dst(12, 12, 1);
  fill(src);
  invert({0.5f}, 1, 1.2501f, src, dst);  // the kernel does, and some of the picture
  expectImage(dst, [&](int x, int y) {
    // If the tap of 0.5 counted, it would double the picture. The threshold lies between two of
    // the thousandths that fill() produces, so no pixel sits right on it.
    const float want = src.at(x, y) > 1.2501f ? src.at(x, y) : 0;
    return std::fabs(dst.at(x, y) - want) < 1e-5 ? dst.at(x, y) : want;
  });
  for (int k : {4, 5}) {  // what isn't sharpened stays in its place
    // The taps are 1/16 or 1/25, below the threshold of 0.1, while all pixels lie above it.
    invert(std::vector<float>(k * k, 1.0f / float(k * k)), k, 0.1f, src, dst);
    expectImage(
        dst, [&](int x, int y) { return std::fabs(dst.at(x, y) - src.at(x, y)) < 1e-5 ? dst.at(x, y) : src.at(x, y); });
  }
  // Taps that add up to 0 at an edge are no reason to give up.
  invert({1, -1, 0, 0, 5, 0, 0, 1, -1}, 3, 0, src, dst);
  // Any finite value passes; an infinity or NaN is set against 0.
  expectImage(dst, [&](int x, int y) { return std::isfinite(dst.at(x, y)) ? dst.at(x, y) : 0; });
}

// A caller may have divisions by zero trapped in its own code.
TEST(Deconv, DoesntTrap) {
  // On a black picture the blurred estimate is 0 too, so a plain ratio would be 0 / 0.
  const std::vector<float> black(81), kernel(9, 1);
  float dst[81];
  std::vector<uint8_t> fft(1 << 16), lr(1 << 16);
  auto* const inverse = reinterpret_cast<DeconvFftPlan*>(fft.data());
  auto* const stepwise = reinterpret_cast<DeconvLrPlan*>(lr.data());
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID | FE_DIVBYZERO);
  // Initialisers run in order, so each start precedes its use. The statuses are compared after the
  // traps are off, which keeps the test framework's own code out of the trapped stretch.
  const StatusCode statuses[] = {
      olmiDeconvFFTInit_32f_C1R(inverse, kernel.data(), 3, 4, 0),
      olmiDeconvFFT_32f_C1R(black.data(), 36, dst, 36, {9, 9}, inverse),
      olmiDeconvLRInit_32f_C1R(stepwise, kernel.data(), 3, {11, 11}, 0),
      olmiDeconvLR_32f_C1R(black.data(), 36, dst, 36, {9, 9}, 2, stepwise),
  };
  fedisableexcept(FE_ALL_EXCEPT);
  for (const StatusCode status : statuses) EXPECT_EQ(Ok, status);
}

TEST(Deconv, ChecksItsArguments) {
  int bytes = 7;
  // Many of these calls hold several mistakes, and the expected code shows which check comes
  // first: null pointer, kernel size, channels, then the kernel against the side of the transform.
  EXPECT_EQ(ErrNullPointer, olmiDeconvFFTGetSize_32f(2, 0, 99, nullptr));
  EXPECT_EQ(ErrSize, olmiDeconvFFTGetSize_32f(2, 0, 99, &bytes));
  EXPECT_EQ(ErrNumChannels, olmiDeconvFFTGetSize_32f(2, 9, 3, &bytes));
  EXPECT_EQ(ErrSize, olmiDeconvFFTGetSize_32f(1, 9, 3, &bytes));
  EXPECT_EQ(ErrSize, olmiDeconvFFTGetSize_32f(1, 1, -1, &bytes));
  EXPECT_EQ(ErrFftOrder, olmiDeconvFFTGetSize_32f(1, 9, 99, &bytes));
  // The failures so far leave the output alone, whereas an overflow sets it to 0.
  EXPECT_EQ(7, bytes);
  EXPECT_EQ(ErrSizeOverflow, olmiDeconvFFTGetSize_32f(1, 9, 14, &bytes));
  EXPECT_EQ(0, bytes);
  EXPECT_EQ(ErrSize, olmiDeconvLRGetSize_32f(2, 4, {4, 3}, &bytes));
  EXPECT_EQ(ErrNumChannels, olmiDeconvLRGetSize_32f(2, 3, {4, 3}, &bytes));
  EXPECT_EQ(ErrSizeOverflow, olmiDeconvLRGetSize_32f(1, 3, {1 << 20, 1 << 20}, &bytes));
  EXPECT_EQ(ErrSizeOverflow, olmiDeconvLRGetSize_32f(1, 1, {INT32_MAX, INT32_MAX}, &bytes));  // more than 64 bits

  ASSERT_EQ(Ok, olmiDeconvFFTGetSize_32f(3, 3, 3, &bytes));
  std::vector<uint8_t> block(bytes);
  auto* fft = reinterpret_cast<DeconvFftPlan*>(block.data());
  float a[27] = {1}, dst[27];
  EXPECT_EQ(ErrNullPointer, olmiDeconvFFTInit_32f_C3R(nullptr, a, 0, 9, -1));
  EXPECT_EQ(ErrSize, olmiDeconvFFTInit_32f_C3R(fft, a, 0, 1, -1));
  // A kernel of 3 doesn't fit a side of 2 either, but the negative threshold is reported first.
  EXPECT_EQ(ErrBadArg, olmiDeconvFFTInit_32f_C3R(fft, a, 3, 1, -1));
  EXPECT_EQ(ErrSize, olmiDeconvFFTInit_32f_C3R(fft, a, 3, 1, 0));
  EXPECT_EQ(ErrPlanMismatch, olmiDeconvFFT_32f_C3R(a, 0, dst, 0, {0, 9}, fft));
  ASSERT_EQ(Ok, olmiDeconvFFTInit_32f_C3R(fft, a, 3, 3, 0));
  EXPECT_EQ(ErrPlanMismatch, olmiDeconvFFT_32f_C1R(a, 0, dst, 0, {0, 9}, fft));
  EXPECT_EQ(ErrSize, olmiDeconvFFT_32f_C3R(a, 0, dst, 0, {0, 9}, fft));
  // 7 + 3 - 1 = 9 rows exceed the side of 8.
  EXPECT_EQ(ErrSize, olmiDeconvFFT_32f_C3R(a, 0, dst, 0, {2, 7}, fft));
  // A row of two pixels takes 24 bytes, so 23 is too short; 26 is long enough but no multiple of
  // 4.
  EXPECT_EQ(ErrStep, olmiDeconvFFT_32f_C3R(a, 23, dst, 22, {2, 2}, fft));
  EXPECT_EQ(ErrMisalignedStep, olmiDeconvFFT_32f_C3R(a, 24, dst, 26, {2, 2}, fft));

  ASSERT_EQ(Ok, olmiDeconvLRGetSize_32f(1, 3, {4, 4}, &bytes));
  // Zeroing removes the old plan. It may also move the storage, so fft must not be used from here
  // on.
  block.assign(bytes, 0);
  auto* lr = reinterpret_cast<DeconvLrPlan*>(block.data());
  EXPECT_EQ(ErrSize, olmiDeconvLRInit_32f_C1R(lr, a, 3, {2, 9}, -1));
  EXPECT_EQ(ErrBadArg, olmiDeconvLRInit_32f_C1R(lr, a, 3, {4, 4}, -1));
  EXPECT_EQ(ErrPlanMismatch, olmiDeconvLR_32f_C1R(a, 0, dst, 0, {0, 9}, 0, lr));
  ASSERT_EQ(Ok, olmiDeconvLRInit_32f_C1R(lr, a, 3, {4, 4}, 0));
  // With its border the picture is 3 + 3 - 1 = 5 wide, over the plan's 4. The step count of 0 is
  // wrong here as well but is reported last.
  EXPECT_EQ(ErrSize, olmiDeconvLR_32f_C1R(a, 0, dst, 0, {3, 2}, 0, lr));
  EXPECT_EQ(ErrStep, olmiDeconvLR_32f_C1R(a, 8, dst, 7, {2, 2}, 0, lr));
  EXPECT_EQ(ErrMisalignedStep, olmiDeconvLR_32f_C1R(a, 8, dst, 9, {2, 2}, 0, lr));
  EXPECT_EQ(ErrBadArg, olmiDeconvLR_32f_C1R(a, 8, dst, 8, {2, 2}, 0, lr));
}

}  // namespace olmi::test

// Histogram plans and histograms.
#include <olmi/statistics.h>

#include <cfenv>
#include <climits>
#include <cmath>
#include <numeric>

#include "tests/support.h"

namespace olmi::test {

// The blocks that the caller brings, of exactly the size that is asked for.
struct Blocks {
  // The sizes are asked for a 1 x 1 roi, yet checkCounts uses the same buffer for rois up to 131 x
  // 70, so the tests rely on a size that does not grow with the roi. The byte on top keeps data()
  // from being null when bufferSize is 0.
  Blocks(int dataType, std::vector<int> levelCounts) : levelCounts(levelCounts) {
    int planSize, bufferSize;
    EXPECT_EQ(Ok, olmiHistogramGetBufferSize(dataType, {1, 1}, levelCounts.data(), int(levelCounts.size()), 1,
                                             &planSize, &bufferSize));
    plan_.resize(planSize), buffer.resize(bufferSize + 1);
  }
  HistogramPlan* plan() { return reinterpret_cast<HistogramPlan*>(plan_.data()); }

  std::vector<int> levelCounts;
  std::vector<uint8_t> buffer;

 private:
  std::vector<char> plan_;
};

// The levels in the plan are the truth: count k holds the values from level k up to level k + 1.
template <class T, class F>
void checkCounts(F histogram, int channels, Blocks& blocks, const char* what) {
  // The levels are read back from the plan, so this only checks that the counts agree with it; how
  // a plan rounds its levels is up to RoundsLevelsToIntegers.
  std::vector<std::vector<float>> levels;
  std::vector<float*> to;
  for (int n : blocks.levelCounts) levels.emplace_back(n);
  for (auto& l : levels) to.push_back(l.data());
  ASSERT_EQ(Ok, olmiHistogramGetLevels(blocks.plan(), to.data()));
  for (RoiSize roi : {RoiSize{1, 1}, {7, 3}, {64, 2}, {65, 5}, {131, 70}}) {  // small ones and a large one
    TestImage<T> image(roi.width, roi.height, channels);
    for (int y = 0; y < roi.height; y++)  // levels, and what is next to them
      for (int x = 0; x < roi.width * channels; x += 5) {
        const auto& l = levels[x % channels];
        const float level = l[random()() % l.size()];
        // Even x takes the level itself, odd x the value just below, so both sides of a bin's edge
        // are met. Levels outside of T wrap around, but the expected counts come from the image:
        // for uint8_t, level 256 is stored as 0 or 255.
        if constexpr (std::is_integral_v<T>)
          image.set(x, y, T(int(level) - x % 2));
        else
          image.set(x, y, x % 2 ? std::nextafter(level, -INFINITY) : level);
      }
    std::vector<std::vector<int>> hist, want;
    std::vector<int*> counts;
    // The -1 shows a bin that was never written, and the call has to set the counts, not add to
    // them.
    for (int n : blocks.levelCounts) hist.emplace_back(n, -1), want.emplace_back(n, 0);
    for (auto& h : hist) counts.push_back(h.data());
    for (int c = 0; c < channels; c++) {
      for (int y = 0; y < roi.height; y++)
        for (int x = c; x < roi.width * channels; x += channels) {
          const float v = image.at(x, y), *const level = levels[c].data();
          // Each bin is tried for each value, so equal levels give an empty bin, and a value below
          // the first level or from the last one on is counted nowhere.
          for (int k = 0; k + 1 < blocks.levelCounts[c]; k++) want[c][k] += level[k] <= v && v < level[k + 1];
        }
      want[c].back() = -1;  // one element more than there are bins
    }
    if constexpr (std::is_invocable_v<F, const T*, int, RoiSize, int*, const HistogramPlan*, uint8_t*>)
      ASSERT_EQ(Ok, histogram(image.pixels, image.step, roi, counts[0], blocks.plan(), blocks.buffer.data()));
    else
      ASSERT_EQ(Ok, histogram(image.pixels, image.step, roi, counts.data(), blocks.plan(), blocks.buffer.data()));
    ASSERT_EQ(want, hist) << what << ", " << channels << " channels, " << roi.width << " x " << roi.height;
  }
}

template <class T, class F>
void checkHistogram(int dataType, F histogram, int channels) {
  // The range -70000 to 70000 is a single bin wider than the 16-bit types, and 3 to 250 has a step
  // that is no integer. The last upper end is only seven of the smallest float steps above 0, so
  // many of its 40 levels are equal.
  const struct {
    float lower, upper;
    int levels;
  } uniform[] = {{0, 256, 257},      {-8, 4, 4},   {-1.5, 8.5, 11}, {-3, 0.5, 4},
                 {-70000, 70000, 2}, {3, 250, 40}, {0, 1e-44f, 40}};
  for (const auto& u : uniform) {
    Blocks blocks(dataType, std::vector<int>(channels, u.levels));
    const std::vector<float> lower(channels, u.lower), upper(channels, u.upper);
    // Statuses above Ok pass too, since integer levels may fall together: 3 levels from 0 to 1
    // give WarnRoiClipped in RoundsLevelsToIntegers.
    EXPECT_LE(Ok, olmiHistogramUniformInit(dataType, lower.data(), upper.data(), blocks.levelCounts.data(), channels,
                                           blocks.plan()));
    checkCounts<T>(histogram, channels, blocks, "uniform");
  }

  const float few[] = {-100.5, 0.2, 0.7, 5, 100}, three[] = {-2, -1, 2};
  float many[150];
  for (int i = 0; i < 150; i++) many[i] = float(i * i) / 50 - 200;
  const float* levels[] = {few, many, three, many};
  // Channels may differ in their number of levels. The fourth takes 101 of the 150 and so ends at
  // 100 * 100 / 50 - 200 = 0, which leaves all its bins empty for unsigned pixels.
  const int counts[] = {5, 150, 3, 101};
  Blocks blocks(dataType, {counts, counts + channels});
  EXPECT_EQ(Ok, olmiHistogramInit(dataType, levels, blocks.levelCounts.data(), channels, blocks.plan()));
  checkCounts<T>(histogram, channels, blocks, "explicit");
}

TEST(Histogram, CountsWhatTheLevelsSay) {
#define CHECK(type, T)                                              \
  checkHistogram<T>(DataType##type, olmiHistogram_##type##_C1R, 1); \
  checkHistogram<T>(DataType##type, olmiHistogram_##type##_C3R, 3); \
  checkHistogram<T>(DataType##type, olmiHistogram_##type##_C4R, 4)
  CHECK(8u, uint8_t);
  CHECK(16u, uint16_t);
  CHECK(16s, int16_t);
  CHECK(32f, float);
#undef CHECK
}

// Levels that are closer than floats can tell apart.
TEST(Histogram, StaysWithinItsBins) {
  const float lower = 434748, upper = 434750;
  Blocks blocks(DataType32f, {1300});
  EXPECT_EQ(Ok, olmiHistogramUniformInit(DataType32f, &lower, &upper, blocks.levelCounts.data(), 1, blocks.plan()));
  std::vector<float> pixels = {NAN, INFINITY, -INFINITY, lower, upper};
  // Floats of this size are 1/32 apart, so this adds 64 values, lower among them, for 1299 bins.
  for (float v = lower; v < upper; v = std::nextafter(v, upper)) pixels.push_back(v);
  std::vector<int> hist(1300, -1);
  std::feclearexcept(FE_ALL_EXCEPT);
  // A single row never needs its step, so even INT_MAX, which is no multiple of the pixel size,
  // has to pass. Floats also do without a buffer.
  EXPECT_EQ(
      Ok, olmiHistogram_32f_C1R(pixels.data(), INT_MAX, {int(pixels.size()), 1}, hist.data(), blocks.plan(), nullptr));
  EXPECT_EQ(0, std::fetestexcept(FE_INVALID)) << "what a caller may have trapped";
  EXPECT_EQ(-1, hist.back());
  hist.pop_back();
  // Of the 69 pixels, NAN, both infinities and upper belong to no bin. The other 65 are the 64
  // from the loop and lower once more.
  EXPECT_EQ(int(pixels.size()) - 4, std::accumulate(hist.begin(), hist.end(), 0));
}

TEST(HistogramPlan, RoundsLevelsToIntegers) {
  const auto levelsOf = [](int dataType, std::vector<float> levels, StatusCode want, int uniform = 0) {
    const int n = uniform ? uniform : int(levels.size());
    Blocks blocks(dataType, {n});
    const float* from = levels.data();
    EXPECT_EQ(want, uniform ? olmiHistogramUniformInit(dataType, &levels[0], &levels[1], &n, 1, blocks.plan())
                            : olmiHistogramInit(dataType, &from, &n, 1, blocks.plan()));
    std::vector<float> stored(n);
    float* to = stored.data();
    EXPECT_EQ(Ok, olmiHistogramGetLevels(blocks.plan(), &to));
    return stored;
  };
  using Levels = std::vector<float>;
  // Explicit levels are rounded up, since an integer is at least 0.2 exactly when it is at least
  // 1. Both 0.2 and 0.7 become 1, and the bin between them stays empty.
  EXPECT_EQ(Levels({-2, 1, 1, 5}), levelsOf(DataType8u, {-2.5, 0.2, 0.7, 5}, Ok));
  EXPECT_EQ(Levels({-2147483648.f, 0, 2147483648.f}), levelsOf(DataType16u, {-1e30, 0, INFINITY}, Ok));
  // Uniform levels are cut toward zero instead: -0.5 and 0.5 both become 0, and 8.5 becomes 8.
  EXPECT_EQ(Levels({-1, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8}), levelsOf(DataType16s, {-1.5, 8.5}, Ok, 11));
  EXPECT_EQ(Levels({0, 0, 1}), levelsOf(DataType16s, {0, 1}, WarnRoiClipped, 3));
  EXPECT_EQ(Levels({0, 0.25, 0.5, 0.75, 1}), levelsOf(DataType32f, {0, 1}, Ok, 5));
  // The fourth of these levels is exactly 3 * 10 / 6 = 5 and must not drop to 4 when the caller
  // rounds downward. The mode would outlive the test, so it is put back.
  std::fesetround(FE_DOWNWARD);
  EXPECT_EQ(Levels({0, 1, 3, 5, 6, 8, 10}), levelsOf(DataType16s, {0, 10}, Ok, 7));
  std::fesetround(FE_TONEAREST);
}

TEST(HistogramPlan, ChecksInOrder) {
  int planSize = 7, bufferSize = 7;
  // Calls with two faults show which check comes first: an empty roi is reported before two
  // channels, and two channels before a count of one level.
  const auto sizes = [&](int dataType, RoiSize roi, std::vector<int> counts) {
    return olmiHistogramGetBufferSize(dataType, roi, counts.data(), int(counts.size()), 0, &planSize, &bufferSize);
  };
  EXPECT_EQ(ErrSize, sizes(DataType8u, {0, 1}, {2, 2}));
  EXPECT_EQ(ErrNumChannels, sizes(DataType8u, {1, 1}, {1, 2}));
  EXPECT_EQ(ErrHistogramLevels, sizes(DataType32u, {1, 1}, {2, 2, 1}));
  EXPECT_EQ(7, planSize);
  EXPECT_EQ(ErrDataType, sizes(DataType32u, {1, 1}, {2}));
  EXPECT_EQ(std::pair(88, 0), std::pair(planSize, bufferSize));
  EXPECT_EQ(ErrSizeOverflow, sizes(DataType8u, {1, 1}, {INT_MAX, INT_MAX, 5}));
  EXPECT_EQ(std::pair(0, 0), std::pair(planSize, bufferSize));
  EXPECT_EQ(Ok, sizes(DataType8u, {1, 1}, {257, 257, 257}));
  // Both plan sizes are 80 bytes and 4 more per level: 80 + 2 * 4 = 88 and 80 + 3 * 257 * 4 =
  // 3164. The buffer has a 4-byte count per pixel value and channel: 3 * 256 * 4 = 3072 here,
  // 65536 * 4 = 262144 for 16 bits.
  EXPECT_EQ(std::pair(3164, 3072), std::pair(planSize, bufferSize));
  EXPECT_EQ(Ok, sizes(DataType16s, {1, 1}, {2}));
  EXPECT_EQ(262144, bufferSize);

  const float same[] = {0, 0}, *levels = same;
  const int one = 1, two = 2;
  Blocks blocks(DataType8u, {2});
  EXPECT_EQ(ErrDataType, olmiHistogramInit(DataType32u, nullptr, nullptr, 2, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiHistogramInit(DataType8u, &levels, &two, 2, nullptr));
  EXPECT_EQ(ErrNumChannels, olmiHistogramUniformInit(DataType8u, same, same, &one, 2, blocks.plan()));
  EXPECT_EQ(ErrHistogramLevels, olmiHistogramInit(DataType8u, &levels, &one, 1, blocks.plan()));
  EXPECT_EQ(ErrRange, olmiHistogramInit(DataType8u, &levels, &two, 1, blocks.plan()));
  EXPECT_EQ(ErrRange, olmiHistogramUniformInit(DataType8u, same, same, &two, 1, blocks.plan()));
  float* to = nullptr;
  // The inits above failed, so there is still no plan to read, and that is reported before the
  // null in to.
  EXPECT_EQ(ErrBadArg, olmiHistogramGetLevels(blocks.plan(), &to));
}

TEST(Histogram, RefusesOtherPlans) {
  const float lower[] = {0, 0, 0}, upper[] = {9, 9, 9};
  Blocks blocks(DataType8u, {3, 3, 3});
  const uint8_t pixels[4] = {};
  const uint16_t wide[4] = {};
  // The null in third place is for the three-channel call. It is replaced below, so that the
  // four-channel call gets as far as comparing channels with the plan.
  int counts[3][3], *hist[] = {counts[0], counts[1], nullptr, counts[2]};
  float to[3], *levels[] = {to, to, nullptr};
  HistogramPlan* plan = blocks.plan();
  uint8_t* buffer = blocks.buffer.data();
  EXPECT_EQ(ErrBadArg, olmiHistogram_8u_C1R(pixels, 1, {1, 1}, hist[0], plan, buffer)) << "not built yet";
  EXPECT_EQ(Ok, olmiHistogramUniformInit(DataType8u, lower, upper, blocks.levelCounts.data(), 3, plan));
  EXPECT_EQ(ErrNullPointer, olmiHistogramGetLevels(plan, levels));
  // With an empty roi as well, this shows that pointers are checked before the size; further down,
  // the negative step shows that the size is checked before the step.
  EXPECT_EQ(ErrNullPointer, olmiHistogram_8u_C1R(pixels, 1, {0, 1}, hist[0], plan, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiHistogram_8u_C3R(pixels, 3, {0, 1}, hist, plan, buffer));
  EXPECT_EQ(ErrSize, olmiHistogram_8u_C1R(pixels, -1, {0, 1}, hist[0], plan, buffer));
  EXPECT_EQ(ErrStep, olmiHistogram_16u_C1R(wide, 1, {1, 1}, hist[0], plan, buffer));
  EXPECT_EQ(ErrBadArg, olmiHistogram_16u_C1R(wide, 2, {1, 1}, hist[0], plan, buffer)) << "another type";
  hist[2] = counts[2];
  EXPECT_EQ(ErrBadArg, olmiHistogram_8u_C4R(pixels, 4, {1, 1}, hist, plan, buffer)) << "too few channels";
}

}  // namespace olmi::test

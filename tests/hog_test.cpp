/*
 * Compares HOG descriptors with a slow model in double precision and checks which arguments are
 * refused. HogMemory asks for the size of a plan and builds it; descriptor and buffer sizes are
 * then asked of that plan. checkHog runs one call for a list of windows and walks through the
 * output block by block, while blockOf works out each block afresh from the pixels. The remaining
 * tests feed in extreme floats with floating-point traps on, and calls with several faults that
 * show the order of the checks.
 */
#include <olmi/features.h>

#include <cfenv>
#include <climits>

#include "tests/region.h"

namespace olmi::test {

struct HogMemory {
  explicit HogMemory(const HogConfig& config) {
    int size;
    EXPECT_EQ(Ok, olmiHOGGetSize(&config, &size));
    memory.resize(size);
    // Passing *this goes through the conversion to HogPlan*, which points into memory, so memory
    // must have its full size by now.
    EXPECT_EQ(Ok, olmiHOGInit(&config, *this));
  }
  operator HogPlan*() { return reinterpret_cast<HogPlan*>(memory.data()); }
  std::vector<uint8_t> memory;
};

// A block's histogram by cell and bin, scaled, limited and scaled again.
template <class T>
std::vector<double> blockOf(const Region<T>& src, const HogConfig& c, int left, int top) {
  std::vector<double> block(4 * c.nbins);
  for (int y = 0; y < c.blockSize; y++)
    for (int x = 0; x < c.blockSize; x++) {
      double gx = 0, gy = 0;
      for (int i = 0; i < src.channels; i++) {
        const double dx = src.at(left + x + 1, top + y, i) - src.at(left + x - 1, top + y, i);
        const double dy = src.at(left + x, top + y + 1, i) - src.at(left + x, top + y - 1, i);
        // The channel with the longest gradient speaks for the pixel, the first one on a tie.
        // Differences reach one pixel beyond the block, so the border matters at the edge of the
        // image.
        if (dx * dx + dy * dy > gx * gx + gy * gy) gx = dx, gy = dy;
      }
      const bool flat = gx * gx >= gy * gy;
      // z / (1 + 0.28 * z * z) stands in for the arctangent and is close only up to |z| = 1, hence
      // the smaller part is divided by the larger. Adding nbins keeps place positive, so that
      // int() rounds down. With 9 bins, gx = 1 and gy = 0 give 8.5, half for bin 8 and half for
      // bin 0; a vertical gradient gives 13, all for bin 4.
      const double z = gx || gy ? (flat ? gy / gx : gx / gy) : 0, bend = z / (1 + 0.28 * z * z);
      const double place = (flat ? bend : M_PI / 2 - bend) * c.nbins / M_PI - 0.5 + c.nbins;
      const double length = std::hypot(gx, gy), share = place - std::floor(place);
      for (int cell = 0; cell < 4; cell++) {
        // The weight is 1 at the middle of a cell and 0 a whole cell away; the second cell is the
        // first one mirrored. With cells of 8, pixel 4 gives 0.9375 to the first and 0.0625 to the
        // second.
        const auto tent = [&](int i, int second) {
          const double at = second ? c.blockSize - 1 - i : i;
          return std::max(0.0, 1 - std::abs((at + 0.5) / c.cellSize - 0.5));
        };
        const double dx = x + 0.5 - c.cellSize, dy = y + 0.5 - c.cellSize;
        // Cells go down before they go across: cell 1 is below cell 0, and cell 2 is to its right.
        const double weight =
            tent(y, cell % 2) * tent(x, cell / 2) * std::exp(-(dx * dx + dy * dy) / 2 / c.sigma / c.sigma);
        block[cell * c.nbins + int(place) % c.nbins] += weight * length * (1 - share);
        block[cell * c.nbins + (int(place) + 1) % c.nbins] += weight * length * share;
      }
    }
  // The first round limits the scaled values to l2Threshold, the second scales what is left; its
  // limit of 1 changes nothing, as no value exceeds the root of the sum. The small start of
  // squares keeps a block without gradients at 0 instead of dividing 0 by 0.
  for (const double limit : {double(c.l2Threshold), 1.0}) {
    double squares = 0x1p-22;
    for (const double v : block) squares += v * v;
    for (double& v : block) v = std::min(v / std::sqrt(squares), limit);
  }
  return block;
}

// The first has 3 x 5 overlapping blocks of 4 * 9 values. The second has 2 x 3 blocks that share
// no pixels and sets blockOrder, and the third has a single column of blocks and just 2 bins; 1
// would be refused.
constexpr HogConfig people{0, 8, 16, 8, 9, 8, 0.2f, 32, 48}, small{1, 3, 6, 6, 16, 2.5f, 0.4f, 12, 18},
    few{0, 2, 4, 2, 2, 1, 0.3f, 4, 6};

template <class T, class Run>
void checkHog(int channels, Run run) {
  for (const HogConfig& c : {people, small, few})
    for (const uint32_t border : allBorders) {
      // The last columns and rows are less than a stride: they count as border.
      const RoiSize whole{c.windowWidth + 2 * c.blockStride, c.windowHeight + c.blockStride};
      const RoiSize given{whole.width + c.blockStride - 1, whole.height + 1};
      Region<T> src(whole, channels, border, c.blockStride);
      // Windows that share blocks with the one before, that share none, and that don't lie inside.
      const PixelPoint locations[] = {{0, 0},       {c.blockStride, 0},
                                      {-1, 0},      {c.blockStride, c.blockStride},
                                      {1, 1},       {2 * c.blockStride, 1},
                                      {0, 2},       {2 * c.blockStride + 1, 0},
                                      {INT_MAX, 0}, {0, INT_MAX}};
      HogMemory plan(c);
      int descriptorSize, bufferSize;
      EXPECT_EQ(Ok, olmiHOGGetDescriptorSize(plan, &descriptorSize));
      EXPECT_EQ(Ok, olmiHOGGetBufferSize(plan, given, &bufferSize));
      const int length = descriptorSize / 4;
      std::vector<uint8_t> buffer(bufferSize);
      // Descriptor values are not negative, so -1 marks what was not written. Four of the ten
      // windows do not fit, which leaves room at the end for the check after the loop.
      std::vector<float> descriptors(std::size(locations) * length, -1);
      EXPECT_EQ(Ok, run(src.first, src.image.step, given, locations, int(std::size(locations)), descriptors.data(),
                        plan, border, src.value, buffer.data()));
      const float* got = descriptors.data();
      for (const PixelPoint& p : locations) {
        // The window's size is subtracted from the image's, because adding it to INT_MAX would
        // overflow.
        if (p.x < 0 || p.x > whole.width - c.windowWidth || p.y > whole.height - c.windowHeight) continue;
        const int across = (c.windowWidth - c.blockSize) / c.blockStride + 1, blocks = length / c.nbins / 4;
        for (int i = 0; i < blocks; i++) {
          // With blockOrder set, blocks run down each column: of 2 x 3 blocks, number 4 is in
          // column 1, row 1, and number 2 in column 0, row 2.
          const int column = c.blockOrder ? i / (blocks / across) : i % across;
          const int row = c.blockOrder ? i % (blocks / across) : i / across;
          for (const double want : blockOf(src, c, p.x + column * c.blockStride, p.y + row * c.blockStride))
            ASSERT_NEAR(want, *got++, 2e-5) << "window at " << p.x << ", " << p.y << ", block " << i;
        }
      }
      EXPECT_EQ(-1, *got) << "what is left out leaves no gap";
    }
}

TEST(HOG, DescribesWindows) {
  // Functions for one channel take the border value itself, those for three a pointer to it.
  const auto byValue = [](auto hog) {
    return [=](auto src, int step, RoiSize roi, auto locations, int count, float* dst, auto plan, uint32_t border,
               auto value,
               uint8_t* buffer) { return hog(src, step, roi, locations, count, dst, plan, border, *value, buffer); };
  };
  checkHog<uint8_t>(1, byValue(olmiHOG_8u32f_C1R));
  checkHog<uint16_t>(1, byValue(olmiHOG_16u32f_C1R));
  checkHog<int16_t>(1, byValue(olmiHOG_16s32f_C1R));
  checkHog<float>(1, byValue(olmiHOG_32f_C1R));
  checkHog<uint8_t>(3, olmiHOG_8u32f_C3R);
  checkHog<uint16_t>(3, olmiHOG_16u32f_C3R);
  checkHog<int16_t>(3, olmiHOG_16s32f_C3R);
  checkHog<float>(3, olmiHOG_32f_C3R);
}

// Pixels that are no numbers, or too large, have no direction, but must not lead out of the histogram, nor set off a
// caller's traps.
TEST(HOG, BearsOddReals) {
  HogMemory plan(people);
  const RoiSize size{32, 48};
  std::vector<uint8_t> buffer(size.width * size.height * 12);
  std::vector<float> image(size.width * size.height), descriptor(3 * 5 * 36);
  // The difference of 3e38 and -3e38 overflows a float, and so does the square of 2e19.
  const float odd[] = {0, NAN, INFINITY, 3e38f, -3e38f, 2e19f, -2e19f};
  for (size_t i = 0; i < image.size(); i++) image[i] = odd[i * i / 3 % std::size(odd)];
  for (const int rounding : {FE_TONEAREST, FE_DOWNWARD, FE_UPWARD}) {
    fesetround(rounding);
    feclearexcept(FE_ALL_EXCEPT);
    // From here on, such an operation raises a signal instead of just setting a flag. The flags
    // are cleared first, and the traps are off again before the rounding mode changes.
    feenableexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW);
    // Without locations, a count of 1 is accepted; ChecksItsArguments has a count of 2 refused.
    EXPECT_EQ(Ok, olmiHOG_32f_C1R(image.data(), 128, size, nullptr, 1, descriptor.data(), plan, BorderReplicate, 0,
                                  buffer.data()));
    fedisableexcept(FE_ALL_EXCEPT);
  }
  fesetround(FE_TONEAREST);
}

TEST(HOG, ChecksItsConfiguration) {
  const auto with = [](auto member, auto value) {
    HogConfig c = people;
    c.*member = value;
    return c;
  };
  HogConfig wide = people;
  wide.cellSize = 2, wide.blockSize = 4, wide.blockStride = 2, wide.windowWidth = wide.windowHeight = 1 << 30;
  // Two faults at once: the number of bins is reported before the window that is too small.
  HogConfig both = with(&HogConfig::nbins, 17);
  both.windowWidth = 1;
  int size = -1;
  for (const auto& [config, status] : {std::pair(people, Ok),
                                       {with(&HogConfig::cellSize, 17), ErrNotSupported},
                                       {with(&HogConfig::blockSize, 24), ErrNotSupported},
                                       {with(&HogConfig::blockStride, 0), ErrNotSupported},
                                       {with(&HogConfig::blockStride, -8), ErrNotSupported},
                                       {with(&HogConfig::blockStride, 4), ErrNotSupported},
                                       {with(&HogConfig::nbins, 1), ErrNotSupported},
                                       {with(&HogConfig::sigma, 0.0f), ErrNotSupported},
                                       {with(&HogConfig::l2Threshold, 0.0f), ErrNotSupported},
                                       {both, ErrNotSupported},
                                       {with(&HogConfig::windowWidth, 36), ErrSize},
                                       {with(&HogConfig::windowHeight, 8), ErrSize}}) {
    EXPECT_EQ(status, olmiHOGGetSize(&config, &size));
    std::vector<uint8_t> memory(5000);
    EXPECT_EQ(status, olmiHOGInit(&config, reinterpret_cast<HogPlan*>(memory.data())));
  }
  // Only the first configuration is accepted, so this also shows that a refused one leaves size
  // alone.
  EXPECT_EQ(4168, size);
  EXPECT_EQ(ErrNullPointer, olmiHOGGetSize(&both, nullptr));

  HogMemory plan(people), widePlan(wide);
  EXPECT_EQ(Ok, olmiHOGGetDescriptorSize(plan, &size));
  EXPECT_EQ(3 * 5 * 36 * 4, size);
  EXPECT_EQ(ErrSizeOverflow, olmiHOGGetDescriptorSize(widePlan, &size));
  EXPECT_EQ(ErrSize, olmiHOGGetBufferSize(plan, {31, 48}, &size));
  EXPECT_EQ(ErrSizeOverflow, olmiHOGGetBufferSize(plan, {INT_MAX, INT_MAX}, &size));
  EXPECT_EQ(Ok, olmiHOGGetBufferSize(plan, {32, 48}, &size));
  EXPECT_EQ(32 * 48 * 12, size);
}

TEST(HOG, ChecksItsArguments) {
  HogMemory plan(people), none(people);
  // Changing the first byte is enough for the plan to be refused.
  none.memory[0] = 0;
  const RoiSize size{32, 48};
  uint16_t image[1] = {};
  const uint16_t value[3] = {};
  float dst[1];
  uint8_t buffer[1];
  const auto hog = [&](const uint16_t* value, HogPlan* plan, int step, RoiSize roi, int count, uint32_t border) {
    return olmiHOG_16u32f_C3R(image, step, roi, nullptr, count, dst, plan, border, value, buffer);
  };
  // Each call mends the fault that the one before was refused for and still has a later one, so
  // the order of the checks is fixed. None gets to the pixels, which is why one-element arrays
  // will do.
  EXPECT_EQ(ErrNullPointer, hog(nullptr, none, 0, {1, 1}, 0, 0));
  EXPECT_EQ(ErrPlanMismatch, hog(value, none, 0, {1, 1}, 0, 0));
  EXPECT_EQ(ErrStep, hog(value, plan, 0, {1, 1}, 0, 0));
  EXPECT_EQ(ErrMisalignedStep, hog(value, plan, 3, {1, 1}, 0, 0));
  EXPECT_EQ(ErrSize, hog(value, plan, 2, {32, 47}, 0, 0));
  EXPECT_EQ(ErrBadArg, hog(value, plan, 2, size, 0, 0));
  EXPECT_EQ(ErrNullPointer, hog(value, plan, 2, size, 2, 0));
  EXPECT_EQ(ErrBorder, hog(value, plan, 2, size, 1, 0x30));
}

}  // namespace olmi::test

/*
 * Calls the version query, the image allocators and the processor queries, and compares the
 * answers with fixed expectations. The tests share no state. In the allocator test the step
 * written through the pointer is checked even where no memory comes back, and what does come back
 * goes to olmiFree.
 */
#include <olmcore/olmcore.h>
#include <olmi/memory.h>

#include <cerrno>
#include <climits>
#include <string>

#include "tests/support.h"

namespace olmi::test {

TEST(Version, IsOneConstantRecord) {
  const VersionRecord* version = olmiGetLibVersion();
  EXPECT_EQ(version, olmiGetLibVersion());
  EXPECT_EQ(0, std::memcmp("z7\0\0", version->targetCode, 4));
  EXPECT_EQ(11u, std::strlen(version->buildDate));
  EXPECT_EQ(std::to_string(version->major) + "." + std::to_string(version->minor) + "." +
                std::to_string(version->update) + " (r" + std::to_string(version->build) + ")",
            version->version);
}

TEST(Malloc, RowsAreWholeCacheLines) {
  struct Case {
    int width, height, step;
    bool gives;
  };
  // 66 bytes round up to 128. 65536 x 32768 is 2^31 bytes, too many for an int, yet the step is
  // reported; INT_MAX can't be rounded up within an int, so its step is 0.
  const Case cases[] = {
      {100, 10, 128, true},   {64, 1, 64, true},
      {22 * 3, 1, 128, true}, {0, 5, 0, false},
      {5, -1, 0, false},      {65536, 32768, 65536, false},
      {INT_MAX, 1, 0, false}, {0x7fffffc0, 1, 0x7fffffc0, true},
  };
  for (const Case& c : cases) {
    int step = -1;
    uint8_t* image = olmiMalloc_8u_C1(c.width, c.height, &step);
    EXPECT_EQ(c.step, step) << c.width << " x " << c.height;
    EXPECT_EQ(c.gives, image != nullptr) << c.width << " x " << c.height;
    EXPECT_EQ(0u, uintptr_t(image) % 64);
    olmiFree(image);
  }
  EXPECT_EQ(nullptr, olmiMalloc_8u_C1(1, 1, nullptr));

  int step = -1;
  EXPECT_EQ(nullptr, olmiMalloc_32f_C1(1 << 29, 1, &step));
  EXPECT_EQ(0, step);
  olmiFree(olmiMalloc_32fc_C3(3, 2, &step));
  EXPECT_EQ(128, step);

  int64_t stepL = -1;
  // INT64_MAX / 16 pixels of 16 bytes come to 2^63 - 16, which can't be rounded up to 64 either.
  EXPECT_EQ(nullptr, olmiMalloc_32f_C4_L(INT64_MAX / 16, 1, &stepL));
  EXPECT_EQ(0, stepL);
  EXPECT_EQ(nullptr, olmiMalloc_8u_C1_L(int64_t(1) << 40, int64_t(1) << 40, &stepL));
  EXPECT_EQ(int64_t(1) << 40, stepL);
}

TEST(Core, AnswersForThisMachine) {
  int32_t cache = 0, line = 0;
  // A successful call need not clear errno, so it is cleared here.
  errno = 0;
  EXPECT_EQ(0, olmGetMaxCacheSizeB(&cache));
  EXPECT_EQ(0, errno);
  EXPECT_EQ(0, olm_get_cache_line_size(&line));
  EXPECT_GE(cache, 1 << 18);
  EXPECT_EQ(64, line);
  EXPECT_NE(0, ownGetFeature(olmFeatureAvx512F | olmFeatureAvx512BW));
  EXPECT_EQ(0, ownGetFeature(uint64_t(1) << 40));
}

}  // namespace olmi::test

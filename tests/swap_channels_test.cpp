/*
 * Runs the channel swaps on random images and compares each destination with a model worked out
 * element by element from the order. One template, check, serves all types and channel counts,
 * because the function pointer's type tells it the pixel type and whether a fill value is passed.
 * Two more tests cover work in place and which error comes back when several arguments are wrong
 * at once.
 */
#include <olmi/copy.h>

#include <array>
#include <climits>

#include "tests/support.h"

namespace olmi::test {

using Order = std::array<int, 4>;

// Source channels beyond the last one stand for the fill value, then for a channel that stays as it is.
template <class T, class... Fill>
void check(StatusCode (*swap)(const T*, int, T*, int, RoiSize, const int*, Fill...), int from, int to,
           std::vector<Order> orders) {
  for (const Order& order : orders)
    for (int width : widths)
      for (int gap : {0, 5}) {
        // A gap of 5 bytes makes steps that are no multiple of a wider element: three pixels of
        // 16u_C3 take 18 bytes, and the step is 23. The image of one element only supplies a
        // random fill value.
        TestImage<Bits<T>> src(width, 3, from, gap), dst(width, 3, to, gap), value(1, 1, 1);
        ASSERT_EQ(Ok, swap(reinterpret_cast<T*>(src.pixels), src.step, reinterpret_cast<T*>(dst.pixels), dst.step,
                           src.roi(), order.data(), std::bit_cast<Fill>(value.at(0, 0))...));
        // With three source channels, 0 to 2 read the source, 3 gives the fill value, and 4 or
        // INT_MAX keeps the destination. The 9 in the AC4 orders exceeds 4 and so keeps alpha.
        expectImage(dst, [&](int x, int y) {
          const int channel = order[x % to];
          return channel < from ? src.at(x / to * from + channel, y) : channel == from ? value.at(0, 0) : dst.was(x, y);
        });
      }
}

#define CHECK_SWAPS(type)                                                    \
  check(olmiSwapChannels_##type##_C3R, 3, 3, {{2, 1, 0}, {1, 1, 2}});        \
  check(olmiSwapChannels_##type##_AC4R, 4, 4, {{2, 1, 0, 9}, {1, 2, 0, 9}}); \
  check(olmiSwapChannels_##type##_C4R, 4, 4, {{3, 2, 1, 0}, {0, 3, 3, 1}});  \
  check(olmiSwapChannels_##type##_C4C3R, 4, 3, {{2, 1, 0}, {3, 0, 1}});      \
  check(olmiSwapChannels_##type##_C3C4R, 3, 4, {{2, 1, 0, 3}, {0, 1, 2, 4}, {3, INT_MAX, 3, 2}})

TEST(SwapChannels, FollowsTheOrder) {
  CHECK_SWAPS(8u);
  CHECK_SWAPS(16u);
  CHECK_SWAPS(16s);
  CHECK_SWAPS(32s);
  CHECK_SWAPS(32f);
}

TEST(SwapChannels, WorksInPlace) {
  // A cycle of three shows a source overwritten too early: channel 1 needs the old channel 0,
  // which was() still has from before the call.
  const int order[] = {2, 3, 0, 1}, order3[] = {2, 0, 1};
  for (int width : widths) {
    TestImage<uint8_t> four(width, 3, 4), three(width, 3, 3), same(width, 3, 3);
    ASSERT_EQ(Ok, olmiSwapChannels_8u_C4IR(four.pixels, four.step, four.roi(), order));
    expectImage(four, [&](int x, int y) { return four.was(x / 4 * 4 + order[x % 4], y); });
    ASSERT_EQ(Ok, olmiSwapChannels_8u_C3IR(three.pixels, three.step, three.roi(), order3));
    expectImage(three, [&](int x, int y) { return three.was(x / 3 * 3 + order3[x % 3], y); });
    // The destination's step holds for both.
    ASSERT_EQ(Ok, olmiSwapChannels_8u_C3R(same.pixels, 1, same.pixels, same.step, same.roi(), order3));
    expectImage(same, [&](int x, int y) { return same.was(x / 3 * 3 + order3[x % 3], y); });
  }
}

TEST(SwapChannels, ChecksInTheOrderOfEachForm) {
  uint8_t image[16] = {};
  uint16_t wide[16] = {};
  const int swap[] = {2, 1, 0, 3}, low[] = {0, -1, 2, 3}, high[] = {0, 1, 4, 3};
  const RoiSize one{1, 1}, none{0, 1};
  // Images, steps, size, order.
  EXPECT_EQ(ErrNullPointer, olmiSwapChannels_16u_C3R(nullptr, 0, wide, 8, none, swap));
  EXPECT_EQ(ErrStep, olmiSwapChannels_16u_C3R(wide, 8, wide, 0, none, nullptr));
  // The negative step gets past the step check here, so the empty size is reported.
  EXPECT_EQ(ErrSize, olmiSwapChannels_8u_AC4R(image, 8, image, -8, none, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiSwapChannels_8u_C3IR(image, 8, one, nullptr));
  EXPECT_EQ(ErrChannelOrder, olmiSwapChannels_8u_C4R(image, 8, image, 8, one, high));
  EXPECT_EQ(ErrChannelOrder, olmiSwapChannels_8u_AC4R(image, 8, image, 8, one, low));
  // All pointers, size, steps.
  EXPECT_EQ(ErrNullPointer, olmiSwapChannels_8u_C3R(image, 0, image, 0, none, nullptr));
  EXPECT_EQ(ErrSize, olmiSwapChannels_8u_C4C3R(image, 0, image, 0, none, low));
  // Even in place a source step of 0 is refused, though a step of 1 was enough above.
  EXPECT_EQ(ErrStep, olmiSwapChannels_8u_C3R(image, 0, image, 8, one, low));
  // Numbers beyond the fill's leave a channel as it is, but -1 is an error.
  EXPECT_EQ(ErrChannelOrder, olmiSwapChannels_8u_C3C4R(image, 8, image, 8, one, low, 0));
  // All pointers, step, size.
  EXPECT_EQ(ErrNullPointer, olmiSwapChannels_8u_C4IR(image, 0, none, nullptr));
  EXPECT_EQ(ErrStep, olmiSwapChannels_8u_C4IR(image, 0, none, low));
}

}  // namespace olmi::test

/*
 * Tests the resizing of video frames with shared chroma, both two-plane 4:2:0 and packed Y U Y V.
 * Expected pictures mostly come from `resized`, which sends one extracted channel through the
 * one-channel 16-bit resizers. `Resize420` and `Resize422` query a plan's size, allocate and
 * initialise it, and then resize one tile per call with a buffer sized for that tile. Tiled
 * results are compared with the result of a single call. The query tests give several wrong
 * arguments at once, so they also fix the order in which arguments are checked.
 */
#include <fenv.h>
#include <olmi/resize.h>
#include <olmi/video.h>

#include "tests/support.h"

namespace olmi::test {
namespace {

using Picture = TestImage<uint8_t>;

// Steps and channels are both in bytes here, so x counts whole pixels: x = 3 in a two-channel
// picture is 6 bytes into the row. The pointer is writable although the picture is const, which is
// how const pictures serve as destinations.
uint8_t* pixel(const Picture& image, int x, int y) { return image.pixels + y * image.step + x * image.channels; }

// Memory of exactly the size that a query reports.
struct Block : Picture {
  // One row of `size` one-channel bytes, so the length is the queried number itself.
  explicit Block(int size) : Picture(size, 1, 1) {}
  template <class Plan>
  Plan* as() const {
    // The bytes become the plan in place; nothing is constructed. It is const and yet gives a
    // writable pointer, so a const Block can still be filled by an init function.
    return reinterpret_cast<Plan*>(pixels);
  }
};

// One channel of an image, and the same resized by itself, in words.
Picture channel(const Picture& image, int c, int of) {
  // `of` is the distance in bytes between samples of the channel, and `c` is the place of the
  // first. In Y U Y V, 8 pixels are 16 bytes: (0, 2) gives 8 lumas, (1, 4) gives the 4 samples at
  // bytes 1, 5, 9 and 13. The division drops an incomplete group at the end: 21 pixels are 42
  // bytes and give 10 samples for `of` = 4.
  Picture plane(image.width * image.channels / of, image.height, 1);
  for (int y = 0; y < plane.height; y++)
    for (int x = 0; x < plane.width; x++) plane.set(x, y, image.at(x * of + c, y));
  return plane;
}
// The reference for the frame functions. The channel is widened to 16 bits without scaling,
// resized there in one piece, and narrowed again. `lobes` matters only for Lanczos, so the other
// interpolations can leave it at 0 or pass anything.
Picture resized(const Picture& plane, RoiSize to, int interpolation, int lobes = 0) {
  int planSize, initSize, bufferSize;
  const RoiSize from = plane.roi();
  EXPECT_EQ(Ok, olmiResizeGetSize_16u(from, to, interpolation, 0, &planSize, &initSize));
  const Block block(planSize), init(initSize);
  ResizePlan* const plan = block.as<ResizePlan>();
  // Exactly one of these five must match, or the plan would stay uninitialised for the calls
  // below. A new interpolation needs a line here and another among the calls of `with`.
  if (interpolation == InterNearest) EXPECT_EQ(Ok, olmiResizeNearestInit_16u(from, to, plan));
  if (interpolation == InterLinear) EXPECT_EQ(Ok, olmiResizeLinearInit_16u(from, to, plan));
  if (interpolation == InterSuper) EXPECT_EQ(Ok, olmiResizeSuperInit_16u(from, to, plan));
  if (interpolation == InterCubic) EXPECT_EQ(Ok, olmiResizeCubicInit_16u(from, to, 0, 0.5f, plan, init.pixels));
  if (interpolation == InterLanczos) EXPECT_EQ(Ok, olmiResizeLanczosInit_16u(from, to, lobes, plan, init.pixels));
  // The buffer's size is read from the plan, so this has to come after the init.
  EXPECT_EQ(Ok, olmiResizeGetBufferSize_16u(plan, to, 1, &bufferSize));
  const Block buffer(bufferSize);
  TestImage<uint16_t> src(from.width, from.height, 1), dst(to.width, to.height, 1);
  for (int y = 0; y < from.height; y++)
    for (int x = 0; x < from.width; x++) src.set(x, y, plane.at(x, y));
  // `border` is empty for nearest and super, which take no border arguments, and holds the kind
  // and the value for the others. They go between the size and the plan.
  const auto with = [&](auto work, auto... border) {
    EXPECT_EQ(Ok, work(src.pixels, src.step, dst.pixels, dst.step, {0, 0}, to, border..., plan, buffer.pixels));
  };
  const uint32_t border = BorderReplicate;
  const uint16_t* const value = nullptr;
  if (interpolation == InterNearest) with(olmiResizeNearest_16u_C1R);
  if (interpolation == InterLinear) with(olmiResizeLinear_16u_C1R, border, value);
  if (interpolation == InterSuper) with(olmiResizeSuper_16u_C1R);
  if (interpolation == InterCubic) with(olmiResizeCubic_16u_C1R, border, value);
  if (interpolation == InterLanczos) with(olmiResizeLanczos_16u_C1R, border, value);
  Picture result(to.width, to.height, 1);
  // Sharp filters can overshoot: a word may hold 260 where a byte stops at 255. Without the limit
  // the cast would wrap 260 to 4.
  for (int y = 0; y < to.height; y++)
    for (int x = 0; x < to.width; x++) result.set(x, y, uint8_t(std::min<int>(dst.at(x, y), 255)));
  return result;
}
// Additions in another order round another way now and then.
void expectSame(const Picture& expected, const Picture& got) {
  // Two limits hold together: no sample may be off by more than 1, and few may be off at all. For
  // 64 by 36 samples that is 2 + 2304 / 50 = 48; for 7 by 4 it is 2. A failed ASSERT leaves only
  // this function, and the test goes on.
  int different = 0;
  for (int y = 0; y < got.height; y++)
    for (int x = 0; x < got.width; x++) {
      ASSERT_NEAR(expected.at(x, y), got.at(x, y), 1) << x << ", " << y;
      different += expected.at(x, y) != got.at(x, y);
    }
  EXPECT_LE(different, 2 + got.width * got.height / 50);
}

// Chroma has half the columns and rows, rounded down, with two interleaved channels. A 17 by 13
// frame has 8 by 6 chroma pixels, so its last column and row have none of their own.
struct Frame420 {
  explicit Frame420(RoiSize s) : luma(s.width, s.height, 1), chroma(s.width / 2, s.height / 2, 2) {}
  Picture luma, chroma;
};

// How a frame is resized: a plan, and tiles with it.
struct Resize420 {
  // `lobes` of 0 selects supersampling, any other value Lanczos with that many lobes. The memory
  // for the Lanczos init is a temporary that lives until the end of the call's full expression, so
  // it is gone before the plan is used.
  Resize420(RoiSize from, RoiSize to, int lobes) : lobes(lobes), plan(size(from, to, lobes)) {
    if (lobes)
      EXPECT_EQ(Ok, olmiResizeYUV420LanczosInit(from, to, lobes, p(), Block(initSize).pixels));
    else
      EXPECT_EQ(Ok, olmiResizeYUV420SuperInit(from, to, p()));
  }
  // Runs while the members are still being initialised. It returns the plan's size and leaves the
  // size of the init memory in `initSize` for the constructor's body.
  int size(RoiSize from, RoiSize to, int lobes) {
    int planSize = 0;
    EXPECT_EQ(Ok, olmiResizeYUV420GetSize(from, to, lobes ? InterLanczos : InterSuper, 0, &planSize, &initSize));
    return planSize;
  }
  ResizeYuv420Plan* p() const { return plan.as<ResizeYuv420Plan>(); }
  // Resizes one tile whose corner `at` is given in luma pixels of the destination. The plan
  // translates it to a source position, and all four pointers are moved to the tile before the
  // call. Chroma positions are halved, so `at` has to be even both ways.
  void operator()(const Frame420& src, const Frame420& dst, PixelPoint at, RoiSize tile) const {
    int bytes = 0;
    PixelPoint from{};
    ASSERT_EQ(Ok, olmiResizeYUV420GetBufferSize(p(), tile, &bytes));
    ASSERT_EQ(Ok, olmiResizeYUV420GetSrcOffset(p(), at, &from));
    const uint8_t *const y = pixel(src.luma, from.x, from.y), *const uv = pixel(src.chroma, from.x / 2, from.y / 2);
    uint8_t *const toY = pixel(dst.luma, at.x, at.y), *const toUv = pixel(dst.chroma, at.x / 2, at.y / 2);
    const Block buffer(bytes);
    if (lobes)
      ASSERT_EQ(
          Ok, olmiResizeYUV420Lanczos_8u_P2R(y, src.luma.step, uv, src.chroma.step, toY, dst.luma.step, toUv,
                                             dst.chroma.step, at, tile, BorderReplicate, nullptr, p(), buffer.pixels));
    else
      ASSERT_EQ(Ok, olmiResizeYUV420Super_8u_P2R(y, src.luma.step, uv, src.chroma.step, toY, dst.luma.step, toUv,
                                                 dst.chroma.step, at, tile, p(), buffer.pixels));
  }

  const int lobes;
  // Has to be declared before `plan`. Members are initialised in the order of declaration, and
  // `size`, called for `plan`, writes here; declared later, this would be set back to 0.
  int initSize = 0;
  const Block plan;
};

// Each channel is what it would be by itself, and tiles fit together.
TEST(Frames, Yuv420) {
  // They cover a ratio of 1.5, no change, whole ratios of 7 and 3, a change of width alone,
  // halving, and enlargement.
  const RoiSize ratios[][2] = {{{96, 54}, {64, 36}}, {{60, 40}, {60, 40}}, {{98, 24}, {14, 8}},
                               {{70, 64}, {40, 64}}, {{80, 36}, {40, 18}}, {{24, 24}, {70, 50}}};
  for (const auto& [from, to] : ratios)
    for (const int lobes : {0, 2, 3}) {
      // Supersampling cannot enlarge. Looking at the width is enough, since the one pair here that
      // grows does so both ways.
      if (!lobes && to.width > from.width) continue;
      SCOPED_TRACE(testing::Message() << from.width << " to " << to.width << ", lobes " << lobes);
      const Frame420 src(from), whole(to), tiled(to);
      const Resize420 resize(from, to, lobes);
      resize(src, whole, {0, 0}, to);
      const int interpolation = lobes ? InterLanczos : InterSuper;
      expectSame(resized(src.luma, to, interpolation, lobes), whole.luma);
      // Chroma has half the rows, so this asks for at least 2 * lobes rows of it: with 3 lobes, 12
      // rows of luma and 6 of chroma.
      if (from.height >= 4 * lobes)
        for (int c = 0; c < 2; c++)
          expectSame(resized(channel(src.chroma, c, 2), {to.width / 2, to.height / 2}, interpolation, lobes),
                     channel(whole.chroma, c, 2));
      // Steps of 6 and 4 keep the corners even. Tiles at the right and the bottom may ask for more
      // than is left: at a width of 64 the last one starts at 60 and asks for 6 columns. Such a
      // call must still return Ok.
      for (int y = 0; y < to.height; y += 4)
        for (int x = 0; x < to.width; x += 6) resize(src, tiled, {x, y}, {std::min(6, to.width), 4});
      // Tiles have no allowance, unlike the comparison with the 16-bit path above: the corner of a
      // tile must not change a pixel.
      expectImage(tiled.luma, [&](int x, int y) { return whole.luma.at(x, y); });
      expectImage(tiled.chroma, [&](int x, int y) { return whole.chroma.at(x, y); });
    }
}

// Odd sizes are worked on as the next smaller even ones, 17 by 13 to 9 by 11 as 16 by 12 to 8 by
// 10. The queries, the init and the resize all warn about it, and they still do their work.
TEST(Frames, Yuv420OddSizes) {
  int planSize = 0, initSize = 0, bytes = 0;
  const RoiSize from{17, 13}, to{9, 11};
  EXPECT_EQ(WarnRoiClipped, olmiResizeYUV420GetSize(from, to, InterLanczos, 0, &planSize, &initSize));
  const Block plan(planSize), init(initSize);
  ResizeYuv420Plan* const p = plan.as<ResizeYuv420Plan>();
  EXPECT_EQ(WarnRoiClipped, olmiResizeYUV420LanczosInit(from, to, 2, p, init.pixels));
  EXPECT_EQ(WarnRoiClipped, olmiResizeYUV420GetBufferSize(p, to, &bytes));
  const Frame420 src(from), dst(to), even({8, 10});
  const Block buffer(bytes);
  EXPECT_EQ(WarnRoiClipped,
            olmiResizeYUV420Lanczos_8u_P2R(src.luma.pixels, src.luma.step, src.chroma.pixels, src.chroma.step,
                                           dst.luma.pixels, dst.luma.step, dst.chroma.pixels, dst.chroma.step, {0, 0},
                                           to, BorderReplicate, nullptr, p, buffer.pixels));
  // The same source through a plan that was made for the even sizes gives the expected pixels.
  // Luma column 8 and row 10 of the larger destination must keep what they held. Chroma is 4 by 5
  // in both, so all of it is compared.
  Resize420({16, 12}, {8, 10}, 2)(src, even, {0, 0}, {8, 10});
  expectImage(dst.luma, [&](int x, int y) { return x < 8 && y < 10 ? even.luma.at(x, y) : dst.luma.was(x, y); });
  expectImage(dst.chroma, [&](int x, int y) { return even.chroma.at(x, y); });
}

TEST(Frames, Yuv420Queries) {
  int planSize = 0, initSize = 0;
  // Warnings and errors share one return value, so the expectations below also show which
  // condition wins when several hold.
  const auto getSize = [&](RoiSize from, RoiSize to, int interpolation, int antialiasing = 0) {
    return olmiResizeYUV420GetSize(from, to, interpolation, antialiasing, &planSize, &initSize);
  };
  EXPECT_EQ(Ok, getSize({1920, 1080}, {1280, 720}, InterSuper));
  // Comes to 8064 + 288 + 64 = 8416 bytes.
  EXPECT_EQ(4 * (1280 + 736) + 4 * (4 + 32 + 4 + 32) + 64, planSize);
  EXPECT_EQ(64, initSize);
  EXPECT_EQ(WarnNoAntialiasing, getSize({20, 20}, {10, 10}, InterSuper, 1));
  // An odd width and unavailable antialiasing together: the clipping is what gets reported.
  EXPECT_EQ(WarnRoiClipped, getSize({21, 20}, {10, 10}, InterSuper, 1));
  // An empty size is answered first, before the height of 1 and the interpolation 3, either of
  // which would be an error. In the next line the width is fine, and the height is refused before
  // the interpolation.
  EXPECT_EQ(WarnNothingToDo, getSize({0, 1}, {10, 10}, 3));
  EXPECT_EQ(ErrSize, getSize({20, 1}, {10, 10}, 3));
  EXPECT_EQ(ErrInterpolation, getSize({20, 20}, {10, 10}, InterCubicLagrange));
  EXPECT_EQ(ErrNotSupported, getSize({20, 20}, {10, 10}, InterLinear));
  // Unsupported antialiasing is found before the width of 7, which is too small for Lanczos as the
  // next line shows.
  EXPECT_EQ(ErrNotSupported, getSize({7, 20}, {10, 10}, InterLanczos, 1));
  EXPECT_EQ(ErrSize, getSize({7, 20}, {10, 10}, InterLanczos));
  // The height is judged as given: rounded down to even, 21 would be 20, and supersampling accepts
  // an unchanged size.
  EXPECT_EQ(ErrSize, getSize({20, 20}, {10, 21}, InterSuper));

  const Resize420 super({96, 54}, {64, 36}, 0), lanczos({96, 54}, {64, 36}, 2);
  PixelPoint offset{};
  RoiSize size{};
  ResizeBorderSize border{};
  EXPECT_EQ(Ok, olmiResizeYUV420GetBorderSize(lanczos.p(), &border));
  EXPECT_EQ(2, border.bottom);
  // At a ratio of 1.5 the tile's columns 2 to 6 come from 3 to 9, ends excluded. Chroma needs
  // whole pairs, so this widens to 2 to 10, which is 8 columns from 2. Rows 4 to 6 come from 6 to
  // 9, widened to 6 to 10.
  EXPECT_EQ(Ok, olmiResizeYUV420GetSrcRoi(super.p(), {2, 4}, {4, 2}, &offset, &size));  // columns 3 to 9, rows 6 to 9
  EXPECT_EQ(2, offset.x);
  EXPECT_EQ(6, offset.y);
  EXPECT_EQ(8, size.width);
  EXPECT_EQ(4, size.height);
  // The three calls fix an order: a corner outside the destination, then an empty size, then an
  // odd corner. Here the first two apply, in the next call the last two.
  EXPECT_EQ(ErrOutOfRange, olmiResizeYUV420GetSrcRoi(super.p(), {65, 0}, {0, 2}, &offset, &size));
  EXPECT_EQ(ErrSize, olmiResizeYUV420GetSrcRoi(super.p(), {1, 0}, {0, 2}, &offset, &size));
  EXPECT_EQ(ErrOddOffset, olmiResizeYUV420GetSrcRoi(super.p(), {1, 0}, {2, 2}, &offset, &size));

  // Everything is wrong at first. Mended in the order of the checks, each argument uncovers the next.
  const Frame420 src({96, 54}), dst({64, 36});
  const Block buffer(1 << 16);
  const uint8_t* luma = nullptr;
  const ResizeYuv420Plan* plan = super.p();
  // Wrong twice over, beyond the width of 64 and odd. Setting it to 1 later mends only the first,
  // so both errors can be seen.
  PixelPoint at{65, 0};
  RoiSize tile{0, 1};
  uint32_t kind = BorderReplicate | BorderInMemTop;
  // Captures by reference, so an assignment between two calls takes effect in the next one.
  const auto status = [&] {
    return olmiResizeYUV420Lanczos_8u_P2R(luma, src.luma.step, src.chroma.pixels, src.chroma.step, dst.luma.pixels,
                                          dst.luma.step, dst.chroma.pixels, dst.chroma.step, at, tile, kind, nullptr,
                                          plan, buffer.pixels);
  };
  EXPECT_EQ(WarnNothingToDo, status());
  tile.width = 64;
  EXPECT_EQ(ErrSize, status());
  tile.height = 36;
  EXPECT_EQ(ErrNullPointer, status());
  luma = src.luma.pixels;
  EXPECT_EQ(ErrPlanMismatch, status());  // for the other interpolation
  plan = lanczos.p();
  EXPECT_EQ(ErrOutOfRange, status());
  at.x = 1;
  EXPECT_EQ(ErrOddOffset, status());
  at.x = 0;
  EXPECT_EQ(ErrBorder, status());
  // Checked before the one call that succeeds, while `dst` has only been through calls that were
  // refused.
  dst.luma.expectGapsUntouched();
  kind = BorderReplicate;
  EXPECT_EQ(Ok, status());
}

// Frames in rows of Y U Y V, two channels a pixel.
struct Resize422 {
  Resize422(RoiSize from, RoiSize to, bool linear) : linear(linear), plan(size(from, to, linear)) {
    // Only widths count here, because two neighbours in a row share their chroma while rows are
    // independent. An odd height gives no warning.
    const int odd = from.width % 2 || to.width % 2 ? WarnRoiClipped : Ok;
    EXPECT_EQ(odd, (linear ? olmiResizeYUV422LinearInit : olmiResizeYUV422NearestInit)(from, to, p()));
  }
  static int size(RoiSize from, RoiSize to, bool linear) {
    int planSize = 0, initSize = 0;
    // Accepts warnings as well as Ok, since odd widths are expected to warn. The init size is
    // queried and dropped, because neither init function takes memory for it.
    EXPECT_LE(Ok, olmiResizeYUV422GetSize(from, to, linear ? InterLinear : InterNearest, 0, &planSize, &initSize));
    return planSize;
  }
  ResizeYuv422Plan* p() const { return plan.as<ResizeYuv422Plan>(); }
  // Returns the status instead of asserting it, so that the tests can expect warnings and errors.
  // `origin` is where the frame starts inside `src`; it is added to the offset from the plan and
  // moves only the source pointer.
  StatusCode operator()(const Picture& src, const Picture& dst, PixelPoint at, RoiSize tile,
                        uint32_t border = BorderReplicate, PixelPoint origin = {}) const {
    int bytes = 0;
    PixelPoint from{};
    EXPECT_LE(Ok, olmiResizeYUV422GetBufSize(p(), tile, &bytes));
    EXPECT_EQ(Ok, olmiResizeYUV422GetSrcOffset(p(), at, &from));
    const uint8_t* const first = pixel(src, origin.x + from.x, origin.y + from.y);
    const Block buffer(bytes);
    if (linear)
      return olmiResizeYUV422Linear_8u_C2R(first, src.step, pixel(dst, at.x, at.y), dst.step, at, tile, border, nullptr,
                                           p(), buffer.pixels);
    return olmiResizeYUV422Nearest_8u_C2R(first, src.step, pixel(dst, at.x, at.y), dst.step, at, tile, p(),
                                          buffer.pixels);
  }

  const bool linear;
  const Block plan;
};

TEST(Frames, Yuv422) {
  const RoiSize ratios[][2] = {{{96, 54}, {64, 36}}, {{60, 40}, {60, 40}}, {{98, 24}, {14, 8}}, {{70, 14}, {40, 64}},
                               {{8, 4}, {70, 9}},    {{400, 9}, {52, 5}},  {{21, 9}, {14, 7}},  {{21, 9}, {90, 7}}};
  for (const auto& [from, to] : ratios)
    for (const bool linear : {false, true}) {
      SCOPED_TRACE(testing::Message() << from.width << " to " << to.width << ", linear " << linear);
      const Picture src(from.width, from.height, 2), whole(to.width, to.height, 2), tiled(to.width, to.height, 2);
      const Resize422 resize(from, to, linear);
      ASSERT_LE(Ok, resize(src, whole, {0, 0}, to));
      const int interpolation = linear ? InterLinear : InterNearest, even = to.width / 2 * 2;
      const Picture luma = resized(channel(src, 0, 2), to, interpolation);
      // Even bytes are luma. At the other positions the picture is compared with itself, so only
      // luma is tested here.
      expectImage(whole, [&](int x, int y) { return x % 2 || x / 2 >= even ? whole.at(x, y) : luma.at(x / 2, y); });
      // With an odd width the separate chroma channel would have another ratio: 21 to 14 is 1.5,
      // but its 10 samples to 7 are about 1.43.
      if (from.width % 2 == 0 && to.width % 2 == 0)
        for (const int c : {1, 3}) {
          const Picture chroma = resized(channel(src, c, 4), {to.width / 2, to.height}, interpolation);
          expectImage(whole, [&](int x, int y) { return x % 4 == c ? chroma.at(x / 4, y) : whole.at(x, y); });
        }
      for (int x = even * 2; x < to.width * 2; x++) EXPECT_EQ(whole.was(x, 0), whole.at(x, 0));  // lacks its chroma

      for (int y = 0; y < to.height; y += 4)
        for (int x = 0; x < even; x += 6) resize(src, tiled, {x, y}, {std::min(6, to.width), 4});
      // Compares all tiles with the single call, so a tile's status needs no look of its own.
      expectImage(tiled, [&](int x, int y) { return x < 2 * even ? whole.at(x, y) : tiled.was(x, y); });
    }
}

// A frame cut from a larger one sees what is around it.
TEST(Frames, Yuv422InMemory) {
  // Both plans double the size. The cut starts at pixel (2, 2) of the source and leaves 2 pixels
  // on all sides, so it lands at (4, 4) in `all`. Two bytes a pixel make that byte 8, hence x + 8
  // and y + 4 below. With a replicated border the edges would differ.
  const Picture src(20, 12, 2), inner(32, 16, 2), all(40, 24, 2);
  const Resize422 whole({20, 12}, {40, 24}, true), part({16, 8}, {32, 16}, true);
  EXPECT_EQ(Ok, whole(src, all, {0, 0}, {40, 24}));
  EXPECT_EQ(Ok, part(src, inner, {0, 0}, {32, 16}, BorderInMem, {2, 2}));
  expectImage(inner, [&](int x, int y) { return all.at(x + 8, y + 4); });
}

TEST(Frames, Yuv422Queries) {
  int planSize = 0, initSize = 0;
  const auto getSize = [&](RoiSize from, RoiSize to, int interpolation, int antialiasing = 0) {
    return olmiResizeYUV422GetSize(from, to, interpolation, antialiasing, &planSize, &initSize);
  };
  // The odd width is reported in preference to the missing antialiasing; with a width of 4 the
  // latter shows. For linear, antialiasing is an error, and it comes before the size.
  EXPECT_EQ(WarnRoiClipped, getSize({3, 1}, {4, 4}, InterNearest, 1));
  EXPECT_EQ(WarnNoAntialiasing, getSize({4, 1}, {4, 4}, InterNearest, 1));
  EXPECT_EQ(ErrNotSupported, getSize({3, 1}, {4, 4}, InterLinear, 1));
  EXPECT_EQ(ErrSize, getSize({3, 2}, {4, 4}, InterLinear));
  EXPECT_EQ(ErrNotSupported, getSize({8, 8}, {4, 4}, InterSuper));
  EXPECT_EQ(ErrInterpolation, getSize({8, 8}, {4, 4}, 3));

  const Resize422 linear({30, 30}, {10, 10}, true), nearest({30, 30}, {10, 10}, false);
  PixelPoint offset{};
  RoiSize size{};
  ResizeBorderSize border{};
  EXPECT_EQ(Ok, olmiResizeYUV422GetBorderSize(linear.p(), &border));
  // A neighbour for chroma is a whole pair, so 2 pixels to the side but only 1 row down.
  EXPECT_EQ(2, border.left);
  EXPECT_EQ(1, border.bottom);
  // At a ratio of 3, pixel 3 has its centre at 3.5 * 3 - 0.5 = 10, in the pair 10 and 11, so
  // columns 6 to 11 are needed. Row 1 has its centre at 4, so rows 3 and 4.
  EXPECT_EQ(Ok, olmiResizeYUV422GetSrcRoi(linear.p(), {2, 1}, {2, 1}, &offset, &size));  // up to column 10, row 4
  EXPECT_EQ(6, offset.x);
  EXPECT_EQ(3, offset.y);
  EXPECT_EQ(6, size.width);
  EXPECT_EQ(2, size.height);
  EXPECT_EQ(ErrOddOffset, olmiResizeYUV422GetSrcOffset(linear.p(), {1, 1}, &offset));

  const Picture src(30, 30, 2), dst(10, 10, 2);
  EXPECT_EQ(ErrBorder, linear(src, dst, {0, 0}, {10, 10}, 0xf1));
  // The destination doubles as the buffer. A plan for the other interpolation has to be refused
  // before either is written, which the next check confirms.
  EXPECT_EQ(ErrPlanMismatch, olmiResizeYUV422Linear_8u_C2R(src.pixels, src.step, dst.pixels, dst.step, {0, 0}, {10, 10},
                                                           BorderReplicate, nullptr, nearest.p(), dst.pixels));
  expectImage(dst, [&](int x, int y) { return dst.was(x, y); });
  EXPECT_EQ(WarnRoiClipped, linear(src, dst, {0, 0}, {3, 3}));
}

// These functions have no plan. They take the whole image and a region of it, so pixels around the
// region can be read where the image has them.
StatusCode resizeRegion(const Picture& src, PixelRect region, const Picture& dst, int interpolation) {
  int bytes = 0;
  EXPECT_LE(Ok, olmiResizeYCbCr422GetBufSize(region, dst.roi(), interpolation, &bytes));
  const Block buffer(bytes);
  return olmiResizeYCbCr422_8u_C2R(src.pixels, src.roi(), src.step, region, dst.pixels, dst.step, dst.roi(),
                                   interpolation, buffer.pixels);
}

// Regions see what is around them: twice as large, they are parts of the whole image at that size.
TEST(Frames, Ycbcr422) {
  const Picture src(44, 18, 2);
  for (const int interpolation : {InterNearest, InterLinear, InterCubic, InterLanczos})
    for (const PixelRect& region : {PixelRect{0, 0, 44, 18}, {6, 5, 20, 7}, {30, 10, 14, 8}, {42, 0, 2, 1}}) {
      SCOPED_TRACE(testing::Message() << interpolation << ", from " << region.x);
      const Picture dst(2 * region.width, 2 * region.height, 2);
      EXPECT_EQ(Ok, resizeRegion(src, region, dst, interpolation));
      dst.expectGapsUntouched();
      for (const int c : {0, 1, 3}) {
        const int of = c ? 4 : 2;
        const Picture all = resized(channel(src, c, of), {2 * 44 * 2 / of, 36}, interpolation, 3);
        Picture part(dst.width * 2 / of, dst.height, 1);
        // A region at pixel 6 starts at luma 12 of the doubled image and at chroma 6; 4 * 6 / `of`
        // gives both. Rows double for either.
        for (int y = 0; y < part.height; y++)
          for (int x = 0; x < part.width; x++) part.set(x, y, all.at(x + 4 * region.x / of, y + 2 * region.y));
        expectSame(part, channel(dst, c, of));
      }
    }
}

// Halves go up at the edges, which are counted in pairs, and to even elsewhere.
TEST(Frames, Ycbcr422Halves) {
  // Rows alternate between 10 and 11, and halving the height puts each result midway, at exactly
  // 10.5. Nothing varies along a row, so only the rounding can tell columns apart. One pair is 4
  // bytes, which makes the edges bytes 0 to 3 and 60 to 63.
  Picture src(16, 8, 2);
  const Picture dst(32, 4, 2);
  for (int y = 0; y < 8; y++)
    for (int x = 0; x < 32; x++) src.set(x, y, uint8_t(10 + y % 2));
  EXPECT_EQ(Ok, resizeRegion(src, {0, 0, 16, 8}, dst, InterLinear));
  expectImage(dst, [](int x, int) { return uint8_t(x < 4 || x >= 60 ? 11 : 10); });
}

TEST(Frames, Ycbcr422Lagrange) {
  Picture src(16, 1, 2);
  const Picture dst(32, 1, 2);
  // Byte 16 is the luma of pixel 8, the only one that isn't 0. Destination pixels 16 and 17 lie
  // 0.25 from it, 15 and 18 lie 0.75, which gives 164 and 55. At 1.25 and 1.75 the weights are
  // negative, so the results stop at 0.
  for (int x = 0; x < 32; x++) src.set(x, 0, x == 16 ? 200 : 0);
  EXPECT_EQ(Ok, resizeRegion(src, {0, 0, 16, 1}, dst, InterCubicLagrange));
  const int luma[] = {0, 0, 55, 164, 164, 55, 0, 0};  // 200 times 0.2734375 and 0.8203125
  for (int x = 0; x < 8; x++) EXPECT_EQ(luma[x], dst.at(2 * (13 + x), 0)) << x;
}

// A caller may have invalid operations trapped.
TEST(Frames, Ycbcr422DoesntTrap) {
  const Picture src(16, 8, 2), dst(32, 4, 2);
  // Flags left by earlier work are cleared before trapping is switched on. Inexact results aren't
  // trapped, as ordinary rounding raises them. A trap would end the process with a signal rather
  // than fail an expectation.
  feclearexcept(FE_ALL_EXCEPT);
  feenableexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW);
  for (const int interpolation : {InterLinear, InterCubic, InterLanczos})
    EXPECT_EQ(Ok, resizeRegion(src, {0, 0, 16, 8}, dst, interpolation));
  // The setting belongs to the thread, so it has to be undone before other tests run.
  fedisableexcept(FE_ALL_EXCEPT);
}

TEST(Frames, Ycbcr422OddRegions) {
  const Picture src(13, 6, 2);
  for (const int interpolation : {InterNearest, InterLinear, InterCubicLagrange, InterCubic, InterLanczos}) {
    SCOPED_TRACE(interpolation);
    const Picture odd(9, 5, 2), even(8, 5, 2), left(8, 4, 2), corner(2, 1, 2);
    EXPECT_EQ(WarnOddSize, resizeRegion(src, {4, 0, 8, 6}, odd, interpolation));
    // Region and destination have even widths here; the image's 13 columns alone bring the
    // warning.
    EXPECT_EQ(WarnOddSize, resizeRegion(src, {4, 0, 8, 6}, even, interpolation));
    for (int y = 0; y < 5; y++)
      for (int x = 16; x < 18; x++) EXPECT_EQ(odd.was(x, y), odd.at(x, y));  // lacks its chroma
    if (interpolation != InterNearest)                                       // whose ratio counts the whole width
      expectImage(odd, [&](int x, int y) { return x < 16 ? even.at(x, y) : odd.was(x, y); });
    // Beyond the image there are its edges.
    EXPECT_EQ(WarnOddSize, resizeRegion(src, {-8, -4, 9, 5}, left, interpolation));
    EXPECT_EQ(src.at(0, 0), left.at(0, 0));
    EXPECT_EQ(src.at(1, 0), left.at(1, 0));
    // A single column is clipped from a region, and the image's last one lacks its chroma.
    EXPECT_EQ(WarnOddSize, resizeRegion(src, {12, 5, 8, 8}, corner, interpolation));
    // Column 12 is the unpaired one, so chroma comes from the last full pair, pixels 10 and 11.
    // Its U is byte 21.
    EXPECT_EQ(src.at(21, 5), corner.at(1, 0));
  }
}

TEST(Frames, Ycbcr422Checks) {
  const Picture src(8, 8, 2), dst(8, 8, 2);
  // The overflowing query below has to replace what the query before it stored with 0.
  int bytes = -1;
  EXPECT_EQ(ErrSize, olmiResizeYCbCr422GetBufSize({0, 0, 1, 1}, {2, 1}, 3, nullptr));
  EXPECT_EQ(ErrInterpolation, olmiResizeYCbCr422GetBufSize({0, 0, 2, 1}, {2, 1}, 3, nullptr));
  EXPECT_EQ(ErrNullPointer, olmiResizeYCbCr422GetBufSize({0, 0, 2, 1}, {2, 1}, InterLinear, nullptr));
  EXPECT_EQ(WarnOddSize, olmiResizeYCbCr422GetBufSize({1, 0, 2, 1}, {2, 1}, InterLinear, &bytes));
  EXPECT_EQ(ErrSizeOverflow, olmiResizeYCbCr422GetBufSize({0, 0, 2, 1}, {1 << 30, 1}, InterLinear, &bytes));
  EXPECT_EQ(0, bytes);
  // The destination is also handed over as the buffer, which works only because none of these
  // calls may get as far as writing. The last line checks that.
  const auto work = [&](const uint8_t* p, PixelRect region, RoiSize size, int interpolation) {
    return olmiResizeYCbCr422_8u_C2R(p, {8, 8}, src.step, region, dst.pixels, dst.step, size, interpolation,
                                     dst.pixels);
  };
  // Null pointer, size and interpolation are wrong together and are reported in this order as they
  // are mended one by one.
  EXPECT_EQ(ErrNullPointer, work(nullptr, {0, 0, 1, 1}, {2, 1}, 3));
  EXPECT_EQ(ErrSize, work(src.pixels, {8, 0, 1, 1}, {2, 1}, 3));
  EXPECT_EQ(ErrInterpolation, work(src.pixels, {8, 0, 2, 1}, {2, 1}, 3));
  // A region beside the image is noticed before the overflowing size, which on its own is an error
  // two lines down.
  EXPECT_EQ(WarnNoIntersection, work(src.pixels, {8, 0, 2, 1}, {1 << 30, 1}, InterLinear));
  EXPECT_EQ(WarnNoIntersection, work(src.pixels, {-2, 0, 2, 1}, {2, 1}, InterLinear));
  EXPECT_EQ(ErrSizeOverflow, work(src.pixels, {0, 0, 2, 1}, {1 << 30, 1}, InterLinear));
  expectImage(dst, [&](int x, int y) { return dst.was(x, y); });
}

}  // namespace
}  // namespace olmi::test

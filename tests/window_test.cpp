/*
 * Checks that a picture cut into parts to fit a limited scratch memory still shows each pixel its
 * full window, with borders filled in. A weighted sum is taken over every window of every part and
 * compared with the same sum built pixel by pixel from the border rules. This is done for several
 * layouts, for sides that are readable in memory, and for results that replace their source.
 */
#include "core/window.h"

#include "tests/support.h"

namespace olmi::test {

// The place that a pixel beyond the edge shows; -1 for a constant.
static int64_t place(uint32_t border, int64_t at, int64_t n, bool before, bool after) {
  // Beyond a side that is in memory, positions stay as they are and may be negative. The marker
  // for a constant therefore lies far below them, and the caller tests for less than -99.
  // Replication clamps: -3 gives 0.
  if ((at >= 0 || before) && (at < n || after)) return at;
  if ((border & 15) == BorderConst) return -9999;
  return at < 0 ? 0 : n - 1;
}

// A filter that tells windows apart: weights that depend on the place in the window.
TEST(WindowParts, GiveEveryPixelItsWindow) {
  struct Case {
    RoiSizeL roi;
    Window window;
    uint32_t border;
    // Scratch memory to work with, raised below to at least one window's pixels. 300 bytes are far
    // less than the 2400 of a 40 x 30 picture with one 16-bit channel, so it can't be copied
    // whole.
    int64_t bytes;
  };
  for (const Case& c : {Case{{40, 30}, centred({3, 3}), BorderReplicate, 16384},
                        {{40, 30}, centred({4, 7}), BorderConst, 300},
                        {{40, 30}, centred({5, 2}), BorderReplicate | BorderInMemTop | BorderInMemRight, 4000},
                        {{3, 2}, centred({9, 11}), BorderConst | BorderInMemLeft, 800},
                        {{12, 9}, {3, 3, 0, 2}, BorderInMem, 0},
                        {{1, 50}, centred({1, 31}), BorderConst | BorderInMemBottom, 1000}})
    for (Layout layout : {C1, C3, AC4})
      for (bool inPlace : {false, true}) {
        const int channels = layout.channels, around = 16, w = int(c.roi.width), h = int(c.roi.height);
        TestImage<uint16_t> src(w + 2 * around, h + 2 * around, channels), dst(w, h, channels);
        // Three values suffice for four channels because expected() isn't called for alpha.
        const uint16_t value[] = {500, 600, 700};
        const Image<uint16_t> first{Image{src.pixels, src.step}.row(around) + around * channels, src.step};
        std::vector<uint8_t> memory(std::max<int64_t>(c.bytes, c.window.width * c.window.height * channels * 2));
        // In place, results replace pixels that windows of later rows still need, so finished rows
        // have to wait here.
        std::vector<uint8_t> waiting((std::max(c.window.y, c.window.below()) + 1) * w * channels * 2);
        const auto bytes = [](Image<uint16_t> i) { return Image{reinterpret_cast<uint8_t*>(i.first), i.step}; };
        const WindowParts::Source source{{bytes(first).first, first.step}, layout, 2, c.roi, c.border, value};
        const Scratch scratch{memory.data(), int64_t(memory.size())};
        WindowParts::InPlace held{};
        if (inPlace) held = {bytes(first), {waiting.data(), int64_t(waiting.size())}};
        for (WindowParts part(source, c.window, scratch, held); part; part.next()) {
          const auto windows = part.windows<uint16_t>();
          const auto to = part.in(Image<uint16_t>{dst.pixels, dst.step}, channels);
          for (int y = 0; y < part.size.height; y++)
            for (int x = 0; x < part.size.width * channels; x++) {
              // Sums wrap modulo 65536 here and in expected() alike, so they compare exactly.
              uint16_t sum = 0;
              for (int i = 0; i < c.window.height; i++)
                for (int j = 0; j < c.window.width; j++) {
                  uint16_t v;
                  std::memcpy(&v, windows.row(y + i) + x + j * channels, 2);
                  sum += v * (1 + j + 100 * i);
                }
              // Out of place, alpha is skipped here and must keep its value in dst. In place it is
              // written on purpose: the parts themselves must keep it out of the picture.
              if (!layout.keepsAlpha || x % 4 < 3 || inPlace) std::memcpy(to.row(y) + x, &sum, 2);
            }
        }
        const auto expected = [&](int x, int y) {
          const int channel = x % channels;
          uint16_t sum = 0;
          for (int i = 0; i < c.window.height; i++)
            for (int j = 0; j < c.window.width; j++) {
              const int64_t column = place(c.border, x / channels + j - c.window.x, w, c.border & BorderInMemLeft,
                                           c.border & BorderInMemRight);
              const int64_t row =
                  place(c.border, y + i - c.window.y, h, c.border & BorderInMemTop, c.border & BorderInMemBottom);
              // was() gives the pixel from before the run, which at() no longer does once results
              // have replaced it.
              const uint16_t v = column < -99 || row < -99
                                     ? value[channel]
                                     : src.was(int(column + around) * channels + channel, int(row) + around);
              sum += v * (1 + j + 100 * i);
            }
          return sum;
        };
        const auto alpha = [&](int x) { return layout.keepsAlpha && x % 4 == 3; };
        if (!inPlace) {
          expectImage(dst, [&](int x, int y) { return alpha(x) ? dst.was(x, y) : expected(x, y); });
          continue;
        }
        // Apart from the region's colours nothing may change, including the 16 pixels around it.
        expectImage(src, [&](int x, int y) {
          const int i = x - around * channels, j = y - around;
          return i < 0 || j < 0 || i >= w * channels || j >= h || alpha(i) ? src.was(x, y) : expected(i, j);
        });
      }
}

TEST(WindowParts, BorderCodes) {
  const auto check = [](uint32_t code) { return borders(code, BorderReplicate, BorderConst); };
  // The low four bits are the border type. 0xF0 is accepted without one, 0x10 is not, and an
  // unknown type fails even with 0xF0 set.
  for (uint32_t code : {0x01, 0x06, 0xF0, 0xF1, 0x36}) EXPECT_EQ(Ok, check(code)) << code;
  for (uint32_t code : {0x00, 0x03, 0x10, 0xF3, 0x101, 0x1F0}) EXPECT_EQ(ErrBorder, check(code)) << code;
}

}  // namespace olmi::test

/*
 * Shows two descriptions of a picture. The first smooths the grey one, reduces its levels and
 * turns each neighbourhood into a code. The second draws a walker, computes histograms of edge
 * directions over overlapping blocks, and draws every value of the descriptor as a stroke.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "gallery.h"

static void showPatterns(const Picture& grey) {
  const RoiSize size = grey.size, mask{5, 5};
  Picture calm(size), codes(size);
  int bytes;
  check(olmiFilterBoxBorderGetBufferSize(size, mask, DataType8u, 1, &bytes));
  std::vector<uint8_t> buffer(bytes);
  CALL(olmiFilterBoxBorder_8u_C1R(grey, grey.step, calm, calm.step, size, mask, BorderReplicate, nullptr,
                                  buffer.data()));
  // Drops the lowest 3 bits, which leaves 32 levels: 100 and 103 both become 12. It has to come
  // before the codes, so that small differences vanish from them.
  CALL(olmiRShiftC_8u_C1IR(3, calm, calm.step, size));
  CALL(olmiLBPImageMode5x5_8u_C1R(calm, calm.step, codes, codes.step, size, 0, 0));
  show("texture", codes, "grey",
       "Codes for the texture around each pixel, of means in few levels, so that noise has no part in it.");
}

// A walker in front of a wall.
static Picture walker(RoiSize size) {
  Picture scene(size, 3);
  const uint8_t wall[3] = {214, 202, 180}, coat[3] = {178, 62, 48}, trousers[3] = {44, 52, 84}, skin[3] = {120, 78, 56};
  check(olmiSet_8u_C3R(wall, scene, scene.step, size));
  // Draws a tapering limb as about a hundred overlapping discs, whose centre and radius move
  // evenly from one end to the other.
  const auto limb = [&](float x0, float y0, float x1, float y1, float from, float to, const uint8_t(&colour)[3]) {
    for (float t = 0; t <= 1; t += 0.01f)
      paintDisc(scene, x0 + t * (x1 - x0), y0 + t * (y1 - y0), from + t * (to - from), colour);
  };
  // Later parts cover earlier ones: the legs come first so that the coat hides their tops, and the
  // near arm follows the trunk.
  limb(236, 190, 282, 240, 17, 13, trousers), limb(282, 240, 276, 298, 12, 8, trousers);
  limb(230, 190, 206, 246, 17, 13, trousers), limb(206, 246, 158, 280, 12, 8, trousers);
  limb(238, 106, 290, 140, 12, 9, coat), limb(290, 140, 322, 122, 9, 7, coat);
  limb(236, 108, 232, 190, 24, 21, coat);
  limb(230, 106, 186, 146, 12, 9, coat), limb(186, 146, 204, 184, 9, 7, coat);
  limb(242, 70, 240, 84, 9, 9, skin);
  paintDisc(scene, 246, 50, 23, skin);
  return scene;
}

static void showDirections(RoiSize size) {
  const Picture scene = walker(size);
  show("walker", scene, nullptr, "Somebody passes by.");

  // One window, as large as the picture, with cells of 8 x 8 pixels.
  const int cell = 8, bins = 9, across = size.width / cell - 1, down = size.height / cell - 1;
  // Blocks of 2 x 2 cells move on by one cell, so there is one block fewer than cells: a width of
  // 480 has 60 cells and 59 blocks.
  const HogConfig config{0, cell, 2 * cell, cell, bins, float(cell), 0.3f, size.width, size.height};
  int planSize, descriptorSize, bufferSize;
  check(olmiHOGGetSize(&config, &planSize));
  std::vector<uint8_t> memory(planSize);
  auto* plan = reinterpret_cast<HogPlan*>(memory.data());
  CALL(olmiHOGInit(&config, plan));
  check(olmiHOGGetDescriptorSize(plan, &descriptorSize));
  check(olmiHOGGetBufferSize(plan, size, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  // The descriptor's size is in bytes, the vector's in floats.
  std::vector<float> descriptor(descriptorSize / sizeof(float));
  const uint8_t none[3] = {};
  CALL(olmiHOG_8u32f_C3R(scene, scene.step, size, nullptr, 1, descriptor.data(), plan, BorderReplicate, none,
                         buffer.data()));

  // A stroke for each bin, along the edge that it stands for, twice as large. A cell belongs to up to four blocks.
  Picture strokes({2 * size.width, 2 * size.height}, 3);
  const uint8_t dark[3] = {16, 20, 34}, bright[3] = {255, 206, 120};
  check(olmiSet_8u_C3R(dark, strokes, strokes.step, strokes.size));
  // Read strictly in order: blocks row by row, in each block the cells column by column, in each
  // cell 9 bins. For 480 x 320 that makes 59 * 39 * 4 * 9 = 82836 values, so the loops must match
  // the configuration.
  const float* value = descriptor.data();
  for (int block = 0; block < across * down; block++)
    for (int part = 0; part < 4; part++)
      for (int bin = 0; bin < bins; bin++) {
        // Squaring holds weak directions back: 0.1 gives 0.12, while 0.3 is already cut to 1. The
        // angle is the middle of the bin: 10 degrees for the first, then 20 more for each.
        const float strength = std::min(1.0f, 12 * *value * *value), angle = (bin + 0.5f) * float(M_PI) / bins;
        // The middle of the cell in the doubled picture, where cells are 16 wide: part 2 of block
        // 0 lies at (24, 8).
        const int x = (block % across + part / 2) * 2 * cell + cell, y = (block / across + part % 2) * 2 * cell + cell;
        // Reaches 7 pixels either way, so a stroke stays inside its cell of 16 and inside the
        // picture.
        for (float t = -7; t <= 7; t += 0.5f) {
          uint8_t* pixel =
              strokes.at(x - int(std::lround(t * std::sin(angle))), y + int(std::lround(t * std::cos(angle))));
          // Keeps the brighter value, so blocks that share a cell don't erase each other's strokes
          // and their order doesn't matter.
          for (int i = 0; i < 3; i++)
            pixel[i] = std::max(pixel[i], uint8_t(dark[i] + strength * (bright[i] - dark[i])));
        }
        value++;
      }
  show("strokes", strokes, "walker", "The directions of edges, cell by cell: enough to know a walker by.");
}

void showFeatures(const Scenes& scenes) {
  showPatterns(scenes.grey);
  showDirections(scenes.grey.size);
}

/*
 * Maps the levels of pixels through tables, in two ways. A cubic curve, prepared as a plan,
 * brightens the town; then the grey scene is reduced to small indices, which pick colours from a
 * palette. Both write into the same result, so the first must be shown before the second
 * overwrites it.
 */
#include <vector>

#include "gallery.h"

void showLookup(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  Picture result(size, 3);

  // Bright shadows with a little blue, and soft lights.
  const int32_t levels[] = {0, 40, 120, 200, 256}, warm[] = {8, 72, 178, 232, 255}, cool[] = {30, 92, 170, 220, 250};
  // Red and green share one curve and blue has its own: level 0 becomes 8, 8, 30, which tints the
  // shadows.
  const int32_t *level[] = {levels, levels, levels}, *value[] = {warm, warm, cool}, counts[] = {5, 5, 5};
  int bytes;
  check(olmiLUT_GetSize(InterCubic, DataType8u, ChannelC3, size, counts, &bytes));
  std::vector<uint8_t> memory(bytes);
  auto* plan = reinterpret_cast<LutPlan*>(memory.data());
  CALL(olmiLUT_Init_8u(InterCubic, ChannelC3, size, value, level, counts, plan));
  CALL(olmiLUT_8u_C3R(town, town.step, result, result.step, size, plan));
  show("curve", result, "town", "A smooth tone curve through five points opens the shadows.");

  // The two highest of four bits: each level gets a colour.
  uint8_t colours[16 * 3];
  // Entries 0 to 3 share the first colour, 4 to 7 the second, and so on: index 9 takes colour 9 /
  // 4 = 2.
  for (int i = 0; i < 16; i++) {
    const uint8_t colour[4][3] = {{26, 32, 60}, {128, 60, 96}, {240, 130, 90}, {255, 236, 170}};
    for (int j = 0; j < 3; j++) colours[3 * i + j] = colour[i / 4][j];
  }
  Picture numbers(size);
  check(olmiMulC_8u_C1RSfs(scenes.grey, scenes.grey.step, 1, numbers, numbers.step, size, 4));
  CALL(olmiLUTPalette_8u24u_C1R(numbers, numbers.step, result, result.step, size, colours, 4));
  show("palette", result, "grey", "Four colours from a palette.");
}

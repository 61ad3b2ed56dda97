// The scenes, painted with the library's own functions.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "gallery.h"

// Fills the part of a rectangle that lies within the picture. The right and lower ends are worked
// out before x and y are moved to the edge: x = -6 with width 13 ends at 7 and so paints 7
// columns, not 13. The other painting functions here rely on this clipping.
void paintRect(const Picture& picture, int x, int y, int width, int height, const uint8_t (&colour)[3]) {
  const int right = std::min(x + width, picture.size.width), bottom = std::min(y + height, picture.size.height);
  x = std::max(x, 0), y = std::max(y, 0);
  // Nothing is left of a rectangle that lies outside or has no width or height.
  if (x >= right || y >= bottom) return;
  const RoiSize size{right - x, bottom - y};
  // With one channel, only the first value of the colour counts.
  if (picture.channels == 3)
    check(olmiSet_8u_C3R(colour, picture.at(x, y), picture.step, size));
  else
    check(olmiSet_8u_C1R(colour[0], picture.at(x, y), picture.step, size));
}

// Paints a disc row by row, each row as wide as the circle is there: a radius of 26 gives 52
// pixels in the middle row. The first row may lie slightly above the circle, as the start is
// rounded down; the maximum with 0 then keeps the root from a negative number.
void paintDisc(const Picture& picture, float x, float y, float radius, const uint8_t (&colour)[3]) {
  for (int row = int(std::max(0.0f, y - radius)); row <= std::min(y + radius, picture.size.height - 1.0f); row++) {
    const float half = std::sqrt(std::max(0.0f, radius * radius - (row - y) * (row - y)));
    paintRect(picture, int(std::round(x - half)), row, int(std::round(2 * half)), 1, colour);
  }
}

void paintText(const Picture& picture, int x, int y, int dot, const char* text, const uint8_t (&colour)[3]) {
  // Each letter has five columns; bit 0 of a column is its upper end.
  static constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789.,-";
  // One entry per character, in the order of the string above, since the position there is the
  // index here: A is 0, the digit 0 is 26.
  static constexpr uint8_t columns[][5] = {
      {126, 9, 9, 9, 126},   {127, 73, 73, 73, 54}, {62, 65, 65, 65, 34},   {127, 65, 65, 65, 62},
      {127, 73, 73, 73, 65}, {127, 9, 9, 9, 1},     {62, 65, 73, 73, 58},   {127, 8, 8, 8, 127},
      {0, 65, 127, 65, 0},   {32, 64, 64, 64, 63},  {127, 8, 20, 34, 65},   {127, 64, 64, 64, 64},
      {127, 2, 4, 2, 127},   {127, 4, 8, 16, 127},  {62, 65, 65, 65, 62},   {127, 9, 9, 9, 6},
      {62, 65, 81, 33, 94},  {127, 9, 25, 41, 70},  {38, 73, 73, 73, 50},   {1, 1, 127, 1, 1},
      {63, 64, 64, 64, 63},  {31, 32, 64, 32, 31},  {127, 32, 16, 32, 127}, {99, 20, 8, 20, 99},
      {3, 4, 120, 4, 3},     {97, 81, 73, 69, 67},  {62, 81, 73, 69, 62},   {0, 66, 127, 64, 0},
      {98, 81, 73, 73, 70},  {34, 65, 73, 73, 54},  {24, 20, 18, 127, 16},  {39, 69, 69, 69, 57},
      {62, 73, 73, 73, 50},  {1, 113, 9, 5, 3},     {54, 73, 73, 73, 54},   {38, 73, 73, 73, 62},
      {0, 96, 96, 0, 0},     {0, 160, 96, 0, 0},    {8, 8, 8, 8, 8}};
  // The position moves on even for a character without an entry, so a space, or a small letter,
  // leaves a gap of six dots.
  for (; *text; text++, x += 6 * dot)
    if (const char* letter = std::strchr(letters, *text))
      for (int i = 0; i < 5; i++)
        for (int j = 0; j < 8; j++)
          if (columns[letter - letters][i] >> j & 1) paintRect(picture, x + i * dot, y + j * dot, dot, dot, colour);
}

// Hills of texture below a line made of waves.
static void paintHills(const Picture& picture, float top, float waves, float height, const uint8_t (&colour)[3]) {
  // Each column is filled from the line down; paintRect cuts it off at the lower edge. The second
  // wave is half as high as the first, so the line stays within 1.5 times the height: 170 with 22
  // lies between 137 and 203.
  for (int x = 0; x < picture.size.width; x++) {
    const float y = top + height * (std::sin(waves * x) + std::sin(waves * 2.7f * x + 2) / 2);
    paintRect(picture, x, int(y), 1, picture.size.height, colour);
  }
}

static void paintHouse(const Picture& picture, int x, int y, int width, const uint8_t (&wall)[3]) {
  static constexpr uint8_t lit[] = {255, 214, 120}, dark[] = {30, 36, 52};
  // Must equal the shore in town, or the houses would end above the lake or reach into it.
  const int bottom = 236;
  paintRect(picture, x, y, width, bottom - y, wall);
  // The limits keep windows of 5 x 7 inside the wall. Which are lit follows from their position,
  // so each run paints the same ones: column 30, row 158 gives 1000 % 9 = 1, which is below 4 and
  // lit.
  for (int row = y + 8; row + 8 < bottom; row += 14)
    for (int column = x + 6; column + 8 < x + width; column += 12)
      paintRect(picture, column, row, 5, 7, (column * 7 + row * 5) % 9 < 4 ? lit : dark);
}

// Paints from back to front, as later things cover earlier ones: sky, stars, hills, houses. The
// lake comes after all that it mirrors, and the noise comes last. Many positions are fixed numbers
// meant for 480 x 320.
static Picture town(RoiSize size) {
  // The sky, from three ramps.
  Picture red(size), green(size), blue(size), scene(size, 3);
  check(olmiImageRamp_8u_C1R(red, red.step, size, 34, 0.95f, RampVertical));
  check(olmiImageRamp_8u_C1R(green, green.step, size, 44, 0.42f, RampVertical));
  check(olmiImageRamp_8u_C1R(blue, blue.step, size, 104, 0.08f, RampVertical));
  const uint8_t* planes[3] = {red, green, blue};
  // One step serves all three planes, because they are allocated with the same size and type.
  check(olmiCopy_8u_P3C3R(planes, red.step, scene, scene.step, size));
  // Remainders scatter the stars without a random generator: i = 3 lands at (39, 59) with
  // brightness 161. They stay in the upper 110 rows, above the hills.
  for (int i = 0; i < 60; i++) {
    const uint8_t star = uint8_t(150 + i * 37 % 100);
    paintRect(scene, i * 173 % 480, i * i * 31 % 110, 1, 1, {star, star, 255});
  }
  paintDisc(scene, 372, 62, 26, {255, 240, 205});
  paintDisc(scene, 364, 56, 5, {238, 220, 186});
  paintDisc(scene, 381, 70, 7, {240, 222, 188});

  paintHills(scene, 170, 0.013f, 22, {86, 74, 112});
  paintHills(scene, 200, 0.021f, 12, {58, 60, 88});
  paintHouse(scene, 24, 150, 56, {92, 58, 62});
  paintHouse(scene, 92, 118, 44, {70, 66, 88});
  paintHouse(scene, 148, 168, 80, {104, 74, 60});
  paintHouse(scene, 240, 132, 58, {66, 74, 96});
  paintHouse(scene, 312, 176, 66, {96, 64, 74});
  paintHouse(scene, 396, 140, 52, {78, 70, 90});
  paintText(scene, 153, 143, 3, "OLMI", {255, 150, 96});
  // Four posts that fill the gap between the sign, whose letters end at row 164, and the roof at
  // 168.
  for (int x : {157, 175, 193, 211}) paintRect(scene, x, 164, 1, 4, {30, 30, 40});
  // Each mast is 32 high and ends a few pixels inside the wall, so it stands on its roof. The bars
  // shrink from 13 to 9 to 5 pixels and stay centred on it.
  for (int x : {110, 268, 420}) {  // aerials
    const int top = x == 110 ? 88 : x == 268 ? 104 : 112;
    paintRect(scene, x, top, 1, 32, {26, 26, 38});
    for (int i = 0; i < 3; i++) paintRect(scene, x - 6 + 2 * i, top + 4 + 5 * i, 13 - 4 * i, 1, {26, 26, 38});
  }

  // The lake shows it all again, upside down and darker, moved a little by the waves.
  const int shore = 236;
  // Each row of the lake copies one from above the shore, going up two rows for every row down,
  // which squeezes the mirror image to half its height. Depth 10 reads row 215, and the last,
  // depth 83, row 69. The source is always above the shore, so no mirrored row is read again.
  for (int y = shore; y < size.height; y++) {
    const int depth = y - shore, shift = int(2.5f * std::sin(0.9f * depth) * (1 + 0.03f * depth));
    const int from = shore - 1 - depth * 2, width = size.width - std::abs(shift);
    // A positive shift cuts pixels off the left of the source, a negative one moves the target to
    // the right, so neither leaves the row. The few pixels not covered at one edge keep the hills
    // painted there before.
    check(olmiCopy_8u_C3R(scene.at(std::max(shift, 0), from), scene.step, scene.at(std::max(-shift, 0), y), scene.step,
                          {width, 1}));
  }
  const RoiSize lake{size.width, size.height - shore};
  const uint8_t shade[3] = {150, 160, 185};
  // Blue has the largest factor and so loses least, which makes the water bluer than the scene.
  check(olmiMulCScale_8u_C3IR(shade, scene.at(0, shore), scene.step, lake));
  // Painted after the shading, so that this dark line covers the seam between land and lake.
  paintRect(scene, 0, shore - 2, size.width, 3, {34, 36, 50});

  uint32_t seed = 11;
  // Starts at row 176, which leaves the sky above it smooth, and its 144 rows end at 320. Coming
  // after the lake, the noise isn't mirrored.
  check(olmiAddRandGauss_8u_C3IR(scene.at(0, 176), scene.step, {size.width, 144}, 0, 5, &seed));
  return scene;
}

// Takes the green channel as grey: the source begins one byte into the first pixel, and the copy
// takes one byte out of every three from there.
static Picture grey(const Picture& scene) {
  Picture result(scene.size);
  check(olmiCopy_8u_C3C1R(scene.at(0, 0) + 1, scene.step, result, result.step, scene.size));
  return result;
}

static Picture rings(RoiSize size) {
  Picture result(size);
  check(olmiImageJaehne_8u_C1R(result, result.step, size));
  return result;
}

// Dark lines of text on a light ground. A line of 24 characters at 18 pixels each is 432 wide, and
// from column 24 it ends at 456. The eighth line begins at row 269 and is 21 high, so all fit into
// 480 x 320.
static Picture page(RoiSize size) {
  static constexpr const char* lines[] = {
      "AN IMAGE IS A POINTER TO", "ITS FIRST PIXEL, A STEP",  "FROM ROW TO ROW, AND THE", "SIZE OF ITS REGION. WORK",
      "ON A PART OF IT BY MEANS", "OF A POINTER TO THE SPOT", "WHERE THAT PART BEGINS.",  "THE STEP STAYS."};
  Picture result(size);
  check(olmiSet_8u_C1R(244, result, result.step, size));
  int y = 24;
  for (const char* line : lines) paintText(result, 24, y, 3, line, {24, 24, 24}), y += 35;
  return result;
}

static constexpr RoiSize all{480, 320};
// The colons choose the functions above, because the members of the same names hide them here. The
// grey scene is made from the member town, so town must stay declared before it: members are
// initialised in the order of their declaration.
Scenes::Scenes() : town(::town(all)), grey(::grey(town)), rings(::rings(all)), page(::page(all)) {}

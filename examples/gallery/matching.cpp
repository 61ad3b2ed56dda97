/*
 * Cuts a house out of the grey scene, makes a dark and noisy night of the whole scene, and looks
 * for the house there. The correlation gives a map of likeness as large as the scene, whose
 * maximum marks the find. The result shows the night with the house sought in a corner and a frame
 * around the one found.
 */
#include <algorithm>
#include <vector>

#include "gallery.h"

// The lines lie outside the given region, so its pixels stay visible: a house of 52 x 72 gets a
// frame of 58 x 78.
static void paintFrame(const Picture& picture, int x, int y, RoiSize size, const uint8_t (&colour)[3]) {
  constexpr int line = 3;
  const int width = size.width + 2 * line, height = size.height + 2 * line;
  for (int at : {y - line, y + size.height}) paintRect(picture, x - line, at, width, line, colour);
  for (int at : {x - line, x + size.width}) paintRect(picture, at, y - line, line, height, colour);
}

// A house is known from the evening, and found at night.
void showMatching(const Scenes& scenes) {
  const Picture& town = scenes.grey;
  const RoiSize size = town.size, house{52, 72};
  const uint8_t* detail = town.at(396, 144);
  Picture night(size), likeness(size), result(size, 3);
  uint32_t seed = 3;
  // Multiplies by 130 / 256, about a half: 200 becomes about 102.
  check(olmiMulC_8u_C1RSfs(town, town.step, 130, night, night.step, size, 8));
  check(olmiAddRandGauss_8u_C1IR(night, night.step, size, 10, 8, &seed));

  const int algorithm = AlgAuto + CorrNormZeroMean + ShapeSame;
  int bytes, x, y;
  check(olmiCrossCorrNormGetBufferSize(size, house, algorithm, &bytes));
  std::vector<uint8_t> buffer(bytes);
  CALL(olmiCrossCorrNorm_8u_C1RSfs(night, night.step, size, detail, town.step, house, likeness, likeness.step, -8,
                                   algorithm, buffer.data()));
  uint8_t best;
  CALL(olmiMaxIndx_8u_C1R(likeness, likeness.step, size, &best, &x, &y));
  // The maximum lies at the centre of the match, but the frame needs its upper left corner. A find
  // at (422, 180) gives (396, 144), where the house was cut out.
  x -= house.width / 2, y -= house.height / 2;

  const uint8_t bright[3] = {255, 190, 90}, pale[3] = {235, 235, 235};
  check(olmiDup_8u_C1C3R(night, night.step, result, result.step, size));
  check(olmiDup_8u_C1C3R(detail, town.step, result.at(16, 16), result.step, house));
  paintFrame(result, 16, 16, house, pale);
  paintFrame(result, x, y, house, bright);
  show("found", result, "grey",
       "A house from the evening picture, found in a dark and noisy one: the light makes no difference.");
}

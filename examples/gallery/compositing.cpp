/*
 * Paints a balloon on a clear four-channel image, lays it over an opaque copy of the town by
 * alpha, and drops the alpha channel to show the result.
 */
#include <algorithm>
#include <cmath>

#include "gallery.h"

// A balloon with a soft edge: stripes, and alpha that falls to 0 along the rim.
static void paintBalloon(const Picture& figure, float x0, float y0, float radius) {
  for (int y = 0; y < figure.size.height; y++)
    for (int x = 0; x < figure.size.width; x++) {
      const float dx = (x - x0) / radius, dy = (y - y0) / radius, height = 1 - dx * dx - dy * dy;
      if (height <= 0) continue;
      // `across` is the place within this row's half width; its arcsine makes stripes narrower
      // towards the sides. The lower bound of 0.05 avoids a division by almost 0 near top and
      // bottom, and the clamp keeps the arcsine defined.
      const float light = 0.55f + 0.45f * std::sqrt(height), across = dx / std::sqrt(std::max(0.05f, 1 - dy * dy));
      // Left of the middle the remainder can be -1, which also counts as true, so stripes
      // alternate on both sides.
      const bool stripe = int(std::floor(4 * std::asin(std::clamp(across, -1.0f, 1.0f)))) % 2;
      uint8_t* pixel = figure.at(x, y);
      pixel[0] = uint8_t((stripe ? 250 : 226) * light), pixel[1] = uint8_t((stripe ? 236 : 74) * light);
      pixel[2] = uint8_t((stripe ? 214 : 66) * light), pixel[3] = uint8_t(std::min(1.0f, 4 * height) * 255);
    }
}

void showCompositing(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  Picture back(size, 4), balloon(size, 4), result(size, 3);
  const uint8_t opaque[4] = {0, 0, 0, 255}, clear[4] = {};
  check(olmiSet_8u_C4R(opaque, back, back.step, size));
  // Leaves alpha alone, so the 255 has to be set beforehand.
  check(olmiCopy_8u_C3AC4R(town, town.step, back, back.step, size));
  check(olmiSet_8u_C4R(clear, balloon, balloon.step, size));
  paintBalloon(balloon, 210, 70, 52);
  CALL(olmiAlphaComp_8u_AC4IR(balloon, balloon.step, back, back.step, size, AlphaOver));
  check(olmiCopy_8u_AC4C3R(back, back.step, result, result.step, size));
  show("over", result, "town", "A balloon with a soft edge, laid over the picture by its alpha.");
}

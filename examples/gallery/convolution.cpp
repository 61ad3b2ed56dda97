/*
 * Blurs the town along the path of a shaken camera and recovers it by deconvolution, then adds
 * noise to a fresh copy and filters it out. Both parts first enlarge the picture by repeating its
 * edges, so that the filters find pixels beyond them.
 */
#include <cmath>
#include <vector>

#include "gallery.h"

// The way that a hand took while the shutter was open: a curve of 15 x 15 pixels.
static Picture shake() {
  Picture way({15, 15}, 3);
  check(olmiSet_8u_C3R((const uint8_t[]){0, 0, 0}, way, way.step, way.size));
  // 201 samples lie far less than a pixel apart, so the curve has no gaps. It stays within columns
  // 1 to 13 and rows 2 to 12. Later samples overwrite earlier ones, and the path brightens from 80
  // to 200.
  for (int i = 0; i <= 200; i++) {
    const float t = float(i) / 200;
    const int x = int(std::lround(1 + 12 * t)), y = int(std::lround(7 + 5 * std::sin(5 * t)));
    for (int c = 0; c < 3; c++) way.at(x, y)[c] = uint8_t(80 + 120 * t);
  }
  return way;
}

static void showRestoration(const Picture& town) {
  const Picture way = shake();
  const int width = way.size.width, margin = 50;
  int sum = 0;
  std::vector<float> kernel;
  // Adds up the first channel only; the three are equal, so the sum holds for each.
  for (int y = 0; y < width; y++)
    for (int x = 0; x < width; x++) sum += *way.at(x, y);
  // Packs the rows without padding, three channels interleaved. Divided by the sum, each channel
  // adds up to 1, which keeps the brightness.
  for (int y = 0; y < width; y++)
    for (int i = 0; i < 3 * width; i++) kernel.push_back(float(way.at(0, y)[i]) / float(sum));

  // Nobody knows what came into the picture from beyond its edges. So it is taken a little larger than it is shown.
  const RoiSize size = town.size, taken{size.width + 2 * margin, size.height + 2 * margin};
  // A valid convolution loses width - 1 pixels in each direction, so the source is larger by 14:
  // for a town of 480 x 320, 594 x 434 shrinks to 580 x 420.
  const RoiSize scenery{taken.width + width - 1, taken.height + width - 1};
  Picture wide(scenery, 3), soft(taken, 3), result(size, 3);
  check(olmiCopyReplicateBorder_8u_C3R(town, town.step, size, wide, wide.step, scenery, margin + width / 2,
                                       margin + width / 2));
  // Always reads `soft` and cuts off the margin, where the guessed surroundings have their say.
  const auto showMiddle = [&](const char* name, const char* from, const char* caption) {
    check(olmiCopy_8u_C3R(soft.at(margin, margin), soft.step, result, result.step, size));
    show(name, result, from, caption);
  };
  int bytes;
  check(olmiConvGetBufferSize(scenery, way.size, DataType8u, 3, ShapeValid, &bytes));
  std::vector<uint8_t> buffer(bytes);
  // The way is in bytes here, so `sum` is the divisor that keeps the brightness.
  CALL(olmiConv_8u_C3R(wide, wide.step, scenery, way, way.step, way.size, soft, soft.step, sum, ShapeValid,
                       buffer.data()));
  showMiddle("shaken", "town", "The camera moved: convolved with the way that it took.");

  Image<float> seen(taken, 3), found(taken, 3);
  check(olmiConvert_8u32f_C3R(soft, soft.step, seen, seen.step, taken));
  check(olmiDeconvLRGetSize_32f(3, width, scenery, &bytes));
  std::vector<uint8_t> memory(bytes);
  auto* plan = reinterpret_cast<DeconvLrPlan*>(memory.data());
  CALL(olmiDeconvLRInit_32f_C3R(plan, kernel.data(), width, scenery, 1e-4f));
  CALL(olmiDeconvLR_32f_C3R(seen, seen.step, found, found.step, taken, 60, plan));
  // Back into `soft`, because showMiddle takes its picture from there.
  check(olmiConvert_32f8u_C3R(found, found.step, soft, soft.step, taken, RoundNear));
  showMiddle("restored", "shaken", "Who knows the way gets the picture back, in 60 steps.");
}

static void showDenoising(const Picture& town) {
  // A mask of 5 x 5 reaches 2 pixels past each edge, hence 4 more in both directions.
  const RoiSize size = town.size, mask{5, 5}, around{size.width + 4, size.height + 4};
  Picture grainy(size, 3), wide(around, 3), calm(size, 3);
  check(olmiCopy_8u_C3R(town, town.step, grainy, grainy.step, size));
  uint32_t seed = 7;
  CALL(olmiAddRandGauss_8u_C3IR(grainy, grainy.step, size, 0, 14, &seed));
  show("underexposed", grainy, "town", "Noise, as in too little light.");

  check(olmiCopyReplicateBorder_8u_C3R(grainy, grainy.step, size, wide, wide.step, around, 2, 2));
  int bytes;
  check(olmiFilterWienerGetBufferSize(size, mask, 3, &bytes));
  std::vector<uint8_t> buffer(bytes);
  float noise[3] = {0.004f, 0.004f, 0.004f};
  // Starts at (2, 2), the first pixel of the real picture, so that the mask finds the repeated
  // edge around it.
  CALL(olmiFilterWiener_8u_C3R(wide.at(2, 2), wide.step, calm, calm.step, size, mask, {2, 2}, noise, buffer.data()));
  show("calm", calm, "underexposed", "Noise goes where there is little else; edges stay.");
}

void showConvolution(const Scenes& scenes) {
  showRestoration(scenes.town);
  showDenoising(scenes.town);
}

/*
 * Darkens a page by a ramp, then cuts it into black and white twice: with one level for the whole
 * picture, and with a level of its own for each pixel. Both cuts write to result, so the first is
 * shown before the second replaces it.
 */
#include <vector>

#include "gallery.h"

void showThreshold(const Scenes& scenes) {
  const Picture& page = scenes.page;
  const RoiSize size = page.size;
  // A shadow across the page.
  Picture light(size), shaded(size), result(size);
  check(olmiImageRamp_8u_C1R(light, light.step, size, 250, -0.42f, RampHorizontal));
  CALL(olmiMulScale_8u_C1R(page, page.step, light, light.step, shaded, shaded.step, size));
  show("shaded", shaded, "page", "The page in the shade.");

  uint8_t level;
  CALL(olmiComputeThreshold_Otsu_8u_C1R(shaded, shaded.step, size, &level));
  CALL(olmiThreshold_GTVal_8u_C1R(shaded, shaded.step, result, result.step, size, level, 255));
  // The pass before left pixels up to level unchanged; being below 255, they become 0 here.
  CALL(olmiThreshold_LTVal_8u_C1IR(result, result.step, size, 255, 0));
  show("cut", result, "shaded", "Cut at the level that parts it best.");

  int bytes;
  const RoiSize mask{31, 31};
  check(olmiThresholdAdaptiveBoxGetBufferSize(size, mask, DataType8u, 1, &bytes));
  std::vector<uint8_t> buffer(bytes);
  CALL(olmiThresholdAdaptiveBox_8u_C1R(shaded, shaded.step, result, result.step, size, mask, 10, 255, 0,
                                       BorderReplicate, 0, buffer.data()));
  show("adaptive", result, "shaded", "Cut at the mean of each pixel's neighbourhood.");
}

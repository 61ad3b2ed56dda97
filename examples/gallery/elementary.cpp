/*
 * Shows the shared pictures that the other examples start from, then makes two test images. All
 * pass null where others name their source.
 */
#include "gallery.h"

void showElementary(const Scenes& scenes) {
  const RoiSize size = scenes.grey.size;
  show("town", scenes.town, nullptr,
       "An evening, painted with ramps, fills and noise: most pictures are made from it.");
  show("grey", scenes.grey, nullptr, "Its green channel, for what works on one.");
  show("page", scenes.page, nullptr, "A printed page.");

  Picture rings(size), ramp(size);
  CALL(olmiImageJaehne_8u_C1R(rings, rings.step, size));
  show("rings", rings, nullptr,
       "Rings that get ever finer: they bring to light what a filter or a resize does to details.");
  // Divided by both sides of a 480 x 320 picture, the product ends just below 255 in the far
  // corner.
  CALL(olmiImageRamp_8u_C1R(ramp, ramp.step, size, 0, 255.0f / 480 / 320, RampProduct));
  show("ramp", ramp, nullptr, "A ramp along both coordinates at once.");
}

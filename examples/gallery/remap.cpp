/*
 * Bends the town in two ways. The lens fills two maps that name a source position for every pixel
 * of the result; the leaning sheet needs only the corners of two quadrangles. Both use the same
 * result, so it is shown and then painted over in between.
 */
#include <cmath>
#include <vector>

#include "gallery.h"

void showRemap(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize size = town.size;
  Picture result(size, 3);

  // A lens over the sign: the nearer to its centre, the nearer pixels come from each other.
  Image<float> x(size), y(size);
  const float centreX = 190, centreY = 160, radius = 95;
  for (int j = 0; j < size.height; j++)
    for (int i = 0; i < size.width; i++) {
      const float u = (float(i) - centreX) / radius, v = (float(j) - centreY) / radius, r = std::hypot(u, v);
      // The scale is 0.45 in the centre and reaches 1 at the rim, where the lens meets the
      // unchanged picture without a seam. Halfway, r = 0.5 gives about 0.52: a pixel 47.5 from the
      // centre takes its colour from about 24.6 away.
      const float scale = r < 1 ? 0.45f + 0.55f * r * r * r : 1;
      *x.at(i, j) = centreX + u * scale * radius, *y.at(i, j) = centreY + v * scale * radius;
    }
  PixelRect all{0, 0, size.width, size.height};
  CALL(olmiRemap_8u_C3R(town, size, town.step, &all, x, x.step, y, y.step, result, result.step, size, InterCubic));
  show("lens", result, "town", "A lens: two maps tell where each pixel comes from.");

  // The picture on a sheet that leans against the dark.
  const double from[4][2] = {{0, 0}, {479, 0}, {479, 319}, {0, 319}},
               to[4][2] = {{96.5, 40}, {420, 18.5}, {372, 300}, {48, 250.5}};
  const uint8_t wall[3] = {58, 62, 74};
  // Replaces the lens picture by the wall, which stays visible around the quadrangle.
  check(olmiSet_8u_C3R(wall, result, result.step, size));
  int bytes;
  check(olmiWarpBilinearQuadGetBufferSize(size, all, from, all, to, InterLinear, &bytes));
  std::vector<uint8_t> buffer(bytes);
  CALL(olmiWarpBilinearQuad_8u_C3R(town, size, town.step, all, from, result, result.step, all, to,
                                   InterLinear | InterSmoothEdge, buffer.data()));
  show("leaning", result, "town", "Laid onto a quadrangle, with smooth edges.");
}

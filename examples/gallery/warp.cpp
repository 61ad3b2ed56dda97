#include <cmath>
#include <vector>

#include "gallery.h"

void showWarp(const Scenes& scenes) {
  // A print with a white frame, laid onto the page.
  const Picture &town = scenes.town, &page = scenes.page;
  const int frame = 16;
  const uint8_t white[3] = {255, 255, 255};
  Picture print({town.size.width + 2 * frame, town.size.height + 2 * frame}, 3), table(page.size, 3);
  check(olmiCopyConstBorder_8u_C3R(town, town.step, town.size, print, print.step, print.size, frame, frame, white));
  check(olmiDup_8u_C1C3R(page, page.step, table, table.step, table.size));
  const uint8_t shade[3] = {15, 30, 60};
  check(olmiSubC_8u_C3IRSfs(shade, table, table.step, table.size, 0));

  const double angle = 12 * M_PI / 180, scale = 0.62, c = scale * std::cos(angle), s = scale * std::sin(angle);
  const double transform[2][3] = {{c, s, 62}, {-s, c, 88}};
  int planSize, initSize, bufferSize;
  check(olmiWarpAffineGetSize(print.size, table.size, DataType8u, transform, InterCubic, WarpForward, BorderTransparent,
                              &planSize, &initSize));
  std::vector<uint8_t> memory(planSize), init(initSize);
  WarpPlan* const plan = reinterpret_cast<WarpPlan*>(memory.data());
  const int smoothEdge = 1;
  CALL(olmiWarpAffineCubicInit(print.size, table.size, DataType8u, transform, WarpForward, 3, 0, 0.5, BorderTransparent,
                               nullptr, smoothEdge, plan, init.data()));
  check(olmiWarpGetBufferSize(plan, table.size, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  CALL(olmiWarpAffineCubic_8u_C3R(print, print.step, table, table.step, {0, 0}, table.size, plan, buffer.data()));
  show("turned", table, "town", "Turned by 12 degrees onto another picture, with smooth edges.");
}

/*
 * Lays a framed picture over another by an affine turn, then draws a page in perspective and
 * straightens it again. Each warp asks for sizes, allocates, has Init fill the plan, and only then
 * moves pixels. The pictures table and photo are painted beforehand, because a transparent border
 * keeps what the source doesn't cover. The straightening reads the photo that the warp before it
 * has drawn, and uses the same four corners.
 */
#include <cmath>
#include <vector>

#include "gallery.h"

static void showTurned(const Scenes& scenes) {
  // A print with a white frame, laid onto the page.
  const Picture &town = scenes.town, &page = scenes.page;
  const int frame = 16;
  const uint8_t white[3] = {255, 255, 255};
  // The frame lies on both sides, so width and height each grow by 2 * 16 = 32 pixels.
  Picture print({town.size.width + 2 * frame, town.size.height + 2 * frame}, 3), table(page.size, 3);
  check(olmiCopyConstBorder_8u_C3R(town, town.step, town.size, print, print.step, print.size, frame, frame, white));
  check(olmiDup_8u_C1C3R(page, page.step, table, table.step, table.size));
  const uint8_t shade[3] = {15, 30, 60};
  // Darkens the page unevenly: white, 255 in each channel, becomes 240, 225 and 195.
  check(olmiSubC_8u_C3IRSfs(shade, table, table.step, table.size, 0));

  const double angle = 12 * M_PI / 180, scale = 0.62, c = scale * std::cos(angle), s = scale * std::sin(angle);
  // The mapping goes from print to table. With c = 0.606 and s = 0.129, corner (0, 0) lands at
  // (62, 88) and (100, 0) at about (122.6, 75.1), so the upper edge rises to the right.
  const double transform[2][3] = {{c, s, 62}, {-s, c, 88}};
  int planSize, initSize, bufferSize;
  check(olmiWarpAffineGetSize(print.size, table.size, DataType8u, transform, InterCubic, WarpForward, BorderTransparent,
                              &planSize, &initSize));
  std::vector<uint8_t> memory(planSize), init(initSize);
  WarpPlan* const plan = reinterpret_cast<WarpPlan*>(memory.data());
  const int smoothEdge = 1;
  CALL(olmiWarpAffineCubicInit(print.size, table.size, DataType8u, transform, WarpForward, 3, 0, 0.5, BorderTransparent,
                               nullptr, smoothEdge, plan, init.data()));
  // This size is read from the plan, so the call has to follow Init.
  check(olmiWarpGetBufferSize(plan, table.size, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  CALL(olmiWarpAffineCubic_8u_C3R(print, print.step, table, table.step, {0, 0}, table.size, plan, buffer.data()));
  show("turned", table, "town", "Turned by 12 degrees onto another picture, with smooth edges.");
}

static void showStraightened(const Scenes& scenes) {
  // A page on a desk, as a camera sees it.
  const Picture& page = scenes.page;
  Picture sheet(page.size, 3), photo(page.size, 3), straight(page.size, 3);
  check(olmiDup_8u_C1C3R(page, page.step, sheet, sheet.step, sheet.size));
  paintRect(photo, 0, 0, photo.size.width, photo.size.height, {158, 118, 78});
  paintDisc(photo, 440, 40, 62, {122, 88, 56});
  paintDisc(photo, 436, 36, 58, {236, 232, 224});
  paintDisc(photo, 436, 36, 48, {66, 40, 26});

  const PixelRect whole{0, 0, page.size.width, page.size.height};
  // The corners run clockwise from the upper left, in the order in which those of whole are
  // matched: (0, 0) goes to (118, 38).
  const double corners[4][2] = {{118, 38}, {372, 62}, {452, 292}, {24, 254}};
  double transform[3][3];
  CALL(olmiGetPerspectiveTransform(whole, corners, transform));
  int planSize, initSize, bufferSize;
  const PixelRect all = olmiWarpGetRectInfinite();
  check(olmiWarpPerspectiveGetSize(sheet.size, all, photo.size, DataType8u, transform, InterLinear, WarpForward,
                                   BorderTransparent, &planSize, &initSize));
  std::vector<uint8_t> memory(planSize);
  WarpPlan* plan = reinterpret_cast<WarpPlan*>(memory.data());
  const int smoothEdge = 1;
  CALL(olmiWarpPerspectiveLinearInit(sheet.size, all, photo.size, DataType8u, transform, WarpForward, 3,
                                     BorderTransparent, nullptr, smoothEdge, plan));
  check(olmiWarpGetBufferSize(plan, photo.size, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  CALL(olmiWarpPerspectiveLinear_8u_C3R(sheet, sheet.step, photo, photo.step, {0, 0}, photo.size, plan, buffer.data()));
  show("photo", photo, "page", "A sheet of paper, leaning away from who looks at it.");

  // A little larger than the picture, so that nothing of the desk shows.
  const double frame[4][2] = {{-2, -2}, {481, -2}, {481, 321}, {-2, 321}};
  check(olmiWarpQuadGetSize(photo.size, corners, straight.size, frame, TransformPerspective, DataType8u, InterCubic,
                            BorderTransparent, &planSize, &initSize));
  // Resizing may move the memory, so the plan's address is taken anew below; the old plan is
  // finished with by now.
  memory.resize(planSize);
  plan = reinterpret_cast<WarpPlan*>(memory.data());
  std::vector<uint8_t> init(initSize);
  CALL(olmiWarpQuadCubicInit(photo.size, corners, straight.size, frame, TransformPerspective, DataType8u, 3, 0, 0.5,
                             BorderTransparent, nullptr, 0, plan, init.data()));
  CALL(olmiWarpPerspectiveCubic_8u_C3R(photo, photo.step, straight, straight.step, {0, 0}, straight.size, plan,
                                       buffer.data()));
  show("straightened", straight, "photo", "The sheet again, from its four corners in the photo.");
}

void showWarp(const Scenes& scenes) {
  showTurned(scenes);
  showStraightened(scenes);
}

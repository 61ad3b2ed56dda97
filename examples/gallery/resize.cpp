/*
 * Compares ways to resize: a small detail enlarged by four methods, rings shrunk by three, and
 * finer rings shrunk with and without antialiasing. Each method initialises a plan and then
 * resizes with it. Plans of one function share the same memory, so an initialisation ends the use
 * of the plan before it, and the two steps must stay in pairs.
 */
#include <vector>

#include "gallery.h"

static void showAntialiasing();

void showResize(const Scenes& scenes) {
  const Picture& town = scenes.town;
  const RoiSize detail{30, 20}, part{240, 160};
  // The detail isn't copied: a pointer to its first pixel and the town's own step describe it.
  const uint8_t* const from = town.at(96, 84);
  Picture enlarged({480, 320}, 3);

  // What the plan of Lanczos and its work take is enough for all.
  int planSize, initSize, bufferSize;
  check(olmiResizeGetSize_8u(detail, part, InterLanczos, 0, &planSize, &initSize));
  std::vector<uint8_t> memory(planSize), init(initSize);
  ResizePlan* const plan = reinterpret_cast<ResizePlan*>(memory.data());
  check(olmiResizeLanczosInit_8u(detail, part, 3, plan, init.data()));
  // The buffer size depends on the plan, so this must follow the initialisation.
  check(olmiResizeGetBufferSize_8u(plan, part, 3, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  // The upper left pixel of a quarter: column 1, row 0 is (240, 0). The four quarters fill the
  // enlarged picture, so it needs no clearing.
  const auto place = [&](int column, int row) { return enlarged.at(column * part.width, row * part.height); };

  CALL(olmiResizeLanczos_8u_C3R(from, town.step, place(1, 1), enlarged.step, {0, 0}, part, BorderReplicate, nullptr,
                                plan, buffer.data()));
  check(olmiResizeCubicInit_8u(detail, part, 0, 0.5f, plan, init.data()));
  CALL(olmiResizeCubic_8u_C3R(from, town.step, place(0, 1), enlarged.step, {0, 0}, part, BorderReplicate, nullptr, plan,
                              buffer.data()));
  check(olmiResizeLinearInit_8u(detail, part, plan));
  CALL(olmiResizeLinear_8u_C3R(from, town.step, place(1, 0), enlarged.step, {0, 0}, part, BorderReplicate, nullptr,
                               plan, buffer.data()));
  check(olmiResizeNearestInit_8u(detail, part, plan));
  CALL(olmiResizeNearest_8u_C3R(from, town.step, place(0, 0), enlarged.step, {0, 0}, part, plan, buffer.data()));
  show("enlarged", enlarged, "town",
       "A detail, eight times as large: nearest and linear above, cubic and Lanczos with three lobes below.");

  // The rings at a third of their size, three times.
  const Picture& rings = scenes.rings;
  // 320 / 3 is rounded down to 106. Three such pictures side by side are exactly 480 wide.
  const RoiSize third{160, 106};
  Picture shrunk({480, 106});
  check(olmiResizeNearestInit_8u(rings.size, third, plan));
  CALL(olmiResizeNearest_8u_C1R(rings, rings.step, shrunk, shrunk.step, {0, 0}, third, plan, buffer.data()));
  check(olmiResizeLinearInit_8u(rings.size, third, plan));
  CALL(olmiResizeLinear_8u_C1R(rings, rings.step, shrunk.at(160, 0), shrunk.step, {0, 0}, third, BorderReplicate,
                               nullptr, plan, buffer.data()));
  // Each pixel of the result covers 3 columns and about 3.02 rows of the rings, and all of those
  // count.
  check(olmiResizeSuperInit_8u(rings.size, third, plan));
  CALL(olmiResizeSuper_8u_C1R(rings, rings.step, shrunk.at(320, 0), shrunk.step, {0, 0}, third, plan, buffer.data()));
  show("shrunk", shrunk, "rings", "A third of the size: nearest, linear, and the mean of what each pixel covers.");
  showAntialiasing();
}

// Paints rings on a larger image of its own and puts two reductions of it side by side,
// antialiased on the right and plain on the left. The plain one is made second, because its plan
// overwrites the other.
void showAntialiasing() {
  // Four times as large as they are shown.
  const RoiSize large{960, 1280}, quarter{240, 320};
  // The two halves of 240 x 320 cover the second picture completely. Both are const, yet writable
  // through their pointers.
  const Picture rings(large), both({480, 320});
  check(olmiImageJaehne_8u_C1R(rings, rings.step, large));

  int planSize, initSize, bufferSize;
  check(olmiResizeGetSize_8u(large, quarter, InterLinear, 1, &planSize, &initSize));
  std::vector<uint8_t> memory(planSize), init(initSize);
  ResizePlan* const plan = reinterpret_cast<ResizePlan*>(memory.data());
  CALL(olmiResizeAntialiasingLinearInit(large, quarter, plan, init.data()));
  // Asked while the antialiasing plan is in place, for the call that follows.
  check(olmiResizeGetBufferSize_8u(plan, quarter, 1, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  CALL(olmiResizeAntialiasing_8u_C1R(rings, rings.step, both.at(240, 0), both.step, {0, 0}, quarter, BorderReplicate,
                                     nullptr, plan, buffer.data()));
  check(olmiResizeLinearInit_8u(large, quarter, plan));
  CALL(olmiResizeLinear_8u_C1R(rings, rings.step, both, both.step, {0, 0}, quarter, BorderReplicate, nullptr, plan,
                               buffer.data()));
  show("antialiasing", both, nullptr,
       "Rings that get ever finer, shrunk to a quarter. Plain linear interpolation, on the left, passes over most "
       "pixels "
       "and sees rings that aren't there. Antialiasing counts them all: what is too fine to show turns grey.");
}

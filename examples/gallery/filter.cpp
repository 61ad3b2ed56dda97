/*
 * Shows three families of filters: box means of several sizes, masks computed from small
 * functions, and a bilateral filter that removes noise. The masks work mostly on a night scene of
 * small discs, because there each light takes on the shape of the mask.
 */
#include <cmath>
#include <functional>
#include <vector>

#include "gallery.h"

static void showMeans(const Picture& town) {
  const RoiSize size = town.size;
  Picture result(size, 3);
  int bytes;
  // Sized for 61 x 61, which is at least as large in both directions as each mask below, so one
  // buffer serves them all.
  check(olmiFilterBoxBorderGetBufferSize(size, {61, 61}, DataType8u, 3, &bytes));
  std::vector<uint8_t> buffer(bytes);
  const auto soften = [&](const char* name, RoiSize mask, const char* caption) {
    CALL(olmiFilterBoxBorder_8u_C3R(town, town.step, result, result.step, size, mask, BorderReplicate, nullptr,
                                    buffer.data()));
    show(name, result, "town", caption);
  };
  soften("box3", {3, 3}, "The mean of 3 x 3 pixels.");
  soften("box15", {15, 15}, "The mean of 15 x 15 pixels.");
  soften("box61", {61, 5}, "The mean of 61 x 5 pixels.");
}

// A square mask of integers, written down as a function of the distance from its middle.
static void showMask(const char* name, const Picture& src, const char* from, const char* caption, int radius,
                     int divisor, int offset, const std::function<int(int, int)>& tap) {
  const RoiSize size = src.size, mask{2 * radius + 1, 2 * radius + 1};
  std::vector<int16_t> taps;
  // Row by row from the top left, with (0, 0) in the middle: a radius of 13 makes 27 x 27 = 729
  // taps.
  for (int y = -radius; y <= radius; y++)
    for (int x = -radius; x <= radius; x++) taps.push_back(int16_t(tap(x, y)));
  int planBytes, bufferBytes;
  check(olmiFilterBorderGetSize(mask, size, DataType8u, DataType16s, 3, &planBytes, &bufferBytes));
  std::vector<uint8_t> memory(planBytes), buffer(bufferBytes);
  auto* plan = reinterpret_cast<FilterBorderPlan*>(memory.data());
  Picture dst(size, 3);
  // Init has to come first, since the mode is set on a finished plan and the filter then reads
  // both.
  CALL(olmiFilterBorderInit_16s(taps.data(), mask, divisor, DataType8u, 3, RoundNear, plan));
  // The offset is added to each result, so that negative sums can be seen; without one the plan
  // stays as Init left it.
  if (offset) CALL(olmiFilterBorderSetMode(HintAccurate, offset, plan));
  CALL(olmiFilterBorder_8u_C3R(src, src.step, dst, dst.step, size, BorderReplicate, nullptr, plan, buffer.data()));
  show(name, dst, from, caption);
}

static void showMasks(const Picture& town) {
  // A road at night: lamps on both sides, white and red lights of cars, and the city behind.
  Picture night(town.size, 3);
  check(olmiSet_8u_C3R((const uint8_t[]){0, 0, 0}, night, night.step, night.size));
  static constexpr uint8_t colours[][3] = {
      {255, 170, 60}, {255, 220, 150}, {90, 160, 255}, {255, 70, 90}, {90, 240, 170}};
  // Remainders scatter the lights without a random generator, the same way each time: columns 10
  // to 469, rows 112 to 161.
  for (int i = 0; i < 50; i++)
    paintDisc(night, float(10 + i * 173 % 460), float(112 + i * i * 31 % 50), 0.8f + 0.2f * float(i % 4),
              colours[i % 5]);
  for (int i = 0; i < 7; i++) {
    // Each step shrinks distances to 0.66 of the last, which gives perspective: the nearest lamps
    // stand at (25, 30) and (455, 30), and the others close in on (240, 160).
    const float near = std::pow(0.66f, float(i)), radius = 0.8f + 2.2f * near;
    for (const float side : {-1.0f, 1.0f})
      paintDisc(night, 240 + side * 215 * near, 160 - 130 * near, radius, colours[0]);
    for (const float x : {-130.0f, -80.0f}) paintDisc(night, 240 + x * near, 165 + 125 * near, radius, {255, 250, 235});
    for (const float x : {70.0f, 120.0f}) paintDisc(night, 240 + x * near, 165 + 105 * near, radius, {255, 30, 20});
  }
  show("night", night, nullptr, "Lights at night.");
  // The tap is 1 at distances between 8 and 13, some 330 taps in all. Divided by only 30, small
  // lights stay visible although they are spread over a whole ring.
  showMask("ring", night, "night", "Out of focus, through a lens with a mirror: each light is a ring.", 13, 30, 0,
           [](int x, int y) { return std::abs(std::hypot(x, y) - 10.5) < 2.5; });
  showMask("star", night, "night", "Each light is a star: a mask with six rays.", 30, 220, 0, [](int x, int y) {
    // Measures the angle in sixths of a turn, so that whole numbers are the six rays.
    const double length = std::hypot(x, y), angle = std::atan2(y, x) * 3 / M_PI;
    // The distance from the nearest ray in pixels, along the arc.
    const double beside = std::abs(angle - std::round(angle)) * M_PI / 3 * length;
    // Rays are about a pixel wide on either side and fade with length: 10 pixels out on a ray the
    // tap is 20. The middle gets 30 + 60 = 90, so the light itself stands out.
    return length > 30 ? 0 : int(std::max(0.0, 1 - beside) * (30 - length)) + (length < 1) * 60;
  });
  // Taps run from -2 to 2 and cancel out, so an even area becomes exactly 128.
  showMask("embossed", town, "town", "Embossed: the difference of neighbours across, on grey.", 1, 1, 128,
           [](int x, int y) { return x + y; });
}

// Noise goes, edges stay.
static void showBilateral(const Picture& town) {
  const RoiSize size = town.size;
  Picture grainy(size, 3), result(size, 3);
  uint32_t seed = 2024;
  check(olmiCopy_8u_C3R(town, town.step, grainy, grainy.step, size));
  CALL(olmiAddRandGauss_8u_C3IR(grainy, grainy.step, size, 0, 14, &seed));
  show("grainy", grainy, "town", "A photograph taken in poor light.");

  const int gauss = 100, radius = 5;
  int planSize, bufferSize;
  check(olmiFilterBilateralBorderGetBufferSize(gauss, size, radius, DataType8u, 3, NormL1, &planSize, &bufferSize));
  std::vector<uint8_t> memory(planSize), buffer(bufferSize);
  auto* plan = reinterpret_cast<BilateralPlan*>(memory.data());
  // Must get the same method, size, radius and norm as the request for sizes above. The last two
  // numbers are squared widths: 60 for colour, well above the noise of 14, and 3 for distance.
  CALL(olmiFilterBilateralBorderInit(gauss, size, radius, DataType8u, 3, NormL1, 60 * 60, 3 * 3, plan));
  CALL(olmiFilterBilateralBorder_8u_C3R(grainy, grainy.step, result, result.step, size, BorderReplicate, nullptr, plan,
                                        buffer.data()));
  show("cleaned", result, "grainy", "Means of near pixels of like colour: the noise goes, the edges stay.");
}

void showFilter(const Scenes& scenes) {
  showMeans(scenes.town);
  showMasks(scenes.town);
  showBilateral(scenes.town);
}

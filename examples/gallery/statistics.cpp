/*
 * Measures the mean, least and greatest level of each channel of a colour picture, then counts the
 * levels of its second channel and draws the counts as bars. Buffer sizes are asked for first, the
 * plan is filled next, and only then can the counting run, as it reads the plan.
 */
#include <algorithm>
#include <cstdio>
#include <vector>

#include "gallery.h"

// What the library counts in the green channel, drawn as bars.
void showStatistics(const Scenes& scenes) {
  const Picture& scene = scenes.town;
  double mean[3];
  uint8_t least[3], most[3];
  check(olmiMean_8u_C3R(scene, scene.step, scene.size, mean));
  check(olmiMinMax_8u_C3R(scene, scene.step, scene.size, least, most));

  // 65 bounds enclose 64 bins of 256 / 64 = 4 levels each, so counts has levels - 1 entries.
  const int levels = 65;
  const float lower = 0, upper = 256;
  int planSize, bufferSize, counts[levels - 1];
  check(olmiHistogramGetBufferSize(DataType8u, scene.size, &levels, 1, 1, &planSize, &bufferSize));
  std::vector<uint8_t> plan(planSize), buffer(bufferSize);
  auto* histogram = reinterpret_cast<HistogramPlan*>(plan.data());
  CALL(olmiHistogramUniformInit(DataType8u, &lower, &upper, &levels, 1, histogram));
  Picture green(scene.size), chart({8 * (levels - 1), 200});
  // Starting one byte into the pixel makes the second channel the one that is copied.
  check(olmiCopy_8u_C3C1R(scene.at(0, 0) + 1, scene.step, green, green.step, green.size));
  CALL(olmiHistogram_8u_C1R(green, green.step, green.size, counts, histogram, buffer.data()));

  check(olmiSet_8u_C1R(245, chart, chart.step, chart.size));
  const int highest = *std::max_element(counts, counts + levels - 1);
  for (int i = 0; i < levels - 1; i++)
    if (const int height = int(190LL * counts[i] / highest))
      check(olmiSet_8u_C1R(60, chart.at(8 * i + 1, 200 - height), chart.step, {6, height}));
  show("histogram", chart, "grey", "How often each level occurs in the green channel.");
  std::printf("               green: mean %.1f, from %d to %d\n", mean[1], least[1], most[1]);
}

/*
 * Spoils one detail in four ways, each in its own quarter of a picture, and measures every version
 * against the original by relative distance and by quality index. The numbers are painted onto a
 * copy in colour, so the text never gets into the pixels being measured.
 */
#include <cstdio>
#include <vector>

#include "gallery.h"

// Four versions of one detail that are equally far from it. The index tells which of them look like it.
void showNorm(const Scenes& scenes) {
  const Picture& town = scenes.grey;
  const RoiSize size{240, 160};
  const uint8_t* detail = town.at(120, 60);
  Picture all(town.size), result(town.size, 3);
  uint8_t* const versions[] = {all.at(0, 0), all.at(240, 0), all.at(0, 160), all.at(240, 160)};
  uint32_t seed = 5;
  check(olmiAddC_8u_C1RSfs(detail, town.step, 32, versions[0], all.step, size, 0));
  // Multiplies by 83 / 128, about 0.65: 200 becomes about 130.
  check(olmiMulC_8u_C1RSfs(detail, town.step, 83, versions[1], all.step, size, 7));
  check(olmiCopy_8u_C1R(detail, town.step, versions[2], all.step, size));
  // The noise is added in place, so the detail must be copied here first.
  check(olmiAddRandGauss_8u_C1IR(versions[2], all.step, size, 0, 33, &seed));
  // Starting four pixels further right moves the content to the left. The region still ends at
  // column 364, within the 480 of the scene.
  check(olmiCopy_8u_C1R(detail + 4, town.step, versions[3], all.step, size));
  check(olmiDup_8u_C1C3R(all, all.step, result, result.step, all.size));

  int bytes;
  check(olmiQualityIndexGetBufferSize(DataType8u, ChannelC1, size, &bytes));
  std::vector<uint8_t> buffer(bytes);
  for (int i = 0; i < 4; i++) {
    const uint8_t* version = versions[i];
    double distance;
    float index;
    CALL(olmiNormRel_L2_8u_C1R(version, all.step, detail, town.step, size, &distance));
    CALL(olmiQualityIndex_8u32f_C1R(version, all.step, detail, town.step, size, &index, buffer.data()));
    char text[2][32];
    std::snprintf(text[0], sizeof text[0], "DISTANCE %.2f", distance);
    std::snprintf(text[1], sizeof text[1], "INDEX %.2f", index);
    // Each version gets two lines in its own quarter: for the last, i = 3, they begin at (248,
    // 168) and (248, 188).
    for (int line = 0; line < 2; line++)
      paintText(result, i % 2 * 240 + 8, i / 2 * 160 + 8 + 20 * line, 2, text[line], {255, 200, 90});
  }
  show("distances", result, "grey",
       "A detail made brighter, darker and noisy, and moved by four pixels: each is equally far from the original, but "
       "not equally like it.");
}

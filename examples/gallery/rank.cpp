/*
 * Shows filters that pick one value by rank out of each neighbourhood. Medians of two sizes remove
 * specks scattered over the town; then minimum and maximum change the thickness of dark letters.
 * Each filter reads the untouched source and writes to a separate result, so effects don't add up
 * from one picture to the next.
 */
#include <random>
#include <vector>

#include "gallery.h"

static constexpr uint8_t black[] = {0, 0, 0}, white[] = {255, 255, 255}, ink[] = {24, 24, 24};

static void showMedians(const Picture& town) {
  const RoiSize size = town.size;
  Picture specks(size, 3), result(size, 3);
  check(olmiCopy_8u_C3R(town, town.step, specks, specks.step, size));
  // The generator starts from its default seed, so every run scatters the same specks.
  std::minstd_rand random;
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++)
      if (random() % 8 == 0) paintRect(specks, x, y, 1, 1, random() % 2 ? white : black);
  show("specks", specks, nullptr, "Salt and pepper: every eighth pixel is white or black.");

  int bytes;
  // Asked for the larger of the two masks, as one buffer serves both medians.
  check(olmiFilterMedianBorderGetBufferSize(size, {5, 5}, DataType8u, 3, &bytes));
  std::vector<uint8_t> buffer(bytes);
  // Filters, then shows at once, because the next call overwrites the shared result.
  const auto clean = [&](const char* name, RoiSize mask, const char* caption) {
    CALL(olmiFilterMedianBorder_8u_C3R(specks, specks.step, result, result.step, size, mask, BorderReplicate, nullptr,
                                       buffer.data()));
    show(name, result, "specks", caption);
  };
  clean("median3", {3, 3}, "The median of 3 x 3 pixels: few specks are left, and the edges stay.");
  clean("median5", {5, 5}, "The median of 5 x 5 pixels: none are left, but thin lines go, too.");
}

// Only the size of the scene matters here, as the letters are painted on an empty ground. Their
// strokes are one dot thick, at 12, 9 and 6 pixels. Two pixels on every side turn a stroke of 12
// into 16 when it grows and 8 when it shrinks; one of 6 keeps just 2.
static void showExtremes(RoiSize size) {
  const RoiSize mask{5, 5};
  Picture text(size), result(size);
  check(olmiSet_8u_C1R(244, text, text.step, size));
  paintText(text, 30, 36, 12, "GROWN", ink);
  paintText(text, 54, 148, 9, "SHRUNK", ink);
  paintText(text, 102, 240, 6, "BY 5 X 5", ink);
  show("letters", text, nullptr, "Letters of three sizes.");

  int bytes;
  check(olmiFilterMinBorderGetBufferSize(size, mask, DataType8u, 1, &bytes));
  std::vector<uint8_t> buffer(bytes);
  CALL(olmiFilterMinBorder_8u_C1R(text, text.step, result, result.step, size, mask, BorderReplicate, 0, buffer.data()));
  show("letters-grown", result, "letters", "The smallest of 5 x 5 pixels: what is dark grows by two on every side.");
  CALL(olmiFilterMaxBorder_8u_C1R(text, text.step, result, result.step, size, mask, BorderReplicate, 0, buffer.data()));
  show("letters-shrunk", result, "letters", "The largest of 5 x 5 pixels: it shrinks as much.");
}

void showRank(const Scenes& scenes) {
  showMedians(scenes.town);
  showExtremes(scenes.town.size);
}

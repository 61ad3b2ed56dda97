#include <vector>

#include "gallery.h"

static void showMeans(const Picture& town) {
  const RoiSize size = town.size;
  Picture result(size, 3);
  int bytes;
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

void showFilter(const Scenes& scenes) { showMeans(scenes.town); }

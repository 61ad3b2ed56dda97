/*
 * Shows the length of the gradient, then its angle as a colour, both from the grey picture, and
 * last a sharpened town. The filters share one scratch buffer, and the second gradient overwrites
 * the first one's lengths, which have been shown by then.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "gallery.h"

void showEdges(const Scenes& scenes) {
  const Picture& grey = scenes.grey;
  // Also used for the town below, so both pictures must have the same size.
  const RoiSize size = grey.size;
  int bytes;
  check(olmiGradientVectorGetBufferSize(size, Mask5x5, DataType8u, 1, &bytes));
  std::vector<uint8_t> buffer(bytes);
  Image<int16_t> length(size);
  Image<float> angle(size);
  Picture edges(size), colours(size, 3), sharp(size, 3);
  CALL(olmiFilterSobel_8u16s_C1R(grey, grey.step, length, length.step, size, Mask3x3, NormL2, BorderReplicate, 0,
                                 buffer.data()));
  check(olmiConvert_16s8u_C1R(length, length.step, edges, edges.step, size));
  show("edges", edges, "grey", "The length of the gradient: edges in all directions.");

  // The null outputs are the ones not needed here; only length and angle are asked for.
  CALL(olmiGradientVectorSobel_8u16s_C1R(grey, grey.step, nullptr, 0, nullptr, 0, length, length.step, angle,
                                         angle.step, size, Mask5x5, NormL2, BorderReplicate, 0, buffer.data()));
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++)
      for (int i = 0; i < 3; i++) {  // a colour for each direction, bright where the edge is strong
        // The three cosines are a third of a turn apart: an angle of 0 gives 1, 0.25 and 0.25, a
        // red.
        const float hue = 0.5f + 0.5f * std::cos(*angle.at(x, y) - 2.0944f * i);
        // Lengths from 2040 up reach full brightness; 1000 gives 125.
        colours.at(x, y)[i] = uint8_t(hue * std::min(255.0f, *length.at(x, y) / 8.0f));
      }
  show("angles", colours, "grey", "The angle of the gradient as a colour, its length as brightness.");

  const Picture& town = scenes.town;
  check(olmiFilterSharpenBorderGetBufferSize(size, Mask3x3, DataType8u, DataType8u, 3, &bytes));
  // The colour filter has its own need for scratch memory, so the size is asked again.
  buffer.resize(bytes);
  CALL(olmiFilterSharpenBorder_8u_C3R(town, town.step, sharp, sharp.step, size, Mask3x3, BorderReplicate, nullptr,
                                      buffer.data()));
  show("sharpened", sharp, "town", "Sharpened.");
}

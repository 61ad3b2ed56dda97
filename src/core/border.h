// Images that go on beyond their edges.
#pragma once

#include "core/image.h"

namespace olmi {

// Two kinds of border beside those of the interface: the image repeats; or it is mirrored once, and beyond that its far
// edge goes on.
enum { BorderWrap = 2, BorderMirrorOnce = 4 };

// An image, continued without end on every side. Where its neighbours in memory count, give it their rows and columns,
// too. Pixels are moved, never interpreted.
struct EndlessImage {
  int kind;  // BorderReplicate, BorderMirror, BorderConst or one of the above
  Layout layout;
  int elementBytes;  // of a channel
  Image<const uint8_t> image;
  RoiSizeL size;
  const void* value = nullptr;  // for BorderConst, a pixel
};

// Copies a region whose first pixel is (x, y). The destination may be the memory around the image, which is then left
// alone.
void copyRegion(Image<uint8_t> dst, RoiSizeL roi, const EndlessImage& src, int64_t x, int64_t y);

}  // namespace olmi

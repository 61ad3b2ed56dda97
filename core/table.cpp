/*
 * Maps an image through a 256-entry byte table, which is loaded into registers once, before the
 * pass over the region.
 */
#include "core/table.h"

namespace olmi {

// `entry` must have 256 readable bytes: the table's constructor reads up to index 128 + 63 + 64 =
// 255, and copies them.
void lookUp(const void* entry, RoiSizeL roi, Image<void> dst, Image<const void> src) {
  const ByteTable table(static_cast<const uint8_t*>(entry));
  const Image<uint8_t> into{static_cast<uint8_t*>(dst.first), dst.step};
  const Image<const uint8_t> from{static_cast<const uint8_t*>(src.first), src.step};
  if (ByteTable::isFast())
    mapImage([=](auto x) { return table.fromBytes(x); }, C1, roi, into, from);
  else
    mapImage([=](auto x) { return table.fromPairs(x); }, C1, roi, into, from);
}

}  // namespace olmi

/*
 * Replaces each byte of a region by its entry in a table of 256, with one table for all or one for
 * each colour. The tables go to registers first, and the kind of look-up is settled before
 * mapImage() starts.
 */
#include "core/table.h"

namespace olmi {

void lookUp(const void* entry, RoiSizeL roi, Image<void> dst, Image<const void> src) {
  const ByteTable table(static_cast<const uint8_t*>(entry));
  const Image<uint8_t> into{static_cast<uint8_t*>(dst.first), dst.step};
  const Image<const uint8_t> from{static_cast<const uint8_t*>(src.first), src.step};
  if (ByteTable::isFast())
    mapImage([=](auto x) { return table.fromBytes(x); }, C1, roi, into, from);
  else
    mapImage([=](auto x) { return table.fromPairs(x); }, C1, roi, into, from);
}

template <bool fast>
static void lookUpChannels(const uint8_t* const entry[], Layout layout, RoiSizeL roi, Image<uint8_t> dst,
                           Image<const uint8_t> src) {
  const uint8_t numbers[] = {0, 1, 2, 3};
  const Constant<uint8_t> channel(layout, numbers);
  const ByteTable first(entry[0], fast), second(entry[1], fast), third(entry[2], fast);
  const auto in = [](const ByteTable& table, Line x) { return fast ? table.fromBytes(x) : table.fromPairs(x); };
  // A register mixes channels, so each table is asked for all its bytes and k, the channel number
  // of each byte, picks the answer. Where k is 3, this gives the first table's.
  const auto colour = [=](Line x, Line k) {
    const Line v = k == 1 ? in(second, x) : in(first, x);
    return k == 2 ? in(third, x) : v;
  };
  if (layout.colours() == 3) return mapImage(colour, layout, roi, dst, src, channel);
  // Made only after the return for three colours, since runOrLookUp() leaves the fourth table
  // unfilled then.
  const ByteTable fourth(entry[3], fast);
  mapImage([=](Line x, Line k) { return k == 3 ? in(fourth, x) : colour(x, k); }, layout, roi, dst, src, channel);
}

void lookUp(const uint8_t* const entry[], Layout layout, RoiSizeL roi, Image<uint8_t> dst, Image<const uint8_t> src) {
  if (layout.channels == 1) return lookUp(entry[0], roi, dst, src);
  (ByteTable::isFast() ? lookUpChannels<true> : lookUpChannels<false>)(entry, layout, roi, dst, src);
}

}  // namespace olmi

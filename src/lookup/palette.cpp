// Palettes: a pixel is the number of its colour.
#include <olmi/lookup.h>

#include "core/table.h"

namespace olmi {
namespace {

// Three bytes without padding, so entry k of a packed palette is at bytes 3k to 3k + 2, and a
// whole pixel is copied as one element.
struct Colour24 {
  uint8_t part[3];
};

// `entry` has the palette of each channel, `given` is the caller's argument: one palette, or an array of them.
template <class D, class S>
StatusCode palette(Layout layout, const S* src, int64_t srcStep, D* dst, int64_t dstStep, RoiSizeL roi,
                   const void* given, const D* const* entry, int bits) {
  const int64_t samples = roi.width * layout.channels;
  // With a single palette, `entry` is the address of a local pointer and never null, so the
  // caller's own argument is tested here. This has to come before planes reads the array.
  if (StatusCode error = firstError(pointers(src, dst, given), size(roi))) return error;
  if (StatusCode error = planes(entry, layout.colours())) return error;
  if (bits < 1 || bits > int(sizeof(S)) * 8) return ErrOutOfRange;
  if (StatusCode error =
          firstError(rowsFit(srcStep, samples * int(sizeof(S))), rowsFit(dstStep, samples * int(sizeof(D)))))
    return error;
  // Bits of a pixel above the palette's size are ignored: with 4 bits, 0x2A selects entry 10. A
  // palette therefore needs only 1 << bits entries.
  const S mask = S((1 << bits) - 1);
  if constexpr (sizeof(S) == 1 && sizeof(D) == 1) {
    // The palette is repeated until it fills 256 entries, so the lookup needs no mask. With 2
    // bits, pixel 5 finds a copy of entry 1. Rows of `all` beyond the layout's colours stay unset.
    uint8_t all[4][256];
    const uint8_t* const tables[] = {all[0], all[1], all[2], all[3]};
    for (int i = 0; i < layout.colours(); i++)
      for (int j = 0; j < 256; j++) all[i][j] = entry[i][j & mask];
    lookUp(tables, layout, roi, {dst, dstStep}, {src, srcStep});
  } else {
    // Here the caller's palettes are used in place, so the mask has to go along.
    lookUpSingly(entry, mask, layout, roi, Image{dst, dstStep}, Image{src, srcStep});
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// One palette serves whole pixels, also those of 24 or 32 bits. Both pointers are cast to Entry,
// so the row check counts 3 bytes a pixel for Colour24.
#define EXPORT_PALETTE(types, S, D, Entry)                                                                             \
  StatusCode olmiLUTPalette_##types##_C1R(const S* src, int srcStep, D* dst, int dstStep, RoiSize roi, const D* table, \
                                          int nBitSize) {                                                              \
    const auto entry = reinterpret_cast<const Entry*>(table);                                                          \
    return palette(C1, src, srcStep, reinterpret_cast<Entry*>(dst), dstStep, wide(roi), table, &entry, nBitSize);      \
  }
// The array of palettes is passed twice, once for the null test and once for its entries.
#define EXPORT_PALETTES(L, type, T)                                                                      \
  StatusCode olmiLUTPalette_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                            const T* const* table, int nBitSize) {                       \
    return palette(L, src, srcStep, dst, dstStep, wide(roi), table, table, nBitSize);                    \
  }

EXPORT_PALETTE(8u, uint8_t, uint8_t, uint8_t)
EXPORT_PALETTES(C3, 8u, uint8_t)
EXPORT_PALETTES(C4, 8u, uint8_t)
EXPORT_PALETTES(AC4, 8u, uint8_t)
EXPORT_PALETTE(8u24u, uint8_t, uint8_t, Colour24)
EXPORT_PALETTE(8u32u, uint8_t, uint32_t, uint32_t)
EXPORT_PALETTE(16u, uint16_t, uint16_t, uint16_t)
EXPORT_PALETTES(C3, 16u, uint16_t)
EXPORT_PALETTES(C4, 16u, uint16_t)
EXPORT_PALETTES(AC4, 16u, uint16_t)
EXPORT_PALETTE(16u8u, uint16_t, uint8_t, uint8_t)
EXPORT_PALETTE(16u24u, uint16_t, uint8_t, Colour24)
EXPORT_PALETTE(16u32u, uint16_t, uint32_t, uint32_t)

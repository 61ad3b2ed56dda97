// Copy: whole pixels, single channels, under a mask, and between pixels and planes.
#include <olmi/copy.h>

#include <algorithm>

#include "core/channels.h"
#include "core/copy.h"
#include "core/exports.h"
#include "core/masks.h"
#include "core/planes.h"
#include "core/stream.h"
#include "core/vec.h"

namespace olmi {
namespace {

// Each exported function is stamped out by a macro that fixes layout, element type and channel
// map, then calls one of the templates or functions above it, which check pointers and size before
// they touch a pixel. Channel copies pass a map to mapChannels that names, for each destination
// channel, a source channel or Keep. Splitting into planes and merging share eachRow and choose by
// size between a plain row routine and a streamed one. The streamed one writes whole 64-byte lines
// from a small aligned block and needs streamFence before it returns.
StatusCode copyChannels(const void* src, int64_t srcStep, void* dst, int64_t dstStep, RoiSizeL roi, ChannelMap map) {
  if (StatusCode error = firstError(pointers(src, dst), size(roi))) return error;
  mapChannels(map, roi, {dst, dstStep}, {src, srcStep});
  return Ok;
}

StatusCode copy(Layout layout, int elementBytes, const void* src, int64_t srcStep, void* dst, int64_t dstStep,
                RoiSizeL roi) {
  // A plain row copy would overwrite the fourth channel, so these layouts take the map, where Keep
  // stands for it. copyChannels makes the same checks, so none are needed before.
  if (layout.keepsAlpha) return copyChannels(src, srcStep, dst, dstStep, roi, {elementBytes, 4, 4, {0, 1, 2, Keep}});
  if (StatusCode error = firstError(pointers(src, dst), size(roi))) return error;
  // The width is in bytes: 10 pixels of three 16-bit channels are 10 * 3 * 2 = 60.
  copyRegion({dst, dstStep}, {src, srcStep}, roi.width * layout.channels * elementBytes, roi.height);
  return Ok;
}

template <class T>
StatusCode copyMasked(Layout layout, Image<const T> src, Image<T> dst, RoiSizeL roi, Image<const uint8_t> mask) {
  if (StatusCode error = firstError(pointers(src.first, dst.first, mask.first), size(roi))) return error;
  writeChosen(layout, roi, dst, src, mask);
  return Ok;
}

// An element of any type at any address: values are moved, no more.
template <class T>
struct Any {
  // An array of bytes has alignment 1, so a row may start at an address that is no multiple of
  // sizeof(T).
  uint8_t bytes[sizeof(T)];
};

// Runs row(count, pixels, plane 0 to 3) over the region.
template <int channels, class T, class Row>
void eachRow(Image<T> image, T* const* plane, int64_t planeStep, RoiSizeL roi, Row row) {
  const int64_t planeRow = roi.width * sizeof(T);
  // Without gaps in the planes and in the pixels, the region becomes one long row, so a streamed
  // row has its unaligned ends only once. With three float channels and a width of 100, the steps
  // must be 400 and 1200; 50 such rows become one of 5000 pixels.
  if (planeStep == planeRow && image.step == channels * planeRow) roi = {roi.width * roi.height, 1};
  for (int64_t y = 0; y < roi.height; y++) {
    auto of = [&](Image<T> image) { return reinterpret_cast<Any<T>*>(image.row(y)); };
    auto part = [&](int c) { return of({plane[c], planeStep}); };
    // With three channels the last argument is plane 2 again, as plane[3] would lie beyond the
    // caller's array.
    row(roi.width, of(image), part(0), part(1), part(2), part(channels - 1));
  }
}

// Large regions are streamed past the caches, a few lines at a time.
template <class T>
bool streamsPlanes(RoiSizeL roi, int channels) {
  // The 2 counts what is read and what is written: 1000 x 1000 pixels of three floats make
  // 24,000,000 bytes.
  return streams(2 * roi.width * roi.height * channels * sizeof(T), 6 * MiB, 2);
}

// How many of a row's n pixels come before one that stands at the beginning of a line, in all of these images. If none
// does, that is all of them.
int64_t beforeLines(int64_t n, int64_t pixelBytes, std::initializer_list<const void*> rows) {
  // Places within a line repeat after at most 64 pixels, so looking further finds nothing new.
  for (int64_t x = 0; x < std::min<int64_t>(n, 64); x++) {
    uintptr_t places = 0;
    for (const void* row : rows) places |= reinterpret_cast<uintptr_t>(row) + x * pixelBytes;
    // The joined addresses have six low bits of zero only if each one has. A float row that starts
    // 16 bytes into a line gives 12, since 16 + 12 * 4 = 64; a second row 20 bytes into its line
    // would never agree with it.
    if (places % 64 == 0) return x;
  }
  return n;
}

template <int channels, class T>
StatusCode split(const T* src, int64_t srcStep, T* const* dst, int64_t dstStep, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src), planes(dst, channels), size(roi))) return error;
  using E = Any<T>;
  // eachRow has one image type for both directions; the pixels are only read here.
  const Image<T> pixels{const_cast<T*>(src), srcStep};
  if (!streamsPlanes<T>(roi, channels)) {
    eachRow<channels>(pixels, dst, dstStep, roi, splitRow<channels, E>);
    return Ok;
  }
  eachRow<channels>(pixels, dst, dstStep, roi, [](int64_t n, const E* s, E* a, E* b, E* c, E* d) {
    E* const plane[] = {a, b, c, d};
    // Either run fills whole lines in each plane, 128 or 256 bytes, so planes aligned at x stay
    // aligned at x + run.
    constexpr int run = sizeof(T) == 4 ? 32 : 128;  // the fastest
    // If the planes never reach a line together, x is n: the next call splits the whole row and
    // the loop does not run.
    int64_t x = beforeLines(n, sizeof(T), {a, b, c, d});
    splitRow<channels>(x, s, a, b, c, d);
    for (; x + run <= n; x += run) {
      // splitRow takes four planes whatever `channels` is, but only the first `channels` parts are
      // streamed.
      alignas(64) E part[4][run];
      splitRow<channels>(run, s + channels * x, part[0], part[1], part[2], part[3]);
      for (int i = 0; i < channels; i++) stream(plane[i][x].bytes, load<run * sizeof(T)>(part[i]->bytes));
    }
    splitRow<channels>(n - x, s + channels * x, a + x, b + x, c + x, d + x);
  });
  // Streamed stores are weakly ordered; the fence puts them before any later store, such as a flag
  // that tells another thread the planes are ready.
  streamFence();
  return Ok;
}

template <int channels, class T>
StatusCode merge(const T* const* src, int64_t srcStep, T* dst, int64_t dstStep, RoiSizeL roi) {
  if (StatusCode error = firstError(planes(src, channels), pointers(dst), size(roi))) return error;
  using E = Any<T>;
  const auto plane = const_cast<T* const*>(src);
  if (!streamsPlanes<T>(roi, channels)) {
    eachRow<channels>(Image<T>{dst, dstStep}, plane, srcStep, roi, mergeRow<channels, E>);
    return Ok;
  }
  auto mergeStreamed = [](int64_t n, E* pixels, const E* a, const E* b, const E* c, const E* d) {
    // Only the destination is streamed, so only it has to be aligned. Pixels of three bytes that
    // start 1 byte into a line give 21, as 1 + 21 * 3 = 64.
    int64_t x = beforeLines(n, channels * sizeof(T), {pixels});
    mergeRow<channels>(x, pixels, a, b, c, d);
    for (; x + 64 <= n; x += 64) {
      // This is one block of 64 mixed pixels, cut into pieces of 64 elements: part[i] is the i-th
      // piece, not channel i. Each piece is a multiple of 64 bytes, which keeps the destination
      // aligned.
      alignas(64) E part[channels][64];
      mergeRow<channels>(64, part[0], a + x, b + x, c + x, d + x);
      for (int i = 0; i < channels; i++)
        stream(pixels[channels * x + 64 * i].bytes, load<64 * sizeof(T)>(part[i]->bytes));
    }
    mergeRow<channels>(n - x, pixels + channels * x, a + x, b + x, c + x, d + x);
  };
  eachRow<channels>(Image<T>{dst, dstStep}, plane, srcStep, roi, mergeStreamed);
  streamFence();
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// An empty _L gives the names without a suffix, which take int steps and RoiSize.
#define COPY(L, type, T, _L, Step, Size)                                                                \
  StatusCode olmiCopy_##type##_##L##R##_L(const T* src, Step srcStep, T* dst, Step dstStep, Size roi) { \
    return copy(L, sizeof(T), src, srcStep, dst, dstStep, wide(roi));                                   \
  }
// Source pixels have `from` channels, destination pixels `to`. The last arguments say for each of the latter what it
// gets.
#define CHANNELS(form, type, T, from, to, ...)                                                          \
  StatusCode olmiCopy_##type##_##form##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi) { \
    return copyChannels(src, srcStep, dst, dstStep, wide(roi), {sizeof(T), from, to, {__VA_ARGS__}});   \
  }
#define MASKED(L, type, T)                                                                          \
  StatusCode olmiCopy_##type##_##L##MR(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                       const uint8_t* mask, int maskStep) {                         \
    return copyMasked<T>(L, {src, srcStep}, {dst, dstStep}, wide(roi), {mask, maskStep});           \
  }
#define PLANES(n, type, T)                                                                                         \
  StatusCode olmiCopy_##type##_C##n##P##n##R(const T* src, int srcStep, T* const* dst, int dstStep, RoiSize roi) { \
    return split<n>(src, srcStep, dst, dstStep, wide(roi));                                                        \
  }                                                                                                                \
  StatusCode olmiCopy_##type##_P##n##C##n##R(const T* const* src, int srcStep, T* dst, int dstStep, RoiSize roi) { \
    return merge<n>(src, srcStep, dst, dstStep, wide(roi));                                                        \
  }

// Forms with a single 0 and Keep write one channel, the one at the pointer: src + 1 or dst + 1
// selects the next.
#define COPIES(type, T)                              \
  EXPORT_LAYOUTS(COPY, type, T, , int, RoiSize)      \
  CHANNELS(AC4C3, type, T, 4, 3, 0, 1, 2)            \
  CHANNELS(C3AC4, type, T, 3, 4, 0, 1, 2, Keep)      \
  CHANNELS(C1C3, type, T, 1, 3, 0, Keep, Keep)       \
  CHANNELS(C1C4, type, T, 1, 4, 0, Keep, Keep, Keep) \
  CHANNELS(C3C1, type, T, 3, 1, 0)                   \
  CHANNELS(C4C1, type, T, 4, 1, 0)                   \
  CHANNELS(C3C, type, T, 3, 3, 0, Keep, Keep)        \
  CHANNELS(C4C, type, T, 4, 4, 0, Keep, Keep, Keep)  \
  EXPORT_LAYOUTS(MASKED, type, T)                    \
  PLANES(3, type, T)                                 \
  PLANES(4, type, T)

COPIES(8u, uint8_t)
COPIES(16u, uint16_t)
COPIES(16s, int16_t)
COPIES(32s, int32_t)
COPIES(32f, float)

EXPORT_LAYOUTS(COPY, 8u, uint8_t, _L, int64_t, RoiSizeL)
EXPORT_LAYOUTS(COPY, 32f, float, _L, int64_t, RoiSizeL)

StatusCode olmiCopyManaged_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi, int flags) {
  if (StatusCode error = firstError(pointers(src, dst), size(wide(roi)))) return error;
  // The two flags are tested separately, so either can be set alone; other bits have no effect.
  copyRegion({dst, dstStep}, {src, srcStep}, roi.width, roi.height, flags & ManagedCopyStreamStores,
             flags & ManagedCopyStreamLoads);
  return Ok;
}

// The empty map is all zeros, so each destination channel gets source channel 0.
#define DUP(channels)                                                                                               \
  StatusCode olmiDup_8u_C1C##channels##R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, RoiSize roi) { \
    return copyChannels(src, srcStep, dst, dstStep, wide(roi), {1, 1, channels, {}});                               \
  }
DUP(3)
DUP(4)

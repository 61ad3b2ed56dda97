// Medians of rectangles.
#include <olmi/rank.h>

#include "core/exports.h"
#include "core/slide.h"
#include "rank/large_median.h"
#include "rank/networks.h"

namespace olmi {
namespace {

// Finds medians of windows with odd sides, either with a border added around the image or on
// pixels that the caller keeps readable around it. Both filters check their arguments, then ask
// smallMedians for a function made for exactly this mask. If there is one, it sorts columns or
// rows as vectors, else medianOfMany does the work with the caller's buffer as scratch. The border
// form goes through the image in the parts that WindowParts hands out, the anchored form makes a
// single call. The size functions must report at least the bytes that the filters later count on,
// so both have to change together.
template <class T>
using Ordered = decltype(ordered(Vec<T, 64 / sizeof(T)>()));

// 3 x 3. Each row's neighbours are sorted once for three windows.
template <class T>
void medianOf3x3(Image<const T> windows, Image<T> dst, RoiSizeL size, Layout layout) {
  using V = Ordered<T>;
  const Lanes written = storedLanes(layout);
  const auto middle = [](V a, V b, V c) { return sorted(List<V, 3>{a, b, c}).v[1]; };
  slide<3, 64 / sizeof(T)>(
      windows, size.width * layout.channels, size.height, layout.channels,
      [](const auto& at) {
        return sorted(List<V, 3>{ordered(at(0)), ordered(at(1)), ordered(at(2))});
      },
      [&](int64_t y, int64_t x, Lanes lanes, const auto& rows) {
        // The median of nine is the middle of three values: the largest row minimum, the median of
        // the row middles and the smallest row maximum. The rows 1 2 9, 3 4 5 and 6 7 8 give 6, 4
        // and 5, and the middle one, 5, is the median of all nine.
        const auto low = sorted(List<V, 3>{rows(0).v[0], rows(1).v[0], rows(2).v[0]}).v[2];
        const auto high = sorted(List<V, 3>{rows(0).v[2], rows(1).v[2], rows(2).v[2]}).v[0];
        const V median = middle(low, middle(rows(0).v[1], rows(1).v[1], rows(2).v[1]), high);
        put(dst.row(y) + x, fromOrdered<T>(median), lanes & written);
      });
}

// Small windows. The columns of a strip are sorted once, and merged with one and three neighbours for wider windows.
template <int width, int height, class T>
void medianOfFew(Image<const T> windows, Image<T> dst, RoiSizeL size, Layout layout) {
  using V = Ordered<T>;
  // The median is an index into the sorted window: 7 x 5 has 35 values, so it is 17, with 17
  // values on either side.
  constexpr int N = 64 / sizeof(T), strip = 8 * N, median = width * height / 2;
  // Up to 4 channels for each of the width - 1 extra columns, rounded up because whole vectors are
  // stored, and one vector more for loads that start between two stored ones. For floats and width
  // 11 that is 128 + 48 + 16 = 192.
  constexpr int room = strip + ((width - 1) * 4 + N - 1) / N * N + N;
  alignas(64) Element<V> one[height][room], two[width > 5 ? 2 * height : 1][room],
      four[width > 7 ? 4 * height : 1][room];
  const int channels = layout.channels;
  const Lanes written = storedLanes(layout);
  // The offset counts elements, not pixels, so each lane meets its own colour again, and a strip
  // may end in the middle of a pixel.
  const auto columns = [&]<int n>(const Element<V>(&lists)[n][room], int64_t i, int column) {
    List<V, n> r;
#pragma unroll
    for (int j = 0; j < n; j++) r.v[j] = load<N>(lists[j] + i + column * channels);
    return r;
  };
  const auto keep = []<int n>(Element<V>(&lists)[n][room], int64_t i, const List<V, n>& r) {
#pragma unroll
    for (int j = 0; j < n; j++) store(lists[j] + i, r.v[j]);
  };
  const int64_t all = size.width * channels;
  for (int64_t y = 0; y < size.height; y++)
    for (int64_t x = 0; x < all; x += strip) {
      // The last windows of a strip reach width - 1 pixels past it. The next strip sorts those
      // columns again.
      const int64_t n = std::min<int64_t>(strip, all - x), reach = n + (width - 1) * channels;
      for (int64_t i = 0; i < reach; i += N) {
        List<V, height> column;
#pragma unroll
        // Reading stops at the last element that a window covers. Lanes beyond it go through the
        // sorting too, but no stored result depends on them.
        for (int j = 0; j < height; j++)
          column.v[j] = ordered(get<N>(windows.row(y + j) + x + i, firstLanes(reach - i)));
        keep(one, i, sorted(column));
      }
      // A pair needs the column to its right, so the valid pairs end one pixel before the columns
      // do.
      if constexpr (width > 5)
        for (int64_t i = 0; i < reach - channels; i += N) keep(two, i, merge(columns(one, i, 0), columns(one, i, 1)));
      // Pairs at 0 and 2 make columns 0 to 3, which end three pixels early. This pass needs the
      // pairs of the whole strip, so it can't join the loop above.
      if constexpr (width > 7)
        for (int64_t i = 0; i < reach - 3 * channels; i += N)
          keep(four, i, merge(columns(two, i, 0), columns(two, i, 2)));
      for (int64_t i = 0; i < n; i += N) {
        const auto single = [&](int column) { return columns(one, i, column); };
        const auto pair = [&](int column) { return columns(two, i, column); };
        V r;
        // Each width is split into lists that cover every column once: 11 is the pair 8 and 9, the
        // single 10, and the fours from 0 and from 4. Only one rank is needed in the end, so kth
        // takes the place of the last merge.
        if constexpr (width == 1) r = single(0).v[median];
        if constexpr (width == 3) r = kth<median>(merge(single(0), single(1)), single(2));
        if constexpr (width == 5)
          r = kth<median>(merge(merge(single(0), single(1)), merge(single(2), single(3))), single(4));
        if constexpr (width == 7) r = kth<median>(merge(pair(0), pair(2)), merge(pair(4), single(6)));
        if constexpr (width == 9) r = kth<median>(merge(columns(four, i, 0), single(8)), columns(four, i, 4));
        if constexpr (width == 11)
          r = kth<median>(merge(merge(pair(8), single(10)), columns(four, i, 0)), columns(four, i, 4));
        put(dst.row(y) + x + i, fromOrdered<T>(r), firstLanes(n - i) & written);
      }
    }
}

// The function for small windows, null for larger ones: dst(x, y) is the median of each colour in the window whose
// first pixel is windows(x, y).
template <class T>
auto smallMedians(RoiSizeL mask) {
  // Stays null if no offer fits, which sends the callers to medianOfMany.
  void (*found)(Image<const T> windows, Image<T> dst, RoiSizeL size, Layout layout) = nullptr;
  const auto offer = [&]<int width, int height>(std::integer_sequence<int, width, height>) {
    if (mask.width != width || mask.height != height) return;
    if constexpr (width == 3 && height == 3)
      found = medianOf3x3;
    else
      found = medianOfFew<width, height>;
  };
  // Widths and heights of 1, 3, 5 and 7 in all pairs: i = 6 gives width 6 % 4 * 2 + 1 = 5 and
  // height 6 / 4 * 2 + 1 = 3. Beyond 7 only two squares are offered, so 9 x 3 counts as large.
  [&]<int... i>(std::integer_sequence<int, i...>) {
    (offer(std::integer_sequence<int, i % 4 * 2 + 1, i / 4 * 2 + 1>()), ...);
  }
  (std::make_integer_sequence<int, 16>());
  offer(std::integer_sequence<int, 9, 9>()), offer(std::integer_sequence<int, 11, 11>());
  return found;
}

StatusCode isOdd(RoiSizeL mask) {
  // The lowest bit survives only if both sides are odd: 3 & 5 & 1 is 1, but 3 & 4 & 1 is 0. The
  // sign is tested first, since -1 is odd too.
  return mask.width > 0 && mask.height > 0 && mask.width & mask.height & 1 ? Ok : ErrMaskSize;
}

// 1 x 3, 1 x 5, 3 x 1, 5 x 1, 3 x 3 and 5 x 5.
bool isBasic(RoiSizeL mask) {
  // A single pixel isn't basic here, so callers to whom it matters test for it themselves.
  const auto basic = [](int64_t n) { return n == 3 || n == 5; };
  const auto [w, h] = mask;
  return (w == 1 && basic(h)) || (h == 1 && basic(w)) || (w == h && basic(w));
}

// ---- with a border

int64_t bufferBytes(RoiSizeL roi, RoiSizeL mask, int dataType, int channels) {
  const auto [w, h] = roi;
  const auto [mw, mh] = mask;
  // Compared as doubles, because the integer product could overflow before the test. The areas
  // computed below rely on this limit.
  if (double(w + mw) * double(h + mh) > 0x1p62) return highest<int64_t>;
  const int64_t element = elementBytes(dataType), n = w + mw - 1, all = mw * mh;
  const Window window = centred(mask);
  const bool basic = isBasic(mask) || all == 1, small = mw < w && mh < h;
  const int less = channels > 1;
  // With a mask smaller than the image both ways, the larger of a horizontal and a vertical strip
  // counts, otherwise the whole image with its margins.
  const int64_t copied =
      small ? std::max(n * (mh + window.y - less), (mw + window.x - less) * (h + mh - 1)) : n * (h + mh - 1);
  if (copied > highest<int32_t>) return copied;  // more than a size can say
  if (channels > 1) return roundUp(channels * element * copied, 32) + (element == 2 && !basic ? 8 * all : 0);

  // One channel only from here on. For bytes, a 5 x 5 image and a 7 x 7 mask, the kernel takes 4 *
  // 49 = 196, rounded to 224. The mask isn't small, so 11 * 11 = 121 pixels, rounded to 128, make
  // it 352 in all.
  int64_t kernel = basic ? 0 : 4 * element * all;
  if (element == 4 && !basic) {
    // A 15 x 15 mask has 225 pixels: 4 * 16 + 12 * 240 = 2944, and the next step adds 900 + 20576,
    // which makes 24420, or 24448 after rounding. That step applies to masks of one row or column
    // as well.
    kernel = mw == 1 || mh == 1 ? 4 * all
             : all >= 625       ? 8 * roundUp(all, 16) + 12288
                                : 4 * roundUp(std::max(mw, mh), 16) + 12 * roundUp(all, 16);
    if (all > 50 && all < 625) kernel += 4 * all + 20576;
  }
  kernel = roundUp(kernel, 32);
  const int64_t results =
      2 * (mh * roundUp(w * element, 32) + roundUp(w * window.y * element, 32) + roundUp(h * window.x * element, 32));
  return kernel + (small ? results : 0) + roundUp(copied * element, 32);
}

StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int dataType, int channels, int* bufferSize) {
  // Floats are accepted with one channel only, like the border filter exported for them.
  const bool hasType = dataType != DataType32f || channels == 1;
  if (StatusCode error = firstError(pointers(bufferSize), size(roi), isOdd(mask), channelCount(channels),
                                    hasType ? commonTypes(dataType) : ErrDataType))
    return error;
  return report(bufferBytes(roi, mask, dataType, channels), bufferSize);
}

// Never inlined: medians of large windows need the stack for themselves.
template <class T, class Medians>
[[gnu::noinline]] void filterFew(const FilterCall<T>& c, const Window& window, Scratch scratch,
                                 const WindowParts::InPlace& held, const Medians& medians) {
  LocalScratch local;  // a buffer may hold only what waits
  // Columns are sorted for the whole width of a copy, which had better fit a register.
  const int frameUnit = c.mask.width == 3 && c.mask.height == 3 ? 64 : 1;
  for (WindowParts part(c.source(), window, larger(scratch, local), held, frameUnit); part; part.next())
    medians(part.windows<T>(), part.in(c.dst, c.layout.channels), part.size, c.layout);
}

// The path of all filters with a border. The buffer has no size argument, so its size is computed
// again from the image and the mask, and the caller must have allocated at least that much.
template <class T>
StatusCode filter(const FilterCall<T>& c) {
  const int channels = c.layout.channels;
  // A step must be a whole number of elements: 101 is refused for 16 bits, while bytes accept any.
  const bool misaligned = channels == 1 && (c.src.step % int64_t(sizeof(T)) || c.dst.step % int64_t(sizeof(T)));
  // The low four bits hold the kind of border, the others are flags and must not disturb the
  // comparison.
  const bool needsValue = (c.border & 15) == BorderConst && channels > 1;
  if (StatusCode error = firstError(
          pointers(c.src.first, c.dst.first, c.buffer), size(c.roi), misaligned ? ErrMisalignedStep : Ok, isOdd(c.mask),
          borders(c.border, BorderReplicate, BorderConst), needsValue ? pointers(c.value) : Ok))
    return error;
  const Window window = centred(c.mask);
  const int64_t bytes =
      heldBytes(c.roi, c.mask, [&](RoiSizeL roi) { return bufferBytes(roi, c.mask, typeOf<T>, channels); });
  // Results written over the source would spoil rows that later windows still read, so they wait
  // at the start of the buffer.
  const bool inPlace = channels == 1 && c.src.first == c.dst.first;
  const int64_t rowBytes = c.roi.width * int64_t(sizeof(T));
  // At least window.y + 1 rows wait, otherwise a third of the buffer but no more than the image.
  // With 9000 bytes and 10 rows of 100 bytes, min(3000, 1000) lets the whole image wait and leaves
  // 8000 as scratch.
  const int64_t waiting =
      inPlace ? std::max((window.y + 1) * rowBytes, std::min(bytes / 3, c.roi.height * rowBytes)) : 0;
  const auto held = inPlace ? WindowParts::InPlace{inBytes(c.dst), {c.buffer, waiting}} : WindowParts::InPlace{};
  const Scratch scratch{c.buffer + waiting, bytes - waiting};
  if (const auto medians = smallMedians<T>(c.mask)) {
    filterFew(c, window, scratch, held, medians);
    return Ok;
  }
  // Large windows need no copies of the border: parts differ only in what waits.
  WindowParts::Source src = c.source();
  // Has to come before the flag is set: the windows are made with the border that the caller asked
  // for, the parts with one that counts as present in memory.
  const Windows windows = windowsOver(src, window);
  src.border |= BorderInMem;
  for (WindowParts part(src, window, scratch, held); part; part.next())
    medianOfMany({windows.image, windows.x + part.x, windows.y + part.y}, part.in(c.dst, channels), part.size, c.mask,
                 part.scratch);
  return Ok;
}

// ---- without

template <class T>
StatusCode filter(Layout layout, Image<const T> src, Image<T> dst, RoiSizeL roi, RoiSizeL mask, PixelPoint anchor,
                  uint8_t* buffer) {
  constexpr bool is64f = sizeof(T) == 8;
  const int64_t pixel = layout.channels * int64_t(sizeof(T));
  const bool inside = anchor.x >= 0 && anchor.x < mask.width && anchor.y >= 0 && anchor.y < mask.height;
  // Floats need no buffer for basic masks or a single pixel, so null passes there. Doubles need
  // one for every mask.
  const bool needsBuffer = !isBasic(mask) && mask.width * mask.height > 1;
  if (StatusCode error = firstError(pointers(src.first, dst.first), is64f ? pointers(buffer) : Ok, size(roi),
                                    steps(src.step, dst.step), isOdd(mask), inside ? Ok : ErrAnchor,
                                    is64f ? Ok : rowsFit(src.step, (roi.width + mask.width - 1) * pixel),
                                    needsBuffer ? pointers(buffer) : Ok))
    return error;
  src = inWholeElements(src), dst = inWholeElements(dst);
  // Moves from the anchor's pixel to the first one of its window: anchor (1, 1) with 3 channels
  // goes one row up and 3 elements left.
  const Image<const T> windows{src.row(-anchor.y) - anchor.x * layout.channels, src.step};
  // The same factors as in the exported size functions. A 13 x 13 mask of doubles counts on 169 *
  // 136 = 22984 bytes, 200 fewer than reported.
  const int64_t bytes = mask.width * mask.height * (is64f ? 136 : 4);
  if (const auto medians = smallMedians<T>(mask)) {
    medians(windows, dst, roi, layout);
  } else {
    // Everything the windows cover, 112 x 62 for a 100 x 50 image and a 13 x 13 mask. No window
    // leaves it, so the kind of border named below has no effect.
    const RoiSizeL covered{roi.width + mask.width - 1, roi.height + mask.height - 1};
    medianOfMany({{BorderReplicate, layout, sizeof(T), inBytes(windows), covered}, 0, 0}, dst, roi, mask,
                 {buffer, bytes});
  }
  return Ok;
}

StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int channels, int* bufferSize, int64_t each, int64_t more) {
  if (StatusCode error = firstError(pointers(bufferSize), size(roi), isOdd(mask), channelCount(channels))) return error;
  // The area is tested before it is multiplied, so the product with `each` can't overflow.
  return report(mask.width * mask.height > highest<int32_t> ? highest<int64_t> : mask.width * mask.height * each + more,
                bufferSize);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiFilterMedianBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, int* size) {
  return bufferSize(wide(roi), wide(maskSize), dataType, channels, size);
}
StatusCode olmiFilterMedianGetBufferSize_32f(RoiSize roi, RoiSize maskSize, int channels, int* size) {
  return bufferSize(wide(roi), wide(maskSize), channels, size, 4, 0);
}
StatusCode olmiFilterMedianGetBufferSize_64f(RoiSize roi, RoiSize maskSize, int channels, int* size) {
  return bufferSize(wide(roi), wide(maskSize), channels, size, 136, 200);
}

// The braces fill a FilterCall by position, so their order must follow its fields.
#define EXPORT_BORDER(L, type, T)                                                                                \
  StatusCode olmiFilterMedianBorder_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                    RoiSize maskSize, uint32_t border,                           \
                                                    ValueArgument<T, L.channels> borderValue, uint8_t* buffer) { \
    return filter<T>(                                                                                            \
        {L, {src, srcStep}, {dst, dstStep}, wide(roi), wide(maskSize), border, arrayOf(borderValue), buffer});   \
  }
#define EXPORT_ANCHORED(L, type, T)                                                                        \
  StatusCode olmiFilterMedian_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                              RoiSize maskSize, PixelPoint anchor, uint8_t* buffer) {      \
    return filter<T>(L, {src, srcStep}, {dst, dstStep}, wide(roi), wide(maskSize), anchor, buffer);        \
  }

EXPORT_LAYOUTS(EXPORT_BORDER, 8u, uint8_t)
EXPORT_LAYOUTS(EXPORT_BORDER, 16u, uint16_t)
EXPORT_LAYOUTS(EXPORT_BORDER, 16s, int16_t)
EXPORT_BORDER(C1, 32f, float)
EXPORT_ANCHORED(C3, 32f, float)
EXPORT_ANCHORED(C4, 32f, float)
EXPORT_ANCHORED(C1, 64f, double)

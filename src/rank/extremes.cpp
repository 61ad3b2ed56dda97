// The smallest or the largest value of every neighbourhood.
#include <olmi/rank.h>

#include "core/control.h"
#include "core/covered.h"
#include "core/exports.h"
#include "core/slide.h"
#include "core/stream.h"

namespace olmi {
namespace {

// The later one of equal values stays, as of zeros of both signs. A NaN goes when a value comes after it.
struct Max {
  template <class V>
  V operator()(V earlier, V later) const {
    return earlier > later ? earlier : later;
  }
};
struct Min {
  template <class V>
  V operator()(V earlier, V later) const {
    return earlier < later ? earlier : later;
  }
};

template <class V>
Lanes notNumbers(V v) {
  if constexpr (std::is_floating_point_v<Element<V>>) return lanesOf(v != v);
  return 0;
}

// Small squares, in a function of their own: others would take registers from it. Returns whether there was a NaN.
template <int side, class Op, class T>
[[gnu::noinline]] bool extremesOfFew(Image<const T> windows, Image<T> dst, RoiSizeL size, Layout layout) {
  const Lanes written = storedLanes(layout);
  Lanes found = 0;
  const auto fold = [](const auto& at) {
    auto v = at(0);
#pragma unroll
    for (int i = 1; i < side; i++) v = Op()(v, at(i));
    return v;
  };
  slide<side, 64 / sizeof(T)>(
      windows, size.width * layout.channels, size.height, layout.channels,
      [&](const auto& at) {
        return fold([&](int j) {
          const auto v = at(j);
          found |= notNumbers(v);
          return v;
        });
      },
      [&](int64_t y, int64_t x, Lanes lanes, const auto& rows) { put(dst.row(y) + x, fold(rows), lanes & written); });
  return found != 0;
}

// Some columns of a region, n samples wide. Extremes along the rows wait in a ring, where those down the columns are
// taken from. Rows that are alike outside the image come once: to repeat a value changes no extreme.
template <class Op, class T>
struct Strip {
  static constexpr int N = 64 / sizeof(T), together = 8, fewRows = 24;
  static constexpr Op op{};

  CoveredPixels<T> pixels;
  Image<T> dst;
  int64_t n, height;
  RoiSizeL mask;
  Lanes written;
  Image<T> ring, spare;  // the spare rows hold the neighbours, too
  int64_t spareRows;
  int channels = pixels.distance();
  int64_t known = 0, ready = 0;  // rows that have come into the ring, and those that can be read
  Image<const T> source{};       // the next of these
  Image<T> made{};               // room for what comes of them
  bool hasNaN = false;

  // The ring holds what several windows cover, up to `together`. One row more is free for tall windows.
  static int64_t ringRows(int64_t maskHeight) { return maskHeight + std::min<int64_t>(maskHeight, together); }
  int64_t slots = ringRows(std::min(mask.height, pixels.rows.n)) - 1;
  T* inRing(int64_t y) const { return ring.row(y % slots); }

  void join(const T* earlier, const T* later, T* to, Lanes written = allLanes) const {
    forRuns<N>(n, [&](int64_t i, Lanes lanes, auto read) {
      put(to + i, op(read(earlier + i), read(later + i)), lanes & written);
    });
  }

  // The extremes along the rows up to `end` come into the ring: first those of 4, 16, 64 ... neighbours, at last of up
  // to four such runs, of which the last two overlap. Each step takes several rows: what has just been written is slow
  // to read from other addresses.
  void bringRows(int64_t end) {
    end = std::min(end, pixels.rows.n);
    while (known < end) {
      if (known == ready) {
        ready = std::min(known + spareRows, pixels.rows.n);
        source = pixels.from(known, ready - known, inBytes(spare)), made = spare;
      }
      const int64_t rows = std::min<int64_t>(together, std::min(end, ready) - known);
      const bool copied = source.first == made.first;
      if (!copied && source.step * height > 4 * MiB)  // the machine doesn't foresee the next rows
        for (int64_t r = 0; r < rows; r++) prefetch(source.row(rows + r), n);
      alongRows(source, made, rows);
      known += rows, source.first = source.row(rows);
      if (copied) made.first = made.row(rows);
    }
  }
  void alongRows(Image<const T> from, Image<T> made, int64_t rows) {
    int64_t count = n + (mask.width - 1) * channels, length = 1;
    if constexpr (std::is_floating_point_v<T>) {
      Lanes found = 0;
      for (int64_t r = 0; r < rows; r++)
        forRuns<N>(count, [&](int64_t i, Lanes, auto read) { found |= notNumbers(read(from.row(r) + i)); });
      hasNaN |= (found & written) != 0;
    }
    const auto joinRuns = [&](auto runs, int64_t last, const auto& to) {
      for (int64_t r = 0; r < rows; r++) {
        const T* run[runs];
        for (int64_t j = 0; j < runs; j++)
          run[j] = (length > 1 ? made.row(r) : from.row(r)) + std::min(j * length, last) * channels;
        T* const row = to(r);
        forRuns<N>(count, [&](int64_t i, Lanes lanes, auto read) {
          auto v = read(run[0] + i);
#pragma unroll
          for (int j = 1; j < runs; j++) v = op(v, read(run[j] + i));
          put(row + i, v, lanes);
        });
      }
    };
    for (; 4 * length < mask.width; length *= 4) {
      count -= 3 * length * channels;
      joinRuns(std::integral_constant<int, 4>(), 3 * length, [&](int64_t r) { return made.row(r); });
    }
    count = n;
    withOneOf<1, 2, 3, 4>((mask.width + length - 1) / length, [&](auto runs) {
      joinRuns(runs, mask.width - length, [&](int64_t r) { return inRing(known + r); });
    });
  }

  // Low windows, G rows of them at a time, which have most of their rows in common.
  template <int G = together>
  void byGroups() {
    if constexpr (G > 1)
      if (mask.height < G) return byGroups<G / 2>();
    for (int64_t y = 0; y < height; y += G) {
      const int64_t present = std::min<int64_t>(G, height - y), rows = present + mask.height - 1;
      const int64_t first = pixels.rows.start + y;
      bringRows(first + rows);
      const T* row[fewRows + G];
      for (int64_t j = 0; j < rows; j++) row[j] = inRing(std::clamp<int64_t>(first + j, 0, pixels.rows.n - 1));
      downColumns<G>(row, {dst.row(y), dst.step}, present);
    }
  }
  template <int G>
  void downColumns(const T* const* rows, Image<T> to, int64_t present) const {
    const int64_t last = mask.height - 1;  // the last row that all windows have
    forRuns<N>(n, [&, written = written](int64_t i, Lanes lanes, auto read) {
      const auto at = [&](int64_t j) { return read(rows[j] + i); };
      Vec<T, N> upper[G], lower = 0, v = at(last);  // a window's rows up to the last common one, and those below
      for (int64_t j = last - 1; j >= G - 1; j--) v = op(at(j), v);
      upper[G - 1] = v;
#pragma unroll
      for (int q = G - 2; q >= 0; q--) upper[q] = op(at(q), upper[q + 1]);
      put(to.first + i, upper[0], lanes & written);
#pragma unroll
      for (int q = 1; q < G && q < present; q++) {
        lower = q > 1 ? op(lower, at(last + q)) : at(last + q);
        put(to.row(q) + i, op(upper[q], lower), lanes & written);
      }
    });
  }

  // Tall windows in blocks, at the same cost for any height: a window is the end of one block and the beginning of the
  // next. When a block begins, each row of the window takes in all below it.
  void byBlocks() {
    T *const beginning = ring.row(slots), *later = nullptr;
    int64_t block = 0;
    for (int64_t y = 0, end = 0; y < height; y++) {
      const auto window = pixels.rows.covered(y, mask.height);
      const int64_t last = window.end - 1;
      if (last >= known) bringRows(last + together);
      if (window.begin >= block) {
        for (int64_t i = last - 1; i >= window.begin; i--) join(inRing(i), inRing(i + 1), inRing(i));
        block = window.end, later = inRing(last);
      } else if (last == block) {
        later = inRing(last);
      } else if (last == end) {
        join(later, inRing(last), beginning);
        later = beginning;
      }
      end = window.end;
      join(inRing(window.begin), later, dst.row(y), written);
    }
  }

  void filter() { mask.height > fewRows ? byBlocks() : byGroups(); }

  // For windows with NaNs, whose results depend on the order: along each row, then down the column.
  void filterInOrder() const {
    const auto fold = [&](int64_t count, T* to, Lanes written, const auto& first) {
      forRuns<N>(n, [&](int64_t i, Lanes lanes, auto read) {
        auto v = read(first(0) + i);
        for (int64_t j = 1; j < count; j++) v = op(v, read(first(j) + i));
        put(to + i, v, lanes & written);
      });
    };
    for (int64_t y = 0, next = 0; y < height; y++) {
      const auto window = pixels.rows.covered(y, mask.height);
      for (; next < window.end; next++) {
        const T* const row = pixels.row(next, spare.first);
        fold(mask.width, inRing(next), allLanes, [&](int64_t j) { return row + j * channels; });
      }
      const int64_t slot = window.begin % slots;
      fold(window.end - window.begin, dst.row(y), written,
           [&](int64_t j) { return ring.row(slot + j - (slot + j < slots ? 0 : slots)); });
    }
  }
};

// A region of any size, in strips that fit the memory. With NaNs in it, `inOrder` saves a first try.
template <class Op, class T>
void extremes(const Windows& windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Scratch scratch,
              bool inOrder = false) {
  using S = Strip<Op, T>;
  constexpr int64_t line = 64;
  const Layout layout = windows.image.layout;
  const int64_t pixel = layout.channels * int64_t(sizeof(T));
  const bool repeats = windows.image.kind != BorderMirror;
  const int64_t rows = S::ringRows(repeats ? std::min(mask.height, windows.image.size.height + 2) : mask.height);
  const int64_t neighbours = (mask.width - 1) * pixel;
  int64_t spareRows = std::clamp<int64_t>(scratch.bytes / 4 / (neighbours + line), 1, S::together);
  int64_t step = std::min((scratch.bytes - spareRows * neighbours) / (rows + spareRows),
                          (size.width * pixel + line - 1) / line * line);
  if (step > line) step -= step % line;
  spareRows = std::max<int64_t>(1, std::min<int64_t>(scratch.bytes - rows * step, 16 * 1024) / (step + neighbours));
  for (int64_t x = 0, width = step / pixel; x < size.width; x += width) {
    const RoiSizeL part{std::min(width, size.width - x), size.height};
    CoveredPixels<T> pixels(windows, 0, x, 0, part, mask);
    pixels.columns = {windows.x + x, part.width + mask.width - 1};
    if (!repeats) pixels.rows = {windows.y, part.height + mask.height - 1};
    S strip{pixels,
            {dst.first + x * layout.channels, dst.step},
            part.width * layout.channels,
            part.height,
            mask,
            storedLanes(layout),
            {reinterpret_cast<T*>(scratch.first), step},
            {reinterpret_cast<T*>(scratch.first + rows * step), step + neighbours},
            spareRows};
    if (!inOrder) strip.filter();
    if (inOrder || strip.hasNaN) strip.filterInOrder();
  }
}

template <class Op, class T>
void extremesOfSquare(Image<const T> windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Layout layout,
                      Scratch scratch) {
  const bool hasNaN = mask.width == 3 ? extremesOfFew<3, Op>(windows, dst, size, layout)
                                      : extremesOfFew<5, Op>(windows, dst, size, layout);
  const RoiSizeL covered{size.width + mask.width - 1, size.height + mask.height - 1};
  if (hasNaN)
    extremes<Op>({{BorderReplicate, layout, sizeof(T), inBytes(windows), covered}, 0, 0}, dst, size, mask, scratch,
                 true);
}

int64_t bufferBytes(RoiSizeL roi, RoiSizeL mask, int dataType, int channels) {
  const auto [w, h] = roi;
  const auto [mw, mh] = mask;
  if (double(w + mw) * double(h + mh) > 0x1p62) return highest<int64_t>;
  const int64_t pixel = channels * elementBytes(dataType);
  const Window window = centred(mask);
  const int64_t columns = mw == 1 ? 0 : (h + mh - 1) * (mw - 1 + window.right());
  const int64_t rows = mh == 1 ? 0 : (w + mw - 1) * (mh - 1 + window.below());
  const int64_t copied = mw < w && mh < h ? std::max(columns, rows) : (w + mw - 1) * (h + mh - 1);
  if (copied > highest<int32_t>) return copied;  // more than a size can say
  return roundUp(pixel * copied, 32) + roundUp(pixel * mw, 32) + mh * roundUp(pixel * w, 32) +
         (dataType == DataType32f ? 96 : 32);
}

StatusCode bufferSize(RoiSizeL roi, RoiSizeL mask, int dataType, int channels, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), size(roi), size(mask) ? ErrMaskSize : Ok,
                                    channelCount(channels), commonTypes(dataType)))
    return error;
  return report(bufferBytes(roi, mask, dataType, channels), bufferSize);
}

template <class Op, class T>
StatusCode filter(const FilterCall<T>& c) {
  const bool needsValue = (c.border & 15) == BorderConst && c.layout.channels > 1;
  if (StatusCode error = firstError(
          pointers(c.src.first, c.dst.first, c.buffer), size(c.roi), size(c.mask) ? ErrMaskSize : Ok,
          borders(c.border, BorderReplicate, BorderMirror, BorderConst), needsValue ? pointers(c.value) : Ok))
    return error;
  const NoTraps<T> noTraps;  // alpha is compared, too
  const WindowParts::Source src = c.source();
  const int64_t bytes =
      heldBytes(c.roi, c.mask, [&](RoiSizeL roi) { return bufferBytes(roi, c.mask, typeOf<T>, c.layout.channels); });
  LocalScratch local;
  const Scratch scratch = larger({c.buffer, bytes}, local);
  if (c.mask.width == c.mask.height && (c.mask.width == 3 || c.mask.width == 5))
    for (WindowParts part(src, centred(c.mask), scratch); part; part.next())
      extremesOfSquare<Op>(part.windows<T>(), part.in(c.dst, c.layout.channels), part.size, c.mask, c.layout,
                           part.scratch);
  else
    extremes<Op>(windowsOver(src, centred(c.mask)), c.dst, c.roi, c.mask, aligned(scratch));
  return Ok;
}

template <class Op>
StatusCode filter3x3(Image<const double> src, Image<double> dst, RoiSizeL roi) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), steps(src.step, dst.step), size(roi),
                                    rowsFit(src.step, (roi.width + 2) * 8, ErrStepTooSmall),
                                    rowsFit(dst.step, roi.width * 8, ErrStepTooSmall)))
    return error;
  src = inWholeElements(src), dst = inWholeElements(dst);
  LocalScratch scratch;
  extremesOfSquare<Op>(Image{src.row(-1) - 1, src.step}, dst, roi, {3, 3}, C1, scratch);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiDilate3x3_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi) {
  return filter3x3<Max>({src, srcStep}, {dst, dstStep}, wide(roi));
}
StatusCode olmiErode3x3_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi) {
  return filter3x3<Min>({src, srcStep}, {dst, dstStep}, wide(roi));
}

#define EXPORT_FORM(L, Op, type, T)                                                                              \
  StatusCode olmiFilter##Op##Border_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi, \
                                                    RoiSize maskSize, uint32_t border,                           \
                                                    ValueArgument<T, L.channels> borderValue, uint8_t* buffer) { \
    return filter<Op, T>(                                                                                        \
        {L, {src, srcStep}, {dst, dstStep}, wide(roi), wide(maskSize), border, arrayOf(borderValue), buffer});   \
  }
#define EXPORT_FILTER(Op)                                                                                   \
  StatusCode olmiFilter##Op##BorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels, \
                                                 int* size) {                                               \
    return bufferSize(wide(roi), wide(maskSize), dataType, channels, size);                                 \
  }                                                                                                         \
  EXPORT_LAYOUTS(EXPORT_FORM, Op, 8u, uint8_t)                                                              \
  EXPORT_LAYOUTS(EXPORT_FORM, Op, 16u, uint16_t)                                                            \
  EXPORT_LAYOUTS(EXPORT_FORM, Op, 16s, int16_t)                                                             \
  EXPORT_LAYOUTS(EXPORT_FORM, Op, 32f, float)

EXPORT_FILTER(Max)
EXPORT_FILTER(Min)

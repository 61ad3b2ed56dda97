// Means over rectangles.
#include <olmi/filter.h>

#include <cstring>

#include "core/control.h"
#include "core/covered.h"
#include "core/exports.h"
#include "core/math.h"
#include "core/round.h"
#include "core/slide.h"
#include "core/stream.h"
#include "core/sums.h"

namespace olmi {
namespace {

// The bytes that the filter uses: for some rows that wait in place, columns of sums, copies.
int64_t usedBytes(RoiSizeL roi, RoiSizeL mask, int channels) {
  const int64_t copied = copiedPixels(roi, mask);
  if (copied > highest<int32_t>) return copied;  // more than a size can say
  return 5 * (roundUp(4 * channels * copied) + 64) + mask.height * roundUp(4 * channels * roi.width) +
         roundUp(4 * channels * mask.width) + 64;
}

// The bytes that a work buffer is reported to need.
int64_t bufferBytes(RoiSizeL roi, RoiSizeL mask, int dataType, int channels) {
  const auto [w, h] = roi;
  const auto [mw, mh] = mask;
  const int64_t ay = (mh - 1) / 2, used = usedBytes(roi, mask, channels);
  if (used > highest<int32_t>) return used;
  const int64_t whole = (w + mw - 1) * (h + mh - 1);

  const int element = elementBytes(dataType);
  const int64_t frame = 2 * (w + mw - 1) * (2 * mh - ay - 2) + 2 * (h + mh - 1) * (2 * mw - (mw - 1) / 2 - 2) +
                        (mh == 2 ? w + mw - 1 : 0) + (mw == 2 ? h + mh - 1 : 0);
  const int64_t sums = channels > 1         ? 16 * (w + mw + 3)
                       : element != 2       ? 4 * (w + mw + 3)
                       : mw == 3 && mh == 3 ? (8 * w + 62) / 64 * 64 + 64
                       : mw == 5 && mh == 5 ? (16 * w + 124) / 128 * 128 + 64
                                            : 8 * (w + mw) + 152;
  const bool small = w - mw + 1 <= mw || h - mh + 1 <= mh, byRows = element == 4 && channels == 1 && !small;
  int64_t held = (ay + 1) * roundUp(channels * element * w, 32) + 64;
  if (small) held = std::max(held, whole * channels * element);
  if (byRows) held = roundUp(w, 8) * mh * 4 + 64;
  return std::max(used, 4 * channels * frame + sums + held + (byRows ? 0 : 8 * (ay + 1)));
}

// ---- integers

// Makes a mean of an exact sum, in single precision.
template <class T>
struct Mean {
  float scale;
  int64_t area;
  bool halfUp;

  Mean(int channels, int64_t area, float scale) : scale(scale), area(area), halfUp(sizeof(T) == 2 && channels == 4) {}

  template <class V>
  auto operator()(V sum) const {
    if (!halfUp) return saturate<T>(asSetInt32(to<float>(sum) * scale));
    // Sums of samples from 0 up; ties go up for negative means, too.
    constexpr int zero = -int(lowest<T>);
    const auto mean = fma(to<float>(sum + Element<V>(zero * area)), scale, 0.5f);
    return to<T>(to<int32_t>(mean) - zero);
  }
};

// 3 x 3 and 5 x 5: all sums are made afresh.
template <int size, class T>
void meanOfFew(const FilterCall<T>& c, int64_t waiting) {
  const WindowParts::Source src = c.source();
  using W = std::conditional_t<sizeof(T) == 1, int16_t, std::conditional_t<sizeof(T) == 2, int32_t, float>>;
  const auto sum = [](const auto& at) {
    const auto three = at(0) + at(1) + at(2);
    if constexpr (size == 5) return three + (at(3) + at(4));
    return three;
  };
  const auto row = [=](const auto& at) { return sum([&](int j) { return to<W>(at(j)); }); };
  const auto filter = [&](const auto& mean) {
    filterSmall<size, sizeof(T) == 1 ? 32 : 16, T>(src, centred(c.mask), c.dst, c.buffer, waiting, row,
                                                   [=](const auto& rows) { return mean(sum(rows)); });
  };
  constexpr float scale = 1.0f / (size * size);  // whatever the processor's rounding
  if constexpr (std::is_same_v<T, float>) {
    filter([](auto sum) { return sum * scale; });
  } else {
    if constexpr (sizeof(T) == 1 && size == 3)
      if (c.layout.channels == 1)  // a ninth, exactly, for sums of bytes
        return filter(
            [](auto sum) { return to<T>(multiplyHigh(bits<uint16_t>(sum + 4), decltype(bits<uint16_t>(sum))(7282))); });
    filter([channels = c.layout.channels](auto sum) { return Mean<T>(channels, size * size, scale)(sum); });
  }
}

// Any size: sums of columns slide down, sums of these along the row. `lines` has room for some columns at the least.
template <int channels, class Sum, class T>
void meanOfIntegers(Image<const T> windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, bool keepsAlpha,
                    Scratch lines) {
  constexpr int N = 32;
  const int64_t area = mask.width * mask.height;
  const Mean<T> mean(channels, area, 1.0f / float(area));
  Sum* const columns = reinterpret_cast<Sum*>(lines.first);
  const int64_t room = std::max<int64_t>(lines.bytes / int64_t(sizeof(Sum)) / channels - mask.width - N, 1);
  for (int64_t left = 0; left < size.width; left += room) {
    const int64_t n = std::min(room, size.width - left) * channels, all = n + (mask.width - 1) * channels;
    const auto row = [&](int64_t y) { return windows.row(y) + left * channels; };
    const auto samples = [&](const T* p, int64_t x) { return to<int32_t>(get<N>(p + x, lanesLeft<N>(all - x))); };
    for (int64_t x = 0; x < all; x += N) {
      Vec<Sum, N> sum = 0;
      for (int64_t i = 0; i < mask.height; i++) sum += to<Sum>(samples(row(i), x));
      store(columns + x, sum);
    }
    for (int64_t y = 0;; y++) {
      T* const to = dst.row(y) + left * channels;
      slidingSums<channels, Sum>(columns, n, mask.width, [&](int64_t x, auto sums, Lanes lanes) {
        put(to + x, mean(sums), keepsAlpha ? lanes & colourLanes : lanes);
      });
      if (y == size.height - 1) break;
      for (int64_t x = 0; x < all; x += N)
        store(columns + x, load<N>(columns + x) + olmi::to<Sum>(samples(row(y + mask.height), x) - samples(row(y), x)));
    }
  }
}

// ---- reals

// The sums of neighbours in the rows that a strip of windows covers, one row at a time.
template <class T>
class RowSums {
 public:
  static constexpr int N = 128 / sizeof(T), most = 30 * N;  // samples in a strip: whole pixels and registers
  alignas(64) T sums[most + N];

  RowSums(const Windows& windows, int64_t left, RoiSizeL strip, RoiSizeL mask)
      : width_(mask.width),
        left_(windows.x + left),
        strip_(strip.width),
        pixels_(windows, 0, left, 0, strip, mask),
        together_(room / ((strip_ + width_ - 1) * pixels_.distance())) {
    pixels_.columns = {left_, strip_ + width_ - 1};
    if (windows.image.kind == BorderMirror) pixels_.rows = {windows.y, strip.height + mask.height - 1};
  }

  // Puts those of row y into `sums`. Rows beyond an edge that are alike take their time once.
  void add(int64_t y) {
    y = std::clamp<int64_t>(pixels_.rows.start + y, 0, pixels_.rows.n - 1);
    if (y == added_) return;
    added_ = y;
    const int distance = pixels_.distance();
    const int64_t n = strip_ * distance;
    // The image's next row, even where this one is a copy.
    const T* const next =
        reinterpret_cast<const T*>(pixels_.image.image.row(pixels_.rows.first + y + 1)) + left_ * distance;
    for (int64_t j = 0; j < width_; j += piece) {
      const int64_t width = std::min<int64_t>(piece, width_ - j);
      neighbourSums(find(y, j, width), samples_, j ? part_ : sums, n, width, distance, next + j * distance);
      if (j == 0) continue;
      for (int64_t x = 0; x < n; x += N) store(sums + x, load<N>(sums + x) + load<N>(part_ + x));
    }
  }

 private:
  static constexpr int piece = 128, room = most + piece * 4 + N;  // neighbours added at once

  // What `width` neighbours cover in row y, from column j on. Rows that need a copy are copied together, as many as
  // there is room for; a longer one is copied piece by piece.
  const T* find(int64_t y, int64_t j, int64_t width) {
    if (together_ == 0) {
      pixels_.columns = {left_ + j, strip_ + width - 1};
      return pixels_.row(y, copy_);
    }
    if (y < first_ || y >= first_ + together_) {
      first_ = y / together_ * together_;
      found_ = pixels_.from(first_, std::min(together_, pixels_.rows.n - first_),
                            {reinterpret_cast<uint8_t*>(copy_), pixels_.rowBytes()});
    }
    return found_.row(y - first_) + j * pixels_.distance();
  }

  const int64_t width_, left_, strip_;
  CoveredPixels<T> pixels_;
  const int64_t together_;
  int64_t added_ = -1, first_ = -together_;
  Image<const T> found_{};
  alignas(64) T copy_[room], samples_[room], part_[most + N];
};

// Sums are made by additions alone: a value leaves no trace in windows that don't hold it. Rows are taken in blocks of
// the mask's height, counted from the region's first; a window is the end of one block and the beginning of the next.
// Until its mean is made, for each row wait the sums of neighbours in its source row, then, from the beginning of its
// block on, these sums of all rows from there to the block's end. Where a ring has no room for them, they wait in the
// destination. With a mask 3 rows high, and r0, r1 ... for the sums of neighbours in the source rows:
//
//   row 0   r0 + (r1 + r2)   begins a block; r1 + r2 and r2 are made on the way, and wait
//   row 1   (r1 + r2) + r3
//   row 2   r2 + (r3 + r4)   r3 and r4 wait for the next block
//   row 3   r3 + (r4 + r5)   begins it
template <class T>
void meanOfReals(const Windows& windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, bool keepsAlpha, int64_t firstRow,
                 T scale) {
  constexpr int N = RowSums<T>::N, most = RowSums<T>::most, room = 32 * KiB / sizeof(T);
  alignas(64) T totals[most + N], below[most + N], ring[room];
  const int channels = windows.image.layout.channels;
  const Lanes written = keepsAlpha ? colourLanes : allLanes;
  const int64_t pitch = std::min<int64_t>(roundUp(size.width * channels, N), most);
  const bool inRing = mask.height * pitch <= room;
  for (int64_t left = 0; left < size.width; left += most / channels) {
    const int64_t width = std::min<int64_t>(most / channels, size.width - left), n = width * channels;
    RowSums<T> rows(windows, left, {width, size.height}, mask);
    const auto result = [&](int64_t y) { return Image<T>{dst.row(y) + left * channels, dst.step}; };
    // Where the sums of row y wait, which has this place in its block. Nobody needs those of rows below the region.
    const auto waiting = [&](int64_t y, int64_t place) {
      return inRing ? Image<T>{ring + place * pitch, 0} : y < size.height ? result(y) : Image<T>{below, 0};
    };
    // Writes value(read, x) to a row. The next one is fetched ahead: the processor doesn't foresee it.
    const auto make = [&](Image<T> row, const T* from, const auto& value) {
      forRuns<N>(n, [&](int64_t x, Lanes lanes, auto read) {
        prefetch<N>(row.row(1) + x);
        put(row.first + x, value(read(from + x), x), lanes & written);
      });
    };
    const auto total = [&](auto v, int64_t x, bool first) {
      if (!first) v += load<N>(totals + x);
      store(totals + x, v);
      return v;
    };
    int64_t summed = 0;  // rows whose neighbours are added up
    for (int64_t y = 0; y < size.height; y++) {
      const int64_t place = (firstRow + y) % mask.height, end = y + mask.height - place;
      if (place == 0 || y == 0) {
        for (int64_t i = end - 1; i >= y; i--) {
          const bool held = i < (inRing ? summed : std::min(summed, size.height));
          if (!held) rows.add(i);
          const Image<T> row = waiting(i, place + i - y);
          make(row, held ? row.first : rows.sums, [&](auto sum, int64_t x) { return total(sum, x, i == end - 1); });
        }
        summed = end;
      }
      for (; summed < end + place; summed++) {
        rows.add(summed);
        make(waiting(summed, summed - end), rows.sums, [&](auto sum, int64_t x) {
          total(sum, x, summed == end);
          return sum;
        });
      }
      make(result(y), waiting(y, place).first, [&](auto sum, int64_t x) {
        if (place) sum += load<N>(totals + x);
        return (sum + T(0)) * scale;  // never a negative zero
      });
    }
  }
}

// Windows that all lie in memory, from the first one's first pixel on.
template <class T>
Windows inMemory(Image<const T> windows, RoiSizeL size, RoiSizeL mask, int channels) {
  const RoiSizeL covered{size.width + mask.width - 1, size.height + mask.height - 1};
  return {{BorderReplicate, {channels}, sizeof(T), inBytes(windows), covered}, 0, 0};
}

// ---- whole calls

template <class T>
void filter(const FilterCall<T>& c) {
  const int channels = c.layout.channels;
  const Window window = centred(c.mask);
  const int64_t bytes = heldBytes(c.roi, c.mask, [&](RoiSizeL roi) { return usedBytes(roi, c.mask, channels); });
  const int64_t rowBytes = c.roi.width * channels * int64_t(sizeof(T));
  const bool inPlace = static_cast<const void*>(c.src.first) == c.dst.first;
  const int64_t waiting =
      inPlace ? std::max((std::max(window.y, window.below()) + 1) * rowBytes, bytes / 3 / 64 * 64) : 0;
  const bool isSmall = c.mask.width == c.mask.height && (c.mask.width == 3 || c.mask.width == 5 || c.mask.width == 7);
  // These means of bytes are the nearest integers however the processor is set.
  const ControlScope nearest(0, sizeof(T) == 1 && channels == 1 && isSmall ? roundingField : 0);
  const NoTraps<T> noTraps;  // whole registers are added, and alpha
  if (c.mask.width == 3 && c.mask.height == 3) return meanOfFew<3>(c, waiting);
  if (c.mask.width == 5 && c.mask.height == 5) return meanOfFew<5>(c, waiting);

  const WindowParts::Source src = c.source();
  const float scale = 1.0f / float(c.mask.width * c.mask.height);
  if constexpr (std::is_same_v<T, float>)
    if (!inPlace) return meanOfReals(windowsOver(src, window), c.dst, c.roi, c.mask, c.layout.keepsAlpha, 0, scale);
  const auto held = inPlace ? WindowParts::InPlace{inBytes(c.dst), {c.buffer, waiting}} : WindowParts::InPlace{};
  const bool keepsAlpha = c.layout.keepsAlpha && !inPlace;
  for (WindowParts part(src, window, {c.buffer + waiting, bytes - waiting}, held); part; part.next()) {
    const Image<const T> windows = part.windows<T>();
    const Image<T> dst = part.in(c.dst, channels);
    if constexpr (std::is_same_v<T, float>) {
      meanOfReals(inMemory(windows, part.size, c.mask, channels), dst, part.size, c.mask, keepsAlpha, part.y, scale);
    } else {
      const auto withSum = [&]<class Sum>(Sum) {
        withOneOf<1, 3, 4>(channels, [&]<int n>(std::integral_constant<int, n>) {
          meanOfIntegers<n, Sum>(windows, dst, part.size, c.mask, keepsAlpha, part.scratch);
        });
      };
      const int64_t area = c.mask.width * c.mask.height, most = sizeof(T) == 1 ? 255 : 65535;
      area <= highest<int32_t> / most ? withSum(int32_t()) : withSum(int64_t());
    }
  }
}

enum Order { BorderFirst, BorderLast, AnyBorder };

template <Order order, class T>
StatusCode box(FilterCall<T> c) {
  const StatusCode masks = c.mask.width > 0 && c.mask.height > 0 ? Ok : ErrMaskSize;
  const StatusCode border = order == AnyBorder ? Ok : borders(c.border, BorderReplicate, BorderMirror, BorderConst);
  const bool isConst = (c.border & 15) == BorderConst;
  if (StatusCode error =
          firstError(order == BorderFirst ? border : Ok, pointers(c.src.first, c.dst.first, c.buffer),
                     steps(c.src.step, c.dst.step), size(c.roi), masks, border, isConst ? pointers(c.value) : Ok))
    return error;
  if (order == AnyBorder) {
    if (c.mask.width == 1 && c.mask.height == 1) {
      // In place, rows may move up by less than their length.
      for (int64_t y = 0; y < c.roi.height; y++)
        std::memmove(c.dst.row(y), c.src.row(y), size_t(c.roi.width) * c.layout.channels * sizeof(T));
      return Ok;
    }
    // Three bits say the kind, and what isn't known is constant.
    const uint32_t kind = c.border & 7, sides = c.border & BorderInMem;
    c.border = sides | (kind == BorderReplicate || kind == BorderMirror ? kind : uint32_t(BorderConst));
    if (sides != BorderInMem && (c.border & 15) == BorderConst && !c.value) return ErrNullPointer;
  } else if (static_cast<const void*>(c.src.first) == c.dst.first) {
    c.src.step = c.dst.step;
  }
  filter(c);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiFilterBoxBorderGetBufferSize(RoiSize roi, RoiSize maskSize, int dataType, int channels,
                                            int* bufferSize) {
  const bool hasMask = maskSize.width > 0 && maskSize.height > 0;
  if (StatusCode error = firstError(pointers(bufferSize), size(wide(roi)), hasMask ? Ok : ErrMaskSize,
                                    commonTypes(dataType), channelCount(channels)))
    return error;
  const int64_t bytes = bufferBytes(wide(roi), wide(maskSize), dataType, channels);
  return bytes > highest<int32_t> ? ErrSizeOverflow : report(bytes, bufferSize);
}

StatusCode olmiFilterBox_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi,
                                 RoiSize maskSize, PixelPoint anchor) {
  const RoiSizeL region = wide(roi), mask = wide(maskSize);
  if (StatusCode error =
          firstError(pointers(src, dst), size(region), size(mask),
                     rowsFit(srcStep, (region.width + mask.width - 1) * 8), rowsFit(dstStep, region.width * 8)))
    return error;
  const ControlScope noTraps(maskAll);
  const Image<const double> from = inWholeElements(Image{src, srcStep});
  const Image<const double> windows{from.row(-int64_t(anchor.y)) - anchor.x, from.step};
  meanOfReals(inMemory(windows, region, mask, 1), inWholeElements(Image<double>{dst, dstStep}), region, mask, false, 0,
              1 / double(mask.width * mask.height));
  return Ok;
}

#define EXPORT_BOX(L, type, T, order)                                                                                  \
  StatusCode olmiFilterBoxBorder_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,          \
                                                 RoiSize maskSize, uint32_t border, const T* borderValue,              \
                                                 uint8_t* buffer) {                                                    \
    return box<order, T>({L, {src, srcStep}, {dst, dstStep}, wide(roi), wide(maskSize), border, borderValue, buffer}); \
  }

EXPORT_BOX(C1, 8u, uint8_t, BorderLast)
EXPORT_BOX(C3, 8u, uint8_t, BorderFirst)
EXPORT_BOX(C4, 8u, uint8_t, BorderFirst)
EXPORT_BOX(AC4, 8u, uint8_t, BorderLast)
EXPORT_C1_C3_C4(EXPORT_BOX, 16u, uint16_t, BorderFirst)
EXPORT_BOX(AC4, 16u, uint16_t, BorderLast)
EXPORT_LAYOUTS(EXPORT_BOX, 16s, int16_t, BorderFirst)
EXPORT_C1_C3_C4(EXPORT_BOX, 32f, float, AnyBorder)
EXPORT_BOX(AC4, 32f, float, BorderFirst)

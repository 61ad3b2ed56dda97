#include "rank/large_median.h"

#include "core/vec.h"

namespace olmi {
namespace {

// The caller's rows may stand at any address.
template <class T>
T read(const T* p) {
  T v;
  __builtin_memcpy(&v, p, sizeof v);
  return v;
}
template <class T>
void write(T* p, T v) {
  __builtin_memcpy(p, &v, sizeof v);
}

// ---- counting bytes

// atMost[v][i]: what a value v adds to the number of values up to i.
struct Additions {
  alignas(64) uint8_t atMost[16][16];
  constexpr Additions() : atMost() {
    for (int v = 0; v < 16; v++)
      for (int i = v; i < 16; i++) atMost[v][i] = 1;
  }
};
constexpr Additions additions;

// Counts of the bytes in each column of the windows' rows: of those whose high half is at most 0 to 15, and for each
// high half of those whose low half is at most 0 to 15.
template <class Count>
struct Columns {
  using V = Vec<Count, 16>;
  static constexpr int64_t bytesEach = 17 * 16 * sizeof(Count);

  int64_t n;
  Count* high;
  Count* low(int half) const { return high + (half + 1) * n * 16; }

  static V added(int half) { return to<Count>(load<16>(additions.atMost[half])); }
  static void add(Count* p, V change) { store(p, load<16>(p) + change); }

  void clear() const {
    for (int64_t i = 0; i < 17 * n; i++) store(high + i * 16, V(0));
  }
  void take(const uint8_t* row, int distance) const {
    for (int64_t x = 0; x < n; x++) {
      const int in = row[x * distance];
      add(high + x * 16, added(in >> 4));
      add(low(in >> 4) + x * 16, added(in & 15));
    }
  }
  void exchange(const uint8_t* leaving, const uint8_t* coming, int distance) const {
    for (int64_t x = 0; x < n; x++) {
      const int out = leaving[x * distance], in = coming[x * distance];
      add(high + x * 16, added(in >> 4) - added(out >> 4));
      add(low(in >> 4) + x * 16, added(in & 15));
      add(low(out >> 4) + x * 16, -added(out & 15));
    }
  }
};

// Calls found(x, value, more) for n windows that are `width` columns wide: `value` is the one with `rank` values before
// it, of which `more` are equal to it.
template <class Sum, class Count, class Found>
void findRanked(const Columns<Count>& columns, int64_t n, int64_t width, Sum rank, const Found& found) {
  using V = Vec<Sum, 16>;
  const auto at = [](const Count* counts, int64_t x) { return to<Sum>(load<16>(counts + x * 16)); };
  const auto notAbove = [](V counts, Sum rank) { return __builtin_popcountll(lanesOf(counts <= rank)); };
  // Counts of low halves are brought up to date only for the high half in use; the others wait with the window that
  // they belong to.
  V window = 0, now = 0, waiting[16];
  int64_t from = -width - 1, waitingFrom[16];
  for (int64_t& x : waitingFrom) x = from;
  alignas(64) Sum before[17] = {}, lowBefore[17] = {};  // counts from place 1 on
  int current = 0;
  for (int64_t x = 0; x < width - 1; x++) window += at(columns.high, x);
  for (int64_t x = 0; x < n; x++) {
    window += at(columns.high, x + width - 1);
    const int high = notAbove(window, rank);
    if (high != current) {
      waiting[current] = now, waitingFrom[current] = from;
      current = high, now = waiting[high], from = waitingFrom[high];
    }
    const Count* const counts = columns.low(high);
    if (from == x - 1) {
      now += at(counts, x + width - 1) - at(counts, x - 1);
    } else if (2 * (x - from) >= width) {
      now = 0;
      for (int64_t i = x; i < x + width; i++) now += at(counts, i);
    } else {
      for (int64_t i = from + 1; i <= x; i++) now += at(counts, i + width - 1) - at(counts, i - 1);
    }
    from = x;
    store(before + 1, window);
    const Sum rest = rank - before[high];
    const int low = notAbove(now, rest);
    store(lowBefore + 1, now);
    found(x, high * 16 + low, rest - lowBefore[low]);
    window -= at(columns.high, x);
  }
}

// Calls found(x, y, value, more) for a region of windows.
template <class Sum, class Count, class Found>
void findRanked(const Columns<Count>& columns, Image<const uint8_t> windows, int distance, RoiSizeL size, RoiSizeL mask,
                const Found& found) {
  columns.clear();
  for (int64_t y = 0; y < mask.height; y++) columns.take(windows.row(y), distance);
  for (int64_t y = 0; y < size.height; y++) {
    if (y > 0) columns.exchange(windows.row(y - 1), windows.row(y + mask.height - 1), distance);
    findRanked<Sum>(columns, size.width, mask.width, Sum(mask.width * mask.height / 2),
                    [&](int64_t x, int value, Sum more) { found(x, y, value, more); });
  }
}

// Calls f with types for the counts in a column and in a window: small ones, which serve most masks, or larger ones. If
// no count is large enough for the mask, f isn't called.
template <class F>
void withCounts(RoiSizeL mask, const F& f) {
  const int64_t pixels = mask.width * mask.height;
  if (mask.height <= highest<uint8_t> && pixels <= highest<uint16_t>)
    f(uint8_t(), uint16_t());
  else if (mask.height <= highest<uint16_t> && pixels <= highest<uint32_t>)
    f(uint16_t(), uint32_t());
}

// Medians of bytes, in strips. False if the scratch holds none.
bool byCounts(Image<const uint8_t> windows, Image<uint8_t> dst, RoiSizeL size, RoiSizeL mask, int distance,
              Scratch scratch) {
  bool done = false;
  withCounts(mask, [&]<class Count, class Sum>(Count, Sum) {
    const int64_t neighbours = mask.width - 1, most = std::max<int64_t>(480, 2 * neighbours);
    const int64_t width = std::min(most, scratch.bytes / Columns<Count>::bytesEach - neighbours);
    if (width <= 0) return;
    for (int64_t left = 0; left < size.width; left += width) {
      const int64_t n = std::min(width, size.width - left);
      const Columns<Count> columns{n + neighbours, reinterpret_cast<Count*>(scratch.first)};
      findRanked<Sum>(
          columns, {windows.first + left * distance, windows.step}, distance, {n, size.height}, mask,
          [&](int64_t x, int64_t y, int value, Sum) { dst.row(y)[(left + x) * distance] = uint8_t(value); });
    }
    done = true;
  });
  return done;
}

// ---- counting ranks

// Unsigned integers in the order of the values.
template <class T>
using Key = std::conditional_t<
    sizeof(T) == 1, uint8_t,
    std::conditional_t<sizeof(T) == 2, uint16_t, std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>>>;
template <class T>
constexpr Key<T> topBit = Key<T>(1) << (sizeof(T) * 8 - 1);

template <class T>
Key<T> keyOf(T v) {
  const auto key = __builtin_bit_cast(Key<T>, v);
  if constexpr (std::is_unsigned_v<T>) return key;
  return key ^ (std::is_floating_point_v<T> && key & topBit<T> ? highest<Key<T>> : topBit<T>);
}
template <class T>
T valueOf(Key<T> key) {
  if constexpr (std::is_unsigned_v<T>) return key;
  return __builtin_bit_cast(
      T, Key<T>(key ^ (std::is_floating_point_v<T> && !(key & topBit<T>) ? highest<Key<T>> : topBit<T>)));
}

// The pixels of a tile in ascending order, with their places: key, row, column. In blocks of equal length a pixel's
// rank is a byte and a remainder.
template <class T>
struct Tile {
  using Entry = std::conditional_t<sizeof(T) == 8, unsigned __int128, uint64_t>;

  int64_t width, height;
  Entry *sorted, *other;
  int64_t length = 64;
  // In the memory of `other`: columns and rows by rank, blocks by place.
  uint16_t *x, *y;
  uint8_t* block;

  // Two arrays of entries, each with room for what a last block lacks.
  static int64_t room(int64_t width, int64_t height) { return width * height + 64; }
  static int64_t bytes(int64_t width, int64_t height) { return 2 * room(width, height) * int64_t(sizeof(Entry)); }

  Tile(Image<const T> pixels, int distance, int64_t width, int64_t height, uint8_t* memory)
      : width(width), height(height), sorted(reinterpret_cast<Entry*>(memory)), other(sorted + room(width, height)) {
    const int64_t all = width * height;
    for (int64_t i = 0, y = 0; y < height; y++)
      for (int64_t x = 0; x < width; x++, i++)
        sorted[i] = Entry(keyOf(read(pixels.row(y) + x * distance))) << 32 | uint32_t(y << 16 | x);
    constexpr int digit = 11;
    for (int shift = 32; shift < 32 + int(sizeof(T)) * 8; shift += digit) {
      uint32_t places[1 << digit] = {};
      const auto digitOf = [=](Entry e) { return uint32_t(e >> shift) & ((1 << digit) - 1); };
      for (int64_t i = 0; i < all; i++) places[digitOf(sorted[i])]++;
      for (uint32_t sum = 0; uint32_t & place : places) sum += std::exchange(place, sum);
      for (int64_t i = 0; i < all; i++) other[places[digitOf(sorted[i])]++] = sorted[i];
      std::swap(sorted, other);
    }

    while (all > 256 * length) length *= 2;
    const int64_t padded = (all + length - 1) / length * length;
    x = reinterpret_cast<uint16_t*>(other), y = x + padded, block = reinterpret_cast<uint8_t*>(y + padded);
    for (int64_t i = 0; i < all; i++) {
      x[i] = uint16_t(sorted[i]), y[i] = uint16_t(uint32_t(sorted[i]) >> 16);
      block[y[i] * width + x[i]] = uint8_t(i / length);
    }
    for (int64_t i = all; i < padded; i++) x[i] = y[i] = highest<uint16_t>;
  }

  // The value in a block with `more` others before it, if only pixels in a window count.
  T find(int block, int64_t more, int64_t left, int64_t top, RoiSizeL mask) const {
    constexpr int N = 64;
    for (int64_t i = block * length;; i += N) {
      const Lanes inside = lanesOf(load<N>(x + i) - uint16_t(left) < uint16_t(mask.width)) &
                           lanesOf(load<N>(y + i) - uint16_t(top) < uint16_t(mask.height));
      const int count = __builtin_popcountll(inside);
      if (more < count) return valueOf<T>(Key<T>(sorted[i + placeOf(inside, int(more))] >> 32));
      more -= count;
    }
  }
};

// Medians of other types, in tiles. False if the scratch holds none.
template <class T>
bool byRanks(Image<const T> windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, int distance, Scratch scratch) {
  bool done = false;
  withCounts(mask, [&]<class Count, class Sum>(Count, Sum) {
    const int64_t right = mask.width - 1, below = mask.height - 1;
    constexpr int64_t side = 128;  // 256 blocks of 64 pixels, and all in the second cache
    RoiSizeL part{std::min(size.width, std::max(side - right, right)),
                  std::min(size.height, std::max(side - below, below))};
    const auto fits = [&] {
      const int64_t width = part.width + right, height = part.height + below;
      return width < highest<uint16_t> && height < highest<uint16_t> &&
             Tile<T>::bytes(width, height) + width * Columns<Count>::bytesEach <= scratch.bytes;
    };
    while (!fits()) {
      int64_t& longer = part.width > part.height ? part.width : part.height;
      if (longer == 1) return;
      longer -= (longer + 7) / 8;
    }
    for (int64_t top = 0; top < size.height; top += part.height)
      for (int64_t left = 0; left < size.width; left += part.width) {
        const RoiSizeL now{std::min(part.width, size.width - left), std::min(part.height, size.height - top)};
        const int64_t width = now.width + right;
        const Columns<Count> columns{width, reinterpret_cast<Count*>(scratch.first)};
        const Tile<T> tile({windows.row(top) + left * distance, windows.step}, distance, width, now.height + below,
                           scratch.first + width * Columns<Count>::bytesEach);
        findRanked<Sum>(columns, {tile.block, width}, 1, now, mask, [&](int64_t x, int64_t y, int block, Sum more) {
          write(dst.row(top + y) + (left + x) * distance, tile.find(block, more, x, y, mask));
        });
      }
    done = true;
  });
  return done;
}

// ---- without memory

// Finds the median's bytes one after the other, each among the values that begin with those found.
template <class T>
T medianByBytes(Image<const T> window, RoiSizeL mask, int distance) {
  Key<T> median = 0, known = 0;
  int64_t rank = mask.width * mask.height / 2;
  for (int shift = int(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8) {
    int64_t counts[256] = {};
    for (int64_t y = 0; y < mask.height; y++)
      for (int64_t x = 0; x < mask.width; x++) {
        const Key<T> key = keyOf(read(window.row(y) + x * distance));
        if ((key & known) == median) counts[key >> shift & 255]++;
      }
    int byte = 0;
    while (rank >= counts[byte]) rank -= counts[byte++];
    median |= Key<T>(byte) << shift, known |= Key<T>(255) << shift;
  }
  return valueOf<T>(median);
}

}  // namespace

template <class T>
void medianOfMany(Image<const T> windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Layout layout, Scratch scratch) {
  alignas(64) uint8_t local[64 * 1024];
  scratch = scratch.bytes < int64_t(sizeof local) ? Scratch{local, sizeof local} : aligned(scratch);
  for (int c = 0; c < layout.colours(); c++) {
    const Image<const T> from{windows.first + c, windows.step};
    const Image<T> to{dst.first + c, dst.step};
    if constexpr (sizeof(T) == 1) {
      if (byCounts(from, to, size, mask, layout.channels, scratch)) continue;
    } else {
      if (byRanks(from, to, size, mask, layout.channels, scratch)) continue;
    }
    for (int64_t y = 0; y < size.height; y++)
      for (int64_t x = 0; x < size.width; x++) {
        const int64_t i = x * layout.channels;
        write(to.row(y) + i, medianByBytes(Image{from.row(y) + i, from.step}, mask, layout.channels));
      }
  }
}

template void medianOfMany(Image<const uint8_t>, Image<uint8_t>, RoiSizeL, RoiSizeL, Layout, Scratch);
template void medianOfMany(Image<const uint16_t>, Image<uint16_t>, RoiSizeL, RoiSizeL, Layout, Scratch);
template void medianOfMany(Image<const int16_t>, Image<int16_t>, RoiSizeL, RoiSizeL, Layout, Scratch);
template void medianOfMany(Image<const float>, Image<float>, RoiSizeL, RoiSizeL, Layout, Scratch);
template void medianOfMany(Image<const double>, Image<double>, RoiSizeL, RoiSizeL, Layout, Scratch);

}  // namespace olmi

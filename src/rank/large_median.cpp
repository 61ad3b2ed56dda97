#include "rank/large_median.h"

#include "core/covered.h"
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

  Places places;
  Count* high;
  Count* low(int half) const { return high + (half + 1) * places.n * 16; }

  static V added(int half) { return to<Count>(load<16>(additions.atMost[half])); }
  static void add(Count* p, V change) { store(p, load<16>(p) + change); }

  void clear() const {
    for (int64_t i = 0; i < 17 * places.n; i++) store(high + i * 16, V(0));
  }
  void take(const uint8_t* row, int distance, Count times) const {
    for (int64_t x = 0; x < places.n; x++) {
      const int in = row[x * distance];
      add(high + x * 16, added(in >> 4) * times);
      add(low(in >> 4) + x * 16, added(in & 15) * times);
    }
  }
  void exchange(const uint8_t* leaving, const uint8_t* coming, int distance) const {
    for (int64_t x = 0; x < places.n; x++) {
      const int out = leaving[x * distance], in = coming[x * distance];
      add(high + x * 16, added(in >> 4) - added(out >> 4));
      add(low(in >> 4) + x * 16, added(in & 15));
      add(low(out >> 4) + x * 16, -added(out & 15));
    }
  }
};

// Sums of a column's counts over windows that are `width` columns wide.
template <class Sum, class Count>
struct WindowSums {
  using V = Vec<Sum, 16>;

  Places places;
  int64_t width;

  static V at(const Count* counts, int64_t column) { return to<Sum>(load<16>(counts + column * 16)); }
  // From window x - 1 to window x.
  V step(const Count* counts, int64_t x) const {
    return at(counts, places.coming(x, width)) - at(counts, places.leaving(x));
  }
  // Of window x, given that of window `from`.
  [[gnu::noinline]] V moved(const Count* counts, V sum, int64_t from, int64_t x) const {
    if (2 * (x - from) < width) {
      for (int64_t i = from + 1; i <= x; i++) sum += step(counts, i);
      return sum;
    }
    const auto covered = places.covered(x, width);
    sum = at(counts, covered.begin) * Sum(covered.before) + at(counts, covered.end - 1) * Sum(covered.after);
    for (int64_t i = covered.begin; i < covered.end; i++) sum += at(counts, i);
    return sum;
  }
};

// Calls found(x, value, more) for n windows that are `width` columns wide: `value` is the one with `rank` values before
// it, of which `more` are equal to it.
template <class Sum, class Count, class Found>
void findRanked(const Columns<Count>& columns, int64_t n, int64_t width, Sum rank, const Found& found) {
  using V = Vec<Sum, 16>;
  const WindowSums<Sum, Count> sums{columns.places, width};
  // Compared in a whole register, whose masks are the cheapest.
  const auto notAbove = [](V counts, Sum rank) {
    const auto whole = fromRegister<Vec<Sum, 64 / sizeof(Sum)>>(toRegister(counts));
    return __builtin_popcountll(lanesOf(whole <= rank) & firstLanes(16));
  };
  // Counts of low halves are brought up to date only for the high half in use; the others wait with the window that
  // they belong to.
  const int64_t none = -width - 1;
  V window = sums.moved(columns.high, V(0), none, 0), now = 0, waiting[16];
  int64_t from = none, waitingFrom[16];
  for (int64_t& x : waitingFrom) x = from;
  alignas(64) Sum before[17] = {}, lowBefore[17] = {};  // counts from place 1 on
  int current = 0;
  for (int64_t x = 0; x < n; x++) {
    if (x > 0) window += sums.step(columns.high, x);
    const int high = notAbove(window, rank);
    if (high != current) {
      waiting[current] = now, waitingFrom[current] = from;
      current = high, now = waiting[high], from = waitingFrom[high];
    }
    const Count* const counts = columns.low(high);
    now = from == x - 1 ? now + sums.step(counts, x) : sums.moved(counts, now, from, x);
    from = x;
    store(before + 1, window);
    const Sum rest = rank - before[high];
    const int low = notAbove(now, rest);
    store(lowBefore + 1, now);
    found(x, high * 16 + low, rest - lowBefore[low]);
  }
}

// Calls found(x, y, value, more) for a region of windows over the bytes in row(i, 0), or row(i, 1) while the other is
// in use.
template <class Sum, class Count, class Row, class Found>
void findRanked(const Columns<Count>& columns, const Places& rows, const Row& row, int distance, RoiSizeL size,
                RoiSizeL mask, const Found& found) {
  columns.clear();
  const auto first = rows.covered(0, mask.height);
  for (int64_t y = first.begin; y < first.end; y++) columns.take(row(y, 0), distance, Count(first.times(y)));
  for (int64_t y = 0; y < size.height; y++) {
    if (const int64_t leaving = rows.leaving(y), coming = rows.coming(y, mask.height); y > 0 && leaving != coming)
      columns.exchange(row(leaving, 0), row(coming, 1), distance);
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
bool byCounts(const Windows& windows, int channel, Image<uint8_t> dst, RoiSizeL size, RoiSizeL mask, Scratch scratch) {
  bool done = false;
  const int distance = windows.image.layout.channels;
  withCounts(mask, [&]<class Count, class Sum>(Count, Sum) {
    const int64_t neighbours = mask.width - 1, room = scratch.bytes / (Columns<Count>::bytesEach + 2 * distance);
    int64_t width = std::max<int64_t>(480, 2 * neighbours);
    if (room < windows.image.size.width + 2) width = std::min(width, room - neighbours);
    if (width <= 0) return;
    for (int64_t left = 0; left < size.width; left += width) {
      const RoiSizeL part{std::min(width, size.width - left), size.height};
      const CoveredPixels<uint8_t> pixels(windows, channel, left, 0, part, mask);
      const Columns<Count> columns{pixels.columns, reinterpret_cast<Count*>(scratch.first)};
      uint8_t* const copies = scratch.first + columns.places.n * columns.bytesEach;
      const auto row = [&](int64_t i, int copy) { return pixels.row(i, copies + copy * pixels.rowBytes()); };
      findRanked<Sum>(columns, pixels.rows, row, distance, part, mask, [&](int64_t x, int64_t y, int value, Sum) {
        dst.row(y)[(left + x) * distance] = uint8_t(value);
      });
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

// The pixels of a tile in ascending order. In blocks of equal length a pixel's rank is a byte and a remainder.
template <class T>
struct Tile {
  const Places columns, rows;
  int64_t length = 64;
  T* values;
  uint16_t *x, *y;  // where they stand
  uint8_t* block;   // of each place

  static constexpr int N = 64;  // pixels that are looked at together
  // Places are sorted in two arrays, one of which makes room for the values.
  static constexpr int64_t placeBytes = std::max(sizeof(uint32_t), sizeof(T));
  static int64_t room(int64_t pixels) { return roundUp(pixels + std::max<int64_t>(N, pixels / 128)); }
  static int64_t bytes(int64_t pixels) { return (sizeof(T) + 2 * placeBytes) * room(pixels); }

  Tile(const CoveredPixels<T>& pixels, uint8_t* memory) : columns(pixels.columns), rows(pixels.rows) {
    const int64_t all = columns.n * rows.n, width = columns.n;
    const auto keys = reinterpret_cast<Key<T>*>(memory);
    auto *sorted = reinterpret_cast<uint32_t*>(keys + room(all)), *other = sorted + room(all) * placeBytes / 4;
    for (int64_t i = 0, y = 0; y < rows.n; y++) {
      const T* const row = pixels.row(y, sorted);
      for (int64_t x = 0; x < width; x++, i++) keys[i] = keyOf(read(row + x * pixels.distance()));
    }
    for (int64_t i = 0, y = 0; y < rows.n; y++)
      for (int64_t x = 0; x < width; x++, i++) sorted[i] = uint32_t(y << 16 | x);
    constexpr int digit = sizeof(T) == 2 ? 8 : 11;
    for (int shift = 0; shift < int(sizeof(T)) * 8; shift += digit) {
      uint32_t places[1 << digit] = {};
      const auto digitOf = [=](Key<T> key) { return uint32_t(key >> shift) & ((1 << digit) - 1); };
      for (int64_t i = 0; i < all; i++) places[digitOf(keys[i])]++;
      for (uint32_t sum = 0; uint32_t & place : places) sum += std::exchange(place, sum);
      for (int64_t i = 0; i < all; i++) {
        const uint32_t place = sorted[i];
        other[places[digitOf(keys[(place >> 16) * width + (place & 0xffff)])]++] = place;
      }
      std::swap(sorted, other);
    }

    while (all > 256 * length) length *= 2;
    const int64_t padded = roundUp(all, length);
    const auto xs = reinterpret_cast<uint16_t*>(other), ys = xs + padded;
    for (int64_t i = 0; i < all; i++) xs[i] = uint16_t(sorted[i]), ys[i] = uint16_t(sorted[i] >> 16);
    for (int64_t i = all; i < padded; i++) xs[i] = ys[i] = highest<uint16_t>;
    const auto found = reinterpret_cast<T*>(sorted);
    for (int64_t i = 0; i < all; i++) found[i] = valueOf<T>(keys[ys[i] * width + xs[i]]);
    const auto blocks = reinterpret_cast<uint8_t*>(keys);  // no longer needed
    for (int64_t i = 0, b = 0; i < all; b++)
      for (const int64_t end = std::min(i + length, all); i < end; i++) blocks[ys[i] * width + xs[i]] = uint8_t(b);
    values = found, x = xs, y = ys, block = blocks;
  }

  // The value in a block with `more` others before it, if only pixels in a window count.
  T find(int block, int64_t more, int64_t column, int64_t row, RoiSizeL mask) const {
    const int64_t left = columns.start + column, top = rows.start + row;
    if (left < 0 || left + mask.width > columns.n || top < 0 || top + mask.height > rows.n)
      return findRepeated(block, more, column, row, mask);
    for (int64_t i = block * length;; i += N) {
      const Lanes inside = lanesOf(load<N>(x + i) - uint16_t(left) < uint16_t(mask.width)) &
                           lanesOf(load<N>(y + i) - uint16_t(top) < uint16_t(mask.height));
      const int count = __builtin_popcountll(inside);
      if (more < count) return values[i + placeOf(inside, int(more))];
      more -= count;
    }
  }
  // The same, if some count more than once.
  [[gnu::noinline]] T findRepeated(int block, int64_t more, int64_t column, int64_t row, RoiSizeL mask) const {
    const auto across = columns.covered(column, mask.width), down = rows.covered(row, mask.height);
    for (int64_t i = block * length;; i += N) {
      Lanes inside = lanesOf(load<N>(x + i) - uint16_t(across.begin) < uint16_t(across.end - across.begin)) &
                     lanesOf(load<N>(y + i) - uint16_t(down.begin) < uint16_t(down.end - down.begin));
      for (; inside; inside &= inside - 1) {
        const int64_t place = i + __builtin_ctzll(inside);
        more -= across.times(x[place]) * down.times(y[place]);
        if (more < 0) return values[place];
      }
    }
  }
};

// Medians of other types, in tiles. False if the scratch holds none.
template <class T>
bool byRanks(const Windows& windows, int channel, Image<T> dst, RoiSizeL size, RoiSizeL mask, Scratch scratch) {
  bool done = false;
  const int distance = windows.image.layout.channels;
  withCounts(mask, [&]<class Count, class Sum>(Count, Sum) {
    const int64_t right = mask.width - 1, below = mask.height - 1;
    constexpr int64_t side = 128;  // 256 blocks of 64 pixels, and all in the second cache
    RoiSizeL part{std::min(size.width, std::max(side - right, right)),
                  std::min(size.height, std::max(side - below, below))};
    const RoiSizeL image = windows.image.size;
    // Pixels that stand for others, too, are slower to find. That pays only for windows which reach far outside.
    const bool all = 3 * right <= image.width && 3 * below <= image.height;
    const auto fits = [&] {
      const int64_t width = all ? part.width + right : std::min(part.width + right, image.width + 2);
      const int64_t height = all ? part.height + below : std::min(part.height + below, image.height + 2);
      return width < highest<uint16_t> && height < highest<uint16_t> &&
             Tile<T>::bytes(width * height) + width * Columns<Count>::bytesEach <= scratch.bytes;
    };
    while (!fits()) {
      int64_t& longer = part.width > part.height ? part.width : part.height;
      if (longer == 1) return;
      longer -= (longer + 7) / 8;
    }
    for (int64_t top = 0; top < size.height; top += part.height)
      for (int64_t left = 0; left < size.width; left += part.width) {
        const RoiSizeL now{std::min(part.width, size.width - left), std::min(part.height, size.height - top)};
        CoveredPixels<T> pixels(windows, channel, left, top, now, mask);
        if (all)
          pixels.columns = {windows.x + left, now.width + right}, pixels.rows = {windows.y + top, now.height + below};
        const Columns<Count> columns{pixels.columns, reinterpret_cast<Count*>(scratch.first)};
        const Tile<T> tile(pixels, scratch.first + columns.places.n * columns.bytesEach);
        const auto row = [&](int64_t i, int) { return tile.block + i * columns.places.n; };
        findRanked<Sum>(columns, pixels.rows, row, 1, now, mask, [&](int64_t x, int64_t y, int block, Sum more) {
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
T medianByBytes(const CoveredPixels<T>& window, RoiSizeL mask, void* memory) {
  Key<T> median = 0, known = 0;
  int64_t rank = mask.width * mask.height / 2;
  const auto across = window.columns.covered(0, mask.width), down = window.rows.covered(0, mask.height);
  for (int shift = int(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8) {
    int64_t counts[256] = {};
    for (int64_t y = 0; y < down.end; y++) {
      const T* const row = window.row(y, memory);
      const auto count = [&](int64_t x, int64_t times) {
        const Key<T> key = keyOf(read(row + x * window.distance()));
        if ((key & known) == median) counts[key >> shift & 255] += times;
      };
      const int64_t times = down.times(y);
      for (int64_t x = 0; x < across.end; x++) count(x, times);
      count(0, times * across.before), count(across.end - 1, times * across.after);
    }
    int byte = 0;
    while (rank >= counts[byte]) rank -= counts[byte++];
    median |= Key<T>(byte) << shift, known |= Key<T>(255) << shift;
  }
  return valueOf<T>(median);
}

}  // namespace

template <class T>
void medianOfMany(const Windows& windows, Image<T> dst, RoiSizeL size, RoiSizeL mask, Scratch scratch) {
  alignas(64) uint8_t local[64 * 1024];
  scratch = scratch.bytes < int64_t(sizeof local) ? Scratch{local, sizeof local} : aligned(scratch);
  const Layout layout = windows.image.layout;
  for (int c = 0; c < layout.colours(); c++) {
    const Image<T> to{dst.first + c, dst.step};
    if constexpr (sizeof(T) == 1) {
      if (byCounts(windows, c, to, size, mask, scratch)) continue;
    } else {
      if (byRanks(windows, c, to, size, mask, scratch)) continue;
    }
    for (int64_t y = 0; y < size.height; y++)
      for (int64_t x = 0; x < size.width; x++)
        write(to.row(y) + x * layout.channels,
              medianByBytes(CoveredPixels<T>(windows, c, x, y, {1, 1}, mask), mask, scratch.first));
  }
}

template void medianOfMany(const Windows&, Image<uint8_t>, RoiSizeL, RoiSizeL, Scratch);
template void medianOfMany(const Windows&, Image<uint16_t>, RoiSizeL, RoiSizeL, Scratch);
template void medianOfMany(const Windows&, Image<int16_t>, RoiSizeL, RoiSizeL, Scratch);
template void medianOfMany(const Windows&, Image<float>, RoiSizeL, RoiSizeL, Scratch);
template void medianOfMany(const Windows&, Image<double>, RoiSizeL, RoiSizeL, Scratch);

}  // namespace olmi

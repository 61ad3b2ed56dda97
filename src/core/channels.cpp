#include "core/channels.h"

#include <algorithm>

#include "core/fill.h"
#include "core/quarters.h"
#include "core/shuffle.h"

namespace olmi {
namespace {

// The place of each lane in its source: pixels there have `from` lanes and here `to`, and lane c comes from order[c].
template <class E, int N>
Vec<E, N> places(int to, int from, const int* order) {
  using Places = Vec<int32_t, N>;
  const Places lane = numbered<Places>();
  const Places pixel = lane * (256 / to + 1) >> 8;  // lane / to
  const Places c = lane - pixel * to;
  const Places source =
      c < 2 ? (c == 0 ? Places(order[0]) : Places(order[1])) : (c == 2 ? Places(order[2]) : Places(order[3]));
  return olmi::to<E>(pixel * from + source);
}

// Brings the channels of one register of pixels into their places.
template <class E>
struct Rearrange {
  static constexpr int lanes = 64 / sizeof(E);
  explicit Rearrange(const ChannelMap& map) : place(places<E, lanes>(map.to, map.from, map.source)) {}
  Vec<E, lanes> operator()(Vec<E, lanes> v) const { return pick(v, place); }
  Vec<E, lanes> place;
};

// Bytes move within a quarter of the register only, so each quarter gets four pixels first.
template <>
struct Rearrange<uint8_t> {
  static constexpr int lanes = 4 * 4;
  explicit Rearrange(const ChannelMap& map) {
    constexpr int same[] = {0, 1, 2, 3};
    const auto bytes = places<uint8_t, 16>(map.to, map.from, map.source);
    place = inEachQuarter(&bytes, allLanes);
    spread = places<uint32_t, 16>(4, map.from, same);
    close = places<uint32_t, 16>(map.to, 4, same);
  }
  Line operator()(Line v) const {
    v = pickInQuarters(bits<uint8_t>(pick(bits<uint32_t>(v), spread)), place);
    return bits<uint8_t>(pick(bits<uint32_t>(v), close));
  }
  Line place;
  Vec<uint32_t, 16> spread, close;
};

// Whether results of a row reach elements that are still to be read. Those written further left never do, nor does one
// channel that becomes another one of the same pixels.
template <class E>
bool reachesItself(const ChannelMap& map, int64_t width, const E* dst, const E* src) {
  if (dst + width * map.to <= src || src + width * map.from <= dst) return false;
  if (map.from != map.to) return dst > src || map.from < map.to;
  const bool oneChannel = map.source[1] == Keep && map.source[2] == Keep;
  return dst > src && !(oneChannel && (dst - src) % map.to);
}

template <class E>
void copyForward(const ChannelMap& map, int64_t width, E* dst, const E* src) {
  for (; width > 0; width--, dst += map.to, src += map.from)
    for (int c = 0; c < map.to; c++)
      if (map.source[c] >= 0) __builtin_memmove(dst + c, src + map.source[c], sizeof(E));
}

template <class E>
void mapPixels(const ChannelMap& map, RoiSizeL roi, Image<E> dst, Image<const E> src, const void* values) {
  constexpr int N = 64 / sizeof(E);
  const int from = map.from, to = map.to;
  Lanes read = 0, filled = 0, written = 0;
  bool staysInPlace = from == to;
  for (int c = 0; c < to; c++) {
    const int source = map.source[c];
    if (source >= 0) read |= Lanes(1) << source, staysInPlace &= source == c;
    if (source == Fill) filled |= Lanes(1) << c;
    if (source != Keep) written |= Lanes(1) << c;
  }
  Vec<E, N> pattern{};
  if (filled) pattern = bits<E>(repeated(values, to * sizeof(E), lanesOf(filled, sizeof(E), firstLanes(sizeof(E)))));

  if (dst.step == roi.width * to * int64_t(sizeof(E)) && (!read || src.step == roi.width * from * int64_t(sizeof(E))))
    roi = {roi.width * roi.height, 1};  // many small rows run as one long row

  const bool isLarge = roi.width * roi.height * (from + to) * sizeof(E) > MiB;  // others are in the cache

  // Steps of as many pixels as fit a register: result(s, lanes) is what becomes of those at s.
  auto run = [&](int pixels, auto result) {
    const Lanes whole = firstLanes(pixels), rest = firstLanes(roi.width % pixels);
    for (int64_t y = 0; y < roi.height; y++) {
      E* d = dst.row(y);
      const E* s = src.row(y);
      if (read && !filled && reachesItself(map, roi.width, d, s)) {
        copyForward(map, roi.width, d, s);
        continue;
      }
      const auto value = [&](int64_t x, Lanes chosen) {
        if (read && isLarge) fetchAhead(s + x * from);
        return result(s + x * from, lanesOf(chosen, from, read));
      };
      const auto write = [&](int64_t x, Lanes chosen, Vec<E, N> v) {
        if (isLarge) fetchAhead(d + x * to);
        store(d + x * to, v, lanesOf(chosen, to, written));
      };
      int64_t x = 0;
      if (pixels <= roi.width) {
        // Each step is read before the one to its left is written: in place, it would wait for that store, which
        // reaches into its memory, if only with lanes that aren't chosen.
        Vec<E, N> next = value(0, whole);
        for (; x + 2 * pixels <= roi.width; x += pixels) {
          const auto v = next;
          next = value(x + pixels, whole);
          write(x, whole, v);
        }
        write(x, whole, next);
        x += pixels;
      }
      if (rest) write(x, rest, value(x, rest));
    }
  };
  if (!read) return run(N / to, [=](const E*, Lanes) { return pattern; });

  const Lanes fills = lanesOf(allLanes, to, filled);
  if (staysInPlace)
    return run(N / to, [=](const E* s, Lanes lanes) { return choose(fills, pattern, load<N>(s, lanes)); });
  const Rearrange<E> rearranged(map);
  run(std::min(Rearrange<E>::lanes, N / std::max(from, to)),
      [=](const E* s, Lanes lanes) { return choose(fills, pattern, rearranged(load<N>(s, lanes))); });
}

}  // namespace

void mapChannels(const ChannelMap& map, RoiSizeL roi, Image<void> dst, Image<const void> src, const void* values) {
  auto run = [&](auto element) {
    using E = decltype(element);
    mapPixels<E>(map, roi, {static_cast<E*>(dst.first), dst.step}, {static_cast<const E*>(src.first), src.step},
                 values);
  };
  if (map.elementBytes == 1) run(uint8_t());
  if (map.elementBytes == 2) run(uint16_t());
  if (map.elementBytes == 4) run(uint32_t());
}

}  // namespace olmi

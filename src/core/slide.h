// Small fixed masks: what rows have in common is computed once, and stays in registers until the columns need it.
#pragma once

#include <algorithm>
#include <type_traits>

#include "core/shuffle.h"
#include "core/stream.h"
#include "core/window.h"

namespace olmi {

// Windows of size x size samples, whose neighbours in a row stand `channels` apart.
//   row(at)                    makes from at(0) to at(size - 1), N places of a source row, what columns need of them
//   column(y, x, lanes, rows)  gets these results of the rows of a window, rows(0) to rows(size - 1), for the places of
//                              row y from x on; `lanes` says which of them there are
// The last rows stay in registers, and take each other's places by unrolling. Two registers stand side by side, so that
// one can wait for memory. After 8 rows come the next columns: more would push each other out of the first cache.
template <int size, int N, class T, class Row, class Column>
[[gnu::always_inline]] inline void slide(Image<const T> windows, int64_t n, int64_t height, int channels,
                                         const Row& row, const Column& column) {
  const auto strip = [&](int64_t x, int64_t top, int64_t bottom, auto registers, Lanes lanes, const auto& samples)
      __attribute__((always_inline)) {
    constexpr int wide = decltype(registers)::value;
    const auto first = [&](int j) { return samples(windows.first, j); };
    using R = decltype(row(first));
    R held[size][wide];
    int64_t next = top;
    const auto fetch = [&](R(&r)[wide]) __attribute__((always_inline)) {
      const T* const p = windows.row(next++) + x;
      // The next columns are fetched ahead: the machine doesn't foresee rows that are read by turns.
      prefetch<wide * N>(p + 384 / sizeof(T));
      // Five neighbours are faster shuffled than read, as most reads of whole registers cross a cache line.
      if constexpr (size == 5 && wide == 2 && N * sizeof(T) == 64 && (sizeof(T) == 2 || sizeof(T) == 4)) {
        using Place = std::conditional_t<sizeof(T) == 2, int16_t, int32_t>;
        const Vec<T, N> all[] = {load<N>(p), load<N>(p + N), load<N>(p + 2 * N, firstLanes((size - 1) * channels))};
        const auto neighbour = [&](int k, int j) __attribute__((always_inline)) {
          return j ? pick(all[k], all[k + 1], numbered<Vec<Place, N>>() + Place(j * channels)) : all[k];
        };
#pragma unroll
        for (int k = 0; k < wide; k++) r[k] = row([&](int j) { return neighbour(k, j); });
        return;
      }
#pragma unroll
      for (int k = 0; k < wide; k++) r[k] = row([&](int j) { return samples(p + k * N, j); });
    };
#pragma unroll
    for (int i = 0; i < size - 1; i++) fetch(held[i]);
    for (int64_t y = top; y < bottom; y += size)
#pragma unroll
      for (int turn = 0; turn < size; turn++) {
        if (turn > 0 && y + turn >= bottom) break;
        fetch(held[(turn + size - 1) % size]);
#pragma unroll
        for (int k = 0; k < wide; k++)
          column(y + turn, x + k * N, lanes, [&](int i) -> const R& { return held[(turn + i) % size][k]; });
      }
  };

  for (int64_t top = 0; top < height; top += 8) {
    const int64_t bottom = std::min(top + 8, height);
    int64_t x = 0;
    for (; x + 2 * N <= n; x += 2 * N)
      strip(x, top, bottom, std::integral_constant<int, 2>(), allLanes,
            [=](const T* p, int j) { return load<N>(p + j * channels); });
    for (; x < n; x += N)
      strip(x, top, bottom, std::integral_constant<int, 1>(), lanesLeft<N>(n - x),
            [=](const T* p, int j) {  // all that the windows cover
              return load<N>(p + j * channels, firstLanes(n - x + (size - 1 - j) * channels));
            });
  }
}

// Calls run(x, lanes, read) for every N places of a row of n. read(p) loads N samples, at the row's end those that
// there are.
template <int N, class Run>
[[gnu::always_inline]] inline void forRuns(int64_t n, const Run& run) {
  int64_t x = 0;
  for (; x + N <= n; x += N) run(x, allLanes, [](const auto* p) { return load<N>(p); });
  if (x < n) run(x, firstLanes(n - x), [lanes = firstLanes(n - x)](const auto* p) { return load<N>(p, lanes); });
}

// A part of what filterSmall() filters, in a function of its own: others would take registers from it.
template <int size, int N, class T, class D, class Row, class Result>
[[gnu::noinline]] inline void filterPart(Image<const T> windows, RoiSizeL part, int channels, Image<D> dst,
                                         Lanes written, Row row, Result result) {
  slide<size, N>(
      windows, part.width * channels, part.height, channels, row,
      [&](int64_t y, int64_t x, Lanes lanes, const auto& rows) { put(dst.row(y) + x, result(rows), lanes & written); });
}

// A whole call: dst = result(rows) for every window of the source, with borders and in place. There, results wait in
// the caller's buffer. Images of different types are never one: they report no room for that.
template <int size, int N, class T, class D, class Row, class Result>
[[gnu::always_inline]] inline void filterSmall(const WindowParts::Source& src, const Window& window, Image<D> dst,
                                               uint8_t* buffer, int64_t bufferBytes, const Row& row,
                                               const Result& result) {
  const Image<uint8_t> bytes = inBytes(dst);
  const bool inPlace = std::is_same_v<T, D> && bytes.first == src.image.first;
  LocalScratch scratch;
  const auto held = inPlace ? WindowParts::InPlace{bytes, {buffer, bufferBytes}} : WindowParts::InPlace{};
  for (WindowParts part(src, window, scratch, held); part; part.next())
    filterPart<size, N>(part.windows<T>(), part.size, src.layout.channels, part.in(dst, src.layout.channels),
                        inPlace ? allLanes : storedLanes(src.layout), row, result);
}

}  // namespace olmi

// mapRows carries an element-wise operation over images: rows, runs, tails, alpha and streaming. It knows memory and
// nothing of arithmetic.
#pragma once

#include <algorithm>
#include <bit>

#include "core/image.h"
#include "core/stream.h"
#include "core/vec.h"

namespace olmi {

// One value for each channel, as a source beside images. The values are repeated over a run of 192 lanes, which is a
// whole number of pixels in every layout, and a little further, since a run may begin in any channel.
template <class T>
struct Constant {
  alignas(64) T lanes[192 + 12];

  // AC4 comes with three values; its fourth lane is computed from 0 and not stored.
  Constant(Layout layout, const T* value) {
    const auto lane = std::make_integer_sequence<int, 64>();
    if (layout.channels == 1)
      repeat<1>(value[0], lane);
    else if (layout.channels == 3)
      repeat<3>(Vec<T, 4>{value[0], value[1], value[2], T(0)}, lane);
    else
      repeat<4>(Vec<T, 4>{value[0], value[1], value[2], layout.keepsAlpha ? T(0) : value[3]}, lane);
  }

 private:
  template <int channels, int... i>
  void repeat(Vec<T, 4> v, std::integer_sequence<int, i...>) {
    store(lanes, __builtin_shufflevector(v, v, (i % channels)...));
    store(lanes + 64, __builtin_shufflevector(v, v, ((i + 64) % channels)...));
    store(lanes + 128, __builtin_shufflevector(v, v, ((i + 128) % channels)...));
    __builtin_memcpy(lanes + 192, lanes, 12 * sizeof(T));
  }
};

namespace rows {

// The following functions make an image and a constant look the same to the loops below.
template <class T>
inline const T* row(Image<const T> image, int64_t y) {
  return image.row(y);
}
template <class T>
inline const Constant<T>* row(const Constant<T>& constant, int64_t) {
  return &constant;
}

// Lane i of a row. A constant starts over with every run, so it has a place of its own.
template <class T>
inline const T* at(const T* row, int64_t i, int64_t) {
  return row + i;
}
template <class T>
inline const T* at(const Constant<T>* constant, int64_t, int64_t place) {
  return constant->lanes + place;
}

// Whether rows of n elements follow each other without a gap.
template <class T>
inline bool dense(Image<T> image, int64_t n) {
  return image.step == n * int64_t(sizeof(T));
}
template <class T>
inline bool dense(const Constant<T>&, int64_t) {
  return true;
}

// The memory that each element takes.
template <class T>
inline int64_t bytes(Image<T>) {
  return sizeof(T);
}
template <class T>
inline int64_t bytes(const Constant<T>&) {
  return 0;
}

template <class T>
inline bool startsAt(const void* first, Image<T> image) {
  return image.first == first;
}
template <class T>
inline bool startsAt(const void*, const Constant<T>&) {
  return false;
}

// The runs of a source's row: lanes j to j + N of the run that starts at lane i. A constant is read once for all runs,
// so that what an operation makes of it alone is computed once as well. An alpha that is kept comes as 0 where it is
// real: it may hold anything, which must not set off the caller's traps.
template <int N, class T>
struct Runs {
  const T* row;
  Runs(const T* row, int64_t) : row(row) {}
  Vec<T, N> operator()(int64_t i, int j, Lanes lanes) const {
    const auto v = load<N>(row + i + j);
    if constexpr (std::is_floating_point_v<T>)
      if (lanes != allLanes) return choose(lanes, v, Vec<T, N>(0));
    return v;
  }
};
template <int N, class T>
struct Runs<N, Constant<T>> {
  Vec<T, N> lanes[192 / N];
  Runs(const Constant<T>* constant, int64_t place) {
    for (int j = 0; j < 192; j += N) lanes[j / N] = load<N>(constant->lanes + place + j);
  }
  Vec<T, N> operator()(int64_t, int j, Lanes) const { return lanes[j / N]; }
};

// An operation that reports what it meets takes the set of lanes in use as its first argument.
template <int N, class Op, class... V>
inline auto apply(const Op& op, Lanes lanes, V... v) {
  if constexpr (std::is_invocable_v<const Op&, Lanes, V...>)
    return op(lanes & firstLanes(N), v...);
  else
    return op(v...);
}

// The number of lanes that an operation needs together. If it names none, runs begin in any channel.
template <class Op>
inline constexpr int lanesTogether = [] {
  if constexpr (requires { Op::lanesTogether; }) return Op::lanesTogether;
  return 1;
}();

// The chosen ones of N lanes.
template <int N, class Op, class D, class... S>
inline void mapLanes(const Op& op, Lanes lanes, D* dst, const S*... src) {
  store(dst, apply<N>(op, lanes, load<N>(src, lanes)...), lanes);
}

// n lanes, N at a time. Whole stores begin at a cache line, where the destination's address allows it.
template <int N, class Op, class D, class... S>
[[gnu::always_inline]] inline void mapRow(const Op& op, int64_t n, bool keepsAlpha, bool streams, D* dst,
                                          const S*... src) {
  const int64_t toLine = -reinterpret_cast<uintptr_t>(dst) % std::min<size_t>(64, N * sizeof(D));
  const bool aligns = toLine % (sizeof(D) * lanesTogether<Op>) == 0;
  // First the lanes before the first whole store, or all of a short row.
  int64_t i = 0, place = 0, end = n < 192 ? n : aligns ? toLine / sizeof(D) : 0;
  auto whole = [&](auto... runs) __attribute__((always_inline)) {
    const Lanes lanes = keepsAlpha ? std::rotr(colourLanes, i % 4) : allLanes;
    // Small elements are read for a whole run before any is written: a load waits for earlier stores whose addresses
    // differ from its own by a multiple of 4 KiB.
    constexpr int together = sizeof(D) <= 2 ? 192 : N;
    for (; i + 192 <= n; i += 192)
#pragma unroll
      for (int first = 0; first < 192; first += together) {
        decltype(apply<N>(op, lanes, runs(i, 0, lanes)...)) results[together / N];
#pragma unroll
        for (int j = 0; j < together; j += N) results[j / N] = apply<N>(op, lanes, runs(i, first + j, lanes)...);
#pragma unroll
        for (int j = 0; j < together; j += N) {
          const auto result = results[j / N];
          if (keepsAlpha) {
            for (int line = 0; line < N; line += 64 / sizeof(D)) fetchAhead(dst + i + first + j + line);
            store(dst + i + first + j, result, lanes);
            continue;
          }
          if constexpr (sizeof result % 64 == 0)
            if (streams && aligns) {
              stream(dst + i + first + j, result);
              continue;
            }
          store(dst + i + first + j, result);
        }
      }
  };
  Lanes headLanes = 0;
  decltype(apply<N>(op, headLanes, load<N>(at(src, i, place), headLanes)...)) head;
  // This goes twice, over the lanes before the first whole store and over those after the last run, or once over a
  // short row: so an operation on chosen lanes is compiled once.
  while (true) {
    for (; i < end; i += N, place += N) {
      Lanes lanes = firstLanes(end - i);
      if (keepsAlpha) lanes &= std::rotr(colourLanes, i % 4);
      const auto result = apply<N>(op, lanes, load<N>(at(src, i, place), lanes)...);
      if (end == n)
        store(dst + i, result, lanes);
      else
        head = result, headLanes = lanes;
    }
    if (end == n) break;
    i = end, place = end % 12;
    whole(Runs<N, S>(src, place)...);
    end = n;
  }
  // In place, what follows the head would wait for this store, which reaches into it with lanes that aren't chosen.
  if (headLanes) store(dst, head, headLanes);
}

}  // namespace rows

// An operation on whole pixels of four channels.
template <class Op>
struct OnPixels : Op {
  static constexpr int lanesTogether = 4;
};
template <class Op>
OnPixels(Op) -> OnPixels<Op>;

// dst = op(src...) for every channel of every pixel of the region. Each source is an Image or a Constant; the
// destination may be one of the sources. `streams` sends the results past the caches. All is inlined, so that the
// compiler sees that no store changes a constant.
template <int N = 64, class Op, class D, class... S>
[[gnu::always_inline]] inline void mapRows(const Op& op, Layout layout, RoiSizeL roi, bool streams, Image<D> dst,
                                           const S&... src) {
  int64_t n = roi.width * layout.channels, h = roi.height;
  if (rows::dense(dst, n) && (rows::dense(src, n) && ...)) n *= h, h = 1;  // many small rows run as one long row
  if (n <= N) {                                                            // all rows alike, in one step each
    const Lanes lanes = firstLanes(n) & storedLanes(layout);
#pragma nounroll  // leaves the steps in registers
    for (int64_t y = 0; y < h; y++) rows::mapLanes<N>(op, lanes, dst.row(y), rows::at(rows::row(src, y), 0, 0)...);
    return;
  }
  for (int64_t y = 0; y < h; y++) rows::mapRow<N>(op, n, layout.keepsAlpha, streams, dst.row(y), rows::row(src, y)...);
  if (streams) streamFence();
}

template <int N = 64, class Op, class D, class... S>
[[gnu::always_inline]] inline void mapRows(const Op& op, Layout layout, RoiSizeL roi, Image<D> dst, const S&... src) {
  mapRows<N>(op, layout, roi, false, dst, src...);
}

// The same, with results sent past the caches when the images are large: that pays off earlier where two are read. In
// place it gains nothing: the lines to write have just been read.
template <int N = 64, class Op, class D, class... S>
[[gnu::always_inline]] inline void mapImage(const Op& op, Layout layout, RoiSizeL roi, Image<D> dst, const S&... src) {
  const int64_t bytes = roi.width * layout.channels * roi.height * (rows::bytes(dst) + ... + rows::bytes(src));
  const bool inPlace = (rows::startsAt(dst.first, src) || ...);
  const int read = ((rows::bytes(src) > 0) + ...);
  mapRows<N>(op, layout, roi, !inPlace && streams(bytes, 512 * KiB, std::max(1, read)), dst, src...);
}

}  // namespace olmi

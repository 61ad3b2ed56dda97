// mapRows carries an element-wise operation over images: rows, runs, tails, alpha and streaming. It knows memory and
// nothing of arithmetic.
#pragma once

#include <bit>

#include "core/image.h"
#include "core/vec.h"

namespace olmi {

// One value for each channel, as a source beside images: repeated over a run of 192 lanes, a whole number of pixels in
// every layout, and a little further, since a run may begin in any channel.
template <class T>
struct Constant {
  alignas(64) T lanes[192 + 12];

  // AC4 comes with three values; its fourth lane is computed from 0 and not stored.
  template <class L>
  Constant(L, const T* value) {
    for (int i = 0; i < 12; i++) lanes[i] = L::keepsAlpha && i % 4 == 3 ? T(0) : value[i % L::channels];
    for (int n = 12; n < 192; n *= 2) __builtin_memcpy(lanes + n, lanes, n * sizeof(T));
    __builtin_memcpy(lanes + 192, lanes, 12 * sizeof(T));
  }
};

namespace rows {

template <class T>
inline const T* row(Image<const T> image, int64_t y) {
  return image.row(y);
}
template <class T>
inline const Constant<T>* row(const Constant<T>& constant, int64_t) {
  return &constant;
}

// Lane i of a row, which is lane j of a run. Runs start after `head` lanes.
template <class T>
inline const T* at(const T* row, int64_t i, int64_t, int64_t) {
  return row + i;
}
template <class T>
inline const T* at(const Constant<T>* constant, int64_t, int64_t head, int64_t j) {
  return constant->lanes + head % 12 + j;
}

template <class T>
inline bool dense(Image<T> image, int64_t n) {
  return image.step == n * int64_t(sizeof(T));
}
template <class T>
inline bool dense(const Constant<T>&, int64_t) {
  return true;
}

// An operation that reports what it meets takes the set of lanes in use as its first argument.
template <class Op, class... V>
inline auto apply(const Op& op, Lanes lanes, V... v) {
  if constexpr (std::is_invocable_v<const Op&, Lanes, V...>)
    return op(lanes, v...);
  else
    return op(v...);
}

// n lanes, N at a time.
template <class L, int N, class Op, class D, class... S>
inline void mapRow(const Op& op, int64_t n, bool streams, D* dst, const S*... src) {
  int64_t head = 0;
  auto some = [&](int64_t i, int64_t j, Lanes lanes) {
    if constexpr (L::keepsAlpha) lanes &= std::rotr(Lanes(0x7777777777777777), i % 4);
    store(dst + i, apply(op, lanes, load<N>(at(src, i, head, j), lanes)...), lanes);
  };
  auto all = [&](int64_t i, int64_t j) {
    if constexpr (L::keepsAlpha) return some(i, j, allLanes);
    auto result = apply(op, allLanes, load<N>(at(src, i, head, j))...);
    streams ? stream(dst + i, result) : store(dst + i, result);
  };

  int64_t before = -reinterpret_cast<uintptr_t>(dst) % 64;  // bytes up to a cache line, where whole stores begin
  if (before % sizeof(D)) {
    streams = false;
  } else if (before && n > 192) {
    some(0, 0, firstLanes(before / sizeof(D)));
    head = before / sizeof(D);
  }
  int64_t i = head;
  for (; i + 192 <= n; i += 192)
#pragma unroll
    for (int j = 0; j < 192; j += N) all(i + j, j);
  for (int64_t j = 0; i < n; i += N, j += N) some(i, j, firstLanes(n - i));
}

}  // namespace rows

// dst = op(src...) for every channel of every pixel of the region. A source is an Image or a Constant; the destination
// may be one of the sources. Call with `streams` when the destination should bypass the caches.
template <class L, int N = 64, class Op, class D, class... S>
inline void mapRows(const Op& op, RoiSizeL roi, Image<D> dst, const S&... src) {
  mapRows<L, N>(op, roi, false, dst, src...);
}

template <class L, int N = 64, class Op, class D, class... S>
inline void mapRows(const Op& op, RoiSizeL roi, bool streams, Image<D> dst, const S&... src) {
  int64_t n = roi.width * L::channels, h = roi.height;
  if (rows::dense(dst, n) && (rows::dense(src, n) && ...)) n *= h, h = 1;  // many small rows run as one long row
  for (int64_t y = 0; y < h; y++) rows::mapRow<L, N>(op, n, streams, dst.row(y), rows::row(src, y)...);
  if (streams) streamFence();
}

}  // namespace olmi

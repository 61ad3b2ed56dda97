// Masks of any numbers and any size over rows of samples, near the processor's limit of multiply-adds.
#pragma once

#include <algorithm>

#include "core/image.h"
#include "core/math.h"
#include "core/quarters.h"
#include "core/stream.h"

namespace olmi {

// A mask, row by row from the tap that meets the first pixel of a window. A convolution turns it round: `first` is then
// its last tap, and `next` -1.
template <class T>
struct Mask {
  const T* first;
  int64_t width, height;
  int64_t next = 1;
  int64_t step = width * next * int64_t(sizeof(T));  // from row to row, in bytes
};

// The part of the windows that exists: rows from `top` to `bottom`, and in them the samples from `left` to `right`.
// Other rows are left out, other samples are 0.
struct Extent {
  int64_t top = 0, bottom = endless, left = -endless, right = endless;
  static constexpr int64_t endless = int64_t(1) << 60;
};

// Orders of additions: one tap after the other, row by row. Or first the columns that make groups of 8, then the
// others. order.h has more. They also say how many samples apart neighbours stand, less than 0 where columns go
// to the left. With 0 all neighbours are read, which is slow in large images.
struct InRows {
  static constexpr bool chain = true, byRows = true;
  static constexpr int apart = 1;
};
template <int samplesApart = 0>
struct InGroups {
  static constexpr bool chain = true, byRows = false;
  static constexpr int apart = samplesApart;
};

// A tap that differs by channel says what registers meet, one after the other from the first channel of a pixel on, and
// after how many of them that comes again. This one has it ready; others make it for every use.
template <class V, int count>
struct ChannelTap {
  static constexpr int period = count;
  static constexpr bool isReady = true;
  V registers[count];
  V operator[](int i) const { return registers[i]; }
};

template <class K>
inline constexpr int periodOf = K::period;
template <class K>
inline constexpr bool isReady = K::isReady;
template <class K>
requires std::is_arithmetic_v<K>
inline constexpr int periodOf<K> = 1;
template <class K>
requires std::is_arithmetic_v<K>
inline constexpr bool isReady<K> = true;

// Lanes of several registers.
using ManyLanes = unsigned __int128;

// Blocks of sums, so many registers wide. Most loads cross a cache line, and cost as much as two multiply-adds; results
// of several rows share them.
template <class Order, int registers, class T, class S, class K, class Put>
struct BlockSums {
  static constexpr int N = 64 / sizeof(T), width = registers * N;

  Image<const S> windows;
  int64_t rows, distance;
  Mask<K> mask;
  T start;
  Put put;
  Extent extent;
  int phase = 0;  // of the taps for a single register

  // All results from sample `begin` to `end` of the rows.
  [[gnu::always_inline]] void sumUp(int64_t begin, int64_t end) {
    constexpr bool isWide = registers > 1;
    const int64_t complete = std::min(rows, extent.bottom - mask.height + 1);
    const bool isSingle = isReady<K> && isWide && mask.height < 4;
    for (int64_t y = 0, below; y < rows; y = below) {
      const bool slides = canSlide() && y >= extent.top && y < complete;
      below = slides ? std::min(y + (mask.height == 3 ? 16 : 128), complete) : y + (isSingle ? 1 : highest);
      for (int64_t next = begin; next < end; next += width) {
        const int64_t x = isWide ? std::min(next, end - width) : next;  // some are summed once more
        const ManyLanes lanes = isWide ? ~ManyLanes(0) << (next - x) : ManyLanes(firstLanes(end - x));
        if (!isWide) phase = int((x - begin) / N % periodOf<K>);
        if (slides)
          slide(y, below, x, lanes);
        else if (isSingle)
          block<1>(y, x, lanes);
        else
          inParts<widest>(
              x, lanes, [=](const auto& part, auto... at) __attribute__((always_inline)) {
                part.template block<highest>(y, at...);
              });
      }
    }
  }

 private:
  template <class, int, class, class, class, class>
  friend struct BlockSums;

  // The size of blocks. Groups that come from registers leave room for the sums of six rows, if they are narrow.
  static constexpr bool isTall = !Order::chain && Order::apart > 0 && std::is_arithmetic_v<K>;
  static constexpr int widest = isTall ? std::min(registers, 2) : registers;
  static constexpr int highest = registers == 1 ? 8 : isTall ? 6 : 4;

  // Calls f with sums that are so many registers wide, and with sample and lanes of each.
  template <int fewer, class F>
  [[gnu::always_inline]] void inParts(int64_t x, ManyLanes lanes, const F& f) const {
    const BlockSums<Order, fewer, T, S, K, Put> part{windows, rows, distance, mask, start, put, extent, phase};
    for (int i = 0; i < registers; i += fewer) f(part, x + i * N, lanes >> i * N);
  }

  // The results of rows y to y + R - 1 from sample x on, for masks of R rows at the least.
  template <int R>
  [[gnu::always_inline]] void block(int64_t y, int64_t x, ManyLanes lanes) const {
    V sums[R][registers];
    for (auto& row : sums)
      for (V& sum : row) sum = start;
    const int64_t bottom = std::min(extent.bottom, rows + mask.height - 1);
    const int64_t groups = Order::byRows || mask.width < 8 ? mask.width : mask.width / 8 * 8;
    for (int64_t begin = 0, end = groups; begin < mask.width; begin = end, end = mask.width) {
      Image<const S> row{windows.row(y) + x, windows.step};
      Image<const K> taps{mask.first, mask.step};
      const auto fold = [&](auto results, int64_t r) __attribute__((always_inline)) {
        if (begin == 0) fetchLater(row.first);
        if (y + r >= extent.top && y + r < bottom)
          add(results, sums, {row.first, x, lanes, taps.first, r, y + r == extent.top}, begin, end);
        row.first = row.row(1), taps.first = taps.row(1);
      };
      // The first rows lie in the upper windows alone, the last ones in the lower.
      const auto inThreePhases = [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
        (fold(Results<0, i>(), i), ...);                                             // windows begin
        for (int64_t r = R - 1; r < mask.height; r++) fold(Results<0, R - 1>(), r);  // all have this row
        (fold(Results<i + 1, R - 1>(), mask.height + i), ...);                       // windows end
      };
      if constexpr (inPhases)
        inThreePhases(std::make_integer_sequence<int, R - 1>());
      else
        for (int64_t r = 0; r < mask.height + R - 1; r++) fold(Results<0, R - 1>(), r);
    }
#pragma unroll
    for (int q = 0; q < R; q++)
      if (y + q < rows) finish(y + q, x, lanes, sums[q]);
  }

  // Low masks slide down, where all rows exist that they meet: results that are complete make room for the next ones.
  bool canSlide() const {
    const bool isKnown = Order::chain || mask.width == mask.height, isMedium = mask.height == 5 || mask.height == 7;
    return isReady<K> && (Order::byRows || mask.width <= 8) &&
           (mask.height == 3 || (registers <= 4 && isKnown && isMedium));
  }
  // The results of rows y to `end`.
  [[gnu::always_inline]] void slide(int64_t y, int64_t end, int64_t x, ManyLanes lanes) const {
    if constexpr (!isReady<K>) return;
    if constexpr (registers <= 4) {
      constexpr int grouped = !Order::chain;
      if (mask.height == 7) {  // The sums of seven rows leave no room for four registers of each.
        constexpr int R = registers == 4 ? 2 : registers;
        return inParts<R>(
            x, lanes, [=](const auto& part, auto... at) { part.template slideRows<7, 7 * grouped>(y, end, at...); });
      }
      if (mask.height == 5) return slideRows<5, 5 * grouped>(y, end, x, lanes);
      if (mask.width == 3) return slideRows<3, 3>(y, end, x, lanes);
    }
    slideRows<3>(y, end, x, lanes);
  }

  // Whether the first, the last and all other rows of a mask have code of their own, so that nothing is asked on the
  // way.
  static constexpr bool inPhases = Order::chain && registers > 1;

  using V = Vec<T, N>;
  template <int first, int last>
  using Results = std::integer_sequence<int, first, last>;

  // The same for masks of R rows, in a function of its own: others would take registers from it. Chains also keep
  // taps in registers, if their number is known.
  template <int R, int columns = 0>
  [[gnu::noinline, gnu::force_align_arg_pointer]] void slideRows(int64_t y, int64_t end, int64_t x,
                                                                 ManyLanes lanes) const {
    BlockSums self = *this;  // which no store changes: reading it again would have to wait for them
    K held[R * columns + 1];
    if constexpr (Order::chain && columns > 0) {
#pragma unroll
      for (int i = 0; i < R * columns; i++)
        held[i] = Image<const K>{mask.first, mask.step}.row(i / columns)[i % columns * mask.next];
      self.mask = {held, columns, R};
    }
    V sums[R][registers] = {};
    Image<const S> row{windows.row(y) + x, windows.step};
    for (int64_t r = y - R + 1; r < end; r++, row.first = row.row(1)) {
      fetchLater(row.first);
#pragma unroll
      for (int q = 0; q < R; q++)
#pragma unroll
        for (int v = 0; v < registers; v++) sums[q][v] = q + 1 < R ? sums[q + 1][v] : V(self.start);
      const K* const lastTaps = Image<const K>{self.mask.first, self.mask.step}.row(R - 1);
      self.template add<columns>(Results<0, R - 1>(), sums, {row.first, x, lanes, lastTaps, R - 1, false}, 0,
                                 self.mask.width);
      if (r >= y) self.finish(r, x, lanes, sums[0]);
    }
  }

  // Asks for the samples that the next block but one reads of a row.
  [[gnu::always_inline]] static void fetchLater(const S* row) {
    if (registers > 1) prefetch<width>(row + 2 * width);
  }

  [[gnu::always_inline]] void finish(int64_t y, int64_t x, ManyLanes lanes, const V (&sums)[registers]) const {
    constexpr int together = registers == 6 ? 2 : registers == 3 ? 1 : registers;
#pragma unroll
    for (int v = 0; v < registers; v += together)
      put(y, x + v * N, Lanes(lanes >> (v * N)), joined<together>(sums + v));
  }

  template <int count>
  static Vec<T, N * count> joined(const V* v) {
    Vec<T, N * count> all;
    __builtin_memcpy(&all, v, sizeof all);
    return all;
  }

  // The factor of the samples in register v.
  V factor(const K& tap, int v) const {
    if constexpr (std::is_arithmetic_v<K>)
      return T(tap);
    else
      return tap[registers > 1 ? v % K::period : phase];
  }

  // A row of the source that the windows of a block have. It is row r in the window of result 0, where it meets `taps`,
  // r - 1 in that of result 1, and so on.
  struct Row {
    const S* first;  // at sample x
    int64_t x;
    ManyLanes lanes;
    const K* taps;
    int64_t r;
    bool isTop;  // no rows above it count
  };
  bool meets(const Row& row, int q) const { return inPhases || (row.r >= q && row.r - q < mask.height); }
  const K* tapsOf(const Row& row, int q) const { return Image<const K>{row.taps, -mask.step}.row(q); }
  int64_t nextTap() const { return isReady<K> && !std::is_arithmetic_v<K> ? 1 : mask.next; }  // 1 makes short addresses

  // The samples in column j of the windows, for register v.
  [[gnu::always_inline]] V samples(const Row& row, int64_t j, int v) const {
    const S* const p = Image<const S>{row.first + v * N, distance}.row(j);
    if constexpr (registers > 1) return to<T>(load<N>(p));
    if (extent.right == Extent::endless) return to<T>(load<N>(p, Lanes(row.lanes)));
    const int64_t at = row.x + j * (distance / int64_t(sizeof(S)));
    const Lanes there =
        firstLanes(std::max<int64_t>(extent.right - at, 0)) & ~firstLanes(std::max<int64_t>(extent.left - at, 0));
    return to<T>(load<N>(p, Lanes(row.lanes) & there));
  }

  // Adds the products of a row's columns from `begin` to `end` to the results from `first` to `last`.
  template <int columns = 0, int first, int last>
  [[gnu::always_inline]] void add(Results<first, last> results, V (*sums)[registers], const Row& row, int64_t begin,
                                  int64_t end) const {
    if constexpr (Order::chain) {
      addChain<columns>(results, sums, row, begin, end);
    } else if constexpr (columns > 0) {
      addGroup<columns>(results, sums, row, begin);
    } else {
      for (; end - begin >= 8; begin += 8) addGroup<8>(results, sums, row, begin);
      withOneOf<1, 2, 3, 4, 5, 6, 7>(
          end - begin, [&]<int rest>(std::integral_constant<int, rest>)
                           __attribute__((always_inline)) { addGroup<rest>(results, sums, row, begin); });
    }
  }

  // Adds one column after the other.
  template <int columns, int first, int last>
  [[gnu::always_inline]] void addChain(Results<first, last>, V (*sums)[registers], const Row& row, int64_t begin,
                                       int64_t end) const {
    V s[registers];
#pragma unroll
    for (int v = 0; v < registers; v++) s[v] = samples(row, begin, v);
    // Goes on to the samples of column j: most registers take them from their neighbours. Small samples are better
    // read.
    const auto advance = [&](int64_t j) __attribute__((always_inline)) {
      constexpr int apart = registers > 1 && sizeof(S) >= 4 ? Order::apart : 0, end = registers - 1,
                    read = apart < 0 ? 0 : end;
#pragma unroll
      for (int v = 0; v < end; v++) {
        if constexpr (apart > 0) s[v] = later<apart>(s[v], s[v + 1]);
        if constexpr (apart < 0) s[end - v] = later<N + apart>(s[end - v - 1], s[end - v]);
        if constexpr (apart == 0) s[v] = samples(row, j, v);
      }
      s[read] = samples(row, j, read);
    };
    const auto column = [&](int64_t j) __attribute__((always_inline)) {
#pragma unroll
      for (int q = first; q <= last; q++) {
        if (!meets(row, q)) continue;
        const K& tap = tapsOf(row, q)[j * nextTap()];
#pragma unroll
        for (int v = 0; v < registers; v++) sums[q][v] = fma(s[v], factor(tap, v), sums[q][v]);
      }
    };
    column(begin);
#pragma unroll
    for (int j = 1; j < columns; j++) advance(j), column(j);
#pragma nounroll
    for (int64_t j = begin + std::max(columns, 1); j < end; j++) advance(j), column(j);
  }

  static constexpr int together = std::is_arithmetic_v<K> && registers > 1 ? 2 : 1;  // registers with taps in common
  using Together = Vec<T, N * together>;

  // Adds m columns from `begin` on at once, by the order's own formula.
  template <int m, int first, int last>
  [[gnu::always_inline]] void addGroup(Results<first, last>, V (*sums)[registers], const Row& row,
                                       int64_t begin) const {
#pragma unroll
    for (int v = 0; v < registers; v += together) {
      Together s[m];
      neighbours(row, begin, v, s);
#pragma unroll
      for (int q = first; q <= last; q++) {
        if (!meets(row, q)) continue;
        const K* const tap = tapsOf(row, q) + begin * nextTap();
        const auto add = [&](const auto* t) __attribute__((always_inline)) {
          return Order::add(joined<together>(sums[q] + v), t, s, (row.r == q || row.isTop) && begin == 0);
        };
        Together sum;
        if constexpr (std::is_arithmetic_v<K>) {
          sum = add(tap);
        } else {
          V t[m];
#pragma unroll
          for (int j = 0; j < m; j++) t[j] = factor(tap[j * nextTap()], v);
          sum = add(t);
        }
        __builtin_memcpy(sums[q] + v, &sum, sizeof sum);
      }
    }
  }

  // The samples in m columns from `begin` on, for the registers from v on. One of two registers shuffles its
  // neighbours, the other reads them: neither way could keep up alone.
  template <int m>
  [[gnu::always_inline]] void neighbours(const Row& row, int64_t begin, int v, Together (&s)[m]) const {
    if constexpr (Order::apart > 0 && registers > 1) {
      constexpr int reach = (m - 1) * Order::apart, more = (reach + N - 1) / N;
      V ahead[1 + more];
#pragma unroll
      for (int i = 0; i <= more; i++)
        ahead[i] = i < together ? samples(row, begin, v + i)
                                : to<T>(load<N>(Image<const S>{row.first + (v + i) * N, distance}.row(begin),
                                                firstLanes(reach + N - i * N)));
      const auto take = [&]<int j>(std::integral_constant<int, j>) __attribute__((always_inline)) {
        constexpr int lane = j * Order::apart;
        V parts[together] = {later<lane % N>(ahead[lane / N], ahead[lane / N + (lane % N > 0)])};
        if constexpr (together > 1) parts[1] = samples(row, begin + j, v + 1);
        s[j] = joined<together>(parts);
      };
      const auto all = [&]<int... j>(std::integer_sequence<int, j...>) __attribute__((always_inline)) {
        (take(std::integral_constant<int, j>()), ...);
      };
      all(std::make_integer_sequence<int, m>());
    } else {
#pragma unroll
      for (int j = 0; j < m; j++) {
        V parts[together];
#pragma unroll
        for (int i = 0; i < together; i++) parts[i] = samples(row, begin + j, v + i);
        s[j] = joined<together>(parts);
      }
    }
  }
};

// Writes results of a block, and fetches the place so many blocks further on in the row ahead: the machine doesn't
// foresee rows that are written by turns.
template <int blocks, class V>
[[gnu::always_inline]] inline void putAhead(Element<V>* p, V v, Lanes lanes) {
  constexpr int n = laneCount<V>;
  prefetch<n>(p + blocks * n);
  put(p, v, lanes);
}

// Calls put(y, x, lanes, sums) with the sums of the windows from sample x of row y on; `lanes` says which of them are
// wanted. Rows have n samples, whose neighbours in a window stand `distance` bytes apart. Sums begin with `start`: -0.0
// keeps the sign of a zero that a single product gives.
template <class Order, class T, class S, class K, class Put>
[[gnu::noinline, gnu::force_align_arg_pointer]] void correlate(Image<const S> windows, int64_t n, int64_t rows,
                                                               int64_t distance, const Mask<K>& mask, T start,
                                                               const Put& put, const Extent& extent = {}) {
  constexpr int N = 64 / sizeof(T), period = periodOf<K>;
  int64_t left = n, right = n;  // between them stand blocks, whose samples all exist
  const auto sumUp = [&]<int registers>(std::integral_constant<int, registers>, int64_t begin, int64_t end) {
    BlockSums<Order, registers, T, S, K, Put>{windows, rows, distance, mask, start, put, extent}.sumUp(begin, end);
  };
  if constexpr (isReady<K> || Order::chain) {
    constexpr int registers = period == 3 ? (Order::chain ? 6 : 3) : 4, few = period == 3 ? 3 : 2;
    const int64_t reach = (mask.width - 1) * (distance / int64_t(sizeof(S)));
    const int64_t from = std::max<int64_t>(0, extent.left - std::min<int64_t>(0, reach));
    const int64_t to = std::min(n, extent.right - std::max<int64_t>(0, reach));
    if (to - from >= few * N && (isReady<K> || mask.height >= 4)) {
      // Narrower blocks take what would fill no more than half of a wide one.
      const int64_t rest = (to - from) % (registers * N);
      const int64_t wide = to - from < registers * N ? from : rest <= few * N ? to - rest : to;
      left = from, right = to;
      if (wide > from) sumUp(std::integral_constant<int, registers>(), from, wide);
      if (wide < to) sumUp(std::integral_constant<int, few>(), wide, to);
    }
  }
  sumUp(std::integral_constant<int, 1>(), 0, left), sumUp(std::integral_constant<int, 1>(), right, n);
}

}  // namespace olmi

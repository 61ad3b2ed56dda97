// Plans of Fourier transforms: how large they are, and what stands in them.
#include "transform/plan.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <new>
#include <numeric>

#include "transform/butterfly.h"
#include "transform/fft.h"

namespace olmi::fourier {
namespace {

int64_t roundDown(int64_t bytes) { return bytes & ~int64_t(63); }
int64_t roundUp(int64_t bytes) { return roundDown(bytes + 63); }
bool isPowerOfTwo(int64_t n) { return std::has_single_bit(uint64_t(n)); }
bool isFlag(int flag) {
  return flag == FftDivFwdByN || flag == FftDivInvByN || flag == FftDivBySqrtN || flag == FftNoDiv;
}

// ---- The sizes that callers allocate. They are part of the interface: programs keep them, and buffers made for one
// version must suit the next. The plans below use what they need of them.

// A long vector of 2^order points, which is transformed as rows of 2^longRow(order).
constexpr int firstLongOrder = 19;
int longRow(int order) { return order - (order < 23 ? 4 : 8); }
int64_t longPlan(int order) {
  int row = longRow(order);
  return (4LL << order) + (row < firstLongOrder ? roundDown((8LL << row) + 71) : longPlan(row));
}
int64_t longWork(int order) {
  int row = longRow(order);
  return std::max(order < 23 ? 8LL << 10 : 8LL << 14, row < firstLongOrder ? 8LL << row : longWork(row));
}

int64_t tablesOfOrder(int order) {
  int64_t n = 1LL << order;
  return order < firstLongOrder ? roundDown(8 * n + 71) + roundDown(n + 67) : longPlan(order) + n / 1024 + 4160;
}
int64_t workOfOrder(int order) {
  return order < 7 ? 0 : order < firstLongOrder ? (8LL << order) + 64 : std::max<int64_t>(longWork(order), 65536) + 64;
}

// The radices by which the sizes of other lengths are counted, the last one for the step that reads the points. None if
// a prime factor is too large.
struct FactorList {
  std::array<int, 20> radix;
  int count = 0;

  void append(int r) {
    if (r == 3 && count && radix[0] == 2 && (count == 1 || radix[1] != 4))
      radix[0] = 6;
    else
      radix[count++] = r;
  }
};

FactorList factorise(int64_t n) {
  FactorList list;
  int64_t rest = n;
  if (std::countr_zero(uint64_t(n)) % 2) list.append(2), rest /= 2;
  for (; rest % 4 == 0; rest /= 4) list.append(4);
  for (int r = 3; r * r <= rest;)
    if (rest % r == 0)
      list.append(r), rest /= r;
    else if ((r += 2) > 50)
      return {};
  if (!list.count || rest > (n % 4 ? 50 : 150)) return {};
  list.append(int(rest));

  auto& radix = list.radix;
  if (radix[1] == 4) {
    radix[0] *= 4;
    std::copy(radix.begin() + 2, radix.begin() + list.count--, radix.begin() + 1);
  }
  if (radix[0] % 2 == 0) std::swap(radix[0], radix[list.count - 1]);
  return list;
}

void addFactored(int64_t n, const FactorList& list, Sizes* sizes) {
  int64_t points = n, blocks = 1, scratch = 0;
  int lastPrime = 0;
  auto addRoots = [&](int radix) {
    if (radix == 16 || radix <= 13 || radix == lastPrime) return;
    sizes->plan += roundUp(16 * radix);
    lastPrime = radix;
  };
  for (int i = 0; i + 1 < list.count; i++) {
    int radix = list.radix[i];
    bool last = i + 2 == list.count;
    addRoots(radix);
    if (last) addRoots(list.radix[i + 1]);
    sizes->plan += roundUp(8 * points);
    if (last) sizes->plan += roundUp(4 * blocks);
    blocks = points > 2000 ? 1 : blocks * radix;
    points /= radix;
    if (radix > 13) scratch = std::max<int64_t>(scratch, points % 4 ? radix : 4 * radix);
    if (last && points > 13 && points != 16) scratch = std::max(scratch, points);
  }
  sizes->work += roundUp(8 * (n + scratch) + 128);
}

// The length of the convolution that transforms n points.
int64_t chirpLength(int64_t n) {
  for (int64_t scale = 1; scale <= 32; scale *= 2)
    for (int64_t length : {128, 144, 160, 192, 200})
      if (length * scale >= 2 * n - 1) return length * scale;
  return std::bit_ceil(uint64_t(2 * n - 1));
}
bool needsChirp(int64_t n) { return n > 50 && !isPowerOfTwo(n) && !factorise(n).count; }

// ---- Plans.

// The memory behind a plan's record, given out from the front in whole cache lines.
struct Memory {
  char *next, *end;

  template <class T>
  T* take(int64_t count) {
    char* result = next;
    next += roundUp(count * sizeof(T));
    return reinterpret_cast<T*>(result);
  }
};

constexpr void writeRoot(float* re, float* im, int64_t k, int64_t n) {
  *re = float(cosine(k, n)), *im = float(-sine(k, n));
}

// exp(-2 pi i j k / n) for k < s and `width` numbers j from `first` on, as Factors describes them. Returns the end.
constexpr float* writeFactors(float* to, int first, int width, int64_t s, int64_t n) {
  for (int64_t k = 0; k < s; k++, to += 2 * width)
    for (int i = 0; i < width; i++) writeRoot(to + i, to + width + i, k * (first + i), n);
  return to;
}
float* writeRoots(float* to, int radix) {
  for (int i = 0; i < Stages::rootFloats(radix) / 2; i++, to += 2) writeRoot(to, to + 1, i, radix);
  return to;
}

Roots writeRoots(int64_t n, int64_t count, Memory& memory) {
  auto coarse = memory.take<float>(2 * ((count + 1023) / 1024));
  auto fine = memory.take<float>(2 * std::min<int64_t>(count + 7, 1024));
  for (int64_t k = 0; k < count; k += 1024) writeRoot(coarse + k / 512, coarse + k / 512 + 1, k, n);
  for (int64_t k = 0; k < std::min<int64_t>(count, 1024); k++) {
    float* to = fine + k / 8 * 16 + k % 8;
    writeRoot(to, to + 8, k, n);
  }
  return {coarse, fine};
}

// Up to 64 points of 2^n have no room in their plans, and need none.
constexpr int smallOrders = 7;
constexpr auto smallTables = [] {
  std::array<std::array<float, 128>, smallOrders> tables{};
  for (int order = 0; order < smallOrders; order++) {
    int lanes = std::min(8, 1 << order);
    writeFactors(tables[order].data(), 0, lanes, (1 << order) / lanes, 1 << order);
  }
  return tables;
}();

bool isLargePrime(int64_t n) { return n > 16 && n <= largestRadix && std::gcd(n, 2 * 3 * 5 * 7 * 11 * 13) == 1; }

// The radices of a transform within a lane, the last one for the step that reads the points. Eight points at a time fit
// the registers best; the last step may take more.
bool isStep(int64_t n) { return (n <= 8 && n != 6) || n == 11 || n == 13 || n == 16 || isLargePrime(n); }
void chooseRadices(int64_t n, uint8_t* radices) {
  while (!isStep(n)) {
    int radix = 8;
    for (int next : {7, 5, 4, 3, 2, 11, 13, 17})
      if (n % radix) radix = next;
    while (n % radix) radix += 2;
    *radices++ = radix;
    n /= radix;
  }
  *radices = n;
}

int64_t tableFloats(int64_t n, const uint8_t* radices) {
  int64_t floats = 2 * n + Stages::rootFloats(*radices), points = n / *radices;
  for (radices++; points != *radices; points /= *radices++)
    floats += 2 * (*radices - 1) * (points / *radices) + Stages::rootFloats(*radices);
  return floats + Stages::rootFloats(*radices);
}

// Vectors hold 8 lanes, or 4, 2 and 1 for the rest, and one lane takes as long as 8.
double costOfLane(int lanes) { return double(lanes / 8 + std::popcount(unsigned(lanes % 8))) / lanes; }

// The cheapest number of lanes whose tables fit the plan.
void chooseLanes(int64_t n, int64_t room, uint8_t* radices) {
  double best = 2;
  for (int lanes = 1; lanes <= std::min<int64_t>(n, largestRadix); lanes++) {
    if (n % lanes || (lanes > 16 && !isLargePrime(lanes)) || costOfLane(lanes) >= best) continue;
    uint8_t choice[sizeof Plan::radices]{uint8_t(lanes)};
    chooseRadices(n / lanes, choice + 1);
    if (tableFloats(n, choice) * int64_t(sizeof(float)) > room) continue;
    best = costOfLane(lanes);
    std::copy(std::begin(choice), std::end(choice), radices);
  }
}

void setTransform(Plan& plan, int64_t n, Memory& memory, char* scratch);

const Plan* nested(int64_t n, Memory& memory, char* scratch = nullptr) {
  Plan* plan = new (memory.take<Plan>(1)) Plan{};
  plan->scale[Forward] = plan->scale[Inverse] = 1;
  setTransform(*plan, n, memory, scratch);
  return plan;
}

void setLanes(Plan& plan, int64_t n, Memory& memory) {
  plan.work = n > 64 ? roundUp(8 * n) : 0;
  if (n <= 64 && isPowerOfTwo(n)) {
    plan.radices[0] = std::min<int64_t>(n, 8);
    plan.radices[1] = n / plan.radices[0];
    plan.table = smallTables[std::countr_zero(uint64_t(n))].data();
    return;
  }
  chooseLanes(n, memory.end - memory.next, plan.radices);
  const uint8_t* radices = plan.radices;
  float* to = memory.take<float>(tableFloats(n, radices));
  plan.table = to;
  to = writeRoots(writeFactors(to, 0, *radices, n / *radices, n), *radices);
  for (int64_t points = n / *radices++; points != *radices; points /= *radices++)
    to = writeRoots(writeFactors(to, 1, *radices - 1, points / *radices, points), *radices);
  writeRoots(to, *radices);
}

// 2^order = rows * columns points, the columns half of the order.
void setSquare(Plan& plan, int64_t n, Memory& memory) {
  int order = std::countr_zero(uint64_t(n));
  int64_t columns = 1LL << order / 2, rows = n / columns;
  plan.columns = nested(rows, memory);
  plan.rows = nested(columns, memory);
  plan.work = std::min(64 * rows, workOfOrder(order) - 64);
  plan.table = writeFactors(memory.take<float>(16 * rows), 0, 8, rows, n) - 16 * rows;
  plan.between = writeRoots(n, n, memory);
}

// A transform as a convolution: X(k) = q(k) * sum of (x(j) q(j)) * conj(q(k - j)), q(k) = exp(-pi i k k / n).
void setChirp(Plan& plan, int64_t n, Memory& memory, char* scratch) {
  int64_t length = chirpLength(n);
  auto chirp = memory.take<Complex32f>(n), filter = memory.take<Complex32f>(length);
  plan.rows = nested(length, memory);
  plan.work = roundUp(8 * length) + plan.rows->work;
  plan.chirp = chirp, plan.filter = filter;
  std::fill(filter, filter + length, Complex32f{});
  for (int64_t k = 0; k < n; k++) {
    writeRoot(&chirp[k].re, &chirp[k].im, k * k % (2 * n), 2 * n);
    filter[k] = filter[(length - k) % length] = {chirp[k].re / length, -chirp[k].im / length};
  }
  transform(*plan.rows, Forward, filter, filter, scratch);
}

void setTransform(Plan& plan, int64_t n, Memory& memory, char* scratch) {
  plan.length = n;
  if (needsChirp(n))
    setChirp(plan, n, memory, scratch);
  else if (isPowerOfTwo(n) && n >= 1 << firstLongOrder)
    setSquare(plan, n, memory);
  else
    setLanes(plan, n, memory);
}

}  // namespace

StatusCode sizesOfOrder(int order, int flag, bool real, Sizes* sizes) {
  if (order < 0 || order > 30) return ErrFftOrder;
  if (!isFlag(flag)) return ErrFftFlag;
  if (order > 28 + real) return ErrFftOrder;
  int64_t n = 1LL << order, split = order < 19 ? roundDown(2 * n + 63) : roundDown(n / 512 + 8255);
  *sizes = {order < (real ? 5 : 7) ? 208 : 256, order < 11 ? 0 : roundDown(n + 67) + 64, workOfOrder(order - real)};
  if (order - real >= 7) sizes->plan += tablesOfOrder(order - real);
  if (real && order >= 5) sizes->plan += 2 * split;
  return Ok;
}

StatusCode sizesOfLength(int64_t length, int flag, bool real, Sizes* sizes) {
  if (length < 1) return ErrSize;
  if (!isFlag(flag)) return ErrFftFlag;
  Sizes s{768};
  int64_t n = real && length % 2 == 0 ? length / 2 : length;
  if (length > 16 && isPowerOfTwo(length)) {
    Sizes inner;
    if (StatusCode error = sizesOfOrder(std::countr_zero(uint64_t(length)), flag, real, &inner)) return error;
    s = {768 + roundUp(inner.plan), roundUp(inner.init), roundUp(inner.work)};
  } else if (length > 16) {
    if (length >= 1 << 27) return ErrSize;
    s.init = roundUp(8 * length);
    if (n < length) s.plan += 2 * roundUp(8 * ((length + 3) / 4));
    FactorList list = n > 16 ? factorise(n) : FactorList{};
    if (list.count) {
      addFactored(n, list, &s);
    } else if (n > 16 && n <= 50) {
      s.plan += roundUp(16 * n);
      s.work += roundUp(n == length && real ? 4 * n : 8 * n);
    } else if (n > 50) {
      if (n >= 1 << 26) return ErrSize;
      int64_t convolution = chirpLength(n);
      Sizes inner;
      if (StatusCode error = sizesOfLength(convolution, FftNoDiv, false, &inner)) return error;
      int64_t work = roundUp(inner.work) + 8 * convolution + 64;
      s.plan += roundUp(8 * n) + roundUp(8 * convolution) + roundUp(inner.plan);
      s.init += roundUp(2 * n) + roundUp(inner.init) + roundUp(work);
      s.work = roundUp(inner.work) + roundUp(work);
    }
  }
  for (int64_t* size : {&s.plan, &s.init, &s.work})
    if (*size) *size += 64;
  *sizes = s;
  return Ok;
}

const Plan* build(char* block, int64_t bytes, int64_t length, int flag, bool real, char* scratch) {
  Plan* plan = new (block) Plan{};
  Memory memory{block + roundUp(sizeof(Plan)), block + bytes};
  float scale = flag == FftDivBySqrtN ? float(1 / std::sqrt(double(length))) : 1 / float(length);
  plan->scale[Forward] = flag & (FftDivFwdByN | FftDivBySqrtN) ? scale : 1;
  plan->scale[Inverse] = flag & (FftDivInvByN | FftDivBySqrtN) ? scale : 1;
  plan->halved = real && length % 2 == 0 && length > 16;
  if (plan->halved) {
    plan->split = writeRoots(length, (length + 2) / 4, memory);
    plan->scale[Forward] /= 2;  // the spectrum is made from half the transform
  }
  setTransform(*plan, plan->halved ? length / 2 : length, memory, scratch);
  return plan;
}

}  // namespace olmi::fourier

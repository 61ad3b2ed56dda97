// Builds the plans of Fourier transforms.
#include "fourier/plan.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <new>
#include <numeric>

#include "core/control.h"
#include "core/parts.h"
#include "fourier/butterfly.h"
#include "fourier/fft.h"

namespace olmi::fourier {

constexpr Turns turns = [] {
  Turns t{};
  for (int k = 0; k < 1024; k++) t.re[k] = float(cosine(k, 1024)), t.im[k] = float(-sine(k, 1024));
  return t;
}();

namespace {

// exp(-2 pi i k / n). Most plans for tiles of images find it in the table, whose last bits would be others in another
// rounding mode.
constexpr void writeRoot(float* re, float* im, int64_t k, int64_t n) {
  if (n <= 1024 && isPowerOfTwo(n) && (std::is_constant_evaluated() || roundsToNearest())) {
    const int64_t turn = k * 1024 / n % 1024;
    *re = turns.re[turn], *im = turns.im[turn];
  } else {
    *re = float(cosine(k, n)), *im = float(-sine(k, n));
  }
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

RootsInPlan writeRoots(int64_t n, int64_t count, Parts& memory) {
  const int64_t fineCount = std::min<int64_t>(roundUp(count, 8), 1024);  // they are read in whole groups
  auto coarse = memory.take<float>(2 * ((count + 1023) / 1024));
  auto fine = memory.take<float>(2 * fineCount);
  for (int64_t k = 0; k < count; k += 1024) writeRoot(coarse + k / 512, coarse + k / 512 + 1, k, n);
  for (int64_t k = 0; k < fineCount; k++) {
    float* to = fine + k / 8 * 16 + k % 8;
    writeRoot(to, to + 8, k, n);
  }
  return {coarse, fine};
}

// For each order there is the fastest number of lanes.
constexpr int smallLanes[smallOrders] = {1, 2, 4, 4, 4, 4, 8};

}  // namespace

constexpr std::array<std::array<float, 128>, smallOrders> smallTables = [] {
  std::array<std::array<float, 128>, smallOrders> tables{};
  for (int order = 0; order < smallOrders; order++) {
    const int lanes = smallLanes[order];
    writeFactors(tables[order].data(), 0, lanes, (1 << order) / lanes, 1 << order);
  }
  return tables;
}();

namespace {

bool isLargePrime(int64_t n) { return n > 16 && n <= largestRadix && std::gcd(n, 2 * 3 * 5 * 7 * 11 * 13) == 1; }

// The radices of a transform within a lane, from the last step to the first. Eight points at a time fit the registers
// best. The first step, which needs no factors, has the largest radix.
bool isStep(int64_t n) { return (n <= 8 && n != 6) || n == 11 || n == 13 || n == 16 || isLargePrime(n); }
void chooseRadices(int64_t n, uint8_t* radices) {
  uint8_t* end = radices;
  while (!isStep(n)) {
    int radix = 8;
    for (int next : {7, 5, 4, 3, 2, 11, 13, 17})
      if (n % radix) radix = next;
    while (n % radix) radix += 2;
    *end++ = radix;
    n /= radix;
  }
  *end++ = n;
  std::sort(radices, end);
}

int64_t tableFloats(int64_t n, const uint8_t* radices) {
  int64_t floats = 2 * n + Stages::rootFloats(*radices), points = n / *radices;
  for (radices++; points != *radices; points /= *radices++)
    floats += 2 * (*radices - 1) * (points / *radices) + Stages::rootFloats(*radices);
  return floats + Stages::rootFloats(*radices);
}

// The time that a lane takes. Registers hold 8 lanes, or 4, 2 and 1 for the rest, and one lane takes as long as 8. So
// do 16 lanes of a long vector, if vectors come one by one. Pairs of rows fill the registers without that, and for
// columns 16 lanes are only a slow last step.
double costOfLane(int lanes, int64_t n, Use use) {
  const bool oneByOne = use == ForVectors || (use == ForRows && !fitPairs(n));
  if (lanes == 16 && n >= 256 && oneByOne) return 1.0 / 16;
  return double(lanes / 8 + std::popcount(unsigned(lanes % 8))) / lanes;
}

// The cheapest number of lanes whose tables fit the plan.
void chooseLanes(int64_t n, Use use, int64_t room, uint8_t* radices) {
  double best = 2;
  for (int lanes = 1; lanes <= std::min<int64_t>(n, largestRadix); lanes++) {
    if (n % lanes || (lanes > 16 && !isLargePrime(lanes)) || costOfLane(lanes, n, use) >= best) continue;
    uint8_t choice[sizeof Plan::radices]{uint8_t(lanes)};
    chooseRadices(n / lanes, choice + 1);
    if (tableFloats(n, choice) * int64_t(sizeof(float)) > room) continue;
    best = costOfLane(lanes, n, use);
    std::copy(std::begin(choice), std::end(choice), radices);
  }
}

void setTransform(Plan& plan, int64_t n, Use use, Parts& memory, char* scratch);

const Plan* nested(int64_t n, Use use, Parts& memory) {
  Plan* plan = new (memory.take<Plan>()) Plan{};
  plan->scale[Forward] = plan->scale[Inverse] = 1;
  setTransform(*plan, n, use, memory, nullptr);
  return plan;
}

void setLanes(Plan& plan, int64_t n, Use use, Parts& memory) {
  plan.work = n > 64 ? roundUp(8 * n) : 0;
  if (n <= 64 && isPowerOfTwo(n)) {
    const int order = std::countr_zero(uint64_t(n));
    plan.radices[0] = smallLanes[order];
    plan.radices[1] = n / plan.radices[0];
    return;
  }
  chooseLanes(n, use, memory.bytesLeft(), plan.radices);
  const uint8_t* radices = plan.radices;
  float* to = memory.take<float>(tableFloats(n, radices));
  plan.ownTable = to;
  to = writeRoots(writeFactors(to, 0, *radices, n / *radices, n), *radices);
  for (int64_t points = n / *radices++; points != *radices; points /= *radices++)
    to = writeRoots(writeFactors(to, 1, *radices - 1, points / *radices, points), *radices);
  writeRoots(to, *radices);
}

// Sees 2^order points as an image of 2^(order / 2) columns.
void setSquare(Plan& plan, int64_t n, Parts& memory) {
  int order = std::countr_zero(uint64_t(n));
  int64_t columns = 1LL << order / 2, rows = n / columns;
  Sizes sizes;
  sizesOfOrder(order, FftNoDiv, false, &sizes);
  plan.columns = nested(rows, ForColumns, memory);
  plan.rows = nested(columns, ForVectors, memory);
  plan.work = std::min(64 * rows, sizes.work - 64);
  plan.ownTable = writeFactors(memory.take<float>(16 * rows), 0, 8, rows, n) - 16 * rows;
  plan.between = writeRoots(n, n, memory);
}

// A transform as a convolution: X(k) = q(k) * sum of (x(j) q(j)) * conj(q(k - j)), q(k) = exp(-pi i k k / n).
void setChirp(Plan& plan, int64_t n, int64_t length, Parts& memory, char* scratch) {
  auto chirp = memory.take<Complex32f>(n), filter = memory.take<Complex32f>(length);
  plan.convolution = nested(length, ForVectors, memory);
  plan.work = roundUp(8 * length) + plan.convolution->work;
  plan.chirp = chirp, plan.filter = filter;
  std::fill(filter, filter + length, Complex32f{});
  for (int64_t k = 0; k < n; k++) {
    writeRoot(&chirp[k].re, &chirp[k].im, k * k % (2 * n), 2 * n);
    filter[k] = filter[(length - k) % length] = {chirp[k].re / length, -chirp[k].im / length};
  }
  transformVector(*plan.convolution, Forward, filter, filter, scratch);
}

void setTransform(Plan& plan, int64_t n, Use use, Parts& memory, char* scratch) {
  plan.length = n;
  if (int64_t length = convolutionLength(n))
    setChirp(plan, n, length, memory, scratch);
  else if (isPowerOfTwo(n) && n >= 1 << firstLongOrder)
    setSquare(plan, n, memory);
  else
    setLanes(plan, n, use, memory);
}

}  // namespace

const Plan* build(char* block, int64_t bytes, int64_t length, int flag, bool real, char* scratch, Use use) {
  Parts memory(block, 64, bytes);
  Plan* plan = new (memory.take<Plan>()) Plan{};
  float scale = flag == FftDivBySqrtN ? float(1 / std::sqrt(double(length))) : 1 / float(length);
  plan->scale[Forward] = flag & (FftDivFwdByN | FftDivBySqrtN) ? scale : 1;
  plan->scale[Inverse] = flag & (FftDivInvByN | FftDivBySqrtN) ? scale : 1;
  plan->halved = real && length % 2 == 0 && length > 16;
  if (plan->halved) {
    plan->split = writeRoots(length, (length + 2) / 4, memory);
    plan->scale[Forward] /= 2;  // the spectrum is made from half the transform
  }
  setTransform(*plan, plan->halved ? length / 2 : length, use, memory, scratch);
  return plan;
}

}  // namespace olmi::fourier

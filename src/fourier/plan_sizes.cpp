// The sizes of the blocks that callers allocate for Fourier transforms. They are part of the interface: programs keep
// them, and a block made for one version must suit the next. So these formulas are frozen. Don't look for their terms
// in the plans, which hold other tables: they only have to fit.
#include <algorithm>
#include <array>
#include <bit>

#include "fourier/fft.h"
#include "fourier/plan.h"

namespace olmi::fourier {
namespace {

bool isFlag(int flag) {
  return flag == FftDivFwdByN || flag == FftDivInvByN || flag == FftDivBySqrtN || flag == FftNoDiv;
}

// Vectors of 2^19 points and more are counted as rows, and these as shorter ones, until they are short.
constexpr int firstLong = 19;
int rowOrder(int order) { return order - (order < 23 ? 4 : 8); }
int64_t factorBytes(int order) {
  return order < firstLong ? (8LL << order) + 64 : (4LL << order) + factorBytes(rowOrder(order));
}
int64_t rowBytes(int order) { return order < firstLong ? (8LL << order) + 64 : rowBytes(rowOrder(order)); }

// The radices by which the sizes of other lengths are counted. None if a prime factor is too large: then the vector is
// transformed by a convolution. (The steps of a plan have radices of their own.)
struct FactorList {
  std::array<int, 20> radix;
  int count = 0;

  void append(int r) {  // 2 and 3 become 6, unless there is a 4 between them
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
  const auto addRoots = [&](int radix) {  // of large primes, once for equal ones
    if (radix == 16 || radix <= 13 || radix == lastPrime) return;
    sizes->plan += roundUp(16 * radix);
    lastPrime = radix;
  };
  for (int i = 0; i + 1 < list.count; i++) {
    const int radix = list.radix[i];
    addRoots(radix);
    sizes->plan += roundUp(8 * points);
    if (i + 2 < list.count) blocks = points > 2000 ? 1 : blocks * radix;
    points /= radix;
    if (radix > 13) scratch = std::max<int64_t>(scratch, points % 4 ? radix : 4 * radix);
  }
  // The last radix has all points that are left.
  addRoots(int(points));
  sizes->plan += roundUp(4 * blocks);
  if (points > 13 && points != 16) scratch = std::max(scratch, points);
  sizes->work += roundUp(8 * (n + scratch) + 128);
}

void addConvolution(int64_t n, const Sizes& inner, int64_t length, Sizes* sizes) {
  const int64_t work = roundUp(inner.work) + 8 * length + 64;
  sizes->plan += roundUp(8 * n) + roundUp(8 * length) + roundUp(inner.plan);
  sizes->init += roundUp(2 * n) + roundUp(inner.init) + roundUp(work);
  sizes->work = roundUp(inner.work) + roundUp(work);
}

}  // namespace

int64_t convolutionLength(int64_t n) {
  if (n <= 50 || isPowerOfTwo(n) || factorise(n).count) return 0;
  for (int64_t scale = 1; scale <= 32; scale *= 2)
    for (int64_t length : {128, 144, 160, 192, 200})
      if (length * scale >= 2 * n - 1) return length * scale;
  return std::bit_ceil(uint64_t(2 * n - 1));
}

StatusCode sizesOfOrder(int order, int flag, bool real, Sizes* sizes) {
  if (order < 0 || order > 30) return ErrFftOrder;
  if (!isFlag(flag)) return ErrFftFlag;
  if (order > 28 + real) return ErrFftOrder;
  const int64_t n = 1LL << order;
  const int complexOrder = order - real;
  const bool hasTables = complexOrder >= 7, isSplit = real && order >= 5;
  *sizes = {hasTables || isSplit ? 256 : 208, order < 11 ? 0 : n + 128, hasTables ? rowBytes(complexOrder) : 0};
  if (hasTables)
    sizes->plan += factorBytes(complexOrder) +
                   (complexOrder < firstLong ? (1LL << complexOrder) + 64 : (1LL << complexOrder) / 1024 + 4160);
  if (isSplit) sizes->plan += 2 * (order < firstLong ? 2 * n : n / 512 + 8192);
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
    if (int64_t convolution = convolutionLength(n)) {
      if (n >= 1 << 26) return ErrSize;
      Sizes inner;
      if (StatusCode error = sizesOfLength(convolution, FftNoDiv, false, &inner)) return error;
      addConvolution(n, inner, convolution, &s);
    } else if (FactorList list = factorise(n); n > 16 && list.count) {
      addFactored(n, list, &s);
    } else if (n > 16) {
      s.plan += roundUp(16 * n);
      s.work += roundUp(n == length && real ? 4 * n : 8 * n);
    }
  }
  for (int64_t* size : {&s.plan, &s.init, &s.work})
    if (*size) *size += 64;
  *sizes = s;
  return Ok;
}

}  // namespace olmi::fourier

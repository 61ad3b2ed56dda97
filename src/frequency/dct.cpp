// Cosine transforms of images: rows, then columns. Most lengths go through the Fourier transform of a real vector in
// another order, whose spectrum is then turned; the shortest are sums of cosines.
#include <olmi/frequency.h>

#include <algorithm>
#include <bit>
#include <cassert>
#include <climits>
#include <cmath>
#include <new>
#include <span>

#include "core/math.h"
#include "core/quarters.h"
#include "fourier/butterfly.h"
#include "fourier/channels.h"
#include "fourier/fft.h"
#include "fourier/plan.h"

namespace olmi {
namespace {

using namespace fourier;

constexpr int longestShort = 35;
constexpr bool isShort(int64_t n) { return n <= longestShort; }

// cos(2 pi i / 4n) for a whole turn, for every short length n.
struct Waves {
  float at[2 * longestShort * (longestShort + 1)] = {};
  static constexpr int first(int n) { return 2 * n * (n - 1); }
  constexpr Waves() {
    for (int n = 1; n <= longestShort; n++)
      for (int i = 0; i < 4 * n; i++) at[first(n) + i] = float(cosine(i, 4 * n));
  }
};
constexpr Waves waves;

// n numbers of 16 vectors, one in each lane. The two halves share their cosines, up to the sign of the odd ones.
void transformShort(int n, Direction direction, Floats* x) {
  const float* wave = waves.at + Waves::first(n);
  const float mean = float(1 / std::sqrt(double(n))), others = float(std::sqrt(2 / double(n)));
  const int half = (n + 1) / 2;
  const auto next = [n](int turn, int step) { return turn + step < 4 * n ? turn + step : turn + step - 4 * n; };
  Floats part[2][(longestShort + 1) / 2];
  if (direction == Forward) {
    for (int i = 0; i < half; i++) {
      const Floats a = x[i], b = x[n - 1 - i];
      part[0][i] = 2 * i + 1 == n ? a : a + b;
      part[1][i] = a - b;
    }
    for (int k = 0; k < n; k++) {
      Floats sum = -0.0f;  // which changes nothing: the only term of a single sample may be -0
      for (int i = 0, turn = k; i < half; i++, turn = next(turn, 2 * k)) sum = fma(part[k % 2][i], wave[turn], sum);
      x[k] = sum * (k ? others : mean);
    }
  } else {
    for (int k = 0; k < n; k++) x[k] *= k ? others : mean;
    for (int i = 0; i < half; i++) {
      Floats sum[2] = {-0.0f, -0.0f};
      for (int k = 0, turn = 0; k < n; k++, turn = next(turn, 2 * i + 1))
        sum[k % 2] = fma(x[k], wave[turn], sum[k % 2]);
      part[0][i] = sum[0], part[1][i] = sum[1];
    }
    for (int i = 0; i < half; i++) x[n - 1 - i] = part[0][i] - part[1][i], x[i] = part[0][i] + part[1][i];
  }
}

// The transform along one side of an image. Short lengths need no tables.
struct Axis {
  int32_t length;
  const Plan* plan;
  const float* turns;  // for each k up to length / 2 the cosine and then the sine of pi k / 2 length, scaled

  int64_t half() const { return (length + 1) / 2; }

  // In the order 0, 2, 4 ... 5, 3, 1 a vector has a spectrum whose real and imaginary parts at k, turned by an angle,
  // are the coefficients k and length - k.
  void toSpectrumOrder(const float* x, float* v) const {
    part(x, v, v + length - 1);
    if (length % 2) v[length / 2] = x[length - 1];
  }
  void part(const float* __restrict x, float* __restrict low, float* __restrict high) const {
    for (int64_t i = 0; i < length / 2; i++) low[i] = x[2 * i], high[-i] = x[2 * i + 1];
  }
  void fromSpectrumOrder(const float* __restrict v, float* __restrict x) const {
    for (int64_t i = 0; i < length / 2; i++) x[2 * i] = v[i], x[2 * i + 1] = v[length - 1 - i];
    if (length % 2) x[length - 1] = v[length / 2];
  }
  void turn(const float* v, float* x) const {
    x[0] = v[0] * turns[0];
    turnPairs(v, turns, turns + half(), x, x + length);
    if (length % 2 == 0) x[length / 2] = v[length - 1] * turns[0];
  }
  // The results go to both ends of a vector, which don't overlap.
  void turnPairs(const float* __restrict v, const float* c, const float* s, float* __restrict low,
                 float* __restrict high) const {
    for (int64_t k = 1; k < half(); k++) {
      const float re = v[2 * k - 1], im = v[2 * k];
      low[k] = c[k] * re + s[k] * im;
      high[-k] = s[k] * re - c[k] * im;
    }
  }
  void turnBack(const float* __restrict x, float* __restrict v) const {
    const float *c = turns, *s = turns + half();
    v[0] = x[0] * c[0];
    for (int64_t k = 1; k < half(); k++) {
      const float a = x[k], b = x[length - k];
      v[2 * k - 1] = c[k] * a + s[k] * b;
      v[2 * k] = s[k] * a - c[k] * b;
    }
    if (length % 2 == 0) v[length - 1] = x[length / 2] * c[0];
  }
};

// Gives out the work buffer, whose size is part of the interface. The Fourier transform has its beginning, then a
// vector in the order of its spectrum; other vectors wait in the rest.
class Workspace {
 public:
  Workspace(const Axis& axis, std::span<char> buffer)
      : axis_(axis),
        fourier_(buffer.data()),
        ordered_(reinterpret_cast<float*>(fourier_ + workBytes(*axis.plan))),
        waiting_(reinterpret_cast<char*>(ordered_) + roundUp(4LL * axis.length)),
        room_(buffer.data() + buffer.size() - waiting_) {}

  bool hasRoomFor(int64_t vectors) const { return distance(vectors) >= 4LL * axis_.length; }
  Image<float> waiting(int64_t vectors) const {
    assert(hasRoomFor(vectors));
    return {reinterpret_cast<float*>(waiting_), distance(vectors)};
  }

  // A long vector; src may be dst.
  void transform(Direction direction, const float* src, float* dst) const {
    if (direction == Forward) {
      axis_.toSpectrumOrder(src, ordered_);
      realToSpectrum(*axis_.plan, Packed, ordered_, ordered_, fourier_);
      axis_.turn(ordered_, dst);
    } else {
      axis_.turnBack(src, ordered_);
      spectrumToReal(*axis_.plan, Packed, ordered_, ordered_, fourier_);
      axis_.fromSpectrumOrder(ordered_, dst);
    }
  }

 private:
  // From one waiting vector to the next. Where there is room, they take different lines of the nearest cache.
  int64_t distance(int64_t vectors) const {
    return std::min(roundDown(room_ / vectors, 16), roundUp(4LL * axis_.length) + 64);
  }

  const Axis& axis_;
  char* const fourier_;
  float* const ordered_;
  char* const waiting_;
  const int64_t room_;
};

// Stands at the first cache line of the caller's block; the tables of the axes follow.
struct ImagePlan {
  int32_t tag;
  int32_t workBytes;
  Axis x, y;
};
static_assert(sizeof(ImagePlan) <= 64);
enum Tag { ForwardDct = 31, InverseDct };

StatusCode sizesOfAxis(int64_t n, Sizes* s) {
  if (n < 16 && isPowerOfTwo(n)) {
    *s = {160, 0, 0};
  } else if (isShort(n) && !isPowerOfTwo(n)) {
    *s = {16 * n + 192, 0, 4 * n + 64};
  } else if (isPowerOfTwo(n)) {
    if (n > 1 << 27) return ErrSize;
    if (StatusCode error = sizesOfOrder(std::countr_zero(uint64_t(n)), FftNoDiv, true, s)) return error;
    *s = {s->plan + 4 * n + 192, s->init ? s->init + 64 : 0, s->work + 4 * n + 64};
  } else {
    if (n >= 1 << 25) return ErrSize;
    const int64_t points = n % 2 ? n : n / 2, length = std::bit_ceil(uint64_t(2 * points - 1));
    if (StatusCode error = sizesOfOrder(std::countr_zero(uint64_t(length)), FftNoDiv, false, s)) return error;
    const int64_t init = std::max(s->init, s->work);
    *s = {s->plan + 8 * (length + 3 * points) + 192, init ? init + 64 : 0, s->work + 8 * length + 64};
  }
  return Ok;
}

struct ImageSizes {
  Sizes total, x, y;
};

StatusCode measure(RoiSize roi, ImageSizes* s) {
  if (StatusCode error = size(wide(roi))) return error;
  const int64_t w = roi.width, h = roi.height;
  if (StatusCode error = sizesOfAxis(w, &s->x)) return error;
  if (StatusCode error = sizesOfAxis(h, &s->y)) return error;
  const int64_t plans = roundUp(s->x.plan) + (w == h ? 0 : roundUp(s->y.plan)) + 64;
  const int64_t init = roundUp(std::max(s->x.init, s->y.init));
  const int64_t work = roundUp(std::max(16 * w + s->x.work, 32 * h + s->y.work));
  s->total = w == 8 && h == 8 ? Sizes{128, 0, 1088} : Sizes{plans + 64, init ? init + 64 : 0, work + 64};
  return std::max({s->total.plan, s->total.init, s->total.work}) > INT_MAX ? ErrSizeOverflow : Ok;
}

StatusCode getSize(RoiSize roi, int* plan, int* init, int* work) {
  if (StatusCode error = pointers(plan, init, work)) return error;
  ImageSizes s;
  const StatusCode error = measure(roi, &s);
  if (error == ErrSizeOverflow) s.total = {};
  if (!error || error == ErrSizeOverflow)
    *plan = int(s.total.plan), *init = int(s.total.init), *work = int(s.total.work);
  return error;
}

StatusCode initialise(Tag tag, void* block, RoiSize roi, uint8_t* buffer) {
  if (StatusCode error = firstError(pointers(block), size(wide(roi)))) return error;
  char* next = cacheLine(block);
  auto image = new (next) ImagePlan{};  // without its tag until it is complete
  next += 64;
  ImageSizes s;
  const StatusCode error = measure(roi, &s);
  if (!buffer && (s.x.init || s.y.init)) return ErrNullPointer;
  if (error) return error;

  const auto axis = [&](int n, const Sizes& part) {
    Axis axis{n, nullptr, nullptr};
    if (isShort(n)) return axis;
    auto turns = reinterpret_cast<float*>(next);
    const int64_t half = axis.half(), bytes = roundUp(8 * half);
    const double scale = std::sqrt(2 / double(n)) / (tag == ForwardDct ? 1 : 2);
    for (int64_t k = 0; k < half; k++)
      turns[k] = float(scale * cosine(k, 4LL * n)), turns[half + k] = float(scale * sine(k, 4LL * n));
    turns[0] = float(1 / std::sqrt(double(n)));
    axis.turns = turns;
    axis.plan = build(next + bytes, roundUp(part.plan) - bytes, n, FftNoDiv, true, cacheLine(buffer));
    next += roundUp(part.plan);
    return axis;
  };
  image->x = axis(roi.width, s.x);
  image->y = roi.width == roi.height ? image->x : axis(roi.height, s.y);
  image->workBytes = int32_t(s.total.work - 64);
  image->tag = tag;
  return Ok;
}

// Up to 16 columns of up to 16 rows, a register each. `chosen` says which columns there are. Rows are taken four at a
// time, and each to its end: where they stand a multiple of 4 KiB apart, the nearest cache holds no more than eight.
void readColumns(Image<const float> src, int64_t rows, Lanes chosen, Line* column) {
  for (int i = 0; i < 4; i++) {
    const uint8_t* row[4];
    for (int k = 0; k < 4; k++)
      row[k] = reinterpret_cast<const uint8_t*>(src.row(std::min<int64_t>(4 * k + i, rows - 1)));
    for (int x = 0; chosen >> x; x += 4) {
      column[x + i] = loadQuarters(row, chosen >> x & 15);
      for (const uint8_t*& p : row) p += 16;
    }
  }
  for (int x = 0; chosen >> x; x += 4) transposeQuarters(*reinterpret_cast<Line(*)[4]>(column + x));
}
void writeColumns(Image<float> dst, int64_t rows, Lanes chosen, Line* column) {
  for (int x = 0; chosen >> x; x += 4) transposeQuarters(*reinterpret_cast<Line(*)[4]>(column + x));
  uint8_t none[64];
  for (int i = 0; i < 4; i++) {
    uint8_t* row[4];
    for (int k = 0; k < 4; k++) row[k] = 4 * k + i < rows ? reinterpret_cast<uint8_t*>(dst.row(4 * k + i)) : none;
    for (int x = 0; chosen >> x; x += 4) {
      storeQuarters(row, column[x + i], chosen >> x & 15);
      for (uint8_t*& p : row) p += 16;
    }
  }
}

// A long row. All its channels wait at once, or each is taken by itself: odd lengths with a large prime factor leave no
// room for more.
void transformRow(const Workspace& work, Direction direction, Layout layout, int n, const float* src, float* dst) {
  const int pixel = layout.channels, colours = layout.colours();
  if (pixel == 1) return work.transform(direction, src, dst);
  if (work.hasRoomFor(pixel)) {
    const Image<float> vectors = work.waiting(pixel);
    splitChannels(layout, n, src, vectors);
    for (int c = 0; c < colours; c++) work.transform(direction, vectors.row(c), vectors.row(c));
    return mergeChannels(layout, n, vectors, dst);
  }
  float* const x = work.waiting(1).first;
  for (int c = 0; c < colours; c++) {
    copyVector(n, {src + c, 4 * pixel}, {x, 4});
    work.transform(direction, x, x);
    copyVector(n, {x, 4}, {dst + c, 4 * pixel});
  }
}

void transformRows(const Axis& axis, Direction direction, Layout layout, int64_t height, Image<const float> src,
                   Image<float> dst, std::span<char> buffer) {
  const int n = axis.length, pixel = layout.channels, colours = layout.colours();
  if (!isShort(n)) {
    const Workspace work(axis, buffer);
    for (int64_t y = 0; y < height; y++) transformRow(work, direction, layout, n, src.row(y), dst.row(y));
    return;
  }
  const auto chosen = [=](int x) { return firstLanes(n * pixel - x) & storedLanes(layout) & 0xffff; };
  for (int64_t y = 0; y < height; y += 16) {
    Line column[4 * longestShort + 15];
    for (int x = 0; x < n * pixel; x += 16) readColumns({src.row(y) + x, src.step}, height - y, chosen(x), column + x);
    for (int c = 0; c < colours; c++) {
      Floats v[longestShort];
      for (int i = 0; i < n; i++) v[i] = bits<float>(column[i * pixel + c]);
      transformShort(n, direction, v);
      for (int i = 0; i < n; i++) column[i * pixel + c] = bits<uint8_t>(v[i]);
    }
    for (int x = 0; x < n * pixel; x += 16) writeColumns({dst.row(y) + x, dst.step}, height - y, chosen(x), column + x);
  }
}

// Columns are alike, whatever channel they belong to. `width` counts them all.
void transformColumns(const Axis& axis, Direction direction, Layout layout, int64_t width, Image<const float> src,
                      Image<float> dst, std::span<char> buffer) {
  const int n = axis.length;
  if (isShort(n)) {
    for (int64_t x = 0; x < width; x += 16) {
      const Lanes lanes = firstLanes(width - x) & storedLanes(layout);
      Floats v[longestShort];
      for (int i = 0; i < n; i++) v[i] = load<16>(src.row(i) + x, lanes);
      transformShort(n, direction, v);
      for (int i = 0; i < n; i++) store(dst.row(i) + x, v[i], lanes);
    }
    return;
  }
  // Some at a time wait in memory: as many as the buffer holds, and others on the stack to make a whole cache line.
  constexpr int longestNear = 1088;
  alignas(64) float near[8][longestNear + 16];
  float* column[16];
  int atOnce = 0;
  if (n <= longestNear)
    for (float* c : near) column[atOnce++] = c;
  const Workspace work(axis, buffer);
  const int inBuffer = work.hasRoomFor(8) ? 8 : 4;
  const Image<float> vectors = work.waiting(inBuffer);
  for (int i = 0; i < inBuffer; i++) column[atOnce++] = vectors.row(i);

  for (int64_t x = 0; x < width; x += atOnce) {
    const int count = int(std::min<int64_t>(atOnce, width - x));
    const Lanes chosen = firstLanes(count) & storedLanes(layout);
    Line r[16];
    for (int64_t y = 0; y < n; y += 16) {
      readColumns({src.row(y) + x, src.step}, n - y, chosen, r);
      for (int i = 0; i < count; i++) store(column[i] + y, bits<float>(r[i]), firstLanes(n - y));
    }
    for (int i = 0; i < count; i++)
      if (chosen >> i & 1) work.transform(direction, column[i], column[i]);
    for (int64_t y = 0; y < n; y += 16) {
      for (int i = 0; i < count; i++) r[i] = bits<uint8_t>(load<16>(column[i] + y, firstLanes(n - y)));
      writeColumns({dst.row(y) + x, dst.step}, n - y, chosen, r);
    }
  }
}

// The order of the checks differs: some look for the buffer before the tag.
template <bool bufferFirst = false>
StatusCode transform(Tag tag, Layout layout, const float* src, int srcStep, float* dst, int dstStep, const void* block,
                     uint8_t* buffer) {
  if (!block || (bufferFirst && !buffer)) return ErrNullPointer;
  const auto& plan = *reinterpret_cast<const ImagePlan*>(cacheLine(block));
  if (plan.tag != tag) return ErrPlanMismatch;
  if (StatusCode error = firstError(pointers(src, dst), steps(srcStep, dstStep), pointers(buffer))) return error;
  const Direction direction = tag == ForwardDct ? Forward : Inverse;
  const int64_t w = plan.x.length, h = plan.y.length;
  const std::span<char> work(cacheLine(buffer), plan.workBytes);
  Image<const float> from{src, srcStep};
  const Image<float> to{dst, dstStep};
  if (w > 1 || h == 1) {
    transformRows(plan.x, direction, layout, h, from, to, work);
    from = {dst, dstStep};
  }
  if (h > 1) transformColumns(plan.y, direction, layout, w * layout.channels, from, to, work);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define DCT(name, tag, bufferFirst)                                                          \
  StatusCode olmi##name##GetSize_32f(RoiSize roi, int* plan, int* initBuffer, int* buffer) { \
    return getSize(roi, plan, initBuffer, buffer);                                           \
  }                                                                                          \
  StatusCode olmi##name##Init_32f(DctPlan* plan, RoiSize roi, uint8_t* initBuffer) {         \
    return initialise(tag, plan, roi, initBuffer);                                           \
  }                                                                                          \
  DCT_OF(name, tag, C1, false)                                                               \
  DCT_OF(name, tag, C3, false)                                                               \
  DCT_OF(name, tag, C4, bufferFirst)                                                         \
  DCT_OF(name, tag, AC4, bufferFirst)
#define DCT_OF(name, tag, L, bufferFirst)                                                                         \
  StatusCode olmi##name##_32f_##L##R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, \
                                     uint8_t* buffer) {                                                           \
    return transform<bufferFirst>(tag, L, src, srcStep, dst, dstStep, plan, buffer);                              \
  }

DCT(DCTFwd, ForwardDct, false)
DCT(DCTInv, InverseDct, true)

// Fourier transforms of images: rows, then columns, eight or sixteen of these at a time. FFT takes the sizes as powers
// of two, DFT as they are; behind that, both are the same.
#include <olmi/fourier.h>

#include <algorithm>
#include <climits>
#include <new>

#include "core/copy.h"
#include "core/exports.h"
#include "core/image.h"
#include "core/parts.h"
#include "core/stream.h"
#include "fourier/channels.h"
#include "fourier/fft.h"
#include "fourier/large.h"
#include "fourier/small.h"

namespace olmi {
namespace {

using namespace fourier;

// The plans of the vectors follow.
struct ImagePlan {
  int32_t tag;
  int64_t width, height;
  Near<const Plan> rows, columns;
  Near<const Plan> ends;  // for the first and the last column of a packed spectrum, whose rows are real there
};
enum Tag { ComplexFft = 0x6f6c0100, RealFft = 0x6f6c0200, ComplexDft = 0x6f6c0300, RealDft = 0x6f6c0400 };

// The arguments that describe a plan. With `orders` x and y stand for 2^x and 2^y.
struct Request {
  bool orders, real;
  int x, y, flag;

  Tag tag() const { return Tag((orders ? ComplexFft : ComplexDft) + (real ? 0x100 : 0)); }
  int64_t length(int size) const { return orders ? 1LL << size : size; }
  StatusCode sizes(int size, bool real, Sizes* s) const {
    return orders ? sizesOfOrder(size, flag, real, s) : sizesOfLength(size, flag, real, s);
  }
};

// The reported sizes, and those of each vector's plan: for the rows, for the ends unless they are as long, and for the
// columns unless one of the others serves them. After an error `total` holds the sums up to there.
struct ImageSizes {
  Sizes total, rows, ends, columns;
};

StatusCode measure(const Request& r, ImageSizes* s) {
  Sizes& total = s->total = {r.orders ? 128 : 64, 0, 0};
  auto add = [&](int size, bool real, Sizes* part) {
    if (StatusCode error = r.sizes(size, real, part)) return error;
    total.plan += roundUp(part->plan);
    total.init += roundUp(part->init);
    return StatusCode(Ok);
  };
  if (StatusCode error = add(r.x, r.real, &s->rows)) return error;
  int64_t ends = s->rows.work;
  if (r.y != r.x) {
    Sizes& other = r.real ? s->ends : s->columns;
    if (StatusCode error = add(r.y, r.real, &other)) return error;
    ends = other.work;
  }
  if (r.real)
    if (StatusCode error = add(r.y, false, &s->columns)) return error;
  int64_t w = r.length(r.x), h = r.length(r.y);
  int64_t work = r.real ? std::max({s->rows.work + 16 * w, ends + 16 * h, s->columns.work + 64 * h})
                        : std::max(s->rows.work, ends + 64 * h);
  total.plan += 64;
  total.init += total.init ? 64 : 0;
  total.work = roundUp(work) + 64;
  return std::max({total.plan, total.init, total.work}) > INT_MAX ? ErrSizeOverflow : Ok;
}

StatusCode getSize(const Request& r, int* plan, int* init, int* work) {
  if (StatusCode error = pointers(plan, init, work)) return error;
  if (!r.orders && (r.x < 1 || r.y < 1)) return ErrSize;
  ImageSizes s;
  StatusCode error = measure(r, &s);
  if (error == ErrSizeOverflow) {
    *plan = *init = *work = 0;
  } else if (!error || !r.orders) {
    *plan = int(s.total.plan), *init = int(s.total.init);
    if (!error) *work = int(s.total.work);
  }
  return error;
}

StatusCode initialise(const Request& r, void* block, uint8_t* buffer) {
  if (r.orders && (unsigned(r.x) > 30 || unsigned(r.y) > 30)) return ErrFftOrder;
  if (!block) return ErrNullPointer;
  if (!r.orders && (r.x < 1 || r.y < 1)) return ErrSize;
  auto image = new (placePlan<ImagePlan>(block)) ImagePlan{};  // without its tag until it is complete
  Parts memory(image + 1);

  ImageSizes s;
  StatusCode error = measure(r, &s);
  if (!buffer && (s.rows.init || s.ends.init || s.columns.init)) return ErrNullPointer;
  if (error) return error;

  auto add = [&](const Sizes& part, int size, bool real, Use use) -> const Plan* {
    if (!part.plan) return nullptr;
    const int64_t bytes = part.plan - 64;
    return build(memory.take<char>(bytes), bytes, r.length(size), r.flag, real, cacheLine(buffer), use);
  };
  image->width = r.length(r.x), image->height = r.length(r.y);
  const int64_t w = image->width, h = image->height;
  image->rows = add(s.rows, r.x, r.real, h == 1 ? ForVectors : s.columns.plan ? ForRows : ForColumns);
  image->ends = add(s.ends, r.y, true, ForVectors);
  image->columns = add(s.columns, r.y, false, w == 1 ? ForVectors : ForColumns);
  if (!image->ends) image->ends = image->rows;
  if (!image->columns) image->columns = image->rows;
  image->tag = r.tag();
  return Ok;
}

// Checks the arguments, then calls image(plan, src, dst, work, how...).
template <class T, class F, class... How>
StatusCode run(F image, Tag tag, Image<const T> src, Image<T> dst, const void* block, uint8_t* buffer, How... how) {
  if (!block) return ErrNullPointer;
  const auto& plan = *findPlan<const ImagePlan>(block);
  if (plan.tag != tag) return ErrPlanMismatch;
  if (StatusCode error = firstError(pointers(src.first, dst.first), steps(src.step, dst.step), pointers(buffer)))
    return error;
  image(plan, src, dst, cacheLine(buffer), how...);
  return Ok;
}

// The columns between two places of a row, which are given in floats.
void transformColumns(const Plan& plan, Direction direction, Layout layout, int64_t first, int64_t end,
                      Image<const float> src, Image<float> dst, char* work) {
  static constexpr Arrangement arrangements[]{Arrangement(1), Arrangement(3), Arrangement(4)};
  const int pair = 2 * layout.channels, block = 16 / pair * pair;
  const Lanes colours = firstLanes(block) & storedLanes(layout);
  const bool together = end - first > 4;  // more than two columns
  // In a wide image the first columns are those before a cache line: all others then come by whole lines.
  const int64_t before = -reinterpret_cast<uintptr_t>(dst.first + first) % 64 / sizeof(float);
  const bool inLines = end - first >= 128 && dst.step % 64 == 0 && before % pair == 0 && block == 16;
  const int64_t most = together ? groupsAtOnce(plan) * block : block;
  int64_t count = inLines && before ? before : most;
  for (int64_t x = first; x < end; x += count, count = most) {
    const auto group = [=](int64_t i) {
      return colours & firstLanes(std::max<int64_t>(std::min(end - x, count) - i, 0));
    };
    transformColumnGroup(plan, direction, arrangements[layout.channels / 2], group(0) | group(block) << 16, together,
                         {src.first + x, src.step}, {dst.first + x, dst.step}, work);
  }
}

void complexImage(const ImagePlan& plan, Image<const Complex32f> src, Image<Complex32f> dst, char* work,
                  Direction direction) {
  const int64_t w = plan.width, h = plan.height, pixel = sizeof(Complex32f);
  if (isSmall(w, h)) return transformSmall(*plan.rows, *plan.columns, direction, src, dst);
  if (isLarge(w, h)) return transformLarge(*plan.rows, *plan.columns, direction, src, dst, work);
  if (w == 1 && src.step == pixel && dst.step == pixel)
    return transformVector(*plan.columns, direction, src.first, dst.first, work);
  if (w > 1 || h == 1) {
    transformRows(*plan.rows, direction, h, src, dst, work);
    src = dst;
  }
  if (h > 1)
    transformColumns(*plan.columns, direction, C1, 0, 2 * w, {&src.first->re, src.step}, {&dst.first->re, dst.step},
                     work);
}

// One channel of a row or a column, to or from its packed spectrum.
void transformReal(const Plan& plan, Direction direction, int64_t n, Image<const float> src, Image<float> dst,
                   char* work) {
  const auto transform = direction == Forward ? realToSpectrum : spectrumToReal;
  if (src.step == sizeof(float) && dst.step == sizeof(float))
    return transform(plan, Packed, src.first, dst.first, work);
  auto x = reinterpret_cast<float*>(work + workBytes(plan));
  copyVector(n, src, {x, sizeof(float)});
  transform(plan, Packed, x, x, work);
  copyVector(n, {x, sizeof(float)}, dst);
}

// The rows of an image of several channels: a few at a time, as vectors of one channel each, which stand side by side
// in `work`. That takes a plan that `isHalved`.
void transformChannels(const ImagePlan& plan, Direction direction, Layout layout, Image<const float> src,
                       Image<float> dst, char* work) {
  const int64_t w = plan.width, used = workBytes(*plan.rows), colours = layout.colours();
  const Image<float> vectors{reinterpret_cast<float*>(work + used), 4 * w};
  // There is room for four vectors, and for 64 bytes a row of the image. More than this doesn't fit the nearest cache.
  const int64_t room = std::min(64 * plan.height - used, 16 * KiB), atOnce = std::max<int64_t>(1, room / (16 * w));
  for (int64_t first = 0; first < plan.height; first += atOnce) {
    const int64_t count = std::min(atOnce, plan.height - first);
    const auto channels = [=](int64_t y) { return Image<float>{vectors.row(y * colours), vectors.step}; };
    // The next row takes the place of an alpha.
    for (int64_t y = 0; y < count; y++) splitChannels(layout, w, src.row(first + y), channels(y));
    transformReals(*plan.rows, direction, count * colours, vectors, work);
    for (int64_t y = 0; y < count; y++) mergeChannels(layout, w, channels(y), dst.row(first + y));
  }
}

// Neighbours in a row are seen as one complex number. That takes one channel, and a plan that `isHalved`.
void realImageAsComplex(ImagePlan plan, Image<const float> src, Image<float> dst, char* work, Direction direction) {
  auto split = [&] { splitImage(*plan.rows, direction, plan.height, src, dst, work), src = dst; };
  plan.width /= 2;
  if (direction == Inverse) split();
  complexImage(plan, {reinterpret_cast<const Complex32f*>(src.first), src.step},
               {reinterpret_cast<Complex32f*>(dst.first), dst.step}, work, direction);
  src = dst;
  if (direction == Forward) split();
}

// Columns of packed spectra come in pairs, real and imaginary parts, but for the first, and the last of an even width.
void realPixels(const ImagePlan& plan, Image<const float> src, Image<float> dst, char* work, Direction direction,
                Layout layout) {
  const int64_t w = plan.width, h = plan.height, pixel = layout.channels;
  const int colours = layout.colours();
  if (pixel == 1 && isSmall(w, h))
    return (direction == Forward ? smallToSpectrum : smallToReal)(*plan.rows, *plan.columns, src, dst);
  if (pixel == 1 && h > 1 && isHalved(*plan.rows)) return realImageAsComplex(plan, src, dst, work, direction);
  auto rows = [&] {
    if (w == 1 && h > 1) return;
    if (pixel > 1 && isHalved(*plan.rows))
      transformChannels(plan, direction, layout, src, dst, work);
    else
      for (int64_t y = 0; y < h; y++)
        for (int c = 0; c < colours; c++)
          transformReal(*plan.rows, direction, w, {src.row(y) + c, 4 * pixel}, {dst.row(y) + c, 4 * pixel}, work);
    src = dst;
  };
  auto columns = [&] {
    if (h == 1) return;
    for (int64_t x = 0; x < w; x += std::max<int64_t>(1, w - 1))
      for (int c = 0; c < colours && (x == 0 || w % 2 == 0); c++)
        transformReal(*plan.ends, direction, h, {src.first + x * pixel + c, src.step},
                      {dst.first + x * pixel + c, dst.step}, work);
    transformColumns(*plan.columns, direction, layout, pixel, (w - (w % 2 == 0)) * pixel, src, dst, work);
    src = dst;
  };
  if (direction == Forward) rows(), columns();
  if (direction == Inverse) columns(), rows();
}

// Every row passes through `work`, since the destination may be the source.
void realPlanes(const ImagePlan& plan, Image<const float> src, Image<float> dst, char* work, Direction direction,
                Layout layout) {
  const int64_t w = plan.width, planeBytes = w * sizeof(float), rowBytes = layout.channels * planeBytes;
  auto row = reinterpret_cast<float*>(work);
  for (int64_t y = 0; y < plan.height; y++) {
    copyBytes(row, src.row(y), rowBytes);
    splitChannels(layout, w, row, {dst.row(y), planeBytes});
  }
  for (int c = 0; c < layout.channels; c++) {
    const Image<float> plane{dst.first + c * w, dst.step};
    realPixels(plan, plane, plane, work, direction, C1);
  }
  for (int64_t y = 0; y < plan.height; y++) {
    mergeChannels(layout, w, {dst.row(y), planeBytes}, row);
    copyBytes(dst.row(y), row, rowBytes);
  }
}

// Images that fit the caches are transformed plane by plane. The planes lie side by side in the rows of the destination
// until all are done: beside an alpha channel, which must not be touched, there is no room for them.
void realImage(const ImagePlan& plan, Image<const float> src, Image<float> dst, char* work, Direction direction,
               Layout layout) {
  const int64_t bytes = plan.width * plan.height * layout.channels * int64_t(sizeof(float));
  if (layout.channels == 1 || layout.keepsAlpha || bytes > 12 * MiB)
    realPixels(plan, src, dst, work, direction, layout);
  else
    realPlanes(plan, src, dst, work, direction, layout);
}

const ImagePlan& planIn(const FftPlan* block) { return *findPlan<const ImagePlan>(block); }

}  // namespace

void fourier::transformHalved(const FftPlan* block, Direction direction, int64_t width, Image<float> image,
                              uint8_t* buffer) {
  const ImagePlan& plan = planIn(block);
  const Image<Complex32f> points{reinterpret_cast<Complex32f*>(image.first), image.step};
  transformRows(*plan.rows, direction, plan.height, points, points, cacheLine(buffer));
  if (plan.height > 1)
    olmi::transformColumns(*plan.columns, direction, C1, 0, (width + 1) / 2 * 2, image, image, cacheLine(buffer));
}

void fourier::convolveHalved(const FftPlan* block, Image<const float> other, Image<float> image) {
  const ImagePlan& plan = planIn(block);
  convolveHalved(*plan.rows, plan.height, other, image);
}

}  // namespace olmi

using namespace olmi;

#define PLANS(family, Plan, type, orders, real, size, x, y)                                             \
  StatusCode olmi##family##GetSize_##type(size, int flag, int hint, int* planSize, int* initBufferSize, \
                                          int* bufferSize) {                                            \
    return (void)hint, getSize({orders, real, x, y, flag}, planSize, initBufferSize, bufferSize);       \
  }                                                                                                     \
  StatusCode olmi##family##Init_##type(size, int flag, int hint, Plan* plan, uint8_t* initBuffer) {     \
    return (void)hint, initialise({orders, real, x, y, flag}, plan, initBuffer);                        \
  }

// Out of place and in place.
#define TRANSFORM(name, T, Plan, image, tag, ...)                                                         \
  StatusCode name##R(const T* src, int srcStep, T* dst, int dstStep, const Plan* plan, uint8_t* buffer) { \
    return run<T>(image, tag, {src, srcStep}, {dst, dstStep}, plan, buffer, __VA_ARGS__);                 \
  }                                                                                                       \
  StatusCode name##IR(T* srcDst, int step, const Plan* plan, uint8_t* buffer) {                           \
    return run<T>(image, tag, {srcDst, step}, {srcDst, step}, plan, buffer, __VA_ARGS__);                 \
  }

#define REAL(L, family, Plan, tag)                                                      \
  TRANSFORM(olmi##family##Fwd_RToPack_32f_##L, float, Plan, realImage, tag, Forward, L) \
  TRANSFORM(olmi##family##Inv_PackToR_32f_##L, float, Plan, realImage, tag, Inverse, L)

#define FAMILY(family, Plan, complexTag, realTag)                                                \
  TRANSFORM(olmi##family##Fwd_CToC_32fc_C1, Complex32f, Plan, complexImage, complexTag, Forward) \
  TRANSFORM(olmi##family##Inv_CToC_32fc_C1, Complex32f, Plan, complexImage, complexTag, Inverse) \
  EXPORT_LAYOUTS(REAL, family, Plan, realTag)

#define ORDERS int orderX, int orderY
PLANS(FFT, FftPlan, C_32fc, true, false, ORDERS, orderX, orderY)
PLANS(FFT, FftPlan, R_32f, true, true, ORDERS, orderX, orderY)
PLANS(DFT, DftPlan, C_32fc, false, false, RoiSize size, size.width, size.height)
PLANS(DFT, DftPlan, R_32f, false, true, RoiSize size, size.width, size.height)
FAMILY(FFT, FftPlan, ComplexFft, RealFft)
FAMILY(DFT, DftPlan, ComplexDft, RealDft)

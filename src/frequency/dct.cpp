// Cosine transforms of images: rows, then columns.
#include <olmi/frequency.h>

#include <algorithm>
#include <array>
#include <bit>
#include <climits>
#include <new>

#include "core/exports.h"
#include "core/math.h"
#include "core/quarters.h"
#include "fourier/channels.h"
#include "fourier/plan.h"
#include "frequency/dct_vectors.h"

namespace olmi {
namespace {

using namespace fourier;
using namespace dct;

// The tables of the axes follow.
struct ImagePlan {
  int32_t tag;
  // Bytes left of the caller's work buffer once its start has moved up to a cache line:
  // transform() makes its span of exactly this length.
  int32_t workBytes;
  Axis x, y;
};
// measure() counts 64 bytes for this header and initialise() puts the tables right behind it, so a
// larger header would push them past the reported size.
static_assert(sizeof(ImagePlan) <= 64);
// One tag for each direction, so a plan made for one is refused by the functions of the other with
// ErrPlanMismatch.
enum Tag { ForwardDct = 0x6f6c0500, InverseDct = 0x6f6c0600 };

// The sizes are part of the interface: these formulas stay as they are, whatever plans hold.
StatusCode sizesOfAxis(int64_t n, Sizes* s) {
  // Lengths 1, 2, 4 and 8 end here, so the power-of-two branch further down begins at 16.
  if (n < 16 && isPowerOfTwo(n)) {
    *s = {160, 0, 0};
  } else if (isShort(n) && !isPowerOfTwo(n)) {
    *s = {16 * n + 192, 0, 4 * n + 64};
  } else if (isPowerOfTwo(n)) {
    if (n > 1 << 27) return ErrSize;
    // The order is the exponent: 1024 gives 10. What the Fourier transform needs is then enlarged
    // by 4 * n bytes of plan for the turns of makeAxis() and 4 * n of work for the reordered
    // vector of a Workspace.
    if (StatusCode error = sizesOfOrder(std::countr_zero(uint64_t(n)), FftNoDiv, true, s)) return error;
    *s = {s->plan + 4 * n + 192, s->init ? s->init + 64 : 0, s->work + 4 * n + 64};
  } else {
    // This lower limit keeps the padded length below at 2^26 or less.
    if (n >= 1 << 25) return ErrSize;
    // The padded length is the least power of two that holds 2 * points - 1. For n = 100 there are
    // 50 points, 99 rounds up to 128; for n = 35 all 35 count, and 69 gives 128 too.
    const int64_t points = n % 2 ? n : n / 2, length = std::bit_ceil(uint64_t(2 * points - 1));
    if (StatusCode error = sizesOfOrder(std::countr_zero(uint64_t(length)), FftNoDiv, false, s)) return error;
    // Taken before the next line overwrites *s. Zero has to stay zero without the 64 for
    // alignment, because initialise() reads it as no buffer being needed.
    const int64_t init = std::max(s->init, s->work);
    *s = {s->plan + 8 * (length + 3 * points) + 192, init ? init + 64 : 0, s->work + 8 * length + 64};
  }
  return Ok;
}

// Callers are told the total; initialise() also needs the shares of the axes to divide the plan
// between them.
struct ImageSizes {
  Sizes total, x, y;
};

StatusCode measure(RoiSize roi, ImageSizes* s) {
  if (StatusCode error = size(wide(roi))) return error;
  const int64_t w = roi.width, h = roi.height;
  if (StatusCode error = sizesOfAxis(w, &s->x)) return error;
  if (StatusCode error = sizesOfAxis(h, &s->y)) return error;
  // Both axes keep their tables in the plan, so their sizes add up, but a square image has one set
  // that both use. The last 64 are for the ImagePlan.
  const int64_t plans = roundUp(s->x.plan) + (w == h ? 0 : roundUp(s->y.plan)) + 64;
  // The axes are built one after the other in the same scratch memory, so the larger need is
  // enough.
  const int64_t init = roundUp(std::max(s->x.init, s->y.init));
  // The passes take turns with the buffer, hence the maximum. 16 bytes for each pixel of a row let
  // four channels of floats wait; 32 for each row of the image let eight columns wait.
  const int64_t work = roundUp(std::max(16 * w + s->x.work, 32 * h + s->y.work));
  // The 64 added to each size pay for moving its start up to a cache line. The fixed plan of 8 x 8
  // has room for the header and that shift, and none for tables.
  s->total = w == 8 && h == 8 ? Sizes{128, 0, 1088} : Sizes{plans + 64, init ? init + 64 : 0, work + 64};
  // The sums are made in 64 bits and checked here, because the interface reports them as int.
  return std::max({s->total.plan, s->total.init, s->total.work}) > INT_MAX ? ErrSizeOverflow : Ok;
}

StatusCode getSize(RoiSize roi, int* plan, int* init, int* work) {
  if (StatusCode error = pointers(plan, init, work)) return error;
  ImageSizes s;
  const StatusCode error = measure(roi, &s);
  // On overflow the caller gets three zeros together with the error. After other errors the
  // outputs keep what they held.
  if (error == ErrSizeOverflow) s.total = {};
  if (!error || error == ErrSizeOverflow)
    *plan = int(s.total.plan), *init = int(s.total.init), *work = int(s.total.work);
  return error;
}

StatusCode initialise(Tag tag, void* block, RoiSize roi, uint8_t* buffer) {
  // These errors leave the block untouched. Later ones come after its header has been cleared.
  if (StatusCode error = firstError(pointers(block), size(wide(roi)))) return error;
  auto image = new (placePlan<ImagePlan>(block)) ImagePlan{};  // without its tag until it is complete
  Parts memory(image + 1);
  ImageSizes s;
  const StatusCode error = measure(roi, &s);
  // A null buffer is accepted where neither axis asks for one.
  if (!buffer && (s.x.init || s.y.init)) return ErrNullPointer;
  if (error) return error;

  // Both calls draw on the same `memory`, so the tables of y follow those of x. The rounding has
  // to match that of measure(), or the parts would not fit the total.
  const auto axis = [&](int n, const Sizes& part) {
    return makeAxis(n, tag == ForwardDct ? Forward : Inverse, roundUp(part.plan), memory, cacheLine(buffer));
  };
  image->x = axis(roi.width, s.x);
  // The copy points to the same tables, which is why measure() counts them once.
  image->y = roi.width == roi.height ? image->x : axis(roi.height, s.y);
  image->workBytes = int32_t(s.total.work - 64);
  // Set last: after an earlier return the tag is still 0, and transform() refuses the plan.
  image->tag = tag;
  return Ok;
}

// Up to 16 columns of up to 16 rows, a register each. `chosen` says which columns there are. Rows are taken four at a
// time, and each to its end: where they stand a multiple of 4 KiB apart, the nearest cache holds no more than eight.
void readColumns(Image<const float> src, int64_t rows, Lanes chosen, Line* column) {
  // Register i collects rows i, i + 4, i + 8 and i + 12, a quarter each. Transposing four such
  // registers within their quarters then leaves one column in each, with its rows in order.
  for (int i = 0; i < 4; i++) {
    const uint8_t* row[4];
    // Past the end the last row is read again: with 5 rows left, i = 1 takes rows 1, 4, 4 and 4.
    // Nothing outside the image is touched, and writeColumns() drops the surplus.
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
  // The same transposition undoes itself. It works in place, so the caller's columns are lost.
  for (int x = 0; chosen >> x; x += 4) transposeQuarters(*reinterpret_cast<Line(*)[4]>(column + x));
  uint8_t none[64];
  for (int i = 0; i < 4; i++) {
    uint8_t* row[4];
    // Rows past the end go to `none`, whose 64 bytes take the four steps of 16 that a row can
    // make.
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
    // In place is fine: Workspace::transform() first moves its input into a vector of its own
    // order.
    for (int c = 0; c < colours; c++) work.transform(direction, vectors.row(c), vectors.row(c));
    return mergeChannels(layout, n, vectors, dst);
  }
  float* const x = work.waiting(1).first;
  // Each channel is read and written back before the next, and touches its own samples alone, so
  // src and dst may be the same row.
  for (int c = 0; c < colours; c++) {
    copyVector(n, {src + c, 4 * pixel}, {x, 4});
    work.transform(direction, x, x);
    copyVector(n, {x, 4}, {dst + c, 4 * pixel});
  }
}

// 16 rows at a time, whose samples wait as columns. Says whether they are short enough. None of these four is inlined:
// together they would take too much of the stack.
[[gnu::noinline]] bool transformRowsTogether(const Axis& axis, Direction direction, Layout layout, int64_t height,
                                             Image<const float> src, Image<float> dst) {
  // Samples are read 16 at a time, so the columns are rounded up to whole groups: 3 channels of 35
  // pixels are 105 samples and take 112 columns.
  const int pixel = layout.channels, samples = axis.length * pixel, waiting = int(roundUp(samples, 16));
  // Several channels need another axis.length lines of work behind the waiting ones. Returning
  // false happens before anything is written, so the caller can still take transformRows().
  if (!isTogether(axis) || waiting + (pixel > 1) * axis.length > longestTogether) return false;
  alignas(64) Line column[longestTogether];
  float* const first = reinterpret_cast<float*>(column);
  // Bits above 15 have to go, since readColumns() and writeColumns() run on for as long as chosen
  // >> x is not zero.
  const auto chosen = [=](int x) { return firstLanes(samples - x) & storedLanes(layout) & 0xffff; };
  for (int64_t y = 0; y < height; y += 16) {
    for (int x = 0; x < samples; x += 16) readColumns({src.row(y) + x, src.step}, height - y, chosen(x), column + x);
    for (int c = 0; c < layout.colours(); c++) {
      // Channel c has every pixel-th line from line c on. A single channel can lend its own lines
      // as work, because transformTogether() copies its input first; with more, that would destroy
      // channels still waiting.
      const Image<float> vectors{first + 16 * c, 64 * pixel};
      transformTogether(axis, direction, allLanes, vectors, vectors, pixel > 1 ? first + 16 * waiting : first);
    }
    for (int x = 0; x < samples; x += 16) writeColumns({dst.row(y) + x, dst.step}, height - y, chosen(x), column + x);
  }
  return true;
}

[[gnu::noinline]] void transformRows(const Axis& axis, Direction direction, Layout layout, int64_t height,
                                     Image<const float> src, Image<float> dst, std::span<char> buffer) {
  const int n = axis.length, pixel = layout.channels, colours = layout.colours();
  if (!isShort(n)) {
    const Workspace work(axis, buffer);
    for (int64_t y = 0; y < height; y++) transformRow(work, direction, layout, n, src.row(y), dst.row(y));
    return;
  }
  const auto chosen = [=](int x) { return firstLanes(n * pixel - x) & storedLanes(layout) & 0xffff; };
  for (int64_t y = 0; y < height; y += 16) {
    // The 15 spare lines take the last group of 16 when n * pixel is no multiple of 16: 21 samples
    // fill 32 lines.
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

// The same for columns, which need not wait.
[[gnu::noinline]] bool transformColumnsTogether(const Axis& axis, Direction direction, Layout layout, int64_t width,
                                                Image<const float> src, Image<float> dst) {
  if (!isTogether(axis)) return false;
  alignas(64) float work[16 * longestTogether];
  // All rows of a group are read before the first is written, so this also works when the row pass
  // has left its results in dst.
  for (int64_t x = 0; x < width; x += 16)
    transformTogether(axis, direction, firstLanes(width - x) & storedLanes(layout), {src.first + x, src.step},
                      {dst.first + x, dst.step}, work);
  return true;
}

// Some columns at a time wait in memory: as many as the buffer holds, and others on the stack to make a whole cache
// line. Long ones leave the stack to their transforms.
constexpr int longestNear = 1088;
// With 8 on the stack, 16 or 12 columns are transformed at once; with 0 it is 8 or 4, all in the
// buffer.
template <int onStack>
[[gnu::noinline]] void transformWaiting(const Axis& axis, Direction direction, Layout layout, int64_t width,
                                        Image<const float> src, Image<float> dst, std::span<char> buffer) {
  const int n = axis.length;
  alignas(64) std::array<float[longestNear + 16], onStack> near;
  float* column[16];
  int atOnce = 0;
  for (float* c : near) column[atOnce++] = c;
  const Workspace work(axis, buffer);
  const int inBuffer = work.hasRoomFor(8) ? 8 : 4;
  const Image<float> vectors = work.waiting(inBuffer);
  for (int i = 0; i < inBuffer; i++) column[atOnce++] = vectors.row(i);

  // atOnce is a multiple of four, so each step starts at the same channel of a four-channel pixel
  // and one mask of stored lanes fits them all.
  for (int64_t x = 0; x < width; x += atOnce) {
    const int count = int(std::min<int64_t>(atOnce, width - x));
    const Lanes chosen = firstLanes(count) & storedLanes(layout);
    Line r[16];
    // The last group stores only n - y samples of a column, which keeps it from running into what
    // lies behind.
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

// Columns are alike, whatever channel they belong to. `width` counts them all.
[[gnu::noinline]] void transformColumns(const Axis& axis, Direction direction, Layout layout, int64_t width,
                                        Image<const float> src, Image<float> dst, std::span<char> buffer) {
  const int n = axis.length;
  // Short columns stay in registers, all n rows loaded before the first store, and leave the
  // buffer unused.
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
  (n <= longestNear ? transformWaiting<8> : transformWaiting<0>)(axis, direction, layout, width, src, dst, buffer);
}

StatusCode transform(Tag tag, Layout layout, Image<const float> src, Image<float> dst, const void* block,
                     uint8_t* buffer) {
  // Inverse transforms of four channels look for the buffer before the tag.
  const bool bufferFirst = tag == InverseDct && layout.channels == 4;
  if (!block || (bufferFirst && !buffer)) return ErrNullPointer;
  const auto& plan = *findPlan<const ImagePlan>(block);
  // Checked ahead of the image pointers and steps, so a wrong plan is reported first when several
  // arguments are bad.
  if (plan.tag != tag) return ErrPlanMismatch;
  if (StatusCode error = firstError(pointers(src.first, dst.first), steps(src.step, dst.step), pointers(buffer)))
    return error;
  const Direction direction = tag == ForwardDct ? Forward : Inverse;
  const int64_t w = plan.x.length, h = plan.y.length;
  const std::span<char> work(cacheLine(buffer), plan.workBytes);
  // A transform of length 1 changes nothing, so a single column skips its rows. A single pixel
  // still takes this pass, which is what brings it to dst.
  if (w > 1 || h == 1) {
    if (!transformRowsTogether(plan.x, direction, layout, h, src, dst))
      transformRows(plan.x, direction, layout, h, src, dst, work);
    // The columns continue from the results of the rows.
    src = dst;
  }
  if (h > 1 && !transformColumnsTogether(plan.y, direction, layout, w * layout.channels, src, dst))
    transformColumns(plan.y, direction, layout, w * layout.channels, src, dst, work);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Callers ask for the sizes, initialise a plan with the same roi, then transform with it. The
// functions of one direction share its tag.
#define DCT(name, tag)                                                                       \
  StatusCode olmi##name##GetSize_32f(RoiSize roi, int* plan, int* initBuffer, int* buffer) { \
    return getSize(roi, plan, initBuffer, buffer);                                           \
  }                                                                                          \
  StatusCode olmi##name##Init_32f(DctPlan* plan, RoiSize roi, uint8_t* initBuffer) {         \
    return initialise(tag, plan, roi, initBuffer);                                           \
  }                                                                                          \
  EXPORT_LAYOUTS(DCT_OF, name, tag)
// L is both part of the function's name and the Layout passed on, so it has to be the name of a
// layout constant.
#define DCT_OF(L, name, tag)                                                                                      \
  StatusCode olmi##name##_32f_##L##R(const float* src, int srcStep, float* dst, int dstStep, const DctPlan* plan, \
                                     uint8_t* buffer) {                                                           \
    return transform(tag, L, {src, srcStep}, {dst, dstStep}, plan, buffer);                                       \
  }

DCT(DCTFwd, ForwardDct)
DCT(DCTInv, InverseDct)

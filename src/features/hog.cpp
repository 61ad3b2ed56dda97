// Histograms of oriented gradients: what a detection window looks like, whatever the light.
#include <olmi/features.h>

#include <cmath>

#include "core/control.h"
#include "core/exports.h"
#include "core/planes.h"
#include "core/quarters.h"
#include "core/window.h"
#include "edges/gradient.h"

// Behind the plan stand weights: for each pixel of a block those in the block's four cells, top left, bottom left, top
// right, bottom right.
struct HogPlan {
  // Written by olmiHOGInit and compared by check() before the rest of a plan is put to use.
  int32_t tag;
  HogConfig config;
  // For a window of 64 x 128, blocks of 16 and strides of 8: (64 - 16) / 8 + 1 = 7 across and 15
  // down.
  int32_t blocksAcross, blocksDown;  // in a window

  using Weights = float[4];
  // The weights begin right after the struct, so a plan must lie in memory of the size that
  // olmiHOGGetSize tells. A plain copy of the struct leaves them behind.
  Weights* weights() { return reinterpret_cast<Weights*>(this + 1); }
  const Weights* weights() const { return reinterpret_cast<const Weights*>(this + 1); }

  // The place of a block in a descriptor, in floats.
  int64_t placeOf(int64_t column, int64_t row) const {
    // With 7 x 15 blocks of 36 floats, the block in column 2 and row 3 starts at (3 * 7 + 2) * 36
    // = 828, or at (2 * 15 + 3) * 36 = 1188 where blocks run down the columns.
    return (config.blockOrder ? column * blocksDown + row : row * blocksAcross + column) * blockLength();
  }
  int blockLength() const { return 4 * config.nbins; }
  int64_t blocks() const { return int64_t(blocksAcross) * blocksDown; }
};

namespace olmi {
namespace {

constexpr int32_t planTag = 0x4B61738F;

template <class T>
struct HogCall {
  Layout layout;
  Image<const T> src;
  RoiSizeL roi;
  // May be null for a single window, which then stands at 0, 0.
  const PixelPoint* locations;
  int count;
  // Descriptors follow each other without gaps, in the order of the locations.
  float* dst;
  const HogPlan* plan;
  uint32_t border;
  const T* value;
  // Holds the votes of the whole region, 12 bytes a pixel, until the last block is described.
  uint8_t* buffer;
};

// ---- gradients as votes

// The votes of a pixel for two neighbouring bins, and the first of these: 12 bytes, seen as three channels.
struct Votes {
  // `second` is for the bin after `bin`, which is bin 0 after the last.
  Floats first, second;
  Vec<int32_t, 16> bin;
};

// With 9 bins, the gradient (2, 0) has the angle 0 and the place -0.5, halfway between the centres
// of bins -1 and 0. Its length 2 is split evenly: 1 for bin 8, which is -1 wrapped around, and 1
// for bin 0.
Votes votesOf(Floats gx, Floats gy, int bins) {
  constexpr double pi = 3.141592653589793;
  constexpr Floats quarters[] = {0, float(pi / 2), float(pi), float(3 * pi / 2), float(2 * pi)};
  const Floats xx = gx * gx, yy = gy * gy;
  // The angle from the nearest axis, and that of the axis.
  const auto flat = xx >= yy;
  const Floats larger = flat ? xx : yy, smaller = flat ? yy : xx;
  // The arctangent of t = smaller side / larger side, as t / (1 + 0.28 * t * t), multiplied
  // through by the larger square to save a division. The tiny summand keeps a gradient of 0 from
  // dividing 0 by 0.
  const Floats angle = gx * gy / (larger + 0.28f * smaller + 0x1p-52f);
  // Just below the positive x axis the angle is negative, so it is counted from 2 pi there and the
  // place stays at -0.5 or above.
  const Floats axis = flat ? (gx < 0.0f    ? quarters[2]
                              : gy >= 0.0f ? quarters[0]
                                           : quarters[4])
                           : (gy >= 0.0f ? quarters[1] : quarters[3]);
  // In widths of a bin. The half is taken off because bin b has its centre at b + 0.5.
  const Floats place = (flat ? axis + angle : axis - angle) * float(bins / pi) - 0.5f;
  const Floats below = __builtin_elementwise_floor(place), share = place - below, length = sqrt(squareSum(gx, gy));

  // Opposite directions are one. Pixels that are no numbers, or too large, vote for the first bin.
  const Vec<int32_t, 16> bin = to<int32_t>(__builtin_elementwise_abs(below) < float(2 * bins) ? below : 0.0f);
  return {length * (1.0f - share), length * share, bin < 0 ? bin + bins : bin >= bins ? bin - bins : bin};
}

template <class T>
void vote(Image<const T> windows, Image<float> votes, RoiSizeL size, int channels, int bins) {
  // A row is worked off in pieces that fit the arrays: 512 columns of one channel, or 170 of
  // three. The N elements more leave room for whole vectors at the end.
  constexpr int N = 16, most = 512;
  alignas(64) float gx[most + N], gy[most + N], first[most + N], second[most + N], bin[most + N];
  const int64_t columns = most / channels;
  for (int64_t y = 0; y < size.height; y++)
    for (int64_t left = 0; left < size.width; left += columns) {
      const int64_t width = std::min(columns, size.width - left), n = width * channels;
      for (int64_t x = 0; x < n; x += N) {
        const auto difference = [&](int dx, int dy) {
          const auto at = [&](int column, int row) {
            // The windows start one pixel up and left of the region, so 1, 1 is the pixel itself.
            // The mask keeps the load within the row's n values.
            const auto v = load<N>(windows.row(y + row) + (left + column) * channels + x, firstLanes(n - x));
            if constexpr (std::is_same_v<T, float>)
              return v;
            else
              return to<int32_t>(v);
          };
          // Integers were widened before this, or differences of unsigned pixels would wrap
          // around.
          return to<float>(at(1 + dx, 1 + dy) - at(1 - dx, 1 - dy));
        };
        store(gx + x, difference(1, 0)), store(gy + x, difference(0, 1));
      }
      // From here on gx and gy hold one value per pixel, no longer one per channel.
      if (channels == 3) chooseChannels(width, gx, gy);
      for (int64_t x = 0; x < width; x += N) {
        const Votes v = votesOf(load<N>(gx + x), load<N>(gy + x), bins);
        // The bin travels as the bits of a float, unconverted, and describeIn() takes it back the
        // same way.
        store(first + x, v.first), store(second + x, v.second), store(bin + x, bits<float>(v.bin));
      }
      mergeRow<3, float>(width, votes.row(y) + 3 * left, first, second, bin, nullptr);
    }
}

// ---- blocks

template <class V>
float total(V v) {
  // Adds upper to lower half until two lanes are left: 16, 8, 4, 2.
  const auto [a, b] = halves(v);
  if constexpr (laneCount<V> == 2)
    return v[0] + v[1];
  else
    return total(a + b);
}

// Describes blocks. The histogram of a block stays in registers, as lanes 4 * bin + cell: by an index table for its
// bin, a pixel's two votes come to their lanes, and nothing to the others.
class Blocks {
 public:
  // Keeps a reference to the plan and a view of the votes, so both must outlive this object. With
  // 9 bins, the row for bin 8 has 0 in lanes 32 to 35, 1 in lanes 0 to 3 and 2 elsewhere. Rows
  // from `bins` on stay unset, as no vote has such a bin.
  Blocks(const HogPlan& plan, Image<const float> votes) : plan_(plan), votes_(votes) {
    const int bins = plan.config.nbins;
    for (int bin = 0; bin < bins; bin++)
      for (int lane = 0; lane < 64; lane++)
        places_[bin][lane] = lane / 4 == bin ? 0 : lane / 4 == (bin + 1) % bins ? 1 : 2;
  }

  // Picks the fewest registers with room for 4 * nbins lanes: 9 bins need 36, so (9 - 1) / 4 = 2
  // selects three registers of 16.
  void describe(int64_t x, int64_t y, float* dst) const {
    static constexpr decltype(&Blocks::describeIn<1>) ways[] = {&Blocks::describeIn<1>, &Blocks::describeIn<2>,
                                                                &Blocks::describeIn<3>, &Blocks::describeIn<4>};
    (this->*ways[(plan_.config.nbins - 1) / 4])(x, y, dst);
  }

 private:
  template <int registers>
  void describeIn(int64_t x, int64_t y, float* dst) const {
    const int size = plan_.config.blockSize, bins = plan_.config.nbins;
    const HogPlan::Weights* weights = plan_.weights();
    Floats sum[registers] = {};
    for (int i = 0; i < size; i++) {
      const float* votes = votes_.row(y + i) + 3 * x;
      for (int j = 0; j < size; j++, votes += 3, weights++) {
        // The mask 3 loads the two votes and leaves out the bin behind them, so that index 2 picks
        // a lane with 0. The four weights are repeated in each quarter, which puts the weight of
        // cell c at lane 4 * bin + c.
        const Floats both = load<16>(votes, 3), cells = bits<float>(inEachQuarter(*weights, 0xffff));
        const int32_t* const places = places_[__builtin_bit_cast(int32_t, votes[2])];
#pragma unroll
        for (int k = 0; k < registers; k++) sum[k] = fma(cells, pick(both, load<16>(places + 16 * k)), sum[k]);
      }
    }
    // Scaled to the length 1, with a limit to what stands out, and once more.
    const auto factor = [&] {
      Floats squares = 0;
      for (const Floats& s : sum) squares = fma(s, s, squares);
      // The summand makes the factor 2048 for a block without gradients, whose histogram thus
      // stays 0 instead of becoming 0 / 0.
      return 1 / std::sqrt(total(squares) + 0x1p-22f);
    };
    const float first = factor();
    // Votes of 3 and 4 alone become 0.6 and 0.8. A limit of 0.2 cuts both to 0.2, and the second
    // scaling makes them 0.707, so final values may exceed the limit.
    for (Floats& s : sum) s = __builtin_elementwise_min(s * first, Floats(plan_.config.l2Threshold));
    const float second = factor();
    float histogram[registers * 16];
    for (int k = 0; k < registers; k++) store(histogram + 16 * k, sum[k] * second);
    // Turns the order around: in registers the cells of a bin are neighbours, in the descriptor
    // the bins of a cell.
    for (int cell = 0; cell < 4; cell++)
      for (int bin = 0; bin < bins; bin++) *dst++ = histogram[4 * bin + cell];
  }

  const HogPlan& plan_;
  const Image<const float> votes_;
  alignas(64) int32_t places_[16][64];
};

// ---- whole calls

template <class T>
void describe(const HogCall<T>& c) {
  const HogPlan& plan = *c.plan;
  const HogConfig& config = plan.config;
  // Only whole strides count: what lies beyond them is border.
  const auto reduced = [&](int64_t length) { return length - (length - config.blockSize) % config.blockStride; };
  const RoiSizeL roi{reduced(c.roi.width), reduced(c.roi.height)};
  const Image<float> votes{reinterpret_cast<float*>(c.buffer), roi.width * 12};
  const WindowParts::Source src{inBytes(c.src), c.layout, sizeof(T), roi, c.border, c.value};
  const ControlScope noTraps(maskAll);  // vectors at the end of a row have lanes with anything in them
  LocalScratch scratch;
  // All votes are made before the first block, since windows may overlap and share them.
  for (WindowParts part(src, centred({3, 3}), scratch); part; part.next())
    vote(part.windows<T>(), part.in(votes, 3), part.size, c.layout.channels, config.nbins);

  const Blocks blocks(plan, votes);
  const float* last = nullptr;  // the window before, and where it stands
  int64_t lastX = 0, lastY = 0;
  float* dst = c.dst;
  for (int i = 0; i < c.count; i++) {
    const int64_t x = c.locations ? c.locations[i].x : 0, y = c.locations ? c.locations[i].y : 0;
    // A window that sticks out of the reduced region is left out and dst stays where it is, so the
    // next one takes its place in the output.
    if (x < 0 || y < 0 || x + config.windowWidth > roi.width || y + config.windowHeight > roi.height) continue;
    // The blocks that both windows have, if their distance is a whole number of strides.
    const int64_t across = (x - lastX) / config.blockStride, down = (y - lastY) / config.blockStride;
    // The division truncates, hence the check: with strides of 8, a step of 12 gives across = 1,
    // but 8 isn't 12 and all blocks are described anew. A step of 8 lets columns 0 to 5 of 7 be
    // copied from columns 1 to 6 of the window before.
    const bool meet = last && x - lastX == across * config.blockStride && y - lastY == down * config.blockStride;
    const auto inside = [](int64_t i, int64_t n) { return i >= 0 && i < n; };
    for (int row = 0; row < plan.blocksDown; row++)
      for (int column = 0; column < plan.blocksAcross; column++) {
        float* const block = dst + plan.placeOf(column, row);
        if (meet && inside(column + across, plan.blocksAcross) && inside(row + down, plan.blocksDown))
          std::copy_n(last + plan.placeOf(column + across, row + down), plan.blockLength(), block);
        else
          blocks.describe(x + column * config.blockStride, y + row * config.blockStride, block);
      }
    last = dst, lastX = x, lastY = y;
    dst += plan.blocks() * plan.blockLength();
  }
}

StatusCode check(const HogPlan* plan) { return plan->tag == planTag ? Ok : ErrPlanMismatch; }

StatusCode holdsWindow(RoiSizeL roi, const HogPlan* plan) {
  return roi.width < plan->config.windowWidth || roi.height < plan->config.windowHeight ? ErrSize : Ok;
}

template <class T>
StatusCode hog(const HogCall<T>& c) {
  // Returns before the other checks, because the arguments of firstError are all evaluated and
  // some of them read the plan.
  if (StatusCode error = pointers(c.plan, c.src.first, c.dst, c.buffer, c.value)) return error;
  if (StatusCode error = firstError(
          check(c.plan), steps(c.src.step), c.src.step % int64_t(sizeof(T)) ? ErrMisalignedStep : Ok,
          holdsWindow(c.roi, c.plan), c.count <= 0 ? ErrBadArg : Ok, c.count > 1 ? pointers(c.locations) : Ok,
          borders(c.border, BorderReplicate, BorderMirror, BorderConst)))
    return error;
  describe(c);
  return Ok;
}

// Anything that isn't supported is reported before a window that doesn't fit.
StatusCode check(const HogConfig& c) {
  // The stride's remainder is evaluated after `cells` holds, so cellSize isn't 0 there. At most 16
  // bins fit the four registers and the rows of places_; at least 2 keep a pixel's two bins apart.
  const bool cells = c.cellSize >= 2 && c.cellSize <= 16 && c.blockSize == 2 * c.cellSize;
  const bool strides = c.blockStride > 0 && cells && c.blockStride % c.cellSize == 0;
  if (!strides || c.nbins < 2 || c.nbins > 16 || c.sigma <= 0 || c.l2Threshold <= 0) return ErrNotSupported;
  const auto fits = [&](int window) { return window >= c.blockSize && (window - c.blockSize) % c.blockStride == 0; };
  return fits(c.windowWidth) && fits(c.windowHeight) ? Ok : ErrSize;
}

// A pixel's weight falls to 0 from the centre of its cell to those of the cells beside it, and with the distance from
// the middle of the block.
void weigh(const HogConfig& c, HogPlan::Weights* weights) {
  // Computes the top left cell and mirrors it for the other three, which works because the
  // distance from the middle is symmetric. Beyond `end` the tent would be negative: with cells of
  // 8, tent(11) is 0.0625 and tent(12) would be -0.0625.
  const int size = c.blockSize, last = size - 1, end = size - c.cellSize / 2;
  const auto tent = [&](int i) { return 1 - std::abs((float(i) + 0.5f) / float(c.cellSize) - 0.5f); };
  const auto fromMiddle = [&](int i) { return float(i - size / 2) + 0.5f; };
  const float k = 1 / (c.sigma * c.sigma * 2);
  for (int y = 0; y < size; y++)
    for (int x = 0; x < size; x++) {
      const float dx = fromMiddle(x), dy = fromMiddle(y);
      const float weight = x < end && y < end ? tent(y) * tent(x) * std::exp(-(dy * dy + dx * dx) * k) : 0;
      weights[y * size + x][0] = weight, weights[(last - y) * size + x][1] = weight;
      weights[y * size + last - x][2] = weight, weights[(last - y) * size + last - x][3] = weight;
    }
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Each pixel of a block takes 16 bytes for its four weights: 4096 for cells of 8.
StatusCode olmiHOGGetSize(const HogConfig* config, int* planSize) {
  if (StatusCode error = pointers(config, planSize)) return error;
  if (StatusCode error = check(*config)) return error;
  *planSize = 16 * config->blockSize * config->blockSize + 72;
  return Ok;
}

// The configuration is copied, so the caller's needn't outlive this call.
StatusCode olmiHOGInit(const HogConfig* config, HogPlan* plan) {
  if (StatusCode error = pointers(config, plan)) return error;
  if (StatusCode error = check(*config)) return error;
  const auto blocks = [=](int window) { return (window - config->blockSize) / config->blockStride + 1; };
  *plan = {planTag, *config, blocks(config->windowWidth), blocks(config->windowHeight)};
  weigh(*config, plan->weights());
  return Ok;
}

StatusCode olmiHOGGetDescriptorSize(const HogPlan* plan, int* descriptorSize) {
  if (StatusCode error = pointers(plan, descriptorSize)) return error;
  if (StatusCode error = check(plan)) return error;
  // In bytes, for one window: 105 blocks of 36 floats take 15120. The number of blocks is limited
  // first so that the product can't overflow 64 bits.
  return report(std::min<int64_t>(plan->blocks(), highest<int32_t>) * plan->blockLength() * 4, descriptorSize);
}

StatusCode olmiHOGGetBufferSize(const HogPlan* plan, RoiSize roi, int* bufferSize) {
  if (StatusCode error = pointers(plan, bufferSize)) return error;
  if (StatusCode error = firstError(check(plan), holdsWindow(wide(roi), plan))) return error;
  // Computed for the full region, which is at least as large as the reduced one that describe()
  // uses.
  return report(std::min<int64_t>(int64_t(roi.width) * roi.height, highest<int32_t>) * 12, bufferSize);
}

#define EXPORT_HOG(L, types, T)                                                                                    \
  StatusCode olmiHOG_##types##_##L##R(const T* src, int srcStep, RoiSize roi, const PixelPoint* locations,         \
                                      int numLocations, float* dst, const HogPlan* plan, uint32_t border,          \
                                      ValueArgument<T, L.channels> borderValue, uint8_t* buffer) {                 \
    return hog<T>(                                                                                                 \
        {L, {src, srcStep}, wide(roi), locations, numLocations, dst, plan, border, arrayOf(borderValue), buffer}); \
  }

// One or three channels, as vote() brings no other number down to one gradient per pixel.
EXPORT_HOG(C1, 8u32f, uint8_t)
EXPORT_HOG(C3, 8u32f, uint8_t)
EXPORT_HOG(C1, 16u32f, uint16_t)
EXPORT_HOG(C3, 16u32f, uint16_t)
EXPORT_HOG(C1, 16s32f, int16_t)
EXPORT_HOG(C3, 16s32f, int16_t)
EXPORT_HOG(C1, 32f, float)
EXPORT_HOG(C3, 32f, float)

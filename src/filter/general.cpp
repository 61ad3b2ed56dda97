// The general filter: any mask over any image.
#include "filter/general.h"

#include <olmi/filter.h>

#include "core/control.h"
#include "core/exports.h"
#include "core/parts.h"
#include "core/round.h"
#include "core/slide.h"
#include "filter/byte_pairs.h"
#include "filter/order.h"

// The taps stand in the next cache line: as floats, and small integers also in pairs.
struct FilterBorderPlan {
  // Set by init() and compared by filter() and olmiFilterBorderSetMode(), which refuse a block
  // whose tag is not planTag.
  int32_t tag;
  int32_t dataType, channels, width, height;
  // The low two bits of mode hold the rounding and RoundAccurateFlag stands beside them, so
  // readers mask with 3. The offset is 0 until olmiFilterBorderSetMode() sets one.
  int32_t mode, offset;
  int32_t divisor;    // 0 for a mask of reals
  float reciprocal;   // formed before anything changes the processor's rounding
  bool fits, paired;  // no tap is an end of its type; bytes can be summed in pairs
  int64_t magnitude;  // of all taps together

  // Whether sums of pixels in Sum are never rounded.
  template <class Sum, class Pixel>
  bool isExact() const {
    // The largest absolute value of a pixel: 255 for uint8_t, and 32768 for int16_t, whose
    // negative end is one further out.
    const int64_t largest = std::numeric_limits<Pixel>::max() + int64_t(std::is_signed_v<Pixel>);
    // The product bounds partial sums too, in whatever order taps are added. For float, with 24
    // digits, bytes allow a magnitude up to 65793 and int16_t one up to 512.
    return magnitude * largest <= int64_t(1) << std::numeric_limits<Sum>::digits;
  }
  // Taps are found from the plan's own address, so they belong to the block and don't follow a
  // copy of the struct.
  float* taps() const { return reinterpret_cast<float*>(reinterpret_cast<intptr_t>(this) + 64); }
  // The pairs begin right behind the last tap, so width and height have to be set before this is
  // called.
  uint32_t* pairs() const { return reinterpret_cast<uint32_t*>(taps() + int64_t(width) * height); }
};

namespace olmi {
namespace {

// Makes whole numbers of reals. They fit 32 bits and still have to be limited to the pixel's type.
template <class V>
auto wholeNumbers(V v, int mode) {
  // 2^30 is exact in float and in double, and leaves room in 32 bits for the half below and for
  // the 1 that Exactly adds afterwards.
  constexpr Element<V> most = 1 << 30;
  v = v > -most ? v : V(-most);  // also what is not a number
  v = v < most ? v : V(most);
  if (mode == RoundNear) return nearestInt32(v);
  // A mode other than RoundNear and RoundZero gets ties away from zero: it shares the conversion
  // with RoundZero and differs by withHalf() alone.
  return to<int32_t>(mode == RoundZero ? v : withHalf(v));
}

// Makes whole numbers of exact sums of integers, divided as if quotients had no end. A multiple of 2^-33 tells each
// quotient from the halves nearby, and is a half where the quotient is one.
struct Exactly {
  double reciprocal;
  int mode, offset;

  template <class V>
  auto operator()(V sums) const {
    // For quotients within 2^18 of zero the sum lies between 2^19 and 2^20, where doubles stand
    // 2^-33 apart, so the one rounding of fma() puts the quotient on that grid. With sum 3 and
    // divisor 6 the product misses 0.5 by a tiny amount, and the grid makes it 0.5 again. This
    // needs the processor to round to nearest.
    constexpr double grid = 0x1.8p19;
    // With quotient 2.5 and offset 1, rounding 3.5 would give 4. Holding back the odd 1 rounds 2.5
    // to 2 and then gives 3. An even offset doesn't change which neighbour is even, so it can go
    // in before rounding.
    const int odd = mode == RoundNear ? offset & 1 : 0;  // ties go to even quotients, whatever the offset
    // The grid is taken off and the offset added in one subtraction. The value in brackets is a
    // whole number that double holds exactly for any 32-bit offset.
    const auto results = fma(to<double>(sums), reciprocal, grid) - (grid - double(offset - odd));
    return wholeNumbers(results, mode) + odd;
  }
};

// Makes whole numbers in single precision, rounded as the processor is set. The offset is added before or after.
struct Quickly {
  // filterIntegers() puts the offset in one of the two and leaves the other 0. In `before` it
  // shares the rounding of the quotient, in `after` it meets a whole number. Quotient 2.5 and
  // offset 1 give 4 the first way and 3 the second, when ties go to even.
  float reciprocal, before;
  int after;

  template <class V>
  auto operator()(V sums) const {
    // Product and offset are rounded together, once, in the direction that the caller's
    // ControlScope has set.
    const auto quotients = fma(to<float>(sums), reciprocal, before);
    // Sums with 4-byte elements are exact in float here, and filterIntegers() has limited the
    // offset to 2^30 either way, so this addition stays within 32 bits.
    if constexpr (sizeof(Element<V>) == 4) return asSetInt32(quotients) + after;
    auto results = to<double>(quotients);
    // The offset may use all 32 bits here, so it is added in double. Rounding comes first to keep
    // it an addition to a whole number, as in the line for 4-byte elements; the limits then make
    // the conversion fit.
    if (after) results = rint(results) + double(after);
    return asSetInt32(clamp(results, -0x1p30, 0x1p30));
  }
};

// Calls kernel(windows, size, dst) for every part of a region. Copies of the source stand in the caller's buffer, or on
// the stack if that holds more.
template <class T, class Kernel>
[[gnu::noinline]] void everyPart(const WindowParts::Source& src, RoiSizeL mask, Image<T> dst, Scratch buffer,
                                 const Kernel& kernel) {
  LocalScratch local;
  // The local scratch is declared outside the loop because the windows of a part may stand in it
  // until the part is done.
  const Scratch scratch = larger(buffer, local);
  // Sums are made for 64 samples at once.
  for (WindowParts part(src, centred(mask), scratch, {}, 64 * sizeof(T)); part; part.next())
    kernel(part.windows<T>(), part.size, part.in(dst, src.layout.channels));
}

// Runs one order of additions over a part and stores what finish makes of the sums. Sums start at
// -0.0, which leaves the first product as it is, its sign included; Written counts on that for its
// B.
template <class Order, class Sum, class T, class Finish>
void weigh(Image<const T> windows, RoiSizeL size, int channels, int64_t distance, const Mask<float>& mask, Image<T> dst,
           const Finish& finish) {
  // Channels are weighed alike, so a row is just width * channels samples, and `distance`, in
  // bytes, leads from a sample to its neighbour of the same channel.
  correlate<Order>(
      windows, size.width * channels, size.height, distance, mask, -Sum(0),
      [=](int64_t y, int64_t x, Lanes lanes, auto sums) { put(dst.row(y) + x, packed<T>(finish(sums)), lanes); });
}

// Orders of 16u sums, one for each layout. Down a column, taps go in groups as they do along a row.
using OrderC1 = Written<
    "0 0B  10 10B  021 210B  21+30 21+30B  21304 21304B  521304 234+105B  (35+46)+210 (35B+46)+210  "
    "(45+76)+(23+10) (45B+76)+(23+10)",
    false, 1>;
using OrderC3 = Written<
    "0 0B  01 10B  012 012B  12+03 30B+12  03124 03124B  503124 503124B  6503124 2(46B+1503)  "
    "25703+146 (57B+4603)+12">;
using OrderC4 = Written<
    "0 0B  01 10B  201 210B  01+23 10B+23  01234 01234B  024+135 024+135B  01236+45 3(2401+65B)  "
    "274+36501 (7401+65B)+23">;
using OrderColumn = Written<
    "0 0B  01 01B  201 012B  01+23 02B+13  01234 01234B  024+135 024+135B  (03+26)+145 (03B+26)+145  "
    "(26+37)+(04+15) (26B+37)+(04+15)">;

// Picks the order in which 16u sums are added. Float sums round at each step, so another order can
// change the last bit and with it the rounded pixel.
template <class Finish>
void weighInOrder(Image<const uint16_t> windows, RoiSizeL size, int channels, const Mask<float>& mask,
                  Image<uint16_t> dst, const Finish& finish) {
  const int64_t distance = channels * int64_t(sizeof(uint16_t));
  // A column is passed as a row whose neighbours stand one image step apart: a mask 1 wide and 5
  // high becomes 5 by 1 and reads its taps' pixels from five rows. A single tap stays with the
  // order of its layout.
  if (mask.width == 1 && mask.height > 1)
    weigh<OrderColumn, float>(windows, size, channels, windows.step, {mask.first, mask.height, 1, mask.next}, dst,
                              finish);
  else if (channels == 1)
    weigh<OrderC1, float>(windows, size, channels, distance, mask, dst, finish);
  else if (channels == 3)
    weigh<OrderC3, float>(windows, size, channels, distance, mask, dst, finish);
  else
    weigh<OrderC4, float>(windows, size, channels, distance, mask, dst, finish);
}

// Whether sums begin with a product, whose zero may be negative: with several channels all do, with one channel those
// of lines and squares of 3 and 5. Others begin with 0.
bool beginsWithProduct(int channels, int64_t width, int64_t height) {
  // With one channel, 3 by 1, 1 by 5 and 5 by 5 begin with a product, while 3 by 5 and 4 by 4
  // begin with 0.
  const auto [least, most] = std::minmax(width, height);
  return channels > 1 || ((most == 3 || most == 5) && (least == 1 || least == most));
}

// Writes real sums without rounding to whole numbers or limiting them. The order of additions and
// the sign of the starting zero are both visible in the results.
template <class T>
void weighReals(Image<const T> windows, RoiSizeL size, int channels, const Mask<T>& mask, Image<T> dst) {
  const auto end = [=](int64_t y, int64_t x, Lanes lanes, auto sums) { putAhead<1>(dst.row(y) + x, sums, lanes); };
  const int64_t n = size.width * channels, distance = channels * int64_t(sizeof(T));
  // -0 + -0 stays -0, while 0 + -0 is 0, so the start decides the sign of a sum whose products are
  // all negative zeros.
  const T start = beginsWithProduct(channels, mask.width, mask.height) ? -T(0) : T(0);
  // Float images of 3 and 4 channels are added in groups; float images of other channel counts and
  // all doubles go row by row.
  if constexpr (std::is_same_v<T, float>) {
    if (channels == 3) return correlate<InGroups<3>>(windows, n, size.height, distance, mask, start, end);
    if (channels == 4) return correlate<InGroups<4>>(windows, n, size.height, distance, mask, start, end);
  }
  correlate<InRows>(windows, n, size.height, distance, mask, start, end);
}

// ---- masks of integers

// Never inlined, so that it rounds while the caller's ControlScope holds.
[[gnu::noinline]] float reciprocalOf(int divisor) { return 1.0f / float(divisor); }

// Sums whole taps in the narrowest type that keeps them exact and hands them to finish. Quickly
// tells the two types apart by element size, Exactly widens both to double.
template <class T, class Finish>
void weighIntegers(const WindowParts::Source& src, Image<T> dst, const FilterBorderPlan& plan, Scratch buffer,
                   const Finish& finish) {
  const Mask<float> mask{plan.taps(), plan.width, plan.height};
  const int channels = src.layout.channels;
  const int64_t distance = channels * int64_t(sizeof(T));
  everyPart(src, {mask.width, mask.height}, dst, buffer, [&](Image<const T> windows, RoiSizeL size, Image<T> to) {
    // Exact sums come out the same in any order, so no written order is needed here, unlike for
    // reals of 16u.
    if (plan.isExact<float, T>())
      weigh<InGroups<>, float>(windows, size, channels, distance, mask, to, finish);
    else
      weigh<InGroups<>, double>(windows, size, channels, distance, mask, to, finish);
  });
}

// Whether sums are divided exactly: on request, and by all that quick ways don't serve, which are ties away from zero,
// narrow regions and unusual masks.
template <class T>
bool dividesExactly(const FilterBorderPlan& plan, int channels, int64_t width) {
  // The width is that of the whole region and not of a part, so the choice, and with it the
  // rounding, can't change from one part to the next.
  const int64_t w = plan.width, h = plan.height;
  if (plan.mode & RoundAccurateFlag) return true;
  if (w > 1 && h > 1 && (plan.mode & 3) == RoundHalfAway) return true;
  // Beyond bytes only int16_t gets here, as filter() divides integers for these two types alone.
  if (sizeof(T) > 1) return width < 16 || !plan.fits || plan.magnitude > 65534;
  // For columns of bytes the limit counts samples: 5 pixels of 3 channels are 15 and divide
  // exactly, 6 pixels are 18 and may go the quick way.
  if (w == 1) return h < 3 || width * channels < 16;
  if (h == 1) return false;
  // Masks with two sides above 1: with several channels they also need 3 taps in a row and at
  // least 5 pixels across for 3 channels, or 4 otherwise. One channel has no such limits.
  return !plan.fits || (channels > 1 && (w < 3 || width < (channels == 3 ? 5 : 4)));
}

// Chooses how the sums of whole taps are divided, sets the processor's rounding to match, and runs
// the parts while that setting holds.
template <class T>
void filterIntegers(const WindowParts::Source& src, Image<T> dst, const FilterBorderPlan& plan, Scratch buffer) {
  constexpr bool bytes = sizeof(T) == 1;
  const int64_t w = plan.width, h = plan.height;
  const int channels = src.layout.channels, mode = plan.mode & 3, d = plan.divisor;
  // Beside sums in single precision such an offset decides alone, and 32 bits hold both.
  const int offset = plan.isExact<float, T>() ? std::clamp(plan.offset, -(1 << 30), 1 << 30) : plan.offset;
  const bool line = w == 1 || h == 1;
  // Fused sums get their offset before rounding. For a positive power of two, d & (d - 1) is 0: 8
  // & 7 is 0, while 6 & 5 is 4. The divisor 1 counts as a power too, a negative divisor does not.
  const bool fused = bytes && !line && channels == 1, shifts = !fused && d > 0 && (d & (d - 1)) == 0;

  const bool exactly = dividesExactly<T>(plan, channels, src.roi.width);
  // A power of two has an exact reciprocal, so sums too large for float are divided in double
  // without loss instead of passing through Quickly's float quotients.
  if (exactly || (shifts && !plan.isExact<float, T>())) {
    // The grid in Exactly works only with rounding to nearest. The scope has to live until all
    // parts are written, so the work is done inside this block.
    const ControlScope nearest(0, roundingField);
    return weighIntegers(src, dst, plan, buffer, Exactly{1.0 / d, exactly ? mode : int(RoundNear), offset});
  }

  // The processor rounds toward zero only for masks with both sides above 1 whose divisor is no
  // power of two. Other sums on this path are rounded to nearest.
  const bool down = mode == RoundZero && !line && !shifts;
  // Has to stand before the next line, since reciprocalOf() rounds as set here. For divisor 3,
  // rounding to nearest gives a float just above a third, rounding toward zero one just below.
  const ControlScope rounding(down ? towardZero : 0, roundingField);
  // Only fused sums take the reciprocal formed under the scope; others take the one that init()
  // formed. The offset goes to `before` or to `after` by the same test.
  const Quickly finish{fused ? reciprocalOf(d) : plan.reciprocal, fused ? float(offset) : 0, fused ? 0 : offset};
  if constexpr (bytes)
    if (plan.paired)
      return everyPart(src, {w, h}, dst, buffer, [&](Image<const T> windows, RoiSizeL size, Image<T> to) {
        // Multiplying by 2^-16 changes only the exponent of the reciprocal, so no further rounding
        // error enters the quotients.
        correlate(windows, size.width * channels, size.height, channels, BytePairs{plan.pairs(), w, h}, to,
                  Quickly{finish.reciprocal * 0x1p-16f, finish.before, finish.after});
      });
  weighIntegers(src, dst, plan, buffer, finish);
}

// ---- plans

constexpr int32_t planTag = 0x6f6c0d00;

// Masks of integers that are filtered as reals.
bool becomesReal(int dataType, int channels, RoiSizeL mask) {
  // One-channel 16s masks have to be 3 wide and 2 high to stay integers: 3 by 3 does, 2 by 3 and 5
  // by 1 become real. Then init() works the divisor into the taps, and the plan has no divisor to
  // divide by exactly.
  const int64_t narrow = channels == 1 ? 3 : 2;
  return dataType == DataType16u ||
         (dataType == DataType16s && (channels > 2 || mask.width < narrow || mask.height == 1));
}

StatusCode channelCounts(int channels) { return channels < 1 || channels > 4 ? ErrChannel : Ok; }
StatusCode roundModes(int mode) {
  // The flag goes first, as the range test is meant for the bare mode.
  mode &= ~RoundAccurateFlag;
  return mode < RoundZero || mode > RoundHalfAway ? ErrRoundMode : Ok;
}

// Bytes that buffers are reported to hold beside copies, for rows of sums and masks in other forms.
int64_t sumBytes(int dataType, bool reals, int channels, RoiSizeL mask, int64_t width) {
  // These bytes only enter the reported size: filter() passes on a scratch that covers the copies
  // alone.
  const auto [w, h] = mask;
  const int64_t n = width * channels, taps = w * h;
  const bool bytes = dataType == DataType8u;
  if (channels == 2 || (dataType == DataType32f && !reals)) return 0;
  if (dataType == DataType32f) return (channels == 1 ? 32 : 16) * taps;
  if (!reals) {
    if (bytes && w == 1) return channels * (80 * h + 8 * roundUp(width, 4));
    if (bytes && h == 1) return 4 * roundUp(n + 4 * w, 4);
    // For a 3 by 3 mask and 100 pixels: 8 * 4 * 3 + 100 is 196, rounded up to 200, which makes 800
    // bytes.
    if (bytes && channels == 1) return 4 * roundUp(8 * roundUp(w, 2) * h + width, 8);
    return 4 * roundUp(4 * taps + n, 4);
  }
  const bool singleIsRow = dataType == DataType16u || (dataType == DataType16s && channels > 1);
  if (h == 1 && (w > 1 || singleIsRow)) return (bytes ? 16 : 8) * n;
  if (w == 1 && bytes) return 4 * roundUp(std::max(3, channels) * width + 4 * roundUp(h, 2) + 11, 4);
  if (w == 1) return 4 * roundUp(singleIsRow ? n + 4 * h : width + 4, 4);
  if (dataType == DataType16u && channels == 1) return 4 * roundUp(n + 7, 4);
  return channels == 4 ? 16 * (taps + n) : 8 * roundUp(n, 4) + 4 * roundUp(4 * taps + 2 * n + 7, 4);
}

// Reports the sizes of both blocks. Whether the mask counts as real is decided as in init(), so
// the two have to stay in step.
StatusCode getSize(RoiSizeL mask, RoiSizeL roi, int dataType, int maskType, int channels, int* planSize,
                   int* bufferSize) {
  const bool maskTypes = maskType == DataType16s || maskType == DataType32f;
  if (StatusCode error = firstError(size(mask), size(roi), commonTypes(dataType), maskTypes ? Ok : ErrDataType,
                                    channelCounts(channels), pointers(planSize, bufferSize)))
    return error;
  const bool reals = maskType == DataType32f || becomesReal(dataType, channels, mask);
  const int64_t element = elementBytes(dataType);
  const int64_t copied = copiedPixels(roi, mask), taps = mask.width * mask.height;
  *bufferSize = 0;
  // Checked before anything is multiplied further, so that the 64-bit products below can't
  // overflow. From here on an error leaves the buffer size at 0 and the plan size untouched.
  if (std::max(copied, taps) > highest<int32_t>) return ErrSizeOverflow;

  const int64_t sums = sumBytes(dataType, reals, channels, mask, roi.width);
  const int64_t buffer = roundUp(copied * element * channels, 32) + 32 + (sums ? roundUp(sums + 128, 64) : 0) + 63;
  // The first product alone covers taps and pairs, which take at most 8 bytes a tap. A 3 by 3 mask
  // stores 36 bytes of taps and two rows of pairs, 24 bytes, against 16 * 4 * 3 = 192.
  const int64_t plan = 191 + roundUp(16 * roundUp(mask.width, 2) * mask.height, 64) +
                       roundUp((reals ? 4 : 2) * taps, 64) +
                       (reals && dataType == DataType32f && channels == 1 ? 64 * taps : 0);
  if (std::max(buffer, plan) > highest<int32_t>) return ErrSizeOverflow;
  *bufferSize = int(buffer), *planSize = int(plan);
  return Ok;
}

// Learns from the taps of integers how they can be summed.
void measure(FilterBorderPlan& plan) {
  // Needs a cleared plan with its sides and taps in place: the magnitude is added up from 0, and
  // the pairs are written behind the taps.
  const int64_t w = plan.width, h = plan.height;
  const float* const taps = plan.taps();
  plan.fits = true;
  float largest = 0;
  for (int64_t i = 0; i < w * h; i++) {
    plan.magnitude += int64_t(std::abs(taps[i]));
    // Both ends are excluded: a tap of -32768 or 32767 clears the flag, and dividesExactly() then
    // avoids the quick way for most shapes.
    plan.fits &= taps[i] > lowest<int16_t> && taps[i] < highest<int16_t>;
    largest = std::max(largest, taps[i]);
  }
  // With a magnitude of 128, sums of bytes reach 128 * 255 = 32640 and fit 16 bits. A tap of 128
  // passes that test but is no signed byte, hence the second one; -128 is.
  plan.paired = plan.magnitude <= 128 && largest < 128;
  if (!plan.paired) return;
  // Two rows of the mask share a row of pairs. When the height is odd, the last row is paired with
  // zeros.
  for (int64_t i = 0; i < h; i += 2)
    for (int64_t j = 0; j < w; j++) {
      const int upper = int(taps[i * w + j]), lower = i + 1 < h ? int(taps[(i + 1) * w + j]) : 0;
      // The upper tap is the low byte, and the multiplication repeats the 16 bits in the upper
      // half. Taps 1 and -2 give 0xFE01 and then 0xFE01FE01. The casts keep the sign of one tap
      // out of the other's byte.
      plan.pairs()[i / 2 * w + j] = 0x10001u * (uint8_t(upper) | uint8_t(lower) << 8);
    }
}

// Whether sums can be divided exactly on request.
bool canBeAccurate(const FilterBorderPlan& plan) {
  // Plans of reals have divisor 0 and therefore never qualify.
  return plan.divisor && (plan.dataType == DataType8u || plan.channels == 1);
}

// Checks all arguments before it touches the block, then fills the plan: head first, then taps,
// then what measure() learns from them.
template <class Tap>
StatusCode init(const Tap* kernel, RoiSizeL mask, int divisor, int dataType, int channels, int mode,
                FilterBorderPlan* block) {
  constexpr bool reals = std::is_same_v<Tap, float>;
  if (StatusCode error = firstError(pointers(kernel, block), size(mask),
                                    !reals && dataType == DataType32f ? ErrDataType : commonTypes(dataType),
                                    channelCounts(channels), roundModes(mode), divisor ? Ok : ErrDivisor))
    return error;
  const bool integers = !reals && !becomesReal(dataType, channels, mask);
  FilterBorderPlan& plan = *placePlan<FilterBorderPlan>(block);
  // Clears the magnitude that measure() adds to and the divisor, which has to stay 0 for reals
  // because filter() chooses its path by it.
  plan = {};
  plan.tag = planTag, plan.dataType = dataType, plan.channels = channels;
  plan.width = int(mask.width), plan.height = int(mask.height);
  plan.mode = mode;
  if (integers) plan.divisor = divisor, plan.reciprocal = 1.0f / float(divisor);
  // Reals take the divisor into their taps: tap 3 with divisor 6 is stored as 0.5. Integers keep
  // whole taps, so that their sums can be exact and are divided once at the end.
  const double scale = integers ? 1 : 1.0 / divisor;
  float* const taps = plan.taps();
  for (int64_t i = 0; i < mask.width * mask.height; i++) taps[i] = float(kernel[i] * scale);
  if (integers) measure(plan);
  if (!(mode & RoundAccurateFlag) || canBeAccurate(plan)) return Ok;
  if (!integers) plan.mode &= ~RoundAccurateFlag;
  // The plan is complete and can be used; the warning only tells that the hint was not followed.
  return WarnHintIgnored;
}

// ---- the calls

template <class T>
StatusCode filter(const WindowParts::Source& src, Image<T> dst, const FilterBorderPlan* block, uint8_t* buffer) {
  if (StatusCode error = firstError(pointers(src.image.first, dst.first, block, buffer),
                                    (src.border & 15) == BorderConst ? pointers(src.value) : Ok, size(src.roi),
                                    steps(src.image.step), rowsFit(dst.step, src.roi.width * int64_t(sizeof(T))),
                                    borders(src.border, BorderReplicate, BorderMirror, BorderConst)))
    return error;
  constexpr bool divides = std::is_same_v<T, uint8_t> || std::is_same_v<T, int16_t>;  // the sums of integers
  const FilterBorderPlan& plan = *findPlan<const FilterBorderPlan>(block);
  // Types that don't divide would drop the divisor of a plan of integers, whose taps are
  // undivided. With divisor 1 nothing is lost, so such a plan is let through.
  if (plan.tag != planTag || (!divides && plan.divisor && plan.divisor != 1)) return ErrPlanMismatch;
  const RoiSizeL mask{plan.width, plan.height};
  // The buffer comes without a length, so its capacity is worked out from region and mask. It has
  // to be as large as was reported for them.
  const int64_t held = heldBytes(src.roi, mask, [&](RoiSizeL roi) { return copiedPixels(roi, mask); });
  const Scratch scratch{buffer, held * src.layout.channels * int64_t(sizeof(T))};
  if constexpr (divides)
    if (plan.divisor) {
      filterIntegers(src, dst, plan, scratch);
      return Ok;
    }
  // Any divisor is already part of the taps. The accurate flag is masked off, since wholeNumbers()
  // compares the bare mode.
  filterReals(src, dst, Mask<float>{plan.taps(), mask.width, mask.height}, {plan.mode & 3, plan.offset}, scratch);
  return Ok;
}

}  // namespace

template <class T>
void filterReals(const WindowParts::Source& src, Image<T> dst, const Mask<float>& mask, Rounding rounding,
                 Scratch buffer) {
  const int channels = src.layout.channels;
  everyPart(src, {mask.width, mask.height}, dst, buffer, [&](Image<const T> windows, RoiSizeL size, Image<T> to) {
    if constexpr (std::is_same_v<T, float>) {
      weighReals(windows, size, channels, mask, to);
    } else {
      // The offset is added to the float sum before rounding, so it takes part in ties: 2.5 with
      // offset 1 is rounded as 3.5 and gives 4 with RoundNear.
      const auto finish = [=](auto sums) { return wholeNumbers(sums + float(rounding.offset), rounding.mode); };
      if constexpr (std::is_same_v<T, uint16_t>)
        weighInOrder(windows, size, channels, mask, to, finish);
      else
        weigh<InGroups<>, float>(windows, size, channels, channels * int64_t(sizeof(T)), mask, to, finish);
    }
  });
}
// The body stands in this source, so other families can link only to the pixel types listed here.
template void filterReals(const WindowParts::Source&, Image<uint8_t>, const Mask<float>&, Rounding, Scratch);
template void filterReals(const WindowParts::Source&, Image<uint16_t>, const Mask<float>&, Rounding, Scratch);
template void filterReals(const WindowParts::Source&, Image<int16_t>, const Mask<float>&, Rounding, Scratch);
template void filterReals(const WindowParts::Source&, Image<float>, const Mask<float>&, Rounding, Scratch);

}  // namespace olmi

using namespace olmi;

StatusCode olmiFilterBorderGetSize(RoiSize kernelSize, RoiSize dstRoi, int dataType, int kernelType, int channels,
                                   int* planSize, int* bufferSize) {
  return getSize(wide(kernelSize), wide(dstRoi), dataType, kernelType, channels, planSize, bufferSize);
}

StatusCode olmiFilterBorderInit_16s(const int16_t* kernel, RoiSize kernelSize, int divisor, int dataType, int channels,
                                    int roundMode, FilterBorderPlan* plan) {
  return init(kernel, wide(kernelSize), divisor, dataType, channels, roundMode, plan);
}

StatusCode olmiFilterBorderInit_32f(const float* kernel, RoiSize kernelSize, int dataType, int channels, int roundMode,
                                    FilterBorderPlan* plan) {
  // Divisor 1 passes the test for 0 in init() and leaves the taps as they are.
  return init(kernel, wide(kernelSize), 1, dataType, channels, roundMode, plan);
}

StatusCode olmiFilterBorderSetMode(int hint, int offset, FilterBorderPlan* block) {
  if (StatusCode error = pointers(block)) return error;
  FilterBorderPlan& plan = *findPlan<FilterBorderPlan>(block);
  if (plan.tag != planTag) return ErrPlanMismatch;
  // Tested before the plan is changed, so a refused call leaves mode and offset as they were. An
  // offset of 0 is accepted for every type.
  if (offset && (plan.dataType == DataType16s || plan.dataType == DataType32f)) return ErrNotSupported;
  // Hints other than HintAccurate clear the flag. HintAccurate leaves the mode alone if the plan
  // can't divide exactly, and the call still returns Ok.
  if (hint != HintAccurate)
    plan.mode &= ~RoundAccurateFlag;
  else if (canBeAccurate(plan))
    plan.mode |= RoundAccurateFlag;
  // Replaces an earlier offset and doesn't add to it.
  plan.offset = offset;
  return Ok;
}

#define EXPORT_FILTER(L, type, T)                                                                                  \
  StatusCode olmiFilterBorder_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,         \
                                              uint32_t border, const T* borderValue, const FilterBorderPlan* plan, \
                                              uint8_t* buffer) {                                                   \
    return filter<T>({inBytes(Image{src, srcStep}), L, sizeof(T), wide(roi), border, borderValue}, {dst, dstStep}, \
                     plan, buffer);                                                                                \
  }

EXPORT_C1_C3_C4(EXPORT_FILTER, 8u, uint8_t)
EXPORT_C1_C3_C4(EXPORT_FILTER, 16u, uint16_t)
EXPORT_C1_C3_C4(EXPORT_FILTER, 16s, int16_t)
EXPORT_C1_C3_C4(EXPORT_FILTER, 32f, float)

StatusCode olmiFilterGetBufSize_64f_C1R(RoiSize kernelSize, int width, int* bufferSize) {
  const RoiSizeL mask = wide(kernelSize);
  if (StatusCode error = firstError(pointers(bufferSize), size(mask), size({width, 1}))) return error;
  // The number of taps is limited before it is multiplied, so 64 bits suffice, and a limited
  // number still gives a size beyond int for report() to judge.
  return report(std::min<int64_t>(mask.width * mask.height, highest<int32_t>) * 64 + 128, bufferSize);
}

// Windows are turned round: the last tap meets their first pixel.
StatusCode olmiFilter_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, RoiSize roi,
                              const double* kernel, RoiSize kernelSize, PixelPoint anchor, uint8_t*) {
  const RoiSizeL region = wide(roi), mask = wide(kernelSize);
  // A row of the source has to hold mask.width - 1 pixels more than the region, as windows reach
  // beyond it and no border is made up here.
  if (StatusCode error =
          firstError(pointers(src, dst, kernel), size(region), size(mask),
                     rowsFit(srcStep, (region.width + mask.width - 1) * 8), rowsFit(dstStep, region.width * 8)))
    return error;
  const Image<const double> from{src, srcStep};
  // With a 3 by 3 mask and anchor (1, 1) the first window begins one row up and one pixel to the
  // left. The mask begins at tap 8 and steps by -1, so tap 8 meets that pixel and tap 0 the last
  // one.
  weighReals<double>({from.row(anchor.y - mask.height + 1) + (anchor.x - mask.width + 1), from.step}, region, 1,
                     {kernel + mask.width * mask.height - 1, mask.width, mask.height, -1}, {dst, dstStep});
  return Ok;
}

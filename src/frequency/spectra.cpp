// Spectra: from their packed to their whole form and back; their products; length and angle of complex numbers.
#include <olmi/frequency.h>

#include <algorithm>

#include "core/control.h"
#include "core/exports.h"
#include "core/rows.h"
#include "core/shuffle.h"
#include "core/vector_math.h"

namespace olmi {
namespace {

// Works on spectra of real images, which need only about half of their numbers stored, as the rest
// are conjugates. PackedSpectra finds any number of a packed image, and unpack and measurePacked
// use it to build whole rows; pack goes the other way. The function multiply works on packed rows
// directly: multiplyPairs takes the inner columns with vectors, and scalar code takes the columns
// whose pairs stand below each other. Lengths and angles come from whole numbers in measure, or
// row by row through the caller's buffer in measurePacked, and fromPolar turns them back into
// numbers. The exported functions at the end only pass their arguments on.
Complex32f conjugate(Complex32f z) { return {z.re, -z.im}; }

// The packed spectra of the channels of an image, whose pixels are interleaved. `fourier.h` says what stands where.
template <int channels>
struct PackedSpectra {
  Image<const float> image;
  RoiSizeL size;

  // Number (x, y) of the whole spectrum of a channel.
  Complex32f at(int64_t x, int64_t y, int channel) const {
    const auto [w, h] = size;
    const auto packed = [&](int64_t x, int64_t y) { return image.row(y)[x * channels + channel]; };
    // The numbers at (x, y) and (w - x, h - y) are conjugates, and row 0 is its own mirror, so the
    // right half is looked up in the left one. With w = 8 and h = 6, number (6, 1) is the
    // conjugate of (2, 5), which stands in columns 3 and 4 of row 5.
    if (2 * x > w) return conjugate(at(w - x, y ? h - y : 0, channel));
    if (x && 2 * x < w) return {packed(2 * x - 1, y), packed(2 * x, y)};
    // From here on x is 0 or w / 2, a column that mirrors itself, so its lower half follows from
    // its upper one. With w = 8 and h = 6, (4, 5) is the conjugate of (4, 1), which stands in
    // column 7, rows 1 and 2.
    if (2 * y > h) return conjugate(at(x, h - y, channel));
    const int64_t column = x ? w - 1 : 0;
    if (y && 2 * y < h) return {packed(column, 2 * y - 1), packed(column, 2 * y)};
    // What is left has y = 0 or y = h / 2. Such a number is its own conjugate, so its imaginary
    // part is zero and only the real one is stored, for h / 2 in the last row.
    return {packed(column, y ? h - 1 : 0), 0};
  }

  // Writes w * channels numbers to `row`, which must not overlap the image. Only the columns that
  // are packed downwards go through at(); the others are copied by plain loops.
  void wholeRow(int64_t y, Complex32f* __restrict row) const {
    const int64_t w = size.width;
    for (int c = 0; c < channels; c++) {
      row[c] = at(0, y, c);
      if (w % 2 == 0) row[w / 2 * channels + c] = at(w / 2, y, c);
    }
    // Both pointers skip the first pixel, so that pair k stands at pixels 2k and 2k + 1 from them.
    // The right half of row y is made from row h - y, or from row 0 itself.
    const float *pairs = image.row(y) + channels, *mirrored = image.row(y ? size.height - y : 0) + channels;
    // For w = 8 there are 3 pairs: they fill 1 to 3 from the left and 7 to 5 from the right, while
    // 0 and 4 are set above. For w = 7 they fill 1 to 3 and 6 to 4, and there is no middle column.
    const int64_t count = (w - 1) / 2;
    for (int64_t k = 0; k < count; k++)
      for (int c = 0; c < channels; c++)
        row[(k + 1) * channels + c] = {pairs[2 * k * channels + c], pairs[(2 * k + 1) * channels + c]};
    for (int64_t k = 0; k < count; k++)
      for (int c = 0; c < channels; c++)
        row[(w - 1 - k) * channels + c] = {mirrored[2 * k * channels + c], -mirrored[(2 * k + 1) * channels + c]};
  }
};

// Reads only columns 0 to w / 2 of the whole spectrum. The right half is taken to be the mirror of
// the left one and is not compared with it.
template <int channels>
StatusCode pack(Image<const Complex32f> src, RoiSize roi, Image<float> dst) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(wide(roi)), steps(src.step, dst.step)))
    return error;
  const auto [w, h] = wide(roi);
  for (int64_t y = 0; y < h; y++) {
    float* row = dst.row(y);
    for (int c = 0; c < channels; c++) {
      // The part that row y of a column packed downwards holds. For h = 6, rows 0 to 5 take the
      // real part of 0, the real and imaginary parts of 1, those of 2, and the real part of 3. The
      // imaginary parts of 0 and h / 2 are dropped.
      const auto end = [&](int64_t x) {
        const Complex32f z = src.row((y + 1) / 2)[x * channels + c];
        return y && y % 2 == 0 ? z.im : z.re;
      };
      row[c] = end(0);
      if (w % 2 == 0) row[(w - 1) * channels + c] = end(w / 2);
    }
    const Complex32f* numbers = src.row(y) + channels;
    float* __restrict pairs = row + channels;
    for (int64_t k = 0; k < (w - 1) / 2; k++)
      for (int c = 0; c < channels; c++) {
        pairs[2 * k * channels + c] = numbers[k * channels + c].re;
        pairs[(2 * k + 1) * channels + c] = numbers[k * channels + c].im;
      }
  }
  return Ok;
}

// The destination must not share memory with the source: row y is built from rows y and h - y, so
// the source must last until the end.
StatusCode unpack(Image<const float> src, RoiSize roi, Image<Complex32f> dst) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(wide(roi)), steps(src.step, dst.step)))
    return error;
  const PackedSpectra<1> spectrum{src, wide(roi)};
  for (int64_t y = 0; y < roi.height; y++) spectrum.wholeRow(y, dst.row(y));
  return Ok;
}

// The distance from each part of a number to the other one, for five registers that begin at any part: in packed rows
// pixels of real parts and of imaginary ones stand by turns.
struct ToPartner {
  // Work starts at most 7 places into the table, since a pattern repeats after 2 * channels, at
  // most 8. Five registers of 16 from there end at 87.
  int at[88];
  constexpr explicit ToPartner(int channels) : at() {
    for (int i = 0; i < 88; i++) at[i] = i / channels % 2 ? -channels : channels;
  }
};
constexpr ToPartner toPartner[] = {ToPartner(1), ToPartner(2), ToPartner(3), ToPartner(4)};

// Three registers of a row, of which `here` is at work.
struct Stretch {
  // In place, the line behind `here` has already been overwritten when its old values are still
  // needed as partners, so `before` keeps them. Place -1 means lane 15 of `before` and place 16
  // lane 0 of `after`.
  Floats before, here, after;

  void advance(Floats next) { before = here, here = after, after = next; }
  // Lanes of `here`, or up to four to either side of it.
  Floats at(Vec<int, 16> places) const { return pick(here, choose(0xf000, before, after), places); }
};

// The products of the numbers from `begin` to `end`. All is read and written by whole cache lines, if the rows allow
// it: that is worth the search for partners in the next line. A line is read before the one in front of it is written,
// so that rows may be multiplied in place.
template <bool conjugates>
[[gnu::noinline]] void multiplyPairs(Layout layout, int64_t begin, int64_t end, const float* a, const float* b,
                                     float* dst) {
  using Places = Vec<int, 16>;
  // Steps back to the start of the cache line of dst that holds `begin`. If dst + begin is 12
  // bytes into its line, i becomes begin - 3, and `head` leaves out the first three lanes. So i
  // may be negative, but no lane before `begin` is used.
  int64_t i = begin - reinterpret_cast<uintptr_t>(dst + begin) % 64 / 4;
  const bool keepsAlpha = layout.keepsAlpha;
  // Lane j belongs to element i + j, so the pattern of colours is turned by i % 4 to keep every
  // fourth element unwritten. Steps of 16 don't change that remainder, so one mask serves the
  // whole row.
  const Lanes written = keepsAlpha ? std::rotr(colourLanes, i % 4) : allLanes;
  const auto upTo = [=](int64_t i) { return firstLanes(std::max<int64_t>(end - i, 0)); };
  const Lanes head = upTo(i) & ~firstLanes(begin - i);
  // The first register goes into `after`, because multiply() advances before it works.
  Stretch x{0, 0, load<16>(a + i, head)}, y{0, 0, load<16>(b + i, head)};

  const auto multiply = [&](Places partner, Lanes inUse, Lanes next) __attribute__((always_inline)) {
    // `next` masks the register at i + 16, which has to be loaded before dst + i is written.
    x.advance(get<16>(a + i + 16, next)), y.advance(get<16>(b + i + 16, next));
    // A positive distance marks a real part, as its imaginary partner stands `channels` further
    // on. From this each lane gets both parts of its number of a, whichever of them it holds
    // itself.
    const auto places = partner + numbered<Places>(), isReal = partner > 0;
    const Floats other = x.at(places), real = isReal ? x.here : other, imaginary = isReal ? other : x.here;
    // The imaginary part of a times the partner in b: im * im in real lanes, im * re in imaginary
    // ones.
    const Floats cross = imaginary * y.at(places);
    if (keepsAlpha) fetchAhead(dst + i);
    // Real lanes get re * re - im * im and imaginary ones re * im + im * re. With `conjugates` it
    // is b that is conjugated: re * re + im * im, and im * re - re * im.
    put(dst + i, conjugates ? fma(isReal ? real : -real, y.here, cross) : fma(real, y.here, isReal ? -cross : cross),
        inUse & written);
  };
  // Adding 48 keeps the remainder from being negative, and changes nothing else, since 48 is a
  // multiple of 2, 4, 6 and 8. With 3 channels and i = begin - 5 the table is entered at 43 % 6 =
  // 1, so lane 5, the element at `begin`, falls on entry 6, a real part.
  const int* partner = toPartner[layout.channels - 1].at + (i - begin + 48) % (2 * layout.channels);
  multiply(load<16>(partner), head, upTo(i + 16));
  i += 16;
  // After three registers the parts stand as they did, in every layout.
  const Places three[] = {load<16>(partner + 16), load<16>(partner + 32), load<16>(partner + 48)};
  // One pass handles 48 parts, but its last step already loads the register after them in full,
  // hence 64.
  while (i + 64 <= end)
#pragma unroll
    for (Places places : three) multiply(places, allLanes, allLanes), i += 16;
  // At most four registers are left, the last perhaps in part. `partner` still points to the
  // entries of the first register, so it moves on before each load.
  for (; i < end; i += 16) multiply(load<16>(partner += 16), upTo(i), upTo(i + 16));
}

template <bool conjugates>
Complex32f product(Complex32f a, Complex32f b) {
  if (conjugates) b = conjugate(b);
  return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
}

// The destination may be one of the sources: both numbers of a pair are read before they are written.
template <bool conjugates>
StatusCode multiply(Layout layout, Image<const float> a, Image<const float> b, Image<float> dst, RoiSize roi) {
  if (StatusCode error =
          firstError(pointers(a.first, b.first, dst.first), steps(a.step, b.step, dst.step), size(wide(roi))))
    return error;
  const ControlScope scope(layout.keepsAlpha ? maskAll : 0);  // for alphas, which may hold anything
  const int pixel = layout.channels;
  const auto [w, h] = wide(roi);
  for (int64_t y = 0; y < h; y++) {
    // For w = 8 this covers pixels 1 to 6, and for w = 7 also 1 to 6. An empty range, as for w = 1
    // or 2, writes nothing.
    multiplyPairs<conjugates>(layout, pixel, ((w - 1) / 2 * 2 + 1) * pixel, a.row(y), b.row(y), dst.row(y));
    // The first column, and the last of an even width, have their pairs below each other.
    for (int64_t x = 0; x < w; x += w % 2 ? w : w - 1)
      for (int64_t i = x * pixel; i < x * pixel + layout.colours(); i++)
        if (y == 0 || (y == h - 1 && h % 2 == 0)) {
          // The first row, and the last of an even height, hold lone real numbers in these
          // columns, so a plain product is enough, conjugated or not.
          dst.row(y)[i] = a.row(y)[i] * b.row(y)[i];
        } else if (y % 2 == 0) {
          // An odd row waits for the even one below it, which then finishes both. For h = 6 that
          // is rows 1 and 2 at y = 2, and 3 and 4 at y = 4. The row above can still be read in
          // place, because multiplyPairs leaves these columns alone.
          const Complex32f z = product<conjugates>({a.row(y - 1)[i], a.row(y)[i]}, {b.row(y - 1)[i], b.row(y)[i]});
          dst.row(y - 1)[i] = z.re, dst.row(y)[i] = z.im;
        }
  }
  return Ok;
}

// Complex numbers are single elements to the engine that carries operations over images. The operations take them
// apart.
using Number = uint64_t;
// Sixteen numbers fill two registers of floats, and the shuffles count through both: the real part
// of number 9 is float 18, lane 2 of `high`.
template <class V>
struct RealAndImaginary {
  Floats re, im;
  explicit RealAndImaginary(V numbers) {
    const auto [low, high] = halves(bits<float>(numbers));
    re = shuffle(low, high, [](int i) { return 2 * i; });
    im = shuffle(low, high, [](int i) { return 2 * i + 1; });
  }
};
// Only the type of the elements changes. The step is in bytes and stays as it is.
Image<const Number> numbers(Image<const Complex32f> image) {
  return {reinterpret_cast<const Number*>(image.first), image.step};
}

// The squares are formed in single precision without scaling, so a part beyond about 1.8e19 gives
// infinity even where the length itself would fit.
constexpr auto magnitude = [](auto z) {
  const RealAndImaginary parts(z);
  return sqrt(fma(parts.re, parts.re, parts.im * parts.im));
};
// Angles are in radians, from -pi to pi; the imaginary part is the first argument.
constexpr auto phase = [](auto z) {
  const RealAndImaginary parts(z);
  return atan2(parts.im, parts.re);
};

// Lengths or angles.
template <class Op>
StatusCode measure(const Op& op, Layout layout, Image<const Complex32f> src, Image<float> dst, RoiSize roi) {
  if (StatusCode error = firstError(pointers(src.first, dst.first), size(wide(roi)), steps(src.step, dst.step)))
    return error;
  const ControlScope noTraps(maskAll);
  mapImage<16>(op, layout, wide(roi), dst, numbers(src));
  return Ok;
}

// Lengths or angles from a packed spectrum, which is made whole row by row.
template <int channels, class Op>
StatusCode measurePacked(const Op& op, Image<const float> src, Image<float> dst, RoiSize roi, uint8_t* buffer) {
  if (StatusCode error = firstError(pointers(src.first, dst.first, buffer), size(wide(roi)), steps(src.step, dst.step)))
    return error;
  const ControlScope noTraps(maskAll);
  // Row y also needs row h - y of the source, so src and dst must be apart: with h = 6, row 5
  // reads row 1 long after row 1 of the result was written.
  const PackedSpectra<channels> spectra{src, wide(roi)};
  // Rounding up to a cache line can skip up to 63 bytes of the buffer, which is what the extra 64
  // in bufferSize() are for.
  const auto row = reinterpret_cast<Complex32f*>(cacheLine(buffer));
  for (int64_t y = 0; y < roi.height; y++) {
    spectra.wholeRow(y, row);
    mapRows<16>(op, Layout{channels}, {roi.width, 1}, Image<float>{dst.row(y), 0}, numbers({row, 0}));
  }
  return Ok;
}

// Only the width counts, as the buffer holds a single row; the height is not looked at.
StatusCode bufferSize(int channels, RoiSize roi, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), size({roi.width, 1}))) return error;
  if (channels != 1 && channels != 3) return ErrNumChannels;
  // The product is formed in 64 bits, so it can't wrap before it is reported as an int. For a
  // width of 100 and 3 channels it is 8 * 100 * 3 + 64 = 2464.
  return report(int64_t(sizeof(Complex32f)) * roi.width * channels + 64, bufferSize);
}

// Lengths and angles share one step, so both images must be laid out alike.
StatusCode fromPolar(Layout layout, const float* length, const float* angle, int srcStep, RoiSize roi,
                     Image<Complex32f> dst) {
  if (StatusCode error = firstError(pointers(length, angle, dst.first), size(wide(roi)), steps(srcStep, dst.step)))
    return error;
  const ControlScope noTraps(maskAll);
  const auto op = [](Floats length, Floats angle) {
    const auto [sine, cosine] = sinCos(angle);
    // Puts each real part in front of its imaginary one, so that 16 lengths and 16 angles become
    // 16 whole numbers.
    return bits<Number>(alternating(Floats(length * cosine), Floats(length * sine)));
  };
  mapRows<16>(op, layout, wide(roi), Image{reinterpret_cast<Number*>(dst.first), dst.step},
              Image<const float>{length, srcStep}, Image<const float>{angle, srcStep});
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiPackToCplxExtend_32f32fc_C1R(const float* src, RoiSize roi, int srcStep, Complex32f* dst, int dstStep) {
  return unpack({src, srcStep}, roi, {dst, dstStep});
}

// In the forms in place srcDst is the second factor as well as the destination, so with
// `conjugates` it is the old content of srcDst that is conjugated, not src.
#define PRODUCT(L, Name, conjugates)                                                                               \
  StatusCode olmi##Name##_32f_##L##R(const float* src1, int src1Step, const float* src2, int src2Step, float* dst, \
                                     int dstStep, RoiSize roi) {                                                   \
    return multiply<conjugates>(L, {src1, src1Step}, {src2, src2Step}, {dst, dstStep}, roi);                       \
  }                                                                                                                \
  StatusCode olmi##Name##_32f_##L##IR(const float* src, int srcStep, float* srcDst, int srcDstStep, RoiSize roi) { \
    return multiply<conjugates>(L, {src, srcStep}, {srcDst, srcDstStep}, {srcDst, srcDstStep}, roi);               \
  }
EXPORT_LAYOUTS(PRODUCT, MulPack, false)
EXPORT_LAYOUTS(PRODUCT, MulPackConj, true)

#define MEASURES(Name, op)                                                                   \
  StatusCode olmi##Name##PackGetBufferSize_32f(int channels, RoiSize roi, int* bufferSize) { \
    return olmi::bufferSize(channels, roi, bufferSize);                                      \
  }                                                                                          \
  MEASURE(Name, op, 1)                                                                       \
  MEASURE(Name, op, 3)
#define MEASURE(Name, op, channels)                                                                                   \
  StatusCode olmi##Name##_32fc32f_C##channels##R(const Complex32f* src, int srcStep, float* dst, int dstStep,         \
                                                 RoiSize roi) {                                                       \
    return measure(op, C##channels, {src, srcStep}, {dst, dstStep}, roi);                                             \
  }                                                                                                                   \
  StatusCode olmi##Name##Pack_32f_C##channels##R(const float* src, int srcStep, float* dst, int dstStep, RoiSize roi, \
                                                 uint8_t* buffer) {                                                   \
    return measurePacked<channels>(op, {src, srcStep}, {dst, dstStep}, roi, buffer);                                  \
  }
MEASURES(Magnitude, magnitude)
MEASURES(Phase, phase)

#define OF_COMPLEX(channels)                                                                                          \
  StatusCode olmiCplxExtendToPack_32fc32f_C##channels##R(const Complex32f* src, int srcStep, RoiSize roi, float* dst, \
                                                         int dstStep) {                                               \
    return pack<channels>({src, srcStep}, roi, {dst, dstStep});                                                       \
  }                                                                                                                   \
  StatusCode olmiPolarToCart_32fc_C##channels##R(const float* srcMagnitude, const float* srcPhase, int srcStep,       \
                                                 RoiSize roi, Complex32f* dst, int dstStep) {                         \
    return fromPolar(C##channels, srcMagnitude, srcPhase, srcStep, roi, {dst, dstStep});                              \
  }
OF_COMPLEX(1)
OF_COMPLEX(3)

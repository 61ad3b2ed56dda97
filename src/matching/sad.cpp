// A small picture found in a large one by sums of absolute differences.
#include <olmi/matching.h>

#include <algorithm>

#include "core/image.h"
#include "core/scale.h"

namespace olmi {
namespace {

// Every position at which the pattern fits wholly inside the image gets the sum of absolute
// differences over all pattern pixels. sumDifferences checks the arguments and chooses how sums
// are finished, sumAll walks the positions in blocks of lanes, and the sumsFrom overload for the
// pixel type adds up one block. Integer sums gather in narrow lanes that are emptied into 64-bit
// ones before they can overflow, and are scaled only at the end. Floats stay in single precision
// and are stored unscaled.
template <class T>
struct Pictures {
  Image<const T> image;
  RoiSizeL imageSize;
  Image<const T> pattern;
  RoiSizeL patternSize;

  // An image 10 wide and a pattern 4 wide give 7 places. A pattern larger than the image gives 0
  // or less, so sumDifferences checks this size too.
  RoiSizeL places() const {
    return {imageSize.width - patternSize.width + 1, imageSize.height - patternSize.height + 1};
  }
};

// ---- The sums for as many places as there are lanes, from `first` on. Only pixels under the chosen places are read.

// Sums of integers in N lanes: two registers at the least, since an addition takes two cycles. Lanes of Part take
// `terms` of them before they could overflow.
template <int N, class Part, int64_t terms>
struct Total {
  Vec<uint64_t, N> sums = 0;
  Vec<Part, N> part = 0;
  // Additions that `part` can still take before it must be emptied into `sums`.
  int64_t room = terms;

  [[gnu::always_inline]] void add(Vec<Part, N> v) {
    part += v;
    if (--room) [[likely]]
      return;
    sums += to<uint64_t>(part), part = 0, room = terms;
  }
  // Includes what still waits in `part`, so it is right after any number of additions.
  Vec<uint64_t, N> all() const { return sums + to<uint64_t>(part); }
};

// Subtracting the smaller from the larger avoids a signed result: 32767 and -32768 differ by
// 65535, which fits 16 bits only as an unsigned number.
template <class V>
auto differences(V a, V b) {
  const auto difference = __builtin_elementwise_max(a, b) - __builtin_elementwise_min(a, b);
  return bits<std::make_unsigned_t<Element<V>>>(difference);  // of signed numbers it may need the sign bit
}

template <bool all>
Vec<uint64_t, 64> sumsFrom(Image<const uint8_t> first, const Pictures<uint8_t>& o, Lanes lanes) {
  // A term covers up to four pixels, at most 4 * 255 = 1020. 64 of them make 65280, which fits 16
  // bits; a 65th could pass 65535.
  Total<64, uint16_t, 64> total;
  for (int64_t i = 0; i < o.patternSize.height; i++) {
    const uint8_t *s = first.row(i), *t = o.pattern.row(i);
    int64_t j = 0;
    for (; j + 4 <= o.patternSize.width; j += 4) {
      uint32_t four;
      __builtin_memcpy(&four, t + j, 4);
      const auto half = [=](const uint8_t* p, uint32_t places) {
        // A place needs four pixels from its own on, so n places need n + 3: five places, mask
        // 11111, become eight pixels, 11111111. Without places nothing may be read, hence the
        // separate 0. Widening to Lanes before the shift keeps the top bits.
        return sumsOfDifferences(all ? load<64>(p) : load<64>(p, places ? Lanes(places) << 3 | 7 : 0), four);
      };
      using Sums = Vec<uint16_t, 64>;
      // Each half serves 32 places, the second from 32 pixels further on. Its full load ends at s
      // + j + 95, which is why sumAll asks for 96.
      const Halves<Sums> both{half(s + j, uint32_t(lanes)), half(s + j + 32, uint32_t(lanes >> 32))};
      total.add(__builtin_bit_cast(Sums, both));
    }
    // The last one to three columns go singly. Each counts as a whole term in Total, though it
    // adds at most 255.
    for (; j < o.patternSize.width; j++)
      total.add(to<uint16_t>(differences(load<64>(s + j, lanes), Vec<uint8_t, 64>(t[j]))));
  }
  return total.all();
}

template <bool all, class T>
Vec<uint64_t, 32> sumsFrom(Image<const T> first, const Pictures<T>& o, Lanes lanes) {
  // 65537 * 65535 is exactly 2^32 - 1, the most that a 32-bit lane can hold.
  Total<32, uint32_t, 65537> total;
  for (int64_t i = 0; i < o.patternSize.height; i++)
    for (int64_t j = 0; j < o.patternSize.width; j++) {
      const T* const s = first.row(i) + j;
      // One pattern pixel fills all lanes, to be compared with the image pixel that it meets at
      // each of the 32 places.
      const Vec<T, 32> t = load<1>(o.pattern.row(i) + j)[0];
      total.add(to<uint32_t>(differences(all ? load<32>(s) : load<32>(s, lanes), t)));
    }
  return total.all();
}

// Reals are added up one after the other, for every place.
template <bool all>
Vec<float, 64> sumsFrom(Image<const float> first, const Pictures<float>& o, Lanes lanes) {
  // Rounding depends on the order of additions. It is the same in full and in masked blocks, so a
  // sum doesn't depend on where its place falls in a block.
  Vec<float, 64> sums = 0;
  for (int64_t i = 0; i < o.patternSize.height; i++)
    for (int64_t j = 0; j < o.patternSize.width; j++) {
      const float* const s = first.row(i) + j;
      const Vec<float, 64> t = load<1>(o.pattern.row(i) + j)[0];
      sums += __builtin_elementwise_abs((all ? load<64>(s) : load<64>(s, lanes)) - t);
    }
  return sums;
}

// dst = finish(sums) for every place.
template <class T, class D, class Finish>
void sumAll(const Pictures<T>& o, Image<D> dst, const Finish& finish) {
  constexpr int N = sizeof(T) == 2 ? 32 : 64, read = sizeof(T) == 1 ? 96 : N;  // for N places
  const auto [width, height] = o.places();
  for (int64_t y = 0; y < height; y++) {
    // Keeps the step of the whole image, so row i of the result is image row y + i, from column x
    // on.
    const auto from = [&](int64_t x) { return Image<const T>{o.image.row(y) + x, o.image.step}; };
    int64_t x = 0;
    for (; x + read <= width; x += N) store(dst.row(y) + x, finish(sumsFrom<true>(from(x), o, allLanes)));
    // For bytes up to 95 places can be left, which take two rounds: 64, then 31.
    for (; x < width; x += N) {
      const Lanes lanes = firstLanes(std::min<int64_t>(N, width - x));
      store(dst.row(y) + x, finish(sumsFrom<false>(from(x), o, lanes)), lanes);
    }
  }
}

// ---- Checks

template <class T>
StatusCode elementSteps(int64_t step) {
  return step <= 0 || step % int64_t(sizeof(T)) ? ErrStep : Ok;
}

StatusCode onlyValid(int algType) { return algType == ShapeValid ? Ok : ErrNotSupported; }

template <class T, class D>
StatusCode sumDifferences(const Pictures<T>& o, Image<D> dst, int algType, int scaleFactor = 0) {
  if (StatusCode error = firstError(pointers(o.image.first, o.pattern.first, dst.first), elementSteps<T>(o.image.step),
                                    elementSteps<T>(o.pattern.step), elementSteps<D>(dst.step), size(o.imageSize),
                                    size(o.patternSize), size(o.places()), onlyValid(algType)))
    return error;
  // Places further on still read pixels that an overlapping dst would already have replaced.
  if (overlap(o.image, o.imageSize, dst, o.places()) || overlap(o.pattern, o.patternSize, dst, o.places()))
    return ErrNotSupported;
  if (scaleFactor < 0) return ErrBadArg;
  // Floats are stored as summed. For integers the factor counts modulo 32, so 33 acts like 1.
  if constexpr (std::is_same_v<D, float>)
    sumAll(o, dst, [](auto sums) { return sums; });
  else
    withScale<D>(scaleFactor % 32, [&](auto scaled) { sumAll(o, dst, scaled); });
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// The sums need no work memory, so the size is 0 for all accepted arguments. After an error
// *bufferSize stays as it was.
StatusCode olmiSADGetBufferSize(RoiSize srcSize, RoiSize tplSize, int dataType, int channels, int algType,
                                int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize), size(wide(srcSize)), size(wide(tplSize)),
                                    commonTypes(dataType), channels == 1 ? Ok : ErrNotSupported, onlyValid(algType)))
    return error;
  *bufferSize = 0;
  return Ok;
}

// The optional last argument is the scale factor. The float form has none and takes the default 0.
#define EXPORT_SAD(name, T, D, ...)                                                                                 \
  StatusCode olmiSAD_##name(const T* src, int srcStep, RoiSize srcSize, const T* tpl, int tplStep, RoiSize tplSize, \
                            D* dst, int dstStep, int algType __VA_OPT__(, int) __VA_ARGS__) {                       \
    return sumDifferences<T, D>({{src, srcStep}, wide(srcSize), {tpl, tplStep}, wide(tplSize)}, {dst, dstStep},     \
                                algType __VA_OPT__(, ) __VA_ARGS__);                                                \
  }

EXPORT_SAD(8u32s_C1RSfs, uint8_t, int32_t, scaleFactor)
EXPORT_SAD(16u32s_C1RSfs, uint16_t, int32_t, scaleFactor)
EXPORT_SAD(16s32s_C1RSfs, int16_t, int32_t, scaleFactor)
EXPORT_SAD(32f_C1R, float, float)

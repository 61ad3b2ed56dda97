// Images of one bit a pixel, to grey and back. Pixel x of a row is bit (offset + x) % 8 of byte (offset + x) / 8,
// counted from the least significant bit. Of a caller's offset the last three bits count: it never moves a row by whole
// bytes.
#include <olmi/convert.h>

#include <algorithm>

#include "core/image.h"
#include "core/vec.h"

namespace olmi {
namespace {

// Goes through the rows 64 bits at a time: whole(pixels, bytes) for 64 pixels whose bits fill eight bytes, and
// part(pixels, bytes, place, n) at the ends of a row for n pixels whose bits begin at bit `place` of the bytes.
template <class T, class Byte, class Whole, class Part>
void eachBlock(Image<T> pixels, Image<Byte> bytes, int offset, RoiSizeL roi, Whole whole, Part part) {
  const int place = offset % 8;
  const int64_t head = place ? std::min<int64_t>(64 - place, roi.width) : 0;
  for (int64_t y = 0; y < roi.height; y++) {
    T* pixel = pixels.row(y);
    Byte* byte = bytes.row(y);
    if (head) part(pixel, byte, place, head), pixel += head, byte += 8;
    int64_t n = roi.width - head;
    for (; n >= 64; n -= 64, pixel += 64, byte += 8) whole(pixel, byte);
    if (n) part(pixel, byte, 0, n);
  }
}

// The bytes that n bits from `place` on touch.
Lanes touched(int place, int64_t n) { return firstLanes((place + n + 7) / 8); }

using Word = Vec<uint64_t, 1>;

template <class S, class D>
StatusCode check(Image<S> src, Image<D> dst, int offset, RoiSizeL roi) {
  return firstError(pointers(src.first, dst.first), size(roi), steps(src.step, dst.step), offset < 0 ? ErrSize : Ok);
}

template <class T>
StatusCode binToGray(Image<const uint8_t> src, int offset, Image<T> dst, RoiSizeL roi, T value0, T value1) {
  if (StatusCode error = check(src, dst, offset, roi)) return error;
  const Vec<T, 64> zero(value0), one(value1);
  auto gray = [=](Vec<uint8_t, 8> ones, int place) { return choose(bits<uint64_t>(ones)[0] >> place, one, zero); };
  eachBlock(
      dst, src, offset, roi, [=](T* pixels, const uint8_t* bytes) { store(pixels, gray(load<8>(bytes), 0)); },
      [=](T* pixels, const uint8_t* bytes, int place, int64_t n) {
        store(pixels, gray(load<8>(bytes, touched(place, n)), place), firstLanes(n));
      });
  return Ok;
}

template <class T>
StatusCode grayToBin(Image<const T> src, Image<uint8_t> dst, int offset, RoiSizeL roi, T threshold) {
  if (StatusCode error = check(src, dst, offset, roi)) return error;
  auto above = [=](Vec<T, 64> pixels) { return lanesOf(pixels > threshold); };
  eachBlock(
      src, dst, offset, roi,
      [=](const T* pixels, uint8_t* bytes) { store(bytes, bits<uint8_t>(Word(above(load<64>(pixels))))); },
      [=](const T* pixels, uint8_t* bytes, int place, int64_t n) {
        const Lanes mask = firstLanes(n) << place, ones = above(load<64>(pixels, firstLanes(n))) << place;
        const Word old = bits<uint64_t>(load<8>(bytes, touched(place, n)));
        store(bytes, bits<uint8_t>((old & ~mask) | (ones & mask)), touched(place, n));
      });
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define BITS(type, T)                                                                                             \
  StatusCode olmiBinToGray_1u##type##_C1R(const uint8_t* src, int srcStep, int srcBitOffset, T* dst, int dstStep, \
                                          RoiSize roi, T value0, T value1) {                                      \
    return binToGray<T>({src, srcStep}, srcBitOffset, {dst, dstStep}, wide(roi), value0, value1);                 \
  }                                                                                                               \
  StatusCode olmiGrayToBin_##type##1u_C1R(const T* src, int srcStep, uint8_t* dst, int dstStep, int dstBitOffset, \
                                          RoiSize roi, T threshold) {                                             \
    return grayToBin<T>({src, srcStep}, {dst, dstStep}, dstBitOffset, wide(roi), threshold);                      \
  }

BITS(8u, uint8_t)
BITS(16u, uint16_t)
BITS(16s, int16_t)
BITS(32f, float)

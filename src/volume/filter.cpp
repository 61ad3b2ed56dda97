// Convolutions of volumes with kernels of whole numbers. Sums are exact.
#include <olmi/volume.h>

#include <bit>
#include <cstdlib>

#include "core/math.h"
#include "core/shuffle.h"
#include "volume/planes.h"

namespace olmi {
namespace {

// How a sum becomes a voxel. The way depends on the divisor and on the kernel's shape.
struct Quotient {
  // Divisor 8 is Shifted for any kernel. Divisor 9 is Multiplied for 3 x 3 x 3 taps, but Divided
  // for 3 x 3 x 1.
  enum { Shifted, Multiplied, Divided } way;
  int shift;
  float divisor;

  // Within the constructor, divisor is the whole number passed in, not the field. It must not be
  // 0, which filter() turns away beforehand.
  Quotient(int32_t divisor, VolumeSize kernel) : shift(std::countr_zero(uint32_t(divisor))), divisor(float(divisor)) {
    const bool small = kernel.width < 3 || kernel.height < 3 || kernel.depth < 3;
    // The sign is tested too because the lowest int32_t, seen as unsigned, has a single bit as
    // well.
    way = divisor > 0 && std::has_single_bit(uint32_t(divisor)) ? Shifted : small ? Divided : Multiplied;
  }

  // The lanes of the sums hold 32 or 64 bits.
  template <class V>
  auto operator()(V sum) const {
    using T = Element<V>;
    if (way == Shifted) {  // to nearest, ties to even
      // Without this, a divisor of 1 would lead to a shift by -1 below.
      if (!shift) return saturate<int16_t>(sum);
      // With divisor 4, a sum of 10 gives whole 2 and rest 2; 2 + 1 + 0 is below 4, so the result
      // is 2. A sum of 14 gives whole 3 and rest 2; 2 + 1 + 1 reaches 4, so it is 4. The rest is
      // never negative, so negative sums work alike.
      const V whole = sum >> shift, rest = sum & T((T(1) << shift) - 1);
      return saturate<int16_t>(whole + ((rest + T((T(1) << (shift - 1)) - 1) + (whole & 1)) >> shift));
    }
    // Clamped while still real, so that the conversion to integers can't overflow. The reciprocal
    // is itself rounded, so results close to a tie can differ from those of the division below.
    if (way == Multiplied) return to<int16_t>(asSetInt32(clamp(to<float>(sum) * (1 / divisor), -32768, 32767)));
    return to<int16_t>(nearestInt32(clamp(to<double>(sum) / double(divisor), -32768, 32767)));
  }
};

// Nothing here checks the source's bounds. Around the destination's box, every voxel that a tap
// meets must be readable: with 3 taps and anchor 1 along an axis, one more on either side.
struct Convolution {
  Volume<const int16_t> src;
  const int32_t* kernel;
  VolumeSize size;  // of the kernel
  // Tap t of a row meets source column x + anchor.x - t, and likewise along y and z. With 3 taps
  // and anchor 1, column 5 takes columns 6, 5 and 4.
  VoxelPoint anchor;
  Quotient quotient;

  // Calls each(window, taps) for every row of the kernel. The window's first voxel, that of destination column 0, meets
  // the row's last tap.
  template <class Each>
  void forRows(int64_t y, int64_t z, const Each& each) const {
    // Runs on through the whole kernel, x fastest, then y, then z, while the source's rows and
    // planes are taken backward.
    const int32_t* taps = kernel;
    for (int64_t k = 0; k < size.depth; k++) {
      const Image<const int16_t> plane = src.plane(z + anchor.z - k);
      for (int64_t j = 0; j < size.height; j++, taps += size.width)
        each(plane.row(y + anchor.y - j) + anchor.x - (size.width - 1), taps);
    }
  }

  // Up to 32 or 64 voxels from column x on. Pairs of voxels meet pairs of taps: even and odd columns are apart until
  // they are stored. Taps need 16 bits and sums 32.
  template <int registers>
  void inPairs(int64_t x, int64_t y, int64_t z, int64_t n, int16_t* dst) const {
    using Sums = Vec<int32_t, 16>;
    Sums even[registers] = {}, odd[registers] = {};
    // n is all that is left of the row, so it can be more than the registers hold.
    const int64_t length = n + size.width - 1;  // of a window
    const auto add = [&](auto isWhole, const int16_t* window, const int32_t* taps) {
      // The first tap goes to the low half of each lane. It is masked so that a negative one
      // doesn't fill the high half: -1 and 2 make 0x0002ffff.
      const auto pair = [](int32_t first, int32_t second) {
        return bits<int16_t>(Sums(int32_t((first & 0xffff) | uint32_t(second) << 16)));
      };
      int32_t before = 0;
      // Odd columns lag one tap behind, and `before` carries it over. Taps a, b, c give the even
      // columns (c, b), (a, 0) and the odd ones (0, c), (b, a). An even width needs the extra step
      // at left == 0 for the last tap carried.
      for (int i = 0, left = size.width; left >= 0; i += 2, left -= 2) {
        const int32_t first = left > 0 ? taps[left - 1] : 0, second = left > 1 ? taps[left - 2] : 0;
        const auto forEven = pair(first, second), forOdd = pair(before, first);
        before = second;
#pragma unroll
        for (int q = 0; q < registers; q++) {
          const int64_t from = i + 32 * q;
          const auto voxels = isWhole ? load<32>(window + from)
                                      : load<32>(window + from, firstLanes(length < from ? 0 : length - from));
          even[q] += multiplyPairs(voxels, forEven);
          odd[q] += multiplyPairs(voxels, forOdd);
        }
      }
    };
    forRows(y, z, [&](const int16_t* window, const int32_t* taps) {
      // The last load starts at the width rounded down to even. For 32 voxels and 3 taps, 34 are
      // loaded and the window has 34; with 4 taps it would be 36 of 35, so the lanes are masked.
      if (length >= size.width / 2 * 2 + 32 * registers)  // whole registers can be loaded
        add(std::true_type(), window + x, taps);
      else
        add(std::false_type(), window + x, taps);
    });
    for (int q = 0; q < registers && 32 * q < n; q++) {
      const auto voxels = alternating(quotient(even[q]), quotient(odd[q]));
      // If 40 voxels are left, the second register stores only 8.
      n < 32 * registers ? store(dst + 32 * q, voxels, firstLanes(n - 32 * q)) : store(dst + 32 * q, voxels);
    }
  }

  // Up to 16 voxels, whatever the taps are.
  void wide(int64_t x, int64_t y, int64_t z, int64_t n, int16_t* dst) const {
    // n can exceed 16 here, hence the mask.
    const Lanes lanes = firstLanes(n) & 0xffff;
    Vec<int64_t, 16> sum = 0;
    forRows(y, z, [&](const int16_t* window, const int32_t* taps) {
      // A product is at most 2^46 in magnitude, so 64 bits hold the sum of over 100000 of them.
      for (int i = 0; i < size.width; i++)
        sum += to<int64_t>(load<16>(window + x + i, lanes)) * int64_t(taps[size.width - 1 - i]);
    });
    store(dst, quotient(sum), lanes);
  }
};

StatusCode filter(const Volume<const int16_t>& src, const Volume<int16_t>& dst, VolumeSize dstSize,
                  const int32_t* kernel, VolumeSize kernelSize, VoxelPoint anchor, int32_t divisor) {
  if (StatusCode error = firstError(pointers(src.memory(), dst.memory(), kernel), size(dstSize), size(kernelSize),
                                    divisor ? Ok : ErrSize))
    return error;
  const Convolution convolution{src, kernel, kernelSize, anchor, Quotient(divisor, kernelSize)};
  int64_t magnitude = 0;
  bool narrow = true;
  for (int64_t i = 0; i < int64_t(kernelSize.width) * kernelSize.height * kernelSize.depth; i++) {
    // Widened first, as the lowest int32_t has no positive counterpart in 32 bits.
    magnitude += std::abs(int64_t(kernel[i]));
    // A voxel's magnitude is at most 32768, and 32768 * 65535 is just below 2^31, so no sum in
    // inPairs overflows. Three taps of 30000 fit 16 bits each, but their 90000 calls for wide().
    narrow = narrow && int16_t(kernel[i]) == kernel[i] && magnitude <= 0xffff;
  }
  // Voxels are stored while later ones still need their source neighbours, so the two volumes must
  // not overlap.
  for (int64_t z = 0; z < dstSize.depth; z++)
    for (int64_t y = 0; y < dstSize.height; y++) {
      int16_t* const row = dst.plane(z).row(y);
      // A narrow row of 90 voxels is done as 64 with two registers and 26 with one; a row of 100
      // takes two registers both times.
      for (int64_t x = 0, n = dstSize.width; n > 0; x += narrow ? 64 : 16, n = dstSize.width - x)
        if (!narrow)
          convolution.wide(x, y, z, n, row + x);
        else if (n > 32)
          convolution.inPairs<2>(x, y, z, n, row + x);
        else
          convolution.inPairs<1>(x, y, z, n, row + x);
    }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmrFilterGetBufSize(VolumeSize dstVolume, VolumeSize kernelVolume, int channels, int* bufferSize) {
  if (StatusCode error =
          firstError(pointers(bufferSize), size(dstVolume), size(kernelVolume), channels == 1 ? Ok : ErrNumChannels))
    return error;
  constexpr int64_t limit = 0x7fffffff;
  int64_t pairs = (int64_t(kernelVolume.width) + 1) / 2 * kernelVolume.height;
  // Multiplied by the depth only while small, since the product of all three sides could overflow
  // 64 bits. If it is already too large, it is reported as it is.
  if (pairs <= limit) pairs *= kernelVolume.depth;
  const int64_t row = roundUp(dstVolume.width, 16);
  // A row of 100 voxels and 3 x 3 x 3 taps give 4 * 112 + 32 * 18 + 64 = 1088 bytes.
  return report(pairs <= limit ? 4 * row + 32 * pairs + 64 : pairs, bufferSize);
}
StatusCode olmrFilter_16s_C1V(const int16_t* src, int srcStep, int srcPlaneStep, int16_t* dst, int dstStep,
                              int dstPlaneStep, VolumeSize dstVolume, const int32_t* kernel, VolumeSize kernelVolume,
                              VoxelPoint anchor, int divisor, uint8_t*) {
  return filter({src, wholeStep<int16_t>(srcStep), srcPlaneStep}, {dst, wholeStep<int16_t>(dstStep), dstPlaneStep},
                dstVolume, kernel, kernelVolume, anchor, divisor);
}
StatusCode olmrFilter_16s_C1PV(const int16_t* const src[], int srcStep, int16_t* const dst[], int dstStep,
                               VolumeSize dstVolume, const int32_t* kernel, VolumeSize kernelVolume, VoxelPoint anchor,
                               int divisor, uint8_t*) {
  // The array is indexed from anchor.z - (depth - 1) on, with the kernel's depth. For depth 3 and
  // anchor 1, src[-1] up to src[dstVolume.depth] must be there.
  return filter({src, wholeStep<int16_t>(srcStep)}, {dst, wholeStep<int16_t>(dstStep)}, dstVolume, kernel, kernelVolume,
                anchor, divisor);
}

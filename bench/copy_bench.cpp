/*
 * Times copies that keep, add or drop channels, obey a mask, split pixels into planes, merge
 * planes into pixels or reorder channels. Each template takes the library function as an argument
 * and makes pictures to fit it, so the channel numbers in a registration must agree with the
 * function's name.
 */
#include <olmi/copy.h>

#include "bench/support.h"

namespace olmi::bench {

// `from` and `to` channels, beside a memory copy of the same bytes.
template <class T, class... More>
void Copy(benchmark::State& state, StatusCode (*copy)(const T*, int, T*, int, RoiSize, More...), int from, int to,
          RoiSize roi, std::type_identity_t<More>... more) {
  Picture<T> src(roi, from), dst(roi, to);
  againstCopy(state, double(roi.width) * roi.height * (from + to) * sizeof(T),
              [&] { return copy(src, src.step, dst, dst.step, roi, more...); });
}

template <class T>
void CopyMasked(benchmark::State& state, StatusCode (*copy)(const T*, int, T*, int, RoiSize, const uint8_t*, int),
                int channels) {
  const RoiSize roi = fullHd;
  Picture<T> src(roi, channels), dst(roi, channels);
  Picture<uint8_t> mask(roi, 1);
  // The top bit of a wrapping product gives an irregular mask of 0 and 1 that is the same in every
  // run and begins 0, 1, 0, 1, 0, 0. Unsigned arithmetic makes the wrapping well defined.
  for (int i = 0; i < mask.step * roi.height; i++) mask.memory.get()[i] = uint32_t(i) * 2654435761u >> 31;
  // A pixel counts twice, as source and destination, plus one byte of mask: 2 * 3 * 2 + 1 = 13
  // bytes for 16u_C3.
  againstCopy(state, double(roi.width) * roi.height * (2 * channels * sizeof(T) + 1),
              [&] { return copy(src, src.step, dst, dst.step, roi, mask, mask.step); });
}

template <class T>
void Split(benchmark::State& state, StatusCode (*split)(const T*, int, T* const*, int, RoiSize), int channels,
           RoiSize roi) {
  // All four planes are made even for three channels, so that one array serves both cases.
  Picture<T> pixels(roi, channels), a(roi, 1), b(roi, 1), c(roi, 1), d(roi, 1);
  T* const planes[] = {a, b, c, d};
  // The planes in use hold as many samples together as the pixels do, hence 2.0. Only the step of
  // a is passed; it holds for the others because they have the same size and type.
  againstCopy(state, 2.0 * roi.width * roi.height * channels * sizeof(T),
              [&] { return split(pixels, pixels.step, planes, a.step, roi); });
}

template <class T>
void Merge(benchmark::State& state, StatusCode (*merge)(const T* const*, int, T*, int, RoiSize), int channels,
           RoiSize roi) {
  Picture<T> pixels(roi, channels), a(roi, 1), b(roi, 1), c(roi, 1), d(roi, 1);
  const T* const planes[] = {a, b, c, d};
  againstCopy(state, 2.0 * roi.width * roi.height * channels * sizeof(T),
              [&] { return merge(planes, a.step, pixels, pixels.step, roi); });
}

// Swaps the first and third channels and leaves the second in place. Entry 3 matters only to
// pixels of four channels.
constexpr int bgr[] = {2, 1, 0, 3};

BENCHMARK_CAPTURE(Copy, 8u_C1, olmiCopy_8u_C1R, 1, 1, fullHd);
BENCHMARK_CAPTURE(Copy, 8u_C3, olmiCopy_8u_C3R, 3, 3, fullHd);
BENCHMARK_CAPTURE(Copy, 32f_C4_4K, olmiCopy_32f_C4R, 4, 4, ultraHd);
BENCHMARK_CAPTURE(Copy, 8u_AC4, olmiCopy_8u_AC4R, 4, 4, fullHd);
// The channels may differ: 3 read and 1 written count as 4 bytes a pixel.
BENCHMARK_CAPTURE(Copy, 8u_C3C1, olmiCopy_8u_C3C1R, 3, 1, fullHd);
BENCHMARK_CAPTURE(Copy, 8u_C1C3, olmiCopy_8u_C1C3R, 1, 3, fullHd);
BENCHMARK_CAPTURE(Copy, 32f_C3C1, olmiCopy_32f_C3C1R, 3, 1, fullHd);
BENCHMARK_CAPTURE(Copy, Dup_8u_C1C3, olmiDup_8u_C1C3R, 1, 3, fullHd);
BENCHMARK_CAPTURE(CopyMasked, 8u_C1, olmiCopy_8u_C1MR, 1);
BENCHMARK_CAPTURE(CopyMasked, 8u_C3, olmiCopy_8u_C3MR, 3);
BENCHMARK_CAPTURE(CopyMasked, 16u_C3, olmiCopy_16u_C3MR, 3);
BENCHMARK_CAPTURE(CopyMasked, 32f_C4, olmiCopy_32f_C4MR, 4);
BENCHMARK_CAPTURE(Split, 8u_C3, olmiCopy_8u_C3P3R, 3, fullHd);
BENCHMARK_CAPTURE(Split, 8u_C4, olmiCopy_8u_C4P4R, 4, fullHd);
BENCHMARK_CAPTURE(Split, 16u_C3, olmiCopy_16u_C3P3R, 3, fullHd);
BENCHMARK_CAPTURE(Split, 32f_C3, olmiCopy_32f_C3P3R, 3, fullHd);
BENCHMARK_CAPTURE(Split, 8u_C3_4K, olmiCopy_8u_C3P3R, 3, ultraHd);
BENCHMARK_CAPTURE(Merge, 8u_C3_4K, olmiCopy_8u_P3C3R, 3, ultraHd);
BENCHMARK_CAPTURE(Merge, 8u_C3, olmiCopy_8u_P3C3R, 3, fullHd);
BENCHMARK_CAPTURE(Merge, 8u_C4, olmiCopy_8u_P4C4R, 4, fullHd);
BENCHMARK_CAPTURE(Merge, 16u_C3, olmiCopy_16u_P3C3R, 3, fullHd);
BENCHMARK_CAPTURE(Merge, 32f_C4, olmiCopy_32f_P4C4R, 4, fullHd);
// The order of channels is the extra argument that Copy passes on.
BENCHMARK_CAPTURE(Copy, SwapChannels_8u_C3, olmiSwapChannels_8u_C3R, 3, 3, fullHd, bgr);
BENCHMARK_CAPTURE(Copy, SwapChannels_8u_C4, olmiSwapChannels_8u_C4R, 4, 4, fullHd, bgr);
BENCHMARK_CAPTURE(Copy, SwapChannels_16u_C3, olmiSwapChannels_16u_C3R, 3, 3, fullHd, bgr);
BENCHMARK_CAPTURE(Copy, SwapChannels_32f_C3, olmiSwapChannels_32f_C3R, 3, 3, fullHd, bgr);
BENCHMARK_CAPTURE(Copy, SwapChannels_8u_C3_4K, olmiSwapChannels_8u_C3R, 3, 3, ultraHd, bgr);

}  // namespace olmi::bench

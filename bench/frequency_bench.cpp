// Cosine transforms show the time of the real Fourier transform of the same image as a share of theirs.
#include <olmi/fourier.h>
#include <olmi/frequency.h>

#include "bench/support.h"

namespace olmi::bench {
namespace {

// Measures a cosine transform against the real Fourier transform in the same direction, on the
// same pictures.
void dct(benchmark::State& state, RoiSize size, bool forward) {
  std::vector<uint8_t> dctPlan, dftPlan, work;
  int plan, init, buffer;
  (forward ? olmiDCTFwdGetSize_32f : olmiDCTInvGetSize_32f)(size, &plan, &init, &buffer);
  // These sizes have to be used before the next query, which writes into the same three variables.
  dctPlan.resize(plan), work.resize(buffer);
  (forward ? olmiDCTFwdInit_32f : olmiDCTInvInit_32f)((DctPlan*)dctPlan.data(), size,
                                                      std::vector<uint8_t>(init + 1).data());
  olmiDFTGetSize_R_32f(size, FftDivInvByN, 0, &plan, &init, &buffer);
  // Both transforms share one work buffer, so it takes the larger of the two sizes: 5000 and 8000
  // bytes give 8000.
  dftPlan.resize(plan), work.resize(std::max(work.size(), size_t(buffer)));
  // The scratch memory is a temporary that lasts until the call ends. The extra byte keeps the
  // vector from being empty when init is 0, as data() might then be null.
  olmiDFTInit_R_32f(size, FftDivInvByN, 0, (DftPlan*)dftPlan.data(), std::vector<uint8_t>(init + 1).data());
  const Picture<float> src(size, 1), dst(size, 1);
  // Four bytes are read and four written for each pixel. Both transforms get the same count, so
  // the ratio of their speeds is that of their times.
  const double bytes = 8.0 * size.width * size.height;
  against(
      state, "of DFT", bytes,
      [&] {
        return (forward ? olmiDCTFwd_32f_C1R : olmiDCTInv_32f_C1R)(src, src.step, dst, dst.step,
                                                                   (DctPlan*)dctPlan.data(), work.data());
      },
      bytes,
      [&] {
        return (forward ? olmiDFTFwd_RToPack_32f_C1R : olmiDFTInv_PackToR_32f_C1R)(
            src, src.step, dst, dst.step, (DftPlan*)dftPlan.data(), work.data());
      });
}

// 16 blocks, one after the other, again and again.
template <class T>
void blocks(benchmark::State& state, StatusCode (*transform)(const T*, T*)) {
  // A row holds the 64 values of one 8x8 block, one after the other.
  const Picture<T> src({64, 16}, 1), dst({64, 16}, 1);
  double best = 1e9;
  for (auto _ : state)
    best = std::min(best, seconds(state, [&] {
                      StatusCode status = Ok;
                      // A single block is too short for the clock, so 1000 are timed together. The
                      // index wraps after 16: i = 17 takes the block at offset 64. Or-ing the
                      // status codes keeps a failure of any of the calls.
                      for (int i = 0; i < 1000; i++) status |= transform(src + i % 16 * 64, dst + i % 16 * 64);
                      return status;
                    }));
  // Seconds for 1000 blocks to nanoseconds for one: 0.00002 s are 20 ns.
  state.counters["ns a block"] = best / 1000 * 1e9;
}
BENCHMARK_CAPTURE(blocks, DCT8x8Fwd_32f, olmiDCT8x8Fwd_32f_C1);
BENCHMARK_CAPTURE(blocks, DCT8x8Inv_32f, olmiDCT8x8Inv_32f_C1);
BENCHMARK_CAPTURE(blocks, DCT8x8Fwd_16s, olmiDCT8x8Fwd_16s_C1);
BENCHMARK_CAPTURE(blocks, DCT8x8Inv_16s, olmiDCT8x8Inv_16s_C1);
BENCHMARK_CAPTURE(blocks, DCT8x8To4x4Inv_16s, olmiDCT8x8To4x4Inv_16s_C1);
BENCHMARK_CAPTURE(blocks, ZigzagFwd8x8_16s, olmiZigzagFwd8x8_16s_C1);

// Full HD to four small images, or back. The filters are those of the simplest wavelet, or as long as those of image
// codecs.
void wavelet(benchmark::State& state, bool forward, int channels, int low, int high) {
  const RoiSize half{fullHd.width / 2, fullHd.height / 2};
  // Both filters read from this array, so neither may have more than 9 taps. The values not given
  // are 0, and a filter of two taps uses just the two halves.
  const float taps[9] = {0.5, 0.5, 0.25};
  int planSize, bufferSize;
  (forward ? olmiWTFwdGetSize_32f : olmiWTInvGetSize_32f)(channels, low, low / 2, high, high / 2, &planSize,
                                                          &bufferSize);
  std::vector<uint8_t> memory(planSize), buffer(bufferSize);
  auto plan = (WaveletPlan*)memory.data();
  (forward         ? channels == 1 ? olmiWTFwdInit_32f_C1R : olmiWTFwdInit_32f_C3R
   : channels == 1 ? olmiWTInvInit_32f_C1R
                   : olmiWTInvInit_32f_C3R)(plan, taps, low, low / 2, taps, high, high / 2);
  // Room for what the filters read around the images.
  const auto inside = [=](const Picture<float>& p) { return p + 8 * p.step / 4 + 16 * channels; };
  // The margin is 16 pixels at the left and right and 8 rows above and below, which is what
  // inside() skips. Its step is divided by 4 to count floats, and 16 pixels of three channels are
  // 48 floats. Change both together.
  const Picture<float> image({fullHd.width + 32, fullHd.height + 16}, channels);
  const RoiSize around{half.width + 32, half.height + 16};
  const Picture<float> parts[]{{around, channels}, {around, channels}, {around, channels}, {around, channels}};
  // One step serves all four parts, as they have the same size and channels.
  const int step = parts[0].step;
  // The four parts have as many pixels together as the full image, 4 * 960 * 540 = 1920 * 1080, so
  // either direction reads 4 bytes and writes 4 for each value.
  againstCopy(state, 8.0 * fullHd.width * fullHd.height * channels, [&] {
    // Not const, as the parts are written by the forward transform and read by the inverse one.
    float* p[4];
    for (int i = 0; i < 4; i++) p[i] = inside(parts[i]);
    if (forward)
      return (channels == 1 ? olmiWTFwd_32f_C1R : olmiWTFwd_32f_C3R)(inside(image), image.step, p[0], step, p[1], step,
                                                                     p[2], step, p[3], step, half, plan, buffer.data());
    else
      return (channels == 1 ? olmiWTInv_32f_C1R : olmiWTInv_32f_C3R)(
          p[0], step, p[1], step, p[2], step, p[3], step, half, inside(image), image.step, plan, buffer.data());
  });
}
// The arguments are the direction, the channels and the lengths of the low and high filters.
BENCHMARK_CAPTURE(wavelet, WTFwd_32f_C1_2_taps, true, 1, 2, 2);
BENCHMARK_CAPTURE(wavelet, WTFwd_32f_C1_9_and_7, true, 1, 9, 7);
BENCHMARK_CAPTURE(wavelet, WTFwd_32f_C3_2_taps, true, 3, 2, 2);
BENCHMARK_CAPTURE(wavelet, WTFwd_32f_C3_9_and_7, true, 3, 9, 7);
BENCHMARK_CAPTURE(wavelet, WTInv_32f_C1_2_taps, false, 1, 2, 2);
BENCHMARK_CAPTURE(wavelet, WTInv_32f_C1_9_and_7, false, 1, 9, 7);
BENCHMARK_CAPTURE(wavelet, WTInv_32f_C3_2_taps, false, 3, 2, 2);
BENCHMARK_CAPTURE(wavelet, WTInv_32f_C3_9_and_7, false, 3, 9, 7);

void product(benchmark::State& state, int channels,
             StatusCode (*multiply)(const float*, int, const float*, int, float*, int, RoiSize)) {
  const Picture<float> a(fullHd, channels), b(fullHd, channels), dst(fullHd, channels);
  // Two floats are read and one is written for each channel, 12 bytes. AC4 is counted with all
  // four channels.
  againstCopy(state, 12.0 * fullHd.width * fullHd.height * channels,
              [&] { return multiply(a, a.step, b, b.step, dst, dst.step, fullHd); });
}
BENCHMARK_CAPTURE(product, MulPack_32f_C1, 1, olmiMulPack_32f_C1R);
BENCHMARK_CAPTURE(product, MulPackConj_32f_C1, 1, olmiMulPackConj_32f_C1R);
BENCHMARK_CAPTURE(product, MulPack_32f_C3, 3, olmiMulPack_32f_C3R);
BENCHMARK_CAPTURE(product, MulPack_32f_AC4, 4, olmiMulPack_32f_AC4R);

// Each pixel has a complex number and two others, or one: 24 GB/s are 2 pixels a nanosecond, or 1.5.
void complexNumbers(benchmark::State& state, const char* name) {
  const Picture<float> floats(fullHd, 2);
  const Picture<float> a(fullHd, 1), b(fullHd, 1);
  // Runs over the floats of whole rows, so both parts of each number are shifted. Values below 50
  // turn negative, which lets phases leave the first quadrant.
  for (int i = 0; i < floats.step / 4 * fullHd.height; i++) floats[i] -= 50;
  // Two channels of floats have the layout of one complex number a pixel.
  const auto complex = reinterpret_cast<Complex32f*>(+floats);
  std::vector<uint8_t> buffer(8 * fullHd.width + 64);
  // A string, so that the comparisons below look at the text and not at pointers.
  const std::string which = name;
  // PolarToCart reads two floats and writes a complex number, 16 bytes. MagnitudePack reads and
  // writes one float, 8. The others read a complex number and write a float, 12.
  const double bytes = which == "PolarToCart" ? 16 : which == "MagnitudePack" ? 8 : 12;
  againstCopy(state, bytes * fullHd.width * fullHd.height, [&] {
    if (which == "Magnitude") return olmiMagnitude_32fc32f_C1R(complex, floats.step, a, a.step, fullHd);
    if (which == "Phase") return olmiPhase_32fc32f_C1R(complex, floats.step, a, a.step, fullHd);
    if (which == "MagnitudePack") return olmiMagnitudePack_32f_C1R(b, b.step, a, a.step, fullHd, buffer.data());
    // Reached by any name not tested above. The one step is for both a and b, which are of equal
    // size.
    return olmiPolarToCart_32fc_C1R(a, b, a.step, fullHd, complex, floats.step);
  });
}
BENCHMARK_CAPTURE(complexNumbers, Magnitude_32fc32f_C1, "Magnitude");
BENCHMARK_CAPTURE(complexNumbers, Phase_32fc32f_C1, "Phase");
BENCHMARK_CAPTURE(complexNumbers, MagnitudePack_32f_C1, "MagnitudePack");
BENCHMARK_CAPTURE(complexNumbers, PolarToCart_32fc_C1, "PolarToCart");

template <class T>
void window(benchmark::State& state, StatusCode (*multiply)(const T*, int, T*, int, RoiSize, uint8_t*)) {
  const Picture<T> src(fullHd, 1), dst(fullHd, 1);
  int bytes;
  olmiWinBartlettGetBufferSize(DataType8u, fullHd, &bytes);
  std::vector<uint8_t> buffer(bytes);
  // Source and destination have the same type, so a pixel moves twice its size.
  againstCopy(state, 2.0 * sizeof(T) * fullHd.width * fullHd.height,
              [&] { return multiply(src, src.step, dst, dst.step, fullHd, buffer.data()); });
}
BENCHMARK_CAPTURE(window, WinBartlettSep_8u, olmiWinBartlettSep_8u_C1R);
BENCHMARK_CAPTURE(window, WinBartlettSep_16u, olmiWinBartlettSep_16u_C1R);
BENCHMARK_CAPTURE(window, WinHammingSep_32f, olmiWinHammingSep_32f_C1R);
BENCHMARK_CAPTURE(window, WinBartlett_8u, olmiWinBartlett_8u_C1R);
BENCHMARK_CAPTURE(window, WinHamming_8u, olmiWinHamming_8u_C1R);
BENCHMARK_CAPTURE(window, WinHamming_16u, olmiWinHamming_16u_C1R);
BENCHMARK_CAPTURE(window, WinHamming_32f, olmiWinHamming_32f_C1R);

// The value is of no use; its initialiser runs before main and registers the cosine transforms for
// each direction and size. 1000x700 brings in the factors 5 and 7, unlike the powers of two.
const int registered = [] {
  for (bool forward : {true, false})
    for (RoiSize size : {RoiSize{512, 512}, {1000, 700}, {1024, 1024}, fullHd}) {
      const std::string name = std::string(forward ? "DCTFwd" : "DCTInv") + "/32f_C1/" + std::to_string(size.width) +
                               "x" + std::to_string(size.height);
      // Size and direction are copied, since the loop variables are gone when the benchmark runs.
      benchmark::RegisterBenchmark(name.c_str(), [=](benchmark::State& state) {
        dct(state, size, forward);
      })->MinTime(0.3);
    }
  return 0;
}();

}  // namespace
}  // namespace olmi::bench

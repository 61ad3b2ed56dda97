// A tour of olmi: makes pictures from nothing but test images, works on them and writes what comes out.
//   gallery [folder]
#include <olmi/olmi.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "png.h"

// save reads this, so main puts the first argument here before anything is written.
static std::filesystem::path folder = "pictures";

// Every function says how it went: below 0 is an error.
static void check(StatusCode status) {
  // Positive codes pass as success without a word; only negative ones end the program.
  if (status >= 0) return;
  std::fprintf(stderr, "a function reports %d\n", status);
  std::exit(1);
}

// An image in memory of the library.
template <class T>
struct Image {
  // Channels are folded into the width, so that one-channel allocation serves any number of them:
  // 480 pixels of 3 channels ask for 1440 values a row. `size` itself stays in pixels.
  explicit Image(RoiSize size, int channels = 1) : size(size), channels(channels) {
    const int width = size.width * channels;
    if constexpr (std::is_same_v<T, float>)
      memory.reset(olmiMalloc_32f_C1(width, size.height, &step));
    else
      memory.reset(olmiMalloc_8u_C1(width, size.height, &step));
  }
  // Lets an image stand wherever the library takes a pointer; the image still owns the memory. The
  // pointer is writable even from a const image, which is how paintDisc can paint on a const
  // Picture&.
  operator T*() const { return memory.get(); }
  // `step` counts bytes but the pointer moves by elements of T, hence the division: a step of 3840
  // bytes is 960 floats. `x` counts whole pixels. Bounds aren't checked.
  T* at(int x, int y) const { return memory.get() + y * (step / int(sizeof(T))) + x * channels; }

  // Memory from olmiMalloc has to go back through olmiFree, not delete. The unique_ptr also means
  // that images can be moved but not copied.
  struct Free {
    void operator()(T* memory) const { olmiFree(memory); }
  };
  RoiSize size;
  int channels, step;
  std::unique_ptr<T, Free> memory;
};
using Picture = Image<uint8_t>;

static void save(const char* name, const Picture& picture, const char* what) {
  // The step goes along because rows may lie further apart than their pixels need.
  Png::write(folder / (std::string(name) + ".png"), picture, picture.step, picture.size.width, picture.size.height,
             picture.channels);
  std::printf("  %-12s %s\n", name, what);
}

// Colours the pixels within `radius` of a point.
static void paintDisc(const Picture& picture, float x, float y, float radius, const uint8_t (&colour)[3]) {
  const RoiSize size = picture.size;
  Image<float> dx(size), dy(size);
  // Starts at -x and climbs by 1, so each pixel holds its column minus x: for x = 330, column 0
  // holds -330 and column 330 holds 0. The squares of both ramps then add up to the squared
  // distance, in dy.
  check(olmiImageRamp_32f_C1R(dx, dx.step, size, -x, 1, RampHorizontal));
  check(olmiImageRamp_32f_C1R(dy, dy.step, size, -y, 1, RampVertical));
  check(olmiSqr_32f_C1IR(dx, dx.step, size));
  check(olmiSqr_32f_C1IR(dy, dy.step, size));
  check(olmiAdd_32f_C1IR(dx, dx.step, dy, dy.step, size));
  Picture inside(size);  // radius^2 - distance^2, which is 0 outside: bytes can't be negative
  // For a radius of 45, a pixel at distance 44 gets 2025 - 1936 = 89, and the centre is cut off at
  // 255. The mask only has to be nonzero, so the cut does no harm.
  check(olmiScaleC_32f8u_C1R(dy, dy.step, -1, radius * radius, inside, inside.step, size, 0));
  // Writes only where the mask is nonzero. The rest of the picture stays, so later discs cover
  // earlier ones.
  check(olmiSet_8u_C3MR(colour, picture, picture.step, size, inside, inside.step));
}

// An evening, painted with ramps and discs.
static Picture evening(RoiSize size) {
  Picture red(size), green(size), blue(size), scene(size, 3);
  const float h = float(size.height);
  // Slopes are divided by the height, so that the range of colours doesn't depend on it: blue
  // always runs from 140 down to about 80.
  check(olmiImageRamp_8u_C1R(red, red.step, size, 40, 300 / h, RampVertical));
  check(olmiImageRamp_8u_C1R(green, green.step, size, 60, 130 / h, RampVertical));
  check(olmiImageRamp_8u_C1R(blue, blue.step, size, 140, -60 / h, RampVertical));
  const uint8_t* planes[3] = {red, green, blue};
  // One step stands for all three planes, so they must be allocated alike.
  check(olmiCopy_8u_P3C3R(planes, red.step, scene, scene.step, size));
  paintDisc(scene, 330, 190, 45, {255, 236, 170});
  // The centres of these two lie below a picture of 320 rows, so only their tops show, as hills:
  // this one begins at row 620 - 400 = 220, the next at row 260.
  paintDisc(scene, 90, 620, 400, {70, 92, 84});
  paintDisc(scene, 420, 760, 500, {38, 56, 58});
  return scene;
}

static void movePixels(const Picture& scene) {
  const RoiSize size = scene.size;
  // The transposed picture needs width and height exchanged, while the call itself takes the size
  // of the source.
  Picture flipped(size, 3), turned({size.height, size.width}, 3), swapped(size, 3);
  check(olmiMirror_8u_C3R(scene, scene.step, flipped, flipped.step, size, AxisVertical));
  save("flipped", flipped, "Mirror");
  check(olmiTranspose_8u_C3R(scene, scene.step, turned, turned.step, size));
  save("transposed", turned, "Transpose");
  const int order[3] = {2, 1, 0};
  check(olmiSwapChannels_8u_C3R(scene, scene.step, swapped, swapped.step, size, order));
  save("swapped", swapped, "SwapChannels: blue for red");

  const int border = 80;
  Picture framed({size.width + 2 * border, size.height + 2 * border}, 3);
  check(olmiCopyMirrorBorder_8u_C3R(scene, scene.step, size, framed, framed.step, framed.size, border, border));
  save("bordered", framed, "CopyMirrorBorder: 80 pixels on every side");
}

static void calculate(const Picture& scene, const Picture& rings) {
  const RoiSize size = scene.size;
  Picture result(size, 3), rings3(size, 3);
  check(olmiMirror_8u_C3R(scene, scene.step, result, result.step, size, AxisVertical));
  // Adds in place, so the mirror image has to be in `result` first. Scale factor 1 halves the sum
  // before it is cut to a byte: 200 and 100 give 150.
  check(olmiAdd_8u_C3IRSfs(scene, scene.step, result, result.step, size, 1));
  save("blended", result, "Add with scale factor 1: the mean of the scene and its mirror image");

  // The product needs both pictures with three channels, so the rings are repeated in each.
  check(olmiDup_8u_C1C3R(rings, rings.step, rings3, rings3.step, size));
  check(olmiMulScale_8u_C3R(scene, scene.step, rings3, rings3.step, result, result.step, size));
  save("multiplied", result, "MulScale: the scene times the rings");

  // A fixed seed starts the noise from the same state in every run.
  uint32_t seed = 2024;
  check(olmiCopy_8u_C3R(scene, scene.step, result, result.step, size));
  check(olmiAddRandGauss_8u_C3IR(result, result.step, size, 0, 30, &seed));
  save("noisy", result, "AddRandGauss with a deviation of 30");

  // The width of `bits` counts bytes, eight pixels in each, rounded up: 480 pixels take 60 bytes,
  // 481 take 61.
  Picture green(size), bits({(size.width + 7) / 8, size.height});
  // One byte past the first pixel's start is its green value; from there the copy picks green from
  // every pixel.
  check(olmiCopy_8u_C3C1R(result.at(0, 0) + 1, result.step, green, green.step, size));
  check(olmiGrayToBin_8u1u_C1R(green, green.step, bits, bits.step, 0, size, 110));
  check(olmiBinToGray_1u8u_C1R(bits, bits.step, 0, green, green.step, size, 30, 220));
  save("bits", green, "GrayToBin and BinToGray: the noisy one with one bit for each pixel");
}

// What the library counts in the green channel, drawn as bars.
static void measure(const Picture& scene) {
  double mean[3];
  uint8_t least[3], most[3];
  check(olmiMean_8u_C3R(scene, scene.step, scene.size, mean));
  check(olmiMinMax_8u_C3R(scene, scene.step, scene.size, least, most));

  // 65 bounds enclose 64 bins, each 4 values wide: 110 falls into bin 27. The upper bound is 256
  // so that 255 still belongs to the last bin.
  const int levels = 65;
  const float lower = 0, upper = 256;
  int planSize, bufferSize, counts[levels - 1];
  check(olmiHistogramGetBufferSize(DataType8u, scene.size, &levels, 1, 1, &planSize, &bufferSize));
  std::vector<uint8_t> plan(planSize), buffer(bufferSize);
  // The plan lives in the bytes of the vector, which must outlast each use of it.
  auto* histogram = reinterpret_cast<HistogramPlan*>(plan.data());
  check(olmiHistogramUniformInit(DataType8u, &lower, &upper, &levels, 1, histogram));
  Picture green(scene.size), chart({8 * (levels - 1), 200});
  check(olmiCopy_8u_C3C1R(scene.at(0, 0) + 1, scene.step, green, green.step, green.size));
  check(olmiHistogram_8u_C1R(green, green.step, green.size, counts, histogram, buffer.data()));

  check(olmiSet_8u_C1R(245, chart, chart.step, chart.size));
  // At least 1 for a picture that isn't empty, as every byte falls into some bin; the bars are
  // divided by it.
  const int highest = *std::max_element(counts, counts + levels - 1);
  // The fullest bin gets 190 of the 200 rows. Empty bars are skipped, since they would start at
  // row 200, below the chart. 190LL keeps the product in 64 bits for large pictures.
  for (int i = 0; i < levels - 1; i++)
    if (const int height = int(190LL * counts[i] / highest))
      check(olmiSet_8u_C1R(60, chart.at(8 * i + 1, 200 - height), chart.step, {6, height}));
  save("histogram", chart, "Histogram of the green channel");
  std::printf("               green: mean %.1f, from %d to %d\n", mean[1], least[1], most[1]);
}

// The spectrum of a picture of any size, and the picture without its fine details.
static void transform(const Picture& picture) {
  const RoiSize size = picture.size;
  int planSize, initSize, bufferSize;
  // Three sizes for three lifetimes: the plan serves both directions, `init` only the set-up, and
  // `buffer` is scratch for each transform.
  check(olmiDFTGetSize_C_32fc(size, FftDivInvByN, 0, &planSize, &initSize, &bufferSize));
  std::vector<uint8_t> memory(planSize), init(initSize), buffer(bufferSize);
  auto* plan = reinterpret_cast<DftPlan*>(memory.data());
  check(olmiDFTInit_C_32fc(size, FftDivInvByN, 0, plan, init.data()));

  // Pairs of real and imaginary parts. Every other pixel is negative, which moves the lowest frequency to the middle.
  const RoiSize pairs{2 * size.width, size.height};
  Image<float> signal(pairs), spectrum(pairs), lowest(pairs);
  for (int y = 0; y < size.height; y++)
    for (int x = 0; x < size.width; x++) {
      *signal.at(2 * x, y) = (x + y) % 2 ? -*picture.at(x, y) : *picture.at(x, y);
      *signal.at(2 * x + 1, y) = 0;
    }
  const auto complex = [](const Image<float>& image) { return reinterpret_cast<Complex32f*>(image.memory.get()); };
  check(olmiDFTFwd_CToC_32fc_C1R(complex(signal), signal.step, complex(spectrum), spectrum.step, plan, buffer.data()));

  // Only the middle of the spectrum goes back.
  const int keep = 24, x = 2 * (size.width / 2 - keep), y = size.height / 2 - keep;
  check(olmiSet_32f_C1R(0, lowest, lowest.step, pairs));
  // For 480 x 320 this starts at float 432 of row 136 and takes 96 floats by 48 rows: 48 x 48
  // frequencies around (240, 160). The rest must have been cleared before.
  check(olmiCopy_32f_C1R(spectrum.at(x, y), spectrum.step, lowest.at(x, y), lowest.step, {4 * keep, 2 * keep}));
  check(olmiDFTInv_CToC_32fc_C1IR(complex(lowest), lowest.step, plan, buffer.data()));

  Image<float> power(size), smooth(size);
  for (int v = 0; v < size.height; v++)
    for (int u = 0; u < size.width; u++) {
      // Adding 1 to the power keeps the logarithm at 0 or above, even where nothing is. The same
      // sign pattern as before the transform is applied again to undo it.
      const float re = *spectrum.at(2 * u, v), im = *spectrum.at(2 * u + 1, v);
      *power.at(u, v) = re * re + im * im + 1;
      *smooth.at(u, v) = (u + v) % 2 ? -*lowest.at(2 * u, v) : *lowest.at(2 * u, v);
    }
  Picture result(size);
  check(olmiLn_32f_C1IR(power, power.step, size));
  // Stretches the logarithm over the bytes: a power of a million has 13.8, which becomes 124.
  check(olmiScaleC_32f8u_C1R(power, power.step, 9, 0, result, result.step, size, 0));
  save("spectrum", result, "DFT: the logarithm of the power of each frequency, the lowest in the middle");
  check(olmiConvert_32f8u_C1R(smooth, smooth.step, result, result.step, size, RoundNear));
  save("smooth", result, "DFT back from the lowest frequencies alone");
}

int main(int argc, char** argv) {
  if (argc > 1) folder = argv[1];
  std::filesystem::create_directories(folder);
  std::printf("%s, version %s\n", olmiGetLibVersion()->name, olmiGetLibVersion()->version);

  const RoiSize size{480, 320};
  Picture rings(size), ramp(size);
  check(olmiImageJaehne_8u_C1R(rings, rings.step, size));
  save("jaehne", rings, "ImageJaehne: rings that get ever finer");
  // Divided by both sides of the picture, so the product reaches about 254 in the far corner.
  check(olmiImageRamp_8u_C1R(ramp, ramp.step, size, 0, 255.0f / 480 / 320, RampProduct));
  save("ramp", ramp, "ImageRamp: both coordinates multiplied");
  const Picture scene = evening(size);
  save("scene", scene, "ramps merged to colours, with masked discs");

  movePixels(scene);
  calculate(scene, rings);
  measure(scene);
  Picture grey(size);
  // Without an offset the copy takes the first channel, red; measure looks at green.
  check(olmiCopy_8u_C3C1R(scene, scene.step, grey, grey.step, size));
  transform(grey);
}

// The last bits of reals, and the sizes that plans and buffers are said to need. Callers rely on both.
//
// A family that fails gives other ones than it did. Mostly that is a mistake: additions in another order, a product and
// a sum that round once instead of twice, another formula for a size. If it was meant, copy the line that the test
// prints, and say in the commit message why it had to be. A new family starts with 0 and {}; the test prints the rest.
#include <olmi/olmi.h>

#include <bit>

#include "support.h"

namespace olmi::test {
namespace {

// Bytes from one row to the next, for all pixel types. The widest rows must fit: 91 pixels of four
// floats take 1456 bytes.
constexpr int step = 1600;
// 91 is odd and 9 isn't a multiple of 4, so loops that take several pixels at a time have some
// left over. `half` is rounded down.
constexpr RoiSize size = {91, 9}, half = {45, 4}, mask = {5, 3};
// The widths rise by 13 and leave 7, 4, 1, 6, 3, 0 and 5 when divided by 8, so sums over them end
// in different ways.
constexpr RoiSize regions[] = {{7, 9}, {20, 9}, {33, 9}, {46, 9}, {59, 9}, {72, 9}, {85, 9}};
// `middle` is the centre of the 5 by 3 mask.
constexpr PixelPoint origin = {0, 0}, middle = {2, 1};

// Memory for an image of any type, with some rows and pixels around it.
struct Block {
  // Holds 48 rows, 76800 bytes. The step is a multiple of 64, so all rows are aligned alike.
  alignas(64) uint8_t bytes[48 * step];
  // Lets one Block stand for an image of any type, a plan, a buffer, or an array that a function
  // fills; the parameter it is passed to determines T.
  template <class T>
  operator T*() {
    // Skips 4 rows and 64 bytes, which keeps the alignment of 64 and leaves readable pixels above
    // and to the left for filters that look beyond their image. From here 70336 bytes remain, and
    // plans and buffers have to fit into them.
    return reinterpret_cast<T*>(bytes + 4 * step + 64);
  }
};

// Random pixels up to `high`, with both signs or without. A higher power makes them differ in magnitude, so that sums
// of them round in double precision, too.
template <class Real>
Block picture(Real high, bool negative, int power = 1) {
  // The state is kept between calls, separately for float and double. Pictures therefore depend on
  // how many of the same type were made before: a new float picture placed ahead of another one
  // changes that one and the digests that use it.
  static uint32_t random = 1;
  Block block;
  // Fills the margins too, since filters with the border in memory read them.
  for (size_t i = 0; i < sizeof block.bytes / sizeof(Real); i++) {
    // The product wraps at 32 bits, which unsigned arithmetic defines, so the sequence is the same
    // everywhere.
    random = random * 1664525 + 1013904223;
    // The upper 24 bits, which a float holds exactly, give a share from 0 to 1 with both ends
    // possible.
    Real share = Real(random >> 8) / 0xffffff, pixel = high;
    // With a power of 9, a share of 0.5 turns a `high` of 8 into 8 / 512 = 0.015625, while a share
    // near 1 stays near 8.
    for (int k = 0; k < power; k++) pixel *= share;
    // The sign comes from bit 7, just below the bits of the share, so it doesn't depend on the
    // magnitude.
    if (negative && random >> 7 & 1) pixel = -pixel;
    std::memcpy(block.bytes + i * sizeof pixel, &pixel, sizeof pixel);
  }
  return block;
}

// The order of these definitions is part of the expected values, because they draw from one
// sequence. `a` lies within -8 to 8 and `b` within 0 to 1. `places` lies within 0 to 6 and serves
// as coordinates that stay inside the 9 rows of an image.
Block a = picture<float>(8, true), b = picture<float>(1, false), places = picture<float>(6, false);
// With a power of 9, `u` has both signs, so that sums cancel in part, and `v` has none. `doubles`
// comes from the separate sequence for double.
Block u = picture<float>(8, true, 9), v = picture<float>(8, false, 9), doubles = picture<double>(8, true);
// Small enough that the 15 taps of a 5 by 3 mask add up to 1.8 at most.
Block taps = picture<float>(0.12f, false);
// Shared by all families. `keep` clears `out`, but `plan` and `buffer` still hold what the
// previous call left there, so a function has to initialise whatever it reads from them.
Block out, plan, buffer;
// A family can report eight sizes at most, and a query writes straight into its slot.
int sizes[8];
uint32_t digest;

// Takes down what a call has written into `out`.
void keep(StatusCode status) {
  // Expects plain Ok, so a call that only warns fails here too, whatever its digest is.
  EXPECT_EQ(Ok, status);
  const uint32_t* pixels = out;
  // Goes through 40 rows including the space between the pixels, so writing past the end of a row
  // changes the digest as well. Rotating and multiplying make the order count. Zeros leave a
  // digest of 0 at 0, but they do change any other one, so adding even a mere size query to a
  // family with results changes its digest.
  for (int i = 0; i < 40 * step / 4; i++) digest = (std::rotl(digest, 5) ^ pixels[i]) * 0x9e3779b1;
  // The next call finds zeros again. A family therefore cannot feed one result into its next call
  // through `out`.
  out = {};
}

// The calls of one family write into `out` and report to `sizes`. Both must be what they were.
void frozen(const char* family, uint32_t expected, const std::vector<int>& expectedSizes, void (*calls)()) {
  digest = 0;
  std::fill(std::begin(sizes), std::end(sizes), 0);
  calls();
  // Unused slots at the end are cut off, and so is a last query that reports 0. A 0 between other
  // sizes stays, as in the list for FFT.
  std::vector<int> reported(std::begin(sizes), std::end(sizes));
  while (!reported.empty() && reported.back() == 0) reported.pop_back();
  if (digest == expected && reported == expectedSizes) return;
  // Doesn't end the test, so the families after this one still run and print their lines. The
  // sizes are already text when they are streamed, so `std::hex` affects only the digest.
  ADD_FAILURE() << family << " gives other " << (digest == expected ? "sizes" : "bits")
                << " than before. The top of this file says what to do. The line for what it gives now:\n  frozen(\""
                << family << "\", 0x" << std::hex << digest << ", " << testing::PrintToString(reported) << ", [] {";
}

// A rotation, since 0.8 * 0.8 + 0.6 * 0.6 = 1, with a shift of (9, -7). Pixel (10, 4) goes to
// (14.6, 2.2), which is between pixels and needs interpolation.
const double turn[2][3] = {{0.8, -0.6, 9}, {0.6, 0.8, -7}};
// The same rotation with a third row for the divisor, which grows from 1 at the origin to 1.106 at
// (90, 8).
const double view[3][3] = {{0.8, -0.6, 9}, {0.6, 0.8, -7}, {0.001, 0.002, 1}};
const double bent[2][4] = {{0.001, 0.8, -0.6, 9}, {0.002, 0.6, 0.8, -7}};
const double turn3[3][4] = {{0.9, 0.1, 0, 0.3}, {-0.1, 0.9, 0.1, 0.5}, {0, 0.1, 1.1, -0.2}};
// A slightly crooked quadrangle inside the 91 by 9 image, given clockwise from the top left.
const double corners[4][2] = {{3.1, 1.2}, {80.3, 0.4}, {85.7, 7.9}, {1.3, 7.1}};
constexpr PixelRect whole = {0, 0, 91, 9};
// One plane has 7 rows, so the calls pass 7 * step from plane to plane. Five planes take 35 rows,
// within the 40 that `keep` reads.
constexpr VolumeSize volume = {29, 7, 5};
VolumeCuboid cuboid = {0, 0, 0, 29, 7, 5};

TEST(Frozen, Arithmetic) {
  frozen("DivC", 0x1f309bde, {}, [] { keep(olmiDivC_32f_C1R(a, step, 3.7f, out, step, size)); });
  // The same product without and with the hint for accuracy. Both go into one digest, so a change
  // to either is noticed.
  frozen("MulC64f", 0x467671d5, {}, [] {
    const double factor = 1.1;
    keep(olmiMulC64f_32f_C1R(a, step, &factor, out, step, size, 0, RoundNear));
    keep(olmiMulC64f_32f_C1R(a, step, &factor, out, step, size, HintAccurate, RoundNear));
  });
  // Adds in place to `out`, which `keep` has just cleared, so the digest covers the noise alone.
  // Both calls use the same seed variable.
  frozen("AddRand", 0xd2baf70c, {}, [] {
    uint32_t seed = 5;
    keep(olmiAddRandUniform_32f_C1IR(out, step, size, -1, 2, &seed));
    keep(olmiAddRandGauss_32f_C1IR(out, step, size, 1, 2, &seed));
  });
  frozen("Exp", 0xbf428cad, {}, [] { keep(olmiExp_32f_C1R(a, step, out, step, size)); });
  // Takes `b`, which has no negative values; a logarithm of them wouldn't be a number.
  frozen("Ln", 0x8f40feb5, {}, [] { keep(olmiLn_32f_C1R(b, step, out, step, size)); });
  frozen("ImageJaehne", 0x93610b47, {}, [] { keep(olmiImageJaehne_32f_C1R(out, step, size)); });
  frozen("ScaleC", 0x104bc19c, {}, [] {
    keep(olmiScaleC_32f_C1R(a, step, 1.1, 0.3, out, step, size, 0));
    keep(olmiScaleC_32f_C1R(a, step, 1.1, 0.3, out, step, size, HintAccurate));
  });
  // Takes the bytes of the floats in `a` as 8-bit pixels. Other calls with 8-bit or integer
  // sources do the same with their pictures.
  frozen("Scale", 0x38aa4c5d, {}, [] { keep(olmiScale_8u32f_C1R(a, step, out, step, size, -1.3f, 2.9f)); });
  frozen("AlphaComp", 0xfcf4737a, {}, [] {
    keep(olmiAlphaComp_32f_AC4R(b, step, places, step, out, step, size, AlphaOver));
    keep(olmiAlphaComp_32f_AC4R(b, step, places, step, out, step, size, AlphaATop));
    keep(olmiAlphaComp_32f_AC4R(b, step, places, step, out, step, size, AlphaPlus));
    keep(olmiAlphaCompC_32f_C1R(a, step, 0.3f, b, step, 0.9f, out, step, size, AlphaXor));
  });
  frozen("LUT", 0x2b11a643, {448}, [] {
    // The levels run from -9 to 9 and so enclose all of `a`, which stays within -8 to 8. Five
    // levels make four intervals of different widths.
    const float level[] = {-9, -3, -1, 2, 9}, value[] = {1, 0, 4, 3, 9}, *levels = level, *values = value;
    const int count = 5;
    keep(olmiLUT_GetSize(InterCubic, DataType32f, ChannelC1, size, &count, sizes));
    keep(olmiLUT_Init_32f(InterCubic, ChannelC1, size, &values, &levels, &count, plan));
    keep(olmiLUT_32f_C1R(a, step, out, step, size, plan));
    // Initialises the same plan memory again for the linear table; only the size for the cubic one
    // is reported.
    keep(olmiLUT_Init_32f(InterLinear, ChannelC1, size, &values, &levels, &count, plan));
    keep(olmiLUT_32f_C1R(a, step, out, step, size, plan));
  });
}

TEST(Frozen, Statistics) {
  frozen("Sum", 0xacb8609b, {}, [] {
    // The widest region has 85 pixels, and with four float channels it takes 1360 bytes, still
    // within the step. The same holds for the other statistics over these regions.
    for (RoiSize roi : regions) {
      keep(olmiSum_32f_C1R(u, step, roi, out, 0));
      keep(olmiSum_32f_C1R(u, step, roi, out, HintAccurate));
      keep(olmiSum_32f_C3R(u, step, roi, out, 0));
      keep(olmiSum_32f_C3R(u, step, roi, out, HintAccurate));
      keep(olmiSum_32f_C4R(u, step, roi, out, 0));
      keep(olmiSum_32f_C4R(u, step, roi, out, HintAccurate));
    }
  });
  frozen("Mean", 0x3115a50a, {}, [] {
    for (RoiSize roi : regions) {
      keep(olmiMean_32f_C1R(u, step, roi, out, HintAccurate));
      keep(olmiMean_32f_C3R(u, step, roi, out, HintAccurate));
    }
  });
  frozen("DotProd", 0x7ec831e3, {}, [] {
    for (RoiSize roi : regions) {
      keep(olmiDotProd_32f64f_C1R(u, step, v, step, roi, out));
      keep(olmiDotProd_32f64f_C3R(u, step, v, step, roi, out));
      keep(olmiDotProd_32f64f_C4R(u, step, v, step, roi, out));
      // Reads the bits of the floats as 32-bit integers. They reach large magnitudes, so the sum
      // needs rounding in double.
      keep(olmiDotProd_32s64f_C1R(u, step, v, step, roi, out));
    }
  });
  frozen("DotProdCol", 0xc1640f86, {}, [] {
    // Seven rows, some of them repeated, are weighted with the first 7 values of `a`.
    const float* rows[] = {a, b, places, u, v, b, a};
    keep(olmiDotProdCol_32f_L2(rows, a, 7, out, size.width));
  });
  frozen("Moments", 0x3434484d, {400}, [] {
    keep(olmiMomentGetStateSize_64f(0, sizes));
    keep(olmiMomentInit_64f(plan, 0));
    // The state in `plan` is initialised once and filled again for each region. The getters below
    // read it, so they have to follow the moments of their own region.
    for (RoiSize roi : regions) {
      keep(olmiMoments64f_32f_C1R(v, step, roi, plan));
      keep(olmiGetSpatialMoment_64f(plan, 3, 0, 0, {7, 3}, out));
      keep(olmiGetSpatialMoment_64f(plan, 1, 2, 0, {7, 3}, out));
      keep(olmiGetNormalizedCentralMoment_64f(plan, 1, 1, 0, out));
      keep(olmiGetHuMoments_64f(plan, 0, out));
    }
  });
  // Only sizes are asked for, so `out` stays zero and the digest 0. Four are reported, but the
  // last is 0 and drops out of the list.
  frozen("Histogram", 0, {160, 1024, 160}, [] {
    const int levels = 20;
    keep(olmiHistogramGetBufferSize(DataType8u, size, &levels, 1, 1, sizes, sizes + 1));
    keep(olmiHistogramGetBufferSize(DataType32f, size, &levels, 1, 0, sizes + 2, sizes + 3));
  });
  frozen("Norm", 0xa6b6e854, {}, [] {
    for (RoiSize roi : regions) {
      keep(olmiNorm_L1_32f_C1R(u, step, roi, out, 0));
      keep(olmiNorm_L1_32f_C1R(u, step, roi, out, HintAccurate));
      keep(olmiNorm_L2_32f_C1R(u, step, roi, out, 0));
      keep(olmiNorm_L2_32f_C1R(u, step, roi, out, HintAccurate));
      keep(olmiNorm_L2_32f_C3R(u, step, roi, out, 0));
      keep(olmiNorm_L2_32f_C3R(u, step, roi, out, HintAccurate));
      keep(olmiNorm_L2_32f_C4R(u, step, roi, out, 0));
      keep(olmiNorm_L2_32f_C4R(u, step, roi, out, HintAccurate));
    }
  });
  frozen("NormDiff", 0xccb83842, {}, [] {
    for (RoiSize roi : regions) {
      keep(olmiNormDiff_L1_32f_C1R(u, step, v, step, roi, out, 0));
      keep(olmiNormDiff_L2_32f_C1R(u, step, v, step, roi, out, HintAccurate));
      keep(olmiNormDiff_L2_32f_C3R(u, step, v, step, roi, out, 0));
    }
  });
  frozen("NormRel", 0x734ee7f6, {}, [] {
    for (RoiSize roi : regions) {
      keep(olmiNormRel_L1_32f_C1R(u, step, v, step, roi, out, 0));
      keep(olmiNormRel_L2_32f_C1R(u, step, v, step, roi, out, HintAccurate));
      keep(olmiNormRel_L2_32f_C3R(u, step, v, step, roi, out, 0));
      keep(olmiNormRel_L2_32f_C4R(u, step, v, step, roi, out, 0));
    }
  });
  frozen("QualityIndex", 0xac5ab24b, {832, 2656}, [] {
    keep(olmiQualityIndexGetBufferSize(DataType32f, ChannelC1, size, sizes));
    keep(olmiQualityIndexGetBufferSize(DataType8u, ChannelC3, size, sizes + 1));
    // The sizes above are for `size`, 91 pixels wide, while these regions are at most 85. All
    // three variants share one buffer.
    for (RoiSize roi : regions) {
      keep(olmiQualityIndex_32f_C1R(u, step, v, step, roi, out, buffer));
      keep(olmiQualityIndex_32f_AC4R(u, step, v, step, roi, out, buffer));
      keep(olmiQualityIndex_8u32f_C3R(a, step, b, step, roi, out, buffer));
    }
  });
}

TEST(Frozen, Matching) {
  frozen("CrossCorrNorm", 0xa6f56e59, {7936, 4480}, [] {
    // The two settings differ in normalisation and in shape. `ShapeSame` gives a result of 91 by
    // 9, `ShapeValid` one of 87 by 7, where the 5 by 3 template fits entirely.
    const int scaled = AlgAuto | CorrNormScaled | ShapeSame, centred = AlgAuto | CorrNormZeroMean | ShapeValid;
    keep(olmiCrossCorrNormGetBufferSize(size, mask, scaled, sizes));
    keep(olmiCrossCorrNorm_32f_C1R(a, step, size, b, step, mask, out, step, scaled, buffer));
    keep(olmiCrossCorrNormGetBufferSize(size, mask, centred, sizes + 1));
    keep(olmiCrossCorrNorm_8u32f_C1R(a, step, size, b, step, mask, out, step, centred, buffer));
  });
  frozen("SqrDistanceNorm", 0x6e142836, {7936}, [] {
    const int scaled = AlgAuto | CorrNormScaled | ShapeSame;
    keep(olmiSqrDistanceNormGetBufferSize(size, mask, scaled, sizes));
    keep(olmiSqrDistanceNorm_32f_C1R(a, step, size, b, step, mask, out, step, scaled, buffer));
  });
  frozen("SAD", 0x3ebcdd8, {}, [] { keep(olmiSAD_32f_C1R(a, step, size, b, step, mask, out, step, ShapeValid)); });
}

TEST(Frozen, Filters) {
  frozen("FilterBorder", 0x7db88f, {1535, 1887, 575, 2431}, [] {
    keep(olmiFilterBorderGetSize(mask, size, DataType32f, DataType32f, 1, sizes, sizes + 1));
    // Each init replaces the plan before it, so an init and its filter must stay together. The
    // sizes reported are those for one float channel and, from the last query, for 8 bits to 16
    // with three channels.
    keep(olmiFilterBorderInit_32f(taps, mask, DataType32f, 1, RoundNear, plan));
    keep(olmiFilterBorder_32f_C1R(a, step, out, step, size, BorderReplicate, nullptr, plan, buffer));
    keep(olmiFilterBorderInit_32f(taps, mask, DataType32f, 3, RoundNear, plan));
    // Reads 2 pixels to each side, 24 bytes for three floats, and one row above and below. The
    // margins of the Block provide them.
    keep(olmiFilterBorder_32f_C3R(a, step, out, step, size, BorderInMem, nullptr, plan, buffer));
    keep(olmiFilterBorderInit_32f(taps, {7, 3}, DataType16u, 1, RoundNear, plan));
    // 300 words are 600 bytes, so a row much wider than `size` still fits the step.
    keep(olmiFilterBorder_16u_C1R(a, step, out, step, {300, 9}, BorderReplicate, nullptr, plan, buffer));
    keep(olmiFilterBorderGetSize(mask, size, DataType8u, DataType16s, 3, sizes + 2, sizes + 3));
  });
  frozen("Filter", 0x4f31ca1, {1088}, [] {
    keep(olmiFilterGetBufSize_64f_C1R(mask, size.width, sizes));
    // `doubles` is both the image and the kernel, whose 15 taps are its first values. There is no
    // border argument, so neighbours come from the Block's margins.
    keep(olmiFilter_64f_C1R(doubles, step, out, step, size, doubles, mask, middle, buffer));
  });
  frozen("FilterBox", 0x9c5acf4a, {7360, 1680, 3944, 7360}, [] {
    keep(olmiFilterBoxBorderGetBufferSize(size, mask, DataType32f, 1, sizes));
    // A mask of a single pixel and a wider image are asked about as well; no filter runs with
    // these.
    keep(olmiFilterBoxBorderGetBufferSize({200, 9}, {1, 1}, DataType32f, 1, sizes + 1));
    keep(olmiFilterBoxBorderGetBufferSize({200, 9}, {1, 1}, DataType8u, 3, sizes + 2));
    keep(olmiFilterBoxBorderGetBufferSize(size, {3, 3}, DataType16u, 1, sizes + 3));
    keep(olmiFilterBoxBorder_32f_C1R(a, step, out, step, size, mask, BorderReplicate, nullptr, buffer));
    keep(olmiFilterBoxBorder_32f_C3R(a, step, out, step, size, mask, BorderReplicate, nullptr, buffer));
    keep(olmiFilterBox_64f_C1R(doubles, step, out, step, size, mask, middle));
  });
  frozen("FilterBilateral", 0x81dade, {160, 6016, 3228, 4480}, [] {
    keep(olmiFilterBilateralBorderGetBufferSize(100, size, 3, DataType32f, 1, NormL1, sizes, sizes + 1));
    keep(olmiFilterBilateralBorderInit(100, size, 3, DataType32f, 1, NormL1, 30, 4, plan));
    keep(olmiFilterBilateralBorder_32f_C1R(a, step, out, step, size, BorderReplicate, nullptr, plan, buffer));
    // The plan is made anew for three channels. Its own sizes aren't reported, only those for one
    // float channel and for three of 8 bits.
    keep(olmiFilterBilateralBorderInit(100, size, 3, DataType32f, 3, NormL1, 30, 4, plan));
    keep(olmiFilterBilateralBorder_32f_C3R(a, step, out, step, size, BorderReplicate, nullptr, plan, buffer));
    keep(olmiFilterBilateralBorderGetBufferSize(100, size, 3, DataType8u, 3, NormL1, sizes + 2, sizes + 3));
  });
  frozen("FilterSobel", 0x3fee69c1, {1952, 1844}, [] {
    keep(olmiFilterSobelHorizBorderGetBufferSize(size, Mask5x5, DataType32f, DataType32f, 1, sizes));
    keep(olmiFilterSobelHorizBorder_32f_C1R(a, step, out, step, size, Mask5x5, BorderReplicate, 0, buffer));
    keep(olmiFilterSobelGetBufferSize(size, Mask3x3, NormL2, DataType32f, DataType32f, 1, sizes + 1));
    keep(olmiFilterSobel_32f_C1R(a, step, out, step, size, Mask3x3, NormL2, BorderReplicate, 0, buffer));
  });
  frozen("FilterScharr", 0x66eae70b, {1184}, [] {
    keep(olmiFilterScharrHorizMaskBorderGetBufferSize(size, Mask3x3, DataType32f, DataType32f, 1, sizes));
    keep(olmiFilterScharrHorizMaskBorder_32f_C1R(a, step, out, step, size, Mask3x3, BorderReplicate, 0, buffer));
  });
  frozen("FilterLaplace", 0x67c3d232, {6944}, [] {
    keep(olmiFilterLaplaceBorderGetBufferSize(size, Mask5x5, DataType32f, DataType32f, 1, sizes));
    keep(olmiFilterLaplaceBorder_32f_C1R(a, step, out, step, size, Mask5x5, BorderReplicate, 0, buffer));
  });
  frozen("FilterHipass", 0x408c167e, {2720}, [] {
    keep(olmiFilterHipassBorderGetBufferSize(size, Mask5x5, DataType32f, DataType32f, 1, sizes));
    keep(olmiFilterHipassBorder_32f_C1R(a, step, out, step, size, Mask5x5, BorderReplicate, 0, buffer));
  });
  frozen("FilterSharpen", 0xe6bf2e1f, {1536}, [] {
    keep(olmiFilterSharpenBorderGetBufferSize(size, Mask3x3, DataType32f, DataType32f, 1, sizes));
    keep(olmiFilterSharpenBorder_32f_C1R(a, step, out, step, size, Mask3x3, BorderReplicate, 0, buffer));
  });
  frozen("GradientVector", 0x154de1fc, {3008}, [] {
    // The pointers count floats, so 3 * step is 12 rows of bytes, and the angles start below the 9
    // rows of the derivative. Outputs that aren't wanted are null with a step of 0.
    float *gx = out, *angle = gx + 3 * step;
    keep(olmiGradientVectorGetBufferSize(size, Mask5x5, DataType32f, 1, sizes));
    keep(olmiGradientVectorSobel_32f_C1R(a, step, nullptr, 0, nullptr, 0, gx, step, angle, step, size, Mask5x5, NormL2,
                                         BorderReplicate, 0, buffer));
  });
  // Queries alone, for four pixel types, hence the digest of 0. A value other than 0 would mean
  // that one of them had written into `out`.
  frozen("FilterMedian", 0, {2080, 3424, 100, 3600}, [] {
    keep(olmiFilterMedianBorderGetBufferSize(size, {5, 5}, DataType8u, 1, sizes));
    keep(olmiFilterMedianBorderGetBufferSize(size, {5, 5}, DataType16u, 3, sizes + 1));
    keep(olmiFilterMedianGetBufferSize_32f(size, {5, 5}, 3, sizes + 2));
    keep(olmiFilterMedianGetBufferSize_64f(size, {5, 5}, 1, sizes + 3));
  });
  frozen("FilterMax", 0, {640, 6944}, [] {
    keep(olmiFilterMaxBorderGetBufferSize(size, mask, DataType8u, 1, sizes));
    keep(olmiFilterMinBorderGetBufferSize(size, mask, DataType32f, 3, sizes + 1));
  });
  frozen("ThresholdAdaptive", 0, {3872, 60, 3872}, [] {
    keep(olmiThresholdAdaptiveBoxGetBufferSize(size, {5, 5}, DataType8u, 1, sizes));
    keep(olmiThresholdAdaptiveGaussGetBufferSize(size, {5, 5}, DataType8u, 1, sizes + 1, sizes + 2));
  });
  frozen("HOG", 0x7292ca30, {1096, 432, 9828}, [] {
    const HogConfig config = {0, 4, 8, 4, 9, 3, 0.2f, 16, 8};
    keep(olmiHOGGetSize(&config, sizes));
    keep(olmiHOGInit(&config, plan));
    // The sizes of descriptor and buffer are read from the plan, so they come after the init.
    keep(olmiHOGGetDescriptorSize(plan, sizes + 1));
    keep(olmiHOGGetBufferSize(plan, size, sizes + 2));
    keep(olmiHOG_32f_C1R(a, step, size, nullptr, 1, out, plan, BorderReplicate, 0, buffer));
  });
}

TEST(Frozen, Convolution) {
  // The same input goes through the direct method and the one by FFT, which round differently.
  // Their buffers differ a great deal too, 64 bytes against 6336.
  frozen("Conv", 0x6cb4d641, {64, 6336, 1216}, [] {
    keep(olmiConvGetBufferSize(size, mask, DataType32f, 1, AlgDirect, sizes));
    keep(olmiConv_32f_C1R(a, step, size, b, step, mask, out, step, AlgDirect, buffer));
    keep(olmiConvGetBufferSize(size, mask, DataType32f, 1, AlgFft, sizes + 1));
    keep(olmiConv_32f_C1R(a, step, size, b, step, mask, out, step, AlgFft, buffer));
    keep(olmiConvGetBufferSize(size, mask, DataType8u, 3, AlgAuto, sizes + 2));
  });
  frozen("DeconvFFT", 0x990cbbb6, {27312}, [] {
    keep(olmiDeconvFFTGetSize_32f(1, 3, 5, sizes));
    keep(olmiDeconvFFTInit_32f_C1R(plan, b, 3, 5, 0.01f));
    keep(olmiDeconvFFT_32f_C1R(b, step, out, step, {29, 9}, plan));
  });
  frozen("DeconvLR", 0xfbf640d9, {22117}, [] {
    keep(olmiDeconvLRGetSize_32f(1, 3, size, sizes));
    keep(olmiDeconvLRInit_32f_C1R(plan, b, 3, size, 0.01f));
    // The plan is made for 91 by 9. A kernel of 3 takes one pixel from each edge, which leaves 89
    // by 7.
    keep(olmiDeconvLR_32f_C1R(b, step, out, step, {89, 7}, 2, plan));
  });
  frozen("FilterWiener", 0x7af5cf68, {1615}, [] {
    float noise[] = {0.01f};
    keep(olmiFilterWienerGetBufferSize(size, mask, 1, sizes));
    keep(olmiFilterWiener_32f_C1R(a, step, out, step, size, mask, middle, noise, buffer));
  });
}

TEST(Frozen, Frequency) {
  frozen("FFT", 0xd4be3c8e, {1216, 0, 1088, 704, 0, 576}, [] {
    // Orders 6 and 3 are powers of two, 64 by 8 pixels. The three sizes are for the plan, its init
    // and the work.
    keep(olmiFFTGetSize_R_32f(6, 3, FftDivInvByN, 0, sizes, sizes + 1, sizes + 2));
    // `buffer` serves as memory for the init and then as the work buffer of the transforms.
    keep(olmiFFTInit_R_32f(6, 3, FftDivInvByN, 0, plan, buffer));
    keep(olmiFFTFwd_RToPack_32f_C1R(a, step, out, step, plan, buffer));
    // Takes `a` as a spectrum rather than the result of the line above, which `keep` has already
    // cleared. The inverse is thus tested independently of the forward transform.
    keep(olmiFFTInv_PackToR_32f_C1R(a, step, out, step, plan, buffer));
    keep(olmiFFTGetSize_C_32fc(6, 3, FftDivInvByN, 0, sizes + 3, sizes + 4, sizes + 5));
    keep(olmiFFTInit_C_32fc(6, 3, FftDivInvByN, 0, plan, buffer));
    keep(olmiFFTFwd_CToC_32fc_C1R(a, step, out, step, plan, buffer));
  });
  frozen("DFT", 0xc2fba1b3, {3456, 896, 2496, 2624, 896, 1024}, [] {
    // 91 is 7 times 13, so unlike the FFT above this has lengths other than powers of two.
    keep(olmiDFTGetSize_R_32f(size, FftDivInvByN, 0, sizes, sizes + 1, sizes + 2));
    keep(olmiDFTInit_R_32f(size, FftDivInvByN, 0, plan, buffer));
    keep(olmiDFTFwd_RToPack_32f_C1R(a, step, out, step, plan, buffer));
    keep(olmiDFTInv_PackToR_32f_C1R(a, step, out, step, plan, buffer));
    keep(olmiDFTGetSize_C_32fc(size, FftDivInvByN, 0, sizes + 3, sizes + 4, sizes + 5));
    keep(olmiDFTInit_C_32fc(size, FftDivInvByN, 0, plan, buffer));
    keep(olmiDFTFwd_CToC_32fc_C1R(a, step, out, step, plan, buffer));
  });
  frozen("DCT", 0x2bb79cc9, {7680, 2240, 5760, 7680, 2240, 5760}, [] {
    keep(olmiDCTFwdGetSize_32f(size, sizes, sizes + 1, sizes + 2));
    keep(olmiDCTInvGetSize_32f(size, sizes + 3, sizes + 4, sizes + 5));
    // 44 rows and the 4 above them fill the 48 of a Block exactly, so a higher image wouldn't fit.
    // The sizes reported are those for `size`.
    for (RoiSize roi : {size, RoiSize{90, 44}}) {
      keep(olmiDCTFwdInit_32f(plan, roi, buffer));
      keep(olmiDCTFwd_32f_C1R(a, step, out, step, plan, buffer));
      keep(olmiDCTInvInit_32f(plan, roi, buffer));
      keep(olmiDCTInv_32f_C1R(a, step, out, step, plan, buffer));
    }
  });
  frozen("DCT8x8", 0x9a094865, {}, [] {
    keep(olmiDCT8x8Fwd_32f_C1(a, out));
    keep(olmiDCT8x8Inv_32f_C1(a, out));
    keep(olmiDCT8x8Inv_32f_C1(b, out));
  });
  frozen("WT", 0x51cad897, {480, 4156, 688, 2100}, [] {
    // The pointers count floats, so 2 * step is 8 rows. The four bands of 45 by 4 start at rows 0,
    // 8, 16 and 24 and don't overlap.
    float *approx = out, *x = approx + 2 * step, *y = x + 2 * step, *xy = y + 2 * step;
    keep(olmiWTFwdGetSize_32f(1, 5, 2, 3, 1, sizes, sizes + 1));
    // The first 5 values of `a` and the first 3 of `b` serve as the two filters, here and for the
    // inverse.
    keep(olmiWTFwdInit_32f_C1R(plan, a, 5, 2, b, 3, 1));
    keep(olmiWTFwd_32f_C1R(a, step, approx, step, x, step, y, step, xy, step, half, plan, buffer));
    keep(olmiWTInvGetSize_32f(1, 5, 2, 3, 1, sizes + 2, sizes + 3));
    keep(olmiWTInvInit_32f_C1R(plan, a, 5, 2, b, 3, 1));
    // Reads its four bands from `a` and `b`, not from the forward transform. Bands of 45 by 4 make
    // an image of 90 by 8.
    keep(olmiWTInv_32f_C1R(a, step, b, step, a, step, b, step, half, out, step, plan, buffer));
  });
  frozen("MulPack", 0x434b7dac, {}, [] { keep(olmiMulPack_32f_C1R(a, step, b, step, out, step, size)); });
  frozen("Magnitude", 0x6289b7d2, {792}, [] {
    // Pairs of floats are taken as complex pixels, 728 bytes for 91. The packed variant is only
    // asked for its size.
    keep(olmiMagnitude_32fc32f_C1R(a, step, out, step, size));
    keep(olmiMagnitudePackGetBufferSize_32f(1, size, sizes));
  });
  frozen("Phase", 0x990eabba, {792}, [] {
    keep(olmiPhase_32fc32f_C1R(a, step, out, step, size));
    keep(olmiPhasePackGetBufferSize_32f(1, size, sizes));
  });
  frozen("PolarToCart", 0xae752f7a, {}, [] { keep(olmiPolarToCart_32fc_C1R(b, a, step, size, out, step)); });
  frozen("Win", 0x8cc0bf2c, {480, 480, 480}, [] {
    keep(olmiWinBartlettGetBufferSize(DataType32f, size, sizes));
    keep(olmiWinBartlett_32f_C1R(a, step, out, step, size, buffer));
    keep(olmiWinHammingGetBufferSize(DataType32f, size, sizes + 1));
    keep(olmiWinHamming_32f_C1R(a, step, out, step, size, buffer));
    keep(olmiWinHammingSepGetBufferSize(DataType32f, size, sizes + 2));
    keep(olmiWinHammingSep_32f_C1R(a, step, out, step, size, buffer));
  });
}

TEST(Frozen, Resize) {
  frozen("ResizeLinear", 0x7d5db032, {1832, 64, 1728}, [] {
    // From 91 by 9 to 130 by 5 enlarges one way and shrinks the other. The order is fixed: size,
    // init, buffer size from the plan, then the resize.
    keep(olmiResizeGetSize_32f(size, {130, 5}, InterLinear, 0, sizes, sizes + 1));
    keep(olmiResizeLinearInit_32f(size, {130, 5}, plan));
    keep(olmiResizeGetBufferSize_32f(plan, {130, 5}, 1, sizes + 2));
    keep(olmiResizeLinear_32f_C1R(a, step, out, step, origin, {130, 5}, BorderReplicate, nullptr, plan, buffer));
  });
  frozen("ResizeCubic", 0x64287e47, {4136, 832, 2816}, [] {
    keep(olmiResizeGetSize_32f(size, {130, 5}, InterCubic, 0, sizes, sizes + 1));
    keep(olmiResizeCubicInit_32f(size, {130, 5}, 0, 0.5f, plan, buffer));
    keep(olmiResizeGetBufferSize_32f(plan, {130, 5}, 1, sizes + 2));
    keep(olmiResizeCubic_32f_C1R(a, step, out, step, origin, {130, 5}, BorderReplicate, nullptr, plan, buffer));
    keep(olmiResizeCubic_32f_C3R(a, step, out, step, origin, {100, 5}, BorderReplicate, nullptr, plan, buffer));
    // One plan serves all channel counts. A whole row of 130 pixels with four channels would take
    // 2080 bytes, more than the step, so a tile of 90 is resized, 1440 bytes.
    keep(olmiResizeCubic_32f_C4R(a, step, out, step, origin, {90, 5}, BorderReplicate, nullptr, plan, buffer));
  });
  frozen("ResizeLanczos", 0x8a6d52f3, {5672, 832, 3904}, [] {
    keep(olmiResizeGetSize_32f(size, {130, 5}, InterLanczos, 0, sizes, sizes + 1));
    keep(olmiResizeLanczosInit_32f(size, {130, 5}, 3, plan, buffer));
    keep(olmiResizeGetBufferSize_32f(plan, {130, 5}, 1, sizes + 2));
    keep(olmiResizeLanczos_32f_C1R(a, step, out, step, origin, {130, 5}, BorderReplicate, nullptr, plan, buffer));
    keep(olmiResizeLanczos_32f_C3R(a, step, out, step, origin, {100, 5}, BorderReplicate, nullptr, plan, buffer));
    keep(olmiResizeLanczos_32f_C4R(a, step, out, step, origin, {90, 5}, BorderReplicate, nullptr, plan, buffer));
  });
  frozen("ResizeSuper", 0x7643448d, {1652, 64, 1888}, [] {
    keep(olmiResizeGetSize_32f(size, half, InterSuper, 0, sizes, sizes + 1));
    keep(olmiResizeSuperInit_32f(size, half, plan));
    keep(olmiResizeGetBufferSize_32f(plan, half, 1, sizes + 2));
    keep(olmiResizeSuper_32f_C1R(a, step, out, step, origin, half, plan, buffer));
    // A second ratio, 91 to 80 instead of about 2 to 1, so that source pixels are divided between
    // neighbours in other shares.
    keep(olmiResizeSuperInit_32f(size, {80, 8}, plan));
    keep(olmiResizeSuper_32f_C1R(a, step, out, step, origin, {80, 8}, plan, buffer));
  });
  frozen("ResizeAntialiasing", 0x42d89058, {5832, 832, 4704}, [] {
    // The flag for antialiasing has to be given here already, and the init has to be the matching
    // one, since both describe the same plan.
    keep(olmiResizeGetSize_32f(size, half, InterLanczos, 1, sizes, sizes + 1));
    keep(olmiResizeAntialiasingLanczosInit(size, half, 3, plan, buffer));
    keep(olmiResizeGetBufferSize_32f(plan, half, 1, sizes + 2));
    keep(olmiResizeAntialiasing_32f_C1R(a, step, out, step, origin, half, BorderReplicate, nullptr, plan, buffer));
  });
  frozen("ResizeFilter", 0, {45328}, [] { keep(olmiResizeFilterGetSize_8u_C1R(size, half, FilterLanczos, sizes)); });
  // No frame is resized, so the digest stays 0. The 4:2:0 plan is initialised only because its
  // buffer size is read from it.
  frozen("ResizeYUV", 0, {3392, 448, 2240, 1280, 64, 5568}, [] {
    keep(olmiResizeYUV420GetSize({90, 40}, {44, 20}, InterLanczos, 0, sizes, sizes + 1));
    keep(olmiResizeYUV420LanczosInit({90, 40}, {44, 20}, 3, plan, buffer));
    keep(olmiResizeYUV420GetBufferSize(plan, {44, 20}, sizes + 2));
    keep(olmiResizeYUV422GetSize({90, 40}, {44, 20}, InterLinear, 0, sizes + 3, sizes + 4));
    keep(olmiResizeYCbCr422GetBufSize({0, 0, 90, 40}, {44, 20}, InterCubic, sizes + 5));
  });
}

TEST(Frozen, Warp) {
  frozen("WarpAffine", 0xfc850ec4, {480, 64, 64, 480, 64}, [] {
    keep(olmiWarpAffineGetSize(size, size, DataType32f, turn, InterLinear, WarpForward, BorderConst, sizes, sizes + 1));
    keep(olmiWarpAffineLinearInit(size, size, DataType32f, turn, WarpForward, 1, BorderReplicate, nullptr, 0, plan));
    // Read from the linear plan, so it has to come before the cubic init below overwrites that
    // one.
    keep(olmiWarpGetBufferSize(plan, size, sizes + 2));
    keep(olmiWarpAffineLinear_32f_C1R(a, step, out, step, origin, size, plan, buffer));
    keep(olmiWarpAffineGetSize(size, size, DataType32f, turn, InterCubic, WarpForward, BorderConst, sizes + 3,
                               sizes + 4));
    keep(olmiWarpAffineCubicInit(size, size, DataType32f, turn, WarpForward, 1, 0, 0.5, BorderReplicate, nullptr, 0,
                                 plan, buffer));
    keep(olmiWarpAffineCubic_32f_C1R(a, step, out, step, origin, size, plan, buffer));
    keep(olmiWarpAffineLinearInit(size, size, DataType64f, turn, WarpForward, 1, BorderReplicate, nullptr, 0, plan));
    // Uses the plan for doubles made just above. The type of the pixels is part of a plan, so it
    // can't be shared with the float calls.
    keep(olmiWarpAffineLinear_64f_C1R(doubles, step, out, step, origin, size, plan, buffer));
    keep(olmiWarpAffineCubicInit(size, size, DataType32f, turn, WarpForward, 3, 0, 0.5, BorderReplicate, nullptr, 0,
                                 plan, buffer));
    keep(olmiWarpAffineCubic_32f_C3R(a, step, out, step, origin, size, plan, buffer));
  });
  frozen("WarpPerspective", 0x6151e0fc, {392, 64}, [] {
    keep(olmiWarpPerspectiveGetSize(size, whole, size, DataType32f, view, InterLinear, WarpForward, BorderTransparent,
                                    sizes, sizes + 1));
    keep(olmiWarpPerspectiveLinearInit(size, whole, size, DataType32f, view, WarpForward, 1, BorderTransparent, nullptr,
                                       0, plan));
    keep(olmiWarpPerspectiveLinear_32f_C1R(a, step, out, step, origin, size, plan, buffer));
  });
  frozen("WarpBilinear", 0xd0578e3b, {888, 792, 888}, [] {
    keep(olmiWarpBilinearGetBufferSize(size, whole, whole, WarpForward, bent, InterLinear, sizes));
    keep(olmiWarpBilinear_32f_C1R(a, size, step, whole, out, step, whole, bent, InterLinear, buffer));
    // The backward direction and the one between quadrangles are only asked for their sizes.
    keep(olmiWarpBilinearGetBufferSize(size, whole, whole, WarpBackward, bent, InterLinear, sizes + 1));
    keep(olmiWarpBilinearQuadGetBufferSize(size, whole, corners, whole, corners, InterLinear, sizes + 2));
  });
  frozen("Remap", 0xa0714c86, {}, [] {
    // `places` gives both coordinates, so a pixel with the value 2.5 reads from (2.5, 2.5). The
    // three interpolations see the same positions, which makes their digests differ by the weights
    // alone.
    PixelRect roi = whole;
    keep(olmiRemap_32f_C1R(a, size, step, &roi, places, step, places, step, out, step, size, InterLinear));
    keep(olmiRemap_32f_C1R(a, size, step, &roi, places, step, places, step, out, step, size, InterCubic));
    keep(olmiRemap_32f_C1R(a, size, step, &roi, places, step, places, step, out, step, size, InterLanczos));
    keep(olmiRemap_32f_C3R(a, size, step, &roi, places, step, places, step, out, step, size, InterCubic));
    keep(olmiRemap_32f_C3R(a, size, step, &roi, places, step, places, step, out, step, size, InterLanczos));
  });
  frozen("GetTransform", 0x282dc1a7, {}, [] {
    // The results are small arrays of doubles, and `out` converts to the array type that the
    // function asks for. `keep` then takes them down like pixels.
    keep(olmiGetPerspectiveTransform(whole, corners, out));
    keep(olmiGetBilinearTransform(whole, corners, out));
    keep(olmiGetRotateTransform(33, 1.1, 2.3, out));
    keep(olmiGetAffineQuad(whole, out, turn));
    keep(olmiGetBilinearQuad(whole, out, bent));
    keep(olmiGetPerspectiveQuad(whole, out, view));
  });
}

TEST(Frozen, Volume) {
  frozen("olmrResize", 0x4b13be4f, {6720, 32064}, [] {
    // Both cuboids are the whole volume; the resizing lies in the factors, 1.1, 0.9 and 1.2, with
    // a small shift for each axis.
    keep(olmrResizeGetBufSize(cuboid, cuboid, 1, InterLinear, sizes));
    keep(olmrResize_32f_C1V(a, volume, step, 7 * step, cuboid, out, step, 7 * step, cuboid, 1.1, 0.9, 1.2, 0.1, 0.2,
                            0.3, InterLinear, buffer));
    keep(olmrResizeGetBufSize(cuboid, cuboid, 1, InterCubic, sizes + 1));
    keep(olmrResize_32f_C1V(a, volume, step, 7 * step, cuboid, out, step, 7 * step, cuboid, 1.1, 0.9, 1.2, 0.1, 0.2,
                            0.3, InterCubic, buffer));
  });
  frozen("olmrWarpAffine", 0xbd928f11, {}, [] {
    // Reports 0, which is cut off as the last size, so the expected list is empty although a query
    // is made.
    keep(olmrWarpAffineGetBufSize(volume, cuboid, cuboid, turn3, 1, InterLinear, sizes));
    keep(olmrWarpAffine_32f_C1V(a, volume, step, 7 * step, &cuboid, out, step, 7 * step, cuboid, turn3, InterLinear,
                                buffer));
  });
  frozen("olmrRemap", 0xc27f195f, {}, [] {
    // `places` gives all three coordinates. They go up to 6 while the last plane is number 4, so
    // positions outside the volume are covered too.
    keep(olmrRemap_32f_C1V(a, volume, step, 7 * step, &cuboid, places, places, places, step, 7 * step, out, step,
                           7 * step, volume, InterCubic));
  });
  frozen("olmrFilter", 0, {768}, [] { keep(olmrFilterGetBufSize(volume, {3, 3, 3}, 1, sizes)); });
}

}  // namespace
}  // namespace olmi::test

/*
 * Runs border-aware image filters on small images and compares their output with weighted sums
 * worked out directly in double. A filter and its masks go in together: the check helpers prepare
 * a source with its border, call the filter, then take the sum at a pixel from weighted and fit it
 * to the output type with limited. The gradient check also picks a channel and derives length and
 * angle from the two sums. The last tests pin down which of several bad arguments is reported
 * first and what the buffer size queries return.
 */
#include <olmi/edges.h>

#include <cfenv>

#include "tests/region.h"

namespace olmi::test {

using Mask = std::vector<int>;  // 3 x 3 or 5 x 5 weights, row by row

// The mask is laid over the window as written, not flipped: entry i * size + j weighs the pixel j
// - size / 2 to the right and i - size / 2 down. Pixels of weight zero are not read, so an
// infinity there can't turn the sum into NaN.
template <class T>
double weighted(const Region<T>& src, const Mask& mask, int x, int y, int channel) {
  const int size = mask.size() == 9 ? 3 : 5;
  double sum = 0;
  for (int i = 0; i < size; i++)
    for (int j = 0; j < size; j++)
      if (const int weight = mask[i * size + j]) sum += weight * src.at(x + j - size / 2, y + i - size / 2, channel);
  return sum;
}

// Integers are rounded before they are clamped, in the current rounding mode, by default halves to
// even: 2.5 becomes 2, and 40000 becomes 32767 for int16_t. Floating-point results are only
// converted.
template <class D>
D limited(double v) {
  if (std::is_floating_point_v<D>) return D(v);
  return D(std::clamp<double>(std::nearbyint(v), std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max()));
}

// In the smallest sizes most of a 5 x 5 window lies outside the image. Widths such as 17 and 70
// leave a remainder after blocks of 16, while 64 leaves none.
constexpr std::initializer_list<RoiSize> sizes = {{1, 1}, {2, 2}, {3, 5}, {17, 4}, {64, 3}, {70, 37}, {150, 20}};

template <class T, class D>
void checkDerivative(StatusCode (*filter)(const T*, int, D*, int, RoiSize, int, uint32_t, T, uint8_t*),
                     const std::vector<Mask>& masks) {
  for (const Mask& mask : masks)
    checkFilter<T, D>(
        C1, 2, sizes,
        [&](Region<T>& src, D* dst, int step, std::vector<uint8_t>& buffer) {
          src.mirrorsOnce = true;
          // Twenty bytes for each column, with the width rounded up to 16, and 32 more: width 17
          // gives 32 * 20 + 32 = 672. For width 100 this is the 2272 that BufferSizes expects of
          // the 5 x 5 Sobel filter on 16-bit samples.
          buffer.resize((src.size.width + 15) / 16 * 16 * 20 + 32);
          return filter(src.first, src.image.step, dst, step, src.size, mask.size() == 9 ? Mask3x3 : Mask5x5,
                        src.border, src.value[0], buffer.data());
        },
        [&](auto& src, int x, int y, int) { return limited<D>(weighted(src, mask, x, y, 0)); });
}

// Row r of the mask is across times down[r]. With {-1, 0, 1} down and {1, 2, 1} across, the rows
// are -1 -2 -1, 0 0 0 and 1 2 1, the lower row minus the upper.
Mask product(const Mask& down, const Mask& across) {
  Mask mask;
  for (int d : down)
    for (int a : across) mask.push_back(d * a);
  return mask;
}

// The masks come as variable arguments because the preprocessor splits a braced list at its
// commas; __VA_ARGS__ joins it again. T and D follow from the filter's signature.
#define CHECK_ALL(Name, ...)                                        \
  checkDerivative(olmiFilter##Name##Border_8u16s_C1R, __VA_ARGS__); \
  checkDerivative(olmiFilter##Name##Border_16s_C1R, __VA_ARGS__);   \
  checkDerivative(olmiFilter##Name##Border_32f_C1R, __VA_ARGS__)
#define CHECK_TWO(Name, ...)                                        \
  checkDerivative(olmiFilter##Name##Border_8u16s_C1R, __VA_ARGS__); \
  checkDerivative(olmiFilter##Name##Border_32f_C1R, __VA_ARGS__)

TEST(Derivatives, WeighTheWindow) {
  const Mask smooth{1, 2, 1}, up{-1, 0, 1}, down{1, 0, -1}, bend{1, -2, 1}, ones{1, 1, 1}, scharr{3, 10, 3};
  const Mask smooth5{1, 4, 6, 4, 1}, up5{-1, -2, 0, 2, 1}, down5{1, 2, 0, -2, -1}, bend5{1, 0, -2, 0, 1};
  const auto masks = [](const Mask& three, const Mask& five) { return std::vector<Mask>{three, five}; };
  CHECK_ALL(SobelHoriz, masks(product(up, smooth), product(up5, smooth5)));
  // Here the left side counts positive and the right side negative; SobelNegVert is the same with
  // the signs turned round.
  CHECK_ALL(SobelVert, masks(product(smooth, down), product(smooth5, down5)));
  CHECK_TWO(SobelNegVert, masks(product(smooth, up), product(smooth5, up5)));
  CHECK_TWO(SobelHorizSecond, masks(product(bend, smooth), product(bend5, smooth5)));
  CHECK_TWO(SobelVertSecond, masks(product(smooth, bend), product(smooth5, bend5)));
  CHECK_ALL(PrewittHoriz, {product(up, ones)});
  CHECK_ALL(PrewittVert, {product(ones, down)});
  CHECK_ALL(ScharrHorizMask, {product(up, scharr)});
  // Unlike the vertical Sobel and Prewitt masks, this one is right minus left.
  CHECK_ALL(ScharrVertMask, {product(scharr, up)});
  // Only two weights of the 3 x 3 window count: the centre minus its upper left neighbour, and
  // below, the centre minus its upper right one.
  CHECK_ALL(RobertsDown, {Mask{-1, 0, 0, 0, 1, 0, 0, 0, 0}});
  CHECK_ALL(RobertsUp, {Mask{0, 0, -1, 0, 1, 0, 0, 0, 0}});
}

// Their buffer is a formality of 32 bytes, also where the images begin at the same address.
TEST(Derivatives, OfBytesLeaveTheBufferAlone) {
  // A row of 64 int16_t takes 128 bytes, which is the source step too. Source and output rows thus
  // start together, and the output of a row covers the 64 bytes it is computed from.
  std::vector<int16_t> image(64 * 8);
  std::vector<uint8_t> buffer(1024, 7);
  EXPECT_EQ(Ok, olmiFilterSobelVertBorder_8u16s_C1R(reinterpret_cast<uint8_t*>(image.data()), 128, image.data(), 128,
                                                    {64, 8}, Mask5x5, BorderReplicate, 0, buffer.data()));
  EXPECT_EQ(std::vector<uint8_t>(1024, 7), buffer);
}

// Value is a plain sample for one channel and a pointer to one sample per channel otherwise. The
// divisor applies to the whole sum before rounding: a sum of 20 over 8 is 2.5 and gives 2.
template <class T, class Value>
void checkFixed(Layout layout, StatusCode (*filter)(const T*, int, T*, int, RoiSize, int, uint32_t, Value, uint8_t*),
                const std::vector<Mask>& masks, int divisor = 1) {
  for (const Mask& mask : masks)
    checkFilter<T, T>(
        layout, 2, sizes,
        [&](Region<T>& src, T* dst, int step, std::vector<uint8_t>& buffer) {
          int bytes;
          const int type = typeOf<T>, code = mask.size() == 9 ? Mask3x3 : Mask5x5;
          // The filter gets just as many bytes as the query asks for, so the query must cover each
          // size and mask used here.
          EXPECT_EQ(Ok, olmiFilterLaplaceBorderGetBufferSize(src.size, code, type, type, layout.channels, &bytes));
          buffer.resize(bytes);
          Value value;
          if constexpr (std::is_pointer_v<Value>)
            value = src.value;
          else
            value = src.value[0];
          return filter(src.first, src.image.step, dst, step, src.size, code, src.border, value, buffer.data());
        },
        [&](auto& src, int x, int y, int channel) { return limited<T>(weighted(src, mask, x, y, channel) / divisor); });
}

#define CHECK_FIXED(Name, type, ...)                                  \
  checkFixed(C1, olmiFilter##Name##Border_##type##_C1R, __VA_ARGS__); \
  checkFixed(C3, olmiFilter##Name##Border_##type##_C3R, __VA_ARGS__); \
  checkFixed(AC4, olmiFilter##Name##Border_##type##_AC4R, __VA_ARGS__)
#define CHECK_TYPES(Name, ...)         \
  CHECK_FIXED(Name, 8u, __VA_ARGS__);  \
  CHECK_FIXED(Name, 16s, __VA_ARGS__); \
  CHECK_FIXED(Name, 32f, __VA_ARGS__)

TEST(FixedFilters, WeighTheWindow) {
  const Mask laplace{-1, -1, -1, -1, 8, -1, -1, -1, -1}, sharpen{-1, -1, -1, -1, 16, -1, -1, -1, -1};
  const Mask laplace5{-1, -3, -4, -3, -1, -3, 0, 6, 0, -3, -4, 6, 20, 6, -4, -3, 0, 6, 0, -3, -1, -3, -4, -3, -1};
  Mask hipass5(25, -1);
  // Entry 12 is the centre, 2 * 5 + 2. Its 24 balances the other 24 weights of -1, so a flat area
  // gives 0, as with both Laplace masks.
  hipass5[12] = 24;
  CHECK_TYPES(Laplace, {laplace, laplace5});
  CHECK_TYPES(Hipass, {laplace, hipass5});
  CHECK_TYPES(Sharpen, {sharpen}, 8);
}

TEST(FixedFilters, DontTrapForAlpha) {
  const float image[] = {1, 1, 1, INFINITY, 1, 1, 1, -INFINITY};
  float dst[8] = {};
  uint8_t buffer[4096];
  feclearexcept(FE_ALL_EXCEPT);
  // Filtering alpha like a colour would subtract infinity from infinity, an invalid operation that
  // now raises a signal instead of quietly giving NaN. Flags left from earlier work are cleared
  // first, and trapping is switched off again before other tests run.
  feenableexcept(FE_INVALID);
  for (const auto filter :
       {olmiFilterLaplaceBorder_32f_AC4R, olmiFilterHipassBorder_32f_AC4R, olmiFilterSharpenBorder_32f_AC4R})
    EXPECT_EQ(Ok, filter(image, 32, dst, 32, {2, 1}, Mask3x3, BorderReplicate, nullptr, buffer));
  fedisableexcept(FE_INVALID);
  // The sharpen filter ran last: on flat colour it gives (16 - 8) / 8 = 1, where the other two
  // give 0.
  EXPECT_EQ(1, dst[0]);
}

// Pictures stored bottom up have negative steps, and a single row needs none.
TEST(FixedFilters, TakeAnySteps) {
  uint8_t buffer[4096];
  for (const int height : {1, 9}) {
    TestImage<uint8_t> src(70, height, 1), dst(70, height, 1), up(70, height, 1);
    const auto last = [=](const auto& image) { return Image<uint8_t>{image.pixels, image.step}.row(height - 1); };
    const int srcStep = height > 1 ? -src.step : 0, upStep = height > 1 ? -up.step : 0;
    for (const auto filter :
         {olmiFilterLaplaceBorder_8u_C1R, olmiFilterHipassBorder_8u_C1R, olmiFilterSharpenBorder_8u_C1R}) {
      EXPECT_EQ(Ok, filter(src.pixels, src.step, dst.pixels, dst.step, src.roi(), Mask3x3, BorderConst, 9, buffer));
      // Reading and writing from the last row up turns the picture over for the filter. The result
      // still matches row for row because these masks are the same upside down and the constant
      // border is alike on each side; a vertical derivative would change its sign.
      EXPECT_EQ(Ok, filter(last(src), srcStep, last(up), upStep, src.roi(), Mask3x3, BorderConst, 9, buffer));
      expectImage(up, [&](int x, int y) { return dst.at(x, y); });
    }
  }
}

// All outputs of one call against the plain formulas.
template <class T, class D, class Value, class Gradient>
void checkGradient(int channels, Gradient gradient, const Mask& gxMask, const Mask& gyMask, int norm) {
  for (const uint32_t border : {uint32_t(BorderReplicate), uint32_t(BorderConst | BorderInMemTop)})
    for (const RoiSize& size : sizes) {
      Region<T> src(size, channels, border, 2);
      TestImage<D> gx(size.width, size.height, 1), gy(size.width, size.height, 1), length(size.width, size.height, 1);
      TestImage<float> angle(size.width, size.height, 1);
      // The pointer must not be null, but this holds only while the functions store nothing
      // through it, since it leads to a single const byte.
      const uint8_t buffer = 0;
      Value value;
      if constexpr (std::is_pointer_v<Value>)
        value = src.value;
      else
        value = src.value[0];
      EXPECT_EQ(Ok, gradient(src.first, src.image.step, gx.pixels, gx.step, gy.pixels, gy.step, length.pixels,
                             length.step, angle.pixels, angle.step, size, gxMask.size() == 9 ? Mask3x3 : Mask5x5, norm,
                             border, value, const_cast<uint8_t*>(&buffer)));
      // The channel with the largest sum of squares supplies both components, even under NormL1:
      // (0, 6) beats (3, 4) by 36 to 25 although 7 is the larger L1 length. Starting at -1 lets
      // channel 0 in without any gradient, and a tie keeps the earlier channel.
      const auto best = [&](int x, int y) {
        double bx = 0, by = 0, most = -1;
        for (int c = 0; c < channels; c++) {
          const double dx = weighted(src, gxMask, x, y, c), dy = weighted(src, gyMask, x, y, c);
          // Float outputs compare squares rounded to float. Channels that differ only beyond that
          // precision tie, and the first one wins, which double would decide otherwise.
          const double square = std::is_same_v<D, float> ? double(std::fma(float(dx), float(dx), float(dy) * float(dy)))
                                                         : dx * dx + dy * dy;
          if (square > most) bx = dx, by = dy, most = square;
        }
        return std::pair(bx, by);
      };
      // The cast needs no clamp: 16-bit outputs come from bytes here, and the positive weights of
      // the largest mask add up to 48, so a component stays within 48 * 255 = 12240 and an L1
      // length within 24480.
      expectImage(gx, [&](int x, int y) { return D(best(x, y).first); });
      expectImage(gy, [&](int x, int y) { return D(best(x, y).second); });
      expectImage(length, [&](int x, int y) {
        const auto [a, b] = best(x, y);
        const double want = norm == NormL1 ? std::abs(a) + std::abs(b) : std::sqrt(a * a + b * b);
        if (std::is_same_v<D, int16_t>) return D(std::nearbyint(want));
        // A length close enough stands for its own expected value, so that the comparison passes;
        // otherwise the wanted one is returned and shows in the failure. The tolerance is
        // relative, so a length of zero must be exact.
        return std::abs(length.at(x, y) - want) <= 2e-7 * want ? length.at(x, y) : D(want);
      });
      expectImage(angle, [&](int x, int y) {
        const auto [a, b] = best(x, y);
        // The sums start at +0 and can't end at -0, so a pixel without gradient has the angle 0
        // and not pi.
        const double want = std::atan2(b, a);
        return std::abs(angle.at(x, y) - want) < 1e-6 ? angle.at(x, y) : float(want);
      });
    }
}

#define CHECK_GRADIENT(Name, gx, gy)                                                                           \
  checkGradient<uint8_t, int16_t, uint8_t>(1, olmiGradientVector##Name##_8u16s_C1R, gx, gy, NormL2);           \
  checkGradient<uint8_t, int16_t, const uint8_t*>(3, olmiGradientVector##Name##_8u16s_C3C1R, gx, gy, NormL1);  \
  checkGradient<int16_t, float, int16_t>(1, olmiGradientVector##Name##_16s32f_C1R, gx, gy, NormL1);            \
  checkGradient<uint16_t, float, const uint16_t*>(3, olmiGradientVector##Name##_16u32f_C3C1R, gx, gy, NormL2); \
  checkGradient<float, float, float>(1, olmiGradientVector##Name##_32f_C1R, gx, gy, NormL2)

TEST(GradientVector, ComponentsLengthAndAngle) {
  const Mask smooth{1, 2, 1}, up{-1, 0, 1}, down{1, 0, -1}, ones{1, 1, 1}, scharr{3, 10, 3};
  const Mask smooth5{1, 4, 6, 4, 1}, up5{-1, -2, 0, 2, 1}, down5{1, 2, 0, -2, -1};
  // The x masks of Prewitt and Sobel are left minus right, that of Scharr is right minus left.
  // Where brightness grows to the right only, the first two give the angle pi and Scharr gives 0.
  CHECK_GRADIENT(Prewitt, product(ones, down), product(up, ones));
  CHECK_GRADIENT(Sobel, product(smooth, down), product(up, smooth));
  CHECK_GRADIENT(Sobel, product(smooth5, down5), product(up5, smooth5));
  CHECK_GRADIENT(Scharr, product(scharr, up), product(up, scharr));
}

TEST(Edges, CheckTheirArguments) {
  alignas(8) uint8_t a[64] = {};
  int16_t b[64] = {};
  const RoiSize one{1, 1}, none{0, 1};
  auto derivative = olmiFilterPrewittHorizBorder_8u16s_C1R;
  // Each call mends the fault just reported and keeps later ones, which fixes the order: null
  // pointer, size, step alignment, mask, border. Width 0 counts as a bad size, and step 1 can't
  // hold whole int16_t samples.
  EXPECT_EQ(ErrNullPointer, derivative(a, 0, b, 1, none, 0, 0, 0, nullptr));
  EXPECT_EQ(ErrSize, derivative(a, 0, b, 1, none, 0, 0, 0, a));
  EXPECT_EQ(ErrMisalignedStep, derivative(a, 3, b, 1, one, 0, 0, 0, a));
  EXPECT_EQ(ErrMaskSize, derivative(a, 3, b, 2, one, Mask5x5, 0, 0, a));
  for (uint32_t border : {0x00, 0x10, 0xF7, 0x101})
    EXPECT_EQ(ErrBorder, derivative(a, 3, b, 2, one, Mask3x3, border, 0, a));

  auto laplace = olmiFilterLaplaceBorder_8u_C3R;
  EXPECT_EQ(ErrSize, laplace(a, 3, a + 9, 3, none, 0, 0x103, nullptr, a));
  EXPECT_EQ(ErrMaskSize, laplace(a, 3, a + 9, 3, one, 0, 0x103, nullptr, a));
  EXPECT_EQ(ErrBorder, laplace(a, 3, a + 9, 3, one, Mask5x5, 0x106, nullptr, a));
  EXPECT_EQ(ErrNullPointer, laplace(a, 3, a + 9, 3, one, Mask5x5, BorderConst, nullptr, a));
  EXPECT_EQ(ErrBorder, laplace(a, 3, a + 9, 3, one, Mask5x5, BorderMirror, nullptr, a));
  EXPECT_EQ(ErrMaskSize, olmiFilterSharpenBorder_8u_C1R(a, 3, a + 9, 3, one, Mask5x5, BorderConst, 0, a));

  const auto gradient = [&](uint32_t border, int step, int16_t* length, int lengthStep, int norm, RoiSize roi,
                            const uint8_t* value, int mask) {
    // Null outputs are left out and their steps ignored, so the -1 here does no harm.
    return olmiGradientVectorScharr_8u16s_C3C1R(a, step, nullptr, -1, nullptr, 0, length, lengthStep, nullptr, 0, roi,
                                                mask, norm, border, value, a);
  };
  EXPECT_EQ(ErrBorder, gradient(0x10, 0, b, 1, 0, none, nullptr, 0));
  EXPECT_EQ(ErrStep, gradient(1, 0, b, 1, 0, none, nullptr, 0));
  EXPECT_EQ(ErrMisalignedStep, gradient(1, 3, b, 1, 0, none, nullptr, 0));
  EXPECT_EQ(ErrBadArg, gradient(1, 3, b, 2, 0, none, nullptr, 0));
  // Without a length output neither its odd step nor the norm 0 matters, and the empty size is the
  // next fault. The missing border value comes after it, and the mask last.
  EXPECT_EQ(ErrSize, gradient(1, 3, nullptr, 1, 0, none, nullptr, 0));
  EXPECT_EQ(ErrNullPointer, gradient(1, 3, nullptr, 1, 0, one, nullptr, 0));
  EXPECT_EQ(ErrMaskSize, gradient(1, 3, nullptr, 1, 0, one, a, Mask5x5));
  EXPECT_EQ(Ok, gradient(1, 3, nullptr, 1, 0, one, a, Mask3x3));
  EXPECT_EQ(ErrBorder, olmiFilterSobel_8u16s_C1R(a, 3, b, 2, one, Mask3x3, NormL1, BorderMirror, 0, a));
}

TEST(Edges, BufferSizes) {
  struct Case {
    StatusCode (*query)(RoiSize, int, int, int, int, int*);
    RoiSize roi;
    int mask, srcType, dstType, channels;
    StatusCode status;
    int size;
  };
  // Several cases carry more than one fault: a wrong type is reported before a wrong mask or
  // channel count, and a wrong mask before an empty size. These failures leave size at -1, while
  // an overflow stores 0.
  for (const Case& c : {
           Case{olmiFilterSobelVertBorderGetBufferSize, {100, 5}, Mask5x5, DataType16s, DataType16s, 1, Ok, 2272},
           {olmiFilterScharrVertMaskBorderGetBufferSize, {100, 5}, Mask3x3, DataType8u, DataType16s, 1, Ok, 32},
           {olmiFilterPrewittVertBorderGetBufferSize, {0, 5}, Mask5x5, DataType8u, 0, 1, ErrMaskSize, -1},
           {olmiFilterSobelVertSecondBorderGetBufferSize, {0, 5}, 0, DataType16s, 0, 1, ErrDataType, -1},
           {olmiFilterRobertsUpBorderGetBufferSize, {17, 5}, Mask3x3, DataType16s, DataType16s, 1, Ok, 192},
           {olmiFilterSobelVertBorderGetBufferSize, {1 << 30, 5}, Mask5x5, 13, 13, 1, ErrSizeOverflow, 0},
           {olmiFilterLaplaceBorderGetBufferSize, {10, 10}, Mask3x3, DataType8u, DataType8u, 1, Ok, 128},
           {olmiFilterSharpenBorderGetBufferSize, {0, 10}, Mask5x5, DataType8u, DataType8u, 1, ErrMaskSize, -1},
           {olmiFilterHipassBorderGetBufferSize, {10, 10}, Mask5x5, DataType8u, DataType16s, 2, ErrDataType, -1},
           {olmiFilterHipassBorderGetBufferSize, {10, 10}, Mask5x5, DataType8u, DataType8u, 2, ErrNumChannels, -1},
       }) {
    int size = -1;
    EXPECT_EQ(c.status, c.query(c.roi, c.mask, c.srcType, c.dstType, c.channels, &size));
    EXPECT_EQ(c.size, size);
  }
  int size = -1;
  EXPECT_EQ(Ok, olmiGradientVectorGetBufferSize({640, 480}, Mask3x3, DataType8u, 1, &size));
  EXPECT_EQ(4486, size);
  EXPECT_EQ(Ok, olmiGradientVectorGetBufferSize({7, 100}, Mask5x5, DataType16u, 1, &size));
  EXPECT_EQ(2344, size);
  // The type is judged before the empty size and the null result pointer.
  EXPECT_EQ(ErrDataType, olmiFilterSobelGetBufferSize({0, 0}, Mask3x3, NormL1, DataType8u, DataType32f, 3, nullptr));
}

}  // namespace olmi::test

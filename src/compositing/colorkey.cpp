// A second image where the first has a key colour.
#include <olmi/compositing.h>

#include "compositing/alpha.h"
#include "core/arithmetic.h"
#include "core/masks.h"

namespace olmi {
namespace {

// A pixel counts as one element.
template <class Pixel, class T>
void fillIn(RoiSizeL roi, Image<T> dst, Image<const T> a, Image<const T> b, const T* key) {
  const auto pixels = [](Image<const T> image) {
    return Image{reinterpret_cast<const Pixel*>(image.first), image.step};
  };
  // The key arrives as separate elements, so its bytes are copied: a Pixel pointer would demand an
  // alignment that the caller's array need not have. The key must hold sizeof(Pixel) bytes, such
  // as four uint8_t for a uint32_t.
  Pixel keyed;
  __builtin_memcpy(&keyed, key, sizeof keyed);
  // With C1 the roi counts whole pixels, and one integer comparison covers all channels. A pixel
  // that differs from the key in a single channel keeps a.
  mapRows([](auto a, auto b, auto key) { return a == key ? b : a; }, C1, roi,
          Image{reinterpret_cast<Pixel*>(dst.first), dst.step}, pixels(a), pixels(b), Constant<Pixel>(C1, &keyed));
}

template <class T>
StatusCode replaceKeyed(Layout layout, Image<const T> a, Image<const T> b, Image<T> dst, RoiSizeL roi, Values<T> key) {
  if (StatusCode error =
          firstError(pointers(a.first, b.first, dst.first, key.first), size(roi), steps(a.step, b.step, dst.step)))
    return error;
  // No integer has the size of three channels, so these are compared channel by channel. Four
  // channels become one uint32_t for bytes or one uint64_t for 16-bit elements, and the fourth
  // channel has to match as well.
  if (layout.channels == 3)
    choosePixels([](auto x, auto key) { return x == key; }, roi, dst, a, b, Constant<T>(C3, key.first));
  else if (layout.channels == 1)
    fillIn<T>(roi, dst, a, b, key.first);
  else
    fillIn<std::conditional_t<sizeof(T) == 1, uint32_t, uint64_t>>(roi, dst, a, b, key.first);
  return Ok;
}

// All operators but Over give weighted sums: (A * first + B * second) * scale.
struct Weights {
  float first, second, scale;
};
Weights weights(int type, int a, int b) {
  // The floats nearest to 1 / 255 and 1 / 65025, which bring an alpha of 0 ... 255, or a product
  // of two, to 0 ... 1.
  constexpr float by255 = 0x1.010102p-8, by255Squared = 0x1.020304p-16;
  const auto product = [](int x, int y) { return float(x * y); };
  switch (type) {
    case AlphaIn:
      return {float(a) * by255Squared * float(b), 0, 1};
    case AlphaOut:
      return {float(a) * by255Squared * float(255 - b), 0, 1};
    case AlphaATop:
      // For a = 128 and b = 255 the weights are 32640 and 32385. They add up to 65025, so the
      // scale brings their sum to 1.
      return {product(a, b), product(255 - a, b), by255Squared};
    case AlphaXor:
      return {product(a, 255 - b), product(255 - a, b), by255Squared};
    default:
      // After scaling these weights can add up to 2, as with a = b = 255, so the sum of two bytes
      // can pass 255 and the caller has to saturate it.
      return {float(a), float(b), by255};
  }
}

// Pixels of a that have the key colour are replaced, the others laid over b. The alpha of dst stays.
StatusCode compositeUnkeyed(const AlphaImage<uint8_t>& a, const AlphaImage<uint8_t>& b, Image<uint8_t> dst,
                            RoiSizeL roi, const uint8_t* keyColour, int type) {
  if (StatusCode error = firstError(pointers(a.image.first, b.image.first, dst.first, keyColour), size(roi),
                                    alphaTypes(type, AlphaPremulFlag)))
    return error;
  // All four bytes take part in the comparison: a pixel with the key's colours but another fourth
  // byte isn't replaced.
  uint32_t key;
  __builtin_memcpy(&key, keyColour, sizeof key);
  const auto unlessKeyed = [&](const auto& op) {
    const auto pixels = [=](auto A, auto B, auto old) {  // the alpha of A counts, so AC4 wouldn't do
      // Each 32-bit comparison yields all ones or all zeros, which read as bytes select the four
      // channels together. A keyed pixel takes B unweighted, whatever its alpha.
      return choose(colourLanes, bits<int8_t>(bits<uint32_t>(A) == key) ? B : op(A, B), old);
    };
    // dst is also a source, since the bytes outside colourLanes are written back from it.
    mapRows(OnPixels{pixels}, C4, roi, dst, a.image, b.image, Image<const uint8_t>(dst));
    return Ok;
  };
  if (type == AlphaOver)
    return unlessKeyed([a = a.alpha, b = b.alpha](auto A, auto B) {
      using V = decltype(A);
      return Composite<uint8_t>::colour<Over, false>(A, V(a), B, V(b));
    });
  return unlessKeyed([w = weights(type, a.alpha, b.alpha)](auto A, auto B) {
    return saturate<uint8_t>(asSetInt32((to<float>(A) * w.first + to<float>(B) * w.second) * w.scale));
  });
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_KEY(L, type, T)                                                                                   \
  StatusCode olmiCompColorKey_##type##_##L##R(const T* src1, int src1Step, const T* src2, int src2Step, T* dst,  \
                                              int dstStep, RoiSize roi, ValueArgument<T, L.channels> colorKey) { \
    return replaceKeyed(L, Image{src1, src1Step}, Image{src2, src2Step}, Image{dst, dstStep}, wide(roi),         \
                        values(colorKey));                                                                       \
  }

EXPORT_C1_C3_C4(EXPORT_KEY, 8u, uint8_t)
EXPORT_C1_C3_C4(EXPORT_KEY, 16u, uint16_t)
EXPORT_C1_C3_C4(EXPORT_KEY, 16s, int16_t)

StatusCode olmiAlphaCompColorKey_8u_AC4R(const uint8_t* src1, int src1Step, uint8_t alpha1, const uint8_t* src2,
                                         int src2Step, uint8_t alpha2, uint8_t* dst, int dstStep, RoiSize roi,
                                         const uint8_t colorKey[4], int alphaType) {
  return compositeUnkeyed({{src1, src1Step}, alpha1}, {{src2, src2Step}, alpha2}, {dst, dstStep}, wide(roi), colorKey,
                          alphaType);
}

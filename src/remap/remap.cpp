// Remap: for every pixel of the destination, two maps name its place in the source.
#include <olmi/remap.h>

#include <algorithm>
#include <cmath>

#include "core/control.h"
#include "core/exports.h"
#include "core/interpolate.h"
#include "remap/sampling.h"

namespace olmi {
namespace {

// The exported signatures use this type for both maps, so changing it changes what callers must
// pass.
template <class T>
using Coordinate = Real<T>;

// Set up once for each call and constant from then on. Each block of a row is read from the maps
// and sampled, and then the pixels just outside the region are faded if that is asked for.
template <class T>
class Remap {
  using R = Coordinate<T>;

 public:
  // The region must already be cut to the source. Its bounds are first and last pixels, both
  // included: x = 10 and width = 5 give 10 to 14.
  Remap(Layout layout, Image<const T> src, RoiSize size, PixelRect region, int interpolation)
      : region_{R(region.x), R(region.y), R(region.x + region.width - 1), R(region.y + region.height - 1)},
        smooth_((interpolation & InterSmoothEdge) != 0),
        how_{possibleIn(size, interpolation & ~InterSmoothEdge), smooth_ ? Linear::SmoothRemap : Linear::Remap},
        source_(sourceOf(layout, src, size, region, how_)) {}

  // Sampling must leave the pixels outside the region alone, because fadeEdge mixes what the
  // destination held there.
  void row(const R* mapX, const R* mapY, int n, T* dst) const {
    const int channels = source_.layout.channels;
    for (; n > 0; n -= blockPixels, mapX += blockPixels, mapY += blockPixels, dst += blockPixels * channels) {
      const int count = std::min(n, blockPixels);
      Positions<R> at;
      const Lanes inside = read(mapX, mapY, count, at);
      samplePixels(dst, source_, how_, at, count, inside);
      // Visits the set bits from the lowest up, and left & (left - 1) clears the one just done:
      // 0110 becomes 0100, then 0. The lanes past count are masked out, as they have no pixel in
      // the destination.
      for (Lanes left = smooth_ ? firstLanes(count) & ~inside : 0; left; left &= left - 1) {
        const int k = __builtin_ctzll(left);
        fadeEdge(mapX[k], mapY[k], dst + k * channels);
      }
    }
  }

 private:
  // Reads n positions from the maps and returns the pixels that come from the region. The others get positions that
  // cost little.
  Lanes read(const R* mapX, const R* mapY, int n, Positions<R>& at) const {
    const auto region = region_;  // no store can change it
    const R middleX = R(source_.right / 2), middleY = R(source_.bottom / 2);
    Lanes inside = 0;
    for (int i = 0; i < n; i += 16) {
      // The last vector may reach past the row's end, so readMap is told how many elements are
      // left.
      const auto x = readMap(mapX + i, n - i), y = readMap(mapY + i, n - i);
      // A NaN fails every comparison and so counts as outside. Its position is replaced below like
      // that of any other pixel outside.
      const Lanes drawn = lanesOf((x >= region.x0) & (x <= region.x1) & (y >= region.y0) & (y <= region.y1));
      inside |= drawn << i;
      store(at.x + i, choose(drawn, x, decltype(x)(middleX))), store(at.y + i, choose(drawn, y, decltype(y)(middleY)));
    }
    // With n = 20 the second vector fills lanes 16 to 31, of which only 16 to 19 are pixels.
    return inside & firstLanes(n);
  }

  // A position up to one pixel beyond the region: the region's edge fades into what the destination held.
  void fadeEdge(R x, R y, T* dst) const {
    // Written as a negated condition so that a NaN returns too. Turned into comparisons with < and
    // >, it would let a NaN through to the conversion to an integer below.
    if (!(x >= region_.x0 - 1 && x <= region_.x1 + 1 && y >= region_.y0 - 1 && y <= region_.y1 + 1)) return;
    struct Place {
      int64_t pixel;
      R beyond;
    };
    // Gives the nearest place in the region and the distance to it. In a region that ends at 99,
    // 99.25 gives pixel 99 and 0.25 beyond. A coordinate that lies inside, such as 5.7, gives
    // pixel 5 and 0.
    const auto place = [](R at, R first, R last, int32_t end) -> Place {
      const R inside = std::clamp(at, first, last);
      // As a float, the region's last pixel may be rounded up.
      return {std::min<int64_t>(int64_t(inside), end), std::fabs(at - inside)};
    };
    const Place column = place(x, region_.x0, region_.x1, source_.right),
                row = place(y, region_.y0, region_.y1, source_.bottom);
    // The share of the destination's old value. With 0.25 beyond in x and 0.5 in y it is 0.5 *
    // 0.75 + 0.25 = 0.625, so an old 200 and an edge of 100 make 162.5. One whole pixel beyond
    // gives 1, and the old value stays.
    const R old = std::fma(row.beyond, 1 - column.beyond, column.beyond);  // 1 - (1 - dx) (1 - dy)
    const T* const edge =
        reinterpret_cast<const T*>(source_.image.row(row.pixel)) + column.pixel * source_.layout.channels;
    alignas(64) R values[blockPixels] = {};
    for (int c = 0; c < source_.layout.colours(); c++) values[c] = std::fma(old, R(dst[c]) - R(edge[c]), R(edge[c]));
    putPixels(dst, source_.layout, values, 1);
  }

  // Members are initialised in this order: how_ needs smooth_, and source_ needs how_, so they
  // can't be rearranged freely.
  const struct { R x0, y0, x1, y1; } region_;
  const bool smooth_;
  const Sampling how_;
  const Source source_;
};

template <class T>
StatusCode remap(Layout layout, Image<const T> src, RoiSize srcSize, PixelRect* region, Image<const Coordinate<T>> mapX,
                 Image<const Coordinate<T>> mapY, Image<T> dst, RoiSize roi, int interpolation) {
  // Pointers come first because the next checks read *region.
  if (StatusCode error =
          firstError(pointers(src.first, dst.first, mapX.first, mapY.first, region), size(wide(srcSize))))
    return error;
  const int code = interpolation & ~InterSmoothEdge;
  const bool known = code == InterNearest || code == InterLinear || code == InterCubicLagrange || code == InterCubic ||
                     code == InterLanczos;
  if (StatusCode error = firstError(olmi::region(*region), size(wide(roi)), known ? Ok : ErrInterpolation,
                                    steps(src.step, dst.step, mapX.step, mapY.step)))
    return error;
  // Cuts the caller's own rectangle through the pointer, so it is changed after the call. The
  // checks stand before this, and a call that they refuse leaves it as it was.
  if (!cut(*region, srcSize)) return WarnNoIntersection;
  // Holds until the return and covers the constructor's conversions as well as all rows. Comparing
  // a NaN from a map with >= raises the invalid exception, which must not trap.
  const ControlScope noTraps(maskAll);
  const Remap<T> remap(layout, src, srcSize, *region, interpolation);
  for (int64_t y = 0; y < roi.height; y++) remap.row(mapX.row(y), mapY.row(y), roi.width, dst.row(y));
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Image{...} lets T be deduced here. The region is passed on as a pointer, so that it can be
// checked for null and cut in place.
#define REMAP(L, type, T)                                                                                          \
  StatusCode olmiRemap_##type##_##L##R(const T* src, RoiSize srcSize, int srcStep, PixelRect* srcRoi,              \
                                       const Coordinate<T>* xMap, int xMapStep, const Coordinate<T>* yMap,         \
                                       int yMapStep, T* dst, int dstStep, RoiSize dstRoiSize, int interpolation) { \
    return remap(L, Image{src, srcStep}, srcSize, srcRoi, Image{xMap, xMapStep}, Image{yMap, yMapStep},            \
                 Image{dst, dstStep}, dstRoiSize, interpolation);                                                  \
  }
EXPORT_LAYOUTS(REMAP, 8u, uint8_t)
EXPORT_LAYOUTS(REMAP, 16u, uint16_t)
EXPORT_LAYOUTS(REMAP, 16s, int16_t)
EXPORT_LAYOUTS(REMAP, 32f, float)
EXPORT_LAYOUTS(REMAP, 64f, double)

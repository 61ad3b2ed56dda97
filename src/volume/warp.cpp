// Volumes bent by three maps of positions, and turned, sheared and moved by a transform.
#include <olmi/remap.h>
#include <olmi/volume.h>

#include <algorithm>
#include <cmath>

#include "core/control.h"
#include "core/math.h"
#include "volume/sampling.h"

namespace olmi {
namespace {

// The arguments that describe a source.
template <class T>
struct VolumeSource {
  Volume<const T> volume;
  VolumeSize size;
  // Points to the caller's own region. cut shrinks it in place, so after a call on a deeper volume
  // the caller finds the part that was used.
  VolumeCuboid* region;

  // Reads through region, so the pointers have to be checked before this is called. The qualifier
  // is needed because the member size hides the function.
  StatusCode sizes() const { return firstError(olmi::size(size), olmi::region(*region)); }
  PixelRect flatRegion() const { return {region->x, region->y, region->width, region->height}; }
};

// A volume of one plane is an image.
template <class T, class... A>
StatusCode remapImage(A... arguments) {
  // The size of T alone picks the call: 1 byte for 8u, 2 for 16u, 4 for 32f. Another type of the
  // same size would be taken for one of these.
  if constexpr (sizeof(T) == 1) return olmiRemap_8u_C1R(arguments...);
  if constexpr (sizeof(T) == 2) return olmiRemap_16u_C1R(arguments...);
  if constexpr (sizeof(T) == 4) return olmiRemap_32f_C1R(arguments...);
}
template <class T, class... A>
StatusCode warpImage(A... arguments) {
  if constexpr (sizeof(T) == 1) return olmiWarpBilinear_8u_C1R(arguments...);
  if constexpr (sizeof(T) == 2) return olmiWarpBilinear_16u_C1R(arguments...);
  if constexpr (sizeof(T) == 4) return olmiWarpBilinear_32f_C1R(arguments...);
}

template <class T>
StatusCode remap(VolumeSource<T> src, const Volume<const float>* map, const Volume<T>& dst, VolumeSize dstSize,
                 int interpolation) {
  // A separate step from the sizes below: arguments are all evaluated before firstError runs, and
  // src.sizes() already reads the region.
  if (StatusCode error = firstError(
          pointers(src.volume.memory(), dst.memory(), map[0].memory(), map[1].memory(), map[2].memory(), src.region)))
    return error;
  if (StatusCode error = firstError(src.sizes(), size(dstSize), volumeInterpolations(interpolation))) return error;
  // Here the third map has to pass the pointer check but isn't read, since there is no depth to
  // look up.
  if (src.size.depth == 1) {
    const auto from = src.volume.plane(0);
    const auto x = map[0].plane(0), y = map[1].plane(0);
    const auto to = dst.plane(0);
    // A local copy, so the image call gets a pointer to this and not to the caller's region.
    PixelRect region = src.flatRegion();
    return remapImage<T>(from.first, RoiSize{src.size.width, src.size.height}, int(from.step), &region, x.first,
                         int(x.step), y.first, int(y.step), to.first, int(to.step),
                         RoiSize{dstSize.width, dstSize.height}, interpolation);
  }
  // Has to come before boundsOf, which takes the region as it stands: bounds of an uncut region
  // could reach past the volume. When nothing is left, the destination stays untouched.
  if (!cut(*src.region, src.size)) return WarnVoiOutside;
  // Stays in force until the return, since maps may hold NaN or values too large for the
  // conversions in sampleVoxels.
  const ControlScope noTraps(maskAll);
  const Volume<const T> volume = src.volume.withWholeSteps();
  const VoxelBounds bounds = boundsOf(*src.region);
  // Goes by the whole volume and not by the region: a volume 3 voxels deep gets linear instead of
  // cubic, while a region 3 deep in a larger volume keeps cubic.
  const int code = possibleIn(src.size, interpolation);
  for (int64_t z = 0; z < dstSize.depth; z++) {
    const Image<const float> x = map[0].plane(z), y = map[1].plane(z), depth = map[2].plane(z);
    const Image<T> to = dst.plane(z);
    for (int64_t row = 0; row < dstSize.height; row++)
      for (int64_t i = 0; i < dstSize.width; i += blockPixels) {
        const int n = int(std::min<int64_t>(dstSize.width - i, blockPixels));
        VoxelPositions at;
        // Positions are stored in full groups of 16 even if n is no multiple of it, so blockPixels
        // has to be one.
        for (int k = 0; k < n; k += 16) {
          const auto read = [&](Image<const float> map) {
            // The count of values left in the block goes along, as the last group may have fewer
            // than 16. The qualifier is needed because the image named to hides the function.
            return olmi::to<double>(readMap(map.row(row) + i + k, n - k));
          };
          store(at.x + k, read(x)), store(at.y + k, read(y)), store(at.z + k, read(depth));
        }
        // Voxels whose mapped position lies outside the bounds keep their old value.
        sampleVoxels(to.row(row) + i, volume, bounds, code, at, n);
      }
  }
  return Ok;
}

// ---- affine transforms: x' = c[0][0] x + c[0][1] y + c[0][2] z + c[0][3], and so on

using Matrix = const double (*)[4];

// Gives ad - bc. The product ad enters the sum unrounded, which loses less when the two products
// nearly cancel.
double determinant(double a, double b, double c, double d) { return std::fma(a, d, -(b * c)); }

// A test that looks at the diagonal and the last two rows only.
bool isSingular(Matrix c) {
  // A diagonal that is all but zero is refused at once, whatever the other elements are.
  if (std::fabs(c[0][0]) <= 1e-100 && std::fabs(c[1][1]) <= 1e-100 && std::fabs(c[2][2]) <= 1e-100) return true;
  const auto differ = [&](int i, int j) {
    const double p = c[1][i] * c[2][j], q = c[1][j] * c[2][i];
    // The difference is relative to p, unless p is practically zero; then the size of q decides.
    // Elements 1, 2 over 2, 4 give p = q = 4 and a difference of 0.
    const double difference = std::fabs(p) <= 1e-200 ? std::fabs(q) : std::fabs(std::fma(-c[1][j], c[2][i], p) / p);
    // Written as a negation so that NaN counts as a difference and isn't reported as singular
    // here.
    return !(difference <= 1e-10);
  };
  // True when the last two rows are multiples of each other, within the tolerance. The first row
  // is left to the determinant in invert.
  return !differ(1, 2) && !differ(0, 2) && !differ(0, 1);
}

// Writes the inverse to the left three columns of d and the shift back to the fourth. On false, d
// holds unfinished values and must not be used.
bool invert(Matrix c, double (*d)[4]) {
  // Element (i, j) takes the rows and columns after j and i, in turn.
  double whole = 0;
  for (int i = 0; i < 3; i++)
    for (int j = 0; j < 3; j++) {
      const double *next = c[(j + 1) % 3], *last = c[(j + 2) % 3];
      // Counting round in threes gives each cofactor its sign without a separate minus: d[0][1]
      // becomes c[2][1] c[0][2] - c[2][2] c[0][1].
      const int k = (i + 1) % 3, l = (i + 2) % 3;
      d[i][j] = determinant(next[k], next[l], last[k], last[l]);
      // The determinant grows along the first row of c from cofactors that aren't divided yet.
      if (j == 0) whole += c[0][i] * d[i][0];
    }
  // The limit is absolute: scaling all three axes by 0.001 gives 1e-9 and passes, scaling by
  // 0.0001 gives 1e-12 and is refused.
  if (whole > -1e-10 && whole < 1e-10) return false;
  for (int i = 0; i < 3; i++) {
    for (int j = 0; j < 3; j++) d[i][j] /= whole;
    // Uses row i after its division. For a pure shift by 5 along x, d[0][3] becomes -5.
    d[i][3] = -(d[i][0] * c[0][3] + d[i][1] * c[1][3] + d[i][2] * c[2][3]);
  }
  return true;
}

// The transform of the plane z = 0, as bilinear warps take it.
struct FlatTransform {
  // The leading zeros stand where a bilinear warp has its factor of x times y, so what is left is
  // affine. The z column drops out because z is 0.
  double c[2][4];
  explicit FlatTransform(Matrix m) : c{{0, m[0][0], m[0][1], m[0][3]}, {0, m[1][0], m[1][1], m[1][3]}} {}
};

template <class T>
StatusCode warp(VolumeSource<T> src, const Volume<T>& dst, const VolumeCuboid& drawn, Matrix c, int interpolation,
                uint8_t* buffer) {
  // Checked alone, because the next step reads both the region and the matrix while its arguments
  // are being evaluated.
  if (StatusCode error = pointers(src.volume.memory(), dst.memory(), c, src.region)) return error;
  if (StatusCode error = firstError(src.sizes(), region(drawn), isSingular(c) ? ErrSingularTransform : Ok,
                                    volumeInterpolations(interpolation)))
    return error;
  if (src.size.depth == 1) {
    const auto from = src.volume.plane(0);
    const auto to = dst.plane(0);
    // The buffer is used on this path only; deeper volumes are drawn without it.
    return warpImage<T>(from.first, RoiSize{src.size.width, src.size.height}, int(from.step), src.flatRegion(),
                        to.first, int(to.step), PixelRect{drawn.x, drawn.y, drawn.width, drawn.height},
                        FlatTransform(c).c, interpolation, buffer);
  }
  if (!cut(*src.region, src.size)) return WarnVoiOutside;
  double d[3][4];
  // c leads from source to destination, but drawing asks where each destination voxel comes from,
  // hence the inverse.
  if (!invert(c, d)) return ErrSingularTransform;
  const ControlScope noTraps(maskAll);
  const Volume<const T> volume = src.volume.withWholeSteps();
  const VoxelBounds bounds = boundsOf(*src.region);
  const int code = possibleIn(src.size, interpolation);
  // 64-bit sums, since the start and the length of the drawn region may together exceed an
  // int32_t.
  for (int64_t z = drawn.z; z < int64_t(drawn.z) + drawn.depth; z++)
    for (int64_t y = drawn.y; y < int64_t(drawn.y) + drawn.height; y++) {
      T* const row = dst.plane(z).row(y);
      double start[3];  // from the place alone: sums that run along would drift
      for (int i = 0; i < 3; i++) start[i] = std::fma(d[i][2], z, std::fma(d[i][1], y, d[i][3]));
      for (int64_t x = 0; x < drawn.width; x += blockPixels) {
        const int n = int(std::min<int64_t>(drawn.width - x, blockPixels));
        VoxelPositions at;
        for (int k = 0; k < n; k += 16) {
          // Destination columns of these 16 voxels: with drawn.x = 100, x = 0 and k = 16 they are
          // 116 to 131. Multiplying by the column itself keeps rounding errors from adding up
          // along the row.
          const auto column = to<double>(numbered<Vec<int32_t, 16>>()) + double(drawn.x + x + k);
          store(at.x + k, fma(column, d[0][0], start[0])), store(at.y + k, fma(column, d[1][0], start[1]));
          store(at.z + k, fma(column, d[2][0], start[2]));
        }
        sampleVoxels(row + drawn.x + x, volume, bounds, code, at, n);
      }
    }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

// Makes the four calls for one sample type. Those in C1V find planes by a constant plane step,
// those in C1PV take a table of plane pointers; both end in the same templates. The maps must stay
// in the order x, y, z, which remap relies on.
#define REMAP_AND_WARP(type, T)                                                                                       \
  StatusCode olmrRemap_##type##_C1V(const T* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep,                \
                                    VolumeCuboid* srcVoi, const float* xMap, const float* yMap, const float* zMap,    \
                                    int mapStep, int mapPlaneStep, T* dst, int dstStep, int dstPlaneStep,             \
                                    VolumeSize dstVolume, int interpolation) {                                        \
    const Volume<const float> maps[] = {                                                                              \
        {xMap, mapStep, mapPlaneStep}, {yMap, mapStep, mapPlaneStep}, {zMap, mapStep, mapPlaneStep}};                 \
    return remap<T>({{src, srcStep, srcPlaneStep}, srcVolume, srcVoi}, maps, {dst, dstStep, dstPlaneStep}, dstVolume, \
                    interpolation);                                                                                   \
  }                                                                                                                   \
  StatusCode olmrRemap_##type##_C1PV(const T* const src[], VolumeSize srcVolume, int srcStep, VolumeCuboid* srcVoi,   \
                                     const float* const xMap[], const float* const yMap[], const float* const zMap[], \
                                     int mapStep, T* const dst[], int dstStep, VolumeSize dstVolume,                  \
                                     int interpolation) {                                                             \
    const Volume<const float> maps[] = {{xMap, mapStep}, {yMap, mapStep}, {zMap, mapStep}};                           \
    return remap<T>({{src, srcStep}, srcVolume, srcVoi}, maps, {dst, dstStep}, dstVolume, interpolation);             \
  }                                                                                                                   \
  StatusCode olmrWarpAffine_##type##_C1V(                                                                             \
      const T* src, VolumeSize srcVolume, int srcStep, int srcPlaneStep, VolumeCuboid* srcVoi, T* dst, int dstStep,   \
      int dstPlaneStep, VolumeCuboid dstVoi, const double coeffs[3][4], int interpolation, uint8_t* buffer) {         \
    return warp<T>({{src, srcStep, srcPlaneStep}, srcVolume, srcVoi}, {dst, dstStep, dstPlaneStep}, dstVoi, coeffs,   \
                   interpolation, buffer);                                                                            \
  }                                                                                                                   \
  StatusCode olmrWarpAffine_##type##_C1PV(const T* const src[], VolumeSize srcVolume, int srcStep,                    \
                                          VolumeCuboid* srcVoi, T* const dst[], int dstStep, VolumeCuboid dstVoi,     \
                                          const double coeffs[3][4], int interpolation, uint8_t* buffer) {            \
    return warp<T>({{src, srcStep}, srcVolume, srcVoi}, {dst, dstStep}, dstVoi, coeffs, interpolation, buffer);       \
  }
REMAP_AND_WARP(8u, uint8_t)
REMAP_AND_WARP(16u, uint16_t)
REMAP_AND_WARP(32f, float)

StatusCode olmrWarpAffineGetBufSize(VolumeSize srcVolume, VolumeCuboid srcVoi, VolumeCuboid dstVoi,
                                    const double coeffs[3][4], int channels, int interpolation, int* bufferSize) {
  if (StatusCode error = firstError(pointers(bufferSize, coeffs), size(srcVolume), region(srcVoi), region(dstVoi),
                                    channels == 1 ? Ok : ErrNumChannels, volumeInterpolations(interpolation)))
    return error;
  // Matches warp, which leaves the buffer alone when the source has more than one plane.
  if (srcVolume.depth > 1) return report(0, bufferSize);
  return olmiWarpBilinearGetBufferSize({srcVolume.width, srcVolume.height},
                                       {srcVoi.x, srcVoi.y, srcVoi.width, srcVoi.height},
                                       {dstVoi.x, dstVoi.y, dstVoi.width, dstVoi.height}, WarpForward,
                                       FlatTransform(coeffs).c, interpolation, bufferSize);
}

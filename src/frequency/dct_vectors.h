// Cosine transforms of vectors, for those of images.
#pragma once

#include <span>

#include "core/image.h"
#include "core/math.h"
#include "core/parts.h"
#include "fourier/fft.h"

namespace olmi::dct {

// Short vectors are transformed by sums of cosines, 16 of them at a time: number i of each stands in x[i].
inline constexpr int longestShort = 35;
constexpr bool isShort(int64_t n) { return n <= longestShort; }
void transformShort(int n, fourier::Direction direction, Floats* x);

// The transform along one side of an image. Short lengths need no tables.
struct Axis {
  int32_t length;
  Near<const fourier::Plan> plan = nullptr;
  // For each k up to length / 2 the cosine and then the sine of pi k / 2 length, scaled.
  Near<const float> turns = nullptr;
};

// The axis of any length, with its tables in the next `bytes` of the plan. `scratch` is the initialisation block.
Axis makeAxis(int n, fourier::Direction direction, int64_t bytes, Parts& plan, char* scratch);

// 16 vectors at once, for axes of medium length, with the same results as one by one: row i of src and dst has number i
// of each, in the chosen lanes. They may be the same image, and `work`, which has as much room, may be src. In other
// rounding modes than to nearest the last bits would change.
inline constexpr int longestTogether = 512;
bool isTogether(const Axis& axis);
void transformTogether(const Axis& axis, fourier::Direction direction, Lanes lanes, Image<const float> src,
                       Image<float> dst, float* work);

// The work buffer of a long axis, whose size is part of the interface. The Fourier transform has its beginning, then a
// vector in the order of its spectrum; other vectors wait in the rest.
class Workspace {
 public:
  Workspace(const Axis& axis, std::span<char> buffer);

  bool hasRoomFor(int64_t vectors) const { return distance(vectors) >= 4LL * axis_.length; }
  Image<float> waiting(int64_t vectors) const;

  // Transforms a vector; src may be dst.
  void transform(fourier::Direction direction, const float* src, float* dst) const;

 private:
  int64_t distance(int64_t vectors) const;

  const Axis& axis_;
  char* fourier_;
  float *ordered_, *waiting_;
  int64_t room_;
};

}  // namespace olmi::dct

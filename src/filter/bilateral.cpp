// Means over a disc, in which near pixels of like colour weigh most: noise goes, edges stay.
#include <olmi/filter.h>

#include <cmath>

#include "core/control.h"
#include "core/planes.h"
#include "core/quarters.h"
#include "core/slide.h"
#include "core/table.h"
#include "core/vector_math.h"
#include "core/window.h"

// Behind the plan stand weights: first for the squared distances between pixels, from 0 to that of the radius, then for
// the distances between colours. For bytes these are a table, for reals the factor of the square in the exponent.
struct BilateralPlan {
  int32_t tag, dataType, channels, radius;

  float* spatial() { return reinterpret_cast<float*>(this + 1); }
  const float* spatial() const { return reinterpret_cast<const float*>(this + 1); }
  int64_t colours() const { return int64_t(radius) * radius + 1; }  // the place where the weights of colours begin
};

namespace olmi {
namespace {

// Plans of the functions with 32-bit sizes don't serve those with 64-bit sizes, and the reverse.
template <class Int>
constexpr int32_t planTag = sizeof(Int) == 4 ? 0x4B61738D : 0x4B617390;

constexpr int gauss = 100;  // the only kind of filter

// The columns that the disc has to the left and to the right, dy rows from its middle.
int64_t reach(int64_t radius, int64_t dy) { return int64_t(std::sqrt(double(radius * radius - dy * dy))); }

// ---- bytes

// The rows that the windows of up to 64 pixels cover, as planes. The last ones stay, so that windows which aren't
// higher have each row split once.
template <int channels>
class Rows {
 public:
  Rows(Image<const uint8_t> windows, int64_t width) : windows_(windows), width_(width) {}

  using Pixels = Line[channels];

  // The pixels in the middle of the windows from row y on.
  void centres(int64_t radius, int64_t y, Pixels& pixels) {
    fetch(radius / piece * piece, y + radius, y + radius + 1);
    take(y + radius, radius % piece, pixels);
  }

  // Calls point(pixels, square) for every point of their discs, row by row: the pixels there, and the squared distance.
  template <class Point>
  [[gnu::always_inline]] void forDisc(int64_t radius, int64_t y, const Point& point) {
    const int64_t side = 2 * radius + 1, high = side <= piece ? held : 1;
    for (int64_t top = 0; top < side; top += high)
      for (int64_t left = 0; left < side; left += piece) {
        const int64_t bottom = std::min(top + high, side);
        fetch(left, y + top, y + bottom);  // all before the first point, whose sums need the registers
        for (int64_t i = top; i < bottom; i++) {
          const int64_t dy = i - radius, across = reach(radius, dy), end = std::min(radius + across + 1, left + piece);
          for (int64_t j = std::max(radius - across, left); j < end; j++) {
            Pixels pixels;
            take(y + i, j - left, pixels);
            point(pixels, (j - radius) * (j - radius) + dy * dy);
          }
        }
      }
  }

 private:
  static constexpr int64_t held = 16, piece = 128;  // the places in a window that one Row serves
  struct Row {
    int64_t x = -1, y = -1;
    alignas(64) uint8_t plane[channels][piece + 64] = {};
  };

  void fetch(int64_t x, int64_t top, int64_t bottom) {
    for (int64_t y = top; y < bottom; y++) {
      Row& row = rows_[y % held];
      if (row.x == x && row.y == y) continue;
      row.x = x, row.y = y;
      const int64_t n = std::min(piece + 64, width_ - x);
      const uint8_t* const from = windows_.row(y) + x * channels;
      if constexpr (channels == 1)
        __builtin_memcpy(row.plane[0], from, size_t(n));
      else
        splitRow<channels, uint8_t>(n, from, row.plane[0], row.plane[1], row.plane[2], nullptr);
    }
  }
  void take(int64_t y, int64_t x, Pixels& pixels) const {
    for (int c = 0; c < channels; c++) pixels[c] = load<64>(rows_[y % held].plane[c] + x);
  }

  Image<const uint8_t> windows_;
  int64_t width_;
  Row rows_[held];
};

Line distance(Line a, Line b) { return __builtin_elementwise_max(a, b) - __builtin_elementwise_min(a, b); }

// The weights of colours by their distances, which are sums over the channels. In registers there is room for 256: all
// others must be 0, like the last.
struct InRegisters {
  FloatTable table;
  explicit InRegisters(const float* weights) : table(weights) {}

  template <int channels>
  Vec<float, 64> operator()(const Line (&a)[channels], const Line (&b)[channels]) const {
    Line sum = distance(a[0], b[0]);
    for (int c = 1; c < channels; c++) sum = addSaturated(sum, distance(a[c], b[c]));
    return table(sum);
  }
};
struct InMemory {
  const float* table;

  template <int channels>
  Vec<float, 64> operator()(const Line (&a)[channels], const Line (&b)[channels]) const {
    Vec<int32_t, 64> sum = 0;
    for (int c = 0; c < channels; c++) sum += joined(distance(a[c], b[c]));
    return gather(table, sum);
  }
};

template <int channels, class Weights>
[[gnu::noinline]] void smoothBytes(Image<const uint8_t> windows, Image<uint8_t> dst, RoiSizeL size,
                                   const BilateralPlan& plan, const Weights weights) {
  using V = Vec<float, 64>;
  const int64_t r = plan.radius;
  const float* const spatial = plan.spatial();
  for (int64_t x = 0; x < size.width; x += 64) {
    const int64_t n = std::min<int64_t>(64, size.width - x);
    Rows<channels> rows({windows.first + x * channels, windows.step}, n + 2 * r);
    for (int64_t y = 0; y < size.height; y++) {
      Line centre[channels];
      rows.centres(r, y, centre);
      V total = 0, sum[channels] = {};
      rows.forDisc(
          r, y, [&](const Line(&neighbour)[channels], int64_t square) __attribute__((always_inline)) {
            const V alike = weights(neighbour, centre), weight = alike * spatial[square];
            total = fma(alike, spatial[square], total);
            for (int c = 0; c < channels; c++) sum[c] = fma(weight, to<float>(joined(neighbour[c])), sum[c]);
          });
      uint8_t* const p = dst.row(y) + x * channels;
      if constexpr (channels == 1) {
        put(p, collected(asSetInt32(sum[0] / total)), firstLanes(n));
      } else {
        uint8_t mean[channels][64];
        for (int c = 0; c < channels; c++) store(mean[c], collected(asSetInt32(sum[c] / total)));
        mergeRow<channels, uint8_t>(n, p, mean[0], mean[1], mean[2], nullptr);
      }
    }
  }
}

// ---- reals

// e^x above -25, else 0; for what isn't a number, too.
template <class V>
V weight(V x) {
  const V shifted = fma(x, 1.44269502f, 12582912.0f), n = shifted - 12582912.0f;
  const V rest = fma(-n, 1.42860677e-6f, fma(-n, 0.693145752f, x));
  const V power =
      vector_math::polynomial(rest, 0.00829171948f, 0.0418735221f, 0.166674316f, 0.49999392f, 0.999999881f, 1.0f);
  return x > -25.0f ? bits<float>(bits<int32_t>(power) + (bits<int32_t>(shifted) << 23)) : V(0);
}

void smoothReals(Image<const float> windows, Image<float> dst, RoiSizeL size, const BilateralPlan& plan) {
  constexpr int N = 32;
  using V = Vec<float, N>;
  const int64_t r = plan.radius;
  const float* const spatial = plan.spatial();
  const float factor = spatial[plan.colours()];
  for (int64_t y = 0; y < size.height; y++)
    for (int64_t x = 0; x < size.width; x += N) {
      const Lanes lanes = firstLanes(size.width - x);
      const V centre = load<N>(windows.row(y + r) + x + r, lanes);
      V total = 0, sum = 0;
      for (int64_t dy = -r; dy <= r; dy++) {
        const float* const row = windows.row(y + r + dy) + x + r;
        const int64_t across = reach(r, dy);
        for (int64_t dx = -across; dx <= across; dx++) {
          const V neighbour = load<N>(row + dx, lanes), difference = neighbour - centre;
          const V alike = weight(difference * difference * factor);
          const float near = spatial[dx * dx + dy * dy];
          total = fma(alike, near, total);
          sum = fma(alike * near, neighbour, sum);
        }
      }
      put(dst.row(y) + x, sum / total, lanes);
    }
}

// 16 pixels of three channels.
struct Colours {
  Floats channel[3];

  Colours(const float* p, Lanes lanes) {
    const Floats a = load<16>(p, lanes), b = load<16>(p + 16, lanes >> 16), c = load<16>(p + 32, lanes >> 32);
    const auto split = [&]<int first>(std::integral_constant<int, first>) {
      const Floats most = shuffle(a, b, [](int i) { return (3 * i + first) % 32; });
      channel[first] = shuffle(most, c, [](int i) { return 3 * i + first < 32 ? i : 3 * i + first - 16; });
    };
    split(std::integral_constant<int, 0>()), split(std::integral_constant<int, 1>());
    split(std::integral_constant<int, 2>());
  }
};

// Points that mirror each other are added four at a time, since they have one weight by their distance.
void smoothColours(Image<const float> windows, Image<float> dst, RoiSizeL size, const BilateralPlan& plan) {
  constexpr int N = 16;
  const int64_t r = plan.radius;
  const float* const spatial = plan.spatial();
  const float factor = spatial[plan.colours()];
  for (int64_t y = 0; y < size.height; y++)
    for (int64_t x = 0; x < size.width; x += N) {
      const int64_t n = std::min<int64_t>(N, size.width - x);
      const auto at = [&](int64_t dx, int64_t dy) {
        return Colours(windows.row(y + r + dy) + (x + r + dx) * 3, firstLanes(3 * n));
      };
      const Colours centre = at(0, 0);
      Floats total[4] = {}, sum[3] = {};
      const auto add = [&](float near, const PixelPointL(&points)[4]) {
        Floats four[3] = {};
        for (int i = 3; i >= 0; i--) {
          const Colours neighbour = at(points[i].x, points[i].y);
          const auto distance = [&](int c) {
            return __builtin_elementwise_abs(neighbour.channel[c] - centre.channel[c]);
          };
          const Floats d = distance(0) + distance(1) + distance(2), alike = weight(d * d * factor);
          total[i] = fma(alike, near, total[i]);
          for (int c = 0; c < 3; c++) four[c] = fma(alike * near, neighbour.channel[c], four[c]);
        }
        for (int c = 0; c < 3; c++) sum[c] += four[c];
      };
      for (int64_t d = r; d > 0; d--) add(spatial[d * d], {{0, -d}, {-d, 0}, {d, 0}, {0, d}});
      for (int64_t dy = r - 1; dy > 0; dy--)
        for (int64_t dx = reach(r, dy); dx > 0; dx--)
          add(spatial[dx * dx + dy * dy], {{-dx, -dy}, {dx, -dy}, {-dx, dy}, {dx, dy}});
      const Floats all = total[0] + total[1] + (total[2] + total[3]) + 1.0f;
      float mean[3][N];
      for (int c = 0; c < 3; c++) store(mean[c], (centre.channel[c] + sum[c]) / all);
      mergeRow<3, float>(n, dst.row(y) + 3 * x, mean[0], mean[1], mean[2], nullptr);
    }
}

// ---- whole calls

struct Bytes {
  int64_t plan, buffer;
};

// The bytes that plan and buffer are reported to need. The filter itself uses less: a few copies along the edges.
Bytes sizes(RoiSizeL roi, int64_t radius, int dataType, int64_t channels, int64_t header) {
  if (radius > highest<int16_t>) return {highest<int64_t>, highest<int64_t>};
  // Longer sides have no buffer either way, and sizes must not wrap.
  const int64_t w = std::min<int64_t>(roi.width, highest<int32_t>), h = std::min<int64_t>(roi.height, highest<int32_t>);
  int64_t points = 0;
  for (int64_t dy = -radius; dy <= radius; dy++) points += 2 * reach(radius, dy) + 1;
  const bool reals = dataType == DataType32f;
  const int64_t weights = (radius < 3 ? points / 4 : points) + (reals ? 1 : 256 * channels);
  const int64_t pixel = reals ? 4 * channels : channels, side = 2 * radius + 1;
  const int64_t buffer = w < side || h < side
                             ? roundUp(pixel * (w + 2 * radius) * (h + 2 * radius), 32)
                             : 2 * roundUp(pixel * radius * w, 32) + 2 * roundUp(pixel * radius * h, 32) +
                                   roundUp(pixel * 3 * radius * (std::max(w, h) + 2 * radius), 32);
  return {4 * weights + header, buffer + (reals && radius < 3 ? (8 * w + 70) / 64 * 64 : 0)};
}

template <class T>
StatusCode smooth(FilterCall<T> c, const BilateralPlan* block, int32_t tag) {
  if (StatusCode error = firstError(pointers(c.src.first, c.dst.first, block, c.buffer), size(c.roi),
                                    borders(c.border, BorderReplicate, BorderMirror, BorderConst)))
    return error;
  const BilateralPlan& plan = *block;
  const int channels = c.layout.channels;
  if (plan.tag != tag || plan.dataType != typeOf<T> || plan.channels != channels) return ErrPlanMismatch;

  const int64_t side = 2 * int64_t(plan.radius) + 1;
  c.mask = {side, side}, c.src = inWholeElements(c.src), c.dst = inWholeElements(c.dst);
  LocalScratch local;
  const Scratch scratch = larger({c.buffer, sizes(c.roi, plan.radius, plan.dataType, plan.channels, 0).buffer}, local);
  const auto run = [&](const auto& smoothPart) {
    for (WindowParts part(c.source(), centred(c.mask), scratch); part; part.next())
      smoothPart(part.windows<T>(), part.in(c.dst, channels), part.size, plan);
  };
  if constexpr (std::is_same_v<T, float>) {
    const ControlScope noTraps(maskAll);  // the weights of far colours overflow before they become 0
    run(channels == 1 ? smoothReals : smoothColours);
  } else {
    const float* const colours = plan.spatial() + plan.colours();
    const auto with = [&](const auto& weights) {
      run([&](const auto&... part) {
        channels == 1 ? smoothBytes<1>(part..., weights) : smoothBytes<3>(part..., weights);
      });
    };
    if (ByteTable::isFast() && (channels == 1 || colours[255] == 0))
      with(InRegisters(colours));
    else
      with(InMemory{colours});
  }
  return Ok;
}

// The arguments that queries and Init have in common.
struct Request {
  int filterKind;
  RoiSizeL roi;
  int radius, dataType, channels, distanceKind;

  StatusCode check() const {
    return firstError(size(roi), radius > 0 ? Ok : ErrMaskSize,
                      filterKind == gauss && distanceKind == NormL1 ? Ok : ErrNotSupported,
                      dataType == DataType8u || dataType == DataType32f ? Ok : ErrDataType,
                      channels == 1 || channels == 3 ? Ok : ErrNumChannels);
  }

  // Reports sizes as Int, and as 0 if they don't fit it. The size of a buffer never has more than 32 bits.
  template <class Int>
  StatusCode sizes(Int* planSize, Int* bufferSize) const {
    const Bytes bytes = olmi::sizes(roi, radius, dataType, channels, 32 + 2 * sizeof(Int));
    const bool planFits = bytes.plan < highest<Int>, bothFit = planFits && bytes.buffer <= highest<int32_t>;
    *planSize = planFits ? Int(bytes.plan) : 0, *bufferSize = bothFit ? Int(bytes.buffer) : 0;
    return bothFit ? Ok : ErrSizeOverflow;
  }
};

template <class Int>
StatusCode query(const Request& request, Int* planSize, Int* bufferSize) {
  if (StatusCode error = firstError(pointers(planSize, bufferSize), request.check())) return error;
  return request.sizes(planSize, bufferSize);
}

// A pixel weighs 1 in its own mean, whatever the deviations are: so there is something to divide by.
template <class Int>
StatusCode init(const Request& request, float intensitySigmaSq, float spatialSigmaSq, BilateralPlan* plan) {
  if (StatusCode error = firstError(pointers(plan), request.check())) return error;
  Int planSize, bufferSize;
  if (StatusCode error = request.sizes(&planSize, &bufferSize)) return error;
  const ControlScope noTraps(maskAll);  // a small deviation has an infinite factor
  *plan = {planTag<Int>, request.dataType, request.channels, request.radius};
  const auto factor = [](float sigmaSq) { return sigmaSq == 0 ? -INFINITY : -1 / (sigmaSq + sigmaSq); };  // of -0, too
  const auto gauss = [](float x) { return x > -25 ? std::exp(x) : 0; };

  float* const spatial = plan->spatial();
  const int64_t places = plan->colours();
  spatial[0] = 1;
  for (int64_t i = 1; i < places; i++) spatial[i] = gauss(factor(spatialSigmaSq) * float(i));

  float* const colours = spatial + places;
  const float k = factor(intensitySigmaSq);
  if (request.dataType == DataType32f) {
    *colours = k > lowest<float> ? k : lowest<float>;
    return Ok;
  }
  const int distances = 256 * request.channels;
  std::fill_n(colours, distances, 0.0f);
  colours[0] = 1;
  for (int i = 1; i < distances; i++) {
    const float weight = gauss(k * float(i * i));
    if (weight < 1e-10f) break;
    colours[i] = weight;
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

#define EXPORT_PLAN(suffix, Size, Int)                                                                               \
  StatusCode olmiFilterBilateralBorderGetBufferSize##suffix(int filterKind, Size roi, int radius, int dataType,      \
                                                            int channels, int distanceKind, Int* planSize,           \
                                                            Int* bufferSize) {                                       \
    return query<Int>({filterKind, wide(roi), radius, dataType, channels, distanceKind}, planSize, bufferSize);      \
  }                                                                                                                  \
  StatusCode olmiFilterBilateralBorderInit##suffix(int filterKind, Size roi, int radius, int dataType, int channels, \
                                                   int distanceKind, float intensitySigmaSq, float spatialSigmaSq,   \
                                                   BilateralPlan* plan) {                                            \
    return init<Int>({filterKind, wide(roi), radius, dataType, channels, distanceKind}, intensitySigmaSq,            \
                     spatialSigmaSq, plan);                                                                          \
  }

EXPORT_PLAN(, RoiSize, int)
EXPORT_PLAN(_L, RoiSizeL, int64_t)

#define EXPORT_BILATERAL(L, type, T, suffix, Size, Int)                                                         \
  StatusCode olmiFilterBilateralBorder_##type##_##L##R##suffix(const T* src, Int srcStep, T* dst, Int dstStep,  \
                                                               Size roi, uint32_t border, const T* borderValue, \
                                                               const BilateralPlan* plan, uint8_t* buffer) {    \
    return smooth<T>({L, {src, srcStep}, {dst, dstStep}, wide(roi), {}, border, borderValue, buffer}, plan,     \
                     planTag<Int>);                                                                             \
  }

EXPORT_BILATERAL(C1, 8u, uint8_t, , RoiSize, int)
EXPORT_BILATERAL(C3, 8u, uint8_t, , RoiSize, int)
EXPORT_BILATERAL(C1, 32f, float, , RoiSize, int)
EXPORT_BILATERAL(C3, 32f, float, , RoiSize, int)
EXPORT_BILATERAL(C1, 8u, uint8_t, _L, RoiSizeL, int64_t)
EXPORT_BILATERAL(C3, 8u, uint8_t, _L, RoiSizeL, int64_t)

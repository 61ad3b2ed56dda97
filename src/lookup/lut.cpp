// Tone curves given by levels and values: in steps, in straight lines, or as cubics.
#include <olmi/lookup.h>

#include <cmath>
#include <cstring>

#include "core/exports.h"
#include "core/math.h"
#include "core/shuffle.h"
#include "core/table.h"

// Stands at the start of the caller's block. What follows at the next multiple of 64 holds, channel after channel, the
// results for all values of an integer type; for reals it holds columns of 32-bit words, with an entry for each level.
struct LutPlan {
  int32_t tag;
  int32_t levels, longest;    // of all channels together; of one
  int32_t first[4], last[4];  // the levels of a channel
  bool ordered;               // the levels of reals never fall
  bool cubic;                 // every channel has the four levels that a cubic takes
};

namespace olmi {
namespace {

enum Curve { Stepped, Straight, Cubic };

int curveOf(int interpolation) {
  return interpolation == InterNearest  ? Stepped
         : interpolation == InterLinear ? Straight
         : interpolation == InterCubic  ? Cubic
                                        : -1;
}

Layout layoutOf(int channels) {
  return channels == ChannelC1    ? C1
         : channels == ChannelC3  ? C3
         : channels == ChannelC4  ? C4
         : channels == ChannelAC4 ? AC4
                                  : Layout{0};
}

int32_t tagOf(int curve, int dataType, Layout layout) {
  const int type = dataType == DataType8u ? 0 : dataType == DataType16u ? 1 : dataType == DataType16s ? 2 : 3;
  return 0x1234567 + 16 * curve + 4 * type + (layout.keepsAlpha ? 3 : layout.channels / 2);
}

template <class T>
T* contentOf(const LutPlan* plan) {
  return reinterpret_cast<T*>(cacheLine(plan + 1));
}

int64_t planBytes(int curve, int dataType, Layout layout, const int32_t* levelCounts) {
  const int colours = layout.colours();
  int64_t levels = 0;
  bool cubic = curve == Cubic;
  for (int i = 0; i < colours; i++) levels += levelCounts[i], cubic &= levelCounts[i] >= 4;
  const int64_t copies = colours == 1 && curve == Stepped ? 8 * levels : roundUp(8 * levels);
  const int64_t bytes = 288;
  if (dataType == DataType8u) return bytes + 256 * colours;
  if (dataType == DataType32f) return bytes + copies + (curve == Stepped ? 0 : cubic ? 24 : 8) * (levels - colours);
  return bytes + 2 * 65536 * colours + (curve == Stepped && layout.channels < 4 ? copies : 0);
}

StatusCode getSize(int interpolation, int dataType, int channels, RoiSizeL roi, const int32_t* levelCounts,
                   int* planSize) {
  const int curve = curveOf(interpolation);
  if (curve < 0) return ErrInterpolation;
  if (StatusCode error = firstError(pointers(levelCounts, planSize), size(roi))) return error;
  const Layout layout = layoutOf(channels);
  if (!layout.channels) return ErrChannel;
  for (int i = 0; i < layout.colours(); i++)
    if (levelCounts[i] < 2) return ErrLutLevels;
  if (StatusCode error = commonTypes(dataType)) return error;
  return report(planBytes(curve, dataType, layout, levelCounts), planSize);
}

// The cubic through four points, by their distances from the second one along both axes.
struct Polynomial {
  double cube, square, slope;

  Polynomial(double cube, double square, double slope) : cube(cube), square(square), slope(slope) {}
  static bool exists(const double (&t)[4]) {
    return t[0] != 0 && t[2] != 0 && t[3] != 0 && t[0] != t[2] && t[0] != t[3] && t[2] != t[3];
  }
  // Every step rounds as it stands here: results next to a half depend on it.
  Polynomial(const double (&t)[4], const double (&u)[4]) {
    const double t0 = t[0], t2 = t[2], t3 = t[3], u0 = u[0], u2 = u[2], u3 = u[3];
    const double s0 = t0 * t0, s2 = t2 * t2, s3 = t3 * t3, w0 = t0 * s0, w2 = t2 * s2, w3 = t3 * s3;
    const double e0 = std::fma(s2, t3, -(t2 * s3)), e2 = std::fma(-s0, t3, t0 * s3), e3 = std::fma(s0, t2, -(t0 * s2));
    const double f0 = std::fma(-w2, t3, t2 * w3), f2 = std::fma(w0, t3, -(t0 * w3)), f3 = std::fma(-w0, t2, t0 * w2);
    const double g0 = std::fma(s3, t2, -w3) * s2, g2 = -(std::fma(s3, t0, -w3) * s0);
    const double g3 = -(std::fma(s0, t2, -w0) * s2);
    const double r = 1 / std::fma(g3, t3, std::fma(g2, t2, t0 * g0));
    cube = std::fma(u3, e3, std::fma(u2, e2, u0 * e0)) * r;
    square = std::fma(u2, f2, std::fma(u3, f3, u0 * f0)) * r;
    slope = std::fma(r, std::fma(u0, g0, u3 * g3), u2 * r * g2);
  }
};

// The first of the four points whose cubic serves a segment.
int firstPoint(int segment, int levels) { return std::clamp(segment - 1, 0, levels - 4); }

// Results for all values of an integer type. Below the first level and from the last one on values stay as they are;
// where levels are out of order, later segments win. `zero` is the place for the value 0.
template <class T>
void fill(int curve, int levels, const int32_t* level, const int32_t* value, T* zero) {
  constexpr int64_t lo = lowest<T>, end = highest<T> + 1;
  const auto limited = [](double v) { return T(int32_t(std::clamp<double>(v, lowest<T>, highest<T>))); };
  const auto place = [=](int i) { return std::clamp<int64_t>(level[i], lo, end); };
  const auto keep = [=](int64_t from, int64_t to) {
    for (int64_t x = from; x < to; x++) zero[x] = T(x);
  };

  keep(lo, place(0));
  for (int i = 0; i + 1 < levels; i++) {
    const int64_t from = place(i), to = place(i + 1);
    if (from >= to) continue;
    if (curve == Stepped || to - from == 1) {
      std::fill(zero + from, zero + to, limited(value[i]));
      continue;
    }
    if (curve == Cubic) {
      const int32_t *l = level + firstPoint(i, levels), *v = value + firstPoint(i, levels);
      double t[4], u[4];
      for (int j = 0; j < 4; j++) t[j] = double(l[j]) - l[1], u[j] = double(v[j]) - v[1];
      if (Polynomial::exists(t)) {
        const Polynomial p(t, u);
        const double second = l[1], plusHalf = v[1] + 0.5;
        for (int64_t x = from; x < to; x++) {
          const double d = double(x) - second;
          zero[x] = limited(std::floor(std::fma(std::fma(std::fma(p.cube, d, p.square), d, p.slope), d, plusHalf)));
        }
        continue;
      }  // Equal levels make a curve jump. Beside the jump it is straight.
    }
    const double slope = (double(value[i + 1]) - value[i]) / (double(level[i + 1]) - level[i]);
    const double rest = std::fma(-slope, level[i], value[i] + 0.5);
    for (int64_t x = from; x < to; x++) zero[x] = limited(std::floor(std::fma(double(x), slope, rest)));
  }
  keep(place(levels - 1), end);
}

template <class T>
constexpr int64_t valuesOf = int64_t(1) << sizeof(T) * 8;

template <class T>
void build(LutPlan* plan, int curve, int colours, const int32_t* const values[], const int32_t* const levels[]) {
  for (int i = 0; i < colours; i++) {
    const int count = plan->last[i] + 1 - plan->first[i];
    fill(curve, count, levels[i], values[i], contentOf<T>(plan) + i * valuesOf<T> - lowest<T>);
  }
}

// The columns of a plan of reals. Those behind the values depend on the curve; reals of 64 bits take two.
enum Column { Level, Value, Slope, Cube = Slope, Square = Cube + 2, SlopeOfCubic = Square + 2 };

// The cube of a segment that has no cubic. No other segment has it.
constexpr double noCube = -0.0;

template <class T>
void build(LutPlan* plan, int curve, int colours, const float* const values[], const float* const levels[]) {
  float* const content = contentOf<float>(plan);
  const auto put = [&](int column, int place, auto x) {
    for (int i = 0; i < int(sizeof x / 4); i++)
      std::memcpy(content + (column + i) * int64_t(plan->levels) + place, reinterpret_cast<char*>(&x) + 4 * i, 4);
  };
  for (int i = 0; i < colours; i++) {
    const float *level = levels[i], *value = values[i];
    const int count = plan->last[i] + 1 - plan->first[i];
    for (int k = 0; k < count; k++) {
      const int place = plan->first[i] + k;
      put(Level, place, level[k]), put(Value, place, value[k]);
      if (curve == Stepped || k == count - 1) continue;
      const float slope = (value[k + 1] - value[k]) / (level[k + 1] - level[k]);
      if (curve == Straight) {
        put(Slope, place, slope);
        continue;
      }
      const int m = firstPoint(k, count);
      double t[4], u[4];
      for (int j = 0; j < 4; j++) t[j] = level[m + j] - level[m + 1], u[j] = value[m + j] - value[m + 1];
      const bool exists = Polynomial::exists(t);
      const Polynomial p = exists ? Polynomial(t, u) : Polynomial{noCube, 0, slope};
      put(Cube, place, exists ? p.cube + 0.0 : noCube), put(Square, place, p.square), put(SlopeOfCubic, place, p.slope);
    }
  }
}

// All is checked before anything is written: a plan that stands in the block survives an error.
template <class T, class V>
StatusCode init(int interpolation, int channels, RoiSizeL roi, const V* const values[], const V* const levels[],
                const int32_t* levelCounts, LutPlan* plan) {
  const int curve = curveOf(interpolation);
  if (curve < 0) return ErrInterpolation;
  if (StatusCode error = firstError(size(roi), pointers(values, levels, levelCounts, plan))) return error;
  const Layout layout = layoutOf(channels);
  if (!layout.channels) return ErrChannel;
  const int colours = layout.colours();
  // Some plans look at one channel after the other, others at all pointers first.
  const bool channelByChannel = sizeof(T) == 2 ? curve == Stepped : std::is_same_v<T, float> && curve != Cubic;
  if (!channelByChannel)
    if (StatusCode error = firstError(planes(values, colours), planes(levels, colours))) return error;
  for (int i = 0; i < colours; i++) {
    if (!values[i] || !levels[i]) return ErrNullPointer;
    if (levelCounts[i] < 2) return ErrLutLevels;
  }
  if (planBytes(curve, typeOf<T>, layout, levelCounts) > highest<int32_t>) return ErrSizeOverflow;

  *plan = {};
  plan->ordered = plan->cubic = true;
  for (int i = 0; i < colours; i++) {
    const int count = levelCounts[i];
    plan->first[i] = plan->levels, plan->levels += count, plan->last[i] = plan->levels - 1;
    plan->longest = std::max(plan->longest, count);
    plan->cubic &= count >= 4;
    for (int k = 1; k < count; k++) plan->ordered &= levels[i][k - 1] <= levels[i][k];
  }
  build<T>(plan, curve == Cubic && !plan->cubic ? Straight : curve, colours, values, levels);
  plan->tag = tagOf(curve, typeOf<T>, layout);
  return Ok;
}

using Places = Vec<int32_t, 16>;

// Evaluates curves of reals. Each lane has the first and the last level of its channel. Up to 16 or 32 levels are
// looked up in registers, more in memory.
template <int inRegisters>
struct Curves {
  const float* content;
  int64_t length;  // of a column
  int longest;

  Vec<float, 16> at(int column, Places place) const {
    const float* from = content + column * length;
    if constexpr (inRegisters > 0) return lookup(reinterpret_cast<const float(&)[inRegisters]>(*from), place);
    return gather(from, place);
  }
  // A column of doubles.
  Vec<double, 16> doublesAt(int column, Places place) const {
    return bits<double>(alternating(at(column, place), at(column + 1, place)));
  }

  // The last level that isn't above x, found by halving. It begins the segment of x, unless it is the channel's last.
  Places segment(Vec<float, 16> x, Places first, Places last) const {
    Places k = first;
    for (int n = longest, half; n > 1; n -= half) {
      half = n / 2;
      const Places next = __builtin_elementwise_min(k + half, last);
      k = x >= at(Level, next) ? next : k;
    }
    return k;
  }
  // Where levels are out of order, the first segment that holds x, or the last level.
  Places firstSegment(Vec<float, 16> x, Places first, Places last) const {
    Places k = last;
    for (int n = longest - 2; n >= 0; n--) {
      const Places next = __builtin_elementwise_min(first + n, last - 1);
      const auto here = (x >= at(Level, next)) & (x < at(Level, next + 1));
      k = here ? next : k;
    }
    return k;
  }

  Vec<float, 16> straight(Vec<float, 16> x, Places k) const {
    return fma(x - at(Level, k), at(Slope, k), at(Value, k));
  }
  // A cubic goes by the distance from the second of its four points.
  Vec<float, 16> cubic(Vec<float, 16> x, Places k, Places first, Places last) const {
    const auto low = bits<int32_t>(at(Cube, k)), high = bits<int32_t>(at(Cube + 1, k));
    const auto isStraight = (low | (high ^ lowest<int32_t>)) == 0;
    const Places second = isStraight ? k : k - (k == first) + (k == last - 1);
    const auto t = to<double>(x - at(Level, second));
    const auto sum = fma(fma(doublesAt(Cube, k), t, doublesAt(Square, k)), t, doublesAt(SlopeOfCubic, k));
    return to<float>(fma(sum, t, to<double>(at(Value, second))));
  }
};

template <int inRegisters>
void evaluate(const LutPlan* plan, int curve, Layout layout, RoiSizeL roi, Image<float> dst, Image<const float> src) {
  const Constant<int32_t> firsts(layout, plan->first), lasts(layout, plan->last);
  Curves<inRegisters> curves{contentOf<float>(plan), plan->levels, plan->longest};
  alignas(64) float columns[8 * inRegisters + 1];
  if constexpr (inRegisters > 0) {
    const int count = curve == Stepped ? Slope : curve == Straight ? Slope + 1 : 8;
    for (int i = 0; i < count; i++)
      std::copy_n(curves.content + i * curves.length, curves.length, columns + i * inRegisters);
    curves.content = columns, curves.length = inRegisters;
  }
  const bool ordered = plan->ordered;
  const auto run = [&](auto result) {
    mapImage<16>(
        [=](Vec<float, 16> x, Places first, Places last) {
          const Places k = ordered ? curves.segment(x, first, last) : curves.firstSegment(x, first, last);
          const auto inside = (x >= curves.at(Level, k)) & (k != last);
          return inside ? result(x, k, first, last) : x;
        },
        layout, roi, dst, src, firsts, lasts);
  };
  if (curve == Stepped) return run([=](auto, Places k, Places, Places) { return curves.at(Value, k); });
  if (curve == Straight) return run([=](auto x, Places k, Places, Places) { return curves.straight(x, k); });
  run([=](auto x, Places k, Places first, Places last) { return curves.cubic(x, k, first, last); });
}

template <class T>
StatusCode lut(Layout layout, const T* src, int64_t srcStep, T* dst, int64_t dstStep, RoiSizeL roi,
               const LutPlan* plan) {
  if (StatusCode error = firstError(pointers(src, dst, plan), steps(srcStep, dstStep), size(roi))) return error;
  int curve = Stepped;
  while (plan->tag != tagOf(curve, typeOf<T>, layout))
    if (curve++ == Cubic) return ErrBadArg;
  const Image from{src, srcStep};
  const Image to{dst, dstStep};
  if constexpr (std::is_same_v<T, float>) {
    if (curve == Cubic && !plan->cubic) curve = Straight;
    const auto run = plan->levels <= 16 ? evaluate<16> : plan->levels <= 32 ? evaluate<32> : evaluate<0>;
    run(plan, curve, layout, roi, to, from);
  } else {
    const T* entry[4];
    for (int i = 0; i < 4; i++) entry[i] = contentOf<T>(plan) + i * valuesOf<T> - lowest<T>;
    if constexpr (sizeof(T) == 1)
      lookUp(entry, layout, roi, to, from);
    else
      lookUpSingly(entry, T(-1), layout, roi, to, from);
  }
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiLUT_GetSize(int interpolation, int dataType, int channels, RoiSize roi, const int32_t* nLevels,
                           int* planSize) {
  return getSize(interpolation, dataType, channels, wide(roi), nLevels, planSize);
}

#define EXPORT_LUT_OF(L, type, T)                                                                    \
  StatusCode olmiLUT_##type##_##L##R(const T* src, int srcStep, T* dst, int dstStep, RoiSize roi,    \
                                     const LutPlan* plan) {                                          \
    return lut(L, src, srcStep, dst, dstStep, wide(roi), plan);                                      \
  }                                                                                                  \
  StatusCode olmiLUT_##type##_##L##IR(T* srcDst, int srcDstStep, RoiSize roi, const LutPlan* plan) { \
    return lut<T>(L, srcDst, srcDstStep, srcDst, srcDstStep, wide(roi), plan);                       \
  }
#define EXPORT_LUT(type, T, Level)                                                                          \
  StatusCode olmiLUT_Init_##type(int interpolation, int channels, RoiSize roi, const Level* const values[], \
                                 const Level* const levels[], const int32_t nLevels[], LutPlan* plan) {     \
    return init<T>(interpolation, channels, wide(roi), values, levels, nLevels, plan);                      \
  }                                                                                                         \
  EXPORT_LAYOUTS(EXPORT_LUT_OF, type, T)

EXPORT_LUT(8u, uint8_t, int32_t)
EXPORT_LUT(16u, uint16_t, int32_t)
EXPORT_LUT(16s, int16_t, int32_t)
EXPORT_LUT(32f, float, float)

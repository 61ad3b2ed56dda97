// Tone curves given by levels and values, made into plans.
#include "lookup/lut_plan.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/control.h"

namespace olmi {
namespace {

// An unknown interpolation gives -1, which no curve has, so callers test for a negative result
// before they use it.
int curveOf(int interpolation) {
  return interpolation == InterNearest  ? Stepped
         : interpolation == InterLinear ? Straight
         : interpolation == InterCubic  ? Cubic
                                        : -1;
}

// An unknown number of channels gives a layout with zero channels. Callers must test for that
// before they ask for its colours.
Layout layoutOf(int channels) {
  return channels == ChannelC1    ? C1
         : channels == ChannelC3  ? C3
         : channels == ChannelC4  ? C4
         : channels == ChannelAC4 ? AC4
                                  : Layout{0};
}

// Must give room for what the builders write, since init has no other check of the block. For
// example, bytes in three colours take 288 + 3 * 256 = 1056, whatever the levels are.
int64_t planBytes(int curve, int dataType, Layout layout, const int32_t* levelCounts) {
  const int colours = layout.colours();
  int64_t levels = 0;
  bool cubic = curve == Cubic;
  // A cubic needs four levels in every channel. One shorter channel makes the whole plan straight,
  // here as in init, so the space is counted for straight segments.
  for (int i = 0; i < colours; i++) levels += levelCounts[i], cubic &= levelCounts[i] >= 4;
  const int64_t copies = colours == 1 && curve == Stepped ? 8 * levels : roundUp(8 * levels);
  const int64_t bytes = 288;
  if (dataType == DataType8u) return bytes + 256 * colours;
  // Each channel has one segment less than it has levels, hence levels - colours. A cubic segment
  // holds three doubles, which are 24 bytes.
  if (dataType == DataType32f) return bytes + copies + (curve == Stepped ? 0 : cubic ? 24 : 8) * (levels - colours);
  return bytes + 2 * 65536 * colours + (curve == Stepped && layout.channels < 4 ? copies : 0);
}

StatusCode getSize(int interpolation, int dataType, int channels, RoiSizeL roi, const int32_t* levelCounts,
                   int* planSize) {
  const int curve = curveOf(interpolation);
  if (curve < 0) return ErrInterpolation;
  // The order of these checks decides which error a caller sees when several arguments are wrong.
  // The counts are read only after their pointer has passed.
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
  // Two points at the same level would make the determinant below zero. The second point is the
  // origin, so t[1] isn't looked at, but the others must differ from 0 as well as from each other.
  static bool exists(const double (&t)[4]) {
    return t[0] != 0 && t[2] != 0 && t[3] != 0 && t[0] != t[2] && t[0] != t[3] && t[2] != t[3];
  }
  // Every step rounds as it stands here: results next to a half depend on it.
  Polynomial(const double (&t)[4], const double (&u)[4]) {
    // As the curve goes through the origin, it has no constant term, and three equations for the
    // other points remain. They are solved by Cramer's rule: e, f and g are the cofactors for
    // cube, square and slope, and r is one over the determinant.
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
  // The range is half open, and its end doesn't fit T: for bytes it is 256. Hence the 64-bit
  // places, and levels beyond the type are pulled to its edges, 300 to 256 and -5 to 0.
  constexpr int64_t lo = lowest<T>, end = highest<T> + 1;
  const auto limited = [](double v) { return T(int32_t(std::clamp<double>(v, lowest<T>, highest<T>))); };
  const auto place = [=](int i) { return std::clamp<int64_t>(level[i], lo, end); };
  const auto keep = [=](int64_t from, int64_t to) {
    for (int64_t x = from; x < to; x++) zero[x] = T(x);
  };

  keep(lo, place(0));
  // Each segment begins where the one before it ended, so together with both calls of keep every
  // value gets a result, even if levels fall. Levels 0, 100, 50, 200 write 0 to 99, skip the
  // falling pair, then write 50 to 199 over the first results.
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
      // The conversion to double comes before the subtraction, because the difference of two
      // 32-bit levels or values can overflow an integer.
      for (int j = 0; j < 4; j++) t[j] = double(l[j]) - l[1], u[j] = double(v[j]) - v[1];
      if (Polynomial::exists(t)) {
        const Polynomial p(t, u);
        // The half for rounding is part of the constant term, so the last fma adds it without a
        // rounding of its own. With floor, halves go up: 2.5 becomes 3 and -2.5 becomes -2.
        const double second = l[1], plusHalf = v[1] + 0.5;
        for (int64_t x = from; x < to; x++) {
          const double d = double(x) - second;
          zero[x] = limited(std::floor(std::fma(std::fma(std::fma(p.cube, d, p.square), d, p.slope), d, plusHalf)));
        }
        continue;
      }  // Equal levels make a curve jump. Beside the jump it is straight.
    }
    // Uses the levels as given, not their clamped places, so a line that starts outside the type
    // keeps its course inside. The divisor is positive, since from < to. Levels 0, 10 with values
    // 0, 5 give slope 0.5, and x = 3 gives floor(1.5 + 0.5) = 2.
    const double slope = (double(value[i + 1]) - value[i]) / (double(level[i + 1]) - level[i]);
    const double rest = std::fma(-slope, level[i], value[i] + 0.5);
    for (int64_t x = from; x < to; x++) zero[x] = limited(std::floor(std::fma(double(x), slope, rest)));
  }
  // The last level itself is kept too, so its value only shapes the segments before it, and has no
  // effect on a stepped curve.
  keep(place(levels - 1), end);
}

template <class T>
void build(LutPlan* plan, int curve, int colours, const int32_t* const values[], const int32_t* const levels[]) {
  for (int i = 0; i < colours; i++) {
    const int count = plan->last[i] + 1 - plan->first[i];
    // The pointer is moved on to where the value 0 belongs, so that fill can use negative values
    // as indices. For int16_t that is 32768 entries into the channel's table.
    fill(curve, count, levels[i], values[i], contentOf<T>(plan) + i * valuesOf<T> - lowest<T>);
  }
}

template <class T>
void build(LutPlan* plan, int curve, int colours, const float* const values[], const float* const levels[]) {
  const ControlScope noTraps(maskAll);  // between equal levels there is no slope
  float* const content = contentOf<float>(plan);
  // Splits a float or double into 32-bit words and puts them into neighbouring columns, each
  // plan->levels long. With 5 levels in all, the Square of place 2 goes to words 4 * 5 + 2 = 22
  // and 27.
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
      // The last level of a channel starts no segment, so its entries in the columns behind Value
      // stay unwritten. Readers must not use them.
      if (curve == Stepped || k == count - 1) continue;
      const float slope = (value[k + 1] - value[k]) / (level[k + 1] - level[k]);
      if (curve == Straight) {
        put(Slope, place, slope);
        continue;
      }
      const int m = firstPoint(k, count);
      double t[4], u[4];
      // Here the differences are taken in float and widened afterwards, unlike those for integer
      // types.
      for (int j = 0; j < 4; j++) t[j] = level[m + j] - level[m + 1], u[j] = value[m + j] - value[m + 1];
      const bool exists = Polynomial::exists(t);
      const Polynomial p = exists ? Polynomial(t, u) : Polynomial{noCube, 0, slope};
      // Adding 0.0 turns a cube of -0.0 into +0.0, so a real cubic can't be mistaken for noCube.
      // The two compare as equal, so only the sign bit tells them apart.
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
  // This changes only which error wins. If the first channel has one level and the second has a
  // null pointer, looking channel by channel reports the levels, otherwise the pointer.
  if (!channelByChannel)
    if (StatusCode error = firstError(planes(values, colours), planes(levels, colours))) return error;
  for (int i = 0; i < colours; i++) {
    if (!values[i] || !levels[i]) return ErrNullPointer;
    if (levelCounts[i] < 2) return ErrLutLevels;
  }
  if (planBytes(curve, typeOf<T>, layout, levelCounts) > highest<int32_t>) return ErrSizeOverflow;

  *plan = {};
  // Content and the total of levels must be set before build runs: it finds its place by the one
  // and, for reals, the length of the columns by the other.
  plan->content = cacheLine(plan + 1);
  plan->ordered = plan->cubic = true;
  for (int i = 0; i < colours; i++) {
    const int count = levelCounts[i];
    // The order within this line matters, as plan->levels is the running total. Counts 3 and 5
    // give first 0 and 3, last 2 and 7, and 8 levels in all.
    plan->first[i] = plan->levels, plan->levels += count, plan->last[i] = plan->levels - 1;
    plan->longest = std::max(plan->longest, count);
    plan->cubic &= count >= 4;
    // A comparison with NaN is false, so a NaN among the levels also makes the plan count as not
    // ordered.
    for (int k = 1; k < count; k++) plan->ordered &= levels[i][k - 1] <= levels[i][k];
  }
  build<T>(plan, curve == Cubic && !plan->cubic ? Straight : curve, colours, values, levels);
  // The tag names the curve that was asked for, even if straight segments were built in place of
  // cubic ones. Only plan->cubic tells the two apart.
  plan->tag = tagOf(curve, typeOf<T>, layout);
  return Ok;
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiLUT_GetSize(int interpolation, int dataType, int channels, RoiSize roi, const int32_t* nLevels,
                           int* planSize) {
  return getSize(interpolation, dataType, channels, wide(roi), nLevels, planSize);
}

#define EXPORT_LUT_INIT(type, T, Level)                                                                     \
  StatusCode olmiLUT_Init_##type(int interpolation, int channels, RoiSize roi, const Level* const values[], \
                                 const Level* const levels[], const int32_t nLevels[], LutPlan* plan) {     \
    return init<T>(interpolation, channels, wide(roi), values, levels, nLevels, plan);                      \
  }

// Levels and values of the integer forms are 32-bit, so they can lie outside the pixel type. fill
// limits both.
EXPORT_LUT_INIT(8u, uint8_t, int32_t)
EXPORT_LUT_INIT(16u, uint16_t, int32_t)
EXPORT_LUT_INIT(16s, int16_t, int32_t)
EXPORT_LUT_INIT(32f, float, float)

/*
 * Times table lookups on full-HD pictures. LUT sizes a plan, fills it from level and value tables
 * and only then times the lookup, so the preparation stays out of its figure; LUTInit times that
 * preparation alone. LUTPalette needs no plan and passes its table with each call. Both lookups
 * are set beside a copy, while LUTInit has no such yardstick.
 */
#include <olmi/lookup.h>

#include "bench/support.h"

namespace olmi::bench {

template <class T, class Level>
void LUT(benchmark::State& state, int interpolation, int dataType, int channels, int levels,
         StatusCode (*init)(int, int, RoiSize, const Level* const*, const Level* const*, const int32_t*, LutPlan*),
         StatusCode (*lut)(const T*, int, T*, int, RoiSize, const LutPlan*)) {
  std::vector<Level> level(levels), value(levels);
  // With 8 levels the spacing is 256 / 8 = 32, so level runs 0, 32, ... 224 and value runs 0, 1,
  // 4, ... 49. The % 200 keeps the values of longer tables within a byte: 15 * 15 = 225 becomes
  // 25.
  for (int i = 0; i < levels; i++) level[i] = Level(256 / levels * i), value[i] = Level(i * i % 200);
  // init takes one pointer per channel and channels goes up to 4, so all four point to the same
  // tables.
  const Level *l[] = {level.data(), level.data(), level.data(), level.data()},
              *v[] = {value.data(), value.data(), value.data(), value.data()};
  const int32_t counts[] = {levels, levels, levels, levels};
  int size;
  olmiLUT_GetSize(interpolation, dataType, channels, fullHd, counts, &size);
  std::vector<char> memory(size);
  auto* plan = reinterpret_cast<LutPlan*>(memory.data());
  // Values go in before levels; both have the same type, so the compiler wouldn't notice a swap.
  init(interpolation, channels, fullHd, v, l, counts, plan);
  Picture<T> src(fullHd, channels), dst(fullHd, channels);
  againstCopy(state, 2.0 * src.step * fullHd.height, [&] { return lut(src, src.step, dst, dst.step, fullHd, plan); });
}

BENCHMARK_CAPTURE(LUT, 8u_C1, InterCubic, DataType8u, 1, 8, olmiLUT_Init_8u, olmiLUT_8u_C1R);
BENCHMARK_CAPTURE(LUT, 8u_C3, InterCubic, DataType8u, 3, 8, olmiLUT_Init_8u, olmiLUT_8u_C3R);
BENCHMARK_CAPTURE(LUT, 8u_C4, InterCubic, DataType8u, 4, 8, olmiLUT_Init_8u, olmiLUT_8u_C4R);
BENCHMARK_CAPTURE(LUT, 16u_C1, InterCubic, DataType16u, 1, 8, olmiLUT_Init_16u, olmiLUT_16u_C1R);
BENCHMARK_CAPTURE(LUT, 16u_C3, InterCubic, DataType16u, 3, 8, olmiLUT_Init_16u, olmiLUT_16u_C3R);
BENCHMARK_CAPTURE(LUT, 32f_C1_Linear, InterLinear, DataType32f, 1, 8, olmiLUT_Init_32f, olmiLUT_32f_C1R);
BENCHMARK_CAPTURE(LUT, 32f_C1_Cubic, InterCubic, DataType32f, 1, 8, olmiLUT_Init_32f, olmiLUT_32f_C1R);
BENCHMARK_CAPTURE(LUT, 32f_C1_Cubic_64, InterCubic, DataType32f, 1, 64, olmiLUT_Init_32f, olmiLUT_32f_C1R);

void LUTInit(benchmark::State& state) {
  const int32_t level[] = {0, 9000, 50000, 65536}, value[] = {0, 20000, 40000, 65535}, count = 4;
  const int32_t *l = level, *v = value;
  int size;
  olmiLUT_GetSize(InterCubic, DataType16u, 1, fullHd, &count, &size);
  std::vector<char> memory(size);
  for (auto _ : state)
    check(state, olmiLUT_Init_16u(InterCubic, 1, fullHd, &v, &l, &count, reinterpret_cast<LutPlan*>(memory.data())));
}
BENCHMARK(LUTInit);

void LUTPalette(benchmark::State& state) {
  Picture<uint8_t> src(fullHd, 1), dst(fullHd, 1), palette({256, 1}, 1);
  againstCopy(state, 2.0 * src.step * fullHd.height,
              [&] { return olmiLUTPalette_8u_C1R(src, src.step, dst, dst.step, fullHd, palette, 8); });
}
BENCHMARK(LUTPalette);

}  // namespace olmi::bench

// Frames with a plane of luma and one of interleaved chroma, half as wide and half as high.
#include "video/frame.h"

namespace olmi {
namespace {

using Plan = ResizeYuv420Plan;

// Averaging of areas can only shrink or keep a size, in each direction by itself.
StatusCode noSmaller(RoiSizeL src, RoiSizeL dst) {
  return src.width < dst.width || src.height < dst.height ? ErrSize : Ok;
}

StatusCode getSize(RoiSizeL srcSize, RoiSizeL dstSize, int interpolation, bool antialiasing, int* planSize,
                   int* initBufferSize) {
  if (StatusCode status =
          firstError(pointers(planSize, initBufferSize), frames<Plan>(srcSize, dstSize), interpolations(interpolation)))
    return status;
  const RoiSizeL src = whole<Plan>(srcSize), dst = whole<Plan>(dstSize);
  // Four bytes for each destination column and row, their counts rounded up to multiples of 32.
  const int64_t positions = 4 * (roundUp(dst.width, 32) + roundUp(dst.height, 32));
  int64_t plan = 64 + positions, initBuffer = 64;
  if (interpolation == InterLanczos) {
    // The number of lobes is not known yet, so the smaller minimum of 8 applies. The Init function
    // asks for 12 with 3 lobes and may refuse a size that passes here.
    if (StatusCode error = firstError(antialiasing ? ErrNotSupported : Ok, atLeast(srcSize, 8))) return error;
    // Room for 6 weights a position, which also holds the 4 of 2 lobes. A width of 100 gives 768
    // floats where 600 are needed.
    plan += 4 * (roundDown(6 * dst.width + 193, 32) + roundDown(6 * dst.height + 193, 32));
    initBuffer += positions;
  } else {
    // What is neither Lanczos nor super sampling ends here.
    if (StatusCode error = firstError(interpolation == InterSuper ? Ok : ErrNotSupported, noSmaller(srcSize, dstSize)))
      return error;
    const int64_t x = coverage(src.width, dst.width), y = coverage(src.height, dst.height);
    plan += 4 * (x + roundUp(x, 32) + y + roundUp(y, 32));
  }
  // An overflow comes before the warnings. With a mere warning the sizes have been written and can
  // be used. Antialiasing, an error for Lanczos, is just a warning here.
  return firstError(reportSizes(plan, initBuffer, planSize, initBufferSize), evenFrames<Plan>(srcSize, dstSize),
                    antialiasing ? WarnNoAntialiasing : Ok);
}

int64_t bufferBytes(const Plan& plan, RoiSizeL tile) {
  // A tile that goes past the destination takes no more than the destination does.
  const int64_t w = std::min(roundDown(tile.width, 2), plan.x.dstLength),
                h = std::min(roundDown(tile.height, 2), plan.y.dstLength);
  const int64_t bytes = 64 + 4 * (roundUp(w, 32) + roundUp(h, 32));
  if (plan.interpolation == InterLanczos)
    return bytes + (plan.y.taps == 4 ? roundDown(16 * w + 508, 128) : 4 * roundDown(6 * w + 191, 32));
  const int64_t rest = w % plan.x.dstReduced, periods = w / plan.x.dstReduced;
  // Source columns under the tile, with up to two extra periods for a remainder. If 5 columns
  // become 4, a tile of 10 has 2 periods and a rest of 2, thus 5 * (2 + 2) = 20 columns, unless
  // the source is shorter.
  const int64_t columns = std::min(plan.x.srcReduced * (periods + std::min<int64_t>(rest, 2)), plan.x.srcLength);
  return bytes + 8 * plan.y.dstReduced * (1 + roundUp(columns, 32));
}

// Both planes of a tile, at the first pixel.
struct Frame {
  Image<const uint8_t> srcLuma, srcChroma;
  Image<uint8_t> dstLuma, dstChroma;
};

// run(ResizeCall) works on one plane after the other.
template <class Run>
StatusCode resize(const Frame& frame, PixelPointL at, RoiSizeL size, uint32_t border, const Plan* block,
                  uint8_t* buffer, int interpolation, const Run& run) {
  // Also refuses a plan made for the other interpolation, before its tables are used.
  if (StatusCode status = checkTile(block, interpolation, at, size, border, frame.srcLuma.first, frame.srcChroma.first,
                                    frame.dstLuma.first, frame.dstChroma.first, buffer))
    return status;
  const Plan& plan = planIn(block);
  // The tile is cut at the destination's end first, then to whole pairs of columns and rows.
  const RoiSizeL tile =
      whole<Plan>({std::min(size.width, plan.x.dstLength - at.x), std::min(size.height, plan.y.dstLength - at.y)});
  // The caller's luma stands at the first pixel whose chroma the tile needs, which may be one too early.
  const Image<const uint8_t> luma{
      frame.srcLuma.row(plan.srcOffset(plan.y, at.y) % 2) + plan.srcOffset(plan.x, at.x) % 2, frame.srcLuma.step};
  // The part is both the divisor of the luma's measures and the number of channels. A tile of 100
  // x 60 at (20, 10) becomes one of 50 x 30 at (10, 5) with 2 channels. The offset was checked to
  // be even, so nothing is lost.
  const auto plane = [&](Image<const uint8_t> src, Image<uint8_t> dst, int part) {
    const PixelPointL offset{at.x / part, at.y / part};
    const RoiSizeL whole{tile.width / part, tile.height / part};
    run(ResizeCall<uint8_t>{src, dst, part, offset, whole, border, blockOf(block), buffer, Plan::ownTag});
  };
  // Both planes use the same buffer, so they must not run at the same time.
  plane(luma, frame.dstLuma, 1);
  plane(frame.srcChroma, frame.dstChroma, 2);
  // Gets the size as the caller gave it, not the cut one, so that a warning about clipping can
  // still arise.
  return clips(block, size);
}

void interpolatePlane(const ResizeCall<uint8_t>& c) {
  // These are copies, so the lengths can be changed while the plan stays as it is for other tiles.
  auto x = c.plan().x.as<float>(), y = c.plan().y.as<float>();
  // The plan has luma lengths. Chroma has 2 channels and half the length, so 1920 becomes 960;
  // luma divides by 1. Positions and weights serve both planes unchanged.
  x.srcLength /= c.channels, y.srcLength /= c.channels;
  resample(c.source(), c.dst, c.channels, c.tile(), x, y, c.inMemory(), c.buffer);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiResizeYUV420GetSize(RoiSize srcSize, RoiSize dstSize, int interpolation, int antialiasing, int* planSize,
                                   int* initBufferSize) {
  return getSize(wide(srcSize), wide(dstSize), interpolation, antialiasing != 0, planSize, initBufferSize);
}

StatusCode olmiResizeYUV420LanczosInit(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizeYuv420Plan* plan,
                                       uint8_t* initBuffer) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  // More lobes need a larger source: at least 8 pixels for 2 lobes, 12 for 3.
  if (StatusCode status =
          firstError(pointers(plan, initBuffer), frames<Plan>(src, dst),
                     numLobes == 2 || numLobes == 3 ? Ok : ErrNotSupported, atLeast(src, numLobes == 2 ? 8 : 12)))
    return status;
  // The plan is made for even sizes, so an odd last column or row has no part in the scale.
  initLanczos(whole<Plan>(src), whole<Plan>(dst), numLobes, blockOf(plan), Plan::ownTag);
  // A warning about odd sizes comes after the plan is complete; it can be used.
  return evenFrames<Plan>(src, dst);
}

StatusCode olmiResizeYUV420SuperInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv420Plan* plan) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  // The same limits as in getSize(), checked again since the sizes are passed anew.
  if (StatusCode status = firstError(pointers(plan), frames<Plan>(src, dst), noSmaller(src, dst))) return status;
  initSuper(whole<Plan>(src), whole<Plan>(dst), blockOf(plan), Plan::ownTag);
  return evenFrames<Plan>(src, dst);
}

StatusCode olmiResizeYUV420GetBufferSize(const ResizeYuv420Plan* plan, RoiSize dstSize, int* bufferSize) {
  // The shared function checks the plan and the tile before it calls bufferBytes().
  return frameBufferSize(plan, dstSize, bufferSize, bufferBytes);
}
EXPORT_FRAME_QUERIES(YUV420, ResizeYuv420Plan)

StatusCode olmiResizeYUV420Lanczos_8u_P2R(const uint8_t* srcY, int srcYStep, const uint8_t* srcUV, int srcUVStep,
                                          uint8_t* dstY, int dstYStep, uint8_t* dstUV, int dstUVStep,
                                          PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t*,
                                          const ResizeYuv420Plan* plan, uint8_t* buffer) {
  // The offset must be even in both directions, because two columns and two rows share their
  // chroma.
  return resize({{srcY, srcYStep}, {srcUV, srcUVStep}, {dstY, dstYStep}, {dstUV, dstUVStep}}, wide(dstOffset),
                wide(dstSize), border, plan, buffer, InterLanczos, interpolatePlane);
}

StatusCode olmiResizeYUV420Super_8u_P2R(const uint8_t* srcY, int srcYStep, const uint8_t* srcUV, int srcUVStep,
                                        uint8_t* dstY, int dstYStep, uint8_t* dstUV, int dstUVStep,
                                        PixelPoint dstOffset, RoiSize dstSize, const ResizeYuv420Plan* plan,
                                        uint8_t* buffer) {
  // The caller has no say in the border here; replication is passed as a value that the common
  // check accepts.
  return resize({{srcY, srcYStep}, {srcUV, srcUVStep}, {dstY, dstYStep}, {dstUV, dstUVStep}}, wide(dstOffset),
                wide(dstSize), BorderReplicate, plan, buffer, InterSuper, averageAreas);
}

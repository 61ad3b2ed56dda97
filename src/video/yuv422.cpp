// Frames whose rows are Y U Y V: two pixels share their chroma.
#include "video/frame.h"
#include "video/frame422.h"

namespace olmi {
namespace {

using Plan = ResizeYuv422Plan;

// Nearest passes with antialiasing on, though with WarnNoAntialiasing if nothing earlier in the
// list reports; linear with it is ErrNotSupported.
StatusCode getSize(RoiSizeL src, RoiSizeL dst, int interpolation, bool antialiasing, int* planSize,
                   int* initBufferSize) {
  if (StatusCode status =
          firstError(pointers(planSize, initBufferSize), frames<Plan>(src, dst), interpolations(interpolation)))
    return status;
  const bool linear = interpolation == InterLinear, nearest = interpolation == InterNearest;
  if ((!linear || antialiasing) && !nearest) return ErrNotSupported;
  // Four columns are two pairs, so two samples of each chroma to interpolate between.
  if (linear && (src.width < 4 || src.height < 2)) return ErrSize;
  // For 100 x 50 pixels this is 4 * (64 + 128 + 64) = 1024 bytes. Linear takes it twice, 2304
  // bytes with the 256 fixed ones, and nearest once, 1280.
  const int64_t table = 4 * (roundUp(dst.height, 32) + roundUp(dst.width, 32) + roundUp(dst.width, 32) / 2);
  return firstError(reportSizes(192 + 64 + (linear ? 2 : 1) * table, 64, planSize, initBufferSize),
                    evenFrames<Plan>(src, dst), antialiasing ? WarnNoAntialiasing : Ok);
}

// A nearest tile of 100 x 50 takes 64 + 4 * (128 + 64 + 64) = 1088 bytes. Linear adds 4 * (2 * 160
// + 256) = 2304 for its rows.
int64_t bufferBytes(const Plan& plan, RoiSizeL tile) {
  const int64_t w = tile.width, pairs = w / 2;
  const int64_t bytes = 64 + 4 * (roundUp(w, 32) + roundUp(tile.height, 32) + roundUp(pairs, 32));
  return bytes +
         (plan.interpolation == InterLinear ? 4 * (2 * roundUp(2 * pairs + 32, 32) + roundUp(2 * w + 32, 32)) : 0);
}

// A tile, from the first pixel on.
struct Frame {
  Image<const uint8_t> src;
  Image<uint8_t> dst;
  PixelPointL at;
  // As the caller asked for it; tile() cuts it to the part that is worked on.
  RoiSizeL size;
  uint32_t border;
  const Plan* block;
  uint8_t* buffer;

  // Cut at the destination's end, then to whole pairs: 10 columns from 96 on, in a destination of
  // 101, become 5 and then 4. A single column becomes none.
  Tile tile() const {
    const Plan& p = planIn(block);
    return {at.x, at.y, roundDown(std::min(size.width, p.x.dstLength - at.x), 2),
            std::min(size.height, p.y.dstLength - at.y)};
  }
  // Pixel (0, 0) of the whole source.
  Image<const uint8_t> source() const {
    // The caller's pointer is at the source offset of the tile, with the column rounded down to
    // even, and this goes back from there. A column offset of 7 counts as 6, or 12 bytes; an odd
    // one would swap U and V.
    const Plan& p = planIn(block);
    return {src.row(-p.srcOffset(p.y, at.y)) - 2 * roundDown(p.srcOffset(p.x, at.x), 2), src.step};
  }
};

// run(plan, frame) does the work where there is a whole pair of pixels.
template <class Run>
StatusCode resize(const Frame& f, int interpolation, const Run& run) {
  // This has to come first, since tile() and planIn() below read the plan.
  if (StatusCode status = checkTile(f.block, interpolation, f.at, f.size, f.border, f.src.first, f.dst.first, f.buffer))
    return status;
  if (f.tile().width > 0) run(planIn(f.block), f);
  return clips(f.block, f.size);
}

void interpolateTile(const Plan& plan, const Frame& f) {
  const auto x = plan.x.as<float>(), y = plan.y.as<float>();
  Span columns{0, x.srcLength}, rows{0, y.srcLength};
  // One pair and one row more on each side: a source of 640 x 480 gets columns -2 to 642 and rows
  // -1 to 481, ends excluded.
  if (f.border == BorderInMem) columns = {-2, x.srcLength + 2}, rows = {-1, y.srcLength + 1};
  resample422<RoundAsSet>({f.source(), f.dst, f.tile(), x, y, columns, rows, {}, {}}, f.buffer);
}

// Bytes are moved as they are, so the rows need only their places, plan.y.first, and no weights.
void moveTile(const Plan& plan, const Frame& f) {
  move422(f.source(), f.dst, f.tile(), plan.x.as<Unweighted>(), plan.y.first, {0, plan.x.srcLength}, f.buffer);
}

}  // namespace
}  // namespace olmi

using namespace olmi;

StatusCode olmiResizeYUV422GetSize(RoiSize srcSize, RoiSize dstSize, int interpolation, int antialiasing, int* planSize,
                                   int* initBufferSize) {
  return getSize(wide(srcSize), wide(dstSize), interpolation, antialiasing != 0, planSize, initBufferSize);
}

StatusCode olmiResizeYUV422LinearInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv422Plan* plan) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  if (StatusCode status = firstError(pointers(plan), frames<Plan>(src, dst))) return status;
  if (src.width < 4 || src.height < 2) return ErrSize;
  // Each position keeps one float, its fraction. interpolateTile reads the tables back as float,
  // so the two types must stay the same.
  fill<float>(layOut<float>(blockOf(plan), Plan::ownTag, InterLinear, src, dst, 2, 2),
              [](double fraction, float* w) { *w = float(fraction); });
  return evenFrames<Plan>(src, dst);
}

// Unlike linear, this sets no least source size of its own, as one sample is enough for a pixel.
StatusCode olmiResizeYUV422NearestInit(RoiSize srcSize, RoiSize dstSize, ResizeYuv422Plan* plan) {
  const RoiSizeL src = wide(srcSize), dst = wide(dstSize);
  if (StatusCode status = firstError(pointers(plan), frames<Plan>(src, dst))) return status;
  initNearest(src, dst, blockOf(plan), Plan::ownTag);
  return evenFrames<Plan>(src, dst);
}

StatusCode olmiResizeYUV422GetBufSize(const ResizeYuv422Plan* plan, RoiSize dstSize, int* bufferSize) {
  return frameBufferSize(plan, dstSize, bufferSize, bufferBytes);
}
EXPORT_FRAME_QUERIES(YUV422, ResizeYuv422Plan)

StatusCode olmiResizeYUV422Linear_8u_C2R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep,
                                         PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t*,
                                         const ResizeYuv422Plan* plan, uint8_t* buffer) {
  return resize({{src, srcStep}, {dst, dstStep}, wide(dstOffset), wide(dstSize), border, plan, buffer}, InterLinear,
                interpolateTile);
}

StatusCode olmiResizeYUV422Nearest_8u_C2R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep,
                                          PixelPoint dstOffset, RoiSize dstSize, const ResizeYuv422Plan* plan,
                                          uint8_t* buffer) {
  // Nearest has no border argument. BorderReplicate is there for checkTile; moveTile doesn't look
  // at it.
  return resize({{src, srcStep}, {dst, dstStep}, wide(dstOffset), wide(dstSize), BorderReplicate, plan, buffer},
                InterNearest, moveTile);
}

// Convolution and correlation of large images, tile by tile, by way of their spectra.
#pragma once

#include <olmi/fourier.h>
#include <olmi/frequency.h>

#include <algorithm>

#include "core/image.h"
#include "core/parts.h"
#include "fourier/fft.h"

namespace olmi {

// Convolutions need any spectra, not the packed ones. Those of one channel are faster as they come from the transform.
enum Spectra { AnySpectra, PackedSpectra };

// Real images of 2^orderX x 2^orderY pixels of one or three channels, without gaps between their rows, that turn into
// their spectra and back.
class TileTransform {
 public:
  TileTransform(int channels, int orderX, int orderY, Spectra spectra = AnySpectra)
      : channels_(channels),
        x_(orderX),
        y_(orderY),
        isHalved_(spectra == AnySpectra && channels == 1 && orderX >= 6),
        size_{int64_t(1) << orderX, int64_t(1) << orderY},
        error_(olmiFFTGetSize_R_32f(orderX, orderY, FftDivInvByN, 0, &plan_, &init_, &work_)) {}

  StatusCode error() const { return error_; }
  RoiSizeL size() const { return size_; }
  int64_t floats() const { return channels_ * size_.width * size_.height; }
  int64_t step() const { return channels_ * size_.width * int64_t(sizeof(float)); }

  // The sizes of the plan, of the memory that init() needs beside it, and of the transforms' `work`.
  int64_t planBytes() const { return roundUp(plan_); }
  int64_t initBytes() const { return roundUp(init_); }
  int64_t workBytes() const { return roundUp(work_); }

  StatusCode init(uint8_t* plan, uint8_t* scratch) const {
    return olmiFFTInit_R_32f(x_, y_, FftDivInvByN, 0, reinterpret_cast<FftPlan*>(plan), scratch);
  }
  void toSpectrum(float* tile, const uint8_t* plan, uint8_t* work) const {
    const auto transform = channels_ == 1 ? olmiFFTFwd_RToPack_32f_C1IR : olmiFFTFwd_RToPack_32f_C3IR;
    if (isHalved_) return fourier::transformHalved(planIn(plan), fourier::Forward, size_.width, {tile, step()}, work);
    transform(tile, int(step()), planIn(plan), work);
  }
  // Columns from `width` on may be left undone.
  void toImage(int64_t width, float* tile, const uint8_t* plan, uint8_t* work) const {
    const auto transform = channels_ == 1 ? olmiFFTInv_PackToR_32f_C1IR : olmiFFTInv_PackToR_32f_C3IR;
    if (isHalved_) return fourier::transformHalved(planIn(plan), fourier::Inverse, width, {tile, step()}, work);
    transform(tile, int(step()), planIn(plan), work);
  }
  // A tile convolved with another one, both as spectra.
  void convolve(const float* other, float* tile, const uint8_t* plan) const {
    const auto multiply = channels_ == 1 ? olmiMulPack_32f_C1IR : olmiMulPack_32f_C3IR;
    if (isHalved_) return fourier::convolveHalved(planIn(plan), {other, step()}, {tile, step()});
    multiply(other, int(step()), tile, int(step()), {int(size_.width), int(size_.height)});
  }

 private:
  static const FftPlan* planIn(const uint8_t* plan) { return reinterpret_cast<const FftPlan*>(plan); }

  int channels_, x_, y_, plan_ = 0, init_ = 0, work_ = 0;
  bool isHalved_;
  RoiSizeL size_;
  StatusCode error_;
};

// A result of any size, made of pieces that each come from a tile. fill(other, free) comes first. Then load(x, y, tile,
// free) fills the tile for the piece at (x, y) of the result, the tile is convolved with `other`, and store(x, y, size,
// tile, free) takes the piece from its first `width` columns. `free` is memory of four floats for each column of a
// tile. Several channels have a tile each, one behind the other. The buffer has tileBytes() bytes.
inline int64_t tileBytes(const TileTransform& t, int channels = 1) {
  return t.planBytes() + t.initBytes() + t.workBytes() + roundUp(2 * channels * t.floats() * int64_t(sizeof(float))) +
         64;
}
template <class Fill, class Load, class Store>
inline StatusCode convolveTiles(const TileTransform& t, int channels, RoiSizeL result, RoiSizeL piece, int64_t width,
                                uint8_t* buffer, const Fill& fill, const Load& load, const Store& store) {
  Parts memory(buffer);
  uint8_t *const plan = memory.take<uint8_t>(t.planBytes()), *const scratch = memory.take<uint8_t>(t.initBytes());
  uint8_t* const work = memory.take<uint8_t>(t.workBytes());
  float *const other = memory.take<float>(2 * channels * t.floats()), *const tile = other + channels * t.floats();
  float* const free = reinterpret_cast<float*>(work);
  if (StatusCode error = t.init(plan, scratch)) return error;
  fill(other, free);
  for (int c = 0; c < channels; c++) t.toSpectrum(other + c * t.floats(), plan, work);
  for (int64_t y = 0; y < result.height; y += piece.height)
    for (int64_t x = 0; x < result.width; x += piece.width) {
      load(x, y, tile, free);
      for (int64_t i = 0; i < channels * t.floats(); i += t.floats()) {
        t.toSpectrum(tile + i, plan, work);
        t.convolve(other + i, tile + i, plan);
        t.toImage(width, tile + i, plan, work);
      }
      const RoiSizeL size{std::min(piece.width, result.width - x), std::min(piece.height, result.height - y)};
      store(x, y, size, tile, free);
    }
  return Ok;
}

}  // namespace olmi

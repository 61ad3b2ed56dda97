// A caller's block of memory, divided into parts.
#pragma once

#include <algorithm>
#include <cstdint>

namespace olmi {

// Hands out one part after the other. Each begins at a multiple of `unit` bytes that suits its type.
class Parts {
 public:
  explicit Parts(const void* block, int64_t unit = 64, int64_t bytes = 0)
      : next_(reinterpret_cast<uintptr_t>(block)), end_(next_ + bytes), unit_(unit) {}

  template <class T>
  T* take(int64_t count = 1) {
    const uintptr_t unit = std::max<uintptr_t>(unit_, alignof(T)), begin = (next_ + unit - 1) / unit * unit;
    next_ = begin + uintptr_t(count) * sizeof(T);
    return reinterpret_cast<T*>(begin);
  }
  // All that is left.
  template <class T = uint8_t>
  T* rest() {
    return take<T>(0);
  }
  // Its size, if that of the block was given.
  int64_t bytesLeft() { return int64_t(end_ - reinterpret_cast<uintptr_t>(rest())); }

 private:
  uintptr_t next_, end_, unit_;
};

}  // namespace olmi

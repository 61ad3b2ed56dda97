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

// A plan stands at the first multiple of 64 in the caller's block. Copies of the block may lie otherwise, so its first
// byte tells how many come before the plan. Where there are none it is the plan's own: that of its tag, which is 0. The
// tag's other bytes aren't, so that none is found beside its place.
template <class Plan>
inline Plan* placePlan(void* block) {
  const auto first = static_cast<uint8_t*>(block);
  *first = uint8_t(-reinterpret_cast<uintptr_t>(block) % 64);
  return reinterpret_cast<Plan*>(first + *first);
}
template <class Plan>
inline Plan* findPlan(const void* block) {
  const uintptr_t first = reinterpret_cast<uintptr_t>(block), before = *static_cast<const uint8_t*>(block) % 64;
  if (before == -first % 64) [[likely]]  // most plans are found without waiting for the byte
    return reinterpret_cast<Plan*>((first + 63) / 64 * 64);
  // Where there is no plan, or a copy that lies too oddly to be read, the tag will tell.
  return reinterpret_cast<Plan*>((first + before + alignof(Plan) - 1) / alignof(Plan) * alignof(Plan));
}

// A pointer from a plan into its own block. It holds the distance, which is the same in a copy.
template <class T>
class Near {
 public:
  Near(T* p = nullptr) : distance_(distanceTo(p)) {}
  Near(const Near& other) : distance_(distanceTo(other)) {}
  Near& operator=(const Near& other) {
    distance_ = distanceTo(other);
    return *this;
  }
  operator T*() const { return distance_ == nowhere ? nullptr : operator->(); }
  T* operator->() const { return reinterpret_cast<T*>(place() + distance_); }
  auto& operator*() const { return *operator->(); }
  template <class U>
  explicit operator U*() const {
    return static_cast<U*>(static_cast<T*>(*this));
  }

 private:
  static constexpr intptr_t nowhere = 1;  // where nothing can stand
  intptr_t place() const { return reinterpret_cast<intptr_t>(this); }
  intptr_t distanceTo(T* p) const { return p ? reinterpret_cast<intptr_t>(p) - place() : nowhere; }

  intptr_t distance_;
};

}  // namespace olmi

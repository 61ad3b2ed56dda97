// The processor's floating-point control register, which belongs to the caller.
#pragma once

#include <immintrin.h>

#include <cstdint>
#include <type_traits>

namespace olmi {

// Changes some bits of the register for as long as the scope lasts, then puts the caller's back.
//   ControlScope tables(flushToZero | maskUnderflow);            // quiet arithmetic on tiny coefficients
//   ControlScope nearest(0, roundingField);                      // to nearest, ties to even
class ControlScope {
 public:
  explicit ControlScope(uint32_t bits) : ControlScope(bits, bits) {}
  ControlScope(uint32_t bits, uint32_t mask) : caller_(_mm_getcsr()) {
    if ((caller_ & mask) != bits) _mm_setcsr((caller_ & ~mask) | bits);
  }
  // The flags that arithmetic raised in between go too.
  ~ControlScope() {
    if (_mm_getcsr() != caller_) _mm_setcsr(caller_);
  }
  ControlScope(const ControlScope&) = delete;
  ControlScope& operator=(const ControlScope&) = delete;

 private:
  const uint32_t caller_;
};

inline constexpr uint32_t maskUnderflow = 0x800, maskAll = 0x1f80, roundingField = 0x6000, towardZero = 0x6000,
                          flushToZero = 0x8000;

// Keeps values that are not a number from setting off the caller's traps, for as long as the scope lasts. Costs nothing
// where T is an integer.
template <class T>
class [[maybe_unused]] NoTraps {
  std::conditional_t<std::is_floating_point_v<T>, ControlScope, uint32_t> scope_{maskAll};
};

// Whether the caller has the processor round to nearest, ties to even.
inline bool roundsToNearest() { return (_mm_getcsr() & roundingField) == 0; }

}  // namespace olmi

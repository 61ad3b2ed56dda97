// The version record and the image allocators.
#include <olmcore/olmcore.h>
#include <olmi/memory.h>

#include <limits>

#include "core/image.h"

// Builds a constant version record from the OLMI_ macros and allocates images for each pixel type.
// All typed allocators lead to allocate, which checks the size, pads the row, reports it as the
// step and takes one block for all rows. olmiFree gives such a block back.
#define TEXT_OF(x) #x
// The extra level expands the argument first; TEXT_OF alone would give the macro's name as text.
#define TEXT(x) TEXT_OF(x)
#define VERSION TEXT(OLMI_MAJOR) "." TEXT(OLMI_MINOR) "." TEXT(OLMI_UPDATE)

static constexpr VersionRecord version{
    OLMI_MAJOR,
    OLMI_MINOR,
    OLMI_UPDATE,
    OLMI_REVISION,
    {'z', '7', 0, 0},
    "olmIP AVX-512F/CD/BW/DQ/VL (z7)",
    VERSION " (r" TEXT(OLMI_REVISION) ")",
    __DATE__,
};

// The record is static: callers must not free it.
const VersionRecord* olmiGetLibVersion() { return &version; }

void olmiFree(void* ptr) { olmFree(ptr); }

// Int is the type of sizes and steps: images that pass its range aren't allocated.
template <class T, class Int>
static T* allocate(Int width, Int height, int channels, Int* step) {
  constexpr int64_t limit = std::numeric_limits<Int>::max();
  // From here on, sizes that are refused early leave a step of 0.
  if (!step) return nullptr;
  *step = 0;
  int64_t row, total;
  if (width <= 0 || height <= 0) return nullptr;
  // The limit is the largest multiple of 64 in Int, 2147483584 for int, so that rounding up can't
  // push the step out of range.
  if (__builtin_mul_overflow(int64_t(width), int64_t(channels * sizeof(T)), &row) || row > limit / 64 * 64)
    return nullptr;
  row = olmi::roundUp(row);
  *step = Int(row);
  // With int, 65536 bytes by 32768 rows is 2^31, one too many. The step is already set by then, so
  // callers must test the pointer.
  if (__builtin_mul_overflow(row, int64_t(height), &total) || total > limit) return nullptr;
  return static_cast<T*>(olmMalloc_L(total));
}

#define ALLOCATORS(name, T, channels)                                                                           \
  T* olmiMalloc_##name(int width, int height, int* step) { return allocate<T>(width, height, channels, step); } \
  T* olmiMalloc_##name##_L(int64_t width, int64_t height, int64_t* step) {                                      \
    return allocate<T>(width, height, channels, step);                                                          \
  }

#define ALLOCATORS_1234(type, T) \
  ALLOCATORS(type##_C1, T, 1)    \
  ALLOCATORS(type##_C2, T, 2)    \
  ALLOCATORS(type##_C3, T, 3)    \
  ALLOCATORS(type##_C4, T, 4)    \
  ALLOCATORS(type##_AC4, T, 4)

ALLOCATORS_1234(8u, uint8_t)
ALLOCATORS_1234(16u, uint16_t)
ALLOCATORS_1234(16s, int16_t)
ALLOCATORS_1234(32s, int32_t)
ALLOCATORS_1234(32f, float)
ALLOCATORS_1234(32sc, Complex32s)
ALLOCATORS_1234(32fc, Complex32f)

/* olmcore: what olmi needs of the machine. */
#ifndef OLMCORE_H
#define OLMCORE_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

#define OLMCORE_API __attribute__((visibility("default")))

/* Blocks start at a multiple of 64 bytes. A count that isn't positive, or more than there is, gives null. */
OLMCORE_API void* olmMalloc(int32_t bytes);
OLMCORE_API void* olmMalloc_L(int64_t bytes);
OLMCORE_API void olmFree(void* block);

/* The largest cache and a cache line, in bytes. 0 is success. */
OLMCORE_API int32_t olmGetMaxCacheSizeB(int32_t* bytes);
OLMCORE_API int32_t olm_get_cache_line_size(int32_t* bytes);

/* Not 0 if the processor has every one of the features. */
enum {
  olmFeatureAvx512F = 0x1,
  olmFeatureAvx512CD = 0x2,
  olmFeatureAvx512BW = 0x4,
  olmFeatureAvx512DQ = 0x8,
  olmFeatureAvx512VL = 0x10,
  olmFeatureAvx512Vbmi = 0x20,
  olmFeatureAvx512Vnni = 0x40
};
OLMCORE_API int32_t ownGetFeature(uint64_t features);

#ifdef __cplusplus
}
#endif

#endif

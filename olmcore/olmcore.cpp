#include <fcntl.h>
#include <olmcore/olmcore.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstdlib>
#include <cstring>

void* olmMalloc_L(int64_t bytes) {
  if (bytes <= 0 || bytes > INT64_MAX - 63) return nullptr;
  return std::aligned_alloc(64, (bytes + 63) / 64 * 64);
}

void* olmMalloc(int32_t bytes) { return olmMalloc_L(bytes); }

void olmFree(void* block) { std::free(block); }

// The size of one of the processor's caches as the kernel gives it, or 0. No memory is allocated for it: image
// functions ask, and promise to allocate none.
static long cacheSize(char number) {
  char path[] = "/sys/devices/system/cpu/cpu0/cache/index?/size", text[32] = {};
  *std::strchr(path, '?') = number;
  const int file = open(path, O_RDONLY | O_CLOEXEC);
  if (file < 0) return 0;
  const ssize_t length = read(file, text, sizeof(text) - 1);
  close(file);
  if (length <= 0) return 0;
  char* unit;
  const long size = std::strtol(text, &unit, 10);
  return *unit == 'M' ? size << 20 : *unit == 'K' ? size << 10 : size;
}

// The kernel knows how much of a cache this processor can use. sysconf may count the whole machine's, of which one
// processor seldom has more than 32 MB.
static long largestCache() {
  const int callersErrno = errno;
  long largest = 0;
  for (char number = '0'; number < '8'; number++) largest = std::max(largest, cacheSize(number));
  errno = callersErrno;
  if (largest) return largest;
  largest = std::max({sysconf(_SC_LEVEL1_DCACHE_SIZE), sysconf(_SC_LEVEL2_CACHE_SIZE), sysconf(_SC_LEVEL3_CACHE_SIZE)});
  return std::min(largest, 32L << 20);
}

int32_t olmGetMaxCacheSizeB(int32_t* bytes) {
  static const long largest = largestCache();
  if (!bytes || largest <= 0) return -1;
  *bytes = int32_t(std::min(largest, long(INT_MAX)));
  return 0;
}

int32_t olm_get_cache_line_size(int32_t* bytes) {
  static const long line = sysconf(_SC_LEVEL1_DCACHE_LINESIZE);
  if (!bytes || line <= 0) return -1;
  *bytes = int32_t(line);
  return 0;
}

int32_t ownGetFeature(uint64_t features) {
  static const uint64_t has = (__builtin_cpu_supports("avx512f") ? olmFeatureAvx512F : 0) |
                              (__builtin_cpu_supports("avx512cd") ? olmFeatureAvx512CD : 0) |
                              (__builtin_cpu_supports("avx512bw") ? olmFeatureAvx512BW : 0) |
                              (__builtin_cpu_supports("avx512dq") ? olmFeatureAvx512DQ : 0) |
                              (__builtin_cpu_supports("avx512vl") ? olmFeatureAvx512VL : 0) |
                              (__builtin_cpu_supports("avx512vbmi") ? olmFeatureAvx512Vbmi : 0) |
                              (__builtin_cpu_supports("avx512vnni") ? olmFeatureAvx512Vnni : 0);
  return (has & features) == features;
}

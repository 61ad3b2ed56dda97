// The README's program that blurs an image in strips, and then one call for all of it.
#define main blurInStrips
#include "strips.c"
#undef main
#include <string.h>

int main(void) {
  blurInStrips();
  uint8_t* whole = olmiMalloc_8u_C1(size.width, size.height, &step);
  olmiFilterBorderGetSize(mask, size, DataType8u, DataType16s, 1, &planSize, &bufferSize);
  olmiFilterBorder_8u_C1R(photo, step, whole, step, size, BorderReplicate, 0, plan, malloc(bufferSize));
  for (int y = 0; y < size.height; y++)
    if (memcmp(whole + y * step, blurred + y * step, size.width)) return 1;
  return 0;
}

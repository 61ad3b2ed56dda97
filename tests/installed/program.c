/*
 * Fills a 100 x 50 image with 7 through the library from plain C and prints its last pixel;
 * returns 1 if a step fails.
 */
#include <olmcore/olmcore.h>
#include <olmi/olmi.h>
#include <stdio.h>

int main(void) {
  if (!ownGetFeature(0x1f)) return 1;
  int step;
  RoiSize roi = {100, 50};
  uint8_t* image = olmiMalloc_8u_C1(roi.width, roi.height, &step);
  if (!image || olmiSet_8u_C1R(7, image, step, roi) != Ok) return 1;
  printf("%s: pixel %d\n", olmiGetLibVersion()->name, image[49 * step + 99]);
  olmiFree(image);
  return 0;
}

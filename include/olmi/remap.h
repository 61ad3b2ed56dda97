/* Images bent by maps of coordinates and by bilinear transforms. */
#ifndef OLMI_REMAP_H
#define OLMI_REMAP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

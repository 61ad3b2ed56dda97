/* Affine and perspective warps. */
#ifndef OLMI_WARP_H
#define OLMI_WARP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

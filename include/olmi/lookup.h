/* Tone curves given by a few points, and palettes. */
#ifndef OLMI_LOOKUP_H
#define OLMI_LOOKUP_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

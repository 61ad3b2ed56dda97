/* Volumes resized, warped, remapped and filtered. */
#ifndef OLMI_VOLUME_H
#define OLMI_VOLUME_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

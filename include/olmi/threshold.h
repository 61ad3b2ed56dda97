/* Levels that the caller gives, a level found from the histogram, and levels that follow the neighbourhood. */
#ifndef OLMI_THRESHOLD_H
#define OLMI_THRESHOLD_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

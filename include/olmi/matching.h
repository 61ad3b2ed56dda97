/* A small picture found in a large one. */
#ifndef OLMI_MATCHING_H
#define OLMI_MATCHING_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

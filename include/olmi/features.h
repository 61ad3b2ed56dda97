/* Descriptors of detection windows and textures. */
#ifndef OLMI_FEATURES_H
#define OLMI_FEATURES_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

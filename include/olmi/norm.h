/* How large the values of an image are, how far two images are apart, and how much they look alike. */
#ifndef OLMI_NORM_H
#define OLMI_NORM_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

/* Derivatives, Laplace, sharpening and gradients. */
#ifndef OLMI_EDGES_H
#define OLMI_EDGES_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

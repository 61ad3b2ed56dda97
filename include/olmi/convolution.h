/* Images convolved with each other, and restored from blur and noise. */
#ifndef OLMI_CONVOLUTION_H
#define OLMI_CONVOLUTION_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

/* Cosine transforms, wavelets, packed spectra and windows. */
#ifndef OLMI_FREQUENCY_H
#define OLMI_FREQUENCY_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

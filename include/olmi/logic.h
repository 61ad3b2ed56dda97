/* Comparisons into masks, logic on bits, shifts, and the larger, smaller or middle one of two or three images. */
#ifndef OLMI_LOGIC_H
#define OLMI_LOGIC_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

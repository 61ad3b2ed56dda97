/* Filters with a mask of any numbers, means over rectangles, and smoothing that keeps edges. */
#ifndef OLMI_FILTER_H
#define OLMI_FILTER_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

/* Images enlarged and shrunk. */
#ifndef OLMI_RESIZE_H
#define OLMI_RESIZE_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

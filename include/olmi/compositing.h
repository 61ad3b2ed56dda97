/* Two images laid over each other by the alpha of their pixels or by a key colour. */
#ifndef OLMI_COMPOSITING_H
#define OLMI_COMPOSITING_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

/* The smallest, largest or middle value of every neighbourhood. */
#ifndef OLMI_RANK_H
#define OLMI_RANK_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

/* Frames of video: decimation, deinterlacing, and resizing in their own layouts. */
#ifndef OLMI_VIDEO_H
#define OLMI_VIDEO_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

#ifdef __cplusplus
}
#endif

#endif

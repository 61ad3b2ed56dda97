/* All of olmi. */
#ifndef OLMI_H
#define OLMI_H

#include <olmi/arithmetic.h>
#include <olmi/border.h>
#include <olmi/compositing.h>
#include <olmi/convert.h>
#include <olmi/convolution.h>
#include <olmi/copy.h>
#include <olmi/edges.h>
#include <olmi/elementary.h>
#include <olmi/features.h>
#include <olmi/filter.h>
#include <olmi/fourier.h>
#include <olmi/frequency.h>
#include <olmi/logic.h>
#include <olmi/lookup.h>
#include <olmi/matching.h>
#include <olmi/memory.h>
#include <olmi/norm.h>
#include <olmi/rank.h>
#include <olmi/remap.h>
#include <olmi/resize.h>
#include <olmi/statistics.h>
#include <olmi/threshold.h>
#include <olmi/types.h>
#include <olmi/video.h>
#include <olmi/volume.h>
#include <olmi/warp.h>

#endif

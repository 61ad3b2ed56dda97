/* All of olmi. */
#ifndef OLMI_H
#define OLMI_H

#include <olmi/arithmetic.h>
#include <olmi/border.h>
#include <olmi/convert.h>
#include <olmi/copy.h>
#include <olmi/elementary.h>
#include <olmi/fourier.h>
#include <olmi/memory.h>
#include <olmi/statistics.h>
#include <olmi/types.h>

#endif

#include "bench/support.h"

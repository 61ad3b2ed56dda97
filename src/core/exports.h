// Macros and types for tables of exports.
#pragma once

#include <type_traits>

#include "core/image.h"

// FORM(layout, ...) defines the functions of one layout. These macros call it for several.
#define EXPORT_C1_C3_C4(FORM, ...) \
  FORM(C1 __VA_OPT__(, ) __VA_ARGS__) FORM(C3 __VA_OPT__(, ) __VA_ARGS__) FORM(C4 __VA_OPT__(, ) __VA_ARGS__)
#define EXPORT_C1_C3_AC4(FORM, ...) \
  FORM(C1 __VA_OPT__(, ) __VA_ARGS__) FORM(C3 __VA_OPT__(, ) __VA_ARGS__) FORM(AC4 __VA_OPT__(, ) __VA_ARGS__)
#define EXPORT_LAYOUTS(FORM, ...) EXPORT_C1_C3_C4(FORM, __VA_ARGS__) FORM(AC4 __VA_OPT__(, ) __VA_ARGS__)

namespace olmi {

// The type of a parameter with a value for each channel: the value itself for one channel, else an array. arrayOf()
// makes an array of either.
template <class T, int channels>
using ValueArgument = std::conditional_t<channels == 1, T, const T*>;
template <class T>
inline const T* arrayOf(const T& value) {
  return &value;
}
template <class T>
inline const T* arrayOf(const T* const& array) {
  return array;
}

}  // namespace olmi

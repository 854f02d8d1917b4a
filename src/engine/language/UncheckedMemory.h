#pragma once

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

/// While it lives, the check for leaks overlooks what is allocated: system libraries lose a few
/// bytes as they start, once, and nobody here can give them back.
#ifdef __SANITIZE_ADDRESS__
using UncheckedMemory = __lsan::ScopedDisabler;
#else
struct UncheckedMemory {
  UncheckedMemory() {}
};
#endif

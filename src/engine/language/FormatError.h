#pragma once

#include <stdexcept>

/// A format text or pattern that can't be filled in.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

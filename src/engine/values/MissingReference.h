#pragma once

#include <stdexcept>
#include <typeinfo>

/// A reference was used although nothing is behind it, or no longer.
class MissingReference : public std::runtime_error {
 public:
  explicit MissingReference(const std::type_info& type);
};

[[noreturn]] void ThrowMissing(const std::type_info& type);

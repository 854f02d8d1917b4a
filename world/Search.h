#pragma once

#include "engine/language/TextCase.h"

/// As players search: in any part of a name, whatever its capitals.
inline bool Holds(const std::string& name, const std::string& wanted) {
  return ToLower(name).find(ToLower(wanted)) != std::string::npos;
}

#pragma once

#include <filesystem>

#include "engine/values/Global.h"

/// Certificates that secure connections trust beside those of the system, as a PEM file. Empty in
/// the wild; a local world signs its own.
class TrustedRoots {
 public:
  static Global<std::filesystem::path> additional;
};

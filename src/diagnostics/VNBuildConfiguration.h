#pragma once

#include "engine/values/Global.h"

/// For whom this build is, which decides what becomes of logs and errors.
class VNBuildConfiguration {
 public:
  enum class Build { Development = 1, QA = 2, Distribution = 4, Beta = 8 };
  static Global<Build> Current;

  /// Takes it from the setting "build", once the program knows its folders.
  static void ReadSettings();
};

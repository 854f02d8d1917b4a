#pragma once

#include <filesystem>

#include "engine/values/Global.h"

/// Where files lie. The program sets them at its start; tests point them to folders of their own.
class Folders {
 public:
  static Global<std::filesystem::path> program;
  static Global<std::filesystem::path> content;
  static Global<std::filesystem::path> persistentData;
  static Global<std::filesystem::path> temporaryCache;

  /// Where the desktop wants a player's data, and what can be had again.
  static std::filesystem::path OwnData();
  static std::filesystem::path OwnCache();
};

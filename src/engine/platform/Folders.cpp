/*
 * Holds the folders that the program works with, and works out where the desktop's conventions put
 * its own.
 */
#include "engine/platform/Folders.h"

#include <cstdlib>

namespace {

std::filesystem::path Own(const char* variable, const char* inHome) {
  const char* chosen = std::getenv(variable);
  // A variable set to nothing counts as unset. With HOME=/home/a, OwnData then gives
  // /home/a/.local/share/veshmoor.
  if (chosen && *chosen) return std::filesystem::path(chosen) / "veshmoor";
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home ? home : ".") / inHome / "veshmoor";
}

}  // namespace

Global<std::filesystem::path> Folders::program(".");
Global<std::filesystem::path> Folders::content("content");
Global<std::filesystem::path> Folders::persistentData("data");
Global<std::filesystem::path> Folders::temporaryCache("cache");

std::filesystem::path Folders::OwnData() { return Own("XDG_DATA_HOME", ".local/share"); }
std::filesystem::path Folders::OwnCache() { return Own("XDG_CACHE_HOME", ".cache"); }

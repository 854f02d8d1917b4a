/*
 * Small helpers for assets, the platform's name and resource paths.
 */
#include "core/ResourceUtils.h"

#include "engine/content/Assets.h"
#include "engine/language/TextCase.h"
#include "engine/platform/Application.h"

void ResourceUtils::FreeUpMemory() { Assets::ClearUnused(); }

std::string ResourceUtils::GetPlatformIdentifier() { return AsciiLower(Application::platform); }

// Both views point into the caller's text, which must outlive them.
ResourceUtils::PathAndName ResourceUtils::SplitPathAndName(std::string_view fullPath) {
  std::size_t slash = fullPath.rfind('/');
  // For "/Join" the name keeps its slash.
  if (slash == fullPath.npos || slash == 0) return {{}, fullPath};
  return {fullPath.substr(0, slash), fullPath.substr(slash + 1)};
}

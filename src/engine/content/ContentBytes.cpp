/*
 * Looks up content files by path, first in the content folder and then in the loaded bundles, in
 * the order they were loaded.
 */
#include "engine/content/ContentBytes.h"

#include "engine/content/Bundle.h"
#include "engine/content/ContentValue.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"

std::optional<ContentBytes> ContentBytes::Find(const std::filesystem::path& path) {
  if (std::optional<std::string> bytes = Files::Read(Folders::content / path)) {
    return ContentBytes{path, std::move(*bytes)};
  }
  for (const auto& bundle : Bundle::Loaded()) {
    // A damaged copy throws here, and no later bundle is tried.
    if (bundle->Holds(path)) return ContentBytes{path, bundle->Read(path), bundle.get()};
  }
  return {};
}

ContentBytes ContentBytes::Read(const std::filesystem::path& path) {
  std::optional<ContentBytes> found = Find(path);
  if (!found) throw ContentError(path.string() + ": can't be read");
  return std::move(*found);
}

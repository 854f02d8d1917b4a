#pragma once

#include <filesystem>
#include <map>

#include "protocol/Assets.h"

/// Packs content folders into bundles, as the first one's bundles.json says: for each bundle its
/// priority and the beginnings of its files' paths. A file goes into the first bundle that fits;
/// one that fits none stays loose with the application. Pictures are prepared on the way.
class BundlePacker {
 public:
  /// Throws a ContentError where bundles.json or the content don't add up.
  explicit BundlePacker(const std::vector<std::filesystem::path>& folders);

  /// Writes what the content host gives out: every bundle, and the list as "allassets.bytes".
  void WriteHost(const std::filesystem::path& folder) const;
  /// Writes what players install: the loose files, the list, and the bundles that are needed early.
  void WriteApplication(const std::filesystem::path& folder) const;

  Server::AssetList list;
  std::vector<std::string> bundles;               // the bytes of each bundle of the list
  std::map<std::string, std::string> looseFiles;  // bytes by the path from the content folder

 private:
  void WriteBundles(const std::filesystem::path& folder, std::int32_t belowPriority) const;
};

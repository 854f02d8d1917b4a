#pragma once

#include <string>
#include <vector>

namespace Server {
struct AssetList;
struct BundleInfo;
struct FileInfo;
}  // namespace Server

/// What the preferences remember of the asset list, so that the next start can load its bundles
/// before the server was asked. Only the build that wrote them trusts them.
class CachedBundleLists {
 public:
  static void SaveCachedAssetInfo(const Server::AssetList& list);
  static bool IsCacheValidForBuild();

  /// In the order of the list; what can't be understood is left out.
  static std::vector<Server::BundleInfo> Bundles();
  static std::vector<Server::FileInfo> Files();
  static std::string DownloadPath();
};

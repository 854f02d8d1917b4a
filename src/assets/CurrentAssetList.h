#pragma once

#include <filesystem>
#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"

namespace Server {
struct AssetList;
}

/// The asset list in force: which bundles there are, what lies in them, and where they are had. It
/// stays on the device for the next start.
class CurrentAssetList {
 public:
  /// Empty while there is none.
  static const Server::AssetList& Get();
  static void StoreAssetList(Server::AssetList list);
  /// Takes the list that was stored last, if there is none yet.
  static void LoadAssetListFromFile();
  /// Takes the list that the application brings along. It has none while all content lies loose.
  static void LoadAssetListFromStreamingAssets();
  /// Brings the bundles into the order in which they are needed.
  static void SortBundles();

  /// The address below which the bundles lie; may be empty.
  static std::string DownloadPath();
  /// The address of a bundle or file, below the download path unless told otherwise.
  static std::string FormatDownloadPath(const std::string& name, std::string root = {});
  /// The download path may be another one.
  static Global<Event<>> _onDownloadPathUpdated;

  /// Where the list and the files beside the bundles are kept.
  static std::filesystem::path LocalFolder();
};

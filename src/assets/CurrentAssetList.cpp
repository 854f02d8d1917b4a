/*
 * Holds the one asset list in force and builds download addresses from it. The list comes from a
 * caller, from the file stored earlier or from the application's own folder; StoreAssetList also
 * writes it to the file that LoadAssetListFromFile reads. While there is no list, readers get an
 * empty one and the download path comes from the preferences.
 */
#include "assets/CurrentAssetList.h"

#include "assets/CachedBundleLists.h"
#include "diagnostics/VNOutput.h"
#include "engine/bundles/BundleCache.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "protocol/Assets.h"
#include "protocol/Body.h"
#include "protocol/ProtocolError.h"

namespace {

Global<std::optional<Server::AssetList>> current;

std::filesystem::path CacheFile() { return CurrentAssetList::LocalFolder() / "AssetList"; }

bool Load(const std::filesystem::path& file) {
  std::optional<std::string> bytes = Files::Read(file);
  if (!bytes) return false;
  try {
    // A file that can't be parsed throws before the assignment, so the list in force stays as it
    // was.
    current = ReadBody<Server::AssetList>(*bytes);
    return true;
  } catch (const ProtocolError& error) {
    VNOutput::LogError("Unusable asset list " + file.string() + ": " + error.what());
    return false;
  }
}

}  // namespace

Global<Event<>> CurrentAssetList::_onDownloadPathUpdated;

const Server::AssetList& CurrentAssetList::Get() {
  static const Server::AssetList none;
  return current ? *current : none;
}

void CurrentAssetList::StoreAssetList(Server::AssetList list) {
  current = std::move(list);
  ByteBuffer body;
  WriteBody(*current, body);
  if (!Files::Write(CacheFile(), body)) {
    VNOutput::LogError("Can't write the asset list to " + CacheFile().string());
  }
}

void CurrentAssetList::LoadAssetListFromFile() {
  if (!current && Load(CacheFile())) _onDownloadPathUpdated();
}

void CurrentAssetList::LoadAssetListFromStreamingAssets() {
  if (Load(BundleCache::ShippedFolder() / "allassets.bytes")) StoreAssetList(*current);
}

void CurrentAssetList::SortBundles() {
  if (!current) return;
  // The sort is stable: bundles of equal priority keep the order the list gave them.
  std::stable_sort(current->bundles.begin(), current->bundles.end(),
                   [](const Server::BundleInfo& a, const Server::BundleInfo& b) {
                     return a.bundlePriority < b.bundlePriority;
                   });
}

std::string CurrentAssetList::DownloadPath() {
  return current ? current->downloadPath : CachedBundleLists::DownloadPath();
}

std::string CurrentAssetList::FormatDownloadPath(const std::string& name, std::string root) {
  if (root.empty()) root = DownloadPath();
  // A name with an extension is used as it is, and others get that of bundles: below root "r",
  // "a.txt" becomes "r/a.txt", and "b" becomes "r/b" plus the bundle extension.
  bool hasExtension = std::filesystem::path(name).has_extension();
  return root + "/" + name + (hasExtension ? "" : Bundle::kExtension);
}

std::filesystem::path CurrentAssetList::LocalFolder() { return Folders::persistentData / "Assets"; }

/*
 * Chooses the asset list to start with, then loads its bundles below the first download priority
 * and hands them to LoadedBundles.
 */
#include "assets/FirstBundles.h"

#include "assets/BundleInfos.h"
#include "assets/BundleTiers.h"
#include "assets/CachedBundleLists.h"
#include "assets/LoadedBundles.h"
#include "engine/bundles/BundleCache.h"

namespace {

/// The application's own copy where the device does not hold the version of the list.
void Load(Server::BundleInfo info) {
  Handle<Bundle> bundle = BundleCache::Load(AddressOf(info), VersionOf(info));
  if (!bundle) {
    Hash128 shipped = BundleCache::ShippedVersion(AddressOf(info));
    // The description is a copy, so the list keeps its own hash. LoadedBundles gets the shipped
    // one, and IsBundleLoaded can tell that the version the list wants is still to come.
    info.bundleHash = shipped.ToText();
    bundle = BundleCache::Load(AddressOf(info), shipped);
  }
  LoadedBundles::StoreAssetBundle(bundle, info);
}

}  // namespace

void FirstBundles::Load() {
  if (CachedBundleLists::IsCacheValidForBuild()) {
    CurrentAssetList::LoadAssetListFromFile();
  } else {
    BundleCache::Clear();
  }
  if (CurrentAssetList::Get().bundles.empty()) CurrentAssetList::LoadAssetListFromStreamingAssets();
  for (const Server::BundleInfo& info : CurrentAssetList::Get().bundles) {
    if (info.bundlePriority < BundleTiers::kFirstPriority) ::Load(info);
  }
}

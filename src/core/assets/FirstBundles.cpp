/*
 * Readies the asset list and the bundles needed first. The list must be settled before the loop,
 * which loads each bundle whose priority number is below kFirstPriority and hands it to
 * LoadedBundles.
 */
#include "core/assets/FirstBundles.h"

#include "core/assets/BundleInfos.h"
#include "core/assets/BundleTiers.h"
#include "core/assets/CachedBundleLists.h"
#include "core/assets/LoadedBundles.h"
#include "engine/bundles/BundleCache.h"

void FirstBundles::Load() {
  if (CachedBundleLists::IsCacheValidForBuild()) {
    CurrentAssetList::LoadAssetListFromFile();
  } else {
    BundleCache::Clear();
  }
  // Also covers a cached list that was read but holds no bundles.
  if (CurrentAssetList::Get().bundles.empty()) CurrentAssetList::LoadAssetListFromStreamingAssets();
  for (const Server::BundleInfo& info : CurrentAssetList::Get().bundles) {
    if (info.bundlePriority >= BundleTiers::kFirstPriority) continue;
    LoadedBundles::StoreAssetBundle(BundleCache::Load(AddressOf(info), VersionOf(info)), info);
  }
}

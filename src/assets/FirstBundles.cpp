#include "assets/FirstBundles.h"

#include "assets/BundleInfos.h"
#include "assets/BundleTiers.h"
#include "assets/CachedBundleLists.h"
#include "assets/LoadedBundles.h"
#include "engine/bundles/BundleCache.h"

void FirstBundles::Load() {
  if (CachedBundleLists::IsCacheValidForBuild()) {
    CurrentAssetList::LoadAssetListFromFile();
  } else {
    BundleCache::Clear();
  }
  if (CurrentAssetList::Get().bundles.empty()) CurrentAssetList::LoadAssetListFromStreamingAssets();
  for (const Server::BundleInfo& info : CurrentAssetList::Get().bundles) {
    if (info.bundlePriority >= BundleTiers::kFirstPriority) continue;
    LoadedBundles::StoreAssetBundle(BundleCache::Load(AddressOf(info), VersionOf(info)), info);
  }
}

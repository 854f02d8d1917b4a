/*
 * Keeps each known bundle with the description it was stored under. Entries outlast the unloading
 * of their bundles, which lets FindOrReload bring back a dynamic one from that description.
 */
#include "assets/LoadedBundles.h"

#include <unordered_map>

#include "assets/BundleInfos.h"
#include "engine/bundles/BundleCache.h"
#include "engine/values/Global.h"

namespace {

struct Known {
  Handle<Bundle> bundle;  // missing while it isn't loaded
  Server::BundleInfo info;
};
Global<std::unordered_map<std::int32_t, Known>> known;

}  // namespace

void LoadedBundles::StoreAssetBundle(Handle<Bundle> bundle, const Server::BundleInfo& info) {
  Known& stored = known[IdOf(info)];
  // Storing the same bundle again must not unload it. When another takes its place, the new
  // description decides whether the old assets stay.
  if (stored.bundle && stored.bundle != bundle) {
    stored.bundle->Unload(info.doNotUnloadAssets ? Bundle::Assets::Stay : Bundle::Assets::Go);
  }
  stored = {bundle, info};
}

Handle<Bundle> LoadedBundles::FindOrReload(std::int32_t id) {
  auto found = known.find(id);
  if (found == known.end()) return {};
  auto& [bundle, info] = found->second;
  // The binding refers to the stored entry, so a reloaded bundle is there for the next caller too.
  if (!bundle && info.isDynamic) bundle = BundleCache::Load(AddressOf(info), VersionOf(info));
  return bundle;
}

bool LoadedBundles::IsBundleLoaded(const Server::BundleInfo& info) {
  auto found = known.find(IdOf(info));
  // Being loaded is not enough: the version must be the one asked for, and the cache must still
  // hold it.
  return found != known.end() && found->second.bundle &&
         VersionOf(found->second.info) == VersionOf(info) && IsBundleCached(info);
}

bool LoadedBundles::IsBundleCached(const Server::BundleInfo& info) {
  return BundleCache::Holds(AddressOf(info), VersionOf(info));
}

bool LoadedBundles::UnloadDynamicBundle(const std::string& name) {
  auto found = known.find(CRCUtils::GenerateInt(name));
  if (found == known.end() || !found->second.info.isDynamic) return false;
  if (Handle<Bundle> bundle = found->second.bundle) bundle->Unload(Bundle::Assets::Go);
  return true;
}

void LoadedBundles::FlushBundles(bool deleteLocalCache) {
  for (auto& [id, stored] : known) {
    if (stored.bundle) stored.bundle->Unload(Bundle::Assets::Go);
  }
  if (deleteLocalCache) BundleCache::Clear();
}

#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Handle.h"

class Bundle;
namespace Server {
struct BundleInfo;
}

/// The bundles that are loaded, by the id hash of their names.
///
/// A dynamic one may be unloaded while nobody needs it. Whoever then asks for one of its assets
/// gets it, and the bundle is back.
class LoadedBundles {
 public:
  /// Takes the place of another version. A missing one is remembered as not loaded.
  static void StoreAssetBundle(Handle<Bundle> bundle, const Server::BundleInfo& info);

  /// Loaded in whatever version, or loaded now, where it is dynamic and on the device.
  static Handle<Bundle> FindOrReload(std::int32_t id);
  static bool IsBundleLoaded(const Server::BundleInfo& info);
  /// Whether the device holds it in this version, from the address in force.
  static bool IsBundleCached(const Server::BundleInfo& info);

  /// False when no dynamic bundle of that name was ever loaded.
  static bool UnloadDynamicBundle(const std::string& name);
  static void FlushBundles(bool deleteLocalCache);
};

/*
 * Turns asset ids into loaded assets by way of a lookup table. The table is made from the
 * application's own files on first use, and GenerateAssetLookup replaces it with the asset list in
 * force plus those files. A request finds the asset's record, sees that its bundle is loaded or
 * can be reloaded, and then asks the content system by name. Remembered components and reported
 * ids live beside the table and are dropped with each rebuild.
 */
#include "assets/BundleRegistry.h"

#include <unordered_map>
#include <unordered_set>

#include "assets/BundleDownload.h"
#include "assets/CurrentAssetList.h"
#include "assets/LoadedBundles.h"
#include "assets/ResourceValidator.h"
#include "diagnostics/VNOutput.h"
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/content/Bundle.h"
#include "engine/content/ContentValue.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Template.h"
#include "engine/platform/Folders.h"
#include "protocol/Assets.h"

namespace {

using AssetsById = std::unordered_map<std::int32_t, Server::AssetInfo>;

struct State {
  std::optional<AssetsById> assets;  // once somebody has asked
  std::unordered_map<std::int32_t, std::optional<Handle<Component>>> components;  // none: a miss
  std::unordered_set<std::int32_t> reported;  // that can't be had
};
Global<State> state;

void Add(AssetsById& assets, Server::AssetInfo asset) {
  std::int32_t id = CRCUtils::GenerateInt(asset.assetName.value_or(""));
  // An asset added later replaces one with the same id. Id 0 stands for no asset and is not
  // entered.
  if (id != 0) assets[id] = std::move(asset);
}

void AddOwnFiles(AssetsById& assets) {
  const std::filesystem::path& content = Folders::content;
  std::error_code error;
  // With the error code, a content folder that can't be opened gives an empty walk instead of an
  // exception.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(content, error)) {
    bool isBundle = entry.path().extension() == Bundle::kExtension;
    if (isBundle || !entry.is_regular_file(error)) continue;
    Add(assets, {.assetName = Assets::NameOf(entry.path().lexically_relative(content))});
  }
}

AssetsById& All() {
  if (!state.assets) AddOwnFiles(state.assets.emplace());
  return *state.assets;
}

/// Views ask for their pictures with every refresh.
void ReportOnce(std::int32_t id, const std::string& error) {
  if (state.reported.insert(id).second) VNOutput::LogError(error);
}

}  // namespace

Global<Event<>> BundleRegistry::_onClearCache;

void BundleRegistry::GenerateAssetLookup() {
  _onClearCache();
  state.components.clear();
  state.reported.clear();
  AssetsById& assets = state.assets.emplace();
  for (const Server::AssetInfo& asset : CurrentAssetList::Get().assets) Add(assets, asset);
  // Own files are added after the list, since the last one added under an id wins.
  AddOwnFiles(assets);
}

const Server::AssetInfo* BundleRegistry::FindAssetInfo(std::int32_t id) {
  auto found = All().find(id);
  return found == All().end() ? nullptr : &found->second;
}

std::string BundleRegistry::AssetName(std::int32_t id) {
  const Server::AssetInfo* asset = FindAssetInfo(id);
  return asset ? asset->assetName.value_or("") : "";
}

Handle<Asset> BundleRegistry::LoadAsset(const std::type_info& type, std::int32_t id,
                                        Errors errors) {
  if (id == 0) return {};
  const Server::AssetInfo* asset = FindAssetInfo(id);
  if (!asset) {
    if (errors == Errors::Reported) ReportOnce(id, Format("assetInfo {0} not found: NULL", id));
    return {};
  }
  // Bundle id 0 needs no bundle. A bundle that can't be had yet is no error, so nothing is
  // reported and the caller may ask again.
  if (asset->bundleId != 0 && !LoadedBundles::FindOrReload(asset->bundleId)) return {};
  try {
    return Assets::Find(type, asset->assetName.value_or(""));
  } catch (const ContentError& error) {
    // Suppressed covers unknown ids only; a failure to read a known asset is reported either way,
    // once for each id until the next rebuild.
    ReportOnce(id, error.what());
    return {};
  }
}

Handle<SceneObject> BundleRegistry::LoadTemplate(std::int32_t id, Errors errors) {
  Handle<Template> found = LoadAsset<Template>(id, errors);
  return found ? Handle<SceneObject>(found->Root()) : Handle<SceneObject>();
}

bool BundleRegistry::WaitsForItsBundle(std::int32_t id) {
  const Server::AssetInfo* asset = FindAssetInfo(id);
  return asset && asset->bundleId != 0 && !LoadedBundles::FindOrReload(asset->bundleId);
}

void BundleRegistry::TellOnceBundlesHaveCome(BindableBase& cell) {
  const Callback<void()> tell{&cell, &BindableBase::MarkChanged};
  // Removing the callback before adding it keeps one subscription for each cell, however often the
  // cell asks while its bundle is away.
  BundleDownload::_onDownloadComplete -= tell;
  BundleDownload::_onDownloadComplete += tell;
}

Handle<Component> BundleRegistry::Remembered(std::int32_t id,
                                             const std::function<Handle<Component>()>& load) {
  auto known = state.components.find(id);
  // A component that went with its bundle is no miss: the bundle may be there again.
  if (known != state.components.end() && (!known->second || *known->second)) {
    return known->second.value_or(nullptr);
  }
  Handle<Component> found = load();
  if (found) {
    state.components[id] = found;
  } else if (!WaitsForItsBundle(id)) {
    // A miss is kept only when no bundle is outstanding. One noted earlier would still be returned
    // after the bundle had arrived, until the next rebuild.
    state.components[id] = std::nullopt;
  }
  return found;
}

Handle<Sprite> BundleRegistry::GetResourceImage(Resources resource) {
  return LoadAsset<Sprite>(ResourceValidator::CalculateCRC(resource));
}

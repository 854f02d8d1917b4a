#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

class BindableBase;
class Sprite;
enum class Resources : std::int32_t;
namespace Server {
struct AssetInfo;
}

/// Finds the game's assets by their ids: the id hash of an asset's name, as data and messages hold
/// it. 0 stands for no asset.
///
/// An asset lies in a bundle of the server's asset list or among the application's own files, which
/// count before all bundles: whoever changes a file of the content folder sees it at once.
class BundleRegistry {
 public:
  enum class Errors { Reported, Suppressed };

  /// T is a class of assets, or SceneObject for a template. Missing while the bundle isn't loaded,
  /// and where there is none of that class and id; an id that nobody knows is reported once.
  template <class T>
  static Handle<T> LoadAsset(std::int32_t id, Errors errors = Errors::Reported) {
    if constexpr (std::is_same_v<T, SceneObject>) {
      return LoadTemplate(id, errors);
    } else {
      return Handle<T>(static_cast<T*>(LoadAsset(typeid(T), id, errors).get()));
    }
  }
  /// The first component of its class in a template's root object.
  template <class T>
  static Handle<T> LoadComponent(std::int32_t id, Errors errors = Errors::Reported) {
    Handle<SceneObject> root = LoadTemplate(id, errors);
    return root ? root->Get<T>() : Handle<T>();
  }
  /// The same, remembered until the next asset list, also that its bundle has none.
  template <class T>
  static Handle<T> LoadComponentAndCache(std::int32_t id, Errors errors = Errors::Reported) {
    Handle<Component> found =
        Remembered(id, [&] { return Handle<Component>(LoadComponent<T>(id, errors)); });
    return Handle<T>(dynamic_cast<T*>(found.get()));
  }

  /// The asset list has it, and its bundle isn't loaded.
  static bool WaitsForItsBundle(std::int32_t id);
  /// For a cell whose asset does: its listeners hear of a change when the download is complete.
  static void TellOnceBundlesHaveCome(BindableBase& cell);

  static bool AssetExists(std::int32_t id) { return FindAssetInfo(id) != nullptr; }
  /// Empty for an unknown id.
  static std::string AssetName(std::int32_t id);
  static Handle<Sprite> GetResourceImage(Resources resource);

  /// Null for an unknown id. An asset in no bundle is the application's own.
  static const Server::AssetInfo* FindAssetInfo(std::int32_t id);
  /// Takes over the assets of the list in force.
  static void GenerateAssetLookup();
  /// Whoever keeps assets by their ids lets go of them.
  static Global<Event<>> _onClearCache;

 private:
  static Handle<Asset> LoadAsset(const std::type_info& type, std::int32_t id, Errors errors);
  static Handle<SceneObject> LoadTemplate(std::int32_t id, Errors errors);
  static Handle<Component> Remembered(std::int32_t id,
                                      const std::function<Handle<Component>()>& load);
};

/*
 * Finds assets by type and name, loads them from the content folder when they are first asked for,
 * and keeps them until they are cleared. Loaders register themselves as a Kind, whose folder and
 * extensions say where to look.
 */
#include "engine/assets/Assets.h"

#include <map>
#include <typeindex>

#include "engine/objects/Global.h"
#include "engine/platform/Folders.h"

namespace {

std::map<std::type_index, const Assets::Kind*>& Kinds() {
  // Kinds register while static objects are being set up, in no fixed order between source files.
  // Made on first use, the map is there for the first of them, and it is never destroyed.
  static auto& kinds = *new std::map<std::type_index, const Assets::Kind*>;
  return kinds;
}

using Store = std::map<std::pair<std::type_index, std::string>, std::unique_ptr<Asset>>;
Global<Store> store;

}  // namespace

Assets::Kind::Kind(const std::type_info& type, std::string folder,
                   std::vector<std::string> extensions, Load load)
    : type(type),
      folder(std::move(folder)),
      extensions(std::move(extensions)),
      load(std::move(load)) {
  Kinds().emplace(type, this);
}

Handle<Asset> Assets::Find(const std::type_info& type, std::string_view name) {
  std::pair<std::type_index, std::string> key(type, name);
  if (auto known = store.find(key); known != store.end()) return known->second.get();
  auto kind = Kinds().find(type);
  if (kind == Kinds().end()) return {};
  // The first extension with a file wins, so their order in the Kind matters. A name without a
  // file is not remembered and is looked for again next time; nor is one whose loading throws.
  for (const std::string& extension : kind->second->extensions) {
    std::filesystem::path file = Folders::content / kind->second->folder / (key.second + extension);
    if (!std::filesystem::is_regular_file(file)) continue;
    std::unique_ptr<Asset> asset = kind->second->load(file);
    asset->name = name;
    return store.emplace(key, std::move(asset)).first->second.get();
  }
  return {};
}

void Assets::Clear() { store.clear(); }

void Assets::ClearUnused() {
  // What is freed may hold handles itself, as a sprite does to its texture.
  while (std::erase_if(store, [](auto& entry) { return !entry.second->InUse(); })) {
  }
}

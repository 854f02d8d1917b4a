/*
 * Finds assets by type and name, loads them from content files on first request and keeps them
 * until they are cleared. Each asset type registers a Kind, which tells the lookup its folder,
 * extensions and load function. A load may ask for further assets, so lookups nest, and a stack of
 * running loads stops circles. Assets that outlive their bundle move from the store to a second
 * list, where no lookup meets them.
 */
#include "engine/content/Assets.h"

#include <algorithm>
#include <map>
#include <typeindex>

#include "engine/content/ContentValue.h"
#include "engine/values/Global.h"

namespace {

// Built on first use, as kinds register from the static initialisers of other files, whose order
// is not fixed.
std::map<std::type_index, const Assets::Kind*>& Kinds() {
  static auto& kinds = *new std::map<std::type_index, const Assets::Kind*>;
  return kinds;
}

struct Stored {
  std::unique_ptr<Asset> asset;
  const Bundle* bundle = nullptr;  // that it came out of
};
Global<std::map<std::pair<std::type_index, std::string>, Stored>> store;
Global<std::vector<std::unique_ptr<Asset>>> forgotten;  // but still in use

using Loading = std::pair<const Assets::Kind*, std::filesystem::path>;
Global<std::vector<Loading>> loading;  // what is read at the moment, the outermost first

/// Reads a file, which may ask for others, but not for itself.
std::unique_ptr<Asset> LoadFile(const Assets::Kind& kind, const ContentBytes& file) {
  constexpr std::size_t kDeepest = 20;
  Loading now(&kind, file.path);
  // A file that is already being read would load itself without end, so it is refused, as is a
  // 21st level.
  if (std::count(loading.begin(), loading.end(), now) || loading.size() == kDeepest) {
    throw ContentError(file.path.string() + ": contains itself or is nested too deep, by way of " +
                       loading.back().second.string());
  }
  loading.push_back(std::move(now));
  // Takes the entry off when the load throws, too, so a damaged file does not block later loads.
  struct Done {
    ~Done() { loading.pop_back(); }
  } done;
  return kind.load(file);
}

}  // namespace

Assets::Kind::Kind(const std::type_info& type, std::string folder,
                   std::vector<std::string> extensions, Load load)
    : type(type),
      folder(std::move(folder)),
      extensions(std::move(extensions)),
      load(std::move(load)) {
  // Keeps the pointer, so a Kind has to live as long as lookups are made. For a type registered
  // twice, the first stays.
  Kinds().emplace(type, this);
}

Handle<Asset> Assets::Find(const std::type_info& type, std::string_view name) {
  std::pair<std::type_index, std::string> key(type, name);
  if (auto known = store.find(key); known != store.end()) return known->second.asset.get();
  auto kind = Kinds().find(type);
  if (kind == Kinds().end()) return {};
  for (const std::string& extension : kind->second->extensions) {
    std::optional<ContentBytes> file =
        ContentBytes::Find(kind->second->folder + "/" + key.second + extension);
    if (!file) continue;
    std::unique_ptr<Asset> asset = LoadFile(*kind->second, *file);
    asset->name = name;
    Stored& stored = store[key] = {std::move(asset), file->bundle};
    return stored.asset.get();
  }
  // A miss is not stored, so the next request searches the files again.
  return {};
}

std::string Assets::NameOf(const std::filesystem::path& file) {
  std::string path = std::filesystem::path(file).replace_extension();
  std::size_t folder = path.find('/');
  return folder == path.npos ? "" : path.substr(folder + 1);
}

void Assets::Clear() {
  store.clear();
  forgotten.clear();
}

void Assets::ClearUnused() {
  // What is freed may hold handles itself, as a sprite does to its texture.
  while (std::erase_if(store, [](auto& entry) { return !entry.second.asset->InUse(); }) ||
         std::erase_if(forgotten, [](auto& asset) { return !asset->InUse(); })) {
  }
}

void Assets::Forget(const Bundle& bundle, bool free) {
  for (auto entry = store.begin(); entry != store.end();) {
    if (entry->second.bundle != &bundle) {
      ++entry;
      continue;
    }
    // Handles to it stay good; ClearUnused frees it once it is no longer in use.
    if (!free) forgotten.push_back(std::move(entry->second.asset));
    entry = store.erase(entry);
  }
}

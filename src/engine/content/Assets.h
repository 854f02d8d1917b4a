#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/ContentBytes.h"

/// The assets of the content, found by kind and name and loaded when first asked for.
class Assets {
 public:
  using Load = std::function<std::unique_ptr<Asset>(const ContentBytes& file)>;

  /// Missing when there is none of that name and kind. A damaged file throws ContentError.
  template <class T>
  static Handle<T> Find(std::string_view name) {
    return Handle<T>(static_cast<T*>(Find(typeid(T), name).get()));
  }
  static Handle<Asset> Find(const std::type_info& kind, std::string_view name);

  /// The name of what lies in a content file: "icons/gold" in "pictures/icons/gold.svg". Empty for
  /// a file that is in no kind's folder.
  static std::string NameOf(const std::filesystem::path& file);

  /// Frees everything that was loaded.
  static void Clear();
  /// Frees what is not in use.
  static void ClearUnused();
  /// What came out of the bundle is found no more; freed or not, handles to it tell.
  static void Forget(const Bundle& bundle, bool free);

  /// An asset type says where its files lie, once, in its own .cpp file. Of several files with one
  /// name, that with the first of the extensions counts:
  /// `static const Assets::Kind kind(typeid(Sound), "sounds", {".ogg", ".wav"}, &LoadSound);`
  struct Kind {
    Kind(const std::type_info& type, std::string folder, std::vector<std::string> extensions,
         Load load);
    const std::type_info& type;
    const std::string folder;
    const std::vector<std::string> extensions;
    const Load load;
  };
};

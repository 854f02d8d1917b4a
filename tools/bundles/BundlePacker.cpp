/*
 * Reads content folders into one map from path to bytes, shares it out among the bundles that the
 * manifest names, and writes the result to disk. The constructor does the packing: each bundle
 * takes its files out of looseFiles, has its pictures prepared and becomes one block of bytes, and
 * what remains stays loose. WriteHost and WriteApplication only write that finished state, both
 * through WriteBundles with a different priority limit. An index means the same bundle in
 * list.bundles and in bundles, so the two must grow together.
 */
#include "tools/bundles/BundlePacker.h"

#include "assets/BundleInfos.h"
#include "assets/BundleTiers.h"
#include "engine/content/Assets.h"
#include "engine/content/Bundle.h"
#include "engine/content/ContentFile.h"
#include "engine/objects/Content.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "protocol/Body.h"
#include "tools/bundles/PicturePacker.h"

namespace {

constexpr const char* kManifest = "bundles.json";

struct BundleManifest {
  int priority = 0;
  bool isDynamic = false, doNotUnloadAssets = false;
  std::vector<std::string> files;  // what their paths begin with
};
MEMBERS(BundleManifest, priority, isDynamic, doNotUnloadAssets, files)

using FilesByPath = std::map<std::string, std::string>;

FilesByPath ReadAll(const std::vector<std::filesystem::path>& folders) {
  FilesByPath files;
  for (const std::filesystem::path& folder : folders) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      std::string path = entry.path().lexically_relative(folder);
      if (path.starts_with("world/")) continue;  // what the local world says
      // A later folder's file replaces an earlier one's at the same path. The whole relative path
      // is compared with the manifest's name, so only one at a folder's root is left out.
      if (entry.is_regular_file() && path != kManifest) files[path] = Files::Read(entry).value();
    }
  }
  return files;
}

FilesByPath Take(FilesByPath& from, const ContentValue& beginnings) {
  FilesByPath taken;
  for (std::size_t i = 0; i < beginnings.Size(); ++i) {
    const std::string& beginning = beginnings.At(i).Text();
    // The map is sorted, so all paths with the same beginning lie side by side: "music/a" finds
    // "music/a.ogg" and "music/ab/c.ogg" in one run.
    auto first = from.lower_bound(beginning), last = first;
    while (last != from.end() && last->first.starts_with(beginning)) taken.insert(*last++);
    // A beginning also ends up here if earlier ones have already taken all its files, since taken
    // files leave the map.
    if (first == last) beginnings.At(i).Fail("no file is left that begins so");
    from.erase(first, last);
  }
  return taken;
}

ByteBuffer Body(const Server::AssetList& list) {
  ByteBuffer body;
  WriteBody(list, body);
  return body;
}

/// For everybody who plays on this machine.
void Write(const std::filesystem::path& file, std::string_view bytes) {
  using enum std::filesystem::perms;
  if (!Files::Write(file, bytes)) throw std::runtime_error("Can't write " + file.string());
  // Replaces the whole mode, 0644 in numbers, so the umask of whoever packs doesn't matter.
  std::filesystem::permissions(file, owner_write | owner_read | group_read | others_read);
}

}  // namespace

BundlePacker::BundlePacker(const std::vector<std::filesystem::path>& folders)
    : looseFiles(ReadAll(folders)) {
  std::map<std::int32_t, std::string> homes;  // of the assets: the bundle that each lies in
  // Without a manifest in the first folder there are no bundles, and everything stays loose.
  const ContentFile manifest({kManifest, Files::Read(folders.at(0) / kManifest).value_or("{}")});
  manifest.Value().ForEach([&](const std::string& name, const ContentValue& value) {
    BundleManifest settings;
    Content<BundleManifest>::Load(settings, value);
    FilesByPath files = Take(looseFiles, value["files"]);
    // Has to come before Pack and before the loop over the assets: it changes which files there
    // are, and both must see the final set.
    PackPictures(files, name);
    Bundle::Packed packed = Bundle::Pack(files);
    list.bundles.push_back({.bundleName = name,
                            .bundleHash = packed.version.ToText(),
                            .bundlePriority = settings.priority,
                            .isDynamic = settings.isDynamic,
                            .doNotUnloadAssets = settings.doNotUnloadAssets,
                            .sizeInBytes = std::int32_t(packed.bytes.size())});
    // Moves the bytes away, so their size has to be taken before, as the entry above does.
    bundles.push_back(std::move(packed.bytes));
    for (const auto& [path, _] : files) {
      std::string asset = Assets::NameOf(path);
      if (asset.empty()) continue;
      // The key is the hash, so two names with the same hash in different bundles are refused as
      // well. Files of one bundle may share a name, which is then listed once.
      auto [home, isNew] = homes.emplace(CRCUtils::GenerateInt(asset), name);
      if (home->second != name) value.Fail("\"" + asset + "\" lies in " + home->second + " too");
      if (isNew) list.assets.push_back({.bundleId = IdOf(list.bundles.back()), .assetName = asset});
    }
  });
  PackPictures(looseFiles, "application");
  for (const auto& [path, _] : looseFiles) {
    auto home = homes.find(CRCUtils::GenerateInt(Assets::NameOf(path)));
    if (home != homes.end())
      throw ContentError(path + ": its name lies in " + home->second + " too");
  }
  // Comes last because it covers the finished list: bundles or assets changed afterwards would no
  // longer match the hash.
  list.hash = CRCUtils::GenerateHashFromData(Body(list));
}

void BundlePacker::WriteBundles(const std::filesystem::path& folder,
                                std::int32_t belowPriority) const {
  for (std::size_t i = 0; i < bundles.size(); ++i) {
    const Server::BundleInfo& info = list.bundles[i];
    if (info.bundlePriority >= belowPriority) continue;
    Write(folder / (NameOf(info) + Bundle::kExtension), bundles[i]);
  }
  // The list is written whole, so it also names the bundles that the limit kept out of this
  // folder.
  Write(folder / "allassets.bytes", Body(list));
}

void BundlePacker::WriteHost(const std::filesystem::path& folder) const {
  WriteBundles(folder, BundleTiers::kEverything);
}

void BundlePacker::WriteApplication(const std::filesystem::path& folder) const {
  WriteBundles(folder / "AssetBundles", BundleTiers::kShippedBundlePriority);
  for (const auto& [path, bytes] : looseFiles) Write(folder / path, bytes);
}

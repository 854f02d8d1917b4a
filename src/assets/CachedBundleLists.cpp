/*
 * Keeps the asset list in the preferences as parallel texts, one for each field, in which the same
 * line number belongs to the same record. Saving writes these texts together with the download
 * path and the build code. Reading splits them into lines, joins them again by position and leaves
 * out incomplete records. The readers don't compare the build themselves, so a caller has to ask
 * IsCacheValidForBuild first.
 */
#include "assets/CachedBundleLists.h"

#include "diagnostics/CrashReporter.h"
#include "engine/language/NumberText.h"
#include "engine/platform/Preferences.h"
#include "protocol/Assets.h"

namespace {

constexpr const char* kBundleNames = "CachedBundleNames";
constexpr const char* kBundleChecksums = "CachedBundleChecksums";
constexpr const char* kBundlePriorities = "CachedBundlePriorities";
constexpr const char* kBundleDynamics = "CachedBundleDynamics";
constexpr const char* kDownloadPath = "CachedBundleDownloadPath";
constexpr const char* kVersion = "CachedBundleVersion";
constexpr const char* kFileNames = "CachedFileNames";
constexpr const char* kFileChecksums = "CachedFileChecksums";

/// One line for each record.
template <class Records, class TextOf>
void Save(const char* key, const Records& records, const TextOf& textOf) {
  std::string lines;
  // An empty value still gets its line break. Without it the following values would move up and be
  // joined with the wrong records.
  for (const auto& record : records) lines += textOf(record) + "\n";
  Preferences::Set(key, std::move(lines));
}

std::vector<std::string> Lines(const char* key) {
  std::vector<std::string> lines;
  std::string text = Preferences::Get(key).value_or("");
  for (std::size_t from = 0; from < text.size();) {
    // The last line may lack its break, and then the end of the text closes it. For "a\nb" the
    // first pass takes "a" and goes on at 2; the second finds no break, takes "b" up to 3 and ends
    // the loop. A break at the very end adds no empty line.
    std::size_t end = std::min(text.find('\n', from), text.size());
    std::string line = text.substr(from, end - from);
    while (line.ends_with('\r')) line.pop_back();
    lines.push_back(std::move(line));
    from = end + 1;
  }
  return lines;
}

}  // namespace

void CachedBundleLists::SaveCachedAssetInfo(const Server::AssetList& list) {
  using Bundle = Server::BundleInfo;
  using File = Server::FileInfo;
  Save(kBundleNames, list.bundles, [](const Bundle& b) { return b.bundleName.value_or(""); });
  Save(kBundleChecksums, list.bundles, [](const Bundle& b) { return b.bundleHash.value_or(""); });
  Save(kBundlePriorities, list.bundles, [](const Bundle& b) { return ToText(b.bundlePriority); });
  Save(kBundleDynamics, list.bundles, [](const Bundle& b) { return ToText(b.isDynamic); });
  Save(kFileNames, list.files, [](const File& f) { return f.fileName.value_or(""); });
  Save(kFileChecksums, list.files, [](const File& f) { return f.fileHash.value_or(""); });
  Preferences::Set(kDownloadPath, list.downloadPath);
  Preferences::Set(kVersion, CrashReporter::GetAppBuildCode());
}

bool CachedBundleLists::IsCacheValidForBuild() {
  std::string build = CrashReporter::GetAppBuildCode();
  // An empty build code matches nothing, not even an empty one that was stored.
  return !build.empty() && Preferences::Get(kVersion) == build;
}

std::vector<Server::BundleInfo> CachedBundleLists::Bundles() {
  std::vector<std::string> names = Lines(kBundleNames), checksums = Lines(kBundleChecksums),
                           priorities = Lines(kBundlePriorities), dynamics = Lines(kBundleDynamics);
  // The shortest text sets the count, so no index runs past an end: with 5 names but 4 priorities,
  // the first 4 records are read.
  std::size_t count =
      std::min({names.size(), checksums.size(), priorities.size(), dynamics.size()});
  std::vector<Server::BundleInfo> bundles;
  for (std::size_t i = 0; i < count; ++i) {
    std::optional<int> priority = Parse<int>(priorities[i]);
    std::optional<bool> isDynamic = Parse<bool>(dynamics[i]);
    // A record is dropped as a whole, by index, so the records after it still line up.
    if (names[i].empty() || checksums[i].empty() || !priority || !isDynamic) continue;
    bundles.push_back({.bundleName = names[i],
                       .bundleHash = checksums[i],
                       .bundlePriority = *priority,
                       .isDynamic = *isDynamic});
  }
  return bundles;
}

std::vector<Server::FileInfo> CachedBundleLists::Files() {
  std::vector<std::string> names = Lines(kFileNames), checksums = Lines(kFileChecksums);
  std::vector<Server::FileInfo> files;
  for (std::size_t i = 0; i < std::min(names.size(), checksums.size()); ++i) {
    if (names[i].empty() || checksums[i].empty()) continue;
    files.push_back({.fileName = names[i], .fileHash = checksums[i]});
  }
  return files;
}

std::string CachedBundleLists::DownloadPath() {
  return Preferences::Get(kDownloadPath).value_or("");
}

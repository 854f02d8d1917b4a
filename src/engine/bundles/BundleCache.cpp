/*
 * Finds asset bundles on the device by address and version, and downloads those that are missing.
 * A bundle may have been shipped with the content or kept in the cache folder; FileOf looks in
 * both. Fetch runs over many frames: it tries Load, downloads, has Keep check and write the file
 * on another thread, and then loads it from there. What came of it, bundle or error, is left in
 * the BundleFetch.
 */
#include "engine/bundles/BundleCache.h"

#include <cerrno>
#include <future>
#include <system_error>

#include "engine/content/ContentValue.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"
#include "engine/platform/WebRequest.h"

namespace {

using std::filesystem::path;

constexpr std::size_t kLargestBundle = 1 << 30;
/// So many seconds may bring nothing before a download begins anew, for the last time before it has
/// failed. When the phone has changed to another network nothing comes any more, but on a slow line
/// it only takes long.
constexpr int kLongestStalls[] = {5, 10, 30};

// Without a slash, rfind gives npos, and adding 1 makes that 0: the whole address is the name.
std::string NameIn(const std::string& address) { return address.substr(address.rfind('/') + 1); }

/// What the files of all versions of a bundle begin with.
std::string Prefix(const std::string& address) {
  // From the name alone, so a bundle that moves to another address still replaces its older files.
  return Format("{0:X8}-", CRCUtils::Generate(NameIn(address)));
}

/// Made of hashes only: no address leads out of the folder.
path PlaceOf(const std::string& address, Hash128 version) {
  return BundleCache::Folder() / Format("{0}{1:X8}-{2}{3}", Prefix(address),
                                        CRCUtils::Generate(address, CRCUtils::Case::AsIs),
                                        version.ToText(), Bundle::kExtension);
}

/// Empty where the device does not hold the bundle.
path FileOf(const std::string& address, Hash128 version) {
  if (!version) return {};
  for (const path& file :
       {BundleCache::ShippedFolder() / NameIn(address), PlaceOf(address, version)}) {
    // The shipped file bears no version in its name, so a file counts only if it says itself that
    // it is of this version.
    if (Bundle::VersionOf(file) == version) return file;
  }
  return {};
}

void RemoveOthers(const path& kept, const std::string& prefix) {
  // With an error code, a folder that can't be read gives an empty loop instead of an exception.
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(kept.parent_path(), error)) {
    if (entry.path() == kept || !entry.path().filename().string().starts_with(prefix)) continue;
    std::filesystem::remove(entry.path(), error);
  }
}

/// Answers with what went wrong. For a thread of its own: large files take their time.
std::string Keep(const std::string& bytes, const path& place, Hash128 version,
                 const std::string& prefix) {
  // Checked before it is written, and older versions go only after the writing has succeeded. A
  // bad download or a full disk thus costs nothing that was there.
  if (!Bundle::IsIntact(bytes, version)) return "damaged, or of another version";
  if (!Files::Write(place, bytes)) {
    return "can't be kept: " + std::generic_category().message(errno);
  }
  RemoveOthers(place, prefix);
  return "";
}

std::string Problem(const WebResponse& response) {
  return response.error.empty() ? "status " + ToText(response.status) : response.error;
}

}  // namespace

path BundleCache::ShippedFolder() { return Folders::content / "AssetBundles"; }
path BundleCache::Folder() { return Folders::temporaryCache / "bundles"; }

Hash128 BundleCache::ShippedVersion(const std::string& address) {
  return Bundle::VersionOf(ShippedFolder() / NameIn(address));
}

bool BundleCache::Holds(const std::string& address, Hash128 version) {
  return !FileOf(address, version).empty();
}

Handle<Bundle> BundleCache::Load(const std::string& address, Hash128 version) {
  path file = FileOf(address, version);
  if (file.empty()) return {};
  try {
    return Bundle::Load(file);
  } catch (const ContentError& error) {
    Log::Error(error.what());
    std::error_code ignored;
    // Removed, so that the broken file isn't found again and Fetch can go on to download it.
    std::filesystem::remove(file, ignored);
    return {};
  }
}

// Address and version are taken by value because the coroutine goes on after the caller's own
// strings may be gone.
Task BundleCache::Fetch(std::string address, Hash128 version, Ref<BundleFetch> fetch) {
  fetch->bundle = Load(address, version);
  if (fetch->bundle) co_return;
  // Without a scheme there is nothing to download from: such a bundle is on the device or nowhere.
  if (address.find("://") == address.npos) {
    fetch->error = address + ": not there in this version";
    co_return;
  }
  Ref<const WebResponse> response;
  for (const int longestStall : kLongestStalls) {
    response = Web::Send(
        {.address = address, .longestStall = longestStall, .largestAnswer = kLargestBundle});
    while (!response->done) {
      fetch->progressed(response->progress);
      co_await NextFrame();
    }
    // Only silence is worth another try; an answer, even a bad one, ends the loop. If nothing ever
    // comes, it gives up after 5 + 10 + 30 = 45 seconds.
    if (!response->timedOut) break;
  }
  if (!response->Succeeded()) {
    fetch->error = address + ": " + Problem(*response);
    co_return;
  }
  // The body is handed over by reference, as it may be large, so `response` has to outlive the
  // thread's work. It does even if the coroutine is destroyed early: `kept` is destroyed first,
  // and the future of std::async waits for its thread.
  auto kept = std::async(std::launch::async, &Keep, std::cref(response->body),
                         PlaceOf(address, version), version, Prefix(address));
  // Asks once and doesn't wait, so frames go on while the file is written.
  co_await Until(
      [&] { return kept.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  std::string problem = kept.get();
  if (problem.empty()) fetch->bundle = Load(address, version);
  if (!fetch->bundle) fetch->error = address + ": " + problem;
}

std::int64_t BundleCache::BytesInUse() {
  std::int64_t bytes = 0;
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(Folder(), error)) {
    bytes += std::int64_t(entry.file_size(error));
  }
  return bytes;
}

std::int64_t BundleCache::FreeBytes() {
  // The folder isn't there before the first download or after Clear, and the question needs a
  // place on the right disk.
  std::error_code ignored;
  std::filesystem::create_directories(Folder(), ignored);
  return Device::FreeBytes(Folder());
}

void BundleCache::Clear() {
  std::error_code error;
  // A folder that doesn't exist is no error here, so clearing twice is fine.
  std::filesystem::remove_all(Folder(), error);
  if (error) Log::Error("Can't empty " + Folder().string() + ": " + error.message());
}

#pragma once

#include <string>

#include "engine/content/Bundle.h"
#include "engine/values/Callback.h"
#include "engine/values/Ref.h"
#include "engine/values/Task.h"

/// A bundle on its way.
struct BundleFetch {
  Callback<void(float)> progressed;  // told once a frame how much of the download is done, 0 to 1
  Handle<Bundle> bundle;
  std::string error;  // why there is none
};

/// The bundles on the device, each by its address and version: those that came with the
/// application, and those that were downloaded.
///
/// The application's own count for every address that ends in their name. A downloaded one counts
/// only for the address that it came from, and stays until another takes its place under its name.
class BundleCache {
 public:
  static bool Holds(const std::string& address, Hash128 version);
  /// Missing where the device does not hold it, or holds only damaged bytes.
  static Handle<Bundle> Load(const std::string& address, Hash128 version);
  /// Loads it, after downloading it where the device does not hold it. Done once the task is over.
  static Task Fetch(std::string address, Hash128 version, Ref<BundleFetch> fetch);

  /// Of what was downloaded.
  static std::int64_t BytesInUse();
  /// Room for more.
  static std::int64_t FreeBytes();
  static void Clear();

  /// Of the application's own copy; none where it has none.
  static Hash128 ShippedVersion(const std::string& address);
  /// Where the application brings its bundles along, and where the others are kept.
  static std::filesystem::path ShippedFolder();
  static std::filesystem::path Folder();
};

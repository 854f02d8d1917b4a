#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <vector>

#include "engine/content/Hash128.h"
#include "engine/values/Handle.h"

/// Files of the content in one, to be downloaded and kept on the device. While a bundle is loaded,
/// they are found like those of the content folder.
///
/// The first line of a bundle holds its version, which is the checksum of all that follows. The
/// second names the files with their sizes and checksums; then come their bytes.
class Bundle : public Trackable {
 public:
  static constexpr const char* kExtension = ".bundle";

  /// Throws a ContentError when the file is missing, no bundle, or not whole.
  static Handle<Bundle> Load(const std::filesystem::path& file);
  static const std::vector<std::unique_ptr<Bundle>>& Loaded();

  /// What becomes of the assets that were made of its files: those that stay are there for who
  /// holds them, but are found no more.
  enum class Assets { Go, Stay };
  void Unload(Assets assets);

  bool Holds(const std::string& path) const { return parts_.contains(path); }
  /// Throws a ContentError when these bytes are damaged, and has the bundle fetched anew at the
  /// next start.
  std::string Read(const std::string& path) const;

  /// What the first line says; none for a file that is no bundle.
  static Hash128 VersionOf(const std::filesystem::path& file);
  /// Whether these are the bytes of a bundle in that version, every one as it was packed.
  static bool IsIntact(std::string_view bytes, Hash128 version);

  struct Packed {
    std::string bytes;
    Hash128 version;
  };
  /// Of these files, by their path from the content folder.
  static Packed Pack(const std::map<std::string, std::string>& files);

 private:
  explicit Bundle(const std::filesystem::path& file);

  struct Part {
    std::int64_t start = 0, size = 0;
    std::uint32_t checksum = 0;
  };

  std::filesystem::path file_;
  mutable std::ifstream in_;
  std::map<std::string, Part> parts_;
};

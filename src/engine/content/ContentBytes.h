#pragma once

#include <filesystem>
#include <optional>
#include <string>

class Bundle;

/// A file of the content as it is. It lies in the content folder or in a loaded bundle; where both
/// have one of that path, the folder's counts.
struct ContentBytes {
  std::filesystem::path path;  // from the content folder: "pictures/white.svg"
  std::string bytes;
  const Bundle* bundle = nullptr;  // that it came out of

  static std::optional<ContentBytes> Find(const std::filesystem::path& path);
  /// Throws a ContentError when there is none.
  static ContentBytes Read(const std::filesystem::path& path);
};

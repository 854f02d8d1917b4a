#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Whole files, read and written on the frame's thread. Nothing here throws: a full disk or a
/// read-only folder is an answer.
class Files {
 public:
  /// Nothing when the file is missing or can't be read.
  static std::optional<std::string> Read(const std::filesystem::path& file);
  /// Replaces the file in one step: whatever happens meanwhile, it holds either the old bytes or
  /// the new ones. Makes missing folders. Answers whether the new bytes are on the disk; if not,
  /// errno says why.
  static bool Write(const std::filesystem::path& file, std::string_view bytes);
  static bool Append(const std::filesystem::path& file, std::string_view bytes);
};

#pragma once

#include <memory>
#include <string>

/// A typeface with its bold and italic cuts. Characters that it lacks come from the machine's font
/// for their script, so every player's name can be read.
class Font {
 public:
  /// A TrueType or OpenType file. Throws when it cannot be read, with the file's name.
  static std::shared_ptr<const Font> Load(const std::string& file);
  /// What texts are shown in when nothing else is said.
  static std::shared_ptr<const Font> Default();

  virtual ~Font() = default;

  std::string name;
};

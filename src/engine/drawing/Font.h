#pragma once

#include <array>
#include <memory>
#include <string>

class FontFile;

/// A typeface with its bold and italic cuts. Characters that it lacks come from the machine's font
/// for their script, so every player's name can be read.
class Font {
 public:
  /// A TrueType or OpenType file, or the name of one of the machine's fonts. "X-Regular" finds
  /// "X-Bold" and "X-Italic" beside it. Throws when it cannot be read, with the file's name.
  explicit Font(const std::string& file);
  /// What texts are shown in when nothing else is said.
  static const std::shared_ptr<const Font>& Default();

  std::string name;

  /// The file to take letters from, and what has to be done to them to look bold or italic.
  struct Cut {
    const FontFile* file = nullptr;
    bool embolden = false, slant = false;
    bool operator==(const Cut&) const = default;
  };
  Cut CutFor(char32_t character, bool bold, bool italic) const;
  /// Of the regular cut, as parts of the letters' size.
  float Ascent() const;
  float Descent() const;

 private:
  std::array<Cut, 4> cuts_;
};

#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class FontFile;

/// A typeface with its bold and italic cuts. Characters that it lacks come from the machine's font
/// for their script, so every player's name can be read.
class Font {
 public:
  /// A TrueType or OpenType file, or the name of one of the machine's fonts. "X-Regular" finds
  /// "X-Bold" and "X-Italic" beside it. Where the machine has none of that name, its usual font
  /// takes the place, and says so in `name`. Throws when a file cannot be read, with its name, and
  /// on a machine without fonts.
  explicit Font(const std::string& file);
  /// The same for files that lie somewhere else: `read` gives the bytes of those that there are.
  using Read = std::function<std::optional<std::string>(const std::string& file)>;
  Font(const std::string& file, const Read& read);
  /// What texts are shown in when nothing else is said. Throws on a machine without fonts.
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

#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"

/// Emojis are pictures of one atlas, not letters of a font: `pictures/emojis`, and `emojis.txt`
/// with a line for each: its code points ("1f600", "1f1ef-1f1f5" for a flag), and x, y, width and
/// height in parts of the atlas. The build draws those of `tools/bundles/emojis.txt`.
class EmojiManager {
 public:
  struct Place {
    int unit = 0;  // of the text without emojis, in 16-bit units
    Rect picture;
  };

  /// Puts a wide space in place of every emoji, and tells where they stood. Where the text keeps
  /// its length, what is left of the emoji has no width.
  static std::vector<Place> ProcessEmojiString(std::string& text, bool keepsLength = false);
  /// What e-mail addresses and passwords have never held.
  static std::string StripEmojis(std::string_view text);
};

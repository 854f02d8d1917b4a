#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Colour8.h"

struct LetterStyle {
  float size = 16;
  bool bold = false, italic = false;
  Colour8 colour;
  bool operator==(const LetterStyle&) const = default;
};

/// A text in 16-bit units without its tags, each with its style and its place in the given text.
struct StyledText {
  std::u16string units;
  std::vector<LetterStyle> styles;
  std::vector<int> styleOf;  ///< index into styles
  std::vector<int> source;
  int sourceLength = 0;
};

/// Reads the tags <b>, <i>, <size=20> and <color=#rrggbb>, also with two digits for the opacity or
/// with a name. Tags that are not closed, not opened or say nothing are shown as they stand.
StyledText ReadRichText(std::string_view text, const LetterStyle& style);
StyledText ReadPlainText(std::string_view text, const LetterStyle& style);

/// A text whose tags are shown as they stand, for a place in another that may have tags of its own.
std::string TagsAsText(std::string_view text);

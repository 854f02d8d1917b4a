#pragma once

#include "engine/drawing/Font.h"
#include "engine/drawing/RichText.h"

/// A glyph and where it goes from the pen's position, in pixels.
struct ShapedGlyph {
  Font::Cut cut;
  uint32_t index = 0;
  float size = 0, x = 0, y = 0, advance = 0;
};

/// What one 16-bit unit of a text shows. A character of several units has all of it on the first.
struct Letter {
  float advance = 0;  ///< pixels
  int firstGlyph = 0, glyphCount = 0;
  uint8_t level = 0;  ///< nesting of writing directions; odd ones run to the left
  bool startsCharacter = false;
  bool mayStartLine = false;
};

struct ShapedText {
  std::vector<Letter> letters;
  std::vector<ShapedGlyph> glyphs;
  bool runsToTheLeft = false;
};

ShapedText ShapeText(const StyledText& text, const Font& font, float pixelsPerUnit);

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// How much of each pixel a letter covers, placed from the pen's position on the line of writing.
struct GlyphBitmap {
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<uint8_t> coverage;  ///< the top row first
};

/// One opened font file. Lengths are parts of the letters' size.
class FontFile {
 public:
  /// Opened files stay open. Null when there is none, or nothing in it that can be drawn.
  static const FontFile* Open(const std::string& file);
  /// The same from the file's bytes. Throws when they are no font.
  static const FontFile& Open(const std::string& name, std::string bytes);
  ~FontFile();

  float ascent = 0, descent = 0;

  bool Has(char32_t character) const;

  struct Glyph {
    uint32_t index = 0;
    int unit = 0;  ///< where its character starts in the text
    float advance = 0, x = 0, y = 0;
  };
  /// The glyphs of a part of a text from left to right, joined and placed as its script wants.
  std::vector<Glyph> Shape(std::u16string_view text, int first, int count, bool rightToLeft) const;

  struct Drawing {
    float size = 0, shiftRight = 0;  ///< pixels
    bool embolden = false, slant = false;
    bool operator==(const Drawing&) const = default;
  };
  GlyphBitmap Draw(uint32_t glyph, const Drawing& drawing) const;

 private:
  struct Impl;
  FontFile(const std::string& name, std::unique_ptr<Impl> impl);
  std::unique_ptr<Impl> impl_;
};

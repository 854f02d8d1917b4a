#pragma once

#include <memory>
#include <unordered_map>

#include "engine/drawing/FontFile.h"
#include "engine/drawing/Picture.h"
#include "engine/math/Rect.h"

/// A picture that collects the glyphs of texts, each drawn once. When it is full, later texts start
/// a larger one, and this one lasts as long as the texts that use it.
class GlyphSheet {
 public:
  struct Glyph {
    const FontFile* file = nullptr;
    uint32_t index = 0;
    FontFile::Drawing drawing;
    bool operator==(const Glyph&) const = default;
  };
  /// A place in the picture, in texture coordinates, and in pixels from the pen.
  struct Entry {
    Rect texture, area;
  };

  static std::shared_ptr<GlyphSheet> Current();
  static std::shared_ptr<GlyphSheet> StartNext();

  explicit GlyphSheet(int side);
  /// Null when there is no room left.
  const Entry* Find(const Glyph& glyph);
  const Picture& Pixels() const { return picture_; }

 private:
  struct Hash {
    size_t operator()(const Glyph& glyph) const;
  };
  bool Place(const GlyphBitmap& bitmap, Entry& entry);

  Picture picture_;
  std::unordered_map<Glyph, Entry, Hash> entries_;
  int x_ = 1, top_ = 1, rowHeight_ = 0;
};

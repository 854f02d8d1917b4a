/*
 * Fills one square picture with the letters of texts, so that a glyph that has found its place
 * need not be drawn again. Find reserves an entry and lets Place put the pixels into rows; when
 * that fails it answers null, and a caller can go on with the sheet from StartNext. Current and
 * StartNext share one static pointer, so a replaced sheet lives on only through its other holders.
 */
#include "engine/drawing/GlyphSheet.h"

namespace {

constexpr int kFirstSide = 1024, kLargestSide = 2048;

std::shared_ptr<GlyphSheet>& CurrentSheet() {
  static auto sheet = std::make_shared<GlyphSheet>(kFirstSide);
  return sheet;
}

Rect MakeRect(int x, int y, int width, int height) {
  return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
          static_cast<float>(height)};
}

}  // namespace

std::shared_ptr<GlyphSheet> GlyphSheet::Current() { return CurrentSheet(); }

std::shared_ptr<GlyphSheet> GlyphSheet::StartNext() {
  // Doubles up to the limit, 1024 to 2048; after that each new sheet has 2048 again.
  int side = std::min(CurrentSheet()->Pixels().Width() * 2, kLargestSide);
  return CurrentSheet() = std::make_shared<GlyphSheet>(side);
}

GlyphSheet::GlyphSheet(int side) : picture_(side, side, {255, 255, 255, 0}) {
  picture_.name = "letters";
  picture_.reduces = false;  // neighbours would run into each other
}

size_t GlyphSheet::Hash::operator()(const Glyph& glyph) const {
  auto& [size, shift, embolden, slant] = glyph.drawing;
  size_t hash = std::hash<const void*>()(glyph.file) * 31 + glyph.index;
  hash = (hash * 31 + std::hash<float>()(size)) * 31 + std::hash<float>()(shift);
  return hash * 4 + embolden * 2 + slant;
}

const GlyphSheet::Entry* GlyphSheet::Find(const Glyph& glyph) {
  auto [at, isNew] = entries_.try_emplace(glyph);
  if (isNew && !Place(glyph.file->Draw(glyph.index, glyph.drawing), at->second)) {
    // Takes the reserved entry out again, or the next search would find a glyph without a place.
    entries_.erase(at);
    return nullptr;
  }
  return &at->second;
}

/// Rows from the top, each as high as its highest glyph, with a free pixel around every glyph.
bool GlyphSheet::Place(const GlyphBitmap& bitmap, Entry& entry) {
  int side = picture_.Width();
  if (x_ + bitmap.width >= side) {
    x_ = 1;
    top_ += rowHeight_ + 1;
    rowHeight_ = 0;
  }
  if (x_ + bitmap.width >= side || top_ + bitmap.height >= side) return false;
  for (int row = 0; row < bitmap.height; ++row) {
    Colour8* pixels = picture_.Edit({top_ + row, 1}) + x_;
    for (int i = 0; i < bitmap.width; ++i) pixels[i].a = bitmap.coverage[row * bitmap.width + i];
  }
  // Rows count from the top but texture coordinates from below: at side 1024, a glyph 10 high in
  // row 1 starts at 1013.
  Rect texture = MakeRect(x_, side - top_ - bitmap.height, bitmap.width, bitmap.height);
  float scale = 1 / static_cast<float>(side);
  entry.texture = {texture.x * scale, texture.y * scale, texture.width * scale,
                   texture.height * scale};
  entry.area = MakeRect(bitmap.left, bitmap.top - bitmap.height, bitmap.width, bitmap.height);
  x_ += bitmap.width + 1;
  rowHeight_ = std::max(rowHeight_, bitmap.height);
  return true;
}

/*
 * Opens font files, shapes text with HarfBuzz and draws letters with FreeType. Both Open functions
 * put the bytes in a HarfBuzz blob, from which the constructor sets up both libraries, and keep
 * the font for the whole run. Shape turns text into glyph numbers and positions, measured in parts
 * of the letter size; Draw turns one such number into a bitmap. Draw changes the FreeType face and
 * Shape refills a shared buffer, so calls must not overlap.
 */
#include "engine/drawing/FontFile.h"

#include <ft2build.h>
#include <hb.h>

#include <stdexcept>

#include "engine/language/CRCUtils.h"
#include "engine/language/Numbers.h"

#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

FT_Library Library() {
  // Created once; when this throws, the next call tries again.
  static FT_Library library = [] {
    FT_Library created = nullptr;
    if (FT_Init_FreeType(&created) != 0) throw std::runtime_error("no letters can be drawn");
    return created;
  }();
  return library;
}

// Lets unique_ptr free what a C library made, with the library's own function as part of the type.
template <class T, void (*Free)(T*)>
struct Release {
  void operator()(T* object) const { Free(object); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Release<T, Free>>;

/// 26 bits before the point, 6 behind it.
FT_F26Dot6 Fixed(float pixels) { return ToInt<FT_F26Dot6>(pixels * 64); }

GlyphBitmap Copy(const FT_GlyphSlot& slot) {
  const FT_Bitmap& from = slot->bitmap;
  GlyphBitmap to{slot->bitmap_left,
                 slot->bitmap_top,
                 static_cast<int>(from.width),
                 static_cast<int>(from.rows),
                 {}};
  // Goes row by row, as pitch is the step between rows and may exceed the width: with width 5 and
  // pitch 8, 3 bytes are left out after each row. The copy has no gaps.
  for (unsigned row = 0; row < from.rows; ++row) {
    const uint8_t* pixels = from.buffer + static_cast<ptrdiff_t>(row) * from.pitch;
    to.coverage.insert(to.coverage.end(), pixels, pixels + from.width);
  }
  return to;
}

}  // namespace

struct FontFile::Impl {
  // Stands before `bytes`, so that it is destroyed after the blob that points into it.
  std::string own;  // what the bytes lie in, unless that is a file
  Owned<hb_blob_t, hb_blob_destroy> bytes;
  FT_Face face = nullptr;
  Owned<hb_font_t, hb_font_destroy> shaper;
  float unitsPerSize = 1;
};

const FontFile* FontFile::Open(const std::string& file) {
  static std::map<std::string, std::unique_ptr<FontFile>> opened;
  // A file that fails leaves null in the map and is not tried again.
  auto [font, isNew] = opened.try_emplace(file);
  if (!isNew) return font->second.get();
  auto impl = std::make_unique<Impl>();
  impl->bytes.reset(hb_blob_create_from_file_or_fail(file.c_str()));
  if (!impl->bytes) return nullptr;
  try {
    font->second.reset(new FontFile(file, std::move(impl)));
  } catch (const std::runtime_error&) {
    return nullptr;  // texts are shown all the same
  }
  return font->second.get();
}

const FontFile& FontFile::Open(const std::string& name, std::string bytes) {
  static std::map<std::string, std::unique_ptr<FontFile>> opened;
  // Keyed by content, so equal bytes under two names share one font. The hash has to be taken
  // before the bytes are moved.
  auto& font = opened[CRCUtils::GenerateHashFromData(bytes)];
  if (font) return *font;
  auto impl = std::make_unique<Impl>();
  // Moved to its final place first, since the blob keeps the pointer and makes no copy.
  impl->own = std::move(bytes);
  impl->bytes.reset(hb_blob_create(impl->own.data(), unsigned(impl->own.size()),
                                   HB_MEMORY_MODE_READONLY, nullptr, nullptr));
  font.reset(new FontFile(name, std::move(impl)));
  return *font;
}

FontFile::FontFile(const std::string& name, std::unique_ptr<Impl> impl) : impl_(std::move(impl)) {
  unsigned size = 0;
  auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(impl_->bytes.get(), &size));
  // FreeType goes on reading from these bytes as long as the face exists.
  if (FT_New_Memory_Face(Library(), bytes, size, 0, &impl_->face) != 0 ||
      !FT_IS_SCALABLE(impl_->face)) {
    throw std::runtime_error(name + ": not a font");
  }
  Owned<hb_face_t, hb_face_destroy> face(hb_face_create(impl_->bytes.get(), 0));
  // The font holds its own reference to the HarfBuzz face, so the local one may go.
  impl_->shaper.reset(hb_font_create(face.get()));
  impl_->unitsPerSize = impl_->face->units_per_EM;
  // FreeType counts the descender as negative below the baseline. With 1000 units per size, 800
  // and -200 become 0.8 and 0.2.
  ascent = impl_->face->ascender / impl_->unitsPerSize;
  descent = -impl_->face->descender / impl_->unitsPerSize;
}

FontFile::~FontFile() {
  // Runs before impl_ is destroyed, so the face goes while its bytes are still there.
  if (impl_->face) FT_Done_Face(impl_->face);
}

bool FontFile::Has(char32_t character) const {
  // Index 0 is the glyph for missing characters.
  return FT_Get_Char_Index(impl_->face, character) != 0;
}

std::vector<FontFile::Glyph> FontFile::Shape(std::u16string_view text, int first, int count,
                                             bool rightToLeft) const {
  static Owned<hb_buffer_t, hb_buffer_destroy> buffer(hb_buffer_create());
  hb_buffer_clear_contents(buffer.get());
  // Gets the whole text, though only `count` units from `first` on are shaped, so that letters at
  // the edges can join as their neighbours demand. Clusters count from the start of the text, not
  // from `first`.
  hb_buffer_add_utf16(buffer.get(), reinterpret_cast<const uint16_t*>(text.data()),
                      static_cast<int>(text.size()), static_cast<unsigned>(first), count);
  hb_buffer_guess_segment_properties(buffer.get());
  // Comes after the guess, so the caller's direction replaces the guessed one. Right-to-left
  // glyphs still come out in display order, from left to right.
  hb_buffer_set_direction(buffer.get(), rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  // Optional ligatures would make one glyph of letters that are shown one by one.
  const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                   {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
  hb_shape(impl_->shaper.get(), buffer.get(), features, 2);

  unsigned glyphCount = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &glyphCount);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), nullptr);
  std::vector<Glyph> glyphs;
  for (unsigned i = 0; i < glyphCount; ++i) {
    // After shaping, `codepoint` holds the glyph's number in the font, no longer a character.
    // Places are in font units: an advance of 600 at 1000 units per size becomes 0.6.
    glyphs.push_back({infos[i].codepoint, static_cast<int>(infos[i].cluster),
                      places[i].x_advance / impl_->unitsPerSize,
                      places[i].x_offset / impl_->unitsPerSize,
                      places[i].y_offset / impl_->unitsPerSize});
  }
  return glyphs;
}

GlyphBitmap FontFile::Draw(uint32_t glyph, const Drawing& drawing) const {
  FT_Face face = impl_->face;
  // Light hinting keeps the letters' widths and puts only their horizontal strokes on whole pixels.
  if (FT_Set_Char_Size(face, 0, Fixed(drawing.size), 0, 0) != 0 ||
      FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
      face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
    // A glyph that can't be loaded, or has no outline, gives an empty bitmap.
    return {};
  }
  FT_Outline* outline = &face->glyph->outline;
  // At size 48 the strokes grow by 2 pixels.
  if (drawing.embolden) FT_Outline_Embolden(outline, Fixed(drawing.size / 24));
  if (drawing.slant) {
    // In 16.16 fixed point 0x3800 is 0.21875, so a point 32 pixels up moves 7 to the right.
    FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(outline, &lean);
  }
  // Changes to the outline have to come before rendering. The shift goes in steps of 1/64 pixel,
  // so 0.25 becomes 16.
  FT_Outline_Translate(outline, Fixed(drawing.shiftRight), 0);
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
  // The face uses its slot again for the next glyph, so the pixels have to be copied out.
  return Copy(face->glyph);
}

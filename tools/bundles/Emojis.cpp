/*
 * Draws a list of emojis into one atlas picture and writes a text file that tells where each of
 * them stands. main reads the list and hands it to Draw together with an EmojiFont. For each emoji
 * the font shapes the text into a single glyph and centres its bitmap in a square, and Draw copies
 * that square at half size into the next cell of the grid. Problems found by Check travel as
 * exceptions to main, which prints them and returns a failure.
 */
#include <ft2build.h>
#include <hb-ft.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <vector>

#include "engine/drawing/Picture.h"
#include "engine/language/Utf16.h"

#include FT_FREETYPE_H

namespace {

/// The font's pictures are 136 pixels wide, three times as large as texts show them: a half will
/// do.
constexpr int kFontSide = 136, kSide = kFontSide / 2, kPitch = kSide + 4;

void Check(bool isFine, const std::string& problem) {
  if (!isFine) throw std::runtime_error(problem);
}

/// The pictures of a font that has pictures for letters.
class EmojiFont {
 public:
  explicit EmojiFont(const std::string& file) {
    // The chain stops at the first failure, so no step works with a library or face that wasn't
    // made. FT_Select_Size fails for a font without bitmap sizes, which turns away fonts that have
    // only outlines.
    Check(FT_Init_FreeType(&library_) == 0 && FT_New_Face(library_, file.c_str(), 0, &face_) == 0 &&
              FT_Select_Size(face_, 0) == 0,
          file + ": no font with pictures");
    // Made after the size is selected, because HarfBuzz takes its scale from the face as it is
    // now.
    shaper_ = hb_ft_font_create(face_, nullptr);
  }
  // A copy would free the same three handles a second time.
  EmojiFont(const EmojiFont&) = delete;
  ~EmojiFont() {
    // The shaper uses the face and the face belongs to the library, so they go in the reverse
    // order of their making.
    hb_font_destroy(shaper_);
    FT_Done_Face(face_);
    FT_Done_FreeType(library_);
  }

  /// In the middle of a square.
  Picture Draw(const std::string& emoji) const {
    Check(FT_Load_Glyph(face_, Glyph(emoji), FT_LOAD_COLOR) == 0, emoji + " can't be drawn");
    // This bitmap belongs to the face's one glyph slot: the next FT_Load_Glyph overwrites it, so
    // it is copied out before this method returns.
    const FT_Bitmap& bitmap = face_->glyph->bitmap;
    const int width = int(bitmap.width), height = int(bitmap.rows);
    Check(bitmap.pixel_mode == FT_PIXEL_MODE_BGRA && width <= kFontSide && height <= kFontSide,
          emoji + " has no picture of the usual size");
    Picture picture(kFontSide, kFontSide);
    // A bitmap of 136 by 128 pixels gets left 0 and top 4.
    const int left = (kFontSide - width) / 2, top = (kFontSide - height) / 2;
    for (int row = 0; row < height; ++row) {
      // The pitch is the distance between rows in bytes, which can be more than four times the
      // width.
      const unsigned char* from = bitmap.buffer + row * bitmap.pitch;
      Colour8* to = picture.Edit({top + row, 1}) + left;
      for (int x = 0; x < width; ++x, from += 4) {
        const int alpha = from[3];
        auto full = [&](int channel) {  // the font multiplies its colours by their alpha
          // Undoes the multiplication: a channel of 64 with alpha 128 becomes 64 * 255 / 128 =
          // 127. Alpha 0 is handled apart, as it would divide by zero.
          return std::uint8_t(alpha == 0 ? 0 : std::min(255, channel * 255 / alpha));
        };
        // FreeType stores blue, green, red, alpha, hence the indices from 2 down to 0.
        to[x] = {full(from[2]), full(from[1]), full(from[0]), std::uint8_t(alpha)};
      }
    }
    return picture;
  }

 private:
  /// Several characters can be one picture, as those of a flag are.
  unsigned Glyph(const std::string& emoji) const {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, emoji.c_str(), -1, 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper_, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    // If shaping leaves several glyphs, the font has no joint picture for these characters. That
    // counts as glyph 0, the one for missing characters, and is refused below.
    const unsigned glyph = count == 1 ? glyphs[0].codepoint : 0;
    // The glyph infos lie inside the buffer, so the number is copied out first; and Check may
    // throw, so the buffer is freed before it.
    hb_buffer_destroy(buffer);
    Check(glyph != 0, "the font has no picture for " + emoji);
    return glyph;
  }

  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
};

/// "1f1ef-1f1f5"
std::string Codes(std::string_view emoji) {
  std::ostringstream codes;
  codes << std::hex;
  while (!emoji.empty()) {
    const Character character = FirstCharacter(emoji);
    // The position is still 0 before the first code, so only later ones get a dash.
    codes << (codes.tellp() > 0 ? "-" : "") << std::uint32_t(character.code);
    emoji.remove_prefix(character.text.size());
  }
  return codes.str();
}

void Draw(const EmojiFont& font, const std::vector<std::string>& emojis,
          const std::filesystem::path& folder) {
  // Ten emojis give 4 columns and (10 + 3) / 4 = 3 rows, an atlas of 288 by 216 pixels. An empty
  // list would divide by zero in the next line; main refuses it beforehand.
  const int columns = int(std::ceil(std::sqrt(double(emojis.size()))));
  const int rows = (int(emojis.size()) + columns - 1) / columns;
  Picture atlas(columns * kPitch, rows * kPitch);
  std::filesystem::create_directories(folder / "pictures");
  std::ofstream places(folder / "emojis.txt");
  for (int i = 0; i < int(emojis.size()); ++i) {
    const Picture picture = font.Draw(emojis[std::size_t(i)]);
    // A cell is four pixels wider than its picture. The offset of 2 spreads them around it, so
    // neighbours stand four pixels apart.
    const int left = i % columns * kPitch + 2, top = i / columns * kPitch + 2;
    for (int row = 0; row < kSide; ++row) {
      std::copy_n(picture.Half().Row(row), kSide, atlas.Edit({top + row, 1}) + left);
    }
    // Left, bottom, width and height are fractions of the atlas, with the vertical one counted
    // from below. In an atlas of 288 by 216 the first emoji has left 2 / 288 and bottom 1 - 70 /
    // 216.
    places << Codes(emojis[std::size_t(i)]) << ' ' << float(left) / float(atlas.Width()) << ' '
           << 1 - float(top + kSide) / float(atlas.Height()) << ' '
           << float(kSide) / float(atlas.Width()) << ' ' << float(kSide) / float(atlas.Height())
           << '\n';
  }
  atlas.SavePng(folder / "pictures/emojis.png");
  // Flushing brings out write errors that the stream's destructor would swallow.
  Check(bool(places.flush()), "emojis.txt can't be written");
}

}  // namespace

// draw-emojis <font> <list of emojis> <folder for "pictures/emojis.png" and "emojis.txt">
int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "Usage: draw-emojis FONT LIST OUTPUT\n";
    return 2;
  }
  try {
    std::ifstream list(arguments[2]);
    // Splits at any white space. A list that can't be opened reads as empty and fails at the next
    // check.
    const std::vector<std::string> emojis{std::istream_iterator<std::string>(list), {}};
    Check(!emojis.empty(), std::string(arguments[2]) + ": no emojis");
    Draw(EmojiFont(arguments[1]), emojis, arguments[3]);
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return EXIT_FAILURE;
  }
}

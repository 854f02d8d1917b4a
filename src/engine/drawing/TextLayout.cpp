/*
 * Breaks a text into rows that fit an area and writes their lines, carets and glyph quads into a
 * TextLayout. The Builder shapes the text in its constructor; Build then breaks, measures, leaves
 * out and places the rows before it adds glyphs. Later steps read what earlier ones left in rows_
 * and pens_, so their order matters. The Builder counts in pixels, with heights growing upwards
 * except inside a Row, and divides by scale_ when it writes results. MoveInto and IndexAt work on
 * a finished layout without shaping it again.
 */
#include "engine/drawing/TextLayout.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <cmath>
#include <limits>
#include <utility>

#include "engine/drawing/GlyphSheet.h"
#include "engine/drawing/ShapedText.h"

namespace {

/// A line in the making, in pixels.
struct Row {
  int first = 0, end = 0;
  float width = 0;            ///< without the blanks at its end, which hang over the edge
  float top = 0, height = 0;  ///< from the top of the first row downwards
  float ascent = 0;
};

/// U+2001 holds the place of an image and is none.
bool IsBlank(char16_t unit) { return (u_isUWhiteSpace(unit) && unit != 0x2001) || unit == 0x200b; }

/// A rectangle that was not laid out yet may have any size.
float Sound(float length) { return std::abs(length) < 1e6f ? length : 0; }

/// How much of the free room goes before the text: none, half or all of it.
float Before(int alignment, float room) {
  return std::round(room * static_cast<float>(alignment) / 2);
}

/// The upper edge of a text, in pixels.
float TopOf(TextAlignment alignment, float areaHeight, float textHeight) {
  // Alignments count three columns to a row, so 4 is the middle of the middle row: a text of 40 in
  // 100 pixels has its top at 100 - 30 = 70.
  return std::round(areaHeight) - Before(static_cast<int>(alignment) / 3, areaHeight - textHeight);
}

/// Builds one layout, in pixels until the results are written.
class Builder {
 public:
  Builder(std::string_view text, const TextSettings& settings, Vector2 area)
      : settings_(settings),
        font_(settings.font ? *settings.font : *Font::Default()),
        scale_(settings.pixelsPerUnit > 0 ? settings.pixelsPerUnit : 1),
        area_(Vector2{Sound(area.x), Sound(area.y)} * scale_) {
    LetterStyle style{settings.size, settings.bold, settings.italic, settings.colour};
    text_ = settings.richText ? ReadRichText(text, style) : ReadPlainText(text, style);
    shaped_ = ShapeText(text_, font_, scale_);
    count_ = static_cast<int>(text_.units.size());
  }

  void Build(TextLayout& to) {
    BreakLines();
    MeasureRows();
    to.breaksWords = breaksWords_;
    to.preferredWidth = std::ceil(WidthWithoutBreaks()) / scale_;
    to.preferredHeight = (rows_.back().top + rows_.back().height) / scale_;
    LeaveOutRows();
    PlaceRows(to);
    AddGlyphs(to);
  }

 private:
  void BreakLines() {
    // A little more than the width, which may be a rounded sum of the same letters.
    float width = settings_.wrap ? area_.x + 0.01f : std::numeric_limits<float>::infinity();
    int first = 0, lineStart = 0, characterStart = 0;
    float x = 0;
    auto startRow = [&](int at) {
      rows_.push_back({first, at});
      first = at;
      x = 0;
    };
    for (int i = 0; i < count_; ++i) {
      const Letter& letter = shaped_.letters[i];
      if (letter.mayStartLine) lineStart = i;
      if (letter.startsCharacter) characterStart = i;
      x += letter.advance;
      // The last place in this row where a line may start, or else the character at hand. Starts
      // from earlier rows do not count.
      int next = lineStart > first ? lineStart : characterStart;
      // Blanks do not break a row, and a row keeps at least one character, or a narrow area would
      // loop for ever.
      if (x > width && next > first && !IsBlank(text_.units[i])) {
        breaksWords_ |= next != lineStart;
        startRow(next);
        // The letters moved down are counted again. With 10 pixels each and a width of 45, "ab cd"
        // overflows at d; the row ends behind the blank and c begins the next.
        i = next - 1;
      } else if (text_.units[i] == '\n') {
        startRow(i + 1);
      }
    }
    // Even an empty text or one that ends in a line break gets this last row, so rows_.back() is
    // valid from here on.
    startRow(count_);
  }

  float WidthWithoutBreaks() const {
    float widest = 0, x = 0;
    for (int i = 0; i < count_; ++i) {
      x = text_.units[i] == '\n' ? 0 : x + shaped_.letters[i].advance;
      widest = std::max(widest, x);
    }
    return widest;
  }

  void MeasureRows() {
    float top = 0;
    for (Row& row : rows_) {
      float size = 0, x = 0;
      for (int i = row.first; i < row.end; ++i) {
        x += shaped_.letters[i].advance;
        if (!IsBlank(text_.units[i])) row.width = x;
        size = std::max(size, text_.styles[text_.styleOf[i]].size);
      }
      if (size == 0) size = settings_.size;
      row.ascent = std::round(font_.Ascent() * size * scale_);
      row.height = row.ascent + std::round(font_.Descent() * size * scale_);
      row.top = top;
      // Spacing moves the next row only: two rows of 20 with a spacing of 1.5 reach down to 50.
      top += std::round(row.height * settings_.lineSpacing);
    }
  }

  void LeaveOutRows() {
    if (!settings_.cut) return;
    while (rows_.size() > 1 && rows_.back().top + rows_.back().height > area_.y + 0.5f) {
      rows_.pop_back();
    }
  }

  void PlaceRows(TextLayout& to) {
    int column = static_cast<int>(settings_.alignment) % 3;
    float top = TopOf(settings_.alignment, area_.y, rows_.back().top + rows_.back().height);
    to.top = top / scale_;
    to.visibleCharacters = Source(rows_.back().end);
    to.carets.assign(text_.sourceLength + 1, {-1, 0});
    pens_.resize(count_);
    for (const Row& row : rows_) {
      float room = area_.x - row.width;
      bool hidesStart = room < 0 && shaped_.runsToTheLeft;
      // Text that runs to the left keeps its right edge, where it begins, in view: 130 pixels in
      // 100 start at -30.
      float left = hidesStart ? std::round(room) : Before(column, room);
      to.lines.push_back({row.first == 0 ? 0 : Source(row.first), Source(row.end), left / scale_,
                          row.width / scale_, (top - row.top - row.height) / scale_,
                          row.height / scale_});
      PlaceRow(row, {left, top - row.top - row.ascent}, to);
    }
    FillCarets(to);
  }

  /// Tags share the caret of what follows them, and what was left out that of the end.
  void FillCarets(TextLayout& to) const {
    if (to.carets.back().line < 0) to.carets.back() = to.carets[to.visibleCharacters];
    // Backwards, so that a gap takes a caret that is already filled.
    for (int i = text_.sourceLength - 1; i >= 0; --i) {
      if (to.carets[i].line < 0) to.carets[i] = to.carets[i + 1];
    }
  }

  int Source(int unit) const { return unit < count_ ? text_.source[unit] : text_.sourceLength; }

  void PlaceRow(const Row& row, Vector2 pen, TextLayout& to) {
    int line = static_cast<int>(to.lines.size()) - 1, count = row.end - row.first;
    std::vector<uint8_t> levels(count);
    std::vector<int> order(count);
    float hanging = 0;  // a paragraph that runs to the left hangs its last blanks out there
    bool atEnd = true;
    for (int i = count - 1; i >= 0; --i) {
      const Letter& letter = shaped_.letters[row.first + i];
      atEnd &= IsBlank(text_.units[row.first + i]);
      // Blanks at the end take the paragraph's direction, so that they end up at its outer edge
      // and not between words.
      levels[i] = atEnd ? shaped_.runsToTheLeft : letter.level;
      if (atEnd) hanging += letter.advance;
    }
    if (shaped_.runsToTheLeft) pen.x -= hanging;
    ubidi_reorderVisual(levels.data(), count, order.data());
    // Stands when the row is empty; otherwise the last unit sets it again. A row placed after this
    // one then claims the same caret, which puts it at the start of the new line.
    to.carets[Source(row.end)] = {line, pen.x / scale_};
    for (int i : order) {
      int unit = row.first + i;
      float before = pen.x, after = before + shaped_.letters[unit].advance;
      pens_[unit] = pen;
      pen.x = after;
      // A letter that runs to the left begins on its right: if it spans 10 to 16, its caret is at
      // 16.
      if (levels[i] & 1) std::swap(before, after);
      to.carets[text_.source[unit]] = {line, before / scale_};
      if (unit == row.end - 1) to.carets[Source(row.end)] = {line, after / scale_};
    }
  }

  void AddGlyphs(TextLayout& to) const {
    auto sheet = GlyphSheet::Current();
    if (!AddGlyphs(*sheet, to)) {
      // A layout has one picture, so all its glyphs go into the new sheet, not just those that
      // found no room.
      sheet = GlyphSheet::StartNext();
      AddGlyphs(*sheet, to);
    }
    to.picture = {sheet, &sheet->Pixels()};
  }

  /// False when the sheet had no room for some of them.
  bool AddGlyphs(GlyphSheet& sheet, TextLayout& to) const {
    bool complete = true;
    to.triangles.Clear();
    to.triangles.vertices.resize(static_cast<size_t>(text_.sourceLength) * 4);
    for (int unit = 0; unit < rows_.back().end; ++unit) {
      const Letter& letter = shaped_.letters[unit];
      Colour8 colour = text_.styles[text_.styleOf[unit]].colour;
      // Vertices are found by source place, tags included: source 4 owns vertices 16 to 19. Units
      // without a glyph keep four corners at the pen and cover nothing.
      int quad = text_.source[unit] * 4;
      Vector2 pen = pens_[unit];
      for (int i = 0; i < 4; ++i) to.triangles.vertices[quad + i] = {pen / scale_, colour, {}};
      for (int i = letter.firstGlyph; i < letter.firstGlyph + letter.glyphCount; ++i) {
        complete &= AddGlyph(shaped_.glyphs[i], pen, colour, quad, sheet, to.triangles);
        pen.x += shaped_.glyphs[i].advance;
        quad = static_cast<int>(to.triangles.vertices.size());  // further ones follow all units
      }
    }
    return complete;
  }

  bool AddGlyph(const ShapedGlyph& glyph, Vector2 pen, Colour8 colour, int quad, GlyphSheet& sheet,
                Triangles& to) const {
    // Small letters are drawn for each quarter of a pixel, so that they stand evenly.
    constexpr float kLargestDrawn = 200, kSmall = 32;
    // Size 20 at x 10.3 rounds to 10.25: the glyph is drawn with an offset of 0.25 and its quad
    // placed from 10.
    float steps = glyph.size < kSmall ? 4 : 1;
    float x = std::round((pen.x + glyph.x) * steps) / steps, y = std::round(pen.y + glyph.y);
    float drawnSize = std::min(glyph.size, kLargestDrawn), enlarged = glyph.size / drawnSize;
    auto* entry = sheet.Find({glyph.cut.file,
                              glyph.index,
                              {drawnSize, x - std::floor(x), glyph.cut.embolden, glyph.cut.slant}});
    if (!entry) return false;
    if (entry->area.width == 0) return true;
    Vector2 corner = Vector2{std::floor(x), y} + entry->area.Min() * enlarged;
    Vector2 size = entry->area.Size() * enlarged;
    if (quad == static_cast<int>(to.vertices.size())) to.vertices.resize(to.vertices.size() + 4);
    to.SetRect(quad, Rect::Between(corner / scale_, (corner + size) / scale_), entry->texture,
               colour);
    return true;
  }

  const TextSettings& settings_;
  const Font& font_;
  // Has to stay before area_, whose initialiser multiplies by it.
  float scale_;
  Vector2 area_;
  StyledText text_;
  ShapedText shaped_;
  int count_ = 0;
  bool breaksWords_ = false;
  std::vector<Row> rows_;
  std::vector<Vector2> pens_;
};

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextSettings& settings, Vector2 area) {
  Builder(text, settings, area).Build(*this);
}

void TextLayout::MoveInto(float height, const TextSettings& settings) {
  float scale = settings.pixelsPerUnit > 0 ? settings.pixelsPerUnit : 1;
  float next = TopOf(settings.alignment, Sound(height) * scale, preferredHeight * scale) / scale;
  // Only heights change, so carets, which hold a line and an x, stay right. A text at the top of
  // an area grown from 50 to 80 moves up by 30.
  float up = next - std::exchange(top, next);
  for (Line& line : lines) line.bottom += up;
  for (Vertex& vertex : triangles.vertices) vertex.position.y += up;
}

int TextLayout::IndexAt(Vector2 point) const {
  int line = 0;
  while (line + 1 < static_cast<int>(lines.size()) && point.y < lines[line].bottom) ++line;
  int best = lines.empty() ? 0 : lines[line].first;
  // Begins at the line's first caret and leaves it to the check of the line to pass over later
  // ones, so a point right of a broken line finds a caret in that line.
  for (int i = best; i < static_cast<int>(carets.size()); ++i) {
    // Of several at one place the last: the others are inside of a character.
    bool nearer = std::abs(carets[i].x - point.x) <= std::abs(carets[best].x - point.x);
    if (carets[i].line == line && nearer) best = i;
  }
  return best;
}

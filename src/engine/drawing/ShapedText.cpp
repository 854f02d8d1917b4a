/*
 * Turns a styled text into glyphs measured in pixels, with one Letter for each unit. ShapeText
 * first has FindLineStarts and FindDirections fill in where lines may start and which way letters
 * run, then ChooseCuts pick a font cut for each unit. Neighbouring units with the same cut, style
 * and level go to ShapeRun together. The levels have to be known by then, since they both divide
 * the runs and give their direction.
 */
#include "engine/drawing/ShapedText.h"

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "engine/drawing/FontFile.h"

namespace {

constexpr char16_t kBreakHere = 0x200b, kImage = 0x2001;
constexpr char16_t kNothing = 0x2060;  // fills the length of what an image stands for
constexpr float kTabInSpaces = 4;

template <class T, void (*Free)(T*)>
struct Release {
  void operator()(T* object) const { Free(object); }
};

int Length(const std::u16string& text) { return static_cast<int>(text.size()); }

/// Japanese writes foreign words in these letters, and a middle dot between them.
bool IsKatakana(char16_t unit) { return unit >= 0x30a1 && unit <= 0x30ff && unit != 0x30fb; }

/// A text that marks where its lines may break is not broken by the rules of its script.
void FindLineStarts(const std::u16string& text, std::vector<Letter>& letters) {
  if (text.find(kBreakHere) != text.npos) {
    for (size_t i = 1; i < text.size(); ++i) {
      // With several spaces, only the unit after the last of them may start a line, so that a new
      // line does not begin with a space.
      letters[i].mayStartLine = text[i - 1] == kBreakHere || (text[i - 1] == ' ' && text[i] != ' ');
    }
    return;
  }
  UErrorCode error = U_ZERO_ERROR;
  // Opened once and shared by all calls that get here, each of which sets its own text on it, so
  // they must not overlap.
  static const std::unique_ptr<UBreakIterator, Release<UBreakIterator, ubrk_close>> breaks(
      ubrk_open(UBRK_LINE, "", nullptr, 0, &error));
  ubrk_setText(breaks.get(), text.data(), Length(text), &error);
  if (U_FAILURE(error)) return;
  for (int at = ubrk_next(breaks.get()); at > 0 && at < Length(text);
       at = ubrk_next(breaks.get())) {
    letters[at].mayStartLine = !IsKatakana(text[at - 1]) || !IsKatakana(text[at]);
  }
  bool isBehindImage = false;
  for (size_t i = 0; i < text.size(); ++i) {  // images beside each other are no word
    if (text[i] == kImage && isBehindImage) letters[i].mayStartLine = true;
    if (text[i] != kNothing) isBehindImage = text[i] == kImage;
  }
}

void FindDirections(const std::u16string& text, ShapedText& shaped) {
  constexpr char16_t kFirstHebrew = 0x590;
  if (std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < kFirstHebrew; })) {
    return;
  }
  UErrorCode error = U_ZERO_ERROR;
  std::unique_ptr<UBiDi, Release<UBiDi, ubidi_close>> directions(ubidi_open());
  ubidi_setPara(directions.get(), text.data(), Length(text), UBIDI_DEFAULT_LTR, nullptr, &error);
  const UBiDiLevel* levels = ubidi_getLevels(directions.get(), &error);
  if (U_FAILURE(error)) return;
  for (int i = 0; i < Length(text); ++i) shaped.letters[i].level = levels[i];
  // Each paragraph has levels of its own, but this takes the first one's direction for the whole
  // text.
  shaped.runsToTheLeft = ubidi_getParaLevel(directions.get()) & 1;
}

bool IsMark(char32_t character) {
  return U_GET_GC_MASK(static_cast<UChar32>(character)) & (U_GC_M_MASK | U_GC_CF_MASK);
}

/// The cut for each unit. Marks stay with the letter that they stand on.
std::vector<Font::Cut> ChooseCuts(const StyledText& text, const Font& font) {
  std::vector<Font::Cut> cuts(text.units.size());
  for (int i = 0; i < Length(text.units);) {
    int first = i;
    UChar32 character = 0;
    U16_NEXT(text.units.data(), i, Length(text.units), character);
    const LetterStyle& style = text.styles[text.styleOf[first]];
    // With a cut of its own a mark would fall into another run and be shaped apart from its
    // letter.
    bool follows = first > 0 && IsMark(character);
    Font::Cut cut = follows ? cuts[first - 1] : font.CutFor(character, style.bold, style.italic);
    std::fill(cuts.begin() + first, cuts.begin() + i, cut);
  }
  return cuts;
}

void ShapeRun(const StyledText& text, int first, int end, const Font::Cut& cut, float pixelsPerUnit,
              ShapedText& shaped) {
  float size = text.styles[text.styleOf[first]].size * pixelsPerUnit;
  auto& letters = shaped.letters;
  bool toTheLeft = letters[first].level & 1;
  for (auto& glyph : cut.file->Shape(text.units, first, end - first, toTheLeft)) {
    Letter& letter = letters[glyph.unit];
    // Readers count on from firstGlyph, so the glyphs of one unit have to arrive one after
    // another.
    if (letter.glyphCount++ == 0) letter.firstGlyph = static_cast<int>(shaped.glyphs.size());
    // Units that no glyph names, such as the second half of a surrogate pair, keep false and no
    // width.
    letter.startsCharacter = true;
    letter.advance += glyph.advance * size;
    shaped.glyphs.push_back(
        {cut, glyph.index, size, glyph.x * size, glyph.y * size, glyph.advance * size});
  }
  for (int i = first; i < end; ++i) {
    if (!u_iscntrl(text.units[i])) continue;
    // The glyphs stay in the list but are no longer counted. A tab is as wide as four spaces
    // wherever it stands: 4 pixels a space give 16.
    letters[i].glyphCount = 0;
    letters[i].advance = text.units[i] == '\t'
                             ? cut.file->Shape(u" ", 0, 1, false)[0].advance * size * kTabInSpaces
                             : 0;
  }
}

}  // namespace

ShapedText ShapeText(const StyledText& text, const Font& font, float pixelsPerUnit) {
  ShapedText shaped;
  shaped.letters.resize(text.units.size());
  FindLineStarts(text.units, shaped.letters);
  FindDirections(text.units, shaped);
  std::vector<Font::Cut> cuts = ChooseCuts(text, font);
  auto alike = [&](int a, int b) {
    return cuts[a] == cuts[b] && text.styleOf[a] == text.styleOf[b] &&
           shaped.letters[a].level == shaped.letters[b].level;
  };
  // A run that ends at 3 is followed by one that starts at 3 and reaches at least to 4.
  for (int first = 0, end = 1; first < Length(text.units); first = end++) {
    while (end < Length(text.units) && alike(first, end)) ++end;
    ShapeRun(text, first, end, cuts[first], pixelsPerUnit, shaped);
  }
  return shaped;
}

/*
 * Edits a string with a caret and an anchor, both counted in UTF-16 units, while the string itself
 * is indexed in bytes. Insert and RemoveSelection therefore turn a place into an offset by
 * measuring the text cut off there. Insert and Erase both go through RemoveSelection, which leaves
 * caret and anchor together where the selection began.
 */
#include "engine/widgets/TextEditor.h"

#include <unicode/ubrk.h>

#include "engine/drawing/RichText.h"
#include "engine/language/Utf16.h"

namespace {

struct CloseBreaks {
  void operator()(UBreakIterator* breaks) const { ubrk_close(breaks); }
};

/// Where the character ends or starts that lies before or after a place.
int Beside(std::string_view text, int place, bool after) {
  std::u16string units = ReadPlainText(text, {}).units;
  UErrorCode error = U_ZERO_ERROR;
  // The iterator reads units without copying them, so units must outlive it.
  std::unique_ptr<UBreakIterator, CloseBreaks> breaks(
      ubrk_open(UBRK_CHARACTER, "", units.data(), int(units.size()), &error));
  if (U_FAILURE(error)) return place;
  int found = after ? ubrk_following(breaks.get(), place) : ubrk_preceding(breaks.get(), place);
  return found == UBRK_DONE ? place : found;
}

}  // namespace

int TextEditor::Length() const { return int(Utf16Length(text_)); }
int TextEditor::CharacterBefore() const { return Beside(text_, caret_, false); }
int TextEditor::CharacterAfter() const { return Beside(text_, caret_, true); }

void TextEditor::Replace(std::string_view text) {
  // With 10 units and the caret at 8, a new text of 5 puts it at 3; one of 1 puts it at 0.
  int behind = Length() - caret_;
  text_ = greatestLength > 0 ? Utf16Cut(text, 0, std::size_t(greatestLength)) : text;
  caret_ = anchor_ = std::max(Length() - behind, 0);
}

void TextEditor::Insert(std::string_view typed) {
  RemoveSelection();
  // The selection is gone by now, so its length counts as room.
  if (greatestLength > 0) {
    typed = Utf16Cut(typed, 0, std::size_t(std::max(greatestLength - Length(), 0)));
  }
  text_.insert(Utf16Cut(text_, 0, std::size_t(caret_)).size(), typed);
  caret_ = anchor_ = caret_ + int(Utf16Length(typed));
}

void TextEditor::Erase(int otherEnd) {
  // At either end of the text both places stay equal, and nothing is removed.
  if (anchor_ == caret_) anchor_ = otherEnd;
  RemoveSelection();
}

void TextEditor::RemoveSelection() {
  int first = std::min(caret_, anchor_), end = std::max(caret_, anchor_);
  std::size_t from = Utf16Cut(text_, 0, std::size_t(first)).size();
  text_.erase(from, Utf16Cut(text_, 0, std::size_t(end)).size() - from);
  caret_ = anchor_ = first;
}

void TextEditor::MoveTo(int place, bool select) {
  caret_ = std::clamp(place, 0, Length());
  if (!select) anchor_ = caret_;
}

void TextEditor::SelectAll() {
  anchor_ = 0;
  caret_ = Length();
}

#pragma once

#include <string>
#include <string_view>

/// A text that is being edited, with its caret and selection. Places are counted in 16-bit units,
/// and never lie inside what the player sees as one character.
class TextEditor {
 public:
  int greatestLength = 0;  ///< 0: none

  const std::string& Text() const { return text_; }
  int Length() const;
  int Caret() const { return caret_; }
  /// What lies between here and the caret is selected.
  int Anchor() const { return anchor_; }

  /// For a text from elsewhere: the caret keeps its distance from the end.
  void Replace(std::string_view text);
  /// Types into the place of the selection what there is room for.
  void Insert(std::string_view typed);
  /// Removes the selection, or without one the character before or after the caret.
  void EraseBefore() { Erase(CharacterBefore()); }
  void EraseAfter() { Erase(CharacterAfter()); }

  void MoveTo(int place, bool select);
  void SelectAll();
  int CharacterBefore() const;
  int CharacterAfter() const;

 private:
  void Erase(int otherEnd);
  void RemoveSelection();

  std::string text_;
  int caret_ = 0, anchor_ = 0;
};

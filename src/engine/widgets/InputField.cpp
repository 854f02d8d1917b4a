/*
 * Turns each frame's typed events into edits of editor_, and shows the result in the display text
 * with a caret over it. OnSelect begins the editing and EndEditing ends it; in between, OnUpdate
 * hands the events to Take, which changes editor_ and then assigns the text property. OnChanged
 * receives that assignment just as it does one made by code: it brings editor_ and the property
 * into line, draws the text and tells the listeners. ShowCaret comes after an edit or a move, and
 * shifts the whole display inside the field so that the caret stays in view.
 */
#include "engine/widgets/InputField.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/language/Utf16.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/InputCaret.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/widgets/Text.h"
#include "engine/world/Camera.h"

using Entry = InputField::Entry;

MEMBERS(InputField, text, greatestLength, entry, severalLines, editingSprite, display, placeholder,
        takesEffect, onValueChanged, onEndEdit, onEnter, wasCancelled, IsEditing, EndEditing)
ENUM_MEMBERS(Entry, Any, Number, Password)

namespace {

/// Of the line with the caret.
bool RunsToTheLeft(const TextLayout& layout, int caret) {
  const int number = layout.carets.at(std::size_t(caret)).line;
  const TextLayout::Line& line = layout.lines.at(std::size_t(number));
  const TextLayout::Caret* end = &layout.carets[std::size_t(line.end)];
  if (end->line != number) --end;  // that one begins the next line
  return end->x < layout.carets[std::size_t(line.first)].x;
}

/// Where a rectangle lies on the screen, in pixels.
Rect OnScreen(const RectTransform& rect) {
  auto corners = rect.WorldCorners();
  return Rect::Between(Canvas::ScreenPoint(rect, corners[0]),
                       Canvas::ScreenPoint(rect, corners[2]));
}

}  // namespace

void InputField::OnCreate() {
  BaseHookRuns<InputField, "OnCreate">();
  // The limit goes in before the text, so that a text that is too long is cut at once. told_ takes
  // the result too, so the starting text is not announced as a change.
  editor_.greatestLength = greatestLength;
  editor_.Replace(*text);
  text.Silent() = told_ = editor_.Text();
  if (!display) return;
  display->richText = false;
  display->wrap = severalLines;
  // The resting place of the display: ShowCaret measures its shift from here, and EndEditing goes
  // back to it.
  displayAt_ = *RectTransform::Of(*display).anchoredPosition;
  ShowText();
}

void InputField::OnDisable() {
  BaseHookRuns<InputField, "OnDisable">();
  OnDeselect(nullptr);  // whoever hides the field leaves it
  Selectable::OnDisable();
}

void InputField::OnChanged(const void* property) {
  BaseHookRuns<InputField, "OnChanged">();
  Selectable::OnChanged(property);
  if (property != &text && property != &greatestLength) return;
  // A change during the editing counts as the player's, one at any other time as made by code.
  isPlayers_ = editing_;
  editor_.greatestLength = greatestLength;
  // A text that came out of the editor is not put back into it. A new limit has to go through
  // Replace even where the text is the same, as that is what cuts it.
  if (editor_.Text() != *text || property == &greatestLength) editor_.Replace(*text);
  text.Silent() = editor_.Text();
  ShowText();
  // Compares after the cut: with a limit of 3 and "abc" told last, setting "abcd" ends as "abc"
  // again, and no event follows.
  if (std::exchange(told_, *text) != *text) onValueChanged(*text);
}

void InputField::OnPointerDown(PointerEventData& data) {
  Selectable::OnPointerDown(data);
  if (!CanBeUsed() || !display) return;
  if (!editing_) OnSelect();  // it kept the focus after Enter
  const RectTransform& area = RectTransform::Of(*display);
  // The display itself is shifted while a long text scrolls, so meeting its present rectangle
  // already allows for the scrolling. The lower left corner is taken off because the layout counts
  // from there. Where the ray misses the plane, the caret stays.
  std::optional<Vector2> finger = ScreenRay(data.position, *this).On(area);
  if (data.clickCount > 1) {
    editor_.SelectAll();
  } else if (finger) {
    editor_.MoveTo(display->Layout().IndexAt(*finger - area.LocalRect().Min()), false);
  }
  ShowCaret();
}

void InputField::OnSelect() {
  if (editing_ || !CanBeUsed()) return;
  editing_ = true;
  wasCancelled = false;
  before_ = *text;
  ShowState();
  editor_.MoveTo(editor_.Length(), false);
  if (display) {
    SceneObject& object = SceneObject::NewRect("caret", display->GetTransform());
    // Anchored to all corners with no size of its own, the caret object covers the display and
    // moves along with it.
    RectTransform& rect = *object.GetTransform().AsRect();
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 1};
    rect.sizeDelta = {0, 0};
    caret_ = object.Add<InputCaret>();
    caret_->text = display;
    caret_->colour = *display->colour;
    caret_->catchesTouches = false;
  }
  ShowCaret();
}

void InputField::OnDeselect(const PointerEventData*) { EndEditing(); }

void InputField::EndEditing() {
  // Clearing the flag first makes a second call return here, even one from a listener below, so
  // onEndEdit is told once for each editing.
  if (!std::exchange(editing_, false)) return;
  ShowState();
  Input::textArea = std::nullopt;
  if (caret_) caret_->Object().Destroy();
  if (display) RectTransform::Of(*display).anchoredPosition = displayAt_;
  // Kept aside because a listener that assigns the text runs OnChanged with editing_ already
  // false, which would clear isPlayers_.
  const bool isPlayers = isPlayers_;
  onEndEdit(*text);  // who hears of it may tidy it up
  isPlayers_ = isPlayers && !text->empty();
}

void InputField::OnUpdate() {
  BaseHookRuns<InputField, "OnUpdate">();
  if (!editing_) return;
  Input::textArea = OnScreen(RectTransform::Of(*this));
  for (const InputEvent& event : Input::Typed()) {
    // Asked again for each event, since an Enter or Back among them ends the editing and what
    // follows is then not this field's.
    if (editing_) Take(event);
  }
}

void InputField::Take(const InputEvent& event) {
  if (event.kind == InputEvent::Kind::Text) return TypeIn(event.text);
  switch (event.key) {
    case Key::Enter:
      if (severalLines) return TypeIn("\n");
      EndEditing();
      return onEnter();
    case Key::Tab:
      return LeadOn(event.shift);
    case Key::Back:
      Input::Use(Key::Back);
      // Set before EndEditing, so that those who hear onEndEdit can already read it. The former
      // text is also put back first, and onEndEdit passes that one on.
      wasCancelled = true;
      if (takesEffect) text = before_;
      return EndEditing();
    case Key::Backspace:
      editor_.EraseBefore();
      break;
    case Key::Delete:
      editor_.EraseAfter();
      break;
    case Key::SelectAll:
      editor_.SelectAll();
      break;
    default:
      MoveCaret(event);
  }
  text = editor_.Text();
  ShowCaret();
}

/// From the last one to the first.
void InputField::LeadOn(bool back) {
  const Canvas* page = Canvas::RootOf(*this);
  if (!page) return;
  auto fields = page->Object().GetAllInChildren<InputField>(SceneObject::Inactive::Skipped);
  std::erase_if(fields, [](const Handle<InputField>& field) { return !field->CanBeUsed(); });
  const auto here = std::find(fields.begin(), fields.end(), this);
  if (here == fields.end()) return;
  // Going back is a step of one less than the count, which avoids an index below 0: with 3 fields,
  // from index 0, (0 + 2) % 3 is 2, the last.
  const std::size_t step = back ? fields.size() - 1 : 1;
  StartTask(PassFocus(fields[(std::size_t(here - fields.begin()) + step) % fields.size()]));
}

/// What was typed in this frame is not meant for the next one.
Task InputField::PassFocus(Handle<InputField> next) {
  co_await EndOfFrame();
  // The field may have gone during the wait, so the handle is tested only now. A page with a
  // single field leads back to this one, and nothing happens.
  if (next && next != this) next->Select();
}

// For numbers only digits and a leading minus pass. Digits of other scripts become ASCII ones, and
// the minus counts only with the caret at 0 and nothing accepted before it: "1-2" gives "12".
void InputField::TypeIn(std::string_view typed) {
  std::string figures;
  for (const Character& character : Characters(typed)) {
    const int digit = u_charDigitValue(UChar32(character.code));  // keyboards have those of scripts
    if (digit >= 0) figures += char('0' + digit);
    if (character.code == '-' && editor_.Caret() == 0 && figures.empty()) figures += '-';
  }
  editor_.Insert(entry == Entry::Number ? figures : typed);
  text = editor_.Text();
  ShowCaret();
}

void InputField::MoveCaret(const InputEvent& event) {
  int to = editor_.Caret();
  const bool toTheLeft = display && RunsToTheLeft(display->Layout(), to);
  switch (event.key) {
    case Key::Left:
    case Key::Right:
      // In a line that runs to the right, Left goes to the character before and Right to the one
      // after; in a line that runs to the left it is the other way round.
      to = (event.key == Key::Left) == toTheLeft ? editor_.CharacterAfter()
                                                 : editor_.CharacterBefore();
      break;
    case Key::Up:
      to = PlaceBeside(-1);
      break;
    case Key::Down:
      to = PlaceBeside(1);
      break;
    case Key::Home:
      to = 0;
      break;
    case Key::End:
      to = editor_.Length();
      break;
    default:
      return;
  }
  editor_.MoveTo(to, event.shift);
}

/// The place above or below the caret.
int InputField::PlaceBeside(int lines) const {
  if (!display) return editor_.Caret();
  const TextLayout& layout = display->Layout();
  const TextLayout::Caret& caret = layout.carets.at(std::size_t(editor_.Caret()));
  int line = caret.line + lines;
  if (line < 0) return 0;
  if (line >= int(layout.lines.size())) return editor_.Length();
  const TextLayout::Line& row = layout.lines[std::size_t(line)];
  // Keeps the caret's x and aims at the middle of the row, so that the row's edges cannot decide
  // for a neighbour.
  return layout.IndexAt({caret.x, row.bottom + row.height / 2});
}

void InputField::ShowText() {
  if (placeholder) placeholder->SetEnabled(text->empty());
  if (!display) return;
  std::string shown = *text;
  if (entry == Entry::Password) {
    shown.clear();
    // One dot for each 16-bit unit, not for each character, because the editor's caret is used as
    // an index into this text's layout. A character of two units shows two dots.
    for (int i = 0; i < editor_.Length(); ++i) shown += "•";
  }
  display->text = shown;
  if (editing_) ShowCaret();
}

/// Moves the text so that the caret can be seen, and no further than there is text.
void InputField::ShowCaret() {
  if (!caret_) return;
  caret_->Show(editor_.Caret(), editor_.Anchor());
  RectTransform& area = RectTransform::Of(*display);
  const TextLayout& layout = display->Layout();
  const TextLayout::Caret& caret = layout.carets.at(std::size_t(editor_.Caret()));
  const TextLayout::Line& line = layout.lines.at(std::size_t(caret.line));
  Vector2 room = area.Size(), moved = *area.anchoredPosition - displayAt_;
  // Keeps the caret between 0 and 4 short of the width: with a width of 100 and the caret at 150,
  // an unmoved text goes to -54 and the caret appears at 96. The inner max keeps the bounds in
  // order in a very narrow field.
  moved.x = std::clamp(moved.x, -caret.x, std::max(room.x - 4 - caret.x, -caret.x));
  float start = 0, end = 0;
  for (const TextLayout::Caret& one : layout.carets) {
    start = std::min(start, one.x);
    end = std::max(end, one.x);
  }
  // Takes back a shift that the text no longer needs: if it now ends at 120 in a width of 100, -54
  // becomes -24. A text that fits stands at 0.
  moved.x = severalLines ? 0 : std::clamp(moved.x, std::min(room.x - 4 - end, 0.0f), -start);
  moved.y = std::min(moved.y, std::max(-layout.lines.back().bottom, 0.0f));
  // The outer max has the last word, so in a field lower than a line the line's bottom is what
  // shows. With a line's bottom at -30 the text moves up by at least 30.
  moved.y = std::max(std::min(moved.y, room.y - line.bottom - line.height), -line.bottom);
  area.anchoredPosition = displayAt_ + moved;
}

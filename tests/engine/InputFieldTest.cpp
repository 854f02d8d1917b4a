/*
 * Plays taps and keys on a shown input field and checks its text, its events and what it displays.
 * Field builds the widgets and writes each event into heard, and Play turns a short string into
 * key strokes and typed characters. A tap must come first, or Select, since a field takes keys
 * only while it is being edited. The later tests cover listeners that change the text, the ways
 * editing ends, and scrolling.
 */
#include "engine/widgets/InputField.h"

#include "engine/language/Utf16.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "support/WidgetTest.h"

namespace {

class InputFieldTest : public WidgetTest {
 protected:
  /// Shows a field and a button beside it. What its events tell is written down.
  InputField& Field(const std::string& set = "") {
    // The settings are pasted between the braces as they are, so they must be JSON members or
    // nothing.
    Show(R"({"template": "input_field", "name": "field", "set": {)" + set + R"(}},
            {"template": "button", "name": "beside",
             "rect": {"anchorMin": [1, 1], "anchorMax": [1, 1], "pivot": [1, 1]}})");
    // One test may show many fields in turn, and each starts with an empty record.
    heard.clear();
    InputField& field = The<InputField>("field");
    // Subscribed after the settings are applied, so a text set at the start is not written down.
    field.onValueChanged += {kNoOwner, [this](std::string text) { heard += text + ","; }};
    field.onEndEdit += {kNoOwner, [this](std::string text) { heard += "end " + text + ","; }};
    return field;
  }

  /// The one that tells of the field's state, if any.
  std::string ShownPicture() {
    const Handle<Sprite> shown = *The<Image>("field").stateSprite;
    return shown ? shown->name : "";
  }

  /// Each character is typed, but for these: < > left and right (with shift: { }), b backspace,
  /// d delete, h home, e end, r enter, k back, u and n up and down, a all.
  void Play(std::string_view keys) {
    const std::map<char, std::pair<Key, bool>> kKeys = {
        {'<', {Key::Left, false}},     {'>', {Key::Right, false}},     {'{', {Key::Left, true}},
        {'}', {Key::Right, true}},     {'b', {Key::Backspace, false}}, {'d', {Key::Delete, false}},
        {'h', {Key::Home, false}},     {'e', {Key::End, false}},       {'r', {Key::Enter, false}},
        {'k', {Key::Back, false}},     {'u', {Key::Up, false}},        {'n', {Key::Down, false}},
        {'a', {Key::SelectAll, false}}};
    for (auto [code, text] : Characters(keys)) {
      auto key = kKeys.find(char(code));
      // Cutting the code down to a char could make a key of another character: U+0162 ends in the
      // byte of 'b'. The limit keeps such characters as text.
      if (code < 0x80 && key != kKeys.end()) {
        Hit(key->second.first, key->second.second);
      } else {
        Type(std::string(text));
      }
    }
  }
};

TEST_F(InputFieldTest, KeysEditTheText) {
  // An empty heard is not compared. In "ABCh{>}Xe<d", X replaces the selected B to give AXC, then
  // C is deleted. The greatest length counts UTF-16 units: with 4, A and one thumb make 3, a
  // second thumb would make 5 and is refused, B still fits. Enter ends the editing unless several
  // lines are allowed. Back ends it too, and with takesEffect also restores the old text.
  struct {
    std::string set, keys, text, heard;
  } cases[] = {
      {"", "AC<B", "ABC", "A,AC,ABC,"},
      {"", "ABCh{>}Xe<d", "AX", ""},
      {"", "AB{{X", "X", "A,AB,X,"},
      {"", "b<>d", "", ""},
      // What the player sees as one character is one, however many units it has.
      {"", "A👍🏽Bé<<bb", "Bé", ""},
      {R"("InputField.greatestLength": 4)", "A👍👍B", "A👍B", "A,A👍,A👍B,"},
      {R"("InputField.greatestLength": 2, "InputField.text": "ABCD")", "X", "AB", ""},
      {R"("InputField.entry": "Number")", "-1-x2h3", "3-12", ""},
      {R"("InputField.entry": "Number")", "١۲３x", "123", ""},
      {R"("InputField.text": "سلام")", "h<X>>Y", "YسXلام", ""},  // runs to the left
      {R"("InputField.severalLines": true)", "ABrCuXnY", "AXB\nCY", ""},
      {"", "ABrCD", "AB", "A,AB,end AB,"},
      {R"("InputField.text": "old")", "Xk", "oldX", "oldX,end oldX,"},
      {R"("InputField.text": "old", "InputField.takesEffect": true)", "Xk", "old",
       "oldX,old,end old,"},
      {R"("InputField.text": "old")", "aX", "X", ""},
  };
  for (auto& c : cases) {
    InputField& field = Field(c.set);
    // Near the right edge, so that the caret starts behind a text that is already there.
    Tap("field", {0.99f, 0.5f});
    Play(c.keys);
    EXPECT_EQ(*field.text, c.text) << c.keys;
    if (!c.heard.empty()) {
      EXPECT_EQ(heard, c.heard) << c.keys;
    }
  }
}

TEST_F(InputFieldTest, CodeMayCorrectWhatThePlayerTypes) {
  InputField& field = Field();
  // Runs after the listener that writes things down, so "A!B" is heard before the corrected "AB".
  // Setting an equal text raises nothing, or this would call itself without end. The caret stays
  // behind A, where X then goes.
  field.onValueChanged += {kNoOwner, [&](std::string text) {
                             std::erase(text, '!');
                             field.text = text;
                           }};
  Tap("field");
  Play("AB<!X");
  EXPECT_EQ(*field.text, "AXB");
  EXPECT_EQ(heard, "A,AB,A!B,AB,AXB,");
}

TEST_F(InputFieldTest, LeavingTheFieldEndsTheEditing) {
  InputField& field = Field();
  Tap("field");
  EXPECT_TRUE(field.IsEditing());
  EXPECT_EQ(ShownPicture(), "kit/field-focus");
  EXPECT_TRUE(Input::textArea.has_value());
  Play("AB");
  Tap("beside");
  EXPECT_FALSE(field.IsEditing());
  EXPECT_EQ(ShownPicture(), "");
  EXPECT_FALSE(Input::textArea.has_value());
  EXPECT_FALSE(field.wasCancelled);
  // Nobody is editing now, so this must not be heard.
  Play("C");
  EXPECT_EQ(heard, "A,AB,end AB,");
  field.Select();
  Play("Ck");
  EXPECT_TRUE(field.wasCancelled);
  Tap("field");
  // Hiding the object also ends the editing, and a field that is not interactable cannot begin it.
  field.Object().SetActive(false);
  EXPECT_FALSE(field.IsEditing());
  field.Object().SetActive(true);
  field.interactable = false;
  Tap("field");
  EXPECT_FALSE(field.IsEditing());
}

TEST_F(InputFieldTest, TheTextMovesSoThatTheCaretIsSeen) {
  InputField& field = Field(R"("InputField.entry": "Password")");
  Tap("field");
  for (int i = 0; i < 10; ++i) Type("secret");
  // The display must not give the password away.
  EXPECT_EQ(field.display->text->find("secret"), std::string::npos);
  const RectTransform& area = *Named("area").GetTransform().AsRect();
  auto caretOnArea = [&] {
    const TextLayout& layout = field.display->Layout();
    const RectTransform& text = *field.display->GetTransform().AsRect();
    // Turns the caret behind the last of the 60 characters into a distance from the left edge of
    // the area.
    return text.LocalPosition().x + text.LocalRect().x + layout.carets[60].x - area.LocalRect().x;
  };
  EXPECT_NEAR(caretOnArea(), area.Size().x, 5);
  // With the caret at the start the text moves back, so its end lies far outside the area.
  Play("h");
  EXPECT_GT(caretOnArea(), area.Size().x + 100);
  // The tap must hit what is seen now: a place well behind the start, but not near the end.
  Tap("field", {0.9f, 0.5f});
  Type("X");
  EXPECT_GT(field.text->find('X'), 10u);
  EXPECT_LT(field.text->find('X'), 50u);
}

}  // namespace

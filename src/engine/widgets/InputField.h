#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/TextEditor.h"

class InputCaret;
struct InputEvent;
class Text;

/// Lets the player enter a text while it has the focus. Enter ends that, and so do Back and a press
/// beside the field: what he has written stays, unless it takes effect. Tab leads to the page's next
/// field.
class InputField : public Selectable {
 public:
  enum class Entry { Any, Number, Password };

  /// Whoever changes it, the player or code, the event tells of it.
  Property<std::string> text{this};
  /// In 16-bit units; 0: none. What is longer is cut.
  Property<int> greatestLength{this};
  Entry entry = Entry::Any;
  bool severalLines = false;
  /// The text counts for good as soon as the writing ends: Back calls that off, and brings the
  /// former one back.
  bool takesEffect = false;

  Handle<Sprite> editingSprite;  ///< of its image, while the player enters a text
  Handle<Text> display;
  Handle<Graphic> placeholder;  ///< shown while there is no text

  SceneEvent<std::string> onValueChanged;
  /// The player has finished.
  SceneEvent<std::string> onEndEdit;
  SceneEvent<> onEnter;       ///< after that, where he did so by that key
  bool wasCancelled = false;  ///< he left it by Back the last time

  bool IsEditing() const { return editing_; }
  /// The player is writing there, or what stands there is his: code has not set another text since.
  bool IsPlayers() const { return editing_ || isPlayers_; }
  void EndEditing();

  void OnPointerDown(PointerEventData& data) override;
  void OnSelect() override;
  void OnDeselect(const PointerEventData* touch) override;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnDisable() override;
  void OnUpdate() override;
  void OnChanged(const void* property) override;
  Handle<Sprite> RestingSprite() const override {
    return editing_ ? editingSprite : Handle<Sprite>();
  }

 private:
  void Take(const InputEvent& event);
  void LeadOn(bool back);
  Task PassFocus(Handle<InputField> next);
  void MoveCaret(const InputEvent& event);
  void TypeIn(std::string_view typed);
  int PlaceBeside(int lines) const;
  void ShowText();
  void ShowCaret();

  TextEditor editor_;
  std::string told_;    // the text that the event told last
  std::string before_;  // the editing began
  Handle<InputCaret> caret_;
  Vector2 displayAt_;
  bool editing_ = false;
  bool isPlayers_ = false;
};
